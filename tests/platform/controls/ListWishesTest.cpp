/*
 * Drives list controls as a user would, with mouse, arrows and typing, and checks that the wanted
 * row ends up selected. Adapters put list boxes, a report, a tree and a drop-down behind one
 * interface of rows numbered from 0, so the same steps serve them all. Fill() has to run first: it
 * draws the names, adds them to the control and keeps them in the fixture in the same order, which
 * lets a name be turned into a row. The wish supplies the random choices and takes notes of what
 * was done.
 */
#include <algorithm>
#include <memory>
#include <optional>
#include <vector>

#include "platform/app/controls/CheckListBox.h"
#include "platform/app/controls/ComboBox.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/app/controls/TreeCtrl.h"
#include "platform/base/text/Characters.h"
#include "platform/controls/boxes/ComboBoxMessages.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

constexpr DWORD kChild = WS_CHILD | WS_VISIBLE;

/// Rows with names, of which one is chosen.
class Rows {
public:
    virtual ~Rows() = default;
    virtual void Add(const CString& name) = 0;
    virtual int Selected() = 0;
    virtual void Select(int row) = 0;
    virtual CWnd& Window() = 0;
    /// Of the row's name; the row has to be in view.
    virtual CRect PlaceOf(int row) = 0;
    /// Nothing: there are no check boxes.
    virtual std::optional<bool> IsTicked(int) { return {}; }
};

template <class Control>
class RowsOf : public Rows {
public:
    CWnd& Window() override { return control_; }

protected:
    // Called from the constructors of the derived classes, which add the styles of their control.
    // The area is small on purpose of scrolling: with up to 25 names, a row may have to be wheeled
    // into view. For a combo box the height includes the dropped list.
    void Create(CWnd* parent, DWORD style) { control_.Create(kChild | style, CRect(0, 0, 200, 150), parent, 1); }

    Control control_;
};

// The calls that list boxes and combo boxes have in common. The base depends on the template
// parameter, so control_ is found only through this->.
template <class Box>
class BoxRows : public RowsOf<Box> {
public:
    void Add(const CString& name) override { this->control_.AddString(name); }
    int Selected() override { return this->control_.GetCurSel(); }
    void Select(int row) override { this->control_.SetCurSel(row); }
};

class Boxes : public BoxRows<CListBox> {
public:
    // LBS_SORT has to stay out of the style: a sorting box would put rows elsewhere than Index()
    // expects them.
    Boxes(CWnd* parent, DWORD style) { Create(parent, WS_VSCROLL | LBS_NOTIFY | style); }
    CRect PlaceOf(int row) override {
        CRect place;
        control_.GetItemRect(row, &place);
        return place;
    }
};

class Checks : public BoxRows<CCheckListBox> {
public:
    // The check boxes are drawn by the owner; without LBS_HASSTRINGS such a list would keep the
    // string pointers as item data instead of the texts.
    explicit Checks(CWnd* parent) { Create(parent, WS_VSCROLL | LBS_HASSTRINGS | LBS_OWNERDRAWFIXED); }
    CRect PlaceOf(int row) override {
        CRect place;
        control_.GetItemRect(row, &place);
        // Skips the check box at the left, since Choose() clicks 5 to the right of this edge and
        // must hit the name without ticking the row.
        place.left += 30;
        return place;
    }
    // The undetermined state counts as ticked too.
    std::optional<bool> IsTicked(int row) override { return control_.GetCheck(row) != BST_UNCHECKED; }
};

class Report : public RowsOf<CListCtrl> {
public:
    explicit Report(CWnd* parent) {
        Create(parent, LVS_REPORT | LVS_SINGLESEL | LVS_NOCOLUMNHEADER);
        control_.SetExtendedStyle(LVS_EX_CHECKBOXES);
        // A report shows its items only once it has a column, even with the header hidden.
        control_.InsertColumn(0, u"Name", LVCFMT_LEFT, 150);
    }
    void Add(const CString& name) override { control_.InsertItem(control_.GetItemCount(), name); }
    // The search begins after the given index, so -1 includes row 0; without a selection the
    // result is -1.
    int Selected() override { return control_.GetNextItem(-1, LVNI_SELECTED); }
    void Select(int row) override {
        // The focus moves along with the selection because the arrow keys start from the focused
        // row.
        control_.SetItemState(row, LVIS_SELECTED | LVIS_FOCUSED, LVIS_SELECTED | LVIS_FOCUSED);
        control_.EnsureVisible(row, FALSE);
    }
    CRect PlaceOf(int row) override {
        CRect place;
        // The bounds of the text alone, which leave out the check box.
        control_.GetItemRect(row, &place, LVIR_LABEL);
        return place;
    }
    std::optional<bool> IsTicked(int row) override { return control_.GetCheck(row) != FALSE; }
};

class Tree : public RowsOf<CTreeCtrl> {
public:
    explicit Tree(CWnd* parent) { Create(parent, TVS_CHECKBOXES); }
    void Add(const CString& name) override { items_.push_back(control_.InsertItem(name)); }
    int Selected() override {
        // Turns the handle back into a row by its position in items_. With nothing selected this
        // gives the number of items, which is no valid row.
        return static_cast<int>(std::ranges::find(items_, control_.GetSelectedItem()) - items_.begin());
    }
    void Select(int row) override { control_.SelectItem(items_[static_cast<std::size_t>(row)]); }
    CRect PlaceOf(int row) override {
        CRect place;
        // The call fails for an item out of view; the empty rectangle then tells WheelTo() to keep
        // turning.
        return control_.GetItemRect(items_[static_cast<std::size_t>(row)], &place, TRUE) ? place : CRect();
    }
    std::optional<bool> IsTicked(int row) override {
        return control_.GetCheck(items_[static_cast<std::size_t>(row)]) != FALSE;
    }

private:
    // Handles in the order of adding, so the index is the row. All items are added at the root, so
    // one arrow press moves by one row.
    std::vector<HTREEITEM> items_;
};

/// Opened first, if at all, and closed by the choice.
class DropDown : public BoxRows<CComboBox> {
public:
    explicit DropDown(CWnd* parent) { Create(parent, WS_VSCROLL | CBS_DROPDOWNLIST); }
    CRect PlaceOf(int row) override {
        CRect place;
        ::SendMessage(List(), LB_GETITEMRECT, static_cast<WPARAM>(row), reinterpret_cast<LPARAM>(&place));
        return place;
    }
    // The dropped list is a window of its own. PlaceOf() answers in its client coordinates, so
    // wheel and clicks have to go to this handle and not to the box.
    HWND List() const {
        COMBOBOXINFO info{};
        // The size has to be set before the call, as the message checks it.
        info.cbSize = sizeof info;
        ::SendMessage(control_.m_hWnd, CB_GETCOMBOBOXINFO, 0, reinterpret_cast<LPARAM>(&info));
        return info.hwndList;
    }
    bool IsOpen() const { return ::SendMessage(control_.m_hWnd, CB_GETDROPPEDSTATE, 0, 0) != 0; }
};

CString NewName(user::Wish& wish) {
    if (wish.Locale().language == u"Turkish" && wish.Maybe()) {
        return wish.Pick({u"ISPARTA", u"İzmir", u"Iğdır", u"DİYARBAKIR", u"Bitlis", u"Sivas"});
    }
    // Many words begin alike, such as New and Newark or San and Santa, so that a search which
    // stops too early lands on the wrong row.
    constexpr LPCTSTR kWords[] = {u"New",  u"York", u"Newark", u"dbo.order", u"details", u"Details", u"San", u"Santa",
                                  u"A",    u"B",    u"1",      u"12",        u"22",      u"286",     u"-5",  u"+",
                                  u"Ægir", u"Über", u"naïve",  u"&Co",       u"C++",     u"*"};
    CString name = wish.Pick(kWords);
    // Up to two more words follow, as in "New" + " " + "York". The blank fills two of the four
    // places among the separators.
    for (int more = wish.Number(0, 2); more > 0; --more) {
        name += CString(wish.Pick({u" ", u" ", u"-", u"."})) + wish.Pick(kWords);
    }
    return name;
}

class ListWishes : public ControlTest {
protected:
    void Fill(user::Wish& wish, Rows& rows) {
        // The fixture keeps the names between wishes; leftovers would shift the rows that Index()
        // returns.
        names.clear();
        for (int left = wish.Number(2, 25); left > 0; --left) {
            const CString name = NewName(wish);
            // Names that differ only in case are dropped, since typing in small letters could not
            // tell "details" from "Details". The list may thus be shorter than the number drawn,
            // but the first name always gets in.
            if (std::ranges::none_of(names, [&name](const CString& other) { return !other.CompareNoCase(name); })) {
                names.push_back(name);
            }
        }
        if (wish.Maybe()) {
            std::ranges::sort(names, [](const CString& a, const CString& b) { return a.CollateNoCase(b) < 0; });
        }
        CString all;
        for (const CString& name : names) {
            rows.Add(name);
            all += name + u'|';
        }
        // The starting row is random, so the arrows may have to go up, down or nowhere.
        rows.Select(wish.Number(0, static_cast<int>(names.size()) - 1));
        rows.Window().SetFocus();
        wish.Note("sees", all);
        wish.Note("with row " + std::to_string(rows.Selected()));
    }
    // Compares exactly; for a name that isn't in the list it returns the size of the list.
    int Index(const CString& name) const { return static_cast<int>(std::ranges::find(names, name) - names.begin()); }
    /// A blank behind such a name could also mean the other one.
    bool GoesOnElsewhere(const CString& name) const {
        // With "New" and "New York" in the list, "New " begins the second name, so a space typed
        // after "New" may continue the search instead of ticking the row.
        return std::ranges::any_of(
            names, [&](const CString& other) { return BeginsAsSought(other.View(), (name + u' ').View()); });
    }
    static void WheelTo(user::Wish& wish, Rows& rows, HWND list, int row) {
        CRect client;
        ::GetClientRect(list, &client);
        // Stops once the row is wholly in view. A row known to lie above is wheeled to upwards;
        // otherwise the first 30 turns go down and the rest up, which also finds tree items whose
        // place is unknown until they show. The limit keeps a list that doesn't scroll from
        // hanging the test.
        for (int turns = 0; turns < 60; ++turns) {
            const CRect place = rows.PlaceOf(row);
            if (!place.IsRectEmpty() && place.top >= 0 && place.bottom <= client.bottom) {
                return;
            }
            user::Wheel(list, client.CenterPoint(), !place.IsRectEmpty() && place.top < 0 ? 1 : turns < 30 ? -1 : 1);
        }
        wish.Note("can't find the row");
    }
    void Choose(user::Wish& wish, Rows& rows, const CString& name) {
        const int row = Index(name);
        // In a tree this sign opens all that is there.
        const bool canBeTyped = name[0] != u'*' || !dynamic_cast<Tree*>(&rows);
        const int way = wish.Number(1, canBeTyped ? 3 : 2);
        if (way == 1) {
            WheelTo(wish, rows, rows.Window(), row);
            // Asked again after the wheeling, which has moved the row. The click goes near the
            // left edge so that it also hits a name as short as "A".
            const CRect place = rows.PlaceOf(row);
            wish.Click(rows.Window(), {place.left + 5, place.CenterPoint().y}, ToUtf8(name));
        } else if (way == 2) {
            const int from = rows.Selected();
            wish.Note("presses the arrows to", name);
            // From row 2 to row 5 this presses Down three times; if the row is selected already,
            // no key is pressed.
            for (int step = std::abs(row - from); step > 0; --step) {
                user::Keys({row > from ? VK_DOWN : VK_UP});
            }
        } else {
            // The search has to ignore case, so both spellings must lead to the same row.
            wish.Type(wish.Maybe() ? name : wish.InSmallLetters(name));
        }
    }

    /// Opens the list, looks at other rows, and wants the one that was there.
    void ThinkBetterOfIt(user::Wish& wish, DropDown& box) const {
        // Read before the list opens, because the keys that follow may move the selection; Escape
        // has to bring this row back.
        const int before = box.Selected();
        wish.Keys({VK_F4});
        wish.Maybe() ? wish.Keys({wish.Pick({VK_UP, VK_DOWN, VK_HOME, VK_END})}) : wish.Type(wish.Pick(names));
        wish.Keys({VK_ESCAPE});
        EXPECT_FALSE(box.IsOpen());
        EXPECT_EQ(box.Selected(), before);
    }

    std::vector<CString> names;
};

TEST_F(ListWishes, ARowIsChosenAndPerhapsTicked) {
    user::TryWishes([this](user::Wish& wish) {
        CWnd* const host = CWnd::FromHandle(parent);
        std::unique_ptr<Rows> rows;
        switch (wish.Number(1, 4)) {
            case 1:
                rows = std::make_unique<Boxes>(host, wish.Maybe() ? 0 : LBS_EXTENDEDSEL);
                break;
            case 2:
                rows = std::make_unique<Checks>(host);
                break;
            case 3:
                rows = std::make_unique<Report>(host);
                break;
            default:
                rows = std::make_unique<Tree>(host);
                break;
        }
        Fill(wish, *rows);
        const CString name = wish.Pick(names);
        CString kind;
        ::GetClassName(rows->Window(), kind.GetBuffer(50), 50);
        kind.ReleaseBuffer();
        wish.Note("wants in a " + ToUtf8(kind), name);
        Choose(wish, *rows, name);
        const int row = Index(name);
        EXPECT_EQ(rows->Selected(), row);
        // Asking row 0 tells whether the control has check boxes at all; Fill() guarantees that
        // the row exists.
        const bool ticks = rows->IsTicked(0).has_value() && !GoesOnElsewhere(name) && wish.Maybe();
        if (ticks) {
            wish.Keys({VK_SPACE});
        }
        // Looks at all rows, so a tick on the wrong row shows up, and so does one set by accident
        // while choosing. Lists without check boxes count as unticked.
        for (int each = 0; each < std::ssize(names); ++each) {
            EXPECT_EQ(rows->IsTicked(each).value_or(false), ticks && each == row) << each;
        }
        // Ticking must not move the selection.
        EXPECT_EQ(rows->Selected(), row);
    });
}

TEST_F(ListWishes, AnEntryOfAComboBoxIsChosen) {
    user::TryWishes([this](user::Wish& wish) {
        DropDown box(CWnd::FromHandle(parent));
        Fill(wish, box);
        if (wish.Maybe(4)) {
            ThinkBetterOfIt(wish, box);
        }
        const CString name = wish.Pick(names);
        const int row = Index(name);
        wish.Note("wants", name);
        // 1 clicks the box, 2 presses F4, 3 presses Alt+Down, and 4 leaves the list closed.
        const int opening = wish.Number(1, 4);
        if (opening == 1) {
            wish.Click(box.Window(), user::MiddleOf(box.Window()), "the box");
        } else if (opening < 4) {
            wish.Keys(opening == 2 ? std::vector{VK_F4} : std::vector{VK_MENU, VK_DOWN});
        }
        // Only an open list has rows to point at; a closed box is left to the keyboard.
        if (box.IsOpen() && wish.Maybe()) {
            WheelTo(wish, box, box.List(), row);
            const CPoint point = box.PlaceOf(row).CenterPoint();
            if (wish.Maybe()) {
                wish.Click(box.List(), point, "the row");
            } else {
                // By a movement: a pointer that only rests where the list has opened chooses nothing.
                wish.Note("points at the row");
                user::Mouse(box.List(), point - CSize(3, 0));
                user::Mouse(box.List(), point);
                wish.Keys({wish.Pick({VK_RETURN, VK_F4})});
            }
        } else {
            if (wish.Maybe()) {
                wish.Type(name);
            } else {
                wish.Note("presses the arrows");
                const int from = box.Selected();
                for (int step = std::abs(row - from); step > 0; --step) {
                    user::Keys({row > from ? VK_DOWN : VK_UP});
                }
            }
            // In a closed box the keys change the selection directly. An open list still needs a
            // key that accepts the row and closes it; Escape would restore the old one.
            if (box.IsOpen()) {
                wish.Keys({wish.Pick({VK_RETURN, VK_F4})});
            }
        }
        EXPECT_FALSE(box.IsOpen());
        EXPECT_EQ(box.Selected(), row);
    });
}

}  // namespace
