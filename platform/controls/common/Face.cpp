/*
 * Paints the parts of controls with GDI, in colours read from the system at each call, so that a
 * change of them shows with the next painting. A button, check or radio mark first turns its state
 * into a line and a fill colour; then Tools selects a pen and a brush of these for as long as one
 * shape is drawn. Frames need a brush alone and make their own. Shades between two system colours
 * come from Mix, and lengths that follow the resolution from Scale.
 */
#include "platform/controls/common/Face.h"

#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/graphics/gdi/Gdi.h"

namespace controls {

namespace {

constexpr int kUsualResolution = 96;

/// Selects a pen and a brush for the time of one shape.
class Tools {
public:
    // The members are initialised in the order of their declaration, so pen and brush exist before
    // they are selected.
    Tools(HDC context, COLORREF line, COLORREF fill, int width = 1)
        : context_(context),
          pen_(::CreatePen(PS_SOLID, width, line)),
          brush_(::CreateSolidBrush(fill)),
          formerPen_(::SelectObject(context, pen_)),
          formerBrush_(::SelectObject(context, brush_)) {}
    // The former objects go back first: a pen or brush must not be deleted while a context still
    // has it selected.
    ~Tools() {
        ::SelectObject(context_, formerPen_);
        ::SelectObject(context_, formerBrush_);
        ::DeleteObject(pen_);
        ::DeleteObject(brush_);
    }
    // A copy would delete the same pen and brush a second time.
    Tools(const Tools&) = delete;
    Tools& operator=(const Tools&) = delete;

private:
    HDC context_;
    HPEN pen_;
    HBRUSH brush_;
    HGDIOBJ formerPen_;
    HGDIOBJ formerBrush_;
};

struct FaceColors {
    COLORREF line;
    COLORREF fill;
};

FaceColors ButtonColors(const FaceState& state) {
    const COLORREF ground = ::GetSysColor(COLOR_BTNFACE);
    const COLORREF accent = ::GetSysColor(COLOR_HIGHLIGHT);
    const COLORREF shadow = ::GetSysColor(COLOR_BTNSHADOW);
    const COLORREF field = ::GetSysColor(COLOR_WINDOW);
    // The order of the tests is the order of precedence: disabled hides pressed, and pressed hides
    // hot.
    if (!state.isEnabled) {
        return {Mix(shadow, ground, 55), Mix(ground, field, 30)};
    }
    if (state.isPressed) {
        return {accent, Mix(field, accent, 28)};
    }
    if (state.isHot) {
        return {accent, Mix(field, accent, 12)};
    }
    // At rest, the default button and the focused one differ from others by their line alone.
    return {state.isDefault || state.isFocused ? accent : shadow, Mix(field, ground, 25)};
}

FaceColors MarkColors(const FaceState& state, bool isMarked) {
    const COLORREF ground = ::GetSysColor(COLOR_BTNFACE);
    const COLORREF accent = ::GetSysColor(COLOR_HIGHLIGHT);
    const COLORREF field = ::GetSysColor(COLOR_WINDOW);
    const COLORREF shadow = ::GetSysColor(COLOR_BTNSHADOW);
    // A disabled mark keeps its filled box, so that checked and clear can still be told apart.
    if (!state.isEnabled) {
        return {Mix(shadow, ground, 40), isMarked ? Mix(shadow, ground, 40) : ground};
    }
    if (isMarked) {
        // Line and fill are one colour here, so the box has no visible edge. While pressed, it
        // goes a quarter of the way to the text colour.
        const COLORREF fill = state.isPressed ? Mix(accent, ::GetSysColor(COLOR_WINDOWTEXT), 25) : accent;
        return {fill, fill};
    }
    const COLORREF line = state.isHot || state.isFocused ? accent : Mix(shadow, ::GetSysColor(COLOR_WINDOWTEXT), 25);
    return {line, state.isPressed ? Mix(field, accent, 28) : field};
}

}  // namespace

int Scale(int pixels) {
    // MulDiv rounds to the nearest: at 144 dots per inch 6 becomes 9, and at 120 a single pixel
    // stays 1.
    return ::MulDiv(pixels, ::GetScreenResolution(), kUsualResolution);
}

COLORREF Mix(COLORREF first, COLORREF second, int share) {
    // Works for falling channels too: from 200 to 100 with a share of 25 gives 200 - 25 = 175. The
    // share must lie in 0 to 100, or a channel may leave its byte and wrap around in RGB.
    const auto mix = [share](int from, int to) { return from + (to - from) * share / 100; };
    return RGB(mix(GetRValue(first), GetRValue(second)), mix(GetGValue(first), GetGValue(second)),
               mix(GetBValue(first), GetBValue(second)));
}

COLORREF TextColor(const FaceState& state) {
    return ::GetSysColor(state.isEnabled ? COLOR_BTNTEXT : COLOR_GRAYTEXT);
}

void DrawButtonFace(HDC context, const RECT& rect, const FaceState& state, bool flat) {
    const bool isQuiet = !state.isHot && !state.isPressed;
    // Focus and default do not count here: a flat button with either still gets no face until it
    // is hot or pressed.
    if (flat && isQuiet) {
        return;
    }
    const FaceColors colors = ButtonColors(state);
    const Tools tools(context, colors.line, colors.fill);
    const int corner = Scale(6);
    ::RoundRect(context, rect.left, rect.top, rect.right, rect.bottom, corner, corner);
}

void DrawFieldFrame(HDC context, const RECT& rect, const FaceState& state) {
    const COLORREF shadow = ::GetSysColor(COLOR_BTNSHADOW);
    const COLORREF accent = ::GetSysColor(COLOR_HIGHLIGHT);
    const COLORREF color = !state.isEnabled                     ? Mix(shadow, ::GetSysColor(COLOR_BTNFACE), 55)
                           : state.isFocused || state.isPressed ? accent
                           : state.isHot                        ? Mix(shadow, accent, 60)
                                                                : shadow;
    // FrameRect draws its border with a brush, one unit wide, and leaves the inside as it was.
    const HBRUSH brush = ::CreateSolidBrush(color);
    ::FrameRect(context, &rect, brush);
    ::DeleteObject(brush);
}

void DrawCheckMark(HDC context, const RECT& rect, int check, const FaceState& state) {
    const FaceColors colors = MarkColors(state, check != 0);
    {
        // The block gives the box's pen and brush back before the sign selects its own.
        const Tools tools(context, colors.line, colors.fill);
        const int corner = Scale(4);
        ::RoundRect(context, rect.left, rect.top, rect.right, rect.bottom, corner, corner);
    }
    const int width = rect.right - rect.left;
    const int height = rect.bottom - rect.top;
    const COLORREF sign = ::GetSysColor(COLOR_HIGHLIGHTTEXT);
    // The stroke grows with the box: 2 for a width of 20, and at least 1 for the smallest.
    const Tools tools(context, sign, sign, std::max(1, width / 7));
    // Any value but 0 and 1 gets a bar. In a box of 20 by 20 at the origin it runs from 5, 8 to
    // 16, 13; the added 1 makes up for Rectangle leaving out its right and bottom edges.
    if (check == 1) {
        // A tick is a tick in either direction of reading.
        const bool isMirrored = (::GetLayout(context) & LAYOUT_RTL) != 0;
        // Takes percent of the box. With a width of 20, x = 24 lies 4 pixels from the left; in a
        // mirrored context it becomes 76, thus 15, and the context's own mirroring turns the tick
        // back.
        const auto at = [&](int x, int y) {
            return POINT{rect.left + width * (isMirrored ? 100 - x : x) / 100, rect.top + height * y / 100};
        };
        const POINT tick[] = {at(24, 50), at(43, 69), at(76, 31)};
        ::Polyline(context, tick, 3);
    } else if (check != 0) {
        ::Rectangle(context, rect.left + width * 28 / 100, rect.top + height * 43 / 100,
                    rect.right - width * 28 / 100 + 1, rect.bottom - height * 43 / 100 + 1);
    }
}

void DrawRadioMark(HDC context, const RECT& rect, bool isChecked, const FaceState& state) {
    const FaceColors colors = MarkColors(state, isChecked);
    {
        const Tools tools(context, colors.line, colors.fill);
        ::Ellipse(context, rect.left, rect.top, rect.right, rect.bottom);
    }
    if (isChecked) {
        RECT dot = rect;
        // 31 percent go from each side: a mark 20 wide has a margin of 6 and a dot of 8.
        const int margin = (rect.right - rect.left) * 31 / 100;
        ::InflateRect(&dot, -margin, -margin);
        const COLORREF sign = ::GetSysColor(COLOR_HIGHLIGHTTEXT);
        const Tools tools(context, sign, sign);
        ::Ellipse(context, dot.left, dot.top, dot.right, dot.bottom);
    }
}

RowColors ColorsOfRow(const RowState& state, const RowColors& plain) {
    const COLORREF accent = ::GetSysColor(COLOR_HIGHLIGHT);
    // Hot and active make no difference to a disabled row; a selected one still shows by a darker
    // ground.
    if (!state.isEnabled) {
        return {state.isSelected ? Mix(plain.ground, ::GetSysColor(COLOR_BTNSHADOW), 30) : plain.ground,
                ::GetSysColor(COLOR_GRAYTEXT)};
    }
    if (state.isSelected) {
        // Without the keyboard the selection turns to a muted ground, on which the row's plain
        // text colour is kept. A selected row does not show that it is hot.
        return state.isActive ? RowColors{accent, ::GetSysColor(COLOR_HIGHLIGHTTEXT)}
                              : RowColors{Mix(plain.ground, ::GetSysColor(COLOR_BTNSHADOW), 45), plain.text};
    }
    return {state.isHot ? Mix(plain.ground, accent, 12) : plain.ground, plain.text};
}

void DrawArrow(HDC context, const RECT& rect, ArrowDirection direction, COLORREF color) {
    const int reach = Scale(4);
    const POINT middle = {(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2};
    const bool isVertical = direction == ArrowDirection::Up || direction == ArrowDirection::Down;
    const bool isForward = direction == ArrowDirection::Down || direction == ArrowDirection::Right;
    // Half the height of the arrow, with a sign for where the tip points: positive is down or
    // right.
    const int depth = reach / 2 * (isForward ? 1 : -1);
    POINT arrow[3];
    for (int point = 0; point < 3; ++point) {
        const int along = (point - 1) * reach;
        // The middle point is the tip, the outer two lie on the other side of the centre. With a
        // reach of 4, Down gives (-4, -2), (0, 2), (4, -2) around the middle, and Left gives (2,
        // -4), (-2, 0), (2, 4).
        const int across = point == 1 ? depth : -depth;
        arrow[point] =
            isVertical ? POINT{middle.x + along, middle.y + across} : POINT{middle.x + across, middle.y + along};
    }
    const Tools tools(context, color, color, Scale(1));
    ::Polyline(context, arrow, 3);
}

void DrawFocusMark(HDC context, const RECT& rect, bool isOnAccent) {
    const COLORREF accent = ::GetSysColor(COLOR_HIGHLIGHT);
    // On a selected row the accent itself would vanish in the ground, so it is mixed with that
    // row's text colour.
    const HBRUSH brush = ::CreateSolidBrush(isOnAccent ? Mix(accent, ::GetSysColor(COLOR_HIGHLIGHTTEXT), 60) : accent);
    ::FrameRect(context, &rect, brush);
    ::DeleteObject(brush);
}

}  // namespace controls
