/*
 * Turns stored bytes into text, with the same templates for UTF-8 and UTF-16. A table indexed by
 * type id gives each type a form; `appendAny` switches on it, and scalars go on to their writer
 * through a small buffer. `ValueTextStream` works piece by piece: what can't be converted yet
 * waits for the next piece or for `finish`, which has to follow the last one. Whole values enter
 * by `appendValue`, which sends those outside their record through such a stream and the others
 * straight to `appendAny`.
 */
#include "engine/values/ValueText.h"

#include <algorithm>
#include <array>
#include <bit>
#include <chrono>
#include <cmath>
#include <cstring>
#include <optional>

#include "engine/records/Record.h"
#include "engine/values/BinaryXml.h"
#include "engine/values/CodePage.h"
#include "engine/values/NumberText.h"
#include "engine/values/Unicode.h"

namespace engine {

namespace {

// The writers don't check for room, so this must hold the longest result: a uniqueidentifier takes
// 36 characters, a datetimeoffset of scale 7 takes 34.
constexpr std::size_t longestScalar = 64;

constexpr std::int64_t daysTo1900 = 693595;  // from 0001-01-01
constexpr std::int64_t lastDay = 3652058;    // 9999-12-31
// 1753-01-01, counted from 1900-01-01 as the stored days are.
constexpr std::int64_t firstDayOfDateTime = -53690;
constexpr std::int64_t minutesPerDay = 24 * 60;
constexpr std::int64_t secondsPerDay = minutesPerDay * 60;
// Of datetime, whose clock moves in steps of 1/300 second.
constexpr std::uint32_t ticksPerSecond = 300;
constexpr int maxTimeScale = 7;
constexpr int maxZoneMinutes = 14 * 60;

// --- Numbers, dates and ids: each writes up to `longestScalar` characters, or answers nullptr for what is no value.

template <typename Number>
char* writeInteger(char* to, const ColumnType&, std::string_view bytes) {
    if constexpr (std::is_signed_v<Number>) {
        return writeSigned(to, numberAt<Number>(bytes, 0));
    } else {
        return writeUnsigned(to, numberAt<Number>(bytes, 0));
    }
}

// The lowest bit alone counts, so a byte of 3 gives 1.
char* writeBit(char* to, const ColumnType&, std::string_view bytes) {
    *to = static_cast<char>('0' + (bytes[0] & 1));
    return to + 1;
}

// Stored are a sign byte (0 = negative) and one to four little-endian words. With scale 2, the
// bytes 01 39 30 00 00 hold 12345 and stand for 123.45.
char* writeDecimalValue(char* to, const ColumnType& type, std::string_view bytes) {
    // A type without a precision is held to the greatest one.
    const int precision = type.precision != 0 ? type.precision : maxDecimalPrecision;
    const std::size_t words = (bytes.size() - 1) / 4;
    // The division rounds down, so sizes between whole words fail here: 7 bytes give one word,
    // which would need 5. The bound of four words also keeps the copy below within its 16 bytes.
    if (bytes.size() != 1 + 4 * words || words == 0 || words > 4 || static_cast<unsigned char>(bytes[0]) > 1 ||
        precision > maxDecimalPrecision || type.scale > precision) {
        return nullptr;
    }
    unsigned __int128 magnitude = 0;
    std::memcpy(&magnitude, bytes.data() + 1, bytes.size() - 1);
    // Words can hold more digits than the column allows: with precision 2, a magnitude of 100 is
    // refused.
    return magnitude < powerOfTen(precision) ? writeDecimal(to, bytes[0] == 0, magnitude, type.scale) : nullptr;
}

// Money is a whole number of ten-thousandths: 12345 stands for 1.2345.
template <typename Number>
char* writeMoney(char* to, const ColumnType&, std::string_view bytes) {
    constexpr int moneyScale = 4;
    const std::int64_t number = numberAt<Number>(bytes, 0);
    const auto magnitude = static_cast<std::uint64_t>(number);
    // The sign is turned in unsigned arithmetic, since the smallest number has no positive
    // counterpart: -2^63 gives the magnitude 2^63 without overflow.
    return writeDecimal(to, number < 0, number < 0 ? 0 - magnitude : magnitude, moneyScale);
}

// `Bits` is the unsigned integer of the same size, from which the number takes its bit pattern.
// Infinities and NaN are refused.
template <typename Number, typename Bits>
char* writeFloating(char* to, const ColumnType&, std::string_view bytes) {
    const auto number = std::bit_cast<Number>(numberAt<Bits>(bytes, 0));
    return std::isfinite(number) ? writeFloat(to, number) : nullptr;
}

/// `day` counts from 0001-01-01 and lies in the years 1 to 9999.
char* writeDate(char* to, std::int64_t day) {
    constexpr std::int64_t daysTo1970 = 719162;
    // The calendar of `std::chrono` starts at 1970-01-01, so day 719162 becomes 0 there.
    const std::chrono::year_month_day date{std::chrono::sys_days{std::chrono::days{day - daysTo1970}}};
    to = writePadded(to, static_cast<std::uint64_t>(static_cast<int>(date.year())), 4);
    *to++ = '-';
    to = writePadded(to, static_cast<unsigned>(date.month()), 2);
    *to++ = '-';
    return writePadded(to, static_cast<unsigned>(date.day()), 2);
}

// Expects less than a day, as the hours have two digits: 3661 gives 01:01:01.
char* writeTimeOfDay(char* to, std::uint32_t seconds) {
    to = writePadded(to, seconds / 3600, 2);
    *to++ = ':';
    to = writePadded(to, seconds / 60 % 60, 2);
    *to++ = ':';
    return writePadded(to, seconds % 60, 2);
}

// The ticks of the day come first, then a signed count of days from 1900-01-01, negative for
// earlier dates.
char* writeDateTime(char* to, const ColumnType&, std::string_view bytes) {
    const auto ticks = numberAt<std::uint32_t>(bytes, 0);
    const std::int64_t day = numberAt<std::int32_t>(bytes, 4);
    if (ticks >= ticksPerSecond * secondsPerDay || day < firstDayOfDateTime || day + daysTo1900 > lastDay) {
        return nullptr;
    }
    to = writeDate(to, day + daysTo1900);
    *to++ = ' ';
    to = writeTimeOfDay(to, ticks / ticksPerSecond);
    *to++ = '.';
    // Ticks become milliseconds, rounded to the nearest: 1, 2 and 3 ticks give 003, 007 and 010.
    // The last tick, 299, gives 2991 / 3 = 997, so there is never a carry into the seconds.
    return writePadded(to, (ticks % ticksPerSecond * 10 + 1) / 3, 3);
}

// Two unsigned halves: minutes of the day, then days from 1900-01-01. The day needs no check, as
// the greatest, 65535, falls in 2079.
char* writeSmallDateTime(char* to, const ColumnType&, std::string_view bytes) {
    const auto minutes = numberAt<std::uint16_t>(bytes, 0);
    if (minutes >= minutesPerDay) {
        return nullptr;
    }
    to = writeDate(to, numberAt<std::uint16_t>(bytes, 2) + daysTo1900);
    *to++ = ' ';
    return writeTimeOfDay(to, minutes * 60u);
}

// For at most eight bytes. The copy fills the low end of a zeroed number, so the three to five
// bytes of dates and times need no sign or padding.
std::uint64_t littleEndian(std::string_view bytes) {
    std::uint64_t number = 0;
    std::memcpy(&number, bytes.data(), bytes.size());
    return number;
}

char* writeDateValue(char* to, const ColumnType&, std::string_view bytes) {
    const auto day = static_cast<std::int64_t>(littleEndian(bytes));
    // Three bytes reach 16,777,215, far past the year 9999, but can't be negative, so one bound is
    // enough.
    return day <= lastDay ? writeDate(to, day) : nullptr;
}

/// A moment as stored: units of 10^-scale seconds, and a day.
char* writeMoment(char* to, int scale, std::uint64_t units, std::optional<std::int64_t> day) {
    // At scale 2 there are 100 units in a second: 360001 units are 3600 seconds and 1 unit,
    // written 01:00:00.01.
    const auto unitsPerSecond = static_cast<std::uint64_t>(powerOfTen(scale));
    // A negative day can come from `writeDateTimeOffset`, whose shift to local time may step back
    // before 0001-01-01.
    if (units >= secondsPerDay * unitsPerSecond || (day && (*day < 0 || *day > lastDay))) {
        return nullptr;
    }
    if (day) {
        to = writeDate(to, *day);
        *to++ = ' ';
    }
    to = writeTimeOfDay(to, static_cast<std::uint32_t>(units / unitsPerSecond));
    // Without fractions there is no point either.
    if (scale == 0) {
        return to;
    }
    *to++ = '.';
    return writePadded(to, units % unitsPerSecond, scale);
}

// `appendAny` can't check these sizes, since they depend on the scale. The scale is tested as well
// because `fixedSize` gives five bytes of time to everything above 4.
bool isMoment(const ColumnType& type, std::string_view bytes) {
    return type.scale <= maxTimeScale && bytes.size() == fixedSize(type.id, type.precision, type.scale);
}

char* writeTime(char* to, const ColumnType& type, std::string_view bytes) {
    return isMoment(type, bytes) ? writeMoment(to, type.scale, littleEndian(bytes), {}) : nullptr;
}

char* writeDateTime2(char* to, const ColumnType& type, std::string_view bytes) {
    if (!isMoment(type, bytes)) {
        return nullptr;
    }
    // The time comes first and the date takes the three bytes after it: at scale 7 they start at
    // byte 5.
    const std::size_t size = fixedSize(TypeId::Time, 0, type.scale);
    return writeMoment(to, type.scale, littleEndian(bytes.substr(0, size)),
                       static_cast<std::int64_t>(littleEndian(bytes.substr(size))));
}

// The stored moment is UTC, followed by the zone in minutes; the text shows local time. 23:30 with
// a zone of +60 becomes 00:30 +01:00 on the next day.
char* writeDateTimeOffset(char* to, const ColumnType& type, std::string_view bytes) {
    if (!isMoment(type, bytes)) {
        return nullptr;
    }
    const std::size_t size = fixedSize(TypeId::Time, 0, type.scale);
    const int zone = numberAt<std::int16_t>(bytes, size + 3);
    const auto unitsPerSecond = static_cast<std::int64_t>(powerOfTen(type.scale));
    const std::int64_t unitsPerDay = secondsPerDay * unitsPerSecond;
    const auto stored = static_cast<std::int64_t>(littleEndian(bytes.substr(0, size)));
    // The time has to be within its day before the shift: together with a zone of at most 14
    // hours, this means that one step of a day below always brings `local` back into range.
    if (std::abs(zone) > maxZoneMinutes || stored >= unitsPerDay) {
        return nullptr;
    }
    auto day = static_cast<std::int64_t>(littleEndian(bytes.substr(size, 3)));
    std::int64_t local = stored + zone * 60 * unitsPerSecond;
    if (local < 0) {
        local += unitsPerDay;
        --day;
    } else if (local >= unitsPerDay) {
        local -= unitsPerDay;
        ++day;
    }
    to = writeMoment(to, type.scale, static_cast<std::uint64_t>(local), day);
    if (to == nullptr) {
        return nullptr;
    }
    *to++ = ' ';
    *to++ = zone < 0 ? '-' : '+';
    // The sign is already written, so both parts are taken from the absolute value: -330 gives
    // -05:30, and -30 keeps its minus although its hours are 00.
    to = writePadded(to, static_cast<std::uint64_t>(std::abs(zone) / 60), 2);
    *to++ = ':';
    return writePadded(to, static_cast<std::uint64_t>(std::abs(zone) % 60), 2);
}

// Two digits for each byte, made at compile time: those of 0xAF stand at 350 and 351.
constexpr auto hexPairs = [] {
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::array<char, 512> result{};
    for (std::size_t byte = 0; byte < 256; ++byte) {
        result[2 * byte] = digits[byte >> 4];
        result[2 * byte + 1] = digits[byte & 15];
    }
    return result;
}();

char* writeHexByte(char* to, char byte) {
    // Through `unsigned char`, since a plain `char` may be negative from 0x80 on and would point
    // before the table.
    std::memcpy(to, &hexPairs[2 * std::size_t{static_cast<unsigned char>(byte)}], 2);
    return to + 2;
}

// The first three groups are stored with their lowest byte first, the rest in reading order. Bytes
// 33 22 11 00 at the start are written 00112233.
char* writeUniqueIdentifier(char* to, const ColumnType&, std::string_view bytes) {
    constexpr std::array<std::uint8_t, 16> order{3, 2, 1, 0, 5, 4, 7, 6, 8, 9, 10, 11, 12, 13, 14, 15};
    for (std::size_t index = 0; index < order.size(); ++index) {
        if (index == 4 || index == 6 || index == 8 || index == 10) {
            *to++ = '-';
        }
        to = writeHexByte(to, bytes[order[index]]);
    }
    return to;
}

// --- The types

enum class Form : std::uint8_t { None, Scalar, Unicode, Coded, Binary, Xml, Variant };

// `write` is set for `Form::Scalar` and null for the other forms, so it may be called for scalars
// only.
struct TypeEntry {
    TypeId id{};
    std::string_view name;
    Form form = Form::None;
    char* (*write)(char* to, const ColumnType& type, std::string_view bytes) = nullptr;
};

// A new type needs its line here, or it has no name and no text. The order is free, as `types`
// sorts the entries by id.
constexpr TypeEntry typeEntries[] = {
    {TypeId::Image, "image", Form::Binary},
    {TypeId::Text, "text", Form::Coded},
    {TypeId::UniqueIdentifier, "uniqueidentifier", Form::Scalar, writeUniqueIdentifier},
    {TypeId::Date, "date", Form::Scalar, writeDateValue},
    {TypeId::Time, "time", Form::Scalar, writeTime},
    {TypeId::DateTime2, "datetime2", Form::Scalar, writeDateTime2},
    {TypeId::DateTimeOffset, "datetimeoffset", Form::Scalar, writeDateTimeOffset},
    {TypeId::TinyInt, "tinyint", Form::Scalar, writeInteger<std::uint8_t>},
    {TypeId::SmallInt, "smallint", Form::Scalar, writeInteger<std::int16_t>},
    {TypeId::Int, "int", Form::Scalar, writeInteger<std::int32_t>},
    {TypeId::SmallDateTime, "smalldatetime", Form::Scalar, writeSmallDateTime},
    {TypeId::Real, "real", Form::Scalar, writeFloating<float, std::uint32_t>},
    {TypeId::Money, "money", Form::Scalar, writeMoney<std::int64_t>},
    {TypeId::DateTime, "datetime", Form::Scalar, writeDateTime},
    {TypeId::Float, "float", Form::Scalar, writeFloating<double, std::uint64_t>},
    {TypeId::SqlVariant, "sql_variant", Form::Variant},
    {TypeId::NText, "ntext", Form::Unicode},
    {TypeId::Bit, "bit", Form::Scalar, writeBit},
    {TypeId::Decimal, "decimal", Form::Scalar, writeDecimalValue},
    {TypeId::Numeric, "numeric", Form::Scalar, writeDecimalValue},
    {TypeId::SmallMoney, "smallmoney", Form::Scalar, writeMoney<std::int32_t>},
    {TypeId::BigInt, "bigint", Form::Scalar, writeInteger<std::int64_t>},
    {TypeId::HierarchyId, "hierarchyid", Form::Binary},
    {TypeId::Geometry, "geometry", Form::Binary},
    {TypeId::Geography, "geography", Form::Binary},
    {TypeId::VarBinary, "varbinary", Form::Binary},
    {TypeId::VarChar, "varchar", Form::Coded},
    {TypeId::Binary, "binary", Form::Binary},
    {TypeId::Char, "char", Form::Coded},
    {TypeId::Timestamp, "timestamp", Form::Binary},
    {TypeId::NVarChar, "nvarchar", Form::Unicode},
    {TypeId::NChar, "nchar", Form::Unicode},
    {TypeId::Clr, "clr", Form::Binary},
    {TypeId::Xml, "xml", Form::Xml},
    {TypeId::TableType, "table type", Form::None},
};

// One place for each value of a byte, so that an id read from stored data can be looked up
// unchecked. Ids without an entry keep an empty name and `Form::None`.
constexpr auto types = [] {
    std::array<TypeEntry, 256> result{};
    for (const TypeEntry& entry : typeEntries) {
        result[static_cast<std::size_t>(entry.id)] = entry;
    }
    return result;
}();

const TypeEntry& entryOf(TypeId id) {
    return types[static_cast<std::size_t>(id)];
}

// --- Texts and binary

void appendAscii(std::string& out, std::string_view text) {
    // The using-declaration below sets the UTF-16 form beside this one; without it this function
    // would hide that form from the templates.
    out.append(text);
}

using engine::appendAscii;

void appendUnits(std::string& out, std::u16string_view units) {
    appendUtf8(out, units);
}

void appendUnits(std::u16string& out, std::u16string_view units) {
    out.append(units);
}

// How many bytes at the start are ASCII. Eight are tested at once by their top bits; the second
// loop then finds the exact place within the last eight, or goes through a shorter end.
std::size_t asciiLength(std::string_view bytes) {
    std::size_t at = 0;
    for (std::uint64_t eight = 0; at + sizeof eight <= bytes.size(); at += sizeof eight) {
        std::memcpy(&eight, bytes.data() + at, sizeof eight);
        if ((eight & 0x8080808080808080) != 0) {
            break;
        }
    }
    while (at < bytes.size() && static_cast<unsigned char>(bytes[at]) < 0x80) {
        ++at;
    }
    return at;
}

/// Small steps through a buffer, since growing the text for each character would cost more than converting it.
template <typename Text>
class UnitBuffer {
public:
    explicit UnitBuffer(Text& out) : out_(out) {}
    // The last units reach the text here, so it is complete only once the buffer is gone.
    ~UnitBuffer() { flush(); }

    void add(char32_t code) {
        // Room for two is made beforehand, so that a flush never falls within a surrogate pair.
        // Converted apart, the halves would become three bytes of UTF-8 each instead of four
        // together.
        if (used_ + 2 > units_.size()) {
            flush();
        }
        if (code >= 0x10000) {
            // 0xD7C0 is 0xD800 less the 0x40 that 0x10000 leaves after the shift: U+1F600 gives
            // 0xD83D here and 0xDE00 below.
            units_[used_++] = static_cast<char16_t>(0xD7C0 + (code >> 10));
            code = 0xDC00 | (code & 0x3FF);
        }
        units_[used_++] = static_cast<char16_t>(code);
    }

private:
    void flush() {
        appendUnits(out_, {units_.data(), used_});
        used_ = 0;
    }

    Text& out_;
    // Not initialised; only the first `used_` units are ever read.
    std::array<char16_t, 256> units_;
    std::size_t used_ = 0;
};

/// Answers how many bytes it took: all of them, but for a character that the end cuts in two when `isLast` is not
/// set. Nothing when the code page is unknown.
template <typename Text>
std::optional<std::size_t> appendCoded(Text& out, std::uint16_t codePage, std::string_view bytes, bool isLast) {
    std::size_t at = asciiLength(bytes);
    appendAscii(out, bytes.substr(0, at));
    // Plain ASCII ends here, before the code page is looked up, and so succeeds even if the page
    // is unknown.
    if (at == bytes.size()) {
        return at;
    }
    const CodePage* const page = codePage == CodePage::utf8 ? nullptr : CodePage::find(codePage);
    if (page == nullptr && codePage != CodePage::utf8) {
        // The ASCII at the start is already in `out` by now; `appendAny` takes it back.
        return {};
    }
    UnitBuffer<Text> buffer(out);
    // From the first other byte on, each character is decoded singly, as the second byte of a
    // double-byte character may itself lie below 0x80.
    while (at < bytes.size()) {
        char32_t code = 0;
        std::size_t size = 0;
        if (page != nullptr) {
            const CodePage::Character character = page->first(bytes.substr(at));
            code = character.unit;
            size = character.size;
        } else {
            const Utf8Character character = firstCharacter(bytes.substr(at));
            code = character.code;
            size = character.size;
        }
        // The bytes end within a character. It stays for the next piece, or, when nothing follows,
        // its byte becomes the character of the same number: a lone E2 at the end of UTF-8 gives
        // U+00E2.
        if (size == 0) {
            if (!isLast) {
                break;
            }
            code = static_cast<unsigned char>(bytes[at]);
            size = 1;
        }
        buffer.add(code);
        at += size;
    }
    return at;
}

void appendStoredUnits(std::string& out, std::string_view bytes) {
    appendUtf8FromUnits(out, bytes);
}

void appendStoredUnits(std::u16string& out, std::string_view bytes) {
    appendStored(out, bytes);
}

/// As above: a pair of surrogates stays together.
template <typename Text>
std::size_t appendUnicode(Text& out, std::string_view bytes, bool isLast) {
    // Rounded down to whole units; an odd byte isn't counted as taken.
    std::size_t size = bytes.size() / sizeof(char16_t) * sizeof(char16_t);
    // The last unit is the first half of a pair, such as 0xD83D, and its second half may open the
    // next piece. With `isLast` it is written as it is.
    if (!isLast && size != 0 && (numberAt<std::uint16_t>(bytes, size - sizeof(char16_t)) & 0xFC00) == 0xD800) {
        size -= sizeof(char16_t);
    }
    appendStoredUnits(out, bytes.substr(0, size));
    return size;
}

// Converts 256 bytes at a time into a buffer of 512 digits. No bytes add nothing; the prefix is
// the caller's affair.
template <typename Text>
void appendHex(Text& out, std::string_view bytes) {
    std::array<char, 512> buffer;
    while (!bytes.empty()) {
        const std::string_view some = bytes.substr(0, buffer.size() / 2);
        char* to = buffer.data();
        for (const char byte : some) {
            to = writeHexByte(to, byte);
        }
        appendAscii(out, {buffer.data(), to});
        bytes.remove_prefix(some.size());
    }
}

constexpr std::string_view hexPrefix = "0x";

/// Apart from `appendAny`, as a decoder takes room that other values don't need.
template <typename Text>
[[gnu::noinline]] bool appendXml(Text& out, std::string_view bytes) {
    BinaryXml xml;
    std::u16string text;
    // The text is collected apart, so `out` stays untouched when the document breaks off or is
    // malformed.
    if (!xml.append(text, bytes) || !xml.finish()) {
        return false;
    }
    appendUnits(out, text);
    return true;
}

// Converts a value whose bytes are all there. When the answer is false, `out` is as it was before.
template <typename Text>
bool appendAny(Text& out, const ColumnType& type, std::string_view bytes) {
    const TypeEntry& entry = entryOf(type.id);
    switch (entry.form) {
        case Form::Scalar: {
            const std::size_t size = fixedSize(type.id);
            // The writers read their bytes without looking at the length, so it is settled here.
            // Where `size` is 0 (decimals and times), the writer compares it with precision or
            // scale itself.
            if (bytes.empty() || (size != 0 && bytes.size() != size)) {
                return false;
            }
            char buffer[longestScalar];
            const char* const end = entry.write(buffer, type, bytes);
            if (end == nullptr) {
                return false;
            }
            appendAscii(out, {buffer, end});
            return true;
        }
        case Form::Unicode:
            if (bytes.size() % sizeof(char16_t) != 0) {
                return false;
            }
            appendUnicode(out, bytes, true);
            return true;
        case Form::Coded: {
            const std::size_t before = out.size();
            if (!appendCoded(out, type.codePage, bytes, true)) {
                // Removes the ASCII that was written before the code page proved unknown.
                out.resize(before);
                return false;
            }
            return true;
        }
        case Form::Binary:
            appendAscii(out, hexPrefix);
            appendHex(out, bytes);
            return true;
        case Form::Xml:
            return appendXml(out, bytes);
        case Form::Variant: {
            // A copy, because `openVariant` reads the outer collation from it and then puts the
            // inner type in its place. The recursion ends after one level, as a variant within a
            // variant is refused there.
            ColumnType inner = type;
            return openVariant(bytes, inner) && appendAny(out, inner, bytes);
        }
        case Form::None:
            break;
    }
    return false;
}

}  // namespace

bool appendText(std::string& out, const ColumnType& type, std::string_view bytes) {
    return appendAny(out, type, bytes);
}

bool appendText(std::u16string& out, const ColumnType& type, std::string_view bytes) {
    return appendAny(out, type, bytes);
}

// Takes the head off a variant: the type id, a version, then what that type needs. For a decimal
// these are precision and scale, so its value starts at byte 4. Both arguments change only when
// the answer is true.
bool openVariant(std::string_view& bytes, ColumnType& type) {
    constexpr std::size_t headSize = 2;
    constexpr char knownVersion = 1;
    if (bytes.size() < headSize || bytes[1] != knownVersion) {
        return false;
    }
    ColumnType own;
    own.id = static_cast<TypeId>(bytes[0]);
    std::size_t size = headSize;
    switch (own.id) {
        case TypeId::Decimal:
        case TypeId::Numeric:
            own.precision = numberAt<std::uint8_t>(bytes, headSize);
            own.scale = numberAt<std::uint8_t>(bytes, headSize + 1);
            size += 2;
            break;
        case TypeId::Time:
        case TypeId::DateTime2:
        case TypeId::DateTimeOffset:
            own.scale = numberAt<std::uint8_t>(bytes, headSize);
            size += 1;
            break;
        case TypeId::Binary:
        case TypeId::VarBinary:
            own.length = numberAt<std::uint16_t>(bytes, headSize);
            size += 2;
            break;
        case TypeId::Char:
        case TypeId::VarChar:
        case TypeId::NChar:
        case TypeId::NVarChar:
            own.length = numberAt<std::uint16_t>(bytes, headSize);
            // The head holds just the number of a collation, at byte 4 after the length; the
            // collation that came in with `type` finds the one it belongs to. This sets the code
            // page too.
            own.setCollation(type.collation.sibling(numberAt<std::uint32_t>(bytes, headSize + 2)));
            size += 6;
            break;
        default:
            // The remaining scalars have nothing after the version. Large types, CLR types,
            // variants and unknown ids end here.
            if (entryOf(own.id).form != Form::Scalar) {
                return false;
            }
    }
    // Equal sizes are allowed: an empty varchar has nothing after its head.
    if (bytes.size() < size) {
        return false;
    }
    bytes.remove_prefix(size);
    type = own;
    return true;
}

// True for all that is written as 0x and digits, which includes timestamp, image and the CLR
// types.
bool isBinary(TypeId id) {
    return entryOf(id).form == Form::Binary;
}

std::string_view typeName(TypeId id) {
    return entryOf(id).name;
}

// --- Values in pieces

class ValueTextStream::State {
public:
    State(const ColumnType& type, BinaryXml::Blanks blanks) : type_(type), form_(entryOf(type.id).form) {
        if (form_ == Form::Xml) {
            xml_.emplace(blanks);
        }
    }

    // Writes what can be converted so far. After a false answer, `out` keeps what was written
    // before the fault.
    template <typename Text>
    bool append(Text& out, std::string_view piece) {
        if (xml_) {
            std::u16string text;
            const bool isSound = xml_->append(text, piece);
            appendUnits(out, text);
            return isSound;
        }
        if (form_ == Form::Binary) {
            begin(out);
            appendHex(out, piece);
            return true;
        }
        // Scalars and variants can't be converted in parts, so they are collected until `finish`.
        if (form_ != Form::Unicode && form_ != Form::Coded) {
            rest_.append(piece);
            return true;
        }
        if (!rest_.empty()) {  // a character that began in the piece before
            rest_.append(piece);
            // `piece` now looks into `rest_`, which therefore must not change until the conversion
            // is done.
            piece = rest_;
        }
        const std::optional<std::size_t> taken = convert(out, piece, false);
        // A new string is made before the old one is replaced, since `piece` may be a view of it.
        // If a surrogate pair is split between two pieces, its first two bytes wait here.
        rest_ = std::string(piece.substr(taken.value_or(0)));
        return taken.has_value();
    }

    // To be called once, after the last piece: what is left in `rest_` is written but not cleared.
    template <typename Text>
    bool finish(Text& out) {
        if (xml_) {
            return xml_->finish();
        }
        if (form_ == Form::Binary) {
            // A value without any pieces still gets its prefix and reads 0x.
            begin(out);
            return true;
        }
        const bool isText = form_ == Form::Unicode || form_ == Form::Coded;
        // For texts, `rest_` is at most a character cut short, now converted as the last one; an
        // odd byte of UTF-16 makes the value fail. Scalars and variants are converted here as a
        // whole.
        return (isText && rest_.empty()) || appendAny(out, type_, rest_);
    }

private:
    template <typename Text>
    void begin(Text& out) {
        if (!hasBegun_) {
            appendAscii(out, hexPrefix);
            hasBegun_ = true;
        }
    }

    template <typename Text>
    std::optional<std::size_t> convert(Text& out, std::string_view bytes, bool isLast) const {
        return form_ == Form::Unicode ? appendUnicode(out, bytes, isLast)
                                      : appendCoded(out, type_.codePage, bytes, isLast);
    }

    ColumnType type_;
    Form form_;
    // Set for xml only; its presence decides the way through `append` and `finish`.
    std::optional<BinaryXml> xml_;
    bool hasBegun_ = false;
    // The start of an unfinished character for texts, everything so far for scalars and variants.
    std::string rest_;
};

ValueTextStream::ValueTextStream(const ColumnType& type, BinaryXml::Blanks blanks)
    : state_(std::make_unique<State>(type, blanks)) {}

// Defined here because destroying `state_` needs the complete `State`, which only this source
// knows.
ValueTextStream::~ValueTextStream() = default;

bool ValueTextStream::append(std::string& out, std::string_view piece) {
    return state_->append(out, piece);
}

bool ValueTextStream::append(std::u16string& out, std::string_view piece) {
    return state_->append(out, piece);
}

bool ValueTextStream::finish(std::string& out) {
    return state_->finish(out);
}

bool ValueTextStream::finish(std::u16string& out) {
    return state_->finish(out);
}

// --- Whole values

namespace {

// A literal, so `why` may outlive the call.
constexpr const char* noValue = "its bytes are no value of the column's type";

/// Apart from the others, whose way is shorter without a decoder to make room for.
template <typename Text>
[[gnu::noinline]] bool appendLarge(Text& out, const ColumnType& type, LargeValue& value, std::size_t limit,
                                   const char*& why) {
    ValueTextStream stream(type);
    // Set beforehand as the reason for each false answer of the stream; an error of the value
    // itself replaces it below.
    why = noValue;
    std::size_t left = limit;
    // `limit` counts stored bytes, not characters. With a limit of 10 and pieces of 8 bytes, the
    // second adds 2 and the loop ends there.
    for (std::string_view piece = value.next(); !piece.empty(); piece = value.next()) {
        if (!stream.append(out, piece.substr(0, left))) {
            return false;
        }
        if (piece.size() > left) {
            // Cut off on purpose, which is a success. `finish` is left out, since it would take a
            // character or document cut by the limit for a faulty one.
            return true;
        }
        left -= piece.size();
    }
    // An empty piece may mean the end or a break, and only the error tells which. The text read up
    // to a break stays in `out`.
    if (value.error() != nullptr) {
        why = value.error();
        return false;
    }
    return stream.finish(out);
}

// `why` has a meaning only after a false answer, as it may be set on success too.
template <typename Text>
bool appendValue(Text& out, const ColumnType& type, const Value& value, std::size_t limit, const char*& why) {
    switch (value.state) {
        case Value::State::Null:
        case Value::State::AddedLater:
            // Null adds nothing and succeeds, just like an empty text; a caller that must tell
            // them apart asks `isNull()`.
            return true;
        case Value::State::Unreadable:
            why = value.why;
            return false;
        case Value::State::Bytes:
            why = noValue;
            // `limit` plays no part here: a value within its record is written whole.
            return appendAny(out, type, value.bytes);
        case Value::State::Large:
            break;
    }
    return appendLarge(out, type, *value.large, limit, why);
}

}  // namespace

bool appendText(std::string& out, const ColumnType& type, const Value& value, std::size_t limit, const char*& why) {
    return appendValue(out, type, value, limit, why);
}

bool appendText(std::u16string& out, const ColumnType& type, const Value& value, std::size_t limit, const char*& why) {
    return appendValue(out, type, value, limit, why);
}

}  // namespace engine
