/*
 * Creates bitmaps and moves pixels between them and the program's memory. Two layouts occur:
 * device rows, from the top with 1 or 32 bits per pixel, and the rows a BITMAPINFO describes,
 * which PixelFormat converts. Inside, a surface has one DWORD per pixel in both cases, even when
 * it is monochrome. A Bitmap shares its surface by shared_ptr, and CreatePaintBuffer relies on
 * that to see whether its kept surface is still in use.
 */
#include <algorithm>
#include <cstring>
#include <vector>

#include "platform/graphics/Context.h"
#include "platform/graphics/gdi/GdiContext.h"
#include "platform/graphics/gdi/GdiDraw.h"
#include "platform/graphics/gdi/GdiObjects.h"
#include "platform/graphics/gdi/PaintBuffer.h"
#include "platform/graphics/raster/PixelFormat.h"

using namespace graphics;

namespace {

constexpr DWORD kWhite = 0xFFFFFFFF;
constexpr int kMostSide = 1 << 16;

HBITMAP AddBitmap(std::shared_ptr<Surface> surface, bool isSection) {
    auto bitmap = std::make_unique<Bitmap>();
    bitmap->surface = std::move(surface);
    bitmap->isSection = isSection;
    return static_cast<HBITMAP>(Register(std::move(bitmap)));
}

bool IsSensibleSize(int width, int height) {
    // The product is taken in 64 bits, as two sides below 65536 can overflow an int. The area must
    // stay below 268435456 pixels: 16384 x 16384 is just refused, 16384 x 16383 passes.
    return width > 0 && height > 0 && width < kMostSide && height < kMostSide &&
           std::int64_t{width} * height < std::int64_t{1} << 28;
}

/// Rows of device bitmaps are padded to 16 bits, from the top.
std::size_t DeviceRowBytes(const Surface& surface) {
    // A width of 16 takes (16 + 15) / 16 * 2 = 2 bytes, a width of 17 takes 4.
    return surface.Kind() == PixelKind::kMonochrome ? static_cast<std::size_t>(surface.Width() + 15) / 16 * 2
                                                    : static_cast<std::size_t>(surface.Width()) * 4;
}

void ReadDeviceRow(Surface& surface, int y, const BYTE* row) {
    DWORD* pixels = surface.Row(y);
    if (surface.Kind() != PixelKind::kMonochrome) {
        std::memcpy(pixels, row, sizeof(DWORD) * surface.Width());
        return;
    }
    for (int x = 0; x < surface.Width(); ++x) {
        // The highest bit of a byte is its leftmost pixel: x = 10 is bit 5 of byte 1. Set bits
        // become white, clear ones opaque black.
        pixels[x] = (row[x / 8] >> (7 - x % 8) & 1) != 0 ? kWhite : kOpaqueBits;
    }
}

void WriteDeviceRow(const Surface& surface, int y, BYTE* row) {
    const DWORD* pixels = surface.Row(y);
    if (surface.Kind() != PixelKind::kMonochrome) {
        std::memcpy(row, pixels, sizeof(DWORD) * surface.Width());
        return;
    }
    // The loop only sets bits, so the row has to start at zero; this clears the padding too.
    std::memset(row, 0, DeviceRowBytes(surface));
    for (int x = 0; x < surface.Width(); ++x) {
        // Only exact white counts as a set bit, the counterpart of ReadDeviceRow().
        if (pixels[x] == kWhite) {
            row[x / 8] |= static_cast<BYTE>(0x80 >> x % 8);
        }
    }
}

/// Whole rows only; what is left over is not touched.
template <class Use>
LONG ForEachDeviceRow(Surface& surface, std::size_t size, Use use) {
    const std::size_t rowBytes = DeviceRowBytes(surface);
    // With 4 bytes per row, a size of 10 gives 2 rows and the answer 8. A size beyond the bitmap
    // ends at its last row.
    const int rows = static_cast<int>(std::min<std::size_t>(surface.Height(), size / rowBytes));
    for (int y = 0; y < rows; ++y) {
        use(y, rowBytes * y);
    }
    return static_cast<LONG>(rowBytes * rows);
}

}  // namespace

HBITMAP CreateBitmap(int width, int height, UINT planes, UINT bitCount, LPCVOID bits) {
    if (!IsSensibleSize(width, height) || planes != 1 || (bitCount != 1 && bitCount != 32)) {
        return nullptr;
    }
    const PixelKind kind = bitCount == 1 ? PixelKind::kMonochrome : PixelKind::kAlpha;
    const HBITMAP bitmap = AddBitmap(std::make_shared<Surface>(width, height, kind), false);
    if (bits) {
        // The largest size means all rows, so `bits` must hold the full height in padded device
        // rows.
        SetBitmapBits(bitmap, 0xFFFFFFFF, bits);
    }
    return bitmap;
}

HBITMAP CreateCompatibleBitmap(HDC context, int width, int height) {
    Context* found = Find<Context>(context);
    if (!found) {
        return nullptr;
    }
    const bool isMonochrome = found->GetSurface().Kind() == PixelKind::kMonochrome;
    // Sides of zero or less become 1: 0 x 20 gives a bitmap of 1 x 20.
    return CreateBitmap(std::max(width, 1), std::max(height, 1), 1, isMonochrome ? 1 : 32, nullptr);
}

// Lends out one large surface again and again, so that not every paint allocates its own. The
// buffer reaches from (0, 0) to the area's right and bottom edge, so positions in it are those of
// the context. The bitmap may therefore be larger than the area asks for.
HBITMAP CreatePaintBuffer(HDC context, const RECT& area) {
    // This is 131072: an area reaching to 400 x 300 gets a bitmap of its own, one reaching to 512
    // x 256 the kept surface.
    constexpr std::int64_t kWorthKeeping = 1 << 17;  // pixels; memory for fewer is at hand
    static std::shared_ptr<Surface> kept;
    Context* found = Find<Context>(context);
    // One use is `kept` itself; a second means that a Bitmap still holds the surface, and an inner
    // paint would overwrite the outer one's pixels.
    const bool isTaken = kept.use_count() > 1;  // by a paint around this one
    if (!found || found->GetSurface().Kind() == PixelKind::kMonochrome || isTaken ||
        !IsSensibleSize(area.right, area.bottom) || std::int64_t{area.right} * area.bottom < kWorthKeeping) {
        return CreateCompatibleBitmap(context, area.right, area.bottom);
    }
    const SIZE size = kept ? SIZE{kept->Width(), kept->Height()} : SIZE{};
    if (area.right > size.cx || area.bottom > size.cy) {
        kept.reset();  // its memory may become a part of the larger one's
        // Each side grows on its own and never shrinks: 800 x 600 kept and 700 x 900 asked for
        // give 800 x 900.
        kept =
            std::make_shared<Surface>(std::max(area.right, size.cx), std::max(area.bottom, size.cy), PixelKind::kAlpha);
    } else {
        // Wipes what an earlier paint left, in the area only. A mirrored context counts columns
        // from the right edge: with 1000 columns kept, the area from 100 to 300 lies at 700 to
        // 900.
        const LONG left = found->IsMirrored() ? size.cx - area.right : area.left;
        Fill(*kept, Region(kept->Bounds()), RECT{left, area.top, left + area.right - area.left, area.bottom}, {0});
    }
    return AddBitmap(kept, false);
}

HBITMAP CreateDIBSection(HDC, const BITMAPINFO* info, UINT, LPVOID* bits, HANDLE, DWORD) {
    if (!info) {
        return nullptr;
    }
    const PixelFormat format(*info);
    // Only 32 bits per pixel are taken, since the program writes straight into the surface's
    // memory and no conversion comes between.
    if (!format.IsValid() || format.BitCount() != 32) {
        return nullptr;
    }
    auto surface = std::make_shared<Surface>(format.Width(), format.Height(), PixelKind::kAlpha, !format.IsTopDown());
    // Written only on success. The pointer leads into the surface, so it is good only as long as
    // that lives.
    if (bits) {
        *bits = surface->Memory();
    }
    return AddBitmap(std::move(surface), true);
}

HBITMAP CreateDIBitmap(HDC context, const BITMAPINFOHEADER* header, DWORD flags, LPCVOID bits, const BITMAPINFO* info,
                       UINT usage) {
    if (!header) {
        return nullptr;
    }
    // A negative height marks rows from the top, so only its size counts here. The bitmap gets 32
    // bits per pixel whatever the header says.
    const HBITMAP bitmap = CreateBitmap(header->biWidth, std::abs(header->biHeight), 1, 32, nullptr);
    if ((flags & CBM_INIT) != 0 && bits && info) {
        SetDIBits(context, bitmap, 0, static_cast<UINT>(std::abs(header->biHeight)), bits, info, usage);
    }
    return bitmap;
}

int SetDIBits(HDC, HBITMAP bitmap, UINT firstRow, UINT rowCount, LPCVOID bits, const BITMAPINFO* info, UINT) {
    Bitmap* found = Find<Bitmap>(bitmap);
    if (!found || !bits || !info) {
        return 0;
    }
    const PixelFormat format(*info);
    if (!format.IsValid()) {
        return 0;
    }
    Surface& surface = *found->surface;
    const int rows = static_cast<int>(std::min<UINT>(rowCount, static_cast<UINT>(format.Height())));
    // A whole source row is converted here first, as it may be wider than the surface; only the
    // common width is copied on.
    std::vector<DWORD> pixels(format.Width());
    const int width = std::min(format.Width(), surface.Width());
    for (int i = 0; i < rows; ++i) {
        const int line = static_cast<int>(firstRow) + i;
        const int y = format.IsTopDown() ? line : surface.Height() - 1 - line;
        // Lines outside the surface are skipped but still count in the returned number.
        if (y >= 0 && y < surface.Height()) {
            format.ReadRow(static_cast<const BYTE*>(bits) + format.RowBytes() * i, pixels.data(), format.Width());
            std::copy_n(pixels.data(), width, surface.Row(y));
        }
    }
    Settle(surface, surface.Bounds());
    return rows;
}

LONG GetBitmapBits(HBITMAP bitmap, LONG size, LPVOID bits) {
    Bitmap* found = Find<Bitmap>(bitmap);
    if (!found) {
        return 0;
    }
    Surface& surface = *found->surface;
    // Without a buffer the answer is the size needed: 17 x 10 in monochrome takes 4 * 10 = 40
    // bytes.
    if (!bits) {
        return static_cast<LONG>(DeviceRowBytes(surface) * surface.Height());
    }
    // A negative size counts as 0 and copies nothing.
    return ForEachDeviceRow(surface, static_cast<std::size_t>(std::max(size, 0)), [&](int y, std::size_t offset) {
        WriteDeviceRow(surface, y, static_cast<BYTE*>(bits) + offset);
    });
}

LONG SetBitmapBits(HBITMAP bitmap, DWORD size, LPCVOID bits) {
    Bitmap* found = Find<Bitmap>(bitmap);
    if (!found || !bits) {
        return 0;
    }
    Surface& surface = *found->surface;
    return ForEachDeviceRow(surface, size, [&](int y, std::size_t offset) {
        ReadDeviceRow(surface, y, static_cast<const BYTE*>(bits) + offset);
    });
}

int SetDIBitsToDevice(HDC context, int x, int y, DWORD width, DWORD height, int sourceX, int sourceY, UINT firstRow,
                      UINT rowCount, LPCVOID bits, const BITMAPINFO* info, UINT) {
    Context* found = Find<Context>(context);
    if (!found || !bits || !info) {
        return 0;
    }
    const PixelFormat format(*info);
    if (!format.IsValid()) {
        return 0;
    }
    const int rows = static_cast<int>(std::min<UINT>(rowCount, static_cast<UINT>(format.Height())));
    const std::unique_ptr<Surface> source =
        format.Read(static_cast<const BYTE*>(bits), static_cast<int>(firstRow), rows);
    const RECT target = found->ToSurface(RECT{x, y, x + static_cast<LONG>(width), y + static_cast<LONG>(height)});
    // The source's rows count from the bottom.
    const int top = format.Height() - sourceY - static_cast<int>(height);
    // With a source of 100 rows, sourceY 10 and height 20, `top` is 70: rows 70 to 89 from the top
    // are rows 29 to 10 from the bottom.
    Copy(found->GetSurface(), found->Clip(), target, *source, {sourceX, top}, static_cast<BYTE>(SRCCOPY >> 16), {},
         found->BitColors());
    return rows;
}
