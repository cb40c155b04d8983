#include "uilib/grid/rows/GridSorting.h"

#include "uilib/foundation/ScopedValue.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/rows/SortableArray.h"

namespace {

template <class Value>
int Order(const Value& first, const Value& second) {
    return (second < first) - (first < second);
}

}  // namespace

// ---- sorting ----

void CZavuGridSorting::Reorder() {
    if (m_Grid.IsVirtualMode()) {
        // The owner sorts its rows, and only it knows where they are now.
        m_Grid.ClearForNewRows();
    }
    m_Grid.SetRebuildPending();
    m_Grid.AdjustLayout();
}

void CZavuGridSorting::SetSortColumn(int column, BOOL ascending, BOOL add) {
    const CWaitCursor wait;
    m_Grid.GetColumnsInfo().SetSortColumn(column, ascending, add);
    Reorder();
}

void CZavuGridSorting::ToggleSortColumn(int column) {
    if (!(m_Grid.m_Options.headerFlags & CZavuGridOptions::HeaderSort)) {
        return;
    }
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    const int state = columns.GetColumnState(column);
    if (columns.IsMultiSort() && state < 0) {
        RemoveSortColumn(column);
        Reorder();
    } else {
        SetSortColumn(column, state <= 0, columns.IsMultiSort());
    }
}

void CZavuGridSorting::RemoveSortColumn(int column) {
    m_Grid.GetColumnsInfo().RemoveSortColumn(column);
    m_Grid.SetRebuildPending();
}

BOOL CZavuGridSorting::IsSortingOn() const {
    return m_Grid.GetColumnsInfoConst().GetSortColumnCount() > 0;
}

BOOL CZavuGridSorting::IsMarkSortedColumn() const {
    return m_Grid.m_Options.markSortedColumn;
}

void CZavuGridSorting::EnableMarkSortedColumn(BOOL enable, BOOL redraw) {
    m_Grid.m_Options.markSortedColumn = enable != FALSE;
    if (redraw && m_Grid.m_hWnd) {
        m_Grid.RedrawWindow();
    }
}

// ---- grouping ----

int CZavuGridSorting::InsertGroupByColumn(int position, int column) {
    const int result = m_Grid.GetColumnsInfo().InsertGroupColumn(position, column);
    if (result != -1) {
        Reorder();
    }
    return result;
}

BOOL CZavuGridSorting::RemoveGroupByColumn(int column) {
    if (m_Grid.GetColumnsInfo().RemoveGroupColumn(column)) {
        Reorder();
    }
    return TRUE;
}

BOOL CZavuGridSorting::IsGroupedByColumns() const {
    return m_Grid.GetColumnsInfoConst().GetGroupColumnCount() > 0;
}

BOOL CZavuGridSorting::CanGroupByColumn(int) const {
    return TRUE;
}

int CZavuGridSorting::GetGroupValue(const CZavuGridRow*, int) const {
    return -1;
}

CString CZavuGridSorting::GetGroupName(int, int) const {
    return {};
}

void CZavuGridSorting::GetGroupCaption(CString& caption, int column, CZavuGridItem* item) const {
    caption.Format(u"%s: %s", m_Grid.GetColumnName(column), item->GetLabel());
}

BOOL CZavuGridSorting::GetGroupRowCaption(const CZavuGridRow* row, CString& caption) const {
    if (!row->IsAutoGroup() || !row->GetItem(0)) {
        return FALSE;
    }
    caption = row->GetItem(0)->FormatItem();
    return !caption.IsEmpty();
}

CString CZavuGridSorting::GetCaptionOfGroup(const CZavuGridRow* member, int column) const {
    if (const int value = GetGroupValue(member, column); value != -1) {
        return GetGroupName(value, column);
    }
    CString caption;
    if (CZavuGridItem* item = member->GetItem(column)) {
        GetGroupCaption(caption, column, item);
    }
    return caption;
}

// ---- comparisons ----

int CZavuGridSorting::CompareItemValues(CZavuGridItem* first, CZavuGridItem* second) const {
    const VARIANT& left = first->GetValue();
    const VARIANT& right = second->GetValue();
    if (left.vt == right.vt) {
        if (left.vt == VT_BSTR) {
            return ::VarBstrCmp(left.bstrVal, right.bstrVal, LOCALE_USER_DEFAULT, 0) - VARCMP_EQ;
        }
        if (const auto rank = CZavuSortableArray::RankOf(left)) {
            return Order(*rank, *CZavuSortableArray::RankOf(right));
        }
        if (left.vt == VT_DECIMAL) {
            return Order(ExactNumber(left.GetDecimal()).ToReal(), ExactNumber(right.GetDecimal()).ToReal());
        }
    }
    if (first->GetLabel().IsEmpty() && second->GetLabel().IsEmpty()) {
        return Order(first->GetSettings().image, second->GetSettings().image);
    }
    return Order(first->GetLabel(), second->GetLabel());
}

int CZavuGridSorting::CompareRows(const CZavuGridRow* first, const CZavuGridRow* second, int column) const {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    const int direction = columns.GetColumnState(column);
    if (!first->HasValueField() || !second->HasValueField() || (direction == 0 && !columns.IsGroupColumn(column))) {
        return 0;
    }
    CZavuGridItem* left = first->GetItem(column);
    CZavuGridItem* right = second->GetItem(column);
    // A row without the item comes first: if it were equal to any other, it would keep the rows on its two sides apart.
    const int order = left && right ? CompareItemValues(left, right) : (left != nullptr) - (right != nullptr);
    return direction < 0 ? -order : order;
}

int CZavuGridSorting::CompareGroups(const CZavuGridRow* first, const CZavuGridRow* second, int column) const {
    const int left = GetGroupValue(first, column);
    const int right = GetGroupValue(second, column);
    if (left == -1 && right == -1) {
        return CompareRows(first, second, column);
    }
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    const int direction = columns.GetColumnState(column);
    if (direction == 0 && !columns.IsGroupColumn(column)) {
        return 0;
    }
    return direction < 0 ? Order(right, left) : Order(left, right);
}

int CZavuGridSorting::CompareRowsBySortKeys(const CZavuGridRow* first, const CZavuGridRow* second) const {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    // Rows may also be placed one by one, outside a rebuild.
    const std::vector<int> found = m_Keys.empty() ? columns.GetGroupAndSortColumns() : std::vector<int>();
    int groupKeys = columns.GetGroupColumnCount();
    for (const int column : m_Keys.empty() ? found : m_Keys) {
        if (const int order =
                groupKeys-- > 0 ? CompareGroups(first, second, column) : CompareRows(first, second, column)) {
            return order;
        }
    }
    return 0;
}

// ---- the run ----

int CZavuGridSorting::GetSharedGroupLevel(const CZavuGridRow* first, const CZavuGridRow* second) const {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    if (!first || first->HasValueField() != second->HasValueField()) {
        return -1;
    }
    int level = 0;
    while (level < columns.GetGroupColumnCount() && CompareGroups(first, second, columns.GetGroupColumn(level)) == 0) {
        ++level;
    }
    return level - 1;
}

void CZavuGridSorting::RebuildGroups() {
    const CZavuScopedValue keys(m_Keys, m_Grid.GetColumnsInfoConst().GetGroupAndSortColumns());
    CZavuSortableArray sorted(m_Grid, m_Grid.GetAllRows());
    sorted.Sort(m_Keys);
    const bool isGrouped = IsGroupedByColumns();
    if (m_Grid.m_Options.onePassSorting && !isGrouped) {
        m_Grid.GetOrderedRows() = sorted.GetRows();
        return;
    }
    // A list of its own, since rows may be removed by who compares them or names their groups.
    CZavuGridRowList ordered;
    // Rows that come in order find their place at once, also when each is placed by itself.
    const CZavuGridRow* previous = nullptr;
    for (CZavuGridRow* row : sorted.GetRows()) {
        if (m_Grid.m_Options.onePassSorting) {
            int end = static_cast<int>(ordered.size());
            row->JoinGroup(row->CreateGroupRows(ordered, end, previous, GetSharedGroupLevel(previous, row)));
            ordered.push_back(row);
            previous = row;
            continue;
        }
        row->SetRowId(-1);
        isGrouped ? row->AddToGroupedList(ordered) : row->AddToSortedList(ordered);
    }
    m_Grid.GetOrderedRows() = std::move(ordered);
}
