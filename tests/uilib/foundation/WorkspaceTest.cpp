/*
 * Checks what a workspace keeps in the registry for a program, and how window rectangles are
 * brought back within the work area. The first two tests share one registry key: SetRegistryKey
 * must come before anything is stored, and each test deletes the key at its end, so that neither
 * reads what the other left.
 */
#include <gtest/gtest.h>

#include <limits>

#include "platform/app/core/WinApp.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/WindowPlacement.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/foundation/settings/RegistryPtr.h"

namespace {

TEST(WorkspaceTest, KeepsVersionAndPinsBelowTheProgramsKey) {
    CWinApp app(u"Program");
    CZavuAppWorkspace workspace;
    EXPECT_EQ(GetAppWorkspace(), &workspace);
    EXPECT_FALSE(workspace.StoreDataVersion());

    app.SetRegistryKey(u"Workspace test");
    EXPECT_EQ(workspace.GetDataVersion(), -1);
    // The decimal digits of the minor number become hexadecimal digits from the third place down:
    // 2 gives 0x200 and 56 gives 0x560, below 9 as 0x90000.
    for (const auto& [minor, expected] : {std::pair(2, 0x90200), {56, 0x90560}}) {
        workspace.StoreDataVersion(9, minor);
        EXPECT_EQ(workspace.GetDataVersion(), expected);
    }
    // The second "b" must neither add an entry nor move it behind "c".
    for (const LPCTSTR path : {u"a", u"b", u"c", u"b"}) {
        workspace.PinItem(TRUE, path, TRUE);
    }
    workspace.PinItem(TRUE, u"a", FALSE);
    EXPECT_EQ(workspace.GetPinnedItems(TRUE), (std::vector<CString>{u"b", u"c"}));
    EXPECT_TRUE(workspace.GetPinnedItems(FALSE).empty());

    CZavuRegistryPtr store;
    EXPECT_FALSE(store.Create(FALSE, FALSE)->DeleteKey(u""));
    EXPECT_TRUE(store.Create(FALSE, FALSE)->DeleteKey(u"SOFTWARE\\Workspace test\\"));
    EXPECT_EQ(workspace.GetDataVersion(), -1);
}

TEST(WorkspaceTest, AWindowIsAsLargeAsItWasOnAScreenWithAnotherScale) {
    CWinApp app(u"Program");
    app.SetRegistryKey(u"Workspace test");
    CZavuAppWorkspace workspace;
    const CRect area = CZavuGlobalUtils::GetWorkArea(CPoint(0, 0));
    const CRect small(area.TopLeft() + CSize(10, 10), CSize(120, 90));
    const CRect large(area.TopLeft() + CSize(10, 10), area.Size() - CSize(20, 20));
    int flags = 0;
    int showCommand = 0;
    CRect rect;
    for (const CRect& stored : {small, large}) {
        ASSERT_TRUE(workspace.StoreWindowPlacement(stored, 0, SW_SHOWNORMAL));
        // Declared after the store, so that only the load sees the doubled scale. The corner stays
        // and the size doubles: 120 by 90 comes back as 240 by 180, while the large one outgrows
        // the work area and opens as that.
        const CZavuScopedValue twofold(GlobalData().dblDPIScale, 2 * GlobalData().dblDPIScale);
        ASSERT_TRUE(workspace.LoadWindowPlacement(rect, flags, showCommand));
        EXPECT_EQ(rect, CRect(stored.TopLeft(), stored.Size() + stored.Size()));
        EXPECT_EQ(CZavuKeptPlace().Open(rect), stored == small ? rect : area);
    }
    constexpr int kFarthest = std::numeric_limits<int>::max();
    // The first is wider than an int can tell, the second ends before it begins, with a width of
    // -110. Both can be stored, but loading refuses them.
    for (const CRect& spoilt : {CRect(-kFarthest, 0, kFarthest, 90), CRect(120, 90, 10, 10)}) {
        ASSERT_TRUE(workspace.StoreWindowPlacement(spoilt, 0, SW_SHOWNORMAL));
        EXPECT_FALSE(workspace.LoadWindowPlacement(rect, flags, showCommand));
    }
    CZavuRegistryPtr store;
    EXPECT_TRUE(store.Create(FALSE, FALSE)->DeleteKey(u"SOFTWARE\\Workspace test\\"));
}

TEST(GlobalUtilsTest, KeepsRectanglesWithinReach) {
    const CRect area = CZavuGlobalUtils::GetWorkArea(CPoint(0, 0));
    const CRect margins(16, 16, 16, 16);
    const struct {
        CPoint from;
        const CRect* margins;
        CPoint to;
    } cases[] = {
        {{5, 5}, nullptr, {5, 5}},
        {{-500, -500}, nullptr, area.TopLeft()},
        {{9000, 9000}, nullptr, {area.right - 100, area.bottom - 50}},
        {{-500, -500}, &margins, {area.left + 16 - 100, area.top}},
        {{9000, 9000}, &margins, {area.right - 16, area.bottom - 16}},
    };
    for (const auto& one : cases) {
        CRect rect(one.from, CSize(100, 50));
        CZavuGlobalUtils::AdjustRectToWorkArea(rect, one.margins);
        EXPECT_EQ(rect, CRect(one.to, CSize(100, 50)));
    }
}

}  // namespace
