/*
 * Writes structures into a plain sequence of bytes and reads them back. Both classes are handed to
 * `VisitFields` as the stream; it calls them with the fields, and they call it again for nested
 * structures until only numbers, texts and lists remain. Nothing in the bytes names a field or its
 * type, so both sides must visit the same fields in the same order and widths.
 */
#pragma once

// Records as bytes, for the same program to read back. One function for each structure names its fields in order
// (`VisitFields`), and serves who writes as well as who reads.

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <span>
#include <stdexcept>
#include <type_traits>
#include <vector>

#include "platform/base/text/String.h"

class RecordWriter {
public:
    template <class... Fields>
    void operator()(const Fields&... fields) {
        (Write(fields), ...);
    }

    const std::vector<std::byte>& Bytes() const { return bytes_; }

private:
    template <class Field>
    void Write(const Field& field) {
        if constexpr (std::is_arithmetic_v<Field>) {
            WriteBytes(&field, sizeof field);
        } else {
            // `VisitFields` takes a mutable reference because the reader needs one; the writer
            // only reads through it.
            VisitFields(*this, const_cast<Field&>(field));
        }
    }
    // The length in units goes first, then the units without a closing zero: three units take 4 +
    // 6 bytes.
    void Write(const CString& text) {
        Write(text.GetLength());
        WriteBytes(text.GetString(), static_cast<std::size_t>(text.GetLength()) * sizeof(WCHAR));
    }
    template <class Element>
    void Write(const std::vector<Element>& list) {
        Write(static_cast<std::uint32_t>(list.size()));
        if constexpr (std::is_arithmetic_v<Element>) {
            WriteBytes(list.data(), list.size() * sizeof(Element));
        } else {
            for (const Element& element : list) {
                Write(element);
            }
        }
    }
    void WriteBytes(const void* source, std::size_t size) {
        const auto* first = static_cast<const std::byte*>(source);
        bytes_.insert(bytes_.end(), first, first + size);
    }

    std::vector<std::byte> bytes_;
};

class RecordReader {
public:
    explicit RecordReader(std::span<const std::byte> bytes) : bytes_(bytes) {}

    template <class... Fields>
    void operator()(Fields&... fields) {
        (Read(fields), ...);
    }

private:
    template <class Field>
    void Read(Field& field) {
        if constexpr (std::is_arithmetic_v<Field>) {
            std::memcpy(&field, Take(sizeof field), sizeof field);
        } else {
            VisitFields(*this, field);
        }
    }
    void Read(CString& text) {
        std::int32_t length = 0;
        Read(length);
        // A negative length turns into a huge size here, so that Take throws before the text is
        // touched.
        const std::size_t size = static_cast<std::size_t>(length) * sizeof(WCHAR);
        const std::byte* units = Take(size);
        std::memcpy(text.GetBufferSetLength(length), units, size);
    }
    template <class Element>
    void Read(std::vector<Element>& list) {
        std::uint32_t count = 0;
        Read(count);
        if constexpr (std::is_arithmetic_v<Element>) {
            // Taken before the resize, so that a false count throws instead of asking for memory.
            const std::byte* elements = Take(count * sizeof(Element));
            list.resize(count);
            std::copy_n(elements, count * sizeof(Element), reinterpret_cast<std::byte*>(list.data()));
        } else {
            // Such elements may differ in size, so the list grows one by one; a false count throws
            // once the bytes run out.
            for (std::uint32_t i = 0; i < count; ++i) {
                Read(list.emplace_back());
            }
        }
    }
    // Answers where the next bytes lie and moves past them. They need not be aligned, so callers
    // copy them out.
    const std::byte* Take(std::size_t size) {
        if (size > bytes_.size()) {
            throw std::runtime_error("A stored record is not of the expected kind");
        }
        const std::byte* taken = bytes_.data();
        bytes_ = bytes_.subspan(size);
        return taken;
    }

    std::span<const std::byte> bytes_;
};
