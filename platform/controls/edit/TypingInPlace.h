#pragma once

#include "platform/base/Types.h"

/// Texts that are typed in place: a cell's, an appointment's, a tab's name. The box for that lies over what it changes,
/// and is there only until the user has typed. Its parent hears of a lost keyboard by EN_KILLFOCUS, and ends the typing
/// unless `windows::IsFocusOnlyLent`.
namespace typing_in_place {

/// A box has been opened. `byClick`: on the way, since a click on what lies below opens it. Then that is still meant,
/// until the user types or sets the caret.
void Begin(HWND box, bool byClick = false);
/// Commands such as Undo and Delete mean this text, whoever else knows them.
bool IsTyping(HWND window);

}  // namespace typing_in_place
