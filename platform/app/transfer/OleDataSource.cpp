/*
 * Owns a list of formats with their memory blocks and offers it to a drop target.
 * `CacheGlobalData` fills the list, `DoDragDrop` lets a drop source decide whether the press
 * becomes a drag, and `Formats` and `GetData` answer from the list.
 */
#include "platform/app/transfer/OleDataSource.h"

#include <algorithm>

#include "platform/app/transfer/OleDropSource.h"

IMPLEMENT_DYNAMIC(COleDataSource, CCmdTarget)

void COleDataSource::CacheGlobalData(CLIPFORMAT format, HGLOBAL block) {
    // A replaced block keeps its place, so the order of preference stays. Handing in the same
    // block again must not free it.
    const auto found = std::ranges::find(entries_, format, &Entry::first);
    if (found == entries_.end()) {
        entries_.emplace_back(format, block);
    } else if (found->second != block) {
        ::GlobalFree(std::exchange(found->second, block));
    }
}

void COleDataSource::Empty() {
    // The list is emptied first, so it never holds a freed block.
    for (const Entry& entry : std::exchange(entries_, {})) {
        ::GlobalFree(entry.second);
    }
}

DROPEFFECT COleDataSource::DoDragDrop(DWORD effects, const RECT* startRect, COleDropSource* source) {
    COleDropSource plain;
    source = source ? source : &plain;
    DROPEFFECT effect = DROPEFFECT_NONE;
    if (source->AwaitDrag(startRect)) {
        ::DoDragDrop(this, source, effects, &effect);
    }
    return effect;
}

std::vector<CLIPFORMAT> COleDataSource::Formats() {
    std::vector<CLIPFORMAT> formats;
    for (const Entry& entry : entries_) {
        formats.push_back(entry.first);
    }
    return formats;
}

HGLOBAL COleDataSource::GetData(CLIPFORMAT format) {
    const auto found = std::ranges::find(entries_, format, &Entry::first);
    // The receiver gets a copy to free; the own block stays until it is replaced or emptied.
    return found != entries_.end() ? CopyGlobalBlock(found->second) : nullptr;
}
