// What a frame may have besides toolbars and panes: a status bar, a rebar, and a form for its view.

#include "platform/app/controls/Edit.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/drawing/PaintDc.h"
#include "tests/hands/User.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/ReBar.h"
#include "uilib/docking/bars/StatusBar.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/frames/FormView.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/toolbars/ToolBar.h"

#include <gtest/gtest.h>

#include <utility>

namespace {

using namespace docking;

class Frame : public CZavuFrameWnd {
public:
    // The frames in these tests are members and locals whose storage C++ releases, so this last
    // step of window destruction is left empty. An override that deleted the object here would
    // free memory that was never on the heap.
    void PostNcDestroy() override {}
};

class StripsTest : public testing::Test {
protected:
    // The frame is registered as the application's main window before it is created, and docking
    // on all four sides is enabled before a test adds its bars. The pump at the end handles the
    // messages of creation, so that a test starts from a settled window.
    StripsTest() {
        app.m_pMainWnd = &frame;
        frame.Create(nullptr, u"Strips", WS_OVERLAPPEDWINDOW | WS_VISIBLE, CRect(20, 20, 620, 420));
        frame.EnableDocking(CBRS_ALIGN_ANY);
        user::Pump();
    }
    ~StripsTest() override {
        // The main window pointer is cleared first, so the application no longer refers to the
        // frame while it is being destroyed.
        app.m_pMainWnd = nullptr;
        frame.DestroyWindow();
        user::Pump();
    }
    static int HeightOf(const CWnd& window) { return ScreenRectOf(&window).Height(); }

    // Declared before the frame, so it is constructed first and outlives the frame.
    CWinApp app{u"Strips"};
    Frame frame;
};

// ---- panes ----

TEST_F(StripsTest, APaneThatClosesAnotherInAnswerToItsSizeLeavesNoHole) {
    // On its first WM_SIZE after `other` is set, this pane hides the other one before handling its
    // own size. The layout thus changes again while it is being carried out.
    struct Pane : CZavuDockingControlBar {
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
            // The exchange clears `other` before the call below, so a further WM_SIZE that the
            // hiding causes finds null and does not hide the pane a second time.
            if (CZavuDockingControlBar* const closed = message == WM_SIZE ? std::exchange(other, nullptr) : nullptr) {
                closed->ShowControlBar(FALSE);
            }
            return CZavuDockingControlBar::WindowProc(message, wParam, lParam);
        }
        CZavuDockingControlBar* other = nullptr;
    } upper, lower;
    for (const auto& [pane, side] : {std::pair(&upper, CBRS_ALIGN_TOP), std::pair(&lower, CBRS_ALIGN_BOTTOM)}) {
        pane->CreateWithSize(u"Pane", &frame, CSize(100, 80), TRUE, 100, WS_CHILD | WS_VISIBLE | side);
        pane->EnableDocking(CBRS_ALIGN_ANY);
        frame.GetDockManager()->DockControlBar(pane);
    }
    // Set only after both panes are docked. Earlier, the WM_SIZE messages of creation and docking
    // would already have closed the lower pane.
    upper.other = &lower;
    // The width goes from 600 to 500 while the height stays 400, so the pane along the top gets a
    // new size.
    frame.MoveWindow(20, 20, 500, 400);
    EXPECT_FALSE(lower.IsWindowVisible());
    // The strip of the closed bottom pane must return to the client area, which therefore reaches
    // the frame's lower edge again.
    EXPECT_EQ(frame.GetDockManager()->GetClientAreaRect().bottom, ClientRectOf(&frame).bottom);
}

// Builds the same frame three times, adding the status bar before docking is enabled, before the
// panes, or after them, and expects the same rectangles each time. It brings its own application
// and frame for each round, so it does not use the fixture.
TEST(StripOrderTest, PanesLieInsideTheStatusBarWhicheverComesFirst) {
    // The values 0 to 2 also serve as indexes into `places`.
    enum Order { kFirst, kBeforePanes, kLast };
    std::vector<CRect> places[3];
    for (const Order order : {kFirst, kBeforePanes, kLast}) {
        CWinApp app{u"Strips"};
        Frame frame;
        app.m_pMainWnd = &frame;
        frame.Create(nullptr, u"Strips", WS_OVERLAPPEDWINDOW | WS_VISIBLE, CRect(20, 20, 620, 420));
        CZavuStatusBar status;
        const auto makeStatusBar = [&] {
            status.Create(&frame);
            const UINT indicator = 0;
            status.SetIndicators(&indicator, 1);
            frame.AddControlBar(&status);
        };
        if (order == kFirst) {
            makeStatusBar();
        }
        frame.EnableAutoHideBars(CBRS_ALIGN_ANY);
        frame.EnableDocking(CBRS_ALIGN_ANY);
        if (order == kBeforePanes) {
            makeStatusBar();
        }
        CZavuDockingControlBar panes[3];
        const DWORD sides[] = {CBRS_ALIGN_LEFT, CBRS_ALIGN_BOTTOM, CBRS_ALIGN_RIGHT};
        for (const int index : {0, 1, 2}) {
            CZavuDockingControlBar& pane = panes[index];
            pane.CreateWithSize(u"Pane", &frame, CSize(100, 80), TRUE, static_cast<UINT>(100 + index),
                                WS_CHILD | WS_VISIBLE | sides[index]);
            pane.EnableDocking(CBRS_ALIGN_ANY);
            frame.GetDockManager()->DockControlBar(&pane);
            // The left and bottom panes go into auto-hide and the right one stays docked, so the
            // comparison covers both kinds of strip.
            if (index < 2) {
                pane.ToggleAutoHide();
            }
        }
        if (order == kLast) {
            makeStatusBar();
        }
        frame.RecalcLayout();
        user::Pump();
        const CRect client = ToScreen(&frame, ClientRectOf(&frame));
        EXPECT_EQ(ScreenRectOf(&status).Width(), client.Width());
        EXPECT_EQ(ScreenRectOf(&status).bottom, client.bottom);
        for (const CWnd* const bar : frame.GetDockManager()->GetBars()) {
            // Bars that are hidden or have no area take no place in the layout and are not
            // compared.
            if (bar->IsWindowVisible() && !ScreenRectOf(bar).IsRectEmpty()) {
                places[order].push_back(ScreenRectOf(bar));
            }
        }
        app.m_pMainWnd = nullptr;
        frame.DestroyWindow();
        user::Pump();
    }
    for (std::vector<CRect>& each : places) {
        // The order in which the manager lists its bars is not under test, so the rectangles are
        // sorted by top and then left. Screen coordinates can be compared between rounds because
        // each frame is created at the same place.
        std::ranges::sort(each, {}, [](const CRect& rect) { return std::pair(rect.top, rect.left); });
        EXPECT_EQ(each, places[0]);
    }
}

// ---- the status bar ----

TEST_F(StripsTest, AStatusBarShowsMessagesIndicatorsAndProgress) {
    CZavuStatusBar bar;
    const UINT indicators[] = {0, ID_INDICATOR_CAPS, ID_INDICATOR_NUM};
    ASSERT_TRUE(bar.Create(&frame) && bar.SetIndicators(indicators, 3));
    frame.RecalcLayout();
    EXPECT_EQ(ScreenRectOf(&bar).bottom, ToScreen(&frame, ClientRectOf(&frame)).bottom);
    frame.SetMessageText(u"Ready to go");
    EXPECT_EQ(bar.GetPaneText(0), u"Ready to go");
    EXPECT_EQ(bar.GetPaneText(1), u"CAP");
    // Runs the update handlers at once instead of waiting for idle time. The caps lock pane is
    // expected to come out disabled, which presumes that the key is not toggled on.
    bar.SendMessage(WM_IDLEUPDATECMDUI, TRUE);
    EXPECT_TRUE(bar.GetPaneStyle(1) & CZavuStatusBarState::kDisabled);

    CRect first;
    CRect caps;
    bar.GetItemRect(0, &first);
    bar.GetItemRect(1, &caps);
    // The frame is 600 wide, and the first pane takes what the two indicators leave.
    EXPECT_GT(first.Width(), 350);
    EXPECT_GE(caps.left, first.right);
    ASSERT_TRUE(bar.EnablePaneProgressBar(0, 4, FALSE, RGB(255, 0, 0)));
    EXPECT_TRUE(bar.SetPaneProgress(0, 2));
    bar.RedrawWindow();
    const CClientDC dc(&bar);
    // Progress 2 of 4 fills half the pane, so the point at one quarter is red and the one at three
    // quarters is not.
    EXPECT_EQ(dc.GetPixel(first.left + first.Width() / 4, first.CenterPoint().y), RGB(255, 0, 0));
    EXPECT_NE(dc.GetPixel(first.left + first.Width() * 3 / 4, first.CenterPoint().y), RGB(255, 0, 0));
    // Progress was enabled for pane 0 only, so pane 1 refuses it. Index 3 is one past the last of
    // the three panes.
    EXPECT_FALSE(bar.SetPaneProgress(1, 2));
    EXPECT_FALSE(bar.SetPaneText(3, u"nowhere"));

    CRect extended;
    EXPECT_FALSE(bar.GetExtendedArea(extended));
    bar.SetExtendedPanes(1);
    EXPECT_TRUE(bar.GetExtendedArea(extended));
    // With one pane left outside it, the extended area starts where pane 1 starts.
    EXPECT_EQ(extended.left, caps.left);
}

TEST_F(StripsTest, StatusPanesShowWhatTheirUpdateHandlersSay) {
    constexpr UINT kPage = 2000;
    struct Handler : Frame {
        BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override {
            // `extra` is a CCmdUI only for this notification, so the casts below must stay behind
            // this check.
            if (id != kPage || code != CN_UPDATE_COMMAND_UI) {
                return Frame::OnCmdMsg(id, code, extra, info);
            }
            static_cast<CCmdUI*>(extra)->SetText(u"Page 12 of 300");
            static_cast<CCmdUI*>(extra)->SetCheck(isChecked);
            return TRUE;
        }
        bool isChecked = true;
    } own;
    own.Create(nullptr, u"Own", WS_OVERLAPPEDWINDOW | WS_VISIBLE, CRect(100, 50, 500, 300));
    CZavuStatusBar bar;
    const UINT indicators[] = {0, 0};
    // Pane 1 starts with width 0 and the command id that the handler answers, so its text, style
    // and width come from the update.
    ASSERT_TRUE(bar.Create(&own) && bar.SetIndicators(indicators, 2) && bar.SetPaneInfo(1, kPage, 0, 0));
    own.RecalcLayout();
    const auto width = [&bar] {
        CRect place;
        bar.GetItemRect(1, &place);
        return place.Width();
    };
    const int empty = width();
    for (const bool isChecked : {true, false}) {
        own.isChecked = isChecked;
        bar.SendMessage(WM_IDLEUPDATECMDUI, TRUE);
        EXPECT_EQ(bar.GetPaneText(bar.CommandToIndex(kPage)), u"Page 12 of 300");
        EXPECT_EQ((bar.GetPaneStyle(1) & CZavuStatusBarState::kPopOut) != 0, isChecked);
    }
    // The pane has grown to fit the text that the handler gave it.
    EXPECT_GT(width(), empty + 40);
    EXPECT_EQ(bar.CommandToIndex(kPage + 1), -1);

    // A block has the full colour in every font.
    ASSERT_TRUE(bar.SetPaneText(1, u"\u2588") && bar.SetPaneTextColor(1, RGB(255, 0, 0)));
    bar.RedrawWindow();
    const CClientDC dc(&bar);
    int red = 0;
    for (int x = 0; x < ClientRectOf(&bar).right; ++x) {
        for (int y = 0; y < ClientRectOf(&bar).bottom; ++y) {
            red += dc.GetPixel(x, y) == RGB(255, 0, 0);
        }
    }
    EXPECT_GT(red, 20);
    own.DestroyWindow();
}

TEST_F(StripsTest, AStatusBarsCornerSizesTheFrame) {
    for (const bool isMirrored : {false, true}) {
        Frame own;
        own.CreateEx(isMirrored ? WS_EX_LAYOUTRTL : 0, nullptr, u"Own", WS_OVERLAPPEDWINDOW | WS_VISIBLE,
                     CRect(100, 50, 500, 300), nullptr, 0);
        CZavuStatusBar bar;
        ASSERT_TRUE(bar.Create(&own));
        own.RecalcLayout();
        user::Pump();
        const CRect before = ScreenRectOf(&own);
        const CRect place = ScreenRectOf(&bar);
        // The grip lies 3 pixels inside the lower outer corner, which is the left one in a
        // mirrored frame.
        const CPoint grip(isMirrored ? place.left + 3 : place.right - 3, place.bottom - 3);
        // The drag goes outwards in both cases, so the frame grows by 40 across and 30 down.
        const CSize step(isMirrored ? -40 : 40, 30);
        // The press starts a loop that reads the rest.
        user::Queue(own, desktop::MouseInput{grip, desktop::MouseButton::None, false});
        user::Queue(own, desktop::MouseInput{grip, desktop::MouseButton::Left, true});
        user::Queue(own, desktop::MouseInput{grip + step, desktop::MouseButton::None, false});
        user::Send(own, desktop::MouseInput{grip + step, desktop::MouseButton::Left, false});
        const CRect after = ScreenRectOf(&own);
        // Only the dragged side may move: plain, the right edge goes from 500 to 540 and the left
        // stays at 100; mirrored, the left goes from 100 to 60 and the right stays at 500.
        EXPECT_NEAR(after.left - before.left, isMirrored ? step.cx : 0, 1);
        EXPECT_NEAR(after.right - before.right, isMirrored ? 0 : step.cx, 1);
        EXPECT_EQ(after.bottom - before.bottom, step.cy);
        own.DestroyWindow();
    }
}

// ---- the rebar ----

TEST_F(StripsTest, ARebarPlacesItsBandsAndTellsOfThem) {
    CZavuToolBar first;
    CZavuToolBar second;
    CZavuReBar rebar;
    ASSERT_TRUE(rebar.Create(&frame));
    for (CZavuToolBar* const bar : {&first, &second}) {
        bar->Create(&frame, WS_CHILD | WS_VISIBLE | CBRS_ALIGN_TOP, bar == &first ? 300 : 301);
        bar->InsertButtonCopy(CZavuToolbarButton(1, -1, u"Some text"));
        bar->SetToolBarBtnText(0, u"Some text", TRUE, FALSE);
    }
    ASSERT_TRUE(rebar.AddBar(&first) && rebar.AddBar(&second));
    frame.RecalcLayout();
    EXPECT_EQ(ScreenRectOf(&first).top, ScreenRectOf(&second).top);
    EXPECT_GE(ScreenRectOf(&second).left, ScreenRectOf(&first).right);
    const int oneRow = HeightOf(rebar);
    EXPECT_GT(oneRow, HeightOf(first));

    // The bar's band follows what the bar needs.
    const int width = ScreenRectOf(&first).Width();
    first.InsertButtonCopy(*first.GetButton(0));
    first.RecalcLayout();
    EXPECT_GT(ScreenRectOf(&first).Width(), width + 20);

    REBARBANDINFO band{};
    band.fMask = RBBIM_STYLE;
    // A break makes the band start a new row. Set on band 1, it moves the second toolbar below the
    // first; index 2 does not exist and is refused.
    band.fStyle = RBBS_BREAK;
    EXPECT_TRUE(rebar.SendMessage(RB_SETBANDINFO, 1, reinterpret_cast<LPARAM>(&band)));
    EXPECT_FALSE(rebar.SendMessage(RB_SETBANDINFO, 2, reinterpret_cast<LPARAM>(&band)));
    EXPECT_EQ(rebar.SendMessage(RB_GETROWCOUNT), 2);
    EXPECT_GE(ScreenRectOf(&second).top, ScreenRectOf(&first).bottom);
    EXPECT_GT(HeightOf(rebar), oneRow + 10);

    const int twoRows = HeightOf(rebar);
    // The mask now names the id alone, so the style still in the structure is not applied again.
    band.fMask = RBBIM_ID;
    band.wID = 7;
    rebar.SendMessage(RB_SETBANDINFO, 1, reinterpret_cast<LPARAM>(&band));
    EXPECT_EQ(rebar.SendMessage(RB_IDTOINDEX, 7), 1);
    EXPECT_EQ(rebar.SendMessage(RB_IDTOINDEX, 8), -1);
    // Hiding the band hides its toolbar and gives up its row; showing it brings both back, with
    // the break still in force.
    for (const bool isShown : {false, true}) {
        EXPECT_TRUE(rebar.SendMessage(RB_SHOWBAND, 1, isShown));
        EXPECT_EQ(second.IsWindowVisible() != FALSE, isShown);
        EXPECT_EQ(HeightOf(rebar), isShown ? twoRows : oneRow);
    }

    EXPECT_EQ(frame.GetControlBar(301), &second);
    CZavuBarList bars;
    frame.GetDockManager()->GetControlBarList(bars, FALSE);
    // The frame finds the toolbar by its id, yet the manager's list leaves out bars held in a
    // rebar until IncludeReBarBands is called.
    EXPECT_FALSE(bars.Contains(&second));
    frame.GetDockManager()->IncludeReBarBands();
    frame.GetDockManager()->GetControlBarList(bars, FALSE);
    EXPECT_TRUE(bars.Contains(&second));

    EXPECT_TRUE(rebar.SendMessage(RB_DELETEBAND, 0));
    EXPECT_EQ(rebar.SendMessage(RB_GETBANDCOUNT), 1);
    EXPECT_FALSE(first.IsWindowVisible());
    // The remaining band moves to index 0 and keeps its id 7. It needs one row only, as a break on
    // the first band adds none.
    EXPECT_EQ(HeightOf(rebar), oneRow);
    EXPECT_EQ(rebar.SendMessage(RB_IDTOINDEX, 7), 0);
}

TEST_F(StripsTest, WhoPressesAButtonInARebarTypesOn) {
    CZavuReBar rebar;
    ASSERT_TRUE(rebar.Create(&frame));
    CZavuToolBar bar;
    bar.Create(&frame, WS_CHILD | WS_VISIBLE | CBRS_ALIGN_TOP, 300);
    bar.InsertButtonCopy(CZavuToolbarButton(1, -1, u"Some text"));
    ASSERT_TRUE(rebar.AddBar(&bar));
    frame.RecalcLayout();
    CEdit text;
    text.Create(WS_CHILD | WS_VISIBLE, CRect(0, 100, 200, 130), &frame, 77);
    text.SetFocus();
    user::Type(u"nor");
    // The click falls between two halves of a word. If the toolbar or rebar kept the focus, the
    // edit would hold only "nor".
    user::Click(bar, bar.GetButton(0)->rect.CenterPoint());
    user::Type(u"thern");
    EXPECT_EQ(TextOf(&text), u"northern");
}

// ---- the form view ----

TEST_F(StripsTest, AFormScrollsWhenItIsSmallAndStretchesWhenItIsLarge) {
    auto* const view = new CZavuFormView(100);  // deletes itself
    ASSERT_TRUE(view->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(0, 0, 150, 100), &frame, 77));
    view->OnInitialUpdate();
    // Control 1 keeps its place and widens with the view; control 2 keeps its size and moves with
    // the lower right corner.
    ASSERT_TRUE(view->GetLayout().AddAnchor(1, CZavuStaticLayout::None, CZavuStaticLayout::Horizontal));
    ASSERT_TRUE(view->GetLayout().AddAnchor(2, CZavuStaticLayout::Both, CZavuStaticLayout::None));
    // Positions are relative to the view's client area, so they change as the view scrolls. The
    // two taken before scrolling are the reference for all later checks.
    const auto place = [view](int id) {
        CRect rect = ScreenRectOf(view->GetDlgItem(id));
        view->ScreenToClient(&rect);
        return rect;
    };
    const CRect edit = place(1);
    const CRect button = place(2);
    // The view is created 100 high, so the button starts out of sight and there is something to
    // scroll to.
    EXPECT_GT(button.top, 100);
    view->SendMessage(WM_VSCROLL, SB_BOTTOM);
    const CPoint scrolled = view->GetScrollPosition();
    EXPECT_GT(scrolled.y, 50);
    EXPECT_EQ(place(2).top, button.top - scrolled.y);
    // A new layout leaves everything where it was scrolled to.
    view->GetLayout().AdjustLayout();
    EXPECT_EQ(place(2).top, button.top - scrolled.y);

    const CSize whole = view->GetTotalSize();
    // The view is now 100 wider and 60 higher than the whole form. Nothing is left to scroll, so
    // the position returns to zero; the edit gains 100 in width, and the button moves by 100 and
    // 60 from its unscrolled place.
    view->MoveWindow(0, 0, whole.cx + 100, whole.cy + 60);
    EXPECT_EQ(view->GetScrollPosition(), CPoint(0, 0));
    EXPECT_EQ(place(1), CRect(edit.TopLeft(), edit.Size() + CSize(100, 0)));
    EXPECT_EQ(place(2).TopLeft(), button.TopLeft() + CSize(100, 60));
}

}  // namespace
