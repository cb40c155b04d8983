#include "uilib/docking/RecentDockInfo.h"

#include "uilib/docking/Places.h"
#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/tree/BarContainer.h"
#include "uilib/docking/tree/Slider.h"

using namespace docking;

CZavuContainerRef::CZavuContainerRef(CZavuBarContainer* container)
    : m_container(container ? container->Share() : nullptr) {
    if (m_container) {
        m_container->AddRef();
    }
}

CZavuContainerRef::~CZavuContainerRef() {
    if (m_container) {
        m_container->Release();
    }
}

CZavuBarContainer* CZavuContainerRef::Get() const {
    return m_container && !m_container->IsDisposed() ? m_container.get() : nullptr;
}

// ---- one side ----

void CZavuRecentContainerInfo::Reset() {
    CopyFrom(CZavuRecentContainerInfo());
}

void CZavuRecentContainerInfo::RecordDockPosition(CZavuBarContainer* container, CZavuDockingControlBar* pane,
                                                  CZavuDockingControlBar* tabbedBar) {
    // Taken first, so that the clean-up after the former references cannot remove this node.
    const CZavuContainerRef reference(container);
    const CZavuDockingControlBar* const placed = tabbedBar ? tabbedBar : pane;
    if (container) {
        m_bLeftBar = container->IsLeftBar(placed);
    }
    // A tab that has not been active may have no size yet.
    m_rectDocked = ScreenRectOf(placed);
    m_nPercent = placed->m_nPercent;
    const auto* const group = dynamic_cast<const CZavuBaseTabbedBar*>(tabbedBar);
    m_tabsBehind = group ? group->GetTabsBehind(pane) : CZavuPaneList();
    m_container = tabbedBar ? CZavuContainerRef() : reference;
    m_tabContainer = tabbedBar ? reference : CZavuContainerRef();
}

void CZavuRecentContainerInfo::CopySide(const CZavuRecentContainerInfo& source) {
    m_container = source.m_container;
    m_tabContainer = source.m_tabContainer;
    m_rectDocked = source.m_rectDocked;
    m_nPercent = source.m_nPercent;
    m_tabsBehind = source.m_tabsBehind;
    m_bars = source.m_bars;
}

void CZavuRecentContainerInfo::CopyFrom(const CZavuRecentContainerInfo& source) {
    CopySide(source);
    m_bLeftBar = source.m_bLeftBar;
}

// ---- both sides ----

void CZavuRecentDockInfo::Reset() {
    CopyFrom(CZavuRecentDockInfo(nullptr));
}

void CZavuRecentDockInfo::RecordDockPosition(CZavuBarContainer* container, CZavuDockingControlBar* tabbedBar) {
    auto* const owner = dynamic_cast<CZavuDockingControlBar*>(m_pOwner);
    if (!owner) {
        return;
    }
    if (CZavuMiniFrameWnd* const frame = owner->GetParentMiniFrame()) {
        m_floating.RecordDockPosition(container, owner, tabbedBar);
        m_floating.m_rectDocked = ToClient(frame, m_floating.m_rectDocked);
        m_rectFloating = frame->GetRestingRect();
        SetMiniFrame(frame);
    } else if (CZavuSlider* const slider = (tabbedBar ? tabbedBar : owner)->GetDefaultSlider()) {
        m_slider = slider;
        m_dwAlignment = slider->GetCurrentAlignment();
        m_docked.RecordDockPosition(container, owner, tabbedBar);
        m_docked.m_rectDocked = ToClient(owner->GetDockSite(), m_docked.m_rectDocked);
    } else {
        m_floating.RecordDockPosition(nullptr, owner);
        SetMiniFrame(nullptr);
    }
}

void CZavuRecentDockInfo::SetDockedPlace(CZavuSlider* slider, const CZavuContainerRef& node, BOOL isTab,
                                         CZavuDockingControlBar* tabBehind, BOOL isLeft, int percent,
                                         const CRect& rect) {
    m_slider = slider;
    m_dwAlignment = slider->GetCurrentAlignment();
    m_docked.m_container = isTab ? CZavuContainerRef() : node;
    m_docked.m_tabContainer = isTab ? node : CZavuContainerRef();
    m_docked.m_tabsBehind.RemoveAll();
    m_docked.m_tabsBehind.AddTail(tabBehind);
    m_docked.m_bLeftBar = isLeft != FALSE;
    m_docked.m_nPercent = percent;
    m_docked.m_rectDocked = rect;
}

void CZavuRecentDockInfo::SetRow(CZavuDockBar* dockBar, CZavuDockBarRow* row) {
    m_dockBar = dockBar;
    m_row = row ? row->weak_from_this() : std::weak_ptr<CZavuDockBarRow>();
    UpdateRowNumber();
}

void CZavuRecentDockInfo::UpdateRowNumber() {
    const auto row = m_row.lock();
    m_bSharesRow = m_dockBar && row;
    if (m_bSharesRow) {
        m_nRowIndex = m_dockBar->GetRowIndex(row.get());
    }
}

void CZavuRecentDockInfo::FindSavedRow(CZavuDockManager& manager) {
    CZavuDockBar* const dockBar = manager.FindDockBar(m_dwAlignment);
    m_dockBar = m_pOwner->CanBeDocked(dockBar) && dockBar->CanAcceptBar(m_pOwner) ? dockBar : nullptr;
    m_row.reset();
    if (CZavuDockBarRow* const row = m_dockBar && m_bSharesRow ? m_dockBar->GetRestoredRow(m_nRowIndex) : nullptr) {
        m_row = row->weak_from_this();
    }
}

void CZavuRecentDockInfo::SetMiniFrame(CZavuMiniFrameWnd* frame) {
    // An empty frame may have been waiting for this pane only.
    if (CZavuMiniFrameWnd* const former = m_miniFrame; former && former != frame) {
        former->PostMessage(ZAVUMSG_CHECKEMPTYMINIFRAME);
    }
    m_miniFrame = frame;
}

void CZavuRecentDockInfo::CopySide(BOOL docked, const CZavuRecentDockInfo& source) {
    if (docked) {
        m_dwAlignment = source.m_dwAlignment;
        m_slider = source.m_slider;
    } else {
        CopyFloatingRect(source);
        SetMiniFrame(source.m_miniFrame);
    }
    Side(docked).CopySide(source.Side(docked));
}

void CZavuRecentDockInfo::CopyFrom(const CZavuRecentDockInfo& source) {
    for (const BOOL docked : {TRUE, FALSE}) {
        CopySide(docked, source);
        Side(docked).CopyFrom(source.Side(docked));
    }
    m_nRowIndex = source.m_nRowIndex;
    m_bSharesRow = source.m_bSharesRow;
    m_dockBar = source.m_dockBar;
    m_row = source.m_row;
}
