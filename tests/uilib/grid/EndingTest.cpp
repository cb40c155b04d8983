// Grids whose owner removes them in the middle of what the program itself has called.

#include "platform/app/dialogs/FindReplaceDialog.h"
#include "tests/uilib/foundation/RemovingOwner.h"
#include "tests/uilib/grid/GridFixture.h"

namespace {

struct Scene {
    Scene() {
        grid->Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 300, 120), &owner, 8);
        grid->EnableFilterBar();
        Fill(*grid, 9, 4, 150);
        owner.SetActiveWindow();
        grid->SetFocus();
        grid->SetCurSel(Id(1, 1));
        user::Pump();
    }
    void Remove() { grid.reset(); }

    ListeningOwner owner;
    std::unique_ptr<CZavuGridCtrl> grid = std::make_unique<WillingGrid>();
};

/// Whatever ends the edit tells the owner of a new text.
struct SceneWithEditor : Scene {
    SceneWithEditor() {
        grid->EditItem(grid->GetCurSel());
        grid->GetCurSelItem()->GetInPlaceEdit()->SetWindowText(u"typed");
    }
};

TEST(GridEndingTest, TheOwnerMayRemoveItWhateverTheProgramCalls) {
    RemoveAtEachMessage<Scene>({
        [](Scene& scene) { scene.grid->SetCurSel(Id(2, 2)); },
        [](Scene& scene) { scene.grid->SelectAll(); },
        [](Scene& scene) {
            scene.grid->SelectRange({1, 1, 2, 2});
        },
        [](Scene& scene) { scene.grid->NavigateByFlags(CZavuGridKeyboard::GoDown); },
        [](Scene& scene) { scene.grid->RemoveRow(scene.grid->GetRow(1)); },
        [](Scene& scene) { scene.grid->InsertGroupByColumn(0, 1); },
        [](Scene& scene) { scene.grid->ApplyColumnFilter(1, u"b1"); },
        [](Scene& scene) { scene.grid->Find(u"c3", FR_DOWN); },
        [](Scene& scene) { scene.grid->OpenFindDialog(); },
        [](Scene& scene) { scene.grid->ShowColumnChooser(); },
        [](Scene& scene) { scene.grid->GetItem(Id(1, 1))->OnEdit(nullptr); },
        [](Scene& scene) { scene.grid->EditItem(scene.grid->GetCurSel()); },
        [](Scene& scene) {
            scene.grid->ClearRange({1, 1, 2, 2});
        },
        [](Scene& scene) { scene.grid->ClearSelectedItems(FALSE); },
        [](Scene& scene) {
            scene.grid->Copy();
            scene.grid->Paste();
        },
        [](Scene& scene) { scene.grid->DestroyWindow(); },
    });
    RemoveAtEachMessage<SceneWithEditor>({
        [](SceneWithEditor& scene) { scene.grid->PressCurrentItemButton(CPoint()); },
        [](SceneWithEditor& scene) { scene.grid->EnableVirtualMode(); },
        [](SceneWithEditor& scene) { scene.grid->SetDefaultSettings(); },
    });
}

/// Calls the program once, in the middle of an operation.
class HookedGrid : public CZavuGridCtrl {
public:
    void GetGroupCaption(CString& caption, int column, CZavuGridItem* item) const override {
        CZavuGridCtrl::GetGroupCaption(caption, column, item);
        Call();
    }
    void OnEndInplaceEdit(CZavuGridItem* item) override {
        CZavuGridCtrl::OnEndInplaceEdit(item);
        Call();
    }

    mutable std::function<void()> hook;

private:
    void Call() const {
        if (const auto once = std::exchange(hook, nullptr)) {
            once();
        }
    }
};

TEST(GridEndingTest, ADerivedGridMayRemoveRowsOrItselfWhereverItIsAsked) {
    using Grid = std::unique_ptr<HookedGrid>;
    constexpr void (*kCalls[])(CZavuGridCtrl&) = {
        [](CZavuGridCtrl& grid) { grid.InsertGroupByColumn(0, 1); },
        [](CZavuGridCtrl& grid) { grid.RemoveRow(grid.GetCurSel()); },
        [](CZavuGridCtrl& grid) {
            grid.RemoveRows({grid.GetCurSel(), grid.GetRow(3)});
        },
        [](CZavuGridCtrl& grid) { grid.GetCurSelItem()->SetValue(_variant_t(u"new")); },
        [](CZavuGridCtrl& grid) { grid.GetCurSelItem()->EmptyValue(); },
    };
    constexpr void (*kRemovals[])(Grid&) = {
        [](Grid& grid) { grid.reset(); },
        [](Grid& grid) { grid->RemoveAllRows(); },
        [](Grid& grid) { grid->RemoveRow(grid->GetAllRows()[1]); },
    };
    for (const auto& call : kCalls) {
        for (const auto remove : kRemovals) {
            SCOPED_TRACE(testing::Message() << "call " << &call - kCalls);
            ListeningOwner owner;
            Grid grid = std::make_unique<HookedGrid>();
            grid->Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 300, 300), &owner, 8);
            Fill(*grid, 5, 2);
            grid->SetCurSel(Id(1, 0));
            grid->EditItem(grid->GetCurSel());
            grid->hook = [&] { remove(grid); };
            call(*grid);
            user::Pump();
            if (grid) {
                EXPECT_FALSE(grid->hook) << "it was not asked";
                // Each row that is left has a heading if there are any.
                const int rows = grid->GetRowCount();
                EXPECT_EQ(grid->GetRowCount(TRUE), grid->IsGroupedByColumns() ? 2 * rows : rows);
                EXPECT_EQ(static_cast<int>(grid->GetDisplayRows().size()), grid->GetRowCount(TRUE));
            }
        }
    }
}

}  // namespace
