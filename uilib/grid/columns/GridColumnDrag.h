#pragma once

#include "platform/base/Geometry.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/grid/GridTypes.h"

class CZavuGridColumnChooser;

/// The part of a grid that lets columns be dragged between the header, the group-by box and the column chooser, which
/// lists the hidden ones.
class CZavuGridColumnDrag {
public:
    // ---- the chooser ----

    /// It gets the keyboard, which goes back to the grid when the user closes it.
    void ShowColumnChooser(BOOL show = TRUE, BOOL themed = FALSE);
    BOOL IsColumnChooserVisible() const;
    /// Null until it is first shown.
    CZavuGridColumnChooser* GetColumnChooser() const;
    /// The user has closed it; tells the owner.
    virtual void OnHideColumnChooser();

    struct ChooserState {
        CRect place;  ///< on the screen; empty until it was shown
        BOOL isVisible = FALSE;
        BOOL isThemed = FALSE;
    };
    /// A chooser that this calls visible appears with the next painting. It is on the screen only while the user sees
    /// the grid, and not another document in its place.
    ChooserState m_ChooserState;

    // ---- what a drop may do ----

    /// `from` is -1 for a hidden column.
    virtual BOOL CanMoveColumn(int to, int from) const;
    virtual BOOL CanRemoveColumnByDrag(int column) const;
    virtual BOOL CanDropColumnToChooser(int column) const;
    /// Whether a column that is dropped on the group-by box leaves the header.
    virtual BOOL IsHideGroupedColumn(int column) const;

    // ---- the drag; a press that does not move is a click ----

    virtual BOOL OnHeaderMouseDown(int column, CRect item, BOOL fromGroupByBox, BOOL fromChooser);
    virtual BOOL OnHeaderMouseMove(CPoint screen);
    /// Without `drop` the drag is cancelled.
    virtual BOOL OnHeaderMouseUp(CPoint point, BOOL drop);

    // ---- among the parts of the grid ----

    void SetHeaderPressPoint(CPoint point) { m_ptPressed = point; }
    /// -1: none.
    int GetDraggedColumn() const { return m_nColumn; }
    /// The column whose header looks pressed: one that is dragged by it; -1: none.
    int GetPressedHeaderColumn() const { return m_Source == Source::Header ? m_nColumn : -1; }
    bool IsDraggedFromHeader() const { return m_Source == Source::Header; }
    bool IsDraggedFromChooser() const { return m_Source == Source::Chooser; }
    bool IsOverColumnChooser(CPoint screen) const;
    void RefreshColumnChooser();
    void OnDraggedColumnInserted(int column) { m_nColumn += m_nColumn >= column; }

protected:
    explicit CZavuGridColumnDrag(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridColumnDrag() = default;

    void DestroyColumnWindows();
    /// Makes the chooser if it is missing, and shows or hides it with the grid.
    void UpdateColumnChooser();

private:
    enum class Source { Header, GroupByBox, Chooser };
    /// What a drop at the pointer would do.
    struct Prospect {
        bool isOverTarget = false;
        bool isRefused = false;
        bool hasArrows = false;
        CPoint arrows;
    };

    bool MayDragColumns() const;
    bool IsGridSeen() const;
    void CreateColumnChooser();
    bool ChangesGroups(int column, int position) const;
    Prospect LookAtHeader(CPoint point) const;
    Prospect LookAtGroupByBox(CPoint point) const;
    void ShowArrows(const Prospect& prospect);
    bool ClickIfOn(int column, CPoint point);
    void ClickColumn(int column);
    void TakeAway(int column);
    BOOL DropOnGroupByBox(int column, int position, bool wasDragged);
    BOOL DropOnHeader(int column, CPoint point);

    CZavuGridCtrl& m_Grid;
    int m_nColumn = -1;
    Source m_Source = Source::Header;
    CPoint m_ptPressed;
    // These delete themselves with their windows.
    CZavuWeakPtr<CWnd> m_DragWindow;
    CZavuWeakPtr<CWnd> m_DropWindow;
    CZavuWeakPtr<CWnd> m_Chooser;
};
