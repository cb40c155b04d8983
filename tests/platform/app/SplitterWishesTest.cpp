// Panes are as wide and high as somebody has made them, whatever the window goes through.

#include <array>

#include "platform/app/frames/SplitterWnd.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"

namespace {

class Pane : public CWnd {
    DECLARE_DYNCREATE(Pane)

protected:
    // CreateView makes the panes from their runtime class and nobody here keeps them, so each
    // deletes itself after its window's last message.
    void PostNcDestroy() override { delete this; }
};

IMPLEMENT_DYNCREATE(Pane, CWnd)

/// Of columns, or of rows.
using Sizes = std::vector<int>;

// A splitter with two to four lanes, which are rows if isUpright and columns otherwise. Tests
// change it through Resize and Move, and Move itself checks the outcome.
class Splitter {
public:
    Splitter(user::Wish& wish, CWnd& parent) : wish(wish), isUpright(wish.Maybe()), count(wish.Number(2, 4)) {
        splitter.CreateStatic(&parent, isUpright ? count : 1, isUpright ? 1 : count);
        splitter.ModifyStyleEx(0, wish.ExStyle());
        for (int lane = 0; lane < count; ++lane) {
            splitter.CreateView(isUpright ? lane : 0, isUpright ? 0 : lane, RUNTIME_CLASS(Pane), CSize(100, 100),
                                nullptr);
        }
        Resize(kRoom);
    }

    void Resize(int room) { splitter.MoveWindow(0, 0, isUpright ? 200 : room, isUpright ? room : 200); }
    Sizes Get() const {
        Sizes sizes(static_cast<std::size_t>(count));
        for (int lane = 0; lane < count; ++lane) {
            int smallest = 0;
            int& size = sizes[static_cast<std::size_t>(lane)];
            isUpright ? splitter.GetRowInfo(lane, size, smallest) : splitter.GetColumnInfo(lane, size, smallest);
        }
        return sizes;
    }
    /// By mouse or keys. Answers what is wanted of all.
    void Move(bool isGivenUp) {
        Sizes wanted = Get();
        const int lane = wish.Number(0, count - 2);
        int& before = wanted[static_cast<std::size_t>(lane)];
        int& behind = wanted[static_cast<std::size_t>(lane) + 1];
        // A multiple of 10, because Walk moves the bar by 10 with each key. Neither neighbour is
        // to fall below kSmallest: with panes of 150 and 100, the way lies between -130 and 80.
        const int way = 10 * wish.Number(-(before - kSmallest) / 10, (behind - kSmallest) / 10);
        wish.Note("moves bar " + std::to_string(lane) + " by " + std::to_string(way) +
                  (isGivenUp ? " and gives it up" : ""));
        wish.Maybe() ? Drag(lane, way, isGivenUp) : Walk(lane, way, isGivenUp);
        // What one neighbour gains the other loses, and the remaining lanes keep their size. A
        // move given up changes nothing.
        if (!isGivenUp) {
            before += way;
            behind -= way;
        }
        EXPECT_EQ(Get(), wanted);
    }

    static constexpr int kRoom = 600;

private:
    static constexpr int kSmallest = 20;

    CPoint BarBehind(int lane) const {
        CRect pane;
        splitter.GetPane(isUpright ? lane : 0, isUpright ? 0 : lane)->GetWindowRect(&pane);
        splitter.ScreenToClient(&pane);
        // Two pixels past the edge of the pane lie on the bar that follows it.
        return isUpright ? CPoint(50, pane.bottom + 2) : CPoint(pane.right + 2, 50);
    }
    void Drag(int lane, int way, bool isGivenUp) {
        const CPoint from = BarBehind(lane);
        const CPoint to = from + (isUpright ? CSize(0, way) : CSize(way, 0));
        user::Press(splitter, from);
        user::Mouse(splitter, CPoint((from.x + to.x) / 2, (from.y + to.y) / 2));
        user::Mouse(splitter, to);
        // Escape comes while the button is still down, so the release after it must not move the
        // bar any more.
        if (isGivenUp) {
            wish.Keys({VK_ESCAPE});
        }
        user::Release(splitter, to);
    }
    void Walk(int lane, int way, bool isGivenUp) {
        splitter.GetPane(0, 0)->SetFocus();
        // Each F8 goes one bar further, so the bar behind lane 1 takes two.
        for (int bar = 0; bar <= lane; ++bar) {
            wish.Keys({VK_F8});
        }
        const bool isMirrored = (splitter.GetExStyle() & WS_EX_LAYOUTRTL) != 0;
        // Arrow keys follow the screen. In a mirrored splitter the next column lies to the left,
        // so there Left makes the pane before the bar larger.
        const int on = isUpright ? VK_DOWN : isMirrored ? VK_LEFT : VK_RIGHT;
        const int back = isUpright ? VK_UP : isMirrored ? VK_RIGHT : VK_LEFT;
        for (int steps = std::abs(way) / 10; steps > 0; --steps) {
            user::Keys({way > 0 ? on : back});
        }
        wish.Keys({isGivenUp ? VK_ESCAPE : VK_RETURN});
        // Both Enter and Escape have to give the keyboard back to the pane that had it.
        EXPECT_EQ(CWnd::GetFocus(), splitter.GetPane(0, 0));
    }

    user::Wish& wish;
    const bool isUpright;
    const int count;
    CSplitterWnd splitter;
};

TEST(SplitterWishes, PanesAreAsLargeAsTheyWereMade) {
    TestProgram program;
    CWnd parent;
    parent.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 700, 700), nullptr, 0);
    parent.SetActiveWindow();
    user::TryWishes([&](user::Wish& wish) {
        Splitter splitter(wish, parent);
        for (int steps = wish.Number(1, 5); steps > 0; --steps) {
            if (!wish.Maybe(3)) {
                splitter.Move(wish.Maybe(4));
                continue;
            }
            const Sizes before = splitter.Get();
            const int room = wish.Number(100, 2 * Splitter::kRoom);
            wish.Note("makes the window " + std::to_string(room) + " wide and back");
            splitter.Resize(room);
            if (room > 200 && wish.Maybe()) {
                // Always given up, because a finished move would rightly change the sizes that are
                // compared below.
                splitter.Move(true);
            }
            splitter.Resize(Splitter::kRoom);
            // Panes may be squeezed or stretched in between, but at the old room they must have
            // their old sizes again.
            EXPECT_EQ(splitter.Get(), before);
        }
    });
}

}  // namespace
