/*
 * Splits a compressed record into fields that point into its bytes. parse reads the head and the
 * column codes, parseShort then sets every field, and parseLong fills in those that lie in the
 * long region. size_ is the position that they share and move on, so their order is fixed. After a
 * false answer the fields may be half filled.
 */
#include "engine/records/CompactRecord.h"

#include <array>
#include <numeric>

#include "engine/records/Record.h"

namespace engine {

namespace {

constexpr std::uint8_t compactFlag = 0x01;
constexpr std::uint8_t hasLongFlag = 0x20;
constexpr std::uint8_t wideEndsFlag = 0x01;  // of the long region; nothing else is known
constexpr std::uint16_t outsideFlag = 0x8000;
constexpr std::size_t groupSize = 30;

// What four bits say about a column
constexpr unsigned nullCode = 0, emptyCode = 1, longestShortCode = 9, longCode = 10, trueCode = 11, byteSymbolCode = 12,
                   wordSymbolCode = 13, codeCount = 14;

// By code: 2 to 9 take one byte less than the code says, and 10 takes none here because its value
// lies in the long region.
constexpr std::array<std::uint8_t, codeCount> shortSizes{0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 0, 0, 1, 2};

unsigned codeAt(std::string_view codes, std::size_t column) {
    // The lower half of a byte belongs to the even column: in 0x52 column 0 has code 2 and column
    // 1 has code 5.
    return static_cast<std::uint8_t>(codes[column / 2]) >> (column % 2 * 4) & 0xF;
}

/// Skips the sums that stand before a region of many columns; answers false when they are not those of the columns.
template <typename Measure>
bool skipGroups(std::string_view record, std::size_t& at, std::size_t columns, Measure measure) {
    // The last group has no sum, even when it is full: 30 columns have none, 31 to 60 have one, 61
    // have two.
    for (std::size_t group = 0; (group + 1) * groupSize < columns; ++group, ++at) {
        std::size_t sum = 0;
        for (std::size_t column = group * groupSize; column < (group + 1) * groupSize; ++column) {
            sum += measure(column);
        }
        // One byte is enough for a sum, as 30 values of at most 8 bytes make 240.
        if (at >= record.size() || static_cast<std::uint8_t>(record[at]) != sum) {
            return false;
        }
    }
    return true;
}

}  // namespace

bool takeShortNumber(std::string_view& bytes, std::size_t& number) {
    constexpr std::uint8_t moreFlag = 0x80;
    if (bytes.empty()) {
        return false;
    }
    number = static_cast<std::uint8_t>(bytes[0]);
    bytes.remove_prefix(1);
    if ((number & moreFlag) == 0) {
        return true;
    }
    if (bytes.empty()) {
        return false;
    }
    // The bytes 0x81 0x05 give 1 * 256 + 5 = 261.
    number = (number & ~std::size_t{moreFlag}) << 8 | static_cast<std::uint8_t>(bytes[0]);
    bytes.remove_prefix(1);
    return true;
}

bool CompactRecord::parse(std::string_view record) {
    fields_.clear();
    size_ = 0;
    if (record.empty() || (record[0] & compactFlag) == 0) {
        return false;
    }
    const auto head = static_cast<std::uint8_t>(record[0]);
    // The kind is in bits 2 to 4: 0x09 gives 2, a stub, and 0x21 gives 0, a row with a long
    // region. Three bits can't exceed the eight kinds.
    kind_ = static_cast<Kind>(head >> 2 & 7);
    if (kind_ == Kind::Stub) {
        return true;
    }
    std::string_view rest = record.substr(1);
    std::size_t columns = 0;
    // Two columns share a byte and an odd one takes a whole byte, so 5 columns need 3.
    if (!takeShortNumber(rest, columns) || rest.size() < (columns + 1) / 2) {
        return false;
    }
    const std::string_view codes = rest.substr(0, (columns + 1) / 2);
    fields_.resize(columns);
    // Now just behind the codes: with 5 columns 1 + 1 + 3 = 5.
    size_ = record.size() - rest.size() + codes.size();
    if (!parseShort(record, codes)) {
        return false;
    }
    if ((head & hasLongFlag) != 0) {
        return parseLong(record, codes);
    }
    // A column that is said to lie in a region which is not there would pass for zero.
    for (std::size_t column = 0; column < columns; ++column) {
        if (codeAt(codes, column) == longCode) {
            return false;
        }
    }
    return true;
}

bool CompactRecord::parseShort(std::string_view record, std::string_view codes) {
    const auto sizeOf = [&](std::size_t column) {
        const unsigned code = codeAt(codes, column);
        // Codes 14 and 15 lie outside the table. They count as 0 in the sums and are refused in
        // the loop below.
        return std::size_t{code < codeCount ? shortSizes[code] : std::uint8_t{0}};
    };
    if (!skipGroups(record, size_, fields_.size(), sizeOf)) {
        return false;
    }
    for (std::size_t column = 0; column < fields_.size(); ++column) {
        const unsigned code = codeAt(codes, column);
        const std::size_t size = sizeOf(column);
        // size_ never exceeds the record's size here, so the subtraction can't wrap around.
        if (code >= codeCount || record.size() - size_ < size) {
            return false;
        }
        CompactField& field = fields_[column];
        // The order of the tests matters, since 11 has to be taken out before the symbols. A long
        // column becomes empty Bytes until parseLong sets it.
        field.kind = code == nullCode         ? CompactField::Kind::Null
                     : code == trueCode       ? CompactField::Kind::True
                     : code >= byteSymbolCode ? CompactField::Kind::Symbol
                                              : CompactField::Kind::Bytes;
        field.bytes = record.substr(size_, size);
        size_ += size;
    }
    return true;
}

bool CompactRecord::parseLong(std::string_view record, std::string_view codes) {
    const auto isLong = [&](std::size_t column) { return std::size_t{codeAt(codes, column) == longCode}; };
    if (record.size() - size_ < 3 || (record[size_] & wideEndsFlag) == 0) {
        return false;
    }
    const std::size_t count = numberAt<std::uint16_t>(record, size_ + 1);
    const std::size_t ends = size_ + 3;
    size_ = ends + count * sizeof(std::uint16_t);
    if (size_ > record.size() || !skipGroups(record, size_, fields_.size(), isLong)) {
        return false;
    }
    // The ends count from here, behind the group counts. Ends of 0x000A and 0x8022 give a first
    // value of 10 bytes, then one from 10 to 34 that is a pointer of 24 bytes.
    const std::size_t data = size_;
    std::size_t index = 0;
    for (std::size_t column = 0; column < fields_.size(); ++column) {
        if (!isLong(column)) {
            continue;
        }
        if (index == count) {
            return false;
        }
        const auto stored = numberAt<std::uint16_t>(record, ends + index * sizeof(std::uint16_t));
        const std::size_t end = data + (stored & ~outsideFlag);
        // Equal ends are allowed and give an empty value; a falling one would make the length wrap
        // around.
        if (end < size_ || end > record.size()) {
            return false;
        }
        CompactField& field = fields_[column];
        field.kind = (stored & outsideFlag) != 0 ? CompactField::Kind::Outside : CompactField::Kind::Bytes;
        field.bytes = record.substr(size_, end - size_);
        size_ = end;
        ++index;
    }
    // Ends left over without a long column are as wrong as missing ones.
    return index == count;
}

}  // namespace engine
