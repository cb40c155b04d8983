// The order in which windows hear of things. Programs are built on it, so each sequence is written out in full.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/platform/windows/Recorder.h"

namespace {

constexpr DWORD kDialogStyle = WS_POPUP | WS_CAPTION | WS_SYSMENU;
// Leaves stacking and activation alone, so that a sequence shows the effects of place, size and
// frame.
constexpr UINT kInPlace = SWP_NOZORDER | SWP_NOACTIVATE;

/// A shown main window with two children, one in the other, and an empty log.
struct Stage {
    // The order of these members counts: the recorder has to exist before it makes windows, and
    // each parent before its child.
    Recorder recorder;
    HWND main = recorder.Create("main", {});
    HWND child = recorder.CreateChild("child", main, {10, 10, 110, 60});
    HWND inner = recorder.CreateChild("inner", child, {5, 5, 45, 25});

    // Showing may leave messages waiting, so they are pumped before the log is emptied. A sequence
    // then starts with an active main window and no leftovers.
    Stage() {
        ShowWindow(main, SW_SHOW);
        recorder.Pump();
        recorder.Take();
    }
};

struct Sequence {
    // Becomes part of the test's name as well, so it has to be unique and made of letters, digits
    // or underscores.
    const char* name;
    std::function<void(Stage&)> act;
    std::vector<std::string> expected;
};

// GoogleTest finds this by the type of its argument and prints the name in place of the raw bytes
// of the parameter.
void PrintTo(const Sequence& sequence, std::ostream* out) {
    *out << sequence.name;
}

class MessageOrder : public testing::TestWithParam<Sequence> {};

// Nothing is pumped after the action, so the lists hold what windows hear while the calls
// themselves run. The comparison is exact: a message too many fails just like one that is missing
// or out of place.
TEST_P(MessageOrder, IsKept) {
    Stage stage;
    GetParam().act(stage);
    EXPECT_THAT(stage.recorder.Take(), testing::ElementsAreArray(GetParam().expected));
}

const Sequence kSequences[] = {
    {"CreateHidden",
     [](Stage& stage) { stage.recorder.Create("new", {}); },
     {"new: WM_NCCREATE", "new: WM_NCCALCSIZE", "new: WM_CREATE"}},

    {"CreateDialog",  // its size comes before it has any child
     [](Stage& stage) { stage.recorder.Create("dialog", {.style = kDialogStyle, .parent = stage.main}); },
     {"dialog: WM_NCCREATE", "dialog: WM_NCCALCSIZE", "dialog: WM_CREATE", "dialog: WM_SIZE", "dialog: WM_MOVE"}},

    {"CreateVisibleChild",
     [](Stage& stage) {
         // A child hears its size and place before it is shown, whereas in the next sequence these
         // come last.
         stage.recorder.CreateChild("new", stage.main, {0, 0, 10, 10});
     },
     {"new: WM_NCCREATE", "new: WM_NCCALCSIZE", "new: WM_CREATE", "new: WM_SIZE", "new: WM_MOVE", "new: WM_SHOWWINDOW",
      "new: WM_WINDOWPOSCHANGING", "new: WM_WINDOWPOSCHANGED"}},

    {"ShowFirstTime",  // an overlapped window hears its size only now
     [](Stage& stage) {
         const HWND window = stage.recorder.Create("new", {});
         // Drops what creation wrote down, so that the list covers the show alone.
         stage.recorder.Take();
         // The whole change of activation falls between the two WM_WINDOWPOS messages: main is
         // deactivated, the new window activated, and the focus moves after that.
         ShowWindow(window, SW_SHOW);
     },
     {"new: WM_SHOWWINDOW", "new: WM_WINDOWPOSCHANGING", "main: WM_NCACTIVATE", "main: WM_ACTIVATE",
      "new: WM_NCACTIVATE", "new: WM_ACTIVATE", "main: WM_KILLFOCUS", "new: WM_SETFOCUS", "new: WM_WINDOWPOSCHANGED",
      "new: WM_SIZE", "new: WM_MOVE"}},

    {"ShowWithoutActivation",
     [](Stage& stage) {
         const HWND window = stage.recorder.Create("popup", {.style = WS_POPUP, .parent = stage.main});
         stage.recorder.Take();
         // Nothing about activation or focus may turn up here, nor a size, as a popup hears that
         // at its creation.
         ShowWindow(window, SW_SHOWNOACTIVATE);
     },
     {"popup: WM_SHOWWINDOW", "popup: WM_WINDOWPOSCHANGING", "popup: WM_WINDOWPOSCHANGED"}},

    {"ActivateOther",
     [](Stage& stage) {
         // Made visible, it is active at once, so there is something to change in the two calls
         // below.
         const HWND other = stage.recorder.Create("other", {.style = kDialogStyle | WS_VISIBLE, .parent = stage.main});
         stage.recorder.Take();
         SetActiveWindow(stage.main);
         // Unlike main before it, this window gets no WM_WINDOWPOS messages: it is owned by main
         // and stands above it already.
         SetActiveWindow(other);
     },
     {"other: WM_NCACTIVATE", "other: WM_ACTIVATE", "main: WM_WINDOWPOSCHANGING", "main: WM_WINDOWPOSCHANGED",
      "main: WM_NCACTIVATE", "main: WM_ACTIVATE", "other: WM_KILLFOCUS", "main: WM_SETFOCUS",
      //
      "main: WM_NCACTIVATE", "main: WM_ACTIVATE", "other: WM_NCACTIVATE", "other: WM_ACTIVATE", "main: WM_KILLFOCUS",
      "other: WM_SETFOCUS"}},

    {"LeaveProgram",
     [](Stage&) { SetActiveWindow(nullptr); },
     {"main: WM_NCACTIVATE", "main: WM_ACTIVATE", "main: WM_ACTIVATEAPP", "main: WM_KILLFOCUS"}},

    {"MoveOnly",
     [](Stage& stage) { SetWindowPos(stage.child, nullptr, 20, 20, 0, 0, kInPlace | SWP_NOSIZE); },
     {"child: WM_WINDOWPOSCHANGING", "child: WM_WINDOWPOSCHANGED", "child: WM_MOVE"}},

    {"SizeOnly",
     [](Stage& stage) { SetWindowPos(stage.child, nullptr, 0, 0, 80, 50, kInPlace | SWP_NOMOVE); },
     {"child: WM_WINDOWPOSCHANGING", "child: WM_NCCALCSIZE", "child: WM_WINDOWPOSCHANGED", "child: WM_SIZE"}},

    {"SameSize",  // no WM_SIZE
     [](Stage& stage) { MoveWindow(stage.child, 10, 10, 100, 50, TRUE); },
     {"child: WM_WINDOWPOSCHANGING"}},

    {"FrameChanged",
     [](Stage& stage) {
         // Place and size stay as they are, yet the client area is worked out anew. WM_SIZE and
         // WM_MOVE stay away because nothing came of it.
         SetWindowPos(stage.child, nullptr, 0, 0, 0, 0, kInPlace | SWP_NOSIZE | SWP_NOMOVE | SWP_FRAMECHANGED);
     },
     {"child: WM_WINDOWPOSCHANGING", "child: WM_NCCALCSIZE", "child: WM_WINDOWPOSCHANGED"}},

    {"MoveTogether",  // both stand at their new places before one of them hears of it
     [](Stage& stage) {
         // Both children change place and size below: the first goes from 100 x 50 at 10, 10 and
         // this one from 30 x 50 at 120, 10, each to 50 x 50.
         const HWND second = stage.recorder.CreateChild("second", stage.main, {120, 10, 150, 60});
         stage.recorder.Take();
         HDWP batch = BeginDeferWindowPos(2);
         // The call may return another handle than it was given, so the result has to be carried
         // on to the next one.
         batch = DeferWindowPos(batch, stage.child, nullptr, 0, 0, 50, 50, kInPlace);
         batch = DeferWindowPos(batch, second, nullptr, 50, 0, 50, 50, kInPlace);
         EndDeferWindowPos(batch);
     },
     {"child: WM_WINDOWPOSCHANGING", "child: WM_NCCALCSIZE", "second: WM_WINDOWPOSCHANGING", "second: WM_NCCALCSIZE",
      "child: WM_WINDOWPOSCHANGED", "child: WM_MOVE", "child: WM_SIZE", "second: WM_WINDOWPOSCHANGED",
      "second: WM_MOVE", "second: WM_SIZE"}},

    {"PaintNow",  // frame, background, contents; parents before their children
     [](Stage& stage) {
         // RDW_UPDATENOW paints within the call, so the messages are in the log without a pump.
         // There is no WM_NCPAINT, as these windows have no frame.
         RedrawWindow(stage.child, nullptr, nullptr,
                      RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN | RDW_UPDATENOW);
     },
     {"child: WM_PAINT", "child: WM_ERASEBKGND", "inner: WM_PAINT", "inner: WM_ERASEBKGND"}},

    {"PaintNowWithFrame",
     [](Stage& stage) {
         // The new style has no effect on the frame until SWP_FRAMECHANGED has it worked out
         // again. The painting this causes is pumped and dropped before the call that counts.
         SetWindowLongPtr(stage.child, GWL_EXSTYLE, WS_EX_CLIENTEDGE);
         SetWindowPos(stage.child, nullptr, 0, 0, 0, 0, kInPlace | SWP_NOSIZE | SWP_NOMOVE | SWP_FRAMECHANGED);
         stage.recorder.Pump();
         stage.recorder.Take();
         // RDW_NOCHILDREN keeps the inner window out of the list, and without RDW_ERASE there is
         // no WM_ERASEBKGND.
         RedrawWindow(stage.child, nullptr, nullptr, RDW_INVALIDATE | RDW_FRAME | RDW_UPDATENOW | RDW_NOCHILDREN);
     },
     {"child: WM_PAINT", "child: WM_NCPAINT"}},

    {"ReParent",
     [](Stage& stage) { SetParent(stage.inner, stage.main); },
     {"inner: WM_WINDOWPOSCHANGING", "inner: WM_WINDOWPOSCHANGED", "inner: WM_WINDOWPOSCHANGING",
      "inner: WM_WINDOWPOSCHANGED"}},

    {"Destroy",  // parents hear it first, the last word is the parent's again
     [](Stage& stage) {
         // With the focus inside the window that goes, it has to be handed to main, and this
         // happens while the window is being hidden, before the first WM_DESTROY.
         SetFocus(stage.inner);
         stage.recorder.Take();
         DestroyWindow(stage.child);
     },
     {"child: WM_WINDOWPOSCHANGING", "inner: WM_KILLFOCUS", "main: WM_SETFOCUS", "child: WM_WINDOWPOSCHANGED",
      "child: WM_DESTROY", "inner: WM_DESTROY", "inner: WM_NCDESTROY", "child: WM_NCDESTROY"}},

    {"DestroyWithOwned",
     [](Stage& stage) {
         // A popup whose parent is a child window is owned by the top-level window above it, so it
         // goes with main. It is completely gone before main hears WM_DESTROY.
         stage.recorder.Create("owned", {.style = WS_POPUP, .parent = stage.child});
         stage.recorder.Take();
         DestroyWindow(stage.main);
     },
     {"main: WM_WINDOWPOSCHANGING", "main: WM_NCACTIVATE", "main: WM_ACTIVATE", "owned: WM_ACTIVATEAPP",
      "main: WM_ACTIVATEAPP", "main: WM_KILLFOCUS", "main: WM_WINDOWPOSCHANGED", "owned: WM_DESTROY",
      "owned: WM_NCDESTROY", "main: WM_DESTROY", "child: WM_DESTROY", "inner: WM_DESTROY", "inner: WM_NCDESTROY",
      "child: WM_NCDESTROY", "main: WM_NCDESTROY"}},

    {"Close",
     [](Stage& stage) {
         const HWND dialog = stage.recorder.Create("dialog", {.style = kDialogStyle, .parent = stage.main});
         stage.recorder.Take();
         // The default handling turns the system command into WM_CLOSE and that into the
         // destruction. Main hears nothing, as the dialog was not shown and so never active.
         SendMessage(dialog, WM_SYSCOMMAND, SC_CLOSE, 0);
     },
     {"dialog: WM_SYSCOMMAND", "dialog: WM_CLOSE", "dialog: WM_DESTROY", "dialog: WM_NCDESTROY"}},
};

INSTANTIATE_TEST_SUITE_P(Windows, MessageOrder, testing::ValuesIn(kSequences),
                         [](const auto& sequence) { return std::string(sequence.param.name); });

}  // namespace
