/*
 * Checks how a frame draws its caption and answers the mouse there, above all when a visual
 * manager takes over the drawing. Most tests choose a look through the fixture, send or queue
 * input and then read back pixels, hit codes or the state of the window. The look is shared by the
 * whole program, so the fixture takes it back when a test ends. Points come in screen, window and
 * client coordinates, and much of the arithmetic turns one into another.
 */
#include "tests/hands/Keyboard.h"
#include "tests/uilib/frames/Workspace.h"
#include "uilib/controls/shadow/ShadowSideWnd.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"

namespace {

using namespace docking;
using namespace user;
using Button = CZavuFrameCaptionButton;

// Paints all of the frame outside the client area in one colour, so that a single pixel tells
// whether this look or another drew it.
class FrameDrawingLook : public CZavuVisualManager {
    // The look is handed over as a runtime class, so it must be possible to create an object from
    // that alone.
    DECLARE_DYNCREATE(FrameDrawingLook)

public:
    static constexpr COLORREF kPaint = RGB(10, 120, 60);

    BOOL IsOwnerDrawFrameCaption() override { return TRUE; }
    BOOL IsCustomFrameBorders() override { return TRUE; }
    BOOL OnNcPaintFrame(CWnd* window, const CObList&, CRect) override {
        CWindowDC dc(window);
        // The device context covers the whole window with its origin at the window's corner, so
        // the client area is cut out in window coordinates before the fill.
        dc.ExcludeClipRect(ClientRectInWindow(window));
        dc.FillSolidRect(CRect(CPoint(), ScreenRectOf(window).Size()), kPaint);
        return TRUE;
    }
};
IMPLEMENT_DYNCREATE(FrameDrawingLook, CZavuVisualManager)

class CaptionTest : public Workspace {
protected:
    ~CaptionTest() override { CZavuVisualManager::SetManagerClass(nullptr); }

    void ChooseLook(CRuntimeClass* look = RUNTIME_CLASS(FrameDrawingLook)) {
        CZavuVisualManager::SetManagerClass(look);
        Pump();
    }
    /// In the frame's client coordinates.
    CPoint ButtonPlace(UINT hitCode) const {
        // The button's rectangle is in window coordinates, so the offset of the client area is
        // taken off. With the client at (3, 26), the point (690, 12) becomes (687, -14): above the
        // client area, hence negative. The button must exist, as the result is not checked for
        // null.
        return frame->GetFrameImpl().FindCaptionButton(hitCode)->GetRect().CenterPoint() -
               CSize(ClientRectInWindow(frame).TopLeft());
    }
};

TEST_F(CaptionTest, TheLookDrawsFrameAndChildrenUntilItIsReplaced) {
    Open(u"a");
    const CRect usual = ClientRectInWindow(frame);
    frame->SetIcon(::LoadIcon(nullptr, IDI_INFORMATION), FALSE);
    ChooseLook();
    EXPECT_EQ(ClientRectInWindow(frame).TopLeft(), CPoint(3, 3 + ::GetSystemMetrics(SM_CYCAPTION)));
    for (CWnd* const window : std::initializer_list<CWnd*>{frame, Child(u"a")}) {
        // The point lies in the caption, and the child is asked too, since the look has to draw
        // both.
        EXPECT_EQ(CWindowDC(window).GetPixel(100, 10), FrameDrawingLook::kPaint);
    }
    // The hit test takes screen coordinates, so the offsets are added to the corner of the frame.
    // The one at x = 1 falls into the border, which is 3 wide.
    const CPoint corner = ScreenRectOf(frame).TopLeft();
    for (const auto& [offset, hitCode] : {std::pair<CSize, LRESULT>{{8, 12}, HTSYSMENU},
                                          {{200, 12}, HTCAPTION},
                                          {{1, 200}, HTLEFT},
                                          {{690, 12}, Button::kClose}}) {
        EXPECT_EQ(frame->SendMessage(WM_NCHITTEST, 0, MAKELPARAM(corner.x + offset.cx, corner.y + offset.cy)), hitCode);
    }
    ChooseLook(nullptr);
    EXPECT_EQ(ClientRectInWindow(frame), usual);
    EXPECT_EQ(frame->GetFrameImpl().GetShadow(), nullptr);
    EXPECT_NE(CWindowDC(Child(u"a")).GetPixel(100, 10), FrameDrawingLook::kPaint);
}

TEST_F(CaptionTest, OfTwoFramesTheActiveOneLooksSoAlsoAfterALookAtAnotherProgram) {
    ChooseLook(RUNTIME_CLASS(CZavuVisualManager2007));
    auto* const second = new CZavuMDIFrameWnd;
    second->Create(nullptr, u"More letters", WS_OVERLAPPEDWINDOW, CRect(30, 30, 730, 530));
    second->ShowWindow(SW_SHOW);
    Pump();
    const auto expectActive = [&](const CWnd* active) {
        for (const CWnd* const window : std::initializer_list<CWnd*>{frame, second}) {
            EXPECT_EQ(CZavuVisualManager::GetInstance()->IsWindowActive(window) != FALSE, window == active);
        }
    };
    expectActive(second);
    // Focus goes away and comes back twice: first to the frame that had it, then to the other. In
    // between neither may look active.
    for (CWnd* const back : std::initializer_list<CWnd*>{second, frame}) {
        Send(::GetActiveWindow(), desktop::FocusChanged{false, false});
        expectActive(nullptr);
        Send(*back, desktop::FocusChanged{true, false});
        expectActive(back);
    }
    second->DestroyWindow();
}

TEST_F(CaptionTest, ButtonsShowWhatTheyDo) {
    EXPECT_EQ(Button(Button::kMinimize).GetIconID(FALSE), CZavuMenuImages::kMinimize);
    EXPECT_EQ(Button(Button::kMaximize).GetIconID(FALSE), CZavuMenuImages::kMaximize);
    EXPECT_EQ(Button(Button::kMaximize).GetIconID(FALSE, TRUE), CZavuMenuImages::kRestore);
}

TEST_F(CaptionTest, ButtonsActOnlyWhenReleasedOverThem) {
    ChooseLook();
    const CRect normal = ScreenRectOf(frame);
    // Pressed on the button but released elsewhere, which must do nothing and must also give up
    // the mouse capture.
    Press(*frame, ButtonPlace(Button::kMaximize));
    Mouse(*frame, CPoint(100, 100));
    Release(*frame, CPoint(100, 100));
    EXPECT_FALSE(frame->IsZoomed());
    EXPECT_EQ(::GetCapture(), nullptr);
    Click(*frame, ButtonPlace(Button::kMaximize));
    ASSERT_TRUE(frame->IsZoomed());
    EXPECT_EQ(ScreenRectOf(frame), CZavuGlobalUtils::GetWorkArea(normal.TopLeft()));
    // A maximized frame has no side border, so its client area starts at x = 0, right below the
    // caption.
    EXPECT_EQ(ClientRectInWindow(frame).TopLeft(), CPoint(0, ::GetSystemMetrics(SM_CYCAPTION)));
    // The same button now restores. Its place is worked out anew, because the frame has changed
    // its size.
    Click(*frame, ButtonPlace(Button::kMaximize));
    EXPECT_EQ(ScreenRectOf(frame), normal);
}

TEST_F(CaptionTest, TheOtherMouseButtonOpensItsMenu) {
    ChooseLook();
    const CPoint caption = ScreenRectOf(frame).TopLeft() + CSize(200, 12);
    // All input is queued before Pump, because the open menu waits for its choice while Pump is
    // still running. X then picks the entry that maximizes.
    for (const bool pressed : {true, false}) {
        Queue(*frame, desktop::MouseInput{caption, desktop::MouseButton::Right, pressed});
    }
    for (const bool pressed : {true, false}) {
        Queue(*frame, hands::Key('X', pressed));
    }
    Queue(*frame, hands::KeyDown(VK_ESCAPE));
    Pump();
    EXPECT_TRUE(frame->IsZoomed());
}

TEST_F(CaptionTest, ItsMenuOpensOnceForAClick) {
    ChooseLook();
    const CPoint caption = ScreenRectOf(frame).TopLeft() + CSize(200, 12);
    for (const bool pressed : {true, false}) {
        Queue(*frame, desktop::MouseInput{caption, desktop::MouseButton::Right, pressed});
    }
    Queue(*frame, hands::KeyDown(VK_ESCAPE));
    Queue(*frame, hands::KeyUp(VK_PAUSE));
    // A menu that came up again would wait for a choice: this one closes the frame.
    Queue(*frame, hands::KeyDown('C'));
    Pump();
    EXPECT_TRUE(::IsWindow(frame->m_hWnd));
}

TEST_F(CaptionTest, OnlyAnIconTakesItsPlaceFromTheCaption) {
    ChooseLook();
    const CPoint corner = ScreenRectOf(frame).TopLeft() + CSize(8, 12);
    const auto hit = [&] { return frame->SendMessage(WM_NCHITTEST, 0, MAKELPARAM(corner.x, corner.y)); };
    // The same point is part of the caption as long as there is no icon to click on.
    EXPECT_EQ(hit(), HTCAPTION);
    frame->SetIcon(::LoadIcon(nullptr, IDI_INFORMATION), FALSE);
    EXPECT_EQ(hit(), HTSYSMENU);
}

TEST_F(CaptionTest, TheShadowFollowsItsOwnerAndIsItsBorder) {
    CZavuShadowManager shadow(frame, TRUE);
    if (!shadow.Create(CSize(4, 4))) {
        GTEST_SKIP() << "no translucent windows here";
    }
    shadow.UpdatePosition();
    const CZavuShadowSideWnd& top = *shadow.GetSide(CZavuShadowManager::Top);
    const CRect place = ScreenRectOf(&top);
    // The frame spans 20 to 720 across and starts at 20 from the top. The strip is 4 high and
    // reaches 4 beyond each side, which gives 16 to 724.
    EXPECT_EQ(place, CRect(16, 16, 724, 20));
    for (const auto& [x, hitCode] :
         {std::pair<int, UINT>{20, HTTOPLEFT}, {21, HTTOP}, {687, HTTOP}, {688, HTTOPRIGHT}, {708, HTNOWHERE}}) {
        EXPECT_EQ(top.HitTest(place.TopLeft() + CSize(x, 1)), hitCode) << x;
    }
    frame->ShowWindow(SW_MAXIMIZE);
    // The shadow is told of each change by this call: it hides while the frame is maximized and
    // returns after the restore.
    shadow.UpdatePosition();
    EXPECT_FALSE(top.IsWindowVisible());
    frame->ShowWindow(SW_RESTORE);
    shadow.UpdatePosition();
    EXPECT_TRUE(top.IsWindowVisible());
    // Showing the shadow again must not take the activation from its owner.
    EXPECT_EQ(CWnd::GetActiveWindow(), frame);
}

}  // namespace
