#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"

void CZavuVisualManager::OnFillButtonInterior(CDC*, CZavuToolbarButton*, CRect, int) {
    // TODO(toolbars): the pattern of checked buttons, the light on the item that shows all.
    // TODO(tabs): nothing for an outlook button.
}

void CZavuVisualManager::OnDrawButtonBorder(CDC* dc, CZavuToolbarButton*, CRect rect, int state) {
    // TODO(tabs): the dark shadow for an outlook button.
    if (state == kStatePressed) {
        DrawSunken(dc, rect);
    } else if (state == kStateHighlighted) {
        DrawRaised(dc, rect);
    }
}

void CZavuVisualManager::OnDrawMenuButtonBorder(CDC*, CZavuToolbarMenuButton*, CRect, int, BOOL) {
    // TODO(toolbars): the border of the arrow part, unless a flat menu button is dropped down.
}

int CZavuVisualManager::GetMenuButtonArrowColorSet(CZavuToolbarMenuButton*, BOOL, UINT, BOOL disabled) {
    return GlyphColor(disabled);
}

COLORREF CZavuVisualManager::GetToolbarButtonTextColor(CZavuToolbarButton*, int) {
    // TODO(toolbars): disabled buttons, and the one under the mouse.
    // TODO(tabs): outlook buttons.
    return GlobalData().clrBarText;
}

BOOL CZavuVisualManager::IsButtonImageEnabled(CZavuToolbarButton*, int) {
    // TODO(toolbars): FALSE for a checked or indeterminate button.
    return TRUE;
}

void CZavuVisualManager::OnFillCustomizeMenuButton(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {
    OnFillButtonInterior(dc, button, rect, state);
}

double CZavuVisualManager::GetImageScale() {
    return m_dblImageScale;
}

COLORREF CZavuVisualManager::GetImageFaceColor() {
    return GlobalData().clrBarFace;
}

COLORREF CZavuVisualManager::GetDisabledTextColor() {
    return GlobalData().clrGrayedText;
}

COLORREF CZavuVisualManager::GetPromptTextColor() {
    return GlobalData().clrWindowTextLight;
}

BOOL CZavuVisualManager::IsToolbarLookFlat() {
    return TRUE;
}

BOOL CZavuVisualManager::IsOffsetPressedButton() {
    return TRUE;
}

COLORREF CZavuVisualManager::GetToolbarImageShadowColor() {
    return CLR_NONE;
}

BOOL CZavuVisualManager::GetImageDrawStateOption() {
    return FALSE;
}

BOOL CZavuVisualManager::IsToolbarRoundShape(CZavuToolBar*) {
    return FALSE;
}

BOOL CZavuVisualManager::IsToolbarCtlColorHandled() {
    return FALSE;
}

int CZavuVisualManager::GetToolbarSeparatorWidth() {
    return 2;
}

BOOL CZavuVisualManager::IsPropertySheetThemed() {
    return TRUE;
}
