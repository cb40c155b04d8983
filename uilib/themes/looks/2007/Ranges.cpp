// Scroll bars, sliders and progress bars.

#include <algorithm>
#include <cstdint>

#include "platform/controls/ranges/TrackBarMessages.h"
#include "uilib/controls/SafeHwnd.h"
#include "uilib/controls/ranges/ScrollBar.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/ribbon/elements/RibbonProgressBar.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/Fills.h"

namespace {

using Align = CZavuToolBarImages::Align;
using ScrollBarSkins = CZavuControlRenderer[2][2];

// A null scroll bar counts as not standing on a frame, so Pick gives it the second skin of a pair.
bool IsOnFrame(const CZavuScrollBar* scrollBar) {
    return scrollBar && scrollBar->GetVisualStyle() == CZavuScrollBar::StyleFrame;
}

// The first index is the direction, the second the place: a horizontal bar on a frame takes
// [0][0], a vertical one elsewhere takes [1][1]. The skin arrays have to be filled in that same
// order.
const CZavuControlRenderer& Pick(const ScrollBarSkins& skins, const CZavuScrollBar* scrollBar, BOOL horizontal) {
    return skins[horizontal ? 0 : 1][IsOnFrame(scrollBar) ? 0 : 1];
}

// A quick access copy counts as lying even when its style has TBS_VERT, so the channel and the
// thumb both ask here rather than test the style themselves.
bool IsStanding(const ZAVU_RIBBON_SLIDER& slider) {
    return (slider.style & TBS_VERT) != 0 && !slider.isQuickAccessCopy;
}

// Takes the margin off across the bar's run and leaves its length alone: a horizontal bar loses it
// at top and bottom, a vertical one at left and right.
CRect Narrowed(const CRect& rect, BOOL horizontal, int by) {
    return Deflated(rect, horizontal ? 0 : by, horizontal ? by : 0);
}

}  // namespace

// ---- scroll bars ----

BOOL CZavuVisualManager2007::IsOwnerDrawScrollBar() {
    // Looks at the skins for bars that are not on a frame, in both directions. One missing track
    // or thumb is enough to answer FALSE, whereas missing frame skins do not count here.
    for (const ScrollBarSkins* skins : {&m_ctrlScrollBarBack, &m_ctrlScrollBarThumbBack}) {
        if (!CanDraw((*skins)[0][1]) || !CanDraw((*skins)[1][1])) {
            return FALSE;
        }
    }
    return TRUE;
}

void CZavuVisualManager2007::OnScrollBarFillBackground(CDC* dc, CZavuScrollBar* scrollBar, CRect rect, BOOL horizontal,
                                                       BOOL, BOOL pressed, BOOL, BOOL) {
    Pick(m_ctrlScrollBarBack, scrollBar, horizontal).Draw(dc, rect, pressed ? 1 : 0);
}

// Paints in layers: the track first, then the thumb, then the grip if it fits. A disabled bar
// stops after the track and so shows no thumb at all.
void CZavuVisualManager2007::OnScrollBarDrawThumb(CDC* dc, CZavuScrollBar* scrollBar, CRect rect, BOOL horizontal,
                                                  BOOL highlighted, BOOL pressed, BOOL disabled) {
    Pick(m_ctrlScrollBarBack, scrollBar, horizontal).Draw(dc, rect);
    if (disabled) {
        return;
    }
    // From here on rect is the thumb alone. The track above had to be drawn with the full rect, or
    // a strip one line wide would stay unpainted on both sides.
    rect = Narrowed(rect, horizontal, IsOldStyleType() ? 0 : LineWidth());
    const int image = SkinStateOf(false, pressed, highlighted);
    Pick(m_ctrlScrollBarThumbBack, scrollBar, horizontal).Draw(dc, rect, image);

    constexpr int kAroundGrip = 4;
    const CZavuControlRenderer& grip = Pick(m_ctrlScrollBarThumbIcon, scrollBar, horizontal);
    const CSize room = rect.Size() - grip.GetParams().m_rectImage.Size();
    // The grip needs more than four spare pixels in both directions. A thumb of 17 by 12 with a
    // grip of 8 by 8 leaves 9 by 4, and as 4 is not more than 4 the grip is left out.
    if (room.cx > kAroundGrip && room.cy > kAroundGrip) {
        grip.FillInteriorAligned(dc, rect + CSize(LineWidth(), LineWidth()), Align::Center, Align::Center, image);
    }
}

void CZavuVisualManager2007::OnScrollBarDrawButton(CDC* dc, CZavuScrollBar* scrollBar, CRect rect, BOOL horizontal,
                                                   BOOL highlighted, BOOL pressed, BOOL first, BOOL disabled) {
    if (!CanDrawStyleImages()) {
        return;
    }
    Pick(m_ctrlScrollBarBack, scrollBar, horizontal).Draw(dc, rect);
    const bool isBarHot = scrollBar && scrollBar->IsHot();
    if (!disabled) {
        // These number the pictures of m_ctrlScrollBarItem, so their order must match the skin.
        // SkinStateOf cannot serve here, as it is not told that the mouse is elsewhere on the bar.
        enum { kAtRest, kBarHot, kHot, kPressed };
        rect = Narrowed(rect, horizontal, IsOldStyleType() ? 0 : LineWidth());
        // The strongest state wins: pressed before highlighted, and both before the state in which
        // only the bar as a whole is hot.
        Pick(m_ctrlScrollBarItem, scrollBar, horizontal)
            .Draw(dc, rect,
                  pressed       ? kPressed
                  : highlighted ? kHot
                  : isBarHot    ? kBarHot
                                : kAtRest);
    }
    const int glyph = horizontal ? first ? CZavuMenuImages::kMarkerLeft : CZavuMenuImages::kMarkerRight
                      : first    ? CZavuMenuImages::kLargeArrowUp
                                 : CZavuMenuImages::kLargeArrowDown;
    // The light glyph is for a frame's bar at rest under the highlighted ribbon panel look. Once
    // the bar is hot the dark glyph is used again, and a disabled button is gray in either case.
    const bool isOnDark = !isBarHot && IsOnFrame(scrollBar) && IsRibbonHighlightPanel();
    CZavuMenuImages::DrawCentered(dc, glyph, rect,
                                  disabled   ? CZavuMenuImages::kGray
                                  : isOnDark ? CZavuMenuImages::kLightGray
                                             : CZavuMenuImages::kSecondBlack);
}

// ---- sliders ----

void CZavuVisualManager2007::OnDrawSliderCtrlChannel(CDC* dc, CZavuSliderState* slider, BOOL vertical, CRect rect,
                                                     BOOL onGlass) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawSliderCtrlChannel(dc, slider, vertical, rect, onGlass);
    }
    const CWnd* const window = slider ? slider->GetControlWnd() : nullptr;
    // The window is null when there is no slider, so it has to be tested before its style is read.
    // Without a selection range the channel is just a two-pen line along the slider.
    if (!SafeHwnd(window) || !(window->GetStyle() & TBS_ENABLESELRANGE)) {
        return DrawSeparatorWithPens(dc, rect, m_penBottomLineLight, m_penSeparator2, !vertical);
    }
    FillSolid(dc, rect, m_clrToolBarGradientLight);
    // The selection goes over the trough and under the sunken edge. It is narrowed by one pixel
    // across the channel, so that it keeps clear of the long sides.
    FillSolid(dc, Narrowed(slider->GetSelectionRect(), !vertical, 1), GlobalData().clrHilite);
    DrawSunken(dc, rect);
}

void CZavuVisualManager2007::OnDrawSliderCtrlThumb(CDC* dc, CZavuSliderState* slider, CRect rect, BOOL highlighted,
                                                   BOOL pressed, BOOL disabled, BOOL vertical, BOOL ticksTopLeft,
                                                   BOOL ticksBottomRight, BOOL onGlass) {
    // Shape 0 has no ticks at the top or left, 1 has ticks on both sides, 2 only at the top or
    // left. Vertical thumbs follow three places on: a vertical one with ticks on both sides takes
    // 1 + 3 = 4.
    const int shape = !ticksTopLeft ? 0 : ticksBottomRight ? 1 : 2;
    const CZavuControlRenderer& skin = m_ctrlSliderThumb[shape + (vertical ? 3 : 0)];
    const CRect sides = skin.GetParams().m_rectSides;
    // The fixed sides of the skin must leave at least one pixel between them. With sides of 5 and
    // 5, a thumb 10 wide is already too small and is drawn by the base class.
    if (!CanDraw(skin) || sides.left + sides.right >= rect.Width() || sides.top + sides.bottom >= rect.Height()) {
        return CZavuVisualManager2003::OnDrawSliderCtrlThumb(dc, slider, rect, highlighted, pressed, disabled, vertical,
                                                             ticksTopLeft, ticksBottomRight, onGlass);
    }
    skin.Draw(dc, rect, SkinStateOf(disabled, pressed, highlighted));
}

// ---- progress ----

void CZavuVisualManager2007::OnDrawRibbonProgressBar(CDC* dc, CZavuRibbonProgressBar* progressBar, CRect bar,
                                                     CRect chunk, BOOL infinite) {
    const bool isStanding = progressBar ? progressBar->IsDrawnVertical() : bar.Height() > bar.Width();
    const CZavuControlRenderer& back = m_ctrlRibbonProgressBack[isStanding];
    const CZavuControlRenderer& fill = m_ctrlRibbonProgressNormal[isStanding];
    if (!CanDraw(back) || !fill.IsValid()) {
        return CZavuVisualManager2003::OnDrawRibbonProgressBar(dc, progressBar, bar, chunk, infinite);
    }
    back.Draw(dc, bar);
    const CRect corners = back.GetParams().m_rectCorners;
    bar.DeflateRect(corners.left, corners.top, corners.right, corners.bottom);
    if (const CZavuControlRenderer& phases = m_ctrlRibbonProgressInfinity[isStanding];
        infinite && progressBar && phases.IsValid()) {
        // The difference is taken in 64 bits, since nMax less nMin may not fit an int when the two
        // are far apart.
        const std::int64_t range = std::int64_t{progressBar->nMax} - progressBar->nMin;
        if (range > 0) {
            const std::int64_t done =
                std::clamp<std::int64_t>(std::int64_t{progressBar->nPos} - progressBar->nMin, 0, range);
            // Dividing by range + 1 keeps the index below the image count. With 4 pictures and a
            // range of 100, position 50 gives 200 / 101 = 1 and position 100 gives 400 / 101 = 3,
            // the last one.
            phases.Draw(dc, bar, static_cast<int>(phases.GetImageCount() * done / (range + 1)));
        }
        return;
    }
    if (!chunk.IntersectRect(&chunk, &bar)) {
        if (infinite || isStanding || !progressBar || progressBar->nPos <= progressBar->nMin) {
            return;
        }
        // Of the first steps only the foremost edge is to be seen.
        chunk = CRect(bar.left, bar.top, bar.left, bar.bottom);
    }
    if (infinite) {
        return fill.Draw(dc, chunk);
    }
    // The fill is as long as the bar, and slides in.
    const CZavuSavedDC saved(dc);
    // The clip must be set before the fill is drawn, because the shifted fill reaches outside the
    // bar. The saved DC keeps this clip from outlasting the method.
    dc->IntersectClipRect(&bar);
    // For a bar from 0 to 100 and a chunk ending at 30 the shift is -70, so the fill spans -70 to
    // 30 and 0 to 30 is seen. A standing bar grows upwards: a chunk top of 70 moves the fill down
    // by 70.
    const CRect slid = bar + (isStanding ? CSize(0, chunk.top - bar.top) : CSize(chunk.right - bar.right, 0));
    fill.Draw(dc, slid);
    const CZavuControlRenderer& end = m_ctrlRibbonProgressNormalExt[isStanding];
    const CSize size = end.GetParams().m_rectImage.Size();
    end.Draw(dc, isStanding ? CRect(slid.left, slid.top - size.cy, slid.right, slid.top)
                            : CRect(slid.right, slid.top, slid.right + size.cx, slid.bottom));
}

// ---- the sliders of the ribbon's status bar ----

void CZavuVisualManager2007::OnDrawRibbonSliderButton(CDC* dc, const ZAVU_RIBBON_SLIDER* slider, CRect rect,
                                                      BOOL zoomOut, BOOL highlighted, BOOL pressed, BOOL disabled) {
    const CZavuControlRenderer& skin = zoomOut ? m_ctrlRibbonSliderBtnMinus : m_ctrlRibbonSliderBtnPlus;
    if (!CanDraw(skin)) {
        return CZavuVisualManager2003::OnDrawRibbonSliderButton(dc, slider, rect, zoomOut, highlighted, pressed,
                                                                disabled);
    }
    // A button held down while the mouse is off it is not shown as pressed; the thumb further down
    // passes its pressed state on unchanged.
    skin.FillInteriorAligned(dc, rect, Align::Center, Align::Center,
                             SkinStateOf(disabled, pressed && highlighted, highlighted));
}

void CZavuVisualManager2007::OnDrawRibbonSliderChannel(CDC* dc, const ZAVU_RIBBON_SLIDER* slider, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawRibbonSliderChannel(dc, slider, rect);
    }
    const bool isStanding = IsStanding(*slider);
    DrawSeparatorWithPens(dc, rect, m_penBottomLineLight, m_penSeparator2, !isStanding);
    // The mark in its middle.
    const CPoint middle(rect.left + rect.Width() / 2 - 1, rect.top + rect.Height() / 2 - 1);
    // The mark is two pixels thick and stands out two pixels on either side of the channel. For a
    // lying channel from 0 to 100, middle.x is 49 and the mark covers 49 to 51.
    const CRect mark = isStanding ? CRect(rect.left - 2, middle.y, rect.right + 2, middle.y + 2)
                                  : CRect(middle.x, rect.top - 2, middle.x + 2, rect.bottom + 2);
    // The mark crosses the channel, hence the direction flag is the opposite of the one used for
    // the channel.
    DrawSeparatorWithPens(dc, mark, m_penBottomLineLight, m_penSeparator2, isStanding);
}

void CZavuVisualManager2007::OnDrawRibbonSliderThumb(CDC* dc, const ZAVU_RIBBON_SLIDER* slider, CRect rect,
                                                     BOOL highlighted, BOOL pressed, BOOL disabled) {
    // TBS_BOTH has to be tested before TBS_TOP, as it wins when both are set. The numbering of the
    // shapes is the same as for the slider control's thumb.
    const int shape = slider->style & TBS_BOTH ? 1 : slider->style & TBS_TOP ? 2 : 0;
    const CZavuControlRenderer& skin = m_ctrlRibbonSliderThumb[shape + (IsStanding(*slider) ? 3 : 0)];
    if (!CanDraw(skin)) {
        return CZavuVisualManager2003::OnDrawRibbonSliderThumb(dc, slider, rect, highlighted, pressed, disabled);
    }
    skin.FillInteriorAligned(dc, rect, Align::Center, Align::Center, SkinStateOf(disabled, pressed, highlighted));
}
