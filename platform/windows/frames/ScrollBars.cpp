#include "platform/windows/frames/ScrollBars.h"

#include "platform/base/Geometry.h"
#include "platform/windows/frames/FrameScrolling.h"
#include "platform/windows/frames/NonClientArea.h"
#include "platform/windows/frames/ScrollBarFace.h"
#include "platform/windows/painting/Paint.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/Placement.h"

namespace windows {

namespace {

ScrollBarData* FrameBar(HWND handle, int bar) {
    Window* window = Find(handle);
    return window && (bar == SB_HORZ || bar == SB_VERT) ? &window->scrollBars[bar] : nullptr;
}

DWORD StyleOf(int bar) {
    return bar == SB_HORZ ? WS_HSCROLL : bar == SB_VERT ? WS_VSCROLL : WS_HSCROLL | WS_VSCROLL;
}

void ChangeBarStyle(HWND handle, int bar, bool show) {
    Window* window = Find(handle);
    const DWORD style = show ? window->style | StyleOf(bar) : window->style & ~StyleOf(bar);
    if (style != window->style) {
        window->style = style;
        SetWindowPos(handle, nullptr, 0, 0, 0, 0,
                     SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
    }
}

void DrawFrameBar(HWND handle, int bar, ScrollPart pressed) {
    const Window* window = Find(handle);
    const RECT rect = window ? ScrollBarRect(*window, bar) : RECT{};
    if (IsRectEmpty(&rect) || !IsShown(*window)) {
        return;
    }
    const HDC context = GetWindowDC(handle);
    const ScrollBarData& data = window->scrollBars[bar];
    DrawScrollBar(context, {rect, bar == SB_VERT, data}, data, pressed);
    ReleaseDC(handle, context);
}

}  // namespace

void TrackFrameBar(HWND handle, int bar, POINT screen) {
    const UINT message = bar == SB_VERT ? WM_VSCROLL : WM_HSCROLL;
    const ScrollBarHost host{
        .data = [=] { return FrameBar(handle, bar); },
        .layout =
            [=] {
                const Window* window = Find(handle);
                return ScrollBarLayout(ScrollBarRect(*window, bar), bar == SB_VERT, window->scrollBars[bar]);
            },
        .toBar =
            [=](POINT point) {
                if (const Window* window = Find(handle)) {
                    point = CPoint(point) - CSize(CPoint(WindowOrigin(*window)));
                    point.x = window->IsMirrored() ? window->Width() - 1 - point.x : point.x;
                }
                return point;
            },
        .notify =
            [=](int code, int position) {
                SendMessage(handle, message, MAKEWPARAM(static_cast<DWORD_PTR>(code), static_cast<DWORD_PTR>(position)),
                            0);
            },
        .redraw = [=](ScrollPart pressed) { DrawFrameBar(handle, bar, pressed); },
    };
    TrackScrollBar(handle, screen, host);
}

}  // namespace windows

using namespace windows;

int SetScrollInfo(HWND window, int bar, LPCSCROLLINFO info, BOOL redraw) {
    if (bar == SB_CTL) {
        return static_cast<int>(
            SendMessage(window, SBM_SETSCROLLINFO, static_cast<WPARAM>(redraw), reinterpret_cast<LPARAM>(info)));
    }
    ScrollBarData* data = FrameBar(window, bar);
    if (!data) {
        return 0;
    }
    data->isKnown = true;
    const bool changed = StoreScrollInfo(*data, *info);
    const int position = data->position;
    if (info->fMask & (SIF_RANGE | SIF_PAGE)) {
        // A bar with nothing to scroll goes, unless the caller wants to see it greyed.
        const bool needed = data->CanScroll();
        if (info->fMask & SIF_DISABLENOSCROLL) {
            data->disabledArrows = needed ? ESB_ENABLE_BOTH : ESB_DISABLE_BOTH;
        } else if (!needed || !data->isKeptHidden) {
            ChangeBarStyle(window, bar, needed);
        }
    }
    if (changed && redraw) {
        DrawFrameBar(window, bar, ScrollPart::None);
    }
    return position;
}

/// FALSE for a bar that the window has never had.
BOOL GetScrollInfo(HWND window, int bar, LPSCROLLINFO info) {
    if (bar == SB_CTL) {
        return SendMessage(window, SBM_GETSCROLLINFO, 0, reinterpret_cast<LPARAM>(info)) != 0;
    }
    const ScrollBarData* data = FrameBar(window, bar);
    const bool isKnown = data && (data->isKnown || (Find(window)->style & StyleOf(bar)));
    return isKnown && LoadScrollInfo(*data, *info);
}

int SetScrollPos(HWND window, int bar, int position, BOOL redraw) {
    const int before = GetScrollPos(window, bar);
    const SCROLLINFO info{sizeof(SCROLLINFO), SIF_POS, 0, 0, 0, position, 0};
    SetScrollInfo(window, bar, &info, redraw);
    return before;
}

int GetScrollPos(HWND window, int bar) {
    SCROLLINFO info{sizeof(SCROLLINFO), SIF_POS, 0, 0, 0, 0, 0};
    GetScrollInfo(window, bar, &info);
    return info.nPos;
}

BOOL SetScrollRange(HWND window, int bar, int minimum, int maximum, BOOL redraw) {
    const SCROLLINFO info{sizeof(SCROLLINFO), SIF_RANGE, minimum, maximum, 0, 0, 0};
    SetScrollInfo(window, bar, &info, redraw);
    return TRUE;
}

BOOL GetScrollRange(HWND window, int bar, int* minimum, int* maximum) {
    SCROLLINFO info{sizeof(SCROLLINFO), SIF_RANGE, 0, 0, 0, 0, 0};
    const BOOL known = GetScrollInfo(window, bar, &info);
    *minimum = info.nMin;
    *maximum = info.nMax;
    return known;
}

int ThumbPosition(HWND window, int bar, WPARAM message) {
    SCROLLINFO info{sizeof(SCROLLINFO), SIF_TRACKPOS, 0, 0, 0, 0, 0};
    GetScrollInfo(window, bar, &info);
    const int told = HIWORD(message);
    return LOWORD(info.nTrackPos) == told ? info.nTrackPos : told;
}

/// A bar that is hidden here comes back by this call only, whatever `SetScrollInfo` is told. Its state is kept.
BOOL ShowScrollBar(HWND handle, int bar, BOOL show) {
    if (bar == SB_CTL) {
        ShowWindow(handle, show ? SW_SHOW : SW_HIDE);
        return TRUE;
    }
    Window* window = Find(handle);
    if (!window) {
        return FALSE;
    }
    for (const int each : {SB_HORZ, SB_VERT}) {
        if (bar == SB_BOTH || bar == each) {
            ScrollBarData& data = window->scrollBars[each];
            data.isKnown |= (window->style & StyleOf(each)) != 0;
            data.isKeptHidden = !show;
        }
    }
    ChangeBarStyle(handle, bar, show);
    return TRUE;
}

BOOL EnableScrollBar(HWND window, UINT bar, UINT arrows) {
    if (bar == SB_CTL) {
        return SendMessage(window, SBM_ENABLE_ARROWS, arrows, 0) != 0;
    }
    bool changed = false;
    for (const int each : {SB_HORZ, SB_VERT}) {
        ScrollBarData* data = FrameBar(window, each);
        if (data && (bar == SB_BOTH || bar == static_cast<UINT>(each)) && data->disabledArrows != arrows) {
            data->disabledArrows = arrows;
            changed = true;
            DrawFrameBar(window, each, ScrollPart::None);
        }
    }
    return changed;
}
