// Where the arrow keys and Tab lead, by the places of the elements.

#include <algorithm>

#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/panels/RibbonTab.h"

namespace {

using Element = CZavuBaseRibbonElement;

constexpr int kStep = 5;  ///< of the search; lower than any element

/// What the caller is to do when the next element may lie beyond an edge.
enum Scroll { ToFirst = -2, Left = -1, Right = 1, ToLast = 2 };

bool IsTab(const Element* element) {
    return dynamic_cast<const CZavuRibbonTab*>(element) != nullptr;
}

// Rectangles that only touch along an edge do not meet, and an empty one meets nothing.
bool Meets(const CRect& first, const CRect& second) {
    CRect common;
    return common.IntersectRect(&first, &second) != FALSE;
}

// Asked only when at least one side scrolls. The side that cannot scroll then stands for a jump to
// the far end: with rightScrolls alone, going back past the start gives ToLast and going on past
// the end gives Right.
struct Edges {
    bool leftScrolls;
    bool rightScrolls;

    bool Scrolls() const { return leftScrolls || rightScrolls; }
    int PastStart() const { return leftScrolls ? Left : ToLast; }
    int PastEnd() const { return rightScrolls ? Right : ToFirst; }
};

// Goes by the order of the list, not by places. The focused element has to be in it, or start
// would equal count and the walk would begin beyond the end.
Element* FindByTab(const CZavuRibbonElements& elements, const Element* focused, const Edges& edges, int& scroll) {
    const int count = static_cast<int>(elements.size());
    const int start = static_cast<int>(std::ranges::find(elements, focused) - elements.begin());
    const bool isBackward = ::GetKeyState(VK_SHIFT) < 0;
    for (int i = start;;) {
        i += isBackward ? -1 : 1;
        if (i < 0 || i == count) {
            // A row that scrolls does not wrap here: the caller learns from scroll which way to
            // move it.
            if (edges.Scrolls()) {
                scroll = i < 0 ? edges.PastStart() : edges.PastEnd();
                return nullptr;
            }
            i = i < 0 ? count - 1 : 0;
        }
        // Tested after the wrap, so the walk ends after one full circle. With a single element, i
        // goes from 0 to 1, wraps to 0 and stops.
        if (i == start) {
            return nullptr;
        }
        Element* const element = elements[i];
        // From one tab, Tab leaves the whole row of tabs; the arrow keys have no such rule.
        if (element->IsTabStop() && !element->rect.IsRectEmpty() && !(IsTab(focused) && IsTab(element))) {
            return element;
        }
    }
}

/// The nearest to the vertical line through the middle counts, not the next row.
Element* FindVertically(const CZavuRibbonElements& elements, const Element& focused, const CRect& area, bool up) {
    const int x = focused.rect.CenterPoint().x;
    const int firstY = up ? focused.rect.top - 1 : focused.rect.bottom + 1;
    // Each column is searched to the edge of the area before the next pair is tried. With x at 100
    // the columns are 100, then 95 and 105, then 90 and 110, so a distant element straight ahead
    // wins over a near one off to the side.
    for (int spread = 0; x - spread >= area.left || x + spread <= area.right; spread += kStep) {
        for (int y = firstY; y >= area.top && y <= area.bottom; y += up ? -kStep : kStep) {
            const auto found = std::ranges::find_if(elements, [&](const Element* element) {
                return element->IsTabStop() &&
                       (element->rect.PtInRect({x - spread, y}) || element->rect.PtInRect({x + spread, y}));
            });
            if (found != elements.end()) {
                return *found;
            }
        }
    }
    return nullptr;
}

Element* FindHorizontally(const CZavuRibbonElements& elements, const Element& focused, const CRect& area, bool right,
                          const Edges& edges, int& scroll) {
    CRect strip = focused.rect;
    if (const bool isLarge = !focused.bCompactMode && !focused.bIntermediateMode;
        isLarge || focused.IsPanelOptionSet()) {
        // Only the middle third stays: a height of 66 loses 22 above and below. Beside a large
        // button with small ones in three rows, this meets the middle row.
        strip.DeflateRect(0, strip.Height() / 3);
    }
    // The strip starts clear of the focused element, which would otherwise be found first. With
    // its left edge at 100, the strip to the left spans 94 to 99.
    strip.left = right ? focused.rect.right + 1 : focused.rect.left - kStep - 1;
    strip.right = strip.left + kStep;
    for (bool hasWrapped = false;;) {
        const auto found = std::ranges::find_if(
            elements, [&](const Element* element) { return element->IsTabStop() && Meets(element->rect, strip); });
        if (found != elements.end()) {
            // Coming round to the focused element itself means that nothing else lies in this row.
            return *found == &focused ? nullptr : *found;
        }
        strip.OffsetRect(right ? kStep : -kStep, 0);
        if (right ? strip.left < area.right : strip.right > area.left) {
            continue;
        }
        if (edges.Scrolls()) {
            scroll = right ? edges.PastEnd() : edges.PastStart();
            return nullptr;
        }
        // An element outside the area is never met again.
        if (hasWrapped) {
            return nullptr;
        }
        hasWrapped = true;
        strip.MoveToX(right ? area.left : area.right - kStep);
    }
}

}  // namespace

// Gives an element, or null with scroll set when the row has to move first, or null with scroll 0
// when there is nowhere to go. Up and down leave scroll at 0.
CZavuBaseRibbonElement* CZavuRibbonBar::FindNextFocusedElement(UINT key, const CZavuRibbonElements& elements,
                                                               CRect area, CZavuBaseRibbonElement* focused,
                                                               BOOL leftScrolls, BOOL rightScrolls, int& scroll) {
    scroll = 0;
    // The searches below dereference the focused element and count from its place.
    if (std::ranges::count(elements, focused) == 0) {
        return nullptr;
    }
    const Edges edges{leftScrolls != FALSE, rightScrolls != FALSE};
    if (key == VK_TAB) {
        return FindByTab(elements, focused, edges, scroll);
    }
    // Arrows belong to the text while it is edited. Tab was dealt with above, so it still leads
    // out of the edit box.
    if (focused->IsEditActive()) {
        return nullptr;
    }
    switch (key) {
        case VK_UP:
        case VK_DOWN:
            return FindVertically(elements, *focused, area, key == VK_UP);
        case VK_LEFT:
        case VK_RIGHT:
            return FindHorizontally(elements, *focused, area, key == VK_RIGHT, edges, scroll);
        default:
            return nullptr;
    }
}

// Where elements overlap, the first in the list wins. Right and bottom edges do not count as
// inside.
CZavuBaseRibbonElement* CZavuRibbonBar::HitTestElements(CPoint point, const CZavuRibbonElements& elements) {
    const auto found = std::ranges::find_if(
        elements, [&](const CZavuBaseRibbonElement* element) { return element->rect.PtInRect(point); });
    return found == elements.end() ? nullptr : *found;
}
