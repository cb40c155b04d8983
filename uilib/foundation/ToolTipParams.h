#pragma once

#include "platform/graphics/gdi/GdiTypes.h"

/// How a tooltip of the library looks and behaves. Colours of CLR_NONE are the system's; delays of 0 the control's.
struct ToolTipParams {
    void CopyFrom(const ToolTipParams& other) { *this = other; }

    BOOL isBalloon = FALSE;  ///< the system paints it
    BOOL drawIcon = TRUE;
    BOOL drawDescription = TRUE;
    int maxDescriptionWidth = 200;
    BOOL roundedCorners = FALSE;  ///< a wish to derived tooltips; the library's own asks the look for its corners
    BOOL boldLabel = TRUE;        ///< while there is a description
    COLORREF fillColor = CLR_NONE;
    COLORREF gradientColor = CLR_NONE;
    int gradientAngle = -1;  ///< degrees; -1: from top to bottom
    COLORREF textColor = CLR_NONE;
    COLORREF borderColor = CLR_NONE;
    BOOL drawSeparator = FALSE;         ///< between label and description
    BOOL followsVisualManager = FALSE;  ///< asks the look again each time it shows
    int extraHorizontalMargin = 0;
    int extraVerticalMargin = 0;
    int autoPopDelay = 0;
    int initialDelay = 0;
    int reshowDelay = 0;
    int automaticDelay = 0;  ///< sets all three
};
