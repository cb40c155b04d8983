#pragma once

#include "platform/app/core/WinThread.h"
#include "uilib/foundation/GlobalData.h"

/// A dialog is read in the direction of the program. To be said before it has controls, which take the direction over.
inline void FollowProgramDirection(CWnd& dialog) {
    const CWnd* const main = AfxGetMainWnd();
    if (GlobalData().bIsRTL || (main && main->m_hWnd && (main->GetExStyle() & WS_EX_LAYOUTRTL))) {
        dialog.ModifyStyleEx(0, WS_EX_LAYOUTRTL);
    }
}
