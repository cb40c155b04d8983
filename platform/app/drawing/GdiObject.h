/*
 * Wraps GDI handles in classes that share one ownership scheme. CGdiObject holds the handle, and
 * each kind adds typed creation functions, which hand the new handle to Attach and so replace what
 * the object held before. The typed FromHandle functions go through FromHandleAs to the common
 * lookup, while the conversion operators let an object stand where GDI wants a handle. Objects
 * found by handle may be temporary and only borrow it; the others delete theirs in the destructor.
 */
#pragma once

#include "platform/base/Geometry.h"
#include "platform/base/objects/Object.h"
#include "platform/graphics/gdi/Gdi.h"

/// Owns a drawing object and deletes it at its end, unless it was detached.
class CGdiObject : public CObject {
    DECLARE_DYNAMIC(CGdiObject)

public:
    CGdiObject() = default;
    ~CGdiObject() override { DeleteObject(); }

    /// The object that stands for the handle; a temporary one when there is none, good until the program is idle.
    static CGdiObject* FromHandle(HGDIOBJ handle);
    // Pointers from FromHandle to temporary objects are dead after this, so store the handle and
    // not the pointer.
    static void DeleteTempMap();

    HGDIOBJ GetSafeHandle() const { return m_hObject; }
    // On success the object owns the handle and will delete it; on null it answers FALSE and keeps
    // what it had.
    BOOL Attach(HGDIOBJ handle);
    // Gives the handle up without deleting it: from then on the caller must see to that.
    HGDIOBJ Detach();
    // FALSE also when there was nothing to delete.
    BOOL DeleteObject();
    int GetObject(int size, LPVOID buffer) const { return ::GetObject(m_hObject, size, buffer); }
    UINT GetObjectType() const { return ::GetObjectType(m_hObject); }
    // Stock objects need no deletion, but GDI lets DeleteObject on them pass without harm, so they
    // can be held like the rest.
    BOOL CreateStockObject(int index) { return Attach(::GetStockObject(index)); }

    // Null means empty. Writing here directly passes by the map, so FromHandle would not find this
    // object.
    HGDIOBJ m_hObject = nullptr;

protected:
    /// Null when the handle is of another kind.
    template <class Kind>
    static Kind* FromHandleAs(HGDIOBJ handle) {
        // Goes by the class of the object found, so a pen attached to a plain CGdiObject also
        // gives null as a CPen.
        return dynamic_cast<Kind*>(FromHandle(handle));
    }
};

class CPen : public CGdiObject {
    DECLARE_DYNAMIC(CPen)

public:
    CPen() = default;
    // A constructor can't report a failed creation; the handle is null then.
    CPen(int style, int width, COLORREF color) { CreatePen(style, width, color); }

    static CPen* FromHandle(HPEN pen) { return FromHandleAs<CPen>(pen); }
    operator HPEN() const { return static_cast<HPEN>(m_hObject); }

    BOOL CreatePen(int style, int width, COLORREF color) { return Attach(::CreatePen(style, width, color)); }
    BOOL CreatePenIndirect(const LOGPEN* pen) { return Attach(::CreatePenIndirect(pen)); }
    int GetLogPen(LOGPEN* pen) const { return GetObject(sizeof *pen, pen); }
};

class CBitmap;

class CBrush : public CGdiObject {
    DECLARE_DYNAMIC(CBrush)

public:
    CBrush() = default;
    explicit CBrush(COLORREF color) { CreateSolidBrush(color); }
    CBrush(int hatch, COLORREF color) { CreateHatchBrush(hatch, color); }
    explicit CBrush(CBitmap* bitmap) { CreatePatternBrush(bitmap); }

    static CBrush* FromHandle(HBRUSH brush) { return FromHandleAs<CBrush>(brush); }
    operator HBRUSH() const { return static_cast<HBRUSH>(m_hObject); }

    BOOL CreateSolidBrush(COLORREF color) { return Attach(::CreateSolidBrush(color)); }
    BOOL CreateHatchBrush(int hatch, COLORREF color) { return Attach(::CreateHatchBrush(hatch, color)); }
    BOOL CreateBrushIndirect(const LOGBRUSH* brush) { return Attach(::CreateBrushIndirect(brush)); }
    BOOL CreatePatternBrush(CBitmap* bitmap);
    BOOL CreateSysColorBrush(int index) { return Attach(::GetSysColorBrush(index)); }
    int GetLogBrush(LOGBRUSH* brush) const { return GetObject(sizeof *brush, brush); }
};

class CFont : public CGdiObject {
    DECLARE_DYNAMIC(CFont)

public:
    static CFont* FromHandle(HFONT font) { return FromHandleAs<CFont>(font); }
    operator HFONT() const { return static_cast<HFONT>(m_hObject); }

    BOOL CreateFontIndirect(const LOGFONT* font) { return Attach(::CreateFontIndirect(font)); }
    // A positive height counts as that of the cell, a negative one as that of the characters, and
    // 0 takes a default.
    BOOL CreateFont(int height, int width, int escapement, int orientation, int weight, BYTE italic, BYTE underline,
                    BYTE strikeOut, BYTE charSet, BYTE outPrecision, BYTE clipPrecision, BYTE quality,
                    BYTE pitchAndFamily, LPCTSTR faceName) {
        return Attach(::CreateFont(height, width, escapement, orientation, weight, italic, underline, strikeOut,
                                   charSet, outPrecision, clipPrecision, quality, pitchAndFamily, faceName));
    }
    /// In tenths of a point, for this context; null: the screen. On paper a font of the screen is tiny.
    BOOL CreatePointFont(int size, LPCTSTR faceName, class CDC* dc = nullptr);
    int GetLogFont(LOGFONT* font) const { return GetObject(sizeof *font, font); }
};

class CBitmap : public CGdiObject {
    DECLARE_DYNAMIC(CBitmap)

public:
    static CBitmap* FromHandle(HBITMAP bitmap) { return FromHandleAs<CBitmap>(bitmap); }
    operator HBITMAP() const { return static_cast<HBITMAP>(m_hObject); }

    /// From the first module that has the picture.
    BOOL LoadBitmap(LPCTSTR name);
    // MAKEINTRESOURCE carries the number inside the pointer value, so the overload for names
    // serves both.
    BOOL LoadBitmap(UINT id) { return LoadBitmap(MAKEINTRESOURCE(id)); }
    BOOL CreateBitmap(int width, int height, UINT planes, UINT bitCount, LPCVOID bits) {
        return Attach(::CreateBitmap(width, height, planes, bitCount, bits));
    }
    // A new memory context holds a monochrome bitmap, and one made to suit it is monochrome too;
    // for colours, pass the context of a window or the screen.
    BOOL CreateCompatibleBitmap(class CDC* dc, int width, int height);
    int GetBitmap(BITMAP* bitmap) const { return GetObject(sizeof *bitmap, bitmap); }
};

class CPalette : public CGdiObject {
    DECLARE_DYNAMIC(CPalette)

public:
    static CPalette* FromHandle(HPALETTE palette) { return FromHandleAs<CPalette>(palette); }
    operator HPALETTE() const { return static_cast<HPALETTE>(m_hObject); }

    BOOL CreatePalette(const LOGPALETTE* palette) { return Attach(::CreatePalette(palette)); }
    BOOL CreatePalette(const PALETTEENTRY* entries, UINT count) { return Attach(::CreatePalette(entries, count)); }
    // Without a buffer, GDI answers how many entries the palette has.
    int GetEntryCount() const { return static_cast<int>(::GetPaletteEntries(*this, 0, 0, nullptr)); }
    UINT GetPaletteEntries(UINT first, UINT count, PALETTEENTRY* entries) const {
        return ::GetPaletteEntries(*this, first, count, entries);
    }
};

class CRgn : public CGdiObject {
    DECLARE_DYNAMIC(CRgn)

public:
    static CRgn* FromHandle(HRGN region) { return FromHandleAs<CRgn>(region); }
    operator HRGN() const { return static_cast<HRGN>(m_hObject); }

    // The right and bottom edges lie outside: 0, 0, 10, 10 covers the pixels 0 to 9 each way.
    BOOL CreateRectRgn(int left, int top, int right, int bottom) {
        return Attach(::CreateRectRgn(left, top, right, bottom));
    }
    BOOL CreateRectRgnIndirect(const RECT* rect) { return Attach(::CreateRectRgnIndirect(rect)); }
    BOOL CreateEllipticRgn(int left, int top, int right, int bottom) {
        return Attach(::CreateEllipticRgn(left, top, right, bottom));
    }
    BOOL CreateEllipticRgnIndirect(const RECT* rect) { return Attach(::CreateEllipticRgnIndirect(rect)); }
    BOOL CreateRoundRectRgn(int left, int top, int right, int bottom, int width, int height) {
        return Attach(::CreateRoundRectRgn(left, top, right, bottom, width, height));
    }
    BOOL CreatePolygonRgn(const POINT* points, int count, int fillMode) {
        return Attach(::CreatePolygonRgn(points, count, fillMode));
    }

    // Reshapes the region already held and creates none, so the object must not be empty.
    void SetRectRgn(const RECT* rect) { ::SetRectRgn(*this, rect->left, rect->top, rect->right, rect->bottom); }
    void SetRectRgn(int left, int top, int right, int bottom) { ::SetRectRgn(*this, left, top, right, bottom); }
    // Writes into this object's region, which must exist beforehand. `second` may be null only for
    // RGN_COPY, which doesn't read it. The answer is the kind of the result, such as NULLREGION
    // for an empty one, or ERROR.
    int CombineRgn(const CRgn* first, const CRgn* second, int mode) {
        return ::CombineRgn(*this, *first, second ? HRGN(*second) : nullptr, mode);
    }
    int CopyRgn(const CRgn* source) { return ::CombineRgn(*this, *source, nullptr, RGN_COPY); }
    int OffsetRgn(int x, int y) { return ::OffsetRgn(*this, x, y); }
    int OffsetRgn(POINT offset) { return ::OffsetRgn(*this, offset.x, offset.y); }
    int GetRgnBox(RECT* box) const { return ::GetRgnBox(*this, box); }
    BOOL PtInRegion(int x, int y) const { return ::PtInRegion(*this, x, y); }
    BOOL PtInRegion(POINT point) const { return ::PtInRegion(*this, point.x, point.y); }
    // TRUE as soon as some part of the rectangle lies inside.
    BOOL RectInRegion(const RECT* rect) const { return ::RectInRegion(*this, rect); }
    BOOL EqualRgn(const CRgn* other) const { return ::EqualRgn(*this, *other); }
};
