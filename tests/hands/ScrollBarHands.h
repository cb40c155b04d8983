#pragma once

#include <cmath>
#include <functional>
#include <vector>

#include "platform/app/drawing/PaintDc.h"
#include "tests/hands/Wishes.h"

namespace user {

/// What a scroll bar moves, and what is seen of the bar.
struct Scrolled {
    CRect bar;  ///< on the screen
    bool isUpright;
    bool isFromRight;  ///< it begins there
    COLORREF thumb;
    CWnd& owner;

    std::function<int()> number;
    int first;
    int last;
    double span;  ///< from the first to the end: of a view also a part of a row
    int page;     ///< steps of a click beside the thumb
    int notch;    ///< steps of the wheel
    bool hasKeys = false;
};

/// Somebody wants a number or a row, and works a scroll bar until it is there. They go by what they see.
class ScrollBarHands {
public:
    ScrollBarHands(Wish& wish, const Scrolled& scrolled)
        : m_wish(wish),
          m_scrolled(scrolled),
          m_length(scrolled.isUpright ? scrolled.bar.Height() : scrolled.bar.Width()),
          m_arrow(scrolled.isUpright ? scrolled.bar.Width() : scrolled.bar.Height()) {}

    void Reach(int wanted) {
        constexpr int kPatience = 400;
        for (int steps = 0; Number() != wanted && steps < kPatience; ++steps) {
            const int former = Number();
            GoOn(wanted);
            // Each step leads on.
            if (Number() == former || (wanted > former) != (Number() > former)) {
                break;
            }
        }
        EXPECT_EQ(Number(), wanted);
        ExpectThumbInPlace();
    }

    /// Touches the thumb, and leaves all as it was.
    void ThinkBetterOfIt() {
        const int former = Number();
        const int thumb = SeenThumb().Middle();
        const int place = m_wish.Number(m_arrow, m_length - m_arrow - 1);
        switch (m_wish.Number(1, 4)) {
            case 1:
                Click(thumb, "the thumb");
                break;
            case 2:
                m_wish.Note("drags the thumb and brings it back");
                DragThumb({thumb, place, thumb}, End::Drop);
                break;
            case 3:
                m_wish.Note("drags the thumb and lets go far away");
                DragThumb({thumb, place}, End::FarAway);
                break;
            default:
                m_wish.Note("drags the thumb and presses Escape");
                DragThumb({thumb, place}, End::Escape);
        }
        EXPECT_EQ(Number(), former);
        ExpectThumbInPlace();
    }

private:
    struct Thumb {
        int start;
        int end;
        int Middle() const { return (start + end) / 2; }
    };

    int Number() const { return m_scrolled.number(); }
    CPoint At(int along, int across) const {
        const CRect& bar = m_scrolled.bar;
        return m_scrolled.isUpright
                   ? CPoint(bar.left + across, bar.top + along)
                   : CPoint(m_scrolled.isFromRight ? bar.right - 1 - along : bar.left + along, bar.top + across);
    }
    CPoint At(int along) const { return At(along, m_arrow / 2); }
    Thumb SeenThumb() const {
        m_scrolled.owner.UpdateWindow();
        // Of the screen, since windows may leave out their children.
        CClientDC dc(nullptr);
        Thumb thumb{0, 0};
        for (int along = m_arrow; along < m_length - m_arrow; ++along) {
            const CPoint point = At(along);
            if (dc.GetPixel(point.x, point.y) == m_scrolled.thumb) {
                thumb.start = thumb.start ? thumb.start : along;
                thumb.end = along + 1;
            }
        }
        EXPECT_GT(thumb.end, 0) << "there is no thumb";
        return thumb;
    }
    int RoomFor(const Thumb& thumb) const { return m_length - 2 * m_arrow - (thumb.end - thumb.start); }
    void ExpectThumbInPlace() const {
        const Thumb thumb = SeenThumb();
        const double row = RoomFor(thumb) / m_scrolled.span;
        // A row at the top may be cut.
        EXPECT_NEAR(thumb.start - m_arrow, (double{0} + Number() - m_scrolled.first) * row, 3 + row);
    }

    void GoOn(int wanted) {
        const std::int64_t left = std::int64_t{wanted} - Number();
        const std::int64_t distance = left < 0 ? -left : left;
        const bool isForward = left > 0;
        const Thumb thumb = SeenThumb();
        const int room = RoomFor(thumb);
        const double row = room / m_scrolled.span;
        // The thumb brings nobody closer than a pixel does.
        const bool canDrag = row >= 4 || static_cast<double>(distance - 1) * row >= 2;
        const bool isFar = distance > 20 * std::int64_t{m_scrolled.page};
        if (canDrag && (isFar || m_wish.Maybe(3))) {
            m_wish.Note("drags the thumb towards " + std::to_string(wanted));
            // A little behind the beginning of a row, or it would show the end of the one before.
            const double target = (double{0} + wanted - m_scrolled.first + 0.25) * row;
            const int way = m_arrow + std::min(room, static_cast<int>(std::lround(target))) - thumb.start;
            std::vector<int> places{thumb.Middle()};
            for (int turns = m_wish.Number(0, 2); turns > 0; --turns) {
                places.push_back(m_wish.Number(-20, m_length + 20));
            }
            places.push_back(thumb.Middle() + way);
            return DragThumb(places, End::Drop);
        }
        const int free = isForward ? m_length - m_arrow - thumb.end : thumb.start - m_arrow;
        constexpr int kLeastFree = 4;
        if (distance >= m_scrolled.page && m_scrolled.page > 1 && (free >= kLeastFree || m_scrolled.hasKeys)) {
            if (m_scrolled.hasKeys && (free < kLeastFree || m_wish.Maybe(4))) {
                return m_wish.Keys(std::vector{isForward ? VK_NEXT : VK_PRIOR});
            }
            return Click(isForward ? thumb.end + free / 2 : m_arrow + free / 2, "beside the thumb");
        }
        const int arrow = isForward ? m_length - m_arrow / 2 : m_arrow / 2;
        // That takes its time.
        if (distance > 3 && distance < 12 && m_wish.Maybe(100)) {
            return HoldArrow(arrow, wanted, isForward);
        }
        if (distance >= 2 && m_wish.Maybe(6)) {
            m_wish.Note("clicks twice on an arrow");
            DoubleClick(nullptr, At(arrow));
        } else if (distance >= m_scrolled.notch && m_wish.Maybe(6)) {
            m_wish.Note("turns the wheel");
            Wheel(nullptr, At(m_length / 2), isForward ? -1 : 1);
        } else if (m_scrolled.hasKeys && m_wish.Maybe(3)) {
            m_wish.Keys(std::vector{m_scrolled.isUpright                  ? (isForward ? VK_DOWN : VK_UP)
                                    : isForward != m_scrolled.isFromRight ? VK_RIGHT
                                                                          : VK_LEFT});
        } else {
            Click(arrow, "an arrow");
        }
    }
    void Click(int along, std::string_view what) { m_wish.Click(nullptr, At(along), what); }

    /// Until the number is there.
    void HoldArrow(int along, int wanted, bool isForward) {
        m_wish.Note("holds an arrow");
        // A bar may have a message loop of its own, so that only a timer can look.
        struct Eye : CWnd {
            std::function<void()> look;
            BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override {
                if (message == WM_TIMER) {
                    look();
                }
                return CWnd::OnWndMsg(message, wParam, lParam, result);
            }
        } eye;
        bool isThere = false;
        eye.look = [&] {
            if (!isThere && (isForward ? Number() >= wanted : Number() <= wanted)) {
                isThere = true;
                Queue(m_scrolled.owner, hands::ButtonUp(At(along)));
            }
        };
        eye.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP, CRect(), nullptr, 0);
        eye.SetTimer(1, 10);
        Press(nullptr, At(along));
        EXPECT_TRUE(WaitFor([&] { return isThere; }));
        eye.DestroyWindow();
    }

    enum class End { Drop, FarAway, Escape };
    /// All is queued, since a bar may have a message loop of its own. On its way the hand leaves the bar.
    void DragThumb(const std::vector<int>& places, End end) {
        // From so far away the thumb goes back to where it was.
        constexpr int kFar = 250;
        constexpr int kNotFar = 100;
        const HWND window = m_scrolled.owner;
        const auto queue = [window](const desktop::EventDetail& event) {
            Queue(window, event);
            // Moves that follow each other are merged.
            Queue(window, hands::KeyUp(VK_PAUSE));
        };
        Mouse(nullptr, At(places.front()));
        queue(hands::ButtonDown(At(places.front())));
        for (const int place : places) {
            if (m_wish.Maybe(6)) {
                queue(hands::MoveTo(At(place, kFar)));
            }
            queue(hands::MoveTo(At(place, m_wish.Number(0, kNotFar))));
            if (m_wish.Maybe(8)) {
                queue(hands::Wheel(At(place), m_wish.Pick({-1, 1})).back());
            }
        }
        const CPoint last = At(places.back(), end == End::FarAway ? kFar : m_arrow / 2);
        queue(hands::MoveTo(last));
        if (end == End::Escape) {
            queue(hands::KeyDown(VK_ESCAPE));
            queue(hands::KeyUp(VK_ESCAPE));
        }
        queue(hands::ButtonUp(last));
        Pump();
    }

    Wish& m_wish;
    const Scrolled m_scrolled;
    const int m_length;
    const int m_arrow;
};

}  // namespace user
