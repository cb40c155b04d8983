#include "tests/hands/Mouse.h"

#include <cstdlib>

namespace hands {

Events Click(POINT point, desktop::MouseButton button) {
    return {MoveTo(point), ButtonDown(point, button), ButtonUp(point, button)};
}

Events DoubleClick(POINT point) {
    return {MoveTo(point), ButtonDown(point), ButtonUp(point), ButtonDown(point), ButtonUp(point)};
}

Events DragTo(POINT from, POINT to) {
    constexpr int kSmallMoves = 3;
    constexpr int kLargeMoves = 4;
    Events events{MoveTo(from), ButtonDown(from)};
    const POINT way{to.x - from.x, to.y - from.y};
    POINT start = from;
    for (int step = 1; step <= kSmallMoves; ++step) {
        start.x += way.x == 0 ? 0 : way.x > 0 ? 1 : -1;
        start.y += way.y == 0 ? 0 : way.y > 0 ? 1 : -1;
        events.emplace_back(MoveTo(start));
    }
    for (int step = 1; step <= kLargeMoves; ++step) {
        events.emplace_back(MoveTo({from.x + way.x * step / kLargeMoves, from.y + way.y * step / kLargeMoves}));
    }
    return events;
}

Events Wheel(POINT point, int notches, bool isHorizontal) {
    constexpr int kNotch = 120;
    const int delta = notches > 0 ? kNotch : -kNotch;
    return Events(static_cast<std::size_t>(std::abs(notches)), desktop::WheelInput{point, delta, isHorizontal});
}

}  // namespace hands
