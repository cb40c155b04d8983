/*
 * Runs the main window of a multi-document program around one client window, m_hWndMDIClient. The
 * client knows which child is active, so menu, title, keys and commands ask it through
 * MDIGetActive and keep no copy. Commands are offered to the active child first and then to the
 * frame, but while the frame has a view of its own the child is passed over. Default handling ends
 * in DefFrameProc, which needs the client's handle too.
 */
#include "platform/app/mdi/MDIFrameWnd.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/DocTemplate.h"
#include "platform/app/frames/Document.h"
#include "platform/app/mdi/MDIChildWnd.h"
#include "platform/app/mdi/WindowListDialog.h"
#include "platform/controls/StandardControls.h"

IMPLEMENT_DYNCREATE(CMDIFrameWnd, CFrameWnd)

BEGIN_MESSAGE_MAP(CMDIFrameWnd, CFrameWnd)
ON_WM_SETFOCUS()
ON_WM_ACTIVATE()
ON_MESSAGE(WM_COMMANDHELP, OnCommandHelp)
ON_COMMAND(ID_WINDOW_NEW, OnWindowNew)
ON_COMMAND_EX_RANGE(ID_WINDOW_ARRANGE, ID_WINDOW_TILE_VERT, OnMDIWindowCmd)
ON_UPDATE_COMMAND_UI_RANGE(ID_WINDOW_NEW, ID_WINDOW_TILE_VERT, OnUpdateMDIWindowCmd)
ON_COMMAND(AFX_IDM_FIRST_MDICHILD + kListedMdiChildren, OnMoreWindows)
END_MESSAGE_MAP()

// ---- life ----

BOOL CMDIFrameWnd::OnCreateClient(LPCREATESTRUCT create, CCreateContext*) {
    return CreateClient(create, CMenu::FromHandle(GetWindowMenuPopup(::GetMenu(m_hWnd))));
}

BOOL CMDIFrameWnd::CreateClient(LPCREATESTRUCT, CMenu* windowMenu) {
    controls::RegisterStandardControls();
    // The client numbers its children's menu items upward from AFX_IDM_FIRST_MDICHILD; the message
    // map uses the same base for the entry that opens the full list.
    CLIENTCREATESTRUCT client{windowMenu ? windowMenu->m_hMenu : nullptr, AFX_IDM_FIRST_MDICHILD};
    m_hWndMDIClient = ::CreateWindowEx(WS_EX_CLIENTEDGE, WC_MDICLIENT, nullptr,
                                       WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN | WS_CLIPSIBLINGS, 0, 0, 0, 0, m_hWnd,
                                       reinterpret_cast<HMENU>(UINT_PTR{AFX_IDW_PANE_FIRST}), nullptr, &client);
    return m_hWndMDIClient != nullptr;
}

CMDIChildWnd* CMDIFrameWnd::CreateNewChild(CRuntimeClass* childClass, UINT resourceId, HMENU menu, HACCEL shortcuts) {
    auto* const child = static_cast<CMDIChildWnd*>(childClass->CreateObject());
    CCreateContext context;
    context.m_pCurrentFrame = this;
    child->SetHandles(menu, shortcuts);
    // A frame whose window can't be made has deleted itself.
    if (!child->LoadFrame(resourceId, WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, this, &context)) {
        return nullptr;
    }
    // LoadFrame was given no WS_VISIBLE, so the child has not been shown by Create; this call
    // shows it.
    child->InitialUpdateFrame(nullptr, TRUE);
    return child;
}

// ---- the active child ----

CMDIChildWnd* CMDIFrameWnd::MDIGetActive(BOOL* isMaximized) const {
    const auto active = reinterpret_cast<HWND>(::SendMessage(m_hWndMDIClient, WM_MDIGETACTIVE, 0, 0));
    if (isMaximized) {
        *isMaximized = ::IsZoomed(active);
    }
    return dynamic_cast<CMDIChildWnd*>(FromHandlePermanent(active));
}

CFrameWnd* CMDIFrameWnd::GetActiveFrame() {
    CFrameWnd* const child = MDIGetActive();
    return child ? child : this;
}

void CMDIFrameWnd::OnSetFocus(CWnd* former) {
    // The frame has a view of its own only during a print preview.
    if (GetActiveView()) {
        CFrameWnd::OnSetFocus(former);
    } else {
        // Default ends in DefFrameProc, which hands the focus on to the client window.
        Default();
    }
}

void CMDIFrameWnd::OnActivate(UINT state, CWnd* other, BOOL minimized) {
    CFrameWnd::OnActivate(state, other, minimized);
    CMDIChildWnd* const child = MDIGetActive();
    if (CView* const view = child ? child->GetActiveView() : nullptr) {
        view->OnActivateFrame(state, child);
    }
}

HMENU CMDIFrameWnd::GetWindowMenuPopup(HMENU menuBar) {
    for (int place = ::GetMenuItemCount(menuBar) - 1; place >= 0; --place) {
        const HMENU popup = ::GetSubMenu(menuBar, place);
        // An entry that is no popup gives null, whose item count is -1, so the loop is skipped; a
        // nested popup's id is the largest UINT and falls outside the range.
        for (int item = 0; item < ::GetMenuItemCount(popup); ++item) {
            const UINT id = ::GetMenuItemID(popup, item);
            if (id >= AFX_IDM_WINDOW_FIRST && id <= AFX_IDM_WINDOW_LAST) {
                return popup;
            }
        }
    }
    return nullptr;
}

void CMDIFrameWnd::OnUpdateFrameMenu(HMENU alternate) {
    const CMDIChildWnd* const child = MDIGetActive();
    // An alternate wins over the child's menu, and that over the frame's own. The client also gets
    // the Window popup of the chosen menu, so its list of children moves along with it.
    const HMENU usual = child && child->m_hMenuShared ? child->m_hMenuShared : m_hMenuDefault;
    const HMENU menu = alternate ? alternate : usual;
    ::SendMessage(m_hWndMDIClient, WM_MDISETMENU, reinterpret_cast<WPARAM>(menu),
                  reinterpret_cast<LPARAM>(GetWindowMenuPopup(menu)));
}

void CMDIFrameWnd::OnUpdateFrameTitle(BOOL addToTitle) {
    if (!(GetStyle() & FWS_ADDTOTITLE)) {
        return;
    }
    CString name;
    // With no child, or with addToTitle false, the name stays empty.
    if (const CMDIChildWnd* const child = addToTitle ? MDIGetActive() : nullptr) {
        child->GetWindowText(name);
    }
    UpdateFrameTitleForDocument(name);
}

// ---- messages and commands ----

BOOL CMDIFrameWnd::PreTranslateMessage(MSG* message) {
    // Kept because a handled message can destroy this window, and the object with it; the later
    // test must not read a member.
    const HWND handle = m_hWnd;
    const bool isKey = message->message >= WM_KEYFIRST && message->message <= WM_KEYLAST;
    // A key from inside the active child has passed it already.
    CMDIChildWnd* const child = isKey && !GetActiveView() ? MDIGetActive() : nullptr;
    // A key aimed at a bar of the frame, for instance, lies outside the child and is offered to
    // its shortcuts here.
    if (child && child->m_hWnd != message->hwnd && !::IsChild(child->m_hWnd, message->hwnd) &&
        child->PreTranslateMessage(message)) {
        return TRUE;
    }
    if (CFrameWnd::PreTranslateMessage(message) || !::IsWindow(handle)) {
        return TRUE;
    }
    // Last come the system's MDI keys, such as Ctrl+F4 and Ctrl+F6, so a program's own shortcuts
    // win over them.
    return isKey && !GetActiveView() && IsWindowEnabled() && ::TranslateMDISysAccel(m_hWndMDIClient, message);
}

BOOL CMDIFrameWnd::OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) {
    CMDIChildWnd* const child = GetActiveView() ? nullptr : MDIGetActive();
    // The first taker ends the search, so a command that the child handles is not offered to the
    // frame again.
    return (child && child->OnCmdMsg(id, code, extra, info)) || CFrameWnd::OnCmdMsg(id, code, extra, info);
}

LRESULT CMDIFrameWnd::DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    return ::DefFrameProc(m_hWnd, m_hWndMDIClient, message, wParam, lParam);
}

LRESULT CMDIFrameWnd::OnCommandHelp(WPARAM wParam, LPARAM context) {
    const CMDIChildWnd* const child = IsTracking() ? nullptr : MDIGetActive();
    return (child && child->SendMessage(WM_COMMANDHELP, wParam, context)) || CFrameWnd::OnCommandHelp(wParam, context);
}

void CMDIFrameWnd::OnWindowNew() {
    CMDIChildWnd* const child = MDIGetActive();
    CDocument* const document = child ? child->GetActiveDocument() : nullptr;
    CDocTemplate* const kind = document ? document->GetDocTemplate() : nullptr;
    // A missing child, document or template turns the command into nothing, through the chain of
    // nulls.
    if (CFrameWnd* const frame = kind ? kind->CreateNewFrame(document, child) : nullptr) {
        kind->InitialUpdateFrame(frame, document);
    }
}

BOOL CMDIFrameWnd::OnMDIWindowCmd(UINT id) {
    if (id == ID_WINDOW_ARRANGE) {
        MDIIconArrange();
    } else if (id == ID_WINDOW_CASCADE) {
        MDICascade();
    } else {
        // The mapped range leaves the two tile commands for this branch; whatever is not
        // horizontal tiles vertically.
        MDITile(id == ID_WINDOW_TILE_HORZ ? MDITILE_HORIZONTAL : MDITILE_VERTICAL);
    }
    return TRUE;
}

void CMDIFrameWnd::OnMoreWindows() {
    WindowListDialog dialog(m_hWndMDIClient, this);
    // A cancelled dialog, or a chosen window without a permanent CFrameWnd, activates nothing.
    auto* const child =
        dialog.DoModal() == IDOK ? dynamic_cast<CFrameWnd*>(FromHandlePermanent(dialog.Chosen())) : nullptr;
    if (child) {
        child->ActivateFrame();
    }
}
