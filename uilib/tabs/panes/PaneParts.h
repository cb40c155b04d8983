#pragma once

// What the navigation panes have in common.

#include <algorithm>

#include "platform/app/drawing/ImageList.h"

/// Null for an index that names none.
template <class List>
auto* ItemOf(const List& items, int index) {
    return index >= 0 && index < std::ssize(items) ? items[static_cast<std::size_t>(index)].get() : nullptr;
}

/// -1 when it is none of them.
template <class List, class Item>
int IndexOf(const List& items, const Item* item) {
    const auto found = std::ranges::find(items, item, &List::value_type::get);
    return found != items.end() ? static_cast<int>(found - items.begin()) : -1;
}

// Without a list or an icon the size is 0.
CSize ImageSizeOf(const CImageList& images);
CSize IconSizeOf(HICON icon);

/// Whether one finger scrolls the window up and down.
void EnableVerticalPan(HWND window, bool enable = true);

/// FALSE leaves no list in `copy`.
BOOL CopyImageList(const CImageList& images, CImageList& copy);

/// The program has a workspace whose stored data hold what panes have saved since this version of the library.
bool HasPaneDataOfVersion(int version);
