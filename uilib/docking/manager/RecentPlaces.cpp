#include "uilib/docking/manager/RecentPlaces.h"

#include "platform/base/objects/Archive.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/manager/LayoutReading.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/tree/BarContainer.h"
#include "uilib/docking/tree/BarContainerManager.h"
#include "uilib/docking/tree/Slider.h"
#include "uilib/foundation/settings/StoredRect.h"

namespace {

using Nodes = std::vector<CZavuBarContainer*>;

Nodes NodesOf(const CZavuSlider* block) {
    Nodes nodes;
    block->GetContainerManager()->GetRootContainer()->GetNodes(nodes);
    return nodes;
}

/// Null: it is not docked.
CZavuSlider* BlockOf(const CZavuDockingControlBar* pane) {
    const CZavuDockingControlBar* const tabbedBar = pane->GetParentTabbedBar();
    const CZavuDockingControlBar* const holder = tabbedBar ? tabbedBar : pane;
    return holder->IsAutoHideMode() ? nullptr : holder->GetDefaultSlider();
}

}  // namespace

void CZavuRecentPlaces::Record(const Blocks& blocks, const CZavuPaneList& panes) {
    std::vector<Nodes> trees;
    for (const CZavuSlider* block : blocks) {
        trees.push_back(NodesOf(block));
        auto& extents = m_extents.emplace_back();
        for (const CZavuBarContainer* node : trees.back()) {
            extents.push_back(node->GetWantedExtents());
        }
        const auto [extent, roomForAll] = block->GetWantedThickness();
        extents.front() = {extent, roomForAll};
    }
    for (CZavuDockingControlBar* pane : panes) {
        CZavuRecentDockInfo& recent = pane->recentDockInfo;
        const CZavuBarContainer* const place = recent.GetRecentContainer(TRUE);
        const CZavuBarContainer* const node = place ? place : recent.GetRecentTabContainer(TRUE);
        if (!node || BlockOf(pane) || !CZavuBarContainerManager::CanBeSaved(pane)) {
            continue;
        }
        for (std::size_t block = 0; block < trees.size(); ++block) {
            const auto found = std::ranges::find(trees[block], node);
            if (found == trees[block].end()) {
                continue;
            }
            const auto* const tabbed = dynamic_cast<const CZavuBaseTabbedBar*>(pane);
            const CWnd* const firstTab = tabbed ? tabbed->FindBarByTabNumber(0) : nullptr;
            const CWnd* const tabBehind = recent.GetRecentTabsBehind(TRUE).FindIf(BlockOf);
            const int tab = tabBehind ? tabBehind->GetDlgCtrlID() : kLastTab;
            m_homes.push_back({pane->GetDlgCtrlID(), firstTab ? firstTab->GetDlgCtrlID() : -1, static_cast<int>(block),
                               static_cast<int>(found - trees[block].begin()), place ? kNoTab : tab,
                               recent.IsRecentLeftBar(TRUE), recent.GetRecentPercent(TRUE),
                               recent.GetRecentDockedRect(TRUE)});
        }
    }
}

void CZavuRecentPlaces::Restore(const Blocks& blocks, const CZavuDockManager& manager) const {
    std::vector<CZavuSlider*> sliders;
    std::vector<std::vector<CZavuContainerRef>> trees;
    for (CZavuSlider* block : blocks) {
        sliders.push_back(block);
        auto& tree = trees.emplace_back();
        for (CZavuBarContainer* node : NodesOf(block)) {
            // As long as all are held, none is cleared away as unused.
            tree.emplace_back(node);
        }
        const std::size_t index = trees.size() - 1;
        const std::size_t count = index < m_extents.size() ? std::min(tree.size(), m_extents[index].size()) : 0;
        for (std::size_t node = 0; node < count; ++node) {
            const docking::SideExtents& extents = m_extents[index][node];
            if (node == 0 && extents.first > 0) {
                block->SetWantedThickness({extents.first, extents.second});
            } else if (extents != docking::SideExtents()) {
                tree[node].Get()->SetWantedExtents(extents);
            }
        }
    }
    for (const Home& home : m_homes) {
        const UINT id = static_cast<UINT>(home.paneId == -1 ? home.firstTabId : home.paneId);
        auto* pane = dynamic_cast<CZavuDockingControlBar*>(manager.FindBarByID(id, TRUE));
        pane = pane && home.paneId == -1 ? pane->GetParentTabbedBar() : pane;
        const auto block = static_cast<std::size_t>(home.block);
        const auto node = static_cast<std::size_t>(home.node);
        const CZavuSlider* const present = pane ? BlockOf(pane) : nullptr;
        if (!pane || blocks.Contains(present) || block >= trees.size() || node >= trees[block].size()) {
            continue;
        }
        auto* const tabBehind = dynamic_cast<CZavuDockingControlBar*>(
            home.tabBehind > kLastTab ? manager.FindBarByID(static_cast<UINT>(home.tabBehind), TRUE) : nullptr);
        pane->recentDockInfo.SetDockedPlace(sliders[block], trees[block][node], home.tabBehind != kNoTab, tabBehind,
                                            home.isFirst, home.percent, home.rect);
        // It was among the documents, which come later, and is still where the program begins with it.
        if (present) {
            pane->DockToRecentContainer();
        }
    }
}

void CZavuRecentPlaces::Serialize(CArchive& archive) {
    if (archive.IsStoring()) {
        archive << static_cast<int>(m_extents.size());
        for (const auto& block : m_extents) {
            archive << static_cast<int>(block.size());
            for (const auto& [first, second] : block) {
                archive << first << second;
            }
        }
        archive << static_cast<int>(m_homes.size());
        for (const Home& home : m_homes) {
            archive << home.paneId << home.firstTabId << home.block << home.node << home.tabBehind << home.isFirst
                    << home.percent << home.rect;
        }
        return;
    }
    for (int blocks = CZavuLayoutReading::ReadCount(archive); blocks > 0; --blocks) {
        auto& block = m_extents.emplace_back();
        for (int nodes = CZavuLayoutReading::ReadCount(archive); nodes > 0; --nodes) {
            auto& [first, second] = block.emplace_back();
            archive >> first >> second;
            CZavuLayoutReading::Require(IsSaneRect(CRect(0, 0, first, second)));
        }
        if (!block.empty()) {
            for (int* const length : {&block.front().first, &block.front().second}) {
                *length = CZavuLayoutReading::m_scale.Convert(*length);
            }
        }
    }
    for (int homes = CZavuLayoutReading::ReadCount(archive); homes > 0; --homes) {
        Home& home = m_homes.emplace_back();
        archive >> home.paneId >> home.firstTabId >> home.block >> home.node >> home.tabBehind >> home.isFirst >>
            home.percent;
        CZavuLayoutReading::Require(home.percent >= 0 && home.percent <= 100);
        home.rect = CZavuLayoutReading::ReadRect(archive);
    }
}

bool CZavuRecentPlaces::HasLimits() const {
    return std::ranges::any_of(m_extents, [](const auto& block) { return !block.empty() && block.front().second > 0; });
}

void CZavuRecentPlaces::RemoveLimits() {
    for (auto& block : m_extents) {
        if (!block.empty()) {
            block.front().second = 0;
        }
    }
}
