#pragma once

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"

// What the classic look draws everywhere. Frames are one pixel wide and leave their inside in `rect`.

inline void DrawFrame(CDC* dc, CRect& rect, COLORREF topLeft, COLORREF bottomRight) {
    const COLORREF former = dc->GetBkColor();
    dc->Draw3dRect(&rect, topLeft, bottomRight);
    dc->SetBkColor(former);
    rect.DeflateRect(1, 1);
}

inline void DrawSunken(CDC* dc, CRect& rect) {
    DrawFrame(dc, rect, GlobalData().clrBarShadow, GlobalData().clrBarHilite);
}

inline void DrawRaised(CDC* dc, CRect& rect) {
    DrawFrame(dc, rect, GlobalData().clrBarHilite, GlobalData().clrBarShadow);
}

inline int GlyphColor(BOOL disabled) {
    return disabled ? CZavuMenuImages::kGray : CZavuMenuImages::kBlack;
}
