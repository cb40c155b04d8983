/*
 * Collects the wanted pan and zoom options and hands both to Windows in one call.
 */
#include "uilib/foundation/gestures/GestureManager.h"

#include <iterator>

void CZavuGestureConfig::EnablePan(BOOL enable, DWORD flags) {
    constexpr DWORD kAll = GC_PAN | GC_PAN_WITH_SINGLE_FINGER_VERTICALLY | GC_PAN_WITH_SINGLE_FINGER_HORIZONTALLY |
                           GC_PAN_WITH_GUTTER | GC_PAN_WITH_INERTIA;
    m_pan.dwWant = enable ? GC_PAN | flags : 0;
    // Each option that is not wanted is blocked outright. With the default flags these are the two
    // single-finger options; with `enable` FALSE it is all five.
    m_pan.dwBlock = kAll & ~m_pan.dwWant;
}

void CZavuGestureConfig::EnableZoom(BOOL enable) {
    m_zoom.dwWant = enable ? GC_ZOOM : 0;
    m_zoom.dwBlock = enable ? 0 : GC_ZOOM;
}

BOOL CZavuGestureManager::SetGestureConfig(HWND window, const CZavuGestureConfig& config) {
    const GESTURECONFIG wishes[] = {config.m_pan, config.m_zoom};
    return ::SetGestureConfig(window, 0, std::size(wishes), wishes, sizeof(GESTURECONFIG));
}
