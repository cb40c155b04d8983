#pragma once

#include "platform/desktop/Events.h"
#include "platform/windows/queue/MessageLoop.h"

/// Sent to find out whom the wheel is for. A control whose value it would change answers the window that has the
/// keyboard while the user is at that value: itself, or the text beside it. 0: the control scrolls, or has no use for
/// the wheel.
inline constexpr UINT WM_GETWHEELFOCUS = 0x037B;

namespace windows {

/// The first from this window outwards that may use the wheel, which has come to `point` on the screen. What scrolls
/// may; a value is changed only while the user is at it, and not when it has come under the resting mouse by scrolling.
HWND WheelReceiver(HWND window, POINT point);

/// Adds to `message` what the wheel makes of it. False: no window gets it.
bool Aim(const desktop::WheelInput& input, MSG& message);
/// The message is being taken. False when a hook swallowed it.
bool Deliver(const desktop::WheelInput& input, const MSG& message);

}  // namespace windows
