/*
 * Drives a list view in report mode through messages, keys and the mouse, and compares its cells,
 * selection, notices and sometimes its pixels with what is expected. ListViewTest makes the list
 * and wraps the item structures, so that tests can compare plain vectors of texts and rows.
 * SortedListTest adds a parent that rearranges the rows when a label edit ends, possibly in the
 * middle of a mouse press. The parent's side runs through the base fixture: notices records codes,
 * and answer, once set, decides the reply. Making and filling a list sends notices too, so the
 * helpers clear them before a test acts.
 */
#include "platform/controls/views/ListViewMessages.h"

#include <random>
#include <set>

#include "platform/controls/views/HeaderMessages.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/input/KeptFocus.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

class ListViewTest : public ControlTest {
protected:
    // Columns are 50 pixels wide, a number that many of the coordinates below rest on. The list
    // gets the focus before the notices are cleared, so tests see none from the setup.
    void MakeList(DWORD style, int columns, DWORD extendedStyle = LVS_EX_FULLROWSELECT) {
        Make(WC_LISTVIEW, LVS_REPORT | style, 150);
        Send(LVM_SETEXTENDEDLISTVIEWSTYLE, 0, static_cast<LPARAM>(extendedStyle));
        for (int column = 0; column < columns; ++column) {
            LVCOLUMN titled{};
            titled.mask = LVCF_TEXT | LVCF_WIDTH;
            titled.cx = 50;
            titled.pszText = title.data();
            Send(LVM_INSERTCOLUMN, static_cast<WPARAM>(column), reinterpret_cast<LPARAM>(&titled));
        }
        ::SetFocus(control);
        notices.clear();
    }
    // Appends, as the current count is the index behind the last row. The text comes by value
    // because pszText needs a writable buffer.
    int Add(std::u16string text, LPARAM data = 0) {
        LVITEM item{};
        item.mask = LVIF_TEXT | LVIF_PARAM;
        item.iItem = static_cast<int>(Send(LVM_GETITEMCOUNT));
        item.pszText = text.data();
        item.lParam = data;
        return static_cast<int>(Send(LVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&item)));
    }
    // The length of a text becomes the data of its row, which gives ByData something to sort by:
    // "ccc" carries 3.
    void Fill(std::initializer_list<std::u16string> texts) {
        for (const std::u16string& text : texts) {
            Add(text, static_cast<LPARAM>(text.size()));
        }
        notices.clear();
    }
    void SetCell(WPARAM row, int column, std::u16string text) {
        LVITEM item{};
        item.iSubItem = column;
        item.pszText = text.data();
        Send(LVM_SETITEMTEXT, row, reinterpret_cast<LPARAM>(&item));
    }
    // The buffer starts out as zeros, so a cell for which nothing is written reads as an empty
    // text. At most 99 characters come back.
    std::u16string Cell(WPARAM row, int column = 0) {
        char16_t buffer[100] = {};
        LVITEM item{};
        item.iSubItem = column;
        item.pszText = buffer;
        item.cchTextMax = 100;
        Send(LVM_GETITEMTEXT, row, reinterpret_cast<LPARAM>(&item));
        return buffer;
    }
    std::vector<std::u16string> Column(int column = 0) {
        std::vector<std::u16string> texts;
        for (WPARAM row = 0; row < static_cast<WPARAM>(Send(LVM_GETITEMCOUNT)); ++row) {
            texts.push_back(Cell(row, column));
        }
        return texts;
    }
    // LVM_GETNEXTITEM looks behind the row it is given, so starting at -1 includes row 0. It
    // answers -1 when no selected row follows, which ends the loop.
    std::vector<int> Selected() {
        std::vector<int> rows;
        for (auto row = static_cast<int>(Send(LVM_GETNEXTITEM, static_cast<WPARAM>(-1), LVNI_SELECTED)); row >= 0;
             row = static_cast<int>(Send(LVM_GETNEXTITEM, static_cast<WPARAM>(row), LVNI_SELECTED))) {
            rows.push_back(row);
        }
        return rows;
    }
    POINT Middle(WPARAM row) {
        // The left field carries the wanted part into the message and comes back as a coordinate.
        RECT rect{LVIR_LABEL, 0, 0, 0};
        Send(LVM_GETITEMRECT, row, reinterpret_cast<LPARAM>(&rect));
        return {rect.left + 10, (rect.top + rect.bottom) / 2};
    }

    std::u16string title = u"Title";
};

TEST_F(ListViewTest, CellsKeepToTheirColumns) {
    MakeList(0, 3);
    Fill({u"a", u"b"});
    SetCell(0, 2, u"a2");
    SetCell(0, 1, u"a1");
    SetCell(1, 1, u"b1");
    // A longer text takes the place of "a1"; its neighbour in column 2 must stay as it was.
    SetCell(0, 1, u"longer");
    EXPECT_EQ(Cell(0, 1), u"longer");
    EXPECT_EQ(Cell(0, 2), u"a2");
    Send(LVM_DELETECOLUMN, 1);
    // With column 1 gone, what was column 2 moves up. Row 1 had no text there and shows none now.
    EXPECT_EQ(Column(1), (std::vector<std::u16string>{u"a2", u""}));
    // An empty mask: the column brings neither title nor width. Inserted in front, it pushes "a"
    // and "b" to column 1, and "a2" to column 2, which is deleted next.
    LVCOLUMN first{};
    Send(LVM_INSERTCOLUMN, 0, reinterpret_cast<LPARAM>(&first));
    EXPECT_EQ(Column(1), (std::vector<std::u16string>{u"a", u"b"}));
    Send(LVM_DELETECOLUMN, 2);
    EXPECT_EQ(Column(2), (std::vector<std::u16string>{u"", u""}));
    EXPECT_EQ(Column(1), (std::vector<std::u16string>{u"a", u"b"}));
}

TEST_F(ListViewTest, RowsComeAndGoAtAnyPlaceWithTheirStates) {
    MakeList(0, 1);
    // The fixed seed gives the same sequence in each run, so a failure can be repeated.
    std::mt19937 random(1);
    std::vector<std::u16string> expected;
    for (int step = 0; step < 1000; ++step) {
        // One more than the number of rows is possible, so a place may also be the end. Such a
        // place cannot be deleted and leads to an insertion.
        const std::size_t place = random() % (expected.size() + 1);
        if (place < expected.size() && random() % 3 == 0) {
            expected.erase(expected.begin() + static_cast<std::ptrdiff_t>(place));
            Send(LVM_DELETEITEM, place);
            continue;
        }
        const bool isSelected = random() % 2 == 0;
        // The text notes whether its row was inserted as selected, and the last character differs
        // for each step. A state that stayed behind while its row moved therefore shows up in the
        // final loop.
        std::u16string text =
            (isSelected ? u"selected " : u"") + std::u16string(1, static_cast<char16_t>(0x4E00 + step));
        expected.insert(expected.begin() + static_cast<std::ptrdiff_t>(place), text);
        LVITEM item{};
        item.mask = LVIF_TEXT | LVIF_STATE;
        item.iItem = static_cast<int>(place);
        item.pszText = text.data();
        item.state = isSelected ? LVIS_SELECTED : 0;
        item.stateMask = LVIS_SELECTED;
        Send(LVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&item));
    }
    EXPECT_EQ(Column(), expected);
    for (WPARAM row = 0; row < expected.size(); ++row) {
        EXPECT_EQ(Send(LVM_GETITEMSTATE, row, LVIS_SELECTED) != 0, expected[row].starts_with(u"selected"));
    }
}

TEST_F(ListViewTest, MouseAndKeysSelect) {
    MakeList(0, 1);
    Fill({u"a", u"b", u"c", u"d", u"e"});
    Click(Middle(1));
    // Painting may add NM_CUSTOMDRAW between the others, so it is taken out before the order is
    // compared.
    std::erase(notices, NM_CUSTOMDRAW);
    EXPECT_EQ(notices, (std::vector{LVN_ITEMCHANGING, LVN_ITEMCHANGED, NM_CLICK}));
    // Shift selects from the row clicked last, 1, to 3. Control then takes row 2 out and leaves
    // the others.
    Click(Middle(3), VK_SHIFT);
    EXPECT_EQ(Selected(), (std::vector{1, 2, 3}));
    Click(Middle(2), VK_CONTROL);
    EXPECT_EQ(Selected(), (std::vector{1, 3}));
    // The press on one of several leaves them, the release does not.
    user::Press(control, Middle(3));
    EXPECT_EQ(Selected(), (std::vector{1, 3}));
    user::Release(control, Middle(3));
    EXPECT_EQ(Selected(), std::vector{3});
    // The keyboard goes on from the row that the mouse used last, from 3 to 4. The letter then
    // finds "b" above it, so the search wraps round.
    Key(VK_DOWN);
    EXPECT_EQ(Selected(), std::vector{4});
    Type(u"b");
    EXPECT_EQ(Selected(), std::vector{1});
    // A point below the five rows: a click on empty space clears the selection.
    Click({10, 140});
    EXPECT_EQ(Selected(), std::vector<int>{});
}

TEST_F(ListViewTest, TellsChangesInOrderAndTheParentMayRefuse) {
    MakeList(LVS_SINGLESEL, 1);
    Fill({u"a", u"b"});
    Key(VK_HOME);
    notices.clear();
    Key(VK_DOWN);
    std::erase(notices, NM_CUSTOMDRAW);
    // Each LVN_ITEMCHANGED has its LVN_ITEMCHANGING before it, as the parent must be able to
    // refuse before anything has changed.
    EXPECT_EQ(notices, (std::vector{LVN_KEYDOWN, LVN_ITEMCHANGING, LVN_ITEMCHANGED, LVN_ITEMCHANGING, LVN_ITEMCHANGED,
                                    LVN_ITEMCHANGING, LVN_ITEMCHANGED}));
    // A result other than zero refuses the change. The message is checked first because lParam
    // points to an NMHDR for WM_NOTIFY alone.
    answer = [](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        return message == WM_NOTIFY &&
               reinterpret_cast<const NMHDR*>(lParam)->code == static_cast<UINT>(LVN_ITEMCHANGING);
    };
    Key(VK_UP);
    EXPECT_EQ(Selected(), std::vector{1});
}

// The direction is the WPARAM of LVM_SORTITEMS, handed through to the comparison: 1 sorts upwards,
// -1 downwards.
int ByData(LPARAM first, LPARAM second, LPARAM direction) {
    return static_cast<int>((first - second) * direction);
}

// Ignores the rows and answers 0, 1, -1 in turn, so its answers fit no order at all.
int WithoutReason(LPARAM, LPARAM, LPARAM) {
    static int calls = 0;
    return ++calls % 3 - 1;
}

TEST_F(ListViewTest, SortsWithSelectionAndData) {
    MakeList(0, 1);
    Fill({u"ccc", u"a", u"bb", u"x"});
    Click(Middle(2));
    // The data are 3, 1, 2, 1. "a" and "x" are equal and must keep their order, upwards as well as
    // downwards. The selection belongs to the row, not to the place: "ccc" takes it from row 3 to
    // row 0 in the second sort.
    Send(LVM_SORTITEMS, 1, reinterpret_cast<LPARAM>(ByData));
    EXPECT_EQ(Column(), (std::vector<std::u16string>{u"a", u"x", u"bb", u"ccc"}));
    EXPECT_EQ(Selected(), std::vector{2});
    Click(Middle(3));
    Send(LVM_SORTITEMS, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(ByData));
    EXPECT_EQ(Column(), (std::vector<std::u16string>{u"ccc", u"bb", u"a", u"x"}));
    EXPECT_EQ(Selected(), std::vector{0});
    // A comparison that contradicts itself loses nothing.
    Send(LVM_SORTITEMS, 0, reinterpret_cast<LPARAM>(WithoutReason));
    std::size_t letters = 0;
    for (const std::u16string& text : Column()) {
        letters += text.size();
    }
    // The four texts have 3 + 1 + 2 + 1 letters, so a row lost or doubled by the sort would change
    // the sum.
    EXPECT_EQ(letters, 7u);
}

TEST_F(ListViewTest, RowsOfTheParentAreAskedForOnlyWhenSeen) {
    std::vector<int> asked;
    std::pair<int, int> hint;
    // Plays a parent that owns the rows: it hands out the row number as text and notes which rows
    // were asked for. A later cache hint replaces an earlier one.
    answer = [&](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        const int code = message == WM_NOTIFY ? static_cast<int>(reinterpret_cast<const NMHDR*>(lParam)->code) : 0;
        if (code == LVN_GETDISPINFO) {
            auto& item = reinterpret_cast<NMLVDISPINFO*>(lParam)->item;
            const std::string number = std::to_string(item.iItem);
            std::copy_n(number.begin(), number.size() + 1, item.pszText);
            asked.push_back(item.iItem);
        } else if (code == LVN_ODCACHEHINT) {
            const auto& wanted = *reinterpret_cast<const NMLVCACHEHINT*>(lParam);
            hint = {wanted.iFrom, wanted.iTo};
        }
        return 0;
    };
    MakeList(LVS_OWNERDATA, 1);
    Send(LVM_SETITEMCOUNT, 1'000'000);
    Send(LVM_ENSUREVISIBLE, 500'000);
    ::UpdateWindow(control);
    ASSERT_FALSE(asked.empty());
    // Of a million rows just those in view may be asked for, once each with a single column. The
    // hint must name the same first and last row.
    EXPECT_LT(asked.size(), 12u);
    EXPECT_EQ(hint, std::pair(asked.front(), asked.back()));
    // A row out of view is asked for when its text is wanted.
    EXPECT_EQ(Cell(999'999), u"999999");
    Key(VK_END);
    EXPECT_EQ(Selected(), std::vector{999'999});
}

TEST_F(ListViewTest, HeaderPullsFitsAndSorts) {
    MakeList(0, 2);
    Fill({u"a text that is much wider than its column was made"});
    const auto header = reinterpret_cast<HWND>(Send(LVM_GETHEADER));
    // The border lies at 50 and is gripped one pixel beside it. The width grows by the distance
    // pulled, 30, and does not jump to the mouse at 81.
    user::Drag(header, CPoint(51, 5), CPoint(81, 5));
    EXPECT_EQ(Send(LVM_GETCOLUMNWIDTH, 0), 80);
    // LVM_GETSUBITEMRECT takes the wanted part in left and the column in top. Column 1 must begin
    // where the widened column 0 ends.
    RECT cell{LVIR_BOUNDS, 1, 0, 0};
    Send(LVM_GETSUBITEMRECT, 0, reinterpret_cast<LPARAM>(&cell));
    EXPECT_EQ(cell.left, 80);
    // A double click on the border fits the column to its longest text.
    user::DoubleClick(header, CPoint(80, 5));
    EXPECT_GT(Send(LVM_GETCOLUMNWIDTH, 0), 200);

    int clicked = -1;
    answer = [&](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        // The pointer is read only after the message has proved to be WM_NOTIFY; for others lParam
        // is something else.
        const auto* const notice = reinterpret_cast<const NMLISTVIEW*>(lParam);
        if (message == WM_NOTIFY && notice->hdr.code == static_cast<UINT>(LVN_COLUMNCLICK)) {
            clicked = notice->iSubItem;
        }
        return 0;
    };
    user::Click(header, CPoint(20, 5));
    EXPECT_EQ(clicked, 0);
}

TEST_F(ListViewTest, AColumnShrinksAsFarAsItIsPulledAlsoWhereTheListEnds) {
    MakeList(0, 20);
    Add(u"row");
    // Twenty columns of 50 pixels are wider than the list, so this brings the end of the last one
    // into view. When that column shrinks, there is less to scroll, and the columns may shift
    // under the mouse while it pulls.
    Send(WM_HSCROLL, SB_RIGHT);
    const auto header = reinterpret_cast<HWND>(Send(LVM_GETHEADER));
    RECT last{};
    ::SendMessage(header, HDM_GETITEMRECT, 19, reinterpret_cast<LPARAM>(&last));
    const LRESULT width = Send(LVM_GETCOLUMNWIDTH, 19);
    ::SendMessage(header, WM_LBUTTONDOWN, 0, MAKELPARAM(last.right - 1, 5));
    // Pulls one pixel at a time, as a shift by the list would add up over the steps. Twenty pixels
    // of mouse must take exactly 20 off the width.
    for (int pulled = 1; pulled <= 20; ++pulled) {
        ::SendMessage(header, WM_MOUSEMOVE, MK_LBUTTON, MAKELPARAM(last.right - 1 - pulled, 5));
    }
    ::SendMessage(header, WM_LBUTTONUP, 0, MAKELPARAM(last.right - 21, 5));
    EXPECT_EQ(Send(LVM_GETCOLUMNWIDTH, 19), width - 20);
}

TEST_F(ListViewTest, TitlesStandAboveTheirColumnsHoweverManyThereAre) {
    // 800 columns of 50 pixels reach to 40,000, beyond the 32,767 that a signed 16-bit coordinate
    // can hold.
    constexpr int kColumns = 40'000 / 50;
    // MakeList reads this for its titles. The first 799 columns stay blank, and only the last one,
    // added below, has a title that can be seen.
    title = u"";
    MakeList(0, kColumns - 1);
    std::u16string name = u"Last";
    LVCOLUMN last{};
    last.mask = LVCF_TEXT | LVCF_WIDTH;
    last.cx = 50;
    last.pszText = name.data();
    Send(LVM_INSERTCOLUMN, kColumns - 1, reinterpret_cast<LPARAM>(&last));
    Add(u"row");
    Send(WM_HSCROLL, SB_RIGHT);
    const auto header = reinterpret_cast<HWND>(Send(LVM_GETHEADER));
    RECT cell{LVIR_BOUNDS, kColumns - 1, 0, 0};
    Send(LVM_GETSUBITEMRECT, 0, reinterpret_cast<LPARAM>(&cell));
    // The point comes from the cells and is tested in the header, so the answer shows whether both
    // place the column alike.
    HDHITTESTINFO hit{{cell.left + 20, 5}, 0, -1};
    EXPECT_EQ(::SendMessage(header, HDM_HITTEST, 0, reinterpret_cast<LPARAM>(&hit)), kColumns - 1);

    ::UpdateWindow(control);
    ::UpdateWindow(header);
    const HDC context = ::GetDC(control);
    // Counts the colours in the header above a column. Five pixels are left out on each side so
    // that the borders do not count; a single colour means that no title was drawn.
    const auto colorsAbove = [&](LONG left) {
        std::set<COLORREF> colors;
        for (LONG x = left + 5; x < left + 45; ++x) {
            for (int y = 3; y < 15; ++y) {
                colors.insert(::GetPixel(context, x, y));
            }
        }
        return colors.size();
    };
    EXPECT_EQ(colorsAbove(cell.left - 50), 1) << "without a title";
    EXPECT_GT(colorsAbove(cell.left), 1);
    ::ReleaseDC(control, context);
}

TEST_F(ListViewTest, ShowsAllThatCameWhileItWasNotDrawn) {
    MakeList(0, 1);
    ::UpdateWindow(control);
    // The scroll bar lies outside the client area, so its pixels come from the window's own
    // context, in coordinates from the window's corner. A column of pixels five from the right
    // edge runs through it.
    const auto barColors = [this] {
        RECT window;
        ::GetWindowRect(control, &window);
        const HDC context = ::GetWindowDC(control);
        std::set<COLORREF> colors;
        for (int y = 0; y < window.bottom - window.top; ++y) {
            colors.insert(::GetPixel(context, window.right - window.left - 5, y));
        }
        ::ReleaseDC(control, context);
        return colors;
    };
    const std::set<COLORREF> before = barColors();
    // While drawing is off, 100 rows arrive and call for a scroll bar. It has to be seen once
    // drawing is on again, with nothing else asking for it.
    Send(WM_SETREDRAW, FALSE);
    for (int row = 0; row < 100; ++row) {
        Add(u"row");
    }
    Send(WM_SETREDRAW, TRUE);
    ::UpdateWindow(control);
    EXPECT_NE(barColors(), before);
}

TEST_F(ListViewTest, ChecksByClickAndBlank) {
    MakeList(0, 1, LVS_EX_CHECKBOXES);
    Fill({u"a"});
    // The state image number sits from bit 12 upwards: 0x1000 is the empty box, 0x2000 the checked
    // one.
    const auto isChecked = [this] { return Send(LVM_GETITEMSTATE, 0, LVIS_STATEIMAGEMASK) == 0x2000; };
    // Eight pixels from the left is the box: the click checks it without selecting the row. The
    // click on the label after it selects the row and leaves the box alone, and the blank then
    // acts on that row.
    Click({8, Middle(0).y});
    EXPECT_TRUE(isChecked());
    EXPECT_EQ(Selected(), std::vector<int>{});
    Click(Middle(0));
    EXPECT_TRUE(isChecked());
    Key(VK_SPACE);
    EXPECT_FALSE(isChecked());
}

TEST_F(ListViewTest, ABlankSelectsTheFirstRowBeforeAnyWasReached) {
    MakeList(0, 1);
    Fill({u"a", u"b"});
    // Filling gave no row the focus, so the blank has no current row to work on and takes row 0.
    Key(VK_SPACE);
    EXPECT_EQ(Selected(), std::vector<int>{0});
}

TEST_F(ListViewTest, EditsLabelsInPlace) {
    MakeList(LVS_EDITLABELS, 1);
    Fill({u"old"});
    // A label edit is accepted by answering TRUE to LVN_ENDLABELEDIT; with 0 the list would keep
    // the old text.
    answer = [](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        return message == WM_NOTIFY &&
               reinterpret_cast<const NMHDR*>(lParam)->code == static_cast<UINT>(LVN_ENDLABELEDIT);
    };
    // Both endings get the same typed text. Escape comes first, since Return changes the label for
    // good and "old" could not be checked after it.
    const std::pair<WPARAM, std::u16string> endings[] = {{VK_ESCAPE, u"old"}, {VK_RETURN, u"new"}};
    for (const auto& [key, expected] : endings) {
        const auto edit = reinterpret_cast<HWND>(Send(LVM_EDITLABEL, 0));
        ASSERT_EQ(::GetFocus(), edit);
        ::SetWindowText(edit, u"new");
        Key(key);
        EXPECT_FALSE(::IsWindow(edit));
        EXPECT_EQ(::GetFocus(), control);
        EXPECT_EQ(Cell(0), expected);
    }
    // A document is about to be saved.
    ::SetWindowText(reinterpret_cast<HWND>(Send(LVM_EDITLABEL, 0)), u"newer");
    // Ends the typing without a key, and the label has its new text as soon as the message
    // returns.
    EXPECT_EQ(Send(WM_FINISHTYPING), 0);
    EXPECT_EQ(Cell(0), u"newer");
    // Where nothing was typed, Escape has nothing to take back.
    bool isRenamed = true;
    answer = [&](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        const auto* const notice = reinterpret_cast<const NMLVDISPINFO*>(lParam);
        if (message == WM_NOTIFY && notice->hdr.code == static_cast<UINT>(LVN_ENDLABELEDIT)) {
            isRenamed = notice->item.pszText != nullptr;
        }
        return 0;
    };
    Send(LVM_EDITLABEL, 0);
    Send(WM_FINISHTYPING);
    Key(VK_ESCAPE);
    EXPECT_FALSE(isRenamed);
}

TEST_F(ListViewTest, ATypedLabelGoesToItsOwnRowWhereverThatIsNow) {
    MakeList(LVS_EDITLABELS, 1);
    Fill({u"a", u"b", u"c", u"d"});
    answer = [](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        return message == WM_NOTIFY &&
               reinterpret_cast<const NMHDR*>(lParam)->code == static_cast<UINT>(LVN_ENDLABELEDIT);
    };
    // Opens the edit field on a row and puts "X" into it without ending the edit, so the test can
    // change the rows meanwhile.
    const auto type = [&](WPARAM row) {
        const auto edit = reinterpret_cast<HWND>(Send(LVM_EDITLABEL, row));
        ::SetWindowText(edit, u"X");
        return edit;
    };
    const auto topOf = [](HWND edit) {
        RECT rect;
        ::GetWindowRect(edit, &rect);
        return rect.top;
    };
    HWND edit = type(1);
    const LONG top = topOf(edit);
    // "b" moves from row 1 to row 0. The field must move up with it, and Return must write to row
    // 0, not over "c".
    Send(LVM_DELETEITEM, 0);
    EXPECT_LT(topOf(edit), top);
    Key(VK_RETURN);
    EXPECT_EQ(Cell(0), u"X");
    EXPECT_EQ(Cell(1), u"c");
    edit = type(1);
    LVITEM above{};
    above.mask = LVIF_TEXT;
    std::u16string text = u"new";
    above.pszText = text.data();
    // The edited row is "c" in row 1, and a row inserted at 0 pushes it to 2. Rows 1 to 3 are then
    // the "X" from before, the new "X" and "d".
    Send(LVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&above));
    Key(VK_RETURN);
    EXPECT_EQ(Cell(1) + Cell(2) + Cell(3), u"XXd");
    edit = type(3);
    // With its row gone the field closes, and its text must not land in a neighbour.
    Send(LVM_DELETEITEM, 3);
    EXPECT_FALSE(::IsWindow(edit));
    EXPECT_EQ(Cell(2), u"X");
}

TEST_F(ListViewTest, ATypedLabelFollowsItsRowWhileTheParentAnswers) {
    MakeList(LVS_EDITLABELS, 1);
    // Changes that the parent makes inside LVN_ENDLABELEDIT, with the rows expected afterwards.
    // The list starts as "ccc", "bb", "a" with row 1 in edit. If that row is deleted, "X" goes
    // nowhere; if row 0 is deleted, it goes to row 0; sorted by length, it stays in the middle; if
    // the rows are replaced, the new ones keep their texts.
    const std::pair<std::function<void()>, std::vector<std::u16string>> cases[] = {
        {[&] { Send(LVM_DELETEITEM, 1); }, {u"ccc", u"a"}},
        {[&] { Send(LVM_DELETEITEM, 0); }, {u"X", u"a"}},
        {[&] { Send(LVM_SORTITEMS, 1, reinterpret_cast<LPARAM>(ByData)); }, {u"a", u"X", u"ccc"}},
        {[&] {
             Send(LVM_DELETEALLITEMS), Fill({u"new", u"newer"});
         },
         {u"new", u"newer"}},
    };
    for (const auto& [change, expected] : cases) {
        answer = nullptr;
        Send(LVM_DELETEALLITEMS);
        Fill({u"ccc", u"bb", u"a"});
        answer = [&](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
            const bool isEnd = message == WM_NOTIFY &&
                               reinterpret_cast<const NMHDR*>(lParam)->code == static_cast<UINT>(LVN_ENDLABELEDIT);
            // The change runs first and the answer TRUE comes after it, so the list stores the
            // text when its rows have already moved.
            return isEnd ? change(), TRUE : FALSE;
        };
        const auto edit = reinterpret_cast<HWND>(Send(LVM_EDITLABEL, 1));
        ::SetWindowText(edit, u"X");
        Key(VK_RETURN);
        EXPECT_EQ(Column(), expected);
    }
}

/// The parent hears of a new label, and puts the rows into their order.
class SortedListTest : public ListViewTest {
protected:
    using Names = std::vector<std::u16string>;

    // Leaves the list with "Zoe" typed into the open label of row 0. The next press elsewhere ends
    // the edit, and arrange runs inside LVN_ENDLABELEDIT before that press has been dealt with.
    // arrange is copied into the answer, which outlives this call.
    void Open(DWORD style, const std::function<void()>& arrange) {
        MakeList(LVS_EDITLABELS | style, 2);
        names = {u"Ann", u"Bob", u"Eve", u"New", u"New", u"Tom"};
        answer = [this, arrange](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
            const auto* const notice = reinterpret_cast<const NMLVDISPINFO*>(lParam);
            const int code = message == WM_NOTIFY ? static_cast<int>(notice->hdr.code) : 0;
            // Asked for rows whose text the parent keeps, as with LVS_OWNERDATA. The other lists
            // got their texts from Add.
            if (code == LVN_GETDISPINFO && notice->item.pszText && notice->item.iSubItem == 0) {
                const std::u16string& name = names[static_cast<std::size_t>(notice->item.iItem)];
                std::copy_n(name.c_str(), name.size() + 1, notice->item.pszText);
            } else if (code == LVN_ODFINDITEM) {
                const auto& find = *reinterpret_cast<const NMLVFINDITEM*>(lParam);
                const auto found = std::find(names.begin() + find.iStart, names.end(), find.lvfi.psz);
                return found == names.end() ? -1 : found - names.begin();
            } else if (code == NM_CLICK || code == NM_RCLICK || code == NM_DBLCLK) {
                acts.push_back(Cell(static_cast<WPARAM>(reinterpret_cast<const NMITEMACTIVATE*>(lParam)->iItem)));
            } else if (message == WM_CONTEXTMENU) {
                // A menu counts for the first selected row; at() makes the test fail if nothing is
                // selected.
                acts.push_back(SelectedNames().at(0));
            } else if (message == WM_APP) {
                // Sorting by a posted message happens later than the notice, while the press or
                // click is already under way.
                Sort();
            } else if (code == LVN_ENDLABELEDIT && notice->item.pszText) {
                names[static_cast<std::size_t>(notice->item.iItem)] = notice->item.pszText;
                // The name goes into the cell as well as into names, before arrange: Sort compares
                // the cells, RefillSorted the names.
                SetCell(static_cast<WPARAM>(notice->item.iItem), 0, notice->item.pszText);
                arrange();
                return TRUE;
            }
            return 0;
        };
        Refill();
        // "Ann" becomes "Zoe".
        Click(Middle(0));
        Key(VK_F2);
        user::Type(u"Zoe");
        // Forgets the click on "Ann" that was needed to open the edit.
        acts.clear();
    }
    void Refill() {
        // Selection and row identity are lost here, so afterwards the list can recognise a row by
        // its text or place alone. With LVS_OWNERDATA the count itself makes the rows; otherwise
        // it just reserves room and Add brings them.
        Send(LVM_DELETEALLITEMS);
        Send(LVM_SETITEMCOUNT, names.size());
        for (const std::u16string& name : names) {
            Add(name);
        }
    }
    void RefillSorted() {
        std::ranges::sort(names);
        Refill();
    }
    void Sort() {
        // LVM_SORTITEMSEX hands row indices to the comparison, which therefore has to read the
        // cells. A callback that is a plain function cannot capture the fixture, so it reaches it
        // through this static pointer; the plus sign turns the lambda into such a function.
        sorted = this;
        Send(LVM_SORTITEMSEX, 0, reinterpret_cast<LPARAM>(+[](LPARAM first, LPARAM second, LPARAM) {
                 return sorted->Cell(static_cast<WPARAM>(first)).compare(sorted->Cell(static_cast<WPARAM>(second)));
             }));
    }
    Names SelectedNames() {
        Names selected;
        for (const int row : Selected()) {
            selected.push_back(Cell(static_cast<WPARAM>(row)));
        }
        return selected;
    }

    static inline SortedListTest* sorted = nullptr;
    Names names;
    Names acts;  ///< for whom the parent has heard of clicks and menus
};

TEST_F(SortedListTest, APressThatEndsALabelIsForTheRowThatWasSeen) {
    // Three ways for a parent to reorder, and three kinds of press below, tried in each
    // combination. "Eve" is pressed in row 2; once "Zoe" has gone to the end, "Eve" is in row 1
    // and "New" lies under the mouse.
    const std::tuple<const char*, DWORD, std::function<void()>> parents[] = {
        {"sorts", 0, [this] { Sort(); }},
        {"fills anew", 0, [this] { RefillSorted(); }},
        {"keeps the rows himself", LVS_OWNERDATA, [this] { RefillSorted(); }},
    };
    const std::function<void()> presses[] = {
        [this] { Click(Middle(2)); },
        [this] { user::Click(control, Middle(2), desktop::MouseButton::Right); },
        [this] { user::DoubleClick(control, Middle(2)); },
    };
    for (const auto& [what, style, arrange] : parents) {
        SCOPED_TRACE(what);
        for (const auto& press : presses) {
            Open(style, arrange);
            press();
            EXPECT_EQ(Column(), (Names{u"Bob", u"Eve", u"New", u"New", u"Tom", u"Zoe"}));
            EXPECT_EQ(SelectedNames(), Names{u"Eve"});
            EXPECT_EQ(acts, Names{}) << "for the row that lies there now";
            // The focus must have gone to "Eve" along with the selection, as F2 edits the focused
            // row.
            Key(VK_F2);
            EXPECT_EQ(Text(::GetFocus()), u"Eve");
            ::DestroyWindow(control);
        }
    }
    Open(0, [this] { Sort(); });
    // Control adds to the selection: "Zoe" was selected while it was edited and stays so at its
    // new place.
    Click(Middle(2), VK_CONTROL);
    EXPECT_EQ(SelectedNames(), (Names{u"Eve", u"Zoe"}));
}

TEST_F(SortedListTest, AClickIsForThePressedRowAlsoWhereTheRowsAreSortedMeanwhile) {
    // The number says how often the parent hears of it: once for a click, twice for the right
    // button with its menu, and twice for a double click, whose first click counts too.
    const std::pair<std::function<void()>, std::size_t> clicks[] = {
        {[this] { Click(Middle(2)); }, 1},
        {[this] { user::Click(control, Middle(2), desktop::MouseButton::Right); }, 2},
        {[this] { user::DoubleClick(control, Middle(2)); }, 2},
    };
    for (const auto& [click, count] : clicks) {
        // The rows are sorted by a message from the queue, not inside the notice, so the click is
        // still told to the parent. It must name "Eve", wherever that row is by then.
        Open(0, [this] { ::PostMessage(::GetParent(control), WM_APP, 0, 0); });
        click();
        EXPECT_EQ(Column(), (Names{u"Bob", u"Eve", u"New", u"New", u"Tom", u"Zoe"}));
        EXPECT_EQ(SelectedNames(), Names{u"Eve"});
        EXPECT_EQ(acts, Names(count, u"Eve"));
        ::DestroyWindow(control);
    }
    // The one of several selected rows that is pressed stays the only one.
    Open(0, [this] { ::PostMessage(::GetParent(control), WM_APP, 0, 0); });
    LVITEM selected{};
    selected.state = selected.stateMask = LVIS_SELECTED;
    // Adds "Eve" to the selected "Ann". A press on one of several selected rows settles the
    // selection on release, by which time the rows have been sorted.
    Send(LVM_SETITEMSTATE, 2, reinterpret_cast<LPARAM>(&selected));
    Click(Middle(2));
    EXPECT_EQ(SelectedNames(), Names{u"Eve"});
}

TEST_F(SortedListTest, WhereThePressedRowHasGoneNothingIsSelectedInItsPlace) {
    // "Eve" is missing when the rows come back, and "New" has moved up to row 2 under the mouse.
    // Neither a selection nor a click may fall to it.
    Open(0, [this] {
        std::erase(names, u"Eve");
        Refill();
    });
    user::DoubleClick(control, Middle(2));
    EXPECT_EQ(SelectedNames(), Names{});
    EXPECT_EQ(acts, Names{});
    // No edit is open any more, so arrange does not run and this is an ordinary click on "New".
    Click(Middle(2));
    EXPECT_EQ(SelectedNames(), Names{u"New"});

    // Nor does the next key mean the row that he has named.
    ::DestroyWindow(control);
    Open(0, [this] { Send(LVM_DELETEITEM, 2); });
    Click(Middle(2));
    EXPECT_EQ(SelectedNames(), Names{});
}

TEST_F(SortedListTest, WhatGetsOtherTextsInItsPlaceIsPressedAsBefore) {
    // Changes each text but no place, so a search for the old text of the pressed row finds
    // nothing.
    const auto number = [this] {
        for (std::u16string& name : names) {
            name += u'.';
        }
    };
    // In the third case row 3 becomes "Old" while row 4 is still "New". A search for the former
    // text would end at row 4, but row 3 was pressed and must stay the one.
    const std::pair<WPARAM, std::function<void()>> cases[] = {
        {0, number}, {2, number}, {3, [this] { names[3] = u"Old"; }},  // another one looks as it did
    };
    for (const DWORD style : {DWORD{0}, LVS_OWNERDATA}) {
        for (const auto& [row, change] : cases) {
            Open(style, [&] {
                change();
                Refill();
            });
            // Sixty pixels further right is past the first column of 50, away from the label where
            // the field for row 0 is open. With LVS_EX_FULLROWSELECT it still counts as the row.
            user::DoubleClick(control, CPoint(Middle(row)) + CSize(60, 0));
            EXPECT_EQ(SelectedNames(), Names{names[row]});
            EXPECT_EQ(acts, Names(2, names[row]));
            ::DestroyWindow(control);
        }
    }
}

TEST_F(ListViewTest, AFittingColumnShowsItsTextsWholeAtEachScale) {
    // Integer arithmetic turns these into 96, 120, 144, 168 and 192. The last would stay in force,
    // so 96 is set again after the loop.
    for (const int percent : {100, 125, 150, 175, 200}) {
        ::SetScreenResolution(96 * percent / 100);
        // Two columns, because LVSCW_AUTOSIZE_USEHEADER stretches the last column over the
        // remaining width instead of fitting it.
        MakeList(0, 2);
        const auto header = reinterpret_cast<HWND>(Send(LVM_GETHEADER));
        HDITEM mark{};
        mark.mask = HDI_FORMAT;
        // The sort arrow needs room beside the title, which a fitting width has to include.
        mark.fmt = HDF_STRING | HDF_SORTUP;
        ::SendMessage(header, HDM_SETITEM, 0, reinterpret_cast<LPARAM>(&mark));
        Add(u"1 PM");
        for (const auto& [window, fitting] : {std::pair{control, LVSCW_AUTOSIZE}, {header, LVSCW_AUTOSIZE_USEHEADER}}) {
            // Sets a width, paints and returns the pixels of a strip at the left of the column. If
            // text is cut short at the fitted width, its pixels differ from those at 150, where
            // there is room to spare.
            const auto draw = [&](int width) {
                Send(LVM_SETCOLUMNWIDTH, 0, MAKELPARAM(width, 0));
                ::UpdateWindow(window);
                const HDC context = ::GetDC(window);
                std::vector<COLORREF> pixels;
                RECT row{LVIR_BOUNDS, 0, 0, 0};
                Send(LVM_GETITEMRECT, 0, reinterpret_cast<LPARAM>(&row));
                // The header starts at its own top, while the cells start below it in the list.
                const LONG top = window == header ? 0 : row.top;
                for (int x = 0; x < 30 * percent / 100; ++x) {
                    for (LONG y = top + 2; y < top + 14; ++y) {
                        pixels.push_back(::GetPixel(context, x, static_cast<int>(y)));
                    }
                }
                ::ReleaseDC(window, context);
                return pixels;
            };
            const std::vector<COLORREF> fitted = draw(fitting);
            EXPECT_EQ(fitted, draw(150)) << percent;
        }
        ::DestroyWindow(control);
    }
    ::SetScreenResolution(96);
}

TEST_F(ListViewTest, CustomDrawReachesCells) {
    std::vector<DWORD> stages;
    answer = [&](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        // The message is checked first, as lParam points to a notice for WM_NOTIFY alone.
        if (message != WM_NOTIFY || reinterpret_cast<const NMHDR*>(lParam)->code != static_cast<UINT>(NM_CUSTOMDRAW)) {
            return 0;
        }
        auto& draw = *reinterpret_cast<NMLVCUSTOMDRAW*>(lParam);
        stages.push_back(draw.nmcd.dwDrawStage);
        if (draw.nmcd.dwDrawStage == (CDDS_ITEMPREPAINT | CDDS_SUBITEM)) {
            draw.clrTextBk = RGB(1, 2, 3);
            return CDRF_DODEFAULT;
        }
        // CDRF_NOTIFYITEMDRAW has the same value as CDRF_NOTIFYSUBITEMDRAW. At the first stage
        // this answer asks to hear of the rows, and for a row it asks to hear of the cells.
        return CDRF_NOTIFYITEMDRAW;
    };
    MakeList(0, 2);
    Fill({u"a"});
    ::UpdateWindow(control);
    // The first painting is left out, so the stages that follow belong to the one row redrawn by
    // LVM_UPDATE: the list, the row, then its two cells.
    stages.clear();
    Send(LVM_UPDATE, 0);
    ::UpdateWindow(control);
    constexpr DWORD kCell = CDDS_ITEMPREPAINT | CDDS_SUBITEM;
    EXPECT_EQ(stages, (std::vector<DWORD>{CDDS_PREPAINT, CDDS_ITEMPREPAINT, kCell, kCell}));
    const HDC context = ::GetDC(control);
    // At 45 the first column, 50 wide, is past its short text, so the pixel shows the background
    // that the parent set for the cell.
    EXPECT_EQ(::GetPixel(context, 45, Middle(0).y), RGB(1, 2, 3));
    ::ReleaseDC(control, context);
}

}  // namespace
