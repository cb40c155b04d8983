// What somebody wants to be selected among others, and texts that are chosen or written.

#include <memory>
#include <vector>

#include "platform/app/controls/ComboBox.h"
#include "platform/app/controls/ListBox.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/controls/boxes/ComboBoxMessages.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

constexpr DWORD kChild = WS_CHILD | WS_VISIBLE;
const CRect kPlace(0, 0, 200, 150);

class ChoiceWishes : public ControlTest {
protected:
    CWnd* Host() const { return CWnd::FromHandle(parent); }
};

// ---- several rows ----

using Chosen = std::vector<bool>;

/// Rows of which any may be selected.
class Rows {
public:
    virtual ~Rows() = default;
    virtual CWnd& Window() = 0;
    virtual bool IsSelected(int row) = 0;
    virtual CRect PlaceOf(int row) = 0;
    virtual void BringIntoView(int row) = 0;
    // The row that the arrow keys start from. A report without a focused row answers -1.
    virtual int Caret() = 0;

    Chosen Selected(int count) {
        Chosen chosen;
        for (int row = 0; row < count; ++row) {
            chosen.push_back(IsSelected(row));
        }
        return chosen;
    }
};

// A list box as Rows. The style given by the caller decides whether a plain click replaces the
// selection (LBS_EXTENDEDSEL) or flips one row (LBS_MULTIPLESEL).
class Box : public Rows {
public:
    Box(CWnd* parent, int count, DWORD style) {
        list_.Create(kChild | WS_VSCROLL | style, kPlace, parent, 1);
        for (int row = 0; row < count; ++row) {
            list_.AddString(CString(std::to_string(row).c_str()));
        }
    }
    CWnd& Window() override { return list_; }
    // GetSel answers -1 for a row that does not exist, so only a positive answer means selected.
    bool IsSelected(int row) override { return list_.GetSel(row) > 0; }
    CRect PlaceOf(int row) override {
        CRect place;
        list_.GetItemRect(row, &place);
        return place;
    }
    // Leaves up to two rows visible above the wanted one: row 7 puts row 5 on top, row 1 puts row
    // 0 there.
    void BringIntoView(int row) override { list_.SetTopIndex(std::max(0, row - 2)); }
    int Caret() override { return list_.GetCaretIndex(); }

private:
    CListBox list_;
};

// A list view in report style as Rows. It lacks LVS_SINGLESEL, so several rows can be selected at
// once.
class Report : public Rows {
public:
    Report(CWnd* parent, int count) {
        list_.Create(kChild | LVS_REPORT | LVS_SHOWSELALWAYS, kPlace, parent, 1);
        list_.InsertColumn(0, u"Name", LVCFMT_LEFT, 150);
        for (int row = 0; row < count; ++row) {
            list_.InsertItem(row, CString(std::to_string(row).c_str()));
        }
    }
    CWnd& Window() override { return list_; }
    bool IsSelected(int row) override { return list_.GetItemState(row, LVIS_SELECTED) != 0; }
    CRect PlaceOf(int row) override {
        CRect place;
        // The place of the label, not of the whole row, since a click has to hit the text.
        list_.GetItemRect(row, &place, LVIR_LABEL);
        return place;
    }
    void BringIntoView(int row) override { list_.EnsureVisible(row, FALSE); }
    int Caret() override { return list_.GetNextItem(-1, LVNI_FOCUSED); }

private:
    CListCtrl list_;
};

/// Somebody who selects rows by one of the natural ways.
class Selecting {
public:
    Selecting(user::Wish& wish, Rows& rows) : wish_(wish), rows_(rows) {}

    // Scrolling comes first because the place of a row depends on it. The held key is released
    // when `held` is destroyed at the end of the method, so it is still down during the click.
    void Click(int row, int heldKey = 0) {
        rows_.BringIntoView(row);
        const CRect place = rows_.PlaceOf(row);
        std::unique_ptr<user::HeldKey> held;
        if (heldKey != 0) {
            held = std::make_unique<user::HeldKey>(heldKey);
        }
        wish_.Click(rows_.Window(), {place.left + 5, place.CenterPoint().y},
                    std::to_string(row) + (heldKey == VK_SHIFT     ? " with Shift"
                                           : heldKey == VK_CONTROL ? " with Ctrl"
                                                                   : ""));
    }
    void Walk(int row, int heldKey = 0) {
        wish_.Note("walks to " + std::to_string(row) +
                   (heldKey == VK_SHIFT     ? " with Shift"
                    : heldKey == VK_CONTROL ? " with Ctrl"
                                            : ""));
        // The direction is worked out anew before each press, from where the caret really is. With
        // at most 20 rows, 40 steps are more than enough; the limit ends the loop if the caret
        // does not move.
        for (int steps = 0; rows_.Caret() != row && steps < 40; ++steps) {
            const int key = row > rows_.Caret() ? VK_DOWN : VK_UP;
            user::Keys(heldKey != 0 ? std::vector{heldKey, key} : std::vector{key});
        }
    }
    // The plain click drops the old selection and sets the anchor, and Shift extends from there to
    // the other end. For rows 3 to 7 taken backwards, that is a click on 7 and then Shift to 3. A
    // range of one row is finished after the click.
    void Range(int first, int last) {
        const bool isForward = wish_.Maybe();
        Click(isForward ? first : last);
        if (first == last) {
            return;
        }
        const int end = isForward ? last : first;
        wish_.Maybe() ? Click(end, VK_SHIFT) : Walk(end, VK_SHIFT);
    }
    void Toggle(int row) {
        if (wish_.Maybe()) {
            return Click(row, VK_CONTROL);
        }
        // With Ctrl the arrows move the caret and leave the selection alone; Ctrl+Space then flips
        // the row that was reached.
        Walk(row, VK_CONTROL);
        wish_.Keys({VK_CONTROL, VK_SPACE});
    }

private:
    user::Wish& wish_;
    Rows& rows_;
};

// Draws a selection at random, reaches it by mouse and keys in one of three kinds of list, and
// compares all rows. The rounds share one list, so each starts from what the former one left
// selected.
TEST_F(ChoiceWishes, AnyRowsAreSelected) {
    user::TryWishes([this](user::Wish& wish) {
        const int count = wish.Number(2, 20);
        const int kind = wish.Number(1, 3);
        std::unique_ptr<Rows> rows;
        if (kind == 1) {
            rows = std::make_unique<Report>(Host(), count);
        } else {
            rows = std::make_unique<Box>(Host(), count, kind == 2 ? LBS_EXTENDEDSEL : LBS_MULTIPLESEL);
        }
        rows->Window().SetFocus();
        Selecting hands(wish, *rows);
        for (int times = wish.Number(1, 3); times > 0; --times) {
            // The wish is a range with up to three rows flipped. With rows 3 to 5 and flips of 4
            // and 7, rows 3, 5 and 7 are wanted. A row drawn twice is flipped back.
            Chosen wanted(static_cast<std::size_t>(count));
            const int first = wish.Number(0, count - 1);
            const int last = wish.Number(first, count - 1);
            for (int row = first; row <= last; ++row) {
                wanted[static_cast<std::size_t>(row)] = true;
            }
            for (int others = wish.Number(0, 3); others > 0; --others) {
                const auto other = static_cast<std::size_t>(wish.Number(0, count - 1));
                wanted[other] = !wanted[other];
            }
            wish.Note((kind == 1   ? "wants in a report "
                       : kind == 2 ? "wants in a list "
                                   : "wants in a list of picks ") +
                      testing::PrintToString(wanted));
            // In a list of picks a click flips one row and drops nothing, so no range can be drawn
            // there; the loop below does all the work.
            if (kind != 3) {
                hands.Range(first, last);
            }
            // Only rows that differ from the wish are touched. Flipping one leaves the others as
            // they are, so a single pass is enough.
            for (int row = 0; row < count; ++row) {
                if (rows->IsSelected(row) == wanted[static_cast<std::size_t>(row)]) {
                    continue;
                }
                if (kind != 3) {
                    hands.Toggle(row);
                } else if (wish.Maybe()) {
                    hands.Click(row);
                } else {
                    // In a list of picks the arrows move the caret without selecting, and Space
                    // alone flips the row, so no Ctrl is needed.
                    hands.Walk(row);
                    wish.Keys({VK_SPACE});
                }
            }
            EXPECT_EQ(rows->Selected(count), wanted);
        }
    });
}

// ---- a field with a list ----

class ChoiceField : public CComboBox {
public:
    // Asks the control for its parts: the windows of the field and of the list, and the place of
    // the arrow. The size must be filled in before the message is sent.
    COMBOBOXINFO Info() const {
        COMBOBOXINFO info{};
        info.cbSize = sizeof info;
        ::SendMessage(m_hWnd, CB_GETCOMBOBOXINFO, 0, reinterpret_cast<LPARAM>(&info));
        return info;
    }
    bool IsOpen() const { return ::SendMessage(m_hWnd, CB_GETDROPPEDSTATE, 0, 0) != 0; }
    std::string Text() const {
        CString text;
        GetWindowText(text);
        return ToUtf8(text);
    }
};

TEST_F(ChoiceWishes, AFieldWithAListHoldsWhatWasChosenOrWritten) {
    // Several towns are the beginning of others, such as "Ber" of "Berlin" and "1" of "12", and
    // "ulm 12" differs from "Ulm" in case too. A box that completes or matches by beginnings would
    // show a wrong text here.
    constexpr LPCTSTR kTowns[] = {u"Berlin", u"Bern",   u"Ber",      u"New York", u"Newark", u"Ulm",
                                  u"York",   u"ulm 12", u"Ísafjörð", u"12",       u"1",      u""};
    const CWnd* const host = Host();
    CWnd other;
    // A second field to move the focus to. It lies below the area of the box, so the two do not
    // overlap.
    other.Create(u"Edit", u"", kChild, CRect(0, 250, 100, 274), Host(), 2);
    ASSERT_NE(host, nullptr);
    user::TryWishes([&](user::Wish& wish) {
        ChoiceField box;
        box.Create(kChild | WS_VSCROLL | CBS_DROPDOWN | CBS_AUTOHSCROLL, kPlace, Host(), 1);
        CString all;
        for (int count = wish.Number(1, 8); count > 0; --count) {
            const CString town = wish.Pick(kTowns);
            // Each entry is there once, so that its text and its row mean the same. The first town
            // is always added, as the box is still empty, and so a row can always be drawn below.
            if (box.FindStringExact(-1, town) < 0) {
                box.AddString(town);
                all += town + u'|';
            }
        }
        wish.Note("sees", all);
        const HWND field = box.Info().hwndItem;
        for (int times = wish.Number(1, 3); times > 0; --times) {
            // Kept for the cases in which the old text must survive or be extended.
            const std::string before = box.Text();
            const int row = wish.Number(0, box.GetCount() - 1);
            CString entry;
            box.GetLBText(row, entry);
            switch (wish.Number(1, 4)) {
                case 1: {
                    const CString town = wish.Pick(kTowns);
                    wish.Note("writes", town);
                    // What is written must stay as written, whether or not the list has such an
                    // entry.
                    wish.Enter(field, town);
                    EXPECT_EQ(box.Text(), ToUtf8(town));
                    break;
                }
                case 2:
                    wish.Note("wants from the list", entry);
                    if (wish.Maybe()) {
                        // The place of the arrow is relative to the box, so the click goes to the
                        // box and not to the field.
                        const CRect button(box.Info().rcButton);
                        wish.Click(box, button.CenterPoint(), "the arrow");
                    } else {
                        ::SetFocus(field);
                        wish.Keys(wish.Maybe() ? std::vector{VK_F4} : std::vector{VK_MENU, VK_DOWN});
                    }
                    ASSERT_TRUE(box.IsOpen());
                    if (wish.Maybe()) {
                        // The entry's place is relative to the dropped list, which is a window of
                        // its own, so that window gets the click.
                        CRect place;
                        ::SendMessage(box.Info().hwndList, LB_GETITEMRECT, static_cast<WPARAM>(row),
                                      reinterpret_cast<LPARAM>(&place));
                        wish.Click(box.Info().hwndList, place.CenterPoint(), "the entry");
                    } else {
                        // With nothing chosen GetCurSel is -1 and the walk goes down. The list has
                        // at most 8 entries, so 10 steps reach any of them.
                        for (int steps = 0; box.GetCurSel() != row && steps < 10; ++steps) {
                            wish.Keys({box.GetCurSel() < row ? VK_DOWN : VK_UP});
                        }
                        // Enter and F4 both close the list and keep the entry that was reached.
                        wish.Keys({wish.Pick({VK_RETURN, VK_F4})});
                    }
                    EXPECT_FALSE(box.IsOpen());
                    EXPECT_EQ(box.Text(), ToUtf8(entry));
                    EXPECT_EQ(box.GetCurSel(), row);
                    break;
                case 3:
                    wish.Note("only looks at the list");
                    ::SetFocus(field);
                    wish.Keys({VK_F4});
                    for (int steps = wish.Number(0, 3); steps > 0; --steps) {
                        wish.Keys({wish.Pick({VK_DOWN, VK_UP})});
                    }
                    // Moving through the list may already change the text in the field; Escape has
                    // to close the list and bring the former text back.
                    wish.Keys({VK_ESCAPE});
                    EXPECT_FALSE(box.IsOpen());
                    EXPECT_EQ(box.Text(), before);
                    break;
                default:
                    wish.Note("adds a word");
                    ::SetFocus(field);
                    // Puts the caret behind the text and drops any selection, otherwise the typed
                    // word could replace the text or land in its middle.
                    wish.Keys({VK_END});
                    wish.TypeWithSlips(u" more");
                    EXPECT_EQ(box.Text(), before + " more");
                    break;
            }
            // Leaving the field must not alter the text, for instance by completing "Ber" to an
            // entry of the list.
            if (wish.Maybe()) {
                const std::string text = box.Text();
                wish.Leave(other);
                EXPECT_EQ(box.Text(), text);
            }
        }
    });
}

// ---- names that are changed where they stand ----

TEST_F(ChoiceWishes, ANameInAListBecomesTheOneThatIsWanted) {
    constexpr int kRows = 4;
    // Plays the parent, which decides whether an edited name is kept: nonzero accepts it. After a
    // cancelled edit the text is null and the answer is 0. The code is cast because it is stored
    // unsigned while LVN_ENDLABELEDIT is negative.
    answer = [](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        return message == WM_NOTIFY &&
               static_cast<int>(reinterpret_cast<const NMHDR*>(lParam)->code) == LVN_ENDLABELEDIT &&
               reinterpret_cast<const NMLVDISPINFO*>(lParam)->item.pszText != nullptr;
    };
    CWnd other;
    other.Create(u"Edit", u"", kChild, CRect(0, 250, 100, 274), Host(), 2);
    user::TryWishes([&](user::Wish& wish) {
        CListCtrl list;
        list.Create(kChild | LVS_REPORT | LVS_EDITLABELS | LVS_SINGLESEL, kPlace, Host(), 1);
        list.InsertColumn(0, u"Name", LVCFMT_LEFT, 150);
        // The names the rows should have by now; it carries over from round to round.
        std::vector<std::string> wanted;
        for (int row = 0; row < kRows; ++row) {
            wanted.push_back("Name " + std::to_string(row));
            list.InsertItem(row, FromUtf8(wanted.back()));
        }
        list.SetFocus();
        const auto click = [&](int row) {
            CRect place;
            list.GetItemRect(row, &place, LVIR_LABEL);
            wish.Click(list, {place.left + 8, place.CenterPoint().y}, "row " + std::to_string(row));
        };
        for (int times = wish.Number(1, 3); times > 0; --times) {
            const int row = wish.Number(0, kRows - 1);
            click(row);
            // A click on a row that is already selected may open the editor by itself, so F2 is
            // pressed only if none is open.
            if (!list.GetEditControl()) {
                wish.Keys({VK_F2});
            }
            const CString name = wish.Pick({u"Other", u"a", u"two words", u"Größe 12", u"Name 2"});
            wish.Note("wants", name);
            // The editor has the focus once it is open, so the focused window is the one to write
            // into.
            wish.Enter(::GetFocus(), name);
            // 1 cancels, 2 leaves for another field, 3 clicks another row, and 4 and 5 both press
            // Enter.
            const int end = wish.Number(1, 5);
            if (end == 1) {
                wish.Keys({VK_ESCAPE});
            } else {
                // All ends but Escape keep the new name, so the expectation changes only here.
                wanted[static_cast<std::size_t>(row)] = ToUtf8(name);
                if (end == 2) {
                    wish.Leave(other);
                    // The next round may press F2, which has to reach the list and not the other
                    // field.
                    list.SetFocus();
                } else if (end == 3) {
                    // The next row, with the last one wrapping to the first: (3 + 1) % 4 = 0. It
                    // is never the row being edited.
                    click((row + 1) % kRows);
                } else {
                    wish.Keys({VK_RETURN});
                }
            }
            // Looks at all rows, so a name that landed in the wrong one is noticed as well.
            for (int each = 0; each < kRows; ++each) {
                EXPECT_EQ(ToUtf8(list.GetItemText(each, 0)), wanted[static_cast<std::size_t>(each)]) << each;
            }
        }
    });
}

}  // namespace
