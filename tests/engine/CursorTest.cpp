#include <gmock/gmock.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <random>
#include <thread>

#include "engine/Errors.h"
#include "engine/pages/PageId.h"
#include "tests/engine/ReadBack.h"
#include "tests/support/Bytes.h"
#include "tests/support/Damage.h"
#include "tests/support/Samples.h"

namespace {

using engine::RowPosition;

constexpr std::uint64_t rowCount = 60000;

class Cursor : public testing::Test {
protected:
    void SetUp() override {
        support::BackupWriter writer(folder_ / "orders.bak");
        set_ = writer.addFull(support::ordersDatabase(904, rowCount));
    }

    static engine::ObjectId orders(const engine::Database& database) {
        return readback::tableId(database, u"dbo", u"Orders");
    }

    static std::vector<RowPosition> positions(const engine::Database& database, RowPosition start = 0,
                                              RowPosition end = 0) {
        std::vector<RowPosition> result;
        for (const auto cursor = database.rows(orders(database), start, end); cursor->next();) {
            result.push_back(cursor->position());
        }
        return result;
    }

    readback::TemporaryFolder folder_;
    support::WrittenSet set_;
};

TEST_F(Cursor, PositionsLeadBackToTheirRows) {
    const auto quick = readback::open(folder_ / "orders.bak");
    const std::vector<RowPosition> all = positions(*quick);
    ASSERT_EQ(all.size(), rowCount);
    EXPECT_EQ(positions(*readback::open(folder_ / "orders.bak", true)), all) << "the same order both ways";
    for (const std::size_t row : {std::size_t{0}, std::size_t{1}, std::size_t{500}, all.size() / 2, all.size() - 1}) {
        const std::size_t end = std::min(row + 500, all.size() - 1);
        const std::vector<RowPosition> page = positions(*quick, all[row], all[end]);
        EXPECT_EQ(page, std::vector(all.begin() + static_cast<std::ptrdiff_t>(row),
                                    all.begin() + static_cast<std::ptrdiff_t>(end)))
            << row;
    }
}

TEST_F(Cursor, RangesCoverTheTableOnce) {
    const auto database = readback::open(folder_ / "orders.bak");
    const std::vector<RowPosition> all = positions(*database);
    for (const std::size_t parts : {1, 2, 7}) {
        std::vector<RowPosition> begins = database->split(orders(*database), parts);
        EXPECT_EQ(begins.size(), parts - 1);
        begins.insert(begins.begin(), 0);
        begins.push_back(0);
        std::vector<RowPosition> joined;
        for (std::size_t i = 0; i + 1 < begins.size(); ++i) {
            const std::vector<RowPosition> part = positions(*database, begins[i], begins[i + 1]);
            EXPECT_GT(part.size(), rowCount / parts / 2);
            joined.insert(joined.end(), part.begin(), part.end());
        }
        EXPECT_EQ(joined, all);
    }
}

/// Damage can make rows reach over each other. All of them together still have no more bytes than their page.
TEST_F(Cursor, RangesOfADamagedPageGiveWhatTheWholeGives) {
    support::Damage(folder_ / "orders.bak", set_).scratch(support::Damage::isRowPage, [](char* page) {
        for (std::size_t slot = 0; slot < support::get<std::uint16_t>(page + 22); ++slot) {
            char* const record = page + support::get<std::uint16_t>(page + support::Page::size - 2 * (slot + 1));
            char* const columnCount = record + support::get<std::uint16_t>(record + 2);
            char* const variableCount = columnCount + 2 + (support::get<std::uint16_t>(columnCount) + 7) / 8;
            char* const lastEnd = variableCount + 2 * support::get<std::uint16_t>(variableCount);
            const auto end = static_cast<std::uint16_t>(support::get<std::uint16_t>(lastEnd) + 500);
            std::memcpy(lastEnd, &end, sizeof end);
        }
    });
    const auto database = readback::open(folder_ / "orders.bak", true);
    const std::vector<RowPosition> all = positions(*database);
    ASSERT_GT(all.size(), rowCount - 200);
    ASSERT_LT(all.size(), rowCount);
    for (const std::ptrdiff_t row : {1, 5, 10}) {
        EXPECT_EQ(positions(*database, all[static_cast<std::size_t>(row)]), std::vector(all.begin() + row, all.end()));
    }
}

TEST_F(Cursor, APositionBehindItsPageGoesOnWithTheNext) {
    const auto database = readback::open(folder_ / "orders.bak");
    const std::vector<RowPosition> all = positions(*database);
    ASSERT_FALSE(all.empty());
    engine::RecordId behind = engine::RecordId::unpacked(all.front());
    behind.slot = 5000;
    const auto cursor = database->rows(orders(*database), behind.packed());
    ASSERT_TRUE(cursor->next());
    EXPECT_EQ(engine::RecordId::unpacked(cursor->position()).slot, 0);
    EXPECT_THAT(database->losses(), testing::IsEmpty());
}

/// Where a row was deleted under row versioning, a status byte and a pointer into the version store are left.
TEST_F(Cursor, WhatIsLeftOfAVersionedRowIsNoLoss) {
    support::Damage(folder_ / "orders.bak", set_).edit(support::Damage::isRowPage, [](char* page) {
        page[support::Page::headerSize] = 0x4E;
        std::fill_n(page + support::Page::headerSize + 1, 14, '\0');
    });
    const auto database = readback::open(folder_ / "orders.bak");
    EXPECT_EQ(positions(*database).size(), rowCount - 1);
    EXPECT_THAT(database->losses(), testing::IsEmpty());
}

TEST_F(Cursor, LostPagesAreCountedOnce) {
    const std::set<support::PageId> lost =
        support::Damage(folder_ / "orders.bak", set_, 3)
            .overwrite(0.1, support::Damage::Fill::Noise, support::Damage::isRowPage);
    for (const bool advanced : {false, true}) {
        const auto database = readback::open(folder_ / "orders.bak", advanced);
        const std::vector<RowPosition> all = positions(*database);
        EXPECT_EQ(positions(*database), all);
        const std::vector<engine::Loss> losses = database->losses();
        ASSERT_EQ(losses.size(), 1);
        EXPECT_EQ(losses[0].table, orders(*database));
        EXPECT_EQ(losses[0].pages, lost.size());
        EXPECT_EQ(database->isAdvanced(), advanced) << "a lost row page is a loss, not a contradiction";
    }
}

TEST_F(Cursor, ContradictionTurnsTheQuickScanAdvanced) {
    const auto opened = readback::open(folder_ / "orders.bak");
    const std::vector<RowPosition> all = positions(*opened);
    support::Damage(folder_ / "orders.bak", set_)
        .overwrite(1, support::Damage::Fill::Zeros, support::Damage::isAllocation);

    const auto database = readback::open(folder_ / "orders.bak");
    EXPECT_TRUE(database->isAdvanced());
    EXPECT_THAT(database->condition().sentences(),
                testing::ElementsAre(testing::HasSubstr("Dropped objects"), testing::HasSubstr("may be missing"),
                                     testing::HasSubstr("read the whole backup")));
    EXPECT_EQ(positions(*database), all);

    EXPECT_EQ(positions(*opened), all) << "found out while rows are read";
    EXPECT_TRUE(opened->isAdvanced());
    EXPECT_THAT(opened->condition().sentences(),
                testing::ElementsAre(testing::HasSubstr("was changed while it was open"),
                                     testing::HasSubstr("read the whole backup")));
}

class StopAt : public engine::Progress {
public:
    explicit StopAt(int call) : left_(call) {}

    void begin(Phase phase, std::uint64_t /*total*/) override { phases.push_back(phase); }
    bool advance(std::uint64_t /*done*/) override { return left_-- > 0; }

    std::vector<Phase> phases;

private:
    int left_;
};

TEST_F(Cursor, OpeningReportsAndStops) {
    const engine::BackupFile file(folder_ / "orders.bak");
    StopAt never(1000000);
    EXPECT_NO_THROW(engine::Database::open(file, 0, {.advanced = true, .progress = &never}));
    EXPECT_THAT(never.phases, testing::Contains(engine::Progress::Phase::ReadingPages));
    StopAt atOnce(0);
    EXPECT_THROW(engine::Database::open(file, 0, {.advanced = true, .progress = &atOnce}), engine::Stopped);
}

/// One step of a cursor may have to pass any number of destroyed pages.
TEST_F(Cursor, LookingForTheNextRowCanBeStopped) {
    support::Damage(folder_ / "orders.bak", set_)
        .overwrite(1, support::Damage::Fill::Zeros, support::Damage::isRowPage);
    StopAt ofDatabase(1000000);
    const auto database =
        engine::Database::open(engine::BackupFile(folder_ / "orders.bak"), 0, {.progress = &ofDatabase});
    StopAt never(1000000);
    const auto plain = database->rows(orders(*database));
    const auto withItsOwn = database->rows(orders(*database), 0, 0, &never);
    ofDatabase = StopAt(0);
    std::this_thread::sleep_for(engine::reportEvery);
    EXPECT_THROW(plain->next(), engine::Stopped);
    EXPECT_FALSE(withItsOwn->next());
}

TEST(LargeValues, ReadingOneCanBeStopped) {
    const readback::TemporaryFolder folder;
    support::Table table{.name = "T"};
    table.columns = {{.name = "Film", .type = "varbinary(max)"}};
    table.rows = support::rowsOf({{support::Cell::filled("0x0001020304", 100000)}});
    support::BackupWriter(folder / "film.bak").addFull({.tables = {table}});
    const auto database = readback::open(folder / "film.bak");
    StopAt listener(1000000);
    const auto cursor = database->rows(readback::tableId(*database, u"dbo", u"T"), 0, 0, &listener);
    ASSERT_TRUE(cursor->next());
    listener = StopAt(0);
    std::this_thread::sleep_for(engine::reportEvery);
    EXPECT_THROW(cursor->values().front().large->next(), engine::Stopped);
}

/// Takes so long to answer that the next report is due at once.
class SlowListener : public engine::Progress {
public:
    void begin(Phase, std::uint64_t) override { advance(0); }
    bool advance(std::uint64_t) override {
        std::this_thread::sleep_for(engine::reportEvery);
        return ++reports_ < 80;
    }

private:
    int reports_ = 0;
};

/// Without the list of units every row of the table is looked at before the catalogue is complete.
TEST_F(Cursor, LookingForLostTablesCanBeStopped) {
    const auto isUnitList = [](const support::Damage::PageInfo& page) {
        return support::Damage::isSystemTable(page) && page.owner.object == 7;
    };
    support::Damage(folder_ / "orders.bak", set_).overwrite(1, support::Damage::Fill::Zeros, isUnitList);
    SlowListener listener;
    EXPECT_THROW(engine::Database::open(engine::BackupFile(folder_ / "orders.bak"), 0, {.progress = &listener}),
                 engine::Stopped);
}

/// The server leaves the headers readable and the checksums right.
TEST_F(Cursor, EncryptedDatabaseIsRefused) {
    std::mt19937 random(5);
    std::fstream file(folder_ / "orders.bak", std::ios::binary | std::ios::in | std::ios::out);
    const engine::BackupFile backup(folder_ / "orders.bak");
    for (const engine::PageRun& run : backup.sets().front().pages) {
        for (std::uint64_t at = run.offset; at < run.offset + run.length; at += engine::pageSize) {
            std::string page(engine::pageSize, '\0');
            file.seekg(static_cast<std::streamoff>(at)).read(page.data(), static_cast<std::streamsize>(page.size()));
            if (page[1] != 1) {
                continue;
            }
            page[5] = 0;  // a page without a checksum is as good
            std::generate(page.begin() + 96, page.end(), [&random] { return static_cast<char>(random()); });
            file.seekp(static_cast<std::streamoff>(at)).write(page.data(), static_cast<std::streamsize>(page.size()));
        }
    }
    ASSERT_TRUE(file.good());
    file.close();
    for (const bool advanced : {false, true}) {
        try {
            readback::open(folder_ / "orders.bak", advanced);
            ADD_FAILURE() << "opened";
        } catch (const engine::Refused& refused) {
            EXPECT_THAT(refused.what(), testing::HasSubstr("encrypted"));
        }
    }
}

}  // namespace
