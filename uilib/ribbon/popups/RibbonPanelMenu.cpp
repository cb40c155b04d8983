#include "uilib/ribbon/popups/RibbonPanelMenu.h"

#include <cstdlib>

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/MenuSite.h"

IMPLEMENT_DYNAMIC(CZavuRibbonPanelMenu, CZavuPopupMenu)

BEGIN_MESSAGE_MAP(CZavuRibbonPanelMenu, CZavuPopupMenu)
ON_WM_KEYDOWN()
ON_WM_MOUSEWHEEL()
ON_WM_LBUTTONDOWN()
ON_WM_DESTROY()
END_MESSAGE_MAP()

CZavuRibbonPanelMenu::CZavuRibbonPanelMenu(CZavuRibbonPaletteButton* gallery) : wndRibbonBar(gallery) {
    bScrolling = TRUE;
}

BOOL CZavuRibbonPanelMenu::IsScrollDownAvailable() {
    const CZavuRibbonPanel* const panel = wndRibbonBar.GetPanel();
    return !panel || panel->bMoreBelow;
}

int CZavuRibbonPanelMenu::GetBorderSize() const {
    return wndRibbonBar.bShowAsMenu
               ? CZavuPopupMenu::GetBorderSize()
               : CZavuVisualManager::GetInstance()->GetRibbonPopupBorderSize(const_cast<CZavuRibbonPanelMenu*>(this));
}

void CZavuRibbonPanelMenu::DrawFrame(CDC* dc) {
    CZavuPopupMenu::DrawFrame(dc);
    wndRibbonBar.OnDrawMenuBorder(dc);
}

void CZavuRibbonPanelMenu::OnKeyDown(UINT key, UINT repeats, UINT flags) {
    const CZavuWeakPtr alive(this);
    if (!wndRibbonBar.OnKey(key) && alive) {
        CZavuPopupMenu::OnKeyDown(key, repeats, flags);
    }
}

BOOL CZavuRibbonPanelMenu::OnMouseWheel(UINT keys, short delta, CPoint point) {
    if (bInWheel) {
        return TRUE;
    }
    const CZavuScopedValue once(bInWheel, TRUE);
    const int former = wndRibbonBar.nFirstVisibleRow;
    for (int step = std::abs(m_wheel.TurnNotches(delta)); step > 0; --step) {
        if (!IsScrollUpAvailable() && !IsScrollDownAvailable()) {
            wndRibbonBar.ScrollVertically(delta < 0 ? SB_LINEDOWN : SB_LINEUP);
            continue;
        }
        if (delta > 0 ? !IsScrollUpAvailable() : !IsScrollDownAvailable()) {
            break;
        }
        wndRibbonBar.nFirstVisibleRow += delta > 0 ? -1 : 1;
        wndRibbonBar.AdjustLocations();
        AdjustScrolling(FALSE);
    }
    if (wndRibbonBar.nFirstVisibleRow != former) {
        wndRibbonBar.RedrawWindow();
    }
    // Another item lies under the mouse now, and a click means that one.
    wndRibbonBar.ScreenToClient(&point);
    wndRibbonBar.SendMessage(WM_MOUSEMOVE, keys, MAKELPARAM(point.x, point.y));
    return TRUE;
}

void CZavuRibbonPanelMenu::OnLButtonDown(UINT keys, CPoint point) {
    CZavuPopupMenu::OnLButtonDown(keys, point);
    // The application menu has buttons in its frame.
    if (wndRibbonBar.IsMainPanel()) {
        ClientToScreen(&point);
        wndRibbonBar.ScreenToClient(&point);
        wndRibbonBar.GetPanel()->MouseButtonDown(point);
    }
}

void CZavuRibbonPanelMenu::ChooseFirstItem(CZavuPopupMenu* popup) {
    auto* const menu = dynamic_cast<CZavuRibbonPanelMenu*>(popup);
    if (CZavuRibbonPanel* const panel = menu ? menu->wndRibbonBar.GetPanel() : nullptr) {
        panel->ChooseFirstCommand();
    } else if (popup && popup->m_hWnd) {
        popup->SendMessage(WM_KEYDOWN, VK_HOME);
    }
}

void CZavuRibbonPanelMenu::CloseWithCommand() {
    for (CZavuPopupMenu* parent = GetParentPopupMenu(); parent; parent = parent->GetParentPopupMenu()) {
        if (auto* const ribbonMenu = dynamic_cast<CZavuRibbonPanelMenu*>(parent)) {
            ribbonMenu->bCommandChosen = TRUE;
        }
    }
    DestroyWindow();
}

void CZavuRibbonPanelMenu::OnDestroy() {
    CZavuRibbonBar* const bar = bEscapeClosed ? wndRibbonBar.GetRibbonBar() : nullptr;
    const bool isKeyTipMode = bar && bar->nKeyTipsLevel >= 0;
    const bool hasKeyTips = wndRibbonBar.HasKeyTips();
    CZavuPopupMenu::OnDestroy();
    if (!isKeyTipMode) {
        return;
    }
    // The user is back where the popup was opened.
    if (hasKeyTips) {
        bar->ShowPreviousKeyTips();
    } else {
        bar->UpdateKeyTips(FALSE);
    }
}
