// How a combo box opens and closes its list, and what the user does with both.

#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/controls/boxes/ComboBox.h"
#include "platform/controls/boxes/ListBoxMessages.h"
#include "platform/controls/common/TypeAhead.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/windows/input/HeldKeys.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

// Opens the list of a drop-down kind. The parent is told first, since it may fill the list only
// then; the selection, the text and the place are therefore taken after the notice.
void ComboBox::DropDown() {
    if (isDropped_ || IsSimple()) {
        return;
    }
    // Copied because the handler of the notice may destroy the box.
    const HWND window = Window();
    Notify(CBN_DROPDOWN);
    // The box itself may be hidden behind a face that its parent draws.
    if (!::IsWindow(window) || !::IsWindowVisible(::GetAncestor(window, GA_ROOT))) {
        return;
    }
    if (HasEdit()) {
        FollowEdit(true);
    }
    // What CloseUp compares with, and puts back when the user cancels.
    selectionBefore_ = Current();
    textBefore_ = windows::TextOf(edit_);
    isDropped_ = true;
    Invalidate();
    ::SetWindowLongPtr(list_, GWLP_HWNDPARENT, reinterpret_cast<LONG_PTR>(::GetAncestor(window, GA_ROOT)));
    // As the box is now: it may have been mirrored since it was made.
    const LONG direction = ::GetWindowLong(window, GWL_EXSTYLE) & LONG{WS_EX_LAYOUTRTL};
    ::SetWindowLong(list_, GWL_EXSTYLE, (::GetWindowLong(list_, GWL_EXSTYLE) & ~LONG{WS_EX_LAYOUTRTL}) | direction);
    // Depends on the rows and their heights, so it cannot be worked out before the parent had its
    // chance to fill the list.
    const RECT place = ListPlace();
    ::SetWindowPos(list_, HWND_TOPMOST, place.left, place.top, place.right - place.left, place.bottom - place.top,
                   SWP_NOACTIVATE | SWP_SHOWWINDOW);
    ToList(LB_SETCARETINDEX, static_cast<WPARAM>(selectionBefore_));
    ::SetCapture(list_);
    KeepPointer(list_);
}

void ComboBox::TakeMarked() {
    if (isDropped_) {
        // Sent without isKeying_, so a change that the list reports closes it as a click does. The
        // call below then finds it closed and returns; it does the closing if no change was
        // reported.
        ToList(WM_KEYDOWN, VK_RETURN);
    }
    CloseUp(Ending::Chosen);
}

void ComboBox::CloseUp(Ending ending) {
    if (!isDropped_) {
        return;
    }
    // Cleared before anything else, so a call that comes back through the released capture or
    // through a notice returns at once.
    isDropped_ = false;
    if (::GetCapture() == list_) {
        ::ReleaseCapture();
    }
    ::ShowWindow(list_, SW_HIDE);
    ::SetWindowLongPtr(list_, GWLP_HWNDPARENT, 0);
    Invalidate();
    // Say the list opened on row 2 and the keys went to row 5. Cancelled puts row 2 back and sends
    // CBN_SELENDCANCEL, CBN_CLOSEUP and CBN_SELCHANGE. Left keeps row 5 and sends CBN_SELENDOK and
    // CBN_CLOSEUP.
    const bool isChanged = Current() != selectionBefore_;
    const bool isRestored = ending == Ending::Cancelled && isChanged;
    if (isRestored) {
        ToList(LB_SETCURSEL, static_cast<WPARAM>(selectionBefore_));
        ShowInEdit(textBefore_);
    }
    const HWND window = Window();
    const bool isTaken = ending == Ending::Chosen || (ending == Ending::Left && isChanged);
    // The window is checked before each notice, as the handler of the one before may have
    // destroyed it.
    for (const int code : {isTaken ? CBN_SELENDOK : CBN_SELENDCANCEL, CBN_CLOSEUP}) {
        if (::IsWindow(window)) {
            Notify(code);
        }
    }
    // The parent has heard of every row that the keys passed.
    if (isRestored && ::IsWindow(window)) {
        Notify(CBN_SELCHANGE);
    }
}

RECT ComboBox::ListPlace() const {
    RECT field{};
    ::GetWindowRect(Window(), &field);
    if (IsSimple()) {
        return field;
    }
    const int count = static_cast<int>(ToList(LB_GETCOUNT));
    const int border = 2;
    int height = 0;
    // An empty list still gets the height of one row. Heights are added row by row because
    // owner-drawn rows may differ.
    for (int row = 0; row < std::clamp(count, 1, mostRows_); ++row) {
        height += static_cast<int>(ToList(LB_GETITEMHEIGHT, static_cast<WPARAM>(row)));
    }
    height += border;
    if (HasStyle(CBS_NOINTEGRALHEIGHT)) {
        // The program's height includes the field: 200 with a closed height of 24 leaves 176 for
        // the list.
        height = std::max(droppedHeight_ - ClosedHeight(), border);
    }
    const int width = std::max(droppedWidth_, static_cast<int>(field.right - field.left));

    MONITORINFO monitor{};
    monitor.cbSize = sizeof monitor;
    ::GetMonitorInfo(::MonitorFromWindow(Window(), MONITOR_DEFAULTTONEAREST), &monitor);
    const RECT& screen = monitor.rcWork;
    // Above only when it does not fit below and there is more room.
    const int below = screen.bottom - field.bottom;
    const int above = field.top - screen.top;
    // A list 300 high with 200 below and 500 above opens above. With only 150 above it stays below
    // and is cut to fit.
    const bool isBelow = height <= below || below >= above;
    const int room = isBelow ? below : above;
    if (height > room) {
        // Keeps the division valid if the list gives no usable height. With room for 200, a border
        // of 2 and rows of 16, 12 whole rows fit and the height becomes 194.
        const int row = std::max(1, static_cast<int>(ToList(LB_GETITEMHEIGHT)));
        height = std::max(1, (room - border) / row) * row + border;
    }
    // Moves the list left until its right edge fits. If it is wider than the screen, the left edge
    // wins.
    const int left = std::max(std::min(field.left, screen.right - width), screen.left);
    const int top = isBelow ? field.bottom : field.top - height;
    return {left, top, left + width, top + height};
}

// ---- screen readers ----

AccessibleItem ComboBox::DescribeItem(int) {
    AccessibleItem self;
    if (!IsSimple()) {
        self.state = STATE_SYSTEM_HASPOPUP | (isDropped_ ? STATE_SYSTEM_EXPANDED : STATE_SYSTEM_COLLAPSED);
        self.action = isDropped_ ? u"Close" : u"Open";
    }
    return self;
}

void ComboBox::ActOnItem(int) {
    if (isDropped_) {
        CloseUp(Ending::Left);
    } else {
        DropDown();
    }
}

// ---- keyboard ----

LRESULT ComboBox::OnKey(UINT message, WPARAM key, LPARAM lParam) {
    type_ahead::NoteKey(key);
    // Alt with an arrow arrives as WM_SYSKEYDOWN. F4 counts only without Alt, so Alt+F4 goes on to
    // the default handling, which closes the window.
    const bool isToggle = message == WM_SYSKEYDOWN ? key == VK_UP || key == VK_DOWN : key == VK_F4;
    if (isToggle) {
        if (windows::IsSpent(key, HIWORD(lParam))) {
            return 0;
        }
        if (isDropped_) {
            TakeMarked();
        } else {
            DropDown();
        }
        return 0;
    }
    if (message == WM_SYSKEYDOWN) {
        return Default(message, key, lParam);
    }
    if (key == VK_RETURN) {
        TakeMarked();
        return 0;
    }
    if (key == VK_ESCAPE) {
        CloseUp(Ending::Cancelled);
        return 0;
    }
    if (HasEdit() && Current() < 0) {
        FollowEdit(true);  // the keys go on from what is written
    }
    // Lets OnListNotice keep the list open while the keys pass from row to row.
    isKeying_ = true;
    ToList(message, key, lParam);
    isKeying_ = false;
    return 0;
}

void ComboBox::OnFocus(bool hasFocus) {
    // The edit takes the focus, and its own EN_SETFOCUS and EN_KILLFOCUS lead to the notices, so
    // none are sent from here.
    if (HasEdit()) {
        if (hasFocus) {
            ::SetFocus(edit_);
            ::SendMessage(edit_, EM_SETSEL, 0, -1);
        }
        return;
    }
    FollowFocus(Window(), hasFocus);
    if (!hasFocus) {
        CloseUp(Ending::Left);
    }
    if (::IsWindow(Window())) {
        Invalidate();
        Notify(hasFocus ? CBN_SETFOCUS : CBN_KILLFOCUS);
    }
}

// ---- mouse ----

void ComboBox::OnMouseDown() {
    type_ahead::Forget();
    if (HasKeyboard() || windows::FocusByPress(Window(), HasEdit() ? edit_ : Window())) {
        DropDown();
    }
}

void ComboBox::SetHot(bool isHot) {
    if (isHot_ == isHot) {
        return;
    }
    isHot_ = isHot;
    if (isHot) {
        // The system reports the mouse leaving only once per request, so each entry asks anew.
        TRACKMOUSEEVENT leave = {sizeof leave, TME_LEAVE, Window(), 0};
        ::TrackMouseEvent(&leave);
    }
    Invalidate();
}

void ComboBox::OnWheel(WPARAM wParam, LPARAM lParam) {
    if (isDropped_) {
        ToList(WM_MOUSEWHEEL, wParam, lParam);
        return;
    }
    // One row a notch.
    const int steps = wheel_.Turn(wParam, 1);
    if (steps != 0) {
        // Taking the way of the arrow keys makes the wheel select and notify just as they do.
        OnKey(WM_KEYDOWN, steps > 0 ? VK_DOWN : VK_UP, 0);
    }
}

}  // namespace controls
