#pragma once

#include "uilib/docking/bars/ControlBar.h"
#include "uilib/foundation/ToolBarImages.h"
#include "uilib/tabs/panes/toolbox/ToolBoxButton.h"

class CToolTipCtrl;
class CZavuToolBox;
class CZavuToolBoxEx;

/// A page of a toolbox: a list or a grid of tools, of which one may be selected. The arrow keys move the selection;
/// Enter and Space choose it as a click does. The object goes with its window.
///
/// Indexes count the tools, -1 is none.
class CZavuToolBoxPage : public CZavuControlBar {
    DECLARE_DYNCREATE(CZavuToolBoxPage)

public:
    enum Mode { ModeList = 0, ModeGrid = 1 };

    /// For the hosts. Null when its window cannot be made.
    static CZavuToolBoxPage* CreateIn(CWnd* parent, LPCTSTR name, UINT id);

    // ---- tools ----

    /// A strip of the resources; the size is that of one image at 100 %.
    BOOL SetImages(UINT bitmapId, CSize imageSize);
    const CZavuToolBarImages& GetImages() const { return m_Images; }
    CSize GetDrawnImageSize() const;
    /// Answers its index.
    int AddTool(LPCTSTR label, int image);
    int GetToolCount() const { return static_cast<int>(m_Tools.size()); }
    CZavuToolBoxButton* GetTool(int index) const;
    CZavuToolBoxButton* FindToolByID(int id) const;
    void SetMode(int mode);
    bool IsGrid() const { return m_nMode == ModeGrid; }

    /// Nothing is hit where another window covers the page.
    virtual int HitTest(CPoint point) const;
    /// As the user does: the host is told.
    virtual BOOL SelectTool(int index);
    BOOL SetSelectedTool(int index);
    int GetSelectedTool() const { return m_nSelected; }
    void HighlightTool(int index);
    void RedrawTool(int index);

    // ---- layout and scrolling ----

    /// For all tools, at the present width.
    int GetRequiredHeight() const;
    void LayoutTools();
    /// Back at the top, unless an offset is set.
    void RecalcLayout() override;
    /// So many pixels of the page's top are cut off by its host.
    void SetVertOffset(int pixels);
    int GetScrollPosition() const { return m_nScrollPosition; }
    int GetRowsBelow() const;
    /// False: it is at that end already.
    bool ScrollRow(bool down);
    BOOL OnGesturePan(const CPoint& from, const CPoint& to, CSize& overPan) override;

    void DoPaint(CDC* dc) override;
    BOOL PreTranslateMessage(MSG* message) override;
    BOOL IsInControlBarMenu() const override { return FALSE; }
    BOOL ShowBarOptionsMenu(CPoint) override { return FALSE; }

    // ---- screen readers: a list of its tools ----

    CZavuToolBoxButton* GetAccTool(LONG child) const { return GetTool(child - 1); }
    BOOL IsAccessibilityCompatible() override { return TRUE; }
    BOOL OnSetAccData(LONG child) override;
    HRESULT get_accParent(IDispatch** parent) override;
    HRESULT get_accChildCount(LONG* count) override;
    HRESULT get_accName(VARIANT child, BSTR* name) override;
    HRESULT get_accDescription(VARIANT child, BSTR* description) override;
    HRESULT get_accRole(VARIANT child, VARIANT* role) override;
    HRESULT get_accState(VARIANT child, VARIANT* state) override;
    HRESULT get_accFocus(VARIANT* child) override;
    HRESULT accSelect(LONG flags, VARIANT child) override;
    HRESULT accHitTest(LONG left, LONG top, VARIANT* child) override;
    HRESULT accDoDefaultAction(VARIANT child) override;

    // At most one of them is set, by the host that has made the page.
    CZavuToolBox* m_pToolBox = nullptr;
    CZavuToolBoxEx* m_pToolBoxEx = nullptr;

protected:
    void PostNcDestroy() override { delete this; }

    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT, CPoint) {}
    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    void OnCancelMode();
    void OnContextMenu(CWnd* window, CPoint screen);
    void OnSysColorChange();
    BOOL OnNeedTipText(UINT id, NMHDR* header, LRESULT* result);
    LRESULT OnUpdateToolTips(WPARAM types, LPARAM);
    DECLARE_MESSAGE_MAP()

private:
    BOOL PressTool(int index);
    CSize GetCellSize() const;
    int GetColumnCount() const;
    int GetTopOfRows() const;
    /// Who adds thousands of tools has them placed once: when they are painted or asked for.
    void PlaceTools() const;
    void OnToolsChanged();
    bool TranslateKey(WPARAM key);
    void ScrollIntoView(int index);

    std::vector<std::unique_ptr<CZavuToolBoxButton>> m_Tools;
    int m_nSelected = -1;
    int m_nHot = -1;  ///< while there is one, the page holds the capture
    int m_nMode = ModeList;
    CZavuToolBarImages m_Images;
    UINT m_nImagesId = 0;
    CSize m_sizeImage;
    int m_nScrollPosition = 0;  ///< in rows
    int m_nVertOffset = 0;
    mutable bool m_bPlaced = false;
    CToolTipCtrl* m_pToolTip = nullptr;
};
