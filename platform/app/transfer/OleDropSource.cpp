/*
 * Tells a click from a drag and steers the drag once it runs. `AwaitDrag` notes the button and the
 * start rectangle, then `LeavesStartRect` runs a message loop until the pointer leaves or the
 * press ends. The button masks set there are what `QueryContinueDrag` later tests.
 */
#include "platform/app/transfer/OleDropSource.h"

#include "platform/app/core/Wnd.h"
#include "platform/windows/input/Pointer.h"

IMPLEMENT_DYNAMIC(COleDropSource, CCmdTarget)

HRESULT COleDropSource::QueryContinueDrag(BOOL escapePressed, DWORD keyState) {
    // Cancelling is tested first, so it wins over a release that comes at the same time.
    if (escapePressed || (keyState & m_dwButtonCancel)) {
        return DRAGDROP_S_CANCEL;
    }
    return keyState & m_dwButtonDrop ? S_OK : DRAGDROP_S_DROP;
}

bool COleDropSource::AwaitDrag(const RECT* startRect) {
    // The place of the press itself, as the pointer may have moved on since.
    const auto position = static_cast<LPARAM>(::GetMessagePos());
    const CPoint press(GET_X_LPARAM(position), GET_Y_LPARAM(position));
    m_rectStartDrag = startRect ? CRect(*startRect) : CRect(press, press);
    if (!startRect) {
        // Grows on both sides: with a metric of 4, a press at x = 100 gives 96 to 104.
        m_rectStartDrag.InflateRect(::GetSystemMetrics(SM_CXDRAG), ::GetSystemMetrics(SM_CYDRAG));
    }
    // The right button counts only when the left one is up; with both down the left one drags.
    const bool isRight = ::GetKeyState(VK_LBUTTON) >= 0 && ::GetKeyState(VK_RBUTTON) < 0;
    m_dwButtonDrop = isRight ? MK_RBUTTON : MK_LBUTTON;
    m_dwButtonCancel = isRight ? MK_LBUTTON : MK_RBUTTON;
    m_bDragStarted = FALSE;
    if (::GetKeyState(isRight ? VK_RBUTTON : VK_LBUTTON) >= 0) {
        // The button went up meanwhile; no release would end the drag.
        return false;
    }

    // The main window holds the mouse: what was pressed may be gone before the drag begins.
    const HWND holder = ::GetAncestor(::WindowFromPoint(press), GA_ROOTOWNER);
    if (!m_rectStartDrag.IsRectEmpty()) {
        ::SetCapture(holder);
        const bool leaves = LeavesStartRect(holder);
        // Someone else may have taken the capture meanwhile, and it is then not ours to release.
        if (::GetCapture() == holder) {
            ::ReleaseCapture();
        }
        if (!leaves) {
            windows::UseUpReleases();
            return false;
        }
    }
    m_bDragStarted = OnBeginDrag(CWnd::FromHandle(holder));
    return m_bDragStarted;
}

bool COleDropSource::LeavesStartRect(HWND holder) const {
    const windows::LoopScope loop;
    MSG message{};
    // Losing the capture ends the wait without a drag, as does having no holder.
    while (holder && ::GetCapture() == holder) {
        // WM_QUIT is posted again so that the outer loop ends too.
        if (!::GetMessage(&message, nullptr, 0, 0)) {
            ::PostQuitMessage(static_cast<int>(message.wParam));
            return false;
        }
        const bool isMouse = message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST;
        const bool isKey = message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST;
        if (message.message == WM_MOUSEMOVE) {
            if (!m_rectStartDrag.PtInRect(message.pt)) {
                return ::GetCapture() == holder;  // which may have gone before this message
            }
        } else if (isMouse ? message.message != WM_MOUSEWHEEL
                           : message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE) {
            // Any button message or Escape ends the wait. The wheel and other keys are swallowed,
            // while paint, timer and other messages are dispatched below.
            return false;
        } else if (!isMouse && !isKey) {
            ::DispatchMessage(&message);
        }
    }
    return false;
}
