#pragma once

#include <cstdint>
#include <vector>

#include "engine/container/ExtentMap.h"

namespace engine {

/// Some of the pages of one extent: bit n = its nth page.
struct ExtentPages {
    ExtentId extent;
    std::uint8_t pages = 0;

    static ExtentPages of(PageId page) {
        return {ExtentId::of(page), static_cast<std::uint8_t>(1 << page.page % pagesPerExtent)};
    }
    bool has(PageId page) const { return extent == ExtentId::of(page) && (pages & of(page).pages) != 0; }
};

/// Leaves one entry for each extent, ascending.
void joinExtents(std::vector<ExtentPages>& some);

}  // namespace engine
