/*
 * Takes a picture of the whole virtual screen, then shows it in a popup window that has a hole
 * where the dialog's client area lies. Mouse moves and left clicks are sent on to the dialog in
 * the dialog's own coordinates. `Create` fills the bitmap and the dialog's handle, which painting
 * and mouse handling rely on.
 */
#include "uilib/controls/pickers/colors/ScreenWnd.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "uilib/controls/pickers/colors/ColorDialog.h"
#include "uilib/foundation/images/BitmapContext.h"

BEGIN_MESSAGE_MAP(CZavuScreenWnd, CWnd)
ON_MESSAGE(WM_MOUSEMOVE, OnMouse)
ON_MESSAGE(WM_LBUTTONDOWN, OnMouse)
ON_WM_MOUSEACTIVATE()
ON_WM_ERASEBKGND()
ON_WM_PAINT()
END_MESSAGE_MAP()

BOOL CZavuScreenWnd::Create(CZavuColorDialog* dialog) {
    m_hwndDialog = dialog->m_hWnd;
    // With several monitors the origin may be negative, as when a second one stands left of the
    // primary.
    const CRect screen(CPoint(::GetSystemMetrics(SM_XVIRTUALSCREEN), ::GetSystemMetrics(SM_YVIRTUALSCREEN)),
                       CSize(::GetSystemMetrics(SM_CXVIRTUALSCREEN), ::GetSystemMetrics(SM_CYVIRTUALSCREEN)));
    CClientDC source(nullptr);
    if (screen.IsRectEmpty() || !m_screen.CreateCompatibleBitmap(&source, screen.Width(), screen.Height())) {
        return FALSE;
    }
    // Copied before the window is created, so the picture can't contain the window itself.
    CZavuBitmapContext(m_screen).BitBlt(0, 0, screen.Width(), screen.Height(), &source, screen.left, screen.top,
                                        SRCCOPY);

    const LPCTSTR kind = AfxRegisterWndClass(CS_SAVEBITS, CZavuColorDialog::GetPickerCursor());
    if (!CreateEx(WS_EX_TOOLWINDOW | WS_EX_NOACTIVATE, kind, u"", WS_POPUP, screen, nullptr, 0)) {
        return FALSE;
    }
    // The desktop keeps such a window above the dialog, whose preview must stay in sight.
    CRect hole;
    dialog->GetClientRect(&hole);
    dialog->MapWindowPoints(this, &hole);
    hole.NormalizeRect();
    CRgn shape;
    CRgn cut;
    shape.CreateRectRgn(0, 0, screen.Width(), screen.Height());
    cut.CreateRectRgnIndirect(&hole);
    shape.CombineRgn(&shape, &cut, RGN_DIFF);
    // The system owns the region once it is set, so `CRgn` must let go of the handle and not
    // delete it.
    SetWindowRgn(static_cast<HRGN>(shape.Detach()), FALSE);
    ShowWindow(SW_SHOWNOACTIVATE);
    UpdateWindow();
    return TRUE;
}

LRESULT CZavuScreenWnd::OnMouse(WPARAM keys, LPARAM where) {
    CPoint point(where);
    ::MapWindowPoints(m_hWnd, m_hwndDialog, &point, 1);
    // Each coordinate is packed into 16 bits: a point 5 pixels left of the dialog goes out as
    // 0xFFFB, which reads as -5 again when taken as a signed short.
    return ::SendMessage(m_hwndDialog, GetCurrentMessage()->message, keys,
                         MAKELPARAM(static_cast<DWORD>(point.x), static_cast<DWORD>(point.y)));
}

void CZavuScreenWnd::OnPaint() {
    CPaintDC dc(this);
    CRect client;
    GetClientRect(&client);
    CZavuBitmapContext source(m_screen);
    dc.BitBlt(0, 0, client.Width(), client.Height(), &source, 0, 0, SRCCOPY);
}
