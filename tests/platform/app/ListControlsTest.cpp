#include <vector>

#include "platform/app/controls/CheckListBox.h"
#include "platform/app/controls/ComboBox.h"
#include "platform/app/controls/ListBox.h"
#include "platform/app/controls/ListCtrl.h"
#include "tests/hands/User.h"
#include "tests/platform/app/ControlsTest.h"

namespace {

using ListControlsTest = ControlsTest;

TEST_F(ListControlsTest, RowsOfAListView) {
    CListCtrl list;
    ASSERT_TRUE(list.Create(WS_CHILD | WS_VISIBLE | LVS_REPORT, CRect(0, 0, 200, 150), &parent, 1));
    list.InsertColumn(0, u"Name", LVCFMT_LEFT, 80);
    list.InsertColumn(1, u"Text", LVCFMT_LEFT, 80);
    const CString text(u'x', 1000);
    for (int row = 0; row < 5; ++row) {
        list.InsertItem(row, u"row");
        list.SetItemData(row, static_cast<DWORD_PTR>(row) * 10);
        list.SetItemText(row, 1, text);
    }
    EXPECT_EQ(list.GetItemText(4, 1), text);
    EXPECT_EQ(list.GetHeaderCtrl()->GetItemCount(), 2);

    list.SetItemState(1, LVIS_SELECTED, LVIS_SELECTED);
    list.SetItemState(3, LVIS_SELECTED, LVIS_SELECTED);
    std::vector<DWORD_PTR> selected;
    POSITION position = list.GetFirstSelectedItemPosition();
    while (position) {
        selected.push_back(list.GetItemData(list.GetNextSelectedItem(position)));
    }
    EXPECT_EQ(selected, (std::vector<DWORD_PTR>{10, 30}));
}

class PictureBox : public CComboBox {
public:
    void MeasureItem(LPMEASUREITEMSTRUCT item) override { item->itemHeight = 31; }
    int CompareItem(LPCOMPAREITEMSTRUCT items) override {
        return static_cast<int>(items->itemData1) - static_cast<int>(items->itemData2);
    }
    void DrawItem(LPDRAWITEMSTRUCT item) override { drawn.push_back(item->itemData); }
    std::vector<ULONG_PTR> drawn;
};

TEST_F(ListControlsTest, OwnerDrawnComboBoxAsksItsObject) {
    PictureBox box;
    ASSERT_TRUE(box.Create(WS_CHILD | WS_VISIBLE | CBS_DROPDOWNLIST | CBS_OWNERDRAWFIXED | CBS_SORT,
                           CRect(0, 0, 100, 200), &parent, 2));
    for (const UINT_PTR value : {30, 10, 20}) {
        box.AddString(reinterpret_cast<LPCTSTR>(value));
    }
    EXPECT_EQ(box.GetItemHeight(0), 31);
    EXPECT_EQ(box.GetItemData(0), 10u);
    EXPECT_EQ(box.GetItemData(2), 30u);
    box.SetCurSel(1);
    box.UpdateWindow();
    EXPECT_EQ(box.drawn, std::vector<ULONG_PTR>{20});
}

TEST_F(ListControlsTest, ListBoxTexts) {
    CListBox list;
    ASSERT_TRUE(list.Create(WS_CHILD | WS_VISIBLE | LBS_EXTENDEDSEL, CRect(0, 0, 100, 100), &parent, 3));
    for (const LPCTSTR text : {u"alpha", u"beta", u"gamma"}) {
        list.AddString(text);
    }
    CString text;
    list.GetText(1, text);
    EXPECT_EQ(text, u"beta");
    list.SelItemRange(TRUE, 0, 2);
    list.SelItemRange(FALSE, 0, 1);
    EXPECT_EQ(list.GetSelCount(), 1);
    EXPECT_EQ(CWnd::FromHandle(list.m_hWnd), &list);
    list.GetText(7, text);
    EXPECT_TRUE(text.IsEmpty());
}

TEST_F(ListControlsTest, ChecksStayWithTheirRows) {
    CCheckListBox list;
    ASSERT_TRUE(list.Create(WS_CHILD | WS_VISIBLE | LBS_SORT | LBS_NOTIFY, CRect(0, 0, 100, 100), &parent, 4));
    list.AddString(u"b");
    list.SetCheck(0, BST_CHECKED);
    list.AddString(u"c");
    list.Enable(1, FALSE);
    list.AddString(u"a");
    const auto checks = [&list] { return std::vector{list.GetCheck(0), list.GetCheck(1), list.GetCheck(2)}; };
    EXPECT_EQ(checks(), (std::vector{0, 1, 0}));
    for (int row = 0; row < 3; ++row) {
        CRect place;
        list.GetItemRect(row, place);
        user::Click(list, CPoint(8, place.top + 8));
    }
    EXPECT_EQ(checks(), (std::vector{1, 0, 0}));
    EXPECT_EQ(list.GetCurSel(), 2);
    list.DeleteString(0);
    EXPECT_EQ(list.GetCheck(0), 0);
    EXPECT_FALSE(list.IsEnabled(1));
}

}  // namespace
