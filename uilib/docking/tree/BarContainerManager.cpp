#include "uilib/docking/tree/BarContainerManager.h"

#include <set>

#include "platform/app/frames/FrameWnd.h"
#include "platform/base/objects/Archive.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/floating/MultiMiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/manager/LayoutReading.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/tree/BarContainer.h"
#include "uilib/docking/tree/Slider.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"

using namespace docking;

namespace {

constexpr int kNoId = -1;

DWORD SliderStyleFor(DWORD alignment) {
    return (alignment & CBRS_ORIENT_HORZ) ? CZavuSlider::kHorizontal : CZavuSlider::kVertical;
}

bool ComesFirst(DWORD side) {
    return (side & (CBRS_ALIGN_LEFT | CBRS_ALIGN_TOP)) != 0;
}

}  // namespace

IMPLEMENT_DYNCREATE(CZavuBarContainerManager, CObject)

CZavuBarContainerManager::CZavuBarContainerManager() = default;

CZavuBarContainerManager::~CZavuBarContainerManager() {
    for (CZavuSlider* slider : m_sliders) {
        slider->SetContainerManager(nullptr);
    }
    if (m_pRoot) {
        m_pRoot->ReleaseChildren();
    }
}

BOOL CZavuBarContainerManager::Create(CWnd* dockSite, CZavuSlider* defaultSlider, CRuntimeClass* containerClass) {
    m_pDockSite = dockSite;
    m_pDefaultSlider = defaultSlider;
    m_pContainerClass = containerClass;
    m_pRoot = CreateContainer()->Share();
    return TRUE;
}

CZavuDockManager* CZavuBarContainerManager::GetDockManager() const {
    return CZavuGlobalUtils::GetDockManager(m_pDockSite);
}

// ---- what is in it ----

void CZavuBarContainerManager::AddControlBarsToList(CZavuPaneList* panes, SliderList* sliders) const {
    for (CZavuDockingControlBar* pane : panes ? m_panes : CZavuPaneList()) {
        panes->AddTail(pane);
    }
    for (CZavuSlider* slider : sliders ? m_sliders : SliderList()) {
        sliders->AddTail(slider);
    }
}

int CZavuBarContainerManager::GetVisibleBarCount() const {
    return m_panes.CountIf(IsShown);
}

BOOL CZavuBarContainerManager::IsRootContainerVisible() const {
    return m_pRoot && m_pRoot->IsVisible();
}

CZavuDockingControlBar* CZavuBarContainerManager::GetFirstVisibleBar() const {
    return m_panes.FindIf(IsShown);
}

CZavuBarContainer* CZavuBarContainerManager::FindContainer(const CZavuDockingControlBar* pane, BOOL& isLeft) const {
    if (!m_pRoot) {
        return nullptr;
    }
    CZavuBarContainer* const node = m_pRoot->FindSubContainer(pane, CZavuBarContainer::FindByLeftBar);
    isLeft = node != nullptr;
    return node ? node : m_pRoot->FindSubContainer(pane, CZavuBarContainer::FindByRightBar);
}

bool CZavuBarContainerManager::Holds(const CZavuDockingControlBar* pane) const {
    BOOL isLeft = FALSE;
    return m_panes.Contains(pane) && FindContainer(pane, isLeft);
}

CZavuDockingControlBar* CZavuBarContainerManager::FindTabbedBar(UINT id) const {
    return m_pRoot ? m_pRoot->FindTabbedBar(id) : nullptr;
}

int CZavuBarContainerManager::GetContainerCount() const {
    return m_pRoot ? m_pRoot->GetNodeCount() : 0;
}

int CZavuBarContainerManager::GetTotalRefCount() const {
    return m_pRoot ? m_pRoot->GetTotalRefCount() : 0;
}

BOOL CZavuBarContainerManager::IsAutoHideMode() const {
    return m_pDefaultSlider && m_pDefaultSlider->IsAutoHideMode();
}

BOOL CZavuBarContainerManager::HasFloatableBar() const {
    return m_panes.FindIf([](const CZavuDockingControlBar* pane) { return pane->CanFloat(); }) != nullptr;
}

BOOL CZavuBarContainerManager::AllowsInsertBefore() const {
    return m_panes.FindIf([](const CZavuDockingControlBar* pane) { return pane->AllowsInsertBefore(); }) != nullptr;
}

BOOL CZavuBarContainerManager::CanBeAttached() const {
    return !m_panes.FindIf([](const CZavuDockingControlBar* pane) { return !pane->CanBeAttached(); });
}

// ---- nodes and sliders ----

CZavuBarContainer* CZavuBarContainerManager::CreateContainer() {
    auto node = MakeObject<CZavuBarContainer>(m_pContainerClass);
    node = node ? std::move(node) : std::make_unique<CZavuBarContainer>();
    node->SetManager(this);
    return node.release();
}

CZavuSlider* CZavuBarContainerManager::CreateSlider(const CRect& rect, DWORD style, int id) {
    const auto isTaken = [&id](const CWnd* slider) { return slider->GetDlgCtrlID() == id; };
    while (id == kNoId || m_sliders.FindIf(isTaken)) {
        id = m_nNextSliderID++;
    }
    m_nNextSliderID = std::max(m_nNextSliderID, id + 1);
    std::unique_ptr<CZavuSlider> slider = CZavuSlider::Make(FALSE, nullptr);
    if (!slider || !slider->Create(style | WS_VISIBLE, rect, m_pDockSite, static_cast<UINT>(id))) {
        return nullptr;
    }
    AddSlider(slider.get());
    return slider.release();
}

void CZavuBarContainerManager::AddSlider(CZavuSlider* slider) {
    slider->SetContainerManager(this);
    m_sliders.AddTail(slider);
}

void CZavuBarContainerManager::RemoveSlider(CZavuSlider* slider) {
    if (m_sliders.Remove(slider)) {
        slider->SetContainerManager(nullptr);
    }
    if (CZavuBarContainer* const node =
            m_pRoot ? m_pRoot->FindSubContainer(slider, CZavuBarContainer::FindBySlider) : nullptr) {
        node->SetSlider(nullptr);
    }
}

void CZavuBarContainerManager::NotifyDefaultSlider() {
    if (m_pDefaultSlider) {
        m_pDefaultSlider->ReleaseIfEmpty();
    }
}

void CZavuBarContainerManager::CheckSliderVisibility() {
    if (m_pRoot) {
        m_pRoot->CheckSliderVisibility();
    }
}

// ---- panes come and go ----

void CZavuBarContainerManager::AddControlBarToList(CZavuDockingControlBar* pane) {
    m_panes.AddTail(pane);
}

void CZavuBarContainerManager::AddControlBar(CZavuDockingControlBar* pane) {
    // Nodes that are kept for panes which have left lie on the way.
    CZavuBarContainer* node = m_pRoot.get();
    while (node && node->GetSubContainer(TRUE)) {
        node = node->GetSubContainer(TRUE);
    }
    if (node) {
        node->SetBar(pane, TRUE);
        m_panes.AddTail(pane);
    }
}

BOOL CZavuBarContainerManager::InsertControlBar(CZavuDockingControlBar* pane, CZavuDockingControlBar* target,
                                                DWORD alignment) {
    return InsertNextToBar(target, pane, alignment);
}

BOOL CZavuBarContainerManager::InsertNextToBar(CZavuDockingControlBar* target, CZavuDockingControlBar* pane,
                                               DWORD alignment) {
    alignment &= CBRS_ALIGN_ANY;
    if (!IsOneSide(alignment) || !Holds(target)) {
        return FALSE;
    }
    const DWORD side = ClientSide(alignment, IsMirrored(m_pDockSite));
    const Beside rects = InsertBeside(RectInParent(target), AtLeast(ScreenRectOf(pane).Size(), pane->GetMinSize()),
                                      side, CZavuSlider::GetDefaultWidth());
    CZavuSlider* const slider = CreateSlider(rects.slider, SliderStyleFor(side));
    if (!slider) {
        return FALSE;
    }
    target->SetBarRect(rects.kept);
    pane->SetBarRect(rects.inserted);
    const auto node = CreateContainer()->Share();
    node->SetBar(pane, ComesFirst(side));
    node->SetBar(target, !ComesFirst(side));
    node->SetSlider(slider);
    m_pRoot->AddSubContainer(node.get(), !ComesFirst(side));
    if (ComesFirst(alignment)) {
        m_panes.InsertBefore(target, pane);
    } else {
        m_panes.InsertAfter(target, pane);
    }
    CheckSliderVisibility();
    return TRUE;
}

CZavuDockingControlBar* CZavuBarContainerManager::AddControlBarToRecentContainer(CZavuDockingControlBar* pane,
                                                                                 CZavuBarContainer* node) {
    if (!m_pRoot || !m_pRoot->FindSubContainer(node, CZavuBarContainer::FindByContainer)) {
        return nullptr;
    }
    CZavuDockingControlBar* const placed = node->AddRecentControlBar(pane);
    if (placed != pane) {
        return placed;
    }
    CheckSliderVisibility();
    // After the nearest of its former predecessors that is still here.
    const CZavuDockingControlBar* predecessor = nullptr;
    const bool docked = !dynamic_cast<CZavuMiniFrameWnd*>(m_pDockSite);
    const bool wasListed =
        pane->recentDockInfo.GetRecentBarList(docked).FindIf([&](const CZavuDockingControlBar* other) {
            predecessor = m_panes.Contains(other) ? other : predecessor;
            return other == pane;
        });
    if (wasListed && predecessor) {
        m_panes.InsertAfter(predecessor, pane);
    } else {
        m_panes.AddHead(pane);
    }
    return pane;
}

BOOL CZavuBarContainerManager::RemoveControlBarFromContainer(CZavuDockingControlBar* pane) {
    BOOL isLeft = FALSE;
    CZavuBarContainer* const node = FindContainer(pane, isLeft);
    if (!node) {
        return FALSE;
    }
    node->DeleteControlBar(pane, isLeft ? CZavuBarContainer::FindByLeftBar : CZavuBarContainer::FindByRightBar);
    CheckSliderVisibility();
    if (!IsAutoHideMode()) {
        pane->recentDockInfo.SetRecentBarList(m_panes, !dynamic_cast<CZavuMiniFrameWnd*>(m_pDockSite));
    }
    m_panes.Remove(pane);
    return TRUE;
}

BOOL CZavuBarContainerManager::ReplaceControlBar(CZavuDockingControlBar* former, CZavuDockingControlBar* pane) {
    BOOL isLeft = FALSE;
    if (!m_panes.Contains(former)) {
        m_panes.AddTail(pane);
    } else if (CZavuBarContainer* const node = FindContainer(former, isLeft)) {
        node->SetBar(pane, isLeft);
        pane->m_nPercent = former->m_nPercent;
        m_panes.InsertAfter(former, pane);
        m_panes.Remove(former);
    }
    return TRUE;
}

void CZavuBarContainerManager::StoreRecentDockInfo(CZavuDockingControlBar* pane) {
    BOOL isLeft = FALSE;
    if (CZavuBarContainer* const node = FindContainer(pane, isLeft)) {
        node->StoreRecentDockInfo(pane);
    }
}

BOOL CZavuBarContainerManager::OnShowControlBar(CZavuDockingControlBar* pane, BOOL show) {
    BOOL isLeft = FALSE;
    if (CZavuBarContainer* const node = show ? FindContainer(pane, isLeft) : nullptr) {
        node->KeepExtentsAround();
    }
    CheckSliderVisibility();
    return IsRootContainerVisible();
}

void CZavuBarContainerManager::EnableCaption(BOOL enable) {
    for (CZavuDockingControlBar* pane : m_panes) {
        pane->EnableCaption(enable);
    }
}

void CZavuBarContainerManager::HideAll() {
    for (CZavuDockingControlBar* pane : m_panes) {
        pane->ShowWindow(SW_HIDE);
    }
    CheckSliderVisibility();
}

void CZavuBarContainerManager::NotifySlidingBars(BOOL dragging) {
    for (CZavuDockingControlBar* pane : m_panes) {
        pane->SetSliderDragFlag(dragging);
    }
}

// ---- another tree comes in ----

void CZavuBarContainerManager::RemoveVisibleBarsAndSliders() {
    for (CZavuDockingControlBar* pane : m_panes) {
        if (IsShown(pane)) {
            m_panes.Remove(pane);
        }
    }
    for (CZavuSlider* slider : m_sliders) {
        if (IsShown(slider)) {
            m_sliders.Remove(slider);
        }
    }
}

CZavuBarContainer* CZavuBarContainerManager::TakeWindows(CZavuBarContainerManager& source, bool visibleOnly,
                                                         CZavuPaneList& panes) {
    CObList windows;
    for (CZavuDockingControlBar* pane : source.m_panes) {
        if (!visibleOnly || IsShown(pane)) {
            panes.AddTail(pane);
            windows.AddTail(pane);
        }
    }
    for (CZavuSlider* slider : source.m_sliders) {
        if (!visibleOnly || IsShown(slider)) {
            AddSlider(slider);
            windows.AddTail(slider);
        }
    }
    CZavuBarContainer* node = source.m_pRoot.get();
    if (visibleOnly) {
        node = node->CopyVisible(m_pRoot.get());
        source.RemoveVisibleBarsAndSliders();
    } else {
        source.m_panes.RemoveAll();
        source.m_sliders.RemoveAll();
    }
    node->SetManager(this, TRUE);
    CZavuGlobalUtils::SetNewParent(windows, m_pDockSite, visibleOnly);
    return node;
}

void CZavuBarContainerManager::Graft(CZavuDockingControlBar* target, CZavuBarContainer* node, DWORD alignment,
                                     CZavuSlider* slider) {
    const auto grafted = node->Share();
    const DWORD side = ClientSide(alignment, IsMirrored(m_pDockSite));
    CRect own;
    node->GetWindowRect(own);
    const Beside rects =
        InsertBeside(RectInParent(target), AtLeast(own.Size(), node->GetMinSize()), side, slider->GetWidth());
    HDWP batch = ::BeginDeferWindowPos(node->GetNodeCount());
    batch = target->MoveBarWindow(rects.kept, TRUE, batch);
    batch = slider->MoveBarWindow(rects.slider, TRUE, batch);
    node->ResizeContainer(rects.inserted, batch);
    ::EndDeferWindowPos(batch);

    const auto split = CreateContainer()->Share();
    split->SetSlider(slider);
    split->SetBar(target, !ComesFirst(side));
    split->SetSubContainer(node, ComesFirst(side));
    m_pRoot->AddSubContainer(split.get(), !ComesFirst(side));
}

BOOL CZavuBarContainerManager::InsertContainer(CZavuDockingControlBar* target, CZavuBarContainer* node,
                                               DWORD alignment) {
    CZavuSlider* const slider = CreateSliderBeside(target, alignment);
    if (slider) {
        Graft(target, node, alignment, slider);
    }
    return slider != nullptr;
}

CZavuSlider* CZavuBarContainerManager::CreateSliderBeside(const CZavuDockingControlBar* target, DWORD alignment) {
    const int width = CZavuSlider::GetDefaultWidth();
    return IsOneSide(alignment & CBRS_ALIGN_ANY) && Holds(target)
               ? CreateSlider(CRect(0, 0, width, width), SliderStyleFor(alignment))
               : nullptr;
}

void CZavuBarContainerManager::FinishMerge() {
    EnableCaption(TRUE);
    CheckSliderVisibility();
    m_pRoot->UpdatePercentages();
}

BOOL CZavuBarContainerManager::AddContainerManager(CZavuDockingControlBar* target, DWORD alignment,
                                                   CZavuBarContainerManager& source, BOOL copy) {
    CZavuSlider* const slider =
        &source != this && source.IsRootContainerVisible() ? CreateSliderBeside(target, alignment) : nullptr;
    if (!slider) {
        return FALSE;
    }
    CZavuPaneList panes;
    Graft(target, TakeWindows(source, copy, panes), alignment, slider);
    if (!copy) {
        source.m_pRoot = source.CreateContainer()->Share();
    }
    for (CZavuDockingControlBar* pane : ComesFirst(alignment) ? panes : panes.Reversed()) {
        if (ComesFirst(alignment)) {
            m_panes.InsertBefore(target, pane);
        } else {
            m_panes.InsertAfter(target, pane);
        }
    }
    FinishMerge();
    return TRUE;
}

BOOL CZavuBarContainerManager::AddContainerManagerToEmpty(CZavuBarContainerManager& source, BOOL outerEdge) {
    CZavuDockManager* const manager = GetDockManager();
    if (!m_pRoot || !m_pRoot->IsEmpty() || !m_pDefaultSlider || !manager || !source.IsRootContainerVisible()) {
        return FALSE;
    }
    if (CZavuBarContainer* const remembered = m_pRoot->GetSubContainer(TRUE)) {
        remembered->ReleaseChildren();
    }
    m_pRoot->SetSubContainer(TakeWindows(source, true, m_panes), TRUE);
    for (CZavuDockingControlBar* pane : m_panes) {
        pane->SetDefaultSlider(m_pDefaultSlider->m_hWnd);
        pane->SetCurrentAlignment(m_pDefaultSlider->GetCurrentAlignment());
        manager->AddControlBar(pane, !outerEdge, FALSE, outerEdge);
    }
    FinishMerge();
    return TRUE;
}

BOOL CZavuBarContainerManager::AddContainerManagerAsTabs(CZavuDockingControlBar* target,
                                                         CZavuBarContainerManager& source) {
    if (&source == this || !Holds(target)) {
        return FALSE;
    }
    // From the first pane on the target is a tab, and the others join its bar.
    bool docked = false;
    for (CZavuDockingControlBar* pane : source.m_panes) {
        docked |= IsShown(pane) && pane->DockToPane(target, kDockByMouse);
    }
    return docked;
}

// ---- geometry ----

void CZavuBarContainerManager::GetWindowRect(CRect& rect) const {
    rect.SetRectEmpty();
    if (m_pRoot) {
        m_pRoot->GetWindowRect(rect);
    }
}

void CZavuBarContainerManager::GetAvailableSpace(CRect& rect) const {
    CRect taken;
    for (const CWnd* pane : m_panes) {
        taken |= ScreenRectOf(pane);
    }
    for (const CWnd* slider : m_sliders) {
        taken |= ScreenRectOf(slider);
    }
    CRect whole;
    GetWindowRect(whole);
    rect.SubtractRect(whole, taken);
}

CSize CZavuBarContainerManager::GetMinSize() const {
    return m_pRoot ? m_pRoot->GetMinSize() : CSize();
}

void CZavuBarContainerManager::ResizeBarContainers(CRect rect, HDWP& batch) {
    if (m_pRoot) {
        m_pRoot->ResizeContainer(rect, batch);
    }
}

void CZavuBarContainerManager::StretchBarContainers(UINT side, BOOL grow, int offset, HDWP& batch) {
    if (m_pRoot) {
        m_pRoot->StretchContainer(grow ? offset : -offset, side == WMSZ_LEFT || side == WMSZ_RIGHT, TRUE, TRUE, batch);
    }
}

int CZavuBarContainerManager::OnSliderMove(CZavuSlider* slider, int offset, HDWP& batch) {
    if (!m_pRoot) {
        return 0;
    }
    if (slider != m_pDefaultSlider) {
        CZavuBarContainer* const node = m_pRoot->FindSubContainer(slider, CZavuBarContainer::FindBySlider);
        return node ? node->OnMoveInternalSlider(offset, batch) : 0;
    }
    CRect block;
    GetWindowRect(block);
    const DWORD side = ClientSide(slider->GetCurrentAlignment(), IsMirrored(m_pDockSite));
    ResizeBarContainers(
        MoveInnerEdge(ToClient(m_pDockSite, block), side & CBRS_ORIENT_HORZ, ComesFirst(side), offset, GetMinSize()),
        batch);
    return 0;
}

void CZavuBarContainerManager::GetMinMaxOffset(CZavuSlider* slider, int& minimum, int& maximum, int& rank) {
    minimum = 0;
    maximum = 0;
    rank = -1;
    const bool lies = slider->IsHorizontal();
    const CZavuDockManager* const manager = GetDockManager();
    const CZavuBarContainer* node = m_pRoot.get();
    CRect range;
    if (slider == m_pDefaultSlider && manager && node) {
        node->GetWindowRect(range);
        range.DeflateRect(node->GetMinSize());
        CRect free = ToScreen(m_pDockSite, manager->GetClientAreaRect());
        const int kept = GlobalData().Scale(4);
        free.DeflateRect(kept, kept);
        range = ComesFirst(slider->GetCurrentAlignment()) ? CRect(range.TopLeft(), free.BottomRight())
                                                          : CRect(free.TopLeft(), range.BottomRight());
        range.DeflateRect(1, 1);
    } else if ((node = node ? m_pRoot->FindSubContainer(slider, CZavuBarContainer::FindBySlider) : nullptr)) {
        CSize first = node->GetMinSizeLeft();
        CSize second = node->GetMinSizeRight();
        if (!lies && IsMirrored(m_pDockSite)) {
            std::swap(first, second);
        }
        node->GetWindowRect(range);
        range.DeflateRect(first.cx, first.cy + 1, second.cx + 1, second.cy + 1);
    } else {
        return;
    }
    const CRect own = ScreenRectOf(slider);
    minimum = std::min<int>(lies ? range.top - own.top : range.left - own.left, 0);
    maximum = std::max<int>(lies ? range.bottom - own.bottom : range.right - own.right, 0);
    rank = node->GetContainerRank();
}

void CZavuBarContainerManager::CalcRects(CRect& target, CRect& inserted, CRect& slider, DWORD& sliderStyle,
                                         DWORD alignment, CSize, CSize insertedMinimum) {
    sliderStyle = SliderStyleFor(alignment);
    if (IsOneSide(alignment & CBRS_ALIGN_ANY)) {
        const Beside rects =
            InsertBeside(target, AtLeast(inserted.Size(), insertedMinimum), alignment, CZavuSlider::GetDefaultWidth());
        target = rects.kept;
        inserted = rects.inserted;
        slider = rects.slider;
    }
}

CZavuDockingControlBar* CZavuBarContainerManager::ControlBarFromPoint(CPoint point, int sensitivity, BOOL exact,
                                                                      BOOL& onTabArea, BOOL& onCaption) const {
    onTabArea = FALSE;
    for (CZavuDockingControlBar* pane : m_panes) {
        if (!IsShown(pane) || !ScreenRectOf(pane).PtInRect(point)) {
            continue;
        }
        CRect top;
        CRect bottom;
        pane->GetTabArea(top, bottom);
        CRect content = pane->GetContentRect();
        onTabArea = top.PtInRect(point) || bottom.PtInRect(point);
        if (!onTabArea && !content.PtInRect(point)) {
            onCaption = TRUE;
            return pane;
        }
        content.DeflateRect(sensitivity, sensitivity);
        if (onTabArea || sensitivity == 0 || !content.PtInRect(point)) {
            return pane;
        }
    }
    return exact ? nullptr : m_panes.FindIf([&](const CWnd* pane) {
        CRect reach = ScreenRectOf(pane);
        reach.InflateRect(sensitivity, sensitivity);
        return IsShown(pane) && reach.PtInRect(point);
    });
}

BOOL CZavuBarContainerManager::CheckForMiniFrameAndCaption(CPoint point, CZavuDockingControlBar** pane) const {
    auto* const frame = dynamic_cast<CZavuMultiMiniFrameWnd*>(m_pDockSite);
    *pane =
        frame && GetVisibleBarCount() == 1 && frame->HitTest(point, TRUE) == HTCAPTION ? GetFirstVisibleBar() : nullptr;
    return *pane != nullptr;
}

// ---- saved form ----

bool CZavuBarContainerManager::CanBeSaved(const CZavuDockingControlBar* pane) {
    const auto* const tabbed = dynamic_cast<const CZavuBaseTabbedBar*>(pane);
    return pane && (pane->GetDlgCtrlID() != kNoId || (tabbed && tabbed->FindBarByTabNumber(0)));
}

void CZavuBarContainerManager::StorePaneID(CArchive& archive, const CZavuDockingControlBar* pane) {
    archive << pane->GetDlgCtrlID();
    if (pane->GetDlgCtrlID() == kNoId) {
        const auto* const tabbed = dynamic_cast<const CZavuBaseTabbedBar*>(pane);
        const CWnd* const first = tabbed ? tabbed->FindBarByTabNumber(0) : nullptr;
        archive << (first ? first->GetDlgCtrlID() : kNoId);
    }
}

void CZavuBarContainerManager::Serialize(CArchive& archive) {
    if (archive.IsStoring()) {
        m_pRoot->ReleaseEmptyContainers();
        m_pRoot->Serialize(archive);
        archive << m_panes.CountIf(CanBeSaved);
        for (const CZavuDockingControlBar* pane : m_panes) {
            if (CanBeSaved(pane)) {
                StorePaneID(archive, pane);
            }
        }
        return;
    }
    const CZavuDockManager* const manager = GetDockManager();
    if (!manager) {
        throw CArchiveException(CArchiveException::none);
    }
    m_pRoot->Serialize(archive);
    const int count = CZavuLayoutReading::ReadCount(archive);
    CZavuLayoutReading::Require(count == m_pRoot->GetSavedPaneCount());
    std::set<UINT> listed;
    for (int entry = 0; entry < count; ++entry) {
        UINT id = 0;
        archive >> id;
        CZavuDockingControlBar* pane = nullptr;
        if (id == kNoBarId) {
            archive >> id;
            pane = FindTabbedBar(id);
            CZavuLayoutReading::Require(pane && !m_panes.Contains(pane));
        } else {
            pane = dynamic_cast<CZavuDockingControlBar*>(manager->FindBarByID(id, TRUE));
            CZavuLayoutReading::Require(m_pRoot->SetBarByID(id, pane));
        }
        CZavuLayoutReading::Require(listed.insert(id).second);
        if (pane) {
            m_panes.AddTail(pane);
        }
    }
}

void CZavuBarContainerManager::FetchLoadedTabs(CZavuDockingControlBar* pane) {
    auto* const bar = dynamic_cast<CZavuBaseTabbedBar*>(pane);
    BOOL isLeft = FALSE;
    const CZavuBarContainer* const node = bar ? FindContainer(bar, isLeft) : nullptr;
    const std::vector<UINT> ids = node ? *node->GetTabIDList(bar) : std::vector<UINT>();
    if (ids.empty()) {
        return;
    }
    for (const UINT id : ids) {
        bar->FetchPaneAsTab(id);
    }
    if (bar->GetTabsNum() > 0) {
        bar->ApplyTabOrder(FALSE);
    }
    // The layout does not tell where a group that floats was docked, but its tabs know their places.
    if (CZavuDockingControlBar* const tab = m_pDefaultSlider ? nullptr : bar->GetTabPanes().GetHead()) {
        bar->recentDockInfo.m_dwAlignment = tab->recentDockInfo.m_dwAlignment;
        bar->recentDockInfo.GetRecentDockedRect(TRUE) = tab->recentDockInfo.GetRecentDockedRect(TRUE);
    }
}

void CZavuBarContainerManager::FetchLoadedPanes() {
    // All are fetched before the first tab is: whatever takes a pane away after that finds it in this tree.
    for (CZavuDockingControlBar* pane : m_panes) {
        const bool isVisible =
            pane->IsStateLoaded() ? pane->GetRecentVisibleState() : pane->IsVisible() || pane->IsAutoHideMode();
        if (!pane->IsRestoredFromArchive() || pane->GetParent() != m_pDockSite || pane->GetDefaultSlider()) {
            pane->MoveInto(m_pDockSite);
        }
        if (m_pDefaultSlider) {
            pane->SetDefaultSlider(m_pDefaultSlider->m_hWnd);
            pane->SetCurrentAlignment(m_pDefaultSlider->GetCurrentAlignment());
            pane->recentDockInfo.m_dwAlignment = pane->GetCurrentAlignment();
        }
        pane->EnableCaption(TRUE);
        const CRect saved =
            m_pDefaultSlider ? pane->rectRecentDockedLoaded : pane->recentDockInfo.GetRecentDockedRect(FALSE);
        pane->SetBarRect(pane->IsStateLoaded() && !saved.IsRectNull() ? saved : RectInParent(pane),
                         kPlaceOnly | (isVisible ? SWP_SHOWWINDOW : SWP_HIDEWINDOW));
        if (!isVisible) {
            pane->NoteClosedSize();
        }
    }
    for (CZavuDockingControlBar* pane : m_panes) {
        FetchLoadedTabs(pane);
    }
    CheckSliderVisibility();
}
