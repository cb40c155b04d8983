#include "engine/pages/FreeSpace.h"

namespace engine {

namespace {

constexpr std::uint32_t pagesCovered = 8088;
constexpr std::size_t firstByte = 100;
constexpr std::uint8_t allocatedFlag = 0x40;

constexpr std::uint32_t extentsCovered = 63904;  // by a page that tells free ones
constexpr std::uint32_t firstExtentsPage = 2;    // the later ones come first in their range
constexpr std::size_t recordHead = 4;

}  // namespace

std::uint8_t FreeSpace::allocatedPages(ExtentId extent) {
    const std::uint32_t first = extent.page(0).page;
    const std::uint32_t base = first / pagesCovered * pagesCovered;
    const PageId needed{extent.file, base == 0 ? 1 : base};
    if (needed != current_) {
        current_ = needed;
        isLost_ = store_.read(needed, page_.data()) != PageStore::State::Good ||
                  PageHeader(page_.data()).type != PageType::FreeSpace;
        isLate_ = !isLost_ && store_.isLate(needed, page_.data());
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

bool FreeSpace::isFree(ExtentId extent) {
    const std::uint32_t base = extent.number / extentsCovered * extentsCovered;
    const PageId needed{extent.file, base == 0 ? firstExtentsPage : base * pagesPerExtent};
    if (needed != currentExtents_) {
        currentExtents_ = needed;
        const bool isThere = store_.read(needed, extentsPage_.data()) == PageStore::State::Good &&
                             PageHeader(extentsPage_.data()).type == PageType::FreeExtents;
        freeExtents_ = isThere ? recordAt(extentsPage_.data(), 1) : std::string_view{};
    }
    const std::size_t bit = recordHead * 8 + (extent.number - base);
    return bit / 8 < freeExtents_.size() && (freeExtents_[bit / 8] >> bit % 8 & 1) != 0;
}

}  // namespace engine
