#pragma once

#include "platform/controls/dialogs/Dialog.h"
#include "platform/controls/dialogs/DialogUnits.h"

namespace controls {

/// What a dialog keeps beside its window: fetched by handle, gone with it.
struct DialogData {
    HFONT font = nullptr;  ///< owned
    DialogUnits units;
    int resolution = 0;  ///< the resolution that the font was made for
    WORD defaultId = 0;  ///< remembered, since buttons lose their default style when they are drawn by others
    bool hasEnded = false;
};

/// Made on request. Null when the window is gone.
DialogData* GetDialogData(HWND dialog);
void DeleteDialogData(HWND dialog);
/// The resolution for which the fonts of a dialog are made, also for the windows in it; elsewhere the screen's.
int ResolutionIn(HWND window);

/// The control gets the keyboard when the user comes to its dialog, with the whole text of an edit selected.
void ExpectFocus(HWND control);
/// Gives the keyboard to the control, with the whole text of an edit selected, and moves the default mark along.
void FocusControl(HWND dialog, HWND control);
/// After the focus went from one control to another: which push button looks like the one that Enter presses.
void MoveDefaultMark(HWND dialog, HWND from, HWND to);

}  // namespace controls
