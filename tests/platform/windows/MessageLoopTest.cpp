/*
 * Checks the order in which a thread gets messages, input, the quit message, painting and timers,
 * and how posting and sending from other threads fit in. MessageLoop gives each test a drained
 * queue and a visible window, to which the tests attach handlers by name. Control goes from the
 * queue through PeekMessage or GetMessage to DispatchMessage and on to those handlers, which may
 * run loops of their own. Tests with a second thread join it before they end, except the one that
 * ends the whole process.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <thread>

#include "platform/base/time/Clock.h"
#include "platform/desktop/Display.h"
#include "tests/platform/windows/Recorder.h"

namespace {

class MessageLoop : public testing::Test {
protected:
    // Empties the queue of what creating and showing the window left there, so that a test sees
    // its own messages alone.
    MessageLoop() { recorder.Pump(); }

    // Dispatches what it takes, so that handlers run and painting gets done. PeekMessage does not
    // stop at WM_QUIT, which is listed like the others.
    std::vector<UINT> TakeAll() {
        std::vector<UINT> taken;
        MSG message;
        while (PeekMessage(&message, nullptr, 0, 0, PM_REMOVE)) {
            taken.push_back(message.message);
            DispatchMessage(&message);
        }
        return taken;
    }

    Recorder recorder;
    HWND window = recorder.Create("window", {.style = WS_POPUP | WS_VISIBLE});
};

TEST_F(MessageLoop, TakesPostedThenInputThenQuitThenPaintThenTimers) {
    // The five are raised in exactly the reverse of the order expected below, so a plain first-in,
    // first-out queue would fail. The sleep makes the timer of 10 ms due before anything is taken.
    SetTimer(window, 1, 10, nullptr);
    Sleep(12);
    InvalidateRect(window, nullptr, TRUE);
    PostQuitMessage(3);
    PressKey('A');
    PostMessage(window, WM_USER, 0, 0);
    EXPECT_THAT(TakeAll(), testing::ElementsAre(WM_USER, WM_KEYDOWN, WM_QUIT, WM_PAINT, WM_TIMER));
}

TEST_F(MessageLoop, DoesNotSleepWhenWhatWasSeenComingIsSwallowed) {
    // This answer swallows the click. The question is asked because no window is active after the
    // next line.
    recorder.Handle("window", WM_MOUSEACTIVATE, [](HWND, WPARAM, LPARAM) { return LRESULT{MA_NOACTIVATEANDEAT}; });
    SetActiveWindow(nullptr);
    RECT place;
    GetWindowRect(window, &place);
    const POINT point{place.left + 5, place.top + 5};
    auto& display = desktop::Display::Instance();
    display.Simulate({window, 0, desktop::MouseInput{point, desktop::MouseButton::None, false}});
    recorder.Pump();
    display.Simulate({window, 0, desktop::MouseInput{point, desktop::MouseButton::Left, true}});
    // If GetMessage did go to sleep, this timer would wake it after 20 seconds, and the test would
    // fail instead of hanging.
    SetTimer(window, 1, 20'000, nullptr);

    MSG message;
    ASSERT_TRUE(PeekMessage(&message, nullptr, 0, 0, PM_NOREMOVE));
    ASSERT_EQ(message.message, WM_LBUTTONDOWN);
    // Looking without removing showed the click; taking it asks for activation and loses it.
    // GetMessage then returns WM_NULL rather than waiting for something else.
    GetMessage(&message, nullptr, 0, 0);
    EXPECT_EQ(message.message, WM_NULL);
    display.Simulate({window, 0, desktop::MouseInput{point, desktop::MouseButton::Left, false}});
    recorder.Pump();
}

TEST_F(MessageLoop, PaintCountsAsDoneAlsoWithoutPainting) {
    // The handler never calls BeginPaint. If the window stayed invalid, TakeAll would get WM_PAINT
    // again and again without end.
    recorder.Handle("window", WM_PAINT, [](HWND, WPARAM, LPARAM) { return LRESULT{0}; });
    InvalidateRect(window, nullptr, TRUE);
    EXPECT_THAT(TakeAll(), testing::ElementsAre(WM_PAINT));
}

TEST_F(MessageLoop, FiltersByWindowAndNumber) {
    const HWND child = recorder.CreateChild("child", window, {0, 0, 10, 10});
    const HWND other = recorder.Create("other", {.style = WS_POPUP});
    PostMessage(other, WM_USER, 0, 0);
    PostMessage(window, WM_USER + 1, 0, 0);
    PostMessage(child, WM_USER + 2, 0, 0);
    MSG message;
    // A window's filter takes in its children, so the child's WM_USER + 2 is found, while WM_USER
    // + 1 lies below the range. It is left in the queue here and removed by the next call.
    EXPECT_TRUE(PeekMessage(&message, window, WM_USER + 2, WM_USER + 9, PM_NOREMOVE));
    EXPECT_TRUE(PeekMessage(&message, window, WM_USER + 2, WM_USER + 9, PM_REMOVE));
    EXPECT_EQ(message.hwnd, child);
    EXPECT_FALSE(PeekMessage(&message, window, WM_USER + 2, WM_USER + 9, PM_REMOVE));
    // Without a filter the oldest message comes first, the one for the other window.
    EXPECT_TRUE(PeekMessage(&message, nullptr, 0, 0, PM_REMOVE));
    EXPECT_EQ(message.hwnd, other);
}

TEST_F(MessageLoop, OtherThreadsWakeIt) {
    std::thread worker([this] {
        for (WPARAM i = 0; i < 1000; ++i) {
            PostMessage(window, WM_USER, i, 0);
        }
    });
    MSG message;
    for (WPARAM i = 0; i < 1000; ++i) {
        // Passes over whatever else arrives. The numbers must come in the order in which they were
        // posted, with none lost.
        do {
            GetMessage(&message, nullptr, 0, 0);
        } while (message.message != WM_USER);
        ASSERT_EQ(message.wParam, i);
    }
    worker.join();
}

TEST_F(MessageLoop, OtherThreadsAreAnsweredByTheWindowsOwn) {
    const std::thread::id own = std::this_thread::get_id();
    // The sender is the worker, yet the handler has to run in the thread that made the window. It
    // answers 40 + 2 = 42 across threads.
    recorder.Handle("window", WM_USER, [&](HWND, WPARAM wParam, LPARAM lParam) {
        EXPECT_EQ(std::this_thread::get_id(), own);
        return static_cast<LRESULT>(wParam) + lParam;
    });
    bool ticked = false;
    recorder.Handle("window", WM_TIMER, [&](HWND, WPARAM, LPARAM) { return LRESULT{ticked = true}; });
    std::atomic<bool> isDone = false;
    bool hasHeard = false;
    recorder.Handle("window", WM_USER + 1, [&](HWND, WPARAM, LPARAM) {
        // The delay would expose a broadcast that returns before the handler is through.
        Sleep(10);
        return LRESULT{hasHeard = true};
    });
    std::thread worker([&] {
        EXPECT_EQ(SendMessage(window, WM_USER, 40, 2), 42);
        SendMessage(HWND_BROADCAST, WM_USER + 1, 0, 0);
        EXPECT_TRUE(hasHeard) << "what is sent to all has to be done, too, before the sender goes on";
        EXPECT_EQ(SetTimer(nullptr, 0, 10, nullptr), 0U) << "it has no loop that could take its ticks";
        EXPECT_EQ(SetTimer(window, 7, 10, nullptr), 7U);
        isDone = true;
        // Wakes the loop below so that it looks at isDone again, which is why the flag is set
        // first.
        PostMessage(window, WM_NULL, 0, 0);
    });
    MSG message;
    while (!isDone || !ticked) {
        GetMessage(&message, nullptr, 0, 0);
        DispatchMessage(&message);
    }
    worker.join();
}

TEST_F(MessageLoop, OtherThreadsWaitForNoWindowThatIsGone) {
    std::thread worker([this] {
        EXPECT_EQ(SendMessage(window, WM_USER, 0, 0), 0);
        EXPECT_EQ(SendMessage(window, WM_USER, 0, 0), 0);
        EXPECT_EQ(SendMessage(HWND_BROADCAST, WM_USER, 0, 0), 0);
    });
    // Gives the worker time to be waiting in its first send. No loop runs here, so the destruction
    // of the window has to release it; the later sends find no window and give 0 at once.
    Sleep(10);
    DestroyWindow(window);
    worker.join();
}

TEST_F(MessageLoop, WhatACallerPassesOverIsThereForTheHandlersOfWhatItTakes) {
    const HWND other = recorder.Create("other", {.style = WS_POPUP | WS_VISIBLE, .place = {500, 100, 600, 200}});
    SetActiveWindow(window);
    recorder.Pump();
    std::vector<UINT> seen;
    recorder.Handle("other", WM_MOUSEACTIVATE, [&](HWND, WPARAM, LPARAM) {
        seen = TakeAll();  // as a question does that it asks
        return LRESULT{MA_NOACTIVATE};
    });
    // PeekMessage below asks for mouse messages of the other window alone, so this key is passed
    // over and the later one is not reached. Both must still be found by the loop inside the
    // handler.
    PressKey('A');
    PressButton(510, 110);
    PressKey('B');
    MSG message;
    ASSERT_TRUE(PeekMessage(&message, other, WM_MOUSEFIRST, WM_MOUSELAST, PM_REMOVE));
    EXPECT_EQ(message.message, WM_LBUTTONDOWN);
    EXPECT_THAT(seen, testing::ElementsAre(WM_KEYDOWN, WM_KEYDOWN));
    ReleaseButton(510, 110);
    recorder.Pump();
}

/// Made before the queue, so that it ends after everything that is destroyed with the program's globals.
struct LongEnd {
    ~LongEnd() {
        // The flag is set in the child process of the exit test, so the ordinary end of the test
        // program is not delayed. The pause leaves the detached thread time to post while globals
        // are already gone.
        if (isLong) {
            Sleep(50);
        }
    }
    bool isLong = false;
} longEnd;

TEST_F(MessageLoop, OtherThreadsMayPostUntilTheProgramIsGone) {
    const auto post = [this] {
        for (;;) {
            PostMessage(window, WM_USER, 0, 0);
        }
    };
    // The thread is detached and posts without end, so the process must come to its end with code
    // 0 while posting goes on.
    EXPECT_EXIT(
        {
            longEnd.isLong = true;
            std::thread(post).detach();
            std::exit(0);
        },
        testing::ExitedWithCode(0), "");
}

TEST_F(MessageLoop, NestedLoopHandsTheQuitMessageOn) {
    recorder.Handle("window", WM_USER, [](HWND, WPARAM, LPARAM) {
        MSG inner;
        while (GetMessage(&inner, nullptr, 0, 0)) {
            DispatchMessage(&inner);
        }
        // The inner loop has used up WM_QUIT. Without posting it again, with the same code 7, the
        // outer loop would wait for ever.
        PostQuitMessage(static_cast<int>(inner.wParam));
        return LRESULT{0};
    });
    PostMessage(window, WM_USER, 0, 0);
    PostQuitMessage(7);
    MSG message;
    while (GetMessage(&message, nullptr, 0, 0)) {
        DispatchMessage(&message);
    }
    EXPECT_EQ(message.wParam, 7U);
}

TEST_F(MessageLoop, FastTimersKeepTheirLowerLimitAndLateTicksAreDropped) {
    int ticks = 0;
    recorder.Handle("window", WM_TIMER, [&](HWND, WPARAM, LPARAM) { return LRESULT{++ticks}; });
    SetTimer(window, 1, 1, nullptr);
    const ULONGLONG start = GetTickCount64();
    while (ticks < 5) {
        MSG message;
        GetMessage(&message, nullptr, 0, 0);
        DispatchMessage(&message);
    }
    // The requested 1 ms is raised to 10, so five ticks take 50 ms; the clock counts whole
    // milliseconds and may show one less.
    EXPECT_GE(GetTickCount64() - start, 49U);
    // Long enough for several ticks, of which a single one may be delivered afterwards.
    Sleep(60);
    ticks = 0;
    recorder.Pump();
    EXPECT_EQ(ticks, 1);
    KillTimer(window, 1);
    Sleep(12);
    recorder.Pump();
    EXPECT_EQ(ticks, 1);
}

// Outside of the test because the timer procedure is a plain function and cannot capture.
int callbackTicks = 0;

TEST_F(MessageLoop, TimersWithAProcedureNeedNoWindow) {
    callbackTicks = 0;
    const auto count = [](HWND, UINT, UINT_PTR id, DWORD) {
        ++callbackTicks;
        KillTimer(nullptr, id);
    };
    const UINT_PTR first = SetTimer(nullptr, 0, 10, count);
    const UINT_PTR second = SetTimer(nullptr, 0, 10, count);
    EXPECT_NE(first, second);
    while (callbackTicks < 2) {
        MSG message;
        GetMessage(&message, nullptr, 0, 0);
        DispatchMessage(&message);
    }
    // Both timers stopped themselves at their first tick, so more than two further periods must
    // bring nothing.
    Sleep(25);
    recorder.Pump();
    EXPECT_EQ(callbackTicks, 2);
}

TEST_F(MessageLoop, RegisteredMessagesAreTheSameForTheSameName) {
    const UINT first = RegisterWindowMessage(u"commdlg_FindReplace");
    // Registered messages have numbers from 0xC000 up, out of the way of WM_USER and WM_APP.
    EXPECT_GE(first, 0xC000U);
    EXPECT_EQ(RegisterWindowMessage(u"commdlg_FindReplace"), first);
    EXPECT_NE(RegisterWindowMessage(u"other"), first);
}

}  // namespace
