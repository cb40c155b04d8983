#pragma once

#include <QKeyEvent>
#include <array>

#include "platform/desktop/Events.h"

namespace desktop {

/// The platform's virtual key numbers that this folder names; letters and digits are their ASCII codes.
namespace key {
enum : int {
    LeftButton = 0x01,
    RightButton = 0x02,
    MiddleButton = 0x04,
    X1Button = 0x05,
    X2Button = 0x06,
    Shift = 0x10,
    Control = 0x11,
    Alt = 0x12,
    CapsLock = 0x14,
    Desktop = 0x5B,  ///< the one that opens the desktop's own menu, and begins its shortcuts
    Menu = 0x5D,
    NumLock = 0x90,
    ScrollLock = 0x91,
    RightAlt = 0xA5
};
}

int VirtualKeyOf(MouseButton button);

/// What each key types by itself, by the display's number of its place. 0: nothing, or unknown.
using PlainCharacters = std::array<char16_t, 256>;
/// The layout that the user writes in from now on.
void UseLayout(const PlainCharacters& layout);

/// The press or release as the platform names it. Letters and the keys + - , and . follow the user's layout, the other
/// character keys their place on the keyboard, so that Shift does not change a key's number.
KeyInput TranslateKey(const QKeyEvent& event);

}  // namespace desktop
