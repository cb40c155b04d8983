#include "platform/windows/input/PostClick.h"

#include "platform/base/time/Clock.h"
#include "platform/windows/input/Pointer.h"
#include "platform/windows/input/VirtualKeys.h"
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

void PostPart(const Click& click, UINT message, WPARAM buttons) {
    POINT point = click.place;
    ScreenToClient(click.window, &point);
    const LPARAM place = MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y));
    Post({click.window, message, buttons, place, GetTickCount(), click.place});
}

/// Each step waits for what the one before has posted, as input does: an edit that the press ends hands over its text
/// before the release runs a command.
void Release(const Click& click) {
    if (NoteButton(VK_LBUTTON, false, click.window)) {
        PostPart(click, WM_LBUTTONUP, 0);
    }
    RunLater(EndClick);
}

void Press(const Click& click) {
    if (IsClickUnderWay()) {
        RunLater([click] { Press(click); });
    } else if (ActivateByClick(click.window) && NoteButton(VK_LBUTTON, true, click.window)) {
        BeginClick();
        PostPart(click, WM_LBUTTONDOWN, MK_LBUTTON);
        RunLater([click] { Release(click); });
    }
}

}  // namespace

void PostClick(HWND window, POINT screen) {
    RunLater([click = Click{window, screen}] { Press(click); });
}

}  // namespace windows
