#pragma once

#include "platform/app/drawing/Dc.h"

/// A pen that is selected for as long as this object lives.
class CZavuPenSelector {
public:
    CZavuPenSelector(CDC& dc, COLORREF color, int width = 1, int style = PS_SOLID)
        : m_dc(dc), m_pen(style, width, color), m_formerPen(dc.SelectObject(&m_pen)) {}
    ~CZavuPenSelector() { m_dc.SelectObject(m_formerPen); }
    CZavuPenSelector(const CZavuPenSelector&) = delete;
    CZavuPenSelector& operator=(const CZavuPenSelector&) = delete;

private:
    CDC& m_dc;
    CPen m_pen;
    CPen* m_formerPen;
};
