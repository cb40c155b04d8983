/*
 * Tests a menu bar that stays hidden until Alt and the letter of one of its titles are pressed.
 * The fixture docks a bar with the single title "Window" and leaves the keyboard in a document's
 * view. Each test then sends Alt combinations and checks two things: whether the bar is visible,
 * and whether the view has the focus again once it is gone.
 */
#include "tests/uilib/frames/Workspace.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

using namespace user;

class HiddenMenuBarTest : public Workspace {
protected:
    HiddenMenuBarTest() {
        Open(u"a");
        const HMENU menu = ::CreateMenu();
        const HMENU windows = ::CreatePopupMenu();
        ::AppendMenu(windows, MF_STRING, ID_WINDOW_NEW, u"&New");
        ::AppendMenu(menu, MF_POPUP, reinterpret_cast<UINT_PTR>(windows), u"&Window");
        bar.Create(frame);
        bar.EnableDocking(CBRS_ALIGN_ANY);
        frame->DockControlBar(&bar);
        bar.CreateFromMenu(menu, TRUE);
        bar.SetHiddenUntilAlt();
        view = frame->MDIGetActive()->GetActiveView();
        view->SetFocus();
        Pump();
        // A menu bar under the mouse stays.
        Mouse(*view, MiddleOf(*view));
    }
    ~HiddenMenuBarTest() override { bar.DestroyWindow(); }

    CZavuMenuBar bar;
    CView* view = nullptr;
};

TEST_F(HiddenMenuBarTest, ComesForItsOwnKeysOnly) {
    for (const int key : {int{VK_RETURN}, int{'X'}}) {
        Keys({VK_MENU, key});
        EXPECT_FALSE(bar.IsVisible()) << key;
        EXPECT_EQ(CWnd::GetFocus(), view) << key;
    }
    Keys({VK_MENU, 'W'});
    EXPECT_TRUE(bar.IsVisible());
    ASSERT_NE(CZavuPopupMenu::GetActiveMenu(), nullptr);
    // Getting from the open popup back to the view takes two presses, so the bar is looked at
    // after both.
    Keys({VK_ESCAPE});
    Keys({VK_ESCAPE});
    EXPECT_FALSE(bar.IsVisible());
    EXPECT_EQ(CWnd::GetFocus(), view);
}

TEST_F(HiddenMenuBarTest, GoesAgainWhenItsTitleCannotBeUsed) {
    bar.GetButton(0)->nStyle |= TBBS_DISABLED;
    Keys({VK_MENU, 'W'});
    EXPECT_FALSE(bar.IsVisible());
    EXPECT_EQ(CWnd::GetFocus(), view);
}

}  // namespace
