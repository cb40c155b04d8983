#pragma once

#include <array>
#include <deque>
#include <optional>

#include "platform/desktop/Events.h"

namespace desktop {

/// What the desktop has sent and the layer has not taken yet, with the pointer and the keys as they are now.
class EventQueue {
public:
    /// Merges moves, sizes and states that nobody has seen with their successor.
    void push(HWND window, EventDetail detail, DWORD time = now());
    std::optional<Event> take();
    bool isEmpty() const { return events.empty(); }
    /// A window's events die with it.
    void forget(HWND window);
    /// Keys released while another program has the keyboard are never reported.
    void releaseKeys() { downKeys.fill(false); }

    POINT pointer() const { return lastPointer; }
    bool isKeyDown(int virtualKey) const;
    /// Whether a locking key was pressed an odd number of times; for displays that cannot be asked.
    bool isKeyLocked(int virtualKey) const;

    /// Milliseconds of the steady clock.
    static DWORD now();

private:
    void follow(const EventDetail& detail);

    std::deque<Event> events;
    std::array<bool, 256> downKeys{};
    std::array<bool, 256> lockedKeys{};
    POINT lastPointer{};
};

}  // namespace desktop
