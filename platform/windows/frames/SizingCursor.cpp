#include "platform/windows/frames/SizingCursor.h"

#include "platform/graphics/gdi/GdiTypes.h"
#include "platform/windows/queue/Messages.h"

LPCTSTR SizingCursor(UINT hitCode) {
    switch (hitCode) {
        case HTLEFT:
        case HTRIGHT:
            return IDC_SIZEWE;
        case HTTOP:
        case HTBOTTOM:
            return IDC_SIZENS;
        case HTTOPLEFT:
        case HTBOTTOMRIGHT:
            return IDC_SIZENWSE;
        case HTTOPRIGHT:
        case HTBOTTOMLEFT:
            return IDC_SIZENESW;
        default:
            return nullptr;
    }
}
