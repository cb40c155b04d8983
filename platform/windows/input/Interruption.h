#pragma once

#include <cstdint>
#include <deque>

#include "platform/desktop/Events.h"

namespace windows {

/// Input has numbers in the order in which it comes.
struct Input {
    std::uint64_t number;
    desktop::Event event;
};

/// A dialog that comes by itself, while the user may be typing or clicking for something else. Who types goes on, and
/// perhaps doesn't even look up. So a key is for the dialog only after a pause, and what was typed until then goes
/// where it was meant to go, once the dialog has given the keyboard back.
class Interruption {
public:
    /// Before there is a dialog, which takes the keyboard.
    Interruption();
    /// After it has gone.
    ~Interruption();
    Interruption(const Interruption&) = delete;
    Interruption& operator=(const Interruption&) = delete;

    /// The user can see the latest one now. What he has pressed before does nothing here, be it still waiting or held
    /// on. Nor does a click in the next `milliseconds` where the mouse was already: many people double-click buttons.
    static void Begin(DWORD milliseconds);

    /// Whether this is a press that does nothing now. The queue asks it of all input, in its order.
    static bool Ignores(const Input& input);

private:
    bool IgnoresKey(const Input& input, const desktop::KeyInput& key, bool isAfterPause);
    bool IgnoresMouse(const Input& input, const desktop::MouseInput& mouse);

    Interruption* const outer_;  ///< one that this one has interrupted
    bool hasBegun_ = false;
    HWND typedInto_;  ///< who had the keyboard
    std::uint64_t lastBefore_ = 0;
    DWORD end_ = 0;
    DWORD milliseconds_ = 0;  ///< before the end
    POINT pointer_{};         ///< at the beginning

    bool isAnswering_ = false;     ///< the user is at work in the dialog
    std::deque<Input> typed_;      ///< for who had the keyboard
    std::uint64_t character_ = 0;  ///< the last one that the dialog has got, too: it may be the answer
};

}  // namespace windows
