#include "uilib/grid/rows/GridVirtualMode.h"

#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/items/GridValueText.h"

namespace {

bool IsTakenOver(VARTYPE type) {
    return CZavuGridValueText::IsTyped(type) || type == VT_BOOL;
}

}  // namespace

CZavuGridVirtualMode::CZavuGridVirtualMode(CZavuGridCtrl& grid) : m_Grid(grid) {}

void CZavuGridVirtualMode::EnableVirtualMode(BOOL enable, DataCallback callback, LPARAM parameter) {
    m_Grid.LeaveEdit(GridEndEdit::LayoutChanged);
    m_Grid.ResetSelection();
    ForgetVirtualRows();
    m_bVirtual = enable != FALSE;
    m_pCallback = callback;
    m_lParameter = parameter;
    m_Grid.SetRebuildPending();
    m_Grid.PostAdjustLayout();
}

void CZavuGridVirtualMode::SetVirtualRowCount(int count) {
    if (m_bVirtual) {
        m_Grid.InterruptEdit();
    }
    const int former = std::exchange(m_nCount, std::max(count, 0));
    // Rows are added at the end. Anything else may have put other data in the place of what was there.
    if (m_nCount <= former) {
        m_Grid.CountMove();
    }
    ForgetVirtualRows();
    if (m_nCount < former && m_bVirtual) {
        m_Grid.ClearForNewRows();
    }
    m_Grid.AdjustLayout();
}

void CZavuGridVirtualMode::ForgetVirtualRows() {
    m_Cache.Clear();
}

CZavuGridRow* CZavuGridVirtualMode::GetVirtualRow(int id) {
    if (id < 0 || id >= m_nCount) {
        return nullptr;
    }
    if (CZavuGridRow* row = m_Cache.Find(id)) {
        return row;
    }
    const CZavuWeakPtr alive(&m_Grid);
    CZavuGridRow* row = CreateVirtualRow(id);
    return m_Cache.Add(id, row) && alive ? row : nullptr;
}

CRect CZavuGridVirtualMode::GetVirtualRowRect(int id) const {
    const int height = m_Grid.GetDeviceRowHeight();
    return id >= 0 && id < m_nCount ? m_Grid.GetRowRectAt(LONGLONG{id} * height, height) : CRect();
}

CZavuGridItemID CZavuGridVirtualMode::HitTestVirtualRow(CPoint point, GridRowArea* area) const {
    const int id = m_Grid.FindShownRowAt(m_Grid.ToRowsOffset(point.y));
    const CRect row = GetVirtualRowRect(id);
    if (area) {
        *area = GridRowArea::Name;
    }
    if (!row.PtInRect(point)) {
        return {};
    }
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    for (const int column : columns.GetShownColumns()) {
        const CRect rect = m_Grid.GetColumnRectIn(row, column);
        if (point.x >= rect.right) {
            continue;
        }
        if (point.x < rect.left + (columns.GetSpan(column).isTree ? m_Grid.GetHierarchyLevelOffset() : 0)) {
            break;
        }
        if (area) {
            *area = GridRowArea::Item;
        }
        return CZavuGridItemID(id, column);
    }
    return CZavuGridItemID(id);
}

// ---- making rows ----

BOOL CZavuGridVirtualMode::OnVirtualItemData(ZAVU_GRID_VIRTUAL_DATA& data) {
    data.varValue.Clear();
    data.iImage = -1;
    data.dwData = 0;
    data.clrBackground = m_Grid.GetColors().clrBackground;
    data.clrText = m_Grid.GetColors().clrText;
    data.lfFont = {};
    return m_pCallback ? m_pCallback(&data, m_lParameter) : m_Grid.NotifyOwner(data.hdr, ZAVU_GN_GETVIRTUALDATA) != 0;
}

void CZavuGridVirtualMode::OnVirtualRowData(CZavuGridRow*) {}

CZavuGridRow* CZavuGridVirtualMode::CreateVirtualRow(int id) {
    ZAVU_GRID_VIRTUAL_DATA data;
    data.nRow = id;
    std::unique_ptr<CZavuGridRow> row(m_bVirtual && OnVirtualItemData(data) ? CreateVirtualRowObject(data) : nullptr);
    if (!row) {
        return nullptr;
    }
    row->ReserveItems(m_Grid.GetColumnCount());
    for (int column = 0; column < m_Grid.GetColumnCount(); ++column) {
        data.nRow = id;
        data.nColumn = column;
        if (!OnVirtualItemData(data)) {
            break;
        }
        row->AddItem(CreateVirtualItem(data));
    }
    row->SetRowId(id);
    OnVirtualRowData(row.get());
    PlaceVirtualRow(*row);
    return row.release();
}

void CZavuGridVirtualMode::PlaceVirtualRow(CZavuGridRow& row) const {
    row.Measure(LONGLONG{row.GetRowId()} * m_Grid.GetDeviceRowHeight(), !row.IsFiltered());
}

CZavuGridRow* CZavuGridVirtualMode::CreateVirtualRowObject(const ZAVU_GRID_VIRTUAL_DATA& data) {
    CZavuGridRow* row = m_Grid.CreateRowObject();
    row->SetOwnerGrid(&m_Grid);
    row->SetRowId(data.nRow);
    row->SetData(data.dwData);
    return row;
}

CZavuGridItem* CZavuGridVirtualMode::CreateVirtualItem(const ZAVU_GRID_VIRTUAL_DATA& data) {
    CZavuGridItem* item = m_Grid.CreateItem(data.nRow, data.nColumn);
    if (!item) {
        return nullptr;
    }
    item->ChangeType(IsTakenOver(data.varValue.vt) ? static_cast<const VARIANT&>(data.varValue) : VARIANT());
    item->Init();
    item->SetFlags();
    item->SetColumn(data.nColumn);
    if (data.dwData != 0 || data.clrBackground != CLR_NONE || data.clrText != CLR_NONE || data.iImage != -1) {
        CZavuGridItemSettings& settings = item->ChangeSettings();
        settings.userData = data.dwData;
        settings.background = data.clrBackground;
        settings.textColor = data.clrText;
        settings.image = data.iImage;
    }
    return item;
}
