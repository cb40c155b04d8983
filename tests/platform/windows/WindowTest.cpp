/*
 * Tests the life of windows: handles, destruction, focus, parents and owners, styles, classes and
 * refused creation. Most tests build small trees of windows through a Recorder, call the window
 * functions directly and then ask for the resulting state or the logged messages. The recurring
 * question is what remains consistent when a handler or a caller interferes in the middle of an
 * operation. Two tests also compare the global counts of windows and timers before and after.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/base/time/Clock.h"
#include "platform/windows/queue/TimerTable.h"
#include "platform/windows/tree/WindowData.h"
#include "tests/platform/windows/Recorder.h"

namespace {

using testing::ElementsAre;

// Direct children from the top of the order to the bottom, as GW_HWNDNEXT goes downwards. Empty if
// there are none.
std::vector<HWND> Children(HWND parent) {
    std::vector<HWND> children;
    for (HWND child = GetWindow(parent, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        children.push_back(child);
    }
    return children;
}

TEST(Window, DeadHandlesAreRecognised) {
    Recorder recorder;
    const HWND window = recorder.Create("window", {.style = WS_POPUP});
    DestroyWindow(window);
    // Created after the first is gone, so a handle given out again at once would show as equal to
    // the dead one.
    const HWND next = recorder.Create("next", {.style = WS_POPUP});
    // Empties the log after both creations, so the last check proves that no call on the dead
    // handle reached a window procedure.
    recorder.Take();

    EXPECT_NE(window, next);
    EXPECT_FALSE(IsWindow(window));
    EXPECT_FALSE(DestroyWindow(window));
    EXPECT_EQ(SendMessage(window, WM_GETTEXTLENGTH, 0, 0), 0);
    EXPECT_FALSE(PostMessage(window, WM_USER, 0, 0));
    EXPECT_FALSE(SetWindowPos(window, nullptr, 0, 0, 10, 10, 0));
    EXPECT_EQ(GetDC(window), nullptr);
    EXPECT_EQ(SetTimer(window, 1, 10, nullptr), 0U);
    RECT rect;
    EXPECT_FALSE(GetWindowRect(window, &rect));
    EXPECT_EQ(GetWindowLongPtr(window, GWL_STYLE), 0);
    EXPECT_THAT(recorder.Take(), testing::IsEmpty());
}

TEST(Window, ManyWindowsLeaveNothingBehind) {
    Recorder recorder;
    // WM_QUIT is not among the names the recorder knows, so this keeps the log empty through
    // thousands of windows.
    recorder.Only({WM_QUIT});
    const HWND main = recorder.Create("main", {.style = WS_POPUP | WS_VISIBLE});
    // Counted once main exists, as main is still there at the end.
    const std::size_t windows = windows::WindowCount();
    const std::size_t timers = windows::TimerCount();
    for (int round = 0; round < 50; ++round) {
        const HWND page = recorder.CreateChild("page", main, {0, 0, 200, 200});
        for (int i = 0; i < 100; ++i) {
            const HWND leaf = recorder.CreateChild("leaf", page, {i, i, i + 20, i + 20});
            // Every leaf leaves a timer, a posted message and an invalid area pending when its
            // page is destroyed: 50 rounds of 100 make 5000 of each.
            SetTimer(leaf, 1, 1000, nullptr);
            PostMessage(leaf, WM_USER, 0, 0);
            InvalidateRect(leaf, nullptr, TRUE);
        }
        DestroyWindow(page);
    }
    // Pumped before counting, so messages posted to leaves that are gone pass through the queue as
    // well.
    recorder.Pump();
    EXPECT_EQ(windows::WindowCount(), windows);
    EXPECT_EQ(windows::TimerCount(), timers);
}

/// Any message may be the one in which a program destroys its window.
TEST(Window, MayBeDestroyedInAnyOfItsHandlers) {
    for (const UINT message : {WM_NCCREATE,
                               WM_NCCALCSIZE,
                               WM_CREATE,
                               WM_SIZE,
                               WM_MOVE,
                               WM_SHOWWINDOW,
                               WM_WINDOWPOSCHANGING,
                               WM_WINDOWPOSCHANGED,
                               WM_NCACTIVATE,
                               WM_ACTIVATE,
                               WM_SETFOCUS,
                               WM_KILLFOCUS,
                               WM_PAINT,
                               WM_ERASEBKGND,
                               WM_NCPAINT,
                               WM_LBUTTONDOWN,
                               WM_MOUSEACTIVATE,
                               WM_SETCURSOR,
                               WM_NCHITTEST,
                               WM_KEYDOWN,
                               WM_CHAR,
                               WM_TIMER,
                               WM_CANCELMODE,
                               WM_CAPTURECHANGED,
                               WM_DESTROY,
                               WM_ENABLE,
                               WM_STYLECHANGING,
                               WM_CLOSE}) {
        SCOPED_TRACE(message);
        Recorder recorder;
        const HWND owner = recorder.Create("owner", {.style = WS_POPUP | WS_VISIBLE});
        // Registered before the window is made, or the messages of creation would miss it. The
        // handler goes on to DefWindowProc with the handle it has just destroyed, which has to be
        // tolerated. For WM_DESTROY the inner DestroyWindow meets a destruction already under way.
        recorder.Handle("victim", message, [=](HWND window, WPARAM wParam, LPARAM lParam) {
            DestroyWindow(window);
            return DefWindowProc(window, message, wParam, lParam);
        });
        const HWND victim = recorder.Create("victim", {.style = WS_POPUP | WS_BORDER | WS_VISIBLE, .parent = owner});
        recorder.CreateChild("child", victim, {0, 0, 50, 50});
        SetTimer(victim, 1, 10, nullptr);
        recorder.Pump();
        // From here on the steps provoke the listed messages one after another. The point lies
        // inside the victim, which covers 100 to 400 by 100 to 300. In many rounds the victim is
        // long gone by now, so the calls also run on a dead handle.
        PressButton(200, 200);
        ReleaseButton(200, 200);
        PressKey('A');
        recorder.Pump();
        // Longer than the timer's 10 milliseconds, so WM_TIMER is due at the next Pump.
        Sleep(15);
        recorder.Pump();
        SetCapture(victim);
        // Passing the capture on is what sends WM_CAPTURECHANGED to the victim.
        SetCapture(owner);
        EnableWindow(victim, FALSE);
        SetWindowLongPtr(victim, GWL_STYLE, WS_POPUP);
        // Closes a victim that is still alive, so it must be gone below in every round. The owner
        // has to survive each time.
        SendMessage(victim, WM_CLOSE, 0, 0);
        EXPECT_FALSE(IsWindow(victim));
        EXPECT_TRUE(IsWindow(owner));
    }
}

// Frames, tab windows and dialogs give the focus to whoever had it last.
TEST(Window, FocusStaysWithTheParentThatWouldGiveItBackToAChildThatGoes) {
    for (const auto& leave :
         {+[](HWND child) { ShowWindow(child, SW_HIDE); }, +[](HWND child) { DestroyWindow(child); }}) {
        Recorder recorder;
        const HWND main = recorder.Create("main", {.style = WS_POPUP | WS_VISIBLE});
        const HWND pane = recorder.CreateChild("pane", main, {0, 0, 100, 100});
        const HWND edit = recorder.CreateChild("edit", pane, {0, 0, 20, 20});
        // When the pane goes, main receives the focus and at once tries to hand it to the edit
        // inside that pane. This must not succeed, as the focus would end up in a hidden or
        // destroyed window.
        recorder.Handle("main", WM_SETFOCUS, [&](HWND, WPARAM, LPARAM) -> LRESULT {
            SetFocus(edit);
            return 0;
        });
        SetFocus(edit);
        leave(pane);
        EXPECT_EQ(GetActiveWindow(), main);
        EXPECT_EQ(GetFocus(), main);
    }
}

// As panes are that float again in a frame they had before.
TEST(Window, AFocusThatWasMovedToAnotherWindowIsNotLostWithIt) {
    for (const bool isGivenAgain : {false, true}) {
        Recorder recorder;
        const HWND main = recorder.Create("main", {.style = WS_POPUP | WS_VISIBLE});
        const HWND floating = recorder.Create("floating", {.style = WS_POPUP | WS_VISIBLE, .parent = main});
        const HWND pane = recorder.CreateChild("pane", main, {0, 0, 100, 100});
        // Main is made active and the pane focused before the handler exists, so its SetFocus
        // first matters once the floating window hides.
        SetActiveWindow(main);
        SetFocus(pane);
        // As frames do with the view that had the keyboard last.
        recorder.Handle("main", WM_SETFOCUS, [&](HWND, WPARAM, LPARAM) -> LRESULT {
            SetFocus(pane);
            return 0;
        });
        // The pane takes the focus along into another top-level window. In the second round it is
        // focused again there, which activates the floating window.
        SetParent(pane, floating);
        if (isGivenAgain) {
            SetFocus(pane);
            EXPECT_EQ(GetActiveWindow(), floating);
            EXPECT_EQ(GetFocus(), pane);
        }
        // Hiding activates main, whose handler asks for the pane, now inside the hidden window.
        // The focus has to stay with main.
        ShowWindow(floating, SW_HIDE);
        EXPECT_EQ(GetActiveWindow(), main);
        EXPECT_EQ(GetFocus(), main);
    }
}

TEST(Window, WhoIsActivatedHasTheFocusAlsoIfItGivesThatToNobody) {
    Recorder recorder;
    const HWND main = recorder.Create("main", {.style = WS_POPUP | WS_VISIBLE});
    const HWND other = recorder.Create("other", {.style = WS_POPUP | WS_VISIBLE});
    SetActiveWindow(main);
    // DefWindowProc normally sets the focus on WM_ACTIVATE. This handler skips it, and the
    // activated window must have the focus all the same.
    recorder.Handle("other", WM_ACTIVATE, [](HWND, WPARAM, LPARAM) -> LRESULT { return 0; });
    SetActiveWindow(other);
    EXPECT_EQ(GetActiveWindow(), other);
    EXPECT_EQ(GetFocus(), other);
}

// A minimized window does not take the keyboard when it is activated, so the restore has to make
// up for it.
TEST(Window, WhoIsActivatedWhileMinimizedHasTheFocusOnceRestored) {
    Recorder recorder;
    const HWND main = recorder.Create("main", {.style = WS_POPUP | WS_VISIBLE});
    ShowWindow(main, SW_MINIMIZE);
    SetActiveWindow(main);
    ShowWindow(main, SW_RESTORE);
    EXPECT_EQ(GetFocus(), main);
}

TEST(Window, ReParentingKeepsEverythingButThePlaceInTheOrder) {
    Recorder recorder;
    const HWND main = recorder.Create("main", {.style = WS_POPUP | WS_VISIBLE});
    const HWND left = recorder.CreateChild("left", main, {0, 0, 100, 200});
    const HWND right = recorder.CreateChild("right", main, {100, 0, 300, 200});
    const HWND pane = recorder.CreateChild("pane", left, {10, 20, 60, 70});
    const HWND edit = recorder.CreateChild("edit", pane, {0, 0, 20, 20});
    const HWND other = recorder.CreateChild("other", right, {0, 0, 20, 20});
    SetWindowText(pane, u"Pane");
    SetFocus(edit);
    SetCapture(pane);

    // SetParent answers the previous parent. Focus, capture, text and visibility must survive the
    // move, although the edit sits one level deeper than the window that is moved.
    EXPECT_EQ(SetParent(pane, right), left);
    EXPECT_EQ(GetParent(pane), right);
    EXPECT_EQ(GetParent(edit), pane);
    EXPECT_EQ(GetFocus(), edit);
    EXPECT_EQ(GetCapture(), pane);
    EXPECT_EQ(GetWindowTextLength(pane), 4);
    EXPECT_TRUE(IsWindowVisible(pane));
    // The pane arrives on top of the children already there.
    EXPECT_THAT(Children(right), ElementsAre(pane, other));
    RECT rect;
    GetWindowRect(pane, &rect);
    // The place within the parent is kept, so the place on the screen changes: main at 100, right
    // at 100 within it, the pane at 10 within that. Under left it was 110.
    EXPECT_EQ(rect.left, 100 + 100 + 10);

    // Out of the main window and back.
    EXPECT_EQ(SetParent(pane, nullptr), right);
    // Without a parent the pane is the root of its own tree, and the focus inside it remains.
    EXPECT_EQ(GetAncestor(edit, GA_ROOT), pane);
    EXPECT_EQ(GetFocus(), edit);
    SetParent(pane, left);
    EXPECT_TRUE(IsChild(main, edit));

    EXPECT_EQ(SetParent(left, pane), nullptr) << "a window cannot go into its own child";
}

TEST(Window, StyleBitAndVisibilityAreTwoQuestions) {
    Recorder recorder;
    const HWND main = recorder.Create("main", {.style = WS_POPUP});
    const HWND child = recorder.CreateChild("child", main, {0, 0, 10, 10});
    // The style bit tells of the window itself; IsWindowVisible also requires its parents to be
    // shown. So the child has the bit while main is still hidden.
    EXPECT_TRUE(GetWindowLong(child, GWL_STYLE) & WS_VISIBLE);
    EXPECT_FALSE(IsWindowVisible(child));
    ShowWindow(main, SW_SHOW);
    EXPECT_TRUE(IsWindowVisible(child));

    SendMessage(child, WM_SETREDRAW, FALSE, 0);
    EXPECT_FALSE(IsWindowVisible(child));
    // Hidden while painting is off: turning painting on again must restore the state of now, not
    // the one from before it was turned off.
    ShowWindow(child, SW_HIDE);
    SendMessage(child, WM_SETREDRAW, TRUE, 0);
    EXPECT_FALSE(IsWindowVisible(child)) << "painting again must not show a hidden window";
}

TEST(Window, ChangingStylesCanBeSteered) {
    Recorder recorder;
    const HWND window = recorder.Create("window", {.style = WS_POPUP});
    recorder.Handle("window", WM_STYLECHANGING, [](HWND, WPARAM, LPARAM lParam) {
        // lParam points to the styles about to be set, and what the handler writes into styleNew
        // is what gets applied. WS_THICKFRAME is thus removed, while WS_BORDER passes.
        reinterpret_cast<STYLESTRUCT*>(lParam)->styleNew &= ~WS_THICKFRAME;
        return LRESULT{0};
    });
    SetWindowLong(window, GWL_STYLE, static_cast<LONG>(WS_POPUP | WS_THICKFRAME | WS_BORDER));
    EXPECT_EQ(static_cast<DWORD>(GetWindowLong(window, GWL_STYLE)), WS_POPUP | WS_BORDER);
}

TEST(Window, OwnersAndParents) {
    Recorder recorder;
    const HWND main = recorder.Create("main", {});
    const HWND child = recorder.CreateChild("child", main, {0, 0, 10, 10});
    // A child is named as the owner, but the top-level window above it becomes the owner.
    const HWND popup = recorder.Create("popup", {.style = WS_POPUP, .parent = child});
    EXPECT_EQ(GetParent(popup), main) << "the owner is a top-level window";
    EXPECT_EQ(GetWindow(popup, GW_OWNER), main);
    // GA_ROOT follows parents alone and so stops at the popup, whereas GA_ROOTOWNER goes on to the
    // owner. For the same reason IsChild denies the relation.
    EXPECT_EQ(GetAncestor(popup, GA_ROOT), popup);
    EXPECT_EQ(GetAncestor(popup, GA_ROOTOWNER), main);
    EXPECT_FALSE(IsChild(main, popup));
    // WS_CHILD demands a parent, so creation fails without one.
    EXPECT_EQ(recorder.Create("orphan", {.style = WS_CHILD}), nullptr);
    DestroyWindow(main);
    // Owned windows are destroyed together with their owner.
    EXPECT_FALSE(IsWindow(popup));
}

TEST(Window, ValuesOfWindowsAndClasses) {
    WNDCLASS kind{};
    kind.lpfnWndProc = DefWindowProc;
    // Twelve bytes have room for one pointer-sized value and one LONG, which the offsets below
    // make use of.
    kind.cbWndExtra = 12;
    kind.lpszClassName = u"MixedCase";
    EXPECT_NE(RegisterClass(&kind), 0);
    // The name is taken now, so registering it again fails.
    EXPECT_EQ(RegisterClass(&kind), 0);
    const HWND window =
        CreateWindow(u"mixedcase", u"Title", WS_POPUP, 0, 0, 10, 10, nullptr, nullptr, nullptr, nullptr);
    // Everything below needs the window, so a failure stops the test here. Class names are found
    // regardless of case.
    ASSERT_TRUE(IsWindow(window));
    TCHAR text[16];
    // The size includes the closing null: 6 leaves room for the 5 characters of "Mixed", and 4 for
    // "Tit".
    EXPECT_EQ(GetClassName(window, text, 6), 5);
    EXPECT_EQ(CString(text), u"Mixed");
    EXPECT_EQ(GetWindowText(window, text, 4), 3);
    EXPECT_EQ(CString(text), u"Tit");

    SetWindowLong(window, 8, 0x12345678);
    // Written after the value at offset 8, to show that the neighbour stays intact. With pointers
    // of 8 bytes this fills 0 to 7, so the LONG at 4 reads -1 too.
    SetWindowLongPtr(window, 0, -1);
    EXPECT_EQ(GetWindowLong(window, 8), 0x12345678);
    EXPECT_EQ(GetWindowLong(window, 4), -1);
    // Eight bytes from offset 8 would reach to 16, past the 12 available.
    EXPECT_EQ(SetWindowLongPtr(window, 8, 5), 0) << "beyond the extra bytes";

    int value = 0;
    SetProp(window, u"Owner", &value);
    EXPECT_EQ(GetProp(window, u"Owner"), &value);
    EXPECT_EQ(RemoveProp(window, u"Owner"), &value);
    EXPECT_EQ(GetProp(window, u"Owner"), nullptr);

    EXPECT_EQ(FindWindow(u"MIXEDCASE", u"Title"), window);
    // A class cannot go while one of its windows exists; once that is destroyed, the same call
    // succeeds.
    EXPECT_FALSE(UnregisterClass(u"MixedCase", nullptr));
    DestroyWindow(window);
    EXPECT_TRUE(UnregisterClass(u"MixedCase", nullptr));
}

TEST(Window, RefusedCreationLeavesNoWindow) {
    Recorder recorder;
    // Called before counting, or the desktop window might be made during the test and be taken for
    // a leftover.
    GetDesktopWindow();  // made when it is first needed
    const std::size_t before = windows::WindowCount();
    // Answering -1 to WM_CREATE refuses the window. The log then ends with WM_NCDESTROY and has no
    // WM_DESTROY, although the recorder would have written that down.
    recorder.Handle("refused", WM_CREATE, [](HWND, WPARAM, LPARAM) { return LRESULT{-1}; });
    EXPECT_EQ(recorder.Create("refused", {.style = WS_POPUP}), nullptr);
    EXPECT_THAT(recorder.Take(), ElementsAre("refused: WM_NCCREATE", "refused: WM_NCCALCSIZE", "refused: WM_CREATE",
                                             "refused: WM_NCDESTROY"));
    EXPECT_EQ(windows::WindowCount(), before);
}

}  // namespace
