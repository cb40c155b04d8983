/*
 * Turns bitmaps, masks and encoded files into surfaces with premultiplied alpha, and back into
 * masks. MaskedPicture works out whether a bitmap's alpha bytes mean anything before it trusts
 * them or applies a mask. For resources with several sizes, the width of the smallest picture
 * counts as the size at 100 %, and from it the width for the screen is worked out.
 */
#include "platform/graphics/images/Picture.h"

#include <algorithm>

#include "platform/base/resources/IconFile.h"
#include "platform/desktop/PictureFile.h"
#include "platform/graphics/gdi/GdiContext.h"
#include "platform/graphics/gdi/GdiTypes.h"
#include "platform/graphics/raster/Raster.h"

namespace graphics {
namespace {

constexpr DWORD kWhite = 0xFFFFFFFF;

/// Bitmaps that were never meant to be transparent have all alpha bytes 0.
enum class Transparency { kNone, kOnOff, kSmooth };
// One partly transparent pixel settles the matter. Alpha that is all 0 or all 255 says nothing and
// counts as kNone, as does an empty picture.
Transparency TransparencyOf(const Surface& picture) {
    bool hasClear = false;
    bool hasOpaque = false;
    for (int y = 0; y < picture.Height(); ++y) {
        for (int x = 0; x < picture.Width(); ++x) {
            const DWORD alpha = picture.Row(y)[x] >> 24;
            if (alpha != 0 && alpha != 255) {
                return Transparency::kSmooth;
            }
            hasClear |= alpha == 0;
            hasOpaque |= alpha == 255;
        }
    }
    return hasClear && hasOpaque ? Transparency::kOnOff : Transparency::kNone;
}

}  // namespace

Surface MaskedPicture(const Surface& colors, const Surface* mask, const RECT& part) {
    Surface picture(part.right - part.left, part.bottom - part.top, PixelKind::kAlpha);
    Copy(picture, Region(picture.Bounds()), picture.Bounds(), colors, {part.left, part.top},
         static_cast<BYTE>(SRCCOPY >> 16), {}, {kOpaqueBits, kWhite});
    const Transparency own = TransparencyOf(picture);
    // On/off alpha and the mask add up: a pixel is clear if either says so.
    const bool usesMask = mask && own != Transparency::kSmooth;
    for (int y = 0; y < picture.Height(); ++y) {
        DWORD* row = picture.Row(y);
        for (int x = 0; x < picture.Width(); ++x) {
            if (own == Transparency::kNone) {
                row[x] |= kOpaqueBits;
            }
            const int maskX = part.left + x;
            const int maskY = part.top + y;
            // Mask coordinates are those of the whole bitmap, not of the part. Pixels beyond the
            // mask's edge stay as they are.
            if (usesMask && maskX < mask->Width() && maskY < mask->Height() && mask->Row(maskY)[maskX] == kWhite) {
                row[x] = 0;
            }
        }
    }
    return picture;
}

// Only alpha 0 gives white; a pixel with alpha 1 already counts as covered. MaskedPicture reads
// white the same way.
Surface MaskOf(const Surface& picture) {
    Surface mask(picture.Width(), picture.Height(), PixelKind::kMonochrome);
    for (int y = 0; y < picture.Height(); ++y) {
        std::transform(picture.Row(y), picture.Row(y) + picture.Width(), mask.Row(y),
                       [](DWORD pixel) { return pixel >> 24 == 0 ? kWhite : kOpaqueBits; });
    }
    return mask;
}

std::optional<Surface> DecodedPicture(std::span<const std::byte> file) {
    const std::optional<desktop::Picture> decoded =
        desktop::DecodePicture({reinterpret_cast<const BYTE*>(file.data()), file.size()});
    if (!decoded) {
        return std::nullopt;
    }
    Surface picture(decoded->width, decoded->height, PixelKind::kAlpha);
    std::transform(decoded->pixels.begin(), decoded->pixels.end(), picture.Memory(), [](DWORD pixel) {
        const DWORD alpha = pixel >> 24;
        // ScalePixel also scales the alpha byte, turning 128 into about 64, so the original alpha
        // is put back.
        return (ScalePixel(pixel, alpha) & ~kOpaqueBits) | alpha << 24;
    });
    return picture;
}

std::optional<Surface> FittingPicture(std::span<const std::byte> resource, int width) {
    constexpr int kUsualResolution = 96;
    // A picture 16 wide at 100 % gives 16 * 144 / 96 = 24 on a screen with 144 dots per inch.
    const int forScreen = UsualWidth(resource) * GetScreenResolution() / kUsualResolution;
    const std::optional<IconPicture> fitting = FindIconPicture(resource, width > 0 ? width : forScreen);
    return DecodedPicture(fitting ? fitting->png : resource);
}

int UsualWidth(std::span<const std::byte> resource) {
    // Asking for width 1 gets the smallest picture. A resource without several sizes is measured
    // itself.
    const std::optional<IconPicture> smallest = FindIconPicture(resource, 1);
    const std::optional<PictureSize> size = GetPngSize(smallest ? smallest->png : resource);
    return size ? size->width : 0;
}

}  // namespace graphics
