// Edges, frame controls and the states of pictures and texts in them.

#include <algorithm>
#include <array>
#include <memory>

#include "platform/graphics/Context.h"
#include "platform/graphics/gdi/GdiContext.h"
#include "platform/graphics/gdi/GdiDraw.h"
#include "platform/graphics/gdi/GdiObjects.h"
#include "platform/graphics/gdi/GdiText.h"
#include "platform/graphics/images/Icons.h"
#include "platform/graphics/images/Symbols.h"
#include "platform/graphics/images/SystemColors.h"
#include "platform/graphics/raster/Shapes.h"

using namespace graphics;

namespace {

// Takes logical coordinates and keeps to the clip, so callers can pass a control's rectangle as
// they got it.
void FillColor(Context& context, const RECT& rect, COLORREF color) {
    Fill(context.GetSurface(), context.Clip(), context.ToSurface(rect), {context.PixelOf(color)});
}

// 0 percent gives the first colour and 100 the second. The channels are mixed as int because the
// difference may be negative: from 240 to 160 at 12 percent is 240 + (-960 / 100) = 231, as the
// division cuts towards zero.
COLORREF MixColors(COLORREF first, COLORREF second, int percentOfSecond) {
    const auto mix = [percentOfSecond](int a, int b) { return a + (b - a) * percentOfSecond / 100; };
    return RGB(mix(GetRValue(first), GetRValue(second)), mix(GetGValue(first), GetGValue(second)),
               mix(GetBValue(first), GetBValue(second)));
}

// Holds system colour indexes, not colours; DrawSides looks them up with GetSysColor.
struct EdgeColors {
    int topLeft;
    int bottomRight;
};

/// Colours of the outer and inner line, by whether they are raised.
EdgeColors OuterColors(UINT edge, UINT flags) {
    // Without the raised bit the line counts as sunken. DrawEdge therefore asks for BDR_OUTER
    // first and calls this only if there is an outer line.
    const bool isSoft = (flags & BF_SOFT) != 0;
    if ((edge & BDR_RAISEDOUTER) != 0) {
        return {isSoft ? COLOR_3DHILIGHT : COLOR_3DLIGHT, COLOR_3DDKSHADOW};
    }
    return {isSoft ? COLOR_3DDKSHADOW : COLOR_3DSHADOW, COLOR_3DHILIGHT};
}
// BF_SOFT swaps the upper left tones between the two lines: a raised edge has COLOR_3DLIGHT
// outside and COLOR_3DHILIGHT inside, a soft one the reverse. The lower right tones stay the same.
EdgeColors InnerColors(UINT edge, UINT flags) {
    const bool isSoft = (flags & BF_SOFT) != 0;
    if ((edge & BDR_RAISEDINNER) != 0) {
        return {isSoft ? COLOR_3DLIGHT : COLOR_3DHILIGHT, COLOR_3DSHADOW};
    }
    return {isSoft ? COLOR_3DSHADOW : COLOR_3DDKSHADOW, COLOR_3DLIGHT};
}

/// Draws the sides that `flags` names and takes them off the rectangle.
void DrawSides(Context& context, RECT& rect, EdgeColors colors, UINT flags) {
    // The lines are measured on this copy, because the rectangle itself shrinks while they are
    // drawn. Each line thus runs the full length of its side.
    const RECT all = rect;
    // Moves an edge inwards only if its side was drawn. With all four sides {0, 0, 10, 10} becomes
    // {1, 1, 9, 9}, and a second call draws the next line inside the first; at a side that is left
    // out, the next line reaches the old edge.
    const auto drawSide = [&](UINT side, const RECT& line, int color, LONG RECT::*edge, int inwards) {
        if ((flags & side) != 0) {
            FillColor(context, line, GetSysColor(color));
            rect.*edge += inwards;
        }
    };
    drawSide(BF_TOP, {all.left, all.top, all.right, all.top + 1}, colors.topLeft, &RECT::top, 1);
    drawSide(BF_LEFT, {all.left, all.top, all.left + 1, all.bottom}, colors.topLeft, &RECT::left, 1);
    // The lower right colour has the two corners where both meet.
    drawSide(BF_BOTTOM, {all.left, all.bottom - 1, all.right, all.bottom}, colors.bottomRight, &RECT::bottom, -1);
    drawSide(BF_RIGHT, {all.right - 1, all.top, all.right, all.bottom}, colors.bottomRight, &RECT::right, -1);
}

// Turns the symbol's coverage mask into a picture of one colour and blends it into the middle of
// the rectangle. The symbol is made for the size in surface pixels, so it isn't stretched
// afterwards.
void PaintSymbol(Context& context, const RECT& rect, Symbol symbol, COLORREF color) {
    const RECT area = context.ToSurface(rect);
    const int size = std::min(area.right - area.left, area.bottom - area.top);
    const desktop::GlyphMask mask = MakeSymbol(static_cast<WCHAR>(symbol), size);
    // No symbol could be made, so the control keeps its bare face.
    if (mask.coverage.empty()) {
        return;
    }
    // The coverage bytes are written one after another into the surface's memory, which relies on
    // both having the same row order without gaps. Scaling the whole pixel by its coverage gives
    // smooth edges.
    Surface picture(mask.width, mask.height, PixelKind::kAlpha);
    std::transform(mask.coverage.begin(), mask.coverage.end(), picture.Memory(),
                   [pixel = ToPixel(color)](BYTE covered) { return ScalePixel(pixel, covered); });
    // In an area of 20 by 13 the size is 13, and the symbol starts (20 - 13) / 2 = 3 columns in.
    const int left = area.left + (area.right - area.left - size) / 2;
    const int top = area.top + (area.bottom - area.top - size) / 2;
    const RECT target{left, top, left + size, top + size};
    Blend(context.GetSurface(), context.Clip(), target, picture, {}, 255);
    Settle(context.GetSurface(), target);
}

/// The colours of a control in one of its states.
struct Look {
    COLORREF border;
    COLORREF face;
    COLORREF symbol;
};
// The order of the tests is the order of precedence, since the bits can come together: a button
// that is both pushed and hot gets the pushed look with 25 percent accent, and an inactive one
// shows neither.
Look LookOf(UINT state) {
    const COLORREF face = GetSysColor(COLOR_BTNFACE);
    const COLORREF accent = GetSysColor(COLOR_HIGHLIGHT);
    if ((state & DFCS_INACTIVE) != 0) {
        return {MixColors(face, GetSysColor(COLOR_3DSHADOW), 50), face, GetSysColor(COLOR_GRAYTEXT)};
    }
    if ((state & DFCS_PUSHED) != 0) {
        return {accent, MixColors(GetSysColor(COLOR_WINDOW), accent, 25), GetSysColor(COLOR_BTNTEXT)};
    }
    if ((state & DFCS_HOT) != 0) {
        return {accent, MixColors(GetSysColor(COLOR_WINDOW), accent, 12), GetSysColor(COLOR_BTNTEXT)};
    }
    return {GetSysColor(COLOR_3DSHADOW), MixColors(face, GetSysColor(COLOR_3DSHADOW), 12), GetSysColor(COLOR_BTNTEXT)};
}

// The whole rectangle gets the border colour first, and the face then covers all but a frame one
// unit wide.
void DrawFace(Context& context, const RECT& rect, const Look& look) {
    FillColor(context, rect, look.border);
    FillColor(context, {rect.left + 1, rect.top + 1, rect.right - 1, rect.bottom - 1}, look.face);
}

/// A square of even margins in the middle of a control's rectangle.
RECT BoxIn(const RECT& rect) {
    // The shorter side sets the size. A rectangle of 30 by 13 gives a square of 13 that starts 8
    // columns in; the odd column left over goes to the right.
    const int size = std::min(rect.right - rect.left, rect.bottom - rect.top);
    const int left = rect.left + (rect.right - rect.left - size) / 2;
    const int top = rect.top + (rect.bottom - rect.top - size) / 2;
    return {left, top, left + size, top + size};
}

void DrawCheckBox(Context& context, const RECT& rect, UINT state) {
    const RECT box = BoxIn(rect);
    Look look = LookOf(state);
    // A box at rest looks like an input field, with a dark border on window colour, and not like
    // the button face that LookOf gives. The three states keep their own look.
    const bool isPlain = (state & (DFCS_INACTIVE | DFCS_PUSHED | DFCS_HOT)) == 0;
    if (isPlain) {
        look.border = GetSysColor(COLOR_3DDKSHADOW);
        look.face = GetSysColor(COLOR_WINDOW);
    }
    DrawFace(context, box, look);
    if ((state & DFCS_CHECKED) == 0) {
        return;
    }
    // The third state shows a filled square in place of the tick, and only together with
    // DFCS_CHECKED because of the return above. A box of 13 gets an inset of 3 and a square of 7;
    // one of 20 gets 5 and 10.
    if ((state & DFCS_BUTTON3STATE) != 0) {
        const int inset = std::max<int>(3, (box.right - box.left) / 4);
        FillColor(context, {box.left + inset, box.top + inset, box.right - inset, box.bottom - inset}, look.symbol);
        return;
    }
    PaintSymbol(context, box, Symbol::kCheck, look.symbol);
}

/// Smooth, because a circle of 13 pixels has no other good form.
void DrawRadio(Context& context, const RECT& rect, UINT state) {
    // The discs are drawn four times as large and then scaled down, which turns their hard edges
    // into partly covered pixels.
    constexpr int kDetail = 4;
    // The size is taken in surface pixels, after the mapping, so the circle is made for the pixels
    // it will cover. It must not be 0, which DrawFrameControl ensures for the logical rectangle by
    // refusing empty ones.
    const RECT area = context.ToSurface(BoxIn(rect));
    const int size = area.right - area.left;
    Look look = LookOf(state);
    if ((state & (DFCS_INACTIVE | DFCS_PUSHED | DFCS_HOT)) == 0) {
        look.border = GetSysColor(COLOR_3DDKSHADOW);
        look.face = GetSysColor(COLOR_WINDOW);
    }
    Surface large(size * kDetail, size * kDetail, PixelKind::kAlpha);
    const Region all(large.Bounds());
    const auto drawDisc = [&](int inset, COLORREF color) {
        Fill(large, all, EllipseArea({inset, inset, large.Width() - inset, large.Height() - inset}), {ToPixel(color)});
    };
    // Painted from back to front, each disc covering the middle of the one before. An inset of
    // kDetail leaves a ring that is one pixel wide once scaled down.
    drawDisc(0, look.border);
    drawDisc(kDetail, look.face);
    if ((state & DFCS_CHECKED) != 0) {
        // For a size of 13 the large picture has 52 pixels, so the inset is 15 and the dot 22
        // wide, or 5.5 pixels in the end.
        drawDisc(large.Width() * 3 / 10, look.symbol);
    }
    // Blended and not copied, so that the background stays visible in the corners outside the
    // circle.
    Blend(context.GetSurface(), context.Clip(), area, Stretch(large, large.Bounds(), size, size, true), {}, 255);
    Settle(context.GetSurface(), area);
}

Symbol CaptionSymbol(UINT state) {
    constexpr std::array<Symbol, 5> kSymbols{Symbol::kClose, Symbol::kMinimize, Symbol::kMaximize, Symbol::kRestore,
                                             Symbol::kHelp};
    // The low four bits are the index, so the order of the table must follow the DFCS_CAPTION
    // values from 0 on. Larger values end at the last entry: 9 gives Symbol::kHelp.
    return kSymbols[std::min<std::size_t>(state & 0xF, kSymbols.size() - 1)];
}

Symbol ScrollSymbol(UINT state) {
    constexpr std::array<Symbol, 4> kSymbols{Symbol::kArrowUp, Symbol::kArrowDown, Symbol::kArrowLeft,
                                             Symbol::kArrowRight};
    // The mask of 3 keeps the index within the four entries, whose order follows the DFCS_SCROLL
    // values. Size grips don't get here, as DrawFrameControl deals with them first.
    return (state & 0xF) == DFCS_SCROLLCOMBOBOX ? Symbol::kArrowDown : kSymbols[state & 3];
}

void DrawMenuSign(Context& context, const RECT& rect, UINT state) {
    // The first bit that is set wins, so a check mark goes before a bullet. The plain submenu
    // arrow has no bit of its own and is what remains.
    const Symbol symbol = (state & DFCS_MENUCHECK) != 0        ? Symbol::kCheck
                          : (state & DFCS_MENUBULLET) != 0     ? Symbol::kBullet
                          : (state & DFCS_MENUARROWRIGHT) != 0 ? Symbol::kArrowLeft
                                                               : Symbol::kMenuArrow;
    const int color = (state & DFCS_INACTIVE) != 0 ? COLOR_GRAYTEXT
                      : (state & DFCS_HOT) != 0    ? COLOR_HIGHLIGHTTEXT
                                                   : COLOR_MENUTEXT;
    // With DFCS_TRANSPARENT the caller has to have painted the background, because the symbol is
    // then blended onto what is there.
    if ((state & DFCS_TRANSPARENT) == 0) {
        FillColor(context, rect, GetSysColor(COLOR_MENU));
    }
    PaintSymbol(context, rect, symbol, GetSysColor(color));
}

/// Draws with `draw` and then changes what it painted. The background shows where nothing was painted.
template <class Draw, class Change>
void DrawChanged(Context& context, const RECT& rect, Draw draw, Change change) {
    const RECT area = context.ToSurface(rect);
    Surface& surface = context.GetSurface();
    // On a surface with a device the drawing goes out unchanged, so mono and disabled pictures
    // look normal there.
    if (surface.GetDevice()) {
        draw();  // what it shows can't be changed afterwards
        return;
    }
    // The copy has to be taken before drawing: comparing with it is the only way to find out which
    // pixels were painted.
    Surface before(area.right - area.left, area.bottom - area.top);
    Copy(before, Region(before.Bounds()), before.Bounds(), surface, {area.left, area.top},
         static_cast<BYTE>(SRCCOPY >> 16), {}, context.BitColors());
    draw();
    // Pixels are reached directly through Row, without the checks of the drawing functions.
    // Cutting the area down to the clip and the surface keeps the access within the memory and
    // away from pixels that may not change.
    for (const RECT& part : context.Clip() & Region(area) & Region(surface.Bounds())) {
        for (int y = part.top; y < part.bottom; ++y) {
            for (int x = part.left; x < part.right; ++x) {
                DWORD& pixel = surface.Row(y)[x];
                // The copy starts at the area's corner. With an area at (100, 50), the surface's
                // pixel (105, 52) is (5, 2) in the copy.
                const DWORD background = before.Row(y - area.top)[x - area.left];
                // The opaque bits are set for the comparison so that a difference in alpha alone
                // doesn't count as painted. A pixel painted in just the background's colour counts
                // as unpainted and stays.
                if ((pixel | kOpaqueBits) != background) {
                    pixel = change(pixel, background);
                }
            }
        }
    }
}

DWORD Faded(DWORD pixel, DWORD background) {
    // The weights 3, 6 and 1 add up to 10, so the gray stays within 0 to 255, and multiplying by
    // 0x010101 puts it into all three colour bytes. A pixel with 255 in the highest colour byte
    // alone gives 765 / 10 = 76.
    const DWORD gray = ((pixel >> 16 & 0xFF) * 3 + (pixel >> 8 & 0xFF) * 6 + (pixel & 0xFF)) / 10;
    constexpr DWORD kStrength = 110;
    // The two strengths add up to 255, so the sum of both parts doesn't carry over into the next
    // channel. Black on white comes out at about 145 per channel.
    return ScalePixel(kOpaqueBits | gray * 0x010101, kStrength) + ScalePixel(background, 255 - kStrength);
}

void DrawStateText(HDC context, LPCTSTR text, int length, RECT rect, UINT flags, COLORREF color) {
    // DST_TEXT shows an ampersand as it is, while DST_PREFIXTEXT takes it as the mark of a
    // shortcut key. DT_NOCLIP lets text run beyond the measured rectangle.
    UINT format = DT_SINGLELINE | DT_NOCLIP | ((flags & 0xF) == DST_TEXT ? DT_NOPREFIX : 0);
    format |= (flags & DSS_HIDEPREFIX) != 0 ? DT_HIDEPREFIX : 0;
    format |= (flags & DSS_PREFIXONLY) != 0 ? DT_PREFIXONLY : 0;
    format |= (flags & DSS_RIGHT) != 0 ? DT_RIGHT : 0;
    // Keeps the background behind the letters. Mode and colour belong to the caller's context, so
    // both are put back after drawing.
    const int mode = SetBkMode(context, TRANSPARENT);
    const COLORREF previous = SetTextColor(context, color);
    DrawText(context, text, length, &rect, format);
    SetTextColor(context, previous);
    SetBkMode(context, mode);
}

SIZE SizeOfContent(HDC context, LPARAM data, WPARAM more, UINT kind) {
    SIZE size{};
    if (kind == DST_TEXT || kind == DST_PREFIXTEXT) {
        // DT_CALCRECT only measures. The rectangle starts at 0, so its right and bottom edges are
        // the width and height. A length of 0 means that the text ends at its terminator, passed
        // on as -1.
        RECT rect{};
        DrawText(context, reinterpret_cast<LPCTSTR>(data), more ? static_cast<int>(more) : -1, &rect,
                 DT_SINGLELINE | DT_CALCRECT | (kind == DST_TEXT ? DT_NOPREFIX : 0));
        return {rect.right, rect.bottom};
    }
    if (kind == DST_ICON) {
        ICONINFO info{};
        // GetIconInfo hands over two new bitmaps that belong to the caller, so both are deleted
        // once the size is read.
        if (GetIconInfo(reinterpret_cast<HICON>(data), &info)) {
            BITMAP bitmap{};
            GetObject(info.hbmColor, sizeof(bitmap), &bitmap);
            size = {bitmap.bmWidth, bitmap.bmHeight};
            DeleteObject(info.hbmColor);
            DeleteObject(info.hbmMask);
        }
    } else if (const Bitmap* bitmap = Find<Bitmap>(reinterpret_cast<HGDIOBJ>(data))) {
        size = {bitmap->surface->Width(), bitmap->surface->Height()};
    }
    // Content that can't be found, or is of another kind, has size 0 by 0.
    return size;
}

}  // namespace

// Inverts pixels by XOR, so a second call with the same rectangle takes the frame away again,
// provided nothing was drawn there in between.
BOOL DrawFocusRect(HDC context, const RECT* rect) {
    Context* found = Find<Context>(context);
    if (!found || !rect) {
        return FALSE;
    }
    // Made at the first call and kept until the program ends, since the ink only points to it.
    // Setting two opposite pixels of a 2 by 2 tile gives the dotted line.
    static const std::unique_ptr<Surface> dots = [] {
        auto pattern = std::make_unique<Surface>(2, 2, PixelKind::kMonochrome);
        pattern->Row(0)[0] = pattern->Row(1)[1] = 0xFFFFFFFF;
        return pattern;
    }();
    Ink ink;
    ink.pattern = dots.get();
    ink.setPixel = 0xFFFFFFFF;
    const RECT outer = found->ToSurface(*rect);
    // Built as one region and not as four lines: a corner that belonged to two lines would be
    // inverted twice and vanish. The inset is taken in surface pixels, so the frame is one pixel
    // wide under any mapping.
    const Region frame = Region(outer) - Region(RECT{outer.left + 1, outer.top + 1, outer.right - 1, outer.bottom - 1});
    Fill(found->GetSurface(), found->Clip(), frame, ink, kMixXor);
    return TRUE;
}

BOOL DrawEdge(HDC context, RECT* rect, UINT edge, UINT flags) {
    Context* found = Find<Context>(context);
    if (!found || !rect) {
        return FALSE;
    }
    // Works on a copy that each step makes smaller, so the inner line and the middle fit into what
    // is left. The caller's rectangle changes only with BF_ADJUST.
    RECT inside = *rect;
    const bool isMono = (flags & BF_MONO) != 0;
    const bool isFlat = (flags & BF_FLAT) != 0;
    if ((edge & BDR_OUTER) != 0) {
        // BF_MONO goes before BF_FLAT, and either replaces the raised or sunken colours with a
        // single one for all sides.
        const EdgeColors colors = isMono   ? EdgeColors{COLOR_WINDOWFRAME, COLOR_WINDOWFRAME}
                                  : isFlat ? EdgeColors{COLOR_3DSHADOW, COLOR_3DSHADOW}
                                           : OuterColors(edge, flags);
        DrawSides(*found, inside, colors, flags);
    }
    if ((edge & BDR_INNER) != 0) {
        const EdgeColors colors = isMono   ? EdgeColors{COLOR_WINDOW, COLOR_WINDOW}
                                  : isFlat ? EdgeColors{COLOR_3DFACE, COLOR_3DFACE}
                                           : InnerColors(edge, flags);
        DrawSides(*found, inside, colors, flags);
    }
    if ((flags & BF_MIDDLE) != 0) {
        FillColor(*found, inside, GetSysColor(isMono ? COLOR_WINDOW : COLOR_3DFACE));
    }
    // For EDGE_RAISED with all four sides, {0, 0, 20, 10} comes back as {2, 2, 18, 8}, the room
    // left for content.
    if ((flags & BF_ADJUST) != 0) {
        *rect = inside;
    }
    return TRUE;
}

BOOL DrawFrameControl(HDC context, RECT* rect, UINT kind, UINT state) {
    Context* found = Find<Context>(context);
    // An empty or reversed rectangle is refused here, so the functions that draw the parts can
    // count on a size above 0.
    if (!found || !rect || rect->right <= rect->left || rect->bottom <= rect->top) {
        return FALSE;
    }
    const Look look = LookOf(state);
    switch (kind) {
        case DFC_CAPTION:
            DrawFace(*found, *rect, look);
            PaintSymbol(*found, *rect, CaptionSymbol(state), look.symbol);
            break;
        case DFC_SCROLL:
            // A size grip is drawn without face or border, directly on what lies below.
            if ((state & (DFCS_SCROLLSIZEGRIP | DFCS_SCROLLSIZEGRIPRIGHT)) != 0) {
                const bool isLeft = (state & DFCS_SCROLLSIZEGRIPRIGHT) != 0;
                PaintSymbol(*found, *rect, isLeft ? Symbol::kSizeGripLeft : Symbol::kSizeGrip,
                            GetSysColor(COLOR_3DSHADOW));
                break;
            }
            DrawFace(*found, *rect, look);
            PaintSymbol(*found, *rect, ScrollSymbol(state), look.symbol);
            break;
        case DFC_BUTTON:
            // Whatever is neither a push button nor a radio button is drawn as a check box,
            // including the button with three states.
            if ((state & DFCS_BUTTONPUSH) != 0) {
                DrawFace(*found, *rect, look);
            } else if ((state & DFCS_BUTTONRADIO) != 0) {
                DrawRadio(*found, *rect, state);
            } else {
                DrawCheckBox(*found, *rect, state);
            }
            break;
        case DFC_MENU:
        case DFC_POPUPMENU:
            DrawMenuSign(*found, *rect, state);
            break;
        default:
            // Returns before the adjustment, so an unknown kind leaves the rectangle as it was.
            return FALSE;
    }
    if ((state & DFCS_ADJUSTRECT) != 0) {
        *rect = {rect->left + 2, rect->top + 2, rect->right - 2, rect->bottom - 2};
    }
    return TRUE;
}

BOOL DrawState(HDC context, HBRUSH brush, DRAWSTATEPROC callback, LPARAM data, WPARAM more, int x, int y, int width,
               int height, UINT flags) {
    Context* found = Find<Context>(context);
    const UINT kind = flags & 0xF;
    // The callback is needed for DST_COMPLEX alone; the other kinds can do without it.
    if (!found || (kind == DST_COMPLEX && !callback)) {
        return FALSE;
    }
    // Only the side given as 0 is replaced by the measured one, so a caller can fix the width and
    // leave the height open. Nothing can be measured for DST_COMPLEX, whose callback gets the
    // sizes as they came.
    if (kind != DST_COMPLEX && (width == 0 || height == 0)) {
        const SIZE size = SizeOfContent(context, data, more, kind);
        width = width != 0 ? width : size.cx;
        height = height != 0 ? height : size.cy;
    }
    const RECT rect{x, y, x + width, y + height};
    // When the brush can't be found, DSS_MONO has no effect and the picture is drawn disabled or
    // normal.
    const Brush* mono = (flags & DSS_MONO) != 0 ? FindBrush(brush) : nullptr;
    const bool isDisabled = (flags & DSS_DISABLED) != 0;

    // Text gets its state simply by another colour, so it doesn't need the comparison of pixels
    // that pictures go through.
    if (kind == DST_TEXT || kind == DST_PREFIXTEXT) {
        const COLORREF color = mono         ? mono->color
                               : isDisabled ? GetSysColor(COLOR_GRAYTEXT)
                                            : found->Attributes().textColor;
        DrawStateText(context, reinterpret_cast<LPCTSTR>(data), more ? static_cast<int>(more) : -1, rect, flags, color);
        return TRUE;
    }
    // Kept as a function because DrawChanged has to copy the background before it runs.
    const auto draw = [&] {
        if (kind == DST_ICON) {
            DrawIconEx(context, x, y, reinterpret_cast<HICON>(data), width, height, 0, nullptr, DI_NORMAL);
        } else if (const Bitmap* bitmap = Find<Bitmap>(reinterpret_cast<HGDIOBJ>(data))) {
            Copy(found->GetSurface(), found->Clip(), found->ToSurface(rect), *bitmap->surface, {},
                 static_cast<BYTE>(SRCCOPY >> 16), {}, found->BitColors());
        } else if (kind == DST_COMPLEX) {
            POINT previous{};
            // Moves the origin so that the callback can draw from (0, 0) without knowing the
            // position. The old origin is put back afterwards, even if the callback changed it;
            // its result isn't used.
            OffsetViewportOrgEx(context, x, y, &previous);
            callback(context, data, more, width, height);
            SetViewportOrgEx(context, previous.x, previous.y, nullptr);
        }
    };
    // Mono goes before disabled when both flags are set. Each pixel that the drawing changed takes
    // the brush's colour, which leaves a silhouette.
    if (mono) {
        DrawChanged(*found, rect, draw, [pixel = ToPixel(mono->color)](DWORD, DWORD) { return pixel; });
    } else if (isDisabled) {
        DrawChanged(*found, rect, draw, Faded);
    } else {
        draw();
    }
    return TRUE;
}
