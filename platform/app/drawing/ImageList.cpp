/*
 * Takes over image lists, whether handed in or loaded from a bitmap resource, by way of Attach,
 * which deletes the former list first.
 */
#include "platform/app/drawing/ImageList.h"

#include "platform/base/resources/Resource.h"

IMPLEMENT_DYNCREATE(CImageList, CObject)

BOOL CImageList::Attach(HIMAGELIST list) {
    // A failed load arrives here as null and leaves the former list in place.
    if (!list) {
        return FALSE;
    }
    DeleteImageList();
    m_hImageList = list;
    return TRUE;
}

BOOL CImageList::Create(UINT bitmapId, int width, int growBy, COLORREF mask) {
    const LPCTSTR name = MAKEINTRESOURCE(bitmapId);
    return Attach(::ImageList_LoadImage(AfxFindResourceHandle(name, RT_BITMAP), name, width, growBy, mask, IMAGE_BITMAP,
                                        LR_CREATEDIBSECTION));
}
