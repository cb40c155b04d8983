// What a tree view with many items costs. The yardstick is a plain list of the same texts, and a repaint of the same
// window with a handful of items.

#include <cstdio>
#include <cstdlib>
#include <list>
#include <string>

#include "bench/controls/Milliseconds.h"
#include "platform/controls/StandardControls.h"
#include "platform/controls/views/TreeMessages.h"
#include "platform/windows/WindowPlatform.h"

namespace {

// Global, so that Insert, Key and the lambdas without captures reach it; main sets it before the
// first Measure.
HWND tree = nullptr;

std::u16string TextOf(int number) {
    std::u16string text = u"dbo.Table with a name ";
    for (const char digit : std::to_string(number)) {
        text += static_cast<char16_t>(digit);
    }
    return text;
}

// The text is taken by value because the message wants a writable buffer, which has to live until
// the call returns. The handle returned serves as the parent of further items.
HTREEITEM Insert(std::u16string text, HTREEITEM parent, HTREEITEM after = TVI_LAST) {
    TVINSERTSTRUCT item{};
    item.hParent = parent;
    item.hInsertAfter = after;
    item.item.mask = TVIF_TEXT;
    item.item.pszText = text.data();
    return reinterpret_cast<HTREEITEM>(::SendMessage(tree, TVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&item)));
}

// The repaint is forced at once, so that it falls into the time of the key that caused it.
void Key(WPARAM key) {
    ::SendMessage(tree, WM_KEYDOWN, key, 0);
    ::UpdateWindow(tree);
}

// Expects an empty tree and empties it at the end. The steps build on each other: later ones need
// the parent expanded and filled.
void Measure(int count) {
    std::printf("%d items:\n", count);
    const double list = Milliseconds([&] {
        // The list is made and freed within the timed work, and its texts come from TextOf just as
        // those of the tree do.
        std::list<std::u16string> texts;
        for (int number = 0; number < count; ++number) {
            texts.push_back(TextOf(number));
        }
    });
    const HTREEITEM parent = Insert(u"Tables", TVI_ROOT);
    Insert(u"Views", TVI_ROOT);
    ::UpdateWindow(tree);
    const double small = Milliseconds([] {
        ::InvalidateRect(tree, nullptr, TRUE);
        ::UpdateWindow(tree);
    });
    // An item without children can't be expanded, so the first child goes in beforehand. The
    // others are then inserted under an open parent, and the loop below starts at 1.
    Insert(TextOf(0), parent);
    ::SendMessage(tree, TVM_EXPAND, TVE_EXPAND, reinterpret_cast<LPARAM>(parent));
    const double fill = Milliseconds([&] {
        for (int number = 1; number < count; ++number) {
            Insert(TextOf(number), parent);
        }
        ::UpdateWindow(tree);
    });
    std::printf("  filled while it is shown       %8.2f ms  (a plain list: %.2f ms)\n", fill, list);

    constexpr int kSteps = 200;
    const double pages = Milliseconds([] {
        for (int step = 0; step < kSteps; ++step) {
            // Even steps send VK_PRIOR and odd ones VK_END, so that after each VK_END there is
            // room to page up again.
            Key(step % 2 ? VK_END : VK_PRIOR);
        }
    });
    std::printf("  select and repaint far away    %8.3f ms  (three items: %.3f ms)\n", pages / kSteps, small);
    const double scrolling = Milliseconds([] {
        // Steps 0, 50, 100 and 150 jump to the bottom and the 49 after each page up, so the mean
        // covers 4 jumps and 196 pages.
        for (int step = 0; step < kSteps; ++step) {
            ::SendMessage(tree, WM_VSCROLL, step % 50 ? SB_PAGEUP : SB_BOTTOM, 0);
            ::UpdateWindow(tree);
        }
    });
    std::printf("  scroll a page                  %8.3f ms\n", scrolling / kSteps);
    const double middle = Milliseconds([&] {
        for (int step = 0; step < kSteps; ++step) {
            // As the first child it moves all its siblings down by one, the opposite of the
            // filling above, which appends. Afterwards the parent has 200 children more than
            // count.
            Insert(u"new", parent, TVI_FIRST);
            ::UpdateWindow(tree);
        }
    });
    std::printf("  insert as the first, repaint   %8.3f ms\n", middle / kSteps);
    // Times the two messages alone: without an UpdateWindow no repaint is asked for here, nor in
    // the two measurements that follow.
    const double folding = Milliseconds([&] {
        ::SendMessage(tree, TVM_EXPAND, TVE_COLLAPSE, reinterpret_cast<LPARAM>(parent));
        ::SendMessage(tree, TVM_EXPAND, TVE_EXPAND, reinterpret_cast<LPARAM>(parent));
    });
    std::printf("  collapse and expand            %8.2f ms\n", folding);
    // Sorting goes by text, where "name 10" comes before "name 2", so the children inserted by
    // number do have to move.
    const double sort =
        Milliseconds([&] { ::SendMessage(tree, TVM_SORTCHILDREN, 0, reinterpret_cast<LPARAM>(parent)); });
    std::printf("  sort                           %8.2f ms\n", sort);
    // A null item means all items, the roots included, which leaves the tree empty for the next
    // call.
    const double empty = Milliseconds([] { ::SendMessage(tree, TVM_DELETEITEM, 0, 0); });
    std::printf("  delete all                     %8.2f ms\n", empty);
}

}  // namespace

int main() {
    // The last argument 0 keeps a platform that the environment already names.
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    controls::RegisterStandardControls();
    // The tree becomes its child, so destroying the frame at the end destroys the tree too.
    const HWND frame = ::CreateWindowEx(0, u"#32770", nullptr, WS_POPUP | WS_VISIBLE, 0, 0, 500, 800, nullptr, nullptr,
                                        nullptr, nullptr);
    tree = ::CreateWindowEx(0, WC_TREEVIEW, nullptr,
                            WS_CHILD | WS_VISIBLE | TVS_HASBUTTONS | TVS_HASLINES | TVS_LINESATROOT | TVS_CHECKBOXES, 0,
                            0, 500, 800, frame, nullptr, nullptr, nullptr);
    Measure(20'000);
    Measure(100'000);
    ::DestroyWindow(frame);
}
