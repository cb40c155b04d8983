/*
 * Moves trivially copyable values between variables and raw byte strings, in the host's byte
 * order.
 */
#pragma once

#include <bit>
#include <cstring>
#include <string>
#include <type_traits>

namespace support {

static_assert(std::endian::native == std::endian::little, "backups are little-endian, and so are the hosts we test on");

/// The bytes of a number as they lie in the file.
template <typename T>
requires std::is_trivially_copyable_v<T> std::string raw(T value) {
    // The width follows the argument's type: a 16-bit 0x0102 gives the bytes 02 01.
    return {reinterpret_cast<const char*>(&value), sizeof(T)};
}

// The parameter is not deduced, so callers must name the width.
template <typename T>
requires std::is_trivially_copyable_v<T>
void append(std::string& out, std::type_identity_t<T> value) {
    out.append(reinterpret_cast<const char*>(&value), sizeof(T));
}

template <typename T>
requires std::is_trivially_copyable_v<T>
void put(char* at, std::type_identity_t<T> value) {
    // Copying bytes lets the target be unaligned; it needs room for the whole value.
    std::memcpy(at, &value, sizeof(T));
}

template <typename T>
requires std::is_trivially_copyable_v<T> T get(const char* at) {
    T value;
    std::memcpy(&value, at, sizeof(T));
    return value;
}

}  // namespace support
