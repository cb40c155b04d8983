#include "shell/dialogs/DialogFonts.h"

void DialogFonts::Make(const CWnd& dialog) {
    LOGFONT font{};
    dialog.GetFont()->GetLogFont(&font);
    font.lfUnderline = TRUE;
    underline.CreateFontIndirect(&font);
    font.lfUnderline = FALSE;
    font.lfWeight = FW_BOLD;
    bold.CreateFontIndirect(&font);
}
