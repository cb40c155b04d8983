/*
 * Previews the place of a dragged pane with one popup window that is moved and reshaped as needed.
 * Create makes it hidden. ShowTabbedAt stretches it over both rectangles and cuts it to their
 * shape, so OnPaint can simply fill the whole client area.
 */
#include "uilib/docking/markers/PlaceMarkerWnd.h"

#include "platform/app/core/Handlers.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"

using namespace docking;

BEGIN_MESSAGE_MAP(CZavuSDPlaceMarkerWnd, CWnd)
ON_WM_PAINT()
ON_WM_ERASEBKGND()
ON_WM_CLOSE()
END_MESSAGE_MAP()

void CZavuSDPlaceMarkerWnd::Create(CWnd* dockSite) {
    constexpr BYTE kOpacity = 100;
    m_bLayered = GlobalData().HasLayeredWindows();
    if (CreateEx(WS_EX_NOACTIVATE | (m_bLayered ? WS_EX_LAYERED : 0),
                 GlobalData().RegisterWindowClass(u"ZAVUDockPlace"), u"", WS_POPUP, CRect(), dockSite, 0) &&
        m_bLayered) {
        GlobalData().SetLayeredAttrib(m_hWnd, 0, kOpacity, LWA_ALPHA);
    }
}

void CZavuSDPlaceMarkerWnd::ShowTabbedAt(const CRect& rect, const CRect& tab) {
    if (!m_hWnd || (rect == m_rectShown && tab == m_rectTab)) {
        return;
    }
    m_rectShown = rect;
    m_rectTab = tab;
    const CRect window = rect | tab;
    CRgn shape;
    shape.CreateRectRgn(0, 0, 0, 0);
    const auto combine = [&](CRect part, int inset, int mode) {
        part.DeflateRect(inset, inset);
        CRgn piece;
        // The region counts from the window's own corner. For a rectangle (100, 100, 300, 200)
        // with a tab (110, 200, 170, 220) the tab's piece is (10, 100, 70, 120).
        piece.CreateRectRgnIndirect(part.IsRectEmpty() ? CRect() : part - window.TopLeft());
        shape.CombineRgn(&shape, &piece, mode);
    };
    for (const CRect& part : {rect, tab}) {
        combine(part, 0, RGN_OR);
        if (!m_bLayered) {
            combine(part, GlobalData().Scale(4), RGN_DIFF);
        }
    }
    // Hidden while it moves and changes shape, so that no state in between appears.
    ShowWindow(SW_HIDE);
    SetWindowPos(&wndTop, window.left, window.top, window.Width(), window.Height(), SWP_NOACTIVATE);
    // The system owns the region after this call, hence Detach. Null removes the shape left by an
    // earlier tabbed place.
    SetWindowRgn(m_bLayered && !IsTabbed() ? nullptr : static_cast<HRGN>(shape.Detach()), FALSE);
    ShowWindow(SW_SHOWNA);
    RedrawWindow();
}

void CZavuSDPlaceMarkerWnd::Hide() {
    // Without forgetting the rectangles, ShowTabbedAt would return early when asked for the same
    // place again.
    m_rectShown = m_rectTab = CRect();
    if (m_hWnd) {
        ShowWindow(SW_HIDE);
    }
}

void CZavuSDPlaceMarkerWnd::OnPaint() {
    const COLORREF color =
        CZavuDockManager::smartDockingParams.m_bPlaceInCaptionColor ? GlobalData().clrActiveCaption : RGB(47, 103, 190);
    CPaintDC(this).FillSolidRect(ClientRectOf(this), CZavuDrawManager::ScaleColor(color, 105));
}
