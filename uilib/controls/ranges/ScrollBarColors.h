#pragma once

#include "platform/graphics/gdi/GdiTypes.h"

/// Colours of scroll bars with a look of their own. CLR_NONE is "as when nothing happens" for states, no line for
/// borders, no gradient, and the colour of bars for what is left.
struct ZAVU_SCROLLBAR_COLOR_DATA {
    COLORREF clrChannelFill = CLR_NONE;
    COLORREF clrChannelFillPressed = CLR_NONE;
    COLORREF clrChannelBorder = CLR_NONE;
    // The box is the thumb or a button.
    COLORREF clrBoxFill = CLR_NONE;
    COLORREF clrBoxFillPressed = CLR_NONE;
    COLORREF clrBoxBorder = CLR_NONE;
    COLORREF clrBoxBorderPressed = CLR_NONE;
    DWORD dwReserved1 = 0;
    DWORD dwReserved2 = 0;
    COLORREF clrBoxFillHot = CLR_NONE;
    COLORREF clrGradient = CLR_NONE;
    COLORREF clrGradientHot = CLR_NONE;
    COLORREF clrGradientPressed = CLR_NONE;
};
