/*
 * Keeps a grid's columns with their order, widths, sorting and grouping, and works out where each
 * header lies. m_Shown lists the visible columns from left to right, m_Positions is its inverse
 * with -1 for hidden ones, and both hold indexes into m_Columns, as m_Groups does. A change of
 * visibility or order first notes the group and sort keys, then lets UpdateOrder rebuild both
 * lists and compare the keys, and at last reports the change. Widths flow through FitWidths, if
 * columns are stretched, into the spans that FindSpans caches for drawing and hit testing. Most
 * grid-dependent values have a fallback for when there is no grid.
 */
#include "uilib/grid/columns/GridColumnsInfo.h"

#include <algorithm>
#include <cmath>

#include "uilib/grid/GridCtrl.h"

namespace {

// A negative `room` copies everything, so the target must then hold all the columns. Returns how
// many were copied.
int CopyOut(const std::vector<int>& columns, int* target, int room) {
    const int size = static_cast<int>(columns.size());
    const int count = room < 0 ? size : std::min(room, size);
    std::copy_n(columns.begin(), count, target);
    return count;
}

bool Contains(const std::vector<int>& columns, int column) {
    return std::ranges::find(columns, column) != columns.end();
}

}  // namespace

IMPLEMENT_DYNAMIC(CZavuGridColumnsInfo, CObject)

const CZavuGridColumnsItem& CZavuGridColumnsInfo::Missing() {
    // Static, so that the reference stays valid for any caller that keeps it.
    static const CZavuGridColumnsItem missing;
    return missing;
}

// ---- the columns ----

int CZavuGridColumnsInfo::InsertColumn(int position, LPCTSTR name, int width, int image, BOOL hideText) {
    // A position equal to the count appends.
    if (position < 0 || position > GetColumnCount()) {
        return -1;
    }
    auto column = std::make_unique<CZavuGridColumnsItem>();
    column->m_strName = name;
    column->m_nWidth = column->m_nFittedWidth = width;
    column->m_iImage = image;
    // Without an image the text stays, or the header would show nothing.
    column->m_bTextHidden = hideText && image != -1;
    m_Columns.insert(m_Columns.begin() + position, std::move(column));
    // Existing indexes move up before the new one is entered, or it would be shifted as well.
    // Inserting at 1 turns the shown columns 0, 1, 2 into 0, 2, 3, and then into 0, 1, 2, 3.
    ShiftColumnIndexes(position);
    ShowInserted(position);
    return position;
}

void CZavuGridColumnsInfo::ShowInserted(int column) {
    // Without an order of its own m_Shown is ascending, so a binary search finds the place;
    // otherwise the new column goes to the end.
    const auto place = m_bOwnOrder ? m_Shown.end() : std::ranges::lower_bound(m_Shown, column);
    int position = static_cast<int>(place - m_Shown.begin());
    m_Shown.insert(place, column);
    // Makes room at the column's index, so that the entries of later columns move along with their
    // indexes. Only positions from the new one on have changed and are renumbered below.
    m_Positions.insert(m_Positions.begin() + column, position);
    for (; position < GetColumnsEnd(); ++position) {
        m_Positions[m_Shown[position]] = position;
    }
    // The layout waits until it is asked for, so that many insertions in a row don't each repeat
    // it.
    m_bSpansKnown = false;
}

void CZavuGridColumnsInfo::ShiftColumnIndexes(int position) {
    // Adds 1 to the indexes at or behind the position: for position 2 the groups 3, 1 become 4, 1.
    const auto shift = [position](int& column) { column += column >= position; };
    std::ranges::for_each(m_Groups, shift);
    // Without an order of their own, those before the position stand before those behind it.
    std::for_each(m_bOwnOrder ? m_Shown.begin() : std::ranges::lower_bound(m_Shown, position), m_Shown.end(), shift);
}

void CZavuGridColumnsInfo::RemoveAllColumns() {
    m_Columns.clear();
    m_Groups.clear();
    m_Shown.clear();
    m_bOwnOrder = false;
    // With no columns and no groups left the keys are empty too, so this asks for no rebuild.
    UpdateOrder({});
    OnColumnsChanged();
}

void CZavuGridColumnsInfo::SetColumnTextTruncated(int column, BOOL truncated) {
    if (IsColumn(column)) {
        m_Columns[column]->m_bTextTruncated = truncated != FALSE;
    }
}

void CZavuGridColumnsInfo::SetColumnFilterEdit(int column, std::unique_ptr<CWnd> edit) {
    if (IsColumn(column)) {
        // Takes over the edit and destroys the one it replaces. For an unknown column the passed
        // edit is destroyed on return.
        m_Columns[column]->m_pFilterEdit = std::move(edit);
    }
}

// ---- their order ----

void CZavuGridColumnsInfo::UpdateOrder(const std::vector<int>& formerKeys) {
    m_Positions.assign(m_Columns.size(), -1);
    // The former order comes first and then every column by index, and the first mention of a
    // column counts. If 2, 0 were shown in an own order and 1 becomes visible, 2, 0, 0, 1, 2
    // yields 2, 0, 1. So a column that was hidden comes back at the end of an own order.
    std::vector<int> wanted = std::exchange(m_Shown, {});
    if (!m_bOwnOrder) {
        wanted.clear();
    }
    for (int column = 0; column < GetColumnCount(); ++column) {
        wanted.push_back(column);
    }
    for (const int column : wanted) {
        // Also drops unknown and repeated indexes, on which SetArrangement relies.
        if (IsColumn(column) && At(column).m_bVisible && m_Positions[column] < 0) {
            m_Positions[column] = GetColumnsEnd();
            m_Shown.push_back(column);
        }
    }
    RecalcFreezeOffset();
    // Of several sorted columns the first one counts most.
    if (m_pGrid && GetGroupAndSortColumns() != formerKeys) {
        m_pGrid->SetRebuildPending();
    }
}

BOOL CZavuGridColumnsInfo::SetColumnVisible(int column, BOOL show) {
    if (!IsColumn(column)) {
        return FALSE;
    }
    // The keys must be noted before the change, as UpdateOrder compares them with the new ones.
    const std::vector<int> keys = GetGroupAndSortColumns();
    m_Columns[column]->m_bVisible = show != FALSE;
    UpdateOrder(keys);
    OnColumnsChanged();
    return TRUE;
}

BOOL CZavuGridColumnsInfo::SetColumnOrder(int position, int column) {
    // The position must be one that a shown column has now, so the count itself is refused.
    if (!GetColumnVisible(column) || OrderToIndex(position) < 0) {
        return FALSE;
    }
    const std::vector<int> keys = GetGroupAndSortColumns();
    // Removed first, so the column ends up exactly at `position`: moving 0 to position 2 in 0, 1,
    // 2, 3 gives 1, 2, 0, 3.
    std::erase(m_Shown, column);
    m_Shown.insert(m_Shown.begin() + position, column);
    // Set after the keys are noted, because they depend on it, and before UpdateOrder, which would
    // otherwise discard the new order.
    m_bOwnOrder = true;
    UpdateOrder(keys);
    OnColumnsChanged();
    return TRUE;
}

std::span<const int> CZavuGridColumnsInfo::GetColumnsBetween(int column, int other) const {
    // Both ends are included and may come in either order. If one of them is not shown, its
    // position is -1 and the result is empty. The span looks into m_Shown, so it must not outlive
    // a change of the order.
    const auto [first, last] = std::minmax({IndexToOrder(column), IndexToOrder(other)});
    return first < 0 ? std::span<const int>() : std::span(m_Shown).subspan(first, last - first + 1);
}

int CZavuGridColumnsInfo::GetOrderArray(int* columns, int count) const {
    return CopyOut(m_Shown, columns, count);
}

int CZavuGridColumnsInfo::GetTreeColumn() const {
    const int chosen = m_pGrid ? m_pGrid->m_Options.treeColumn : -1;
    // A chosen column that is hidden gives way to the first visible one, so the tree keeps a
    // place.
    return GetColumnVisible(chosen) ? chosen : GetFirstVisibleColumn();
}

// ---- their widths ----

int CZavuGridColumnsInfo::Zoomed(int width) const {
    return m_pGrid ? m_pGrid->Zoomed(width) : width;
}

int CZavuGridColumnsInfo::GetHierarchyOffset() const {
    return m_pGrid ? m_pGrid->GetHierarchyOffset() : 0;
}

int CZavuGridColumnsInfo::GetColumnAutoWidth(int column) const {
    const int width = m_pGrid && IsColumn(column) ? m_pGrid->OnGetColumnAutoWidth(column) : -1;
    // A negative answer from the grid means that it has no automatic width to offer.
    return width >= 0 ? width : At(column).m_nWidth;
}

int CZavuGridColumnsInfo::GetMinColumnWidth(int column) const {
    return m_pGrid ? m_pGrid->GetBaseRowHeight(column) : 0;
}

int CZavuGridColumnsInfo::GetNaturalWidth(int column) const {
    // Not zoomed yet; a width set explicitly wins over the automatic one.
    return At(column).m_bExplicitWidth ? At(column).m_nWidth : GetColumnAutoWidth(column);
}

int CZavuGridColumnsInfo::GetColumnWidth(int column) const {
    if (!GetColumnVisible(column)) {
        return 0;
    }
    // Fitted widths are already in zoomed pixels.
    return m_bStretch ? At(column).m_nFittedWidth : Zoomed(GetNaturalWidth(column));
}

BOOL CZavuGridColumnsInfo::SetColumnWidth(int column, int width) {
    if (!IsColumn(column)) {
        return FALSE;
    }
    const double scale = m_pGrid ? m_pGrid->GetScale() : 1.0;
    // Widths come in as zoomed pixels and are stored unzoomed, rounded up: 101 pixels at a scale
    // of 1.5 become 68.
    const auto unzoomed = [scale](int pixels) { return static_cast<int>(std::ceil(pixels / scale)); };
    const auto keepFittedWidths = [&] {
        for (const int shown : m_Shown) {
            m_Columns[shown]->m_nWidth = unzoomed(At(shown).m_nFittedWidth);
        }
    };
    if (m_bStretch) {
        // Stores what is on the screen as the starting point, so that the columns before the
        // resized one keep their widths. It has to come before the new width is stored, which it
        // would overwrite.
        keepFittedWidths();
    }
    m_Columns[column]->m_nWidth = unzoomed(width);
    m_Columns[column]->m_bExplicitWidth = true;
    RecalcColumnsWidth(m_nTotalWidth, column);
    if (m_bStretch) {
        // Stores the result of the new fitting as well, for the columns behind the resized one
        // have changed.
        keepFittedWidths();
    }
    return TRUE;
}

BOOL CZavuGridColumnsInfo::CheckColumnWidth(int column, int& width) const {
    if (!m_bStretch) {
        width = std::max(width, GetMinColumnWidth(column));
        return TRUE;
    }
    int minimum = 0;
    int maximum = 0;
    if (!GetColumnWidthLimits(column, minimum, maximum)) {
        return FALSE;
    }
    // The limits were accepted only with minimum below maximum, as clamp needs it.
    width = std::clamp(width, minimum, maximum);
    return TRUE;
}

BOOL CZavuGridColumnsInfo::GetColumnWidthLimits(int column, int& minimum, int& maximum) const {
    if (!m_bStretch || !IsColumn(column)) {
        return FALSE;
    }
    if (IsColumnFixedWidth(column)) {
        minimum = maximum = At(column).m_nWidth;
        return FALSE;
    }
    minimum = GetMinColumnWidth(column);
    maximum = m_nTotalWidth - GetHierarchyOffset();
    // Stretchable columns behind this one can give way down to their minimum, while the others
    // keep their width. With 500 in all, no hierarchy offset, 100 taken before the column and two
    // stretchable ones of at least 20 behind it, the maximum is 360.
    for (const int other : m_Shown) {
        if (IsColumnStretchable(other) && IndexToOrder(other) > IndexToOrder(column)) {
            maximum -= GetMinColumnWidth(other);
        } else if (other != column) {
            maximum -= At(other).m_nFittedWidth;
        }
    }
    maximum = std::max(minimum, maximum);
    return minimum < maximum;
}

void CZavuGridColumnsInfo::RecalcColumnsWidth(int available, int resized) {
    if (m_bStretch) {
        // The hierarchy offset is held back here because FindSpans adds it to the tree column. The
        // fitting must precede the spans, which are made from its widths.
        FitWidths(available - GetHierarchyOffset(), IndexToOrder(resized));
    }
    RecalcFreezeOffset();
    if (m_bStretch) {
        m_nTotalWidth = available;
    }
}

void CZavuGridColumnsInfo::FitWidths(int target, int resizedPosition) {
    std::vector<int> stretched;
    int natural = 0;
    int minimum = 0;
    int fixed = 0;
    for (const int column : m_Shown) {
        int& width = m_Columns[column]->m_nFittedWidth;
        // Only stretchable columns behind the resized one share the remaining room. A position of
        // -1 lets all the stretchable ones take part.
        if (IsColumnStretchable(column) && IndexToOrder(column) > resizedPosition) {
            stretched.push_back(column);
            natural += Zoomed(GetNaturalWidth(column));
            width = GetMinColumnWidth(column);
            minimum += width;
        } else {
            width = Zoomed(At(column).m_nWidth);
            fixed += width;
        }
    }
    // Leaves them at their minimum when there is no room beyond it or they want no more. This also
    // covers the case without such columns, 0 against 0, so below `natural` is above zero and
    // `stretched` is not empty.
    if (fixed + minimum >= target || minimum >= natural) {
        return;
    }
    // For a target of 500, 100 fixed and natural widths of 100 and 200, the ratio is 400 / 300,
    // which gives 133 and 266.
    const double ratio = static_cast<double>(target - fixed) / natural;
    int sum = fixed;
    for (const int column : stretched) {
        int& width = m_Columns[column]->m_nFittedWidth;
        width = std::max(width, static_cast<int>(ratio * std::max(Zoomed(GetNaturalWidth(column)), width)));
        sum += width;
    }
    if (sum < target) {
        // Pixels lost by rounding down go to the last column when there was room to grow, here
        // making 267, and to the first when the columns had to shrink.
        m_Columns[target >= fixed + natural ? stretched.back() : stretched.front()]->m_nFittedWidth += target - sum;
    }
}

int CZavuGridColumnsInfo::GetFirstMarkedColumnOffset() const {
    int offset = 0;
    for (const int column : m_Shown) {
        if (GetColumnMarkFlag(column)) {
            return offset;
        }
        offset += GetColumnWidth(column);
    }
    // The same answer as for a marked column that stands first.
    return 0;
}

void CZavuGridColumnsInfo::SetFreezeColumns(int count) {
    m_nFrozenCount = count;
    RecalcFreezeOffset();
}

void CZavuGridColumnsInfo::RecalcFreezeOffset() {
    m_bSpansKnown = false;
    // Done at once, so that the frozen and total widths are up to date on return.
    FindSpans();
}

void CZavuGridColumnsInfo::FindSpans() const {
    // The flag is set before the work, so a call that comes back here during the layout returns
    // instead of starting over.
    if (std::exchange(m_bSpansKnown, true)) {
        return;
    }
    m_Spans.assign(m_Columns.size(), {});
    const int tree = GetTreeColumn();
    int left = 0;
    m_nFrozenWidth = 0;
    // Offsets count from the left of the list, without scrolling. Widths of 100, 80 and 60 with a
    // hierarchy offset of 20 in the first, frozen column give lefts of 0, 120 and 200, a frozen
    // width of 120 and a total of 260.
    for (const int column : m_Shown) {
        const int width = GetColumnWidth(column) + (column == tree ? GetHierarchyOffset() : 0);
        const bool isFrozen = IndexToOrder(column) < m_nFrozenCount;
        m_Spans[column] = {left, width, isFrozen, column == tree};
        left += width;
        m_nFrozenWidth += isFrozen ? width : 0;
    }
    // Stretched columns have their total set by RecalcColumnsWidth instead.
    if (!m_bStretch) {
        m_nTotalWidth = left;
    }
}

// ---- sorting and grouping ----

void CZavuGridColumnsInfo::SetSortColumn(int column, BOOL ascending, BOOL add) {
    if (!IsColumn(column)) {
        return;
    }
    // Unless several sorted columns are allowed and asked for, the new one replaces the others.
    if (!add || !m_bMultiSort) {
        for (const auto& other : m_Columns) {
            other->m_nSortState = 0;
        }
    }
    m_Columns[column]->m_nSortState = ascending ? 1 : -1;
}

void CZavuGridColumnsInfo::RemoveSortColumn(int column) {
    if (IsColumn(column)) {
        m_Columns[column]->m_nSortState = 0;
    }
}

int CZavuGridColumnsInfo::GetSortColumnCount() const {
    return static_cast<int>(std::ranges::count_if(m_Columns, [](const auto& column) { return column->m_nSortState; }));
}

int CZavuGridColumnsInfo::GetSortColumn() const {
    const auto found = std::ranges::find_if(m_Columns, [](const auto& column) { return column->m_nSortState; });
    // With multiple sorting there is no single answer, so it is -1 even if just one column is
    // sorted.
    return m_bMultiSort || found == m_Columns.end() ? -1 : static_cast<int>(found - m_Columns.begin());
}

int CZavuGridColumnsInfo::InsertGroupColumn(int position, int column) {
    if (!IsColumn(column) || position < 0 || position > GetGroupColumnCount()) {
        return -1;
    }
    constexpr int kLeft = -1;
    // A column that is grouped already is only marked at first, so that `position` refers to the
    // list as the caller sees it. Moving 4 to position 2 in 4, 7, 9 goes through -1, 7, 4, 9 to 7,
    // 4, 9.
    std::ranges::replace(m_Groups, column, kLeft);
    m_Groups.insert(m_Groups.begin() + position, column);
    std::erase(m_Groups, kLeft);
    return position;
}

BOOL CZavuGridColumnsInfo::RemoveGroupColumn(int column) {
    return std::erase(m_Groups, column) > 0;
}

int CZavuGridColumnsInfo::GetGroupColumn(int position) const {
    return position >= 0 && position < GetGroupColumnCount() ? m_Groups[position] : -1;
}

int CZavuGridColumnsInfo::GetGroupColumnPos(int column) const {
    const auto found = std::ranges::find(m_Groups, column);
    return found == m_Groups.end() ? -1 : static_cast<int>(found - m_Groups.begin());
}

std::vector<int> CZavuGridColumnsInfo::GetGroupAndSortColumns() const {
    // Groups count before sorted columns. With an own order, the shown sorted columns follow in
    // that order and the hidden ones by index: group 3, order 2, 0 and a hidden 1, all but the
    // group sorted, give 3, 2, 0, 1.
    std::vector<int> keys = m_Groups;
    if (m_bOwnOrder) {
        std::ranges::copy_if(m_Shown, std::back_inserter(keys), [this](int column) { return GetColumnState(column); });
    }
    for (int column = 0; column < GetColumnCount(); ++column) {
        if (GetColumnState(column) != 0 && !(m_bOwnOrder && GetColumnVisible(column))) {
            keys.push_back(column);
        }
    }
    return keys;
}

int CZavuGridColumnsInfo::GetGroupAndSortColumns(int* columns, int count) const {
    return CopyOut(GetGroupAndSortColumns(), columns, count);
}

// ---- what the user arranged ----

CZavuGridColumnsInfo::Arrangement CZavuGridColumnsInfo::GetArrangement() const {
    // The order stays empty unless the columns have one of their own, and SetArrangement reads it
    // that way.
    Arrangement arrangement{{}, {}, m_bOwnOrder ? m_Shown : std::vector<int>(), m_Groups, {}};
    for (int column = 0; column < GetColumnCount(); ++column) {
        arrangement.visible.push_back(At(column).m_bVisible);
        arrangement.widths.push_back(At(column).m_nWidth);
        if (const int state = GetColumnState(column)) {
            arrangement.sorting[column] = state;
        }
    }
    return arrangement;
}

bool CZavuGridColumnsInfo::SetArrangement(const Arrangement& arrangement) {
    constexpr int kWidest = 0x7FFF;
    // Checked before anything is changed, so an arrangement for another number of columns leaves
    // all as it was.
    if (arrangement.visible.size() != m_Columns.size() || arrangement.widths.size() != m_Columns.size()) {
        return false;
    }
    const std::vector<int> keys = GetGroupAndSortColumns();
    for (int index = 0; index < GetColumnCount(); ++index) {
        CZavuGridColumnsItem& column = *m_Columns[index];
        column.m_bVisible = arrangement.visible[index] != 0;
        // A width out of range is ignored and the column keeps its present one.
        if (const int width = arrangement.widths[index]; width >= 0 && width <= kWidest) {
            // One that differs was set by the user, who expects it back in place of the automatic one.
            column.m_bExplicitWidth = column.m_bExplicitWidth || width != column.m_nWidth;
            column.m_nWidth = width;
        }
        const auto sorted = arrangement.sorting.find(index);
        const int state = sorted == arrangement.sorting.end() ? 0 : sorted->second;
        column.m_nSortState = state == 1 || state == -1 ? state : 0;
    }
    m_Groups.clear();
    for (const int column : arrangement.groups) {
        // Each group must be a known column and appear once, as InsertGroupColumn ensures
        // elsewhere.
        if (IsColumn(column) && !Contains(m_Groups, column)) {
            m_Groups.push_back(column);
        }
    }
    // Taken over unchecked, since UpdateOrder filters it and appends visible columns that it
    // lacks.
    m_Shown = arrangement.order;
    m_bOwnOrder = !m_Shown.empty();
    UpdateOrder(keys);
    OnColumnsChanged();
    return true;
}

// ---- the header ----

void CZavuGridColumnsInfo::GetColumnRect(int column, CRect& rect) const {
    rect.SetRectEmpty();
    if (!m_pGrid || (IsColumn(column) && !GetColumnVisible(column))) {
        return;
    }
    const CRect header = m_pGrid->GetHeaderRect();
    // An index that is no column stands for the blank strip behind the last visible one.
    const Span span = GetSpan(IsColumn(column) ? column : GetLastVisibleColumn());
    const int left = m_pGrid->GetListRect().left + span.left;
    if (IsColumn(column)) {
        rect.SetRect(left, header.top, left + span.width, header.bottom);
        // Frozen columns don't scroll. With the list at 10, a span at 200 of width 80 and a scroll
        // position of 50, the header reaches from 160 to 240, but from 210 to 290 if frozen.
        rect.OffsetRect(span.isFrozen ? 0 : -m_pGrid->GetHorzScrollPos(), 0);
    } else {
        rect.SetRect(left + span.width - m_pGrid->GetHorzScrollPos(), header.top, header.right + 2, header.bottom);
    }
}

int CZavuGridColumnsInfo::HitTestColumn(CPoint point, BOOL resizeOnly, int resizeMargin, GridHeaderArea* area) const {
    if (!m_pGrid || !m_pGrid->GetHeaderRect().PtInRect(point)) {
        return -1;
    }
    for (const int column : m_Shown) {
        CRect rect;
        GetColumnRect(column, rect);
        // The first column that reaches the point wins, so both sides of an edge belong to the
        // column on its left: with an edge at 120 and a margin of 3, that is 117 to 123. Frozen
        // columns come first in the order and therefore win over those scrolled beneath them.
        if (rect.right + resizeMargin < point.x) {
            continue;
        }
        const bool isOnEdge = std::abs(point.x - rect.right) <= resizeMargin;
        // The edge goes before the filter button where they overlap. `area` is set even if
        // `resizeOnly` then turns the column down, but not when no column is hit.
        if (area) {
            *area = isOnEdge                                                               ? GridHeaderArea::Edge
                    : m_pGrid->GetHeaderItemFilterButtonRect(rect, column).PtInRect(point) ? GridHeaderArea::Button
                                                                                           : GridHeaderArea::Caption;
        }
        return isOnEdge || !resizeOnly ? column : -1;
    }
    return -1;
}

// A name that is shown in full needs no tooltip, so the text is then emptied.
void CZavuGridColumnsInfo::GetColumnToolTip(int column, CPoint, CString& text) const {
    text = IsColumnTextTruncated(column) ? GetColumnName(column) : CString();
}
