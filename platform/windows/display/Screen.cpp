/*
 * Passes the primary monitor's size and resolution to the drawing layer and picks the colour
 * scheme, where two environment variables can overrule the desktop. ReportScreen does all of this,
 * ReportScreenSize only the size.
 */
#include "platform/windows/display/Screen.h"

#include <algorithm>
#include <cstdlib>
#include <string_view>

#include "platform/desktop/Display.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/display/ColorScheme.h"
#include "platform/windows/display/Metrics.h"

namespace windows {

namespace {

constexpr int kStandardResolution = 96;

/// Screens report odd numbers near the usual steps, at which pictures would be blurred.
int UsualResolution(int dotsPerInch) {
    // Steps of 24, a quarter of the standard: 109 becomes (109 + 12) / 24 * 24 = 120. The result
    // stays between 96 and 480.
    constexpr int kStep = kStandardResolution / 4;
    const int rounded = (dotsPerInch + kStep / 2) / kStep * kStep;
    return std::clamp(rounded, kStandardResolution, 5 * kStandardResolution);
}

ColorScheme WantedColors() {
    const char* const name = std::getenv("ZEDADUVO_COLORS");
    const std::string_view wish = name ? name : "";
    return wish == "black"   ? ColorScheme::OnBlack
           : wish == "white" ? ColorScheme::OnWhite
           : wish == "256"   ? ColorScheme::Few
                             : ColorScheme::Usual;
}

}  // namespace

void ReportScreenSize() {
    ::SetScreenSize(::GetSystemMetrics(SM_CXSCREEN), ::GetSystemMetrics(SM_CYSCREEN));
}

void ReportScreen() {
    ReportScreenSize();
    const auto monitors = desktop::Display::Instance().Monitors();
    const auto primary = std::ranges::find(monitors, true, &desktop::Monitor::primary);
    const int resolution = primary != monitors.end() ? UsualResolution(primary->dotsPerInch) : kStandardResolution;
    const char* const percent = std::getenv("ZEDADUVO_SCALE");
    // Text that is no number gives 0, which falls back to the monitor's resolution. A scale of 130
    // gives 124 dots and is rounded to 120.
    const int scale = percent ? std::atoi(percent) : 0;
    ::SetScreenResolution(scale > 0 ? UsualResolution(kStandardResolution * std::min(scale, 500) / 100) : resolution);
    SetColorScheme(WantedColors());
}

}  // namespace windows
