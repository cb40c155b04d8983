#include "engine/pages/PageSlots.h"

#include <algorithm>
#include <bit>

#include "engine/pages/PageStore.h"

namespace engine {

void PageSlots::enter(const char* page) {
    page_ = page;
    count_ = PageHeader(page).slots;
    starts_.fill(0);
    repeated_.reset();
    for (std::uint16_t slot = 0; slot < count_; ++slot) {
        const std::string_view record = recordAt(page, slot);
        if (record.size() <= 1) {
            continue;
        }
        const auto start = static_cast<std::size_t>(record.data() - page);
        std::uint64_t& word = starts_[start / bitsPerWord];
        const std::uint64_t bit = std::uint64_t{1} << start % bitsPerWord;
        if ((word & bit) != 0) {
            repeated_.set(slot);
        }
        word |= bit;
    }
}

std::string_view PageSlots::record(std::uint16_t slot) const {
    const std::string_view record = recordAt(page_, slot);
    if (record.size() <= 1) {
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

}  // namespace engine
