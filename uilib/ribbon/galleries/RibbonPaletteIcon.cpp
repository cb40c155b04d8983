/*
 * Draws one cell of a gallery and answers its input: either an item, with an index from 0 up, or
 * one of three small buttons, marked by negative indexes. A cell decides little itself. Tooltips,
 * sizes, item content and the command ID come from the gallery in pPalette, which the methods test
 * for null before use. A click runs from OnClick to the gallery's OnClickPaletteIcon, and for an
 * item on to the command. Cells in a drop-down can be copies, so clicks and check marks are passed
 * to the cell in pOriginal where there is one.
 */
#include "uilib/ribbon/galleries/RibbonPaletteIcon.h"

#include "platform/windows/accessibility/Accessible.h"
#include "uilib/foundation/AccessibilityData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/RibbonPointer.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/galleries/RibbonPaletteButton.h"
#include "uilib/ribbon/galleries/res/resource.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/commands/Labels.h"

IMPLEMENT_DYNCREATE(CZavuRibbonPaletteIcon, CZavuRibbonButton)

CZavuRibbonPaletteIcon::CZavuRibbonPaletteIcon(CZavuRibbonPaletteButton* palette, int index)
    : nIndex(index), nImageIndex(index), pPalette(palette) {}

void CZavuRibbonPaletteIcon::OnGone() {
    CZavuRibbonButton::OnGone();
    pPalette = nullptr;
}

// The copy points to the same gallery as its source. rectCheck is not taken over, as it depends on
// where the copy itself is laid out; OnAfterChangeRect works it out again.
void CZavuRibbonPaletteIcon::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuRibbonButton::CopyFrom(source);
    if (const auto* const icon = dynamic_cast<const CZavuRibbonPaletteIcon*>(&source)) {
        nIndex = icon->nIndex;
        nImageIndex = icon->nImageIndex;
        pPalette = icon->pPalette;
        bChecked = icon->bChecked;
        bItemChecked = icon->bItemChecked;
    }
}

CWnd* CZavuRibbonPaletteIcon::GetParentWnd() const {
    // In the drop-down it lies in another window than its gallery.
    return pParentMenu || !pPalette ? CZavuRibbonButton::GetParentWnd() : pPalette->GetParentWnd();
}

CString CZavuRibbonPaletteIcon::GetToolTipText() const {
    return pPalette ? pPalette->GetIconToolTip(this) : CString();
}

CString CZavuRibbonPaletteIcon::GetDescription() const {
    return pPalette ? pPalette->GetIconDescription(this) : CString();
}

UINT CZavuRibbonPaletteIcon::GetNotifyID() const {
    return pPalette ? pPalette->GetID() : 0;
}

// ---- place ----

CSize CZavuRibbonPaletteIcon::GetRegularSize(CDC*) {
    return pPalette ? pPalette->GetCellSize() : CSize(0, 0);
}

void CZavuRibbonPaletteIcon::OnAfterChangeRect(CDC* dc) {
    CZavuRibbonButton::OnAfterChangeRect(dc);
    UpdateCheckRect();
}

// An empty rectCheck stands for "no check box": drawing, clicks and the space key test just that.
// It is therefore emptied first and filled only for a laid out item. Where Scaled(3) is 3, an item
// at (10, 20) has its box at (13, 23).
void CZavuRibbonPaletteIcon::UpdateCheckRect() {
    constexpr int kFromEdge = 3;
    rectCheck.SetRectEmpty();
    if (pPalette && pPalette->bItemCheckBoxes && IsItem() && !rect.IsRectEmpty()) {
        rectCheck =
            CRect(rect.TopLeft() + CSize(Scaled(kFromEdge), Scaled(kFromEdge)), Look()->GetCheckRadioDefaultSize());
    }
}

// ---- drawing ----

void CZavuRibbonPaletteIcon::OnDraw(CDC* dc) {
    if (rect.IsRectEmpty() || !pPalette) {
        return;
    }
    if (!IsItem()) {
        const int glyph = nIndex == kScrollUp     ? CZavuMenuImages::kArrowUp
                          : nIndex == kScrollDown ? CZavuMenuImages::kArrowDown
                                                  : CZavuMenuImages::kCustomizeDown;
        CRect place = rect;
        if (nIndex == kMore) {
            // Keeps the glyph near the top of a tall button. With a width of 15 and Scaled(2)
            // being 2, the glyph's place is at most 17 high.
            place.bottom = std::min(place.bottom, place.top + place.Width() + Scaled(2));
        }
        Look()->OnDrawRibbonGalleryButton(dc, this);
        Look()->OnDrawRibbonPaletteIconGlyph(dc, this, glyph, place);
        return;
    }
    if (pPalette->IsDisabled() && GetParentWnd() == pPalette->GetParentWnd()) {
        return;  // a drop-down that was open before keeps its items
    }
    // Items with images always have a frame; those the gallery draws itself have one only with
    // bDrawItemFrame. Without it the background is not filled and textColor stays CLR_NONE.
    const bool hasFrame = !pPalette->bOwnerDrawItems || pPalette->bDrawItemFrame;
    COLORREF textColor = CLR_NONE;
    if (hasFrame) {
        // A disabled item is filled as if it were not selected. The change to bChecked lasts only
        // for this block, so the selection itself is kept.
        const CZavuScopedValue checked(bChecked, IsDisabled() ? FALSE : bChecked);
        textColor = OnFillBackground(dc);
    }
    pPalette->OnDrawPalette(dc, rect, nImageIndex, this, textColor);
    if (!rectCheck.IsRectEmpty()) {
        Look()->OnDrawCheckBoxEx(dc, rectCheck, bItemChecked, FALSE, FALSE, !pPalette->IsDisabled());
    }
    if (hasFrame) {
        OnDrawBorder(dc);
    }
}

// ---- the mouse and the keyboard ----

BOOL CZavuRibbonPaletteIcon::IsAutoRepeatMode(int&) const {
    return nIndex == kScrollUp || nIndex == kScrollDown;
}

// Goes straight to the gallery, without OnBeforeIconClick and without sending the command. Only
// the two scroll buttons repeat.
BOOL CZavuRibbonPaletteIcon::OnAutoRepeat() {
    if (IsDisabled() || !pPalette) {
        return FALSE;
    }
    pPalette->OnClickPaletteIcon(this);
    return TRUE;
}

BOOL CZavuRibbonPaletteIcon::IsMenuModeExempt() const {
    return !pPalette || !pPalette->IsMenuModeRestricted();
}

void CZavuRibbonPaletteIcon::OnLButtonDown(CPoint point) {
    if (nIndex != kMore || !pPalette) {
        CZavuRibbonButton::OnLButtonDown(point);
        return;
    }
    // The drop-down opens on the press, not on the click. The button's own state is cleared and
    // redrawn before that.
    bPressed = bHighlighted = FALSE;
    Redraw();
    pPalette->OnShowPopupMenu();
}

void CZavuRibbonPaletteIcon::OnClick(CPoint point) {
    CZavuRibbonPaletteButton* const palette = pPalette;
    if (!palette || !palette->OnBeforeIconClick(this)) {
        return;
    }
    // A click in the check box ends here: it neither selects the item nor sends the command.
    if (!rectCheck.IsRectEmpty() && rectCheck.PtInRect(point)) {
        ToggleCheck();
        return;
    }
    auto* const original = dynamic_cast<CZavuRibbonPaletteIcon*>(pOriginal.Get());
    CZavuRibbonPaletteIcon* const icon = original ? original : this;
    // These are read before the gallery handles the click. After that call only locals are used,
    // so nothing depends on what the handler does to this icon.
    const bool isItem = IsItem();
    CZavuRibbonPanelMenuBar* const menuBar = pParentMenu ? pParentMenu : palette->pParentMenu;
    palette->OnClickPaletteIcon(icon);
    if (!isItem) {
        return;
    }
    // In a menu, the menu bar handles the click as one on the gallery, not on this icon. Elsewhere
    // the gallery sends its command directly.
    if (menuBar) {
        palette->bFocused = FALSE;
        palette->OnSetFocus(FALSE);
        menuBar->OnClickButton(palette);
    } else {
        palette->NotifyCommand(FALSE);
    }
}

void CZavuRibbonPaletteIcon::OnHighlight(BOOL highlighted) {
    CZavuRibbonPaletteButton* const palette = pPalette;
    const CWnd* const window = GetParentWnd();
    if (!palette || !IsItem() || !window || !window->m_hWnd) {
        return;
    }
    if (!highlighted) {
        // The pointer knows already what is highlighted next.
        const RibbonPointer* const pointer = RibbonPointer::In(GetParentWnd());
        const auto* const next =
            dynamic_cast<const CZavuRibbonPaletteIcon*>(pointer ? pointer->GetHot().Get() : nullptr);
        // Going from item 2 to item 5 of the same gallery sends no -1 for item 2, since item 5
        // reports itself. Only leaving the gallery's items reports -1.
        if (next && next != this && next->IsItem() && next->pPalette == pPalette) {
            return;
        }
    }
    palette->NotifyHighlightListItem(highlighted ? nIndex : -1);
}

LRESULT CZavuRibbonPaletteIcon::NotifyHighlightListItem(int index) {
    return pPalette ? pPalette->NotifyHighlightListItem(index) : 0;
}

// FALSE leaves the key to the caller, as for the space key on an item without a check box.
BOOL CZavuRibbonPaletteIcon::OnNavigateKey(UINT key) {
    if (key != VK_SPACE || rectCheck.IsRectEmpty()) {
        return FALSE;
    }
    ToggleCheck();
    return TRUE;
}

// The state changes before the gallery is told, so OnIconSelected already finds the new one.
// SetItemChecked alone does not call it.
void CZavuRibbonPaletteIcon::ToggleCheck() {
    SetItemChecked(!bItemChecked);
    if (pPalette) {
        auto* const original = dynamic_cast<CZavuRibbonPaletteIcon*>(pOriginal.Get());
        pPalette->OnIconSelected(original ? original : this);
    }
}

void CZavuRibbonPaletteIcon::SetItemChecked(BOOL checked) {
    const auto set = [checked](CZavuRibbonPaletteIcon& icon) {
        icon.bItemChecked = checked;
        icon.Redraw();
    };
    set(*this);
    if (auto* const original = dynamic_cast<CZavuRibbonPaletteIcon*>(pOriginal.Get())) {
        set(*original);
    }
    CZavuRibbonBar* const bar = pPalette ? pPalette->GetRibbonBar() : nullptr;
    if (!bar || pPalette->bQuickAccessCopy) {
        return;
    }
    CZavuRibbonElements others;
    bar->GetElementsByID(pPalette->GetID(), others);
    for (CZavuBaseRibbonElement* const other : others) {
        auto* const gallery = dynamic_cast<CZavuRibbonPaletteButton*>(other);
        // Items are matched by nIndex and not by position, because captions lie among them in
        // arIcons: after two captions, item 4 is at position 6.
        for (std::size_t index = 0; gallery && gallery != pPalette && index < gallery->arIcons.size(); ++index) {
            auto* const icon = dynamic_cast<CZavuRibbonPaletteIcon*>(gallery->arIcons[index].get());
            if (icon && icon->nIndex == nIndex) {
                set(*icon);
            }
        }
    }
}

// What is added is the gallery, not the single cell. In menu mode the bar is asked for the gallery
// by its command ID; without a bar the result is FALSE.
BOOL CZavuRibbonPaletteIcon::AddToQuickAccessToolbar(CZavuRibbonQuickAccessToolbar* toolbar) {
    const CZavuRibbonBar* const bar = bMenuMode && pPalette ? pPalette->GetRibbonBar() : nullptr;
    CZavuBaseRibbonElement* const gallery = !bMenuMode ? pPalette.Get()
                                            : bar      ? bar->FindByID(pPalette->GetID(), FALSE)
                                                       : nullptr;
    return gallery && gallery->AddToQuickAccessToolbar(toolbar);
}

// ---- screen readers ----

BOOL CZavuRibbonPaletteIcon::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    // The base fills in the data first, and the cases below overwrite what differs for a gallery.
    CZavuRibbonButton::SetACCData(parent, data);
    if (!pPalette) {
        return TRUE;
    }
    if (nIndex == kMore) {
        data.role = ROLE_SYSTEM_BUTTONDROPDOWNGRID;
        data.state = STATE_SYSTEM_HASPOPUP | (IsDroppedDown() ? STATE_SYSTEM_PRESSED : 0);
        data.defaultAction = IsDroppedDown() ? u"Close" : u"Open";
        data.name = WithoutMnemonics(pPalette->strText);
        data.description = GetToolTipText();
    } else if (IsItem()) {
        data.role = ROLE_SYSTEM_LISTITEM;
        // The highlighted item is reported as focused and selected. The gallery's chosen item and
        // a ticked check box both appear as checked.
        data.state = STATE_SYSTEM_FOCUSABLE | STATE_SYSTEM_SELECTABLE |
                     (IsHighlighted() ? STATE_SYSTEM_FOCUSED | STATE_SYSTEM_SELECTED : 0) |
                     (bChecked || bItemChecked ? STATE_SYSTEM_CHECKED : 0);
        data.defaultAction = u"DoubleClick";
        data.name = GetToolTipText();
    } else {
        data.name = LibraryString(nIndex == kScrollUp ? IDS_ZAVU_GALLERY_UP : IDS_ZAVU_GALLERY_DOWN);
        data.description = GetToolTipText();
    }
    return TRUE;
}

// The base is not called, so items and scroll buttons add no key tips.
void CZavuRibbonPaletteIcon::AddToKeyTips(CZavuRibbonKeyTips& keyTips) {
    if (nIndex == kMore && pPalette) {
        pPalette->AddToKeyTips(keyTips);
    }
}
