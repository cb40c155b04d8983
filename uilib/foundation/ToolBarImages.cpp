#include "uilib/foundation/ToolBarImages.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/base/resources/Resource.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"

namespace {

constexpr DWORD kOpaque = 0xFF000000;

int Part(DWORD pixel, int shift) {
    return static_cast<int>(pixel >> shift & 0xFF);
}

template <class Function>
DWORD ForEachPart(Function value) {
    return value(24) << 24 | value(16) << 16 | value(8) << 8 | value(0);
}

/// The pixel weakened to a share.
DWORD Weaken(DWORD pixel, double share) {
    return ForEachPart([&](int shift) { return static_cast<DWORD>(Part(pixel, shift) * share + 0.5); });
}

/// Every picture is drawn in the same colour of a given strength, as far as it covers.
DWORD Tint(DWORD pixel, int gray, double strength) {
    const double alpha = Part(pixel, 24) * strength;
    const DWORD channel = static_cast<DWORD>(gray * alpha / 255 + 0.5);
    return static_cast<DWORD>(alpha + 0.5) << 24 | channel << 16 | channel << 8 | channel;
}

/// A disabled picture is grey, and pale so that it does not stand out from the enabled ones.
DWORD Disable(DWORD pixel) {
    constexpr double kPale = 0.5;
    const int alpha = Part(pixel, 24);
    const int gray = (Part(pixel, 16) * 30 + Part(pixel, 8) * 59 + Part(pixel, 0) * 11) / 100;
    return Tint(pixel, alpha ? std::min(gray * 255 / alpha, 255) : 0, kPale);
}

class BitmapContext : public CDC {
public:
    explicit BitmapContext(HBITMAP bitmap) {
        CreateCompatibleDC(nullptr);
        former_ = ::SelectObject(m_hDC, bitmap);
    }
    ~BitmapContext() override { ::SelectObject(m_hDC, former_); }

private:
    HGDIOBJ former_;
};

CSize SizeOf(HBITMAP bitmap) {
    BITMAP info{};
    ::GetObject(bitmap, sizeof info, &info);
    return {info.bmWidth, std::abs(info.bmHeight)};
}

}  // namespace

void CZavuToolBarImages::Clear() {
    strip_.DeleteObject();
    pixels_ = nullptr;
    count_ = 0;
}

template <class Function>
void CZavuToolBarImages::ForEachPixel(Function change) {
    std::transform(pixels_, pixels_ + StripSize().cx * StripSize().cy, pixels_, change);
}

/// Keeps the pictures that are there; new ones are empty.
void CZavuToolBarImages::Resize(int count) {
    const CSize size(imageSize_.cx * count, imageSize_.cy);
    void* bits = nullptr;
    CBitmap strip;
    if (!strip.Attach(CZavuDrawManager::CreateBitmap32(size, &bits))) {
        return;
    }
    if (pixels_) {
        BitmapContext former(strip_);
        BitmapContext(strip).BitBlt(0, 0, StripSize().cx, size.cy, &former, 0, 0, SRCCOPY);
    }
    strip_.DeleteObject();
    strip_.Attach(strip.Detach());
    pixels_ = static_cast<DWORD*>(bits);
    count_ = count;
}

BOOL CZavuToolBarImages::LoadFromResourceId(UINT id, HINSTANCE module, BOOL add) {
    if (!add) {
        Clear();
    }
    const LPCTSTR name = MAKEINTRESOURCE(id);
    CBitmap bitmap;
    bitmap.Attach(::LoadImage(module ? module : AfxFindResourceHandle(name, RT_BITMAP), name, IMAGE_BITMAP, 0, 0,
                              LR_CREATEDIBSECTION | LR_LOADMAP3DCOLORS));
    return bitmap.GetSafeHandle() && AddImage(bitmap) >= 0;
}

int CZavuToolBarImages::AddImage(HBITMAP bitmap) {
    const CSize size = SizeOf(bitmap);
    const int added = imageSize_.cx > 0 ? size.cx / imageSize_.cx : 0;
    if (added == 0) {
        return -1;
    }
    const int first = count_;
    Resize(count_ + added);
    if (count_ == first) {
        return -1;
    }
    BitmapContext source(bitmap);
    BitmapContext(strip_).BitBlt(first * imageSize_.cx, 0, added * imageSize_.cx, std::min(size.cy, imageSize_.cy),
                                 &source, 0, 0, SRCCOPY);

    // A picture that nobody gave an alpha channel is not meant to be invisible.
    const int width = StripSize().cx;
    const auto forEachNewPixel = [&](auto action) {
        for (int y = 0; y < std::min(size.cy, imageSize_.cy); ++y) {
            for (int x = first * imageSize_.cx; x < width; ++x) {
                action(pixels_[y * width + x]);
            }
        }
    };
    bool isVisible = false;
    forEachNewPixel([&](DWORD pixel) { isVisible |= (pixel & kOpaque) != 0; });
    if (!isVisible) {
        forEachNewPixel([](DWORD& pixel) { pixel |= kOpaque; });
    }
    return first;
}

int CZavuToolBarImages::AddIcon(HICON icon) {
    const int first = count_;
    if (icon) {
        Resize(count_ + 1);
    }
    if (count_ == first) {
        return -1;
    }
    BitmapContext strip(strip_);
    ::DrawIconEx(strip, first * imageSize_.cx, 0, icon, imageSize_.cx, imageSize_.cy, 0, nullptr, DI_NORMAL);
    return first;
}

void CZavuToolBarImages::SetSingleImage() {
    if (count_ > 0) {
        imageSize_ = StripSize();
        count_ = 1;
    }
}

HICON CZavuToolBarImages::ExtractIcon(int image) const {
    if (image < 0 || image >= count_) {
        return nullptr;
    }
    CBitmap color;
    color.Attach(CZavuDrawManager::CreateBitmap32(imageSize_));
    {
        BitmapContext source(strip_);
        BitmapContext(color).BitBlt(0, 0, imageSize_.cx, imageSize_.cy, &source, image * imageSize_.cx, 0, SRCCOPY);
    }
    CBitmap mask;
    mask.CreateBitmap(imageSize_.cx, imageSize_.cy, 1, 1, nullptr);
    ICONINFO info{};
    info.fIcon = TRUE;
    info.hbmColor = color;
    info.hbmMask = mask;
    return ::CreateIconIndirect(&info);
}

void CZavuToolBarImages::CopyTo(CZavuToolBarImages& target) const {
    target.Clear();
    target.imageSize_ = imageSize_;
    if (count_ > 0) {
        target.Resize(count_);
        std::copy_n(pixels_, StripSize().cx * StripSize().cy, target.pixels_);
    }
}

void CZavuToolBarImages::SetTransparentColor(COLORREF color) {
    if (pixels_ && color != CLR_NONE) {
        ForEachPixel(
            [transparent = CZavuDrawManager::PixelOf(color)](DWORD pixel) { return pixel == transparent ? 0 : pixel; });
    }
}

void CZavuToolBarImages::Recolor(COLORREF from, COLORREF to) {
    if (!pixels_) {
        return;
    }
    // Soft edges are of the same colour, only weaker.
    ForEachPixel([from = CZavuDrawManager::PixelOf(from), to = CZavuDrawManager::PixelOf(to)](DWORD pixel) {
        const double share = Part(pixel, 24) / 255.0;
        return pixel == Weaken(from, share) ? Weaken(to, share) : pixel;
    });
}

void CZavuToolBarImages::SmoothResize(double scale) {
    const CSize size(static_cast<int>(imageSize_.cx * scale + 0.5), static_cast<int>(imageSize_.cy * scale + 0.5));
    if (!pixels_ || size == imageSize_ || size.cx <= 0 || size.cy <= 0) {
        return;
    }
    CZavuToolBarImages resized;
    resized.SetImageSize(size);
    resized.Resize(count_);
    const int width = StripSize().cx;
    // Each pixel is the mean of the pixels that its area covers, or lies between; never of the next picture's.
    const auto range = [scale](int place, int length) {
        const double middle = (place + 0.5) / scale - 0.5;
        const double reach = std::max(0.5 / scale, 0.5);
        return std::pair(std::clamp(middle - reach + 0.5, 0.0, double(length)),
                         std::clamp(middle + reach + 0.5, 0.0, double(length)));
    };
    for (int image = 0; image < count_; ++image) {
        for (int y = 0; y < size.cy; ++y) {
            const auto [top, bottom] = range(y, imageSize_.cy);
            for (int x = 0; x < size.cx; ++x) {
                const auto [left, right] = range(x, imageSize_.cx);
                double sums[4] = {};
                double area = 0;
                for (int row = static_cast<int>(top); row < bottom; ++row) {
                    const double height = std::min<double>(bottom, row + 1) - std::max<double>(top, row);
                    for (int column = static_cast<int>(left); column < right; ++column) {
                        const double weight =
                            height * (std::min<double>(right, column + 1) - std::max<double>(left, column));
                        const DWORD pixel = pixels_[row * width + image * imageSize_.cx + column];
                        for (int part = 0; part < 4; ++part) {
                            sums[part] += weight * Part(pixel, part * 8);
                        }
                        area += weight;
                    }
                }
                resized.pixels_[(y * count_ + image) * size.cx + x] =
                    ForEachPart([&](int shift) { return static_cast<DWORD>(sums[shift / 8] / area + 0.5); });
            }
        }
    }
    resized.CopyTo(*this);
}

BOOL CZavuToolBarImages::PrepareDrawImage(CSize size, BOOL fadeInactive) {
    drawSize_ = size;
    fadeInactive_ = fadeInactive;
    return count_ > 0;
}

BOOL CZavuToolBarImages::Draw(CDC* dc, int x, int y, int image, BOOL highlighted, BOOL disabled, BOOL indeterminate,
                              BOOL shadow, BOOL inactive, BYTE alpha) const {
    if (image < 0 || image >= count_) {
        return FALSE;
    }
    const bool isFaded = inactive || indeterminate || (fadeInactive_ && !highlighted);
    const Variant variant = shadow     ? Variant::Shadow
                            : disabled ? Variant::Disabled
                            : isFaded  ? Variant::Faded
                                       : Variant::Normal;
    const CSize size = drawSize_.cx > 0 ? drawSize_ : imageSize_;
    DrawVariant(dc, CRect(CPoint(x, y), size), CRect(CPoint(0, 0), imageSize_), image, variant, alpha);
    return TRUE;
}

BOOL CZavuToolBarImages::DrawInRect(CDC* dc, CRect rect, int image, Align horizontal, Align vertical, CRect source,
                                    BYTE alpha) const {
    if (image < 0 || image >= count_) {
        return FALSE;
    }
    if (source.IsRectEmpty()) {
        source = CRect(CPoint(0, 0), imageSize_);
    }
    const auto place = [](LONG& from, LONG& to, int length, Align align) {
        if (align == Align::Center) {
            from += (to - from - length) / 2;
        } else if (align == Align::Far) {
            from = to - length;
        }
        if (align != Align::Stretch) {
            to = from + length;
        }
    };
    place(rect.left, rect.right, source.Width(), horizontal);
    place(rect.top, rect.bottom, source.Height(), vertical);
    DrawVariant(dc, rect, source, image, Variant::Normal, alpha);
    return TRUE;
}

void CZavuToolBarImages::DrawVariant(CDC* dc, const CRect& target, CRect source, int image, Variant variant,
                                     BYTE alpha) const {
    void* bits = nullptr;
    CBitmap picture;
    if (!picture.Attach(CZavuDrawManager::CreateBitmap32(source.Size(), &bits))) {
        return;
    }
    constexpr double kFaded = 0.6;
    constexpr double kShadow = 0.35;
    DWORD* to = static_cast<DWORD*>(bits);
    const int width = source.Width();
    for (int y = 0; y < source.Height(); ++y) {
        const DWORD* from = pixels_ + (source.top + y) * StripSize().cx + image * imageSize_.cx + source.left;
        for (int x = 0; x < width; ++x) {
            const DWORD pixel = from[isRTL_ ? width - 1 - x : x];
            *to++ = variant == Variant::Normal     ? pixel
                    : variant == Variant::Faded    ? Weaken(pixel, kFaded)
                    : variant == Variant::Disabled ? Disable(pixel)
                                                   : Tint(pixel, 0, kShadow);
        }
    }
    BitmapContext context(picture);
    dc->AlphaBlend(target.left, target.top, target.Width(), target.Height(), &context, 0, 0, source.Width(),
                   source.Height(), {AC_SRC_OVER, 0, alpha, AC_SRC_ALPHA});
}

void CZavuToolBarImages::FillDitheredRect(CDC* dc, const CRect& rect) {
    dc->FillRect(&rect, &GlobalData().brLight);
}
