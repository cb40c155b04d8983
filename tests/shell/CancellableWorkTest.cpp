#include "shell/dialogs/CancellableWork.h"

#include <gtest/gtest.h>

#include "platform/app/core/WinApp.h"
#include "platform/app/dialogs/Dialog.h"

namespace {

DialogTemplate WithCancel() {
    DialogTemplate form;
    form.style = WS_POPUP | WS_VISIBLE;
    form.width = 100;
    form.height = 50;
    for (const DWORD id : {IDOK, IDCANCEL}) {
        DialogControl& button = form.controls.emplace_back();
        button.className = u"Button";
        button.id = id;
        button.style = WS_VISIBLE | WS_TABSTOP;
        button.width = 50;
        button.height = 10;
    }
    return form;
}

TEST(CancellableWorkTest, LeavesTheKeyboardToAnotherProgramThatTheUserWorksWith) {
    CWinApp program{u"Work test"};
    CDialog dialog;
    ASSERT_TRUE(dialog.CreateIndirect(WithCancel(), nullptr, nullptr));
    const auto focus = [] { return ::GetDlgCtrlID(::GetFocus()); };
    ASSERT_EQ(focus(), IDOK);
    for (const bool goesElsewhere : {false, true}) {
        {
            const CCancellableWork work(dialog);
            EXPECT_EQ(focus(), IDCANCEL);
            EXPECT_FALSE(dialog.GetDlgItem(IDOK)->IsWindowEnabled());
            if (goesElsewhere) {
                ::SetActiveWindow(nullptr);
            }
        }
        EXPECT_EQ(::GetActiveWindow(), goesElsewhere ? nullptr : dialog.m_hWnd);
        ::SetActiveWindow(dialog.m_hWnd);
        EXPECT_EQ(focus(), IDOK);
    }
}

}  // namespace
