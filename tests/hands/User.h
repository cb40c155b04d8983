#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <bitset>
#include <deque>
#include <functional>
#include <initializer_list>
#include <utility>
#include <vector>

#include "platform/app/core/Wnd.h"
#include "platform/base/time/Clock.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "platform/desktop/Display.h"
#include "tests/hands/Keyboard.h"
#include "tests/hands/Mouse.h"

// A user at a program of the class library. What they do arrives as from the desktop: it is found by its place, and the
// windows above its target see it first. Points count from the window; without a window, from the screen.
namespace user {

inline void Pump() {
    MSG message;
    while (::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE)) {
        if (!CWnd::WalkPreTranslateTree(nullptr, &message)) {
            ::TranslateMessage(&message);
            ::DispatchMessage(&message);
        }
    }
}

/// When the user does the next thing. A busy program hears of it later.
inline DWORD& Clock() {
    static DWORD time = ::GetTickCount();
    return time;
}

/// People are quick. But a second between two clicks makes no double click of them.
inline DWORD UsualPause(const desktop::EventDetail& detail) {
    return std::holds_alternative<desktop::MouseInput>(detail) ? 1000 : 50;
}

inline void Queue(HWND window, desktop::EventDetail detail, DWORD millisecondsLater) {
    static std::bitset<256> downKeys;
    if (const auto* const key = std::get_if<desktop::KeyInput>(&detail)) {
        // Whoever acts in the middle of what a key has brought has let it go.
        if (key->pressed && !key->repeated && downKeys[static_cast<BYTE>(key->virtualKey)]) {
            Queue(window, hands::KeyUp(key->virtualKey), millisecondsLater);
        }
        downKeys[static_cast<BYTE>(key->virtualKey)] = key->pressed;
    }
    desktop::Display::Instance().Simulate(
        {::GetAncestor(window, GA_ROOT), Clock() += millisecondsLater, std::move(detail)});
}

inline void Queue(HWND window, const desktop::EventDetail& detail) {
    Queue(window, detail, UsualPause(detail));
}

inline void Send(HWND window, desktop::EventDetail detail) {
    Queue(window, std::move(detail));
    Pump();
}

// ---- the mouse ----

/// A point on the screen, and the top-level window that the desktop tells of the mouse there. It stays the same when
/// the window ends meanwhile.
struct Spot {
    Spot(HWND window, CPoint point) : place(point) {
        ::ClientToScreen(window, &place);
        // A mirrored window counts a pixel from its other edge.
        place.x -= (::GetWindowLong(window, GWL_EXSTYLE) & WS_EX_LAYOUTRTL) != 0;
        const HWND holder = ::GetCapture();
        receiver = ::GetAncestor(window ? window : holder ? holder : ::WindowFromPoint(place), GA_ROOT);
    }
    POINT place;
    HWND receiver;
};

/// Moves there and, if a button is given, presses or releases it.
inline void Mouse(HWND window, CPoint point, desktop::MouseButton button = desktop::MouseButton::None,
                  bool pressed = false) {
    const Spot spot(window, point);
    for (const desktop::EventDetail& move : hands::Reach(spot.place)) {
        Send(spot.receiver, move);
    }
    if (button != desktop::MouseButton::None) {
        Send(spot.receiver, desktop::MouseInput{spot.place, button, pressed});
    }
}

inline CPoint MiddleOf(HWND window) {
    CRect rect;
    ::GetClientRect(window, &rect);
    return rect.CenterPoint();
}

/// On an upright spin button.
inline CPoint ArrowOf(HWND spin, bool isUp) {
    const CPoint middle = MiddleOf(spin);
    return {middle.x, middle.y + (isUp ? -middle.y : middle.y) / 2};
}

inline void Press(HWND window, CPoint point) {
    Mouse(window, point, desktop::MouseButton::Left, true);
}

inline void Release(HWND window, CPoint point) {
    Mouse(window, point, desktop::MouseButton::Left, false);
}

inline void Click(HWND window, CPoint point, desktop::MouseButton button = desktop::MouseButton::Left) {
    const Spot spot(window, point);
    Send(spot.receiver, hands::MoveTo(spot.place));
    // Some controls wait for the release while they handle the press.
    Queue(spot.receiver, hands::ButtonDown(spot.place, button));
    Send(spot.receiver, hands::ButtonUp(spot.place, button));
}

inline void Click(HWND window) {
    Click(window, MiddleOf(window));
}

/// For what opens something with a message loop of its own: the keys that follow have to wait in the queue, too.
inline void QueueClick(HWND window, CPoint point, desktop::MouseButton button = desktop::MouseButton::Left) {
    const Spot spot(window, point);
    for (const desktop::EventDetail& event : hands::Click(spot.place, button)) {
        Queue(spot.receiver, event);
    }
}

inline void QueueClick(HWND window) {
    QueueClick(window, MiddleOf(window));
}

/// `staysDown`: the second press isn't released.
inline void DoubleClick(HWND window, CPoint point, bool staysDown = false) {
    const Spot spot(window, point);
    const hands::Events events = hands::DoubleClick(spot.place);
    Send(spot.receiver, events.front());
    for (auto event = events.begin() + 1; event != events.end() - staysDown; ++event) {
        Queue(spot.receiver, *event, 50);
    }
    Pump();
}

inline void Drag(HWND window, CPoint from, CPoint to) {
    const Spot end(window, to);
    for (const desktop::EventDetail& event : hands::DragTo(Spot(window, from).place, end.place)) {
        Send(end.receiver, event);
    }
    Send(end.receiver, hands::ButtonUp(end.place));
}

/// From the first point to the last, all on the screen. The events are queued together, since a drag of data has a
/// message loop of its own.
inline void DragAlong(HWND window, std::initializer_list<CPoint> points) {
    const auto queue = [window](CPoint point, desktop::MouseButton button = desktop::MouseButton::None,
                                bool pressed = false) {
        Queue(window, desktop::MouseInput{point, button, pressed});
        // Moves that follow each other are merged; a key between them keeps them apart.
        Queue(window, hands::KeyUp(VK_PAUSE));
    };
    queue(*points.begin());
    Pump();
    queue(*points.begin(), desktop::MouseButton::Left, true);
    for (const CPoint& point : points) {
        queue(point);
    }
    queue(*std::rbegin(points), desktop::MouseButton::Left, false);
    Pump();
}

/// Positive: away from the user.
inline void Wheel(HWND window, CPoint point, int notches) {
    const Spot spot(window, point);
    for (const desktop::EventDetail& event : hands::Wheel(spot.place, notches)) {
        Send(spot.receiver, event);
    }
}

/// Parts of a notch, or many at once, as touchpads and free wheels send them. A notch is 120.
inline void FineWheel(HWND window, CPoint point, int delta) {
    const Spot spot(window, point);
    Send(spot.receiver, hands::MoveTo(spot.place));
    Send(spot.receiver, desktop::WheelInput{spot.place, delta, false});
}

// ---- the keyboard ----

/// Presses the keys together, the first one first. They wait for the program's loop.
inline void QueueKeys(const std::vector<int>& keys) {
    const HWND window = ::GetActiveWindow();
    for (const int key : keys) {
        Queue(window, hands::KeyDown(key));
    }
    for (auto key = std::rbegin(keys); key != std::rend(keys); ++key) {
        Queue(window, hands::KeyUp(*key));
    }
}

/// The same, and each is handled before the next one comes.
inline void Keys(const std::vector<int>& keys) {
    const HWND window = ::GetActiveWindow();
    for (const int key : keys) {
        Send(window, hands::KeyDown(key));
    }
    for (auto key = std::rbegin(keys); key != std::rend(keys); ++key) {
        Send(window, hands::KeyUp(*key));
    }
}

/// The key is held while the object lives.
class HeldKey {
public:
    explicit HeldKey(int key) : key_(key) { Send(::GetActiveWindow(), hands::KeyDown(key_)); }
    ~HeldKey() { Send(::GetActiveWindow(), hands::KeyUp(key_)); }
    HeldKey(const HeldKey&) = delete;
    HeldKey& operator=(const HeldKey&) = delete;

private:
    int key_;
};

/// A moment too long, so that it repeats.
inline void QueueHeldKey(int key) {
    const HWND window = ::GetActiveWindow();
    for (const bool isRepeated : {false, true, true, true}) {
        Queue(window, hands::KeyDown(key, isRepeated));
    }
    Queue(window, hands::KeyUp(key));
}
inline void HoldKey(int key) {
    QueueHeldKey(key);
    Pump();
}

/// Into the window with the keyboard.
inline void Type(std::u16string_view text) {
    hands::Type(text, [](desktop::EventDetail detail) { Send(::GetActiveWindow(), std::move(detail)); });
}

// ---- in the middle of what the program does ----

/// For what has a message loop of its own, as drags, menus and dialogs: each step is taken when the program waits for
/// its user, who sees by then what the last one has brought. Steps queue their input.
inline void OneByOne(std::deque<std::function<void()>> steps) {
    const auto next = [&steps] {
        const std::function<void()> step = std::move(steps.front());
        steps.pop_front();
        step();
    };
    desktop::Display& display = desktop::Display::Instance();
    display.SimulateUser([&](int mayWait) {
        if (mayWait != 0 && !steps.empty()) {
            next();
        } else if (mayWait != 0) {
            ::Sleep(static_cast<DWORD>(std::clamp(mayWait, 1, 10)));
        }
    });
    while (!steps.empty()) {
        next();
        Pump();
    }
    display.SimulateUser(nullptr);
}

// ---- before and after a test ----

/// After each test the user lets go of everything.
class Rest : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override {
        for (const desktop::EventDetail& event : hands::LetGo()) {
            Send(nullptr, event);
        }
    }
};

class Presence : public testing::Environment {
    void SetUp() override {
        hands::PutAwayOtherPointer();
        testing::UnitTest::GetInstance()->listeners().Append(new Rest);
    }
};
inline testing::Environment* const presence = testing::AddGlobalTestEnvironment(new Presence);

// ---- waiting ----

/// Lets timers run until it holds. False: it never did.
template <class Condition>
bool WaitFor(Condition holds) {
    for (int ticks = 0; ticks < 3000 && !holds(); ++ticks) {
        ::Sleep(10);
        Pump();
    }
    return holds();
}

/// Rests the mouse there until a tip says this.
inline bool WaitForTip(HWND window, CPoint point, const CString& text) {
    return WaitFor([&] {
        Mouse(window, point);  // again and again, since the desktop tells of its own pointer, too
        for (HWND tip = nullptr; (tip = ::FindWindowEx(nullptr, tip, TOOLTIPS_CLASS, nullptr));) {
            CString said;
            CWnd::FromHandle(tip)->GetWindowText(said);
            if (::IsWindowVisible(tip) && said == text) {
                return true;
            }
        }
        return false;
    });
}

}  // namespace user
