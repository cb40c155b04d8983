#pragma once

#include <array>
#include <cstdint>

#include "engine/pages/PageStore.h"

namespace engine {

/// Tells which pages are in use, from the free-space page that covers them. Keeps the last one, so that pages asked
/// for in order cost nothing. Belongs to one thread.
class FreeSpace {
public:
    explicit FreeSpace(const PageStore& store) : store_(store) {}

    /// All eight when the free-space page is lost: `isLost` then says so.
    std::uint8_t allocatedPages(ExtentId extent);
    bool isLost() const { return isLost_; }

private:
    const PageStore& store_;
    std::array<char, pageSize> page_{};
    PageId current_;
    bool isLost_ = false;
};

}  // namespace engine
