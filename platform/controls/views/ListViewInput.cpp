// What the keyboard and the mouse do in a list view, and the states of its rows.

#include <algorithm>
#include <functional>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/edit/TypingInPlace.h"
#include "platform/controls/views/ListView.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

namespace {

// GetKeyState sets the top bit of a SHORT for a key that is down, which makes the number negative.
// It tells the state as of the message being handled, not of this moment.
bool IsDown(int key) {
    return ::GetKeyState(key) < 0;
}

}  // namespace

// ---- states ----

void ListView::ChangeState(int row, UINT state, UINT mask) {
    // Bits of state outside mask are ignored. With before = 3 (focused and selected), state 0 and
    // mask 2, after is (3 & ~2) | 0 = 1: still focused, no longer selected.
    if (!rows_.IsValid(row)) {
        return;
    }
    const UINT before = rows_.State(row);
    const UINT after = (before & ~mask) | (state & mask);
    if (before == after) {
        return;
    }
    // The former row gives up the focus mark first. That inner call clears the bit, so it goes no
    // deeper, but it sends notices of its own, and a handler may remove rows; hence the second
    // look at the row.
    if ((after & LVIS_FOCUSED) && rows_.Focused() != row) {
        ChangeState(rows_.Focused(), 0, LVIS_FOCUSED);
        if (!rows_.IsValid(row)) {
            return;
        }
    }
    NMLISTVIEW notice{};
    notice.iItem = row;
    notice.uNewState = after;
    notice.uOldState = before;
    notice.uChanged = LVIF_STATE;
    notice.lParam = DataOf(row);
    // A non-zero answer refuses the change. The row is tested again because the handler may have
    // removed it.
    if (Notify(notice.hdr, LVN_ITEMCHANGING) || !rows_.IsValid(row)) {
        return;
    }
    rows_.SetState(row, after);
    InvalidateRow(row);
    Announce((after & ~before & LVIS_FOCUSED) && HasFocus() ? EVENT_OBJECT_FOCUS : EVENT_OBJECT_STATECHANGE, row);
    Notify(notice.hdr, LVN_ITEMCHANGED);
}

bool ListView::SetStates(int row, UINT state, UINT mask) {
    if (row != -1) {
        if (!IsMultiple() && (state & mask & LVIS_SELECTED)) {
            DeselectAllBut(row);
        }
        ChangeState(row, state, mask);
        return rows_.IsValid(row);
    }
    // Only one row can have the focus mark.
    mask &= ~LVIS_FOCUSED;
    // The count is read anew on each turn, since the notices sent by ChangeState may change it.
    for (int each = 0; each < rows_.Count(); ++each) {
        ChangeState(each, state, mask);
    }
    return true;
}

void ListView::DeselectAllBut(int row) {
    if (!IsOwnerData()) {
        // The parent may refuse to let a row be deselected. The search goes on from the next row,
        // because starting over would find a refused row for ever.
        for (int each = rows_.FindState(0, 1, LVIS_SELECTED); each >= 0;
             each = rows_.FindState(each + 1, 1, LVIS_SELECTED)) {
            if (each != row) {
                ChangeState(each, 0, LVIS_SELECTED);
            }
        }
        return;
    }
    // The comparison below turns keepsOne into 0 or 1. A selected row with a count of 1, or an
    // unselected one with a count of 0, leaves nothing to deselect.
    const bool keepsOne = rows_.IsValid(row) && (rows_.State(row) & LVIS_SELECTED);
    if (rows_.SelectedCount() == static_cast<int>(keepsOne)) {
        return;
    }
    for (int each = rows_.FindState(0, 1, LVIS_SELECTED); each >= 0;
         each = rows_.FindState(each + 1, 1, LVIS_SELECTED)) {
        // This clears the row to keep as well. The notice below, with iItem -1, speaks for the
        // whole list, so that row is selected again after it.
        rows_.SetState(each, rows_.State(each) & ~LVIS_SELECTED);
        InvalidateRow(each);
    }
    // One notice for all: there may be millions.
    NMLISTVIEW notice{};
    notice.iItem = -1;
    notice.uOldState = LVIS_SELECTED;
    notice.uChanged = LVIF_STATE;
    Notify(notice.hdr, LVN_ITEMCHANGED);
    if (keepsOne) {
        ChangeState(row, LVIS_SELECTED, LVIS_SELECTED);
    }
}

void ListView::SelectRange(int from, int to, bool adds) {
    // The ends may come in either order and lie outside the list: from 7 to 3 with 5 rows gives
    // first 3 and last 4. An empty list gives last -1, and the loops do nothing.
    const int first = std::max(0, std::min(from, to));
    const int last = std::min(std::max(from, to), rows_.Count() - 1);
    if (!IsOwnerData()) {
        for (int row = 0; row < rows_.Count(); ++row) {
            const bool isInside = row >= first && row <= last;
            if (isInside || !adds) {
                ChangeState(row, isInside ? LVIS_SELECTED : 0, LVIS_SELECTED);
            }
        }
        return;
    }
    if (!adds) {
        DeselectAllBut(-1);
    }
    for (int row = first; row <= last; ++row) {
        // Written straight into the rows, past ChangeState, so the parent can't refuse here; it
        // gets one notice for the range, with iTo included.
        rows_.SetState(row, rows_.State(row) | LVIS_SELECTED);
        InvalidateRow(row);
    }
    NMLVODSTATECHANGE notice{};
    notice.iFrom = first;
    notice.iTo = last;
    notice.uNewState = LVIS_SELECTED;
    Notify(notice.hdr, LVN_ODSTATECHANGED);
}

// With Shift the range runs from anchor_, which stays put, so it can shrink again: with the anchor
// at 2, going to 5 selects 2 to 5, and going back to 4 deselects 5. Control alone moves just the
// focus mark. Otherwise, and whenever the list has single selection, the other rows are deselected
// and this one becomes the new anchor.
void ListView::MoveTo(int row, bool isShift, bool isControl) {
    if (IsMultiple() && isShift) {
        if (!rows_.IsValid(anchor_)) {
            anchor_ = std::max(0, rows_.Focused());
        }
        SelectRange(anchor_, row, isControl);
        ChangeState(row, LVIS_FOCUSED, LVIS_FOCUSED);
    } else if (IsMultiple() && isControl) {
        ChangeState(row, LVIS_FOCUSED, LVIS_FOCUSED);
    } else {
        DeselectAllBut(row);
        ChangeState(row, LVIS_FOCUSED | LVIS_SELECTED, LVIS_FOCUSED | LVIS_SELECTED);
        anchor_ = row;
    }
}

void ListView::ToggleCheck(int row) {
    // INDEXTOSTATEIMAGEMASK(2) is 0x2000. Whatever is not 2, an index of 0 included, counts as
    // unchecked and becomes 2.
    const bool isChecked = (rows_.State(row) & LVIS_STATEIMAGEMASK) == INDEXTOSTATEIMAGEMASK(2);
    ChangeState(row, INDEXTOSTATEIMAGEMASK(isChecked ? 1 : 2), LVIS_STATEIMAGEMASK);
}

// ---- screen readers ----

AccessibleItem ListView::DescribeItem(int item) {
    if (item == kSelf) {
        return {};
    }
    const UINT state = rows_.State(item);
    const bool isSeen = item >= top_ && item < top_ + RowsShown();
    const bool isChecked = (state & LVIS_STATEIMAGEMASK) == INDEXTOSTATEIMAGEMASK(2);
    return {.role = ROLE_SYSTEM_LISTITEM,
            .state = STATE_SYSTEM_SELECTABLE | STATE_SYSTEM_FOCUSABLE | (isSeen ? 0 : STATE_SYSTEM_OFFSCREEN) |
                     (state & LVIS_SELECTED ? STATE_SYSTEM_SELECTED : 0) | (isChecked ? STATE_SYSTEM_CHECKED : 0) |
                     ((state & LVIS_FOCUSED) && HasFocus() ? STATE_SYSTEM_FOCUSED : 0),
            .name = CString(TextOf(item, 0)),
            .action = !HasExtendedStyle(LVS_EX_CHECKBOXES) ? u"Open"
                      : isChecked                          ? u"Uncheck"
                                                           : u"Check",
            .place = RowRect(item)};
}

CString ListView::DescribeRest(int row) {
    CString rest;
    // Column 0 is left out because DescribeItem gives it as the name. Titles Size and Type with
    // the texts "4 KB" and "" give "Size: 4 KB".
    for (int column = 1; column < ColumnCount(); ++column) {
        if (const CString text(TextOf(row, column)); !text.IsEmpty()) {
            const CString title = TitleOf(column);
            rest += (rest.IsEmpty() ? u"" : u", ") + (title.IsEmpty() ? text : title + u": " + text);
        }
    }
    return rest;
}

AccessibleItem ListView::DescribeCell(int item, int cell) {
    return {.role = ROLE_SYSTEM_CELL, .name = CString(TextOf(item, cell)), .place = CellRect(item, cell)};
}

void ListView::FocusItem(int item) {
    ShowRow(item);
    MoveTo(item, false, false);
}

void ListView::ActOnItem(int item) {
    if (item == kSelf) {
        return;
    }
    if (HasExtendedStyle(LVS_EX_CHECKBOXES)) {
        ToggleCheck(item);
        return;
    }
    // The focus goes to the item first because Activate reports the focused row. Notices on the
    // way may destroy the window, so its handle is kept and tested before the members are used
    // again.
    const HWND window = Window();
    FocusItem(item);
    if (::IsWindow(window)) {
        Activate();
    }
}

void ListView::Activate() {
    NMITEMACTIVATE activation{};
    activation.iItem = rows_.Focused();
    activation.lParam = DataOf(activation.iItem);
    Notify(activation.hdr, LVN_ITEMACTIVATE);
}

// ---- keyboard ----

void ListView::TellKey(WPARAM key) {
    type_ahead::NoteKey(key);
    NMLVKEYDOWN notice{};
    notice.wVKey = static_cast<WORD>(AsPressed(key));
    Notify(notice.hdr, LVN_KEYDOWN);
}

void ListView::OnKey(WPARAM key) {
    if (edit_) {
        // The editor sends the keys that are not for it.
        const auto former = key == VK_ESCAPE ? formerLabel_.TakeBack(CString(TextOf(edited_, 0))) : std::nullopt;
        // StoreLabel may already have stored a new label. Escape then puts the former text into
        // the editor and accepts it; without a former text, Escape just cancels.
        if (former) {
            ::SetWindowText(edit_, *former);
        }
        if (key == VK_RETURN || key == VK_ESCAPE) {
            EndEdit(key == VK_RETURN || former);
        }
        return;
    }
    const HWND window = Window();
    TellKey(key);
    // The parent's handler may have destroyed the window or opened the editor; in both cases the
    // key is done with.
    if (!::IsWindow(window) || edit_) {
        return;
    }
    const bool isShift = IsDown(VK_SHIFT);
    const bool isControl = IsDown(VK_CONTROL);
    const int focused = rows_.Focused();
    if (const auto target = RowForKey(key, {focused, top_, RowsShown(), rows_.Count()})) {
        ShowRow(*target);
        MoveTo(*target, isShift, isControl);
        return;
    }
    switch (key) {
        case VK_LEFT:
        case VK_RIGHT:
            ScrollTo(top_, left_ + (key == VK_LEFT ? -rowHeight_ : rowHeight_));
            return;
        case VK_SPACE:
            // A blank can belong to the name being typed, so type-ahead goes before selection and
            // check boxes.
            if (rows_.Count() == 0 || IsBlankSought()) {
                return;
            }
            if (!rows_.IsValid(focused)) {
                MoveTo(0, false, false);  // nobody has been in the list yet
            } else if (HasExtendedStyle(LVS_EX_CHECKBOXES)) {
                ToggleCheck(focused);
            } else if (isControl && IsMultiple()) {
                // The mask lets only the selection bit through, so the inverted state toggles the
                // selection and leaves the rest.
                ChangeState(focused, ~rows_.State(focused), LVIS_SELECTED);
                anchor_ = focused;
            } else {
                MoveTo(focused, isShift, false);
            }
            return;
        case VK_RETURN: {
            Notify(NM_RETURN, nullptr);
            if (::IsWindow(window) && rows_.SelectedCount() > 0) {
                Activate();
            }
            return;
        }
        case VK_F2:
            if (HasStyle(LVS_EDITLABELS) && rows_.IsValid(focused)) {
                EditLabel(focused);
            }
            return;
        case 'A':
            if (isControl && IsMultiple()) {
                // With adds set, an owner-data list skips the notice that everything is
                // deselected.
                SelectRange(0, rows_.Count() - 1, true);
            }
            return;
        default:
            return;
    }
}

int ListView::FindTyped(int after, const std::u16string& text, bool isWhole) {
    // The wrap flag carries the search past the last row back to the top, so a match above the
    // starting row is found as well.
    return FindRow(after, {(isWhole ? LVFI_STRING : LVFI_PARTIAL) | LVFI_WRAP, text.c_str(), 0, {}, 0});
}

bool ListView::IsBlankSought() {
    return !edit_ && type_ahead::IsSought(u' ', std::bind_front(&ListView::FindTyped, this));
}

void ListView::OnCharacter(char16_t character) {
    if (edit_ || rows_.Count() == 0) {
        return;
    }
    const int focused = rows_.Focused();
    const int found = type_ahead::Type(character, focused, std::bind_front(&ListView::FindTyped, this));
    // If the focused row still matches the longer text, nothing moves and a multiple selection
    // stays.
    if (rows_.IsValid(found) && found != focused) {
        ShowRow(found);
        MoveTo(found, false, false);
    }
}

// ---- mouse ----

LRESULT ListView::NotifyClick(int code, POINT point) {
    LVHITTESTINFO hit{point, 0, -1, 0};
    HitTest(hit);
    // The flag isSorted_ is cleared at the press. If it has been set since, another row may lie
    // under the pointer, and the focused one is reported instead.
    if (isSorted_ && hit.iItem >= 0 && rows_.Focused() >= 0) {
        hit.iItem = rows_.Focused();
    }
    NMITEMACTIVATE notice{};
    notice.iItem = hit.iItem;
    notice.iSubItem = hit.iSubItem;
    notice.ptAction = point;
    notice.lParam = DataOf(hit.iItem);
    notice.uKeyFlags = (IsDown(VK_SHIFT) ? LVKF_SHIFT : 0) | (IsDown(VK_CONTROL) ? LVKF_CONTROL : 0) |
                       (IsDown(VK_MENU) ? LVKF_ALT : 0);
    return Notify(notice.hdr, code);
}

int ListView::RowUnder(POINT point) {
    LVHITTESTINFO hit{point, 0, -1, 0};
    HitTest(hit);
    return hit.iItem;
}

ListView::Row ListView::ReadRow(int row) {
    Row read{{}, DataOf(row)};
    for (int column = 0; column < std::max(1, ColumnCount()); ++column) {
        // The cell being edited gives what stands in the editor, not the stored text.
        const bool isTyped = edit_ && row == edited_ && column == 0;
        read.texts.push_back(isTyped ? windows::TextOf(edit_) : CString(TextOf(row, column)));
    }
    return read;
}

void ListView::OnMouseDown(POINT point, WPARAM keys, bool isRight) {
    type_ahead::Forget();
    const HWND window = Window();
    const int button = isRight ? VK_RBUTTON : VK_LBUTTON;
    isSorted_ = false;
    if (!FollowPress(window, window, point, button)) {
        return;
    }
    pressed_ = -1;
    LVHITTESTINFO hit{point, 0, -1, 0};
    HitTest(hit);
    const int row = hit.iItem;
    press_.Begin(window, row, button);
    const bool isShift = (keys & MK_SHIFT) != 0;
    const bool isControl = (keys & MK_CONTROL) != 0;
    // HitTest may give a row together with LVHT_NOWHERE, so both are tested. Shift or Control held
    // keeps the selection.
    if (row < 0 || hit.flags == LVHT_NOWHERE) {
        if (!isShift && !isControl) {
            DeselectAllBut(-1);
        }
        return;
    }
    if (hit.flags == LVHT_ONITEMSTATEICON && !isRight) {
        ToggleCheck(row);
        return;
    }
    const bool isSelected = (rows_.State(row) & LVIS_SELECTED) != 0;
    if (isRight && isSelected) {
        ChangeState(row, LVIS_FOCUSED, LVIS_FOCUSED);  // the menu is for all selected rows
    } else if (isControl && !isShift && IsMultiple() && !isRight) {
        // The selection toggles and the focus arrives in one change, so the parent gets one pair
        // of notices for this row.
        ChangeState(row, LVIS_FOCUSED | (isSelected ? 0 : LVIS_SELECTED), LVIS_FOCUSED | LVIS_SELECTED);
        anchor_ = row;
    } else if (isSelected && !isShift && rows_.SelectedCount() > 1) {
        // One of several selected rows was pressed. The others stay selected until the button
        // comes up, when OnMouseUp selects pressed_ alone.
        ChangeState(row, LVIS_FOCUSED, LVIS_FOCUSED);
        pressed_ = row;
    } else {
        MoveTo(row, isShift, isControl);
    }
}

bool ListView::OnMouseUp(POINT point, bool isRight) {
    const HWND window = Window();
    if (!press_) {
        return false;  // pressed elsewhere
    }
    LVHITTESTINFO hit{point, 0, -1, 0};
    HitTest(hit);
    const bool isClick = press_.Release(hit.iItem);
    if (!isRight && rows_.IsValid(pressed_)) {
        MoveTo(pressed_, false, false);
    }
    pressed_ = -1;
    // The order matters: after MoveTo the window may be gone, and NotifyClick runs only for a
    // completed click.
    return !::IsWindow(window) || !isClick || NotifyClick(isRight ? NM_RCLICK : NM_CLICK, point) != 0;
}

void ListView::OnDoubleClick(POINT point, bool isRight) {
    if (hasMoved_) {
        return;
    }
    const HWND window = Window();
    LVHITTESTINFO hit{point, 0, -1, 0};
    HitTest(hit);
    if (hit.flags == LVHT_ONITEMSTATEICON && !isRight) {
        ToggleCheck(hit.iItem);
        return;
    }
    // The double-click notice goes first; its handler may close the window, and then no activation
    // follows.
    NotifyClick(isRight ? NM_RDBLCLK : NM_DBLCLK, point);
    if (!isRight && hit.iItem >= 0 && ::IsWindow(window)) {
        NotifyClick(LVN_ITEMACTIVATE, point);
    }
}

// ---- editing in place ----

HWND ListView::EditLabel(int row) {
    // Cancels an editor that is still open. Its notice may change the rows, so the row is checked
    // only afterwards.
    EndEdit(false);
    if (!rows_.IsValid(row) || !HasStyle(LVS_EDITLABELS)) {
        return nullptr;
    }
    ::SetFocus(Window());
    // The row is scrolled into view before PartRect is asked, since its place depends on the
    // scroll position.
    ShowRow(row);
    CString text(TextOf(row, 0));
    NMLVDISPINFO notice{};
    notice.item.mask = LVIF_TEXT | LVIF_PARAM;
    notice.item.iItem = row;
    notice.item.lParam = DataOf(row);
    notice.item.pszText = text.GetBuffer();
    const RECT place = PartRect(row, LVIR_LABEL);
    edited_ = row;
    formerLabel_ = {};
    // Created without WS_VISIBLE, so nothing appears if the parent refuses. On refusal edit_ is
    // emptied before the window is destroyed, so that losing the focus finds no editing to end.
    edit_ = ::CreateWindowEx(0, u"Edit", text, WS_CHILD | WS_BORDER | ES_AUTOHSCROLL | ES_COMBOBOX, place.left,
                             place.top, place.right - place.left, place.bottom - place.top, Window(),
                             reinterpret_cast<HMENU>(INT_PTR{1}), nullptr, nullptr);
    ::SendMessage(edit_, WM_SETFONT, reinterpret_cast<WPARAM>(Font()), FALSE);
    // The parent may ask for the editor, and set it up.
    if (Notify(notice.hdr, LVN_BEGINLABELEDIT)) {
        ::DestroyWindow(std::exchange(edit_, nullptr));
        return nullptr;
    }
    ::SendMessage(edit_, EM_SETSEL, 0, -1);
    ::ShowWindow(edit_, SW_SHOW);
    typing_in_place::Begin(edit_);
    ::SetFocus(edit_);
    return edit_;
}

void ListView::PlaceEdit() {
    if (edit_) {
        const RECT place = PartRect(edited_, LVIR_LABEL);
        ::SetWindowPos(edit_, nullptr, place.left, place.top, place.right - place.left, place.bottom - place.top,
                       SWP_NOZORDER | SWP_NOACTIVATE);
    }
}

void ListView::EndEdit(bool isAccepted) {
    // Losing the keyboard ends it too, and that happens on the way.
    const HWND edit = std::exchange(edit_, nullptr);
    if (!edit) {
        return;
    }
    // This comes before the destruction because TellLabel reads the text from the editor.
    TellLabel(edit, isAccepted);
    ::DestroyWindow(edit);
}

// Stores the label but leaves the editor open. The member edit_ is empty while the parent is told,
// so an EndEdit from its handler finds nothing to end; afterwards the editor is put back over the
// row, which may have moved.
void ListView::StoreLabel() {
    const HWND edit = std::exchange(edit_, nullptr);
    if (!edit) {
        return;
    }
    const CString former(TextOf(edited_, 0));
    const int row = windows::TextOf(edit) == former ? edited_ : TellLabel(edit, true);
    // The row is gone, or the handler has opened another editor; this one then has no place.
    if (!rows_.IsValid(row) || edit_) {
        ::DestroyWindow(edit);
        return;
    }
    edited_ = row;
    edit_ = edit;
    // Compares what is stored now, not what was typed, so a refused label notes nothing for Escape
    // to bring back.
    if (const CString stored(TextOf(row, 0)); stored != former) {
        formerLabel_.Note(former, stored);
    }
    PlaceEdit();
}

int ListView::TellLabel(HWND edit, bool isAccepted) {
    CString text = windows::TextOf(edit);
    // Copied because the handler may start another edit, which changes edited_.
    const int row = edited_;
    NMLVDISPINFO notice{};
    notice.item.mask = isAccepted ? LVIF_TEXT : 0;
    notice.item.iItem = row;
    notice.item.lParam = DataOf(row);
    notice.item.cchTextMax = text.GetLength() + 1;
    notice.item.pszText = isAccepted ? text.GetBuffer() : nullptr;
    // Here the parent is only told: after a cancel pszText is null, and for an owner-data list the
    // texts are the parent's to keep.
    if (!isAccepted || !rows_.IsValid(row) || IsOwnerData()) {
        Notify(notice.hdr, LVN_ENDLABELEDIT);
        return row;
    }
    // The handler may sort, insert or delete. Following the row gives its present position, or a
    // negative number if it is gone, so the text can't land in another row.
    rows_.Follow(row);
    const bool isAllowed = Notify(notice.hdr, LVN_ENDLABELEDIT) != 0;
    const int now = rows_.EndFollowing();
    if (isAllowed && now >= 0) {
        SetText(now, 0, text);
    }
    return now;
}

}  // namespace controls
