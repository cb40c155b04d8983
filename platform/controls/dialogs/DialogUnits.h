#pragma once

#include "platform/base/Types.h"

/// The size of 4 by 8 dialog units in a font.
struct DialogUnits {
    int width = 0;
    int height = 0;

    static DialogUnits Of(HFONT font);

    int ToPixelsX(int units) const;
    int ToPixelsY(int units) const;
};
