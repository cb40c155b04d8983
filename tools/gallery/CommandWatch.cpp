/*
 * Counts commands by putting Watch in front of the window procedures of the given windows and
 * their descendants. The procedures and the count are globals, since a window procedure gets no
 * object; a new CommandWatch therefore starts the count at 0, and two at once would share it.
 */
#include "tools/gallery/CommandWatch.h"

#include <map>
#include <utility>

#include "platform/controls/simple/ButtonMessages.h"
#include "platform/windows/WindowPlatform.h"

namespace gallery {

namespace {

/// Whoever subclasses a window meanwhile goes on calling `Watch`. Such windows stay here until their end.
std::map<HWND, WNDPROC> procedures;
int commands = 0;

// WM_COMMAND with a zero lParam comes from a menu or an accelerator.
bool IsCommand(UINT message, WPARAM wParam, LPARAM lParam) {
    // Controls tell their parents of much else in the same way.
    return message == WM_SYSCOMMAND || (message == WM_COMMAND && (!lParam || HIWORD(wParam) == BN_CLICKED));
}

LRESULT Watch(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    commands += IsCommand(message, wParam, lParam);
    // Copied first, as the entry is gone by the time the last message is passed on.
    const WNDPROC procedure = procedures.at(window);
    if (message == WM_NCDESTROY) {
        procedures.erase(window);
    }
    return ::CallWindowProc(procedure, window, message, wParam, lParam);
}

constexpr WNDPROC kWatch = &Watch;

void Add(HWND window) {
    // Taken twice, Watch would be stored as its own predecessor and call itself without end.
    if (!procedures.contains(window)) {
        procedures[window] =
            reinterpret_cast<WNDPROC>(::SetWindowLongPtr(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(kWatch)));
    }
    for (HWND child = ::GetWindow(window, GW_CHILD); child; child = ::GetWindow(child, GW_HWNDNEXT)) {
        Add(child);
    }
}

}  // namespace

CommandWatch::CommandWatch(const std::vector<HWND>& windows) {
    commands = 0;
    for (const HWND window : windows) {
        Add(window);
    }
}

CommandWatch::~CommandWatch() {
    std::erase_if(procedures, [](const auto& entry) {
        const auto& [window, procedure] = entry;
        // Restoring under somebody else's subclass would cut that one off.
        const bool isOutermost = ::GetWindowLongPtr(window, GWLP_WNDPROC) == reinterpret_cast<LONG_PTR>(kWatch);
        if (isOutermost) {
            ::SetWindowLongPtr(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(procedure));
        }
        return isOutermost;
    });
}

int CommandWatch::Count() const {
    return commands;
}

}  // namespace gallery
