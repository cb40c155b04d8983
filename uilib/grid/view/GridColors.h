#pragma once

#include <array>

#include "platform/base/Geometry.h"
#include "uilib/controls/ranges/ScrollBarColors.h"

class CDC;

/// A grid's own colours. What is CLR_NONE is left to the look.
struct ZAVU_GRID_COLOR_DATA {
    struct ColorData {
        /// FALSE, and nothing is painted, without a fill colour.
        BOOL Draw(CDC* dc, const CRect& rect, BOOL noBorder = FALSE) const;

        COLORREF clrFill = CLR_NONE;
        COLORREF clrText = CLR_NONE;
        COLORREF clrGradient = CLR_NONE;
        int nGradientAngle = 90;
        COLORREF clrBorder = CLR_NONE;
    };

    COLORREF clrBackground = CLR_NONE;
    COLORREF clrText = CLR_NONE;
    COLORREF clrHeader = CLR_NONE;
    ColorData evenRows;  ///< with the ids 0, 2, 4 and so on
    ColorData oddRows;
    ColorData groupRows;
    ColorData selectedGroupRows;
    ColorData selection;
    ColorData header;
    ColorData selectedHeader;
    ColorData leftOffset;  ///< the indent of the tree
    COLORREF clrHorizontalLine = CLR_NONE;
    COLORREF clrVerticalLine = CLR_NONE;
    COLORREF clrPreviewText = CLR_NONE;
    ColorData inactiveSelection;
    ColorData groupCaption;
    ColorData dataBar;
    std::array<ColorData, 5> spare;  ///< for derived grids and looks
    COLORREF clrScaleLow = CLR_NONE;
    COLORREF clrScaleMiddle = CLR_NONE;
    COLORREF clrScaleHigh = CLR_NONE;
    COLORREF clrBorder = CLR_NONE;
    ZAVU_SCROLLBAR_COLOR_DATA scrollBars;
};

/// The first colour that is set.
inline COLORREF FirstColor(COLORREF color, COLORREF otherwise) {
    return color != CLR_NONE ? color : otherwise;
}
