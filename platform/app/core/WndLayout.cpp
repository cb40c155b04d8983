// What frames and dialogs do with the windows inside them.

#include "platform/app/core/KeyOrder.h"
#include "platform/app/core/WinThread.h"
#include "platform/app/core/Wnd.h"
#include "platform/app/frames/FrameWnd.h"

CFrameWnd* CWnd::GetParentFrame() const {
    for (HWND parent = ::GetParent(m_hWnd); parent; parent = ::GetParent(parent)) {
        CWnd* const window = FromHandlePermanent(parent);
        if (window && window->IsFrameWnd()) {
            return static_cast<CFrameWnd*>(window);
        }
    }
    return nullptr;
}

CFrameWnd* CWnd::GetTopLevelFrame() const {
    CFrameWnd* frame = IsFrameWnd() ? static_cast<CFrameWnd*>(const_cast<CWnd*>(this)) : GetParentFrame();
    while (frame) {
        CFrameWnd* const outer = frame->GetParentFrame();
        if (!outer) {
            break;
        }
        frame = outer;
    }
    return frame;
}

void CWnd::RepositionBars(UINT first, UINT last, UINT leftOver, UINT kind, RECT* rect, const RECT* client,
                          BOOL stretch) {
    AFX_SIZEPARENTPARAMS layout{};
    layout.bStretch = stretch;
    if (client) {
        layout.rect = *client;
    } else {
        GetClientRect(&layout.rect);
    }
    constexpr int kUsualBars = 8;
    layout.hDWP = kind == reposQuery ? nullptr : ::BeginDeferWindowPos(kUsualBars);

    HWND rest = nullptr;
    for (HWND child = ::GetTopWindow(m_hWnd); child; child = ::GetWindow(child, GW_HWNDNEXT)) {
        const auto id = static_cast<UINT>(::GetDlgCtrlID(child)) & 0xFFFF;
        if (id == leftOver) {
            rest = child;
        } else if (id >= first && id <= last && FromHandlePermanent(child)) {
            ::SendMessage(child, WM_SIZEPARENT, 0, reinterpret_cast<LPARAM>(&layout));
        }
    }
    if (kind == reposQuery) {
        *rect = layout.rect;
        return;
    }
    if (rest) {
        CRect place(layout.rect);
        if (kind == reposExtra) {
            place.DeflateRect(rect);
        }
        layout.hDWP = ::DeferWindowPos(layout.hDWP, rest, nullptr, place.left, place.top, std::max(place.Width(), 0),
                                       std::max(place.Height(), 0), SWP_NOACTIVATE | SWP_NOZORDER);
    }
    ::EndDeferWindowPos(layout.hDWP);
}

void CWnd::UpdateDialogControls(CCmdTarget* target, BOOL disableIfNoHandler) {
    for (HWND child = ::GetTopWindow(m_hWnd); child; child = ::GetWindow(child, GW_HWNDNEXT)) {
        CWnd* const control = FromHandle(child);
        CCmdUI state;
        state.m_nID = static_cast<UINT>(::GetDlgCtrlID(child)) & 0xFFFF;
        state.m_pOther = control;
        // What its controls send reaches this window first.
        if (CCmdTarget::OnCmdMsg(state.m_nID, CN_UPDATE_COMMAND_UI, &state, nullptr)) {
            continue;
        }
        AFX_CMDHANDLERINFO own{};
        const bool isOwn = CCmdTarget::OnCmdMsg(state.m_nID, CN_COMMAND, nullptr, &own) != FALSE;
        // Only a button stands for a command that could be missing.
        const LRESULT code = control->SendMessage(WM_GETDLGCODE);
        const bool isButton = (code & (DLGC_DEFPUSHBUTTON | DLGC_UNDEFPUSHBUTTON)) != 0;
        state.DoUpdate(target, disableIfNoHandler && isButton && !isOwn);
    }
}

BOOL CWnd::PreTranslateInput(MSG* message) {
    const bool isInput = (message->message >= WM_KEYFIRST && message->message <= WM_KEYLAST) ||
                         (message->message >= WM_MOUSEFIRST && message->message <= WM_MOUSELAST);
    if (!isInput) {
        return FALSE;
    }
    const HWND handle = m_hWnd;
    if ((GetStyle() & WS_CHILD) && (PreTranslateInFrames(GetParentFrame(), message) || !::IsWindow(handle))) {
        return TRUE;
    }
    return IsDialogMessage(message);
}

BOOL CWnd::RouteToProgram(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) {
    constexpr UINT kFirstCommand = 0x8000;
    constexpr UINT kFirstFrameworkString = 0xF000;
    if ((code != CN_COMMAND && code != CN_UPDATE_COMMAND_UI) || id < kFirstCommand || id >= kFirstFrameworkString) {
        return FALSE;
    }
    CWnd* const owner = GetParent();
    if (owner && owner->OnCmdMsg(id, code, extra, info)) {
        return TRUE;
    }
    CWinThread* const thread = AfxGetThread();
    return thread && thread->OnCmdMsg(id, code, extra, info);
}
