#include "platform/app/core/Wnd.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "platform/app/core/Handlers.h"
#include "platform/windows/input/MousePress.h"

namespace {

constexpr UINT kPrivate = WM_APP + 1;
const UINT kRegistered = ::RegisterWindowMessage(u"wnd test message");

std::vector<std::string> heard;

class Base : public CWnd {
public:
    LRESULT OnPrivate(WPARAM wParam, LPARAM lParam) {
        heard.push_back("base private");
        return static_cast<LRESULT>(wParam) + lParam;
    }
    void OnSize(UINT, int width, int height) {
        heard.push_back("size " + std::to_string(width) + "x" + std::to_string(height));
    }
    void OnOpen() { heard.push_back("open"); }
    void OnRange(UINT id) { heard.push_back("range " + std::to_string(id)); }
    void OnUpdateForbidden(CCmdUI* ui) { ui->Enable(FALSE); }
    void OnForbidden() { heard.push_back("forbidden"); }
    void PostNcDestroy() override { heard.push_back("gone"); }
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Base, CWnd)
ON_MESSAGE(kPrivate, OnPrivate)
ON_WM_SIZE()
ON_COMMAND(10, OnOpen)
ON_COMMAND_RANGE(20, 29, OnRange)
ON_COMMAND(30, OnForbidden)
ON_UPDATE_COMMAND_UI(30, OnUpdateForbidden)
END_MESSAGE_MAP()

class Derived : public Base {
public:
    LRESULT OnRegistered(WPARAM, LPARAM) { return 77; }
    void OnTimer(UINT_PTR id) { heard.push_back("timer " + std::to_string(id)); }
    void OnClose() { heard.push_back("close"); }
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Derived, Base)
ON_REGISTERED_MESSAGE(kRegistered, OnRegistered)
ON_WM_TIMER()
ON_COMMAND(11, OnClose)
END_MESSAGE_MAP()

/// Answers for itself what its parent would have been asked.
class Child : public CWnd {
public:
    BOOL OnOwnClick() {
        heard.push_back("reflected");
        return keeps;
    }
    bool keeps = true;
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Child, CWnd)
ON_CONTROL_REFLECT_EX(5, OnOwnClick)
END_MESSAGE_MAP()

class WndTest : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(window.CreateEx(0, nullptr, u"test", WS_POPUP, CRect(0, 0, 100, 80), nullptr, 0));
        heard.clear();
    }
    Derived window;
};

TEST_F(WndTest, MessagesFindTheirHandlersThroughTheBases) {
    EXPECT_EQ(window.SendMessage(kPrivate, 3, 4), 7);
    EXPECT_EQ(window.SendMessage(kRegistered), 77);
    window.SendMessage(WM_TIMER, 9);
    window.MoveWindow(0, 0, 50, 40);
    EXPECT_EQ(heard, (std::vector<std::string>{"base private", "timer 9", "size 50x40"}));
}

TEST_F(WndTest, CommandsRunUnlessTheirUpdateForbidsIt) {
    for (const WPARAM id : {99, 10, 11, 25, 30}) {
        window.SendMessage(WM_COMMAND, id);
    }
    EXPECT_EQ(heard, (std::vector<std::string>{"open", "close", "range 25"}));
}

TEST_F(WndTest, ControlsHearTheirNotificationsFirst) {
    Child child;
    ASSERT_TRUE(child.Create(nullptr, nullptr, WS_VISIBLE, CRect(0, 0, 10, 10), &window, 10));
    heard.clear();
    const auto notify = [&](int code) {
        window.SendMessage(WM_COMMAND, MAKEWPARAM(10, code), reinterpret_cast<LPARAM>(child.m_hWnd));
    };
    notify(5);
    child.keeps = false;
    notify(5);
    notify(0);
    EXPECT_EQ(heard, (std::vector<std::string>{"reflected", "reflected", "open"}));
}

TEST_F(WndTest, ObjectsFollowTheirWindows) {
    const HWND handle = window;
    EXPECT_EQ(CWnd::FromHandle(handle), &window);
    ::DestroyWindow(handle);
    EXPECT_EQ(window.m_hWnd, nullptr);
    EXPECT_EQ(CWnd::FromHandlePermanent(handle), nullptr);
    EXPECT_EQ(heard, std::vector<std::string>{"gone"});

    // A taken over window gets its own procedure back.
    const HWND foreign = ::CreateWindowEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP, 0, 0, 10, 10, nullptr, nullptr,
                                          nullptr, nullptr);
    const LONG_PTR procedure = ::GetWindowLongPtr(foreign, GWLP_WNDPROC);
    ASSERT_TRUE(window.SubclassWindow(foreign));
    EXPECT_EQ(window.SendMessage(kRegistered), 77);
    window.UnsubclassWindow();
    EXPECT_EQ(::GetWindowLongPtr(foreign, GWLP_WNDPROC), procedure);
    ::DestroyWindow(foreign);
}

TEST_F(WndTest, OneThatIsClosedInTheMiddleOfItsWorkTakesNothingFromTheOthers) {
    window.ShowWindow(SW_SHOW);
    window.SetFocus();
    window.SetCapture();
    window.ValidateRect(nullptr);
    const UINT_PTR timer = ::SetTimer(nullptr, 0, USER_TIMER_MAXIMUM, nullptr);

    CWnd closed;
    closed.Invalidate();
    closed.SetFocus();
    closed.SetCapture();
    MousePress<int>().Begin(closed);
    closed.KillTimer(timer);
    EXPECT_FALSE(window.GetUpdateRect(nullptr));
    EXPECT_EQ(CWnd::GetFocus(), &window);
    EXPECT_EQ(CWnd::GetCapture(), &window);
    EXPECT_TRUE(::KillTimer(nullptr, timer));
}

}  // namespace
