#include "uilib/themes/looks/2010/VisualManager2010.h"

#include <algorithm>

#include "uilib/themes/looks/2007/StyleReader.h"
#include "uilib/themes/looks/Fills.h"

IMPLEMENT_DYNCREATE(CZavuVisualManager2010, CZavuVisualManager2007)

CString CZavuVisualManager2010::GetStyleResourceName(int style) {
    constexpr LPCTSTR kNames[] = {u"BLUE_", u"SILVER_", u"BLACK_"};
    return CString(style >= 0 && style < std::ssize(kNames) ? kNames[style] : u"") + u"IDX_VAD_OFFICE2010_STYLE";
}

CZavuVisualManager2007::Edition CZavuVisualManager2010::GetEdition() const {
    return {2010, 30, GetStyleResourceName(m_Style)};
}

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
    m_ctrlRibbonBsBtnPush.CleanUp();
    m_imgRibbonBsBtnListIcon.Clear();
    m_imgRibbonBsSeparatorHorz.Clear();
    m_imgRibbonBsSeparatorVert.Clear();
    CZavuVisualManager2007::CleanUp();
}

BOOL CZavuVisualManager2010::ParseStyleXMLRibbon(const CString& text) {
    CZavuStyleReader ribbon(text);
    CZavuStyleReader backstage = ribbon.Part(u"BACKSTAGE");
    backstage.Strip(u"BUTTON_LIST_ICON", m_imgRibbonBsBtnListIcon, u"RB_BS_BTN_LIST_ICON");
    backstage.Strip(u"SEPARATOR_HORZ", m_imgRibbonBsSeparatorHorz, u"RB_BS_SEP_H");
    backstage.Strip(u"SEPARATOR_VERT", m_imgRibbonBsSeparatorVert, u"RB_BS_SEP_V");
    backstage.Skin(u"BUTTON_PUSH", m_ctrlRibbonBsBtnPush, u"RB_BS_BTN_PUSH");
    CZavuVisualManager2007::ParseStyleXMLRibbon(ribbon.GetBuffer());
    // Buttons have no text colours of their own here.
    m_textRibbonBtn = m_textToolBarBtn;
    return !text.IsEmpty();
}

CFont* CZavuVisualManager2010::GetRibbonButtonFont() {
    return &GlobalData().fontMedium;
}

void CZavuVisualManager2010::DrawMenuSeparatorLine(CDC* dc, CRect rect, BOOL horizontal) {
    if (!CanDraw(m_imgRibbonBsSeparatorHorz) || !horizontal) {
        return DrawSeparatorLine(dc, rect, horizontal);
    }
    FillSolid(dc, rect, m_clrSeparator2);
    rect.top += rect.Height() / 2 - 1;
    rect.bottom = rect.top + 1;
    TileSeparator(dc, rect);
}

void CZavuVisualManager2010::TileSeparator(CDC* dc, const CRect& line) const {
    using Align = CZavuToolBarImages::Align;
    const CSize tile = m_imgRibbonBsSeparatorHorz.GetImageSize();
    for (int x = line.left; x < line.right; x += tile.cx) {
        const CRect source(0, 0, std::min<int>(tile.cx, line.right - x), tile.cy);
        m_imgRibbonBsSeparatorHorz.DrawInRect(dc, CRect(x, line.top, line.right, line.bottom), 0, Align::Near,
                                              Align::Center, source);
    }
}
