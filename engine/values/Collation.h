#pragma once

#include <cstdint>
#include <string>

namespace engine {

/// How texts are compared, and which characters those of char, varchar and text can have.
///
/// Columns store it as a number that has only an index in place of the locale, and what that stands for is not known of
/// every index. Of the database's own collation the backup tells the locale itself.
struct Collation {
    static constexpr std::uint32_t indexMask = 0xFFF;  // in the number. All bits set: the index is not known
    static constexpr std::uint32_t utf8Flag = 0x40000;
    static constexpr std::uint32_t versionMask = 0xF00000;  // of the locale's rules

    std::uint32_t number = 0;  // 0 = none
    std::uint32_t locale = 0;  // with its sort rules in bits 16 to 19; 0 = not known
    bool isAssumed = false;    // the locale is likely, but may be another one

    /// What another number means in a database that has this collation.
    Collation sibling(std::uint32_t otherNumber) const;

    /// 0 when not known.
    std::uint16_t codePage() const;
    /// Whether that is certain. Where it isn't, letters beyond ASCII may be wrong.
    bool isAlphabetKnown() const;

    /// As servers call it. Empty when not known.
    std::string name() const;

    /// The name of one that comes close to a nameless one. Where the code page is known it is the same.
    std::string standIn() const;
};

}  // namespace engine
