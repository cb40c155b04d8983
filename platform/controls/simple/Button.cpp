/*
 * One window class acts as push button, check box, radio button, group box or owner-drawn button,
 * chosen by the type bits of its style. Mouse and Space take the same path: a press sets isHeld_
 * and isPushed_, and OnMouseUp clears both and calls Click if the button was still pushed. Click
 * changes the check of the automatic kinds and then tells the parent. Losing the capture, the
 * focus or the enabled state ends a press without a click. Paint chooses the drawing by kind, and
 * Redraw has it done before it returns.
 */
#include "platform/controls/simple/Button.h"

#include <utility>

#include "platform/base/Geometry.h"
#include "platform/controls/dialogs/DialogData.h"

namespace controls {

namespace {

constexpr int kMarkSize = 14;
constexpr int kMarkGap = 6;
constexpr int kGroupTextInset = 9;

// Longer class names are cut to 15 characters and still differ from the short name of the dialog
// class. A null window has no name and gives false.
bool IsDialog(HWND window) {
    constexpr int kLongest = 16;
    WCHAR name[kLongest] = u"";
    return ::GetClassName(window, name, kLongest) && std::u16string_view(name) == WC_DIALOG;
}

// BS_CENTER is BS_LEFT and BS_RIGHT together, so it serves as the mask as well as a case. With
// neither bit set the caller's usual alignment holds.
UINT HorizontalAlignment(DWORD style, UINT usual) {
    switch (style & BS_CENTER) {
        case BS_LEFT:
            return DT_LEFT;
        case BS_RIGHT:
            return DT_RIGHT;
        case BS_CENTER:
            return DT_CENTER;
        default:
            return usual;
    }
}

}  // namespace

LRESULT Button::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_GETDLGCODE:
            return DialogCode();
        case WM_NCHITTEST:
            // What stands in a group box is reached through it.
            return Kind() == BS_GROUPBOX ? HTTRANSPARENT : Default(message, wParam, lParam);
        case WM_SETTEXT: {
            // The new text has to be stored before the redraw, which reads it.
            const LRESULT result = Default(message, wParam, lParam);
            Redraw();
            return result;
        }
        case WM_ENABLE:
            if (!wParam) {
                // With isHeld_ cleared, the release of a press that was under way no longer
                // clicks.
                isHeld_ = isPushed_ = isHot_ = false;
            }
            Redraw();
            return 0;

        case WM_LBUTTONDBLCLK:
            // These report the double click and take no press, so the release after it does
            // nothing. For the others the second press counts like the first, and a quick user
            // loses no click.
            if (HasStyle(BS_NOTIFY) || IsRadio() || Kind() == BS_OWNERDRAW) {
                Notify(BN_DBLCLK);
                return 0;
            }
            OnMouseDown();
            return 0;
        case WM_LBUTTONDOWN:
            OnMouseDown();
            return 0;
        case WM_MOUSEMOVE:
            OnMouseMove({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
            return 0;
        case WM_MOUSELEAVE:
            isHot_ = false;
            Redraw();
            return 0;
        case WM_LBUTTONUP:
            OnMouseUp();
            return 0;
        case WM_CAPTURECHANGED:
            isHeld_ = false;
            SetPushed(false);
            return 0;

        case WM_KEYDOWN:
        case WM_KEYUP:
            OnKey(message == WM_KEYDOWN, wParam);
            return 0;
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
            OnFocus(message == WM_SETFOCUS);
            return 0;

        case BM_GETCHECK:
            return check_;
        case BM_SETCHECK:
            SetCheck(static_cast<UINT>(wParam));
            return 0;
        case BM_GETSTATE:
            // The check takes the lowest two bits and the other flags lie above it: checked and
            // pushed without the focus is 1 | 4 = 5.
            return check_ | (isPushed_ ? BST_PUSHED : 0) | (HasFocus() ? BST_FOCUS : 0);
        case BM_SETSTATE:
            SetPushed(wParam != 0);
            return 0;
        case BM_SETSTYLE: {
            // Button styles fill the low word; the high word holds window styles such as
            // WS_VISIBLE and WS_TABSTOP, which must survive the change.
            const DWORD former = Style() & 0xFFFF0000;
            ::SetWindowLong(Window(), GWL_STYLE, static_cast<LONG>(former | (wParam & 0xFFFF)));
            if (LOWORD(static_cast<DWORD_PTR>(lParam))) {
                Redraw();
            }
            return 0;
        }
        case BM_CLICK:
            // As a user's click would, with all that listens to the mouse.
            ::SendMessage(Window(), WM_LBUTTONDOWN, 0, 0);
            ::SendMessage(Window(), WM_LBUTTONUP, 0, 0);
            return 0;
        case BM_GETIMAGE:
            return reinterpret_cast<LRESULT>(picture_);
        case BM_SETIMAGE: {
            // The picture belongs to the program, which gets the former handle back and can delete
            // it; the button itself frees neither.
            const LRESULT former = reinterpret_cast<LRESULT>(picture_);
            picture_ = reinterpret_cast<HANDLE>(lParam);
            Redraw();
            return former;
        }
        default:
            return Default(message, wParam, lParam);
    }
}

// The dialog manager finds the default button and the radio buttons by these answers, and
// ClearGroup relies on DLGC_RADIOBUTTON too. A group box answers as static so that it doesn't
// count as a button.
UINT Button::DialogCode() const {
    switch (Kind()) {
        case BS_DEFPUSHBUTTON:
            return DLGC_BUTTON | DLGC_DEFPUSHBUTTON;
        case BS_PUSHBUTTON:
            return DLGC_BUTTON | DLGC_UNDEFPUSHBUTTON;
        case BS_RADIOBUTTON:
        case BS_AUTORADIOBUTTON:
            return DLGC_BUTTON | DLGC_RADIOBUTTON;
        case BS_GROUPBOX:
            return DLGC_STATIC;
        default:
            return DLGC_BUTTON;
    }
}

FaceState Button::State() const {
    return {.isEnabled = IsEnabled(),
            .isHot = isHot_,
            .isPressed = isPushed_,
            .isFocused = HasFocus(),
            .isDefault = Kind() == BS_DEFPUSHBUTTON};
}

// ---- input ----

void Button::OnMouseDown() {
    if (Kind() == BS_GROUPBOX) {
        return;
    }
    press_.Begin(Window());
    // Set before SetFocus, which runs other windows' handlers before it returns. If one of them
    // disables the button or takes the capture, isHeld_ is false again and the button isn't shown
    // as pushed.
    isHeld_ = true;
    ::SetFocus(Window());
    if (isHeld_) {
        SetPushed(true);
    }
}

void Button::OnMouseMove(POINT point) {
    const RECT client = Client();
    // During a press the button follows the pointer: up when it leaves, down when it comes back.
    // Hot tracking waits until the press is over.
    if (isHeld_) {
        SetPushed(::PtInRect(&client, point));
        return;
    }
    if (!isHot_) {
        isHot_ = true;
        // Windows reports the leaving once per request, so each entry asks anew; WM_MOUSELEAVE
        // clears isHot_ and so allows the next request.
        TRACKMOUSEEVENT leave = {sizeof leave, TME_LEAVE, Window(), 0};
        ::TrackMouseEvent(&leave);
        Redraw();
    }
}

void Button::OnMouseUp() {
    // Reached without a press after a cancelled one or after a reported double click.
    if (!isHeld_) {
        return;
    }
    // Kept before the flags are cleared, since it tells whether the pointer was inside at the end.
    const bool isClick = isPushed_;
    isHeld_ = false;
    press_.End();
    SetPushed(false);
    // Click comes last: the parent's handler finds the button up again, and nothing here touches
    // the button after it.
    if (isClick) {
        Click();
    }
}

void Button::OnKey(bool isDown, WPARAM key) {
    if (key != VK_SPACE) {
        return;
    }
    // Key repeat sends more of these while Space is down; SetPushed ignores a state it already
    // has, so they don't redraw.
    if (isDown) {
        isHeld_ = true;
        SetPushed(true);
    } else {
        OnMouseUp();
    }
}

void Button::OnFocus(bool hasFocus) {
    // Moving the focus away during a press cancels it, so a later release of Space doesn't click.
    if (!hasFocus && std::exchange(isHeld_, false)) {
        press_.End();
        SetPushed(false);
    }
    // Enter presses the button in focus, so it is the one that is marked, also after a click.
    if (const HWND parent = ::GetParent(Window()); IsDialog(parent)) {
        MoveDefaultMark(parent, hasFocus ? nullptr : Window(), hasFocus ? Window() : nullptr);
    }
    Redraw();
    if (HasStyle(BS_NOTIFY)) {
        Notify(hasFocus ? BN_SETFOCUS : BN_KILLFOCUS);
    }
}

// ---- state ----

void Button::SetPushed(bool isPushed) {
    if (isPushed_ != isPushed) {
        isPushed_ = isPushed;
        Redraw();
    }
}

void Button::SetCheck(UINT check) {
    const DWORD kind = Kind();
    const bool hasThird = kind == BS_3STATE || kind == BS_AUTO3STATE || kind == BS_OWNERDRAW;
    // Values above 2 become checked, and so does the third state where the kind has none: 2 stays
    // 2 for BS_AUTO3STATE but becomes 1 for BS_AUTOCHECKBOX.
    check = check > BST_INDETERMINATE || (check == BST_INDETERMINATE && !hasThird) ? BST_CHECKED : check;
    if (IsRadio()) {
        // Tab goes to the chosen one of a group.
        const DWORD style = Style();
        ::SetWindowLong(Window(), GWL_STYLE,
                        static_cast<LONG>(check == BST_CHECKED ? style | WS_TABSTOP : style & ~WS_TABSTOP));
    }
    // Setting the same check again neither redraws nor announces anything.
    if (check_ != check) {
        check_ = check;
        Redraw();
        Announce(EVENT_OBJECT_STATECHANGE, kSelf);
    }
}

// The check changes before BN_CLICKED goes out, so a handler that asks for it gets the new one.
// The kinds that aren't automatic keep their check here; the program sets it with BM_SETCHECK.
void Button::Click() {
    switch (Kind()) {
        case BS_AUTOCHECKBOX:
            SetCheck(check_ == BST_CHECKED ? BST_UNCHECKED : BST_CHECKED);
            break;
        case BS_AUTO3STATE:
            // Runs 0, 1, 2 and back to 0.
            SetCheck(check_ == BST_INDETERMINATE ? BST_UNCHECKED : check_ + 1);
            break;
        case BS_AUTORADIOBUTTON:
            // The others are cleared first, so two buttons of a group aren't checked at the same
            // time.
            ClearGroup();
            SetCheck(BST_CHECKED);
            break;
        default:
            break;
    }
    Notify(BN_CLICKED);
}

// Walks the group, which leads round in a circle, until it is back at this button or finds
// nothing. Each control is asked for its dialog code because a group may also hold others than
// radio buttons, and those keep their check.
void Button::ClearGroup() {
    const HWND dialog = Parent();
    HWND other = ::GetNextDlgGroupItem(dialog, Window(), FALSE);
    while (other && other != Window()) {
        if (::SendMessage(other, WM_GETDLGCODE, 0, 0) & DLGC_RADIOBUTTON) {
            ::SendMessage(other, BM_SETCHECK, BST_UNCHECKED, 0);
        }
        other = ::GetNextDlgGroupItem(dialog, other, FALSE);
    }
}

void Button::Redraw() {
    // A hidden button needs no painting now; it is painted when it is shown.
    if (!::IsWindowVisible(Window())) {
        return;
    }
    // At once: who answers a click with long work has shown the press before it.
    ::RedrawWindow(Window(), nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW);
}

// ---- screen readers ----

LONG Button::SelfRole() const {
    switch (Kind()) {
        case BS_CHECKBOX:
        case BS_AUTOCHECKBOX:
        case BS_3STATE:
        case BS_AUTO3STATE:
            return ROLE_SYSTEM_CHECKBUTTON;
        case BS_RADIOBUTTON:
        case BS_AUTORADIOBUTTON:
            return ROLE_SYSTEM_RADIOBUTTON;
        case BS_GROUPBOX:
            return ROLE_SYSTEM_GROUPING;
        default:
            return ROLE_SYSTEM_PUSHBUTTON;
    }
}

// The number is ignored: ItemCount is 0, so the button itself is what gets described.
AccessibleItem Button::DescribeItem(int) {
    const LONG state = check_ == BST_CHECKED         ? STATE_SYSTEM_CHECKED
                       : check_ == BST_INDETERMINATE ? STATE_SYSTEM_MIXED
                                                     : 0;
    const LONG role = SelfRole();
    const LPCTSTR action = role == ROLE_SYSTEM_GROUPING     ? u""
                           : role == ROLE_SYSTEM_PUSHBUTTON ? u"Press"
                           : check_ == BST_CHECKED          ? u"Uncheck"
                                                            : u"Check";
    return {.state = state | (isPushed_ ? STATE_SYSTEM_PRESSED : 0), .action = action};
}

// ---- painting ----

void Button::Paint(HDC context) {
    const RECT client = Client();
    // Put back at the end, so that the font chosen here doesn't stay in the caller's context.
    const HGDIOBJ formerFont = ::GetCurrentObject(context, OBJ_FONT);
    UseFont(context);
    if (Kind() == BS_OWNERDRAW) {
        PaintOwn(context, ODA_DRAWENTIRE);
    } else if (Kind() == BS_GROUPBOX) {
        PaintGroup(context, client);
    } else if (IsPush() || HasStyle(BS_PUSHLIKE)) {
        PaintPush(context, client);
    } else {
        PaintMarked(context, client);
    }
    ::SelectObject(context, formerFont);
}

void Button::PaintPush(HDC context, const RECT& client) {
    ::FillRect(context, &client, AskColors(context, WM_CTLCOLORBTN));
    FaceState state = State();
    // A check box or radio button that looks like a push button shows its check by staying down,
    // in the third state too.
    state.isPressed = state.isPressed || (HasStyle(BS_PUSHLIKE) && check_ != BST_UNCHECKED);
    DrawButtonFace(context, client, state);
    RECT content = client;
    ::InflateRect(&content, -Scale(6), -Scale(4));
    ::SetTextColor(context, TextColor(state));
    PaintContent(context, content, true);
    if (state.isFocused) {
        RECT focus = client;
        ::InflateRect(&focus, -Scale(3), -Scale(3));
        DrawFocusMark(context, focus);
    }
}

// BS_VCENTER is BS_TOP and BS_BOTTOM together, and without either bit the mark is centred.
// Unscaled, in a client 20 high, the mark is 14 and the room 6, so it starts at 3, at 1 with
// BS_TOP and at 5 with BS_BOTTOM. In a client lower than the mark it shrinks to the height.
RECT Button::MarkRect(const RECT& client) const {
    const int size = std::min<int>(Scale(kMarkSize), client.bottom - client.top);
    const int x = HasStyle(BS_LEFTTEXT) ? client.right - size : client.left;
    const DWORD vertical = Style() & BS_VCENTER;
    const int room = client.bottom - client.top - size;
    const int y = client.top + (vertical == BS_TOP ? Scale(1) : vertical == BS_BOTTOM ? room - Scale(1) : room / 2);
    return {x, y, x + size, y + size};
}

void Button::PaintMarked(HDC context, const RECT& client) {
    const HBRUSH ground = AskColors(context, WM_CTLCOLORSTATIC);
    if (ground) {
        ::FillRect(context, &client, ground);
    }
    const FaceState state = State();
    const RECT mark = MarkRect(client);
    if (IsRadio()) {
        DrawRadioMark(context, mark, check_ == BST_CHECKED, state);
    } else {
        DrawCheckMark(context, mark, static_cast<int>(check_), state);
    }

    RECT content = client;
    if (HasStyle(BS_LEFTTEXT)) {
        content.right = mark.left - Scale(kMarkGap);
    } else {
        content.left = mark.right + Scale(kMarkGap);
    }
    // Otherwise the text keeps the colour that the parent may have set when it was asked for the
    // ground.
    if (!state.isEnabled) {
        ::SetTextColor(context, TextColor(state));
    }
    PaintContent(context, content, false);
}

void Button::PaintGroup(HDC context, const RECT& client) {
    const HBRUSH ground = AskColors(context, WM_CTLCOLORSTATIC);
    const CString text = Text();
    RECT label = {0, 0, client.right - 2 * Scale(kGroupTextInset), 0};
    if (text.IsEmpty()) {
        // The font's height stands in for the missing label, so the frame starts as low as that of
        // a captioned box beside it.
        TEXTMETRIC metrics;
        ::GetTextMetrics(context, &metrics);
        label.right = 0;
        label.bottom = metrics.tmHeight;
    } else {
        ::DrawText(context, text.GetString(), text.GetLength(), &label, DT_SINGLELINE | DT_CALCRECT);
    }
    const int height = label.bottom;
    ::OffsetRect(&label, Scale(kGroupTextInset), 0);

    RECT frame = client;
    // The upper line runs through the middle of the label: with a label 16 high it lies 8 below
    // the top.
    frame.top += height / 2;
    DrawFieldFrame(context, frame, {.isEnabled = false});
    if (text.IsEmpty()) {
        return;
    }
    // The ground covers the line behind the label, so this has to come after the frame and before
    // the text. Without a brush the line stays.
    RECT gap = label;
    ::InflateRect(&gap, Scale(3), 0);
    if (ground) {
        ::FillRect(context, &gap, ground);
    }
    if (!IsEnabled()) {
        ::SetTextColor(context, ::GetSysColor(COLOR_GRAYTEXT));
    }
    ::SetBkMode(context, TRANSPARENT);
    ::DrawText(context, text.GetString(), text.GetLength(), &label, DT_SINGLELINE | DT_END_ELLIPSIS);
}

void Button::PaintOwn(HDC context, UINT action) {
    // Gives the parent its chance to set colours in the context before it draws; the brush isn't
    // used, as the parent fills the ground itself.
    AskColors(context, WM_CTLCOLORBTN);
    DRAWITEMSTRUCT item{};
    item.CtlType = ODT_BUTTON;
    item.CtlID = static_cast<UINT>(Id());
    item.itemAction = action;
    // The parent sees the button's condition only through these flags, which can be combined:
    // pushed with the focus is ODS_SELECTED | ODS_FOCUS.
    item.itemState = (isPushed_ ? ODS_SELECTED : 0) | (HasFocus() ? ODS_FOCUS : 0) | (IsEnabled() ? 0 : ODS_DISABLED);
    item.hwndItem = Window();
    item.hDC = context;
    item.rcItem = Client();
    ::SendMessage(Parent(), WM_DRAWITEM, item.CtlID, reinterpret_cast<LPARAM>(&item));
}

// The style tells which type of handle picture_ is. GetIconInfo hands out copies of the icon's
// bitmaps, which must be deleted here or each painting would leak two. A handle that is no icon
// gives an empty size.
SIZE Button::PictureSize() const {
    BITMAP bitmap{};
    if (HasStyle(BS_BITMAP)) {
        ::GetObject(picture_, sizeof bitmap, &bitmap);
        return {bitmap.bmWidth, bitmap.bmHeight};
    }
    ICONINFO icon{};
    if (!::GetIconInfo(static_cast<HICON>(picture_), &icon)) {
        return {0, 0};
    }
    ::GetObject(icon.hbmColor ? icon.hbmColor : icon.hbmMask, sizeof bitmap, &bitmap);
    ::DeleteObject(icon.hbmColor);
    ::DeleteObject(icon.hbmMask);
    return {bitmap.bmWidth, bitmap.bmHeight};
}

void Button::PaintContent(HDC context, RECT area, bool isCentered) {
    const DWORD style = Style();
    // A picture shows only with BS_BITMAP or BS_ICON; without them the text is drawn even if a
    // picture is set.
    if (picture_ && (style & (BS_BITMAP | BS_ICON))) {
        const SIZE size = PictureSize();
        const int x = isCentered ? (area.left + area.right - size.cx) / 2 : area.left;
        const int y = (area.top + area.bottom - size.cy) / 2;
        const UINT kind = (style & BS_BITMAP) ? DST_BITMAP : DST_ICON;
        ::DrawState(context, nullptr, nullptr, reinterpret_cast<LPARAM>(picture_), 0, x, y, size.cx, size.cy,
                    kind | (IsEnabled() ? DSS_NORMAL : DSS_DISABLED));
        return;
    }

    const CString text = Text();
    UINT format = HorizontalAlignment(style, isCentered ? DT_CENTER : DT_LEFT);
    format |= (style & BS_MULTILINE) ? DT_WORDBREAK : DT_SINGLELINE;
    // Measured on a copy, because DT_CALCRECT overwrites the rectangle. DrawText centres only
    // single lines vertically, so the area is moved by hand: a text 16 high in an area of 40
    // leaves 24 and starts 12 lower.
    RECT place = area;
    ::DrawText(context, text.GetString(), text.GetLength(), &place, format | DT_CALCRECT);
    // A long line or word can measure wider than the area; the cap keeps the focus mark within it.
    const int width = std::min(place.right - place.left, area.right - area.left);
    const int height = place.bottom - place.top;
    const DWORD vertical = style & BS_VCENTER;
    const int room = area.bottom - area.top - height;
    area.top += vertical == BS_TOP ? 0 : vertical == BS_BOTTOM ? room : room / 2;
    area.bottom = area.top + height;
    ::SetBkMode(context, TRANSPARENT);
    ::DrawText(context, text.GetString(), text.GetLength(), &area, format);
    // Push buttons get their focus mark in PaintPush, around the whole face instead of the text.
    if (isCentered || !HasFocus() || text.IsEmpty()) {
        return;
    }
    // Puts the mark where DrawText put the text: for 60 in an area of 100, 40 are free, so it
    // moves by 40 on the right and by 20 in the centre.
    const int free = area.right - area.left - width;
    area.left += (format & DT_RIGHT) ? free : (format & DT_CENTER) ? free / 2 : 0;
    area.right = area.left + width;
    ::InflateRect(&area, Scale(2), Scale(1));
    // The widened mark may reach past the window's edge, where its outline would be cut off.
    const RECT client = Client();
    ::IntersectRect(&area, &area, &client);
    DrawFocusMark(context, area);
}

}  // namespace controls
