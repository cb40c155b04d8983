#pragma once

#include "uilib/docking/manager/DockManager.h"
#include "uilib/frames/FrameImpl.h"

/// What a main frame of the library adds to `Base`, one of the platform's frame classes: bars that dock, the library's
/// menus, and their keys. The frames differ in what they put between the bars.
///
/// The members are defined in LibraryFrameMembers.h, which the source of each frame class instantiates once.
template <class Base>
class CZavuLibraryFrame : public Base, public CZavuFrameSite {
public:
    // ---- bars ----

    /// The edges at which bars may dock, and those at which panes may hide.
    BOOL EnableDocking(DWORD alignments) { return m_FrameDockMgr.EnableDocking(alignments); }
    BOOL EnableAutoHideBars(DWORD alignments) { return m_FrameDockMgr.EnableAutoHideBars(alignments); }
    BOOL AddControlBar(CZavuBaseControlBar* bar, BOOL atTail = TRUE);
    BOOL InsertControlBar(CZavuBaseControlBar* bar, CZavuBaseControlBar* target, BOOL after = TRUE) {
        return m_FrameDockMgr.InsertControlBar(bar, target, after);
    }
    void RemoveControlBarFromDockManager(CZavuBaseControlBar* bar, BOOL destroy, BOOL adjustLayout, BOOL autoHide,
                                         CZavuBaseControlBar* replacement = nullptr) {
        m_FrameDockMgr.RemoveControlBar(bar, destroy, adjustLayout, autoHide, replacement);
    }
    void DockControlBar(CZavuBaseControlBar* bar, UINT dockBarId = 0, const RECT* rect = nullptr) {
        m_FrameDockMgr.DockControlBar(bar, dockBarId, rect);
    }
    CZavuBaseControlBar* ControlBarFromPoint(CPoint screen, int sensitivity, BOOL exact = FALSE,
                                             CRuntimeClass* barClass = nullptr) {
        return m_FrameDockMgr.ControlBarFromPoint(screen, sensitivity, exact, barClass, FALSE, nullptr);
    }
    BOOL IsPointNearDockBar(CPoint screen, DWORD& alignment, BOOL& outerEdge) {
        return m_FrameDockMgr.IsPointNearDockSite(screen, alignment, outerEdge);
    }
    CZavuBaseControlBar* GetControlBar(UINT id) override { return m_FrameDockMgr.FindBarByID(id, TRUE); }
    void ShowControlBar(CZavuBaseControlBar* bar, BOOL show, BOOL delay = FALSE, BOOL activate = FALSE);
    /// Hides the bars that give way to an embedded object, or brings them back.
    virtual BOOL ShowControlBars(BOOL show);

    // ---- the user's own toolbars, and the list of bars ----

    /// The control ids that the user's toolbars get. To be called before the frame is loaded, or while it is created.
    void InitUserToolbars(UINT firstId, UINT lastId, LPCTSTR profile = nullptr);
    /// A popup menu that has this command shows the frame's bars instead.
    void SetBarListCommand(UINT command, BOOL toolbarsOnly = FALSE);

    // ---- as a site ----

    CZavuFrameImpl& GetFrameImpl() override { return m_FrameImpl; }
    CZavuDockManager* GetDockManager() override { return &m_FrameDockMgr; }
    BOOL IsClosing() const override { return m_bCloseReceived; }
    BOOL IsHookedForInPlace() const override { return this->m_pNotifyHook != nullptr; }
    BOOL IsPrintPreview() const { return m_FrameImpl.IsPrintPreview(); }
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
    BOOL NegotiateBorderSpace(UINT command, RECT* border) override;
    void OnUpdateFrameMenu(HMENU alternate) override;
    void DelayUpdateFrameMenu(HMENU alternate) override;
    void OnSetPreviewMode(BOOL preview, CPrintPreviewState* state) override;
    void WinHelp(DWORD_PTR data, UINT command = HELP_CONTEXT) override;
    void HtmlHelp(DWORD_PTR data, UINT command = 0x000F) override;
    /// Handler for ID_CONTEXT_HELP, in which toolbars and menus take part.
    void OnContextHelp();

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnClose();
    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    void OnSizing(UINT edge, RECT* rect);
    void OnExitSizeMove();
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    void OnActivate(UINT state, CWnd* other, BOOL minimized);
    void OnActivateApp(BOOL active, DWORD thread);
    LRESULT OnMenuChar(UINT character, UINT flags, CMenu* menu);
    UINT OnPowerBroadcast(UINT event, UINT data);
    LRESULT OnIdleUpdate(WPARAM wParam, LPARAM lParam);
    LRESULT OnChangeVisualManager(WPARAM wParam, LPARAM lParam);
    LRESULT OnToolbarCreateNew(WPARAM, LPARAM name);
    LRESULT OnToolbarDelete(WPARAM, LPARAM bar);
    void OnUpdateControlBarMenu(CCmdUI* ui);
    BOOL OnBarCheck(UINT id);
    DECLARE_MESSAGE_MAP()

    // The toolbars that the helper owns go before the manager that knows them.
    CZavuDockManager m_FrameDockMgr;
    CZavuFrameImpl m_FrameImpl{this};
    bool m_bInContextHelp = false;
    bool m_bMaximizedLast = false;
    bool m_bMinimizedNow = false;
    bool m_bCloseReceived = false;
    /// In the top-level frame: the one whose print preview is shown.
    CZavuWindowRef<CFrameWnd> m_pPreviewFrame;
};
