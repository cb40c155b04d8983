#pragma once

#include "platform/app/mdi/MDIChildWnd.h"
#include "uilib/frames/DockingFrame.h"
#include "uilib/frames/mdi/MDITabProxyWnd.h"

class CZavuMDIFrameWnd;
class CZavuMainClientAreaWnd;
class CZavuTabWnd;

extern template class CZavuDockingFrame<CMDIChildWnd>;

/// The frame of one document in a `CZavuMDIFrameWnd`. Bars may dock in it. Without WS_SYSMENU it is a tabbed document:
/// it fills the room that it is given, and shows no caption.
class CZavuMDIChildWnd : public CZavuDockingFrame<CMDIChildWnd> {
    DECLARE_DYNCREATE(CZavuMDIChildWnd)

public:
    // ---- what its tab shows ----

    virtual CString GetFrameText() const;
    virtual HICON GetFrameIcon() const;
    virtual COLORREF GetMDITabBackColor() const { return CLR_NONE; }
    virtual COLORREF GetMDITabTextColor() const { return CLR_NONE; }
    virtual BOOL CanShowOnMDITabs() const { return TRUE; }
    virtual BOOL CanShowOnWindowsList() const { return TRUE; }
    /// The name under which the document can be opened again; null when there is none. A program may add a new
    /// serializable object, which the caller deletes.
    virtual LPCTSTR GetDocumentName(CObject** object);
    /// Null outside of groups.
    CZavuTabWnd* GetTabGroup() const { return m_pTabGroup; }

    // ---- bars ----

    /// Unless the dock manager allows it for all children, the bar can no longer float.
    void DockControlBar(CZavuBaseControlBar* bar, UINT dockBarId = 0, const RECT* rect = nullptr);
    /// The pane becomes what this window shows. When that is closed, the pane goes back to its frame: hidden, or to its
    /// place if it cannot be closed.
    void AdoptControlBar(CZavuDockingControlBar* pane);
    CZavuDockingControlBar* GetTabbedControlBar() const;
    BOOL IsMDIChildSite() const override { return TRUE; }

    // ---- its own tab in the task bar, where there is a `CZavuTaskbar` ----

    virtual BOOL IsTaskbarTabsSupportEnabled() const { return TRUE; }
    BOOL CanShowOnTaskbarTab() const;
    BOOL IsRegisteredWithTaskbarTabs() const { return m_tabProxy.m_hWnd != nullptr; }
    virtual void RegisterTaskbarTab(CZavuMDIChildWnd* before = nullptr);
    virtual void UnregisterTaskbarTab(BOOL checkLast = TRUE);
    /// Null is the end.
    void SetTaskbarTabOrder(CZavuMDIChildWnd* before);
    void SetTaskbarTabActive();
    void SetTaskbarTabProperties(DWORD flags, BOOL invalidate = TRUE);
    virtual void SetTaskbarTabIcon(HICON icon);
    void InvalidateIconicBitmaps();
    /// On the screen; empty: the whole frame.
    virtual void SetTaskbarThumbnailClipRect(CRect rect);
    virtual void GetTaskbarPreviewRect(CRect& rect) const { GetWindowRect(&rect); }
    virtual CWnd* GetTaskbarPreviewWnd();
    // A picture that the caller deletes; null: the proxy draws one.
    virtual HBITMAP OnGetIconicThumbnail(int /*width*/, int /*height*/) { return nullptr; }
    virtual HBITMAP OnGetIconicLivePreviewBitmap(BOOL /*isActive*/, CPoint& /*offset*/) { return nullptr; }
    virtual void OnTaskbarTabActivate();
    virtual void OnTaskbarTabActivateMessage(UINT state, CWnd* other, BOOL minimized);
    virtual int OnTaskbarTabMouseActivate(CWnd* top, UINT hitCode, UINT message);
    virtual BOOL OnTaskbarTabClose();

    // ---- as a frame ----

    BOOL PreCreateWindow(CREATESTRUCT& create) override;
    BOOL PreTranslateMessage(MSG* message) override;
    void ActivateFrame(int command = -1) override;
    void AdjustClientArea() override;
    void OnSetPreviewMode(BOOL preview, CPrintPreviewState* state) override;
    void OnUpdateFrameTitle(BOOL addToTitle) override;
    void ClosePrintPreview();
    /// Places any child so that its client area covers that of its parent.
    static void CoverParent(CWnd& window);

    /// False: the client area is painted once, after a child has been activated or destroyed.
    static inline bool m_bRedrawOnActivation = true;

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnClose();
    void OnDestroy();
    void OnMDIActivate(BOOL active, CWnd* activated, CWnd* deactivated);
    /// A pane gets the keyboard as it does where it is docked.
    void OnSetFocus(CWnd* former);
    BOOL OnNcActivate(BOOL active);
    void OnSize(UINT kind, int width, int height);
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    void OnShowWindow(BOOL show, UINT reason);
    void OnStyleChanged(int kind, LPSTYLESTRUCT styles);
    void OnNcRButtonUp(UINT hitCode, CPoint screen);
    void OnSysCommand(UINT command, LPARAM lParam);
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    LRESULT OnSetText(WPARAM wParam, LPARAM text);
    LRESULT OnSetIcon(WPARAM, LPARAM);
    LRESULT OnChangeVisualManager(WPARAM wParam, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

    CZavuMDIFrameWnd* m_pMDIFrame = nullptr;  ///< null in a frame of the platform
    CZavuMDITabProxyWnd m_tabProxy;
    bool m_bTaskbarClipToView = true;

private:
    friend class CZavuMainClientAreaWnd;

    bool IsInGroups() const;
    bool HasTaskbarTab() const { return IsRegisteredWithTaskbarTabs() && CanShowOnTaskbarTab(); }
    void RefreshTab(BOOL showActiveTab);
    void UpdateTaskbarText();
    void CloseFramePreview();
    void ReleasePane();

    CZavuWeakPtr<CZavuTabWnd> m_pTabGroup;
    CZavuWeakPtr<CZavuDockingControlBar> m_pTabbedPane;
    CRect m_rectSaved;                 ///< where it lay before it became a tabbed document
    COLORREF m_clrTabBack = CLR_NONE;  ///< what its tab last took from `GetMDITabBackColor`
    bool m_bBeingRemoved = false;
    bool m_bActive = false;
};
