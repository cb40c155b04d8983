#pragma once

// What other threads want of the windows. It is done by the thread that has them, when that looks for its next message.

#include <functional>

#include "platform/base/Types.h"

namespace windows {

/// Whether the caller is the one thread with windows.
bool IsWindowThread();

// For other threads.

/// Waits for the answer. 0 when the window is gone, or goes before its turn.
LRESULT AskForWindow(HWND window, std::function<LRESULT()> question);
/// Goes on at once.
void RunForWindows(std::function<void()> task);

// For the one with windows.

void AnswerOtherThreads();
void NoteNewWindow(HWND window);
/// Nobody waits for it any longer.
void NoteGoneWindow(HWND window);

}  // namespace windows
