#include "platform/controls/boxes/DropList.h"

#include "platform/base/Geometry.h"

namespace controls {

LRESULT DropList::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_NCCREATE) {
        comboBox_ = static_cast<HWND>(reinterpret_cast<const CREATESTRUCT*>(lParam)->lpCreateParams);
    }
    return IsPopup() ? HandlePopup(message, wParam, lParam) : ListBox::Handle(message, wParam, lParam);
}

LRESULT DropList::HandlePopup(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
        case WM_MOUSEACTIVATE:
            return MA_NOACTIVATE;
        case WM_SHOWWINDOW:
            SetHot(-1);
            return 0;
        case WM_WINDOWPOSCHANGING:
            if (reinterpret_cast<const WINDOWPOS*>(lParam)->flags & SWP_SHOWWINDOW) {
                ::GetCursorPos(&pointer_);
            }
            return ListBox::Handle(message, wParam, lParam);
        case WM_MOUSEMOVE:
            FollowMouse(point);
            return 0;
        case WM_KEYDOWN:
        case WM_CHAR:
            ::GetCursorPos(&pointer_);
            if (message == WM_CHAR || wParam != VK_RETURN) {
                return ListBox::Handle(message, wParam, lParam);
            }
            if (Hot() >= 0) {
                ActOnItem(Hot());
            }
            return 0;
        case LB_SETCURSEL:
            // What is typed into the box counts, and no longer what the mouse has marked before.
            if (Hot() >= 0) {
                SetHot(-1);
                ::GetCursorPos(&pointer_);
            }
            return ListBox::Handle(message, wParam, lParam);
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
        case WM_RBUTTONDOWN:
        case WM_MBUTTONDOWN:
            OnPress(point, message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK);
            return 0;
        case WM_LBUTTONUP:
            if (const int item = ItemAt(point); item >= 0) {
                SelectOnly(item);
                Notify(LBN_SELCHANGE);
            }
            return 0;
        case WM_CAPTURECHANGED:
            if (!isScrolling_) {
                Notify(LBN_SELCANCEL);
            }
            return 0;
        default:
            return ListBox::Handle(message, wParam, lParam);
    }
}

/// The mark stays where the keyboard put it until the pointer goes to a row. One that rests there, and is told of since
/// the list has come up or scrolled under it, marks nothing.
void DropList::FollowMouse(POINT point) {
    POINT pointer = point;
    ::ClientToScreen(Window(), &pointer);
    const bool isResting = pointer.x == pointer_.x && pointer.y == pointer_.y;
    if (const int item = ItemAt(point); item >= 0 && !isResting) {
        pointer_ = {-1, -1};
        SetHot(item);
    }
}

void DropList::OnPress(POINT point, bool isLeft) {
    type_ahead::Forget();
    const RECT client = Client();
    if (::PtInRect(&client, point)) {
        return;
    }
    const HWND window = Window();
    ::ClientToScreen(window, &point);
    const LPARAM place = MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y));
    RECT frame{};
    ::GetWindowRect(window, &frame);
    if (!::PtInRect(&frame, point)) {
        Notify(LBN_SELCANCEL);
        return;
    }
    if (!isLeft) {
        return;
    }
    // The scroll bar follows the mouse by itself, and then the list has it again.
    const auto hit = static_cast<WPARAM>(::SendMessage(window, WM_NCHITTEST, 0, place));
    isScrolling_ = true;
    ::SendMessage(window, WM_NCLBUTTONDOWN, hit, place);
    if (::IsWindowVisible(window)) {
        ::SetCapture(window);
    }
    isScrolling_ = false;
}

void DropList::ActOnItem(int item) {
    // As a click does: the list has done its work then.
    if (item != kSelf) {
        SelectOnly(item);
        Notify(LBN_SELCHANGE);
    }
}

ListBox::Identity DropList::Self() const {
    return {ODT_COMBOBOX, static_cast<UINT>(::GetDlgCtrlID(comboBox_)), comboBox_};
}

bool DropList::IsActive() const {
    const HWND focus = ::GetFocus();
    return IsPopup() || focus == comboBox_ || ::IsChild(comboBox_, focus);
}

}  // namespace controls
