// A press belongs to what was pressed.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/base/Geometry.h"
#include "platform/base/time/Clock.h"
#include "platform/windows/input/MousePress.h"
#include "platform/windows/menus/Menu.h"
#include "tests/platform/windows/Recorder.h"

namespace {

using desktop::MouseButton;
using testing::Contains;
using testing::IsEmpty;
using testing::Not;

/// A window with two halves that can be pressed, and another one beside it.
class Press : public testing::Test {
protected:
    // The part of the pad that a press remembers, to be compared with the part under the pointer
    // at the release.
    enum Half { Left, Right };

    Press() {
        // The pad's class has CS_DBLCLKS, so the second of two quick presses arrives as
        // WM_LBUTTONDBLCLK. Without a handler for it, that press would never begin.
        for (const UINT message : {WM_LBUTTONDOWN, WM_LBUTTONDBLCLK}) {
            recorder.Handle("pad", message, [this](HWND window, WPARAM, LPARAM lParam) {
                press.Begin(window, HalfAt(lParam));
                return LRESULT{0};
            });
        }
        recorder.Handle("pad", WM_LBUTTONUP, [this](HWND, WPARAM, LPARAM lParam) {
            clicks += press.Release(HalfAt(lParam));
            return LRESULT{0};
        });
        recorder.Only({WM_CANCELMODE, WM_KEYDOWN, WM_RBUTTONDOWN, WM_RBUTTONUP, WM_LBUTTONUP, WM_CONTEXTMENU});
        SetFocus(pad);
        // Creation and focus leave messages behind; they are dropped here so that tests see their
        // own.
        recorder.Pump();
        recorder.Take();
    }

    // Counts in client coordinates: with the pad's left edge at 100, a screen x of 150 is 50 and
    // thus Left, and 350 is 250 and thus Right.
    static Half HalfAt(LPARAM place) { return CPoint(place).x < 100 ? Left : Right; }
    std::vector<std::string> Pumped() {
        recorder.Pump();
        return recorder.Take();
    }
    void Simulate(const desktop::EventDetail& detail) { desktop::Display::Instance().Simulate({pad, 0, detail}); }

    Recorder recorder;
    HWND pad = recorder.Create("pad", {.style = WS_POPUP | WS_VISIBLE, .classStyle = CS_DBLCLKS});
    HWND other = recorder.Create("other", {.style = WS_POPUP | WS_VISIBLE, .place = {500, 100, 700, 300}});
    MousePress<Half> press;
    // A second, independent press, to show that beginning one ends another.
    MousePress<Half> otherPress;
    int clicks = 0;
};

TEST_F(Press, ClicksOnlyWhereItBegan) {
    // An x of 150 lies in the left half, 350 in the right half and 600 on the other window. The
    // first case moves within one half and still counts.
    const struct {
        CPoint from, to;
        int clicks;
    } cases[] = {{{150, 200}, {160, 250}, 1},
                 {{150, 200}, {350, 200}, 0},
                 {{150, 200}, {600, 200}, 0},
                 {{600, 200}, {150, 200}, 0},
                 {{350, 200}, {350, 200}, 1}};
    for (const auto& [from, to, expected] : cases) {
        clicks = 0;
        PressButton(from.x, from.y);
        recorder.Pump();
        ReleaseButton(to.x, to.y);
        recorder.Pump();
        EXPECT_EQ(clicks, expected) << from.x << " to " << to.x;
        EXPECT_FALSE(press);
        // The capture must be given back even when the release was no click, or the pad would go
        // on receiving the mouse.
        EXPECT_EQ(GetCapture(), nullptr);
    }
    // Of two quick ones both count.
    clicks = 0;
    for (int click = 0; click < 2; ++click) {
        PressButton(150, 150);
        ReleaseButton(150, 150);
    }
    recorder.Pump();
    EXPECT_EQ(clicks, 2);
}

TEST_F(Press, IsEndedByWhateverComesBetween) {
    // Each entry is a way to interrupt a held press, with the name that is printed on failure.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"Escape", [] { PressKey(VK_ESCAPE), ReleaseKey(VK_ESCAPE); }},
        {"another button",
         [] { PressButton(150, 200, MouseButton::Right), ReleaseButton(150, 200, MouseButton::Right); }},
        {"another program",
         [&] {
             Simulate(desktop::FocusChanged{false, false});
         }},
        {"another window's capture", [&] { SetCapture(other); }},
        {"another press", [&] { otherPress.Begin(other); }},
        {"being disabled", [&] { EnableWindow(pad, FALSE); }}};
    for (const auto& [name, end] : ends) {
        PressButton(150, 200);
        recorder.Pump();
        // The interruption proves nothing unless the press is really held, so the test stops here
        // if it is not.
        ASSERT_TRUE(press.IsHeldDown()) << name;
        ASSERT_EQ(GetCapture(), pad) << name;
        // Forgets the messages of the press, so that what is heard next comes from the
        // interruption.
        recorder.Take();
        end();
        const std::vector<std::string> heard = Pumped();
        EXPECT_THAT(heard, Contains("pad: WM_CANCELMODE")) << name;
        // What ends a press does nothing else.
        EXPECT_THAT(heard, Not(Contains("pad: WM_KEYDOWN"))) << name;
        EXPECT_THAT(heard, Not(Contains("pad: WM_RBUTTONDOWN"))) << name;
        EXPECT_THAT(heard, Not(Contains("pad: WM_CONTEXTMENU"))) << name;
        EXPECT_FALSE(press) << name;
        EXPECT_NE(GetCapture(), pad) << name;
        // The button is physically still down after the interruption. Its release must not count,
        // and as the counter is never reset in this loop, one wrong click would show in all later
        // rounds too.
        ReleaseButton(150, 200);
        recorder.Pump();
        EXPECT_EQ(clicks, 0) << name;
        // Undoes whatever the interruption has done, whichever it was, so that the next round
        // starts with an enabled, focused pad and a free mouse.
        ReleaseCapture();
        EnableWindow(pad, TRUE);
        Simulate(desktop::FocusChanged{true, false});
        SetFocus(pad);
        recorder.Pump();
    }
    // Afterwards Escape is a key like any other.
    recorder.Take();
    PressKey(VK_ESCAPE);
    EXPECT_THAT(Pumped(), Contains("pad: WM_KEYDOWN"));
    ReleaseKey(VK_ESCAPE);
}

TEST_F(Press, IsOverAfterAQuestionOfTheWindowThatWasLeft) {
    SetFocus(other);
    // Stands for a window that asks something when it loses the focus: the button comes up and is
    // handled in a nested pump, while the press on the pad is still being dealt with. Nothing may
    // remain held afterwards, as no further release will come.
    recorder.Handle("other", WM_KILLFOCUS, [this](HWND, WPARAM, LPARAM) {
        ReleaseButton(150, 200);
        recorder.Pump();
        return LRESULT{0};
    });
    PressButton(150, 200);
    recorder.Pump();
    EXPECT_EQ(GetFocus(), pad);
    EXPECT_FALSE(press);
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(Press, OfOneWindowEndsWithIt) {
    PressButton(150, 200);
    recorder.Pump();
    // The window goes while the button is down, so no release will reach it to end the press.
    DestroyWindow(pad);
    EXPECT_FALSE(press);
    EXPECT_EQ(GetCapture(), nullptr);
}

/// A frame that the layer draws, as documents and tool windows have it.
class FrameButtons : public testing::Test {
protected:
    FrameButtons() {
        recorder.Only({WM_SYSCOMMAND, WM_CLOSE});
        // The message is counted and not passed on, so the frame survives and can be closed again
        // in the same test.
        recorder.Handle("frame", WM_CLOSE, [this](HWND, WPARAM, LPARAM) { return ++closed, LRESULT{0}; });
        recorder.Pump();
        recorder.Take();
    }

    /// Somewhere in the frame, on the screen.
    CPoint Find(int hitCode) const {
        CRect window;
        GetWindowRect(frame, &window);
        // Goes row by row from the top and returns the first point with the wanted hit code, hence
        // the leftmost one in the highest row that has it. The offset of 3 leaves out the
        // outermost pixels.
        for (int y = window.top; y < window.top + 30; ++y) {
            for (int x = window.left; x < window.right; ++x) {
                const CPoint point(x + 3, y + 3);
                if (SendMessage(frame, WM_NCHITTEST, 0, MAKELPARAM(point.x, point.y)) == hitCode) {
                    return point;
                }
            }
        }
        // The failure is recorded but does not stop the test, so a point must still be returned.
        ADD_FAILURE() << "no " << hitCode;
        return {};
    }
    void Stroke(CPoint from, CPoint to) {
        PressButton(from.x, from.y);
        ReleaseButton(to.x, to.y);
        recorder.Pump();
    }

    Recorder recorder;
    HWND main = recorder.Create("main", {.style = WS_POPUP | WS_VISIBLE, .place = {0, 0, 800, 600}});
    HWND frame = recorder.CreateChild("frame", main, {100, 100, 400, 300}, WS_OVERLAPPEDWINDOW);
    int closed = 0;
};

TEST_F(FrameButtons, ActWhenPressedAndReleased) {
    const CPoint close = Find(HTCLOSE);
    const CPoint maximize = Find(HTMAXBUTTON);
    // A button acts when press and release both fall on it. These strokes miss one or the other,
    // and the last repeats the first to show that the abandoned press on the close button has left
    // nothing behind.
    Stroke({50, 50}, close);
    Stroke(close + CSize(0, 60), close);
    Stroke(maximize, close);
    Stroke(close, {50, 50});
    Stroke({50, 50}, close);
    EXPECT_EQ(closed, 0);
    EXPECT_FALSE(IsZoomed(frame));
    Stroke(close, close);
    EXPECT_EQ(closed, 1);
    Stroke(maximize, maximize);
    EXPECT_TRUE(IsZoomed(frame));
}

TEST_F(FrameButtons, TheCloseButtonFollowsTheSystemMenu) {
    const CPoint close = Find(HTCLOSE);
    // The button has no switch of its own: graying the menu entry turns it off, and enabling the
    // entry brings it back.
    EnableMenuItem(GetSystemMenu(frame, FALSE), SC_CLOSE, MF_GRAYED);
    Stroke(close, close);
    EXPECT_EQ(closed, 0);
    EnableMenuItem(GetSystemMenu(frame, FALSE), SC_CLOSE, MF_ENABLED);
    Stroke(close, close);
    EXPECT_EQ(closed, 1);
}

TEST_F(FrameButtons, TheIconOpensTheSystemMenuAndClosesAtADoubleClick) {
    // Looked up before the handler below is set, which then declares this single point to be the
    // icon and leaves all others to the default.
    const CPoint icon = Find(HTCAPTION);
    recorder.Handle("frame", WM_NCHITTEST, [=](HWND window, WPARAM wParam, LPARAM lParam) {
        return CPoint(lParam) == icon ? HTSYSMENU : DefWindowProc(window, WM_NCHITTEST, wParam, lParam);
    });
    int menus = 0;
    recorder.Handle("frame", WM_ENTERMENULOOP, [&](HWND, WPARAM, LPARAM) { return ++menus, LRESULT{0}; });
    // The menu opens, and a second click much later closes it.
    const auto queue = [&](DWORD time, bool isPress) {
        // The time is passed explicitly, so whether two clicks form a double click depends on
        // these numbers and not on how fast the test runs.
        desktop::Display::Instance().Simulate({main, time, desktop::MouseInput{icon, MouseButton::Left, isPress}});
    };
    const DWORD now = GetTickCount();
    // 5000 milliseconds apart, the clicks are two single ones: the first opens the menu and the
    // second closes it, which makes one menu and no WM_CLOSE.
    for (const DWORD time : {now, now + 5000}) {
        queue(time, true);
        queue(time + 10, false);
    }
    recorder.Pump();
    EXPECT_EQ(menus, 1);
    EXPECT_EQ(closed, 0);
    EXPECT_EQ(GetCapture(), nullptr);
    // 100 milliseconds apart, they form a double click: the first opens a menu again, for a total
    // of two, and the second closes the frame.
    for (const DWORD time : {now + 10000, now + 10100}) {
        queue(time, true);
        queue(time + 10, false);
    }
    recorder.Pump();
    EXPECT_EQ(menus, 2);
    EXPECT_EQ(closed, 1);
    // The other button opens it as on the rest of the caption.
    PressButton(icon.x, icon.y, MouseButton::Right);
    ReleaseButton(icon.x, icon.y, MouseButton::Right);
    // Queued before pumping, because an open menu runs its own loop and needs the key to end it.
    PressKey(VK_ESCAPE);
    ReleaseKey(VK_ESCAPE);
    recorder.Pump();
    EXPECT_EQ(menus, 3);
}

}  // namespace
