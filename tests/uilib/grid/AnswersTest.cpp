// What the owner of a grid does in answer to its messages: rows that go, move or change while the grid is at work.

#include <string_view>
#include <tuple>
#include <utility>

#include "tests/hands/Keyboard.h"
#include "tests/uilib/grid/GridFixture.h"
#include "uilib/grid/items/GridCheckItem.h"

using testing::ElementsAre;

namespace {

// Lets a test change the grid from inside one of its own messages, by giving On something to do.
class AnswersTest : public GridTest {
protected:
    // These functions use the test and its locals. They go first, because the grid may still send
    // messages while the base class is destroyed.
    ~AnswersTest() override {
        owner.answer = nullptr;
        owner.onNotify = nullptr;
    }

    /// Once, when the owner hears of it.
    void On(UINT message, std::function<void()> act) {
        // The answer takes itself out before it acts, so the same message, if the act causes it
        // again, doesn't start it twice. The local keeps the function alive while it runs. An
        // empty owner.answer later shows that the message has come.
        owner.answer = [this, message, act = std::move(act)](UINT heard, LPARAM) -> LRESULT {
            if (heard == message) {
                const auto answer = std::exchange(owner.answer, nullptr);
                act();
            }
            return 0;
        };
    }
    // The last row is looked up when the message comes, not when the test is written down, so it
    // can be used repeatedly.
    std::function<void()> RemoveLast() {
        return [this] { grid.RemoveRowAt(grid.GetRowCount() - 1); };
    }
    // Empty if no row is being edited.
    std::string EditedText() {
        const CZavuGridRow* row = grid.GetEditedRow();
        return row ? ToUtf8(row->GetEditedItem()->FormatItem()) : "";
    }
};

// Four times the last of the rows goes in the middle of some work, so 4 of the 8 are left at the
// end. None of them is the row in use, so the work must go on as if nothing had happened.
TEST_F(AnswersTest, WorkOnACellGoesOnWhenOtherRowsGo) {
    Fill(grid, 8, 2, 120);
    grid.SetCurSel(Id(0, 0));
    On(ROVA_GRID_ITEM_BEGININPLACEEDIT, RemoveLast());
    user::Keys({VK_F2});
    EXPECT_EQ(EditedText(), "a0");

    grid.GetEditedRow()->GetInPlaceEdit()->SetWindowText(u"new");
    On(ROVA_GRID_ITEM_CHANGED, RemoveLast());
    // The point lies in the second column, so the cell that opens next is "b1". Opening it first
    // stores "new", and that sends the message.
    const CPoint other = Middle(1, 1);
    EXPECT_TRUE(grid.EditItem(grid.GetRow(1), &other));
    EXPECT_EQ(EditedText(), "b1");
    user::Keys({VK_ESCAPE});

    CZavuGridItem* item = grid.GetItem(Id(2, 0));
    for (const LPCTSTR option : {u"apple", u"pear", u"plum"}) {
        item->AddOption(option);
    }
    item->SetValue(_variant_t(u"apple"));
    grid.SetCurSel(Id(2, 0));
    user::Keys({VK_F2});
    On(ROVA_GRID_ITEM_DBLCLICK, RemoveLast());
    // A double-click on a cell with options takes the next one, here "pear" after "apple".
    grid.GetRow(2)->OnDblClick(Middle(2, 0));
    EXPECT_EQ(item->FormatItem(), u"pear");
    user::Keys({VK_ESCAPE});

    // The item shows its button while its row is selected, and must lose it below although a row
    // goes during the change.
    EXPECT_FALSE(item->GetButtonRect().IsRectEmpty());
    owner.onNotify = [this](const NMHDR& notice) {
        if (notice.code == ZAVU_GN_BEGINSELECTION) {
            owner.onNotify = nullptr;
            RemoveLast()();
        }
    };
    grid.SetCurSel(Id(3, 0));
    EXPECT_TRUE(item->GetButtonRect().IsRectEmpty());
    EXPECT_THAT(Shown(grid), ElementsAre("new b0", "a1 b1", "pear b2", "a3 b3"));
}

TEST_F(AnswersTest, NoOtherRowIsTakenForOneThatGoesOrMoves) {
    // All three concern row 2, the one that is pressed. Sorting the second column downwards moves
    // it from place 2 to place 3 of the 6.
    const std::pair<const char*, std::function<void()>> acts[] = {
        {"removed", [this] { grid.RemoveRowAt(2); }},
        {"filtered",
         [this] {
             grid.EnableFilter(TRUE, [](const CZavuGridRow* row, LPARAM) -> BOOL { return row->GetData() == 2; });
         }},
        {"sorted", [this] { grid.SetSortColumn(1, FALSE); }}};
    for (const UINT message :
         {ROVA_GRID_ITEM_CHANGED, ROVA_GRID_SEL_CHANGED, ROVA_GRID_ITEM_BEGININPLACEEDIT, ROVA_GRID_ITEM_DBLCLICK}) {
        for (const auto& [what, act] : acts) {
            SCOPED_TRACE(testing::Message() << what << " in answer to " << message);
            // The filter and the order of the round before would otherwise also apply to the new
            // rows.
            grid.EnableFilter(FALSE);
            grid.SetSortColumn(-1);
            grid.RemoveAllColumns();
            Fill(grid, 6, 2, 120);
            for (int row = 0; row < 6; ++row) {
                // The original number stays with the row, so that it can be recognized after it
                // has moved.
                grid.GetRow(row)->SetData(static_cast<DWORD_PTR>(row));
            }
            // It may be deleted during the answer, so from then on this pointer is only compared.
            const CZavuGridRow* const wanted = grid.GetRow(2);
            const CPoint place = Middle(2, 1);
            grid.SetCurSel(Id(0, 1));
            // Two messages need preparation: a change is reported only if there is a text to end,
            // and the double-click is meant for a cell that was clicked before.
            if (message == ROVA_GRID_ITEM_CHANGED) {
                Type("new");
            } else if (message == ROVA_GRID_ITEM_DBLCLICK) {
                user::Click(grid, place);
            }
            On(message, [this, act = act] {
                act();
                // Applies the new order or filter at once, while the grid is still sending its
                // message.
                grid.AdjustLayout();
            });
            message == ROVA_GRID_ITEM_DBLCLICK ? user::DoubleClick(grid, place) : user::Click(grid, place);
            EXPECT_FALSE(owner.answer) << "it did not come";
            if (std::string_view(what) == "sorted") {
                EXPECT_EQ(grid.GetCurSel(), wanted);
            }
            Type("typed");
            user::Keys({VK_RETURN});
            // Typing may end up in the wanted row or in row 0, where the work began. The others
            // must still read "b" and their number.
            for (const CZavuGridRow* row : grid.GetAllRows()) {
                if (row != wanted && row->GetData() != 0) {
                    EXPECT_EQ(ToUtf8(row->GetItem(1)->FormatItem()), "b" + std::to_string(row->GetData()));
                }
            }
        }
    }
}

// The press ends the text in row 0, and the owner then removes rows. With row 1 gone, the pressed
// row 3 is row 2, so Control selects rows 0 and 2 of column 1, and Shift selects 0 to 2. If the
// pressed row goes itself, nothing stays selected.
TEST_F(AnswersTest, APressMeansItsRowWhateverIsHeldWithIt) {
    const auto removeOne = [this] { grid.RemoveRowAt(1); };
    const auto removeRest = [this] {
        while (grid.GetRowCount() > 3) {
            grid.RemoveRowAt(3);
        }
    };
    const std::tuple<int, std::function<void()>, std::vector<CZavuGridRange>> cases[] = {
        {VK_CONTROL, removeOne, {{1, 0, 1, 0}, {1, 2, 1, 2}}},
        {VK_SHIFT, removeOne, {{1, 0, 1, 2}}},
        {VK_PAUSE, removeRest, {}},  // so what is typed next replaces no text
    };
    for (const auto& [held, remove, selected] : cases) {
        SCOPED_TRACE(held);
        grid.RemoveAllColumns();
        Fill(grid, 6, 2, 120);
        grid.SetCurSel(Id(0, 1));
        Type("new");
        On(ROVA_GRID_ITEM_CHANGED, [this, remove = remove] {
            remove();
            grid.AdjustLayout();
        });
        user::Send(grid, hands::KeyDown(held));
        user::Click(grid, Middle(3, 1));
        user::Send(grid, hands::KeyUp(held));
        EXPECT_EQ(grid.GetSelectedRanges(), selected);
    }
}

TEST_F(AnswersTest, ACheckBoxIsSetByThePressThatEndsATextAlsoIfARowGoes) {
    // Row 0 lies above the edited one, and row 1 is the edited one itself. Either way the box
    // moves from row 4 to row 3 between the press and its effect.
    for (const int gone : {0, 1}) {
        grid.RemoveAllColumns();
        Fill(grid, 6, 2, 120);
        auto* const box = new CZavuGridCheckItem;
        grid.GetRow(4)->ReplaceItem(1, box);
        grid.SetCurSel(Id(1, 0));
        Type("new");
        On(ROVA_GRID_ITEM_CHANGED, [this, gone] { grid.RemoveRowAt(gone); });
        user::Click(grid, Middle(4, 1));
        EXPECT_TRUE(box->IsChecked()) << gone;
    }
}

TEST_F(AnswersTest, TheOwnerHearsAtOnceThatTheSelectedRowHasMoved) {
    Fill(grid, 6, 2);
    grid.SetCurSel(Id(3, 0));
    grid.RemoveRowAt(0);
    // Forgets what selecting and removing have sent, so that only the message from AdjustLayout
    // counts.
    owner.heard.clear();
    grid.AdjustLayout();
    EXPECT_EQ(owner.Count(ROVA_GRID_SEL_CHANGED), 1);
}

// Row 3 is "a3" when it is asked for. Storing "z" in the first row then sorts that row to the end
// and moves "a3" to place 2, and the selection must follow it instead of taking "a4".
TEST_F(AnswersTest, ASelectedRowIsTheWantedOneAlsoWhenTheFormerTextMovesIt) {
    Fill(grid, 6, 2, 120);
    grid.SetSortColumn(0);
    grid.AdjustLayout();
    grid.SetCurSel(Id(0, 0));
    Type("z");
    On(ROVA_GRID_ITEM_CHANGED, [this] { grid.SetSortColumn(0); });
    grid.SetCurSel(Id(3, 0));
    EXPECT_EQ(ToUtf8(grid.GetCurSelItem()->FormatItem()), "a3");
    Type("z");
    // Place 3 now holds "a4", and that is the row that goes, so the selection stays with the text
    // just typed.
    On(ROVA_GRID_ITEM_CHANGED, [this] { grid.RemoveRowAt(4); });
    grid.SetCurSel(Id(3, 0));
    EXPECT_EQ(ToUtf8(grid.GetCurSelItem()->FormatItem()), "z") << "the wanted row has gone";
}

TEST_F(AnswersTest, WhatIsTypedGoesToTheCellThatTheOwnerSelects) {
    Fill(grid, 4, 2, 120);
    grid.SetCurSel(Id(0, 0));
    // The owner moves on before the first cell opens, so the text must replace "a3" and leave "a0"
    // alone.
    On(ROVA_GRID_ITEM_BEGININPLACEEDIT, [this] { grid.SetCurSel(Id(3, 0)); });
    user::Keys({VK_F2});
    Type("typed");
    user::Keys({VK_RETURN});
    EXPECT_THAT(Shown(grid), ElementsAre("a0 b0", "a1 b1", "a2 b2", "typed b3"));
}

TEST_F(AnswersTest, AReplacedCellEndsAfterTheMessageThatItHasSent) {
    // Lies outside the item, so it can still be read after the item is deleted.
    struct Life {
        bool hasEnded = false;
        bool hasEndedEarly = false;
    } life;
    struct Chooser : CZavuGridItem {
        explicit Chooser(Life& life) : CZavuGridItem(_variant_t(u"old")), life(life) {}
        ~Chooser() override { life.hasEnded = true; }
        void DoClickButton(CPoint) override {
            // The item may be deleted inside NotifyChanged, so the reference is taken out of it
            // before. Afterwards no member may be touched.
            Life& own = life;
            SetValue(_variant_t(u"chosen"));
            NotifyChanged();
            own.hasEndedEarly = own.hasEnded;
        }
        Life& life;
    };
    Fill(grid, 2, 1, 120);
    auto* const chooser = new Chooser(life);
    chooser->SetItemFlags(CZavuGridItem::HasBrowseButton);
    grid.GetRow(0)->ReplaceItem(0, chooser);
    grid.SetCurSel(Id(0, 0));
    // Deletes the item whose method is still running, so its end has to wait until that method has
    // returned.
    On(ROVA_GRID_ITEM_CHANGED, [this] { grid.GetRow(0)->ReplaceItem(0, new CZavuGridItem(_variant_t(u"other"))); });
    user::Click(grid, chooser->GetButtonRect().CenterPoint());
    EXPECT_TRUE(life.hasEnded);
    EXPECT_FALSE(life.hasEndedEarly);
    EXPECT_EQ(owner.Count(ROVA_GRID_ITEM_CHANGED), 1);
    EXPECT_EQ(Shown(grid)[0], "other");
}

class AskingGrid : public CZavuGridCtrl {
public:
    // Stands for the question to the user: something happens while it is open, and then the answer
    // is yes. A test must set meanwhile first, since calling an empty function throws.
    BOOL ConfirmClear() override {
        meanwhile();
        return TRUE;
    }
    std::function<void()> meanwhile;
};
using QuestionTest = FixtureOf<AskingGrid>;

// A yes counts as long as the selected cell is still at its place. After a row has gone or the
// order has changed, nothing may be cleared, not even if the row is where it was: turning five
// rows round leaves "a2" in the middle.
TEST_F(QuestionTest, AYesIsForTheCellsThatTheUserSaw) {
    const std::tuple<const char*, std::function<void()>, bool> cases[] = {
        {"nothing", [] {}, true},
        {"another cell is replaced", [this] { grid.GetRow(4)->ReplaceItem(0, new CZavuGridItem); }, true},
        {"a row is added", [this] { AddRow(grid, {}); }, true},
        {"a row goes", [this] { grid.RemoveRowAt(0); }, false},
        {"sorted",
         [this] {
             grid.SetSortColumn(0, FALSE);
             grid.AdjustLayout();
         },
         false},
    };
    for (const auto& [what, meanwhile, isCleared] : cases) {
        SCOPED_TRACE(what);
        grid.RemoveAllColumns();
        grid.SetSortColumn(-1);
        Fill(grid, 5, 1);
        // Holds on to the row itself, since its place may change.
        CZavuGridRow* const selected = grid.GetRow(2);
        grid.SetCurSel(Id(2, 0));
        grid.meanwhile = meanwhile;
        EXPECT_EQ(grid.ClearSelectedItems() != FALSE, isCleared);
        EXPECT_EQ(ToUtf8(selected->GetItem(0)->FormatItem()), isCleared ? "" : "a2");
    }
}

TEST_F(QuestionTest, AVirtualGridMayGrowAndFetchRowsMeanwhile) {
    grid.InsertColumn(0, u"Number", 80);
    // Each cell gives its row number, so a cell tells where its content came from.
    grid.EnableVirtualMode(TRUE, [](ZAVU_GRID_VIRTUAL_DATA* data, LPARAM) -> BOOL {
        data->varValue = LONG{data->nRow};
        return TRUE;
    });
    // Fetching rows or adding some at the end leaves the target as it was, so the paste goes on.
    // Setting the same count again means new data, and the paste is refused.
    const std::tuple<const char*, std::function<void()>, bool> cases[] = {
        {"it fetches rows",
         [this] {
             for (int row = 0; row < 5000; ++row) {
                 grid.GetRow(row);
             }
         },
         true},
        {"it grows", [this] { grid.SetVirtualRowCount(6000); }, true},
        {"its data changes", [this] { grid.SetVirtualRowCount(5000); }, false},
    };
    for (const auto& [what, meanwhile, isPasted] : cases) {
        SCOPED_TRACE(what);
        // Also undoes the round before: the count is 5000 again, and row 2 no longer has the
        // pasted "7".
        grid.SetVirtualRowCount(5000);
        grid.SetCurSel(Id(7, 0));
        ASSERT_TRUE(grid.Copy());
        grid.SetCurSel(Id(2, 0));
        grid.meanwhile = meanwhile;
        EXPECT_EQ(grid.Paste() != FALSE, isPasted);
        // Row 7 is copied and row 2 is the target, so "7" shows that it was pasted and "2" that it
        // was not.
        EXPECT_EQ(ToUtf8(grid.GetItem(Id(2, 0))->FormatItem()), isPasted ? "7" : "2");
    }
}

}  // namespace
