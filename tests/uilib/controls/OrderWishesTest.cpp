// A dialog with choices stores what somebody has chosen, whether they used the mouse, Tab and the arrows, or the
// underlined letters.

#include "platform/app/dialogs/DialogFields.h"
#include "platform/controls/StandardControls.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/uilib/controls/res/resource.h"
#include "uilib/controls/dialogs/Dialog.h"

namespace {

// The numbers are those that the dialog's fields exchange: size and color are places in their
// groups of radio buttons, counted from 0, and the other two are states of check boxes.
struct Shirt {
    CString name;
    int size = 0;
    int color = 0;
    int isGift = 0;
    int sleeves = 0;  ///< 2: whatever there is

    bool operator==(const Shirt&) const = default;
};

// Lets a failed comparison, and the note at the start of a try, show a shirt in words.
std::ostream& operator<<(std::ostream& out, const Shirt& shirt) {
    return out << '"' << ToUtf8(shirt.name) << "\", size " << shirt.size << ", color " << shirt.color << ", gift "
               << shirt.isGift << ", sleeves " << shirt.sleeves;
}

// The controls work on a copy, and only OK writes it back, so giving up needs no undoing. The
// dialog is modeless: both ends destroy the window themselves, as the base's EndDialog wouldn't.
class Order : public CZavuDialog {
public:
    // The shirt is kept by reference, and has to outlive the dialog.
    explicit Order(Shirt& stored) : shown(stored), stored(stored) {}

protected:
    // Runs both ways: it fills the controls when the dialog is created, and reads them for
    // UpdateData. A radio group is named by its first button.
    void DoDataExchange(CDataExchange* exchange) override {
        CZavuDialog::DoDataExchange(exchange);
        DDX_Text(exchange, IDC_NAME, shown.name);
        DDX_Radio(exchange, IDC_SMALL, shown.size);
        DDX_Radio(exchange, IDC_RED, shown.color);
        DDX_Check(exchange, IDC_GIFT, shown.isGift);
        DDX_Check(exchange, IDC_SLEEVES, shown.sleeves);
    }
    void OnOK() override {
        // Reads the controls into the copy. It has to come before the assignment, and while the
        // window still exists.
        UpdateData();
        stored = shown;
        DestroyWindow();
    }
    void OnCancel() override { DestroyWindow(); }

private:
    Shirt shown;
    Shirt& stored;
};

// Turns a wanted value into clicks and keys. It asks the controls themselves for their state, so
// it presses no more than is needed.
class Ordering {
public:
    Ordering(user::Wish& wish, CWnd& dialog) : wish(wish), dialog(dialog) {}

    /// By a click, a letter, or the keys that lead there.
    void Choose(int first, int count, int choice, int letter) {
        // Relies on the ids of a group following one another: size 2 is the control IDC_SMALL + 2.
        if (IsChecked(first + choice)) {
            return;
        }
        switch (wish.Number(1, 4)) {
            case 1:
                return wish.Keys({VK_MENU, letter});
            case 2:
                return Click(first + choice);
            default:
                GoTo(first, count);
                // An arrow moves the choice on by one and goes from the last button to the first,
                // so fewer than `count` steps reach any of them. The bound ends the loop if the
                // choice doesn't move.
                for (int steps = 0; !IsChecked(first + choice) && steps < count; ++steps) {
                    wish.Keys({wish.Pick({VK_DOWN, VK_RIGHT})});
                }
        }
    }
    // Each press takes the box on by one state. With three states the way from 2 to 1 leads over 0
    // and takes two presses. The limit of three keeps a box that doesn't react from holding up the
    // test.
    void Check(int id, int state, int letter) {
        for (int times = 0; StateOf(id) != state && times < 3; ++times) {
            switch (wish.Number(1, 4)) {
                case 1:
                    wish.Keys({VK_MENU, letter});
                    break;
                case 2:
                    Click(id);
                    break;
                case 3:
                    GoTo(id, 1);
                    wish.Note("presses Space a moment too long");
                    user::HoldKey(VK_SPACE);
                    break;
                default:
                    GoTo(id, 1);
                    wish.Keys({VK_SPACE});
            }
        }
    }
    void Write(const CString& name) {
        wish.Maybe() ? wish.Keys({VK_MENU, 'N'}) : GoTo(IDC_NAME, 1);
        wish.Enter(*dialog.GetDlgItem(IDC_NAME), name);
    }
    /// What isn't let go where it was pressed is not meant.
    void ThinkBetterOfIt() {
        // Every id in this range has to belong to a control, because the result of GetDlgItem is
        // used unchecked.
        const int id = wish.Number(IDC_SMALL, IDC_SLEEVES);
        wish.Note("presses on " + std::to_string(id) + ", and lets go elsewhere");
        const HWND button = *dialog.GetDlgItem(id);
        user::Press(button, {8, 8});
        if (wish.Maybe()) {
            wish.LookElsewhere();
        }
        // The release lands on the dialog's own corner. The caller leaves the wanted shirt as it
        // is, so a button that reacted anyway shows in the final comparison.
        user::Release(dialog, {2, 2});
    }
    void Click(int id) {
        wish.Click(*dialog.GetDlgItem(id), user::MiddleOf(*dialog.GetDlgItem(id)), "control " + std::to_string(id));
    }

private:
    // BM_GETCHECK gives 0, 1 or 2, the same numbers that a shirt holds for its check boxes.
    int StateOf(int id) const { return static_cast<int>(dialog.GetDlgItem(id)->SendMessage(BM_GETCHECK)); }
    bool IsChecked(int id) const { return StateOf(id) == BST_CHECKED; }
    void GoTo(int first, int count) {
        const bool isBackward = wish.Maybe(3);
        // A range of ids, since Tab goes to the checked button of a group, whichever that is.
        const auto isThere = [&] {
            const int id = ::GetDlgCtrlID(::GetFocus());
            return id >= first && id < first + count;
        };
        // Ten presses at most, and the expectation below reports a control that they didn't reach.
        for (int steps = 0; !isThere() && steps < 10; ++steps) {
            wish.Keys(isBackward ? std::vector{VK_SHIFT, VK_TAB} : std::vector{VK_TAB});
        }
        EXPECT_TRUE(isThere()) << first;
    }

    user::Wish& wish;
    CWnd& dialog;
};

TEST(OrderWishes, TheShirtIsTheOneThatWasOrdered) {
    controls::RegisterStandardControls();
    TestProgram program;
    user::TryWishes([&](user::Wish& wish) {
        const auto pick = [&] {
            // Values in braces are evaluated from left to right, so the wishes are drawn in a
            // fixed order.
            return Shirt{wish.Pick({u"", u"Ann", u"Größe 12"}), wish.Number(0, 2), wish.Number(0, 1), wish.Number(0, 1),
                         wish.Number(0, 2)};
        };
        Shirt stored = pick();
        // Begins as the stored shirt, and takes over a field of the next one with each change that
        // is made.
        Shirt wanted = stored;
        Order order(stored);
        // Its buttons are the library's then.
        order.EnableVisualManagerStyle(wish.Maybe());
        ASSERT_TRUE(order.Create(IDD_ORDER));
        order.ShowWindow(SW_SHOW);
        order.SetActiveWindow();
        user::Pump();
        std::ostringstream orders;
        const Shirt next = pick();
        orders << "has " << stored << ", and thinks of " << next;
        wish.Note(orders.str());
        Ordering ordering(wish, order);
        for (int changes = wish.Number(0, 5); changes > 0; --changes) {
            switch (wish.Number(1, 6)) {
                case 1:
                    // The letter and the wanted size both come from `next`, so the order in which
                    // the arguments are evaluated doesn't matter. Size 2 gives the letter L.
                    ordering.Choose(IDC_SMALL, 3, wanted.size = next.size, "SML"[next.size]);
                    break;
                case 2:
                    ordering.Choose(IDC_RED, 2, wanted.color = next.color, "RB"[next.color]);
                    break;
                case 3:
                    ordering.Check(IDC_GIFT, wanted.isGift = next.isGift, 'G');
                    break;
                case 4:
                    ordering.Check(IDC_SLEEVES, wanted.sleeves = next.sleeves, 'V');
                    break;
                case 5:
                    ordering.Write(wanted.name = next.name);
                    break;
                default:
                    ordering.ThinkBetterOfIt();
            }
        }
        const int end = wish.Number(1, 4);
        if (end == 1) {
            // OK hasn't run yet, so `stored` is still the shirt from the beginning, and all the
            // changes are dropped.
            wanted = stored;
            wish.Maybe() ? wish.Keys({VK_ESCAPE}) : ordering.Click(IDCANCEL);
        } else {
            end == 2 ? ordering.Click(IDOK) : wish.Keys({VK_RETURN});
        }
        // Both ways out destroy the window, which clears the handle.
        EXPECT_EQ(order.m_hWnd, nullptr);
        EXPECT_EQ(stored, wanted);
    });
}

}  // namespace
