#pragma once

#include <array>

#include "platform/base/Geometry.h"
#include "platform/base/objects/Object.h"
#include "platform/graphics/gdi/GdiTypes.h"

/// How the markers of smart docking look. Colours of CLR_NONE are the look's, or change nothing.
class CZavuSmartDockingParams : public CObject {
public:
    /// Bitmaps for left, right, top, bottom and centre; 0: the library's.
    using ImageIds = std::array<UINT, 5>;

    CSize m_sizeGroup{93, 93};  ///< the library's own pictures set this and the next
    int m_nGroupMargin = 5;     ///< how far the diamond lies inside the box of the five markers
    COLORREF m_clrTransparent = RGB(255, 0, 255);
    // The program's pictures are recoloured from the first to the second.
    COLORREF m_clrToneFrom = CLR_NONE;
    COLORREF m_clrToneTo = CLR_NONE;
    ImageIds m_imageIds{};
    ImageIds m_lightImageIds{};
    UINT m_nGroupImageId = 0;
    COLORREF m_clrGroupBackground = CLR_NONE;
    COLORREF m_clrGroupBorder = CLR_NONE;
    bool m_bPlaceInCaptionColor = false;
    bool m_bAlphaMarkers = false;
};
