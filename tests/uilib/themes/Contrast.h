/*
 * Measures how far two colours differ in brightness, so tests can demand readable text.
 */
#pragma once

#include <algorithm>
#include <cmath>

#include "platform/graphics/gdi/GdiTypes.h"

inline double Luminance(COLORREF color) {
    const auto linear = [](double value) {
        return value <= 10 ? value / 255 / 12.92 : std::pow((value / 255 + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * linear(GetRValue(color)) + 0.7152 * linear(GetGValue(color)) + 0.0722 * linear(GetBValue(color));
}

/// From 1 to 21; text needs 4.5, signs 3.
inline double Contrast(COLORREF first, COLORREF second) {
    const double ratio = (Luminance(first) + 0.05) / (Luminance(second) + 0.05);
    // The order of the colours does not matter: black and white give 21 either way.
    return std::max(ratio, 1 / ratio);
}
