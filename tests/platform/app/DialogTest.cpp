#include "platform/app/dialogs/Dialog.h"

#include <gtest/gtest.h>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinThread.h"
#include "platform/app/dialogs/DataExchange.h"
#include "platform/controls/simple/ButtonMessages.h"

namespace {

constexpr int kCheck = 100;

DialogTemplate Sample() {
    DialogTemplate dialog;
    dialog.style = WS_POPUP | WS_CAPTION;
    dialog.width = 100;
    dialog.height = 50;
    DialogControl check;
    check.className = u"Button";
    check.id = kCheck;
    check.style = WS_CHILD | WS_VISIBLE | WS_TABSTOP | BS_AUTOCHECKBOX;
    check.width = 50;
    check.height = 10;
    dialog.controls = {check};
    return dialog;
}

/// Checks its box, then presses the key it is told to.
class Sampled : public CDialog {
public:
    Sampled(CWnd* parent, UINT key) : key_(key) { InitModalIndirect(Sample(), parent); }

    BOOL OnInitDialog() override {
        CDialog::OnInitDialog();
        wasChecked = IsDlgButtonChecked(kCheck);
        ownerWasEnabled = GetParent()->IsWindowEnabled();
        CheckDlgButton(kCheck, TRUE);
        GetDlgItem(kCheck)->PostMessage(WM_KEYDOWN, key_);
        return TRUE;
    }
    void DoDataExchange(CDataExchange* exchange) override {
        const HWND check = exchange->PrepareCtrl(kCheck);
        if (exchange->m_bSaveAndValidate) {
            value = ::SendMessage(check, BM_GETCHECK, 0, 0) != 0;
        } else {
            ::SendMessage(check, BM_SETCHECK, value, 0);
        }
    }

    bool value = false;
    UINT wasChecked = 9;
    BOOL ownerWasEnabled = TRUE;

private:
    UINT key_;
};

TEST(CDialogTest, RunsModalWithItsOwnerDisabledAndExchangesValues) {
    CWinThread thread;
    CWnd owner;
    ASSERT_TRUE(owner.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 50, 50), nullptr, 0));

    Sampled accepted(&owner, VK_RETURN);
    EXPECT_EQ(accepted.DoModal(), IDOK);
    EXPECT_EQ(accepted.wasChecked, 0u);
    EXPECT_FALSE(accepted.ownerWasEnabled);
    EXPECT_TRUE(accepted.value);
    EXPECT_TRUE(owner.IsWindowEnabled());
    EXPECT_EQ(accepted.m_hWnd, nullptr);

    Sampled refused(&owner, VK_ESCAPE);
    EXPECT_EQ(refused.DoModal(), IDCANCEL);
    EXPECT_FALSE(refused.value);
}

TEST(CDialogTest, GivesTheKeyboardBackToItsOwner) {
    CWinThread thread;
    CWnd owner;
    CWnd other;
    owner.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 50, 50), nullptr, 0);
    other.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 50, 50), nullptr, 0);
    owner.SetActiveWindow();
    Sampled(&owner, VK_RETURN).DoModal();
    EXPECT_EQ(CWnd::GetActiveWindow(), &owner);
}

/// Does something unusual once it is shown.
class Surprised : public CDialog {
public:
    explicit Surprised(void (*surprise)(CWnd&)) : surprise_(surprise) { InitModalIndirect(Sample(), nullptr); }

    BOOL OnInitDialog() override {
        PostMessage(WM_APP);
        return CDialog::OnInitDialog();
    }
    LRESULT OnSurprise(WPARAM, LPARAM) {
        surprise_(*this);
        return 0;
    }
    DECLARE_MESSAGE_MAP()

private:
    void (*surprise_)(CWnd&);
};

BEGIN_MESSAGE_MAP(Surprised, CDialog)
ON_MESSAGE(WM_APP, OnSurprise)
END_MESSAGE_MAP()

TEST(CDialogTest, EndsWithItsWindowAndWithTheProgram) {
    CWinThread thread;
    EXPECT_EQ(Surprised([](CWnd& dialog) { dialog.DestroyWindow(); }).DoModal(), -1);

    EXPECT_EQ(Surprised([](CWnd&) { ::PostQuitMessage(7); }).DoModal(), -1);
    MSG quit{};
    while (::GetMessage(&quit, nullptr, 0, 0)) {
    }
    EXPECT_EQ(quit.wParam, 7u) << "the loops around it have to know";
}

}  // namespace
