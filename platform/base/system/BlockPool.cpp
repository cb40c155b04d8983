#include "platform/base/system/BlockPool.h"

#include <sys/mman.h>

#include <cstdint>
#include <new>

namespace {

/// The size of the processor's large pages: taking memory in them spares the system a fault for each small one.
constexpr std::size_t kSlabSize = std::size_t{2} << 20;

}  // namespace

// ---- slabs ----

void* BlockPool::MapSlab() {
    // Slabs lie at multiples of their size, so that a block's address tells its slab.
    void* room = ::mmap(nullptr, 2 * kSlabSize, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (room == MAP_FAILED) {
        throw std::bad_alloc();
    }
    const std::size_t before = (kSlabSize - reinterpret_cast<std::uintptr_t>(room) % kSlabSize) % kSlabSize;
    auto* const slab = static_cast<std::byte*>(room) + before;
    if (before > 0) {
        ::munmap(room, before);
    }
    ::munmap(slab + kSlabSize, kSlabSize - before);
    if (std::exchange(isLarge_, true)) {
        ::madvise(slab, kSlabSize, MADV_HUGEPAGE);
    }
    return slab;
}

void BlockPool::AddSlab() {
    constexpr std::size_t kHeader = 64;
    static_assert(sizeof(Slab) <= kHeader);
    void* const start = spareCount_ > 0 ? spares_[--spareCount_] : MapSlab();
    auto* const slab = new (start) Slab;
    slab->fresh = static_cast<std::byte*>(start) + kHeader;
    slab->last = slab->fresh + ((kSlabSize - kHeader) / blockSize_ - 1) * blockSize_;
    Link(*slab);
}

void BlockPool::DropSlab(Slab& slab) {
    Unlink(slab);
    if (spareCount_ == kMostSpares) {
        ::munmap(&slab, kSlabSize);
        return;
    }
    // Kept as it is, since fresh memory costs more than all the work on the blocks, and so does lending it back.
    spares_[spareCount_++] = &slab;
}

void BlockPool::Link(Slab& slab) {
    slab.previous = nullptr;
    slab.next = open_;
    if (open_) {
        open_->previous = &slab;
    }
    open_ = &slab;
}

void BlockPool::Unlink(Slab& slab) {
    (slab.previous ? slab.previous->next : open_) = slab.next;
    if (slab.next) {
        slab.next->previous = slab.previous;
    }
}

// ---- blocks ----

#ifdef __SANITIZE_ADDRESS__

// Each by itself, so that one that is used after its end is found.
void* BlockPool::TakeAnywhere() {
    return ::operator new(blockSize_);
}

void BlockPool::GiveBack(void* block) {
    ::operator delete(block);
}

#else

void* BlockPool::TakeAnywhere() {
    if (!open_) {
        AddSlab();
    }
    Slab& slab = *open_;
    void* block = slab.free;
    if (block) {
        slab.free = slab.free->next;
    } else {
        block = std::exchange(slab.fresh, slab.fresh + blockSize_);
    }
    ++slab.taken;
    if (slab.IsFull()) {
        Unlink(slab);
    }
    return block;
}

void BlockPool::GiveBack(void* block) {
    auto& slab = *reinterpret_cast<Slab*>(reinterpret_cast<std::uintptr_t>(block) / kSlabSize * kSlabSize);
    if (slab.IsFull()) {
        Link(slab);
    }
    slab.free = new (block) Slab::FreeBlock{slab.free};
    if (--slab.taken == 0) {
        DropSlab(slab);
    }
}

#endif
