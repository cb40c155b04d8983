// Tab windows that their owner removes in the middle of what the program itself has called, and property sheets that
// one of their pages removes.

#include "platform/app/core/Ids.h"
#include "tests/uilib/controls/res/resource.h"
#include "tests/uilib/foundation/RemovingOwner.h"
#include "tests/uilib/tabs/User.h"
#include "uilib/controls/dialogs/PropertyPage.h"
#include "uilib/controls/sheets/PropertySheet.h"
#include "uilib/tabs/TabWnd.h"

namespace {

struct TabScene {
    TabScene() {
        tabs->Create(CZavuTabWnd::StyleFlat, CRect(0, 0, 300, 100), &owner, 8);
        tabs->m_bAutoDestroy = false;
        for (CWnd& page : pages) {
            page.Create(AfxRegisterWndClass(0), u"", WS_CHILD, CRect(), tabs.get(), 1);
            tabs->AddTab(&page, u"Tab");
        }
        tabs->EnableInPlaceEdit(TRUE);
        user::Pump();
    }
    void Remove() { tabs.reset(); }

    ListeningOwner owner;
    CWnd pages[3];
    std::unique_ptr<CZavuTabWnd> tabs = std::make_unique<CZavuTabWnd>();
};

struct RenamingScene : TabScene {
    RenamingScene() { tabs->StartRenameTab(0); }
};

TEST(TabEndingTest, TheOwnerMayRemoveThemWhateverTheProgramCalls) {
    RemoveAtEachMessage<TabScene>({
        [](TabScene& scene) { scene.tabs->SetActiveTab(1); },
        [](TabScene& scene) { scene.tabs->ShowTab(0, FALSE); },
        [](TabScene& scene) { scene.tabs->MoveTab(0, 2); },
        [](TabScene& scene) { scene.tabs->RemoveTab(0); },
    });
    RemoveAtEachMessage<RenamingScene>({
        [](RenamingScene& scene) { scene.tabs->RenameTab(); },
    });
}

/// Hears of whatever the pages hear.
struct PagesOwner {
    std::function<void(UINT, WPARAM)> onMessage;
};

class Page : public CZavuPropertyPage {
public:
    explicit Page(PagesOwner& owner) : CZavuPropertyPage(IDD_FIRST), m_owner(owner) {}

    BOOL OnSetActive() override { return Tell(), CZavuPropertyPage::OnSetActive(); }
    BOOL OnKillActive() override { return Tell(), TRUE; }
    BOOL OnApply() override { return Tell(), TRUE; }

private:
    void Tell(UINT message = WM_NULL, WPARAM wParam = 0) {
        if (m_owner.onMessage) {
            m_owner.onMessage(message, wParam);
        }
    }
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        Tell(message, wParam);
        return CZavuPropertyPage::WindowProc(message, wParam, lParam);
    }

    PagesOwner& m_owner;
};

struct SheetScene {
    explicit SheetScene(int effect = PTE_NONE) {
        sheet->SetLook(CZavuPropertySheet::LookTree);
        sheet->m_nEffect = effect;
        sheet->EnableVisualManagerStyle(effect != PTE_NONE);
        for (Page* const page : {&first, &second, &third}) {
            sheet->AddPage(page);
        }
        sheet->Create();
        sheet->SetActiveWindow();
        user::Pump();
    }
    ~SheetScene() {
        sheet.reset();
        user::Pump();
    }
    void Remove() { sheet.reset(); }

    PagesOwner owner;
    Page first{owner};
    Page second{owner};
    Page third{owner};
    std::unique_ptr<CZavuPropertySheet> sheet = std::make_unique<CZavuPropertySheet>(u"Sheet");
};

struct AnimatedScene : SheetScene {
    AnimatedScene() : SheetScene(PTE_STRIP) {}
};

TEST(PropertySheetEndingTest, APageMayRemoveItWhateverTheProgramCalls) {
    RemoveAtEachMessage<SheetScene>({
        [](SheetScene& scene) { scene.sheet->SetActivePage(1); },
        [](SheetScene& scene) { scene.sheet->RemovePage(0); },
        [](SheetScene& scene) { scene.sheet->SendMessage(WM_COMMAND, ID_APPLY_NOW); },
        [](SheetScene&) {
            user::Keys({VK_CONTROL, VK_TAB});
        },
    });
    RemoveAtEachMessage<AnimatedScene>({
        [](AnimatedScene& scene) { scene.sheet->SetActivePageWithEffects(2); },
    });
}

}  // namespace
