#pragma once

#include "platform/base/Geometry.h"

/// A window can have this rectangle. Stored ones are tested before anything is computed from them.
inline bool IsSaneRect(const CRect& rect) {
    constexpr int kFarthest = 0x1FFFF;
    return -kFarthest <= rect.left && rect.left <= rect.right && rect.right <= kFarthest && -kFarthest <= rect.top &&
           rect.top <= rect.bottom && rect.bottom <= kFarthest;
}
