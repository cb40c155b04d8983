#include "platform/controls/dialogs/Dialog.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "platform/base/time/Clock.h"
#include "platform/controls/StandardControls.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "platform/controls/simple/StaticMessages.h"
#include "platform/desktop/Display.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/input/KeyInput.h"
#include "tests/hands/Keyboard.h"
#include "tests/platform/base/UserLocale.h"

namespace {

constexpr DWORD kStop = WS_CHILD | WS_VISIBLE | WS_TABSTOP;

DialogControl Button(DWORD id, LPCTSTR text, DWORD style) {
    DialogControl control;
    control.className = u"Button";
    control.id = id;
    control.text.text = text;
    control.style = kStop | style;
    control.y = static_cast<SHORT>(id);
    control.width = 60;
    control.height = 12;
    return control;
}

/// Two push buttons round a group of three radio buttons, and a check box.
DialogTemplate Sample() {
    DialogTemplate dialog;
    dialog.title = u"Sample";
    dialog.style = WS_POPUP | WS_CAPTION | WS_SYSMENU;
    dialog.width = 120;
    dialog.height = 80;
    dialog.controls = {
        Button(10, u"&Check", BS_AUTOCHECKBOX | WS_GROUP), Button(20, u"&One", BS_AUTORADIOBUTTON | WS_GROUP),
        Button(21, u"&Two", BS_AUTORADIOBUTTON),           Button(22, u"T&hree", BS_AUTORADIOBUTTON),
        Button(IDOK, u"OK", BS_DEFPUSHBUTTON | WS_GROUP),  Button(IDCANCEL, u"Cancel", BS_PUSHBUTTON | BS_MULTILINE),
    };
    return dialog;
}

std::vector<int> commands;

INT_PTR Procedure(HWND, UINT message, WPARAM wParam, LPARAM) {
    if (message == WM_COMMAND) {
        commands.push_back(LOWORD(wParam));
        return TRUE;
    }
    return message == WM_INITDIALOG;
}

class DialogTest : public testing::Test {
protected:
    void SetUp() override {
        commands.clear();
        dialog = ::CreateDialogIndirectParam(nullptr, Sample(), nullptr, Procedure, 0);
        ASSERT_NE(dialog, nullptr);
        ::ShowWindow(dialog, SW_SHOW);
        ::SetActiveWindow(dialog);
    }
    void TearDown() override { ::DestroyWindow(dialog); }

    /// Pressed together, the first one first.
    void Key(std::vector<int> keys) const {
        for (const bool isPressed : {true, false}) {
            for (const int key : keys) {
                desktop::Display::Instance().Simulate({nullptr, ::GetTickCount(), hands::Key(key, isPressed)});
            }
            std::ranges::reverse(keys);
        }
        for (MSG message; ::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE);) {
            ::IsDialogMessage(dialog, &message);
        }
    }
    int Focus() const { return ::GetDlgCtrlID(::GetFocus()); }

    HWND dialog = nullptr;
};

TEST_F(DialogTest, TabGoesRoundAndGroupsCountOnce) {
    ::CheckRadioButton(dialog, 20, 22, 21);
    EXPECT_EQ(Focus(), 10);
    std::vector<int> visited;
    for (int step = 0; step < 4; ++step) {
        Key({VK_TAB});
        visited.push_back(Focus());
    }
    EXPECT_EQ(visited, (std::vector<int>{21, IDOK, IDCANCEL, 10}));
}

TEST_F(DialogTest, ArrowsChooseInTheGroup) {
    ::CheckRadioButton(dialog, 20, 22, 22);
    ::SetFocus(::GetDlgItem(dialog, 22));
    Key({VK_DOWN});
    EXPECT_EQ(Focus(), 20);
    EXPECT_TRUE(::IsDlgButtonChecked(dialog, 20));
    EXPECT_FALSE(::IsDlgButtonChecked(dialog, 22));
    EXPECT_EQ(commands, std::vector<int>{20});
}

TEST_F(DialogTest, EnterPressesTheButtonInFocusOrTheDefaultOne) {
    Key({VK_RETURN});
    ::SendMessage(dialog, WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(::GetDlgItem(dialog, IDCANCEL)), TRUE);
    EXPECT_TRUE(::SendDlgItemMessage(dialog, IDCANCEL, WM_GETDLGCODE, 0, 0) & DLGC_DEFPUSHBUTTON);
    EXPECT_TRUE(::GetWindowLong(::GetDlgItem(dialog, IDCANCEL), GWL_STYLE) & BS_MULTILINE) << "only the mark changed";
    Key({VK_RETURN});
    ::SetFocus(::GetDlgItem(dialog, 10));
    ::EnableWindow(::GetDlgItem(dialog, IDCANCEL), FALSE);
    Key({VK_ESCAPE});
    EXPECT_EQ(commands, (std::vector<int>{IDOK, IDCANCEL}));
}

TEST_F(DialogTest, EnterOnAButtonOfAPageIsThePagesBusiness) {
    static std::vector<int> ofPage;
    ofPage.clear();
    DialogTemplate page;
    page.style = WS_CHILD | WS_VISIBLE | DS_CONTROL;
    page.controls = {Button(30, u"&Browse", BS_PUSHBUTTON)};
    const DLGPROC note = [](HWND, UINT message, WPARAM wParam, LPARAM) -> INT_PTR {
        if (message == WM_COMMAND) {
            ofPage.push_back(LOWORD(wParam));
        }
        return FALSE;
    };
    const HWND inside = ::CreateDialogIndirectParam(nullptr, page, dialog, note, 0);
    ::SendMessage(dialog, WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(::GetDlgItem(inside, 30)), TRUE);
    Key({VK_RETURN});
    EXPECT_EQ(ofPage, std::vector<int>{30});
    EXPECT_EQ(commands, std::vector<int>{});
}

TEST_F(DialogTest, UnderlinedLettersPressAndGo) {
    Key({'C'});
    EXPECT_TRUE(::IsDlgButtonChecked(dialog, 10));
    Key({VK_MENU, 'H'});
    EXPECT_EQ(Focus(), 22);
    EXPECT_TRUE(::IsDlgButtonChecked(dialog, 22));
    EXPECT_EQ(commands, (std::vector<int>{10, 22}));
}

TEST_F(DialogTest, NoLetterIsUnderlinedInATextThatShowsItsAmpersands) {
    ::CreateWindowEx(0, u"Static", u"Delete R&D?", WS_CHILD | WS_VISIBLE | SS_NOPREFIX, 0, 0, 60, 12, dialog, nullptr,
                     nullptr, nullptr);
    ::SetWindowPos(::GetDlgItem(dialog, IDOK), HWND_BOTTOM, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    Key({'D'});
    EXPECT_EQ(Focus(), 10);
}

TEST_F(DialogTest, UnderlinedLettersAreFoundInAKeyboardOfAnotherScript) {
    ::SetDlgItemText(dialog, IDOK, u"&Quit");
    {
        // Where an English keyboard has a Q.
        const hands::LayoutInUse french(hands::Layout::French);
        Key({'A'});
        EXPECT_EQ(commands, std::vector<int>{});
    }
    const hands::LayoutInUse russian(hands::Layout::Russian);
    Key({'C'});
    EXPECT_TRUE(::IsDlgButtonChecked(dialog, 10));
    Key({'H'});
    EXPECT_EQ(Focus(), 22);
    // Also where a Latin label is on the same key.
    ::SetDlgItemText(dialog, IDOK, u"&Да");
    ::SetDlgItemText(dialog, IDCANCEL, u"&Later");
    Key({'L'});
    EXPECT_EQ(commands, (std::vector<int>{10, 22, IDOK}));
    // Or where the other script has a sign in the letter's place.
    ::SetDlgItemText(dialog, IDOK, u"&Write");
    const hands::LayoutInUse hebrew(hands::Layout::Hebrew);
    Key({VK_MENU, 'W'});
    EXPECT_EQ(commands, (std::vector<int>{10, 22, IDOK, IDOK}));
}

TEST_F(DialogTest, ASignOfAltGrIsNoUnderlinedLetter) {
    const hands::LayoutInUse german(hands::Layout::German);
    ::SetDlgItemText(dialog, IDOK, u"&Edit");
    ::SetDlgItemText(dialog, IDCANCEL, u"&Quit");
    for (const int key : {'E', 'Q'}) {
        Key({VK_RMENU, key});
    }
    EXPECT_EQ(commands, std::vector<int>{});
}

TEST_F(DialogTest, WithCtrlNoLetterIsAnUnderlinedOne) {
    Key({VK_CONTROL, 'C'});
    EXPECT_FALSE(::IsDlgButtonChecked(dialog, 10));
}

TEST_F(DialogTest, TurkishUnderlinedLettersAreReachedWithAndWithoutTheirDots) {
    LocaleSettings turkish;
    turkish.language = u"Turkish";
    const UserLocale locale(turkish);
    EXPECT_EQ(windows::LettersMeantBy(u'i'), u"İI");
    EXPECT_EQ(windows::LettersMeantBy(u'ı'), u"Iİ");
    EXPECT_EQ(windows::LettersMeantBy(u's'), u"S");
}

TEST_F(DialogTest, ALetterThatTwoControlsHavePressesNeither) {
    ::SetDlgItemText(dialog, IDOK, u"&Delete");
    ::SetDlgItemText(dialog, IDCANCEL, u"&Details");
    Key({VK_MENU, 'D'});
    EXPECT_EQ(Focus(), IDOK);
    Key({VK_MENU, 'D'});
    EXPECT_EQ(Focus(), IDCANCEL);
    EXPECT_TRUE(commands.empty());
}

TEST(LargeDialogTest, IsMadeSmallerThanItsScreenWithAllThatIsInIt) {
    DialogTemplate large = Sample();
    large.width = 300;
    large.height = 550;
    large.controls.back().y = 530;
    const HWND dialog = ::CreateDialogIndirectParam(nullptr, large, nullptr, Procedure, 0);
    RECT work;
    ::SystemParametersInfo(SPI_GETWORKAREA, 0, &work, 0);
    RECT place;
    ::GetWindowRect(dialog, &place);
    EXPECT_GE(place.top, work.top);
    EXPECT_LE(place.bottom, work.bottom);
    RECT last;
    ::GetWindowRect(::GetDlgItem(dialog, IDCANCEL), &last);
    EXPECT_LE(last.bottom, place.bottom);

    // Pages were given their room in the dialog's units, also those that lie on one of its controls.
    for (const HWND parent : {dialog, ::GetDlgItem(dialog, IDOK)}) {
        for (const DWORD style : {DWORD{WS_CHILD}, WS_CHILD | DS_CONTROL}) {
            DialogTemplate page = Sample();
            page.style = style;
            const HWND inside = ::CreateDialogIndirectParam(nullptr, page, parent, Procedure, 0);
            RECT inDialog = {0, 0, 100, 100};
            RECT inPage = inDialog;
            ::MapDialogRect(dialog, &inDialog);
            ::MapDialogRect(inside, &inPage);
            EXPECT_EQ(inPage.right, inDialog.right) << style;
            EXPECT_EQ(inPage.bottom, inDialog.bottom) << style;
        }
    }
    ::DestroyWindow(dialog);
}

}  // namespace
