// The ribbon's caption, tabs and categories.

#include <algorithm>
#include <iterator>

#include "uilib/foundation/SavedDC.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/menu/RibbonCaptionButton.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/menu/RibbonMainPanel.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/RibbonFacts.h"
#include "uilib/themes/looks/TabShapes.h"

void CZavuVisualManager::SetMainButtonColor(COLORREF color) {
    m_clrMainButton = color;
}

BOOL CZavuVisualManager::IsRibbonExtraFlag() {
    return FALSE;
}

void CZavuVisualManager::OnDrawRibbonCaption(CDC* dc, CZavuRibbonBar* ribbonBar, CRect caption, CRect textArea) {
    CWnd* const frame = ribbonBar->GetParent();
    if (!frame) {
        return;
    }
    DrawRibbonCaptionIcon(dc, *ribbonBar, caption, textArea);
    CString title;
    frame->GetWindowText(title);
    CFont* const formerFont = dc->SelectObject(GetBoldFont());
    const int width = dc->GetTextExtent(title).cx;
    textArea.left += std::max<int>(0, (textArea.Width() - width) / 2);
    textArea.right = std::min<int>(textArea.left + width, textArea.right);
    if (!textArea.IsRectEmpty()) {
        const UINT direction = frame->GetExStyle() & WS_EX_LAYOUTRTL ? DT_RTLREADING : 0;
        const int formerMode = dc->SetBkMode(TRANSPARENT);
        DrawColoredText(dc, title, textArea, DT_END_ELLIPSIS | DT_NOPREFIX | DT_SINGLELINE | DT_VCENTER | direction,
                        GetWindowTextColorFor(IsWindowActive(frame), TRUE));
        dc->SetBkMode(formerMode);
    }
    dc->SelectObject(formerFont);
}

void CZavuVisualManager::OnDrawRibbonApplicationButton(CDC* dc, CZavuRibbonMainButton* mainButton) {
    const CZavuGlobalData& data = GlobalData();
    const bool isHot = mainButton->IsHighlighted() || mainButton->IsFocused();
    const bool isPressed = mainButton->IsPressed() || mainButton->IsDroppedDown();
    COLORREF fill = isPressed && !data.IsHighContrast() ? data.clrBarLight : data.clrBarFace;
    if (data.HasFullColors() && m_clrMainButton != CLR_NONE) {
        fill = isHot || isPressed ? CZavuDrawManager::MakeColorLighter(m_clrMainButton, 0.1) : m_clrMainButton;
    }
    const COLORREF line = isHot ? data.clrBarDkShadow : data.clrBarShadow;
    CZavuDrawManager draw(*dc);
    mainButton->IsTabStyle() ? draw.DrawRect(mainButton->rect, fill, line)
                             : draw.DrawEllipse(Deflated(mainButton->rect, 2, 2), fill, line);
}

void CZavuVisualManager::OnDrawRibbonCaptionButton(CDC* dc, CZavuRibbonCaptionButton* captionButton) {
    const COLORREF textColor = OnFillRibbonButton(dc, captionButton);
    const int glyph = GlyphOfSysCommand(captionButton->GetID());
    if (glyph == -1) {
        return;
    }
    constexpr int kLight = 128;
    const bool isOnDark = textColor != CLR_NONE && DarkestChannel(textColor) > kLight;
    CZavuMenuImages::DrawCentered(dc, glyph, captionButton->rect,
                                  captionButton->IsDisabled() ? CZavuMenuImages::kGray
                                  : isOnDark                  ? CZavuMenuImages::kWhite
                                                              : CZavuMenuImages::kBlack);
    OnDrawRibbonButtonBorder(dc, captionButton);
}

void CZavuVisualManager::OnDrawRibbonBackstageCommand(CDC*, CZavuRibbonBar*, CRect) {}

COLORREF CZavuVisualManager::OnDrawRibbonTab(CDC* dc, CZavuRibbonTab* tab, BOOL active) {
    const CZavuGlobalData& data = GlobalData();
    const RibbonTabFacts is = FactsOf(*tab, active);
    CRect rect = tab->rect;
    rect.top += data.Scale(3);
    if (is.compression > 0) {
        const int strength = std::max(10, 100 - is.compression / 2);
        DrawLine(dc, {rect.right - 1, rect.top}, {rect.right - 1, rect.bottom}, Scaled(data.clrBarFace, strength));
    }
    if (!is.isActive && !is.isHot) {
        return data.clrBarText;
    }
    rect.right -= data.Scale(2);
    const auto outline = RibbonTabOutline(rect);
    const bool isRound = m_nRibbonTabOption == 0;
    COLORREF ground = data.clrBarFace;
    if (is.isActive) {
        const CZavuSavedDC saved(dc);
        if (isRound) {
            ClipToPolygon(dc, outline);
        }
        const COLORREF own = tab->IsFocused() ? data.clrBarHilite : GetRibbonContextColor(is.color);
        ground = ColorOr(own, is.isHot ? data.clrWindow : data.clrBarFace);
        FillSolid(dc, rect, ground);
    }
    if (isRound) {
        DrawPolyline(dc, data.clrBarShadow, outline);
    } else {
        DrawPolyline(dc, data.clrBarShadow,
                     {CPoint(rect.left, rect.bottom), CPoint(rect.left, rect.top - 1), CPoint(rect.right, rect.top - 1),
                      CPoint(rect.right, rect.bottom)});
    }
    return ReadableOn(ground, data.clrBarText);
}

COLORREF CZavuVisualManager::GetRibbonContextColor(int colorIndex) {
    constexpr struct {
        COLORREF soft;
        COLORREF plain;
    } kColors[] = {
        {RGB(255, 160, 160), RGB(255, 0, 0)},   {RGB(239, 189, 55), RGB(255, 128, 0)},
        {RGB(253, 229, 27), RGB(255, 255, 0)},  {RGB(113, 190, 89), RGB(0, 255, 0)},
        {RGB(128, 181, 196), RGB(0, 0, 255)},   {RGB(114, 163, 224), RGB(0, 0, 128)},
        {RGB(214, 178, 209), RGB(255, 0, 255)},
    };
    if (colorIndex < 1 || colorIndex > std::ssize(kColors)) {
        return CLR_NONE;
    }
    return GlobalData().HasFullColors() ? kColors[colorIndex - 1].soft : kColors[colorIndex - 1].plain;
}

COLORREF CZavuVisualManager::OnDrawRibbonContextCaption(CDC* dc, CZavuRibbonContextCaption* contextCaption) {
    const COLORREF color = GetRibbonContextColor(contextCaption->GetColorIndex());
    FillSolid(dc, contextCaption->rect, color);
    return ReadableOn(ColorOr(color, GlobalData().clrBarFace), GlobalData().clrBarText);
}

void CZavuVisualManager::OnDrawRibbonContextCategoryText(CDC* dc, CZavuRibbonContextCaption*, const CString& text,
                                                         CRect rect, BOOL, BOOL) {
    CString shown = text;
    if (IsRibbonTextUpperCase()) {
        shown.MakeUpper();
    }
    dc->DrawText(shown, &rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
}

void CZavuVisualManager::OnDrawRibbonCategory(CDC* dc, CZavuRibbonCategory* category, CRect rect) {
    constexpr int kShadow = 2;
    rect.right -= kShadow;
    rect.bottom -= kShadow;
    dc->FillRect(&rect, &GlobalData().brBarFace);
    // Open where the tab stands on it.
    const CRect& tab = category->tab.rect;
    DrawPolyline(dc, GlobalData().clrBarShadow,
                 {CPoint(tab.right - GlobalData().Scale(2), rect.top), CPoint(rect.right, rect.top),
                  CPoint(rect.right, rect.bottom), CPoint(rect.left, rect.bottom), rect.TopLeft(),
                  CPoint(tab.left + 1, rect.top)});
    CZavuDrawManager(*dc).DrawShadow(rect, kShadow, 100, 75, nullptr, nullptr, m_clrShadowWindow);
}

void CZavuVisualManager::OnDrawRibbonCategoryScroll(CDC* dc, CZavuRibbonCategoryScroll* scrollArrow) {
    CRect rect = scrollArrow->rect;
    --rect.bottom;
    dc->FillRect(&rect, &GlobalData().brBarFace);
    if (scrollArrow->IsHighlighted()) {
        CZavuDrawManager(*dc).HighlightRect(rect);
    }
    CZavuMenuImages::DrawCentered(dc, ScrollGlyph(*dc, scrollArrow->bIsLeft), rect);
    Outline(dc, rect, GlobalData().clrBarShadow);
}

int CZavuVisualManager::GetRibbonCategoryPanelGap(CZavuRibbonCategory* category) {
    constexpr int kUsual = 2;
    const CZavuRibbonMainPanel* const panel = category ? category->GetMainPanel() : nullptr;
    if (!panel) {
        return kUsual;
    }
    return panel->IsBackstageViewPanel() ? 0 : panel->IsMainButtonTabStyle() ? kUsual : 4;
}

CSize CZavuVisualManager::GetRibbonMinimizeButtonImageSize() {
    return CZavuMenuImages::Size();
}

void CZavuVisualManager::OnDrawRibbonMinimizeButtonImage(CDC* dc, CZavuBaseRibbonElement* element, BOOL secondImage) {
    CZavuMenuImages::DrawCentered(dc, secondImage ? CZavuMenuImages::kChevronDown : CZavuMenuImages::kChevronUp,
                                  element->rect,
                                  element->IsDisabled()                                   ? CZavuMenuImages::kLightGray
                                  : !element->IsHighlighted() && IsRibbonHighlightPanel() ? CZavuMenuImages::kWhite
                                                                                          : CZavuMenuImages::kBlack);
}

void CZavuVisualManager::OnDrawRibbonKeyTip(CDC* dc, CZavuBaseRibbonElement* element, CRect rect, const CString& text) {
    constexpr int kStandard = 1;
    enum { kTextColor = 3803, kEdgeLightColor = 3804, kTextShadowColor = 3818 };
    COLORREF textColor = ::GetSysColor(COLOR_INFOTEXT);
    COLORREF disabledColor = GlobalData().clrBtnShadow;
    COLORREF frameColor = textColor;
    if (DrawPart(m_hThemeToolTip, dc, kStandard, 0, Deflated(rect, -2, -2))) {
        frameColor = GetPartColor(m_hThemeToolTip, kStandard, 0, kEdgeLightColor, frameColor);
        disabledColor = GetPartColor(m_hThemeToolTip, kStandard, 0, kTextShadowColor, disabledColor);
        textColor = GetPartColor(m_hThemeToolTip, kStandard, 0, kTextColor, textColor);
    } else {
        dc->FillRect(&rect, CBrush::FromHandle(::GetSysColorBrush(COLOR_INFOBK)));
    }
    CString keys = text;
    keys.MakeUpper();
    DrawColoredText(dc, keys, rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE,
                    element->IsDisabled() ? disabledColor : textColor);
    Outline(dc, rect, frameColor);
}

COLORREF CZavuVisualManager::GetRibbonBarTextColor(CZavuRibbonStatusBar*) {
    return GlobalData().clrBarText;
}
