#include "shell/dialogs/DlgErrorLog.h"

#include "platform/controls/common/ClipboardText.h"
#include "tests/hands/User.h"
#include "tests/platform/app/TestProgram.h"

namespace {

/// A save ends when it ends, and the user may be pressing Enter for something else.
TEST(DlgErrorLogTest, IsClosedByWhatIsPressedForIt) {
    TestProgram program;
    CWnd frame;
    frame.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 900, 700), nullptr, 0);
    user::Pump();
    for (const bool isClean : {false, true}) {
        CDlgErrorLog dialog(isClean ? u"" : u"dbo.Orders:  None of its rows is saved.", isClean, &frame);
        user::QueueKeys({VK_RETURN});
        bool isSeen = false;
        const INT_PTR answer = RunDialog(dialog, {[&isSeen] {
                                             isSeen = true;
                                             user::Clock() += 1000;
                                             user::Keys({VK_RETURN});
                                         }});
        EXPECT_EQ(answer, IDOK);
        EXPECT_TRUE(isSeen) << isClean;
    }
}

/// What a server didn't take is told nowhere else.
TEST(DlgErrorLogTest, ALossIsCopiedAndNotClosedByWhatIsTyped) {
    TestProgram program;
    CWnd frame;
    frame.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 900, 700), nullptr, 0);
    user::Pump();
    const CString loss = u"dbo.Orders:  None of its rows is saved.";
    CDlgErrorLog dialog(loss, false, &frame);
    RunDialog(dialog, {[&] {
                  user::Type(u"some words ");
                  ASSERT_TRUE(dialog.m_hWnd);
                  user::Clock() += 1000;
                  user::Keys({VK_CONTROL, 'A'});
                  user::Keys({VK_CONTROL, 'C'});
                  EXPECT_EQ(controls::GetTextFromClipboard(dialog), loss.View());
                  user::Keys({VK_RETURN});
              }});
}

}  // namespace
