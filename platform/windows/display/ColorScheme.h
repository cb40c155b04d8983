#pragma once

namespace windows {

/// What the user's settings say of colours. Programs learn it from the system colours, SPI_GETHIGHCONTRAST, and the
/// screen's BITSPIXEL.
enum class ColorScheme {
    Usual,
    OnBlack,  ///< high contrast
    OnWhite,  ///< high contrast
    Few,      ///< a screen of 256 colours; only what programs are told, nothing is drawn with fewer
};

ColorScheme GetColorScheme();
/// Whoever changes it later than at the start tells the windows (WM_SYSCOLORCHANGE).
void SetColorScheme(ColorScheme scheme);

}  // namespace windows
