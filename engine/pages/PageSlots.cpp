#include "engine/pages/PageSlots.h"

#include <algorithm>
#include <bit>

#include "engine/pages/PageStore.h"

namespace engine {

void PageSlots::enter(const char* page) {
    page_ = page;
    count_ = PageHeader(page).slots;
    isAscending_ = count_ != 0 && recordAt(page, 0).size() > 1 && recordAt(page, count_ - 1).size() > 1;
    for (std::uint16_t slot = 1; isAscending_ && slot < count_; ++slot) {
        isAscending_ = startOf(slot - 1) < startOf(slot);
    }
    if (!isAscending_) {
        markStarts();
    }
}

void PageSlots::markStarts() {
    starts_.fill(0);
    repeated_.reset();
    for (std::uint16_t slot = 0; slot < count_; ++slot) {
        const std::string_view record = recordAt(page_, slot);
        if (record.size() <= 1) {
            continue;
        }
        const auto start = static_cast<std::size_t>(record.data() - page_);
        std::uint64_t& word = starts_[start / bitsPerWord];
        const std::uint64_t bit = std::uint64_t{1} << start % bitsPerWord;
        if ((word & bit) != 0) {
            repeated_.set(slot);
        }
        word |= bit;
    }
}

std::string_view PageSlots::recordBeforeNextStart(std::uint16_t slot) const {
    const std::string_view record = recordAt(page_, slot);
    if (record.size() <= 1 || isAscending_) {
        return record;
    }
    if (isRepeated(slot)) {
        return {page_, 1};
    }
    const auto behind = static_cast<std::size_t>(record.data() - page_) + 1;
    std::size_t word = behind / bitsPerWord;
    std::uint64_t starts = starts_[word] >> behind % bitsPerWord << behind % bitsPerWord;
    while (starts == 0 && ++word < starts_.size()) {
        starts = starts_[word];
    }
    const std::size_t next = word * bitsPerWord + static_cast<std::size_t>(std::countr_zero(starts));
    return record.substr(0, next - behind + 1);
}

bool PageSlots::isStart(std::size_t offset) const {
    if (offset >= pageSize) {
        return false;
    }
    if (!isAscending_) {
        return (starts_[offset / bitsPerWord] >> offset % bitsPerWord & 1) != 0;
    }
    std::uint16_t slot = 0;
    for (std::uint16_t end = count_; slot < end;) {
        const auto middle = static_cast<std::uint16_t>((slot + end) / 2);
        if (startOf(middle) < offset) {
            slot = static_cast<std::uint16_t>(middle + 1);
        } else {
            end = middle;
        }
    }
    return slot < count_ && startOf(slot) == offset;
}

bool PageSlots::isRepeated(std::uint16_t slot) const {
    return !isAscending_ && slot < repeated_.size() && repeated_[slot];
}

}  // namespace engine
