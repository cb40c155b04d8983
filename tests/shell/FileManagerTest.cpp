#include "shell/recovery/FileManager.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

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

}  // namespace
