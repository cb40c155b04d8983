#pragma once

#include "platform/windows/input/Gesture.h"

/// Which gestures a window wants.
class CZavuGestureConfig {
public:
    /// `flags`: the GC_PAN_ options that are wanted with it; the others are not.
    void EnablePan(BOOL enable = TRUE, DWORD flags = GC_PAN_WITH_GUTTER | GC_PAN_WITH_INERTIA);
    void EnableZoom(BOOL enable = TRUE);

private:
    friend class CZavuGestureManager;

    GESTURECONFIG m_pan{GID_PAN, 0, 0};
    GESTURECONFIG m_zoom{GID_ZOOM, 0, 0};
};

class CZavuGestureManager {
public:
    /// From now on the window gets these gestures; see `CZavuGestureBase`.
    static BOOL SetGestureConfig(HWND window, const CZavuGestureConfig& config);
};
