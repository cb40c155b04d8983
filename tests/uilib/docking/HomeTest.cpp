// Where bars go by themselves: beside their place when they float for the first time, and home again.

#include <array>
#include <functional>

#include "tests/uilib/docking/Workbench.h"

using namespace workbench;

namespace {

// Adds toolbars to the bench and a way to save and load them along with the layout. A restart is
// played by saving one bench, making a second with bars of the same ids, and loading into that.
class HomeTest : public Docking {
protected:
    /// At the top, one row each.
    void MakeToolBars(Workbench& owner, std::initializer_list<ToolBar*> bars, UINT id = 200) {
        // The ids count up from `id`. A second set made in the same order therefore gets the ids
        // under which the first was saved.
        for (ToolBar* bar : bars) {
            bar->Create(nullptr, WS_CHILD | WS_VISIBLE | CBRS_TOP, CRect(), &owner, id++, 0);
            bar->EnableDocking(CBRS_ALIGN_ANY);
            owner.manager.DockControlBar(bar);
        }
        user::Pump();
    }
    // The bars are saved before the manager, and Load keeps the same order. The ASSERT ends this
    // helper but not the calling test, which goes on after a failure.
    static void Save(Workbench& owner, std::initializer_list<ToolBar*> bars) {
        for (ToolBar* bar : bars) {
            bar->SaveState(kProfile);
        }
        ASSERT_TRUE(owner.manager.SaveState(kProfile));
    }
    static void Load(Workbench& owner, std::initializer_list<ToolBar*> bars) {
        for (ToolBar* bar : bars) {
            bar->LoadState(kProfile);
        }
        ASSERT_TRUE(owner.Restore());
    }
};

// The main window here is a plain dialog with no docking of its own. Laying out a toolbar in it
// must leave nothing behind that spoils a frame made later.
TEST_F(HomeTest, AToolbarInADialogLeavesTheFramesThatFollowAlone) {
    CWnd dialog;
    dialog.CreateEx(0, AfxRegisterWndClass(0), u"Log in", WS_POPUP | WS_VISIBLE, CRect(0, 0, 300, 200), nullptr, 0);
    app.m_pMainWnd = &dialog;
    ToolBar bar;
    bar.Create(nullptr, WS_CHILD | WS_VISIBLE | CBRS_TOP, CRect(0, 0, 100, 24), &dialog, 200, 0);
    bar.AdjustDockingLayout();
    // The application must not keep a pointer to the dialog, which is a local object and is
    // destroyed on the next line.
    app.m_pMainWnd = nullptr;
    dialog.DestroyWindow();
    Workbench own;
    EXPECT_EQ(own.Fault(), "");
}

// For each side, in a normal and in a mirrored frame, a toolbar and a pane are floated by a double
// click on their caption and sent back by one on the floating frame.
TEST_F(HomeTest, ABarFirstFloatsBesideItsPlace) {
    for (const DWORD exStyle : {DWORD{0}, DWORD{WS_EX_LAYOUTRTL}}) {
        Workbench own(4, exStyle);
        own.MoveWindow(100, 60, 680, 600);
        for (const DWORD side : kSides) {
            SCOPED_TRACE(testing::Message() << "mirrored " << exStyle << " side " << side);
            ToolBar toolBar;
            toolBar.Create(nullptr, WS_CHILD | WS_VISIBLE | side, CRect(), &own, 200, 0);
            toolBar.EnableDocking(side);
            Pane pane;
            pane.CreateWithSize(u"New", &own, CSize(110, 90), TRUE, 150, WS_CHILD | WS_VISIBLE | side | kTogether);
            pane.EnableDocking(CBRS_ALIGN_ANY);
            for (CZavuControlBar* const bar : std::initializer_list<CZavuControlBar*>{&toolBar, &pane}) {
                own.manager.DockControlBar(bar);
                user::Pump();
                const CRect docked = ScreenRectOf(bar);
                // Measured on the screen, so a mirrored frame must not turn left into right.
                if (side == CBRS_ALIGN_LEFT || side == CBRS_ALIGN_RIGHT) {
                    const bool isAtLeft = docked.CenterPoint().x < ScreenRectOf(&own).CenterPoint().x;
                    EXPECT_EQ(isAtLeft, side == CBRS_ALIGN_LEFT);
                }
                DoubleClickCaption(*bar);
                ASSERT_TRUE(bar->IsFloating());
                const CRect floating = ScreenRectOf(bar->GetParentMiniFrame());
                // "Beside" means no further than 60 pixels from the docked place and yet not
                // covering it, so the two checks below belong together.
                CRect reach = docked;
                reach.InflateRect(60, 60);
                EXPECT_FALSE((reach & floating).IsRectEmpty());
                EXPECT_TRUE((docked & floating).IsRectEmpty());
                // The floating frame has to stay within the main frame, with 10 pixels of
                // tolerance around it.
                CRect frame = ScreenRectOf(&own);
                frame.InflateRect(10, 10);
                EXPECT_EQ((frame & floating), floating);
                DoubleClickCaption(*bar->GetParentMiniFrame());
                EXPECT_EQ(ScreenRectOf(bar), docked);
            }
        }
    }
}

TEST_F(HomeTest, AFloatingToolbarDocksWhereItIsLetGo) {
    ToolBar bars[2];
    MakeToolBars(bench, {&bars[0], &bars[1]});
    bars[0].FloatControlBar(CRect(300, 300, 400, 350));
    // A point along the row in which bars[1] stands, 10 pixels below its top, so the dropped bar
    // should join that row and not open another.
    const CPoint strip = ScreenRectOf(&bars[1]).TopLeft() + CSize(250, 10);
    const CPoint caption = ScreenRectOf(bars[0].GetParentMiniFrame()).TopLeft() + CSize(20, 8);
    Grab(caption);
    Drop(strip);
    EXPECT_EQ(bars[0].GetParentDockBar(), bars[1].GetParentDockBar());
    EXPECT_EQ(ScreenRectOf(&bars[0]).top, ScreenRectOf(&bars[1]).top);
    EXPECT_EQ(::GetCapture(), nullptr);

    // A mere click on the caption is no drop, wherever the frame is.
    bars[0].FloatControlBar(CRect(strip - CSize(20, 8), CSize(100, 50)));
    // The frame was just placed so that this point falls on `strip`, the very spot where the drop
    // above docked the bar. Pressing and releasing there without a move must leave it floating.
    const CPoint above = ScreenRectOf(bars[0].GetParentMiniFrame()).TopLeft() + CSize(20, 8);
    Mouse(above);
    Mouse(above, desktop::MouseButton::Left, true);
    Mouse(above, desktop::MouseButton::Left, false);
    EXPECT_TRUE(bars[0].IsFloating());
}

// A toolbar can come from a row that others still hold, or from a row that vanished when it left
// and has to be opened again. Both are tried in the running frame and after a restart, the latter
// also mirrored.
TEST_F(HomeTest, AToolbarGoesHomeToItsRow) {
    const struct {
        bool sharesRow;
        bool isRestarted;
        DWORD exStyle;
    } cases[] = {{true, false, 0},
                 {false, false, 0},
                 {true, true, 0},
                 {false, true, 0},
                 {true, true, WS_EX_LAYOUTRTL},
                 {false, true, WS_EX_LAYOUTRTL}};
    for (const auto& [sharesRow, isRestarted, exStyle] : cases) {
        SCOPED_TRACE(testing::Message() << sharesRow << isRestarted << exStyle);
        Workbench owner(0, exStyle);
        ToolBar bars[4];
        MakeToolBars(owner, {&bars[0], &bars[1], &bars[2], &bars[3]});
        if (sharesRow) {
            // Puts bars[3] into the row of bars[1], on its left, so the row survives while bars[1]
            // floats.
            owner.manager.DockControlBarLeftOf(&bars[3], &bars[1]);
        }
        const CRect home = ScreenRectOf(&bars[1]);
        // The bar in the row below is checked too: it may move while bars[1] is away, but has to
        // be back in its place afterwards.
        const CRect last = ScreenRectOf(&bars[2]);
        bars[1].FloatControlBar(CRect(300, 300, 400, 350));
        std::unique_ptr<Workbench> next;
        ToolBar again[4];
        if (isRestarted) {
            // Saved while the bar floats, so the second bench has to learn its former row from the
            // profile.
            Save(owner, {&bars[0], &bars[1], &bars[2], &bars[3]});
            next = std::make_unique<Workbench>(0, exStyle);
            MakeToolBars(*next, {&again[0], &again[1], &again[2], &again[3]});
            Load(*next, {&again[0], &again[1], &again[2], &again[3]});
        }
        // From here on the same steps serve both cases, on the restored bars or on the original
        // ones.
        ToolBar* const shown = isRestarted ? again : bars;
        ASSERT_TRUE(shown[1].IsFloating());
        DoubleClickCaption(*shown[1].GetParentMiniFrame());
        EXPECT_EQ(ScreenRectOf(&shown[1]), home);
        EXPECT_EQ(ScreenRectOf(&shown[2]), last);
        for (ToolBar& bar : again) {
            bar.DestroyWindow();
        }
    }
}

// A bar that was not there when the layout was saved must not push the saved ones from their
// places.
TEST_F(HomeTest, AToolbarThatTheLayoutDoesNotKnowStandsBehindTheOthers) {
    ToolBar bars[2];
    MakeToolBars(bench, {&bars[0], &bars[1]});
    Save(bench, {&bars[0], &bars[1]});
    Workbench next;
    ToolBar added;
    ToolBar again[2];
    // Made first, so this bar holds the top row until the layout is loaded, and it has ids of its
    // own from 300 on. Afterwards it must begin where the saved bars end.
    MakeToolBars(next, {&added}, 300);
    MakeToolBars(next, {&again[0], &again[1]});
    Load(next, {&again[0], &again[1]});
    EXPECT_EQ(ScreenRectOf(&again[0]), ScreenRectOf(&bars[0]));
    EXPECT_EQ(ScreenRectOf(&again[1]), ScreenRectOf(&bars[1]));
    EXPECT_EQ(ScreenRectOf(&added).top, ScreenRectOf(&bars[1]).bottom);
    EXPECT_EQ(next.Fault(), "");
}

TEST_F(HomeTest, ToolbarsAndPanesComeBackAtAllEdges) {
    // Describes a bench and its toolbars as text, so two layouts can be compared at once. A hidden
    // bar is written as an empty rectangle, because the place it last had does not matter.
    const auto picture = [](const Workbench& owner, const std::array<ToolBar, 5>& bars) {
        std::string text = owner.Picture();
        for (const ToolBar& bar : bars) {
            text += testing::PrintToString(bar.IsWindowVisible() ? ScreenRectOf(&bar) : CRect()) + '\n';
        }
        return text;
    };
    // The seed alone decides the layout, so a failure can be repeated from the number in its
    // message. Odd seeds use a mirrored frame.
    for (unsigned seed = 0; seed < 12; ++seed) {
        const DWORD exStyle = seed % 2 != 0 ? WS_EX_LAYOUTRTL : 0;
        std::mt19937 random(seed);
        Workbench former(5, exStyle);
        std::array<ToolBar, 5> bars;
        for (ToolBar& bar : bars) {
            // The position in the array gives the ids 200 to 204, here and for the second set, so
            // each bar meets its own state.
            MakeToolBars(former, {&bar}, static_cast<UINT>(200 + (&bar - bars.data())));
            bar.DockToSite(former.manager.FindDockBar(kSides[random() % 4]), nullptr, kDockByCommand);
            bar.ShowControlBar(random() % 4 != 0);
        }
        for (const auto& pane : former.panes) {
            // About a quarter of the panes change their auto-hide state; of the others, two in
            // three are shown and the rest closed.
            random() % 4 == 0 ? pane->ToggleAutoHide() : pane->ShowControlBar(random() % 3 != 0);
        }
        user::Pump();
        for (ToolBar& bar : bars) {
            bar.SaveState(kProfile);
        }
        ASSERT_TRUE(former.manager.SaveState(kProfile));

        Workbench next(5, exStyle);
        std::array<ToolBar, 5> again;
        for (ToolBar& bar : again) {
            MakeToolBars(next, {&bar}, static_cast<UINT>(200 + (&bar - again.data())));
        }
        // A loop of its own, so that all five bars are docked before the first of them reads its
        // state.
        for (ToolBar& bar : again) {
            bar.LoadState(kProfile);
        }
        ASSERT_TRUE(next.Restore());
        EXPECT_EQ(picture(next, again), picture(former, bars)) << seed;
        EXPECT_EQ(next.Fault(), "") << seed;
    }
}

// The layout was saved with the bar docked and is loaded while the floating bar is being dragged.
// The layout wins and the drag is over, with the capture released.
TEST_F(HomeTest, ALayoutThatIsAppliedInADragEndsIt) {
    ToolBar bar;
    MakeToolBars(bench, {&bar});
    Save(bench, {&bar});
    bar.FloatControlBar(CRect(300, 300, 400, 350));
    Grab(ScreenRectOf(bar.GetParentMiniFrame()).TopLeft() + CSize(20, 8));
    ASSERT_TRUE(bar.IsInDragMode());
    Load(bench, {&bar});
    EXPECT_TRUE(bar.GetParentDockBar());
    EXPECT_FALSE(bar.IsInDragMode());
    EXPECT_EQ(::GetCapture(), nullptr);
    // The button is still down from Grab. Its late release must not count as a drop and take the
    // bar away again.
    Drop(Middle());
    EXPECT_TRUE(bar.GetParentDockBar());
}

// The first round saves and goes on in the same bench, showing that saving does not harm the way
// home; the second goes home in a restored bench. The second round also relies on the first having
// put everything back.
TEST_F(HomeTest, PanesThatFloatTogetherGoHomeAlsoAfterTheLayoutWasSaved) {
    const std::string before = bench.Picture();
    for (const bool isRestarted : {false, true}) {
        bench[0].FloatControlBar(CRect(300, 250, 700, 450));
        auto* const frame = static_cast<CZavuMultiMiniFrameWnd*>(bench[0].GetParentMiniFrame());
        frame->InsertBeside(&bench[1], &bench[0], CBRS_ALIGN_RIGHT);
        ASSERT_TRUE(bench.manager.SaveState(kProfile));
        // Stays null in the round without a restart, and `shown` is then the original bench.
        const auto next = isRestarted ? std::make_unique<Workbench>() : nullptr;
        ASSERT_TRUE(!next || next->Restore());
        Workbench& shown = next ? *next : bench;
        DoubleClickCaption(*shown[0].GetParentMiniFrame());
        EXPECT_EQ(shown.Picture(), before) << isRestarted;
        EXPECT_EQ(shown.Fault(), "");
    }
}

// The tab group is floated as a whole, so after the restart one double click on its frame has to
// dock both panes, still as tabs, at the old edge.
TEST_F(HomeTest, AGroupGoesHomeToItsEdgeAfterARestart) {
    bench[5].DockToPane(&bench[1], kDockByCommand);
    const std::string before = bench.Picture();
    bench[1].GetParentTabbedBar()->FloatControlBar(CRect(300, 250, 500, 450));
    ASSERT_TRUE(bench.manager.SaveState(kProfile));
    Workbench next;
    ASSERT_TRUE(next.Restore());
    DoubleClickCaption(*next[1].GetParentMiniFrame());
    EXPECT_EQ(next.Picture(), before);
    EXPECT_EQ(next.Fault(), "");
}

// Takes each tab out in turn, the first, the middle and the last, and expects the old order after
// its return, both at once and after a restart.
TEST_F(HomeTest, APaneIsTheSameTabOfItsGroupAgain) {
    for (const std::size_t tab : {4U, 5U}) {
        bench[tab].DockToPane(&bench[0], kDockByCommand);
    }
    // Lists the ids in tab order; pane n has the id 100 + n. It finds the group through pane 5,
    // which therefore has to be in it when this is called.
    const auto tabsOf = [](Workbench& shown) {
        std::string tabs;
        for (const CWnd* const pane : shown[5].GetParentTabbedBar()->GetTabPanes()) {
            tabs += std::to_string(pane->GetDlgCtrlID()) + ' ';
        }
        return tabs;
    };
    ASSERT_EQ(tabsOf(bench), "100 104 105 ");
    for (const std::size_t tab : {0U, 4U, 5U}) {
        bench[0].GetParentTabbedBar()->DetachControlBar(&bench[tab]);
        ASSERT_TRUE(bench[tab].GetParentMiniFrame());
        // Saved while the tab is out, so the restored bench begins with it floating and must know
        // its position among the tabs.
        ASSERT_TRUE(bench.manager.SaveState(kProfile));
        DoubleClickCaption(*bench[tab].GetParentMiniFrame());
        EXPECT_EQ(tabsOf(bench), "100 104 105 ") << tab;
        Workbench next;
        ASSERT_TRUE(next.Restore());
        DoubleClickCaption(*next[tab].GetParentMiniFrame());
        EXPECT_EQ(tabsOf(next), "100 104 105 ") << tab << " after a restart";
    }
    CZavuBaseTabbedBar* const group = bench[0].GetParentTabbedBar();
    group->ToggleAutoHide();
    // An order unlike that of the tabs, so simply appending the panes as they return would be
    // noticed.
    for (const std::size_t tab : {5U, 0U, 4U}) {
        // Bringing one pane back may bring others along; toggling those again would send them back
        // to the strip.
        if (bench[tab].IsAutoHideMode()) {
            bench[tab].ToggleAutoHide();
        }
    }
    EXPECT_EQ(tabsOf(bench), "100 104 105 ") << "off the strip";
    EXPECT_EQ(bench.Fault(), "");
}

// A group whose panes are all closed can still be moved, but neither it nor a frame around it may
// appear because of that.
TEST_F(HomeTest, AGroupOfClosedPanesIsNotSeenWhereverItGoes) {
    bench[4].DockToPane(&bench[0], kDockByCommand);
    CZavuBaseTabbedBar& group = *bench[0].GetParentTabbedBar();
    for (const std::size_t tab : {0U, 4U}) {
        bench[tab].ShowControlBar(FALSE);
    }
    // Run one after another on the same group, so each way starts where the one before left it.
    // The last takes the group from its floating frame to its recent place.
    const std::function<void()> ways[] = {
        [&] { group.DockNextToBar(&bench[1], CBRS_ALIGN_BOTTOM); },
        [&] { group.DockToFrameWindow(CBRS_ALIGN_TOP); },
        [&] { group.FloatControlBar(CRect(300, 250, 500, 450)); },
        [&] { group.DockToSite(&group, nullptr, kDockToRecent); },
    };
    for (const auto& way : ways) {
        way();
        user::Pump();
        SCOPED_TRACE(&way - ways);
        EXPECT_FALSE(group.IsWindowVisible());
        EXPECT_FALSE(IsShown(group.GetParentMiniFrame()));
        EXPECT_EQ(bench.Fault(), "");
    }
    // Opening a single pane is enough to make the group visible again, wherever the moves have
    // left it.
    bench[4].ShowControlBar(TRUE);
    EXPECT_TRUE(bench[4].IsWindowVisible());
    EXPECT_EQ(bench.Fault(), "");
}

// Shares are rounded to pixels at each change, and an error of one pixel per trip would add up.
// Six trips there and back must give identical pictures.
TEST_F(HomeTest, PanesKeepTheirSharesHoweverOftenTheyGoToAndFro) {
    bench[4].DockNextToBar(&bench[0], CBRS_ALIGN_BOTTOM);
    bench[5].DockNextToBar(&bench[0], CBRS_ALIGN_RIGHT);
    // 333 by 221 pixels: odd sizes, which do not divide evenly among the panes.
    bench[0].FloatControlBar(CRect(300, 250, 633, 471));
    auto* const frame = static_cast<CZavuMultiMiniFrameWnd*>(bench[0].GetParentMiniFrame());
    frame->InsertBeside(&bench[1], &bench[0], CBRS_ALIGN_RIGHT);
    frame->InsertBeside(&bench[4], &bench[0], CBRS_ALIGN_BOTTOM);
    user::Pump();
    const std::string floating = bench.Picture();
    std::string home;
    for (int trip = 0; trip < 6; ++trip) {
        DoubleClickCaption(*bench[0].GetParentMiniFrame());
        // The first trip sets the picture that the later ones are compared with.
        home = trip == 0 ? bench.Picture() : home;
        EXPECT_EQ(bench.Picture(), home) << trip;
        // Frame and group went home together, but the panes are sent back one by one, and still
        // have to form the same arrangement.
        for (const std::size_t index : {0U, 1U, 4U}) {
            DoubleClickCaption(bench[index]);
        }
        user::Pump();
        EXPECT_EQ(bench.Picture(), floating) << trip;
    }
}

// Tried from a docked and from a floating start in each mode. The second start needs the first to
// have been undone properly, as the bench is renewed per mode only.
TEST_F(HomeTest, EscapeTakesAPaneBackToWhereItsDragBegan) {
    for (const int mode : {kDockStandard, kDockImmediate, kDockSmart}) {
        SCOPED_TRACE(mode);
        CZavuDockManager::SetDockingMode(mode);
        bench.RenewAll(kTogether);
        for (const bool floats : {false, true}) {
            if (floats) {
                bench[0].FloatControlBar(CRect(320, 250, 520, 450));
            }
            const std::string before = bench.Picture();
            // A pane that floats alone is gripped by the caption of its frame, a docked one by its
            // own.
            Grab(floats ? ScreenRectOf(bench[0].GetParentMiniFrame()).TopLeft() + CSize(20, 10)
                        : ScreenRectOf(&bench[0]).TopLeft() + CSize(20, 9));
            Mouse(Middle());
            user::Keys({VK_ESCAPE});
            EXPECT_EQ(::GetCapture(), nullptr);
            // The button is released after Escape, elsewhere than where the key was pressed.
            // Nothing may be dropped there.
            Drop(Middle() + CSize(20, 20));
            EXPECT_EQ(bench.Picture(), before) << floats;
            EXPECT_EQ(bench.Fault(), "");
        }
    }
}

// The frame holds three panes as tabs and, in half of the rounds, a neighbour. Whatever is pulled
// out, Escape has to restore tab order, active tab and sizes, as far as the picture shows them.
TEST_F(HomeTest, EscapeTakesAPaneBackIntoTheFloatingFrameThatItWasDraggedFrom) {
    for (const int mode : {kDockStandard, kDockImmediate, kDockSmart}) {
        CZavuDockManager::SetDockingMode(mode);
        for (const bool hasNeighbour : {true, false}) {
            bench.RenewAll(kTogether);
            bench[0].FloatControlBar(CRect(320, 250, 620, 450));
            bench[1].DockToPane(&bench[0], kDockByCommand);
            bench[4].DockToPane(&bench[0], kDockByCommand);
            if (hasNeighbour) {
                static_cast<CZavuMultiMiniFrameWnd*>(bench[0].GetParentMiniFrame())
                    ->InsertBeside(&bench[2], bench[0].GetParentTabbedBar(), CBRS_ALIGN_RIGHT);
            }
            user::Pump();
            CZavuBaseTabWnd* const tabs = bench[0].GetParentTabbedBar()->GetTabWnd();
            tabs->SetActiveTab(1);
            CRect tab;
            tabs->GetTabRect(1, tab);
            const std::string before = bench.Picture();
            // With the neighbour present, its caption and that of the group are gripped too. The
            // points are worked out once; they stay valid because each Escape must bring back the
            // same picture.
            std::vector<CPoint> grips{ToScreen(tabs, tab).CenterPoint()};
            if (hasNeighbour) {
                grips.push_back(ScreenRectOf(&bench[2]).TopLeft() + CSize(20, 9));
                grips.push_back(ScreenRectOf(bench[0].GetParentTabbedBar()).TopLeft() + CSize(20, 9));
            }
            for (std::size_t index = 0; index < grips.size(); ++index) {
                SCOPED_TRACE(testing::Message() << mode << ' ' << hasNeighbour << ' ' << index);
                Grab(grips[index]);
                Mouse(Middle() + CSize(9, 9));
                user::Keys({VK_ESCAPE});
                EXPECT_EQ(::GetCapture(), nullptr);
                Drop(Middle());
                EXPECT_EQ(bench.Picture(), before);
                EXPECT_EQ(bench.Fault(), "");
            }
        }
    }
}

// Escape normally returns a pane to its frame, but that frame is destroyed during the drag. The
// pane must stay visible in a frame of its own.
TEST_F(HomeTest, APaneFloatsOnWhenTheFrameThatItWasDraggedFromIsGone) {
    CZavuDockManager::SetDockingMode(kDockImmediate);
    bench[0].FloatControlBar(CRect(320, 250, 620, 450));
    auto* const former = static_cast<CZavuMultiMiniFrameWnd*>(bench[0].GetParentMiniFrame());
    former->InsertBeside(&bench[1], &bench[0], CBRS_ALIGN_RIGHT);
    // With no side enabled, docking is no way out either.
    bench[1].EnableDocking(0);
    Grab(bench[1]);
    former->DestroyWindow();
    user::Keys({VK_ESCAPE});
    EXPECT_TRUE(bench[1].GetParentMiniFrame() && bench[1].IsWindowVisible());
}

// Minimizing the main frame during a drag takes the floating frame out of sight, and the drag is
// then cancelled, not dropped. Pane and frame must still belong together afterwards.
TEST_F(HomeTest, AFloatingFrameKeepsItsPaneWhenItsDragEndsOutOfSight) {
    for (const int mode : {kDockStandard, kDockImmediate, kDockSmart}) {
        CZavuDockManager::SetDockingMode(mode);
        bench.RenewAll(kTogether);
        bench[0].FloatControlBar(CRect(320, 250, 620, 450));
        static_cast<CZavuMultiMiniFrameWnd*>(bench[0].GetParentMiniFrame())
            ->InsertBeside(&bench[1], &bench[0], CBRS_ALIGN_RIGHT);
        Grab(bench[1]);
        Drop(Middle() + CSize(150, 150));
        const CZavuMiniFrameWnd* const frame = bench[1].GetParentMiniFrame();
        // Makes sure that the drop gave the pane a new frame; otherwise the next drag would move
        // both panes.
        ASSERT_NE(frame, bench[0].GetParentMiniFrame());
        Grab(*frame);
        bench.ShowWindow(SW_MINIMIZE);
        ::SendMessage(::GetCapture(), WM_CANCELMODE, 0, 0);
        bench.ShowWindow(SW_RESTORE);
        EXPECT_EQ(bench[1].GetParentMiniFrame(), frame) << mode;
        EXPECT_EQ(bench.Fault(), "");
    }
}

// Tries to close such a pane as a tab, by the close button and its handler, then in a floating
// frame with others, and at last alone.
TEST_F(HomeTest, APaneThatCannotBeClosedStays) {
    bench[1].SetControlBarStyle(kBarStyleOfPanes & ~kBarClose);
    bench[1].DockToPane(&bench[0], kDockByCommand);
    CZavuBaseTabbedBar& group = *bench[0].GetParentTabbedBar();
    // The reference is used across the change of tabs, so the group has to keep this button object
    // and merely switch its visibility.
    const CZavuCaptionButton& button = *group.FindButtonByHitCode(Pane::kHitClose);
    EXPECT_TRUE(button.m_bInvisible);
    // Called directly, since a button that is not shown cannot be clicked. Neither tab may close.
    group.OnPressCloseButton();
    EXPECT_TRUE(bench[1].IsVisible() && bench[0].IsVisible());
    // With the closable pane in front the button returns, and the click closes that pane alone.
    group.GetTabWnd()->SetActiveTab(0);
    user::Pump();
    ASSERT_FALSE(button.m_bInvisible);
    const CPoint point = ScreenRectOf(&group).TopLeft() + button.GetRect().CenterPoint();
    Mouse(point);
    Mouse(point, desktop::MouseButton::Left, true);
    Mouse(point, desktop::MouseButton::Left, false);
    EXPECT_TRUE(bench[1].IsVisible());
    EXPECT_FALSE(bench[0].IsVisible());
    bench[0].ShowControlBar(TRUE);

    // In a floating frame, as a tab and alone.
    bench[2].FloatControlBar(CRect(300, 250, 700, 450));
    auto* frame = static_cast<CZavuMultiMiniFrameWnd*>(bench[2].GetParentMiniFrame());
    frame->InsertBeside(&group, &bench[2], CBRS_ALIGN_RIGHT);
    // Closing the frame closes the panes that allow it; the frame itself has to remain for the one
    // that does not.
    frame->SendMessage(WM_CLOSE);
    user::Pump();
    EXPECT_TRUE(bench[1].IsWindowVisible());
    EXPECT_FALSE(bench[0].IsVisible() || bench[2].IsVisible());
    bench[1].FloatControlBar(CRect(300, 250, 500, 450));
    bench[1].GetParentMiniFrame()->SendMessage(WM_CLOSE);
    EXPECT_TRUE(bench[1].IsWindowVisible());
}

// Refused in both directions, as the dragged pane and as the target. The null results must come
// with an unchanged layout, not with a pane lost halfway.
TEST_F(HomeTest, APaneWithoutAnIdBecomesNoTabAndLosesNothing) {
    Pane nameless;
    nameless.CreateWithSize(u"Nameless", &bench, CSize(110, 90), TRUE, kNoBarId,
                            WS_CHILD | WS_VISIBLE | CBRS_LEFT | kTogether);
    nameless.EnableDocking(CBRS_ALIGN_ANY);
    bench.manager.DockControlBar(&nameless);
    user::Pump();
    const CRect place = ScreenRectOf(&nameless);
    const std::string before = bench.Picture();
    EXPECT_EQ(bench[0].DockToPane(&nameless, kDockByCommand), nullptr);
    EXPECT_EQ(nameless.DockToPane(&bench[0], kDockByCommand), nullptr);
    EXPECT_EQ(ScreenRectOf(&nameless), place);
    EXPECT_EQ(bench.Picture(), before);
    EXPECT_EQ(bench.Fault(), "");
    nameless.DestroyWindow();
}

// The other window covers the main frame completely. Giving the focus to the floating frame has to
// raise the main frame above it as well.
TEST_F(HomeTest, AFloatingFrameBringsItsMainFrameAlong) {
    bench[0].FloatControlBar(CRect(300, 250, 500, 450));
    CWnd other;
    other.CreateEx(0, AfxRegisterWndClass(0), u"Other", WS_POPUP | WS_VISIBLE, ScreenRectOf(&bench), nullptr, 0);
    other.SetActiveWindow();
    other.BringWindowToTop();
    const CPoint corner = ScreenRectOf(&bench).TopLeft() + CSize(5, 5);
    // Proves that the main frame is really covered; without this the check after the focus change
    // could pass for nothing.
    ASSERT_EQ(CWnd::WindowFromPoint(corner), &other);
    bench[0].GetParentMiniFrame()->SetFocus();
    user::Pump();
    // The point may hit a child window of the main frame, so its root is compared.
    EXPECT_EQ(::GetAncestor(::WindowFromPoint(corner), GA_ROOT), bench.m_hWnd);
    // The main frame must come up behind its floating frame, not over it.
    EXPECT_TRUE(bench[0].GetParentMiniFrame()->IsChild(CWnd::WindowFromPoint(ScreenRectOf(&bench[0]).CenterPoint())));
    other.DestroyWindow();
}

}  // namespace
