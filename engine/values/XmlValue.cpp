/*
 * Turns the values inside stored xml into the text that xml shows for them. `find` looks a token
 * up in a sorted table; the row it finds tells how many bytes belong to the value and which
 * function makes text of them. Many of these functions bring the bytes into the form of a column
 * type, leave the work to `appendText` and trim what comes back, while integers, floats, booleans,
 * base64 and the old dates are worked out here. The functions share no state and get the bytes
 * without their token.
 */
#include "engine/values/XmlValue.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <utility>

#include "engine/records/Record.h"
#include "engine/values/Unicode.h"
#include "engine/values/ValueText.h"

namespace engine {

namespace {

using Size = XmlValue::Size;

// --- As in a column

template <TypeId id>
bool appendAs(std::u16string& out, std::string_view bytes) {
    return appendText(out, {.id = id}, bytes);
}

template <typename Number>
bool appendInteger(std::u16string& out, std::string_view bytes) {
    // `std::to_string` has no form for single bytes and takes them as int, so 0xFF gives "-1" for
    // `std::int8_t` and "255" for `std::uint8_t`, not a character.
    appendAscii(out, std::to_string(numberAt<Number>(bytes, 0)));
    return true;
}

/// With the fewest digits that give the same number again. Unlike a column, xml knows infinity.
template <typename Number, typename Bits>
bool appendFloat(std::u16string& out, std::string_view bytes) {
    const auto number = std::bit_cast<Number>(numberAt<Bits>(bytes, 0));
    char digits[32];
    // The shortest form of a double has at most 24 characters, so the 32 here are enough and the
    // error code isn't looked at. 1e30 comes out as "1e+30" and then becomes "1E+30".
    char* const end = std::to_chars(std::begin(digits), std::end(digits), number).ptr;
    std::replace(digits, end, 'e', 'E');
    appendAscii(out, std::isfinite(number) ? std::string_view(digits, end)
                     : std::isnan(number)  ? "NaN"
                     : number < 0          ? "-INF"
                                           : "INF");
    return true;
}

bool appendBoolean(std::u16string& out, std::string_view bytes) {
    out += bytes[0] != 0 ? u"true" : u"false";
    return true;
}

/// Precision and scale, then as in a column.
bool appendDecimal(std::u16string& out, std::string_view bytes) {
    constexpr std::size_t headSize = 2;
    const ColumnType type{.id = TypeId::Decimal,
                          .precision = numberAt<std::uint8_t>(bytes, 0),
                          .scale = numberAt<std::uint8_t>(bytes, 1)};
    return bytes.size() > headSize && appendText(out, type, bytes.substr(headSize));
}

// "1.500" becomes "1.5". "10.000" first becomes "10." and then "10": the point stops the first
// cut, so the zero in front of it stays. Without a point nothing is cut, or "100" would turn into
// "1".
void dropEndingZeros(std::u16string& text) {
    if (text.find(u'.') != std::u16string::npos) {
        text.erase(text.find_last_not_of(u'0') + 1);
        text.erase(text.find_last_not_of(u'.') + 1);
    }
}

/// Integers of a typed value are kept so as well, with ten decimals.
bool appendShortestDecimal(std::u16string& out, std::string_view bytes) {
    std::u16string text;
    const bool isNumber = appendDecimal(text, bytes);
    dropEndingZeros(text);
    // If the bytes were no decimal, `text` is empty here and `out` stays as it was.
    out += text;
    return isNumber;
}

/// The number of its code page, then the text.
bool appendCoded(std::u16string& out, std::string_view bytes) {
    constexpr std::uint32_t utf16 = 1200;
    const auto codePage = numberAt<std::uint32_t>(bytes, 0);
    // 1200 stands for UTF-16, which is read like nvarchar; any other number is handed on as the
    // code page of a varchar.
    const ColumnType type{.id = codePage == utf16 ? TypeId::NVarChar : TypeId::VarChar,
                          .codePage = static_cast<std::uint16_t>(codePage)};
    return bytes.size() >= sizeof codePage && appendText(out, type, bytes.substr(sizeof codePage));
}

bool appendBase64(std::u16string& out, std::string_view bytes) {
    constexpr std::u16string_view digits = u"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    for (std::size_t at = 0; at < bytes.size(); at += 3) {
        const std::size_t count = std::min<std::size_t>(bytes.size() - at, 3);
        std::uint32_t bits = 0;
        for (std::size_t index = 0; index < 3; ++index) {
            bits = bits << 8 | (index < count ? static_cast<std::uint8_t>(bytes[at + index]) : 0u);
        }
        for (std::size_t index = 0; index < 4; ++index) {
            // A group of `count` bytes fills `count` + 1 digits, and "=" makes up the four. The
            // single byte 0x4D becomes the bits 0x4D0000, whose first two sixes are 19 and 16:
            // "TQ==".
            out += index <= count ? digits[bits >> (18 - 6 * index) & 63] : u'=';
        }
    }
    return true;
}

bool appendHex(std::u16string& out, std::string_view bytes) {
    std::u16string text;
    appendAs<TypeId::VarBinary>(text, bytes);
    // The text of a binary column starts with "0x", which XML Schema doesn't have in its hex.
    out.append(text, std::u16string_view(u"0x").size());
    return true;
}

/// The day comes first here.
template <TypeId id>
bool appendDateTime(std::u16string& out, std::string_view bytes) {
    // A column has the time in front of the day, so the halves change places before they are read
    // as one: four bytes each for datetime, two each for smalldatetime.
    const std::size_t half = bytes.size() / 2;
    std::u16string text;
    const bool isMoment = appendAs<id>(text, std::string(bytes.substr(half)).append(bytes.substr(0, half)));
    std::ranges::replace(text, u' ', u'T');
    out += text;
    return isMoment;
}

// --- Dates and times of version 2: a scale, then as in a column of datetime2 or datetimeoffset

enum Shown : unsigned { withDate = 1, withTime = 2, withZone = 4 };

template <unsigned shown>
bool appendMoment(std::u16string& out, std::string_view bytes) {
    constexpr std::size_t dateLength = 10;
    const ColumnType type{.id = (shown & withZone) != 0 ? TypeId::DateTimeOffset : TypeId::DateTime2,
                          .scale = numberAt<std::uint8_t>(bytes, 0)};
    std::u16string text;  // "DATE TIME" or "DATE TIME ZONE"
    if (!appendText(text, type, bytes.substr(1))) {
        return false;
    }
    // Without a zone there is no second blank; `find` then answers npos, and the time goes up to
    // the end of the text.
    const std::size_t timeEnd = std::min(text.find(u' ', dateLength + 1), text.size());
    if ((shown & withDate) != 0) {
        out.append(text, 0, dateLength).append((shown & withTime) != 0 ? u"T" : u"");
    }
    if ((shown & withTime) != 0) {
        std::u16string timeOfDay = text.substr(dateLength + 1, timeEnd - dateLength - 1);
        dropEndingZeros(timeOfDay);
        out += timeOfDay;
    }
    if ((shown & withZone) != 0) {
        out += text.ends_with(u"+00:00") ? u"Z" : text.substr(timeEnd + 1);
    }
    return true;
}

// --- Dates and times of version 1: one number, whose digits have mixed bases. The lowest tells which of the three it
// is

class Digits {
public:
    explicit Digits(std::string_view bytes) : rest_(numberAt<std::uint64_t>(bytes, 0)) {}

    // `std::exchange` hands back the number from before the division, whose remainder is the
    // digit. The lowest digit comes first, so callers must take the digits in exactly the order of
    // their bases.
    int take(unsigned base) { return static_cast<int>(std::exchange(rest_, rest_ / base) % base); }
    bool isUsedUp() const { return rest_ == 0; }

private:
    std::uint64_t rest_;
};

constexpr unsigned oldKinds = 4;
constexpr int oldTime = 0, oldDate = 1, oldDateTime = 2;

std::u16string takeTime(Digits& digits) {
    const int milliseconds = digits.take(1000);
    const int second = digits.take(60);
    const int minute = digits.take(60);
    char text[48];
    // The hour is the only digit taken within the call. The order in which arguments are evaluated
    // isn't fixed, so the three digits below it have to be taken before.
    std::snprintf(text, sizeof text, "%02d:%02d:%02d.%03d", digits.take(24), minute, second, milliseconds);
    std::u16string result = toUtf16(text);
    dropEndingZeros(result);
    return result + u'Z';
}

std::u16string takeDate(Digits& digits) {
    constexpr int lastYear = 9999;  // and as many before the year 0
    const int day = digits.take(31) + 1;
    const int month = digits.take(12) + 1;
    // The digit runs from 0 to 19998, the year from -9999 to 9999. 4472685 gives 5, 4 and 12023
    // for day, month and year: "2024-05-06".
    const int year = digits.take(2 * lastYear + 1) - lastYear;
    char text[48];
    std::snprintf(text, sizeof text, "%s%04d-%02d-%02d", year < 0 ? "-" : "", std::abs(year), month, day);
    return toUtf16(text);
}

std::u16string takeZone(Digits& digits) {
    constexpr int farthest = 14 * 60;
    // The zone is stored as its distance below +14:00: 720 gives +02:00, 840 gives Z and 1140
    // gives -05:00.
    const int minutes = farthest - digits.take(29 * 60);
    char text[48];
    std::snprintf(text, sizeof text, "%c%02d:%02d", minutes < 0 ? '-' : '+', std::abs(minutes) / 60,
                  std::abs(minutes) % 60);
    return minutes == 0 ? u"Z" : toUtf16(text);
}

template <int kind>
bool appendOldMoment(std::u16string& out, std::string_view bytes) {
    Digits digits(bytes);
    if (digits.take(oldKinds) != kind) {
        return false;
    }
    // The time or the zone lies in the digits below the date, though it stands behind it in the
    // text. So it has to be taken first and is kept until the date is written.
    const std::u16string end = kind == oldDate ? takeZone(digits) : takeTime(digits);
    if (kind != oldTime) {
        out += takeDate(digits) + (kind == oldDateTime ? u"T" : u"");
    }
    out += end;
    // Something left above the highest digit means that the number was too large for a moment of
    // this kind.
    return digits.isUsedUp();
}

// Rows must stay in ascending order of their tokens, because `find` searches by halves. For
// moments, the bytes behind the time are 3 for the date and, where there is a zone, 2 more for it.
constexpr XmlValue values[] = {
    {0x01, Size::Fixed, 2, appendInteger<std::int16_t>},
    {0x02, Size::Fixed, 4, appendInteger<std::int32_t>},
    {0x03, Size::Fixed, 4, appendFloat<float, std::uint32_t>},
    {0x04, Size::Fixed, 8, appendFloat<double, std::uint64_t>},
    {0x05, Size::Fixed, 8, appendAs<TypeId::Money>},
    {0x06, Size::Fixed, 1, appendAs<TypeId::Bit>},
    {0x07, Size::Fixed, 1, appendInteger<std::uint8_t>},
    {0x08, Size::Fixed, 8, appendInteger<std::int64_t>},
    {0x09, Size::Fixed, 16, appendAs<TypeId::UniqueIdentifier>},
    {0x0A, Size::Bytes, 0, appendDecimal},
    {0x0B, Size::Bytes, 0, appendDecimal},
    {0x0C, Size::Bytes, 0, appendBase64},
    {0x0D, Size::Bytes, 0, appendCoded, true},
    {0x0E, Size::Characters, 0, appendAs<TypeId::NVarChar>, true},
    {0x0F, Size::Bytes, 0, appendBase64},
    {0x10, Size::Bytes, 0, appendCoded, true},
    {0x11, Size::Characters, 0, appendAs<TypeId::NVarChar>, true},
    {0x12, Size::Fixed, 8, appendDateTime<TypeId::DateTime>},
    {0x13, Size::Fixed, 4, appendDateTime<TypeId::SmallDateTime>},
    {0x14, Size::Fixed, 4, appendAs<TypeId::SmallMoney>},
    {0x16, Size::Bytes, 0, appendCoded, true},
    {0x17, Size::Bytes, 0, appendBase64},
    {0x18, Size::Characters, 0, appendAs<TypeId::NVarChar>, true},
    {0x1B, Size::Bytes, 0, appendBase64},
    {0x7A, Size::Moment, 5, appendMoment<withTime | withZone>},
    {0x7B, Size::Moment, 5, appendMoment<withDate | withTime | withZone>},
    {0x7C, Size::Moment, 5, appendMoment<withDate | withZone>},
    {0x7D, Size::Moment, 3, appendMoment<withTime>},
    {0x7E, Size::Moment, 3, appendMoment<withDate | withTime>},
    {0x7F, Size::Fixed, 3, appendAs<TypeId::Date>},
    {0x81, Size::Fixed, 8, appendOldMoment<oldTime>},
    {0x82, Size::Fixed, 8, appendOldMoment<oldDateTime>},
    {0x83, Size::Fixed, 8, appendOldMoment<oldDate>},
    {0x84, Size::Bytes, 0, appendHex},
    {0x85, Size::Bytes, 0, appendBase64},
    {0x86, Size::Fixed, 1, appendBoolean},
    {0x87, Size::Bytes, 0, appendShortestDecimal},
    {0x88, Size::Fixed, 1, appendInteger<std::int8_t>},
    {0x89, Size::Fixed, 2, appendInteger<std::uint16_t>},
    {0x8A, Size::Fixed, 4, appendInteger<std::uint32_t>},
    {0x8B, Size::Fixed, 8, appendInteger<std::uint64_t>},
};

}  // namespace

const XmlValue* XmlValue::find(std::uint8_t token) {
    // The search stops at the first token that isn't smaller, so it still has to be compared: 0x15
    // has no row and lands on 0x16.
    const auto found = std::ranges::lower_bound(values, token, {}, &XmlValue::token);
    return found != std::end(values) && found->token == token ? found : nullptr;
}

}  // namespace engine
