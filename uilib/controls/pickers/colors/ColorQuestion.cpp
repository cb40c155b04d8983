/*
 * Runs one of two modal colour dialogs and hands back the colour it was closed with.
 */
#include "uilib/controls/pickers/colors/ColorQuestion.h"

#include "platform/app/dialogs/ColorDialog.h"
#include "uilib/controls/pickers/colors/ColorDialog.h"

namespace {

template <class Dialog>
bool Ask(Dialog dialog, COLORREF& result) {
    if (dialog.DoModal() != IDOK) {
        return false;
    }
    result = dialog.GetColor();
    return true;
}

}  // namespace

bool AskForColor(COLORREF initial, bool systemDialog, COLORREF& result) {
    // `CLR_NONE` is no colour that a dialog could start from, so black stands in for it.
    const COLORREF shown = initial == CLR_NONE ? RGB(0, 0, 0) : initial;
    return systemDialog ? Ask(CColorDialog(shown, CC_FULLOPEN | CC_ANYCOLOR), result)
                        : Ask(CZavuColorDialog(shown), result);
}
