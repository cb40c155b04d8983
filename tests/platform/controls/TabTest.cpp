#include <vector>

#include "platform/controls/simple/TabMessages.h"
#include "platform/graphics/gdi/Gdi.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

class TabTest : public ControlTest {
protected:
    void MakeFilled(DWORD style, int count) {
        Make(WC_TABCONTROL, style, 120);
        for (int index = 0; index < count; ++index) {
            std::u16string text = u"Page number " + std::u16string(1, static_cast<char16_t>(u'0' + index));
            TCITEM item = {TCIF_TEXT | TCIF_PARAM, 0, 0, text.data(), 0, 0, index * 10};
            Send(TCM_INSERTITEM, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(&item));
        }
        notices.clear();
    }
    int Selected() const { return static_cast<int>(Send(TCM_GETCURSEL)); }
    RECT RectOf(int index) const {
        RECT rect{};
        Send(TCM_GETITEMRECT, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(&rect));
        return rect;
    }
    void ClickTab(int index) {
        const RECT rect = RectOf(index);
        Click({rect.left + 3, rect.top + 5});
    }
};

TEST_F(TabTest, TheUserChoosesAndTheParentMayRefuse) {
    MakeFilled(TCS_MULTILINE, 3);
    ClickTab(1);
    EXPECT_EQ(Selected(), 1);
    EXPECT_EQ(notices, (std::vector{TCN_SELCHANGING, TCN_SELCHANGE, NM_CLICK}));

    answer = [](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        return message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lParam)->code == static_cast<UINT>(TCN_SELCHANGING);
    };
    Key(VK_RIGHT);
    EXPECT_EQ(Selected(), 1);
    answer = nullptr;
    Key(VK_RIGHT);
    EXPECT_EQ(Selected(), 2);

    // The program's own choice is silent.
    notices.clear();
    EXPECT_EQ(Send(TCM_SETCURSEL, 0), 2);
    EXPECT_EQ(notices, std::vector<int>{});
}

TEST_F(TabTest, TheParentMayDestroyItInItsAnswer) {
    MakeFilled(0, 2);
    answer = [this](UINT message, WPARAM, LPARAM) -> LRESULT {
        if (message == WM_NOTIFY) {
            ::DestroyWindow(control);
        }
        return 0;
    };
    ClickTab(1);
    EXPECT_FALSE(::IsWindow(control));
}

TEST_F(TabTest, TheChosenRowStandsNextToItsPage) {
    MakeFilled(TCS_MULTILINE, 7);
    ASSERT_GT(Send(TCM_GETROWCOUNT), 1);
    RECT page = {0, 0, 200, 120};
    Send(TCM_ADJUSTRECT, FALSE, reinterpret_cast<LPARAM>(&page));
    for (int index = 0; index < 7; ++index) {
        Send(TCM_SETCURSEL, static_cast<WPARAM>(index));
        const RECT tab = RectOf(index);
        EXPECT_LE(tab.bottom, page.top);
        EXPECT_GT(tab.bottom + (tab.bottom - tab.top) / 2, page.top);
        EXPECT_LE(tab.right, 200);
    }
    Send(TCM_ADJUSTRECT, TRUE, reinterpret_cast<LPARAM>(&page));
    EXPECT_EQ(page.top, 0);
    EXPECT_EQ(page.bottom, 120);
}

TEST_F(TabTest, OneRowScrollsToTheChosenTab) {
    MakeFilled(0, 7);
    EXPECT_EQ(Send(TCM_GETROWCOUNT), 1);
    EXPECT_EQ(RectOf(0).left, 0);
    Send(TCM_SETCURSEL, 6);
    EXPECT_LT(RectOf(0).left, 0);
    EXPECT_GE(RectOf(6).left, 0);
    EXPECT_LT(RectOf(6).right, 200);
    // Back with the arrow, as far as it goes.
    for (int click = 0; click < 10; ++click) {
        Click({200 - RectOf(0).bottom - 10, 5});
    }
    EXPECT_EQ(RectOf(0).left, 0);
    EXPECT_EQ(Selected(), 6);
}

TEST_F(TabTest, ALabelThatTheArrowsCutEndsInDots) {
    Make(WC_TABCONTROL, 0);
    std::u16string blocks = u'&' + std::u16string(30, u'\u2588');
    const TCITEM item = {TCIF_TEXT, 0, 0, blocks.data(), 0, 0, 0};
    Send(TCM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&item));
    const HDC context = ::CreateCompatibleDC(nullptr);
    const HGDIOBJ bitmap = ::CreateBitmap(200, 100, 1, 32, nullptr);
    const HGDIOBJ former = ::SelectObject(context, bitmap);
    const RECT tab = RectOf(0);
    for (int width = 150; width < 170; ++width) {
        ::MoveWindow(control, 0, 0, width, 100, FALSE);
        Send(WM_PRINTCLIENT, reinterpret_cast<WPARAM>(context), PRF_CLIENT);
        // The arrows are a little lower than the tabs. Dots lie lower than the middle of a letter.
        const int arrows = width - 2 * (tab.bottom - 4);
        EXPECT_LT(GetGValue(::GetPixel(context, 20, tab.bottom / 2)), 100) << width;
        EXPECT_GT(GetGValue(::GetPixel(context, arrows - 1, tab.bottom / 2)), 200) << width;
    }
    // Without room for dots the first letter stands for the whole.
    ::MoveWindow(control, 0, 0, 2 * (tab.bottom - 4) + 18, 100, FALSE);
    Send(WM_PRINTCLIENT, reinterpret_cast<WPARAM>(context), PRF_CLIENT);
    EXPECT_LT(GetGValue(::GetPixel(context, 11, tab.bottom / 2)), 100);
    ::SelectObject(context, former);
    ::DeleteObject(bitmap);
    ::DeleteDC(context);
}

TEST_F(TabTest, PagesBelowGetTheMouse) {
    MakeFilled(0, 2);
    EXPECT_EQ(Send(WM_NCHITTEST, 0, MAKELPARAM(5, 5)), HTCLIENT);
    EXPECT_EQ(Send(WM_NCHITTEST, 0, MAKELPARAM(50, 80)), HTTRANSPARENT);
}

}  // namespace
