// What stands in a column's header: picture, name, and the filter button or the sort arrow.

#include <algorithm>

#include "platform/app/drawing/ImageList.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/view/DrawingScopes.h"
#include "uilib/themes/VisualManager.h"

// The background comes first, then the picture is taken off the left of `rect` and the filter
// button or sort arrow off its right, and the caption gets what remains. `rect` is passed by
// value, so the caller's copy stays as it was.
void CZavuGridColumnsInfo::DrawColumn(CDC* dc, int column, CRect rect, int textMargin, int arrowMargin, BOOL printing,
                                      BOOL noSortArrow, BOOL inGroupByBox) {
    // Kept from before `rect` shrinks: the filter button is placed by the full cell, and a pressed
    // header is inverted over all of it.
    const CRect whole = rect;
    if (printing) {
        DrawOutline(dc, rect);
    } else if (inGroupByBox) {
        CZavuVisualManager::GetInstance()->OnDrawGridGroupByBoxItemBorder(m_pGrid, dc, rect);
    } else {
        m_pGrid->OnDrawHeaderItem(dc, rect, column);
    }
    // An index without a column, such as the rest of the header behind the last one, gets the
    // background only.
    if (!IsColumn(column)) {
        return;
    }
    const bool isOnHeader = !printing && !inGroupByBox;
    // The cells below end before the line between the columns.
    rect.right -= isOnHeader ? 1 : 0;
    if (isOnHeader && GetSpan(column).isTree) {
        rect.left += GetHierarchyOffset();
    }

    const bool isHeld = isOnHeader && column == m_pGrid->GetPressedHeaderColumn();
    // A pressed or dragged header has no button, so a sorted column shows its arrow there instead.
    const bool hasButton = isOnHeader && !isHeld && !m_bDrawingDragged && m_pGrid->IsFilterEnabled(column);
    const CRect button = hasButton ? m_pGrid->GetHeaderItemFilterButtonRect(whole, column) : CRect();
    const bool hasArrow = !noSortArrow && GetColumnState(column) != 0;
    const int buttonWidth = m_pGrid->GetButtonWidth();
    if (const CImageList* images = m_pGrid->m_Options.headerImages;
        images && GetColumnImage(column) >= 0 && (!inGroupByBox || m_bImagesLeft) && !printing) {
        // Room is kept for the arrow only if picture and arrow can both fit. With a button width
        // of 16 and a picture of 16, a cell of 30 reserves nothing: the picture is drawn, and the
        // arrow then fails its own test below.
        const bool arrowFits = hasArrow && rect.Width() >= buttonWidth + images->GetImageSize().cx;
        DrawImage(dc, column, rect, button.Width() > 0 ? button.Width() : arrowFits ? buttonWidth : 0);
    }

    if (hasButton) {
        m_pGrid->OnDrawHeaderItemImage(dc, button, column, !noSortArrow);
        // With a button width of 20 and margins of 5 the arrow is 10 wide and needs a cell of at
        // least 20. In a cell from 0 to 100 it takes 85 to 95, and the caption must end before 84.
        rect.right = button.left - 1;
    } else if (const int size = buttonWidth - 2 * arrowMargin; hasArrow && rect.Width() - 2 * arrowMargin >= size) {
        CRect arrow = rect;
        arrow.DeflateRect(arrowMargin, arrowMargin);
        arrow.left = arrow.right - size;
        arrow.DeflateRect(0, CZavuGridHeaderPainting::GetArrowInset(size));
        m_pGrid->OnDrawSortArrow(dc, arrow, GetColumnState(column) > 0);
        rect.right = arrow.left - 1;
    }

    rect.DeflateRect(textMargin, 0);
    if (inGroupByBox || !IsColumnTextHidden(column)) {
        DrawCaption(dc, column, rect, isOnHeader, inGroupByBox);
    }
    // This has to be last, since it inverts the pixels of the background, picture and caption
    // already drawn.
    if (isHeld && !m_bDrawingDragged) {
        dc->InvertRect(&whole);
    }
}

// Moves `rect.left` past the picture, so that the caption starts behind it. `reserve` is the room
// at the right for button or arrow. A picture that would leave no room is dropped, and `rect`
// stays whole.
void CZavuGridColumnsInfo::DrawImage(CDC* dc, int column, CRect& rect, int reserve) const {
    CImageList* images = m_pGrid->m_Options.headerImages;
    const CSize size = images->GetImageSize();
    if (size.cx + reserve >= rect.Width()) {
        return;
    }
    int x = rect.left + 1;
    // With a caption it stays at the left: in the middle or at the right it would leave that no room.
    if (const int align = GetColumnAlign(column); IsColumnTextHidden(column) && !m_bImagesLeft && align != HDF_LEFT) {
        // In a cell from 0 to 100, with 20 reserved and a picture of 16, the centred one starts at
        // 33 and the right-aligned one at 63.
        x = (align & HDF_CENTER) ? x + (rect.Width() - reserve - size.cx) / 2 : rect.right - reserve - size.cx - 1;
        rect.left = x;
    }
    images->Draw(dc, GetColumnImage(column), CPoint(x, (rect.top + rect.bottom - size.cy) / 2), ILD_NORMAL);
    rect.left += size.cx;
}

UINT CZavuGridColumnsInfo::GetCaptionFormat(int column) const {
    const int align = GetColumnAlign(column);
    // `DT_NOPREFIX` keeps an ampersand in a column's name visible. The centre bit is tested before
    // the right one, so it wins if both are set.
    return DT_NOPREFIX | DT_END_ELLIPSIS |
           ((align & HDF_CENTER)  ? DT_CENTER
            : (align & HDF_RIGHT) ? DT_RIGHT
                                  : 0) |
           (GetColumnTextWrap(column) ? DT_WORDBREAK : DT_SINGLELINE);
}

void CZavuGridColumnsInfo::DrawCaption(CDC* dc, int column, const CRect& rect, bool isOnHeader, bool inGroupByBox) {
    const CZavuTextColorScope color(
        dc, isOnHeader ? m_pGrid->GetHeaderTextColor(m_pGrid->IsColumnSelected(column, TRUE)) : CLR_NONE);
    // In the group-by box a caption is one line from the left, whatever the column's alignment and
    // wrapping.
    const UINT format = inGroupByBox ? DT_NOPREFIX | DT_END_ELLIPSIS | DT_SINGLELINE : GetCaptionFormat(column);
    const BOOL isCut = m_pGrid->DoDrawText(dc, GetColumnName(column), rect, format | DT_VCENTER);
    // Paper and the group-by box give the name another width, so they must not change what the
    // header's tooltip relies on.
    if (isOnHeader) {
        SetColumnTextTruncated(column, isCut);
    }
}

int CZavuGridColumnsInfo::GetUsualMargin() {
    return GlobalData().Scale(5);
}

void CZavuGridColumnsInfo::PrintColumn(CDC* dc, int column, CRect rect, CRect clip) {
    const int margin = m_pGrid->ToDeviceX(CZavuGridItem::GetTextMargin());
    const int arrowMargin = m_pGrid->ToDeviceX(GetUsualMargin());
    CRect text = rect;
    text.DeflateRect(margin, margin, margin, 0);
    if (const int state = GetColumnState(column)) {
        CRect arrow = rect;
        // The arrow stays in the first row's height even if the header is taller. With a row of 50
        // and margins of 10 it is 30 wide before the inset.
        arrow.bottom = arrow.top + m_pGrid->GetDeviceRowHeight();
        arrow.DeflateRect(arrowMargin, arrowMargin);
        arrow.left = std::max(arrow.left, arrow.right - arrow.Height());
        arrow.DeflateRect(0, CZavuGridHeaderPainting::GetArrowInset(arrow.Width()));
        // In a column narrower than its margins left and right have changed places, and
        // `IntersectRect` needs them in order.
        arrow.NormalizeRect();
        text.right = arrow.left - margin;
        // The intersection overwrites `arrow`, so the text's right edge is taken from it
        // beforehand.
        if (arrow.IntersectRect(&arrow, &clip)) {
            CZavuMenuImages::DrawCentered(dc, state > 0 ? CZavuMenuImages::kArrowUp : CZavuMenuImages::kArrowDown,
                                          arrow, CZavuMenuImages::kBlack, arrow.Size());
        }
    }
    const CZavuTextColorScope color(dc, m_pGrid->m_PrintColors.text);
    m_pGrid->DoDrawText(dc, GetColumnName(column), text, GetCaptionFormat(column), &clip);
    // A column that begins left of the clip gets no line, as its left edge is not in this part.
    if (rect.left >= clip.left && rect.left <= clip.right) {
        DrawLine(dc, rect.left, rect.top, rect.left, rect.bottom);
    }
}
