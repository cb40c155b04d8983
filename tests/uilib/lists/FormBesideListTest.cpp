// A program stores what stands in a form when a field of it is left, and fills the list beside it anew. The press that
// leaves the field is for the row that the user has seen under the mouse.

#include <numeric>

#include "platform/app/controls/Edit.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/app/controls/TreeCtrl.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/app/frames/View.h"
#include "platform/base/text/HostText.h"
#include "tests/uilib/lists/ListsHost.h"
#include "uilib/controls/lists/CheckListBox.h"
#include "uilib/controls/lists/ExCheckList.h"

namespace {

constexpr DWORD kStyle = WS_CHILD | WS_VISIBLE | WS_TABSTOP;
constexpr CRect kPlace{0, 0, 300, 280};

struct Record {
    CString name;
    int key;
};
using Records = std::vector<Record>;

/// Rows count from 0; -1: none.
class List {
public:
    virtual ~List() = default;
    virtual CWnd& Open(CWnd& parent) = 0;
    virtual void Show(const Records& records) = 0;
    virtual CRect GetPlace(int row) = 0;
    virtual int GetSelected() = 0;
    virtual bool IsChecked(int) { return false; }
    // Says whether rows have check boxes; the tests leave out Act::Mark where it is false.
    bool hasMarks = true;
};

class ReportList : public List {
public:
    CWnd& Open(CWnd& parent) override {
        list.Create(kStyle | LVS_REPORT, kPlace, &parent, 1);
        list.SetExtendedStyle(LVS_EX_CHECKBOXES);
        list.InsertColumn(0, u"Name", 0, 200);
        return list;
    }
    void Show(const Records& records) override {
        // Rows are deleted and inserted again instead of being changed in place, so the control
        // itself keeps no link between an old row and a new one.
        list.DeleteAllItems();
        for (const auto& [name, key] : records) {
            // The key is stored as the row's data, which identifies a row even when its name has
            // changed or occurs twice.
            list.SetItemData(list.InsertItem(list.GetItemCount(), name), key);
        }
    }
    CRect GetPlace(int row) override {
        CRect place;
        list.GetItemRect(row, &place, LVIR_BOUNDS);
        return place;
    }
    int GetSelected() override { return list.GetNextItem(-1, LVNI_SELECTED); }
    // A list view shows its check boxes as state images: 1 is an empty box and 2 a checked one.
    bool IsChecked(int row) override { return list.GetItemState(row, LVIS_STATEIMAGEMASK) == INDEXTOSTATEIMAGEMASK(2); }

private:
    CListCtrl list;
};

/// Its rows are the program's, who only says what they show.
class VirtualList : public List {
public:
    VirtualList() { hasMarks = false; }
    CWnd& Open(CWnd& parent) override {
        list.Create(kStyle | LVS_REPORT | LVS_OWNERDATA, kPlace, &parent, 1);
        list.InsertColumn(0, u"Name", 0, 200);
        return list;
    }
    void Show(const Records& records) override {
        // The records are replaced before the count is set, because the control fetches texts by
        // index and must find a record for each row it knows of.
        list.records = records;
        list.SendMessage(LVM_SETITEMCOUNT, records.size());
    }
    CRect GetPlace(int row) override {
        CRect place;
        list.GetItemRect(row, &place, LVIR_BOUNDS);
        return place;
    }
    int GetSelected() override { return list.GetNextItem(-1, LVNI_SELECTED); }

private:
    // Gets the notices that the parent hands back to the control, and answers the question for a
    // row's text from its own records.
    struct Control : CListCtrl {
        BOOL OnChildNotify(UINT message, WPARAM, LPARAM lParam, LRESULT*) override {
            auto& notice = *reinterpret_cast<NMLVDISPINFO*>(lParam);
            if (message == WM_NOTIFY && notice.hdr.code == static_cast<UINT>(LVN_GETDISPINFO)) {
                // Only a pointer is handed over. It points into the stored name and stays good
                // until Show replaces the records.
                notice.item.pszText = records[notice.item.iItem].name.GetBuffer();
            }
            return message == WM_NOTIFY;
        }
        Records records;
    } list;
};

class Tree : public List {
public:
    CWnd& Open(CWnd& parent) override {
        tree.Create(kStyle | TVS_CHECKBOXES, kPlace, &parent, 1);
        return tree;
    }
    void Show(const Records& records) override {
        tree.DeleteAllItems();
        // The handles belong to items that have just been deleted and must not be asked about
        // again.
        items.clear();
        for (const auto& [name, key] : records) {
            items.push_back(tree.InsertItem(name));
        }
    }
    CRect GetPlace(int row) override {
        CRect place;
        // TRUE asks for the rectangle of the text alone, without the check box, which stands to
        // its left.
        tree.GetItemRect(items[row], &place, TRUE);
        // Widens the place by the 16 pixels of the box, so that the point 8 pixels from the left,
        // which Press uses for a mark, falls into the middle of it.
        place.left -= 16;
        return place;
    }
    int GetSelected() override {
        const auto item = std::ranges::find(items, tree.GetSelectedItem());
        // Without a selection the tree answers null, which is not among the handles, and so the
        // row is -1 as for the other lists.
        return item == items.end() ? -1 : static_cast<int>(item - items.begin());
    }
    bool IsChecked(int row) override { return tree.GetCheck(items[row]) != FALSE; }

private:
    CTreeCtrl tree;
    std::vector<HTREEITEM> items;
};

template <class Kind>
class Box : public List {
public:
    Box() {
        // Asks the type itself whether its rows can be checked, so that one template serves plain
        // boxes and check boxes and a new kind needs no flag of its own.
        hasMarks = requires {
            box.GetCheck(0), box.SetCheck(0, 0);
        };
    }
    CWnd& Open(CWnd& parent) override {
        // Without LBS_NOINTEGRALHEIGHT the box would shrink to a whole number of rows.
        box.Create(kStyle | LBS_NOTIFY | LBS_HASSTRINGS | LBS_NOINTEGRALHEIGHT, kPlace, &parent, 1);
        return box;
    }
    void Show(const Records& records) override {
        box.ResetContent();
        for (const auto& [name, key] : records) {
            box.SetItemData(box.AddString(name), key);
        }
    }
    CRect GetPlace(int row) override {
        CRect place;
        box.GetItemRect(row, &place);
        return place;
    }
    int GetSelected() override { return box.GetCurSel(); }
    bool IsChecked(int row) override {
        // The branch is dropped for kinds without GetCheck, for which it would not compile.
        if constexpr (requires { box.GetCheck(0); }) {
            return box.GetCheck(row) == 1;
        }
        return false;
    }

private:
    Kind box;
};

template <class Kind>
std::unique_ptr<List> Make() {
    // Being a plain function for each kind, it fits into a table by its address, and a fresh list
    // can be made for each press.
    return std::make_unique<Kind>();
}

// An edit control that calls onLeft when it loses the keyboard, as a program does that stores a
// field on leaving it.
class Field : public CEdit {
public:
    std::function<void()> onLeft;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        // The control deals with the message first, so the list is filled anew only after the
        // field has finished its own part.
        const LRESULT answer = CEdit::WindowProc(message, wParam, lParam);
        // The function is taken out before it is called and therefore runs once at most. Press
        // relies on this: an empty onLeft tells it that the field was left.
        if (const auto left = message == WM_KILLFOCUS ? std::exchange(onLeft, nullptr) : nullptr) {
            left();
        }
        return answer;
    }
};

struct PlainView : CView {
    void OnDraw(CDC*) override {}
};

// Mark is a click into the check box of a row, Click one beside it.
enum class Act { Click, Mark, DoubleClick };

class FormBesideListTest : public testing::Test {
protected:
    /// Answers the keys of the records that the act was for. `place`: of the list and the form.
    std::vector<int> Press(std::unique_ptr<List> (*make)(), const char* place, Act act, const Records& before,
                           int pressed, const Records& after) {
        // By default the list and the field share one window. For "a view" the list lies in a view
        // and the field in the frame around it; for "another window" the field has a window of its
        // own, so the press also changes the active window.
        CWnd* parent = &host;
        CWnd* form = &host;
        Host other;
        CFrameWnd* frame = nullptr;
        if (place == std::string_view("another window")) {
            other.MoveWindow(CRect(650, 0, 900, 400));
            form = &other;
        } else if (place == std::string_view("a view")) {
            form = frame = new CFrameWnd;  // both delete themselves
            frame->Create(nullptr, u"", WS_OVERLAPPEDWINDOW | WS_VISIBLE, CRect(0, 0, 640, 600));
            auto* const view = new PlainView;
            view->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(0, 0, 600, 290), frame, AFX_IDW_PANE_FIRST);
            frame->SetActiveView(view);
            parent = view;
        }
        const std::unique_ptr<List> list = make();
        CWnd& window = list->Open(*parent);
        Field field;
        field.Create(kStyle, CRect(0, 300, 200, 330), form, 2);
        list->Show(before);
        form->SetActiveWindow();
        field.SetFocus();
        user::Pump();
        // Set only after the field has the keyboard and all is drawn, so that the refill happens
        // in the middle of the coming press and not before it.
        field.onLeft = [&] { list->Show(after); };
        // The place is measured while the old rows still stand, since this is what the user sees
        // when pressing.
        const CRect row = list->GetPlace(pressed);
        // The point is 40 pixels into the row but stays within a short one: a tree row from 3 to
        // 30 is pressed at 28 and not at 43.
        const CPoint point(act == Act::Mark ? row.left + 8 : std::min<int>(row.left + 40, row.right - 2),
                           row.CenterPoint().y);
        opened.clear();
        host.onCommand = [&] {
            // The selection is read at the moment of the notice, because a program would open the
            // selected row right then.
            if (host.codes.back() == LBN_DBLCLK) {
                opened.push_back(list->GetSelected());
            }
        };
        act == Act::DoubleClick ? user::DoubleClick(window, point) : user::Click(window, point);
        // The function refers to this call's list, while the host lives on for the next press.
        host.onCommand = nullptr;
        EXPECT_FALSE(field.onLeft) << "the field has kept the keyboard";
        std::vector<int> keys;
        for (int each = 0; each < std::ssize(after); ++each) {
            // The row is looked up among the new records, so the answer is a key and not a
            // position: a selection on row 2 of c, b, a gives 1. If nothing is selected, -1
            // matches no row and the keys stay empty.
            if (act == Act::Mark ? list->IsChecked(each) : list->GetSelected() == each) {
                keys.push_back(after[each].key);
            }
        }
        if (frame) {
            // The frame takes the view and the list's window with it, so it may go only after the
            // keys have been read.
            frame->DestroyWindow();
        }
        return keys;
    }

    ListsHost host;
    std::vector<int> opened;
};

TEST_F(FormBesideListTest, APressIsForTheRowThatTheUserHasSeen) {
    const std::pair<const char*, std::unique_ptr<List> (*)()> lists[] = {
        {"list view", Make<ReportList>},
        {"virtual list view", Make<VirtualList>},
        {"tree", Make<Tree>},
        {"list box", Make<Box<CListBox>>},
        {"check list box", Make<Box<CCheckListBox>>},
        {"the library's list box", Make<Box<CZavuListBox>>},
        {"the library's check list box", Make<Box<CZavuCheckListBox>>},
        {"a list of locked checks", Make<Box<CZavuExCheckList>>},
    };
    // The keys follow the rows here, row 0 having key 1, so a wrong row shows at once as a wrong
    // key.
    const Records before{{u"a", 1}, {u"b", 2}, {u"c", 3}};
    // The pressed row counts among the old records, the wanted keys are those of the new ones. In
    // "another order" row 0 was key 1, which now stands in row 2 and has to be found there. In "it
    // has gone" row 1 was key 2; key 3 has moved under the mouse, but nothing may be selected.
    const struct {
        const char* what;
        Records after;
        int pressed;
        std::vector<int> wanted;
    } answers[] = {
        {"as before", before, 1, {2}},
        {"another name", {{u"a", 1}, {u"new", 2}, {u"c", 3}}, 1, {2}},
        {"another order", {{u"c", 3}, {u"b", 2}, {u"a", 1}}, 0, {1}},
        {"one more", {{u"new", 4}, {u"a", 1}, {u"b", 2}, {u"c", 3}}, 2, {3}},
        {"it has gone", {{u"a", 1}, {u"c", 3}}, 1, {}},
        {"it has gone, and another has come", {{u"a", 1}, {u"c", 3}, {u"d", 4}}, 1, {}},
    };
    for (const auto& [name, make] : lists) {
        for (const char* const place : {"a window", "a view", "another window"}) {
            for (const auto& [what, after, pressed, wanted] : answers) {
                for (const Act act : {Act::Click, Act::Mark, Act::DoubleClick}) {
                    // A list is made just to be asked for its marks; no window is opened for it.
                    if (act != Act::Mark || make()->hasMarks) {
                        SCOPED_TRACE(testing::Message()
                                     << name << " in " << place << ", " << what << ", act " << static_cast<int>(act));
                        EXPECT_EQ(Press(make, place, act, before, pressed, after), wanted);
                    }
                }
            }
        }
    }
}

TEST_F(FormBesideListTest, ALongListIsSearchedAndRowsThatLookTheSameAreKnownByTheirData) {
    // The number says how many neighbouring rows share a name. With 2, rows 2 and 3 are both
    // called "row 1", and only their data tells them apart. The virtual list has nothing but its
    // texts, so its names differ.
    const std::pair<std::unique_ptr<List> (*)(), int> lists[] = {
        {Make<ReportList>, 2}, {Make<Box<CListBox>>, 2}, {Make<VirtualList>, 1}};
    for (const auto& [make, alike] : lists) {
        Records before(60);
        for (int row = 0; row < 60; ++row) {
            before[row] = {FromUtf8("row " + std::to_string(row / alike)), row};
        }
        // Turned round, row 3 of 60 comes to stand in row 56, so the search has to go beyond the
        // rows next to the old place.
        const Records after(before.rbegin(), before.rend());
        EXPECT_EQ(Press(make, "a window", Act::Click, before, 3, after), std::vector{3});
    }
    // A virtual one only near its place: its program may have to fetch each row.
    Records many(3'000);
    for (int row = 0; row < 3'000; ++row) {
        many[row] = {FromUtf8("row " + std::to_string(row)), row};
    }
    const Records reversed(many.rbegin(), many.rend());
    EXPECT_EQ(Press(Make<ReportList>, "a window", Act::Click, many, 3, reversed), std::vector{3});
    // Row 3 of 3000 is now row 2996. The ordinary list finds it there, while the virtual one gives
    // up and selects nothing rather than a wrong row.
    EXPECT_EQ(Press(Make<VirtualList>, "a window", Act::Click, many, 3, reversed), std::vector<int>{});
    // Only its name is another one, and so it stands elsewhere.
    Records renamed{{u"b", 2}, {u"c", 3}, {u"z", 1}};
    // Key 1 moves from row 0 to row 2 under a new name, so it can be recognised only by its data.
    EXPECT_EQ(Press(Make<ReportList>, "a window", Act::Click, {{u"a", 1}, {u"b", 2}, {u"c", 3}}, 0, renamed),
              std::vector{1});
}

struct ClickedBox : CZavuListBox {
    void OnClickItem(int index) override { clicked.push_back(index); }
    // Static because Press makes the box and destroys it before it returns; the calls have to
    // outlast it.
    static inline std::vector<int> clicked;
};

TEST_F(FormBesideListTest, TwoClicksOpenNoOtherRowThanThePressedOne) {
    const Records before{{u"a", 1}, {u"b", 2}, {u"c", 3}};
    // After the first refill the pressed key 1 stands in row 2 and key 3 under the mouse; after
    // the second it is gone and key 2 lies there. In neither case may the double click open
    // anything.
    for (const Records& after : {Records{{u"c", 3}, {u"b", 2}, {u"a", 1}}, Records{{u"b", 2}, {u"c", 3}}}) {
        Press(Make<Box<CListBox>>, "a window", Act::DoubleClick, before, 0, after);
        EXPECT_EQ(opened, std::vector<int>{});
        Press(Make<Box<ClickedBox>>, "a window", Act::DoubleClick, before, 0, after);
        EXPECT_EQ(ClickedBox::clicked, std::vector<int>{});
    }
    // With unchanged rows the same double click does open row 0, which shows that the empty
    // results above do not come from a notice that is missing altogether.
    Press(Make<Box<CListBox>>, "a window", Act::DoubleClick, before, 0, before);
    EXPECT_EQ(opened, std::vector{0});
}

}  // namespace
