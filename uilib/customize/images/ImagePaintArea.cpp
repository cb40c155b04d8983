/*
 * Shows a small bitmap as a grid of enlarged cells and turns mouse strokes into changes of its
 * pixels. Mouse points go through PixelAt to become pixels of the image, the tools write these
 * into the caller's bitmap, and OnChanged then repaints the control and tells the dialog. Lines,
 * rectangles and ellipses are kept as two pixels between press and release; DrawItem only previews
 * them, and FinishShape paints them for good. Until SetBitmap has supplied a bitmap, presses are
 * ignored.
 */
#include "uilib/customize/images/ImagePaintArea.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/graphics/images/Icons.h"
#include "platform/windows/input/Input.h"
#include "uilib/controls/pickers/colors/res/resource.h"
#include "uilib/customize/images/ImageEditDlg.h"
#include "uilib/customize/res/resource.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/ToolBarImages.h"
#include "uilib/foundation/images/BitmapContext.h"
#include "uilib/toolbars/Selected.h"

IMPLEMENT_DYNAMIC(CImagePaintArea, CButton)

BEGIN_MESSAGE_MAP(CImagePaintArea, CButton)
ON_WM_SIZE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONDBLCLK()
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONUP()
ON_WM_CANCELMODE()
ON_WM_SETCURSOR()
ON_WM_ERASEBKGND()
END_MESSAGE_MAP()

namespace {

constexpr COLORREF kGridColor = RGB(128, 128, 128);

/// In the order of the tools.
constexpr std::array kCursors = {IDC_ZAVU_DRAW_PENCIL,    IDC_ZAVU_DRAW_FILL,    IDC_ZAVU_DRAW_LINE,
                                 IDC_ZAVU_DRAW_RECTANGLE, IDC_ZAVU_DRAW_ELLIPSE, IDC_ZAVU_PIPETTE};

}  // namespace

void CImagePaintArea::PreSubclassWindow() {
    CButton::PreSubclassWindow();
    // OnSetCursor uses the tool's number as the index into m_cursors, so this table, the enum Tool
    // and kTools have to grow together.
    std::ranges::transform(kCursors, m_cursors.begin(),
                           [](int id) { return ::LoadCursor(ZavuModule(), MAKEINTRESOURCE(id)); });
}

// ---- pixels and places ----

void CImagePaintArea::SetBitmap(CBitmap* bitmap) {
    m_pBitmap = bitmap;
    // Without a bitmap the record stays zero, which gives an image of 0 x 0 and an empty grid.
    BITMAP record{};
    if (bitmap) {
        ::GetObject(*bitmap, sizeof record, &record);
    }
    m_sizeImage = CSize(record.bmWidth, record.bmHeight);
    UpdateCells();
}

// Whole division leaves a rest at the right and bottom: 160 usable units for 15 pixels give cells
// of 10 and 10 units unused. The inner max avoids a division by zero for an empty image, the outer
// one keeps cells at least 1 wide, since PixelAt divides by them.
void CImagePaintArea::UpdateCells() {
    CRect area;
    GetClientRect(&area);
    area.DeflateRect(1, 1);
    m_sizeCell = CSize(std::max<int>(1, area.Width() / std::max<int>(1, m_sizeImage.cx)),
                       std::max<int>(1, area.Height() / std::max<int>(1, m_sizeImage.cy)));
    Invalidate();
}

void CImagePaintArea::OnSize(UINT kind, int width, int height) {
    CButton::OnSize(kind, width, height);
    UpdateCells();
}

CRect CImagePaintArea::GetGrid() const {
    return {CPoint(1, 1), CSize(m_sizeCell.cx * m_sizeImage.cx, m_sizeCell.cy * m_sizeImage.cy)};
}

// With cells of 10, x = 35 gives (35 - 1) / 10 = pixel 3. Points outside are clamped to the
// nearest edge pixel, so a drag may leave the grid. The image must have at least one pixel, or the
// upper bound of clamp would lie below the lower.
CPoint CImagePaintArea::PixelAt(CPoint point) const {
    return {std::clamp<int>((point.x - 1) / m_sizeCell.cx, 0, m_sizeImage.cx - 1),
            std::clamp<int>((point.y - 1) / m_sizeCell.cy, 0, m_sizeImage.cy - 1)};
}

// The way back from PixelAt: pixel 3 with cells of 10 gives 3 * 10 + 1 + 5 = 36, which PixelAt
// turns into 3 again.
CPoint CImagePaintArea::MiddleOf(CPoint pixel) const {
    return {pixel.x * m_sizeCell.cx + 1 + m_sizeCell.cx / 2, pixel.y * m_sizeCell.cy + 1 + m_sizeCell.cy / 2};
}

COLORREF CImagePaintArea::GetStoredColor() const {
    return m_bMapStandardColors ? MapToSysColor(m_clrDraw) : m_clrDraw;
}

// ---- painting into the image ----

void CImagePaintArea::OnChanged() {
    Invalidate();
    // Paints at once instead of waiting for the queue to empty, so that the picture keeps up with
    // the mouse.
    UpdateWindow();
    if (m_pDialog) {
        m_pDialog->OnImageChanged();
    }
}

void CImagePaintArea::DrawPixel(CPoint point) {
    // The temporary context is gone at the end of this statement, before OnChanged makes DrawItem
    // open another one on the same bitmap.
    CZavuBitmapContext(*m_pBitmap).SetPixel(PixelAt(point), GetStoredColor());
    OnChanged();
}

// Serves both the bitmap, with pixels, and the preview, with client coordinates. Pen, brush and
// drawing mode are the caller's to select. The frame is normalized because the user may drag in
// any direction.
void CImagePaintArea::DrawShape(CDC& dc, CPoint start, CPoint end) const {
    if (m_nTool == line) {
        dc.MoveTo(start);
        dc.LineTo(end);
        return;
    }
    CRect frame(start, end);
    frame.NormalizeRect();
    m_nTool == rectangle ? dc.Rectangle(&frame) : dc.Ellipse(&frame);
}

void CImagePaintArea::FinishShape() {
    CZavuBitmapContext image(*m_pBitmap);
    // A click without a drag paints one pixel; LineTo from a point to itself would paint none.
    if (m_ptStart == m_ptEnd) {
        image.SetPixel(m_ptStart, GetStoredColor());
        return;
    }
    CPen pen(PS_SOLID, 1, GetStoredColor());
    const CZavuSelected outline(&image, pen);
    const CZavuSelected hollow(&image, ::GetStockObject(NULL_BRUSH));
    // A shape without any height or width is a line, too.
    if (m_nTool == line || m_ptStart.x == m_ptEnd.x || m_ptStart.y == m_ptEnd.y) {
        image.MoveTo(m_ptStart);
        image.LineTo(m_ptEnd);
        // LineTo stops short of its end point, so the last pixel is set separately.
        image.SetPixel(m_ptEnd, GetStoredColor());
        return;
    }
    // The far sides are part of the shape.
    CPoint start = m_ptStart;
    CPoint end = m_ptEnd;
    // Rectangle and Ellipse leave out the right and bottom edge, so the larger coordinate of each
    // axis grows by one. From (5, 2) to (1, 7) the points become (6, 2) and (1, 8), which covers
    // columns 1 to 5 and rows 2 to 7.
    ++(start.x > end.x ? start.x : end.x);
    ++(start.y > end.y ? start.y : end.y);
    DrawShape(image, start, end);
}

void CImagePaintArea::FillFrom(CPoint pixel) {
    CZavuBitmapContext image(*m_pBitmap);
    CBrush brush(GetStoredColor());
    const CZavuSelected selected(&image, brush);
    // Replaces the connected area that has the colour of the given pixel, and stops wherever
    // another colour begins.
    image.ExtFloodFill(pixel.x, pixel.y, image.GetPixel(pixel), FLOODFILLSURFACE);
}

// ---- the mouse ----

bool CImagePaintArea::IsOnPixels(CPoint point) const {
    // An empty image leaves nothing to hit here, so no press begins and PixelAt is not reached
    // with a size of zero.
    CRect inside = GetGrid();
    inside.DeflateRect(1, 1);
    return inside.PtInRect(point);
}

void CImagePaintArea::OnLButtonDown(UINT, CPoint point) {
    if (!m_pBitmap || !IsOnPixels(point)) {
        return;
    }
    // Moves and releases count only after this. Filling and picking do nothing yet; they wait for
    // the release.
    m_press.Begin(*this);
    if (m_nTool == pencil) {
        DrawPixel(point);
    } else if (IsDragging()) {
        m_ptStart = m_ptEnd = PixelAt(point);
        m_bHasShape = true;
    }
}

void CImagePaintArea::OnMouseMove(UINT, CPoint point) {
    if (!m_press) {
        return;
    }
    if (m_nTool == pencil) {
        DrawPixel(point);
    } else if (m_bHasShape) {
        // Only the preview changes here; the bitmap stays untouched until the button is released.
        m_ptEnd = PixelAt(point);
        Invalidate();
    }
}

void CImagePaintArea::OnLButtonUp(UINT, CPoint point) {
    if (!m_press) {
        return;
    }
    m_press.End();
    // Filling and picking need the release on the pixels too, so the user can move away to call
    // them off. A dragged shape is finished wherever the button is released.
    const bool isClick = IsOnPixels(point);
    if (m_nTool == pickColor) {
        if (m_pDialog && isClick) {
            const COLORREF color = CZavuBitmapContext(*m_pBitmap).GetPixel(PixelAt(point));
            // Converted as in DrawItem, so the dialog gets the colour the user sees. Picking
            // changes no pixel and therefore returns before OnChanged.
            m_pDialog->OnColorPicked(m_bMapStandardColors ? MapFromSysColor(color) : color);
        }
        return;
    }
    if (m_nTool == pencil) {
        DrawPixel(point);
    } else if (m_nTool == fill && isClick) {
        // The flag of the shape is cleared before OnChanged repaints; otherwise the preview would
        // be drawn over the finished shape.
        FillFrom(PixelAt(point));
    } else if (std::exchange(m_bHasShape, false)) {
        FinishShape();
    }
    OnChanged();
}

// A shape being dragged is dropped without a trace, as it is not in the bitmap yet. Pixels already
// painted with the pencil stay.
void CImagePaintArea::OnCancelMode() {
    m_press.End();
    m_bHasShape = false;
    Invalidate();
    CButton::OnCancelMode();
}

BOOL CImagePaintArea::OnSetCursor(CWnd* window, UINT hitCode, UINT message) {
    const CPoint point = CursorIn(*this);
    if (!IsOnPixels(point)) {
        return CButton::OnSetCursor(window, hitCode, message);
    }
    ::SetCursor(m_cursors[static_cast<std::size_t>(m_nTool)]);
    return TRUE;
}

// ---- drawing ----

void CImagePaintArea::DrawItem(LPDRAWITEMSTRUCT item) {
    CZavuMemDC memory(*CDC::FromHandle(item->hDC), this);
    CDC& dc = memory.GetDC();
    CZavuGlobalData& data = GlobalData();
    data.DrawParentBackground(this, &dc, nullptr);
    if (!m_pBitmap) {
        return;
    }
    const CRect grid = GetGrid();
    // This fill becomes the grid lines: each cell then leaves out its left and top unit, so a cell
    // of 10 shows 9 units of colour and 1 of line.
    dc.FillSolidRect(&grid, kGridColor);
    {
        const CZavuBitmapContext image(*m_pBitmap);
        for (int y = 0; y < m_sizeImage.cy; ++y) {
            for (int x = 0; x < m_sizeImage.cx; ++x) {
                const COLORREF color = image.GetPixel(x, y);
                CRect cell(CPoint(grid.left + x * m_sizeCell.cx, grid.top + y * m_sizeCell.cy), m_sizeCell);
                // The lines between the cells are left out where they would cover the image.
                if (m_sizeCell.cx > 2 && m_sizeCell.cy > 2) {
                    cell.DeflateRect(1, 1, 0, 0);
                }
                dc.FillSolidRect(&cell, m_bMapStandardColors ? MapFromSysColor(color) : color);
            }
        }
    }
    CRect frame = grid;
    // Only the right and bottom need another unit, since the cells' own lines already run along
    // the left and top.
    frame.InflateRect(0, 0, 1, 1);
    dc.Draw3dRect(&frame, data.clrBtnShadow, data.clrBtnLight);
    if (m_bHasShape && m_ptStart != m_ptEnd) {
        dc.IntersectClipRect(&grid);
        // As thick as a cell, to resemble the pixels to come. R2_NOT inverts what is below, so the
        // preview shows on different colours and the pen's own colour has no effect.
        CPen pen(PS_SOLID, std::min(m_sizeCell.cx, m_sizeCell.cy), data.clrBtnText);
        const CZavuSelected outline(&dc, pen);
        const CZavuSelected hollow(&dc, ::GetStockObject(NULL_BRUSH));
        const int former = dc.SetROP2(R2_NOT);
        DrawShape(dc, MiddleOf(m_ptStart), MiddleOf(m_ptEnd));
        dc.SetROP2(former);
    }
}
