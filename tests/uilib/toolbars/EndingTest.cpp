// Toolbars and menus whose owner removes them in the middle of what the program itself has called.

#include "tests/uilib/foundation/RemovingOwner.h"
#include "tests/uilib/toolbars/Frame.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/toolbars/controls/ToolbarComboBoxButton.h"

namespace {

HMENU NewMenu() {
    const HMENU menu = ::CreatePopupMenu();
    ::AppendMenu(menu, MF_STRING, ID_NEW, u"&New");
    ::AppendMenu(menu, MF_STRING, ID_OPEN, u"&Open");
    return menu;
}

struct Scene {
    Scene() {
        owner.Create(nullptr, u"Owner", WS_OVERLAPPEDWINDOW, CRect(20, 20, 620, 420));
        bar->Create(&owner);
        bar->InsertButton(std::make_unique<CZavuToolbarButton>(ID_NEW, -1, u"New"));
        menu = static_cast<CZavuToolbarMenuButton*>(bar->GetButton(
            bar->InsertButton(std::make_unique<CZavuToolbarMenuButton>(ID_OPEN, NewMenu(), -1, u"Menu"))));
        box = static_cast<CZavuToolbarComboBoxButton*>(
            bar->GetButton(bar->InsertButton(std::make_unique<CZavuToolbarComboBoxButton>(ID_CUT, -1, CBS_DROPDOWN))));
        box->AddItem(u"One");
        bar->RecalcLayout();
        owner.ShowWindow(SW_SHOW);
        owner.SetActiveWindow();
        user::Pump();
    }
    ~Scene() {
        CZavuPopupMenus::CloseActiveMenu();
        bar.reset();
        owner.DestroyWindow();
        user::Pump();
    }
    void Remove() { bar.reset(); }

    Recording<CFrameWnd> owner;
    std::unique_ptr<CZavuToolBar> bar = std::make_unique<CZavuToolBar>();
    CZavuToolbarMenuButton* menu = nullptr;
    CZavuToolbarComboBoxButton* box = nullptr;
};

struct SceneWithOpenMenu : Scene {
    SceneWithOpenMenu() {
        bar->InsertButton(std::make_unique<CZavuToolbarMenuButton>(ID_COPY, NewMenu(), -1, u"Next"));
        bar->RecalcLayout();
        bar->DropDownMenu(menu);
    }
};

TEST(ToolBarEndingTest, TheOwnerMayRemoveItWhateverTheProgramCalls) {
    CWinApp program{u"Toolbars"};
    RemoveAtEachMessage<Scene>({
        [](Scene& scene) {
            constexpr UINT kCommands[] = {ID_NEW, ID_OPEN};
            scene.bar->SetButtons(kCommands, 2);
        },
        [](Scene& scene) { scene.bar->DropDownMenu(scene.menu); },
        [](Scene& scene) { scene.box->OpenList(); },
        [](Scene& scene) { scene.box->OnClick(scene.bar.get()); },
        [](Scene& scene) { scene.bar->OnUpdateCmdUI(&scene.owner, TRUE); },
    });
    RemoveAtEachMessage<SceneWithOpenMenu>({
        [](SceneWithOpenMenu& scene) { scene.bar->ChangeHotButton(scene.bar->CommandToIndex(ID_COPY)); },
        [](SceneWithOpenMenu& scene) { scene.bar->Deactivate(); },
    });
}

struct MenuScene {
    MenuScene() {
        owner.Create(nullptr, u"Owner", WS_OVERLAPPEDWINDOW, CRect(20, 20, 620, 420));
        owner.ShowWindow(SW_SHOW);
        owner.SetActiveWindow();
        popup->Create(&owner, 100, 100, NewMenu());
        user::Pump();
    }
    ~MenuScene() {
        owner.DestroyWindow();
        user::Pump();
    }
    void Remove() {
        if (popup) {
            popup->DestroyWindow();
        }
    }

    Recording<CFrameWnd> owner;
    CZavuWeakPtr<CZavuPopupMenu> popup = new CZavuPopupMenu;
};

TEST(PopupMenuEndingTest, TheOwnerMayCloseItWhateverTheProgramCalls) {
    CWinApp program{u"Menus"};
    RemoveAtEachMessage<MenuScene>({
        [](MenuScene& scene) {
            CMenu other;
            other.Attach(NewMenu());
            scene.popup->GetMenuBar()->ImportFromMenu(other.m_hMenu);
        },
        [](MenuScene& scene) { scene.popup->GetMenuBar()->InvokeCommand(ID_NEW, scene.popup->GetMenuItem(0)); },
        [](MenuScene&) { CZavuPopupMenus::ProcessClick(CPoint(500, 400)); },
        [](MenuScene& scene) {
            scene.owner.Invalidate();
            CZavuPopupMenu::UpdateAllShadows();
        },
    });
}

}  // namespace
