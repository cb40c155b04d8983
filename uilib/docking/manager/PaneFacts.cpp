#include "uilib/docking/manager/PaneFacts.h"

#include <algorithm>

#include "platform/app/frames/FrameWnd.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/floating/MultiMiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/panes/DockingCBWrapper.h"
#include "uilib/docking/tree/BarContainer.h"
#include "uilib/docking/tree/BarContainerManager.h"
#include "uilib/docking/tree/Slider.h"
#include "uilib/foundation/WindowPlacement.h"
#include "uilib/foundation/settings/SavedScale.h"
#include "uilib/foundation/settings/StoredRect.h"
#include "uilib/tabs/BaseTabWnd.h"

namespace docking {

namespace {

using Pane = CZavuDockingControlBar;
using Values = std::array<int, 6>;

PaneFacts Without(const PaneFacts& facts, const PaneFacts& others) {
    PaneFacts rest;
    std::ranges::set_difference(facts, others, std::back_inserter(rest));
    return rest;
}

/// Whatever `facts` say of what `others` tell, too, goes.
PaneFacts WithoutSubjects(PaneFacts facts, const PaneFacts& others) {
    std::erase_if(facts, [&others](const PaneFact& fact) {
        return std::ranges::any_of(
            others, [&fact](const PaneFact& other) { return other.kind == fact.kind && other.paneId == fact.paneId; });
    });
    return facts;
}

PaneFacts Add(const PaneFacts& facts, const PaneFacts& changes) {
    PaneFacts all = WithoutSubjects(facts, changes);
    all.insert(all.end(), changes.begin(), changes.end());
    std::ranges::sort(all);
    return all;
}

/// In a room of its own it can be put there again. How panes lie beside each other takes a whole layout.
bool LiesBesideOthers(const PaneFact& moved, const PaneFacts& present) {
    const bool isDocked = moved.values[0] != 0 && moved.values[1] == 0;
    const auto hasSameRoom = [&moved](const PaneFact& fact) {
        return fact.kind == PaneFact::Room && fact.paneId != moved.paneId && fact.values == moved.values;
    };
    return moved.kind == PaneFact::Before ||
           (moved.kind == PaneFact::Room && (isDocked || std::ranges::any_of(present, hasSameRoom)));
}

/// The pane itself, or the tabbed bar that it is in.
Pane* HolderOf(Pane* pane) {
    Pane* const tabbedBar = pane->GetParentTabbedBar();
    return tabbedBar ? tabbedBar : pane;
}

/// Where a pane is in the block at its edge of the frame, or in its floating frame.
struct Split {
    CZavuSlider* block = nullptr;       ///< null: it isn't docked
    CZavuBarContainer* node = nullptr;  ///< null: it lies beside nothing
    int neighbourId = 0;                ///< 0: nothing, or a split block

    explicit Split(Pane* pane)
        : block(pane->GetParentMiniFrame() || pane->IsAutoHideMode() ? nullptr : HolderOf(pane)->GetDefaultSlider()) {
        auto* const frame = dynamic_cast<CZavuMultiMiniFrameWnd*>(pane->GetParentMiniFrame());
        BOOL isFirst = FALSE;
        if (const CZavuBarContainerManager* const tree = frame   ? &frame->GetContainerManager()
                                                         : block ? block->GetContainerManager()
                                                                 : nullptr) {
            node = tree->FindContainer(HolderOf(pane), isFirst);
        }
        if (const CWnd* const neighbour = node ? node->GetBar(!isFirst) : nullptr) {
            neighbourId = neighbour->GetDlgCtrlID();
        }
    }
};

/// Who has put a pane away at the edge has not closed it.
bool IsOpen(const Pane* pane) {
    return pane->IsVisible() || (pane->IsAutoHideMode() && !pane->CanHideAutoHideBar());
}

/// The side of the frame and whether it is hidden there, or the place of its floating frame.
Values DescribeRoom(Pane* pane) {
    if (const CZavuMiniFrameWnd* const frame = pane->GetParentMiniFrame()) {
        const CRect rect = frame->GetRectToSave();
        return {0, 0, rect.left, rect.top, rect.right, rect.bottom};
    }
    return {static_cast<int>(HolderOf(pane)->GetCurrentAlignment()), pane->IsAutoHideMode()};
}

void DescribeTab(Pane& pane, PaneFacts& facts) {
    const CZavuBaseTabbedBar* const group = pane.GetParentTabbedBar();
    const CZavuBaseTabWnd* const tabs = group ? group->GetTabWnd() : nullptr;
    const int tab = tabs ? tabs->GetTabFromHwnd(pane.m_hWnd) : -1;
    if (tab < 0) {
        return;
    }
    const int id = pane.GetDlgCtrlID();
    if (IsShown(&pane)) {
        facts.push_back({PaneFact::Front, group->GetTabPanes().GetHead()->GetDlgCtrlID(), {id}});
    }
    for (int later = tab + 1; later < tabs->GetTabCount(); ++later) {
        facts.push_back({PaneFact::Before, id, {tabs->GetTabWnd(later)->GetDlgCtrlID()}});
    }
}

/// `there`: a pane that has the same room.
void MoveTo(Pane& pane, const Values& room, Pane* there) {
    const auto side = static_cast<DWORD>(room[0]);
    const CRect floating(room[2], room[3], room[4], room[5]);
    pane.MoveInto(pane.GetDockSite());
    bool isThere = false;
    if (IsOneSide(side) || !IsSaneRect(floating)) {
        isThere = room[1] && pane.SetAutoHideMode(TRUE, side, nullptr, FALSE);
    } else {
        // Of two frames at the same place, nobody would see the lower one.
        isThere =
            (there && pane.DockToPane(there, kDockByCommand)) || pane.FloatControlBar(CZavuKeptPlace().Open(floating));
    }
    if (!isThere) {
        pane.ShowWindow(SW_SHOWNA);
        pane.DockToFrameWindow(IsOneSide(side) ? side : pane.recentDockInfo.m_dwAlignment);
    }
}

}  // namespace

PanesToStore Merge(const KnownPanes& known, const PaneFacts& present, const StoredPanes& stored) {
    const bool isNews = stored.revision != known.revision && !stored.all.empty();
    const PaneFacts own = Without(present, known.own);
    const int revision = stored.revision + !own.empty();
    const bool isArrangedHere =
        std::ranges::any_of(own, [&present](const PaneFact& fact) { return LiesBesideOthers(fact, present); });
    if (isNews && !isArrangedHere) {
        return {true, {revision, Add(stored.all, own), Add(stored.changes, own)}};
    }
    PaneFacts changes = WithoutSubjects(Without(stored.all, known.stored), own);
    std::erase_if(changes, [](const PaneFact& fact) { return fact.kind > PaneFact::Front; });
    return {false, {revision, Add(present, changes), changes}};
}

PaneFacts DescribePanes(const CZavuDockManager& manager) {
    PaneFacts facts;
    CZavuBarList bars;
    manager.GetControlBarList(bars, TRUE, RUNTIME_CLASS(CZavuDockingControlBar), TRUE);
    for (CZavuBaseControlBar* bar : bars) {
        auto* const pane = static_cast<Pane*>(bar);
        const int id = pane->GetDlgCtrlID();
        // A group is known by its tabs, and a page is part of its bar.
        if (id == -1 || (dynamic_cast<CZavuDockingCBWrapper*>(pane) && pane->IsTabbed())) {
            continue;
        }
        facts.push_back({PaneFact::Room, id, DescribeRoom(pane)});
        facts.push_back({PaneFact::Visible, id, {IsOpen(pane)}});
        if (const Split split(pane); split.node) {
            const int thickness = split.block ? split.block->GetWantedThickness().extent : 0;
            const auto [first, second] = split.node->GetWantedExtents();
            facts.push_back({PaneFact::Sizes, id, {thickness, first, second, split.neighbourId}});
        }
        DescribeTab(*pane, facts);
    }
    std::ranges::sort(facts);
    return facts;
}

void MakeTrue(CZavuDockManager& manager, const PaneFact& wanted) {
    const auto find = [&manager](int id) {
        return dynamic_cast<Pane*>(manager.FindBarByID(static_cast<UINT>(id), TRUE));
    };
    Pane* const pane = find(wanted.paneId);
    const PaneFacts present = DescribePanes(manager);
    if (!pane || std::ranges::binary_search(present, wanted)) {
        return;
    }
    const Values& values = wanted.values;
    if (wanted.kind == PaneFact::Room) {
        const bool isOpen = IsOpen(pane);
        const auto there = std::ranges::find_if(
            present, [&values](const PaneFact& fact) { return fact.kind == PaneFact::Room && fact.values == values; });
        MoveTo(*pane, values, there == present.end() ? nullptr : find(there->paneId));
        // Who has closed it finds it closed.
        if (Pane* const moved = find(wanted.paneId); moved && !isOpen) {
            moved->ShowControlBar(FALSE, FALSE, FALSE);
        }
    } else if (wanted.kind == PaneFact::Visible) {
        pane->ShowControlBar(values[0], FALSE, FALSE);
    } else if (wanted.kind == PaneFact::Front) {
        Pane* const front = find(values[0]);
        if (front && front->GetParentTabbedBar() && front->IsVisible()) {
            front->ShowControlBar(TRUE, FALSE, TRUE);
        }
    } else if (const Split split(pane); wanted.kind == PaneFact::Sizes && split.node &&
                                        IsSaneRect({0, 0, values[0], values[1]}) && IsSaneRect({0, 0, 0, values[2]})) {
        if (split.block) {
            split.block->SetWantedThickness({values[0], 0});
        }
        if (split.neighbourId == values[3]) {
            split.node->SetWantedExtents({values[1], values[2]});
        }
    }
}

PaneFact Convert(PaneFact fact, const CZavuSavedScale& scale) {
    Values& values = fact.values;
    if (fact.kind == PaneFact::Room) {
        const CRect rect = scale.ConvertSize({values[2], values[3], values[4], values[5]});
        values[4] = rect.right;
        values[5] = rect.bottom;
    } else if (fact.kind == PaneFact::Sizes) {
        std::ranges::transform(values.begin(), values.begin() + 3, values.begin(),
                               [&scale](int length) { return scale.Convert(length); });
    }
    return fact;
}

}  // namespace docking
