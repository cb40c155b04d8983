#include "uilib/foundation/MemDC.h"

#include <algorithm>

#include "platform/graphics/gdi/PaintBuffer.h"

namespace {

CRect ClientRectOf(CWnd* window) {
    CRect rect;
    window->GetClientRect(&rect);
    return rect;
}

}  // namespace

CZavuMemDC::CZavuMemDC(CDC& dc, CWnd* window, BYTE alpha, double scale)
    : CZavuMemDC(dc, ClientRectOf(window), alpha, scale) {}

CZavuMemDC::CZavuMemDC(CDC& dc, const CRect& rect, BYTE alpha, double scale)
    : m_dc(dc), m_rect(rect), m_alpha(alpha), m_dblScale(scale) {
    // What would not be seen needs no drawing.
    if (CRect visible; scale == 1.0) {
        dc.GetClipBox(&visible);
        m_rect &= visible;
    }
    // Clip regions count from the picture's corner, so it starts at the origin.
    const CPoint corner(std::min<int>(m_rect.left, 0), std::min<int>(m_rect.top, 0));
    if (dc.IsPrinting() || m_rect.IsRectEmpty() || !m_buffer.CreateCompatibleDC(&dc) ||
        !m_bitmap.Attach(::CreatePaintBuffer(dc, m_rect - corner))) {
        return;
    }
    m_pFormerBitmap = m_buffer.SelectObject(&m_bitmap);
    m_buffer.SetLayout(dc.GetLayout());
    m_buffer.SetViewportOrg(-corner.x, -corner.y);
    m_buffer.IntersectClipRect(&m_rect);
    m_bBuffered = true;
}

CZavuMemDC::~CZavuMemDC() {
    if (!m_bBuffered) {
        return;
    }
    const CSize from = m_rect.Size();
    const CSize to(static_cast<int>(from.cx * m_dblScale + 0.5), static_cast<int>(from.cy * m_dblScale + 0.5));
    if (m_alpha == 0 && to == from) {
        m_dc.BitBlt(m_rect.left, m_rect.top, from.cx, from.cy, &m_buffer, m_rect.left, m_rect.top, SRCCOPY);
    } else {
        m_dc.AlphaBlend(m_rect.left, m_rect.top, to.cx, to.cy, &m_buffer, m_rect.left, m_rect.top, from.cx, from.cy,
                        {AC_SRC_OVER, 0, m_alpha == 0 ? BYTE{255} : m_alpha, 0});
    }
    m_buffer.SelectObject(m_pFormerBitmap);
}
