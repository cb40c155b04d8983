/*
 * Loads a menu and a shortcut table that go by one resource number and checks them through the
 * ordinary menu and accelerator calls. One test walks from the top level down into submenus and
 * then destroys the whole tree; the other looks at the entries and at what loading twice means for
 * the handle.
 */
#include <gtest/gtest.h>

#include "platform/base/resources/Resource.h"
#include "platform/base/text/String.h"
#include "platform/windows/input/Accelerator.h"
#include "platform/windows/menus/Menu.h"
#include "tests/platform/base/res/resource.h"

TEST(MenuResource, BecomesAMenuWithItsSubmenus) {
    const HMENU menu = LoadMenu(AfxGetInstanceHandle(), MAKEINTRESOURCE(IDD_SAMPLE));
    const HMENU file = GetSubMenu(menu, 0);
    ASSERT_EQ(GetMenuItemCount(file), 4);
    WCHAR text[64];
    GetMenuString(file, 0, text, 64, MF_BYPOSITION);
    EXPECT_EQ(CString(text), u"&Open...\tCtrl+O");
    EXPECT_EQ(GetMenuItemID(file, 0), ID_FILE_OPEN);
    EXPECT_EQ(GetMenuItemID(file, 1), 0u);
    EXPECT_EQ(GetMenuState(file, 0xE110, MF_BYCOMMAND), MF_GRAYED | MF_CHECKED);
    EXPECT_EQ(GetMenuItemID(GetSubMenu(file, 3), 0), ID_VIEW_FIRST);
    EXPECT_TRUE(DestroyMenu(menu));
    EXPECT_FALSE(IsMenu(file));
    EXPECT_EQ(LoadMenu(AfxGetInstanceHandle(), MAKEINTRESOURCE(9999)), nullptr);
}

TEST(MenuResource, ShortcutsComeInOrderAndOnce) {
    const HACCEL table = LoadAccelerators(AfxGetInstanceHandle(), MAKEINTRESOURCE(IDD_SAMPLE));
    ACCEL entries[4];
    ASSERT_EQ(CopyAcceleratorTable(table, entries, 4), 3);
    EXPECT_EQ(entries[0].cmd, ID_FILE_OPEN);
    EXPECT_EQ(entries[2].key, 3);
    EXPECT_EQ(LoadAccelerators(AfxGetInstanceHandle(), MAKEINTRESOURCE(IDD_SAMPLE)), table);
    // The second load above gave the same handle, so this call gives back one of two holds and
    // answers FALSE. The table still has its three entries afterwards.
    EXPECT_FALSE(DestroyAcceleratorTable(table)) << "it was loaded twice";
    EXPECT_EQ(CopyAcceleratorTable(table, nullptr, 0), 3);
    EXPECT_EQ(LoadAccelerators(AfxGetInstanceHandle(), MAKEINTRESOURCE(9999)), nullptr);
}
