#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "tests/support/Cell.h"

namespace support {

/// The server's type numbers, as far as the writer tells them apart.
namespace type_id {
inline constexpr std::uint8_t image = 34, text = 35, uniqueIdentifier = 36, date = 40, time = 41, dateTime2 = 42,
                              dateTimeOffset = 43, tinyInt = 48, smallInt = 52, integer = 56, smallDateTime = 58,
                              real = 59, money = 60, dateTime = 61, floating = 62, variant = 98, ntext = 99, bit = 104,
                              decimal = 106, numeric = 108, smallMoney = 122, bigInt = 127, varBinary = 165,
                              varChar = 167, binary = 173, character = 175, timestamp = 189, nvarChar = 231,
                              nchar = 239, clr = 240, xml = 241;
}

/// A column's type, read from its declaration.
struct SqlType {
    std::uint8_t id = 0;
    std::int32_t length = 0;  // bytes, -1 = max
    std::uint8_t precision = 0;
    std::uint8_t scale = 0;
    std::uint32_t collation = 0;
    std::int32_t userType = 0;  // what the catalogue gives as the type's id

    /// "int", "nvarchar(30)", "varbinary(max)", "decimal(10,2)", "datetime2(3)", "geometry" …
    static SqlType parse(std::string_view declaration, std::uint32_t collation);

    bool isVariable() const;  // lies in the variable part of a row
    bool isText() const;      // has a collation
    bool isOldLarge() const;  // text, ntext, image
    bool mayBeLarge() const;  // may lie outside the row

    /// The bytes as they lie in an ordinary row. Throws when the cell is no value of this type.
    std::string encode(const Cell& cell) const;
};

}  // namespace support
