#include "shell/recovery/FileManager.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "platform/base/files/Path.h"
#include "tests/support/TemporaryFolder.h"

namespace fs = std::filesystem;

namespace {

CString Text(const fs::path& path) {
    return FromHostPath(path.string()) + u"\\";
}

void Touch(const fs::path& file) {
    std::ofstream(file) << "kept";
}

TEST(FileManagerTest, DeletesATreeButNeverThroughLinks) {
    const support::TemporaryFolder folder;
    const fs::path precious = folder.path() / "precious";
    const fs::path tree = folder.path() / "VarnelBKTempData";
    fs::create_directories(precious);
    Touch(precious / "file");
    fs::create_directories(tree / "inner");
    Touch(tree / "inner" / "file");
    fs::create_directory_symlink(precious, tree / "link");

    EXPECT_TRUE(DeleteFolderTree(Text(tree)));
    EXPECT_FALSE(fs::exists(tree));
    EXPECT_TRUE(fs::exists(precious / "file"));
    for (const LPCTSTR refused : {u"", u"\\", u"/", u"VarnelBKTempData\\"}) {
        EXPECT_FALSE(DeleteFolderTree(refused));
    }
}

TEST(FileManagerTest, OnlyAFolderOfItsOwnIsAWorkFolder) {
    const support::TemporaryFolder folder;
    const fs::path work = folder.path() / "VarnelBKTempData";
    ASSERT_TRUE(CFileManager::MakeWorkFolder(Text(work)));
    struct stat entry {};
    ASSERT_EQ(::stat(work.c_str(), &entry), 0);
    EXPECT_EQ(entry.st_mode & 0777, 0700u);
    EXPECT_TRUE(CFileManager::LiesInWorkFolder(Text(work / "1")));
    EXPECT_FALSE(CFileManager::LiesInWorkFolder(Text(folder.path())));

    // What was in it is gone when it is made anew.
    Touch(work / "old");
    ASSERT_TRUE(CFileManager::MakeWorkFolder(Text(work)));
    EXPECT_TRUE(fs::is_empty(work));

    const fs::path other = folder.path() / "Documents";
    fs::create_directory(other);
    Touch(other / "file");
    CFileManager::DeleteWorkFolder(Text(other));
    EXPECT_TRUE(fs::exists(other / "file"));

    fs::remove_all(work);
    fs::create_directory_symlink(other, work);
    EXPECT_FALSE(CFileManager::MakeWorkFolder(Text(work)));
    CFileManager::DeleteWorkFolder(Text(work));
    EXPECT_TRUE(fs::exists(other / "file"));
}

/// Before a save begins: at its end it is too late to choose another folder.
TEST(FileManagerTest, KnowsWhereNothingCanBeWritten) {
    const support::TemporaryFolder folder;
    const fs::path closed = folder.path() / "closed";
    fs::create_directory(closed);
    fs::permissions(folder.path(), fs::perms::all);
    fs::permissions(closed, fs::perms::owner_all | fs::perms::others_read | fs::perms::others_exec);
    constexpr uid_t nobody = 65534;
    const uid_t self = ::geteuid();
    if (::seteuid(nobody) != 0) {
        GTEST_SKIP() << "only root can be somebody else";
    }
    const bool canWriteIntoClosed = CFileManager::CanWriteInto(Text(closed));
    const bool canWriteIntoOpen = CFileManager::CanWriteInto(Text(folder.path()));
    ASSERT_EQ(::seteuid(self), 0);
    EXPECT_FALSE(canWriteIntoClosed);
    EXPECT_TRUE(canWriteIntoOpen);
}

}  // namespace
