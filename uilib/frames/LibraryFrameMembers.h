#pragma once

// The members of `CZavuLibraryFrame`, for the one source that says
//
//     template class CZavuLibraryFrame<ItsBase>;

#include "platform/app/core/Handlers.h"
#include "platform/windows/input/Accelerator.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/frames/LibraryFrame.h"
#include "uilib/toolbars/ToolbarMessages.h"
#include "uilib/toolbars/menus/MenuBar.h"
#include "uilib/toolbars/menus/PopupMenu.h"

template <class Base>
const AFX_MSGMAP* CZavuLibraryFrame<Base>::GetMessageMap() const {
    return GetThisMessageMap();
}

// TODO(frames): the messages of the caption that the look draws, and of the shadow.
// clang-format off
template <class Base>
const AFX_MSGMAP* CZavuLibraryFrame<Base>::GetThisMessageMap() {
    using ThisClass = CZavuLibraryFrame;
    using TheBaseClass = Base;
    static const AFX_MSGMAP_ENTRY entries[] = {
ON_WM_CREATE()
ON_WM_CLOSE()
ON_WM_DESTROY()
ON_WM_SIZE()
ON_WM_SIZING()
ON_WM_EXITSIZEMOVE()
ON_WM_GETMINMAXINFO()
ON_WM_ACTIVATE()
ON_WM_ACTIVATEAPP()
ON_WM_MENUCHAR()
ON_WM_POWERBROADCAST()
ON_MESSAGE(WM_IDLEUPDATECMDUI, OnIdleUpdate)
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnChangeVisualManager)
ON_REGISTERED_MESSAGE(DOVAVUDAVE_CREATE, OnToolbarCreateNew)
ON_REGISTERED_MESSAGE(DOVAVUDAVE_DELETE, OnToolbarDelete)
ON_UPDATE_COMMAND_UI(ID_VIEW_TOOLBAR, OnUpdateControlBarMenu)
ON_UPDATE_COMMAND_UI(ID_VIEW_STATUS_BAR, OnUpdateControlBarMenu)
ON_UPDATE_COMMAND_UI(ID_VIEW_REBAR, OnUpdateControlBarMenu)
ON_COMMAND_EX(ID_VIEW_TOOLBAR, OnBarCheck)
ON_COMMAND_EX(ID_VIEW_STATUS_BAR, OnBarCheck)
ON_COMMAND_EX(ID_VIEW_REBAR, OnBarCheck)
END_MESSAGE_MAP()
        // clang-format on

        // ---- life ----

        template <class Base>
        BOOL CZavuLibraryFrame<Base>::LoadFrame(UINT id, DWORD style, CWnd * parent,
                                                CCreateContext * context){m_FrameImpl.m_nFrameResourceId = id;
    m_FrameImpl.OnLoadFrameState();
    if (!Base::LoadFrame(id, style, parent, context)) {
        return FALSE;
    }
    m_FrameImpl.OnLoadFrame();
    return TRUE;
}

template <class Base>
BOOL CZavuLibraryFrame<Base>::PreCreateWindow(CREATESTRUCT& create) {
    m_FrameDockMgr.Create(this);
    m_FrameImpl.m_pFrameDockManager = &m_FrameDockMgr;
    m_FrameImpl.RestorePosition(create);
    return Base::PreCreateWindow(create);
}

template <class Base>
int CZavuLibraryFrame<Base>::OnCreate(LPCREATESTRUCT create) {
    if (Base::OnCreate(create) == -1) {
        return -1;
    }
    m_FrameImpl.OnCreate();
    OnChangeVisualManager(0, 0);
    return 0;
}

template <class Base>
void CZavuLibraryFrame<Base>::OnClose() {
    if (CFrameWnd* const previewing = std::exchange(m_pPreviewFrame, {})) {
        previewing->SendMessage(WM_COMMAND, AFX_ID_PREVIEW_CLOSE);
        return;
    }
    m_bCloseReceived = !IsPrintPreview();
    // TODO(frames): an object that is being edited in place is deactivated.
    m_FrameImpl.OnCloseFrame();
    const CZavuWndAlive alive(this);
    Base::OnClose();
    // The user may have refused.
    if (alive) {
        m_bCloseReceived = false;
    }
}

template <class Base>
void CZavuLibraryFrame<Base>::OnDestroy() {
    if (this->m_hAccelTable) {
        ::DestroyAcceleratorTable(std::exchange(this->m_hAccelTable, nullptr));
    }
    m_bCloseReceived = true;
    m_FrameDockMgr.m_bLayoutEnabled = false;
    m_FrameImpl.DestroyChildren();
    CZavuFrameImpl::RemoveFrame(this);
    Base::OnDestroy();
}

template <class Base>
LRESULT CZavuLibraryFrame<Base>::OnChangeVisualManager(WPARAM wParam, LPARAM lParam) {
    m_FrameDockMgr.SendMessageToMiniFrames(ROVA_CHANGEVISUALMANAGER, 0, 0);
    m_FrameDockMgr.SendMessageToControlBars(ROVA_CHANGEVISUALMANAGER, 0, 0);
    // TODO(frames): caption, border, region and shadow follow the look.
    if (CView* const view = this->GetActiveView()) {
        view->SendMessage(ROVA_CHANGEVISUALMANAGER, wParam, lParam);
    }
    return 0;
}

template <class Base>
UINT CZavuLibraryFrame<Base>::OnPowerBroadcast(UINT event, UINT data) {
    const UINT answer = Base::OnPowerBroadcast(event, data);
    if (event == PBT_APMRESUMESUSPEND) {
        GlobalData().Resume();
    }
    return answer;
}

// ---- bars ----

template <class Base>
BOOL CZavuLibraryFrame<Base>::AddControlBar(CZavuBaseControlBar* bar, BOOL atTail) {
    m_FrameImpl.OnAddControlBar(bar);
    return m_FrameDockMgr.AddControlBar(bar, atTail, FALSE, FALSE);
}

template <class Base>
void CZavuLibraryFrame<Base>::ShowControlBar(CZavuBaseControlBar* bar, BOOL show, BOOL delay, BOOL activate) {
    bar->ShowControlBar(show, delay, activate);
}

template <class Base>
BOOL CZavuLibraryFrame<Base>::ShowControlBars(BOOL show) {
    const bool hadRibbon = m_FrameImpl.GetVisibleRibbon() != nullptr;
    const BOOL isChanged = m_FrameDockMgr.ShowHideInPlaceBars(show);
    this->AdjustDockingLayout(nullptr);
    if (!hadRibbon && m_FrameImpl.GetVisibleRibbon()) {
        m_FrameImpl.m_pFrameRibbon->RedrawWindow(
            nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW | RDW_FRAME);
    }
    return isChanged;
}

template <class Base>
void CZavuLibraryFrame<Base>::InitUserToolbars(UINT firstId, UINT lastId, LPCTSTR profile) {
    m_FrameImpl.m_nFirstUserBarId = firstId;
    m_FrameImpl.m_nLastUserBarId = lastId;
    m_FrameImpl.m_strUserBarProfile = profile;
}

template <class Base>
void CZavuLibraryFrame<Base>::SetBarListCommand(UINT command, BOOL toolbarsOnly) {
    m_FrameImpl.m_nBarListCommandId = command;
    m_FrameImpl.m_bBarListToolbarsOnly = toolbarsOnly;
}

template <class Base>
LRESULT CZavuLibraryFrame<Base>::OnToolbarCreateNew(WPARAM, LPARAM name) {
    return reinterpret_cast<LRESULT>(m_FrameImpl.CreateNewToolBar(reinterpret_cast<LPCTSTR>(name)));
}

template <class Base>
LRESULT CZavuLibraryFrame<Base>::OnToolbarDelete(WPARAM, LPARAM bar) {
    return m_FrameImpl.DeleteToolBar(reinterpret_cast<CZavuToolBar*>(bar));
}

template <class Base>
void CZavuLibraryFrame<Base>::OnUpdateControlBarMenu(CCmdUI* ui) {
    if (const CZavuBaseControlBar* const bar = GetControlBar(ui->m_nID)) {
        ui->SetCheck((bar->GetStyle() & WS_VISIBLE) != 0);
    } else {
        ui->ContinueRouting();
    }
}

template <class Base>
BOOL CZavuLibraryFrame<Base>::OnBarCheck(UINT id) {
    CZavuBaseControlBar* const bar = GetControlBar(id);
    if (bar) {
        ShowControlBar(bar, (bar->GetStyle() & WS_VISIBLE) == 0);
    }
    return bar != nullptr;
}

template <class Base>
LRESULT CZavuLibraryFrame<Base>::OnIdleUpdate(WPARAM wParam, LPARAM lParam) {
    Base::HandleIdleUpdate(wParam, lParam);
    m_FrameDockMgr.SendMessageToMiniFrames(WM_IDLEUPDATECMDUI, wParam, lParam);
    return 0;
}

// ---- size ----

template <class Base>
void CZavuLibraryFrame<Base>::OnSize(UINT kind, int width, int height) {
    m_bMinimizedNow = kind == SIZE_MINIMIZED;
    // TODO(frames): the region and the buttons of the caption that the look draws.
    m_FrameDockMgr.ShowMiniFrames(!m_bMinimizedNow);
    if (m_bMinimizedNow || kind == SIZE_MAXIMIZED || m_bMaximizedLast) {
        Base::OnSize(kind, width, height);
        if (!m_bMinimizedNow) {
            this->RecalcLayout(TRUE);
        }
        m_bMaximizedLast = kind == SIZE_MAXIMIZED;
        return;
    }
    {
        // The bars are laid out once, afterwards.
        const CZavuScopedValue held(this->m_bInRecalcLayout, TRUE);
        Base::OnSize(kind, width, height);
    }
    this->AdjustDockingLayout(nullptr);
}

template <class Base>
void CZavuLibraryFrame<Base>::OnSizing(UINT edge, RECT* rect) {
    Base::OnSizing(edge, rect);
    this->AdjustDockingLayout(nullptr);
}

template <class Base>
void CZavuLibraryFrame<Base>::OnExitSizeMove() {
    this->RecalcLayout(TRUE);
    m_FrameDockMgr.UpdateFixedRects();
}

template <class Base>
void CZavuLibraryFrame<Base>::OnGetMinMaxInfo(MINMAXINFO* limits) {
    // TODO(frames): outside full-screen mode, the limits of the caption that the look draws.
    m_FrameImpl.m_FullScreenState.OnGetMinMaxInfo(limits);
    Base::OnGetMinMaxInfo(limits);
}

template <class Base>
BOOL CZavuLibraryFrame<Base>::NegotiateBorderSpace(UINT command, RECT* border) {
    if (command == Base::borderSet) {
        return Base::NegotiateBorderSpace(command, border);
    }
    if (command == Base::borderGet) {
        *border = m_FrameDockMgr.GetClientAreaRect();
    }
    return TRUE;
}

template <class Base>
void CZavuLibraryFrame<Base>::OnSetPreviewMode(BOOL preview, CPrintPreviewState* state) {
    if (auto* const top = dynamic_cast<CZavuLibraryFrame*>(TopLevelFrameOf(this))) {
        top->m_pPreviewFrame = preview ? this : nullptr;
    }
    m_FrameDockMgr.SetPrintPreviewMode(preview, state);
    const DWORD barStates = state->dwStates;
    Base::OnSetPreviewMode(preview, state);
    state->dwStates = barStates;
    this->AdjustDockingLayout(nullptr);
    this->RecalcLayout(TRUE);
    if (m_FrameImpl.HasRibbonCaption()) {
        this->PostMessage(ROVA_POSTSETPREVIEWFRAME, static_cast<WPARAM>(preview));
    }
}

// ---- activation ----

template <class Base>
void CZavuLibraryFrame<Base>::OnActivate(UINT state, CWnd* other, BOOL minimized) {
    Base::OnActivate(state, other, minimized);
    if (state == WA_CLICKACTIVE) {
        this->UpdateWindow();
    } else if (state == WA_INACTIVE && !CZavuToolBar::bCustomizeMode) {
        m_FrameImpl.OnActivateFrame();
    }
    m_FrameImpl.UpdateShadowVisibility(state != WA_INACTIVE && !minimized);
    if (state != WA_INACTIVE) {
        m_FrameImpl.SetBackstageFocus();
    }
}

template <class Base>
void CZavuLibraryFrame<Base>::OnActivateApp(BOOL active, DWORD thread) {
    Base::OnActivateApp(active, thread);
    m_FrameDockMgr.ShowMiniFrames(active);
    m_FrameImpl.OnActivateApp(active);
}

// ---- keys and commands ----

template <class Base>
BOOL CZavuLibraryFrame<Base>::PreTranslateMessage(MSG* message) {
    const CZavuFrameImpl::Verdict verdict = m_FrameImpl.FilterMessage(*message);
    return verdict == CZavuFrameImpl::Verdict::PassOn ? Base::PreTranslateMessage(message)
                                                      : verdict == CZavuFrameImpl::Verdict::Consumed;
}

template <class Base>
LRESULT CZavuLibraryFrame<Base>::OnMenuChar(UINT character, UINT flags, CMenu* menu) {
    constexpr LRESULT kTaken = 0xFFFF0002;
    return m_FrameImpl.OnMenuChar(character) ? kTaken : Base::OnMenuChar(character, flags, menu);
}

template <class Base>
BOOL CZavuLibraryFrame<Base>::OnCommand(WPARAM wParam, LPARAM lParam) {
    // A control's notification can have the number that marks a shortcut.
    if (lParam == 0 && m_FrameImpl.FilterCommand(wParam)) {
        return TRUE;
    }
    return !CZavuToolBar::bCustomizeMode && Base::OnCommand(wParam, lParam);
}

template <class Base>
BOOL CZavuLibraryFrame<Base>::OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) {
    return Base::OnCmdMsg(id, code, extra, info) || m_FrameDockMgr.ProcessBarCommand(id, code, extra, info);
}

// ---- menus ----

template <class Base>
BOOL CZavuLibraryFrame<Base>::ShowPopupMenu(CZavuPopupMenu* popup) {
    return m_FrameImpl.OnShowPopupMenu(popup) && ((popup && popup->bFrameDrawn) || OnShowPopupMenu(popup));
}

template <class Base>
BOOL CZavuLibraryFrame<Base>::OnShowPopupMenu(CZavuPopupMenu* popup) {
    if (popup) {
        GlobalData().NotifyWinEvent(EVENT_SYSTEM_MENUPOPUPSTART, popup->m_hWnd, OBJID_WINDOW, CHILDID_SELF);
    }
    return TRUE;
}

template <class Base>
BOOL CZavuLibraryFrame<Base>::OnShowCustomizePane(CZavuPopupMenu* pane, UINT toolBarId) {
    m_FrameImpl.OnShowCustomizePane(pane, toolBarId);
    return TRUE;
}

template <class Base>
BOOL CZavuLibraryFrame<Base>::OnDrawMenuImage(CDC* dc, const CZavuToolbarMenuButton* item, const CRect& rect) {
    CZavuFrameRibbon* const ribbon = m_FrameImpl.GetRibbon();
    return ribbon && ribbon->DrawMenuImage(dc, item, rect);
}

template <class Base>
void CZavuLibraryFrame<Base>::OnUpdateFrameMenu(HMENU alternate) {
    const CZavuMenuBar* const bar = GetMenuBar();
    if ((bar && bar->IsVisible()) || m_FrameImpl.GetVisibleRibbon()) {
        ::SetMenu(this->m_hWnd, m_FrameImpl.m_bInPlaceActive ? alternate : nullptr);
    } else {
        Base::OnUpdateFrameMenu(alternate);
    }
}

template <class Base>
void CZavuLibraryFrame<Base>::DelayUpdateFrameMenu(HMENU alternate) {
    OnUpdateFrameMenu(alternate);
    Base::DelayUpdateFrameMenu(alternate);
}

// ---- help ----

template <class Base>
void CZavuLibraryFrame<Base>::OnContextHelp() {
    const CZavuWndAlive alive(this);
    m_bInContextHelp = true;
    if (!this->m_bHelpMode && this->CanEnterHelpMode()) {
        CZavuToolBar::SetMouseHook(TRUE);
    }
    Base::OnContextHelp();
    if (!alive || !this->m_bHelpMode) {
        CZavuToolBar::SetMouseHook(FALSE);
    }
    if (alive) {
        m_bInContextHelp = false;
    }
}

// A click that opens a menu asks for no help yet: the mode goes on, for the item that is clicked next.
template <class Base>
void CZavuLibraryFrame<Base>::WinHelp(DWORD_PTR data, UINT command) {
    if (data == 0 && m_bInContextHelp) {
        OnContextHelp();
    } else {
        Base::WinHelp(data, command);
    }
}

template <class Base>
void CZavuLibraryFrame<Base>::HtmlHelp(DWORD_PTR data, UINT command) {
    if (data == 0 && m_bInContextHelp) {
        OnContextHelp();
    } else {
        Base::HtmlHelp(data, command);
    }
}
