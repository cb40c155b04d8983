#pragma once

namespace windows {

/// Tells the drawing layer how large and how fine the main screen is. To be called once, before the first window. The
/// environment's ZEDADUVO_SCALE sets another scale, in percent; its ZEDADUVO_COLORS turns on high contrast (black or
/// white, after the ground), or pretends a screen of 256 colours (256).
void ReportScreen();
/// After a change of screens. The resolution stays for the program's life.
void ReportScreenSize();

}  // namespace windows
