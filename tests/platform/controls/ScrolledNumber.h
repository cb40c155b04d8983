#pragma once

#include <cmath>
#include <memory>
#include <optional>

#include "platform/app/controls/ScrollBar.h"
#include "tests/hands/ScrollBarHands.h"

/// A program's number that is set with a scroll bar, as programs do that: they are told of each step, and move the
/// thumb.
class ScrolledNumber : public CWnd {
public:
    struct Range {
        int first;
        int last;  ///< that of the bar, which ends a page before it
        int page;  ///< 0: the bar has none
        int step;  ///< of a click beside the thumb
        int LastNumber() const { return page > 0 ? last - page + 1 : last; }
    };

    ScrolledNumber() {
        CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(100, 100, 600, 500), nullptr, 0);
    }

    struct Habits {
        bool waitsForThumb;  ///< the number changes only when the thumb is let go
        bool greysArrows;    ///< those that lead no further
    };

    void Begin(CScrollBar& bar, const Range& range, int number, const Habits& habits) {
        m_bar = &bar;
        m_range = range;
        m_number = number;
        m_habits = habits;
        SCROLLINFO info{};
        info.fMask = SIF_RANGE | SIF_PAGE | SIF_POS;
        info.nMin = range.first;
        info.nMax = range.last;
        info.nPage = static_cast<UINT>(range.page);
        info.nPos = number;
        bar.SetScrollInfo(&info);
        GreyArrows();
    }
    int Number() const { return m_number; }

protected:
    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override {
        if ((message == WM_HSCROLL || message == WM_VSCROLL) && m_bar && reinterpret_cast<HWND>(lParam) == *m_bar) {
            SCROLLINFO info{};
            m_bar->GetScrollInfo(&info, SIF_TRACKPOS);
            if (const std::optional<std::int64_t> wanted = After(LOWORD(wParam), info.nTrackPos)) {
                Show(*wanted);
            }
        } else if (message == WM_MOUSEWHEEL && m_bar) {
            Show(std::int64_t{m_number} - (GET_WHEEL_DELTA_WPARAM(wParam) > 0 ? 1 : -1));
        }
        return CWnd::OnWndMsg(message, wParam, lParam, result);
    }

private:
    std::optional<std::int64_t> After(int code, int thumb) const {
        const std::int64_t number = m_number;
        switch (code) {
            case SB_LINEUP:
                return number - 1;
            case SB_LINEDOWN:
                return number + 1;
            case SB_PAGEUP:
                return number - m_range.step;
            case SB_PAGEDOWN:
                return number + m_range.step;
            case SB_TOP:
                return m_range.first;
            case SB_BOTTOM:
                return m_range.last;
            case SB_THUMBTRACK:
                return m_habits.waitsForThumb ? std::nullopt : std::optional<std::int64_t>(thumb);
            case SB_THUMBPOSITION:
                return thumb;
            default:
                return std::nullopt;
        }
    }
    void Show(std::int64_t wanted) {
        m_number = static_cast<int>(std::clamp<std::int64_t>(wanted, m_range.first, m_range.LastNumber()));
        m_bar->SetScrollPos(m_number);
        GreyArrows();
    }
    void GreyArrows() const {
        if (m_habits.greysArrows) {
            m_bar->EnableScrollBar(m_number == m_range.first          ? ESB_DISABLE_LTUP
                                   : m_number == m_range.LastNumber() ? ESB_DISABLE_RTDN
                                                                      : ESB_ENABLE_BOTH);
        }
    }

    CScrollBar* m_bar = nullptr;
    Range m_range{};
    int m_number = 0;
    Habits m_habits{};
};

/// A bar of any kind, created anew for the wish.
template <class MakeBar>
void WishForANumber(user::Wish& wish, COLORREF thumb, MakeBar makeBar) {
    ScrolledNumber owner;
    const bool isUpright = wish.Maybe();
    const int thickness = ::GetSystemMetrics(SM_CXVSCROLL);
    const int length = wish.Number(120, 380);
    const CRect place(CPoint(20, 10), isUpright ? CSize(thickness, length) : CSize(length, thickness));
    const std::unique_ptr<CScrollBar> bar =
        makeBar(owner, WS_CHILD | WS_VISIBLE | WS_TABSTOP | static_cast<DWORD>(isUpright ? SBS_VERT : SBS_HORZ), place);
    bar->ModifyStyleEx(0, wish.ExStyle());

    const int count = wish.Pick({2, 10, 100, 1000, 70'000, 1'000'000});
    ScrolledNumber::Range range{};
    range.first = wish.Pick({0, 0, 1, -5, -100'000, 65'530});
    range.last = range.first + count;
    range.page = wish.Maybe() ? 0 : wish.Number(1, std::max(1, count / 3));
    // So that nobody needs more clicks than there are pixels.
    range.step = 1 + static_cast<int>(std::sqrt(count / 100));
    const int last = range.LastNumber();
    owner.Begin(*bar, range, wish.Number(range.first, last), {wish.Maybe(4), wish.Maybe(4)});
    const int wanted = wish.Pick({wish.Number(range.first, last), wish.Number(range.first, last), range.first, last});
    wish.Note("wants " + std::to_string(wanted) + " of " + std::to_string(range.first) + " to " + std::to_string(last) +
              " instead of " + std::to_string(owner.Number()) + " with pages of " + std::to_string(range.page) +
              (isUpright ? ", upright" : ""));
    bar->SetFocus();
    CRect seen;
    bar->GetWindowRect(&seen);
    user::ScrollBarHands hands(wish, {.bar = seen,
                                      .isUpright = isUpright,
                                      .isFromRight = !isUpright && wish.Who().readsFromRight,
                                      .thumb = thumb,
                                      .owner = owner,
                                      .number = [&owner] { return owner.Number(); },
                                      .first = range.first,
                                      .last = last,
                                      .span = double{0} + last - range.first,
                                      .page = range.step,
                                      .notch = 1,
                                      .hasKeys = true});
    if (wish.Maybe(4)) {
        hands.ThinkBetterOfIt();
    }
    hands.Reach(wanted);
    EXPECT_EQ(bar->GetScrollPos(), wanted);
    bar->DestroyWindow();
}
