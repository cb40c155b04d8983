/*
 * Checks how the bytes of a column value become text, without a backup or a database around them.
 * The first test feeds a table of hexadecimal bytes to the narrow and the wide form of appendText,
 * the second one tries many floating point numbers against the C library, and the last two hand
 * values over in pieces through LargeBytes. The piecewise tests take the conversion of the whole
 * value as their measure, so they rely on the first test for what is correct. A refused value must
 * return false and leave nothing behind in the output.
 */
#include "engine/values/ValueText.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <random>

#include "engine/values/Unicode.h"
#include "tests/engine/Hex.h"

using namespace engine;
using namespace std::string_literals;

namespace {

// Takes plain ints so that the tables below stay short, and narrows them to the fields' own sizes.
// Precision, scale and code page are set for types that have no use for them too.
ColumnType typed(TypeId id, int precision = 0, int scale = 0, int codePage = 1252) {
    ColumnType type;
    type.id = id;
    type.precision = static_cast<std::uint8_t>(precision);
    type.scale = static_cast<std::uint8_t>(scale);
    type.codePage = static_cast<std::uint16_t>(codePage);
    return type;
}

// Told from a real text by its pointer, not by its content: an empty string is a valid result, as
// for an empty varchar.
constexpr const char* noValue = nullptr;

struct Case {
    ColumnType type;
    const char* hex;
    const char* text;  // `noValue`: the bytes must be refused
};

// Stands in for a value stored outside its row and hands it out in pieces of a chosen size. It can
// be read once, since the position only moves forward, and the views it returns point into its own
// string, so it must outlive them. After the last byte next() gives an empty piece. The error is
// the same before, during and after reading.
class LargeBytes : public LargeValue {
public:
    LargeBytes(std::string bytes, std::size_t pieceSize, const char* error = nullptr)
        : bytes_(std::move(bytes)), pieceSize_(pieceSize), error_(error) {}

    std::uint64_t size() const override { return bytes_.size(); }
    std::string_view next() override {
        // The position never passes the size, so substr doesn't throw. "abc" in pieces of 2 gives
        // "ab", "c" and then an empty view.
        const std::string_view piece = std::string_view(bytes_).substr(at_, pieceSize_);
        at_ += piece.size();
        return piece;
    }
    const char* error() const override { return error_; }

private:
    std::string bytes_;
    std::size_t pieceSize_;
    const char* error_;
    std::size_t at_ = 0;
};

}  // namespace

TEST(ValueText, EveryTypeHasItsCanonicalForm) {
    // The bytes stand as they are stored, lowest first. For the decimal "01 1a040000" the sign
    // byte 01 means positive and 0x041a is 1050, which a scale of 2 makes 10.50; 0x2710 is 10000,
    // too long for a precision of 4. A time of day is refused from the first step past its end:
    // the smalldatetime 0x059f is minute 1439, or 23:59, and 0x05a0 would be minute 1440. The
    // datetimeoffset 0x014a78 is 84600 seconds, 23:30, and 0x0078 adds 120 minutes.
    const Case cases[] = {
        {typed(TypeId::TinyInt), "ff", "255"},
        {typed(TypeId::SmallInt), "0080", "-32768"},
        {typed(TypeId::Int), "ffffffff", "-1"},
        {typed(TypeId::BigInt), "0000000000000080", "-9223372036854775808"},
        {typed(TypeId::Int), "ffffff", noValue},
        {typed(TypeId::Bit), "01", "1"},
        {typed(TypeId::Decimal, 4, 2), "01 1a040000", "10.50"},
        {typed(TypeId::Decimal, 4, 2), "00 05000000", "-0.05"},
        {typed(TypeId::Decimal, 4, 2), "00 00000000", "0.00"},
        {typed(TypeId::Decimal, 4, 2), "01 10270000", noValue},  // five digits
        {typed(TypeId::Decimal, 4, 2), "02 10000000", noValue},
        {typed(TypeId::Numeric, 38, 0), "00 ffffffff3f228a097ac4865aa84c3b4b",
         "-99999999999999999999999999999999999999"},
        {typed(TypeId::Numeric, 38, 38), "01 01000000000000000000000000000000",
         "0.00000000000000000000000000000000000001"},
        {typed(TypeId::Numeric, 38, 20), "01 00000000010000000100000000000000", "0.18446744078004518912"},
        {typed(TypeId::Money), "20bf020000000000", "18.0000"},
        {typed(TypeId::Money), "0000000000000080", "-922337203685477.5808"},
        {typed(TypeId::SmallMoney), "ffffffff", "-0.0001"},
        {typed(TypeId::Float), "9a9999999999b93f", "0.1"},
        {typed(TypeId::Float), "000000000000f07f", noValue},
        {typed(TypeId::Real), "cdcccc3d", "0.1"},
        {typed(TypeId::Real), "fd43ae15", "7.03853069e-26"},  // by way of a double, 7.038531e-26 is the one beside it
        {typed(TypeId::DateTime), "0000000031840000", "1992-08-27 00:00:00.000"},
        {typed(TypeId::DateTime), "ff818b01 7f242d00", "9999-12-31 23:59:59.997"},
        {typed(TypeId::DateTime), "00000000 462effff", "1753-01-01 00:00:00.000"},
        {typed(TypeId::DateTime), "00000000 452effff", noValue},
        {typed(TypeId::DateTime), "00828b01 00000000", noValue},
        {typed(TypeId::SmallDateTime), "9f05 ffff", "2079-06-06 23:59:00"},
        {typed(TypeId::SmallDateTime), "a005 0000", noValue},
        {typed(TypeId::Date), "000000", "0001-01-01"},
        {typed(TypeId::Date), "dab937", "9999-12-31"},
        {typed(TypeId::Date), "dbb937", noValue},
        {typed(TypeId::Time, 0, 7), "ffbf692ac9", "23:59:59.9999999"},
        {typed(TypeId::Time, 0, 7), "00c0692ac9", noValue},
        {typed(TypeId::Time, 0, 0), "7f5101", "23:59:59"},
        {typed(TypeId::Time, 0, 0), "7f510100", noValue},
        {typed(TypeId::DateTime2, 0, 3), "01000000 5b950a", "1900-01-01 00:00:00.001"},
        {typed(TypeId::DateTime2, 0, 3), "01000000 3c0a3b", noValue},
        // 23:30 in UTC is already the next day two hours further east
        {typed(TypeId::DateTimeOffset, 0, 0), "784a01 163b0b 7800", "2016-03-01 01:30:00 +02:00"},
        {typed(TypeId::DateTimeOffset, 0, 0), "100e00 173b0b 88ff", "2016-02-29 23:00:00 -02:00"},
        {typed(TypeId::UniqueIdentifier), "00112233 4455 6677 8899aabbccddeeff",
         "33221100-5544-7766-8899-AABBCCDDEEFF"},
        {typed(TypeId::Binary), "00ff", "0x00FF"},
        {typed(TypeId::VarBinary), "", "0x"},
        {typed(TypeId::Xml), "dfff01b004 f0016100 ef000001 f801 f7", "<a/>"},
        {typed(TypeId::Xml), "dfff01b004 f0016100 ef000001 f801", noValue},
        {typed(TypeId::NVarChar), "4100 e400 2020 3dd800de", "Aä\u2020\U0001F600"},
        {typed(TypeId::NVarChar), "410042", noValue},
        {typed(TypeId::NChar), "3dd8 2000", "\xED\xA0\xBD "},
        {typed(TypeId::VarChar), "", ""},
        {typed(TypeId::VarChar), "41 80 81 e4", "A\u20AC\u0081ä"},  // 0x81 is undefined
        {typed(TypeId::VarChar, 0, 0, 1251), "cfe5f2f0", "Петр"},
        {typed(TypeId::VarChar, 0, 0, 437), "81", "ü"},
        {typed(TypeId::VarChar, 0, 0, 1255), "e0 c8", "\u05D0\u05B8"},  // letter and vowel stay apart
        {typed(TypeId::VarChar, 0, 0, 932), "93fa 967b 5c b1 80", "日本\\\uFF71\u0080"},
        {typed(TypeId::VarChar, 0, 0, 936), "d6d0 41 d6", "中A\u00D6"},  // ends in half a character
        {typed(TypeId::VarChar, 0, 0, 949), "b0a1", "가"},
        {typed(TypeId::VarChar, 0, 0, 950), "a4a4", "中"},
        {typed(TypeId::VarChar, 0, 0, 65001), "e4b8ad f09f9880 ff", "中\U0001F600ÿ"},
        {typed(TypeId::VarChar, 0, 0, 65001), "c080 e4b8", "À\u0080ä¸"},  // overlong, then cut
        {typed(TypeId::VarChar, 0, 0, 9999), "41", "A"},
        {typed(TypeId::VarChar, 0, 0, 9999), "41e4", noValue},
        {typed(TypeId::SqlVariant), "3801 02000000", "2"},
        {typed(TypeId::SqlVariant), "6a01 0402 01 1a040000", "10.50"},
        {typed(TypeId::SqlVariant), "2901 00 010000", "00:00:01"},
        {typed(TypeId::SqlVariant), "a501 0800 0aff", "0x0AFF"},
        {typed(TypeId::SqlVariant), "e701 0802 08d00034 6d00", "m"},
        {typed(TypeId::SqlVariant), "a701 0802 15d00000 cf", "П"},
        {typed(TypeId::SqlVariant), "a701 0802 08d02400 c5bd", "Ž"},  // UTF-8
        {typed(TypeId::SqlVariant), "6201 3801 02000000", noValue},   // never one within another
        {typed(TypeId::SqlVariant), "e701 08", noValue},
        {typed(TypeId::TableType), "00", noValue},
    };
    for (const Case& one : cases) {
        const std::string bytes = fromHex(one.hex);
        // Starting with a character shows two things at once: that the text is appended and not
        // assigned, and that a refused value takes back whatever was written before the fault was
        // found.
        std::string narrow = "<";
        std::u16string wide = u"<";
        const bool isValue = one.text != noValue;
        EXPECT_EQ(appendText(narrow, one.type, bytes), isValue) << typeName(one.type.id) << ' ' << one.hex;
        EXPECT_EQ(appendText(wide, one.type, bytes), isValue) << typeName(one.type.id) << ' ' << one.hex;
        EXPECT_EQ(narrow, "<"s + (isValue ? one.text : "")) << typeName(one.type.id) << ' ' << one.hex;
        // The narrow text was checked against the table, so the wide one just has to say the same.
        // This holds for half a surrogate pair too, which both sides write as the three bytes ED
        // A0 BD.
        EXPECT_EQ(toUtf8(wide), narrow) << typeName(one.type.id) << ' ' << one.hex;
    }
}

TEST(ValueText, FloatsHaveTheFewestDigitsThatGiveThemBack) {
    // The fixed seed gives the same numbers in each run, so a failure can be repeated.
    std::mt19937_64 random(7);
    // Takes a double or a float as it is. The assertions return from this lambda alone, so after a
    // failure the loops below go on with the next number.
    const auto checkOne = [](auto number, TypeId type, int mostDigits) {
        std::string found;
        ASSERT_TRUE(appendText(found, typed(type), {reinterpret_cast<const char*>(&number), sizeof number}));
        // A server reads what scripts have for a real as a float, and rounds that.
        ASSERT_EQ(static_cast<decltype(number)>(std::strtod(found.c_str(), nullptr)), number) << found;
        // The comparison above takes -0.0 and 0.0 for equal, so the sign needs a check of its own.
        ASSERT_EQ(found.starts_with('-'), std::signbit(number));
        char printed[64];
        std::snprintf(printed, sizeof printed, "%.*g", mostDigits, static_cast<double>(number));
        const std::size_t exponent = found.find('e');
        // An exponent is allowed just where printf with %g uses one as well; a number of everyday
        // size must be written out.
        ASSERT_TRUE(exponent == found.npos || std::strchr(printed, 'e') != nullptr) << found;
        // The zeros at the end of a whole number, as in 100, hold its size and can't be dropped,
        // so counting digits would prove nothing.
        if (exponent == found.npos && found.find('.') == found.npos) {
            return;  // a whole number
        }
        std::string digits = found.substr(0, exponent);
        std::erase_if(digits, [](char one) { return one < '0' || one > '9'; });
        // Leading zeros don't count: "0.25" leaves "025", three characters less one zero less one
        // digit, so 1. Printed with a single digit the number is no longer 0.25, hence two digits
        // were needed.
        const int fewer = static_cast<int>(digits.size() - digits.find_first_not_of('0')) - 1;
        // %e writes one digit in front of the point, so its precision is one less than the digits
        // wanted. The maximum keeps 0 from becoming -1, which printf would take as no precision at
        // all and print six places.
        std::snprintf(printed, sizeof printed, "%.*e", std::max(fewer - 1, 0), static_cast<double>(number));
        ASSERT_TRUE(fewer == 0 || static_cast<decltype(number)>(std::strtod(printed, nullptr)) != number) << found;
    };
    const auto check = [&](double number) {
        checkOne(number, TypeId::Float, 17);
        // A float ends near 3.4e38, and a larger double can't be converted to it.
        if (std::abs(number) < 3e38) {
            checkOne(static_cast<float>(number), TypeId::Real, 9);
        }
    };
    for (const double number : {0.0, -0.0, -1.5, 9.9999999999999995e-5, 1e17, 99999999999999984.0, 0.99999999999999989,
                                9.9999999995, 999999999.5, 5e-324, 1.7976931348623157e308}) {
        check(number);
    }
    // Neighbours of powers are the hard cases: next to a power of two the gap to the number below
    // is half of that to the one above, and next to a power of ten the count of digits changes.
    for (int power = -20; power < 25; ++power) {
        for (const double around : {std::pow(10.0, power), std::pow(2.0, power)}) {
            check(around);
            check(std::nextafter(around, 0));
            check(std::nextafter(around, 1e300));
        }
    }
    for (int round = 0; round < 100000; ++round) {
        const std::uint64_t bits = random();
        // Random bits may also be an infinity or no number at all, and such values are refused
        // instead of written.
        if (const auto number = std::bit_cast<double>(bits); std::isfinite(number)) {
            check(number);
        }
        // The shift leaves 44 bits with their sign, so these are numbers up to about 8.8 thousand
        // million with at most three decimals.
        check(static_cast<double>(static_cast<std::int64_t>(bits) >> 20) / 1000);  // the everyday ones
        // Dividing by 2 to the 20th loses nothing, so the fractions end exactly and rounding meets
        // true ties.
        check(static_cast<double>(bits >> 20) / 1048576);                          // with exact halves
    }
}

TEST(ValueText, PiecesReadAsTheWholeWhereverTheyAreCut) {
    struct Whole {
        ColumnType type;
        std::string bytes;
    };
    // The bytes are chosen so that a cut can fall into a surrogate pair, a character of two, three
    // or four bytes, or a decimal within a variant. Several also hold or end in an incomplete
    // character, which must not be mistaken for one that goes on in the next piece.
    const Whole wholes[] = {
        {typed(TypeId::NText), fromHex("4100 3dd800de 3dd8 3dd800de ac20 00de 3dd8")},
        {typed(TypeId::Text, 0, 0, 932), fromHex("93fa 41 967b 80 967b 93")},
        {typed(TypeId::Text, 0, 0, 65001), fromHex("41 f09f9880 e4b8ad e4b8 41 c3a4 f09f98")},
        {typed(TypeId::Image), fromHex("00010203ff")},
        {typed(TypeId::Image), {}},
        {typed(TypeId::SqlVariant), fromHex("6a01 0402 01 1a040000")},
    };
    for (const Whole& whole : wholes) {
        std::string expected;
        ASSERT_TRUE(appendText(expected, whole.type, whole.bytes));
        // Goes one past the size, so that the value also comes in one piece that isn't filled. The
        // empty image still gets one round, with a piece size of 1.
        for (std::size_t pieceSize = 1; pieceSize <= whole.bytes.size() + 1; ++pieceSize) {
            LargeBytes large(whole.bytes, pieceSize);
            // A LargeBytes is used up by one reading, so the wide conversion needs a second one.
            LargeBytes again(whole.bytes, pieceSize);
            Value value;
            value.state = Value::State::Large;
            value.large = &large;
            std::string narrow;
            std::u16string wide;
            const char* why = nullptr;
            EXPECT_TRUE(appendText(narrow, whole.type, value, std::string::npos, why));
            value.large = &again;
            EXPECT_TRUE(appendText(wide, whole.type, value, std::string::npos, why));
            EXPECT_EQ(narrow, expected) << typeName(whole.type.id) << " by " << pieceSize;
            EXPECT_EQ(toUtf8(wide), expected) << typeName(whole.type.id) << " by " << pieceSize;
        }
    }
}

TEST(ValueText, AnIncompleteValueSaysWhy) {
    LargeBytes lost("abc", 2, "a page is lost");
    Value value;
    value.state = Value::State::Large;
    value.large = &lost;
    std::string text;
    const char* why = nullptr;
    // The limit of 100 lies beyond the three bytes, so reading gets to the end and has to ask for
    // the error there.
    EXPECT_FALSE(appendText(text, typed(TypeId::Text), value, 100, why));
    EXPECT_STREQ(why, "a page is lost");

    LargeBytes longText("abcdef", 4);
    value.large = &longText;
    // appendText adds to what is there, and the failed call may have left the bytes that did
    // arrive.
    text.clear();
    // The limit of 5 falls into the second piece: "abcd" is taken whole and "e" from "ef". A text
    // cut by the limit still counts as a success.
    EXPECT_TRUE(appendText(text, typed(TypeId::Text), value, 5, why));
    EXPECT_EQ(text, "abcde");
}
