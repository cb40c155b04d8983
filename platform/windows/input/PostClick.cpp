#include "platform/windows/input/PostClick.h"

#include <deque>

#include "platform/base/time/Clock.h"
#include "platform/windows/input/Pointer.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/queue/PostedInput.h"
#include "platform/windows/queue/RunLater.h"
#include "platform/windows/tree/Placement.h"

namespace windows {

namespace {

struct Click {
    HWND window;
    POINT place;
};
/// The first one is under way.
std::deque<Click> clicks;

void PostPart(UINT message, WPARAM buttons) {
    const Click& click = clicks.front();
    POINT point = click.place;
    ScreenToClient(click.window, &point);
    const LPARAM place = MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y));
    Post({click.window, message, buttons, place, GetTickCount(), click.place});
}

/// Each step waits for what the one before has posted, as input does: an edit that the press ends hands over its text
/// before the release runs a command.
void Press();

void GoOn() {
    EndClick();
    clicks.pop_front();
    if (!clicks.empty()) {
        RunLater(Press);
    }
}

void Release() {
    PostPart(WM_LBUTTONUP, 0);
    RunLater(GoOn);
}

void Press() {
    if (BeginClick(clicks.front().window)) {
        PostPart(WM_LBUTTONDOWN, MK_LBUTTON);
    }
    RunLater(Release);
}

}  // namespace

void PostClick(HWND window, POINT screen) {
    clicks.push_back({window, screen});
    if (clicks.size() == 1) {
        RunLater(Press);
    }
}

}  // namespace windows
