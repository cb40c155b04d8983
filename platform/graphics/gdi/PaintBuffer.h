#pragma once

#include "platform/graphics/gdi/GdiTypes.h"

/// For a picture that is painted and then shown at once, as each paint makes one: a bitmap that reaches as far as
/// `area`, or further, and is empty there. What lies beside the area is left from other paints, since a large one is
/// kept for the next. Positions count as in the context, from the right in a mirrored one.
HBITMAP CreatePaintBuffer(HDC context, const RECT& area);
