#include "platform/app/inplace/OleServerDoc.h"
#include "tests/uilib/frames/Workspace.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/frames/appbar/AppBarWnd.h"
#include "uilib/frames/inplace/OleIPFrameWnd.h"

namespace {

using namespace docking;
using namespace user;
using CompanionFramesTest = Workspace;

class GuestFrame : public CZavuOleIPFrameWnd {
    DECLARE_DYNCREATE(GuestFrame)

public:
    BOOL OnCreateControlBars(CWnd* host, CWnd* document) override {
        CZavuOleIPFrameWnd::OnCreateControlBars(host, document);
        bar.Create(GetContainerFrame());
        bar.InsertButton(std::make_unique<CZavuToolbarButton>(100, -1, u"Guest"));
        bar.EnableDocking(CBRS_ALIGN_ANY);
        GetContainerFrame()->EnableDocking(CBRS_ALIGN_ANY);
        GetContainerFrame()->DockControlBar(&bar);
        return TRUE;
    }
    CZavuToolBar bar;
};
IMPLEMENT_DYNCREATE(GuestFrame, CZavuOleIPFrameWnd)

TEST_F(CompanionFramesTest, AGuestsBarsTakeRoomInTheHostAndGiveItBack) {
    client.SwitchMDITabGroups(TRUE, options);
    Open(u"a");
    const CRect whole = ScreenRectOf(&client);
    COleServerDoc guest;
    ASSERT_TRUE(guest.ActivateInPlace(Child(u"a")->GetActiveView(), CRect(10, 10, 200, 100), 0,
                                      RUNTIME_CLASS(GuestFrame), RUNTIME_CLASS(LetterView)));
    Pump();
    auto& inPlace = *static_cast<GuestFrame*>(guest.m_pInPlaceFrame);
    EXPECT_EQ(g_pTopLevelFrame, &inPlace);
    EXPECT_EQ(frame->GetInPlaceActiveItem(), &guest);
    const CRect bar = ScreenRectOf(&inPlace.bar);
    EXPECT_EQ(CWnd::WindowFromPoint(bar.CenterPoint()), &inPlace.bar);
    EXPECT_EQ(CWnd::WindowFromPoint(ScreenRectOf(&inPlace).CenterPoint()), inPlace.GetActiveView());
    EXPECT_GE(ScreenRectOf(&client).top, bar.bottom);
    EXPECT_EQ(ScreenRectOf(inPlace.GetActiveView()), ToScreen(&inPlace, ClientRectOf(&inPlace)));
    inPlace.SendMessage(WM_COMMAND, ID_VIEW_TOOLBAR);
    EXPECT_EQ(ScreenRectOf(&client), whole);
    inPlace.SendMessage(WM_COMMAND, ID_VIEW_TOOLBAR);

    inPlace.bar.FloatControlBar(CRect(300, 300, 400, 350));
    const HWND floating = inPlace.bar.GetParentMiniFrame()->m_hWnd;
    guest.DeactivateInPlace();
    EXPECT_FALSE(::IsWindow(floating)) << "also while the handler that ends it asks the user something";
    Pump();
    EXPECT_EQ(g_pTopLevelFrame, nullptr);
    EXPECT_EQ(ScreenRectOf(&client), whole);
}

struct AppBar : CZavuAppBarWnd {
    using CZavuAppBarWnd::GetTaskbarState;
    AppBar() {
        m_bNoSlideAnimation = true;
        CreateEx(WS_EX_TOOLWINDOW, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 9, 9), nullptr,
                 0);
    }
    void DragTo(CPoint screen) {
        Press(*this, ClientRectOf(this).CenterPoint());
        Send(m_hWnd, desktop::MouseInput{screen, desktop::MouseButton::None, false});
        Send(m_hWnd, desktop::MouseInput{screen, desktop::MouseButton::Left, false});
    }
};

/// What the desktop would grant one more bar; without a display the work area itself never changes.
CRect WorkArea() {
    Pump();
    CWnd probe;
    probe.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP, CRect(), nullptr, 0);
    APPBARDATA data{sizeof data, probe.m_hWnd, WM_USER, ABE_TOP, CZavuGlobalUtils::GetWorkArea(CPoint(300, 300)), 0};
    for (const DWORD message : {ABM_NEW, ABM_QUERYPOS, ABM_REMOVE}) {
        ::SHAppBarMessage(message, &data);
    }
    return data.rc;
}

TEST_F(CompanionFramesTest, ADesktopBarTakesItsStripWhereverItIsDragged) {
    const CRect screen = WorkArea();
    {
        AppBar bar;
        ASSERT_TRUE(bar.SetSide(ABE_TOP));
        EXPECT_EQ(WorkArea(), WithoutStrip(screen, CBRS_ALIGN_TOP, 60));
        bar.DragTo(CPoint(2, screen.CenterPoint().y));
        EXPECT_EQ(ScreenRectOf(&bar), StripAt(screen, CBRS_ALIGN_LEFT, 80));
        EXPECT_EQ(WorkArea(), WithoutStrip(screen, CBRS_ALIGN_LEFT, 80));
        bar.DragTo(screen.CenterPoint());
        EXPECT_TRUE(bar.IsFloating());
        EXPECT_EQ(WorkArea(), screen);
        bar.m_nOptions &= ~APPBAR_DOCK_TOP_BOTTOM;
        EXPECT_FALSE(bar.SetSide(ABE_BOTTOM));
        bar.SetSide(ABE_RIGHT);
        bar.m_dockedSizes[ABE_RIGHT] = 1'000'000;
        ASSERT_TRUE(bar.SaveState());
    }
    EXPECT_EQ(WorkArea(), screen);
    AppBar again;
    EXPECT_FALSE(again.LoadState(nullptr, 5));
    ASSERT_TRUE(again.LoadState());
    EXPECT_EQ(ScreenRectOf(&again), StripAt(screen, CBRS_ALIGN_RIGHT, screen.Width() / 2));
}

TEST_F(CompanionFramesTest, ADesktopBarIsAsThickAsItWasOnAScreenWithAnotherScale) {
    const CRect screen = WorkArea();
    {
        AppBar bar;
        ASSERT_TRUE(bar.SetSide(ABE_TOP));
        ASSERT_TRUE(bar.SaveState());
    }
    const CZavuScopedValue twofold(GlobalData().dblDPIScale, 2 * GlobalData().dblDPIScale);
    AppBar bar;
    ASSERT_TRUE(bar.LoadState());
    EXPECT_EQ(ScreenRectOf(&bar), StripAt(screen, CBRS_ALIGN_TOP, 120));
}

TEST_F(CompanionFramesTest, OneDesktopBarOfASideHidesItself) {
    const CRect screen = WorkArea();
    AppBar bar;
    bar.SetSide(ABE_BOTTOM);
    Mouse(*frame, CPoint(50, 50));
    ASSERT_TRUE(bar.SetAutoHide(TRUE));
    EXPECT_TRUE(WaitFor([&] { return ScreenRectOf(&bar) == StripAt(screen, CBRS_ALIGN_BOTTOM, 2); }));
    Send(bar, desktop::MouseInput{CPoint(50, screen.bottom - 1), desktop::MouseButton::None, false});
    EXPECT_EQ(ScreenRectOf(&bar).Height(), 60);
    EXPECT_EQ(WorkArea().bottom, screen.bottom - 2);

    AppBar second;
    second.SetSide(ABE_BOTTOM);
    EXPECT_FALSE(second.SetAutoHide(TRUE));
    second.DestroyWindow();
    EXPECT_TRUE(bar.SetAutoHide(FALSE));
    EXPECT_EQ(WorkArea().bottom, screen.bottom - 60);
}

TEST_F(CompanionFramesTest, ADesktopBarGoesBackWhenItsDragIsCancelled) {
    const CRect screen = WorkArea();
    AppBar bar;
    bar.SetSide(ABE_TOP);
    const CRect place = ScreenRectOf(&bar);
    Press(bar, ClientRectOf(&bar).CenterPoint());
    Send(bar, desktop::MouseInput{CPoint(2, screen.CenterPoint().y), desktop::MouseButton::None, false});
    EXPECT_NE(ScreenRectOf(&bar), place);
    bar.SendMessage(WM_CANCELMODE);
    EXPECT_EQ(ScreenRectOf(&bar), place);
    EXPECT_EQ(WorkArea().top, place.bottom);
    EXPECT_EQ(::GetCapture(), nullptr);
}

TEST_F(CompanionFramesTest, ADesktopBarMakesWayForAProgramOnTheWholeScreen) {
    AppBar bar;
    bar.SetSide(ABE_TOP);
    bar.SetAlwaysOnTop(TRUE);
    for (const bool isThere : {true, false}) {
        bar.SendMessage(ROVA_APPBAR_CALLBACK, ABN_FULLSCREENAPP, isThere);
        EXPECT_NE((bar.GetExStyle() & WS_EX_TOPMOST) != 0, isThere);
    }
    // The taskbar's settings are its own.
    bar.SendMessage(ROVA_APPBAR_CALLBACK, ABN_STATECHANGE);
    EXPECT_EQ((bar.GetExStyle() & WS_EX_TOPMOST) != 0, (bar.GetTaskbarState() & ABS_ALWAYSONTOP) != 0);
}

TEST_F(CompanionFramesTest, ADesktopBarStaysOnTopAsWishedBeforeItExisted) {
    for (const int side : {int{ABE_TOP}, CZavuAppBarWnd::kFloating}) {
        CZavuAppBarWnd bar;
        bar.SetAlwaysOnTop(TRUE);
        bar.CreateEx(WS_EX_TOOLWINDOW, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(), nullptr, 0);
        ASSERT_TRUE(bar.SetSide(side));
        EXPECT_TRUE(bar.GetExStyle() & WS_EX_TOPMOST) << side;
    }
}

}  // namespace
