#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "platform/controls/StandardControls.h"
#include "shell/frame/FrameMessages.h"
#include "shell/views/MorlithLeftTreeView.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"

namespace {

/// Notes which items it is asked to show.
class Frame : public CWnd {
public:
    std::vector<HTREEITEM> m_shown;
    LRESULT m_answer = 1;

protected:
    LRESULT OnShow(WPARAM item, LPARAM) {
        m_shown.push_back(reinterpret_cast<HTREEITEM>(item));
        return m_answer;
    }
    DECLARE_MESSAGE_MAP()
};
BEGIN_MESSAGE_MAP(Frame, CWnd)
ON_MESSAGE(UWM_SHOW_TREE_ITEM, OnShow)
END_MESSAGE_MAP()

class TreePaneTest : public testing::Test {
protected:
    void SetUp() override {
        controls::RegisterStandardControls();
        ASSERT_TRUE(m_frame.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 400, 400), nullptr, 0));
        m_program.m_pMainWnd = &m_frame;
        auto* const view = new CMorlithLeftTreeView;  // deletes itself
        view->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(0, 0, 400, 400), &m_frame, 1);
        m_tree = reinterpret_cast<CTreeCtrl*>(view->SendMessage(UWM_GET_TREE_CTRL));
        m_tables = m_tree->InsertItem(u"Tables(2)", 0, 0, TVI_ROOT);
        m_customers = m_tree->InsertItem(u"dbo.Customers", 0, 0, m_tables);
        m_details = m_tree->InsertItem(u"dbo.Order Details", 0, 0, m_tables);
        m_tree->Expand(m_tables, TVE_EXPAND);
        user::Pump();
    }

    CPoint LabelOf(HTREEITEM item) const {
        CRect label;
        m_tree->GetItemRect(item, &label, TRUE);
        return label.CenterPoint();
    }
    CPoint BoxOf(HTREEITEM item) const {
        CPoint place = LabelOf(item);
        UINT flags = 0;
        while (m_tree->HitTest(place, &flags) == item && !(flags & TVHT_ONITEMSTATEICON)) {
            --place.x;
        }
        return place;
    }
    /// The program is busy, and the pointer is elsewhere before it gets to the click.
    void ClickAndLeave(CPoint place) const {
        user::QueueClick(m_tree->m_hWnd, place);
        user::Queue(m_tree->m_hWnd, hands::MoveTo(user::Spot(m_tree->m_hWnd, {390, 390}).place));
        user::Pump();
    }

    CWinApp m_program{u"Tree test"};
    Frame m_frame;
    CTreeCtrl* m_tree = nullptr;
    HTREEITEM m_tables = nullptr;
    HTREEITEM m_customers = nullptr;
    HTREEITEM m_details = nullptr;
};

TEST_F(TreePaneTest, AClickCountsWhereItWasMade) {
    ClickAndLeave(LabelOf(m_details));
    EXPECT_EQ(m_frame.m_shown, std::vector{m_details});
    ClickAndLeave(BoxOf(m_tables));
    for (const HTREEITEM item : {m_tables, m_customers, m_details}) {
        EXPECT_TRUE(m_tree->GetCheck(item));
    }
}

TEST_F(TreePaneTest, TheMenuOfARightClickOpensWhereThatWasMade) {
    user::Click(m_tree->m_hWnd, LabelOf(m_details));
    CRect menu;
    const Script script({[&menu] {
        ::GetWindowRect(::FindWindow(u"#32768", nullptr), &menu);
        user::QueueKeys({VK_ESCAPE});
    }});
    const user::Spot label(m_tree->m_hWnd, LabelOf(m_details));
    for (const desktop::EventDetail& event : hands::Click(label.place, desktop::MouseButton::Right)) {
        user::Queue(label.receiver, event);
    }
    user::Queue(label.receiver, hands::MoveTo(user::Spot(m_tree->m_hWnd, {390, 390}).place));
    user::Pump();
    EXPECT_EQ(menu.TopLeft(), CPoint(label.place));
}

TEST_F(TreePaneTest, AClickShowsWhatIsNotShownYet) {
    user::Click(m_tree->m_hWnd, LabelOf(m_customers));
    user::Keys({VK_DOWN});
    ASSERT_EQ(m_tree->GetSelectedItem(), m_details);
    user::Click(m_tree->m_hWnd, LabelOf(m_details));
    user::Click(m_tree->m_hWnd, LabelOf(m_details));
    EXPECT_EQ(m_frame.m_shown, (std::vector{m_customers, m_details})) << "once is enough";
    m_tree->DeleteItem(m_details);
    m_details = m_tree->InsertItem(u"dbo.Order Details", 0, 0, m_tables);
    user::Click(m_tree->m_hWnd, LabelOf(m_details));
    EXPECT_EQ(m_frame.m_shown.size(), 3u) << "another one, though it may have the same handle";
}

TEST_F(TreePaneTest, WhatWasShownIsShownAgainAfterAnotherOneFailed) {
    user::Click(m_tree->m_hWnd, LabelOf(m_customers));
    m_frame.m_answer = 0;
    user::Click(m_tree->m_hWnd, LabelOf(m_details));
    m_frame.m_answer = 1;
    user::Click(m_tree->m_hWnd, LabelOf(m_customers));
    EXPECT_EQ(m_frame.m_shown, (std::vector{m_customers, m_details, m_customers}));
}

/// What was unticked below an item stays so until the item's own box changes.
TEST_F(TreePaneTest, OnlyABoxThatChangesTakesAlongWhatLiesBelow) {
    user::Click(m_tree->m_hWnd, BoxOf(m_tables));
    user::Click(m_tree->m_hWnd, BoxOf(m_customers));
    ASSERT_TRUE(m_tree->GetCheck(m_tables) && !m_tree->GetCheck(m_customers) && m_tree->GetCheck(m_details));
    m_tree->SelectItem(m_tables);
    const NMTVKEYDOWN blank = {
        {m_tree->m_hWnd, static_cast<UINT_PTR>(m_tree->GetDlgCtrlID()), static_cast<UINT>(TVN_KEYDOWN)}, VK_SPACE, 0};
    m_tree->GetParent()->SendMessage(WM_NOTIFY, blank.hdr.idFrom, reinterpret_cast<LPARAM>(&blank));
    user::Pump();
    EXPECT_FALSE(m_tree->GetCheck(m_customers)) << "the blank was a letter, and ticked nothing";
}

/// Somebody wants certain tables to be saved, whatever was ticked before. The program may be busy meanwhile.
TEST_F(TreePaneTest, TheTablesAreTickedThatWereWished) {
    user::TryWishes([this](user::Wish& wish) {
        m_tree->DeleteAllItems();
        m_tables = m_tree->InsertItem(u"Tables", 0, 0, TVI_ROOT);
        std::vector<HTREEITEM> tables;
        std::vector<bool> wanted;
        for (int number = wish.Number(1, 6); number > 0; --number) {
            tables.push_back(m_tree->InsertItem(CString(u'A' + number), 0, 0, m_tables));
            const HTREEITEM keys = m_tree->InsertItem(u"Primary Keys", 0, 0, tables.back());
            const bool wasTicked = wish.Maybe(3);
            m_tree->SetCheck(tables.back(), wasTicked);
            m_tree->SetCheck(keys, wasTicked);
            wanted.push_back(wish.Maybe());
        }
        m_tree->SetCheck(m_tables, wish.Maybe());
        m_tree->Expand(m_tables, TVE_EXPAND);

        const auto toggle = [&](HTREEITEM item) {
            const std::string name = ToUtf8(m_tree->GetItemText(item));
            if (wish.Maybe(3)) {
                wish.Note("goes to " + name + " with the arrows, and presses the space bar");
                m_tree->SetFocus();
                user::Keys({VK_HOME});
                while (m_tree->GetSelectedItem() != item) {
                    user::Keys({VK_DOWN});
                }
                user::Keys({VK_SPACE});
            } else if (wish.Maybe()) {
                wish.Note("clicks on the box of " + name + ", and is elsewhere before the program gets to it");
                ClickAndLeave(BoxOf(item));
            } else {
                wish.Click(m_tree->m_hWnd, BoxOf(item), "the box of " + name);
            }
        };
        if (wish.Maybe()) {
            // All or none first, which may take a second click.
            const bool all = wish.Maybe();
            do {
                toggle(m_tables);
            } while ((m_tree->GetCheck(m_tables) != 0) != all);
        }
        for (std::size_t place = 0; place < tables.size(); ++place) {
            if ((m_tree->GetCheck(tables[place]) != 0) != wanted[place]) {
                toggle(tables[place]);
            }
        }
        for (std::size_t place = 0; place < tables.size(); ++place) {
            EXPECT_EQ(m_tree->GetCheck(tables[place]) != 0, wanted[place])
                << ToUtf8(m_tree->GetItemText(tables[place]));
            EXPECT_EQ(m_tree->GetCheck(m_tree->GetChildItem(tables[place])), m_tree->GetCheck(tables[place]))
                << "its keys go with it";
        }
    });
}

}  // namespace
