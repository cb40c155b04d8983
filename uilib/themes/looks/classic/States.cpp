/*
 * Draws the frame, ground, text and arrows of an element from a state number and a colour, both
 * chosen by the caller. The methods decide whether that state shows at all and which pixels it
 * covers. They keep no state between calls, and the arrows read their direction from the same
 * constants as the states.
 */
#include "uilib/foundation/PenSelector.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"

namespace {

// The states that both frame methods show. OnFillStateRect has a narrower test of its own and
// leaves out the focused state.
bool IsMarked(int state) {
    return state == CZavuVisualManager::kElementPressed || state == CZavuVisualManager::kElementHot ||
           state == CZavuVisualManager::kElementFocused;
}

}  // namespace

void CZavuVisualManager::OnDrawStateFrame(CDC* dc, CObject*, CObject*, CRect rect, int state, COLORREF color) {
    if (IsMarked(state)) {
        --rect.bottom;
        // High contrast gets an outline in place of a fill, so the text keeps its ordinary ground.
        GlobalData().IsHighContrast() ? DrawFrame(dc, rect, color) : FillSolid(dc, rect, color);
    }
}

void CZavuVisualManager::OnDrawStateFrameAlt(CDC* dc, CObject*, CObject*, CRect rect, int state, COLORREF color) {
    if (!IsMarked(state)) {
        return;
    }
    if (GlobalData().IsHighContrast()) {
        DrawFrame(dc, rect, color);
        return;
    }
    // Unlike OnDrawStateFrame, this leaves the left column free instead of the bottom row, and
    // does so for the fill but not for the outline.
    ++rect.left;
    FillSolid(dc, rect, color);
}

void CZavuVisualManager::OnFillStateRect(CDC* dc, CObject*, CRect rect, int state, COLORREF color) {
    if (state == kElementPressed || state == kElementHot) {
        FillSolid(dc, rect, color);
    }
}

void CZavuVisualManager::OnDrawStateText(CDC* dc, CObject*, const CString& text, CRect rect, int state,
                                         COLORREF color) {
    rect.DeflateRect(GlobalData().Scale(2), 0);
    if (state == kElementPressed) {
        // Moves the left edge by 1 and the top by 2. As the text is centred, it shifts by about
        // half of that, roughly one pixel down.
        rect.DeflateRect(1, 2, 0, 0);
    }
    DrawColoredText(dc, text, rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS, color);
}

void CZavuVisualManager::OnDrawStateArrow(CDC* dc, CObject*, CObject*, CRect rect, int direction, COLORREF color) {
    const int unit = LineWidth();
    const int x = rect.CenterPoint().x + 1;
    const int y = rect.CenterPoint().y;
    // With a unit of 1 and x = 11, y = 10, the corners are (8, 10), (14, 10) and (11, 13).
    POINT down[] = {{x - 3 * unit, y}, {x + 3 * unit, y}, {x, y + 3 * unit}};
    POINT right[] = {{x - 2 * unit, y - 3 * unit}, {x - 2 * unit, y + 3 * unit}, {x + unit, y}};
    const CZavuPenSelector pen(*dc, color);
    CBrush brush(color);
    CBrush* formerBrush = dc->SelectObject(&brush);
    dc->Polygon(direction == kElementPressed ? down : right, 3);
    // The brush is a local object, so it has to leave the device context before it is destroyed.
    dc->SelectObject(formerBrush);
}

void CZavuVisualManager::OnDrawStateArrowAlt(CDC* dc, CObject*, CRect rect, int direction, COLORREF color) {
    const int shift = direction == kElementPressed ? 1 : 0;
    const CPoint center = rect.CenterPoint() + CSize(shift, shift);
    const CZavuPenSelector pen(*dc, color);
    const int thickness = 2 * LineWidth();
    // Draws two chevrons, each thickened by repeating it one pixel further right. With a thickness
    // of 2 they start at -2 and -1, and at +2 and +3, from the centre.
    for (int line = 0; line < thickness; ++line) {
        DrawChevron(dc, center.x - thickness + line, center.y);
        DrawChevron(dc, center.x + thickness + line, center.y);
    }
}

// Draws one "<" with the pen that the caller has selected. LineTo leaves out its end point, so the
// last line aims one pixel further and both arms come out equally long.
void CZavuVisualManager::DrawChevron(CDC* dc, int x, int y) {
    const int reach = 2 * LineWidth();
    dc->MoveTo(x, y - reach);
    dc->LineTo(x - reach, y);
    dc->LineTo(x + 1, y + reach + 1);
}

BOOL CZavuVisualManager::OnDrawOptionalPart(DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD, DWORD) {
    return FALSE;
}
