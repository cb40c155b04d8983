#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <initializer_list>

#include "platform/app/core/Wnd.h"

/// A window on the screen that lets a test know of all its messages.
class ListeningOwner : public CWnd {
public:
    ListeningOwner() {
        CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE | WS_CLIPCHILDREN, CRect(0, 0, 640, 600),
                 nullptr, 0);
    }
    ~ListeningOwner() override { DestroyWindow(); }

    std::function<void(UINT, WPARAM)> onMessage;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (onMessage) {
            onMessage(message, wParam);
        }
        return CWnd::WindowProc(message, wParam, lParam);
    }
};

/// Makes each call as a plain program does, outside of all handlers. The first time, the scene's owner removes what is
/// used in answer to the first message that it gets meanwhile; the next time, in a new scene, in answer to the second;
/// and so on until no more come. The sanitizers see whether the call goes on in freed memory.
template <class Scene>
void RemoveAtEachMessage(std::initializer_list<void (*)(Scene&)> calls) {
    for (int number = 0; const auto call : calls) {
        SCOPED_TRACE(testing::Message() << "call " << number++);
        int last = 0;
        int heard = 0;
        do {
            ++last;
            heard = 0;
            Scene scene;
            scene.owner.onMessage = [&](UINT, WPARAM) {
                if (heard < last && ++heard == last) {
                    scene.Remove();
                }
            };
            call(scene);
            scene.owner.onMessage = nullptr;
        } while (heard == last);
        EXPECT_GT(last, 1) << "its owner hears nothing of it";
    }
}
