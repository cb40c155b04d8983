#include "shell/dialogs/FolderPicker.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "platform/base/files/Path.h"
#include "tests/support/TemporaryFolder.h"

namespace {

TEST(FolderPickerTest, ADialogBeginsWhereTheTypedPathLeads) {
    const support::TemporaryFolder folder;
    const CString start = FromHostPath(folder.path().string());
    for (const LPCTSTR behind : {u"", u"/", u"/missing.bak", u"/missing/shop.bak"}) {
        CString found = StartFolderFor(start + behind);
        EXPECT_EQ(found.TrimRight(u"/"), start) << ToHostPath(CString(behind).View());
    }
    EXPECT_EQ(StartFolderFor(u'"' + start + u"/shop.bak\""), start) << "as file managers copy it";
    EXPECT_EQ(StartFolderFor(u"missing.bak"), FromHostPath(std::filesystem::current_path().string()));
    EXPECT_TRUE(StartFolderFor(u"").IsEmpty());
}

}  // namespace
