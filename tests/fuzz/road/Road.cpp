#include <array>
#include <cstdlib>
#include <functional>
#include <memory>

#include "engine/Database.h"
#include "engine/Errors.h"
#include "engine/ValueText.h"
#include "tests/fuzz/road/PatchedBackup.h"

namespace fuzz {

namespace {

using support::Cell;
using support::Column;
using support::Database;
using support::Table;

/// A few rows in every form a table can have.
Database smallDatabase(std::uint16_t version) {
    Database database{.name = "Fuzz", .version = version};
    Table plain{.name = "Plain"};
    plain.columns = {{.name = "ID", .type = "int", .isNullable = false, .identity = support::Identity{1, 1, 9}},
                     {.name = "Name", .type = "nvarchar(30)"},
                     {.name = "Price", .type = "decimal(9,2)", .defaultValue = "((1))"},
                     {.name = "Is", .type = "bit"},
                     {.name = "When", .type = "datetime", .addedAtRow = 2}};
    plain.keys = {{.name = "PK_Plain", .columns = {"ID"}}};
    plain.rows = support::rowsOf({{1, "one", "1.00", 1, nullptr},
                                  {2, "two", "2.50", 0, nullptr},
                                  {3, nullptr, "-3.75", nullptr, "2024-01-02 03:04:05.000"}});
    Table large{.name = "Large"};
    const bool isOld = version < 600;
    large.columns = {{.name = "ID", .type = "int"},
                     {.name = "Text", .type = isOld ? "ntext" : "nvarchar(max)"},
                     {.name = "Image", .type = "image"}};
    large.rows = support::rowsOf(
        {{1, "in the row", "0x0102"}, {2, Cell::filled("piece ", 9000), Cell::filled("0x00FF", 20000)}});
    large.traps = {.forwardEvery = 2};
    database.tables = {plain, large};
    if (version >= 655) {
        for (const support::Compression compression : {support::Compression::Row, support::Compression::Page}) {
            Table compressed = plain;
            compressed.name = compression == support::Compression::Row ? "RowCompressed" : "PageCompressed";
            compressed.keys.clear();
            compressed.columns.push_back({.name = "Float", .type = "float"});
            compressed.columns.push_back({.name = "Long", .type = "varchar(100)"});
            compressed.compression = compression;
            compressed.rows = [](std::uint64_t index, support::Row& row) {
                row = {index,
                       "Łódź Москва",
                       "12345.67",
                       1,
                       "2024-01-02 03:04:05.000",
                       "0.5",
                       "a text that repeats in each row"};
                return index < 12;
            };
            database.tables.push_back(std::move(compressed));
        }
    }
    database.modules = {
        {.type = "P", .name = "Proc", .text = "CREATE PROCEDURE Proc AS SELECT 1", .references = {"Plain"}},
        {.type = "V",
         .name = "View",
         .text = "CREATE VIEW View AS SELECT N'東京' AS x",
         .columns = {{.name = "x", .type = "nvarchar(2)"}}}};
    return database;
}

PatchedBackup& backup(std::size_t index) {
    static const std::array<std::unique_ptr<PatchedBackup>, 4> backups = {
        std::make_unique<PatchedBackup>(smallDatabase(539)), std::make_unique<PatchedBackup>(smallDatabase(611)),
        std::make_unique<PatchedBackup>(smallDatabase(661)), std::make_unique<PatchedBackup>(smallDatabase(904))};
    return *backups[index % backups.size()];
}

void readRows(const engine::Database& database, engine::ObjectId table) {
    constexpr std::size_t limit = 1 << 20;
    std::u16string text;
    const std::unique_ptr<engine::RowCursor> cursor = database.rows(table);
    engine::RowPosition before = 0;
    while (cursor->next()) {
        if (cursor->position() == before || cursor->columns().size() != cursor->values().size()) {
            std::abort();  // a row that is given twice, or values that belong to no column
        }
        before = cursor->position();
        for (std::size_t i = 0; i < cursor->values().size(); ++i) {
            const char* why = nullptr;
            text.clear();
            if (!engine::appendText(text, cursor->columns()[i]->type, cursor->values()[i], limit, why) &&
                why == nullptr && !cursor->values()[i].isNull()) {
                std::abort();  // nothing to show, and no reason
            }
        }
    }
}

void readEverything(const std::filesystem::path& path, bool isAdvanced) {
    const engine::BackupFile file(path);
    for (std::size_t set = 0; set < file.sets().size(); ++set) {
        engine::OpenOptions options;
        options.advanced = isAdvanced;
        const std::unique_ptr<engine::Database> database = engine::Database::open(file, set, options);
        for (const engine::Object& object : database->catalogue().objects) {
            if (object.isSystem) {
                continue;  // opening has read them
            }
            [[maybe_unused]] const engine::ObjectText text = database->text(object.id);
            readRows(*database, object.id);
            [[maybe_unused]] const auto parts = database->split(object.id, 4);
        }
        [[maybe_unused]] const auto losses = database->losses();
    }
}

}  // namespace

void walkSpoilt(std::span<const std::uint8_t> input) {
    constexpr std::uint8_t advanced = 0x10, breaksSums = 0x20;
    if (input.empty()) {
        return;
    }
    const std::uint8_t head = input.front();
    PatchedBackup& spoilt = backup(head & 0x0F);
    spoilt.apply(input.subspan(1), (head & breaksSums) == 0);
    try {
        readEverything(spoilt.path(), (head & advanced) != 0);
    } catch (const engine::Refused&) {
        // A plain sentence for the user is a clean end.
    }
    spoilt.restore();
}

}  // namespace fuzz
