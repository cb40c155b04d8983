/*
 * Checks how CZavuRibbonBar::FindNextFocusedElement picks the element that a key leads to, with no
 * ribbon or window created. Each test puts buttons at fixed rectangles, asks for the next one by
 * index, and reads the scroll value that the same call hands back.
 */
#include <gtest/gtest.h>

#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/elements/RibbonButton.h"

namespace {

/// Elements at given places, named by their index.
class Navigation : public testing::Test {
protected:
    void Place(std::initializer_list<CRect> places) {
        for (const CRect& place : places) {
            buttons.push_back(std::make_unique<CZavuRibbonButton>());
            // The rectangle is set by hand, since no layout runs here.
            buttons.back()->rect = place;
            buttons.back()->bCompactMode = TRUE;
            // Raw pointers in the same order as the owning vector, so an index means the same
            // button in both.
            elements.push_back(buttons.back().get());
        }
    }
    /// The index of the next element; -1: none.
    int Next(UINT key, int from, bool leftScrolls = false, bool rightScrolls = false) {
        const CZavuBaseRibbonElement* const next = CZavuRibbonBar::FindNextFocusedElement(
            key, elements, area, elements[from], leftScrolls, rightScrolls, scroll);
        // A null result is not among the elements, so the search ends at the end and gives -1.
        const auto found = std::ranges::find(elements, next);
        return found == elements.end() ? -1 : static_cast<int>(found - elements.begin());
    }

    const CRect area{0, 0, 300, 60};
    std::vector<std::unique_ptr<CZavuRibbonButton>> buttons;
    CZavuRibbonElements elements;
    int scroll = 0;
};

}  // namespace

TEST_F(Navigation, ArrowsFollowThePlacesAndTabTheOrder) {
    // Two rows of two, and one below nothing.
    Place({{0, 0, 40, 20}, {50, 0, 90, 20}, {0, 30, 40, 50}, {50, 30, 90, 50}, {200, 0, 240, 20}});
    EXPECT_EQ(Next(VK_RIGHT, 0), 1);
    EXPECT_EQ(Next(VK_DOWN, 1), 3);
    EXPECT_EQ(Next(VK_UP, 2), 0);
    EXPECT_EQ(Next(VK_UP, 0), -1) << "nothing is above";
    // Button 4 is the last of the top row, so Right wraps to button 0 and not into the second row.
    EXPECT_EQ(Next(VK_RIGHT, 4), 0) << "the row begins again";
    EXPECT_EQ(Next(VK_LEFT, 2), 3);
    EXPECT_EQ(Next(VK_TAB, 4), 0);
    EXPECT_EQ(scroll, 0);

    buttons[1]->rect.SetRectEmpty();
    EXPECT_EQ(Next(VK_TAB, 0), 2) << "what does not show is passed by";
}

TEST_F(Navigation, AnEdgeThatScrollsAsksForThat) {
    Place({{0, 0, 40, 20}, {50, 0, 90, 20}});
    // The sign is the side to scroll to. 1 goes on in the key's direction, 2 wraps to the far
    // side: Right at the last button gives 1 if the right side scrolls, but -2 if only the left
    // does.
    const struct {
        UINT key;
        int from;
        bool left;
        bool right;
        int scroll;
    } cases[] = {
        {VK_TAB, 1, false, true, 1},    {VK_TAB, 1, true, false, -2},  {VK_RIGHT, 1, false, true, 1},
        {VK_RIGHT, 1, true, false, -2}, {VK_LEFT, 0, true, false, -1}, {VK_LEFT, 0, false, true, 2},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(Next(each.key, each.from, each.left, each.right), -1);
        EXPECT_EQ(scroll, each.scroll) << each.key << " from " << each.from;
    }
}

TEST_F(Navigation, AnElementOutsideTheAreaEndsTheSearch) {
    // Its top at 100 lies below the area, which ends at 60.
    Place({{0, 100, 40, 120}});
    EXPECT_EQ(Next(VK_RIGHT, 0), -1);
    EXPECT_EQ(Next(VK_LEFT, 0), -1);
}
