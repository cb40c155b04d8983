/*
 * The arrangement of panes and toolbars is turned into lists of small facts, each a kind, a bar ID
 * and six numbers whose meaning depends on the kind. DescribePanes and DescribeToolBars read the
 * live layout, GetChanges, GetAddedChanges and Add compare and combine such lists, and Arrange
 * applies one fact to the live panes. The lists must be sorted wherever they are searched:
 * GetChanges relies on that for its first list, and Arrange for what DescribePanes returns. What
 * one function writes into the numbers, MoveTo, Convert and Arrange read by index, so they have to
 * be changed together.
 */
#include "uilib/docking/manager/BarFacts.h"

#include <algorithm>

#include "platform/app/frames/FrameWnd.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/autohide/AutoHideToolBar.h"
#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/floating/MultiMiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/panes/DockingCBWrapper.h"
#include "uilib/docking/tree/BarContainer.h"
#include "uilib/docking/tree/BarContainerManager.h"
#include "uilib/docking/tree/Slider.h"
#include "uilib/foundation/settings/SavedScale.h"
#include "uilib/foundation/settings/StoredRect.h"

namespace docking {

namespace {

using Values = std::array<int, 6>;

// The values are left out on purpose, so a newer fact can be matched with the one it replaces. A
// bar may have several Beside facts, and these all count as the same thing.
bool IsOfSameThing(const BarFact& one, const BarFact& other) {
    return one.kind == other.kind && one.barId == other.barId;
}

/// The pane itself, or the tabbed bar that it is in.
CZavuDockingControlBar* HolderOf(CZavuDockingControlBar* pane) {
    // The layout trees are searched for the tabbed bar and not for its tabs, so lookups go through
    // this function.
    CZavuDockingControlBar* const tabbedBar = pane->GetParentTabbedBar();
    return tabbedBar ? tabbedBar : pane;
}

/// Where a pane is in the block at its edge of the frame, or in its floating frame.
struct Split {
    CZavuSlider* block = nullptr;       ///< null: it isn't docked
    CZavuBarContainer* node = nullptr;  ///< null: it lies beside nothing
    // Whether the pane, or after GoUp the part that contains it, is the first half of the node.
    BOOL isFirst = FALSE;

    explicit Split(CZavuDockingControlBar* pane) {
        auto* const frame = dynamic_cast<CZavuMultiMiniFrameWnd*>(pane->GetParentMiniFrame());
        // A floating or auto-hidden pane gets no block. A floating one still gets a node, from its
        // frame's own tree; an auto-hidden one gets neither.
        block = pane->GetParentMiniFrame() || pane->IsAutoHideMode() ? nullptr : HolderOf(pane)->GetDefaultSlider();
        if (CZavuBarContainerManager* const tree = frame   ? &frame->GetContainerManager()
                                                   : block ? block->GetContainerManager()
                                                           : nullptr) {
            node = tree->FindContainer(HolderOf(pane), isFirst);
        }
    }
    /// 0: nothing, or a split block.
    int GetNeighbourId() const {
        // The node must not be null here; callers test it first.
        const CWnd* const neighbour = node->GetBar(!isFirst);
        return neighbour ? neighbour->GetDlgCtrlID() : 0;
    }
    void GoUp() {
        CZavuBarContainer* const parent = node->GetParentContainer();
        // Worked out before the node is replaced, as it compares the old node with the parent's
        // first half. Above the root the node becomes null, which ends the loops in Compare.
        isFirst = parent && parent->GetSubContainer(TRUE) == node;
        node = parent;
    }
};

enum Relation : int { Apart, AsTab, AtSameEdge, Left, Right, Above, Below };

/// How a pane lies to another one. Where further panes leave, that stays the same.
Relation Compare(CZavuDockingControlBar* pane, CZavuDockingControlBar* other) {
    if (HolderOf(pane) == HolderOf(other)) {
        return AsTab;
    }
    const Split of(other);
    // Both panes climb towards the root, and the first common node is the lowest one, where they
    // lie in different halves. Say a horizontal root holds A first and then a vertical node with B
    // and C. B and C meet in the inner node, so B is Left of C. B and A meet only at the root,
    // where B's part is second, so B is Below A.
    for (Split own(pane); own.node; own.GoUp()) {
        for (Split outer = of; outer.node; outer.GoUp()) {
            if (outer.node == own.node) {
                return own.node->IsHorizontal() ? (own.isFirst ? Above : Below) : (own.isFirst ? Left : Right);
            }
        }
    }
    // Without a common node the panes lie in different blocks or in none. A floating or
    // auto-hidden pane has a null block and ends up as Apart.
    const CZavuSlider* const block = Split(pane).block;
    return block && of.block && block->GetCurrentAlignment() == of.block->GetCurrentAlignment() ? AtSameEdge : Apart;
}

/// Of a bar in a floating frame, that frame's place.
Values DescribeRoom(const CZavuControlBar& bar, DWORD side) {
    const CZavuMiniFrameWnd* const frame = bar.GetParentMiniFrame();
    const CRect rect = frame ? frame->GetRectToSave() : CRect();
    // A pane docked with side s gives {s, 0, 0, 0, 0, 0}, one floating from (100, 100) to (400,
    // 300) gives {0, 0, 100, 100, 400, 300}. All panes docked at one edge thus have equal values.
    // MoveTo takes the side 0 as floating.
    return {frame ? 0 : static_cast<int>(side), bar.IsAutoHideMode(), rect.left, rect.top, rect.right, rect.bottom};
}

void DescribePane(CZavuDockingControlBar& pane, BarFacts& facts) {
    const auto note = [&](BarFact::Kind kind, const Values& values) {
        facts.push_back({kind, pane.GetDlgCtrlID(), values});
    };
    note(BarFact::Room, DescribeRoom(pane, HolderOf(&pane)->GetCurrentAlignment()));
    note(BarFact::Visible, {pane.IsVisible()});
    // The fact is filed under the group's first tab, and the tab that shows supplies the value.
    // With tabs 10, 11 and 12 and 11 in front, it is Front, 10, {11}.
    if (const CZavuBaseTabbedBar* const group = pane.GetParentTabbedBar(); group && IsShown(&pane)) {
        const CWnd* const first = group->GetTabPanes().GetHead();
        facts.push_back({BarFact::Front, first->GetDlgCtrlID(), {pane.GetDlgCtrlID()}});
    }
    const Split split(&pane);
    if (split.block && split.node) {
        const auto [first, second] = split.node->GetWantedExtents();
        // The order matters to Convert and Arrange: thickness of the block, the two extents in the
        // node, then the neighbour's ID. Floating panes have no block and so no such fact.
        note(BarFact::Sizes, {split.block->GetWantedThickness().extent, first, second, split.GetNeighbourId()});
    }
    if (const CZavuAutoHideToolBar* const toolBar = pane.GetAutoHideToolBar();
        toolBar && !(toolBar->bFirstInGroup && toolBar->bLastInGroup)) {
        // The empty values tell no neighbour, but the fact alone makes CanBeDoneAgain refuse a
        // change that brings a pane into a shared auto-hide group.
        note(BarFact::Beside, {});
    }
}

/// `there`: a pane that has the same room.
void MoveTo(CZavuDockingControlBar& pane, const Values& room, CZavuDockingControlBar* there) {
    const auto side = static_cast<DWORD>(room[0]);
    const CRect floating(room[2], room[3], room[4], room[5]);
    // The pane leaves its present place first, so each of the attempts below starts from the dock
    // site.
    pane.MoveInto(pane.GetDockSite());
    bool isThere = false;
    if (IsOneSide(side)) {
        // For a pane that is to be docked normally, this stays false, and the docking at the end
        // does the work.
        isThere = room[1] && pane.SetAutoHideMode(TRUE, side, nullptr, FALSE);
    } else {
        // Of two frames at the same place, nobody would see the lower one.
        isThere = (there && pane.DockToPane(there, kDockByCommand)) ||
                  (IsSaneRect(floating) && pane.FloatControlBar(floating));
    }
    // Also the way out when hiding or floating failed: the pane is docked at the wanted side or,
    // if the room names none, at the one it remembers.
    if (!isThere) {
        pane.ShowWindow(SW_SHOWNA);
        pane.DockToFrameWindow(IsOneSide(side) ? side : pane.recentDockInfo.m_dwAlignment);
    }
}

}  // namespace

BarFacts DescribePanes(const CZavuDockManager& manager) {
    BarFacts facts;
    CZavuBarList bars;
    manager.GetControlBarList(bars, TRUE, RUNTIME_CLASS(CZavuDockingControlBar), TRUE);
    std::vector<CZavuDockingControlBar*> panes;
    for (CZavuBaseControlBar* bar : bars) {
        // A group is known by its tabs, and a page is part of its bar.
        if (bar->GetDlgCtrlID() != -1 && !(dynamic_cast<CZavuDockingCBWrapper*>(bar) && bar->IsTabbed())) {
            panes.push_back(static_cast<CZavuDockingControlBar*>(bar));
        }
    }
    for (CZavuDockingControlBar* const pane : panes) {
        DescribePane(*pane, facts);
        // They come from the frame's border inwards.
        bool isFurtherIn = true;
        // AtSameEdge is noted only for panes that come earlier in the list, so each pair has it
        // once: of A, B and C in separate blocks, B notes A, and C notes A and B. The other
        // relations are noted from both sides, such as Left for one and Right for the other.
        for (CZavuDockingControlBar* const other : panes) {
            if (other == pane) {
                isFurtherIn = false;
            } else if (const Relation how = Compare(pane, other); how != Apart && (how != AtSameEdge || isFurtherIn)) {
                facts.push_back({BarFact::Beside, pane->GetDlgCtrlID(), {other->GetDlgCtrlID(), how}});
            }
        }
    }
    // Needed by the binary searches in GetChanges and Arrange.
    std::ranges::sort(facts);
    return facts;
}

BarFacts DescribeToolBars(const CZavuDockManager& manager) {
    BarFacts facts;
    CZavuBarList bars;
    manager.GetControlBarList(bars, FALSE, RUNTIME_CLASS(CZavuControlBar));
    for (CZavuBaseControlBar* bar : bars) {
        if (!dynamic_cast<CZavuDockingControlBar*>(bar)) {
            facts.push_back(DescribeToolBar(static_cast<CZavuControlBar&>(*bar)));
        }
    }
    std::ranges::sort(facts);
    return facts;
}

BarFact DescribeToolBar(CZavuControlBar& bar) {
    Values values = DescribeRoom(bar, bar.GetCurrentAlignment());
    // Toolbars use this position for their visibility, where panes have the auto-hide state.
    values[1] = bar.IsVisible();
    if (bar.pParentDockBar && bar.pDockBarRow) {
        // Has to come before the rectangle is read, or the place would be that of an earlier
        // layout.
        bar.UpdateRecentDockedRect();
        const CPoint place = bar.recentDockInfo.GetRecentDockedRect(TRUE).TopLeft();
        // A docked toolbar has no frame rectangle, so the four numbers are used anew: row,
        // position along the row, and the corner where it last floated. A horizontal one in row 1
        // at x = 240 that last floated at (50, 60) gets 1, 240, 50, 60.
        values[2] = bar.pParentDockBar->GetRowIndex(bar.pDockBarRow);
        values[3] = bar.IsHorizontal() ? place.x : place.y;
        values[4] = bar.recentDockInfo.m_rectFloating.left;
        values[5] = bar.recentDockInfo.m_rectFloating.top;
    }
    return {BarFact::ToolBar, bar.GetDlgCtrlID(), values};
}

BarFacts GetChanges(const BarFacts& before, const BarFacts& now) {
    const auto isNew = [&before](const BarFact& fact) { return !std::ranges::binary_search(before, fact); };
    BarFacts changes;
    // If pane 10 moves to another edge along with its tab neighbour 11, their Beside fact is
    // unchanged but still belongs to the move, so it is copied too. Visibility doesn't depend on
    // the room and counts only when it is new itself.
    std::ranges::copy_if(now, std::back_inserter(changes), [&](const BarFact& fact) {
        // In another room, the pane's place there is new as well.
        return isNew(fact) || (fact.kind != BarFact::Visible && std::ranges::any_of(now, [&](const BarFact& other) {
                                   return other.kind == BarFact::Room && other.barId == fact.barId && isNew(other);
                               }));
    });
    return changes;
}

bool CanBeDoneAgain(const BarFacts& changes) {
    // Arrange has no branch for Beside, so changes that contain such a fact cannot be reproduced
    // from the list.
    return std::ranges::find(changes, BarFact::Beside, &BarFact::kind) == changes.end();
}

BarFacts GetAddedChanges(const BarFacts& others, const BarFacts& own) {
    BarFacts added;
    std::ranges::copy_if(others, std::back_inserter(added), [&](const BarFact& fact) {
        // The bar's own new room, if it has moved. Without one, it cannot have moved together with
        // others.
        const auto room = std::ranges::find_if(
            others, [&fact](const BarFact& other) { return other.kind == BarFact::Room && other.barId == fact.barId; });
        // Panes that went to one place together may lie there in any way.
        const bool isTogether =
            room != others.end() && !room->values[1] && std::ranges::any_of(others, [&room](const BarFact& other) {
                return other.kind == BarFact::Room && other.barId != room->barId && other.values == room->values;
            });
        // If panes 10 and 11 both went to the right edge, only their visibility is taken over. A
        // fact of a kind that the own changes already have for this bar is dropped, whatever its
        // values, so the own change wins.
        return fact.kind != BarFact::Beside && (fact.kind == BarFact::Visible || !isTogether) &&
               std::ranges::none_of(own, [&fact](const BarFact& other) { return IsOfSameThing(fact, other); });
    });
    return added;
}

BarFacts Add(BarFacts facts, const BarFacts& changes) {
    // Everything of the same kind and bar goes, not just equal facts: a single new Beside fact
    // removes all the former ones of that pane.
    std::erase_if(facts, [&changes](const BarFact& former) {
        return std::ranges::any_of(changes, [&former](const BarFact& fact) { return IsOfSameThing(former, fact); });
    });
    facts.insert(facts.end(), changes.begin(), changes.end());
    // The changes were appended at the end, so the order has to be restored for later searches.
    std::ranges::sort(facts);
    return facts;
}

BarFact Convert(BarFact fact, const CZavuSavedScale& scale) {
    Values& values = fact.values;
    if (fact.kind == BarFact::Room) {
        const CRect rect = scale.ConvertSize({values[2], values[3], values[4], values[5]});
        // Only the right and bottom edges are taken from the converted rectangle; the saved top
        // left corner stays.
        values[4] = rect.right;
        values[5] = rect.bottom;
    } else if (fact.kind == BarFact::Sizes) {
        // The first three values are lengths. The fourth is the neighbour's ID and must not be
        // scaled.
        std::ranges::transform(values.begin(), values.begin() + 3, values.begin(),
                               [&scale](int length) { return scale.Convert(length); });
    }
    return fact;
}

void Arrange(CZavuDockManager& manager, const BarFact& wanted) {
    const auto find = [&manager](int id) {
        return dynamic_cast<CZavuDockingControlBar*>(manager.FindBarByID(static_cast<UINT>(id), TRUE));
    };
    CZavuDockingControlBar* const pane = find(wanted.barId);
    const BarFacts present = DescribePanes(manager);
    // A fact that already holds changes nothing, which spares the pane a needless move. A bar that
    // is gone, or is no docking pane, is passed over.
    if (!pane || std::ranges::binary_search(present, wanted)) {
        return;
    }
    const Values& values = wanted.values;
    if (wanted.kind == BarFact::Room) {
        const BOOL isVisible = pane->IsVisible();
        // This can't find the pane itself: had it this room already, the search above would have
        // ended the call.
        const auto there = std::ranges::find_if(
            present, [&values](const BarFact& fact) { return fact.kind == BarFact::Room && fact.values == values; });
        MoveTo(*pane, values, there == present.end() ? nullptr : find(there->barId));
        // Who has closed it finds it closed.
        if (CZavuDockingControlBar* const moved = find(wanted.barId); moved && !isVisible) {
            moved->ShowControlBar(FALSE, FALSE, FALSE);
        }
    } else if (wanted.kind == BarFact::Visible) {
        pane->ShowControlBar(values[0], FALSE, FALSE);
    } else if (wanted.kind == BarFact::Front) {
        CZavuDockingControlBar* const front = find(values[0]);
        // Showing a tab that has been closed would open it again, and one that has left its group
        // has nothing to come in front of.
        if (front && front->GetParentTabbedBar() && front->IsVisible()) {
            front->ShowControlBar(TRUE, FALSE, TRUE);
        }
    } else if (const Split split(pane); wanted.kind == BarFact::Sizes && split.block && split.node &&
                                        IsSaneRect({0, 0, values[0], values[1]}) && IsSaneRect({0, 0, 0, values[2]})) {
        split.block->SetWantedThickness({values[0], 0});
        // The two extents make sense only beside the same neighbour. From {200, 300, 150, 11} the
        // thickness 200 is applied in any case, but 300 and 150 only while bar 11 still lies in
        // the other half.
        if (split.GetNeighbourId() == values[3]) {
            split.node->SetWantedExtents({values[1], values[2]});
        }
    }
}

}  // namespace docking
