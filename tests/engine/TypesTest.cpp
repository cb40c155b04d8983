/*
 * Writes a database with one table per column type, backs it up, opens the backup again and
 * compares the rows read with the text expected for them. typeCases holds the sample values,
 * typesDatabase makes tables of the types that the chosen server version knows, and the
 * parameterized test gets version and compression from the two instantiations at the end. The same
 * tables in memory are the input of the backup and the source of the expected rows, so both sides
 * change together when a value is added to the list.
 */
#include <gtest/gtest.h>

#include "tests/engine/ReadBack.h"
#include "tests/support/Bytes.h"
#include "tests/support/Encoding.h"
#include "tests/support/Expected.h"

namespace {

using support::Cell;

// A type is left out of a database whose version is below `since`, so 0 puts it into all of them.
struct TypeCase {
    const char* type;
    int since;  // database version
    std::vector<Cell> values;
};

const std::vector<TypeCase>& typeCases() {
    static const std::vector<TypeCase> cases = {
        {"tinyint", 0, {0, 1, 127, 128, 255}},
        {"smallint", 0, {0, -32768, 32767, -1, 128}},
        {"int", 0, {0, -2147483648LL, 2147483647, -129, 65536}},
        {"bigint", 0, {0, "-9223372036854775808", "9223372036854775807", -1, 1LL << 40}},
        {"bit", 0, {0, 1}},
        {"decimal(5,2)", 0, {"0.00", "-999.99", "999.99", "0.01", "-0.05", "100.00"}},
        {"decimal(19,4)", 0, {"123456789012345.6789", "-0.0001"}},
        {"decimal(28,0)", 0, {"9999999999999999999999999999", "-1000000000000000000000"}},
        {"numeric(38,10)", 0, {"9999999999999999999999999999.9999999999", "-0.0000000001", "0.0000000000"}},
        {"money", 0, {"0.0000", "-922337203685477.5808", "922337203685477.5807", "-0.0001", "18.0000"}},
        {"smallmoney", 0, {"-214748.3648", "214748.3647", "0.0100"}},
        {"float", 0, {"0", "-0.5", "1.7976931348623157e+308", "2.2250738585072014e-308", "0.1", "5.2774", "100"}},
        {"real", 0, {"0", "0.25", "-3.4028235e+38", "0.15", "100"}},
        {"datetime",
         0,
         {"1900-01-01 00:00:00.000", "1753-01-01 00:00:00.003", "9999-12-31 23:59:59.997", "2024-02-29 12:34:56.787"}},
        {"smalldatetime", 0, {"1900-01-01 00:00:00", "2079-06-06 23:59:00"}},
        {"date", 655, {"0001-01-01", "9999-12-31", "2000-02-29"}},
        {"time(0)", 655, {"00:00:00", "23:59:59"}},
        {"time(4)", 655, {"00:00:00.0001", "23:59:59.9999"}},
        {"time(7)", 655, {"00:00:00.0000001", "23:59:59.9999999"}},
        {"datetime2(0)", 655, {"0001-01-01 00:00:00", "9999-12-31 23:59:59"}},
        {"datetime2(7)", 655, {"2024-05-05 19:15:01.1234567"}},
        {"datetimeoffset(7)", 655, {"2024-05-05 00:15:01.1234567 +02:00", "2024-05-05 23:45:00.0000000 -08:30"}},
        {"datetimeoffset(0)", 655, {"2024-12-31 23:59:59 +14:00"}},
        {"char(5)", 0, {"abc  ", "     ", "Größe"}},
        {"varchar(8000)", 0, {"", "it's", "a\tb", "€ ž", "trailing  "}},
        {"nchar(3)", 0, {"ab ", "東京 "}},
        {"nvarchar(50)", 0, {"", "Łódź", "Москва и 東京", "😀 smile", "\xED\xA0\xBD alone", "x"}},
        {"binary(4)", 0, {"0x01020300", "0x00000000", "0xFFFFFFFF"}},
        {"varbinary(20)", 0, {"0x", "0x00", "0x0102030405060708090A"}},
        {"uniqueidentifier", 0, {"00112233-4455-6677-8899-AABBCCDDEEFF", "00000000-0000-0000-0000-000000000000"}},
        {"timestamp", 0, {"0x00000000000007D1"}},
        {"text", 0, {"", "short", Cell::filled("long text ", 900), Cell::filled("abcdefghij", 9000)}},
        {"ntext", 0, {"", "kurz ß", Cell::filled("länger ", 2000)}},
        {"image", 0, {"0x", "0x00FF", Cell::filled("0x0001020304", 10000)}},
        {"varchar(max)", 600, {"", "in the row", Cell::filled("out of the row ", 1000)}},
        {"nvarchar(max)", 600, {"", "Łódź", Cell::filled("Łódź ", 30000)}},
        {"varbinary(max)", 600, {"0x", "0x00", Cell::filled("0x00010203040506070809", 500000)}},
        {"geography", 655, {"0xE6100000010C"}},
        {"xml", 600, {"", "<a/>", "<shop city=\"Łódź\" no=\"1\">open<item/>now<item no=\"2\">東京</item></shop>"}},
    };
    return cases;
}

/// One table for each type: an id, the value, and a column behind it that must not shift.
support::Database typesDatabase(int version, support::Compression compression) {
    support::Database database{.name = "Types", .version = static_cast<std::uint16_t>(version)};
    for (const TypeCase& type : typeCases()) {
        // Version 539 drops what came with 600 and 655, while 611 and 612 drop just the types of
        // 655, such as date and time(4).
        if (version < type.since) {
            continue;
        }
        support::Table table{.name = type.type};
        table.columns = {{.name = "ID", .type = "int", .isNullable = false},
                         {.name = "Value", .type = type.type},
                         {.name = "After", .type = "varchar(10)"}};
        table.compression = compression;
        // Two rows without a value come first, the second one with a null in the last column too,
        // so that nulls are met both before a filled column and at the end of a row. The ids 0 and
        // -1 leave 2 as the next free one.
        std::vector<support::Row> rows = {{0, nullptr, "null"}, {-1, nullptr, nullptr}};
        for (const Cell& value : type.values) {
            // The size is taken before the row is added: the first value gets the id 2, the next
            // one 3, and so on.
            rows.push_back({rows.size(), value, "after"});
        }
        table.rows = support::rowsOf(std::move(rows));
        database.tables.push_back(std::move(table));
    }
    return database;
}

class EveryType : public testing::TestWithParam<std::tuple<int, support::Compression>> {};

TEST_P(EveryType, ComesBackAsItsText) {
    const auto [version, compression] = GetParam();
    const readback::TemporaryFolder folder;
    const support::Database types = typesDatabase(version, compression);
    support::BackupWriter(folder / "types.bak").addFull(types);
    const auto database = readback::open(folder / "types.bak");
    for (const support::Table& table : types.tables) {
        // Copying char by char widens the name correctly because the type names are plain ASCII.
        const std::u16string name(table.name.begin(), table.name.end());
        // The rows are compared unsorted. Their ids don't ascend (0, -1, 2), but the tables have
        // no key by which they would be put into another order.
        EXPECT_EQ(readback::rows(*database, readback::tableId(*database, u"dbo", name)), support::expectedRows(table))
            << table.name;
    }
}

INSTANTIATE_TEST_SUITE_P(Plain, EveryType,
                         testing::Combine(testing::Values(539, 611, 612, 904),
                                          testing::Values(support::Compression::None)));
// Both versions reach 655, the highest `since` in the list, so each type is tried with row and
// with page compression.
INSTANTIATE_TEST_SUITE_P(Compressed, EveryType,
                         testing::Combine(testing::Values(655, 904),
                                          testing::Values(support::Compression::Row, support::Compression::Page)));

}  // namespace
