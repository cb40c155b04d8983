/*
 * Drives a list box through messages, keys and the mouse, and checks its answers, its selection
 * and what its parent hears. The fixture turns texts and rows into messages and back; each test
 * makes a box with the styles it needs, fills it, acts on it and reads the state again. The
 * parent's side comes from the base fixture: commands collects notification codes, and answer,
 * once set, replies for the parent. A test that replies while rows are added has to set answer
 * before that.
 */
#include "platform/controls/boxes/ListBoxMessages.h"

#include <algorithm>

#include "platform/base/text/String.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

class ListBoxTest : public ControlTest {
protected:
    void Fill(std::initializer_list<LPCTSTR> texts) {
        for (const LPCTSTR text : texts) {
            SendText(LB_ADDSTRING, 0, text);
        }
    }
    // LB_GETTEXTLEN leaves out the closing zero, but LB_GETTEXT writes it, hence one more
    // character that is dropped afterwards. The row must exist: LB_ERR (-1) would give an empty
    // buffer.
    std::u16string RowText(WPARAM row) {
        std::u16string text(static_cast<std::size_t>(Send(LB_GETTEXTLEN, row)) + 1, 0);
        SendText(LB_GETTEXT, row, text.data());
        text.pop_back();
        return text;
    }
    // Needs a box with multiple selection; for others LB_GETSELCOUNT answers LB_ERR, which is no
    // size.
    std::vector<int> Selected() {
        std::vector<int> rows(static_cast<std::size_t>(Send(LB_GETSELCOUNT)));
        Send(LB_GETSELITEMS, rows.size(), reinterpret_cast<LPARAM>(rows.data()));
        return rows;
    }
    POINT Middle(WPARAM row) {
        RECT rect;
        Send(LB_GETITEMRECT, row, reinterpret_cast<LPARAM>(&rect));
        return {rect.left + 5, (rect.top + rect.bottom) / 2};
    }
};

TEST_F(ListBoxTest, SortsFindsAndKeepsDataWithItsRow) {
    Make(u"ListBox", LBS_SORT | LBS_NOTIFY);
    Fill({u"model", u"Alpha", u"master"});
    EXPECT_EQ(RowText(0), u"Alpha");
    EXPECT_EQ(RowText(1), u"master");
    Send(LB_SETITEMDATA, 1, 42);
    Send(LB_SETCURSEL, 1);
    // "beta" lands between "Alpha" and "master", so "master" moves from row 1 to 2 and must take
    // its data and the selection along.
    EXPECT_EQ(SendText(LB_ADDSTRING, 0, u"beta"), 1);
    EXPECT_EQ(Send(LB_GETITEMDATA, 2), 42);
    EXPECT_EQ(Send(LB_GETCURSEL), 2);

    // The search begins after the given row and wraps round: after 2 comes "model" in 3, after 3
    // it is "master" in 2 again. -1 starts at the top.
    EXPECT_EQ(SendText(LB_FINDSTRING, static_cast<WPARAM>(-1), u"M"), 2);
    EXPECT_EQ(SendText(LB_FINDSTRING, 2, u"m"), 3);
    EXPECT_EQ(SendText(LB_FINDSTRING, 3, u"m"), 2);
    EXPECT_EQ(SendText(LB_FINDSTRINGEXACT, static_cast<WPARAM>(-1), u"m"), LB_ERR);
    EXPECT_EQ(SendText(LB_FINDSTRINGEXACT, static_cast<WPARAM>(-1), u"MODEL"), 3);

    // The answer is the number of rows left. Rows 0 to 2 remain, so a second call for row 3 fails.
    EXPECT_EQ(Send(LB_DELETESTRING, 2), 3);
    EXPECT_EQ(Send(LB_GETCURSEL), LB_ERR);
    EXPECT_EQ(Send(LB_DELETESTRING, 3), LB_ERR);
}

TEST_F(ListBoxTest, KeepsThousandsOfTextsInOrder) {
    Make(u"ListBox", LBS_SORT);
    std::vector<std::u16string> expected;
    const auto add = [&](unsigned number) {
        CString text;
        text.Format(u"%05u", number);
        // Five digits with leading zeros make text order the same as number order. upper_bound
        // puts a repeated number behind its equals, where the box must put it too.
        const auto place = std::ranges::upper_bound(expected, text.View());
        ASSERT_EQ(SendText(LB_ADDSTRING, 0, text), place - expected.begin());
        expected.emplace(place, text.View());
    };
    unsigned dice = 1;
    for (int count = 0; count < 3000; ++count) {
        dice = dice * 1103515245 + 12345;
        add(dice >> 16);
        if (count % 3 == 0) {
            // One deletion for three additions: 3000 added and 1000 deleted leave 2000 rows.
            const std::size_t place = dice % expected.size();
            ASSERT_EQ(Send(LB_DELETESTRING, place), std::ssize(expected) - 1);
            expected.erase(expected.begin() + static_cast<std::ptrdiff_t>(place));
        }
    }
    for (const WPARAM row : {std::size_t{0}, expected.size() - 1, std::size_t{700}, std::size_t{699}}) {
        EXPECT_EQ(RowText(row), expected[row]);
    }
    for (std::size_t row = 0; row < expected.size(); ++row) {
        ASSERT_EQ(RowText(row), expected[row]);
    }
}

TEST_F(ListBoxTest, KeysAndLettersMoveTheSelection) {
    Make(u"ListBox", LBS_NOTIFY);
    Fill({u"delta", u"alpha", u"dora", u"delight"});
    ::SetFocus(control);
    // Drops the notice of the focus. Down then selects row 0, and Up finds nothing above it, so a
    // single LBN_SELCHANGE remains.
    commands.clear();
    Key(VK_DOWN);
    EXPECT_EQ(Send(LB_GETCURSEL), 0);
    Key(VK_UP);
    EXPECT_EQ(commands, std::vector<int>{LBN_SELCHANGE});
    Key(VK_END);
    EXPECT_EQ(Send(LB_GETCURSEL), 3);
    // The same letter goes round, more letters narrow the search.
    Type(u"d");
    EXPECT_EQ(Send(LB_GETCURSEL), 0);
    Type(u"d");
    EXPECT_EQ(Send(LB_GETCURSEL), 2);
}

TEST_F(ListBoxTest, ExtendedSelectionByMouse) {
    Make(u"ListBox", LBS_NOTIFY | LBS_EXTENDEDSEL);
    Fill({u"a", u"b", u"c", u"d", u"e"});
    Click(Middle(1));
    Click(Middle(3), VK_SHIFT);
    EXPECT_EQ(Selected(), (std::vector{1, 2, 3}));
    Click(Middle(2), VK_CONTROL);
    EXPECT_EQ(Selected(), (std::vector{1, 3}));
    Click(Middle(0));
    EXPECT_EQ(Selected(), std::vector{0});
    EXPECT_EQ(commands, (std::vector{LBN_SETFOCUS, LBN_SELCHANGE, LBN_SELCHANGE, LBN_SELCHANGE, LBN_SELCHANGE}));
}

TEST_F(ListBoxTest, OwnerDrawnRowsHaveTheirOwnHeights) {
    std::vector<UINT> drawn;
    // Set before the rows are added, because the box asks for the height of each as it comes.
    // Without LBS_HASSTRINGS the lParam of LB_ADDSTRING is the row's data, here a tenth of its
    // height.
    answer = [&](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        if (message == WM_MEASUREITEM) {
            auto& item = *reinterpret_cast<MEASUREITEMSTRUCT*>(lParam);
            item.itemHeight = 10 * static_cast<UINT>(item.itemData);
            return TRUE;
        }
        if (message == WM_DRAWITEM) {
            drawn.push_back(reinterpret_cast<const DRAWITEMSTRUCT*>(lParam)->itemID);
            return TRUE;
        }
        return 0;
    };
    Make(u"ListBox", LBS_OWNERDRAWVARIABLE | WS_VSCROLL);
    for (const LPARAM height : {1, 5, 2, 4, 3}) {
        Send(LB_ADDSTRING, 0, height);
    }
    // Heights of 10, 50, 20, 40 and 30 put the tops at 0, 10, 60, 80 and 120. Row 2 has its middle
    // at 70, and 85 lies in row 3.
    EXPECT_EQ(Middle(2).y, 70);
    EXPECT_EQ(Send(LB_ITEMFROMPOINT, 0, MAKELPARAM(5, 85)), 3);
    ::UpdateWindow(control);
    EXPECT_EQ(drawn, (std::vector<UINT>{0, 1, 2, 3}));
    // The last ones fill the window from its lower end.
    Send(LB_SETTOPINDEX, 4);
    // Rows 2 to 4 take 90 pixels, and row 1 would make it 140, so row 2 is the furthest top row.
    EXPECT_EQ(Send(LB_GETTOPINDEX), 2);
}

}  // namespace
