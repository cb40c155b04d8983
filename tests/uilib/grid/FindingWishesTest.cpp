// Who looks for a text in a grid is led from match to match in the order in which they read what they see.

#include <set>

#include "platform/app/dialogs/FindReplaceDialog.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/grid/GridFixture.h"

namespace {

using Dialog = CFindReplaceDialog;
using Request = ZAVU_GRID_FIND_PARAM;

// Some differ only in case, also beyond ASCII, and some contain others, as teapot and steam
// contain tea. So the choices for case and whole words change what is found.
constexpr LPCTSTR kWords[] = {u"tea", u"Tea", u"teapot", u"rum", u"RUM", u"steam", u"x", u"Öl", u"öl"};

// Holds a simple model of the search next to the real one. Reset and Arrange build a random grid,
// Read lists its cells as they are seen, and NextMatch picks the expected match from that list
// with IsMatch. FillIn and GoOn work the dialog as a person would, and DoSomethingElse disturbs
// the grid or the focus between two matches. Cells are compared under the names that Known gives
// them, so that merged cells and headings count once.
class FindingWishes : public FixtureOf<WillingGrid> {
protected:
    static constexpr int kColumns = 4;
    // Stands in place of a column number for the heading of a group. No item belongs to it, so its
    // text comes from the row.
    static constexpr int kHeading = -1;

    // The tests fill this by position, so the order of the fields matters. The dialog test uses
    // the first four; the last two are passed to Find directly.
    struct Search {
        CString text;
        bool goesDown = true;
        bool wantsCase = false;
        bool wantsWord = false;
        bool wantsWhole = false;
        bool goesByColumns = false;
    };

    // ---- the grid ----

    static CString MakeText(user::Wish& wish) {
        CString text;
        // Gives texts such as "tea, RUM/x", or an empty one when no word is drawn.
        for (int words = wish.Number(0, 3); words > 0; --words) {
            text += (text.IsEmpty() ? u"" : wish.Pick({u" ", u", ", u"/"})) + CString(wish.Pick(kWords));
        }
        return text;
    }
    void Reset(user::Wish& wish) {
        // The filter works with a pointer to the set of hidden rows, which Arrange empties and
        // fills again. It is switched off before that.
        grid.EnableFilter(FALSE);
        grid.RemoveAllColumns();
        grid.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        Fill(grid, 0, kColumns, wish.Pick({120, 200}));
        for (int rows = wish.Number(1, 20); rows > 0; --rows) {
            CZavuGridRow* const row = AddRow(grid, {});
            for (int column = 0; column < kColumns; ++column) {
                row->GetItem(column)->SetValue(_variant_t(MakeText(wish)));
            }
        }
        // Some rows lie in the one above them.
        for (int place = 1; wish.Maybe() && place < grid.GetRowCount(); ++place) {
            // The folder comes from an earlier place in the list, so no row is put into itself.
            CZavuGridRow* const folder = grid.GetAllRows()[wish.Number(0, place - 1)];
            if (wish.Maybe(3)) {
                folder->AllowSubItems();
                grid.GetAllRows()[place]->SetParent(folder);
            }
        }
        for (CZavuGridRow* const row : grid.GetAllRows()) {
            // Rows inside a closed one are not shown, and Read then leaves them out.
            row->Expand(!wish.Maybe(4));
        }
        if (wish.Maybe(3)) {
            const int column = wish.Number(0, kColumns - 2);
            const int row = wish.Number(0, grid.GetRowCount() - 1);
            wish.Note("has merged cells from " + NameOf(Id(row, column)));
            // The range is left, top, right, bottom. The bottom is held to the last row: with 5
            // rows, a start in row 4 and 2 more rows still ends in row 4. It may also come out as
            // a single cell.
            grid.MergeRange({column, row, wish.Number(column, kColumns - 1),
                             std::min(row + wish.Number(0, 2), grid.GetRowCount() - 1)});
        }
        grid.AdjustLayout();
        user::Pump();
    }
    // Each change is drawn by itself, so they occur in any combination. Grouping comes last and
    // can be ruled out by the caller.
    void Arrange(user::Wish& wish, bool mayGroup = true) {
        if (wish.Maybe(3)) {
            const int column = wish.Number(0, kColumns - 1);
            wish.Note("has hidden column " + std::to_string(column));
            grid.SetColumnVisible(column, FALSE);
        }
        if (wish.Maybe(3)) {
            wish.Note("has moved columns");
            // From here on the number of a column and its place differ, which is why NextMatch
            // asks for the order.
            grid.GetColumnsInfo().SetColumnOrder(0, 2);
            grid.AdjustLayout();
        }
        if (wish.Maybe(3)) {
            const int column = wish.Number(0, kColumns - 1);
            wish.Note("has sorted by column " + std::to_string(column));
            grid.SetSortColumn(column, wish.Maybe());
        }
        if (wish.Maybe(3)) {
            wish.Note("has filtered");
            hidden.clear();
            std::ranges::copy_if(grid.GetAllRows(), std::inserter(hidden, hidden.end()),
                                 [&](const CZavuGridRow*) { return wish.Maybe(3); });
            // The callback captures nothing and gets the set through its parameter. The set is a
            // member because it has to outlive this method for as long as the filter is on.
            grid.EnableFilter(
                TRUE,
                [](const CZavuGridRow* row, LPARAM rows) -> BOOL {
                    return reinterpret_cast<const std::set<const CZavuGridRow*>*>(rows)->contains(row);
                },
                reinterpret_cast<LPARAM>(&hidden));
        }
        if (mayGroup && wish.Maybe(3)) {
            const int column = wish.Number(0, kColumns - 1);
            wish.Note("has grouped by column " + std::to_string(column));
            grid.InsertGroupByColumn(0, column);
            grid.AdjustLayout();
            // The count is asked for again in each turn, since closing a group takes its rows out
            // of the shown ones.
            for (int id = 0; id < grid.CountShownRows(); ++id) {
                if (grid.GetRow(id)->IsAutoGroup() && wish.Maybe(3)) {
                    wish.Note("has closed the group in row " + std::to_string(id));
                    grid.GetRow(id)->Expand(FALSE);
                }
            }
        }
        grid.AdjustLayout();
        user::Pump();
    }

    /// The cells as they are read. A heading is one by itself, whatever the column, and so are merged cells.
    std::vector<Id> Read() {
        std::vector<Id> cells;
        grid.ForEachRow(0, grid.CountShownRows() - 1, [&](CZavuGridRow& row) {
            for (const int column : grid.GetColumnsInfo().GetShownColumns()) {
                const Id cell(row.GetRowId(), row.IsAutoGroup() ? kHeading : column);
                // The first cell met stands for all that are the same. A heading is thus listed
                // once and not once per column, and a merged range under the first of its cells
                // that is read.
                if (std::ranges::none_of(cells, [&](Id other) { return IsSameCell(other, cell); })) {
                    cells.push_back(cell);
                }
            }
            return true;
        });
        return cells;
    }
    // Two different cells are the same if both are merged and their ranges are equal. A heading
    // has no item and is equal only to itself.
    bool IsSameCell(Id first, Id second) {
        CZavuGridRange merged;
        CZavuGridRange other;
        const auto isMerged = [this](Id id, CZavuGridRange& range) {
            return grid.GetItem(id) && grid.GetItem(id)->GetMergedRange(range);
        };
        return first == second || (isMerged(first, merged) && isMerged(second, other) && merged == other);
    }
    /// By the name that it is read under.
    Id Known(Id cell) {
        // Gives the name that Read uses, so that results can be compared. If rows 3 and 4 are
        // merged over columns 1 and 2, in their usual order, 4/2 becomes 3/1. A cell that is not
        // seen keeps its own name.
        const CZavuGridRow* const row = grid.GetRow(cell.m_nRow);
        if (row && row->IsAutoGroup()) {
            return Id(cell.m_nRow, kHeading);
        }
        const std::vector<Id> cells = Read();
        const auto found = std::ranges::find_if(cells, [&](Id other) { return IsSameCell(other, cell); });
        return found == cells.end() ? cell : *found;
    }
    Id Current() { return Known(grid.GetCurSelItemID()); }
    CString TextOf(Id cell) {
        return cell.m_nColumn == kHeading ? grid.GetRow(cell.m_nRow)->GetName() : grid.GetItem(cell)->FormatItem();
    }
    static std::string NameOf(Id cell) { return std::to_string(cell.m_nRow) + "/" + std::to_string(cell.m_nColumn); }
    bool IsMatch(user::Wish& wish, Id cell, const Search& search) {
        CString text = TextOf(cell);
        CString wanted = search.text;
        // Both sides are lowered, so only their letters are compared and not their case.
        if (!search.wantsCase) {
            text = wish.InSmallLetters(text);
            wanted = wish.InSmallLetters(wanted);
        }
        // Separators become blanks and both texts get a blank at each end, so a plain search finds
        // whole words only. "tea, rum" becomes " tea  rum " and contains " tea "; "steam/x"
        // becomes " steam x " and does not.
        if (search.wantsWord) {
            for (CString* const words : {&text, &wanted}) {
                words->Replace(u',', u' ');
                words->Replace(u'/', u' ');
                words->Replace(u':', u' ');
                *words = u" " + *words + u" ";
            }
        }
        return search.wantsWhole ? text == wanted : text.Find(wanted) >= 0;
    }
    /// Null: there is none until the end.
    Id NextMatch(user::Wish& wish, Id from, const Search& search) {
        // Pairs are compared by their first number, then by the second, so swapping them changes
        // the search from rows to columns. If column 2 is shown first, the cell 5/2 has the place
        // (5, 0) by rows and (0, 5) by columns.
        const auto placeOf = [&](Id cell) {
            const int position = grid.GetColumnsInfo().IndexToOrder(cell.m_nColumn);
            return search.goesByColumns ? std::pair(position, cell.m_nRow) : std::pair(cell.m_nRow, position);
        };
        // A whole row is behind who has selected it. What a filter hides has its place all the same.
        const std::pair<int, int> start =
            from.m_nColumn < 0 && search.goesDown ? std::pair(from.m_nRow, kColumns) : placeOf(from);
        std::vector<Id> cells = Read();
        // Sorted in the direction of the search, so that the next cell is further on in the list
        // whether one looks up or down.
        std::ranges::sort(cells, [&](Id first, Id second) {
            return search.goesDown ? placeOf(first) < placeOf(second) : placeOf(second) < placeOf(first);
        });
        // Compares places instead of looking for the start itself, which may be hidden and missing
        // from the list.
        auto cell = std::ranges::find_if(
            cells, [&](Id id) { return search.goesDown ? start < placeOf(id) : placeOf(id) < start; });
        // Behind the last cell comes the first one.
        cell = cell == cells.end() ? cells.begin() : cell;
        // The search goes on to the end of the list and no further. It begins again at the first
        // cell only if nothing lies behind the start; from the middle, matches that lie before the
        // start give a null Id.
        cell = std::find_if(cell, cells.end(), [&](Id id) { return IsMatch(wish, id, search); });
        return cell == cells.end() ? Id() : *cell;
    }

    // ---- the dialog ----

    CWnd* Field(int id) { return CWnd::GetActiveWindow()->GetDlgItem(id); }
    // Acts only if the box differs from what is wanted, because a box may still be ticked from an
    // earlier search and another press would turn it round.
    void Tick(user::Wish& wish, int id, int letter, bool wanted) {
        if ((Field(id)->SendMessage(BM_GETCHECK) == BST_CHECKED) != wanted) {
            wish.Maybe() ? wish.Keys({VK_MENU, letter}) : wish.Click(*Field(id), CPoint(8, 8), "a box");
        }
    }
    void FillIn(user::Wish& wish, const Search& search) {
        wish.Note(std::string("looks ") + (search.goesDown ? "down" : "up") + (search.wantsCase ? ", with case" : "") +
                      (search.wantsWord ? ", whole words" : "") + " for",
                  search.text);
        wish.Enter(*Field(Dialog::kFindText), search.text);
        Tick(wish, Dialog::kMatchCase, 'C', search.wantsCase);
        Tick(wish, Dialog::kWholeWord, 'W', search.wantsWord);
        Tick(wish, Dialog::kUp, 'U', !search.goesDown);
        Tick(wish, Dialog::kDown, 'D', search.goesDown);
    }

    // ---- between two matches ----

    /// The dialog may lie over it.
    bool IsSeen(CPoint point) {
        grid.ClientToScreen(&point);
        return ::WindowFromPoint(point) == grid.m_hWnd;
    }
    // Any active window other than the owner counts as the dialog. Field relies on the same and
    // looks for its controls in the active window.
    bool HasDialog() { return CWnd::GetActiveWindow() != &owner; }
    void ReturnToDialog(user::Wish& wish) {
        if (HasDialog()) {
            return;
        }
        // By the program's command.
        grid.OpenFindDialog();
        user::Pump();
        wish.Note("chooses Find");
    }
    // Asks for the next match in one of four ways. Without an active dialog the grid gets the
    // registered find message directly; otherwise it is Return, Alt+F or a click on the button.
    void GoOn(user::Wish& wish) {
        if (!HasDialog()) {
            wish.Note("chooses Find Next");
            grid.SendMessage(::RegisterWindowMessage(FINDMSGSTRING));
            user::Pump();
        } else if (wish.Maybe()) {
            wish.Keys({VK_RETURN});
        } else if (wish.Maybe()) {
            wish.Keys({VK_MENU, 'F'});
        } else {
            wish.Click(*Field(IDOK), user::MiddleOf(*Field(IDOK)), "Find Next");
        }
    }
    // Does one thing that may change the texts, the order of rows, the selection or the active
    // window. The test has to work out its expectation anew after it.
    void DoSomethingElse(user::Wish& wish) {
        const Id now = Current();
        const CZavuGridItem* const item = grid.GetItem(now);
        // A heading has no item, so its rectangle stays empty and the typing below is skipped.
        const CRect cell = item ? item->GetCellRect() : CRect();
        switch (wish.Number(1, 4)) {
            case 1:
                // Without the dialog, the next search goes through the message in GoOn.
                if (HasDialog()) {
                    wish.Keys({VK_ESCAPE});
                    grid.SetFocus();
                    user::Pump();
                } else {
                    ReturnToDialog(wish);
                }
                break;
            case 2:
                // Stored or not yet.
                if (!cell.IsRectEmpty() && IsSeen(cell.CenterPoint())) {
                    wish.Click(grid, cell.CenterPoint(), "the cell");
                    // The text may itself contain what is looked for, so matches can appear or
                    // vanish.
                    wish.Type(wish.Pick({u"rum, tea", u"Steam", u"x"}));
                    if (wish.Maybe()) {
                        wish.Keys({VK_RETURN});
                    }
                }
                break;
            case 3:
                // A caption that the dialog covers is left alone, as the click would not reach the
                // grid.
                if (const CPoint caption = Header(grid.GetColumnsInfo().GetFirstVisibleColumn()).CenterPoint();
                    IsSeen(caption)) {
                    wish.Click(grid, caption, "a caption");
                }
                break;
            default:
                // The keys must reach the grid, so the owner is made active first. The dialog is
                // not closed here.
                owner.SetActiveWindow();
                grid.SetFocus();
                wish.Keys({wish.Pick({VK_DOWN, VK_UP, VK_END, VK_HOME, VK_RIGHT})});
        }
        // True when a window inside the grid has the focus, as with an open cell, not when the
        // grid itself has it. Going back to the dialog then leaves the typed text unstored until
        // the search.
        if (grid.IsChild(CWnd::GetFocus()) && wish.Maybe()) {
            ReturnToDialog(wish);
        }
    }

    // Rows for which the filter callback answers TRUE. Arrange fills it before the filter is
    // switched on.
    std::set<const CZavuGridRow*> hidden;
};

TEST_F(FindingWishes, TheNextMatchIsTheNextOneThatIsSeen) {
    user::TryWishes([&](user::Wish& wish) {
        Reset(wish);
        Arrange(wish);
        // Filter and closed rows may leave nothing to be in.
        if (Read().empty()) {
            return;
        }
        owner.SetActiveWindow();
        grid.SetFocus();
        // Who comes to a heading by keys is in some column of it.
        Id start = wish.Pick(Read());
        start.m_nColumn =
            start.m_nColumn == kHeading ? wish.Pick(grid.GetColumnsInfo().GetShownColumns()) : start.m_nColumn;
        grid.SetCurSel(start);
        wish.Note("is in " + NameOf(start));
        // The pieces such as "ea" or "a, r" lie inside words or across two of them, so they are
        // found in plain searches but seldom as whole words.
        const Search search{
            wish.Maybe(4) ? CString(wish.Pick({u"ea", u"l", u"pot", u"a, r"})) : CString(wish.Pick(kWords)),
            !wish.Maybe(3), wish.Maybe(3), wish.Maybe(3)};
        ReturnToDialog(wish);
        FillIn(wish, search);
        for (int times = wish.Number(1, 5); times > 0; --times) {
            // The row itself is remembered and not its number. If the search first stores an open
            // text and the grid sorts again, the number would point to another row.
            const CZavuGridRow* const row = grid.GetCurSel();
            const int column = grid.GetCurSelItemID().m_nColumn;
            owner.heard.clear();
            GoOn(wish);
            // A text that was stored only now may have moved its row.
            const Id from = row ? Known(Id(row->GetCurrentId(), column)) : Id();
            // Worked out after the search, because the text stored by it already counts.
            const Id wanted = NextMatch(wish, from, search);
            // Without a match the selection has to stay where it was.
            EXPECT_EQ(NameOf(Current()), NameOf(wanted.IsNull() ? from : wanted))
                << "from " << NameOf(from) << ", at \"" << ToUtf8(TextOf(Current())) << '"';
            // The owner is told once per search, whether or not there was a match; the list was
            // emptied just before.
            EXPECT_EQ(owner.Count(ROVA_GRID_FIND_RESULT), 1);
            if (!wanted.IsNull() && wanted.m_nColumn != kHeading) {
                CRect cell = grid.GetItem(wanted)->GetRect();
                cell.DeflateRect(1, 1);  // but for its lines
                // The part of the cell inside the list equals the cell only if none of it is cut
                // off.
                EXPECT_EQ(cell & grid.GetListRect(), cell) << NameOf(wanted) << " is in view";
            }
            if (wish.Maybe(3)) {
                DoSomethingElse(wish);
            }
        }
        grid.CloseFindDialog();
        user::Pump();
        grid.EndEdit(GridEndEdit::Cancelled, FALSE);
    });
}

// A program may offer more than the dialog does.
TEST_F(FindingWishes, WholeTextsAreFoundAlsoFromColumnToColumn) {
    user::TryWishes([&](user::Wish& wish) {
        Reset(wish);
        // Without groups, so that each cell read here has a column of its own.
        Arrange(wish, false);
        const std::vector<Id> cells = Read();
        if (cells.empty()) {
            return;
        }
        grid.SetCurSel(wish.Pick(cells));
        Search search{MakeText(wish), !wish.Maybe(3), wish.Maybe(3), false, wish.Maybe(), wish.Maybe()};
        // An empty draw is replaced, so that there is something to look for.
        search.text = search.text.IsEmpty() ? CString(u"x") : search.text;
        wish.Note("is in " + NameOf(Current()));
        wish.Note(std::string("looks ") + (search.goesDown ? "down" : "up") + (search.wantsCase ? ", with case" : "") +
                      (search.wantsWhole ? ", whole texts" : "") + (search.goesByColumns ? ", by columns" : "") +
                      " for",
                  search.text);
        for (int times = wish.Number(1, 5); times > 0; --times) {
            const Id from = Current();
            // No cell is being edited here, so the expectation can be worked out before the
            // search.
            const Id wanted = NextMatch(wish, from, search);
            const DWORD scope = (search.wantsWhole ? DWORD{Request::WholeText} : 0) |
                                (search.goesByColumns ? DWORD{Request::ByColumns} : 0);
            const BOOL isFound =
                grid.Find(search.text, (search.goesDown ? FR_DOWN : 0) | (search.wantsCase ? FR_MATCHCASE : 0),
                          scope | Request::InItems);
            // The answer of Find must agree with the model, besides the selection checked below.
            EXPECT_EQ(isFound != FALSE, !wanted.IsNull());
            EXPECT_EQ(NameOf(Current()), NameOf(wanted.IsNull() ? from : wanted)) << "from " << NameOf(from);
        }
    });
}

}  // namespace
