// Whoever arranges toolbars finds each button where it was let go, and nothing else has moved.

#include <algorithm>

#include "tests/hands/Wishes.h"
#include "tests/uilib/toolbars/Frame.h"

namespace {

constexpr UINT kFirst = 1500;
constexpr CSize kBetween(0, 100);  // from one bar to the next

// Keeps a model beside the windows: wanted[n] lists the commands that bars[n] should hold, in
// order. Each drag is done with the mouse and again in the lists, and at the end both must agree.
class BarOrderWishes : public FrameTest<CFrameWnd> {
protected:
    BarOrderWishes() {
        for (int number = 0; CZavuToolBar & bar : bars) {
            bar.Create(&frame, CZavuToolBar::kDefaultStyle, 300 + static_cast<UINT>(number++));
        }
        CZavuToolBar::SetCustomizeMode(TRUE);
    }
    // The mode is static and would otherwise stay on for whatever test runs next.
    ~BarOrderWishes() override { CZavuToolBar::SetCustomizeMode(FALSE); }

    void Fill(user::Wish& wish) {
        // Counts on across both bars, so at first each command names one button; only a copy makes
        // a second one.
        UINT command = kFirst;
        for (int number = 0; CZavuToolBar & bar : bars) {
            bar.RemoveAllButtons();
            Commands& commands = wanted[number];
            commands.clear();
            for (int left = wish.Number(2, 6); left > 0; --left) {
                bar.InsertButtonCopy(CZavuToolbarButton(command, -1, wish.Pick({u"A", u"Open", u"Save as"})));
                commands.push_back(command++);
            }
            bar.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
            // The bars stand at 0 and 100. The number grows only here, since wanted[number] above
            // needs the old value.
            const int top = number++ * kBetween.cy;
            bar.MoveWindow(0, top, 560, bar.CalcFixedLayout(FALSE, TRUE).cy);
            bar.AdjustLocations();
        }
        user::Pump();
    }
    void Drag(CPoint from, CPoint to, bool isCopy) {
        // Data are dragged in a message loop of its own.
        const auto move = [this](CPoint point) {
            user::Queue(frame, desktop::MouseInput{point, desktop::MouseButton::None, false});
            user::Queue(frame, hands::KeyUp(VK_PAUSE));
        };
        move(from);
        user::Pump();
        // From here on all input is queued before one pump, because the press starts the inner
        // loop, which has to find the moves and the release already waiting.
        user::Queue(frame, desktop::MouseInput{from, desktop::MouseButton::Left, true});
        move(from + CSize(12, 0));
        // Ctrl goes down after the drag has begun and up after the button, so it is held at the
        // moment of the drop.
        if (isCopy) {
            user::Queue(frame, hands::KeyDown(VK_CONTROL));
        }
        move(to - CSize(1, 0));
        move(to);
        user::Queue(frame, desktop::MouseInput{to, desktop::MouseButton::Left, false});
        user::Queue(frame, hands::KeyUp(VK_CONTROL));
        user::Pump();
    }
    /// Of the bar.
    static CPoint OnScreen(const CZavuToolBar& bar, CPoint point) {
        // In a mirrored window client x counts from the right edge, and this call turns it round
        // as well.
        bar.ClientToScreen(&point);
        return point;
    }

    CZavuToolBar bars[2];
    Commands wanted[2];
};

TEST_F(BarOrderWishes, ButtonsStandWhereTheyWereDropped) {
    user::TryWishes([&](user::Wish& wish) {
        Fill(wish);
        for (int drags = wish.Number(1, 3); drags > 0; --drags) {
            const int source = wish.Number(0, 1);
            Commands& from = wanted[source];
            // Buttons are taken only from a bar that has two or more, so neither list runs empty
            // and the choice of another button below has a valid range.
            if (from.size() < 2) {
                break;
            }
            const int index = wish.Number(0, static_cast<int>(from.size()) - 1);
            const UINT command = from[static_cast<std::size_t>(index)];
            const CPoint start = OnScreen(bars[source], Middle(bars[source], index));
            if (wish.Maybe(5)) {
                wish.Note("drags button " + std::to_string(index) + " off bar " + std::to_string(source));
                // Lets go 60 pixels below the top of the bar, short of the next one at 100, so the
                // button lands on no bar and is gone.
                Drag(start, OnScreen(bars[source], {300, 60}), false);
                from.erase(from.begin() + index);
                continue;
            }
            const int target = wish.Number(0, 1);
            Commands& to = wanted[target];
            const int other = wish.Number(0, static_cast<int>(to.size()) - 1);
            const bool isCopy = wish.Maybe(4);
            if (source == target && std::abs(other - index) < 2) {
                continue;  // that sets buttons apart
            }
            const bool isBehind = wish.Maybe();
            wish.Note("drags button " + std::to_string(index) + " of bar " + std::to_string(source) +
                      (isBehind ? " behind " : " before ") + std::to_string(other) + " of bar " +
                      std::to_string(target) + (isCopy ? " with Ctrl" : ""));
            // Read before the drag, which may shift the buttons. Three pixels inside an edge tells
            // behind from before.
            const CRect button = bars[target].GetButton(other)->rect;
            const CPoint end(isBehind ? button.right - 3 : button.left + 3, button.CenterPoint().y);
            Drag(start, OnScreen(bars[target], end), isCopy);
            int place = other + isBehind;
            if (!isCopy) {
                from.erase(from.begin() + index);
                // Taking the button out moves later places forward. In A B C D, dragging A behind
                // C gives place 3, then 2 after the removal: B C A D. Dragging D before B keeps
                // place 1: A D B C.
                place -= source == target && index < place;
            }
            // The command was copied beforehand, as both names may mean the same list and its
            // entry may be erased by now.
            to.insert(to.begin() + place, command);
        }
        for (int bar = 0; bar < 2; ++bar) {
            EXPECT_EQ(CommandsOf(bars[bar]), wanted[bar]) << bar;
        }
    });
}

}  // namespace
