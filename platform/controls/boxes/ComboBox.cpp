/*
 * Splits the work of a combo box between a list window and, except in the drop-down list kind, an
 * edit. Handle takes the window messages and leaves the CB_ ones to OnComboMessage, which passes
 * plain item requests straight to the list. The parts are made on WM_CREATE, and the forwarding
 * relies on them from then on. They report back through WM_COMMAND, and the box turns those
 * reports into its own CBN_ codes. Two flags steer that path: isSettingText_ marks text that the
 * box writes itself, and isKeying_ marks list changes that come from keys.
 */
#include "platform/controls/boxes/ComboBox.h"

#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/controls/boxes/ListBoxMessages.h"
#include "platform/controls/common/Face.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/windows/input/Wheel.h"

namespace controls {

namespace {

// Only the simple kind's list is a child window and carries this id. A list that drops down is a
// popup and has none, so WM_COMMAND tells the parts apart by window handle.
constexpr int kListId = 1000;
constexpr int kEditId = 1001;

struct StylePair {
    DWORD own;
    DWORD part;
};
// WS_VSCROLL is missing here because it needs no translation: Create passes that bit on as it is.
constexpr StylePair kListStyles[] = {{CBS_SORT, LBS_SORT},
                                     {CBS_OWNERDRAWFIXED, LBS_OWNERDRAWFIXED},
                                     {CBS_OWNERDRAWVARIABLE, LBS_OWNERDRAWVARIABLE},
                                     {CBS_HASSTRINGS, LBS_HASSTRINGS},
                                     {CBS_NOINTEGRALHEIGHT, LBS_NOINTEGRALHEIGHT},
                                     {CBS_DISABLENOSCROLL, LBS_DISABLENOSCROLL}};
constexpr StylePair kEditStyles[] = {
    {CBS_AUTOHSCROLL, ES_AUTOHSCROLL}, {CBS_UPPERCASE, ES_UPPERCASE}, {CBS_LOWERCASE, ES_LOWERCASE}};

// Collects the part's bits for those set in the box's style, and drops bits that have no pair.
// CBS_SORT | CBS_HASSTRINGS, for instance, becomes LBS_SORT | LBS_HASSTRINGS. The array's length
// is deduced, so a new pair needs no other change.
template <std::size_t count>
DWORD Translate(DWORD style, const StylePair (&pairs)[count]) {
    DWORD translated = 0;
    for (const StylePair& pair : pairs) {
        translated |= (style & pair.own) ? pair.part : 0;
    }
    return translated;
}

/// What the list answers as it is asked.
constexpr struct {
    // Both parameters and the result pass through unchanged, so a pair fits here only if the two
    // messages agree in all of them. CB_SETCURSEL does not belong here, because the edit has to
    // follow the selection.
    UINT own;
    UINT list;
} kListMessages[] = {{CB_ADDSTRING, LB_ADDSTRING},
                     {CB_INSERTSTRING, LB_INSERTSTRING},
                     {CB_DELETESTRING, LB_DELETESTRING},
                     {CB_RESETCONTENT, LB_RESETCONTENT},
                     {CB_INITSTORAGE, LB_INITSTORAGE},
                     {CB_GETCOUNT, LB_GETCOUNT},
                     {CB_GETCURSEL, LB_GETCURSEL},
                     {CB_GETLBTEXT, LB_GETTEXT},
                     {CB_GETLBTEXTLEN, LB_GETTEXTLEN},
                     {CB_FINDSTRING, LB_FINDSTRING},
                     {CB_FINDSTRINGEXACT, LB_FINDSTRINGEXACT},
                     {CB_GETITEMDATA, LB_GETITEMDATA},
                     {CB_SETITEMDATA, LB_SETITEMDATA},
                     {CB_GETTOPINDEX, LB_GETTOPINDEX},
                     {CB_SETTOPINDEX, LB_SETTOPINDEX},
                     {CB_GETHORIZONTALEXTENT, LB_GETHORIZONTALEXTENT},
                     {CB_SETHORIZONTALEXTENT, LB_SETHORIZONTALEXTENT}};

}  // namespace

LRESULT ComboBox::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_CREATE:
            Create(*reinterpret_cast<const CREATESTRUCT*>(lParam));
            return 0;
        case WM_DESTROY:
            // Closing comes first, while the list still exists, so that the capture is released
            // and the parent hears how the list ended. A closed drop-down list is neither a child
            // nor owned, so the system would not destroy it with the box; the edit is a child and
            // goes by itself.
            CloseUp(Ending::Left);
            ::DestroyWindow(list_);
            return 0;
        case WM_SETFONT:
            OnFont(wParam);
            return 0;
        case WM_ENABLE:
            // A list that drops down keeps its state, since it shows only while open. For a part
            // that is null EnableWindow merely fails.
            for (const HWND part : {edit_, IsSimple() ? list_ : nullptr}) {
                ::EnableWindow(part, wParam != 0);
            }
            Invalidate();
            return 0;
        case WM_SIZE:
            Arrange();
            Invalidate();
            return 0;
        case WM_SHOWWINDOW:
            // An open list is a window of its own and would stay on the screen after the box is
            // hidden.
            if (!wParam) {
                CloseUp(Ending::Left);
            }
            return 0;
        // The border is a part of the face.
        case WM_NCCALCSIZE:
        case WM_NCPAINT:
            // Leaving the proposed rectangle untouched makes the client area as large as the
            // window.
            return 0;
        case WM_NCHITTEST:
            return HTCLIENT;
        case WM_WINDOWPOSCHANGING:
            FitHeight(*reinterpret_cast<WINDOWPOS*>(lParam));
            return Default(message, wParam, lParam);

        // The parts' questions are for whoever owns the combo box.
        case WM_MEASUREITEM:
        case WM_DRAWITEM:
        case WM_COMPAREITEM:
        case WM_DELETEITEM:
        case WM_CTLCOLOREDIT:
        case WM_CTLCOLORSTATIC:
        case WM_CTLCOLORLISTBOX:
            return ::SendMessage(Parent(), message, wParam, lParam);

        case WM_COMMAND:
            if (reinterpret_cast<HWND>(lParam) == list_) {
                OnListNotice(HIWORD(wParam));
            } else if (reinterpret_cast<HWND>(lParam) == edit_) {
                OnEditNotice(HIWORD(wParam));
            }
            return 0;
        case WM_GETDLGCODE: {
            const auto* const key = reinterpret_cast<const MSG*>(lParam);
            // While the list is open, Enter and Escape are claimed for it; otherwise a dialog
            // would take them for its default and Cancel buttons. The pointer is null when the
            // dialog asks in general and not about one key.
            const bool endsList = isDropped_ && key && (key->wParam == VK_RETURN || key->wParam == VK_ESCAPE);
            return DLGC_WANTARROWS | DLGC_WANTCHARS | (endsList ? DLGC_WANTMESSAGE : 0);
        }
        case WM_KEYDOWN:
        case WM_SYSKEYDOWN:
            return OnKey(message, wParam, lParam);
        case WM_CHAR:
            if (!HasEdit()) {
                // Typed characters may select a row, and the flag keeps OnListNotice from closing
                // the list as it would after a click. Where there is an edit, it gets the
                // characters itself.
                isKeying_ = true;
                ToList(message, wParam, lParam);
                isKeying_ = false;
            }
            return 0;
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            OnMouseDown();
            return 0;
        case WM_MOUSEMOVE:
        case WM_MOUSELEAVE:
            SetHot(message == WM_MOUSEMOVE);
            return 0;
        case WM_GETWHEELFOCUS:
            return isDropped_ ? 0 : reinterpret_cast<LRESULT>(edit_ ? edit_ : Window());
        case WM_MOUSEWHEEL:
            OnWheel(wParam, lParam);
            return 0;
        case WM_CANCELMODE:
            // The system sends this when, for example, a dialog opens, so the choice was not
            // finished and the earlier row comes back.
            CloseUp(Ending::Cancelled);
            return 0;
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
            OnFocus(message == WM_SETFOCUS);
            return 0;

        case WM_SETTEXT:
        case WM_GETTEXT:
        case WM_GETTEXTLENGTH:
        case WM_CUT:
        case WM_COPY:
        case WM_PASTE:
        case WM_CLEAR:
        case WM_UNDO:
        case EM_GETFORMERTEXT:
            return OnText(message, wParam, lParam);
        default:
            return OnComboMessage(message, wParam, lParam);
    }
}

LRESULT ComboBox::OnComboMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    for (const auto& known : kListMessages) {
        if (known.own == message) {
            const LRESULT result = ToList(known.list, wParam, lParam);
            if (message == CB_RESETCONTENT || message == CB_DELETESTRING) {
                // After a reset no row is selected, so this empties the edit. Deleting a single
                // row leaves the edit's text alone.
                if (message == CB_RESETCONTENT && HasEdit()) {
                    ShowSelectionInEdit();
                }
                Invalidate();
            }
            return result;
        }
    }
    switch (message) {
        case CB_SETCURSEL:
            return Select(static_cast<int>(wParam));
        case CB_SELECTSTRING: {
            // Finding and selecting are separate steps so that the selection goes through Select,
            // which also updates the edit and the remembered state.
            const LRESULT found = ToList(LB_FINDSTRING, wParam, lParam);
            return found < 0 ? CB_ERR : Select(static_cast<int>(found));
        }
        case CB_SHOWDROPDOWN:
            if (wParam) {
                DropDown();
            } else {
                CloseUp(Ending::Left);
            }
            return TRUE;
        case CB_GETDROPPEDSTATE:
            return isDropped_;
        case CB_GETDROPPEDCONTROLRECT: {
            RECT place{};
            ::GetWindowRect(Window(), &place);
            // Worked out afresh, so the answer is also right for a closed list. A field from 100
            // to 120 with a list from 120 to 300 gives 100 to 300, in screen coordinates.
            const RECT list = ListPlace();
            ::UnionRect(reinterpret_cast<RECT*>(lParam), &place, &list);
            return TRUE;
        }
        case CB_GETDROPPEDWIDTH:
            // The list is never narrower than the box: a width of 80 set on a box 120 wide is
            // answered with 120.
            return std::max(droppedWidth_, static_cast<int>(Client().right));
        case CB_SETDROPPEDWIDTH:
            droppedWidth_ = static_cast<int>(wParam);
            return std::max(droppedWidth_, static_cast<int>(Client().right));
        case CB_GETITEMHEIGHT:
            // Index -1 stands for the field, any other for a row of the list.
            return static_cast<int>(wParam) == -1 ? fieldHeight_ : ToList(LB_GETITEMHEIGHT, wParam);
        case CB_SETITEMHEIGHT:
            if (static_cast<int>(wParam) != -1) {
                return ToList(LB_SETITEMHEIGHT, wParam, lParam);
            }
            fieldHeight_ = LOWORD(static_cast<DWORD_PTR>(lParam));
            Arrange();
            return CB_OKAY;
        case CB_GETMINVISIBLE:
            return mostRows_;
        case CB_SETMINVISIBLE:
            // ListPlace clamps the row count between 1 and this number, which needs an upper bound
            // of at least 1.
            mostRows_ = std::max(1, static_cast<int>(wParam));
            return TRUE;
        case CB_LIMITTEXT:
            return HasEdit() ? ::SendMessage(edit_, EM_SETLIMITTEXT, wParam, 0) : TRUE;
        case CB_GETEDITSEL:
            return HasEdit() ? ::SendMessage(edit_, EM_GETSEL, wParam, lParam) : CB_ERR;
        case CB_SETEDITSEL:
            // The two ends are packed into one parameter and read as signed words, so -1 keeps its
            // meaning for EM_SETSEL. A value of 0x00050002 selects from 2 to 5.
            return HasEdit() ? ::SendMessage(edit_, EM_SETSEL, static_cast<WPARAM>(GET_X_LPARAM(lParam)),
                                             GET_Y_LPARAM(lParam))
                             : CB_ERR;
        case CB_SETCUEBANNER:
            prompt_ = reinterpret_cast<LPCTSTR>(lParam);
            if (HasEdit()) {
                ::SendMessage(edit_, EM_SETCUEBANNER, FALSE, lParam);
            }
            Invalidate();
            return TRUE;
        case CB_GETCOMBOBOXINFO: {
            auto& info = *reinterpret_cast<COMBOBOXINFO*>(lParam);
            // The caller's cbSize is read before the assignment and so survives it. The other
            // values follow the order of the fields in COMBOBOXINFO.
            info = {info.cbSize,
                    FieldRect(),
                    ButtonRect(),
                    static_cast<DWORD>(IsSimple() ? STATE_SYSTEM_INVISIBLE : isDropped_ ? STATE_SYSTEM_PRESSED : 0),
                    Window(),
                    HasEdit() ? edit_ : Window(),
                    list_};
            return TRUE;
        }
        default:
            return Default(message, wParam, lParam);
    }
}

void ComboBox::Create(const CREATESTRUCT& create) {
    // Has to be read before the next statement clears the bit from the box's own style.
    const DWORD scrollBar = Style() & WS_VSCROLL;
    // They are meant for the list.
    ::SetWindowLong(Window(), GWL_STYLE, static_cast<LONG>(Style() & ~(WS_VSCROLL | WS_HSCROLL)));
    // Without LBS_NOTIFY the list would not report selections and OnListNotice would have nothing
    // to act on. A popup list gets LBS_NOINTEGRALHEIGHT because ListPlace works out its height,
    // and the list must not round it again.
    const DWORD listStyle = scrollBar | WS_BORDER | LBS_NOTIFY | LBS_COMBOBOX | Translate(Style(), kListStyles) |
                            (IsSimple() ? WS_CHILD | WS_VISIBLE : WS_POPUP | LBS_NOINTEGRALHEIGHT);
    // The popup stays above other windows, out of the task bar, and does not take the activation
    // from the window that the user works in.
    const DWORD listExStyle = IsSimple() ? 0 : WS_EX_TOPMOST | WS_EX_TOOLWINDOW | WS_EX_NOACTIVATE;
    // Only an open list is owned by the window that the combo box lies in: that one's end takes what it owns away
    // first, and its handlers may still ask for the items.
    list_ = ::CreateWindowEx(
        listExStyle, u"ComboLBox", nullptr, listStyle, 0, 0, create.cx, create.cy, IsSimple() ? Window() : nullptr,
        IsSimple() ? reinterpret_cast<HMENU>(INT_PTR{kListId}) : nullptr, create.hInstance, Window());
    if (HasEdit()) {
        const DWORD editStyle = WS_CHILD | WS_VISIBLE | ES_COMBOBOX | Translate(Style(), kEditStyles);
        // The window's title becomes the first text of the edit, which is no typing.
        isSettingText_ = true;
        edit_ = ::CreateWindowEx(0, u"Edit", create.lpszName, editStyle, 0, 0, create.cx, 1, Window(),
                                 reinterpret_cast<HMENU>(INT_PTR{kEditId}), create.hInstance, nullptr);
        isSettingText_ = false;
    }
    // The height the program asked for, which for a drop-down kind includes the open list.
    droppedHeight_ = create.cy;
    OnFont(0);
    if (IsOwnerDrawn()) {
        // Item -1 asks for the field's height. The present height goes along as the suggestion and
        // stands if the parent leaves the structure as it is.
        MEASUREITEMSTRUCT question{
            ODT_COMBOBOX, static_cast<UINT>(Id()), static_cast<UINT>(-1), 0, static_cast<UINT>(fieldHeight_), 0};
        ::SendMessage(Parent(), WM_MEASUREITEM, question.CtlID, reinterpret_cast<LPARAM>(&question));
        fieldHeight_ = static_cast<int>(question.itemHeight);
        Arrange();
    }
    // A box that is created disabled gets no WM_ENABLE for it, so the edit has to be told here.
    if (!IsEnabled()) {
        ::EnableWindow(edit_, FALSE);
    }
}

// Cuts a new size down to the closed height and keeps the larger request for the list. With a
// closed height of 24, a request for 200 stores 200 and makes the window 24 high; a later request
// for 24 keeps the stored 200. With SWP_NOSIZE the height in the structure means nothing and is
// left alone.
void ComboBox::FitHeight(WINDOWPOS& place) {
    if (!IsSimple() && !(place.flags & SWP_NOSIZE)) {
        // Programs give the height with the open list; the window itself has room for the field only.
        droppedHeight_ = place.cy > ClosedHeight() ? place.cy : droppedHeight_;
        place.cy = ClosedHeight();
    }
}

// ---- selection and text ----

int ComboBox::Current() const {
    // -1 if no row is selected.
    return static_cast<int>(ToList(LB_GETCURSEL));
}

// Empty without a selection, for an index the list does not know, and for owner-drawn items
// without CBS_HASSTRINGS, where LB_GETTEXT would deliver the item's data instead of characters.
CString ComboBox::ItemText(int index) const {
    CString text;
    const bool hasStrings = !IsOwnerDrawn() || HasStyle(CBS_HASSTRINGS);
    const auto length = static_cast<int>(ToList(LB_GETTEXTLEN, static_cast<WPARAM>(index)));
    if (index >= 0 && hasStrings && length > 0) {
        ToList(LB_GETTEXT, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(text.GetBuffer(length)));
        text.ReleaseBuffer(length);
    }
    return text;
}

LRESULT ComboBox::Select(int index) {
    const LRESULT result = ToList(LB_SETCURSEL, static_cast<WPARAM>(index));
    // LB_SETCURSEL answers LB_ERR for -1 too, although clearing the selection has worked, so that
    // index is let through.
    if (result != LB_ERR || index == -1) {
        // The program's choice becomes the state that cancelling returns to, even if the list is
        // open at the moment.
        selectionBefore_ = index;
        ShowSelectionInEdit();
        textBefore_ = windows::TextOf(edit_);
        Invalidate();
    }
    return result;
}

void ComboBox::ShowSelectionInEdit() {
    ShowInEdit(ItemText(Current()));
}

void ComboBox::ShowInEdit(const CString& text) {
    if (!HasEdit()) {
        return;
    }
    // Without the flag EN_CHANGE would count as typing, and FollowEdit would clear the very
    // selection that is being shown. With the keyboard here the whole text gets selected,
    // otherwise the caret goes to the start.
    isSettingText_ = true;
    ::SetWindowText(edit_, text);
    ::SendMessage(edit_, EM_SETSEL, 0, HasKeyboard() ? -1 : 0);
    isSettingText_ = false;
}

LRESULT ComboBox::OnText(UINT message, WPARAM wParam, LPARAM lParam) {
    if (HasEdit()) {
        isSettingText_ = true;
        const LRESULT result = ::SendMessage(edit_, message, wParam, lParam);
        isSettingText_ = false;
        // The flag has held back the handling of EN_CHANGE, so the list is brought in line with
        // the new text here.
        if (message == WM_SETTEXT) {
            FollowEdit(false);
        }
        return result;
    }
    // Without an edit the selected row is the text. It can be read but not changed, so the
    // remaining messages fail with CB_ERR.
    const CString text = ItemText(Current());
    if (message == WM_GETTEXTLENGTH) {
        return text.GetLength();
    }
    const auto room = static_cast<int>(wParam);
    if (message != WM_GETTEXT || room <= 0) {
        return CB_ERR;
    }
    // One place is kept for the terminating zero: with room for 5, "Monday" is copied as "Mond"
    // and 4 is returned.
    const int length = std::min(text.GetLength(), room - 1);
    auto* const buffer = reinterpret_cast<LPTSTR>(lParam);
    std::copy_n(text.GetString(), length, buffer);
    buffer[length] = 0;
    return length;
}

// With `selects` the row that equals the text is selected; in all other cases the selection is
// cleared. If none is selected, the list scrolls to the first row that begins with the text.
void ComboBox::FollowEdit(bool selects) {
    const CString text = windows::TextOf(edit_);
    const int length = text.GetLength();
    const auto wanted = reinterpret_cast<LPARAM>(text.GetString());
    // The value serves twice: it makes a search start at the first row, and it clears the
    // selection in LB_SETCURSEL. A failed search returns -1 as well and so also clears it.
    const auto all = static_cast<WPARAM>(-1);
    ToList(LB_SETCURSEL, selects && length > 0 ? static_cast<WPARAM>(ToList(LB_FINDSTRINGEXACT, all, wanted)) : all);
    if (length > 0 && Current() < 0) {
        // A search without a result gives -1, which becomes row 0.
        ToList(LB_SETTOPINDEX, static_cast<WPARAM>(std::max<LRESULT>(0, ToList(LB_FINDSTRING, all, wanted))));
    }
}

// ---- notifications of the parts ----

void ComboBox::OnListNotice(int code) {
    if (code == LBN_DBLCLK) {
        Notify(CBN_DBLCLK);
    } else if (code == LBN_SELCANCEL) {
        CloseUp(Ending::Cancelled);
    } else if (code == LBN_SELCHANGE) {
        // The edit is filled before any notice goes out, so a handler that reads the text finds
        // the new row.
        ShowSelectionInEdit();
        Invalidate();
        Announce(EVENT_OBJECT_VALUECHANGE);
        // A choice by mouse closes the list, and CloseUp sends CBN_SELENDOK. Keys leave an open
        // list open. With a closed list CloseUp would do nothing, so the notice is sent here.
        if (isDropped_ && !isKeying_) {
            CloseUp(Ending::Chosen);
        } else if (!isDropped_) {
            Notify(CBN_SELENDOK);
        }
        // A handler of the notices before may have destroyed the box.
        if (::IsWindow(Window())) {
            Notify(CBN_SELCHANGE);
        }
    }
}

void ComboBox::OnEditNotice(int code) {
    switch (code) {
        case EN_SETFOCUS:
            Invalidate();
            Notify(CBN_SETFOCUS);
            return;
        case EN_KILLFOCUS:
            // The list closes first, so the parent hears of its end before it hears that the focus
            // is gone.
            CloseUp(Ending::Left);
            if (::IsWindow(Window())) {
                Invalidate();
                Notify(CBN_KILLFOCUS);
            }
            return;
        case EN_UPDATE:
            if (!isSettingText_) {
                Notify(CBN_EDITUPDATE);
            }
            return;
        case EN_CHANGE:
            if (!isSettingText_) {
                // Typed text no longer stands for the selected row, so the selection is dropped
                // before the parent is told.
                FollowEdit(false);
                Notify(CBN_EDITCHANGE);
            }
            return;
        default:
            return;
    }
}

}  // namespace controls
