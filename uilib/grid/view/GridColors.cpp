#include "uilib/grid/view/GridColors.h"

#include "uilib/foundation/DrawManager.h"

BOOL ZAVU_GRID_COLOR_DATA::ColorData::Draw(CDC* dc, const CRect& rect, BOOL noBorder) const {
    if (clrFill == CLR_NONE) {
        return FALSE;
    }
    if (clrGradient == CLR_NONE) {
        dc->FillSolidRect(&rect, clrFill);
    } else {
        CZavuDrawManager(*dc).FillGradientAngle(rect, clrFill, clrGradient, nGradientAngle);
    }
    if (!noBorder && clrBorder != CLR_NONE) {
        dc->Draw3dRect(&rect, clrBorder, clrBorder);
    }
    return TRUE;
}
