#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "tests/engine/ReadBack.h"
#include "tests/support/Damage.h"
#include "tests/support/Expected.h"
#include "tests/support/Samples.h"

namespace {

using support::Damage;

/// A few thousand rows in tables of all sorts, large values among them.
support::Database sampleDatabase(int version) {
    support::Database database = support::shopDatabase(static_cast<std::uint16_t>(version));
    database.tables.push_back(support::ordersDatabase(904, 8000).tables.front());
    support::Table notes{.name = "Notes"};
    notes.columns = {{.name = "ID", .type = "int", .isNullable = false},
                     {.name = "Note", .type = version < 600 ? "text" : "varchar(max)"}};
    notes.rows = [](std::uint64_t index, support::Row& row) {
        row = {index, support::Cell::filled("note " + std::to_string(index) + " ", index * 37 % 3000)};
        return index < 200;
    };
    database.tables.push_back(notes);
    return database;
}

std::u16string wide(const std::string& text) {
    return {text.begin(), text.end()};
}

class Damaged : public testing::Test {
protected:
    void write(int version) {
        written_ = sampleDatabase(version);
        support::BackupWriter writer(folder_ / "damaged.bak");
        writer.recordPlaces();
        set_ = writer.addFull(written_);
    }

    Damage damage(std::uint32_t seed = 1) const { return {folder_ / "damaged.bak", set_, seed}; }

    /// Every row that lies whole on other pages must be there once, and no row that was never written.
    void expectSurvivors(const std::set<support::PageId>& lost) {
        const auto database = readback::open(folder_ / "damaged.bak", true);
        for (const support::Table& table : written_.tables) {
            SCOPED_TRACE(table.name);
            const engine::ObjectId id = readback::tableId(*database, wide(table.schema), wide(table.name));
            ASSERT_NE(id, 0);
            std::map<std::string, int> found;
            std::uint64_t incomplete = 0;
            for (const std::string& line : readback::rows(*database, id)) {
                if (line.find("<unreadable") == line.npos) {
                    ++found[line];
                } else {
                    ++incomplete;
                }
            }
            const support::RowPlaces& places = set_.database.places.at(table.schema + "." + table.name);
            const std::vector<std::string> expected = support::expectedRows(table);
            std::uint64_t hit = 0;
            for (std::size_t i = 0; i < expected.size(); ++i) {
                const bool isWhole = std::none_of(places[i].begin(), places[i].end(),
                                                  [&](support::PageId page) { return lost.contains(page); });
                hit += !isWhole;
                if (isWhole) {
                    EXPECT_EQ(found[expected[i]], 1) << "row " << i << " is lost or doubled";
                }
                found.erase(expected[i]);
            }
            EXPECT_TRUE(found.empty()) << "invented: " << found.begin()->first;
            EXPECT_LE(incomplete, hit);
        }
        if (!lost.empty()) {
            EXPECT_FALSE(database->losses().empty());
        }
    }

    readback::TemporaryFolder folder_;
    support::Database written_;
    support::WrittenSet set_;
};

class DamagedRows : public Damaged, public testing::WithParamInterface<std::tuple<int, int, Damage::Fill>> {};

TEST_P(DamagedRows, OthersComeBack) {
    const auto [version, percent, fill] = GetParam();
    write(version);
    expectSurvivors(damage(static_cast<std::uint32_t>(percent)).overwrite(percent / 100.0, fill, Damage::isRowPage));
}

INSTANTIATE_TEST_SUITE_P(Pages, DamagedRows,
                         testing::Combine(testing::Values(539, 611, 904), testing::Values(1, 10, 30),
                                          testing::Values(Damage::Fill::Zeros, Damage::Fill::Noise,
                                                          Damage::Fill::OtherPage)));

class WithoutMaps : public Damaged, public testing::WithParamInterface<std::tuple<int, Damage::Fill>> {};

TEST_P(WithoutMaps, AllRowsComeBack) {
    const auto [version, fill] = GetParam();
    write(version);
    const auto isLost = [](const Damage::PageInfo& page) { return Damage::isBoot(page) || Damage::isAllocation(page); };
    EXPECT_GT(damage().overwrite(1, fill, isLost).size(), 10);
    expectSurvivors({});
}

/// Nothing is left that knows of the destroyed pages: the table must not pass for a whole one.
TEST_P(WithoutMaps, PagesLostWithTheirMapAreTold) {
    const auto [version, fill] = GetParam();
    write(version);
    damage().overwrite(1, fill,
                       [](const Damage::PageInfo& page) { return page.type == support::PageType::IndexAllocation; });
    damage().overwrite(0.1, fill, Damage::isRowPage);
    const auto database = readback::open(folder_ / "damaged.bak");
    const engine::ObjectId orders = readback::tableId(*database, u"dbo", u"Orders");
    EXPECT_LT(readback::rows(*database, orders).size(), 8000);
    EXPECT_NE(std::ranges::count(database->losses(), orders, &engine::Loss::table), 0);
}

/// The layout of a table may be gone with its system tables. What is still known must be right.
TEST_P(WithoutMaps, AThirdOfTheSystemTables) {
    const auto [version, fill] = GetParam();
    std::size_t known = 0;
    for (std::uint32_t seed = 1; seed <= 6; ++seed) {
        write(version);
        damage(seed * 77).overwrite(0.33, fill, Damage::isSystemTable);
        std::unique_ptr<engine::Database> database;
        ASSERT_NO_THROW(database = readback::open(folder_ / "damaged.bak", true)) << seed;
        for (const support::Table& table : written_.tables) {
            const engine::ObjectId id = readback::tableId(*database, wide(table.schema), wide(table.name));
            if (id == 0 || database->catalogue().columnsOf(id).size() != table.columns.size()) {
                continue;
            }
            const std::vector<std::string> lines = readback::sorted(readback::rows(*database, id));
            if (!lines.empty()) {
                ++known;
                EXPECT_EQ(lines, readback::sorted(support::expectedRows(table))) << table.name << ", seed " << seed;
            }
        }
    }
    EXPECT_GT(known, 0);
}

/// Names are lost with the tables that hold them; rows are not.
TEST_P(WithoutMaps, RowsOutliveTheirNames) {
    const auto [version, fill] = GetParam();
    const std::vector<std::uint32_t> holders =
        version < 600 ? std::vector<std::uint32_t>{1} : std::vector<std::uint32_t>{34, 41};
    for (const std::uint32_t holder : holders) {
        SCOPED_TRACE(holder);
        write(version);
        const auto isHolder = [&](const Damage::PageInfo& page) {
            return Damage::isSystemTable(page) && page.owner.object == holder;
        };
        EXPECT_FALSE(damage().overwrite(1, fill, isHolder).empty());
        const auto database = readback::open(folder_ / "damaged.bak", true);
        std::set<std::vector<std::string>> found;
        for (const engine::Object& object : database->catalogue().objects) {
            found.insert(readback::sorted(readback::rows(*database, object.id)));
        }
        for (const support::Table& table : written_.tables) {
            EXPECT_TRUE(found.contains(readback::sorted(support::expectedRows(table)))) << table.name;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Pages, WithoutMaps,
                         testing::Combine(testing::Values(539, 611, 904),
                                          testing::Values(Damage::Fill::Zeros, Damage::Fill::Noise,
                                                          Damage::Fill::OtherPage)));

}  // namespace
