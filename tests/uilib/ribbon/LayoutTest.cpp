// How panels and categories share the width.

#include "platform/app/drawing/Dc.h"
#include "tests/uilib/ribbon/Ribbon.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"

namespace {

// Three of the intermediate boxes stacked are as high as one large box, 3 x 22 = 66, so a column
// of three can stand in for large ones without needing more height.
constexpr CSize kLarge(60, 66);
constexpr CSize kIntermediate(90, 22);
constexpr CSize kCompact(24, 22);

// Members are initialised in the order category, dc, font, and the constructor body runs last, so
// the category is already there when Show() is called. The font is given a pointer to dc and must
// stay declared after it; it is then also destroyed first.
class LayoutTest : public RibbonTest {
protected:
    LayoutTest() { Show(); }

    CZavuRibbonPanel& AddBoxes(LPCTSTR name, int count) {
        CZavuRibbonPanel& panel = *category.AddPanel(name);
        for (int i = 0; i < count; i++) {
            panel.AddNew<Box>(kLarge, kIntermediate, kCompact);
        }
        return panel;
    }
    /// Panels that only have widths.
    void AddSteps(std::vector<std::vector<int>> steps) {
        // The widths go straight into arWidths, from widest to narrowest, and the panels have no
        // elements. A test can thus choose exact pixel steps that depend on no font.
        for (std::vector<int>& widths : steps) {
            category.AddPanel(u"P")->arWidths = std::move(widths);
        }
    }
    // Gives the index into arWidths that each panel ended up with, in the order of arPanels. 0
    // stands for the widest form.
    std::vector<int> LayOut(int width) {
        category.rect = CRect(0, 0, width, 100);
        // No real width is -1, so a width that is asked for twice in a row cannot pass for the one
        // laid out last.
        category.nLastLayoutWidth = -1;
        category.RecalcLayout(&dc);
        std::vector<int> steps;
        for (const auto& panel : category.arPanels) {
            steps.push_back(panel->nWidthIndex);
        }
        return steps;
    }

    CZavuRibbonCategory& category = AddCategory(u"Home");
    CClientDC dc{&ribbon};
    CZavuSelectedFont font{&dc, ribbon};
};

}  // namespace

TEST_F(LayoutTest, LargeElementsBecomeAColumnTogether) {
    CZavuRibbonPanel& panel = AddBoxes(u"", 3);
    panel.RecalcWidths(&dc, 100);
    ASSERT_GE(panel.arWidths.size(), 2u);
    EXPECT_EQ(panel.arWidths[0], 3 * kLarge.cx);
    // The three boxes shrink together: 180 pixels become a single column of 90, with no width in
    // between for one or two shrunken boxes.
    EXPECT_EQ(panel.arWidths[1], kIntermediate.cx);
    EXPECT_EQ(panel.arWidths.back(), panel.collapsedButton.GetRegularSize(&dc).cx);

    // The 8 pixels are the margin of 4 on both sides, so the column has exactly its 90. The boxes
    // then start at 2, 24 and 46.
    panel.Reposition(&dc, CRect(0, 0, kIntermediate.cx + 8, 100));
    EXPECT_TRUE(panel.bCaptionShown);
    const int left = panel.GetElement(0)->rect.left;
    for (int i = 0; i < 3; i++) {
        EXPECT_EQ(panel.GetElement(i)->rect, CRect(CPoint(left, 2 + 22 * i), kIntermediate));
    }
    // After the margins only 4 pixels are left, less than any of the widths. Elements of a
    // collapsed panel get empty rectangles.
    panel.Reposition(&dc, CRect(0, 0, 12, 100));
    EXPECT_TRUE(panel.IsCollapsed());
    EXPECT_TRUE(panel.GetElement(0)->rect.IsRectEmpty());
}

// Uses RibbonTest directly, since LayoutTest would call Show() in its constructor, before the
// scale is set here.
TEST_F(RibbonTest, ThreeRowsOfTextsFitAtAnyScale) {
    const CZavuScopedValue twofold(GlobalData().dblDPIScale, 2.0);
    const CZavuScopedValue scaled(GlobalData().bScaleByDPI, TRUE);
    CZavuRibbonPanel& panel = *AddCategory(u"Home").AddPanel(u"File");
    const CZavuRibbonButton& first = *panel.AddNew<CZavuRibbonButton>(1001, u"New");
    panel.AddNew<CZavuRibbonButton>(1002, u"Open");
    const CZavuRibbonButton& last = *panel.AddNew<CZavuRibbonButton>(1003, u"Save");
    Show();
    // With room for only two rows the third button would start another column, and its left edge
    // would differ.
    EXPECT_EQ(last.rect.left, first.rect.left);
    EXPECT_GT(last.rect.top, first.rect.bottom);
}

TEST_F(LayoutTest, PanelsWithSpecialContents) {
    // Measured on a panel of its own, so that the expectations below follow the current font
    // instead of fixed pixels. The text size is calculated before the button is asked for its
    // size.
    const int collapsed = [&] {
        CZavuRibbonPanel panel(u"");
        panel.collapsedButton.OnCalcTextSize(&dc);
        return panel.collapsedButton.GetRegularSize(&dc).cx;
    }();

    CZavuRibbonPanel& empty = *category.AddPanel(u"");
    empty.RecalcWidths(&dc, 100);
    // The panel is offered 390 pixels but takes only the width of its collapsed button plus 4.
    empty.Reposition(&dc, CRect(10, 0, 400, 100));
    EXPECT_EQ(empty.nContentWidth, collapsed + 4);
    EXPECT_EQ(empty.rect.Width(), collapsed + 4);

    // Collapsing a single element that is hardly wider than the collapsed button gains nothing.
    CZavuRibbonPanel& single = *category.AddPanel(u"");
    single.AddNew<Box>(CSize(collapsed * 3 / 2, 60));
    single.RecalcWidths(&dc, 100);
    // One width means that there is no collapsed step at all. With a button of 40 pixels the
    // element has 60, and collapsing would save only 20.
    EXPECT_EQ(single.arWidths, std::vector{collapsed * 3 / 2});

    // A separator at the end cannot get smaller.
    CZavuRibbonPanel& separated = AddBoxes(u"", 3);
    separated.AddSeparator();
    // The three large boxes need 180 pixels. A column of 90 would fit into 150, but the separator
    // rules it out, which leaves only the collapsed form.
    separated.Reposition(&dc, CRect(0, 0, 150, 100));
    EXPECT_TRUE(separated.IsCollapsed());

    // An element that is too high fits no column.
    CZavuRibbonPanel& high = *category.AddPanel(u"");
    high.AddNew<Box>(CSize(40, 60));
    high.AddNew<Box>(CSize(40, 300));
    // The width is ample, 500 for 80, so it is the height of 300 in a panel of 100 that forces the
    // collapse.
    high.Reposition(&dc, CRect(0, 0, 500, 100));
    EXPECT_TRUE(high.IsCollapsed());
}

TEST_F(LayoutTest, TheLaunchButtonStandsInTheCaption) {
    CZavuRibbonPanel& panel = AddBoxes(u"Font", 2);
    const CSize without = panel.GetCaptionSize(&dc);
    panel.EnableLaunchButton(1100);
    const CSize with = panel.GetCaptionSize(&dc);
    // The button adds a square as high as the caption and a gap of 1: a caption of 30 x 15 would
    // become 46 x 15.
    EXPECT_EQ(with, CSize(without.cx + without.cy + 1, without.cy));
    panel.Reposition(&dc, CRect(0, 0, 400, 100));
    EXPECT_EQ(panel.rectCaption.Height(), with.cy + 1);
    EXPECT_EQ(panel.launchButton.rect.right, panel.rect.right - 2);
    EXPECT_EQ(panel.launchButton.rect.bottom, panel.rect.bottom - 2);
}

TEST_F(LayoutTest, ThePanelWithTheMostStepsGoesFirstAndOfEqualOnesTheLast) {
    AddSteps({{200, 150, 100}, {200, 150, 100}, {60}});
    // 2 x 4 pixels around each panel, 2 behind it, and 4 at both ends of the row.
    const int all = 200 + 200 + 60 + 3 * 10 + 8;
    EXPECT_EQ(LayOut(all), (std::vector{0, 0, 0}));
    // One pixel short costs a whole step. Both wide panels have two steps left, so the later one
    // gives up 50 pixels, which also suffices at all - 50.
    EXPECT_EQ(LayOut(all - 1), (std::vector{0, 1, 0}));
    EXPECT_EQ(LayOut(all - 50), (std::vector{0, 1, 0}));
    // What counts is the steps still left: the first panel has two, the second only one, so now
    // the first goes. After that they are equal again, and at all - 101 the second goes.
    EXPECT_EQ(LayOut(all - 51), (std::vector{1, 1, 0}));
    EXPECT_EQ(LayOut(all - 101), (std::vector{1, 2, 0}));
    // A wider row brings the panels back to their widest form; nothing remains of the narrower
    // layouts before.
    EXPECT_EQ(LayOut(all), (std::vector{0, 0, 0}));
}

TEST_F(LayoutTest, TheProgramMayChooseTheOrder) {
    AddSteps({{200, 150, 100}, {200, 150, 100}, {200, 150, 100}});
    const int all = 600 + 3 * 10 + 8;
    // The -1 makes the panel named before it go all the way: one missing pixel takes panel 2 from
    // 200 to 100. Panel 0, without a -1, then goes by one step.
    category.SetCollapseOrder({2, -1, 0});
    EXPECT_EQ(LayOut(all - 1), (std::vector{0, 0, 2}));
    EXPECT_EQ(LayOut(all - 101), (std::vector{1, 0, 2}));
    // An order that names no panel, or is used up, gives way to the usual one, from the widest layout on.
    EXPECT_EQ(LayOut(all - 200), (std::vector{1, 1, 2}));
    category.SetCollapseOrder({5});
    EXPECT_EQ(LayOut(all - 1), (std::vector{0, 0, 1}));
}

TEST_F(LayoutTest, ARowThatIsTooWideEvenCollapsedScrolls) {
    for (int i = 0; i < 8; i++) {
        AddBoxes(u"A panel", 4);
    }
    LayOut(2000);
    const int least = category.GetMinWidth(&dc);
    LayOut(least + 8);
    EXPECT_TRUE(std::ranges::all_of(category.arPanels, [](const auto& panel) { return panel->IsCollapsed(); }));
    EXPECT_TRUE(category.scrollRight.rect.IsRectEmpty());
    // It still fits: an arrow would cover the last panel.
    LayOut(least);
    EXPECT_TRUE(category.scrollRight.rect.IsRectEmpty());
    EXPECT_FALSE(category.ScrollHorz(FALSE));

    LayOut(least - 100);
    EXPECT_TRUE(category.scrollLeft.rect.IsRectEmpty());
    EXPECT_FALSE(category.scrollRight.rect.IsRectEmpty());
    EXPECT_TRUE(category.ScrollHorz(FALSE, 60));
    EXPECT_EQ(category.nScrollOffset, 60);
    EXPECT_FALSE(category.scrollLeft.rect.IsRectEmpty());
    // The order jumps between the ends and the middle, so the row has to scroll both ways and also
    // stop where both arrows may be needed.
    for (const int index : {7, 0, 4, 6, 1}) {
        CZavuBaseRibbonElement& wanted = category.GetPanel(index)->collapsedButton;
        category.EnsureVisible(&wanted);
        // An empty rectangle intersects nothing and would pass the check below unnoticed, hence
        // the assertion. For an arrow that is not shown the same effect is welcome.
        ASSERT_FALSE(wanted.rect.IsRectEmpty()) << index;
        for (const CRect& arrow : {category.scrollLeft.rect, category.scrollRight.rect}) {
            EXPECT_FALSE(CRect().IntersectRect(&arrow, &wanted.rect)) << "an arrow covers panel " << index;
        }
    }
    // Scrolls until ScrollHorz() reports that there is nothing further to the right.
    while (category.ScrollHorz(FALSE)) {
    }
    EXPECT_TRUE(category.scrollRight.rect.IsRectEmpty());
    EXPECT_LE(category.arPanels.back()->rect.right, category.rect.right);
    EXPECT_FALSE(category.arPanels.back()->rect.IsRectEmpty());
    // Hidden panels take no room.
    category.nKey = 1;
    for (int i = 0; i < 8; i++) {
        category.GetPanel(i)->nKey = i + 1;
        // Panels 0 and 1 stay, and these two fit easily into the width that was too small for
        // eight. The keys must be set first, as GetPanelKey() builds on them.
        if (i > 1) {
            ribbon.customizeState.arHiddenPanels.push_back(
                CZavuRibbonCustomizeState::GetPanelKey(category.GetPanel(i)));
        }
    }
    LayOut(least - 100);
    EXPECT_TRUE(category.scrollRight.rect.IsRectEmpty());
    EXPECT_TRUE(category.arPanels.back()->rect.IsRectEmpty());
}

TEST_F(LayoutTest, PanelsMayStandOneBelowAnother) {
    category.bColumnLayout = TRUE;
    for (const LPCTSTR name : {u"Font", u"Colors", u"Shape"}) {
        AddBoxes(name, 2).EnableLaunchButton(1100);
    }
    const CZavuRibbonPanel& font = *category.GetPanel(0);
    CZavuRibbonPanel& colors = *category.GetPanel(1);
    const CZavuRibbonPanel& shape = *category.GetPanel(2);
    const auto layOut = [&](int width, int height) {
        category.rect = CRect(0, 0, width, height);
        category.RecalcLayout(&dc);
    };
    layOut(200, 1000);
    // The width is 200 less 4 on both sides. Each panel begins 8 pixels below the previous one and
    // adds 16 to its own height.
    EXPECT_EQ(colors.rect, CRect(CPoint(4, font.rect.bottom + 8), CSize(192, colors.GetHeight(&dc) + 16)));
    EXPECT_EQ(colors.rectCaption.right, colors.rect.right);
    EXPECT_EQ(colors.launchButton.rect.right, colors.rect.right - 1);
    EXPECT_EQ(colors.GetElement(1)->rect.Size(), kLarge);
    EXPECT_FALSE(shape.rect.IsRectEmpty());

    // Two large boxes need 120 pixels and no longer fit into 110, but the column of 90 does. The
    // height is passed by value, so it remains the old top of the third panel while the layout
    // changes it.
    layOut(kIntermediate.cx + 20, shape.rect.top);
    EXPECT_EQ(colors.GetElement(1)->rect.Size(), kIntermediate) << "there is less room for them";
    EXPECT_TRUE(shape.rect.IsRectEmpty()) << "it would stand below the others, outside";
    EXPECT_TRUE(shape.GetElement(0)->rect.IsRectEmpty());
}

TEST_F(LayoutTest, NamesGiveKeyTips) {
    // All marked letters are collected with their case kept, keys after a line break replace them,
    // and a doubled & counts as a marked & that is also shown. A missing name is shown as a space,
    // like an empty one.
    const struct {
        LPCTSTR name;
        LPCTSTR shown;
        LPCTSTR keys;
    } cases[] = {{u"&Home", u"Home", u"H"},
                 {u"Pa&ge &Layout", u"Page Layout", u"gL"},
                 {u"Insert\nN", u"Insert", u"N"},
                 {u"Cut && Paste", u"Cut & Paste", u"&"},
                 {u"", u" ", u""},
                 {nullptr, u" ", u""}};
    category.tab.bIsTruncated = TRUE;
    for (const auto& [name, shown, keys] : cases) {
        category.SetName(name);
        EXPECT_EQ(category.GetDisplayName(), shown);
        EXPECT_EQ(category.tab.GetToolTipText(), shown);
        EXPECT_EQ(category.tab.strKeys, keys);
    }
}

TEST_F(LayoutTest, TheUserOrdersHidesAndNamesPanels) {
    CZavuRibbonCustomizeState& state = ribbon.customizeState;
    std::vector<CZavuRibbonPanel*> panels;
    for (int i = 0; i < 3; i++) {
        panels.push_back(category.AddPanel(u"P"));
        panels.back()->nKey = i + 1;
    }
    // Without a key for the category there is none for its panels either.
    EXPECT_EQ(CZavuRibbonCustomizeState::GetPanelKey(panels[0]), -1);
    category.nKey = 0;
    state.arHiddenCategories = {0};
    // The panel's key stands in the upper 16 bits and the category's in the lower: 1 and 0 give
    // 0x10000.
    EXPECT_EQ(CZavuRibbonCustomizeState::GetPanelKey(panels[0]), 0x10000);
    // The category with key 0 stays visible even though it is listed as hidden.
    EXPECT_FALSE(state.IsCategoryHidden(&category));

    // Without any position: hidden panels come last.
    state.arHiddenPanels = {0x20000};
    EXPECT_EQ(state.GetPanelsInOrder(panels), (std::vector{panels[0], panels[2], panels[1]}));
    EXPECT_TRUE(state.mapPanelOrder.empty()) << "the user has moved none, and the next version may order them anew";

    // With all: these hold.
    state.arHiddenPanels.clear();
    // Maps a panel's key to its position: the second panel is at 0, the third at 1, the first at
    // 2.
    const std::map<int, int> order{{0x10000, 2}, {0x20000, 0}, {0x30000, 1}};
    state.mapPanelOrder = order;
    EXPECT_EQ(state.GetPanelsInOrder(panels), (std::vector{panels[1], panels[2], panels[0]}));
    EXPECT_EQ(state.mapPanelOrder, order);

    // Neither a new panel nor one without a key upsets the user's order.
    panels.insert(panels.begin() + 2, category.AddPanel(u"New"));
    panels[2]->nKey = 4;
    panels.push_back(category.AddPanel(u"No key"));
    // The panel without a key comes first. The new one stands right behind panels[1], which it
    // also follows in the list, and the three others keep their order.
    EXPECT_EQ(state.GetPanelsInOrder(panels), (std::vector{panels[4], panels[1], panels[2], panels[3], panels[0]}));

    state.mapPanelNames = {{0x10000, u"Mine"}};
    EXPECT_EQ(panels[0]->GetDisplayName(), u"Mine");
    EXPECT_EQ(panels[1]->GetDisplayName(), u"P");
}
