#pragma once

#include <memory>

#include "platform/app/controls/Button.h"
#include "platform/app/controls/ToolTipCtrl.h"

/// A push button with a pointer and a tip of its own.
class CMFCButton : public CButton {
    DECLARE_DYNAMIC(CMFCButton)

public:
    void SetMouseCursor(HCURSOR cursor) { m_hCursor = cursor; }
    void SetMouseCursorHand();
    /// The window must be there.
    void SetTooltip(LPCTSTR text);
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    BOOL OnSetCursor(CWnd* window, UINT hit, UINT message);
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    HCURSOR m_hCursor = nullptr;
    std::unique_ptr<CToolTipCtrl> m_tip;
};
