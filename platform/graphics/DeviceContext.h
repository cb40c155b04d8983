#pragma once

// How the window side makes device contexts for its windows. Programs use the functions of Gdi.h.

#include <functional>
#include <memory>

#include "platform/base/Types.h"
#include "platform/graphics/raster/Region.h"
#include "platform/graphics/raster/Surface.h"

namespace graphics {

/// Where a window's drawing goes.
struct DrawingTarget {
    std::shared_ptr<Surface> surface;  ///< the top-level window's; stays alive as long as a context draws on it
    POINT origin{};                    ///< surface position of the context's (0, 0)
    int width = 0;                     ///< of the client or window area, the axis of right-to-left mirroring
    Region visible;                    ///< in surface positions: the paint region, the system's own clip
};

/// The context has default attributes. `released` is called once, after the last drawing, by ReleaseContext() or when
/// the program itself deletes the context; what was drawn is in the surface's dirty region by then.
HDC CreateContext(DrawingTarget target, std::function<void()> released = {});

/// The window moved, was covered or got a new surface while the program holds its context. All attributes and the
/// program's own clip region stay.
void SetContextTarget(HDC context, DrawingTarget target);

/// The counterpart of CreateContext(), for ReleaseDC and EndPaint. False when the context is already gone.
bool ReleaseContext(HDC context);

/// The surface and position a context draws to, for windows that print themselves into a foreign context. The region is
/// the context's whole effective clip in surface positions. Surface is null when the handle is gone.
DrawingTarget GetContextTarget(HDC context);

/// The pixels behind a region handle; null when it is gone. Valid until the handle is next used.
const Region* FindRegion(HRGN region);
HRGN CreateRegion(Region pixels);
/// False when the handle is gone.
bool ReplaceRegion(HRGN region, Region pixels);

}  // namespace graphics
