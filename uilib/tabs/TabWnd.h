#pragma once

#include "uilib/controls/ranges/ScrollBar.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/tabs/TabButton.h"

/// The tab control: a strip in one of nine styles, with buttons that scroll, list and close the tabs. It destroys the
/// windows of its tabs unless `m_bAutoDestroy` is cleared.
class CZavuTabWnd : public CZavuBaseTabWnd {
    DECLARE_DYNCREATE(CZavuTabWnd)

public:
    /// Tabs that do not fit are narrowed in `Style3D` and `StyleRounded`, and scroll in all others.
    enum Style {
        Style3D = 0,
        StyleFlat = 1,
        /// The strip carries the active window's horizontal scroll bar. The window's own stays hidden until somebody
        /// calls `ShowScrollBar` for it.
        StyleFlatSharedScrollBar = 2,
        Style3DScrolled = 3,
        StyleSlantOverlap = 4,
        StyleSlant = 5,
        StyleRounded = 6,
        StyleRoundedScrolled = 7,
        StyleLabelOnly = 8,
    };
    enum CloseButtonMode {
        CloseButtonNone = 0,
        CloseButtonActive = 1,
        CloseButtonHot = 2,          ///< on the tab under the mouse, and on the active one, which alone is wider for it
        CloseButtonHotWithRoom = 3,  ///< the same, but all tabs are wider for it
        CloseButtonAll = 4,
    };
    enum ResizeMode { ResizeNone = 0, ResizeRightEdge = 1, ResizeBottomEdge = 2 };

    CZavuTabWnd();
    ~CZavuTabWnd() override { DestroyWindow(); }

    using CZavuBaseTabWnd::Create;
    /// `closeButton`: one in the strip, for the active window.
    BOOL Create(int style, const RECT& rect, CWnd* parent, UINT id, int location = LocationBottom,
                BOOL closeButton = FALSE);
    /// Changes the shape, never the buttons. `RecalcLayout` is to follow.
    BOOL ModifyTabStyle(int style);

    // ---- options ----

    bool m_bAutoSize = true;         ///< the tabs' windows are placed by the layout
    bool m_bKeepBackground = false;  ///< even without a visible tab nothing is erased
    bool m_bMDIFrameLine = false;    ///< a dark line around a strip at the top
    bool m_bActiveInMDIGroup = false;
    int m_nMaxTabWidth = 0;  ///< of tabs that scroll; 0: any

    void SetResizeMode(int mode);
    int GetResizeMode() const { return m_nResizeMode; }
    void ShowStripButtons(BOOL show);
    void HideNoTabs(BOOL hide = TRUE);
    void HideSingleTab(BOOL hide = TRUE) override;
    /// Not in the flat styles.
    void SetActiveTabBoldFont(BOOL bold = TRUE);
    void SetDrawFrameEdges(BOOL draw = TRUE) { m_bFrameEdges = draw; }
    void SetFrameDrawing(BOOL draw = TRUE, BOOL repaint = TRUE);
    /// The one in the strip. `RecalcLayout` is to follow.
    void EnableStripCloseButton(BOOL enable = TRUE) { m_bCloseButton = enable; }
    void EnableTabCloseButton(BOOL enable = TRUE) {
        SetTabCloseButtonMode(enable ? CloseButtonActive : CloseButtonNone);
    }
    void SetTabCloseButtonMode(int mode);
    /// Tabs that do not fit are left out, and a button lists all in a menu. Not in the styles that narrow the tabs,
    /// which have no such button.
    void EnableActiveTabsMenu(BOOL enable = TRUE);
    void EnableNewTab(BOOL enable = TRUE) override;
    /// Only in the flat styles.
    void EnableInPlaceEdit(BOOL enable) override;
    /// Flat tabs have no images.
    BOOL SetImageList(HIMAGELIST list) override;
    BOOL SetImageListFromResource(UINT bitmapId, int width = 15, COLORREF transparent = RGB(255, 0, 255)) override;
    void SetMDIFocused(BOOL focused);

    // ---- tabs ----

    BOOL SetActiveTab(int tab) override;
    /// Also makes the tab's document the active one; -1 is the active tab.
    void ActivateMDITab(int tab = -1);
    BOOL EnsureVisible(int tab) override;
    void SwapTabs(int first, int second) override;
    void MoveTab(int source, int destination) override;
    /// The point is on the screen.
    virtual void ShowActiveTabsMenu(int x, int y);
    /// While that menu is open: the icon of one of its commands, or null.
    static HICON GetActiveTabsMenuIcon(UINT command);

    // ---- geometry ----

    void RecalcLayout() override;
    void SetTabsHeight() override;
    /// 0 while the strip is hidden.
    int GetTabsHeight() const override;
    /// The room for the line under label-only tabs.
    int GetMarkerAreaHeight();
    const CRect& GetWndArea() const { return m_rectWndArea; }
    void GetTabsRect(CRect& rect) const override { rect = m_rectTabArea; }
    void GetTabArea(CRect& top, CRect& bottom) const override;
    BOOL IsPtInTabArea(CPoint point) const override { return m_rectTabArea.PtInRect(point); }
    int GetTabFromPoint(CPoint point) const override;
    CWnd* FindTargetWnd(const CPoint& point) override;
    int GetFirstDisplayedTab() const override;
    void CalcInPlaceEditRect(CRect& rect) override { rect.DeflateRect(m_nTabsHeight / 2, 1); }
    CFont* GetTabFont() override;

    // ---- the shared scroll bar and the resize bar ----

    /// Null: as the active window's own bar stands. FALSE without a shared bar.
    BOOL SynchronizeScrollBar(SCROLLINFO* info = nullptr);
    void HideActiveWndScrollBar();
    void StopResize(BOOL cancel);

    // ---- state ----

    BOOL IsFlatTab() const override { return m_Shape == Shape::Flat; }
    BOOL IsPlain3DStyle() const override { return m_Shape == Shape::Plain3D; }
    BOOL IsSlantOverlapStyle() const override { return m_Shape == Shape::SlantOverlap; }
    BOOL IsSlantStyle() const override { return m_Shape == Shape::Slant; }
    BOOL IsRoundedStyle() const override { return m_Shape == Shape::Rounded; }
    BOOL IsLabelOnlyStyle() const override { return m_Shape == Shape::LabelOnly; }
    BOOL IsDrawFrame() const override { return m_bDrawFrame; }
    BOOL IsTabCloseButton() const override { return m_nCloseButtonMode != CloseButtonNone; }
    BOOL IsActiveTabCloseButton() const override { return m_nCloseButtonMode == CloseButtonActive; }
    BOOL IsNewTabEnabled() const override { return m_bNewTab; }
    BOOL IsActiveInMDITabGroup() const override { return m_bActiveInMDIGroup; }
    BOOL IsMDIFocused() const override { return m_bMDIFocused; }
    /// The parent is the MDI client area.
    virtual BOOL IsMDITab() const;
    virtual BOOL QueryTrue() const { return TRUE; }
    /// The colour set of a strip button's sign.
    virtual int GetButtonStyle(CZavuTabButton* button);

    virtual void Draw(CDC* dc);
    DWORD OnDragEnter(COleDataObject* data, DWORD keys, CPoint point) override { return OnDragOver(data, keys, point); }
    DWORD OnDragOver(COleDataObject* data, DWORD keys, CPoint point) override;
    void OnRTLChanged(BOOL) override { UpdateButtonImages(); }
    BOOL PreTranslateMessage(MSG* message) override;
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
    BOOL OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) override;

protected:
    // ---- layout ----

    virtual void AdjustTabs();
    virtual void AdjustTabsScroll();
    virtual void RepositionScrollBar();
    void RepositionButtons(int x, int y, int width, int height, BOOL hide, int gap);
    void CalcTabCloseButtonRect(CZavuTabInfo* tab, int index);
    void UpdateTabToolRects(CZavuTabInfo* tab, BOOL show);
    void UpdateButtonImages();
    void UpdateScrollButtonsState();
    void OnChangeHighlightedTab(int former) override;

    // ---- painting ----

    virtual void Draw3DTab(CDC* dc, CZavuTabInfo* tab, BOOL active);
    virtual void DrawFlatTab(CDC* dc, CZavuTabInfo* tab, BOOL active);
    /// Both are on the screen; an empty one is none.
    virtual void DrawResizeLine(const CRect& rect, const CRect& former);

    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    void OnPaint();
    BOOL OnEraseBkgnd(CDC* dc);
    LRESULT OnPrintClient(WPARAM dc, LPARAM parts);
    void OnTimer(UINT_PTR timer);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnMouseMove(UINT keys, CPoint point);
    void OnCancelMode();
    BOOL OnSetCursor(CWnd* window, UINT hitCode, UINT message);
    void OnHScroll(UINT code, UINT position, CScrollBar* bar);
    void OnSysColorChange();
    void OnSettingChange(UINT flags, LPCTSTR section);
    void OnWindowPosChanging(WINDOWPOS* position);
    LRESULT OnUpdateToolTips(WPARAM types, LPARAM lParam);
    DECLARE_MESSAGE_MAP()

    CRect m_rectTabArea;
    CRect m_rectWndArea;
    CZavuTabButton m_btnScrollLeft;
    CZavuTabButton m_btnScrollRight;  ///< with `m_bActiveTabsMenu`, the button that opens the menu of all tabs
    CZavuTabButton m_btnFirst;
    CZavuTabButton m_btnLast;
    CZavuTabButton m_btnClose;
    CZavuScrollBar m_wndScrollBar;

private:
    enum class Shape { Plain3D, Flat, SlantOverlap, Slant, Rounded, LabelOnly };
    struct Palette;
    static constexpr UINT_PTR kMarkerTimer = 1;

    static Shape ShapeOf(int style);
    bool IsAtTop() const { return m_nLocation == LocationTop; }
    /// The tabs overlap, and scroll by whole tabs instead of pixels.
    bool ScrollsByTab() const { return IsSlantOverlapStyle() || IsSlantStyle() || IsRoundedStyle(); }
    bool IsStripHidden() const;
    int GetEffectiveCloseMode() const;
    /// Whether the bold font may stand in for the tab font.
    bool UsesBoldFont() { return m_bActiveTabBold && !m_bLargeFont && !GetCustomFont(); }

    void CreateButtons();
    void CreateToolTips(bool forTabs);
    void Relayout();
    void ShowActiveWindow(CWnd* window);
    void ShowActiveTabInStrip(int formerTab);
    void StartMarkerSlide(int formerTab);
    void StopMarkerSlide();
    void ActivateNeighbour(int direction);

    void CreateFlatFonts();
    CRect CutOffResizeBar();
    int GetButtonWidth() const;
    bool IsButtonShown(const CZavuTabButton* button) const;
    int GetButtonsWidth() const;
    void PlaceStrip(const CRect& client);
    void PlaceFlatStrip(const CRect& client);
    void PlaceWindowArea(const CRect& client);
    void PlaceWindows();
    int GetOverlap() const;
    /// What the slopes of a tab take beside its label.
    int GetSlopesWidth() const;
    int GetNewTabWidth() const;
    int GetImageWidth(const CZavuTabInfo& tab) const {
        return tab.GetIcon() || tab.m_nImage != -1 ? m_sizeImage.cx : 0;
    }
    /// From where to where all tabs reach, across the strip.
    CRect GetTabBand() const;
    void MeasureTabs();
    /// How far from its usual place the look and the tabs' slopes push a tab's close button inwards.
    int GetTabCloseInset();
    /// Answers where the next tab would begin.
    int LineUpTabs();
    void NarrowTabs();
    bool NeedsToolTip(const CZavuTabInfo& tab) const;
    /// By how much the strip scrolls to pass the tab.
    int GetScrollStep(int tab) const;
    void ScrollToShow(int tab);
    void ResetScrolling() { m_nScrollOffset = m_nFirstDisplayedTab = 0; }
    void ScrollTo(int offset);
    void ScrollBy(int direction);
    void OpenTabsMenu();

    CRect GetFramedRect() const;
    CRect GetStripBand();
    /// The part of the rectangle on the side of the window area, up to `reach` pixels into the strip.
    CRect EndAtStrip(CRect rect, int reach) const;
    void DrawFrame(CDC* dc, const CRect& rect, bool isFilled, Palette& palette);
    void DrawRaisedFrame(CDC* dc, CRect rect, bool isFilled, Palette& palette);
    void FillBorder(CDC* dc, const CRect& rect, Palette& palette);
    void DrawTabs(CDC* dc, Palette& palette);
    void DrawActiveFlatTab(CDC* dc, CZavuTabInfo* tab);
    void DrawFlatMarks(CDC* dc, Palette& palette);

    /// With this window as wParam.
    LRESULT TellParent(UINT message, LPARAM lParam);
    bool IsDraggingDocument() const;
    /// Asks the look whether the tab under the mouse is shown.
    void UpdateHotTracking();
    bool StartResize();
    void TrackResize(CPoint screen);
    void TrackSplitter(CPoint point);
    /// Sends the click to who `FindTargetWnd` names; false when there is nobody.
    bool ForwardClick(UINT message, UINT keys, CPoint point);

    Shape m_Shape = Shape::Plain3D;
    bool m_bSharedScrollBar = false;
    bool m_bScrollButtons = false;
    bool m_bCloseButton = false;
    bool m_bShowButtons = true;
    bool m_bDrawFrame = true;
    bool m_bFrameEdges = true;
    bool m_bHideNoTabs = false;
    bool m_bActiveTabBold = false;
    bool m_bActiveTabsMenu = false;
    bool m_bTabsHidden = false;  ///< some are left to the menu
    bool m_bNewTab = false;
    bool m_bMDIFocused = false;
    int m_nCloseButtonMode = CloseButtonNone;
    std::vector<CZavuTabButton*> m_Buttons;  ///< those that exist, from left to right
    CFont m_fontFlat;
    CFont m_fontFlatBold;
    CRect m_rectClip;  ///< of the painting that is going on

    int m_nScrollOffset = 0;
    int m_nMaxScrollOffset = 0;
    int m_nTotalWidth = 0;
    int m_nFirstDisplayedTab = 0;
    int m_nMarkerOffset = 0;
    int m_nMarkerStep = 0;

    int m_nScrollBarWidth = 0;
    int m_nScrollBarRight = 0;
    CRect m_rectSplitter;
    bool m_bTrackingSplitter = false;

    int m_nResizeMode = ResizeNone;
    CRect m_rectResizeBar;
    CRect m_rectResizeDrag;  ///< on the screen, like the bounds
    CRect m_rectResizeBounds;
    bool m_bResizing = false;
};
