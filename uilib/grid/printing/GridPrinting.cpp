/*
 * Prints the grid by laying it out for the printer, dividing it into pages and drawing these one
 * at a time. OnPreparePrinting resets the job, SetPrinterDC then switches the grid to the device,
 * and OnBeginPrinting makes fonts and colours. CalcPrintPages fills the list of pages: rows are
 * gathered down to the bottom of the area, and such a stretch is then cut into bands of columns
 * that fit its width. OnPrint copies one entry of that list into the shared job information, from
 * which the drawing methods take their rows, columns, clip and line widths. Passing a null device
 * context to SetPrinterDC takes the grid out of the page layout.
 */
#include "uilib/grid/printing/GridPrinting.h"

#include "platform/app/printing/PrintInfo.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/view/DrawingScopes.h"

namespace {

CSize DpiOf(const CDC& dc) {
    // At least 1, because the resolution of the screen serves as a divisor.
    return {std::max(1, dc.GetDeviceCaps(LOGPIXELSX)), std::max(1, dc.GetDeviceCaps(LOGPIXELSY))};
}

int TextHeightIn(CDC& dc, HFONT font) {
    const CZavuObjectScope selected(&dc, font);
    TEXTMETRIC metrics{};
    dc.GetTextMetrics(&metrics);
    return metrics.tmHeight;
}

void Fill(CDC* dc, const CRect& rect, COLORREF color) {
    // Callers pass intersections with the clip, which are empty for parts outside the band.
    if (!rect.IsRectEmpty()) {
        dc->FillSolidRect(&rect, color);
    }
}

}  // namespace

// ---- a job ----

void CZavuGridPrinting::OnPreparePrinting(CPrintInfo* job, int firstRow, int lastRow) {
    m_Grid.ResetPageLayout();
    m_Pages.clear();
    // This also wipes the scale, so SetPrinterDC has to come after this method.
    m_Info = {};
    // The rows may come in either order: 9 and 4 give rows 4 to 9. The end may lie beyond the last
    // row, since CreatePrintPages limits it.
    m_Info.range = {0, std::max(0, std::min(firstRow, lastRow)), m_Grid.GetColumnsInfoConst().GetColumnsEnd() - 1,
                    std::max(firstRow, lastRow)};
    // The job points at the member itself, so it sees what later steps change in it, and this
    // object has to outlive the job's use of it.
    job->m_lpUserData = &m_Info;
}

void CZavuGridPrinting::SetPrinterDC(CDC* dc) {
    if (dc) {
        // This comes before the switch to the printer below, while the grid still has the layout
        // that the edit was made in.
        m_Grid.StoreEdit();
    }
    m_pPrinter = dc;
    if (dc) {
        m_PrinterDpi = DpiOf(*dc);
        m_ScreenDpi = DpiOf(CClientDC(nullptr));
        // The size of one screen pixel on the device, used as the width of lines. At 600 dpi
        // against 96 it is about 6; the lower bound keeps lines visible on a coarse device.
        m_Info.scale = CSize(std::max(1, ToDeviceX(1)), std::max(1, ToDeviceY(1)));
    }
    m_Grid.UsePageLayout(dc != nullptr);
    // Places of rows that were worked out for one device don't hold for the other, so they are
    // dropped in both directions.
    m_Grid.InvalidateRowPlaces(true);
}

void CZavuGridPrinting::SetPrinterFonts(HFONT normal, HFONT bold) {
    // Fonts given here go before the job's own ones and remain the caller's: OnEndPrinting deletes
    // only the own ones. Null brings the own font back.
    m_Font.given = normal;
    m_BoldFont.given = bold;
}

void CZavuGridPrinting::OnBeginPrinting(CDC* dc, CPrintInfo*) {
    const HFONT onScreen = m_Grid.GetScreenFont();
    // The cast keeps the fraction: 600 dpi against 96 gives 6.25, which a whole division would cut
    // to 6.
    const double scale = static_cast<double>(DpiOf(*dc).cy) / DpiOf(CClientDC(nullptr)).cy;
    CreateDerivedFont(m_Font.own, onScreen, scale);
    CreateDerivedFont(m_BoldFont.own, onScreen, scale, FW_BOLD);
    SetPrintColors();
}

void CZavuGridPrinting::SetPrintColors() {
    constexpr COLORREF kBlack = RGB(0, 0, 0);
    constexpr COLORREF kGray = RGB(128, 128, 128);
    constexpr COLORREF kSilver = RGB(192, 192, 192);
    constexpr COLORREF kWhite = RGB(255, 255, 255);
    // All colours are replaced at the start of a job, so others have to be set after
    // OnBeginPrinting.
    m_PrintColors = {.spare = kBlack,
                     .headerLines = kGray,
                     .headerFill = kWhite,
                     .groupUnderline = kGray,
                     .reportGroupFill = kWhite,
                     .indentFill = kSilver,
                     .captionFill = kWhite,
                     .gridLines = kSilver,
                     .text = kBlack};
}

CRect CZavuGridPrinting::GetPrintMargins(CDC* dc) {
    // A printer's area lies inside the margins that the user has chosen.
    if (dc->GetDeviceCaps(PHYSICALWIDTH) > 0) {
        return {};
    }
    const CSize inch = DpiOf(*dc);
    // Half an inch on each side, for a device that reports no physical page, such as the screen.
    return {inch.cx / 2, inch.cy / 2, inch.cx / 2, inch.cy / 2};
}

void CZavuGridPrinting::OnEndPrinting(CDC*, CPrintInfo*) {
    m_Font.own.DeleteObject();
    m_BoldFont.own.DeleteObject();
}

HFONT CZavuGridPrinting::GetPrinterFont(bool bold) const {
    const PrinterFont& font = bold ? m_BoldFont : m_Font;
    // Null outside of printing. While printing, a given font wins over the one made in
    // OnBeginPrinting.
    return !IsPrinting() ? nullptr : font.given ? font.given : HFONT(font.own);
}

int CZavuGridPrinting::GetDeviceTextHeight() const {
    // Measured on the device that the grid is laid out for, since the same font can have another
    // height on the other one.
    if (IsPrinting()) {
        return TextHeightIn(*m_pPrinter, m_Grid.GetTextFont());
    }
    CClientDC screen(&m_Grid);
    return TextHeightIn(screen, m_Grid.GetTextFont());
}

// ---- dividing it into pages ----

int CZavuGridPrinting::CalcPrintPages(CDC* dc, CPrintInfo* job) {
    m_Grid.SetRowHeight();
    m_Grid.CalcRowHeaderWidth();
    // A copy: the job's own rectangle is narrowed only while a page is printed, in PrintPageHeader
    // and PrintPageFooter.
    CRect area = job->m_rectDraw;
    if (CRect header; OnGetPageHeaderRect(dc, job, header)) {
        area.top += header.Height();
    }
    if (CRect footer; OnGetPageFooterRect(dc, job, footer)) {
        area.bottom -= footer.Height();
    }
    m_Grid.DivideArea(dc, area);
    return CreatePrintPages(dc, job);
}

CZavuGridPage CZavuGridPrinting::FillPage(int firstRow, int lastRow) const {
    // Places of rows are 64 bits wide, because the rows of a long list can add up to more than an
    // int holds.
    const LONGLONG end = m_Grid.GetRowTop(firstRow) + m_Grid.GetListRect().Height();
    CZavuGridPage page{
        .m_nFirstRow = firstRow, .m_nFirstColumn = m_Info.range.m_nLeft, .m_nLastColumn = m_Info.range.m_nRight};
    for (int id = firstRow; id <= lastRow; ++id, ++page.m_nRows) {
        // A row without height counts among the rows of the page, so that the next page starts
        // behind it, but it takes no room and is neither normal nor large.
        if (m_Grid.GetRowBottom(id) == m_Grid.GetRowTop(id)) {
            continue;
        }
        // The first visible row is taken even if it is too tall, or the job would never get past
        // it. With a height of 100 and rows of 40, the third would end at 120, so the page holds
        // two.
        if (m_Grid.GetRowBottom(id) > end && page.m_nNormalRows + page.m_nLargeRows > 0) {
            break;
        }
        const bool isLarge = !m_Grid.IsVirtualMode() && m_Grid.GetDisplayRows()[id]->IsGroup();
        ++(isLarge ? page.m_nLargeRows : page.m_nNormalRows);
    }
    return page;
}

int CZavuGridPrinting::CreatePrintPages(CDC*, CPrintInfo*) {
    m_Pages.clear();
    // The area was divided anew just before, so the rows are measured again before their places
    // are used.
    m_Grid.InvalidateRowPlaces(false);
    m_Grid.MeasureRows();
    const CRect list = m_Grid.GetListRect();
    const int lastRow = std::min(m_Info.range.m_nBottom, m_Grid.CountShownRows() - 1);
    // In virtual mode a start beyond the end falls back to the last row: with 10 rows and a start
    // at 20, row 9 is printed. Otherwise such a range gives no pages.
    int row = m_Grid.IsVirtualMode() ? std::clamp(lastRow, 0, m_Info.range.m_nTop) : m_Info.range.m_nTop;
    // A virtual grid without rows still gets pages with no rows on them, so that its column
    // headers are printed.
    if (m_Grid.IsVirtualMode() && lastRow < 0) {
        CalcPrintPageColumns(FillPage(0, lastRow), list);
    }
    while (row <= lastRow) {
        const CZavuGridPage page = FillPage(row, lastRow);
        CalcPrintPageColumns(page, list);
        // FillPage takes at least one row when it is given any, so this loop comes to its end.
        row += page.m_nRows;
    }
    return static_cast<int>(m_Pages.size());
}

int CZavuGridPrinting::CalcPrintPageColumns(CZavuGridPage page, CRect area) {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    const int room = area.Width();
    // Without any width a band would not advance, and the loop below would not end.
    if (room <= 0) {
        return 0;
    }
    const std::size_t before = m_Pages.size();
    const int lastPosition = std::min(page.m_nLastColumn, columns.GetColumnsEnd() - 1);
    page.m_nOffset = ToDeviceX(columns.GetSpan(columns.OrderToIndex(page.m_nFirstColumn)).left);
    page.m_nLastColumn = page.m_nFirstColumn;
    for (int position = page.m_nFirstColumn; position <= lastPosition;) {
        const int column = columns.OrderToIndex(position);
        const auto span = columns.GetSpan(column);
        const int left = ToDeviceX(span.left) - page.m_nOffset;
        const int right = ToDeviceX(span.left + span.width) - page.m_nOffset;
        // Only a column that would fit into a band of its own is moved whole to the next one. A
        // wider one has to be cut in any case, so it starts where it stands.
        const bool wouldBeCut = right > room && right - left <= room && !CanSplitColumnOnPrint(column);
        // At the left edge there is no break, or the same column would be put off again and again.
        const bool breaksBefore = left > 0 && (IsPrintPageBreakBefore(column) || wouldBeCut);
        if (!breaksBefore) {
            // A column that is cut belongs to this band and, since its position isn't advanced,
            // also to the next.
            page.m_nLastColumn = position;
            if (right <= room) {
                ++position;
                continue;
            }
        }
        // The band takes the line at its right edge with it, which the next one begins with.
        const int width = breaksBefore ? left : room;
        // With a room of 1000 and three columns of 400, the third would end at 1200. The band ends
        // at 800 and is 801 wide, and the next starts at 800. If columns may be split, it ends at
        // 1000 and the third column is shared.
        page.m_nWidth = width + 1;
        m_Pages.push_back(page);
        page.m_nOffset += width;
        page.m_nFirstColumn = page.m_nLastColumn = position;
    }
    // The last band gets the full room; GetBandRight later stops at the end of the columns.
    page.m_nWidth = room;
    m_Pages.push_back(page);
    return static_cast<int>(m_Pages.size() - before);
}

// An override can start a new band before a column. The answer has no effect on a column that
// already stands at the left edge of its band.
BOOL CZavuGridPrinting::IsPrintPageBreakBefore(int) const {
    return FALSE;
}

// By default one option decides for all columns; an override may decide by column.
BOOL CZavuGridPrinting::CanSplitColumnOnPrint(int) const {
    return m_Grid.m_Options.splitColumnsOnPrint;
}

// ---- a page ----

void CZavuGridPrinting::OnPrint(CDC* dc, CPrintInfo* job) {
    // From right to left, where the screen is.
    const DWORD layout = dc->SetLayout((m_Grid.GetExStyle() & WS_EX_LAYOUTRTL) != 0 ? LAYOUT_RTL : 0);
    const CZavuObjectScope font(dc, m_Grid.GetTextFont());
    dc->SetTextColor(m_PrintColors.text);
    dc->SetBkMode(TRANSPARENT);
    // This comes first, as the steps below draw from the page that it loads. The page header and
    // footer then narrow the job's rectangle, at whose top the group box is placed.
    SetupPrintPage(dc, job);
    PrintPageHeader(dc, job);
    PrintPageFooter(dc, job);
    CRect box = job->m_rectDraw;
    box.bottom = std::min<int>(box.bottom, box.top + m_Grid.GetGroupByBoxHeight());
    m_Grid.OnDrawGroupByBox(dc, box);
    OnPrintHeader(dc, job);
    OnPrintSelectAllArea(dc, job);
    OnPrintList(dc, job);
    dc->SetLayout(layout);
}

void CZavuGridPrinting::SetupPrintPage(CDC*, CPrintInfo* job) {
    // Pages count from 1, the list from 0. For a number outside of it the page information stays
    // as it was.
    if (job->m_nCurPage < 1 || job->m_nCurPage > m_Pages.size()) {
        return;
    }
    m_Grid.MeasureRows();
    m_Info.pageNumber = static_cast<int>(job->m_nCurPage);
    m_Info.page = m_Pages[job->m_nCurPage - 1];
    // The place of the page's first row in the whole list, which OnPrintList subtracts to get
    // heights on the page.
    m_Info.top = m_Grid.GetRowTop(m_Info.page.m_nFirstRow);
}

BOOL CZavuGridPrinting::OnGetPageHeaderRect(CDC*, CPrintInfo*, CRect&) {
    return FALSE;
}

BOOL CZavuGridPrinting::OnGetPageFooterRect(CDC*, CPrintInfo*, CRect&) {
    return FALSE;
}

void CZavuGridPrinting::PrintPageHeader(CDC* dc, CPrintInfo* job) {
    CRect& area = job->m_rectDraw;
    if (CRect header; OnGetPageHeaderRect(dc, job, header) && header.bottom > area.top) {
        // The top only moves down, and not past the bottom, so a header that is too tall leaves an
        // empty area and not an inverted one.
        area.top = std::min(header.bottom, area.bottom);
    }
}

void CZavuGridPrinting::PrintPageFooter(CDC* dc, CPrintInfo* job) {
    CRect& area = job->m_rectDraw;
    if (CRect footer; OnGetPageFooterRect(dc, job, footer) && footer.top < area.bottom) {
        area.bottom = std::max(footer.top, area.top);
    }
}

int CZavuGridPrinting::GetBandRight() const {
    const CRect& list = m_Grid.GetListRect();
    // The nearest of three edges: the end of the columns, the end of the band and the edge of the
    // list.
    return std::min<int>({m_Grid.GetRowRectAt(0, 0).right, list.left + m_Info.page.m_nWidth, list.right});
}

void CZavuGridPrinting::OnPrintHeader(CDC* dc, CPrintInfo*) {
    CRect header = m_Grid.GetHeaderRect();
    if (header.IsRectEmpty()) {
        return;
    }
    // Filled before the right edge is drawn in, so that the strip beyond the last column gets the
    // same ground.
    Fill(dc, header, m_PrintColors.headerFill);
    const CPen pen(PS_SOLID, m_Info.scale.cx, m_PrintColors.headerLines);
    const CZavuObjectScope selected(dc, pen);
    CRect all = m_Grid.GetRowRectAt(0, 0);
    all.top = header.top;
    all.bottom = header.bottom;
    header.right = GetBandRight();
    CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfo();
    for (int position = m_Info.page.m_nFirstColumn; position <= m_Info.page.m_nLastColumn; ++position) {
        // The cell is placed within the whole row and may reach beyond the band. PrintColumn gets
        // it uncut for the layout, and the visible part separately.
        const CRect cell = m_Grid.GetColumnRectIn(all, columns.OrderToIndex(position));
        if ((cell & header).IsRectEmpty()) {
            continue;
        }
        columns.PrintColumn(dc, columns.OrderToIndex(position), cell, cell & header);
        // The closing line is drawn only where the last column really ends. If it goes on in the
        // next band, it stays open here.
        if (position == m_Info.page.m_nLastColumn && cell.right <= header.right) {
            DrawLine(dc, cell.right, header.top, cell.right, header.bottom);
        }
    }
    DrawLine(dc, header.left, header.top, header.right, header.top);
    DrawLine(dc, header.left, header.bottom, header.right, header.bottom);
}

void CZavuGridPrinting::PrintHeaderCell(CDC* dc, const CRect& rect) const {
    if (!rect.IsRectEmpty()) {
        Fill(dc, rect, m_PrintColors.headerFill);
        const CPen pen(PS_SOLID, m_Info.scale.cx, m_PrintColors.headerLines);
        const CZavuObjectScope selected(dc, pen);
        DrawOutline(dc, rect);
    }
}

void CZavuGridPrinting::OnPrintSelectAllArea(CDC* dc, CPrintInfo*) {
    PrintHeaderCell(dc, m_Grid.GetSelectAllAreaRect());
}

void CZavuGridPrinting::OnPrintList(CDC* dc, CPrintInfo*) {
    const CPen pen(PS_SOLID, m_Info.scale.cx, m_PrintColors.gridLines);
    const CZavuObjectScope selected(dc, pen);
    const CRect list = m_Grid.GetListRect();
    const int firstRow = m_Info.page.m_nFirstRow;
    const int lastRow = firstRow + m_Info.page.m_nRows - 1;
    // The smaller height is chosen while both are 64 bits wide, so the result fits an int. A row
    // that is taller than the list is cut at its bottom.
    const auto height = static_cast<int>(std::min<LONGLONG>(m_Grid.GetRowBottom(lastRow) - m_Info.top, list.Height()));
    // The first row begins with the line above the area.
    m_Info.clip.SetRect(list.left, list.top - 1, GetBandRight(), list.top + height);
    m_Grid.ForEachRow(firstRow, lastRow, [&](CZavuGridRow& row) {
        if (!OnPrintRow(dc, &row)) {
            return false;
        }
        OnPrintRowHeader(dc, &row);
        if (m_Grid.IsVirtualMode()) {
            // The row may be gone afterwards.
            m_Grid.DrawMergedCells(dc);
        }
        return true;
    });
    // Drawn after the rows, so that what is drawn for merged cells lies over them.
    m_Grid.DrawMergedCells(dc);
}

void CZavuGridPrinting::PrintRowGround(CDC* dc, const CZavuGridRow& row, const CRect& rect, int left) const {
    // Moved down by one line width, so the strip covers the line below the row and joins that of
    // the next. With lines of 6, a row from 100 to 200 is filled from 106 to 206.
    CRect indent(m_Grid.GetTreeLeft(row), rect.top + m_Info.scale.cy, left, rect.bottom + m_Info.scale.cy);
    Fill(dc, indent & m_Info.clip, m_PrintColors.indentFill);
    // A row that shows its values has only the indent filled; the caption ground is for rows that
    // show a name.
    if (row.HasValueField() && !row.IsAutoGroup()) {
        return;
    }
    CRect caption(left, indent.top, rect.right, rect.bottom);
    Fill(dc, caption & m_Info.clip, m_PrintColors.captionFill);
    if (row.IsGroup()) {
        // Two line widths at the lower edge, painted over the caption: with lines of 6 and a
        // bottom at 200, from 188 to 200.
        caption.top = caption.bottom - 2 * m_Info.scale.cy;
        Fill(dc, caption & m_Info.clip, m_PrintColors.groupUnderline);
    }
}

BOOL CZavuGridPrinting::OnPrintRow(CDC* dc, CZavuGridRow* row) {
    const CRect rect = row->GetRect();
    // A row that is hidden or above the list is passed over and the rows go on, whereas the FALSE
    // below tells the caller that the list is full.
    if (rect.IsRectEmpty() || rect.bottom < m_Grid.GetListRect().top) {
        return TRUE;
    }
    if (rect.top >= m_Grid.GetListRect().bottom) {
        return FALSE;
    }
    const bool showsName = !row->HasValueField() || row->IsAutoGroup();
    // A name may run over the whole row, but in a row of values the tree part must not reach
    // beyond its own column.
    const int treeRight =
        showsName ? rect.right : m_Grid.GetColumnRectIn(rect, m_Grid.GetColumnsInfoConst().GetTreeColumn()).right;
    const int indented = m_Grid.GetTreeLeft(*row) + m_Grid.GetTreeIndent(*row);
    int left = std::min(indented + m_Grid.GetBoxRoom(*row), treeRight);
    PrintRowGround(dc, *row, rect, left);
    const bool hasBox = row->IsExpandable();
    if (hasBox) {
        const CRect box(indented, rect.top, indented + m_Grid.GetButtonWidth(), rect.bottom);
        if (!(box & m_Info.clip).IsRectEmpty()) {
            row->OnDrawExpandBox(dc, box & m_Info.clip);
        }
        // The name starts behind the button even where the limit above had put its start further
        // left. For rows of values this has no effect.
        left = std::max<int>(left, box.right);
    }
    const CZavuObjectScope font(dc, hasBox ? m_Grid.GetBoldFont() : nullptr);
    if (showsName) {
        row->OnPrintName(dc, CRect(left, rect.top + m_Info.scale.cy, rect.right, rect.bottom));
    } else {
        row->OnPrintItems(dc, rect);
    }
    return TRUE;
}

void CZavuGridPrinting::OnPrintRowHeader(CDC* dc, CZavuGridRow* row) {
    const CRect header = m_Grid.GetRowHeaderRect();
    const CRect cell(header.left, row->GetRect().top, header.right, row->GetRect().bottom);
    PrintHeaderCell(dc, cell & header);
    // The number is laid out in the uncut cell, so its place doesn't shift when the header cuts
    // off part of the row.
    if (m_Grid.m_Options.lineNumbers && !(cell & header).IsRectEmpty()) {
        OnPrintLineNumber(dc, row, cell);
    }
}

void CZavuGridPrinting::OnPrintLineNumber(CDC* dc, CZavuGridRow* row, CRect rect) {
    const int margin = CZavuGridItem::GetTextMargin() * m_Info.scale.cx;
    rect.DeflateRect(margin, 0);
    const CRect clip = rect & m_Grid.GetRowHeaderRect();
    // In a row of several lines the number stands beside the first one. The clip was taken before,
    // so it still covers the height of the whole row.
    if (row->GetLineCount() > 1) {
        rect.bottom = rect.top + m_Grid.GetDeviceRowHeight();
    }
    PrintCentered(dc, m_Grid.GetLineNumber(*row), rect, clip);
}

// ---- among the parts of the grid ----

void CZavuGridPrinting::PrintItem(CDC* dc, CZavuGridItem& item, const CRect& rect) const {
    item.OnPrintValue(dc, rect);
    // The borders come after the value, so that the value can't cover them.
    item.OnPrintBorders(dc, rect);
}

CRect CZavuGridPrinting::GetPrintedSwatch(CRect square) const {
    square.DeflateRect(2 * m_Info.scale.cx, 2 * m_Info.scale.cy, m_Info.scale.cx, m_Info.scale.cy);
    // A square smaller than the margins turns inside out: with a scale of 6, a width of 10 gives a
    // left of 12 and a right of 4. It is put in order again before it is intersected.
    square.NormalizeRect();
    return square & m_Info.clip;
}

void CZavuGridPrinting::PrintCentered(CDC* dc, const CString& text, const CRect& rect, const CRect& clip) {
    if (clip.IsRectEmpty()) {
        return;
    }
    TEXTMETRIC metrics{};
    dc->GetTextMetrics(&metrics);
    dc->SetTextAlign(TA_LEFT | TA_TOP);
    // Centred only from top to bottom; the text starts at the left edge. In a height of 100, a
    // text of 60 starts 20 below the top. A taller text starts above it and is cut by the clip.
    const int top = rect.top + (rect.Height() - metrics.tmHeight) / 2;
    dc->ExtTextOut(rect.left, top, ETO_CLIPPED, &clip, text, static_cast<UINT>(text.GetLength()), nullptr);
}
