#pragma once

#include <Qt>
#include <array>
#include <optional>

namespace desktop::x11 {

using WindowId = unsigned long long;

/// The lamps of an X keyboard.
enum Lamp : unsigned { CapsLamp = 1, NumLamp = 2, ScrollLamp = 4 };

/// False when the program runs on another kind of display.
bool IsRunning();

/// Asks the server once for what the next ones answer, and follows its events from then on: on a distant display, each
/// question costs the user time.
void Listen();
/// The lit lamps.
unsigned KeyboardLamps();
/// What each key types by itself in the layout of this group, by the number of its place.
const std::array<char16_t, 256>& PlainCharacters(unsigned group);
/// The keyboard's group when the program began.
unsigned FirstGroup();
/// Milliseconds until a key that is held repeats for the first time. Asks the server.
unsigned RepeatDelay();
/// For a window that can get the keyboard, before it is shown: a key that went down in another program does nothing
/// here until it is let go. Asks the server.
void WatchHeldKeys(WindowId window);
bool HasCompositor();
/// Whether a window manager keeps to the usual rules, by which owned windows stay in front of their owner.
bool HasManager();

/// What was asked of the server waits for the next event otherwise, such as a new shape.
void SendRequests();
/// Has the server tell the window once more that it has the keyboard, if it has.
void RepeatFocus(unsigned long window);
void RingBell();
/// Asks the server, whatever events are still on their way.
bool IsAnyButtonDown();

/// Asks the desktop's keeper of the clipboard for a copy of what this program offers there. False when there is none.
bool AskClipboardKeeper();
enum class KeeperSign { Silent, AtWork, Done };
/// What has come from it since the last call.
KeeperSign TakeKeeperSign();

/// The window manager's frame around a window, or the window itself.
WindowId Outermost(WindowId window);
/// What lies there on the desktop, of whatever program; 0 when nothing does.
WindowId OutermostAt(int x, int y);

/// Something of this program is dragged to others. Forgets what earlier receivers have said.
void ExpectReceiver();
/// To be called when it was dropped.
void AwaitReceiver();
/// What the receiver has done in the end, also when it is gone. Nothing while it is still at it.
std::optional<Qt::DropAction> ReceiversWord();
/// Nobody waits for it any more: what it says later is not meant for the next drag.
void AbandonReceiver();
/// Whether other programs can drag anything here.
void AllowDragsIn(bool allow);

/// The window that the user works in, of whatever program. Asks the server; 0 when there is none or nobody says so.
WindowId ActiveWindow();
void SetOwner(WindowId window, WindowId owner);
/// `isManaged`: the window manager knows the window, and has to be asked.
void PutBehind(WindowId window, bool isManaged, WindowId front);
void PutBefore(WindowId window, bool isManaged, WindowId back);
/// Whether it is a bar at the desktop's edge; else a tool.
void SetDesktopBar(WindowId window, bool isBar);
/// For a window that is not shown yet.
void LeaveTaskBar(WindowId window);
void SetStrut(WindowId window, const std::array<long, 12>& strut);

}  // namespace desktop::x11
