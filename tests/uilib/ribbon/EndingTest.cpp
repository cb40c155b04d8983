// Ribbons whose owner removes them in the middle of what the program itself has called.

#include "tests/hands/Keyboard.h"
#include "tests/uilib/foundation/RemovingOwner.h"
#include "tests/uilib/ribbon/Ribbon.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/galleries/RibbonColorButton.h"
#include "uilib/ribbon/menu/RibbonMainPanel.h"

namespace {

// Builds a frame window with a ribbon and passes lists of short calls on it to
// RemoveAtEachMessage, each list together with the kind of scene it starts from. Scene makes the
// plain ribbon, and the scenes derived from it add one step in their constructors: key tips, a
// held button, an open menu or a focused edit. The ribbon belongs to a unique_ptr that Remove
// empties, while the panel and element pointers are plain ones into its content, so they are good
// only until then. The three tests sort the calls into those of the program, the mouse and the
// keyboard.
struct Scene {
    Scene() {
        owner.Create(nullptr, u"Owner", WS_OVERLAPPEDWINDOW, CRect(20, 20, 820, 620));
        ribbon->Create(&owner);
        // The frame gets a plain pointer here. Ownership stays with the unique_ptr of the scene,
        // so that Remove can end the ribbon while the frame lives on.
        owner.AddControlBar(ribbon.get());
        ribbon->SetApplicationButton(std::make_unique<CZavuRibbonMainButton>());
        ribbon->AddMainCategory(u"Main")->AddPanel(std::make_unique<CZavuRibbonMainPanel>());
        panel = ribbon->AddCategory(u"&Home")->AddPanel(u"Panel");
        button = panel->AddNew<CZavuRibbonButton>(1000, u"Button");
        menu = panel->AddNew<CZavuRibbonButton>(1001, u"Menu");
        menu->AddSubItem(std::make_unique<CZavuRibbonButton>(1002, u"Item"));
        edit = panel->AddNew<CZavuRibbonEdit>(1003, 80, u"Edit");
        colors = panel->AddNew<CZavuRibbonColorButton>(1004, u"Colors");
        gallery = panel->AddNew<CZavuRibbonPaletteButton>(1005, u"Gallery");
        gallery->bOwnerDrawItems = TRUE;
        // The group below is made from a count and not from pictures, so the size of an item is
        // given here.
        gallery->SetItemSize(CSize(20, 20));
        gallery->AddGroup(u"", 9);
        // A second ordinary category, so that there is a tab to switch to beside Home.
        ribbon->AddCategory(u"More");
        ribbon->AddContextCategory(u"Context", u"Tools", kContext, 1);
        owner.ShowWindow(SW_SHOW);
        owner.SetActiveWindow();
        // Press and the mouse calls aim at the middle of an element's rect, so the layout has to
        // be done before a test uses the scene.
        owner.RecalcLayout();
        user::Pump();
    }
    ~Scene() {
        // The ribbon goes before the window it was created in. If Remove has run already, the
        // pointer is empty and this does nothing.
        ribbon.reset();
        owner.DestroyWindow();
        user::Pump();
    }
    // Afterwards ribbon is null and can be tested for that, but panel, button, menu, edit, colors
    // and gallery still hold their old addresses.
    void Remove() { ribbon.reset(); }

    CZavuRibbonTab& Tab(int index) const { return ribbon->GetCategory(index)->tab; }
    // Sends only the button down, straight to the handler. The point is worked out before the
    // handler starts, and the element isn't touched after that, so it may vanish during the call.
    void Press(const CZavuBaseRibbonElement& element) const {
        ribbon->OnLButtonDown(MK_LBUTTON, element.rect.CenterPoint());
    }
    /// For the next menu.
    void QueueKey(int key) const { user::Queue(owner, hands::KeyDown(key)); }

    // AddContextCategory and ShowContextCategories have to get the same number, or the context
    // category stays hidden.
    static constexpr UINT kContext = 7;
    RibbonFrame owner;
    std::unique_ptr<CZavuRibbonBar> ribbon = std::make_unique<CZavuRibbonBar>();
    CZavuRibbonPanel* panel = nullptr;
    CZavuRibbonButton* button = nullptr;
    CZavuRibbonButton* menu = nullptr;
    CZavuRibbonEdit* edit = nullptr;
    CZavuRibbonColorButton* colors = nullptr;
    CZavuRibbonPaletteButton* gallery = nullptr;
};

// The constructor of Scene runs first, so the key tips appear over a ribbon that is already
// visible and laid out.
struct SceneWithKeyTips : Scene {
    SceneWithKeyTips() { ribbon->ShowKeyTips(nullptr, TRUE); }
};

// Leaves the button held down. The calls that use this scene deliver the release, once through the
// ribbon and once through the panel.
struct SceneWithPress : Scene {
    SceneWithPress() { Press(*button); }
};

// Starts with the submenu of the Menu button open, for calls that have to close it or go past it.
struct SceneWithOpenMenu : Scene {
    SceneWithOpenMenu() { menu->OnShowPopupMenu(); }
};

/// The edit has the keyboard, and the owner hears when it loses that.
struct SceneWithTyping : Scene {
    SceneWithTyping() { edit->OnSetFocus(TRUE); }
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
        [](Scene& scene) { scene.ribbon->OnUpdateCmdUI(&scene.owner, TRUE); },
        [](Scene& scene) { scene.panel->ShowPopup(); },
        [](Scene& scene) { scene.ribbon->GetApplicationButton()->ShowMainMenu(); },
        [](Scene& scene) {
            // The first command, which changes the ribbon. Its owner hears nothing of the menu itself.
            scene.QueueKey(VK_DOWN);
            // Both keys are queued before the call, because no line here runs again until the call
            // has returned.
            scene.QueueKey(VK_RETURN);
            scene.ribbon->OnShowRibbonQATMenu(&scene.owner, 100, 100, scene.button);
        },
    });
    RemoveAtEachMessage<SceneWithKeyTips>({
        [](SceneWithKeyTips& scene) { scene.ribbon->EnableKeyTips(FALSE); },
    });
    // The edit has the focus in these cases, so clearing or hiding what it belongs to also has to
    // deal with the keyboard.
    RemoveAtEachMessage<SceneWithTyping>({
        [](SceneWithTyping& scene) { scene.panel->RemoveAll(); },
        [](SceneWithTyping& scene) { scene.panel->OnShow(FALSE); },
        [](SceneWithTyping& scene) { scene.ribbon->RemoveAllCategories(); },
    });
}

TEST(RibbonEndingTest, TheOwnerMayRemoveItWhileTheProgramPassesItTheMouse) {
    CWinApp program{u"Ribbon"};
    controls::RegisterStandardControls();
    RemoveAtEachMessage<Scene>({
        [](Scene& scene) { scene.Press(scene.Tab(1)); },
        [](Scene& scene) { scene.Press(*scene.colors); },
        [](Scene& scene) { scene.Press(*scene.ribbon->GetApplicationButton()); },
        [](Scene& scene) {
            // Escape has to be waiting before the press, since a menu opened inside Press would
            // keep this function from going on to send it.
            scene.QueueKey(VK_ESCAPE);
            scene.Press(*scene.ribbon->GetQuickAccessToolbar().arButtons.back());
        },
        [](Scene& scene) { scene.ribbon->OnMouseMove(0, scene.gallery->arIcons[1]->rect.CenterPoint()); },
        [](Scene& scene) { scene.panel->Highlight(TRUE, scene.gallery->arIcons[1]->rect.CenterPoint()); },
    });
    RemoveAtEachMessage<SceneWithPress>({
        [](SceneWithPress& scene) { scene.ribbon->OnLButtonUp(0, scene.button->rect.CenterPoint()); },
        [](SceneWithPress& scene) { scene.panel->MouseButtonUp(scene.button->rect.CenterPoint()); },
    });
    RemoveAtEachMessage<SceneWithKeyTips>({
        [](SceneWithKeyTips& scene) { scene.Press(*scene.button); },
        [](SceneWithKeyTips& scene) { scene.ribbon->OnCancelMode(); },
    });
    RemoveAtEachMessage<SceneWithOpenMenu>({
        [](SceneWithOpenMenu& scene) { scene.Press(*scene.button); },
        [](SceneWithOpenMenu& scene) { scene.button->OnLButtonDown(CPoint()); },
        [](SceneWithOpenMenu& scene) { scene.menu->SetDroppedDown(nullptr); },
    });
    RemoveAtEachMessage<SceneWithTyping>({
        [](SceneWithTyping& scene) { scene.Press(*scene.button); },
    });
}

TEST(RibbonEndingTest, TheOwnerMayRemoveItWhileTheProgramPassesItKeys) {
    CWinApp program{u"Ribbon"};
    controls::RegisterStandardControls();
    // H is the mnemonic in the caption &Home, so the letter finds a category.
    RemoveAtEachMessage<Scene>({
        [](Scene& scene) { scene.ribbon->TranslateMnemonic(u'H'); },
        [](Scene& scene) {
            scene.ribbon->TranslateFrameKey(&scene.owner, VK_MENU, 0);
            scene.ribbon->TranslateFrameKeyUp(&scene.owner, VK_MENU);
        },
        [](Scene& scene) { scene.Tab(1).OnKeyTip(FALSE); },
        [](Scene& scene) { scene.menu->OnKeyTip(FALSE); },
        [](Scene& scene) { scene.edit->OnKeyTip(FALSE); },
        [](Scene& scene) { scene.colors->OnKeyTip(FALSE); },
        [](Scene& scene) { scene.ribbon->GetApplicationButton()->OnKeyTip(FALSE); },
        [](Scene& scene) { scene.panel->SetFocused(scene.edit); },
        [](Scene& scene) {
            scene.panel->SetFocused(scene.menu);
            scene.panel->OnKey(VK_RETURN);
        },
        [](Scene& scene) {
            scene.panel->SetFocused(scene.menu);
            // SetFocused may already have ended the ribbon, and then there is no category left to
            // take the key.
            if (scene.ribbon) {
                scene.ribbon->GetCategory(0)->OnKey(VK_TAB);
            }
        },
    });
    RemoveAtEachMessage<SceneWithKeyTips>({
        [](SceneWithKeyTips& scene) { scene.ribbon->OnKeyTipChar(u'H'); },
    });
}

}  // namespace
