/*
 * A small popup that shows the dragged column beside the pointer. `Create` sizes it by where the
 * drag began, and it stays hidden until the first `Follow` moves and shows it. Painting makes the
 * same distinction: a column from the header is drawn by the grid's own header code, any other as
 * a raised label with its name.
 */
#include "uilib/grid/columns/HeaderItemDragWnd.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/columns/GridColumnChooser.h"
#include "uilib/grid/view/DrawingScopes.h"

IMPLEMENT_DYNAMIC(CZavuHeaderItemDragWnd, CWnd)

BEGIN_MESSAGE_MAP(CZavuHeaderItemDragWnd, CWnd)
ON_WM_PAINT()
ON_WM_SETCURSOR()
END_MESSAGE_MAP()

BOOL CZavuHeaderItemDragWnd::Create(CZavuGridCtrl* grid, int column) {
    // Both members must be set before `Measure`, which reads them.
    m_pGrid = grid;
    m_nColumn = column;
    const CRect rect(CPoint(0, 0), Measure());
    const LPCTSTR windowClass =
        AfxRegisterWndClass(CS_SAVEBITS, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_BTNFACE));
    // Disabled, so that it takes no mouse input from the drag, and mirrored when the grid is.
    return CreateEx(WS_EX_TOPMOST | WS_EX_TOOLWINDOW | (grid->GetExStyle() & WS_EX_LAYOUTRTL), windowClass, nullptr,
                    WS_POPUP | WS_DISABLED, rect, grid, 0);
}

CSize CZavuHeaderItemDragWnd::Measure() const {
    const CSize padding(GlobalData().Scale(20), GlobalData().Scale(10));
    CRect rect;
    // A header keeps its exact size, so that the picture matches what was picked up.
    if (m_pGrid->IsDraggedFromHeader()) {
        m_pGrid->GetColumnsInfo().GetColumnRect(m_nColumn, rect);
        return rect.Size();
    }
    CClientDC dc(m_pGrid);
    // The extent is right only with the font that `OnPaint` uses too.
    const CZavuObjectScope font(&dc, m_pGrid->GetTextFont());
    const CSize text(dc.GetTextExtent(m_pGrid->GetColumnName(m_nColumn)).cx, m_pGrid->GetDeviceTextHeight());
    if (!m_pGrid->IsDraggedFromChooser() || !m_pGrid->GetColumnChooser()) {
        return text + CSize(m_pGrid->OnDevice(CZavuGridHeaderPainting::kGroupItemPadding).cx, padding.cy);
    }
    m_pGrid->GetColumnChooser()->GetWindowRect(&rect);
    // As wide as the chooser without a scroll bar, but never narrower than the padded name. At
    // scale 1 a chooser of 200 with a bar of 17 gives 183 for a name of 90, and 200 for a name of
    // 180.
    return {std::max<int>(rect.Width() - ::GetSystemMetrics(SM_CXHSCROLL), text.cx + padding.cx), text.cy + padding.cy};
}

void CZavuHeaderItemDragWnd::Follow(CPoint screen, bool isOverTarget) {
    constexpr int kOverlap = 6;
    CRect rect;
    GetWindowRect(&rect);
    // Centred on the pointer, with the lower edge a little below it: at scale 1 a window of 100 by
    // 20 for the point 300, 200 goes to 250, 186. A null window here means the top of the Z order,
    // as `SWP_NOZORDER` is not given.
    SetWindowPos(nullptr, screen.x - rect.Width() / 2, screen.y - rect.Height() + GlobalData().Scale(kOverlap), 0, 0,
                 SWP_NOSIZE | SWP_NOACTIVATE | SWP_SHOWWINDOW);
    // Redraws only when the pointer enters or leaves a target, not on each move.
    if (std::exchange(m_bOverTarget, isOverTarget) != isOverTarget) {
        RedrawWindow();
    }
}

void CZavuHeaderItemDragWnd::OnPaint() {
    constexpr int kMargin = 5;
    const CZavuGlobalData& data = GlobalData();
    CPaintDC dc(this);
    CRect rect;
    GetClientRect(&rect);
    dc.FillSolidRect(&rect, data.clrBtnFace);
    const CZavuObjectScope font(&dc, m_pGrid->GetTextFont());
    dc.SetBkMode(TRANSPARENT);
    if (m_pGrid->IsDraggedFromHeader()) {
        CZavuGridColumnsInfo& columns = m_pGrid->GetColumnsInfo();
        // Keeps `DrawColumn` from drawing the filter button and from inverting the pressed header.
        // The flag belongs to the grid's columns, so it must be reset before the header itself is
        // painted again.
        const CZavuScopedValue dragged(columns.m_bDrawingDragged, true);
        dc.SetTextColor(data.clrBarText);
        columns.DrawColumn(&dc, m_nColumn, rect, CZavuGridItem::GetTextMargin());
        return;
    }
    dc.Draw3dRect(&rect, data.clrBtnHilite, data.clrBtnShadow);
    rect.DeflateRect(GlobalData().Scale(kMargin), 0);
    dc.SetTextColor(data.clrBtnText);
    dc.DrawText(m_pGrid->GetColumnName(m_nColumn), &rect,
                DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
}

BOOL CZavuHeaderItemDragWnd::OnSetCursor(CWnd* window, UINT hitCode, UINT message) {
    if (m_bOverTarget) {
        return CWnd::OnSetCursor(window, hitCode, message);
    }
    ::SetCursor(nullptr);
    return TRUE;
}
