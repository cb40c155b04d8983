/*
 * Creates, describes, combines and deletes the GDI objects behind handles: pens, brushes, fonts,
 * palettes and regions. The creating functions fill in an object and register it, which yields the
 * handle; later calls find it again by handle and kind, and answer with zero, null or ERROR if
 * that fails. Stock objects are made on first request and kept in a table, so that their handles
 * stay the same. Pattern brushes own a copy of their picture and do not depend on the bitmap they
 * came from.
 */
#include "platform/graphics/gdi/GdiObjects.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <optional>

#include "platform/graphics/Context.h"
#include "platform/graphics/gdi/GdiContext.h"
#include "platform/graphics/raster/Shapes.h"
#include "platform/graphics/text/Font.h"

using namespace graphics;

namespace {

// DC_PEN is the highest stock number, so the table can be indexed by the number itself.
constexpr int kStockCount = DC_PEN + 1;
constexpr int kHatchSize = 8;
constexpr int kListedHeight = 16;  // of fonts in an enumeration, which fit any size

std::unique_ptr<Brush> MakeBrush(UINT style, COLORREF color) {
    auto brush = std::make_unique<Brush>();
    brush->style = style;
    brush->color = color;
    return brush;
}

// Draws one 8 by 8 tile of a hatch. The hatch indexes isLine, whose order follows the HS_
// constants from HS_HORIZONTAL to HS_DIAGCROSS, so the caller must have checked its range.
// Straight lines run through row or column 3.
std::unique_ptr<Surface> MakeHatch(int hatch) {
    auto pattern = std::make_unique<Surface>(kHatchSize, kHatchSize, PixelKind::kMonochrome);
    for (int y = 0; y < kHatchSize; ++y) {
        for (int x = 0; x < kHatchSize; ++x) {
            const bool isAcross = y == kHatchSize / 2 - 1;
            const bool isDown = x == kHatchSize / 2 - 1;
            const bool isFalling = x == y;
            const bool isRising = x == kHatchSize - 1 - y;
            const bool isLine[] = {isAcross, isDown, isFalling, isRising, isAcross || isDown, isFalling || isRising};
            // A clear bit takes the brush's colour.
            pattern->Row(y)[x] = isLine[hatch] ? kOpaqueBits : 0xFFFFFFFF;
        }
    }
    return pattern;
}

// A stretch to the same size makes a copy with pixels of its own, so the source may be changed or
// deleted afterwards.
std::unique_ptr<Surface> CopyOf(const Surface& source) {
    return std::make_unique<Surface>(Stretch(source, source.Bounds(), source.Width(), source.Height(), false));
}

// Fields that are not set here stay zero. The face name is cut to 31 characters, which leaves the
// last zero in place as its terminator.
LOGFONT MakeFont(int height, int weight, BYTE pitchAndFamily, std::u16string_view face) {
    LOGFONT font{};
    font.lfHeight = height;
    font.lfWeight = weight;
    font.lfCharSet = DEFAULT_CHARSET;
    font.lfPitchAndFamily = pitchAndFamily;
    face.copy(font.lfFaceName, LF_FACESIZE - 1);
    return font;
}

std::unique_ptr<Pen> MakeStockPen(DWORD style, COLORREF color) {
    auto pen = std::make_unique<Pen>();
    pen->style = style;
    pen->color = color;
    return pen;
}

/// Eight points at the current resolution; nothing when the object is no font.
std::optional<LOGFONT> StockFont(int object) {
    // Adding 36, half of 72, rounds to the nearest pixel: at 96 dots per inch (768 + 36) / 72
    // gives 11. The negative sign asks for the height of the characters rather than of the line
    // cell.
    const int height = -(GetScreenResolution() * 8 + 36) / 72;
    switch (object) {
        case OEM_FIXED_FONT:
        case ANSI_FIXED_FONT:
        case SYSTEM_FIXED_FONT:
            return MakeFont(height, FW_NORMAL, FIXED_PITCH | FF_MODERN, u"Courier New");
        case ANSI_VAR_FONT:
        case DEVICE_DEFAULT_FONT:
        case DEFAULT_GUI_FONT:
            return MakeFont(height, FW_NORMAL, VARIABLE_PITCH | FF_SWISS, u"MS Shell Dlg");
        case SYSTEM_FONT:
            return MakeFont(height, FW_BOLD, VARIABLE_PITCH | FF_SWISS, u"System");
        default:
            return std::nullopt;
    }
}

std::unique_ptr<Palette> MakeDefaultPalette() {
    constexpr DWORD kColors[] = {0x000000, 0x800000, 0x008000, 0x808000, 0x000080, 0x800080, 0x008080,
                                 0xC0C0C0, 0xC0DCC0, 0xA6CAF0, 0xFFFBF0, 0xA0A0A4, 0x808080, 0xFF0000,
                                 0x00FF00, 0xFFFF00, 0x0000FF, 0xFF00FF, 0x00FFFF, 0xFFFFFF};
    auto palette = std::make_unique<Palette>();
    for (const DWORD color : kColors) {
        // The colours are written as red, green, blue from the high byte down, whereas COLORREF
        // has red lowest. 0xA6CAF0 thus becomes red 0xA6, green 0xCA and blue 0xF0.
        palette->entries.push_back({LOBYTE(color >> 16), LOBYTE(color >> 8), LOBYTE(color), 0});
    }
    return palette;
}

// Makes a new object for a stock number. Numbers that are no palette, brush or pen are tried as
// fonts, and a number without any object gives null.
std::unique_ptr<Object> MakeStockObject(int object) {
    if (object == DEFAULT_PALETTE) {
        return MakeDefaultPalette();
    }
    switch (object) {
        case WHITE_BRUSH:
            return MakeBrush(BS_SOLID, RGB(255, 255, 255));
        case DC_BRUSH: {
            std::unique_ptr<Brush> brush = MakeBrush(BS_SOLID, RGB(255, 255, 255));
            // The white set above is not what gets painted: this flag makes FillRect take the ink
            // from the context.
            brush->takesContextColor = true;
            return brush;
        }
        case LTGRAY_BRUSH:
            return MakeBrush(BS_SOLID, RGB(192, 192, 192));
        case GRAY_BRUSH:
            return MakeBrush(BS_SOLID, RGB(128, 128, 128));
        case DKGRAY_BRUSH:
            return MakeBrush(BS_SOLID, RGB(64, 64, 64));
        case BLACK_BRUSH:
            return MakeBrush(BS_SOLID, RGB(0, 0, 0));
        case NULL_BRUSH:
            return MakeBrush(BS_NULL, 0);
        case WHITE_PEN:
            return MakeStockPen(PS_SOLID, RGB(255, 255, 255));
        case BLACK_PEN:
            return MakeStockPen(PS_SOLID, RGB(0, 0, 0));
        case DC_PEN: {
            std::unique_ptr<Pen> pen = MakeStockPen(PS_SOLID, RGB(0, 0, 0));
            pen->takesContextColor = true;
            return pen;
        }
        case NULL_PEN:
            return MakeStockPen(PS_NULL, 0);
        default:
            break;
    }
    const std::optional<LOGFONT> font = StockFont(object);
    return font ? std::make_unique<Font>(*font) : nullptr;
}

// Tells callers how complex a region is, in the form the region functions return.
int KindOf(const Region& region) {
    return region.IsEmpty() ? NULLREGION : region.IsRect() ? SIMPLEREGION : COMPLEXREGION;
}

// Lets callers name any two opposite corners: 10, 0, 2, 5 becomes 2, 0, 10, 5.
RECT Ordered(int left, int top, int right, int bottom) {
    return {std::min(left, right), std::min(top, bottom), std::max(left, right), std::max(top, bottom)};
}

// Follows the convention of GetObject: without a buffer it returns the size needed, with one that
// is too small it returns 0 and writes nothing, and otherwise it returns the bytes copied.
template <class T>
int Answer(int size, LPVOID buffer, const T& value) {
    if (!buffer) {
        return sizeof(T);
    }
    // The size of T is cast to int so that a negative size compares as too small. Compared as
    // unsigned, it would look huge.
    if (size < static_cast<int>(sizeof(T))) {
        return 0;
    }
    std::memcpy(buffer, &value, sizeof(T));
    return sizeof(T);
}

// Describes a section as DIBSECTION, which starts with a BITMAP, and other bitmaps as BITMAP
// alone. Only sections reveal the address of their pixels.
int DescribeBitmap(const Bitmap& bitmap, int size, LPVOID buffer) {
    Surface& surface = *bitmap.surface;
    const bool isMonochrome = surface.Kind() == PixelKind::kMonochrome;
    BITMAP description{};
    description.bmWidth = surface.Width();
    description.bmHeight = surface.Height();
    // Rows of one-bit pixels are padded to 16 bits: 17 pixels give 32 / 16 * 2 = 4 bytes.
    // Otherwise a pixel takes 4 bytes and needs no padding.
    description.bmWidthBytes = isMonochrome ? (surface.Width() + 15) / 16 * 2 : surface.Width() * 4;
    description.bmPlanes = 1;
    description.bmBitsPixel = isMonochrome ? 1 : 32;
    // A section asked for with a smaller buffer falls back to the plain BITMAP, so callers that
    // know only this structure get an answer too.
    if (!bitmap.isSection || (buffer && size < static_cast<int>(sizeof(DIBSECTION)))) {
        description.bmBits = bitmap.isSection ? surface.Memory() : nullptr;
        return Answer(size, buffer, description);
    }
    description.bmBits = surface.Memory();
    DIBSECTION section{};
    section.dsBm = description;
    section.dsBmih.biSize = sizeof(BITMAPINFOHEADER);
    section.dsBmih.biWidth = surface.Width();
    // A negative stride means that the rows are stored from the bottom up, which a bitmap header
    // expresses by a positive height. Rows from the top down have a negative one.
    section.dsBmih.biHeight = surface.Stride() < 0 ? surface.Height() : -surface.Height();
    section.dsBmih.biPlanes = 1;
    section.dsBmih.biBitCount = 32;
    section.dsBmih.biSizeImage = static_cast<DWORD>(surface.Width() * surface.Height() * 4);
    return Answer(size, buffer, section);
}

}  // namespace

// Returns the same handle for a number on every call after the first success. The objects are
// registered with RegisterForGood, as callers share them.
HGDIOBJ GetStockObject(int object) {
    static std::array<HGDIOBJ, kStockCount> stock{};
    static int resolution = GetScreenResolution();
    if (object < 0 || object >= kStockCount) {
        return nullptr;
    }
    // Font heights depend on the screen resolution. Fonts made so far are given a new description
    // in place, so handles that callers hold remain valid and pick up the new size.
    if (resolution != GetScreenResolution()) {
        resolution = GetScreenResolution();
        for (int i = 0; i < kStockCount; ++i) {
            if (Font* font = Find<Font>(stock[i])) {
                // A font in slot i was made from StockFont(i), so the result has a value here.
                font->SetDescription(*StockFont(i));
            }
        }
    }
    // A number without an object leaves its slot empty, and null is returned.
    if (!stock[object]) {
        if (std::unique_ptr<Object> made = MakeStockObject(object)) {
            stock[object] = RegisterForGood(std::move(made));
        }
    }
    return stock[object];
}

// Contexts are refused, since this call is not meant to end them.
BOOL DeleteObject(HGDIOBJ object) {
    const Object* found = FindObject(object);
    return found && found->GetKind() != Object::Kind::kContext && Delete(object);
}

// Tries one kind after another, as the handle does not tell its own. Regions and contexts match
// none of them and give 0.
int GetObject(HGDIOBJ object, int size, LPVOID buffer) {
    if (const Pen* pen = Find<Pen>(object)) {
        // The width of a LOGPEN is a point of which only x counts.
        return Answer(size, buffer, LOGPEN{pen->style, {pen->width, 0}, pen->color});
    }
    if (const Brush* brush = Find<Brush>(object)) {
        return Answer(size, buffer, LOGBRUSH{brush->style, brush->color, static_cast<ULONG_PTR>(brush->hatch)});
    }
    if (const Font* font = Find<Font>(object)) {
        return Answer(size, buffer, font->Description());
    }
    if (const Palette* palette = Find<Palette>(object)) {
        // A palette answers with just the number of its entries, as a WORD. The colours come from
        // GetPaletteEntries.
        return Answer(size, buffer, static_cast<WORD>(palette->entries.size()));
    }
    const Bitmap* bitmap = Find<Bitmap>(object);
    return bitmap ? DescribeBitmap(*bitmap, size, buffer) : 0;
}

DWORD GetObjectType(HGDIOBJ object) {
    const Object* found = FindObject(object);
    if (!found) {
        return 0;
    }
    switch (found->GetKind()) {
        case Object::Kind::kPen:
            return OBJ_PEN;
        case Object::Kind::kBrush:
            return OBJ_BRUSH;
        case Object::Kind::kFont:
            return OBJ_FONT;
        case Object::Kind::kBitmap:
            return OBJ_BITMAP;
        case Object::Kind::kRegion:
            return OBJ_REGION;
        case Object::Kind::kPalette:
            return OBJ_PAL;
        case Object::Kind::kContext:
            // The kind has been checked by the switch, which is what permits the cast.
            return static_cast<const Context*>(found)->IsMemory() ? OBJ_MEMDC : OBJ_DC;
    }
    return 0;
}

HPEN CreatePen(int style, int width, COLORREF color) {
    // Only lines of one pixel have dashes here.
    const bool isPlain = style < PS_SOLID || style > PS_INSIDEFRAME || (width > 1 && style <= PS_DASHDOTDOT);
    auto pen = std::make_unique<Pen>();
    // A dashed pen of width 3 becomes solid, while one of width 0 or 1 keeps its dashes. PS_NULL
    // and PS_INSIDEFRAME lie above PS_DASHDOTDOT and survive at any width; unknown styles turn
    // solid.
    pen->style = isPlain ? PS_SOLID : style;
    // Negative widths are stored as 0.
    pen->width = std::max(width, 0);
    pen->color = color;
    return static_cast<HPEN>(Register(std::move(pen)));
}

HPEN CreatePenIndirect(const LOGPEN* pen) {
    return pen ? CreatePen(static_cast<int>(pen->lopnStyle), pen->lopnWidth.x, pen->lopnColor) : nullptr;
}

HBRUSH CreateSolidBrush(COLORREF color) {
    return static_cast<HBRUSH>(Register(MakeBrush(BS_SOLID, color)));
}

HBRUSH CreateHatchBrush(int hatch, COLORREF color) {
    // MakeHatch uses the number as an index without a check of its own, so it has to be in range
    // here.
    if (hatch < HS_HORIZONTAL || hatch > HS_DIAGCROSS) {
        return nullptr;
    }
    std::unique_ptr<Brush> brush = MakeBrush(BS_HATCHED, color);
    brush->hatch = hatch;
    brush->pattern = MakeHatch(hatch);
    return static_cast<HBRUSH>(Register(std::move(brush)));
}

HBRUSH CreatePatternBrush(HBITMAP bitmap) {
    const Bitmap* found = Find<Bitmap>(bitmap);
    // An empty picture has no tile to repeat, so there can be no brush for it.
    if (!found || found->surface->Width() == 0 || found->surface->Height() == 0) {
        return nullptr;
    }
    std::unique_ptr<Brush> brush = MakeBrush(BS_PATTERN, 0);
    brush->pattern = CopyOf(*found->surface);
    return static_cast<HBRUSH>(Register(std::move(brush)));
}

// Makes a brush from a packed bitmap, in which the header, the colour table and the pixels follow
// one another in a single block.
HBRUSH CreateDIBPatternBrushPt(LPCVOID packedBitmap, UINT usage) {
    const auto* info = static_cast<const BITMAPINFO*>(packedBitmap);
    if (!info) {
        return nullptr;
    }
    const BITMAPINFOHEADER& header = info->bmiHeader;
    // A count of 0 means a full table for up to 8 bits per pixel and no table above that. With 4
    // bits there are 16 colours of 4 bytes, so after a header of 40 bytes the pixels start at 40 +
    // 64 = 104.
    const DWORD colorCount = header.biClrUsed ? header.biClrUsed : header.biBitCount <= 8 ? 1u << header.biBitCount : 0;
    const BYTE* bits = static_cast<const BYTE*>(packedBitmap) + header.biSize + colorCount * sizeof(RGBQUAD);
    const HBITMAP bitmap = CreateDIBitmap(nullptr, &header, CBM_INIT, bits, info, usage);
    const HBRUSH brush = CreatePatternBrush(bitmap);
    // The bitmap was only a step on the way. The brush has its own copy of the pixels, so it can
    // go at once.
    DeleteObject(bitmap);
    return brush;
}

HBRUSH CreateBrushIndirect(const LOGBRUSH* brush) {
    if (!brush) {
        return nullptr;
    }
    // The style decides what lbHatch holds: a hatch number, a bitmap handle or a pointer to a
    // packed bitmap. For solid and null brushes it is ignored.
    switch (brush->lbStyle) {
        case BS_SOLID:
            return CreateSolidBrush(brush->lbColor);
        case BS_NULL:
            return static_cast<HBRUSH>(Register(MakeBrush(BS_NULL, 0)));
        case BS_HATCHED:
            return CreateHatchBrush(static_cast<int>(brush->lbHatch), brush->lbColor);
        case BS_PATTERN:
            return CreatePatternBrush(reinterpret_cast<HBITMAP>(brush->lbHatch));
        case BS_DIBPATTERNPT:
            return CreateDIBPatternBrushPt(reinterpret_cast<LPCVOID>(brush->lbHatch), DIB_RGB_COLORS);
        default:
            return nullptr;
    }
}

HFONT CreateFontIndirect(const LOGFONT* font) {
    return font ? static_cast<HFONT>(Register(std::make_unique<Font>(*font))) : nullptr;
}

HFONT CreateFont(int height, int width, int escapement, int orientation, int weight, DWORD italic, DWORD underline,
                 DWORD strikeOut, DWORD charSet, DWORD outPrecision, DWORD clipPrecision, DWORD quality,
                 DWORD pitchAndFamily, LPCTSTR faceName) {
    // A null face name is passed on as an empty one, because a string view cannot be made from a
    // null pointer.
    LOGFONT font = MakeFont(height, weight, static_cast<BYTE>(pitchAndFamily), faceName ? faceName : u"");
    font.lfWidth = width;
    font.lfEscapement = escapement;
    font.lfOrientation = orientation;
    // Callers may pass any non-zero value for these flags; it is stored as 1.
    font.lfItalic = italic != 0;
    font.lfUnderline = underline != 0;
    font.lfStrikeOut = strikeOut != 0;
    // Replaces the DEFAULT_CHARSET that MakeFont has filled in.
    font.lfCharSet = static_cast<BYTE>(charSet);
    font.lfOutPrecision = static_cast<BYTE>(outPrecision);
    font.lfClipPrecision = static_cast<BYTE>(clipPrecision);
    font.lfQuality = static_cast<BYTE>(quality);
    return CreateFontIndirect(&font);
}

// Calls back once for each installed family that matches, with a regular style and a nominal
// height. The structures passed live only for the duration of the callback, so it has to copy what
// it wants to keep.
int EnumFontFamiliesEx(HDC context, LOGFONT* font, FONTENUMPROC callback, LPARAM parameter, DWORD) {
    if (!Find<Context>(context) || !font || !callback) {
        return 0;
    }
    // An empty face name lists all families; otherwise the name must match exactly, including
    // upper and lower case.
    const std::u16string_view wanted(font->lfFaceName);
    int answer = 1;
    for (const desktop::FontFace::InstalledFamily& family : desktop::FontFace::InstalledFamilies()) {
        if (!wanted.empty() && family.name != wanted) {
            continue;
        }
        ENUMLOGFONTEX entry{};
        const BYTE pitch = family.isFixedPitch ? FIXED_PITCH | FF_MODERN : VARIABLE_PITCH | FF_SWISS;
        entry.elfLogFont = MakeFont(kListedHeight, FW_NORMAL, pitch, family.name);
        // DEFAULT_CHARSET is a wish and not a real character set, so it is reported as
        // ANSI_CHARSET. A specific request is echoed back.
        entry.elfLogFont.lfCharSet = font->lfCharSet == DEFAULT_CHARSET ? ANSI_CHARSET : font->lfCharSet;
        family.name.copy(entry.elfFullName, LF_FULLFACESIZE - 1);
        std::u16string_view(u"Regular").copy(entry.elfStyle, LF_FACESIZE - 1);
        std::u16string_view(u"Western").copy(entry.elfScript, LF_FACESIZE - 1);
        TEXTMETRIC metrics{};
        metrics.tmHeight = kListedHeight;
        metrics.tmWeight = FW_NORMAL;
        // TMPF_FIXED_PITCH works the other way round from its name: in text metrics the bit marks
        // a font of variable pitch.
        metrics.tmPitchAndFamily = static_cast<BYTE>((family.isFixedPitch ? FF_MODERN : FF_SWISS | TMPF_FIXED_PITCH) |
                                                     TMPF_VECTOR | TMPF_TRUETYPE);
        metrics.tmCharSet = entry.elfLogFont.lfCharSet;
        answer = callback(&entry.elfLogFont, &metrics, TRUETYPE_FONTTYPE, parameter);
        // The callback ends the listing by returning 0. The call returns the last answer, or 1 if
        // no family matched.
        if (answer == 0) {
            break;
        }
    }
    return answer;
}

HPALETTE CreatePalette(const LOGPALETTE* palette) {
    return palette ? CreatePalette(palette->palPalEntry, palette->palNumEntries) : nullptr;
}

HPALETTE CreatePalette(const PALETTEENTRY* entries, UINT count) {
    // A palette without entries is refused before the pointer is used.
    if (count == 0) {
        return nullptr;
    }
    auto palette = std::make_unique<Palette>();
    palette->entries.assign(entries, entries + count);
    return static_cast<HPALETTE>(Register(std::move(palette)));
}

// Without a buffer this returns the size of the palette, whatever range was asked for.
UINT GetPaletteEntries(HPALETTE palette, UINT first, UINT count, PALETTEENTRY* entries) {
    const Palette* found = Find<Palette>(palette);
    const auto all = static_cast<UINT>(found ? found->entries.size() : 0);
    if (!entries) {
        return all;
    }
    // Also covers an unknown handle: it counts as 0 entries, so found is not dereferenced below.
    // Past this test all - first cannot wrap around.
    if (first >= all) {
        return 0;
    }
    // Of 20 entries, a request for 5 from number 18 on yields 2.
    count = std::min(count, all - first);
    std::copy_n(found->entries.begin() + first, count, entries);
    return count;
}

// The corners may be given in any order, here and in the rounded and elliptic variants.
HRGN CreateRectRgn(int left, int top, int right, int bottom) {
    return CreateRegion(Region(Ordered(left, top, right, bottom)));
}
HRGN CreateRectRgnIndirect(const RECT* rect) {
    return rect ? CreateRectRgn(rect->left, rect->top, rect->right, rect->bottom) : nullptr;
}
HRGN CreateRoundRectRgn(int left, int top, int right, int bottom, int width, int height) {
    return CreateRegion(RoundRectArea(Ordered(left, top, right, bottom), width, height));
}
HRGN CreateEllipticRgn(int left, int top, int right, int bottom) {
    return CreateRegion(EllipseArea(Ordered(left, top, right, bottom)));
}
HRGN CreateEllipticRgnIndirect(const RECT* rect) {
    return rect ? CreateEllipticRgn(rect->left, rect->top, rect->right, rect->bottom) : nullptr;
}

// Gathers the points into a path and, in the same pass, the box that encloses them, which bounds
// the area to be worked out. Fill modes other than WINDING are treated as alternate filling.
HRGN CreatePolygonRgn(const POINT* points, int count, int fillMode) {
    if (!points || count < 2) {
        return nullptr;
    }
    Path path;
    // Starts at the first point, not at zero, so that the box does not stretch to the origin.
    RECT bounds{points[0].x, points[0].y, points[0].x, points[0].y};
    for (int i = 0; i < count; ++i) {
        path.push_back({static_cast<double>(points[i].x), static_cast<double>(points[i].y)});
        bounds = {std::min(bounds.left, points[i].x), std::min(bounds.top, points[i].y),
                  std::max(bounds.right, points[i].x), std::max(bounds.bottom, points[i].y)};
    }
    return CreateRegion(AreaOf({path}, fillMode == WINDING, bounds));
}

BOOL SetRectRgn(HRGN region, int left, int top, int right, int bottom) {
    RegionObject* found = Find<RegionObject>(region);
    if (!found) {
        return FALSE;
    }
    // Only the area is replaced; the object and its handle stay as they are.
    found->region = Region(Ordered(left, top, right, bottom));
    return TRUE;
}

int CombineRgn(HRGN target, HRGN first, HRGN second, int mode) {
    RegionObject* result = Find<RegionObject>(target);
    const RegionObject* a = Find<RegionObject>(first);
    const RegionObject* b = Find<RegionObject>(second);
    // The second region may be missing for RGN_COPY, which does not read it.
    if (!result || !a || (!b && mode != RGN_COPY)) {
        return ERROR;
    }
    // The work is done on a copy, so the target may be one of the sources, and an unknown mode
    // leaves it unchanged.
    Region combined = a->region;
    switch (mode) {
        case RGN_AND:
            combined &= b->region;
            break;
        case RGN_OR:
            combined |= b->region;
            break;
        case RGN_XOR:
            combined ^= b->region;
            break;
        case RGN_DIFF:
            combined -= b->region;
            break;
        case RGN_COPY:
            break;
        default:
            return ERROR;
    }
    result->region = std::move(combined);
    return KindOf(result->region);
}

int OffsetRgn(HRGN region, int x, int y) {
    RegionObject* found = Find<RegionObject>(region);
    if (!found) {
        return ERROR;
    }
    // Moves the region in place and reports its kind, which a shift does not alter.
    found->region.Offset(x, y);
    return KindOf(found->region);
}

int GetRgnBox(HRGN region, RECT* box) {
    const RegionObject* found = Find<RegionObject>(region);
    if (!found || !box) {
        return ERROR;
    }
    *box = found->region.Bounds();
    return KindOf(found->region);
}

BOOL PtInRegion(HRGN region, int x, int y) {
    const RegionObject* found = Find<RegionObject>(region);
    // An unknown handle counts as a region that contains nothing.
    return found && found->region.Contains(x, y);
}

BOOL RectInRegion(HRGN region, const RECT* rect) {
    const RegionObject* found = Find<RegionObject>(region);
    return found && rect && found->region.Intersects(*rect);
}

BOOL EqualRgn(HRGN first, HRGN second) {
    const RegionObject* a = Find<RegionObject>(first);
    const RegionObject* b = Find<RegionObject>(second);
    // Compares the areas, not the handles, so two separate objects can be equal. An unknown handle
    // equals nothing, not even itself.
    return a && b && a->region == b->region;
}
