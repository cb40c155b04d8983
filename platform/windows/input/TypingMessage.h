#pragma once

#include "platform/base/Types.h"

/// Sent to the window with the keyboard and to its parents: what the user is typing there is to be stored now. An
/// answer other than 0 refuses that, since the text is not valid.
inline constexpr UINT WM_FINISHTYPING = 0x037E;
