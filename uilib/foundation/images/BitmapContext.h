#pragma once

#include "platform/app/drawing/Dc.h"

/// A context that draws into a bitmap, or reads from it, for as long as it lives.
class CZavuBitmapContext : public CDC {
public:
    explicit CZavuBitmapContext(HBITMAP bitmap) {
        CreateCompatibleDC(nullptr);
        m_hFormer = ::SelectObject(m_hDC, bitmap);
    }
    ~CZavuBitmapContext() override { ::SelectObject(m_hDC, m_hFormer); }

private:
    HGDIOBJ m_hFormer;
};
