/*
 * Builds small databases whose pages are awkward to read, writes each to a backup in a temporary
 * folder, opens it through the engine and compares what comes back with what was written. A
 * table's rows come from a callable that fills one row for an index and returns whether that index
 * still has one. The builders combine such tables with settings for traps, compression or page
 * protection. The parameterized test then uses the same description twice, to write the backup and
 * to work out the expected rows.
 */
#include <gtest/gtest.h>

#include "tests/engine/ReadBack.h"
#include "tests/support/Expected.h"
#include "tests/support/Samples.h"

namespace {

using support::Cell;
using support::Database;
using support::Table;

std::string label(std::string text, std::uint64_t number) {
    text += std::to_string(number);
    return text;
}

/// Rows of a number, a text that depends on it and, every third time, NULL.
support::RowSource numbered(std::uint64_t count) {
    // The count is captured by value, because the source is called long after this function has
    // returned. Row 3 is 3, "text of row 21", NULL; row 4 ends in 0 and row 5 in 1.
    return [count](std::uint64_t index, support::Row& row) {
        row = {index, label("text of row ", index * 7), index % 3 ? Cell(index % 2) : Cell()};
        return index < count;
    };
}

Table numberedTable(std::uint64_t rows) {
    Table table{.name = "T"};
    table.columns = {{.name = "ID", .type = "int", .isNullable = false},
                     {.name = "Text", .type = "varchar(40)"},
                     {.name = "Flag", .type = "bit"}};
    table.rows = numbered(rows);
    return table;
}

Database with(Table table) {
    Database database;
    database.tables = {std::move(table)};
    return database;
}

// The texts alone take at least 13 bytes a row, so 3000 rows come to more than 39,000 bytes and
// cannot fit on one page of 8 KB.
Database withTraps(const support::Traps& traps) {
    Table table = numberedTable(3000);
    table.traps = traps;
    return with(std::move(table));
}

/// Empty texts at the end of a row are left out, and the pointer back to the stub stands where they would.
Database movedWithEmptyEnd() {
    Table table{.name = "T"};
    table.columns = {{.name = "A", .type = "varchar(10)"}, {.name = "B", .type = "varchar(10)"}};
    table.traps.forwardEvery = 1;
    // The rows end in no, one and two empty texts, and the last has NULL after an empty one.
    table.rows = support::rowsOf({{"a", "b"}, {"a", ""}, {"", ""}, {"", nullptr}});
    return with(std::move(table));
}

// Dropped columns stand between live ones, and two columns arrive at different rows, so the six
// rows come in three shapes: with neither of the late columns, with Later alone, and with both.
Database changedColumns() {
    Table table{.name = "T"};
    table.columns = {{.name = "A", .type = "varchar(10)"},
                     {.name = "Gone", .type = "int", .isDropped = true},
                     {.name = "Key", .type = "int", .isNullable = false},
                     {.name = "GoneText", .type = "varchar(20)", .isDropped = true},
                     {.name = "B", .type = "bit"},
                     {.name = "C", .type = "bit"},
                     {.name = "Later", .type = "datetime", .addedAtRow = 3},
                     {.name = "LaterText", .type = "nvarchar(20)", .addedAtRow = 4}};
    table.keys = {{.name = "PK_T", .columns = {"Key"}}};
    table.rows = [](std::uint64_t index, support::Row& row) {
        // Cells go by position, so the dropped columns need values here too; leaving out 77 or
        // "gone" would shift all that follow.
        row = {label("a", index), 77, index, "gone", 1, 0, "2024-01-01 00:00:00.000", "later"};
        return index < 6;
    };
    return with(std::move(table));
}

// Only the columns of the numbered table are kept; its row source is replaced. ID, which is not
// part of the key, is what tells rows with equal keys apart.
Database equalKeys() {
    Table table = numberedTable(0);
    table.clusteredOn = {"Text", "-Flag"};
    table.rows = [](std::uint64_t index, support::Row& row) {
        // Five rows in a row share a key: 0 to 4 have "key 1000", 995 to 999 have "key 1199".
        // Starting at 1000 keeps every number at four digits, so the order of the texts is the
        // order of the rows. From 0, "key 10" would sort before "key 2".
        row = {index, label("key ", 1000 + index / 5), 1};
        return index < 1000;
    };
    return with(std::move(table));
}

Database tooLongForTheirPages() {
    Table table{.name = "T"};
    table.columns = {
        {.name = "A", .type = "varchar(8000)"}, {.name = "B", .type = "nvarchar(4000)"}, {.name = "C", .type = "int"}};
    // An nvarchar character takes two bytes, so the first row needs 6000 + 7000 = 13,000 bytes and
    // the second 16,000, both beyond a page of 8 KB. The third fits and must still be read
    // correctly beside them.
    table.rows = support::rowsOf({{std::string(6000, 'a'), std::string(3500, 'b'), 1},
                                  {std::string(8000, 'c'), std::string(4000, 'd'), 2},
                                  {"short", "short", 3}});
    return with(std::move(table));
}

Database manyColumns(support::Compression compression) {
    Table table{.name = "T"};
    table.compression = compression;
    for (std::size_t i = 0; i < 200; ++i) {
        table.columns.push_back({.name = label("C", i),
                                 .type = i % 5 == 0   ? "varchar(30)"
                                         : i % 5 == 1 ? "bit"
                                                      : "int"});
    }
    table.rows = [](std::uint64_t index, support::Row& row) {
        // Unlike the other sources, this one assigns cell by cell and relies on the caller to pass
        // a row that already has one cell for each column.
        for (std::size_t i = 0; i < row.size(); ++i) {
            const std::uint64_t number = index * 31 + i;
            // In row 1, column 0 has number 31 and gets "some text 31", column 1 has 32 and gets
            // 0, and column 2 has 33, a multiple of 11, and gets NULL.
            row[i] = number % 11 == 0 ? Cell() : i % 5 == 0 ? Cell(label("some text ", number)) : Cell(number % 2);
        }
        return index < 40;
    };
    return with(std::move(table));
}

Database sparseColumns() {
    Table table{.name = "T"};
    table.columns = {{.name = "ID", .type = "int", .isNullable = false},
                     {.name = "Count", .type = "int", .isSparse = true},
                     {.name = "Text", .type = "varchar(40)"},
                     {.name = "Flag", .type = "bit", .isSparse = true},
                     {.name = "Name", .type = "nvarchar(20)", .isSparse = true}};
    table.rows = [](std::uint64_t index, support::Row& row) {
        // Row 5 fills all three sparse columns, while row 6 leaves all three NULL, so rows with
        // and without sparse values lie side by side.
        row = {index, index % 2 ? Cell(index) : Cell(), label("text ", index), index % 3 ? Cell(index % 2) : Cell(),
               index % 5 ? Cell() : Cell(label("name ", index))};
        return index < 500;
    };
    table.traps.forwardEvery = 7;
    return with(std::move(table));
}

/// Older rows have neither a count of columns nor bits for NULL.
Database onlySparseColumns() {
    Table table{.name = "T"};
    table.columns = {{.name = "Count", .type = "int", .isSparse = true},
                     {.name = "Name", .type = "nvarchar(20)", .isSparse = true},
                     {.name = "Later", .type = "int", .addedAtRow = 9}};
    table.rows = [](std::uint64_t index, support::Row& row) {
        // Rows 2, 4 and 8 are NULL in both sparse columns, so before Later arrives there are rows
        // without a single value.
        row = {index % 2 ? Cell(index) : Cell(), index % 3 ? Cell() : Cell(label("name ", index)), index};
        return index < 14;
    };
    return with(std::move(table));
}

// Ghosts are added only with row compression; the page compression case runs without them.
Database compressed(support::Compression compression) {
    Database database = support::ordersDatabase(904, 5000);
    database.tables.front().compression = compression;
    database.tables.front().traps.ghostEvery = compression == support::Compression::Row ? 9 : 0;
    return database;
}

Database scattered() {
    Database database = support::ordersDatabase(904, 30000);
    database.tables.push_back(numberedTable(20000));
    database.filePages = {200, 160};
    database.gapEvery = 3;
    return database;
}

Database tornBits(std::uint16_t version) {
    Database database = support::shopDatabase(version);
    database.protection = support::PageProtection::TornBits;
    return database;
}

// The database is made by a plain function pointer, so it is built only when its test runs, and a
// lambda given here must not capture anything.
struct TrapCase {
    const char* name;
    Database (*make)();
};

class Traps : public testing::TestWithParam<TrapCase> {};

/// Whatever the state of a table's pages, both scans give each live row once, and find nothing to complain of. Where
/// pages have no checksum, their contents alone must tell that they are whole.
TEST_P(Traps, GiveEachRowOnce) {
    const readback::TemporaryFolder folder;
    Database written = GetParam().make();
    // The list holds a copy of the database's own protection, so assigning to it inside the loop
    // does not disturb the second pass. Both elements must have the same type, hence the explicit
    // optional.
    for (const auto protection : {written.protection, std::optional(support::PageProtection::None)}) {
        written.protection = protection;
        support::BackupWriter(folder / "traps.bak").addFull(written);
        for (const bool isAdvanced : {false, true}) {
            const auto database = readback::open(folder / "traps.bak", isAdvanced);
            for (const Table& table : written.tables) {
                // Widening byte by byte is right for ASCII names only.
                const std::u16string name(table.name.begin(), table.name.end());
                const std::u16string schema(table.schema.begin(), table.schema.end());
                const engine::ObjectId id = readback::tableId(*database, schema, name);
                // The order of rows is not part of the promise, so both sides are sorted.
                // Duplicates stay, so a row given twice fails just as a missing one does.
                EXPECT_EQ(readback::sorted(readback::rows(*database, id)),
                          readback::sorted(support::expectedRows(table)))
                    << table.name << (isAdvanced ? " advanced" : " quick");
                const engine::TableCondition condition = database->condition(id, engine::Database::Look::Whole);
                EXPECT_FALSE(condition.hasLoss()) << condition.text();
            }
            // Each loss is reported with its table and reason, which says more about a failing
            // case than the plain check of the condition below.
            for (const engine::Loss& loss : database->losses()) {
                ADD_FAILURE() << loss.table << ": " << loss.why;
            }
            // Right rows alone would not show it if the engine had used the other scan than the
            // one asked for.
            EXPECT_EQ(database->isAdvanced(), isAdvanced);
            EXPECT_FALSE(database->condition().hasLoss());
        }
    }
}

// The names become part of the test names, so they must be unique and made of letters and digits.
INSTANTIATE_TEST_SUITE_P(
    All, Traps,
    testing::Values(TrapCase{"Ghosts", [] { return withTraps({.ghostEvery = 4}); }},
                    TrapCase{"Forwarded", [] { return withTraps({.forwardEvery = 5}); }},
                    TrapCase{"ForwardedWithEmptyEnd", movedWithEmptyEnd},
                    TrapCase{"ShuffledSlots", [] { return withTraps({.shuffledSlots = true}); }},
                    TrapCase{"VersionTags", [] { return withTraps({.forwardEvery = 7, .versionTags = true}); }},
                    TrapCase{"StalePages", [] { return withTraps({.stalePages = true}); }},
                    TrapCase{"ChangedColumns", changedColumns}, TrapCase{"EqualKeys", equalKeys},
                    TrapCase{"RowOverflow", tooLongForTheirPages},
                    TrapCase{"ManyColumns", [] { return manyColumns(support::Compression::None); }},
                    TrapCase{"ManyColumnsRow", [] { return manyColumns(support::Compression::Row); }},
                    TrapCase{"ManyColumnsPage", [] { return manyColumns(support::Compression::Page); }},
                    TrapCase{"SparseColumns", sparseColumns}, TrapCase{"OnlySparseColumns", onlySparseColumns},
                    TrapCase{"RowCompression", [] { return compressed(support::Compression::Row); }},
                    TrapCase{"PageCompression", [] { return compressed(support::Compression::Page); }},
                    TrapCase{"SeveralFilesAndGaps", scattered}, TrapCase{"TornBits2005", [] { return tornBits(611); }},
                    TrapCase{"TornBits2019", [] { return tornBits(904); }}),
    [](const auto& test) { return test.param.name; });

/// The same bytes are other characters in each language.
class CodePages : public testing::TestWithParam<std::uint16_t> {};

TEST_P(CodePages, BelongToTheColumn) {
    const readback::TemporaryFolder folder;
    Database database{.version = GetParam(), .collation = 0xD010, .localeId = 0x411};
    Table table{.name = "T"};
    table.columns = {{.name = "Japanese", .type = "varchar(10)"},
                     {.name = "Greek", .type = "varchar(10)", .collation = 0xD007},
                     {.name = "Thai", .type = "varchar(10)", .collation = 0xD019},
                     {.name = "Arabic", .type = "varchar(10)", .collation = 0xD001},
                     {.name = "Any", .type = "varchar(30)", .collation = 0x24D008}};
    // The first column names no collation, so its two bytes can become one Japanese character only
    // through the settings of the database. The last text mixes scripts and takes 19 bytes in
    // UTF-8, within the 30 that its column allows.
    table.rows = support::rowsOf({{Cell::stored("\x82\xA0"), Cell::stored("\xE1"), Cell::stored("\xA1"),
                                   Cell::stored("\xE3"), Cell::stored("Zoë Žižek 東京")}});
    database.tables = {std::move(table)};
    support::BackupWriter(folder / "languages.bak").addFull(database);
    const auto read = readback::open(folder / "languages.bak");
    EXPECT_EQ(readback::rows(*read, readback::tableId(*read, u"dbo", u"T")),
              std::vector<std::string>{"あ\tα\tก\tم\tZoë Žižek 東京\t"});
}

INSTANTIATE_TEST_SUITE_P(Servers, CodePages, testing::Values(539, 904));

/// It has no records of rows at all, which must not look like an empty table.
TEST(Columnstore, IsNamedAsSuch) {
    const readback::TemporaryFolder folder;
    // The table has no rows, so the empty result at the end proves little by itself; the reason
    // given by unreadable is what sets this table apart from an empty one.
    Table table = numberedTable(0);
    table.compression = support::Compression::Columnstore;
    support::BackupWriter(folder / "columnstore.bak").addFull(with(std::move(table)));
    const auto database = readback::open(folder / "columnstore.bak");
    const engine::ObjectId id = readback::tableId(*database, u"dbo", u"T");
    EXPECT_NE(database->unreadable(id).find("columnstore"), std::string::npos);
    EXPECT_TRUE(readback::rows(*database, id).empty());
}

}  // namespace
