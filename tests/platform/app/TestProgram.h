#pragma once

#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "platform/app/core/WinApp.h"
#include "platform/app/core/Wnd.h"
#include "platform/controls/dialogs/Dialog.h"

/// A program that notes its message boxes, and usually answers them itself.
class TestProgram : public CWinApp {
public:
    TestProgram() : CWinApp(u"Class library tests") {
        // The main window of the program before has ended that one only.
        MSG quit;
        ::PeekMessage(&quit, nullptr, WM_QUIT, WM_QUIT, PM_REMOVE);
    }

    int DoMessageBox(LPCTSTR text, UINT type, UINT help) override {
        messages.push_back(text);
        return asksUser ? CWinApp::DoMessageBox(text, type, help) : answer;
    }

    std::vector<CString> messages;
    int answer = IDOK;
    bool asksUser = false;
};

/// For a dialog that should have closed by now, and may not have.
inline void CancelIfOpen(CWnd& dialog) {
    if (dialog.m_nFlags & WF_CONTINUEMODAL) {
        dialog.SendMessage(WM_COMMAND, IDCANCEL);
    }
}

/// Does each step when the program has nothing else to do, also inside the modal loop of a dialog that the last one has
/// opened.
class Script {
public:
    explicit Script(std::vector<std::function<void()>> steps) {
        Steps() = std::move(steps);
        next_ = 0;
        timer_ = ::SetTimer(nullptr, 0, 10, Tick);
    }
    ~Script() { ::KillTimer(nullptr, timer_); }
    Script(const Script&) = delete;
    Script& operator=(const Script&) = delete;

private:
    static std::vector<std::function<void()>>& Steps() {
        static std::vector<std::function<void()>> steps;
        return steps;
    }
    /// A modal dialog shows once its loop is idle, which on a busy machine is after the first ticks.
    static bool IsDialogComing() {
        for (HWND top = ::GetWindow(::GetDesktopWindow(), GW_CHILD); top; top = ::GetWindow(top, GW_HWNDNEXT)) {
            const CWnd* const window = CWnd::FromHandlePermanent(top);
            if (window && (window->m_nFlags & WF_CONTINUEMODAL) && !::IsWindowVisible(top)) {
                return true;
            }
        }
        return false;
    }
    static void Tick(HWND, UINT, UINT_PTR, DWORD) {
        // On a busy machine the desktop's words may still wait behind the timer: what the last step has pressed, or who
        // is active. They come in with this question.
        MSG message;
        if (::PeekMessage(&message, nullptr, 0, 0, PM_NOREMOVE) && message.message != WM_TIMER) {
            return;
        }
        // Steps wait for what their own keys bring, and the timer comes up then, too.
        const HWND active = ::GetActiveWindow();
        if (next_ < Steps().size() && !IsDialogComing() && active != place_) {
            const std::optional<HWND> outer = std::exchange(place_, active);
            Steps()[next_++]();
            place_ = outer;
        }
    }

    UINT_PTR timer_;
    inline static std::size_t next_ = 0;
    inline static std::optional<HWND> place_;  ///< the window in which a step is being done
};

/// Runs a modal dialog. The first step is done in it, and each further one in the next that opens over it. What is
/// still open after a while is cancelled.
template <class Dialog>
INT_PTR RunDialog(Dialog& dialog, std::vector<std::function<void()>> steps) {
    std::size_t next = 0;
    const CWnd* answered = nullptr;
    bool isAnswering = false;
    int waits = 0;
    // It also comes up between two keys of a step, and while the last of these has opened another dialog.
    const auto act = [&] {
        constexpr int kMostWaits = 100;
        CWnd* const active = CWnd::GetActiveWindow();
        if (active && active != answered && next < steps.size()) {
            answered = active;
            isAnswering = true;
            steps[next++]();
            isAnswering = false;
        } else if (active && !isAnswering && ++waits > kMostWaits) {
            CancelIfOpen(*active);
        }
    };
    const Script script(std::vector<std::function<void()>>(10'000, act));
    return dialog.DoModal();
}
