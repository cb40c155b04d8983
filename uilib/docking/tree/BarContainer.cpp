// The structure of a layout tree, and its saved form.

#include "uilib/docking/tree/BarContainer.h"

#include "platform/base/objects/Archive.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/manager/LayoutReading.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/tree/BarContainerManager.h"
#include "uilib/docking/tree/Slider.h"

using namespace docking;

namespace {

constexpr int kNoPane = 0;
constexpr int kTabbedPane = -1;
constexpr int kDeepestTree = 64;

}  // namespace

IMPLEMENT_DYNAMIC(CZavuBarContainer, CObject)

CZavuBarContainer::CZavuBarContainer(CZavuBarContainerManager* manager, CZavuDockingControlBar* left,
                                     CZavuDockingControlBar* right, CZavuSlider* slider)
    : m_pManager(manager) {
    SetBar(left, TRUE);
    SetBar(right, FALSE);
    SetSlider(slider);
}

CZavuBarContainer::~CZavuBarContainer() {
    ReleaseChildren();
}

std::shared_ptr<CZavuBarContainer> CZavuBarContainer::Share() {
    const auto shared = weak_from_this().lock();
    return shared ? shared : std::shared_ptr<CZavuBarContainer>(this);
}

// ---- structure ----

bool CZavuBarContainer::Side::IsEmpty(bool checkVisibility) const {
    if (checkVisibility) {
        return !IsShown(pane) && !(node && node->IsVisible());
    }
    return !pane && (!node || node->IsEmpty());
}

void CZavuBarContainer::SetBar(CZavuDockingControlBar* pane, BOOL left) {
    SideOf(left).pane = pane;
}

void CZavuBarContainer::SetSubContainer(CZavuBarContainer* node, BOOL left) {
    SideOf(left).node = node ? node->Share() : nullptr;
    if (node) {
        node->m_pParent = this;
    }
}

void CZavuBarContainer::SetSlider(CZavuSlider* slider) {
    m_slider = slider;
    if (slider) {
        m_bWasHorizontal = slider->IsHorizontal();
    }
}

void CZavuBarContainer::SetManager(CZavuBarContainerManager* manager, BOOL deep) {
    m_pManager = manager;
    for (Side& side : m_sides) {
        if (deep && side.node) {
            side.node->SetManager(manager, TRUE);
        }
    }
}

void CZavuBarContainer::ReplaceBarWithContainer(CZavuBarContainer* node) {
    const bool left = IsLeftBar(node->GetBar(TRUE)) || IsLeftBar(node->GetBar(FALSE));
    SetBar(nullptr, left);
    SetSubContainer(node, left);
}

BOOL CZavuBarContainer::AddSubContainer(CZavuBarContainer* node, BOOL newPaneIsRight) {
    const CZavuDockingControlBar* const older = node->GetBar(newPaneIsRight);
    CZavuBarContainer* holder = FindSubContainer(older, FindByLeftBar);
    holder = holder ? holder : FindSubContainer(older, FindByRightBar);
    if (holder) {
        holder->ReplaceBarWithContainer(node);
    }
    return holder != nullptr;
}

CZavuBarContainer* CZavuBarContainer::FindSubContainer(const CObject* object, SearchKind kind) {
    const CObject* own = this;
    if (kind == FindBySlider) {
        own = GetSlider();
    } else if (kind != FindByContainer) {
        own = GetBar(kind == FindByLeftBar);
    }
    if (object && object == own) {
        return this;
    }
    for (Side& side : m_sides) {
        if (CZavuBarContainer* const found = side.node ? side.node->FindSubContainer(object, kind) : nullptr) {
            return found;
        }
    }
    return nullptr;
}

// ---- questions ----

CWnd* CZavuBarContainer::GetDockSite() const {
    return m_pManager ? m_pManager->GetDockSite() : nullptr;
}

bool CZavuBarContainer::IsDockedSide() const {
    return !dynamic_cast<CZavuMiniFrameWnd*>(GetDockSite());
}

BOOL CZavuBarContainer::IsHorizontal() const {
    return m_bWasHorizontal;
}

int CZavuBarContainer::GetNodeCount() const {
    int count = 1;
    for (const Side& side : m_sides) {
        count += side.node ? side.node->GetNodeCount() : 0;
    }
    return count;
}

void CZavuBarContainer::GetNodes(std::vector<CZavuBarContainer*>& nodes) {
    nodes.push_back(this);
    for (const Side& side : m_sides) {
        if (side.node) {
            side.node->GetNodes(nodes);
        }
    }
}

int CZavuBarContainer::GetTotalRefCount() const {
    int count = m_nRefCount;
    for (const Side& side : m_sides) {
        count += side.node ? side.node->GetTotalRefCount() : 0;
    }
    return count;
}

int CZavuBarContainer::GetContainerRank() const {
    const auto& [left, right] = m_sides;
    int rank = left.pane ? left.pane->GetContainerRank() : -1;
    rank = right.pane ? std::max(rank, right.pane->GetContainerRank()) : rank;
    rank = left.node ? left.node->GetContainerRank() : rank;
    return right.node ? std::max(rank, right.node->GetContainerRank()) : rank;
}

// ---- panes that go and come back ----

void CZavuBarContainer::RemoveControlBar(CZavuDockingControlBar* pane) {
    for (const SearchKind side : {FindByLeftBar, FindByRightBar}) {
        if (CZavuBarContainer* const holder = FindSubContainer(pane, side)) {
            holder->DeleteControlBar(pane, side);
            return;
        }
    }
}

void CZavuBarContainer::DeleteControlBar(CZavuDockingControlBar* pane, SearchKind side) {
    const bool left = side == FindByLeftBar;
    if (!pane || GetBar(left) != pane) {
        return;
    }
    SetBar(nullptr, left);
    if (IsShown(pane) && pane->GetParent() == GetDockSite()) {
        GiveRoomAway(ScreenRectOf(pane));
    }
}

void CZavuBarContainer::OnShowControlBar(CZavuDockingControlBar* pane, BOOL show) {
    if (!show) {
        GiveRoomAway(ScreenRectOf(pane));
    }
}

void CZavuBarContainer::CheckSliderVisibility() {
    for (Side& side : m_sides) {
        if (side.node) {
            side.node->CheckSliderVisibility();
        }
    }
    const bool splits = !IsLeftPartEmpty(TRUE) && !IsRightPartEmpty(TRUE);
    if (splits) {
        RestoreSlider();
    }
    if (CZavuSlider* const slider = m_slider; slider && IsShown(slider) != splits) {
        slider->ShowWindow(splits ? SW_SHOWNA : SW_HIDE);
    }
}

void CZavuBarContainer::RestoreSlider() {
    if (m_slider || !m_pManager) {
        return;
    }
    const int width = CZavuSlider::GetDefaultWidth();
    SetSlider(
        m_pManager->CreateSlider(m_rectFormerSlider.IsRectEmpty() ? CRect(0, 0, width, width) : m_rectFormerSlider,
                                 m_bWasHorizontal ? CZavuSlider::kHorizontal : CZavuSlider::kVertical));
}

void CZavuBarContainer::StoreRecentDockInfo(CZavuDockingControlBar* pane) {
    const CZavuSlider* const slider = pane->GetDefaultSlider();
    if (!slider || !slider->IsAutoHideMode() || pane->GetParentMiniFrame()) {
        pane->recentDockInfo.RecordDockPosition(this);
    }
}

CZavuDockingControlBar* CZavuBarContainer::AddRecentControlBar(CZavuDockingControlBar* pane) {
    const auto keep = Share();
    // The root has no right side.
    const bool left = pane->recentDockInfo.IsRecentLeftBar(IsDockedSide()) || !m_pParent;
    Side& side = SideOf(left);
    if (side.node) {
        return side.node->AddRecentControlBar(pane);
    }
    if (CZavuDockingControlBar* const occupant = side.pane) {
        const CZavuPaneList tabsBehind = pane->recentDockInfo.GetRecentTabsBehind(IsDockedSide());
        CZavuDockingControlBar* tabbedBar = nullptr;
        if (!pane->DockToPane(occupant, kDockToRecent, TRUE, &tabbedBar)) {
            return nullptr;
        }
        if (CZavuBaseTabbedBar* const group = pane->GetParentTabbedBar()) {
            group->MoveTabBefore(pane, tabsBehind);
        }
        return tabbedBar;
    }
    PlaceReturningPane(pane, left);
    return pane;
}

CZavuBarContainer* CZavuBarContainer::CopyVisible(CZavuBarContainer* parent) {
    CZavuBarContainer* const copy = m_pManager->CreateContainer();
    copy->m_pParent = parent;
    copy->m_nPercent = m_nPercent;
    copy->m_extents = m_extents;
    copy->m_bWasHorizontal = m_bWasHorizontal;
    for (const bool left : {true, false}) {
        Side& side = SideOf(left);
        if (IsShown(side.pane)) {
            copy->SideOf(left).pane = std::exchange(side.pane, nullptr);
        }
        if (side.node) {
            copy->SetSubContainer(side.node->CopyVisible(copy), left);
        }
    }
    if (IsShown(m_slider)) {
        m_rectFormerSlider = ClientRectOf(m_slider);
        copy->SetSlider(std::exchange(m_slider, nullptr));
    }
    return copy;
}

// ---- life ----

void CZavuBarContainer::Release() {
    if (--m_nRefCount > 0 || m_bDisposed || !m_pManager) {
        return;
    }
    if (CZavuBarContainer* const root = m_pManager->GetRootContainer()) {
        root->ReleaseEmptyContainers();
    }
}

void CZavuBarContainer::ReleaseEmptyContainers() {
    // A default slider that finds itself unused takes the tree along.
    const auto keep = Share();
    for (const Side& side : m_sides) {
        if (const auto node = side.node) {
            node->ReleaseEmptyContainers();
        }
    }
    if (m_pManager && m_pParent != m_pManager->GetRootContainer()) {
        ReleaseEmptyContainer();
    }
}

void CZavuBarContainer::ReleaseEmptyContainer() {
    if (!m_pManager) {
        return;
    }
    const auto keep = Share();
    const auto isUsed = [](const Side& side) { return side.pane || side.node; };
    if (std::ranges::all_of(m_sides, isUsed) || m_nRefCount > 0 || !m_pParent ||
        m_pParent == m_pManager->GetRootContainer()) {
        m_pManager->NotifyDefaultSlider();
        return;
    }
    const bool left = m_pParent->GetSubContainer(TRUE) == this;
    Side& place = m_pParent->SideOf(left);
    place = std::exchange(SideOf(isUsed(m_sides[0])), Side());
    if (place.node) {
        place.node->m_pParent = m_pParent;
    }
    ReleaseChildren();
}

void CZavuBarContainer::ReleaseChildren() {
    m_bDisposed = true;
    m_pParent = nullptr;
    m_pManager = nullptr;
    for (Side& side : m_sides) {
        if (const Side gone = std::exchange(side, Side()); gone.node) {
            gone.node->ReleaseChildren();
        }
    }
    if (CZavuSlider* const slider = std::exchange(m_slider, nullptr); slider && !slider->bDefault) {
        slider->DestroyWindow();
    }
}

// ---- saved form ----

void CZavuBarContainer::Serialize(CArchive& archive) {
    if (archive.IsStoring()) {
        for (const Side& side : m_sides) {
            StoreSide(archive, side);
        }
        CZavuSlider* const slider = m_slider;
        archive << (slider ? slider->GetDlgCtrlID() : 0);
        if (slider) {
            slider->Serialize(archive);
        }
        for (const Side& side : m_sides) {
            archive << static_cast<BOOL>(side.node != nullptr);
            if (side.node) {
                side.node->Serialize(archive);
            }
        }
        return;
    }
    CZavuLayoutReading::Require(GetDepth() <= kDeepestTree);
    for (Side& side : m_sides) {
        LoadSide(archive, side);
    }
    LoadSlider(archive);
    for (const bool left : {true, false}) {
        BOOL hasNode = FALSE;
        archive >> hasNode;
        if (hasNode) {
            CZavuLayoutReading::Require(SideOf(left).savedId == kNoPane);
            SetSubContainer(m_pManager->CreateContainer(), left);
            GetSubContainer(left)->Serialize(archive);
        }
    }
}

void CZavuBarContainer::StoreSide(CArchive& archive, const Side& side) {
    CZavuDockingControlBar* const pane = side.pane;
    if (!CZavuBarContainerManager::CanBeSaved(pane)) {
        archive << kNoPane;
    } else if (pane->GetDlgCtrlID() == kTabbedPane) {
        SaveTabbedBar(archive, pane);
    } else {
        archive << pane->GetDlgCtrlID();
    }
}

void CZavuBarContainer::LoadSide(CArchive& archive, Side& side) {
    archive >> side.savedId;
    if (side.savedId == kTabbedPane) {
        side.pane = LoadTabbedBar(archive, side.savedTabIds);
    } else if (side.savedId != kNoPane) {
        CZavuLayoutReading::ClaimPlace(side.savedId);
    }
}

void CZavuBarContainer::LoadSlider(CArchive& archive) {
    int id = 0;
    archive >> id;
    if (id == 0) {
        return;
    }
    std::unique_ptr<CZavuSlider> slider = CZavuSlider::Make(FALSE, GetDockSite());
    CZavuLayoutReading::Require(slider != nullptr);
    slider->Serialize(archive);
    m_pManager->AddSlider(slider.get());
    SetSlider(slider.release());
}

void CZavuBarContainer::SaveTabbedBar(CArchive& archive, CZavuDockingControlBar* pane) {
    auto* const bar = static_cast<CZavuBaseTabbedBar*>(pane);
    archive << kTabbedPane;
    bar->SaveSiblingBarIDs(archive);
    archive.WriteObject(bar);
    archive << bar->GetStyle();
    bar->SerializeTabWnd(archive);
}

CZavuDockingControlBar* CZavuBarContainer::LoadTabbedBar(CArchive& archive, std::vector<UINT>& tabIds) {
    CZavuBaseTabbedBar::LoadSiblingBarIDs(archive, tabIds);
    for (const UINT id : tabIds) {
        CZavuLayoutReading::ClaimPlace(static_cast<int>(id));
    }
    std::unique_ptr<CZavuBaseTabbedBar> read(
        static_cast<CZavuBaseTabbedBar*>(archive.ReadUnsharedObject(RUNTIME_CLASS(CZavuBaseTabbedBar))));
    CZavuLayoutReading::Require(read != nullptr);
    read->SetAutoDelete(FALSE);
    DWORD style = 0;
    archive >> style;
    // The archive has said where the bar floated, and its place there; creation would put its own rectangle there.
    const CRect floating = read->recentDockInfo.m_rectFloating;
    style = (style & WS_VISIBLE) | WS_CHILD | CBRS_FLOAT_MULTI | read->GetCurrentAlignment();
    CZavuLayoutReading::Require(
        read->CreatePane(u"", GetDockSite(), read->rectRecentDockedLoaded, TRUE, kNoBarId, style));
    CZavuBaseTabbedBar* const bar = read.release();
    CZavuLayoutReading::NoteMade(bar);
    bar->SetAutoDelete(TRUE);
    bar->SetOwner(bar->GetDockSite());
    bar->SetStateLoaded(TRUE);
    bar->bRestoredFromArchive = TRUE;
    bar->recentDockInfo.m_rectFloating = floating;
    bar->recentDockInfo.GetRecentDockedRect(FALSE) = bar->rectRecentDockedLoaded;
    bar->SerializeTabWnd(archive);
    return bar;
}

int CZavuBarContainer::GetSavedPaneCount() const {
    int count = 0;
    for (const Side& side : m_sides) {
        count += side.node ? side.node->GetSavedPaneCount() : side.savedId != kNoPane;
    }
    return count;
}

BOOL CZavuBarContainer::SetBarByID(UINT id, CZavuDockingControlBar* pane) {
    for (Side& side : m_sides) {
        if (side.savedId != kNoPane && static_cast<UINT>(side.savedId) == id) {
            side.pane = pane;
            return TRUE;
        }
    }
    return std::ranges::any_of(m_sides, [&](Side& side) { return side.node && side.node->SetBarByID(id, pane); });
}

CZavuDockingControlBar* CZavuBarContainer::FindTabbedBar(UINT id) const {
    for (const Side& side : m_sides) {
        if (std::ranges::find(side.savedTabIds, id) != side.savedTabIds.end()) {
            return side.pane;
        }
        if (CZavuDockingControlBar* const found = side.node ? side.node->FindTabbedBar(id) : nullptr) {
            return found;
        }
    }
    return nullptr;
}

const std::vector<UINT>* CZavuBarContainer::GetTabIDList(const CZavuDockingControlBar* pane) const {
    const auto found = std::ranges::find_if(m_sides, [pane](const Side& side) { return side.pane == pane; });
    return found == m_sides.end() ? nullptr : &found->savedTabIds;
}
