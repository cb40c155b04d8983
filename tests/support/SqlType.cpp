/*
 * Turns a column's declaration into a type and test values into the bytes that a row of that type
 * holds. Parsing finds the name in a table of defaults and then lets the argument in brackets
 * change length, precision and scale. Encoding depends on these results, above all on the length,
 * which decides how many bytes of a number are kept and how far a fixed column is padded. Text
 * that does not fit the expected pattern is mostly refused with an exception rather than adjusted.
 */
#include "tests/support/SqlType.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include "tests/support/BinaryXml.h"
#include "tests/support/Bytes.h"
#include "tests/support/Encoding.h"

namespace support {

namespace {

// How the argument in brackets is applied to a row of the table: refused, taken as bytes, doubled
// for two-byte characters, taken as decimals of a second, or as precision and scale.
enum class Form : std::uint8_t { Plain, Sized, SizedWide, Scaled, Decimal };

struct TypeRow {
    std::string_view name;
    std::uint8_t id;
    std::int32_t length;
    std::uint8_t precision;
    std::uint8_t scale;
    Form form;
    std::int32_t userType = 0;
};

// The values hold for a declaration without brackets: "char" is one byte, "nchar" two, and the
// Scaled rows describe scale 7, from which parse works back. Names are compared exactly, so a
// declaration must be in lower case. A userType of 0 means that the catalogue number is the id
// itself.
constexpr std::array types = {
    TypeRow{"image", type_id::image, 16, 0, 0, Form::Plain},
    TypeRow{"text", type_id::text, 16, 0, 0, Form::Plain},
    TypeRow{"uniqueidentifier", type_id::uniqueIdentifier, 16, 0, 0, Form::Plain},
    TypeRow{"date", type_id::date, 3, 10, 0, Form::Plain},
    TypeRow{"time", type_id::time, 5, 16, 7, Form::Scaled},
    TypeRow{"datetime2", type_id::dateTime2, 8, 27, 7, Form::Scaled},
    TypeRow{"datetimeoffset", type_id::dateTimeOffset, 10, 34, 7, Form::Scaled},
    TypeRow{"tinyint", type_id::tinyInt, 1, 3, 0, Form::Plain},
    TypeRow{"smallint", type_id::smallInt, 2, 5, 0, Form::Plain},
    TypeRow{"int", type_id::integer, 4, 10, 0, Form::Plain},
    TypeRow{"smalldatetime", type_id::smallDateTime, 4, 16, 0, Form::Plain},
    TypeRow{"real", type_id::real, 4, 24, 0, Form::Plain},
    TypeRow{"money", type_id::money, 8, 19, 4, Form::Plain},
    TypeRow{"datetime", type_id::dateTime, 8, 23, 3, Form::Plain},
    TypeRow{"float", type_id::floating, 8, 53, 0, Form::Plain},
    TypeRow{"sql_variant", type_id::variant, 8016, 0, 0, Form::Plain},
    TypeRow{"ntext", type_id::ntext, 16, 0, 0, Form::Plain},
    TypeRow{"bit", type_id::bit, 1, 1, 0, Form::Plain},
    TypeRow{"decimal", type_id::decimal, 9, 18, 0, Form::Decimal},
    TypeRow{"numeric", type_id::numeric, 9, 18, 0, Form::Decimal},
    TypeRow{"smallmoney", type_id::smallMoney, 4, 10, 4, Form::Plain},
    TypeRow{"bigint", type_id::bigInt, 8, 19, 0, Form::Plain},
    TypeRow{"varbinary", type_id::varBinary, 1, 0, 0, Form::Sized},
    TypeRow{"varchar", type_id::varChar, 1, 0, 0, Form::Sized},
    TypeRow{"binary", type_id::binary, 1, 0, 0, Form::Sized},
    TypeRow{"char", type_id::character, 1, 0, 0, Form::Sized},
    TypeRow{"timestamp", type_id::timestamp, 8, 0, 0, Form::Plain},
    TypeRow{"nvarchar", type_id::nvarChar, 2, 0, 0, Form::SizedWide},
    TypeRow{"sysname", type_id::nvarChar, 256, 0, 0, Form::Plain, 256},
    TypeRow{"nchar", type_id::nchar, 2, 0, 0, Form::SizedWide},
    TypeRow{"hierarchyid", type_id::clr, 892, 0, 0, Form::Plain, 128},
    TypeRow{"geometry", type_id::clr, -1, 0, 0, Form::Plain, 129},
    TypeRow{"geography", type_id::clr, -1, 0, 0, Form::Plain, 130},
    TypeRow{"xml", type_id::xml, -1, 0, 0, Form::Plain},
};

// One byte for the sign and 4, 8, 12 or 16 for the magnitude.
std::int32_t decimalSize(int precision) {
    return precision <= 9 ? 5 : precision <= 19 ? 9 : precision <= 28 ? 13 : 17;
}

// The smallest size that holds the ticks of a whole day: at scale 2 there are 8,640,000, which fit
// in 3 bytes, and at scale 7 there are 864,000,000,000, which need 5.
std::int32_t timeSize(int scale) {
    return scale <= 2 ? 3 : scale <= 4 ? 4 : 5;
}

[[noreturn]] void refuse(std::string_view text) {
    throw std::invalid_argument("not a value of the column's type: " + std::string(text));
}

/// The digits of a decimal number without its point, as an unsigned number of 128 bits; `scale` decimals are expected.
unsigned __int128 magnitude(std::string_view text, int scale) {
    unsigned __int128 value = 0;
    // Stays at -1 until the point is seen, so digits before it are not counted. "12.50" gives the
    // value 1250 and 2 decimals.
    int decimals = -1;
    for (const char c : text) {
        if (c == '.') {
            decimals = 0;
        } else if (c >= '0' && c <= '9') {
            value = value * 10 + static_cast<unsigned>(c - '0');
            decimals += decimals >= 0;
        } else if (c != '-') {
            refuse(text);
        }
    }
    // The decimals must be written out in full: for scale 2, "5.00" passes and "5" is refused.
    // Otherwise the digits would stand for a number a hundred times too small.
    if (std::max(decimals, 0) != scale) {
        refuse(text);
    }
    return value;
}

// The sign is applied in unsigned arithmetic, because the magnitude of the smallest bigint,
// 9223372036854775808, does not fit in the signed type.
std::int64_t scaledInteger(std::string_view text, int scale) {
    const auto value = static_cast<std::uint64_t>(magnitude(text, scale));
    return static_cast<std::int64_t>(text.starts_with('-') ? 0 - value : value);
}

/// Days since 1 January of the year 1.
std::int32_t dayNumber(int year, int month, int day) {
    constexpr std::array before = {0, 31, 59, 90, 120, 151, 181, 212, 243, 273, 304, 334};
    const bool isLeap = (year % 4 == 0 && year % 100 != 0) || year % 400 == 0;
    const int y = year - 1;
    // Whole years first, with their leap days, then the days of this year. For 1 January 1900, y
    // is 1899 and the sum is 693135 + 474 - 18 + 4 = 693595, the base that the datetime encodings
    // subtract.
    return y * 365 + y / 4 - y / 100 + y / 400 + before[static_cast<std::size_t>(month - 1)] + (month > 2 && isLeap) +
           day - 1;
}

struct Moment {
    std::int32_t days = 0;
    std::int64_t ticks = 0;  // since midnight, 10^-scale seconds each
};

int number(std::string_view text) {
    int value = 0;
    if (std::from_chars(text.data(), text.data() + text.size(), value).ptr != text.data() + text.size()) {
        refuse(text);
    }
    return value;
}

// Reads hh:mm:ss by position and returns ticks of 10^-scale seconds. "12:30:15.500" at scale 3 is
// 45015 * 1000 + 500 = 45015500.
std::int64_t timeOfDay(std::string_view text, int scale) {
    const std::int64_t seconds = number(text.substr(0, 2)) * 3600 + number(text.substr(3, 2)) * 60 +
                                 (text.size() > 5 ? number(text.substr(6, 2)) : 0);
    std::int64_t unit = 1;
    for (int i = 0; i < scale; ++i) {
        unit *= 10;
    }
    // The fraction must have exactly `scale` digits, since it is added as a plain number: ".5" at
    // scale 3 would otherwise count as 5 milliseconds instead of 500.
    if (text.size() != (scale ? 9U + static_cast<unsigned>(scale) : 8U)) {
        refuse(text);
    }
    return seconds * unit + (scale ? number(text.substr(9)) : 0);
}

// Looks at the first ten characters, yyyy-mm-dd, so callers may pass a text that goes on with a
// time.
std::int32_t dateOf(std::string_view text) {
    if (text.size() < 10) {
        refuse(text);
    }
    return dayNumber(number(text.substr(0, 4)), number(text.substr(5, 2)), number(text.substr(8, 2)));
}

std::string dateTime(std::string_view text) {
    const std::int64_t milliseconds = timeOfDay(text.substr(11), 3);
    std::string out;
    // The time is kept in units of 1/300 second, rounded to the nearest: 997 milliseconds give
    // (2991 + 5) / 10 = 299 units. It comes before the days, which are negative for dates before
    // 1900.
    append<std::uint32_t>(out, static_cast<std::uint32_t>((milliseconds * 3 + 5) / 10));
    append<std::int32_t>(out, dateOf(text) - dayNumber(1900, 1, 1));
    return out;
}

// Keeps the first bytes of the number, which with the low byte in front are its low-order ones. A
// value too big for `size` loses its top without an error.
std::string shortened(std::int64_t value, std::int32_t size) {
    return raw(value).substr(0, static_cast<std::size_t>(size));
}

std::string dateTimeOffset(std::string_view text, int scale) {
    const std::string_view zone = text.substr(text.size() - 6);
    int minutes = number(zone.substr(1, 2)) * 60 + number(zone.substr(4, 2));
    minutes = zone[0] == '-' ? -minutes : minutes;
    std::int64_t unit = 60;
    for (int i = 0; i < scale; ++i) {
        unit *= 10;
    }
    const std::int64_t day = unit * 60 * 24;
    // The text has the local time, the row has UTC. Of the length, 18 characters are the date with
    // its separator and the zone with the blank before it.
    std::int64_t ticks = timeOfDay(text.substr(11, text.size() - 18), scale) - minutes * unit;
    std::int64_t days = dateOf(text);
    // An offset is shorter than a day, so one step either way is enough. 00:30 at +02:00 gives
    // minus 90 minutes, which becomes 22:30 of the day before.
    days += ticks < 0 ? -1 : ticks >= day ? 1 : 0;
    ticks = (ticks + day) % day;
    return shortened(ticks, timeSize(scale)) + shortened(days, 3) + raw(static_cast<std::int16_t>(minutes));
}

std::string decimal(std::string_view text, const SqlType& type) {
    const unsigned __int128 value = magnitude(text, type.scale);
    // The sign byte is 1 for positive numbers and 0 for negative ones, followed by the magnitude
    // without sign. "-12.50" as decimal(10,2) is 0, then 1250 in 8 bytes; the resize drops the
    // rest of the sixteen.
    std::string out(1, text.starts_with('-') ? '\0' : '\1');
    out += raw(value);
    out.resize(static_cast<std::size_t>(type.length));
    return out;
}

// The first three groups are stored with the low byte first, the last two as written:
// 00112233-4455-6677 begins the row as 33 22 11 00 55 44 77 66.
std::string guid(std::string_view text) {
    std::string hex = "0x";
    for (const char c : text) {
        if (c != '-') {
            hex += c;
        }
    }
    std::string out = unhex(hex);
    std::reverse(out.begin(), out.begin() + 4);
    std::reverse(out.begin() + 4, out.begin() + 6);
    std::reverse(out.begin() + 6, out.begin() + 8);
    return out;
}

// The filler is added whole, so `length` should be a multiple of its size. A value that is already
// long enough comes back uncut.
std::string padded(std::string value, std::int32_t length, std::string_view filler) {
    while (value.size() < static_cast<std::size_t>(length)) {
        value += filler;
    }
    return value;
}

}  // namespace

std::string Cell::canonical() const {
    switch (kind_) {
        case Kind::Null:
            return "\\N";
        case Kind::Number:
            return std::to_string(number_);
        case Kind::Text:
            return text_;
        case Kind::Stored:
            break;
        // The text is repeated number_ times, but a leading "0x" is written once: "0xAB" three
        // times is "0xABABAB".
        case Kind::Filled: {
            const std::string head = text_.starts_with("0x") ? "0x" : "";
            std::string out = head;
            for (std::int64_t i = 0; i < number_; ++i) {
                out.append(text_, head.size());
            }
            return out;
        }
    }
    throw std::logic_error("a cell given as bytes has no text of its own");
}

// The table row supplies the defaults, and the argument in brackets, if there is one, overrides
// them. The closing bracket must be the last character, because the inner text is cut by position.
SqlType SqlType::parse(std::string_view declaration, std::uint32_t collation) {
    const std::size_t open = declaration.find('(');
    const std::string_view name = declaration.substr(0, open);
    const auto row = std::find_if(types.begin(), types.end(), [&](const TypeRow& t) { return t.name == name; });
    if (row == types.end()) {
        throw std::invalid_argument("no such type: " + std::string(declaration));
    }
    SqlType type{row->id, row->length, row->precision, row->scale, 0, row->userType ? row->userType : row->id};
    type.collation = type.isText() ? collation : 0;
    if (open == declaration.npos) {
        return type;
    }
    const std::string_view inner = declaration.substr(open + 1, declaration.size() - open - 2);
    const std::size_t comma = inner.find(',');
    const int first = inner == "max" ? -1 : number(inner.substr(0, comma));
    switch (row->form) {
        case Form::Plain:
            throw std::invalid_argument("a type without length: " + std::string(declaration));
        case Form::Sized:
            type.length = first;
            break;
        case Form::SizedWide:
            // The declaration counts characters and the type counts bytes: nvarchar(30) has length
            // 60, while max stays -1.
            type.length = first < 0 ? -1 : first * 2;
            break;
        case Form::Scaled:
            type.scale = static_cast<std::uint8_t>(first);
            // Precision is the number of characters when written out. The table counts 7 decimals,
            // so time(3) has 16 - 7 + 3 = 12; at scale 0 the point goes too, and time(0) has 8.
            // The next line swaps the 5 bytes of scale 7 for the size at this scale, so that
            // datetime2(3) has 8 - 5 + 4 = 7.
            type.precision = static_cast<std::uint8_t>(type.precision - 7 + first - (first == 0));
            type.length = type.length - 5 + timeSize(first);
            break;
        case Form::Decimal:
            type.precision = static_cast<std::uint8_t>(first);
            type.scale =
                comma == inner.npos ? std::uint8_t{0} : static_cast<std::uint8_t>(number(inner.substr(comma + 1)));
            type.length = decimalSize(first);
            break;
    }
    return type;
}

bool SqlType::isOldLarge() const {
    return id == type_id::image || id == type_id::text || id == type_id::ntext;
}

bool SqlType::mayBeLarge() const {
    return isOldLarge() || length == -1;
}

// xml and the spatial types already count through their length of -1; variant and clr are named
// because sql_variant and hierarchyid have a fixed limit in the table.
bool SqlType::isVariable() const {
    return mayBeLarge() || id == type_id::varBinary || id == type_id::varChar || id == type_id::nvarChar ||
           id == type_id::variant || id == type_id::clr;
}

bool SqlType::isText() const {
    return id == type_id::text || id == type_id::ntext || id == type_id::varChar || id == type_id::character ||
           id == type_id::nvarChar || id == type_id::nchar;
}

// Stored cells pass through unchecked. Integers, bit and money take a number directly; for other
// types it is turned into text, so the second switch deals with text alone.
std::string SqlType::encode(const Cell& cell) const {
    if (cell.kind() == Cell::Kind::Stored) {
        return cell.text();
    }
    const bool isNumber = cell.kind() == Cell::Kind::Number;
    const std::string_view text = cell.text();
    switch (id) {
        case type_id::tinyInt:
        case type_id::smallInt:
        case type_id::integer:
        case type_id::bigInt:
            return shortened(isNumber ? cell.number() : scaledInteger(text, 0), length);
        case type_id::bit:
            return std::string(1, isNumber ? static_cast<char>(cell.number() != 0) : static_cast<char>(text == "1"));
        case type_id::money:
        case type_id::smallMoney:
            // Money counts ten-thousandths: the number 12 and the text "12.0000" both become
            // 120000. Text needs exactly four decimals.
            return shortened(isNumber ? cell.number() * 10000 : scaledInteger(text, 4), length);
        default:
            break;
    }
    if (isNumber) {
        // The number must then meet the rules for text: 5 suits decimal(10,0) but is refused for
        // decimal(10,2), which wants "5.00".
        return encode(Cell(std::to_string(cell.number())));
    }
    switch (id) {
        case type_id::decimal:
        case type_id::numeric:
            return decimal(text, *this);
        case type_id::floating:
            return raw(std::strtod(cell.text().c_str(), nullptr));
        case type_id::real:
            return raw(std::strtof(cell.text().c_str(), nullptr));
        case type_id::dateTime:
            return dateTime(text);
        case type_id::smallDateTime:
            // Minutes since midnight, then days since 1900, two bytes each. The text must include
            // seconds, though the division drops them.
            return raw(static_cast<std::uint16_t>(timeOfDay(text.substr(11), 0) / 60)) +
                   raw(static_cast<std::uint16_t>(dateOf(text) - dayNumber(1900, 1, 1)));
        case type_id::date:
            return shortened(dateOf(text), 3);
        case type_id::time:
            return shortened(timeOfDay(text, scale), length);
        case type_id::dateTime2:
            // The date takes the last 3 bytes, so the time gets what parse left of the length.
            return shortened(timeOfDay(text.substr(11), scale), length - 3) + shortened(dateOf(text), 3);
        case type_id::dateTimeOffset:
            return dateTimeOffset(text, scale);
        case type_id::uniqueIdentifier:
            return guid(text);
        case type_id::character:
            return padded(ansi(text, collation), length, " ");
        case type_id::varChar:
        case type_id::text:
            return ansi(text, collation);
        case type_id::nchar:
            // The filler is a blank in UTF-16LE, two bytes long; nchar lengths are even, so the
            // padding ends exactly at the length.
            return padded(utf16(text), length, std::string_view(" \0", 2));
        case type_id::nvarChar:
        case type_id::ntext:
            return utf16(text);
        case type_id::binary:
            return padded(unhex(text), length, std::string_view("\0", 1));
        case type_id::xml:
            return binaryXml(text);
        default:
            // What remains, such as varbinary, image, timestamp and the clr types, is given as
            // hexadecimal text.
            return unhex(text);
    }
}

}  // namespace support
