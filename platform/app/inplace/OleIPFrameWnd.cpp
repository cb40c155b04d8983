/*
 * Ties the guest's in-place frame to a wrapper around the window that the hook made in the host's
 * frame. Layouts asked of the wrapper go to the server document, and commands go to the in-place
 * frame first. When that frame is destroyed, the links are undone and the server is told.
 */
#include "platform/app/inplace/OleIPFrameWnd.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/inplace/OleFrameHook.h"
#include "platform/app/inplace/OleServerDoc.h"

IMPLEMENT_DYNAMIC(COleCntrFrameWnd, CFrameWnd)
IMPLEMENT_DYNCREATE(COleIPFrameWnd, CFrameWnd)
IMPLEMENT_DYNCREATE(COleDocIPFrameWnd, COleIPFrameWnd)

BEGIN_MESSAGE_MAP(COleIPFrameWnd, CFrameWnd)
ON_WM_DESTROY()
END_MESSAGE_MAP()

COleCntrFrameWnd::~COleCntrFrameWnd() {
    UnsubclassWindow();
}

void COleCntrFrameWnd::RecalcLayout(BOOL) {
    if (COleServerDoc* const server = m_pInPlaceFrame->m_pServerDoc) {
        server->OnResizeBorder(nullptr, m_pInPlaceFrame->m_lpFrame, TRUE);
    }
}

BOOL COleCntrFrameWnd::OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) {
    return m_pInPlaceFrame->OnCmdMsg(id, code, extra, info) || CWnd::OnCmdMsg(id, code, extra, info);
}

BOOL COleIPFrameWnd::OnCreateControlBars(CWnd*, CWnd*) {
    return TRUE;
}

void COleIPFrameWnd::ReplaceMainFrame(std::unique_ptr<COleCntrFrameWnd> wrapper) {
    // The old wrapper must let go before the new one takes the window; the first time, the window
    // comes from the hook.
    const HWND window = m_pMainFrame ? m_pMainFrame->UnsubclassWindow() : m_lpFrame->GetWindow();
    m_pMainFrame = std::move(wrapper);
    m_pMainFrame->SubclassWindow(window);
}

void COleIPFrameWnd::OnDestroy() {
    // Also when the host's view goes, and takes this frame along.
    m_pMainFrame.reset();
    m_lpFrame = nullptr;
    // Told after the wrapper has let go, because the server now deletes the hook, which may
    // destroy the wrapper's window.
    if (COleServerDoc* const server = std::exchange(m_pServerDoc, nullptr)) {
        server->OnInPlaceFrameGone();
    }
    CFrameWnd::OnDestroy();
}
