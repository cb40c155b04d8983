// Sliders, spin buttons and progress bars.

#include <algorithm>

#include "platform/app/controls/Edit.h"
#include "tests/uilib/controls/Host.h"
#include "uilib/controls/ranges/ProgressChunk.h"
#include "uilib/controls/ranges/ProgressCtrl.h"
#include "uilib/controls/ranges/SliderCtrl.h"
#include "uilib/controls/ranges/SpinButtonCtrl.h"
#include "uilib/foundation/GlobalData.h"

namespace {

/// Notes what it is asked to draw.
class WatchingLook : public CZavuVisualManager {
    DECLARE_DYNCREATE(WatchingLook)

public:
    void OnDrawSliderCtrlTicks(CDC*, CZavuSliderState*, CRect rect, BOOL vertical, BOOL, BOOL) override {
        ticks.push_back(vertical ? rect.top : rect.left);
    }
    void OnDrawSliderCtrlThumb(CDC*, CZavuSliderState*, CRect, BOOL highlighted, BOOL pressed, BOOL, BOOL, BOOL, BOOL,
                               BOOL) override {
        thumb = {highlighted, pressed};
    }
    void OnDrawSpinButtons(CDC*, CRect rect, int stateBits, BOOL, CZavuSpinButtonCtrl*) override {
        spinRect = rect;
        spinState = stateBits;
    }
    static inline std::vector<int> ticks;
    static inline std::pair<BOOL, BOOL> thumb;
    static inline CRect spinRect;
    static inline int spinState = 0;
};
IMPLEMENT_DYNCREATE(WatchingLook, CZavuVisualManager)

class RangesTest : public testing::Test {
protected:
    RangesTest() { CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(WatchingLook)); }
    ~RangesTest() override { CZavuVisualManager::SetManagerClass(nullptr); }
    Host host;
};

TEST_F(RangesTest, SliderDrawsEveryTick) {
    for (const DWORD style : {TBS_HORZ, TBS_VERT}) {
        CZavuSliderCtrl slider;
        slider.Create(WS_CHILD | WS_VISIBLE | TBS_AUTOTICKS | style, CRect(0, 0, 200, 200), &host, 1);
        slider.SetRange(0, 20);
        slider.SetTicFreq(5);
        WatchingLook::ticks.clear();
        slider.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
        std::vector<int> ticks = WatchingLook::ticks;
        std::ranges::sort(ticks);
        ASSERT_EQ(ticks.size(), 5u);
        // The thumb points at them.
        for (int index = 0; index < 5; ++index) {
            slider.SetPos(5 * index);
            CRect thumb;
            slider.GetThumbRect(&thumb);
            EXPECT_EQ(ticks[static_cast<std::size_t>(index)],
                      style == TBS_VERT ? thumb.CenterPoint().y : thumb.CenterPoint().x);
        }
    }
}

TEST_F(RangesTest, SliderFollowsItsThumb) {
    CZavuSliderCtrl slider;
    slider.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 200, 40), &host, 1);
    slider.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    slider.SetPos(50);
    CRect thumb;
    slider.GetThumbRect(&thumb);
    user::Mouse(slider, thumb.CenterPoint());
    EXPECT_EQ(WatchingLook::thumb, std::pair(TRUE, FALSE));
    user::Mouse(host, CPoint(100, 200));
    EXPECT_EQ(WatchingLook::thumb, std::pair(FALSE, FALSE));
    user::Press(slider, thumb.CenterPoint());
    EXPECT_TRUE(WatchingLook::thumb.second);
    user::Release(slider, CPoint(1000, 10));
    slider.UpdateWindow();
    EXPECT_EQ(slider.GetPos(), slider.GetRangeMax());
    // With the keyboard it looks as if it were under the mouse.
    EXPECT_EQ(WatchingLook::thumb, std::pair(TRUE, FALSE));
}

TEST_F(RangesTest, SliderMarksItsSelection) {
    CZavuSliderCtrl slider;
    slider.Create(WS_CHILD | TBS_AUTOTICKS | TBS_ENABLESELRANGE, CRect(0, 0, 200, 40), &host, 1);
    slider.SetRange(0, 100);
    slider.SetTicFreq(10);
    EXPECT_TRUE(slider.GetSelectionRect().IsRectEmpty());
    slider.SetSelection(22, 48);
    // Widened to the ticks at 20 and 50.
    EXPECT_EQ(slider.GetSelectionRect().left, slider.GetTicPos(1) + 1);
    EXPECT_EQ(slider.GetSelectionRect().right, slider.GetTicPos(4));
}

TEST_F(RangesTest, TheMarksOfARangeAreAlikeOnAllSides) {
    const CRect place(10, 10, 17, 17);
    for (const BOOL isStart : {TRUE, FALSE}) {
        for (const BOOL isVertical : {TRUE, FALSE}) {
            for (const BOOL isTopLeft : {TRUE, FALSE}) {
                Canvas canvas;
                CZavuVisualManager::GetInstance()->OnDrawSliderCtrlArrowThumb(&canvas, nullptr, place, isStart,
                                                                              isVertical, isTopLeft, FALSE);
                EXPECT_EQ(canvas.CountOther(place), 7 * 8 / 2) << isStart << isVertical << isTopLeft;
                EXPECT_EQ(canvas.CountOther(CRect(0, 0, 40, 40)), 7 * 8 / 2) << isStart << isVertical << isTopLeft;
            }
        }
    }
}

TEST_F(RangesTest, OneLineIsBetweenANumberAndItsArrows) {
    for (const DWORD layout : {DWORD{0}, WS_EX_LAYOUTRTL}) {
        for (const DWORD side : {UDS_ALIGNRIGHT, UDS_ALIGNLEFT}) {
            CEdit edit;
            edit.CreateEx(layout, u"Edit", nullptr, WS_CHILD | WS_VISIBLE | WS_BORDER, CRect(0, 0, 80, 24), &host, 1);
            CZavuSpinButtonCtrl spin;
            spin.Create(WS_CHILD | WS_VISIBLE | side, CRect(0, 0, 20, 24), &host, 2);
            spin.ModifyStyleEx(0, layout);
            spin.SetBuddy(&edit);
            spin.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
            CRect inside;
            spin.GetClientRect(&inside);
            inside.DeflateRect(1, 1);
            // It is the border of the edit, up to which the arrows reach. Only the control itself is mirrored.
            const bool isBehind = (side == UDS_ALIGNRIGHT) == (layout == 0);
            isBehind ? --inside.left : ++inside.right;
            EXPECT_EQ(WatchingLook::spinRect, inside) << side << ' ' << layout;
        }
    }
}

TEST_F(RangesTest, SpinButtonShowsItsHalves) {
    enum { kUpPressed = 1, kDownPressed = 2, kUpHot = 4, kDownHot = 8, kDisabled = 16 };
    CEdit edit;
    edit.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 80, 24), &host, 1);
    CZavuSpinButtonCtrl spin;
    spin.Create(WS_CHILD | WS_VISIBLE | UDS_ALIGNRIGHT | UDS_SETBUDDYINT, CRect(0, 0, 20, 24), &host, 2);
    spin.SetBuddy(&edit);
    spin.SetRange(0, 10);
    spin.SetPos(5);
    spin.RedrawWindow();
    CRect client;
    spin.GetClientRect(&client);
    spin.UpdateWindow();
    EXPECT_EQ(WatchingLook::spinRect, client);
    spin.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    client.DeflateRect(1, 1);
    EXPECT_EQ(WatchingLook::spinRect, client);

    const CPoint up = user::ArrowOf(spin, true);
    const CPoint down = user::ArrowOf(spin, false);
    user::Mouse(spin, up);
    EXPECT_EQ(WatchingLook::spinState, kUpHot);
    user::Press(spin, up);
    EXPECT_EQ(spin.GetPos(), 6);
    user::Mouse(spin, down);
    EXPECT_EQ(WatchingLook::spinState, kDownHot | kDownPressed);
    user::Release(spin, down);
    spin.EnableWindow(FALSE);
    spin.UpdateWindow();
    EXPECT_EQ(WatchingLook::spinState, kDisabled);
}

TEST(ProgressChunkTest, FillsItsShare) {
    constexpr int kMost = std::numeric_limits<int>::max();
    const CRect bar(10, 10, 110, 20);
    const CRect none(0, 0, 0, 0);
    const struct {
        ProgressState state;
        CRect chunk;
    } kCases[] = {
        {{0, 100, 0}, none},
        {{0, 100, 30}, CRect(10, 10, 40, 20)},
        {{50, 50, 50}, none},
        {{0, 100, 500}, bar},
        {{-kMost, kMost, 0}, CRect(10, 10, 60, 20)},
        {{0, 100, 50, false, true}, CRect(10, 15, 110, 20)},
        // A block comes in on the left and goes out on the right.
        {{0, 100, 0, true}, none},
        {{0, 100, 50, true}, CRect(60, 10, 76, 20)},
        {{0, 100, 100, true}, none},
    };
    for (const auto& [state, chunk] : kCases) {
        EXPECT_EQ(ProgressChunk(bar, state), chunk) << state.position;
    }
}

TEST_F(RangesTest, ProgressIsSeenAtOnce) {
    CZavuVisualManager::SetManagerClass(nullptr);
    CZavuProgressCtrl bar;
    bar.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 100, 20), &host, 1);
    CClientDC screen(&bar);
    const COLORREF done = GlobalData().clrHilite;
    bar.SetPos(60);
    EXPECT_EQ(screen.GetPixel(50, 10), done);
    bar.SetPos(0);
    EXPECT_EQ(screen.GetPixel(50, 10), Host::kGround);

    // Without an end in sight a block runs through it, again and again.
    bar.ModifyStyle(0, PBS_MARQUEE);
    bar.SetMarquee(TRUE, 0);
    constexpr WPARAM kStep = 1001;
    for (int round = 0; round < 2; ++round) {
        bool wasSeen = false;
        for (int step = 0; step < 101; ++step) {
            bar.SendMessage(WM_TIMER, kStep);
            wasSeen |= screen.GetPixel(50, 10) == done;
        }
        EXPECT_TRUE(wasSeen);
        EXPECT_EQ(screen.GetPixel(50, 10), Host::kGround);
    }
}

TEST(SpinButtons, TheUpperOneReachesToTheLowerOne) {
    Canvas canvas(20, 23, RGB(255, 0, 255));
    CZavuVisualManager::GetInstance()->OnDrawSpinButtons(&canvas, CRect(0, 0, 20, 23), 0, FALSE, nullptr);
    EXPECT_EQ(canvas.GetPixel(3, 11), GlobalData().clrBarShadow);
    EXPECT_EQ(canvas.GetPixel(3, 13), GlobalData().clrBarHilite);
}

}  // namespace
