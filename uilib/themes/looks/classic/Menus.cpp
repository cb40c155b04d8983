/*
 * Paints the parts of classic popup menus, from borders, labels and tear-off captions to check
 * marks, scroll arrows and resize grips, and supplies their sizes and text colours. Each drawing
 * method works on its own copy of the rectangle, so insets made here do not reach the caller.
 * Colours are read from the global data at the time of drawing, and glyphs are centred in their
 * rectangle through CZavuMenuImages. Some methods lean on others that a derived look may replace,
 * such as OnDrawButtonBorder for image borders and GetMenuImageSize for the pin.
 */
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"

void CZavuVisualManager::OnDrawMenuBorder(CDC* dc, CZavuPopupMenu*, CRect rect) {
    DrawFrame(dc, rect, GlobalData().clrBarLight, GlobalData().clrBarDkShadow);
    DrawRaised(dc, rect);
}

void CZavuVisualManager::OnDrawMenuShadow(CDC* dc, CRect client, CRect, int depth, int minBrightness, int maxBrightness,
                                          CBitmap* savedBottom, CBitmap* savedRight, BOOL isRTL) {
    CZavuDrawManager(*dc).DrawShadow(client, depth, minBrightness, maxBrightness, savedBottom, savedRight, CLR_NONE,
                                     !isRTL);
}

// In the order left, top, right, bottom. These are plain pixels, unlike GetMenuImageMargin, which
// scales.
CRect CZavuVisualManager::GetPopupMenuBorders() {
    return {2, 1, 0, 2};
}

BOOL CZavuVisualManager::GetPopupMenuCustomFrame() {
    return m_nPopupMenuFrameStyle;
}

COLORREF CZavuVisualManager::OnDrawMenuLabel(CDC* dc, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brBtnFace);
    // A frame only 2 pixels high has no inside: its dark upper line and light lower line together
    // form a groove under the label.
    rect.top = rect.bottom - 2;
    DrawFrame(dc, rect, GlobalData().clrBtnShadow, GlobalData().clrBtnHilite);
    return GlobalData().clrBtnText;
}

void CZavuVisualManager::OnDrawTearOffCaption(CDC* dc, CRect rect, BOOL active) {
    dc->FillRect(&rect, &GlobalData().brBarFace);
    // Leaves a rim of the bar's colour, 2 pixels at the sides and 1 above and below.
    rect.DeflateRect(2, 1);
    FillSolid(dc, rect, active ? GlobalData().clrActiveCaption : GlobalData().clrInactiveCaption);
}

void CZavuVisualManager::OnDrawMenuResizeBar(CDC* dc, CRect rect, int resizeFlags) {
    FillSolid(dc, rect, GlobalData().clrInactiveCaption);
    OnDrawResizeGripper(dc, rect, resizeFlags, GlobalData().clrInactiveCaptionText);
}

// Draws a centred row of dots, or three dots in the right-hand corner for the two corner values of
// resizeFlags. Positions follow from the height left after the inset, which is the side of one
// square cell.
void CZavuVisualManager::OnDrawResizeGripper(CDC* dc, CRect rect, int resizeFlags, COLORREF color) {
    constexpr int kBottomCorner = 1;
    constexpr int kTopCorner = 3;
    const int gap = LineWidth();
    rect.DeflateRect(2 * gap, 2 * gap);
    const int side = rect.Height();
    // Too low for a dot between its gaps, so nothing is drawn.
    if (side < 2 * gap) {
        return;
    }
    if (resizeFlags != kBottomCorner && resizeFlags != kTopCorner) {
        // Up to seven dots are tried, three on each side of the middle one.
        constexpr int kDotsAside = 3;
        for (int dot = -kDotsAside; dot <= kDotsAside; ++dot) {
            const int x = rect.CenterPoint().x - side / 2 + dot * side;
            // Drops dots that would stick out. With 30 pixels left in width and a side of 6, the
            // middle cell spans 12 to 18; the cells from 0 to 6 and from 24 to 30 still fit, so
            // five dots appear.
            if (x >= rect.left && x + side <= rect.right) {
                FillSolid(dc, {x + gap, rect.top + 2 * gap, x + side - 2 * gap, rect.bottom - gap}, color);
            }
        }
        return;
    }
    // Three of a square's four dots; the one away from the corner is missing.
    const int step = side / 2;
    // The gap is in the left column: the upper cell for the bottom corner, the lower cell for the
    // top corner.
    const int missingRow = resizeFlags == kBottomCorner ? 0 : 1;
    for (int column = 0; column < 2; ++column) {
        for (int row = 0; row < 2; ++row) {
            // Cells are counted from the right edge. The halved side is rounded down, so an odd
            // side leaves one spare pixel at the right and the bottom.
            const CPoint cell(rect.right - side + column * step, rect.top + row * step);
            if (column != 0 || row != missingRow) {
                FillSolid(dc, {cell.x + gap, cell.y + gap, cell.x + step - gap, cell.y + step - gap}, color);
            }
        }
    }
}

void CZavuVisualManager::OnDrawMenuScrollButton(CDC* dc, CRect rect, BOOL scrollDown, BOOL highlighted, BOOL, BOOL) {
    // The ground starts 2 pixels higher than the button, while the arrow is centred in the button
    // itself.
    const CRect ground(rect.left, rect.top - 2, rect.right, rect.bottom);
    dc->FillRect(&ground, &GlobalData().brBarFace);
    CZavuMenuImages::DrawCentered(dc, scrollDown ? CZavuMenuImages::kArrowDown : CZavuMenuImages::kArrowUp, rect);
    if (highlighted) {
        DrawRaised(dc, rect);
    }
}

void CZavuVisualManager::OnDrawMenuSystemButton(CDC* dc, CRect rect, UINT sysCommand, UINT style, BOOL) {
    // Other commands draw nothing, which is why the last choice below can only be SC_RESTORE.
    if (sysCommand != SC_MINIMIZE && sysCommand != SC_CLOSE && sysCommand != SC_RESTORE) {
        return;
    }
    const UINT kind = sysCommand == SC_MINIMIZE ? DFCS_CAPTIONMIN
                      : sysCommand == SC_CLOSE  ? DFCS_CAPTIONCLOSE
                                                : DFCS_CAPTIONRESTORE;
    dc->DrawFrameControl(&rect, DFC_CAPTION,
                         kind | (style & TBBS_DISABLED ? DFCS_INACTIVE : 0) | (style & TBBS_PRESSED ? DFCS_PUSHED : 0));
}

int CZavuVisualManager::GetShowAllMenuItemHeight(CDC*, CSize) {
    // The glyph is centred by OnDrawShowAllMenuItem, so the extra height is shared between the
    // space above and below it.
    return CZavuMenuImages::Size().cy + GlobalData().Scale(6);
}

void CZavuVisualManager::OnDrawShowAllMenuItem(CDC* dc, CRect rect, int) {
    CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kShowAll, rect);
}

// Leaves the colour passed by reference as the caller set it.
void CZavuVisualManager::OnFillMenuImageRect(CDC* dc, CZavuToolbarMenuButton*, CRect rect, COLORREF&) {
    dc->FillRect(&rect, &GlobalData().brHilite);
}

COLORREF CZavuVisualManager::GetHighlightedMenuItemTextColor(CZavuToolbarMenuButton* item) {
    // Without an item the text counts as enabled.
    return item && item->IsDisabled() ? GlobalData().clrGrayedText : GlobalData().clrTextHilite;
}

COLORREF CZavuVisualManager::GetMenuItemTextColor(CZavuToolbarMenuButton*, BOOL highlighted, BOOL disabled) {
    const CZavuGlobalData& data = GlobalData();
    if (highlighted) {
        // Disabled text on the highlight takes the button face colour instead of the grayed one.
        return disabled ? data.clrBtnFace : data.clrTextHilite;
    }
    return disabled ? data.clrGrayedText : data.clrWindowText;
}

void CZavuVisualManager::OnDrawMenuItemHighlight(CDC* dc, CRect rect) {
    // The sunken edge goes on top of the highlight, so it has to be drawn second.
    CZavuDrawManager(*dc).HighlightRect(rect);
    DrawSunken(dc, rect);
}

void CZavuVisualManager::OnDrawMenuImageRectBorder(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {
    OnDrawButtonBorder(dc, button, rect, state);
}

// Given an item, the mark takes the colour set that menu arrows use in the same state; without one
// it takes the set for a glyph that is not highlighted.
void CZavuVisualManager::OnDrawMenuCheck(CDC* dc, CZavuToolbarMenuButton* item, CRect rect, BOOL highlighted,
                                         BOOL radio) {
    // In high contrast it lies on the selection's colour.
    const int colorSet =
        item ? GetMenuButtonArrowColorSet(item, highlighted, item->nStyle & TBBS_CHECKED, item->IsDisabled())
             : GlyphColor(FALSE);
    CZavuMenuImages::DrawCentered(dc, radio ? CZavuMenuImages::kRadio : CZavuMenuImages::kCheck, rect, colorSet);
}

void CZavuVisualManager::OnDrawMenuSplitLine(CDC* dc, CZavuToolbarMenuButton*, CRect rect, BOOL highlighted, BOOL) {
    // Under the highlight the line runs nearly the full height, otherwise it stops 4 scaled pixels
    // short at each end.
    const int margin = highlighted ? 1 : GlobalData().Scale(4);
    // The line is 2 pixels wide and straddles the left edge, so one of its columns lies outside
    // the rectangle.
    CRect line(rect.left - 1, rect.top + margin, rect.left + 1, rect.bottom - margin);
    DrawSunken(dc, line);
}

CSize CZavuVisualManager::GetMenuImageSize(BOOL) {
    return CZavuMenuImages::Size();
}

void CZavuVisualManager::OnDrawMenuArrow(CDC* dc, CRect rect, BOOL pinned, BOOL dark, BOOL, BOOL, BOOL disabled) {
    int colorSet = dark ? CZavuMenuImages::kBlack : CZavuMenuImages::kWhite;
    // Being disabled overrides the choice made from dark. The classic look answers FALSE here and
    // so gets light gray.
    if (disabled) {
        colorSet = IsOwnerDrawDialogBackground() ? CZavuMenuImages::kDarkGray : CZavuMenuImages::kLightGray;
    }
    CZavuMenuImages::DrawCentered(dc, pinned ? CZavuMenuImages::kPinned : CZavuMenuImages::kUnpinned, rect, colorSet,
                                  GetMenuImageSize(pinned));
}

COLORREF CZavuVisualManager::OnFillCommandsListBackground(CDC* dc, CRect rect, BOOL selected) {
    if (!selected) {
        dc->FillRect(&rect, &GlobalData().brBarFace);
        return GlobalData().clrBarText;
    }
    dc->FillRect(&rect, &GlobalData().brHilite);
    rect.DeflateRect(1, 1);
    // No pixel of the four strokes is inverted twice.
    const int width = rect.Width() - 1;
    const int height = rect.Height() - 1;
    // PATINVERT combines the ground with the brush selected in the context, and a second stroke
    // would undo the first. In a square of 10 the strokes are 9 long: the left one takes the lower
    // left corner, the top one the upper left, the right one the upper right and the bottom one
    // the lower right, so each corner is inverted once.
    dc->PatBlt(rect.left, rect.top + 1, 1, height, PATINVERT);
    dc->PatBlt(rect.left, rect.top, width, 1, PATINVERT);
    dc->PatBlt(rect.right - 1, rect.top, 1, height, PATINVERT);
    dc->PatBlt(rect.left + 1, rect.bottom - 1, width, 1, PATINVERT);
    return GlobalData().clrTextHilite;
}

void CZavuVisualManager::OnDrawMenuArrowOnCustomizeList(CDC* dc, CRect rect, BOOL selected) {
    // Keeps a strip at the right end, as wide as a menu glyph, for the arrow.
    rect.left = rect.right - CZavuMenuImages::Size().cx;
    CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kLargeArrowRight, rect,
                                  selected ? CZavuMenuImages::kWhite : CZavuMenuImages::kBlack);
    // Two pixels wide, so the frame becomes a groove; one pixel stays free between it and the
    // arrow's strip.
    CRect separator(rect.left - 3, rect.top + 2, rect.left - 1, rect.bottom - 2);
    DrawFrame(dc, separator, GlobalData().clrBtnShadow, GlobalData().clrBtnHilite);
}

int CZavuVisualManager::GetPopupMenuBorderSize() {
    return m_nMenuBorderSize;
}

int CZavuVisualManager::GetSubMenuOffset() {
    return 1;
}

BOOL CZavuVisualManager::IsHighlightWholeMenuItem() {
    return FALSE;
}

int CZavuVisualManager::GetMenuImageMargin() {
    // Scaled, so that the space around images grows with the display's resolution.
    return GlobalData().Scale(2);
}

BOOL CZavuVisualManager::IsOwnerDrawMenuCheck() {
    return FALSE;
}
