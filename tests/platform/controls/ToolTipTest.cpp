/*
 * These tests show and hide a tooltip by moving a simulated pointer or by sending it messages, and
 * then look at its window, its text and the notices it sent to its parent. The fixture makes a tip
 * with very short delays, AddTool ties a text to a rectangle of the parent, and MovePointer sets
 * off the rest. Tips that come and go by time need messages to be dispatched, so a test has to
 * wait through WaitFor, WaitUntil or Pump before it looks. The last two tests leave the fixture's
 * tip aside and look for the tips that a tree and an edit field make themselves.
 */
#include <cstring>
#include <vector>

#include "platform/base/time/Clock.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "platform/controls/views/TreeMessages.h"
#include "platform/desktop/Display.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

class ToolTipTest : public ControlTest {
protected:
    void SetUp() override {
        ControlTest::SetUp();
        ::SetActiveWindow(parent);
        // The parent is active by now, which matters because a tip without TTS_ALWAYSTIP shows
        // only for an active owner.
        MakeTip(0);
    }
    // Replaces the handle in tip, so a caller that already has one must destroy it first. The
    // delays of 10 milliseconds keep the waiting short.
    void MakeTip(DWORD style) {
        tip = ::CreateWindowEx(0, TOOLTIPS_CLASS, nullptr, WS_POPUP | style, 0, 0, 0, 0, parent, nullptr, nullptr,
                               nullptr);
        Tell(TTM_SETDELAYTIME, TTDT_INITIAL, 10);
        Tell(TTM_SETDELAYTIME, TTDT_RESHOW, 10);
    }
    LRESULT Tell(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
        return ::SendMessage(tip, message, wParam, lParam);
    }
    // With TTF_SUBCLASS the tip watches the parent's mouse messages itself. With flags of 0 the
    // test has to relay them. The text may also be LPSTR_TEXTCALLBACK, which is a marker and not a
    // string.
    void AddTool(UINT_PTR id, const RECT& rect, LPCTSTR text, UINT flags = TTF_SUBCLASS) const {
        TOOLINFO tool{};
        tool.cbSize = sizeof tool;
        tool.uFlags = flags;
        tool.hwnd = parent;
        tool.uId = id;
        tool.rect = rect;
        tool.lpszText = const_cast<LPWSTR>(text);
        Tell(TTM_ADDTOOL, 0, reinterpret_cast<LPARAM>(&tool));
    }
    void MovePointer(int x, int y) {
        // Remembered before the input is sent, because Pump compares the real pointer with it and
        // moves it back.
        pointer = {x, y};
        desktop::Display::Instance().Simulate(
            {nullptr, ::GetTickCount(), desktop::MouseInput{pointer, desktop::MouseButton::None, false}});
    }
    bool IsShown() const { return ::IsWindowVisible(tip); }
    // Returns as soon as the condition holds and gives up after five seconds. The condition is
    // asked many times, and once more after the loop, so it must not change anything that a repeat
    // would spoil.
    bool WaitFor(const std::function<bool()>& hasHappened) {
        constexpr DWORD kPatience = 5000;
        const DWORD start = ::GetTickCount();
        // The unsigned difference stays right when the tick count wraps: from 0xFFFFFFF0 to 0x10
        // it is 32.
        while (!hasHappened() && ::GetTickCount() - start < kPatience) {
            Pump(5);
        }
        return hasHappened();
    }
    bool WaitUntil(bool shown) {
        return WaitFor([&] { return IsShown() == shown; });
    }
    void Pump(DWORD milliseconds) {
        const DWORD start = ::GetTickCount();
        // Runs at least one round, and empties the queue in each, since the tip's timers arrive as
        // messages too.
        do {
            MSG message;
            while (::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE)) {
                ::DispatchMessage(&message);
            }
            // The test display has a pointer of its own, in the corner, and reports it whenever a window comes or goes.
            if (POINT now; ::GetCursorPos(&now) && (now.x != pointer.x || now.y != pointer.y)) {
                MovePointer(pointer.x, pointer.y);
            }
            ::Sleep(1);
        } while (::GetTickCount() - start < milliseconds);
    }
    HWND tip = nullptr;
    POINT pointer{};
};

TEST_F(ToolTipTest, FollowsThePointerFromToolToTool) {
    // The rectangles touch at x 100, which belongs to the second tool because a right edge is
    // exclusive.
    AddTool(1, {0, 30, 100, 80}, u"first");
    AddTool(2, {100, 30, 200, 80}, u"second");
    MovePointer(50, 50);
    ASSERT_TRUE(WaitUntil(true));
    EXPECT_EQ(Text(tip), u"first");
    EXPECT_EQ(::GetActiveWindow(), parent);
    MovePointer(150, 50);
    // The tip has to vanish before it comes back with the other text, so both changes are waited
    // for in this order.
    ASSERT_TRUE(WaitUntil(false));
    ASSERT_TRUE(WaitUntil(true));
    EXPECT_EQ(Text(tip), u"second");
    // Nobody tells of a pointer that has left; the tip finds out.
    MovePointer(300, 200);
    EXPECT_TRUE(WaitUntil(false));
    EXPECT_EQ(notices, (std::vector{TTN_SHOW, TTN_POP, TTN_SHOW, TTN_POP}));
}

TEST_F(ToolTipTest, GoesAfterAWhileAndStaysAway) {
    Tell(TTM_SETDELAYTIME, TTDT_AUTOPOP, 20);
    AddTool(1, {0, 0, 400, 300}, u"text");
    MovePointer(50, 50);
    // By what it tells, since a busy machine may never look while it is there.
    const std::vector shownOnce{TTN_SHOW, TTN_POP};
    ASSERT_TRUE(WaitFor([&] { return notices == shownOnce; }));
    MovePointer(52, 50);
    // Longer than the 10 milliseconds to appear and the 20 to stay together, so a second showing
    // would have left its notices.
    Pump(60);
    EXPECT_EQ(notices, shownOnce);
    // What the program closed may come again: there is something new to tell.
    Tell(TTM_POP);
    // Emptied after the tip was closed, so that only the new showing is counted.
    notices.clear();
    MovePointer(54, 50);
    EXPECT_TRUE(WaitFor([&] { return notices == shownOnce; }));
}

TEST_F(ToolTipTest, TheParentGivesTextAndPlace) {
    // Without TTF_SUBCLASS nothing reaches the tip by itself, hence the relayed messages below.
    AddTool(5, {0, 30, 400, 300}, LPSTR_TEXTCALLBACK, 0);
    std::u16string seen;
    answer = [&](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        auto* const notice = reinterpret_cast<NMTTDISPINFO*>(lParam);
        if (message != WM_NOTIFY) {
            return 0;
        }
        if (notice->hdr.code == static_cast<UINT>(TTN_NEEDTEXTW)) {
            // Static, because the tip is handed a pointer that must still be valid after the
            // handler has returned.
            static std::u16string text = u"asked for";
            notice->lpszText = text.data();
            return TRUE;
        }
        if (notice->hdr.code == static_cast<UINT>(TTN_SHOW)) {
            seen = Text(tip);
            ::SetWindowPos(tip, nullptr, 33, 44, 55, 66, SWP_NOACTIVATE | SWP_NOZORDER);
            // TRUE tells the tip that the handler has placed it; otherwise it would move to its
            // own place.
            return TRUE;
        }
        return 0;
    };
    MovePointer(50, 50);
    MSG message = {parent, WM_MOUSEMOVE, 0, MAKELPARAM(50, 50), 0, {50, 50}};
    // Again and again, as a resting hand does: the test display's own pointer may come between.
    ASSERT_TRUE(WaitFor([&] {
        Tell(TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(&message));
        return IsShown();
    }));
    EXPECT_EQ(seen, u"asked for");
    RECT place;
    ::GetWindowRect(tip, &place);
    EXPECT_EQ(place.left, 33);
    // The handler put the top at 44 with a height of 66, which makes 110.
    EXPECT_EQ(place.bottom, 110);
    message.message = WM_LBUTTONDOWN;
    Tell(TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(&message));
    // Looked at without waiting: a relayed button press has to hide the tip at once.
    EXPECT_FALSE(IsShown());
}

TEST_F(ToolTipTest, DelaysCanBeSetTogetherAndBackToTheUsual) {
    const auto delays = [this] {
        return std::vector<LRESULT>{Tell(TTM_GETDELAYTIME, TTDT_INITIAL), Tell(TTM_GETDELAYTIME, TTDT_RESHOW),
                                    Tell(TTM_GETDELAYTIME, TTDT_AUTOPOP)};
    };
    // The low word 0xFFFF is -1 as a signed number, which brings the usual delays back. This is
    // needed first, since MakeTip has changed two of them.
    Tell(TTM_SETDELAYTIME, TTDT_AUTOMATIC, 0xFFFF);
    const std::vector<LRESULT> usual = delays();
    Tell(TTM_SETDELAYTIME, TTDT_AUTOMATIC, 1000);
    // From the one value, the delay between tools becomes a fifth and the time on show ten times
    // as much.
    EXPECT_EQ(delays(), (std::vector<LRESULT>{1000, 200, 10000}));
    Tell(TTM_SETDELAYTIME, TTDT_RESHOW, 7);
    EXPECT_EQ(delays(), (std::vector<LRESULT>{1000, 7, 10000}));
    Tell(TTM_SETDELAYTIME, TTDT_AUTOMATIC, 0xFFFF);
    EXPECT_EQ(delays(), usual);
}

TEST_F(ToolTipTest, NeverLeavesTheScreen) {
    RECT work;
    ::SystemParametersInfo(SPI_GETWORKAREA, 0, &work, 0);
    for (const DWORD style : {DWORD{0}, TTS_BALLOON}) {
        ::DestroyWindow(tip);
        MakeTip(style);
        // A tracked tool is shown and placed by message alone, so no pointer and no rectangle are
        // needed.
        AddTool(1, {}, u"a text that is long enough to reach over the edge", TTF_TRACK);
        TOOLINFO tool{};
        tool.hwnd = parent;
        tool.uId = 1;
        // One point lies 5 pixels inside the lower right corner and the other 50 pixels beyond the
        // upper left, so both pairs of edges are tried.
        for (const POINT point : {POINT{work.right - 5, work.bottom - 5}, POINT{work.left - 50, work.top - 50}}) {
            // Each coordinate is packed into 16 bits. A negative one such as -50 travels as 0xFFCE
            // and has to be read back as signed.
            Tell(TTM_TRACKPOSITION, 0, MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y)));
            Tell(TTM_TRACKACTIVATE, TRUE, reinterpret_cast<LPARAM>(&tool));
            RECT place;
            ::GetWindowRect(tip, &place);
            EXPECT_GE(place.left, work.left);
            EXPECT_GE(place.top, work.top);
            EXPECT_LE(place.right, work.right);
            EXPECT_LE(place.bottom, work.bottom);
        }
    }
}

TEST_F(ToolTipTest, ATreeShowsLabelsThatAreCutOff) {
    Make(WC_TREEVIEW, 0);
    std::u16string texts[] = {u"short", std::u16string(100, u'x')};
    RECT rows[2];
    for (int index = 0; index < 2; ++index) {
        TVINSERTSTRUCT item{};
        item.item.mask = TVIF_TEXT;
        item.item.pszText = texts[index].data();
        const LRESULT handle = Send(TVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&item));
        // TVM_GETITEMRECT expects the item's handle at the start of the rectangle that it then
        // fills. TRUE asks for the label alone instead of the whole row.
        std::memcpy(&rows[index], &handle, sizeof handle);
        Send(TVM_GETITEMRECT, TRUE, reinterpret_cast<LPARAM>(&rows[index]));
    }
    MovePointer(rows[1].left + 5, rows[1].top + 5);
    // The tree's own tip is not the fixture's, so it is looked up by its class and by the full
    // label as its window text.
    const auto isShown = [&] {
        const HWND label = ::FindWindow(TOOLTIPS_CLASS, texts[1].c_str());
        return label && ::IsWindowVisible(label);
    };
    EXPECT_TRUE(WaitFor(isShown));
    MovePointer(rows[0].left + 5, rows[0].top + 5);
    EXPECT_TRUE(WaitFor([&] { return !isShown(); }));
}

TEST_F(ToolTipTest, AnEditsBalloonEndsWithTheNextKey) {
    Make(u"Edit", 0, 20);
    const EDITBALLOONTIP contents = {sizeof contents, u"Title", u"text", TTI_ERROR};
    ASSERT_TRUE(Send(EM_SHOWBALLOONTIP, 0, reinterpret_cast<LPARAM>(&contents)));
    EXPECT_EQ(::GetFocus(), control);
    const auto balloon = [this] {
        const HWND popup = ::GetLastActivePopup(parent);
        // The balloon is found by its text, not by its title.
        return ::FindWindow(TOOLTIPS_CLASS, u"text") != nullptr && popup != nullptr;
    };
    EXPECT_TRUE(balloon());
    Type(u"x");
    EXPECT_FALSE(balloon());
}

}  // namespace
