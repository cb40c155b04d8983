/*
 * Makes and runs a document's frame inside the main frame's client window. LoadFrame takes menu
 * and shortcuts from the template, and title and icon from resources; Create then makes the window
 * hidden, and ActivateFrame shows it. OnMDIActivate brings the main frame's menu and title in line
 * with the active child. The main frame is found through the window's parents, so that needs a
 * live window.
 */
#include "platform/app/mdi/MDIChildWnd.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/core/KeyOrder.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/frames/Document.h"
#include "platform/app/frames/MultiDocTemplate.h"

IMPLEMENT_DYNCREATE(CMDIChildWnd, CFrameWnd)

BEGIN_MESSAGE_MAP(CMDIChildWnd, CFrameWnd)
ON_WM_MDIACTIVATE()
END_MESSAGE_MAP()

namespace {

/// Where the user has given the command, or else the program's main window, or the topmost one that can hold documents.
CMDIFrameWnd* UsualFrame() {
    // GA_ROOTOWNER climbs through owners as well as parents, so a command from an owned popup
    // still leads to its main window.
    const HWND commanded = ::GetAncestor(CWnd::GetCurrentMessage()->hwnd, GA_ROOTOWNER);
    auto* frame = dynamic_cast<CMDIFrameWnd*>(CWnd::FromHandlePermanent(commanded));
    frame = frame ? frame : dynamic_cast<CMDIFrameWnd*>(AfxGetMainWnd());
    for (HWND window = ::GetTopWindow(::GetDesktopWindow()); window && !frame;
         window = ::GetWindow(window, GW_HWNDNEXT)) {
        frame = dynamic_cast<CMDIFrameWnd*>(CWnd::FromHandlePermanent(window));
    }
    return frame;
}

}  // namespace

// ---- life ----

BOOL CMDIChildWnd::Create(LPCTSTR className, LPCTSTR title, DWORD style, const RECT& rect, CMDIFrameWnd* parent,
                          CCreateContext* context) {
    parent = parent ? parent : UsualFrame();
    if (!parent) {
        // No window was made whose end would clean up this object, so that step is run by hand;
        // the caller must not touch the object after FALSE.
        PostNcDestroy();
        return FALSE;
    }
    const CRect place = rectDefault == rect ? ::NextMdiChildPlace(parent->m_hWndMDIClient) : rect;
    // WS_VISIBLE is held back until ActivateFrame, which chooses between a plain and a maximized
    // showing.
    const DWORD hidden = (style & ~WS_VISIBLE) | WS_CHILD | WS_CLIPSIBLINGS | WS_CLIPCHILDREN;
    if (!CreateEx(WS_EX_MDICHILD, className, title, hidden, place.left, place.top, place.Width(), place.Height(),
                  parent->m_hWndMDIClient, nullptr, context)) {
        return FALSE;
    }
    if (style & WS_VISIBLE) {
        ActivateFrame();
    }
    return TRUE;
}

BOOL CMDIChildWnd::LoadFrame(UINT id, DWORD style, CWnd* parent, CCreateContext* context) {
    m_nIDHelp = id;
    if (const auto* const kind = context ? dynamic_cast<CMultiDocTemplate*>(context->m_pNewDocTemplate) : nullptr) {
        // The template's handles replace those set before; without such a template, the handles
        // from an earlier SetHandles stand.
        SetHandles(kind->m_hMenuShared, kind->m_hAccelTable);
    }
    auto* frame = dynamic_cast<CMDIFrameWnd*>(parent);
    if (!frame && context && context->m_pCurrentFrame) {
        frame = dynamic_cast<CMDIFrameWnd*>(context->m_pCurrentFrame->GetTopLevelFrame());
    }
    CString title;
    title.LoadString(id);
    const HICON icon = AfxGetApp() ? AfxGetApp()->LoadIcon(id) : nullptr;
    const CString className =
        AfxRegisterWndClass(CS_DBLCLKS, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_WINDOW), icon);
    // The title is the part of the resource string before the first line break, so "Draw\nSheet"
    // gives "Draw".
    return Create(className, title.SpanExcluding(u"\n"), style, rectDefault, frame, context);
}

void CMDIChildWnd::SetHandles(HMENU menu, HACCEL shortcuts) {
    m_hMenuShared = menu;
    m_hAccelTable = shortcuts;
}

BOOL CMDIChildWnd::DestroyWindow() {
    const HWND handle = m_hWnd;
    // By way of the client, whose class may have things to do.
    ::SendMessage(::GetParent(handle), WM_MDIDESTROY, reinterpret_cast<WPARAM>(handle), 0);
    // The object may be gone once the client has answered, so the copied handle is tested first; a
    // vanished window counts as success.
    return handle && (!::IsWindow(handle) || CFrameWnd::DestroyWindow());
}

// ---- in its frame ----

CMDIFrameWnd* CMDIChildWnd::GetMDIFrame() const {
    return dynamic_cast<CMDIFrameWnd*>(FromHandlePermanent(::GetParent(::GetParent(m_hWnd))));
}

void CMDIChildWnd::ActivateFrame(int command) {
    if (command < 0) {
        // The test for a maximized active child comes first, so even an icon opens maximized
        // beside one.
        BOOL isMaximized = FALSE;
        GetMDIFrame()->MDIGetActive(&isMaximized);
        command = isMaximized ? SW_SHOWMAXIMIZED : IsIconic() ? SW_RESTORE : SW_SHOW;
    }
    ShowWindow(command);
}

void CMDIChildWnd::OnMDIActivate(BOOL active, CWnd* activated, CWnd*) {
    if (CView* const view = GetActiveView()) {
        view->OnActivateView(active, view, view);
    }
    // When another child follows, the frame changes once, with that one.
    CMDIFrameWnd* const frame = active || !activated ? GetMDIFrame() : nullptr;
    if (frame) {
        frame->OnUpdateFrameMenu(nullptr);
        frame->OnUpdateFrameTitle(TRUE);
    }
}

CWnd* CMDIChildWnd::GetMessageBar() {
    CMDIFrameWnd* const frame = GetMDIFrame();
    return frame ? frame->GetMessageBar() : nullptr;
}

void CMDIChildWnd::OnUpdateFrameTitle(BOOL addToTitle) {
    if (addToTitle && (GetStyle() & FWS_ADDTOTITLE)) {
        const CDocument* const document = GetActiveDocument();
        CString title = document ? document->GetTitle() : m_strTitle;
        if (m_nWindow > 0) {
            // With m_nWindow 2, "Plan" becomes "Plan:2"; zero leaves the title bare.
            title.AppendFormat(u":%d", m_nWindow);
        }
        SetWindowText(title);
    }
    // This comes after the child's own text is set, since the main frame reads that text back with
    // GetWindowText.
    if (CMDIFrameWnd* const frame = GetMDIFrame()) {
        frame->OnUpdateFrameTitle(addToTitle);
    }
}

BOOL CMDIChildWnd::PreTranslateMessage(MSG* message) {
    // The commands go to the main frame, which routes them through this child and then on.
    return TranslateShortcut(::GetParent(::GetParent(m_hWnd)), GetDefaultAccelerator(), message);
}

LRESULT CMDIChildWnd::DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    return ::DefMDIChildProc(m_hWnd, message, wParam, lParam);
}
