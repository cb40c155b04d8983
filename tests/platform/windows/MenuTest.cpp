/*
 * Builds menus and shortcut tables in memory and checks what they answer, how an open popup menu
 * reacts to keys, the mouse and the end of its owner, and which commands reach a window. Menus
 * makes the shared menu, and PopupMenu adds an owner window whose messages become words in a log.
 * TrackPopupMenu keeps control until the menu ends, so a test queues its input beforehand or sets
 * a timer that supplies it from within. Posted messages reach the log once the recorder is pumped.
 */
#include "platform/windows/menus/Menu.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/base/text/String.h"
#include "platform/windows/input/Accelerator.h"
#include "tests/platform/windows/Recorder.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The menu calls that return UINT say "no such item" with -1, which is the largest UINT here.
constexpr UINT kMissing = static_cast<UINT>(-1);

/// Writes a word down for each of these messages, and answers 0.
void Note(Recorder& recorder, const std::string& window, const std::map<UINT, std::string>& words,
          std::vector<std::string>& log) {
    for (const auto& [message, word] : words) {
        // The word is copied into the handler, because both callers pass a temporary map that is
        // gone after this call. The log is held by reference and must be alive whenever a handler
        // runs.
        recorder.Handle(window, message, [&log, word = word](HWND, WPARAM, LPARAM) {
            log.push_back(word);
            return LRESULT{0};
        });
    }
}

/// Open (1), a separator, More with Small (2, checked) and Large (3), Close (4, grey).
class Menus : public testing::Test {
protected:
    // Both handles exist already, since members are initialised before the body. A submenu's
    // handle travels in the parameter that otherwise holds the command, and the submenu may still
    // be empty when it is attached.
    Menus() {
        AppendMenu(menu, MF_STRING, 1, u"&Open\tCtrl+O");
        AppendMenu(menu, MF_SEPARATOR, 0, nullptr);
        AppendMenu(menu, MF_POPUP, reinterpret_cast<UINT_PTR>(more), u"&More");
        AppendMenu(menu, MF_STRING | MF_GRAYED, 4, u"&Close");
        AppendMenu(more, MF_STRING | MF_CHECKED, 2, u"&Small");
        AppendMenu(more, MF_STRING, 3, u"&Large");
    }
    // This takes the submenu along. In a test that has destroyed the menu itself, the call merely
    // fails.
    ~Menus() override { DestroyMenu(menu); }

    CString Text(UINT item, UINT flags) {
        WCHAR text[32] = {};
        GetMenuString(menu, item, text, 32, flags);
        return text;
    }

    HMENU menu = CreateMenu();
    HMENU more = CreatePopupMenu();
};

TEST_F(Menus, AnswerForItemsAndSubmenus) {
    EXPECT_EQ(GetMenuItemCount(menu), 4);
    EXPECT_EQ(GetMenuItemID(menu, 1), 0u) << "a separator";
    EXPECT_EQ(GetMenuItemID(menu, 2), kMissing) << "a submenu";
    // For a submenu the state holds the number of its items in the second byte: Small and Large
    // make 2, so 0x200 joined with MF_POPUP.
    EXPECT_EQ(GetMenuState(menu, 2, MF_BYPOSITION), 2u << 8 | MF_POPUP);
    EXPECT_EQ(GetMenuState(menu, 2, MF_BYCOMMAND), MF_CHECKED) << "commands are found in submenus";
    EXPECT_EQ(GetMenuState(menu, 9, MF_BYCOMMAND), kMissing);
    EXPECT_EQ(Text(1, MF_BYCOMMAND), u"&Open\tCtrl+O");
    // The answer is the state before the change, hence grey although the item is enabled now.
    EXPECT_EQ(EnableMenuItem(menu, 4, MF_ENABLED), static_cast<int>(MF_GRAYED));
    EXPECT_EQ(EnableMenuItem(menu, 9, MF_ENABLED), -1);
    // The range runs from 2 to 3 and the mark goes to 3, so Small loses the check it was made
    // with.
    CheckMenuRadioItem(more, 2, 3, 3, MF_BYCOMMAND);
    EXPECT_EQ(GetMenuState(menu, 3, MF_BYCOMMAND), MFT_RADIOCHECK | MF_CHECKED);
    EXPECT_EQ(GetMenuState(menu, 2, MF_BYCOMMAND), 0u);
}

TEST_F(Menus, DefaultItemMayBeDisabled) {
    // FALSE means that 4 is a command. Close is grey, so asking without GMDI_USEDISABLED finds
    // nothing.
    EXPECT_TRUE(SetMenuDefaultItem(menu, 4, FALSE));
    EXPECT_EQ(GetMenuDefaultItem(menu, FALSE, 0), kMissing);
    EXPECT_EQ(GetMenuDefaultItem(menu, FALSE, GMDI_USEDISABLED), 4u);
    // Here TRUE makes the 0 a position, which is Open; Close stops being the default item.
    SetMenuDefaultItem(menu, 0, TRUE);
    EXPECT_EQ(GetMenuDefaultItem(menu, TRUE, 0), 0u) << "only one at a time";
}

TEST_F(Menus, DestroyingTakesSubmenusAlongButRemovingLeavesThem) {
    // Once removed, this submenu belongs to no menu that would destroy it, so the test does so at
    // its end.
    const HMENU kept = CreatePopupMenu();
    InsertMenu(menu, 0, MF_BYPOSITION | MF_POPUP, reinterpret_cast<UINT_PTR>(kept), u"Kept");
    RemoveMenu(menu, 0, MF_BYPOSITION);
    EXPECT_TRUE(IsMenu(kept));
    // The same submenu in two places ends once.
    AppendMenu(menu, MF_POPUP, reinterpret_cast<UINT_PTR>(more), u"Again");
    EXPECT_TRUE(DestroyMenu(menu));
    EXPECT_FALSE(IsMenu(more));
    EXPECT_FALSE(DestroyMenu(menu));
    EXPECT_EQ(GetMenuItemCount(menu), -1);
    EXPECT_NE(CreateMenu(), menu) << "handles are identities";
    DestroyMenu(kept);
}

TEST_F(Menus, SystemMenuFollowsTheWindow) {
    Recorder recorder;
    const HWND window = recorder.Create("main", {.style = WS_OVERLAPPEDWINDOW | WS_VISIBLE});
    const HMENU system = GetSystemMenu(window, FALSE);
    // A window in its normal state has nothing to restore, so the item is grey until the window is
    // maximized. The handle stays the same meanwhile.
    EXPECT_NE(GetMenuState(system, SC_RESTORE, MF_BYCOMMAND) & MF_GRAYED, 0u);
    ShowWindow(window, SW_SHOWMAXIMIZED);
    EXPECT_EQ(GetSystemMenu(window, FALSE), system);
    EXPECT_EQ(GetMenuState(system, SC_RESTORE, MF_BYCOMMAND) & MF_GRAYED, 0u);
    DestroyWindow(window);
    EXPECT_FALSE(IsMenu(system));
}

/// Runs the menu with input that is already in the queue, or comes by a timer once it is open.
class PopupMenu : public Menus {
protected:
    // Pumping before the handlers are set keeps messages from the owner's creation out of the log.
    PopupMenu() {
        recorder.Pump();
        Note(recorder, "owner", {{WM_INITMENUPOPUP, "open"}, {WM_COMMAND, "command"}, {WM_LBUTTONDOWN, "press"}}, log);
    }

    // With TPM_RETURNCMD the chosen command is the result, and 0 stands for no choice. The call
    // does not return before the menu has ended.
    UINT Track(UINT flags = 0) {
        return static_cast<UINT>(TrackPopupMenu(menu, TPM_RETURNCMD | flags, 300, 250, 0, owner, nullptr));
    }
    // Static, like Place, so that timer procedures, which can capture nothing, are able to call
    // it.
    static void Type(std::initializer_list<int> keys) {
        for (const int key : keys) {
            PressKey(key);
            ReleaseKey(key);
        }
    }
    // The topmost window on the desktop is the menu while one is open, so this makes sense from
    // within a timer and not before Track.
    static RECT Place() {
        RECT place{};
        GetWindowRect(GetTopWindow(GetDesktopWindow()), &place);
        return place;
    }

    Recorder recorder;
    HWND owner = recorder.Create("owner", {.style = WS_POPUP | WS_VISIBLE});
    std::vector<std::string> log;
};

TEST_F(PopupMenu, KeysChoose) {
    // In the second case Down picks Open, the next Down skips the separator to More, Right opens
    // it on Small, Down goes to Large and Return gives 3. In the last one Up starts at Close, grey
    // or not, the next Up reaches More, and two Returns open it and take Small. A grey item's
    // letter leaves the menu open, so Escape has to end it; an open submenu needs an Escape of its
    // own.
    const struct {
        std::initializer_list<int> keys;
        UINT command;
    } cases[] = {
        {{VK_DOWN, VK_RETURN}, 1},
        {{VK_DOWN, VK_DOWN, VK_RIGHT, VK_DOWN, VK_RETURN}, 3},
        {{'M', 'L'}, 3},
        {{'O'}, 1},
        {{'C', VK_ESCAPE}, 0},  // grey
        {{'M', VK_ESCAPE, VK_ESCAPE}, 0},
        {{VK_UP, VK_UP, VK_RETURN, VK_RETURN}, 2},
    };
    for (const auto& test : cases) {
        Type(test.keys);
        EXPECT_EQ(Track(), test.command) << "case " << &test - cases;
        // A menu that ended must not keep the mouse, or later input would go astray.
        EXPECT_EQ(GetCapture(), nullptr);
    }
}

TEST_F(PopupMenu, MouseChoosesOnRelease) {
    // The timer runs in the menu's own loop, when there is a window to aim at. It stops itself
    // first, as it would otherwise tick again. The point lies in the first item, Open.
    SetTimer(nullptr, 0, 0, [](HWND, UINT, UINT_PTR timer, DWORD) {
        KillTimer(nullptr, timer);
        const RECT place = Place();
        MovePointer(place.left + 20, place.top + 12);
        PressButton(place.left + 20, place.top + 12);
        ReleaseButton(place.left + 20, place.top + 12);
    });
    EXPECT_EQ(Track(), 1u);
}

TEST_F(PopupMenu, PressOutsideEndsItAndStillCounts) {
    // The menu opens at 300, 250, so this press lies outside it. It ends the menu without a choice
    // and still reaches the owner.
    PressButton(150, 150);
    EXPECT_EQ(Track(), 0u);
    recorder.Pump();
    EXPECT_THAT(log, ElementsAre("open", "press"));
}

TEST_F(PopupMenu, StaysOnTheScreen) {
    // Static because a timer procedure cannot capture, and cleared below because a static keeps
    // its value when the test is repeated.
    static RECT seen;
    seen = {};
    SetTimer(nullptr, 0, 0, [](HWND, UINT, UINT_PTR timer, DWORD) {
        KillTimer(nullptr, timer);
        seen = Place();
        Type({VK_ESCAPE});
    });
    const int right = GetSystemMetrics(SM_CXSCREEN);
    const int bottom = GetSystemMetrics(SM_CYSCREEN);
    TrackPopupMenu(menu, TPM_RETURNCMD, right - 5, bottom - 5, 0, owner, nullptr);
    EXPECT_LE(seen.right, right);
    EXPECT_LE(seen.bottom, bottom);
    // An empty rectangle would pass the two checks above, so this one shows that the timer really
    // saw a menu.
    EXPECT_GT(seen.right, seen.left);
}

TEST_F(PopupMenu, MoreItemsThanTheScreenHoldsScroll) {
    constexpr UINT kLast = 2000;
    // Adds 1901 items, from 100 to 2000, after the four that the fixture made.
    for (UINT id = 100; id <= kLast; ++id) {
        AppendMenu(menu, MF_STRING, id, u"One of very many items");
    }
    static RECT seen;
    seen = {};
    SetTimer(nullptr, 0, 0, [](HWND, UINT, UINT_PTR timer, DWORD) {
        KillTimer(nullptr, timer);
        seen = Place();
        Type({VK_UP});  // to the last one, which is right above the lower arrow then
        const int x = seen.left + 20;
        const int y = seen.bottom - 25;
        MovePointer(x, y);
        PressButton(x, y);
        ReleaseButton(x, y);
    });
    EXPECT_EQ(Track(), kLast);
    EXPECT_GE(seen.left, 0);
    EXPECT_LE(seen.right, GetSystemMetrics(SM_CXSCREEN));
    EXPECT_LE(seen.bottom, GetSystemMetrics(SM_CYSCREEN));
}

TEST_F(PopupMenu, AnItemWiderThanTheScreenMakesNoMenuScroll) {
    AppendMenu(menu, MF_STRING, 100, CString(u'w', 4000).GetString());
    static RECT seen;
    seen = {};
    SetTimer(nullptr, 0, 0, [](HWND, UINT, UINT_PTR timer, DWORD) {
        KillTimer(nullptr, timer);
        seen = Place();
        // Moving the selection about would scroll a menu that can scroll. The click near the top
        // must still meet Open.
        Type({VK_DOWN, VK_DOWN});
        MovePointer(seen.left + 20, seen.top + 12);
        PressButton(seen.left + 20, seen.top + 12);
        ReleaseButton(seen.left + 20, seen.top + 12);
    });
    EXPECT_EQ(Track(), 1u);
    EXPECT_LT(seen.bottom - seen.top, GetSystemMetrics(SM_CYSCREEN) / 2);
}

TEST_F(PopupMenu, SurvivesTheEndOfItsOwner) {
    // Takes the place of the handler that logs "open". No input follows, so the menu has to end by
    // itself when its owner is gone, or Track would not return.
    recorder.Handle("owner", WM_INITMENUPOPUP, [](HWND window, WPARAM, LPARAM) {
        DestroyWindow(window);
        return LRESULT{0};
    });
    EXPECT_EQ(Track(), 0u);
}

TEST_F(PopupMenu, TellsTheOwnerUnlessAskedNotTo) {
    Type({VK_DOWN, VK_RETURN});
    // Without TPM_RETURNCMD the choice reaches the owner as WM_COMMAND, which the pump below
    // brings into the log.
    TrackPopupMenu(menu, 0, 300, 250, 0, owner, nullptr);
    recorder.Pump();
    EXPECT_THAT(log, ElementsAre("open", "command"));
    log.clear();
    Type({VK_DOWN, VK_RETURN});
    EXPECT_EQ(Track(TPM_NONOTIFY), 1u);
    recorder.Pump();
    EXPECT_THAT(log, IsEmpty());
}

TEST(Accelerators, ACharacterIsNotTheKeyWithItsNumber) {
    Recorder recorder;
    const HWND window = recorder.Create("main", {.style = WS_OVERLAPPEDWINDOW | WS_VISIBLE});
    static_assert(VK_DELETE == '.');
    // Without FVIRTKEY an entry means a character. The full stop and VK_DELETE share a number, so
    // of the four messages just WM_CHAR may match.
    const ACCEL entry{0, '.', 7};
    const HACCEL table = CreateAcceleratorTable(&entry, 1);
    for (const UINT message : {WM_KEYDOWN, WM_CHAR, WM_KEYUP, WM_SYSCHAR}) {
        MSG typed{window, message, '.', 0, 0, {}};
        EXPECT_EQ(TranslateAccelerator(window, table, &typed) != FALSE, message == WM_CHAR) << message;
    }
    DestroyAcceleratorTable(table);
}

TEST(Accelerators, SendCommandsUnlessDisabled) {
    Recorder recorder;
    const HWND window = recorder.Create("main", {.style = WS_OVERLAPPEDWINDOW | WS_VISIBLE});
    const HMENU menu = CreateMenu();
    // F5 stands for this command below. Since its item is grey in the window's menu, the key is
    // used up but no WM_COMMAND follows.
    AppendMenu(menu, MF_STRING | MF_GRAYED, 8, u"Grey");
    SetMenu(window, menu);
    const ACCEL entries[] = {{FVIRTKEY | FCONTROL, 'S', 7}, {FVIRTKEY, VK_F5, 8}, {FVIRTKEY | FALT, VK_F4, SC_CLOSE}};
    const HACCEL table = CreateAcceleratorTable(entries, 3);
    EXPECT_EQ(CopyAcceleratorTable(table, nullptr, 0), 3);
    recorder.Pump();
    std::vector<std::string> log;
    Note(recorder, "main", {{WM_COMMAND, "command"}, {WM_SYSCOMMAND, "system command"}}, log);
    // Presses the keys one after another without letting go, so that modifiers are down when the
    // last one is translated. The translation stands before the "or", so it runs for each message
    // even if an earlier one was taken.
    const auto press = [&](std::initializer_list<int> keys) {
        bool taken = false;
        for (const int key : keys) {
            PressKey(key);
            MSG message{};
            while (PeekMessage(&message, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_REMOVE)) {
                taken = TranslateAccelerator(window, table, &message) || taken;
            }
        }
        for (const int key : keys) {
            ReleaseKey(key);
        }
        recorder.Pump();
        return taken;
    };
    EXPECT_FALSE(press({'S'}));
    EXPECT_TRUE(press({VK_CONTROL, 'S'}));
    // Modifiers have to match exactly: the entry asks for Ctrl alone, and Shift is down as well.
    EXPECT_FALSE(press({VK_CONTROL, VK_SHIFT, 'S'}));
    EXPECT_TRUE(press({VK_F5})) << "taken, though nothing is sent";
    // SC_CLOSE is a command of the system menu and therefore arrives as WM_SYSCOMMAND. The handler
    // answers it with 0, so the window is not closed.
    EXPECT_TRUE(press({VK_MENU, VK_F4}));
    EXPECT_THAT(log, ElementsAre("command", "system command"));
    DestroyAcceleratorTable(table);
    EXPECT_EQ(CopyAcceleratorTable(table, nullptr, 0), 0);
}

}  // namespace
