/*
 * Packs fields into a flat run of bytes and unpacks them again. Nothing in the bytes names a field
 * or its type, so reader and writer must go through the same types in the same order. Numbers are
 * copied as they lie in memory, texts and lists start with their length, and other types are
 * passed to VisitFields, which calls back with their fields.
 */
#pragma once

// Templates as bytes. One function for each structure names its fields in order (`VisitFields`), and serves the
// compiler that writes them as well as the program that reads them.

#include <concepts>
#include <cstddef>
#include <cstring>
#include <span>
#include <stdexcept>
#include <type_traits>
#include <vector>

#include "platform/base/String.h"

class ResourceWriter {
public:
    // The fold over the comma runs from left to right, which fixes the order of the bytes.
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
            // The cast lets one VisitFields, taking a changeable structure, serve both directions;
            // the writer itself only reads the fields.
            VisitFields(*this, const_cast<Field&>(field));
        }
    }
    // The length counts characters, not bytes, and no end mark is written: "abc" takes 4 + 6
    // bytes.
    void Write(const CString& text) {
        Write(text.GetLength());
        WriteBytes(text.GetString(), static_cast<std::size_t>(text.GetLength()) * sizeof(WCHAR));
    }
    template <class Element>
    void Write(const std::vector<Element>& list) {
        Write(static_cast<std::uint32_t>(list.size()));
        for (const Element& element : list) {
            Write(element);
        }
    }
    void WriteBytes(const void* source, std::size_t size) {
        const auto* first = static_cast<const std::byte*>(source);
        bytes_.insert(bytes_.end(), first, first + size);
    }

    std::vector<std::byte> bytes_;
};

class ResourceReader {
public:
    // Only a view is kept, so the bytes must outlive the reader.
    explicit ResourceReader(std::span<const std::byte> bytes) : bytes_(bytes) {}

    template <class... Fields>
    void operator()(Fields&... fields) {
        (Read(fields), ...);
    }

private:
    template <class Field>
    void Read(Field& field) {
        if constexpr (std::is_arithmetic_v<Field>) {
            // Copied, because a number may start at an address that does not suit its type.
            std::memcpy(&field, Take(sizeof field), sizeof field);
        } else {
            VisitFields(*this, field);
        }
    }
    void Read(CString& text) {
        std::int32_t length = 0;
        Read(length);
        const std::size_t size = static_cast<std::size_t>(length) * sizeof(WCHAR);
        std::memcpy(text.GetBufferSetLength(length), Take(size), size);
    }
    template <class Element>
    void Read(std::vector<Element>& list) {
        std::uint32_t count = 0;
        Read(count);
        for (std::uint32_t i = 0; i < count; ++i) {
            // Elements are added behind those the list already has, so it should be empty at the
            // start.
            Read(list.emplace_back());
        }
    }
    // Checks before it moves on: with 10 bytes left, 4 are handed out and 6 remain, while asking
    // for 11 throws and leaves the view as it was.
    const std::byte* Take(std::size_t size) {
        if (size > bytes_.size()) {
            throw std::runtime_error("A resource is of another kind than it was asked for as");
        }
        const std::byte* taken = bytes_.data();
        bytes_ = bytes_.subspan(size);
        return taken;
    }

    std::span<const std::byte> bytes_;
};
