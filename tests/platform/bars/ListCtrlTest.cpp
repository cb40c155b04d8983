#include "platform/bars/ListCtrl.h"

#include <gtest/gtest.h>

#include "tests/hands/User.h"

namespace {

/// Sorts by the texts of a column, which it finds through the rows' data.
class Names : public CMFCListCtrl {
public:
    int OnCompareItems(LPARAM first, LPARAM second, int column) override {
        return TextOf(first, column).Compare(TextOf(second, column));
    }

private:
    CString TextOf(LPARAM data, int column) {
        LVFINDINFO sought{};
        sought.flags = LVFI_PARAM;
        sought.lParam = data;
        return GetItemText(FindItem(&sought), column);
    }
};

TEST(CMFCListCtrlTest, HeaderClicksSortUpAndDown) {
    CWnd parent;
    parent.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 300, 200), nullptr, 0);
    Names list;
    ASSERT_TRUE(list.Create(WS_CHILD | WS_VISIBLE | LVS_REPORT, CRect(0, 0, 300, 200), &parent, 1));
    list.InsertColumn(0, u"Name", LVCFMT_LEFT, 100);
    list.InsertColumn(1, u"City", LVCFMT_LEFT, 100);
    constexpr LPCTSTR kRows[][2] = {{u"b", u"X"}, {u"a", u"Z"}, {u"c", u"Y"}};
    for (int row = 0; row < 3; ++row) {
        list.InsertItem(row, kRows[row][0]);
        list.SetItemText(row, 1, kRows[row][1]);
        list.SetItemData(row, static_cast<DWORD_PTR>(row));
    }
    list.EnableMarkSortedColumn();

    const auto click = [&](int column) {
        CRect item;
        CHeaderCtrl* const header = list.GetHeaderCtrl();
        header->GetItemRect(column, &item);
        user::Click(*header, item.CenterPoint());
    };
    const auto order = [&] { return list.GetItemText(0, 0) + list.GetItemText(1, 0) + list.GetItemText(2, 0); };
    click(0);
    EXPECT_EQ(order(), u"abc");
    click(0);
    EXPECT_EQ(order(), u"cba");
    click(1);
    EXPECT_EQ(order(), u"bca");
    EXPECT_EQ(list.GetSelectedColumn(), 1);
}

}  // namespace
