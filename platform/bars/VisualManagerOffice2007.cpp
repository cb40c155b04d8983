/*
 * Draws bars and buttons with fixed colours and vertical gradients instead of flat system colours.
 * Each drawing method first asks whether high contrast is on, and if so hands the whole job to the
 * base class. Nothing is remembered between calls, so a changed setting shows at the next drawing.
 */
#include "platform/bars/VisualManagerOffice2007.h"

#include "platform/app/drawing/Dc.h"
#include "platform/windows/display/Metrics.h"

IMPLEMENT_DYNCREATE(CMFCVisualManagerOffice2007, CMFCVisualManager)

namespace {

// A gradient's two ends and the colour of the line that goes with it.
struct Shade {
    COLORREF top;
    COLORREF bottom;
    COLORREF edge;
};

constexpr Shade kBar = {RGB(227, 239, 255), RGB(191, 219, 255), RGB(111, 157, 217)};
constexpr Shade kHot = {RGB(255, 252, 222), RGB(255, 219, 117), RGB(219, 174, 84)};
constexpr Shade kPressed = {RGB(252, 180, 100), RGB(255, 205, 120), RGB(180, 125, 60)};
constexpr COLORREF kText = RGB(21, 66, 139);
constexpr COLORREF kDisabledText = RGB(125, 145, 175);

/// Who needs strong contrasts has chosen the colours already.
bool UsesSystemColors() {
    // The system reads cbSize to know the structure, so it is set before the call. If the call
    // fails, the answer is false and the fixed colours are used.
    HIGHCONTRAST contrast{};
    contrast.cbSize = sizeof contrast;
    return ::SystemParametersInfo(SPI_GETHIGHCONTRAST, sizeof contrast, &contrast, 0) &&
           (contrast.dwFlags & HCF_HIGHCONTRASTON);
}

void FillShade(CDC* dc, const CRect& rect, const Shade& shade) {
    const auto vertex = [](LONG x, LONG y, COLORREF color) {
        // TRIVERTEX has 16 bits for each colour part, so the byte goes into the upper half: 227
        // becomes 58112.
        const auto wide = [](BYTE part) { return static_cast<USHORT>(part << 8); };
        return TRIVERTEX{x, y, wide(GetRValue(color)), wide(GetGValue(color)), wide(GetBValue(color)), 0};
    };
    TRIVERTEX corners[] = {vertex(rect.left, rect.top, shade.top), vertex(rect.right, rect.bottom, shade.bottom)};
    // These are indexes into `corners`: 0 is the upper left, 1 the lower right. With the vertical
    // mode the colour changes from top to bottom only.
    GRADIENT_RECT whole = {0, 1};
    dc->GradientFill(corners, 2, &whole, 1, GRADIENT_FILL_RECT_V);
}

}  // namespace

// Only tells whether the style is available; it stores nothing and ignores the path.
BOOL CMFCVisualManagerOffice2007::SetStyle(Style style, LPCTSTR) {
    return style == Office2007_LunaBlue;
}

void CMFCVisualManagerOffice2007::OnFillBarBackground(CDC* dc, CBasePane* bar, CRect client, CRect clip,
                                                      BOOL nonClient) {
    if (UsesSystemColors()) {
        CMFCVisualManager::OnFillBarBackground(dc, bar, client, clip, nonClient);
    } else {
        FillShade(dc, client, kBar);
    }
}

// A regular button is not painted, so the bar's background stays visible.
void CMFCVisualManagerOffice2007::OnFillButtonInterior(CDC* dc, CRect button, AFX_BUTTON_STATE state) {
    if (UsesSystemColors()) {
        CMFCVisualManager::OnFillButtonInterior(dc, button, state);
    } else if (state != ButtonsIsRegular) {
        FillShade(dc, button, state == ButtonsIsPressed ? kPressed : kHot);
    }
}

void CMFCVisualManagerOffice2007::OnDrawButtonBorder(CDC* dc, CRect button, AFX_BUTTON_STATE state) {
    if (UsesSystemColors()) {
        CMFCVisualManager::OnDrawButtonBorder(dc, button, state);
    } else if (state != ButtonsIsRegular) {
        const COLORREF edge = state == ButtonsIsPressed ? kPressed.edge : kHot.edge;
        dc->Draw3dRect(&button, edge, edge);
    }
}

void CMFCVisualManagerOffice2007::OnDrawSeparator(CDC* dc, CBasePane* bar, CRect place) {
    if (UsesSystemColors()) {
        CMFCVisualManager::OnDrawSeparator(dc, bar, place);
        return;
    }
    const int x = place.CenterPoint().x;
    dc->FillSolidRect(x, place.top, 1, place.Height(), kBar.edge);
    // The white line lies just right of the blue one: for a place from 10 to 16 they are at 13 and
    // 14.
    dc->FillSolidRect(x + 1, place.top, 1, place.Height(), RGB(255, 255, 255));
}

COLORREF CMFCVisualManagerOffice2007::GetToolbarButtonTextColor(BOOL enabled, AFX_BUTTON_STATE state) {
    if (UsesSystemColors()) {
        return CMFCVisualManager::GetToolbarButtonTextColor(enabled, state);
    }
    return enabled ? kText : kDisabledText;
}
