#pragma once

#include <array>

#include "platform/app/controls/Button.h"
#include "platform/app/drawing/Dc.h"
#include "platform/windows/input/MousePress.h"

class CZavuImageEditDlg;

/// The pixels of a small bitmap, so large that the user can paint them one by one.
///
/// The colours of buttons are kept as such: what is painted in black, white or one of the two greys follows the
/// system's colours.
class CImagePaintArea : public CButton {
    DECLARE_DYNAMIC(CImagePaintArea)

public:
    enum Tool { pencil, fill, line, rectangle, ellipse, pickColor };

    explicit CImagePaintArea(CZavuImageEditDlg* dialog = nullptr) : m_pDialog(dialog) {}

    /// The bitmap stays the caller's, and changes with each stroke.
    void SetBitmap(CBitmap* bitmap);
    void SetColor(COLORREF color) { m_clrDraw = color; }
    void SetTool(int tool) { m_nTool = tool; }
    int GetTool() const { return m_nTool; }

    void PreSubclassWindow() override;
    void DrawItem(LPDRAWITEMSTRUCT item) override;

    BOOL m_bMapStandardColors = TRUE;  ///< off: all colours are kept as they are

protected:
    /// At a point of the client area.
    void DrawPixel(CPoint point);
    void OnSize(UINT kind, int width, int height);
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonDblClk(UINT keys, CPoint point) { OnLButtonDown(keys, point); }
    void OnMouseMove(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCancelMode();
    BOOL OnSetCursor(CWnd* window, UINT hitCode, UINT message);
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    DECLARE_MESSAGE_MAP()

private:
    static constexpr int kTools = 6;

    bool IsDragging() const { return m_nTool == line || m_nTool == rectangle || m_nTool == ellipse; }
    CRect GetGrid() const;
    bool IsOnPixels(CPoint point) const;
    void UpdateCells();
    CPoint PixelAt(CPoint point) const;
    CPoint MiddleOf(CPoint pixel) const;
    /// As it goes into the bitmap.
    COLORREF GetStoredColor() const;
    /// Draws the shape between two points, without filling it.
    void DrawShape(CDC& dc, CPoint start, CPoint end) const;
    void FinishShape();
    void FillFrom(CPoint pixel);
    void OnChanged();

    CZavuImageEditDlg* m_pDialog;
    CBitmap* m_pBitmap = nullptr;
    MousePress<int> m_press;
    CSize m_sizeImage;
    CSize m_sizeCell{1, 1};
    COLORREF m_clrDraw = RGB(0, 0, 0);
    int m_nTool = pencil;
    std::array<HCURSOR, kTools> m_cursors{};
    // Of the shape that is being dragged, in pixels of the image.
    CPoint m_ptStart;
    CPoint m_ptEnd;
    bool m_bHasShape = false;
};
