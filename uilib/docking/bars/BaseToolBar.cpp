#include "uilib/docking/bars/BaseToolBar.h"

#include "uilib/docking/Places.h"
#include "uilib/foundation/GlobalData.h"

IMPLEMENT_DYNCREATE(CZavuBaseToolBar, CZavuControlBar)

CSize CZavuBaseToolBar::GetMinSize() const {
    const int length = GlobalData().Scale(40);
    const int thickness = GlobalData().Scale(16);
    return IsHorizontal() ? CSize(length, thickness) : CSize(thickness, length);
}

void CZavuBaseToolBar::OnAfterStretch(int) {
    if (docking::ClientRectOf(this).Width() != rectFixed.Width()) {
        Invalidate();
        UpdateWindow();
    }
}
