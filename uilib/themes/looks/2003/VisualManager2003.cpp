/*
 * Builds the palette of the 2003 look and answers the colour queries and common fills that draw on
 * it. OnUpdateSystemColors() is the centre: it opens the themes, classifies the scheme, sets the
 * shared bar colours, lets the base look update, and then mixes gradients, accents and task pane
 * colours in that order. Later steps read what earlier ones stored, both in the members and in
 * GlobalData(), so they cannot be reordered freely. With few colours TakePlainColors() replaces
 * the whole mixing part. The fills at the end choose among the finished colours.
 */
#include "uilib/themes/looks/2003/VisualManager2003.h"

#include "platform/app/core/WinThread.h"
#include "uilib/controls/SafeHwnd.h"
#include "uilib/foundation/ToolTipParams.h"
#include "uilib/themes/looks/2003/ThemeParts.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"

namespace {

// The lightness comes before the two weights. A call such as Mix(base, window, 1, 2, 1) counts the
// first colour twice as much as the second.
COLORREF Mix(COLORREF first, COLORREF second, double lightness, double firstWeight, double secondWeight) {
    return CZavuDrawManager::MixColorsHSV(first, second, lightness, firstWeight, secondWeight);
}

// The blue scheme has no accents of its own. They also stand in for those that another scheme fails to tell.
constexpr COLORREF kWarmAccent = RGB(250, 196, 88);
// Stands in for the fill of a window's close button, which goes into the light ends of the hot and
// the pressed gradient.
constexpr COLORREF kHotAccent = RGB(228, 93, 61);

}  // namespace

IMPLEMENT_DYNCREATE(CZavuVisualManager2003, CZavuVisualManagerXP)

CZavuVisualManager2003::CZavuVisualManager2003() {
    m_nMenuShadowDepth = GlobalData().Scale(3);
    m_bHotImageShadow = m_bFadedInactiveImages = FALSE;
    m_nTasksPaneVertMargin = m_nTasksPaneHorzMargin = m_nTasksGroupVertOffset = m_nTasksHorzOffset = 8;
    m_nTasksGroupCaptionHeight = 18;
    m_nTasksGroupCaptionHorzOffset = m_nTasksGroupCaptionVertOffset = 3;
    // Named with its class because virtual calls do not reach derived classes during construction.
    // A derived look that overrides the update has to run its own from its own constructor.
    CZavuVisualManager2003::OnUpdateSystemColors();
}

// Needs both an open theme and the loaded theme function. If either is lacking, the index is
// looked up among the system's colours, so callers get an answer without testing for themes.
COLORREF CZavuVisualManager2003::GetThemeSysColor(HTHEME theme, int index) const {
    return theme && functions.GetThemeSysColor ? functions.GetThemeSysColor(theme, index) : ::GetSysColor(index);
}

// Outside the standard schemes this is the shared bar face, so the bar colours have to be up to
// date before gradients are mixed from it.
COLORREF CZavuVisualManager2003::GetBaseThemeColor() {
    return m_bIsStandardWinXPTheme && m_hThemeWindow ? ThemeColor(COLOR_MENUHILIGHT) : GlobalData().clrBarFace;
}

COLORREF CZavuVisualManager2003::GetMenuItemBackgroundColor() {
    return ThemeColor(COLOR_WINDOW);
}

// ---- making the colours ----

void CZavuVisualManager2003::OnUpdateSystemColors() {
    // Classification and theme colours depend on the open handles, so this comes first.
    OpenThemeHandles();
    ClassifyTheme();
    UpdateThemeDerivedColors();
    // Runs after the bar colours are set and before the mixing, which reads inherited colours such
    // as m_clrHighlight and m_clrHighlightDn.
    CZavuVisualManagerXP::OnUpdateSystemColors();
    const CZavuGlobalData& data = GlobalData();
    // Plain colours are complete in themselves. The mixing below would overwrite them with
    // gradients.
    if (!data.HasFullColors()) {
        return TakePlainColors();
    }
    MixGradients();
    // Both mixers use the toolbar colours from MixGradients() and return the separator colour.
    // They also set the customize button colours that MixTasksPaneColors() reads next.
    Renew(m_penSeparator, m_bIsStandardWinXPTheme ? MixSchemeColors() : MixSystemColors());
    MixTasksPaneColors();

    // The three states are linked: the dark end of the hot gradient is also the dark end of the
    // pressed one and the light end of the checked one. A change to the first therefore shows in
    // all of them.
    m_clrHighlightCheckedGradientLight = m_clrHighlightDnGradientDark = m_clrHighlightGradientDark;
    m_clrHighlightCheckedGradientDark = Scaled(m_clrHighlightDnGradientLight, 120);
    m_clrShadowWindow = data.clrBarFace;
    m_clrImageShadow = Mix(m_clrToolBarGradientDark, m_clrToolBarGradientLight, 0.92, 1, 1);
    m_clrTaskHotText = data.clrHilite;
    m_clrPlannerToday = RGB(255, 255, 213);
    m_clrScrollButtonFace = m_clrBarGradientDark;
    m_clrGridSelectedMarker = m_clrHighlightDn;
    // Read after the mixing on purpose, because MixSchemeColors() replaces the shared dark shadow.
    // The reference to the global data shows the new value.
    m_clrBarShadow = data.clrBarDkShadow;
    Renew(m_brTabBack, m_clrToolBarGradientLight);
    Renew(m_brFace, data.clrBarFace);
    Renew(m_brGridCaptionRow, m_clrToolBarGradientLight);
    Renew(m_penSeparatorLight, data.clrBarHilite);
    Renew(m_penBottomLine, m_clrToolBarBottomLine);
    Renew(m_penHighlightBorder, m_clrHighlightBorder);
    // The pens and brushes come last, since they hold a fixed colour and do not follow later
    // changes to the members.
    Renew(m_penTaskPaneGroupBorder, m_clrTaskPaneGroupBorder);
    Renew(m_penGridExpandBoxLight, Scaled(m_clrToolBarBottomLine, 210));
    Renew(m_penGridExpandBoxDark, Scaled(m_clrToolBarBottomLine, 75));
    Renew(m_penPlannerHighlightLine, m_clrPlannerHighlightLine);
}

// Sets the scheme and the flag derived from it, on which the mixing branches. Unless
// classification is forced, a main window without a theme counts as no scheme.
void CZavuVisualManager2003::ClassifyTheme() {
    const bool isAsked =
        m_bAlwaysClassifyTheme || (functions.GetWindowTheme && functions.GetWindowTheme(SafeHwnd(AfxGetMainWnd())));
    m_WinXPTheme = isAsked ? GetStandardWinXPTheme() : WinXpTheme_None;
    // With standard schemes turned off, a recognised one such as olive becomes non-standard, while
    // the absence of a theme stays as it is.
    if (!m_bStandardSchemeColors && m_WinXPTheme != WinXpTheme_None) {
        m_WinXPTheme = WinXpTheme_NonStandard;
    }
    // Relies on the order of the enumeration: the named schemes must come after
    // WinXpTheme_NonStandard.
    m_bIsStandardWinXPTheme = m_WinXPTheme > WinXpTheme_NonStandard;
}

// In a standard scheme the face is mixed from theme colours and the other four are shades of it.
// Otherwise the five are read from the button theme, or from the system where there is none.
void CZavuVisualManager2003::UpdateThemeDerivedColors() {
    CZavuGlobalData& data = GlobalData();
    if (data.HasFullColors() && m_bIsStandardWinXPTheme) {
        const COLORREF base = GetBaseThemeColor();
        const COLORREF window = ThemeColor(COLOR_WINDOW);
        if (m_WinXPTheme == WinXpTheme_Olive) {
            data.clrBarFace = Mix(Scaled(base, 120), Mix(base, window, 1, 2, 1), 1, 2, 1);
        } else if (m_WinXPTheme == WinXpTheme_Silver) {
            const COLORREF dark = Mix(base, ThemeColor(COLOR_BTNFACE), 0.75, 2, 1);
            data.clrBarFace = Scaled(Mix(dark, Mix(base, window, 1.03, 1, 1), 1, 1, 1), 95);
        } else {
            data.clrBarFace = Mix(ThemeColor(COLOR_MENUHILIGHT), window, 1, 1, 1);
        }
        // Values below 100 darken and those above 100 lighten, so the order from dark to light is
        // 50, 70, the face itself, 110 and 130.
        data.clrBarShadow = Scaled(data.clrBarFace, 70);
        data.clrBarHilite = Scaled(data.clrBarFace, 130);
        data.clrBarDkShadow = Scaled(data.clrBarFace, 50);
        data.clrBarLight = Scaled(data.clrBarFace, 110);
    } else {
        data.clrBarFace = GetThemeSysColor(m_hThemeButton, COLOR_BTNFACE);
        data.clrBarShadow = GetThemeSysColor(m_hThemeButton, COLOR_BTNSHADOW);
        data.clrBarHilite = GetThemeSysColor(m_hThemeButton, COLOR_BTNHIGHLIGHT);
        data.clrBarDkShadow = GetThemeSysColor(m_hThemeButton, COLOR_3DDKSHADOW);
        data.clrBarLight = GetThemeSysColor(m_hThemeButton, COLOR_3DLIGHT);
    }
    // The shared brush has to follow the face, or fills with the brush and with the colour would
    // differ.
    Renew(data.brBarFace, data.clrBarFace);
}

// Gives the members single colours instead of gradients. Its caller returns right after it, so
// pens and colours that are needed with few colours must be set here.
void CZavuVisualManager2003::TakePlainColors() {
    const CZavuGlobalData& data = GlobalData();
    m_clrTaskPaneGradientDark = m_clrTaskPaneGradientLight = data.clrWindow;
    m_clrTaskPaneGroupAreaLight = m_clrTaskPaneGroupAreaDark = data.clrWindow;
    m_clrTaskPaneGroupCaptionDark = m_clrTaskPaneGroupCaptionLight = data.clrBarFace;
    m_clrTaskPaneGroupCaptionSpecialDark = m_clrTaskPaneGroupCaptionSpecialLight = data.clrBarFace;
    m_clrTaskPaneGroupBorder = data.clrBtnShadow;
    m_clrToolBarGradientLight = m_clrBarGradientLight = data.clrBarLight;
    m_clrImageShadow = data.clrBtnHilite;
    Renew(m_penTaskPaneGroupBorder, data.clrBtnShadow);
    Renew(m_penGridExpandBoxLight, data.clrBtnLight);
    Renew(m_penGridExpandBoxDark, data.clrBtnShadow);

    // A few lines and marks are drawn in these whatever the number of colours.
    m_clrToolBarBottomLine = m_clrToolBarGradientDark = data.clrBtnShadow;
    // Equal ends in the hot and pressed gradients make IsToolbarLookFlat() answer TRUE.
    m_clrHighlightGradientDark = m_clrHighlightGradientLight = m_clrGridSelectedMarker = data.clrHilite;
    m_clrHighlightDnGradientDark = m_clrHighlightDnGradientLight = data.clrHilite;
    // Sends GetHotColor() to the inherited highlight colour.
    m_clrHighlightMenuItem = CLR_NONE;
    Renew(m_penSeparatorLight, data.clrBarHilite);
    // Drops the brush of an earlier update with full colours, which would otherwise keep its old
    // gradient colour.
    m_brGridCaptionRow.DeleteObject();
}

// The last branch serves the blue scheme and also systems without a standard scheme. In the latter
// the light end leans more to the window colour, with weights of 1 to 4 instead of 1 to 1.
void CZavuVisualManager2003::MixGradients() {
    const COLORREF base = GetBaseThemeColor();
    const COLORREF face = ThemeColor(COLOR_BTNFACE);
    const COLORREF window = ThemeColor(COLOR_WINDOW);
    m_clrBarGradientLight = m_bIsStandardWinXPTheme ? Mix(base, window, 1.03, 1, 1) : Mix(base, window, 1, 1, 4);
    if (m_WinXPTheme == WinXpTheme_Olive) {
        m_clrToolBarGradientDark = Scaled(base, 120);
        m_clrBarGradientDark = Mix(base, face, 0.87, 1, 3);
        m_clrToolBarGradientLight = Mix(base, window, 1, 2, 1);
    } else if (m_WinXPTheme == WinXpTheme_Silver) {
        m_clrToolBarGradientDark = Mix(base, face, 0.75, 2, 1);
        m_clrBarGradientDark = Scaled(base, 120);
        m_clrToolBarGradientLight = Mix(base, ThemeColor(COLOR_BTNHIGHLIGHT), 0.98, 1, 1);
    } else {
        m_clrToolBarGradientDark = Mix(base, face, 0.93, 2, 1);
        m_clrBarGradientDark = Mix(base, ThemeColor(COLOR_3DLIGHT), 0.99, 2, 1);
        m_clrToolBarGradientLight = m_clrBarGradientLight;
    }
    m_clrToolBarGradientVertLight = m_clrToolBarGradientLight;
    // Slightly darker than the horizontal one. MixSchemeColors() derives the highlight border,
    // gripper dots and separators from it.
    m_clrToolBarGradientVertDark = Scaled(m_clrToolBarGradientDark, 98);
}

// Reads GlobalData() and also writes to it, so the shadows set by UpdateThemeDerivedColors() have
// changed when it returns.
COLORREF CZavuVisualManager2003::MixSchemeColors() {
    CZavuGlobalData& data = GlobalData();
    const COLORREF base = GetBaseThemeColor();
    const bool isBlue = m_WinXPTheme == WinXpTheme_Blue;
    const bool isSilver = m_WinXPTheme == WinXpTheme_Silver;
    // The blue scheme takes the given colour without asking the theme. Another scheme is asked,
    // and the same colour is the fallback.
    const auto accent = [&](HTHEME theme, int part, int property, COLORREF ofBlue) {
        return isBlue ? ofBlue : GetPartColor(theme, part, 0, property, ofBlue);
    };
    const COLORREF push = accent(m_hThemeButton, BP_PUSHBUTTON, TMT_ACCENTCOLORHINT, kWarmAccent);
    const COLORREF radio = accent(m_hThemeButton, BP_RADIOBUTTON, TMT_ACCENTCOLORHINT, kWarmAccent);
    const COLORREF close = accent(m_hThemeWindow, WP_CLOSEBUTTON, TMT_FILLCOLORHINT, kHotAccent);
    // In the blue scheme push and radio are the same warm accent, so this is a lighter version of
    // that one colour.
    m_clrHighlightMenuItem = Mix(push, radio, 1.3, 1, 1);
    m_clrHighlightGradientLight = Mix(push, close, 1.55, 2, 1);
    m_clrHighlightGradientDark = Mix(push, radio, 1.03, 2, 1);
    m_clrHighlightDnGradientLight = Mix(push, close, 1.03, 1, 2);

    // The fallback is the dark shadow from before its replacement below, so this line has to stay
    // above that assignment.
    const COLORREF border = GetPartColor(m_hThemeButton, BP_RADIOBUTTON, 0, TMT_BORDERCOLORHINT, data.clrBarDkShadow);
    const COLORREF preferred = GetPartColor(m_hThemeButton, BP_PUSHBUTTON, PBS_DEFAULTED, TMT_ACCENTCOLORHINT, base);
    Renew(m_brFloatToolBarBorder, Mix(border, base, 0.84, 1, 4));
    // Blue and silver share a fixed dark end and differ in the lightness of the other end. The
    // remaining scheme gets both ends from its button colours.
    if (isBlue || isSilver) {
        m_clrCustomizeButtonGradientDark = RGB(7, 57, 142);
        m_clrCustomizeButtonGradientLight = Mix(m_clrCustomizeButtonGradientDark, base, isBlue ? 1.61 : 1, 3, 1);
    } else {
        m_clrCustomizeButtonGradientDark = Mix(border, base, 0.63, 1, 3);
        m_clrCustomizeButtonGradientLight = Mix(preferred, base, 1.2, 1, 3);
    }
    // Dark shadows everywhere now match the dark end of the customize button and the caption bar.
    data.clrBarDkShadow = m_clrCaptionBarGradientDark = m_clrCustomizeButtonGradientDark;
    m_clrCaptionBarGradientLight = m_clrCustomizeButtonGradientLight;
    // Silver keeps the shadow that was scaled from the face.
    if (!isSilver) {
        data.clrBarShadow = Mix(preferred, base, 1.4, 1, 3);
    }

    m_clrToolBarBottomLine = Scaled(m_clrToolBarGradientDark, isSilver ? 80 : 50);
    m_clrHighlightBorder = m_clrGripperDots = Scaled(m_clrToolBarGradientVertDark, 40);
    m_clrMenuBorder = Scaled(base, 80);
    m_clrPlannerHighlightFill = RGB(249, 203, 95);
    m_clrPlannerHighlightLine = RGB(187, 85, 3);
    m_clrMenuLight = CZavuDrawManager::ScaleColorChannels(data.clrWindow, 0.96, 0.96, 0.96);
    Renew(m_brMenuLight, m_clrMenuLight);
    return Scaled(m_clrToolBarGradientVertDark, 81);
}

// Reads the shared colours without changing them, and takes the accents from the inherited
// highlight colours.
COLORREF CZavuVisualManager2003::MixSystemColors() {
    const CZavuGlobalData& data = GlobalData();
    // Tells OnFillHighlightedItem() and GetHotColor() that there is no special colour for menu
    // items.
    m_clrHighlightMenuItem = CLR_NONE;
    m_clrHighlightGradientLight = m_clrPlannerHighlightFill = m_clrHighlight;
    m_clrHighlightGradientDark = m_clrHighlightDn;
    m_clrHighlightDnGradientLight = Scaled(m_clrHighlight, 120);
    m_clrCustomizeButtonGradientDark = m_clrGripperDots = data.clrBarShadow;
    m_clrCustomizeButtonGradientLight = Mix(data.clrBarShadow, data.clrBarFace, 1, 1, 1);
    m_clrToolBarBottomLine = Scaled(m_clrToolBarGradientDark, 75);
    m_clrCaptionBarGradientDark = data.clrBarDkShadow;
    // Dark enough for white text.
    constexpr double kTowardsShadow = 0.2;
    // A fifth of the way from the dark shadow to the normal one.
    m_clrCaptionBarGradientLight =
        CZavuDrawManager::InterpolateColor(data.clrBarDkShadow, data.clrBarShadow, kTowardsShadow);
    m_clrPlannerHighlightLine = m_clrHighlightBorder;
    return data.clrBarShadow;
}

// First gives every colour a value from the palette, then lets the explorer bar theme of a
// standard scheme replace some. An early return therefore leaves a usable set.
void CZavuVisualManager2003::MixTasksPaneColors() {
    m_clrTaskPaneGradientDark = m_clrTaskPaneGroupCaptionDark = m_clrBarGradientDark;
    m_clrTaskPaneGradientLight = m_clrTaskPaneGroupCaptionLight = m_clrToolBarGradientLight;
    m_clrTaskPaneGroupAreaLight = m_clrTaskPaneGroupAreaDark = m_clrTaskPaneGroupBorder = m_clrToolBarGradientLight;
    m_clrTaskPaneGroupCaptionSpecialDark =
        Mix(m_clrCustomizeButtonGradientDark, Scaled(GlobalData().clrBarShadow, 125), 1, 1, 1);
    m_clrTaskPaneGroupCaptionSpecialLight = m_clrCustomizeButtonGradientLight;
    if (!m_bIsStandardWinXPTheme || !m_hThemeExplorerBar) {
        return;
    }
    // The present colour is also the fallback, so a property that the theme lacks leaves the
    // palette's value in place.
    const auto read = [this](COLORREF& color, int part, int property) {
        color = GetPartColor(m_hThemeExplorerBar, part, 0, property, color);
    };
    read(m_clrTaskPaneGradientLight, 0, TMT_GRADIENTCOLOR1);
    read(m_clrTaskPaneGradientDark, 0, TMT_GRADIENTCOLOR2);
    read(m_clrTaskPaneGroupCaptionDark, EBP_NORMALGROUPBACKGROUND, TMT_FILLCOLOR);
    read(m_clrTaskPaneGroupCaptionSpecialDark, EBP_SPECIALGROUPHEAD, TMT_FILLCOLOR);
    read(m_clrTaskPaneGroupBorder, EBP_NORMALGROUPBACKGROUND, TMT_BORDERCOLOR);
    // Copies what was just read, so these lines must follow the calls above.
    m_clrTaskPaneGroupCaptionSpecialLight = m_clrTaskPaneGroupCaptionDark;
    m_clrTaskPaneGroupAreaLight = m_clrTaskPaneGroupAreaDark = m_clrTaskPaneGroupCaptionDark;
    m_clrTaskPaneGroupCaptionLight = m_clrTaskPaneGroupBorder;
    // The blue scheme returns to the toolbar and bar gradients for the pane and the special
    // captions, and keeps the theme's colours for ordinary groups.
    if (m_WinXPTheme == WinXpTheme_Blue) {
        m_clrTaskPaneGradientDark = m_clrBarGradientDark;
        m_clrTaskPaneGradientLight = m_clrBarGradientLight;
        m_clrTaskPaneGroupCaptionSpecialDark = m_clrToolBarGradientDark;
        m_clrTaskPaneGroupCaptionSpecialLight = m_clrToolBarGradientLight;
    }
}

// ---- telling them ----

COLORREF CZavuVisualManager2003::GetActiveCaptionGradientColor(BOOL pressed) {
    return pressed ? m_clrHighlightDnGradientDark : m_clrHighlightGradientDark;
}

BOOL CZavuVisualManager2003::IsToolbarLookFlat() {
    return m_clrHighlightGradientLight == m_clrHighlightGradientDark &&
           m_clrHighlightDnGradientLight == m_clrHighlightDnGradientDark;
}

void CZavuVisualManager2003::GetSmartDockingMarkerColors(COLORREF& baseColor, COLORREF& shadowColor) {
    const CZavuGlobalData& data = GlobalData();
    baseColor = data.HasFullColors() ? RGB(228, 228, 228) : data.clrBarFace;
    shadowColor = data.HasFullColors() ? RGB(181, 181, 181) : data.clrBarShadow;
}

COLORREF CZavuVisualManager2003::GetSmartDockingHighlightColor() {
    // Asks for the scheme afresh instead of using m_WinXPTheme, so m_bStandardSchemeColors has no
    // effect on this colour.
    switch (GlobalData().HasFullColors() ? GetStandardWinXPTheme() : WinXpTheme_None) {
        case WinXpTheme_Blue:
            return RGB(61, 123, 241);
        case WinXpTheme_Olive:
            return RGB(190, 146, 109);
        case WinXpTheme_Silver:
            return RGB(134, 130, 169);
        default:
            return CZavuVisualManager::GetSmartDockingHighlightColor();
    }
}

BOOL CZavuVisualManager2003::GetToolTipParams(ToolTipParams& params, UINT) {
    const CZavuGlobalData& data = GlobalData();
    if (!data.HasFullColors()) {
        // The caller's type is ignored here, so that with few colours the base receives the same
        // request for each kind of tooltip.
        constexpr UINT kAnyType = ~0U;
        return CZavuVisualManager::GetToolTipParams(params, kAnyType);
    }
    params.drawIcon = params.drawDescription = params.roundedCorners = params.boldLabel = TRUE;
    params.drawSeparator = FALSE;
    params.fillColor = data.clrBarHilite;
    params.gradientColor = data.clrBarFace;
    params.textColor = data.clrBarText;
    params.borderColor = data.clrBarShadow;
    return TRUE;
}

// ---- fills ----

void CZavuVisualManager2003::FillLikeToolBar(CDC* dc, const CRect& rect) const {
    // The dark end is at the bottom and the light one at the top.
    FillUpwards(dc, rect, m_clrToolBarGradientDark, m_clrToolBarGradientLight);
}

void CZavuVisualManager2003::OnFillSelectedArea(CDC* dc, CRect rect) {
    CZavuDrawManager(*dc).DrawRect(rect, GlobalData().IsHighContrast() ? m_clrBarBkgnd : m_clrToolBarGradientLight,
                                   m_clrMenuBorder);
}

// The brush serves as a sign of the state: its address is compared with the inherited highlight
// brushes, and the gradient for that state is drawn in its place. A copy of such a brush would not
// be recognised.
void CZavuVisualManager2003::OnFillHighlightedItem(CDC* dc, CRect rect, CBrush* brush, CZavuToolbarButton* button) {
    if (!brush || !GlobalData().HasFullColors()) {
        return CZavuVisualManagerXP::OnFillHighlightedItem(dc, rect, brush, button);
    }
    const ToolButtonFacts is = FactsOf(button);
    const auto fill = [&](COLORREF start, COLORREF finish) {
        // A menu item gets the same colour at both ends, so its fill is plain whatever gradient
        // was chosen.
        CZavuDrawManager(*dc).FillGradient(rect, is.menuItem ? finish : start, finish, is.horizontal);
    };
    // Comes before the gradients because a standard scheme has a special menu colour, and the next
    // branch would also accept this brush.
    if (is.menuItem && brush == &m_brHighlight && m_clrHighlightMenuItem != CLR_NONE) {
        FillSolid(dc, rect, m_clrHighlightMenuItem);
    } else if (m_bIsStandardWinXPTheme && brush == &m_brHighlight) {
        fill(m_clrHighlightGradientDark, m_clrHighlightGradientLight);
    } else if (m_bIsStandardWinXPTheme && brush == &m_brHighlightDn) {
        fill(m_clrHighlightDnGradientDark, m_clrHighlightDnGradientLight);
    } else if (m_bIsStandardWinXPTheme && brush == &m_brHighlightChecked) {
        fill(m_clrHighlightCheckedGradientDark, m_clrHighlightCheckedGradientLight);
    } else if (is.droppedFromBar) {
        // Buttons with an open menu reach this line when no highlight gradient applied. They look
        // like a slightly lighter toolbar.
        fill(Scaled(m_clrToolBarGradientDark, m_bIsStandardWinXPTheme ? 101 : 120),
             Scaled(m_clrToolBarGradientLight, 110));
    } else {
        CZavuVisualManagerXP::OnFillHighlightedItem(dc, rect, brush, button);
    }
}
