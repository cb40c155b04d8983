#include "uilib/themes/VisualManager.h"

#include <gtest/gtest.h>

#include <memory>

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"

namespace {

class OtherLook : public CZavuVisualManager {
    DECLARE_DYNCREATE(OtherLook)

public:
    COLORREF GetDisabledTextColor() override { return RGB(1, 1, 1); }
};
IMPLEMENT_DYNCREATE(OtherLook, CZavuVisualManager)

/// Says that it is a look but cannot be made from its record.
CRuntimeClass brokenLook{"BrokenLook", sizeof(CZavuVisualManager), kNoSchema, nullptr,
                         RUNTIME_CLASS(CZavuVisualManager)};

class Frame : public CWnd {
public:
    LRESULT OnChangeVisualManager(WPARAM, LPARAM) {
        ++changes;
        seen = CZavuVisualManager::GetInstance()->GetRuntimeClass();
        if (closes) {
            closes->DestroyWindow();
        }
        return 0;
    }
    BOOL OnEraseBkgnd(CDC*) { return ++erasures; }
    int changes = 0;
    int erasures = 0;
    CRuntimeClass* seen = nullptr;
    CWnd* closes = nullptr;
    DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Frame, CWnd)
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnChangeVisualManager)
ON_WM_ERASEBKGND()
END_MESSAGE_MAP()

class VisualManagerTest : public testing::Test {
protected:
    ~VisualManagerTest() override { CZavuVisualManager::SetManagerClass(nullptr); }
};

TEST_F(VisualManagerTest, OneLookIsCurrent) {
    CZavuVisualManager* look = CZavuVisualManager::GetInstance();
    EXPECT_EQ(look, CZavuVisualManager::GetInstance());
    EXPECT_EQ(look->GetHighlightFillColor(nullptr, TRUE), GlobalData().clrHilite);

    // Others come and go without taking its place.
    { OtherLook second; }
    { const CZavuVisualManager temporary(TRUE); }
    EXPECT_EQ(look, CZavuVisualManager::GetInstance());

    CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(CWnd));
    EXPECT_EQ(look, CZavuVisualManager::GetInstance());
}

TEST_F(VisualManagerTest, TemporaryLooksLeaveTheGlobalColorsAlone) {
    const COLORREF changed = RGB(9, 8, 7);
    GlobalData().clrBarFace = changed;
    const CZavuVisualManager temporary(TRUE);
    EXPECT_EQ(GlobalData().clrBarFace, changed);
    const CZavuVisualManager lasting;
    EXPECT_EQ(GlobalData().clrBarFace, GlobalData().clrBtnFace);
}

TEST_F(VisualManagerTest, ClassThatCannotBeMadeGivesTheClassicLook) {
    CZavuVisualManager::SetManagerClass(&brokenLook);
    ASSERT_NE(CZavuVisualManager::GetInstance(), nullptr);
    EXPECT_EQ(CZavuVisualManager::GetInstance()->GetRuntimeClass(), RUNTIME_CLASS(CZavuVisualManager));
}

TEST_F(VisualManagerTest, NewLookIsAnnouncedAndShown) {
    Frame first;
    Frame second;
    for (Frame* frame : {&first, &second}) {
        ASSERT_TRUE(frame->CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 50, 50), nullptr, 0));
        frame->UpdateWindow();
        frame->erasures = 0;
        CZavuVisualManager::AddWindow(*frame);
        CZavuVisualManager::AddWindow(*frame);
    }
    // A window may be closed by the news that another one gets.
    first.closes = &second;
    CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(OtherLook));
    EXPECT_EQ(first.changes, 1);
    EXPECT_EQ(first.seen, RUNTIME_CLASS(OtherLook));
    EXPECT_GT(first.erasures, 0);
    EXPECT_EQ(second.changes, 0);
    first.closes = nullptr;

    // The chosen look is there again after the machine slept.
    GlobalData().Resume();
    EXPECT_EQ(first.changes, 2);
    EXPECT_EQ(first.seen, RUNTIME_CLASS(OtherLook));

    CZavuVisualManager::RemoveWindow(first);
    CZavuVisualManager::SetManagerClass(nullptr);
    EXPECT_EQ(first.changes, 2);
}

}  // namespace
