#include "uilib/ribbon/bar/RibbonQuickAccessCustomizeButton.h"

#include "platform/app/drawing/Dc.h"
#include "platform/base/objects/Archive.h"
#include "platform/windows/menus/ClosingPress.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/bar/res/resource.h"
#include "uilib/ribbon/popups/PopupCorner.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonQuickAccessCustomizeButton, CZavuRibbonButton)

namespace {

constexpr int kGlyphCustomize = 29;
constexpr int kGlyphMore = 31;
constexpr int kGlyphMoreRTL = 25;

}  // namespace

CZavuRibbonQuickAccessCustomizeButton::CZavuRibbonQuickAccessCustomizeButton() {
    const CZavuLocalResource resources;
    strMoreButtons.LoadString(IDS_ZAVU_MORE_BUTTONS);
    strToolTip.LoadString(IDS_ZAVU_CUSTOMIZE_QUICK_ACCESS);
}

BOOL CZavuRibbonQuickAccessCustomizeButton::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    CZavuRibbonButton::SetACCData(parent, data);
    if (!arHiddenItems.empty()) {
        data.name = strMoreButtons;
    }
    return TRUE;
}

CString CZavuRibbonQuickAccessCustomizeButton::GetToolTipText() const {
    if (IsDroppedDown()) {
        return {};
    }
    return arHiddenItems.empty() ? CZavuRibbonButton::GetToolTipText() : strMoreButtons;
}

CSize CZavuRibbonQuickAccessCustomizeButton::GetCompactSize(CDC*) {
    const CSize glyph = CZavuMenuImages::Size();
    return {glyph.cx + Scaled(4) + sizeExtra.cx, 2 * glyph.cy + sizeExtra.cy};
}

CSize CZavuRibbonQuickAccessCustomizeButton::GetImageSize(ImageKind) const {
    return CZavuMenuImages::Size();
}

void CZavuRibbonQuickAccessCustomizeButton::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuRibbonButton::CopyFrom(source);
    if (const auto* const other = dynamic_cast<const CZavuRibbonQuickAccessCustomizeButton*>(&source)) {
        strMoreButtons = other->strMoreButtons;
    }
}

void CZavuRibbonQuickAccessCustomizeButton::OnDraw(CDC* dc) {
    if (rect.IsRectEmpty()) {
        return;
    }
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    look->OnFillRibbonButton(dc, this);
    const bool hasHidden = !arHiddenItems.empty();
    const int glyph = !hasHidden ? kGlyphCustomize : GlobalData().bIsRTL ? kGlyphMoreRTL : kGlyphMore;
    SetKeys(hasHidden ? u"00" : u"");
    look->OnDrawRibbonMenuArrow(dc, this, glyph, rect);
    look->OnDrawRibbonButtonBorder(dc, this);
}

// ---- key tip ----

CRect CZavuRibbonQuickAccessCustomizeButton::GetKeyTipRect(CDC* dc, BOOL) {
    const CSize size = GetKeyTipText(dc);
    if (size == CSize(0, 0) || rect.IsRectEmpty() || pParentMenu) {
        return {};
    }
    return {CPoint(rect.left, rect.CenterPoint().y), size};
}

BOOL CZavuRibbonQuickAccessCustomizeButton::OnKeyTip(BOOL) {
    OnLButtonDown(CPoint(-1, -1));
    return FALSE;
}

// ---- its popups ----

void CZavuRibbonQuickAccessCustomizeButton::OnShowPopupMenu() {
    OnLButtonDown(rect.TopLeft());
}

void CZavuRibbonQuickAccessCustomizeButton::OnLButtonDown(CPoint) {
    if (IsDroppedDown()) {
        bHighlighted = TRUE;
        Redraw();
        return;
    }
    if (!pRibbonBar || pRibbonBar->bBackstageViewActive) {
        return;
    }
    CWnd* const window = pParentMenu ? static_cast<CWnd*>(pParentMenu.Get()) : pRibbonBar;
    if (!window->GetSafeHwnd()) {
        return;
    }
    const CPoint corner = PopupCornerBelow(*window, rect);
    if (!arHiddenItems.empty()) {
        ShowHiddenItems(corner);
        return;
    }
    CRect place = rect;
    window->ClientToScreen(&place);
    bDroppedDown = bHighlighted = TRUE;
    Redraw();
    // Who hears of the drawing may have removed the bar.
    if (!pRibbonBar || !pRibbonBar->OnShowRibbonQATMenu(window, corner.x, corner.y, this)) {
        bDroppedDown = bHighlighted = FALSE;
        Redraw();
    }
    ForgetClosingPress(place);
}

void CZavuRibbonQuickAccessCustomizeButton::ShowHiddenItems(CPoint screen) {
    CZavuRibbonElements items;
    for (const auto& item : arHiddenItems) {
        if (item) {
            items.push_back(item);
        }
    }
    auto* const menu = new CZavuRibbonPanelMenu(pRibbonBar, items, TRUE);
    menu->wndRibbonBar.bOneRow = TRUE;
    menu->SetParentRibbonElement(this);
    menu->Create(pRibbonBar, screen.x, screen.y, nullptr);
    if (pRibbonBar && pRibbonBar->nKeyTipsLevel >= 0) {
        pRibbonBar->RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW);
    }
}
