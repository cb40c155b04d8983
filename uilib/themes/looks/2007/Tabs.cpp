// Tab windows.

#include "uilib/foundation/SavedDC.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/tabs/TabButton.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/TabShapes.h"

namespace {

// Picture numbers in a flat skin: 0 is the ground of the whole strip, 1 a tab at rest, and 2
// serves both the active tab and the one under the mouse.
enum FlatImage { kFlatStrip, kFlatInactive, kFlatLit };
/// The next one is the same under the mouse.
enum RaisedImage { kRaisedInactive = 0, kRaisedActive = 3 };

// Shaped tabs and bare labels have no use for the skin's pictures; the drawing methods below pass
// them to the 2003 look.
bool HasSkinnedTabs(const CZavuBaseTabWnd* tabWnd) {
    return !HasShapedTabs(tabWnd) && !tabWnd->IsLabelOnlyStyle();
}

}  // namespace

// The skin may be empty if the style brought none. `OnDrawTab` therefore asks `CanDraw` before it
// calls `DrawRaisedTab` or `DrawFlatTab`, which draw without asking.
const CZavuControlRenderer& CZavuVisualManager2007::GetTabSkin(const CZavuBaseTabWnd* tabWnd) const {
    return (tabWnd->IsFlatTab() ? m_tabFlat : m_tab3D).skin[HasTabsAtTop(tabWnd) ? 0 : 1];
}

void CZavuVisualManager2007::GetTabFrameColors(CZavuBaseTabWnd* tabWnd, COLORREF& darkColor, COLORREF& textColor,
                                               COLORREF& highlightColor, COLORREF& faceColor, COLORREF& darkShadowColor,
                                               COLORREF& lightColor, CBrush*& face, CBrush*& darkShadow) {
    // The earlier look fills in everything first, so each colour the style leaves at CLR_NONE
    // keeps a usable value. The two brushes stay as they come from here.
    CZavuVisualManager2003::GetTabFrameColors(tabWnd, darkColor, textColor, highlightColor, faceColor, darkShadowColor,
                                              lightColor, face, darkShadow);
    if (!CanDrawStyleImages() || tabWnd->m_bPropertySheetTab) {
        return;
    }
    const Tabs& tabs = tabWnd->IsFlatTab() ? m_tabFlat : m_tab3D;
    darkColor = ColorOr(tabs.dark, darkColor);
    textColor = ColorOr(tabs.black, textColor);
    highlightColor = ColorOr(tabs.highlight, highlightColor);
    faceColor = ColorOr(tabs.face, faceColor);
    darkShadowColor = ColorOr(tabs.darkShadow, darkShadowColor);
    lightColor = ColorOr(tabs.light, lightColor);
}

COLORREF CZavuVisualManager2007::GetTabTextColor(CZavuBaseTabWnd* tabWnd, int tab, BOOL active) {
    if (!CanDrawStyleImages() || tabWnd->m_bPropertySheetTab || tabWnd->IsLabelOnlyStyle()) {
        return CLR_NONE;
    }
    // A slanted tab, or one with a background colour of its own, takes no text colour from the
    // style. Only a colour set for the tab itself counts there, and without one the answer is
    // CLR_NONE, which callers have to replace.
    const bool hasOwnGround = tabWnd->IsSlantOverlapStyle() || tabWnd->GetTabBkColor(tab) != CLR_NONE;
    return ColorOr(tabWnd->GetTabTextColor(tab), hasOwnGround ? CLR_NONE
                                                 : active     ? m_clrTabTextActive
                                                              : m_clrTabTextInactive);
}

int CZavuVisualManager2007::GetTabStripStartOffset(CZavuBaseTabWnd* tabWnd) {
    if (!CanDraw(GetTabSkin(tabWnd)) || HasShapedTabs(tabWnd)) {
        return 0;
    }
    // Flat tabs 22 high start at 22 / 2 - 2 = 9. Raised ones start at half the right margin of the
    // skin, so a margin of 9 gives 4.
    return tabWnd->IsFlatTab() ? tabWnd->GetTabsHeight() / 2 - 2 : m_tab3D.skin[0].GetParams().m_rectSides.right / 2;
}

BOOL CZavuVisualManager2007::OnFillTabWindowBackground(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd) {
    // Has to come before the next test, which sends all remaining property sheets to the 2003
    // look.
    if (tabWnd->m_bPropertySheetTab && tabWnd->IsVisualManagerStyle() && !tabWnd->HasTabColors()) {
        // The border around a page has the ground of the dialog, not that of bars.
        return FillDialogTabs(dc, rect, tabWnd);
    }
    if (!CanDrawStyleImages() || tabWnd->m_bPropertySheetTab || HasShapedTabs(tabWnd)) {
        return CZavuVisualManager2003::OnFillTabWindowBackground(dc, rect, tabWnd);
    }
    if (!tabWnd->IsFlatTab()) {
        return FALSE;
    }
    dc->FillRect(&rect, &GlobalData().brWindow);
    // With `rect.top` at 0 and tabs 22 high, the line runs at y = 23.
    if (const int y = rect.top + tabWnd->GetTabsHeight() + 1; HasTabsAtTop(tabWnd)) {
        DrawLine(dc, {rect.left, y}, {rect.right, y}, m_tabFlat.black);
    }
    return TRUE;
}

void CZavuVisualManager2007::OnEraseTabsArea(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd) {
    if (!CanDraw(GetTabSkin(tabWnd)) || tabWnd->m_bPropertySheetTab || !HasSkinnedTabs(tabWnd)) {
        CZavuVisualManager2003::OnEraseTabsArea(dc, rect, tabWnd);
    } else if (tabWnd->IsFlatTab()) {
        GetTabSkin(tabWnd).Draw(dc, rect, kFlatStrip);
    } else if (HasTabsAtTop(tabWnd)) {
        // The two colours change places for a strip at the bottom, which makes its gradient the
        // mirror image of this one.
        FillUpwards(dc, rect, m_clrBarGradientLight, m_clrBarGradientDark);
    } else {
        FillUpwards(dc, rect, m_clrBarGradientDark, m_clrBarGradientLight);
    }
}

void CZavuVisualManager2007::OnDrawTab(CDC* dc, CRect rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd) {
    if (!CanDraw(GetTabSkin(tabWnd)) || !HasSkinnedTabs(tabWnd)) {
        return CZavuVisualManager2003::OnDrawTab(dc, rect, tab, active, tabWnd);
    }
    const bool isHot = tab == tabWnd->GetHighlightedTab();
    const Tabs& tabs = tabWnd->IsFlatTab() ? m_tabFlat : m_tab3D;
    // Being active outranks being under the mouse. The next line puts a colour set for the tab
    // itself above this one, and the bar's text colour below it for styles that give none.
    COLORREF textColor = active ? tabs.textActive : isHot ? tabs.textHighlighted : tabs.textInactive;
    textColor = ColorOr(tabWnd->GetTabTextColor(tab), ColorOr(textColor, GlobalData().clrBarText));
    if (tabWnd->IsFlatTab()) {
        // The label gets only the part left of the slanted edge, whereas a raised tab keeps its
        // full rectangle for it.
        rect = DrawFlatTab(dc, rect, active, isHot, tabWnd);
    } else {
        DrawRaisedTab(dc, rect, active, isHot, tabWnd);
        // On a property sheet the button text colour replaces even a colour set for the tab.
        textColor = tabWnd->m_bPropertySheetTab ? GlobalData().clrBtnText : textColor;
    }
    const COLORREF former = dc->SetTextColor(textColor);
    OnDrawTabContent(dc, rect, tab, active, tabWnd, textColor);
    dc->SetTextColor(former);
}

void CZavuVisualManager2007::DrawRaisedTab(CDC* dc, CRect rect, BOOL active, bool isHot,
                                           const CZavuBaseTabWnd* tabWnd) const {
    // It reaches over the line between the strip and the page, which the active one opens.
    HasTabsAtTop(tabWnd) ? ++rect.bottom : --rect.top;
    // Gives 0 or 1 for an inactive tab and 3 or 4 for an active one, the higher number under the
    // mouse. `rect` is a copy, so the added row of pixels does not shift the label that
    // `OnDrawTab` places.
    GetTabSkin(tabWnd).Draw(dc, rect, (active ? kRaisedActive : kRaisedInactive) + (isHot ? 1 : 0));
}

/// Answers the room for its label.
CRect CZavuVisualManager2007::DrawFlatTab(CDC* dc, CRect rect, BOOL active, bool isHot,
                                          const CZavuBaseTabWnd* tabWnd) const {
    const auto [left, top, right, bottom] = static_cast<RECT>(rect);
    // As wide as the tab is high, so the slanted edge runs at 45 degrees.
    const int slope = rect.Height();
    const int image = active || isHot ? kFlatLit : kFlatInactive;
    // The comparison turns any non-zero BOOL into index 1. A tab that is merely under the mouse
    // gets the lit picture but keeps the lines of an inactive one.
    const COLORREF outer = m_clrTabFlatOuter[active != FALSE];
    const COLORREF inner = m_clrTabFlatInner[active != FALSE];
    const auto drawSkin = [&](std::array<CPoint, 4> shape) {
        // Confines the clipping to this picture; the slanted lines are drawn after the lambda has
        // returned, without it.
        const CZavuSavedDC saved(dc);
        ClipToPolygon(dc, shape);
        GetTabSkin(tabWnd).Draw(dc, rect, image);
    };
    if (HasTabsAtTop(tabWnd)) {
        // For a tab from (0, 0) to (100, 20) the corners are (0, 21), (0, 0), (81, 0) and (101,
        // 21). The extra pixel is there because a GDI region leaves out its right and bottom
        // edges. The outer line then runs from (80, 0) to (100, 20), with the inner one just
        // inside it.
        drawSkin({{{left, bottom + 1}, {left, top}, {right - slope + 1, top}, {right + 1, bottom + 1}}});
        DrawLine(dc, {right - slope, top}, {right, bottom}, outer);
        DrawLine(dc, {right - slope, top + 1}, {right - 1, bottom}, inner);
    } else {
        // Here the slant leans the other way: the same tab is widest at the top and its lower
        // right corner is at (80, 20).
        drawSkin({{{left, bottom}, {left, top}, {right, top}, {right - slope, bottom}}});
        DrawLine(dc, {right - 1, top}, {right - slope - 1, bottom}, outer);
        DrawLine(dc, {right - 2, top}, {right - slope - 1, bottom - 1}, inner);
    }
    // The label may reach halfway into the slope: a right edge of 100 and a height of 20 give 90,
    // less the margin taken off next.
    rect.right -= slope / 2;
    rect.DeflateRect(GlobalData().Scale(2), 0);
    return rect;
}

void CZavuVisualManager2007::OnFillTab(CDC* dc, CRect rect, CBrush* brush, int tab, BOOL active,
                                       CZavuBaseTabWnd* tabWnd) {
    if (!CanDraw(GetTabSkin(tabWnd)) || tabWnd->m_bPropertySheetTab || tabWnd->IsFlatTab() || !HasSkinnedTabs(tabWnd)) {
        return CZavuVisualManager2003::OnFillTab(dc, rect, brush, tab, active, tabWnd);
    }
    // Old styles have no picture for an inactive tab.
    const int image = (active ? kRaisedActive : kRaisedInactive) + (tab == tabWnd->GetHighlightedTab() ? 1 : 0) -
                      (IsOldStyleType() ? 1 : 0);
    // An inactive tab of an old style comes to 0 + 0 - 1 = -1 and is left unpainted. Under the
    // mouse it gets picture 0, and an active tab 2 or 3.
    if (image >= 0) {
        GetTabSkin(tabWnd).Draw(dc, rect, image);
    }
}

// ---- the buttons on and beside the tabs ----

void CZavuVisualManager2007::OnFillTabButton(CDC* dc, CRect rect, CZavuTabButton* tabButton, CZavuBaseTabWnd* tabWnd) {
    // The order of these tests matters: each pointer is checked before anything is read through
    // it, and a null one goes on to the 2003 look.
    if (!tabWnd || !CanDraw(m_ctrlToolBarBtn) || tabWnd->m_bPropertySheetTab || tabWnd->IsFlatTab() ||
        HasShapedTabs(tabWnd) || !tabButton || !tabButton->IsHighlighted()) {
        return CZavuVisualManager2003::OnFillTabButton(dc, rect, tabButton, tabWnd);
    }
    FillStripUnderButton(dc, rect, tabButton, tabWnd);
    // Buttons that are not lit have left above, so the state is either hot (1) or pressed (2).
    m_ctrlToolBarBtn.Draw(dc, rect, SkinStateOf(false, tabButton->IsPushed(), true));
}

void CZavuVisualManager2007::OnDrawTabButtonBorder(CDC* dc, CRect& rect, CZavuTabButton* tabButton, UINT itemState,
                                                   CZavuBaseTabWnd* tabWnd) {
    if (!CanDrawStyleImages()) {
        CZavuVisualManager2003::OnDrawTabButtonBorder(dc, rect, tabButton, itemState, tabWnd);
    } else if (IsLit(tabButton)) {
        Outline(dc, rect, GlobalData().clrBarDkShadow);
    }
}

void CZavuVisualManager2007::OnDrawTabButton(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd, int glyph, BOOL highlighted,
                                             BOOL pressed, BOOL disabled) {
    if (!CanDrawStyleImages()) {
        // Falls back to the XP look, not to the 2003 one as the other methods here do.
        return CZavuVisualManagerXP::OnDrawTabButton(dc, rect, tabWnd, glyph, highlighted, pressed, disabled);
    }
    if (highlighted) {
        DrawHighlight(dc, rect, HighlightBrush(pressed));
        CZavuMenuImages::DrawCentered(dc, glyph, rect);
    } else if (tabWnd->IsLabelOnlyStyle()) {
        DrawGlyphOn(dc, CZavuMenuImages::kClose, rect, GlobalData().clrBarFace);
    } else {
        // Relies on `m_nDrawingTab` holding the tab that carries this button; it is only read
        // here.
        const bool isActive = m_nDrawingTab == tabWnd->GetActiveTab();
        const COLORREF flat = isActive ? m_tabFlat.textActive : m_tabFlat.textInactive;
        const COLORREF text = tabWnd->IsFlatTab() ? flat : GetTabTextColor(tabWnd, m_nDrawingTab, isActive);
        // Treats the text colour as if it were a ground: when black is the colour to write on it,
        // the text itself is light, and the glyph is drawn light to match.
        const bool isLight = TextColorOn(ColorOr(text, GlobalData().clrBarText)) == kBlackColor;
        CZavuMenuImages::DrawCentered(dc, glyph, rect, isLight ? CZavuMenuImages::kLightGray : CZavuMenuImages::kBlack);
    }
}
