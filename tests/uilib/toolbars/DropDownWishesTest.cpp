// A button that stands for a toolbar runs the command that was wanted, and from then on shows that one.

#include <array>

#include "tests/hands/Wishes.h"
#include "tests/uilib/toolbars/Frame.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/toolbars/controls/DropDownToolBar.h"
#include "uilib/toolbars/controls/DropDownToolbarButton.h"

namespace {

// The commands drawn for the dropped toolbars are 1500 to 1509, and the plain button on the bar
// gets 1520, so it can't be mistaken for one of them.
constexpr UINT kFirst = 1500;
constexpr std::size_t kButtons = 2;

// The fixture keeps a small model beside the real windows: frame.disabled says which commands are
// refused, and shown says what each drop-down button must stand for. Fill builds both sides, Use
// performs one gesture and updates the model, and the test then compares the buttons with it.
class DropDownWishes : public FrameTest<CZavuFrameWnd> {
protected:
    /// Nobody waits for the moment that a button has to be held.
    static void SetUpTestSuite() { SimulateClock(); }

    DropDownWishes() {
        frame.EnableDocking(CBRS_ALIGN_ANY);
        bar.Create(&frame);
        bar.EnableDocking(CBRS_ALIGN_ANY);
        frame.DockControlBar(&bar);
        // The two toolbars get 600 and 601, each as window id and as uiResourceId, so neither
        // number is shared.
        for (UINT id = 600; CZavuDropDownToolBar & each : shapes) {
            each.Create(&frame, WS_CHILD | CBRS_TOP, id);
            each.uiResourceId = id++;
        }
    }

    // The same windows serve one wish after another, so whatever the last wish left must be
    // cleared here first.
    void Fill(user::Wish& wish) {
        frame.disabled.clear();
        for (CZavuDropDownToolBar& each : shapes) {
            each.RemoveAllButtons();
            for (int left = wish.Number(1, 6); left > 0; --left) {
                const UINT command = kFirst + static_cast<UINT>(wish.Number(0, 9));
                // A command occurs once per toolbar, so draws of 3, 7, 3 give two buttons. The
                // first draw always succeeds, so no toolbar stays empty. Both toolbars may hold
                // the same command, and disabling it then counts for both.
                if (each.CommandToIndex(command) >= 0) {
                    continue;
                }
                // A separator comes only after a first button and right before another, so index 0
                // is always a button, on which GetButtonID(0) below relies.
                if (each.GetCount() > 0 && wish.Maybe(4)) {
                    each.InsertSeparator();
                }
                each.InsertButtonCopy(CZavuToolbarButton(command, -1, wish.Pick({u"Line", u"Größe", u"Круг"})));
                if (wish.Maybe(6)) {
                    frame.disabled.insert(command);
                }
            }
        }
        bar.RemoveAllButtons();
        for (std::size_t index = 0; index < kButtons; ++index) {
            // The optional plain buttons shift the others: the places are 0 and 1 without them, 1
            // and 3 with both.
            if (wish.Maybe()) {
                bar.InsertButtonCopy(CZavuToolbarButton(kFirst + 20, -1, u"Other"));
            }
            places[index] = bar.InsertButtonCopy(CZavuDropDownToolbarButton(u"Shapes", &shapes[index]));
            // A fresh button is expected to stand for the first command of its toolbar, even if
            // that one is disabled.
            shown[index] = shapes[index].GetButtonID(0);
        }
        for (CWnd* const window : std::initializer_list<CWnd*>{&frame, &bar}) {
            window->ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        }
        const auto [side, id] = wish.Pick(
            {std::pair(CBRS_ALIGN_TOP, AFX_IDW_DOCKBAR_TOP), std::pair(CBRS_ALIGN_LEFT, AFX_IDW_DOCKBAR_LEFT),
             std::pair(CBRS_ALIGN_RIGHT, AFX_IDW_DOCKBAR_RIGHT), std::pair(CBRS_ALIGN_BOTTOM, AFX_IDW_DOCKBAR_BOTTOM)});
        frame.DockControlBar(&bar, id);
        // The layout must be settled before Use takes the middle of a button's rect as the point
        // to click.
        frame.RecalcLayout();
        user::Pump();
        bar.OnUpdateCmdUI(&frame, FALSE);
    }

    // The button is looked up each time because RemoveAllButtons and LoadState replace the
    // objects. A button of another type at that place throws std::bad_cast.
    CZavuDropDownToolbarButton& Button(std::size_t index) {
        return dynamic_cast<CZavuDropDownToolbarButton&>(*bar.GetButton(places[index]));
    }
    // The results are positions in the toolbar, separators counted: button, separator, button
    // gives 0 and 2.
    static std::vector<int> ChoicesOf(const CZavuToolBar& dropped) {
        std::vector<int> choices;
        for (int index = 0; index < dropped.GetCount(); ++index) {
            if (!dropped.GetButton(index)->IsSeparator()) {
                choices.push_back(index);
            }
        }
        return choices;
    }

    // Performs one gesture and collects in wanted the commands it should cause. An empty list
    // means that nothing may run.
    void Use(user::Wish& wish, std::size_t index) {
        CZavuDropDownToolbarButton& button = Button(index);
        const CPoint middle = button.rect.CenterPoint();
        const CPoint nowhere(300, 200);  // in the frame
        const std::string name = "button " + std::to_string(index);
        Commands wanted;
        if (wish.Maybe(8)) {
            wish.Note("clicks twice on " + name);
            user::DoubleClick(bar, middle);
            if (!frame.disabled.contains(shown[index])) {
                wanted = {shown[index], shown[index]};
            }
        } else if (wish.Maybe(3)) {
            const bool isGivenUp = wish.Maybe(4);
            wish.Note((isGivenUp ? "presses and leaves " : "clicks on ") + name);
            user::Press(bar, middle);
            isGivenUp ? user::Release(frame, nowhere) : user::Release(bar, middle);
            if (!isGivenUp && !frame.disabled.contains(shown[index])) {
                wanted.push_back(shown[index]);
            }
        } else {
            wish.Note("holds " + name);
            user::Press(bar, middle);
            ::Sleep(CZavuDropDownToolbarButton::m_nHoldDelay);
            user::Pump();
            // A failure here leaves only Use, so the caller's loop goes on.
            ASSERT_TRUE(button.GetOpenFrame());
            CZavuDropDownToolBar& dropped = button.GetOpenFrame()->m_wndToolbar;
            const int choice = wish.Pick(ChoicesOf(dropped));
            // Read before the gesture ends, so that takeCommand needn't touch the dropped toolbar
            // after the button is released.
            const UINT command = dropped.GetButtonID(choice);
            // A disabled command changes neither list nor model: the button must keep showing what
            // it showed.
            const auto takeCommand = [&] {
                if (!frame.disabled.contains(command)) {
                    wanted.push_back(command);
                    shown[index] = command;
                }
            };
            switch (wish.Number(1, 8)) {
                case 1:
                    wish.Note("lets go elsewhere");
                    // The choice is touched first, so leaving must also undo the selection.
                    user::Mouse(dropped, Middle(dropped, choice));
                    user::Release(frame, nowhere);
                    break;
                case 2:
                    wish.Note("presses Escape");
                    user::Mouse(dropped, Middle(dropped, choice));
                    user::Keys({VK_ESCAPE});
                    user::Release(frame, nowhere);
                    break;
                case 3:
                    wish.LookElsewhere();
                    user::Release(frame, nowhere);
                    break;
                case 4:
                    if (!frame.disabled.contains(command)) {
                        wish.Note("goes to " + std::to_string(choice) + " by keys");
                        const int key = wish.Pick({VK_DOWN, VK_UP, VK_TAB});
                        // Six buttons and five separators make at most 11 places, so 20 steps are
                        // ample, and the limit ends the loop if the choice is never reached.
                        for (int steps = 0; dropped.iPressed != choice && steps < 20; ++steps) {
                            user::Keys({key});
                        }
                        user::Keys({VK_RETURN});
                        takeCommand();
                        // Return has already run the command, so this release must not add a
                        // second one.
                        user::Release(frame, nowhere);
                        break;
                    }
                    [[fallthrough]];
                case 5:
                    wish.Note("lets go at once");
                    user::Release(bar, middle);
                    break;
                default:
                    wish.Note("goes to " + std::to_string(choice) + " and lets go");
                    // Another choice may be passed on the way; only the one under the release
                    // counts.
                    user::Mouse(dropped, Middle(dropped, wish.Pick(ChoicesOf(dropped))));
                    user::Mouse(dropped, Middle(dropped, choice));
                    user::Release(dropped, Middle(dropped, choice));
                    takeCommand();
            }
        }
        // The exchange empties the frame's list, so each gesture is compared with its own commands
        // only.
        EXPECT_EQ(std::exchange(frame.commands, {}), wanted);
        EXPECT_EQ(::GetCapture(), nullptr);
        EXPECT_EQ(bar.iPressed, -1);
    }

    CZavuToolBar bar;
    std::array<CZavuDropDownToolBar, kButtons> shapes;
    std::array<int, kButtons> places{};  ///< of the buttons on the bar
    std::array<UINT, kButtons> shown{};  ///< the commands that they are to show
};

TEST_F(DropDownWishes, TheWantedCommandRunsAndIsShown) {
    user::TryWishes([&](user::Wish& wish) {
        Fill(wish);
        for (int times = wish.Number(1, 4); times > 0; --times) {
            Use(wish, static_cast<std::size_t>(wish.Number(0, kButtons - 1)));
            // Both buttons are checked after each gesture, so a change that reaches the wrong one
            // is noticed.
            for (std::size_t index = 0; index < kButtons; ++index) {
                EXPECT_EQ(Button(index).nCommandId, shown[index]) << "button " << index;
                EXPECT_FALSE(Button(index).IsDroppedDown());
                // The state must follow the command now shown: a button that began with a disabled
                // 1503 and took an enabled 1507 has to be enabled after this update.
                bar.OnUpdateCmdUI(&frame, FALSE);
                EXPECT_EQ(Button(index).IsDisabled(), frame.disabled.contains(shown[index]));
            }
        }
        if (wish.Maybe(4)) {
            wish.Note("finds the toolbar as it was left");
            ASSERT_TRUE(bar.SaveState(u"Drop-down"));
            // The bar is emptied so that the buttons can come only from the saved state. They must
            // return in the same order, since places is still used to find them.
            bar.RemoveAllButtons();
            ASSERT_TRUE(bar.LoadState(u"Drop-down"));
            for (std::size_t index = 0; index < kButtons; ++index) {
                EXPECT_EQ(Button(index).nCommandId, shown[index]);
            }
        }
    });
}

}  // namespace
