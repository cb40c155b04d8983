#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "platform/app/core/WinApp.h"
#include "platform/base/files/Path.h"
#include "platform/controls/StandardControls.h"
#include "res/resource.h"
#include "shell/views/ChilyDockView.h"
#include "shell/views/GridCtrlEx.h"
#include "tests/support/TemporaryFolder.h"

namespace {

TEST(ReportPaneTest, FillsItselfAndSavesUnderFreeNames) {
    CWinApp program(u"Report pane test");
    controls::RegisterStandardControls();
    CChilyDockView pane;
    ASSERT_TRUE(
        pane.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 10, 10), nullptr, 0));
    pane.MoveWindow(0, 0, 900, 300);
    CZavuGridCtrlEx& grid = pane.GetGrid();
    CRect place;
    grid.GetWindowRect(&place);
    EXPECT_EQ(place, CRect(0, 25, 900, 300));
    EXPECT_EQ(pane.GetDlgItem(400), &grid);
    EXPECT_EQ(grid.GetColumnsInfo().GetTotalWidth(), 800);
    AFX_CMDHANDLERINFO handler{};
    EXPECT_TRUE(pane.OnCmdMsg(ID_SAVE_HTML_REPORT, CN_COMMAND, nullptr, &handler));

    CZavuGridRow* row = grid.CreateRow(grid.GetColumnCount());
    row->GetItem(1)->SetValue(_variant_t(u"Größe <1"));
    grid.AddRow(row);
    const support::TemporaryFolder folder;
    std::ofstream(folder / "Report.html") << "older";
    ASSERT_FALSE(pane.SaveReportTo(FromHostPath(folder.path().string())).IsEmpty());
    const auto read = [&folder](const char* name) {
        std::ifstream file(folder / name);
        return std::string(std::istreambuf_iterator<char>(file), {});
    };
    EXPECT_EQ(read("Report.html"), "older");
    EXPECT_THAT(read("Report1.html"), testing::HasSubstr("<TD>Größe &lt;1</TD>"));
    EXPECT_TRUE(pane.SaveReportTo(FromHostPath((folder / "missing").string())).IsEmpty());
    pane.DestroyWindow();
}

}  // namespace
