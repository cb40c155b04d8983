/*
 * Derives a grid's shades from one base colour: four entries step down in lightness from a light
 * tone, and four more mix that tone with a grey.
 */
#include "uilib/themes/ColorShades.h"

#include <algorithm>

#include "uilib/foundation/DrawManager.h"

void CalculateColorShades(COLORREF base, ZAVU_GRID_COLOR_THEME& theme) {
    constexpr double kLeastLightness = 0.85;
    double hue = 0;
    double saturation = 0;
    double lightness = 0;
    CZavuDrawManager::RGBToHLS(base, &hue, &saturation, &lightness);
    // A dark base is lifted to 0.85, so the largest step below, 0.5, still leaves 0.35 and no
    // lightness turns negative.
    lightness = std::max(lightness, kLeastLightness);

    const auto darker = [&](double by) { return CZavuDrawManager::HLSToRGB(hue, lightness - by, saturation); };
    const COLORREF light = darker(0);
    const auto towardsGray = [&](BYTE gray, double share) {
        return CZavuDrawManager::InterpolateColor(light, RGB(gray, gray, gray), share);
    };
    theme.colors[1] = light;
    theme.colors[2] = darker(0.05);
    theme.colors[3] = darker(0.5);
    theme.colors[5] = darker(0.2);
    theme.colors[6] = towardsGray(192, 0.75);
    theme.colors[7] = towardsGray(64, 0.75);
    theme.colors[8] = towardsGray(0, 0.85F);
    theme.colors[9] = towardsGray(32, 0.8F);
}
