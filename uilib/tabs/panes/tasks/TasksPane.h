#pragma once

#include <array>

#include "platform/app/drawing/ImageList.h"
#include "platform/base/objects/List.h"
#include "platform/controls/common/Scrolling.h"
#include "uilib/controls/ranges/ScrollBar.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/foundation/settings/SettingsSection.h"
#include "uilib/tabs/panes/tasks/TasksPaneItems.h"
#include "uilib/tabs/panes/tasks/TasksPaneToolBar.h"

class CRecentFileList;
class CZavuCaptionMenuButton;

/// A pane with pages of collapsible groups of links, whose commands go to its owner. The user moves between the pages
/// as in a browser: by buttons in the caption or, where there is no room for those, on a toolbar.
///
/// Groups are counted through all pages. Page 0 comes with the window; the groups go with it.
class CZavuTasksPane : public CZavuDockingControlBar {
    DECLARE_SERIAL(CZavuTasksPane)

public:
    // Hit codes of its caption buttons.
    static constexpr UINT kHitBack = 23;
    static constexpr UINT kHitForward = 24;
    static constexpr UINT kHitOtherPages = 25;
    // What screen readers may ask for beside the numbered items of the page.
    static constexpr LONG kHotItemId = 0x10000;
    static constexpr LONG kSelectedItemId = 0x20000;

    enum Metric {
        VertMargin,
        HorzMargin,
        GroupSpacing,
        CaptionHeight,  ///< the least that a caption has
        CaptionHorzOffset,
        CaptionVertOffset,
        TaskHeight,   ///< the least that a task has
        TasksOffset,  ///< before the first task and after each one
        TaskHorzOffset,
        IconGap,
        TaskSpacing,
        kMetricCount
    };

    CZavuTasksPane();
    ~CZavuTasksPane() override;

    // ---- pages and their history ----

    int AddPage(LPCTSTR name);
    int GetPageCount() const { return static_cast<int>(m_Pages.size()); }
    int GetActivePage() const { return m_History[static_cast<std::size_t>(m_nHistoryPosition)]; }
    /// What lay ahead in the history is forgotten. An index that names no page is ignored.
    void SetActivePage(int page);
    BOOL IsBackButtonEnabled() const { return m_nHistoryPosition > 0; }
    BOOL IsForwardButtonEnabled() const { return m_nHistoryPosition < GetHistorySize() - 1; }
    // Their names, the nearest first.
    void GetPreviousPages(CStringList& names) const { ListHistory(-1, names); }
    void GetNextPages(CStringList& names) const { ListHistory(1, names); }
    /// The caller destroys it.
    HMENU CreatePagesMenu() const;

    virtual void OnPressBackButton() { MoveInHistory(-1); }
    virtual void OnPressForwardButton() { MoveInHistory(1); }
    virtual void OnPressHomeButton() { SetActivePage(0); }
    /// Lets the user choose a page from a menu under the button, which lies in the caption of `owner`.
    virtual void OnPressOtherButton(CZavuCaptionMenuButton* button, CWnd* owner);

    void SetCaption(LPCTSTR text);

    // ---- groups and tasks; adding answers the index, or -1 when there is no such page or group ----

    int AddGroup(int page, LPCTSTR name, BOOL bottom = FALSE, BOOL special = FALSE, HICON icon = nullptr);
    int GetGroupCount() const { return static_cast<int>(m_Groups.size()); }
    /// Null when there is none.
    CZavuTasksPaneGroup* GetGroup(int group) const;
    BOOL RemoveGroup(int group);
    /// Collapses or expands it.
    void ToggleGroup(CZavuTasksPaneGroup* group, BOOL noAnimation = FALSE);

    int AddTask(int group, LPCTSTR name, int icon, UINT command, DWORD_PTR userData = 0);
    int AddLabel(int group, LPCTSTR text, int icon = -1, BOOL bold = FALSE);
    int AddSeparator(int group);
    /// The window is a child of the pane.
    int AddWindow(int group, HWND window, int height, int width = 0, int alignment = CZavuTasksPaneTask::AlignFill);
    /// Null when there is none.
    CZavuTasksPaneTask* GetTask(int group, int task) const;
    BOOL RemoveTask(int group, int task);
    BOOL ShowTask(int group, int task, BOOL show);
    /// The task whose window this is, or lies in. FALSE leaves -1 in both.
    BOOL FindTaskByWindow(HWND window, int& group, int& task) const;
    void ClickTask(CZavuTasksPaneTask* task);

    /// Only tasks with a command are hit.
    CZavuTasksPaneTask* TaskHitTest(CPoint point) const;
    virtual CZavuTasksPaneGroup* GroupCaptionHitTest(CPoint point) const;

    // ---- options ----

    /// The pane keeps a copy.
    BOOL SetTaskImages(const CImageList& images);
    /// -1 is the look's value.
    void SetMetric(Metric metric, int value);
    int GetMetric(Metric metric) const;
    /// The toolbar takes the place of the caption's buttons. A bitmap has the images of back, forward, home and close;
    /// 0 and empty sizes are the library's.
    void EnableNavigationToolbar(BOOL enable = TRUE, UINT bitmapId = 0, CSize image = {}, CSize button = {});
    BOOL IsNavigationToolbarEnabled() const { return m_bToolBarEnabled; }
    /// The pane lies in a tab, or in a floating frame whose caption has no buttons for it.
    BOOL IsNavigationToolbarNeeded() const;
    /// Back and forward on the toolbar get a menu of the history.
    void EnableHistoryMenus(BOOL enable = TRUE);
    /// In place of the scroll bar.
    void EnableScrollButtons(BOOL enable = TRUE);
    void EnableGroupCollapse(BOOL enable = TRUE) { ChangeOption(m_bCollapsible, enable); }
    void EnableWrapTasks(BOOL enable = TRUE) { ChangeOption(m_bWrapTasks, enable); }
    void EnableWrapLabels(BOOL enable = TRUE) { ChangeOption(m_bWrapLabels, enable); }
    bool WrapsText(const CZavuTasksPaneTask& task) const { return task.IsLabel() ? m_bWrapLabels : m_bWrapTasks; }
    /// Windows keep the distances of other tasks, instead of `GetWindowTaskMargins`.
    void EnableWindowTaskOffsets(BOOL enable = TRUE) { ChangeOption(m_bWindowOffsets, enable); }
    void EnableAnimation(BOOL enable = TRUE) { m_bAnimation = enable; }
    virtual BOOL IsToolBox() const { return FALSE; }

    // ---- layout and painting ----

    using CZavuDockingControlBar::RecalcLayout;
    void RecalcLayout(BOOL redraw);
    /// Lays out and paints the pane anew, with its caption.
    virtual void Update();
    /// Toolbar, scroll bar or buttons, and the area that they leave to the groups.
    void AdjustLayout() override;
    const CRect& GetTasksArea() const {
        FinishLayout();
        return m_rectTasks;
    }
    /// In rows.
    int GetScrollOffset() const { return m_nScrollOffset; }
    void DoPaint(CDC* dc) override;
    CScrollBar* GetScrollBarCtrl(int bar) const override;
    BOOL OnGesturePan(const CPoint& from, const CPoint& to, CSize& overPan) override;

    // ---- the keyboard's selection: a task or a caption ----

    CZavuTasksPaneTask* GetSelectedTask() const { return m_Selected.task; }
    CZavuTasksPaneGroup* GetSelectedGroup() const { return m_Selected.group; }
    /// A task goes before a group; with neither the selection stays.
    virtual void SetSelectedItem(CZavuTasksPaneTask* task, CZavuTasksPaneGroup* group);
    virtual void SelectFirstItem();
    virtual void SelectNextItem();
    virtual void SelectPrevItem();
    virtual BOOL ActivateSelectedItem();
    virtual BOOL ProcessNavigationKey(UINT key);
    /// Among those that can be selected; after null comes the first one.
    CZavuTasksPaneTask* GetNextTask(const CZavuTasksPaneGroup* group, const CZavuTasksPaneTask* task,
                                    BOOL forward) const;
    CZavuTasksPaneGroup* GetNextGroup(const CZavuTasksPaneGroup* group, BOOL forward) const;
    BOOL PreTranslateMessage(MSG* message) override;

    // ---- as a pane ----

    /// The caption is also the name of page 0.
    BOOL CreatePaneEx(DWORD exStyle, LPCTSTR caption, CWnd* parent, const RECT& rect, BOOL hasCaption, UINT id,
                      DWORD style, DWORD tabbedStyle = kRegularTabs, DWORD controlBarStyle = kBarStyleOfPanes,
                      CCreateContext* context = nullptr) override;
    int GetDockingMode() const override { return kDockImmediate; }
    CZavuMiniFrameWnd* CreateDefaultMiniFrame(CRect rect) override;
    /// Update handlers enable and rename tasks as they do menu items.
    void OnUpdateCmdUI(CFrameWnd* target, BOOL disableIfNoHandler) override;
    /// Metrics, the pages' names, the active page and the caption. They are read only with a workspace.
    void Serialize(CArchive& archive) override;
    BOOL LoadState(LPCTSTR profile = nullptr, int index = -1, UINT extraId = kNoBarId) override;
    BOOL SaveState(LPCTSTR profile = nullptr, int index = -1, UINT extraId = kNoBarId) override;

    // ---- screen readers: the children are the captions and tasks that the page shows ----

    BOOL IsAccessibilityCompatible() override { return TRUE; }
    BOOL OnSetAccData(LONG child) override;
    HRESULT get_accChildCount(LONG* count) override;
    HRESULT get_accFocus(VARIANT* child) override;
    HRESULT accHitTest(LONG left, LONG top, VARIANT* child) override;
    HRESULT accDoDefaultAction(VARIANT child) override;

protected:
    /// Posts the command to the owner.
    virtual void OnClickTask(int group, int task, UINT command, DWORD_PTR userData);
    virtual void OnActivePageChanged() {}
    virtual void OnAnimationFinished(CZavuTasksPaneGroup*) {}
    // Both go on to the window of a task that has the focus.
    virtual void OnOK() { ForwardCommandToFocus(); }
    virtual void OnCancel();
    /// In the owner's status bar; -1 is its idle text.
    virtual void ShowCommandMessageString(UINT command);
    /// Throws `CInvalidArgException` for an index that names no file.
    virtual void GetRecentFileTitle(const CRecentFileList& files, int index, CString& title) const;

    /// Answers the bottom of the content as if nothing were scrolled.
    virtual int ReposTasks(BOOL heightOnly = FALSE);
    virtual CSize GetWindowTaskMargins() const { return IsToolBox() ? CSize(0, 0) : CSize(1, 1); }
    /// `clipped`: so much of the window's top is scrolled out of view.
    virtual void OnPlaceTaskWindow(HWND /*window*/, int /*clipped*/) {}
    /// For windows whose height follows from their width. False: they all have it already.
    virtual bool FitWindowHeights() { return false; }
    void AdjustScroll();

    virtual void OnFillBackground(CDC* dc, CRect rect);
    virtual void OnDrawTasks(CDC* dc, CRect client);
    virtual void OnFillGroupInterior(CDC* dc, CZavuTasksPaneGroup* group);
    virtual void OnDrawTaskFocus(CDC* dc, CZavuTasksPaneTask* task);
    virtual void OnDrawGroupFocus(CDC* dc, CZavuTasksPaneGroup* group);
    virtual void RedrawSelectedItem();
    void ScrollToSelectedItem();
    /// Brings what lies there, seen or not, into view.
    void ScrollTo(const CRect& place);
    void CreateFonts();
    void SelectPaneFont(CDC* dc) const;

    virtual void OnHighlightTask(CZavuTasksPaneTask* task) { AnnounceHotItem(task); }
    virtual void OnHighlightGroup(CZavuTasksPaneGroup* group) { AnnounceHotItem(group); }
    virtual void NotifyTaskFocus(int group, int task);
    virtual void NotifyAccessibleFocus(BOOL hot);

    void SaveHistory(int page);
    /// Both are positions in the history.
    void ChangeActivePage(int position, int formerPosition);
    void UpdateCaption();
    void RebuildMenu();
    BOOL CreateNavigationToolbar();

    void SetCaptionButtons() override;
    void DrawCaption(CDC* dc, CRect caption) override;
    void OnCaptionButtonPressed(UINT hitCode) override;
    void OnTrackCaptionButtons(CPoint point) override;
    void StopCaptionButtonsTracking() override;

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    void OnPaint();
    void OnSettingChange(UINT flags, LPCTSTR section);
    LRESULT OnSetFont(WPARAM font, LPARAM redraw);
    LRESULT OnGetFont(WPARAM, LPARAM) { return reinterpret_cast<LRESULT>(GetPaneFont()); }
    LRESULT OnSetText(WPARAM wParam, LPARAM text);
    BOOL OnSetCursor(CWnd* window, UINT hitCode, UINT message);
    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCancelMode();
    void OnVScroll(UINT code, UINT position, CScrollBar* bar);
    BOOL OnMouseWheel(UINT keys, short delta, CPoint point);
    void OnTimer(UINT_PTR id);
    void OnSetFocus(CWnd* former);
    void OnKillFocus(CWnd* next);
    BOOL OnNeedTipText(UINT id, NMHDR* header, LRESULT* result);
    void OnBack();
    void OnForward();
    void OnHome() { OnPressHomeButton(); }
    void OnClose() { OnPressCloseButton(); }
    void OnOther();
    void OnUpdateBack(CCmdUI* ui) { ui->Enable(IsBackButtonEnabled()); }
    void OnUpdateForward(CCmdUI* ui) { ui->Enable(IsForwardButtonEnabled()); }
    void OnUpdateClose(CCmdUI* ui);
    DECLARE_MESSAGE_MAP()

    CFont m_fontBold, m_fontBoldUnderline, m_fontUnderline;

private:
    class Placer;

    /// A task, or a group's caption.
    struct Item {
        CZavuTasksPaneTask* task = nullptr;
        CZavuTasksPaneGroup* group = nullptr;

        explicit operator bool() const { return task || group; }
        bool operator==(const Item&) const = default;
        CRect GetRect() const { return task ? task->m_rect : group ? group->m_rectCaption : CRect(); }
        /// Also what of a window is out of view.
        CRect GetWholeRect() const;
    };

    static constexpr UINT_PTR kAnimationTimer = 4;
    static constexpr UINT_PTR kScrollButtonTimer = 5;

    void ChangeOption(bool& option, BOOL value);
    int AppendTask(std::unique_ptr<CZavuTasksPaneTask> task);
    /// It was removed.
    void Forget(const Item& item);
    std::vector<CZavuTasksPaneGroup*> GetGroupsOf(int page) const;
    std::vector<CZavuTasksPaneGroup*> GetShownGroups() const { return GetGroupsOf(GetActivePage()); }
    /// Who adds thousands of tasks has them laid out once: when they are painted or asked for.
    void FinishLayout() const;
    CString GetPageName(int page) const;
    HFONT GetPaneFont() const;
    void RegisterPanGesture();

    int GetHistorySize() const { return static_cast<int>(m_History.size()); }
    /// False: the history does not reach so far.
    bool MoveInHistory(int steps);
    void ListHistory(int step, CStringList& names) const;
    /// False: the command did not come from the menu of this button.
    bool JumpByHistoryMenu(UINT command, int direction);
    void EnableHistoryButtons();
    void FillToolBar();
    /// Throws on damaged data, and then has changed nothing.
    void LoadPages(CArchive& archive);
    /// Its look, and apart from that which groups are collapsed. These are found by their names: the program may have
    /// others by now.
    bool WriteTo(CZavuRegistry& store);

    bool ShowsToolBar() const;
    bool HasScrollDownButton() const {
        return m_nScrollTotal >= 1 && m_nScrollTotal - m_nScrollPage >= m_nScrollOffset;
    }
    int ClampScrollOffset(int offset) const;
    CRect GetInnerRect() const;
    void PlaceToolBar(CRect& client);
    void PlaceScrollBar(CRect& client);
    void PlaceScrollButtons(CRect& client);
    bool IsAnimated(const CZavuTasksPaneGroup& group) const { return m_bAnimation && &group == m_pAnimatedGroup; }
    /// The group shows nothing but its caption, or will when its animation is over.
    bool IsClosed(const CZavuTasksPaneGroup& group) const;
    /// The group shows nothing but its caption at this moment.
    bool LooksClosed(const CZavuTasksPaneGroup& group) const;
    void DrawGroup(CDC* dc, CZavuTasksPaneGroup* group);
    void RedrawNow() { RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW); }

    Item ItemAt(CPoint point) const;
    CPoint GetCursorInClient() const;
    bool TrackScrollButtons(CPoint point);
    void SetHotItem(const Item& item);
    void DropHotItem();
    void StepAnimation();
    void StepScrollButton();

    /// The window of a task may have been scrolled out of view with the keyboard in it.
    void ShowWhatIsTyped(HWND window);
    bool TranslateKey(const MSG& message);
    void ForwardCommandToFocus();
    void AnnounceHotItem(const CObject* item);
    void NotifyFocusOn(LONG child);
    std::vector<Item> GetAccessibleItems() const;
    Item GetAccessibleItem(LONG child) const;
    /// CHILDID_SELF when it is none of them.
    LONG GetAccessibleId(const Item& item) const;

    CZavuSettingsSection::Known m_Known;
    std::vector<std::unique_ptr<CZavuTasksPanePage>> m_Pages;
    CZavuOwnedList<CZavuTasksPaneGroup> m_Groups;
    std::vector<int> m_History{0};
    int m_nHistoryPosition = 0;
    CString m_strCaption;
    CMenu m_menuPages;
    bool m_bCaptionMenuOpen = false;

    Item m_Hot, m_Selected;
    MousePress<Item> m_Press;
    bool m_bInPress = false;             ///< what was pressed must stay under the mouse
    bool m_bSelectionAnnounced = false;  ///< screen readers have last heard of it, not of the hot item

    std::array<int, kMetricCount> m_Metrics;
    HFONT m_hFont = nullptr;
    CImageList m_TaskImages;
    CSize m_sizeIcon;
    bool m_bCollapsible = true;
    bool m_bWrapTasks = false;
    bool m_bWrapLabels = false;
    bool m_bWindowOffsets = true;
    CRect m_rectTasks;
    bool m_bInLayout = false;
    bool m_bLayoutDue = false;
    unsigned m_nPlacings = 0;  ///< how often the windows were told their places

    CZavuTasksPaneToolBar m_wndToolBar;
    CRect m_rectToolBar;
    bool m_bToolBarEnabled = false;
    bool m_bHistoryMenus = false;
    UINT m_nToolBarBitmap = 0;
    CSize m_sizeToolBarImage, m_sizeToolBarButton;

    CZavuScrollBar m_wndScrollBar;
    bool m_bScrollButtons = true;
    CRect m_rectScrollUp, m_rectScrollDown;
    int m_nScrollDirection = 0;  ///< of the button under the mouse
    int m_nRowHeight = 0;
    int m_nScrollOffset = 0, m_nScrollTotal = 0, m_nScrollPage = 0;
    controls::WheelSteps m_Wheel;

    bool m_bAnimation;
    CZavuTasksPaneGroup* m_pAnimatedGroup = nullptr;
    CZavuTasksPaneGroup* m_pLastAnimatedGroup = nullptr;  ///< `OnAnimationFinished` is still to be told of it
    int m_nAnimationHeight = 0;
    int m_nClippedHeight = 0;  ///< what the last layout has cut off that group
    DWORD m_nLastAnimationStep = 0;
};
