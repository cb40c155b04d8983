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
    std::unique_ptr<CZavuGridCtrl> grid = std::make_unique<CZavuGridCtrl>();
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
        [](Scene& scene) { scene.grid->DestroyWindow(); },
    });
}

}  // namespace
