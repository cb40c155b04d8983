// Where the rows and cells of a list view lie, and how they are drawn.

#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/controls/views/ListView.h"
#include "platform/controls/views/OutsideFlags.h"

namespace controls {

// ---- places ----

void ListView::OnFont() {
    // Both stay 0 without small images, and the text alone then sets the row height. At a scale of
    // 1, a line of 15 and pictures of 16 give max(20, 18) + 1 = 21.
    int width = 0;
    int height = 0;
    if (images_[LVSIL_SMALL]) {
        ::ImageList_GetIconSize(images_[LVSIL_SMALL], &width, &height);
    }
    // One for the grid's line.
    rowHeight_ = std::max(LineHeight() + Scale(5), height + Scale(2)) + 1;
    Arrange();
    Invalidate();
}

RECT ListView::RowsArea() const {
    RECT area = Client();
    // The style bit is read rather than IsWindowVisible, which would also be false while a parent
    // window is hidden.
    if (::GetWindowLong(header_, GWL_STYLE) & static_cast<LONG>(WS_VISIBLE)) {
        RECT header;
        ::GetClientRect(header_, &header);
        // A header taller than the client area leaves an empty area, not one of negative height.
        area.top = std::min(area.bottom, header.bottom);
    }
    return area;
}

int ListView::RowsShown() const {
    const RECT area = RowsArea();
    // Counts whole rows: 205 pixels with rows of 20 give 10. The minimum of 1 keeps scrolling and
    // paging going in a tiny window. Since rowHeight_ is a divisor, it must stay above zero.
    return std::max(1, static_cast<int>(area.bottom - area.top) / rowHeight_);
}

int ListView::RowAt(int y) const {
    const RECT area = RowsArea();
    // Division rounds towards zero, so a point 5 pixels above the area would also give top_. The
    // test of y below is what rejects it.
    const int row = top_ + (y - area.top) / rowHeight_;
    return y >= area.top && y < area.bottom && rows_.IsValid(row) ? row : -1;
}

RECT ListView::RowRect(int row) const {
    // Rows scrolled out of view get places too, above or below the area. With top_ 10, an area
    // from 24 and rows of 20, row 12 begins at 24 + 2 * 20 = 64.
    const int top = RowsArea().top + (row - top_) * rowHeight_;
    const int width = columns_.empty() ? 0 : columns_.back().left + columns_.back().width;
    return {-left_, top, width - left_, top + rowHeight_};
}

RECT ListView::CellRect(int row, int column) const {
    // The column is not checked, so callers must pass one that exists. The row need not exist,
    // since only its position is worked out.
    const Column& place = columns_[static_cast<std::size_t>(column)];
    const RECT rect = RowRect(row);
    return {place.left - left_, rect.top, place.left + place.width - left_, rect.bottom};
}

int ListView::TextStart(int row) const {
    // The distance from the cell's left edge to its text, which must agree with the steps in
    // PartsOf. With pictures of 16, an indent of 1, check boxes and a scale of 1 it is 3 + 32 + 17
    // = 52.
    int start = 0;
    if (images_[LVSIL_SMALL]) {
        int width = 0;
        int height = 0;
        ::ImageList_GetIconSize(images_[LVSIL_SMALL], &width, &height);
        start += Scale(3) + width * (1 + (IsOwnerData() ? 0 : rows_[row].indent));
    }
    return start + (HasExtendedStyle(LVS_EX_CHECKBOXES) ? Scale(4 + 13) : 0);
}

ListView::FirstCell ListView::PartsOf(int row) {
    const RECT cell = columns_.empty() ? RowRect(row) : CellRect(row, 0);
    // Parts that the list doesn't have stay empty rectangles. PtInRect finds no point in them, and
    // PaintCell skips them by their width of 0.
    FirstCell parts{};
    int x = cell.left;
    // Places the next box at x, centred in the row without its grid line, and moves x past it. In
    // a row from 0 to 21, a height of 16 gives a top of (21 - 1 - 16) / 2 = 2.
    const auto part = [&](int width, int height) {
        const int top = (cell.top + cell.bottom - 1 - height) / 2;
        const RECT rect = {x, top, x + width, top + height};
        x += width;
        return rect;
    };
    if (HasExtendedStyle(LVS_EX_CHECKBOXES)) {
        x += Scale(4);
        parts.check = part(Scale(13), Scale(13));
    }
    if (images_[LVSIL_SMALL]) {
        int width = 0;
        int height = 0;
        ::ImageList_GetIconSize(images_[LVSIL_SMALL], &width, &height);
        x += Scale(3) + width * (IsOwnerData() ? 0 : rows_[row].indent);
        parts.image = part(width, height);
    }
    // A column narrower than the box and picture gives an empty text part, not one that runs
    // backwards.
    parts.text = {x, cell.top, std::max<LONG>(x, cell.right), cell.bottom};
    return parts;
}

RECT ListView::PartRect(int row, int part) {
    const FirstCell parts = PartsOf(row);
    switch (part) {
        case LVIR_ICON:
            return parts.image;
        case LVIR_LABEL:
            return parts.text;
        case LVIR_SELECTBOUNDS: {
            const RECT rect = RowRect(row);
            // The mark begins at the text, so box and picture stay outside it. It runs to the end
            // of the row only with full-row selection.
            return {parts.text.left, rect.top, HasExtendedStyle(LVS_EX_FULLROWSELECT) ? rect.right : parts.text.right,
                    rect.bottom};
        }
        default:
            return RowRect(row);
    }
}

void ListView::HitTest(LVHITTESTINFO& hit) {
    const RECT client = Client();
    hit.iItem = -1;
    hit.iSubItem = 0;
    hit.flags = OutsideFlags{LVHT_TOLEFT, LVHT_TORIGHT, LVHT_ABOVE, LVHT_BELOW}.Of(hit.pt, client);
    if (hit.flags) {
        return;
    }
    hit.flags = LVHT_NOWHERE;
    const int row = RowAt(hit.pt.y);
    // The empty rectangle for "no row" contains no point, so one test covers empty ground below
    // the rows and to the right of the last column.
    const RECT rect = row >= 0 ? RowRect(row) : RECT{};
    if (!::PtInRect(&rect, hit.pt)) {
        return;
    }
    const FirstCell parts = PartsOf(row);
    // Column positions don't know of scrolling, so left_ is added to the point. The search
    // succeeds, because the test above has shown that the point lies before the last column's
    // right edge.
    const auto column = std::ranges::find_if(
        columns_, [x = hit.pt.x + left_](const Column& each) { return x < each.left + each.width; });
    hit.iItem = row;
    hit.iSubItem = static_cast<int>(column - columns_.begin());
    hit.flags = ::PtInRect(&parts.check, hit.pt)   ? LVHT_ONITEMSTATEICON
                : ::PtInRect(&parts.image, hit.pt) ? LVHT_ONITEMICON
                                                   : LVHT_ONITEMLABEL;
    // Beside the label is beside the row, unless all of it can be selected.
    if (hit.iSubItem > 0 && !HasExtendedStyle(LVS_EX_FULLROWSELECT)) {
        // The row and column found stay in hit; only the flags say that nothing was touched.
        // OnMouseDown relies on that, and RowUnder still gives the row.
        hit.flags = LVHT_NOWHERE;
    }
}

// ---- scrolling ----

void ListView::ShowRow(int row) {
    // Scrolls as little as possible. With top_ 10 and 5 rows shown, row 12 changes nothing, row 17
    // gives 17 - 5 + 1 = 13, and row 4 becomes the top itself.
    const int top = row < top_ ? row : std::max(top_, row - RowsShown() + 1);
    ScrollTo(top, left_);
}

void ListView::ScrollTo(int top, int left) {
    const int width = columns_.empty() ? 0 : columns_.back().left + columns_.back().width;
    // The last page stays full: 100 rows with 10 shown allow a top of at most 90. A list shorter
    // than the window stays at 0.
    top = std::clamp(top, 0, std::max(0, rows_.Count() - RowsShown()));
    left = std::clamp(left, 0, std::max(0, width - static_cast<int>(Client().right)));
    if (top == top_ && left == left_) {
        return;
    }
    top_ = top;
    left_ = left;
    // Called after top_ and left_ are set, because the editor's new place is worked out from them.
    PlaceEdit();
    Arrange();
    Invalidate(RowsArea());
}

void ListView::Arrange() {
    RECT room = Client();
    WINDOWPOS place{};
    // The header works out its own place and takes it off room. Its visibility, set further down,
    // is what RowsArea goes by, so this must run when the style or size changes.
    const HDLAYOUT layout = {&room, &place};
    ::SendMessage(header_, HDM_LAYOUT, 0, reinterpret_cast<LPARAM>(&layout));
    const bool isShown = (Style() & LVS_TYPEMASK) == LVS_REPORT && !HasStyle(LVS_NOCOLUMNHEADER);
    ::SendMessage(header_, HDM_SCROLLTO, static_cast<WPARAM>(left_), 0);
    ::SetWindowPos(header_, nullptr, place.x, place.y, place.cx, place.cy,
                   SWP_NOZORDER | SWP_NOACTIVATE | (isShown ? SWP_SHOWWINDOW : SWP_HIDEWINDOW));
    UpdateScrollBars();
}

void ListView::UpdateScrollBars() {
    // A bar that comes or goes changes the size, which leads here again.
    if (isUpdatingBars_) {
        return;
    }
    // Guards against the nested call while ShowScrollState changes the window's size.
    isUpdatingBars_ = true;
    // It takes room that may make the other one needed.
    for (int round = 0; round < 2; ++round) {
        const int width = columns_.empty() ? 0 : columns_.back().left + columns_.back().width;
        ShowScrollState(Window(), SB_HORZ, width, Client().right, left_, false);
        // The vertical bar counts in rows, the horizontal one in pixels. Client is asked again on
        // each round, so the second sees the width left by the first.
        ShowScrollState(Window(), SB_VERT, rows_.Count(), RowsShown(), top_, false);
    }
    isUpdatingBars_ = false;
}

void ListView::InvalidateRow(int row) {
    // The upper limit includes the row that is only partly seen below the whole ones.
    if (row >= top_ && row <= top_ + RowsShown()) {
        Invalidate(RowRect(row));
    }
}

void ListView::InvalidateFrom(int row) {
    if (row <= top_ + RowsShown()) {
        RECT area = RowsArea();
        // A row above the view has a top above the area, so the whole area is repainted; the
        // header is left alone.
        area.top = std::max(area.top, RowRect(row).top);
        Invalidate(area);
    }
}

// ---- painting ----

COLORREF ListView::Ground() const {
    // CLR_DEFAULT is resolved at each call, so a change of the system colours takes effect at the
    // next painting.
    return ground_ == CLR_DEFAULT ? ::GetSysColor(COLOR_WINDOW) : ground_;
}

COLORREF ListView::TintedGround(int column) const {
    const COLORREF ground = textGround_ == CLR_DEFAULT || textGround_ == CLR_NONE ? Ground() : textGround_;
    return column == markedColumn_ ? Mix(ground, ::GetSysColor(COLOR_WINDOWTEXT), 3) : ground;
}

bool ListView::IsMarked(int row) const {
    // The mark of a drop target shows without the keyboard. For selected rows an open editor
    // counts as having it, since the editor has taken the focus from the list.
    return (rows_.State(row) & LVIS_DROPHILITED) ||
           ((rows_.State(row) & LVIS_SELECTED) && (HasFocus() || edit_ || HasStyle(LVS_SHOWSELALWAYS)));
}

RowState ListView::StateOf(int row) const {
    return {.isSelected = IsMarked(row), .isActive = HasFocus() || edit_, .isEnabled = IsEnabled()};
}

void ListView::Erase(HDC context) {
    const auto fill = [context](const RECT& rect, COLORREF color) {
        const HBRUSH brush = ::CreateSolidBrush(color);
        ::FillRect(context, &rect, brush);
        ::DeleteObject(brush);
    };
    const RECT area = RowsArea();
    fill(area, IsEnabled() ? Ground() : ::GetSysColor(COLOR_BTNFACE));
    if (markedColumn_ >= 0 && markedColumn_ < ColumnCount()) {
        // Row 0 serves only for the left and right edges, so this works in an empty list too.
        const RECT cell = CellRect(0, markedColumn_);
        fill({cell.left, area.top, cell.right, area.bottom}, TintedGround(markedColumn_));
    }
}

LRESULT ListView::AskLook(NMLVCUSTOMDRAW& draw, DWORD stage) const {
    // The parent may write colours into draw while it answers, so callers must read them after
    // this call. The result holds CDRF_ bits.
    draw.nmcd.dwDrawStage = stage;
    return Notify(draw.nmcd.hdr, NM_CUSTOMDRAW);
}

void ListView::Paint(HDC context) {
    const RECT area = RowsArea();
    const int saved = ::SaveDC(context);
    ::IntersectClipRect(context, area.left, area.top, area.right, area.bottom);
    RECT stale;
    ::GetClipBox(context, &stale);
    UseFont(context);

    // Only rows that touch the stale part are painted. With top_ 10, the area from 24, rows of 20
    // and a stale part from 64 to 104, first is 12 and last is 10 + 79 / 20 = 13; the 1 comes off
    // because bottom is exclusive.
    const int first = top_ + std::max<LONG>(0, stale.top - area.top) / rowHeight_;
    const int last = std::min<int>(rows_.Count() - 1, top_ + (stale.bottom - 1 - area.top) / rowHeight_);
    if (IsOwnerData() && first <= last) {
        NMLVCACHEHINT hint{};
        hint.iFrom = first;
        hint.iTo = last;
        Notify(hint.hdr, LVN_ODCACHEHINT);
    }
    NMLVCUSTOMDRAW draw{};
    draw.nmcd.hdc = context;
    draw.nmcd.rc = area;
    const LRESULT answer = AskLook(draw, CDDS_PREPAINT);
    if (!(answer & CDRF_SKIPDEFAULT)) {
        ::SetBkMode(context, TRANSPARENT);
        // The row is tested on each turn because the parent's handlers run during painting and may
        // remove rows.
        for (int row = first; row <= last && rows_.IsValid(row); ++row) {
            PaintRow(context, row, (answer & CDRF_NOTIFYITEMDRAW) != 0);
        }
        // Drawn after the rows, whose fills would otherwise cover the lines.
        if (HasExtendedStyle(LVS_EX_GRIDLINES) && ColumnCount() > 0) {
            PaintGrid(context);
        }
        if (answer & CDRF_NOTIFYPOSTPAINT) {
            AskLook(draw, CDDS_POSTPAINT);
        }
    }
    ::RestoreDC(context, saved);
}

void ListView::PaintRow(HDC context, int row, bool asksParent) {
    const RowState state = StateOf(row);
    const bool isFull = HasExtendedStyle(LVS_EX_FULLROWSELECT);
    NMLVCUSTOMDRAW draw{};
    draw.nmcd.hdc = context;
    draw.nmcd.rc = RowRect(row);
    draw.nmcd.dwItemSpec = static_cast<DWORD_PTR>(row);
    draw.nmcd.lItemlParam = DataOf(row);
    draw.nmcd.uItemState = (state.isSelected ? CDIS_SELECTED : 0) | (state.isEnabled ? 0 : CDIS_DISABLED) |
                           (row == rows_.Focused() && HasFocus() ? CDIS_FOCUS : 0);
    draw.clrText = textColor_ == CLR_DEFAULT ? ::GetSysColor(COLOR_WINDOWTEXT) : textColor_;
    // A marker for "no choice", which lets the ground be worked out below for each column.
    draw.clrTextBk = CLR_DEFAULT;
    const HGDIOBJ font = ::GetCurrentObject(context, OBJ_FONT);
    const LRESULT answer = asksParent ? AskLook(draw, CDDS_ITEMPREPAINT) : CDRF_DODEFAULT;
    if (!(answer & CDRF_SKIPDEFAULT)) {
        // The parent may select a font for the row or for one cell. This one is put back after a
        // painted cell, and the list's own at the end of the row.
        const HGDIOBJ rowFont = ::GetCurrentObject(context, OBJ_FONT);
        for (int column = 0; column < ColumnCount() && rows_.IsValid(row); ++column) {
            const RECT cell = CellRect(row, column);
            if (!::RectVisible(context, &cell)) {
                continue;
            }
            // A copy, so that colours the parent sets for one cell don't carry over to the next.
            NMLVCUSTOMDRAW cellDraw = draw;
            cellDraw.iSubItem = column;
            cellDraw.nmcd.rc = cell;
            const LRESULT cellAnswer =
                answer & CDRF_NOTIFYSUBITEMDRAW ? AskLook(cellDraw, CDDS_ITEMPREPAINT | CDDS_SUBITEM) : CDRF_DODEFAULT;
            if (cellAnswer & CDRF_SKIPDEFAULT) {
                continue;
            }
            const COLORREF plain = cellDraw.clrTextBk == CLR_DEFAULT || cellDraw.clrTextBk == CLR_NONE
                                       ? TintedGround(column)
                                       : cellDraw.clrTextBk;
            RowState cellState = state;
            // Who takes the mark away gives the colours of what is selected.
            cellState.isSelected = (cellDraw.nmcd.uItemState & CDIS_SELECTED) && (isFull || column == 0);
            // A disabled list takes the button face in place of the ground, whatever the parent
            // has chosen.
            const RowColors colors =
                ColorsOfRow(cellState, {state.isEnabled ? plain : ::GetSysColor(COLOR_BTNFACE), cellDraw.clrText});
            PaintCell(context, row, column, {colors.text, colors.ground});
            if (cellAnswer & CDRF_NOTIFYPOSTPAINT) {
                AskLook(cellDraw, CDDS_ITEMPOSTPAINT | CDDS_SUBITEM);
            }
            ::SelectObject(context, rowFont);
        }
        // Drawn after the cells, which would paint over it, and one pixel shorter to leave out the
        // grid line.
        if (row == rows_.Focused() && HasFocus()) {
            RECT mark = PartRect(row, LVIR_SELECTBOUNDS);
            --mark.bottom;
            DrawFocusMark(context, mark, state.isSelected);
        }
        if (answer & CDRF_NOTIFYPOSTPAINT) {
            AskLook(draw, CDDS_ITEMPOSTPAINT);
        }
    }
    ::SelectObject(context, font);
}

void ListView::PaintCell(HDC context, int row, int column, const Look& look) {
    RECT cell = CellRect(row, column);
    RECT text = cell;
    RECT marked = cell;
    FirstCell parts{};
    if (column == 0) {
        parts = PartsOf(row);
        // In the first column only the text part takes the selection's colour; what lies before it
        // gets the plain ground.
        text = marked = parts.text;
        const RECT before = {cell.left, cell.top, text.left, cell.bottom};
        ::SetDCBrushColor(context, IsEnabled() ? TintedGround(0) : ::GetSysColor(COLOR_BTNFACE));
        ::FillRect(context, &before, static_cast<HBRUSH>(::GetStockObject(DC_BRUSH)));
    }
    ::SetDCBrushColor(context, look.ground);
    ::FillRect(context, &marked, static_cast<HBRUSH>(::GetStockObject(DC_BRUSH)));
    if (parts.check.right > parts.check.left) {
        const bool isChecked = (rows_.State(row) & LVIS_STATEIMAGEMASK) == INDEXTOSTATEIMAGEMASK(2);
        DrawCheckMark(context, parts.check, isChecked ? 1 : 0, {.isEnabled = IsEnabled()});
    }
    if (parts.image.right > parts.image.left) {
        // A negative number means no picture, but the room for it stays, so the texts remain in
        // line.
        if (const int image = ImageOf(row); image >= 0) {
            ::ImageList_Draw(images_[LVSIL_SMALL], image, context, parts.image.left, parts.image.top, ILD_TRANSPARENT);
        }
    }
    // Below the title, or close to the picture.
    ::InflateRect(&text, -Scale(text.left == cell.left ? 6 : 4), 0);
    --text.bottom;
    // The margins can use up a narrow column; there is then no room for text.
    if (text.right <= text.left) {
        return;
    }
    const std::u16string_view shown = TextOf(row, column);
    // The first column is drawn to the left whatever its own alignment.
    if (!shown.empty()) {
        ::SetTextColor(context, look.text);
        ::DrawText(context, shown.data(), static_cast<int>(shown.size()), &text,
                   DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS |
                       (column == 0 ? DT_LEFT : columns_[static_cast<std::size_t>(column)].justify));
    }
}

void ListView::PaintGrid(HDC context) {
    const RECT area = RowsArea();
    ::SetDCBrushColor(context, Mix(Ground(), ::GetSysColor(COLOR_BTNSHADOW), 30));
    const auto brush = static_cast<HBRUSH>(::GetStockObject(DC_BRUSH));
    // The lines go on below the last row to the end of the area. Each lies on the last pixel of a
    // row, the one OnFont adds: with a top of 24 and rows of 21, the first is at 44.
    for (int bottom = area.top + rowHeight_; bottom <= area.bottom; bottom += rowHeight_) {
        const RECT line = {area.left, bottom - 1, area.right, bottom};
        ::FillRect(context, &line, brush);
    }
    for (const Column& column : columns_) {
        // The right edge is moved by the sideways scroll, so the lines stay with their columns.
        const int right = column.left + column.width - left_;
        const RECT line = {right - 1, area.top, right, area.bottom};
        ::FillRect(context, &line, brush);
    }
}

}  // namespace controls
