#pragma once

#include <memory>
#include <vector>

/// What is in the list now. A loop over it goes on safely while others change the list: what they remove stays in
/// memory until the handlers have returned.
template <class Object>
std::vector<Object*> PointersTo(const std::vector<std::unique_ptr<Object>>& list) {
    std::vector<Object*> pointers;
    pointers.reserve(list.size());
    for (const auto& object : list) {
        pointers.push_back(object.get());
    }
    return pointers;
}
