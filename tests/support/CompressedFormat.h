#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "tests/support/RowFormat.h"

namespace support {

/// A decimal in as few bytes as its digits need.
std::string shortDecimal(std::string_view stored, int scale);

/// Writes rows in the compressed record format, and whole pages with what their rows share taken out.
class CompressedFormat {
public:
    CompressedFormat(const RowFormat& format, bool packsUnicode) : format_(format), packsUnicode_(packsUnicode) {}

    /// One value in its shortened form.
    struct Field {
        enum class Kind : std::uint8_t { Null, Bytes, SetBit, Outside, Entry };
        Kind kind = Kind::Null;
        std::string bytes{};
        std::size_t entry = 0;  // of the page's dictionary

        bool operator==(const Field&) const = default;
    };
    using Fields = std::vector<Field>;

    Fields shorten(const Row& row, std::uint64_t rowIndex, const LargeValueStore& large) const;

    struct Options {
        RecordKind kind = RecordKind::Row;
        bool hasVersionTag = false;
    };
    std::string record(const Fields& fields, const Options& options) const;

    /// Takes out of the rows what they share and gives the record that holds it.
    std::string shareValues(std::vector<Fields>& rows) const;

private:
    std::string shortenValue(const SqlType& type, const std::string& stored) const;

    const RowFormat& format_;
    bool packsUnicode_;
};

}  // namespace support
