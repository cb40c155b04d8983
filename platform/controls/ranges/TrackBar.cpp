#include "platform/controls/ranges/TrackBar.h"

#include <algorithm>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/controls/common/Face.h"
#include "platform/controls/common/Notifications.h"
#include "platform/windows/input/MousePress.h"
#include "platform/windows/input/Wheel.h"

namespace controls {

namespace {

constexpr UINT_PTR kRepeatTimer = 1;
constexpr UINT kFirstRepeat = 400;
constexpr UINT kNextRepeat = 60;

constexpr int kThumbLength = 11;  // along the channel
constexpr int kThumbHeight = 21;
constexpr int kTickLength = 4;
constexpr int kTickGap = 2;
constexpr int kMargin = 3;

}  // namespace

LRESULT TrackBar::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
        case WM_ENABLE:
            press_.End();
            Invalidate();
            return 0;
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
        case WM_SIZE:
        case WM_STYLECHANGED:
            Invalidate();
            return 0;
        case WM_GETDLGCODE:
            return DLGC_WANTARROWS;

        case WM_KEYDOWN:
            OnKey(wParam);
            return 0;
        case WM_KEYUP:
            if ((wParam >= VK_PRIOR && wParam <= VK_DOWN)) {
                Report(TB_ENDTRACK);
            }
            return 0;
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            OnPress(point);
            return 0;
        case WM_MOUSEMOVE:
            OnMove(point);
            return 0;
        case WM_MOUSELEAVE:
            isHot_ = false;
            Invalidate();
            return 0;
        case WM_LBUTTONUP:
            press_.End();
            return 0;
        case WM_CANCELMODE:
            if (isDragging_ && position_ != formerPosition_ && press_.IsGivenUp()) {
                Step(TB_THUMBTRACK, formerPosition_);
            }
            return Default(message, wParam, lParam);
        case WM_CAPTURECHANGED:
            Release();
            return 0;
        case WM_TIMER:
            ::SetTimer(Window(), kRepeatTimer, kNextRepeat, nullptr);
            PageTowards();
            return 0;
        case WM_GETWHEELFOCUS:
            return reinterpret_cast<LRESULT>(Window());
        case WM_MOUSEWHEEL:
            if (const int steps = wheel_.Turn(wParam, 1); steps != 0) {
                Step(steps < 0 ? TB_LINEUP : TB_LINEDOWN, position_ + steps * lineSize_);
                Report(TB_ENDTRACK);
            }
            return 0;
        default:
            return OnRangeMessage(message, wParam, lParam);
    }
}

LRESULT TrackBar::OnRangeMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const int value = static_cast<int>(lParam);
    const auto redraw = [&] {
        if (wParam) {
            Invalidate();
        }
        return LRESULT{0};
    };
    switch (message) {
        case TBM_GETPOS:
            return position_;
        case TBM_SETPOS:
            position_ = std::clamp(value, first_, last_);
            return redraw();
        case TBM_GETRANGEMIN:
            return first_;
        case TBM_GETRANGEMAX:
            return last_;
        case TBM_SETRANGEMIN:
            SetRange(value, std::max(value, last_));
            return redraw();
        case TBM_SETRANGEMAX:
            SetRange(std::min(value, first_), value);
            return redraw();
        case TBM_SETRANGE:
            SetRange(static_cast<SHORT>(LOWORD(static_cast<DWORD_PTR>(lParam))),
                     static_cast<SHORT>(HIWORD(static_cast<DWORD_PTR>(lParam))));
            return redraw();
        case TBM_GETSELSTART:
            return selectionStart_;
        case TBM_GETSELEND:
            return selectionEnd_;
        case TBM_SETSELSTART:
            selectionStart_ = std::clamp(value, first_, last_);
            return redraw();
        case TBM_SETSELEND:
            selectionEnd_ = std::clamp(value, first_, last_);
            return redraw();
        case TBM_SETSEL:
            selectionStart_ =
                std::clamp<int>(static_cast<SHORT>(LOWORD(static_cast<DWORD_PTR>(lParam))), first_, last_);
            selectionEnd_ = std::clamp<int>(static_cast<SHORT>(HIWORD(static_cast<DWORD_PTR>(lParam))), first_, last_);
            return redraw();
        case TBM_CLEARSEL:
            selectionStart_ = selectionEnd_ = first_;
            return redraw();
        case TBM_GETLINESIZE:
            return lineSize_;
        case TBM_SETLINESIZE:
            return std::exchange(lineSize_, value);
        case TBM_GETPAGESIZE:
            return PageSize();
        case TBM_SETPAGESIZE: {
            const int former = PageSize();
            pageSize_ = value;
            return former;
        }
        default:
            return OnTickMessage(message, wParam, lParam);
    }
}

LRESULT TrackBar::OnTickMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const bool isKnown = wParam < ticks_.size();
    switch (message) {
        case TBM_GETTIC:
            return isKnown ? ticks_[wParam] : -1;
        case TBM_GETTICPOS:
            return isKnown ? PlaceOf(ticks_[wParam]) : -1;
        case TBM_GETNUMTICS:
            return HasStyle(TBS_NOTICKS) ? 0 : static_cast<LRESULT>(ticks_.size()) + 2;
        case TBM_SETTIC: {
            const int value = static_cast<int>(lParam);
            if (value <= first_ || value >= last_) {
                return FALSE;
            }
            const auto place = std::ranges::lower_bound(ticks_, value);
            if (place == ticks_.end() || *place != value) {
                ticks_.insert(place, value);
            }
            Invalidate();
            return TRUE;
        }
        case TBM_SETTICFREQ:
            tickStep_ = std::max(1, static_cast<int>(wParam));
            MakeTicks();
            Invalidate();
            return 0;
        case TBM_CLEARTICS:
            ticks_.clear();
            Invalidate();
            return 0;
        case TBM_GETCHANNELRECT:
            *reinterpret_cast<RECT*>(lParam) = Channel();
            return 0;
        case TBM_GETTHUMBRECT:
            *reinterpret_cast<RECT*>(lParam) = Turned(Thumb());
            return 0;
        default:
            return Default(message, wParam, lParam);
    }
}

// ---- values ----

void TrackBar::SetRange(int first, int last) {
    first_ = first;
    last_ = std::max(first, last);
    position_ = std::clamp(position_, first_, last_);
    selectionStart_ = std::clamp(selectionStart_, first_, last_);
    selectionEnd_ = std::clamp(selectionEnd_, first_, last_);
    MakeTicks();
}

void TrackBar::MakeTicks() {
    if (!HasStyle(TBS_AUTOTICKS)) {
        return;
    }
    ticks_.clear();
    // Closer than the pixels nobody could tell them apart.
    constexpr int kMost = 10'000;
    if ((std::int64_t{last_} - first_) / tickStep_ > kMost) {
        return;
    }
    for (std::int64_t value = std::int64_t{first_} + tickStep_; value < last_; value += tickStep_) {
        ticks_.push_back(static_cast<int>(value));
    }
}

int TrackBar::PageSize() const {
    constexpr int kPages = 5;
    return pageSize_ >= 0 ? pageSize_ : std::max(1, (last_ - first_) / kPages);
}

void TrackBar::Report(UINT code) const {
    const int position = code == TB_THUMBPOSITION || code == TB_THUMBTRACK ? position_ : 0;
    ::SendMessage(Parent(), IsVertical() ? WM_VSCROLL : WM_HSCROLL, MAKEWPARAM(code, static_cast<DWORD_PTR>(position)),
                  reinterpret_cast<LPARAM>(Window()));
}

void TrackBar::Step(UINT code, int position) {
    position_ = std::clamp(position, first_, last_);
    Invalidate();
    Announce(EVENT_OBJECT_VALUECHANGE);
    Report(code);
}

// ---- input ----

void TrackBar::OnKey(WPARAM key) {
    switch (key) {
        case VK_LEFT:
        case VK_UP:
            Step(TB_LINEUP, position_ - lineSize_);
            break;
        case VK_RIGHT:
        case VK_DOWN:
            Step(TB_LINEDOWN, position_ + lineSize_);
            break;
        case VK_PRIOR:
            Step(TB_PAGEUP, position_ - PageSize());
            break;
        case VK_NEXT:
            Step(TB_PAGEDOWN, position_ + PageSize());
            break;
        case VK_HOME:
            Step(TB_TOP, first_);
            break;
        case VK_END:
            Step(TB_BOTTOM, last_);
            break;
        default:
            break;
    }
}

void TrackBar::OnPress(POINT point) {
    if (!windows::FocusByPress(Window(), Window())) {
        return;
    }
    press_.Begin(Window());
    const RECT thumb = Turned(Thumb());
    if (HasThumb() && ::PtInRect(&thumb, point)) {
        isDragging_ = true;
        formerPosition_ = position_;
        grip_ = Along(point) - PlaceOf(position_);
        Invalidate();
        return;
    }
    pageTarget_ = ValueAt(Along(point));
    pageCode_ = pageTarget_ < position_ ? TB_PAGEUP : TB_PAGEDOWN;
    ::SetTimer(Window(), kRepeatTimer, kFirstRepeat, nullptr);
    PageTowards();
}

void TrackBar::PageTowards() {
    const bool isUp = pageCode_ == TB_PAGEUP;
    if (pageCode_ != 0 && (isUp ? pageTarget_ < position_ : pageTarget_ > position_)) {
        Step(pageCode_, position_ + (isUp ? -PageSize() : PageSize()));
    }
}

void TrackBar::OnMove(POINT point) {
    if (isDragging_) {
        if (const int value = ValueAt(Along(point) - grip_); value != position_) {
            Step(TB_THUMBTRACK, value);
        }
        return;
    }
    const RECT thumb = Turned(Thumb());
    if (const bool isHot = ::PtInRect(&thumb, point); isHot != isHot_) {
        isHot_ = isHot;
        TRACKMOUSEEVENT leave = {sizeof leave, TME_LEAVE, Window(), 0};
        ::TrackMouseEvent(&leave);
        Invalidate();
    }
}

void TrackBar::Release() {
    const bool wasDragging = std::exchange(isDragging_, false);
    if (!wasDragging && pageCode_ == 0) {
        return;
    }
    pageCode_ = 0;
    ::KillTimer(Window(), kRepeatTimer);
    Invalidate();
    if (wasDragging) {
        Report(TB_THUMBPOSITION);
    }
    Report(TB_ENDTRACK);
    Notify(NM_RELEASEDCAPTURE, nullptr);
}

// ---- places ----

int TrackBar::Length() const {
    const RECT client = Client();
    return IsVertical() ? client.bottom : client.right;
}

RECT TrackBar::Turned(const RECT& lying) const {
    return IsVertical() ? RECT{lying.top, lying.left, lying.bottom, lying.right} : lying;
}

RECT TrackBar::Channel() const {
    const RECT thumb = Thumb();
    const int thickness = Scale(HasStyle(TBS_ENABLESELRANGE) ? 8 : 4);
    const int top = (thumb.top + thumb.bottom - thickness) / 2;
    return {Scale(kMargin), top, Length() - Scale(kMargin), top + thickness};
}

RECT TrackBar::Thumb() const {
    const RECT client = Client();
    const int room = IsVertical() ? client.right : client.bottom;
    const int ticks = HasStyle(TBS_NOTICKS) ? 0 : Scale(kTickLength) + Scale(kTickGap);
    const bool isAbove = HasStyle(TBS_TOP) || HasStyle(TBS_BOTH);
    const bool isBelow = !HasStyle(TBS_TOP) || HasStyle(TBS_BOTH);
    const int around = ticks * (isAbove + isBelow);
    const int height = std::clamp(room - around, Scale(kThumbLength), Scale(kThumbHeight));
    const int top = std::max(0, (room - around - height) / 2) + (isAbove ? ticks : 0);
    const int length = Scale(kThumbLength);
    const int left = PlaceOf(position_) - length / 2;
    return {left, top, left + length, top + height};
}

int TrackBar::PlaceOf(int value) const {
    const int half = Scale(kThumbLength) / 2;
    const int start = Scale(kMargin) + half;
    const int end = std::max(start, Length() - Scale(kMargin) - half - 1);
    const std::int64_t range = std::int64_t{last_} - first_;
    return range == 0 ? start
                      : start + static_cast<int>(((std::int64_t{value} - first_) * (end - start) + range / 2) / range);
}

int TrackBar::ValueAt(int along) const {
    const int start = PlaceOf(first_);
    const int length = std::max(1, PlaceOf(last_) - start);
    const std::int64_t range = std::int64_t{last_} - first_;
    const std::int64_t offset = std::clamp(along - start, 0, length);
    return static_cast<int>(first_ + (offset * range + length / 2) / length);
}

// ---- painting ----

void TrackBar::Paint(HDC context) {
    const RECT client = Client();
    if (const HBRUSH ground = AskColors(context, WM_CTLCOLORSTATIC)) {
        ::FillRect(context, &client, ground);
    }
    const auto fill = [context, this](const RECT& lying, COLORREF color) {
        const HBRUSH brush = ::CreateSolidBrush(color);
        const RECT rect = Turned(lying);
        ::FillRect(context, &rect, brush);
        ::DeleteObject(brush);
    };
    const COLORREF ground = ::GetSysColor(COLOR_BTNFACE);
    const COLORREF shadow = ::GetSysColor(COLOR_BTNSHADOW);
    const COLORREF accent = IsEnabled() ? ::GetSysColor(COLOR_HIGHLIGHT) : shadow;
    const RECT channel = Channel();
    const RECT thumb = Thumb();
    fill(channel, Mix(ground, shadow, IsEnabled() ? 60 : 30));
    // What is chosen: the marked range, or all up to the thumb.
    RECT chosen = channel;
    if (HasStyle(TBS_ENABLESELRANGE)) {
        chosen.left = PlaceOf(selectionStart_);
        chosen.right = PlaceOf(selectionEnd_);
        ::InflateRect(&chosen, 0, -Scale(2));
    } else {
        chosen.right = PlaceOf(position_);
    }
    if (chosen.right > chosen.left && HasThumb()) {
        fill(chosen, accent);
    }
    if (!HasStyle(TBS_NOTICKS)) {
        const COLORREF color = Mix(shadow, ::GetSysColor(COLOR_BTNTEXT), IsEnabled() ? 20 : 0);
        const int length = Scale(kTickLength);
        const int width = std::max(1, Scale(1));
        const auto tick = [&](int value) {
            const int place = PlaceOf(value) - width / 2;
            if (HasStyle(TBS_TOP) || HasStyle(TBS_BOTH)) {
                const int bottom = thumb.top - Scale(kTickGap);
                fill({place, bottom - length, place + width, bottom}, color);
            }
            if (!HasStyle(TBS_TOP) || HasStyle(TBS_BOTH)) {
                const int top = thumb.bottom + Scale(kTickGap);
                fill({place, top, place + width, top + length}, color);
            }
        };
        tick(first_);
        tick(last_);
        std::ranges::for_each(ticks_, tick);
    }
    if (HasThumb()) {
        DrawButtonFace(context, Turned(thumb),
                       {.isEnabled = IsEnabled(), .isHot = isHot_, .isPressed = isDragging_, .isFocused = HasFocus()});
    }
    if (HasFocus()) {
        DrawFocusMark(context, client);
    }
}

}  // namespace controls
