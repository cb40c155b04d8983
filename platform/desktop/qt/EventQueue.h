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
    void Push(HWND window, EventDetail detail, DWORD time = Now());
    std::optional<Event> Take();
    bool IsEmpty() const { return events_.empty(); }
    /// What is told about a window dies with it. Keys and buttons stay: their releases count for the whole program.
    void Forget(HWND window);
    /// Keys released while another program has the keyboard are never reported.
    void ReleaseKeys() { downKeys_.fill(false); }

    POINT Pointer() const { return lastPointer_; }
    bool IsKeyDown(int virtualKey) const;
    /// Whether a locking key was pressed an odd number of times; for displays that cannot be asked.
    bool IsKeyLocked(int virtualKey) const;

    /// Milliseconds of the steady clock.
    static DWORD Now();

private:
    void Follow(const EventDetail& detail);

    std::deque<Event> events_;
    std::array<bool, 256> downKeys_{};
    std::array<bool, 256> lockedKeys_{};
    POINT lastPointer_{};
};

}  // namespace desktop
