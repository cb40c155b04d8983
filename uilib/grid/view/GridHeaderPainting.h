#pragma once

#include "platform/base/text/String.h"
#include "uilib/foundation/ToolBarImages.h"
#include "uilib/grid/GridTypes.h"

/// One cell of a header that is being drawn.
struct CZavuGridHeaderParams {
    enum Kind { ColumnHeader = 1, RowHeader, SelectAllArea };
    enum State { Normal = 1, Hot, Pressed };

    Kind m_nKind = ColumnHeader;
    State m_nState = Normal;
    BOOL m_bSelected = FALSE;
    CRect m_rect;
    CRect m_rectOuterBorders;  ///< by these the cell grows, so that neighbours share their lines
    CRect m_rectInnerBorders;
    int m_nColumn = -1;
    CZavuGridRow* m_pRow = nullptr;
    BOOL m_bLookAnswer = FALSE;  ///< what the look said when it framed a column's header
};

/// The part of a grid that paints what lies around its rows: headers, group-by box and filter bar.
class CZavuGridHeaderPainting {
public:
    // The items of the group-by box stand as a staircase.
    static constexpr CSize kGroupBoxInset{9, 7};
    static constexpr CSize kGroupItemStep{4, 10};
    static constexpr CSize kGroupItemPadding{52, 3};
    /// A distance between or in the entries of that box, on the screen or on paper.
    CSize OnDevice(CSize distance) const;
    /// What a square loses at its top and bottom to hold an equilateral triangle.
    static int GetArrowInset(int size) { return static_cast<int>(size * 0.134); }

    // ---- the column header ----

    virtual void OnDrawHeader(CDC* dc);
    virtual void OnFillHeaderBackground(CDC* dc, CRect rect);
    /// Ground and frame; the column set draws what stands in it.
    virtual void OnDrawHeaderItem(CDC* dc, CRect rect, int column);
    virtual void OnDrawSortArrow(CDC* dc, CRect rect, BOOL ascending);
    /// The filter button.
    virtual void OnDrawHeaderItemImage(CDC* dc, CRect rect, int column, BOOL sortable);
    /// The button's picture: 0 unsorted, 1 ascending, 2 descending; -1 when there is no such picture.
    virtual int GetColumnSortState(int column, BOOL sortable) const;
    /// Empty unless the column has a filter button.
    virtual CRect GetHeaderItemFilterButtonRect(CRect item, int column) const;
    /// CLR_NONE unless the grid has its own.
    COLORREF GetHeaderTextColor(BOOL selected) const;

    // ---- the row header and the corner ----

    virtual void OnFillRowHeaderBackground(CDC* dc, CRect rect);
    virtual void OnDrawRowHeader(CDC* dc, CZavuGridRow* row);
    virtual void OnDrawLineNumber(CDC* dc, CZavuGridRow* row, CRect rect, BOOL selected, BOOL pressed);
    CString GetLineNumber(const CZavuGridRow& row) const;
    virtual void OnDrawSelectAllArea(CDC* dc);

    // ---- cells of all three kinds ----

    virtual void GetHeaderItemButtonRects(CRect& outer, CRect& inner, const CZavuGridHeaderParams& cell) const;
    virtual void OnFillHeaderItemBackground(CDC* dc, CZavuGridHeaderParams& cell);
    virtual void OnDrawHeaderItemBorder(CDC* dc, CZavuGridHeaderParams& cell);
    /// For derived grids that draw a column's header themselves: its name, aligned and cut.
    virtual void OnDrawHeaderItemContent(CDC* dc, const CZavuGridHeaderParams& cell);
    virtual void OnPrintHeaderItemContent(CDC* dc, const CZavuGridHeaderParams& cell);

    // ---- the group-by box and the filter bar ----

    virtual void OnDrawGroupByBox(CDC* dc, CRect rect);
    /// Answers the item's column, -1 when there is none. `dc` has the grid's font.
    int GetGroupByBoxItemRect(int index, CRect& rect, CDC* dc) const;
    /// Answers the column, -1 when the point is on no item.
    virtual int HitTestGroupByBox(CPoint point, CRect* rect = nullptr);
    /// Answers where in the list of groups a column would go, -1 outside the box; `place` is where to mark it.
    virtual int HitTestGroupByBoxInsertPos(CPoint point, CPoint* place = nullptr);
    virtual void OnDrawFilterBar(CDC* dc);

protected:
    explicit CZavuGridHeaderPainting(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridHeaderPainting() = default;

private:
    const CZavuToolBarImages& GetFilterButtonImages() const;
    void DrawCell(CDC* dc, CZavuGridHeaderParams cell);
    std::vector<CRect> GetGroupItemRects(CDC* dc, const CRect& box) const;
    std::vector<CRect> GetGroupItemRects() const;
    void DrawGroupByHint(CDC* dc, CRect rect) const;

    CZavuGridCtrl& m_Grid;
    // Loaded when they are first needed.
    mutable CZavuToolBarImages m_FilterButtonImages;
    CZavuToolBarImages m_FilterBarImages;
};
