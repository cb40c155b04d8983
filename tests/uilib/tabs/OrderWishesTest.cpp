// Somebody wants tabs in a certain order, and a certain page in front.

#include <deque>

#include "tests/hands/Wishes.h"
#include "tests/uilib/controls/Host.h"
#include "uilib/tabs/TabWnd.h"

namespace {

TEST(TabWishes, TabsStandWhereTheyWereDraggedAndThePageInFrontStays) {
    user::TryWishes([](user::Wish& wish) {
        Host parent;
        parent.MoveWindow(0, 0, 900, 200);
        CZavuTabWnd tabs;
        const int style =
            wish.Pick({CZavuTabWnd::Style3D, CZavuTabWnd::Style3DScrolled, CZavuTabWnd::StyleSlant,
                       CZavuTabWnd::StyleRoundedScrolled, CZavuTabWnd::StyleFlat, CZavuTabWnd::StyleLabelOnly});
        ASSERT_TRUE(tabs.Create(style, CRect(0, 0, 900, 200), &parent, 1,
                                wish.Pick({CZavuTabWnd::LocationTop, CZavuTabWnd::LocationBottom}), TRUE));
        tabs.m_bAutoDestroy = false;
        tabs.m_bMDITabsMode = wish.Maybe(3);
        std::deque<CWnd> pages;
        std::string order;
        for (int count = wish.Number(2, 7); count > 0; --count) {
            const char name = static_cast<char>('a' + pages.size());
            pages.emplace_back().Create(AfxRegisterWndClass(0), nullptr, WS_CHILD | WS_VISIBLE, CRect(), &tabs,
                                        static_cast<UINT>(name));
            CString label(static_cast<WCHAR>(name));
            for (int length = wish.Number(0, 9); length > 0; --length) {
                label += u'w';
            }
            tabs.AddTab(&pages.back(), label);
            order += name;
        }
        tabs.SetActiveTab(0);
        const auto shown = [&] {
            std::vector<std::pair<int, char>> places;
            for (int tab = 0; tab < tabs.GetTabCount(); ++tab) {
                CRect rect;
                tabs.GetTabRect(tab, rect);
                places.emplace_back(rect.left, static_cast<char>(tabs.GetTabWnd(tab)->GetDlgCtrlID()));
            }
            std::ranges::sort(places);
            std::string letters;
            for (const auto& [left, letter] : places) {
                letters += letter;
            }
            return letters;
        };
        const auto rectOf = [&](char letter) {
            CRect rect;
            tabs.GetTabRect(tabs.GetTabFromHwnd(pages[static_cast<std::size_t>(letter - 'a')]), rect);
            return rect;
        };
        char front = 'a';
        for (int step = wish.Number(1, 6); step > 0 && order.size() > 1; --step) {
            const auto from = static_cast<std::size_t>(wish.Number(0, static_cast<int>(order.size()) - 1));
            const char chosen = order[from];
            if (wish.Maybe(4)) {
                wish.Note(std::string("closes page ") + chosen);
                tabs.RemoveTab(tabs.GetTabFromHwnd(pages[static_cast<std::size_t>(chosen - 'a')]));
                pages[static_cast<std::size_t>(chosen - 'a')].DestroyWindow();
                order.erase(from, 1);
                front = chosen == front ? static_cast<char>(tabs.GetActiveWnd()->GetDlgCtrlID()) : front;
            } else {
                const auto to = static_cast<std::size_t>(wish.Number(0, static_cast<int>(order.size()) - 1));
                wish.Note(std::string("drags ") + chosen + " to " + order[to]);
                const CRect grip = rectOf(chosen);
                const CPoint start(wish.Number(grip.left + grip.Width() / 3, grip.right - grip.Width() / 3),
                                   grip.CenterPoint().y);
                const CPoint end = from == to ? start : rectOf(order[to]).CenterPoint();
                user::Press(tabs, start);
                for (int moves = wish.Number(0, 9), move = 1; move <= moves; ++move) {
                    user::Mouse(tabs, CPoint(start.x + (end.x - start.x) * move / (moves + 1), end.y));
                }
                user::Mouse(tabs, end);
                user::Release(tabs, end);
                order.erase(from, 1);
                order.insert(to, 1, chosen);
                front = chosen;
            }
            EXPECT_EQ(shown(), order);
            EXPECT_EQ(static_cast<char>(tabs.GetActiveWnd()->GetDlgCtrlID()), front);
            for (const char letter : order) {
                EXPECT_EQ(pages[static_cast<std::size_t>(letter - 'a')].IsWindowVisible() != FALSE, letter == front);
            }
        }
        tabs.DestroyWindow();
        parent.DestroyWindow();
    });
}

}  // namespace
