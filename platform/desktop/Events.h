#pragma once

// What the desktop tells the window layer, as plain values. Positions are device pixels; global ones count from the
// top left corner of the whole desktop.

#include <string>
#include <variant>
#include <vector>

#include "platform/base/Types.h"

namespace desktop {

enum class MouseButton { None, Left, Right, Middle, X1, X2 };

/// The window's inner rectangle on the desktop changed, by whomever.
struct GeometryChanged {
    RECT rectangle;
};

enum class ShowState { Hidden, Normal, Minimized, Maximized, FullScreen };

/// The user or the window manager changed the state; changes asked for by the program are reported too.
struct StateChanged {
    ShowState state;
};

/// The window got or lost the keyboard. When it goes from one window of the program to another, the loss is marked as
/// such and the gain follows.
struct FocusChanged {
    bool focused;
    bool staysInProgram = true;
};

/// The user wants the window closed. It stays until destroyed.
struct CloseRequested {};

/// A window of the popup kind was dismissed by the desktop: a click into another program or a lost grab.
struct PopupDismissed {};

/// The pointer moved, or a button changed when `button` is not None. Moves that follow each other are merged. Double
/// clicks are not marked: every press is reported as one.
struct MouseInput {
    POINT global;
    MouseButton button;
    bool pressed;
};

/// The pointer left all windows of the program.
struct MouseLeft {};

/// 120 for each notch; positive is away from the user, or to the right.
struct WheelInput {
    POINT global;
    int delta;
    bool horizontal;
};

/// Where the fingers on a touch screen are now, the first one first; none when the last one was lifted.
struct TouchInput {
    std::vector<POINT> points;
};

struct KeyInput {
    int virtualKey;  ///< the platform's VK_ number; left and right Shift, Ctrl and Alt come as the common number
    BYTE scanCode;
    bool extended;  ///< the grey cursor keys, the right Ctrl and Alt, Enter and / of the number block
    bool pressed;
    bool repeated;
    std::u16string text;  ///< characters that this press types, dead keys composed; control characters included
};

/// What an input method is making of the latest keys; empty when it has finished or given up.
struct TextComposed {
    std::u16string text;
    int caret;  ///< in the text
};

/// Text from an input method, finished.
struct TextCommitted {
    std::u16string text;
};

/// Monitors, their work areas or the resolution changed. Comes without a window.
struct ScreensChanged {};

/// The date or the time of day was set, or the machine woke from a sleep. Comes without a window.
struct ClockChanged {};

/// The user's session is to end, and the desktop waits for Display::AnswerSessionEnd. Comes without a window, as the
/// next one.
struct SessionEnding {};

/// The session ends, even unasked; or it goes on after the program has agreed to its end.
struct SessionDecided {
    bool ends;
};

using EventDetail = std::variant<GeometryChanged, StateChanged, FocusChanged, CloseRequested, PopupDismissed,
                                 MouseInput, MouseLeft, WheelInput, TouchInput, KeyInput, TextComposed, TextCommitted,
                                 ScreensChanged, ClockChanged, SessionEnding, SessionDecided>;

struct Event {
    HWND window;  ///< the window that the desktop sent it to; input still has to be hit-tested by its global position
    DWORD time;   ///< milliseconds of the steady clock, when it happened
    EventDetail detail;
};

}  // namespace desktop
