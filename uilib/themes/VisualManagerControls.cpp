/*
 * Picks static text colour: bar text in high contrast, otherwise black.
 */
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

COLORREF CZavuVisualManager::GetStaticTextColor() {
    return GlobalData().IsHighContrast() ? GlobalData().clrBarText : RGB(0, 0, 0);
}
