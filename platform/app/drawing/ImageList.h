#pragma once

#include <utility>

#include "platform/app/drawing/Dc.h"
#include "platform/graphics/images/ImageList.h"

/// Owns a row of pictures of one size and deletes it at its end, unless it was detached.
class CImageList : public CObject {
    DECLARE_DYNCREATE(CImageList)

public:
    CImageList() = default;
    ~CImageList() override { DeleteImageList(); }

    HIMAGELIST GetSafeHandle() const { return m_hImageList; }
    operator HIMAGELIST() const { return m_hImageList; }
    BOOL Attach(HIMAGELIST list);
    HIMAGELIST Detach() { return std::exchange(m_hImageList, nullptr); }
    BOOL Create(int width, int height, UINT flags, int initialCount, int growBy) {
        return Attach(::ImageList_Create(width, height, flags, initialCount, growBy));
    }
    /// From a bitmap resource with pictures of this width at 100 %; they come in the size for the screen's resolution.
    BOOL Create(UINT bitmapId, int width, int growBy, COLORREF mask);
    BOOL DeleteImageList() { return m_hImageList && ::ImageList_Destroy(Detach()); }

    int GetImageCount() const { return ::ImageList_GetImageCount(m_hImageList); }
    CSize GetImageSize() const {
        int width = 0;
        int height = 0;
        ::ImageList_GetIconSize(m_hImageList, &width, &height);
        return {width, height};
    }
    BOOL GetImageInfo(int index, IMAGEINFO* info) const { return ::ImageList_GetImageInfo(m_hImageList, index, info); }
    COLORREF SetBkColor(COLORREF color) { return ::ImageList_SetBkColor(m_hImageList, color); }

    // These answer the first new index, or -1.
    int Add(CBitmap* image, CBitmap* mask) {
        return ::ImageList_Add(m_hImageList, *image, mask ? HBITMAP(*mask) : nullptr);
    }
    int Add(CBitmap* image, COLORREF mask) { return ::ImageList_AddMasked(m_hImageList, *image, mask); }
    int Add(HICON icon) { return ::ImageList_AddIcon(m_hImageList, icon); }
    int Replace(int index, HICON icon) { return ::ImageList_ReplaceIcon(m_hImageList, index, icon); }
    BOOL Remove(int index) { return ::ImageList_Remove(m_hImageList, index); }

    BOOL Draw(CDC* dc, int index, POINT place, UINT style) {
        return ::ImageList_Draw(m_hImageList, index, dc->m_hDC, place.x, place.y, style);
    }
    BOOL DrawEx(CDC* dc, int index, POINT place, SIZE size, COLORREF background, COLORREF foreground, UINT style) {
        return ::ImageList_DrawEx(m_hImageList, index, dc->m_hDC, place.x, place.y, size.cx, size.cy, background,
                                  foreground, style);
    }
    /// `origin`: where in the image to begin. The operation counts with ILD_ROP in the style.
    BOOL DrawIndirect(CDC* dc, int index, POINT place, SIZE size, POINT origin, UINT style = ILD_NORMAL,
                      DWORD operation = SRCCOPY, COLORREF background = CLR_DEFAULT, COLORREF foreground = CLR_DEFAULT,
                      DWORD state = ILS_NORMAL, DWORD frame = 0, COLORREF effect = CLR_DEFAULT) {
        IMAGELISTDRAWPARAMS parameters{
            sizeof parameters, m_hImageList, index,      dc->m_hDC, place.x,   place.y, size.cx, size.cy, origin.x,
            origin.y,          background,   foreground, style,     operation, state,   frame,   effect};
        return ::ImageList_DrawIndirect(&parameters);
    }
    /// The caller destroys it.
    HICON ExtractIcon(int index) { return ::ImageList_GetIcon(m_hImageList, index, 0); }

    HIMAGELIST m_hImageList = nullptr;
};
