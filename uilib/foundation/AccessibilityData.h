#pragma once

#include "platform/base/Geometry.h"
#include "platform/base/text/String.h"

/// What a thing tells screen readers of itself.
struct CZavuAccessibilityData {
    void Clear() { *this = {}; }

    CString name;
    CString value;
    CString description;
    CString help;
    CString keyboardShortcut;
    CString defaultAction;
    BOOL isHit = FALSE;  ///< the record was filled
    LONG role = 0;
    LONG state = 0;
    CRect location;  ///< on the screen
};
