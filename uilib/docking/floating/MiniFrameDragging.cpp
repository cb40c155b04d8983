// A floating frame under the mouse.

#include "platform/app/core/WinApp.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/windows/input/KeptFocus.h"
#include "platform/windows/input/MousePress.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/docking/DockSite.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/BaseToolBar.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/markers/SmartDockingManager.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/foundation/ClosingPress.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/tabs/BaseTabWnd.h"

using namespace docking;

namespace {

// Drags a floating frame with the mouse and decides where its bar ends up. A press outside the
// caption buttons enters drag mode and fills m_drag; mouse moves then either track a drag
// rectangle or move the frame itself and work the docking markers. Release, cancel or Escape ends
// the drag, and m_drag is reset only after the last step that reads the origin or hasMoved.
// EndDragging() joins the same docking route with a drop that is already decided. A separate
// message loop at the end carries a bar that is torn off a popup menu.
CZavuDockingControlBar* PaneOf(const CZavuMiniFrameWnd* frame) {
    return dynamic_cast<CZavuDockingControlBar*>(frame->GetControlBar());
}

// Null without a manager as well as without started markers, so callers also use the result to
// tell whether markers take part in this drag.
CZavuSmartDockingManager* MarkersOf(const CZavuMiniFrameWnd* frame) {
    const CZavuDockManager* const manager = frame->GetDockManager();
    return manager ? manager->GetStartedSmartDocking() : nullptr;
}

}  // namespace

// ---- what it may do ----

int CZavuMiniFrameWnd::GetDockingMode() const {
    // A frame without a bar answers with the global mode, so callers can test the mode bits
    // without looking for a bar first.
    const CZavuBaseControlBar* const bar = GetControlBar();
    return bar ? bar->GetDockingMode() : CZavuDockManager::nDockModeGlobal;
}

BOOL CZavuMiniFrameWnd::CanBeAttached() const {
    return m_bar && m_bar->CanBeAttached();
}

// The target has the say. A null target is refused, while the frame's own bar is passed on as it
// is.
BOOL CZavuMiniFrameWnd::CanBeDockedToBar(const CZavuBaseControlBar* target) const {
    return target && target->CanAcceptBar(GetControlBar());
}

BOOL CZavuMiniFrameWnd::IsDockingAllowed() {
    CZavuDockManager* const manager = GetDockManager();
    // With Ctrl down the answer is FALSE, manager or not. Without a manager and with Ctrl up it is
    // TRUE, and no place is looked up.
    if (IsControlKeyDown() || !manager) {
        return !IsControlKeyDown();
    }
    CRect rect;
    BOOL asTab = FALSE;
    CZavuDockingControlBar* target = nullptr;
    manager->CalcExpectedDockedRect(this, CursorPosition(), rect, asTab, &target);
    // A tab place may come with an empty rectangle, so either sign of a place is enough.
    return asTab || !rect.IsRectEmpty();
}

// Reports no place at all: an empty rectangle and no tab, which IsDockingAllowed() would read as
// "nowhere". The target pointer is left untouched.
void CZavuMiniFrameWnd::GetDockingRectAtPoint(CWnd*, CPoint, CRect& rect, BOOL& asTab, CZavuDockingControlBar**) {
    rect.SetRectEmpty();
    asTab = FALSE;
}

// ---- the drag begins and ends ----

void CZavuMiniFrameWnd::OnLButtonDown(UINT, CPoint point) {
    CZavuPopupMenus::CloseActiveMenu();
    // The caption buttons are looked up in screen coordinates, here as in OnMouseMove() and
    // OnLButtonDblClk().
    ClientToScreen(&point);
    OnTrackCaptionButtons(point);
    // Press() is asked first, so a press that a caption button takes never starts a drag. A press
    // during a running drag doesn't start a second one.
    if (!m_captionButtons.Press() && !IsInDragMode()) {
        // Must come before the drag: ReturnFromDrag() moves the frame back to the rectangle stored
        // here.
        SaveRecentFloatingRect();
        if (!m_bHoldsToolBar) {
            SetWindowPos(&wndTop, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE);
        }
        EnterDragMode(Origin::Floating);
    }
    Default();
}

// Stores the resting rectangle, not the present one, so a maximized or rolled-up frame is
// remembered at its full normal size. The bar gets a copy in its own dock info, and ptHot becomes
// the cursor position in the bar's client coordinates.
void CZavuMiniFrameWnd::SaveRecentFloatingRect() {
    m_rectRecentFloating = GetRestingRect();
    if (CZavuControlBar* const bar = GetDraggableBar()) {
        bar->recentDockInfo.m_rectFloating = m_rectRecentFloating;
        bar->ptHot = CursorPosition();
        bar->ScreenToClient(&bar->ptHot);
    }
}

// Does nothing during a drag, so the running press and the window noted for destruction are kept.
// destroyedAtEnd is a window that has to live as long as the drag; SetDragMode(FALSE) destroys it.
void CZavuMiniFrameWnd::EnterDragMode(HWND destroyedAtEnd) {
    if (IsInDragMode()) {
        return;
    }
    m_drag.emplace();
    m_drag->press.Begin(*this);
    m_drag->holdsMouse = true;
    m_drag->destroyedAtEnd = destroyedAtEnd;
    // Two marks start at the same point: lastCursor tells OnMouseMove() whether the mouse has
    // really moved, and FollowCursor() measures its steps from ptLastDrag.
    m_drag->lastCursor = m_dragFrame.ptLastDrag = CursorPosition();
    SetDragMode(TRUE);
    if (GetDockingMode() == kDockImmediate) {
        ::SetCursor(::LoadCursor(nullptr, IDC_SIZEALL));
    }
    if (CZavuDockManager* const manager = GetDockManager()) {
        manager->ResortMiniFramesForZOrder();
    }
}

// The origin is set even when a drag was already running and the inner call returned at once. It
// later decides where a cancelled drag goes back to.
void CZavuMiniFrameWnd::EnterDragMode(Origin origin, HWND destroyedAtEnd) {
    EnterDragMode(destroyedAtEnd);
    if (m_drag) {
        m_drag->origin = origin;
    }
}

// Switching on only informs the bar. Switching off also clears away the windows that were kept for
// the length of the drag.
void CZavuMiniFrameWnd::SetDragMode(BOOL on) {
    CZavuControlBar* const bar = GetDraggableBar();
    if (bar) {
        bar->SetDragMode(on);
    }
    if (on) {
        return;
    }
    // The field is emptied before the window is destroyed, so a nested call finds nothing left to
    // destroy. The frame's own handle is excluded, or ending the drag would destroy the frame
    // itself.
    if (const HWND window = m_drag ? std::exchange(m_drag->destroyedAtEnd, nullptr) : nullptr;
        window != m_hWnd && ::IsWindow(window)) {
        ::DestroyWindow(window);
    }
    // When the bar's dummy is this very frame it has to survive the drag.
    if (bar && bar->hWndDragDummy != m_hWnd) {
        bar->DestroyDragDummy();
    }
}

// Ends the hold on the mouse but keeps m_drag, because DockAfterRest() still reads hasMoved and
// origin from it. The caller resets m_drag afterwards.
void CZavuMiniFrameWnd::ReleaseMouse() {
    if (IsInDragMode()) {
        // Cleared before the press ends, so whatever runs inside End() already sees that the mouse
        // is no longer held.
        m_drag->holdsMouse = false;
        KillDockingTimer();
        m_drag->press.End();
        SetDragMode(FALSE);
    }
}

// Gives up a drag without docking. Without a drag it does nothing, which lets OnDestroy() call it
// unconditionally. m_drag goes last because ReleaseMouse() needs it.
void CZavuMiniFrameWnd::LeaveDragMode() {
    if (IsInDragMode()) {
        m_dragFrame.Reset();
        if (CZavuSmartDockingManager* const markers = MarkersOf(this)) {
            markers->EndDrag();
        }
        ReleaseMouse();
        m_drag.reset();
    }
}

void CZavuMiniFrameWnd::OnLButtonUp(UINT, CPoint) {
    if (!IsInDragMode()) {
        // Outside a drag the release can only matter to a caption button that was pressed before.
        if (m_captionButtons.GetPressed() != 0) {
            ReleaseCaptionButton();
        }
        return;
    }
    // Has to be asked while the markers are still up, since LeaveDragMode() ends their drag.
    if (IsOverDocumentMarker()) {
        LeaveDragMode();
        ConvertToTabbedDocument();
        return;
    }
    // A frame that waited out of sight had to do without the keyboard.
    CZavuDockingControlBar* const waiting = IsShown(this) ? nullptr : PaneOf(this);
    // The mouse is let go before docking, but m_drag lives on until DockFloatingBar() has read it.
    // The waiting pane was looked up earlier still, because docking may show this frame or take
    // the pane out of it.
    ReleaseMouse();
    BOOL docked = FALSE;
    DockFloatingBar(docked);
    m_drag.reset();
    m_dragFrame.Reset();
    if (waiting) {
        waiting->SetFocus();
    }
}

void CZavuMiniFrameWnd::OnLButtonDblClk(UINT keys, CPoint point) {
    CPoint screen = point;
    ClientToScreen(&screen);
    // The second of two quick clicks on a caption button arrives as a double click and has to
    // count as another press. The client point is passed on, since OnLButtonDown() converts it
    // itself.
    if (FindCaptionButtonAtPoint(screen)) {
        OnLButtonDown(keys, point);
        return;
    }
    const CZavuDockManager* const manager = GetDockManager();
    // Maximizing needs a manager with both switches on and a bar that is no toolbar. In the other
    // cases a double click docks the bar where it was last.
    if (m_bHoldsToolBar || !manager || !manager->bMaximizeFloatingBars || !manager->bMaximizeFloatingBarsByDblClick) {
        DockToRecentSite();
    } else if (IsMaximized()) {
        Restore();
    } else {
        Maximize();
    }
}

BOOL CZavuMiniFrameWnd::PreTranslateMessage(MSG* message) {
    m_captionButtons.RelayToToolTip(message);
    // Escape is swallowed only if CancelDrag() reports success; otherwise it goes on to the window
    // that has the keyboard.
    if (message->message == WM_KEYDOWN && message->wParam == VK_ESCAPE && CZavuDockManager::CancelDrag()) {
        return TRUE;
    }
    if (windows::PressOf(message->message) == WM_LBUTTONDOWN && message->hwnd == m_hWnd) {
        // The point in a MSG is in screen coordinates, so it needs no conversion here.
        const CZavuCaptionButton* const button = FindCaptionButtonAtPoint(message->pt);
        // A press that counts as a late closing press is swallowed before OnLButtonDown() could
        // press the close button with it.
        if (button && button->m_nHitCode == kHitClose && IsLateClosingPress(*message, true)) {
            return TRUE;
        }
    }
    return CWnd::PreTranslateMessage(message);
}

void CZavuMiniFrameWnd::OnChar(UINT character, UINT, UINT) {
    // Escape belongs to the drag only while there is one. In immediate mode the frame itself has
    // moved and has to go back; in the other modes OnCancelMode() is enough.
    if (character != VK_ESCAPE || !IsInDragMode()) {
        Default();
    } else if (GetDockingMode() & kDockImmediate) {
        ReturnFromDrag();
    } else {
        OnCancelMode();
    }
}

void CZavuMiniFrameWnd::ReturnFromDrag() {
    // Needs a running drag. The origin is copied because LeaveDragMode() destroys m_drag.
    const Origin origin = m_drag->origin;
    LeaveDragMode();
    // Moved back before docking, so a frame that began as a floating one is already where it
    // started.
    MoveWindow(m_rectRecentFloating);
    DockAtOrigin(origin);
}

// Sends the bar back to where the drag took it from. A pane from another frame returns to that
// frame, a bar that was floating stays as it is, and the remaining cases go to the recent dock
// site, among them a bar from another frame that is no pane.
void CZavuMiniFrameWnd::DockAtOrigin(Origin origin) {
    CZavuDockingControlBar* const pane = origin == Origin::OtherFrame ? PaneOf(this) : nullptr;
    if (pane) {
        // Taken out first, so that this frame does not become its recent one.
        pane->ChangeParent(pane->GetDockSite());
        // If the recent frame doesn't take it back, the pane has to float anew, as it has already
        // left this frame.
        if (!pane->ReturnToRecentFrame()) {
            pane->FloatAfterRefusal();
        }
    } else if (origin != Origin::Floating) {
        DockToRecentSite();
    }
}

void CZavuMiniFrameWnd::OnCancelMode() {
    StopCaptionButtonsTracking();
    if (!IsInDragMode()) {
        return;
    }
    // A negative key state means that Escape is down. That tells a cancel by the user from one
    // that the system sends, after which the frame stays where it was dragged.
    if ((GetDockingMode() & kDockImmediate) && ::GetKeyState(VK_ESCAPE) < 0) {
        ReturnFromDrag();
        return;
    }
    const Origin origin = m_drag->origin;
    LeaveDragMode();
    // A tab that was torn off under a rectangle waits in a hidden frame.
    if (origin != Origin::Floating && !IsShown(this) && GetVisibleBarCount() > 0) {
        // Looked up now, because after DockAtOrigin() the pane may no longer be in this frame.
        CZavuDockingControlBar* const pane = PaneOf(this);
        ShowWindow(SW_SHOWNA);
        DockAtOrigin(origin);
        if (pane) {
            pane->SetFocus();
        }
    }
}

// ---- moving ----

void CZavuMiniFrameWnd::MoveDragFrame(CZavuBaseControlBar*, int dx, int dy) {
    // The step is relative to the frame's present corner: from (100, 50), dx 8 and dy -3 lead to
    // (108, 47).
    const CPoint corner = ScreenRectOf(this).TopLeft() + CSize(dx, dy);
    SetWindowPos(nullptr, corner.x, corner.y, 0, 0, kMoveOnly);
}

void CZavuMiniFrameWnd::OnMouseMove(UINT, CPoint point) {
    if (!IsInDragMode()) {
        ClientToScreen(&point);
        OnTrackCaptionButtons(point);
        Default();
        return;
    }
    // Screen coordinates are used because the client area moves along with the frame, which would
    // distort the distance.
    const CPoint cursor = CursorPosition();
    // The move that its own floating has caused finds the cursor where it was.
    if (std::exchange(m_drag->lastCursor, cursor) == cursor && !m_drag->hasMoved) {
        return;
    }
    // The first real move of a maximized frame only restores it under the cursor; dragging goes on
    // with the next one.
    if (IsMaximized()) {
        RestoreUnderCursor();
        return;
    }
    // True only once in a drag, so the markers begin with the first real move and a mere click
    // doesn't bring them up.
    if (!std::exchange(m_drag->hasMoved, true)) {
        BeginSmartDocking();
    }
    // The switch holds for this handler only; its former value comes back on the way out.
    const CZavuScopedValue monitor(CZavuGlobalUtils::bUseCursorMonitor, TRUE);
    if (GetDockingMode() & kDockStandard) {
        m_dragFrame.TrackMove();
    } else {
        DragImmediately(cursor);
    }
}

void CZavuMiniFrameWnd::OnMouseLeave() {
    m_captionButtons.OnMouseLeave();
    Default();
}

void CZavuMiniFrameWnd::RestoreUnderCursor() {
    const CPoint cursor = CursorPosition();
    // Changed before Restore(), which takes its target from this rectangle. With the cursor at
    // (1000, 10), a width of 300 and a caption 20 high, the frame opens at (850, 0), its caption
    // centred under the cursor.
    m_rectBeforeMaximize.MoveToXY(cursor.x - m_rectBeforeMaximize.Width() / 2, cursor.y - GetCaptionHeight() / 2);
    Restore();
    // Without this the next step would also contain the distance covered while the frame was
    // maximized.
    m_dragFrame.ptLastDrag = cursor;
}

void CZavuMiniFrameWnd::BeginSmartDocking() {
    CZavuDockManager* const manager = GetDockManager();
    const CZavuDockingControlBar* const pane = PaneOf(this);
    // Toolbars, panes that can't dock at any side and managers without the smart mode get no
    // markers here.
    if (manager && pane && (GetDockingMode() & kDockSmart) && (pane->GetEnabledAlignment() & CBRS_ALIGN_ANY)) {
        CZavuSmartDockingManager* const markers = manager->GetSmartDockingManager();
        markers->SetOuterRect(manager->GetInnerDockRect());
        markers->BeginDrag(this);
    }
}

// Decides for one cursor position whether a tab preview, a marker's dock place or the frame itself
// is shown. The two previews return early, so the frame moves only when neither applies.
void CZavuMiniFrameWnd::DragImmediately(CPoint cursor) {
    if (CZavuSmartDockingManager* const markers = MarkersOf(this)) {
        const bool mayDock = !IsControlKeyDown();
        if (mayDock) {
            // The preview of a tab that is crossed on the way to one has hidden them.
            markers->ReturnMarkersAt(cursor);
        }
        // Tracked before the target is asked for below, so that the answer belongs to this cursor
        // position.
        markers->TrackCursor(cursor);
        // Ctrl means floating without docking, so the markers go out of sight but their drag goes
        // on.
        if (!mayDock) {
            markers->SetMarkersVisible(FALSE);
        } else if (!markers->GetTarget()) {
            CZavuDockingControlBar* const pane = FindPaneUnderCursor(cursor);
            CZavuDockingControlBar* const tabTarget = FindTabTarget(cursor, pane);
            // A tab preview and the markers exclude each other.
            markers->SetMarkersVisible(!tabTarget);
            if (tabTarget) {
                m_dragFrame.PreviewTabAt(tabTarget);
                return;
            }
            PlaceCentralMarkers(cursor, pane);
            // Tracked a second time, since the central group may just have been placed right under
            // the cursor.
            markers->TrackCursor(cursor);
        }
        // A negative index means that no marker is lit.
        if (markers->GetHighlightedMarker() >= 0) {
            m_dragFrame.TrackMove(TRUE);
            return;
        }
        m_dragFrame.RemovePreviewTab();
        markers->HideDockPlace();
    }
    FollowCursor(cursor);
    NotifyFrameOfMove();
}

// Moves the frame by the distance since the last drag point, which is read and replaced in one
// step. Showing it matters for a frame that was hidden; SW_SHOWNA does that without activating it.
void CZavuMiniFrameWnd::FollowCursor(CPoint cursor) {
    const CSize step = cursor - std::exchange(m_dragFrame.ptLastDrag, cursor);
    MoveDragFrame(nullptr, step.cx, step.cy);
    ShowWindow(SW_SHOWNA);
}

BOOL CZavuMiniFrameWnd::NotifyFrameOfMove() {
    CZavuDockSite* const site = CZavuDockSite::Of(GetOwnerFrame());
    // Without a dock site nobody can object, so the answer is TRUE.
    return !site || site->OnMoveMiniFrame(this);
}

void CZavuMiniFrameWnd::OnMoving(UINT, RECT*) {
    Default();
    NotifyFrameOfMove();
}

void CZavuMiniFrameWnd::SetDockingTimer(UINT period) {
    SetTimer(kDockingTimer, period, nullptr);
}

void CZavuMiniFrameWnd::KillDockingTimer() {
    KillTimer(kDockingTimer);
}

// During a drag a docking tick repeats the move notice although the mouse rests, which lets the
// site react to a rest. A tick outside a drag is a leftover and stops its timer.
void CZavuMiniFrameWnd::OnTimer(UINT_PTR id) {
    if (id == kRollUpTimer) {
        CheckRollState();
    } else if (id != kDockingTimer) {
        Default();
    } else if (IsInDragMode()) {
        NotifyFrameOfMove();
    } else {
        KillDockingTimer();
    }
}

// ---- the markers ----

CZavuDockingControlBar* CZavuMiniFrameWnd::FindPaneUnderCursor(CPoint cursor) {
    // Needs a dock manager. DragImmediately() gets here only with markers, and those come from the
    // manager.
    return dynamic_cast<CZavuDockingControlBar*>(GetDockManager()->ControlBarFromPoint(
        cursor, -1, TRUE, RUNTIME_CLASS(CZavuDockingControlBar), TRUE, GetControlBar()));
}

CZavuDockingControlBar* CZavuMiniFrameWnd::FindTabTarget(CPoint cursor, CZavuDockingControlBar* paneUnderCursor) {
    CZavuMiniFrameWnd* const other = GetDockManager()->MiniFrameFromPoint(cursor, this, FALSE);
    // Where a floating frame shows a single bar, its caption stands for that bar's pane.
    const bool isOnFrameCaption =
        other && other->GetVisibleBarCount() == 1 && other->HitTest(cursor, TRUE) == HTCAPTION;
    CZavuDockingControlBar* const target = isOnFrameCaption ? PaneOf(other) : paneUnderCursor;
    // The content area is left out, so only the rest of a pane, such as its caption, offers a tab;
    // over the content the central markers do.
    return target && !target->GetContentRect().PtInRect(cursor) && CanBecomeTabOf(target) ? target : nullptr;
}

// Both sides must be attachable and have the same enabled alignment. If the target floats too,
// this frame's content must also be fit for a floating group. CanBeAttached() comes first because
// it is FALSE for a frame without a bar.
bool CZavuMiniFrameWnd::CanBecomeTabOf(CZavuDockingControlBar* target) {
    return CanBeAttached() && target->CanBeAttached() && target->CanDockToWindow(this) &&
           target->GetEnabledAlignment() == GetControlBar()->GetEnabledAlignment() &&
           (!target->GetParentMiniFrame() || CZavuGlobalUtils::IsPaneTabbedOrMultiCapable(this));
}

// Puts the central group over the pane under the cursor if that pane can take the bar, or over the
// client area if there is no pane, and hides it otherwise.
void CZavuMiniFrameWnd::PlaceCentralMarkers(CPoint cursor, CZavuDockingControlBar* pane) {
    CZavuSmartDockingManager* const markers = MarkersOf(this);
    const CZavuBaseControlBar* const bar = GetControlBar();
    const DWORD sides = CZavuDockManager::m_bIgnoreEnabledAlignment ? CBRS_ALIGN_ANY : bar->GetEnabledAlignment();
    const CRect client = ToScreen(GetOwnerFrame(), GetDockManager()->GetClientAreaRect());
    // A floating pane needs matching alignments and a capable frame. A docked one needs a default
    // slider and a side that this bar may dock at.
    const bool takesIt =
        pane && pane->CanDockToWindow(this) &&
        (pane->GetParentMiniFrame() ? CZavuGlobalUtils::IsPaneTabbedOrMultiCapable(this) &&
                                          pane->GetEnabledAlignment() == bar->GetEnabledAlignment()
                                    : pane->GetDefaultSlider() && (sides & pane->GetCurrentAlignment()));
    if (takesIt) {
        markers->PlaceCentralGroup(ScreenRectOf(pane), CanBecomeTabOf(pane), CBRS_ALIGN_ANY, pane);
        markers->SetCentralGroupVisible(TRUE, CBRS_ALIGN_ANY);
    } else if (!pane && client.PtInRect(cursor)) {
        // Given without a pane, which is how IsOverDocumentMarker() later tells this centre from
        // that of a pane.
        markers->PlaceCentralGroup(client, bar->CanBeTabbedDocument(), sides);
        markers->SetCentralGroupVisible(TRUE, sides);
    } else {
        markers->SetCentralGroupVisible(FALSE, sides);
    }
}

bool CZavuMiniFrameWnd::IsOverDocumentMarker() {
    const CZavuDockManager* const manager = GetDockManager();
    const CZavuMarkerTarget* const marked = manager ? manager->GetMarkerTarget() : nullptr;
    return marked && marked->isCentre && !marked->pane && !IsControlKeyDown();
}

// ---- docking ----

CZavuDockingControlBar* CZavuMiniFrameWnd::FindDockTarget(BOOL& docked) {
    CZavuDockingControlBar* const pane = PaneOf(this);
    // Leaves docked unchanged when there is no pane or docking isn't allowed, so the caller has to
    // clear it first.
    return pane && IsDockingAllowed() ? dynamic_cast<CZavuDockingControlBar*>(pane->FindDockTarget(docked)) : nullptr;
}

// Immediate mode without markers goes by m_drop, the other cases by the place under the cursor.
// The returned pane alone proves nothing: it can come back with docked still FALSE.
CZavuDockingControlBar* CZavuMiniFrameWnd::DockFloatingBar(BOOL& docked) {
    docked = FALSE;
    if (!GetDockManager()) {
        return nullptr;
    }
    return (GetDockingMode() & kDockImmediate) && !MarkersOf(this) ? DockAfterRest(docked) : DockByDrop(docked);
}

CZavuDockingControlBar* CZavuMiniFrameWnd::DockAfterRest(BOOL& docked) {
    // Held weakly, as docking may destroy the pane; the caller then gets null.
    const CZavuWeakPtr<CZavuDockingControlBar> pane = PaneOf(this);
    CZavuBaseControlBar* const target = m_drop.target;
    if (m_drop.kind == kDropNowhere) {
        // It is let go: what it would do after a rest here, it does now.
        const bool wasDragged = m_drag && (m_drag->hasMoved || m_drag->origin != Origin::Floating);
        // A mere click on a floating frame doesn't dock it; it must have moved or have been torn
        // off. DockMovedFrame() answers like EndDragging(), TRUE for "still floating", hence the
        // negation.
        docked = wasDragged && !GetDockManager()->DockMovedFrame(this, kDockByDrop);
        return pane;
    }
    if (pane && m_drop.kind == kDropAsTab) {
        CZavuDockingControlBar* const holder =
            pane->DockToPane(dynamic_cast<CZavuDockingControlBar*>(target), kDockByMouse);
        docked = holder != nullptr;
        // As a tab, the bar that took the pane in is returned, not the pane.
        return holder;
    }
    docked = pane && m_drop.kind == kDropBeside && pane->DockToDockBar(target);
    return pane;
}

CZavuDockingControlBar* CZavuMiniFrameWnd::DockByDrop(BOOL& docked) {
    // Fetched first, because docking may leave this frame empty and the owner has to be laid out
    // all the same.
    CWnd* const owner = GetOwnerFrame();
    CZavuSmartDockingManager* const markers = MarkersOf(this);
    const bool wasDragged = markers || m_dragFrame.IsShown();
    // Copied before FinishDrag() ends the rectangle. With markers it stays empty, because then the
    // frame itself has followed the mouse.
    const CRect rect = markers ? CRect() : m_dragFrame.m_rectDrag;
    m_dragFrame.FinishDrag(TRUE);
    const CZavuWeakPtr<CZavuDockingControlBar> holder = wasDragged ? FindDockTarget(docked) : nullptr;
    if (markers) {
        markers->EndDrag();
    }
    LayOutDockSite(owner);
    if (!docked && GetVisibleBarCount() > 0) {
        // Not docked, so the frame goes to where the rectangle was and is shown. An empty
        // rectangle means that it is there already and only has to appear.
        SetWindowPos(nullptr, rect.left, rect.top, 0, 0,
                     kMoveOnly | SWP_SHOWWINDOW | (rect.IsRectEmpty() ? SWP_NOMOVE : 0));
    }
    return holder;
}

// Tries to dock at a place that is already decided, while the button may still be down. TRUE means
// the frame still floats, FALSE that it has docked.
BOOL CZavuMiniFrameWnd::EndDragging(int dropKind, CZavuBaseControlBar* target, int) {
    // A target inside another floating frame, one that doesn't accept the bar or, for a tab, one
    // that can't be attached leaves the frame as it is.
    if (dropKind == kDropNowhere || !PaneOf(this) ||
        (target && (target->GetParentMiniFrame() || !CanBeDockedToBar(target) ||
                    (dropKind == kDropAsTab && !target->CanBeAttached())))) {
        return TRUE;
    }
    const CZavuWeakPtr self(this);
    const bool wasDragged = IsInDragMode();
    // Saved because the drag is ended for the docking and may have to be taken up again with the
    // same origin.
    const Origin origin = m_drag ? m_drag->origin : Origin::Floating;
    ReleaseMouse();
    // DockAfterRest() reads the drop from this member; the former value returns when the method is
    // left.
    const CZavuScopedValue drop(m_drop, Drop{dropKind, target});
    BOOL docked = FALSE;
    CZavuDockingControlBar* const pane = DockFloatingBar(docked);
    m_drag.reset();
    // The user still holds the button, so the drag passes on to the docked pane, or starts again
    // here if docking failed and the frame still exists.
    if (docked && pane && wasDragged) {
        pane->EnterDragMode(FALSE);
    } else if (!docked && self && wasDragged) {
        EnterDragMode(origin);
    }
    return !docked;
}

// A maximized frame is brought to its normal size first. A bar that can't dock at any side is only
// restored.
void CZavuMiniFrameWnd::DockToRecentSite() {
    Restore();
    if (CZavuControlBar* const bar = GetDraggableBar(); bar && (bar->GetEnabledAlignment() & CBRS_ALIGN_ANY)) {
        CWnd* const owner = GetOwnerFrame();
        SaveRecentFloatingRect();
        bar->DockToSite(bar, nullptr, kDockToRecent);
        LayOutDockSite(owner);
    }
}

void CZavuMiniFrameWnd::ConvertToTabbedDocument() {
    // Posted, not sent: it is handled after the loop, when the panes have left and the frame can
    // be found empty.
    PostMessage(ZAVUMSG_CHECKEMPTYMINIFRAME);
    for (CZavuBaseControlBar* bar : GetBars()) {
        if (auto* const pane = dynamic_cast<CZavuDockingControlBar*>(bar); IsShown(pane)) {
            pane->ConvertToTabbedDocument(FALSE);
        }
    }
}

// ---- a bar that is torn off a menu ----

BOOL CZavuMiniFrameWnd::StartTearOff(CWnd* popupMenu, BOOL isNewBar) {
    const CZavuWeakPtr<CZavuBaseControlBar> bar = GetControlBar();
    popupMenu->ShowWindow(SW_HIDE);
    // The loop needs the mouse for itself, so it isn't started while another window of this thread
    // has the capture.
    const bool isPlaced = bar && !::GetCapture() && RunTearOffLoop(bar);
    if (isPlaced) {
        popupMenu->SendMessage(WM_CLOSE);
        windows::ReturnKeyboard();
    } else {
        popupMenu->ShowWindow(SW_SHOWNOACTIVATE);
    }
    // A bar that wasn't placed is only hidden if it existed before. One made for this tear-off is
    // destroyed below, unless it has gone already.
    if (CZavuBaseControlBar* const unwanted = isPlaced ? nullptr : bar.Get(); unwanted && !isNewBar) {
        unwanted->ShowControlBar(FALSE, FALSE, FALSE);
    } else if (unwanted) {
        if (auto* const toolBar = dynamic_cast<CZavuBaseToolBar*>(unwanted)) {
            toolBar->OnTearOffCancelled();
        }
        unwanted->DestroyWindow();
        // Destroying the window leaves the object, which is freed here.
        delete unwanted;
    }
    return isPlaced;
}

// Runs its own message loop until the left button goes up, which places the bar, or until the user
// cancels, the frame goes or the capture is lost.
bool CZavuMiniFrameWnd::RunTearOffLoop(CWnd* bar) {
    const CZavuWeakPtr self(this);
    const HWND holder = bar->m_hWnd;
    const CRect window = ScreenRectOf(this);
    // The cursor holds the frame at the middle of its top edge, 5 scaled units down. With no
    // scaling, a frame 200 wide at (100, 50) puts the cursor at (200, 55); moving it to (300, 155)
    // puts the corner at (200, 150).
    const CSize grip(window.Width() / 2, GlobalData().Scale(5));
    MousePress<int> press;
    press.BeginLoop(holder);
    ::SetCursorPos(window.left + grip.cx, window.top + grip.cy);
    bool isPlaced = false;
    const windows::LoopScope loop;
    for (MSG message; !isPlaced && self && ::GetCapture() == holder;) {
        // The quit message is posted again by the line below, so that the outer loop ends too.
        if (!::GetMessage(&message, nullptr, 0, 0)) {
            ::PostQuitMessage(static_cast<int>(message.wParam));
            break;
        }
        if (message.message == WM_RBUTTONDOWN || (message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE)) {
            break;
        }
        isPlaced = message.message == WM_LBUTTONUP;
        // Moves go to the frame, while key presses and the placing release are swallowed. Other
        // messages are dispatched, so painting and timers go on.
        if (message.message == WM_MOUSEMOVE && self) {
            const CPoint corner = CursorPosition() - grip;
            SetWindowPos(nullptr, corner.x, corner.y, 0, 0, kMoveOnly);
        } else if (!isPlaced && message.message != WM_KEYDOWN) {
            ::DispatchMessage(&message);
        }
    }
    // Released only if the bar still has it, so a capture that has passed to another window isn't
    // taken away.
    if (::GetCapture() == holder) {
        ::ReleaseCapture();
    }
    return isPlaced;
}
