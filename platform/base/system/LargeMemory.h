#pragma once

#include <cstddef>
#include <memory>

struct LargeMemoryDeleter {
    void operator()(void* memory) const;
};
template <class Element>
using LargeMemory = std::unique_ptr<Element[], LargeMemoryDeleter>;

/// For what may take megabytes, such as pictures. Not cleared. Throws std::bad_alloc.
///
/// What `isLasting`, such as a window's pixels, lies in the processor's large pages where it fills any: the system
/// hands over a few of them sooner than thousands of small ones. What goes again after a paint is better taken from
/// what the program has had before.
void* AllocateLarge(std::size_t size, bool isLasting);

/// For memory that is about to be written throughout: has the system hand it over at once. Page by page, as it is
/// touched, takes longer than the painting. Small memory is left as it is, and so is all where the system is too old.
void TakeAtOnce(void* memory, std::size_t size);
