#include "platform/windows/display/SessionEnd.h"

#include <utility>
#include <vector>

#include "platform/desktop/Display.h"
#include "platform/windows/input/Activation.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

namespace {

/// The windows that have agreed, and have not heard yet whether it ends.
std::vector<HWND> waiting;

void Tell(const std::vector<HWND>& all, bool ends) {
    for (const HWND window : all) {
        SendMessage(window, WM_ENDSESSION, ends, ENDSESSION_LOGOFF);
    }
}

}  // namespace

void AskAboutSessionEnd() {
    // He ends the session, and may have to answer here.
    NoteUser();
    bool agree = true;
    for (const HWND window : ChildrenOf(Desktop())) {
        // Its question to the user may have closed others.
        if (IsWindow(window)) {
            agree = SendMessage(window, WM_QUERYENDSESSION, 0, ENDSESSION_LOGOFF) != 0;
            waiting.push_back(window);
        }
        if (!agree) {
            Tell(std::exchange(waiting, {}), false);
            break;
        }
    }
    desktop::Display::Instance().AnswerSessionEnd(agree);
}

void TellSessionEnd(bool ends) {
    const std::vector<HWND> asked = std::exchange(waiting, {});
    Tell(ends ? ChildrenOf(Desktop()) : asked, ends);
    if (ends) {
        PostQuitMessage(0);
    }
}

}  // namespace windows
