#pragma once

#include "platform/app/drawing/Dc.h"

/// What is selected into the context, its colours and its clipping come back when this object ends.
class CZavuSavedDC {
public:
    explicit CZavuSavedDC(CDC* dc) : m_pDC(dc), m_nState(dc->SaveDC()) {}
    ~CZavuSavedDC() { m_pDC->RestoreDC(m_nState); }
    CZavuSavedDC(const CZavuSavedDC&) = delete;
    CZavuSavedDC& operator=(const CZavuSavedDC&) = delete;

private:
    CDC* m_pDC;
    int m_nState;
};
