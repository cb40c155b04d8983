/*
 * Builds the good backups that the fuzzing inputs spoil. Each database is described as plain data,
 * with its tables, rows and modules, and a BackupWriter turns the description into a file.
 * sampleBackup picks an entry of samples, has it written once and keeps the PatchedBackup for the
 * life of the process, so later inputs share it. Objects refer to each other by name, so a renamed
 * table, type or module has to be renamed wherever it is mentioned.
 */
#include "tests/fuzz/road/SampleBackups.h"

#include <array>
#include <memory>

#include "tests/support/BackupWriter.h"
#include "tests/support/Encoding.h"

namespace fuzz {

namespace {

using support::BackupWriter;
using support::Cell;
using support::Compression;
using support::Database;
using support::Table;

// Takes the cell's bytes as they are to be stored, in place of a value that is still to be
// encoded.
Cell storedHex(std::string_view hex) {
    return Cell::stored(support::unhex(hex));
}

// Has a dropped column, one with nulls and one added later, and brings these forms along wherever
// it is used: everyType puts them under compression, and writeThreeSets takes two states of the
// table.
Table customers(std::uint64_t rows = 3) {
    Table table{.name = "Customers"};
    table.columns = {{.name = "ID", .type = "int", .isNullable = false, .identity = support::Identity{1, 1, 9}},
                     {.name = "Name", .type = "nvarchar(30)"},
                     {.name = "Gone", .type = "smallint", .isDropped = true},
                     {.name = "Price", .type = "decimal(9,2)", .defaultValue = "((1))", .check = "([Price]<(50))"},
                     {.name = "Is", .type = "bit"},
                     {.name = "Since", .type = "datetime", .addedAtRow = 2}};
    table.keys = {{.name = "PK_Customers", .columns = {"ID"}}};
    // The count is captured by copy, as the table outlives this call. The answer tells whether the
    // row at this index exists, so customers(3) has the indexes 0 to 2.
    table.rows = [rows](std::uint64_t index, support::Row& row) {
        // One cell for each column in their order, the dropped one too. Index 4 gives 4, Łódź, 7,
        // -3.75, 0 and the date; indexes 0 and 3 have a null name.
        row = {index, index % 3 ? Cell("Łódź") : Cell(), 7, "-3.75", index % 2, "2024-01-02 03:04:05.000"};
        return index < rows;
    };
    return table;
}

/// Every kind of object, and tables as they are after some years.
Database catalogue(std::uint16_t version) {
    Table visits{.name = "Visits", .schema = "sales"};
    visits.columns = {{.name = "Customer", .type = "int"},
                      {.name = "Phone", .type = "PhoneNumber"},
                      {.name = "Twice", .type = "int", .computed = "([dbo].[Twice]([Customer]))"}};
    visits.clusteredOn = {"-Customer"};
    visits.keys = {{.name = "UQ_Visits", .columns = {"Phone"}, .isPrimary = false, .isClustered = false}};
    visits.foreignKeys = {
        {.name = "FK_Visits", .columns = {"Customer"}, .referenced = "Customers", .referencedColumns = {"ID"}}};
    visits.references = {"Twice"};
    // Two cells a row, as Twice is computed and gets none. Both rows have Customer 1, so the
    // clustered key has a duplicate, while the phones have to differ for UQ_Visits.
    visits.rows = support::rowsOf({{1, "555"}, {1, "556"}});
    Table notes{.name = "Notes"};
    notes.columns = {{.name = "ID", .type = "int"}, {.name = "Text", .type = "varchar(20)"}};
    // Both counts are within the table's three rows; with greater counts or fewer rows they might
    // never come due.
    notes.traps = {.ghostEvery = 3, .forwardEvery = 2, .versionTags = true, .stalePages = true};
    notes.rows = support::rowsOf({{1, "one"}, {2, "moved"}, {3, nullptr}});

    Database database{.name = "Fuzz", .version = version, .schemas = {"sales"}};
    // PhoneNumber is the type of Visits.Phone, and the two bound names are those of the first two
    // modules below.
    database.userTypes = {{.name = "PhoneNumber", .type = "varchar(24)", .boundDefault = "None", .boundRule = "Some"}};
    database.tables = {customers(), visits, notes};
    // The text of Proc creates [Old] and ends in a GO line, so name and text disagree, and the
    // text can't go into a batch as it stands.
    database.modules = {
        {.type = "D", .name = "None", .text = "CREATE DEFAULT None AS ''"},
        {.type = "R", .name = "Some", .text = "CREATE RULE Some AS @x > ''"},
        {.type = "FN", .name = "Twice", .text = "CREATE FUNCTION Twice(@x int) RETURNS int AS BEGIN RETURN 2*@x END"},
        {.type = "P", .name = "Proc", .text = "CREATE PROC [Old] AS\r\nGO", .numbered = {"CREATE PROC Proc;2 AS"}},
        {.type = "P", .name = "Secret", .text = "CREATE PROC Secret AS RETURN", .isEncrypted = true},
        {.type = "TR", .name = "Changed", .text = "CREATE TRIGGER Changed ON Notes", .table = "Notes"},
        {.type = "V",
         .name = "View",
         .text = "/* 東京 */ CREATE VIEW dbo.View AS SELECT Text FROM Notes",
         .references = {"Notes"},
         .columns = {{.name = "Text", .type = "varchar(20)"}}}};
    return database;
}

/// One table with a column of each type that stays in its row.
Database everyType(Compression compression) {
    // Some values lie at the end of their range, such as 2079-06-06 23:59:00, the last minute of
    // smalldatetime. Größe fills char(5) with five characters, though it is longer as UTF-8.
    const std::pair<const char*, Cell> values[] = {
        {"tinyint", 200},
        {"smallint", -300},
        {"bigint", 1LL << 40},
        {"bit", 1},
        {"numeric(38,10)", "9999999999999999999999999999.9999999999"},
        {"money", "18.0000"},
        {"smallmoney", "-0.0100"},
        {"float", "0.10000000000000001"},
        {"real", "0.25"},
        {"smalldatetime", "2079-06-06 23:59:00"},
        {"date", "2000-02-29"},
        {"time(4)", "23:59:59.9999"},
        {"datetime2(0)", "9999-12-31 23:59:59"},
        {"datetimeoffset(7)", "2024-05-05 00:15:01.1234567 +02:00"},
        {"char(5)", "Größe"},
        {"nchar(3)", "東京 "},
        {"nvarchar(50)", "Łódź, Москва и 東京 😀"},
        {"binary(4)", "0x01020300"},
        {"uniqueidentifier", "00112233-4455-6677-8899-AABBCCDDEEFF"},
        {"timestamp", "0x00000000000007D1"},
        {"geography", "0xE6100000010C"},
        {"sql_variant", storedHex("0x6A010402011A040000")},
        {"sql_variant", storedHex("0xA701080215D00000CF")},
        {"xml", "<shop city=\"Łódź\" no=\"1\">open<item/>now</shop>"},
    };
    Table table{.name = "Types", .compression = compression};
    support::Row filled;
    // Compressed records count their columns in groups of 30.
    for (std::size_t i = 0; i < (compression == Compression::None ? std::size(values) : 32); ++i) {
        // 32 columns are more than one group of 30, so a second group begins with two columns.
        // There are 24 values, and columns 24 to 31 take the first eight again.
        const auto& [type, value] = values[i % std::size(values)];
        // Numbered, since types repeat and each column needs a name of its own.
        table.columns.push_back({.name = std::string(1, 'C') + std::to_string(i), .type = type});
        filled.push_back(value);
    }
    // Two equal rows, whose values page compression can share, and one of empty cells, which gives
    // a null in each column.
    table.rows = support::rowsOf({filled, filled, support::Row(filled.size())});
    Table plain = customers();
    plain.compression = compression;
    return {.name = "Fuzz", .tables = {table, plain}};
}

Database largeValues(std::uint16_t version) {
    // The (max) types, xml and rows that overflow their page came with versions above this border,
    // so older files get ntext and no table Wide.
    const bool isOld = version < 600;
    Table table{.name = "Large"};
    table.columns = {{.name = "Text", .type = isOld ? "ntext" : "nvarchar(max)"},
                     {.name = "Image", .type = "image"},
                     {.name = "Short", .type = "text"}};
    table.rows = support::rowsOf({{Cell::filled("piece 😀 ", 2300), "0x0102", Cell::filled("one piece ", 10)}});
    Database database{.name = "Fuzz", .version = version, .tables = {table}};
    if (!isOld) {
        // A variant keeps its table out of the bulk files.
        Table wide{.name = "Wide"};
        wide.columns = {{.name = "A", .type = "varchar(8000)"},
                        {.name = "B", .type = "varchar(8000)"},
                        {.name = "Xml", .type = "xml"},
                        {.name = "Variant", .type = "sql_variant"}};
        // A and B together have 8200 bytes, more than the 8060 that a row may have in its page, so
        // at least one of them has to lie elsewhere.
        wide.rows = support::rowsOf({{std::string(4100, 'a'), std::string(4100, 'b'),
                                      "<a b=\"c\">" + std::string(4100, 'x') + "</a>", nullptr}});
        database.tables.push_back(wide);
    }
    return database;
}

Database sparseColumns() {
    Table table{.name = "Sparse"};
    table.columns = {{.name = "ID", .type = "int"},
                     {.name = "Count", .type = "int", .isSparse = true},
                     {.name = "Japanese", .type = "varchar(10)", .collation = 0xD010},
                     {.name = "Name", .type = "nvarchar(20)", .isSparse = true}};
    table.traps.forwardEvery = 2;
    // There are two rows so that a count of two can come due. The first fills both sparse columns,
    // the second leaves Count null.
    table.rows = support::rowsOf({{1, 2, storedHex("0x82A082A2"), "name"}, {2, nullptr, "x", "moved"}});
    return {.name = "Fuzz", .version = 706, .tables = {table}};
}

/// Every name and text tries to break out of its place; two changed bytes lead from here to many more that do.
Database hostileTexts() {
    // Holds the signs that end quoted names, texts and comments, a GO line, and commands and a
    // variable that the loading program would act on. checkScript looks for what such a name does
    // when it gets out of its quotes.
    const std::string name = "a]'\"*/\r\nGO\r\n!!x\n:r $(y)";
    Table table{.name = "T" + name, .schema = "s" + name};
    table.columns = {{.name = "ID" + name, .type = "int", .isNullable = false, .identity = support::Identity{1, 1, 9}},
                     {.name = "Text", .type = "nvarchar(2000)", .check = "([Text]<>N')\r\nGO\r\n')"},
                     {.name = "Town", .type = "U" + name},
                     {.name = "Twice", .type = "int", .computed = "((2)*len('))DROP(('))"},
                     {.name = "Kept", .type = "int", .isNullable = false, .addedAtRow = 1, .laterValue = 5},
                     {.name = "Later",
                      .type = "varchar(20)",
                      .isNullable = false,
                      .defaultValue = "('\nGO\n')",
                      .addedAtRow = 1,
                      .laterValue = "\nGO\n"}};
    table.keys = {{.name = "PK" + name, .columns = {"ID" + name}}};
    // Twice is computed, so five cells serve six columns. The long text has 990 + 9 = 999
    // characters, just under the 1000 that checkScript allows for a line; with its quotes and
    // neighbours it has to be broken, and GO is close to that place.
    table.rows = support::rowsOf({{1, name, "x", 5, ""}, {2, std::string(990, ' ') + "GO 'x' !!", nullptr, 6, "y"}});
    Table type{.name = "Lines" + name, .isType = true};
    type.columns = {{.name = name, .type = "varchar(9)", .defaultValue = "(')')", .check = "((1)=(1))"}};
    Database database{.name = "Fuzz", .version = 869, .schemas = {table.schema}, .tables = {table, type}};
    database.userTypes = {{.name = "U" + name, .type = "varchar(9)", .boundRule = "R" + name}};
    // The rule's text has a line that starts with :r, and the trigger's ends inside an open
    // comment, which would swallow whatever a script puts after it.
    database.modules = {{.type = "R", .name = "R" + name, .text = "CREATE RULE R AS @x > '\n:r x'"},
                        {.type = "TR",
                         .name = "Changed",
                         .text = "CREATE TRIGGER Changed ON Old AS /* ",
                         .table = table.schema + '.' + table.name,
                         .isDisabled = true}};
    return database;
}

/// As a company's server leaves it.
Database onUsedDisk() {
    Database database = catalogue(957);
    database.isOnUsedDisk = true;
    return database;
}

/// Enough extents to be cut into ranges, in two files and with gaps.
Database scattered() {
    Table table{.name = "Pages"};
    table.columns = {{.name = "ID", .type = "int"}, {.name = "Gone", .type = "char(5000)", .isDropped = true}};
    // A char column has its full width even when it is null, so an 8 KB page holds one row of 5000
    // bytes. 36 rows need 36 pages, more than four extents of 8.
    table.rows = [](std::uint64_t index, support::Row& row) {
        row = {index, nullptr};
        return index < 36;
    };
    return {.name = "Fuzz", .version = 869, .tables = {table}, .filePages = {64}, .gapEvery = 3};
}

void writeThreeSets(BackupWriter& writer) {
    const Database before{.name = "Fuzz", .version = 782, .tables = {customers()}};
    // The first three rows are the same in both states, as customers makes a row from its index
    // alone; the later state only adds two.
    const Database after{.name = "Fuzz", .version = 782, .tables = {customers(5)}};
    // The full backup comes first, since a differential one builds on it.
    writer.addFull(before, {.name = "Full", .description = "The first", .hasChecksums = true});
    writer.addDifferential(before, after, 1);
    writer.addLog(after);
}

// An input names its sample by the position here, so new ones belong at the end. One put in
// between would make inputs kept from before read another backup, and any addition shifts the
// indexes that count around.
constexpr void (*samples[])(BackupWriter& writer) = {
    [](BackupWriter& writer) { writer.addFull(catalogue(539)); },
    [](BackupWriter& writer) { writer.addFull(catalogue(612)); },
    [](BackupWriter& writer) { writer.addFull(catalogue(661)); },
    [](BackupWriter& writer) { writer.addFull(everyType(Compression::None)); },
    [](BackupWriter& writer) { writer.addFull(everyType(Compression::Row)); },
    [](BackupWriter& writer) { writer.addFull(everyType(Compression::Page)); },
    [](BackupWriter& writer) { writer.addFull(largeValues(539)); },
    [](BackupWriter& writer) { writer.addFull(largeValues(852)); },
    [](BackupWriter& writer) { writer.addFull(sparseColumns()); },
    [](BackupWriter& writer) { writer.addFull(scattered(), {.pagesPerStream = 44}); },
    writeThreeSets,
    [](BackupWriter& writer) { writer.addFull(hostileTexts()); },
    [](BackupWriter& writer) { writer.addFull(onUsedDisk(), {.isPadded = true}); },
};

}  // namespace

std::size_t sampleCount() {
    return std::size(samples);
}

PatchedBackup& sampleBackup(std::size_t index) {
    static std::array<std::unique_ptr<PatchedBackup>, std::size(samples)> backups;
    // Reduced before the lambda copies it, so samples[index] stays in range: with thirteen
    // samples, 15 becomes 2.
    index %= backups.size();
    if (!backups[index]) {
        // The slot is filled only when the constructor has returned; after an exception it stays
        // null, and the next call writes the file again.
        backups[index] = std::make_unique<PatchedBackup>([index](const std::filesystem::path& file) {
            // Destroyed when the lambda returns, so whatever the writer does at its end is done
            // before the constructor goes on.
            BackupWriter writer(file);
            samples[index](writer);
        });
    }
    return *backups[index];
}

}  // namespace fuzz
