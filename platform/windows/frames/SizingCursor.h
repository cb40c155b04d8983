#pragma once

#include "platform/base/Types.h"

/// The cursor over a part of a border that sizes its window; null for all other parts.
LPCTSTR SizingCursor(UINT hitCode);
