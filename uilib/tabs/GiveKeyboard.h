#pragma once

#include "platform/app/core/Wnd.h"

/// To who had it in there. Who has it now goes on typing.
inline void GiveKeyboardTo(CWnd& window) {
    if (!window.IsChild(CWnd::GetFocus())) {
        window.SetFocus();
    }
}
