#pragma once

#include "platform/base/Types.h"

/// Who has the keyboard. A menu bar, toolbar or ribbon only borrows it, and so does another program: then it is the
/// window that gets it back, which may be gone by now.
HWND GetKeyboardOwner();

/// Texts that are typed in place: a cell's, an appointment's, a tab's name. The box for that lies over what it changes,
/// and is there only until the user has typed.
///
/// Its parent hears of a lost keyboard by EN_KILLFOCUS, and ends the typing unless the keyboard is only lent. When it
/// then goes on to somebody else, EN_KILLFOCUS comes once more.
namespace typing_in_place {

/// A box has been opened. `byClick`: on the way, since a click on what lies below opens it. Then that is still meant,
/// until the user types or sets the caret.
void Begin(HWND box, bool byClick = false);
/// Commands such as Undo and Delete mean this text, whoever else knows them.
bool IsTyping(HWND window);

// ---- for those who borrow the keyboard ----

/// Answers who gets the keyboard back that `holder` has, or `holder` itself.
using OwnerRule = HWND (*)(HWND holder);
void SetOwnerRule(OwnerRule rule);
/// The keyboard, which was lent, goes to `taker`.
void OnKeyboardReturns(HWND taker);

}  // namespace typing_in_place
