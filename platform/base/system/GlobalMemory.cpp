/*
 * Keeps blocks of heap memory in one table and gives out handles for them. A single mutex guards
 * the table, and each operation takes it only for its own duration. The pointer from GlobalLock is
 * used after that, so the caller must not free the block before it is done with the pointer; the
 * count of locks does not hold off GlobalFree.
 */
#include "platform/base/system/GlobalBlocks.h"

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <mutex>

#include "platform/base/system/HandleTable.h"
#include "platform/base/system/LastError.h"

namespace {

struct Block {
    struct Free {
        void operator()(void* memory) const { std::free(memory); }
    };
    // The memory comes from calloc or malloc, so it must go back through free, not delete.
    std::unique_ptr<std::byte, Free> bytes;
    std::size_t size = 0;
    int locks = 0;
};

struct Blocks {
    std::mutex mutex;
    HandleTable<Block, HGLOBAL> table;
};

Blocks& GetBlocks() {
    static auto* const blocks = new Blocks;  // outlives every static object that may still hold a block
    return *blocks;
}

/// Runs `use` on the block while nobody else can reach it.
template <class Result, class Use>
Result With(HGLOBAL handle, Result missing, Use use) {
    Blocks& blocks = GetBlocks();
    const std::lock_guard lock(blocks.mutex);
    Block* block = blocks.table.Find(handle);
    if (!block) {
        SetLastError(ERROR_INVALID_HANDLE);
        return missing;
    }
    // Runs under the mutex, which is not recursive, so `use` must not call functions that take it
    // again.
    return use(*block);
}

}  // namespace

HGLOBAL GlobalAlloc(UINT, std::size_t size) {
    // Zeroed by the system where that costs nothing. One byte at least, so that an empty block can be locked too.
    return AdoptGlobalBlock(std::calloc(std::max<std::size_t>(size, 1), 1), size);
}

HGLOBAL AdoptGlobalBlock(void* bytes, std::size_t size) {
    if (!bytes) {
        SetLastError(ERROR_NOT_ENOUGH_MEMORY);
        return nullptr;
    }
    Block block;
    block.bytes.reset(static_cast<std::byte*>(bytes));
    // The size as given, so an empty block from GlobalAlloc answers 0 although it holds one byte.
    block.size = size;
    Blocks& blocks = GetBlocks();
    const std::lock_guard lock(blocks.mutex);
    return blocks.table.Add(std::move(block));
}

HGLOBAL GlobalFree(HGLOBAL handle) {
    Blocks& blocks = GetBlocks();
    const std::lock_guard lock(blocks.mutex);
    return blocks.table.Remove(handle) ? nullptr : handle;
}

LPVOID GlobalLock(HGLOBAL handle) {
    return With<LPVOID>(handle, nullptr, [](Block& block) -> LPVOID {
        ++block.locks;
        return block.bytes.get();
    });
}

BOOL GlobalUnlock(HGLOBAL handle) {
    return With<BOOL>(handle, FALSE, [](Block& block) -> BOOL {
        // Going from two locks to one answers TRUE, from one to none FALSE; one unlock too many
        // leaves the count at 0.
        block.locks = std::max(block.locks - 1, 0);
        return block.locks > 0;
    });
}

std::size_t GlobalSize(HGLOBAL handle) {
    return With<std::size_t>(handle, 0, [](Block& block) { return block.size; });
}

HGLOBAL CopyGlobalBlock(HGLOBAL block) {
    const auto* const bytes = static_cast<const std::byte*>(GlobalLock(block));
    // Null means an unknown handle, since even an empty block has memory to point to.
    if (!bytes) {
        return nullptr;
    }
    const HGLOBAL copy = GlobalAlloc(GMEM_MOVEABLE, GlobalSize(block));
    if (copy) {
        std::copy_n(bytes, GlobalSize(block), static_cast<std::byte*>(GlobalLock(copy)));
        GlobalUnlock(copy);
    }
    GlobalUnlock(block);
    return copy;
}
