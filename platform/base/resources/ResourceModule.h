#pragma once

// How a module's resources lie in its constant data, for the compiler that packs them and the look-up that reads them:
// the number of entries, the entries in the order of `operator<`, then names and data.

#include <compare>
#include <cstdint>
#include <string_view>

#include "platform/base/Types.h"

/// A kind or a name: a number, or a text in upper case.
struct ResourceName {
    WORD number = 0;
    std::u16string_view text;

    auto operator<=>(const ResourceName&) const = default;
};

/// Places count from the entry itself. A number below 0x10000 in the place of a text is that number.
struct ResourceEntry {
    struct Text {
        std::uint32_t place;
        std::uint32_t length;
    };
    Text kind;
    Text name;
    std::uint32_t data;
    std::uint32_t size;

    ResourceName Kind() const { return Name(kind); }
    ResourceName Name() const { return Name(name); }
    const std::byte* Data() const { return reinterpret_cast<const std::byte*>(this) + data; }

private:
    ResourceName Name(Text text) const {
        if (text.length == 0) {
            return {static_cast<WORD>(text.place), {}};
        }
        return {0,
                {reinterpret_cast<const WCHAR*>(reinterpret_cast<const std::byte*>(this) + text.place), text.length}};
    }
};

/// What packed data begins with.
struct ResourceHeader {
    std::uint32_t count;
};

/// Makes packed resources known. The compiler's output has one of these for each module.
class ResourceRegistration {
public:
    /// A null name: the program's own.
    ResourceRegistration(const char16_t* module, const void* packed);
};
