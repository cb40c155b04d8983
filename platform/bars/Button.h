#pragma once

#include "platform/app/Button.h"

/// A push button with a pointer of its own.
class CMFCButton : public CButton {
    DECLARE_DYNAMIC(CMFCButton)

public:
    void SetMouseCursor(HCURSOR cursor) { m_hCursor = cursor; }
    void SetMouseCursorHand();

protected:
    BOOL OnSetCursor(CWnd* window, UINT hit, UINT message);
    DECLARE_MESSAGE_MAP()

private:
    HCURSOR m_hCursor = nullptr;
};
