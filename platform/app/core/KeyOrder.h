#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/windows/input/Accelerator.h"

// The way of a key. The first of these that uses it keeps it:
//
//  1. a modal question: every other window is disabled
//  2. the open menu, before any window sees the key
//  3. the text being typed, and the control with the keyboard: what they ask for runs no shortcut
//  4. the shortcuts of the frames, from the inside out
//  5. mnemonics, then Tab, Enter and Escape of the dialog
//
// A loop only has to hand its messages to `CWinThread::PreTranslateMessage` or `CWnd::WalkPreTranslateTree`.

/// Input for the library's open menu, before any window gets it. TRUE: used up.
using MenuInput = BOOL (*)(const MSG& message);
/// Null: no menu is open.
void SetMenuInput(MenuInput input);
BOOL AskOpenMenu(const MSG& message);

/// The window with the keyboard needs the key itself: to edit its text, or to move in its list. No shortcut may take
/// it.
bool IsKeyForControl(const MSG& message);

/// Sends `frame` the command that the table has for the key. FALSE also for keys that the control needs.
BOOL TranslateShortcut(HWND frame, HACCEL table, MSG* message);

/// Lets `window`, when it is a frame, and the frames around it have the message first. Who handles input by the rules
/// of dialogs uses up every key, so he asks here before.
BOOL PreTranslateInFrames(CWnd* window, MSG* message);
