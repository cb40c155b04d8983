#include <gmock/gmock.h>

#include <fstream>

#include "engine/Errors.h"
#include "tests/engine/ReadBack.h"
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
