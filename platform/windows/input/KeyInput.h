#pragma once

// Keyboard input on its way from the desktop into messages.

#include <string>

#include "platform/desktop/Events.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/queue/MessageLoop.h"

namespace windows {

/// Posted for F1; the default procedure makes WM_HELP of it.
inline constexpr UINT kHelpKeyMessage = 0x004D;

/// Adds to `message` what the key makes of it. False: no window gets it.
bool Aim(const desktop::KeyInput& input, MSG& message);
/// The message is being taken: key states change, and the message's text is kept for TranslateMessage. False: the key
/// has called off a press of the mouse, and is used up.
bool Deliver(const desktop::KeyInput& input, const MSG& message);
/// The underlined letters, in upper case, that the character typed last can mean; a later one only where no label has
/// those before it. Labels and keyboard may have different scripts: then it is the Latin letter of the same key. So is
/// the digit of a key that types it only with Shift.
std::u16string LettersMeantBy(WCHAR typedCharacter);
/// What the key types whose message was taken last; 0 for another key, and where it isn't one character.
WCHAR CharacterTypedBy(UINT virtualKey);
/// The first character of an input method's text becomes a WM_CHAR message, or two. Answers the rest.
std::u16string DeliverCharacter(const std::u16string& text, DWORD time);
/// Whether the key, with Ctrl, moves in a text, or changes or copies it.
bool EditsText(WPARAM key);
/// The keyboard left the program: what is held now will be released unseen.
void ReleaseAllKeys();

/// State at the time of the message taken last, mouse buttons included.
bool IsHeld(int virtualKey);
void NoteHeld(int virtualKey, bool held);
/// Alt is held for something else than a menu: its release opens none.
void NoteUseOfAlt();

}  // namespace windows
