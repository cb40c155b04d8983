#pragma once

#include <vector>

#include "platform/base/text/String.h"

namespace controls {

struct ListBoxRow {
    CString text;
    ULONG_PTR data = 0;
    int height = 0;
    bool isSelected = false;
};

/// The rows of a list box. They lie in blocks, so that one more in the middle of many moves only its neighbours.
class ListBoxRows {
public:
    int Count() const { return count_; }
    ListBoxRow& operator[](int index) {
        Find(index);
        return blocks_[found_][static_cast<std::size_t>(index - foundStart_)];
    }
    const ListBoxRow& operator[](int index) const {
        Find(index);
        return blocks_[found_][static_cast<std::size_t>(index - foundStart_)];
    }

    void Insert(int index, ListBoxRow row);
    void Erase(int index);
    void Clear();

private:
    using Block = std::vector<ListBoxRow>;

    /// Goes to the block that has this row, or behind whose last one it is to come.
    void Find(int index) const;

    std::vector<Block> blocks_;  ///< none is empty
    int count_ = 0;
    // Where `Find` was last: rows are mostly asked for one after the other.
    mutable std::size_t found_ = 0;
    mutable int foundStart_ = 0;  ///< the block's first row
};

}  // namespace controls
