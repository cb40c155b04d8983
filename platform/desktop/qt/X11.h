#pragma once

namespace desktop::x11 {

/// The lamps of an X keyboard.
enum Lamp : unsigned { CapsLamp = 1, NumLamp = 2, ScrollLamp = 4 };

/// False when the program runs on another kind of display.
bool IsRunning();
/// The lit lamps.
unsigned KeyboardLamps();
void RingBell();
bool HasCompositor();

}  // namespace desktop::x11
