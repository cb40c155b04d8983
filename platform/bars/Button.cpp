/*
 * Gives a push button its own pointer and tooltip. The tip is made with the first text, sees the
 * button's messages before the button does, and goes when the window is destroyed.
 */
#include "platform/bars/Button.h"

#include "platform/app/core/Handlers.h"
#include "platform/bars/TooltipManager.h"

IMPLEMENT_DYNAMIC(CMFCButton, CButton)

BEGIN_MESSAGE_MAP(CMFCButton, CButton)
ON_WM_SETCURSOR()
ON_WM_DESTROY()
END_MESSAGE_MAP()

void CMFCButton::SetMouseCursorHand() {
    SetMouseCursor(::LoadCursor(nullptr, IDC_HAND));
}

BOOL CMFCButton::OnSetCursor(CWnd* window, UINT hit, UINT message) {
    if (!m_hCursor) {
        return CButton::OnSetCursor(window, hit, message);
    }
    ::SetCursor(m_hCursor);
    // TRUE ends the search for a pointer; otherwise the default handling could set another one.
    return TRUE;
}

void CMFCButton::SetTooltip(LPCTSTR text) {
    if (!m_tip) {
        m_tip = CTooltipManager::CreateToolTip(this);
        m_tip->AddTool(this, text);
    } else {
        // The button is already registered as a tool, so only its text changes.
        m_tip->UpdateTipText(text, this);
    }
}

BOOL CMFCButton::PreTranslateMessage(MSG* message) {
    if (m_tip) {
        m_tip->RelayEvent(message);
    }
    return CButton::PreTranslateMessage(message);
}

void CMFCButton::OnDestroy() {
    m_tip.reset();
    CButton::OnDestroy();
}
