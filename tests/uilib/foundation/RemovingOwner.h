#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <initializer_list>
#include <limits>

#include "platform/app/core/WinApp.h"
#include "platform/app/core/Wnd.h"
#include "platform/base/text/HostText.h"

/// A program in which nothing may go wrong that its user would have to be told.
class SilentProgram : public CWinApp {
public:
    SilentProgram() : CWinApp(u"Ending") {}

    int DoMessageBox(LPCTSTR text, UINT, UINT) override {
        ADD_FAILURE() << "the user is told: " << ToUtf8(CString(text));
        return IDOK;
    }
};

/// A window that lets a test know of all its messages.
template <class Base>
class Listening : public Base {
public:
    using Base::Base;

    /// What a derived control hears by an override counts like a message.
    void Tell() {
        if (onMessage) {
            onMessage(WM_NULL, 0);
        }
    }

    std::function<void(UINT, WPARAM)> onMessage;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (onMessage) {
            onMessage(message, wParam);
        }
        return Base::WindowProc(message, wParam, lParam);
    }
};

/// On the screen.
class ListeningOwner : public Listening<CWnd> {
public:
    ListeningOwner() {
        CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE | WS_CLIPCHILDREN, CRect(0, 0, 640, 600),
                 nullptr, 0);
    }
    ~ListeningOwner() override { DestroyWindow(); }
};

/// Makes the attempt until it hears of nothing new. It calls what it gets at each message, which answers true at one of
/// them: the first time at the first, the next time at the second, and so on. Answers how often it was made.
template <class Attempt>
int StopAtEachMessage(Attempt attempt, int most = std::numeric_limits<int>::max()) {
    int last = 0;
    int heard = 0;
    do {
        ++last;
        heard = 0;
        attempt([&] { return heard < last && ++heard == last; });
    } while (heard == last && last < most);
    return last;
}

/// Makes each call as a plain program does. The scene's owner removes what is used in answer to one of the messages
/// that it gets meanwhile, to another each time. The sanitizers see whether the call goes on with what ends at once.
template <class Scene>
void RemoveAtEachMessage(std::initializer_list<void (*)(Scene&)> calls) {
    for (int number = 0; const auto call : calls) {
        SCOPED_TRACE(testing::Message() << "call " << number++);
        const int tried = StopAtEachMessage([call](const auto& isTheOne) {
            Scene scene;
            scene.owner.onMessage = [&](UINT, WPARAM) {
                if (isTheOne()) {
                    scene.Remove();
                }
            };
            call(scene);
            scene.owner.onMessage = nullptr;
        });
        EXPECT_GT(tried, 1) << "its owner hears nothing of it";
    }
}
