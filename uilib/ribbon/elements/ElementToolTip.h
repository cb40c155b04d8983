#pragma once

#include "uilib/controls/tips/ToolTipCtrl.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ToolTipManager.h"

/// Makes a window's tip, which asks the window for what it says of the element under the mouse.
inline void CreateElementToolTip(CToolTipCtrl*& tip, CWnd* window, UINT type) {
    constexpr int kWidest = 640;
    if (!CZavuToolTipManager::CreateToolTip(tip, window, type, RUNTIME_CLASS(CZavuToolTipCtrl))) {
        return;
    }
    CRect client;
    window->GetClientRect(&client);
    tip->SetMaxTipWidth(GlobalData().Scale(kWidest));
    tip->AddTool(window, LPSTR_TEXTCALLBACK, &client, 1);
}
