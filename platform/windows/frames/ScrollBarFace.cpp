/*
 * Computes where the parts of a scroll bar lie, draws them, follows a press on them and keeps the
 * bar's values in range. A ScrollBarLayout is worked out from the values of one moment, and both
 * drawing and hit testing use it. TrackScrollBar runs a message loop and reaches the bar through
 * the callbacks of its host, which it asks anew for data and layout because notifications let the
 * program change or remove the bar. While the thumb is dragged, the tracking flag makes the layout
 * follow trackPosition, and the stored position is left for the program to set.
 */
#include "platform/windows/frames/ScrollBarFace.h"

#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/display/ColorScheme.h"
#include "platform/windows/display/Metrics.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/input/MousePress.h"
#include "platform/windows/painting/SolidFill.h"
#include "platform/windows/queue/Hook.h"
#include "platform/windows/queue/Life.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/queue/Timer.h"

namespace windows {

namespace {

// Checked together with the window in the tracking loop, so that other timers are dispatched as
// usual.
constexpr UINT_PTR kRepeatTimer = 0xFFFFFFF1;
// Milliseconds from the press to the first repetition; the next constant is the interval after
// that.
constexpr UINT kFirstRepeat = 300;
constexpr UINT kNextRepeat = 50;
/// A thumb that the pointer leaves this far to the side jumps back to where it was.
constexpr int kThumbReach = 150;

// CurrentColors fills this by position, so the order of the fields matters.
struct Colors {
    COLORREF track = RGB(232, 232, 232);
    COLORREF thumb = RGB(205, 205, 205);
    COLORREF pressed = RGB(96, 96, 96);  ///< a pressed thumb or arrow button
    COLORREF arrow = RGB(96, 96, 96);
    COLORREF disabledArrow = RGB(191, 191, 191);
};

Colors CurrentColors() {
    const ColorScheme scheme = GetColorScheme();
    if (scheme != ColorScheme::OnBlack && scheme != ColorScheme::OnWhite) {
        return {};
    }
    return {GetSysColor(COLOR_SCROLLBAR), GetSysColor(COLOR_BTNSHADOW), GetSysColor(COLOR_HIGHLIGHT),
            GetSysColor(COLOR_BTNTEXT), GetSysColor(COLOR_BTNSHADOW)};
}

// A button 17 wide gives 4 rows of 1, 3, 5 and 7 pixels. Forward, their offsets from the center
// are 1, 0, -1 and -2, so the tip lies furthest down or right; backward they are -2 to 1, with the
// tip first.
void DrawArrow(HDC context, const CRect& button, bool vertical, bool forward, COLORREF color) {
    // Rows (or columns) of 1, 3, 5 … pixels.
    const int kRows = std::max(2, button.Width() * 4 / 17);
    const CPoint center = button.CenterPoint();
    for (int row = 0; row < kRows; ++row) {
        const int across = forward ? kRows / 2 - 1 - row : row - kRows / 2;
        const CRect line = vertical
                               ? CRect(center.x - row, center.y + across, center.x + row + 1, center.y + across + 1)
                               : CRect(center.x + across, center.y - row, center.x + across + 1, center.y + row + 1);
        FillSolid(context, line, color);
    }
}

/// To the nearest one, so that a thumb stays where it is dropped.
std::int64_t ShareOf(std::int64_t length, std::int64_t part, std::int64_t whole) {
    // The whole must be above 0. With 83 pixels for 10 steps, step 1 lies at (83 + 5) / 10 = 8,
    // and pixel 8 leads back to (80 + 41) / 83 = 1.
    return (length * part + whole / 2) / whole;
}

// Serves both directions, since SB_LINELEFT and its like have the same values as the vertical
// codes. LineForward falls under the default; the thumb has codes of its own and is not asked for
// here.
int CodeOf(ScrollPart part) {
    switch (part) {
        case ScrollPart::LineBack:
            return SB_LINEUP;
        case ScrollPart::PageBack:
            return SB_PAGEUP;
        case ScrollPart::PageForward:
            return SB_PAGEDOWN;
        default:
            return SB_LINEDOWN;
    }
}

}  // namespace

ScrollBarLayout::ScrollBarLayout(const RECT& bar, bool vertical, const ScrollBarData& data)
    : bar_(bar), vertical_(vertical), length_(vertical ? bar.bottom - bar.top : bar.right - bar.left) {
    const int thickness = vertical ? bar.right - bar.left : bar.bottom - bar.top;
    // Arrow buttons are square unless the bar is too short: at a thickness of 17 and a length of
    // 20 each gets 10, and no track remains.
    arrow_ = std::min(thickness, length_ / 2);
    const int track = length_ - 2 * arrow_;
    const bool enabled = (data.disabledArrows & ESB_DISABLE_BOTH) != ESB_DISABLE_BOTH;
    // Leaving here sets no thumb. PartAt takes a thumb length of 0 as the sign for that.
    if (!enabled || !data.CanScroll() || track < thickness / 2) {
        return;
    }
    // In 64 bits, because a range from a large negative to a large positive number overflows an
    // int.
    const std::int64_t range = std::int64_t{data.maximum} - data.minimum + 1;
    // At a length of 200 and a thickness of 17 the track is 166, so a page of 10 in a range of 100
    // gives a thumb of 16. Without a page the thumb is as long as the bar is thick. The clamp then
    // keeps it from getting too small to grab.
    const auto proportional = static_cast<int>(data.page > 0 ? track * std::int64_t{data.page} / range : thickness);
    thumbLength_ = std::clamp(proportional, std::min(thickness / 2, track), track);
    const int position = data.tracking ? data.trackPosition : data.position;
    const std::int64_t steps = std::int64_t{data.LastPosition()} - data.minimum;
    const std::int64_t step = std::int64_t{std::clamp(position, data.minimum, data.LastPosition())} - data.minimum;
    // Continuing with those numbers, position 45 of a last one of 90 puts the thumb at 17 + 75 =
    // 92.
    thumbStart_ = arrow_ + static_cast<int>(ShareOf(track - thumbLength_, step, steps));
}

ScrollPart ScrollBarLayout::PartAt(POINT point) const {
    if (!PtInRect(&bar_, point)) {
        return ScrollPart::None;
    }
    const int place = vertical_ ? point.y - bar_.top : point.x - bar_.left;
    if (place < arrow_) {
        return ScrollPart::LineBack;
    }
    if (place >= length_ - arrow_) {
        return ScrollPart::LineForward;
    }
    // The arrow areas are still reported without a thumb; only the track between them counts as
    // nothing.
    if (thumbLength_ == 0) {
        return ScrollPart::None;
    }
    return place < thumbStart_                  ? ScrollPart::PageBack
           : place < thumbStart_ + thumbLength_ ? ScrollPart::Thumb
                                                : ScrollPart::PageForward;
}

// Uses the same borders as PartAt. None, and a thumb of length 0, give an empty rectangle.
RECT ScrollBarLayout::RectOf(ScrollPart part) const {
    int from = 0;
    int to = 0;
    switch (part) {
        case ScrollPart::LineBack:
            to = arrow_;
            break;
        case ScrollPart::PageBack:
            from = arrow_;
            to = thumbStart_;
            break;
        case ScrollPart::Thumb:
            from = thumbStart_;
            to = thumbStart_ + thumbLength_;
            break;
        case ScrollPart::PageForward:
            from = thumbStart_ + thumbLength_;
            to = length_ - arrow_;
            break;
        case ScrollPart::LineForward:
            from = length_ - arrow_;
            to = length_;
            break;
        case ScrollPart::None:
            break;
    }
    return vertical_ ? RECT{bar_.left, bar_.top + from, bar_.right, bar_.top + to}
                     : RECT{bar_.left + from, bar_.top, bar_.left + to, bar_.bottom};
}

// The reverse of the thumb's place in the constructor: a start of 92 with 150 pixels of room and
// 90 steps gives 45 again. Places beyond the track count as its ends, and a thumb that fills the
// track leaves only the minimum.
int ScrollBarLayout::PositionAt(int thumbStart, const ScrollBarData& data) const {
    const int room = length_ - 2 * arrow_ - thumbLength_;
    if (room <= 0) {
        return data.minimum;
    }
    const std::int64_t steps = std::int64_t{data.LastPosition()} - data.minimum;
    return static_cast<int>(data.minimum + ShareOf(steps, std::clamp(thumbStart - arrow_, 0, room), room));
}

void DrawScrollBar(HDC context, const ScrollBarLayout& layout, const ScrollBarData& data, ScrollPart pressed) {
    const Colors colors = CurrentColors();
    const bool vertical = layout.IsVertical();
    FillSolid(context, layout.Bar(), colors.track);
    CRect thumb = layout.RectOf(ScrollPart::Thumb);
    if (!thumb.IsRectEmpty()) {
        thumb.DeflateRect(vertical ? 1 : 0, vertical ? 0 : 1);
        FillSolid(context, thumb, pressed == ScrollPart::Thumb ? colors.pressed : colors.thumb);
    }
    for (const bool forward : {false, true}) {
        const ScrollPart part = forward ? ScrollPart::LineForward : ScrollPart::LineBack;
        const bool disabled =
            !data.CanScroll() || (data.disabledArrows & (forward ? ESB_DISABLE_RTDN : ESB_DISABLE_LTUP));
        const CRect button = layout.RectOf(part);
        if (pressed == part) {
            FillSolid(context, button, colors.pressed);
        }
        // On a pressed button the arrow takes the track's color, to stand out from the darker
        // fill.
        const COLORREF color = disabled ? colors.disabledArrow : pressed == part ? colors.track : colors.arrow;
        DrawArrow(context, button, vertical, forward, color);
    }
}

void TrackScrollBar(HWND window, POINT screen, const ScrollBarHost& host) {
    ScrollBarData* data = host.data();
    if (!data) {
        return;
    }
    const ScrollPart part = host.layout().PartAt(host.toBar(screen));
    const UINT disabledBy = part == ScrollPart::LineBack      ? ESB_DISABLE_LTUP
                            : part == ScrollPart::LineForward ? ESB_DISABLE_RTDN
                                                              : ESB_ENABLE_BOTH;
    if (part == ScrollPart::None || !data->CanScroll() || (data->disabledArrows & disabledBy)) {
        return;
    }
    const bool vertical = host.layout().IsVertical();
    const POINT pressedAt = host.toBar(screen);
    const int startPlace = host.layout().ThumbStart();
    // How far into the thumb it was gripped. Later places subtract this, so only the pointer's
    // travel counts, wherever the bar's coordinates begin.
    const int grip = (vertical ? pressedAt.y : pressedAt.x) - startPlace;
    const int startPosition = data->position;
    POINT pointer = screen;

    // Runs on each tick of the timer. When the pointer leaves the pressed part, the steps pause
    // but the timer goes on, so they resume when it returns.
    const auto repeat = [&] {
        // The thumb may have arrived under the pointer meanwhile: then paging stops.
        if (host.data() && host.layout().PartAt(host.toBar(pointer)) == part) {
            host.notify(CodeOf(part), 0);
        }
    };
    // The new value is stored before the program hears of it, so that LoadScrollInfo already
    // reports it as nTrackPos. An unchanged position causes neither drawing nor a notification.
    const auto moveTo = [&](int position) {
        ScrollBarData* current = host.data();
        if (current && position != current->trackPosition) {
            current->trackPosition = position;
            host.redraw(part);
            host.notify(SB_THUMBTRACK, position);
        }
    };
    const auto follow = [&] {
        const ScrollBarData* current = host.data();
        if (!current) {
            return;
        }
        const ScrollBarLayout layout = host.layout();
        const CPoint at = host.toBar(pointer);
        CRect reach = layout.Bar();
        // Grows in all directions, so overshooting an end of the bar by more than this also sends
        // the thumb back.
        reach.InflateRect(kThumbReach, kThumbReach);
        const int place = (vertical ? at.y : at.x) - grip;
        // A pixel may stand for many positions.
        const bool isBack = place == startPlace || !reach.PtInRect(at);
        // With 1000 steps on 100 pixels, position 503 lies at pixel 50, which would translate back
        // to 500. At the starting place the remembered position is therefore used instead.
        moveTo(isBack ? startPosition : layout.PositionAt(place, *current));
    };

    MousePress<int> press;
    press.Begin(window);
    if (part == ScrollPart::Thumb) {
        // trackPosition starts out equal to position, so switching the layout over does not make
        // the thumb jump.
        data->tracking = true;
        data->trackPosition = data->position;
        host.redraw(part);
    } else {
        host.redraw(part);
        // The first step comes with the press itself; the timer only adds the repetitions.
        host.notify(CodeOf(part), 0);
        SetTimer(window, kRepeatTimer, kFirstRepeat, nullptr);
    }
    const LoopScope loop;
    MSG message;
    bool released = false;
    while (!released && press) {
        if (!GetMessage(&message, nullptr, 0, 0)) {
            PostQuitMessage(static_cast<int>(message.wParam));
            break;
        }
        // Gives message filter hooks their turn; what they claim is not handled here.
        if (CallMsgFilter(&message, MSGF_SCROLLBAR)) {
            continue;
        }
        const bool mouse = message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST;
        if (message.hwnd == window && message.message == WM_TIMER && message.wParam == kRepeatTimer) {
            // Setting a timer with the same id replaces it, which switches from the long first
            // wait to the short interval.
            SetTimer(window, kRepeatTimer, kNextRepeat, nullptr);
            repeat();
        } else if (mouse) {
            // Mouse messages, the wheel included, are used up here and not dispatched. The release
            // moves the thumb once more, so its final point counts.
            pointer = message.pt;
            released = message.message == WM_LBUTTONUP;
            if (part == ScrollPart::Thumb) {
                follow();
            }
        } else {
            TranslateMessage(&message);
            DispatchMessage(&message);
        }
    }
    KillTimer(window, kRepeatTimer);
    // A drag that is given up goes back to its start, and the program hears of that as one more
    // SB_THUMBTRACK.
    if (part == ScrollPart::Thumb && press.IsGivenUp()) {
        moveTo(startPosition);
    }
    press.End();
    // Tracking is still on here, so a handler that asks for nTrackPos gets the place of the drop.
    if ((data = host.data()) && data->tracking) {
        host.notify(SB_THUMBPOSITION, data->trackPosition);
    }
    if ((data = host.data())) {
        // From now on the layout shows the stored position again: unless the program has taken
        // over the new one, the thumb returns to the old place.
        data->tracking = false;
        host.redraw(ScrollPart::None);
        host.notify(SB_ENDSCROLL, 0);
    }
}

// Returns whether range, page or position differ after fitting, so a request that is clamped back
// to the old values counts as no change.
bool StoreScrollInfo(ScrollBarData& data, const SCROLLINFO& info) {
    const ScrollBarData before = data;
    if (info.fMask & SIF_RANGE) {
        data.minimum = info.nMin;
        // A maximum below the minimum becomes a range of one position.
        data.maximum = std::max(info.nMin, info.nMax);
    }
    if (info.fMask & SIF_PAGE) {
        data.page = static_cast<int>(std::min<UINT>(info.nPage, INT32_MAX));
    }
    if (info.fMask & SIF_POS) {
        data.position = info.nPos;
    }
    // Done whatever the mask says, since a new range alone can make the old page or position
    // invalid. In a range of 0 to 99 a page of 200 becomes 100.
    const std::int64_t range = std::int64_t{data.maximum} - data.minimum + 1;
    data.page = static_cast<int>(std::clamp<std::int64_t>(data.page, 0, range));
    data.position = std::clamp(data.position, data.minimum, std::max(data.LastPosition(), data.minimum));
    return before.minimum != data.minimum || before.maximum != data.maximum || before.page != data.page ||
           before.position != data.position;
}

// Fills only the fields the mask asks for and returns false if it asks for none of them. Outside a
// drag nTrackPos is the plain position.
bool LoadScrollInfo(const ScrollBarData& data, SCROLLINFO& info) {
    if (info.fMask & SIF_RANGE) {
        info.nMin = data.minimum;
        info.nMax = data.maximum;
    }
    if (info.fMask & SIF_PAGE) {
        info.nPage = static_cast<UINT>(data.page);
    }
    if (info.fMask & SIF_POS) {
        info.nPos = data.position;
    }
    if (info.fMask & SIF_TRACKPOS) {
        info.nTrackPos = data.tracking ? data.trackPosition : data.position;
    }
    return (info.fMask & SIF_ALL) != 0;
}

}  // namespace windows
