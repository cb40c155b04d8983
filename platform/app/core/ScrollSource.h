#pragma once

#include "platform/app/core/Wnd.h"

/// Whether a control in the window has sent the WM_HSCROLL or WM_VSCROLL that is being handled. Spin controls and
/// sliders do that too, and handlers get no `CScrollBar` for them.
inline bool IsScrollOfControl() {
    const MSG& message = *CWnd::GetCurrentMessage();
    return (message.message == WM_HSCROLL || message.message == WM_VSCROLL) && message.lParam != 0;
}
