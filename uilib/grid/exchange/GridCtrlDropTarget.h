#pragma once

#include "platform/app/transfer/OleDropTarget.h"
#include "uilib/grid/GridTypes.h"

/// Hands what is dragged over a grid to that grid.
class CZavuGridCtrlDropTarget : public COleDropTarget {
public:
    explicit CZavuGridCtrlDropTarget(CZavuGridCtrl& grid) : m_Grid(grid) {}

    DROPEFFECT OnDragEnter(CWnd* window, COleDataObject* data, DWORD keyState, CPoint point) override;
    DROPEFFECT OnDragOver(CWnd* window, COleDataObject* data, DWORD keyState, CPoint point) override;
    DROPEFFECT OnDropEx(CWnd* window, COleDataObject* data, DROPEFFECT effect, DROPEFFECT allowed,
                        CPoint point) override;
    void OnDragLeave(CWnd* window) override;
    DROPEFFECT OnDragScroll(CWnd* window, DWORD keyState, CPoint point) override;

private:
    CZavuGridCtrl& m_Grid;
};
