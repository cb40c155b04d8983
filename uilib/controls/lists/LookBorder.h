#pragma once

#include "platform/app/core/Wnd.h"

/// The look's border for lists and trees, over the one that the system has drawn. Windows without a border get none.
namespace lists {

/// After WM_NCPAINT.
void PaintLookBorder(CWnd& window);
/// After WM_PRINT, with its parameters. False: there was nothing to draw.
bool PrintLookBorder(CWnd& window, WPARAM dc, LPARAM parts);

}  // namespace lists
