// The ribbon.

#include "uilib/ribbon/bar/RibbonStatusBar.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/menu/RecentFileButton.h"
#include "uilib/ribbon/panels/RibbonCategoryScroll.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/RibbonFacts.h"
#include "uilib/themes/looks/xp/VisualManagerXP.h"

namespace {

/// What is painted of a button. In a row of a toolbar that is a pixel less all round.
struct PaintedParts {
    // Only a CZavuRibbonButton has a command and a menu part. For any other element just `whole`
    // has meaning, and the two parts must not be painted.
    explicit PaintedParts(const CZavuBaseRibbonElement& element) : whole(element.rect) {
        if (const auto* const button = dynamic_cast<const CZavuRibbonButton*>(&element)) {
            command = button->rectCommand;
            menu = button->rectMenu;
        }
        // The halves keep the edge at which they meet side by side, so no gap opens between them.
        // With the command at x 0 to 28 and the menu at 28 to 40, they become 1 to 28 and 28 to
        // 39, and together fill `whole`, which is 1 to 39.
        if (element.bToolbarRow) {
            whole.DeflateRect(1, 1);
            command.DeflateRect(1, 1, 0, 1);
            menu.DeflateRect(0, 1, 1, 1);
        }
    }

    CRect whole;
    CRect command{0, 0, 0, 0};
    CRect menu{0, 0, 0, 0};
};

}  // namespace

// ---- categories and panels ----

void CZavuVisualManagerXP::OnDrawRibbonCategoryScroll(CDC* dc, CZavuRibbonCategoryScroll* scrollArrow) {
    CRect rect = scrollArrow->rect;
    // The copy loses its last row before anything is drawn, so that fill, glyph and frame agree on
    // one area.
    --rect.bottom;
    OnFillHighlightedItem(dc, rect, scrollArrow->IsHighlighted() ? &m_brHighlight : &GlobalData().brBarFace, nullptr);
    CZavuMenuImages::DrawCentered(dc, ScrollGlyph(*dc, scrollArrow->bIsLeft), rect);
    Outline(dc, rect, GlobalData().clrBarShadow);
}

// Returns the colour for the panel's text. That is the bar's text colour unless the panel is
// collapsed and its button has the focus, for then the panel is filled with a highlight and the
// text must suit that. The focus is asked first, so a panel that is also highlighted gets the fill
// alone.
COLORREF CZavuVisualManagerXP::OnDrawRibbonPanel(CDC* dc, CZavuRibbonPanel* panel, CRect panelRect, CRect) {
    constexpr int kLight = 105;
    const CZavuGlobalData& data = GlobalData();
    COLORREF textColor = data.clrBarText;
    if (const CZavuRibbonButton& button = panel->collapsedButton; panel->IsCollapsed() && button.IsFocused()) {
        OnFillHighlightedItem(dc, panelRect, HighlightBrush(button.IsDroppedDown()), nullptr);
        textColor = TextColorOn(HighlightColor(button.IsDroppedDown()));
    } else if (panel->IsHighlighted()) {
        CZavuDrawManager(*dc).HighlightRect(panelRect, kLight);
    }
    Outline(dc, panelRect, data.clrBarHilite);
    // Subtracting a size moves the rectangle and does not shrink it: (10, 10, 60, 80) becomes (9,
    // 9, 59, 79). Drawn second, the dark frame wins where the two cross and the light one shows
    // beside it.
    Outline(dc, panelRect - CSize(1, 1), data.clrBarShadow);
    return textColor;
}

void CZavuVisualManagerXP::OnDrawRibbonSeparatorEx(CDC* dc, CZavuRibbonSeparator*, CRect rect) {
    const int x = (rect.left + rect.right) / 2;
    DrawLine(dc, {x, rect.top}, {x, rect.bottom - 1}, m_clrSeparator);
}

void CZavuVisualManagerXP::OnFillRibbonMainPanel(CDC* dc, CZavuRibbonMainPanel*, CRect rect) {
    dc->FillRect(&rect, &m_brMenuLight);
}

void CZavuVisualManagerXP::OnDrawRibbonMainPanelRecentFrame(CDC* dc, CZavuRibbonMainPanel*, CRect rect) {
    // The ground goes first, as it would cover the line at the left edge.
    dc->FillRect(&rect, &m_brBarBkgnd);
    DrawLine(dc, rect.TopLeft(), {rect.left, rect.bottom}, GlobalData().clrBarShadow);
}

// ---- buttons ----

COLORREF CZavuVisualManagerXP::OnFillRibbonButton(CDC* dc, CZavuBaseRibbonElement* element) {
    const RibbonButtonFacts is = FactsOf(*element);
    CZavuDrawManager draw(*dc);
    // Edits are dealt with before the test for the resting state, because their box is filled and
    // outlined at rest too.
    if (const auto* const edit = dynamic_cast<const CZavuRibbonEdit*>(element)) {
        CRect box = edit->rectCommand;
        box.right += edit->bToolbarRow ? 1 : 0;
        FillSolid(dc, box, GetRibbonEditBackgroundColor(edit->pWndEdit.get(), is.isHot, FALSE, element->IsDisabled()));
        Outline(dc, GetEditBox(*edit), GlobalData().clrBarShadow);
        return CLR_NONE;
    }
    // At rest nothing is filled. Only on a status bar is there a text colour to give, namely that
    // of the bar.
    if (!is.isChecked && !is.isHot) {
        return element->bOnStatusBar
                   ? GetRibbonBarTextColor(dynamic_cast<CZavuRibbonStatusBar*>(element->pRibbonBar.Get()))
                   : CLR_NONE;
    }
    // A checked item of a menu shows no ground until the mouse is on it.
    if (is.isMenuItem && !is.isHot) {
        return CLR_NONE;
    }
    const PaintedParts parts(*element);
    // Both halves of a hot split button are filled, but only the half under the mouse can take the
    // pressed brush. With the mouse down on the menu half, that half gets m_brHighlightDn, and the
    // command half gets m_brHighlight with HighlightRect over it.
    if (is.isSplit && is.isHot) {
        for (const auto& [rect, isLit] :
             {std::pair(parts.command, is.isCommandHot), std::pair(parts.menu, is.isMenuHot)}) {
            OnFillHighlightedItem(dc, rect, HighlightBrush(isLit && is.isPressed), nullptr);
            if (!isLit) {
                draw.HighlightRect(rect);
            }
        }
        return TextOnHighlight(m_clrHighlight);
    }
    // An unchecked button or a menu item goes by whether it is pressed. A checked button looks
    // pressed while it is hot, and has the checked brush otherwise.
    CBrush* const brush = !is.isChecked || is.isMenuItem ? HighlightBrush(is.isPressed)
                          : is.isHot                     ? &m_brHighlightDn
                                                         : &m_brHighlightChecked;
    // A split button that comes this far is checked and not hot, since the hot ones have returned
    // above. So only its command half shows the check.
    OnFillHighlightedItem(dc, is.isSplit ? parts.command : parts.whole, brush, nullptr);
    // The colour is read back from the brush, so that the text follows whichever of the three was
    // used.
    return TextOnHighlight(ColorOf(*brush));
}

void CZavuVisualManagerXP::OnDrawRibbonButtonBorder(CDC* dc, CZavuBaseRibbonElement* element) {
    const RibbonButtonFacts is = FactsOf(*element);
    const auto* const button = dynamic_cast<const CZavuRibbonButton*>(element);
    // An edit has its outline from OnFillRibbonButton already. In menu mode a check alone earns no
    // frame, except for the command of the page that is shown. The default button of a panel has
    // none either, unless it is a quick access copy or a search result.
    if (dynamic_cast<const CZavuRibbonEdit*>(element) ||
        (!is.isHot && (!is.isChecked || (element->IsMenuMode() && !IsCommandOfShownPage(*element)))) ||
        (button && button->IsDefaultPanelButton() && !element->bQuickAccessCopy && !element->bSearchResult)) {
        return;
    }
    const PaintedParts parts(*element);
    Outline(dc, parts.whole, m_clrHighlightBorder);
    if (is.isSplit) {
        // The line between the halves starts at the menu's top left corner. It runs along the top
        // if the menu is below, and down the left side otherwise: for a menu part of (28, 1, 39,
        // 21), from (28, 1) to (28, 20).
        const CPoint end = button->bMenuOnBottom ? CPoint(parts.menu.right, parts.menu.top)
                                                 : CPoint(parts.menu.left, parts.menu.bottom - 1);
        DrawLine(dc, parts.menu.TopLeft(), end, m_clrHighlightBorder);
    }
}

// The command area or the focus lights the whole row. The menu area lights only its own rectangle,
// so the text stays on the plain ground and CLR_NONE is returned. `darkPin` is set on all paths.
COLORREF CZavuVisualManagerXP::OnFillRecentFileButton(CDC* dc, CZavuRecentFileButton* button, BOOL& darkPin) {
    darkPin = TRUE;
    if (button->IsCommandAreaHighlighted() || button->IsFocused()) {
        OnFillHighlightedItem(dc, button->rect, &m_brHighlight, nullptr);
        return TextOnHighlight(m_clrHighlight);
    }
    if (button->IsMenuAreaHighlighted()) {
        OnFillHighlightedItem(dc, button->rectMenu, &m_brHighlight, nullptr);
    }
    return CLR_NONE;
}

// Asks the same questions in the same order as OnFillRecentFileButton. A change to one has to be
// made in the other, or frame and fill part company.
void CZavuVisualManagerXP::OnDrawRecentFileButtonBorder(CDC* dc, CZavuRecentFileButton* button) {
    if (button->IsCommandAreaHighlighted() || button->IsFocused()) {
        Outline(dc, button->rect, m_clrHighlightBorder);
    } else if (button->IsMenuAreaHighlighted()) {
        Outline(dc, button->rectMenu, m_clrHighlightBorder);
    }
}

void CZavuVisualManagerXP::OnFillRibbonMenuArrow(CDC* dc, CZavuBaseRibbonElement*, CRect rect) {
    DrawHighlight(dc, rect, &m_brHighlight);
}

COLORREF CZavuVisualManagerXP::OnDrawRibbonElementFrame(CDC* dc, CZavuRibbonStatusBar*,
                                                        CZavuBaseRibbonElement* element) {
    const CRect& rect = element->rect;
    if (element->IsHighlighted()) {
        // The highlight stays a pixel inside, which leaves the column of the separator free: in a
        // pane from x 0 to 50 the fill ends before 49, where the line is drawn.
        DrawHighlight(dc, Deflated(rect, 1, 1), HighlightBrush(element->IsPressed()));
    }
    DrawLine(dc, {rect.right - 1, rect.top + 2}, {rect.right - 1, rect.bottom - 2}, GlobalData().clrBarShadow);
    return TextOnHighlight(element->IsHighlighted() ? HighlightColor(element->IsPressed()) : GlobalData().clrBarFace);
}

void CZavuVisualManagerXP::OnDrawRibbonColorPaletteBox(CDC* dc, CZavuRibbonColorButton*, CZavuRibbonPaletteIcon*,
                                                       COLORREF color, CRect rect, BOOL topEdge, BOOL bottomEdge,
                                                       BOOL highlighted, BOOL checked, BOOL) {
    constexpr COLORREF kCellFrame = RGB(197, 197, 197);
    // One column is kept free on either side for the cell's edges. A lit cell shrinks further so
    // that the highlight shows round the colour: (0, 0, 20, 16) gives (1, 0, 19, 16) at rest and
    // (2, 2, 18, 14) when lit.
    CRect inner = Deflated(rect, 1, 0);
    if (highlighted || checked) {
        OnFillHighlightedItem(dc, rect, &m_brHighlight, nullptr);
        inner.DeflateRect(1, 2);
    }
    FillSolid(dc, inner, color);
    FillSolid(dc, {rect.left, rect.top, rect.left + 1, rect.bottom}, kCellFrame);
    FillSolid(dc, {rect.right - 1, rect.top, rect.right, rect.bottom}, kCellFrame);
    // Without these flags the cell has side edges only, and its colour runs on into the cells
    // above and below.
    if (topEdge) {
        FillSolid(dc, {rect.left, rect.top, rect.right, rect.top + 1}, kCellFrame);
    }
    if (bottomEdge) {
        FillSolid(dc, {rect.left, rect.bottom - 1, rect.right, rect.bottom}, kCellFrame);
    }
    // This frame comes last because it has to cover the grey edges just drawn.
    if (highlighted || checked) {
        Outline(dc, rect, m_clrHighlightBorder);
    }
}

void CZavuVisualManagerXP::GetRibbonSliderColors(const ZAVU_RIBBON_SLIDER*, BOOL highlighted, BOOL pressed,
                                                 BOOL disabled, COLORREF& lineColor, COLORREF& fillColor) {
    const CZavuGlobalData& data = GlobalData();
    // Disabled outranks the other states for the line. The fill does not look at it, and shows
    // pressed only while the slider is also highlighted.
    lineColor = disabled ? data.clrBarShadow : pressed || highlighted ? m_clrHighlightBorder : data.clrBarDkShadow;
    fillColor = highlighted ? HighlightColor(pressed) : data.clrBarFace;
}
