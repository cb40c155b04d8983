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
    void ReleaseKeys() {
        downKeys_.fill(false);
        heldKeys_.fill(std::nullopt);
    }

    POINT Pointer() const { return lastPointer_; }
    /// False while the pointer is elsewhere, where nobody tells of its moves.
    bool FollowsPointer() const { return pointerWindow_ != nullptr; }
    void LosePointer() { pointerWindow_ = nullptr; }
    /// For a window that goes from under the pointer.
    void LosePointerOf(HWND window) { pointerWindow_ = pointerWindow_ == window ? nullptr : pointerWindow_; }
    bool IsKeyDown(int virtualKey) const;
    /// Whether a locking key was pressed an odd number of times; for displays that cannot be asked.
    bool IsKeyLocked(int virtualKey) const;

    /// Milliseconds of the steady clock.
    static DWORD Now();

private:
    /// Shift or another layout can change a key's meaning while it is down: what is let go is what was pressed.
    void KeepMeaning(HWND window, KeyInput& key, DWORD time);
    void Follow(HWND window, const EventDetail& detail);

    std::deque<Event> events_;
    std::array<bool, 256> downKeys_{};
    std::array<bool, 256> lockedKeys_{};
    struct HeldKey {
        int meaning;
        DWORD lastHeard;
        bool hasRepeated;
    };
    std::array<std::optional<HeldKey>, 256> heldKeys_{};  ///< by the places on the keyboard
    /// The place of the only key that can repeat. One that is held goes on to do so when Shift or the like joins it.
    std::size_t lastPressed_ = 0;
    POINT lastPointer_{};
    HWND pointerWindow_ = nullptr;  ///< the window that tells of the pointer's moves now; null: none does
};

}  // namespace desktop
