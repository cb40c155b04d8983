/*
 * Turns WM_GESTURE messages into pan and zoom calls, each measured against the point and finger
 * distance kept from the message before.
 */
#include "uilib/foundation/gestures/GestureBase.h"

#include <utility>

#include "platform/app/core/Wnd.h"
#include "platform/windows/input/Gesture.h"

BOOL CZavuGestureBase::ProcessGesture(HWND window, LPARAM gesture) {
    const auto handle = reinterpret_cast<HGESTUREINFO>(gesture);
    GESTUREINFO info{};
    info.cbSize = sizeof info;
    if (!::GetGestureInfo(handle, &info) || (info.dwID != GID_PAN && info.dwID != GID_ZOOM)) {
        return FALSE;
    }
    CPoint place(info.ptsLocation.x, info.ptsLocation.y);
    ::ScreenToClient(window, &place);
    const auto distance = static_cast<DWORD>(info.ullArguments);
    const CPoint lastPlace = std::exchange(m_ptLastGesture, place);
    const DWORD lastDistance = std::exchange(m_nLastDistance, distance);

    // The first message only tells where the fingers are.
    BOOL isHandled = TRUE;
    if ((info.dwFlags & GF_BEGIN) == 0) {
        CSize overPan(0, 0);
        // Fingers that were 200 apart and are now 300 give a factor of 1.5. A former distance of 0
        // counts as unhandled, which avoids the division.
        isHandled = info.dwID == GID_PAN ? OnGesturePan(lastPlace, place, overPan)
                                         : lastDistance > 0 && OnGestureZoom(place, 1.0 * distance / lastDistance);
    }
    // Whoever handles the message must close its handle; for an unhandled one the system's default
    // handling does it.
    if (isHandled) {
        ::CloseGestureInfoHandle(handle);
    } else if (info.dwID == GID_PAN) {
        // What was too little to scroll counts when the fingers have moved on.
        m_ptLastGesture = lastPlace;
    }
    return isHandled;
}
