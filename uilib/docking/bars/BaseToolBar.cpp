#include "uilib/docking/bars/BaseToolBar.h"

#include "uilib/docking/Places.h"

IMPLEMENT_DYNCREATE(CZavuBaseToolBar, CZavuControlBar)

CSize CZavuBaseToolBar::GetMinSize() const {
    constexpr int kLength = 40;
    constexpr int kThickness = 16;
    return IsHorizontal() ? CSize(kLength, kThickness) : CSize(kThickness, kLength);
}

void CZavuBaseToolBar::OnAfterStretch(int) {
    if (docking::ClientRectOf(this).Width() != rectFixed.Width()) {
        Invalidate();
        UpdateWindow();
    }
}
