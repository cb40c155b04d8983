#include "platform/app/controls/CheckListBox.h"

#include "platform/app/core/Handlers.h"
#include "platform/controls/common/Face.h"
#include "platform/controls/common/PressedRows.h"
#include "platform/controls/common/TypeAhead.h"

IMPLEMENT_DYNAMIC(CCheckListBox, CListBox)

BEGIN_MESSAGE_MAP(CCheckListBox, CListBox)
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONDBLCLK()
ON_WM_KEYDOWN()
END_MESSAGE_MAP()

// ---- marks ----

LRESULT CCheckListBox::DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    const LRESULT result = CListBox::DefWindowProc(message, wParam, lParam);
    if (result < 0) {
        return result;
    }
    switch (message) {
        case LB_ADDSTRING:
        case LB_INSERTSTRING:
            // Rows from before the object was tied to the window have no marks yet.
            m_marks.resize(static_cast<std::size_t>(GetCount()) - 1);
            m_marks.insert(m_marks.begin() + result, Mark());
            break;
        case LB_DELETESTRING:
            if (wParam < m_marks.size()) {
                m_marks.erase(m_marks.begin() + static_cast<std::ptrdiff_t>(wParam));
            }
            break;
        case LB_RESETCONTENT:
            m_marks.clear();
            break;
        default:
            break;
    }
    return result;
}

CCheckListBox::Mark* CCheckListBox::MarkOf(int index) {
    const int count = GetCount();
    if (index < 0 || index >= count) {
        return nullptr;
    }
    m_marks.resize(static_cast<std::size_t>(count));
    return &m_marks[static_cast<std::size_t>(index)];
}

int CCheckListBox::GetCheck(int index) const {
    const Mark* const mark = MarkOf(index);
    return mark ? mark->check : BST_UNCHECKED;
}

void CCheckListBox::SetCheck(int index, int check) {
    if (Mark* const mark = MarkOf(index)) {
        mark->check = check;
        RedrawRow(index);
    }
}

BOOL CCheckListBox::IsEnabled(int index) const {
    const Mark* const mark = MarkOf(index);
    return mark && mark->isEnabled;
}

void CCheckListBox::Enable(int index, BOOL enable) {
    if (Mark* const mark = MarkOf(index)) {
        mark->isEnabled = enable != FALSE;
        RedrawRow(index);
    }
}

void CCheckListBox::Tell(int code) const {
    ::SendMessage(::GetParent(m_hWnd), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(), code), reinterpret_cast<LPARAM>(m_hWnd));
}

void CCheckListBox::Toggle(int index) {
    if (IsEnabled(index)) {
        SetCheck(index, GetCheck(index) == BST_UNCHECKED ? BST_CHECKED : BST_UNCHECKED);
        Tell(CLBN_CHKCHANGE);
    }
}

// ---- input ----

int CCheckListBox::CheckFromPoint(CPoint point, BOOL& inCheck) const {
    BOOL outside = FALSE;
    const auto index = static_cast<int>(ItemFromPoint(point, outside));
    inCheck = FALSE;
    CRect row;
    if (outside || GetItemRect(index, row) == LB_ERR) {
        return -1;
    }
    // The whole edge before the text: a small box is hard to hit.
    inCheck = point.x < CheckRect(row).right;
    return index;
}

void CCheckListBox::OnLButtonDown(UINT, CPoint point) {
    const auto now = controls::FollowPress(*this, point);
    if (!now) {
        return;
    }
    BOOL inCheck = FALSE;
    const int index = CheckFromPoint(*now, inCheck);
    if (!inCheck) {
        Default();
        return;
    }
    const HWND window = m_hWnd;
    // Who hears of the check asks which row is selected.
    if (GetSelCount() == LB_ERR && GetCurSel() != index) {
        SetCurSel(index);
        Tell(LBN_SELCHANGE);
    }
    if (::IsWindow(window)) {
        Toggle(index);
    }
}

void CCheckListBox::OnLButtonDblClk(UINT flags, CPoint point) {
    BOOL inCheck = FALSE;
    CheckFromPoint(point, inCheck);
    if (inCheck && !controls::HasPressMoved(*this)) {
        OnLButtonDown(flags, point);
    } else {
        Default();
    }
}

void CCheckListBox::OnKeyDown(UINT key, UINT, UINT) {
    if (key == VK_SPACE && !controls::IsBlankSought(*this)) {
        Toggle(GetCaretIndex());
    } else {
        Default();
    }
}

// ---- face ----

RECT CCheckListBox::CheckRect(const RECT& row) {
    const int size = controls::Scale(13);
    const int left = row.left + controls::Scale(4);
    const int top = (row.top + row.bottom - size) / 2;
    return {left, top, left + size, top + size};
}

void CCheckListBox::RedrawRow(int index) {
    CRect row;
    if (GetItemRect(index, row) != LB_ERR) {
        InvalidateRect(row);
    }
}

void CCheckListBox::DrawCheck(CDC* dc, const CRect& place, int check, bool isEnabled) {
    controls::DrawCheckMark(*dc, place, check, {.isEnabled = isEnabled});
}

void CCheckListBox::DrawItem(LPDRAWITEMSTRUCT item) {
    const auto index = static_cast<int>(item->itemID);
    const bool isEnabled = IsWindowEnabled() && IsEnabled(index);
    const controls::RowColors plain = {::GetBkColor(item->hDC), ::GetTextColor(item->hDC)};
    const controls::RowColors colors = controls::ColorsOfRow(
        {.isSelected = (item->itemState & ODS_SELECTED) != 0, .isActive = GetFocus() == this, .isEnabled = isEnabled},
        plain);
    const RECT check = CheckRect(item->rcItem);
    DrawCheck(CDC::FromHandle(item->hDC), check, GetCheck(index), isEnabled);

    RECT text = item->rcItem;
    text.left = check.right + controls::Scale(3);
    ::SetDCBrushColor(item->hDC, colors.ground);
    ::FillRect(item->hDC, &text, static_cast<HBRUSH>(::GetStockObject(DC_BRUSH)));
    text.left += controls::Scale(3);
    CString label;
    GetText(index, label);
    ::SetTextColor(item->hDC, colors.text);
    ::DrawText(item->hDC, label, label.GetLength(), &text, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}
