#pragma once

#include <array>

namespace desktop::x11 {

/// The lamps of an X keyboard.
enum Lamp : unsigned { CapsLamp = 1, NumLamp = 2, ScrollLamp = 4 };

/// False when the program runs on another kind of display.
bool IsRunning();
/// The lit lamps.
unsigned KeyboardLamps();
/// Has the server tell the window once more that it has the keyboard, if it has.
void RepeatFocus(unsigned long window);
void RingBell();
bool HasCompositor();
/// Asks the server, whatever events are still on their way.
bool IsAnyButtonDown();

using WindowId = unsigned long long;
void SetOwner(WindowId window, WindowId owner);
/// `isManaged`: the window manager knows the window, and has to be asked.
void PutBehind(WindowId window, bool isManaged, WindowId front);
void SetStrut(WindowId window, const std::array<long, 12>& strut);

}  // namespace desktop::x11
