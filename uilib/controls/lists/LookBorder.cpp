/*
 * Draws the visual manager's control border, either straight onto a window that has a border or
 * into a device context being printed.
 */
#include "uilib/controls/lists/LookBorder.h"

#include "uilib/themes/Borders.h"
#include "uilib/themes/VisualManager.h"

namespace lists {

void PaintLookBorder(CWnd& window) {
    if (HasBorder(window)) {
        CZavuVisualManager::GetInstance()->OnDrawControlBorderNC(&window);
    }
}

bool PrintLookBorder(CWnd& window, WPARAM dc, LPARAM parts) {
    if (!HasBorder(window) || !(parts & PRF_NONCLIENT)) {
        return false;
    }
    CRect rect;
    window.GetWindowRect(&rect);
    // The target's origin stands for the window's corner: a window of 200 by 100 gives
    // (0,0)-(200,100) wherever it lies.
    CZavuVisualManager::GetInstance()->OnDrawControlBorder(CDC::FromHandle(reinterpret_cast<HDC>(dc)),
                                                           CRect(CPoint(), rect.Size()), &window, FALSE);
    return true;
}

}  // namespace lists
