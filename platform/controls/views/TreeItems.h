#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "platform/base/text/String.h"
#include "platform/controls/common/RowOrder.h"
#include "platform/controls/views/TreeMessages.h"

namespace controls {

/// The items of a tree view, and which of them stand in rows because nothing above them is collapsed.
///
/// Handles name an item of one generation: that of a deleted item is recognised, never followed.
class TreeItems {
public:
    using Index = RowOrder::Item;
    static constexpr Index kNone = RowOrder::kNone;
    /// The parent of all top-level items, itself never shown.
    static constexpr Index kRoot = 0;

    struct Item {
        CString text;
        LPARAM data = 0;
        int image = 0;
        int selectedImage = 0;
        UINT state = 0;  ///< TVIS_ bits
        int announcedChildren = 0;
        int textWidth = 0;
        int level = -1;
        std::uint32_t generation = 0;  ///< 0: there is no such item
        bool isDetached = false;
        Index parent = kNone;
        Index previous = kNone;
        Index next = kNone;
        Index firstChild = kNone;
        Index lastChild = kNone;

        bool IsExpanded() const { return (state & TVIS_EXPANDED) != 0; }
        bool HasButton() const { return firstChild != kNone || announcedChildren > 0; }
    };

    TreeItems() { Clear(); }

    Item& operator[](Index index) { return items_[index]; }
    const Item& operator[](Index index) const { return items_[index]; }
    /// kNone for null and for handles of items that are gone.
    Index Find(HTREEITEM handle) const;
    /// The same, but null and TVI_ROOT stand for the root.
    Index FindParent(HTREEITEM handle) const;
    HTREEITEM HandleOf(Index index) const;
    int Count() const { return static_cast<int>(items_.size() - free_.size()) - 1; }

    /// Behind this sibling; kNone: as the first one.
    Index Insert(Index parent, Index after);
    /// Takes an item and all below it out of the tree; with kRoot, all there are. Their values can still be read until
    /// they are freed; their handles are unknown at once.
    std::vector<Index> Detach(Index index);
    void Free(const std::vector<Index>& detached);

    void SetExpanded(Index index, bool isExpanded);
    void SortChildren(Index parent, const std::function<bool(const Item&, const Item&)>& isBefore);

    const RowOrder& Rows() const { return rows_; }
    void SetWidth(Index index, int width) { rows_.SetWidth(index, width); }
    /// In the order of rows, without what is collapsed.
    std::vector<Index> ShownBelow(Index index) const;
    bool IsBelow(Index index, Index ancestor) const;

private:
    void Clear();
    bool ShowsChildren(Index index) const {
        return index == kRoot || (rows_.Contains(index) && items_[index].IsExpanded());
    }
    /// The last row that belongs to the item, its own if it has no children to be seen.
    Index LastShown(Index index) const;
    void Link(Index index, Index parent, Index after);

    std::deque<Item> items_;  // never moves its elements
    std::vector<Index> free_;
    std::uint32_t lastGeneration_ = 0;
    RowOrder rows_;
};

}  // namespace controls
