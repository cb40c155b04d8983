#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace fuzz {

/// One spoilt place of a backup. Places are named by what they are, not by their offset in the file, and all numbers
/// count around: whatever the bytes of a change, it hits something.
struct Change {
    enum class Action : std::uint8_t {
        Set,          // `length` bytes of `value`
        Add,          // `value` is added to the number that stands there
        Copy,         // from place `value[0]`, record `value[1]`: at offset `value[2]`, or at the same one when 0
        Point,        // a pointer to record `value[1]` of page `value[0]`
        Fill,         // `value[0]` up to the end of the part
        WipePage,     // with `value[0]`
        WipeUnit,     // the same for all pages of its type and owner
        ReplacePage,  // with page `value[0]`; under its own number when `value[1]` is even
        CutFile,      // the file ends here
        Phrase,  // words that would break out of a name or a text: number `value[0]`, in UTF-16 when `value[1]` is odd
    };
    enum class Part : std::uint8_t { Record, Header, Slots, Page };
    enum class Group : std::uint8_t { Rows, Catalogue, Allocation, Container };
    static constexpr std::size_t actions = 10, parts = 4, groups = 4;

    Action action{};
    Part part{};  // of a page
    Group group{};
    std::uint8_t record = 0;  // counted from the last, since the user's objects stand behind the server's own
    std::uint8_t more = 0;    // records before it that get the same: few rows of a system table matter, and few bytes
    std::uint8_t length = 0;
    std::uint16_t place = 0;   // a page of the group; of the container a block or a stream
    std::uint16_t offset = 0;  // in the part
    std::array<std::uint8_t, 8> value{};
};

/// Which backup is taken, and how it is read.
struct Reading {
    enum Flag : std::uint8_t {
        Advanced = 0x01,
        BreaksSums = 0x02,  // checksums stay as they were, so that the damage shows at once
        SystemTables = 0x04,
        Saves = 0x08,
    };

    std::uint8_t sample = 0;
    std::uint8_t flags = 0;
    std::uint8_t layout = 0;  // 1 to 3: chosen by hand
    std::uint8_t stopAt = 0;  // which report of progress is answered with a stop; 0 = none

    bool has(Flag flag) const { return (flags & flag) != 0; }
};

/// What the fuzzer's bytes stand for: a `Reading`, then any number of `Change`s, as they lie in memory.
struct Input {
    Reading reading{};
    std::vector<Change> changes{};

    static Input from(std::span<const std::uint8_t> bytes);
    /// Writes as many changes as there is room for, and answers the bytes used.
    std::size_t writeTo(std::span<std::uint8_t> bytes) const;
};

}  // namespace fuzz
