/*
 * Plays the end of a session in two steps: the desktop first announces it, which has the windows
 * asked, and then reports the decision, which has them told. Two top-level windows log the
 * messages and note in told whether the session really ends. Hear runs a message loop for each
 * piece of news until WM_QUIT or a timer ends it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/base/time/Clock.h"
#include "tests/platform/windows/Recorder.h"

namespace {

using testing::ElementsAre;

/// The end of the user's session, as programs hear of it.
class Session : public testing::Test {
protected:
    Session() {
        recorder.Only({WM_QUERYENDSESSION, WM_ENDSESSION, WM_QUIT});
        for (const char* const name : {"first", "second"}) {
            recorder.Create(name, {.style = WS_POPUP | WS_VISIBLE});
            // wParam is nonzero if the session ends and zero if it goes on after all.
            recorder.Handle(name, WM_ENDSESSION, [this](HWND, WPARAM ends, LPARAM) {
                told.push_back(ends != 0);
                return LRESULT{0};
            });
        }
        recorder.Pump();
        recorder.Take();
    }

    /// Answers whether the program was asked to end.
    bool Hear(desktop::EventDetail news) {
        desktop::Display::Instance().Simulate({nullptr, GetTickCount(), std::move(news)});
        // A handler may ask the user, so the windows hear of it from the loop.
        MSG message{};
        // Bounds the wait: if no WM_QUIT comes, this timer ends the loop after about 50
        // milliseconds. It has no callback, so its lParam is 0, and timers that do have one do not
        // stop the loop.
        const UINT_PTR timer = SetTimer(nullptr, 0, 50, nullptr);
        do {
            GetMessage(&message, nullptr, 0, 0);
            DispatchMessage(&message);
        } while (message.message != WM_QUIT && (message.message != WM_TIMER || message.lParam));
        KillTimer(nullptr, timer);
        return message.message == WM_QUIT;
    }

    Recorder recorder;
    std::vector<bool> told;
};

// Agreement alone ends nothing: WM_ENDSESSION and WM_QUIT wait for the decision. The window
// created last is asked first.
TEST_F(Session, EndsWhenAllAgree) {
    EXPECT_FALSE(Hear(desktop::SessionEnding{}));
    EXPECT_THAT(recorder.Take(), ElementsAre("second: WM_QUERYENDSESSION", "first: WM_QUERYENDSESSION"));
    EXPECT_TRUE(Hear(desktop::SessionDecided{true}));
    EXPECT_THAT(told, ElementsAre(true, true));
}

TEST_F(Session, GoesOnWhenOneRefuses) {
    recorder.Handle("second", WM_QUERYENDSESSION, [](HWND, WPARAM, LPARAM) { return LRESULT{FALSE}; });
    EXPECT_FALSE(Hear(desktop::SessionEnding{}));
    // The first refusal stops the round: "first" is never asked, so it is not told anything
    // either.
    EXPECT_THAT(recorder.Take(), ElementsAre("second: WM_QUERYENDSESSION", "second: WM_ENDSESSION"));
    EXPECT_THAT(told, ElementsAre(false));
}

// Both windows agreed here, so both have to hear that the session goes on.
TEST_F(Session, GoesOnWhenAnotherProgramRefuses) {
    Hear(desktop::SessionEnding{});
    EXPECT_FALSE(Hear(desktop::SessionDecided{false}));
    EXPECT_THAT(told, ElementsAre(false, false));
}

}  // namespace
