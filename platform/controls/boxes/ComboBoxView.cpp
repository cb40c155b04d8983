// The parts of a combo box: their places and their look.

#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/controls/boxes/ComboBox.h"
#include "platform/controls/boxes/ListBoxMessages.h"
#include "platform/controls/common/Face.h"

namespace controls {

// An owner-drawn box keeps a field height above 1 through a change of font, while other boxes take
// theirs anew from the font. Arrange runs in either case, so the window follows the new height.
void ComboBox::OnFont(WPARAM font) {
    for (const HWND part : {edit_, list_}) {
        ::SendMessage(part, WM_SETFONT, font, FALSE);
    }
    if (!IsOwnerDrawn() || fieldHeight_ <= 1) {
        fieldHeight_ = LineHeight() + Scale(2);
    }
    Arrange();
}

int ComboBox::ClosedHeight() const {
    // A field height of 20 with Scale(3) = 3 gives 26, and FieldRect takes the same 3 off at top
    // and bottom, which leaves exactly 20 again.
    return fieldHeight_ + 2 * Scale(3);
}

RECT ComboBox::FieldRect() const {
    RECT field = Client();
    const int frame = Scale(3);
    // A simple box has its list in the same client area, so the field must end with the closed
    // part.
    field.bottom = std::min<LONG>(field.bottom, ClosedHeight());
    // Texts begin where those of edits do; pictures keep the same distance on all sides.
    ::InflateRect(&field, IsOwnerDrawn() && !HasEdit() ? -frame : -Scale(1), -frame);
    if (!IsSimple()) {
        // The button's left edge replaces the right edge that was moved inwards above, so the
        // field and the button meet without a gap. With a client width of 120, Scale(1) = 1 and a
        // scroll bar 17 wide, both meet at 102.
        field.right = ButtonRect().left;
    }
    return field;
}

RECT ComboBox::ButtonRect() const {
    if (IsSimple()) {
        return {};
    }
    RECT button = Client();
    const int frame = Scale(1);
    ::InflateRect(&button, -frame, -frame);
    // In a box narrower than a scroll bar the button shrinks instead of reaching past the left
    // frame.
    button.left = std::max<LONG>(button.left, button.right - ::GetSystemMetrics(SM_CXVSCROLL));
    return button;
}

void ComboBox::Arrange() {
    RECT place{};
    ::GetWindowRect(Window(), &place);
    // Once the height is right this branch is skipped, which ends the round of resizing. Until
    // then nothing is placed, since the client area is still the old one.
    if (!IsSimple() && place.bottom - place.top != ClosedHeight()) {
        ::SetWindowPos(Window(), nullptr, 0, 0, place.right - place.left, ClosedHeight(),
                       SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
        return;  // comes here again by its new size
    }
    const RECT field = FieldRect();
    const auto move = [](HWND part, const RECT& to) {
        ::SetWindowPos(part, nullptr, to.left, to.top, std::max<LONG>(0, to.right - to.left),
                       std::max<LONG>(0, to.bottom - to.top), SWP_NOZORDER | SWP_NOACTIVATE);
    };
    if (edit_) {
        move(edit_, field);
    }
    if (IsSimple()) {
        const RECT client = Client();
        // Only a simple box places its list here, below the closed part and down to the bottom
        // edge.
        move(list_, {0, ClosedHeight() + Scale(2), client.right, client.bottom});
    }
}

// ---- painting ----

void ComboBox::Paint(HDC context) {
    RECT client = Client();
    if (IsSimple()) {
        const RECT below = {0, ClosedHeight(), client.right, client.bottom};
        ::FillRect(context, &below, ::GetSysColorBrush(COLOR_BTNFACE));
        // From here on the ground and the frame belong to the closed part alone.
        client.bottom = std::min<LONG>(client.bottom, ClosedHeight());
    }
    const HGDIOBJ formerFont = ::GetCurrentObject(context, OBJ_FONT);
    UseFont(context);
    const HBRUSH ground = AskColors(context, IsEnabled() ? WM_CTLCOLOREDIT : WM_CTLCOLORSTATIC);
    if (ground) {
        ::FillRect(context, &client, ground);
    }
    ::SetBkMode(context, TRANSPARENT);
    const FaceState state = {
        .isEnabled = IsEnabled(), .isHot = isHot_, .isPressed = isDropped_, .isFocused = HasKeyboard()};
    // With an edit, that child window shows the text itself.
    if (!HasEdit()) {
        PaintField(context, FieldRect());
    }
    if (!IsSimple()) {
        DrawArrow(context, ButtonRect(), ArrowDirection::Down, TextColor(state));
    }
    DrawFieldFrame(context, client, state);
    ::SelectObject(context, formerFont);
}

void ComboBox::PaintField(HDC context, RECT field) {
    const int index = Current();
    // Without a current row there is nothing for the parent to draw, so even an owner-drawn box
    // shows its prompt below.
    if (IsOwnerDrawn() && index >= 0) {
        PaintOwn(context, field, index);
        return;
    }
    CString text = ItemText(index);
    if (!IsEnabled()) {
        ::SetTextColor(context, ::GetSysColor(COLOR_GRAYTEXT));
    }
    if (index < 0) {
        text = prompt_;
        ::SetTextColor(context, ::GetSysColor(COLOR_GRAYTEXT));
    }
    // Where the text of an edit begins.
    field.left += Scale(3);
    ::DrawText(context, text, text.GetLength(), &field, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}

void ComboBox::PaintOwn(HDC context, const RECT& field, int index) {
    DRAWITEMSTRUCT order{};
    order.CtlType = ODT_COMBOBOX;
    order.CtlID = static_cast<UINT>(Id());
    order.itemID = static_cast<UINT>(index);
    order.itemAction = ODA_DRAWENTIRE;
    // ODS_COMBOBOXEDIT tells the parent that it draws the field and not a row of the list. The
    // field looks selected only while the list is closed.
    order.itemState = ODS_COMBOBOXEDIT | (HasFocus() && !isDropped_ ? ODS_SELECTED | ODS_FOCUS : 0) |
                      (IsEnabled() ? 0 : ODS_DISABLED);
    order.hwndItem = Window();
    order.hDC = context;
    order.rcItem = field;
    order.itemData = static_cast<ULONG_PTR>(ToList(LB_GETITEMDATA, static_cast<WPARAM>(index)));
    // Restoring undoes the clipping together with whatever the parent has selected into the
    // context or set there, so that the arrow and the frame come out right afterwards.
    const int saved = ::SaveDC(context);
    ::IntersectClipRect(context, field.left, field.top, field.right, field.bottom);
    ::SendMessage(Parent(), WM_DRAWITEM, order.CtlID, reinterpret_cast<LPARAM>(&order));
    ::RestoreDC(context, saved);
}

}  // namespace controls
