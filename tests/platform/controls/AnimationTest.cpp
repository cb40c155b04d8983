/*
 * Plays a small clip in an animation control and watches the pixels it leaves on the window.
 * Nothing is drawn unless messages are pumped, so the tests wait with WaitFor, which dispatches
 * them until a condition holds or five seconds have passed. The clip shows red and then blue at
 * the left.
 */
#include "platform/controls/simple/AnimateMessages.h"

#include "platform/base/resources/Resource.h"
#include "platform/base/time/Clock.h"
#include "platform/graphics/gdi/Gdi.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

constexpr COLORREF kRed = RGB(255, 0, 0);
constexpr COLORREF kBlue = RGB(0, 0, 255);

class AnimationTest : public ControlTest {
protected:
    COLORREF PixelAt(int x) const {
        const HDC context = ::GetDC(control);
        const COLORREF color = ::GetPixel(context, x, 5);
        ::ReleaseDC(control, context);
        return color;
    }
    /// Lets the program run until something has happened.
    static bool WaitFor(const std::function<bool()>& hasHappened) {
        constexpr DWORD kPatience = 5000;
        const DWORD start = ::GetTickCount();
        // The unsigned difference stays right even if the tick count wraps to 0 during the wait.
        while (!hasHappened() && ::GetTickCount() - start < kPatience) {
            MSG message;
            while (::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE)) {
                ::DispatchMessage(&message);
            }
            ::Sleep(1);
        }
        return hasHappened();
    }
    bool WaitForColor(COLORREF color) const {
        return WaitFor([&] { return PixelAt(5) == color; });
    }
    bool Open(int id) const { return Send(ACM_OPEN, 0, reinterpret_cast<LPARAM>(MAKEINTRESOURCE(id))) != 0; }
};

TEST_F(AnimationTest, PlaysByItselfOnTheParentsGround) {
    Make(ANIMATE_CLASS, ACS_AUTOPLAY | ACS_TRANSPARENT);
    ASSERT_TRUE(Open(7));
    EXPECT_TRUE(Send(ACM_ISPLAYING));
    RECT client;
    ::GetClientRect(control, &client);
    EXPECT_EQ(client.right, 20);
    EXPECT_EQ(client.bottom, 10);
    EXPECT_TRUE(WaitForColor(kRed));
    EXPECT_TRUE(WaitForColor(kBlue));
    // The clip is transparent at x = 15, so the parent's ground shows there.
    EXPECT_EQ(PixelAt(15), ::GetSysColor(COLOR_BTNFACE));
    // Red again after blue shows that the clip starts over by itself.
    EXPECT_TRUE(WaitForColor(kRed));
    Send(ACM_STOP);
    EXPECT_EQ(commands, (std::vector{ACN_START, ACN_STOP}));
}

TEST_F(AnimationTest, StopsAfterSoManyTimes) {
    Make(ANIMATE_CLASS, 0);
    EXPECT_FALSE(Open(8));
    // Without an open clip there is nothing to play. The arguments mean once, from frame 0 to the
    // last, which 0xFFFF stands for.
    EXPECT_FALSE(Send(ACM_PLAY, 1, MAKELPARAM(0, 0xFFFF)));
    ASSERT_TRUE(Open(7));
    EXPECT_FALSE(Send(ACM_ISPLAYING));
    Send(ACM_PLAY, 1, MAKELPARAM(0, 0xFFFF));
    EXPECT_TRUE(WaitForColor(kBlue));
    EXPECT_TRUE(WaitFor([this] { return !Send(ACM_ISPLAYING); }));
    // The last frame stays visible after the end.
    EXPECT_EQ(PixelAt(5), kBlue);
}

}  // namespace
