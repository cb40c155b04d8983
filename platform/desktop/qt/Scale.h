#pragma once

// The window layer counts device pixels. So does the toolkit on X; on Wayland it counts in units of one or more pixels.

#include <QRegion>

#include "platform/base/Types.h"

class QScreen;

namespace desktop {

/// Once the screens are known; stays for the program's life.
void ChoosePixelsPerUnit();
qreal PixelsPerUnit();

/// With the factors that the user has set for all programs of the toolkit: where it would magnify pixels, this program
/// draws larger.
int DotsPerInch(const QScreen& screen);

/// The units that the pixels touch.
QRect ToUnits(const RECT& pixels);
QPointF ToUnits(POINT pixels);
RECT ToPixels(const QRect& units);
POINT ToPixels(const QPointF& units);

}  // namespace desktop
