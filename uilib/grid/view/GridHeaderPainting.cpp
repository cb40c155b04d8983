#include "uilib/grid/view/GridHeaderPainting.h"

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/PenSelector.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/res/resource.h"
#include "uilib/grid/view/DrawingScopes.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"

namespace {

using Cell = CZavuGridHeaderParams;

int HeaderMargin() {
    return GlobalData().Scale(5);
}

constexpr UINT kOneLine = DT_SINGLELINE | DT_END_ELLIPSIS | DT_NOPREFIX;

const ZAVU_GRID_COLOR_DATA::ColorData& EntryOf(const CZavuGridCtrl& grid, const Cell& cell) {
    const ZAVU_GRID_COLOR_DATA& colors = grid.GetColors();
    return cell.m_bSelected && colors.selectedHeader.clrFill != CLR_NONE ? colors.selectedHeader : colors.header;
}

void LoadOnce(CZavuToolBarImages& images, UINT id) {
    constexpr int kSize = 12;
    if (images.GetCount() == 0) {
        images.SetImageSize(CSize(kSize, kSize));
        images.LoadFromResourceId(id, ZavuModule());
        images.SmoothResize(GlobalData().GetDPIScale());
    }
}

void DrawCentered(CDC* dc, const CZavuToolBarImages& images, const CRect& rect, int image) {
    images.DrawInRect(dc, rect, image, CZavuToolBarImages::Align::Center, CZavuToolBarImages::Align::Center);
}

}  // namespace

// ---- the column header ----

void CZavuGridHeaderPainting::OnDrawHeader(CDC* dc) {
    const CRect header = m_Grid.GetHeaderRect();
    if (!m_Grid.NeedsPainting(header)) {
        return;
    }
    OnFillHeaderBackground(dc, header);
    CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfo();
    const auto draw = [&](int column) {
        CRect rect;
        columns.GetColumnRect(column, rect);
        CRect visible = rect & header;
        visible.left = std::max<int>(visible.left, m_Grid.GetColumnClipLeft(column));
        if (m_Grid.NeedsPainting(visible)) {
            const CZavuClipScope clip(dc, visible);
            // The caption begins and ends where the texts below it do.
            columns.DrawColumn(dc, column, rect, CZavuGridItem::GetTextMargin());
        }
    };
    std::ranges::for_each(columns.GetShownColumns(), draw);
    // What is left of the header looks like a column without a name.
    draw(columns.GetColumnCount());
}

void CZavuGridHeaderPainting::OnFillHeaderBackground(CDC* dc, CRect rect) {
    if (!m_Grid.GetColors().header.Draw(dc, rect, TRUE)) {
        Look()->OnFillGridHeaderBackground(&m_Grid, dc, rect);
    }
}

void CZavuGridHeaderPainting::OnDrawHeaderItem(CDC* dc, CRect rect, int column) {
    Cell cell;
    cell.m_rect = rect;
    cell.m_nColumn = column;
    cell.m_bSelected = m_Grid.IsColumnSelected(column, TRUE);
    cell.m_nState = column == m_Grid.GetPressedHeaderColumn()                     ? Cell::Pressed
                    : column == m_Grid.GetColumnsInfoConst().GetHighlightColumn() ? Cell::Hot
                                                                                  : Cell::Normal;
    GetHeaderItemButtonRects(cell.m_rectOuterBorders, cell.m_rectInnerBorders, cell);
    OnDrawHeaderItemBorder(dc, cell);
}

void CZavuGridHeaderPainting::OnDrawSortArrow(CDC* dc, CRect rect, BOOL ascending) {
    Look()->OnDrawGridSortArrow(&m_Grid, dc, rect, ascending);
}

const CZavuToolBarImages& CZavuGridHeaderPainting::GetFilterButtonImages() const {
    if (const CZavuToolBarImages* images = m_Grid.m_Options.filterButtonImages) {
        return *images;
    }
    // Without a picture nobody would find the button that opens the list of values.
    if (m_Grid.IsFilterPopupEnabled()) {
        LoadOnce(m_FilterButtonImages, IDB_ZAVU_GRID_FILTER_BUTTONS);
    } else {
        m_FilterButtonImages.Clear();
    }
    return m_FilterButtonImages;
}

int CZavuGridHeaderPainting::GetColumnSortState(int column, BOOL sortable) const {
    const int state = sortable ? m_Grid.GetColumnsInfoConst().GetColumnState(column) : 0;
    constexpr int kStates = 3;
    const int count = GetFilterButtonImages().GetCount();
    const int image = state < 0 ? kStates - 1 : state;
    const bool isFiltered = m_Grid.IsColumnFiltered(column) && image + kStates < count;
    return image < count ? image + (isFiltered ? kStates : 0) : -1;
}

CRect CZavuGridHeaderPainting::GetHeaderItemFilterButtonRect(CRect item, int column) const {
    item.left = std::max<int>(item.left, item.right - m_Grid.GetButtonWidth());
    return m_Grid.IsFilterEnabled(column) ? item : CRect();
}

void CZavuGridHeaderPainting::OnDrawHeaderItemImage(CDC* dc, CRect rect, int column, BOOL sortable) {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    const CZavuToolBarImages& images = GetFilterButtonImages();
    if (const int image = GetColumnSortState(column, sortable); image >= 0 && image < images.GetCount()) {
        Look()->OnDrawGridSelectionBorder(&m_Grid, dc, rect, column == columns.GetHighlightColumnBtn());
        if (rect.Width() > images.GetImageSize().cx) {
            DrawCentered(dc, images, rect, image);
        }
    } else if (sortable && columns.GetColumnState(column) != 0) {
        rect.DeflateRect(HeaderMargin(), HeaderMargin());
        rect.left = std::max<int>(rect.left, rect.right - rect.Height());
        rect.DeflateRect(0, GetArrowInset(rect.Height()));
        OnDrawSortArrow(dc, rect, columns.GetColumnState(column) > 0);
    }
}

COLORREF CZavuGridHeaderPainting::GetHeaderTextColor(BOOL selected) const {
    const ZAVU_GRID_COLOR_DATA& colors = m_Grid.GetColors();
    return FirstColor(selected ? colors.selectedHeader.clrText : CLR_NONE, colors.header.clrText);
}

// ---- the row header and the corner ----

void CZavuGridHeaderPainting::OnFillRowHeaderBackground(CDC* dc, CRect rect) {
    if (!m_Grid.GetColors().header.Draw(dc, rect, TRUE)) {
        Look()->OnFillGridRowHeaderBackground(&m_Grid, dc, rect);
    }
}

/// The cell's own lines are those at its right and bottom; the two others belong to its neighbours.
void CZavuGridHeaderPainting::DrawCell(CDC* dc, Cell cell) {
    const CZavuClipScope clip(dc, cell.m_rect);
    --cell.m_rect.right;
    GetHeaderItemButtonRects(cell.m_rectOuterBorders, cell.m_rectInnerBorders, cell);
    cell.m_rect.InflateRect(&cell.m_rectOuterBorders);
    OnFillHeaderItemBackground(dc, cell);
    OnDrawHeaderItemBorder(dc, cell);
}

void CZavuGridHeaderPainting::OnDrawRowHeader(CDC* dc, CZavuGridRow* row) {
    const CRect header = m_Grid.GetRowHeaderRect();
    const CRect rect = row->GetRect();
    Cell cell;
    cell.m_rect.SetRect(header.left, rect.top + 1, header.right, rect.bottom + 1);
    if (!m_Grid.NeedsPainting(cell.m_rect)) {
        return;
    }
    cell.m_nKind = Cell::RowHeader;
    cell.m_pRow = row;
    cell.m_bSelected = row->IsSelected();
    DrawCell(dc, cell);
    if (m_Grid.m_Options.currentRowMarker && !m_Grid.m_Options.lineNumbers && m_Grid.IsCurrentRow(row)) {
        row->OnDrawRowMarker(dc, cell.m_rect);
    }
}

CString CZavuGridHeaderPainting::GetLineNumber(const CZavuGridRow& row) const {
    CString number;
    if (row.GetRowId() >= 0) {
        number.Format(u"%d", row.GetRowId() + 1);
    }
    return number;
}

void CZavuGridHeaderPainting::OnDrawLineNumber(CDC* dc, CZavuGridRow* row, CRect rect, BOOL selected, BOOL) {
    const CZavuTextColorScope color(dc, GetHeaderTextColor(selected));
    rect.DeflateRect(CZavuGridItem::GetTextMargin(), 0);
    dc->DrawText(GetLineNumber(*row), &rect, kOneLine | DT_CENTER | (row->GetLineCount() == 1 ? DT_VCENTER : 0));
}

void CZavuGridHeaderPainting::OnDrawSelectAllArea(CDC* dc) {
    Cell cell;
    cell.m_nKind = Cell::SelectAllArea;
    cell.m_rect = m_Grid.GetSelectAllAreaRect();
    if (m_Grid.NeedsPainting(cell.m_rect)) {
        cell.m_bSelected = m_Grid.IsAllSelected();
        DrawCell(dc, cell);
    }
}

// ---- cells of all three kinds ----

void CZavuGridHeaderPainting::GetHeaderItemButtonRects(CRect& outer, CRect& inner, const Cell& cell) const {
    const bool isKnown = cell.m_nKind >= Cell::ColumnHeader && cell.m_nKind <= Cell::SelectAllArea;
    outer = isKnown ? CRect(1, 1, 1, 0) : CRect();
    inner = isKnown ? CRect(0, 0, 0, 1) : CRect();
}

void CZavuGridHeaderPainting::OnFillHeaderItemBackground(CDC* dc, Cell& cell) {
    if (cell.m_nKind == Cell::ColumnHeader || EntryOf(m_Grid, cell).Draw(dc, cell.m_rect, TRUE)) {
        return;
    }
    if (cell.m_nKind == Cell::RowHeader) {
        Look()->OnFillGridRowHeaderBackground(&m_Grid, dc, cell.m_rect);
    } else {
        Look()->OnFillGridSelectAllAreaBackground(&m_Grid, dc, cell.m_rect, cell.m_nState == Cell::Pressed);
    }
}

void CZavuGridHeaderPainting::OnDrawHeaderItemBorder(CDC* dc, Cell& cell) {
    const BOOL isPressed = cell.m_nState == Cell::Pressed;
    CRect rect = cell.m_rect;
    if (cell.m_nKind == Cell::ColumnHeader) {
        // The border of an entry runs all round; the line at the left is the neighbour's.
        rect.InflateRect(cell.m_rectOuterBorders.left, cell.m_rectOuterBorders.top, 0, 0);
    }
    if (!EntryOf(m_Grid, cell).Draw(dc, rect)) {
        cell.m_bLookAnswer =
            cell.m_nKind == Cell::ColumnHeader ? Look()->OnDrawGridHeaderItemBorder(&m_Grid, dc, cell.m_rect, isPressed)
            : cell.m_nKind == Cell::RowHeader  ? Look()->OnDrawGridRowHeaderItemBorder(&m_Grid, dc, rect, isPressed)
                                               : Look()->OnDrawGridSelectAllAreaBorder(&m_Grid, dc, rect, isPressed);
    }
    if (cell.m_nKind == Cell::RowHeader && cell.m_pRow && m_Grid.m_Options.lineNumbers) {
        OnDrawLineNumber(dc, cell.m_pRow, rect, cell.m_bSelected, isPressed);
    } else if (cell.m_nKind == Cell::SelectAllArea && m_Grid.m_Options.selectAllMarker) {
        rect.DeflateRect(HeaderMargin(), HeaderMargin());
        const int side = std::min({rect.Width(), rect.Height(), m_Grid.GetButtonWidth() - HeaderMargin()});
        Look()->OnDrawGridRowHeaderMarker(&m_Grid, dc,
                                          CRect(rect.BottomRight() - CSize(side, side), rect.BottomRight()),
                                          HeaderMargin(), cell.m_bSelected);
    }
}

void CZavuGridHeaderPainting::OnDrawHeaderItemContent(CDC* dc, const Cell& cell) {
    const int align = m_Grid.GetColumnsInfoConst().GetColumnAlign(cell.m_nColumn);
    const CZavuTextColorScope color(dc, GetHeaderTextColor(cell.m_bSelected));
    CRect rect = cell.m_rect;
    rect.DeflateRect(HeaderMargin(), 0);
    m_Grid.DoDrawText(dc, m_Grid.GetColumnName(cell.m_nColumn), rect,
                      kOneLine | DT_VCENTER |
                          ((align & HDF_CENTER)  ? DT_CENTER
                           : (align & HDF_RIGHT) ? DT_RIGHT
                                                 : 0));
}

void CZavuGridHeaderPainting::OnPrintHeaderItemContent(CDC* dc, const Cell& cell) {
    m_Grid.GetColumnsInfo().PrintColumn(dc, cell.m_nColumn, cell.m_rect, cell.m_rect);
}

// ---- the group-by box ----

CSize CZavuGridHeaderPainting::OnDevice(CSize distance) const {
    return {m_Grid.ToDeviceX(GlobalData().Scale(distance.cx)), m_Grid.ToDeviceY(GlobalData().Scale(distance.cy))};
}

std::vector<CRect> CZavuGridHeaderPainting::GetGroupItemRects(CDC* dc, const CRect& box) const {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    const CSize padding = OnDevice(kGroupItemPadding);
    std::vector<CRect> rects;
    CPoint corner = box.TopLeft() + OnDevice(kGroupBoxInset);
    for (int position = 0; position < columns.GetGroupColumnCount(); ++position) {
        const int textWidth = dc->GetTextExtent(columns.GetColumnName(columns.GetGroupColumn(position))).cx;
        const CRect rect(corner, CSize(textWidth, m_Grid.GetDeviceRowHeight()) + padding);
        rects.emplace_back(rect.left, rect.top, std::min(rect.right, box.right), std::min(rect.bottom, box.bottom));
        corner += CSize(rect.Width(), 0) + OnDevice(kGroupItemStep);
    }
    return rects;
}

std::vector<CRect> CZavuGridHeaderPainting::GetGroupItemRects() const {
    CClientDC dc(&m_Grid);
    const CZavuObjectScope font(&dc, m_Grid.GetTextFont());
    return GetGroupItemRects(&dc, m_Grid.GetGroupByBoxRect());
}

int CZavuGridHeaderPainting::GetGroupByBoxItemRect(int index, CRect& rect, CDC* dc) const {
    const int column = m_Grid.GetColumnsInfoConst().GetGroupColumn(index);
    rect = column < 0 ? CRect() : GetGroupItemRects(dc, m_Grid.GetGroupByBoxRect())[index];
    return column;
}

int CZavuGridHeaderPainting::HitTestGroupByBox(CPoint point, CRect* rect) {
    if (!m_Grid.GetGroupByBoxRect().PtInRect(point)) {
        return -1;
    }
    for (int position = 0; const CRect& item : GetGroupItemRects()) {
        if (item.PtInRect(point)) {
            if (rect) {
                *rect = item;
            }
            return m_Grid.GetColumnsInfoConst().GetGroupColumn(position);
        }
        ++position;
    }
    return -1;
}

int CZavuGridHeaderPainting::HitTestGroupByBoxInsertPos(CPoint point, CPoint* place) {
    CRect box = m_Grid.GetGroupByBoxRect();
    box.TopLeft() += OnDevice(kGroupBoxInset);
    if (!box.PtInRect(point)) {
        return -1;
    }
    const std::vector<CRect> items = GetGroupItemRects();
    const auto next =
        std::ranges::find_if(items, [point](const CRect& item) { return item.CenterPoint().x >= point.x; });
    if (place) {
        const CRect& near = items.empty() ? box : next == items.begin() ? *next : *std::prev(next);
        *place = CPoint(next == items.begin() ? near.left : near.right, near.CenterPoint().y);
    }
    return static_cast<int>(next - items.begin());
}

void CZavuGridHeaderPainting::DrawGroupByHint(CDC* dc, CRect rect) const {
    const CString hint = LibraryString(IDS_ZAVU_GRID_GROUP_BY_HINT);
    rect.DeflateRect(HeaderMargin(), HeaderMargin());
    rect.right = std::min<int>(rect.right, rect.left + dc->GetTextExtent(hint).cx + 2 * CZavuGridItem::GetTextMargin());
    const CZavuTextColorScope color(dc, Look()->OnFillGridGroupByBoxTitle(dc, rect));
    rect.DeflateRect(CZavuGridItem::GetTextMargin(), 0);
    dc->DrawText(hint, &rect, kOneLine | DT_VCENTER);
}

void CZavuGridHeaderPainting::OnDrawGroupByBox(CDC* dc, CRect rect) {
    const bool isPrinting = m_Grid.IsPrinting();
    if (!m_Grid.m_Options.groupByBox || !m_Grid.NeedsPainting(rect)) {
        return;
    }
    const CZavuGridPrintColors& printColors = m_Grid.m_PrintColors;
    if (isPrinting) {
        dc->FillSolidRect(&rect, printColors.headerFill);
    }
    const CZavuTextColorScope color(dc,
                                    isPrinting ? printColors.text : Look()->OnFillGridGroupByBoxBackground(dc, rect));
    const std::vector<CRect> items = GetGroupItemRects(dc, rect);
    if (items.empty() && !isPrinting) {
        return DrawGroupByHint(dc, rect);
    }
    const CZavuPenSelector pen(*dc, isPrinting ? printColors.headerLines : Look()->GetGridGroupByBoxLineColor(),
                               m_Grid.ToDeviceX(1));
    CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfo();
    const int margin = m_Grid.ToDeviceX(HeaderMargin());
    for (int position = 0; const CRect& item : items) {
        if (!item.IsRectEmpty()) {
            columns.DrawColumn(dc, columns.GetGroupColumn(position), item, margin, margin, isPrinting, FALSE, TRUE);
        }
        if (++position < columns.GetGroupColumnCount()) {
            const CPoint bend(item.right - margin, item.bottom + OnDevice(kGroupItemStep).cx);
            DrawLine(dc, bend.x, item.bottom, bend.x, bend.y);
            dc->LineTo(bend.x + 2 * margin, bend.y);
        }
    }
}

// ---- the filter bar ----

void CZavuGridHeaderPainting::OnDrawFilterBar(CDC* dc) {
    CRect bar = m_Grid.GetFilterBarRect();
    if (!m_Grid.NeedsPainting(bar)) {
        return;
    }
    Cell corner;
    corner.m_nKind = Cell::RowHeader;
    corner.m_rect = CRect(bar.left, bar.top, m_Grid.GetListRect().left, bar.bottom);
    if (!corner.m_rect.IsRectEmpty()) {
        DrawCell(dc, corner);
        if (m_Grid.GetFirstFilteredColumn() < 0) {
            LoadOnce(m_FilterBarImages, IDB_ZAVU_GRID_FILTER_BAR);
            DrawCentered(dc, m_FilterBarImages, corner.m_rect, 0);
        }
    }
    bar.left = corner.m_rect.right;
    m_Grid.OnFillBackground(dc, bar);
    dc->FillSolidRect(bar.left, bar.bottom - 1, bar.Width(), 1, m_Grid.GetHorizontalLineColor());
    const CRect row = m_Grid.GetRowRectAt(0, 0);
    for (const int column : m_Grid.GetColumnsInfoConst().GetShownColumns()) {
        if (const int x = m_Grid.GetColumnRectIn(row, column).right - 1; x >= m_Grid.GetColumnClipLeft(column)) {
            dc->FillSolidRect(x, bar.top, 1, bar.Height(), m_Grid.GetVerticalLineColor());
        }
    }
}
