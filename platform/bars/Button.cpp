#include "platform/bars/Button.h"

#include "platform/app/Handlers.h"

IMPLEMENT_DYNAMIC(CMFCButton, CButton)

BEGIN_MESSAGE_MAP(CMFCButton, CButton)
ON_WM_SETCURSOR()
END_MESSAGE_MAP()

void CMFCButton::SetMouseCursorHand() {
    SetMouseCursor(::LoadCursor(nullptr, IDC_HAND));
}

BOOL CMFCButton::OnSetCursor(CWnd* window, UINT hit, UINT message) {
    if (!m_hCursor) {
        return CButton::OnSetCursor(window, hit, message);
    }
    ::SetCursor(m_hCursor);
    return TRUE;
}
