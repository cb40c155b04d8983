// Popup windows, and the items of other programs' controls.

#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/xp/VisualManagerXP.h"

namespace {

using Shades = std::array<COLORREF, 4>;

// One row of the table below. The four shades are passed on to the gradient calls in the order in
// which they stand here.
struct StateColors {
    int state;
    COLORREF outline;
    Shades fill;
    Shades border;
};

// A state without a row counts as unmarked: DrawStateHighlight draws nothing for it and
// ColorOnMark leaves its text colour alone. Adding a row therefore changes both the drawing and
// the text.
constexpr StateColors kStateColors[] = {
    {CZavuVisualManager::kElementPressed,
     RGB(44, 98, 139),
     {RGB(194, 228, 246), RGB(194, 228, 246), RGB(169, 217, 242), RGB(144, 203, 235)},
     {RGB(104, 135, 153), RGB(110, 141, 159), RGB(96, 134, 157), RGB(82, 126, 152)}},
    {CZavuVisualManager::kElementHot,
     RGB(60, 127, 177),
     {RGB(234, 246, 253), RGB(215, 239, 252), RGB(189, 230, 253), RGB(166, 217, 244)},
     {RGB(250, 253, 254), RGB(245, 251, 254), RGB(238, 249, 254), RGB(232, 245, 252)}},
    {CZavuVisualManager::kElementFocused,
     RGB(142, 143, 143),
     {RGB(242, 242, 242), RGB(234, 234, 234), RGB(220, 220, 220), RGB(207, 207, 207)},
     {RGB(252, 252, 252), RGB(250, 250, 250), RGB(246, 246, 246), RGB(243, 243, 243)}},
};
// A pressed element has a second border inside the first, so these shades stand apart from the
// table.
constexpr Shades kPressedInnerBorder = {RGB(145, 178, 169), RGB(166, 199, 217), RGB(145, 190, 214), RGB(123, 178, 208)};
constexpr COLORREF kPressedCorner = RGB(90, 120, 138);

/// Null for a state that is not marked.
const StateColors* ColorsOf(int state) {
    // Searches the rows by their state member. The pointer leads into the constant table, so it
    // stays valid and nobody has to free it.
    const auto* const found = std::ranges::find(kStateColors, state, &StateColors::state);
    return found == std::end(kStateColors) ? nullptr : found;
}

/// The marks are light, whatever the system's colours.
COLORREF ColorOnMark(int state, COLORREF color) {
    // Black replaces the caller's colour only where the table's light shades were painted. Without
    // full colours the base class paints the states, and the colour passed in still fits.
    return ColorsOf(state) && GlobalData().HasFullColors() ? kBlackColor : color;
}

void Highlight(CDC* dc, const CRect& rect, int state) {
    CZavuVisualManagerXP::DrawStateHighlight(dc, rect.left, rect.top, rect.right, rect.bottom, state);
}

}  // namespace

void CZavuVisualManagerXP::OnFillPopupAreaBackground(CDC* dc, CRect rect) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnFillPopupAreaBackground(dc, rect);
    }
    dc->FillRect(&rect, &m_brMenuLight);
}

void CZavuVisualManagerXP::OnDrawPopupAreaBorder(CDC* dc, CRect rect) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnDrawPopupAreaBorder(dc, rect);
    }
    DrawFrame(dc, rect, m_clrMenuBorder);
    DrawFrame(dc, rect, m_clrMenuLight);
}

void CZavuVisualManagerXP::OnDrawPopupAreaCaption(CDC* dc, CRect rect, CWnd*, int corner) {
    // The outer corner is one larger than the inner one, as its outline runs one pixel further
    // out; the two curves then stay side by side.
    OutlineRounded(dc, rect, m_clrMenuBorder, corner + 1);
    OutlineRounded(dc, Deflated(rect, 1, 1), m_clrMenuLight, corner);
}

void CZavuVisualManagerXP::OnFillPopupAreaParentBackground(CDC* dc, CRect rect, CZavuButtonState* button) {
    // Without a highlight to show, the base class paints the ground, as it does when full colours
    // are missing.
    if (!GlobalData().HasFullColors() || (!button->IsPushed() && !button->IsHighlighted())) {
        return CZavuVisualManager::OnFillPopupAreaParentBackground(dc, rect, button);
    }
    // The pressed colour needs both flags. A button that is just pushed, or just highlighted, gets
    // the ordinary highlight.
    FillSolid(dc, rect, HighlightColor(button->IsPushed() && button->IsHighlighted()));
}

void CZavuVisualManagerXP::OnDrawPopupAreaButtonBorder(CDC* dc, CRect rect, CZavuButtonState* button) {
    if (!GlobalData().HasFullColors()) {
        CZavuVisualManager::OnDrawPopupAreaButtonBorder(dc, rect, button);
    } else if (button->IsPushed() || button->IsHighlighted()) {
        Outline(dc, rect, m_clrHighlightBorder);
    }
}

// ---- states ----

void CZavuVisualManagerXP::DrawStateHighlight(CDC* dc, int left, int top, int right, int bottom, int state) {
    // Null for an unmarked state, which leaves the surface untouched.
    const StateColors* const colors = ColorsOf(state);
    if (!colors) {
        return;
    }
    // Right and bottom are the same for all layers; a layer is moved inwards by its starting point
    // alone.
    const auto paint = [&](auto operation, int x, int y, const Shades& shades) {
        operation(dc, x, y, right, bottom, shades[0], shades[1], shades[2], shades[3]);
    };
    // The outline runs around the area that the layers fill. For left 10, top 10, right 50 and
    // bottom 30 it is (10, 9, 51, 31), so its lines are columns 10 and 50 and rows 9 and 30, and
    // the first layer starts inside it at (11, 10).
    Outline(dc, CRect(left, top - 1, right + 1, bottom + 1), colors->outline);
    if (state == kElementPressed) {
        paint(&CZavuDrawManager::DrawGradientBorder, left + 1, top, colors->border);
        // Set after the border, which would paint over it. The next layer starts one pixel further
        // in and leaves it alone.
        dc->SetPixel(left + 1, top, kPressedCorner);
        paint(&CZavuDrawManager::DrawGradientBorder, left + 2, top + 1, kPressedInnerBorder);
        // The third layer: with left and top at 10 the borders start at (11, 10) and (12, 11), and
        // the fill at (13, 12).
        paint(&CZavuDrawManager::FillTwoPartGradient, left + 3, top + 2, colors->fill);
    } else {
        paint(&CZavuDrawManager::FillTwoPartGradient, left + 1, top, colors->fill);
        // Starts at the same point as the fill, so it has to come second or the fill would hide
        // it.
        paint(&CZavuDrawManager::DrawGradientBorder, left + 1, top, colors->border);
    }
}

void CZavuVisualManagerXP::OnDrawStateFrame(CDC* dc, CObject* owner, CObject* element, CRect rect, int state,
                                            COLORREF color) {
    // The colour passed in matters to the base class alone; the highlight takes its colours from
    // the table.
    GlobalData().HasFullColors() ? Highlight(dc, rect, state)
                                 : CZavuVisualManager::OnDrawStateFrame(dc, owner, element, rect, state, color);
}

void CZavuVisualManagerXP::OnDrawStateFrameAlt(CDC* dc, CObject* owner, CObject* element, CRect rect, int state,
                                               COLORREF color) {
    // A focused element is drawn as a hot one here, so it gets the blue shades and not the grey
    // ones that OnDrawStateFrame would give it.
    GlobalData().HasFullColors() ? Highlight(dc, rect, state == kElementFocused ? kElementHot : state)
                                 : CZavuVisualManager::OnDrawStateFrameAlt(dc, owner, element, rect, state, color);
}

void CZavuVisualManagerXP::OnFillStateRect(CDC* dc, CObject* element, CRect rect, int state, COLORREF color) {
    // The same highlight as for a frame, outline included, and not a flat fill.
    GlobalData().HasFullColors() ? Highlight(dc, rect, state)
                                 : CZavuVisualManager::OnFillStateRect(dc, element, rect, state, color);
}

void CZavuVisualManagerXP::OnDrawStateText(CDC* dc, CObject* element, const CString& text, CRect rect, int state,
                                           COLORREF color) {
    // The base class does the drawing; this look changes nothing but the colour, to keep the text
    // readable on a light mark.
    CZavuVisualManager::OnDrawStateText(dc, element, text, rect, state, ColorOnMark(state, color));
}

void CZavuVisualManagerXP::OnDrawStateArrow(CDC* dc, CObject* owner, CObject* element, CRect rect, int direction,
                                            COLORREF color) {
    CZavuVisualManager::OnDrawStateArrow(dc, owner, element, rect, direction, ColorOnMark(direction, color));
}

void CZavuVisualManagerXP::OnDrawStateArrowAlt(CDC* dc, CObject* element, CRect rect, int direction, COLORREF color) {
    CZavuVisualManager::OnDrawStateArrowAlt(dc, element, rect, direction, ColorsOf(direction) ? kBlackColor : color);
}
