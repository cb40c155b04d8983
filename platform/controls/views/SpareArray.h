#pragma once

#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

namespace controls {

/// An array whose spare room lies where something was inserted or erased last: thousands that come one after the other
/// cost no more at the top, or anywhere else, than at the end.
template <class Item>
class SpareArray {
public:
    SpareArray() = default;
    explicit SpareArray(std::vector<Item> items) : items_(std::move(items)), start_(items_.size()) {}

    std::size_t Size() const { return items_.size() - spare_; }
    Item& operator[](std::size_t index) { return items_[index < start_ ? index : index + spare_]; }
    const Item& operator[](std::size_t index) const { return items_[index < start_ ? index : index + spare_]; }

    void Reserve(std::size_t count) { items_.reserve(count); }
    void Resize(std::size_t count) {
        MoveSpare(Size());
        items_.resize(start_);
        items_.resize(count);
        start_ = count;
        spare_ = 0;
    }
    void Insert(std::size_t index, Item item) {
        if (spare_ == 0) {
            constexpr std::size_t kFewest = 16;
            MoveSpare(Size());
            const std::size_t wanted = 2 * start_ + kFewest;
            items_.resize(items_.capacity() > start_ ? std::min(wanted, items_.capacity()) : wanted);
            spare_ = items_.size() - start_;
        }
        MoveSpare(index);
        items_[start_] = std::move(item);
        ++start_;
        --spare_;
    }
    void Erase(std::size_t index) {
        MoveSpare(index);
        items_[start_ + spare_] = Item();
        ++spare_;
    }

private:
    void MoveSpare(std::size_t index) {
        const auto at = [this](std::size_t place) { return items_.begin() + static_cast<std::ptrdiff_t>(place); };
        if (spare_ > 0 && index < start_) {
            std::move_backward(at(index), at(start_), at(start_ + spare_));
        } else if (spare_ > 0) {
            std::move(at(start_ + spare_), at(index + spare_), at(start_));
        }
        start_ = index;
    }

    std::vector<Item> items_;
    std::size_t start_ = 0;  ///< of the spare room
    std::size_t spare_ = 0;
};

}  // namespace controls
