/*
 * Keeps rows in a binary tree whose order is the order of the rows; no row number is stored, each
 * follows from the counts of subtrees. Nodes lie in a vector indexed by item and link by index, so
 * the links survive its growth. Insert and Erase cut the tree with Split and put the pieces
 * together with Join. Both call Update on the way back up, which renews counts, widths and the
 * children's upward links, and SetRoot finally clears the root's own.
 */
#include "platform/controls/common/RowOrder.h"

#include <algorithm>

namespace controls {

int RowOrder::RowOf(Item item) const {
    if (!Contains(item)) {
        return -1;
    }
    // Starts with the rows below the item on its left. On the way up, each step from a right child
    // adds the parent and all on the parent's left.
    int row = CountOf(nodes_[item].left);
    for (Item up = nodes_[item].up; up != kNone; item = up, up = nodes_[item].up) {
        if (nodes_[up].right == item) {
            row += CountOf(nodes_[up].left) + 1;
        }
    }
    return row;
}

RowOrder::Item RowOrder::At(int row) const {
    Item item = row < 0 || row >= Count() ? kNone : root_;
    while (item != kNone) {
        const int before = CountOf(nodes_[item].left);
        if (row == before) {
            break;
        }
        if (row < before) {
            item = nodes_[item].left;
        } else {
            // Rows are counted anew within the right subtree: row 5 with 3 before the node becomes
            // row 1 there.
            row -= before + 1;
            item = nodes_[item].right;
        }
    }
    return item;
}

void RowOrder::Insert(int row, std::span<const Item> items) {
    if (items.empty()) {
        return;
    }
    // Must come before the tree is touched, since Build indexes the nodes unchecked. A row past
    // the end appends, a negative one puts the items in front.
    MakeRoom(*std::ranges::max_element(items));
    const auto [before, after] = Split(root_, row);
    SetRoot(Join(Join(before, Build(items)), after));
}

void RowOrder::Erase(int row, int count) {
    const auto [before, rest] = Split(root_, row);
    const auto [erased, after] = Split(rest, count);
    // Sets the counts to 0, by which Contains knows that these items have no row. A count past the
    // end erases up to the end.
    Forget(erased);
    SetRoot(Join(before, after));
}

// Forgets the widths too, which Erase keeps.
void RowOrder::Clear() {
    nodes_.clear();
    root_ = kNone;
}

void RowOrder::MakeRoom(Item item) {
    if (item >= nodes_.size()) {
        // At least doubling keeps the growth cheap when items come one by one.
        nodes_.resize(std::max(std::size_t{item} + 1, nodes_.size() * 2));
    }
}

void RowOrder::SetWidth(Item item, int width) {
    MakeRoom(item);
    nodes_[item].width = width;
    // For an item without a row the loop ends at once, and the width waits for its insertion.
    // Otherwise it runs up to the root, whose upward link is kNone.
    for (; Contains(item); item = nodes_[item].up) {
        Update(item);
    }
}

// Relies on the children being up to date, so changes are worked from below upwards.
void RowOrder::Update(Item item) {
    Node& node = nodes_[item];
    node.count = 1;
    node.widest = node.width;
    for (const Item child : {node.left, node.right}) {
        if (child != kNone) {
            nodes_[child].up = item;
            node.count += nodes_[child].count;
            node.widest = std::max(node.widest, nodes_[child].widest);
        }
    }
}

void RowOrder::SetRoot(Item item) {
    root_ = item;
    if (item != kNone) {
        nodes_[item].up = kNone;
    }
}

RowOrder::Item RowOrder::Build(std::span<const Item> items) {
    if (items.empty()) {
        return kNone;
    }
    // The middle item becomes the root, which gives the lowest tree: of 5 items the third, with
    // two on each side.
    const std::size_t middle = items.size() / 2;
    const Item item = items[middle];
    nodes_[item].left = Build(items.first(middle));
    nodes_[item].right = Build(items.subspan(middle + 1));
    Update(item);
    return item;
}

std::pair<RowOrder::Item, RowOrder::Item> RowOrder::Split(Item item, int count) {
    if (item == kNone) {
        return {kNone, kNone};
    }
    Node& node = nodes_[item];
    const int before = CountOf(node.left);
    std::pair<Item, Item> parts;
    if (count <= before) {
        parts = Split(node.left, count);
        // The node belongs to the rest and takes as its left child what was cut off there; the
        // rest now begins with this node's tree.
        node.left = std::exchange(parts.second, item);
    } else {
        parts = Split(node.right, count - before - 1);
        node.right = std::exchange(parts.first, item);
    }
    Update(item);
    return parts;
}

/// Which one becomes the root is left to chance, in proportion to their sizes: that keeps the tree balanced, whatever
/// order the rows come in.
RowOrder::Item RowOrder::Join(Item first, Item second) {
    if (first == kNone || second == kNone) {
        return first == kNone ? second : first;
    }
    // These shifts never turn a number other than 0 into 0, so the start at 1 keeps the dice
    // rolling.
    dice_ ^= dice_ << 13;
    dice_ ^= dice_ >> 17;
    dice_ ^= dice_ << 5;
    const auto countOfFirst = static_cast<std::uint32_t>(CountOf(first));
    // With 3 and 1 rows, the remainders 0 to 2 choose the first and 3 the second.
    const bool isFirst = dice_ % (countOfFirst + static_cast<std::uint32_t>(CountOf(second))) < countOfFirst;
    if (isFirst) {
        nodes_[first].right = Join(nodes_[first].right, second);
    } else {
        nodes_[second].left = Join(first, nodes_[second].left);
    }
    const Item root = isFirst ? first : second;
    Update(root);
    return root;
}

void RowOrder::Forget(Item item) {
    if (item != kNone) {
        // The children go first, as the reset below wipes the links to them.
        Forget(nodes_[item].left);
        Forget(nodes_[item].right);
        nodes_[item] = {.width = nodes_[item].width};
    }
}

}  // namespace controls
