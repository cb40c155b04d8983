#pragma once

// Walks by POSITION over a vector: the position is the index plus one, so that null is the end.

#include <cstddef>
#include <vector>

#include "platform/base/objects/List.h"

template <class Item>
POSITION FirstPosition(const std::vector<Item>& items) {
    return reinterpret_cast<POSITION>(std::size_t{!items.empty()});
}

/// The object that the item at the position points to; null when the vector has shrunk meanwhile.
template <class Item>
auto NextAt(const std::vector<Item>& items, POSITION& position) -> decltype(&*items.front()) {
    const auto number = reinterpret_cast<std::size_t>(position);
    position = reinterpret_cast<POSITION>(number != 0 && number < items.size() ? number + 1 : 0);
    return number != 0 && number <= items.size() ? &*items[number - 1] : nullptr;
}
