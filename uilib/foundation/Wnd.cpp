/*
 * Routes window messages to the bases of the class: accessibility requests to the answers, touch
 * to the gesture handler, and changes of style to the visual manager flag or OnRTLChanged. What a
 * base does not answer goes on to Default.
 */
#include "uilib/foundation/Wnd.h"

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"

IMPLEMENT_DYNAMIC(CZavuWnd, CWnd)

BEGIN_MESSAGE_MAP(CZavuWnd, CWnd)
ON_WM_STYLECHANGED()
ON_MESSAGE(WM_GETOBJECT, OnGetObject)
ON_REGISTERED_MESSAGE(ROVA_ONSETCONTROLVMMODE, OnSetVisualManagerMode)
ON_MESSAGE(WM_GESTURE, OnGesture)
END_MESSAGE_MAP()

void CZavuWnd::InheritVisualManagerStyle(CWnd* owner) {
    if (const auto* source = dynamic_cast<CZavuStyleSource*>(owner)) {
        m_bVisualManagerStyle = source->IsVisualManagerStyle();
    }
}

LRESULT CZavuWnd::OnSetVisualManagerMode(WPARAM wParam, LPARAM) {
    m_bVisualManagerStyle = static_cast<BOOL>(wParam);
    return 0;
}

void CZavuWnd::OnStyleChanged(int kind, LPSTYLESTRUCT style) {
    CWnd::OnStyleChanged(kind, style);
    // Other extended styles change too; only a flip of the layout bit counts.
    if (kind == GWL_EXSTYLE && ((style->styleOld ^ style->styleNew) & WS_EX_LAYOUTRTL) != 0) {
        OnRTLChanged((style->styleNew & WS_EX_LAYOUTRTL) != 0);
    }
}

LRESULT CZavuWnd::OnGetObject(WPARAM, LPARAM objectId) {
    const LRESULT answer = IsAccessibilityCompatible() ? AnswerGetObject(objectId) : 0;
    return answer ? answer : Default();
}

LRESULT CZavuWnd::OnGesture(WPARAM, LPARAM gesture) {
    // ProcessGesture closes the gesture handle only when it returns TRUE. Otherwise Default must
    // still receive the message.
    return ProcessGesture(m_hWnd, gesture) ? 0 : Default();
}

void CZavuWnd::NotifyAccessibilityFocus(int index) {
    // Child ids start at 1, because 0 is the window itself: item 0 is reported as 1.
    if (GlobalData().bEnableAccessibility && OnSetAccData(index + 1)) {
        GlobalData().NotifyWinEvent(EVENT_OBJECT_FOCUS, m_hWnd, OBJID_CLIENT, index + 1);
    }
}
