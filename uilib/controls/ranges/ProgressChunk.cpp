#include "uilib/controls/ranges/ProgressChunk.h"

#include <algorithm>
#include <cstdint>

CRect ProgressChunk(const CRect& bar, const ProgressState& state) {
    const std::int64_t range = std::int64_t{state.maximum} - state.minimum;
    if (range <= 0 || bar.Width() <= 0 || bar.Height() <= 0) {
        return {0, 0, 0, 0};
    }
    const int length = state.isVertical ? bar.Height() : bar.Width();
    const int thickness = state.isVertical ? bar.Width() : bar.Height();

    // Places count from where the bar begins to fill: the left or the bottom.
    int from = 0;
    int to = 0;
    if (state.isInfinite) {
        const int block = std::min(thickness * 3, length / (state.isVertical ? 3 : 6));
        const std::int64_t way = length + 2 * block;  // it comes in and goes out at the ends
        const std::int64_t position = std::clamp<std::int64_t>(state.position, 0, range);
        from = static_cast<int>(way * position / range) - block;
        to = from + block;
    } else {
        const int position = std::clamp(state.position, state.minimum, state.maximum);
        to = static_cast<int>(length * (std::int64_t{position} - state.minimum) / range);
    }
    from = std::clamp(from, 0, length);
    to = std::clamp(to, 0, length);
    if (from == to) {
        return {0, 0, 0, 0};
    }
    return state.isVertical ? CRect(bar.left, bar.bottom - to, bar.right, bar.bottom - from)
                            : CRect(bar.left + from, bar.top, bar.left + to, bar.bottom);
}
