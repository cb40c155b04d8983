#include "uilib/grid/columns/GridColumnDrag.h"

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/columns/GridColumnChooser.h"
#include "uilib/grid/columns/HeaderItemDragWnd.h"
#include "uilib/grid/columns/HeaderItemDropWnd.h"
#include "uilib/grid/res/resource.h"

namespace {

void Destroy(CZavuWndPtr& pointer) {
    if (CWnd* window = std::exchange(pointer, {})) {
        window->DestroyWindow();
    }
}

void UseCursor(LPCTSTR name, HINSTANCE module = nullptr) {
    ::SetCursor(::LoadCursor(module, name));
}

}  // namespace

// ---- the chooser ----

CZavuGridColumnChooser* CZavuGridColumnDrag::GetColumnChooser() const {
    return static_cast<CZavuGridColumnChooser*>(m_Chooser.Get());
}

BOOL CZavuGridColumnDrag::IsColumnChooserVisible() const {
    return m_Chooser && m_Chooser->IsWindowVisible();
}

bool CZavuGridColumnDrag::IsOverColumnChooser(CPoint screen) const {
    CRect rect;
    if (IsColumnChooserVisible()) {
        m_Chooser->GetWindowRect(&rect);
    }
    return rect.PtInRect(screen);
}

void CZavuGridColumnDrag::ShowColumnChooser(BOOL show, BOOL themed) {
    constexpr int kFirstSize = 100;
    constexpr int kFirstDrop = 50;
    m_ChooserState.isVisible = show != FALSE;
    if (show) {
        m_ChooserState.isThemed = themed != FALSE;
    }
    if (show && !m_Chooser && m_Grid.m_hWnd) {
        CRect place = m_ChooserState.place;
        if (place.IsRectEmpty()) {
            m_Grid.GetWindowRect(&place);
            place = CRect(CPoint(place.right - kFirstSize, place.top + kFirstDrop), CSize(kFirstSize, kFirstSize));
        }
        auto* chooser = new CZavuGridColumnChooser(m_Grid.GetColumnsInfo());
        m_Chooser = chooser->Create(&m_Grid, place, &m_Grid) ? chooser : nullptr;
    }
    RefreshColumnChooser();
    if (m_Chooser) {
        m_Chooser->ShowWindow(show ? SW_SHOWNOACTIVATE : SW_HIDE);
    }
}

void CZavuGridColumnDrag::RefreshColumnChooser() {
    if (CZavuGridColumnChooser* chooser = GetColumnChooser()) {
        chooser->SetThemed(m_ChooserState.isThemed);
        chooser->Refresh();
    }
}

void CZavuGridColumnDrag::OnHideColumnChooser() {
    m_Grid.TellOwner(ROVA_GRID_ON_HIDE_COLUMNCHOOSER, 0, 0);
}

void CZavuGridColumnDrag::DestroyColumnWindows() {
    m_nColumn = -1;
    for (CZavuWndPtr* window : {&m_DragWindow, &m_DropWindow, &m_Chooser}) {
        Destroy(*window);
    }
}

// ---- what a drop may do ----

BOOL CZavuGridColumnDrag::CanMoveColumn(int, int) const {
    return TRUE;
}

BOOL CZavuGridColumnDrag::CanRemoveColumnByDrag(int) const {
    return (m_Grid.m_Options.headerFlags & CZavuGridOptions::HeaderRemove) != 0;
}

BOOL CZavuGridColumnDrag::CanDropColumnToChooser(int) const {
    return TRUE;
}

BOOL CZavuGridColumnDrag::IsHideGroupedColumn(int) const {
    return FALSE;
}

// ---- the drag ----

BOOL CZavuGridColumnDrag::OnHeaderMouseDown(int column, CRect item, BOOL fromGroupByBox, BOOL fromChooser) {
    const Source source = fromGroupByBox ? Source::GroupByBox : fromChooser ? Source::Chooser : Source::Header;
    const DWORD needed =
        CZavuGridOptions::HeaderDrag | (source == Source::Header ? DWORD{CZavuGridOptions::HeaderSort} : 0);
    if (!CZavuGridKeyboard::IsKeyHeld(VK_LBUTTON) || !(m_Grid.m_Options.headerFlags & needed)) {
        return FALSE;
    }
    m_Grid.SetCapture();
    m_nColumn = column;
    m_Source = source;
    m_Grid.RedrawWindow(&item);
    return TRUE;
}

bool CZavuGridColumnDrag::IsInHeader(CPoint point) const {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    return m_Grid.GetHeaderRect().PtInRect(point) &&
           (columns.HitTestColumn(point) >= 0 || columns.GetColumnsEnd() == 0);
}

bool CZavuGridColumnDrag::ChangesGroups(int column, int position) const {
    const int present = m_Grid.GetColumnsInfoConst().GetGroupColumnPos(column);
    return present < 0 || (position != present && position != present + 1);
}

CZavuGridColumnDrag::Prospect CZavuGridColumnDrag::LookAtHeader(CPoint point) const {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    const int from = columns.IndexToOrder(m_nColumn);
    const int under = columns.HitTestColumn(point);
    int to = std::max(0, columns.IndexToOrder(under));
    CPoint arrows(m_Grid.GetHeaderRect().left, m_Grid.GetHeaderRect().CenterPoint().y);
    if (under >= 0) {
        CRect rect;
        columns.GetColumnRect(under, rect);
        const bool isBehind = to == from || from < 0 ? rect.CenterPoint().x < point.x : from < to;
        arrows.x = isBehind ? rect.right : rect.left;
        to += isBehind;
    }
    const bool moves = to != from || m_Source == Source::GroupByBox;
    const bool isRefused = moves && !CanMoveColumn(to, from);
    return {true, isRefused, moves && !isRefused, arrows};
}

CZavuGridColumnDrag::Prospect CZavuGridColumnDrag::LookAtGroupByBox(CPoint point) const {
    Prospect prospect;
    const int position = m_Grid.HitTestGroupByBoxInsertPos(point, &prospect.arrows);
    if (position < 0) {
        return {};
    }
    const bool isAllowed = m_Grid.CanGroupByColumn(m_nColumn) &&
                           (m_Source == Source::GroupByBox || !m_Grid.GetColumnsInfoConst().IsGroupColumn(m_nColumn));
    prospect.isOverTarget = true;
    prospect.hasArrows = isAllowed && ChangesGroups(m_nColumn, position);
    prospect.isRefused = !prospect.hasArrows && m_Source == Source::Header;
    return prospect;
}

void CZavuGridColumnDrag::ShowArrows(const Prospect& prospect) {
    if (prospect.hasArrows && !m_DropWindow) {
        auto* made = new CZavuHeaderItemDropWnd;
        m_DropWindow = made->Create(m_Grid.GetHeaderRect().Height(), &m_Grid) ? made : nullptr;
    }
    auto* window = static_cast<CZavuHeaderItemDropWnd*>(m_DropWindow.Get());
    if (window && prospect.hasArrows) {
        CPoint center = prospect.arrows;
        m_Grid.ClientToScreen(&center);
        window->MoveTo(center);
    } else if (window) {
        window->ShowWindow(SW_HIDE);
    }
}

BOOL CZavuGridColumnDrag::OnHeaderMouseMove(CPoint screen) {
    if (m_nColumn < 0) {
        return FALSE;
    }
    CPoint point = screen;
    m_Grid.ScreenToClient(&point);
    const bool hasMoved = std::abs(point.x - m_ptPressed.x) > ::GetSystemMetrics(SM_CXDRAG) ||
                          std::abs(point.y - m_ptPressed.y) > ::GetSystemMetrics(SM_CYDRAG);
    if (!m_Grid.m_Options.columnDragging || (!hasMoved && !m_DragWindow)) {
        UseCursor(IDC_ARROW);
        return FALSE;
    }
    if (!m_DragWindow) {
        auto* window = new CZavuHeaderItemDragWnd;
        if (!window->Create(&m_Grid, m_nColumn)) {
            OnHeaderMouseUp(point, FALSE);
            return FALSE;
        }
        m_DragWindow = window;
    }
    const Prospect prospect = IsOverColumnChooser(screen)
                                  ? Prospect{true, !CanDropColumnToChooser(m_nColumn), false, {}}
                              : IsInHeader(point) ? LookAtHeader(point)
                                                  : LookAtGroupByBox(point);
    ShowArrows(prospect);
    static_cast<CZavuHeaderItemDragWnd*>(m_DragWindow.Get())->Follow(screen, prospect.isOverTarget);

    if (m_Source == Source::Chooser) {
        UseCursor(prospect.hasArrows ? IDC_ARROW : IDC_NO);
    } else if (!prospect.isOverTarget && CanRemoveColumnByDrag(m_nColumn)) {
        UseCursor(MAKEINTRESOURCE(IDC_ZAVU_GRID_REMOVE_COLUMN), ZavuModule());
    } else {
        UseCursor(prospect.isOverTarget && !prospect.isRefused ? IDC_ARROW : IDC_NO);
    }
    return TRUE;
}

// ---- the drop ----

BOOL CZavuGridColumnDrag::OnHeaderMouseUp(CPoint point, BOOL drop) {
    if (m_nColumn < 0) {
        return FALSE;
    }
    const CWaitCursor wait;
    const bool wasDragged = m_DragWindow != nullptr;
    const int column = std::exchange(m_nColumn, -1);
    Destroy(m_DragWindow);
    Destroy(m_DropWindow);
    m_Grid.InvalidateArea(m_Grid.GetHeaderRect());
    m_Grid.ReleaseOwnCapture();
    if (!drop) {
        return TRUE;
    }
    const CZavuGridOptions& options = m_Grid.m_Options;
    const bool mayDrag = options.columnDragging;
    const bool onlyClicks = m_Source == Source::Header && !(options.headerFlags & CZavuGridOptions::HeaderDrag);
    if (!mayDrag && !onlyClicks) {
        ClickColumn(column);
        return TRUE;
    }
    CPoint screen = point;
    m_Grid.ClientToScreen(&screen);
    if (mayDrag && IsOverColumnChooser(screen) && CanDropColumnToChooser(column)) {
        TakeAway(column);
        return TRUE;
    }
    if (const int position = m_Grid.HitTestGroupByBoxInsertPos(point); position >= 0 && mayDrag) {
        return DropOnGroupByBox(column, position, wasDragged);
    }
    if (IsInHeader(point)) {
        return DropOnHeader(column, point, wasDragged);
    }
    // A click that slips off the header by a pixel is not meant to take the column away.
    if (!mayDrag || !wasDragged || m_Source == Source::Chooser || !CanRemoveColumnByDrag(column)) {
        return FALSE;
    }
    TakeAway(column);
    return TRUE;
}

void CZavuGridColumnDrag::ClickColumn(int column) {
    m_Grid.OnColumnClick(column);
    m_Grid.ToggleSortColumn(column);
}

/// From where it was dragged from.
void CZavuGridColumnDrag::TakeAway(int column) {
    if (m_Source == Source::GroupByBox) {
        m_Grid.RemoveGroupByColumn(column);
    } else if (m_Source == Source::Header) {
        m_Grid.SetColumnVisible(column, FALSE);
    }
}

BOOL CZavuGridColumnDrag::DropOnGroupByBox(int column, int position, bool wasDragged) {
    const bool isFromBox = m_Source == Source::GroupByBox;
    if ((!isFromBox && m_Grid.GetColumnsInfoConst().IsGroupColumn(column)) || !m_Grid.CanGroupByColumn(column)) {
        return TRUE;
    }
    if (ChangesGroups(column, position)) {
        if (m_Source == Source::Header && IsHideGroupedColumn(column)) {
            TakeAway(column);
        }
        m_Grid.InsertGroupByColumn(position, column);
    } else if (isFromBox && !wasDragged) {
        ClickColumn(column);
    }
    return TRUE;
}

BOOL CZavuGridColumnDrag::DropOnHeader(int column, CPoint point, bool wasDragged) {
    CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfo();
    const CZavuGridOptions& options = m_Grid.m_Options;
    const int under = columns.HitTestColumn(point);
    if (under == column && m_Source == Source::Header && !wasDragged) {
        ClickColumn(column);
        if (!(options.headerFlags & CZavuGridOptions::HeaderSort) &&
            (options.headerFlags & CZavuGridOptions::HeaderSelect)) {
            m_Grid.SelectColumn(column);
        }
        return TRUE;
    }
    const int from = columns.IndexToOrder(column);
    CRect rect;
    columns.GetColumnRect(under, rect);
    const int to = under < 0 ? 0 : columns.IndexToOrder(under) + (from < 0 && rect.CenterPoint().x < point.x);
    if (options.columnDragging && !CanMoveColumn(to, from)) {
        return FALSE;
    }
    if (m_Source == Source::GroupByBox) {
        m_Grid.RemoveGroupByColumn(column);
    }
    if (under == column || !options.columnDragging) {
        return TRUE;
    }
    columns.SetColumnVisible(column, TRUE);
    const BOOL isMoved = columns.SetColumnOrder(to, column);
    RefreshColumnChooser();
    m_Grid.SetRebuildPending();
    m_Grid.AdjustLayout();
    return isMoved;
}
