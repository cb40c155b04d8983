#include "platform/app/controls/Edit.h"
#include "tests/hands/Keyboard.h"
#include "tests/uilib/foundation/Print.h"
#include "tests/uilib/toolbars/Frame.h"
#include "uilib/controls/pickers/colors/ColorMenuButton.h"
#include "uilib/controls/pickers/colors/ToolBarColorButton.h"
#include "uilib/controls/pickers/dates/CalendarBar.h"
#include "uilib/controls/pickers/dates/CalendarMenuButton.h"
#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/foundation/settings/RegistryPtr.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/toolbars/buttons/CustomizeMenuButton.h"
#include "uilib/toolbars/controls/DropDownToolBar.h"
#include "uilib/toolbars/controls/DropDownToolbarButton.h"
#include "uilib/toolbars/controls/ToolbarEditBoxButton.h"
#include "uilib/toolbars/menus/MenuBar.h"

namespace {

class LibraryFrame : public CZavuFrameWnd {
public:
    BOOL OnTearOffMenu(CZavuPopupMenu*, CZavuToolBar*) override { return allowsTearOff; }
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override {
        if (id != ID_CONTEXT_HELP || code != CN_COMMAND) {
            return CZavuFrameWnd::OnCmdMsg(id, code, extra, info);
        }
        if (!info) {
            OnContextHelp();
        }
        return TRUE;
    }
    void WinHelp(DWORD_PTR data, UINT command) override {
        if (data != 0) {
            helpTopics.push_back(data);
        } else {
            CZavuFrameWnd::WinHelp(data, command);
        }
    }

    bool allowsTearOff = true;
    std::vector<DWORD_PTR> helpTopics;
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

    /// By its gripper.
    void DragBar(const CZavuToolBar& bar, CSize way, int steps = 8) {
        CPoint grip = PlaceOf(bar).TopLeft() + (bar.IsHorizontal() ? CSize(4, 10) : CSize(10, 4));
        frame.ScreenToClient(&grip);
        user::Press(frame, grip);
        for (int step = 1; step <= steps; ++step) {
            user::Mouse(frame, grip + CSize(way.cx * step / steps, way.cy * step / steps));
        }
        user::Release(frame, grip + way);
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

TEST_F(DockedBarsTest, LettersTypedIntoAContextMenuAreNotForTheBars) {
    CMenu menu;
    menu.CreatePopupMenu();
    menu.AppendMenu(MF_STRING, ID_SAVE, u"&Save");
    for (const int key : {int{'A'}, int{'F'}, VK_ESCAPE, VK_ESCAPE}) {
        for (const bool pressed : {true, false}) {
            user::Queue(frame, hands::Key(key, pressed));
        }
    }
    EXPECT_EQ(::TrackPopupMenu(menu.m_hMenu, TPM_RETURNCMD, 300, 250, 0, frame, nullptr), 0);
    user::Pump();
    EXPECT_EQ(frame.commands, Commands{});
    EXPECT_FALSE(Active());
}

TEST_F(DockedBarsTest, MenuTitlesWrapByTheWidthThatTheWindowGets) {
    CMenu many;
    many.CreateMenu();
    for (UINT item = 0; item < 12; ++item) {
        many.AppendMenu(MF_STRING, 2000 + item, u"Title");
    }
    menuBar.CreateFromMenu(many.m_hMenu);
    const auto height = [this] { return PlaceOf(menuBar).Height(); };
    frame.MoveWindow(20, 20, 900, 400);
    const int oneRow = height();
    for (const int width : {250, 900, 250, 900}) {
        frame.MoveWindow(20, 20, width, 400);
        CRect client;
        menuBar.GetClientRect(&client);
        for (const auto& title : menuBar.buttons) {
            EXPECT_EQ(title->rect & client, title->rect) << width;
        }
        EXPECT_EQ(height() == oneRow, width == 900) << width;
    }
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

TEST_F(DockedBarsTest, TheChevronsMenuListsADropDownToolbarOnceWhateverWasChosenFromIt) {
    CZavuDropDownToolBar shapes[2];
    int index = 0;
    for (CZavuDropDownToolBar& each : shapes) {
        each.Create(&frame);
        each.LoadToolBar(IDR_OTHER);
        index = toolBar.InsertButtonCopy(CZavuDropDownToolbarButton(u"Shapes", &each));
        toolBar.InsertResetItem(*toolBar.GetButton(index), -1);
        dynamic_cast<CZavuDropDownToolbarButton&>(*toolBar.GetButton(index)).SetDefaultCommand(ID_NEW);
    }
    const auto listed = [this] {
        ClickButton(toolBar, toolBar.GetCount() - 1);
        Type({'A', VK_RIGHT});
        std::vector<CString> names;
        for (int item = 0; item < Active()->GetMenuItemCount(); ++item) {
            const CZavuToolbarMenuButton* const button = Active()->GetMenuItem(item);
            names.push_back(button ? button->strText : CString());
        }
        Type({VK_ESCAPE, VK_ESCAPE, VK_ESCAPE});
        return names;
    };
    const std::vector<CString> all = listed();
    EXPECT_EQ(std::ranges::count(all, u"Shapes"), 2);
    EXPECT_EQ(all.size(), 9U);  // with those of the resource, and what resets them
    // It can be put back beside another of its name, and so can the button of the command that was chosen.
    toolBar.RemoveButton(index);
    toolBar.RemoveButton(0);
    const std::vector<CString> names = listed();
    EXPECT_EQ(std::ranges::count(names, u"Shapes"), 2);
    EXPECT_EQ(std::ranges::count(names, u"New"), 1);
}

TEST_F(DockedBarsTest, TextOfAnInputMethodIsNotTypedBehindAToolbarThatHasDroppedDown) {
    CZavuDropDownToolBar shapes;
    shapes.Create(&frame);
    shapes.LoadToolBar(IDR_OTHER);
    const int index = toolBar.InsertButtonCopy(CZavuDropDownToolbarButton(u"Shapes", &shapes));
    CEdit text;
    text.Create(WS_CHILD | WS_VISIBLE, CRect(0, 200, 300, 230), &frame, 1);
    text.SetFocus();
    ASSERT_TRUE(dynamic_cast<CZavuDropDownToolbarButton&>(*toolBar.GetButton(index)).DropDownToolbar());
    for (const int length : {0, 1}) {
        user::Send(frame, desktop::TextCommitted{u"漢"});
        user::Pump();
        EXPECT_EQ(text.GetWindowTextLength(), length);
        Type({VK_ESCAPE});
    }
}

TEST_F(DockedBarsTest, TheChevronsMenuResetsTheBarWhenTheUserAgrees) {
    const Commands original = CommandsOf(toolBar);
    toolBar.RemoveButton(0);
    const Commands changed = CommandsOf(toolBar);
    for (const int answer : {VK_ESCAPE, VK_RETURN}) {
        ClickButton(toolBar, toolBar.GetCount() - 1);
        Type({'A', VK_RIGHT});
        ASSERT_TRUE(Active());
        static int key;
        key = answer;
        ::SetTimer(nullptr, 0, 1, [](HWND, UINT, UINT_PTR timer, DWORD) {
            if (const HWND question = ::GetActiveWindow(); question != AfxGetMainWnd()->m_hWnd) {
                ::KillTimer(nullptr, timer);
                user::Keys({key});
            }
        });
        ClickButton(*Active()->GetMenuBar(), Active()->GetMenuItemCount() - 1);
        EXPECT_TRUE(user::WaitFor([&] { return ::GetActiveWindow() == frame.m_hWnd && !Active(); }));
        EXPECT_EQ(CommandsOf(toolBar), answer == VK_RETURN ? original : changed);
    }
}

TEST_F(DockedBarsTest, StateOfAnOlderLibraryIsWrittenAnewAltogether) {
    CZavuAppWorkspace workspace(u"Older");
    ASSERT_TRUE(workspace.StoreDataVersion(6, 0));
    toolBar.GetButton(1)->bVisible = FALSE;
    frame.GetFrameImpl().OnCloseFrame();
    toolBar.GetButton(1)->bVisible = TRUE;
    frame.GetFrameImpl().LoadBarState(workspace.GetRegSectionPath());
    EXPECT_FALSE(toolBar.GetButton(1)->bVisible);
    EXPECT_TRUE(CZavuRegistryPtr().Create(FALSE, FALSE)->DeleteKey(workspace.GetRegSectionPath()));
}

TEST_F(DockedBarsTest, ABarPrintsItsGripperToo) {
    const auto [printed, shown] = PrintAndShow(toolBar);
    EXPECT_TRUE(printed == shown);
}

/// The help mode reads its input in a loop of its own.
void AskForHelpAt(const CZavuToolBar& bar, int index) {
    CPoint point = Middle(bar, index);
    bar.ClientToScreen(&point);
    user::Queue(bar, desktop::MouseInput{point, desktop::MouseButton::None, false});
    user::Queue(bar, desktop::MouseInput{point, desktop::MouseButton::Left, true});
    user::Queue(bar, desktop::MouseInput{point, desktop::MouseButton::Left, false});
}

TEST_F(DockedBarsTest, HelpIsAskedForByClickingAButtonOrAnItemOfAMenu) {
    frame.PostMessage(WM_COMMAND, ID_CONTEXT_HELP);
    AskForHelpAt(toolBar, 1);
    user::Pump();
    EXPECT_EQ(frame.helpTopics, std::vector<DWORD_PTR>{HID_BASE_COMMAND + ID_OPEN});
    EXPECT_FALSE(frame.m_bHelpMode);

    // The menu opens, and the mode goes on.
    ::SetTimer(nullptr, 0, 10, [](HWND, UINT, UINT_PTR timer, DWORD) {
        if (Active()) {
            ::KillTimer(nullptr, timer);
            AskForHelpAt(*Active()->GetMenuBar(), 0);
        }
    });
    frame.PostMessage(WM_COMMAND, ID_CONTEXT_HELP);
    AskForHelpAt(menuBar, 0);
    user::Pump();
    EXPECT_TRUE(user::WaitFor([this] { return frame.helpTopics.size() == 2; }));
    EXPECT_EQ(frame.helpTopics.back(), HID_BASE_COMMAND + ID_NEW);
    EXPECT_FALSE(frame.m_bHelpMode);
    EXPECT_EQ(frame.commands, Commands{});
    frame.SendMessage(WM_CANCELMODE);
    EXPECT_FALSE(Active());
}

TEST_F(DockedBarsTest, TextsRunDownwardsAtTheSides) {
    toolBar.SetToolBarBtnText(1, u"\u2588\u2588\u2588\u2588\u2588\u2588", TRUE, FALSE);
    const auto inkOfText = [this] {
        toolBar.AdjustLocations();
        toolBar.RedrawWindow();
        const CRect place = toolBar.GetButton(1)->rect;
        const CClientDC dc(&toolBar);
        const COLORREF text = GlobalData().clrBarText;
        CRect ink;
        int count = 0;
        for (int y = place.top; y < place.bottom; ++y) {
            for (int x = place.left; x < place.right; ++x) {
                if (dc.GetPixel(x, y) == text) {
                    ink |= CRect(x, y, x + 1, y + 1);
                    ++count;
                }
            }
        }
        return std::pair(ink.Size(), count);
    };
    const auto [line, count] = inkOfText();
    EXPECT_GT(line.cx, 2 * line.cy);
    frame.DockControlBar(&toolBar, AFX_IDW_DOCKBAR_LEFT);
    user::Pump();
    const auto [column, turnedCount] = inkOfText();
    EXPECT_NEAR(column.cx, line.cy, 2);
    EXPECT_NEAR(column.cy, line.cx, 3);
    EXPECT_NEAR(turnedCount, count, count / 5);
}

class TwoToolBarsTest : public DockedBarsTest {
protected:
    TwoToolBarsTest() {
        second.Create(&frame, WS_CHILD | WS_VISIBLE | CBRS_TOP, 900);
        second.LoadToolBar(IDR_MAIN);
        second.EnableDocking(CBRS_ALIGN_ANY);
        frame.DockControlBar(&second);
        user::Pump();
    }
    ~TwoToolBarsTest() override { second.DestroyWindow(); }

    CZavuToolBar second;
};

TEST_F(TwoToolBarsTest, TheChevronPutsThemOnOneRowAndApartAgain) {
    toolBar.SetSiblingBar(&second);
    for (const bool together : {true, false, true}) {
        ClickButton(toolBar, toolBar.GetCount() - 1);
        Type({'H'});
        EXPECT_EQ(PlaceOf(second).top == PlaceOf(toolBar).top, together);
        EXPECT_EQ(PlaceOf(second).left >= PlaceOf(toolBar).right, together);
        EXPECT_FALSE(Active());
    }
}

TEST_F(TwoToolBarsTest, OneIsDraggedToAnotherRowAndToItsOwnAgain) {
    const int own = PlaceOf(second).top;
    const int other = PlaceOf(toolBar).top;
    ASSERT_GT(own, other);
    const int along = PlaceOf(toolBar).Width() + 20;
    DragBar(second, {along, other - own});
    EXPECT_EQ(PlaceOf(second).top, other);
    EXPECT_GE(PlaceOf(second).left, PlaceOf(toolBar).right);
    DragBar(second, {-along, own - other});
    EXPECT_EQ(PlaceOf(second).top, own);
    EXPECT_EQ(PlaceOf(toolBar).top, other);
}

TEST_F(TwoToolBarsTest, HoweverFastOneIsDraggedIntoTheOthersRowBothStandThere) {
    const int own = PlaceOf(second).top;
    const int other = PlaceOf(toolBar).top;
    for (const int along : {0, 60, PlaceOf(toolBar).Width() + 20}) {
        for (int steps = 1; steps <= 8; ++steps) {
            ASSERT_EQ(PlaceOf(second).top, own);
            DragBar(second, {along, other - own}, steps);
            EXPECT_EQ(PlaceOf(second).top, other) << along << ", " << steps;
            EXPECT_EQ(PlaceOf(toolBar).top, other) << along << ", " << steps;
            frame.DockControlBar(&toolBar);
            frame.DockControlBar(&second);
            user::Pump();
        }
    }
}

TEST_F(TwoToolBarsTest, OneThatIsDraggedOverSeveralRowsComesAsFarInOneGo) {
    const auto arranged = [this](CSize way, int steps) {
        for (CZavuToolBar* const bar : std::initializer_list<CZavuToolBar*>{&menuBar, &toolBar, &second}) {
            frame.DockControlBar(bar);
        }
        frame.RecalcLayout();
        DragBar(second, way, steps);
        return std::array{PlaceOf(menuBar).top, PlaceOf(toolBar).top, PlaceOf(second).top};
    };
    for (const int along : {0, 300}) {
        for (const int up : {10, 30, 50, 60, 75, 90}) {
            EXPECT_EQ(arranged({along, -up}, 1), arranged({along, -up}, 30)) << along << ", " << up;
        }
    }
}

TEST_F(TwoToolBarsTest, OneThatComesIntoTheOthersRowInOneGoStandsUnderTheMouse) {
    const CRect start = PlaceOf(second);
    const int row = PlaceOf(toolBar).top;
    DragBar(second, {300, row - start.top - 6}, 1);
    EXPECT_EQ(PlaceOf(second).TopLeft(), CPoint(start.left + 300, row));
}

TEST_F(TwoToolBarsTest, OneIsDockedBesideTheOtherByItsRectangle) {
    const CRect first = PlaceOf(toolBar);
    CRect place = first + CSize(first.Width() + 40, 0);
    toolBar.GetParentDockBar()->ScreenToClient(&place);
    frame.DockControlBar(&second, AFX_IDW_DOCKBAR_TOP, place);
    EXPECT_EQ(PlaceOf(toolBar), first);
    EXPECT_EQ(PlaceOf(second).TopLeft(), first.TopLeft() + CSize(first.Width() + 40, 0));
}

TEST_F(TwoToolBarsTest, AtTheSideTheyRunDownwards) {
    for (CZavuToolBar* const bar : {&toolBar, &second}) {
        frame.DockControlBar(bar, AFX_IDW_DOCKBAR_LEFT);
    }
    frame.RecalcLayout();
    const CRect first = PlaceOf(toolBar);
    const int own = PlaceOf(second).left;
    ASSERT_GE(own, first.right);
    const int along = first.Height() + 20;
    DragBar(second, {first.left - own, along});
    EXPECT_EQ(PlaceOf(second).left, first.left);
    EXPECT_GE(PlaceOf(second).top, first.bottom);
    DragBar(second, {own - first.left, -along});
    EXPECT_EQ(PlaceOf(second).left, own);
    EXPECT_EQ(PlaceOf(toolBar), first);
}

TEST_F(DockedBarsTest, ABarThatWantsARowForItselfChangesPlacesWithOthers) {
    const int first = PlaceOf(menuBar).top;
    const int second = PlaceOf(toolBar).top;
    ASSERT_LT(first, second);
    const int below = first + PlaceOf(toolBar).Height();
    DragBar(menuBar, {0, second - first});
    EXPECT_EQ(PlaceOf(toolBar).top, first);
    EXPECT_EQ(PlaceOf(menuBar).top, below);
    DragBar(menuBar, {0, first - below});
    EXPECT_EQ(PlaceOf(menuBar).top, first);
    EXPECT_EQ(PlaceOf(toolBar).top, second);
}

TEST_F(DockedBarsTest, AFloatingBarOffersItsButtonsFromItsCaption) {
    toolBar.FloatControlBar(CRect(200, 200, 400, 260));
    user::Pump();
    CZavuMiniFrameWnd& miniFrame = *toolBar.GetParentMiniFrame();
    const auto open = [&] {
        const CZavuCaptionButton* const options = miniFrame.FindCaptionButton(CZavuMiniFrameWnd::kHitOptions);
        ASSERT_TRUE(options);
        CPoint point = PlaceOf(miniFrame).TopLeft() + options->GetRect().CenterPoint();
        miniFrame.ScreenToClient(&point);
        user::Click(miniFrame, point);
        ASSERT_TRUE(Active());
        EXPECT_TRUE(options->m_bPressed);
        Type({'A', VK_RIGHT});
        ASSERT_TRUE(Active() && dynamic_cast<CZavuCustomizeMenuButton*>(Active()->GetMenuItem(0)));
    };
    const int width = PlaceOf(miniFrame).Width();
    open();
    ClickButton(*Active()->GetMenuBar(), 1);
    EXPECT_FALSE(toolBar.GetButton(1)->bVisible);
    EXPECT_LT(PlaceOf(miniFrame).Width(), width);
    Type({VK_ESCAPE, VK_ESCAPE, VK_ESCAPE});
    EXPECT_FALSE(Active());
    EXPECT_FALSE(miniFrame.FindCaptionButton(CZavuMiniFrameWnd::kHitOptions)->m_bPressed);

    // What the user has taken out altogether can be put back.
    toolBar.RemoveButton(0);
    open();
    ClickButton(*Active()->GetMenuBar(), 0);
    EXPECT_EQ(toolBar.GetButtonID(0), UINT{ID_NEW});
    ClickButton(*Active()->GetMenuBar(), 1);
    EXPECT_TRUE(toolBar.GetButton(1)->bVisible);
    Type({VK_ESCAPE, VK_ESCAPE, VK_ESCAPE});
    EXPECT_EQ(PlaceOf(miniFrame).Width(), width);
}

TEST_F(DockedBarsTest, AFloatingBarDocksWhereItIsPutDown) {
    for (const DWORD side : {CBRS_ALIGN_TOP, CBRS_ALIGN_BOTTOM}) {
        toolBar.FloatControlBar(CRect(200, 200, 400, 260));
        user::Pump();
        const CWnd& miniFrame = *toolBar.GetParentMiniFrame();
        const HWND window = miniFrame.m_hWnd;
        const CPoint grip = PlaceOf(miniFrame).TopLeft() + CSize(30, 8);
        const CZavuDockBar* const dockBar = frame.GetDockManager()->FindDockBar(side);
        const CPoint target = PlaceOf(*dockBar).CenterPoint();
        const auto mouse = [&](CPoint point, desktop::MouseButton button, bool pressed) {
            user::Send(::GetCapture() ? ::GetCapture() : window, desktop::MouseInput{point, button, pressed});
        };
        mouse(grip, desktop::MouseButton::None, false);
        mouse(grip, desktop::MouseButton::Left, true);
        for (int step = 1; step <= 10; ++step) {
            const CSize way = target - grip;
            mouse(grip + CSize(way.cx * step / 10, way.cy * step / 10), desktop::MouseButton::None, false);
        }
        EXPECT_TRUE(user::WaitFor([&] { return toolBar.GetParentDockBar() != nullptr; })) << side;
        mouse(target, desktop::MouseButton::Left, false);
        ASSERT_TRUE(toolBar.GetParentDockBar());
        EXPECT_EQ(toolBar.GetParentDockBar(), dockBar);
        EXPECT_EQ(::GetCapture(), nullptr);
    }
}

TEST_F(DockedBarsTest, AFloatingBarIsWrappedByDraggingItsBorderWhileItsBoxIsTypedIn) {
    toolBar.InsertButtonCopy(CZavuToolbarEditBoxButton(500, -1));
    toolBar.FloatControlBar(CRect(200, 200, 400, 260));
    user::Pump();
    const CZavuMiniFrameWnd& miniFrame = *toolBar.GetParentMiniFrame();
    const CRect line = PlaceOf(miniFrame);
    const HWND box = toolBar.GetButton(toolBar.CommandToIndex(500))->GetHwnd();
    ::SetFocus(box);
    const auto drag = [&](CPoint from, int dx) {
        // The press starts a loop that reads the rest.
        user::Queue(miniFrame, desktop::MouseInput{from, desktop::MouseButton::None, false});
        user::Queue(miniFrame, desktop::MouseInput{from, desktop::MouseButton::Left, true});
        for (const int step : {dx / 2, dx}) {
            user::Queue(miniFrame, desktop::MouseInput{from + CSize(step, 0), desktop::MouseButton::None, false});
        }
        user::Queue(miniFrame, desktop::MouseInput{from + CSize(dx, 0), desktop::MouseButton::Left, false});
        user::Pump();
        EXPECT_EQ(::GetFocus(), box);
    };
    drag(CPoint(line.right - 1, line.bottom - 8), -line.Width() / 2);
    const CRect wrapped = PlaceOf(miniFrame);
    EXPECT_LT(wrapped.Width(), line.Width());
    EXPECT_GT(wrapped.Height(), line.Height() + 10);
    EXPECT_EQ(wrapped.TopLeft(), line.TopLeft());
    for (int index = 0; index + 1 < toolBar.GetCount(); ++index) {
        CRect client;
        toolBar.GetClientRect(&client);
        const CRect place = toolBar.GetButton(index)->rect;
        EXPECT_EQ(place & client, place) << index;
    }
    drag(CPoint(wrapped.left, wrapped.bottom - 8), -line.Width());
    EXPECT_EQ(PlaceOf(miniFrame).Size(), line.Size());
    EXPECT_EQ(PlaceOf(miniFrame).right, wrapped.right);
}

TEST_F(DockedBarsTest, WhoeverTypesGoesOnWhileAToolbarIsMoved) {
    CEdit text;
    text.Create(WS_CHILD | WS_VISIBLE, CRect(10, 200, 200, 220), &frame, 500);
    text.SetFocus();
    const auto typeThere = [&](LPCTSTR after) {
        EXPECT_EQ(::GetFocus(), text.m_hWnd) << "after " << testing::PrintToString(CString(after));
        text.SetFocus();
    };
    DragBar(toolBar, CSize(100, 150));
    ASSERT_TRUE(toolBar.IsFloating());
    typeThere(u"a drag off the edge");
    const CZavuMiniFrameWnd& miniFrame = *toolBar.GetParentMiniFrame();
    const auto at = [&](CPoint screen) {
        miniFrame.ScreenToClient(&screen);
        return screen;
    };
    user::Click(miniFrame, at(PlaceOf(miniFrame).BottomRight() - CSize(1, 8)));
    typeThere(u"a click on the border");
    user::DoubleClick(miniFrame, at(PlaceOf(miniFrame).TopLeft() + CSize(20, 10)));
    ASSERT_TRUE(toolBar.IsDocked());
    typeThere(u"a double click on the caption");
    user::DoubleClick(toolBar, CPoint(-5, 10));
    ASSERT_TRUE(toolBar.IsFloating());
    typeThere(u"a double click on the gripper");
    user::Keys({VK_MENU});
    EXPECT_EQ(::GetFocus(), menuBar.m_hWnd);
    DragBar(menuBar, CSize(150, 250));
    ASSERT_TRUE(menuBar.IsFloating());
    for (const bool isActive : {false, true}) {
        user::Send(frame, desktop::FocusChanged{isActive, false});
    }
    typeThere(u"the menu bar was dragged away in the middle of its use");
}

TEST_F(DockedBarsTest, AMenuIsTornOffIntoAFloatingBarUnlessTheFrameRefuses) {
    constexpr UINT kTornId = 400;
    static_cast<CZavuToolbarMenuButton*>(menuBar.GetButton(1))->SetTearOff(kTornId);
    const auto tearOff = [this](bool isCancelled = false) {
        ClickButton(menuBar, 1);
        ASSERT_TRUE(Active());
        user::Press(*Active(), Active()->rectTearOff.CenterPoint());
        // The new frame follows the mouse in a loop of its own.
        const CPoint away(250, 250);
        user::Queue(frame, desktop::MouseInput{away, desktop::MouseButton::None, false});
        if (isCancelled) {
            user::Queue(frame, hands::KeyDown(VK_ESCAPE));
        }
        user::Send(frame, desktop::MouseInput{away, desktop::MouseButton::Left, false});
    };
    const auto closeMenus = [] {
        EXPECT_TRUE(Active() && Active()->IsWindowVisible());
        Type({VK_ESCAPE, VK_ESCAPE});
    };
    frame.allowsTearOff = false;
    tearOff();
    EXPECT_FALSE(frame.GetControlBar(kTornId));
    closeMenus();
    frame.allowsTearOff = true;
    tearOff(true);
    EXPECT_FALSE(frame.GetControlBar(kTornId));
    closeMenus();
    tearOff();
    auto* const torn = dynamic_cast<CZavuToolBar*>(frame.GetControlBar(kTornId));
    ASSERT_TRUE(torn && torn->IsFloating());
    EXPECT_FALSE(Active());
    ClickButton(*torn, 1);
    EXPECT_EQ(frame.commands, Commands{ID_COPY});

    // It is what the user has made of it, also after a second thought.
    torn->RemoveButton(0);
    tearOff(true);
    ASSERT_EQ(frame.GetControlBar(kTornId), torn);
    EXPECT_FALSE(torn->IsWindowVisible());
    closeMenus();
    tearOff();
    ASSERT_EQ(frame.GetControlBar(kTornId), torn);
    EXPECT_TRUE(torn->IsWindowVisible());
    EXPECT_EQ(CommandsOf(*torn), Commands{ID_COPY});
}

TEST_F(DockedBarsTest, PalettesAndCalendarsAreTornOffAndAreTheSameAfterARestart) {
    constexpr UINT kInk = 2001, kDay = 2002, kInkBar = 401, kDayBar = 402;
    constexpr COLORREF kRed = RGB(255, 0, 0), kGreen = RGB(0, 128, 0);
    CZavuColorMenuButton ink(kInk, u"&Ink", {kRed, kGreen});
    ink.EnableAutomaticButton(u"Automatic", 0);
    ink.SetTearOff(kInkBar);
    CZavuCalendarMenuButton day(kDay, u"Day");
    day.SetTearOff(kDayBar);
    const auto tearOff = [this](const CZavuToolbarMenuButton& model, UINT id, CPoint away) {
        auto& button = dynamic_cast<CZavuToolbarMenuButton&>(*toolBar.GetButton(toolBar.InsertButtonCopy(model)));
        toolBar.AdjustLocations();
        button.OpenPopupMenu();
        user::Press(*Active(), Active()->rectTearOff.CenterPoint());
        user::Queue(frame, desktop::MouseInput{away, desktop::MouseButton::None, false});
        user::Send(frame, desktop::MouseInput{away, desktop::MouseButton::Left, false});
        EXPECT_FALSE(Active());
        return frame.GetControlBar(id);
    };
    auto* const colors = dynamic_cast<CZavuColorBar*>(tearOff(ink, kInkBar, CPoint(250, 200)));
    ASSERT_TRUE(colors && colors->IsFloating());
    const auto cells = [](const CZavuColorBar& bar) {
        std::vector<std::pair<COLORREF, CString>> all;
        for (const auto& button : bar.buttons) {
            const auto* const cell = dynamic_cast<CZavuToolBarColorButton*>(button.get());
            all.emplace_back(cell ? cell->m_Color : 1, button->strText);
        }
        return all;
    };
    const auto before = cells(*colors);
    ClickButton(*colors, 1);
    EXPECT_EQ(frame.commands, Commands{kInk});
    EXPECT_EQ(CZavuColorMenuButton::ColorsByCommand[kInk], kRed);

    auto* const days = dynamic_cast<CZavuCalendarBar*>(tearOff(day, kDayBar, CPoint(400, 200)));
    ASSERT_TRUE(days && days->IsFloating());
    CRect today;
    const COleDateTime now = COleDateTime::GetCurrentTime();
    ASSERT_TRUE(days->GetCalendar().GetDayRect(now.GetYear(), now.GetMonth(), 15, today));
    user::Click(days->GetCalendar(), today.CenterPoint());
    EXPECT_EQ(frame.commands, (Commands{kInk, kDay}));
    EXPECT_EQ(CZavuCalendarMenuButton::DatesByCommand[kDay].GetDay(), 15);

    const CSize size = PlaceOf(*colors).Size();
    for (CZavuToolBar* const bar : {static_cast<CZavuToolBar*>(colors), static_cast<CZavuToolBar*>(days)}) {
        ASSERT_TRUE(bar->SaveState(u"Torn"));
        ASSERT_TRUE(bar->LoadState(u"Torn"));
    }
    EXPECT_EQ(cells(*colors), before);
    EXPECT_EQ(PlaceOf(*colors).Size(), size);
    ClickButton(*colors, 2);
    EXPECT_EQ(CZavuColorMenuButton::ColorsByCommand[kInk], kGreen);
}

}  // namespace
