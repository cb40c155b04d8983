#pragma once

#include "platform/app/core/Wnd.h"

/// Draws into a picture that appears on the screen at once, when this object ends. The picture has the coordinates
/// and the layout of the given context, for clip regions too.
class CZavuMemDC {
public:
    /// Over a window's client area. With an `alpha` other than 0 the picture is laid over what is there that strongly;
    /// with a `scale` it grows or shrinks from its upper left corner.
    CZavuMemDC(CDC& dc, CWnd* window, BYTE alpha = 0, double scale = 1.0);
    CZavuMemDC(CDC& dc, const CRect& rect, BYTE alpha = 0, double scale = 1.0);
    ~CZavuMemDC();
    CZavuMemDC(const CZavuMemDC&) = delete;
    CZavuMemDC& operator=(const CZavuMemDC&) = delete;

    /// The given context itself when it is a printer's, or there was no room for a picture.
    CDC& GetDC() { return m_bBuffered ? m_buffer : m_dc; }
    BOOL IsMemDC() const { return m_bBuffered; }

private:
    CDC& m_dc;
    CDC m_buffer;
    CBitmap m_bitmap;
    CBitmap* m_pFormerBitmap = nullptr;
    CRect m_rect;
    BYTE m_alpha;
    double m_dblScale;
    bool m_bBuffered = false;
};
