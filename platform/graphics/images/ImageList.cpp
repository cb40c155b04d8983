/*
 * Keeps lists of equally sized pictures with transparency behind HIMAGELIST handles and draws them
 * into device contexts. Each list owns one surface on which its images stand side by side, so an
 * index is simply a horizontal offset. Bitmaps and icons are first turned into a picture with
 * alpha, then cut up and copied into that strip. The drawing calls end in ImageList_DrawIndirect,
 * which reads from the strip and blends into the target. The count, not the width of the surface,
 * says which images exist, so an index from a caller must pass Has before its place is used.
 */
#include "platform/graphics/images/ImageList.h"

#include <algorithm>
#include <array>
#include <memory>
#include <optional>
#include <utility>

#include "platform/base/resources/Resource.h"
#include "platform/base/system/HandleTable.h"
#include "platform/graphics/Context.h"
#include "platform/graphics/gdi/GdiDraw.h"
#include "platform/graphics/gdi/GdiObjects.h"
#include "platform/graphics/images/Icons.h"
#include "platform/graphics/images/Picture.h"
#include "platform/graphics/images/SystemColors.h"

using namespace graphics;

namespace {

constexpr int kMostOverlays = 15;

/// All images lie side by side in one strip.
struct ImageList {
    int width = 0;
    int height = 0;
    int count = 0;
    COLORREF background = CLR_NONE;
    // The bitmap behind `image` shares this surface. It can be wider than `count` images; the
    // spare room may hold old pixels.
    std::shared_ptr<Surface> strip;
    HBITMAP image = nullptr;  // shows the strip to programs
    HBITMAP mask = nullptr;   // made when a program asks for it
    // Indexed by the overlay number in the draw style. Slot 0 stays unused because number 0 means
    // no overlay; -1 marks a number without an image.
    std::array<int, kMostOverlays + 1> overlays{};

    ImageList(int imageWidth, int imageHeight)
        : width(imageWidth), height(imageHeight), strip(std::make_shared<Surface>(0, imageHeight, PixelKind::kAlpha)) {
        auto bitmap = std::make_unique<Bitmap>();
        bitmap->surface = strip;
        bitmap->isSection = true;
        image = static_cast<HBITMAP>(Register(std::move(bitmap)));
        overlays.fill(-1);
    }
    ImageList(const ImageList&) = delete;
    ImageList& operator=(const ImageList&) = delete;
    ~ImageList() {
        DeleteObject(image);
        DeleteObject(mask);
    }

    // Right and bottom are exclusive: with images 16 wide, index 2 covers columns 32 to 47. The
    // index is not checked, and `count` itself is a useful one: its left edge is the end of the
    // used part.
    RECT Place(int index) const { return {index * width, 0, (index + 1) * width, height}; }
    bool Has(int index) const { return index >= 0 && index < count; }

    // Room at least doubles when it runs out, so adding images one by one does not copy the strip
    // each time: with room for 4, a fifth image makes room for 8. The surface never shrinks.
    void Resize(int newCount) {
        const int room = width > 0 ? strip->Width() / width : 0;
        if (newCount > room) {
            // Programs read it through the bitmap, where one row follows the other. A surface that is resized has gaps.
            Surface longer(std::max(newCount, room * 2) * width, height, strip->Kind());
            // The old images have to be copied before the new surface is moved in. The move fills
            // the existing Surface object, since the bitmap behind `image` holds that same object;
            // a new shared pointer here would leave the bitmap with the old strip.
            Copy(longer, Region(longer.Bounds()), strip->Bounds(), *strip, {}, static_cast<BYTE>(SRCCOPY >> 16), {},
                 {});
            *strip = std::move(longer);
        }
        // Removing images only lowers the count, so the slots that come into use again may still
        // show them. Clearing makes them transparent.
        if (newCount > count) {
            Fill(*strip, Region(strip->Bounds()), RECT{count * width, 0, newCount * width, height}, {0});
        }
        count = newCount;
    }
    void Set(int index, const Surface& picture, POINT from) {
        Copy(*strip, Region(strip->Bounds()), Place(index), picture, from, static_cast<BYTE>(SRCCOPY >> 16), {}, {});
    }
};

HandleTable<std::unique_ptr<ImageList>, HIMAGELIST>& Lists() {
    static auto& lists = *new HandleTable<std::unique_ptr<ImageList>, HIMAGELIST>;  // outlives static objects
    return lists;
}

// The table owns the list, so the pointer is good only until ImageList_Destroy. Null stands for an
// unknown handle.
ImageList* FindList(HIMAGELIST list) {
    std::unique_ptr<ImageList>* found = Lists().Find(list);
    return found ? found->get() : nullptr;
}

/// Cuts a wide picture into images and answers the first new index.
int AddPicture(ImageList& list, const Surface& picture) {
    // Only whole images count: a picture 70 wide gives 4 images of 16, and the last 6 columns are
    // dropped. A list with width 0 takes none.
    const int added = list.width > 0 ? picture.Width() / list.width : 0;
    if (added == 0) {
        return -1;
    }
    const int first = list.count;
    // The room must exist first, because Set clips to the bounds of the strip.
    list.Resize(first + added);
    for (int i = 0; i < added; ++i) {
        list.Set(first + i, picture, {i * list.width, 0});
    }
    return first;
}

std::optional<Surface> PictureOfIcon(HICON icon, int width, int height) {
    ICONINFO info{};
    if (!GetIconInfo(icon, &info)) {
        return std::nullopt;
    }
    const Surface& colors = *Find<Bitmap>(info.hbmColor)->surface;
    std::optional<Surface> picture = Stretch(colors, colors.Bounds(), width, height, true);
    // Both bitmaps were made for this call and have to be deleted here. `colors` refers into one
    // of them, so this must wait until Stretch is done.
    DeleteObject(info.hbmColor);
    DeleteObject(info.hbmMask);
    return picture;
}

/// The picture as the style and state want it; `width` and `height` are the target's.
Surface StyledPicture(const ImageList& list, int index, int width, int height, const IMAGELISTDRAWPARAMS& parameters) {
    Surface picture = Stretch(*list.strip, list.Place(index), width, height, true);
    const UINT style = parameters.fStyle;
    // The weight of the tint out of 255. ILD_BLEND50 wins if both bits are set.
    const DWORD blended = (style & ILD_BLEND50) != 0 ? 128 : (style & ILD_BLEND25) != 0 ? 64 : 0;
    const COLORREF color = parameters.rgbFg == CLR_DEFAULT || parameters.rgbFg == CLR_NONE
                               ? GetSysColor(COLOR_HIGHLIGHT)
                               : parameters.rgbFg;
    const bool isGray = (parameters.fState & ILS_SATURATE) != 0;
    if (blended == 0 && !isGray) {
        return picture;
    }
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            DWORD& pixel = picture.Row(y)[x];
            const DWORD alpha = pixel >> 24;
            if (isGray) {
                // Red, green and blue weigh 3, 6 and 1 tenths: 200, 100 and 50 give 1250 / 10 =
                // 125. A weighted mean cannot exceed the largest channel, so the result stays
                // valid as a premultiplied colour.
                const DWORD gray = ((pixel >> 16 & 0xFF) * 3 + (pixel >> 8 & 0xFF) * 6 + (pixel & 0xFF)) / 10;
                pixel = alpha << 24 | gray * 0x010101;
            }
            if (blended != 0) {
                // The tint is scaled by the pixel's alpha first, which keeps it premultiplied and
                // leaves clear pixels clear. The two weights add up to 255, for example 127 and
                // 128, so no channel overflows into the next. Graying comes before this, so the
                // tint keeps its colour.
                pixel = ScalePixel(pixel, 255 - blended) + ScalePixel(ScalePixel(ToPixel(color), alpha), blended);
            }
        }
    }
    return picture;
}

}  // namespace

// The flags and both counts are ignored, as the strip always has alpha and grows on demand. A size
// of 0 is accepted, a negative one is not.
HIMAGELIST ImageList_Create(int width, int height, UINT, int, int) {
    if (width < 0 || height < 0) {
        return nullptr;
    }
    return Lists().Add(std::make_unique<ImageList>(width, height));
}

HIMAGELIST ImageList_LoadImage(HINSTANCE module, LPCTSTR name, int width, int, COLORREF mask, UINT kind, UINT flags) {
    const HBITMAP bitmap =
        kind == IMAGE_BITMAP ? static_cast<HBITMAP>(LoadImage(module, name, kind, 0, 0, flags)) : nullptr;
    const Bitmap* found = Find<Bitmap>(bitmap);
    if (!found) {
        return nullptr;
    }
    const int height = found->surface->Height();
    const int usualWidth = UsualWidth(FindResourceData(module, name, RT_BITMAP));
    // The bitmap may have come larger than at 100 %, so the image width grows by the same ratio:
    // 16 in a bitmap usually 48 wide but loaded 96 wide becomes 16 * 96 / 48 = 32. Without a width
    // the images are square.
    const int imageWidth = width > 0 ? width * found->surface->Width() / usualWidth : height;
    const HIMAGELIST list = ImageList_Create(imageWidth, height, ILC_COLOR32 | ILC_MASK, 0, 0);
    if (mask == CLR_NONE) {
        ImageList_Add(list, bitmap, nullptr);
    } else {
        ImageList_AddMasked(list, bitmap, mask);
    }
    // The list has copied the pixels, so the bitmap can go. `found` must not be used after this.
    DeleteObject(bitmap);
    return list;
}

BOOL ImageList_Destroy(HIMAGELIST list) {
    return Lists().Remove(list).has_value();
}

int ImageList_GetImageCount(HIMAGELIST list) {
    const ImageList* found = FindList(list);
    return found ? found->count : 0;
}

BOOL ImageList_GetIconSize(HIMAGELIST list, int* width, int* height) {
    const ImageList* found = FindList(list);
    if (!found || !width || !height) {
        return FALSE;
    }
    *width = found->width;
    *height = found->height;
    return TRUE;
}

// Answers the previous colour. CLR_NONE can mean either that there was no background or that the
// handle is unknown.
COLORREF ImageList_SetBkColor(HIMAGELIST list, COLORREF color) {
    ImageList* found = FindList(list);
    return found ? std::exchange(found->background, color) : CLR_NONE;
}

int ImageList_Add(HIMAGELIST list, HBITMAP image, HBITMAP mask) {
    ImageList* found = FindList(list);
    const Bitmap* colors = Find<Bitmap>(image);
    const Bitmap* bits = Find<Bitmap>(mask);
    if (!found || !colors) {
        return -1;
    }
    // Without a usable mask, only the bitmap's own alpha decides what is transparent.
    return AddPicture(*found,
                      MaskedPicture(*colors->surface, bits ? bits->surface.get() : nullptr, colors->surface->Bounds()));
}

int ImageList_AddMasked(HIMAGELIST list, HBITMAP image, COLORREF transparent) {
    ImageList* found = FindList(list);
    const Bitmap* colors = Find<Bitmap>(image);
    if (!found || !colors) {
        return -1;
    }
    Surface picture = MaskedPicture(*colors->surface, nullptr, colors->surface->Bounds());
    if (picture.Height() > 0 && picture.Width() > 0) {
        // The default is the colour of the first pixel.
        const DWORD clear = transparent == CLR_DEFAULT ? picture.Row(0)[0] : ToPixel(transparent);
        // `clear` is a copy, since the first replacement may overwrite the very pixel it came
        // from. Only exact matches become transparent; a colour that is off by one stays.
        for (int y = 0; y < picture.Height(); ++y) {
            std::replace(picture.Row(y), picture.Row(y) + picture.Width(), clear, DWORD{0});
        }
    }
    return AddPicture(*found, picture);
}

int ImageList_AddIcon(HIMAGELIST list, HICON icon) {
    return ImageList_ReplaceIcon(list, -1, icon);
}

int ImageList_ReplaceIcon(HIMAGELIST list, int index, HICON icon) {
    ImageList* found = FindList(list);
    if (!found || (index >= 0 && !found->Has(index))) {
        return -1;
    }
    const std::optional<Surface> picture = PictureOfIcon(icon, found->width, found->height);
    if (!picture) {
        return -1;
    }
    // The picture was stretched to the size of one image, so this adds a single one.
    if (index < 0) {
        return AddPicture(*found, *picture);
    }
    found->Set(index, *picture, {});
    return index;
}

BOOL ImageList_Remove(HIMAGELIST list, int index) {
    ImageList* found = FindList(list);
    if (!found || (index != -1 && !found->Has(index))) {
        return FALSE;
    }
    // The strip keeps its room, and later additions reuse it.
    if (index == -1) {
        found->count = 0;
        return TRUE;
    }
    // Closes the gap by moving all later images one place left. With 5 images of 16, removing
    // index 1 moves columns 32 to 79 by -16. For the last image the rectangle is empty.
    const RECT rest{found->Place(index).right, 0, found->Place(found->count).left, found->height};
    found->strip->Move(Region(rest), -found->width, 0);
    --found->count;
    return TRUE;
}

BOOL ImageList_Draw(HIMAGELIST list, int index, HDC context, int x, int y, UINT style) {
    return ImageList_DrawEx(list, index, context, x, y, 0, 0, CLR_DEFAULT, CLR_DEFAULT, style);
}

BOOL ImageList_DrawEx(HIMAGELIST list, int index, HDC context, int x, int y, int width, int height, COLORREF background,
                      COLORREF foreground, UINT style) {
    // Members not set below stay 0, so there is no offset into the image and no state effect. A
    // width or height of 0 later means the list's own.
    IMAGELISTDRAWPARAMS parameters{};
    parameters.cbSize = sizeof(parameters);
    parameters.himl = list;
    parameters.i = index;
    parameters.hdcDst = context;
    parameters.x = x;
    parameters.y = y;
    parameters.cx = width;
    parameters.cy = height;
    parameters.rgbBk = background;
    parameters.rgbFg = foreground;
    parameters.fStyle = style;
    return ImageList_DrawIndirect(&parameters);
}

BOOL ImageList_DrawIndirect(IMAGELISTDRAWPARAMS* parameters) {
    ImageList* list = parameters ? FindList(parameters->himl) : nullptr;
    Context* context = parameters ? Find<Context>(parameters->hdcDst) : nullptr;
    if (!list || !context || !list->Has(parameters->i)) {
        return FALSE;
    }
    const UINT style = parameters->fStyle;
    const int width = parameters->cx > 0 ? parameters->cx : list->width;
    const int height = parameters->cy > 0 ? parameters->cy : list->height;
    const RECT area =
        context->ToSurface(RECT{parameters->x, parameters->y, parameters->x + width, parameters->y + height});
    Surface& surface = context->GetSurface();
    // Without scaling a smaller size shows only a part.
    const RECT whole = list->Place(parameters->i);
    // A position in the whole strip, so the offset of the image is already in it. The styled path
    // below uses a picture of one image instead and passes the bare offsets.
    const POINT from{whole.left + parameters->xBitmap, whole.top + parameters->yBitmap};
    const bool isScaled = (style & ILD_SCALE) != 0 && (width != list->width || height != list->height);

    // ILD_ROP is tested before ILD_MASK, and both return early: no background, blending or overlay
    // applies to them.
    if ((style & ILD_ROP) != 0) {
        Copy(surface, context->Clip(), area, *list->strip, from, static_cast<BYTE>(parameters->dwRop >> 16), {},
             context->BitColors());
        return TRUE;
    }
    if ((style & ILD_MASK) != 0) {
        Copy(surface, context->Clip(), area, MaskOf(*list->strip), from, static_cast<BYTE>(SRCCOPY >> 16), {},
             {kOpaqueBits, 0xFFFFFFFF});
        return TRUE;
    }
    // CLR_DEFAULT defers to the list's colour, which may itself be CLR_NONE and then leaves the
    // target as it is.
    const COLORREF background = parameters->rgbBk == CLR_DEFAULT ? list->background : parameters->rgbBk;
    if ((style & ILD_TRANSPARENT) == 0 && background != CLR_NONE) {
        Fill(surface, context->Clip(), area, {context->PixelOf(background)});
    }
    const BYTE alpha = (parameters->fState & ILS_ALPHA) != 0 ? static_cast<BYTE>(parameters->Frame) : 255;
    const bool isStyled = (style & (ILD_BLEND25 | ILD_BLEND50)) != 0 || (parameters->fState & ILS_SATURATE) != 0;
    if (isScaled || isStyled) {
        const int shownWidth = isScaled ? width : list->width;
        const int shownHeight = isScaled ? height : list->height;
        Blend(surface, context->Clip(), area, StyledPicture(*list, parameters->i, shownWidth, shownHeight, *parameters),
              {parameters->xBitmap, parameters->yBitmap}, alpha);
    } else {
        // Cut at the edge of the image, or the neighbour in the strip would show. For index 2 of
        // 16 wide images and an xBitmap of 4, `from.x` is 36 and at most 48 - 36 = 12 columns are
        // drawn.
        const RECT shown{area.left, area.top, std::min<LONG>(area.right, area.left + whole.right - from.x),
                         std::min<LONG>(area.bottom, area.top + whole.bottom - from.y)};
        Blend(surface, context->Clip(), shown, *list->strip, from, alpha);
    }
    Settle(surface, area);

    const int overlay = static_cast<int>((style & ILD_OVERLAYMASK) >> 8);
    if (overlay > 0 && list->overlays[overlay] >= 0) {
        IMAGELISTDRAWPARAMS over = *parameters;
        over.i = list->overlays[overlay];
        // With the overlay bits cleared the nested call cannot nest again. ILD_TRANSPARENT keeps
        // it from filling the background over the image just drawn.
        over.fStyle = (style & ~ILD_OVERLAYMASK) | ILD_TRANSPARENT;
        ImageList_DrawIndirect(&over);
    }
    return TRUE;
}

HICON ImageList_GetIcon(HIMAGELIST list, int index, UINT) {
    const ImageList* found = FindList(list);
    if (!found || !found->Has(index)) {
        return nullptr;
    }
    const RECT place = found->Place(index);
    auto copyOf = [&](Surface surface) {
        auto bitmap = std::make_unique<Bitmap>();
        bitmap->surface = std::make_shared<Surface>(std::move(surface));
        return static_cast<HBITMAP>(Register(std::move(bitmap)));
    };
    Surface picture = Stretch(*found->strip, place, found->width, found->height, false);
    // The mask has to be made before `picture` is moved from.
    const HBITMAP mask = copyOf(MaskOf(picture));
    const HBITMAP colors = copyOf(std::move(picture));
    const ICONINFO info{TRUE, 0, 0, mask, colors};
    const HICON icon = CreateIconIndirect(&info);
    DeleteObject(mask);
    DeleteObject(colors);
    return icon;
}

BOOL ImageList_GetImageInfo(HIMAGELIST list, int index, IMAGEINFO* info) {
    ImageList* found = FindList(list);
    if (!found || !found->Has(index) || !info) {
        return FALSE;
    }
    // The mask is a snapshot made anew on each call, and the handle from the call before becomes
    // invalid. The image bitmap, in contrast, shows the live strip.
    DeleteObject(found->mask);
    auto mask = std::make_unique<Bitmap>();
    mask->surface = std::make_shared<Surface>(MaskOf(*found->strip));
    found->mask = static_cast<HBITMAP>(Register(std::move(mask)));
    *info = {found->image, found->mask, 0, 0, found->Place(index)};
    return TRUE;
}
