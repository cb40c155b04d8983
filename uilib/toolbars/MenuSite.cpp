#include "uilib/toolbars/MenuSite.h"

#include "platform/app/core/WinThread.h"
#include "platform/app/frames/MiniFrameWnd.h"
#include "uilib/foundation/GlobalData.h"

CFrameWnd* TopLevelFrameOf(const CWnd* window) {
    if (!window || !window->m_hWnd) {
        return dynamic_cast<CFrameWnd*>(AfxGetMainWnd());
    }
    if (g_pTopLevelFrame) {
        return g_pTopLevelFrame;
    }
    // The last frame on the way up that is more than a popup.
    CFrameWnd* top = nullptr;
    for (HWND above = window->m_hWnd; above; above = ::GetParent(above)) {
        auto* const frame = dynamic_cast<CFrameWnd*>(CWnd::FromHandlePermanent(above));
        if (frame && !dynamic_cast<CMiniFrameWnd*>(frame)) {
            top = frame;
        }
    }
    return top;
}

CZavuMenuSite* CZavuMenuSite::Of(const CWnd* window) {
    return dynamic_cast<CZavuMenuSite*>(TopLevelFrameOf(window));
}

CPoint PlaceOfPopup(CPoint wanted, const CWnd* parent) {
    if (wanted != CPoint(-1, -1)) {
        return wanted;
    }
    CPoint place;
    if (parent) {
        place = CPoint(GlobalData().Scale(5), GlobalData().Scale(5));
        parent->ClientToScreen(&place);
    }
    return place;
}
