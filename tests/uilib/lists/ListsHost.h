#pragma once

#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "platform/desktop/Display.h"
#include "tests/hands/Keyboard.h"
#include "tests/uilib/controls/Host.h"

/// A host that also writes down the codes of commands, with a message loop to run.
class ListsHost : public Host {
public:
    ListsHost() {
        controls::RegisterStandardControls();
        SetActiveWindow();
    }

    void Pump() {
        for (MSG message; ::PeekMessage(&message, nullptr, 0, 0, PM_NOREMOVE);) {
            m_program.PumpMessage();
        }
    }
    /// Through the queue, to whoever has the keyboard.
    void Stroke(int key, int modifier = 0) {
        const auto send = [this](int which, bool isDown) {
            desktop::Display::Instance().Simulate({m_hWnd, 0, hands::Key(which, isDown)});
            Pump();
        };
        for (const bool isDown : {true, false}) {
            if (modifier) {
                send(modifier, isDown);
            }
            send(key, isDown);
        }
    }

    std::vector<int> codes;
    std::function<void()> onCommand;

protected:
    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override {
        if (message != WM_COMMAND) {
            return Host::OnWndMsg(message, wParam, lParam, result);
        }
        // As a parent's own handler sees them: after the control has had its say.
        const bool isFocusNews = HIWORD(wParam) == 4 || HIWORD(wParam) == 5;
        if (!CWnd::OnWndMsg(message, wParam, lParam, result) && !isFocusNews) {
            codes.push_back(HIWORD(wParam));
            if (onCommand) {
                onCommand();
            }
        }
        return TRUE;
    }

private:
    CWinApp m_program{u"Lists"};
};

inline void Click(CWnd& control, CPoint point) {
    Press(control, point);
    Release(control, point);
}
