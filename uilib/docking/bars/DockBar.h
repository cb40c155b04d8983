#pragma once

#include <memory>
#include <vector>

#include "uilib/docking/bars/ControlBar.h"
#include "uilib/docking/bars/DockBarRow.h"

/// The strip along one edge of a frame that holds toolbars in rows. It is as thick as its visible rows, and deletes
/// itself with its window.
class CZavuDockBar : public CZavuBaseControlBar {
    DECLARE_DYNCREATE(CZavuDockBar)

public:
    ~CZavuDockBar() override;

    /// The style's alignment chooses the edge and the control id; the rectangle is not used.
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, DWORD controlBarStyle = 0,
                        CCreateContext* context = nullptr);
    virtual BOOL CreateEx(DWORD exStyle, DWORD style, const RECT& rect, CWnd* parent, DWORD controlBarStyle = 0,
                          CCreateContext* context = nullptr);
    virtual UINT GetDockBarID() const { return m_nDockBarID; }

    BOOL CanAcceptBar(const CZavuBaseControlBar* bar) const override { return bar != nullptr; }
    BOOL IsResizable() const override { return FALSE; }
    BOOL AllowsInsertBefore() const override { return FALSE; }

    // ---- bars ----

    /// The bar is a child already. With `kDockByMouse` the rectangle is on the screen, else in client coordinates.
    virtual void DockControlBar(CZavuControlBar* bar, int method, const RECT* rect = nullptr);
    /// FALSE: `existing` is not here.
    virtual BOOL DockControlBarLeftOf(CZavuControlBar* bar, CZavuControlBar* existing);
    virtual void RemoveControlBar(CZavuControlBar* bar);
    /// One step of a drag: along the row, to another one, or off the dock bar. TRUE: the bar floats now.
    virtual BOOL MoveControlBar(CZavuControlBar* bar, CPoint screen, int dx, int dy);
    using CZavuBaseControlBar::ShowControlBar;
    virtual BOOL ShowControlBar(CZavuControlBar* bar, BOOL show, BOOL delay, BOOL activate);
    const CZavuDockBarRow::BarList& GetBars() const { return m_bars; }
    CZavuControlBar* FindBarByID(UINT id) const;
    virtual CZavuControlBar* ControlBarFromPoint(CPoint screen) const;
    virtual BOOL HasBarInDragMode() const;

    // ---- rows, from the top or from the left ----

    int GetRowCount() const { return static_cast<int>(m_rows.size()); }
    /// Null for an index that names no row.
    CZavuDockBarRow* GetRow(int index) const;
    /// 0 for a row that is not here.
    int GetRowIndex(const CZavuDockBarRow* row) const { return std::max(IndexOf(row), 0); }
    CZavuDockBarRow* FindRowByBar(const CZavuControlBar* bar) const;
    /// After `row`, or before it; from null, the first or the last.
    CZavuDockBarRow* GetNextVisibleRow(const CZavuDockBarRow* row, BOOL forward = TRUE) const;
    /// Without a row there, `beforeFirst` tells whether the point lies before all of them.
    CZavuDockBarRow* RowFromPoint(CPoint screen, bool& beforeFirst) const;
    CZavuDockBarRow* RowFromClientPoint(const CRect& rect) const;
    /// While a saved layout is applied: the row that had this index. Rows of bars that the layout does not know lie
    /// behind those that it tells of. Null for an index that cannot be.
    CZavuDockBarRow* GetRestoredRow(int index);

    /// Null `before` is the end. Null: it could not be made.
    CZavuDockBarRow* AddRow(CZavuDockBarRow* before, int thickness);
    BOOL RemoveRow(CZavuDockBarRow* row);
    void RemoveEmptyRows();
    /// Answers the change; a row is not made thinner than its bars.
    int ResizeRow(CZavuDockBarRow* row, int thickness, BOOL adjustLayout = TRUE);
    void ShowRow(CZavuDockBarRow* row, BOOL show, BOOL adjustLayout);
    /// Only visible neighbours.
    void SwapRows(CZavuDockBarRow* first, CZavuDockBarRow* second);

    // ---- layout ----

    CSize CalcFixedLayout(BOOL stretch, BOOL horizontal) override;
    /// The same for a window that is about to be this long.
    CSize CalcLayoutOfLength(int length);
    void RecalcLayout() override;
    /// The dock bar is about to get this client rectangle.
    virtual void RepositionRows(const CRect& client);
    virtual void UpdateFixedRects();
    virtual void AdjustSiteLayout();
    /// Grows away from the frame's edge.
    void ResizeDockBar(int delta, BOOL adjustLayout = TRUE);
    virtual BOOL PositionDockBar(const CWnd* insertAfter, const CRect& rect, UINT flags);

    std::optional<int> m_comingLength;  ///< of its rows, while its window has not followed a layout yet

protected:
    /// The caller owns the row.
    virtual CZavuDockBarRow* CreateRow(CZavuDockBar* dockBar, int offset, int thickness);
    // These move the rows that follow.
    virtual void OnInsertRow(CZavuDockBarRow* row);
    virtual void OnRemoveRow(CZavuDockBarRow* row, BOOL alsoWhenHidden = FALSE);
    virtual int OnResizeRow(CZavuDockBarRow* row, int delta);
    virtual void OnShowRow(CZavuDockBarRow* row, BOOL show);

    int ThicknessOf(CSize size) const { return IsHorizontal() ? size.cy : size.cx; }
    void PostNcDestroy() override;

    void OnPaint();
    BOOL OnEraseBkgnd(CDC* dc);
    void OnContextMenu(CWnd* window, CPoint screen);
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

    CZavuDockBarRow::BarList m_bars;

private:
    /// The row that a bar asks for; without one, a new row goes before `next`, or behind all.
    struct RowChoice {
        CZavuDockBarRow* row = nullptr;
        CZavuDockBarRow* next = nullptr;
    };

    int IndexOf(const CZavuDockBarRow* row) const;
    void OffsetRowsAfter(const CZavuDockBarRow* row, int delta);
    RowChoice ChooseRow(const CZavuControlBar* bar, int method, const CRect& rect) const;
    void MoveToOtherRow(CZavuControlBar* bar, CZavuDockBarRow* other);

    std::vector<std::shared_ptr<CZavuDockBarRow>> m_rows;
    UINT m_nDockBarID = 0;
    bool m_bOwnsItself = false;
};
