/*
 * Wraps one argument of a formatting call together with its kind, so that the formatter can
 * compare the kind with the conversion it meets. The constructor picks the kind at compile time
 * from the argument's type, and the getters hand the stored value back.
 */
#pragma once

#include <concepts>
#include <string_view>
#include <type_traits>

#include "platform/base/Types.h"

/// One value for a format text, with its kind: a conversion that does not suit its value cannot read astray.
class FormatArgument {
public:
    enum class Kind { Integer, Real, Text, HostText, Pointer };

    // Not explicit, so ordinary values turn into arguments by themselves. The order of the
    // branches matters: a text pointer would also convert to const void*, so both kinds of text
    // are tested before Pointer.
    template <class T>
    FormatArgument(const T& value) {
        if constexpr (std::is_enum_v<T>) {
            // An enum is not std::integral, so it is stored through its underlying type, whose
            // size it keeps.
            SetInteger(static_cast<std::underlying_type_t<T>>(value));
        } else if constexpr (std::integral<T>) {
            SetInteger(value);
        } else if constexpr (std::floating_point<T>) {
            kind_ = Kind::Real;
            real_ = static_cast<double>(value);
        } else if constexpr (std::convertible_to<const T&, LPCWSTR>) {
            kind_ = Kind::Text;
            // Only the pointer is kept, so the text must live as long as the argument is used.
            pointer_ = static_cast<LPCWSTR>(value);
        } else if constexpr (std::convertible_to<const T&, const char*>) {
            kind_ = Kind::HostText;
            pointer_ = static_cast<const char*>(value);
        } else {
            kind_ = Kind::Pointer;
            pointer_ = static_cast<const void*>(value);
        }
    }

    Kind GetKind() const { return kind_; }
    /// Sign-extended from the value's own size; `Size` tells how many bytes count.
    std::int64_t Integer() const { return integer_; }
    std::size_t Size() const { return size_; }
    double Real() const { return real_; }
    const void* Pointer() const { return pointer_; }

private:
    template <std::integral T>
    void SetInteger(T value) {
        kind_ = Kind::Integer;
        // An int of -1 is stored as -1 with a size of 4, so an unsigned or hexadecimal conversion
        // has to keep only the low four bytes to get FFFFFFFF.
        integer_ = static_cast<std::int64_t>(value);
        size_ = sizeof(T);
    }

    Kind kind_ = Kind::Integer;
    std::size_t size_ = 8;
    // kind_ tells which member is valid; both kinds of text and Pointer share pointer_.
    union {
        std::int64_t integer_;
        double real_;
        const void* pointer_;
    };
};
