#include "shell/recovery/DatabaseInfo.h"

#include <gtest/gtest.h>

#include <fstream>

#include "platform/base/files/Path.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/Samples.h"
#include "tests/support/TemporaryFolder.h"

namespace {

TEST(DatabaseInfoTest, ListsTheSetsOfAFile) {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "two.bak";
    {
        support::BackupWriter writer(file);
        writer.addFull(support::shopDatabase(661), {.name = "Nightly"});
        writer.addFull(support::shopDatabase(661), {.name = ""});
    }
    const CDatabaseInfo info(FromHostPath(file.string()));
    EXPECT_TRUE(info.GetLastErrorText().IsEmpty());
    ASSERT_EQ(info.m_pSetList->GetCount(), 2);
    const CSetName& first = *info.m_pSetList->GetHead();
    const CSetName& second = *info.m_pSetList->GetTail();
    EXPECT_EQ(first.GetBackupName(), u"Nightly");
    EXPECT_EQ(first.GetBackupType(), u"Full BackUp");
    EXPECT_EQ(first.m_wDatabaseVersion, 661);
    EXPECT_FALSE(second.GetBackupName().IsEmpty());
    EXPECT_GE(second.m_nDataOffset, first.m_nDataOffset + first.m_nDataLength);
    // Captions are cut at these signs.
    EXPECT_EQ(first.GetBackupDate().FindOneOf(u"-("), -1);
    DeleteSetList(info.m_pSetList);
}

TEST(DatabaseInfoTest, OnlyTheAdvancedScanFindsSetsBehindADestroyedStart) {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "headless.bak";
    support::BackupWriter(file).addFull(support::shopDatabase(661));
    std::fstream(file, std::ios::binary | std::ios::in | std::ios::out) << std::string(512, '\0');
    for (const bool isAdvanced : {false, true}) {
        const CDatabaseInfo info(FromHostPath(file.string()), isAdvanced);
        EXPECT_EQ(info.m_pSetList->GetCount(), isAdvanced ? 1 : 0);
        EXPECT_EQ(info.GetLastErrorText().Find(u"Advanced scan") < 0, isAdvanced);
        DeleteSetList(info.m_pSetList);
    }
}

TEST(DatabaseInfoTest, SaysWhyAFileIsNoBackup) {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "letter.bak";
    std::ofstream(file) << "Dear all, this is a letter and not a backup at all.";
    const CDatabaseInfo info(FromHostPath(file.string()));
    EXPECT_EQ(info.m_pSetList->GetCount(), 0);
    EXPECT_FALSE(info.GetLastErrorText().IsEmpty());
    DeleteSetList(info.m_pSetList);
}

}  // namespace
