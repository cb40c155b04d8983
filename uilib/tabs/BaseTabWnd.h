#pragma once

#include <map>
#include <memory>
#include <vector>

#include "platform/app/drawing/ImageList.h"
#include "platform/base/objects/Array.h"
#include "platform/windows/input/MousePress.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Wnd.h"
#include "uilib/tabs/TabInfo.h"
#include "uilib/tabs/TabMessages.h"

class CEdit;
class COleDataObject;
class CToolTipCtrl;
class CZavuTabDropTarget;
class CZavuTabHost;

/// A window that shows a strip of tabs and the window of the active one. This base keeps the tabs and follows the
/// mouse; derived classes lay out, draw and activate.
///
/// An operation that is given an index which names no tab changes nothing and answers FALSE, null, -1 or CLR_NONE.
class CZavuBaseTabWnd : public CZavuWnd {
    DECLARE_DYNAMIC(CZavuBaseTabWnd)

public:
    enum Location { LocationBottom = 0, LocationTop = 1 };
    /// How a tab is torn off; the numbers are those of docking.
    enum DetachMethod { DetachByCommand = 0, DetachByDrag = 1, DetachByDoubleClick = 2 };
    static constexpr int kTextMargin = 4;
    static constexpr int kImageMargin = 4;

    CZavuBaseTabWnd();
    ~CZavuBaseTabWnd() override;

    // ---- options that owners set ----

    bool m_bAutoDestroy = false;               ///< a tab's window is destroyed with the tab
    bool m_bManageVisibility = true;           ///< windows of inactive tabs are hidden
    bool m_bAutoWrap = false;                  ///< plain windows of detachable tabs are put into docking panes
    CRuntimeClass* m_pWrapperClass = nullptr;  ///< of those panes; null: the usual one
    bool m_bActivateLastVisibleOnRemove = false;
    bool m_bActivatePreviousOnRemove = false;
    bool m_bActivateOnRightClick = false;
    bool m_bActivateOnMouseUp = false;
    bool m_bNoActiveView = false;  ///< a view in a tab does not become its frame's active view
    bool m_bTabSwap = true;        ///< dragging reorders the tabs
    bool m_bMDITabsMode = false;   ///< moving changes only the order of display; a middle click closes
    bool m_bScaleIcons = false;    ///< icons are drawn in the size of the images
    bool m_bPropertySheetTab = false;
    bool m_bActiveInTabbedBar = false;     ///< the pane that holds this window has the focus
    std::map<HICON, int> m_mapIconImages;  ///< for the owner of the image list; emptied by `ResetImageList`

    // ---- adding and removing ----

    /// The window is a child of this one. It is refused when its control id is -1.
    virtual void AddTab(CWnd* window, LPCTSTR label, int image = -1, BOOL detachable = TRUE);
    virtual void AddTabFromResource(CWnd* window, UINT labelId, int image = -1, BOOL detachable = TRUE);
    /// A position outside the tabs is the end. A tab inserted at the active index becomes the active one, unannounced.
    virtual void InsertTab(CWnd* window, LPCTSTR label, int position, int image = -1, BOOL detachable = TRUE);
    virtual void InsertTabFromResource(CWnd* window, UINT labelId, int position, int image = -1,
                                       BOOL detachable = TRUE);
    /// The active tab stays active; when it is the one that goes, another is activated. Without `recalculate` none is,
    /// and nobody is told.
    virtual BOOL RemoveTab(int tab, BOOL recalculate = TRUE);
    virtual void RemoveAllTabs();
    /// `activate` announces the active tab again; it is the shown one only when no other is visible.
    virtual BOOL ShowTab(int tab, BOOL show = TRUE, BOOL recalculate = TRUE, BOOL activate = FALSE);
    /// Floats the tab's pane; -1 is the active tab. This window may be gone afterwards.
    virtual BOOL DetachTab(int dockMethod, int tab = -1, BOOL hide = FALSE);
    /// A last tab without a window, whose click sends ROVA_NEW_TAB.
    virtual void EnableNewTab(BOOL = TRUE) {}
    virtual BOOL IsNewTabEnabled() const { return FALSE; }
    BOOL IsNewTab(int tab) const;

    // ---- order ----

    /// Exchanges the records only: no layout, and the active index stays.
    virtual void SwapTabs(int first, int second);
    /// -1 is the end. The active tab stays active.
    virtual void MoveTab(int source, int destination);
    /// Position i gets the tab that was at `order[i]`; no layout. FALSE unless every tab is named once.
    BOOL SetTabsOrder(const CArray<int, int>& order);
    /// In the order of display.
    BOOL IsFirstTab(int tab) const { return tab == GetTabAtPosition(0); }
    virtual int GetFirstDisplayedTab() const { return -1; }

    // ---- finding tabs ----

    virtual int GetTabCount() const { return static_cast<int>(m_Tabs.size()); }
    virtual int GetVisibleTabCount() const;
    virtual CWnd* GetTabWnd(int tab) const;
    virtual CWnd* GetTabWndNoWrapper(int tab) const;
    virtual int GetTabFromPoint(CPoint point) const;
    /// Also finds a wrapped window.
    virtual int GetTabFromHwnd(HWND window) const;
    virtual int GetTabByID(int id) const;
    /// A tab keeps its id wherever it moves.
    int GetTabID(int tab) const;
    CZavuTabInfo* FindTabInfoByCtrlID(int controlId, int& tab) const;
    /// Null for an index that names no tab.
    CZavuTabInfo* InfoOf(int tab) const {
        return static_cast<std::size_t>(tab) < m_Tabs.size() ? m_Tabs[static_cast<std::size_t>(tab)].get() : nullptr;
    }
    /// These answer the tab's window. The search from a start goes on at the first tab.
    virtual CWnd* GetFirstVisibleTabFrom(int start, int& tab) const;
    virtual CWnd* GetFirstVisibleTab(int& tab) const { return GetFirstVisibleTabFrom(0, tab); }
    virtual CWnd* GetLastVisibleTab(int& tab) const;
    virtual int ResolveTabIndex(int tab) const { return tab == -1 ? m_nActiveTab : tab; }

    // ---- the active tab ----

    /// Asks `FireChangingActiveTab` first. FALSE: not activated.
    virtual BOOL SetActiveTab(int tab) = 0;
    virtual int GetActiveTab() const { return m_nActiveTab; }
    virtual CWnd* GetActiveWnd() const { return GetTabWnd(m_nActiveTab); }
    virtual BOOL EnsureVisible(int) { return FALSE; }
    /// The activation that is running was asked for by the user; by the left button going down.
    bool IsUserActivation() const { return m_bUserActivation; }
    bool IsLeftButtonActivation() const { return m_bLeftButtonActivation; }
    /// TRUE: forbidden.
    virtual BOOL FireChangingActiveTab(int tab);
    virtual void FireChangeActiveTab(int tab);
    virtual BOOL FireNewTab();
    virtual void CloseTabWnd(CWnd* window) { window->SendMessage(WM_CLOSE); }

    // ---- one tab ----

    /// Empty for a tab that shows only its icon.
    virtual BOOL GetTabLabel(int tab, CString& label) const;
    /// An empty label is refused. The tab's window gets it as its text.
    virtual BOOL SetTabLabel(int tab, const CString& label);
    virtual int GetTabIcon(int tab) const;
    virtual BOOL SetTabIcon(int tab, int image);
    virtual HICON GetTabHicon(int tab) const;
    /// The tab keeps a copy, in place of its image.
    virtual BOOL SetTabHicon(int tab, HICON icon);
    virtual BOOL HasImage(int tab) const;
    virtual BOOL IsTabIconOnly(int tab) const;
    virtual BOOL SetTabIconOnly(int tab, BOOL iconOnly = TRUE, BOOL alwaysToolTip = FALSE);
    virtual BOOL IsTabDetachable(int tab) const;
    virtual BOOL SetTabDetachable(int tab, BOOL detachable);
    virtual BOOL IsTabVisible(int tab) const;
    /// FALSE, and empty, for a hidden tab.
    virtual BOOL GetTabRect(int tab, CRect& rect) const;
    virtual BOOL GetTabCloseButton(int tab, CRect& rect, BOOL* highlighted = nullptr, BOOL* pressed = nullptr) const;
    virtual int GetTabFullWidth(int tab) const;
    void InvalidateTab(int tab);

    // ---- colours; CLR_NONE is the usual one ----

    /// With automatic colours, a tab without one gets the next of the table, and keeps it.
    virtual COLORREF GetTabBkColor(int tab) const;
    virtual BOOL SetTabBkColor(int tab, COLORREF color);
    virtual COLORREF GetTabTextColor(int tab) const;
    virtual BOOL SetTabTextColor(int tab, COLORREF color);
    virtual BOOL HasTabColors() const;
    virtual COLORREF GetActiveTabColor() const;
    virtual void SetActiveTabColor(COLORREF color);
    virtual COLORREF GetActiveTabTextColor() const;
    virtual void SetActiveTabTextColor(COLORREF color) { m_clrActiveTabText = color; }
    void EnableAutoColor(BOOL enable = TRUE);
    BOOL IsAutoColor() const { return m_bAutoColors; }
    /// None: the usual table.
    void SetAutoColors(const CArray<COLORREF, COLORREF>& colors);
    /// Empty while it is the usual table.
    std::vector<COLORREF> GetAutoColors() const { return m_bUsualAutoColors ? std::vector<COLORREF>() : m_AutoColors; }

    // ---- images ----

    /// The list stays the caller's.
    virtual BOOL SetImageList(HIMAGELIST list);
    virtual BOOL SetImageListFromResource(UINT bitmapId, int width = 15, COLORREF transparent = RGB(255, 0, 255));
    virtual CImageList* GetImageList() const;
    virtual CSize GetImageSize() const { return m_sizeImage; }
    virtual void ClearImageList();
    /// Also forgets a list that was handed in.
    void ResetImageList();

    // ---- the strip ----

    virtual void RecalcLayout() = 0;
    virtual void SetLocation(int location);
    int GetLocation() const { return m_nLocation; }
    virtual void SetTabsHeight();
    virtual int GetTabsHeight() const { return m_nTabsHeight; }
    virtual void GetTabsRect(CRect& rect) const { rect.SetRectEmpty(); }
    virtual void GetTabArea(CRect& top, CRect& bottom) const = 0;
    virtual BOOL IsPtInTabArea(CPoint point) const = 0;
    /// Who gets a click there; null: this window.
    virtual CWnd* FindTargetWnd(const CPoint& point) = 0;
    /// -1 is the usual size.
    virtual void SetTabBorderSize(int size = -1, BOOL repaint = TRUE);
    static int GetUsualBorderSize() { return GlobalData().Scale(2); }
    virtual int GetTabBorderSize() const { return GetTabsHeight() > 0 ? m_nBorderSize : 0; }
    /// Room for the largest of the tabs' windows.
    virtual CSize GetMaxWindowSize() const;
    virtual void HideSingleTab(BOOL hide = TRUE);
    virtual BOOL IsHideSingleTab() const { return m_bHideSingleTab; }
    void SetUpperCaseLabels(BOOL upperCase = TRUE) { m_bUpperCase = upperCase; }
    BOOL IsUpperCaseLabels() const { return m_bUpperCase; }
    void SetDrawNoPrefix(BOOL noPrefix, BOOL redraw = TRUE);
    BOOL IsDrawNoPrefix() const { return m_bNoPrefix; }
    void SetLargeFont(BOOL large = TRUE);
    virtual CFont* GetTabFont();
    /// The height includes the margin, which is also told by itself.
    virtual int GetTabTextHeight(int& margin);
    /// The owner is asked for each tooltip by ROVA_ON_GET_TAB_TOOLTIP.
    BOOL EnableCustomToolTips(BOOL enable = TRUE);

    // ---- what looks ask ----

    virtual BOOL IsFlatTab() const { return FALSE; }
    virtual BOOL IsPlain3DStyle() const { return FALSE; }
    virtual BOOL IsSlantOverlapStyle() const { return FALSE; }
    virtual BOOL IsSlantStyle() const { return FALSE; }
    virtual BOOL IsRoundedStyle() const { return FALSE; }
    virtual BOOL IsLabelOnlyStyle() const { return FALSE; }
    virtual BOOL IsDrawFrame() const { return FALSE; }
    virtual BOOL IsTabCloseButton() const { return FALSE; }
    virtual BOOL IsActiveTabCloseButton() const { return FALSE; }
    virtual BOOL IsActiveInMDITabGroup() const { return FALSE; }
    virtual BOOL IsMDIFocused() const { return FALSE; }
    virtual BOOL IsActivateTabOnMouseUp() const { return m_bActivateOnMouseUp; }
    int GetHighlightedTab() const { return m_nHighlightedTab; }
    int GetPressedTab() const { return m_nPressedTab; }
    int GetTabBeingDrawn() const { return m_nTabBeingDrawn; }

    // ---- renaming in place ----

    virtual void EnableInPlaceEdit(BOOL enable) = 0;
    virtual BOOL IsInPlaceEdit() const { return m_bInPlaceEdit; }
    /// From a tab's rectangle to the edit box's.
    virtual void CalcInPlaceEditRect(CRect& rect) = 0;
    virtual BOOL StartRenameTab(int tab);
    /// Gives the tab the text of the edit box, unless somebody refuses it.
    virtual BOOL RenameTab();
    virtual BOOL OnRenameTab(int /*tab*/, CString& /*label*/) { return TRUE; }

    // ---- saving ----

    /// Loading changes no tab; `ApplyRestoredTabInfo` does.
    void Serialize(CArchive& archive) override;
    /// `useTabIndexes`: also puts the tabs into the saved order.
    virtual void ApplyRestoredTabInfo(BOOL useTabIndexes = FALSE);
    /// Whether labels, colours and the detachable flag are restored, too.
    virtual BOOL IsRestoreTabProps() const { return TRUE; }

    // ---- toolbar buttons that are dragged over the tabs while customizing; effects are DROPEFFECT_ values ----

    virtual DWORD OnDragEnter(COleDataObject*, DWORD /*keys*/, CPoint) { return 0; }
    virtual DWORD OnDragOver(COleDataObject*, DWORD /*keys*/, CPoint) { return 0; }
    virtual void OnDragLeave() {}
    virtual BOOL OnDrop(COleDataObject*, DWORD /*effect*/, CPoint) { return FALSE; }

    // ---- screen readers: the children are the visible tabs ----

    int GetTabIndexFromAccChild(LONG child) const;
    virtual BOOL SetTabAccData(CZavuTabInfo* tab, CZavuAccessibilityData& data, BOOL active);
    BOOL OnSetAccData(LONG child) override;
    HRESULT get_accChildCount(LONG* count) override;
    HRESULT get_accValue(VARIANT child, BSTR* value) override;
    HRESULT get_accRole(VARIANT child, VARIANT* role) override;
    HRESULT get_accState(VARIANT child, VARIANT* state) override;
    HRESULT accNavigate(LONG direction, VARIANT start, VARIANT* end) override;
    HRESULT accHitTest(LONG left, LONG top, VARIANT* child) override;
    HRESULT accDoDefaultAction(VARIANT child) override;

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    /// After every insertion and removal.
    virtual void OnChangeTabs() {}
    virtual void OnChangeHighlightedTab(int /*former*/) {}
    virtual void OnTabFontChanged() {}
    /// Answers the window to put into the tab.
    virtual CWnd* CreateWrapper(CWnd* window, LPCTSTR label, BOOL detachable);
    virtual void InitAutoColors();
    virtual void CleanUp();

    int GetTabAtPosition(int position) const {
        return InfoOf(position) && HasDisplayOrder() ? m_DisplayOrder[position] : position;
    }
    bool HasDisplayOrder() const { return m_DisplayOrder.size() == m_Tabs.size(); }
    /// The last tab is the pseudo tab.
    bool HasNewTab() const { return !m_Tabs.empty() && m_Tabs.back()->m_bNewTab; }
    CZavuTabHost* GetHost() const;
    /// Null when there is none, or it was deleted.
    CFont* GetCustomFont();
    CBrush* GetActiveTabBrush();
    /// What the strip needs for its images; 0 without.
    int GetHeightForImages() const;
    /// Before `tab` becomes active: no other tab's window stays shown.
    void HideWindowsBeside(int tab);
    /// A view becomes its frame's active view, any other window gets the focus.
    void PassActivationTo(CWnd* window);
    /// `SetActiveTab` in the user's name.
    bool ActivateForUser(int tab, bool byLeftButton = false);
    /// A record with the next id, and its tools.
    static void GiveToOwner(const CZavuTabHost& host, CWnd* window);
    CZavuTabInfo& InsertRecord(int position, const CString& label, int image, CWnd* window, BOOL detachable);
    void AddTools(CZavuTabInfo& tab);
    /// Where the tooltips of the tab and of its close button show.
    void SetToolRects(CZavuTabInfo& tab, const CRect& label, const CRect& close);
    /// Whether the point has left the place where the drag began.
    bool IsBeyondDragDistance(CPoint screen) const;
    void RedrawNow(const RECT* rect = nullptr);

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnSysColorChange();
    void OnWindowPosChanged(WINDOWPOS* position);
    void OnSetFocus(CWnd* former);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    void OnRButtonDown(UINT keys, CPoint point);
    void OnMButtonDown(UINT keys, CPoint point);
    void OnMButtonUp(UINT keys, CPoint point);
    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    void OnEditLeft();
    void OnCancelMode();
    LRESULT OnSetFont(WPARAM font, LPARAM redraw);
    LRESULT OnGetFont(WPARAM wParam, LPARAM lParam);
    LRESULT OnFollowLetter(WPARAM letter, LPARAM lParam);
    BOOL OnNeedTipText(UINT id, NMHDR* header, LRESULT* result);
    DECLARE_MESSAGE_MAP()

    std::vector<std::unique_ptr<CZavuTabInfo>> m_Tabs;
    std::vector<int> m_DisplayOrder;  ///< counts only while it has an entry for each tab
    int m_nActiveTab = -1;
    int m_nHighlightedTab = -1;
    int m_nPressedTab = -1;
    int m_nTabBeingDrawn = -1;

    int m_nLocation = LocationBottom;
    int m_nTabsHeight = 0;
    int m_nBorderSize = GetUsualBorderSize();
    CSize m_sizeImage;
    bool m_bHideSingleTab = false;
    bool m_bHotTabHighlight = false;
    bool m_bLargeFont = false;
    bool m_bInPlaceEdit = false;
    bool m_bCustomToolTips = false;
    /// On the tab with this id, or on another part of the strip. As long as it lasts, and no longer, this window holds
    /// the mouse.
    MousePress<int> m_press;
    bool m_bTracking = false;  ///< a tab is being dragged
    COLORREF m_clrActiveTab = CLR_NONE;
    COLORREF m_clrActiveTabText = CLR_NONE;
    CBrush m_brActiveTab;

    // Derived classes make them.
    CToolTipCtrl* m_pToolTip = nullptr;
    CToolTipCtrl* m_pCloseToolTip = nullptr;

    int m_nRestoredLocation = LocationBottom;  ///< read from an archive, and not applied here

private:
    static constexpr UINT kEditId = 1;

    int CountSelectableTabs() const;
    /// The first selectable tab from there on; without one `fallback` if that is selectable, else the last before.
    int FindNeighbour(int position, int fallback) const;
    void DropRecord(int tab);
    template <class Test>
    int FindTab(Test test) const;
    /// Activates the first visible tab from there on, none for -1, and announces the active tab.
    void ActivateAndTell(int start);
    /// The active tab has moved to this index.
    void FollowActiveTab(int tab);
    void ForgetTabColors();
    /// Sends to the parent, then to the top-level frame. Answers the last answer.
    LRESULT Notify(UINT message, WPARAM wParam, LPARAM lParam, bool untilAnswered);
    void UpdateToolText(const CZavuTabInfo& tab);
    void RestoreTab(const CZavuRestoredTabInfo& saved, int tab);

    /// False: the press is used up.
    bool ActivateByPress(int tab, bool byLeftButton);
    void BeginTabDrag(CPoint point);
    void DragTab(CPoint point);
    /// Whose place the dragged tab takes when the mouse is there; its own when it stays.
    int FindDragTarget(int x) const;
    void ReportMovedTab();
    void TrackCloseButton(CPoint point);
    bool ReleaseCloseButton(CPoint point);
    bool ActivateByRelease();
    void DropHighlight();
    bool TranslateKeyForEdit(WPARAM key);
    /// Answers whether the message is used up.
    bool TranslateMouseForEdit(const MSG& message);
    bool IsRenaming() const { return m_nEditedTab >= 0; }
    void CloseEdit();

    int m_nNextTabID = 1;
    int m_nPreviousActiveTab = -1;
    bool m_bChangeFired = false;
    bool m_bUserActivation = false;
    bool m_bLeftButtonActivation = false;
    bool m_bMovedDuringActivation = false;

    CPoint m_ptDragStart;  ///< on the screen
    int m_nDragStartTab = -1;

    mutable CImageList m_OwnImages;
    mutable CImageList m_GrayImages;
    mutable CImageList m_ExternalImages;  ///< attached, never owned
    HFONT m_hCustomFont = nullptr;
    bool m_bNoPrefix = false;
    bool m_bUpperCase = false;

    std::vector<COLORREF> m_AutoColors;
    bool m_bAutoColors = false;
    bool m_bUsualAutoColors = true;

    std::unique_ptr<CEdit> m_pEdit;
    int m_nEditedTab = -1;

    std::vector<CZavuRestoredTabInfo> m_RestoredTabs;
    int m_nRestoredActiveTab = 0;

    std::unique_ptr<CZavuTabDropTarget> m_pDropTarget;
};
