#include "platform/base/system/LargeMemory.h"

#include <sys/mman.h>

#include <cstdint>
#include <cstdlib>
#include <new>

namespace {

constexpr std::size_t kPage = 4096;
constexpr std::size_t kLargePage = 512 * kPage;

/// Whether the system has handed over this page already.
bool IsThere(std::uintptr_t page) {
    unsigned char answer = 0;
    return ::mincore(reinterpret_cast<void*>(page), kPage, &answer) == 0 && (answer & 1) != 0;
}

}  // namespace

void LargeMemoryDeleter::operator()(void* memory) const {
    std::free(memory);
}

void* AllocateLarge(std::size_t size, bool isLasting) {
    const bool hasLargePages = isLasting && size >= kLargePage;
    // A part of a large page can't be had.
    const std::size_t whole = (size + kLargePage - 1) / kLargePage * kLargePage;
    void* const memory = hasLargePages ? std::aligned_alloc(kLargePage, whole) : std::malloc(size);
    if (!memory && size > 0) {
        throw std::bad_alloc();
    }
    if (hasLargePages) {
        ::madvise(memory, whole, MADV_HUGEPAGE);
    }
    return memory;
}

void TakeAtOnce(void* memory, std::size_t size) {
    // Smaller blocks mostly come from what the program has had before.
    constexpr std::uintptr_t kWorthIt = 128 * kPage;
    const auto address = reinterpret_cast<std::uintptr_t>(memory);
    const std::uintptr_t begin = (address + kPage - 1) / kPage * kPage;
    const std::uintptr_t end = (address + size) / kPage * kPage;
    // So do those in which one paint after the other puts its picture together: asking for each page again takes time.
    if (begin + kWorthIt <= end && !(IsThere(begin) && IsThere(end - kPage))) {
        ::madvise(reinterpret_cast<void*>(begin), end - begin, MADV_POPULATE_WRITE);
    }
}
