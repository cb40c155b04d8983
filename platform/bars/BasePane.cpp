/*
 * Gives a bar its strip at the top or bottom of the frame, paints it, and answers the frame and
 * screen readers. During layout each visible bar cuts its strip off the rectangle it is sent, so
 * the order in which bars are asked decides how they stack. Painting on the screen and into a
 * foreign device context both go through DrawTo, which lays down the background before the derived
 * class draws its items.
 */
#include "platform/bars/BasePane.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/bars/GlobalData.h"
#include "platform/bars/VisualManager.h"

IMPLEMENT_DYNAMIC(CBasePane, CWnd)

BEGIN_MESSAGE_MAP(CBasePane, CWnd)
ON_WM_PAINT()
ON_WM_SIZE()
ON_WM_ERASEBKGND()
ON_WM_SETFOCUS()
ON_MESSAGE(WM_PRINTCLIENT, OnPrintClient)
ON_MESSAGE(WM_GETOBJECT, OnGetObject)
ON_MESSAGE(WM_SIZEPARENT, OnSizeParent)
ON_MESSAGE(WM_QUERYPREVIEWHIDES, OnQueryPreviewHides)
ON_MESSAGE(WM_IDLEUPDATECMDUI, OnIdleUpdateCmdUI)
END_MESSAGE_MAP()

BOOL CBasePane::CreateBar(CWnd* parent, DWORD style, UINT id, DWORD exStyle) {
    // The styles of bars share their number with those of windows.
    constexpr DWORD kBarBits = 0x0040FFFF;
    // Bits inside the mask stay with the bar and the others go to the window, so that no bar style
    // is mistaken for a window style.
    m_dwStyle = style & kBarBits;
    return CreateEx(exStyle, nullptr, nullptr, (style & ~kBarBits) | WS_CHILD | WS_CLIPSIBLINGS, CRect(), parent, id);
}

LRESULT CBasePane::OnSizeParent(WPARAM, LPARAM lParam) {
    auto& layout = *reinterpret_cast<AFX_SIZEPARENTPARAMS*>(lParam);
    // The bar's own style counts here, not IsWindowVisible, so bars get their place even while the
    // frame is still hidden.
    if (!(GetStyle() & WS_VISIBLE)) {
        return 0;
    }
    CRect place(layout.rect);
    // A bar that wants 30 of a rectangle from 0 to 600 takes 0 to 30 and leaves 30 to 600; at the
    // bottom it takes 570 to 600. It never takes more than is left.
    const int height = std::min(CalcHeight(place.Width()), place.Height());
    if (m_dwStyle & CBRS_ALIGN_BOTTOM) {
        place.top = place.bottom - height;
        layout.rect.bottom = place.top;
    } else {
        place.bottom = place.top + height;
        layout.rect.top = place.bottom;
    }
    layout.sizeTotal.cx = std::max<LONG>(layout.sizeTotal.cx, place.Width());
    layout.sizeTotal.cy += height;
    // Without a handle the sender only measures. DeferWindowPos may answer a different handle,
    // which the next bar must use.
    if (layout.hDWP) {
        layout.hDWP = ::DeferWindowPos(layout.hDWP, m_hWnd, nullptr, place.left, place.top, place.Width(), height,
                                       SWP_NOACTIVATE | SWP_NOZORDER);
    }
    return 0;
}

LRESULT CBasePane::OnIdleUpdateCmdUI(WPARAM disableIfNoHandler, LPARAM) {
    CFrameWnd* const frame = GetTopLevelFrame();
    if (frame && IsWindowVisible()) {
        OnUpdateCmdUI(frame, static_cast<BOOL>(disableIfNoHandler));
    }
    return 0;
}

void CBasePane::DrawTo(CDC* dc) {
    CRect client;
    GetClientRect(&client);
    CRect clip;
    dc->GetClipBox(&clip);
    CMFCVisualManager::GetInstance()->OnFillBarBackground(dc, this, client, clip);
    // The font is shared and the context may be the caller's, so the former font goes back in at
    // the end.
    CFont* const former = dc->SelectObject(&afxGlobalData.fontRegular);
    dc->SetBkMode(TRANSPARENT);
    OnDrawBar(dc, client);
    dc->SelectObject(former);
}

void CBasePane::OnSize(UINT kind, int width, int height) {
    CWnd::OnSize(kind, width, height);
    // Looks and bars draw from the right edge too.
    Invalidate();
}

void CBasePane::ShowPane(BOOL show) {
    ShowWindow(show ? SW_SHOWNA : SW_HIDE);
    // OnSizeParent looks at the visible style, so the layout must follow the change.
    GetParentFrame()->RecalcLayout();
}

void CBasePane::OnPaint() {
    CPaintDC dc(this);
    DrawTo(&dc);
}

LRESULT CBasePane::OnPrintClient(WPARAM wParam, LPARAM) {
    DrawTo(CDC::FromHandle(reinterpret_cast<HDC>(wParam)));
    return 0;
}

LRESULT CBasePane::OnGetObject(WPARAM, LPARAM lParam) {
    return lParam == OBJID_CLIENT ? AnswerWithItems(m_hWnd) : Default();
}

void CBasePane::OnSetFocus(CWnd* former) {
    // The keyboard stays with what the user is working on, also when a screen reader points here.
    CWnd* const next = former ? former : GetParentFrame();
    if (next) {
        next->SetFocus();
    }
}
