/*
 * Lends the edges of a host frame to the bars of a guest document. A layout enters at
 * OnRecalcLayout, which fits the ground window to the room and asks the server. The server answers
 * through SetBorderSpace, which can lay the frame out again.
 */
#include "platform/app/inplace/OleFrameHook.h"

#include "platform/app/inplace/OleServerDoc.h"

COleFrameHook::COleFrameHook(CFrameWnd& frame, COleServerDoc& server)
    : frameWindow_(frame.m_hWnd),
      frame_(frame),
      server_(server),
      ground_(::CreateWindow(
          AfxRegisterWndClass(CS_DBLCLKS, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_BTNFACE)), nullptr,
          WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN, 0, 0, 0, 0, frame, nullptr, nullptr, nullptr)) {
    frame.m_pNotifyHook = this;
}

COleFrameHook::~COleFrameHook() {
    if (::IsWindow(frameWindow_)) {
        // Unhooked first, since giving the space back may lay out the frame, which must not call a
        // dying hook.
        frame_.m_pNotifyHook = nullptr;
        ::DestroyWindow(ground_);
        SetBorderSpace(nullptr);
    }
}

BOOL COleFrameHook::SetBorderSpace(const RECT* border) {
    CRect wanted = border ? CRect(*border) : CRect();
    if (border && !frame_.NegotiateBorderSpace(CFrameWnd::borderRequest, &wanted)) {
        return FALSE;
    }
    if (frame_.NegotiateBorderSpace(CFrameWnd::borderSet, border ? &wanted : nullptr)) {
        frame_.RecalcLayout(FALSE);
    }
    return TRUE;
}

void COleFrameHook::OnRecalcLayout() {
    // SetBorderSpace may lead back here while the server is still answering; the nested call ends
    // at once.
    if (std::exchange(isAsking_, true)) {
        return;
    }
    CRect room;
    frame_.NegotiateBorderSpace(CFrameWnd::borderGet, &room);
    ::SetWindowPos(ground_, HWND_BOTTOM, room.left, room.top, room.Width(), room.Height(), SWP_NOACTIVATE);
    server_.OnResizeBorder(nullptr, this, TRUE);
    isAsking_ = false;
}
