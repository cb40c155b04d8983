/*
 * Works out the palette of the look and holds the helpers that paint with it. The constructor sets
 * flags and measures and then runs OnUpdateSystemColors, which lets the base class update first,
 * fills the colour members through MixColors or TakeSystemColors, and rebuilds brushes and pens
 * from them last. Out of that order, brushes would keep the colours of the scheme before.
 * Highlights are painted by OnFillHighlightedItem, to which DrawHighlight adds a frame. The
 * striped gripper brushes are made apart from the palette, as they hold no colours.
 */
#include "uilib/themes/looks/xp/VisualManagerXP.h"

#include <algorithm>
#include <vector>

#include "uilib/docking/autohide/AutoHideButton.h"
#include "uilib/themes/looks/Fills.h"

namespace {

// The weighted mean of each channel, rounded down. The weights may have any sum but zero: 255 at
// 219 with 240 at 36 gives 64485 / 255, which is 252.
COLORREF Blend(COLORREF first, int firstWeight, COLORREF second, int secondWeight) {
    const auto blend = [&](int a, int b) {
        return (a * firstWeight + b * secondWeight) / (firstWeight + secondWeight);
    };
    return RGB(blend(GetRValue(first), GetRValue(second)), blend(GetGValue(first), GetGValue(second)),
               blend(GetBValue(first), GetBValue(second)));
}

COLORREF Dimmed(COLORREF color, double factor) {
    return CZavuDrawManager::ScaleColorChannels(color, factor, factor, factor);
}

/// Half way to white, and stronger in colour unless it is grey.
COLORREF Lightened(COLORREF color) {
    constexpr double kPale = 0.1;
    double hue = 0;
    double saturation = 0;
    double lightness = 0;
    CZavuDrawManager::RGBToHLS(color, &hue, &saturation, &lightness);
    // Grey stays at zero, since its hue means nothing and any saturation would tint it. Below 0.1
    // a fixed step is added, as doubling would hardly show: 0.05 becomes 0.15, 0.3 becomes 0.6,
    // and 0.7 is held at 1.
    const double stronger = saturation == 0 ? 0 : saturation < kPale ? saturation + kPale : saturation * 2;
    return CZavuDrawManager::HLSToRGB(hue, (lightness + 1) / 2, std::min(stronger, 1.0));
}

bool IsVeryLight(COLORREF color) {
    double unused = 0;
    double lightness = 0;
    CZavuDrawManager::RGBToHLS(color, &unused, &unused, &lightness);
    return lightness > 0.8;
}

}  // namespace

IMPLEMENT_DYNCREATE(CZavuVisualManagerXP, CZavuVisualManager)

CZavuVisualManagerXP::CZavuVisualManagerXP(BOOL temporary) : CZavuVisualManager(temporary) {
    m_bBarLook = TRUE;
    m_bFlatMenuButtons = TRUE;
    m_bHotImageShadow = TRUE;
    m_bEmbossedDisabledImages = FALSE;
    m_bFadedInactiveImages = TRUE;
    // Scaled to the screen, unlike the other measures set here.
    m_nMenuShadowDepth = GlobalData().Scale(4);
    m_nMenuBorderSize = 1;
    m_nPopupMenuFrameStyle = TRUE;
    m_nTasksPaneVertMargin = m_nTasksPaneHorzMargin = m_nTasksGroupVertOffset = 4;
    m_nTasksGroupCaptionHeight = m_nTasksGroupCaptionHorzOffset = m_nTasksGroupCaptionVertOffset = 0;
    // A virtual call made during construction reaches no override of a derived class. A derived
    // look with colours of its own has to run its update in its own constructor.
    CZavuVisualManagerXP::OnUpdateSystemColors();
}

void CZavuVisualManagerXP::OnUpdateSystemColors() {
    CZavuVisualManager::OnUpdateSystemColors();
    const CZavuGlobalData& data = GlobalData();
    // Both branches also renew m_brTabBack and m_brFloatToolBarBorder, whose colours are not kept
    // in members. The brushes below come from the members just set.
    data.HasFullColors() ? MixColors() : TakeSystemColors();
    Renew(m_brBarBkgnd, m_clrBarBkgnd);
    Renew(m_brMenuConnect, m_clrBarBkgnd);
    Renew(m_brMenuRarelyUsed, m_clrMenuRarelyUsed);
    Renew(m_brMenuLight, m_clrMenuLight);
    Renew(m_brHighlight, m_clrHighlight);
    Renew(m_brHighlightDn, m_clrHighlightDn);
    Renew(m_brHighlightChecked, m_clrHighlightChecked);
    Renew(m_penSeparator, m_clrSeparator);
    Renew(m_penHighlightBorder, m_clrHighlightBorder);
    m_clrTaskHotText = data.clrHotLight;
    m_clrScrollButtonBorder = data.clrBarShadow;
}

// The order matters. The colour for rarely used items is taken from m_clrBarBkgnd, the tint and
// the checked colour from m_clrMenuLight, and m_clrHighlightDn may need m_clrHighlight.
void CZavuVisualManagerXP::MixColors() {
    const CZavuGlobalData& data = GlobalData();
    const COLORREF face = data.clrBarFace;
    const COLORREF window = GetMenuItemBackgroundColor();
    m_clrMenuLight = Blend(window, 219, face, 36);
    // The weights of m_clrMenuLight nearly turned round: with a window of 255 and a face of 240
    // the menus get 252 and the bars 242.
    m_clrBarBkgnd = Blend(window, 40, face, 215);
    m_clrMenuRarelyUsed = Scaled(m_clrBarBkgnd, 94);
    m_clrMenuBorder = Scaled(face, 55);
    m_clrInactiveTabText = Scaled(face, 42);

    const COLORREF tint = Blend(data.clrHilite, 77, m_clrMenuLight, 178);
    const bool isLight = IsVeryLight(data.clrHilite);
    m_clrHighlight = Scaled(tint, isLight ? 91 : 102);
    // With a dark highlight colour, pressed is a darker shade of hot. With a very light one both
    // come from the tint, at 98 and 91, so pressed is the lighter of the two.
    m_clrHighlightDn = isLight ? Scaled(tint, 98) : Scaled(m_clrHighlight, 87);
    m_clrHighlightBorder = isLight ? Scaled(data.clrHilite, 84) : data.clrHilite;
    // One part in six, against about three in ten in the tint, so a check is paler than hot. A
    // highlight channel of 120 on a light one of 252 gives 1380 / 6, which is 230.
    m_clrHighlightChecked = Blend(data.clrHilite, 1, m_clrMenuLight, 5);

    m_clrSeparator = Dimmed(face, 0.86);
    m_clrPaneBorder = data.clrBarShadow;
    m_clrGripper = Scaled(data.clrBarShadow, 110);
    m_clrScrollButtonFace = Scaled(face, 91);
    Renew(m_brTabBack, Lightened(face));
    Renew(m_brFloatToolBarBorder, Dimmed(data.clrBarShadow, 0.85));
}

// Nothing is mixed here: each value is a system colour as it stands. The members set are those
// that MixColors sets, so none is left over from an earlier scheme.
void CZavuVisualManagerXP::TakeSystemColors() {
    const CZavuGlobalData& data = GlobalData();
    const bool isBlack = data.bIsBlackHighContrast;
    m_clrMenuLight = data.clrWindow;
    m_clrBarBkgnd = data.clrBtnFace;
    m_clrMenuRarelyUsed = isBlack ? data.clrBtnFace : data.clrBarLight;
    m_clrInactiveTabText = m_clrMenuBorder = data.clrBtnDkShadow;
    m_clrHighlight = isBlack ? data.clrHilite : data.clrBtnFace;
    // On white, a frame alone would not tell a button that is down from the others.
    m_clrHighlightDn = data.IsHighContrast() ? data.clrHilite : m_clrHighlight;
    m_clrHighlightBorder = data.IsHighContrast() ? data.clrBtnDkShadow : data.clrHilite;
    m_clrHighlightChecked = data.IsHighContrast() ? data.clrHilite : data.clrBtnShadow;
    m_clrSeparator = m_clrPaneBorder = m_clrGripper = data.clrBtnShadow;
    m_clrScrollButtonFace = data.clrBarFace;
    Renew(m_brTabBack, data.clrBtnFace);
    Renew(m_brFloatToolBarBorder, data.clrBtnShadow);
}

COLORREF CZavuVisualManagerXP::TextColorOnHighlight(bool pressed, COLORREF usual) const {
    // Pressed text starts from the window colour, whatever `usual` is. ReadableOn then gets it
    // together with the fill it will stand on.
    return ReadableOn(HighlightColor(pressed), pressed ? GlobalData().clrWindow : usual);
}

COLORREF CZavuVisualManagerXP::GetMenuItemBackgroundColor() {
    return GlobalData().clrWindow;
}

COLORREF CZavuVisualManagerXP::GetAutoHideButtonTextColor(CZavuAutoHideButton* autoHideButton) {
    const CZavuGlobalData& data = GlobalData();
    // That of a pane that is out may be lit.
    return autoHideButton && autoHideButton->IsPaneOut() && data.HasFullColors()
               ? TextColorOnHighlight(false, data.clrBarText)
               : data.clrBarText;
}

void CZavuVisualManagerXP::GetSmartDockingMarkerColors(COLORREF& baseColor, COLORREF& shadowColor) {
    baseColor = m_clrBarBkgnd;
    shadowColor = m_clrMenuBorder;
}

CBrush* CZavuVisualManagerXP::GetBarSeparatorBrush(CWnd*, COLORREF* lineColor) {
    // The colour is optional. The brush belongs to the manager and must not be deleted by the
    // caller.
    if (lineColor) {
        *lineColor = m_clrSeparator;
    }
    return &m_brBarShadow;
}

void CZavuVisualManagerXP::CreateGrayPatternBrush() {
    constexpr int kStripes = 4;
    const int pitch = GlobalData().Scale(2);
    const int gap = GlobalData().Scale(1);
    // The side is a whole number of pitches, so the pattern repeats without a seam. Unscaled, the
    // pitch is 2, the gap 1 and the side 8.
    const int side = kStripes * pitch;
    // CreateBitmap wants rows padded to 16 bits. A side of 8 or 16 takes 2 bytes, and one of 20
    // takes 4.
    const int rowBytes = (side + 15) / 16 * 2;
    for (CBrush* const brush : {&m_brGripperHorz, &m_brGripperVert}) {
        std::vector<BYTE> bits(static_cast<std::size_t>(side * rowBytes));
        for (int y = 0; y < side; ++y) {
            for (int x = 0; x < side; ++x) {
                // The horizontal brush tests y and gets lying stripes, the other tests x and gets
                // standing ones. In a monochrome pattern GDI paints clear bits in the text colour
                // and set bits in the background colour, so both are chosen when drawing.
                if ((brush == &m_brGripperHorz ? y : x) % pitch < gap) {
                    // The leftmost pixel is the highest bit: x = 10 sets 0x20 in the second byte
                    // of the row.
                    bits[y * rowBytes + x / 8] |= 0x80 >> x % 8;
                }
            }
        }
        CBitmap bitmap;
        bitmap.CreateBitmap(side, side, 1, 1, bits.data());
        // A CBrush must give up its handle before it takes a new one. This lets the method run
        // again, say after a change of scale.
        brush->DeleteObject();
        brush->CreatePatternBrush(&bitmap);
    }
}

void CZavuVisualManagerXP::OnFillHighlightedItem(CDC* dc, CRect rect, CBrush* brush, CZavuToolbarButton*) {
    if (brush) {
        dc->FillRect(&rect, brush);
    }
}

void CZavuVisualManagerXP::DrawHighlight(CDC* dc, const CRect& rect, CBrush* brush, CZavuToolbarButton* button) {
    OnFillHighlightedItem(dc, rect, brush, button);
    // The frame is drawn even when the brush is null and nothing was filled.
    Outline(dc, rect, m_clrHighlightBorder);
}

void CZavuVisualManagerXP::OnFillSelectedArea(CDC* dc, CRect rect) {
    dc->FillRect(&rect, &m_brBarBkgnd);
    Outline(dc, rect, m_clrMenuBorder);
}
