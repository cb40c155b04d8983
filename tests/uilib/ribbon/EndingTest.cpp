// Ribbons whose owner removes them in the middle of what the program itself has called.

#include "tests/uilib/foundation/RemovingOwner.h"
#include "tests/uilib/ribbon/Ribbon.h"
#include "uilib/ribbon/edits/RibbonEdit.h"

namespace {

struct Scene {
    Scene() {
        owner.Create(nullptr, u"Owner", WS_OVERLAPPEDWINDOW, CRect(20, 20, 820, 620));
        ribbon->Create(&owner);
        owner.AddControlBar(ribbon.get());
        CZavuRibbonPanel& panel = *ribbon->AddCategory(u"Home")->AddPanel(u"Panel");
        menu = panel.AddNew<CZavuRibbonButton>(1001, u"Menu");
        menu->AddSubItem(std::make_unique<CZavuRibbonButton>(1002, u"Item"));
        edit = panel.AddNew<CZavuRibbonEdit>(1003, 80, u"Edit");
        ribbon->AddCategory(u"More");
        ribbon->AddContextCategory(u"Context", u"Tools", kContext, 1);
        owner.ShowWindow(SW_SHOW);
        owner.SetActiveWindow();
        owner.RecalcLayout();
        user::Pump();
    }
    ~Scene() {
        ribbon.reset();
        owner.DestroyWindow();
        user::Pump();
    }
    void Remove() { ribbon.reset(); }

    static constexpr UINT kContext = 7;
    RibbonFrame owner;
    std::unique_ptr<CZavuRibbonBar> ribbon = std::make_unique<CZavuRibbonBar>();
    CZavuRibbonButton* menu = nullptr;
    CZavuRibbonEdit* edit = nullptr;
};

struct SceneWithKeyTips : Scene {
    SceneWithKeyTips() { ribbon->ShowKeyTips(nullptr, TRUE); }
};

TEST(RibbonEndingTest, TheOwnerMayRemoveItWhateverTheProgramCalls) {
    CWinApp program{u"Ribbon"};
    controls::RegisterStandardControls();
    RemoveAtEachMessage<Scene>({
        [](Scene& scene) { scene.ribbon->SetActiveCategory(scene.ribbon->GetCategory(1)); },
        [](Scene& scene) { scene.ribbon->ShowContextCategories(Scene::kContext); },
        [](Scene& scene) { scene.ribbon->AddToQuickAccessToolbar(scene.edit); },
        [](Scene& scene) { scene.ribbon->SetMinimized(TRUE); },
        [](Scene& scene) { scene.ribbon->ShowKeyTips(nullptr, TRUE); },
        [](Scene& scene) { scene.menu->OnShowPopupMenu(); },
        [](Scene& scene) { scene.edit->SetEditText(u"Text"); },
        [](Scene& scene) { scene.ribbon->SetFrameActive(FALSE); },
    });
    RemoveAtEachMessage<SceneWithKeyTips>({
        [](SceneWithKeyTips& scene) { scene.ribbon->EnableKeyTips(FALSE); },
    });
}

}  // namespace
