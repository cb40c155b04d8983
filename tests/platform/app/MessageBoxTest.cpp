#include "platform/app/dialogs/MessageBox.h"

#include <gtest/gtest.h>

#include "platform/app/controls/Edit.h"
#include "platform/controls/common/ClipboardText.h"
#include "platform/desktop/Display.h"
#include "tests/hands/User.h"
#include "tests/platform/app/TestProgram.h"

namespace {

void Press(int key) {
    user::QueueKeys({key});
}

int Ask(UINT type, std::vector<std::function<void()>> steps) {
    const Script script(std::move(steps));
    return ::MessageBox(nullptr, u"Really?", u"Test", type);
}

TEST(MessageBoxTest, AnswersTheButtonThatWasPressed) {
    CWinThread thread;
    const auto enter = [] { Press(VK_RETURN); };
    const auto escape = [] { Press(VK_ESCAPE); };
    EXPECT_EQ(Ask(MB_OK, {enter}), IDOK);
    EXPECT_EQ(Ask(MB_OK, {escape}), IDOK);
    EXPECT_EQ(Ask(MB_OKCANCEL, {escape}), IDCANCEL);
    EXPECT_EQ(Ask(MB_YESNO, {enter}), IDYES);
    EXPECT_EQ(Ask(MB_YESNO | MB_DEFBUTTON2, {enter}), IDNO);
    EXPECT_EQ(Ask(MB_YESNO, {escape, [] { Press(VK_TAB); }, enter}), IDNO) << "a question has to be answered";
    EXPECT_EQ(Ask(MB_YESNOCANCEL | MB_DEFBUTTON3, {enter}), IDCANCEL);
    EXPECT_EQ(Ask(MB_ABORTRETRYIGNORE, {[] { Press('R'); }}), IDRETRY);
}

TEST(MessageBoxTest, WhatIsSaidOfSomethingGoesWithIt) {
    CWinThread thread;
    CMessageSubject work;
    work.Begin();
    const auto enter = [] { Press(VK_RETURN); };
    {
        const Script script({[&] { work.End(); }, enter});
        EXPECT_EQ(work.ShowMessage(u"Please stop the work."), 0);
    }
    const Script script({enter});
    EXPECT_EQ(work.ShowMessage(u"Please stop the work."), 0) << "nothing would close this one any more";
}

TEST(MessageBoxTest, WhatCameByItselfIsAnsweredByWhatIsPressedForIt) {
    CWinThread thread;
    CWnd frame;
    frame.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 900, 700), nullptr, 0);
    user::Pump();
    constexpr UINT kUnasked = MB_YESNOCANCEL | MB_UNASKED;
    const auto escape = [] { Press(VK_ESCAPE); };

    Press(VK_RETURN);
    EXPECT_EQ(Ask(MB_YESNOCANCEL, {escape}), IDYES) << "typed ahead for it";
    for (const int key : {VK_RETURN, VK_SPACE, static_cast<int>('Y')}) {
        Press(key);
        EXPECT_EQ(Ask(kUnasked, {escape}), IDCANCEL) << key;
    }
    {
        const user::HeldKey enter(VK_RETURN);
        const auto repeat = [] { user::Queue(::GetActiveWindow(), hands::KeyDown(VK_RETURN, true)); };
        EXPECT_EQ(Ask(MB_YESNOCANCEL, {repeat, escape}), IDCANCEL);
        EXPECT_EQ(Ask(kUnasked, {repeat, repeat, escape}), IDCANCEL);
    }
    EXPECT_EQ(Ask(kUnasked, {[] { Press(VK_RETURN); }}), IDYES);

    // The second half of a double click. But who has moved the mouse to a button, or presses a new key, means that.
    const auto soon = [](const desktop::EventDetail& detail) {
        desktop::Display::Instance().Simulate({::GetActiveWindow(), ::GetTickCount(), detail});
    };
    const auto enter = [&] {
        soon(hands::KeyDown(VK_RETURN));
        soon(hands::KeyUp(VK_RETURN));
    };
    EXPECT_EQ(Ask(kUnasked, {enter}), IDYES);
    CRect yes;
    const auto find = [&] { ::GetWindowRect(::GetDlgItem(::GetActiveWindow(), IDYES), &yes); };
    EXPECT_EQ(Ask(kUnasked, {find, escape}), IDCANCEL);
    const CPoint middle = yes.CenterPoint();
    const auto click = [&] {
        soon(hands::ButtonDown(middle));
        soon(hands::ButtonUp(middle));
    };
    user::Send(frame, hands::MoveTo(middle));
    EXPECT_EQ(Ask(kUnasked, {click, escape}), IDCANCEL);
    user::Send(frame, hands::MoveTo({0, 0}));
    EXPECT_EQ(Ask(kUnasked, {click, escape}), IDYES);
}

TEST(MessageBoxTest, LongTextsStayOnTheScreenAndCanBeRead) {
    CWinThread thread;
    CString text;
    for (int line = 0; line < 500; ++line) {
        text += u"The page can't be read.\r\n";
    }
    const Script script({[&] {
        CRect place;
        const CWnd* const box = CWnd::GetActiveWindow();
        box->GetWindowRect(&place);
        EXPECT_LT(place.Height(), ::GetSystemMetrics(SM_CYSCREEN));
        CString shown;
        CWnd::FromHandle(::FindWindowEx(box->m_hWnd, nullptr, u"Edit", nullptr))->GetWindowText(shown);
        EXPECT_EQ(shown, text);
        Press(VK_RETURN);
    }});
    EXPECT_EQ(::MessageBox(nullptr, text, u"Test", MB_OK | MB_ICONHAND), IDOK);
}

TEST(MessageBoxTest, WhatFollowsALongPathIsSeen) {
    CWinThread thread;
    const CString path = u"/home/" + CString(u'x', 600);
    const Script script({[] {
        const HWND text = ::FindWindowEx(CWnd::GetActiveWindow()->m_hWnd, nullptr, u"Edit", nullptr);
        CRect client;
        ::GetClientRect(text, &client);
        const LRESULT last = ::SendMessage(text, EM_POSFROMCHAR, ::GetWindowTextLength(text) - 1, 0);
        EXPECT_LT(HIWORD(static_cast<DWORD_PTR>(last)), client.bottom);
        Press(VK_RETURN);
    }});
    EXPECT_EQ(::MessageBox(nullptr, path + u"\r\n\r\nThe file was not found.", u"Test", MB_OK), IDOK);
}

}  // namespace
