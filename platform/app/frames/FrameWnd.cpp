#include "platform/app/frames/FrameWnd.h"

#include <utility>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/KeyOrder.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/frames/ActiveFrame.h"
#include "platform/app/frames/ClosingFrame.h"
#include "platform/app/frames/Document.h"
#include "platform/app/frames/FinishTyping.h"
#include "platform/app/inplace/OleFrameHook.h"
#include "platform/base/resources/Resource.h"
#include "platform/windows/input/Accelerator.h"
#include "platform/windows/input/Activation.h"

IMPLEMENT_DYNCREATE(CFrameWnd, CWnd)

BEGIN_MESSAGE_MAP(CFrameWnd, CWnd)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_CLOSE()
ON_WM_QUERYENDSESSION()
ON_WM_ENDSESSION()
ON_WM_SIZE()
ON_WM_ERASEBKGND()
ON_WM_ACTIVATE()
ON_WM_NCACTIVATE()
ON_WM_ENABLE()
ON_WM_SETFOCUS()
ON_WM_INITMENUPOPUP()
ON_WM_MENUSELECT()
ON_MESSAGE(WM_SETMESSAGESTRING, OnSetMessageString)
ON_MESSAGE(WM_IDLEUPDATECMDUI, HandleIdleUpdate)
ON_MESSAGE(WM_COMMANDHELP, OnCommandHelp)
ON_MESSAGE(WM_HELPHITTEST, OnHelpHitTest)
ON_MESSAGE(WM_EXITHELPMODE, OnExitHelpMode)
ON_UPDATE_COMMAND_UI(ID_CONTEXT_HELP, OnUpdateContextHelp)
ON_UPDATE_COMMAND_UI_RANGE(ID_INDICATOR_CAPS, ID_INDICATOR_SCRL, OnUpdateKeyIndicator)
END_MESSAGE_MAP()

const CRect CFrameWnd::rectDefault(static_cast<LONG>(CW_USEDEFAULT), static_cast<LONG>(CW_USEDEFAULT), 0, 0);

CFrameWnd::~CFrameWnd() = default;

// ---- life ----

BOOL CFrameWnd::PreCreateWindow(CREATESTRUCT& create) {
    if (create.style & FWS_ADDTOTITLE) {
        create.style |= FWS_PREFIXTITLE;
    }
    if (!create.lpszClass) {
        create.lpszClass =
            AfxRegisterWndClass(CS_DBLCLKS, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_WINDOW));
    }
    return TRUE;
}

BOOL CFrameWnd::Create(LPCTSTR className, LPCTSTR title, DWORD style, const RECT& rect, CWnd* parent, LPCTSTR menuName,
                       DWORD exStyle, CCreateContext* context) {
    const HMENU menu =
        menuName && !(style & WS_CHILD) ? ::LoadMenu(AfxFindResourceHandle(menuName, RT_MENU), menuName) : nullptr;
    m_strTitle = title;
    const HWND owner = parent ? parent->m_hWnd : nullptr;
    const CRect place(rect);
    const CSize size = place == rectDefault ? CSize(CW_USEDEFAULT, CW_USEDEFAULT) : place.Size();
    if (CreateEx(exStyle, className, title, style, place.left, place.top, size.cx, size.cy, owner, menu, context)) {
        return TRUE;
    }
    ::DestroyMenu(menu);
    return FALSE;
}

BOOL CFrameWnd::LoadFrame(UINT id, DWORD style, CWnd* parent, CCreateContext* context) {
    CString title;
    if (title.LoadString(id)) {
        title = title.SpanExcluding(u"\n");
    }
    if (title.IsEmpty()) {
        title = AfxGetAppName();
    }
    const LPCTSTR name = MAKEINTRESOURCE(id);
    const HICON icon = AfxGetApp() ? AfxGetApp()->LoadIcon(name) : nullptr;
    const CString className =
        AfxRegisterWndClass(CS_DBLCLKS, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_WINDOW), icon);
    m_nIDHelp = id;
    if (!Create(className, title, style, rectDefault, parent, name, 0, context)) {
        return FALSE;
    }
    LoadAccelTable(name);
    if (!context) {
        SendMessageToDescendants(WM_INITIALUPDATE, 0, 0, TRUE, TRUE);
    }
    return TRUE;
}

BOOL CFrameWnd::LoadAccelTable(LPCTSTR name) {
    m_hAccelTable = ::LoadAccelerators(AfxFindResourceHandle(name, RT_ACCELERATOR), name);
    return m_hAccelTable != nullptr;
}

int CFrameWnd::OnCreate(LPCREATESTRUCT create) {
    if (CWnd::OnCreate(create) == -1) {
        return -1;
    }
    // The title that the class chose last is the one that stays.
    m_strTitle = create->lpszName;
    m_hMenuDefault = ::GetMenu(m_hWnd);
    if (!OnCreateClient(create, static_cast<CCreateContext*>(create->lpCreateParams))) {
        return -1;
    }
    PostMessage(WM_SETMESSAGESTRING, AFX_IDS_IDLEMESSAGE);
    RecalcLayout();
    return 0;
}

BOOL CFrameWnd::OnCreateClient(LPCREATESTRUCT, CCreateContext* context) {
    return !context || !context->m_pNewViewClass || CreateView(context) != nullptr;
}

CWnd* CFrameWnd::CreateView(CCreateContext* context, UINT id) {
    auto* const view = static_cast<CWnd*>(context->m_pNewViewClass->CreateObject());
    // A view whose window can't be made has deleted itself.
    return view->Create(nullptr, nullptr, WS_CHILD | WS_VISIBLE, CRect(), this, id, context) ? view : nullptr;
}

void CFrameWnd::InitialUpdateFrame(CDocument* document, BOOL makeVisible) {
    if (!m_pViewActive) {
        if (auto* const view = dynamic_cast<CView*>(GetDescendantWindow(AFX_IDW_PANE_FIRST, TRUE))) {
            SetActiveView(view, FALSE);
        }
    }
    if (makeVisible) {
        SendMessageToDescendants(WM_INITIALUPDATE, 0, 0, TRUE, TRUE);
        CWinApp* const app = AfxGetApp();
        ActivateFrame(app && app->m_pMainWnd == this ? app->m_nCmdShow : -1);
        if (m_pViewActive) {
            m_pViewActive->OnActivateView(TRUE, m_pViewActive, m_pViewActive);
        }
    }
    if (document) {
        document->UpdateFrameCounts();
    }
    OnUpdateFrameTitle(TRUE);
}

void CFrameWnd::ActivateFrame(int command) {
    const int usual = IsWindowVisible() ? SW_SHOW : SW_SHOWNORMAL;
    ShowWindow(command >= 0 ? command : IsIconic() ? SW_RESTORE : usual);
    BringWindowToTop();
}

void CFrameWnd::OnClose() {
    CWinApp* const app = AfxGetApp();
    const bool isMain = app && app->m_pMainWnd == this;
    if ((m_lpfnCloseProc && !m_lpfnCloseProc(this)) || !(isMain ? FinishTyping() : FinishTyping(TRUE, {m_hWnd}))) {
        return;
    }
    if (isMain ? app->SaveAllModified() : MayClose(*this)) {
        DestroyWindow();
    }
}

BOOL CFrameWnd::OnQueryEndSession() {
    CWinApp* const app = AfxGetApp();
    return !app || app->m_pMainWnd != this || (FinishTyping() && app->SaveAllModified());
}

void CFrameWnd::OnEndSession(BOOL ending) {
    CWinApp* const app = AfxGetApp();
    if (ending && app && app->m_pMainWnd == this) {
        const HWND window = m_hWnd;
        app->CloseAllDocuments(TRUE);
        // It may have gone with its document.
        ::DestroyWindow(window);
    }
}

void CFrameWnd::OnDestroy() {
    m_pViewActive = nullptr;
    // The window takes its menu along: that must be its own, not a document's.
    if (::IsMenu(m_hMenuDefault)) {
        ::SetMenu(m_hWnd, m_hMenuDefault);
    }
    CWnd::OnDestroy();
}

// ---- views and commands ----

void CFrameWnd::SetActiveView(CView* view, BOOL notify) {
    CView* const former = m_pViewActive;
    if (former == view) {
        return;
    }
    notify = notify && IsActiveFrame(*this);
    m_pViewActive = nullptr;
    if (former && notify) {
        former->OnActivateView(FALSE, view, former);
    }
    m_pViewActive = view;
    if (view && notify) {
        view->OnActivateView(TRUE, view, former);
    }
}

CDocument* CFrameWnd::GetActiveDocument() {
    return m_pViewActive ? m_pViewActive->GetDocument() : nullptr;
}

BOOL CFrameWnd::OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) {
    if (m_pViewActive && m_pViewActive->OnCmdMsg(id, code, extra, info)) {
        return TRUE;
    }
    if (CWnd::OnCmdMsg(id, code, extra, info)) {
        return TRUE;
    }
    CWinApp* const app = AfxGetApp();
    return app && app->OnCmdMsg(id, code, extra, info);
}

BOOL CFrameWnd::PreTranslateMessage(MSG* message) {
    if (CWnd::PreTranslateMessage(message)) {
        return TRUE;
    }
    return TranslateShortcut(m_hWnd, GetDefaultAccelerator(), message);
}

void CFrameWnd::OnActivate(UINT state, CWnd* other, BOOL minimized) {
    const HWND handle = m_hWnd;
    CWnd::OnActivate(state, other, minimized);
    if (::IsWindow(handle) && m_pViewActive) {
        m_pViewActive->OnActivateFrame(state, this);
    }
}

void CFrameWnd::OnEnable(BOOL enabled) {
    CWnd::OnEnable(enabled);
    NotifyFloatingWindows(enabled ? FS_ENABLE : FS_DISABLE);
}

void CFrameWnd::NotifyFloatingWindows(DWORD flags) {
    for (const HWND window : WindowsOwnedBy(*this)) {
        ::SendMessage(window, WM_FLOATSTATUS, flags, 0);
    }
}

void CFrameWnd::OnSetFocus(CWnd* former) {
    if (windows::ReturnToField(m_hWnd)) {
        return;
    }
    if (m_pViewActive) {
        m_pViewActive->SetFocus();
    } else if (const HWND control = ::GetNextDlgTabItem(m_hWnd, nullptr, FALSE)) {
        ::SetFocus(control);
    } else {
        CWnd::OnSetFocus(former);
    }
}

// ---- layout and title ----

void CFrameWnd::OnSize(UINT kind, int width, int height) {
    CWnd::OnSize(kind, width, height);
    if (kind != SIZE_MINIMIZED) {
        RecalcLayout();
    }
}

void CFrameWnd::RecalcLayout(BOOL notify) {
    if (m_bInRecalcLayout) {
        return;
    }
    m_bInRecalcLayout = TRUE;
    m_nIdleFlags &= ~(idleLayout | idleNotify);
    if (notify && m_pNotifyHook) {
        m_pNotifyHook->OnRecalcLayout();
    }
    RepositionBars(AFX_IDW_CONTROLBAR_FIRST, AFX_IDW_CONTROLBAR_LAST, AFX_IDW_PANE_FIRST, reposExtra, &m_rectBorder);
    m_bInRecalcLayout = FALSE;
}

BOOL CFrameWnd::NegotiateBorderSpace(UINT command, RECT* border) {
    if (command == borderGet) {
        RepositionBars(AFX_IDW_CONTROLBAR_FIRST, AFX_IDW_CONTROLBAR_LAST, AFX_IDW_PANE_FIRST, reposQuery, border);
    } else if (command == borderSet) {
        const CRect wanted = border ? CRect(*border) : CRect();
        return std::exchange(m_rectBorder, wanted) != wanted;
    }
    return TRUE;
}

void CFrameWnd::OnSetPreviewMode(BOOL preview, CPrintPreviewState* state) {
    constexpr UINT kBarsInState = 32;
    DWORD visible = 0;
    for (UINT index = 0; index < kBarsInState; ++index) {
        CWnd* const bar = GetDlgItem(static_cast<int>(AFX_IDW_CONTROLBAR_FIRST + index));
        // Bars that lay themselves out by other means are their owner's business.
        if (bar && bar->SendMessage(WM_QUERYPREVIEWHIDES)) {
            visible |= bar->GetStyle() & WS_VISIBLE ? 1u << index : 0;
            bar->ShowWindow(state->dwStates & 1u << index ? SW_SHOWNA : SW_HIDE);
        }
    }
    state->dwStates = visible;

    // The view waits under another number, which the layout passes over.
    const HWND pane = ::GetDlgItem(m_hWnd, static_cast<int>(preview ? state->nIDMainPane : AFX_IDW_PANE_SAVE));
    ::SetWindowLongPtr(pane, GWLP_ID, preview ? AFX_IDW_PANE_SAVE : state->nIDMainPane);
    ::ShowWindow(pane, preview ? SW_HIDE : SW_SHOW);
    if (preview) {
        m_lpfnCloseProc = state->lpfnCloseProc;
        state->hMenu = ::GetMenu(m_hWnd);
        state->hAccelTable = std::exchange(m_hAccelTable, nullptr);
        ::SetMenu(m_hWnd, nullptr);
    } else {
        m_lpfnCloseProc = nullptr;
        m_hAccelTable = state->hAccelTable;
        ::SetMenu(m_hWnd, state->hMenu);
    }
}

void CFrameWnd::OnUpdateFrameMenu(HMENU alternate) {
    ::SetMenu(m_hWnd, alternate ? alternate : m_hMenuDefault);
}

void CFrameWnd::DelayUpdateFrameMenu(HMENU alternate) {
    m_hMenuAlt = alternate;
    m_nIdleFlags |= idleMenu;
}

void CFrameWnd::OnIdleUpdateCmdUI() {
    const UINT due = std::exchange(m_nIdleFlags, 0);
    if (due & idleMenu) {
        OnUpdateFrameMenu(m_hMenuAlt);
    }
    if (due & idleTitle) {
        OnUpdateFrameTitle(TRUE);
    }
    if (due & idleLayout) {
        RecalcLayout((due & idleNotify) != 0);
    }
}

LRESULT CFrameWnd::HandleIdleUpdate(WPARAM, LPARAM) {
    OnIdleUpdateCmdUI();
    return 0;
}

BOOL CFrameWnd::OnEraseBkgnd(CDC* dc) {
    // The view covers everything.
    return m_pViewActive || CWnd::OnEraseBkgnd(dc);
}

void CFrameWnd::OnUpdateFrameTitle(BOOL addToTitle) {
    if (!(GetStyle() & FWS_ADDTOTITLE)) {
        return;
    }
    CDocument* const document = GetActiveDocument();
    UpdateFrameTitleForDocument(addToTitle && document ? document->GetTitle().GetString() : nullptr);
}

void CFrameWnd::UpdateFrameTitleForDocument(LPCTSTR documentName) {
    CString title = m_strTitle;
    if (documentName && *documentName) {
        CString name(documentName);
        if (m_nWindow > 0) {
            name.AppendFormat(u":%d", m_nWindow);
        }
        const CString separator = title.IsEmpty() ? u"" : u" - ";
        title = GetStyle() & FWS_PREFIXTITLE ? name + separator + title : title + separator + name;
    }
    SetWindowText(title);
}

// ---- menus and messages ----

void CFrameWnd::OnInitMenuPopup(CMenu* menu, UINT, BOOL isSystemMenu) {
    if (isSystemMenu) {
        return;
    }
    CCmdUI state;
    state.m_pMenu = menu;
    state.m_nIndexMax = menu->GetMenuItemCount();
    for (state.m_nIndex = 0; state.m_nIndex < state.m_nIndexMax; ++state.m_nIndex) {
        const auto position = static_cast<int>(state.m_nIndex);
        state.m_nID = menu->GetMenuItemID(position);
        state.m_pSubMenu = nullptr;
        if (state.m_nID == 0) {
            continue;
        }
        if (state.m_nID == static_cast<UINT>(-1)) {
            // A submenu is as good as its first command.
            state.m_pSubMenu = menu->GetSubMenu(position);
            state.m_nID = state.m_pSubMenu ? state.m_pSubMenu->GetMenuItemID(0) : 0;
            if (state.m_nID == 0 || state.m_nID == static_cast<UINT>(-1)) {
                continue;
            }
        }
        state.DoUpdate(this, m_bAutoMenuEnable && !state.m_pSubMenu && state.m_nID < SC_SIZE);
        // The handler may have added or removed items.
        state.m_nIndexMax = menu->GetMenuItemCount();
    }
}

void CFrameWnd::OnMenuSelect(UINT item, UINT flags, HMENU) {
    constexpr UINT kMenuClosed = 0xFFFF;
    const bool isCommand = flags != kMenuClosed && !(flags & (MF_POPUP | MF_SEPARATOR)) && item != 0;
    SendMessage(WM_SETMESSAGESTRING, isCommand ? item : AFX_IDS_IDLEMESSAGE);
}

void CFrameWnd::GetMessageString(UINT id, CString& text) const {
    constexpr UINT kFirstSystemCommand = 0xF000;
    const UINT string = id >= kFirstSystemCommand ? AFX_IDS_SCFIRST + ((id - kFirstSystemCommand) >> 4) : id;
    text.Empty();
    if (text.LoadString(string)) {
        text = text.SpanExcluding(u"\n");
    } else if (id == AFX_IDS_IDLEMESSAGE) {
        text = u"Ready";
    } else if (id == AFX_IDS_HELPMODEMESSAGE) {
        text = u"Select an object on which to get Help";
    }
}

LRESULT CFrameWnd::OnSetMessageString(WPARAM wParam, LPARAM lParam) {
    m_nIDTracking = static_cast<UINT>(wParam);
    const UINT former = std::exchange(m_nIDLastMessage, m_nIDTracking);
    CWnd* const bar = GetMessageBar();
    if (!bar) {
        return former;
    }
    CString text;
    if (lParam) {
        text = reinterpret_cast<LPCTSTR>(lParam);
    } else if (wParam) {
        GetMessageString(static_cast<UINT>(wParam), text);
    }
    bar->SetWindowText(text);
    return former;
}

void CFrameWnd::OnUpdateKeyIndicator(CCmdUI* ui) {
    constexpr int kKeys[] = {VK_CAPITAL, VK_NUMLOCK, VK_SCROLL};
    ui->Enable(::GetKeyState(kKeys[ui->m_nID - ID_INDICATOR_CAPS]) & 1);
}
