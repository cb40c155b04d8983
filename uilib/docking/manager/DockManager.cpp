// The dock manager's lists, what is found in them, and where a dragged bar goes.

#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/bars/ReBar.h"

#include "platform/app/frames/FrameWnd.h"
#include "platform/base/time/Clock.h"
#include "platform/windows/input/Activation.h"
#include "uilib/docking/DockSite.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/autohide/AutoHideDockBar.h"
#include "uilib/docking/autohide/AutoHideToolBar.h"
#include "uilib/docking/floating/MultiMiniFrameWnd.h"
#include "uilib/docking/manager/RecentPlaces.h"
#include "uilib/docking/markers/SmartDockingManager.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/tree/Slider.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"

using namespace docking;

namespace {

constexpr std::pair<UINT, DWORD> kDockBars[] = {{AFX_IDW_DOCKBAR_TOP, CBRS_TOP},
                                                {AFX_IDW_DOCKBAR_BOTTOM, CBRS_BOTTOM},
                                                {AFX_IDW_DOCKBAR_LEFT, CBRS_LEFT},
                                                {AFX_IDW_DOCKBAR_RIGHT, CBRS_RIGHT}};

/// The bar itself, one of its tabs, or one in its rows.
CZavuBaseControlBar* FindWithin(CZavuBaseControlBar* bar, UINT id) {
    const auto isHolderOfPanes = [bar] {
        return dynamic_cast<CZavuSlider*>(bar) || dynamic_cast<CZavuAutoHideDockBar*>(bar);
    };
    if (static_cast<UINT>(bar->GetDlgCtrlID()) == id) {
        return isHolderOfPanes() ? nullptr : bar;
    }
    if (const auto* const tabbed = dynamic_cast<CZavuBaseTabbedBar*>(bar)) {
        return dynamic_cast<CZavuBaseControlBar*>(tabbed->FindBarByID(id));
    }
    if (const auto* const rebar = dynamic_cast<CZavuReBar*>(bar)) {
        return rebar->FindBarByID(id);
    }
    const auto* const dockBar = dynamic_cast<CZavuDockBar*>(bar);
    return dockBar && !isHolderOfPanes() ? dockBar->FindBarByID(id) : nullptr;
}

bool IsPane(const CZavuBaseControlBar* bar) {
    return dynamic_cast<const CZavuSlider*>(bar) || dynamic_cast<const CZavuDockingControlBar*>(bar);
}

}  // namespace

CRuntimeClass* CZavuDockManager::pAutoHideToolBarClass = RUNTIME_CLASS(CZavuAutoHideToolBar);
CZavuSmartDockingParams CZavuDockManager::smartDockingParams;

// ---- setting up ----

CZavuDockManager::CZavuDockManager() = default;

CZavuDockManager::~CZavuDockManager() {
    for (CZavuMiniFrameWnd* frame : m_miniFrames) {
        frame->SetDockManager(nullptr);
    }
}

BOOL CZavuDockManager::Create(CFrameWnd* frame) {
    m_pSite = frame;
    return TRUE;
}

template <class Bar>
BOOL CZavuDockManager::CreateDockBars(DWORD alignments) {
    for (const auto& [id, style] : kDockBars) {
        if (!(style & alignments & CBRS_ALIGN_ANY)) {
            continue;
        }
        auto bar = std::make_unique<Bar>();
        if (!bar->Create(style & CBRS_ALIGN_ANY, CRect(), m_pSite)) {
            return FALSE;
        }
        // Outside the panes that are there already; and a dock bar outside the strips.
        CZavuBaseControlBar* const inner = m_bars.FindIf([](CZavuBaseControlBar* other) {
            return IsPane(other) || (std::is_same_v<Bar, CZavuDockBar> && dynamic_cast<CZavuAutoHideDockBar*>(other));
        });
        m_bars.InsertBefore(inner, bar.release());
    }
    return TRUE;
}

BOOL CZavuDockManager::EnableDocking(DWORD alignments) {
    return CreateDockBars<CZavuDockBar>(alignments & ~std::exchange(m_dwDockAlignment, m_dwDockAlignment | alignments));
}

BOOL CZavuDockManager::EnableAutoHideBars(DWORD alignments, BOOL openOnClick) {
    m_bOpenOnClick = openOnClick;
    return CreateDockBars<CZavuAutoHideDockBar>(
        alignments & ~std::exchange(m_dwAutoHideAlignment, m_dwAutoHideAlignment | alignments));
}

void CZavuDockManager::SetDockingMode(int mode, int style) {
    nDockModeGlobal = mode == kDockSmart ? kDockSmart | kDockImmediate : mode;
    if (mode & kDockSmart) {
        nSmartDockingStyle = style;
        RenewMarkers();
    }
}

// ---- the lists ----

CZavuBaseControlBar* CZavuDockManager::GetFirstOfLastPanes() const {
    CZavuBaseControlBar* first = nullptr;
    for (CZavuBaseControlBar* bar : m_bars.Reversed()) {
        if (!dynamic_cast<CZavuAutoHideDockBar*>(bar) && !IsPane(bar)) {
            break;
        }
        first = bar;
    }
    return first;
}

BOOL CZavuDockManager::AddControlBar(CZavuBaseControlBar* bar, BOOL atTail, BOOL autoHide, BOOL insertBeforeFirst) {
    CZavuBarList& list = autoHide ? m_autoHideSliders : m_bars;
    if (list.Contains(bar)) {
        return FALSE;
    }
    if (atTail) {
        // A ribbon or a status bar lies outside the panes and their strips, whichever is made first.
        list.InsertBefore(autoHide || IsPane(bar) ? nullptr : GetFirstOfLastPanes(), bar);
    } else if (insertBeforeFirst) {
        list.InsertBefore(list.FindIf([](const CZavuBaseControlBar* other) { return other->AllowsInsertBefore(); }),
                          bar);
    } else {
        list.AddHead(bar);
    }
    bar->pDockSite = m_pSite;
    return TRUE;
}

BOOL CZavuDockManager::InsertControlBar(CZavuBaseControlBar* bar, CZavuBaseControlBar* existing, BOOL after) {
    if (m_bars.Contains(bar) || !m_bars.Contains(existing)) {
        return FALSE;
    }
    if (after) {
        m_bars.InsertAfter(existing, bar);
    } else {
        m_bars.InsertBefore(existing, bar);
    }
    return TRUE;
}

void CZavuDockManager::RemoveControlBar(CZavuBaseControlBar* bar, BOOL destroy, BOOL adjustLayout, BOOL autoHide,
                                        CZavuBaseControlBar* replacement) {
    CZavuBarList& list = autoHide ? m_autoHideSliders : m_bars;
    if (replacement && !list.Contains(replacement)) {
        list.InsertAfter(bar, replacement);
    }
    if (!list.Contains(bar)) {
        return;
    }
    list.Remove(bar);
    if (destroy) {
        bar->DestroyWindow();
    }
    if (adjustLayout) {
        LayOutDockSite(m_pSite);
    }
}

BOOL CZavuDockManager::AddMiniFrame(CZavuMiniFrameWnd* frame) {
    const bool isNew = !m_miniFrames.Contains(frame);
    if (isNew) {
        m_miniFrames.AddTail(frame);
    }
    return isNew;
}

BOOL CZavuDockManager::RemoveMiniFrame(CZavuMiniFrameWnd* frame) {
    return m_miniFrames.Remove(frame);
}

void CZavuDockManager::AddHiddenDockingPane(CZavuDockingControlBar* pane) {
    m_hiddenPanes.Remove(pane);
    m_hiddenPanes.AddTail(pane);
}

void CZavuDockManager::RemoveHiddenDockingPane(CZavuDockingControlBar* pane) {
    m_hiddenPanes.Remove(pane);
}

CZavuPaneList CZavuDockManager::GetAutoHidePanes() const {
    CZavuPaneList panes;
    for (CZavuBaseControlBar* bar : m_autoHideSliders) {
        if (const auto* const slider = dynamic_cast<CZavuSlider*>(bar)) {
            slider->GetControlBars(panes);
        }
    }
    return panes;
}

void CZavuDockManager::GetControlBarList(CZavuBarList& bars, BOOL includeAutoHide, CRuntimeClass* barClass,
                                         BOOL includeTabs) const {
    const auto addOne = [&](CZavuBaseControlBar* bar) {
        if ((!barClass || bar->IsKindOf(barClass)) && !bars.Contains(bar)) {
            bars.AddTail(bar);
        }
    };
    const auto addWithContent = [&](const auto& self, CZavuBaseControlBar* bar) -> void {
        if (const auto* const dockBar = dynamic_cast<CZavuDockBar*>(bar)) {
            for (CZavuControlBar* inRow : dockBar->GetBars()) {
                self(self, inRow);
            }
        } else if (const auto* const tabbed = includeTabs ? dynamic_cast<CZavuBaseTabbedBar*>(bar) : nullptr) {
            for (CZavuDockingControlBar* tab : tabbed->GetTabPanes()) {
                addOne(tab);
            }
        } else if (const auto* const rebar = m_bReBarBands ? dynamic_cast<CZavuReBar*>(bar) : nullptr) {
            CZavuBarList inBands;
            rebar->GetControlBarList(inBands);
            for (CZavuBaseControlBar* inBand : inBands) {
                addOne(inBand);
            }
        }
        addOne(bar);
    };
    const auto add = [&](CZavuBaseControlBar* bar) { addWithContent(addWithContent, bar); };
    for (CZavuBaseControlBar* bar : m_bars) {
        add(bar);
    }
    for (CZavuDockingControlBar* pane : includeAutoHide ? GetAutoHidePanes() : CZavuPaneList()) {
        add(pane);
    }
    for (const CZavuMiniFrameWnd* frame : m_miniFrames) {
        for (CZavuBaseControlBar* bar : frame->GetBars()) {
            add(bar);
        }
    }
}

BOOL CZavuDockManager::SendMessageToControlBars(UINT message, WPARAM wParam, LPARAM lParam) {
    for (CWnd* bar : m_bars) {
        bar->SendMessage(message, wParam, lParam);
    }
    for (CWnd* pane : GetAutoHidePanes()) {
        if (IsShown(pane)) {
            pane->SendMessage(message, wParam, lParam);
        }
    }
    return TRUE;
}

BOOL CZavuDockManager::SendMessageToMiniFrames(UINT message, WPARAM wParam, LPARAM lParam) {
    for (CWnd* frame : m_miniFrames) {
        frame->SendMessage(message, wParam, lParam);
    }
    return TRUE;
}

// ---- finding ----

CZavuBaseControlBar* CZavuDockManager::FindBarByID(UINT id, BOOL searchFloating) const {
    CZavuBaseControlBar* found = nullptr;
    const auto holdsIt = [&](CZavuBaseControlBar* bar) { return (found = FindWithin(bar, id)) != nullptr; };
    if (id == kNoBarId || m_bars.FindIf(holdsIt) || GetAutoHidePanes().FindIf(holdsIt) || !searchFloating ||
        m_miniFrames.FindIf([&](const CZavuMiniFrameWnd* frame) { return frame->GetBars().FindIf(holdsIt); })) {
        return found;
    }
    // A pane that has no place just now is a child of the frame.
    return m_pSite && m_pSite->m_hWnd ? dynamic_cast<CZavuDockingControlBar*>(m_pSite->GetDlgItem(static_cast<int>(id)))
                                      : nullptr;
}

CZavuDockBar* CZavuDockManager::FindDockBar(DWORD alignment, BOOL fromHead) const {
    return static_cast<CZavuDockBar*>(
        (fromHead ? m_bars : m_bars.Reversed()).FindIf([alignment](CZavuBaseControlBar* bar) {
            return bar->GetCurrentAlignment() == (alignment & CBRS_ALIGN_ANY) && dynamic_cast<CZavuDockBar*>(bar);
        }));
}

CZavuDockBar* CZavuDockManager::FindDockBarWithControlBar(CZavuControlBar* bar) const {
    return bar && m_bars.Contains(bar->GetParentDockBar()) ? bar->GetParentDockBar() : nullptr;
}

CZavuMiniFrameWnd* CZavuDockManager::MiniFrameFromPoint(CPoint point, const CZavuMiniFrameWnd* excluded,
                                                        BOOL multiPaneOnly) const {
    const CZavuMarkerTarget* const marked = GetMarkerTarget();
    return m_miniFrames.FindIf([&](CZavuMiniFrameWnd* frame) {
        return frame != excluded && IsShown(frame) &&
               (marked ? marked->pane && marked->pane->GetParentMiniFrame() == frame
                       : ScreenRectOf(frame).PtInRect(point)) &&
               (!multiPaneOnly || dynamic_cast<CZavuMultiMiniFrameWnd*>(frame));
    });
}

CZavuBaseControlBar* CZavuDockManager::ControlBarFromPoint(CPoint point, int sensitivity, BOOL exact,
                                                           CRuntimeClass* barClass, BOOL visibleOnly,
                                                           const CZavuBaseControlBar* ignored) {
    const auto counts = [&](const CZavuBaseControlBar* bar) {
        return bar && bar != ignored && (!barClass || bar->IsKindOf(barClass));
    };
    if (const CZavuMarkerTarget* const marked = GetMarkerTarget()) {
        return counts(marked->pane) ? marked->pane.Get() : nullptr;
    }
    // A pane that is dragged out of a frame may still dock beside the others in it.
    const CZavuMiniFrameWnd* const own = ignored ? ignored->GetParentMiniFrame() : nullptr;
    const bool isAloneDragged = own && !own->IsUnderWay() && own->GetVisibleBarCount() > 1;
    if (CZavuMiniFrameWnd* const frame = MiniFrameFromPoint(point, isAloneDragged ? nullptr : own, FALSE)) {
        if (CZavuBaseControlBar* const bar = frame->ControlBarFromPoint(point, sensitivity, visibleOnly); counts(bar)) {
            return bar;
        }
        if (!frame->HoldsToolBar()) {
            return nullptr;
        }
    }
    return m_bars.FindIf([&](const CZavuBaseControlBar* bar) {
        CRect reach = ScreenRectOf(bar);
        reach.InflateRect(exact ? CSize() : CSize(sensitivity, sensitivity));
        return reach.PtInRect(point) && counts(bar) && (!visibleOnly || IsShown(bar));
    });
}

CZavuBaseControlBar* CZavuDockManager::ControlBarEdgeFromPoint(CPoint point, int sensitivity, DWORD& alignment,
                                                               CRuntimeClass* barClass,
                                                               const CZavuBaseControlBar* ignored) {
    alignment = 0;
    CZavuBaseControlBar* const bar = ControlBarFromPoint(point, sensitivity, TRUE, nullptr, FALSE, ignored);
    return bar && (!barClass || bar->IsKindOf(barClass)) &&
                   CZavuGlobalUtils::GetDockAlignmentAtPoint(point, bar, sensitivity, this, FALSE, alignment)
               ? bar
               : nullptr;
}

// ---- docking ----

void CZavuDockManager::DockControlBar(CZavuBaseControlBar* bar, UINT dockBarId, const RECT* rect) {
    if (m_bars.IsEmpty()) {
        return;
    }
    if (!bar->IsDockable() && !bar->CanFloat()) {
        bar->UndockControlBar(TRUE);
        AddControlBar(bar);
    } else if (bar->IsResizable()) {
        const auto* const named = std::ranges::find(kDockBars, dockBarId, &std::pair<UINT, DWORD>::first);
        bar->pDockSite = m_pSite;
        bar->DockToFrameWindow(dockBarId == 0                 ? bar->GetCurrentAlignment()
                               : named != std::end(kDockBars) ? named->second & bar->GetEnabledAlignment()
                                                              : 0,
                               rect);
    } else {
        for (CZavuBaseControlBar* other : m_bars) {
            auto* const dockBar = dynamic_cast<CZavuDockBar*>(other);
            if (dockBar && (dockBarId == 0 || dockBarId == dockBar->GetDockBarID()) && bar->CanBeDocked(dockBar) &&
                dockBar->CanAcceptBar(bar) && bar->DockToSite(dockBar, rect, kDockToRect)) {
                m_bars.Remove(bar);
                bar->Invalidate();
                return;
            }
        }
    }
}

BOOL CZavuDockManager::DockControlBarLeftOf(CZavuControlBar* bar, CZavuControlBar* existing) {
    CZavuDockBar* const dockBar = FindDockBarWithControlBar(existing);
    return dockBar && bar != existing && dockBar->DockControlBarLeftOf(bar, existing);
}

BOOL CZavuDockManager::IsPointNearDockSite(CPoint point, DWORD& alignment, BOOL& outerEdge) {
    const auto isNear = [&](const CRect& rect, BOOL outer) {
        outerEdge = outer;
        return CZavuGlobalUtils::GetDockAlignmentAtPoint(point, nullptr, nDockSensitivity, this, outer, alignment,
                                                         m_dwDockAlignment, ToScreen(m_pSite, rect));
    };
    return isNear(m_rectInnerDock, TRUE) || isNear(m_rectClientArea, FALSE);
}

int CZavuDockManager::DetermineDockingStatus(CPoint point, int sensitivity, DWORD enabledAlignments,
                                             CZavuBaseControlBar*& target, const CZavuBaseControlBar* ignored,
                                             const CZavuBaseControlBar* dragged) {
    const auto floatsWithOthers = [](const CZavuBaseControlBar* bar) {
        return bar && (bar->GetBarStyle() & CBRS_FLOAT_MULTI);
    };
    enabledAlignments = m_bIgnoreEnabledAlignment ? CBRS_ALIGN_ANY : enabledAlignments;
    target = ControlBarFromPoint(point, sensitivity, TRUE, RUNTIME_CLASS(CZavuDockingControlBar), TRUE, ignored);
    CZavuMiniFrameWnd* const frame = MiniFrameFromPoint(point, dragged ? dragged->GetParentMiniFrame() : nullptr, TRUE);
    if (!target && frame && floatsWithOthers(dragged) && frame->GetVisibleBarCount() == 1 &&
        frame->HitTest(point, TRUE) == HTCAPTION) {
        target = frame->GetFirstVisibleBar();
        return kStatusAsTab;
    }
    auto* const pane = dynamic_cast<CZavuDockingControlBar*>(target);
    if (pane && GetMarkerTarget()) {
        point = ScreenRectOf(pane).CenterPoint();  // the marker may lie over its tabs
    }
    if (pane && !pane->GetParentMiniFrame()) {
        return (pane->GetCurrentAlignment() & enabledAlignments) ? pane->GetDockingStatus(point, sensitivity)
                                                                 : kStatusNone;
    }
    if (pane && floatsWithOthers(pane) && floatsWithOthers(dragged)) {
        return pane->GetDockingStatus(point, sensitivity);
    }
    target = nullptr;
    DWORD alignment = 0;
    BOOL outerEdge = FALSE;
    return IsPointNearDockSite(point, alignment, outerEdge) && (alignment & enabledAlignments) ? kStatusBeside
                                                                                               : kStatusNone;
}

void CZavuDockManager::CalcExpectedDockedRect(CWnd* dragged, CPoint point, CRect& rect, BOOL& asTab,
                                              CZavuDockingControlBar** target) {
    rect.SetRectEmpty();
    asTab = FALSE;
    *target = nullptr;
    if (IsControlKeyDown()) {
        return;
    }
    auto* const draggedFrame = dynamic_cast<CZavuMiniFrameWnd*>(dragged);
    if (CZavuMiniFrameWnd* const frame = MiniFrameFromPoint(point, draggedFrame, TRUE)) {
        frame->GetDockingRectAtPoint(dragged, point, rect, asTab, target);
        return;
    }
    const CZavuBaseControlBar* const bar =
        draggedFrame ? draggedFrame->GetControlBar() : dynamic_cast<CZavuBaseControlBar*>(dragged);
    const auto* const pane = dynamic_cast<CZavuDockingControlBar*>(
        ControlBarFromPoint(point, nDockSensitivity, TRUE, RUNTIME_CLASS(CZavuDockingControlBar), TRUE, bar));
    if (CZavuSlider* const slider = pane ? pane->GetDefaultSlider() : nullptr) {
        if (!draggedFrame || pane->CanDockToWindow(draggedFrame)) {
            slider->CalcExpectedDockedRect(dragged, point, rect, asTab, target);
        }
    } else if (bar) {
        rect = CalcEdgeRect(dragged, m_bIgnoreEnabledAlignment ? CBRS_ALIGN_ANY : bar->GetEnabledAlignment(), point);
    }
}

CRect CZavuDockManager::CalcEdgeRect(CWnd* dragged, DWORD enabledAlignments, CPoint point) {
    DWORD alignment = 0;
    BOOL outerEdge = FALSE;
    if (!IsPointNearDockSite(point, alignment, outerEdge) || !(alignment & enabledAlignments)) {
        return {};
    }
    const DWORD side = ClientSide(alignment, IsMirrored(m_pSite));
    CRect rect =
        StripAt(outerEdge ? m_rectInnerDock : m_rectClientArea, side, ThicknessAt(ScreenRectOf(dragged), side));
    AdjustRectToClientArea(rect, alignment);
    return ToScreen(m_pSite, rect);
}

BOOL CZavuDockManager::AdjustRectToClientArea(CRect& rect, DWORD alignment) const {
    const DWORD side = ClientSide(alignment, IsMirrored(m_pSite));
    const int limit = ThicknessAt(m_rectClientArea, side) * GlobalData().nDockedPaneMaxPercent / 100;
    // Before the frame has been laid out there is nothing to go by.
    if (side == 0 || m_rectClientArea.IsRectEmpty() || ThicknessAt(rect, side) < limit) {
        return FALSE;
    }
    rect = StripAt(rect, side, limit);
    return TRUE;
}

bool CZavuDockManager::HasDwelt(const CWnd* target, int status, UINT timeout, CZavuMiniFrameWnd* frame) {
    const HWND window = target ? target->m_hWnd : nullptr;
    if (window != m_dwell.target || status != m_dwell.status) {
        m_dwell = {window, status, ::GetTickCount64()};
        frame->SetDockingTimer(timeout);
    }
    if (::GetTickCount64() - m_dwell.start < timeout) {
        return false;
    }
    m_dwell = {};
    frame->KillDockingTimer();
    return true;
}

BOOL CZavuDockManager::OnMoveMiniFrame(CZavuMiniFrameWnd* frame) {
    return DockMovedFrame(frame, kDockByMouse);
}

BOOL CZavuDockManager::DockMovedFrame(CZavuMiniFrameWnd* frame, int method) {
    const auto isReady = [&](const CWnd* target, int status, UINT timeout) {
        return method != kDockByMouse || HasDwelt(target, status, timeout, frame);
    };
    auto* const bar = dynamic_cast<CZavuControlBar*>(frame->GetControlBar());
    if (IsControlKeyDown() || GetStartedSmartDocking() || !bar || bar->GetEnabledAlignment() == 0) {
        m_dwell = {};
        return TRUE;
    }
    auto* const other = static_cast<CZavuMultiMiniFrameWnd*>(MiniFrameFromPoint(CursorPosition(), frame, TRUE));
    if (other && dynamic_cast<CZavuMultiMiniFrameWnd*>(frame)) {
        return !isReady(other, kStatusBeside, nTimeOutBeforeDockingBarDock) || other->MergeFrame(frame, method);
    }
    CZavuBaseControlBar* target = nullptr;
    const int status = bar->TestDockStateChange(nDockSensitivity, target);
    if (status == kStatusNone || target == bar) {
        m_dwell = {};
        frame->KillDockingTimer();
        return TRUE;
    }
    if (!isReady(target, status, status == kStatusDockBar ? nTimeOutBeforeToolBarDock : nTimeOutBeforeDockingBarDock)) {
        return TRUE;
    }
    if (status == kStatusDockBar) {
        return !bar->DockToDockBar(target);
    }
    return frame->EndDragging(status == kStatusAsTab ? CZavuMiniFrameWnd::kDropAsTab : CZavuMiniFrameWnd::kDropBeside,
                              target, method);
}

CZavuSmartDockingManager* CZavuDockManager::GetSmartDockingManager() {
    if (std::exchange(m_nOwnMarkerVersion, m_nMarkerVersion) != m_nMarkerVersion || !m_pSmartDocking) {
        m_pSmartDocking = std::make_unique<CZavuSmartDockingManager>();
        m_pSmartDocking->Create(m_pSite);
    }
    return m_pSmartDocking.get();
}

CZavuSmartDockingManager* CZavuDockManager::GetStartedSmartDocking() const {
    return m_pSmartDocking && m_pSmartDocking->IsStarted() ? m_pSmartDocking.get() : nullptr;
}

const CZavuMarkerTarget* CZavuDockManager::GetMarkerTarget() const {
    const CZavuSmartDockingManager* const markers = GetStartedSmartDocking();
    return markers ? markers->GetTarget() : nullptr;
}

bool CZavuDockManager::CancelDrag() {
    CWnd* const holder = CWnd::FromHandlePermanent(::GetCapture());
    const auto* const frame = dynamic_cast<CZavuMiniFrameWnd*>(holder);
    const auto* const bar = dynamic_cast<CZavuControlBar*>(holder);
    const CZavuDockManager* const manager = frame ? frame->GetDockManager() : nullptr;
    if (CZavuSmartDockingManager* const markers = manager ? manager->GetStartedSmartDocking() : nullptr) {
        markers->CancelDragging();
    } else if (frame && frame->IsInDragMode()) {
        holder->SendMessage(WM_CHAR, VK_ESCAPE);
    } else if ((bar && bar->IsInDragMode()) || dynamic_cast<CZavuSlider*>(holder)) {
        holder->SendMessage(WM_CANCELMODE);
    } else {
        return false;
    }
    return true;
}

// ---- auto-hide ----

CZavuAutoHideToolBar* CZavuDockManager::AutoHideControlBar(CZavuDockingControlBar* pane,
                                                           CZavuAutoHideToolBar* toolBar) {
    auto* const strip = dynamic_cast<CZavuAutoHideDockBar*>(FindDockBar(pane->GetCurrentAlignment(), FALSE));
    CZavuSlider* const slider = pane->GetDefaultSlider();
    auto made = MakeObject<CZavuAutoHideToolBar>(toolBar ? nullptr : pAutoHideToolBarClass);
    if (!strip || !slider ||
        (!toolBar && !(made && made->Create(nullptr, WS_CHILD | WS_VISIBLE, CRect(), m_pSite, 1)))) {
        return nullptr;
    }
    toolBar = made ? made.get() : toolBar;
    toolBar->EnableDocking(CBRS_ALIGN_ANY);
    if (!toolBar->AddAutoHideButton(pane, pane->GetCurrentAlignment())) {
        return nullptr;
    }
    // With its button it owns itself.
    if (made.release()) {
        toolBar->DockToSite(strip, nullptr, kDockToRect);
    }
    LayOutDockSite(m_pSite);
    AddControlBar(slider, TRUE, TRUE);
    AlignAutoHideBar(slider, TRUE);
    return toolBar;
}

void CZavuDockManager::HideAutoHideBars(CZavuDockingControlBar* kept, BOOL immediately) {
    // One that comes by itself, or since the mouse rests on its button, may cover the pane in which the user is typing,
    // but doesn't send it away.
    const bool disturbsTyping = windows::DisturbsTyping(kept ? kept->m_hWnd : nullptr);
    for (CZavuDockingControlBar* pane : GetAutoHidePanes()) {
        if (pane != kept && IsShown(pane) && !(disturbsTyping && pane->IsInUse())) {
            pane->Slide(FALSE, !immediately);
        }
    }
}

void CZavuDockManager::AlignAutoHideBar(CZavuSlider* slider, BOOL shown) {
    CZavuDockingControlBar* const pane = slider->GetFirstControlBar();
    if (!pane || bRestoringDockState || m_rectInnerDock.IsRectEmpty()) {
        return;
    }
    const DWORD side = ClientSide(slider->GetCurrentAlignment(), IsMirrored(m_pSite));
    const int width = slider->GetWidth();
    const int wanted = pane->m_slideThickness.Recall(ThicknessAt(RectInParent(pane), side));
    const int thickness = std::max(std::min(wanted, ThicknessAt(m_rectInnerDock, side) - width), 1);
    pane->m_slideThickness.Keep(wanted, thickness);
    const CRect block = StripAt(m_rectInnerDock, side, thickness + width) + Inwards(side, shown ? 0 : -thickness);
    pane->SetBarRect(StripAt(block, side, thickness));
    slider->SetBarRect(StripAt(block, OppositeSide(side), width));
}

void CZavuDockManager::BringBarsToTop(DWORD alignment, BOOL skipDockedBars) {
    for (CZavuBaseControlBar* bar : m_bars.Reversed()) {
        skipDockedBars = skipDockedBars && (dynamic_cast<CZavuControlBar*>(bar) || dynamic_cast<CZavuSlider*>(bar));
        if (!skipDockedBars &&
            (!(alignment & CBRS_ALIGN_ANY) || bar->GetCurrentAlignment() == (alignment & CBRS_ALIGN_ANY))) {
            bar->SetWindowPos(&CWnd::wndTop, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
        }
    }
}
