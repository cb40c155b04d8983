// The buttons of a toolbar stand and look as their user has made them, also when the program is started again.

#include <algorithm>

#include "platform/controls/StandardControls.h"
#include "tests/uilib/customize/CustomizedFrame.h"

namespace {

// What of a button is compared. Two buttons with the same command are equal here only when their
// texts and shown parts agree too.
struct Look {
    UINT command;
    CString text;
    bool showsImage;
    bool showsText;
};
/// Between separators.
using Groups = std::vector<std::vector<Look>>;

/// Without a text of its own, a button would show its command's.
Look LookOf(const CZavuToolbarButton& button) {
    // The place in this list is the distance from ID_NEW, so the five commands need consecutive
    // numbers in this order: a button with ID_NEW + 1 and no text of its own gets "Open". Any
    // other command would read outside the list.
    constexpr LPCTSTR kCommands[] = {u"New", u"Open", u"Save", u"Cut", u"Copy"};
    const CString text = button.strText.IsEmpty() ? CString(kCommands[button.nCommandId - ID_NEW]) : button.strText;
    return {button.nCommandId, text, button.bShowImage != FALSE, button.bShowText != FALSE};
}

// Starts with one empty group and begins another at a separator only when the last one has
// buttons. Separators at the front or side by side therefore leave no empty group; one at the very
// end does, and Tell passes over it.
Groups GroupsOf(const CZavuToolBar& bar) {
    Groups groups(1);
    for (const auto& button : bar.buttons) {
        if (!button->IsSeparator()) {
            groups.back().push_back(LookOf(*button));
        } else if (!groups.back().empty()) {
            groups.emplace_back();
        }
    }
    return groups;
}

// Makes groups comparable and a failure readable: a group with command 7, shown with image and the
// text "New", becomes 7 image "New", and then a bar sign. Hidden texts are left out, so a
// difference in them goes unnoticed.
std::string Tell(const Groups& groups) {
    std::string text;
    for (const auto& group : groups) {
        for (const Look& look : group) {
            text += std::to_string(look.command) + (look.showsImage ? " image" : "") +
                    (look.showsText ? " \"" + ToUtf8(look.text) + '"' : "") + ", ";
        }
        text += group.empty() ? "" : "| ";
    }
    return text;
}

// Carries out each change twice: by mouse and keys on the real bar, and in the wanted groups,
// which the test compares with the bar after each change. An index counts the buttons through all
// groups and leaves out separators, so the same number means the same button on both sides.
class Arranging {
public:
    Arranging(user::Wish& wish, CustomizedFrame& frame, Groups& wanted)
        : wish(wish), bar(frame.bar), menuBar(frame.menuBar), wanted(wanted) {}

    void Change() {
        const int count = Count();
        const int index = wish.Number(0, count - 1);
        // With three buttons or fewer only adding is possible. A removal thus needs at least four
        // and leaves at least three, so the wanted groups can't run empty.
        switch (count > 3 ? wish.Number(1, 8) : 1) {
            case 1:
                return count < 9 ? AddCommand() : void();
            case 2:
                return DragTo(index, wish.Number(0, count - 1));
            case 3:
                wish.Note("drags button " + std::to_string(index) + " off the bar");
                // The goal lies 400 pixels below the top of the menu bar, far from the bars docked
                // at the top of the frame.
                Drag(OnScreen(bar, index), OnScreen(menuBar, {400, 400}));
                return Remove(index);
            case 4:
                ChooseInMenu(index, 'D', "Delete");
                return Remove(index);
            case 5:
                return ToggleGroup(index);
            case 6:
                return ShowParts(index);
            default:
                return EditAppearance(index);
        }
    }

private:
    // ---- what is wanted ----

    int Count() const {
        std::size_t count = 0;
        for (const auto& group : wanted) {
            count += group.size();
        }
        return static_cast<int>(count);
    }
    /// Its group, and the place in that.
    std::pair<std::size_t, std::ptrdiff_t> Find(int index) const {
        // Walks over whole groups: with groups of 3 and 2 buttons, index 4 passes the first group,
        // becomes 1 and ends as group 1, place 1. The index has to be less than Count(), otherwise
        // the loop runs past the last group.
        std::size_t group = 0;
        while (index >= std::ssize(wanted[group])) {
            index -= static_cast<int>(wanted[group++].size());
        }
        return {group, index};
    }
    Look& Wanted(int index) {
        const auto [group, place] = Find(index);
        return wanted[group][static_cast<std::size_t>(place)];
    }
    void Remove(int index) {
        const auto [group, place] = Find(index);
        wanted[group].erase(wanted[group].begin() + place);
        // GroupsOf makes no empty group between two others, so one that has lost its last button
        // has to go here too.
        if (wanted[group].empty()) {
            wanted.erase(wanted.begin() + static_cast<std::ptrdiff_t>(group));
        }
    }

    // ---- the hands ----

    /// Of the buttons only.
    CZavuToolbarButton& Button(int index) const {
        for (const auto& button : bar.buttons) {
            // The index is counted down at buttons only, because the test for a separator comes
            // first and ends the condition.
            if (!button->IsSeparator() && index-- == 0) {
                return *button;
            }
        }
        throw std::runtime_error("there is no such button");
    }
    static CPoint OnScreen(const CWnd& window, CPoint point) {
        window.ClientToScreen(&point);
        return point;
    }
    CPoint OnScreen(const CZavuToolBar& toolBar, int index) const {
        return OnScreen(static_cast<const CWnd&>(toolBar), Button(index).rect.CenterPoint());
    }
    void Drag(CPoint from, CPoint to) const {
        // The window is looked up under the starting point, so the same drag works from the
        // command list on the sheet and from the bar in the frame.
        const HWND window = ::GetAncestor(::WindowFromPoint(from), GA_ROOT);
        user::DragAlong(window, {from, from + CSize(3, 30), to - CSize(1, 0), to});
    }
    /// Just before or behind a button.
    CPoint DropPlace(int target, bool isBehind) const {
        // Three pixels inside the edge, so the point is still on the target: a button from 100 to
        // 123 gives 103 for before and 120 for behind.
        const CRect rect = Button(target).rect;
        return OnScreen(static_cast<const CWnd&>(bar),
                        {isBehind ? rect.right - 3 : rect.left + 3, rect.CenterPoint().y});
    }

    void AddCommand() {
        constexpr std::tuple<LPCTSTR, LPCTSTR, UINT> kCommands[] = {{u"File", u"New", ID_NEW},
                                                                    {u"File", u"Open", ID_OPEN},
                                                                    {u"Edit", u"Cut", ID_CUT},
                                                                    {u"Edit", u"Copy", ID_COPY}};
        const auto& [category, name, command] = wish.Pick(kCommands);
        const CPoint start = ShowCommand(wish, category, name);
        const int target = wish.Number(0, Count() - 1);
        const bool isBehind = wish.Maybe();
        wish.Note("drags " + ToUtf8(CString(name)) + (isBehind ? " behind " : " before ") + std::to_string(target));
        Drag(start, DropPlace(target, isBehind));
        const auto [group, place] = Find(target);
        // The new button stands at the target's index, or one further when it was dropped behind:
        // target 2 gives 2 or 3. Its look is taken from the bar, since the program decides how a
        // new button looks; only the command is checked.
        const Look look = LookOf(Button(target + isBehind));
        EXPECT_EQ(look.command, command);
        wanted[group].insert(wanted[group].begin() + place + isBehind, look);
    }
    void DragTo(int index, int target) {
        if (std::abs(target - index) < 2) {
            return;  // that sets buttons apart
        }
        const bool isBehind = wish.Maybe();
        wish.Note("drags button " + std::to_string(index) + (isBehind ? " behind " : " before ") +
                  std::to_string(target));
        Drag(OnScreen(bar, index), DropPlace(target, isBehind));
        // Copied before the insertion, which moves the elements of a group and would leave a
        // reference pointing at another button.
        const Look look = Wanted(index);
        const auto [group, place] = Find(target);
        wanted[group].insert(wanted[group].begin() + place + isBehind, look);
        // The new button is already in, so the old one has moved on by one if the target was
        // before it: from 4 to target 1 the old one is now at 5, from 1 to target 4 it is still at
        // 1.
        Remove(index + (target < index));
    }
    void ChooseInMenu(int index, int mnemonic, const std::string& name) const {
        wish.Note("chooses " + name + " for button " + std::to_string(index));
        const user::Spot spot(bar, Button(index).rect.CenterPoint());
        for (const desktop::EventDetail& event : hands::Click(spot.place, desktop::MouseButton::Right)) {
            user::Queue(spot.receiver, event);
        }
        // The key is queued before the messages are pumped, so it is already waiting when the
        // right click opens the menu.
        user::QueueKeys({mnemonic});
        user::Pump();
    }
    void ToggleGroup(int index) {
        // The first button has none before it from which it could be set apart.
        if (index == 0) {
            return;
        }
        ChooseInMenu(index, 'S', "Start Group");
        const auto [group, place] = Find(index);
        const auto it = wanted.begin() + static_cast<std::ptrdiff_t>(group);
        // Inside a group the toggle splits it: A B C D at place 2 becomes A B and C D. The tail is
        // copied before it is erased, and the iterator isn't used after the insertion, which may
        // move all groups.
        if (place > 0) {
            std::vector<Look> rest(it->begin() + place, it->end());
            it->erase(it->begin() + place, it->end());
            wanted.insert(it + 1, rest);
        } else {
            (it - 1)->insert((it - 1)->end(), it->begin(), it->end());
            // The button was the first of its group and isn't the first of the bar, so there is a
            // group before it. That has just taken in all buttons of this one, which is now
            // superfluous.
            wanted.erase(it);
        }
    }
    void ShowParts(int index) {
        const auto& [key, name, image, text] = wish.Pick(kParts);
        ChooseInMenu(index, key, name);
        Wanted(index).showsImage = image;
        Wanted(index).showsText = text;
    }
    void EditAppearance(int index) {
        // The dialog works on this copy, so giving up leaves what is wanted untouched.
        Look look = Wanted(index);
        const bool isGivenUp = wish.Maybe(4);
        // Has to be set up before the menu is used, since the choice there opens the dialog. The
        // function refers to local variables, so the dialog must be done before this method
        // returns.
        InNextDialog([&](HWND window) {
            CWnd& dialog = *CWnd::FromHandle(window);
            const auto part = wish.Number(0, 2);
            // In the order of kParts, since one number picks from both.
            constexpr int kRadios[] = {IDC_ZAVU_IMAGE_ONLY, IDC_ZAVU_TEXT_ONLY, IDC_ZAVU_IMAGE_AND_TEXT};
            PressButton(wish, dialog, kRadios[part]);
            look.showsImage = std::get<2>(kParts[part]);
            look.showsText = std::get<3>(kParts[part]);
            if (look.showsText && wish.Maybe()) {
                look.text = wish.Pick({u"a", u"two words", u"Größe 12", u"R&D", u"New"});
                wish.Enter(::GetDlgItem(window, IDC_ZAVU_BUTTON_TEXT), look.text);
            }
            LeaveDialog(wish, window, isGivenUp);
        });
        ChooseInMenu(index, 'B', "Button Appearance");
        // Only now is it known that the dialog has run and the copy has its final values.
        if (!isGivenUp) {
            Wanted(index) = look;
        }
    }

    // The mnemonic in the button's menu, the name for the notes, and whether image and text are
    // shown afterwards. EditAppearance relies on the order, ShowParts on the mnemonics.
    static constexpr std::tuple<int, const char*, bool, bool> kParts[] = {
        {'I', "Image", true, false}, {'T', "Text", false, true}, {'A', "Image and Text", true, true}};

    user::Wish& wish;
    CZavuToolBar& bar;
    CZavuMenuBar& menuBar;
    Groups& wanted;
};

TEST(ButtonWishes, AToolbarIsAsItWasArranged) {
    controls::RegisterStandardControls();
    int users = 0;
    const auto fulfil = [&](user::Wish& wish) {
        // One name for all starts of a try, so that a later start finds what an earlier one has
        // kept, and a new one for the next try: "Buttons 1", then "Buttons 2".
        const CString user = u"Buttons " + CString(std::to_string(++users).c_str());
        // Before the frame is made, because PreCreateWindow reads it.
        CustomizedFrame::exStyle = wish.ExStyle();
        Groups wanted;
        for (int start = wish.Number(1, 3); start > 0; --start) {
            ProgramRun<CustomizedFrame> run(user, IDR_MAIN);
            run.frame.MoveWindow(20, 20, 700, 500);
            user::Pump();
            const auto expect = [&](const char* when) {
                EXPECT_EQ(Tell(GroupsOf(run.frame.bar)), Tell(wanted)) << when;
            };
            // True at the first start only, where the bar as delivered becomes the measure. From
            // the second start on, the groups left by the previous run are compared with what the
            // new run has loaded.
            if (wanted.empty()) {
                wanted = GroupsOf(run.frame.bar);
            }
            expect("after the start");
            run.frame.OpenSheet();
            Arranging arranging(wish, run.frame, wanted);
            for (int changes = wish.Number(1, 6); changes > 0; --changes) {
                arranging.Change();
                expect("after a change");
            }
            run.frame.CloseSheet();
            // Leaving the customize mode must not change the bar either.
            expect("at the end");
            wish.Note("leaves the program");
        }
    };
    user::TryWishes(fulfil, 60);
}

}  // namespace
