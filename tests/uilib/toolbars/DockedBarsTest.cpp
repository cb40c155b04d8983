#include "tests/uilib/toolbars/Frame.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/toolbars/buttons/CustomizeMenuButton.h"
#include "uilib/toolbars/menus/MenuBar.h"

namespace {

class LibraryFrame : public CZavuFrameWnd {
public:
    BOOL OnTearOffMenu(CZavuPopupMenu*, CZavuToolBar*) override { return allowsTearOff; }

    bool allowsTearOff = true;
};

class DockedBarsTest : public FrameTest<LibraryFrame> {
protected:
    DockedBarsTest() {
        frame.EnableDocking(CBRS_ALIGN_ANY);
        menuBar.Create(&frame);
        toolBar.Create(&frame);
        toolBar.LoadToolBar(IDR_MAIN);
        toolBar.EnableCustomizeButton(TRUE, ID_CUSTOMIZE, u"Customize");
        for (CZavuToolBar* const bar : {static_cast<CZavuToolBar*>(&menuBar), &toolBar}) {
            bar->EnableDocking(CBRS_ALIGN_ANY);
            frame.DockControlBar(bar);
        }
        frame.RecalcLayout();
        user::Mouse(frame, CPoint(500, 300));
    }

    CZavuMenuBar menuBar;
    CZavuToolBar toolBar;
};

TEST_F(DockedBarsTest, AltAndF10LeadIntoTheMenuBar) {
    user::Keys({VK_MENU, 'E'});
    EXPECT_EQ(Highlighted(), u"Cu&t");
    Type({'C', VK_F10, VK_DOWN, VK_RETURN, VK_MENU});
    EXPECT_EQ(frame.commands, (Commands{ID_COPY, ID_NEW}));
    EXPECT_EQ(::GetFocus(), menuBar.m_hWnd);
    Type({VK_ESCAPE});
    EXPECT_NE(::GetFocus(), menuBar.m_hWnd);
}

TEST_F(DockedBarsTest, TipsGiveWayToMenus) {
    user::Mouse(toolBar, Middle(toolBar, 1));
    ASSERT_TRUE(user::WaitFor([this] { return toolBar.pToolTip->IsWindowVisible(); }));
    user::Keys({VK_MENU, 'E'});
    EXPECT_TRUE(Active());
    EXPECT_FALSE(toolBar.pToolTip->IsWindowVisible());
    Type({VK_ESCAPE, VK_ESCAPE});
}

TEST_F(DockedBarsTest, InAMirroredFrameEverythingRunsToTheLeft) {
    Recording<CZavuFrameWnd> mirrored;
    mirrored.CreateEx(WS_EX_LAYOUTRTL, nullptr, u"Mirrored", WS_OVERLAPPEDWINDOW, CRect(50, 50, 500, 300), nullptr, 0);
    mirrored.EnableDocking(CBRS_ALIGN_ANY);
    CZavuMenuBar bar;
    bar.Create(&mirrored);
    bar.EnableDocking(CBRS_ALIGN_ANY);
    mirrored.DockControlBar(&bar);
    CMenu menu;
    menu.LoadMenu(IDR_MAIN);
    bar.CreateFromMenu(menu.m_hMenu, TRUE);
    mirrored.ShowWindow(SW_SHOW);
    mirrored.SetActiveWindow();
    user::Pump();

    CRect inside;
    bar.GetClientRect(&inside);
    bar.ClientToScreen(&inside);
    EXPECT_GE(PlaceOf(bar).right - inside.right, 7);  // the gripper
    EXPECT_LE(inside.left - PlaceOf(bar).left, 2);
    ClickButton(bar, 0);
    const OpenMenu first = Active();
    ASSERT_TRUE(first);
    Type({'M', VK_DOWN, VK_LEFT});
    ASSERT_EQ(Highlighted(), u"&Deep");
    EXPECT_LT(PlaceOf(*Active()).left, PlaceOf(*first).left);
    Type({VK_RIGHT, VK_RIGHT, VK_ESCAPE, VK_ESCAPE});
    EXPECT_FALSE(Active());
    mirrored.DestroyWindow();
}

TEST_F(DockedBarsTest, TheChevronsMenuHidesAButton) {
    ClickButton(toolBar, toolBar.GetCount() - 1);
    Type({'A', VK_RIGHT});
    ASSERT_TRUE(Active() && dynamic_cast<CZavuCustomizeMenuButton*>(Active()->GetMenuItem(0)));
    ClickButton(*Active()->GetMenuBar(), 0);
    EXPECT_FALSE(toolBar.GetButton(0)->bVisible);
    EXPECT_EQ(frame.commands, Commands{});
}

TEST_F(DockedBarsTest, TheChevronPutsTwoBarsOnOneRowAndApartAgain) {
    CZavuToolBar second;
    second.Create(&frame, WS_CHILD | WS_VISIBLE | CBRS_TOP, 900);
    second.LoadToolBar(IDR_MAIN);
    second.EnableDocking(CBRS_ALIGN_ANY);
    frame.DockControlBar(&second);
    toolBar.SetSiblingBar(&second);
    user::Pump();
    for (const bool together : {true, false, true}) {
        ClickButton(toolBar, toolBar.GetCount() - 1);
        Type({'H'});
        EXPECT_EQ(PlaceOf(second).top == PlaceOf(toolBar).top, together);
        EXPECT_EQ(PlaceOf(second).left >= PlaceOf(toolBar).right, together);
        EXPECT_FALSE(Active());
    }
    second.DestroyWindow();
}

TEST_F(DockedBarsTest, ABarIsDraggedToAnotherRowAndToItsOwnAgain) {
    CZavuToolBar second;
    second.Create(&frame, WS_CHILD | WS_VISIBLE | CBRS_TOP, 900);
    second.LoadToolBar(IDR_MAIN);
    second.EnableDocking(CBRS_ALIGN_ANY);
    frame.DockControlBar(&second);
    user::Pump();
    const int own = PlaceOf(second).top;
    const int other = PlaceOf(toolBar).top;
    ASSERT_GT(own, other);
    const auto drag = [&](CSize way) {
        CPoint grip = PlaceOf(second).TopLeft() + CSize(4, 10);
        frame.ScreenToClient(&grip);
        user::Press(frame, grip);
        for (int step = 1; step <= 8; ++step) {
            user::Mouse(frame, grip + CSize(way.cx * step / 8, way.cy * step / 8), desktop::MouseButton::None);
        }
        user::Release(frame, grip + way);
        user::Pump();
    };
    const int along = PlaceOf(toolBar).Width() + 20;
    drag({along, other - own});
    EXPECT_EQ(PlaceOf(second).top, other);
    EXPECT_GE(PlaceOf(second).left, PlaceOf(toolBar).right);
    drag({-along, own - other});
    EXPECT_EQ(PlaceOf(second).top, own);
    EXPECT_EQ(PlaceOf(toolBar).top, other);
    second.DestroyWindow();
}

TEST_F(DockedBarsTest, AMenuIsTornOffIntoAFloatingBarUnlessTheFrameRefuses) {
    constexpr UINT kTornId = 400;
    static_cast<CZavuToolbarMenuButton*>(menuBar.GetButton(1))->SetTearOff(kTornId);
    const auto tearOff = [this] {
        ClickButton(menuBar, 1);
        ASSERT_TRUE(Active());
        user::Press(*Active(), Active()->rectTearOff.CenterPoint());
        // The new frame follows the mouse in a loop of its own.
        const CPoint away(250, 250);
        user::Queue(frame, desktop::MouseInput{away, desktop::MouseButton::None, false});
        user::Send(frame, desktop::MouseInput{away, desktop::MouseButton::Left, false});
    };
    frame.allowsTearOff = false;
    tearOff();
    EXPECT_FALSE(frame.GetControlBar(kTornId));
    Type({VK_ESCAPE, VK_ESCAPE});
    frame.allowsTearOff = true;
    tearOff();
    const auto* const torn = dynamic_cast<CZavuToolBar*>(frame.GetControlBar(kTornId));
    ASSERT_TRUE(torn && torn->IsFloating());
    EXPECT_FALSE(Active());
    ClickButton(*torn, 1);
    EXPECT_EQ(frame.commands, Commands{ID_COPY});
}

}  // namespace
