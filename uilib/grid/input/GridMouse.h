#pragma once

#include "platform/base/Geometry.h"
#include "uilib/grid/GridTypes.h"

/// The part of a grid that answers the mouse. A press on an item becomes a click if the button comes up soon, and a
/// selection if the mouse moves first.
class CZavuGridMouse {
public:
    /// A column is dragged or resized, or a selection is dragged open: keys and scrolling wait meanwhile.
    bool IsBusy() const;

    // ---- presses on the headers ----

    virtual void OnClickHeader(int column, CPoint point, GridHeaderArea area);
    virtual void OnClickSelectAllArea();
    virtual void OnClickRowHeader(CZavuGridRow* row, CPoint point, CRect cell);
    virtual void SelectRowFromRowHeader(CZavuGridRow* row, CPoint point, CRect cell);
    virtual void OnRowHeaderItemClick(CZavuGridRow* row, CRect cell);
    virtual void OnRowHeaderDoubleClick(CZavuGridRow* row, CPoint point, CRect cell);
    /// Tells the owner.
    virtual void OnColumnClick(int column);
    virtual void OnColumnEdgeDblClick(int column);

    // ---- dragging a selection open, from an item or a header ----

    virtual BOOL OnRowHeaderMouseDown();
    virtual BOOL OnRowHeaderMouseMove(CPoint point);
    virtual void OnRowHeaderMouseUp();
    /// Opens the item's editor if that is due, or hands it or the item's button the click. TRUE: they took it.
    BOOL DoItemClick(CZavuGridItem* item, UINT message, CPoint point, BOOL clickedAnother, BOOL inButton);

    // ---- resizing a column ----

    virtual BOOL CanResizeColumnsInRowsArea() const { return TRUE; }
    /// Of which column a press there changes the width; -1: of none.
    int FindColumnEdge(CPoint point) const;
    /// Follows the mouse with the column or with a line; below 0 ends that.
    virtual void TrackColumnResize(int x);

    /// Ends a drag or a resize of a column without applying it.
    void CancelHeaderTracking();
    void OnResizedColumnInserted(int column) { m_nResizedColumn += m_nResizedColumn >= column; }
    /// How a press changes the selection: as the keys say that are held with it.
    DWORD GetClickFlags() const;

protected:
    explicit CZavuGridMouse(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridMouse() = default;

    static constexpr UINT_PTR kClickTimer = 1;

    void HandleLeftPress(CPoint point);
    void HandleLeftRelease(CPoint point);
    void HandleDoubleClick(CPoint point);
    void HandleRightPress(CPoint point);
    void HandleMove(CPoint point);
    void HandleLeave();
    /// False: the usual cursor will do.
    bool ShowCursorFor(CPoint point);
    void DropPendingClick();
    void CancelTracking();

private:
    enum class Origin { Items, ColumnHeader, RowHeader };
    struct PendingClick {
        bool isPending = false;
        CPoint point;
        bool clickedAnother = false;
        bool hasLeft = false;  ///< the mouse has moved away from the point
    };

    void SelectDeferred(CZavuGridItemID id, DWORD flags);
    void PressInRows(CPoint point);
    void StartSelecting(PendingClick click, Origin origin);
    void ClickCurrentItem(CPoint pressed, CPoint released, bool clickedAnother);
    void FinishSelecting(CPoint point);
    void ReleaseWithoutDragging(CPoint point);
    int GetResizedWidth(int x) const;
    void MoveLine(CRect& line, int x);
    void EndResize();
    /// The width that the column had before it followed the mouse.
    void RestoreWidth();
    void SetHot(int column, int button);

    CZavuGridCtrl& m_Grid;
    bool m_bSelecting = false;
    Origin m_Origin = Origin::Items;
    PendingClick m_Click;
    int m_nResizedColumn = -1;
    int m_nResizeX = -1;
    int m_nResizeScrollPos = 0;  ///< the grid's when the resize began
    int m_nFormerWidth = 0;
    bool m_bFormerWidthExplicit = false;
    CRect m_rectTrackLine;
    CRect m_rectEdgeLine;
    bool m_bWatchingLeave = false;
};
