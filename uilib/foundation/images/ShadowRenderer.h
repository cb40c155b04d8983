#pragma once

#include <tuple>

#include "uilib/foundation/images/ControlRenderer.h"

/// A skin of a soft shadow, which fades out over `depth` pixels on all sides. Draw it into a clear 32-bit bitmap for a
/// layered window, or straight over what it darkens.
class CZavuShadowRenderer : public CZavuControlRenderer {
public:
    /// The two brightnesses are how much the shadow covers at its rim and inside, in percent. CLR_NONE is the face of
    /// bars; the colour is darkened to `darkRatio`. A larger `smoothness` fades faster. FALSE when nothing would show.
    BOOL Create(int depth, COLORREF color = CLR_NONE, int minBrightness = 0, int maxBrightness = 50,
                BOOL mirror = FALSE, double smoothness = 2.0, double darkRatio = 0.25);
    int GetDepth() const { return IsValid() ? std::get<0>(m_madeFor) : 0; }

private:
    std::tuple<int, COLORREF, int, int, double, double> m_madeFor;
};
