#include "uilib/controls/lists/CheckListBox.h"

#include "platform/app/core/Handlers.h"
#include "platform/controls/common/PressedRows.h"
#include "platform/controls/common/TypeAhead.h"
#include "uilib/foundation/LifeToken.h"

IMPLEMENT_DYNAMIC(CZavuCheckListBox, CZavuListBox)

BEGIN_MESSAGE_MAP(CZavuCheckListBox, CZavuListBox)
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONDBLCLK()
ON_WM_KEYDOWN()
END_MESSAGE_MAP()

void CZavuCheckListBox::SetCheck(int index, int check, BOOL redraw) {
    if (ZAVU_LISTBOX_ITEM_DATA* const row = RowToChange(index)) {
        row->nCheck = check;
        RedrawRow(redraw ? index : -1);
    }
}

int CZavuCheckListBox::GetCheckCount() const {
    int count = 0;
    for (int index = GetCount() - 1; index >= 0; --index) {
        count += GetCheck(index) != 0;
    }
    return count;
}

void CZavuCheckListBox::ApplyCheckToSelection(int check) {
    for (int index = GetCount() - 1; index >= 0; --index) {
        if (GetSel(index) > 0 && IsItemEnabled(index) && !IsCaptionItem(index)) {
            SetCheck(index, check, FALSE);
        }
    }
    RedrawWindow();
}

int CZavuCheckListBox::Advance(int index) {
    const int states = m_nCheckKind == BS_AUTO3STATE ? 3 : 2;
    const int check = GetCheck(index) + 1 < states ? GetCheck(index) + 1 : 0;
    SetCheck(index, check);
    ::NotifyWinEvent(EVENT_OBJECT_STATECHANGE, m_hWnd, OBJID_CLIENT, index + 1);
    return check;
}

void CZavuCheckListBox::OnLButtonDown(UINT keys, CPoint point) {
    const auto now = controls::FollowPress(*this, point);
    BOOL onCheck = FALSE;
    const int index = now ? HitTest(*now, nullptr, &onCheck) : -1;
    if (!now || !IsItemEnabled(index)) {
        return;
    }
    if (!onCheck || !IsAutomatic()) {
        CZavuListBox::OnLButtonDown(keys, *now);
        return;
    }
    const CZavuWeakPtr alive(this);
    const int check = Advance(index);
    if (IsMultipleSelection() && GetSel(index) > 0) {
        ApplyCheckToSelection(check);
    } else {
        CZavuListBox::OnLButtonDown(keys, *now);
    }
    if (alive) {
        NotifyParent(CLBN_CHKCHANGE);
    }
}

/// The second of two quick clicks on a box counts like the first.
void CZavuCheckListBox::OnLButtonDblClk(UINT keys, CPoint point) {
    BOOL onCheck = FALSE;
    const int index = HitTest(point, nullptr, &onCheck);
    if (onCheck && IsAutomatic() && !controls::HasPressMoved(*this)) {
        SendMessage(WM_LBUTTONDOWN, keys, MAKELPARAM(static_cast<DWORD>(point.x), static_cast<DWORD>(point.y)));
    } else if (IsItemEnabled(index)) {
        CZavuListBox::OnLButtonDown(keys, point);  // with this message
    }
}

void CZavuCheckListBox::OnKeyDown(UINT key, UINT repeat, UINT flags) {
    // Before any row was chosen, the keyboard is shown on the first.
    const int caret = GetCount() > 0 ? std::max(GetCaretIndex(), 0) : -1;
    if (key != VK_SPACE || caret < 0 || !IsAutomatic() || controls::IsBlankSought(*this)) {
        CZavuListBox::OnKeyDown(key, repeat, flags);
        return;
    }
    if (!CanToggle(caret)) {
        return;
    }
    if (HasStyle(LBS_MULTIPLESEL)) {
        const bool wasSelected = GetSel(caret) > 0;
        SetSel(caret, !wasSelected);
        if (!wasSelected) {
            return;
        }
    }
    const int check = Advance(caret);
    if (HasStyle(LBS_EXTENDEDSEL)) {
        ApplyCheckToSelection(check);
    } else if (!HasStyle(LBS_MULTIPLESEL) && GetCurSel() < 0) {
        SetCurSel(caret);
    }
    NotifyParent(CLBN_CHKCHANGE);
}

void CZavuCheckListBox::ActOnItem(int item) {
    if (item != kSelf && CanToggle(item)) {
        Advance(item);
        NotifyParent(CLBN_CHKCHANGE);
    }
}
