#pragma once

#include <span>

#include "uilib/grid/columns/GridColumnsInfo.h"

/// The part of a grid that knows where each row and item lies.
///
/// The shown rows stand in one list, each with its offset from the top of the first. That list is made when rows,
/// filters or heights change; rectangles are derived from it on demand. So painting, hit tests and scrolling cost the
/// same for any number of rows.
class CZavuGridGeometry {
public:
    /// Orders the rows if that is pending, measures them, and tells those on the screen where they are.
    virtual void ReposRows();
    /// Tells the rows on the screen that they have moved.
    virtual void OnScroll(int dx, int dy);
    /// Moves the rectangle's bottom to where all rows end, counted from its top.
    virtual void CalcRowsAreaHeight(CRect& rect);
    /// By how much rows without sub-rows are taller than one line, all together.
    int GetExtraLinesHeight() const;

    /// Without `anywhere` only in the rows area.
    CZavuGridRow* HitTestRow(CPoint point, CZavuGridItemID& id, CZavuGridItem*& item, GridRowArea* area = nullptr,
                             BOOL anywhere = FALSE);
    /// `cell` becomes the row's part of the row header.
    virtual CZavuGridRow* HitTestRowHeader(CPoint point, CRect* cell = nullptr);

    // ---- counting; the arguments are ids, and "between" leaves the later one out ----

    /// Neither filtered out nor, unless the tree is shown flat, under a collapsed row.
    BOOL IsRowShown(const CZavuGridRow* row) const;
    /// Without `recount`, hidden rows count too: that is the number of ids.
    int CountShownRows(BOOL recount = FALSE) const;
    int CountShownRowsBetween(int first, int second, BOOL recount = FALSE) const;
    int CountGroupRows(BOOL shownOnly = FALSE) const;
    int CountGroupRowsBetween(int first, int second, BOOL shownOnly = FALSE) const;
    /// The rows from `start` on that end within the rows area.
    int CountPageRows(int& first, int& last, int start = 0) const;
    /// The `count`th shown row from `id` on, that one included; the last one met when there are fewer.
    int StepShownRows(int id, int count, BOOL forward) const;

    // ---- offsets from the top of the first row, and ids ----

    LONGLONG GetRowsHeight() const;
    LONGLONG ToRowsOffset(int y) const;
    LONGLONG GetRowTop(int id) const;
    /// Its top, for a row that is not shown.
    LONGLONG GetRowBottom(int id) const;
    /// -1 above and below the rows.
    int FindShownRowAt(LONGLONG offset) const;
    /// The shown row above or below; -1 at the end.
    int GetNextShownRow(int id, bool forward) const;
    /// -1 when there is none.
    int GetFirstVisibleRow() const { return FindShownRowAt(std::max<LONGLONG>(0, ToRowsOffset(ListTop() - 1))); }

    // ---- rectangles, on the device ----

    CRect GetRowRectAt(LONGLONG top, LONGLONG height) const;
    /// A column's whole share of a row.
    CRect GetColumnRectIn(const CRect& row, int column) const;
    CRect GetItemRectIn(const CRect& rowRect, const CZavuGridRow& row, int column) const;
    /// Where the row's indent begins, and how wide it is.
    int GetTreeLeft(const CZavuGridRow& row) const;
    int GetTreeIndent(const CZavuGridRow& row) const;
    /// What lies between the indent and the row's items: the usual offset of levels, or else its expand box.
    int GetBoxRoom(const CZavuGridRow& row) const;
    /// Left of it, a column is covered by the frozen ones.
    int GetColumnClipLeft(int column) const;
    bool IsUnderFrozenColumns(int column, int x) const;

    // ---- among the parts of the grid ----

    void InvalidateRowPlaces(bool refilter);
    /// Of rows that are being selected, those that a filter hides come into view. They stay until they are no longer
    /// selected, or another filter is chosen.
    void KeepInSight(std::span<CZavuGridRow* const> rows);
    void ForgetKeptRows();
    /// The same for the row that has become the current one, if it still is by the next layout: a program may only go
    /// through its rows.
    void BringIntoSight(const CZavuGridRow& row);
    void ShowAwaitedRow();
    void MeasureRows();
    bool IsMeasuringRows() const { return m_bMeasuring; }
    /// Rows go, or change their order.
    void ForgetShownRows();
    void ForgetRowOnScreen(const CZavuGridRow* row);
    /// Where the row was when `TellRowsOnScreen` last told it; empty if it was off the screen.
    CRect GetFormerRowRect(const CZavuGridRow& row) const;
    CRect GetFormerItemRect(const CRect& formerRow, const CZavuGridRow& row, int column) const;

protected:
    explicit CZavuGridGeometry(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridGeometry() = default;

private:
    using Span = CZavuGridColumnsInfo::Span;
    struct RowOnScreen {
        CZavuGridRow* row;
        CRect rect;
    };

    int ListTop() const;
    const CZavuGridRowList& GetShownRows() const;
    CRect GetItemRectIn(const CRect& rowRect, const CZavuGridRow& row, Span span, int scrollX) const;
    CRect GetSpanRectIn(const CRect& row, Span span, int scrollX) const;
    template <class Test>
    int CountBetween(int first, int second, Test test) const;
    template <class Tell>
    void TellRowsOnScreen(Tell tell);

    CZavuGridCtrl& m_Grid;
    mutable CZavuGridRowList m_Shown;
    mutable bool m_bShownKnown = true;
    LONGLONG m_nRowsHeight = 0;
    bool m_bMeasured = false;
    bool m_bFiltered = false;
    bool m_bMeasuring = false;
    bool m_bAwaiting = false;  ///< the current row isn't shown yet

    std::vector<RowOnScreen> m_OnScreen;
    std::vector<Span> m_FormerSpans;
    int m_nFormerScrollX = 0;
};
