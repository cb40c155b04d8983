#pragma once

#include "platform/app/drawing/ImageList.h"

/// Pictures of a bar's buttons, in a row in one bitmap.
class CMFCToolBarImages {
public:
    /// At 100 %.
    void SetImageSize(SIZE size) { m_size = size; }
    CSize GetImageSize() const { return m_size; }
    BOOL Load(UINT bitmapId);
    int GetCount() const { return m_images.m_hImageList ? m_images.GetImageCount() : 0; }
    /// At the given size; greyed when disabled.
    void Draw(CDC* dc, int index, const CRect& place, BOOL disabled = FALSE);

private:
    CSize m_size{16, 15};
    CImageList m_images;
};
