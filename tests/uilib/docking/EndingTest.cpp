// Panes that their frame removes in the middle of what the program itself has called.

#include "tests/uilib/docking/Workbench.h"
#include "tests/uilib/foundation/RemovingOwner.h"

namespace {

using namespace workbench;

using Owner = Listening<Workbench>;

class HookedPane : public Pane {
public:
    explicit HookedPane(Owner& owner) : m_owner(owner) {}

    BOOL OnBeforeFloat(CRect& rect, int method) override {
        return Pane::OnBeforeFloat(rect, method) && (m_owner.Tell(), TRUE);
    }
    void OnAfterFloat() override { Pane::OnAfterFloat(), m_owner.Tell(); }
    BOOL OnBeforeDock(CZavuBaseControlBar** dockBar, const RECT* rect, int method) override {
        return Pane::OnBeforeDock(dockBar, rect, method) && (m_owner.Tell(), TRUE);
    }
    void OnAfterDock(CZavuBaseControlBar* dockBar, const RECT* rect, int method) override {
        Pane::OnAfterDock(dockBar, rect, method), m_owner.Tell();
    }
    void OnAfterChangeParent(CWnd* former) override { Pane::OnAfterChangeParent(former), m_owner.Tell(); }

private:
    Owner& m_owner;
};

struct DockedScene {
    DockedScene() { owner.Renew(0, std::make_unique<HookedPane>(owner)); }
    ~DockedScene() {
        owner.panes.clear();
        user::Pump();
    }
    void Remove() { owner.panes[0].reset(); }

    Owner owner{3};
};

struct FloatingScene : DockedScene {
    FloatingScene() { owner[0].FloatControlBar(CRect(100, 100, 300, 300)); }
};

struct TabbedScene : DockedScene {
    TabbedScene() { owner[0].DockToPane(&owner[1], kDockByCommand); }
};

TEST(PaneEndingTest, TheFrameMayRemoveItWhateverTheProgramCalls) {
    CWinApp program{u"Docking"};
    Pane::m_bDisableAnimation = true;
    RemoveAtEachMessage<DockedScene>({
        [](DockedScene& scene) { scene.owner[0].FloatControlBar(CRect(100, 100, 300, 300)); },
        [](DockedScene& scene) { scene.owner[0].DockToPane(&scene.owner[1], kDockByCommand); },
        [](DockedScene& scene) { scene.owner[1].DockToPane(&scene.owner[0], kDockByCommand); },
        [](DockedScene& scene) { scene.owner[0].ToggleAutoHide(); },
    });
    RemoveAtEachMessage<FloatingScene>({
        [](FloatingScene& scene) { scene.owner[0].DockToRecentContainer(); },
        [](FloatingScene& scene) { scene.owner[0].DockToFrameWindow(CBRS_ALIGN_TOP); },
        [](FloatingScene& scene) { scene.owner[0].GetParentMiniFrame()->DockToRecentSite(); },
        [](FloatingScene& scene) { scene.owner[0].DockNextToBar(&scene.owner[1], CBRS_ALIGN_TOP); },
    });
    RemoveAtEachMessage<TabbedScene>({
        [](TabbedScene& scene) { scene.owner[0].ShowControlBar(FALSE); },
    });
}

}  // namespace
