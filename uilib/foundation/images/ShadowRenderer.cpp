#include "uilib/foundation/images/ShadowRenderer.h"

#include <algorithm>
#include <cmath>

#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"

BOOL CZavuShadowRenderer::Create(int depth, COLORREF color, int minBrightness, int maxBrightness, BOOL mirror,
                                 double smoothness, double darkRatio) {
    if (color == CLR_NONE) {
        color = GlobalData().clrBarFace;
    }
    const auto wanted = std::tuple(depth, color, minBrightness, maxBrightness, smoothness, darkRatio);
    if (IsValid() && wanted == m_madeFor) {
        return TRUE;
    }
    CleanUp();
    if (depth <= 0 || maxBrightness <= 0) {
        return FALSE;
    }
    m_madeFor = wanted;

    const int middle = std::max(depth, 3);
    const int side = 2 * middle + 1;
    const double radiusSquared = side * side / 4.0;
    const COLORREF dark = CZavuDrawManager::ScaleColorChannels(color, darkRatio, darkRatio, darkRatio);
    CZavuPixels pixels(CSize(side, side));
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            const double distance = (std::pow(x - middle, 2) + std::pow(y - middle, 2)) / radiusSquared;
            const double percent =
                minBrightness + (maxBrightness - minBrightness) * std::exp(-2 * smoothness * distance);
            pixels.At(x, y) = distance > 1 ? 0 : CZavuPixels::PixelOf(dark, std::clamp(percent / 100, 0.0, 1.0));
        }
    }
    CBitmap bitmap;
    bitmap.Attach(pixels.ToBitmap());
    const int corner = std::max(depth, 2);
    return CZavuControlRenderer::Create(
        {bitmap, CLR_NONE, CRect(0, 0, side, side), CRect(corner, corner, corner, corner)},
        mirror && GlobalData().bIsRTL);
}
