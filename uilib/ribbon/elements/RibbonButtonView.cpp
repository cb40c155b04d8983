// How a ribbon button draws itself: on the ribbon, as a row of a menu, and in lists of commands.

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/elements/RibbonButton.h"
#include "uilib/ribbon/elements/RibbonButtonsGroup.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/ImagePass.h"
#include "uilib/toolbars/Selected.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"

namespace {

// A window without a handle counts as not mirrored, because the style can be read only from a real
// window.
bool IsMirrored(const CWnd* window) {
    return window && window->m_hWnd && (window->GetExStyle() & WS_EX_LAYOUTRTL);
}

// Any scale above 1.0 takes the large glyph, 1.25 as well as 2.0.
int GlyphFor(int small, int large) {
    return GlobalData().GetDPIScale() > 1.0 ? large : small;
}

/// Of this size, in the middle of the area.
CRect Centered(const CRect& area, CSize size) {
    // Half of the spare room goes before the box: in an area from 10 to 50, a width of 16 leaves
    // 24 spare and starts at 22. A box larger than the area gets a negative offset and sticks out
    // on both sides.
    return {CPoint(area.left + (area.Width() - size.cx) / 2, area.top + (area.Height() - size.cy) / 2), size};
}

}  // namespace

// ---- its parts ----

CZavuRibbonButton::Places CZavuRibbonButton::FindPlaces() {
    // The places of image and arrow are returned, while the two halves of a split button are kept
    // in rectMenu and rectCommand. Those members are emptied first, so a button that is not split
    // keeps nothing from an earlier layout.
    Places places{{}, {}, !IsMainButton() && !IsIconOnly() && !bCompactMode};
    rectMenu.SetRectEmpty();
    rectCommand.SetRectEmpty();
    bMenuOnBottom = FALSE;
    const bool isImageOnTop = bLargeLayout && !bTextBesideImage;

    const int glyph = GetTextOffset();
    const int besideArrow = Scaled(nMenuArrowMargin);
    if (HasArrow()) {
        places.arrow = rect;
        // With a right edge of 100, a glyph of 10 and a margin of 3, the arrow starts at 87. A
        // button without text gets a little more room, unless it is a quick access copy.
        places.arrow.left = rect.right - glyph - besideArrow - (sizeText.cx == 0 && !bQuickAccessCopy ? Scaled(2) : 0);
        places.arrow.bottom -= besideArrow;
    }
    if (IsSplit()) {
        rectMenu = rectCommand = rect;
        // The halves lie side by side at first. With the same numbers and a scale of 1 the menu
        // half starts at 86. A large button with text widens it to 76 and moves the arrow to 82
        // through 95, about the middle of 76 to 100.
        rectMenu.left = rect.right - glyph - besideArrow - Scaled(1);
        if (places.showsText && bLargeLayout) {
            rectMenu.left -= glyph;
            places.arrow.OffsetRect(-glyph / 2, 0);
        }
        rectCommand.right = rectMenu.left;
    }

    CRect area = rect;
    area.DeflateRect(szMargin);
    CSize size = GetImageSize(bLargeLayout ? LargeImage : SmallImage);
    // Without an image the size is zero, and DrawImageIn skips an empty place. Icon-only buttons
    // and search results still need one, for the default image or the check mark, so they borrow
    // the small size.
    if (size == CSize(0, 0) && (IsIconOnly() || bSearchResult)) {
        size = ScaledImageSize(SmallImage);
    }
    places.image = Centered(area, size);
    if (IsMainButton()) {
        places.image.OffsetRect(Look()->m_ptRibbonImageOffset);
    } else if (!isImageOnTop) {
        // Only the horizontal position changes here; the vertical centring done above stays.
        places.image.MoveToX(area.left + sizeExtra.cx / 2);
    } else if (places.showsText) {
        // The area is already deflated by the margin, so the margin counts twice: with 3 and a
        // scale of 1 the image starts 7 below the top of the button. A large button without text
        // skips this and keeps its image in the middle.
        places.image.MoveToY(area.top + szMargin.cy + Scaled(1));
        if (IsSplit()) {
            bMenuOnBottom = TRUE;
            // With the text below the image, the side-by-side halves are replaced by an upper
            // command half and a lower menu half that meet just under the image. The arrow place
            // found above then goes unused, as DrawBottomText puts its own arrow beside or under
            // the text.
            rectMenu = rectCommand = rect;
            rectMenu.top = rectCommand.bottom = places.image.bottom + Scaled(3);
        }
    }
    return places;
}

// ---- on the ribbon ----

void CZavuRibbonButton::OnDraw(CDC* dc) {
    // An empty rectangle means hidden; a buttons group leaves it so for a button that has no room.
    if (rect.IsRectEmpty()) {
        return;
    }
    if (HasMenuItemLook()) {
        DrawAsMenuItem(dc);
        return;
    }
    // The flag is set to its own value here so that the change made further down ends with this
    // method. The other scoped values alter the state for this drawing alone: keyboard focus looks
    // like the mouse being over the button and both of its halves.
    const CZavuScopedValue disabled(bDisabled, bDisabled);
    const CZavuScopedValue droppedDown(bDroppedDown, bDroppedDown && !bHideDroppedDown);
    const CZavuScopedValue highlighted(bHighlighted, bHighlighted || bFocused);
    const CZavuScopedValue menuHot(bMenuAreaHot, bMenuAreaHot || bFocused);
    const CZavuScopedValue commandHot(bCommandAreaHot, bCommandAreaHot || bFocused);
    if (bDisabled && HasArrow()) {
        // The menu opens all the same; only the command cannot be run.
        bDisabled = HasCommand();
        bHighlighted = bHighlighted && !bDisabled;
    }
    DrawFace(dc);
}

void CZavuRibbonButton::DrawFace(CDC* dc) {
    // The places come first, so that rectMenu and rectCommand already fit the current rectangle
    // when the button hands itself to the look.
    const Places places = FindPlaces();
    // The background fill also yields the text colour. The main button fills none, and CLR_NONE
    // tells DrawLabel to leave the colour of the device context alone.
    COLORREF textColor = IsMainButton() ? CLR_NONE : OnFillBackground(dc);
    DrawImageIn(dc, places.image);
    if (places.showsText) {
        if (IsDisabled()) {
            textColor = Look()->GetRibbonRadioDisabledTextColor(TRUE);
        }
        DrawLabel(dc, places, textColor);
    }
    if (IsMainButton()) {
        return;
    }
    // A large button with its text below the image is left out, because DrawBottomText has already
    // drawn the arrow there.
    if (!places.arrow.IsRectEmpty() && (!bLargeLayout || bTextBesideImage || !places.showsText)) {
        OnDrawMenuArrow(dc, places.arrow);
    }
    OnDrawBorder(dc);
}

void CZavuRibbonButton::DrawImageIn(CDC* dc, CRect place) {
    const ImageKind kind = bLargeLayout ? LargeImage : SmallImage;
    const bool isDefault = GetImageSize(kind) == CSize(0, 0);
    if (place.IsRectEmpty() || !CanShowImage()) {
        return;
    }
    // The mark of a checked menu entry goes beneath the image, one pixel larger on each side, and
    // so has to be drawn first. A search result without an image gets a check mark instead and no
    // default image on top.
    if (IsMenuMode() && IsChecked()) {
        CRect frame = place;
        frame.InflateRect(1, 1);
        if (isDefault && bSearchResult) {
            Look()->OnDrawMenuCheck(dc, nullptr, frame, IsHighlighted(), bRadio);
        } else {
            Look()->OnFillRibbonMenuArrow(dc, this, frame);
        }
    }
    if (!isDefault) {
        DrawImage(dc, kind, place);
    } else if (!bSearchResult) {
        Look()->OnDrawDefaultRibbonImage(dc, place, IsDisabled(), IsPressed(), IsHighlighted());
    }
}

void CZavuRibbonButton::DrawLabel(CDC* dc, const Places& places, COLORREF color) {
    const COLORREF former = color == CLR_NONE ? CLR_NONE : dc->SetTextColor(color);
    if (bLargeLayout && !bTextBesideImage) {
        DrawBottomText(dc, FALSE);
    } else {
        CRect text = rect;
        // A positive offset puts the text in a fixed column whatever the image width: with a left
        // edge of 10, an offset of 24 and a margin of 3 it starts at 43. Otherwise it follows the
        // image, or starts at the edge if there is none.
        text.left = nTextOffsetX > 0 ? rect.left + nTextOffsetX + 3 * szMargin.cx
                                     : places.image.right + (places.image.IsRectEmpty() ? 0 : GetHorzMargin());
        text.right = places.arrow.IsRectEmpty() ? rect.right : places.arrow.left;
        if (ShowsDescription()) {
            // Title and description are centred as one block, 10 down for a text of 40 in a height
            // of 60. The lower bound of zero keeps a taller block from starting above the button.
            text.top += std::max<int>(0, (rect.Height() - sizeText.cy) / 2);
            int height = 0;
            {
                // The inner scope ends the bold font before the description is drawn.
                const CZavuSelected bold(dc, GlobalData().fontBold.m_hObject);
                height = DoDrawText(dc, strText, text, DT_SINGLELINE | DT_END_ELLIPSIS);
            }
            text.top += height + szMargin.cy;
            // Without an arrow the text reaches the edge of the button, so the description is held
            // back by the margin; with one, the nearer limit counts.
            text.right = std::min<int>(text.right, rect.right - szMargin.cx);
            DoDrawText(dc, strDescription, text, DT_WORDBREAK | DT_END_ELLIPSIS);
        } else {
            CFont* const font = GetBackstageSubItem() ? Look()->GetRibbonButtonFont() : nullptr;
            const CZavuSelected selected(dc, font ? font->m_hObject : nullptr);
            text.OffsetRect(0, bAccessibleChild ? Scaled(2) : 0);
            DoDrawText(dc, strText, text, DT_SINGLELINE | DT_END_ELLIPSIS | DT_VCENTER);
        }
    }
    if (former != CLR_NONE) {
        dc->SetTextColor(former);
    }
}

CSize CZavuRibbonButton::DrawBottomText(CDC* dc, BOOL measure) {
    if (strText.IsEmpty()) {
        return {0, 0};
    }
    // When measuring, nothing is drawn and the other branches are not reached.
    if (measure) {
        return MeasureTwoLines(dc);
    }
    const CSize image = IsDefaultPanelButton() ? ScaledImageSize(LargeImage) : GetImageSize(LargeImage);
    const bool hasArrow = HasMenu() || IsDefaultPanelButton();
    const CSize glyph = CZavuMenuImages::Size();
    const int lineHeight = dc->GetTextExtent(strText).cy;
    const UINT format = DT_CENTER | DT_SINGLELINE;
    CRect text = rect;
    // The text starts below the image height plus a gap: an image of 32 at scale 1 gives 38, or 40
    // for a default panel button.
    text.top += image.cy + Scaled(6) + (IsDefaultPanelButton() ? Scaled(2) : 0);
    CRect arrow;
    // A negative index means the text stays on one line, and the arrow takes the second line,
    // centred.
    if (nWrapIndex < 0) {
        DoDrawText(dc, strText, text, format);
        arrow = CRect(CPoint((rect.left + rect.right - glyph.cx) / 2, text.top + lineHeight + Scaled(2)), glyph);
    } else {
        // The character at the wrap index is dropped: "Paste Special" with index 5 becomes "Paste"
        // and "Special".
        CString second = strText.Mid(nWrapIndex + 1);
        DoDrawText(dc, strText.Left(nWrapIndex), text, format);
        text.top += lineHeight;
        // The second line gives up room on the right so that text and arrow are centred together.
        // In a button from 0 to 60 with arrow room 10 and a glyph of 8, a text of 30 covers 10 to
        // 40 and the arrow 42 to 50.
        text.right -= hasArrow ? GetArrowRoom() : 0;
        DoDrawText(dc, second, text, format);
        CRect extent(0, 0, 0, 0);
        // DT_CALCRECT only measures, which is needed because the centred text does not tell where
        // it ends.
        dc->DrawText(second, &extent, format | DT_CALCRECT);
        const int end = (text.left + text.right + extent.Width()) / 2;
        arrow = CRect(CPoint(end + GetArrowRoom() - glyph.cx, text.top + Scaled(2)), glyph);
    }
    if (hasArrow) {
        Look()->OnDrawRibbonMenuArrow(dc, this, GlyphFor(CZavuMenuImages::kArrowDown, CZavuMenuImages::kLargeArrowDown),
                                      arrow);
    }
    return {rect.Width(), 2 * lineHeight};
}

COLORREF CZavuRibbonButton::OnFillBackground(CDC* dc) {
    return bButtonLook ? Look()->OnFillRibbonElementAsButton(dc, this) : Look()->OnFillRibbonButton(dc, this);
}

void CZavuRibbonButton::OnDrawBorder(CDC* dc) {
    // The menu still opens on a disabled button, so its border is drawn as for an enabled one.
    const CZavuScopedValue disabled(bDisabled, bDisabled && !HasMenu());
    bButtonLook ? Look()->OnDrawRibbonElementAsButtonBorder(dc, this) : Look()->OnDrawRibbonButtonBorder(dc, this);
}

void CZavuRibbonButton::OnDrawMenuArrow(CDC* dc, CRect place) {
    // A menu opens sideways from a menu row, towards the left in a mirrored window, and downwards
    // from the ribbon.
    const int glyph = !IsMenuMode()                ? CZavuMenuImages::kArrowDown
                      : IsMirrored(GetParentWnd()) ? CZavuMenuImages::kLargeArrowLeft
                                                   : CZavuMenuImages::kLargeArrowRight;
    Look()->OnDrawRibbonMenuArrow(dc, this, glyph, place);
}

// ---- images ----

void CZavuRibbonButton::DrawImageAsEnabled(CDC* dc, ImageKind kind, CRect place) {
    const CZavuScopedValue enabled(bDisabled, FALSE);
    DrawImage(dc, kind, place);
}

CSize CZavuRibbonButton::GetTipImageSize() const {
    BOOL isSmall = FALSE;
    return GetCurrentImageSize(isSmall);
}

BOOL CZavuRibbonButton::DrawTipImage(CDC* dc, CRect place) {
    BOOL isSmall = FALSE;
    if (GetCurrentImageSize(isSmall) == CSize(0, 0)) {
        return FALSE;
    }
    DrawImageAsEnabled(dc, isSmall ? SmallImage : LargeImage, place);
    return TRUE;
}

void CZavuRibbonButton::DrawImage(CDC* dc, ImageKind kind, CRect place) {
    // The picture may belong to another element. That one takes on this button's state while it
    // draws, since the state is read from whichever element does the drawing. The recursion ends
    // at an element that is its own source.
    if (CZavuRibbonButton* const source = GetImageSource(); source != this) {
        const CZavuScopedValue disabled(source->bDisabled, bDisabled);
        const CZavuScopedValue highlighted(source->bHighlighted, bHighlighted);
        source->DrawImage(dc, kind, place);
        return;
    }
    if (place.IsRectEmpty()) {
        return;
    }
    // Icons take precedence over image indexes. If the button is marked as having a small icon
    // only, a large request draws nothing and does not fall back to the index.
    if (hIcon || hIconSmall) {
        if (kind == SmallImage || !bSmallIconOnly) {
            DrawIcon(dc, kind, place);
        }
        return;
    }
    const int image = kind == SmallImage ? nSmallImageIndex : nLargeImageIndex;
    if (image < 0) {
        return;
    }
    if (pParentGroup && pParentGroup->GetImageSize() != CSize(0, 0)) {
        pParentGroup->DrawSubItemImage(dc, place, this, nSmallImageIndex);
    } else if (pParentCategory) {
        pParentCategory->OnDrawImage(dc, place, this, kind == LargeImage, image, FALSE);
    }
}

void CZavuRibbonButton::DrawIcon(CDC* dc, ImageKind kind, CRect place) const {
    // Whichever icon is missing is replaced by the other, drawn at the size asked for: a small
    // request with only hIcon set shows hIcon at small size.
    const HICON icon = (kind == SmallImage && hIconSmall) || !hIcon ? hIconSmall : hIcon;
    const CSize size = ScaledImageSize(kind);
    if (!bDisabled) {
        // On a mirrored device context DrawIconEx flips icons unless told not to.
        const UINT flags = DI_NORMAL | (IsMirrored(GetParentWnd()) ? DI_NOMIRROR : 0);
        ::DrawIconEx(*dc, place.left, place.top, icon, size.cx, size.cy, 0, nullptr, flags);
        return;
    }
    // DrawIconEx has no flag for a disabled look, so the icon goes through a temporary image list
    // that can draw one. The size is set before the icon is added.
    CZavuToolBarImages images;
    images.SetImageSize(size);
    images.AddIcon(icon, bAlphaBlendIcon);
    const CZavuImagePass pass(&images, size);
    images.Draw(dc, place.left, place.top, 0, FALSE, TRUE);
}

// ---- in menus and lists ----

/// As an item of an ordinary menu.
void CZavuRibbonButton::DrawAsMenuItem(CDC* dc) {
    const CZavuRibbonButton* const source = GetImageSource();
    // This list holds the icon just for this drawing. It is declared in the outer scope because
    // images may point to it until the item is drawn.
    CZavuToolBarImages icon;
    CZavuToolBarImages* images = nullptr;
    int image = source->nSmallImageIndex;
    if (source->hIcon || source->hIconSmall) {
        icon.SetImageSize(ScaledImageSize(SmallImage));
        image = icon.AddIcon(source->hIconSmall ? source->hIconSmall : source->hIcon, source->bAlphaBlendIcon);
        images = &icon;
    } else if (source->pParentGroup && source->pParentGroup->imagesNormal.GetCount() > 0) {
        images = &source->pParentGroup->imagesNormal;
    } else if (source->pParentCategory) {
        images = &source->pParentCategory->imagesSmall;
    }
    // An index outside the list leaves the item without an image.
    const bool hasImage = images && image >= 0 && image < images->GetCount();

    // A temporary toolbar button takes over text, state and place, so that the row looks like
    // those of ordinary menus.
    CZavuToolbarMenuButton item;
    item.nCommandId = nID;
    item.strText = strText;
    item.iImage = hasImage ? image : -1;
    item.bShowImage = hasImage;
    item.pParentWnd = GetParentWnd();
    item.bMenuItemMode = TRUE;
    item.bRadio = bRadio;
    item.bShowArrow = HasMenu();
    item.nStyle = (IsChecked() ? TBBS_CHECKED : 0) | (IsDisabled() ? TBBS_DISABLED : 0);
    item.rect = rect;
    // A disabled row shows a highlight for keyboard focus but not for the mouse.
    const BOOL isHighlighted = IsDisabled() ? IsFocused() : IsHighlighted() || IsFocused();
    const CZavuImagePass pass(hasImage ? images : nullptr, CZavuToolBar::GetMenuImageSize());
    item.OnDraw(dc, rect, hasImage ? images : nullptr, TRUE, FALSE, isHighlighted, TRUE, TRUE);
}

void CZavuRibbonButton::OnDrawOnList(CDC* dc, const CString& text, int textOffset, CRect line, BOOL selected,
                                     BOOL highlighted) {
    // The list has its own disabled state, which replaces the ribbon's while this line is drawn.
    const CZavuScopedValue disabled(bDisabled, bDisabledInList);
    CRect area(line.left, line.top, line.left + textOffset, line.bottom);
    if (nListStyle == CheckBoxStyle) {
        Look()->OnDrawRibbonCheckBox(dc, this, area, selected, highlighted);
    } else if (nListStyle == RadioButtonStyle) {
        Look()->OnDrawRibbonRadioButton(dc, this, area, selected, highlighted);
    } else if (const CSize size = GetImageSize(SmallImage); size != CSize(0, 0)) {
        area.DeflateRect(Scaled(1), 0);
        DrawImage(dc, SmallImage, {CPoint(area.left, area.top + (area.Height() - size.cy) / 2), size});
    } else if (bDefaultListImage) {
        Look()->OnDrawDefaultRibbonImage(dc, area, FALSE, FALSE, FALSE);
    }
    line.left += textOffset;
    if (HasArrow()) {
        // The arrow gets a square as wide as the line is high: a line from 0 to 200 with a height
        // of 20 leaves the text up to 180.
        const CRect arrow(line.right - line.Height(), line.top, line.right, line.bottom);
        line.right = arrow.left;
        if (HasSplitArea()) {
            constexpr int kLight = 100;
            const COLORREF color = GlobalData().clrTextHilite;
            // All three channels must exceed 100: 255, 255, 255 is light, 255, 255, 80 is not.
            // Only a selected line with light text changes the flag passed to the look.
            const bool isLight = GetRValue(color) > kLight && GetGValue(color) > kLight && GetBValue(color) > kLight;
            Look()->OnDrawMenuArrow(dc, arrow, FALSE, !selected || !isLight, highlighted, FALSE, FALSE);
        } else {
            const int glyph = IsMirrored(GetParentWnd())
                                  ? GlyphFor(CZavuMenuImages::kArrowLeft, CZavuMenuImages::kLargeArrowLeft)
                                  : GlyphFor(CZavuMenuImages::kArrowRight, CZavuMenuImages::kLargeArrowRight);
            Look()->OnDrawRibbonMenuArrow(dc, this, glyph, arrow);
        }
    }
    DrawTextOnList(dc, text, line);
}
