#include "uilib/docking/manager/RecentPlaces.h"

#include "platform/base/objects/Archive.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/manager/LayoutReading.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/tree/BarContainer.h"
#include "uilib/docking/tree/BarContainerManager.h"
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
        Sizes& sizes = m_sizes.emplace_back(Sizes{block->GetWantedThickness(), {}});
        for (const CZavuBarContainer* node : trees.back()) {
            sizes.nodes.push_back(node->GetWantedExtents());
        }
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
        const Sizes sizes = trees.size() <= m_sizes.size() ? m_sizes[trees.size() - 1] : Sizes();
        if (sizes.whole.extent > 0) {
            block->SetWantedThickness(sizes.whole);
        }
        for (std::size_t node = 0; node < std::min(tree.size(), sizes.nodes.size()); ++node) {
            if (sizes.nodes[node] != docking::SideExtents()) {
                tree[node].Get()->SetWantedExtents(sizes.nodes[node]);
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
        archive << static_cast<int>(m_sizes.size());
        for (const auto& [whole, nodes] : m_sizes) {
            archive << static_cast<int>(nodes.size()) << whole.extent << whole.roomForAll;
            for (std::size_t node = 1; node < nodes.size(); ++node) {
                archive << nodes[node].first << nodes[node].second;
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
        auto& [whole, nodes] = m_sizes.emplace_back();
        for (int left = CZavuLayoutReading::ReadCount(archive); left > 0; --left) {
            auto& [first, second] = nodes.emplace_back();
            archive >> first >> second;
            CZavuLayoutReading::Require(IsSaneRect(CRect(0, 0, first, second)));
        }
        if (!nodes.empty()) {
            // The whole block's stand in the root's place.
            const auto [extent, roomForAll] = std::exchange(nodes.front(), {});
            whole = {CZavuLayoutReading::m_scale.Convert(extent), CZavuLayoutReading::m_scale.Convert(roomForAll)};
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
    return std::ranges::any_of(m_sizes, [](const Sizes& block) { return block.whole.roomForAll > 0; });
}

void CZavuRecentPlaces::RemoveLimits() {
    for (Sizes& block : m_sizes) {
        block.whole.roomForAll = 0;
    }
}
