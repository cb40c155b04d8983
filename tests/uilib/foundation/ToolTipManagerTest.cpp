#include "uilib/foundation/ToolTipManager.h"

#include <gtest/gtest.h>

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/Messages.h"

namespace {

class Owner : public CWnd {
public:
    LRESULT OnUpdateToolTips(WPARAM, LPARAM) { return ++updates; }
    int updates = 0;
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Owner, CWnd)
ON_REGISTERED_MESSAGE(ROVA_UPDATETOOLTIPS, OnUpdateToolTips)
END_MESSAGE_MAP()

TEST(ToolTipManagerTest, OwnersHearOfChangesOnce) {
    Owner parent;
    Owner child;
    ASSERT_TRUE(parent.CreateEx(0, nullptr, nullptr, WS_POPUP, CRect(0, 0, 50, 50), nullptr, 0));
    ASSERT_TRUE(child.CreateEx(0, nullptr, nullptr, WS_CHILD, CRect(0, 0, 20, 20), &parent, 1));
    CToolTipCtrl* first = nullptr;
    CToolTipCtrl* second = nullptr;
    constexpr UINT kTwoTypes = 3;
    EXPECT_FALSE(CZavuToolTipManager::CreateToolTip(first, &child, kTwoTypes));
    EXPECT_EQ(first, nullptr);
    ASSERT_TRUE(CZavuToolTipManager::CreateToolTip(first, &child, 0x02));
    ASSERT_TRUE(CZavuToolTipManager::CreateToolTip(second, &child, 0x80));
    ASSERT_TRUE(CZavuToolTipManager::CreateToolTip(second, &child, 0x80));
    CZavuToolTipManager::UpdateToolTips();
    EXPECT_EQ(child.updates, 1);
    EXPECT_EQ(parent.updates, 0);
    CZavuToolTipManager::DeleteToolTip(first);
    CZavuToolTipManager::UpdateToolTips();
    EXPECT_EQ(child.updates, 2);

    // The tip's window goes with its owner's top-level window; the object is still to be deleted.
    parent.DestroyWindow();
    CZavuToolTipManager::DeleteToolTip(second);
    EXPECT_EQ(second, nullptr);
    CZavuToolTipManager::DeleteToolTip(second);
}

}  // namespace
