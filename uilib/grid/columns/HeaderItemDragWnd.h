#pragma once

#include "platform/app/core/Wnd.h"
#include "uilib/grid/GridTypes.h"

/// Shows a column under the pointer while it is dragged. It deletes itself after its window, also when that could not
/// be made.
class CZavuHeaderItemDragWnd : public CWnd {
    DECLARE_DYNAMIC(CZavuHeaderItemDragWnd)

public:
    using CWnd::Create;
    BOOL Create(CZavuGridCtrl* grid, int column);
    void Follow(CPoint screen, bool isOverTarget);

protected:
    void PostNcDestroy() override { delete this; }

    void OnPaint();
    BOOL OnSetCursor(CWnd* window, UINT hitCode, UINT message);
    DECLARE_MESSAGE_MAP()

private:
    CSize Measure() const;

    CZavuGridCtrl* m_pGrid = nullptr;
    int m_nColumn = -1;
    bool m_bOverTarget = true;
};
