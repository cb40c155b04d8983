#pragma once

#include <array>
#include <cstddef>
#include <utility>

/// Memory for objects of which there are millions, all of one size: dense, in the order of their making, and quick to
/// take and to give back. For one thread. It needs no destructor, so a global one outlives all its blocks.
class BlockPool {
public:
    constexpr explicit BlockPool(std::size_t blockSize) : blockSize_(blockSize) {}
    BlockPool(const BlockPool&) = delete;
    BlockPool& operator=(const BlockPool&) = delete;

    /// Throws std::bad_alloc.
    void* Take() {
        // What was given back goes first, and the last block closes its slab.
        if (!open_ || open_->free || open_->fresh == open_->last) {
            return TakeAnywhere();
        }
        ++open_->taken;
        return std::exchange(open_->fresh, open_->fresh + blockSize_);
    }
    void GiveBack(void* block);

private:
    struct Slab {
        struct FreeBlock {
            FreeBlock* next;
        };

        FreeBlock* free = nullptr;   ///< given back
        std::byte* fresh = nullptr;  ///< never taken yet, up to and with `last`
        std::byte* last = nullptr;
        std::size_t taken = 0;
        Slab* next = nullptr;
        Slab* previous = nullptr;

        bool IsFull() const { return !free && fresh > last; }
    };

    static constexpr std::size_t kMostSpares = 64;

    void* TakeAnywhere();
    void* MapSlab();
    void AddSlab();
    void DropSlab(Slab& slab);
    void Link(Slab& slab);
    void Unlink(Slab& slab);

    std::size_t blockSize_;
    Slab* open_ = nullptr;  ///< the first of the slabs with room
    std::array<void*, kMostSpares> spares_{};
    std::size_t spareCount_ = 0;
    bool isLarge_ = false;  ///< it has had more than one slab
};
