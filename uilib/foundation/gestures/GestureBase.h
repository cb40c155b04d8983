#pragma once

#include "platform/base/Geometry.h"

/// What a window does when it is touched with fingers. Points are in its client area. TRUE: it was handled.
class CZavuGestureBase {
public:
    /// The fingers have moved. What the window could not follow, because its content ends, it tells in `overPan`.
    virtual BOOL OnGesturePan(const CPoint& /*from*/, const CPoint& /*to*/, CSize& /*overPan*/) { return FALSE; }
    /// Two fingers have moved apart by this factor.
    virtual BOOL OnGestureZoom(const CPoint& /*center*/, double /*factor*/) { return FALSE; }

protected:
    ~CZavuGestureBase() = default;

    /// For the window's WM_GESTURE. FALSE: the message is left to the system.
    BOOL ProcessGesture(HWND window, LPARAM gesture);

private:
    CPoint m_ptLastGesture{0, 0};
    DWORD m_nLastDistance = 0;
};
