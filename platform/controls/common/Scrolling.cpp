#include "platform/controls/common/Scrolling.h"

#include <algorithm>

#include "platform/windows/WindowPlatform.h"

namespace controls {

void ShowScrollState(HWND window, int bar, int total, int page, int position, bool keepsBar) {
    const SCROLLINFO wanted = {sizeof wanted,
                               SIF_RANGE | SIF_PAGE | SIF_POS | (keepsBar ? SIF_DISABLENOSCROLL : 0),
                               0,
                               std::max(0, total - 1),
                               static_cast<UINT>(std::max(0, page)),
                               position,
                               0};
    SCROLLINFO shown{};
    shown.cbSize = sizeof shown;
    shown.fMask = SIF_RANGE | SIF_PAGE | SIF_POS;
    ::GetScrollInfo(window, bar, &shown);
    ::SetScrollInfo(window, bar, &wanted, FALSE);
    if (shown.nMax != wanted.nMax || shown.nPage != wanted.nPage || shown.nPos != position) {
        // Many rows may come one by one: the bar is drawn once, with the rest of the window.
        ::RedrawWindow(window, nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_NOCHILDREN);
    }
}

int ScrollTarget(HWND window, int bar, WPARAM message, int step) {
    SCROLLINFO info{};
    info.cbSize = sizeof info;
    info.fMask = SIF_ALL;
    ::GetScrollInfo(window, bar, &info);
    const int page = std::max(step, static_cast<int>(info.nPage) - step);
    switch (LOWORD(message)) {
        case SB_LINEUP:
            return info.nPos - step;
        case SB_LINEDOWN:
            return info.nPos + step;
        case SB_PAGEUP:
            return info.nPos - page;
        case SB_PAGEDOWN:
            return info.nPos + page;
        case SB_THUMBTRACK:
        case SB_THUMBPOSITION:
            return ::ThumbPosition(window, bar, message);
        case SB_TOP:
            return info.nMin;
        case SB_BOTTOM:
            return info.nMax;
        default:
            return info.nPos;
    }
}

std::optional<int> RowForKey(WPARAM key, const RowsInView& rows) {
    // A page keeps one row of the last one. The first press goes to the edge of what is seen.
    const int page = std::max(1, rows.shown - 1);
    int target = 0;
    switch (key) {
        case VK_UP:
            target = rows.current - 1;
            break;
        case VK_DOWN:
            target = rows.current + 1;
            break;
        case VK_PRIOR:
            target = rows.current > rows.top ? rows.top : rows.current - page;
            break;
        case VK_NEXT:
            target = rows.current < rows.top + page ? rows.top + page : rows.current + page;
            break;
        case VK_HOME:
            break;
        case VK_END:
            target = rows.count - 1;
            break;
        default:
            return std::nullopt;
    }
    return rows.count > 0 ? std::optional(std::clamp(target, 0, rows.count - 1)) : std::nullopt;
}

int WheelSteps::Turn(WPARAM wheel, int page) {
    UINT lines = 3;
    ::SystemParametersInfo(SPI_GETWHEELSCROLLLINES, 0, &lines, 0);
    const int perNotch = lines == WHEEL_PAGESCROLL ? page : std::min(static_cast<int>(lines), std::max(1, page));
    const int turned = -GET_WHEEL_DELTA_WPARAM(wheel) * perNotch;
    // The other way round counts from anew.
    rest_ = (rest_ < 0) == (turned < 0) ? rest_ + turned : turned;
    const int steps = rest_ / WHEEL_DELTA;
    rest_ %= WHEEL_DELTA;
    return steps;
}

}  // namespace controls
