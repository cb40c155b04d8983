// Bars and their buttons.

#include <algorithm>

#include "platform/app/core/WinThread.h"
#include "platform/app/frames/FrameWnd.h"
#include "uilib/controls/SafeHwnd.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/themes/looks/2003/ThemeParts.h"
#include "uilib/themes/looks/2003/VisualManager2003.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/TabShapes.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/CustomizeButton.h"

namespace {

/// Of a toolbar's height, in its light colour.
constexpr int kFlatShare = 25;

// Also true for a bar in dialog colours on a full-colour screen. Most drawing methods below ask
// this first and hand such bars to CZavuVisualManagerXP, so a change here moves ground, border,
// gripper and separator together.
bool HasPlainColors(const CWnd* bar) {
    return !GlobalData().HasFullColors() || HasDialogColors(bar);
}

bool IsOnDockBar(const CZavuToolBar& toolbar) {
    return toolbar.IsDocked() && toolbar.GetParentDockBar();
}

/// The button, if it is a chevron that is drawn as the end of its toolbar.
CCustomizeButton* AsToolBarEnd(CZavuToolbarButton* button) {
    // The cast gives null for a null button and for buttons of another class, so callers may pass
    // toolbar.pChevron untested. The test for m_pToolBar lets callers follow that pointer without
    // a check of their own.
    auto* const chevron = dynamic_cast<CCustomizeButton*>(button);
    return chevron && chevron->m_bExtraSizeValid && !chevron->m_bOnRebar && chevron->m_pToolBar &&
                   GlobalData().HasFullColors()
               ? chevron
               : nullptr;
}

/// In its client coordinates.
CRect WindowRectOf(const CWnd& window) {
    CRect rect;
    window.GetWindowRect(&rect);
    // Client coordinates start inside the frame, so the frame lies at negative places: with a
    // frame of 2 pixels the left edge comes out as -2.
    window.ScreenToClient(&rect);
    // In a mirrored window the mapping can exchange left and right; the sums made with this
    // rectangle need left below right.
    rect.NormalizeRect();
    return rect;
}

}  // namespace

// ---- grounds ----

void CZavuVisualManager2003::OnFillBarBackground(CDC* dc, CWnd* bar, CRect client, CRect clip, BOOL nonClient) {
    // The order of the cases matters: the first that fits paints the bar. What reaches the toolbar
    // cases at the end has passed the tests for status, caption, popup and tool box bars.
    const BarKind kind = KindOfBar(bar);
    // The null test stands first because the later cases work on the bar itself.
    if (!bar || IsReBarOrOnOne(bar) || HasPlainColors(bar) || kind == BarKind::ColorBar ||
        kind == BarKind::Calculator || kind == BarKind::CalendarBar) {
        return CZavuVisualManagerXP::OnFillBarBackground(dc, bar, client, clip, nonClient);
    }
    // A ribbon status bar needs only the open theme, a plain one also m_bThemedStatusBar. When
    // this fails, a status bar that is no CZavuToolBar ends in the shared gradient below.
    if (m_hThemeStatusBar && (kind == BarKind::RibbonStatusBar || (kind == BarKind::StatusBar && m_bThemedStatusBar))) {
        DrawPart(m_hThemeStatusBar, dc, 0, 0, client);
    } else if (kind == BarKind::CaptionBar) {
        FillCaptionBar(dc, bar, client);
    } else if (IsPopupBar(kind)) {
        // An empty clip means that the whole client rectangle is to be filled. The gutter's
        // gradient goes on top, so it has to come after this fill.
        dc->FillRect(clip.IsRectEmpty() ? &client : &clip, &m_brMenuLight);
        CZavuDrawManager(*dc).FillGradient(GetGutter(bar, client), m_clrToolBarGradientLight, m_clrToolBarGradientDark,
                                           FALSE, 35);
    } else if (kind == BarKind::ToolBox) {
        FillAcross(dc, client, m_clrBarGradientLight, m_clrBarGradientDark);
    } else if (auto* const toolbar = dynamic_cast<CZavuToolBar*>(bar); !toolbar || kind == BarKind::MenuBar) {
        // A menu bar is sent here even if it is a CZavuToolBar, so that it blends with the bars
        // around it. Past this case `toolbar` cannot be null, and the cases below dereference it.
        FillSharedGradient(dc, bar, client);
    } else if (nonClient && kind != BarKind::DropDownToolBar) {
        // In a non-client call `client` is the whole window. A docked toolbar gets the frame with
        // the parent's ground at its corner, while others get the plain gradient. The chevron
        // follows, because either fill would paint over it.
        IsOnDockBar(*toolbar) ? FillToolBarFrame(dc, *toolbar, client) : FillToolBar(dc, *toolbar, client, kFlatShare);
        DrawChevronInFrame(dc, *toolbar, client);
    } else {
        // The gradient is that of the whole window, and goes on in its frame.
        FillToolBar(dc, *toolbar, IsOnDockBar(*toolbar) ? client | WindowRectOf(*toolbar) : client, kFlatShare);
    }
}

// A message bar runs across, the others upwards. CLR_NONE means that the bar has no colour of its
// own and takes the look's two; otherwise both ends are derived from the bar's colour.
void CZavuVisualManager2003::FillCaptionBar(CDC* dc, const CWnd* bar, const CRect& client) const {
    if (const CaptionBarFacts facts = CaptionBarFactsOf(bar); facts.isMessageBar) {
        FillAcross(dc, client, m_clrBarGradientDark, m_clrBarGradientLight);
    } else if (facts.background == CLR_NONE) {
        FillUpwards(dc, client, m_clrCaptionBarGradientDark, m_clrCaptionBarGradientLight);
    } else {
        FillUpwards(dc, client, facts.background, Scaled(facts.background, 150));
    }
}

/// All bars that are no toolbars lie on one gradient, which is as wide as the screen.
void CZavuVisualManager2003::FillSharedGradient(CDC* dc, CWnd* bar, CRect client) {
    const BarKind kind = KindOfBar(bar);
    const auto* const controlBar = dynamic_cast<const CZavuBaseControlBar*>(bar);
    const CWnd* const frame = g_pTopLevelFrame ? g_pTopLevelFrame : AfxGetMainWnd();
    // Unless the bar is aligned right, the gradient begins at the left edge of the given
    // rectangle.
    int start = client.left;
    // A bar at the right edge must carry on the gradient from the frame's left edge, or it would
    // begin again with the dark colour. The frame can be null when there is no main window, so it
    // is tested before it is used.
    if ((kind == BarKind::DockBar || kind == BarKind::AutoHideDockBar || kind == BarKind::AutoHideToolBar) &&
        controlBar && controlBar->GetCurrentAlignment() == CBRS_ALIGN_RIGHT && SafeHwnd(frame)) {
        CRect whole;
        frame->GetClientRect(&whole);
        frame->MapWindowPoints(bar, &whole);
        // For a bar lying 900 pixels into the frame, whole.left is -900 in the bar's coordinates,
        // and so is the start. The smaller value is taken, so no x inside the bar lies before the
        // start and the share cannot be negative.
        start = std::min(whole.left, client.left);
    }
    // Only the stretch of it that the bar covers is painted.
    const double length = GlobalData().rectVirtualScreen.Width() + 10;
    // With a virtual screen 1910 wide, length is 1920. A bar 200 wide that starts at -900 gets the
    // shares 900/1920 = 0.47 and 1100/1920 = 0.57 at its two edges. The upper limit of 1.0 holds
    // the light colour beyond the gradient's end, and the 10 added to the width keeps the divisor
    // above zero.
    const auto colorAt = [&](int x) {
        return CZavuDrawManager::InterpolateColor(m_clrBarGradientDark, m_clrBarGradientLight,
                                                  std::min((x - start) / length, 1.0));
    };
    FillAcross(dc, client, colorAt(client.left), colorAt(client.right));
}

// The direction comes from the bar's style bits, not from IsHorizontal(), which the callers use
// for lines and chevrons. The upright gradient has its own pair of colours and names the light one
// first.
void CZavuVisualManager2003::FillToolBar(CDC* dc, const CZavuToolBar& toolbar, const CRect& rect, int flatShare) const {
    if (toolbar.GetBarStyle() & CBRS_ORIENT_HORZ) {
        CZavuDrawManager(*dc).FillGradient(rect, m_clrToolBarGradientDark, m_clrToolBarGradientLight, TRUE, flatShare);
    } else {
        CZavuDrawManager(*dc).FillGradient(rect, m_clrToolBarGradientVertLight, m_clrToolBarGradientVertDark, FALSE,
                                           flatShare);
    }
}

// Builds the frame in layers: the parent's ground, the middle, the two edge columns, then the
// bottom line. Each covers part of the one before, so the order has to stay.
void CZavuVisualManager2003::FillToolBarFrame(CDC* dc, CZavuToolBar& toolbar, const CRect& client) {
    const auto [left, top, right, bottom] = static_cast<RECT>(client);
    if (auto* const parent = dynamic_cast<CZavuBaseControlBar*>(toolbar.GetParent())) {
        // It shows at the round corners.
        CRect ground;
        parent->GetClientRect(&ground);
        // Moves the parent's client rectangle into the toolbar's window coordinates. With the
        // toolbar at (30, 4) in a parent of 800 by 26, the ground becomes (-30, -4, 770, 22), so
        // the parent's gradient continues without a step under the toolbar.
        CRect place = WindowRectOf(toolbar);
        toolbar.MapWindowPoints(parent, &place);
        ground -= place.TopLeft();
        OnFillBarBackground(dc, parent, ground, ground, FALSE);
    }
    // The middle leaves one column free on each side. The left column starts one pixel lower, so
    // the pixel at the top left keeps the parent's ground. The edge columns have no flat share.
    FillToolBar(dc, toolbar, Deflated(client, 1, 0), kFlatShare);
    FillToolBar(dc, toolbar, CRect(left, top + 1, left + 1, bottom), 0);
    FillToolBar(dc, toolbar, CRect(right - 1, top, right, bottom), 0);

    // The line stops short of the chevron, which DrawChevronInFrame paints up to the window's
    // edges. Without a chevron the size is zero and the line runs on.
    const CSize chevron = toolbar.pChevron ? toolbar.pChevron->rect.Size() : CSize(0, 0);
    if (toolbar.IsHorizontal()) {
        DrawLine(dc, {left + 2, bottom - 1}, {right - chevron.cx, bottom - 1}, m_clrToolBarBottomLine);
    } else {
        DrawLine(dc, {right - 1, top + 2}, {right - 1, bottom - 2 - chevron.cy}, m_clrToolBarBottomLine);
    }
}

// In full colours nothing is drawn and `rect` stays as it came, since OnFillBarBackground has its
// own non-client painting for the frame.
void CZavuVisualManager2003::OnDrawBarBorder(CDC* dc, CZavuBaseControlBar* bar, CRect& rect) {
    if (HasPlainColors(bar)) {
        CZavuVisualManagerXP::OnDrawBarBorder(dc, bar, rect);
    }
}

BOOL CZavuVisualManager2003::IsToolbarRoundShape(CZavuToolBar* toolbar) {
    return KindOfBar(toolbar) != BarKind::MenuBar;
}

// ---- grippers and separators ----

void CZavuVisualManager2003::FitToImages(CZavuBaseControlBar* bar, CRect& rect, BOOL horizontalBar) {
    // For null or a bar that is no toolbar the cast fails and the rectangle stays whole.
    // OnDrawBarGripper relies on this when it is called without a bar.
    if (const auto* const toolbar = dynamic_cast<const CZavuToolBar*>(bar)) {
        const CSize button = CZavuToolBar::bLargeIcons ? CSize(toolbar->GetColumnWidth(), toolbar->GetRowHeight())
                                                       : toolbar->GetButtonSize();
        // Takes half of the room between button and image off each side, across the bar's
        // direction only. A button 22 high with an image of 16 leaves 6, so a horizontal bar loses
        // 3 at the top and 3 at the bottom. The limit of 0 keeps an image larger than its button
        // from widening the rectangle.
        const CSize margins = button - toolbar->GetScaledImageSize();
        rect.DeflateRect(horizontalBar ? 0 : std::max<int>(margins.cx / 2, 0),
                         horizontalBar ? std::max<int>(margins.cy / 2, 0) : 0);
    }
}

// Returns cells, not dots: each has room for a dot and the gap after it. They form one line along
// the gripper, at its right edge for a horizontal bar and at its bottom edge otherwise. The cell
// must be larger than zero in that direction, because it is a divisor.
std::vector<CRect> CZavuVisualManager2003::PlaceGripperDots(CZavuBaseControlBar* bar, CRect rect, BOOL horizontalBar,
                                                            CSize cell) {
    FitToImages(bar, rect, horizontalBar);
    const int length = horizontalBar ? rect.Height() : rect.Width();
    const int step = horizontalBar ? cell.cy : cell.cx;
    // Scaled lengths are cut to whole pixels, which must not cost a dot.
    const int lost = (step - 1) / 4;
    // One cell fewer than fit is used, and the rest is shared between both ends. A length of 16
    // with cells of 4 gives 16/4 - 1 = 3 dots, at 2, 6 and 10. At one and a half times the size,
    // 23 with cells of 6 has lost = 1 and gives 24/6 - 1 = 3 again, where 23/6 - 1 would give 2. A
    // gripper too short gives 0 or less, and the list stays empty.
    const int count = (length + lost) / step - 1;
    std::vector<CRect> dots;
    for (int i = 0, along = (length - count * step) / 2; i < count; ++i, along += step) {
        dots.emplace_back(horizontalBar ? CPoint(rect.right - cell.cx, rect.top + along)
                                        : CPoint(rect.left + along, rect.bottom - cell.cy),
                          cell);
    }
    return dots;
}

void CZavuVisualManager2003::OnDrawBarGripper(CDC* dc, CRect rect, BOOL horizontalBar, CZavuBaseControlBar* bar) {
    if (HasPlainColors(bar)) {
        return CZavuVisualManagerXP::OnDrawBarGripper(dc, rect, horizontalBar, bar);
    }
    const int step = GlobalData().Scale(4);
    const int side = GlobalData().Scale(2);
    const int highlight = GlobalData().Scale(1);
    for (const CRect& cell : PlaceGripperDots(bar, rect, horizontalBar, CSize(step, step))) {
        const CRect dot(cell.TopLeft(), CSize(side, side));
        // The highlight is drawn first and shifted, so that the dot covers their overlap and only
        // a rim shows below and to the right.
        if (m_bGripperHighlight) {
            FillSolid(dc, dot + CSize(highlight, highlight), GlobalData().clrBtnHilite);
        }
        FillSolid(dc, dot, m_clrGripperDots);
    }
}

void CZavuVisualManager2003::OnDrawSeparator(CDC* dc, CZavuBaseControlBar* bar, CRect rect, BOOL horizontalBar) {
    const BarKind kind = KindOfBar(bar);
    if (!HasPlainColors(bar) && kind == BarKind::RibbonStatusBar && m_hThemeStatusBar) {
        // The negative amounts enlarge the rectangle, by 1 at the sides and 5 at top and bottom.
        DrawPart(m_hThemeStatusBar, dc, SP_PANE, 0, Deflated(rect, -1, -5));
        return;
    }
    if (HasPlainColors(bar) || !IsToolBar(kind) || IsPopupBar(kind)) {
        return CZavuVisualManagerXP::OnDrawSeparator(dc, bar, rect, horizontalBar);
    }
    FitToImages(bar, rect, horizontalBar);
    // The dark line lies just before the middle and the light one a pixel further both ways. For a
    // rectangle from 10 to 16 the dark line stands at x = 10 - 1 + 3 = 12 and the light one at 13.
    const CPoint from = horizontalBar ? CPoint(rect.left - 1 + rect.Width() / 2, rect.top)
                                      : CPoint(rect.left, rect.top - 1 + rect.Height() / 2);
    const CPoint to = horizontalBar ? CPoint(from.x, rect.bottom - 1) : CPoint(rect.right - 1, from.y);
    DrawLine(dc, from, to, ColorOf(m_penSeparator));
    DrawLine(dc, from + CSize(1, 1), to + CSize(1, 1), ColorOf(m_penSeparatorLight));
}

// ---- the end of a toolbar ----

/// Its button reaches to the window's edges; `client` is the whole window.
void CZavuVisualManager2003::DrawChevronInFrame(CDC* dc, CZavuToolBar& toolbar, CRect client) {
    CCustomizeButton* const chevron = AsToolBarEnd(toolbar.pChevron);
    if (!chevron || chevron->rect.IsRectEmpty()) {
        return;
    }
    const CRect window = WindowRectOf(toolbar);
    const BOOL isHorizontal = toolbar.IsHorizontal();
    if (isHorizontal) {
        // The button's rectangle is in client coordinates, `client` in those of the window, so
        // only the distance to the far edge is carried over. With the window's right edge at 202
        // and the button's left at 188 that is 14, and the end takes the last 14 pixels. The width
        // of the frame beyond the button is stored in m_sizeExtra.
        client.left = client.right - (window.right - chevron->rect.left);
        chevron->m_sizeExtra = CSize(0, window.bottom - chevron->rect.bottom);
    } else {
        client.top = client.bottom - (window.bottom - chevron->rect.top);
        chevron->m_sizeExtra = CSize(window.right - chevron->rect.right, 0);
    }
    // The chevron is taken to be the toolbar's last button. An open menu counts as highlighted and
    // goes before pressed.
    const bool isHot = toolbar.IsButtonHighlighted(toolbar.GetCount() - 1) || chevron->IsDroppedDown();
    OnDrawCustomizeButton(dc, client, isHorizontal,
                          isHot               ? kStateHighlighted
                          : chevron->IsDown() ? kStatePressed
                                              : kStateNormal,
                          chevron->HasCustomizeCommand(), chevron->HasHiddenButtons());
}

void CZavuVisualManager2003::OnFillButtonInterior(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {
    CCustomizeButton* const chevron = AsToolBarEnd(button);
    if (!chevron) {
        return CZavuVisualManagerXP::OnFillButtonInterior(dc, button, rect, state);
    }
    // The same rectangle as in the frame, so that the two halves fit.
    const BOOL isHorizontal = chevron->m_pToolBar->IsHorizontal();
    // Only the near edge comes from the button; the others are the window's. The part outside the
    // client area was painted by DrawChevronInFrame.
    CRect end = WindowRectOf(*chevron->m_pToolBar);
    (isHorizontal ? end.left : end.top) = isHorizontal ? rect.left : rect.top;
    OnDrawCustomizeButton(dc, end, isHorizontal, state, chevron->HasCustomizeCommand(), chevron->HasHiddenButtons());
    // OnDrawCustomizeButton has already painted the glyphs at this point.
    chevron->m_bDefaultGlyphs = FALSE;
}

void CZavuVisualManager2003::OnDrawButtonBorder(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {
    if (!AsToolBarEnd(button)) {
        CZavuVisualManagerXP::OnDrawButtonBorder(dc, button, rect, state);
    }
}

void CZavuVisualManager2003::OnDrawCustomizeButton(CDC* dc, CRect rect, BOOL horizontal, int state, BOOL canCustomize,
                                                   BOOL hasMoreButtons) {
    // The notch lets the toolbar seem to lie on it.
    const auto [left, top, right, bottom] = static_cast<RECT>(rect);
    const CPoint lying[] = {{left, top},    {left + 2, top + 1}, {left + 3, bottom - 3},
                            {left, bottom}, {right, bottom},     {right, top}};
    const CPoint standing[] = {{left, top},  {left + 3, top + 2}, {right - 3, top + 3},
                               {right, top}, {right, bottom},     {left, bottom}};
    // The polygon clips the gradient and the glyphs alike, as `saved` lives to the end of the
    // method.
    const CZavuSavedDC saved(dc);
    ClipToPolygon(dc, horizontal ? lying : standing);
    // Pressed and highlighted look the same here.
    const bool isLit = state != kStateNormal;
    CZavuDrawManager(*dc).FillGradient(rect, isLit ? m_clrHighlightGradientDark : m_clrCustomizeButtonGradientDark,
                                       isLit ? m_clrHighlightGradientLight : m_clrCustomizeButtonGradientLight,
                                       horizontal);

    // No margin is taken on the far side, which is the right for a horizontal toolbar and the
    // bottom for an upright one.
    rect.DeflateRect(2, 2, horizontal ? 0 : 2, horizontal ? 2 : 0);
    const int times = CZavuToolBar::bLargeIcons ? 2 : 1;
    const CSize size(CZavuMenuImages::Size().cx * times, CZavuMenuImages::Size().cy * times);
    const int cell = size.cy + 2 * GetToolbarSeparatorWidth();
    // White goes first, a pixel down and right, so that the black glyph lies on its own light
    // shadow.
    const auto draw = [&](int glyph, const CRect& place) {
        CZavuMenuImages::DrawCentered(dc, glyph, place + CSize(1, 1), CZavuMenuImages::kWhite, size);
        CZavuMenuImages::DrawCentered(dc, glyph, place, CZavuMenuImages::kBlack, size);
    };
    // The two glyphs sit at opposite ends, so both can show: customizing at the bottom or right,
    // more buttons at the top or left.
    if (canCustomize) {
        horizontal ? draw(CZavuMenuImages::kCustomizeDown, {rect.left, rect.bottom - cell, rect.right, rect.bottom})
                   : draw(CZavuMenuImages::kCustomizeLeft, {rect.right - cell, rect.top + 1, rect.right, rect.bottom});
    }
    if (hasMoreButtons) {
        horizontal ? draw(CZavuMenuImages::kSmallMoreRight, {rect.left, rect.top, rect.right, rect.top + cell})
                   : draw(CZavuMenuImages::kSmallMoreDown, {rect.left, rect.top + 1, rect.left + cell, rect.bottom});
    }
}
