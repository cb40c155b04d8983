#pragma once

#include <functional>
#include <optional>

#include "platform/base/Geometry.h"
#include "uilib/grid/GridTypes.h"
#include "uilib/grid/selection/GridMarks.h"

/// The part of a grid that keeps what is selected: a list of ranges, the current item, at which the last range is
/// anchored, and the item where that range ends.
///
/// Rows and items carry no marks of it. They ask, so that selecting a million rows costs as little as one.
class CZavuGridSelection {
public:
    // ---- changing it; the owner hears of every change ----

    /// `flags`: `GridSelect` bits. FALSE: nothing was done.
    virtual BOOL SetCurSel(CZavuGridItemID id, DWORD flags = GridSelect::Replace | GridSelect::ByKeyboard,
                           BOOL redraw = TRUE);
    /// The row as a whole: F2 and typing edit nothing then. Null selects nothing.
    void SetCurSelRow(CZavuGridRow* row, BOOL redraw = TRUE);
    BOOL SelectRow(int row, BOOL redraw = TRUE);
    BOOL SelectColumn(int column, BOOL redraw = TRUE);
    BOOL SelectAll(BOOL redraw = TRUE);
    void ClearSelection(BOOL redraw = FALSE) { SetCurSel({}, GridSelect::None, redraw); }
    /// In a grid that selects one whole row at a time: `row` is the current one now, and `former` was it before.
    virtual void OnSelChanging(CZavuGridRow* row, CZavuGridRow* former);
    // Before and after a range is marked or cleared; they tell the owner.
    virtual void OnBeginDragSelection(const CZavuGridRange& range, BOOL select);
    virtual void OnEndDragSelection(const CZavuGridRange& range, BOOL select);

    // ---- the current item; in a merged range, its main item ----

    CZavuGridItemID GetCurSelItemID() const { return m_idCurrent; }
    CZavuGridItemID GetCurSelItemID(CZavuGridItemID& id) const { return id = m_idCurrent; }
    CZavuGridItemID GetLastSelItemID() const { return m_idEnd; }
    CZavuGridRow* GetCurSel() const;
    /// In virtual mode `row`, when given, stands in for the current one.
    CZavuGridItem* GetCurSelItem(CZavuGridRow* row = nullptr) const;
    /// The same without fetching a virtual row.
    CZavuGridRow* GetKnownCurrentRow() const;
    CZavuGridItem* GetKnownCurrentItem() const;
    bool IsCurrentRow(const CZavuGridRow* row) const;
    /// With the first or last item in the place of "all".
    CZavuGridItemID Resolve(CZavuGridItemID id, bool isEnd) const;

    // ---- the ranges ----

    int GetSelectionCount() const { return static_cast<int>(m_Ranges.size()); }
    BOOL GetSelection(int index, CZavuGridRange& range) const;
    const std::vector<CZavuGridRange>& GetSelectedRanges() const { return m_Ranges; }
    BOOL IsItemSelected(CZavuGridItemID id) const;
    BOOL IsRowSelected(int row, BOOL wholeRow = FALSE) const;
    BOOL IsColumnSelected(int column, BOOL wholeColumn = FALSE) const;
    BOOL IsAllSelected() const;
    BOOL IsValidItemID(CZavuGridItemID id) const;
    /// Makes the ranges whole rows that do not overlap, from the top down. FALSE unless the grid selects and transfers
    /// whole rows.
    BOOL NormalizeSelectedRows();

    // The steps of `SetCurSel`; the last four arguments are the edges of the grid.
    BOOL AddOrExtendRange(CZavuGridItemID id, DWORD flags, BOOL newRange, BOOL redraw, int firstColumn, int firstRow,
                          int lastColumn, int lastRow);
    BOOL RemoveItemFromSelection(CZavuGridItemID id, DWORD flags, BOOL redraw, int firstColumn, int firstRow,
                                 int lastColumn, int lastRow);

    // ---- what looks selected: the ranges, unless these change it until the next `SetCurSel` ----

    void SelectRange(const CZavuGridRange& range, BOOL select = TRUE, BOOL redraw = TRUE);
    void SelectRowItems(CZavuGridRow* row, const CZavuGridRange& range, BOOL select = TRUE, BOOL redraw = TRUE);
    bool IsItemMarked(int row, int column) const;
    bool IsRowMarked(int row) const;
    virtual BOOL HasMarkedRanges() const { return !m_Marks.IsEmpty(); }

    // ---- the frame around a single range ----

    virtual BOOL IsSelectionFrameEnabled() const;
    /// Empty when there is none.
    virtual CRect CalcSelectAllRect();
    virtual BOOL HitTestSelectionBorder(CPoint point);

    // ---- among the parts of the grid ----

    /// Without telling anybody.
    void ResetSelection();
    /// The rows go, come anew or change places. Where the user is among them is still to be found.
    void ClearForNewRows();
    // It follows the rows and columns that it covers. The ids are places among the display rows.
    void OnRowsInserted(int id, int count);
    /// Rising ids, before the rows go. FALSE: the current item goes with them, so the selection is to be cleared.
    BOOL OnRowsRemoving(const std::vector<int>& ids);
    void OnSelectedColumnInserted(int column);
    /// Of rows strewn about in more ranges than these, only the current one stays selected: the owner would hear of all
    /// of them with each change.
    static constexpr std::size_t kMostPieces = 1000;
    /// Before the rows get another order. The answer is to be called afterwards.
    std::function<void()> FollowRows();
    /// The owner hears once of all moves since the last call.
    void TellOfMovedSelection();
    /// Columns may have been moved or hidden.
    void FollowColumnOrder();
    /// Of merged cells, the main item stands for all. It stays the current one when they come apart; if its column is
    /// hidden, the first one that is shown does.
    void GoToMainItem();
    void InvalidateSelection();

protected:
    explicit CZavuGridSelection(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridSelection() = default;

private:
    struct Former;

    bool LeaveEditFor(CZavuGridItemID& id);
    void ShowChange(const Former& former, BOOL redraw);
    bool ChangeRanges(CZavuGridItemID id, DWORD flags, BOOL redraw);
    void UnmarkRanges(BOOL redraw);
    void MarkRanges(BOOL redraw);
    void ForgetMarks();
    void RemakeMarks();
    /// Ranges over these rows, as few as there can be.
    void AddRangesOver(const CZavuGridRange& columns, std::vector<int> ids);
    /// Ranges over the columns that the range covered while they had these places; -1: hidden.
    void FollowColumns(const CZavuGridRange& range, const std::vector<int>& places);
    void Mark(CZavuGridRange range, BOOL select);
    CZavuGridItem* GetCurrentItemOf(const CZavuGridRow* row) const;
    CZavuGridRow* GetMainRow(CZavuGridRow* row) const;
    void TellRowsOfChange(CZavuGridRow* former, BOOL redraw);

    CZavuGridCtrl& m_Grid;
    CZavuGridItemID m_idCurrent;
    CZavuGridItemID m_idEnd;
    CZavuGridRow* m_pCurrentRow = nullptr;  ///< null in virtual mode
    std::vector<CZavuGridRange> m_Ranges;
    std::optional<CZavuGridRange> m_BegunAgain;  ///< was selected before the last press on it, which may become a drag
    CZavuGridMarks m_Marks;
    std::vector<CZavuGridRange> m_Marked;  ///< those that `m_Marks` were made from; empty when they tell anything else
    std::vector<int> m_MarkedOrder;        ///< the columns that their positions stand for
    bool m_bMoved = false;
    bool m_bClearingForNewRows = false;
    unsigned m_nChanges = 0;
};
