// Panes that their frame removes in the middle of what the program itself has called.

#include <functional>
#include <utility>

#include "tests/uilib/docking/Workbench.h"
#include "tests/uilib/foundation/RemovingOwner.h"
#include "uilib/docking/tree/BarContainer.h"
#include "uilib/foundation/ScopedValue.h"

namespace {

using namespace workbench;

using Owner = Listening<Workbench>;

// Each override lets Pane do its work first and then calls Tell on the owner, the point at which
// the frame may remove this very pane. No member is touched after Tell returns, and new overrides
// should keep that order.
class HookedPane : public Pane {
public:
    explicit HookedPane(Owner& owner) : m_owner(owner) {}

    BOOL OnBeforeFloat(CRect& rect, int method) override {
        // The && skips Tell when the base refuses, and the comma discards whatever Tell yields, so
        // the result is the constant TRUE.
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
    // The body runs before the owner member is destroyed, so the panes go and the pending messages
    // are handled while the frame still exists.
    ~DockedScene() {
        owner.panes.clear();
        user::Pump();
    }
    // Resetting empties the slot without erasing it, so owner[1] still names the same pane
    // afterwards. A second call does nothing.
    void Remove() { owner.panes[0].reset(); }

    Owner owner{3};
};

struct FloatingScene : DockedScene {
    FloatingScene() { owner[0].FloatControlBar(CRect(100, 100, 300, 300)); }
};

struct TabbedScene : DockedScene {
    // The base constructor has already put the hooked pane in slot 0, so that is the pane joined
    // to pane 1 here.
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

/// A program's pane that does something when it is placed.
class PlacedPane : public Pane {
public:
    HDWP MoveBarWindow(const CRect& rect, BOOL repaint, HDWP batch) override {
        // The hook is emptied before it is called, so it runs once even if the call leads to
        // another placement of this pane. It runs ahead of the base move, while the layout is
        // still under way.
        if (const auto call = std::exchange(onPlaced, nullptr)) {
            call();
        }
        return Pane::MoveBarWindow(rect, repaint, batch);
    }

    std::function<void()> onPlaced;
};

// Works only for a docked pane: neither the default slider nor the container found is checked for
// null. FindContainer demands isLeft, but its value is not used.
CZavuSlider* LineOf(const Pane& pane) {
    BOOL isLeft = FALSE;
    return pane.GetDefaultSlider()->FindContainer(&pane, isLeft)->GetSlider();
}

TEST(PaneEndingTest, TheLineBetweenPanesMayGoWhileTheyArePlaced) {
    CWinApp program{u"Docking"};
    for (const DWORD side : kSides) {
        SCOPED_TRACE(side);
        Workbench bench(3);
        auto placed = std::make_unique<PlacedPane>();
        PlacedPane& pane = *placed;
        bench.Renew(0, std::move(placed));
        bench[2].DockNextToBar(&pane, side);
        user::Pump();
        // A weak pointer, so that the check after the layout can tell that the slider object
        // itself is gone, not just its window.
        const CZavuWeakPtr<CZavuSlider> line = LineOf(pane);
        pane.onPlaced = [&] {
            bench[2].DestroyWindow();
            line->DestroyWindow();
            // A message loop, as that of a question, takes away what is removed.
            user::Pump();
        };
        {
            // Holds back the layout during the resize, so that the panes are placed, and the hook
            // fires, in the AdjustDockingLayout call after this block.
            const CZavuScopedValue later(CZavuDockManager::bDisableRecalcLayout, TRUE);
            bench.MoveWindow(20, 20, 950, 750);
        }
        bench.AdjustDockingLayout();
        EXPECT_FALSE(line);
        // Drops bench[2], whose window the hook destroyed, so the second layout deals with the two
        // panes left.
        bench.panes.pop_back();
        bench.AdjustDockingLayout();
        EXPECT_EQ(bench.Fault(), "");
    }
}

}  // namespace
