#include "export/ScriptFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <fstream>

#include "export/Saver.h"
#include "tests/export/SavedFolder.h"
#include "tests/support/Samples.h"

using exporting::ErrorLog;
using exporting::ScriptFolder;
using testing::HasSubstr;

namespace {

std::string nameFor(const std::filesystem::path& parent, const std::string& backup) {
    return ScriptFolder(parent, backup, {.asOf = {2024, 5, 5, 19, 15, 1}}).path().filename().string();
}

/// The folder goes to a machine that allows fewer names, and from there into an argument of the loading program.
TEST(ScriptFolder, HasANameThatEveryMachineTakes) {
    const support::TemporaryFolder parent;
    EXPECT_THAT(nameFor(parent.path(), "sales 10:15*?.bak"), testing::StartsWith("Recovered_BAK_sales 10_15___2"));
    EXPECT_THAT(nameFor(parent.path(), "a\uFF02b\u02BCc\uFF07d.bak"), testing::StartsWith("Recovered_BAK_a_b_c_d_2"));
    std::string umlauts = "y";
    for (int i = 0; i < 125; ++i) {
        umlauts += "ü";
    }
    const std::string shortened = nameFor(parent.path(), umlauts + ".bak");
    EXPECT_THAT(shortened, testing::ContainsRegex("ü_....-..-.._as-of-2024-05-05-191501$"));
    constexpr std::size_t longest = 143;  // where home folders are encrypted
    EXPECT_LE(shortened.size(), longest);
    EXPECT_GT(shortened.size(), longest - 10);
}

/// Whatever has the name already.
TEST(ScriptFolder, TakesTheNextNumberWhereItsNameIsTaken) {
    const support::TemporaryFolder parent;
    const std::string name = nameFor(parent.path(), "shop.bak");
    std::ofstream(parent.path() / (name + "_2")) << "a file";
    std::filesystem::create_symlink("nowhere", parent.path() / (name + "_3"));
    EXPECT_EQ(nameFor(parent.path(), "shop.bak"), name + "_4");
}

TEST(ScriptFolder, IsReadByNobodyWhoMayNotReadTheBackup) {
    const mode_t before = ::umask(022);
    const saved::Backup backup(support::shopDatabase(904));
    const auto rightsOf = [](const std::filesystem::path& path) {
        return static_cast<unsigned>(std::filesystem::status(path).permissions());
    };
    for (const auto& [ofBackup, ofFolder, ofFile] :
         {std::array{0600u, 0700u, 0600u}, std::array{0640u, 0750u, 0640u}, std::array{0644u, 0755u, 0644u}}) {
        ::chmod(backup.file().c_str(), ofBackup);
        const saved::Result result = saved::save(backup);
        EXPECT_EQ(rightsOf(result.folder), ofFolder);
        for (const std::string& name : saved::fileNames(result.folder)) {
            EXPECT_EQ(rightsOf(result.folder / name), ofFile) << name;
        }
    }
    // The new folder is of another group than the backup. (Only root can make it so.)
    constexpr gid_t otherGroup = 54321;
    if (::chown(backup.file().c_str(), -1, otherGroup) == 0) {
        for (const auto& [ofBackup, ofFolder] : {std::array{0640u, 0700u}, std::array{0644u, 0755u}}) {
            ::chmod(backup.file().c_str(), ofBackup);
            EXPECT_EQ(rightsOf(ScriptFolder(backup.folder(), backup.file()).path()), ofFolder);
        }
    }
    std::filesystem::remove(backup.file());
    EXPECT_EQ(rightsOf(ScriptFolder(backup.folder(), backup.file()).path()), 0700U) << "nobody knows any more";
    ::umask(before);
}

/// The log lies in the temporary folder, which may be full while the target has room.
TEST(ScriptFolder, HasAllLinesOfALogThatCouldNotBeWritten) {
    support::Database shop;
    for (const char* name : {"One", "Two", "Three"}) {
        shop.modules.push_back({.type = "P", .name = name, .text = "CREATE PROC x AS RETURN", .isEncrypted = true});
    }
    const saved::Backup backup(shop);
    ErrorLog log("/dev/full");
    ScriptFolder folder(backup.folder(), backup.file());
    exporting::Saver saver(backup.database(), folder, log, {}, {});
    saver.saveEverything();
    saver.finish();
    const std::string copy = saved::Result{.folder = folder.path()}.bytes("ErrorLog.txt");
    EXPECT_THAT(copy, testing::AllOf(HasSubstr("dbo.One:  "), HasSubstr("dbo.Two:  "), HasSubstr("dbo.Three:  ")));
    EXPECT_EQ(copy, engine::toUtf8(log.text()));
}

}  // namespace
