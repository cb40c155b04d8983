#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/graphics/Gdi.h"
#include "platform/windows/display/DisplayLink.h"
#include "platform/windows/frames/FrameScrolling.h"
#include "platform/windows/frames/NonClientArea.h"
#include "platform/windows/frames/ScrollBars.h"
#include "platform/windows/input/Activation.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/input/KeyTable.h"
#include "platform/windows/menus/Menu.h"
#include "platform/windows/painting/Contexts.h"
#include "platform/windows/painting/Paint.h"
#include "platform/windows/painting/PaintState.h"
#include "platform/windows/queue/MessageData.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/Placement.h"
#include "platform/windows/tree/Positions.h"
#include "platform/windows/tree/WindowData.h"

// What happens to a message that nobody else handles. Each function answers for one group of messages; Find() before
// each use of the window, because most of them send further messages.

namespace windows {

namespace {

HBRUSH BackgroundBrush(const Window& window) {
    constexpr UINT_PTR kLastColorNumber = COLOR_MENUBAR + 1;
    const HBRUSH brush = window.kind->values.hbrBackground;
    const auto number = reinterpret_cast<UINT_PTR>(brush);
    return number > 0 && number <= kLastColorNumber ? GetSysColorBrush(static_cast<int>(number) - 1) : brush;
}

LRESULT EraseBackground(const Window& window, HDC context) {
    const HBRUSH brush = BackgroundBrush(window);
    if (!brush) {
        return FALSE;
    }
    RECT box;
    GetClipBox(context, &box);
    FillRect(context, &box, brush);
    return TRUE;
}

LRESULT SetText(HWND handle, LPCTSTR text) {
    Window* window = Find(handle);
    window->text = text;
    ShowTitle(*window);
    if ((window->style & WS_CAPTION) == WS_CAPTION && !HasDesktopFrame(*window) && IsShown(*window)) {
        PaintFrame(handle);
    }
    return TRUE;
}

LRESULT CopyText(const Window& window, std::size_t room, LPTSTR buffer) {
    if (room == 0) {
        return 0;
    }
    const std::u16string_view text = window.text.View().substr(0, room - 1);
    *std::ranges::copy(text, buffer).out = 0;
    return static_cast<LRESULT>(text.size());
}

/// The size limits hold for windows that the user sizes. What the desktop has done already stands.
void LimitSize(HWND handle, WINDOWPOS& position) {
    const Window* window = Find(handle);
    if ((position.flags & (SWP_NOSIZE | kFromDisplay)) || !(window->style & WS_THICKFRAME) ||
        (window->style & (WS_MINIMIZE | WS_MAXIMIZE))) {
        return;
    }
    const MINMAXINFO limits = AskSizeLimits(handle);
    position.cx = std::clamp<int>(position.cx, std::min(limits.ptMinTrackSize.x, limits.ptMaxTrackSize.x),
                                  limits.ptMaxTrackSize.x);
    position.cy = std::clamp<int>(position.cy, std::min(limits.ptMinTrackSize.y, limits.ptMaxTrackSize.y),
                                  limits.ptMaxTrackSize.y);
}

LPCTSTR SizingCursor(int hitCode) {
    switch (hitCode) {
        case HTLEFT:
        case HTRIGHT:
            return IDC_SIZEWE;
        case HTTOP:
        case HTBOTTOM:
            return IDC_SIZENS;
        case HTTOPLEFT:
        case HTBOTTOMRIGHT:
            return IDC_SIZENWSE;
        case HTTOPRIGHT:
        case HTBOTTOMLEFT:
            return IDC_SIZENESW;
        default:
            return IDC_ARROW;
    }
}

bool IsPress(UINT message) {
    return message == WM_LBUTTONDOWN || message == WM_RBUTTONDOWN || message == WM_MBUTTONDOWN ||
           message == WM_XBUTTONDOWN;
}

LRESULT ChooseCursor(HWND handle, HWND target, int hitCode, UINT message) {
    Window* window = Find(handle);
    if (hitCode == HTERROR) {
        // A click into a window that a dialog blocks: show the dialog.
        if (IsPress(message)) {
            MessageBeep(0);
            const HWND popup = EnabledPopup(*RootOf(*window));
            if (popup) {
                SetForegroundWindow(popup);
            }
        }
        SetCursor(LoadCursor(nullptr, IDC_ARROW));
        return TRUE;
    }
    if (!window->IsTopLevel() && window->parent &&
        SendMessage(window->parent->handle, WM_SETCURSOR, reinterpret_cast<WPARAM>(target),
                    MAKELPARAM(static_cast<DWORD_PTR>(hitCode), message))) {
        return TRUE;
    }
    if (!(window = Find(handle)) || handle != target) {
        return FALSE;  // only the window under the pointer has the last word
    }
    if (hitCode != HTCLIENT) {
        SetCursor(LoadCursor(nullptr, SizingCursor(hitCode)));
        return TRUE;
    }
    if (window->kind->values.hCursor) {
        SetCursor(window->kind->values.hCursor);
        return TRUE;
    }
    return FALSE;
}

LRESULT AnswerMouseActivate(HWND handle, WPARAM root, LPARAM detail) {
    const Window* window = Find(handle);
    if (!window->IsTopLevel() && window->parent) {
        const LRESULT answer = SendMessage(window->parent->handle, WM_MOUSEACTIVATE, root, detail);
        if (answer) {
            return answer;
        }
    }
    return ((window = Find(handle)) && (window->exStyle & WS_EX_NOACTIVATE)) ? MA_NOACTIVATE : MA_ACTIVATE;
}

/// The choice comes back as a command of its own.
void ShowSystemMenu(HWND handle, POINT screen) {
    const HMENU menu = GetSystemMenu(handle, FALSE);
    const int command = menu ? TrackPopupMenu(menu, TPM_RETURNCMD, screen.x, screen.y, 0, handle, nullptr) : 0;
    if (command) {
        PostMessage(handle, WM_SYSCOMMAND, static_cast<WPARAM>(command),
                    MAKELPARAM(static_cast<DWORD_PTR>(screen.x), static_cast<DWORD_PTR>(screen.y)));
    }
}

LRESULT RunSystemCommand(HWND handle, WPARAM command, LPARAM lParam) {
    const CPoint point(lParam);
    const auto detail = static_cast<int>(command & 0xF);
    switch (command & 0xFFF0) {
        case SC_CLOSE:
            SendMessage(handle, WM_CLOSE, 0, 0);
            break;
        case SC_MINIMIZE:
            ShowWindow(handle, SW_MINIMIZE);
            break;
        case SC_MAXIMIZE:
            ShowWindow(handle, SW_SHOWMAXIMIZED);
            break;
        case SC_RESTORE:
            ShowWindow(handle, SW_RESTORE);
            break;
        case SC_MOVE:
            TrackFrame(handle, HTCAPTION, point);
            break;
        case SC_SIZE:
            TrackFrame(handle, detail ? detail + HTSIZEFIRST - 1 : HTBOTTOMRIGHT, point);
            break;
        case SC_MOUSEMENU:
            ShowSystemMenu(handle, point);
            break;
        case SC_KEYMENU:
            // Other keys open menu bars, which programs draw and drive themselves.
            if (lParam == ' ') {
                ShowSystemMenu(handle, ClientOrigin(*Find(handle)));
            }
            break;
        case SC_VSCROLL:
            TrackFrameBar(handle, SB_VERT, point);
            break;
        case SC_HSCROLL:
            TrackFrameBar(handle, SB_HORZ, point);
            break;
        default:
            break;
    }
    return 0;
}

LRESULT HandleKey(HWND handle, UINT message, WPARAM key) {
    /// Set by Alt or F10 going down alone; coming up it opens the menu.
    static WPARAM menuKey = 0;
    if (message == WM_SYSKEYDOWN || message == WM_KEYDOWN) {
        const bool alone = key == VK_MENU || (key == VK_F10 && message == WM_SYSKEYDOWN);
        menuKey = alone ? key : 0;
        if (key == VK_F10 && GetKeyState(VK_SHIFT) < 0) {
            menuKey = 0;
            SendMessage(handle, WM_CONTEXTMENU, reinterpret_cast<WPARAM>(handle), -1);
        } else if (key == VK_F4 && message == WM_SYSKEYDOWN && GetKeyState(VK_MENU) < 0) {
            PostMessage(GetAncestor(handle, GA_ROOT), WM_SYSCOMMAND, SC_CLOSE, 0);
        }
    } else if (key && key == std::exchange(menuKey, 0)) {
        SendMessage(GetAncestor(handle, GA_ROOT), WM_SYSCOMMAND, SC_KEYMENU, 0);
    }
    return 0;
}

/// WM_PRINT: a picture of the window, also of one that is hidden.
void Print(HWND handle, HDC context, LPARAM parts) {
    const Window* window = Find(handle);
    if ((parts & PRF_CHECKVISIBLE) && !IsShown(*window)) {
        return;
    }
    if (parts & PRF_NONCLIENT) {
        PaintFrameInto(handle, context);
    }
    const int saved = SaveDC(context);
    const CRect client = window->client;
    if (parts & PRF_NONCLIENT) {
        OffsetViewportOrgEx(context, client.left, client.top, nullptr);
    }
    IntersectClipRect(context, 0, 0, client.Width(), client.Height());
    if (parts & PRF_ERASEBKGND) {
        SendMessage(handle, WM_ERASEBKGND, reinterpret_cast<WPARAM>(context), 0);
    }
    if (parts & PRF_CLIENT) {
        SendMessage(handle, WM_PRINTCLIENT, reinterpret_cast<WPARAM>(context), parts);
    }
    window = Find(handle);
    if (window && (parts & PRF_CHILDREN)) {
        // From the bottom up, so that the upper ones cover the lower ones.
        std::vector<HWND> children = ChildrenOf(*window);
        std::ranges::reverse(children);
        for (const HWND child : children) {
            const Window* data = Find(child);
            if (!data || !(data->style & WS_VISIBLE)) {
                continue;
            }
            const int outer = SaveDC(context);
            OffsetViewportOrgEx(context, data->rect.left, data->rect.top, nullptr);
            IntersectClipRect(context, 0, 0, data->Width(), data->Height());
            SendMessage(child, WM_PRINT, reinterpret_cast<WPARAM>(context),
                        (parts & ~PRF_CHECKVISIBLE) | PRF_NONCLIENT | PRF_ERASEBKGND | PRF_CLIENT);
            RestoreDC(context, outer);
        }
    }
    RestoreDC(context, saved);
}

void SetRedraw(HWND handle, bool on) {
    Window* window = Find(handle);
    if (window->redrawOff == !on) {
        return;
    }
    window->redrawOff = !on;
    ChangedLayout();
}

}  // namespace

}  // namespace windows

using namespace windows;

LRESULT DefWindowProc(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    Window* window = Find(handle);
    if (!window || !window->parent) {
        return 0;
    }
    const auto toParent = [&]() -> LRESULT {
        return window->IsTopLevel() ? 0 : SendMessage(window->parent->handle, message, wParam, lParam);
    };
    switch (message) {
        // Life
        case WM_NCCREATE: {
            const auto* create = reinterpret_cast<const CREATESTRUCT*>(lParam);
            if (create->lpszName && !IS_INTRESOURCE(create->lpszName)) {
                window->text = create->lpszName;
            }
            return TRUE;
        }
        case WM_CLOSE:
            DestroyWindow(handle);
            return 0;
        case WM_QUERYENDSESSION:
        case WM_QUERYOPEN:
            return TRUE;

        // Text, icons
        case WM_SETTEXT:
            return SetText(handle, reinterpret_cast<LPCTSTR>(lParam));
        case WM_GETTEXT:
            return CopyText(*window, wParam, reinterpret_cast<LPTSTR>(lParam));
        case WM_GETTEXTLENGTH:
            return window->text.GetLength();
        case WM_SETICON: {
            HICON& icon = window->icons[wParam == ICON_BIG];
            const HICON before = std::exchange(icon, reinterpret_cast<HICON>(lParam));
            ShowIcons(*window);
            return reinterpret_cast<LRESULT>(before);
        }
        case WM_GETICON:
            return reinterpret_cast<LRESULT>(window->icons[wParam == ICON_BIG]);

        // Place
        case WM_NCCALCSIZE:
            ShrinkToClient(*window, *reinterpret_cast<RECT*>(lParam));
            return 0;
        case WM_WINDOWPOSCHANGING:
            LimitSize(handle, *reinterpret_cast<WINDOWPOS*>(lParam));
            return 0;
        case WM_WINDOWPOSCHANGED: {
            const UINT flags = reinterpret_cast<const WINDOWPOS*>(lParam)->flags;
            if (!(flags & kNoClientMove)) {
                TellPlace(handle);
            }
            if (!(flags & kNoClientSize) || (flags & kStateChanged)) {
                TellSize(handle);
            }
            return 0;
        }

        // Painting
        case WM_SETREDRAW:
            SetRedraw(handle, wParam != 0);
            return 0;
        case WM_NCPAINT:
            PaintFrame(handle);
            return 0;
        case WM_ERASEBKGND:
            return EraseBackground(*window, reinterpret_cast<HDC>(wParam));
        case WM_PAINT: {
            PAINTSTRUCT paint;
            BeginPaint(handle, &paint);
            EndPaint(handle, &paint);
            return 0;
        }
        case WM_PRINT:
            Print(handle, reinterpret_cast<HDC>(wParam), lParam);
            return 0;

        // Activation and focus
        case WM_NCACTIVATE:
            window->drawnActive = wParam != 0;
            if (!HasDesktopFrame(*window) && (window->style & WS_CAPTION) == WS_CAPTION && IsShown(*window)) {
                PaintFrame(handle);
            }
            return TRUE;
        case WM_ACTIVATE:
            if (LOWORD(wParam) != WA_INACTIVE && HIWORD(wParam) == 0) {
                SetFocus(handle);
            }
            return 0;
        case WM_MOUSEACTIVATE:
            return AnswerMouseActivate(handle, wParam, lParam);
        case WM_CANCELMODE:
            if (GetCapture() == handle) {
                ReleaseCapture();
            }
            return 0;

        // Mouse
        case WM_NCHITTEST:
            return HitTestFrame(*window, CPoint(lParam));
        case WM_SETCURSOR:
            return ChooseCursor(handle, reinterpret_cast<HWND>(wParam), static_cast<SHORT>(LOWORD(lParam)),
                                HIWORD(lParam));
        case WM_NCLBUTTONDOWN:
        case WM_NCLBUTTONUP:
        case WM_NCLBUTTONDBLCLK:
            return HandleFrameMouse(handle, message, static_cast<SHORT>(LOWORD(wParam)), CPoint(lParam));
        case WM_RBUTTONUP: {
            POINT point = CPoint(lParam);
            ClientToScreen(handle, &point);
            SendMessage(handle, WM_CONTEXTMENU, reinterpret_cast<WPARAM>(handle),
                        MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y)));
            return 0;
        }
        case WM_NCRBUTTONUP:
            if (wParam == HTCAPTION) {
                return SendMessage(handle, WM_SYSCOMMAND, SC_MOUSEMENU, lParam);
            }
            SendMessage(handle, WM_CONTEXTMENU, reinterpret_cast<WPARAM>(handle), lParam);
            return 0;
        case WM_MOUSEWHEEL:
        case WM_MOUSEHWHEEL:
        case WM_CONTEXTMENU:
            return toParent();

        // Keyboard
        case WM_KEYDOWN:
        case WM_KEYUP:
        case WM_SYSKEYDOWN:
        case WM_SYSKEYUP:
            return HandleKey(handle, message, wParam);
        case WM_SYSCHAR:
            if (wParam == ' ') {
                SendMessage(GetAncestor(handle, GA_ROOT), WM_SYSCOMMAND, SC_KEYMENU, ' ');
            }
            return 0;
        case kHelpKeyMessage: {
            POINT pointer;
            GetCursorPos(&pointer);
            HELPINFO help{sizeof(HELPINFO), HELPINFO_WINDOW, GetDlgCtrlID(handle), handle, 0, pointer};
            return SendMessage(handle, WM_HELP, 0, reinterpret_cast<LPARAM>(&help));
        }
        case WM_HELP:
            return toParent();
        case WM_SYSCOMMAND:
            return RunSystemCommand(handle, wParam, lParam);

        // Colours of controls; messages of controls that their parent did not handle
        case WM_CTLCOLORMSGBOX:
        case WM_CTLCOLORDLG:
        case WM_CTLCOLORBTN:
        case WM_CTLCOLORSTATIC:
            SetBkColor(reinterpret_cast<HDC>(wParam), GetSysColor(COLOR_BTNFACE));
            SetTextColor(reinterpret_cast<HDC>(wParam), GetSysColor(COLOR_WINDOWTEXT));
            return reinterpret_cast<LRESULT>(GetSysColorBrush(COLOR_BTNFACE));
        case WM_CTLCOLOREDIT:
        case WM_CTLCOLORLISTBOX:
            SetBkColor(reinterpret_cast<HDC>(wParam), GetSysColor(COLOR_WINDOW));
            SetTextColor(reinterpret_cast<HDC>(wParam), GetSysColor(COLOR_WINDOWTEXT));
            return reinterpret_cast<LRESULT>(GetSysColorBrush(COLOR_WINDOW));
        case WM_CTLCOLORSCROLLBAR:
            return reinterpret_cast<LRESULT>(GetSysColorBrush(COLOR_SCROLLBAR));
        default:
            return 0;
    }
}
