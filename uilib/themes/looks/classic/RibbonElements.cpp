// The ribbon's buttons, edits, galleries and sliders.

#include "platform/controls/ranges/TrackBarMessages.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/galleries/RibbonPaletteIcon.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/RibbonFacts.h"

namespace {

bool IsVertical(const ZAVU_RIBBON_SLIDER* slider) {
    return (slider->style & TBS_VERT) != 0 && !slider->isQuickAccessCopy;
}

}  // namespace

COLORREF CZavuVisualManager::OnFillRibbonButton(CDC* dc, CZavuBaseRibbonElement* element) {
    const CZavuGlobalData& data = GlobalData();
    const bool isHighlighted = element->IsHighlighted();
    if (const auto* const edit = dynamic_cast<const CZavuRibbonEdit*>(element)) {
        FillSolid(dc, edit->rectCommand,
                  GetRibbonEditBackgroundColor(edit->pWndEdit.get(), isHighlighted || element->IsDroppedDown(), FALSE,
                                               element->IsDisabled()));
        Outline(dc, GetEditBox(*edit), data.clrBarShadow);
    } else if (FactsOf(*element).isMenuItem) {
        if (isHighlighted) {
            dc->FillRect(&element->rect, &GlobalData().brHilite);
            return data.clrTextHilite;
        }
    } else if (element->IsChecked() && !isHighlighted) {
        return FillChecked(dc, element->rect);
    }
    return CLR_NONE;
}

void CZavuVisualManager::OnDrawRibbonButtonBorder(CDC* dc, CZavuBaseRibbonElement* element) {
    const bool isHighlighted = element->IsHighlighted();
    const bool isDown = element->IsPressed() || element->IsChecked() || element->IsDroppedDown();
    // An item of a menu has its mark beside the text; what lies in a gallery shows by its frame that it is chosen.
    const bool isMenuItem = FactsOf(*element).isMenuItem;
    if (dynamic_cast<const CZavuRibbonEdit*>(element) || (element->IsChecked() && !isHighlighted && isMenuItem) ||
        (!isHighlighted && !element->IsChecked() && !element->IsDroppedDown() && !element->IsFocused())) {
        return;
    }
    CRect rect = element->rect;
    isDown ? DrawSunken(dc, rect) : DrawRaised(dc, rect);
    if (const auto* const button = dynamic_cast<const CZavuRibbonButton*>(element);
        button && !button->rectMenu.IsRectEmpty()) {
        DrawPolyline(dc, GlobalData().clrBarShadow, GetSplitLine(*button));
    }
}

COLORREF CZavuVisualManager::OnFillRibbonElementAsButton(CDC* dc, CZavuBaseRibbonElement* element) {
    return OnFillRibbonButton(dc, element);
}

void CZavuVisualManager::OnDrawRibbonElementAsButtonBorder(CDC* dc, CZavuBaseRibbonElement* element) {
    OnDrawRibbonButtonBorder(dc, element);
}

COLORREF CZavuVisualManager::OnDrawRibbonElementFrame(CDC* dc, CZavuRibbonStatusBar*, CZavuBaseRibbonElement* element) {
    if (element->IsHighlighted()) {
        CRect rect = Deflated(element->rect, 1, 1);
        element->IsPressed() ? DrawSunken(dc, rect) : DrawRaised(dc, rect);
    }
    return CLR_NONE;
}

COLORREF CZavuVisualManager::GetRibbonButtonTextColor(CZavuBaseRibbonElement* element) {
    return element->IsDisabled()      ? GetDisabledTextColor()
           : element->IsHighlighted() ? GlobalData().clrHotLightAlt
                                      : GlobalData().clrHotLight;
}

void CZavuVisualManager::OnDrawRibbonMenuArrow(CDC* dc, CZavuBaseRibbonElement* element, int glyph, CRect rect) {
    DrawEmbossedGlyph(dc, glyph, rect, GlyphColor(element->IsDisabled()));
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
    const CZavuGlobalData& data = GlobalData();
    if ((highlighted && !disabled) || !data.HasFullColors()) {
        return data.clrWindow;
    }
    constexpr int kLighter = 33;
    return CZavuDrawManager::MixColors(data.clrBtnHilite, data.clrBarFace, kLighter);
}

COLORREF CZavuVisualManager::GetRibbonEditTextColor(CZavuRibbonEditCtrl*, BOOL, BOOL disabled) {
    return disabled ? GlobalData().clrGrayedText : CLR_NONE;
}

void CZavuVisualManager::OnDrawRibbonGalleryButton(CDC* dc, CZavuRibbonPaletteIcon* galleryIcon) {
    OnFillRibbonButton(dc, galleryIcon);
    OnDrawRibbonButtonBorder(dc, galleryIcon);
}

void CZavuVisualManager::OnDrawRibbonPaletteIconGlyph(CDC* dc, CZavuRibbonPaletteIcon* galleryIcon, int glyph,
                                                      CRect rect) {
    DrawEmbossedGlyph(dc, glyph, rect, GlyphColor(galleryIcon->IsDisabled()));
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
        FillChecked(dc, rect);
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
    const CRect middle(rect.CenterPoint(), CSize(LineWidth(), LineWidth()));
    CZavuDrawManager(*dc).DrawEllipse(Deflated(middle, -radius, -radius), fillColor, lineColor);
    DrawFoldSign(dc, Deflated(middle, -radius / 2, -radius / 2), !zoomOut, lineColor);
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
