#pragma once

#include <array>
#include <bitset>
#include <cstdint>
#include <string_view>

#include "engine/pages/PageId.h"

namespace engine {

/// The records of one page by their slots.
///
/// Of several slots that lead to the same record the first one has it, and no record reaches into the next. So a page
/// never gives more than it holds, whatever stands in it.
class PageSlots {
public:
    /// Looks at bytes it does not own.
    void enter(const char* page);

    std::uint16_t count() const { return count_; }

    /// The bytes from the record's start to the next record, or to the end of the record area; empty for an unused
    /// slot. One that leads nowhere, or to the record of another, gives a single byte, which makes no sound record.
    std::string_view record(std::uint16_t slot) const;

    /// Whether a slot leads to this byte of the page.
    bool isStart(std::size_t offset) const {
        return offset < pageSize && (starts_[offset / bitsPerWord] >> offset % bitsPerWord & 1) != 0;
    }
    /// Whether an earlier slot leads to the same place.
    bool isRepeated(std::uint16_t slot) const { return slot < repeated_.size() && repeated_[slot]; }

private:
    static constexpr std::size_t bitsPerWord = 64;

    const char* page_ = nullptr;
    std::uint16_t count_ = 0;
    std::array<std::uint64_t, pageSize / bitsPerWord> starts_{};  // a bit for each byte at which a record begins
    std::bitset<pageSize / 2> repeated_;
};

}  // namespace engine
