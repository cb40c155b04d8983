#include "shell/recovery/DatabaseInfo.h"

#include <gtest/gtest.h>

#include <fstream>

#include "platform/base/files/Path.h"
#include "platform/base/text/HostText.h"
#include "shell/recovery/MorlithSQLParser.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/Damage.h"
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

TEST(DatabaseInfoTest, OpenedIsWhatWasListedThoughANewerBackupHasTakenItsPlace) {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "nightly.bak";
    const auto newer = folder.path() / "newer.bak";
    support::BackupWriter(file).addFull(support::ordersDatabase(661, 1));
    support::BackupWriter(newer).addFull(support::shopDatabase(661));
    const CString path = FromHostPath(file.string());
    const CDatabaseInfo info(path);
    std::filesystem::rename(newer, file);
    CMorlithSQLParser parser;
    parser.SetSourceOptions(info.m_pSetList->GetHead()->m_nDataOffset, u"Orders");
    ASSERT_TRUE(parser.ReadDatabaseStructure(path, *info.m_pFile)) << ToUtf8(parser.GetLastErrorText());
    EXPECT_TRUE(parser.GetCatalogue().find(u"dbo", u"Orders"));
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

/// An invisible line can't be chosen.
TEST(DatabaseInfoTest, EverySetHasSomeName) {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "bare.bak";
    const support::WrittenSet set = support::BackupWriter(file).addFull(support::shopDatabase(661));
    const support::WrittenSet::Run pages = set.runs.front().front();
    const std::uint64_t end = pages.offset + pages.length;
    std::fstream out(file, std::ios::binary | std::ios::in | std::ios::out);
    out << std::string(pages.offset, 'x');
    out.seekp(static_cast<std::streamoff>(end)) << std::string(std::filesystem::file_size(file) - end, 'x');
    out.close();
    const auto nameOfFirst = [&] {
        const CDatabaseInfo info(FromHostPath(file.string()), true);
        const CString name = info.m_pSetList->GetHead()->GetBackupName();
        DeleteSetList(info.m_pSetList);
        return name;
    };
    EXPECT_EQ(nameOfFirst(), FromUtf8(support::shopDatabase(661).name)) << "the database tells its own";
    support::Damage(file, set).overwrite(1, support::Damage::Fill::Zeros, support::Damage::isBoot);
    EXPECT_EQ(nameOfFirst(), u"Backup 1");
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
