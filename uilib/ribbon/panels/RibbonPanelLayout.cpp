// How a panel places its elements on the ribbon: in columns or, when it holds rows of small buttons, in rows.

#include "platform/app/drawing/Dc.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/toolbars/buttons/ToolbarButton.h"

namespace {

// As the bottom of a place it means that the height is open: Rows then derives it from the
// content.
constexpr int kAnyHeight = 32767;

// An empty rect is the mark of an element that has no place. Layout empties it for elements
// without size, and the later steps skip them by this test.
bool IsShown(const CZavuBaseRibbonElement& element) {
    return !element.rect.IsRectEmpty();
}

// There is no flag for large: it is the state in which neither smaller mode is set.
bool IsLarge(const CZavuBaseRibbonElement& element) {
    return !element.bCompactMode && !element.bIntermediateMode;
}

}  // namespace

/// Large elements side by side, smaller ones below one another. Elements get smaller, one reduction at a time, until
/// all fit.
class CZavuRibbonPanel::Columns {
public:
    Columns(CZavuRibbonPanel& panel, CDC* dc, CPoint origin, CSize available)
        : m_panel(panel), m_elements(panel.arElements), m_dc(dc), m_origin(origin), m_available(available) {}

    /// False: they do not fit, however small.
    bool Place() {
        // Every pass places the elements from scratch, because one reduction can shift all columns
        // behind it. PlaceOnce fails when a single element is higher than the panel, which ends
        // the search at once.
        while (PlaceOnce()) {
            if (m_width <= m_available.cx) {
                m_panel.nContentWidth = m_width;
                return true;
            }
            // Being too wide is final if the last pass ended on a separator or no reduction is
            // left.
            if (m_endsWithSeparator || !Reduce()) {
                return false;
            }
        }
        return false;
    }

private:
    bool PlaceOnce() {
        int x = 0;
        int y = 0;
        int columnWidth = 0;
        // The counts belong to one pass. Left over from an earlier one, they would make JoinColumn
        // judge columns that no longer exist.
        m_columnCounts.clear();
        for (const auto& element : m_elements) {
            const CSize size = element->GetSize(m_dc);
            // The rect is emptied too, so that the reductions pass over the element.
            if (size.cx == 0 && size.cy == 0) {
                element->rect.SetRectEmpty();
                continue;
            }
            if (element->IsSeparator()) {
                // A separator closes the current column, takes the full height and starts a new
                // column behind itself.
                x += columnWidth + m_panel.nHorzMargin;
                element->rect = CRect(m_origin + CPoint(x, m_panel.nVertMargin), CSize(size.cx, m_available.cy));
                x += size.cx;
                y = columnWidth = 0;
                continue;
            }
            // With a height of 66 and elements of 22, three fill a column and the fourth, at 66 +
            // 22, opens the next. The test for y > 0 keeps an element that is too high from
            // leaving an empty column behind; it is refused just below.
            if (y > 0 && y + size.cy > m_available.cy) {
                x += columnWidth;
                y = columnWidth = 0;
            }
            if (size.cy > m_available.cy) {
                return false;
            }
            element->rect = CRect(m_origin + CPoint(x + m_panel.nHorzMargin, y + m_panel.nVertMargin), size);
            m_columnCounts[element->rect.left]++;
            columnWidth = std::max<int>(columnWidth, size.cx);
            y += size.cy;
        }
        m_width = x + columnWidth;
        // The column width is zero here only if nothing followed the last separator, or nothing
        // was placed at all.
        m_endsWithSeparator = columnWidth == 0;
        return true;
    }

    // The first step that succeeds ends the chain, so a pass makes one reduction and the widths
    // are measured again before the next. Labels are dropped all at once only when nothing milder
    // works.
    bool Reduce() { return ReduceWidth() || ReduceLargeRun() || ReduceColumn() || JoinColumn() || CompactAll(); }

    // Takes the first element that can still get narrower, so one element is narrowed as far as it
    // goes before the next is touched.
    bool ReduceWidth() {
        const auto canReduce = [](const auto& element) { return IsShown(*element) && element->CanReduceWidth(); };
        const auto found = std::ranges::find_if(m_elements, canReduce);
        if (found == m_elements.end()) {
            return false;
        }
        (*found)->ReduceWidth();
        return true;
    }

    static void StepDown(const CZavuRibbonElements& run) {
        for (CZavuBaseRibbonElement* const element : run) {
            element->StepSizeMode(TRUE);
        }
    }

    /// The last large elements that fill a column together.
    bool ReduceLargeRun() {
        // With fewer elements than rows, all of them together count as a column; two elements in a
        // panel of three rows can still be reduced.
        return ReduceLastRun(std::min<size_t>(m_panel.nMaxRows, m_elements.size()),
                             [](const CZavuBaseRibbonElement& element, const CZavuRibbonElements&) {
                                 return IsLarge(element) && element.CanReduceSize();
                             });
    }

    /// The last full column of labelled elements that can do without their labels.
    bool ReduceColumn() {
        // The run grows from the back, so its front is the last element. Comparing left edges with
        // it keeps the run within one column of the last pass.
        return ReduceLastRun(static_cast<size_t>(m_panel.nMaxRows),
                             [](const CZavuBaseRibbonElement& element, const CZavuRibbonElements& run) {
                                 return element.bIntermediateMode && element.HasCompactMode() &&
                                        (run.empty() || run.front()->rect.left == element.rect.left);
                             });
    }

    /// So many elements beside each other that all belong to the run; `belongs` is told what is in it already.
    template <class Belongs>
    bool ReduceLastRun(size_t wanted, Belongs belongs) {
        CZavuRibbonElements run;
        // Goes from the last element to the first. Hidden elements do not break a run, but one
        // that does not belong empties it: with three wanted and large, large, large, small,
        // large, the last is dropped at the small one and the first three are reduced.
        for (const auto& element : m_elements | std::views::reverse) {
            if (!IsShown(*element)) {
                continue;
            }
            if (!belongs(*element, run)) {
                run.clear();
                continue;
            }
            run.push_back(element.get());
            if (run.size() == wanted) {
                StepDown(run);
                return true;
            }
        }
        return false;
    }

    /// The first element of a panel stays large as long as possible.
    size_t FirstToReduce() const { return m_elements.size() >= 3 ? 1 : 0; }

    /// A large element before a column that is not full goes into that column.
    bool JoinColumn() {
        // Written as i + 1 < size so that an empty panel does not underflow the unsigned count.
        for (size_t i = FirstToReduce(); i + 1 < m_elements.size(); i++) {
            CZavuBaseRibbonElement& element = *m_elements[i];
            const CZavuBaseRibbonElement& next = *m_elements[i + 1];
            if (IsShown(element) && IsLarge(element) && element.CanReduceSize() && next.bIntermediateMode) {
                // Uses the counts of the last pass. With three rows, a column of two takes the
                // element in; a column of three ends the search and leaves the work to CompactAll.
                if (m_columnCounts[next.rect.left] >= m_panel.nMaxRows) {
                    return false;
                }
                // Only the mode changes here. The next pass gives the element its place.
                element.bIntermediateMode = TRUE;
                return true;
            }
        }
        return false;
    }

    bool CompactAll() {
        bool hasReduced = false;
        for (size_t i = FirstToReduce(); i < m_elements.size(); i++) {
            CZavuBaseRibbonElement& element = *m_elements[i];
            if (IsShown(element) && element.bIntermediateMode && element.HasCompactMode()) {
                // The modes exclude each other, so one flag is cleared as the other is set.
                element.bIntermediateMode = FALSE;
                element.bCompactMode = TRUE;
                hasReduced = true;
            }
        }
        return hasReduced;
    }

    // The elements are the panel's own, so modes and rects stay changed even when Place fails; the
    // caller then has to hide them.
    CZavuRibbonPanel& m_panel;
    CZavuOwnRibbonElements& m_elements;
    CDC* m_dc;
    CPoint m_origin;
    CSize m_available;
    int m_width = 0;
    bool m_endsWithSeparator = false;
    std::map<int, int> m_columnCounts;  ///< elements by the left edge of their column
};

/// Large elements first, then rows of small ones, which are made about equally long.
class CZavuRibbonPanel::Rows {
public:
    Rows(CZavuRibbonPanel& panel, CDC* dc, const CRect& place, CSize available, int captionHeight)
        : m_panel(panel),
          m_dc(dc),
          m_place(place),
          m_available(available),
          m_captionHeight(captionHeight),
          m_isHeightFixed(place.bottom != kAnyHeight) {}

    /// False: they do not fit.
    bool Place() {
        // The order matters: the large elements fix where rows start, the rows give the lowest
        // edge, and only then is the height known that Spread divides.
        PlaceLarge();
        if (!PlaceSmall()) {
            return false;
        }
        // For a lowest edge of 70, a caption of 16 and a margin of 2, the bottom becomes 88. With
        // the top at 0, 88 - 16 - 2 leaves 70 for the elements.
        if (!m_isHeightFixed) {
            m_panel.rect.bottom = m_lowest + m_captionHeight + m_panel.nVertMargin;
            m_available.cy = m_panel.rect.Height() - m_captionHeight - m_panel.nVertMargin;
        }
        if (!m_panel.bSingleRow && m_rowWidths.size() >= 2) {
            Balance();
        }
        if (m_isHeightFixed && !m_panel.bToolbarMode && m_rowWidths.size() >= 2) {
            Spread();
        }
        // In a single row the last element is stretched to the height of the tallest. The count
        // guards back() against an empty panel.
        if (m_panel.bSingleRow && m_rowHeight > 0 && m_panel.GetCount() > 0) {
            CRect& last = m_panel.arElements.back()->rect;
            last.bottom = last.top + m_rowHeight;
        }
        return true;
    }

private:
    // Stored as the row of an element that stands outside the rows. No real row has this number,
    // so balancing and spreading leave such elements alone.
    static constexpr int kBesideRows = 999;
    static constexpr int kNarrowerThan = 9999;

    // The margins are added here, so x and y elsewhere are counted without them.
    CRect PlaceAt(int x, int y, CSize size) const {
        return {m_place.TopLeft() + CPoint(x + m_panel.nHorzMargin, y + m_panel.nVertMargin), size};
    }

    void PlaceLarge() {
        int x = 0;
        CSize lastLarge{0, 0};
        bool followsLarge = false;
        for (const auto& element : m_panel.arElements) {
            const bool isLarge = !m_panel.bToolbarMode && element->HasLargeMode() && IsLarge(*element);
            // A separator is placed here only directly behind a large element. It resets
            // followsLarge, so a second one in succession is not.
            const bool isSeparator = element->IsSeparator() && followsLarge;
            followsLarge = isLarge;
            if (!isLarge && !isSeparator) {
                continue;
            }
            CSize size = element->GetSize(m_dc);
            // Set before the size is tested, so that PlaceSmall does not pick up an element
            // without width.
            element->nLayoutIndex = kBesideRows;
            if (size.cx == 0) {
                element->rect.SetRectEmpty();
                continue;
            }
            if (isLarge) {
                lastLarge = size;
            } else {
                // A separator takes the height of the large element before it, unless a fixed
                // height overrides both below.
                size.cy = lastLarge.cy;
            }
            if (m_isHeightFixed) {
                size.cy = m_available.cy;
            }
            element->rect = PlaceAt(x, 0, size);
            m_lowest = std::max<int>(m_lowest, element->rect.bottom);
            x += size.cx + m_panel.nHorzMargin;
        }
        // All rows start here, or at 0 when there are no large elements.
        m_rowStart = x;
        m_panel.nContentWidth = x;
    }

    bool PlaceSmall() {
        int limit = m_available.cx;
        // A trial width stored for exactly this width replaces it as the row limit, except while
        // widths are being calculated.
        if (const auto trial = m_panel.mapTrialWidths.find(limit);
            !m_panel.bInWidthCalc && trial != m_panel.mapTrialWidths.end()) {
            limit = trial->second;
        }
        int x = m_rowStart;
        int y = 0;
        for (const auto& element : m_panel.arElements) {
            // Reposition sets -1 for each element; any other value means that PlaceLarge has dealt
            // with it.
            if (element->nLayoutIndex != -1) {
                continue;
            }
            const CSize size = element->GetSize(m_dc);
            if ((size.cx == 0 && size.cy == 0) || element->IsSeparator()) {
                element->rect.SetRectEmpty();
                continue;
            }
            if (x + size.cx - 1 + m_panel.nHorzMargin > limit) {
                // An element that is too wide for an empty row would not fit into the next one
                // either.
                if (x == m_rowStart) {
                    return false;
                }
                // The height and the end of the finished row are used here and must be read before
                // both are reset below.
                y += m_rowHeight + (m_panel.bToolbarMode ? m_panel.nVertMargin : 0);
                EndRow(x);
                x = m_rowStart;
                m_rowHeight = 0;
            }
            if (y + size.cy > m_available.cy) {
                return false;
            }
            element->rect = PlaceAt(x, y, size);
            element->nLayoutIndex = m_panel.nRowCount;
            m_rowHeight = std::max<int>(m_rowHeight, size.cy);
            // Neighbours end up margin - 1 apart: with a margin of 2, an element 30 wide at x = 0
            // covers 2 to 32 and the next starts at 31 + 2 = 33.
            x += size.cx + m_panel.nHorzMargin - 1;
            m_panel.nContentWidth = std::max(m_panel.nContentWidth, x - 1);
            m_lowest = std::max<int>(m_lowest, element->rect.bottom);
        }
        // Closes the last row. It is counted even if it holds no element.
        EndRow(x);
        return true;
    }

    // Keeps one width for each row, so nLayoutIndex can serve as index. Widths are counted from
    // the left edge of the place, large elements included.
    void EndRow(int width) {
        m_rowWidths.push_back(width);
        m_panel.nRowCount++;
    }

    // Among equals the first wins. Null: the row has no shown element below the limit.
    CZavuBaseRibbonElement* FindNarrowest(int row) const {
        CZavuBaseRibbonElement* narrowest = nullptr;
        int width = kNarrowerThan;
        for (const auto& element : m_panel.arElements) {
            if (element->nLayoutIndex == row && IsShown(*element) && element->rect.Width() < width) {
                narrowest = element.get();
                width = narrowest->rect.Width();
            }
        }
        return narrowest;
    }

    void MoveTo(CZavuBaseRibbonElement& moved, int row) {
        // The same distance that PlaceSmall leaves between neighbours.
        const int gap = m_panel.nHorzMargin - 1;
        const int distance = moved.rect.Width() + gap;
        CPoint end(0, moved.rect.top);
        for (const auto& element : m_panel.arElements) {
            if (!IsShown(*element)) {
                continue;
            }
            // Elements to the right of the moved one close the gap, while the end of the target
            // row is found in the same loop. The moved element keeps its old rect and row until
            // the loop is over, since both are compared with.
            if (element->nLayoutIndex == moved.nLayoutIndex && element->rect.left > moved.rect.left) {
                element->rect.OffsetRect(-distance, 0);
            } else if (element->nLayoutIndex == row) {
                end = CPoint(std::max<int>(end.x, element->rect.right + gap), element->rect.top);
            }
        }
        m_rowWidths[moved.nLayoutIndex] -= moved.rect.Width();
        m_rowWidths[row] += moved.rect.Width();
        moved.rect.MoveToXY(end);
        moved.nLayoutIndex = row;
    }

    void Balance() {
        bool hasMoved = false;
        for (;;) {
            const auto widest = std::ranges::max_element(m_rowWidths);
            const int row = static_cast<int>(widest - m_rowWidths.begin());
            CZavuBaseRibbonElement* const narrowest = *widest > 0 ? FindNarrowest(row) : nullptr;
            if (!narrowest) {
                break;
            }
            const int width = narrowest->rect.Width();
            // Only rows below the widest are tried, and only if they stay shorter than it is now.
            // From rows of 200 and 120, an element of 40 moves and leaves 160 and 160; then 160 +
            // 40 is no longer less than 160 and the loop ends.
            const auto target =
                std::find_if(widest + 1, m_rowWidths.end(), [&](int rowWidth) { return rowWidth + width < *widest; });
            if (target == m_rowWidths.end()) {
                break;
            }
            MoveTo(*narrowest, static_cast<int>(target - m_rowWidths.begin()));
            hasMoved = true;
        }
        if (!hasMoved) {
            return;
        }
        constexpr int kNotWorthIt = 32;
        int right = 0;
        for (const auto& element : m_panel.arElements) {
            right = std::max<int>(right, element->rect.right);
        }
        const int width = right - m_place.left - m_panel.nHorzMargin;
        // Small differences leave the content width as it was.
        if (std::abs(width - m_panel.nContentWidth) > GlobalData().Scale(kNotWorthIt)) {
            m_panel.nContentWidth = width;
        }
    }

    /// Equal spaces above, between and below the rows.
    void Spread() {
        const int rows = m_panel.nRowCount;
        // Three rows of 22 in a height of 90 give (90 - 66) / 4 = 6, and the rows move down by 6,
        // 11 and 16. If nothing is left to share, the rows stay.
        const int gap = (m_available.cy - rows * m_rowHeight) / (rows + 1);
        if (gap <= 0) {
            return;
        }
        for (const auto& element : m_panel.arElements) {
            if (IsShown(*element) && element->nLayoutIndex != kBesideRows) {
                element->rect.OffsetRect(0, (element->nLayoutIndex + 1) * gap - element->nLayoutIndex);
            }
        }
    }

    CZavuRibbonPanel& m_panel;
    CDC* m_dc;
    CRect m_place;
    CSize m_available;
    int m_captionHeight;
    bool m_isHeightFixed;
    // A row whose x is still at this value is empty.
    int m_rowStart = 0;
    // The tallest element of the row being filled; after PlaceSmall, that of the last row.
    int m_rowHeight = 0;
    // A bottom edge in the coordinates of the rects, not relative to the place.
    int m_lowest = 0;
    std::vector<int> m_rowWidths;
};

void CZavuRibbonPanel::Reposition(CDC* dc, const CRect& place) {
    // Emptied before the layout is chosen, so that no area of an earlier layout survives in
    // another mode.
    rectCaption.SetRectEmpty();
    rectTopArea.SetRectEmpty();
    rectBottomArea.SetRectEmpty();
    if (pPaletteButton) {
        RepositionPalette(dc, place);
        return;
    }
    if (bMenuMode) {
        RepositionMenu(dc, place);
        return;
    }

    if (place.IsRectEmpty()) {
        Hide();
        return;
    }

    collapsedButton.OnCalcTextSize(dc);
    // Set before the layout, because Rows may replace the bottom edge.
    rect = place;
    launchButton.rect.SetRectEmpty();
    if (bCollapsedMark) {
        ShowDefaultButton(dc);
        return;
    }

    // The layouts add to these values or take their maximum, so they must start from zero.
    collapsedButton.rect.SetRectEmpty();
    nContentWidth = 0;
    nRowCount = 0;
    bCaptionShown = TRUE;
    const CSize caption = GetCaptionSize(dc);
    rect.right = place.left + std::max<int>(caption.cx, place.Width());
    const CSize available(place.Width() - nHorzMargin, place.Height() - caption.cy - nVertMargin);
    // Each layout starts from the initial sizes again, so a panel that has been given more room
    // can show its elements large once more.
    for (const auto& element : arElements) {
        element->OnCalcTextSize(dc);
        if (bToolbarMode) {
            element->StepSizeMode(TRUE);
        } else {
            element->SetInitialMode(FALSE);
        }
        element->bToolbarRow = bToolbarMode;
        element->nLayoutIndex = -1;
    }

    const bool isColumns = bColumnsAllowed && !bToolbarMode;
    const bool fits = isColumns ? Columns(*this, dc, place.TopLeft(), available).Place()
                                : Rows(*this, dc, place, available, caption.cy).Place();
    // A layout that fails may have placed some elements already; the collapsed button replaces
    // them all.
    if (!fits) {
        ShowDefaultButton(dc);
    } else if (!bToolbarMode) {
        FitToContent(dc, isColumns, caption);
    }
}

void CZavuRibbonPanel::Hide() {
    rect.SetRectEmpty();
    collapsedButton.rect.SetRectEmpty();
    launchButton.rect.SetRectEmpty();
    for (const auto& element : arElements) {
        element->rect.SetRectEmpty();
    }
}

/// The panel becomes as wide as its content or its caption, and gets its caption.
void CZavuRibbonPanel::FitToContent(CDC* dc, bool isColumns, CSize caption) {
    const int collapsedWidth = collapsedButton.GetRegularSize(dc).cx;
    int width = nContentWidth - 1;
    if (isColumns) {
        int right = rect.left;
        for (const auto& element : arElements) {
            right = std::max<int>(right, IsShown(*element) ? element->rect.right : right);
        }
        // Columns are measured by their rightmost element, since nContentWidth leaves out part of
        // the margins.
        width = std::max<int>(0, right - rect.left - nHorzMargin / 2 - 1);
    }
    // Content narrower than the caption is centred below its width: 50 in 80 moves right by 15.
    if (width < caption.cx) {
        for (const auto& element : arElements) {
            if (IsShown(*element)) {
                element->rect.OffsetRect((caption.cx - width) / 2, 0);
            }
        }
        width = caption.cx;
        nContentWidth = std::max(nContentWidth, width);
    }
    if (arElements.empty()) {
        nContentWidth = std::max<int>(collapsedWidth, caption.cx) + nHorzMargin;
    }
    // With a margin of 2 and a collapsed width of 40, a content of 30 gives 42 and one of 60 gives
    // 64.
    rect.right = rect.left + (width < collapsedWidth ? collapsedWidth + nHorzMargin : width + 2 * nHorzMargin);

    // Needs an ID that is not among the protected commands. In a panel of 100 by 90 with a caption
    // of 16, the button covers 83 to 98 across and 74 to 88 down, within the caption that starts
    // at 73.
    if (launchButton.nID != 0 && !CZavuToolbarButton::lstProtectedCmds.contains(launchButton.nID)) {
        CRect inside = rect;
        inside.DeflateRect(1, 1);
        launchButton.rect =
            CRect(inside.right - caption.cy, inside.bottom - caption.cy + 1, inside.right - 1, inside.bottom - 1);
    }
    // Taken last, when the right edge of the panel is final.
    rectCaption = rect;
    rectCaption.top = rect.bottom - caption.cy - 1;
}

void CZavuRibbonPanel::ShowDefaultButton(CDC* dc) {
    // Also clears what an unsuccessful layout has left behind.
    for (const auto& element : arElements) {
        element->rect.SetRectEmpty();
    }
    rect.right = rect.left + collapsedButton.GetRegularSize(dc).cx;
    collapsedButton.rect = rect;
    nRowCount = 0;
    bCaptionShown = FALSE;
    // The mark holds for one layout; whoever wants the panel collapsed again has to set it anew.
    bCollapsedMark = FALSE;
}
