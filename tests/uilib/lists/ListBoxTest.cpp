/*
 * Drives the library's list boxes with keys, mouse and accessibility calls, and compares three
 * things: the state of the rows, the notices that reach the parent, and the overridable calls. The
 * parent is a host window that collects notification codes and can run a function at each command.
 * Most tests of the plain box share one arrangement, in which captions and a separator surround
 * two ordinary rows; the check lists are made within their tests. Where only the looks matter,
 * pictures of the window are compared pixel by pixel.
 */
#include <gmock/gmock.h>

#include "tests/uilib/lists/ListsHost.h"
#include "uilib/controls/lists/CheckListBox.h"
#include "uilib/controls/lists/ExCheckList.h"

namespace {

using testing::ElementsAre;

constexpr DWORD kStyle = WS_CHILD | WS_VISIBLE | LBS_NOTIFY | LBS_NOINTEGRALHEIGHT | LBS_HASSTRINGS;
const CRect kPlace(0, 0, 200, 280);

// Gives a point at the middle height of a row. In a box 200 wide the default lies on the text, 8
// on the check box and 195 on the pin.
CPoint In(const CListBox& box, int row, int x = 100) {
    CRect rect;
    box.GetItemRect(row, &rect);
    return {x, rect.CenterPoint().y};
}

// Keeps the overridable calls as texts in the order in which they come, so that a test can compare
// kind, row and order at once.
class HookedBox : public CZavuListBox {
public:
    void OnClickPin(int index) override { calls.push_back("pin " + std::to_string(index)); }
    void OnClickItem(int index) override { calls.push_back("item " + std::to_string(index)); }
    BOOL OnReturnKey() override { return calls.push_back("return"), TRUE; }
    std::vector<std::string> calls;
};

class ListBox : public testing::Test {
protected:
    /// caption, a, separator, b, caption
    void Fill(DWORD style) {
        box.Create(kStyle | style, kPlace, &host, 1);
        box.AddGroupCaption(u"First");
        box.AddString(u"a");
        box.AddSeparatorRow();
        box.AddString(u"b");
        box.AddGroupCaption(u"Last");
        // The keys that the tests press go to the window with the focus.
        box.SetFocus();
    }

    ListsHost host;
    HookedBox box;
};

TEST_F(ListBox, KeysPassOverCaptionsAndTheParentHearsOnlyOfRows) {
    Fill(LBS_OWNERDRAWVARIABLE);
    EXPECT_EQ(box.GetItemHeight(2), 10);
    // A caption is 10 pixels higher than an ordinary row, and a separator is 10 high in total.
    EXPECT_EQ(box.GetItemHeight(0), box.GetItemHeight(1) + 10);
    std::vector<int> heard;
    host.onCommand = [&] { heard.push_back(box.GetCurSel()); };
    // The ordinary rows are 1 and 3. Home passes over the caption in row 0, Down from 1 passes
    // over the separator in row 2, and a second Down stays on 3, as only a caption follows.
    const std::pair<int, int> steps[] = {{VK_HOME, 1}, {VK_DOWN, 3}, {VK_DOWN, 3}, {VK_UP, 1}, {VK_UP, 1}, {VK_END, 3}};
    for (const auto& [key, row] : steps) {
        user::Keys({key});
        EXPECT_EQ(box.GetCurSel(), row) << key;
    }
    // Six keys but four notices: the second Down and the second Up leave the selection where it
    // is, and the parent hears nothing of them.
    EXPECT_THAT(heard, ElementsAre(1, 3, 1, 3));
    user::Keys({VK_RETURN});
    EXPECT_THAT(box.calls, ElementsAre("return"));
}

TEST_F(ListBox, AClickCountsWhereItBeganAndEnded) {
    Fill(0);
    box.ShowPins();
    // Neither a caption nor the empty space below the last row can be selected, and the parent is
    // not told of such a click.
    user::Click(box, In(box, 0));
    user::Click(box, CPoint(100, 270));
    EXPECT_EQ(box.GetCurSel(), -1);
    EXPECT_TRUE(host.codes.empty());
    user::Click(box, In(box, 1));
    user::Click(box, In(box, 3, 195));
    user::Press(box, In(box, 1));
    user::Release(box, In(box, 3));
    box.EnableItem(1, FALSE);
    user::Click(box, In(box, 1, 195));
    // Four gestures make three calls. A click on a pin is reported as such and not as a click on
    // its row, and the press on row 1 that is released over row 3 does not count for row 3.
    EXPECT_THAT(box.calls, ElementsAre("item 1", "pin 3", "item 1"));
}

TEST_F(ListBox, ScreenReadersReachWhatTheMouseReaches) {
    Fill(0);
    IAccessible* object = nullptr;
    ASSERT_EQ(::AccessibleObjectFromWindow(box, OBJID_CLIENT, &object), S_OK);
    // Accessibility numbers the rows from 1, as 0 stands for the list itself: act(1) means the
    // caption in row 0 and has no effect, act(2) means row 1.
    const auto act = [&](LONG item) { return object->accDoDefaultAction(_variant_t(item)); };
    act(1);
    act(2);
    EXPECT_EQ(box.GetCurSel(), 1);
    act(4);
    EXPECT_EQ(box.GetCurSel(), 3);
    EXPECT_THAT(box.calls, ElementsAre("item 1", "item 3"));
    EXPECT_THAT(host.codes, ElementsAre(LBN_SELCHANGE, LBN_SELCHANGE));
    _variant_t focus;
    EXPECT_EQ(object->get_accFocus(&focus), S_OK);
    EXPECT_EQ(focus.lVal, 4);
    // AccessibleObjectFromWindow hands over a reference that the caller has to give back.
    object->Release();
}

TEST_F(ListBox, ItsOwnerHearsOfAPinAndScrollingLeavesNoTraces) {
    struct Owner : ListsHost {
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
            if (message == ROVA_ON_CLICK_LISTBOX_PIN) {
                pins.emplace_back(static_cast<int>(wParam), static_cast<int>(lParam));
            }
            return ListsHost::WindowProc(message, wParam, lParam);
        }
        std::vector<std::pair<int, int>> pins;
    } owner;
    CZavuListBox list;
    list.ShowPins();
    list.Create(kStyle | WS_VSCROLL, CRect(0, 0, 200, 100), &owner, 5);
    for (int row = 0; row < 30; ++row) {
        list.AddString(CString(static_cast<WCHAR>(u'a' + row % 26)));
    }
    CRect first;
    list.GetItemRect(2, &first);
    CRect client;
    list.GetClientRect(&client);
    user::Click(list, CPoint(client.right - 6, first.CenterPoint().y));
    // The message carries the number of the control, 5, and the row, 2.
    EXPECT_THAT(owner.pins, ElementsAre(std::pair(5, 2)));
    list.SendMessage(WM_VSCROLL, SB_PAGEDOWN);
    user::Pump();
    EXPECT_GT(list.GetTopIndex(), 0);
    // Scrolling may move pixels that are already drawn. If the picture is the same after a full
    // redraw, nothing stale was left behind.
    const auto seen = SeenOf(list);
    list.RedrawWindow();
    EXPECT_EQ(SeenOf(list), seen);
}

TEST_F(ListBox, APressThatIsCancelledCountsForNothing) {
    Fill(0);
    user::Press(box, In(box, 1));
    // Windows sends this when something else, such as a dialog, takes over the mouse. The press
    // has to be forgotten and the capture released, so that the release finds nothing to finish.
    box.SendMessage(WM_CANCELMODE);
    user::Release(box, In(box, 1));
    EXPECT_TRUE(box.calls.empty());
    EXPECT_EQ(::GetCapture(), nullptr);
}

TEST_F(ListBox, TabStopsPlaceWhatFollowsATab) {
    box.Create(kStyle | LBS_USETABSTOPS, kPlace, &host, 1);
    box.AddString(u"i\ti");
    // Finds the right edge of the second letter: the last pixel on the middle line of the row that
    // differs from the background, for which the picture's last pixel, below the only row, serves.
    const auto secondLetter = [this](int stop) {
        box.SetTabStops(1, &stop);
        const auto pixels = PixelsOf(box);
        const int row = In(box, 0).y;
        int last = 0;
        for (int x = 0; x < kPlace.right; ++x) {
            last = pixels[static_cast<std::size_t>(row * kPlace.right + x)] != pixels.back() ? x : last;
        }
        return last;
    };
    const int first = secondLetter(30);
    const int second = secondLetter(60);
    EXPECT_GT(second, first + 40);
    // Equal steps of the stop, 30 to 60 to 90, have to move the letter equally far; one pixel is
    // left for rounding.
    EXPECT_NEAR(secondLetter(90) - second, second - first, 1);
}

TEST_F(ListBox, MarksMoveWithTheirRows) {
    Fill(LBS_OWNERDRAWVARIABLE);
    box.SetItemImage(3, 7);
    box.SetItemPinned(3);
    // Image and pin must not use up the item data, which belongs to the program.
    EXPECT_EQ(box.GetItemData(3), 0U);
    box.SetItemData(3, 42);
    // The rows are now new, First, a, separator, b, Last. Deleting row 2 twice removes a and the
    // separator, so b ends up in row 2 and the captions in rows 1 and 3.
    box.InsertString(0, u"new");
    EXPECT_EQ(box.GetItemHeight(0), box.GetItemHeight(2));
    box.DeleteString(2);
    box.DeleteString(2);
    EXPECT_FALSE(box.IsCaptionItem(0));
    EXPECT_TRUE(box.IsCaptionItem(1) && box.IsCaptionItem(3));
    EXPECT_TRUE(box.GetItemImage(2) == 7 && box.IsItemPinned(2) && box.GetItemData(2) == 42);
    // There is no row 9. After the reset new rows start without marks, although row 1 was a
    // caption before.
    box.SetItemImage(9, 1);
    box.ResetContent();
    box.AddString(u"x");
    box.AddString(u"y");
    EXPECT_FALSE(box.IsCaptionItem(1));
    EXPECT_EQ(box.GetRowDescription(1), nullptr);
}

TEST_F(ListBox, WithoutSelectionNothingIsMarkedOrHit) {
    Fill(LBS_NOSEL);
    // The picture before the click is the measure: with LBS_NOSEL a click may not change a single
    // pixel.
    const auto plain = PixelsOf(box);
    user::Click(box, In(box, 1));
    EXPECT_EQ(box.HitTest(In(box, 1)), -1);
    EXPECT_EQ(PixelsOf(box), plain);
}

TEST_F(ListBox, TheParentMayEndItInTheMiddleOfAClick) {
    auto checks = std::make_unique<CZavuCheckListBox>();
    checks->Create(kStyle, kPlace, &host, 1);
    checks->AddString(u"a");
    // The list is destroyed while it is still telling its parent about the press, so its handler
    // may not touch its members after that.
    host.onCommand = [&] { checks.reset(); };
    user::Press(*checks, In(*checks, 0, 8));
    EXPECT_FALSE(checks);
}

TEST_F(ListBox, ADoubleClickLeavesADisabledRowAlone) {
    CZavuCheckListBox checks;
    checks.Create(kStyle | LBS_MULTIPLESEL, kPlace, &host, 2);
    for (const LPCTSTR text : {u"a", u"b"}) {
        checks.AddString(text);
    }
    checks.EnableItem(0, FALSE);
    for (const int row : {0, 1}) {
        host.codes.clear();
        user::DoubleClick(checks, In(checks, row));
        // Gives 0 notices for the disabled row 0 and 2 for row 1, where each of the two presses
        // switches the selection, on and then off.
        EXPECT_EQ(std::ranges::count(host.codes, LBN_SELCHANGE), 2 * row);
        EXPECT_EQ(checks.GetSel(row), 0) << "on and off";
    }
}

TEST_F(ListBox, ChecksGoRoundByTheirKind) {
    // The three values are the check after a click into the box, after Space, and after ActOnItem
    // together with a click on the text. A two-state box goes from 2 to 0, a three-state one from
    // 1 through 2 to 0, and BS_3STATE leaves the change to the program.
    const struct {
        int kind;
        int start;
        std::vector<int> checks;
    } cases[] = {{BS_AUTOCHECKBOX, 0, {1, 0, 1}},
                 {BS_AUTOCHECKBOX, 2, {0, 1, 0}},
                 {BS_AUTO3STATE, 0, {1, 2, 0}},
                 {BS_3STATE, 2, {2, 2, 2}}};
    for (const auto& each : cases) {
        CZavuCheckListBox checks;
        checks.m_nCheckKind = each.kind;
        checks.Create(kStyle, kPlace, &host, 2);
        checks.SetCheck(checks.AddString(u"a"), each.start);
        host.codes.clear();
        std::vector<int> seen;
        user::Click(checks, In(checks, 0, 8));
        seen.push_back(checks.GetCheck(0));
        {
            // The block ends the holding of Space before the next action.
            const user::HeldKey blank(VK_SPACE);
            user::Send(::GetActiveWindow(), hands::KeyDown(VK_SPACE, true));
        }
        seen.push_back(checks.GetCheck(0));
        checks.ActOnItem(0);
        user::Click(checks, In(checks, 0));
        seen.push_back(checks.GetCheck(0));
        EXPECT_EQ(seen, each.checks) << each.kind;
        // ActOnItem and the click on the text make only one change between them, so three are
        // reported and not four.
        EXPECT_EQ(std::ranges::count(host.codes, CLBN_CHKCHANGE), each.kind == BS_3STATE ? 0 : 3);
        // Only 1 is reported as checked; the undetermined state 2 is not.
        EXPECT_EQ((checks.DescribeItem(0).state & STATE_SYSTEM_CHECKED) != 0, seen.back() == 1);
    }
}

TEST_F(ListBox, ACheckSpreadsOverTheSelectionButNotToDisabledRows) {
    CZavuCheckListBox checks;
    checks.Create(kStyle | LBS_EXTENDEDSEL, kPlace, &host, 2);
    for (const LPCTSTR text : {u"a", u"b", u"c", u"d"}) {
        checks.AddString(text);
    }
    checks.EnableItem(1, FALSE);
    checks.SelItemRange(TRUE, 0, 2);
    // Row 1 is disabled though it lies within the selection, so a click on its box changes
    // nothing. The click on row 2 then checks 0 and 2 and passes over row 1.
    user::Click(checks, In(checks, 1, 8));
    EXPECT_EQ(checks.GetCheckCount(), 0);
    user::Click(checks, In(checks, 2, 8));
    checks.SetCheck(3, 2);
    EXPECT_TRUE(checks.GetCheck(0) == 1 && checks.GetCheck(1) == 0 && checks.GetCheck(2) == 1);
    // The undetermined row 3 is counted with the two checked ones.
    EXPECT_EQ(checks.GetCheckCount(), 3);
}

TEST_F(ListBox, ALockedCheckStaysAlsoInASortedList) {
    CZavuExCheckList list;
    list.Create(kStyle | LBS_SORT, kPlace, &host, 2);
    // The lock is set while m is row 0. Adding a moves m to row 1, and the lock has to go with it
    // instead of staying on the row number.
    list.SetItemCheckable(list.AddString(u"m"), FALSE);
    list.AddString(u"a");
    user::Click(list, In(list, 1, 8));
    list.SetCurSel(1);
    user::Keys({VK_SPACE});
    user::Click(list, In(list, 0, 8));
    EXPECT_TRUE(list.GetCheck(0) == 1 && list.GetCheck(1) == 0);
    // With two rows, index 2 is just past the end and is refused with an exception.
    EXPECT_THROW(list.IsItemCheckable(2), CInvalidArgException);
}

}  // namespace
