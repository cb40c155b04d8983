#pragma once

#include "platform/app/core/Wnd.h"

/// Draws into a picture that appears on the screen at once, when this object ends.
class CZavuMemDC {
public:
    /// Over a window's client area.
    CZavuMemDC(CDC& dc, CWnd* window);
    CZavuMemDC(CDC& dc, const CRect& rect);
    ~CZavuMemDC();
    CZavuMemDC(const CZavuMemDC&) = delete;
    CZavuMemDC& operator=(const CZavuMemDC&) = delete;

    /// The given context itself when there was no room for a picture.
    CDC& GetDC() { return isBuffered_ ? buffer_ : dc_; }

private:
    CDC& dc_;
    CDC buffer_;
    CBitmap bitmap_;
    CBitmap* formerBitmap_ = nullptr;
    CRect rect_;
    bool isBuffered_ = false;
};
