#pragma once

// Mouse input on its way from the desktop into messages.

#include <optional>
#include <vector>

#include "platform/desktop/Events.h"
#include "platform/windows/queue/MessageLoop.h"

namespace windows {

/// The innermost window at a screen point and its answer to WM_NCHITTEST. HTERROR: its top-level window is disabled.
struct PointerTarget {
    HWND window = nullptr;
    int hitCode = 0;
};
PointerTarget FindTarget(POINT screen);

/// The desktop has reported the pointer or a drag, for this top-level window. Where it keeps to itself how windows lie,
/// no other frame can have the pointer, whatever their places say.
void NotePointerOn(HWND window);

/// Adds to `message` what the input makes of it. False: no window gets it.
bool Aim(const desktop::MouseInput& input, MSG& message);
/// The message is being taken: hooks, activation and cursor, in the platform's order. False when one of them swallowed
/// it.
bool Deliver(const desktop::MouseInput& input, MSG& message);

/// Something moved or went under the resting pointer: the window that is there now has to hear of it.
std::optional<desktop::MouseInput> MissedMove();
void NoteLayoutChange();

/// Sends the gestures that the fingers make, see Gesture.h. Answers what is left over for the mouse.
std::vector<desktop::MouseInput> HandleTouch(const desktop::TouchInput& touch);

/// The pointer left all windows of the program.
void PointerLeft();

/// Before a click without a mouse. Whoever is left may ask the user something here, and get other clicks as answers.
/// False: the press is used up for activating the window, or a dialog blocks that.
bool ActivateByClick(HWND window);
/// The click is under way until `EndClick`: nobody hears meanwhile that the pointer has gone.
void BeginClick();
bool IsClickUnderWay();
void EndClick();

/// Ends what KeepPointer() began for this window, if anything.
void FreePointer(HWND popup);
/// Open menus close, as after a press outside the program.
void ClosePointerKeepers();

/// As messages carry it.
inline LPARAM PackPoint(POINT point) {
    return MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y));
}
/// MK_ bits.
WPARAM HeldButtons();

// ---- the press under way, see MousePress.h ----

/// Ends it for the user, and tells its window. The button's release is used up. False: no button is held for a press.
bool CancelPress();
/// Ends it without a word if it is this window's.
void ForgetPressIn(HWND window);
/// A button goes down or comes up; `window` gets the message. False: the message is used up, because it ends a press
/// that was another button's, or releases a button whose press has ended.
bool NoteButton(int button, bool isDown, HWND window);
/// For what follows the mouse without a press of its own, such as a drag, when it has been called off: the buttons that
/// are still held do nothing more when they come up.
void UseUpReleases();

}  // namespace windows
