/*
 * Types text into four kinds of list and compares which row ends up selected and which rows are
 * ticked. Tree, Report, Boxes and Picks hide their controls behind Checks, so that one set of rows
 * and expectations serves them all. Try makes a new control, fills it, selects the second row,
 * sets the focus and only then types, for typed keys go to the window with the focus. Tests about
 * held keys, pauses and the number pad drive the controls more directly.
 */
#include <algorithm>
#include <vector>

#include "platform/app/controls/CheckListBox.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/app/controls/TreeCtrl.h"
#include "platform/base/text/HostText.h"
#include "tests/platform/base/UserLocale.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

using Texts = std::vector<std::u16string>;

/// A list in which names are looked up by typing and rows are ticked by a blank.
class Checks {
public:
    virtual ~Checks() = default;
    virtual void Add(const std::u16string& text) = 0;
    // Where nothing is selected, the result lies outside the rows: -1 from the list controls, the
    // number of items from Tree. Try relies on that before it uses the result as an index.
    virtual int Selected() = 0;
    virtual void Select(int row) = 0;
    virtual bool IsTicked(int row) = 0;
    virtual CWnd& Window() = 0;
};

constexpr DWORD kChild = WS_CHILD | WS_VISIBLE;
const CRect kPlace(0, 0, 200, 200);

class Tree : public Checks {
public:
    explicit Tree(HWND parent) { tree_.Create(kChild | TVS_CHECKBOXES, kPlace, CWnd::FromHandle(parent), 1); }
    void Add(const std::u16string& text) override { items_.push_back(tree_.InsertItem(text.c_str())); }
    int Selected() override {
        // The tree knows handles, not row numbers, so the row is the handle's position in items_.
        // A handle that isn't there gives the end, which is one past the last row.
        return static_cast<int>(std::ranges::find(items_, tree_.GetSelectedItem()) - items_.begin());
    }
    void Select(int row) override { tree_.SelectItem(items_[static_cast<std::size_t>(row)]); }
    bool IsTicked(int row) override { return tree_.GetCheck(items_[static_cast<std::size_t>(row)]); }
    CWnd& Window() override { return tree_; }

private:
    CTreeCtrl tree_;
    // Handles in the order of adding, which makes the index the row number. It holds as long as
    // items are only appended at the top level.
    std::vector<HTREEITEM> items_;
};

class Report : public Checks {
public:
    explicit Report(HWND parent) {
        list_.Create(kChild | LVS_REPORT | LVS_SINGLESEL, kPlace, CWnd::FromHandle(parent), 1);
        // Check boxes are an extended style of the list view and can't be passed to Create with
        // the others.
        list_.SetExtendedStyle(LVS_EX_CHECKBOXES);
        list_.InsertColumn(0, u"Name", LVCFMT_LEFT, 150);
    }
    void Add(const std::u16string& text) override { list_.InsertItem(list_.GetItemCount(), text.c_str()); }
    int Selected() override { return list_.GetNextItem(-1, LVNI_SELECTED); }
    void Select(int row) override {
        // The list view keeps the selected and the focused row apart, and keys work from the
        // focused one, so both are moved together.
        list_.SetItemState(row, LVIS_SELECTED | LVIS_FOCUSED, LVIS_SELECTED | LVIS_FOCUSED);
    }
    bool IsTicked(int row) override { return list_.GetCheck(row); }
    CWnd& Window() override { return list_; }

private:
    CListCtrl list_;
};

class Boxes : public Checks {
public:
    explicit Boxes(HWND parent) {
        // CCheckListBox draws its boxes itself and therefore needs an owner-drawn style;
        // LBS_HASSTRINGS makes it keep the texts, without which there would be no names to look
        // up.
        list_.Create(kChild | LBS_HASSTRINGS | LBS_OWNERDRAWFIXED, kPlace, CWnd::FromHandle(parent), 1);
    }
    void Add(const std::u16string& text) override { list_.AddString(text.c_str()); }
    int Selected() override { return list_.GetCurSel(); }
    void Select(int row) override { list_.SetCurSel(row); }
    bool IsTicked(int row) override { return list_.GetCheck(row) == BST_CHECKED; }
    CWnd& Window() override { return list_; }

private:
    CCheckListBox list_;
};

/// A blank selects the row, or takes it out.
class Picks : public Checks {
public:
    explicit Picks(HWND parent) { list_.Create(kChild | LBS_MULTIPLESEL, kPlace, CWnd::FromHandle(parent), 1); }
    void Add(const std::u16string& text) override { list_.AddString(text.c_str()); }
    // In a list with multiple selection, typing moves the caret, while the selection plays the
    // part of the ticks.
    int Selected() override { return list_.GetCaretIndex(); }
    void Select(int row) override { list_.SetCaretIndex(row); }
    // GetSel gives -1 for a row that doesn't exist, which must not count as ticked.
    bool IsTicked(int row) override { return list_.GetSel(row) > 0; }
    CWnd& Window() override { return list_; }

private:
    CListBox list_;
};

class TypeAheadTest : public ControlTest {
protected:
    /// Types into each kind of list, whose second row is selected at first.
    void Try(const Texts& rows, std::u16string_view typed, std::u16string_view selected, bool isTicked) {
        Try<Tree>("tree", rows, typed, selected, isTicked);
        Try<Report>("list view", rows, typed, selected, isTicked);
        Try<Boxes>("check list", rows, typed, selected, isTicked);
        Try<Picks>("list box", rows, typed, selected, isTicked);
    }

    /// A blank that is kept down repeats, as all keys do.
    template <class Kind>
    void Hold(int repeats) {
        Kind list(parent);
        list.Add(u"Newark");
        list.Select(0);
        list.Window().SetFocus();
        {
            // The inner block ends the hold before the tick is read.
            const user::HeldKey blank(VK_SPACE);
            for (int repeat = 0; repeat < repeats; ++repeat) {
                user::Send(::GetActiveWindow(), hands::KeyDown(VK_SPACE, true));
            }
        }
        EXPECT_TRUE(list.IsTicked(0)) << typeid(Kind).name() << ", " << repeats;
    }

private:
    template <class Kind>
    void Try(const char* name, const Texts& rows, std::u16string_view typed, std::u16string_view selected,
             bool isTicked) {
        // Failures name the kind of list and the typed text, since the same expectations run for
        // all four.
        SCOPED_TRACE(std::string(name) + ": " + ToUtf8(typed));
        Kind list(parent);
        for (const std::u16string& row : rows) {
            list.Add(row);
        }
        // The search has to set out from the middle: names before this row are found only if it
        // goes on from the end to the beginning.
        list.Select(1);
        list.Window().SetFocus();
        user::Type(typed);
        const int row = list.Selected();
        ASSERT_TRUE(row >= 0 && row < std::ssize(rows));
        EXPECT_EQ(rows[static_cast<std::size_t>(row)], selected);
        for (int each = 0; each < std::ssize(rows); ++each) {
            // Every row is checked, so that a tick on a wrong row is noticed, and also one that
            // should not be there at all.
            EXPECT_EQ(list.IsTicked(each), isTicked && each == row) << each;
        }
    }
};

TEST_F(TypeAheadTest, ABlankIsSoughtWhereANameGoesOnWithItAndTicksElsewhere) {
    const Texts towns = {u"Newark", u"Boston", u"New York", u"York", u"Newport-on-Sea", u"Newport News"};
    // After "new" the blank goes on to "New York", so it belongs to the name. In the next line the
    // second blank follows the whole name, which no row continues, so it ticks.
    Try(towns, u"new york", u"New York", false);
    Try(towns, u"new york ", u"New York", true);
    Try(towns, u"york ", u"York", true);
}

TEST_F(TypeAheadTest, ABlankThatIsHeldTicksOnce) {
    // One repeat is the telling case: if repeats toggled too, two blanks would leave the row
    // unticked, while one or three would tick it anyway.
    for (const int repeats : {0, 1, 2}) {
        Hold<Tree>(repeats);
        Hold<Report>(repeats);
        Hold<Boxes>(repeats);
        Hold<Picks>(repeats);
    }
}

/// The pause that starts a search anew is one that the user makes.
TEST_F(TypeAheadTest, ABusyProgramTakesNoNameApart) {
    CListBox list;
    list.Create(kChild, kPlace, CWnd::FromHandle(parent), 1);
    for (const LPCTSTR town : {u"Newark", u"Oslo", u"Newport", u"Eton"}) {
        list.AddString(town);
    }
    list.SetFocus();
    user::Type(u"newp");
    ::Sleep(1100);
    user::Type(u"o");
    // Sleep doesn't move the user's clock, so "o" makes "newpo" and Newport stays. Taken alone it
    // would have gone to Oslo, row 1.
    EXPECT_EQ(list.GetCurSel(), 2);
    user::Clock() += 1100;
    // Now the user's clock has moved, so "e" begins a new name and finds Eton. As "newpoe" it
    // would find nothing.
    user::Type(u"e");
    EXPECT_EQ(list.GetCurSel(), 3);
    // A program that types by itself does so when it does.
    user::Keys({VK_HOME});
    list.SendMessage(WM_CHAR, u'o');
    EXPECT_EQ(list.GetCurSel(), 1);
    ::Sleep(1100);
    // Characters sent without a key go by real time: after the sleep "n" stands alone and finds
    // Newport, the next one after Oslo. As "on" it would leave the selection where it was.
    list.SendMessage(WM_CHAR, u'n');
    EXPECT_EQ(list.GetCurSel(), 2);
}

/// Who forgets the schema hasn't come to what should be ticked.
TEST_F(TypeAheadTest, ABlankInANameThatIsNotThereTicksNothing) {
    const Texts tables = {u"dbo.Customers", u"dbo.Suppliers", u"dbo.Order Details"};
    // No table begins with "o", so the selection stays on the second row, and the blank must not
    // tick it.
    Try(tables, u"order details", u"dbo.Suppliers", false);
    // A repeated letter steps through the names: the first "d" goes from alpha to delta, the
    // second around to dora. That counts as found, so the blank ticks.
    Try({u"dora", u"alpha", u"delta"}, u"dd ", u"dora", true);
}

/// They open and close items where no name goes on with them.
TEST_F(TypeAheadTest, SignsOfTheNumberPadAreSoughtToo) {
    for (const auto& [key, name] : {std::pair(VK_ADD, u"a+b"), {VK_SUBTRACT, u"a-b"}}) {
        Tree tree(parent);
        for (const char16_t* const row : {name, u"q", u"ab"}) {
            tree.Add(row);
        }
        tree.Select(1);
        tree.Window().SetFocus();
        user::Keys({'A'});
        // The search goes down from "q" and meets "ab" first. Only the sign can then lead back to
        // row 0.
        ASSERT_EQ(tree.Selected(), 2);
        user::Keys({key});
        EXPECT_EQ(tree.Selected(), 0) << key;
    }
}

TEST_F(TypeAheadTest, WhatIsTypedIsFirstLookedForAsAWhole) {
    const Texts numbers = {u"10", u"1", u"286", u"22", u"2", u"25"};
    // "22" is a name here, and not a second step through the names with "2", which would lead
    // elsewhere. Likewise "2" finds row 4, though "286" comes earlier and begins with it.
    Try(numbers, u"22", u"22", false);
    Try(numbers, u"2", u"2", false);
    Try(numbers, u"25", u"25", false);
    Try(numbers, u"1 ", u"1", true);
    Try({u"Newark", u"New York", u"New"}, u"new", u"New", false);
    // No name begins with "ddd", so each letter is a step: from alpha to delta, delight and around
    // to dora.
    Try({u"dora", u"alpha", u"delta", u"delight"}, u"ddd", u"dora", false);
}

TEST_F(TypeAheadTest, TurkishLettersAreFoundWithAndWithoutTheirDots) {
    const Texts towns = {u"Bursa", u"Ankara", u"ISPARTA", u"İZMİR", u"Diyarbakır"};
    LocaleSettings turkish;
    turkish.language = u"Turkish";
    const UserLocale locale(turkish);
    Try(towns, u"ısp", u"ISPARTA", false);
    Try(towns, u"izm", u"İZMİR", false);
    // Here the typed i has a dot and the letter in the name has none, which no change of case
    // explains.
    Try(towns, u"diyarbaki", u"Diyarbakır", false);
}

}  // namespace
