#pragma once

#include "platform/base/Types.h"

// Plain edit controls of the platform can't bring again what was taken back. The numbers are those of its rich ones.
inline constexpr UINT EM_REDO = 0x0454;
inline constexpr UINT EM_CANREDO = 0x0455;
