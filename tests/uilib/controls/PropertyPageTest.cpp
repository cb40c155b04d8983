#include "uilib/controls/dialogs/PropertyPage.h"

#include <gtest/gtest.h>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/Ids.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/dialogs/PropertySheet.h"
#include "platform/windows/input/Input.h"
#include "tests/hands/User.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/uilib/controls/res/resource.h"

namespace {

constexpr COLORREF kWhite = RGB(255, 255, 255);

class WhitePage : public CZavuPropertyPage {
public:
    WhitePage(UINT id, DWORD buttons) : CZavuPropertyPage(id), buttons_(buttons) {}

    BOOL OnSetActive() override {
        GetParentSheet()->SetWizardButtons(buttons_);
        return CZavuPropertyPage::OnSetActive();
    }
    BOOL OnEraseBkgnd(CDC* dc) {
        CRect client;
        GetClientRect(&client);
        dc->FillSolidRect(&client, kWhite);
        return TRUE;
    }
    COLORREF GroundAt(int x, int y) {
        UpdateWindow();
        CDC* const dc = GetDC();
        const COLORREF color = dc->GetPixel(x, y);
        ReleaseDC(dc);
        return color;
    }
    DECLARE_MESSAGE_MAP()

private:
    DWORD buttons_;
};

BEGIN_MESSAGE_MAP(WhitePage, CZavuPropertyPage)
ON_WM_ERASEBKGND()
END_MESSAGE_MAP()

TEST(CZavuPropertyPageTest, ServesInAPlainWizardByKeyboardAndMouse) {
    TestProgram program;
    WhitePage first(IDD_FIRST, PSWIZB_NEXT);
    WhitePage second(IDD_SECOND, PSWIZB_BACK | PSWIZB_NEXT);
    WhitePage third(IDD_THIRD, PSWIZB_BACK | PSWIZB_FINISH);
    CPropertySheet sheet(u"Test");
    for (WhitePage* const page : {&first, &second, &third}) {
        sheet.AddPage(page);
    }
    sheet.SetWizardMode();

    const Script script({
        [&] {
            // The loop would do so when it is idle, which it may never be on a slow machine.
            sheet.ShowWindow(SW_SHOW);
            sheet.UpdateWindow();
            EXPECT_EQ(sheet.GetActivePage(), &first);
            EXPECT_EQ(first.GroundAt(1, 1), kWhite);
            EXPECT_EQ(::GetFocus(), ::GetDlgItem(first, IDC_NAME));
            user::QueueKeys({VK_RETURN});
        },
        [&] {
            EXPECT_EQ(sheet.GetActivePage(), &second);
            EXPECT_EQ(second.GroundAt(1, 1), kWhite);
            user::QueueKeys({VK_SPACE});
        },
        [&] {
            EXPECT_TRUE(second.IsDlgButtonChecked(IDC_CHECK));
            user::QueueKeys({VK_TAB});
        },
        [&] {
            EXPECT_EQ(::GetFocus(), ::GetDlgItem(sheet, ID_WIZBACK));
            user::QueueKeys({VK_RETURN});
        },
        [&] {
            EXPECT_EQ(sheet.GetActivePage(), &first);
            user::QueueClick(::GetDlgItem(sheet, ID_WIZNEXT));
        },
        [&] {
            EXPECT_EQ(sheet.GetActivePage(), &second);
            user::QueueClick(::GetDlgItem(second, IDC_CHECK));
            user::QueueClick(::GetDlgItem(sheet, ID_WIZNEXT));
        },
        [&] {
            EXPECT_FALSE(second.IsDlgButtonChecked(IDC_CHECK));
            EXPECT_EQ(sheet.GetActivePage(), &third);
            user::QueueClick(::GetDlgItem(sheet, ID_WIZFINISH));
        },
    });
    EXPECT_EQ(sheet.DoModal(), ID_WIZFINISH);
}

}  // namespace
