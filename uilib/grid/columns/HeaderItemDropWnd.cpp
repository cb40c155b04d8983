/*
 * Marks the place where a dragged column would land with two red arrows, one above the header and
 * one below, pointing at each other. It is a single window, cut to the arrows by a region in
 * `Create`; `MoveTo` then places and shows it.
 */
#include "uilib/grid/columns/HeaderItemDropWnd.h"

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/GlobalData.h"

namespace {

// At scale 1. The points in `Create` are drawn for this size and do not follow a change of it.
constexpr int kArrowSize = 9;
constexpr COLORREF kArrowColor = RGB(255, 0, 0);

}  // namespace

IMPLEMENT_DYNAMIC(CZavuHeaderItemDropWnd, CWnd)

BEGIN_MESSAGE_MAP(CZavuHeaderItemDropWnd, CWnd)
ON_WM_ERASEBKGND()
END_MESSAGE_MAP()

BOOL CZavuHeaderItemDropWnd::Create(int headerHeight, CWnd* owner) {
    const int size = GlobalData().Scale(kArrowSize);
    // A header of 20 gives 38 at scale 1, with tips at 9 and 28.
    const int bottom = headerHeight + 2 * size;
    const LPCTSTR windowClass =
        AfxRegisterWndClass(CS_SAVEBITS, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_BTNFACE));
    if (!CreateEx(WS_EX_TOOLWINDOW, windowClass, nullptr, WS_POPUP | WS_DISABLED, CRect(0, 0, size, bottom), owner,
                  0)) {
        return FALSE;
    }
    POINT upper[] = {{3, 0}, {3, 4}, {0, 4}, {5, 9}, {5, 8}, {9, 4}, {6, 4}, {6, 0}};
    POINT lower[] = {{3, 0}, {3, -4}, {-1, -4}, {5, -10}, {5, -9}, {9, -4}, {6, -4}, {6, 0}};
    for (POINT& point : upper) {
        point = {GlobalData().Scale(point.x), GlobalData().Scale(point.y)};
    }
    for (POINT& point : lower) {
        // The lower arrow's heights count upwards from the bottom edge, hence the negative
        // numbers.
        point = {GlobalData().Scale(point.x), bottom + GlobalData().Scale(point.y)};
    }
    CRgn shape;
    CRgn second;
    shape.CreatePolygonRgn(upper, static_cast<int>(std::size(upper)), ALTERNATE);
    second.CreatePolygonRgn(lower, static_cast<int>(std::size(lower)), ALTERNATE);
    shape.CombineRgn(&shape, &second, RGN_OR);
    // The system owns the region from here on, so it is detached lest `shape` delete it.
    SetWindowRgn(static_cast<HRGN>(shape.Detach()), FALSE);
    return TRUE;
}

void CZavuHeaderItemDropWnd::MoveTo(CPoint screen) {
    CRect client;
    GetClientRect(&client);
    // The point is the middle of the header's height, which leaves an arrow at either side.
    SetWindowPos(nullptr, screen.x - client.Width() / 2, screen.y - client.Height() / 2, 0, 0,
                 SWP_NOSIZE | SWP_NOACTIVATE | SWP_SHOWWINDOW);
}

BOOL CZavuHeaderItemDropWnd::OnEraseBkgnd(CDC* dc) {
    CRect client;
    GetClientRect(&client);
    // Fills everything; the region lets only the arrows show.
    dc->FillSolidRect(&client, kArrowColor);
    return TRUE;
}
