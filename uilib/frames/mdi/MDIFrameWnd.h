#pragma once

#include "uilib/frames/LibraryFrame.h"
#include "uilib/frames/mdi/MDIChildWnd.h"
#include "uilib/frames/mdi/MainClientAreaWnd.h"

extern template class CZavuDockingFrame<CMDIFrameWnd>;
extern template class CZavuLibraryFrame<CMDIFrameWnd>;

/// The library's frame for several documents. Whether they are windows, tabs or groups of tabs is chosen on its client
/// area:
///
///     GetClientArea().SwitchMDITabGroups(TRUE, CZavuMDITabOptions());  // in OnCreate, after the base's
class CZavuMDIFrameWnd : public CZavuLibraryFrame<CMDIFrameWnd> {
    DECLARE_DYNCREATE(CZavuMDIFrameWnd)

public:
    // ---- documents as tabs ----

    enum TabsKind { NoTabs = 0, SingleTabs = 1, TabGroups = 2 };
    CZavuMainClientAreaWnd& GetClientArea() { return m_wndClientArea; }
    BOOL AreMDITabs(int* kind = nullptr) const;
    /// A new object without a window, which the client area will own.
    virtual CZavuTabWnd* CreateTabGroupWnd() { return new CZavuTabWnd; }
    /// For a right click on a tab, or a drop that shows no target; `allowed` has the client area's `AllowedCommands`.
    /// FALSE: no menu was shown, and a drop does the usual thing.
    virtual BOOL ShowMDITabContextMenu(CPoint screen, DWORD allowed, BOOL isDrop);
    /// TRUE: the space behind the documents is painted.
    virtual BOOL PaintClientBackground(CDC*) { return FALSE; }
    virtual void OnClientAreaMoved(const CRect& /*former*/, const CRect& /*now*/) {}

    // ---- panes as documents ----

    /// Null, and the pane stays where it is, when no window can be made.
    CZavuMDIChildWnd* ControlBarToTabbedDocument(CZavuDockingControlBar* pane) override;
    /// Docks the child's pane where it was, and closes the child. FALSE: it has none.
    virtual BOOL TabbedDocumentToControlBar(CZavuMDIChildWnd* child);
    BOOL TabbedDocumentToControlBar(CZavuDockingControlBar* pane) override;
    BOOL AllowsTabbedDocuments() const override { return AreMDITabs(); }
    void GetTabbedDocumentPanes(CZavuPaneList& panes) const override;
    /// Also such a pane.
    CZavuBaseControlBar* GetControlBar(UINT id) override;

    // ---- the open documents, from run to run ----

    virtual BOOL SaveMDIState(LPCTSTR profile);
    virtual BOOL LoadMDIState(LPCTSTR profile);
    /// A window for a saved document: one more if that is open, else the first of its file. The object is what the
    /// child's `GetDocumentName` gave, and stays the caller's. Null: it cannot be opened.
    virtual CZavuMDIChildWnd* CreateDocumentWindow(LPCTSTR name, CObject* object);
    /// The same for the first tab of each document.
    virtual CZavuMDIChildWnd* CreateFirstDocumentWindow(LPCTSTR name, CObject* object);

    // ---- menus ----

    /// A command for the end of the Window menu, in the place of "More Windows"; `always`: however few there are.
    void EnableWindowsDialog(UINT command, LPCTSTR text, BOOL always = FALSE);
    BOOL GetWindowsDialogCommand(UINT& command, CString& text) const override;
    /// TRUE: the menu bar or the ribbon stands in for the system's menu. Null is the frame's own menu.
    virtual BOOL OnSetMenu(HMENU menu);
    HMENU GetWindowMenuPopup(HMENU menuBar) override;
    void OnUpdateFrameMenu(HMENU alternate) override;
    void OnDefaultMenuReplaced(HMENU menu) override;
    BOOL ShowPopupMenu(CZavuPopupMenu* popup) override;

    // ---- as a frame ----

    BOOL LoadFrame(UINT id, DWORD style = WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, CWnd* parent = nullptr,
                   CCreateContext* context = nullptr) override;
    BOOL PreTranslateMessage(MSG* message) override;
    void AdjustClientArea() override;
    void OnSetPreviewMode(BOOL preview, CPrintPreviewState* state) override;
    /// Before Ctrl+F4 closes a document, for the window that holds the mouse.
    virtual void CancelCapture(CWnd* window) { window->SendMessage(WM_CANCELMODE); }
    /// FALSE: none is open.
    BOOL CloseBackstageView();
    int GetRegisteredWithTaskbarChildCount() const;

protected:
    BOOL OnCreateClient(LPCREATESTRUCT create, CCreateContext* context) override;

    void OnSize(UINT kind, int width, int height);
    void OnWindowPosChanged(WINDOWPOS* position);
    void OnContextMenu(CWnd* window, CPoint screen);
    void OnWindowNew();
    LRESULT OnPostSetPreviewFrame(WPARAM, LPARAM) { return 0; }
    LRESULT OnAfterTaskbarActivate(WPARAM wasMinimized, LPARAM);
    DECLARE_MESSAGE_MAP()

    CZavuMainClientAreaWnd m_wndClientArea;
    bool m_bSubclassMDIClient = true;
    UINT m_nMDIStateId = 0;

private:
    CZavuMDIChildWnd* OpenWindowOf(LPCTSTR name);
    void AppendWindowList(CZavuPopupMenu& popup);
    void ShowTabMenuAt(CZavuTabWnd& tabs, CPoint screen);

    HMENU m_hWindowMenu = nullptr;
    UINT m_nWindowsDialogCommand = 0;
    CString m_strWindowsDialogText;
    bool m_bWindowsDialogAlways = false;
};
