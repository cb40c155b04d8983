#include "engine/pages/FreeSpace.h"

namespace engine {

namespace {

constexpr std::uint32_t pagesCovered = 8088;
constexpr std::size_t firstByte = 100;
constexpr std::uint8_t allocatedFlag = 0x40;

}  // namespace

std::uint8_t FreeSpace::allocatedPages(ExtentId extent) {
    const std::uint32_t first = extent.page(0).page;
    const std::uint32_t base = first / pagesCovered * pagesCovered;
    const PageId needed{extent.file, base == 0 ? 1 : base};
    if (needed != current_) {
        current_ = needed;
        isLost_ = store_.read(needed, page_.data()) != PageStore::State::Good ||
                  PageHeader(page_.data()).type != PageType::FreeSpace;
    }
    if (isLost_) {
        return 0xff;
    }
    std::uint8_t pages = 0;
    for (unsigned place = 0; place < pagesPerExtent; ++place) {
        if (page_[firstByte + first - base + place] & allocatedFlag) {
            pages |= static_cast<std::uint8_t>(1 << place);
        }
    }
    return pages;
}

}  // namespace engine
