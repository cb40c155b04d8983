#include "uilib/ribbon/popups/RibbonFloaty.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/Answers.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonFloaty, CZavuRibbonPanelMenu)

BEGIN_MESSAGE_MAP(CZavuRibbonFloaty, CZavuRibbonPanelMenu)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_TIMER()
END_MESSAGE_MAP()

namespace {

constexpr BYTE kOpaque = 255;

/// How far a point lies beside a rectangle, the larger of the two ways.
int DistanceFrom(const CRect& rect, CPoint point) {
    const int x = std::max({rect.left - point.x, point.x - rect.right, LONG{0}});
    const int y = std::max({rect.top - point.y, point.y - rect.bottom, LONG{0}});
    return std::max(x, y);
}

}  // namespace

CZavuRibbonFloaty::CZavuRibbonFloaty() : CZavuRibbonFloaty(nullptr, {}) {}

CZavuRibbonFloaty::CZavuRibbonFloaty(CZavuRibbonBar* ribbonBar, const Elements& elements)
    : CZavuRibbonPanelMenu(ribbonBar, elements, TRUE) {
    if (CZavuRibbonFloaty* const former = std::exchange(pCurrent, nullptr); former && former->m_hWnd) {
        former->SendMessage(WM_CLOSE);
    }
    pCurrent = this;
    wndRibbonBar.bFloaty = TRUE;
    m_bNoAnimation = TRUE;
}

CZavuRibbonFloaty::~CZavuRibbonFloaty() {
    LeavePlace();
}

void CZavuRibbonFloaty::OnGone() {
    CZavuRibbonPanelMenu::OnGone();
    LeavePlace();
}

void CZavuRibbonFloaty::LeavePlace() {
    if (pCurrent == this) {
        pCurrent = nullptr;
    }
}

BOOL CZavuRibbonFloaty::Show(CWnd* owner, CPoint screen) {
    if (!Create(owner, screen.x, screen.y, nullptr)) {
        return FALSE;
    }
    if (!bContextMenuMode) {
        UpdateTransparency();
        ApplyTransparency();
    } else if (contextMenuManager) {
        contextMenuManager->m_pFloaty = this;
    }
    return TRUE;
}

int CZavuRibbonFloaty::OnCreate(LPCREATESTRUCT create) {
    if (CZavuRibbonPanelMenu::OnCreate(create) == -1) {
        return -1;
    }
    if (!bContextMenuMode) {
        StartFading();
    }
    return 0;
}

void CZavuRibbonFloaty::OnDestroy() {
    if (pCurrent == this) {
        pCurrent = nullptr;
    }
    if (bContextMenuMode && contextMenuManager && contextMenuManager->m_pFloaty.Get() == this) {
        contextMenuManager->m_pFloaty = {};
    }
    CZavuRibbonPanelMenu::OnDestroy();
}

// ---- fading ----

void CZavuRibbonFloaty::StartFading() {
    constexpr UINT kStepMilliseconds = 100;
    SetTimer(kFadeTimer, kStepMilliseconds);
    ModifyStyleEx(0, WS_EX_LAYERED);
}

void CZavuRibbonFloaty::SetNormalMode() {
    if (bContextMenuMode && m_hWnd) {
        bContextMenuMode = FALSE;
        StartFading();
        UpdateTransparency();
        ApplyTransparency();
    }
}

void CZavuRibbonFloaty::OnTimer(UINT_PTR id) {
    CZavuRibbonPanelMenu::OnTimer(id);
    if (id != kFadeTimer) {
        return;
    }
    if (bContextMenuMode) {
        KillTimer(kFadeTimer);
    } else if (wndRibbonBar.GetPanel()->GetDroppedDown()) {
        bSubMenuHover = TRUE;
    } else if (UpdateTransparency()) {
        ApplyTransparency();
    }
}

BOOL CZavuRibbonFloaty::UpdateTransparency() {
    CRect place;
    GetWindowRect(&place);
    const CPoint cursor = CursorPosition();
    const bool isInside = place.PtInRect(cursor);
    CZavuRibbonPanel& panel = *wndRibbonBar.GetPanel();
    // An edit that the user types in counts as highlighted, wherever the mouse is.
    const bool isHot =
        std::ranges::any_of(panel.arElements, [](const auto& element) { return element->GetHighlighted(); });
    BYTE alpha = kOpaque;
    if (panel.GetDroppedDown() || isHot || panel.GetPressed()) {
        bSubMenuHover = bSubMenuHover && !isInside;
    } else if (IsWindowVisible() && GetActiveMenu() != this) {
        PostMessage(WM_CLOSE);
        return FALSE;
    } else if (isInside) {
        bWasEntered = TRUE;
        bSubMenuHover = FALSE;
    } else if (!bSubMenuHover) {
        // Once the mouse has been there, it may go farther away.
        const int step = GlobalData().Scale(bWasEntered ? 22 : 11);
        const int farthest = GlobalData().Scale(bWasEntered ? 176 : 44);
        const int distance = DistanceFrom(place, cursor);
        if (distance > farthest) {
            PostMessage(WM_CLOSE);
        }
        alpha = distance < step ? 200 : distance < 2 * step ? 100 : distance < 3 * step ? 50 : 0;
    }
    return std::exchange(nAlpha, alpha) != alpha;
}

void CZavuRibbonFloaty::ApplyTransparency() {
    GlobalData().SetLayeredAttrib(m_hWnd, 0, nAlpha, LWA_ALPHA);
    SetShadowTransparency(nAlpha);
}

// ---- screen readers ----

HRESULT CZavuRibbonFloaty::get_accName(VARIANT child, BSTR* name) {
    const bool isItself = child.vt == VT_I4 && child.lVal == CHILDID_SELF;
    return isItself ? AnswerName(u"RibbonMiniToolbar", name) : CZavuRibbonPanelMenu::get_accName(child, name);
}
