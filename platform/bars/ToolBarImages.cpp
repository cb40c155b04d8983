#include "platform/bars/ToolBarImages.h"

#include "platform/base/Resource.h"

BOOL CMFCToolBarImages::Load(UINT bitmapId) {
    const LPCTSTR name = MAKEINTRESOURCE(bitmapId);
    const auto bitmap = static_cast<HBITMAP>(
        ::LoadImage(AfxFindResourceHandle(name, RT_BITMAP), name, IMAGE_BITMAP, 0, 0, LR_CREATEDIBSECTION));
    if (!bitmap) {
        return FALSE;
    }
    // Pictures without a transparency of their own leave out the usual grey.
    constexpr COLORREF kClear = RGB(192, 192, 192);
    m_images.Create(m_size.cx, m_size.cy, ILC_COLOR32 | ILC_MASK, 0, 1);
    ::ImageList_AddMasked(m_images, bitmap, kClear);
    ::DeleteObject(bitmap);
    return GetCount() > 0;
}

void CMFCToolBarImages::Draw(CDC* dc, int index, const CRect& place, BOOL disabled) {
    if (disabled) {
        const HICON icon = m_images.ExtractIcon(index);
        dc->DrawState(place.TopLeft(), place.Size(), icon, DST_ICON | DSS_DISABLED);
        ::DestroyIcon(icon);
    } else {
        m_images.DrawEx(dc, index, place.TopLeft(), place.Size(), CLR_NONE, CLR_NONE, ILD_TRANSPARENT | ILD_SCALE);
    }
}
