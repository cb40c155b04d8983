#pragma once

#include <vector>

#include "platform/desktop/Events.h"

namespace hands {

/// What arrives one after the other; the points are on the screen.
using Events = std::vector<desktop::EventDetail>;

inline desktop::MouseInput MoveTo(POINT point) {
    return {point, desktop::MouseButton::None, false};
}
inline desktop::MouseInput ButtonDown(POINT point, desktop::MouseButton button = desktop::MouseButton::Left) {
    return {point, button, true};
}
inline desktop::MouseInput ButtonUp(POINT point, desktop::MouseButton button = desktop::MouseButton::Left) {
    return {point, button, false};
}

/// A display without a screen has a pointer of its own, and reports it wherever a window comes up under it. This puts
/// it where none does.
void PutAwayOtherPointer();

/// The way there from where the pointer is. A hand that holds a button begins with a few small moves.
Events Reach(POINT point);

/// Releases the buttons that are still held.
Events LetGo();

/// With the way there.
Events Click(POINT point, desktop::MouseButton button = desktop::MouseButton::Left);
/// No event says that it is one: there are two clicks.
Events DoubleClick(POINT point);
/// From the press to the last move: a hand begins with a few small moves.
Events DragTo(POINT from, POINT to);
/// With the way there; each notch is an event. Positive: away from the user, or to the right.
Events Wheel(POINT point, int notches, bool isHorizontal = false);

}  // namespace hands
