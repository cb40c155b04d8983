#pragma once

#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/tabs/panes/outlook/OutlookBarToolBar.h"
#include "uilib/tabs/panes/outlook/OutlookScrollButton.h"

class CZavuOutlookBar;

/// The tab window of an Outlook bar: its tabs are buttons as wide as itself.
///
/// In the bar's navigation-pane mode they all lie at the bottom. Those that the splitter above them leaves no room for
/// become small buttons on a toolbar. Ctrl with Page Up or Page Down opens the neighbouring page.
class CZavuOutlookWnd : public CZavuBaseTabWnd {
    DECLARE_DYNCREATE(CZavuOutlookWnd)

public:
    // Commands of the toolbar's menu; the small buttons follow them.
    static constexpr UINT kShowMoreCommand = 0xF200;
    static constexpr UINT kShowFewerCommand = 0xF201;
    static constexpr UINT kOptionsCommand = 0xF202;
    static constexpr UINT kFirstPageCommand = 0xF203;
    static constexpr UINT kLastCommand = 0xF20A;

    CZavuOutlookWnd();
    ~CZavuOutlookWnd() override;

    virtual BOOL Create(const CRect& rect, CWnd* parent, UINT id);

    // ---- options; a change shows with the next layout ----

    /// A page that is clicked slides open.
    static inline bool m_bAnimation = false;
    bool m_bShowCaption = true;  ///< of a navigation pane
    bool m_bDrawFrame = true;
    bool m_bDrawSeparator = true;  ///< a line under the page
    int m_nOuterBorder = 0;
    UINT m_nLabelAlignment = TA_CENTER;  ///< or TA_LEFT, TA_RIGHT
    bool m_bToolBarAlphaIcons = false;

    /// Other images for the small buttons than for the large ones. The window keeps a copy.
    BOOL SetToolBarImageList(const CImageList& images);
    /// Beside the open page, for its own content; a press goes to the bar's `OnScroll`. Never in a navigation pane.
    void EnableScrollButtons(BOOL enable = TRUE, BOOL up = TRUE, BOOL down = TRUE);

    // ---- the navigation pane ----

    bool IsNavigationPane() const;
    /// So many the user wants, room or not; -1: all.
    int GetLargeButtonCount() const { return m_nLargeButtons; }
    void SetLargeButtonCount(int count);
    // One more or less than there are to be seen.
    virtual void ShowMoreButtons() { SetLargeButtonCount(GetShownLargeButtonCount() + 1); }
    virtual void ShowFewerButtons() { SetLargeButtonCount(std::max(GetShownLargeButtonCount() - 1, 0)); }
    virtual BOOL CanShowMoreButtons() const { return m_nLargeButtons < m_nLargeButtonsThatFit; }
    virtual BOOL CanShowFewerButtons() const { return GetShownLargeButtonCount() > 0; }
    /// Lets the user choose and order the pages.
    virtual void ShowOptionsDialog();
    void RebuildToolBar();
    CZavuOutlookBarToolBar& GetToolBar() { return m_wndToolBar; }
    const CRect& GetSplitterRect() const { return m_rectSplitter; }
    const CRect& GetPageRect() const { return m_rectPage; }

    // ---- as a tab window ----

    /// Nobody is told that the page has changed, unless the user has chosen it.
    BOOL SetActiveTab(int tab) override;
    void RecalcLayout() override;
    void GetTabArea(CRect& top, CRect& bottom) const override;
    BOOL IsPtInTabArea(CPoint point) const override;
    CWnd* FindTargetWnd(const CPoint& point) override { return GetTabFromPoint(point) >= 0 ? nullptr : GetParent(); }
    int ResolveTabIndex(int tab) const override { return tab == -1 ? m_nPressedTab : tab; }
    BOOL IsTabDetachable(int tab) const override {
        return !IsNavigationPane() && CZavuBaseTabWnd::IsTabDetachable(tab);
    }
    BOOL IsRestoreTabProps() const override { return !IsNavigationPane(); }
    void EnableInPlaceEdit(BOOL enable) override { m_bInPlaceEdit = enable; }
    void CalcInPlaceEditRect(CRect& rect) override { rect.DeflateRect(1, 1); }
    DWORD OnDragEnter(COleDataObject* data, DWORD keys, CPoint point) override { return OnDragOver(data, keys, point); }
    /// An Outlook button that is dragged over a page's button opens that page.
    DWORD OnDragOver(COleDataObject* data, DWORD keys, CPoint point) override;
    BOOL PreTranslateMessage(MSG* message) override;
    /// A further press of a quick row of them on a page's button, which the first may have replaced by the page. Its
    /// pages ask this of every press, and leave such a one alone.
    bool IsLatePress(const MSG& message);
    /// Ctrl with Page Up or Down opens the page beside the open one. Its pages pass their keys on. False: not such a
    /// key.
    bool TranslatePageKey(const MSG& message);
    /// False: it is no navigation pane.
    bool OpenOptionsMenu();

protected:
    void OnChangeTabs() override { m_nLargeButtons = -1; }
    void DrawTabButton(CDC* dc, int tab, bool mayLookPressed = true);
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;

    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    void OnPaint();
    LRESULT OnPrintClient(WPARAM dc, LPARAM flags);
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    BOOL OnSetCursor(CWnd* window, UINT hitCode, UINT message);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnMouseMove(UINT keys, CPoint point);
    void OnCancelMode();
    void OnToolBarCommand(UINT command);
    void OnUpdateToolBarCommand(CCmdUI* ui);
    DECLARE_MESSAGE_MAP()

private:
    /// A page without a large button, with all that its small one shows.
    struct SmallButton {
        int tab;
        CString label;
        int image;
        HICON icon;
        bool operator==(const SmallButton&) const = default;
    };

    CZavuOutlookBar* GetBar() const;
    bool ShowsButtons() const { return GetVisibleTabCount() > 1 || !m_bHideSingleTab; }
    /// It has one page, whose button is only a title.
    bool HasLoneTab() const { return GetTabCount() == 1 && m_bHideSingleTab; }
    void RecalcLayoutOfPagesOnly();
    void LayOutStack(const CRect& area);
    void LayOutNavigationPane(const CRect& area);
    void PlacePages();
    CSize GetToolBarImageSize() const;
    int GetShownLargeButtonCount() const { return std::min(m_nLargeButtons, m_nLargeButtonsThatFit); }
    std::vector<SmallButton> GetSmallButtons() const;
    void AddSmallButton(const SmallButton& button);

    bool WantsAnimation(int tab);
    void ShowPage(CWnd& page);
    void SlideToPage(int formerTab, CWnd& former);

    void Draw(CDC* dc, bool isPrinting);
    void DrawCaption(CDC* dc, CRect& framed);
    int DrawTabImage(CDC* dc, const CZavuTabInfo& tab) const;

    CRect m_rectPage, m_rectCaption, m_rectSplitter;
    bool m_bDraggingSplitter = false;
    MSG m_LastPress{};  ///< here or on a page
    int m_nLargeButtons = -1;
    int m_nLargeButtonsThatFit = 0;
    bool m_bOnlyPlacePages = false;

    CZavuOutlookBarToolBar m_wndToolBar{this};
    CImageList m_ToolBarImages;
    std::vector<SmallButton> m_SmallButtons;  ///< as the toolbar has them

    bool m_bScrollButtons = false;
    CZavuOutlookSrcrollButton m_btnUp, m_btnDown;
};
