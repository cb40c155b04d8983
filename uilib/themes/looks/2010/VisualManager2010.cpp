/*
 * Loads the skins and images that the 2010 look adds to the 2007 look, and draws its menu
 * separators. The static methods choose the style and the module. The parsing overrides fill the
 * members inherited from CZavuStyleItems2010, and two of the three Read methods then pass their
 * reader on to the 2007 class. CleanUp empties those members again, and DrawMenuSeparatorLine
 * turns to DrawSeparatorLine when the separator image can't be drawn.
 */
#include "uilib/themes/looks/2010/VisualManager2010.h"

#include <algorithm>

#include "uilib/themes/looks/2007/StyleReader.h"
#include "uilib/themes/looks/Fills.h"

IMPLEMENT_DYNCREATE(CZavuVisualManager2010, CZavuVisualManager2007)

CString CZavuVisualManager2010::GetStyleResourceName(int style) {
    // The order must match the Style enum, since the style is the index: 2 gives
    // BLACK_IDX_VAD_OFFICE2010_STYLE. The range check keeps other values from reading outside the
    // array.
    constexpr LPCTSTR kNames[] = {u"BLUE_", u"SILVER_", u"BLACK_"};
    return CString(style >= 0 && style < std::ssize(kNames) ? kNames[style] : u"") + u"IDX_VAD_OFFICE2010_STYLE";
}

CZavuVisualManager2007::Edition CZavuVisualManager2010::GetEdition() const {
    return {2010, 30, GetStyleResourceName(m_Style)};
}

// The path is ignored. The name is built from the requested style, as m_Style still holds the
// former choice when the arguments are evaluated.
BOOL CZavuVisualManager2010::SetStyle(int style, LPCTSTR) {
    return ChooseStyle(2010, m_Style, style, GetStyleResourceName(style));
}

void CZavuVisualManager2010::SetResourceHandle(HINSTANCE module) {
    ChooseModule(RUNTIME_CLASS(CZavuVisualManager2010), module);
}

void CZavuVisualManager2010::FreeStyleResources() {
    CZavuVisualManager2007::FreeStyleResources();
    m_Style = StyleSilver;
}

void CZavuVisualManager2010::OnUpdateSystemColors() {
    CZavuVisualManager2007::OnUpdateSystemColors();
    if (m_bLoaded) {
        Renew(m_brBarLight, m_clrToolBarGradientLight);
        m_clrBarShadow = GlobalData().clrBarShadow;
    }
}

void CZavuVisualManager2010::CleanUp() {
    // The cast limits the assignment to the CZavuStyleItems2010 part of the object. A member added
    // to that struct is thereby reset too, with no change here.
    static_cast<CZavuStyleItems2010&>(*this) = {};
    CZavuVisualManager2007::CleanUp();
}

BOOL CZavuVisualManager2010::ParseStyleXMLRibbon(const CString& text) {
    CZavuStyleReader ribbon(text);
    CZavuStyleReader backstage = ribbon.Part(u"BACKSTAGE");
    backstage.Skin(u"PANEL_BACK", m_ctrlRibbonBsPanelBack, u"RB_BS_PNL_BACK");
    backstage.Skin(u"BUTTON_NORMAL", m_ctrlRibbonBsBtnNormal, u"RB_BS_BTN_NORMAL");
    backstage.Skin(u"BUTTON_VIEW", m_ctrlRibbonBsBtnView, u"RB_BS_BTN_VIEW");
    backstage.Strip(u"BUTTON_VIEW_ICON", m_imgRibbonBsBtnViewIcon, u"RB_BS_BTN_VIEW_ICON");
    backstage.Strip(u"BUTTON_LIST_ICON", m_imgRibbonBsBtnListIcon, u"RB_BS_BTN_LIST_ICON");
    backstage.Strip(u"SEPARATOR_HORZ", m_imgRibbonBsSeparatorHorz, u"RB_BS_SEP_H");
    backstage.Strip(u"SEPARATOR_VERT", m_imgRibbonBsSeparatorVert, u"RB_BS_SEP_V");
    backstage.Skin(u"BUTTON_PUSH", m_ctrlRibbonBsBtnPush, u"RB_BS_BTN_PUSH");
    backstage.Texts(m_textRibbonBs);
    // Non-empty text counts as success even if the base class answers FALSE. Its call stands first
    // in the || so that it runs in either case.
    return CZavuVisualManager2007::ParseStyleXMLRibbon(ribbon.GetBuffer()) || !text.IsEmpty();
}

void CZavuVisualManager2010::ReadRibbonPanelBack(CZavuStyleReader back) {
    back.Skin(u"FULL", m_ctrlRibbonPanelBack, u"RB_PNL_BACK");
}

void CZavuVisualManager2010::ReadRibbonButtons(CZavuStyleReader buttons) {
    buttons.Strip(u"BUTTON_MINIMIZE_ICON", m_imgRibbonBtnMinimize, u"RB_BTN_MINIMIZE_ICON");
    buttons.Skin(u"BUTTON_GROUP_SEPARATOR", m_ctrlRibbonBtnGroupSeparator, u"RB_BTN_GRP_SEPARATOR");
    // Must come before the assignment below, which replaces anything the base class stored in
    // m_textRibbonBtn.
    CZavuVisualManager2007::ReadRibbonButtons(buttons);
    // Buttons have no text colours of their own here.
    m_textRibbonBtn = m_textToolBarBtn;
}

void CZavuVisualManager2010::ReadRibbonContextCategory(CZavuStyleReader category) {
    using Context = CZavuStyleItems2010::ContextCategoryStyle;
    CZavuStyleReader tab(category);
    tab.Part(u"TAB").ContextSkins(u"GLOW", m_ctxtCategory2010, &Context::ctrlTabGlow, u"CAT_TAB_GLOW");
    category.ContextSkins(u"SEPARATOR", m_ctxtCategory2010, &Context::ctrlSeparator, u"CAT_SEPARATOR");
    category.ContextSkins(u"PANEL", m_ctxtCategory2010, &Context::ctrlPanelBack, u"CAT_PANEL");
    CZavuVisualManager2007::ReadRibbonContextCategory(category);
}

CFont* CZavuVisualManager2010::GetRibbonButtonFont() {
    return &GlobalData().fontMedium;
}

void CZavuVisualManager2010::DrawMenuSeparatorLine(CDC* dc, CRect rect, BOOL horizontal) {
    if (!CanDraw(m_imgRibbonBsSeparatorHorz) || !horizontal) {
        return DrawSeparatorLine(dc, rect, horizontal);
    }
    FillSolid(dc, rect, m_clrSeparator2);
    // Narrows the filled area to one pixel row near its middle: with top 10 and bottom 14, the
    // line runs from 11 to 12.
    rect.top += rect.Height() / 2 - 1;
    rect.bottom = rect.top + 1;
    TileSeparator(dc, rect);
}

void CZavuVisualManager2010::TileSeparator(CDC* dc, const CRect& line) const {
    using Align = CZavuToolBarImages::Align;
    const CSize tile = m_imgRibbonBsSeparatorHorz.GetImageSize();
    for (int x = line.left; x < line.right; x += tile.cx) {
        // The last tile is cut to the room left: a tile 10 wide on a line from 0 to 25 is drawn at
        // 0, 10 and 20, with source widths 10, 10 and 5. The tile's width must be above zero, or x
        // would not advance.
        const CRect source(0, 0, std::min<int>(tile.cx, line.right - x), tile.cy);
        m_imgRibbonBsSeparatorHorz.DrawInRect(dc, CRect(x, line.top, line.right, line.bottom), 0, Align::Near,
                                              Align::Center, source);
    }
}
