/*
 * Builds, draws and hit-tests the hexagonal cells of a colour picker. Two factories lay out a
 * honeycomb of hues around white and a double row of greys between a large white and a large black
 * cell. Both fix colour, centre and size when a cell is made, and nothing changes them later.
 * Drawing, hit testing and the selection frame derive their outline from the same corner
 * calculation, so they agree on the shape.
 */
#include "uilib/controls/pickers/colors/CellObj.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "uilib/foundation/DrawManager.h"

namespace {

constexpr double kTan30 = 0.5773502588272095;
constexpr COLORREF kCenterColor = RGB(255, 255, 255);

void MakeRegion(CRgn& region, CPoint center, int size) {
    auto corners = CZavuCellObj::MakeHexagon(center, size);
    region.CreatePolygonRgn(corners.data(), static_cast<int>(corners.size()), ALTERNATE);
}

/// In whole degrees, clockwise from the right.
int GetAngle(CSize from) {
    // With y growing downwards, points above the centre give negative angles: straight up is -90,
    // straight left -180.
    if (from.cy == 0) {
        return from.cx < 0 ? -180 : 0;
    }
    return static_cast<int>(std::atan2(from.cy, from.cx) * 180 / std::numbers::pi);
}

}  // namespace

CZavuCellObj::CZavuCellObj(COLORREF color, CPoint center, int size, int tolerance)
    : m_color(RGB(SnapChannel(GetRValue(color), tolerance), SnapChannel(GetGValue(color), tolerance),
                  SnapChannel(GetBValue(color), tolerance))),
      m_center(center),
      m_nSize(size) {}

BYTE CZavuCellObj::SnapChannel(BYTE value, int tolerance) {
    // The first match wins and the tolerance itself is excluded: with 16, 113 becomes 128 but 112
    // stays. A tolerance of 0 changes nothing.
    for (const int usual : {0, 255, 128, 192}) {
        if (std::abs(value - usual) < tolerance) {
            return static_cast<BYTE>(usual);
        }
    }
    return value;
}

std::array<POINT, 6> CZavuCellObj::MakeHexagon(CPoint center, int size) {
    const auto [x, y] = static_cast<POINT>(center);
    const int half = size / 2;
    // Half the length of an upright side. Size 20 gives half = 10 and side = 11 / 2 = 5, so the
    // corners lie at y - 10, y - 5, y + 5 and y + 10.
    const int side = static_cast<int>(size * kTan30) / 2;
    return {{{x - half, y - side},
             {x, y - half},
             {x + half, y - side},
             {x + half, y + side},
             {x, y + half},
             {x - half, y + side}}};
}

std::vector<std::unique_ptr<CZavuCellObj>> CZavuCellObj::CreateHexagon(CRect area) {
    constexpr int kRings = 6;
    constexpr int kTolerance = 16;
    constexpr float kSin60 = 0.8660254F;
    constexpr struct {
        float x, y;
    } kSides[] = {{-0.5F, kSin60}, {-1, 0}, {-0.5F, -kSin60}, {0.5F, -kSin60}, {1, 0}, {0.5F, kSin60}};

    // The longer dimension is cut equally at both ends, which leaves a centred square.
    const int excess = area.Width() - area.Height();
    area.DeflateRect(std::max(excess, 0) / 2, std::max(-excess, 0) / 2);
    const int size = area.Height() / (2 * kRings + 1) + 1;
    const CPoint center = area.CenterPoint();
    std::vector<std::unique_ptr<CZavuCellObj>> cells;
    cells.push_back(std::make_unique<CZavuCellObj>(kCenterColor, center, size, 0));
    for (int ring = 1; ring <= kRings; ++ring) {
        // Falls from 6/7 + 0.1, about 0.96, next to the centre to 1/7 + 0.1, about 0.24, in the
        // outermost ring.
        const double lightness = (kRings + 1.0 - ring) / (kRings + 1) + 0.1;
        // A ring starts at its right corner and runs clockwise along six sides of `ring` steps, so
        // ring 3 has 18 cells.
        CPoint point(center.x + size * ring, center.y);
        for (const auto& side : kSides) {
            for (int step = 0; step < ring; ++step) {
                const COLORREF color = CZavuDrawManager::HLSToRGBDegrees(GetAngle(point - center), lightness, 1);
                cells.push_back(std::make_unique<CZavuCellObj>(color, point, size, kTolerance));
                point.Offset(static_cast<int>(static_cast<float>(size) * side.x),
                             static_cast<int>(static_cast<float>(size) * side.y));
            }
        }
    }
    return cells;
}

std::vector<std::unique_ptr<CZavuCellObj>> CZavuCellObj::CreateGreyCells(const CRect& area) {
    constexpr int kGreys = 15;
    constexpr int kTolerance = 7;
    int size = std::min(area.Height() / 2 - 2, area.Width() / 13);
    // An even size lets the half-cell steps below add up exactly: for size 10 the width is 30 + 75
    // + 5 + 20 = 130.
    size += size % 2;
    const int middle = area.CenterPoint().y;
    const int rowDistance = static_cast<int>(size * kTan30 * 1.5);
    const int width = 3 * size + kGreys * (size / 2) + size / 2 + 2 * size;
    const int left = (area.right - width) / 2;

    std::vector<std::unique_ptr<CZavuCellObj>> cells;
    cells.push_back(std::make_unique<CZavuCellObj>(kCenterColor, CPoint(left + size, middle), 2 * size, 0));
    int x = left + 3 * size;
    for (int grey = 0; grey < kGreys; ++grey, x += size / 2) {
        // Runs from 240 down to 30. The tolerance of 7 moves only 195, which becomes 192.
        const auto level = static_cast<BYTE>(255 - 15 * (grey + 1));
        // Even greys go to the upper row and odd ones to the lower, half a cell further right, so
        // the rows interlock.
        const int y = middle - rowDistance / 2 + (grey % 2) * rowDistance;
        cells.push_back(std::make_unique<CZavuCellObj>(RGB(level, level, level), CPoint(x, y), size, kTolerance));
    }
    cells.push_back(std::make_unique<CZavuCellObj>(RGB(0, 0, 0), CPoint(x + size + size / 2 - 1, middle), 2 * size, 0));
    return cells;
}

BOOL CZavuCellObj::HitTest(CPoint point) const {
    // A cheap test first, so that distant cells need no region.
    if (std::abs(point.x - m_center.x) > m_nSize || std::abs(point.y - m_center.y) > m_nSize) {
        return FALSE;
    }
    CRgn region;
    MakeRegion(region, m_center, m_nSize);
    return region.PtInRegion(point);
}

void CZavuCellObj::Draw(CDC* dc) const {
    CBrush brush(m_color);
    CPen pen(PS_SOLID, 1, m_color);
    CBrush* const formerBrush = dc->SelectObject(&brush);
    CPen* const formerPen = dc->SelectObject(&pen);
    const auto corners = MakeHexagon(m_center, m_nSize);
    dc->Polygon(corners.data(), static_cast<int>(corners.size()));
    // The former objects go back before pen and brush are destroyed, since GDI objects must not be
    // deleted while selected.
    dc->SelectObject(formerPen);
    dc->SelectObject(formerBrush);
}

void CZavuCellObj::DrawSelection(CDC* dc, bool isFocused) const {
    const auto frame = [dc](CPoint center, int size, int brush, int width) {
        CRgn region;
        MakeRegion(region, center, size);
        ::FrameRgn(*dc, region, static_cast<HBRUSH>(::GetStockObject(brush)), width, width);
    };
    // The wide light frame comes first, one pixel higher; the two thin black ones are drawn over
    // it, outside and inside.
    frame(m_center - CSize(0, 1), m_nSize + 2, isFocused ? WHITE_BRUSH : GRAY_BRUSH, 2);
    frame(m_center, m_nSize + 2, BLACK_BRUSH, 1);
    frame(m_center, m_nSize - 1, BLACK_BRUSH, 1);
}
