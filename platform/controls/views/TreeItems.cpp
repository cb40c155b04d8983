/*
 * Keeps the items as a linked tree in a pool of numbered slots, and beside it the order of the
 * rows on view. Inserting, detaching, expanding and sorting update both together, and they measure
 * a range of rows through LastShown while links, rows and state bits still describe it. Deleting
 * takes two steps: Detach cuts a subtree out, and Free later empties its slots for reuse. A fresh
 * generation number for each insertion keeps an old handle from matching the item that now has its
 * slot.
 */
#include "platform/controls/views/TreeItems.h"

#include <algorithm>

namespace controls {

namespace {

// The generation fills the upper half of a handle and the index the lower, so pointers have to be
// 64 bits wide: generation 5 in slot 3 gives 0x500000003.
constexpr int kIndexBits = 32;

}  // namespace

// The root has to be the first slot, because kRoot is 0. lastGeneration_ runs on, so handles given
// out before stay unknown.
void TreeItems::Clear() {
    items_.clear();
    free_.clear();
    rows_.Clear();
    items_.emplace_back().state = TVIS_EXPANDED;
}

TreeItems::Index TreeItems::Find(HTREEITEM handle) const {
    const auto number = reinterpret_cast<std::uintptr_t>(handle);
    const auto index = static_cast<Index>(number);
    const auto generation = static_cast<std::uint32_t>(number >> kIndexBits);
    const bool isKnown =
        generation != 0 && index < items_.size() && items_[index].generation == generation && !items_[index].isDetached;
    return isKnown ? index : kNone;
}

TreeItems::Index TreeItems::FindParent(HTREEITEM handle) const {
    return !handle || handle == TVI_ROOT ? kRoot : Find(handle);
}

HTREEITEM TreeItems::HandleOf(Index index) const {
    if (index == kNone || index == kRoot) {
        return nullptr;
    }
    return reinterpret_cast<HTREEITEM>(std::uintptr_t{items_[index].generation} << kIndexBits | index);
}

// ---- coming and going ----

TreeItems::Index TreeItems::Insert(Index parent, Index after) {
    if (free_.empty()) {
        free_.push_back(static_cast<Index>(items_.size()));
        items_.emplace_back();
    }
    const Index index = free_.back();
    free_.pop_back();
    items_[index].generation = ++lastGeneration_;
    items_[index].level = items_[parent].level + 1;
    // A first child goes right under its parent, a later one under the last shown row of its
    // sibling: with that sibling at row 4 and two rows below it, the result is 7. For the root
    // this relies on RowOf giving -1. If the parent's children are not shown, the number goes
    // unused.
    const int row = rows_.RowOf(after == kNone ? parent : LastShown(after)) + 1;
    Link(index, parent, after);
    if (ShowsChildren(parent)) {
        rows_.Insert(row, {&index, 1});
    }
    return index;
}

void TreeItems::Link(Index index, Index parent, Index after) {
    Item& item = items_[index];
    Item& above = items_[parent];
    item.parent = parent;
    item.previous = after;
    item.next = after == kNone ? above.firstChild : items_[after].next;
    (after == kNone ? above.firstChild : items_[after].next) = index;
    (item.next == kNone ? above.lastChild : items_[item.next].previous) = index;
}

std::vector<TreeItems::Index> TreeItems::Detach(Index index) {
    std::vector<Index> detached;
    const auto addChildren = [&](Index parent) {
        for (Index child = items_[parent].firstChild; child != kNone; child = items_[child].next) {
            detached.push_back(child);
        }
    };
    if (index == kRoot) {
        rows_.Clear();
        addChildren(kRoot);
        items_[kRoot].firstChild = kNone;
        items_[kRoot].lastChild = kNone;
    } else {
        if (const int row = rows_.RowOf(index); row >= 0) {
            // Both ends count: rows 4 to 7 are 7 - 4 + 1 = 4 rows.
            rows_.Erase(row, rows_.RowOf(LastShown(index)) - row + 1);
        }
        const Item& item = items_[index];
        (item.previous == kNone ? items_[item.parent].firstChild : items_[item.previous].next) = item.next;
        (item.next == kNone ? items_[item.parent].lastChild : items_[item.next].previous) = item.previous;
        detached.push_back(index);
    }
    // The list grows while it is walked, until the whole subtree is in it, so the loop goes by
    // index and asks for the size each time.
    for (std::size_t done = 0; done < detached.size(); ++done) {
        addChildren(detached[done]);
    }
    for (const Index gone : detached) {
        items_[gone].isDetached = true;
    }
    return detached;
}

void TreeItems::Free(const std::vector<Index>& detached) {
    for (const Index index : detached) {
        items_[index] = {};
    }
    // Reversed, because Insert takes slots from the back: the top item's slot is reused first.
    free_.insert(free_.end(), detached.rbegin(), detached.rend());
    if (Count() == 0) {
        Clear();
    }
}

// ---- rows ----

TreeItems::Index TreeItems::LastShown(Index index) const {
    while (ShowsChildren(index) && items_[index].lastChild != kNone) {
        index = items_[index].lastChild;
    }
    return index;
}

std::vector<TreeItems::Index> TreeItems::ShownBelow(Index index) const {
    std::vector<Index> shown;
    Index item = items_[index].firstChild;
    while (item != kNone) {
        shown.push_back(item);
        if (items_[item].IsExpanded() && items_[item].firstChild != kNone) {
            item = items_[item].firstChild;
            continue;
        }
        // Climbs until an ancestor has a next sibling, but no further than the starting item,
        // whose own siblings are not below it.
        while (item != index && items_[item].next == kNone) {
            item = items_[item].parent;
        }
        item = item == index ? kNone : items_[item].next;
    }
    return shown;
}

// An item counts as below itself.
bool TreeItems::IsBelow(Index index, Index ancestor) const {
    while (index != kNone && index != ancestor) {
        index = items_[index].parent;
    }
    return index == ancestor;
}

void TreeItems::SetExpanded(Index index, bool isExpanded) {
    Item& item = items_[index];
    if (item.IsExpanded() == isExpanded) {
        return;
    }
    const int row = rows_.RowOf(index);
    if (row < 0) {
        item.state ^= TVIS_EXPANDED;
    } else if (isExpanded) {
        item.state |= TVIS_EXPANDED;
        rows_.Insert(row + 1, ShownBelow(index));
    } else {
        // Has to come before the bit is cleared, or LastShown would stop at the item itself and no
        // row would go.
        rows_.Erase(row + 1, rows_.RowOf(LastShown(index)) - row);
        item.state &= ~TVIS_EXPANDED;
    }
}

void TreeItems::SortChildren(Index parent, const std::function<bool(const Item&, const Item&)>& isBefore) {
    std::vector<Index> children;
    for (Index child = items_[parent].firstChild; child != kNone; child = items_[child].next) {
        children.push_back(child);
    }
    std::ranges::stable_sort(children,
                             [&](Index first, Index second) { return isBefore(items_[first], items_[second]); });

    const bool isShown = ShowsChildren(parent);
    const int row = rows_.RowOf(parent) + 1;
    if (isShown) {
        rows_.Erase(row, rows_.RowOf(LastShown(parent)) + 1 - row);
    }
    // Emptied first, since Link would take a leftover firstChild for the next sibling of the first
    // one linked. Each child is then appended and brings its own subtree along.
    items_[parent].firstChild = kNone;
    items_[parent].lastChild = kNone;
    for (const Index child : children) {
        Link(child, parent, items_[parent].lastChild);
    }
    if (isShown) {
        rows_.Insert(row, ShownBelow(parent));
    }
}

}  // namespace controls
