#pragma once

#include "uilib/grid/exchange/GridCtrlDropTarget.h"

/// The part of a grid that lets its selection be dragged, within it or to another window, and takes such drops. The
/// serialize manager makes and places the data.
class CZavuGridRowDrag {
public:
    // ---- as the source ----

    /// A press that may become a drag.
    virtual BOOL OnBeginDragRows(CPoint point);
    /// Runs it from that press, and returns after the drop.
    virtual BOOL DoDragDrop(CPoint point);
    /// TRUE: the owner runs the drag itself.
    virtual BOOL OnBeginDrag(CPoint point);
    virtual void OnEndDragRows();
    bool IsRowDragPending() const { return m_Drag.isPending; }
    bool IsRowDragRunning() const { return m_Drag.isRunning; }
    CPoint GetRowDragPoint() const { return m_Drag.pressed; }

    // ---- as the target ----

    virtual DROPEFFECT OnDragEnter(COleDataObject* data, DWORD keyState, CPoint point);
    virtual DROPEFFECT OnDragOver(COleDataObject* data, DWORD keyState, CPoint point);
    /// Finds the target and the effect. FALSE: nothing can be dropped there.
    virtual BOOL OnDragOverEffect(COleDataObject* data, DWORD keyState, CPoint point);
    virtual DROPEFFECT OnDragScroll(DWORD keyState, CPoint point);
    virtual void OnDragLeave();
    virtual BOOL OnDrop(COleDataObject* data, DROPEFFECT effect, CPoint point);
    virtual BOOL OnDropData(COleDataObject* data, DROPEFFECT effect, CPoint point);
    /// What was moved here from another grid of the program goes from there now.
    void ClearDragSource();

    // ---- where it would land: a line between rows, or a frame around items ----

    virtual void OnDrawDropMarker(CDC* dc);
    virtual void OnDrawDragFrame(CDC* dc);
    /// Hides the frame around items, not the line between rows.
    virtual void HideDropMarker();
    CRect GetDropMarkerRect() const { return m_rectLine | m_rectFrame; }

protected:
    explicit CZavuGridRowDrag(CZavuGridCtrl& grid) : m_Grid(grid), m_DropTarget(grid) {}
    ~CZavuGridRowDrag() = default;

    void RegisterDropTarget();

private:
    struct Drag {
        bool isPending = false;
        bool isRunning = false;
        bool isFromRowHeader = false;
        bool isCleared = false;  ///< what was moved away is gone already
        CPoint pressed;
        CZavuGridItemID source;  ///< null for a drag from elsewhere
        UINT moves = 0;          ///< of the grid's rows and columns before it
    };
    struct Target {
        CZavuGridItemID id;
        bool isAfter = false;
        DROPEFFECT wanted = DROPEFFECT_MOVE;  ///< to copy, while Ctrl is down
        bool operator==(const Target&) const = default;
    };

    void ClearMoved();
    /// False: rows came or went meanwhile, so that what is dragged lies elsewhere.
    bool IsSourceInPlace() const;
    Target FindTarget(CPoint point) const;
    CRect GetLineRect() const;
    CRect GetFrameRect() const;
    void ShowMarkers(bool show);
    void MoveMarker(CRect& marker, const CRect& place);

    CZavuGridCtrl& m_Grid;
    CZavuGridCtrlDropTarget m_DropTarget;
    Drag m_Drag;
    Target m_Target;
    DROPEFFECT m_Effect = DROPEFFECT_NONE;
    bool m_bDropping = false;
    CRect m_rectLine;
    CRect m_rectFrame;
};
