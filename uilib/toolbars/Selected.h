#pragma once

#include "platform/app/drawing/Dc.h"

/// Keeps a font, pen or bitmap selected into a context for as long as it lives. A null one changes nothing.
class CZavuSelected {
public:
    CZavuSelected(CDC* dc, HGDIOBJ object)
        : m_hDC(dc->m_hDC), m_hFormer(object ? ::SelectObject(m_hDC, object) : nullptr) {}
    ~CZavuSelected() {
        if (m_hFormer) {
            ::SelectObject(m_hDC, m_hFormer);
        }
    }
    CZavuSelected(const CZavuSelected&) = delete;
    CZavuSelected& operator=(const CZavuSelected&) = delete;

private:
    HDC m_hDC;
    HGDIOBJ m_hFormer;
};
