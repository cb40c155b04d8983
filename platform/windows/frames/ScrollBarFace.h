#pragma once

// Look and feel of a scroll bar, for those in window frames and for the scroll bar control.

#include <functional>

#include "platform/base/Types.h"
#include "platform/windows/frames/ScrollBars.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

enum class ScrollPart { None, LineBack, PageBack, Thumb, PageForward, LineForward };

/// Where the parts of a bar lie. Places count along the bar, from its start.
class ScrollBarLayout {
public:
    ScrollBarLayout(const RECT& bar, bool vertical, const ScrollBarData& data);

    ScrollPart PartAt(POINT point) const;
    /// Empty for a thumb that is not there.
    RECT RectOf(ScrollPart part) const;
    bool IsVertical() const { return vertical_; }
    const RECT& Bar() const { return bar_; }
    /// The scroll position for a thumb that starts at a place.
    int PositionAt(int thumbStart, const ScrollBarData& data) const;
    int ThumbStart() const { return thumbStart_; }

private:
    RECT bar_;
    bool vertical_;
    int length_;
    int arrow_;
    int thumbStart_ = 0;
    int thumbLength_ = 0;
};

void DrawScrollBar(HDC context, const ScrollBarLayout& layout, const ScrollBarData& data, ScrollPart pressed);

/// What owns the bar while the mouse works it. Everything is asked anew each time, since handlers may change all.
struct ScrollBarHost {
    std::function<ScrollBarData*()> data;     ///< null when the window is gone
    std::function<ScrollBarLayout()> layout;  ///< counted from the corner that `toBar` maps to
    std::function<POINT(POINT screen)> toBar;
    std::function<void(int code, int position)> notify;
    std::function<void(ScrollPart pressed)> redraw;
};
/// From the press to the release: pages, lines, thumb, with repetition. Runs its own message loop.
void TrackScrollBar(HWND window, POINT screen, const ScrollBarHost& host);

/// Answers whether anything changed; `shown` tells whether the bar is still needed.
bool StoreScrollInfo(ScrollBarData& data, const SCROLLINFO& info);
bool LoadScrollInfo(const ScrollBarData& data, SCROLLINFO& info);

}  // namespace windows
