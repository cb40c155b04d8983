/*
 * Splits a bitmap into pictures of equal width and draws one at the size of a given place, or
 * greyed. The picture size must be set before Load.
 */
#include "platform/bars/ToolBarImages.h"

BOOL CMFCToolBarImages::Load(UINT bitmapId) {
    // Pictures without a transparency of their own leave out the usual grey.
    constexpr COLORREF kClear = RGB(192, 192, 192);
    return m_images.Create(bitmapId, m_size.cx, 1, kClear) && GetCount() > 0;
}

void CMFCToolBarImages::Draw(CDC* dc, int index, const CRect& place, BOOL disabled) {
    if (disabled) {
        // The extracted icon belongs to the caller, hence its destruction after drawing.
        const HICON icon = m_images.ExtractIcon(index);
        dc->DrawState(place.TopLeft(), place.Size(), icon, DST_ICON | DSS_DISABLED);
        ::DestroyIcon(icon);
    } else {
        m_images.DrawEx(dc, index, place.TopLeft(), place.Size(), CLR_NONE, CLR_NONE, ILD_TRANSPARENT | ILD_SCALE);
    }
}
