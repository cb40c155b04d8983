#include <gmock/gmock.h>

#include "engine/pages/PageStore.h"
#include "tests/engine/ReadBack.h"
#include "tests/support/Bytes.h"
#include "tests/support/Damage.h"
#include "tests/support/Expected.h"

namespace {

using support::Damage;
using support::put;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr std::uint32_t layouts = 3, rowsets = 5, units = 7, objects = 34, columns = 41, indexes = 54;

/// Entries of the system tables whose checksums are right and whose contents are not.
class LyingCatalogue : public testing::Test {
protected:
    void write(support::Compression compression = support::Compression::None, std::uint16_t version = 661) {
        support::Table first{.name = "First", .compression = compression};
        first.columns = {{.name = "ID", .type = "int"}, {.name = "Is", .type = "bit"}};
        first.rows = support::rowsOf({{1, 1}, {2, 0}});
        support::Table second{.name = "Second"};
        second.columns = {{.name = "Label", .type = "varchar(12)", .computed = "([Name]+' *')"},
                          {.name = "Name", .type = "varchar(10)"}};
        second.rows = support::rowsOf({{"one"}, {"two"}, {"three"}});
        written_ = {.version = version, .tables = {first, second}};
        set_ = support::BackupWriter(file_).addFull(written_);
    }

    /// The entries of "First" and then those of "Second" are the last ones of each system table.
    using Entries = std::function<char*(std::size_t fromEnd)>;
    void edit(std::uint32_t systemTable, const std::function<void(const Entries& entry)>& change) {
        const auto isLastPage = [&](const Damage::PageInfo& page) {
            return page.type == support::PageType::Data && Damage::isSystemTable(page) &&
                   page.owner.object == systemTable && !page.next;
        };
        Damage(file_, set_).edit(isLastPage, [&](char* page) {
            change([page](std::size_t fromEnd) {
                const auto slot = static_cast<std::uint16_t>(engine::PageHeader(page).slots - 1 - fromEnd);
                return page + (engine::recordAt(page, slot).data() - page);
            });
        });
    }

    void open(bool isAdvanced = true) { database_ = readback::open(file_, isAdvanced); }
    engine::ObjectId id(std::u16string_view table) const { return readback::tableId(*database_, u"dbo", table); }
    std::vector<std::string> rows(std::u16string_view table) const { return readback::rows(*database_, id(table)); }
    std::vector<std::string> expected(std::size_t table) const { return support::expectedRows(written_.tables[table]); }

    readback::TemporaryFolder folder_;
    std::filesystem::path file_ = folder_ / "lying.bak";
    support::Database written_;
    support::WrittenSet set_;
    std::unique_ptr<engine::Database> database_;
};

TEST_F(LyingCatalogue, ABitOutsideItsByteOrItsRowIsNotShown) {
    constexpr std::size_t offset = 44, bitPosition = 52;
    for (const std::size_t field : {offset, bitPosition}) {
        write();
        edit(layouts, [field](const Entries& entry) { put<std::uint8_t>(entry(1) + field, 100); });
        open();
        EXPECT_THAT(rows(u"First"), ElementsAre(HasSubstr("1\t<unreadable"), HasSubstr("2\t<unreadable"))) << field;
    }
}

TEST_F(LyingCatalogue, ASparseColumnOfACompressedTableIsNotTakenForAnother) {
    constexpr std::size_t status = 27;
    write(support::Compression::Row);
    edit(columns, [](const Entries& entry) { put<std::uint32_t>(entry(2) + status, 0x1000000); });
    open();
    EXPECT_THAT(rows(u"First"), ElementsAre(HasSubstr("1\t<unreadable"), HasSubstr("2\t<unreadable")));
}

/// The server keeps bytes where the table says text, or whatever else: only its clients have the key.
TEST_F(LyingCatalogue, AnEncryptedColumnIsNotShownAsText) {
    constexpr std::size_t type = 28;
    constexpr std::uint8_t varBinary = 165;
    for (const auto compression : {support::Compression::None, support::Compression::Row}) {
        write(compression);
        edit(layouts, [](const Entries& entry) { put<std::uint8_t>(entry(2) + type, varBinary); });
        open(false);
        EXPECT_THAT(rows(u"First"), ElementsAre(HasSubstr("encrypted"), HasSubstr("encrypted")));
    }
}

/// So it is where a page of another database stands in the catalogue: both have entries with the same numbers.
TEST_F(LyingCatalogue, ALayoutOfOtherColumnsThanTheTableHasIsDoubted) {
    constexpr std::size_t type = 28;
    constexpr std::uint8_t real = 59;
    write();
    edit(layouts, [](const Entries& entry) { put<std::uint8_t>(entry(2) + type, real); });
    for (const bool isAdvanced : {false, true}) {
        open(isAdvanced);
        EXPECT_THAT(database_->condition(id(u"First")).text(), HasSubstr("values may be wrong"));
        EXPECT_EQ(database_->condition(id(u"Second")).text(), "");
    }
}

TEST_F(LyingCatalogue, TheQuickScanGoesOnWhereWhatLeadsToRowsIsMissing) {
    constexpr std::size_t rowset = 4;
    write();
    edit(layouts, [](const Entries& entry) {
        put<std::uint64_t>(entry(1) + rowset, 1);
        put<std::uint64_t>(entry(2) + rowset, 1);
    });
    open(false);
    EXPECT_EQ(rows(u"First"), expected(0));
    EXPECT_THAT(database_->condition().contradictions, ElementsAre("what leads to a table's rows is missing"));
}

/// Else its keys and checks would be there without it.
TEST_F(LyingCatalogue, ATableStaysOneWithAFlippedBitInItsTypeOrParent) {
    constexpr std::size_t type = 17, parent = 19;
    for (const std::size_t field : {type, type + 1, parent, parent + 3}) {
        write();
        edit(objects, [field](const Entries& entry) { entry(1)[field] ^= 0x10; });
        open(false);
        const engine::Object* const table = database_->catalogue().find(u"dbo", u"First");
        ASSERT_NE(table, nullptr);
        EXPECT_EQ(table->type, engine::ObjectType::Table) << field;
        EXPECT_EQ(table->parent, 0) << field;
        EXPECT_EQ(rows(u"First"), expected(0)) << field;
    }
}

TEST_F(LyingCatalogue, AKeyWithoutItsTableTellsThatOneIsMissing) {
    constexpr std::size_t parent = 19;
    constexpr engine::ObjectId missing = 1234567;
    support::Table table{.name = "T", .columns = {{.name = "ID", .type = "int", .isNullable = false}}};
    table.keys = {{.name = "PK_T", .columns = {"ID"}}};
    table.rows = support::rowsOf({{1}});
    set_ = support::BackupWriter(file_).addFull({.tables = {table}});
    edit(objects, [](const Entries& entry) { put<std::int32_t>(entry(0) + parent, missing); });
    open(false);
    const engine::Object* const found = database_->catalogue().find(missing);
    ASSERT_NE(found, nullptr);
    EXPECT_EQ(found->type, engine::ObjectType::Table);
    EXPECT_THAT(database_->condition().sentences(), ElementsAre(HasSubstr("The name of 1 object is lost")));
}

TEST_F(LyingCatalogue, TwoRowsetsOnTheSamePagesGiveTheirRowsOnce) {
    constexpr std::size_t object = 13, unitId = 4, firstMap = 39;
    write();
    edit(rowsets, [](const Entries& entry) { std::copy_n(entry(1) + object, 4, entry(0) + object); });
    edit(units, [](const Entries& entry) {
        std::copy_n(entry(1) + unitId, 8, entry(0) + unitId);
        std::copy_n(entry(1) + firstMap, 6, entry(0) + firstMap);
    });
    open();
    EXPECT_EQ(rows(u"First"), expected(0));
}

/// Each rowset whose unit is lost would take them all.
TEST_F(LyingCatalogue, PagesWithoutAnOwnerAreNobodys) {
    constexpr std::size_t object = 13, rowset = 13, ownerIndex = 6, ownerObject = 24;
    write();
    edit(rowsets, [](const Entries& entry) { std::copy_n(entry(1) + object, 4, entry(0) + object); });
    edit(units, [](const Entries& entry) {
        put<std::uint64_t>(entry(0) + rowset, 0);
        put<std::uint64_t>(entry(1) + rowset, 0);
    });
    Damage(file_, set_).edit(Damage::isRowPage, [](char* page) {
        put<std::uint16_t>(page + ownerIndex, 0);
        put<std::uint32_t>(page + ownerObject, 0);
    });
    open();
    EXPECT_THAT(rows(u"First"), IsEmpty());
    EXPECT_THAT(database_->unreadable(id(u"First")), HasSubstr("lost"));
}

TEST_F(LyingCatalogue, ATableWithoutPagesIsNoEmptyTable) {
    constexpr std::size_t rowCount = 31, rowset = 13;
    for (const std::int64_t count : {std::int64_t{1000}, std::numeric_limits<std::int64_t>::max()}) {
        write();
        edit(units, [](const Entries& entry) { put<std::uint64_t>(entry(0) + rowset, 0); });
        edit(rowsets, [count](const Entries& entry) { put<std::int64_t>(entry(0) + rowCount, count); });
        open();
        EXPECT_THAT(database_->unreadable(id(u"Second")), HasSubstr("lost"));
        EXPECT_EQ(database_->unreadable(id(u"First")), "");
    }
}

TEST_F(LyingCatalogue, PagesAreLookedForWhateverTheCountOfRows) {
    constexpr std::size_t rowCount = 31;
    write();
    edit(units, [](const Entries& entry) { entry(0)[0] |= 6 << 1; });  // deleted
    edit(rowsets, [](const Entries& entry) {
        put<std::int64_t>(entry(0) + rowCount, std::numeric_limits<std::int64_t>::min());
    });
    open();
    EXPECT_EQ(rows(u"Second"), expected(1));
}

TEST_F(LyingCatalogue, RowsOfNobodyGetAnIdBesideTheHighest) {
    constexpr std::size_t objectId = 4, object = 13;
    write();
    edit(objects, [](const Entries& entry) {
        put<std::int32_t>(entry(0) + objectId, std::numeric_limits<std::int32_t>::max());
    });
    edit(rowsets, [](const Entries& entry) { put<std::int32_t>(entry(0) + object, 0); });
    open();
    EXPECT_EQ(rows(u""), expected(1));
    EXPECT_TRUE(std::ranges::is_sorted(database_->catalogue().objects, {}, &engine::Object::id));
}

TEST_F(LyingCatalogue, AnEntryWithoutItsNameKeepsItsRows) {
    constexpr char hasVariableColumns = 0x20;
    write();
    for (const std::uint32_t table : {objects, columns, indexes}) {
        edit(table, [](const Entries& entry) { entry(0)[0] &= ~hasVariableColumns; });
    }
    open(false);
    EXPECT_EQ(rows(u""), expected(1));
    EXPECT_THAT(database_->condition().sentences(), ElementsAre(HasSubstr("The name of 1 object is lost")));
}

TEST_F(LyingCatalogue, NothingLosesItsNameWithoutAWord) {
    constexpr char hasVariableColumns = 0x20;
    constexpr std::uint32_t userTypes = 50;
    support::Table table{.name = "T", .columns = {{.name = "ID", .type = "int", .isNullable = false}}};
    table.keys = {{.name = "PK_T", .columns = {"ID"}}};
    const support::Module view{.type = "V", .name = "One", .text = "CREATE VIEW dbo.One AS SELECT 1 AS One"};
    const support::UserType type{.name = "Phone", .type = "varchar(24)"};
    for (const auto& [entries, fromEnd] : {std::pair(objects, 0), {objects, 1}, {objects, 2}, {userTypes, 0}}) {
        set_ = support::BackupWriter(file_).addFull({.userTypes = {type}, .tables = {table}, .modules = {view}});
        edit(entries, [fromEnd](const Entries& entry) { entry(fromEnd)[0] &= ~hasVariableColumns; });
        open(false);
        EXPECT_THAT(database_->condition().sentences(), ElementsAre(HasSubstr("The name of 1 object is lost")))
            << entries << ' ' << fromEnd;
    }
}

/// Of a damaged entry it may take in what stands behind it. A server would refuse it, and with it the table.
TEST_F(LyingCatalogue, ANameIsNoLongerThanAServerTakes) {
    support::Table table{.name = std::string(150, 'T'), .columns = {{.name = std::string(200, 'C'), .type = "int"}}};
    table.rows = support::rowsOf({{1}});
    support::BackupWriter(file_).addFull({.tables = {table}});
    open(false);
    const std::u16string longest(128, u'T');
    ASSERT_EQ(rows(longest).size(), 1);
    EXPECT_EQ(database_->catalogue().columnsOf(id(longest)).front().name, std::u16string(128, u'C'));
}

/// Damage has parted its name from its place in the rows. No server makes a table with two.
TEST_F(LyingCatalogue, ATableHasOneTimestampAtMost) {
    constexpr std::size_t number = 10;
    support::Table table{.name = "T"};
    table.columns = {{.name = "ID", .type = "int"}, {.name = "Stamp", .type = "timestamp"}};
    table.rows = support::rowsOf({{1, "0x00000000000007D1"}});
    set_ = support::BackupWriter(file_).addFull({.tables = {table}});
    edit(columns, [](const Entries& entry) { put<std::uint32_t>(entry(0) + number, 9); });
    open(false);
    const std::vector<engine::Column>& found = database_->catalogue().columnsOf(id(u"T"));
    EXPECT_EQ(found.size(), 3);
    EXPECT_EQ(std::ranges::count(found, engine::TypeId::Timestamp, [](auto& one) { return one.type.id; }), 1);
    EXPECT_THAT(rows(u"T"), ElementsAre(HasSubstr("7D1")));
}

/// Its expression is all that a computed column has, wherever it stands.
TEST_F(LyingCatalogue, ATimestampStaysOneBehindAColumnThatIsComputedFromIt) {
    support::Table table{.name = "T"};
    table.columns = {{.name = "Seen", .type = "timestamp", .computed = "([Stamp])"},
                     {.name = "Stamp", .type = "timestamp"}};
    table.rows = support::rowsOf({{"0x00000000000007D1"}});
    support::BackupWriter(file_).addFull({.tables = {table}});
    open(false);
    const std::vector<engine::Column>& found = database_->catalogue().columnsOf(id(u"T"));
    ASSERT_EQ(found.size(), 2);
    EXPECT_EQ(found.back().type.id, engine::TypeId::Timestamp);
}

/// It stands in no schema, and so has lost none.
TEST_F(LyingCatalogue, ATriggerOfTheWholeDatabaseIsNoDamage) {
    constexpr std::size_t schema = 8;
    support::Table table{.name = "T", .columns = {{.name = "ID", .type = "int"}}};
    table.rows = support::rowsOf({{1}});
    const support::Module trigger{
        .type = "TR", .name = "Keep", .text = "CREATE TRIGGER Keep ON DATABASE FOR DROP_TABLE AS ROLLBACK"};
    set_ = support::BackupWriter(file_).addFull({.tables = {table}, .modules = {trigger}});
    edit(objects, [](const Entries& entry) { put<std::uint32_t>(entry(1) + schema, 0); });
    open(false);
    ASSERT_NE(database_->catalogue().find(u"dbo", u"Keep"), nullptr);
    EXPECT_EQ(database_->catalogue().find(u"dbo", u"Keep")->schema, 0);
    EXPECT_THAT(database_->condition().sentences(), IsEmpty());
}

/// Old servers tell in one place alone that there is a column.
TEST_F(LyingCatalogue, ATableWithoutSomeOfItsColumnsSaysSo) {
    constexpr std::uint32_t columns2000 = 3;
    constexpr std::size_t fixedEnd = 2;
    write(support::Compression::None, 539);
    open(false);
    EXPECT_EQ(database_->condition(id(u"First")).text(), "");
    edit(columns2000, [](const Entries& entry) { put<std::uint16_t>(entry(2) + fixedEnd, 0xFFFF); });
    open(false);
    EXPECT_THAT(rows(u"First"), ElementsAre("1\t", "2\t"));
    EXPECT_THAT(database_->condition(id(u"First")).text(), HasSubstr("Columns may be missing"));
    EXPECT_THAT(database_->condition(id(u"Second")).text(), Not(HasSubstr("Columns may be missing")));
}

TEST_F(LyingCatalogue, WhatIsLostOfItIsSaid) {
    constexpr std::size_t fixedEnd = 2;
    write();
    open(false);
    EXPECT_THAT(database_->condition().sentences(), IsEmpty());
    edit(objects, [](const Entries& entry) { put<std::uint16_t>(entry(0) + fixedEnd, 0xFFFF); });
    open(false);
    EXPECT_THAT(database_->condition().sentences(), ElementsAre(HasSubstr("The name of 1 object is lost"),
                                                                HasSubstr("may be missing: 1 record can't be read")));
}

}  // namespace
