/*
 * Keeps the scroll position of the grid in both directions, in pixels, and moves the window's
 * contents to match. RecalcScrollBars settles range and page from the layout; a total of 0 then
 * means that a direction does not scroll, and the other methods go by that. Commands of the bars,
 * the wheel and requests to show a row or column all end in ScrollVertTo or ScrollHorzTo. These
 * two fit the position, store it, move or invalidate the area, and place the editor again.
 */
#include "uilib/grid/view/GridScrolling.h"

#include <cmath>
#include <limits>

#include "platform/app/controls/ScrollSteps.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/grid/GridCtrl.h"

namespace {

// Ten wheel steps change the scale by 1, so each step is 0.1.
constexpr UINT kVertBarId = 2;
constexpr UINT kHorzBarId = 3;
constexpr int kZoomStepsInOne = 10;

void Place(CWnd& bar, const CRect& wanted) {
    // An empty rectangle may have negative sides, so it is replaced by one of zero size; the bar
    // then takes no room without being hidden.
    const CRect rect = wanted.IsRectEmpty() ? CRect() : wanted;
    bar.SetWindowPos(nullptr, rect.left, rect.top, rect.Width(), rect.Height(), SWP_NOZORDER | SWP_NOACTIVATE);
}

}  // namespace

// ---- one direction ----

LONGLONG CZavuGridScrolling::Axis::Clamped(LONGLONG wanted, int step) const {
    // The last position is total - step + 1: with a total of 1000 and a step of 300 it is 701. The
    // lower limit is applied last, so a step larger than the total gives 0 and not a negative
    // position.
    return total <= 0 ? 0 : std::max<LONGLONG>(0, std::min(wanted, total - step + 1));
}

LONGLONG CZavuGridScrolling::Axis::PositionFor(UINT code, int line, int step) {
    SCROLLINFO info{};
    // The bar counts in units, the grid in pixels, so the thumb's place is multiplied back. If the
    // bar gives none, the present position stands in for it.
    const LONGLONG thumb = bar.GetScrollInfo(&info, SIF_TRACKPOS) ? info.nTrackPos * Unit() : position;
    return ScrollSteps<LONGLONG>{position, line, step, total, thumb}.After(code);
}

void CZavuGridScrolling::Axis::UpdateBar() {
    if (!bar.m_hWnd) {
        return;
    }
    SCROLLINFO info{};
    info.cbSize = sizeof info;
    info.fMask = SIF_RANGE | SIF_PAGE | SIF_POS;
    // Divided by the unit because the bar takes only ints, while the grid's heights are 64-bit.
    // UpdateBar and PositionFor have to use the same unit.
    info.nMax = static_cast<int>(total / Unit());
    info.nPage = static_cast<UINT>(page / Unit());
    info.nPos = static_cast<int>(position / Unit());
    bar.SetScrollInfo(&info);
    bar.EnableScrollBar(total > 0 ? ESB_ENABLE_BOTH : ESB_DISABLE_BOTH);
    bar.EnableWindow();
}

// ---- the bars ----

void CZavuGridScrolling::CreateScrollBars() {
    // Created without a size; PlaceScrollBars gives them their places.
    m_Vert.bar.Create(WS_CHILD | WS_VISIBLE | SBS_VERT, CRect(), &m_Grid, kVertBarId);
    m_Horz.bar.Create(WS_CHILD | WS_VISIBLE | SBS_HORZ, CRect(), &m_Grid, kHorzBarId);
}

CScrollBar* CZavuGridScrolling::GetOwnScrollBar(int bar) const {
    CScrollBar* found = bar == SB_VERT ? &m_Vert.bar : bar == SB_HORZ ? &m_Horz.bar : nullptr;
    // Null also for a bar whose window has not been created yet.
    return found && found->m_hWnd ? found : nullptr;
}

void CZavuGridScrolling::SetScrollBarsStyle(int style) {
    m_nStyle = style;
    m_Vert.bar.SetVisualStyle(style);
    m_Horz.bar.SetVisualStyle(style);
}

COLORREF CZavuGridScrolling::GetScrollBarsFaceColor() const {
    // Only one style has a colour of its own. For the others CLR_NONE lets FillCorner use the
    // usual face colour.
    return m_nStyle == CZavuScrollBar::StyleColors ? m_Vert.bar.m_Colors.clrChannelFill : CLR_NONE;
}

void CZavuGridScrolling::ResetScrolling() {
    for (Axis* axis : {&m_Vert, &m_Horz}) {
        // Changes the numbers only; the bars show it after the next RecalcScrollBars.
        axis->position = axis->total = axis->page = 0;
    }
    m_dblWheelFraction = 0;
}

CSize CZavuGridScrolling::GetAllowedBarSizes() const {
    const CZavuGridOptions& options = m_Grid.m_Options;
    return {options.verticalScrollBar ? ::GetSystemMetrics(SM_CXVSCROLL) : 0,
            options.horizontalScrollBar ? ::GetSystemMetrics(SM_CYHSCROLL) : 0};
}

CSize CZavuGridScrolling::GetShownScrollBarSizes() const {
    // Goes by the totals, so it is right only once RecalcScrollBars has settled them. The
    // horizontal bar can also be asked for when there is nothing to scroll.
    const CSize allowed = GetAllowedBarSizes();
    return {m_Vert.total > 0 ? allowed.cx : 0,
            m_Horz.total > 0 || m_Grid.m_Options.horizontalScrollBarAlways ? allowed.cy : 0};
}

void CZavuGridScrolling::PlaceScrollBars(const CRect& vertical, const CRect& horizontal) {
    if (vertical.Height() < 1) {
        m_Vert.bar.EnableScrollBar(ESB_DISABLE_BOTH);
    }
    Place(m_Vert.bar, vertical);
    Place(m_Horz.bar, horizontal);
}

// The steps depend on each other: the horizontal direction is settled first, because its bar takes
// height from the rows, and positions are fitted only when both ranges are known. Nothing is moved
// or repainted here.
void CZavuGridScrolling::RecalcScrollBars() {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    const CRect list = m_Grid.GetListRect();
    const CSize bars = GetAllowedBarSizes();
    CRect rows;
    m_Grid.CalcRowsAreaHeight(rows);
    // A bottom at the largest int means that the rectangle cannot hold the height, so the 64-bit
    // sum is used.
    m_Vert.total = rows.bottom == std::numeric_limits<int>::max() ? m_Grid.GetRowsHeight() : rows.Height();
    m_Vert.page = std::max(0, list.Height());
    // Frozen columns do not move, so neither range nor page counts them.
    m_Horz.total = columns.GetTotalWidth() - columns.GetFreezeOffset();
    m_Horz.page = list.Width() - columns.GetFreezeOffset() - (m_Vert.page < m_Vert.total + bars.cx ? bars.cx : 0);
    // Columns that fit, or that are stretched to fit, leave nothing to scroll.
    if (m_Horz.page <= 0 || m_Horz.page >= m_Horz.total || columns.IsStretchMode()) {
        m_Horz.total = m_Horz.page = 0;
    }
    // Reads the horizontal total just settled. A page of 300 with a bar of 17 leaves 283, so rows
    // 290 high scroll now although they would fit without the bar.
    m_Vert.page = std::max(0, m_Vert.page - GetShownScrollBarSizes().cy);
    if (m_Vert.page >= m_Vert.total) {
        m_Vert.total = m_Vert.page = 0;
    }

    // The old position may lie beyond the end when rows have gone or the window has grown.
    if (const LONGLONG position = FitVertPosition(m_Vert.position); position != m_Vert.position) {
        OnBeforeVertScroll(position, m_Vert.position);
        m_Vert.position = position;
    }
    m_Horz.position = m_Horz.Clamped(m_Horz.position, m_Horz.page);
    m_Vert.UpdateBar();
    m_Horz.UpdateBar();
}

void CZavuGridScrolling::ScaleScrollPositions(double across, double down, CPoint anchor) {
    const auto scale = [](LONGLONG& position, double ratio, int fixed) {
        // Keeps the content under the anchor in place. At ratio 2, position 100 and anchor 50 give
        // 100 + 200 - 50 = 250: the content at 150 is now at 300, again 50 from the edge. The
        // result can be negative, as -25 for ratio 0.5, position 0 and anchor 50; RecalcScrollBars
        // brings it back into the range.
        position =
            static_cast<LONGLONG>(std::ceil(ratio * fixed) + std::ceil(ratio * static_cast<double>(position))) - fixed;
    };
    scale(m_Horz.position, across, anchor.x);
    scale(m_Vert.position, down, anchor.y);
}

// ---- scrolling ----

int CZavuGridScrolling::GetVertStep() const {
    // At least 1, as rows may have no height yet and the next line divides by it. In virtual mode
    // a page is a number of whole rows: 283 pixels with rows of 20 give 280.
    const int row = std::max(1, m_Grid.GetRowHeight());
    return m_Grid.IsVirtualMode() ? std::max(1, m_Vert.page / row) * row : m_Vert.page;
}

/// Within the range; in virtual mode at the top of a row.
LONGLONG CZavuGridScrolling::FitVertPosition(LONGLONG position) const {
    // Clamped first, then moved to a row's top. With rows of 20, a page of 283 and a total of
    // 2000, 45 becomes 60, the next row down. Near the end, 1990 is clamped to 1721 and then goes
    // back to 1720, since another row's step would pass the end.
    position = m_Vert.Clamped(position, GetVertStep());
    const int row = std::max(1, m_Grid.GetRowHeight());
    if (!m_Grid.IsVirtualMode() || position % row == 0) {
        return position;
    }
    position -= position % row;
    return position + m_Vert.page < m_Vert.total && position + GetVertStep() < m_Vert.total ? position + row : position;
}

void CZavuGridScrolling::ScrollVert(UINT code) {
    if (!m_Grid.IsBusy()) {
        // One line of the bar is one row.
        ScrollVertTo(m_Vert.PositionFor(code, m_Grid.GetRowHeight(), GetVertStep()));
    }
}

void CZavuGridScrolling::ScrollHorz(UINT code) {
    if (!m_Grid.IsBusy()) {
        ScrollHorzTo(static_cast<int>(m_Horz.PositionFor(code, std::max(1, m_Grid.GetBaseRowHeight()), m_Horz.page)));
    }
}

void CZavuGridScrolling::ScrollVertTo(LONGLONG position) {
    if (m_Grid.IsPrinting()) {
        // The user may have dragged the thumb, so it is put back to the position that still holds.
        m_Vert.UpdateBar();
        return;
    }
    position = FitVertPosition(position);
    const LONGLONG former = m_Vert.position;
    if (position == former) {
        return;
    }
    // The hook still sees the former position stored. Everything after the assignment relies on
    // the new one, since the places of rows and editor follow from it.
    OnBeforeVertScroll(position, former);
    m_Vert.position = position;
    m_Vert.bar.SetScrollPos(static_cast<int>(position / m_Vert.Unit()));
    constexpr LONGLONG kFarthest = 1 << 28;
    // The difference is 64-bit and is limited before it becomes an int. A jump that far is larger
    // than the area anyway and leads to a full repaint.
    const auto dy = static_cast<int>(std::clamp(former - position, -kFarthest, kFarthest));
    m_Grid.OnScroll(0, dy);
    m_Grid.OnPosSizeChanged();
    // The row header moves along with the rows.
    const CRect area = m_Grid.GetListRect() | m_Grid.GetRowHeaderRect();
    // Only if part of the old picture stays in view is it worth moving. Going from 100 to 140
    // gives -40, which moves the rows up.
    if (std::abs(dy) < area.Height()) {
        m_Grid.ScrollWindow(0, dy, &area, &area);
    } else {
        m_Grid.InvalidateRect(&area);
    }
    RepaintFocusRect();
    m_Grid.PlaceEditor();
    OnAfterVertScroll(position, former);
    m_Grid.UpdateUnlessDeferred();
}

void CZavuGridScrolling::ScrollHorzTo(int position) {
    if (m_Grid.IsPrinting()) {
        m_Horz.UpdateBar();
        return;
    }
    // Unlike the vertical position, this is not aligned to anything, only kept in the range.
    position = static_cast<int>(m_Horz.Clamped(position, m_Horz.page));
    const int former = GetHorzScrollPos();
    if (position == former) {
        return;
    }
    OnBeforeHorzScroll(position, former);
    m_Horz.position = position;
    m_Horz.bar.SetScrollPos(position);
    m_Grid.OnScroll(former - position, 0);
    m_Grid.OnPosSizeChanged();
    const CRect list = m_Grid.GetListRect();
    // Names of groups and merged cells reach from the frozen columns into those that move.
    if (m_Grid.m_Options.fixedGroupRows || m_Grid.GetColumnsInfoConst().GetFreezeOffset() > 0) {
        m_Grid.InvalidateRect(&list);
    } else {
        m_Grid.ScrollWindow(former - position, 0, &list, &list);
    }
    RepaintFocusRect();
    m_Grid.PlaceEditor();
    OnAfterHorzScroll(position, former);
    // These bands lie outside the list, so ScrollWindow has not moved them, yet their contents
    // follow the columns.
    for (const CRect& band :
         {m_Grid.GetHeaderRect(), m_Grid.GetFilterBarRect(), m_Grid.GetTopAreaRect(), m_Grid.GetBottomAreaRect()}) {
        m_Grid.InvalidateArea(band);
    }
    m_Grid.RepositionFilterBarEdits();
    m_Grid.UpdateUnlessDeferred();
}

/// Its dots have their places on the screen, and do not fit together when a part of them is moved.
void CZavuGridScrolling::RepaintFocusRect() {
    const CZavuGridRow* row = m_Grid.m_Options.focusRectOnRow ? m_Grid.GetKnownCurrentRow() : nullptr;
    if (row) {
        m_Grid.InvalidateRowArea(row->GetRect());
    }
}

// Runs while m_Vert.position still has the former value, both in ScrollVertTo and in
// RecalcScrollBars.
void CZavuGridScrolling::OnBeforeVertScroll(LONGLONG, LONGLONG) {}

void CZavuGridScrolling::OnBeforeHorzScroll(int, int) {}

// Runs when bar, rows and editor have their new places but before the window is updated.
// RecalcScrollBars does not call it.
void CZavuGridScrolling::OnAfterVertScroll(LONGLONG, LONGLONG) {}

void CZavuGridScrolling::OnAfterHorzScroll(int, int) {}

BOOL CZavuGridScrolling::ScrollByWheel(UINT keys, int delta, CPoint screen) {
    // While a menu is open the turn is swallowed, so the rows do not move beneath it.
    if (CZavuPopupMenus::GetActiveMenu()) {
        return TRUE;
    }
    if (m_Grid.IsBusy()) {
        return FALSE;
    }
    const bool isUp = delta > 0;
    if (keys & MK_CONTROL) {
        m_Grid.ScreenToClient(&screen);
        // Rounded, so that steps up and down come back to exactly 1.
        constexpr double kPrecision = 1e6;
        // One step for each message, whatever the size of its delta.
        const double scale = m_Grid.GetScale() + (isUp ? 1.0 : -1.0) / kZoomStepsInOne;
        // The anchor is measured from the corner of the list, so the point under the mouse is what
        // the zoom goes by.
        m_Grid.SetScale(std::round(scale * kPrecision) / kPrecision, TRUE,
                        CPoint(screen - m_Grid.GetListRect().TopLeft()));
        return TRUE;
    }
    if (m_Vert.total == 0) {
        // A form around it may scroll.
        const WPARAM turn = MAKEWPARAM(keys, static_cast<WORD>(delta));
        // DefWindowProc hands the message on to the parent window, which expects the point in
        // screen coordinates, as it still is here.
        return static_cast<BOOL>(::DefWindowProc(m_Grid, WM_MOUSEWHEEL, turn, MAKELPARAM(screen.x, screen.y)));
    }
    // Stays 1 if the system gives no setting.
    UINT linesPerNotch = 1;
    ::SystemParametersInfo(SPI_GETWHEELSCROLLLINES, 0, &linesPerNotch, 0);
    // This value is a mark and not a number of lines, so it has to be caught before the
    // multiplication.
    if (linesPerNotch == WHEEL_PAGESCROLL) {
        ScrollVert(isUp ? SB_PAGEUP : SB_PAGEDOWN);
        return TRUE;
    }
    // Fine wheels send parts of a notch, and what is left of a line is kept for the next turn. At
    // 3 lines a notch, a delta of 60 makes 1.5: one line now and 0.5 kept; another 60 makes 2. A
    // remainder from the other direction is dropped.
    const double carried = (m_dblWheelFraction > 0) == isUp ? m_dblWheelFraction : 0;
    const double distance = static_cast<double>(delta) / WHEEL_DELTA * linesPerNotch + carried;
    const auto lines = static_cast<int>(distance);
    m_dblWheelFraction = distance - lines;
    // Many lines are covered in one jump instead of one after another; -1 turns this off. Lines
    // are positive upwards, hence the minus.
    if (const int jump = m_Grid.m_Options.wheelJumpLines; jump != -1 && std::abs(lines) >= jump) {
        ScrollVertTo(m_Vert.position - LONGLONG{lines} * m_Grid.GetRowHeight());
        return TRUE;
    }
    for (int left = std::abs(lines); left > 0; --left) {
        ScrollVert(isUp ? SB_LINEUP : SB_LINEDOWN);
    }
    return TRUE;
}

// ---- bringing into view ----

void CZavuGridScrolling::EnsureVisible(CZavuGridRow* row, BOOL expandParents) {
    // Without a row height nothing has been measured yet, and no position could be worked out.
    if (!row || m_Grid.GetRowHeight() == 0) {
        return;
    }
    m_Grid.ShowAwaitedRow();
    // Has to come before the row's top is read, since expanding a parent moves the rows below it.
    // In a flat sorted list the parents are left alone.
    if (expandParents && !m_Grid.IsFlatSorted()) {
        for (CZavuGridRow* parent = row->GetParent(); parent; parent = parent->GetParent()) {
            parent->Expand();
        }
    }
    // Of a row that is taller than the area, the top is shown.
    const LONGLONG lowest = row->GetTop() + row->GetHeight() - 1 - m_Grid.GetListRect().Height();
    // Moves no further than needed. For a row at 500, 20 high, in a list of 300, `lowest` is 219:
    // position 0 becomes 219, 600 becomes 500 and 400 stays.
    const LONGLONG position = std::min(std::max(m_Vert.position, lowest), row->GetTop());
    if (row->GetHeight() > 0 && position != m_Vert.position) {
        ScrollVertTo(position);
    }
    // When several items can be selected, the end that moves last is followed sideways, otherwise
    // the current item.
    const bool followsEnd = !m_Grid.m_Options.singleSelection && m_Grid.GetLastSelItemID().m_nColumn >= 0;
    const CZavuGridItemID id = followsEnd ? m_Grid.GetLastSelItemID() : m_Grid.GetCurSelItemID();
    if (const CZavuGridItem* item = m_Grid.GetItem(id); item && !item->GetOwnerRow()->IsAutoGroup()) {
        ShowSideways(item->GetRect(), id.m_nColumn);
    }
}

void CZavuGridScrolling::EnsureColumnVisible(int column) {
    ShowSideways(m_Grid.GetColumnRectIn(m_Grid.GetRowRectAt(0, 1), column), column);
}

void CZavuGridScrolling::ShowSideways(const CRect& rect, int column) {
    // A frozen column is in its place at any scroll position.
    if (rect.IsRectEmpty() || m_Grid.GetColumnsInfoConst().IsFreezeColumn(column)) {
        return;
    }
    // Both are distances to scroll, positive to the right. With a clip edge at 100 and the list
    // ending at 400, an item from 380 to 460 gives 280 and 60, and the grid scrolls by 60. One
    // from 150 to 600 gives 50 and 200, and 50 brings its left end to the edge. One from 70 to 150
    // gives -30 and scrolls back.
    const int hiddenLeft = rect.left - m_Grid.GetColumnClipLeft(column);
    const int hiddenRight = rect.right - m_Grid.GetListRect().right;
    // Of an item that is wider than the area, the left end is shown.
    const int distance = hiddenRight > 0 ? std::min(hiddenRight, hiddenLeft) : hiddenLeft < -1 ? hiddenLeft : 0;
    if (distance != 0) {
        ScrollHorzTo(GetHorzScrollPos() + distance);
    }
}
