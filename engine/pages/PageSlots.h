#pragma once

#include <array>
#include <bitset>
#include <cstdint>
#include <string_view>

#include "engine/pages/PageId.h"
#include "engine/records/Record.h"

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
    bool isStart(std::size_t offset) const;
    /// Whether an earlier slot leads to the same place.
    bool isRepeated(std::uint16_t slot) const;

private:
    static constexpr std::size_t bitsPerWord = 64;

    std::size_t startOf(std::uint16_t slot) const {
        return numberAt<std::uint16_t>({page_, pageSize}, pageSize - 2 - 2 * std::size_t{slot});
    }
    void markStarts();
    std::string_view recordBeforeNextStart(std::uint16_t slot) const;

    const char* page_ = nullptr;
    std::uint16_t count_ = 0;
    /// Most pages have every slot in use, and records in the order of the slots. Then the next slot tells where a
    /// record ends, and nothing of what follows is needed.
    bool isAscending_ = false;
    std::array<std::uint64_t, pageSize / bitsPerWord> starts_{};  // a bit for each byte at which a record begins
    std::bitset<pageSize / 2> repeated_;
};

inline std::string_view PageSlots::record(std::uint16_t slot) const {
    if (!isAscending_ || slot + 1 >= count_) {
        return recordBeforeNextStart(slot);
    }
    const std::size_t start = startOf(slot);
    return {page_ + start, startOf(static_cast<std::uint16_t>(slot + 1)) - start};
}

}  // namespace engine
