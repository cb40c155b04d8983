#include "uilib/ribbon/keys/RibbonKeyTip.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/ribbon/elements/BaseRibbonElement.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/menus/PopupMenu.h"

BEGIN_MESSAGE_MAP(CZavuRibbonKeyTip, CWnd)
ON_WM_PAINT()
ON_WM_DESTROY()
END_MESSAGE_MAP()

CZavuRibbonKeyTip::CZavuRibbonKeyTip(CZavuBaseRibbonElement* element, BOOL menu) : pElement(element), bIsMenu(menu) {}

CZavuRibbonKeyTip::~CZavuRibbonKeyTip() {
    DestroyWindow();
}

CString CZavuRibbonKeyTip::GetKeys() const {
    CString keys;
    if (pElement) {
        keys = bIsMenu ? pElement->strMenuKeys : pElement->strKeys;
    }
    return keys.MakeUpper();
}

BOOL CZavuRibbonKeyTip::Show(BOOL reposition) {
    if (!pElement) {
        Hide();
        return FALSE;
    }
    if (m_hWnd && !reposition) {
        ShowWindow(SW_SHOWNOACTIVATE);
        return TRUE;
    }
    const CRect place = GetWantedRect();
    if (place.IsRectEmpty()) {
        return FALSE;
    }
    if (pElement->IsScrolledOut()) {
        Hide();
        return TRUE;
    }
    if (m_hWnd) {
        SetWindowPos(nullptr, place.left, place.top, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
    } else if (!CreateTip(place)) {
        return FALSE;
    }
    rectScreen = place;
    ShowWindow(SW_SHOWNOACTIVATE);
    return TRUE;
}

CRect CZavuRibbonKeyTip::GetWantedRect() const {
    CWnd* const host = pElement->GetParentWnd();
    if (!host || !host->m_hWnd) {
        return {};
    }
    CRect place;
    {
        CClientDC dc(nullptr);
        const CZavuSavedDC saved(&dc);
        dc.SelectObject(&GlobalData().fontRegular);
        place = pElement->GetKeyTipRect(&dc, bIsMenu);
    }
    if (!place.IsRectEmpty()) {
        host->ClientToScreen(&place);
        CZavuGlobalUtils::AdjustRectToWorkArea(place);
    }
    return place;
}

BOOL CZavuRibbonKeyTip::CreateTip(const CRect& screen) {
    const bool translucent =
        pElement->IsDisabled() && CZavuVisualManager::GetInstance()->IsRibbonDisabledKeyTipTranslucent();
    const LPCTSTR windowClass =
        AfxRegisterWndClass(CS_SAVEBITS, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_BTNFACE));
    // Clicks go to the command below. Without an owner it would be a window of its own on the desktop.
    if (!CreateEx(WS_EX_TOOLWINDOW | WS_EX_TOPMOST | WS_EX_LAYERED | WS_EX_TRANSPARENT, windowClass, u"", WS_POPUP,
                  screen, pElement->GetParentWnd()->GetTopLevelParent(), 0)) {
        return FALSE;
    }
    constexpr BYTE kHalf = 128;
    constexpr BYTE kWhole = 255;
    GlobalData().SetLayeredAttrib(m_hWnd, 0, translucent ? kHalf : kWhole, LWA_ALPHA);
    return TRUE;
}

void CZavuRibbonKeyTip::Hide() {
    if (m_hWnd && IsWindowVisible()) {
        ShowWindow(SW_HIDE);
        UpdateMenuShadow();
    }
}

void CZavuRibbonKeyTip::UpdateMenuShadow() const {
    const CZavuPopupMenu* const menu = CZavuPopupMenu::GetActiveMenu();
    if (menu && CWnd::FromHandlePermanent(menu->m_hWnd) && !rectScreen.IsRectEmpty()) {
        CZavuPopupMenu::UpdateAllShadows(&rectScreen);
    }
}

void CZavuRibbonKeyTip::OnPaint() {
    CPaintDC paint(this);
    if (!pElement) {
        return;
    }
    CZavuMemDC buffer(paint, this);
    CDC& dc = buffer.GetDC();
    const CZavuSavedDC saved(&dc);
    dc.SelectObject(&GlobalData().fontRegular);
    dc.SetBkMode(TRANSPARENT);
    CRect all;
    GetClientRect(&all);
    pElement->OnDrawKeyTip(&dc, all, bIsMenu);
}

void CZavuRibbonKeyTip::OnDestroy() {
    Hide();
    CWnd::OnDestroy();
}
