#pragma once

#include <map>
#include <memory>
#include <vector>

#include "uilib/docking/KeptSizes.h"
#include "uilib/docking/WindowList.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/settings/SavedScale.h"
#include "uilib/frames/mdi/MDILayout.h"
#include "uilib/tabs/TabHost.h"
#include "uilib/tabs/TabWnd.h"

class CZavuMDIChildWnd;
class CZavuMDIFrameWnd;

/// To the frame, after a tab has moved to another group. wParam: the window of its former group, lParam: of its new
/// one.
inline const UINT ROVA_ON_MOVETOTABGROUP = ::RegisterWindowMessage(u"ROVA_ON_MOVETOTABGROUP");

/// The window in which the documents of a `CZavuMDIFrameWnd` lie: as plain windows, under one strip of tabs, or in
/// groups of tabs that share its room. A group is a tab window below the documents, which cover its page area.
///
/// Tabs that programs add to these tab windows themselves are not looked after.
class CZavuMainClientAreaWnd : public CWnd, public CZavuTabHost {
    DECLARE_DYNAMIC(CZavuMainClientAreaWnd)

public:
    /// Each is also the resize mode of all groups but the last.
    enum GroupAlign { AlignNone = 0, AlignSideBySide = 1, AlignStacked = 2 };
    /// What a menu may offer for the active document.
    enum AllowedCommands : DWORD {
        CanAddGroupBeside = 0x01,
        CanAddGroupBelow = 0x02,
        CanMoveToPrevious = 0x04,
        CanMoveToNext = 0x08,
        CanBeDocked = 0x10,
    };
    /// Runs `RefreshMDITabs`.
    static constexpr UINT kRefreshMessage = WM_USER + 101;
    /// What a child loses in a group.
    static constexpr DWORD kFrameStyles = WS_CAPTION | WS_THICKFRAME | WS_SYSMENU;

    CZavuMainClientAreaWnd();
    ~CZavuMainClientAreaWnd() override;

    // ---- modes; switching one on switches the other off ----

    void SwitchMDITabs(BOOL on, const CZavuMDITabOptions& options);
    void SwitchMDITabGroups(BOOL on, const CZavuMDITabOptions& options);
    bool HasMDITabs() const { return m_bMDITabs; }
    bool HasTabGroups() const { return m_bTabGroups; }
    const CZavuMDITabOptions& GetOptions() const { return m_options; }
    CZavuTabWnd& GetMDITabs() { return m_wndMDITabs; }
    /// The single strip gives way to a print preview, and comes back.
    void ShowMDITabs(BOOL show);
    BOOL IsClientEdgeKept() const;

    // ---- tabs ----

    /// Completes `tabs`; for null it makes a group, which this object owns and which has no place in the layout yet.
    /// Null when the window cannot be made.
    virtual CZavuTabWnd* CreateTabWnd(CZavuTabWnd* tabs);
    void ApplyTabOptions(CZavuTabWnd* tabs);
    /// Every shown child gets a tab with its text, icon and colours; hidden ones lose theirs.
    void RefreshMDITabs(BOOL showActiveTab = FALSE);
    void RefreshTabGroups(BOOL showActiveTab = FALSE);
    /// The same for one child.
    void RefreshChildTab(CWnd& child, BOOL showActiveTab);
    void RefreshLater();
    /// Called from a timer, it does nothing while the user is typing in another document.
    void ActivateChildTab(HWND child);
    /// The child is going.
    void ForgetChild(CWnd& child);
    /// Sends WM_CLOSE to the children of one tab window, or to all, until one stays open: the user has changed his
    /// mind.
    void CloseAllChildren(CZavuTabWnd* tabs = nullptr);
    /// From the top down.
    CZavuWindowList<CZavuMDIChildWnd> GetChildren() const;

    // ---- groups ----

    /// From left to right, or from top to bottom.
    const std::vector<CZavuTabWnd*>& GetGroups() const { return m_lstGroups; }
    int GetGroupAlign() const { return m_nGroupAlign; }
    /// The new group takes `screen` from the right or lower end of `after`. Null: that is no group.
    CZavuTabWnd* InsertNewGroup(CZavuTabWnd* after, CRect screen, BOOL sideBySide);
    /// A neighbour gets its room. The window is hidden; it ends with the next refresh, unless `bReuseGroupWnds` keeps
    /// it for another group.
    void RemoveGroup(CZavuTabWnd* group, BOOL = TRUE);
    /// -1 is the active tab. FALSE: there is no such tab, or its window is no `CZavuMDIChildWnd`.
    BOOL MoveTabToGroup(CZavuTabWnd* source, CZavuTabWnd* target, int tab = -1);
    /// The active tab of the group gets half of its room as a group of its own. FALSE: it has no other tab, or there is
    /// no room for two groups.
    BOOL SplitGroup(CZavuTabWnd* group, BOOL sideBySide);
    DWORD GetTabMenuAllowedCommands() const;

    // These answer null when there is none.
    CZavuTabWnd* FindGroupOfWindow(HWND window, int& tab) const;
    CZavuTabWnd* FindGroupOfActiveChild() const;
    CZavuTabWnd* GetActiveGroup() const;
    CZavuTabWnd* GetNextGroup(const CZavuTabWnd* group) const;
    CZavuTabWnd* GroupFromPoint(int screenX, int screenY) const;
    BOOL IsMDITabGroup(const CWnd* window) const;
    CZavuMDIChildWnd* FindNextTaskbarTabChild(CZavuMDIChildWnd* child) const;
    static CZavuMDIChildWnd* FindTaskbarChildInGroup(CZavuTabWnd* group, int firstTab);

    // ---- layout ----

    /// Places this window, its tabs and its groups in a rectangle of the frame.
    void CalcWindowRect(RECT* client, UINT adjust = adjustBorder) override;
    void LayoutTabGroups(const CRect& client, UINT adjust = adjustBorder);
    void FitChildrenToGroup(CZavuTabWnd* group);
    /// Where a child that appears now will lie; empty while there is no group.
    CRect GetPlaceOfNewTab() const;
    /// The frame that shows where a dragged tab would go, on the screen; null is none.
    void DrawDropRect(const RECT* rect, const RECT* former);

    // ---- saved state ----

    BOOL SaveState(LPCTSTR profile, UINT index);
    /// Closes all documents and opens the saved ones. FALSE, and nothing is closed, when there is no record, when it is
    /// damaged, or when the user keeps a document open.
    BOOL LoadState(LPCTSTR profile, UINT index);
    /// Loading throws where `LoadState` answers FALSE.
    void Serialize(CArchive& archive) override;

    bool IsMDIClientArea() const override { return true; }

    bool m_bActivatePrevTab = false;  ///< for tab windows that are made from now on
    int m_nMinGroupSize = GlobalData().Scale(40);
    int m_nNewGroupZone = GlobalData().Scale(40);  ///< a tab that is dropped this near to a group's end splits it

protected:
    void PreSubclassWindow() override;

    void OnDestroy();
    BOOL OnEraseBkgnd(CDC* dc);
    void OnStyleChanging(int kind, LPSTYLESTRUCT styles);
    LRESULT OnSetMenu(WPARAM frameMenu, LPARAM windowMenu);
    LRESULT OnRefreshMenu(WPARAM, LPARAM);
    LRESULT OnMDIDestroy(WPARAM child, LPARAM);
    LRESULT OnMDINext(WPARAM child, LPARAM backwards);
    LRESULT OnArrange(WPARAM, LPARAM);
    LRESULT OnRefresh(WPARAM, LPARAM);
    LRESULT OnIdleUpdate(WPARAM, LPARAM);
    LRESULT OnGroupTabActivated(WPARAM tab, LPARAM group);
    LRESULT OnGetDragBounds(WPARAM group, LPARAM bounds);
    LRESULT OnDragComplete(WPARAM group, LPARAM place);
    LRESULT OnTabGroupMouseMove(WPARAM, LPARAM point);
    LRESULT OnCancelTabMove(WPARAM, LPARAM);
    LRESULT OnMoveTabComplete(WPARAM source, LPARAM point);
    DECLARE_MESSAGE_MAP()

    CZavuMDITabOptions m_options;
    bool m_bMDITabs = false;
    bool m_bTabGroups = false;
    bool m_bTabsShown = false;
    bool m_bLockUpdates = false;  ///< tabs and layout stay as they are
    bool m_bResizingGroups = false;
    bool m_bMDIFocused = false;
    int m_nGroupAlign = AlignNone;
    CRect m_rectDropTarget;  ///< on the screen
    bool m_bDropVertical = false;

private:
    CZavuMDIFrameWnd* GetFrame() const;
    HWND GetActiveChild() const;
    void RecalcFrameLayout();
    void UpdateClientEdge();

    CZavuTabWnd* MakeGroupObject();
    void DeleteGroup(CZavuTabWnd* group);
    void EndSpareGroups();
    void Refresh(const std::vector<HWND>& windows, BOOL showActiveTab);
    /// Answers the tab window in which the child has got a tab just now, if any.
    CZavuTabWnd* UpdateTabOf(CWnd& window, bool& isChanged);
    CZavuTabWnd* GetTabsForNewChild();
    bool UpdateTabLooks(CZavuTabWnd& tabs, int tab, CWnd& window);
    int GetImageOf(CZavuTabWnd& tabs, HICON icon);
    void DropImages(CZavuTabWnd& tabs);
    void RemoveTabOf(CZavuTabWnd& tabs, HWND child);
    bool IsInUse(const CZavuTabWnd& tabs) const { return &tabs == &m_wndMDITabs ? m_bMDITabs : m_bTabGroups; }

    void LayoutMDITabs(CRect& rect);
    void FitChildrenToClient();
    void UpdateResizeBars();
    bool HasRoomForTwo(const CZavuTabWnd& group, bool sideBySide) const;
    bool CanSplitGroup(const CZavuTabWnd& group, bool sideBySide) const;
    CRect FindDropTarget(const CZavuTabWnd& source, const CZavuTabWnd& group, CPoint screen);
    void SetDropTarget(const CRect& screen);

    CZavuMDILayout DescribeLayout();
    bool CloseDocuments();
    void RestoreLayout(const CZavuMDILayout& layout);
    /// -1 stays what it is.
    int ConvertBorder(int savedSize) const;
    void RestoreGroup(const CZavuMDILayout::Group& saved, CZavuTabWnd& tabs);
    void RestoreChildWindows(const std::vector<CZavuMDILayout::Window>& windows);
    CZavuMDIChildWnd* RestoreChild(const CZavuMDILayout::Content& content, bool tellsFirst);

    // The tab windows go before the images that they show.
    std::map<const CZavuTabWnd*, CImageList> m_mapGroupImages;
    CZavuTabWnd m_wndMDITabs;
    std::vector<std::unique_ptr<CZavuTabWnd>> m_ownedGroups;
    std::vector<CZavuTabWnd*> m_lstGroups;
    docking::KeptSizes<std::vector<int>> m_groupSizes;
    std::vector<CZavuTabWnd*> m_lstSpareGroups;
    std::vector<CString> m_lstRestoredDocs;
    CZavuSavedScale m_savedScale;  ///< while a saved layout is read: that of the screen it was saved on
    bool m_bRefreshing = false;
    bool m_bRefreshPosted = false;
};
