/*
 * Describes sample databases in memory and writes a small folder of backups from them, some whole
 * and some spoilt. Small helpers each build one table, and the public functions put these together
 * for a given version. Rows come from a function that fills the row for an index and tells whether
 * that index still belongs to the table, so even a big table needs no stored rows. Everything
 * follows from the index alone, without chance or clock, so a test can work out again what any row
 * must hold.
 */
#include "tests/support/Samples.h"

#include <array>
#include <charconv>
#include <fstream>
#include <string>

#include "tests/support/BackupWriter.h"
#include "tests/support/Damage.h"

namespace support {

namespace {

// Picked by index modulo the size, so adding or moving a town changes the rows of all tables that
// use it.
constexpr std::array towns = {"Aachen", "Łódź", "São Paulo", "Москва", "Springfield", "Reykjavík", "東京", "Ulm"};

// Takes values below 100 only, 5 giving "05"; from 100 on the first character would no longer be a
// digit.
std::string twoDigits(std::uint64_t value) {
    return {static_cast<char>('0' + value / 10), static_cast<char>('0' + value % 10)};
}

Table bigTable() {
    Table table{.name = "Big"};
    // The last number of the identity equals the highest ID, so it has to change together with the
    // row count below.
    table.columns = {{.name = "ID", .type = "int", .isNullable = false, .identity = Identity{1, 1, 1237}},
                     {.name = "Town", .type = "nvarchar(60)"},
                     {.name = "Price", .type = "money"},
                     {.name = "Since", .type = "datetime"}};
    table.keys = {{.name = "PK_Big", .columns = {"ID"}}};
    table.rows = [](std::uint64_t index, Row& row) {
        // Index 30 gives ID 31, 東京, 30.5000 and 2024-05-03. Days go no further than 28.
        row = {index + 1, towns[index % towns.size()], std::to_string(index) + ".5000",
               "2024-05-" + twoDigits(index % 28 + 1) + " 10:00:00.000"};
        return index < 1237;
    };
    return table;
}

// Has no key at all, unlike the other table of many rows in the shop. Number 7 gives 3.5, which
// one decimal place holds exactly.
Table evenTable() {
    Table table{.name = "Even"};
    table.columns = {{.name = "Number", .type = "int", .isNullable = false}, {.name = "Half", .type = "decimal(9,1)"}};
    table.rows = [](std::uint64_t index, Row& row) {
        row = {index, std::to_string(index / 2) + (index % 2 ? ".5" : ".0")};
        return index < 500;
    };
    return table;
}

Table customers() {
    Table table{.name = "Customers"};
    // Phone has a type that the database itself must declare, as `shopDatabase` does. Label is
    // computed, so the rows below give five cells for six columns.
    table.columns = {
        {.name = "CustomerID", .type = "int", .isNullable = false, .identity = Identity{100, 10, 130}},
        {.name = "Name", .type = "nvarchar(80)", .isNullable = false},
        {.name = "Phone", .type = "PhoneNumber"},
        {.name = "Email", .type = "varchar(120)", .isNullable = false},
        {.name = "Discount", .type = "decimal(5,2)", .defaultValue = "((0))", .check = "([Discount]<(50))"},
        {.name = "Label", .type = "nvarchar(100)", .computed = "([Name]+N' *')"}};
    // The second key is neither primary nor clustered, so the table has an index besides the one
    // that orders its rows.
    table.keys = {{.name = "PK_Customers", .columns = {"CustomerID"}},
                  {.name = "UQ_Customers_Email", .columns = {"Email"}, .isPrimary = false, .isClustered = false}};
    table.checks = {{"CK_Customers_Email", "(charindex('@',[Email])>(0))"}};
    // IDs follow the identity, from 100 in steps of 10 up to 130. The rows differ in NULL and
    // empty text, a quote within a name and letters beyond Latin.
    table.rows = rowsOf({{100, "Müller & Söhne", "+49 30 1234", "info@mueller.example", "12.50"},
                         {110, "O'Brien", nullptr, "obrien@example.org", "0.00"},
                         {120, "", "1", "empty@example.org", nullptr},
                         {130, "Ελένη", "555-0100", "eleni@example.org", "49.99"}});
    return table;
}

// The same rows must fit both pairs of types, so that old and new versions can be compared.
Table documents(bool hasMaxTypes) {
    Table table{.name = "Documents"};
    table.columns = {{.name = "DocumentID", .type = "int", .isNullable = false},
                     {.name = "CustomerID", .type = "int"},
                     {.name = "Body", .type = hasMaxTypes ? "nvarchar(max)" : "ntext"},
                     {.name = "Scan", .type = hasMaxTypes ? "varbinary(max)" : "image"}};
    table.keys = {{.name = "PK_Documents", .columns = {"DocumentID"}}};
    // Names its target, so Customers has to be in the same database, and the IDs in the rows below
    // must exist there or be NULL.
    table.foreignKeys = {{.name = "FK_Documents_Customers",
                          .columns = {"CustomerID"},
                          .referenced = "Customers",
                          .referencedColumns = {"CustomerID"},
                          .onDelete = ForeignKey::Action::Cascade}};
    // Row 2 has filled cells, which `RowFormat` puts outside the row; row 3 has NULL where row 4
    // has empty values, and the two must not be confused.
    table.rows = rowsOf(
        {{1, 100, "short", "0x00FF"},
         {2, 110, Cell::filled("Lorem ipsum dolor sit amet. ", 400), Cell::filled("0x00112233445566778899", 3000)},
         {3, nullptr, nullptr, nullptr},
         {4, 130, "", "0x"}});
    return table;
}

// Names with blanks, quotes, brackets and a keyword, and values with a tab and a line break, for
// whatever has to quote or escape them.
Table oddNames() {
    Table table{.name = "Odd name's [table]"};
    table.columns = {
        {.name = "a b", .type = "int"}, {.name = "it's ]", .type = "varchar(20)"}, {.name = "select", .type = "bit"}};
    table.rows = rowsOf({{1, "x'y", 1}, {2, "tab\tand\r\nline", 0}, {nullptr, nullptr, nullptr}});
    return table;
}

}  // namespace

Database shopDatabase(std::uint16_t version) {
    Database shop{.name = "Shop", .version = version};
    shop.schemas = {"sales"};
    shop.userTypes = {{.name = "PhoneNumber", .type = "varchar(24)"}};
    // Stays without rows: the case of an empty table.
    Table none{.name = "None"};
    none.columns = {{.name = "ID", .type = "int", .isNullable = false}, {.name = "Text", .type = "varchar(10)"}};
    Table regions{.name = "Regions", .schema = "sales"};
    regions.columns = {{.name = "Code", .type = "char(3)", .isNullable = false},
                       {.name = "Name", .type = "nvarchar(40)"}};
    regions.keys = {{.name = "PK_Regions", .columns = {"Code"}}};
    // Padded to the three characters of char(3).
    regions.rows = rowsOf({{"EU ", "Europe"}, {"NA ", "North America"}});
    // The border of 590 is the one `Plan::isServer2000` draws; below it the documents use ntext
    // and image.
    shop.tables = {bigTable(), evenTable(), none, customers(), documents(version >= 590), oddNames(), regions};
    // References are listed by hand next to the text, so a change to one needs a change to the
    // other.
    shop.modules = {
        {.type = "FN",
         .name = "Gross",
         .text = "CREATE FUNCTION dbo.Gross(@net money) RETURNS money AS\r\nBEGIN\r\n  RETURN @net * 1.19\r\nEND"},
        {.type = "V",
         .name = "Prices",
         .text = "CREATE VIEW dbo.Prices AS\r\nSELECT ID, dbo.Gross(Price) AS Gross FROM dbo.Big",
         .references = {"Gross", "Big"},
         .columns = {{.name = "ID", .type = "int"}, {.name = "Gross", .type = "money"}}},
        {.type = "P",
         .name = "FindCustomer",
         .text = "CREATE PROCEDURE dbo.FindCustomer @name nvarchar(80) AS\r\n-- Größe egal, auch 東京\r\n"
                 "SELECT * FROM dbo.Customers WHERE Name LIKE @name + '%'",
         .references = {"Customers"}},
        {.type = "TR",
         .name = "CustomersChanged",
         .text = "CREATE TRIGGER dbo.CustomersChanged ON dbo.Customers AFTER UPDATE AS\r\nSET NOCOUNT ON",
         .table = "Customers"},
    };
    return shop;
}

// Fills the eight cells in the column order of `ordersTable`, though not one after the other; a
// new column there needs a new cell here. The row is changed in place, as this runs for very many
// rows.
void fillOrder(std::uint64_t index, Row& row) {
    row.resize(8);
    row[0] = index + 1;
    // Between 1000 and 50999. 7919 shares no factor with 50000, so a customer comes again only
    // after 50000 rows; index 7 gives 6433.
    row[1] = 1000 + index * 7919 % 50000;
    std::string date = "2024-01-01 00:00:00.000";
    const auto setDigits = [&](std::size_t at, std::uint64_t value) {
        date[at] = static_cast<char>('0' + value / 10);
        date[at + 1] = static_cast<char>('0' + value % 10);
    };
    // Overwrites month, day and minute in the text above. Index 100 gives month 4, day 17 and
    // minute 40, so 2024-04-17 00:40.
    setDigits(5, index / 28 % 12 + 1);
    setDigits(8, index % 28 + 1);
    setDigits(14, index % 60);
    row[2].setText(date);
    row[4].setText(towns[index % towns.size()]);
    std::array<char, 24> number{};
    // Scatters the numbers below 1000000: index 1 gives 435761, index 2 gives 871522. No
    // terminating zero is written, hence the use of `end`.
    const auto end = std::to_chars(number.data(), number.data() + number.size(), index * 2654435761 % 1000000).ptr;
    std::string text = "Order no. ";
    text.append(number.data(), end);
    row[5].setText(text);
    text.assign(number.data(), end);
    text += ".2500";
    row[3].setText(text);
    // Has to follow the line that sets the freight, which it replaces in rows 0, 3, 6 and so on.
    if (index % 3 == 0) {
        row[3] = nullptr;
    }
    row[6] = index % 2;
    row[7] = index % 250;
}

namespace {

Table ordersTable() {
    Table table{.name = "Orders"};
    table.columns = {{.name = "OrderID", .type = "int", .isNullable = false},
                     {.name = "CustomerID", .type = "int", .isNullable = false},
                     {.name = "OrderDate", .type = "datetime"},
                     {.name = "Freight", .type = "money"},
                     {.name = "Town", .type = "nvarchar(40)"},
                     {.name = "Remark", .type = "varchar(60)"},
                     {.name = "IsPaid", .type = "bit", .isNullable = false},
                     {.name = "Items", .type = "smallint"}};
    table.keys = {{.name = "PK_Orders", .columns = {"OrderID"}}};
    return table;
}

}  // namespace

Database ordersDatabase(std::uint16_t version, std::uint64_t rows) {
    Database database{.name = "Orders", .version = version};
    Table table = ordersTable();
    // Captures the count by value, since the function outlives this call.
    table.rows = [rows](std::uint64_t index, Row& row) {
        fillOrder(index, row);
        return index < rows;
    };
    database.tables = {table};
    return database;
}

// Divides the wanted size by a fixed size per row: 1000000 bytes give 496 rows, and fewer than
// 2013 give none. The orders are added on top and not taken off the size.
Database sizedDatabase(std::uint16_t version, std::uint64_t bytes) {
    constexpr std::uint64_t rowBytes = 2013;  // four rows fill a page
    Database database{.name = "Orders", .version = version};
    Table table{.name = "Wide"};
    table.columns = {{.name = "ID", .type = "bigint", .isNullable = false}, {.name = "Content", .type = "char(1980)"}};
    // The long text is set once, at index 0, and later calls change only the ID. So reading must
    // begin at 0 and pass the same row each time, with its second cell untouched.
    table.rows = [rows = bytes / rowBytes, content = std::string()](std::uint64_t index, Row& row) mutable {
        if (index == 0) {
            content.assign(1980, 'w');
            row = {0, Cell::stored(content)};
        }
        row[0] = index;
        return index < rows;
    };
    // Only the table is kept of the orders database; its row function holds its own count.
    database.tables = {ordersDatabase(version, 10000).tables.front(), table};
    return database;
}

// Leaves four files: A with two sets, B with none, C cut off in the middle and D with damaged
// pages in its first set.
void writeWalkthrough(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    {
        // The inner block ends the writer before A is copied and measured below.
        BackupWriter writer(folder / "A.bak");
        writer.addFull(shopDatabase(661), {.name = "Shop-Full", .date = {2024, 5, 5, 19, 15, 1}});
        Database other{.name = "Warehouse", .version = 869};
        Table table{.name = "Shelves"};
        table.columns = {{.name = "Shelf", .type = "varchar(10)", .isNullable = false},
                         {.name = "Load", .type = "float"}};
        table.rows = rowsOf({{"A1", "12.5"}, {"A2", "0.25"}, {"B7", nullptr}});
        other.tables = {table};
        writer.addFull(other, {.name = "Other", .date = {2024, 6, 1, 3, 0, 0}});
    }
    std::ofstream(folder / "B.bak", std::ios::binary) << "This file holds no backup set." << '\0';
    // Without this option a second run in the same folder would fail on the C it finds.
    std::filesystem::copy_file(folder / "A.bak", folder / "C.bak", std::filesystem::copy_options::overwrite_existing);
    std::filesystem::resize_file(folder / "C.bak", std::filesystem::file_size(folder / "A.bak") / 2);

    Database holey{.name = "Holey", .version = 869};
    holey.tables = {bigTable(), evenTable()};
    holey.tables.back().name = "東京の한글";
    Database whole{.name = "Whole", .version = 869};
    whole.tables = {evenTable()};
    // The lambda hands out the first set and ends its writer, so D is no longer being written when
    // the damage is done.
    const WrittenSet set = [&] {
        BackupWriter writer(folder / "D.bak");
        const WrittenSet first = writer.addFull(holey, {.name = "Holey"});
        writer.addFull(whole, {.name = "Whole"});
        return first;
    }();
    int pages = 0;
    // The count rises for row pages only, as && stops before it on others; thus the first two row
    // pages asked about are chosen.
    Damage(folder / "D.bak", set).overwrite(1, Damage::Fill::Zeros, [&pages](const Damage::PageInfo& page) {
        return Damage::isRowPage(page) && ++pages <= 2;
    });
}

}  // namespace support
