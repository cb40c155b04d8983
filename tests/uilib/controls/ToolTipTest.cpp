#include "platform/app/controls/Edit.h"
#include "tests/uilib/controls/Host.h"
#include "uilib/controls/tips/InplaceToolTipCtrl.h"
#include "uilib/controls/tips/ToolTipCtrl.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"

namespace {

CRect PlaceOf(const CWnd& window) {
    CRect place;
    window.GetWindowRect(&place);
    return place;
}

bool IsInside(const CRect& inner, const CRect& outer) {
    CRect common;
    return common.IntersectRect(&inner, &outer) && common == inner;
}

class ToolTipTest : public testing::Test {
protected:
    /// The tip appears at once, as if the mouse had rested.
    void Show(CZavuToolTipCtrl& tip, LPCTSTR text) {
        if (!tip.m_hWnd) {
            ASSERT_TRUE(tip.Create(&host, TTS_ALWAYSTIP | TTS_NOPREFIX));
        }
        tool = {sizeof tool, TTF_TRACK | TTF_ABSOLUTE, host, 1, {}, nullptr, const_cast<LPTSTR>(text), 0};
        tip.SendMessage(TTM_ADDTOOL, 0, reinterpret_cast<LPARAM>(&tool));
        tip.SendMessage(TTM_TRACKACTIVATE, TRUE, reinterpret_cast<LPARAM>(&tool));
        ASSERT_TRUE(tip.IsWindowVisible());
    }
    void Hide(CZavuToolTipCtrl& tip) { tip.SendMessage(TTM_DELTOOL, 0, reinterpret_cast<LPARAM>(&tool)); }

    Host host;
    TOOLINFO tool{};
};

TEST_F(ToolTipTest, ATipIsAsLargeAsWhatItHolds) {
    CZavuToolTipCtrl tip;
    Show(tip, u"Open");
    CClientDC dc(&tip);
    dc.SelectObject(&GlobalData().fontTooltip);
    const CSize label = dc.GetTextExtent(CString(u"Open"));
    EXPECT_EQ(PlaceOf(tip).Size(), label + CSize(12, 8));
    Hide(tip);

    tip.SetDescription(u"So many words that they do not fit into one line of the greatest width");
    Show(tip, u"Open");
    const CRect described = PlaceOf(tip);
    EXPECT_GT(described.Height(), 3 * label.cy);
    EXPECT_LE(described.Width(), 200 + 12);
    Hide(tip);

    Show(tip, u"Open");
    EXPECT_EQ(PlaceOf(tip).Size(), label + CSize(12, 8)) << "the description was for one time";
}

TEST_F(ToolTipTest, ATipKeepsToTheScreen) {
    const CRect work = CZavuGlobalUtils::GetWorkArea(CPoint(0, 0));
    CZavuToolTipCtrl tip;
    for (const CPoint corner : {CPoint(work.left, work.top), CPoint(work.right - 3, work.top),
                                CPoint(work.left, work.bottom - 3), CPoint(work.right - 3, work.bottom - 3)}) {
        tip.SetDescription(u"It would reach over the edge of the screen from here");
        tip.SetLocation(corner);
        Show(tip, u"At the edge");
        EXPECT_TRUE(IsInside(PlaceOf(tip), work)) << corner.x << ' ' << corner.y;
        Hide(tip);
    }
}

TEST_F(ToolTipTest, ShortLinesStayByTheMouseInTheCorner) {
    const CRect work = CZavuGlobalUtils::GetWorkArea(CPoint(0, 0));
    const CPoint pointer = work.BottomRight() - CSize(60, 10);
    ::SetCursorPos(pointer.x, pointer.y);
    CZavuToolTipCtrl tip;
    ASSERT_TRUE(tip.Create(&host, TTS_ALWAYSTIP | TTS_NOPREFIX));
    tip.SendMessage(TTM_TRACKPOSITION, 0, At(pointer));
    Show(tip, u"Many\nshort\nlines\nthat\nwould\nbe\none\nlong\nline");
    EXPECT_TRUE(IsInside(PlaceOf(tip), work));
    EXPECT_GE(PlaceOf(tip).right, pointer.x - 1);
}

TEST_F(ToolTipTest, TimesHoldUntilOthersAreSet) {
    CZavuToolTipCtrl tip;
    ASSERT_TRUE(tip.Create(&host));
    const int usual = tip.GetDelayTime(TTDT_INITIAL);
    ToolTipParams params;
    params.initialDelay = 1234;
    tip.SetParams(&params);
    EXPECT_EQ(tip.GetDelayTime(TTDT_INITIAL), 1234);
    tip.SetParams(nullptr);
    EXPECT_EQ(tip.GetDelayTime(TTDT_INITIAL), usual);
    params.isBalloon = TRUE;
    tip.SetParams(&params);
    EXPECT_NE(tip.GetStyle() & TTS_BALLOON, 0u);
}

TEST_F(ToolTipTest, WindowsGetTheKindOfTipsThatIsSetUp) {
    constexpr UINT kType = 0x40;
    ToolTipParams params;
    params.maxDescriptionWidth = 321;
    CZavuToolTipManager::SetToolTipClass(kType, RUNTIME_CLASS(CZavuToolTipCtrl), &params);
    CToolTipCtrl* tip = nullptr;
    ASSERT_TRUE(CZavuToolTipManager::CreateToolTip(tip, &host, kType));
    const auto* const own = dynamic_cast<CZavuToolTipCtrl*>(tip);
    ASSERT_TRUE(own);
    EXPECT_EQ(own->GetParams().maxDescriptionWidth, 321);
    CZavuToolTipManager::SetToolTipClass(kType, nullptr);
    ASSERT_TRUE(CZavuToolTipManager::CreateToolTip(tip, &host, kType));
    EXPECT_FALSE(dynamic_cast<CZavuToolTipCtrl*>(tip));
    CZavuToolTipManager::DeleteToolTip(tip);
}

/// Writes down where the mouse was, on the screen.
class Item : public CWnd {
public:
    std::vector<std::pair<UINT, CPoint>> heard;

private:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message >= WM_MOUSEFIRST && message <= WM_MOUSELAST) {
            CPoint point(GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam));
            if (message != WM_MOUSEWHEEL) {
                ClientToScreen(&point);
            }
            heard.emplace_back(message, point);
        }
        return CWnd::WindowProc(message, wParam, lParam);
    }
};

TEST_F(ToolTipTest, ATipOverAnItemLetsTheMouseThrough) {
    Item item;
    ASSERT_TRUE(item.CreateEx(0, nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(30, 40, 90, 60), &host, 1));
    CZavuInplaceToolTipCtrl tip;
    ASSERT_TRUE(tip.Create(&item));
    tip.Track(PlaceOf(item), u"A text that is longer than the item");
    EXPECT_EQ(PlaceOf(tip).TopLeft(), PlaceOf(item).TopLeft());
    EXPECT_GT(PlaceOf(tip).Width(), PlaceOf(item).Width());

    // Beyond the item, where only the tip is.
    const CPoint place(PlaceOf(tip).right - 2, PlaceOf(tip).CenterPoint().y);
    user::Mouse(nullptr, place);
    EXPECT_TRUE(tip.IsWindowVisible());
    user::Wheel(nullptr, place, 1);
    EXPECT_FALSE(tip.IsWindowVisible());
    const std::vector<std::pair<UINT, CPoint>> expected = {
        {WM_MOUSEMOVE, place}, {WM_MOUSEMOVE, place}, {WM_MOUSEWHEEL, place}};
    EXPECT_EQ(item.heard, expected);

    tip.Track(PlaceOf(item), u"A text that is longer than the item");
    EXPECT_FALSE(tip.IsWindowVisible()) << "still the same item";
    tip.Deactivate();
    tip.Track(PlaceOf(item), u"A text that is longer than the item");
    EXPECT_TRUE(tip.IsWindowVisible());
    item.heard.clear();
    user::Click(nullptr, place);
    EXPECT_FALSE(tip.IsWindowVisible());
    EXPECT_EQ(item.heard, (std::vector<std::pair<UINT, CPoint>>{{WM_MOUSEMOVE, place}, {WM_LBUTTONDOWN, place}}));
}

/// Watches the mouse itself while it moves, as a grid does.
class WatchfulItem : public CWnd {
public:
    int left = 0;

private:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == WM_MOUSEMOVE) {
            TrackMouseLeave(this);
        }
        left += message == WM_MOUSELEAVE;
        return CWnd::WindowProc(message, wParam, lParam);
    }
};

TEST_F(ToolTipTest, WhoLeavesATipInOneLeapIsMissedByItsItem) {
    WatchfulItem item;
    ASSERT_TRUE(item.CreateEx(0, nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(30, 40, 90, 60), &host, 1));
    CZavuInplaceToolTipCtrl tip;
    ASSERT_TRUE(tip.Create(&item));
    tip.Track(PlaceOf(item), u"A text that is longer than the item");
    const CPoint middle = PlaceOf(item).CenterPoint();
    ::SetCursorPos(middle.x, middle.y);
    user::Mouse(nullptr, middle);
    item.left = 0;
    user::Send(tip, desktop::MouseLeft{});
    EXPECT_EQ(item.left, 1);
}

TEST_F(ToolTipTest, ATipOverAnItemAtTheEdgeEndsThere) {
    const CRect work = CZavuGlobalUtils::GetWorkArea(CPoint(0, 0));
    CZavuInplaceToolTipCtrl tip;
    ASSERT_TRUE(tip.Create(&host));
    tip.Track(CRect(work.right - 30, 100, work.right, 120), u"A text that is longer than the item");
    EXPECT_EQ(PlaceOf(tip).right, work.right);
    EXPECT_EQ(PlaceOf(tip).top, 100);
    tip.Track(CRect(-50, work.bottom - 10, 40, work.bottom + 10), u"Below");
    EXPECT_TRUE(IsInside(PlaceOf(tip), work));
    CString endless;
    for (int word = 0; word < 400; ++word) {
        endless += u"word ";
    }
    tip.Track(CRect(10, 10, 40, 30), endless);
    EXPECT_EQ(PlaceOf(tip).Width(), work.Width());
}

TEST_F(ToolTipTest, ATipOverARowOfSeveralLinesShowsAllOfItsText) {
    CZavuInplaceToolTipCtrl tip;
    ASSERT_TRUE(tip.Create(&host));
    tip.m_bMultiLine = TRUE;
    for (const int height : {30, 45, 90}) {
        CString text;
        for (int word = 0; word < 40; ++word) {
            text += u"words ";
        }
        tip.Track(CRect(10, 10, 70, 10 + height), text + u"end");
        const std::vector<COLORREF> whole = PixelsOf(tip);
        // Nothing else than its last word tells it from this one.
        tip.Track(CRect(10, 10, 70, 10 + height), text + u"\u2588\u2588\u2588");
        EXPECT_NE(PixelsOf(tip), whole) << height;
    }
}

TEST_F(ToolTipTest, TheMarkOfAKeyIsNotShown) {
    CZavuToolTipCtrl tip;
    Show(tip, u"Open");
    const CSize plain = PlaceOf(tip).Size();
    Hide(tip);
    Show(tip, u"&Open");
    EXPECT_EQ(PlaceOf(tip).Size(), plain);
}

TEST_F(ToolTipTest, MinusOneIsNoPlace) {
    CZavuToolTipCtrl tip;
    Show(tip, u"Open");
    const CRect usual = PlaceOf(tip);
    Hide(tip);
    tip.SetLocation(CPoint(-1, -1));
    Show(tip, u"Open");
    EXPECT_EQ(PlaceOf(tip), usual);
}

class PictureHost : public Host, public CZavuToolTipSource {
public:
    static constexpr COLORREF kInk = RGB(0, 200, 0);
    CSize GetTipImageSize() override { return {40, 40}; }
    BOOL DrawTipImage(CDC* dc, const CRect& place) override {
        dc->FillSolidRect(&place, kInk);
        return TRUE;
    }
    void OnTipGone() override { ++gone; }
    int gone = 0;
};

TEST_F(ToolTipTest, ThePictureComesFromAWindowThatMayGo) {
    PictureHost ribbon;
    CZavuToolTipCtrl tip;
    tip.SetHotRibbonButton(&ribbon, 0, u"No command, no footer");
    Show(tip, u"Open");
    EXPECT_EQ(PlaceOf(tip).Height(), 40 + 8);
    EXPECT_EQ(std::ranges::count(PixelsOf(tip), PictureHost::kInk), 40 * 40);
    Hide(tip);
    EXPECT_EQ(ribbon.gone, 1);

    tip.SetHotRibbonButton(&ribbon, 7, u"F1 for help");
    Show(tip, u"Open");
    EXPECT_GT(PlaceOf(tip).Height(), 40 + 8);
    ribbon.DestroyWindow();
    EXPECT_EQ(std::ranges::count(PixelsOf(tip), PictureHost::kInk), 0);
}

TEST(InplaceTipWheel, BothWheelsKeepTheirPlaceOnTheScreen) {
    struct Owner : Host {
        BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override {
            if (message == WM_MOUSEWHEEL || message == WM_MOUSEHWHEEL) {
                places.push_back(lParam);
            }
            return Host::OnWndMsg(message, wParam, lParam, result);
        }
        std::vector<LPARAM> places;
    } owner;
    CZavuInplaceToolTipCtrl tip;
    tip.Create(&owner);
    const CPoint place(70, 70);
    for (const bool isHorizontal : {false, true}) {
        tip.Deactivate();
        tip.Track(CRect(50, 60, 150, 80), u"Text");
        for (const desktop::EventDetail& notch : hands::Wheel(place, 1, isHorizontal)) {
            user::Send(owner, notch);
        }
    }
    tip.SendMessage(WM_MOUSEWHEEL, 0, At(place));
    EXPECT_EQ(owner.places, std::vector(3, At(place)));
}

}  // namespace
