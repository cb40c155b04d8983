#include "uilib/foundation/Wnd.h"

#include <gtest/gtest.h>

#include <vector>

#include "platform/app/core/Handlers.h"
#include "platform/desktop/Display.h"
#include "tests/hands/User.h"
#include "tests/platform/base/UserLocale.h"
#include "tests/uilib/foundation/Canvas.h"
#include "uilib/foundation/BaseAccessibleObject.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/MouseLeave.h"
#include "uilib/foundation/gestures/GestureManager.h"

namespace {

VARIANT Child(LONG number) {
    VARIANT child;
    child.vt = VT_I4;
    child.lVal = number;
    return child;
}

CString TextOf(BSTR text) {
    const CString copy(text ? text : u"");
    ::SysFreeString(text);
    return copy;
}

/// A window with two things in it.
class Shelf : public CZavuWnd {
public:
    BOOL OnSetAccData(LONG child) override {
        if (child < 1 || child > 2) {
            return FALSE;
        }
        m_AccData.name = child == 1 ? u"cup" : u"";
        m_AccData.role = ROLE_SYSTEM_LISTITEM;
        m_AccData.location = CRect(10 * child, 0, 10 * child + 10, 5);
        return TRUE;
    }
    void OnRTLChanged(BOOL on) override { directions.push_back(on); }
    BOOL OnEraseBkgnd(CDC* dc) {
        const CRect left(0, 0, 20, 100);
        dc->FillSolidRect(&left, RGB(1, 2, 3));
        return TRUE;
    }
    BOOL OnGesturePan(const CPoint& from, const CPoint& to, CSize&) override {
        panned.push_back(CSize(to - from));
        return TRUE;
    }
    BOOL OnGestureZoom(const CPoint& center, double factor) override {
        EXPECT_EQ(center, CPoint(50, 40));
        zoomed *= factor;
        return TRUE;
    }
    std::vector<BOOL> directions;
    std::vector<CSize> panned;
    double zoomed = 1;
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Shelf, CZavuWnd)
ON_WM_ERASEBKGND()
END_MESSAGE_MAP()

class ZavuWndTest : public testing::Test {
protected:
    void SetUp() override {
        const CString name = GlobalData().RegisterWindowClass(u"Shelf");
        EXPECT_EQ(GlobalData().RegisterWindowClass(u"Shelf"), name);
        ASSERT_TRUE(shelf.CreateEx(0, name.GetString(), u"shelf", WS_POPUP, CRect(0, 0, 100, 80), nullptr, 0));
    }
    Shelf shelf;
};

TEST_F(ZavuWndTest, ScreenReadersReadTheWindowAndWhatIsInIt) {
    IAccessible* object = nullptr;
    ASSERT_EQ(::AccessibleObjectFromWindow(shelf, OBJID_CLIENT, &object), S_OK);
    BSTR text = nullptr;
    EXPECT_EQ(object->get_accName(Child(CHILDID_SELF), &text), S_OK);
    EXPECT_EQ(TextOf(text), u"shelf");
    EXPECT_EQ(object->get_accName(Child(1), &text), S_OK);
    EXPECT_EQ(TextOf(text), u"cup");
    // Nothing to say, no such child, nowhere to say it.
    EXPECT_EQ(object->get_accName(Child(2), &text), S_FALSE);
    EXPECT_EQ(object->get_accName(Child(3), &text), S_FALSE);
    EXPECT_EQ(object->get_accName(Child(1), nullptr), E_INVALIDARG);
    VARIANT role;
    EXPECT_EQ(object->get_accRole(Child(2), &role), S_OK);
    EXPECT_EQ(role.lVal, ROLE_SYSTEM_LISTITEM);
    LONG left = 0, top = 0, width = 0, height = 0;
    EXPECT_EQ(object->accLocation(&left, &top, &width, &height, Child(2)), S_OK);
    EXPECT_EQ(left, 20);
    EXPECT_EQ(width, 10);
    object->Release();
}

TEST_F(ZavuWndTest, WhatScreenReadersHoldMayOutliveTheThing) {
    IAccessible* object = nullptr;
    {
        CZavuBaseAccessibleObject thing;
        object = thing.GetAccessible();
        BSTR text = nullptr;
        EXPECT_EQ(object->get_accName(Child(CHILDID_SELF), &text), S_FALSE);
    }
    LONG count = 0;
    EXPECT_EQ(object->get_accChildCount(&count), E_FAIL);
    EXPECT_EQ(object->Release(), 0u);
}

TEST_F(ZavuWndTest, AccessibilityCanBeSwitchedOff) {
    GlobalData().bEnableAccessibility = FALSE;
    EXPECT_EQ(shelf.SendMessage(WM_GETOBJECT, 0, OBJID_CLIENT), 0);
    GlobalData().bEnableAccessibility = TRUE;
}

TEST_F(ZavuWndTest, StylePassesToOwnedWindows) {
    Shelf other;
    shelf.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    other.InheritVisualManagerStyle(&shelf);
    EXPECT_TRUE(other.IsVisualManagerStyle());
    CWnd foreign;
    other.InheritVisualManagerStyle(&foreign);
    EXPECT_TRUE(other.IsVisualManagerStyle());

    shelf.ModifyStyleEx(0, WS_EX_LAYOUTRTL);
    shelf.ModifyStyleEx(0, WS_EX_TOOLWINDOW);
    shelf.ModifyStyleEx(WS_EX_LAYOUTRTL, 0);
    EXPECT_EQ(shelf.directions, (std::vector<BOOL>{TRUE, FALSE}));
}

TEST_F(ZavuWndTest, FingersPanAndZoom) {
    CZavuGestureConfig wanted;
    wanted.EnablePan(TRUE, GC_PAN_WITH_SINGLE_FINGER_VERTICALLY);
    wanted.EnableZoom();
    ASSERT_TRUE(CZavuGestureManager::SetGestureConfig(shelf, wanted));
    shelf.ShowWindow(SW_SHOW);
    const auto touch = [&](const std::vector<POINT>& fingers) {
        desktop::Display::Instance().Simulate({shelf.m_hWnd, 0, desktop::TouchInput{fingers}});
        for (MSG message; ::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE);) {
            ::DispatchMessage(&message);
        }
    };
    for (const int y : {70, 40, 25}) {
        touch({{50, y}});
    }
    touch({});
    EXPECT_EQ(shelf.panned, (std::vector<CSize>{{0, -30}, {0, -15}, {0, 0}}));

    for (const int reach : {10, 20, 25}) {
        touch({{50 - reach, 40}, {50 + reach, 40}});
    }
    touch({});
    EXPECT_DOUBLE_EQ(shelf.zoomed, 2.5);
}

TEST_F(ZavuWndTest, ChildrenShowWhatLiesUnderThem) {
    CWnd child;
    ASSERT_TRUE(child.CreateEx(0, nullptr, nullptr, WS_CHILD, CRect(15, 10, 60, 40), &shelf, 1));
    Canvas dc;
    const CRect clip(0, 0, 45, 20);
    EXPECT_TRUE(GlobalData().DrawParentBackground(&child, &dc, &clip));
    EXPECT_EQ(dc.GetPixel(4, 0), RGB(1, 2, 3));
    EXPECT_EQ(dc.GetPixel(5, 0), RGB(255, 255, 255));
    EXPECT_EQ(dc.GetPixel(4, 20), RGB(255, 255, 255));
    EXPECT_EQ(dc.GetViewportOrg(), CPoint(0, 0));

    // Columns that the parent counts from the right and the child from the left, and the other way round.
    for (CWnd* const mirrored : {static_cast<CWnd*>(&shelf), &child}) {
        child.ModifyStyleEx(WS_EX_LAYOUTRTL, mirrored == &child ? WS_EX_LAYOUTRTL : 0);
        shelf.ModifyStyleEx(WS_EX_LAYOUTRTL, mirrored == &shelf ? WS_EX_LAYOUTRTL : 0);
        child.MoveWindow(15, 10, 45, 30);
        Canvas other(60);
        EXPECT_TRUE(GlobalData().DrawParentBackground(&child, &other, &clip));
        EXPECT_EQ(other.GetPixel(39, 0), RGB(255, 255, 255));
        EXPECT_EQ(other.GetPixel(40, 0), RGB(1, 2, 3));
        EXPECT_EQ(other.GetPixel(44, 19), RGB(1, 2, 3));
        EXPECT_EQ(other.GetPixel(45, 0), RGB(255, 255, 255)) << "beyond the child";
        EXPECT_EQ(other.GetLayout(), 0u);
    }
}

TEST(GlobalDataTest, FollowsTheSystemsColors) {
    const int index = COLOR_BTNFACE;
    const COLORREF before = ::GetSysColor(index);
    const COLORREF changed = RGB(10, 20, 30);
    ::SetSysColors(1, &index, &changed);
    GlobalData().UpdateSysColors();
    EXPECT_EQ(GlobalData().clrBarFace, changed);
    LOGBRUSH brush{};
    GlobalData().brBarFace.GetLogBrush(&brush);
    EXPECT_EQ(brush.lbColor, changed);
    ::SetSysColors(1, &index, &before);
    GlobalData().Resume();
    EXPECT_EQ(GlobalData().clrBtnFace, before);
}

TEST(GlobalDataTest, FontsThatStayTheSameKeepTheirHandles) {
    CZavuGlobalData& data = GlobalData();
    const HFONT regular = data.fontRegular;
    data.UpdateFonts();
    EXPECT_EQ(static_cast<HFONT>(data.fontRegular), regular);
    LOGFONT other{};
    data.fontRegular.GetLogFont(&other);
    other.lfHeight *= 2;
    data.fontRegular.DeleteObject();
    data.fontRegular.CreateFontIndirect(&other);
    data.UpdateFonts();
    LOGFONT again{};
    data.fontRegular.GetLogFont(&again);
    EXPECT_EQ(2 * again.lfHeight, other.lfHeight);
}

/// Counts the wheel's turns and the mouse's leaves.
class Listener : public CWnd {
public:
    explicit Listener(const CRect& place) {
        CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, place, nullptr, 0);
    }
    ~Listener() override { DestroyWindow(); }
    int turns = 0;
    int leaves = 0;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        turns += message == WM_MOUSEWHEEL;
        leaves += message == WM_MOUSELEAVE;
        return CWnd::WindowProc(message, wParam, lParam);
    }
};

TEST(GlobalUtilsTest, TheWheelGoesToTheWindowUnderTheMouseUnlessThatHasTheKeyboard) {
    Listener left(CRect(0, 0, 100, 100));
    Listener right(CRect(100, 0, 200, 100));
    left.SetFocus();
    const auto turnOver = [](int x) {
        return CZavuGlobalUtils::ProcessMouseWheel(MAKEWPARAM(0, 120), MAKELPARAM(x, 50));
    };
    EXPECT_TRUE(turnOver(150));
    EXPECT_FALSE(turnOver(50));
    right.EnableWindow(FALSE);
    EXPECT_FALSE(turnOver(150));
    EXPECT_EQ(right.turns, 1);
    EXPECT_EQ(left.turns, 0);
}

TEST(MouseLeaveTest, AWindowHearsOnceThatTheMouseHasLeft) {
    Listener window(CRect(0, 0, 100, 100));
    user::Mouse(window, CPoint(50, 50));
    TRACKMOUSEEVENT request{sizeof request, TME_LEAVE, window, 0};
    EXPECT_TRUE(TrackMouseLeave(&request));
    const DWORD start = ::GetTickCount();
    user::WaitFor([start] { return ::GetTickCount() - start > 250; });
    EXPECT_EQ(window.leaves, 0);
    user::Mouse(window, CPoint(300, 300));
    EXPECT_TRUE(user::WaitFor([&window] { return window.leaves > 0; }));
    user::Pump();
    EXPECT_EQ(window.leaves, 1);
    request.dwFlags = 0;
    EXPECT_FALSE(TrackMouseLeave(&request));
}

TEST(GlobalUtilsTest, ExactNumbersAsTheUserWritesThem) {
    LocaleSettings german;
    german.decimalSign = u",";
    german.thousandsSign = u".";
    for (const auto& [settings, half, precise] : {std::tuple(LocaleSettings(), u"12.5", u"0.1234567890123456789012345"),
                                                  std::tuple(german, u"12,5", u"0,1234567890123456789012345")}) {
        const UserLocale user(settings);
        CY money{};
        EXPECT_TRUE(CZavuGlobalUtils::StringToCurrency(money, half));
        EXPECT_EQ(money.int64, 125000);
        CString text;
        EXPECT_TRUE(CZavuGlobalUtils::CurrencyToString(money, text));
        EXPECT_EQ(text, half);
        EXPECT_FALSE(CZavuGlobalUtils::StringToCurrency(money, u"twelve"));
        EXPECT_EQ(money.int64, 125000);
        EXPECT_TRUE(CZavuGlobalUtils::StringToCurrency(money, nullptr));
        EXPECT_EQ(money.int64, 0);
        DECIMAL decimal{};
        EXPECT_TRUE(CZavuGlobalUtils::StringToDecimal(decimal, precise));
        EXPECT_TRUE(CZavuGlobalUtils::DecimalToString(decimal, text));
        EXPECT_EQ(text, precise);
        EXPECT_FALSE(CZavuGlobalUtils::StringToDecimal(decimal, u"1e99"));
    }
}

}  // namespace
