#pragma once

#include "uilib/controls/buttons/Button.h"
#include "uilib/toolbars/ToolBar.h"

/// A page of an Outlook bar: a column of large buttons, which scrolls when it is too long.
class CZavuOutlookBarPane : public CZavuToolBar {
    DECLARE_SERIAL(CZavuOutlookBarPane)

public:
    static constexpr DWORD kPageStyle = kDefaultStyle;

    CZavuOutlookBarPane();
    ~CZavuOutlookBarPane() override;

    virtual BOOL Create(CWnd* parent, DWORD style, UINT id, DWORD controlBarStyle);
    BOOL Create(CWnd* parent, DWORD style = kPageStyle, UINT id = kNoBarId) override {
        return Create(parent, style, id, 0);
    }

    // ---- buttons; the first image decides the size of all, and images stay the caller's ----

    /// Without an icon the button has only its label.
    BOOL AddButton(HICON icon, LPCTSTR label, UINT command, int position = -1, BOOL alpha = FALSE);
    /// Answers the image's index.
    int AddBitmapImage(HBITMAP bitmap);
    BOOL InternalAddButton(int image, LPCTSTR label, UINT command, int position = -1);
    void RemoveAllButtons() override;
    /// Images of its own, in place of those that all pages share. Only before the first button.
    void EnableLocalImages(BOOL enable = TRUE);

    // ---- looks ----

    /// A bitmap of the resources that is tiled behind the buttons; 0: none.
    void SetBackImage(UINT bitmapId);
    bool HasBackImage() const { return m_BackImage.IsValid(); }
    bool HasHighColorBackground() const { return m_bHighColorBackground; }
    /// Of its own images.
    void SetTransparentColor(COLORREF color) { m_OwnImages.SetTransparentColor(color); }
    /// TRUE: the image is drawn, and the button does not draw it.
    virtual BOOL OnDrawButtonIcon(CDC*, CZavuToolbarButton*, CZavuToolBarImages*, int /*image*/, CRect) {
        return FALSE;
    }
    virtual void OnDrawWorkArea(CDC*, CRect) {}

    COLORREF m_clrText = CLR_NONE;  ///< CLR_NONE: the look's
    COLORREF m_clrBackground = CLR_NONE;
    int m_nButtonSpacing = 0;
    bool m_bPageScrolling = false;    ///< the scroll buttons move by a page instead of a button
    bool m_bOnlyPlaceOnSize = false;  ///< a new size only places the buttons anew

    // ---- scrolling ----

    int GetScrollOffset() const { return m_nScrollOffset; }
    int GetFirstVisibleButton() const { return m_nFirstVisible; }
    /// By pixels, downwards for a positive number. What could not be followed is told in `overPan`.
    virtual BOOL ScrollButtons(int delta, CSize& overPan);
    void ScrollUp();
    void ScrollDown();
    void ScrollPageUp() { ScrollByPage(&CZavuOutlookBarPane::ScrollUp); }
    void ScrollPageDown() { ScrollByPage(&CZavuOutlookBarPane::ScrollDown); }
    void ScrollToTop() { ScrollTo(0, 0); }
    /// A button that is higher than the page stays where it is.
    void EnsureVisible(int index);
    BOOL OnGesturePan(const CPoint& from, const CPoint& to, CSize& overPan) override;

    // ---- as a toolbar ----

    void AdjustLocations() override;
    CSize CalcFixedLayout(BOOL stretch, BOOL horizontal) override;
    void DoPaint(CDC* dc) override;
    BOOL PreTranslateMessage(MSG* message) override;
    BOOL IsInControlBarMenu() const override { return FALSE; }
    BOOL IsShownInToolbarsList() const override { return FALSE; }
    BOOL OnSetAccData(LONG child) override;
    HRESULT get_accFocus(VARIANT* child) override;
    /// The page itself is called like its tab.
    HRESULT get_accName(VARIANT child, BSTR* name) override;

    DROPEFFECT OnDragOver(COleDataObject* data, DWORD keys, CPoint point) override;
    std::unique_ptr<CZavuToolbarButton> CreateDroppedButton(COleDataObject* data) override;
    BOOL EnableContextMenuItems(CZavuToolbarButton* button, CMenu* menu) override;
    void AddRemoveSeparator(const CZavuToolbarButton*, const CPoint&, const CPoint&) override {}
    BOOL CanBeRestored() const override { return !originalItems.empty(); }
    BOOL RestoreOriginalState() override;
    /// Any difference brings the original buttons back.
    BOOL MergeWithOriginalItems(const CZavuButtonList& saved) override;

    // ---- docking; it only docks as a page of an Outlook bar ----

    BOOL CanBeAttached() const override { return TRUE; }
    BOOL CanFloat() const override { return FALSE; }
    /// It always stands upright.
    DWORD GetCurrentAlignment() const override { return GetBarStyle() & CBRS_ORIENT_VERT; }
    int TestDockStateChange(int sensitivity, CZavuBaseControlBar*& target) const override;
    BOOL OnBeforeFloat(CRect& rect, int method) override;

protected:
    BOOL Dock(CZavuBaseControlBar* target, const RECT* rect, int method) override;

    int OnCreate(LPCREATESTRUCT create);
    void OnSize(UINT kind, int width, int height);
    void OnNcCalcSize(BOOL validRects, NCCALCSIZE_PARAMS* sizes);
    void OnSysColorChange();
    void OnTimer(UINT_PTR id);
    void OnLButtonUp(UINT keys, CPoint point);
    BOOL OnMouseWheel(UINT keys, short delta, CPoint point);
    void OnContextMenu(CWnd* window, CPoint screen);
    DECLARE_MESSAGE_MAP()

private:
    static constexpr UINT_PTR kScrollUpTimer = 1;
    static constexpr UINT_PTR kScrollDownTimer = 2;

    CZavuToolBarImages& GetImages() { return m_bLocalImages ? m_OwnImages : m_SharedImages; }
    /// The strip, which has this size unless it had images already.
    CZavuToolBarImages& GetImagesFor(CSize size);
    void PlaceScrollButton(CZavuButton& button, bool wanted, const CRect& client);
    bool IsOverScrollButton(const CZavuButton& button, CPoint point) const;
    void ScrollTo(int offset, int firstVisible);
    void ScrollByPage(void (CZavuOutlookBarPane::*step)());
    void ScrollByTimer(UINT_PTR timer);
    bool TranslateKey(WPARAM key);
    void FillBackground(CDC* dc, const CRect& client);
    void DrawCustomizing(CDC* dc);

    static inline CZavuToolBarImages m_SharedImages;
    CZavuToolBarImages m_OwnImages;
    bool m_bLocalImages = false;
    CZavuToolBarImages m_BackImage;
    UINT m_nBackImageId = 0;
    bool m_bHighColorBackground = false;

    CZavuButton m_btnUp, m_btnDown;
    int m_nScrollOffset = 0;
    int m_nFirstVisible = 0;
    int m_nBelow = 0;  ///< so much of the column lies below the page
    HWND m_hRecentBar = nullptr;
};
