#include "uilib/grid/columns/GridColumnDrag.h"

#include "platform/app/mdi/MDIChildWnd.h"
#include "platform/app/mdi/MDIFrameWnd.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/columns/GridColumnChooser.h"
#include "uilib/grid/columns/HeaderItemDragWnd.h"
#include "uilib/grid/columns/HeaderItemDropWnd.h"
#include "uilib/grid/res/resource.h"

namespace {

void Destroy(CZavuWeakPtr<CWnd>& pointer) {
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
    m_ChooserState.isVisible = show != FALSE;
    if (show) {
        m_ChooserState.isThemed = themed != FALSE;
    }
    UpdateColumnChooser();
    RefreshColumnChooser();
    if (show && IsColumnChooserVisible()) {
        m_Chooser->SetFocus();
    }
}

void CZavuGridColumnDrag::CreateColumnChooser() {
    constexpr int kFirstSize = 100;
    constexpr int kFirstDrop = 50;
    CRect place = m_ChooserState.place;
    if (place.IsRectEmpty()) {
        m_Grid.GetWindowRect(&place);
        place = CRect(CPoint(place.right - kFirstSize, place.top + kFirstDrop), CSize(kFirstSize, kFirstSize));
    }
    auto* chooser = new CZavuGridColumnChooser(m_Grid.GetColumnsInfo());
    m_Chooser = chooser->Create(&m_Grid, place, &m_Grid) ? chooser : nullptr;
    RefreshColumnChooser();
}

bool CZavuGridColumnDrag::IsGridSeen() const {
    // Documents behind the active one are visible windows too.
    auto* document = dynamic_cast<CMDIChildWnd*>(m_Grid.GetParentFrame());
    const CMDIFrameWnd* frame = document ? document->GetMDIFrame() : nullptr;
    const CWnd* top = m_Grid.GetTopLevelParent();
    return m_Grid.IsWindowVisible() && !(top && top->IsIconic()) && (!frame || frame->MDIGetActive() == document);
}

void CZavuGridColumnDrag::UpdateColumnChooser() {
    const bool show = m_Grid.m_hWnd && m_ChooserState.isVisible && IsGridSeen();
    if (show && !m_Chooser) {
        CreateColumnChooser();
    }
    if (m_Chooser && show != (m_Chooser->IsWindowVisible() != FALSE)) {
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
    for (CZavuWeakPtr<CWnd>* window : {&m_DragWindow, &m_DropWindow, &m_Chooser}) {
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
    m_Grid.HoldMouse();
    m_nColumn = column;
    m_Source = source;
    m_Grid.RedrawWindow(&item);
    return TRUE;
}

bool CZavuGridColumnDrag::MayDragColumns() const {
    const CZavuGridOptions& options = m_Grid.m_Options;
    return options.columnDragging && (options.headerFlags & CZavuGridOptions::HeaderDrag);
}

bool CZavuGridColumnDrag::ChangesGroups(int column, int position) const {
    const int present = m_Grid.GetColumnsInfoConst().GetGroupColumnPos(column);
    return present < 0 || (position != present && position != present + 1);
}

CZavuGridColumnDrag::Prospect CZavuGridColumnDrag::LookAtHeader(CPoint point) const {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    const int from = columns.IndexToOrder(m_nColumn);
    const int under = columns.HitTestColumn(point);
    int to = columns.IndexToOrder(under);
    CPoint arrows(m_Grid.GetHeaderRect().left, m_Grid.GetHeaderRect().CenterPoint().y);
    CRect rect;
    if (under < 0) {
        // Behind the last column, where one is dropped that is to be the last.
        to = columns.GetColumnsEnd() - (from >= 0);
        columns.GetColumnRect(columns.GetLastVisibleColumn(), rect);
        arrows.x = std::max(arrows.x, rect.right);
    } else {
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
    if (!MayDragColumns() || (!hasMoved && !m_DragWindow)) {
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
                              : m_Grid.GetHeaderRect().PtInRect(point) ? LookAtHeader(point)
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
    if (!MayDragColumns()) {
        return ClickIfOn(column, point);
    }
    CPoint screen = point;
    m_Grid.ClientToScreen(&screen);
    if (IsOverColumnChooser(screen) && CanDropColumnToChooser(column)) {
        TakeAway(column);
        return TRUE;
    }
    if (const int position = m_Grid.HitTestGroupByBoxInsertPos(point); position >= 0) {
        return DropOnGroupByBox(column, position, wasDragged);
    }
    if (m_Grid.GetHeaderRect().PtInRect(point)) {
        return (!wasDragged && ClickIfOn(column, point)) || DropOnHeader(column, point);
    }
    // A click that slips off the header by a pixel is not meant to take the column away.
    if (!wasDragged || m_Source == Source::Chooser || !CanRemoveColumnByDrag(column)) {
        return FALSE;
    }
    TakeAway(column);
    return TRUE;
}

/// The button came up where it went down.
bool CZavuGridColumnDrag::ClickIfOn(int column, CPoint point) {
    const DWORD flags = m_Grid.m_Options.headerFlags;
    if (m_Source == Source::GroupByBox && m_Grid.HitTestGroupByBox(point) == column) {
        ClickColumn(column);
        return true;
    }
    if (m_Source != Source::Header || m_Grid.GetColumnsInfoConst().HitTestColumn(point) != column) {
        return false;
    }
    ClickColumn(column);
    if (!(flags & CZavuGridOptions::HeaderSort) && (flags & CZavuGridOptions::HeaderSelect)) {
        m_Grid.SelectColumn(column);
    }
    return true;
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

BOOL CZavuGridColumnDrag::DropOnHeader(int column, CPoint point) {
    CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfo();
    const int under = columns.HitTestColumn(point);
    const int from = columns.IndexToOrder(column);
    CRect rect;
    columns.GetColumnRect(under, rect);
    const int to = under < 0 ? columns.GetColumnsEnd() - (from >= 0)
                             : columns.IndexToOrder(under) + (from < 0 && rect.CenterPoint().x < point.x);
    if (!CanMoveColumn(to, from)) {
        return FALSE;
    }
    if (m_Source == Source::GroupByBox) {
        m_Grid.RemoveGroupByColumn(column);
    }
    if (under == column) {
        return TRUE;
    }
    columns.SetColumnVisible(column, TRUE);
    const BOOL isMoved = columns.SetColumnOrder(to, column);
    RefreshColumnChooser();
    m_Grid.SetRebuildPending();
    m_Grid.AdjustLayout();
    return isMoved;
}
