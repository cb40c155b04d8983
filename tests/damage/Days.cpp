/*
 * Describes a small shop database as it is on a given day, so that backups of different days share
 * much and differ in known places. Each table is a function of row index and day, without any
 * chance in it: the same day gives the same rows again. shopOnDay puts the tables together and
 * adds a procedure whose text changes too.
 */
#include "tests/damage/Days.h"

#include <string>

#include "tests/support/Samples.h"

namespace damage {

namespace {

using support::Row;
using support::Table;

/// A table that stays within one page, whatever it has: other tables keep their places.
Table smallTable(const char* name, std::uint64_t rows, std::uint32_t day) {
    Table table{.name = name};
    table.columns = {{.name = "ID", .type = "int", .isNullable = false}, {.name = "Name", .type = "nvarchar(30)"}};
    table.keys = {{.name = std::string("PK_") + name, .columns = {"ID"}}};
    table.rows = [=](std::uint64_t index, Row& row) {
        // Every fourth row carries the day: on day 2 the row with index 4 is \"Item 42\", while
        // index 5 remains \"Item 50\".
        row = {index + 1, "Item " + std::to_string(index % 4 == 0 ? index * 10 + day : index * 10)};
        return index < rows;
    };
    return table;
}

/// As many rows every day, of which each fifth has another price.
Table prices(std::uint32_t day) {
    Table table{.name = "Prices"};
    table.columns = {{.name = "ID", .type = "int", .isNullable = false},
                     {.name = "Price", .type = "money"},
                     {.name = "Remark", .type = "char(60)"}};
    table.keys = {{.name = "PK_Prices", .columns = {"ID"}}};
    table.rows = [=](std::uint64_t index, Row& row) {
        // The changes wander through the table in blocks of 300 rows. On day 1 they are in rows
        // 300 to 599, 1200 to 1499 and 2100 to 2399, where each fifth ends in 1001. The next day
        // these are back at 1000.
        const std::uint64_t cents = index / 300 % 3 == day % 3 && index % 5 == 0 ? 1000 + day : 1000;
        row = {index + 1, std::to_string(index + 10) + '.' + std::to_string(cents), std::string(60, 'x')};
        return index < 2400;
    };
    return table;
}

Table texts(std::uint32_t day) {
    constexpr std::uint32_t polish = 0xD013, russian = 0xD015, turkish = 0xD01A, chinese = 0xD024;
    Table table{.name = "Texts"};
    table.columns = {{.name = "ID", .type = "int", .isNullable = false},
                     {.name = "Polish", .type = "varchar(40)", .collation = polish},
                     {.name = "Russian", .type = "varchar(40)", .collation = russian},
                     {.name = "Turkish", .type = "varchar(40)", .collation = turkish},
                     {.name = "Chinese", .type = "varchar(40)", .collation = chinese}};
    table.rows = [=](std::uint64_t index, Row& row) {
        // Other rows have numbers from 100 to 499, so 500 + day is found in no unchanged row. On
        // day 2 the rows 2, 9, 16 and so on get 502.
        const std::string number = std::to_string(index % 7 == day % 7 ? 500 + day : 100 + index % 400);
        row = {index, "Łódź " + number, "Москва " + number, "İğdır " + number, "北京 " + number};
        return index < 400;
    };
    return table;
}

/// Grows from day to day.
Table orders(std::uint32_t day) {
    Table table = support::ordersDatabase(904, 0).tables.front();
    table.rows = [=](std::uint64_t index, Row& row) {
        support::fillOrder(index, row);
        // The marked rows move on by one each day; from day 11 on none is marked.
        row[6] = index % 11 == day ? 1 : 0;
        return index < 2500 + day * 400;
    };
    return table;
}

}  // namespace

support::Database shopOnDay(std::uint16_t version, std::uint32_t day) {
    const bool isOnUsedDisk = version == 706 || version == 869;
    support::Database shop{.name = "Shop", .version = version, .isOnUsedDisk = isOnUsedDisk};
    // Rows come and go: Items has 5, then 7, then 6 rows, and the fourth day begins again with 5.
    constexpr std::uint64_t items[] = {5, 7, 6}, moves[] = {35, 50, 35};
    shop.tables = {smallTable("Items", items[day % 3], day), smallTable("Moves", moves[day % 3], day), prices(day),
                   texts(day), orders(day)};
    shop.modules = {{.type = "P",
                     .name = "FindItem",
                     .text = "CREATE PROCEDURE dbo.FindItem @id int AS\r\n-- " + std::to_string(day + 1) +
                             "\r\nSELECT * FROM dbo.Items WHERE ID = @id"}};
    return shop;
}

}  // namespace damage
