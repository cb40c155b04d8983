#pragma once

#include "platform/graphics/gdi/Gdi.h"

namespace windows {

/// Leaves the context's brush as it is.
inline void FillSolid(HDC context, const RECT& rect, COLORREF color) {
    const COLORREF before = SetDCBrushColor(context, color);
    FillRect(context, &rect, static_cast<HBRUSH>(GetStockObject(DC_BRUSH)));
    SetDCBrushColor(context, before);
}

}  // namespace windows
