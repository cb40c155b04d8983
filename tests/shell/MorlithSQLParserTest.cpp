#include "shell/recovery/MorlithSQLParser.h"

#include <gtest/gtest.h>

#include "platform/app/controls/Edit.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/base/files/Path.h"
#include "shell/recovery/DatabaseInfo.h"
#include "tests/support/BackupWriter.h"
#include "tests/support/TemporaryFolder.h"

namespace {

TEST(MorlithSQLParserTest, CutsNoTextWithoutASign) {
    support::Database shop;
    shop.tables = {{.name = "Letters"}};
    shop.tables[0].columns = {{.name = "ID", .type = "int", .isNullable = false},
                              {.name = "Text", .type = "nvarchar(max)"}};
    shop.tables[0].rows =
        support::rowsOf({{1, std::string(11'200, 'x')}, {2, std::string(1'024, 'x')}, {3, std::string("a\0b", 3)}});
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "letters.bak";
    support::BackupWriter(file).addFull(shop);
    const CString path = FromHostPath(file.string());
    const CDatabaseInfo info(path);
    CMorlithSQLParser parser;
    parser.SetSourceOptions(info.m_pSetList->GetHead()->m_nDataOffset, u"Letters");
    DeleteSetList(info.m_pSetList);
    ASSERT_TRUE(parser.ReadDatabaseStructure(path));

    CWnd parent;
    CListCtrl list;
    CEdit script;
    ASSERT_TRUE(parent.CreateEx(0, nullptr, nullptr, WS_POPUP, CRect(0, 0, 300, 300), nullptr, 0));
    ASSERT_TRUE(list.Create(WS_CHILD | LVS_REPORT, CRect(0, 0, 300, 300), &parent, 1));
    ASSERT_TRUE(script.Create(WS_CHILD, CRect(0, 0, 300, 300), &parent, 2));
    parser.ProcessObject(u"dbo.Letters", &list, &script, static_cast<int>(exporting::ObjectKind::Table), {}, false);
    EXPECT_EQ(list.GetItemText(0, 1), CString(u'x', 1'024) + u"…");
    EXPECT_EQ(list.GetItemText(1, 1), CString(u'x', 1'024));
    EXPECT_EQ(list.GetItemText(2, 1), CString(u"a\uFFFDb"));
}

}  // namespace
