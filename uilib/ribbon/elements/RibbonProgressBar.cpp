/*
 * Keeps a range and a position and draws them as a bar with a filled part. SetPos clamps the
 * position to the range, CalcChunkRect turns both into the filled rectangle, and the visual
 * manager paints the result. IsDrawnVertical, not bVertical, decides the direction, since a copy
 * on the quick access toolbar lies down. The free function at the end lends the same drawing to
 * callers without a ribbon.
 */
#include "uilib/ribbon/elements/RibbonProgressBar.h"

#include <algorithm>
#include <utility>

#include "uilib/controls/PopupMenus.h"
#include "uilib/controls/ranges/ProgressChunk.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonProgressBar, CZavuBaseRibbonElement)

CZavuRibbonProgressBar::CZavuRibbonProgressBar(UINT id, int width, int height, BOOL vertical)
    : nWidth(width), nHeight(height), bVertical(vertical) {
    nID = id;
}

// The position is not adjusted here, so the range has to be set before the position.
void CZavuRibbonProgressBar::SetRange(int minimum, int maximum) {
    nMin = minimum;
    nMax = maximum;
}

void CZavuRibbonProgressBar::SetPos(int position, BOOL redraw) {
    // In a range of 0 to 100, 130 becomes 100 and -5 becomes 0.
    nPos = std::min(std::max(position, nMin), nMax);
    if (!redraw) {
        return;
    }
    Redraw();
    const CWnd* const window = GetParentWnd();
    // A repaint under an open popup menu also paints over the menu's shadow, so the shadows over
    // this area are renewed, in screen coordinates.
    if (window && window->m_hWnd && CZavuPopupMenus::GetActiveMenu()) {
        CRect screen = rect;
        window->ClientToScreen(&screen);
        CZavuPopupMenus::UpdateShadows(&screen);
    }
}

void CZavuRibbonProgressBar::CalcChunkRect(const CRect& bar, CRect& chunk) const {
    chunk = ProgressChunk(bar, {nMin, nMax, nPos, bInfinite != FALSE, IsDrawnVertical() != FALSE});
}

BOOL CZavuRibbonProgressBar::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    CZavuBaseRibbonElement::SetACCData(parent, data);
    data.role = ROLE_SYSTEM_PROGRESSBAR;
    data.state = STATE_SYSTEM_NORMAL;
    data.defaultAction.Empty();
    data.value.Format(u"%d", nPos);
    return TRUE;
}

CSize CZavuRibbonProgressBar::GetRegularSize(CDC*) {
    CSize size(nWidth, nHeight);
    // A vertical bar of 22 by 100 becomes 100 by 22 there.
    if (bVertical && bQuickAccessCopy) {
        std::swap(size.cx, size.cy);
    }
    // Only the thickness follows the screen's scale, and only half of the way.
    LONG& thickness = IsDrawnVertical() ? size.cx : size.cy;
    // A thickness of 22 at one and a half times the scale gives 33; half of the difference, 11 / 2
    // = 5, is taken off again, which leaves 28. The reference writes the result straight into
    // size.
    const int scaled = Scaled(thickness);
    thickness = scaled - (scaled - thickness) / 2;
    return size;
}

void CZavuRibbonProgressBar::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuBaseRibbonElement::CopyFrom(source);
    const auto* const bar = dynamic_cast<const CZavuRibbonProgressBar*>(&source);
    if (!bar) {
        return;
    }
    nMin = bar->nMin;
    nMax = bar->nMax;
    nPos = bar->nPos;
    nWidth = bar->nWidth;
    nHeight = bar->nHeight;
    bInfinite = bar->bInfinite;
    bVertical = bar->bVertical;
}

void CZavuRibbonProgressBar::OnDraw(CDC* dc) {
    constexpr int kMargin = 5;
    // An empty or reversed range has no meaningful filled part, so nothing is drawn.
    if (rect.IsRectEmpty() || nMin >= nMax) {
        return;
    }
    CRect bar = rect;
    bar.DeflateRect(Scaled(kMargin), Scaled(kMargin));
    CRect chunk;
    CalcChunkRect(bar, chunk);
    CZavuVisualManager::GetInstance()->OnDrawRibbonProgressBar(dc, this, bar, chunk, bInfinite);
}

void CZavuRibbonProgressBar::OnDrawOnList(CDC* dc, const CString& text, int textOffset, CRect line, BOOL, BOOL) {
    const CZavuScopedValue enabled(bDisabled, FALSE);
    CRect bar = line;
    bar.left = line.right - 2 * line.Height();
    line.left += textOffset;
    line.right = bar.left;
    DrawTextOnList(dc, text, line);

    const bool isVertical = IsDrawnVertical();
    bar.DeflateRect(isVertical ? 1 : bar.Width() / 3, isVertical ? bar.Height() / 4 : 1);
    CRect chunk = bar;
    if (isVertical) {
        chunk.top = bar.CenterPoint().y;
    } else {
        chunk.right = bar.CenterPoint().x;
    }
    chunk.DeflateRect(1, 1);
    // While the sample is drawn the position is the middle of the range, 50 for 0 to 100, whatever
    // the real one is. The sum is made in 64 bits, as two large ends would overflow an int.
    const CZavuScopedValue half(nPos, static_cast<int>((static_cast<LONGLONG>(nMin) + nMax) / 2));
    // FALSE makes an infinite bar appear half filled on the list too.
    CZavuVisualManager::GetInstance()->OnDrawRibbonProgressBar(dc, this, bar, chunk, FALSE);
}

void DrawProgressBar(CDC* dc, const CRect& bar, const ProgressState& state) {
    CZavuRibbonProgressBar element(0, 0, 0, state.isVertical);
    // The range must come first: against the default 0 to 100 a position of 500 would be cut to
    // 100. The element is a temporary without a window, so it is not redrawn.
    element.SetRange(state.minimum, state.maximum);
    element.SetPos(state.position, FALSE);
    element.SetInfiniteMode(state.isInfinite);
    CRect chunk;
    element.CalcChunkRect(bar, chunk);
    CZavuVisualManager::GetInstance()->OnDrawRibbonProgressBar(dc, &element, bar, chunk, state.isInfinite);
}
