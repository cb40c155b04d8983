#pragma once

#include "platform/app/drawing/GdiObject.h"

/// Fonts that all bars and views share, at the screen's resolution.
struct AFX_GLOBAL_DATA {
    AFX_GLOBAL_DATA();

    CFont fontRegular;
    CFont fontBold;
    CFont fontUnderline;
};

/// Made when first asked for.
AFX_GLOBAL_DATA& GetGlobalData();
#define afxGlobalData GetGlobalData()
