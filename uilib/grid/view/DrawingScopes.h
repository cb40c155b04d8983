#pragma once

// Changes of a device context that end with their scope.

#include "platform/app/drawing/Dc.h"

/// Narrows the clip region. Every other change of the context is undone with it.
class CZavuClipScope {
public:
    CZavuClipScope(CDC* dc, const CRect& rect) : m_pDC(dc), m_nState(dc->SaveDC()) { dc->IntersectClipRect(&rect); }
    ~CZavuClipScope() { m_pDC->RestoreDC(m_nState); }
    CZavuClipScope(const CZavuClipScope&) = delete;
    CZavuClipScope& operator=(const CZavuClipScope&) = delete;

private:
    CDC* m_pDC;
    int m_nState;
};

/// CLR_NONE keeps the colour.
class CZavuTextColorScope {
public:
    CZavuTextColorScope(CDC* dc, COLORREF color)
        : m_pDC(dc), m_clrFormer(color == CLR_NONE ? CLR_NONE : dc->SetTextColor(color)) {}
    ~CZavuTextColorScope() {
        if (m_clrFormer != CLR_NONE) {
            m_pDC->SetTextColor(m_clrFormer);
        }
    }
    CZavuTextColorScope(const CZavuTextColorScope&) = delete;
    CZavuTextColorScope& operator=(const CZavuTextColorScope&) = delete;

private:
    CDC* m_pDC;
    COLORREF m_clrFormer;
};

/// A pen, brush or font; null keeps the one that is there.
class CZavuObjectScope {
public:
    CZavuObjectScope(CDC* dc, HGDIOBJ object) : m_pDC(dc), m_hFormer(object ? ::SelectObject(*dc, object) : nullptr) {}
    ~CZavuObjectScope() {
        if (m_hFormer) {
            ::SelectObject(*m_pDC, m_hFormer);
        }
    }
    CZavuObjectScope(const CZavuObjectScope&) = delete;
    CZavuObjectScope& operator=(const CZavuObjectScope&) = delete;

private:
    CDC* m_pDC;
    HGDIOBJ m_hFormer;
};

/// With the current pen, without the end point.
inline void DrawLine(CDC* dc, int x1, int y1, int x2, int y2) {
    dc->MoveTo(x1, y1);
    dc->LineTo(x2, y2);
}

inline void DrawOutline(CDC* dc, const CRect& rect) {
    const POINT corners[] = {{rect.left, rect.top},
                             {rect.right, rect.top},
                             {rect.right, rect.bottom},
                             {rect.left, rect.bottom},
                             {rect.left, rect.top}};
    dc->Polyline(corners, static_cast<int>(std::size(corners)));
}
