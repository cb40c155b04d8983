#pragma once

#include <cstdint>
#include <span>
#include <utility>
#include <vector>

namespace controls {

/// The rows of a list that grows and shrinks anywhere. An item's row, a row's item and the widest of all are found in
/// logarithmic time. Items are small numbers that the caller gives out.
///
/// A balanced tree in the order of the rows, in which each node counts what lies below it.
class RowOrder {
public:
    using Item = std::uint32_t;
    static constexpr Item kNone = 0xFFFFFFFF;

    int Count() const { return CountOf(root_); }
    bool Contains(Item item) const { return item < nodes_.size() && nodes_[item].count > 0; }
    /// -1 for an item that has no row.
    int RowOf(Item item) const;
    /// kNone outside of the rows.
    Item At(int row) const;
    /// Puts items that have no row yet before this row, in their order.
    void Insert(int row, std::span<const Item> items);
    void Erase(int row, int count);
    void Clear();

    /// Counts while the item has a row, and is kept while it has none.
    void SetWidth(Item item, int width);
    int Widest() const { return root_ == kNone ? 0 : nodes_[root_].widest; }

private:
    struct Node {
        Item up = kNone;
        Item left = kNone;
        Item right = kNone;
        int count = 0;  ///< itself and all below; 0: it has no row
        int width = 0;
        int widest = 0;  ///< of itself and all below
    };

    void MakeRoom(Item item);
    int CountOf(Item item) const { return item == kNone ? 0 : nodes_[item].count; }
    void Update(Item item);
    void SetRoot(Item item);
    Item Build(std::span<const Item> items);
    /// The first `count` rows, and the rest.
    std::pair<Item, Item> Split(Item item, int count);
    Item Join(Item first, Item second);
    void Forget(Item item);

    std::vector<Node> nodes_;
    Item root_ = kNone;
    std::uint32_t dice_ = 1;
};

}  // namespace controls
