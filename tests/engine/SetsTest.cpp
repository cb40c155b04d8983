#include <gmock/gmock.h>

#include <fstream>

#include "engine/Errors.h"
#include "tests/engine/ReadBack.h"
#include "tests/support/Damage.h"
#include "tests/support/Expected.h"
#include "tests/support/Samples.h"

namespace {

using support::Database;

Database counting(const char* name, std::uint16_t version, std::uint64_t rows) {
    Database database{.name = name, .version = version};
    support::Table table{.name = "T"};
    table.columns = {{.name = "N", .type = "int"}};
    table.rows = [rows](std::uint64_t index, support::Row& row) {
        row = {index};
        return index < rows;
    };
    database.tables = {table};
    return database;
}

std::size_t countRows(const engine::Database& database) {
    return readback::rows(database, readback::tableId(database, u"dbo", u"T")).size();
}

/// The sentence with which a set is refused; empty when it opens.
std::string refusal(const std::filesystem::path& path, std::size_t set = 0) {
    try {
        readback::open(path, false, set);
        return {};
    } catch (const engine::Refused& refused) {
        return refused.what();
    }
}

TEST(Sets, OneFileHoldsSeveralOfAnyKind) {
    const readback::TemporaryFolder folder;
    {
        support::BackupWriter writer(folder / "sets.bak");
        writer.addFull(counting("First", 661, 10), {.name = "monday", .date = {2024, 2, 5, 23, 59, 58}});
        writer.addDifferential(counting("First", 661, 10), counting("First", 661, 5000), 1, {.name = "tuesday"});
        writer.addFull(counting("Second", 661, 3),
                       {.description = "before the move", .isCopyOnly = true, .hasChecksums = true});
        writer.addLog(counting("First", 661, 0));
        writer.addDifferential(counting("First", 661, 10), counting("First", 661, 20), 1);
    }
    const engine::BackupFile file(folder / "sets.bak");
    ASSERT_EQ(file.sets().size(), 5);
    const engine::BackupSet& monday = file.sets()[0];
    EXPECT_EQ(monday.name, u"monday");
    EXPECT_EQ(monday.date.day, 5);
    EXPECT_EQ(monday.date.second, 58);
    EXPECT_EQ(monday.databaseName, u"First");
    EXPECT_EQ(monday.databaseVersion, 661);
    EXPECT_EQ(monday.kind, engine::SetKind::Full);
    EXPECT_TRUE(monday.isComplete);
    EXPECT_EQ(file.sets()[1].kind, engine::SetKind::Differential);
    EXPECT_EQ(file.sets()[1].base, monday.id);
    EXPECT_TRUE(file.sets()[2].isCopyOnly);
    EXPECT_EQ(file.sets()[2].description, u"before the move");
    EXPECT_EQ(file.sets()[3].kind, engine::SetKind::Log);

    EXPECT_EQ(countRows(*readback::open(folder / "sets.bak", false, 0)), 10);
    EXPECT_EQ(countRows(*readback::open(folder / "sets.bak", false, 1)), 5000);
    EXPECT_EQ(countRows(*readback::open(folder / "sets.bak", true, 1)), 5000);
    EXPECT_EQ(countRows(*readback::open(folder / "sets.bak", false, 2)), 3);
    EXPECT_NE(refusal(folder / "sets.bak", 3), "");
    EXPECT_EQ(countRows(*readback::open(folder / "sets.bak", false, 4)), 20) << "the newer one replaces the older";
}

/// Every row has changed since the base, which holds its old value at the very same place.
class DamagedDifferential : public testing::Test {
protected:
    static constexpr std::size_t rowCount = 30000;

    void SetUp() override {
        const auto filledWith = [](const char* text) {
            support::Table table{.name = "T"};
            table.columns = {{.name = "State", .type = "char(3)"}};
            table.rows = [text](std::uint64_t index, support::Row& row) {
                row = {text};
                return index < rowCount;
            };
            return Database{.version = 661, .tables = {table}};
        };
        support::BackupWriter writer(file_);
        writer.addFull(filledWith("old"));
        set_ = writer.addDifferential(filledWith("old"), filledWith("new"), 1);
    }

    /// Counted from the end of the differential's pages.
    std::uint64_t offsetOf(std::uint64_t extent) const {
        const support::WrittenSet::Run run = set_.runs.front().back();
        return run.offset + run.length - extent * extentSize;
    }

    void expectTheRestAndTheLoss() const {
        for (const bool isAdvanced : {false, true}) {
            const auto database = readback::open(file_, isAdvanced, 1);
            const auto rows = readback::rows(*database, readback::tableId(*database, u"dbo", u"T"));
            EXPECT_EQ(std::ranges::count_if(rows, [](auto& row) { return row.starts_with("old"); }), 0);
            EXPECT_GT(rows.size(), rowCount / 2);
            EXPECT_LT(rows.size(), rowCount);
            EXPECT_FALSE(database->losses().empty());
        }
    }

    static constexpr std::size_t extentSize = support::pagesPerExtent * support::Page::size;
    const readback::TemporaryFolder folder_;
    const std::filesystem::path file_ = folder_ / "both.bak";
    support::WrittenSet set_;
};

TEST_F(DamagedDifferential, DestroyedExtentsAreNotTakenFromTheBase) {
    std::fstream(file_, std::ios::binary | std::ios::in | std::ios::out).seekp(static_cast<std::streamoff>(offsetOf(2)))
        << std::string(2 * extentSize, '\0');
    expectTheRestAndTheLoss();
}

TEST_F(DamagedDifferential, ExtentsBehindACutAreNotTakenFromTheBase) {
    std::filesystem::resize_file(file_, offsetOf(2));
    expectTheRestAndTheLoss();
}

TEST_F(DamagedDifferential, WithoutItsMapOfChangesItWarns) {
    EXPECT_THAT(readback::open(file_, false, 1)->remarks(), testing::IsEmpty());
    support::Damage(file_, set_).overwrite(1, support::Damage::Fill::Noise, [](const auto& page) {
        return page.type == support::PageType::ChangedMap;
    });
    const auto database = readback::open(file_, false, 1);
    EXPECT_EQ(countRows(*database), rowCount);
    EXPECT_THAT(database->remarks(), testing::ElementsAre(testing::HasSubstr("time of the full backup")));
}

TEST(Sets, PageDataInSeveralStreams) {
    const readback::TemporaryFolder folder;
    // Whole extents, and cuts at every place inside one; pieces smaller than an extent as well.
    for (const std::uint32_t pages : {56U, 61U, 13U, 3U}) {
        SCOPED_TRACE(pages);
        const std::filesystem::path file = folder.path() / (std::to_string(pages) + ".bak");
        support::BackupWriter(file).addFull(counting("Long", 904, 200000), {.pagesPerStream = pages});
        EXPECT_GT(engine::BackupFile(file).sets().front().pages.size(), 5);
        for (const bool isAdvanced : {false, true}) {
            const auto database = readback::open(file, isAdvanced);
            EXPECT_EQ(countRows(*database), 200000);
            EXPECT_EQ(database->isAdvanced(), isAdvanced) << "nothing contradicts a quick scan";
        }
    }
}

TEST(Sets, WhatCannotBeReadIsRefused) {
    const readback::TemporaryFolder folder;
    const Database database = counting("D", 661, 10);
    support::BackupWriter(std::vector{folder / "1of2.bak", folder / "2of2.bak"}).addFull(database);
    support::BackupWriter(folder / "differential.bak").addDifferential(database, counting("D", 661, 20), 0);
    support::BackupWriter(folder / "password.bak").addFull(database, {.isPasswordProtected = true});
    std::ofstream(folder / "compressed.bak") << "MSSQLBAK and so on";
    std::ofstream(folder / "database.mdf") << "\x01\x0F a database file";
    std::ofstream(folder / "empty.bak");
    std::set<std::string> sentences;
    for (const char* file : {"1of2.bak", "2of2.bak", "differential.bak", "password.bak", "compressed.bak",
                             "database.mdf", "empty.bak", "missing.bak"}) {
        const std::string sentence = refusal(folder / file);
        EXPECT_NE(sentence, "") << file;
        sentences.insert(sentence);
    }
    EXPECT_GE(sentences.size(), 5) << "the user is told which case it is";
    const engine::BackupFile member(folder / "2of2.bak");
    EXPECT_EQ(member.stripe(), 2);
    EXPECT_EQ(member.stripes(), 2);
    EXPECT_EQ(member.sets().front().databaseName, u"D");
}

/// Wherever a file ends, what stands before is found, and nothing else happens.
TEST(Sets, CutFile) {
    const readback::TemporaryFolder folder;
    support::writeWalkthrough(folder / "walkthrough");
    const std::filesystem::path whole = folder / "walkthrough" / "A.bak";
    const std::filesystem::path cut = folder / "cut.bak";
    std::filesystem::copy_file(whole, cut);
    const std::uintmax_t size = std::filesystem::file_size(whole);
    std::size_t sets = 2;
    std::size_t opened = 0;
    for (std::uintmax_t length = size; length > 4096; length -= size / 97) {
        std::filesystem::resize_file(cut, length);
        const engine::BackupFile file(cut);
        EXPECT_LE(file.sets().size(), sets);
        sets = file.sets().size();
        for (std::size_t set = 0; set < sets; ++set) {
            opened += refusal(cut, set).empty();
        }
    }
    EXPECT_GT(opened, 97);
}

}  // namespace
