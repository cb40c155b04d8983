/*
 * Fills, copies, blends and scales the 32-bit pixels of surfaces within a clip region. Fill(),
 * Copy() and Blend() see whether the target has a Device: if so, it gets rectangles or a finished
 * picture. Otherwise ForEachPart() cuts the target rectangle to clip and surface, passes the parts
 * to a loop over rows and marks them as changed. Monochrome surfaces hold 32-bit pixels too, white
 * or opaque black. How ink or source meets the ground is told by a Mix, a table of four answers
 * that Combine() applies.
 */
#include "platform/graphics/raster/Raster.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <vector>
#include "platform/graphics/Device.h"
#include "platform/graphics/gdi/GdiTypes.h"

namespace graphics {
namespace {

constexpr DWORD kColorBits = 0x00FFFFFF;
constexpr DWORD kWhite = 0xFFFFFFFF;
constexpr BYTE kSourceCopy = 0xCC;

// `mix` has one answer for each pair of ink bit and ground bit: bit 0 for neither set, bit 1 for
// the ground's alone, bit 2 for the ink's alone, bit 3 for both. The minus turns an answer of 1
// into a mask of ones, so 32 bits are worked out at once. Mix 12 gives the ink, mix 6 the
// exclusive or of ink and ground.
constexpr DWORD Combine(Mix mix, DWORD ink, DWORD below) {
    DWORD result = 0;
    result |= -static_cast<DWORD>(mix & 1) & ~ink & ~below;
    result |= -static_cast<DWORD>(mix >> 1 & 1) & ~ink & below;
    result |= -static_cast<DWORD>(mix >> 2 & 1) & ink & ~below;
    result |= -static_cast<DWORD>(mix >> 3 & 1) & ink & below;
    return result;
}

/// Whether the result depends on what is there. Such operations leave its alpha, so that doing them twice restores it.
constexpr bool ReadsBelow(Mix mix) {
    // Compares the two answers that differ in the ground's bit alone, for either ink bit. 12 has
    // equal pairs and yields 0; 6 has unequal ones and yields 5.
    return ((mix ^ mix >> 1) & 5) != 0;
}

/// Calls draw(part) for each part of `rect` that lies in the clip region and the surface.
template <class Draw>
void ForEachPart(Surface& surface, const Region& clip, const RECT& rect, Draw draw) {
    const auto drawPart = [&](const RECT& allowed) {
        const RECT part{std::max({rect.left, allowed.left, LONG{0}}), std::max({rect.top, allowed.top, LONG{0}}),
                        std::min({rect.right, allowed.right, LONG{surface.Width()}}),
                        std::min({rect.bottom, allowed.bottom, LONG{surface.Height()}})};
        // Empty parts end here, and so do the upside-down ones that Covered() may lead to. `draw`
        // can count on at least one pixel each way.
        if (part.left < part.right && part.top < part.bottom) {
            draw(part);
            surface.AddDirty(part);
        }
    };
    if (clip.IsRect()) {
        drawPart(clip.Bounds());
        return;
    }
    for (const RECT& allowed : clip) {
        // Relies on a region's rectangles being sorted from the top down.
        if (allowed.top >= rect.bottom) {
            break;
        }
        drawPart(allowed);
    }
}

/// Rows of `kBlock` to twice as many pixels are two blocks that may overlap: neither loop nor remainder.
template <int kBlock>
void FillShortRows(DWORD* row, std::ptrdiff_t stride, int width, int height, DWORD pixel) {
    for (int y = 0; y < height; ++y, row += stride) {
        // With blocks of 8, a row of 11 is filled from 0 to 7 and from 3 to 10. A width below
        // kBlock would put the second block before the row.
        std::fill_n(row, kBlock, pixel);
        std::fill_n(row + width - kBlock, kBlock, pixel);
    }
}

// Large areas take half the instructions where the processor has wide registers. It is asked once, at start.
#ifdef __x86_64__
#define ZEDADUVO_FOR_WIDE_REGISTERS [[gnu::target_clones("avx2", "default")]]
#else
#define ZEDADUVO_FOR_WIDE_REGISTERS
#endif

ZEDADUVO_FOR_WIDE_REGISTERS void FillLongRows(DWORD* row, std::ptrdiff_t stride, int width, int height, DWORD pixel) {
    for (int y = 0; y < height; ++y, row += stride) {
        for (int i = 0; i < width; ++i) {
            row[i] = pixel;
        }
    }
}

/// Most areas are small, where a general loop takes longer to begin and end than to fill.
void FillRows(DWORD* row, std::ptrdiff_t stride, int width, int height, DWORD pixel) {
    if (width > 64) {
        FillLongRows(row, stride, width, height, pixel);
    } else if (width < 4) {
        for (int y = 0; y < height; ++y, row += stride) {
            std::fill_n(row, width, pixel);
        }
    } else if (width <= 8) {
        // From here on the width lies between kBlock and twice that: 4 to 8, 9 to 16, 17 to 32, 33
        // to 64.
        FillShortRows<4>(row, stride, width, height, pixel);
    } else if (width <= 16) {
        FillShortRows<8>(row, stride, width, height, pixel);
    } else if (width <= 32) {
        FillShortRows<16>(row, stride, width, height, pixel);
    } else {
        FillShortRows<32>(row, stride, width, height, pixel);
    }
}

ZEDADUVO_FOR_WIDE_REGISTERS void FlipRows(DWORD* row, std::ptrdiff_t stride, int width, int height, DWORD bits) {
    for (int y = 0; y < height; ++y, row += stride) {
        for (int i = 0; i < width; ++i) {
            row[i] ^= bits;
        }
    }
}

/// What the fourth byte says does not count in the target.
ZEDADUVO_FOR_WIDE_REGISTERS void CopyColors(DWORD* row, std::ptrdiff_t stride, const DWORD* pixels,
                                            std::ptrdiff_t pixelStride, int width, int height) {
    for (int y = 0; y < height; ++y, row += stride, pixels += pixelStride) {
        for (int i = 0; i < width; ++i) {
            row[i] = pixels[i] | kOpaqueBits;
        }
    }
}

/// What an ink has for a row of pixels.
class InkRow {
public:
    explicit InkRow(const Ink& ink) : ink_(ink) {}

    /// Valid until the next row.
    const DWORD* At(int x, int y, int width) {
        pixels_.resize(width);
        if (!ink_.pattern) {
            std::ranges::fill(pixels_, ink_.pixel);
            return pixels_.data();
        }
        const Surface& pattern = *ink_.pattern;
        // The pattern is tied to the ink's origin and not to the part, so neighbouring parts join
        // without a seam.
        const DWORD* const row = pattern.Row(Within(y - ink_.origin.y, pattern.Height()));
        int column = Within(x - ink_.origin.x, pattern.Width());
        const int period = std::min(width, pattern.Width());
        for (int i = 0; i < period; ++i) {
            // In a monochrome pattern white pixels take `setPixel` and the others `clearPixel`. A
            // result of 0 makes FillPart() leave the ground.
            pixels_[i] = pattern.Kind() != PixelKind::kMonochrome ? row[column] | kOpaqueBits
                         : row[column] == kWhite                  ? ink_.setPixel
                                                                  : ink_.clearPixel;
            column = column + 1 == pattern.Width() ? 0 : column + 1;
        }
        // With a pattern of 8 and a width of 30, first 8 pixels are copied and then 14. Each copy
        // begins at a whole number of periods, so the pattern goes on unbroken.
        for (int done = period; done < width; done *= 2) {
            std::copy_n(pixels_.begin(), std::min(done, width - done), pixels_.begin() + done);
        }
        return pixels_.data();
    }

private:
    static int Within(int place, int length) {
        // The remainder takes the sign of `place`: -3 in a length of 8 gives -3, which becomes 5.
        const int rest = place % length;
        return rest < 0 ? rest + length : rest;
    }

    const Ink& ink_;
    std::vector<DWORD> pixels_;
};

void FillPart(Surface& surface, const RECT& part, const Ink& ink, Mix mix) {
    const int width = part.right - part.left;
    const std::ptrdiff_t stride = surface.Stride();
    DWORD* row = surface.Row(part.top) + part.left;
    if (ink.pattern) {
        const DWORD kept = ReadsBelow(mix) ? kOpaqueBits : 0;
        InkRow inks(ink);
        for (int y = part.top; y < part.bottom; ++y, row += stride) {
            const DWORD* const pixels = inks.At(part.left, y, width);
            for (int i = 0; i < width; ++i) {
                const DWORD mixed = mix == kMixCopy ? pixels[i]
                                                    : (Combine(mix, pixels[i], row[i]) & kColorBits) |
                                                          (kept ? row[i] & kOpaqueBits : kOpaqueBits);
                // A pattern pixel of 0 is a gap, whatever the mix. Opaque black is kOpaqueBits and
                // is not mistaken for one.
                row[i] = pixels[i] != 0 ? mixed : row[i];
            }
        }
        return;
    }

    const DWORD color = ink.pixel & kColorBits;
    // Both come down to flipping bits, those of all colours or those set in the ink. Alpha is not
    // among them.
    if (mix == kMixInvert || mix == kMixXor) {
        FlipRows(row, stride, width, part.bottom - part.top, mix == kMixInvert ? kColorBits : color);
    } else {
        const DWORD kept = ReadsBelow(mix) ? kOpaqueBits : 0;
        // Exactly one of `kept` and `set` is kOpaqueBits: alpha is either taken over or made full.
        const DWORD set = kept ? 0 : kOpaqueBits;
        for (int y = part.top; y < part.bottom; ++y, row += stride) {
            for (int i = 0; i < width; ++i) {
                row[i] = (Combine(mix, color, row[i]) & kColorBits) | (row[i] & kept) | set;
            }
        }
    }
}

/// The source's pixels of one row in the target's kind: `buffer` serves where they have to be converted.
const DWORD* SourceRow(const Surface& source, const Surface& target, int x, int y, int width,
                       const MonochromeColors& colors, std::vector<DWORD>& buffer) {
    const DWORD* row = source.Row(y) + x;
    const bool fromMonochrome = source.Kind() == PixelKind::kMonochrome;
    const bool toMonochrome = target.Kind() == PixelKind::kMonochrome;
    if (fromMonochrome == toMonochrome) {
        return row;
    }
    buffer.resize(width);
    if (fromMonochrome) {
        std::transform(row, row + width, buffer.begin(),
                       [&colors](DWORD pixel) { return pixel == kWhite ? colors.background : colors.text; });
    } else {
        // On the way to monochrome, the exact background colour becomes white, and a shade beside
        // it turns black. Alpha is left out of the comparison.
        std::transform(row, row + width, buffer.begin(), [background = colors.background & kColorBits](DWORD pixel) {
            return (pixel & kColorBits) == background ? kWhite : kOpaqueBits;
        });
    }
    return buffer.data();
}

/// How much each source column or row adds to one of the target.
struct Taps {
    int first;
    std::vector<int> weights;  // their sum is 1 << kWeightBits
};
constexpr int kWeightBits = 14;

// Works out which source pixels each target column or row is made of. One negative length mirrors,
// two cancel out. `targetLength` must not be 0, as it is the divisor. Without `smooth` one pixel
// is picked; with it, shrinking takes the mean of what is covered, and enlarging mixes two
// neighbours by their distance.
std::vector<Taps> MakeTaps(int from, int sourceLength, int sourceLimit, int targetLength, bool smooth) {
    const int length = std::abs(targetLength);
    const bool mirrored = (targetLength < 0) != (sourceLength < 0);
    const int sourceStart = sourceLength < 0 ? from + sourceLength : from;
    const double ratio = static_cast<double>(std::abs(sourceLength)) / length;
    std::vector<Taps> taps(length);
    for (int i = 0; i < length; ++i) {
        Taps& tap = taps[mirrored ? length - 1 - i : i];
        double begin = i * ratio;
        double end = begin + ratio;
        if (!smooth) {
            // Takes the pixel in the middle of the stretch: 10 pixels to 4 have a ratio of 2.5,
            // which picks 1, 3, 6 and 8.
            begin = static_cast<int>(begin + ratio / 2);
            end = begin + 1;
        } else if (ratio < 1) {
            // Between the centres of two neighbours.
            begin = (i + 0.5) * ratio - 0.5;
            end = begin + 1;
        }
        // A cast cuts towards zero, so -0.25 needs the extra 1 to land on pixel -1.
        const int first = static_cast<int>(begin < 0 ? begin - 1 : begin);
        // The tiny amount keeps out the pixel that begins just where the stretch ends: from 0 to 4
        // the last one is 3.
        const int last = std::max(first, static_cast<int>(end - 1e-9));
        // Beyond an edge the outermost pixel goes on.
        const auto clamped = [&](int position) {
            // Held first inside the part asked for, then inside the source, as that part may reach
            // beyond it.
            const int inside = std::clamp(position, 0, std::max(std::abs(sourceLength) - 1, 0));
            return std::clamp(sourceStart + inside, 0, sourceLimit - 1);
        };
        tap.first = clamped(first);
        tap.weights.assign(clamped(last) - tap.first + 1, 0);
        int rest = 1 << kWeightBits;
        for (int position = first; position <= last; ++position) {
            const double covered = std::min<double>(position + 1, end) - std::max<double>(position, begin);
            // The last pixel takes what is left, so rounding can't change the sum: thirds become
            // 5461, 5461 and 5462.
            const int weight =
                position == last ? rest : static_cast<int>(covered / (end - begin) * (1 << kWeightBits) + 0.5);
            // Adds, because several positions beyond an edge fall on the same pixel.
            tap.weights[clamped(position) - tap.first] += weight;
            rest -= weight;
        }
    }
    return taps;
}

template <class PixelAt>
DWORD Weigh(const Taps& taps, PixelAt pixelAt) {
    // A single weight is the whole sum, so the pixel passes unchanged.
    if (taps.weights.size() == 1) {
        return pixelAt(taps.first);
    }
    int sums[4] = {};
    for (std::size_t i = 0; i < taps.weights.size(); ++i) {
        const DWORD pixel = pixelAt(taps.first + static_cast<int>(i));
        for (int channel = 0; channel < 4; ++channel) {
            sums[channel] += static_cast<int>(pixel >> channel * 8 & 0xFF) * taps.weights[i];
        }
    }
    DWORD result = 0;
    for (int channel = 0; channel < 4; ++channel) {
        const int value = (sums[channel] + (1 << (kWeightBits - 1))) >> kWeightBits;
        result |= static_cast<DWORD>(std::clamp(value, 0, 255)) << channel * 8;
    }
    return result;
}

void BlendPixels(DWORD* row, const DWORD* pixels, int width, BYTE alpha) {
    for (int i = 0; i < width; ++i) {
        const DWORD pixel = alpha == 255 ? pixels[i] : ScalePixel(pixels[i], alpha);
        // Full alpha in the top byte makes a pixel at least kOpaqueBits as a number. Such a pixel
        // replaces the ground, 0 leaves it, and what is in between is laid over it.
        if (pixel >= kOpaqueBits) {
            row[i] = pixel;
        } else if (pixel != 0) {
            row[i] = Over(pixel, row[i]);
        }
    }
}

/// Pictures are mostly solid between soft edges: there they are copied.
ZEDADUVO_FOR_WIDE_REGISTERS void BlendRows(DWORD* row, std::ptrdiff_t stride, const DWORD* pixels,
                                           std::ptrdiff_t pixelStride, int width, int height) {
    for (int y = 0; y < height; ++y, row += stride, pixels += pixelStride) {
        // Cuts the row into a soft start, a middle and a soft end. In a row without a solid pixel
        // `first` reaches `width`, and the other two pieces are empty.
        int first = 0;
        while (first < width && pixels[first] < kOpaqueBits) {
            ++first;
        }
        int end = width;
        while (end > first && pixels[end - 1] < kOpaqueBits) {
            --end;
        }
        BlendPixels(row, pixels, first, 255);
        BlendPixels(row + end, pixels + end, width - end, 255);
        DWORD common = kOpaqueBits;
        for (int i = first; i < end; ++i) {
            // The alpha bits stay set only if every pixel has them: one with alpha 0x80 brings
            // `common` down to 0x80000000, and the middle is blended pixel by pixel.
            common &= pixels[i];
        }
        if (common == kOpaqueBits) {
            std::copy_n(pixels + first, end - first, row + first);
        } else {
            BlendPixels(row + first, pixels + first, end - first, 255);
        }
    }
}

/// As much of the target as the source has pixels for, when it lies at that distance.
RECT Covered(const RECT& target, const Surface& source, int dx, int dy) {
    return {std::max<LONG>(target.left, dx), std::max<LONG>(target.top, dy),
            std::min<LONG>(target.right, source.Width() + dx), std::min<LONG>(target.bottom, source.Height() + dy)};
}

// Out of line, so that the ways onto pixels stay short.
[[gnu::noinline]] void FillOnDevice(Surface& surface, const Region& clip, const Region& area, const Ink& ink, Mix mix) {
    const Region allowed = area & clip & Region(surface.Bounds());
    if (!allowed.IsEmpty()) {
        surface.GetDevice()->Fill({allowed.begin(), allowed.end()}, ink, mix);
    }
}

}  // namespace

void Fill(Surface& surface, const Region& clip, const RECT& rect, DWORD pixel) {
    if (surface.GetDevice()) [[unlikely]] {
        FillOnDevice(surface, clip, Region(rect), {pixel}, kMixCopy);
        return;
    }
    ForEachPart(surface, clip, rect, [&](const RECT& part) {
        FillRows(surface.Row(part.top) + part.left, surface.Stride(), part.right - part.left, part.bottom - part.top,
                 pixel);
    });
}

void Fill(Surface& surface, const Region& clip, const RECT& rect, const Ink& ink, Mix mix) {
    if (mix == kMixCopy && !ink.pattern) {
        Fill(surface, clip, rect, ink.pixel);
        return;
    }
    if (surface.GetDevice()) {
        FillOnDevice(surface, clip, Region(rect), ink, mix);
        return;
    }
    ForEachPart(surface, clip, rect, [&](const RECT& part) { FillPart(surface, part, ink, mix); });
}

void Fill(Surface& surface, const Region& clip, const Region& area, const Ink& ink, Mix mix) {
    if (area.IsRect()) {
        Fill(surface, clip, area.Bounds(), ink, mix);
        return;
    }
    if (surface.GetDevice()) {
        FillOnDevice(surface, clip, area, ink, mix);
        return;
    }
    // A plain clip is left to ForEachPart(). Otherwise the area is cut once and its parts serve as
    // their own clip, which spares holding each rectangle of the area against those of the clip.
    const bool isSimple = clip.IsRect();
    const Region allowed = isSimple ? Region() : area & clip;
    for (const RECT& part : isSimple ? area : allowed) {
        Fill(surface, isSimple ? clip : Region(part), part, ink, mix);
    }
}

// The special cases come first: a device as target, a device as source, one surface for both, a
// straight copy that drops alpha. What is left goes row by row through SourceRow() and the code's
// two tables. `dx` and `dy` lead from the source to the target and are subtracted to go back.
void Copy(Surface& surface, const Region& clip, const RECT& target, const Surface& source, POINT from, BYTE code,
          const Ink& ink, const MonochromeColors& colors) {
    const int dx = target.left - from.x;
    const int dy = target.top - from.y;
    const RECT valid = Covered(target, source, dx, dy);
    if (Device* const device = surface.GetDevice()) {
        const RECT part{valid.left - dx, valid.top - dy, valid.right - dx, valid.bottom - dy};
        device->Draw(clip, valid, PictureByCode(source, part, code, ink, colors));
        return;
    }
    if (Device* const device = source.GetDevice()) {
        const Surface seen = device->Read({valid.left - dx, valid.top - dy, valid.right - dx, valid.bottom - dy});
        Copy(surface, clip, valid, seen, {}, code, ink, colors);
        return;
    }
    if (&source == &surface) {
        if (code == kSourceCopy) {
            // Move() is told where the pixels come from, so the allowed target area is shifted
            // back.
            Region area = clip & Region(valid);
            area.Offset(-dx, -dy);
            surface.Move(area, dx, dy);
            return;
        }
        // Where the places overlap, rows already written would be read again as source, so a copy
        // is read instead.
        const Surface copy = Stretch(source, source.Bounds(), source.Width(), source.Height(), false);
        Copy(surface, clip, target, copy, from, code, ink, colors);
        return;
    }

    const bool isOneKind = (surface.Kind() == PixelKind::kMonochrome) == (source.Kind() == PixelKind::kMonochrome);
    const bool copiesAlpha = surface.Kind() != PixelKind::kOpaque || source.Kind() == PixelKind::kOpaque;
    if (code == kSourceCopy && isOneKind && !copiesAlpha) {
        ForEachPart(surface, clip, valid, [&](const RECT& part) {
            CopyColors(surface.Row(part.top) + part.left, surface.Stride(), source.Row(part.top - dy) + part.left - dx,
                       source.Stride(), part.right - part.left, part.bottom - part.top);
        });
        return;
    }

    std::vector<DWORD> buffer;
    // The code holds two Mixes of source and ground: the low half for bits where the ink is 0, the
    // high half for those where it is 1. 0xF0 has 0 and 15, so the ink itself comes out; 0xCC has
    // 12 twice and needs no ink.
    const Mix withoutInk = code & 15;
    const Mix withInk = code >> 4;
    const bool readsBelow = ReadsBelow(withoutInk) || ReadsBelow(withInk);
    InkRow inks(ink);
    ForEachPart(surface, clip, valid, [&](const RECT& part) {
        const int width = part.right - part.left;
        for (int y = part.top; y < part.bottom; ++y) {
            DWORD* row = surface.Row(y) + part.left;
            const DWORD* pixels = SourceRow(source, surface, part.left - dx, y - dy, width, colors, buffer);
            if (code == kSourceCopy) {
                std::memcpy(row, pixels, sizeof(DWORD) * width);
                continue;
            }
            const DWORD* const pattern = withInk != withoutInk ? inks.At(part.left, y, width) : nullptr;
            for (int i = 0; i < width; ++i) {
                DWORD result = Combine(withoutInk, pixels[i], row[i]);
                if (pattern) {
                    result = (result & ~pattern[i]) | (Combine(withInk, pixels[i], row[i]) & pattern[i]);
                }
                // If the ground counts, a pixel stays transparent where source and target both
                // are.
                const DWORD alpha = readsBelow ? (row[i] | pixels[i]) & kOpaqueBits : kOpaqueBits;
                row[i] = (result & kColorBits) | alpha;
            }
        }
    });
}

void Blend(Surface& surface, const Region& clip, const RECT& target, const Surface& source, POINT from, BYTE alpha) {
    const int dx = target.left - from.x;
    const int dy = target.top - from.y;
    const RECT valid = Covered(target, source, dx, dy);
    if (Device* const device = surface.GetDevice()) {
        // The picture is cut and faded on a surface of its own, because Draw() takes no alpha.
        Surface picture(valid.right - valid.left, valid.bottom - valid.top, PixelKind::kAlpha);
        Blend(picture, Region(picture.Bounds()), picture.Bounds(), source, {valid.left - dx, valid.top - dy}, alpha);
        device->Draw(clip, valid, picture);
        return;
    }
    ForEachPart(surface, clip, valid, [&](const RECT& part) {
        const int width = part.right - part.left;
        DWORD* row = surface.Row(part.top) + part.left;
        const DWORD* pixels = source.Row(part.top - dy) + part.left - dx;
        if (alpha == 255) {
            BlendRows(row, surface.Stride(), pixels, source.Stride(), width, part.bottom - part.top);
            return;
        }
        for (int y = part.top; y < part.bottom; ++y, row += surface.Stride(), pixels += source.Stride()) {
            BlendPixels(row, pixels, width, alpha);
        }
    });
}

// Turns a raster operation into a picture with gaps, for a device that can't mix with its ground.
// The operation is done on white and on black: where both grounds stay as they were, the pixel
// becomes 0. Under SRCAND a white source pixel does so, while a black one gives opaque black.
Surface PictureByCode(const Surface& source, const RECT& part, BYTE code, const Ink& ink,
                      const MonochromeColors& colors) {
    const auto over = [&](DWORD ground) {
        Surface result(part.right - part.left, part.bottom - part.top, PixelKind::kAlpha);
        const Region all(result.Bounds());
        Fill(result, all, result.Bounds(), ground);
        Copy(result, all, result.Bounds(), source, {part.left, part.top}, code, ink, colors);
        return result;
    };
    // Adding light means nothing on white. Programs do it after a mask has made the ground black.
    const bool addsLight = code == static_cast<BYTE>(SRCPAINT >> 16) || code == static_cast<BYTE>(SRCINVERT >> 16);
    Surface onWhite = over(kWhite);
    const Surface onBlack = over(kOpaqueBits);
    for (int y = 0; y < onWhite.Height(); ++y) {
        std::transform(onWhite.Row(y), onWhite.Row(y) + onWhite.Width(), onBlack.Row(y), onWhite.Row(y),
                       [&](DWORD white, DWORD black) {
                           const bool leavesGround = (white & kColorBits) == kColorBits && (black & kColorBits) == 0;
                           // SRCPAINT with a red source gives white on white and red on black, so
                           // the red is taken from the second.
                           return leavesGround ? 0 : (addsLight ? black : white) | kOpaqueBits;
                       });
    }
    return onWhite;
}

// Negative sizes mirror the picture, while the result's own size is positive. If there is nothing
// to read or to fill, the surface is returned as it was made.
Surface Stretch(const Surface& source, const RECT& from, int width, int height, bool smooth) {
    Surface result(std::abs(width), std::abs(height), source.Kind());
    if (result.Width() == 0 || result.Height() == 0 || from.left == from.right || from.top == from.bottom ||
        source.Width() == 0 || source.Height() == 0) {
        return result;
    }
    const std::vector<Taps> columns = MakeTaps(from.left, from.right - from.left, source.Width(), width, smooth);
    const std::vector<Taps> rows = MakeTaps(from.top, from.bottom - from.top, source.Height(), height, smooth);

    // Columns first, and only for the source rows in use.
    int firstRow = source.Height();
    int endRow = 0;
    for (const Taps& taps : rows) {
        firstRow = std::min(firstRow, taps.first);
        endRow = std::max(endRow, taps.first + static_cast<int>(taps.weights.size()));
    }
    Surface narrowed(result.Width(), endRow - firstRow, source.Kind());
    for (int y = firstRow; y < endRow; ++y) {
        const DWORD* row = source.Row(y);
        DWORD* target = narrowed.Row(y - firstRow);
        for (int x = 0; x < result.Width(); ++x) {
            target[x] = Weigh(columns[x], [row](int column) { return row[column]; });
        }
    }
    for (int y = 0; y < result.Height(); ++y) {
        DWORD* target = result.Row(y);
        for (int x = 0; x < result.Width(); ++x) {
            target[x] = Weigh(rows[y], [&](int row) { return narrowed.Row(row - firstRow)[x]; });
        }
    }
    // Means of black and white are greys, which a monochrome surface must not keep.
    Settle(result, result.Bounds());
    return result;
}

void Settle(Surface& surface, const RECT& rect) {
    if (surface.Kind() != PixelKind::kMonochrome) {
        return;
    }
    ForEachPart(surface, Region(surface.Bounds()), rect, [&](const RECT& part) {
        for (int y = part.top; y < part.bottom; ++y) {
            DWORD* row = surface.Row(y);
            for (int x = part.left; x < part.right; ++x) {
                // Red counts 3, green 6 and blue 1, so white has 2550 and the limit lies near
                // half: grey 128 gives 1280 and turns white, 127 turns black. Pure green (1530)
                // becomes white, pure red (765) black.
                const DWORD brightness = (row[x] >> 16 & 0xFF) * 3 + (row[x] >> 8 & 0xFF) * 6 + (row[x] & 0xFF);
                row[x] = brightness >= 1280 ? kWhite : kOpaqueBits;
            }
        }
    });
}

}  // namespace graphics
