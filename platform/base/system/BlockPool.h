#pragma once

#include <array>
#include <cstddef>

/// Memory for objects of which there are millions, all of one size: dense, in the order of their making, and quick to
/// take and to give back. For one thread. It needs no destructor, so a global one outlives all its blocks.
class BlockPool {
public:
    constexpr explicit BlockPool(std::size_t blockSize) : blockSize_(blockSize) {}
    BlockPool(const BlockPool&) = delete;
    BlockPool& operator=(const BlockPool&) = delete;

    /// Throws std::bad_alloc.
    void* Take();
    void GiveBack(void* block);

private:
    struct Slab;

    static constexpr std::size_t kMostSpares = 64;

    void* MapSlab();
    void AddSlab();
    void DropSlab(Slab& slab);
    void Link(Slab& slab);
    void Unlink(Slab& slab);

    std::size_t blockSize_;
    Slab* open_ = nullptr;  ///< those with room
    std::array<void*, kMostSpares> spares_{};
    std::size_t spareCount_ = 0;
    bool isLarge_ = false;  ///< it has had more than one slab
};
