#pragma once

#include "platform/base/Geometry.h"

namespace controls {

/// What a control's hit test says of points beyond the sides of its client area.
struct OutsideFlags {
    UINT left;
    UINT right;
    UINT above;
    UINT below;

    /// 0 for a point inside.
    UINT Of(POINT point, const RECT& client) const {
        return (point.x < 0               ? left
                : point.x >= client.right ? right
                                          : 0) |
               (point.y < 0                ? above
                : point.y >= client.bottom ? below
                                           : 0);
    }
};

}  // namespace controls
