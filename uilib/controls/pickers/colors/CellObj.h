#pragma once

#include <array>
#include <memory>
#include <vector>

#include "platform/app/drawing/Dc.h"

/// One hexagon of the colour picker, standing on a corner.
class CZavuCellObj : public CObject {
public:
    /// Channels within `tolerance` of 0, 128, 192 or 255 become that.
    CZavuCellObj(COLORREF color, CPoint center, int size, int tolerance);

    /// The 127 colours around white, and the 17 from white to black, as they fill an area.
    static std::vector<std::unique_ptr<CZavuCellObj>> CreateHexagon(CRect area);
    static std::vector<std::unique_ptr<CZavuCellObj>> CreateGreyCells(const CRect& area);

    static BYTE SnapChannel(BYTE value, int tolerance);
    static std::array<POINT, 6> MakeHexagon(CPoint center, int size);

    COLORREF GetColor() const { return m_color; }
    CPoint GetCenter() const { return m_center; }
    int GetSize() const { return m_nSize; }
    BOOL HitTest(CPoint point) const;

    void Draw(CDC* dc) const;
    void DrawSelection(CDC* dc, bool isFocused) const;

private:
    COLORREF m_color;
    CPoint m_center;
    int m_nSize;
};
