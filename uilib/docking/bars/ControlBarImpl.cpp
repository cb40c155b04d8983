/*
 * Sets aside the border of a bar around its client area and paints it. CalcNcSize takes the
 * margins off when the window is measured; painting does not ask for them again but reads the
 * client rectangle back from the window. DrawNcArea without a context opens one, limits it to what
 * needs painting and calls itself with it. From there on, coordinates count from the window's
 * corner.
 */
#include "uilib/docking/bars/ControlBarImpl.h"

#include "uilib/docking/Places.h"
#include "uilib/docking/bars/ControlBar.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

namespace {

// Masking both bits and comparing with one means that a floating bar has no gripper, even with its
// gripper style set.
bool HasGripper(const CZavuControlBar* bar) {
    return (bar->GetBarStyle() & (CBRS_GRIPPER | CBRS_FLOATING)) == CBRS_GRIPPER;
}

/// What the running WM_NCPAINT asks for, counted from the window's corner.
void ClipToUpdateRegion(CDC& dc, const CWnd* window) {
    const MSG* const message = CWnd::GetCurrentMessage();
    CRect box;
    // A wParam of 1 stands for the whole border and is no region handle. In that case, or outside
    // this window's own WM_NCPAINT, nothing is clipped.
    if (!message || message->message != WM_NCPAINT || message->hwnd != window->m_hWnd || message->wParam <= 1 ||
        ::GetRgnBox(reinterpret_cast<HRGN>(message->wParam), &box) == ERROR) {
        return;
    }
    dc.IntersectClipRect(ToClient(window, box) + ClientRectInWindow(window).TopLeft());
}

}  // namespace

void CZavuControlBarImpl::CalcNcSize(NCCALCSIZE_PARAMS* parameters) const {
    CRect margins;
    m_pBar->CalcInsideRect(margins, m_pBar->IsHorizontal());
    // All four margins are added, so the right and bottom ones must be negative to make the client
    // area smaller.
    RECT& client = parameters->rgrc[0];
    client = CRect(client.left + margins.left, client.top + margins.top, client.right + margins.right,
                   client.bottom + margins.bottom);
}

void CZavuControlBarImpl::GetGripperRect(CRect& rect, BOOL clientCoordinates) const {
    rect.SetRectEmpty();
    if (!m_pBar->GetParentDockBar()) {
        return;
    }
    const CRect client = ClientRectInWindow(m_pBar);
    rect = CRect(CPoint(), ScreenRectOf(m_pBar).Size());
    // The gripper lies above the client area of a vertical bar and left of that of a horizontal
    // one, one pixel short of it: a client area starting at 10 ends it at 9.
    if (!m_pBar->IsHorizontal()) {
        rect.bottom = std::min(rect.bottom, client.top - 1);
    } else {
        rect.right = std::min(rect.right, client.left - 1);
    }
    if (clientCoordinates) {
        rect -= client.TopLeft();
    }
}

void CZavuControlBarImpl::DrawNcArea(CDC* dc) const {
    if (!dc) {
        CWindowDC own(m_pBar);
        ClipToUpdateRegion(own, m_pBar);
        DrawNcArea(&own);
        return;
    }
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const CRect client = ClientRectInWindow(m_pBar);
    CRect window(CPoint(), ScreenRectOf(m_pBar).Size());
    const int state = dc->SaveDC();
    dc->ExcludeClipRect(client);
    // Origin and rectangle are shifted against each other, so the rectangle still covers the same
    // pixels.
    if (m_pBar->bTransparentBorder) {
        // The parent paints in the bar's client coordinates.
        dc->OffsetViewportOrg(client.left, client.top);
        window -= client.TopLeft();
        GlobalData().DrawParentBackground(m_pBar, dc, &window);
        dc->OffsetViewportOrg(-client.left, -client.top);
    } else {
        look->OnDrawBarBorder(dc, m_pBar, window);
        dc->IntersectClipRect(window);
        look->OnFillBarBackground(dc, m_pBar, window, CRect(), TRUE);
    }
    CRect gripper;
    GetGripperRect(gripper);
    if (HasGripper(m_pBar) && !gripper.IsRectEmpty()) {
        look->OnDrawBarGripper(dc, gripper, m_pBar->IsHorizontal(), m_pBar);
    }
    dc->RestoreDC(state);
}
