// The columns that somebody wants to see stand in the order that they want, and the column chooser lists the others.

#include <numeric>
#include <set>

#include "tests/hands/Wishes.h"
#include "tests/uilib/grid/GridFixture.h"
#include "uilib/grid/columns/GridColumnChooser.h"

namespace {

using Columns = std::vector<int>;

// Several names are the beginning of another or part only after some letters: "Net" and "Net
// price", "New York" and "Newark". Finding one by typing or by its text has to tell them apart.
// The number of columns follows from this list.
constexpr LPCTSTR kNames[] = {u"Net", u"Net price", u"Town", u"New York", u"Newark", u"Date"};
constexpr int kColumns = std::size(kNames);
// Six columns of this width take 780 pixels, six of the usual 60 take 360, so wishes differ in how
// much has to be scrolled.
constexpr int kWidest = 130;
/// Beside a caption's end its column is made wider.
constexpr int kEdge = 4;

// The shown columns are brought into the wanted order from left to right, by drags in the header
// or by the chooser. Before each drag the helpers scroll until its ends can be reached, and each
// drag may first be called off, which must change nothing. The cells of one row are tracked on the
// side to see that contents travel with their columns.
class ChooserWishes : public FixtureOf<CZavuGridCtrl> {
protected:
    ChooserWishes() {
        Fill(grid, 3, kColumns, 60);
        for (int column = 0; column < kColumns; ++column) {
            grid.GetColumnsInfo().GetColumn(column)->m_strName = kNames[column];
        }
    }

    // Refers to the grid's own list, which changes with each drag; whoever needs the earlier state
    // or changes columns in a loop has to take a copy.
    const Columns& Seen() { return grid.GetColumnsInfo().GetShownColumns(); }
    CZavuGridColumnListBox& List() { return grid.GetColumnChooser()->GetList(); }
    static std::string NameOf(int column) { return ToUtf8(CString(kNames[column])); }

    void Reset(user::Wish& wish) {
        grid.ShowColumnChooser(FALSE);
        grid.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        // All columns are shown and put in their natural order before the next loop hides any, so
        // nothing of the last arrangement is left.
        for (int column = 0; column < kColumns; ++column) {
            grid.SetColumnVisible(column, TRUE);
            grid.GetColumnsInfo().SetColumnOrder(column, column);
        }
        for (int column = 0; column < kColumns; ++column) {
            grid.SetColumnWidth(column, wish.Maybe(3) ? kWidest : 60);
            grid.SetColumnVisible(column, wish.Maybe());
        }
        // Read from the grid, as an earlier wish may have written into these cells.
        for (int column = 0; column < kColumns; ++column) {
            cells[column] = grid.GetItem(Id(1, column))->FormatItem();
        }
        grid.GetColumnsInfo().SetFreezeColumns(wish.Pick({-1, -1, 1, 2}));
        grid.AdjustLayout();
        grid.ShowColumnChooser();
        // Where it covers neither the header nor an end of the scroll bar.
        grid.GetColumnChooser()->SetWindowPos(nullptr, wish.Number(30, 400), wish.Number(100, 350), 0, 0,
                                              SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
        user::Pump();
    }

    // ---- in the chooser ----

    int EntryOf(int column) { return List().FindStringExact(-1, kNames[column]); }
    // In coordinates of the list, and outside its client area for an entry that is scrolled away;
    // BringIntoView goes by that.
    CPoint PlaceOf(int entry) {
        CRect rect;
        List().GetItemRect(entry, &rect);
        return rect.CenterPoint();
    }
    void BringIntoView(user::Wish& wish, int entry) {
        CRect client;
        List().GetClientRect(&client);
        // An entry above the visible part has a negative y and needs the wheel turned up, any
        // other down.
        for (int notches = 0; notches < 9 && !client.PtInRect(PlaceOf(entry)); ++notches) {
            wish.Note("turns the wheel");
            user::Wheel(List(), client.CenterPoint(), PlaceOf(entry).y < 0 ? 1 : -1);
        }
    }
    // Only the last key takes an entry out of the list, so the index found at the start stays
    // right until then.
    void ShowByKeys(user::Wish& wish, int column) {
        const int entry = EntryOf(column);
        if (CWnd::GetFocus() != &List() || wish.Maybe(4)) {
            // Clicking another entry first leaves a way to go by typing or by arrows.
            const int clicked = wish.Maybe() ? entry : wish.Number(0, List().GetCount() - 1);
            BringIntoView(wish, clicked);
            wish.Click(List(), PlaceOf(clicked), "an entry of the chooser");
        }
        // A blank behind a name may be a part of a longer one.
        const bool isTyped = List().GetCurSel() != entry && wish.Maybe();
        if (isTyped) {
            wish.Type(wish.InSmallLetters(kNames[column]));
        }
        // Arrows make up for whatever typing has not reached; without typing they go the whole
        // way.
        for (int steps = 0; List().GetCurSel() != entry && steps < kColumns; ++steps) {
            wish.Keys({List().GetCurSel() < entry ? VK_DOWN : VK_UP});
        }
        // After typing, a blank would count as a further letter, so only Return is left.
        wish.Keys({isTyped ? VK_RETURN : wish.Pick({VK_RETURN, VK_SPACE})});
        EXPECT_TRUE(CWnd::GetFocus() == &List() || List().GetCount() == 0) << "for the next one";
    }

    // ---- in the header ----

    /// What can be seen and pressed of a caption.
    CRect SeenCaption(int column) {
        // A caption from 100 to 160 that is cut at 120 on the left gives 124 to 156; with nothing
        // left, the result is an empty rectangle.
        CRect rect = Header(column);
        rect.left = std::max<int>(rect.left, grid.GetColumnClipLeft(column));
        rect.right = std::min<int>(rect.right, grid.GetListRect().right);
        rect.DeflateRect(kEdge, 0);
        return rect.Width() > 0 ? rect : CRect();
    }
    void ScrollTo(user::Wish& wish, int column) {
        const CWnd* const bar = grid.GetScrollBarCtrl(SB_HORZ);
        // In full view a caption loses just the two edges: of 60 pixels, 52 remain. Any cut makes
        // it narrower.
        const auto isSeen = [&] { return SeenCaption(column).Width() == Header(column).Width() - 2 * kEdge; };
        if (isSeen() || !bar) {
            return;
        }
        wish.Note("scrolls to " + NameOf(column));
        CRect client;
        bar->GetClientRect(&client);
        for (int clicks = 0; !isSeen() && clicks < 60; ++clicks) {
            // A press that takes long goes on, perhaps too far.
            const bool goesOn = Header(column).right > grid.GetListRect().right;
            user::Click(*bar, CPoint(goesOn ? client.right - 5 : 5, client.CenterPoint().y));
        }
    }
    CPoint Within(user::Wish& wish, const CRect& rect) {
        EXPECT_GT(rect.Width(), 0);
        // The right side of a rectangle is no longer inside, hence the minus one. For an empty one
        // the range shrinks to its left side, and the check above reports it.
        return {wish.Number(rect.left, std::max(rect.left, rect.right - 1)), rect.CenterPoint().y};
    }
    /// A hand that has begun may think better of it. False: it has not.
    bool CallOff(user::Wish& wish, CWnd& window, CPoint from, CPoint to) {
        if (!wish.Maybe(8)) {
            return false;
        }
        const bool byButton = wish.Maybe();
        wish.Note(byButton ? "calls a drag off by the right button" : "calls a drag off by Escape");
        const user::Spot end(window, to);
        for (const desktop::EventDetail& event : hands::DragTo(user::Spot(window, from).place, end.place)) {
            user::Send(end.receiver, event);
        }
        if (byButton) {
            user::Send(end.receiver, hands::ButtonDown(end.place, desktop::MouseButton::Right));
            user::Send(end.receiver, hands::ButtonUp(end.place, desktop::MouseButton::Right));
        } else {
            user::Keys({VK_ESCAPE});
        }
        // The left button is still down after calling off, and has to come up before the next drag
        // can begin.
        user::Send(end.receiver, hands::ButtonUp(end.place));
        return true;
    }
    // The drag that counts takes place in any case, so callers can rely on it being done.
    void DragWithDoubts(user::Wish& wish, CWnd& window, CPoint from, CPoint to) {
        const Columns before = Seen();
        if (CallOff(wish, window, from, to)) {
            EXPECT_EQ(Seen(), before) << "called off";
        }
        user::Drag(window, from, to);
    }

    /// Begins to, and leaves the rest to the grid.
    void FillCell(user::Wish& wish) {
        if (Seen().empty() || !wish.Maybe(6)) {
            return;
        }
        const int column = wish.Pick(Seen());
        ScrollTo(wish, column);
        // The height is that of the row, the x that of the visible part of the caption, so the
        // click meets the cell even when its column is partly cut off.
        const CPoint cell(SeenCaption(column).CenterPoint().x, Middle(1, column).y);
        if (!SeenCaption(column).IsRectEmpty()) {
            wish.Click(grid, cell, "the cell of " + NameOf(column));
            wish.Keys({VK_CONTROL, 'A'});
            // Replaces the selected old text, and the expectation with it. The editor stays open
            // while columns are shown, moved and hidden.
            wish.Type(cells[column] = wish.Pick({u"tea", u"milk"}));
        }
    }

    // The place may be at most the number of shown columns. The test keeps to that, since the
    // wanted ones before it are already there.
    void Show(user::Wish& wish, int column, int place) {
        const int count = static_cast<int>(Seen().size());
        const int header = grid.GetHeaderRect().CenterPoint().y;
        CPoint end(wish.Number(kEdge, 500), header);
        if (count > 0) {
            // A place between two columns can be reached from both: place 2 is the right half of
            // column 1 or the left half of column 2. At place 0 only the left half of the first is
            // possible, at the end only what is right of the last one's center.
            const bool isBehind = place == count || (place > 0 && wish.Maybe());
            const int other = Seen()[place - isBehind];
            ScrollTo(wish, other);
            // The nearer half of the neighbour, or the room behind the last one.
            CRect rect = SeenCaption(other);
            // The center of the whole caption, not of its visible part, parts the two halves.
            const int center = Header(other).CenterPoint().x;
            (isBehind ? rect.left : rect.right) = isBehind ? center + 1 : center;
            end = Within(wish, rect);
            if (const int free = Header(Seen().back()).right + kEdge; place == count && free < 580 && wish.Maybe()) {
                end.x = wish.Number(free, 590);
            }
        }
        const int entry = EntryOf(column);
        BringIntoView(wish, entry);
        // A drag takes both ends in coordinates of the window where it begins, which is the list.
        grid.MapWindowPoints(&List(), &end, 1);
        wish.Note("drags " + NameOf(column) + " out of the chooser to place " + std::to_string(place));
        DragWithDoubts(wish, List(), PlaceOf(entry), end);
    }
    /// As far as can be seen at once, and then on.
    void Move(user::Wish& wish, int column, int place) {
        // One round may not get there, because the target can be out of view; each takes the
        // column as far as can be seen.
        for (int steps = 0; Seen()[place] != column && steps < kColumns; ++steps) {
            const int from = grid.GetColumnsInfo().IndexToOrder(column);
            // Points from the target back to the column. From 0 to 4 it is -1, so the neighbour
            // brought into view is 0 - (-1) = 1, and the search for a visible target goes 4, 3, 2
            // and so on, ending at the column itself at the latest.
            const int step = from < place ? -1 : 1;
            ScrollTo(wish, column);
            ScrollTo(wish, Seen()[from - step]);
            int to = place;
            while (SeenCaption(Seen()[to]).Width() < kEdge && Seen()[to] != column) {
                to += step;
            }
            wish.Note("drags " + NameOf(column) + " to place " + std::to_string(to));
            DragWithDoubts(wish, grid, Within(wish, SeenCaption(column)), Within(wish, SeenCaption(Seen()[to])));
        }
    }
    void Hide(user::Wish& wish, int column) {
        ScrollTo(wish, column);
        CRect chooser;
        grid.GetColumnChooser()->GetWindowRect(&chooser);
        grid.ScreenToClient(&chooser);
        CPoint end = chooser.CenterPoint();
        if (wish.Maybe()) {
            wish.Note("drags " + NameOf(column) + " into the chooser");
        } else {
            wish.Note("drags " + NameOf(column) + " away");
            // Drawn again until the point is outside the chooser, as dropping a column there is
            // the other case.
            do {
                end = CPoint(wish.Number(0, 590), wish.Number(60, 270));
            } while (chooser.PtInRect(end));
        }
        DragWithDoubts(wish, grid, Within(wish, SeenCaption(column)), end);
    }

    void ExpectSeen(const Columns& wanted) {
        EXPECT_EQ(Seen(), wanted);
        // Each column has to be either shown or listed, never both and never neither.
        std::set<std::string> listed;
        for (int entry = 0; entry < List().GetCount(); ++entry) {
            CString name;
            List().GetText(entry, name);
            listed.insert(ToUtf8(name));
        }
        for (int column = 0; column < kColumns; ++column) {
            const bool isSeen = std::ranges::find(wanted, column) != wanted.end();
            EXPECT_EQ(listed.contains(NameOf(column)), !isSeen) << NameOf(column);
            const CRect cell = grid.GetItem(Id(1, column))->GetRect();
            // A hidden column must not leave a cell behind, and a shown one has its cell under its
            // own caption.
            EXPECT_EQ(cell.IsRectEmpty(), !isSeen) << NameOf(column);
            EXPECT_TRUE(!isSeen || (Header(column).left <= cell.left && cell.right <= Header(column).right))
                << NameOf(column);
            // Checked for hidden columns as well, as their contents have to be kept.
            EXPECT_EQ(ToUtf8(grid.GetItem(Id(1, column))->FormatItem()), ToUtf8(cells[column])) << NameOf(column);
        }
    }

    CString cells[kColumns];  ///< of the second row
};

TEST_F(ChooserWishes, TheColumnsThatAreWantedStandInTheirOrder) {
    user::TryWishes([&](user::Wish& wish) {
        Reset(wish);
        Columns wanted(kColumns);
        std::iota(wanted.begin(), wanted.end(), 0);
        // Shuffles all columns, then the cut below keeps the first few, perhaps none.
        for (int place = kColumns - 1; place > 0; --place) {
            std::swap(wanted[place], wanted[wish.Number(0, place)]);
        }
        wanted.resize(wish.Number(0, kColumns));
        wish.Note("sees " + testing::PrintToString(Seen()) + ", wants " + testing::PrintToString(wanted));
        const auto hideOthers = [&] {
            // Works on a copy because Hide changes the list that is being walked.
            for (const int column : Columns(Seen())) {
                if (std::ranges::find(wanted, column) == wanted.end()) {
                    Hide(wish, column);
                }
            }
        };
        const bool tidiesFirst = wish.Maybe();
        if (tidiesFirst) {
            hideOthers();
        }
        // After each round the places up to this one hold the wanted columns in order, and
        // unwanted ones have moved behind. With 1, 4 shown and 4, 0 wanted, 4 goes to the front, 0
        // is shown at place 1, and 1 is hidden at the end.
        for (int place = 0; place < std::ssize(wanted); ++place) {
            const int column = wanted[place];
            FillCell(wish);
            // A column that is not listed gives -1 and is taken as shown already.
            if (EntryOf(column) >= 0) {
                wish.Maybe(3) ? ShowByKeys(wish, column) : Show(wish, column, place);
            }
            const int now = grid.GetColumnsInfo().IndexToOrder(column);
            // Move needs a place to start from, so this wish ends here if the column did not
            // appear.
            if (now < 0) {
                ADD_FAILURE() << NameOf(column) << " is still hidden";
                return;
            }
            // Needed after the keys, which choose no place, and for columns that were already
            // shown elsewhere.
            if (now != place) {
                Move(wish, column, place);
            }
        }
        // Finds nothing left to do if the others were hidden at the start.
        hideOthers();
        // Brings in a text that FillCell has left in its editor, before the cells are compared.
        grid.EndEdit(GridEndEdit::FocusLost, TRUE);
        ExpectSeen(wanted);
        // Each drag presses and releases the button on captions or near them, and none of that may
        // be taken for a click that sorts.
        EXPECT_EQ(grid.GetColumnsInfo().GetSortColumnCount(), 0) << "that was no click";
    });
}

}  // namespace
