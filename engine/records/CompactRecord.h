#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

/// One column of a compressed record, as it stands there.
struct CompactField {
    enum class Kind : std::uint8_t { Null, True, Bytes, Outside, Symbol };

    Kind kind = Kind::Null;
    std::string_view bytes;  // Outside: the pointer; Symbol: the number of an entry in the page's dictionary
};

/// A record of a row- or page-compressed table, split into its columns.
///
///     u8       flags and kind, see below
///     u8 (u8)  number of columns; above 127 the first byte has its high bit and the upper part
///     4 bits   a column: 0 NULL, 1 empty or zero, 2 to 9 = 1 to 8 bytes in the short region, 10 in the long region,
///              11 a set bit, 12 and 13 a dictionary number of one or two bytes in the short region
///     short    for each group of 30 columns but the last one byte: the size of its values; then the values
///     long     u8 flags, u16 count, u16 end of each value (0x8000 = stored elsewhere), for each group of 30 columns
///              but the last one byte: how many of them are here; then the values, which the ends count from
class CompactRecord {
public:
    enum class Kind : std::uint8_t { Row, GhostEmpty, Stub, GhostRow, Forwarded, GhostForwarded, Index, GhostIndex };

    /// Looks at bytes it does not own, and needs them as long as its fields are in use. Answers false when the
    /// record's own counts do not agree with each other.
    bool parse(std::string_view record);

    Kind kind() const { return kind_; }
    /// None for a stub.
    const std::vector<CompactField>& fields() const { return fields_; }
    /// How many bytes the columns take, from the record's start.
    std::size_t size() const { return size_; }

private:
    bool parseShort(std::string_view record, std::string_view codes);
    bool parseLong(std::string_view record, std::string_view codes);

    Kind kind_ = Kind::Row;
    std::vector<CompactField> fields_;
    std::size_t size_ = 0;
};

/// A number of one or two bytes: above 127 the first has its high bit set and holds the upper part. Takes it off the
/// front of `bytes`; answers false when they end before it does.
bool takeShortNumber(std::string_view& bytes, std::size_t& number);

}  // namespace engine
