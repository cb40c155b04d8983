#include "platform/controls/ranges/TrackBarMessages.h"
#include "uilib/foundation/ToolBarImages.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"

namespace {

bool IsVertical(const ZAVU_RIBBON_SLIDER* slider) {
    return (slider->style & TBS_VERT) != 0 && !slider->isQuickAccessCopy;
}

}  // namespace

COLORREF CZavuVisualManager::OnFillRibbonButton(CDC*, CZavuBaseRibbonElement*) {
    // TODO(ribbon): edits, rows of menus, checked buttons.
    return CLR_NONE;
}

void CZavuVisualManager::OnDrawRibbonButtonBorder(CDC*, CZavuBaseRibbonElement*) {
    // TODO(ribbon): the frame and the split line.
}

COLORREF CZavuVisualManager::OnFillRibbonElementAsButton(CDC* dc, CZavuBaseRibbonElement* element) {
    return OnFillRibbonButton(dc, element);
}

void CZavuVisualManager::OnDrawRibbonElementAsButtonBorder(CDC* dc, CZavuBaseRibbonElement* element) {
    OnDrawRibbonButtonBorder(dc, element);
}

COLORREF CZavuVisualManager::OnDrawRibbonElementFrame(CDC*, CZavuRibbonStatusBar*, CZavuBaseRibbonElement*) {
    // TODO(ribbon): the frame of a highlighted pane.
    return CLR_NONE;
}

COLORREF CZavuVisualManager::GetRibbonButtonTextColor(CZavuBaseRibbonElement*) {
    // TODO(ribbon): disabled and highlighted links.
    return GlobalData().clrHotLight;
}

void CZavuVisualManager::OnDrawRibbonMenuArrow(CDC* dc, CZavuBaseRibbonElement*, int glyph, CRect rect) {
    // TODO(ribbon): grey for a disabled element.
    DrawEmbossedGlyph(dc, glyph, rect, CZavuMenuImages::kBlack);
}

void CZavuVisualManager::OnFillRibbonMenuArrow(CDC* dc, CZavuBaseRibbonElement*, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brBtnFace);
    DrawFrame(dc, rect, GlobalData().clrBtnShadow, GlobalData().clrBtnHilite);
}

void CZavuVisualManager::OnDrawDefaultRibbonImage(CDC* dc, CRect rect, BOOL disabled, BOOL, BOOL) {
    const CZavuGlobalData& data = GlobalData();
    const int radius = data.Scale(5);
    CRect circle(rect.CenterPoint(), CSize(1, 1));
    circle.InflateRect(radius, radius);
    CZavuDrawManager draw(*dc);
    if (!data.HasFullColors()) {
        draw.DrawEllipse(circle, disabled ? data.clrGrayedText : RGB(0, 127, 0), CLR_NONE);
    } else if (disabled) {
        draw.DrawEllipse(circle, data.clrGrayedText, data.clrBtnShadow);
    } else {
        draw.DrawEllipse(circle, RGB(160, 208, 128), RGB(71, 117, 44));
    }
}

void CZavuVisualManager::OnDrawRibbonCheckBox(CDC* dc, CZavuBaseRibbonElement*, CRect rect, BOOL, BOOL) {
    DrawEmbossedGlyph(dc, CZavuMenuImages::kCheck, rect, CZavuMenuImages::kBlack, CSize(1, 1));
}

COLORREF CZavuVisualManager::GetRibbonCheckBoxDisabledTextColor(BOOL disabled) {
    return disabled ? GetDisabledTextColor() : CLR_NONE;
}

void CZavuVisualManager::OnDrawRibbonRadioButton(CDC* dc, CZavuBaseRibbonElement*, CRect rect, BOOL, BOOL) {
    DrawEmbossedGlyph(dc, CZavuMenuImages::kRadio, rect, CZavuMenuImages::kBlack, CSize(1, 1));
}

COLORREF CZavuVisualManager::GetRibbonRadioDisabledTextColor(BOOL disabled) {
    return disabled ? GetDisabledTextColor() : CLR_NONE;
}

COLORREF CZavuVisualManager::GetRibbonEditBackgroundColor(CZavuRibbonEditCtrl*, BOOL highlighted, BOOL, BOOL disabled) {
    return highlighted && !disabled ? GlobalData().clrWindow : GlobalData().clrBarFace;
}

COLORREF CZavuVisualManager::GetRibbonEditTextColor(CZavuRibbonEditCtrl*, BOOL, BOOL disabled) {
    return disabled ? GlobalData().clrGrayedText : CLR_NONE;
}

void CZavuVisualManager::OnDrawRibbonGalleryButton(CDC*, CZavuRibbonPaletteIcon*) {
    // TODO(ribbon): fill and border, as of a button.
}

void CZavuVisualManager::OnDrawRibbonPaletteIconGlyph(CDC* dc, CZavuRibbonPaletteIcon*, int glyph, CRect rect) {
    // TODO(ribbon): grey for a disabled icon.
    DrawEmbossedGlyph(dc, glyph, rect, CZavuMenuImages::kBlack);
}

void CZavuVisualManager::OnDrawRibbonPaletteBorder(CDC* dc, CZavuRibbonPaletteButton*, CRect rect) {
    DrawFrame(dc, rect, GlobalData().clrBarShadow);
}

void CZavuVisualManager::OnDrawRibbonColorPaletteBox(CDC* dc, CZavuRibbonColorButton*, CZavuRibbonPaletteIcon*,
                                                     COLORREF color, CRect rect, BOOL topEdge, BOOL bottomEdge,
                                                     BOOL highlighted, BOOL checked, BOOL) {
    CRect inner = rect;
    inner.DeflateRect(1, 0);
    if (highlighted || checked) {
        CZavuToolBarImages::FillDitheredRect(dc, rect);
        inner.DeflateRect(1, 2);
    }
    FillSolid(dc, inner, color);

    const COLORREF edge = GlobalData().clrBtnShadow;
    for (const int x : {inner.left, inner.right - 1}) {
        DrawLine(dc, {x, inner.top}, {x, inner.bottom}, edge);
    }
    if (topEdge) {
        DrawLine(dc, inner.TopLeft(), {inner.right, inner.top}, edge);
    }
    if (bottomEdge) {
        DrawLine(dc, {inner.left, inner.bottom - 1}, {inner.right, inner.bottom - 1}, edge);
    }
    if (highlighted) {
        DrawRaised(dc, rect);
    } else if (checked) {
        DrawSunken(dc, rect);
    }
}

void CZavuVisualManager::GetRibbonSliderColors(const ZAVU_RIBBON_SLIDER*, BOOL highlighted, BOOL pressed, BOOL disabled,
                                               COLORREF& lineColor, COLORREF& fillColor) {
    const CZavuGlobalData& data = GlobalData();
    lineColor = disabled ? data.clrBarShadow : data.clrBarDkShadow;
    fillColor = !highlighted ? data.clrBarFace : pressed ? data.clrBarShadow : data.clrBarHilite;
}

void CZavuVisualManager::OnDrawRibbonSliderButton(CDC* dc, const ZAVU_RIBBON_SLIDER* slider, CRect rect, BOOL zoomOut,
                                                  BOOL highlighted, BOOL pressed, BOOL disabled) {
    COLORREF lineColor = CLR_NONE;
    COLORREF fillColor = CLR_NONE;
    GetRibbonSliderColors(slider, highlighted, pressed, disabled, lineColor, fillColor);
    const int radius = GlobalData().Scale(7);
    const CPoint center = rect.CenterPoint();
    CRect circle(center, CSize(1, 1));
    circle.InflateRect(radius, radius);
    CZavuDrawManager(*dc).DrawEllipse(circle, fillColor, lineColor);
    const CPoint start = center - CSize(radius / 2, radius / 2);
    DrawLine(dc, {start.x, center.y}, {start.x + radius, center.y}, lineColor);
    if (!zoomOut) {
        DrawLine(dc, {center.x, start.y}, {center.x, start.y + radius}, lineColor);
    }
}

void CZavuVisualManager::OnDrawRibbonSliderChannel(CDC* dc, const ZAVU_RIBBON_SLIDER* slider, CRect rect) {
    OnDrawSliderCtrlChannel(dc, nullptr, IsVertical(slider), rect, FALSE);
}

void CZavuVisualManager::OnDrawRibbonSliderThumb(CDC* dc, const ZAVU_RIBBON_SLIDER* slider, CRect rect,
                                                 BOOL highlighted, BOOL pressed, BOOL disabled) {
    const bool isBoth = (slider->style & TBS_BOTH) != 0;
    const bool isTopLeft = (slider->style & TBS_TOP) != 0;
    OnDrawSliderCtrlThumb(dc, nullptr, rect, highlighted, pressed, disabled, IsVertical(slider), isBoth || isTopLeft,
                          isBoth || !isTopLeft, FALSE);
}

void CZavuVisualManager::OnDrawRibbonExtraPart(DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD,
                                               DWORD, DWORD) {}

CFont* CZavuVisualManager::GetRibbonButtonFont() {
    return nullptr;
}

void CZavuVisualManager::OnDrawRibbonLabel(CDC*, CZavuRibbonLabel*, CRect) {}
