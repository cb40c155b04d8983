/*
 * Paints and measures text in the font of a device context. TextOut goes through ExtTextOut, and
 * both this and TabbedTextOut hand their pieces to PaintAligned, which works out the corner from
 * the alignment and calls PaintText. Widths and heights come from the context's glyph cache in
 * device pixels, and LogicalWidth and LogicalHeight turn them into the caller's units. With
 * TA_UPDATECP the context's current position replaces the given point and can move on after
 * painting, so the order of calls matters then.
 */
#include "platform/graphics/gdi/GdiText.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <vector>

#include "platform/graphics/gdi/GdiContext.h"
#include "platform/graphics/text/Text.h"

using namespace graphics;

namespace {

/// Device pixels as the context's own units.
int LogicalWidth(const Context& context, int pixels) {
    // The sign of the scale is dropped, so sizes stay positive on a mirrored axis. Halves round
    // away from zero: 7 pixels at scale 2 are 4 units.
    return context.IsScaled() ? static_cast<int>(std::lround(pixels / std::abs(context.ScaleX()))) : pixels;
}
int LogicalHeight(const Context& context, int pixels) {
    return context.IsScaled() ? static_cast<int>(std::lround(pixels / std::abs(context.ScaleY()))) : pixels;
}

std::u16string_view ViewOf(LPCTSTR text, int length) {
    // A negative length means that the text ends at its terminating zero, so the pointer must not
    // be null then. Any other length is taken as it is, zeros included.
    return length < 0 ? std::u16string_view(text) : std::u16string_view(text, static_cast<std::size_t>(length));
}

/// Paints one piece of text at a logical reference point, as the context's alignment says.
void PaintAligned(Context& context, const Region& clip, int x, int y, std::u16string_view text,
                  const TextOptions& options) {
    const Context::State& state = context.Attributes();
    GlyphCache& glyphs = GlyphsOf(context);
    int width = 0;
    if (options.advances) {
        for (std::size_t i = 0; i < text.size(); ++i) {
            // The caller's advances replace the font's own widths, one for each code unit of the
            // text.
            width += options.advances[i];
        }
    } else {
        width = TextWidth(glyphs, text, options.isRightToLeft);
    }
    const bool movesPosition = (state.textAlign & TA_UPDATECP) != 0;
    if (movesPosition) {
        x = state.position.x;
        y = state.position.y;
    }

    const int logicalWidth = LogicalWidth(context, width);
    int across = 0;
    // The whole field is compared, not single bits, because TA_CENTER contains the bit of
    // TA_RIGHT, just as TA_BASELINE contains that of TA_BOTTOM below.
    switch (state.textAlign & TA_CENTER) {
        case TA_CENTER:
            across = -(logicalWidth / 2);
            break;
        case TA_RIGHT:
            across = -logicalWidth;
            break;
        default:
            break;
    }
    int down = 0;
    switch (state.textAlign & TA_BASELINE) {
        case TA_BASELINE:
            down = -LogicalHeight(context, glyphs.Ascent());
            break;
        case TA_BOTTOM:
            down = -LogicalHeight(context, glyphs.Height());
            break;
        default:
            break;
    }
    // With a negative vertical scale, logical y grows upwards, so the way to the top corner
    // changes its sign.
    if (context.ScaleY() < 0) {
        down = -down;
    }
    if (const LONG escapement = state.font->Description().lfEscapement; escapement != 0) {
        // The corner turns with the text.
        const double angle = escapement * 3.14159265358979 / 1800;
        // Escapement counts tenths of a degree. At 900, right-aligned text 100 wide has across
        // -100 and down 0, which turn into 0 and 100: it starts 100 below the reference point and
        // runs up to it.
        const double turnedAcross = across * std::cos(angle) + down * std::sin(angle);
        const double turnedDown = down * std::cos(angle) - across * std::sin(angle);
        across = static_cast<int>(std::lround(turnedAcross));
        down = static_cast<int>(std::lround(turnedDown));
    }
    PaintText(context, clip, {x + across, y + down}, text, width, options);
    // Centred text leaves the position where it is. The test must come first, since the bit of
    // TA_RIGHT is set for centred text too. Right-aligned text moves the position left, so the
    // next piece ends where this one begins.
    if (movesPosition && (state.textAlign & TA_CENTER) != TA_CENTER) {
        const int way = (state.textAlign & TA_RIGHT) != 0 ? -logicalWidth : logicalWidth;
        context.Change().position.x += way;
    }
}

/// Tab stops in logical units; without own ones every eighth average character.
class TabStops {
public:
    // The array is not copied and must outlive the object. A single stop is a distance that
    // repeats; several are positions, with the default distance behind the last one. The minimum
    // of 1 keeps After from dividing by zero.
    TabStops(Context& context, int count, const int* stops) : count_(stops ? std::max(count, 0) : 0), stops_(stops) {
        step_ = count_ == 1 ? stops_[0] : LogicalWidth(context, 8 * GlyphsOf(context).Metrics().tmAveCharWidth);
        step_ = std::max(step_, 1);
    }
    int After(int position) const {
        // The first stop beyond the position wins, so the list has to ascend. A position exactly
        // on a stop moves on: with a step of 40, 39 goes to 40 and 40 goes to 80.
        for (int i = 0; count_ > 1 && i < count_; ++i) {
            if (stops_[i] > position) {
                return stops_[i];
            }
        }
        return (position / step_ + 1) * step_;
    }

private:
    int count_;
    const int* stops_;
    int step_;
};

/// Calls paint(piece, x) for the text between the tabs and answers the whole width.
template <class Paint>
int ForEachTabbed(Context& context, std::u16string_view text, const TabStops& stops, int origin, Paint paint) {
    int x = 0;
    for (;;) {
        const std::size_t tab = text.find(u'\t');
        const std::u16string_view piece = text.substr(0, tab);
        paint(piece, x);
        x += LogicalWidth(context, TextWidth(GlyphsOf(context), piece));
        if (tab == std::u16string_view::npos) {
            return x;
        }
        // Stops count from the tab origin, x from the start of the text. With origin 20, a step of
        // 40 and a piece 15 wide, position 35 goes to stop 40, and the next piece starts at x 20.
        x = stops.After(x + origin) - origin;
        text.remove_prefix(tab + 1);
    }
}

}  // namespace

BOOL TextOut(HDC context, int x, int y, LPCTSTR text, int length) {
    // ViewOf may have to search for the end of the text, so null is refused here. ExtTextOut
    // accepts null and then paints at most the rectangle.
    if (!text) {
        return FALSE;
    }
    return ExtTextOut(context, x, y, 0, nullptr, text, static_cast<UINT>(ViewOf(text, length).size()), nullptr);
}

BOOL ExtTextOut(HDC context, int x, int y, UINT options, const RECT* rect, LPCTSTR text, UINT length,
                const int* advances) {
    Context* found = Find<Context>(context);
    if (!found) {
        return FALSE;
    }
    const RECT area = rect ? found->ToSurface(*rect) : RECT{};
    if (rect && (options & ETO_OPAQUE) != 0) {
        // Painted before the text and also without any text, which makes an empty call a way to
        // fill a rectangle.
        Fill(found->GetSurface(), found->Clip(), area, {found->PixelOf(found->Attributes().backgroundColor)});
    }
    if (!text || length == 0) {
        return TRUE;
    }
    TextOptions textOptions;
    textOptions.advances = advances;
    textOptions.isRightToLeft = (options & ETO_RTLREADING) != 0 || (found->Attributes().textAlign & TA_RTLREADING) != 0;
    if (rect && (options & ETO_CLIPPED) != 0) {
        // The narrower clip is a temporary for this one call; the context's own clip stays as it
        // is.
        PaintAligned(*found, found->Clip() & Region(area), x, y, {text, length}, textOptions);
    } else {
        PaintAligned(*found, found->Clip(), x, y, {text, length}, textOptions);
    }
    return TRUE;
}

LONG TabbedTextOut(HDC context, int x, int y, LPCTSTR text, int length, int tabCount, const int* tabs, int tabOrigin) {
    Context* found = Find<Context>(context);
    if (!found || !text) {
        return 0;
    }
    const TabStops stops(*found, tabCount, tabs);
    const int width = ForEachTabbed(
        *found, ViewOf(text, length), stops, x - tabOrigin,
        [&](std::u16string_view piece, int offset) { PaintAligned(*found, found->Clip(), x + offset, y, piece, {}); });
    // Width in the low word, height in the high word. Each keeps 16 bits, so a width of 70000
    // comes back as 4464.
    return MAKELONG(width, LogicalHeight(*found, GlyphsOf(*found).Height()));
}

BOOL GetTextExtentPoint32(HDC context, LPCTSTR text, int length, SIZE* size) {
    return GetTextExtentExPoint(context, text, length, 0, nullptr, nullptr, size);
}

BOOL GetTextExtentExPoint(HDC context, LPCTSTR text, int length, int maximum, int* fit, int* partialWidths,
                          SIZE* size) {
    Context* found = Find<Context>(context);
    if (!found || !size || (!text && length > 0)) {
        return FALSE;
    }
    GlyphCache& glyphs = GlyphsOf(*found);
    // Null text passes the check above only with a length of 0 or less, and is measured as empty.
    const std::u16string_view view = text ? ViewOf(text, length) : std::u16string_view();
    size->cy = LogicalHeight(*found, glyphs.Height());
    if (!fit && !partialWidths) {
        size->cx = LogicalWidth(*found, TextWidth(glyphs, view));
        return TRUE;
    }
    std::vector<int> own;
    int* widths = partialWidths;
    // The fit needs the running widths even if the caller does not want them. A caller's own array
    // must have room for the whole text, not just for the part that fits.
    if (!widths) {
        own.resize(view.size());
        widths = own.data();
    }
    size->cx = LogicalWidth(*found, TextWidths(glyphs, view, widths));
    for (std::size_t i = 0; i < view.size(); ++i) {
        // Converted before the search below, because the maximum is in logical units. With widths
        // 5, 9 and 14 and a maximum of 9, two characters fit. The size still covers the whole
        // text.
        widths[i] = LogicalWidth(*found, widths[i]);
    }
    if (fit) {
        *fit = static_cast<int>(std::upper_bound(widths, widths + view.size(), maximum) - widths);
    }
    return TRUE;
}

graphics::TextPlaces GetTextPlaces(HDC context, std::u16string_view text, UINT options) {
    Context* found = Find<Context>(context);
    if (!found) {
        // Zeros in the usual number, one caret more than there are characters, so callers can
        // index the result without a context.
        return {std::vector<int>(text.size() + 1), std::vector<std::pair<int, int>>(text.size())};
    }
    TextPlaces places = PlacesIn(GlyphsOf(*found), text, (options & ETO_RTLREADING) != 0);
    // Every edge is converted by itself from its pixel position, so edges that meet in pixels also
    // meet in logical units.
    for (int& caret : places.carets) {
        caret = LogicalWidth(*found, caret);
    }
    for (auto& [left, right] : places.characters) {
        left = LogicalWidth(*found, left);
        right = LogicalWidth(*found, right);
    }
    return places;
}

int GetCaretPlace(HDC context, std::u16string_view text, std::size_t index, UINT options) {
    Context* found = Find<Context>(context);
    // The reading order comes from the options alone; the context's alignment is not asked, unlike
    // in ExtTextOut.
    return found ? LogicalWidth(*found, CaretIn(GlyphsOf(*found), text, index, (options & ETO_RTLREADING) != 0)) : 0;
}

BOOL GetTextMetrics(HDC context, TEXTMETRIC* metrics) {
    Context* found = Find<Context>(context);
    if (!found || !metrics) {
        return FALSE;
    }
    *metrics = GlyphsOf(*found).Metrics();
    // Fonts that differ only in their lines share one set of glyphs.
    const LOGFONT& font = found->Attributes().font->Description();
    // Written to the caller's copy, so the shared metrics keep their values.
    metrics->tmUnderlined = font.lfUnderline;
    metrics->tmStruckOut = font.lfStrikeOut;
    metrics->tmDigitizedAspectX = GetDeviceCaps(context, LOGPIXELSX);
    metrics->tmDigitizedAspectY = GetDeviceCaps(context, LOGPIXELSY);
    if (found->IsScaled()) {
        // Heights follow the vertical scale and widths the horizontal one, each rounded by itself:
        // an ascent of 13 pixels at scale 2 becomes 7.
        for (LONG* height : {&metrics->tmHeight, &metrics->tmAscent, &metrics->tmDescent, &metrics->tmInternalLeading,
                             &metrics->tmExternalLeading}) {
            *height = LogicalHeight(*found, *height);
        }
        metrics->tmAveCharWidth = LogicalWidth(*found, metrics->tmAveCharWidth);
        metrics->tmMaxCharWidth = LogicalWidth(*found, metrics->tmMaxCharWidth);
    }
    return TRUE;
}
