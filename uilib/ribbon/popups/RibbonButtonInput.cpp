// What a ribbon button does when the user clicks it, types its key tip, or opens its menu.

#include "platform/windows/accessibility/Accessible.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/foundation/AccessibilityData.h"
#include "uilib/foundation/OwnedList.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/elements/RibbonButton.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"

namespace {

bool IsMirrored(const CWnd& window) {
    return (window.GetExStyle() & WS_EX_LAYOUTRTL) != 0;
}

/// All but the one that shows the button.
void CloseOtherMenus(const CWnd& host) {
    CZavuPopupMenu* const active = CZavuPopupMenu::GetActiveMenu();
    const auto* const bar = dynamic_cast<const CZavuPopupMenuBar*>(&host);
    if (active && !(bar && bar->GetPopup() == active)) {
        active->SendMessage(WM_CLOSE);
    }
}

/// The ribbon passes the commands on to its frame.
CWnd* GetPopupParent(const CZavuRibbonButton& button, CWnd& window) {
    CZavuRibbonBar* const bar = button.GetRibbonBar();
    return bar && bar->m_hWnd ? bar : &window;
}

void ShowSystemMenu(CZavuRibbonButton& button, CWnd& window) {
    CloseOtherMenus(window);
    if (button.GetParentWnd() != &window || !window.m_hWnd) {
        return;  // the button has gone with them
    }
    const bool isMirrored = IsMirrored(window);
    CRect place = button.rect;
    window.ClientToScreen(&place);
    auto* const popup = new CZavuPopupMenu;
    popup->bDestroyMenuOnExit = FALSE;
    popup->bRightAlign = button.bRightAlignMenu && !isMirrored;
    // A popup that cannot be made goes, and tells the button so.
    popup->SetParentRibbonElement(&button);
    popup->Create(GetPopupParent(button, window), button.bRightAlignMenu || isMirrored ? place.right : place.left,
                  place.bottom, button.hMenu);
}

void ShowSubItems(CZavuRibbonButton& button, CWnd& window) {
    CZavuRibbonElements items;
    bool areAllPlain = button.CanUseDefaultMenuLook() != FALSE;
    for (const auto& item : button.arSubItems) {
        items.push_back(item.get());
        areAllPlain = areAllPlain && item->bMenuItemLook;
    }
    const CZavuRibbonPanel* const panel = button.GetParentPanel();
    const CZavuRibbonPanel* const originalPanel = button.pOriginal ? button.pOriginal->GetParentPanel() : nullptr;
    const bool isMirrored = IsMirrored(window);
    const bool isAtRight = button.bRightAlignMenu || isMirrored;
    CRect place = button.rect;
    window.ClientToScreen(&place);

    auto* const popup = new CZavuRibbonPanelMenu(button.GetRibbonBar(), items, FALSE);
    CZavuRibbonPanelMenuBar& bar = popup->wndRibbonBar;
    bar.bShowAsMenu = TRUE;
    bar.bMenuImageColumn = areAllPlain && !(originalPanel && originalPanel->IsMainPanel());
    popup->bRightAlign = button.bSubItemsPrivate && button.bRightAlignMenu && !isMirrored;
    CPoint at(isAtRight ? place.right : place.left, place.bottom);
    if (CRect area; button.IsMenuMode() && panel && panel->GetSubMenuLocation(area)) {
        window.ClientToScreen(&area);
        at = CPoint(isMirrored ? area.right : area.left, area.top);
        bar.SetPreferredSize(area.Width(), area.Height());
        bar.bMenuImageColumn = FALSE;
    } else if (button.IsMenuMode()) {
        at = CPoint(isMirrored ? place.left : place.right, place.top);
    }
    popup->SetParentRibbonElement(&button);
    popup->Create(GetPopupParent(button, window), at.x, at.y, nullptr);
}

}  // namespace

// ---- the mouse ----

void CZavuRibbonButton::OnMouseMove(CPoint point) {
    if (!HasSplitArea() && !(HasMenu() && HasCommand())) {
        return;
    }
    const BOOL isMenuHot = rectMenu.PtInRect(point);
    const BOOL isCommandHot = rectCommand.PtInRect(point);
    if (isMenuHot == bMenuAreaHot && isCommandHot == bCommandAreaHot) {
        return;
    }
    bMenuAreaHot = isMenuHot;
    bCommandAreaHot = isCommandHot;
    Redraw();
    if (pParentMenu) {
        pParentMenu->OnChangeHighlighted(this);
    }
}

void CZavuRibbonButton::OnLButtonDown(CPoint point) {
    CZavuBaseRibbonElement::OnLButtonDown(point);
    // In menus, sub-menus open when the mouse rests on them.
    if (!HasMenu() || IsMenuMode() || (!rectMenu.IsRectEmpty() && !rectMenu.PtInRect(point))) {
        return;
    }
    if (!IsDisabled() || (!bIsDefaultCommand && !rectCommand.IsRectEmpty())) {
        OnShowPopupMenu();
    }
}

void CZavuRibbonButton::OnLButtonUp(CPoint point) {
    const bool isMenuItem = IsMenuMode() && !IsBackstageMode();
    if (IsDisabled() || !IsHighlighted() || !(IsPressed() || isMenuItem)) {
        return;
    }
    const bool isOnCommand = rectCommand.PtInRect(point);
    if (IsDroppedDown() ? isOnCommand && isMenuItem : isOnCommand || rectCommand.IsRectEmpty()) {
        OnClick(point);
    }
}

void CZavuRibbonButton::OnClick(CPoint) {
    if (IsMenuMode() && HasMenu() && rectCommand.IsRectEmpty()) {
        return;
    }
    if (pParentMenu) {
        pParentMenu->OnClickButton(this);
    } else {
        NotifyCommand(FALSE);
    }
}

void CZavuRibbonButton::OnUpdateCmdUI(CZavuRibbonCmdUI* cmdUI, CFrameWnd* target, BOOL disableIfNoHandler) {
    CZavuBaseRibbonElement::OnUpdateCmdUI(cmdUI, target, disableIfNoHandler && !HasOnlyMenu());
}

// ---- the menu ----

void CZavuRibbonButton::OnShowPopupMenu() {
    CZavuBaseRibbonElement::OnShowPopupMenu();
    CWnd* const window = GetParentWnd();
    if (!window || !window->m_hWnd) {
        return;
    }
    if (bIsWindowsMenu) {
        FillWindowsList();
    }
    if (!arSubItems.empty()) {
        ShowSubItems(*this, *window);
    } else if (hMenu) {
        ShowSystemMenu(*this, *window);
    }
}

void CZavuRibbonButton::ClosePopupMenu() {
    for (auto* const item : PointersTo(arSubItems)) {
        item->ClosePopupMenu();
    }
    CZavuBaseRibbonElement::ClosePopupMenu();
}

// ---- key tips ----

CRect CZavuRibbonButton::GetKeyTipRect(CDC* dc, BOOL menu) {
    const CSize size = GetKeyTipText(dc);
    if (size == CSize(0, 0) || rect.IsRectEmpty()) {
        return {};
    }
    const CSize half(size.cx / 2, size.cy / 2);
    const CPoint center = rect.CenterPoint();
    CPoint at(menu ? rect.right - half.cx : rect.left + Scaled(10), rect.bottom - half.cy);

    CRect panelArea(0, 0, 0, 0);
    const CZavuRibbonPanel* const panel = GetParentPanel();
    if (panel && !IsMenuMode() && !(bQuickAccessCopy && bToolbarRow) && !IsDefaultPanelButton()) {
        panelArea = panel->rect;
        panelArea.bottom -= panel->rectCaption.Height();
        if (!panelArea.IsRectEmpty()) {
            at.y = panelArea.bottom - half.cy;
        }
    }

    const bool isInRow = bQuickAccessCopy || bToolbarRow;
    if (IsBackstageMode()) {
        at = arSubItems.empty() ? CPoint(rect.left + GetHorzMargin() + half.cx, center.y - size.cy)
                                : CPoint(rect.left + szMargin.cx - size.cx, rect.top - Scaled(1));
    } else if (IsDefaultPanelButton() && !isInRow) {
        at = CPoint(center.x - half.cx, rect.bottom);
    } else if (IsMainButton()) {
        at = center - half;
    } else if (bLargeLayout || bToolbarRow) {
        if (bTextBesideImage) {
            at.y = rect.bottom - size.cy - Scaled(4);
            at.x = menu ? at.x : rect.left + GetImageSize(LargeImage).cx - size.cx + Scaled(4);
        } else if (!menu) {
            at.x = center.x - half.cx;
        }
    } else if (IsMenuMode()) {
        at.y = center.y;
    } else {
        if (bQuickAccessCopy) {
            at = CPoint(center.x - half.cx, center.y);
        }
        // Small buttons lie in up to three rows, whose key tips must not cover each other.
        if (!panelArea.IsRectEmpty()) {
            const int middle = panelArea.CenterPoint().y;
            if (rect.top <= middle && rect.bottom >= middle) {
                at.y = center.y - half.cy;
            } else if (rect.bottom < middle) {
                at.y = rect.top - half.cy;
            }
        }
    }
    if (bAccessibleChild) {
        at.y += Scaled(2);
    }
    return {at, size};
}

BOOL CZavuRibbonButton::OnKeyTip(BOOL menu) {
    if (IsDisabled()) {
        return FALSE;
    }
    if (rect.IsRectEmpty()) {
        return CZavuBaseRibbonElement::OnKeyTip(menu);
    }
    CZavuRibbonPanel* const panel = GetParentPanel();
    if (GetBackstageSubItem()) {
        if (panel) {
            panel->SetFocused(this);
            panel->SelectPage(this);
        }
        return TRUE;
    }
    if (!HasMenu() || (!menu && !strMenuKeys.IsEmpty())) {
        // Before the next line ends the text. In a popup, the command is posted.
        CZavuRibbonEditCtrl::EndForCommand(GetTopLevelFrame(), pParentMenu != nullptr);
        windows::ReturnKeyboard();
        OnClick(rect.TopLeft());
        return TRUE;
    }
    // In a gallery the popup belongs to one of its parts.
    if (GetDroppedDown()) {
        return TRUE;
    }
    if (CZavuRibbonBar* const bar = GetRibbonBar()) {
        bar->RemoveKeyTips();
    }
    if (panel) {
        panel->SetFocused(this);
    }
    OnShowPopupMenu();
    if (const CZavuBaseRibbonElement* const open = GetDroppedDown()) {
        CZavuRibbonPanelMenu::ChooseFirstItem(open->pPopupMenu);
    }
    return hMenu && arSubItems.empty();
}

// ---- screen readers ----

void CZavuRibbonButton::OnAccDefaultAction() {
    // In a menu a click opens nothing, since the mouse has done that by resting on the item.
    if (!IsMenuMode() || !OpensByPress()) {
        PostClick();
    } else if (IsDroppedDown()) {
        ClosePopupMenu();
    } else {
        CZavuBaseRibbonElement::OnLButtonDown(rect.CenterPoint());
        OnShowPopupMenu();
    }
}

/// The other part has the button's command.
bool CZavuRibbonButton::OpensByPress() const {
    return HasMenu() && (IsDroppedDown() || rectCommand.IsRectEmpty());
}

CPoint CZavuRibbonButton::GetPressPoint() const {
    const CRect& part = OpensByPress() ? rectMenu : rectCommand;
    return (part.IsRectEmpty() ? rect : part).CenterPoint();
}

BOOL CZavuRibbonButton::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    CZavuBaseRibbonElement::SetACCData(parent, data);
    if (!HasMenu()) {
        return TRUE;
    }
    data.role = ROLE_SYSTEM_BUTTONDROPDOWN;
    data.state |= IsCommandAreaHighlighted() ? 0 : STATE_SYSTEM_HASPOPUP;
    data.state |= IsDroppedDown() ? STATE_SYSTEM_PRESSED : 0;
    if (OpensByPress()) {
        data.defaultAction = IsDroppedDown() ? u"Close" : u"Open";
    }
    return TRUE;
}
