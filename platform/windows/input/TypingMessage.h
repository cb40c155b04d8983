#pragma once

#include "platform/base/Types.h"

/// Sent to whoever has or keeps the keyboard and to its parents: what the user is typing there is to be stored now,
/// while he types on. An answer other than 0 refuses that, since the text is not valid. wParam: whether nobody has
/// asked for it, so that nobody is told.
inline constexpr UINT WM_FINISHTYPING = 0x037E;
