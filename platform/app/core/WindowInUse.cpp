/*
 * Answers whether a window is in use, either one given window or any whose object lies in a given
 * heap block, by walking the chain of uses from the innermost outwards.
 */
#include "platform/app/core/WindowInUse.h"

#include <malloc.h>

#include <cstddef>
#include <functional>
#include <utility>

WindowInUse::WindowInUse(const CWnd* window) : window_(window), outer_(std::exchange(innermost_, this)) {}

template <class Condition>
bool WindowInUse::IsAny(Condition holds) {
    const WindowInUse* use = innermost_;
    while (use && !holds(use->window_)) {
        use = use->outer_;
    }
    return use != nullptr;
}

bool WindowInUse::Is(const CWnd* window) {
    return IsAny([=](const CWnd* any) { return any == window; });
}

bool WindowInUse::IsAnyIn(void* object) {
    const auto* const begin = static_cast<const std::byte*>(object);
    // `object` must be the start of a heap block, for which the allocator knows the size.
    const auto* const end = begin + ::malloc_usable_size(object);
    return IsAny([=](const CWnd* any) {
        const auto* const place = reinterpret_cast<const std::byte*>(any);
        return !std::less<>()(place, begin) && std::less<>()(place, end);
    });
}
