/*
 * Paints the grid: the client area goes through one buffer, and of the rows only those that reach
 * the part being repainted. OnDraw sets up the state for one pass (painted rectangle, target DC,
 * colours of the look), then paints the background, the rows and the bands around them in a fixed
 * order. OnDrawList walks the shown rows from top to bottom, and each row tells the next, through
 * m_nOpenLineRight, where its bottom line began, so rows have to be visited in order. Colours set
 * by the user come before those of the look. The rest cuts text to its rectangle and invalidates
 * areas when something changes.
 */
#include "uilib/grid/view/GridPainting.h"

#include <limits>
#include <optional>

#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/res/resource.h"
#include "uilib/grid/view/DrawingScopes.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"

namespace {

/// Fits a text of several lines into the rectangle. True: not all of it is seen.
bool FitLines(CDC* dc, CString& text, CRect& rect, UINT& format) {
    // DT_CALCRECT writes the size of the text into the rectangle it is given, so a copy is
    // measured and `rect` keeps the room there is.
    CRect needed = rect;
    // Measured without the end ellipsis and with words broken as in an edit control, so the height
    // is that of the whole text and not of a shortened one.
    const int height =
        dc->DrawText(text, &needed, (format & ~DT_END_ELLIPSIS) | DT_CALCRECT | DT_EDITCONTROL | DT_NOCLIP);
    // At least 1, because the next line divides by it.
    const int lineHeight = std::max<int>(1, dc->GetTextExtent(u"X", 1).cy);
    const int lines = rect.Height() / lineHeight;
    // With room for one line at most, the format becomes single-line. DoDrawText tests that flag
    // after this call, and then joins the lines and cuts by width.
    if (lines <= 1) {
        format = (format & ~DT_WORDBREAK) | DT_SINGLELINE;
        return height > rect.Height();
    }
    // As it was measured: a word that is wider than the rectangle goes on in the next line.
    format |= DT_EDITCONTROL;
    // DrawText honours DT_VCENTER and DT_BOTTOM only for single lines, so the top is moved here
    // instead. With 50 pixels of room and 30 of text, 20 are spare: centred text starts 10 lower,
    // bottom-aligned text 20 lower.
    if (height <= rect.Height()) {
        const int spare = rect.Height() - height;
        rect.top += (format & DT_BOTTOM) ? spare : (format & DT_VCENTER) ? spare / 2 : 0;
        return needed.Width() > rect.Width();
    }
    // Ends the rectangle at a whole line, so that no half line shows: 50 pixels with lines of 16
    // give 3 lines and a height of 48.
    rect.bottom = rect.top + lines * lineHeight;
    // Looks for the line feed that ends the last line with room. With 3 lines, `end` stops at the
    // third line feed; it is -1 if the text has fewer, as when its height comes from wrapped
    // words, and the text is then left whole.
    int end = -1;
    for (int line = 0; line < lines && (end = text.Find(u'\n', end + 1)) >= 0; ++line) {
    }
    if (end >= 0) {
        // Of a CR LF pair the search finds only the LF, so the CR left at the end is taken off
        // before the dots are added.
        text = text.Left(end).TrimRight(u'\r');
        text += (format & (DT_END_ELLIPSIS | DT_WORD_ELLIPSIS | DT_PATH_ELLIPSIS)) ? u"..." : u"";
    }
    return true;
}

}  // namespace

// ---- colours ----

void CZavuGridPainting::SetColors(const ZAVU_GRID_COLOR_DATA& colors, BOOL redraw) {
    // The whole set is replaced, and the brushes are made anew from it before anything is painted
    // with them. Colours may be set before the window exists; nothing is redrawn then.
    m_Colors = colors;
    InitColors();
    if (redraw && m_Grid.m_hWnd) {
        m_Grid.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_FRAME | RDW_UPDATENOW);
    }
}

void CZavuGridPainting::InitColors() {
    // The old brushes have to go first, since a CBrush that still holds a handle cannot take
    // another. A colour of CLR_NONE leaves its brush without a handle, which makes the getter
    // answer null and the painting turn to its next choice. SetGroupFillColor changes only the
    // stored colour, so the group brush follows it at the next call of this method.
    CleanUpColors();
    if (m_Colors.clrBackground != CLR_NONE) {
        m_brBackground.CreateSolidBrush(m_Colors.clrBackground);
    }
    if (m_Colors.groupRows.clrFill != CLR_NONE) {
        m_brGroup.CreateSolidBrush(m_Colors.groupRows.clrFill);
    }
    m_clrLines = GlobalData().IsHighContrast() ? RGB(0, 0, 0) : GlobalData().clrBtnFace;
}

void CZavuGridPainting::CleanUpColors() {
    m_brBackground.DeleteObject();
    m_brGroup.DeleteObject();
}

// The colour of the caption comes before that of the group rows; only without both does the
// default count, which is a shadow colour for flat group rows and the window's text colour
// otherwise.
COLORREF CZavuGridPainting::GetGroupTextColor() const {
    const CZavuGlobalData& data = GlobalData();
    const COLORREF flat = m_Grid.UsesBarColors() ? data.clrBarShadow : data.clrBtnShadow;
    return FirstColor(FirstColor(m_Colors.groupCaption.clrText, m_Colors.groupRows.clrText),
                      m_Grid.m_Options.flatGroupRows ? flat : data.clrWindowText);
}

void CZavuGridPainting::LoadDefaultIconSet() {
    constexpr int kIconSize = 14;
    // Loaded only while the set is empty, so further calls neither add the pictures again nor
    // scale them twice.
    if (CZavuToolBarImages& images = m_DefaultIconSet.m_Images; images.GetCount() == 0) {
        images.SetImageSize(CSize(kIconSize, kIconSize));
        images.LoadFromResourceId(IDB_ZAVU_GRID_STATE_ICONS, ZavuModule());
        images.SmoothResize(GlobalData().GetDPIScale());
    }
}

const CZavuGridDataStateIconSet& CZavuGridPainting::GetIconSet(int column) const {
    // A column without settings, or whose set has no pictures, falls back to the default set.
    const CZavuGridColumnsItem* settings = m_Grid.GetColumnsInfoConst().GetColumn(column);
    return settings && settings->m_IconSet.m_Images.GetCount() > 0 ? settings->m_IconSet : m_DefaultIconSet;
}

// ---- the window ----

void CZavuGridPainting::FillCorner(CDC* dc) const {
    // The corner lies right of the rows and beside the horizontal bar. In a client area of 400 by
    // 300, with the list ending at 383 and a bar 17 high, it is (383, 283, 400, 300). Without a
    // horizontal bar its height is 0 and nothing is filled.
    const CRect client = m_Grid.GetClientArea();
    const CRect corner(m_Grid.GetListRect().right, client.bottom - m_Grid.GetShownScrollBarSizes().cy, client.right,
                       client.bottom);
    const COLORREF face = m_Grid.UsesBarColors() ? GlobalData().clrBarFace : GlobalData().clrBtnFace;
    if (!corner.IsRectEmpty()) {
        dc->FillSolidRect(&corner, FirstColor(m_Grid.GetScrollBarsFaceColor(), face));
    }
}

void CZavuGridPainting::OnDraw(CDC* target) {
    const CRect client = m_Grid.GetClientArea();
    if (m_Grid.IsPrinting()) {
        // The rows have their places on the page meanwhile.
        return OnFillBackground(target, client);
    }
    FillCorner(target);
    const CRect list = m_Grid.GetListRect();
    // Leaves out the scroll bars, which are windows of their own, and the corner, which was filled
    // directly on the target.
    const CRect buffered(client.left, client.top, list.right, client.bottom - m_Grid.GetShownScrollBarSizes().cy);
    if (buffered.IsRectEmpty()) {
        return;
    }
    CRect clipBox;
    target->GetClipBox(&clipBox);
    // The band of the rows together with the row header, cut down to what the system wants
    // repainted. An empty clip box gives no limit to go by, so the whole list is taken.
    m_rectPainted = CRect(client.left, list.top, list.right, list.bottom) & (clipBox.IsRectEmpty() ? list : clipBox);
    // Set for this call only. NeedsPainting asks this DC what is visible, because the invalid
    // region belongs to the target and not to the buffer.
    const CZavuScopedValue painting(m_pTargetDC, target);
    // Fetched from the look at every pass, so a change of look shows at the next painting.
    m_clrLeftOffset = Look()->GetGridLeftOffsetColor(&m_Grid);
    m_clrSorted = Look()->GetGridItemSortedColor(&m_Grid);

    CZavuMemDC buffer(*target, buffered);
    CDC* dc = &buffer.GetDC();
    const CZavuObjectScope font(dc, m_Grid.GetTextFont());
    dc->SetTextColor(FirstColor(m_Colors.clrText, GlobalData().clrWindowText));
    dc->SetBkMode(TRANSPARENT);
    // Starts below the group-by box and the header, which are painted further down.
    OnFillBackground(dc, CRect(list.left, m_Grid.GetGroupByBoxHeight() + m_Grid.GetHeaderRect().Height(),
                               buffered.right, buffered.bottom));
    if (!m_Grid.GetRowHeaderRect().IsRectEmpty()) {
        m_Grid.OnFillRowHeaderBackground(dc, m_Grid.GetRowHeaderRect());
    }
    if (m_Grid.IsFilterBarEnabled()) {
        m_Grid.OnDrawFilterBar(dc);
    }
    DrawRowsArea(dc);
    OnFillTopArea(dc);
    OnFillBottomArea(dc);
    m_Grid.OnDrawGroupByBox(dc, m_Grid.GetGroupByBoxRect());
    m_Grid.OnDrawSelectAllArea(dc);
    m_Grid.OnDrawHeader(dc);
    if (!m_Grid.IsWindowEnabled()) {
        // All of it at once, since colours come from looks, columns, items and derived classes.
        constexpr int kPaleness = 60;
        CZavuDrawManager(*dc).HighlightRect(buffered, kPaleness, CLR_NONE, 0,
                                            FirstColor(m_Colors.clrBackground, GlobalData().clrWindow));
    }
}

void CZavuGridPainting::DrawRowsArea(CDC* dc) {
    if (m_rectPainted.IsRectEmpty()) {
        return;
    }
    // Keeps rows that are only partly in view, and the marks over them, from reaching into the
    // header or the bands around. The selection frame, the drop marker and the drag frame lie on
    // top of the rows and so come after them.
    const CZavuClipScope clip(dc, m_rectPainted);
    OnDrawList(dc);
    OnDrawSelectionFrame(dc);
    m_Grid.OnDrawDropMarker(dc);
    m_Grid.OnDrawDragFrame(dc);
}

void CZavuGridPainting::OnFillBackground(CDC* dc, CRect rect) {
    if (CBrush* brush = GetBackgroundBrush()) {
        dc->FillRect(&rect, brush);
    } else {
        Look()->OnFillGridBackground(dc, rect);
    }
}

void CZavuGridPainting::OnFillTopArea(CDC* dc) {
    if (const CRect band = m_Grid.GetTopAreaRect(); !band.IsRectEmpty()) {
        dc->FillRect(&band, &GlobalData().brBtnFace);
    }
}

void CZavuGridPainting::OnFillBottomArea(CDC* dc) {
    if (const CRect band = m_Grid.GetBottomAreaRect(); !band.IsRectEmpty()) {
        dc->FillRect(&band, &GlobalData().brBtnFace);
    }
}

void CZavuGridPainting::OnDrawSelectionFrame(CDC* dc) {
    // An empty frame means there is nothing to surround. Past this test at least one selected
    // range is relied on, as front() needs one.
    const CRect frame = m_Grid.CalcSelectAllRect();
    if (frame.IsRectEmpty() || m_Grid.IsPrinting() || m_Grid.IsGroupedByColumns()) {
        return;
    }
    const CZavuGridRange& range = m_Grid.GetSelectedRanges().front();
    CRect visible = m_Grid.GetListRect();
    // The frame may begin where the end of the range that is clipped further left may. Its columns
    // that are scrolled under the frozen ones stay hidden, while a range that itself begins in a
    // frozen column keeps its left part.
    visible.left = std::min(m_Grid.GetColumnClipLeft(range.m_nLeft), m_Grid.GetColumnClipLeft(range.m_nRight));
    const CZavuClipScope clip(dc, visible);
    Look()->OnDrawGridDataBorder(&m_Grid, dc, frame);
}

// ---- rows ----

void CZavuGridPainting::DrawColumnLines(CDC* dc) const {
    const CRect list = m_Grid.GetListRect();
    // Only the horizontal extent counts here, so no real row is needed.
    const CRect row = m_Grid.GetRowRectAt(0, 0);
    for (const int column : m_Grid.GetColumnsInfoConst().GetShownColumns()) {
        // The line is the last pixel of the column: a right edge of 120 puts it at 119. A line
        // left of the clip edge belongs to a column scrolled under the frozen ones and is left
        // out.
        if (const int x = m_Grid.GetColumnRectIn(row, column).right - 1; x >= m_Grid.GetColumnClipLeft(column)) {
            dc->FillSolidRect(x, list.top - 1, 1, list.Height() + 1, GetVerticalLineColor());
        }
    }
}

void CZavuGridPainting::OnDrawList(CDC* dc) {
    // Drawn through the whole height at once and before the rows, so the lines also go on below
    // the last row.
    if (m_Grid.m_Options.gridLines && !m_Grid.m_Options.itemsDrawLines) {
        DrawColumnLines(dc);
    }
    // The line under a row is the first of the next one's rectangle.
    const int first = m_Grid.FindShownRowAt(std::max<LONGLONG>(0, m_Grid.ToRowsOffset(m_rectPainted.top - 1)));
    // The first row painted needs to know where the line of the row above it began, even though
    // that row is not painted now. In virtual mode it is not looked up.
    const int before = first > 0 && !m_Grid.IsVirtualMode() ? m_Grid.GetNextShownRow(first, false) : -1;
    m_nOpenLineRight = GetLineStart(m_Grid.GetRow(before));
    const LONGLONG end = m_Grid.ToRowsOffset(m_rectPainted.bottom);
    // Steps by id, because a row can be missing; it is passed over and the walk goes on. A row
    // that answers FALSE ends the walk before its row header is drawn.
    for (int id = first; id >= 0 && m_Grid.GetRowTop(id) < end; id = m_Grid.GetNextShownRow(id, true)) {
        CZavuGridRow* row = m_Grid.GetRow(id);
        if (row && !OnDrawRow(dc, row)) {
            break;
        }
        if (row) {
            m_Grid.OnDrawRowHeader(dc, row);
        }
    }
    // After all rows, since a merged cell painted earlier would be covered by the rows that
    // follow.
    m_Grid.DrawMergedCells(dc);
}

int CZavuGridPainting::GetLineStart(const CZavuGridRow* row) const {
    // The smallest int is never greater than a left edge, so after a heading, or with no row
    // above, DrawRowLines adds no line at the top. For other rows it is where the items start:
    // tree left 0, indent 20 and box room 10 give 30.
    return !row || row->IsHeading() ? std::numeric_limits<int>::min()
                                    : m_Grid.GetTreeLeft(*row) + m_Grid.GetTreeIndent(*row) + m_Grid.GetBoxRoom(*row);
}

/// Where there is a row header, that has the marker, unless its line numbers take the room.
bool CZavuGridPainting::HasRowMarker(const CZavuGridRow& row) const {
    const CZavuGridOptions& options = m_Grid.m_Options;
    return options.currentRowMarker && (!options.rowHeader || options.lineNumbers) && !row.IsGroup() &&
           m_Grid.IsCurrentRow(&row);
}

// Paints one row in layers: the indent, the band of a heading, its name, the items, the expand box
// or marker, the lines and the focus rectangle. A row rectangle's first pixel line is the line
// under the row above, and its own line lies at rect.bottom, just outside. That is why fills start
// at top + 1 and tests reach to bottom + 1.
BOOL CZavuGridPainting::OnDrawRow(CDC* dc, CZavuGridRow* row) {
    const CRect rect = row->GetRect();
    if (rect.IsRectEmpty()) {
        return TRUE;
    }
    if (rect.top >= m_rectPainted.bottom) {
        return FALSE;
    }
    const CZavuGridOptions& options = m_Grid.m_Options;
    const CRect area = m_Grid.GetListRect() & m_rectPainted;
    if (!NeedsPainting(CRect(area.left, rect.top, area.right, rect.bottom + 1))) {
        // Also set for a row that is skipped, or the next row would go by the line of an older
        // one.
        m_nOpenLineRight = GetLineStart(row);
        return TRUE;
    }
    const CZavuClipScope clip(dc, area);
    const CZavuTextColorScope color(dc, row->IsEnabled() ? CLR_NONE : GlobalData().clrGrayedText);
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    const bool showsName = row->IsHeading();
    const bool underlined = showsName && !options.flatGroupRows && Look()->IsGridGroupUnderlineDrawn();
    const int levelOffset = m_Grid.GetBoxRoom(*row);
    const int treeLeft = m_Grid.GetTreeLeft(*row);
    const int indented = treeLeft + m_Grid.GetTreeIndent(*row);
    const int treeRight = showsName ? rect.right : m_Grid.GetColumnRectIn(rect, columns.GetTreeColumn()).right;
    // Kept within the tree column, so that a deep indent does not run into its neighbour: indent
    // 40 and box room 16 in a column that ends at 50 give 50, not 56.
    const int itemsLeft = std::min(indented + levelOffset, treeRight);
    const int treeClipLeft = showsName ? area.left : m_Grid.GetColumnClipLeft(columns.GetTreeColumn());

    // Reaches over the row's own bottom line as well, because that line starts only at the items.
    if (const CRect offset(std::max(treeLeft, treeClipLeft), rect.top + 1, itemsLeft, rect.bottom + 1);
        !offset.IsRectEmpty()) {
        OnFillLeftOffset(dc, offset, !showsName);
    }
    // An underlined heading has its band, and so its underline, begin below the expand box;
    // otherwise the band begins after the room for the box.
    const int bandLeft = underlined ? indented : itemsLeft;
    if (showsName && !options.flatGroupRows) {
        FillNameBand(dc, *row, CRect(bandLeft, rect.top + 1, rect.right, rect.bottom), underlined);
    }
    const bool hasBox = row->IsExpandable();
    const int boxRight = indented + std::max(m_Grid.GetButtonWidth(), levelOffset);
    // A heading's name starts after the box if there is one, else where the band starts. Other
    // rows get the whole rectangle.
    const CRect name(!showsName ? rect.left : hasBox ? boxRight : bandLeft, rect.top, rect.right, rect.bottom);
    if (!name.IsRectEmpty()) {
        const CZavuObjectScope font(dc, row->IsGroup() ? m_Grid.GetBoldFont() : nullptr);
        row->OnDrawName(dc, name);
    }
    if (!showsName) {
        row->OnDrawItems(dc, area);
    }
    // Marker and expand box share the same room, so a row that can be expanded shows only the box.
    const bool hasMarker = !hasBox && levelOffset > 0 && HasRowMarker(*row);
    if (hasBox || hasMarker) {
        // Cut at the tree column's clip edge, so that neither slides over frozen columns when the
        // grid is scrolled sideways.
        const CZavuClipScope visible(dc, CRect(treeClipLeft, rect.top, area.right, rect.bottom));
        if (hasBox) {
            row->OnDrawExpandBox(dc, CRect(indented, rect.top, std::min(boxRight, treeRight), rect.bottom));
        } else {
            row->OnDrawRowMarker(dc, CRect(indented, rect.top, itemsLeft, rect.bottom));
        }
    }

    // Headings that are flat or underlined get no line, nor do other rows whose items draw their
    // own. Where the tree column begins further right than the row's left edge plus the scroll
    // position, the line starts at the row's left edge, since the indent is then not at its
    // beginning.
    if (options.gridLines && (showsName ? !options.flatGroupRows && !underlined : !options.itemsDrawLines)) {
        DrawRowLines(dc, rect, showsName || treeLeft <= rect.left + m_Grid.GetHorzScrollPos() ? itemsLeft : rect.left);
    }
    m_nOpenLineRight = GetLineStart(row);
    // Comes last because DrawFocusRect inverts the pixels it finds; anything painted over it would
    // break the dots.
    if (options.focusRectOnRow && options.wholeRowSelection && m_Grid.HasFocus() && m_Grid.IsCurrentRow(row)) {
        const CRect focus(showsName ? indented : itemsLeft, rect.top + 1, rect.right, rect.bottom);
        dc->DrawFocusRect(&focus);
    }
    return TRUE;
}

void CZavuGridPainting::FillNameBand(CDC* dc, const CZavuGridRow& row, const CRect& band, bool underlined) {
    constexpr int kUnderlineHeight = 2;
    // Reports do not use the group rows' own drawing. What is left is tried in this order: the
    // group brush, the background brush, the look.
    if (m_Grid.IsReport() || !m_Colors.groupRows.Draw(dc, band)) {
        if (CBrush* brush = GetGroupBrush() ? GetGroupBrush() : GetBackgroundBrush()) {
            dc->FillRect(&band, brush);
        } else {
            Look()->OnFillGridGroupBackground(&m_Grid, dc, band);
        }
    }
    // Ends at band.bottom + 1 to cover the place of the row's line, which OnDrawRow leaves out for
    // underlined headings. With an unscaled height of 2 and a band ending at 40, it fills 39 and
    // 40.
    if (underlined && row.IsGroup()) {
        Look()->OnDrawGridGroupUnderline(
            &m_Grid, dc,
            CRect(band.left, band.bottom + 1 - GlobalData().Scale(kUnderlineHeight), band.right, band.bottom + 1));
    }
}

void CZavuGridPainting::DrawRowLines(CDC* dc, const CRect& rect, int left) const {
    const int width = m_Grid.GetListRect().right - left;
    dc->FillSolidRect(left, rect.bottom, width, 1, GetHorizontalLineColor());
    // Closes the gap the row above left open. If its line began at 60 and this row starts at 20,
    // nothing has been drawn from 20 to 60 yet, so the line is repeated from 20 along the top of
    // this row.
    if (m_nOpenLineRight > left) {
        dc->FillSolidRect(left, rect.top, width, 1, GetHorizontalLineColor());
    }
}

void CZavuGridPainting::OnFillLeftOffset(CDC* dc, CRect rect, BOOL drawBorder) {
    const auto& entry = m_Colors.leftOffset;
    CRect filled = rect;
    // A gradient at angle 0 is held to the width of the hierarchy offset and the rest gets its end
    // colour. With an offset of 60 and a rectangle 100 wide, the gradient takes the first 60.
    if (entry.clrFill != CLR_NONE && entry.clrGradient != CLR_NONE && entry.nGradientAngle == 0) {
        dc->FillSolidRect(&rect, entry.clrGradient);
        filled.right = std::min<int>(rect.right, rect.left + m_Grid.GetHierarchyOffset());
    }
    if (!entry.Draw(dc, filled, TRUE)) {
        dc->FillSolidRect(&rect, m_clrLeftOffset);
    }
    if (drawBorder && entry.clrBorder != CLR_NONE) {
        dc->FillSolidRect(rect.right - 1, rect.top, 1, rect.Height(), entry.clrBorder);
    }
}

CRect CZavuGridPainting::GetPreviewTextMargins(const CZavuGridRow*) const {
    return {};
}

// ---- items ----

bool CZavuGridPainting::NeedsPainting(const CRect& rect) const {
    // Outside OnDraw there is no target, as when a page is printed, and then every rectangle that
    // is not empty counts.
    return !rect.IsRectEmpty() && (!m_pTargetDC || m_pTargetDC->RectVisible(&rect));
}

void CZavuGridPainting::DrawItem(CDC* dc, CZavuGridItem& item, const CRect& rect, const CRect& clip) const {
    CRect covered = rect;
    const bool hasLines = m_Grid.m_Options.itemsDrawLines;
    if (hasLines) {
        CRect borders;
        item.GetBordersRect(borders);
        covered.InflateRect(&borders);
    } else {
        // The selection of a whole row runs through without gaps.
        covered.right += !m_Grid.m_Options.gridLines;
    }
    // Hides the part of an item that is scrolled under the frozen columns, borders included.
    covered.left = std::max<int>(covered.left, m_Grid.GetColumnClipLeft(item.GetColumn()));
    covered &= clip;
    if (covered.IsRectEmpty()) {
        return;
    }
    const CZavuClipScope scope(dc, covered);
    // The order matters: borders go over the value, and the button over both.
    item.OnDrawValue(dc, rect);
    if (hasLines) {
        item.OnDrawBorders(dc, rect);
    }
    if (const CRect button = item.GetButtonRect(); !button.IsRectEmpty()) {
        item.OnDrawButton(dc, button);
    }
}

COLORREF CZavuGridPainting::OnFillItemBackground(CDC* dc, CRect rect) {
    const BOOL noBorder = !m_Grid.m_Options.gridLines;
    // Without the focus the inactive colours are tried first; if they draw nothing, the selection
    // is painted as with the focus, and at last by the look. The text colour answered belongs to
    // the background that was drawn.
    if (!m_Grid.HasFocus() && m_Colors.inactiveSelection.Draw(dc, rect, noBorder)) {
        return m_Colors.inactiveSelection.clrText;
    }
    if (m_Colors.selection.Draw(dc, rect, noBorder)) {
        return m_Colors.selection.clrText;
    }
    return Look()->OnFillGridItem(&m_Grid, dc, rect, TRUE, FALSE, FALSE);
}

BOOL CZavuGridPainting::DoDrawText(CDC* dc, const CString& text, CRect rect, UINT format, const CRect* clip,
                                   BOOL measureOnly) const {
    // Also keeps GetAt(0) below from being asked of an empty text.
    if (text.IsEmpty()) {
        return FALSE;
    }
    std::optional<CZavuClipScope> scope;
    if (clip) {
        scope.emplace(dc, *clip);
    }
    CString changed;
    const CString* shown = &text;
    // Copies the text only when something has to change in it, since the caller's string is const
    // and most paths can draw it directly. The first call copies and points `shown` at the copy;
    // later ones work on that same copy.
    const auto change = [&]() -> CString& {
        changed = *std::exchange(shown, &changed);
        return changed;
    };
    // Only for drawing: measuring a text of several lines skips this and answers FALSE. FitLines
    // may switch the format to a single line, so the test of that flag has to come after it.
    bool isCut = !(format & DT_SINGLELINE) && !measureOnly && FitLines(dc, change(), rect, format);
    if (format & DT_SINGLELINE) {
        if (m_Grid.m_Options.trimTexts && shown->GetAt(0) == u' ') {
            change().TrimLeft(u' ');
        }
        if (shown->View().find(u'\n') != std::u16string_view::npos) {
            // Pairs first, so that a CR LF becomes one blank and not a CR and a blank.
            change().Replace(u"\r\n", u" ");
            changed.Replace(u'\n', u' ');
        }
        // A text too wide is aligned left, since centring or right alignment would push its start
        // out of view: 120 pixels centred in 100 would lose 10 on each side. One that fits needs
        // no ellipsis.
        if (dc->GetTextExtent(*shown).cx > rect.Width()) {
            isCut = true;
            format &= ~(DT_CENTER | DT_RIGHT);
        } else {
            format &= ~DT_END_ELLIPSIS;
        }
    }
    if (!measureOnly && !rect.IsRectEmpty()) {
        dc->DrawText(*shown, &rect, format);
    }
    return isCut;
}

// ---- asking for painting ----

void CZavuGridPainting::InvalidateArea(CRect rect) {
    if (m_Grid.m_hWnd && !rect.IsRectEmpty()) {
        rect.InflateRect(1, 1);
        m_Grid.InvalidateRect(&rect);
    }
}

void CZavuGridPainting::InvalidateRowArea(const CRect& rect) {
    const CRect list = m_Grid.GetListRect();
    // Begins at 0 to take in the row header, and goes one pixel further down for the line under
    // the row, but not beyond the list.
    const CRect rows(0, std::max(rect.top, list.top), list.right, std::min<int>(rect.bottom + 1, list.bottom));
    // The height is tested on the row itself: with the extra pixel, a hidden row of height 0 would
    // still invalidate a strip.
    if (m_Grid.m_hWnd && rect.Height() > 0 && !rows.IsRectEmpty()) {
        m_Grid.InvalidateRect(&rows);
    }
}

void CZavuGridPainting::UpdateUnlessDeferred() {
    // While updates are deferred or a layout runs, the invalid area just stays invalid and is
    // painted later, together with what else changes.
    if (m_Grid.m_hWnd && !m_bUpdateDeferred && !m_Grid.IsLayoutRunning()) {
        m_Grid.UpdateWindow();
    }
}
