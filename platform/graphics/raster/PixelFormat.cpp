/*
 * Judges a bitmap's header and unpacks its rows into 32-bit pixels. The constructor accepts or
 * refuses the header once; the reading methods rely on that and need a format whose IsValid() is
 * true. Read() finds the target row for each row in memory, ReadRow() unpacks it by bit count, and
 * ColorAt() looks up the colours of 1, 4 and 8 bits. The palette is not copied, so for these the
 * BITMAPINFO must outlive the object.
 */
#include "platform/graphics/raster/PixelFormat.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "platform/graphics/raster/Raster.h"

namespace graphics {
namespace {

constexpr int kLargestSide = 1 << 16;
constexpr std::int64_t kMostPixels = std::int64_t{1} << 28;

}  // namespace

PixelFormat::PixelFormat(const BITMAPINFO& info) {
    const BITMAPINFOHEADER& header = info.bmiHeader;
    constexpr int kBitCounts[] = {1, 4, 8, 16, 24, 32};
    bitCount_ = header.biBitCount;
    const bool isKnown = std::find(std::begin(kBitCounts), std::end(kBitCounts), bitCount_) != std::end(kBitCounts) &&
                         (header.biCompression == BI_RGB || (header.biCompression == BI_BITFIELDS && bitCount_ == 32));
    // The limits on each side come before abs() and the product, which therefore can't overflow in
    // 64 bits. 65536 by 65536 passes the sides but has too many pixels.
    if (!isKnown || header.biSize < sizeof(BITMAPINFOHEADER) || header.biWidth <= 0 || header.biWidth > kLargestSide ||
        header.biHeight == 0 || header.biHeight > kLargestSide || header.biHeight < -kLargestSide ||
        std::int64_t{header.biWidth} * std::abs(header.biHeight) > kMostPixels) {
        return;
    }
    width_ = header.biWidth;
    height_ = std::abs(header.biHeight);
    isTopDown_ = header.biHeight < 0;
    if (bitCount_ <= 8) {
        const int all = 1 << bitCount_;
        // No count means the full palette, and too great a one is cut: with 4 bits, 0 and 300 both
        // give 16.
        paletteSize_ = header.biClrUsed == 0 ? all : static_cast<int>(std::min<DWORD>(header.biClrUsed, all));
        // The palette follows the header, whose length biSize gives, as there are longer kinds.
        palette_ = reinterpret_cast<const RGBQUAD*>(reinterpret_cast<const BYTE*>(&info) + header.biSize);
    }
    isValid_ = true;
}

DWORD PixelFormat::ColorAt(int index) const {
    if (index >= paletteSize_) {
        return kOpaqueBits;
    }
    const RGBQUAD& color = palette_[index];
    return kOpaqueBits | static_cast<DWORD>(color.rgbRed) << 16 | static_cast<DWORD>(color.rgbGreen) << 8 |
           color.rgbBlue;
}

void PixelFormat::ReadRow(const BYTE* row, DWORD* pixels, int count) const {
    switch (bitCount_) {
        case 32:
            std::memcpy(pixels, row, sizeof(DWORD) * count);
            break;
        case 24:
            for (int x = 0; x < count; ++x, row += 3) {
                pixels[x] = kOpaqueBits | static_cast<DWORD>(row[2]) << 16 | static_cast<DWORD>(row[1]) << 8 | row[0];
            }
            break;
        case 16:
            for (int x = 0; x < count; ++x, row += 2) {
                const DWORD value = row[0] | static_cast<DWORD>(row[1]) << 8;
                // Spreads 0 to 31 over 0 to 255: 31 becomes 255, and 16 becomes 131.
                const auto widened = [value](int shift) { return (value >> shift & 31) * 255 / 31; };
                pixels[x] = kOpaqueBits | widened(10) << 16 | widened(5) << 8 | widened(0);
            }
            break;
        default:
            for (int x = 0; x < count; ++x) {
                const int bit = x * bitCount_;
                // The leftmost pixel has the highest bits: with 4 bits, x = 1 gives bit 4 and
                // shift 0, so the low half of byte 0.
                const int shift = 8 - bitCount_ - bit % 8;
                pixels[x] = ColorAt(row[bit / 8] >> shift & ((1 << bitCount_) - 1));
            }
            break;
    }
}

std::unique_ptr<Surface> PixelFormat::Read(const BYTE* bits, int first, int rows) const {
    auto surface = std::make_unique<Surface>(width_, height_, PixelKind::kAlpha);
    for (int i = 0; i < rows; ++i) {
        const int line = first + i;
        if (line >= 0 && line < height_) {
            ReadRow(bits + RowBytes() * i, surface->Row(isTopDown_ ? line : height_ - 1 - line), width_);
        }
    }
    return surface;
}

}  // namespace graphics
