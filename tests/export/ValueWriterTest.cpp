/*
 * Hands values to a ValueWriter as the raw bytes a server stores, together with their column type,
 * and compares the SQL that comes out. The helper written makes a new writer for each value and
 * turns a refusal into a word that no literal looks like, so that accepted and refused values can
 * be checked in the same way.
 */
#include "export/ValueWriter.h"

#include <gtest/gtest.h>

#include <bit>
#include <limits>

#include "tests/engine/Hex.h"

using engine::ColumnType;
using engine::TypeId;

namespace {

// The type of the argument decides how many bytes there are, so it must have the width of the
// stored value: 0.1 gives eight bytes for Float, 0.1f four for Real.
template <class Number>
std::string bytes(Number number) {
    return {reinterpret_cast<const char*>(&number), sizeof number};
}

// What a refusing writer may have left in out is dropped.
std::u16string written(const ColumnType& type, std::string_view value) {
    exporting::ValueWriter writer;
    std::u16string out;
    return writer.append(out, type, value) ? out : u"refused";
}

TEST(ValueWriter, LeavesNothingToTheServersSettings) {
    const ColumnType real{TypeId::Real};
    const ColumnType number{TypeId::Float};
    // The exponent makes it a float literal; without one the server would read a decimal, which
    // also has no negative zero.
    EXPECT_EQ(written(number, bytes(0.1)), u"0.1e0");
    EXPECT_EQ(written(number, bytes(-0.0)), u"-0e0");
    EXPECT_EQ(written(number, bytes(1.7976931348623157e308)), u"1.7976931348623157e+308");
    EXPECT_EQ(written(real, bytes(0.1f)), u"0.1e0");
    // SQL has no literal for these.
    for (const double impossible :
         {std::numeric_limits<double>::infinity(), std::numeric_limits<double>::quiet_NaN()}) {
        EXPECT_EQ(written(number, bytes(impossible)), u"refused");
    }

    EXPECT_EQ(written({TypeId::Int}, bytes(std::numeric_limits<std::int32_t>::min())), u"-2147483648");
    // Money counts ten-thousandths, so -5 is -0.0005.
    EXPECT_EQ(written({TypeId::Money}, bytes(std::int64_t{-5})), u"-0.0005");
    // Minutes come first, then days since 1900: one minute on day 0. The form with a T is read
    // alike under every language and date format.
    EXPECT_EQ(written({TypeId::SmallDateTime}, std::string("\x01\x00\x00\x00", 4)), u"'1900-01-01T00:01:00'");
    // Five bytes of time, three of days since 0001-01-01, two of offset in minutes. The time is
    // stored in UTC, so midnight of day 1 with 0x3C = 60 minutes is written as 01:00 with +01:00.
    EXPECT_EQ(written({TypeId::DateTimeOffset, 10, 34, 7}, std::string("\0\0\0\0\0\x01\0\0\x3C\0", 10)),
              u"'0001-01-02T01:00:00.0000000+01:00'");
    EXPECT_EQ(written({TypeId::VarBinary, -1}, ""), u"0x");
    EXPECT_EQ(written({TypeId::HierarchyId, -1}, "\x58"), u"CAST(0x58 AS hierarchyid)");
    EXPECT_EQ(written({TypeId::Clr, -1}, "\x58"), u"0x58");
}

/// One that it refuses would cost the whole statement.
TEST(ValueWriter, KnowsWhichSpatialValuesAServerTakes) {
    // Puts a value together in its stored order: the reference system (0x10E6 = 4326), version and
    // flags with perhaps a count of points, the coordinates, then the lists of figures and shapes.
    const auto value = [](const char* head, std::initializer_list<double> numbers, const char* lists = "") {
        std::string all = fromHex("e6100000") + fromHex(head);
        for (const double number : numbers) {
            all += bytes(number);
        }
        return all + fromHex(lists);
    };
    // One figure that starts at point 0, and one shape without a parent that starts at figure 0
    // and is a polygon. It fits the four points of the sound case, but not the one that announces
    // five.
    const char* const polygon = "01000000 02 00000000  01000000 ffffffff 00000000 03";
    const struct {
        std::string value;
        bool isOnEarth, isOnPlane;
    } cases[] = {
        {value("01 0c", {47.6, -122.3}), true, true},
        {value("01 0d", {47.6, -122.3, 5}), true, true},
        {value("01 14", {1, 2, 3, 4}), true, true},
        {value("01 04 04000000", {0, 0, 0, 1, 1, 1, 0, 0}, polygon), true, true},
        {value("01 04 00000000", {}, "00000000 01000000 ffffffff ffffffff 01"), true, true},
        {value("02 04 03000000", {0, 0, 0, 1, 1, 1},
               "01000000 03 00000000 01000000 ffffffff 00000000 09 02000000 0203"),
         true, true},
        {value("01 0c", {-122.3, 47.6}), false, true},
        {value("01 0c", {std::numeric_limits<double>::quiet_NaN(), 0}), false, false},
        {value("01 0c", {47.6}), false, false},
        {value("07 0c", {47.6, -122.3}), false, false},
        {value("01 04 05000000", {0, 0, 0, 1, 1, 1, 0, 0}, polygon), false, false},
        {value("01 04 ffffffff", {0, 0}), false, false},
        {"", false, false},
    };
    for (const auto& one : cases) {
        // The same bytes go in under both types. Only the globe limits the first coordinate, a
        // latitude, to 90 degrees either way, so -122.3 is refused there and taken on the plane.
        // The number printed on failure is the index of the case.
        EXPECT_EQ(written({TypeId::Geography, -1}, one.value) != u"refused", one.isOnEarth) << &one - cases;
        EXPECT_EQ(written({TypeId::Geometry, -1}, one.value) != u"refused", one.isOnPlane) << &one - cases;
    }
}

/// Loading programs have ideas of their own about lines; a server takes them as they are.
TEST(ValueWriter, MindsWhoReadsATextWithLines) {
    for (const std::string text : {"a\nb", "a\r\nGO\r\n", "$(path)"}) {
        std::u16string sent;
        exporting::ValueWriter(exporting::Reader::Server).append(sent, {TypeId::VarChar, -1}, text);
        EXPECT_EQ(sent, u"N'" + engine::toUtf16(text) + u'\'');
        // The writer made without a Reader is stricter than quotedText: even a\nb, where no line
        // is a command, becomes a number.
        EXPECT_TRUE(written({TypeId::VarChar, -1}, text).starts_with(u"CONVERT(nvarchar(max), 0x"));
    }
}

/// Rows of one statement are brought to one type, unless each value says that it is a variant.
TEST(ValueWriter, KeepsTheTypeInsideAVariant) {
    const ColumnType variant{TypeId::SqlVariant};
    // A type byte and a version byte come first, then what the type needs, then the value. Here
    // 0x38 is int and 2 follows.
    EXPECT_EQ(written(variant, std::string("\x38\x01\x02\x00\x00\x00", 6)), u"CAST(CAST(2 AS int) AS sql_variant)");
    // Precision 5, scale 2, a sign byte, then 0x041A = 1050, hence 10.50.
    EXPECT_EQ(written(variant, std::string("\x6A\x01\x05\x02\x01\x1A\x04\x00\x00", 9)),
              u"CAST(CAST(10.50 AS decimal(5,2)) AS sql_variant)");
    EXPECT_EQ(written(variant, std::string("\xE7\x01\x08\x00\x08\xD0\x00\x34"
                                           "G\0",
                                           10)),
              u"CAST(CAST(N'G' AS nvarchar(4)) COLLATE SQL_Latin1_General_CP1_CI_AS AS sql_variant)");
    // The collation stands inside the cast here, because it chooses the code page in which varchar
    // keeps the letter: 0xC6 is Ж in the Cyrillic one.
    EXPECT_EQ(written(variant, std::string("\xA7\x01\x08\x00\x15\xD0\x00\x00\xC6", 9)),
              u"CAST(CAST(N'Ж' COLLATE Cyrillic_General_CI_AS AS varchar(8)) AS sql_variant)");
    // The server takes no length of 0.
    EXPECT_EQ(written(variant, std::string("\xE7\x01\0\0\x08\xD0\0\x34", 8)),
              u"CAST(CAST(N'' AS nvarchar(1)) COLLATE SQL_Latin1_General_CP1_CI_AS AS sql_variant)");
    EXPECT_EQ(written(variant, std::string("\xA5\x01\0\0", 4)), u"CAST(CAST(0x AS varbinary(2)) AS sql_variant)");
    // Nothing at all, a type without the rest, a variant within a variant, and an end in the
    // middle of the length.
    for (const std::string& broken :
         {std::string(), std::string("\x38"), std::string("\x62\x01", 2), std::string("\xE7\x01\x08", 3)}) {
        EXPECT_EQ(written(variant, broken), u"refused");
    }
}

}  // namespace
