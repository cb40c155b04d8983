// Panes have the sizes that the user has given them, whatever room the frame has had meanwhile.

#include <cctype>
#include <functional>

#include "platform/base/files/UserFolders.h"
#include "platform/base/system/SettingsStore.h"
#include "tests/uilib/docking/Workbench.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"

using namespace workbench;

namespace {

// Fixed layouts are put through resizing, hiding, floating, restarts and changes of scale, and
// must come out with the sizes that were set. The constructor docks panes and drags their sliders;
// a test then keeps bench.Picture() as the wanted text, disturbs the layout, returns to kUsual and
// compares. Tests with a restart save under kProfile and restore into a second Workbench. Resize
// and the dragging helpers work on real windows, so a layout must be up to date before a slider is
// looked for.
class SizesTest : public Docking {
protected:
    /// A column of three panes at the left, two of them stacked beside the third, and one pane at the right.
    SizesTest() {
        bench[4].DockNextToBar(&bench[0], CBRS_ALIGN_BOTTOM);
        bench[5].DockNextToBar(&bench[4], CBRS_ALIGN_BOTTOM);
        user::Pump();
        // These drags take the sizes away from what docking alone gives, so a pane that falls back
        // to its default changes the picture. Each slider is looked up only after the drag before
        // it, which may have moved it.
        MoveSlider(*bench[0].GetDefaultSlider(), CSize(77, 0));
        MoveSlider(SliderAbove(bench[4]), CSize(0, 101));
        MoveSlider(SliderAbove(bench[5]), CSize(0, 43));
    }
    static void MoveSlider(const CWnd& slider, CSize way) {
        // With a window given, the points are in its client coordinates; where the tests pass
        // nullptr, they use screen coordinates.
        const CPoint middle = ClientRectOf(&slider).CenterPoint();
        user::Drag(slider, middle, middle + way);
    }
    static const CWnd& SliderAbove(const CWnd& pane) {
        // Two pixels above the pane, in the gap to the one stacked over it. The pane must have
        // such a neighbour and nothing may cover that spot, as the result is used unchecked.
        const CPoint above = ScreenRectOf(&pane).TopLeft() + CSize(10, -2);
        return *CWnd::WindowFromPoint(above);
    }
    void Resize(CSize size) {
        bench.MoveWindow(20, 20, size.cx, size.cy);
        user::Pump();
    }

    // Wanted pictures are mostly taken before any resize and compared after a return to this size,
    // so the bench has to start with it.
    static constexpr CSize kUsual{900, 700};
};

TEST_F(SizesTest, TheyOutlastAnyRoomThatTheFrameHas) {
    const std::string wanted = bench.Picture();
    for (const CSize size : {CSize(1500, 900), CSize(901, 701), CSize(640, 333), CSize(150, 90), CSize(12, 12)}) {
        for (int step = 0; step < 5; ++step) {
            // Each size is followed by four slightly smaller ones: from 901 by 701 the frame
            // passes through 900 by 700 down to 897 by 697, without a return in between.
            Resize(size - CSize(step, step));
            ASSERT_EQ(bench.Fault(), "") << size.cx;
        }
        Resize(kUsual);
        EXPECT_EQ(bench.Picture(), wanted) << size.cx;
    }
    // Pixel by pixel, as with the mouse.
    for (int height = kUsual.cy; height < kUsual.cy + 80; ++height) {
        // The heights run from 700 to 779 with no return to the usual size on the way, so an error
        // of rounding in each step would add up until the comparison below.
        Resize(CSize(kUsual.cx, height));
    }
    Resize(kUsual);
    EXPECT_EQ(bench.Picture(), wanted);
}

TEST_F(SizesTest, APaneComesBackAsLargeAsItWas) {
    const std::string wanted = bench.Picture();
    // Each way is a pair of functions that get the pane when they run. The floating frame, for
    // one, exists only after the pane has left.
    const struct {
        const char* name;
        std::function<void(Pane&)> leave;
        std::function<void(Pane&)> comeBack;
    } ways[] = {
        {"closed", [](Pane& pane) { pane.ShowControlBar(FALSE); }, [](Pane& pane) { pane.ShowControlBar(TRUE); }},
        {"floating", [](Pane& pane) { DoubleClickCaption(pane); },
         [](Pane& pane) { DoubleClickCaption(*pane.GetParentMiniFrame()); }},
        {"at the edge", [](Pane& pane) { pane.ToggleAutoHide(); }, [](Pane& pane) { pane.ToggleAutoHide(); }},
    };
    for (const auto& [name, leave, comeBack] : ways) {
        for (const std::size_t index : {0U, 4U, 5U, 1U, 3U}) {
            for (const CSize meanwhile : {kUsual, kUsual + CSize(4, 4), CSize(1200, 800), CSize(160, 160)}) {
                SCOPED_TRACE(testing::Message() << name << ' ' << index << ' ' << meanwhile.cx);
                leave(bench[index]);
                // The others share the room while the pane is away, and it comes back into that
                // changed room. At 160 by 160 there is hardly any for it; only then does the frame
                // get its usual size.
                Resize(meanwhile);
                comeBack(bench[index]);
                user::Pump();
                Resize(kUsual);
                // All rounds go on with the same bench, so the first failure ends the test instead
                // of spoiling those after it.
                ASSERT_EQ(bench.Picture(), wanted);
                ASSERT_EQ(bench.Fault(), "");
            }
        }
    }
}

TEST_F(SizesTest, APaneThatFloatsWithOthersComesBackAsLargeAsItWas) {
    bench[0].FloatControlBar(CRect(300, 250, 700, 550));
    auto* const frame = static_cast<CZavuMultiMiniFrameWnd*>(bench[0].GetParentMiniFrame());
    // Pane 0 stands at the left, with pane 1 above pane 4 at its right.
    frame->InsertBeside(&bench[1], &bench[0], CBRS_ALIGN_RIGHT);
    frame->InsertBeside(&bench[4], &bench[1], CBRS_ALIGN_BOTTOM);
    user::Pump();
    // The centre plus half the width plus 2 is a point just beyond the right edge of pane 0, on
    // the line between it and the other two. If it reached from 300 to 500, x would be 400 + 100 +
    // 2 = 502.
    const CPoint line = ScreenRectOf(&bench[0]).CenterPoint() + CSize(ScreenRectOf(&bench[0]).Width() / 2 + 2, 0);
    user::Drag(nullptr, line, line + CSize(31, 0));
    const CRect usual = ScreenRectOf(frame);
    const std::string wanted = bench.Picture();
    for (const std::size_t index : {0U, 1U, 4U}) {
        for (const CSize more : {CSize(3, 3), CSize(-3, -3), CSize(150, 100), CSize(-120, -90)}) {
            SCOPED_TRACE(testing::Message() << index << ' ' << more.cx);
            // Just one of three panes is hidden at a time, so the frame still has panes to show
            // and the pointer to it stays valid.
            bench[index].ShowControlBar(FALSE);
            frame->MoveWindow(CRect(usual.TopLeft(), usual.Size() + more));
            bench[index].ShowControlBar(TRUE);
            user::Pump();
            frame->MoveWindow(usual);
            ASSERT_EQ(bench.Picture(), wanted);
            ASSERT_EQ(bench.Fault(), "");
        }
    }
}

TEST_F(SizesTest, APaneThatComesBackAloneHasTheWholeRoomOfThoseThatStoodBesideIt) {
    bench[3].DockNextToBar(&bench[1], CBRS_ALIGN_RIGHT);
    user::Pump();
    const std::string wanted = bench.Picture();
    for (const auto& [first, last] : {std::pair(1U, 3U), std::pair(3U, 1U)}) {
        // The absences overlap: the first pane returns while the last one still floats, so it
        // stands alone in the room of both until the last one docks again. Both orders are tried.
        bench[first].ShowControlBar(FALSE);
        DoubleClickCaption(bench[last]);
        // The frame is dereferenced below, so the test must not go on without one.
        ASSERT_TRUE(bench[last].GetParentMiniFrame());
        bench[first].ShowControlBar(TRUE);
        DoubleClickCaption(*bench[last].GetParentMiniFrame());
        EXPECT_EQ(bench.Picture(), wanted) << first;
    }
}

TEST_F(SizesTest, AProgramMaySizeAPaneThatIsClosed) {
    for (const CSize size : {CSize(250, 300), CSize(140, 80)}) {
        bench[1].ShowControlBar(FALSE);
        bench[1].SetBarRect(CRect(CPoint(), size), kSizeOnly);
        bench[1].ShowControlBar(TRUE);
        EXPECT_EQ(ScreenRectOf(&bench[1]).Width(), size.cx);
        EXPECT_EQ(bench.Fault(), "");

        // Also when it has been closed since an earlier start.
        bench[1].ShowControlBar(FALSE);
        ASSERT_TRUE(bench.manager.SaveState(kProfile));
        Workbench next;
        ASSERT_TRUE(next.Restore());
        // The new size differs from the saved one by 20, so a width of 270 or 160 can only come
        // from this call and not from the stored layout.
        next[1].SetBarRect(CRect(CPoint(), size + CSize(20, 0)), kSizeOnly);
        next[1].ShowControlBar(TRUE);
        EXPECT_EQ(ScreenRectOf(&next[1]).Width(), size.cx + 20);
    }
}

TEST_F(SizesTest, ASmallWindowIsNotWhatIsSaved) {
    const std::string wanted = bench.Picture();
    for (const CSize last : {kUsual, CSize(150, 700), CSize(900, 120), CSize(60, 60)}) {
        SCOPED_TRACE(testing::Message() << last.cx << ' ' << last.cy);
        // The bench goes from one small size to the next. What it saves must still hold the sizes
        // for the usual window, since the second Workbench never had that layout in any other way.
        Resize(last);
        ASSERT_TRUE(bench.manager.SaveState(kProfile));
        Workbench next;
        // Same room as the bench had when saving, so both pictures must agree before the window
        // grows.
        next.MoveWindow(20, 20, last.cx, last.cy);
        ASSERT_TRUE(next.Restore());
        EXPECT_EQ(next.Picture(), bench.Picture());
        next.MoveWindow(20, 20, kUsual.cx, kUsual.cy);
        EXPECT_EQ(next.Picture(), wanted);
        EXPECT_EQ(next.Fault(), "");
    }
}

TEST_F(SizesTest, LargerLettersInAWindowThatHasNotGrownTakeNothingFromThePanesForGood) {
    const std::string wanted = bench.Picture();
    ASSERT_TRUE(bench.manager.SaveState(kProfile));
    const double usualScale = GlobalData().dblDPIScale;
    // Holds for the rest of the test, except in the block below that sets the usual scale again.
    const CZavuScopedValue larger(GlobalData().dblDPIScale, 2 * usualScale);
    const auto place = [](Workbench& own, CSize size) {
        own.MoveWindow(20, 20, size.cx, size.cy);
        user::Pump();
        const CSize documents = own.manager.GetClientAreaRect().Size();
        const CSize whole = own.manager.GetInnerDockRect().Size();
        // The documents keep a quarter of the room, less two pixels for rounding: of 900 at least
        // 900 / 4 - 2 = 223.
        EXPECT_GE(documents.cx, whole.cx / 4 - 2) << size.cx;
        EXPECT_GE(documents.cy, whole.cy / 4 - 2) << size.cy;
        EXPECT_EQ(own.Fault(), "") << size.cx;
        return own.Picture();
    };
    Workbench grown;
    // Scale and window are both doubled, so this picture shows the panes with all the room they
    // want at that scale. The window of usual size must reach the same once it grows to 1800 by
    // 1400.
    grown.MoveWindow(20, 20, 2 * kUsual.cx, 2 * kUsual.cy);
    ASSERT_TRUE(grown.Restore());
    const std::string large = grown.Picture();

    auto own = std::make_unique<Workbench>();
    ASSERT_TRUE(own->Restore());
    const std::string small = place(*own, kUsual);
    EXPECT_EQ(place(*own, kUsual + kUsual), large);
    // Only the checks inside matter here; the picture is compared after the return to the usual
    // size.
    place(*own, CSize(200, 150));
    EXPECT_EQ(place(*own, kUsual), small);

    // Another start changes nothing.
    ASSERT_TRUE(own->manager.SaveState(kProfile));
    own = std::make_unique<Workbench>();
    ASSERT_TRUE(own->Restore());
    EXPECT_EQ(place(*own, kUsual), small);
    EXPECT_EQ(place(*own, kUsual + kUsual), large);
    place(*own, kUsual);
    ASSERT_TRUE(own->manager.SaveState(kProfile));
    {
        // Two starts at the double scale in a tight window lie between, yet the first layout must
        // come back in full.
        const CZavuScopedValue usual(GlobalData().dblDPIScale, usualScale);
        Workbench back;
        ASSERT_TRUE(back.Restore());
        EXPECT_EQ(back.Picture(), wanted);
    }

    // What is set here is wanted here, and moves nothing else.
    const CRect other = ScreenRectOf(&(*own)[2]);
    const int width = ScreenRectOf(&(*own)[0]).Width();
    // A drag in the tight window sets a new wanted width. One more pixel of window must therefore
    // leave pane 0 as it is, while pane 1 may take up that pixel.
    MoveSlider(*(*own)[0].GetDefaultSlider(), CSize(70, 0));
    EXPECT_EQ(ScreenRectOf(&(*own)[0]).Width(), width + 70);
    EXPECT_EQ(ScreenRectOf(&(*own)[2]).Height(), other.Height());
    const CRect right = ScreenRectOf(&(*own)[1]);
    own->MoveWindow(20, 20, kUsual.cx + 1, kUsual.cy);
    EXPECT_EQ(ScreenRectOf(&(*own)[0]).Width(), width + 70);
    EXPECT_NEAR(ScreenRectOf(&(*own)[1]).Width(), right.Width(), 1);
}

TEST_F(SizesTest, LettersThatShrinkInStepsLeaveTheDocumentsTheirRoom) {
    MoveSlider(*bench[0].GetDefaultSlider(), CSize(300, 0));
    const std::string wanted = bench.Picture();
    ASSERT_TRUE(bench.manager.SaveState(kProfile));
    const double usualScale = GlobalData().dblDPIScale;
    for (const double times : {2.0, 1.5, 1.0}) {
        const CZavuScopedValue scale(GlobalData().dblDPIScale, times * usualScale);
        Workbench own;
        ASSERT_TRUE(own.Restore());
        EXPECT_GE(own.manager.GetClientAreaRect().Width(), own.manager.GetInnerDockRect().Width() / 4 - 2) << times;
        EXPECT_EQ(own.Fault(), "") << times;
        // The picture must differ at 2.0 and 1.5, where the panes have to give way, and be the
        // wanted one again at 1.0.
        EXPECT_EQ(own.Picture() == wanted, times == 1);
        // The next round restores this state, so what was wanted has to pass through each of the
        // scales.
        ASSERT_TRUE(own.manager.SaveState(kProfile));
    }
}

TEST_F(SizesTest, PanesThatFillMostOfTheWindowDoSoAgainAfterATimeOfLargerLetters) {
    MoveSlider(*bench[0].GetDefaultSlider(), CSize(500, 0));
    // Makes sure that the panes leave the documents less than a quarter at the usual scale
    // already: with 900 in all, less than 225.
    ASSERT_LT(4 * bench.manager.GetClientAreaRect().Width(), bench.manager.GetInnerDockRect().Width());
    const std::string wanted = bench.Picture();
    Resize(CSize(800, 600));
    const std::string smaller = bench.Picture();
    Resize(kUsual);
    ASSERT_TRUE(bench.manager.SaveState(kProfile));
    const double usualScale = GlobalData().dblDPIScale;
    // Several starts at each.
    for (const double times : {2.0, 2.0, 1.5, 1.0, 1.0, 2.0, 1.0}) {
        SCOPED_TRACE(times);
        const CZavuScopedValue scale(GlobalData().dblDPIScale, times * usualScale);
        Workbench own;
        ASSERT_TRUE(own.Restore());
        if (times > 1) {
            EXPECT_GE(own.manager.GetClientAreaRect().Width(), own.manager.GetInnerDockRect().Width() / 4 - 2);
        } else {
            // Here the documents get less than a quarter again, because the user had it so at this
            // scale.
            EXPECT_EQ(own.Picture(), wanted);
            own.MoveWindow(20, 20, 800, 600);
            EXPECT_EQ(own.Picture(), smaller);
        }
        EXPECT_EQ(own.Fault(), "");
        // At the usual scale the window is 800 by 600 by now, so the next start reads a layout
        // that was saved in the smaller window.
        ASSERT_TRUE(own.manager.SaveState(kProfile));
    }
}

TEST_F(SizesTest, ALayoutOfAnEarlierVersionComesBack) {
    SettingsStore former(FORMER_SETTINGS);
    former.Refresh();
    SettingsStore own(GetUserConfigFolder() + "/settings");
    // A std::function, since the lambda has to call itself by name.
    const std::function<void(const CString&)> copy = [&](const CString& key) {
        // A key without values gives an empty set, so its subkeys are still visited.
        for (const auto& [name, value] : former.FindKey(key) ? *former.FindKey(key) : SettingsValues()) {
            own.SetValue(key, name, value);
        }
        for (const CString& below : std::vector(former.GetSubkeys(key))) {
            // The root has an empty name and adds no separator: below it, A stays A, and B below
            // that becomes A\B.
            copy(key.IsEmpty() ? below : key + u'\\' + below);
        }
    };
    copy(CString());
    ASSERT_TRUE(bench.Restore());
    const std::string picture = bench.Picture();
    std::istringstream shown(picture);
    // Each pane has its number, its left, top, right and bottom edge, and its state. Pane 104
    // begins at 360, four pixels below the end of pane 100 at 356. The auto-hidden pane and the
    // one behind another tab have four zeros.
    std::istringstream wanted(
        "100: 20 20 203 356 visible 101: 0 0 0 0 visible tab 102: 304 277 513 429 visible floating "
        "103: 0 0 0 0 auto-hidden 104: 20 360 203 698 visible 105: 766 43 917 676 visible tab");
    for (std::string expected, word; wanted >> expected;) {
        ASSERT_TRUE(shown >> word) << picture;
        // Words that begin with a digit may differ by 3, so 356 accepts 353 to 359; states such as
        // floating must match exactly.
        if (std::isdigit(expected[0])) {
            // Captions and tabs are as high as the machine's fonts.
            EXPECT_NEAR(std::stoi(word), std::stoi(expected), 3) << picture;
        } else {
            EXPECT_EQ(word, expected) << picture;
        }
    }
    EXPECT_EQ(bench.Fault(), "");
}

}  // namespace
