#include "uilib/controls/labels/Static.h"

#include <algorithm>

#include "tests/uilib/controls/Host.h"
#include "uilib/controls/dialogs/ControlWrappers.h"
#include "uilib/controls/labels/Group.h"
#include "uilib/foundation/GlobalData.h"

namespace {

class StaticTest : public testing::Test {
protected:
    template <class Control>
    void Make(Control& control, LPCTSTR text, DWORD style) {
        control.Create(text, WS_CHILD | WS_VISIBLE | style, CRect(0, 0, 150, 40), &host, 1);
        control.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    }
    Host host;
};

/// The column of the first pixel that is not ground, in the row of most of the text.
int FirstInk(CWnd& control) {
    const std::vector<COLORREF> pixels = PixelsOf(control);
    constexpr int kWidth = 150;
    int first = kWidth;
    for (std::size_t index = 0; index < pixels.size(); ++index) {
        if (pixels[index] != Host::kGround) {
            first = std::min(first, static_cast<int>(index) % kWidth);
        }
    }
    return first;
}

TEST_F(StaticTest, TextOnTheGroundOfTheParent) {
    CZavuStatic text;
    Make(text, u"Text", SS_LEFT);
    const int left = FirstInk(text);
    EXPECT_LT(left, 5);
    text.SetWindowText(u"");
    EXPECT_EQ(std::ranges::count(PixelsOf(text), Host::kGround), 150 * 40);
    text.SetWindowText(u"\tText");
    EXPECT_GT(FirstInk(text), left + 20);
    // A tab changes nothing but the places of the words.
    text.SetWindowText(u"&Text\tand more");
    const auto underlined = PixelsOf(text);
    text.ModifyStyle(0, SS_NOPREFIX);
    EXPECT_NE(PixelsOf(text), underlined);
}

TEST_F(StaticTest, ALongPathKeepsItsFileName) {
    CZavuStatic text;
    Make(text, u"/a/very/long/way/through/many/folders/to/the/file.bak", SS_LEFT | SS_PATHELLIPSIS);
    const auto shortened = PixelsOf(text);
    text.SetWindowText(u"/a/very/long/way/through/many/folders/to/the/\u2588\u2588\u2588\u2588");
    EXPECT_NE(PixelsOf(text), shortened) << "its end is seen";
    // In one line.
    const std::vector<COLORREF> pixels = PixelsOf(text);
    EXPECT_EQ(std::count(pixels.begin() + 25 * 150, pixels.end(), Host::kGround), 15 * 150);
}

TEST_F(StaticTest, FontThatIsGoneIsForgotten) {
    CZavuStatic text;
    Make(text, u"Text", SS_LEFT);
    const auto usual = PixelsOf(text);
    CFont large;
    large.CreatePointFont(200, u"Sans");
    text.SetFont(&large);
    EXPECT_NE(PixelsOf(text), usual);
    large.DeleteObject();
    EXPECT_EQ(PixelsOf(text), usual);
}

TEST_F(StaticTest, DisabledTextIsGray) {
    // The strokes of letters are too thin for their full colour in some fonts.
    constexpr LPCTSTR kBlocks = u"\u2588\u2588";
    CZavuStatic text;
    CZavuGroup group;
    Make(text, kBlocks, SS_LEFT);
    Make(group, kBlocks, BS_GROUPBOX);
    text.m_clrText = group.m_clrText = RGB(200, 0, 0);
    for (CWnd* control : {static_cast<CWnd*>(&text), static_cast<CWnd*>(&group)}) {
        EXPECT_GT(std::ranges::count(PixelsOf(*control), RGB(200, 0, 0)), 0);
        control->EnableWindow(FALSE);
        EXPECT_EQ(std::ranges::count(PixelsOf(*control), RGB(200, 0, 0)), 0);
        EXPECT_GT(std::ranges::count(PixelsOf(*control), CZavuVisualManager::GetInstance()->GetDisabledTextColor()), 0);
    }
}

TEST_F(StaticTest, GroupLeavesWhatStandsInItAlone) {
    CZavuGroup group;
    Make(group, u"Group", BS_GROUPBOX);
    CStatic inside;
    inside.Create(nullptr, WS_CHILD | WS_VISIBLE | SS_BLACKRECT, CRect(20, 20, 40, 30), &host, 2);
    host.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
    CClientDC screen(&host);
    const COLORREF seen = screen.GetPixel(30, 25);
    EXPECT_NE(seen, Host::kGround);
    group.SetWindowText(u"Other");
    EXPECT_EQ(screen.GetPixel(30, 25), seen);
    group.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW);
    EXPECT_EQ(screen.GetPixel(30, 25), seen);
    EXPECT_EQ(screen.GetPixel(50, 25), Host::kGround);
}

TEST_F(StaticTest, DialogsWrapEachKindOfControl) {
    const struct {
        LPCTSTR windowClass;
        DWORD style;
        const char* name;
    } kKinds[] = {
        {u"Static", SS_LEFT, "CZavuStatic"},
        {u"Button", BS_GROUPBOX, "CZavuGroup"},
        {u"Button", BS_AUTORADIOBUTTON, "CZavuButton"},
        {u"ScrollBar", 0, "CZavuScrollBar"},
        {u"msctls_updown32", 0, "CZavuSpinButtonCtrl"},
        {u"msctls_trackbar32", 0, "CZavuSliderCtrl"},
        {u"msctls_progress32", 0, "CZavuProgressCtrl"},
    };
    for (const auto& kind : kKinds) {
        const HWND control = ::CreateWindowEx(0, kind.windowClass, nullptr, WS_CHILD | kind.style, 0, 0, 50, 20, host,
                                              nullptr, nullptr, nullptr);
        ASSERT_TRUE(control);
        WrapControl(control);
        const CWnd* const wrapper = CWnd::FromHandlePermanent(control);
        ASSERT_TRUE(wrapper);
        EXPECT_STREQ(wrapper->GetRuntimeClass()->m_lpszClassName, kind.name);
    }
}

}  // namespace
