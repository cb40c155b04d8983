#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>

namespace engine {

constexpr std::size_t pageSize = 8192;
constexpr std::uint32_t pagesPerExtent = 8;

/// A page of the database. File 0 = no page.
struct PageId {
    std::uint16_t file = 0;
    std::uint32_t page = 0;

    explicit operator bool() const { return file != 0; }
    auto operator<=>(const PageId&) const = default;
};

/// A record: the slot of a page.
struct RecordId {
    PageId page;
    std::uint16_t slot = 0;

    /// Both ways exact: 16 bits file, 32 page, 16 slot.
    std::uint64_t packed() const { return std::uint64_t{page.file} << 48 | std::uint64_t{page.page} << 16 | slot; }
    static RecordId unpacked(std::uint64_t number) {
        return {{static_cast<std::uint16_t>(number >> 48), static_cast<std::uint32_t>(number >> 16)},
                static_cast<std::uint16_t>(number)};
    }

    auto operator<=>(const RecordId&) const = default;
};

}  // namespace engine
