#include "platform/bars/FrameWndEx.h"

#include <gtest/gtest.h>

#include "platform/app/controls/Edit.h"
#include "platform/app/core/Handlers.h"
#include "platform/bars/MenuBar.h"
#include "platform/bars/StatusBar.h"
#include "platform/bars/ToolBar.h"
#include "platform/bars/VisualManagerOffice2007.h"
#include "platform/bars/WinAppEx.h"
#include "platform/windows/accessibility/Accessible.h"
#include "tests/hands/User.h"
#include "tests/platform/bars/res/resource.h"

namespace {

class Frame : public CFrameWndEx {
public:
    int OnCreate(LPCREATESTRUCT create) {
        CFrameWndEx::OnCreate(create);
        menuBar.Create(this);
        toolBar.CreateEx(this);
        toolBar.LoadToolBar(IDR_FRAME);
        statusBar.Create(this);
        const UINT panes[] = {ID_SEPARATOR, ID_INDICATOR_CAPS};
        statusBar.SetIndicators(panes, 2);
        DockPane(&menuBar);
        DockPane(&toolBar);
        return 0;
    }
    void OnCommand(UINT id) { commands.push_back(id); }
    void OnUpdateSecond(CCmdUI* ui) { ui->Enable(isSecondAllowed); }
    void PostNcDestroy() override {}
    DECLARE_MESSAGE_MAP()

public:
    CMFCMenuBar menuBar;
    CMFCToolBar toolBar;
    CMFCStatusBar statusBar;
    std::vector<UINT> commands;
    BOOL isSecondAllowed = FALSE;
};

BEGIN_MESSAGE_MAP(Frame, CFrameWndEx)
ON_WM_CREATE()
ON_COMMAND_RANGE(ID_FIRST, ID_THIRD, OnCommand)
ON_UPDATE_COMMAND_UI(ID_SECOND, OnUpdateSecond)
END_MESSAGE_MAP()

class BarsTest : public testing::Test {
protected:
    BarsTest() {
        frame.LoadFrame(IDR_FRAME);
        frame.MoveWindow(0, 0, 600, 400);
        frame.ShowWindow(SW_SHOW);
        frame.SetActiveWindow();
        frame.SetFocus();
        program.m_pMainWnd = &frame;
        program.OnIdle(0);
        user::Pump();
    }
    ~BarsTest() override {
        program.m_pMainWnd = nullptr;
        frame.DestroyWindow();
    }

    /// At once: what follows the first key that opens a menu is for that menu.
    static void Type(std::initializer_list<int> keys) {
        for (const int key : keys) {
            user::QueueKeys({key});
        }
        user::Pump();
    }
    void OpenMenuBar() { frame.SendMessage(WM_SYSCOMMAND, SC_KEYMENU); }
    static CPoint CenterOf(const CMFCBaseToolBar& bar, int index) { return bar.GetButton(index).m_rect.CenterPoint(); }
    static void Click(const CMFCBaseToolBar& bar, int index) { user::Click(bar, CenterOf(bar, index)); }

    CWinAppEx program{u"Bar tests"};
    Frame frame;
};

TEST_F(BarsTest, StandBelowEachOtherAndTakeTheirPlace) {
    CRect menu;
    CRect tools;
    CRect status;
    frame.menuBar.GetWindowRect(&menu);
    frame.toolBar.GetWindowRect(&tools);
    frame.statusBar.GetWindowRect(&status);
    CRect client;
    frame.GetClientRect(&client);
    frame.ClientToScreen(&client);
    EXPECT_EQ(menu.TopLeft(), client.TopLeft());
    EXPECT_EQ(menu.bottom, tools.top);
    EXPECT_GT(tools.Height(), 48);
    EXPECT_EQ(status.BottomRight(), client.BottomRight());
}

TEST_F(BarsTest, ToolBarSendsWhatIsAllowed) {
    EXPECT_FALSE(frame.toolBar.GetButton(2).m_bEnabled);
    Click(frame.toolBar, 0);
    Click(frame.toolBar, 2);
    EXPECT_EQ(frame.commands, std::vector<UINT>{ID_FIRST});
    frame.isSecondAllowed = TRUE;
    // Not only the main window's bars follow.
    program.m_pMainWnd = nullptr;
    program.OnIdle(0);
    Click(frame.toolBar, 2);
    EXPECT_EQ(frame.commands.back(), UINT{ID_SECOND});

    user::Mouse(frame.toolBar, CenterOf(frame.toolBar, 0));
    EXPECT_EQ(frame.statusBar.GetPaneText(0), u"Does the first thing");
}

TEST_F(BarsTest, MenuBarFollowsTheKeyboard) {
    OpenMenuBar();
    EXPECT_TRUE(frame.menuBar.IsKeyboardActive());
    Type({VK_ESCAPE});
    EXPECT_FALSE(frame.menuBar.IsKeyboardActive());

    OpenMenuBar();
    Type({VK_DOWN, VK_RETURN});
    EXPECT_EQ(frame.commands, std::vector<UINT>{ID_FIRST});

    frame.commands.clear();
    OpenMenuBar();
    // From the first menu over to the second one.
    Type({VK_DOWN, VK_RIGHT, VK_RETURN});
    EXPECT_EQ(frame.commands, std::vector<UINT>{ID_THIRD});

    frame.commands.clear();
    user::QueueKeys({VK_MENU, 'T'});
    Type({VK_RETURN});
    EXPECT_EQ(frame.commands, std::vector<UINT>{ID_THIRD}) << "Alt and a letter";

    // A pointer that rests on a title is reported whenever a menu comes or goes, and changes nothing.
    frame.commands.clear();
    const CPoint resting = CenterOf(frame.menuBar, 0);
    user::Mouse(frame.menuBar, resting);
    user::QueueKeys({VK_MENU, 'T'});
    user::Queue(frame, hands::MoveTo(user::Spot(frame.menuBar, resting).place));
    ::SetTimer(frame.m_hWnd, 1, 50, [](HWND window, UINT, UINT_PTR timer, DWORD) {
        ::KillTimer(window, timer);
        user::QueueKeys({VK_RETURN});
    });
    while (frame.commands.empty()) {
        program.PumpMessage();
    }
    EXPECT_EQ(frame.commands, std::vector<UINT>{ID_THIRD});

    // Tab goes on to the toolbar.
    frame.commands.clear();
    OpenMenuBar();
    Type({VK_TAB, VK_RIGHT, VK_SPACE});
    EXPECT_EQ(frame.commands, std::vector<UINT>{ID_THIRD}) << "the second button is disabled";

    // Held a moment too long, no key reaches the text below.
    CEdit text;
    text.Create(WS_CHILD | WS_VISIBLE, CRect(0, 100, 100, 120), &frame, 5);
    text.SetFocus();
    for (const int last : {VK_SPACE, VK_RETURN}) {
        frame.commands.clear();
        OpenMenuBar();
        Type({VK_TAB, VK_RIGHT});
        user::HoldKey(last);
        EXPECT_EQ(frame.commands, std::vector<UINT>{ID_THIRD});
    }
    EXPECT_EQ(text.GetWindowTextLength(), 0);
}

TEST_F(BarsTest, ShortcutsSeeCommandsAsTheyAreNow) {
    Type({VK_F5});
    EXPECT_TRUE(frame.commands.empty());
    // The menu still has it grey.
    frame.isSecondAllowed = TRUE;
    Type({VK_F5});
    EXPECT_EQ(frame.commands, std::vector<UINT>{ID_SECOND});
}

TEST_F(BarsTest, AnswerScreenReaders) {
    const struct {
        const CBasePane& bar;
        LONG item;
        LPCTSTR name;
        LONG role;
    } cases[] = {{frame.toolBar, 0, u"Toolbar", ROLE_SYSTEM_TOOLBAR},
                 {frame.menuBar, 0, u"Menu", ROLE_SYSTEM_MENUBAR},
                 {frame.menuBar, 2, u"Tools", ROLE_SYSTEM_MENUITEM},
                 {frame.statusBar, 2, u"CAP", ROLE_SYSTEM_STATICTEXT},
                 {frame.toolBar, 1, u"First", ROLE_SYSTEM_PUSHBUTTON}};
    for (const auto& [bar, item, name, role] : cases) {
        IAccessible* object = nullptr;
        ASSERT_EQ(::AccessibleObjectFromWindow(bar.m_hWnd, OBJID_CLIENT, &object), S_OK);
        VARIANT child{};
        child.vt = VT_I4;
        child.lVal = item;
        BSTR foundName = nullptr;
        VARIANT foundRole;
        EXPECT_EQ(object->get_accName(child, &foundName), S_OK);
        EXPECT_EQ(object->get_accRole(child, &foundRole), S_OK);
        EXPECT_EQ(CString(foundName), name);
        EXPECT_EQ(foundRole.lVal, role) << item;
        ::SysFreeString(foundName);
        if (role == ROLE_SYSTEM_PUSHBUTTON) {
            EXPECT_EQ(object->accDoDefaultAction(child), S_OK);
        }
        object->Release();
    }
    user::Pump();
    EXPECT_EQ(frame.commands, std::vector<UINT>{ID_FIRST});

    // A reader may point the keyboard at a button; the focus comes back from there.
    frame.toolBar.SetFocus();
    EXPECT_EQ(CWnd::GetFocus(), &frame);
}

TEST_F(BarsTest, AltDragsButtonsAlongAndOffTheBar) {
    const auto drag = [this](int button, CPoint to) {
        {
            const user::HeldKey alt(VK_MENU);
            user::Drag(frame.toolBar, CenterOf(frame.toolBar, button), to);
        }
        Type({VK_ESCAPE});
        std::vector<UINT> order;
        for (int index = 0; index < frame.toolBar.GetCount(); ++index) {
            order.push_back(frame.toolBar.GetButton(index).m_nID);
        }
        return order;
    };
    EXPECT_EQ(drag(3, CPoint(1, 10)), (std::vector<UINT>{ID_FIRST, 0, ID_SECOND, ID_THIRD}));
    CMFCToolBar::EnableQuickCustomization();
    EXPECT_EQ(drag(3, CPoint(1, 10)), (std::vector<UINT>{ID_THIRD, ID_FIRST, 0, ID_SECOND}));
    EXPECT_EQ(drag(1, CPoint(10, 300)), (std::vector<UINT>{ID_THIRD, 0, ID_SECOND}));
    EXPECT_TRUE(frame.commands.empty());
    CMFCToolBar::EnableQuickCustomization(FALSE);
}

TEST_F(BarsTest, AUsersToolbarIsHiddenByItsNumberAndOffersItsCustomizeCommand) {
    auto* const bar =
        reinterpret_cast<CMFCToolBar*>(frame.SendMessage(AFX_WM_CREATETOOLBAR, 0, reinterpret_cast<LPARAM>(u"Mine")));
    ASSERT_EQ(bar, frame.GetUserToolBarByIndex(0));
    bar->EnableCustomizeButton(TRUE, ID_THIRD, u"Customize");
    user::QueueClick(*bar, CenterOf(*bar, 0));
    Type({VK_DOWN, VK_RETURN});
    EXPECT_EQ(frame.commands, std::vector<UINT>{ID_THIRD});

    // A second click closes its menu, and the keys choose nothing.
    user::QueueClick(*bar, CenterOf(*bar, 0));
    user::QueueClick(*bar, CenterOf(*bar, 0));
    Type({VK_DOWN, VK_RETURN, VK_ESCAPE});
    EXPECT_EQ(frame.commands, std::vector<UINT>{ID_THIRD});

    frame.SendMessage(WM_COMMAND, static_cast<WPARAM>(bar->GetDlgCtrlID()));
    EXPECT_FALSE(bar->IsWindowVisible());
}

/// White, on top of what the look draws.
class WhiteLook : public CMFCVisualManagerOffice2007 {
    DECLARE_DYNCREATE(WhiteLook)

public:
    void OnFillBarBackground(CDC* dc, CBasePane* bar, CRect client, CRect clip, BOOL nonClient) override {
        CMFCVisualManagerOffice2007::OnFillBarBackground(dc, bar, client, clip, nonClient);
        dc->FillSolidRect(&client, RGB(255, 255, 255));
    }
};
IMPLEMENT_DYNCREATE(WhiteLook, CMFCVisualManagerOffice2007)

TEST_F(BarsTest, ALookOfTheProgramFillsBars) {
    CMFCVisualManager::SetDefaultManager(RUNTIME_CLASS(WhiteLook));
    frame.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW | RDW_ALLCHILDREN);
    CClientDC dc(&frame.statusBar);
    EXPECT_EQ(dc.GetPixel(1, 1), RGB(255, 255, 255));
    CMFCVisualManager::SetDefaultManager(nullptr);
}

}  // namespace
