/*
 * Ties windows to their objects and answers the messages that all controls treat alike. The
 * window's extra bytes point to the object, which owns itself from Adopt until WM_NCDESTROY.
 * Dispatch looks the object up and offers each message to HandleShared first, then to the derived
 * class's Handle if that returns false. Notify and AskColors lead the other way: they send to the
 * parent and wait for it, and the window may be gone when they return.
 */
#include "platform/controls/common/Control.h"

#include "platform/controls/common/ControlAccessible.h"
#include "platform/controls/common/Face.h"

namespace controls {

void Control::Adopt(std::shared_ptr<Control> control) {
    // Taken beforehand, since the last line moves `control` into the very object it points to.
    Control* const object = control.get();
    ::SetWindowLongPtr(object->window_, 0, reinterpret_cast<LONG_PTR>(object));
    // This circle keeps the object alive without any other owner; Dispatch breaks it.
    object->self_ = std::move(control);
}

LRESULT Control::Dispatch(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* const control = reinterpret_cast<Control*>(::GetWindowLongPtr(window, 0));
    // Windows sends some messages before WM_NCCREATE, when there is no object yet.
    if (!control) {
        return ::DefWindowProc(window, message, wParam, lParam);
    }
    // A handler may destroy its window, and the nested WM_NCDESTROY drops `self_`. This second
    // hold keeps the object until the outer call returns.
    const std::shared_ptr<Control> alive = control->self_;
    // Handlers can thus take the left arrow as backward in both directions; AsPressed gives back
    // the real key.
    if (message == WM_KEYDOWN && control->ReadsToTheLeft()) {
        wParam = OtherWay(wParam);
    }
    LRESULT result = 0;
    if (!control->HandleShared(message, wParam, lParam, result)) {
        result = control->Handle(message, wParam, lParam);
    }
    // Comes last, so that the control's handler still finds its window tied to the object.
    if (message == WM_NCDESTROY) {
        ::SetWindowLongPtr(window, 0, 0);
        control->self_.reset();
    }
    return result;
}

bool Control::HasBorder(HWND window) {
    return (::GetWindowLong(window, GWL_STYLE) & static_cast<LONG>(WS_BORDER)) != 0 ||
           (::GetWindowLong(window, GWL_EXSTYLE) & static_cast<LONG>(WS_EX_CLIENTEDGE)) != 0;
}

void Control::PaintBorder() const {
    // A window context has its origin at the window's corner, so a window at (40, 30) to (140, 90)
    // becomes (0, 0) to (100, 60).
    RECT border{};
    ::GetWindowRect(window_, &border);
    ::OffsetRect(&border, -border.left, -border.top);
    const HDC context = ::GetWindowDC(window_);
    DrawFieldFrame(context, border, {.isEnabled = IsEnabled(), .isFocused = HasFocus()});
    ::ReleaseDC(window_, context);
}

// For focus and enabling this only adds the border and returns false, so that the control hears of
// the change too.
bool Control::HandleShared(UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result) {
    switch (message) {
        case WM_NCPAINT:
            // The control goes first; the border is drawn over its frame.
            result = Handle(message, wParam, lParam);
            if (HasBorder(window_)) {
                PaintBorder();
            }
            return true;
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
        case WM_ENABLE:
            if (HasBorder(window_)) {
                // By message, since programs may draw another border.
                ::SendMessage(window_, WM_NCPAINT, 1, 0);
            }
            return false;
        case WM_PAINT: {
            PAINTSTRUCT paint;
            Paint(::BeginPaint(window_, &paint));
            ::EndPaint(window_, &paint);
            return true;
        }
        // Nothing has erased the given context, so the background is asked for before painting.
        case WM_PRINTCLIENT:
            ::SendMessage(window_, WM_ERASEBKGND, wParam, 0);
            Paint(reinterpret_cast<HDC>(wParam));
            return true;
        case WM_ERASEBKGND:
            Erase(reinterpret_cast<HDC>(wParam));
            result = TRUE;
            return true;
        case WM_SETREDRAW:
            // What changed meanwhile marked nothing. Programs redraw the client area at most, so the scroll bars of
            // long lists would be missing.
            result = Default(message, wParam, lParam);
            if (wParam) {
                ::RedrawWindow(window_, nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN);
            }
            return true;
        case WM_GETOBJECT:
            if (lParam != OBJID_CLIENT || !Items()) {
                return false;
            }
            // Points to the items but shares ownership with `self_`. It is passed on as a weak
            // pointer, so a screen reader cannot prolong the control's life.
            result = AnswerWithItems(window_, std::shared_ptr<AccessibleItems>(self_, Items()));
            return true;
        case WM_SETFONT:
            font_ = reinterpret_cast<HFONT>(wParam);
            // The font is stored by now, so the control can measure its rows with the new one.
            Handle(message, wParam, lParam);
            if (LOWORD(static_cast<DWORD_PTR>(lParam))) {
                Invalidate();
            }
            return true;
        case WM_GETFONT:
            result = reinterpret_cast<LRESULT>(font_);
            return true;
        default:
            return false;
    }
}

RECT Control::Client() const {
    RECT client{};  // empty when the parent has ended the window in the middle of painting
    ::GetClientRect(window_, &client);
    return client;
}

void Control::UseFont(HDC context) const {
    ::SelectObject(context, font_ ? font_ : ::GetStockObject(SYSTEM_FONT));
}

int Control::LineHeight() const {
    const HDC context = ::GetDC(window_);
    UseFont(context);
    TEXTMETRIC metrics{};
    ::GetTextMetrics(context, &metrics);
    ::ReleaseDC(window_, context);
    return metrics.tmHeight;
}

void Control::Invalidate() {
    ::InvalidateRect(window_, nullptr, TRUE);
}

void Control::Invalidate(const RECT& part) {
    ::InvalidateRect(window_, &part, TRUE);
}

void Control::Notify(int code) const {
    ::SendMessage(Parent(), WM_COMMAND, MAKEWPARAM(Id(), code), reinterpret_cast<LPARAM>(window_));
}

LRESULT Control::Notify(NMHDR& header, int code) const {
    // `header` is the start of the caller's larger record, so the parent gets the address of the
    // whole and can write answers into it.
    header = {window_, static_cast<UINT_PTR>(Id()), static_cast<UINT>(code)};
    return ::SendMessage(Parent(), WM_NOTIFY, header.idFrom, reinterpret_cast<LPARAM>(&header));
}

LRESULT Control::Notify(int code, std::nullptr_t) const {
    NMHDR header;
    return Notify(header, code);
}

// Children count from 1 here and 0 is the control: item 4 becomes 5, and -1 becomes 0.
void Control::Announce(DWORD event, int item) const {
    ::NotifyWinEvent(event, window_, OBJID_CLIENT, item + 1);
}

HBRUSH Control::AskColors(HDC context, UINT message) const {
    return reinterpret_cast<HBRUSH>(
        ::SendMessage(Parent(), message, reinterpret_cast<WPARAM>(context), reinterpret_cast<LPARAM>(window_)));
}

}  // namespace controls
