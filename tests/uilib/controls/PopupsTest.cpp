// What drops down in a dialog: it ends with an answer, with a click beside it, and with the dialog.

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/text/HostText.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/uilib/controls/res/resource.h"
#include "tests/uilib/tabs/Question.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/controls/dialogs/Dialog.h"
#include "uilib/controls/edits/Edit.h"
#include "uilib/controls/edits/ParentEditPtr.h"
#include "uilib/controls/pickers/colors/ColorButton.h"

namespace {

/// Begins with the box's text, and gives it back for OK.
class Chooser : public CZavuDialog {
    // The edit is given only the runtime class and makes the dialog from it, which needs this and
    // a default constructor.
    DECLARE_DYNCREATE(Chooser)

public:
    // The base comes first. The link to the edit must be set by then, as the text is fetched
    // through it. TRUE leaves the focus to the dialog, and the tests count on finding it in a
    // field.
    BOOL OnInitDialog() override {
        CString text;
        CZavuDialog::OnInitDialog();
        m_pPopupLink->GetParentText(text);
        SetDlgItemText(IDC_NAME, text);
        return TRUE;
    }
    // Doesn't call the base: handing the text to the link is what ends the popup.
    void OnOK() override {
        CString text;
        GetDlgItemText(IDC_NAME, text);
        m_pPopupLink->OnClosePopup(text, TRUE, nullptr);
    }
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override {
        if (LOWORD(wParam) != IDHELP) {
            return CZavuDialog::OnCommand(wParam, lParam);
        }
        // Returns only when the question is answered, so the popup has to outlast it. The usual
        // name is then set whatever the answer was.
        answer = MessageBox(u"Take the usual name?", nullptr, MB_YESNO);
        SetDlgItemText(IDC_NAME, u"usual");
        return TRUE;
    }

    // Static, because the edit makes the dialog itself, and a test has no object to ask.
    static inline int answer = 0;
};
IMPLEMENT_DYNCREATE(Chooser, CZavuDialog)

class PopupsInDialogs : public testing::Test {
protected:
    PopupsInDialogs() {
        // A window behind the dialog, large enough to take the clicks that go beside it.
        below.CreateEx(0, AfxRegisterWndClass(0), nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 900, 700), nullptr, 0);
        dialog.Create(IDD_SAMPLE);
        dialog.SetWindowPos(nullptr, 100, 100, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
        dialog.ShowWindow(SW_SHOW);
        // The dialog's own field becomes the edit under test, so it has to exist before this.
        edit.SubclassDlgItem(IDC_NAME, &dialog);
        edit.EnableDialogBrowseButton(RUNTIME_CLASS(Chooser), IDD_FIRST);
        edit.SetWindowText(u"one");
        edit.SetFocus();
        user::Pump();
    }
    // The windows go while the objects that belong to them still exist. After that no popup may be
    // left over from any test.
    ~PopupsInDialogs() override {
        dialog.DestroyWindow();
        below.DestroyWindow();
        EXPECT_EQ(CZavuPopupMenus::GetActiveMenu(), nullptr);
    }
    std::string Text() const {
        CString text;
        edit.GetWindowText(text);
        return ToUtf8(text);
    }

    TestProgram program;
    CWnd below;
    CZavuDialog dialog;
    CZavuEdit edit;
};

TEST_F(PopupsInDialogs, AnEditsDialogTakesItsTextAndGivesItBackForOkOnly) {
    // Each way out, with the text that the edit should have after it. Return comes last, because
    // it changes the text to "two", and each round expects to begin with "one".
    const struct {
        std::function<void()> end;
        const char* text;
    } ends[] = {{[] { user::Keys({VK_ESCAPE}); }, "one"},
                {[this] { user::Click(below, CPoint(800, 600)); }, "one"},
                {[this] { user::Click(dialog, CPoint(5, 90)); }, "one"},
                {[] { user::Keys({VK_RETURN}); }, "two"}};
    for (const auto& [end, text] : ends) {
        SCOPED_TRACE(&end - &ends[0].end);
        edit.SetFocus();
        user::Keys({VK_MENU, VK_DOWN});
        CWnd* const field = CWnd::GetFocus();
        // The focus has to have gone into the popup, to a window other than the edit.
        ASSERT_TRUE(field && field != &edit);
        CString shown;
        field->GetWindowText(shown);
        EXPECT_EQ(shown, u"one");
        // Written into the popup in every round, so that a text given back by mistake can be seen.
        field->SetWindowText(u"two");
        end();
        EXPECT_EQ(CZavuPopupMenus::GetActiveMenu(), nullptr);
        EXPECT_EQ(Text(), text);
        // The popup ends alone, even when the click went to the dialog itself.
        EXPECT_TRUE(dialog.IsWindowVisible());
    }
    EXPECT_EQ(CWnd::GetFocus(), &edit);

    user::Keys({VK_MENU, VK_DOWN});
    ASSERT_NE(CZavuPopupMenus::GetActiveMenu(), nullptr);
    // The edit goes while its popup is open, and has to take the popup with it.
    edit.DestroyWindow();
    user::Pump();
    EXPECT_EQ(CZavuPopupMenus::GetActiveMenu(), nullptr);
}

TEST_F(PopupsInDialogs, WhatAsksAQuestionWaitsForTheAnswer) {
    edit.SetFocus();
    user::Keys({VK_MENU, VK_DOWN});
    const HWND field = ::GetFocus();
    ASSERT_NE(field, edit.m_hWnd);
    // Set up before the message is sent, since SendMessage returns only after the question has
    // been answered.
    user::WhenAsked([this](CWnd& question) {
        // The question belongs to the dialog and not to the popup, and it is the dialog that is
        // disabled meanwhile.
        EXPECT_EQ(::GetWindow(question, GW_OWNER), dialog.m_hWnd);
        EXPECT_FALSE(dialog.IsWindowEnabled());
        // Activating another window usually ends a popup. While a question is open it has to stay.
        user::SwitchAwayAndBack(question);
        // Return presses the default button, which is Yes here.
        user::Keys({VK_RETURN});
    });
    ::SendMessage(::GetParent(field), WM_COMMAND, IDHELP, 0);
    EXPECT_EQ(Chooser::answer, IDYES);
    EXPECT_EQ(::GetFocus(), field);
    // This one goes to the popup, whose text is "usual" by now, and confirms it.
    user::Keys({VK_RETURN});
    EXPECT_EQ(Text(), "usual");
    EXPECT_EQ(::GetFocus(), edit.m_hWnd);
}

TEST_F(PopupsInDialogs, APaletteClosesWithAClickOutsideTheDialogAndWithTheDialog) {
    CZavuColorButton button;
    button.Create(u"Ink", WS_CHILD | WS_VISIBLE, CRect(120, 5, 200, 29), &dialog, 900);
    // The dialog's corner is at (100, 100), so (10, 10) lies above and to the left of it, and the
    // other point far to the lower right.
    for (const CPoint beside : {CPoint(800, 600), CPoint(10, 10)}) {
        // The click on the window below may have brought it to the front, where it would cover the
        // button.
        dialog.BringWindowToTop();
        user::Click(button);
        ASSERT_NE(CZavuPopupMenus::GetActiveMenu(), nullptr);
        user::Click(below, beside);
        EXPECT_EQ(CZavuPopupMenus::GetActiveMenu(), nullptr);
    }
    dialog.BringWindowToTop();
    user::Click(button);
    ASSERT_NE(CZavuPopupMenus::GetActiveMenu(), nullptr);
    // The dialog goes while the palette is open, and the palette must not outlive it.
    dialog.DestroyWindow();
    user::Pump();
    EXPECT_EQ(CZavuPopupMenus::GetActiveMenu(), nullptr);
}

}  // namespace
