#include "uilib/grid/view/GridLayout.h"

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/view/DrawingScopes.h"

namespace {

constexpr int kRowPadding = 4;
constexpr int kHeaderPadding = 4;
constexpr int kFilterBarPadding = 2;
constexpr int kEmptyGroupByBoxPadding = 16;
constexpr int kUsualRowHeaderWidth = 30;

}  // namespace

void CZavuGridLayout::AdjustLayout() {
    if (!m_Grid.IsControlCreated() || m_bRunning || m_Grid.IsPrinting()) {
        return;
    }
    LayOut();
    // Whoever expands a row goes on with it, and the owner might remove it. And who hears that nothing is selected may
    // select something else, before the user is back in his place.
    if (!m_bExpanding && !(m_Grid.IsPlaceNoted() && m_Grid.GetCurSelItemID().IsNull())) {
        m_Grid.TellOfMovedSelection();
    }
}

void CZavuGridLayout::LayOut() {
    const CZavuScopedValue running(m_bRunning, true);
    const CSize formerHeights(m_Screen.rowHeight, m_Screen.largeRowHeight);
    if (m_Grid.IsRebuildPending()) {
        m_Grid.RebuildOrder();
        m_Grid.InvalidateRowPlaces(true);
    }
    m_Grid.FollowMergedColumns();
    SetRowHeight();
    CalcRowHeaderWidth();
    if (!m_bKeepFilter || HasExtraRowLines() || formerHeights != CSize(m_Screen.rowHeight, m_Screen.largeRowHeight)) {
        m_Grid.InvalidateRowPlaces(!m_bKeepFilter);
    }

    const CRect client = m_Grid.GetClientArea();
    DivideArea(nullptr, client);
    m_Grid.GetColumnsInfo().RecalcColumnsWidth(m_Screen.list.Width());
    m_Grid.RecalcScrollBars();
    MakeRoomForScrollBars(client);

    OnUpdateHeader();
    m_Grid.UpdateHeaderToolRect();
    m_Grid.ReposRows();
    OnPosSizeChanged();
    m_Grid.FollowColumnOrder();
    m_Grid.RepositionEditor();
    m_Grid.RepositionFilterBarEdits();
    m_Grid.RedrawWindow();
}

void CZavuGridLayout::MakeRoomForScrollBars(const CRect& client) {
    const CSize bars = m_Grid.GetShownScrollBarSizes();
    m_Screen.list.right -= bars.cx;
    m_Screen.list.bottom -= bars.cy;
    if (!m_Screen.header.IsRectNull()) {
        m_Screen.header.right -= bars.cx;
    }
    if (!m_Screen.rowHeader.IsRectNull()) {
        m_Screen.rowHeader.bottom -= bars.cy;
    }
    if (bars.cx > 0 && m_Grid.GetColumnsInfo().IsStretchMode()) {
        m_Grid.GetColumnsInfo().RecalcColumnsWidth(m_Screen.list.Width());
    }
    m_Grid.PlaceScrollBars(CRect(m_Screen.list.right, client.top, client.right, client.bottom - bars.cy),
                           CRect(client.left, client.bottom - bars.cy, m_Screen.list.right, client.bottom));
}

void CZavuGridLayout::PostAdjustLayout() {
    if (m_Grid.m_hWnd && !m_bPosted) {
        m_bPosted = m_Grid.PostMessage(ROVA_GRID_ADJUST_LAYOUT) != FALSE;
    }
}

void CZavuGridLayout::FinishLayout() {
    if (m_bPosted) {
        RunPostedLayout();
    }
}

void CZavuGridLayout::RunPostedLayout() {
    const CZavuWeakPtr alive(&m_Grid);
    m_bPosted = false;
    m_Grid.ShowAwaitedRow();
    AdjustLayout();
    m_Grid.GoOnEditing();
    if (alive && !m_bRunning && !m_bExpanding && !m_Grid.IsPrinting()) {
        m_Grid.TellOfMovedSelection();
    }
}

void CZavuGridLayout::AdjustLayoutKeepingFilter() {
    const CZavuScopedValue keep(m_bKeepFilter, true);
    AdjustLayout();
}

void CZavuGridLayout::AdjustLayoutAfterExpanding() {
    // A rebuild would delete the very row if it heads a group.
    const bool wasPending = m_Grid.IsRebuildPending();
    m_Grid.SetRebuildPending(false);
    m_Grid.InvalidateRowPlaces(wasPending);
    const CZavuScopedValue expanding(m_bExpanding, true);
    AdjustLayoutKeepingFilter();
    m_Grid.SetRebuildPending(wasPending || m_Grid.IsRebuildPending());
}

void CZavuGridLayout::ResetLayout() {
    m_Screen = m_Page = {};
    m_bPosted = false;
}

// ---- heights and offsets ----

void CZavuGridLayout::SetRowHeight() {
    if (!m_Grid.m_hWnd && !m_Grid.IsPrinting()) {
        return;
    }
    m_pCurrent->rowHeight = m_pCurrent->largeRowHeight =
        m_Grid.GetDeviceTextHeight() + m_Grid.ToDeviceY(GlobalData().Scale(kRowPadding));
}

int CZavuGridLayout::GetBaseRowHeight(int) const {
    return m_Screen.rowHeight;
}

int CZavuGridLayout::GetHierarchyLevelOffset() const {
    return m_Grid.IsGroupedByColumns() || !m_Grid.m_Options.rowHeader ? GetLargeRowHeight() : 0;
}

int CZavuGridLayout::GetExtraHierarchyOffset() const {
    return m_Grid.GetColumnsInfoConst().GetGroupColumnCount() * GetRowHeight();
}

int CZavuGridLayout::CalcRowHeaderWidth() {
    int& width = m_Grid.m_Options.rowHeaderWidth;
    if (width == 0) {
        width = GlobalData().Scale(kUsualRowHeaderWidth);
    }
    return width;
}

BOOL CZavuGridLayout::HasExtraRowLines() const {
    return m_Grid.m_Options.variableRowHeights;
}

// ---- the bands ----

void CZavuGridLayout::DivideArea(CDC* dc, const CRect& area) {
    Bands& bands = *m_pCurrent;
    bands.groupByBoxHeight = OnGetGroupByBoxRect(dc, area).Height();
    bands.header = OnGetHeaderRect(dc, area);
    bands.filterBar = OnGetFilterBarRect(dc, area);
    bands.rowHeader = OnGetRowHeaderRect(dc, area);
    bands.selectAll = OnGetSelectAllAreaRect(dc, area);
    bands.list = OnGetListRect(dc, area);
}

int CZavuGridLayout::GetRowHeaderWidth() const {
    const CZavuGridOptions& options = m_Grid.m_Options;
    return options.rowHeader ? m_Grid.ToDeviceX(m_Grid.Zoomed(options.rowHeaderWidth)) : 0;
}

CRect CZavuGridLayout::OnGetGroupByBoxRect(CDC*, const CRect& area) {
    using Box = CZavuGridHeaderPainting;
    const int count = m_Grid.GetColumnsInfoConst().GetGroupColumnCount();
    if (!m_Grid.m_Options.groupByBox || (m_Grid.IsPrinting() && count == 0)) {
        return {};
    }
    const int padding = count > 1 || m_Grid.IsPrinting()
                            ? m_Grid.OnDevice(Box::kGroupItemPadding).cy + 2 * m_Grid.OnDevice(Box::kGroupBoxInset).cy +
                                  (count - 1) * m_Grid.OnDevice(Box::kGroupItemStep).cy
                            : GlobalData().Scale(kEmptyGroupByBoxPadding);
    return {area.left, area.top, area.right, area.top + GetDeviceRowHeight() + padding};
}

CRect CZavuGridLayout::OnGetHeaderRect(CDC*, const CRect& area) {
    if (!m_Grid.m_Options.header) {
        return {};
    }
    const int top = area.top + GetGroupByBoxHeight();
    return {area.left + GetRowHeaderWidth(), top, area.right,
            top + GetDeviceRowHeight() + m_Grid.ToDeviceY(GlobalData().Scale(kHeaderPadding))};
}

CRect CZavuGridLayout::OnGetFilterBarRect(CDC*, const CRect& area) {
    const int top = area.top + GetGroupByBoxHeight() + GetHeaderRect().Height();
    const CRect bar(area.left, top, area.right, top + GetDeviceRowHeight() + GlobalData().Scale(kFilterBarPadding));
    const bool fits = bar.bottom <= area.bottom - m_Grid.m_Options.bandBelowRows;
    return m_Grid.IsFilterBarEnabled() && !m_Grid.IsPrinting() && fits ? bar : CRect();
}

CRect CZavuGridLayout::GetRowsBand(const CRect& area) const {
    CRect band = area;
    band.top += GetGroupByBoxHeight() + GetHeaderRect().Height() + GetFilterBarRect().Height();
    if (m_Grid.IsPrinting()) {
        return band;
    }
    band.top += m_Grid.m_Options.bandAboveRows;
    if (const int firstRowBottom = band.top + GetDeviceRowHeight(); firstRowBottom < area.bottom) {
        band.bottom = std::max<int>(area.bottom - m_Grid.m_Options.bandBelowRows, firstRowBottom);
    }
    return band;
}

CRect CZavuGridLayout::OnGetRowHeaderRect(CDC*, const CRect& area) {
    CRect band = GetRowsBand(area);
    band.right = band.left + GetRowHeaderWidth();
    return m_Grid.m_Options.rowHeader ? band : CRect();
}

CRect CZavuGridLayout::OnGetSelectAllAreaRect(CDC*, const CRect&) {
    return {GetRowHeaderRect().left, GetHeaderRect().top, GetRowHeaderRect().right, GetHeaderRect().bottom};
}

CRect CZavuGridLayout::OnGetListRect(CDC*, const CRect& area) {
    CRect band = GetRowsBand(area);
    band.left += GetRowHeaderRect().Width();
    return band;
}

CRect CZavuGridLayout::GetGroupByBoxRect() const {
    CRect box = m_Grid.GetClientArea();
    box.bottom = std::min<int>(box.top + m_Screen.groupByBoxHeight, box.bottom);
    return box;
}

CRect CZavuGridLayout::GetTopAreaRect() const {
    CRect band = m_Grid.GetClientArea();
    band.top = m_Screen.list.top - m_Grid.m_Options.bandAboveRows;
    band.bottom = std::min(m_Screen.list.top, band.bottom);
    return m_Grid.IsPrinting() ? CRect() : band;
}

CRect CZavuGridLayout::GetBottomAreaRect() const {
    CRect band = m_Grid.GetClientArea();
    band.top = m_Screen.list.bottom;
    band.bottom =
        std::max<int>(band.bottom - m_Grid.GetShownScrollBarSizes().cy, band.top + m_Grid.m_Options.bandBelowRows);
    return m_Grid.IsPrinting() ? CRect() : band;
}
