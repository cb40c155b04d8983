#include "uilib/docking/tree/TrackingWnd.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/app/frames/MiniFrameWnd.h"
#include "uilib/docking/Places.h"
#include "uilib/foundation/GlobalData.h"

BEGIN_MESSAGE_MAP(CZavuTrackingWnd, CWnd)
ON_WM_PAINT()
END_MESSAGE_MAP()

BOOL CZavuTrackingWnd::Create(const CRect& rect, CWnd* slider) {
    if (!CreateEx(WS_EX_TOOLWINDOW | WS_EX_TOPMOST, GlobalData().RegisterWindowClass(u"ZAVUTrackingWnd"), u"",
                  WS_POPUP | MFS_SYNCACTIVE, rect, slider ? slider : AfxGetMainWnd(), 0)) {
        return FALSE;
    }
    SetOwner(slider);
    ShowWindow(SW_SHOWNOACTIVATE);
    return TRUE;
}

void CZavuTrackingWnd::OnPaint() {
    CPaintDC(this).FillSolidRect(docking::ClientRectOf(this), GlobalData().clrBtnShadow);
}
