#pragma once

namespace windows {

/// Tells the drawing layer how large and how fine the main screen is. To be called once, before the first window. The
/// environment's ZEDADUVO_SCALE sets another scale, in percent.
void ReportScreen();

}  // namespace windows
