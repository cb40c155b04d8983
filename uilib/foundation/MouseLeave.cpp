#include "uilib/foundation/MouseLeave.h"
#include "uilib/foundation/Cursor.h"

#include "platform/base/Geometry.h"
#include "platform/windows/WindowPlatform.h"

namespace {

void OnTick(HWND window, UINT, UINT_PTR timer, DWORD) {
    const CPoint cursor = CursorPosition();
    CPoint inside = cursor;
    ::ScreenToClient(window, &inside);
    CRect client;
    ::GetClientRect(window, &client);
    if (!client.PtInRect(inside) || ::WindowFromPoint(cursor) != window) {
        ::KillTimer(window, timer);
        ::PostMessage(window, WM_MOUSELEAVE, 0, 0);
    }
}

}  // namespace

BOOL TrackMouseLeave(const TRACKMOUSEEVENT* request) {
    constexpr DWORD kLeastSize = 16;
    constexpr UINT kInterval = 100;
    return request->cbSize >= kLeastSize && ::IsWindow(request->hwndTrack) && (request->dwFlags & TME_LEAVE) &&
           ::SetTimer(request->hwndTrack, request->dwFlags, kInterval, OnTick) != 0;
}
