#pragma once

#include "platform/base/Geometry.h"
#include "platform/graphics/gdi/GdiTypes.h"

// Plain records that pass between the look and the windows it draws.

/// CLR_NONE is the calendar's own default.
struct ZAVU_CALENDAR_COLORS {
    COLORREF clrCaption = CLR_NONE;
    COLORREF clrCaptionText = CLR_NONE;
    COLORREF clrSelected = CLR_NONE;
    COLORREF clrSelectedText = CLR_NONE;
    COLORREF clrTodayFrame = CLR_NONE;
    COLORREF clrBackground = CLR_NONE;
    COLORREF clrText = CLR_NONE;
    COLORREF clrInactiveText = CLR_NONE;  ///< names of days, days of other months, numbers of weeks
    COLORREF clrLine = CLR_NONE;
};

/// Shades of one base colour. What each is used for is left to whoever asks for them.
struct ZAVU_GRID_COLOR_THEME {
    static constexpr int kCount = 12;
    COLORREF colors[kCount] = {};
};

/// A hint or link in the filter area of a grid.
struct ZAVU_GRID_FILTER_ELEMENT {
    CRect rect;
    CRect visibleRect;
    UINT textFormat = 0;
};

/// A slider on a ribbon or its status bar.
struct ZAVU_RIBBON_SLIDER {
    DWORD style = 0;  ///< TBS_VERT, TBS_TOP, TBS_BOTH
    bool isQuickAccessCopy = false;
};
