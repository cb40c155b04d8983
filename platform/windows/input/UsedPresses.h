#pragma once

#include <bitset>
#include <cstdint>

#include "platform/desktop/Events.h"

namespace windows {

/// For what comes by itself, while the user may be typing or clicking for something else. Whatever he has pressed until
/// now does nothing more, be it still waiting or held on. Nor does a click in the next `milliseconds` where the mouse
/// was already: many people double-click buttons. A new key counts at once, as programs press them that work for users.
void UseUpPresses(DWORD milliseconds);

/// The queue's knowledge of such presses. Input has numbers in the order in which it comes.
class UsedPresses {
public:
    void Add(std::uint64_t lastInput, DWORD milliseconds);
    /// Whether this input is such a press, or the repetition of one. To be asked in the order of the numbers.
    bool Contains(std::uint64_t number, const desktop::Event& event);

private:
    std::uint64_t lastInput_ = 0;
    DWORD end_ = 0;
    DWORD milliseconds_ = 0;     ///< before the end
    POINT pointer_{};            ///< at their beginning
    std::bitset<256> heldKeys_;  ///< since then; arrows, too, which may repeat for another window otherwise
};

}  // namespace windows
