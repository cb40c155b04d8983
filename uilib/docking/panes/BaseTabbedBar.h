#pragma once

#include <memory>
#include <vector>

#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/tabs/TabHost.h"

/// A pane whose client area is a tab window, with other panes as its tabs. The derived class makes the tab window while
/// it is created. By default the bar is destroyed with its last tab.
class CZavuBaseTabbedBar : public CZavuDockingControlBar, public CZavuTabHost {
    DECLARE_DYNAMIC(CZavuBaseTabbedBar)

public:
    /// With `autoDelete` the object goes with its window.
    explicit CZavuBaseTabbedBar(BOOL autoDelete = FALSE);
    ~CZavuBaseTabbedBar() override;
    void SetAutoDelete(BOOL autoDelete) { m_bAutoDelete = autoDelete; }

    // ---- its tabs ----

    virtual CZavuBaseTabWnd* GetTabWnd() const { return m_pTabWnd.get(); }
    virtual int GetTabsNum() const;
    virtual int GetVisibleTabsNum() const;
    /// The strip is hidden while there is one tab only.
    virtual BOOL GetTabWndOption() const;
    virtual CWnd* FindBarByID(UINT id) const;
    virtual CWnd* FindBarByTabNumber(int tab, BOOL unwrapped = FALSE) const;
    virtual CWnd* GetFirstVisibleTab(int& tab) const;
    /// Appends the panes, with a class only those of exactly that one. Answers the number of all tabs.
    virtual int GetTabbedBars(CZavuBarList& bars, CRuntimeClass* barClass = nullptr) const;
    CZavuPaneList GetTabPanes() const;
    /// None also when the pane is no tab.
    CZavuPaneList GetTabsBehind(const CWnd* pane) const;

    /// Another tabbed bar gives all its tabs and is destroyed; the answer is then FALSE.
    virtual BOOL AddTab(CWnd* window, BOOL visible = TRUE, BOOL setActive = TRUE, BOOL detachable = TRUE);
    /// The pane must have another parent by now. FALSE: it is no tab, or the bar is gone with it.
    virtual BOOL RemoveTab(CWnd* pane);
    /// Before the first of these that is a tab, if any.
    void MoveTabBefore(const CWnd* pane, const CZavuPaneList& others);
    /// The bar shows while one of its tabs does.
    virtual BOOL ShowTab(CWnd* pane, BOOL show, BOOL delay, BOOL activate);
    /// Floats a tab as the user would; a last remaining pane takes the bar's place.
    virtual BOOL DetachControlBar(CWnd* pane, BOOL hide = FALSE);
    /// Floats the tab, and leaves what remains of the bar as it is. FALSE: nothing has changed.
    virtual BOOL FloatTab(CWnd* window, int tab, int method, BOOL hide = FALSE);

    // ---- what derived bars decide ----

    virtual BOOL AutoDestroyWhenEmpty() const { return TRUE; }
    /// Loading its state loads that of its tabs.
    virtual BOOL HandlesTabsState() const { return TRUE; }
    /// The menu of bars offers its tabs in its place.
    virtual bool ListsTabsInMenu() const { return true; }
    /// The caption is the active tab's label.
    virtual BOOL IsTabCaptionSync() const { return m_bCaptionSync; }
    virtual void SetTabCaptionSync(BOOL on) { m_bCaptionSync = on; }
    void GetTabArea(CRect& top, CRect& bottom) const override = 0;

    // ---- as a pane ----

    BOOL IsNonTabbedPane() const override { return FALSE; }
    HICON GetBarIcon(BOOL large) override;
    CSize GetMinSize() const override;
    void AdjustLayout() override;
    BOOL FloatControlBar(CRect rect, int method = kDockByCommand, BOOL show = TRUE) override;
    /// Every tab that can move gets a button of its own; they form a group. The emptied bar waits, hidden.
    CZavuAutoHideToolBar* SetAutoHideMode(BOOL mode, DWORD alignment, CZavuAutoHideToolBar* toolBar = nullptr,
                                          BOOL useTimer = TRUE) override;
    void ConvertToTabbedDocument(BOOL activeTabOnly = TRUE) override;
    void StoreRecentDockSiteInfo() override;
    void OnAfterDock(CZavuBaseControlBar* dockBar, const RECT* rect, int method) override;

    // ---- saved state ----

    BOOL LoadState(LPCTSTR profile = nullptr, int index = -1, UINT extraId = kNoBarId) override;
    BOOL SaveState(LPCTSTR profile = nullptr, int index = -1, UINT extraId = kNoBarId) override;
    /// Without the tab window.
    void Serialize(CArchive& archive) override;
    virtual void SerializeTabWnd(CArchive& archive);
    /// Applies what `SerializeTabWnd` has read.
    virtual void ApplyTabOrder(BOOL useTabIndexes = FALSE);
    virtual void SaveSiblingBarIDs(CArchive& archive);
    static void LoadSiblingBarIDs(CArchive& archive, std::vector<UINT>& ids);
    void FillDefaultTabsOrder();
    /// The tab window's ids of the tabs, as they stood before a state was last loaded.
    const std::vector<int>& GetDefaultTabsOrder() const { return m_defaultTabsOrder; }

    // ---- for the tab window ----

    bool IsTabMoveToldToFrame() const override { return true; }
    bool IsDockingPane(const CWnd* window) const override;
    bool KeepsName(const CWnd* window) const override;
    CWnd* WrapWindow(CZavuBaseTabWnd& tabs, CWnd* window, LPCTSTR label) override;
    CWnd* UnwrapWindow(CWnd* window) const override;
    bool GetBarSize(CWnd* window, CSize& size) const override;
    BOOL TearOffTab(CZavuBaseTabWnd& tabs, int tab, int method, BOOL hide) override;
    void FetchPaneAsTab(UINT id) override;
    void OnNoTabRestored() override { ShowControlBar(FALSE); }
    void OnActiveTabLabel(const CString& label, bool isNewTab) override;

protected:
    /// By double click, a bar that has no place of its own to go to sends each tab to its own.
    BOOL Dock(CZavuBaseControlBar* target, const RECT* rect, int method) override;
    /// After every change of the active tab.
    virtual void OnTabNotify(int /*tab*/) {}
    void OnChangeActiveState() override;
    void PostNcDestroy() override;

    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    void OnSetFocus(CWnd* former);
    LRESULT OnChangeActiveTab(WPARAM tab, LPARAM);
    DECLARE_MESSAGE_MAP()

    std::unique_ptr<CZavuBaseTabWnd> m_pTabWnd;

private:
    void TakeTabsOf(CZavuBaseTabbedBar* other);
    /// The visible panes that may be detached, in their order.
    CZavuPaneList GetMovablePanes() const;
    /// Makes a tab a child of the dock site. The bar stays, also when it is empty then.
    void ReleaseTab(CZavuDockingControlBar* pane);
    /// There is nothing to see of it: the user has closed every pane.
    bool HasOnlyClosedTabs() const { return GetTabsNum() > 0 && GetVisibleTabsNum() == 0; }
    /// After tabs were released: shows the bar if one is left to see, and answers that.
    bool ShowRemainingTabs();
    bool ShouldBreakUp(int method) const;
    BOOL DockTabsApart(const RECT* rect);
    void GiveWayToLastTab(int method);

    BOOL m_bAutoDelete;
    bool m_bCaptionSync = true;
    bool m_bClosing = false;
    std::vector<int> m_defaultTabsOrder;
};
