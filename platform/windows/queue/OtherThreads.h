#pragma once

// What other threads want of the windows. It is done by the thread that has them, when that looks for its next message.

#include <atomic>
#include <functional>

#include "platform/base/Types.h"

namespace windows {

enum class ThreadKind : char { Unknown, Window, Other };
inline constinit thread_local ThreadKind threadKind = ThreadKind::Unknown;
ThreadKind FindThreadKind();

/// Whether the caller is the one thread with windows.
inline bool IsWindowThread() {
    if (threadKind == ThreadKind::Unknown) {
        threadKind = FindThreadKind();
    }
    return threadKind == ThreadKind::Window;
}

// For other threads.

/// Waits for the answer. 0 when the window is gone, or goes before its turn; with HWND_BROADCAST, when all have gone.
LRESULT AskForWindow(HWND window, std::function<LRESULT()> question);
/// Goes on at once.
void RunForWindows(std::function<void()> task);

// For the one with windows.

inline constinit std::atomic<bool> hasQuestions = false;
void AnswerQuestions();
inline void AnswerOtherThreads() {
    if (hasQuestions.load(std::memory_order_acquire)) {
        AnswerQuestions();
    }
}
void NoteNewWindow(HWND window);
void NoteGoneWindow(HWND window);

}  // namespace windows
