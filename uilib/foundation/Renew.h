#pragma once

#include "platform/app/drawing/GdiObject.h"

inline void Renew(CBrush& brush, COLORREF color) {
    brush.DeleteObject();
    brush.CreateSolidBrush(color);
}

/// One pixel wide.
inline void Renew(CPen& pen, COLORREF color) {
    pen.DeleteObject();
    pen.CreatePen(PS_SOLID, 1, color);
}
