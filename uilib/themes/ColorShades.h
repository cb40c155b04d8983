#pragma once

#include "uilib/themes/LookRecords.h"

/// Fills entries 1 to 3 and 5 to 9 with light, dark and greyed shades of the colour; the others stay as they are.
void CalculateColorShades(COLORREF base, ZAVU_GRID_COLOR_THEME& theme);
