#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace support {

/// One value of a row, before it is encoded for its column.
///
/// Texts are the canonical ones that readers must give back ("10.50", "2024-05-05 19:15:01.003", "0x00FF"), in
/// UTF-8; a lone surrogate stands there as three bytes of its own.
class Cell {
public:
    enum class Kind : std::uint8_t {
        Null,
        Number,
        Text,
        Stored,  // the bytes as they lie in the row
        Filled,  // `text` repeated `number` times, made while it is written
    };

    Cell(std::nullptr_t = nullptr) {}
    template <std::integral T>
    Cell(T value) : kind_(Kind::Number), number_(static_cast<std::int64_t>(value)) {}
    Cell(const char* text) : Cell(std::string(text)) {}
    Cell(std::string text) : kind_(Kind::Text), text_(std::move(text)) {}

    static Cell stored(std::string bytes) { return {Kind::Stored, 0, std::move(bytes)}; }
    /// A large value that is never in memory as a whole; "0x…" for binary columns.
    static Cell filled(std::string pattern, std::uint64_t times) {
        return {Kind::Filled, static_cast<std::int64_t>(times), std::move(pattern)};
    }

    /// Keeps the storage of the text before: generators set the same cells over and over.
    void setText(std::string_view text) {
        kind_ = Kind::Text;
        text_.assign(text);
    }

    Kind kind() const { return kind_; }
    bool isNull() const { return kind_ == Kind::Null; }
    std::int64_t number() const { return number_; }
    const std::string& text() const { return text_; }

    /// What a reader must print for this cell; "\N" for NULL.
    std::string canonical() const;

private:
    Cell(Kind kind, std::int64_t number, std::string text) : kind_(kind), number_(number), text_(std::move(text)) {}

    Kind kind_ = Kind::Null;
    std::int64_t number_ = 0;
    std::string text_;
};

using Row = std::vector<Cell>;

}  // namespace support
