#pragma once

#include <functional>
#include <utility>

#include "platform/app/dialogs/Dialog.h"
#include "tests/hands/User.h"

namespace user {

/// Acts on the next question as soon as it can be seen.
inline void WhenAsked(std::function<void(CWnd& question)> act) {
    static std::function<void(CWnd&)> next;
    next = std::move(act);
    ::SetTimer(nullptr, 0, 10, [](HWND, UINT, UINT_PTR timer, DWORD) {
        auto* const question = dynamic_cast<CDialog*>(CWnd::GetActiveWindow());
        if (question && question->IsWindowVisible()) {
            ::KillTimer(nullptr, timer);
            next(*question);
        }
    });
}

/// As when the user looks something up in another program.
inline void SwitchAwayAndBack(HWND window) {
    for (const bool isFocused : {false, true}) {
        Send(window, desktop::FocusChanged{isFocused, false});
    }
}

}  // namespace user
