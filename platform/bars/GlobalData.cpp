/*
 * Derives the shared fonts from the user's menu font when they are first needed.
 */
#include "platform/bars/GlobalData.h"

#include "platform/windows/display/Metrics.h"

AFX_GLOBAL_DATA::AFX_GLOBAL_DATA() {
    NONCLIENTMETRICS metrics{};
    metrics.cbSize = sizeof metrics;
    ::SystemParametersInfo(SPI_GETNONCLIENTMETRICS, sizeof metrics, &metrics, 0);
    LOGFONT font = metrics.lfMenuFont;
    fontRegular.CreateFontIndirect(&font);
    font.lfUnderline = TRUE;
    fontUnderline.CreateFontIndirect(&font);
    // The same description serves all three fonts, so underlining goes off again.
    font.lfUnderline = FALSE;
    font.lfWeight = FW_BOLD;
    fontBold.CreateFontIndirect(&font);
}

AFX_GLOBAL_DATA& GetGlobalData() {
    // Never deleted, so it outlasts static objects.
    static auto* const data = new AFX_GLOBAL_DATA;
    return *data;
}
