#include "uilib/toolbars/menus/ShadowWnd.h"

#include <cstdlib>

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/Selected.h"

BEGIN_MESSAGE_MAP(CZavuShadowWnd, CMiniFrameWnd)
ON_WM_SIZE()
ON_WM_ERASEBKGND()
ON_WM_MOUSEACTIVATE()
END_MESSAGE_MAP()

CZavuShadowWnd::CZavuShadowWnd(CWnd* owner, int depth, int renderDepth, CSize corner)
    : pOwnerWnd(owner),
      nDepth(std::abs(depth)),
      nRenderDepth(renderDepth == 0 ? nDepth : std::abs(renderDepth)),
      sizeCorner(corner) {}

BOOL CZavuShadowWnd::Create() {
    const CZavuWeakPtr<CZavuShadowWnd> self(this);
    const LPCTSTR windowClass =
        AfxRegisterWndClass(CS_SAVEBITS, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_BTNFACE));
    bRTL = (pOwnerWnd->GetExStyle() & WS_EX_LAYOUTRTL) != 0;
    if (!GlobalData().HasLayeredWindows() || !GlobalData().IsHighColor() ||
        !CreateEx(WS_EX_LAYERED | WS_EX_TOOLWINDOW, windowClass, u"", WS_POPUP | WS_DISABLED, CRect(),
                  pOwnerWnd->GetParent())) {
        delete self.Get();
        return FALSE;
    }
    renderer.Create(nRenderDepth, CZavuVisualManager::GetInstance()->GetShadowWindowColor());
    return TRUE;
}

void CZavuShadowWnd::Reposition() {
    CRect place;
    pOwnerWnd->GetWindowRect(&place);
    place.OffsetRect(bRTL ? -nDepth : nDepth, nDepth);
    // It gets its picture with its size, before it is seen.
    SetWindowPos(nullptr, place.left, place.top, place.Width(), place.Height(), SWP_NOACTIVATE | SWP_NOZORDER);
    if (!IsWindowVisible()) {
        SetWindowPos(pOwnerWnd, 0, 0, 0, 0, SWP_NOACTIVATE | SWP_NOMOVE | SWP_NOSIZE | SWP_SHOWWINDOW);
    }
}

void CZavuShadowWnd::OnSize(UINT kind, int width, int height) {
    CMiniFrameWnd::OnSize(kind, width, height);
    Repaint();
}

void CZavuShadowWnd::SetTransparency(BYTE alpha) {
    if (std::exchange(nAlpha, alpha) != alpha) {
        Repaint();
    }
}

void CZavuShadowWnd::Repaint() {
    CRect all;
    GetWindowRect(&all);
    all.MoveToXY(0, 0);
    CBitmap picture;
    if (all.IsRectEmpty() || !picture.Attach(CZavuDrawManager::CreateBitmap32(all.Size()))) {
        return;
    }
    CDC dc;
    dc.CreateCompatibleDC(nullptr);
    const CZavuSelected selected(&dc, picture.m_hObject);
    // Nothing is painted where the owner lies: the desktop may raise the shadow above it.
    CRgn owner;
    if (sizeCorner == CSize(0, 0)) {
        owner.CreateRectRgnIndirect(&all);
    } else {
        owner.CreateRoundRectRgn(0, 0, all.right, all.bottom, sizeCorner.cx, sizeCorner.cy);
    }
    owner.OffsetRgn(bRTL ? nDepth : -nDepth, -nDepth);
    dc.IntersectClipRect(&all);
    dc.SelectClipRgn(&owner, RGN_DIFF);
    renderer.Draw(&dc, all, 0, nAlpha);
    dc.SelectClipRgn(nullptr);

    CSize size = all.Size();
    CPoint origin(0, 0);
    BLENDFUNCTION blend = {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA};
    GlobalData().UpdateLayeredWindow(m_hWnd, nullptr, nullptr, &size, dc, &origin, 0, &blend, ULW_ALPHA);
}
