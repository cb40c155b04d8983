/*
 * Decides which module and document the 2007 look draws from, loads that document, and clears what
 * an earlier one left behind. A choice runs from SetStyle through ChooseStyle and ChooseModule to
 * OnUpdateSystemColors, which cleans up, lets the 2003 look refresh and then reads the document.
 * The style number, module and picture prefix are static and outlive a single look, while the
 * loaded colours, brushes and pens belong to the instance. Several drawing methods test
 * CanDrawStyleImages first and hand over to the 2003 look when it fails.
 */
#include "uilib/themes/looks/2007/VisualManager2007.h"

#include "platform/base/resources/Resource.h"
#include "uilib/foundation/images/TagManager.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"

namespace {

constexpr LPCTSTR kDocumentKind = u"STYLE_XML";

/// The first module that has the document; null when none has.
HINSTANCE FindModuleOf(const CString& name) {
    // AfxFindResourceHandle answers the current resource module even when no module has the
    // resource, so FindResource must confirm the find before the handle counts.
    const HINSTANCE module = AfxFindResourceHandle(name, kDocumentKind);
    return ::FindResource(module, name, kDocumentKind) ? module : nullptr;
}

}  // namespace

IMPLEMENT_DYNCREATE(CZavuVisualManager2007, CZavuVisualManager2003)

CZavuVisualManager2007::~CZavuVisualManager2007() {
    ForgetModule();
    RestoreGlobalColors();
}

// ---- choosing a style ----

CString CZavuVisualManager2007::GetStyleResourceName(int style) {
    // Style 1 gives "BLACK_IDX_VAD_OFFICE2007_STYLE"; a number outside 0 to 3, such as 4 or -1,
    // gives the name without a prefix.
    constexpr LPCTSTR kNames[] = {u"BLUE_", u"BLACK_", u"AQUA_", u"SILVER_"};
    return CString(style >= 0 && style < std::ssize(kNames) ? kNames[style] : u"") + u"IDX_VAD_OFFICE2007_STYLE";
}

CZavuVisualManager2007::Edition CZavuVisualManager2007::GetEdition() const {
    return {2007, kUsualStyleType, GetStyleResourceName(m_Style)};
}

BOOL CZavuVisualManager2007::SetStyle(int style, LPCTSTR) {
    return ChooseStyle(2007, m_Style, style, GetStyleResourceName(style));
}

BOOL CZavuVisualManager2007::ChooseStyle(int number, int& chosen, int style, const CString& resourceName) {
    auto* const look = dynamic_cast<CZavuVisualManager2007*>(GetInstance());
    // With another look or edition current, or this style already in place, only the number is
    // stored. TRUE then does not prove that the document exists, since nothing was searched.
    if (!look || look->GetEdition().number != number || (style == chosen && m_hinstStyleResources)) {
        chosen = style;
        return TRUE;
    }
    const HINSTANCE module = FindModuleOf(resourceName);
    if (!module) {
        return FALSE;
    }
    // Without this, going from blue to black within one module would hand ChooseModule the handle
    // it already holds, and nothing would be loaded. The number must also change first, because
    // loading reads it through GetEdition.
    ForgetModule();
    chosen = style;
    SetResourceHandle(module);
    return TRUE;
}

void CZavuVisualManager2007::SetResourceHandle(HINSTANCE module) {
    ChooseModule(RUNTIME_CLASS(CZavuVisualManager2007), module);
}

void CZavuVisualManager2007::ChooseModule(const CRuntimeClass* look, HINSTANCE module) {
    if (std::exchange(m_hinstStyleResources, module) != module && GetInstance()->IsKindOf(look)) {
        GetInstance()->OnUpdateSystemColors();
    }
}

void CZavuVisualManager2007::FreeStyleResources() {
    ForgetModule();
    m_Style = StyleBlue;
}

void CZavuVisualManager2007::ForgetModule() {
    m_hinstStyleResources = nullptr;
    m_strImagePrefix.Empty();
}

// ---- loading it ----

BOOL CZavuVisualManager2007::CanDrawStyleImages() const {
    return m_bLoaded && GlobalData().HasFullColors();
}

void CZavuVisualManager2007::RestoreGlobalColors() {
    GlobalData().UpdateSysColors();
    for (int colorSet = CZavuMenuImages::kBlack; colorSet <= CZavuMenuImages::kSecondBlack; ++colorSet) {
        CZavuMenuImages::CreateColorSet(colorSet, CLR_NONE);
    }
}

void CZavuVisualManager2007::OnUpdateSystemColors() {
    // What the last document wrote there must not show through the gaps of the next.
    if (m_bLoaded) {
        RestoreGlobalColors();
    }
    // CleanUp clears m_bLoaded, so the test above has to come first. With few colours the flag
    // then stays FALSE and the 2003 look draws.
    CleanUp();
    CZavuVisualManager2003::OnUpdateSystemColors();
    if (GlobalData().HasFullColors()) {
        m_nMenuBorderSize = 1;
        LoadStyle();
    }
}

BOOL CZavuVisualManager2007::LoadStyleXML(CZavuTagManager& document) {
    return document.LoadFromResource(GetEdition().resourceName, kDocumentKind);
}

void CZavuVisualManager2007::LoadStyle() {
    const Edition edition = GetEdition();
    if (!m_hinstStyleResources) {
        m_hinstStyleResources = FindModuleOf(edition.resourceName);
    }
    const HINSTANCE former = AfxGetResourceHandle();
    // Lookups during parsing start from this module. The former one is put back below, so no
    // return may be added in between.
    AfxSetResourceHandle(m_hinstStyleResources ? m_hinstStyleResources : former);
    CZavuTagManager::SetRecolorPair(m_clrRecolorBase, m_clrRecolorTarget);

    CZavuTagManager document;
    if (CString style; LoadStyleXML(document) && document.ExcludeTag(u"STYLE", style)) {
        m_nStyleType = edition.usualType;
        document.SetBuffer(style);
        m_bLoaded = ParseStyleXML(document);
    }

    // The pair is set for the whole class and would otherwise recolour documents that others read
    // later.
    CZavuTagManager::SetRecolorPair(CLR_NONE, CLR_NONE);
    AfxSetResourceHandle(former);
}

void CZavuVisualManager2007::CleanUp() {
    // Assigning an empty value resets the inherited style items as a whole; the fields below lie
    // outside that base and need their own reset.
    static_cast<CZavuStyleItems2007&>(*this) = {};
    for (CGdiObject* object : std::initializer_list<CGdiObject*>{
             &m_fontCaption, &m_brMainClientArea, &m_brDlgBackground, &m_brMenuGroupBackground, &m_brBarLight,
             &m_penSeparator2, &m_penBottomLineLight}) {
        // A CGdiObject has to let go of its old handle before a Create call can attach a new one.
        object->DeleteObject();
    }
    const CZavuGlobalData& data = GlobalData();
    m_clrCaptionBarText = m_clrCaptionBarTextMessage = data.clrWindow;
    m_clrPlannerNcArea = data.clrBtnFace;
    m_clrPlannerNcLine = data.clrBtnShadow;
    m_clrPlannerNcText = data.clrBtnText;
    m_clrGridHeaderSeparator = data.clrBarShadow;
    m_textMenu = m_textToolBarBtn = m_textMenuBarBtn = {data.clrBarText, data.clrBarText, data.clrGrayedText};
    m_mapWindowActivation.clear();
    m_bLoaded = FALSE;
}

// ---- what all families use ----

int CZavuVisualManager2007::GetSmartDockingTheme() {
    return GlobalData().HasFullColors() && GlobalData().HasLayeredWindows() ? 2 : 1;
}

COLORREF CZavuVisualManager2007::GetDisabledTextColor() {
    return CanDrawStyleImages() ? m_textToolBarBtn.disabled : CZavuVisualManager2003::GetDisabledTextColor();
}

BOOL CZavuVisualManager2007::GetToolTipParams(ToolTipParams& params, UINT type) {
    if (!CanDrawStyleImages() || !m_bToolTipParams) {
        return CZavuVisualManager2003::GetToolTipParams(params, type);
    }
    params = m_paramsToolTip;
    return TRUE;
}

void CZavuVisualManager2007::OnFillHighlightedItem(CDC* dc, CRect rect, CBrush* brush, CZavuToolbarButton* button) {
    const ToolButtonFacts is = FactsOf(button);
    Shades shades;
    // The brush is told by its address, not by its colour, so an equal copy would not be
    // recognised.
    if (brush == &m_brHighlight) {
        shades = {m_clrHighlightGradientDark, m_clrHighlightGradientLight};
    } else if (brush == &m_brHighlightChecked) {
        shades = {m_clrHighlightCheckedGradientDark, m_clrHighlightCheckedGradientLight};
    } else if (brush == &m_brHighlightDn || (is.chevron && is.droppedFromBar)) {
        shades = {m_clrHighlightDnGradientDark, m_clrHighlightDnGradientLight};
    }
    if (!CanDrawStyleImages() || shades.start == CLR_NONE || shades.finish == CLR_NONE) {
        return CZavuVisualManager2003::OnFillHighlightedItem(dc, rect, brush, button);
    }
    CZavuDrawManager(*dc).FillGradient(rect, shades.start, shades.finish, is.horizontal);
}

void CZavuVisualManager2007::DrawSeparatorWithPens(CDC* dc, CRect rect, CPen& first, CPen& second, BOOL horizontal) {
    // For left 10 and width 6, x is 12, so the two lines fill columns 12 and 13 around the middle.
    const int x = rect.left + rect.Width() / 2 - 1;
    const int y = rect.top + rect.Height() / 2 - 1;
    const CPoint from = horizontal ? CPoint(rect.left, y) : CPoint(x, rect.top);
    const CPoint to = horizontal ? CPoint(rect.right, y) : CPoint(x, rect.bottom);
    const CSize beside = horizontal ? CSize(0, 1) : CSize(1, 0);
    DrawLine(dc, from, to, ColorOf(first));
    DrawLine(dc, from + beside, to + beside, ColorOf(second));
}

void CZavuVisualManager2007::DrawSeparatorLine(CDC* dc, CRect rect, BOOL horizontal) {
    DrawSeparatorWithPens(dc, rect, m_penSeparator, m_penSeparator2, horizontal);
}

void CZavuVisualManager2007::DrawRow(CDC* dc, const CZavuToolBarImages& images, const CRect& rect, int row) {
    using Align = CZavuToolBarImages::Align;
    const CSize size = images.GetImageSize();
    const CSize whole = images.GetPicture(0).GetSize();
    // Tests by proportion whether the row's middle lies within the picture, so a picture at
    // another scale works too. With states of 16 by 15 and a picture of 32 by 90, row 2 gives 1200
    // < 1440 and is there; row 3 gives 1680, so row 0 is drawn instead.
    const bool isThere = (row + 0.5) * size.cy * whole.cx < 1.0 * whole.cy * size.cx;
    const int top = isThere ? row * size.cy : 0;
    images.DrawInRect(dc, rect, 0, Align::Center, Align::Center, CRect(CPoint(0, top), size));
}
