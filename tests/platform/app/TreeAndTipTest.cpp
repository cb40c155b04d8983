/*
 * Calls tree controls and tool tips as a program would and reads back what they hold or show. The
 * tip tests follow notifications: TTN_SHOW goes to the parent and is reflected to the tip, which
 * then places itself, while a request for text is answered by the parent window. The helper
 * classes take part through their message maps, so each handler needs its entry there.
 */
#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/app/controls/TreeCtrl.h"
#include "platform/app/core/Handlers.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "tests/platform/app/ControlsTest.h"

namespace {

using TreeAndTipTest = ControlsTest;

TEST_F(TreeAndTipTest, ValuesOfTreeItems) {
    CTreeCtrl tree;
    ASSERT_TRUE(tree.Create(WS_CHILD | WS_VISIBLE | TVS_HASBUTTONS | TVS_LINESATROOT | TVS_CHECKBOXES,
                            CRect(0, 0, 200, 150), &parent, 1));
    const HTREEITEM item = tree.InsertItem(u"Tables", 3, 4);
    const HTREEITEM child = tree.InsertItem(u"dbo.Orders", item);
    EXPECT_TRUE(tree.ItemHasChildren(item));
    EXPECT_EQ(tree.GetParentItem(child), item);
    EXPECT_EQ(tree.GetParentItem(item), nullptr);
    int image = 0;
    int selectedImage = 0;
    tree.GetItemImage(item, image, selectedImage);
    // Packs both image numbers into one check: 3 and 4 make 34.
    EXPECT_EQ(image * 10 + selectedImage, 34);
    tree.SetItemData(child, 77);
    EXPECT_EQ(tree.GetItemData(child), 77u);
    tree.SetCheck(child);
    EXPECT_TRUE(tree.GetCheck(child));
    // The check mark lives in the same state word, so a mask of TVIS_BOLD alone must leave it
    // untouched.
    tree.SetItemState(child, TVIS_BOLD, TVIS_BOLD);
    EXPECT_TRUE(tree.GetCheck(child));
    // With its terminator, a text of 259 just fills a buffer of MAX_PATH characters, and one of
    // 260 no longer fits.
    for (const int length : {0, 259, 260, 5000}) {
        const CString text(u'x', length);
        tree.SetItemText(child, text);
        EXPECT_EQ(tree.GetItemText(child), text);
    }
    CRect place;
    // The parent item is not expanded, so its child has no place on the screen.
    EXPECT_FALSE(tree.GetItemRect(child, place, TRUE));
    ASSERT_TRUE(tree.GetItemRect(item, place, TRUE));
    UINT flags = 0;
    EXPECT_EQ(tree.HitTest(place.CenterPoint(), &flags), item);
    EXPECT_EQ(flags, TVHT_ONITEMLABEL);
}

/// A tip that finds its own place.
class PlacedTip : public CToolTipCtrl {
public:
    void OnShow(NMHDR*, LRESULT* result) {
        SetWindowPos(nullptr, 11, 22, 33, 44, SWP_NOACTIVATE | SWP_NOZORDER);
        *result = TRUE;
    }
    DECLARE_MESSAGE_MAP()
};
BEGIN_MESSAGE_MAP(PlacedTip, CToolTipCtrl)
ON_NOTIFY_REFLECT(TTN_SHOW, OnShow)
END_MESSAGE_MAP()

TEST_F(TreeAndTipTest, TipsHearOfThemselvesThroughTheirParent) {
    PlacedTip tip;
    ASSERT_TRUE(tip.Create(&parent));
    EXPECT_TRUE(tip.AddTool(&parent, u"first", CRect(0, 0, 10, 10), 5));
    EXPECT_TRUE(tip.AddTool(&parent, u"whole window"));
    EXPECT_EQ(tip.GetToolCount(), 2);
    tip.UpdateTipText(u"second", &parent, 5);
    CString text;
    tip.GetText(text, &parent, 5);
    EXPECT_EQ(text, u"second");
    TOOLINFO tool;
    ASSERT_TRUE(tip.GetToolInfo(tool, &parent, 5));
    // A tracking tip is shown by message, without a mouse resting on the tool.
    tool.uFlags |= TTF_TRACK;
    tool.lpszText = text.GetBuffer();
    tip.SetToolInfo(&tool);
    tip.SendMessage(TTM_TRACKACTIVATE, TRUE, reinterpret_cast<LPARAM>(&tool));
    EXPECT_TRUE(tip.IsWindowVisible());
    CRect place;
    tip.GetWindowRect(place);
    // Position and size become edges: 11 + 33 = 44 and 22 + 44 = 66.
    EXPECT_EQ(place, CRect(11, 22, 44, 66));
    tip.DelTool(&parent, 5);
    EXPECT_FALSE(tip.IsWindowVisible());
    EXPECT_EQ(tip.GetToolCount(), 1);
}

class TextGiver : public CWnd {
public:
    void OnNeedText(UINT, NMHDR* header, LRESULT*) { reinterpret_cast<NMTTDISPINFO*>(header)->lpszText = text_.data(); }
    DECLARE_MESSAGE_MAP()

private:
    // A member, since the tip reads the pointer after OnNeedText has returned.
    std::u16string text_ = u"given";
};
BEGIN_MESSAGE_MAP(TextGiver, CWnd)
ON_NOTIFY_RANGE(TTN_NEEDTEXT, 0, 0xFFFF, OnNeedText)
END_MESSAGE_MAP()

TEST_F(TreeAndTipTest, WindowsAreToolsOfTheirParent) {
    TextGiver giver;
    ASSERT_TRUE(giver.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP, 0, 0, 300, 200, nullptr, nullptr));
    CWnd child;
    ASSERT_TRUE(child.Create(u"Static", nullptr, WS_CHILD | WS_VISIBLE, CRect(0, 0, 10, 10), &giver, 3));
    CToolTipCtrl tip;
    ASSERT_TRUE(tip.Create(&giver));
    // No text is given, so the tip has to ask giver for it.
    tip.AddTool(&child);
    CString text;
    tip.GetText(text, &child);
    EXPECT_EQ(text, u"given");
}

}  // namespace
