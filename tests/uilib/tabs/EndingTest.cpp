// Tab windows and panes of tasks that their owner removes in the middle of what the program itself has called, and
// property sheets that one of their pages removes.

#include "platform/app/core/Ids.h"
#include "platform/app/dialogs/DialogFields.h"
#include "tests/hands/User.h"
#include "tests/uilib/controls/res/resource.h"
#include "tests/uilib/foundation/RemovingOwner.h"
#include "uilib/controls/dialogs/PropertyPage.h"
#include "uilib/controls/sheets/PropertySheet.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"

namespace {

class HookedTabs : public CZavuTabWnd {
public:
    explicit HookedTabs(ListeningOwner& owner) : m_owner(owner) {}

    BOOL OnRenameTab(int, CString&) override { return m_owner.Tell(), TRUE; }
    void OnChangeTabs() override { m_owner.Tell(); }

private:
    ListeningOwner& m_owner;
};

struct TabScene {
    TabScene() {
        tabs->Create(CZavuTabWnd::StyleFlat, CRect(0, 0, 300, 100), &owner, 8);
        tabs->m_bAutoDestroy = false;
        for (CWnd& page : pages) {
            page.Create(AfxRegisterWndClass(0), u"", WS_CHILD, CRect(), tabs.get(), 1);
            tabs->AddTab(&page, u"Tab");
        }
        another.Create(AfxRegisterWndClass(0), u"", WS_CHILD, CRect(), tabs.get(), 1);
        tabs->EnableInPlaceEdit(TRUE);
        user::Pump();
    }
    void Remove() { tabs.reset(); }

    ListeningOwner owner;
    CWnd pages[3];
    CWnd another;
    std::unique_ptr<CZavuTabWnd> tabs = std::make_unique<HookedTabs>(owner);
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
        [](TabScene& scene) { scene.tabs->AddTab(&scene.another, u"Tab"); },
        [](TabScene& scene) { scene.tabs->InsertTab(&scene.another, u"Tab", 0); },
        [](TabScene& scene) { scene.tabs->StartRenameTab(0); },
    });
    RemoveAtEachMessage<RenamingScene>({
        [](RenamingScene& scene) { scene.tabs->RenameTab(); },
    });
}

class PaneOwner : public Listening<CZavuFrameWnd> {
public:
    PaneOwner() {
        Create(nullptr, u"Frame", WS_OVERLAPPEDWINDOW | WS_VISIBLE, CRect(20, 20, 620, 420));
        EnableDocking(CBRS_ALIGN_ANY);
    }
    ~PaneOwner() override { DestroyWindow(); }

private:
    void PostNcDestroy() override {}
};

class HookedTasks : public CZavuTasksPane {
public:
    explicit HookedTasks(PaneOwner& owner) : m_owner(owner) {}

protected:
    void OnActivePageChanged() override { m_owner.Tell(); }
    void OnPlaceTaskWindow(HWND, int) override { m_owner.Tell(); }

private:
    PaneOwner& m_owner;
};

struct TasksScene {
    TasksScene() {
        pane->CreatePane(u"Tasks", &owner, CRect(0, 0, 200, 300), TRUE, 500, WS_CHILD | WS_VISIBLE | CBRS_LEFT);
        pane->EnableDocking(CBRS_ALIGN_ANY);
        owner.DockControlBar(pane.get());
        owner.RecalcLayout();
        pane->AddPage(u"Other");
        pane->AddGroup(0, u"Group");
        pane->AddTask(0, u"Task", -1, 1000);
        child.Create(AfxRegisterWndClass(0), u"", WS_CHILD, CRect(), pane.get(), 1);
        pane->AddWindow(0, child, 20);
        user::Pump();
    }
    ~TasksScene() {
        pane.reset();
        user::Pump();
    }
    void Remove() { pane.reset(); }

    PaneOwner owner;
    CWnd child;
    std::unique_ptr<HookedTasks> pane = std::make_unique<HookedTasks>(owner);
};

TEST(TasksPaneEndingTest, TheOwnerMayRemoveItWhateverTheProgramCalls) {
    CWinApp program{u"Panes"};
    RemoveAtEachMessage<TasksScene>({
        [](TasksScene& scene) { scene.pane->SetActivePage(1); },
        [](TasksScene& scene) { scene.pane->ToggleGroup(scene.pane->GetGroup(0)); },
        [](TasksScene& scene) {
            scene.pane->AddTask(0, u"Task", -1, 1001);
            scene.pane->UpdateWindow();
        },
        [](TasksScene& scene) { scene.pane->AddGroup(0, u"Group"); },
        [](TasksScene& scene) { scene.pane->SelectNextItem(); },
    });
}

TEST(TasksPaneEndingTest, TasksAndGroupsMayComeAndGoWhileTheirWindowsArePlaced) {
    CWinApp program{u"Panes"};
    constexpr void (*kChanges[])(CZavuTasksPane&) = {
        [](CZavuTasksPane& pane) { pane.RemoveTask(0, 0); },
        [](CZavuTasksPane& pane) { pane.RemoveTask(0, 1); },
        [](CZavuTasksPane& pane) { pane.RemoveGroup(0); },
        [](CZavuTasksPane& pane) {
            for (UINT task = 0; task < 20; ++task) {
                pane.AddTask(0, u"Task", -1, 1100 + task);
            }
        },
    };
    constexpr void (*kCalls[])(CZavuTasksPane&) = {
        [](CZavuTasksPane& pane) { pane.RecalcLayout(TRUE); },
        [](CZavuTasksPane& pane) { pane.AddTask(0, u"Task", -1, 1001); },
        [](CZavuTasksPane& pane) { pane.AddGroup(0, u"Group"); },
        [](CZavuTasksPane& pane) { pane.ToggleGroup(pane.GetGroup(0)); },
        [](CZavuTasksPane& pane) { pane.RemoveTask(0, 0); },
        [](CZavuTasksPane& pane) { pane.RemoveGroup(0); },
        [](CZavuTasksPane& pane) { pane.SetActivePage(1); },
    };
    for (const auto change : kChanges) {
        for (const auto& call : kCalls) {
            SCOPED_TRACE(testing::Message() << "call " << &call - kCalls);
            StopAtEachMessage([&](const auto& isTheOne) {
                TasksScene scene;
                scene.pane->EnableAnimation(FALSE);
                Listening<CWnd> second;
                second.Create(AfxRegisterWndClass(0), u"", WS_CHILD, CRect(), scene.pane.get(), 2);
                scene.pane->AddWindow(0, second, 20);
                const auto act = [&](UINT, WPARAM) {
                    if (isTheOne()) {
                        change(*scene.pane);
                    }
                };
                scene.owner.onMessage = second.onMessage = act;
                call(*scene.pane);
                scene.owner.onMessage = second.onMessage = nullptr;
                int group = 0;
                int task = 0;
                const bool isListed = scene.pane->FindTaskByWindow(second, group, task) != FALSE;
                EXPECT_TRUE(isListed || !second.IsWindowVisible()) << "the window of a task that is gone";
                const auto placeOfSecond = [&second] {
                    CRect place;
                    second.GetWindowRect(&place);
                    return place;
                };
                const CRect place = placeOfSecond();
                scene.pane->RecalcLayout(TRUE);
                EXPECT_TRUE(place == placeOfSecond()) << "it was told a place that is no longer its own";
            });
        }
    }
}

/// Hears of whatever the pages hear.
struct PagesOwner {
    std::function<void(UINT, WPARAM)> onMessage;
};

class Page : public CZavuPropertyPage {
public:
    explicit Page(PagesOwner& owner) : CZavuPropertyPage(IDD_FIRST), m_owner(owner) {}

    void DoDataExchange(CDataExchange* exchange) override {
        Tell();
        DDX_Text(exchange, IDC_NAME, m_name);
    }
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
    CString m_name;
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

    SilentProgram program;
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

/// Makes a sheet again and again, which closes itself in answer to another one of its messages each time.
template <class Sheet>
void CloseItselfAtEachMessage(bool isWizard) {
    const int tried = StopAtEachMessage([isWizard](const auto& isTheOne) {
        PagesOwner owner;
        Page first(owner);
        Page second(owner);
        Listening<Sheet> sheet(u"Sheet");
        sheet.AddPage(&first);
        sheet.AddPage(&second);
        if (isWizard) {
            sheet.SetWizardMode();
        }
        owner.onMessage = sheet.onMessage = [&](UINT, WPARAM) {
            if (isTheOne()) {
                sheet.DestroyWindow();
            }
        };
        sheet.Create();
        sheet.SetActivePage(1);
        owner.onMessage = sheet.onMessage = nullptr;
    });
    EXPECT_GT(tried, 1);
}

TEST(PropertySheetEndingTest, ItMayCloseItselfWhileItIsMade) {
    const SilentProgram program;
    for (const bool isWizard : {false, true}) {
        CloseItselfAtEachMessage<CPropertySheet>(isWizard);
        CloseItselfAtEachMessage<CZavuPropertySheet>(isWizard);
    }
}

}  // namespace
