#pragma once

// Text that an input method has not finished yet, as in Chinese, Japanese and Korean.

#include "platform/desktop/Events.h"

namespace windows {

/// Shows it at the caret, whichever control that is in; an empty text ends it.
void ShowComposition(const desktop::TextComposed& composed);
/// A character of finished text is on its way to the window with the keyboard. Where it opens an editor, that gets the
/// text that the user is composing by now.
void NoteFinishedCharacter();
/// Before the focus changes: what is there so far counts as typed where it was typed.
void FinishComposition();

}  // namespace windows
