/*
 * Builds lists of pointer, button and wheel events, which the caller has to send. `Reach` and
 * `LetGo` ask the display where the pointer is and which buttons are held, so their lists fit only
 * once earlier events have been delivered. The other lists follow from their arguments alone.
 */
#include "tests/hands/Mouse.h"

#include <QCursor>
#include <algorithm>
#include <cstdlib>
#include <iterator>

#include "platform/desktop/Display.h"
#include "platform/desktop/qt/KeyMap.h"

namespace hands {

namespace {

/// The moves of a hand that holds a button.
Events Pull(POINT from, POINT to) {
    const POINT way{to.x - from.x, to.y - from.y};
    // At least 1, so that equal points don't divide by zero; they give one move on the spot.
    const int length = std::max({std::abs(way.x), std::abs(way.y), 1});
    Events events;
    int gone = 0;
    for (const int next : {1, 2, 3, length / 4, length / 2, length * 3 / 4, length}) {
        // Steps that repeat or overshoot are skipped: a length of 8 gives 1, 2, 3, 4, 6 and 8. The
        // last one is the full length, so the way ends exactly at `to`.
        if (next > gone && next <= length) {
            gone = next;
            events.emplace_back(MoveTo({from.x + way.x * gone / length, from.y + way.y * gone / length}));
        }
    }
    return events;
}

}  // namespace

void PutAwayOtherPointer() {
    desktop::Display::Instance();
    constexpr int kNowhere = -30'000;
    QCursor::setPos(kNowhere, kNowhere);
}

Events Reach(POINT point) {
    return LetGo().empty() ? Events{MoveTo(point)} : Pull(desktop::Display::Instance().LastPointer(), point);
}

Events LetGo() {
    using desktop::MouseButton;
    desktop::Display& display = desktop::Display::Instance();
    Events events;
    for (const MouseButton button : {MouseButton::Left, MouseButton::Right, MouseButton::Middle}) {
        if (display.IsKeyDown(desktop::VirtualKeyOf(button))) {
            events.emplace_back(ButtonUp(display.LastPointer(), button));
        }
    }
    return events;
}

Events Click(POINT point, desktop::MouseButton button) {
    return {MoveTo(point), ButtonDown(point, button), ButtonUp(point, button)};
}

Events DoubleClick(POINT point) {
    return {MoveTo(point), ButtonDown(point), ButtonUp(point), ButtonDown(point), ButtonUp(point)};
}

Events DragTo(POINT from, POINT to) {
    // The button stays held at the end; `LetGo` releases it.
    Events events{MoveTo(from), ButtonDown(from)};
    std::ranges::copy(Pull(from, to), std::back_inserter(events));
    return events;
}

Events Wheel(POINT point, int notches, bool isHorizontal) {
    constexpr int kNotch = 120;
    const int delta = notches > 0 ? kNotch : -kNotch;
    Events events{MoveTo(point)};
    // Three notches make one move and three events of 120; none leaves the move only.
    events.resize(1 + static_cast<std::size_t>(std::abs(notches)), desktop::WheelInput{point, delta, isHorizontal});
    return events;
}

}  // namespace hands
