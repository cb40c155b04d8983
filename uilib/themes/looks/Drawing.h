#pragma once

#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/ToolBarImages.h"
#include "uilib/themes/Borders.h"

// What the looks draw everywhere. Frames leave their inside in `rect`. Nothing here changes
// the colours of the context.

inline void DrawSunken(CDC* dc, CRect& rect) {
    DrawFrame(dc, rect, GlobalData().clrBarShadow, GlobalData().clrBarHilite);
}

inline void DrawRaised(CDC* dc, CRect& rect) {
    DrawFrame(dc, rect, GlobalData().clrBarHilite, GlobalData().clrBarShadow);
}

inline void FillSolid(CDC* dc, const CRect& rect, COLORREF color) {
    CZavuDrawManager(*dc).DrawRect(rect, color, CLR_NONE);
}

/// What is checked or pressed in. Answers the colour of texts on it; CLR_NONE: the usual one.
inline COLORREF FillChecked(CDC* dc, const CRect& rect) {
    CZavuGlobalData& data = GlobalData();
    if (data.IsHighContrast()) {
        // On a pattern of the two extremes nothing could be read or recognised.
        dc->FillRect(&rect, &data.brHilite);
        return data.clrTextHilite;
    }
    CZavuToolBarImages::FillDitheredRect(dc, rect);
    return CLR_NONE;
}

/// Without the end point.
inline void DrawLine(CDC* dc, CPoint from, CPoint to, COLORREF color) {
    CZavuDrawManager(*dc).DrawLine(from.x, from.y, to.x, to.y, color);
}

/// A minus, or a plus, from side to side of a square.
inline void DrawFoldSign(CDC* dc, const CRect& rect, bool isPlus, COLORREF color) {
    const int line = LineWidth();
    const CPoint middle(rect.left + (rect.Width() - line) / 2, rect.top + (rect.Height() - line) / 2);
    FillSolid(dc, CRect(rect.left, middle.y, rect.right, middle.y + line), color);
    if (isPlus) {
        FillSolid(dc, CRect(middle.x, rect.top, middle.x + line, rect.bottom), color);
    }
}

inline int GlyphColor(BOOL disabled) {
    return disabled ? CZavuMenuImages::kGray : CZavuMenuImages::kBlack;
}

/// On a white copy of itself, which lies `offset` away.
inline void DrawEmbossedGlyph(CDC* dc, int glyph, const CRect& rect, int colorSet, CSize offset = CSize(0, 1)) {
    CZavuMenuImages::DrawCentered(dc, glyph, rect + offset, CZavuMenuImages::kWhite);
    CZavuMenuImages::DrawCentered(dc, glyph, rect, colorSet);
}

inline void DrawColoredText(CDC* dc, const CString& text, CRect rect, UINT format, COLORREF color) {
    const COLORREF former = dc->SetTextColor(color);
    dc->DrawText(text, &rect, format);
    dc->SetTextColor(former);
}

/// Every second pixel, in the two colours of the context that it is used with.
inline void CreateCheckeredBrush(CBrush& brush) {
    constexpr int kSide = 8;
    constexpr WORD kRows[kSide] = {0xAA, 0x55, 0xAA, 0x55, 0xAA, 0x55, 0xAA, 0x55};
    CBitmap bitmap;
    bitmap.CreateBitmap(kSide, kSide, 1, 1, kRows);
    brush.CreatePatternBrush(&bitmap);
}

/// False for a window that is not there.
inline bool IsDisabledWindow(const CWnd* window) {
    return window && window->GetSafeHwnd() && !window->IsWindowEnabled();
}
