#include "uilib/controls/dialogs/StaticLayout.h"

#include <gtest/gtest.h>

#include "platform/app/controls/ComboBox.h"
#include "platform/app/controls/Static.h"

namespace {

using Layout = CZavuStaticLayout;

constexpr UINT kControl = 100;

class StaticLayoutTest : public testing::Test {
protected:
    StaticLayoutTest() {
        host.CreateEx(0, nullptr, nullptr, WS_POPUP, CRect(0, 0, 333, 201), nullptr, 0);
        control.Create(nullptr, WS_CHILD, kPlace, &host, kControl);
        layout.Create(&host);
        layout.SetMinSize({333, 201});
    }

    void Resize(int width, int height) {
        host.SetWindowPos(nullptr, 0, 0, width, height, SWP_NOMOVE | SWP_NOZORDER);
        layout.AdjustLayout();
    }
    CRect Place(const CWnd& window) const {
        CRect place;
        window.GetWindowRect(&place);
        host.ScreenToClient(&place);
        return place;
    }

    static constexpr RECT kPlace{57, 31, 157, 61};
    CWnd host;
    CStatic control;
    Layout layout;
};

TEST_F(StaticLayoutTest, ControlsMoveAndGrowByTheirShare) {
    const struct {
        int moves;
        int grows;
        CSize moveRatio;
        CSize sizeRatio;
        CRect expected;  // after the window has grown by 100 and 40
    } cases[] = {
        {Layout::None, Layout::None, {100, 100}, {100, 100}, {57, 31, 157, 61}},
        {Layout::Both, Layout::None, {100, 100}, {100, 100}, {157, 71, 257, 101}},
        {Layout::None, Layout::Both, {100, 100}, {100, 100}, {57, 31, 257, 101}},
        {Layout::Horizontal, Layout::Horizontal, {50, 50}, {50, 50}, {107, 31, 257, 61}},
        {Layout::Both, Layout::Vertical, {0, 50}, {100, 100}, {57, 51, 157, 121}},
        {Layout::Both, Layout::None, {33, 0}, {0, 0}, {90, 31, 190, 61}},
    };
    for (const auto& test : cases) {
        Layout own;
        own.Create(&host);
        ASSERT_TRUE(own.AddAnchor(kControl, test.moves, test.grows, test.moveRatio, test.sizeRatio));
        Resize(433, 241);
        own.AdjustLayout();
        EXPECT_EQ(Place(control), test.expected) << test.moves << ' ' << test.grows;
        Resize(333, 201);
        own.AdjustLayout();
        EXPECT_EQ(Place(control), CRect(kPlace)) << "back where it was, to the pixel";
    }
}

TEST_F(StaticLayoutTest, AWindowSmallerThanDesignedCutsItsControlsOff) {
    ASSERT_TRUE(layout.AddAnchor(kControl, Layout::Both, Layout::Both));
    Resize(50, 20);
    EXPECT_EQ(Place(control), CRect(kPlace));
}

TEST_F(StaticLayoutTest, AnswersWhetherAnAnchorWasAdded) {
    EXPECT_FALSE(layout.AddAnchor(kControl + 1, Layout::Both, Layout::None)) << "no such control";
    EXPECT_FALSE(layout.AddAnchorByHandle(host, Layout::Both, Layout::None));
    EXPECT_FALSE(Layout().AddAnchor(kControl, Layout::Both, Layout::None)) << "no window";
    EXPECT_TRUE(layout.AddAnchor(kControl, Layout::Horizontal, Layout::None));
    EXPECT_FALSE(layout.AddAnchor(kControl, Layout::Vertical, Layout::None)) << "the first one stays";
    Resize(343, 211);
    EXPECT_EQ(Place(control), CRect(kPlace) + CPoint(10, 0));

    Layout early;
    CWnd empty;
    ASSERT_TRUE(empty.CreateEx(0, nullptr, nullptr, WS_POPUP, CRect(), nullptr, 0));
    CStatic inside;
    inside.Create(nullptr, WS_CHILD, kPlace, &empty, kControl);
    early.Create(&empty);
    EXPECT_FALSE(early.AddAnchor(kControl, Layout::Both, Layout::None)) << "nothing to measure by";
}

TEST_F(StaticLayoutTest, ControlsMayBeGoneMeanwhile) {
    CStatic other;
    other.Create(nullptr, WS_CHILD, kPlace, &host, kControl + 1);
    ASSERT_TRUE(layout.AddAnchor(kControl, Layout::Both, Layout::None));
    ASSERT_TRUE(layout.AddAnchor(kControl + 1, Layout::Both, Layout::None));
    control.DestroyWindow();
    Resize(343, 211);
    EXPECT_EQ(Place(other), CRect(kPlace) + CPoint(10, 10));
}

TEST_F(StaticLayoutTest, OnlyComboBoxesThatAreAlwaysOpenGrowInHeight) {
    for (const DWORD kind : {CBS_SIMPLE, CBS_DROPDOWN, CBS_DROPDOWNLIST}) {
        CComboBox box;
        box.Create(WS_CHILD | WS_VISIBLE | kind, CRect(10, 10, 110, 90), &host, kControl + 1);
        const CRect before = Place(box);
        Layout own;
        own.Create(&host);
        ASSERT_TRUE(own.AddAnchor(kControl + 1, Layout::None, Layout::Both));
        Resize(343, 231);
        own.AdjustLayout();
        EXPECT_EQ(Place(box).Size() - before.Size(), CSize(10, kind == CBS_SIMPLE ? 30 : 0)) << kind;
        Resize(333, 201);
    }
}

}  // namespace
