#pragma once

#include "uilib/frames/DockingFrame.h"

/// What a main frame of the library adds to a frame with docking bars: the library's menus and their keys, the user's
/// toolbars, and the state that is kept from run to run.
///
/// The members are defined in LibraryFrameMembers.h, which the source of each frame class instantiates once.
template <class Base>
class CZavuLibraryFrame : public CZavuDockingFrame<Base>, public CZavuFrameSite {
public:
    // ---- bars ----

    CZavuBaseControlBar* GetControlBar(UINT id) override { return m_FrameDockMgr.FindBarByID(id, TRUE); }
    void ShowControlBar(CZavuBaseControlBar* bar, BOOL show, BOOL delay = FALSE, BOOL activate = FALSE);

    // ---- the user's own toolbars, and the list of bars ----

    /// The control ids that the user's toolbars get. To be called before the frame is loaded, or while it is created.
    void InitUserToolbars(UINT firstId, UINT lastId, LPCTSTR profile = nullptr);
    /// In popup menus, the frame's bars stand in the place of this command.
    void SetBarListCommand(UINT command, BOOL toolbarsOnly = FALSE);

    // ---- as a site ----

    CZavuFrameImpl& GetFrameImpl() override { return m_FrameImpl; }
    BOOL IsClosing() const override { return m_bCloseReceived; }
    BOOL IsFullScreen() const { return m_FrameImpl.IsFullScreen(); }

    BOOL ShowPopupMenu(CZavuPopupMenu* popup) override;
    /// For programs: the menu is about to be shown, and may be changed. FALSE refuses it.
    virtual BOOL OnShowPopupMenu(CZavuPopupMenu* popup);
    BOOL OnShowCustomizePane(CZavuPopupMenu* pane, UINT toolBarId) override;
    void OnClosePopupMenu(CZavuPopupMenu* popup) override { m_FrameImpl.OnClosePopupMenu(popup); }
    BOOL OnDrawMenuImage(CDC* dc, const CZavuToolbarMenuButton* item, const CRect& rect) override;
    void OnSetMenuBar(CZavuMenuBar* bar) override { m_FrameImpl.OnSetMenuBar(bar); }
    CZavuMenuBar* GetMenuBar() const override { return m_FrameImpl.GetMenuBar(); }
    void OnDefaultMenuReplaced(HMENU menu) override { m_FrameImpl.m_hFrameMenu = menu; }
    BOOL IsUserDefinedToolbar(const CZavuToolBar* bar) const override { return m_FrameImpl.IsUserDefinedToolbar(bar); }
    void AddTearOffToolbar(CZavuToolBar* bar) override { m_FrameImpl.AddTearOffToolbar(bar); }
    void RemoveTearOffToolbar(CZavuToolBar* bar) override { m_FrameImpl.RemoveTearOffToolbar(bar); }

    // ---- as a frame ----

    BOOL LoadFrame(UINT id, DWORD style = WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, CWnd* parent = nullptr,
                   CCreateContext* context = nullptr) override;
    BOOL PreCreateWindow(CREATESTRUCT& create) override;
    BOOL PreTranslateMessage(MSG* message) override;
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, AFX_CMDHANDLERINFO* info) override;
    void OnUpdateFrameMenu(HMENU alternate) override;
    void DelayUpdateFrameMenu(HMENU alternate) override;
    void OnSetPreviewMode(BOOL preview, CPrintPreviewState* state) override;
    /// Closing this frame closes the print preview of that one instead; null: there is none.
    void SetPreviewFrame(CFrameWnd* frame) { m_pPreviewFrame = frame; }
    void WinHelp(DWORD_PTR data, UINT command = HELP_CONTEXT) override;
    void HtmlHelp(DWORD_PTR data, UINT command = 0x000F) override;
    /// Handler for ID_CONTEXT_HELP, in which toolbars and menus take part.
    void OnContextHelp();

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnClose();
    void OnEndSession(BOOL ending);
    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    void OnExitSizeMove();
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    void OnActivate(UINT state, CWnd* other, BOOL minimized);
    void OnActivateApp(BOOL active, DWORD thread);
    void OnCancelMode();
    LRESULT OnMenuChar(UINT character, UINT flags, CMenu* menu);
    UINT OnPowerBroadcast(UINT event, UINT data);
    void OnWindowPosChanging(WINDOWPOS* position);
    void OnSysCommand(UINT command, LPARAM lParam);
    LRESULT OnCompositionChanged(WPARAM, LPARAM);
    /// A bar that is clicked with the right button asks whether the menu of bars may open.
    LRESULT OnAllowBarMenu(WPARAM, LPARAM) { return TRUE; }
    LRESULT OnToolbarCreateNew(WPARAM, LPARAM name);
    LRESULT OnToolbarDelete(WPARAM, LPARAM bar);
    void OnUpdateControlBarMenu(CCmdUI* ui);
    BOOL OnBarCheck(UINT id);
    DECLARE_MESSAGE_MAP()

    using CZavuDockingFrame<Base>::m_FrameDockMgr;
    using CZavuDockingFrame<Base>::m_FrameImpl;
    bool m_bInContextHelp = false;
    bool m_bCloseReceived = false;
    /// In the top-level frame: the one whose print preview is shown.
    CZavuWeakPtr<CFrameWnd> m_pPreviewFrame;
};
