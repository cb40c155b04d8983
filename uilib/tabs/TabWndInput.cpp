// The mouse beyond the tabs: the resize bar, the shared scroll bar and its splitter, documents dragged between groups.

#include <algorithm>

#include "platform/controls/views/ListViewMessages.h"
#include "platform/windows/transfer/DragDrop.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/tabs/TabHost.h"
#include "uilib/tabs/TabWnd.h"

namespace {

LPARAM Pack(CPoint point) {
    // Each coordinate is cut to 16 bits. Negative ones survive if the receiver reads them as
    // signed: -3 travels as 0xFFFD.
    return MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y));
}

int SmallestScrollBar() {
    // Room for the two arrow buttons and nothing between them.
    return 2 * ::GetSystemMetrics(SM_CXHSCROLL);
}

int SplitterWidth() {
    return GlobalData().Scale(5);
}

/// Where something of this length begins when it is centred on `center` and kept between the limits.
int CenterBetween(int center, int length, int low, int high) {
    // For a length of 5 around 100 with limits 0 and 102, 98 is wanted but 97 is the last start
    // that fits. If the limits are closer together than the length, the lower one wins.
    return std::max(low, std::min(center - length / 2, high - length));
}

}  // namespace

LRESULT CZavuTabWnd::TellParent(UINT message, LPARAM lParam) {
    // The message is sent, not posted, so callers may pass the address of a local or a member that
    // the parent reads or fills before this returns.
    return ::SendMessage(::GetParent(m_hWnd), message, reinterpret_cast<WPARAM>(this), lParam);
}

// Passes the click to the window that FindTargetWnd names, in that window's coordinates. The
// result tells whether there was such a window, not what it did with the message.
bool CZavuTabWnd::ForwardClick(UINT message, UINT keys, CPoint point) {
    CWnd* const target = FindTargetWnd(point);
    if (target) {
        MapWindowPoints(target, &point, 1);
        target->SendMessage(message, keys, Pack(point));
    }
    return target != nullptr;
}

bool CZavuTabWnd::IsDraggingDocument() const {
    return m_bTracking && IsMDITab();
}

void CZavuTabWnd::OnLButtonDown(UINT keys, CPoint point) {
    // The splitter is tried first, then the resize bar, then the tabs. If the parent refuses to
    // have the window resized, the press goes on to the tabs as usual.
    if (m_rectSplitter.PtInRect(point)) {
        m_bTrackingSplitter = true;
        m_press.Begin(*this);
        return;
    }
    if (m_rectResizeBar.PtInRect(point) && StartResize()) {
        return;
    }
    const int tab = GetTabFromPoint(point);
    if (tab >= 0 && tab == m_nActiveTab && IsMDITab()) {
        // Noted before the activation, so that IsHeldDown can tell afterwards whether the press
        // has outlived it.
        m_press.Note(*this);
        ActivateMDITab(tab);
        // Whoever loses the keyboard may ask the user something, which ends the press.
        if (!m_press.IsHeldDown()) {
            return;
        }
    }
    CZavuBaseTabWnd::OnLButtonDown(keys, point);
    // Only a press beside the tabs is passed on, and only after the base class has seen it.
    if (tab < 0) {
        ForwardClick(WM_LBUTTONDOWN, keys, point);
    }
}

void CZavuTabWnd::OnLButtonDblClk(UINT keys, CPoint point) {
    // Disabled buttons let the mouse through.
    const bool isOnButton = std::ranges::any_of(
        m_Buttons, [&](const CZavuTabButton* button) { return button->GetPlace().PtInRect(point); });
    // The second press of a double click on the splitter or the resize bar starts a drag like the
    // first, so that two quick drags in a row both work.
    if (m_rectSplitter.PtInRect(point) || m_rectResizeBar.PtInRect(point)) {
        OnLButtonDown(keys, point);
    } else if (!isOnButton && !ForwardClick(WM_LBUTTONDBLCLK, keys, point)) {
        CZavuBaseTabWnd::OnLButtonDblClk(keys, point);
    }
}

void CZavuTabWnd::OnMouseMove(UINT keys, CPoint point) {
    CPoint screen = point;
    ClientToScreen(&screen);
    // Resizing works in screen coordinates, as do its bounds and its line, and keeps the move from
    // everything below.
    if (m_bResizing) {
        TrackResize(screen);
        return;
    }
    if (m_bTrackingSplitter) {
        TrackSplitter(point);
    } else if (IsDraggingDocument()) {
        // Moves within the drag distance are dropped, so a click with a slightly unsteady hand
        // does not start a drag. Beyond it the parent is asked; a result other than 0 means that
        // it has dealt with the move.
        if (!IsBeyondDragDistance(screen) ||
            GetParent()->SendMessage(ROVA_ON_TABGROUPMOUSEMOVE, keys, Pack(point)) != 0) {
            return;
        }
    }
    UpdateHotTracking();
    CZavuBaseTabWnd::OnMouseMove(keys, point);
}

void CZavuTabWnd::OnLButtonUp(UINT keys, CPoint point) {
    CPoint screen = point;
    ClientToScreen(&screen);
    // Read before StopResize, which ends the press when a resize was under way.
    const bool isOwn = static_cast<bool>(m_press);
    m_bTrackingSplitter = false;
    // Does nothing unless the window is being resized; otherwise this is where the new size is
    // reported.
    StopResize(FALSE);
    if (IsDraggingDocument() && IsBeyondDragDistance(screen)) {
        m_press.End();
        // Letting go over the strip's own tabs is no move to another group, so the parent is not
        // told to complete one.
        if (!IsPtInTabArea(point)) {
            TellParent(ROVA_ON_MOVETABCOMPLETE, Pack(point));
        }
    } else if (isOwn && IsMDITab()) {
        ActivateMDITab();
    }
    CZavuBaseTabWnd::OnLButtonUp(keys, point);
}

void CZavuTabWnd::OnCancelMode() {
    // Asked before the base class gets the message, because the answer rests on the tracking state
    // that a cancelled mode may reset.
    if (IsDraggingDocument()) {
        GetParent()->SendMessage(ROVA_ON_CANCELTABMOVE);
    }
    CZavuBaseTabWnd::OnCancelMode();
    // Cancelling removes the line from the screen without reporting a size to the parent.
    StopResize(TRUE);
    m_bTrackingSplitter = false;
}

BOOL CZavuTabWnd::OnSetCursor(CWnd* window, UINT hitCode, UINT message) {
    const CPoint point = CursorIn(*this);
    const bool isOnResizeBar = m_rectResizeBar.PtInRect(point);
    if (!isOnResizeBar && !m_rectSplitter.PtInRect(point)) {
        return CZavuBaseTabWnd::OnSetCursor(window, hitCode, message);
    }
    // The bar at the bottom edge is dragged up and down; the one at the right edge and the
    // splitter are dragged sideways. Where the two areas meet, the resize bar decides.
    const bool movesUpAndDown = isOnResizeBar && m_nResizeMode == ResizeBottomEdge;
    ::SetCursor(movesUpAndDown ? GlobalData().hcurVertSplit : GlobalData().hcurHorzSplit);
    return TRUE;
}

DWORD CZavuTabWnd::OnDragOver(COleDataObject* data, DWORD keys, CPoint point) {
    const CZavuTabHost* const host = GetHost();
    const int tab = GetTabFromPoint(point);
    if (tab < 0 || !host || !host->OpensTabForDrag(data)) {
        return DROPEFFECT_NONE;
    }
    // Resting on a tab during a drag brings its window forward, so that the data can be dropped
    // there. This needs a host that agrees to it for this data.
    ActivateForUser(tab);
    return (keys & MK_CONTROL) != 0 ? DROPEFFECT_COPY : DROPEFFECT_MOVE;
}

// Groups of documents stay below the documents, which are their siblings.
void CZavuTabWnd::OnWindowPosChanging(WINDOWPOS* position) {
    CZavuBaseTabWnd::OnWindowPosChanging(position);
    if (IsMDITab()) {
        position->hwndInsertAfter = HWND_BOTTOM;
    }
}

// ---- the resize bar ----

bool CZavuTabWnd::StartResize() {
    // Emptied before the question, so a parent that answers without filling in the bounds counts
    // as refusing, just like one that answers 0.
    m_rectResizeBounds.SetRectEmpty();
    if (TellParent(ROVA_GETDRAGBOUNDS, reinterpret_cast<LPARAM>(&m_rectResizeBounds)) == 0 ||
        m_rectResizeBounds.IsRectEmpty()) {
        return false;
    }
    m_bResizing = true;
    m_press.Begin(*this);
    // From here on the bar is kept in screen coordinates. The empty former rectangle tells
    // DrawResizeLine that there is no line to remove yet.
    m_rectResizeDrag = m_rectResizeBar;
    ClientToScreen(&m_rectResizeDrag);
    DrawResizeLine(m_rectResizeDrag, CRect());
    return true;
}

void CZavuTabWnd::TrackResize(CPoint screen) {
    const CRect former = m_rectResizeDrag;
    const CRect& bounds = m_rectResizeBounds;
    if (m_nResizeMode == ResizeRightEdge) {
        // The bar keeps its size and is centred on the mouse, and moves along one axis only.
        m_rectResizeDrag.MoveToX(CenterBetween(screen.x, former.Width(), bounds.left, bounds.right));
    } else {
        m_rectResizeDrag.MoveToY(CenterBetween(screen.y, former.Height(), bounds.top, bounds.bottom));
    }
    DrawResizeLine(m_rectResizeDrag, former);
}

void CZavuTabWnd::StopResize(BOOL cancel) {
    // The flag is cleared first, so a second call, even one that arrives while the press is being
    // ended, finds nothing left to do.
    if (!std::exchange(m_bResizing, false)) {
        return;
    }
    // Removes the line. It has to happen before m_rectResizeDrag is emptied, because
    // DrawResizeLine takes the thickness from that member.
    DrawResizeLine(CRect(), m_rectResizeDrag);
    m_press.End();
    const CRect bar = std::exchange(m_rectResizeDrag, CRect());
    m_rectResizeBounds.SetRectEmpty();
    if (cancel) {
        return;
    }
    // The window is not resized here. The parent gets the window's present rectangle in screen
    // coordinates, with the dragged edge replaced. In a mirrored window the bar at the client's
    // right edge lies on the left of the screen.
    CRect rect;
    GetWindowRect(&rect);
    if (m_nResizeMode == ResizeBottomEdge) {
        rect.bottom = bar.bottom;
    } else if ((GetExStyle() & WS_EX_LAYOUTRTL) != 0) {
        rect.left = bar.left;
    } else {
        rect.right = bar.right;
    }
    TellParent(ROVA_ON_DRAGCOMPLETE, reinterpret_cast<LPARAM>(&rect));
}

void CZavuTabWnd::DrawResizeLine(const CRect& rect, const CRect& former) {
    // A frame as thick as half the bar hatches all of it.
    const int thickness =
        (m_nResizeMode == ResizeRightEdge ? m_rectResizeDrag.Width() : m_rectResizeDrag.Height()) / 2 + 1;
    // A bar 5 wide gets a frame 3 thick, whose two sides together cover it. It is drawn on the
    // desktop window's DC, so that it can leave this window.
    CWindowDC dc(GetDesktopWindow());
    dc.DrawDragRect(rect, CSize(thickness, thickness), former, CSize(thickness, thickness));
}

// ---- the shared scroll bar ----

void CZavuTabWnd::TrackSplitter(CPoint point) {
    const int widest = m_nScrollBarRight - m_rectTabArea.left - SplitterWidth();
    // With the right end at 400, a mouse at 300 makes the bar 100 wide. The smallest width is
    // applied last, so it wins even where the strip has less room.
    m_nScrollBarWidth = std::max(SmallestScrollBar(), std::min<int>(widest, m_nScrollBarRight - point.x));
    // This order is needed: the bar's new place sets the right end of the tab area, the tabs are
    // lined up in that area, and the scroll limit comes from their total width.
    RepositionScrollBar();
    AdjustTabs();
    AdjustTabsScroll();
    RedrawNow(GetStripBand());
}

void CZavuTabWnd::RepositionScrollBar() {
    if (!m_bSharedScrollBar) {
        return;
    }
    CRect bar = m_rectTabArea;
    bar.bottom -= GlobalData().Scale(2);
    m_rectSplitter.SetRectEmpty();
    // While the strip is hidden the bar takes all of its room. Otherwise a width below the
    // smallest leaves no bar and no splitter, and the tabs keep the whole area.
    if (!IsStripHidden() && m_nScrollBarWidth < SmallestScrollBar()) {
        bar.SetRectEmpty();
    } else if (!IsStripHidden()) {
        bar.SetRect(m_nScrollBarRight - m_nScrollBarWidth, bar.top + 1, m_nScrollBarRight, bar.bottom);
        m_rectSplitter.SetRect(bar.left - SplitterWidth(), bar.top + 1, bar.left, bar.bottom);
        // The tab area is shortened here, so whatever depends on its right end has to be worked
        // out after this call.
        m_rectTabArea.right = m_rectSplitter.left;
    }
    m_wndScrollBar.SetWindowPos(nullptr, bar.left, bar.top, bar.Width(), bar.Height(),
                                SWP_NOZORDER | SWP_NOACTIVATE | SWP_NOCOPYBITS);
}

void CZavuTabWnd::OnHScroll(UINT code, UINT position, CScrollBar* bar) {
    // A window that is scrolled may pass the message back to its parent.
    static bool isScrolling = false;
    const CZavuTabInfo* const tab = InfoOf(m_nActiveTab);
    // The flag is shared by all tab windows, so while one passes a scroll message on, another that
    // receives it leaves it to the base class.
    if (!IsFlatTab() || bar != &m_wndScrollBar || !tab || !tab->HasWindow() || isScrolling) {
        CZavuBaseTabWnd::OnHScroll(code, position, bar);
        return;
    }
    // The handle is kept because handlers of the messages below may change the tabs; after them
    // only the handle is used. For a list view, LVM_SCROLL takes a distance: with the thumb at 120
    // and the view at 100 it is scrolled by 20.
    const HWND window = tab->m_pWnd->m_hWnd;
    const WPARAM request = MAKEWPARAM(code, position);
    {
        const CZavuScopedValue scrolling(isScrolling, true);
        // A list view of another make may read the thumb from its own bar, not from the message.
        if (tab->m_bListView && (code == SB_THUMBPOSITION || code == SB_THUMBTRACK)) {
            ::SendMessage(window, LVM_SCROLL,
                          static_cast<WPARAM>(static_cast<int>(position) - ::GetScrollPos(window, SB_HORZ)), 0);
        }
        ::SendMessage(window, WM_HSCROLL, request, 0);
    }
    // The position is read back from the window, which may not have gone as far as it was asked
    // to.
    m_wndScrollBar.SetScrollPos(::GetScrollPos(window, SB_HORZ));
    ::SendMessage(::GetParent(m_hWnd), ROVA_ON_HSCROLL, request, 0);
}

// Given `info`, the shared bar shows just that. Without it the active window is asked, and the bar
// is disabled if there is no window, it has no scroll information, or its page covers the range.
// With a page of 100 from 0, a maximum of 80 disables the bar and one of 300 enables it.
BOOL CZavuTabWnd::SynchronizeScrollBar(SCROLLINFO* info) {
    if (!m_bSharedScrollBar || !m_wndScrollBar.m_hWnd) {
        return FALSE;
    }
    // The window's own bar is hidden each time, so that two bars never serve the same content.
    HideActiveWndScrollBar();
    SCROLLINFO state = info ? *info : SCROLLINFO{};
    if (CWnd* const window = GetActiveWnd(); !info && (!window || !window->GetScrollInfo(SB_HORZ, &state) ||
                                                       state.nMin + static_cast<int>(state.nPage) >= state.nMax)) {
        m_wndScrollBar.EnableScrollBar(ESB_DISABLE_BOTH);
        return TRUE;
    }
    m_wndScrollBar.EnableScrollBar(ESB_ENABLE_BOTH);
    m_wndScrollBar.SetScrollInfo(&state);
    return TRUE;
}

void CZavuTabWnd::HideActiveWndScrollBar() {
    if (CWnd* const window = m_bSharedScrollBar ? GetActiveWnd() : nullptr; window && window->m_hWnd) {
        window->ShowScrollBar(SB_HORZ, FALSE);
    }
}
