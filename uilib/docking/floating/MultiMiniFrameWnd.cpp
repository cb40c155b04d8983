/*
 * A floating window arranges its panes through the layout tree m_tree, lets panes and whole frames
 * dock into it, and docks its own panes elsewhere. Panes enter through AddControlBar,
 * InsertBeside, MergeFrame or RestoreBarToRecentContainer, and OnPanesChanged then brings
 * captions, layout and title into line with the number of visible panes. When the visible panes
 * leave together, PrepareToLeave must run while they are still in the tree, and StandDown comes
 * after the move. The end of an emptied frame is decided later, in OnCheckEmptyState, which is
 * reached by a posted message. Between loading and SetDockState, m_bAwaitsPanes holds back layout
 * and removal.
 */
#include "uilib/docking/floating/MultiMiniFrameWnd.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "uilib/docking/DockSite.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/tree/BarContainer.h"
#include "uilib/docking/tree/Slider.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LifeToken.h"

using namespace docking;

namespace {

/// For a drag that goes on with the pane in its new place.
void ContinueDrag(CZavuDockingControlBar* pane) {
    if (pane) {
        // ptHot first holds the cursor in screen coordinates and is then converted in place to the
        // pane's client coordinates. It is taken anew because the pane's window now lies elsewhere
        // than when the drag began.
        pane->ptHot = CursorPosition();
        pane->ScreenToClient(&pane->ptHot);
        pane->EnterDragMode(FALSE);
    }
}

}  // namespace

IMPLEMENT_SERIAL(CZavuMultiMiniFrameWnd, CZavuMiniFrameWnd, VERSIONABLE_SCHEMA | 2)

BEGIN_MESSAGE_MAP(CZavuMultiMiniFrameWnd, CZavuMiniFrameWnd)
ON_WM_CREATE()
ON_WM_SIZE()
ON_WM_SIZING()
ON_WM_GETMINMAXINFO()
ON_REGISTERED_MESSAGE(ZAVUMSG_CHECKEMPTYMINIFRAME, OnCheckEmptyState)
END_MESSAGE_MAP()

CZavuMultiMiniFrameWnd::~CZavuMultiMiniFrameWnd() {
    // This has to happen here and not in a base destructor: m_tree still exists, and virtual calls
    // still reach this class while the window goes down.
    DestroyOwnWindow();
}

int CZavuMultiMiniFrameWnd::OnCreate(LPCREATESTRUCT create) {
    // The conditional covers the whole expression, so the tree is created only if the base class
    // succeeded. A failure of either gives -1, which makes the creation of the window fail.
    return CZavuMiniFrameWnd::OnCreate(create) != -1 && m_tree.Create(this) ? 0 : -1;
}

// ---- its panes ----

void CZavuMultiMiniFrameWnd::AddControlBar(CZavuBaseControlBar* bar) {
    // A bar that is no docking pane, or one that comes when the tree already holds a pane, is
    // passed over without notice; further panes come in through InsertBeside.
    if (auto* const pane = dynamic_cast<CZavuDockingControlBar*>(bar); pane && m_tree.IsEmpty()) {
        m_tree.AddControlBar(pane);
        CZavuMiniFrameWnd::AddControlBar(pane);
        // Cleared after the base call, so that it is null whatever that call has put there.
        // GetControlBar asks the tree instead.
        m_bar = nullptr;
        pane->Reframe();
    }
    SetRollUpTimer();
}

void CZavuMultiMiniFrameWnd::RemoveControlBar(CZavuBaseControlBar* bar, BOOL, BOOL) {
    auto* const pane = dynamic_cast<CZavuDockingControlBar*>(bar);
    // The last condition does the removal itself, so it has to stay last: the cheaper tests before
    // it must first rule out a pane that is elsewhere or a tree that is still waiting for its
    // panes.
    if (!pane || m_bAwaitsPanes || pane->GetParent() != this || !m_tree.RemoveControlBarFromContainer(pane)) {
        return;
    }
    AddRemoveBarFromGlobalList(pane, FALSE);
    pane->OnRemoveFromMiniFrame(this);
    // A pane that lay alone here had its caption turned off by AdjustBarFrames and needs it again
    // in its next place.
    pane->EnableCaption(TRUE);
    OnPanesChanged();
    // Posted, not sent: the check may destroy the frame, and the callers of this method are still
    // at work with it.
    PostMessage(ZAVUMSG_CHECKEMPTYMINIFRAME);
}

void CZavuMultiMiniFrameWnd::ReplaceControlBar(CZavuBaseControlBar* former, CZavuBaseControlBar* bar) {
    if (auto* const pane = dynamic_cast<CZavuDockingControlBar*>(bar)) {
        m_tree.ReplaceControlBar(dynamic_cast<CZavuDockingControlBar*>(former), pane);
        CZavuMiniFrameWnd::ReplaceControlBar(former, bar);
        OnPanesChanged();
    }
}

BOOL CZavuMultiMiniFrameWnd::InsertControlBar(CZavuBaseControlBar* bar, CZavuBaseControlBar*, BOOL) {
    // The pane is not put into the tree here; the caller does that by one of the other ways in.
    AddRemoveBarFromGlobalList(bar, TRUE);
    return TRUE;
}

void CZavuMultiMiniFrameWnd::OnPanesChanged() {
    if (GetVisibleBarCount() == 0) {
        ShowWindow(SW_HIDE);
    }
    AdjustBarFrames();
    RecalcLayout();
    SetRollUpTimer();
    KillRollUpTimer();
    // The title depends on how many panes are visible (see GetCaptionText), so the border area is
    // painted again after each change.
    SendMessage(WM_NCPAINT);
}

LRESULT CZavuMultiMiniFrameWnd::OnCheckEmptyState(WPARAM, LPARAM) {
    // Containers that lost their panes go first, so that the questions below are asked of the
    // cleaned-up tree.
    m_tree.GetRootContainer()->ReleaseEmptyContainers();
    // Both conditions are needed. With no panes but a count above 0, some place in the tree is
    // still remembered, so the frame is merely hidden and RestoreBarToRecentContainer can fill it
    // again.
    if (m_tree.IsEmpty() && m_tree.GetTotalRefCount() == 0) {
        DestroyEmptyFrame();
    } else if (GetVisibleBarCount() == 0) {
        LeaveDragMode();
        ShowWindow(SW_HIDE);
    }
    return 0;
}

CZavuBaseControlBar* CZavuMultiMiniFrameWnd::GetControlBar() const {
    CZavuBaseControlBar* const visible = GetFirstVisibleBar();
    // With all panes hidden, a hidden one is returned, so a null result does not follow from a
    // hidden frame.
    return visible ? visible : m_tree.GetFirstControlBar();
}

CZavuBaseControlBar* CZavuMultiMiniFrameWnd::GetFirstVisibleBar() const {
    return m_tree.GetFirstVisibleBar();
}

CZavuBarList CZavuMultiMiniFrameWnd::GetBars() const {
    CZavuBarList bars;
    for (CZavuDockingControlBar* pane : m_tree.GetPanes()) {
        bars.AddTail(pane);
    }
    return bars;
}

CZavuBaseControlBar* CZavuMultiMiniFrameWnd::ControlBarFromPoint(CPoint point, int sensitivity, BOOL visibleOnly) {
    BOOL onTabArea = FALSE;
    BOOL onCaption = FALSE;
    // visibleOnly tests the frame and not the single panes. A negative sensitivity counts as 0,
    // and what the tree says about tab area and caption is dropped.
    return visibleOnly && !IsShown(this)
               ? nullptr
               : m_tree.ControlBarFromPoint(point, std::max(sensitivity, 0), TRUE, onTabArea, onCaption);
}

void CZavuMultiMiniFrameWnd::OnShowControlBar(CZavuDockingControlBar* pane, BOOL show) {
    // The tree has to know first, since OnPanesChanged counts the visible panes. Hiding the last
    // one needs no code here, because OnPanesChanged hides the frame at a count of 0. StandDown
    // and SetDockState pass null for the pane.
    m_tree.OnShowControlBar(pane, show);
    OnPanesChanged();
    if (show) {
        ShowWindow(SW_SHOWNOACTIVATE);
    }
}

void CZavuMultiMiniFrameWnd::UpdateContainerForBar(CZavuDockingControlBar* pane) {
    m_tree.StoreRecentDockInfo(pane);
}

void CZavuMultiMiniFrameWnd::ReplaceContainerBar(CZavuDockingControlBar* pane, CZavuDockingControlBar* tabbedBar) {
    BOOL isLeft = FALSE;
    // If the tabbed bar isn't in this tree, the pane's remembered place stays as it was.
    if (CZavuBarContainer* const node = m_tree.FindContainer(tabbedBar, isLeft)) {
        pane->recentDockInfo.RecordDockPosition(node, tabbedBar);
    }
}

// ---- looks and layout ----

CString CZavuMultiMiniFrameWnd::GetCaptionText() const {
    if (GetVisibleBarCount() == 1) {
        return TextOf(GetFirstVisibleBar());
    }
    const CWinApp* const application = AfxGetApp();
    return application ? CString(application->m_pszAppName) : CString();
}

void CZavuMultiMiniFrameWnd::AdjustBarFrames() {
    // With two visible panes the captions are on, with one they are off. With none they are on
    // again, ready for the next pane.
    m_tree.EnableCaption(GetVisibleBarCount() != 1);
}

void CZavuMultiMiniFrameWnd::ReframeBars() {
    for (CZavuDockingControlBar* pane : m_tree.GetPanes()) {
        pane->Reframe();
    }
}

void CZavuMultiMiniFrameWnd::RecalcLayout() {
    // While a layout is applied, the panes get their saved sizes one after another.
    if (IsRolledUp() || m_bAwaitsPanes) {
        return;
    }
    const CRect client = ClientRectOf(this);
    // All containers are moved in one batch, so that the panes change place together. The
    // container count is just the starting size of the batch.
    HDWP batch = ::BeginDeferWindowPos(m_tree.GetContainerCount());
    m_tree.ResizeBarContainers(client, batch);
    ::EndDeferWindowPos(batch);
    // With a least size of 300 x 200 and a client area of 250 x 220, the difference is 50 x -20,
    // which becomes 50 x 0: the frame grows by 50 in width and keeps its height.
    const CSize lack =
        CZavuControlBar::m_bHandleMinSize ? AtLeast(m_tree.GetMinSize() - client.Size(), CSize()) : CSize();
    if (lack != CSize()) {
        const CSize size = ScreenRectOf(this).Size() + lack;
        // The new size comes back through OnSize, which lays the panes out again in the larger
        // client area.
        SetWindowPos(nullptr, 0, 0, size.cx, size.cy, kSizeOnly);
    }
}

void CZavuMultiMiniFrameWnd::OnSize(UINT, int, int) {
    Default();
    RecalcLayout();
    ArrangeCaptionButtons();
    SendMessage(WM_NCPAINT);
}

void CZavuMultiMiniFrameWnd::OnGetMinMaxInfo(MINMAXINFO* limits) {
    // Done before Default, which gets the same structure and so sees the limits entered here.
    CalcMinSize(m_tree.GetMinSize(), limits);
    Default();
}

void CZavuMultiMiniFrameWnd::CloseMiniFrame() {
    // A hidden pane that cannot be closed doesn't hold the frame open; one that shows does.
    const auto stays = [](const CZavuDockingControlBar* pane) { return pane->IsVisible() && !pane->CanBeClosed(); };
    const auto holdsOneThatStays = [&](const CZavuDockingControlBar* pane) {
        // A tabbed bar is judged by its tabs: a single visible tab that cannot be closed is enough
        // to keep the bar.
        const auto* const tabbed = dynamic_cast<const CZavuBaseTabbedBar*>(pane);
        return tabbed ? tabbed->GetTabPanes().FindIf(stays) != nullptr : stays(pane);
    };
    if (!m_tree.GetPanes().FindIf(holdsOneThatStays)) {
        // The frame is hidden before its panes, so they don't vanish from the screen one by one.
        ShowWindow(SW_HIDE);
        m_tree.HideAll();
        return;
    }
    for (CZavuDockingControlBar* pane : m_tree.GetPanes()) {
        if (!holdsOneThatStays(pane)) {
            pane->ShowControlBar(FALSE);
            continue;
        }
        // In a bar that stays, the tabs are closed singly. With tab A closable and a visible tab B
        // not, A is hidden while B and the bar remain.
        if (const auto* const tabbed = dynamic_cast<const CZavuBaseTabbedBar*>(pane)) {
            for (CZavuDockingControlBar* tab : tabbed->GetTabPanes()) {
                if (tab->CanBeClosed()) {
                    tab->ShowControlBar(FALSE);
                }
            }
        }
    }
}

// ---- panes that dock into it ----

void CZavuMultiMiniFrameWnd::GetDockingRectAtPoint(CWnd* dragged, CPoint point, CRect& rect, BOOL& asTab,
                                                   CZavuDockingControlBar** target) {
    CZavuMiniFrameWnd::GetDockingRectAtPoint(dragged, point, rect, asTab, target);
    // A rolled-up frame shows no panes that could be aimed at, so only the base class's answer
    // counts then.
    if (!IsRolledUp()) {
        CZavuGlobalUtils::GetDockTargetAtPoint(m_tree, dragged, point, rect, asTab, target);
    }
}

BOOL CZavuMultiMiniFrameWnd::DockBarAtCursor(CZavuDockingControlBar* pane) {
    CZavuDockingControlBar* target = nullptr;
    DWORD alignment = 0;
    BOOL onTabArea = FALSE;
    BOOL onCaption = FALSE;
    // Away from all panes the target stays null, which InsertBeside refuses because it isn't in
    // the tree. The result is turned round, as the two methods report success in opposite ways.
    CZavuGlobalUtils::GetDockTargetBar(m_tree, CursorPosition(), &target, alignment, onTabArea, onCaption);
    return !InsertBeside(pane, target, alignment);
}

BOOL CZavuMultiMiniFrameWnd::InsertBeside(CZavuDockingControlBar* pane, CZavuDockingControlBar* target,
                                          DWORD alignment) {
    // A tabbed bar goes with its last tab.
    const CZavuWeakPtr<CZavuDockingControlBar> neighbour = target;
    if (pane == target || !m_tree.GetPanes().Contains(target) || !IsOneSide(alignment)) {
        return FALSE;
    }
    // The former place has to be noted before MoveInto changes the parent. From MoveInto on, a
    // refusal can no longer leave the pane where it was, hence FloatAfterRefusal below.
    pane->StoreRecentDockSiteInfo();
    pane->MoveInto(this);
    pane->ShowWindow(SW_SHOWNA);
    // The neighbour is tested again because moving the pane may have destroyed it.
    if (!neighbour || !m_tree.InsertControlBar(pane, target, alignment)) {
        pane->FloatAfterRefusal();
        return FALSE;
    }
    OnShowControlBar(pane, TRUE);
    LayOutDockSite(GetOwnerFrame());
    pane->NotifyAfterDock();
    return TRUE;
}

BOOL CZavuMultiMiniFrameWnd::MergeFrame(CZavuMiniFrameWnd* other, int method) {
    // Both pointers are weak, as the merge may destroy the other frame or the pane while this
    // method still needs to ask about them.
    const CZavuWeakPtr<CZavuMultiMiniFrameWnd> source = dynamic_cast<CZavuMultiMiniFrameWnd*>(other);
    const CZavuWeakPtr<CZavuDockingControlBar> dragged = source ? source->m_tree.GetFirstVisibleBar() : nullptr;
    // Only the first visible pane is asked whether it may dock; it stands for the whole frame.
    if (other == this || !dragged || dragged->GetEnabledAlignment() == 0 ||
        (method != kDockByMouse && method != kDockByDrop)) {
        return TRUE;
    }
    CZavuDockingControlBar* target = nullptr;
    DWORD alignment = 0;
    BOOL onTabArea = FALSE;
    BOOL onCaption = FALSE;
    CZavuGlobalUtils::GetDockTargetBar(m_tree, CursorPosition(), &target, alignment, onTabArea, onCaption);
    if (!target) {
        return TRUE;
    }
    // Called for its effect, the list isn't needed: the panes must note their places while they
    // still lie in the source's tree.
    source->PrepareToLeave();
    // Over a tab area or a caption the panes become tabs of the target; elsewhere the whole tree
    // goes to the side given by the alignment. Each branch is negated, so true means that the
    // merge failed.
    if (onTabArea || onCaption ? !m_tree.AddContainerManagerAsTabs(target, source->m_tree)
                               : !m_tree.AddContainerManager(target, alignment, source->m_tree, TRUE)) {
        return TRUE;
    }
    if (source) {
        source->StandDown();
    }
    OnPanesChanged();
    if (method == kDockByMouse) {
        // If the pane did not outlive the merge, the weak pointer gives null and the drag ends.
        ContinueDrag(dragged);
    }
    return FALSE;
}

BOOL CZavuMultiMiniFrameWnd::RestoreBarToRecentContainer(CZavuDockingControlBar* pane) {
    const CZavuRecentDockInfo& recent = pane->recentDockInfo;
    // A remembered place in the tree takes precedence over a remembered place among tabs. The node
    // is held here for the whole call, because StoreRecentDockSiteInfo below may make the pane
    // remember another place.
    const CZavuContainerRef node(recent.GetRecentContainer(FALSE) ? recent.GetRecentContainer(FALSE)
                                                                  : recent.GetRecentTabContainer(FALSE));
    // A place in another frame's tree is refused, and so is a pane that is already here; nothing
    // has been moved by then.
    if (!node.Get() || node.Get()->GetManager() != &m_tree || pane->GetParentMiniFrame() == this) {
        return FALSE;
    }
    if (GetVisibleBarCount() == 0) {
        // If no pane shows, the frame takes up the pane's last floating place; otherwise it stays
        // where the visible panes are. This must precede StoreRecentDockSiteInfo, since recent
        // refers to the pane's live data.
        MoveWindow(recent.m_rectFloating);
    }
    pane->StoreRecentDockSiteInfo();
    pane->MoveInto(this);
    pane->ShowWindow(SW_SHOWNA);
    // The tree returns the bar to be shown, which need not be the pane itself; the focus below
    // still goes to the pane.
    CZavuDockingControlBar* const placed = m_tree.AddControlBarToRecentContainer(pane, node.Get());
    if (!placed) {
        pane->FloatAfterRefusal();
        return FALSE;
    }
    OnShowControlBar(placed, TRUE);
    LayOutDockSite(GetOwnerFrame());
    if (pane->CanFocus()) {
        pane->SetFocus();
    }
    return TRUE;
}

// ---- docking its panes ----

BOOL CZavuMultiMiniFrameWnd::CanBeDockedToBar(const CZavuBaseControlBar* target) const {
    // One pane that accepts the target, and is accepted by it, is enough for the whole frame.
    return target && m_tree.GetPanes().FindIf([target](const CZavuDockingControlBar* pane) {
        return target->CanAcceptBar(pane) && pane->CanAcceptBar(target);
    });
}

CZavuDockingControlBar* CZavuMultiMiniFrameWnd::FindDockTarget(BOOL& docked) {
    CRect rect;
    BOOL asTab = FALSE;
    CZavuDockingControlBar* target = nullptr;
    if (CZavuDockManager* const manager = GetDockManager()) {
        manager->CalcExpectedDockedRect(this, CursorPosition(), rect, asTab, &target);
    }
    // A tab target counts even with an empty rectangle. If there is neither, docked keeps the
    // value that the caller gave it.
    if (!asTab && rect.IsRectEmpty()) {
        return nullptr;
    }
    // A target in another frame of this class takes the panes over by MergeFrame. Everything else
    // goes to EndDragging, where a null target means the edge of the main frame. Both return TRUE
    // for failure, hence the negations.
    if (auto* const frame = target ? dynamic_cast<CZavuMultiMiniFrameWnd*>(target->GetParentMiniFrame()) : nullptr) {
        docked = !frame->MergeFrame(this, kDockByDrop);
    } else {
        docked = !EndDragging(asTab ? kDropAsTab : kDropBeside, target, kDockByDrop);
    }
    return nullptr;
}

CZavuPaneList CZavuMultiMiniFrameWnd::PrepareToLeave() {
    CZavuPaneList panes;
    for (CZavuDockingControlBar* pane : m_tree.GetPanes()) {
        if (IsShown(pane)) {
            pane->StoreRecentDockSiteInfo();
            // Pinning is a state of the frame, so each pane has to carry it along when it leaves.
            pane->nPinState = IsPinned();
            panes.AddTail(pane);
        }
    }
    return panes;
}

void CZavuMultiMiniFrameWnd::StandDown() {
    LeaveDragMode();
    m_tree.OnShowControlBar(nullptr, FALSE);
    OnPanesChanged();
    MoveWindow(m_rectRecentFloating);
    // The decision to destroy the frame waits for this message, as EndDragging and MergeFrame go
    // on working after this call.
    PostMessage(ZAVUMSG_CHECKEMPTYMINIFRAME);
}

BOOL CZavuMultiMiniFrameWnd::EndDragging(int dropKind, CZavuBaseControlBar* target, int method) {
    CZavuDockManager* const manager = GetDockManager();
    auto* const neighbour = dynamic_cast<CZavuDockingControlBar*>(target);
    // A target must be a docking pane outside any floating frame that gets along with one of the
    // panes here. No target at all is allowed.
    if (dropKind == kDropNowhere || !manager ||
        (target && (!neighbour || target->GetParentMiniFrame() || !CanBeDockedToBar(target)))) {
        return TRUE;
    }
    // Collected beforehand, because after docking the tree no longer tells which panes have moved.
    const CZavuPaneList panes = PrepareToLeave();
    // Without a neighbour the edge is chosen, whatever the drop kind says.
    const bool docked = !neighbour               ? DockAtEdge(*manager)
                        : dropKind == kDropAsTab ? DockAsTabs(neighbour, method)
                                                 : DockBeside(neighbour, method);
    if (!docked) {
        return TRUE;
    }
    StandDown();
    LayOutDockSite(GetOwnerFrame());
    for (CZavuDockingControlBar* pane : panes.Reversed()) {
        pane->nBarStyle &= ~CBRS_FLOATING;
        pane->NotifyAfterDock();
    }
    if (method == kDockByMouse) {
        ContinueDrag(panes.GetHead());
    }
    return FALSE;
}

bool CZavuMultiMiniFrameWnd::DockBeside(CZavuDockingControlBar* target, int method) {
    DWORD alignment = 0;
    // The alignment is filled in by the first call, so DockContainer runs only once a side has
    // been found. It moves the whole tree, with its inner arrangement.
    return CZavuGlobalUtils::GetDockAlignmentAtPoint(CursorPosition(), target, CZavuDockManager::nDockSensitivity,
                                                     GetDockManager(), FALSE, alignment) &&
           target->DockContainer(m_tree, alignment, method);
}

bool CZavuMultiMiniFrameWnd::DockAsTabs(CZavuDockingControlBar* target, int method) {
    bool docked = false;
    for (CZavuDockingControlBar* pane : CanBeAttached() ? m_tree.GetPanes() : CZavuPaneList()) {
        // The right side is evaluated even when docked is already true, so each visible pane gets
        // its turn. Of three panes, one success is enough for the result true.
        docked |= IsShown(pane) && pane->DockToPane(target, method);
    }
    return docked;
}

bool CZavuMultiMiniFrameWnd::DockAtEdge(CZavuDockManager& manager) {
    DWORD alignment = 0;
    BOOL outerEdge = FALSE;
    CZavuSlider* const slider = manager.IsPointNearDockSite(CursorPosition(), alignment, outerEdge)
                                    ? CZavuDockingControlBar::CreateDefaultSlider(alignment, GetOwnerFrame())
                                    : nullptr;
    if (!slider) {
        return false;
    }
    // The tree is fitted to its future block while it is still in this frame, so the panes arrive
    // with sizes that suit the edge.
    CRect block = ClientRectOf(this);
    manager.AdjustRectToClientArea(block, alignment);
    HDWP batch = ::BeginDeferWindowPos(m_tree.GetContainerCount());
    m_tree.ResizeBarContainers(block, batch);
    ::EndDeferWindowPos(batch);
    if (outerEdge) {
        // At the outer edge the slider is registered before it takes the tree over; otherwise that
        // is done only after success.
        manager.AddControlBar(slider, FALSE, FALSE, TRUE);
    }
    if (!slider->AddContainerManagerToEmpty(m_tree, outerEdge)) {
        slider->DestroyWindow();
        // The panes had been resized for the block, so they are fitted to this frame again.
        RecalcLayout();
        return false;
    }
    manager.AddControlBar(slider);
    return true;
}

void CZavuMultiMiniFrameWnd::DockToRecentSite() {
    // Unrolled first, so that the place saved next and the panes' places are those of the full
    // frame.
    Restore();
    SaveRecentFloatingRect();
    // The list is a copy, so the tree may lose panes while the loop runs.
    for (CZavuDockingControlBar* pane : PrepareToLeave()) {
        DockBarToRecentSite(pane);
    }
}

void CZavuMultiMiniFrameWnd::DockBarToRecentSite(CZavuDockingControlBar* pane) {
    if (pane->GetEnabledAlignment() & CBRS_ALIGN_ANY) {
        // A pane that may not dock at any side stays in its floating frame if it still has one.
        pane->DockToSite(pane, nullptr, kDockToRecent);
    } else if (!pane->GetParentMiniFrame()) {
        pane->FloatAfterRefusal();
    }
}

void CZavuMultiMiniFrameWnd::SaveRecentFloatingRect() {
    m_rectRecentFloating = GetRestingRect();
    // Hidden panes get the rectangle as well, so each later floats where this frame was.
    for (CZavuDockingControlBar* pane : m_tree.GetPanes()) {
        pane->recentDockInfo.m_rectFloating = m_rectRecentFloating;
    }
}

// ---- saved state ----

BOOL CZavuMultiMiniFrameWnd::SaveState(LPCTSTR profile, int index) {
    bool saved = true;
    for (CZavuDockingControlBar* pane : m_tree.GetPanes()) {
        // The operator doesn't stop early: after one failure the other panes are still saved, and
        // the result remains false.
        saved &= pane->SaveState(profile, index) != FALSE;
    }
    return saved;
}

BOOL CZavuMultiMiniFrameWnd::LoadState(LPCTSTR profile, int index) {
    for (CZavuDockingControlBar* pane : m_tree.GetPanes()) {
        pane->LoadState(profile, index);
    }
    return TRUE;
}

void CZavuMultiMiniFrameWnd::Serialize(CArchive& archive) {
    // Set before anything is read, since RecalcLayout and RemoveControlBar must hold still from
    // then on. Saving leaves the flag as it is; SetDockState clears it.
    m_bAwaitsPanes = m_bAwaitsPanes || archive.IsLoading();
    CZavuMiniFrameWnd::Serialize(archive);
    m_nRecordedBarID = 0;
    m_tree.Serialize(archive);
}

void CZavuMultiMiniFrameWnd::SetDockState(CZavuDockManager*) {
    // The panes must be fetched before the flag is cleared, because the tree lists panes that have
    // not yet moved here.
    m_tree.FetchLoadedPanes();
    m_bAwaitsPanes = false;
    for (CZavuDockingControlBar* pane : m_tree.GetPanes()) {
        if (const auto* const tabbed = dynamic_cast<CZavuBaseTabbedBar*>(pane); tabbed && !m_tree.CanBeSaved(tabbed)) {
            pane->DestroyWindow();
        } else {
            AddRemoveBarFromGlobalList(pane, TRUE);
        }
    }
    if (m_tree.IsEmpty()) {
        DestroyEmptyFrame();
        // No member may be touched after DestroyEmptyFrame, which ends this frame.
        return;
    }
    TakeTitleAndIcons(GetControlBar());
    SetCaptionButtons(m_dwCaptionButtons);
    // The frame is shown only if the loaded layout has a visible pane.
    OnShowControlBar(nullptr, GetVisibleBarCount() > 0);
}
