#include "uilib/foundation/ToolBarImages.h"

#include <algorithm>
#include <cmath>

#include "platform/app/drawing/ImageList.h"
#include "platform/base/resources/IconFile.h"
#include "platform/base/resources/Resource.h"
#include "platform/graphics/images/Picture.h"
#include "platform/windows/transfer/Clipboard.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/images/BitmapContext.h"
#include "uilib/foundation/images/PngImage.h"

namespace {

int Round(double value) {
    return static_cast<int>(std::lround(value));
}

COLORREF Gray(int level) {
    return RGB(level, level, level);
}

constexpr struct {
    COLORREF fixed;
    int systemIndex;
} kSystemColors[] = {{RGB(0, 0, 0), COLOR_BTNTEXT},
                     {RGB(128, 128, 128), COLOR_BTNSHADOW},
                     {RGB(192, 192, 192), COLOR_BTNFACE},
                     {RGB(255, 255, 255), COLOR_BTNHIGHLIGHT}};

/// Twice what suits the screen, for large icons: halved, it is as sharp as one for the screen. 0: there is none.
int DoubledWidth(std::span<const std::byte> resource) {
    constexpr int kUsualResolution = 96;
    const int width = 2 * graphics::UsualWidth(resource) * GetScreenResolution() / kUsualResolution;
    const std::optional<IconPicture> picture = FindIconPicture(resource, width);
    return picture && picture->width == width ? width : 0;
}

COLORREF InOrder(COLORREF color, BOOL blueFirst) {
    return blueFirst ? RGB(GetBValue(color), GetGValue(color), GetRValue(color)) : color;
}

}  // namespace

// ---- pictures come and go ----

void CZavuToolBarImages::SetImageSize(CSize size) {
    const bool isCutAnew = size != m_sizeImage && !m_onlySheet.pixels.IsEmpty();
    m_sizeImage = m_sizeOriginal = size;
    m_dblScale = 1.0;
    m_pWell.reset();
    if (isCutAnew) {
        m_pictures.clear();
        AddSheet(std::move(m_onlySheet));
    }
}

HBITMAP CZavuToolBarImages::GetImageWell() const {
    if (!m_pWell) {
        CZavuPixels row(CSize(m_sizeImage.cx * GetCount(), m_sizeImage.cy));
        for (int image = 0; image < GetCount(); ++image) {
            row.Paste(InImageSize(image, true), CPoint(image * m_sizeImage.cx, 0));
        }
        m_pWell = std::make_shared<CBitmap>();
        m_pWell->Attach(row.ToBitmap());
    }
    return *m_pWell;
}

int CZavuToolBarImages::GetResourceOffset(UINT id) const {
    const auto found = m_resourceOffsets.find(id);
    return found == m_resourceOffsets.end() ? -1 : found->second;
}

void CZavuToolBarImages::Clear() {
    m_pictures.clear();
    m_resourceOffsets.clear();
    m_sizeImage = m_sizeOriginal;
    m_dblScale = 1.0;
    OnChanged();
}

void CZavuToolBarImages::OnChanged() {
    m_onlySheet = {};
    OnSysColorChange();
}

BOOL CZavuToolBarImages::LoadFromResourceId(UINT id, HINSTANCE module, BOOL add) {
    if (add && m_resourceOffsets.contains(id)) {
        return TRUE;
    }
    const int first = add ? GetCount() : 0;
    if (!LoadFromResource(MAKEINTRESOURCE(id), module, add)) {
        return FALSE;
    }
    m_resourceOffsets[id] = first;
    return TRUE;
}

BOOL CZavuToolBarImages::LoadFromResource(LPCTSTR name, HINSTANCE module, BOOL add) {
    if (!add) {
        Clear();
    }
    Sheet sheet;
    if (CZavuPngImage png; png.LoadFromResource(name, module)) {
        sheet.pixels = CZavuPixels::FromBitmap(png);
        sheet.size = sheet.pixels.GetSize();
    } else {
        module = module ? module : AfxFindResourceHandle(name, RT_BITMAP);
        const std::span<const std::byte> data = FindResourceData(module, name, RT_BITMAP);
        CBitmap bitmap;
        if (!bitmap.Attach(::LoadImage(module, name, IMAGE_BITMAP, DoubledWidth(data), 0, LR_CREATEDIBSECTION))) {
            return FALSE;
        }
        sheet.pixels = CZavuPixels::FromBitmap(bitmap);
        const CSize loaded = sheet.pixels.GetSize();
        sheet.size.cx = graphics::UsualWidth(data);
        sheet.size.cy = static_cast<int>(std::ceil(static_cast<double>(loaded.cy) * sheet.size.cx / loaded.cx - 0.25));
    }
    sheet.hasSystemColors = sheet.pixels.IsOpaque();
    AddSheet(std::move(sheet));
    return TRUE;
}

int CZavuToolBarImages::AddSheet(Sheet sheet) {
    const int first = GetCount();
    if (m_sizeOriginal.cx <= 0 || m_sizeOriginal.cy <= 0) {
        m_sizeImage = m_sizeOriginal = sheet.size;
    }
    const CSize pixels = sheet.pixels.GetSize();
    const auto edgeOf = [&](int image) { return Round(1.0 * image * m_sizeOriginal.cx * pixels.cx / sheet.size.cx); };
    for (int image = 0; image < sheet.size.cx / m_sizeOriginal.cx; ++image) {
        m_pictures.push_back({sheet.pixels.Part(CRect(edgeOf(image), 0, edgeOf(image + 1), pixels.cy)),
                              1.0 * sheet.size.cy / m_sizeOriginal.cy, sheet.hasSystemColors});
    }
    m_pWell.reset();
    m_onlySheet = first == 0 ? std::move(sheet) : Sheet();
    return GetCount() > first ? first : -1;
}

int CZavuToolBarImages::AddImage(HBITMAP bitmap, BOOL) {
    Sheet sheet{CZavuPixels::FromBitmap(bitmap)};
    if (sheet.pixels.IsEmpty()) {
        return -1;
    }
    sheet.size = sheet.pixels.GetSize();
    // A resized strip takes bitmaps of its present size as well as of its first one.
    if (m_sizeImage != m_sizeOriginal && sheet.size.cy == m_sizeImage.cy) {
        sheet.size = CSize(sheet.size.cx * m_sizeOriginal.cx / m_sizeImage.cx, m_sizeOriginal.cy);
    }
    return AddSheet(std::move(sheet));
}

int CZavuToolBarImages::AddIcon(HICON icon, BOOL) {
    return AddPicture(CZavuPixels::FromIcon(icon));
}

int CZavuToolBarImages::AddPicture(CZavuPixels pixels) {
    if (pixels.IsEmpty()) {
        return -1;
    }
    if (m_sizeOriginal.cx <= 0 || m_sizeOriginal.cy <= 0) {
        m_sizeImage = m_sizeOriginal = pixels.GetSize();
    }
    m_pictures.push_back({std::move(pixels)});
    m_onlySheet = {};
    m_pWell.reset();
    return GetCount() - 1;
}

BOOL CZavuToolBarImages::UpdateImage(int image, HBITMAP bitmap) {
    CZavuPixels pixels = CZavuPixels::FromBitmap(bitmap);
    if (!Has(image) || pixels.IsEmpty()) {
        return FALSE;
    }
    m_pictures[image] = {std::move(pixels)};
    OnChanged();
    return TRUE;
}

BOOL CZavuToolBarImages::DeleteImage(int image) {
    if (!Has(image)) {
        return FALSE;
    }
    m_pictures.erase(m_pictures.begin() + image);
    for (auto& [id, first] : m_resourceOffsets) {
        first -= first > image ? 1 : 0;
    }
    OnChanged();
    return TRUE;
}

void CZavuToolBarImages::SetSingleImage() {
    const double scale = m_dblScale;
    if (!m_onlySheet.pixels.IsEmpty()) {
        SetImageSize(m_onlySheet.size);
        SmoothResize(scale);
    } else if (GetCount() > 1) {
        Picture whole{CZavuPixels::FromBitmap(GetImageWell())};
        m_sizeImage.cx *= GetCount();
        m_sizeOriginal.cx *= GetCount();
        m_pictures = {std::move(whole)};
        OnChanged();
    }
}

BOOL CZavuToolBarImages::CreateFromImageList(const CImageList& list) {
    Clear();
    if (list.GetImageCount() <= 0) {
        return FALSE;
    }
    SetImageSize(list.GetImageSize());
    for (int image = 0; image < list.GetImageCount(); ++image) {
        const HICON icon = ::ImageList_GetIcon(list, image, 0);
        AddIcon(icon);
        ::DestroyIcon(icon);
    }
    return TRUE;
}

BOOL CZavuToolBarImages::ExportToImageList(CImageList& list) const {
    list.DeleteImageList();
    if (!IsValid() || !list.Create(m_sizeImage.cx, m_sizeImage.cy, ILC_COLOR32 | ILC_MASK, GetCount(), 1)) {
        return FALSE;
    }
    for (int image = 0; image < GetCount(); ++image) {
        const HICON icon = ExtractIcon(image);
        list.Add(icon);
        ::DestroyIcon(icon);
    }
    return TRUE;
}

CZavuPixels CZavuToolBarImages::GetPicture(int image) const {
    return Has(image) ? Shown(m_pictures[image]) : CZavuPixels();
}

HICON CZavuToolBarImages::ExtractIcon(int image) const {
    return Has(image) ? InImageSize(image, false).ToIcon() : nullptr;
}

BOOL CZavuToolBarImages::CopyImageToClipboard(int image) const {
    if (!Has(image) || !::OpenClipboard(nullptr)) {
        return FALSE;
    }
    // Other programs know nothing of clear pixels: the picture lies on the face of buttons.
    CBitmap bitmap;
    bitmap.Attach(CZavuDrawManager::CreateBitmap32(m_sizeImage));
    {
        CZavuBitmapContext context(bitmap);
        const CRect all(CPoint(0, 0), m_sizeImage);
        context.FillRect(&all, &GlobalData().brBtnFace);
        DrawPiece(&context, all, image, all);
    }
    const BOOL isCopied = ::EmptyClipboard() && ::SetClipboardData(CF_BITMAP, bitmap.Detach());
    ::CloseClipboard();
    return isCopied;
}

// ---- how they are shown ----

COLORREF CZavuToolBarImages::SetTransparentColor(COLORREF color) {
    const COLORREF former = std::exchange(m_clrTransparent, color == CLR_DEFAULT ? CLR_NONE : color);
    if (former != m_clrTransparent) {
        OnSysColorChange();
    }
    return former;
}

void CZavuToolBarImages::SetMapTo3DColors(BOOL map) {
    m_bMapTo3DColors = map;
    OnSysColorChange();
}

void CZavuToolBarImages::OnSysColorChange() {
    for (const Picture& picture : m_pictures) {
        picture.forms.clear();
    }
    m_pWell.reset();
}

void CZavuToolBarImages::CreateImageVariant(int variant) {
    for (const Picture& picture : m_pictures) {
        std::erase_if(picture.forms, [variant](const Form& form) {
            return form.variant == (variant == 0 ? Variant::Faded : Variant::Disabled);
        });
    }
}

void CZavuToolBarImages::SmoothResize(double scale) {
    const CSize size(Round(m_sizeImage.cx * scale), Round(m_sizeImage.cy * scale));
    if (IsValid() && size.cx > 0 && size.cy > 0) {
        m_sizeImage = size;
        m_dblScale *= scale;
        m_pWell.reset();
    }
}

CSize CZavuToolBarImages::FullSize(const Picture& picture, CSize imageSize) const {
    return {imageSize.cx, std::max(Round(imageSize.cy * picture.heightInImages), 1)};
}

CZavuPixels CZavuToolBarImages::Shown(const Picture& picture) const {
    CZavuPixels pixels = picture.pixels;
    const bool isMapped = picture.hasSystemColors && m_bMapTo3DColors;
    if (isMapped || m_clrTransparent != CLR_NONE) {
        pixels.ChangePixels([&](DWORD pixel) -> DWORD {
            if (CZavuPixels::CoverOf(pixel) < 1) {
                return pixel;
            }
            const COLORREF own = CZavuPixels::ColorOf(pixel);
            const COLORREF color = isMapped ? MapToSysColor(own) : own;
            return own == m_clrTransparent || color == m_clrTransparent ? 0 : CZavuPixels::PixelOf(color);
        });
    }
    return pixels;
}

CZavuPixels CZavuToolBarImages::InImageSize(int image, bool withTransparentColor) const {
    const Picture& picture = m_pictures[image];
    return (withTransparentColor ? picture.pixels : Shown(picture))
        .Resampled(FullSize(picture, m_sizeImage))
        .Part(CRect(CPoint(0, 0), m_sizeImage));
}

// ---- changes ----

/// The transparent colour is no colour, and does not change with the others.
template <class Function>
void CZavuToolBarImages::ChangeColors(Function change) {
    for (Picture& picture : m_pictures) {
        picture = {Shown(picture), picture.heightInImages};
        picture.pixels.ChangeColors(change);
    }
    OnChanged();
}

void CZavuToolBarImages::Recolor(COLORREF from, COLORREF to, BOOL keepDark) {
    ChangeColors([=](COLORREF color) { return CZavuDrawManager::ShiftColor(color, from, to, keepDark); });
}

void CZavuToolBarImages::MakeLighter(int percent) {
    ChangeColors([percent](COLORREF color) { return CZavuDrawManager::ScaleColor(color, percent); });
}

void CZavuToolBarImages::ConvertToGrayScale(double lightnessRatio) {
    ChangeColors([lightnessRatio](COLORREF color) {
        return Gray(std::clamp(Round(CZavuPixels::GrayOf(color) * lightnessRatio), 0, 255));
    });
}

BOOL CZavuToolBarImages::ConvertTo32Bits(COLORREF transparent) {
    if (transparent != CLR_NONE) {
        m_clrTransparent = transparent;
    }
    ChangeColors([](COLORREF color) { return color; });
    m_clrTransparent = CLR_NONE;
    return IsValid();
}

void CZavuToolBarImages::Mirror() {
    for (Picture& picture : m_pictures) {
        picture.pixels.Mirror();
    }
    OnChanged();
}

void CZavuToolBarImages::Rotate(BOOL clockwise) {
    for (Picture& picture : m_pictures) {
        const CSize size = picture.pixels.GetSize();
        const CRect top(0, 0, size.cx, Round(size.cy / picture.heightInImages));
        picture = {picture.pixels.Part(top).Rotated(clockwise), 1, picture.hasSystemColors};
    }
    std::swap(m_sizeImage.cx, m_sizeImage.cy);
    std::swap(m_sizeOriginal.cx, m_sizeOriginal.cy);
    OnChanged();
}

// ---- drawing ----

BOOL CZavuToolBarImages::PrepareDrawImage(CSize size, BOOL fadeInactive) {
    m_sizeDrawn = size;
    m_bFadeInactive = fadeInactive;
    return IsValid();
}

BOOL CZavuToolBarImages::Draw(CDC* dc, int x, int y, int image, BOOL highlighted, BOOL disabled, BOOL indeterminate,
                              BOOL shadow, BOOL inactive, BYTE alpha) const {
    if (!Has(image)) {
        return FALSE;
    }
    const CSize size = m_sizeDrawn.cx > 0 && m_sizeDrawn.cy > 0 ? m_sizeDrawn : m_sizeImage;
    const auto draw = [&](Variant variant, int offset = 0, COLORREF tint = CLR_NONE) {
        const bool isMirrored = m_bIsRTL && !CZavuDrawManager::IsMirrored(*dc);
        DrawForm(dc, CRect(CPoint(x + offset, y + offset), size), CRect(CPoint(0, 0), size), image,
                 {variant, size, isMirrored, tint, nullptr}, alpha);
    };
    const LookOptions look = (shadow || disabled) && pfnGetLookOptions ? pfnGetLookOptions() : LookOptions();
    if (shadow) {
        draw(Variant::Shadow, 0, look.shadowColor);
    } else if (disabled) {
        if (look.embossDisabled) {
            draw(Variant::Embossing, 1, GlobalData().clrBtnHilite);
        }
        draw(Variant::Disabled);
    } else {
        draw(inactive || indeterminate || (m_bFadeInactive && !highlighted) ? Variant::Faded : Variant::Normal);
    }
    return TRUE;
}

BOOL CZavuToolBarImages::DrawInRect(CDC* dc, CRect rect, int image, Align horizontal, Align vertical, CRect source,
                                    BYTE alpha) const {
    if (!Has(image)) {
        return FALSE;
    }
    const bool isWhole = source.IsRectEmpty();
    if (isWhole) {
        source = CRect(CPoint(0, 0), m_sizeImage);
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

    // A whole picture is as sharp as it can be in that size.
    CSize size = m_sizeImage;
    if (isWhole && rect.Width() > size.cx) {
        const int width = std::min<int>(m_pictures[image].pixels.GetSize().cx, rect.Width());
        size = CSize(width, Round(1.0 * size.cy * width / size.cx));
        source = CRect(CPoint(0, 0), size);
    }
    const bool isMirrored = m_bIsRTL && !CZavuDrawManager::IsMirrored(*dc);
    DrawForm(dc, rect, source, image, {Variant::Normal, size, isMirrored, CLR_NONE, nullptr}, alpha);
    return TRUE;
}

BOOL CZavuToolBarImages::DrawPiece(CDC* dc, const CRect& target, int image, const CRect& source, BYTE alpha) const {
    if (Has(image)) {
        const bool isMirrored = CZavuDrawManager::IsMirrored(*dc);
        DrawForm(dc, target, source, image, {Variant::Normal, m_sizeImage, isMirrored, CLR_NONE, nullptr}, alpha);
    }
    return Has(image);
}

namespace {

DWORD Faded(DWORD pixel) {
    constexpr double kStrength = 0.6;
    return CZavuPixels::PixelOf(CZavuPixels::ColorOf(pixel), CZavuPixels::CoverOf(pixel) * kStrength);
}

/// Grey, and pale so that it does not stand out from the enabled ones.
DWORD Disabled(DWORD pixel) {
    constexpr double kStrength = 0.5;
    const COLORREF gray = Gray(CZavuPixels::GrayOf(CZavuPixels::ColorOf(pixel)));
    return CZavuPixels::PixelOf(gray, CZavuPixels::CoverOf(pixel) * kStrength);
}

/// The light behind the dark parts of a disabled picture.
DWORD Embossing(DWORD pixel, COLORREF light) {
    const double darkness = 1 - CZavuPixels::GrayOf(CZavuPixels::ColorOf(pixel)) / 255.0;
    return CZavuPixels::PixelOf(light, CZavuPixels::CoverOf(pixel) * darkness);
}

DWORD Shadow(DWORD pixel, COLORREF color) {
    constexpr double kStrengthOfBlack = 0.35;
    const double cover = CZavuPixels::CoverOf(pixel);
    return color == CLR_NONE ? CZavuPixels::PixelOf(Gray(0), cover * kStrengthOfBlack)
                             : CZavuPixels::PixelOf(color, cover);
}

}  // namespace

void CZavuToolBarImages::DrawForm(CDC* dc, const CRect& target, CRect source, int image, Form form, BYTE alpha) const {
    const Picture& picture = m_pictures[image];
    CSize size = FullSize(picture, form.size);
    const CRect all(0, 0, size.cx, std::max(size.cy, form.size.cy));
    if (target.IsRectEmpty() || !source.IntersectRect(&source, &all)) {
        return;
    }
    const auto known = std::ranges::find_if(picture.forms, [&](const Form& other) {
        return other.variant == form.variant && other.size == form.size && other.isMirrored == form.isMirrored &&
               other.tint == form.tint;
    });
    if (known != picture.forms.end()) {
        form = *known;
    } else {
        CZavuPixels pixels = Shown(picture).Resampled(size).Part(all);
        if (form.isMirrored) {
            pixels.Mirror();
        }
        pixels.ChangePixels([&](DWORD pixel) {
            return form.variant == Variant::Normal      ? pixel
                   : form.variant == Variant::Faded     ? Faded(pixel)
                   : form.variant == Variant::Disabled  ? Disabled(pixel)
                   : form.variant == Variant::Embossing ? Embossing(pixel, form.tint)
                                                        : Shadow(pixel, form.tint);
        });
        form.bitmap = std::make_shared<CBitmap>();
        form.bitmap->Attach(pixels.ToBitmap());
        constexpr std::size_t kMostForms = 8;
        if (picture.forms.size() == kMostForms) {
            picture.forms.erase(picture.forms.begin());
        }
        picture.forms.push_back(form);
    }
    CZavuBitmapContext context(*form.bitmap);
    dc->AlphaBlend(target.left, target.top, target.Width(), target.Height(), &context,
                   form.isMirrored ? all.right - source.right : source.left, source.top, source.Width(),
                   source.Height(), {AC_SRC_OVER, 0, alpha, AC_SRC_ALPHA});
}

void CZavuToolBarImages::FillDitheredRect(CDC* dc, const CRect& rect) {
    dc->FillRect(&rect, &GlobalData().brLight);
}

BOOL CZavuToolBarImages::TransparentBlt(HDC target, int x, int y, int width, int height, CDC* source, int sourceX,
                                        int sourceY, COLORREF transparent) {
    return ::TransparentBlt(target, x, y, width, height, source->m_hDC, sourceX, sourceY, width, height, transparent);
}

BOOL CZavuToolBarImages::PreMultiplyAlpha(HBITMAP bitmap, BOOL check) {
    const std::span<DWORD> pixels = CZavuDrawManager::PixelsOf(bitmap);
    const auto isTooStrong = [](DWORD pixel) {
        return std::max({pixel >> 16 & 0xFF, pixel >> 8 & 0xFF, pixel & 0xFF}) > pixel >> 24;
    };
    if (!check || std::ranges::any_of(pixels, isTooStrong)) {
        for (DWORD& pixel : pixels) {
            pixel =
                CZavuPixels::PixelOf(CZavuPixels::ColorOf(pixel | CZavuPixels::kOpaque), CZavuPixels::CoverOf(pixel));
        }
    }
    return !pixels.empty();
}

HRGN CreateRegionFromImage(HBITMAP bitmap, COLORREF transparent) {
    const CZavuPixels pixels = CZavuPixels::FromBitmap(bitmap);
    const auto isShown = [&](int x, int y) {
        return x < pixels.GetSize().cx && pixels.At(x, y) != 0 && CZavuPixels::ColorOf(pixels.At(x, y)) != transparent;
    };
    const HRGN region = ::CreateRectRgn(0, 0, 0, 0);
    CRgn run;
    run.CreateRectRgn(0, 0, 0, 0);
    for (int y = 0; y < pixels.GetSize().cy; ++y) {
        for (int x = 0; x < pixels.GetSize().cx; ++x) {
            const int start = x;
            while (isShown(x, y)) {
                ++x;
            }
            if (x > start) {
                ::SetRectRgn(run, start, y, x, y + 1);
                ::CombineRgn(region, region, run, RGN_OR);
            }
        }
    }
    return region;
}

COLORREF MapToSysColor(COLORREF color, BOOL blueFirst) {
    for (const auto& [fixed, systemIndex] : kSystemColors) {
        if (color == fixed) {
            return InOrder(::GetSysColor(systemIndex), blueFirst);
        }
    }
    return color;
}

COLORREF MapFromSysColor(COLORREF color, BOOL blueFirst) {
    for (const auto& [fixed, systemIndex] : kSystemColors) {
        if (InOrder(color, blueFirst) == ::GetSysColor(systemIndex)) {
            return fixed;
        }
    }
    return color;
}
