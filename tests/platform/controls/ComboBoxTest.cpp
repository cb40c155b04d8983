#include "platform/controls/boxes/ComboBoxMessages.h"

#include "platform/controls/boxes/ListBoxMessages.h"
#include "platform/controls/dialogs/Dialog.h"
#include "platform/graphics/gdi/Gdi.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

class ComboBoxTest : public ControlTest {
protected:
    void MakeFilled(DWORD style) {
        Make(u"ComboBox", style, 200);
        for (const LPCTSTR text : {u"master", u"model", u"msdb"}) {
            SendText(CB_ADDSTRING, 0, text);
        }
        parts.cbSize = sizeof parts;
        Send(CB_GETCOMBOBOXINFO, 0, reinterpret_cast<LPARAM>(&parts));
        ::SetFocus(control);
        commands.clear();
    }
    void ClickList(POINT point) { user::Click(parts.hwndList, point); }
    bool IsOpen() const { return Send(CB_GETDROPPEDSTATE) != 0; }

    COMBOBOXINFO parts{};
};

TEST_F(ComboBoxTest, ChoosingInTheListEndsIt) {
    MakeFilled(CBS_DROPDOWNLIST);
    Click({100, 5});
    ASSERT_TRUE(IsOpen());
    EXPECT_TRUE(::IsWindowVisible(parts.hwndList));
    RECT row;
    ::SendMessage(parts.hwndList, LB_GETITEMRECT, 1, reinterpret_cast<LPARAM>(&row));
    ClickList({5, row.top + 2});
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(Text(control), u"model");
    EXPECT_EQ(commands, (std::vector{CBN_DROPDOWN, CBN_SELENDOK, CBN_CLOSEUP, CBN_SELCHANGE}));
}

TEST_F(ComboBoxTest, KeysTakeTheRowThatIsMarked) {
    const struct {
        const char* what;
        bool isMouseLast;
        std::vector<int> ending;
        std::u16string_view chosen;
    } cases[] = {{"under the mouse", true, {VK_RETURN}, u"msdb"},
                 {"under the mouse", true, {VK_F4}, u"msdb"},
                 {"under the mouse", true, {VK_MENU, VK_UP}, u"msdb"},
                 {"typed after that", false, {VK_RETURN}, u"model"}};
    for (const auto& each : cases) {
        MakeFilled(CBS_DROPDOWNLIST);
        Send(CB_SETCURSEL, 0);
        const auto pointTo = [this](int row) {
            RECT place;
            ::SendMessage(parts.hwndList, LB_GETITEMRECT, static_cast<WPARAM>(row), reinterpret_cast<LPARAM>(&place));
            user::Mouse(parts.hwndList, {20, place.top + 3});
        };
        Key(VK_F4);
        pointTo(2);
        if (!each.isMouseLast) {
            Type(u"mo");
        }
        Key(each.ending);
        EXPECT_FALSE(IsOpen());
        EXPECT_EQ(Text(control), each.chosen) << each.what;
        // Where the mouse rests, it marks nothing, also where it has gone while the list was closed.
        Send(CB_SETCURSEL, 0);
        POINT pointer;
        ::GetCursorPos(&pointer);
        pointer.x += 5;
        user::Mouse(nullptr, pointer);
        Key(VK_F4);
        user::Mouse(nullptr, pointer);
        Key(VK_RETURN);
        EXPECT_EQ(Text(control), u"master");
        ::DestroyWindow(control);
    }
}

TEST_F(ComboBoxTest, WhatIsTypedStaysWhateverTheMouseHasMarkedBefore) {
    MakeFilled(CBS_DROPDOWN);
    Key(VK_F4);
    RECT place;
    ::SendMessage(parts.hwndList, LB_GETITEMRECT, 2, reinterpret_cast<LPARAM>(&place));
    user::Mouse(parts.hwndList, {20, place.top + 3});
    Type(u"my own");
    Key(VK_RETURN);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(Text(control), u"my own");
}

TEST_F(ComboBoxTest, EscapeAndOutsideClicksBringTheSelectionBack) {
    MakeFilled(CBS_DROPDOWNLIST);
    Send(CB_SETCURSEL, 0);
    for (const bool byKey : {true, false}) {
        commands.clear();
        Key(VK_F4);
        Key(VK_DOWN);
        EXPECT_EQ(Send(CB_GETCURSEL), 1);
        EXPECT_TRUE(IsOpen());
        if (byKey) {
            Key(VK_ESCAPE);
        } else {
            ClickList({-50, 5});
        }
        EXPECT_FALSE(IsOpen());
        EXPECT_EQ(Send(CB_GETCURSEL), 0);
        EXPECT_EQ(commands, (std::vector{CBN_DROPDOWN, CBN_SELCHANGE, CBN_SELENDCANCEL, CBN_CLOSEUP, CBN_SELCHANGE}));
    }
}

TEST_F(ComboBoxTest, WhatIsTypedAfterAChoiceIsAnotherName) {
    MakeFilled(CBS_DROPDOWNLIST);
    SendText(CB_ADDSTRING, 0, u"database");
    SendText(CB_ADDSTRING, 0, u"dmaster");
    const std::function<void()> endings[] = {[] { user::Keys({VK_RETURN}); }, [] { user::Keys({VK_ESCAPE}); },
                                             [] { user::Keys({VK_F4}); },     [] { user::Keys({VK_MENU, VK_UP}); },
                                             [this] { ClickList({5, 5}); },   [this] { ClickList({-50, 5}); }};
    for (const auto& end : endings) {
        user::Keys({VK_F4});
        user::Type(u"d");
        const DWORD time = user::Clock();
        end();
        user::Clock() = time + 100;  // the other hand has been quick
        EXPECT_FALSE(IsOpen());
        user::Type(u"m");
        EXPECT_NE(Text(control), u"dmaster") << &end - endings;
        EXPECT_EQ(Text(control).substr(0, 1), u"m") << &end - endings;
    }
    user::Type(u"d");
    user::Click(control);
    EXPECT_TRUE(IsOpen());
    user::Type(u"m");
    user::Keys({VK_RETURN});
    EXPECT_EQ(Text(control), u"master");
}

TEST_F(ComboBoxTest, EscapeBringsBackWhatWasTypedThoughItIsNoItem) {
    MakeFilled(CBS_DROPDOWN | CBS_AUTOHSCROLL);
    for (const LPCTSTR typed : {u"mo", u"other"}) {
        ::SetWindowText(parts.hwndItem, typed);
        for (const int key : {VK_F4, VK_DOWN, VK_DOWN}) {
            Key(static_cast<WPARAM>(key));
        }
        EXPECT_NE(Text(control), typed);
        Key(VK_ESCAPE);
        EXPECT_EQ(Text(control), typed);
    }
}

TEST_F(ComboBoxTest, ItsItemsCanBeAskedForAsLongAsItsWindowIsThere) {
    for (const bool isOpen : {false, true}) {
        MakeFilled(CBS_DROPDOWNLIST);
        Send(CB_SETCURSEL, 1);
        if (isOpen) {
            Key(VK_F4);
        }
        LRESULT selected = CB_ERR;
        answer = [&](UINT message, WPARAM, LPARAM) {
            selected = message == WM_DESTROY ? Send(CB_GETCURSEL) : selected;
            return 0;
        };
        ::DestroyWindow(parent);
        EXPECT_EQ(selected, 1) << isOpen;
        SetUp();
    }
}

TEST_F(ComboBoxTest, ClosedListFollowsKeys) {
    MakeFilled(CBS_DROPDOWNLIST);
    Key(VK_DOWN);
    EXPECT_EQ(commands, (std::vector{CBN_SELENDOK, CBN_SELCHANGE}));
    Type(u"m");
    Type(u"s");
    EXPECT_EQ(Text(control), u"msdb");
}

TEST_F(ComboBoxTest, EditPartTellsOnlyWhatTheUserTypes) {
    MakeFilled(CBS_DROPDOWN | CBS_AUTOHSCROLL);
    EXPECT_EQ(::GetFocus(), parts.hwndItem);
    Send(CB_SETCURSEL, 2);
    ::SetWindowText(control, u"mod");
    EXPECT_EQ(commands, std::vector<int>{});
    EXPECT_EQ(Send(CB_GETCURSEL), CB_ERR);
    Send(CB_SETEDITSEL, 0, MAKELPARAM(3, 3));
    Type(u"el");
    EXPECT_EQ(commands, (std::vector{CBN_EDITUPDATE, CBN_EDITCHANGE, CBN_EDITUPDATE, CBN_EDITCHANGE}));
    // What is written there is marked in the list.
    Send(CB_SHOWDROPDOWN, TRUE);
    EXPECT_EQ(Send(CB_GETCURSEL), 1);
    Key(VK_DOWN);
    EXPECT_EQ(Text(control), u"msdb");
    Key(VK_RETURN);
    EXPECT_FALSE(IsOpen());
}

TEST_F(ComboBoxTest, TabLeavesTheEditPartAndEnterTheOpenList) {
    MakeFilled(CBS_DROPDOWN | WS_TABSTOP);
    const HWND dialog = ::CreateWindowEx(0, WC_DIALOG, nullptr, WS_POPUP | WS_VISIBLE, 0, 0, 300, 200, nullptr, nullptr,
                                         nullptr, nullptr);
    ::SetParent(control, dialog);
    const HWND next = ::CreateWindowEx(0, u"Edit", nullptr, WS_CHILD | WS_VISIBLE | WS_TABSTOP, 0, 50, 50, 20, dialog,
                                       nullptr, nullptr, nullptr);
    user::Pump();
    ::SetFocus(control);
    const auto press = [dialog](int key) {
        for (const bool isPressed : {true, false}) {
            desktop::Display::Instance().Simulate({nullptr, ::GetTickCount(), hands::Key(key, isPressed)});
        }
        for (MSG message; ::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE);) {
            if (!::IsDialogMessage(dialog, &message)) {
                ::DispatchMessage(&message);
            }
        }
    };
    press(VK_F4);
    press(VK_DOWN);
    EXPECT_TRUE(IsOpen());
    press(VK_RETURN);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(Text(control), u"master");
    press(VK_TAB);
    EXPECT_EQ(::GetFocus(), next);
    press(VK_TAB);
    EXPECT_EQ(::GetFocus(), parts.hwndItem);
    ::DestroyWindow(dialog);
}

TEST_F(ComboBoxTest, ListStaysOnTheScreen) {
    MakeFilled(CBS_DROPDOWNLIST);
    Send(CB_SETDROPPEDWIDTH, 300);
    MONITORINFO monitor{};
    monitor.cbSize = sizeof monitor;
    ::GetMonitorInfo(::MonitorFromWindow(parent, MONITOR_DEFAULTTONEAREST), &monitor);
    ::SetWindowPos(parent, nullptr, monitor.rcWork.right - 150, monitor.rcWork.bottom - 30, 0, 0,
                   SWP_NOSIZE | SWP_NOZORDER);
    Send(CB_SHOWDROPDOWN, TRUE);
    RECT list;
    RECT field;
    ::GetWindowRect(parts.hwndList, &list);
    ::GetWindowRect(control, &field);
    EXPECT_EQ(list.right, monitor.rcWork.right);
    EXPECT_EQ(list.right - list.left, 300);
    EXPECT_EQ(list.bottom, field.top);
}

TEST_F(ComboBoxTest, OnlyTheLeftButtonScrollsTheOpenList) {
    MakeFilled(CBS_DROPDOWNLIST | WS_VSCROLL);
    for (int row = 0; row < 200; ++row) {
        SendText(CB_ADDSTRING, 0, u"more");
    }
    Key(VK_F4);
    RECT rows;
    ::GetClientRect(parts.hwndList, &rows);
    using desktop::MouseButton;
    for (const auto& [button, top] :
         {std::pair{MouseButton::Right, 0}, {MouseButton::Middle, 0}, {MouseButton::Left, 1}}) {
        user::Click(parts.hwndList, CPoint(rows.right + 5, rows.bottom - 5), button);
        EXPECT_EQ(::SendMessage(parts.hwndList, LB_GETTOPINDEX, 0, 0), top);
        EXPECT_TRUE(IsOpen());
    }
}

TEST_F(ComboBoxTest, ParentMayDestroyItAtAnyWord) {
    for (const int last : {CBN_DROPDOWN, CBN_SELENDOK, CBN_CLOSEUP, CBN_SELCHANGE}) {
        MakeFilled(CBS_DROPDOWNLIST);
        answer = [&](UINT message, WPARAM wParam, LPARAM) -> LRESULT {
            if (message == WM_COMMAND && HIWORD(wParam) == last) {
                ::DestroyWindow(control);
            }
            return 0;
        };
        Click({100, 5});
        if (::IsWindow(parts.hwndList)) {
            ClickList({5, 5});
        }
        EXPECT_FALSE(::IsWindow(control)) << last;
        EXPECT_FALSE(::IsWindow(parts.hwndList)) << last;
        answer = nullptr;
    }
}

TEST_F(ComboBoxTest, PaintsIntoAnyContext) {
    MakeFilled(CBS_DROPDOWNLIST);
    ::ShowWindow(parent, SW_HIDE);
    const HDC context = ::CreateCompatibleDC(nullptr);
    const HDC screen = ::GetDC(nullptr);
    const HBITMAP bitmap = ::CreateCompatibleBitmap(screen, 200, 30);
    ::ReleaseDC(nullptr, screen);
    const HGDIOBJ former = ::SelectObject(context, bitmap);
    const auto darkPixels = [&] {
        Send(WM_PRINTCLIENT, reinterpret_cast<WPARAM>(context), PRF_CLIENT);
        int count = 0;
        for (int x = 4; x < 100; ++x) {
            for (int y = 4; y < 18; ++y) {
                count += GetGValue(::GetPixel(context, x, y)) < 100;
            }
        }
        return count;
    };
    EXPECT_EQ(darkPixels(), 0);
    Send(CB_SETCURSEL, 0);
    EXPECT_GT(darkPixels(), 20);
    ::SelectObject(context, former);
    ::DeleteObject(bitmap);
    ::DeleteDC(context);
}

TEST_F(ComboBoxTest, ItsListOpensInTheDirectionThatTheBoxHasNow) {
    Make(u"ComboBox", CBS_DROPDOWNLIST);
    COMBOBOXINFO info{};
    info.cbSize = sizeof info;
    Send(CB_GETCOMBOBOXINFO, 0, reinterpret_cast<LPARAM>(&info));
    for (const LONG direction : {LONG{WS_EX_LAYOUTRTL}, LONG{0}}) {
        ::SetWindowLong(control, GWL_EXSTYLE, direction);
        Send(CB_SHOWDROPDOWN, TRUE);
        EXPECT_EQ(::GetWindowLong(info.hwndList, GWL_EXSTYLE) & LONG{WS_EX_LAYOUTRTL}, direction);
        Send(CB_SHOWDROPDOWN, FALSE);
    }
}

}  // namespace
