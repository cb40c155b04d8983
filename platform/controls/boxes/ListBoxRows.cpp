/*
 * Keeps rows in blocks of at most 512 and turns a list index into a block and a place in it.
 * Indexed access, Insert and Erase all go through Find, which walks on from the block it reached
 * last.
 */
#include "platform/controls/boxes/ListBoxRows.h"

#include <iterator>
#include <utility>

namespace controls {

// Moves the remembered position although it is const, so even two readers must not run at once.
// With blocks of 512 and 300 rows, index 600 ends at block 1, which starts at 512.
void ListBoxRows::Find(int index) const {
    while (index < foundStart_) {
        --found_;
        foundStart_ -= static_cast<int>(blocks_[found_].size());
    }
    // Stops at the last block, so that `index == count_` can append there.
    while (found_ + 1 < blocks_.size() && index - foundStart_ >= static_cast<int>(blocks_[found_].size())) {
        foundStart_ += static_cast<int>(blocks_[found_].size());
        ++found_;
    }
}

void ListBoxRows::Insert(int index, ListBoxRow row) {
    constexpr std::size_t kMostInBlock = 512;
    if (blocks_.empty()) {
        blocks_.emplace_back();
    }
    Find(index);
    if (blocks_[found_].size() == kMostInBlock) {
        // A list that grows at its end has full blocks, any other one half full ones.
        const int inside = index - foundStart_;
        // Appending to a full block keeps all 512 and starts an empty block, filled below.
        // Inserting at 100 splits it into 256 and 256.
        const auto kept = static_cast<std::ptrdiff_t>(index == count_ ? inside : kMostInBlock / 2);
        const auto middle = blocks_[found_].begin() + kept;
        Block rest(std::make_move_iterator(middle), std::make_move_iterator(blocks_[found_].end()));
        blocks_[found_].erase(middle, blocks_[found_].end());
        blocks_.insert(blocks_.begin() + static_cast<std::ptrdiff_t>(found_) + 1, std::move(rest));
        Find(index);
    }
    Block& block = blocks_[found_];
    block.insert(block.begin() + (index - foundStart_), std::move(row));
    ++count_;
}

void ListBoxRows::Erase(int index) {
    Find(index);
    Block& block = blocks_[found_];
    block.erase(block.begin() + (index - foundStart_));
    if (block.empty()) {
        // The remembered block may now lie past the end, so the next walk starts from the front.
        blocks_.erase(blocks_.begin() + static_cast<std::ptrdiff_t>(found_));
        found_ = 0;
        foundStart_ = 0;
    }
    --count_;
}

void ListBoxRows::Clear() {
    *this = {};
}

}  // namespace controls
