/*
 * Arranges docked toolbars in rows and keeps the rows, the strip's window and the frame's layout
 * in step. Thickness is measured across the strip: the height of a horizontal one, the width of a
 * vertical one. When a visible row comes, goes or changes, the rows behind it are shifted by the
 * difference and the window is then resized by it. Docking picks or adds a row, hands it the bar
 * and has the site lay out again. Dragging ends in floating, a new row, another row or a move
 * within the row.
 */
#include "uilib/docking/bars/DockBar.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/app/frames/FrameWnd.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/docking/DockSite.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/ReBar.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

namespace {

// Whatever is not exactly one of the three sides named, such as several bits at once, counts as
// the bottom.
UINT IdOfSide(DWORD side) {
    switch (side) {
        case CBRS_ALIGN_TOP:
            return AFX_IDW_DOCKBAR_TOP;
        case CBRS_ALIGN_LEFT:
            return AFX_IDW_DOCKBAR_LEFT;
        case CBRS_ALIGN_RIGHT:
            return AFX_IDW_DOCKBAR_RIGHT;
        default:
            return AFX_IDW_DOCKBAR_BOTTOM;
    }
}

}  // namespace

IMPLEMENT_DYNCREATE(CZavuDockBar, CZavuBaseControlBar)

BEGIN_MESSAGE_MAP(CZavuDockBar, CZavuBaseControlBar)
ON_WM_PAINT()
ON_WM_ERASEBKGND()
ON_WM_CONTEXTMENU()
ON_WM_DESTROY()
END_MESSAGE_MAP()

CZavuDockBar::~CZavuDockBar() {
    // Destroying the window leads to PostNcDestroy, which would delete the object a second time if
    // the flag were still set.
    m_bOwnsItself = false;
    DestroyOwnWindow();
}

BOOL CZavuDockBar::Create(DWORD style, const RECT& rect, CWnd* parent, DWORD controlBarStyle, CCreateContext* context) {
    return CreateEx(0, style, rect, parent, controlBarStyle, context);
}

BOOL CZavuDockBar::CreateEx(DWORD exStyle, DWORD style, const RECT&, CWnd* parent, DWORD controlBarStyle,
                            CCreateContext* context) {
    EnableDocking(style | GetEnabledAlignment());
    SetCurrentAlignment(style);
    m_nDockBarID = IdOfSide(GetCurrentAlignment());
    // The strip starts with no thickness and grows as rows are added.
    const CRect place = StripAt(ClientRectOf(parent), ClientSide(style, IsMirrored(parent)), 0);
    // The flag is set only once creation has succeeded, so after a failure the object still
    // belongs to the caller.
    m_bOwnsItself = CZavuBaseControlBar::CreateEx(exStyle, GlobalData().RegisterWindowClass(u"ZAVUDockBar"), nullptr,
                                                  style | WS_CHILD | WS_CLIPSIBLINGS | WS_CLIPCHILDREN, place, parent,
                                                  m_nDockBarID, controlBarStyle, context);
    pDockSite = parent;
    return m_bOwnsItself;
}

void CZavuDockBar::OnDestroy() {
    RemoveControlBarFromDockManager(this, FALSE);
    // The bars must forget the strip and their rows before the rows are let go, or their pointers
    // would name what is gone.
    for (CZavuControlBar* bar : m_bars) {
        bar->pParentDockBar = nullptr;
        bar->pDockBarRow = nullptr;
    }
    m_bars.RemoveAll();
    m_rows.clear();
    CZavuBaseControlBar::OnDestroy();
}

void CZavuDockBar::PostNcDestroy() {
    if (m_bOwnsItself) {
        delete this;
    }
}

// ---- rows ----

int CZavuDockBar::IndexOf(const CZavuDockBarRow* row) const {
    // A null row is not found either and gives -1, which ChooseRow relies on for a row that no
    // longer exists.
    const auto found = std::ranges::find(m_rows, row, &std::shared_ptr<CZavuDockBarRow>::get);
    return found == m_rows.end() ? -1 : static_cast<int>(found - m_rows.begin());
}

CZavuDockBarRow* CZavuDockBar::GetRow(int index) const {
    return 0 <= index && index < GetRowCount() ? m_rows[static_cast<std::size_t>(index)].get() : nullptr;
}

CZavuDockBarRow* CZavuDockBar::FindRowByBar(const CZavuControlBar* bar) const {
    const auto found = std::ranges::find_if(m_rows, [bar](const auto& row) { return row->GetBars().Contains(bar); });
    return found == m_rows.end() ? nullptr : found->get();
}

CZavuDockBarRow* CZavuDockBar::GetNextVisibleRow(const CZavuDockBarRow* row, BOOL forward) const {
    const int step = forward ? 1 : -1;
    // From null, the search starts one before the first row or one behind the last. GetRow answers
    // null outside the range, and that ends the loop.
    int index = row ? IndexOf(row) : forward ? -1 : GetRowCount();
    CZavuDockBarRow* next = nullptr;
    do {
        next = GetRow(index += step);
    } while (next && !next->IsVisible());
    return next;
}

CZavuDockBarRow* CZavuDockBar::RowFromPoint(CPoint screen, bool& beforeFirst) const {
    beforeFirst = false;
    for (const auto& row : m_rows) {
        CRect rect;
        row->GetWindowRect(rect);
        if (row->IsVisible() && rect.PtInRect(screen)) {
            return row.get();
        }
    }
    ScreenToClient(&screen);
    // On a horizontal strip a point at (40, -3) has a thickness of -3 and so lies before the first
    // row. A point behind all rows gives null and false.
    beforeFirst = ThicknessOf(CSize(screen)) < 0;
    return nullptr;
}

CZavuDockBarRow* CZavuDockBar::RowFromClientPoint(const CRect& rect) const {
    bool beforeFirst = false;
    // Only the top left corner counts; the size of one pixel merely makes it a rectangle that can
    // be converted.
    return RowFromPoint(ToScreen(this, CRect(rect.TopLeft(), CSize(1, 1))).TopLeft(), beforeFirst);
}

CZavuDockBarRow* CZavuDockBar::CreateRow(CZavuDockBar* dockBar, int offset, int thickness) {
    auto row = std::make_unique<CZavuDockBarRow>(dockBar, offset, thickness);
    // A row that could not be created is freed here; otherwise ownership passes to the caller.
    return row->Create() ? row.release() : nullptr;
}

CZavuDockBarRow* CZavuDockBar::AddRow(CZavuDockBarRow* before, int thickness) {
    int offset = 0;
    auto place = m_rows.begin();
    for (; place != m_rows.end() && place->get() != before; ++place) {
        // Hidden rows take no room: behind rows of 26, a hidden 30 and 26, the new row starts at
        // 52.
        offset += (*place)->IsVisible() ? (*place)->GetThickness() : 0;
    }
    CZavuDockBarRow* const row = CreateRow(this, offset, thickness);
    if (row) {
        // The list takes ownership. The row has to be in it before OnInsertRow, which looks up its
        // index to find the rows to push back.
        m_rows.emplace(place, row);
        OnInsertRow(row);
        ResizeDockBar(thickness);
    }
    return row;
}

BOOL CZavuDockBar::RemoveRow(CZavuDockBarRow* row) {
    const int index = IndexOf(row);
    if (index < 0) {
        return FALSE;
    }
    // Read before the row goes, since erasing it may free it. For the same reason OnRemoveRow
    // comes first, as it still needs the row's index.
    const int thickness = row->IsVisible() ? row->GetThickness() : 0;
    OnRemoveRow(row);
    m_rows.erase(m_rows.begin() + index);
    ResizeDockBar(-thickness);
    return TRUE;
}

void CZavuDockBar::RemoveEmptyRows() {
    // RemoveRow changes the list, so the loop runs over a copy, which also keeps each row alive
    // until the end.
    for (const auto& row : std::vector(m_rows)) {
        if (row->IsEmpty()) {
            RemoveRow(row.get());
        }
    }
}

int CZavuDockBar::ResizeRow(CZavuDockBarRow* row, int thickness, BOOL adjustLayout) {
    const int delta = thickness - row->GetThickness();
    // A row of 40 whose bars need 30 stays as it is when asked for 26, but may shrink when asked
    // for 30. An empty row has no such limit.
    if (delta == 0 ||
        (delta < 0 && !row->IsEmpty() && thickness < ThicknessOf(row->CalcFixedLayout(TRUE, IsHorizontal())))) {
        return 0;
    }
    const int change = OnResizeRow(row, delta);
    ResizeDockBar(change, adjustLayout);
    return change;
}

void CZavuDockBar::ShowRow(CZavuDockBarRow* row, BOOL show, BOOL adjustLayout) {
    OnShowRow(row, show);
    ResizeDockBar(show ? row->GetThickness() : -row->GetThickness(), adjustLayout);
}

void CZavuDockBar::OffsetRowsAfter(const CZavuDockBarRow* row, int delta) {
    // For a row that is not here the index starts at 0, and the test for more than 0 keeps all
    // rows from being shifted.
    for (int index = IndexOf(row) + 1; index > 0 && index < GetRowCount(); ++index) {
        GetRow(index)->OffsetRow(delta);
    }
}

void CZavuDockBar::OnInsertRow(CZavuDockBarRow* row) {
    OffsetRowsAfter(row, row->GetThickness());
}

void CZavuDockBar::OnRemoveRow(CZavuDockBarRow* row, BOOL alsoWhenHidden) {
    if (row->IsVisible() || alsoWhenHidden) {
        OffsetRowsAfter(row, -row->GetThickness());
    }
}

int CZavuDockBar::OnResizeRow(CZavuDockBarRow* row, int delta) {
    const int change = row->ChangeThickness(delta);
    // A hidden row keeps its new thickness for later, but neither the rows behind it nor the strip
    // change now, hence the 0.
    if (!row->IsVisible()) {
        return 0;
    }
    OffsetRowsAfter(row, change);
    return change;
}

void CZavuDockBar::OnShowRow(CZavuDockBarRow* row, BOOL show) {
    if (show) {
        OnInsertRow(row);
    } else {
        // Without TRUE, a row already marked as hidden would leave its gap, since OnRemoveRow
        // otherwise skips hidden rows.
        OnRemoveRow(row, TRUE);
    }
}

void CZavuDockBar::SwapRows(CZavuDockBarRow* first, CZavuDockBarRow* second) {
    // The two may come in either order; from here on the first is the one further to the front.
    // Rows that are null, hidden or not neighbours are then turned away.
    if (GetNextVisibleRow(second, TRUE) == first) {
        std::swap(first, second);
    }
    if (!first || !second || !first->IsVisible() || GetNextVisibleRow(first, TRUE) != second) {
        return;
    }
    const int from = IndexOf(first);
    const int to = IndexOf(second);
    for (int hidden = from + 1; hidden < to; ++hidden) {
        // Hidden rows in between keep their index but now follow the other row, so they shift by
        // the difference. With rows of 26 and 40, a hidden one moves from 26 to 40.
        GetRow(hidden)->OffsetRow(second->GetThickness() - first->GetThickness());
    }
    std::iter_swap(m_rows.begin() + from, m_rows.begin() + to);
    // Each visible row moves by the thickness of the other: 26 at 0 and 40 at 26 become 40 at 0
    // and 26 at 40.
    second->OffsetRow(-first->GetThickness());
    first->OffsetRow(second->GetThickness());
    UpdateFixedRects();
}

// ---- docking ----

CZavuDockBarRow* CZavuDockBar::GetRestoredRow(int index) {
    // There are never more rows than bars; a larger index is damage.
    CZavuBarList bars;
    if (CZavuDockManager* const manager = GetSiteManager()) {
        manager->GetControlBarList(bars);
    }
    if (index < 0 || index > bars.GetCount()) {
        return nullptr;
    }
    const auto holdsUnknown = [](const auto& row) {
        return row->GetBars().FindIf([](const CZavuControlBar* bar) { return !bar->IsStateLoaded(); }) != nullptr;
    };
    // The first row with a bar whose state was not loaded marks the end of the restored ones.
    // Empty rows do not count as such.
    const auto unknown = std::ranges::find_if(m_rows, holdsUnknown);
    CZavuDockBarRow* const behind = unknown == m_rows.end() ? nullptr : unknown->get();
    // If that row is at 2 and index 3 is wanted, 3 + 1 - 2 = 2 rows are added before it, and the
    // second of them has index 3. They start with no thickness.
    for (int missing = index + 1 - static_cast<int>(unknown - m_rows.begin()); missing > 0; --missing) {
        AddRow(behind, 0);
    }
    return GetRow(index);
}

CZavuDockBar::RowChoice CZavuDockBar::ChooseRow(const CZavuControlBar* bar, int method, const CRect& rect) const {
    // By mouse, the cursor decides and the rectangle is ignored. Before all rows, a new one
    // becomes the first; anywhere else outside them, the last.
    if (method == kDockByMouse) {
        bool beforeFirst = false;
        CZavuDockBarRow* const row = RowFromPoint(CursorPosition(), beforeFirst);
        return {row, beforeFirst ? GetRow(0) : nullptr};
    }
    if (method == kDockToRecent) {
        // The remembered row may be gone or belong to another dock bar. Then its old index tells
        // where the new row goes, or the end if there is no such index now.
        const auto row = bar->recentDockInfo.m_row.lock();
        return IndexOf(row.get()) >= 0 ? RowChoice{row.get()}
                                       : RowChoice{nullptr, GetRow(bar->recentDockInfo.m_nRowIndex)};
    }
    return {method == kDockToRect && !rect.IsRectEmpty() ? RowFromClientPoint(rect) : nullptr};
}

void CZavuDockBar::DockControlBar(CZavuControlBar* bar, int method, const RECT* rect) {
    if (m_bars.Contains(bar)) {
        return;
    }
    const CRect& recent = bar->recentDockInfo.GetRecentDockedRect(TRUE);
    CRect place = method == kDockToRecent ? recent : rect ? CRect(*rect) : CRect();
    const int thickness = ThicknessOf(bar->CalcFixedLayout(FALSE, IsHorizontal()));
    auto [row, next] = ChooseRow(bar, method, place);
    // For these two methods the rectangle is in client coordinates, while the row is given screen
    // coordinates. An empty one is replaced by the recent place.
    if (method == kDockToRecent || method == kDockToRect) {
        place = ToScreen(this, place.IsRectEmpty() ? recent : place);
    }
    // An exclusive row takes no other bar, and a bar that allows no siblings takes no occupied
    // row. Either way a new row is made right behind the chosen one.
    if (row && (row->IsExclusiveRow() || (!row->IsEmpty() && !bar->AllowsSiblingBars()))) {
        next = GetRow(IndexOf(row) + 1);
        row = nullptr;
    }
    row = row ? row : AddRow(next, thickness);
    // The bar is listed only once there is a row for it, so a failure here leaves the lists as
    // they were.
    if (!row) {
        return;
    }
    m_bars.AddTail(bar);
    row->AddControlBar(bar, method, place);
    // Measured again, because a bar may need another thickness in its row than it did before, for
    // which the row was made.
    if (const int docked = ThicknessOf(bar->CalcFixedLayout(FALSE, IsHorizontal())); docked != thickness) {
        ResizeRow(row, docked);
    }
    ShowWindow(SW_SHOW);
    AdjustSiteLayout();
}

BOOL CZavuDockBar::DockControlBarLeftOf(CZavuControlBar* bar, CZavuControlBar* existing) {
    if (bar == existing || !FindRowByBar(existing)) {
        return FALSE;
    }
    bar->AttachToDockBar(this, kDockToRect);
    const CSize size = bar->CalcFixedLayout(FALSE, IsHorizontal());
    CRect place = RectInParent(existing);
    const int gap = GlobalData().Scale(10);
    // With the other bar at 200, a size of 80 and a gap of 10, the place starts at 110, clear of
    // that bar.
    place -= IsHorizontal() ? CSize(size.cx + gap, 0) : CSize(0, size.cy + gap);

    CZavuDockBarRow* const row = FindRowByBar(existing);
    const CZavuScopedValue countHidden(row->m_bCountHiddenBars, true);
    // The list gets the bar ahead of the existing one, so its order matches the order asked for.
    m_bars.InsertBefore(existing, bar);
    row->AddControlBar(bar, kDockToRect, ToScreen(this, place));
    AdjustSiteLayout();
    UpdateFixedRects();
    bar->OnAfterDock(this, nullptr, kDockToRect);
    return TRUE;
}

void CZavuDockBar::RemoveControlBar(CZavuControlBar* bar) {
    if (!m_bars.Remove(bar)) {
        return;
    }
    // The rows keep lists of their own, so the row is still found after the bar has left this one.
    if (CZavuDockBarRow* const row = FindRowByBar(bar)) {
        row->RemoveControlBar(bar);
    }
}

// ---- dragging ----

BOOL CZavuDockBar::MoveControlBar(CZavuControlBar* bar, CPoint, int dx, int dy) {
    CZavuDockBarRow* const row = FindRowByBar(bar);
    if (!row) {
        return FALSE;
    }
    // The bar has taken the step already.
    CRect moved;
    bar->GetFixedRect(moved);
    CZavuBaseControlBar* target = nullptr;
    if (bar->TestDockStateChange(CZavuDockManager::nDockSensitivity, target) != kStatusNone) {
        return bar->FloatControlBar(moved, kDockByMouse, TRUE);
    }

    bool beforeFirst = false;
    CZavuDockBarRow* const rowAtCentre = RowFromPoint(moved.CenterPoint(), beforeFirst);
    CRect rowRect;
    row->GetWindowRect(rowRect);
    const CRect inRow = ToClient(this, rowRect);
    const CRect inBar = ToClient(this, moved);
    // Positive when the bar has moved out before its row, negative when behind it. A bar at 5 to
    // 31 and a row at 26 to 52 give 21, more than two thirds of 26 (17), so the bar has left the
    // row.
    const int distance = std::min(ThicknessOf(inRow.TopLeft() - inBar.TopLeft()),
                                  ThicknessOf(inRow.BottomRight() - inBar.BottomRight()));
    const int thickness = ThicknessOf(moved.Size());
    if (std::abs(distance) > thickness * 2 / 3) {
        if (row->GetBarCount() > 1 && distance < row->GetThickness()) {
            // The new row goes before this one or, moving the other way, before the next visible
            // one, which is right behind this. Without a next one it goes to the end.
            if (CZavuDockBarRow* const added = AddRow(distance >= 0 ? row : GetNextVisibleRow(row), thickness)) {
                row->RemoveControlBar(bar);
                added->MoveControlBar(bar, kDockByMouse);
            }
            return FALSE;
        }
        // A bar that is alone gets no new row, which would only replace its own; it moves on when
        // its centre reaches another one.
        if (rowAtCentre && rowAtCentre != row) {
            MoveToOtherRow(bar, rowAtCentre);
            return FALSE;
        }
    }
    if (std::abs(distance) < rowRect.Height()) {
        // Collects the moves of the row's bars so that they are carried out together.
        HDWP batch = ::BeginDeferWindowPos(row->GetBarCount());
        row->MoveBarBy(bar, dx, dy, TRUE, batch);
        ::EndDeferWindowPos(batch);
    }
    return FALSE;
}

void CZavuDockBar::MoveToOtherRow(CZavuControlBar* bar, CZavuDockBarRow* other) {
    CZavuDockBarRow* const row = FindRowByBar(bar);
    // An exclusive row cannot take in a bar or share its own, so the rows change places as a
    // whole.
    if (row->IsExclusiveRow() || other->IsExclusiveRow()) {
        SwapRows(row, other);
    } else {
        row->RemoveControlBar(bar);
        other->MoveControlBar(bar, kDockByMouse);
    }
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
}

// ---- its bars ----

BOOL CZavuDockBar::ShowControlBar(CZavuControlBar* bar, BOOL show, BOOL delay, BOOL) {
    CZavuDockBarRow* const row = FindRowByBar(bar);
    return row && row->ShowControlBar(bar, show, delay);
}

CZavuControlBar* CZavuDockBar::FindBarByID(UINT id) const {
    CZavuControlBar* found = nullptr;
    m_bars.FindIf([&](CZavuControlBar* bar) {
        const auto* const rebar = dynamic_cast<const CZavuReBar*>(bar);
        // The search is run for what it leaves in `found`: for a bar inside a rebar that is the
        // inner bar, while FindIf itself would answer the rebar.
        found = static_cast<UINT>(bar->GetDlgCtrlID()) == id ? bar : rebar ? rebar->FindBarByID(id) : nullptr;
        return found != nullptr;
    });
    return found;
}

CZavuControlBar* CZavuDockBar::ControlBarFromPoint(CPoint screen) const {
    return m_bars.FindIf([screen](const CWnd* bar) { return ScreenRectOf(bar).PtInRect(screen); });
}

BOOL CZavuDockBar::HasBarInDragMode() const {
    return m_bars.FindIf([](const CZavuControlBar* bar) { return bar->IsInDragMode(); }) != nullptr;
}

// ---- layout ----

CSize CZavuDockBar::CalcFixedLayout(BOOL stretch, BOOL horizontal) {
    for (const auto& row : std::vector(m_rows)) {
        const int thickness = row->IsVisible() ? ThicknessOf(row->CalcFixedLayout(stretch, horizontal)) : 0;
        if (thickness > 0) {
            // No site layout is asked for, as this is itself a part of measuring for one. The
            // window is resized all the same, which is why its size is the answer below.
            ResizeRow(row.get(), thickness, FALSE);
        }
    }
    return ScreenRectOf(this).Size();
}

CSize CZavuDockBar::CalcLayoutOfLength(int length) {
    // The coming length holds only while the rows are measured.
    const CZavuScopedValue coming(m_comingLength, length);
    return CalcFixedLayout(FALSE, IsHorizontal());
}

void CZavuDockBar::RecalcLayout() {
    for (CZavuControlBar* bar : m_bars) {
        bar->RecalcLayout();
    }
}

void CZavuDockBar::RepositionRows(const CRect& client) {
    // Compares with the window as it is now, so this has to run before the window takes its new
    // size. Otherwise there is no change to see and the bars are merely laid out again.
    const CSize change = client.Size() - ClientRectOf(this).Size();
    for (const auto& row : std::vector(m_rows)) {
        if (change.cx != 0) {
            row->RepositionBars(client, WMSZ_RIGHT, change.cx > 0, std::abs(change.cx));
        }
        if (change.cy != 0) {
            row->RepositionBars(client, WMSZ_BOTTOM, change.cy > 0, std::abs(change.cy));
        }
        if (change == CSize()) {
            row->RelayoutBars();
        }
    }
}

void CZavuDockBar::UpdateFixedRects() {
    for (CZavuControlBar* bar : m_bars) {
        bar->UpdateFixedRect();
    }
}

void CZavuDockBar::ResizeDockBar(int delta, BOOL adjustLayout) {
    const CRect place = RectInParent(this);
    const DWORD side = ClientSide(GetCurrentAlignment(), IsMirrored(GetParent()));
    // For a strip at the bottom from 574 to 600, a delta of 26 gives 548 to 600: the side at the
    // frame's edge stays.
    MoveBarWindow(StripAt(place, side, ThicknessAt(place, side) + delta));
    if (adjustLayout) {
        AdjustSiteLayout();
    }
}

void CZavuDockBar::AdjustSiteLayout() {
    // A parent that is not a dock site has no layout to adjust, and nothing happens.
    if (CZavuDockSite* const site = CZavuDockSite::Of(GetParent())) {
        site->AdjustDockingLayout();
    }
}

BOOL CZavuDockBar::PositionDockBar(const CWnd* insertAfter, const CRect& rect, UINT flags) {
    return SetWindowPos(insertAfter, rect.left, rect.top, rect.Width(), rect.Height(), flags | SWP_NOACTIVATE);
}

// ---- messages ----

void CZavuDockBar::OnPaint() {
    // Nothing is drawn here, as the background comes from OnEraseBkgnd. Without the paint context
    // the area would stay invalid and WM_PAINT would keep coming.
    const CPaintDC validates(this);
}

BOOL CZavuDockBar::OnEraseBkgnd(CDC* dc) {
    const CRect client = ClientRectOf(this);
    CZavuVisualManager::GetInstance()->OnFillBarBackground(dc, this, client, client, FALSE);
    return TRUE;
}

void CZavuDockBar::OnContextMenu(CWnd*, CPoint screen) {
    // No menu opens on top of another one, while toolbars are customized, or during a drag.
    if (CZavuPopupMenus::GetActiveMenu() || CZavuPopupMenus::IsCustomizing() || HasBarInDragMode()) {
        return;
    }
    if (CFrameWnd* const frame = GetLeadingFrame(this)) {
        OnShowControlBarMenu(frame, screen);
    }
}
