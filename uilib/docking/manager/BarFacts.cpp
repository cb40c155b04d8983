#include "uilib/docking/manager/BarFacts.h"

#include <algorithm>

#include "platform/app/frames/FrameWnd.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/panes/DockingCBWrapper.h"
#include "uilib/docking/tree/BarContainer.h"
#include "uilib/docking/tree/BarContainerManager.h"
#include "uilib/docking/tree/Slider.h"
#include "uilib/foundation/settings/StoredRect.h"

namespace docking {

namespace {

using Values = std::array<int, 6>;

/// The pane itself, or the tabbed bar that it is in.
CZavuDockingControlBar* HolderOf(CZavuDockingControlBar* pane) {
    CZavuDockingControlBar* const tabbedBar = pane->GetParentTabbedBar();
    return tabbedBar ? tabbedBar : pane;
}

/// Where a docked pane is in the block at its edge of the frame.
struct Split {
    CZavuSlider* block = nullptr;
    CZavuBarContainer* node = nullptr;  ///< null: it isn't docked
    BOOL isFirst = FALSE;

    explicit Split(CZavuDockingControlBar* pane) : block(HolderOf(pane)->GetDefaultSlider()) {
        node = block && !pane->IsAutoHideMode() ? block->GetContainerManager()->FindContainer(HolderOf(pane), isFirst)
                                                : nullptr;
    }
    /// Null: the pane has the whole block.
    CZavuDockingControlBar* GetNeighbour() const {
        std::vector<CZavuBarContainer*> nodes;
        if (CZavuBarContainer* const other = node->GetSubContainer(!isFirst)) {
            other->GetNodes(nodes);
        }
        const auto found = std::ranges::find_if(nodes, [](const auto* each) { return each->GetBar(TRUE) != nullptr; });
        return found == nodes.end() ? node->GetBar(!isFirst) : (*found)->GetBar(TRUE);
    }
    DWORD GetSide() const {
        const DWORD side = node->IsHorizontal() ? (isFirst ? CBRS_ALIGN_TOP : CBRS_ALIGN_BOTTOM)
                                                : (isFirst ? CBRS_ALIGN_LEFT : CBRS_ALIGN_RIGHT);
        return ClientSide(side, IsMirrored(block->GetParent()));
    }
};

/// Of a bar in a floating frame, that frame's place.
Values DescribeRoom(const CZavuControlBar& bar, DWORD side) {
    const CZavuMiniFrameWnd* const frame = bar.GetParentMiniFrame();
    const CRect rect = frame ? frame->GetRectToSave() : CRect();
    return {frame ? 0 : static_cast<int>(side), bar.IsAutoHideMode(), rect.left, rect.top, rect.right, rect.bottom};
}

void DescribePane(CZavuDockingControlBar& pane, BarFacts& facts) {
    const auto note = [&](BarFact::Kind kind, const Values& values) {
        facts.push_back({kind, pane.GetDlgCtrlID(), values});
    };
    const CZavuBaseTabbedBar* const tabbedBar = pane.GetParentTabbedBar();
    note(BarFact::Room, DescribeRoom(pane, HolderOf(&pane)->GetCurrentAlignment()));
    // From the frame's border inwards.
    note(BarFact::Order, {static_cast<int>(std::ranges::count(facts, BarFact::Order, &BarFact::kind))});
    note(BarFact::Visible, {pane.IsVisible(), tabbedBar && IsShown(&pane)});
    const CZavuPaneList tabs = tabbedBar ? tabbedBar->GetTabPanes() : CZavuPaneList();
    if (const CWnd* const other = tabs.FindIf([&pane](const CWnd* tab) { return tab != &pane; })) {
        note(BarFact::Neighbour, {other->GetDlgCtrlID()});
    }
    if (const Split split(&pane); split.node) {
        const auto [first, second] = split.node->GetWantedExtents();
        note(BarFact::Sizes, {split.block->GetWantedThickness().extent, first, second});
        const CZavuDockingControlBar* neighbour = split.GetNeighbour();
        if (neighbour && !tabbedBar) {
            // A tabbed bar without an id is known by a tab.
            const auto* const group = dynamic_cast<const CZavuBaseTabbedBar*>(neighbour);
            const CWnd* const tab = group ? group->GetTabPanes().GetHead() : nullptr;
            note(BarFact::Neighbour, {(tab ? tab : neighbour)->GetDlgCtrlID(), static_cast<int>(split.GetSide())});
        }
    }
}

}  // namespace

BarFacts DescribePanes(const CZavuDockManager& manager) {
    BarFacts facts;
    CZavuBarList panes;
    manager.GetControlBarList(panes, TRUE, RUNTIME_CLASS(CZavuDockingControlBar), TRUE);
    for (CZavuBaseControlBar* pane : panes) {
        // A group is known by its tabs, and a page is part of its bar.
        if (pane->GetDlgCtrlID() != -1 && !(dynamic_cast<CZavuDockingCBWrapper*>(pane) && pane->IsTabbed())) {
            DescribePane(static_cast<CZavuDockingControlBar&>(*pane), facts);
        }
    }
    std::ranges::sort(facts);
    return facts;
}

BarFacts DescribeToolBars(const CZavuDockManager& manager) {
    BarFacts facts;
    CZavuBarList bars;
    manager.GetControlBarList(bars, FALSE, RUNTIME_CLASS(CZavuControlBar));
    for (CZavuBaseControlBar* each : bars) {
        auto& bar = static_cast<CZavuControlBar&>(*each);
        if (dynamic_cast<CZavuDockingControlBar*>(each)) {
            continue;
        }
        Values values = DescribeRoom(bar, bar.GetCurrentAlignment());
        values[1] = bar.IsVisible();
        if (bar.pParentDockBar && bar.pDockBarRow) {
            bar.UpdateRecentDockedRect();
            const CPoint place = bar.recentDockInfo.GetRecentDockedRect(TRUE).TopLeft();
            values[2] = bar.pParentDockBar->GetRowIndex(bar.pDockBarRow);
            values[3] = bar.IsHorizontal() ? place.x : place.y;
            values[4] = bar.recentDockInfo.m_rectFloating.left;
            values[5] = bar.recentDockInfo.m_rectFloating.top;
        }
        facts.push_back({BarFact::ToolBar, bar.GetDlgCtrlID(), values});
    }
    std::ranges::sort(facts);
    return facts;
}

BarFacts GetChanges(const BarFacts& before, const BarFacts& now) {
    const auto isNew = [&before](const BarFact& fact) { return !std::ranges::binary_search(before, fact); };
    BarFacts changes;
    std::ranges::copy_if(now, std::back_inserter(changes), [&](const BarFact& fact) {
        // In another room, the pane's place there is new as well.
        return isNew(fact) || (fact.kind != BarFact::Visible && std::ranges::any_of(now, [&](const BarFact& other) {
                                   return other.kind == BarFact::Room && other.barId == fact.barId && isNew(other);
                               }));
    });
    return changes;
}

void Arrange(CZavuDockManager& manager, const BarFact& wanted) {
    const auto find = [&manager](int id) {
        return dynamic_cast<CZavuDockingControlBar*>(manager.FindBarByID(static_cast<UINT>(id), TRUE));
    };
    CZavuDockingControlBar* const pane = find(wanted.barId);
    if (!pane || std::ranges::binary_search(DescribePanes(manager), wanted)) {
        return;
    }
    const Values& values = wanted.values;
    const BOOL isVisible = pane->IsVisible();
    if (wanted.kind == BarFact::Room) {
        const auto side = static_cast<DWORD>(values[0]);
        const CRect floating(values[2], values[3], values[4], values[5]);
        pane->MoveInto(manager.GetDockSite());
        if (IsOneSide(side) ? !values[1] || !pane->SetAutoHideMode(TRUE, side, nullptr, FALSE)
                            : !IsSaneRect(floating) || !pane->FloatControlBar(floating)) {
            pane->ShowWindow(SW_SHOWNA);
            pane->DockToFrameWindow(IsOneSide(side) ? side : pane->recentDockInfo.m_dwAlignment);
        }
    } else if (wanted.kind == BarFact::Order) {
        if (const Split split(pane); values[0] == 0 && split.node && !pane->IsTabbed() && !split.GetNeighbour()) {
            const CRect size = ScreenRectOf(pane);
            pane->DockToFrameWindow(split.block->GetCurrentAlignment(), size, 1, nullptr, -1, TRUE);
        }
    } else if (wanted.kind == BarFact::Neighbour) {
        CZavuDockingControlBar* const other = find(values[0]);
        const auto side = static_cast<DWORD>(values[1]);
        const bool floats = pane->GetParentMiniFrame() != nullptr;
        if (!other || other == pane || pane->IsAutoHideMode() || other->IsAutoHideMode() ||
            floats != (other->GetParentMiniFrame() != nullptr) ||
            HolderOf(pane)->GetCurrentAlignment() != HolderOf(other)->GetCurrentAlignment()) {
            return;
        }
        if (floats || !IsOneSide(side)) {
            pane->DockToPane(other, kDockByCommand);
        } else {
            pane->DockNextToBar(HolderOf(other), side);
        }
    } else if (wanted.kind == BarFact::Visible) {
        pane->ShowControlBar(values[0], FALSE, values[1]);
    } else if (const Split split(pane); wanted.kind == BarFact::Sizes && split.node &&
                                        IsSaneRect({0, 0, values[0], values[1]}) && IsSaneRect({0, 0, 0, values[2]})) {
        split.block->SetWantedThickness({values[0], 0});
        split.node->SetWantedExtents({values[1], values[2]});
    }
    // Who has closed it finds it closed.
    CZavuDockingControlBar* const moved = find(wanted.barId);
    if (moved && !isVisible && wanted.kind != BarFact::Visible) {
        moved->ShowControlBar(FALSE, FALSE, FALSE);
    }
}

}  // namespace docking
