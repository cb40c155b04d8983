#include <gtest/gtest.h>

#include <fstream>

#include "engine/records/Record.h"
#include "tests/engine/ReadBack.h"
#include "tests/support/Bytes.h"
#include "tests/support/Damage.h"
#include "tests/support/Encoding.h"
#include "tests/support/Expected.h"

namespace {

using support::Damage;
using support::get;
using support::PageType;
using support::put;

constexpr std::size_t nextPage = 16, slotCount = 22, ownNumber = 32, firstRecord = 96, pageSize = 8192;
constexpr std::size_t nodeLinks = 20, nodeCount = 16, linkTarget = 8;

/// The page's pointer to itself.
void copySelf(char* page, std::size_t to) {
    std::copy_n(page + ownNumber, 6, page + to);
}

char* recordAt(char* page, std::size_t slot) {
    return page + get<std::uint16_t>(page + pageSize - 2 - 2 * slot);
}

bool isRows(const Damage::PageInfo& page) {
    return page.type == PageType::Data && Damage::isRowPage(page);
}
bool isLargeNode(const Damage::PageInfo& page) {
    return page.type == PageType::LargeNodes;
}
bool isLargeData(const Damage::PageInfo& page) {
    return page.type == PageType::LargeValues && Damage::isRowPage(page);
}
bool isUserMap(const Damage::PageInfo& page) {
    return page.type == PageType::IndexAllocation && page.owner.index == 256;
}
bool isUnitList(const Damage::PageInfo& page) {
    return page.type == PageType::Data && page.owner.object == 7;
}

struct HostileCase {
    const char* name;
    bool (*choice)(const Damage::PageInfo&);
    void (*change)(char* page);
};

/// Pages whose checksums are right and whose contents lie.
const HostileCase cases[] = {
    {"UnitListLoops", isUnitList, [](char* page) { copySelf(page, nextPage); }},
    {"AllocationChainLoops", isUserMap, [](char* page) { copySelf(page, nextPage); }},
    {"AllocationStartsNowhere", isUserMap, [](char* page) { put<std::uint32_t>(page + firstRecord + 40, 0xFFFFFFF0); }},
    {"TooManySlots", isRows, [](char* page) { put<std::uint16_t>(page + slotCount, 0xFFFF); }},
    {"SlotsOverRecords", isRows, [](char* page) { put<std::uint16_t>(page + slotCount, 4000); }},
    {"SlotInHeader", isRows, [](char* page) { put<std::uint16_t>(page + pageSize - 2, 8); }},
    {"SlotPastEnd", isRows, [](char* page) { put<std::uint16_t>(page + pageSize - 2, 8191); }},
    {"SlotsShareARecord", isRows, [](char* page) { std::copy_n(page + pageSize - 2, 2, page + pageSize - 4); }},
    {"ValueReachesIntoTheNextRecord", isRows,
     [](char* page) {
         constexpr std::size_t firstEnd = 13;
         put<std::uint16_t>(recordAt(page, 0) + firstEnd, get<std::uint16_t>(recordAt(page, 0) + firstEnd) + 4);
     }},
    {"FixedPartPastEnd", isRows, [](char* page) { put<std::uint16_t>(recordAt(page, 0) + 2, 0xFFFF); }},
    {"AbsurdColumnCount", isRows, [](char* page) { put<std::uint16_t>(recordAt(page, 0) + 8, 0xFFFF); }},
    {"AbsurdVariableCount", isRows, [](char* page) { put<std::uint16_t>(recordAt(page, 0) + 11, 0xFFFF); }},
    {"VariableEndPastEnd", isRows, [](char* page) { put<std::uint16_t>(recordAt(page, 0) + 13, 0x7FFF); }},
    {"LargeValueHoldsItself", isLargeNode,
     [](char* page) {
         char* node = recordAt(page, 0);
         for (int link = 0; link < get<std::uint16_t>(node + nodeCount); ++link) {
             copySelf(page, static_cast<std::size_t>(node - page) + nodeLinks + 16U * static_cast<unsigned>(link) +
                                linkTarget);
             put<std::uint16_t>(node + nodeLinks + 16 * link + linkTarget + 6, 0);
         }
     }},
    {"AbsurdLinkCount", isLargeNode, [](char* page) { put<std::uint16_t>(recordAt(page, 0) + nodeCount, 0xFFFF); }},
    {"AbsurdLinkLength", isLargeNode,
     [](char* page) { put<std::uint64_t>(recordAt(page, 0) + nodeLinks, 0xFFFF'FFFF'FFFFULL); }},
    {"PieceLongerThanPage", isLargeData, [](char* page) { put<std::uint16_t>(recordAt(page, 0) + 2, 0xFFFF); }},
};

support::Database twoTables() {
    support::Database database;
    support::Table first{.name = "First"};
    first.columns = {{.name = "ID", .type = "int"}, {.name = "Text", .type = "varchar(max)"}};
    first.rows = support::rowsOf({{1, "short"}, {2, support::Cell::filled("large ", 20000)}, {3, "last"}});
    support::Table second = first;
    second.name = "Second";
    database.tables = {first, second};
    return database;
}

class Hostile : public testing::TestWithParam<HostileCase> {};

TEST_P(Hostile, CostsNoMoreThanItself) {
    const readback::TemporaryFolder folder;
    const support::Database written = twoTables();
    support::WrittenSet set;
    {
        support::BackupWriter writer(folder / "hostile.bak");
        set = writer.addFull(written);
    }
    Damage(folder / "hostile.bak", set).edit(GetParam().choice, GetParam().change);
    for (const bool isAdvanced : {false, true}) {
        const auto database = readback::open(folder / "hostile.bak", isAdvanced);
        const std::vector<std::string> expected = support::expectedRows(written.tables.front());
        const auto first = readback::rows(*database, readback::tableId(*database, u"dbo", u"First"));
        EXPECT_LE(first.size(), expected.size());
        EXPECT_EQ(readback::rows(*database, readback::tableId(*database, u"dbo", u"Second")), expected);
        // Either the rows came by another way, or the loss is told.
        EXPECT_TRUE(first == expected || !database->losses().empty());
    }
}

INSTANTIATE_TEST_SUITE_P(Pages, Hostile, testing::ValuesIn(cases), [](const auto& test) { return test.param.name; });

/// Nothing guards what a backup tells of its files.
TEST(Hostile, AFileOfAnySizeIsGoneThroughOnlyAsFarAsTheBackupGoes) {
    constexpr std::size_t sizeOfFile = 40;
    const readback::TemporaryFolder folder;
    const std::filesystem::path path = folder / "endless.bak";
    const support::Database written = twoTables();
    support::BackupWriter(path).addFull(written);
    std::string bytes(std::filesystem::file_size(path), '\0');
    std::ifstream(path).read(bytes.data(), std::ssize(bytes));
    for (std::size_t file = 0; (file = bytes.find("SFIN", file)) != std::string::npos; ++file) {
        bytes.replace(file + sizeOfFile, 8, 8, '\xff');
    }
    std::ofstream(path) << bytes;
    const auto database = readback::open(path, true);
    EXPECT_EQ(readback::rows(*database, readback::tableId(*database, u"dbo", u"First")),
              support::expectedRows(written.tables.front()));
}

/// What a few bytes would make many of, though no server has such rows.
TEST(Hostile, RowsLongerThanAPageAreNotMadeUp) {
    const readback::TemporaryFolder folder;
    support::Table blanks{.name = "Blanks", .compression = support::Compression::Row};
    support::Table kept{.name = "Kept"};
    kept.columns = {{.name = "ID", .type = "int"}};
    for (int i = 0; i < 10; ++i) {
        blanks.columns.push_back({.name = "B" + std::to_string(i), .type = "char(8000)"});
        kept.columns.push_back({.name = "K" + std::to_string(i),
                                .type = "varchar(8000)",
                                .isNullable = false,
                                .addedAtRow = 5,
                                .laterValue = std::string(7000, 'x')});
    }
    blanks.rows = [](std::uint64_t index, support::Row& row) {
        std::ranges::fill(row, support::Cell(""));
        return index < 100;
    };
    kept.rows = [](std::uint64_t index, support::Row& row) {
        row[0] = index;
        return index < 5;
    };
    support::BackupWriter(folder / "long.bak").addFull({.tables = {blanks, kept}});
    const auto database = readback::open(folder / "long.bak");
    const engine::ObjectId ofBlanks = readback::tableId(*database, u"dbo", u"Blanks");
    EXPECT_TRUE(readback::rows(*database, ofBlanks).empty());
    EXPECT_EQ(database->condition(ofBlanks).missingRows(), 100);
    const std::vector<std::string> rows = readback::rows(*database, readback::tableId(*database, u"dbo", u"Kept"));
    ASSERT_EQ(rows.size(), 5);
    EXPECT_LT(rows.front().size(), 1000);
}

/// Each procedure points to the text of the longest.
TEST(Hostile, ObjectsThatShareATextDontMakeMoreOfItThanTheBackupHas) {
    constexpr std::uint32_t texts = 60;
    constexpr std::size_t shortText = 42'000, longText = 3'800'000;  // one link leads to either
    const readback::TemporaryFolder folder;
    support::Database written;
    for (int i = 0; i < 20; ++i) {
        written.modules.push_back(
            {.type = "P",
             .name = "P" + std::to_string(i),
             .text = "CREATE PROCEDURE P AS --" + std::string(i == 0 ? longText : shortText, 'x')});
    }
    const std::filesystem::path path = folder / "shared.bak";
    Damage(path, support::BackupWriter(path).addFull(written))
        .edit([](const auto& page) { return page.type == PageType::Data && page.owner.object == texts; },
              [](char* page) {
                  std::vector<std::string_view> pointers;
                  for (std::size_t slot = 0; slot < get<std::uint16_t>(page + slotCount); ++slot) {
                      const char* const record = recordAt(page, slot);
                      const engine::Record row({record, static_cast<std::size_t>(page + pageSize - record)});
                      if (row.variable(2).isOutside) {
                          pointers.push_back(row.variable(2).bytes);
                      }
                  }
                  ASSERT_EQ(pointers.size(), 20);
                  for (const std::string_view pointer : pointers) {
                      ASSERT_EQ(pointer.size(), pointers.front().size());
                      pointers.front().copy(const_cast<char*>(pointer.data()), pointer.size());
                  }
              });
    const auto database = readback::open(path);
    std::size_t letters = 0;
    int readable = 0;
    for (int round = 0; round < 2; ++round) {  // asking again changes nothing
        letters = 0;
        readable = 0;
        for (const engine::Object& object : database->catalogue().objects) {
            const engine::ObjectText text = database->text(object.id);
            letters += text.text.size();
            readable += text.state == engine::ObjectText::State::Readable;
        }
        EXPECT_LE(letters, 2 * std::filesystem::file_size(path));
        EXPECT_GE(readable, 2);
        EXPECT_LT(readable, 10);
    }
}

}  // namespace
