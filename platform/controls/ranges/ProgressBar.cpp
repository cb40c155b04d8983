#include "platform/controls/ranges/ProgressBar.h"

#include <algorithm>
#include <utility>

#include "platform/controls/common/Face.h"

namespace controls {

namespace {

constexpr UINT_PTR kMarqueeTimer = 1;
constexpr UINT kMarqueeMilliseconds = 30;
constexpr int kMarqueeSteps = 100;

}  // namespace

LRESULT ProgressBar::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case PBM_SETPOS:
            return SetPosition(static_cast<int>(wParam));
        case PBM_DELTAPOS:
            return SetPosition(static_cast<long long>(position_) + static_cast<int>(wParam));
        case PBM_STEPIT: {
            // Behind the end it starts again.
            const long long next = static_cast<long long>(position_) + step_;
            return SetPosition(next > high_ ? low_ + (next - high_) : next);
        }
        case PBM_SETSTEP: {
            const int former = step_;
            step_ = static_cast<int>(wParam);
            return former;
        }
        case PBM_SETRANGE: {
            const LRESULT former = MAKELRESULT(low_, high_);
            SetRange(LOWORD(static_cast<DWORD_PTR>(lParam)), HIWORD(static_cast<DWORD_PTR>(lParam)));
            return former;
        }
        case PBM_SETRANGE32: {
            const LRESULT former = MAKELRESULT(low_, high_);
            SetRange(static_cast<int>(wParam), static_cast<int>(lParam));
            return former;
        }
        case PBM_GETRANGE:
            if (lParam) {
                *reinterpret_cast<PBRANGE*>(lParam) = {low_, high_};
            }
            return wParam ? low_ : high_;
        case PBM_GETPOS:
            return position_;
        case PBM_SETMARQUEE:
            SetMarquee(wParam != 0, static_cast<UINT>(lParam));
            return TRUE;
        case WM_TIMER:
            marqueePlace_ = (marqueePlace_ + 1) % kMarqueeSteps;
            Invalidate();
            return 0;
        default:
            return Default(message, wParam, lParam);
    }
}

int ProgressBar::SetPosition(long long position) {
    const int former = position_;
    position_ = static_cast<int>(std::clamp<long long>(position, low_, high_));
    const RECT client = Client();
    const int filled = Filled(HasStyle(PBS_VERTICAL) ? client.bottom : client.right);
    if (std::exchange(shown_, filled) != filled) {
        // At once: who counts steps seldom looks at messages.
        ::RedrawWindow(Window(), nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW);
    }
    return former;
}

void ProgressBar::SetRange(int low, int high) {
    low_ = low;
    high_ = std::max(low, high);
    position_ = std::clamp(position_, low_, high_);
    Invalidate();
}

void ProgressBar::SetMarquee(bool runs, UINT milliseconds) {
    if (runs) {
        ::SetTimer(Window(), kMarqueeTimer, milliseconds ? milliseconds : kMarqueeMilliseconds, nullptr);
    } else {
        ::KillTimer(Window(), kMarqueeTimer);
    }
}

CString ProgressBar::ValueText() const {
    constexpr int kPercent = 100;
    return HasStyle(PBS_MARQUEE) ? CString() : TextOf(Filled(kPercent)) + u"%";
}

int ProgressBar::Filled(int length) const {
    const long long range = static_cast<long long>(high_) - low_;
    return range > 0 ? static_cast<int>((static_cast<long long>(position_) - low_) * length / range) : 0;
}

void ProgressBar::Paint(HDC context) {
    RECT client = Client();
    const bool isVertical = HasStyle(PBS_VERTICAL);
    const int length = isVertical ? client.bottom : client.right;
    const COLORREF accent = ::GetSysColor(COLOR_HIGHLIGHT);
    const HBRUSH ground = ::CreateSolidBrush(Mix(::GetSysColor(COLOR_BTNFACE), ::GetSysColor(COLOR_BTNSHADOW), 30));
    const HBRUSH bar = ::CreateSolidBrush(IsEnabled() ? accent : Mix(accent, ::GetSysColor(COLOR_BTNFACE), 60));
    ::FillRect(context, &client, ground);

    int start = 0;
    int end = shown_ = Filled(length);
    if (HasStyle(PBS_MARQUEE)) {
        // A piece that enters on one side and leaves on the other.
        const int piece = length / 4;
        start = (length + piece) * marqueePlace_ / kMarqueeSteps - piece;
        end = start + piece;
    }
    RECT part = isVertical ? RECT{0, length - end, client.right, length - start} : RECT{start, 0, end, client.bottom};
    ::FillRect(context, &part, bar);
    ::DeleteObject(ground);
    ::DeleteObject(bar);
}

}  // namespace controls
