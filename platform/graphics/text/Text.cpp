/*
 * Measures and paints single lines of text from a font's glyph cache. Measuring first adds up
 * plain glyph advances and turns to shaped text when the line runs right to left or a character
 * needs its neighbours. Painting takes the width from the caller, fills the background, lays the
 * glyphs and adds underlines and strikeout last. A surface with a device receives the text itself
 * or a picture of it; otherwise glyph masks are blended into the pixels. Turned text is first
 * gathered into one mask, which is then sampled at an angle.
 */
#include "platform/graphics/text/Text.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <numbers>
#ifdef __SSE2__
#include <emmintrin.h>
#endif

#include "platform/graphics/Device.h"

namespace graphics {
namespace {

using desktop::Glyph;
using desktop::GlyphMask;

/// False when part of the text has to be shaped: then the whole line is, because direction and order depend on it all.
template <class Use>
bool ForEachGlyph(GlyphCache& glyphs, std::u16string_view text, Use use) {
    for (const WCHAR character : text) {
        const Glyph* glyph = glyphs.Find(character);
        // `use` may already have run for the characters before this one, so callers must discard
        // or overwrite what they gathered when the result is false.
        if (!glyph) {
            return false;
        }
        use(*glyph);
    }
    return true;
}

/// Calls paint(mask, x, y) for each glyph: x counts from the start of the line, y from the baseline.
template <class Paint>
void PlaceGlyphs(GlyphCache& glyphs, std::u16string_view text, const TextOptions& options, Paint paint) {
    bool isSimple = !options.isRightToLeft;
    if (isSimple) {
        // Asked first, so that a line is never begun one way and ended the other.
        isSimple = ForEachGlyph(glyphs, text, [](const Glyph&) {});
    }
    const auto paintShaped = [&](std::u16string_view part, int x) {
        for (const auto& glyph : glyphs.Shape(part, options.isRightToLeft).Glyphs()) {
            paint(*glyph.mask, x + glyph.x, glyph.y);
        }
    };
    // Without given advances the whole text is shaped as one. With them each character keeps its
    // own place, so the loop below handles one at a time.
    if (!isSimple && !options.advances) {
        paintShaped(text, 0);
        return;
    }
    int x = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // Null only when the caller gave advances: a simple line was found to have a glyph for
        // each character, and other lines without advances have returned.
        if (const Glyph* glyph = glyphs.Find(text[i])) {
            paint(glyph->mask, x, 0);
            x += options.advances ? options.advances[i] : glyph->advance;
            continue;
        }
        // Shaped alone, because its position is dictated by the advances and not by its
        // neighbours.
        paintShaped(text.substr(i, 1), x);
        x += options.advances[i];
    }
}

/// A pixel's four channels with room for a product each.
constexpr std::uint64_t kChannels = 0x00FF00FF00FF00FF;
// Moves the second and fourth bytes into the upper half: 0x11223344 becomes 0x0011003300220044.
// The cast comes before the shift, or the high bits would be lost.
constexpr std::uint64_t Spread(DWORD pixel) {
    return (pixel & 0x00FF00FF) | static_cast<std::uint64_t>(pixel & 0xFF00FF00) << 24;
}

#ifdef __SSE2__
/// Four pixels at once. `ink` holds the colour twice, 16 bits a channel.
void BlendFour(DWORD* row, std::uint32_t coverage, __m128i ink) {
    const __m128i zero = _mm_setzero_si128();
    const auto blend = [ink](__m128i ground, __m128i covered) {
        // The products and their sum fit 16 bits without a sign: at most 255 * 255 + 128 = 65153,
        // and the correction by sum >> 8 adds no more than 254. The shifts must therefore be
        // logical ones.
        const __m128i rest = _mm_sub_epi16(_mm_set1_epi16(255), covered);
        const __m128i sum = _mm_add_epi16(_mm_add_epi16(_mm_mullo_epi16(ink, covered), _mm_mullo_epi16(ground, rest)),
                                          _mm_set1_epi16(128));
        return _mm_srli_epi16(_mm_add_epi16(sum, _mm_srli_epi16(sum, 8)), 8);  // divided by 255, rounded
    };
    __m128i covered = _mm_cvtsi32_si128(static_cast<int>(coverage));
    // Doubling the bytes and then the pairs repeats each coverage four times, once for each
    // channel of its pixel.
    covered = _mm_unpacklo_epi8(covered, covered);
    covered = _mm_unpacklo_epi16(covered, covered);
    auto* const pixels = reinterpret_cast<__m128i*>(row);
    // Unaligned access, since a glyph may begin at any column of the row.
    const __m128i ground = _mm_loadu_si128(pixels);
    _mm_storeu_si128(pixels,
                     _mm_packus_epi16(blend(_mm_unpacklo_epi8(ground, zero), _mm_unpacklo_epi8(covered, zero)),
                                      blend(_mm_unpackhi_epi8(ground, zero), _mm_unpackhi_epi8(covered, zero))));
}
#endif

// Mixes `pixel` into the row, all four channels alike, by coverage from 0 (ground kept) to 255
// (pixel replaced). With SSE2 a width of 7 is done as one group of four and three single pixels;
// both ways round alike.
void BlendCoverage(DWORD* row, const BYTE* coverage, int width, DWORD pixel) {
    int i = 0;
#ifdef __SSE2__
    const __m128i ink = _mm_unpacklo_epi8(_mm_set1_epi32(static_cast<int>(pixel)), _mm_setzero_si128());
    for (; i + 4 <= width; i += 4) {
        std::uint32_t four;
        // Copied rather than read through a cast pointer, because the coverage bytes need not be
        // aligned for a 32-bit read.
        std::memcpy(&four, coverage + i, sizeof four);
        // Much of a mask is empty, and zero coverage would leave these pixels as they are.
        if (four != 0) {
            BlendFour(row + i, four, ink);
        }
    }
#endif
    const std::uint64_t spreadPixel = Spread(pixel);
    for (; i < width; ++i) {
        const std::uint64_t covered = coverage[i];
        if (covered == 0) {
            continue;
        }
        // Each channel has 16 bits to itself and stays below 65536, so nothing carries into the
        // next. Ink 200 over ground 100 at coverage 128 gives 38300 + 128 = 38428, and the next
        // line makes it 150.
        std::uint64_t sum = spreadPixel * covered + Spread(row[i]) * (255 - covered) + 0x0080008000800080;
        sum = (sum + (sum >> 8 & kChannels)) >> 8 & kChannels;  // divided by 255, rounded
        // Undoes Spread(): the shift by 24 brings the upper two channels back between the lower
        // two, and the cast drops the rest.
        row[i] = static_cast<DWORD>(sum | sum >> 24);
    }
}

/// The smooth edge of a glyph does not exist on one-bit surfaces and where the font asks for none.
void SetCovered(DWORD* row, const BYTE* coverage, int width, DWORD pixel) {
    for (int i = 0; i < width; ++i) {
        // Half coverage or more takes the full colour; anything less leaves the ground untouched.
        if (coverage[i] >= 128) {
            row[i] = pixel;
        }
    }
}

// `left` and `top` are surface coordinates of the mask's corner. `allowed` must already lie within
// the surface, as the rows are written without further checks.
void PaintMask(Surface& surface, const RECT& allowed, const GlyphMask& mask, int left, int top, DWORD pixel,
               bool isSmooth) {
    // Columns are counted within the mask. With allowed.left 10, left 7 and a mask 8 wide, the
    // first three columns are skipped and up to five remain.
    const int firstColumn = std::max<int>(0, allowed.left - left);
    const int width = std::min<int>(mask.width, allowed.right - left) - firstColumn;
    const int firstRow = std::max<int>(0, allowed.top - top);
    const int endRow = std::min<int>(mask.height, allowed.bottom - top);
    // Also ends the work for masks without pixels, before any pointer into them is formed.
    if (width <= 0 || firstRow >= endRow) {
        return;
    }
    const BYTE* coverage = mask.coverage.data() + firstRow * mask.width + firstColumn;
    DWORD* row = surface.Row(top + firstRow) + left + firstColumn;
    for (int y = firstRow; y < endRow; ++y, coverage += mask.width, row += surface.Stride()) {
        if (isSmooth) {
            BlendCoverage(row, coverage, width, pixel);
        } else {
            SetCovered(row, coverage, width, pixel);
        }
    }
}

// Rectangles that do not meet give a result with left >= right or top >= bottom, which callers
// must test for.
RECT Common(const RECT& a, const RECT& b) {
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
}

/// Where the context's font draws lines under or through its text: rows from the baseline.
struct TextLines {
    int thickness;
    int underline;
    int strikeOut;
};
TextLines LinesOf(const GlyphCache& glyphs) {
    // For an ascent of 16 and a descent of 4 the thickness is 20 / 16 = 1, the underline starts
    // one row below the baseline and the strikeout five rows above it.
    const int thickness = std::max(1, glyphs.Height() / 16);
    return {thickness, std::min(std::max(1, thickness), std::max(glyphs.Descent() - thickness, 0)),
            -glyphs.Ascent() / 3};
}

/// The whole line as one mask, its top left corner at (0, 0).
GlyphMask MaskOfLine(GlyphCache& glyphs, std::u16string_view text, int width, const TextOptions& options,
                     const LOGFONT& font) {
    GlyphMask line;
    line.width = width;
    line.height = glyphs.Height();
    // New elements are zero, so whatever no glyph touches stays uncovered.
    line.coverage.resize(static_cast<std::size_t>(width) * line.height);
    PlaceGlyphs(glyphs, text, options, [&](const GlyphMask& mask, int x, int baseline) {
        for (int row = 0; row < mask.height; ++row) {
            const int y = glyphs.Ascent() + baseline + mask.top + row;
            for (int column = 0; column < mask.width; ++column) {
                const int at = x + mask.left + column;
                // Parts of a glyph that lean out of the line's box are cut off here.
                if (y >= 0 && y < line.height && at >= 0 && at < width) {
                    BYTE& covered = line.coverage[static_cast<std::size_t>(y) * width + at];
                    // The larger value wins where neighbouring glyphs overlap. A sum could
                    // overflow the byte, and plain assignment would let the empty edge of one
                    // glyph erase another.
                    covered = std::max(covered, mask.coverage[static_cast<std::size_t>(row) * mask.width + column]);
                }
            }
        }
    });
    const TextLines lines = LinesOf(glyphs);
    const auto addLine = [&](int first) {
        // `first` counts from the baseline, while the mask's rows count from the top of the line.
        const std::size_t start = static_cast<std::size_t>(glyphs.Ascent() + first) * width;
        std::fill_n(line.coverage.begin() + start, static_cast<std::size_t>(lines.thickness) * width, 255);
    };
    if (font.lfUnderline) {
        addLine(lines.underline);
    }
    if (font.lfStrikeOut) {
        addLine(lines.strikeOut);
    }
    return line;
}

/// Turned counterclockwise round the line's top left corner. At right angles every pixel is an exact copy.
void PaintTurned(Surface& surface, const Region& clip, POINT corner, const GlyphMask& line, double degrees,
                 DWORD pixel) {
    const double angle = degrees * std::numbers::pi / 180;
    // Sine and cosine of right angles come out as tiny numbers instead of zero. Left so, they
    // would widen the bounds and mix neighbouring pixels.
    const double sine = std::abs(std::sin(angle)) < 1e-9 ? 0 : std::sin(angle);
    const double cosine = std::abs(std::cos(angle)) < 1e-9 ? 0 : std::cos(angle);
    // The four corners of the turned line relative to `corner`. At 90 degrees they span x from 0
    // to the height and y from minus the width to 0, so the text runs upwards.
    const double xs[] = {0, line.width * cosine, line.height * sine, line.width * cosine + line.height * sine};
    const double ys[] = {0, -line.width * sine, line.height * cosine, line.height * cosine - line.width * sine};
    const RECT bounds{corner.x + static_cast<LONG>(std::floor(*std::min_element(xs, xs + 4))) - 1,
                      corner.y + static_cast<LONG>(std::floor(*std::min_element(ys, ys + 4))) - 1,
                      corner.x + static_cast<LONG>(std::ceil(*std::max_element(xs, xs + 4))) + 1,
                      corner.y + static_cast<LONG>(std::ceil(*std::max_element(ys, ys + 4))) + 1};
    const auto coverageAt = [&line](int x, int y) {
        // Points outside count as uncovered, which lets the reads of neighbours below cross the
        // edge and fade the border.
        const bool isInside = x >= 0 && y >= 0 && x < line.width && y < line.height;
        return isInside ? line.coverage[static_cast<std::size_t>(y) * line.width + x] : 0;
    };
    for (const RECT& allowed : clip& Region(bounds) & Region(surface.Bounds())) {
        for (int y = allowed.top; y < allowed.bottom; ++y) {
            for (int x = allowed.left; x < allowed.right; ++x) {
                const double dx = x + 0.5 - corner.x;
                const double dy = y + 0.5 - corner.y;
                // Goes backwards, from the surface pixel to its place in the line, so that no
                // target pixel is missed. The halves address pixel centres. At 90 degrees the
                // pixel just above the corner has dx 0.5 and dy -0.5, which gives column 0 and row
                // 0.
                const double column = dx * cosine - dy * sine - 0.5;
                const double row = dx * sine + dy * cosine - 0.5;
                // The small addition keeps a value such as 4.9999999999 from falling to 4. The
                // difference to `left` may then be just below zero, hence the max() for the parts.
                const int left = static_cast<int>(std::floor(column + 1e-9));
                const int top = static_cast<int>(std::floor(row + 1e-9));
                const double rightPart = std::max(0.0, column - left);
                const double lowerPart = std::max(0.0, row - top);
                // The four nearest coverages, weighted by closeness. At right angles both parts
                // are practically zero and only the first one counts.
                const double covered =
                    (coverageAt(left, top) * (1 - rightPart) + coverageAt(left + 1, top) * rightPart) *
                        (1 - lowerPart) +
                    (coverageAt(left, top + 1) * (1 - rightPart) + coverageAt(left + 1, top + 1) * rightPart) *
                        lowerPart;
                const BYTE coverage = static_cast<BYTE>(covered + 0.5);
                BlendCoverage(surface.Row(y) + x, &coverage, 1, pixel);
            }
        }
        surface.AddDirty(allowed);
    }
}

/// As text, at the very advances that were measured. The symbol font has no outlines and goes as a picture.
void WriteOnDevice(Device& device, const Region& clip, POINT corner, GlyphCache& glyphs, std::u16string_view text,
                   int width, const TextOptions& options, const LOGFONT& font, DWORD pixel) {
    if (!glyphs.Face()) {
        const GlyphMask mask = MaskOfLine(glyphs, text, width, options, font);
        Surface picture(mask.width, mask.height, PixelKind::kAlpha);
        // Each pixel is the text colour scaled by its coverage, so uncovered places add nothing
        // when the picture is drawn.
        std::ranges::transform(mask.coverage, picture.Memory(),
                               [pixel](BYTE covered) { return ScalePixel(pixel, covered); });
        device.Draw(clip, {corner.x, corner.y, corner.x + mask.width, corner.y + mask.height}, picture);
        return;
    }
    std::vector<int> advances;
    if (options.isRightToLeft ||
        !ForEachGlyph(glyphs, text, [&](const Glyph& glyph) { advances.push_back(glyph.advance); })) {
        // Throws away the advances gathered before the first character that needs shaping. Such
        // lines, like those from right to left, are written with an empty list.
        advances.clear();
    } else if (options.advances) {
        advances.assign(options.advances, options.advances + text.size());
    }
    // lfEscapement counts tenths of a degree, so 900 becomes 90.
    device.Write(clip, {*glyphs.Face(), text, advances, options.isRightToLeft, corner, font.lfEscapement / 10.0, pixel},
                 width);
}

}  // namespace

// The reference belongs to the context's current font and lasts no longer than that font keeps its
// cache for this scale.
GlyphCache& GlyphsOf(const Context& context) {
    return context.Attributes().font->At(context.ScaleY());
}

// An empty line from left to right is 0 wide. When shaping is needed, the partial sum is dropped
// and the shaped width counts instead.
int TextWidth(GlyphCache& glyphs, std::u16string_view text, bool isRightToLeft) {
    int width = 0;
    if (!isRightToLeft && ForEachGlyph(glyphs, text, [&width](const Glyph& glyph) { width += glyph.advance; })) {
        return width;
    }
    return glyphs.Shape(text, isRightToLeft).Width();
}

// Writes running totals: advances of 7, 5 and 6 become 7, 12 and 18, and 18 is returned. `widths`
// needs room for one number per character.
int TextWidths(GlyphCache& glyphs, std::u16string_view text, int* widths, bool isRightToLeft) {
    int width = 0;
    int* next = widths;
    if (!isRightToLeft && ForEachGlyph(glyphs, text, [&](const Glyph& glyph) { *next++ = width += glyph.advance; })) {
        return width;
    }
    const desktop::ShapedText& shaped = glyphs.Shape(text, isRightToLeft);
    // Starts at the beginning again, over any totals the plain attempt has left there.
    std::ranges::copy(shaped.Widths(), widths);
    return shaped.Width();
}

// Plain text has one caret more than characters: advances of 7 and 5 give carets 0, 7, 12 and
// characters from 0 to 7 and from 7 to 12.
TextPlaces PlacesIn(GlyphCache& glyphs, std::u16string_view text, bool isRightToLeft) {
    TextPlaces simple{{0}, {}};
    const auto add = [&simple](const Glyph& glyph) {
        const int start = simple.carets.back();
        simple.carets.push_back(start + glyph.advance);
        simple.characters.emplace_back(start, start + glyph.advance);
    };
    if (!isRightToLeft && ForEachGlyph(glyphs, text, add)) {
        return simple;
    }
    const desktop::ShapedText& shaped = glyphs.Shape(text, isRightToLeft);
    return {shaped.Carets(), shaped.Places()};
}

int CaretIn(GlyphCache& glyphs, std::u16string_view text, std::size_t index, bool isRightToLeft) {
    int caret = 0;
    std::size_t passed = 0;
    // Adds only the advances before `index`: for 7, 5 and 6, index 2 gives 12. An index equal to
    // the length gives the end of the line.
    const auto pass = [&](const Glyph& glyph) { caret += passed++ < index ? glyph.advance : 0; };
    if (!isRightToLeft && ForEachGlyph(glyphs, text, pass)) {
        return caret;
    }
    // Used directly as a subscript, so `index` must lie within the carets.
    return glyphs.Shape(text, isRightToLeft).Carets()[index];
}

void PaintText(Context& context, const Region& clip, POINT from, std::u16string_view text, int width,
               const TextOptions& options) {
    Surface& surface = context.GetSurface();
    const Context::State& state = context.Attributes();
    GlyphCache& glyphs = GlyphsOf(context);
    const LOGFONT& font = state.font->Description();
    const DWORD pixel = context.PixelOf(state.textColor);
    const Ink ink{pixel};
    POINT corner = context.ToSurface(from);
    Device* const device = surface.GetDevice();
    // Turned text leaves early on both paths, because the upright box computed below does not fit
    // it.
    if (font.lfEscapement != 0 && device) {
        WriteOnDevice(*device, clip, corner, glyphs, text, width, options, font, pixel);
        return;
    }
    if (font.lfEscapement != 0) {
        const GlyphMask line = MaskOfLine(glyphs, text, width, options, font);
        PaintTurned(surface, clip, corner, line, font.lfEscapement / 10.0, pixel);
        Settle(surface, clip.Bounds());
        return;
    }
    if (context.IsMirrored()) {
        // In a mirrored context the starting point is the rightmost pixel of the line. From 100
        // with a width of 30 the box runs from 71 up to but not including 101.
        corner.x -= width - 1;
    }

    const RECT box{corner.x, corner.y, corner.x + width, corner.y + glyphs.Height()};
    // Has to come before the glyphs, whose smooth edges are blended with whatever is already
    // there.
    if (state.backgroundMode == OPAQUE && !options.isUnderlineOnly) {
        Fill(surface, clip, box, {context.PixelOf(state.backgroundColor)});
    }
    const int baseline = corner.y + glyphs.Ascent();
    const TextLines lines = LinesOf(glyphs);
    if (!options.isUnderlineOnly && device) {
        WriteOnDevice(*device, clip, corner, glyphs, text, width, options, font, pixel);
    } else if (!options.isUnderlineOnly) {
        const bool isSmooth = font.lfQuality != NONANTIALIASED_QUALITY && surface.Kind() != PixelKind::kMonochrome;
        // Slanted letters may lean out of their box.
        const int overhang = glyphs.Height() / 2;
        // With a height of 20, this allows ten pixels beyond each side of the box.
        const RECT reach{box.left - overhang, box.top - overhang, box.right + overhang, box.bottom + overhang};
        // The line is laid out again for each part of the clip. The parts must not overlap, or
        // smooth edges would be blended twice there.
        for (const RECT& part : clip) {
            const RECT allowed = Common(Common(part, reach), surface.Bounds());
            if (allowed.left >= allowed.right || allowed.top >= allowed.bottom) {
                continue;
            }
            PlaceGlyphs(glyphs, text, options, [&](const GlyphMask& mask, int x, int y) {
                PaintMask(surface, allowed, mask, corner.x + x + mask.left, baseline + y + mask.top, pixel, isSmooth);
            });
            surface.AddDirty(allowed);
        }
    }
    const auto paintLine = [&](int first, int left, int right) {
        // `first` is a row from the baseline; the clip is applied by Fill().
        Fill(surface, clip, RECT{left, baseline + first, right, baseline + first + lines.thickness}, ink);
    };
    if (font.lfUnderline) {
        paintLine(lines.underline, box.left, box.right);
    }
    if (font.lfStrikeOut) {
        paintLine(lines.strikeOut, box.left, box.right);
    }
    // A negative index means that no single character is underlined, and one beyond the text is
    // ignored.
    if (options.underlined >= 0 && options.underlined < static_cast<int>(text.size())) {
        // The character's place is looked up because in shaped text it need not follow from the
        // widths of the characters before it.
        const auto [left, right] = PlacesIn(glyphs, text, options.isRightToLeft).characters[options.underlined];
        paintLine(lines.underline, box.left + left, box.left + right);
    }
}

}  // namespace graphics
