/*
 * Loads, builds, copies, draws and frees icons and cursors, which are the same kind of record in
 * one handle table, and loads bitmaps, which are registered as drawing objects instead. A load
 * goes either through a cache of shared handles or straight to a new icon that the caller
 * destroys; requests without a module use the cache. Pixels do not change once an icon is in the
 * table, so copies share them. Drawing turns the wanted size into surface pixels first and scales
 * the picture at most once.
 */
#include "platform/graphics/images/Icons.h"

#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "platform/base/resources/IconFile.h"
#include "platform/base/resources/Resource.h"
#include "platform/base/system/HandleTable.h"
#include "platform/graphics/Context.h"
#include "platform/graphics/gdi/GdiContext.h"
#include "platform/graphics/gdi/GdiDraw.h"
#include "platform/graphics/gdi/GdiObjects.h"
#include "platform/graphics/images/Picture.h"
#include "platform/graphics/images/SystemColors.h"
#include "platform/graphics/images/SystemIcons.h"

using namespace graphics;

namespace {

struct Icon {
    // Const and shared, as CopyIcon gives the same pixels to a second handle. They live until the
    // last record that uses them is gone.
    std::shared_ptr<const Surface> picture;
    POINT hotspot{};
    bool isCursor = false;
    bool isShared = false;  // loaded once for all, never destroyed
    // The number of a platform cursor, whose picture is then empty; 0 for everything that has
    // pixels of its own.
    int systemShape = 0;
};

HandleTable<Icon, HICON>& Icons() {
    static auto& icons = *new HandleTable<Icon, HICON>;  // programs destroy icons while they end
    return icons;
}

HICON AddIcon(Surface picture, POINT hotspot, bool isCursor) {
    return Icons().Add({std::make_shared<Surface>(std::move(picture)), hotspot, isCursor, false, 0});
}

/// Icons are 32 pixels wide at 100 %.
int DefaultSize() {
    // 96 dots per inch give 32 pixels, 144 give 48.
    return GetScreenResolution() / 3;
}

// The caller owns the returned handle and has to delete it.
HBITMAP AddBitmap(Surface surface, bool isSection) {
    auto bitmap = std::make_unique<Bitmap>();
    bitmap->surface = std::make_shared<Surface>(std::move(surface));
    bitmap->isSection = isSection;
    return static_cast<HBITMAP>(Register(std::move(bitmap)));
}

// Each side is handled alone, so proportions are not kept: 32 x 32 with a width of 16 and a height
// of 0 becomes 16 x 32.
Surface Scaled(const Surface& picture, int width, int height) {
    return Stretch(picture, picture.Bounds(), width > 0 ? width : picture.Width(),
                   height > 0 ? height : picture.Height(), true);
}

HICON LoadIconPicture(HINSTANCE module, LPCTSTR name, bool isCursor, int width, int height) {
    const std::span<const std::byte> file = FindResourceData(module, name, isCursor ? RT_CURSOR : RT_ICON);
    // Without a wanted width the default size picks the entry, but the picture then keeps the size
    // it has.
    const std::optional<IconPicture> entry = FindIconPicture(file, width > 0 ? width : DefaultSize());
    std::optional<Surface> picture = entry ? DecodedPicture(entry->png) : std::nullopt;
    // Empty pictures must be turned away here, since the hotspot is divided by both sides below.
    if (!picture || picture->Width() == 0 || picture->Height() == 0) {
        return nullptr;
    }
    width = width > 0 ? width : picture->Width();
    height = height > 0 ? height : picture->Height();
    // The hotspot moves with the scaling: 8 in a picture of 32 pixels becomes 8 * 48 / 32 = 12 at
    // 48. Multiplying first keeps the integer division from losing the fraction. This has to come
    // before the picture is moved away.
    const POINT hotspot{entry->hotspotX * width / picture->Width(), entry->hotspotY * height / picture->Height()};
    const bool isScaled = width != picture->Width() || height != picture->Height();
    return AddIcon(isScaled ? Scaled(*picture, width, height) : std::move(*picture), hotspot, isCursor);
}

/// The platform's own icons and cursors have no module.
HICON MakeSystemPicture(LPCTSTR name, bool isCursor, int size) {
    // A name given as text becomes 0, which lies outside the range of cursors below.
    const int number = IS_INTRESOURCE(name) ? static_cast<int>(reinterpret_cast<UINT_PTR>(name)) : 0;
    if (isCursor) {
        Icon cursor;
        // No pixels are made for a platform cursor: it carries its number, and GetCursorPicture
        // hands that on.
        cursor.picture = std::make_shared<Surface>(0, 0, PixelKind::kAlpha);
        cursor.isCursor = true;
        cursor.systemShape = number;
        return number >= 32512 && number <= 32651 ? Icons().Add(std::move(cursor)) : nullptr;
    }
    std::optional<Surface> picture = MakeSystemIcon(number, size);
    return picture ? AddIcon(std::move(*picture), {}, false) : nullptr;
}

// Equal requests get the same handle. The size is part of the key, so the same icon at 16 and at
// 32 pixels makes two entries.
HICON LoadShared(HINSTANCE module, LPCTSTR name, bool isCursor, int width, int height) {
    using Key = std::tuple<HINSTANCE, UINT_PTR, std::u16string, bool, int, int>;
    static auto& loaded = *new std::map<Key, HICON>;
    const bool isNumber = IS_INTRESOURCE(name);
    // A number must not be read as text, as it points nowhere. Real text is copied into the key,
    // so the caller's buffer may go afterwards.
    const Key key{module, isNumber ? reinterpret_cast<UINT_PTR>(name) : 0, isNumber ? u"" : name, isCursor, width,
                  height};
    const auto found = loaded.find(key);
    if (found != loaded.end()) {
        return found->second;
    }
    const HICON icon = module ? LoadIconPicture(module, name, isCursor, width, height)
                              : MakeSystemPicture(name, isCursor, width > 0 ? width : DefaultSize());
    if (icon) {
        // The mark keeps DestroyIcon from removing an icon whose handle stays in the map. Failures
        // are not stored, so the next call tries again.
        Icons().Find(icon)->isShared = true;
        loaded.emplace(key, icon);
    }
    return icon;
}

/// The greys of old toolbar pictures become the current colours of buttons.
void MapGreys(Surface& picture) {
    const std::pair<DWORD, DWORD> changes[] = {{ToPixel(RGB(128, 128, 128)), ToPixel(GetSysColor(COLOR_3DSHADOW))},
                                               {ToPixel(RGB(192, 192, 192)), ToPixel(GetSysColor(COLOR_3DFACE))},
                                               {ToPixel(RGB(223, 223, 223)), ToPixel(GetSysColor(COLOR_3DLIGHT))}};
    for (int y = 0; y < picture.Height(); ++y) {
        for (int x = 0; x < picture.Width(); ++x) {
            DWORD& pixel = picture.Row(y)[x];
            for (const auto& [from, to] : changes) {
                if (pixel == from) {
                    pixel = to;
                    // Without this a changed pixel could be changed twice: if the shadow colour is
                    // RGB(192, 192, 192), the second pair would turn it into the face colour.
                    break;
                }
            }
        }
    }
}

}  // namespace

HICON CreateIconIndirect(const ICONINFO* info) {
    if (!info) {
        return nullptr;
    }
    // The mask is required even if there is a colour bitmap.
    const Bitmap* mask = Find<Bitmap>(info->hbmMask);
    const Bitmap* colors = Find<Bitmap>(info->hbmColor);
    if (!mask) {
        return nullptr;
    }
    const POINT hotspot{static_cast<LONG>(info->xHotspot), static_cast<LONG>(info->yHotspot)};
    if (colors) {
        const Surface& surface = *colors->surface;
        return AddIcon(MaskedPicture(surface, mask->surface.get(), surface.Bounds()), hotspot, !info->fIcon);
    }
    // Black and white only: the picture lies under its mask in one bitmap.
    const Surface& both = *mask->surface;
    // Rounded down to two equal halves: with a height of 65 the picture is rows 32 to 63, and the
    // last row is left out.
    const RECT lower{0, both.Height() / 2, both.Width(), both.Height() / 2 * 2};
    Surface picture = MaskedPicture(both, nullptr, lower);
    for (int y = 0; y < picture.Height(); ++y) {
        for (int x = 0; x < picture.Width(); ++x) {
            // Row y of the upper half is the mask for row y of the picture. White there makes the
            // pixel fully transparent, whatever its colour.
            if (both.Row(y)[x] == 0xFFFFFFFF) {
                picture.Row(y)[x] = 0;
            }
        }
    }
    return AddIcon(std::move(picture), hotspot, !info->fIcon);
}

HICON CopyIcon(HICON icon) {
    const Icon* found = Icons().Find(icon);
    if (!found) {
        return nullptr;
    }
    Icon copy = *found;
    // The copy belongs to the caller, who can destroy it even if the original is shared.
    copy.isShared = false;
    return Icons().Add(std::move(copy));
}

BOOL DestroyIcon(HICON icon) {
    const Icon* found = Icons().Find(icon);
    // Destroying a shared icon does nothing but still succeeds; only an unknown handle gives
    // FALSE.
    if (found && !found->isShared) {
        Icons().Remove(icon);
    }
    return found != nullptr;
}

BOOL DestroyCursor(HCURSOR cursor) {
    return DestroyIcon(cursor);
}

BOOL GetIconInfo(HICON icon, ICONINFO* info) {
    const Icon* found = Icons().Find(icon);
    if (!found || !info) {
        return FALSE;
    }
    // The caller gets two new bitmaps to delete. The mask has the height of the icon and there is
    // always a colour bitmap, so the result fits the first case of CreateIconIndirect.
    const Surface& picture = *found->picture;
    *info = {!found->isCursor, static_cast<DWORD>(found->hotspot.x), static_cast<DWORD>(found->hotspot.y),
             AddBitmap(MaskOf(picture), false),
             AddBitmap(Stretch(picture, picture.Bounds(), picture.Width(), picture.Height(), false), false)};
    return TRUE;
}

BOOL DrawIcon(HDC context, int x, int y, HICON icon) {
    return DrawIconEx(context, x, y, icon, 0, 0, 0, nullptr, DI_NORMAL | DI_DEFAULTSIZE);
}

BOOL DrawIconEx(HDC context, int x, int y, HICON icon, int width, int height, UINT, HBRUSH background, UINT flags) {
    Context* found = Find<Context>(context);
    const Icon* drawn = Icons().Find(icon);
    if (!found || !drawn) {
        return FALSE;
    }
    const Surface* picture = drawn->picture.get();
    const bool isDefault = (flags & DI_DEFAULTSIZE) != 0;
    // A given size wins, then the default size if the flag asks for it, then the picture's own.
    // Both are in the units of the context.
    width = width > 0 ? width : isDefault ? DefaultSize() : picture->Width();
    height = height > 0 ? height : isDefault ? DefaultSize() : picture->Height();
    const RECT rect{x, y, x + width, y + height};
    const RECT area = found->ToSurface(rect);
    // Declared outside the block because `picture` points into it until the end of the drawing.
    std::optional<Surface> scaled;
    if (area.right - area.left != picture->Width() || area.bottom - area.top != picture->Height()) {
        scaled = Scaled(*picture, area.right - area.left, area.bottom - area.top);
        picture = &*scaled;
    }
    if (background) {
        // Takes the rectangle in context units, not `area`, as FillRect gets the context itself.
        // It must come before the icon, which is drawn over it.
        FillRect(context, &rect, background);
    }
    const auto copy = [&](const Surface& from, DWORD operation) {
        // The shift leaves the truth table of the operation: 0xCC for SRCCOPY.
        Copy(found->GetSurface(), found->Clip(), area, from, {}, static_cast<BYTE>(operation >> 16), {},
             {kOpaqueBits, 0xFFFFFFFF});
    };
    // With both bits set, or neither, the picture is blended by its alpha; a single bit copies the
    // mask or the colours alone.
    switch (flags & DI_NORMAL) {
        case DI_MASK:
            copy(MaskOf(*picture), SRCCOPY);
            break;
        case DI_IMAGE:
            copy(*picture, SRCCOPY);
            break;
        default:
            Blend(found->GetSurface(), found->Clip(), area, *picture, {}, 255);
            Settle(found->GetSurface(), area);
            break;
    }
    return TRUE;
}

HBITMAP LoadBitmap(HINSTANCE module, LPCTSTR name) {
    return static_cast<HBITMAP>(LoadImage(module, name, IMAGE_BITMAP, 0, 0, LR_DEFAULTCOLOR));
}

HICON LoadIcon(HINSTANCE module, LPCTSTR name) {
    return LoadShared(module, name, false, DefaultSize(), DefaultSize());
}

HCURSOR LoadCursor(HINSTANCE module, LPCTSTR name) {
    // Zeros keep the size of the cursor's picture, whereas LoadIcon asks for the default size.
    return LoadShared(module, name, true, 0, 0);
}

HANDLE LoadImage(HINSTANCE module, LPCTSTR name, UINT kind, int width, int height, UINT flags) {
    if (kind != IMAGE_BITMAP) {
        const bool isCursor = kind == IMAGE_CURSOR;
        // The flag has no effect on cursors. For icons it fills in the same numbers as LoadIcon,
        // so a shared load finds the same entry in the cache.
        if ((flags & LR_DEFAULTSIZE) != 0 && !isCursor) {
            width = width > 0 ? width : DefaultSize();
            height = height > 0 ? height : DefaultSize();
        }
        // Without a module the icon is a platform one and is shared even if the flag is missing.
        if ((flags & LR_SHARED) != 0 || !module) {
            return LoadShared(module, name, isCursor, width, height);
        }
        return LoadIconPicture(module, name, isCursor, width, height);
    }
    std::optional<Surface> picture = FittingPicture(FindResourceData(module, name, RT_BITMAP), width);
    if (!picture) {
        return nullptr;
    }
    // Must come before the scaling, which can mix neighbouring pixels, while MapGreys finds exact
    // values only.
    if ((flags & LR_LOADMAP3DCOLORS) != 0) {
        MapGreys(*picture);
    }
    const bool isScaled = (width > 0 && width != picture->Width()) || (height > 0 && height != picture->Height());
    return AddBitmap(isScaled ? Scaled(*picture, width, height) : std::move(*picture),
                     (flags & LR_CREATEDIBSECTION) != 0);
}

namespace graphics {

// The pixel pointer leads into the icon's own surface, so it is good only while the cursor or a
// copy of it exists. For a platform cursor the size is 0, the pointer is null and the shape number
// tells what to show. An unknown handle gives an empty result.
CursorPicture GetCursorPicture(HCURSOR cursor) {
    const Icon* found = Icons().Find(cursor);
    if (!found) {
        return {};
    }
    const Surface& picture = *found->picture;
    return {picture.Width(),  picture.Height(),   found->hotspot.x,
            found->hotspot.y, found->systemShape, picture.Height() > 0 ? picture.Row(0) : nullptr};
}

}  // namespace graphics
