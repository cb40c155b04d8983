#include "platform/controls/ranges/ScrollBar.h"

#include "platform/controls/common/Face.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

using windows::ScrollPart;

LRESULT ScrollBar::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_CREATE:
            data_.disabledArrows = IsEnabled() ? ESB_ENABLE_BOTH : ESB_DISABLE_BOTH;
            return 0;
        case WM_GETDLGCODE:
            return DLGC_WANTARROWS;
        case WM_ENABLE:
            data_.disabledArrows = wParam ? ESB_ENABLE_BOTH : ESB_DISABLE_BOTH;
            Invalidate();
            return 0;
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
        case WM_SIZE:
            Invalidate();
            return 0;
        case WM_NCHITTEST:
            return IsGrip() ? HTBOTTOMRIGHT : Default(message, wParam, lParam);
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK: {
            POINT screen = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
            ::ClientToScreen(Window(), &screen);
            screen.x -= IsMirrored();
            if (!HasStyle(WS_TABSTOP) || windows::FocusByPress(Window(), Window())) {
                Track(screen);
            }
            return 0;
        }
        case WM_KEYDOWN:
            OnKey(wParam);
            return 0;

        case SBM_SETSCROLLINFO:
            Change(*reinterpret_cast<const SCROLLINFO*>(lParam), wParam != 0);
            return data_.position;
        case SBM_GETSCROLLINFO:
            return windows::LoadScrollInfo(data_, *reinterpret_cast<SCROLLINFO*>(lParam));
        case SBM_SETPOS: {
            const int former = data_.position;
            Change({sizeof(SCROLLINFO), SIF_POS, 0, 0, 0, static_cast<int>(wParam), 0}, lParam != 0);
            return former;
        }
        case SBM_GETPOS:
            return data_.position;
        case SBM_SETRANGE:
        case SBM_SETRANGEREDRAW: {
            const int former = data_.position;
            Change({sizeof(SCROLLINFO), SIF_RANGE, static_cast<int>(wParam), static_cast<int>(lParam), 0, 0, 0},
                   message == SBM_SETRANGEREDRAW);
            return former;
        }
        case SBM_GETRANGE:
            *reinterpret_cast<int*>(wParam) = data_.minimum;
            *reinterpret_cast<int*>(lParam) = data_.maximum;
            return 0;
        case SBM_ENABLE_ARROWS:
            data_.disabledArrows = static_cast<UINT>(wParam);
            Invalidate();
            return TRUE;
        default:
            return Default(message, wParam, lParam);
    }
}

void ScrollBar::Change(const SCROLLINFO& info, bool redraw) {
    if (windows::StoreScrollInfo(data_, info) && redraw) {
        Invalidate();
    }
}

void ScrollBar::Tell(int code, int position) const {
    ::SendMessage(Parent(), IsVertical() ? WM_VSCROLL : WM_HSCROLL,
                  MAKEWPARAM(static_cast<DWORD_PTR>(code), static_cast<DWORD_PTR>(position)),
                  reinterpret_cast<LPARAM>(Window()));
}

void ScrollBar::Track(POINT screen) {
    const HWND window = Window();
    windows::TrackScrollBar(window, screen,
                            {.data = [this, window] { return ::IsWindow(window) ? &data_ : nullptr; },
                             .layout = [this] { return Layout(); },
                             .toBar =
                                 [this, window](POINT point) {
                                     ::ScreenToClient(window, &point);
                                     point.x -= IsMirrored();
                                     return point;
                                 },
                             .notify = [this](int code, int position) { Tell(code, position); },
                             .redraw =
                                 [this](ScrollPart pressed) {
                                     pressed_ = pressed;
                                     Invalidate();
                                     ::UpdateWindow(Window());
                                 }});
}

void ScrollBar::OnKey(WPARAM key) {
    static constexpr struct {
        WPARAM key;
        int code;
    } kCodes[] = {{VK_LEFT, SB_LINEUP},  {VK_UP, SB_LINEUP},     {VK_RIGHT, SB_LINEDOWN}, {VK_DOWN, SB_LINEDOWN},
                  {VK_PRIOR, SB_PAGEUP}, {VK_NEXT, SB_PAGEDOWN}, {VK_HOME, SB_TOP},       {VK_END, SB_BOTTOM}};
    for (const auto& known : kCodes) {
        if (known.key == key) {
            Tell(known.code, 0);
            Tell(SB_ENDSCROLL, 0);
            return;
        }
    }
}

void ScrollBar::Paint(HDC context) {
    const RECT client = Client();
    if (!IsGrip()) {
        windows::DrawScrollBar(context, Layout(), data_, pressed_);
        if (HasFocus()) {
            DrawFocusMark(context, Layout().RectOf(ScrollPart::Thumb));
        }
        return;
    }
    ::FillRect(context, &client, ::GetSysColorBrush(COLOR_BTNFACE));
    const int step = Scale(4);
    const int dot = Scale(2);
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column <= row; ++column) {
            const RECT mark = {client.right - (column + 1) * step, client.bottom - (3 - row) * step,
                               client.right - (column + 1) * step + dot, client.bottom - (3 - row) * step + dot};
            ::FillRect(context, &mark, ::GetSysColorBrush(COLOR_BTNSHADOW));
        }
    }
}

}  // namespace controls
