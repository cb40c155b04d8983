/*
 * Turns typing in a filter bar box into filtering: each change of text goes to the grid with the
 * box's column, and Escape, Tab and Down steer the grid instead of the edit.
 */
#include "uilib/grid/filter/GridFilterEdit.h"

#include "platform/app/core/Handlers.h"
#include "uilib/grid/GridCtrl.h"

IMPLEMENT_DYNAMIC(CZavuGridFilterEdit, CZavuEdit)

BEGIN_MESSAGE_MAP(CZavuGridFilterEdit, CZavuEdit)
ON_WM_SETFOCUS()
ON_WM_GETDLGCODE()
ON_WM_KEYDOWN()
ON_WM_CHAR()
ON_CONTROL_REFLECT_EX(EN_CHANGE, OnChange)
END_MESSAGE_MAP()

void CZavuGridFilterEdit::OnSetFocus(CWnd* former) {
    CZavuEdit::OnSetFocus(former);
    // The grid keeps the column, so that the focus can return to this box later.
    m_Grid.SetFilterBarFocusColumn(m_nColumn);
}

UINT CZavuGridFilterEdit::OnGetDlgCode() {
    // Tab and Escape have their own meaning here, in a dialog too.
    return CZavuEdit::OnGetDlgCode() | DLGC_WANTALLKEYS;
}

void CZavuGridFilterEdit::OnKeyDown(UINT key, UINT repeat, UINT flags) {
    if (key == VK_ESCAPE) {
        IsSearchMode() ? m_Grid.ClearFilterBar() : SetWindowText(u"");
    } else if (key == VK_TAB) {
        m_Grid.FocusNextFilterEdit(m_Grid.IsShiftDown());
    } else if (key == VK_DOWN) {
        // The way to the rows that were found, for who has no mouse.
        m_Grid.SetFilterBarFocusColumn(-1);
        // With -1 stored first, HasFilterBarFocus already answers false when the grid takes the
        // focus.
        m_Grid.SetFocus();
    } else {
        CZavuEdit::OnKeyDown(key, repeat, flags);
    }
}

void CZavuGridFilterEdit::OnChar(UINT character, UINT repeat, UINT flags) {
    // The key press was dealt with in OnKeyDown; a single-line edit would answer the character
    // that follows with a beep.
    if (character != VK_TAB && character != VK_ESCAPE && character != VK_RETURN) {
        CZavuEdit::OnChar(character, repeat, flags);
    }
}

BOOL CZavuGridFilterEdit::OnChange() {
    const BOOL result = CZavuEdit::OnChange();
    CString text;
    GetWindowText(text);
    m_Grid.ApplyColumnFilter(m_nColumn, text);
    return result;
}
