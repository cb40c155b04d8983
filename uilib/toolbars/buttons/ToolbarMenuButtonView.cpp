// How a menu button measures and draws itself: on a toolbar, and as the item of a menu.

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/ImagePass.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/Selected.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"
#include "uilib/toolbars/commands/CommandManager.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/commands/UserTool.h"
#include "uilib/toolbars/menus/DropDownList.h"
#include "uilib/toolbars/res/resource.h"

namespace {

// DT_VCENTER has an effect only together with DT_SINGLELINE.
constexpr UINT kOneLine = DT_SINGLELINE | DT_VCENTER;

int TextMargin() {
    return GlobalData().Scale(3);
}

// One margin lies before the column and one is part of it. For an item at 0, a margin of 2 and
// images 16 wide, the column runs from 2 to 20, and a centred image has 1 free on either side.
CRect ImageColumnOf(const CRect& item) {
    const int margin = Look()->GetMenuImageMargin();
    const int left = item.left + margin;
    return {left, item.top, left + CZavuToolBar::GetMenuImageSize().cx + margin, item.bottom};
}

/// -1 for a command without one.
int SystemGlyphOf(UINT command) {
    constexpr std::pair<UINT, int> kGlyphs[] = {{SC_CLOSE, CZavuMenuImages::kClose},
                                                {SC_MINIMIZE, CZavuMenuImages::kMinimize},
                                                {SC_MAXIMIZE, CZavuMenuImages::kMaximize},
                                                {SC_RESTORE, CZavuMenuImages::kRestore}};
    // Found by the exact number; a command that is not in the table gets -1, which PaintPicture
    // takes as no sign.
    const auto* const entry = std::ranges::find(kGlyphs, command, &std::pair<UINT, int>::first);
    return entry == std::end(kGlyphs) ? -1 : entry->second;
}

// Cuts one character at a time until the rest fits together with the dots. It measures without
// mnemonics, because their marks take no room when drawn. The dots are added even if nothing was
// cut, so this is for texts that are meant to be shortened; with too little room, the dots alone
// remain.
CString EndedWithDots(CDC* dc, CString label, int room) {
    while (!label.IsEmpty() && dc->GetTextExtent(WithoutMnemonics(label) + u"...").cx > room) {
        label.Truncate(label.GetLength() - 1);
    }
    return label + u"...";
}

}  // namespace

void CZavuToolbarMenuButton::GetMenuTextOffsets(int& left, int& right) {
    // With images 16 wide and a text margin of 3, this gives 11.
    left = CZavuToolBar::GetMenuImageSize().cx / 2 + TextMargin();
    right = CZavuMenuImages::Size().cx;
}

CRect CZavuToolbarMenuButton::GetImageRect() const {
    // The same column that ItemPainter draws in, so the part that SetRadio invalidates covers the
    // mark.
    return ImageColumnOf(rect);
}

CSize CZavuToolbarMenuButton::OnCalculateSize(CDC* dc, const CSize& defaultSize, BOOL horizontal) {
    // Noted before the test for visibility, so that a hidden button knows its direction too.
    bLastHorizontal = horizontal;
    if (!bVisible) {
        return {0, 0};
    }
    if (bMenuItemMode) {
        // Has to precede the measuring, or the width would be that of an outdated shortcut.
        UpdateShortcutText();
    }
    // DrawMenuItem draws labels in bold, so they are measured in bold as well.
    const CZavuSelected font(dc, nCommandId == kMenuLabelId ? GlobalData().fontBold.m_hObject : nullptr);
    CSize size = CZavuToolbarButton::OnCalculateSize(dc, defaultSize, horizontal);
    if (const CZavuPopupMenuBar* const bar = GetPopupBar()) {
        // In a popup the bar sets the height of the rows, not the text. A drop-down list goes
        // further and decides on the whole size, and nothing below is added to it.
        size.cy = bar->GetRowHeight();
        if (CZavuDropDownList* const list = GetDropDownList()) {
            return list->OnGetItemSize(dc, this, size.cx, size.cy);
        }
    }
    // A reference into `size`, so that the additions below go along the bar: to the width on a
    // horizontal one, to the height on a vertical one.
    LONG& length = horizontal ? size.cx : size.cy;
    if (bMenuItemMode) {
        length += (horizontal ? GlobalData().nTextWidthHorz : GlobalData().nTextHeightHorz) - GlobalData().Scale(2);
        size.cx += defaultSize.cx + 2 * TextMargin();
        return size;
    }
    if (bShowArrow) {
        const CSize glyph = CZavuToolBar::GetGlyphSize();
        // The arrow adds its glyph less a small overlap. On a horizontal bar a width of 23, a
        // glyph of 9, a scaled overlap of 2 and a margin of 1 make 23 + 7 + 2 = 32; the height
        // stays.
        length += (horizontal ? glyph.cx : glyph.cy) - GlobalData().Scale(2);
    }
    length += 2 * Look()->GetMenuImageMargin();
    return size;
}

int CZavuToolbarMenuButton::OnDrawOnCustomizeList(CDC* dc, const CRect& line, BOOL selected) {
    CZavuToolbarButton::OnDrawOnCustomizeList(dc, line, selected);
    // Asks the button's content and not bShowArrow, which OnChangeParentWnd works out for a
    // particular bar.
    if (nCommandId == 0 || !subItems.empty() || HasCommandArea()) {
        Look()->OnDrawMenuArrowOnCustomizeList(dc, line, selected);
    }
    return line.Width();
}

// ---- on a toolbar ----

UINT CZavuToolbarMenuButton::StyleOfContent() const {
    if (Look()->m_bFlatMenuButtons) {
        return nStyle & ~(TBBS_PRESSED | TBBS_CHECKED);
    }
    if (bArrowClicked && HasOwnCommand()) {
        return nStyle & ~TBBS_PRESSED;
    }
    return pOpenPopup ? nStyle | TBBS_PRESSED : nStyle;
}

void CZavuToolbarMenuButton::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL horizontal,
                                    BOOL customizing, BOOL highlighted, BOOL drawBorder, BOOL grayDisabled) {
    // Emptied before the mode is looked at, so that IsClickForMenu does not test against places
    // from an earlier drawing in another mode.
    rectArrow.SetRectEmpty();
    rectSplit.SetRectEmpty();
    if (bMenuItemMode) {
        DrawMenuItem(dc, place, images, customizing, highlighted, grayDisabled);
        return;
    }
    if (bPaletteMode) {
        // This changes the button itself, not just this drawing.
        nStyle &= ~TBBS_CHECKED;
    }
    bHorizontal = horizontal;
    // Fills the whole button, arrow included. That is why bNoInteriorFill is set below: the base
    // class would fill the smaller content rectangle over it.
    FillInterior(dc, place, highlighted || IsDroppedDown());

    const CSize glyph = CZavuToolBar::GetGlyphSize();
    const CSize extra = GetExtraBorder();
    const CSize inset = extra == CSize(0, 0) ? extra : CSize(extra.cx / 2 + 1, extra.cy / 2 + 1);
    const int margin = Look()->GetMenuImageMargin();
    CRect content = place;
    content.DeflateRect(horizontal ? margin : 0, horizontal ? 0 : margin);
    rectArrow = place;
    rectArrow.DeflateRect(inset);
    // The content gives up room at its end for the arrow. With a place from 0 to 40, a margin of
    // 2, a glyph of 9 and no extra border, the content shrinks from 2–38 to 2–29 and the arrow
    // gets 30–40.
    if (bShowArrow && horizontal) {
        content.right -= glyph.cx + extra.cx;
        rectArrow.left = content.right + 1;
        rectArrow.OffsetRect(extra == CSize(0, 0) ? extra : CSize(1 - extra.cx / 2, 1 - extra.cy / 2));
    } else if (bShowArrow) {
        content.bottom -= glyph.cy + 1;
        rectArrow.top = content.bottom;
    }
    {
        // Holds for the face and the arrow; the block ends before DrawBorders, which works with
        // the button's own style again.
        const CZavuScopedValue style(nStyle, StyleOfContent());
        const CZavuScopedValue unfilled(bNoInteriorFill, TRUE);
        // The borders come last, around the arrow too.
        CZavuToolbarButton::OnDraw(dc, content, images, horizontal, customizing, highlighted, FALSE, grayDisabled);
        if (bShowArrow) {
            DrawArrow(dc, horizontal, customizing, highlighted, glyph);
        }
    }
    if (!customizing && drawBorder) {
        DrawBorders(dc, place, content, horizontal, highlighted);
    }
}

void CZavuToolbarMenuButton::DrawArrow(CDC* dc, BOOL horizontal, BOOL customizing, BOOL highlighted, CSize glyph) {
    if (IsDown() && !Look()->m_bFlatMenuButtons) {
        // The member itself moves, so the pressed border in DrawBorders and the later test of the
        // click follow the shifted arrow.
        rectArrow.OffsetRect(1, 1);
    }
    const bool isActive = highlighted || (nStyle & TBBS_PRESSED) || pOpenPopup;
    // While the button is active, but not through its arrow, a line two pixels wide at the near
    // edge of the arrow parts it from the command. For an arrow from 30 to 40 it covers 30 to 32.
    if (isActive && HasOwnCommand() && !bArrowClicked) {
        CRect line = rectArrow;
        (horizontal ? line.right : line.bottom) = (horizontal ? line.left : line.top) + 2;
        Look()->OnDrawMenuButtonBorder(dc, this, line, kPressed, horizontal);
    }
    const int colors = Look()->GetMenuButtonArrowColorSet(this, highlighted, nStyle & (TBBS_PRESSED | TBBS_CHECKED),
                                                          LooksDisabled(customizing));
    CZavuMenuImages::DrawCentered(dc, horizontal ? CZavuMenuImages::kArrowDown : CZavuMenuImages::kArrowRight,
                                  rectArrow, colors, glyph);
}

void CZavuToolbarMenuButton::DrawBorders(CDC* dc, const CRect& place, CRect content, BOOL horizontal,
                                         BOOL highlighted) {
    // There are three cases: a button at rest has at most the hot border; one that is down or open
    // as a whole gets a single pressed border; one whose arrow was clicked beside its own command
    // gets two, highlighted around the content and pressed around the arrow.
    if (!IsDown() && !pOpenPopup) {
        if (ShowsHotBorder(highlighted)) {
            Look()->OnDrawButtonBorder(dc, this, place, kHighlighted);
        }
    } else if (Look()->m_bFlatMenuButtons || !bArrowClicked || !HasOwnCommand()) {
        Look()->OnDrawButtonBorder(dc, this, place, kPressed);
    } else {
        // Closes the gap of one pixel that OnDraw leaves on a horizontal bar: content ending at 29
        // now reaches 30, where the arrow begins. `content` is a copy, so the caller's rectangle
        // is not changed.
        ++(horizontal ? content.right : content.bottom);
        Look()->OnDrawButtonBorder(dc, this, content, kHighlighted);
        Look()->OnDrawButtonBorder(dc, this, rectArrow, kPressed);
    }
}

// ---- as an item ----

/// Draws one ordinary item, from its ground up.
class CZavuToolbarMenuButton::ItemPainter {
public:
    // An item with an open popup counts as highlighted though the mouse is elsewhere, until
    // bClosePending says that the popup is about to close. The image has a frame of its own if the
    // highlight leaves it out, or if the item is checked and the look does not draw the check
    // itself.
    ItemPainter(CZavuToolbarMenuButton& item, CDC* dc, const CRect& place, bool customizing, bool highlighted,
                bool contentOnly)
        : m_item(item),
          m_dc(dc),
          m_place(place),
          m_column(ImageColumnOf(place)),
          m_frame(m_column),
          m_bCustomizing(customizing),
          m_bHighlighted(highlighted || (item.pOpenPopup && !item.bClosePending)),
          m_bContentOnly(contentOnly),
          m_bDisabled(item.LooksDisabled(customizing)),
          m_bChecked((item.nStyle & TBBS_CHECKED) != 0),
          m_bWhole(Look()->IsHighlightWholeMenuItem()),
          m_bFramed(!m_bWhole || (m_bChecked && !Look()->IsOwnerDrawMenuCheck())),
          m_color(Look()->GetMenuItemTextColor(&item, m_bHighlighted, m_bDisabled)) {
        if (m_bWhole) {
            const CRect borders = Look()->GetPopupMenuBorders();
            // When the highlight covers the whole item, the frame begins at the item's edge inside
            // the menu's borders instead of at the column.
            m_frame.SetRect(place.left + borders.left, place.top + borders.top, m_column.right,
                            place.bottom - borders.bottom);
        } else {
            // One pixel wider on each side and one lower at top and bottom: a column of 2–20 by
            // 0–22 gives a frame of 1–21 by 1–21.
            m_frame.InflateRect(1, -1);
        }
    }

    // The order is that of the layers. A highlight over the whole item is the ground for all the
    // rest, the picture lies on the frame's filling, and the texts come after Highlight, which may
    // replace m_color.
    void Paint(CZavuToolBarImages* images, bool grayDisabled) {
        if (m_bWhole) {
            Highlight(m_place);
        }
        if (m_bFramed && !m_bContentOnly) {
            m_item.FillInterior(m_dc, m_frame, m_bHighlighted, TRUE);
        }
        const bool hasPicture = PaintPicture(images, grayDisabled);
        PaintFrame(hasPicture);

        CRect text = m_place;
        text.left = m_frame.right + 2 + Look()->GetMenuImageMargin();
        if (!m_bWhole) {
            // Painted after the picture, so it must not run over it: with a picture or a check it
            // begins beside the text, otherwise at the frame.
            Highlight({m_bChecked || hasPicture ? text.left - 1 : m_frame.left, m_frame.top, m_place.right - 1,
                       m_frame.bottom});
        }
        text.left += TextMargin();
        PaintTexts(text);
        if (m_item.nCommandId == kSubMenuId || m_item.bShowArrow || m_item.bPureMenu) {
            PaintArrow();
        }
    }

private:
    void Highlight(const CRect& area) {
        // With contentOnly nothing is filled, but the texts still take the colour for highlighted
        // items.
        if (m_bHighlighted && m_bContentOnly) {
            m_color = Look()->GetHighlightedMenuItemTextColor(&m_item);
        } else if (m_bHighlighted) {
            Look()->OnFillMenuImageRect(m_dc, &m_item, area, m_color);
        }
    }

    /// The item's own, the frame's, or the sign of a system command. False: it has none.
    bool PaintPicture(CZavuToolBarImages* images, bool grayDisabled) {
        const UINT command = m_item.nCommandId;
        // These commands get no image of their own, yet the frame is still asked for one below.
        const bool isBare = GetCommandManager()->IsMenuItemWithoutImage(command) || command == ID_ZAVU_NAVIGATE_BACK ||
                            command == ID_ZAVU_NAVIGATE_FORWARD;
        // Saved and restored around the drawing, so that neither the clipping nor anything the
        // frame changes in the context reaches the texts.
        const int state = m_dc->SaveDC();
        m_dc->IntersectClipRect(&m_place);
        bool isDrawn = !isBare && PaintImage(images, grayDisabled);
        if (CZavuMenuSite* const site = !isDrawn || bAlwaysAskFrame ? CZavuMenuSite::Of(m_item.pParentWnd) : nullptr) {
            // The call stands on the left, so it is made even if an image is there already, and a
            // frame that draws nothing does not undo that result.
            isDrawn = site->OnDrawMenuImage(m_dc, &m_item, m_column) || isDrawn;
        }
        m_dc->RestoreDC(state);

        const int glyph = isDrawn ? -1 : SystemGlyphOf(command);
        if (glyph >= 0) {
            CZavuMenuImages::DrawCentered(m_dc, glyph, m_column,
                                          m_bDisabled ? CZavuMenuImages::kGray : CZavuMenuImages::kBlack);
        }
        return isDrawn || glyph >= 0;
    }

    bool PaintImage(CZavuToolBarImages* images, bool grayDisabled) {
        // The first source that has something wins: the icon of a tab, then that of a user tool,
        // then the image strips.
        if (const HICON icon = CZavuTabWnd::GetActiveTabsMenuIcon(m_item.nCommandId)) {
            DrawMenuItemIcon(m_dc, m_column, icon);
            return true;
        }
        if (CZavuUserTool* const tool = m_item.FindTool()) {
            tool->DrawToolIcon(m_dc, m_column);
            return true;
        }
        // OnChangeParentWnd has switched the image off for items; it is switched on again here for
        // good if there is one. A user's image goes before the standard one.
        if (!m_item.bShowImage && (m_item.iUserImage >= 0 || m_item.iImage >= 0)) {
            m_item.bShowImage = TRUE;
            m_item.bUserImage = m_item.iUserImage >= 0;
        }
        CZavuToolBarImages* const own = m_item.HasImage() ? GetOwnImages() : nullptr;
        // Without a strip of its own or one from the caller there is nothing to draw from, and the
        // frame gets its turn.
        if (!m_item.HasImage() || (!own && !images)) {
            return false;
        }
        const CSize size = CZavuToolBar::GetMenuImageSize();
        const CZavuImagePass pass(own != images ? own : nullptr, size);
        CZavuToolBarImages& strip = own ? *own : *images;
        // What is left over is halved to centre the image: 18 by 22 around an image of 16 by 16
        // leaves 2 and 6, so it moves by 1 and 3.
        const CSize spare = m_column.Size() - strip.GetDrawSize();
        const bool isRaised = m_bHighlighted && !m_bCustomizing && !m_bChecked && !m_bDisabled && HasHotImageShadow();
        m_item.DrawImage(m_dc, strip, m_column.TopLeft() + CSize(spare.cx / 2, spare.cy / 2), isRaised,
                         m_bDisabled && grayDisabled, m_bHighlighted);
        return true;
    }

    /// The strip that takes the place of the bar's; null when there is none.
    CZavuToolBarImages* GetOwnImages() const {
        if (m_item.bUserImage) {
            return CZavuToolBar::pUserImages;
        }
        const CZavuPopupMenuBar* const bar = m_item.GetPopupBar();
        CZavuToolBar* const related = bar ? bar->pRelatedToolBar.Get() : nullptr;
        // Locked images count only while the toolbar related to this popup is locked. Its strip
        // for menus is preferred to the one for its buttons, and if both are empty the caller's
        // strip is used.
        if (!related || !related->bLocked) {
            return nullptr;
        }
        return related->imagesLockedMenu.GetCount() > 0 ? &related->imagesLockedMenu
               : related->imagesLocked.GetCount() > 0   ? &related->imagesLocked
                                                        : nullptr;
    }

    void PaintFrame(bool hasPicture) {
        if (!m_bChecked) {
            // An unchecked item gets a frame only around a picture, while highlighted, and only
            // where the image has a ground of its own.
            if (hasPicture && m_bHighlighted && m_bFramed && !m_bContentOnly) {
                Look()->OnDrawMenuImageRectBorder(m_dc, &m_item, m_frame, kHighlighted);
            }
            return;
        }
        if (m_bFramed) {
            const bool isMarked = m_bHighlighted && Look()->m_bMarkHighlightedMenuItems;
            // The mark is added to the style for this one call, since the look reads it from the
            // item.
            const CZavuScopedValue style(m_item.nStyle, m_item.nStyle | (isMarked ? TBBS_MARKED : 0));
            Look()->OnDrawMenuImageRectBorder(m_dc, &m_item, m_frame, kPressed);
        }
        // A picture takes the place of the check or radio mark, for which the column has no room
        // left.
        if (!hasPicture) {
            Look()->OnDrawMenuCheck(m_dc, &m_item, m_frame, m_bHighlighted, m_item.bRadio);
        }
    }

    void PaintTexts(CRect area) {
        const CString label = BeforeTab(m_item.strText);
        // For "Copy", a tab and "Ctrl+C", the label has 4 characters and the shortcut starts at 5.
        // Without a tab the label is the whole text, and Mid beyond its end gives an empty string.
        const CString shortcut = m_item.strText.Mid(label.GetLength() + 1);
        CRect end = area;
        // Keeps the shortcuts clear of the place at the right edge where PaintArrow draws.
        end.right -= CZavuMenuImages::Size().cx + TextMargin();
        // For an area 200 wide, a glyph of 9, a margin of 3 and a shortcut of 40, the end is at
        // 188 and the label gets 188 - 40 - 3 = 145.
        const int room =
            shortcut.IsEmpty() ? area.Width() : end.Width() - m_dc->GetTextExtent(shortcut).cx - TextMargin();
        PaintText(WithCuesAsWanted(m_item.bWholeText ? label : EndedWithDots(m_dc, label, room)), area, kOneLine);
        if (!shortcut.IsEmpty()) {
            // DT_NOPREFIX lets an ampersand in the shortcut appear as it is.
            PaintText(shortcut, end, kOneLine | DT_RIGHT | DT_NOPREFIX);
        }
    }

    void PaintText(const CString& text, CRect area, UINT format) {
        // The relief is the same text in a light colour, one pixel down and right. It must be
        // drawn first, so that the real text lies on top. High contrast goes without it.
        if (m_bDisabled && !m_bHighlighted && Look()->m_bEmbossedDisabledImages && !GlobalData().IsHighContrast()) {
            CRect relief = area + CSize(1, 1);
            m_dc->SetTextColor(GlobalData().clrBtnHilite);
            m_dc->DrawText(text, &relief, format);
        }
        m_dc->SetTextColor(m_color);
        m_dc->DrawText(text, &area, format);
    }

    void PaintArrow() {
        const CZavuSelected font(m_dc, GlobalData().fontMarlett);
        const bool isMirrored = m_item.pParentWnd && (m_item.pParentWnd->GetExStyle() & WS_EX_LAYOUTRTL);
        // These are characters of the Marlett font, where 3, 4 and 6 are arrows to the left, to
        // the right and down. A mirrored menu opens its sub-menus to the left.
        const CString arrow = m_item.bQuickCustomizeItem ? u"6" : isMirrored ? u"3" : u"4";
        if (m_item.HasCommandArea()) {
            m_item.rectSplit = m_place;
            m_item.rectSplit.left = m_place.right - m_dc->GetTextExtent(arrow).cx;
            Look()->OnDrawMenuSplitLine(m_dc, &m_item, m_item.rectSplit, m_bHighlighted, m_bDisabled);
        }
        CRect area = m_place;
        m_dc->SetTextColor(m_color);
        m_dc->DrawText(arrow, &area, kOneLine | DT_RIGHT);
    }

    // The order of these members matters, because they are initialized in it: m_frame starts from
    // m_column, m_bFramed needs m_bWhole and m_bChecked, and m_color needs m_bHighlighted and
    // m_bDisabled.
    CZavuToolbarMenuButton& m_item;
    CDC* const m_dc;
    const CRect m_place;
    const CRect m_column;  ///< of the image
    CRect m_frame;         ///< around the image
    const bool m_bCustomizing;
    const bool m_bHighlighted;
    const bool m_bContentOnly;
    const bool m_bDisabled;
    const bool m_bChecked;
    const bool m_bWhole;   ///< the highlight covers the image too
    const bool m_bFramed;  ///< the image has a ground and a frame of its own
    // Not constant, unlike the flags: Highlight may exchange it before the texts and the arrow use
    // it.
    COLORREF m_color;
};

void CZavuToolbarMenuButton::DrawMenuItem(CDC* dc, const CRect& place, CZavuToolBarImages* images, BOOL customizing,
                                          BOOL highlighted, BOOL grayDisabled, BOOL contentOnly) {
    const CZavuPopupMenuBar* const bar = GetPopupBar();
    // Bold is for labels and for the command that the popup's bar names as its default.
    const bool isBold = nCommandId == kMenuLabelId || (bar && HasOwnCommand() && nCommandId == bar->nDefaultCommand);
    const CZavuSelected font(dc, isBold ? GlobalData().fontBold.m_hObject : nullptr);
    // Put back at the end, since the context is shared with the items drawn after this one.
    const COLORREF formerColor = dc->GetTextColor();
    if (nCommandId == kMenuLabelId) {
        CRect label(place.left + TextMargin(), place.top, place.right - TextMargin(),
                    place.bottom - GlobalData().Scale(2));
        dc->SetTextColor(Look()->OnDrawMenuLabel(dc, place));
        dc->DrawText(strText, &label, kOneLine);
    } else if (CZavuDropDownList* const list = GetDropDownList()) {
        COLORREF color = Look()->GetMenuItemTextColor(this, highlighted, FALSE);
        if (highlighted) {
            Look()->OnFillMenuImageRect(dc, this, place, color);
        }
        dc->SetTextColor(color);
        list->OnDrawItem(dc, this, highlighted);
    } else {
        ItemPainter(*this, dc, place, customizing, highlighted, contentOnly).Paint(images, grayDisabled);
    }
    dc->SetTextColor(formerColor);
}

void CZavuToolbarMenuButton::DrawMenuItemIcon(CDC* dc, const CRect& place, HICON icon) {
    CSize size(GlobalData().cxSmallIcon, GlobalData().cySmallIcon);
    // If either side is too long, the icon is stretched to the whole rectangle: one of 16 by 16
    // becomes 18 by 12 in a place of that size.
    if (size.cx > place.Width() || size.cy > place.Height()) {
        size = place.Size();
    }
    ::DrawIconEx(*dc, place.left + (place.Width() - size.cx) / 2, place.top + (place.Height() - size.cy) / 2, icon,
                 size.cx, size.cy, 0, nullptr, DI_NORMAL);
}
