/*
 * Fills a list box with the names of a grid's hidden columns and turns presses on its entries into
 * column drags of that grid. Fill stores the column index as each entry's item data, and drawing,
 * mouse and keyboard code get back from entry to column through ColumnOf. Erasing the background
 * also yields the text colour that DrawItem uses afterwards. SetOwnerGrid must have been called
 * before the list is measured, drawn or used, as these paths use the grid unchecked.
 */
#include "uilib/grid/columns/GridColumnListBox.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/controls/common/TypeAhead.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/view/DrawingScopes.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuGridColumnListBox, CListBox)

BEGIN_MESSAGE_MAP(CZavuGridColumnListBox, CListBox)
ON_WM_ERASEBKGND()
ON_WM_LBUTTONDOWN()
ON_WM_KEYDOWN()
END_MESSAGE_MAP()

void CZavuGridColumnListBox::Fill() {
    ResetContent();
    for (int column = 0; column < m_Columns.GetColumnCount(); ++column) {
        if (!m_Columns.GetColumnVisible(column)) {
            SetItemData(AddString(m_Columns.GetColumnName(column)), static_cast<DWORD_PTR>(column));
        }
    }
}

// Gives -1 for LB_ERR and for entries past the end, so callers can pass on what the list box
// returned.
int CZavuGridColumnListBox::ColumnOf(int entry) const {
    return entry >= 0 && entry < GetCount() ? static_cast<int>(GetItemData(entry)) : -1;
}

int CZavuGridColumnListBox::GetEntryHeight() const {
    constexpr int kPadding = 6;
    return m_pGrid->GetDeviceTextHeight() + GlobalData().Scale(kPadding);
}

void CZavuGridColumnListBox::MeasureItem(LPMEASUREITEMSTRUCT item) {
    item->itemHeight = static_cast<UINT>(GetEntryHeight());
}

void CZavuGridColumnListBox::DrawItem(LPDRAWITEMSTRUCT item) {
    constexpr int kMargin = 5;
    const int column = ColumnOf(static_cast<int>(item->itemID));
    if (column < 0) {
        return;
    }
    const CZavuGlobalData& data = GlobalData();
    CDC* dc = CDC::FromHandle(item->hDC);
    const bool selected = (item->itemState & ODS_SELECTED) != 0;
    CRect rect = item->rcItem;
    COLORREF textColor = FirstColor(m_clrText, data.clrWindowText);
    if (m_bThemed) {
        // The colour from the visual manager comes first, then the one kept by OnEraseBkgnd, then
        // the system's.
        textColor = FirstColor(
            CZavuVisualManager::GetInstance()->OnDrawGridColumnChooserItem(m_pGrid, dc, rect, selected), textColor);
    } else {
        dc->FillSolidRect(&rect, data.clrBtnFace);
        dc->Draw3dRect(&rect, data.clrBtnLight, data.clrBtnDkShadow);
        dc->Draw3dRect(rect.left + 1, rect.top + 1, rect.Width() - 2, rect.Height() - 2, data.clrBtnHilite,
                       data.clrBtnShadow);
    }
    const CZavuObjectScope font(dc, m_pGrid->GetTextFont());
    const CZavuTextColorScope color(dc, textColor);
    dc->SetBkMode(TRANSPARENT);
    rect.DeflateRect(GlobalData().Scale(kMargin), 0);
    dc->DrawText(m_Columns.GetColumnName(column), &rect, DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
    if (selected && !m_bThemed) {
        // Inverts the whole button, so it has to follow the text, which is inverted with it.
        dc->InvertRect(&item->rcItem);
    }
}

BOOL CZavuGridColumnListBox::OnEraseBkgnd(CDC* dc) {
    if (!m_bThemed) {
        // Drops the colour that an earlier themed erase has left.
        m_clrText = CLR_NONE;
        return CListBox::OnEraseBkgnd(dc);
    }
    CRect client;
    GetClientRect(&client);
    m_clrText = CZavuVisualManager::GetInstance()->OnFillGridGroupByBoxBackground(dc, client);
    return TRUE;
}

void CZavuGridColumnListBox::OnLButtonDown(UINT keys, CPoint point) {
    BOOL isOutside = TRUE;
    const auto entry = static_cast<int>(ItemFromPoint(point, isOutside));
    CRect rect;
    // Taken before the base class handles the press, so that both describe the entry as the user
    // saw it.
    GetItemRect(entry, &rect);
    CListBox::OnLButtonDown(keys, point);
    // ItemFromPoint names the nearest entry even for a point in the blank space below the last
    // one, hence the test against its rectangle.
    if (const int column = ColumnOf(entry); column >= 0 && rect.PtInRect(point)) {
        MapWindowPoints(m_pGrid, &rect);
        MapWindowPoints(m_pGrid, &point, 1);
        // The grid works in its own client coordinates, and it has to know the press point before
        // the drag begins.
        m_pGrid->SetHeaderPressPoint(point);
        m_pGrid->OnHeaderMouseDown(column, rect, FALSE, TRUE);
    }
}

void CZavuGridColumnListBox::OnKeyDown(UINT key, UINT repeat, UINT flags) {
    if (key == VK_ESCAPE && m_pGrid->GetDraggedColumn() >= 0) {
        m_pGrid->OnHeaderMouseUp(CPoint(-1, -1), FALSE);
        return;
    }
    // Read before the base class gets the key, since that may move the selection or change the
    // name being typed. A Space that belongs to such a name shows no column.
    const int entry = GetCurSel();
    const int column = ColumnOf(entry);
    const bool isShowKey = key == VK_RETURN || (key == VK_SPACE && !controls::IsBlankSought(*this));
    // The list hears of it, too: the next letter begins another name.
    CListBox::OnKeyDown(key, repeat, flags);
    if (!isShowKey || column < 0 || m_pGrid->IsBusy() || !m_pGrid->m_Options.columnDragging) {
        return;
    }
    m_pGrid->SetColumnVisible(column, TRUE);
    // Who wants more columns presses on, and that must not reach a cell.
    if (SetCurSel(std::min(entry, GetCount() - 1)) == LB_ERR) {
        m_pGrid->SetFocus();
    }
}
