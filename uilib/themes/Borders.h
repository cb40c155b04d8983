#pragma once

#include <algorithm>

#include "platform/app/core/Wnd.h"
#include "platform/app/drawing/Dc.h"
#include "uilib/foundation/GlobalData.h"

// Frames leave their inside in `rect`, and the colours of the context as they were.

inline void DrawFrame(CDC* dc, CRect& rect, COLORREF topLeft, COLORREF bottomRight) {
    const COLORREF former = dc->GetBkColor();
    dc->Draw3dRect(&rect, topLeft, bottomRight);
    dc->SetBkColor(former);
    rect.DeflateRect(1, 1);
}

inline void DrawFrame(CDC* dc, CRect& rect, COLORREF color) {
    DrawFrame(dc, rect, color, color);
}

/// The look draws it, as wide as the system has it.
inline bool HasBorder(const CWnd& control) {
    return (control.GetStyle() & WS_BORDER) != 0 || (control.GetExStyle() & WS_EX_CLIENTEDGE) != 0;
}

/// Of the lines in the border of a control, which grow with the screen's resolution as the system's borders do.
inline int LineWidth() {
    return std::max(1, static_cast<int>(GlobalData().GetDPIScale()));
}

inline void DrawScaledFrame(CDC* dc, CRect& rect, COLORREF topLeft, COLORREF bottomRight) {
    for (int line = LineWidth(); line > 0; --line) {
        DrawFrame(dc, rect, topLeft, bottomRight);
    }
}

inline void DrawScaledFrame(CDC* dc, CRect& rect, COLORREF color) {
    DrawScaledFrame(dc, rect, color, color);
}
