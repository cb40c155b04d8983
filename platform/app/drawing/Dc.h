/*
 * Wraps a device context handle in an object whose methods mostly forward to the GDI function of
 * the same name. Handles come in through Attach, are shared with the rest of the program through
 * FromHandle, and leave through Detach or DeleteDC. Objects are selected through one private path
 * that serves both handles and turns the former object into a typed pointer. Two derived classes
 * borrow the context of a window for as long as they live and give it back when they are
 * destroyed.
 */
#pragma once

#include "platform/app/drawing/GdiObject.h"
#include "platform/base/text/String.h"

/// A device context. `m_hAttribDC` answers questions, `m_hDC` draws; they are the same unless a program sets them
/// apart.
///
/// Selecting answers the former object, whose pointer is good until the program is idle.
class CDC : public CObject {
    DECLARE_DYNAMIC(CDC)

public:
    // Holds no handle until Attach or CreateCompatibleDC succeeds.
    CDC() = default;
    /// Deletes the context unless it was detached.
    ~CDC() override;

    // The answer may be a temporary wrapper that does not own the handle, so do not keep or delete
    // it.
    static CDC* FromHandle(HDC handle);
    static void DeleteTempMap();

    HDC GetSafeHdc() const { return m_hDC; }
    // Lets a context be passed straight to GDI functions. Ownership stays with the object, so do
    // not delete the handle that this gives.
    operator HDC() const { return m_hDC; }
    BOOL Attach(HDC handle);
    // The caller becomes responsible for the handle that is answered; the object is empty
    // afterwards and its destructor deletes nothing.
    HDC Detach();
    // Attach calls this with the drawing handle, which makes both the same. Calling it later with
    // another handle sends the questions there, while drawing stays on m_hDC.
    virtual void SetAttribDC(HDC handle) { m_hAttribDC = handle; }
    // Only forgets the handle and deletes nothing, so an attribute context that was set apart
    // still has to be freed by its owner.
    virtual void ReleaseAttribDC() { m_hAttribDC = nullptr; }
    // Makes a memory context, for the screen if dc is null. Its first bitmap is a single
    // monochrome pixel, so select a bitmap before drawing. The destructor deletes the context.
    BOOL CreateCompatibleDC(CDC* dc) { return Attach(::CreateCompatibleDC(dc ? dc->m_hDC : nullptr)); }
    virtual BOOL DeleteDC();
    virtual int SaveDC() { return ::SaveDC(m_hDC); }
    // Takes the number that SaveDC answered, or a negative one counted back from the newest state:
    // -1 is the last one saved. States saved after the restored one are dropped.
    virtual BOOL RestoreDC(int state) { return ::RestoreDC(m_hDC, state); }
    BOOL IsPrinting() const { return m_bPrinting; }
    int GetDeviceCaps(int index) const { return ::GetDeviceCaps(m_hAttribDC, index); }

    // ---- objects ----

    CPen* SelectObject(CPen* pen) { return Select<CPen>(*pen); }
    // The pointer is dereferenced and must not be null. Select the former object again before the
    // new one is destroyed, because GDI objects must not be deleted while they are selected.
    CBrush* SelectObject(CBrush* brush) { return Select<CBrush>(*brush); }
    virtual CFont* SelectObject(CFont* font) { return Select<CFont>(*font); }
    // GDI takes a bitmap only into a memory context, and only into one at a time.
    CBitmap* SelectObject(CBitmap* bitmap) { return Select<CBitmap>(*bitmap); }
    // Unlike its siblings this answers the kind of the resulting clip region, not the former
    // object, and it accepts null to remove the clipping.
    int SelectObject(CRgn* region) { return SelectClipRgn(region); }
    // Stock objects belong to the system, so nothing has to be deleted afterwards. The answer is
    // the former object, as with SelectObject.
    virtual CGdiObject* SelectStockObject(int index) {
        return CGdiObject::FromHandle(Exchange(::GetStockObject(index)));
    }
    CPen* GetCurrentPen() const { return CPen::FromHandle(static_cast<HPEN>(Current(OBJ_PEN))); }
    CBrush* GetCurrentBrush() const { return CBrush::FromHandle(static_cast<HBRUSH>(Current(OBJ_BRUSH))); }
    CFont* GetCurrentFont() const { return CFont::FromHandle(static_cast<HFONT>(Current(OBJ_FONT))); }
    CBitmap* GetCurrentBitmap() const { return CBitmap::FromHandle(static_cast<HBITMAP>(Current(OBJ_BITMAP))); }

    // ---- attributes ----

    virtual COLORREF SetTextColor(COLORREF color) { return ::SetTextColor(m_hDC, color); }
    COLORREF GetTextColor() const { return ::GetTextColor(m_hDC); }
    virtual COLORREF SetBkColor(COLORREF color) { return ::SetBkColor(m_hDC, color); }
    COLORREF GetBkColor() const { return ::GetBkColor(m_hDC); }
    int SetBkMode(int mode) { return ::SetBkMode(m_hDC, mode); }
    int GetBkMode() const { return ::GetBkMode(m_hDC); }
    UINT SetTextAlign(UINT align) { return ::SetTextAlign(m_hDC, align); }
    UINT GetTextAlign() const { return ::GetTextAlign(m_hDC); }
    int SetROP2(int mode) { return ::SetROP2(m_hDC, mode); }
    int SetPolyFillMode(int mode) { return ::SetPolyFillMode(m_hDC, mode); }
    int SetStretchBltMode(int mode) { return ::SetStretchBltMode(m_hDC, mode); }
    // Like the other setters of an origin or extent, this answers the former value, which can be
    // passed back to restore it.
    CPoint SetBrushOrg(int x, int y);
    CPoint SetBrushOrg(POINT origin) { return SetBrushOrg(origin.x, origin.y); }
    DWORD SetLayout(DWORD layout) { return ::SetLayout(m_hDC, layout); }
    DWORD GetLayout() const { return ::GetLayout(m_hDC); }

    // ---- coordinates ----

    virtual int SetMapMode(int mode) { return ::SetMapMode(m_hDC, mode); }
    int GetMapMode() const { return ::GetMapMode(m_hDC); }
    virtual CPoint SetViewportOrg(int x, int y);
    // Goes through the virtual overload, so an override of that one also covers this call.
    // Overriding it hides this overload in the derived class unless a using declaration brings it
    // back.
    CPoint SetViewportOrg(POINT origin) { return SetViewportOrg(origin.x, origin.y); }
    // Asks m_hAttribDC although SetViewportOrg changes m_hDC. While the two are set apart, a
    // change to one does not show in the other by itself.
    CPoint GetViewportOrg() const;
    virtual CPoint OffsetViewportOrg(int x, int y);
    CPoint SetWindowOrg(int x, int y);
    CPoint SetWindowOrg(POINT origin) { return SetWindowOrg(origin.x, origin.y); }
    CPoint GetWindowOrg() const;
    CPoint OffsetWindowOrg(int x, int y);
    // Has an effect only in MM_ISOTROPIC and MM_ANISOTROPIC. In MM_ISOTROPIC set the window extent
    // first, because GDI adjusts the viewport extent to keep the units square.
    virtual CSize SetViewportExt(int width, int height);
    CSize SetViewportExt(SIZE extent) { return SetViewportExt(extent.cx, extent.cy); }
    CSize GetViewportExt() const;
    CSize SetWindowExt(int width, int height);
    CSize SetWindowExt(SIZE extent) { return SetWindowExt(extent.cx, extent.cy); }
    CSize GetWindowExt() const;
    void LPtoDP(POINT* points, int count = 1) const { ::LPtoDP(m_hAttribDC, points, count); }
    // A RECT is laid out as two points, upper left and lower right, so it converts as an array of
    // two. With a flipped axis, top can end up greater than bottom.
    void LPtoDP(RECT* rect) const { ::LPtoDP(m_hAttribDC, reinterpret_cast<POINT*>(rect), 2); }
    void LPtoDP(SIZE* size) const;
    void DPtoLP(POINT* points, int count = 1) const { ::DPtoLP(m_hAttribDC, points, count); }
    void DPtoLP(RECT* rect) const { ::DPtoLP(m_hAttribDC, reinterpret_cast<POINT*>(rect), 2); }
    void DPtoLP(SIZE* size) const;

    // ---- clipping ----

    virtual int GetClipBox(RECT* box) const { return ::GetClipBox(m_hDC, box); }
    // GDI copies the region, so it may be destroyed right after the call. Its coordinates are
    // device units, unlike those of the clip rectangles below. Null removes the clipping.
    int SelectClipRgn(CRgn* region) { return ::SelectClipRgn(m_hDC, region ? HRGN(*region) : nullptr); }
    // Null is accepted only with RGN_COPY, where it removes the clip region; the other modes need
    // a region to combine.
    int SelectClipRgn(CRgn* region, int mode) {
        return ::ExtSelectClipRgn(m_hDC, region ? HRGN(*region) : nullptr, mode);
    }
    int ExcludeClipRect(int left, int top, int right, int bottom) {
        return ::ExcludeClipRect(m_hDC, left, top, right, bottom);
    }
    int ExcludeClipRect(const RECT* rect) { return ExcludeClipRect(rect->left, rect->top, rect->right, rect->bottom); }
    int IntersectClipRect(int left, int top, int right, int bottom) {
        return ::IntersectClipRect(m_hDC, left, top, right, bottom);
    }
    int IntersectClipRect(const RECT* rect) {
        return IntersectClipRect(rect->left, rect->top, rect->right, rect->bottom);
    }
    int OffsetClipRgn(int x, int y) { return ::OffsetClipRgn(m_hDC, x, y); }
    BOOL PtVisible(int x, int y) const { return ::PtVisible(m_hDC, x, y); }
    BOOL RectVisible(const RECT* rect) const { return ::RectVisible(m_hDC, rect); }

    // ---- lines and shapes ----

    COLORREF GetPixel(int x, int y) const { return ::GetPixel(m_hDC, x, y); }
    // Answers CLR_INVALID for a point outside the clip region.
    COLORREF GetPixel(POINT point) const { return ::GetPixel(m_hDC, point.x, point.y); }
    COLORREF SetPixel(int x, int y, COLORREF color) { return ::SetPixel(m_hDC, x, y, color); }
    COLORREF SetPixel(POINT point, COLORREF color) { return ::SetPixel(m_hDC, point.x, point.y, color); }
    // Answers only whether it worked, so it saves reading back the colour that SetPixel has to
    // report.
    BOOL SetPixelV(int x, int y, COLORREF color) { return ::SetPixelV(m_hDC, x, y, color); }
    BOOL SetPixelV(POINT point, COLORREF color) { return ::SetPixelV(m_hDC, point.x, point.y, color); }
    BOOL ExtFloodFill(int x, int y, COLORREF color, UINT kind) { return ::ExtFloodFill(m_hDC, x, y, color, kind); }
    CPoint MoveTo(int x, int y);
    CPoint MoveTo(POINT point) { return MoveTo(point.x, point.y); }
    CPoint GetCurrentPosition() const;
    BOOL LineTo(int x, int y) { return ::LineTo(m_hDC, x, y); }
    BOOL LineTo(POINT point) { return ::LineTo(m_hDC, point.x, point.y); }
    BOOL Polyline(const POINT* points, int count) { return ::Polyline(m_hDC, points, count); }
    // Each curve needs three points after the shared start, so the count is 3n + 1: two curves
    // take 7 points.
    BOOL PolyBezier(const POINT* points, int count) { return ::PolyBezier(m_hDC, points, static_cast<DWORD>(count)); }
    // Closes the figure from the last point to the first. SetPolyFillMode decides which parts of a
    // self-crossing figure are filled.
    BOOL Polygon(const POINT* points, int count) { return ::Polygon(m_hDC, points, count); }
    // Outlined with the current pen and filled with the current brush. The right and bottom edges
    // are left out, so 0 to 10 covers 0 to 9.
    BOOL Rectangle(int left, int top, int right, int bottom) { return ::Rectangle(m_hDC, left, top, right, bottom); }
    BOOL Rectangle(const RECT* rect) { return Rectangle(rect->left, rect->top, rect->right, rect->bottom); }
    BOOL RoundRect(const RECT* rect, POINT corner) {
        return ::RoundRect(m_hDC, rect->left, rect->top, rect->right, rect->bottom, corner.x, corner.y);
    }
    BOOL RoundRect(int left, int top, int right, int bottom, int width, int height) {
        return ::RoundRect(m_hDC, left, top, right, bottom, width, height);
    }
    BOOL Ellipse(int left, int top, int right, int bottom) { return ::Ellipse(m_hDC, left, top, right, bottom); }
    BOOL Ellipse(const RECT* rect) { return Ellipse(rect->left, rect->top, rect->right, rect->bottom); }
    // The two points need not lie on the ellipse; the arc runs between the rays from its centre
    // through them.
    BOOL Arc(const RECT* rect, POINT start, POINT end) {
        return ::Arc(m_hDC, rect->left, rect->top, rect->right, rect->bottom, start.x, start.y, end.x, end.y);
    }

    // ---- fills, edges and frames ----

    void FillRect(const RECT* rect, CBrush* brush) { ::FillRect(m_hDC, rect, brush ? HBRUSH(*brush) : nullptr); }
    /// Leaves the background colour changed.
    void FillSolidRect(const RECT* rect, COLORREF color);
    void FillSolidRect(int x, int y, int width, int height, COLORREF color);
    void FrameRect(const RECT* rect, CBrush* brush) { ::FrameRect(m_hDC, rect, *brush); }
    void Draw3dRect(const RECT* rect, COLORREF topLeft, COLORREF bottomRight);
    void Draw3dRect(int x, int y, int width, int height, COLORREF topLeft, COLORREF bottomRight);
    // A second call with the same rectangle restores the pixels.
    void InvertRect(const RECT* rect) { ::InvertRect(m_hDC, rect); }
    BOOL PatBlt(int x, int y, int width, int height, DWORD operation) {
        return ::PatBlt(m_hDC, x, y, width, height, operation);
    }
    BOOL FillRgn(CRgn* region, CBrush* brush) { return ::FillRgn(m_hDC, *region, *brush); }
    BOOL FrameRgn(CRgn* region, CBrush* brush, int width, int height) {
        return ::FrameRgn(m_hDC, *region, *brush, width, height);
    }
    BOOL InvertRgn(CRgn* region) { return ::InvertRgn(m_hDC, *region); }
    // The mode decides what mesh points to: GRADIENT_RECT for the two rectangle modes,
    // GRADIENT_TRIANGLE for the triangle mode.
    BOOL GradientFill(TRIVERTEX* vertices, ULONG vertexCount, void* mesh, ULONG meshCount, DWORD mode) {
        return ::GradientFill(m_hDC, vertices, vertexCount, mesh, meshCount, mode);
    }
    // Drawn by XOR, so a second call with the same rectangle removes it.
    void DrawFocusRect(const RECT* rect) { ::DrawFocusRect(m_hDC, rect); }
    // With BF_ADJUST in the flags, the rectangle is shrunk to the area inside the edge, which is
    // why it is not const.
    BOOL DrawEdge(RECT* rect, UINT edge, UINT flags) { return ::DrawEdge(m_hDC, rect, edge, flags); }
    BOOL DrawFrameControl(RECT* rect, UINT kind, UINT state) { return ::DrawFrameControl(m_hDC, rect, kind, state); }
    /// An inverting frame of a drag; the former one is taken away first.
    void DrawDragRect(const RECT* rect, SIZE size, const RECT* lastRect, SIZE lastSize, CBrush* brush = nullptr,
                      CBrush* lastBrush = nullptr);
    /// The 8 x 8 pattern of every second pixel.
    static CBrush* GetHalftoneBrush();

    // ---- pictures ----

    BOOL BitBlt(int x, int y, int width, int height, CDC* source, int sourceX, int sourceY, DWORD operation) {
        // Null is for operations that read no source, such as BLACKNESS. The stretching and
        // blending calls below always need a source.
        return ::BitBlt(m_hDC, x, y, width, height, source ? source->m_hDC : nullptr, sourceX, sourceY, operation);
    }
    BOOL StretchBlt(int x, int y, int width, int height, CDC* source, int sourceX, int sourceY, int sourceWidth,
                    int sourceHeight, DWORD operation) {
        return ::StretchBlt(m_hDC, x, y, width, height, source->m_hDC, sourceX, sourceY, sourceWidth, sourceHeight,
                            operation);
    }
    BOOL TransparentBlt(int x, int y, int width, int height, CDC* source, int sourceX, int sourceY, int sourceWidth,
                        int sourceHeight, COLORREF transparent) {
        return ::TransparentBlt(m_hDC, x, y, width, height, source->m_hDC, sourceX, sourceY, sourceWidth, sourceHeight,
                                transparent);
    }
    BOOL AlphaBlend(int x, int y, int width, int height, CDC* source, int sourceX, int sourceY, int sourceWidth,
                    int sourceHeight, BLENDFUNCTION blend) {
        // With AC_SRC_ALPHA the colours of the source must already be multiplied by their alpha.
        return ::AlphaBlend(m_hDC, x, y, width, height, source->m_hDC, sourceX, sourceY, sourceWidth, sourceHeight,
                            blend);
    }
    BOOL DrawIcon(int x, int y, HICON icon) { return ::DrawIcon(m_hDC, x, y, icon); }
    BOOL DrawIcon(POINT point, HICON icon) { return ::DrawIcon(m_hDC, point.x, point.y, icon); }
    BOOL DrawState(POINT point, SIZE size, HBITMAP bitmap, UINT flags, HBRUSH brush = nullptr);
    BOOL DrawState(POINT point, SIZE size, HICON icon, UINT flags, HBRUSH brush = nullptr);
    // A length of 0 makes the system count a null-terminated text, and a size of 0 makes it
    // measure the picture or text itself.
    BOOL DrawState(POINT point, SIZE size, LPCTSTR text, UINT flags, BOOL prefix = TRUE, int length = 0,
                   HBRUSH brush = nullptr);

    // ---- text ----

    virtual BOOL TextOut(int x, int y, LPCTSTR text, int length) { return ::TextOut(m_hDC, x, y, text, length); }
    // Passes through the virtual overload, so a derived class that overrides it sees these calls
    // too.
    BOOL TextOut(int x, int y, const CString& text) { return TextOut(x, y, text.GetString(), text.GetLength()); }
    virtual BOOL ExtTextOut(int x, int y, UINT options, const RECT* rect, LPCTSTR text, UINT length,
                            const int* advances) {
        return ::ExtTextOut(m_hDC, x, y, options, rect, text, length, advances);
    }
    BOOL ExtTextOut(int x, int y, UINT options, const RECT* rect, const CString& text, const int* advances) {
        return ExtTextOut(x, y, options, rect, text.GetString(), static_cast<UINT>(text.GetLength()), advances);
    }
    // A length of -1 means null-terminated text. With DT_CALCRECT nothing is drawn and the
    // rectangle is changed to fit the text.
    virtual int DrawText(LPCTSTR text, int length, RECT* rect, UINT format) {
        return ::DrawText(m_hDC, text, length, rect, format);
    }
    int DrawText(const CString& text, RECT* rect, UINT format) {
        return DrawText(text.GetString(), text.GetLength(), rect, format);
    }
    CSize GetTextExtent(LPCTSTR text, int length) const;
    CSize GetTextExtent(const CString& text) const { return GetTextExtent(text.GetString(), text.GetLength()); }
    // Measures with the font of m_hAttribDC, as GetTextExtent does. Exchange selects fonts into
    // both handles, so the measures fit what m_hDC draws.
    BOOL GetTextMetrics(TEXTMETRIC* metrics) const { return ::GetTextMetrics(m_hAttribDC, metrics); }

    // ---- printing; above 0: it worked. GetLastPrintError() says why not. ----

    int StartDoc(const DOCINFO* document);
    // Names only the document and no output file. Each page then needs StartPage and EndPage, and
    // the job ends with EndDoc, or with AbortDoc to drop it.
    int StartDoc(LPCTSTR name);
    int StartPage();
    int EndPage();
    int EndDoc();
    int AbortDoc();

    // The destructor deletes this handle if it is still set, so clear it through Detach when
    // somebody else owns it.
    HDC m_hDC = nullptr;
    HDC m_hAttribDC = nullptr;
    // StartDoc and EndDoc do not touch this; it stays as the code that prints sets it.
    BOOL m_bPrinting = FALSE;

private:
    HGDIOBJ Exchange(HGDIOBJ object);
    HGDIOBJ Current(UINT kind) const { return ::GetCurrentObject(m_hAttribDC, kind); }
    // Exchanges the handle and looks up the object of the former one. The cast gives null if that
    // object is not of the wanted class.
    template <class Kind>
    Kind* Select(HGDIOBJ object) {
        return dynamic_cast<Kind*>(CGdiObject::FromHandle(Exchange(object)));
    }
};

class CWnd;

/// Draws in a window's client area; a null window stands for the screen.
class CClientDC : public CDC {
    DECLARE_DYNAMIC(CClientDC)

public:
    // Keeps only the window's handle, not the pointer, so the CWnd object itself is not needed
    // again to release the context.
    explicit CClientDC(CWnd* window);
    ~CClientDC() override;

protected:
    // ReleaseDC needs the same handle that GetDC was given, and null if it was the screen.
    HWND m_hWnd;
};

/// Draws in a whole window, with its frame.
class CWindowDC : public CDC {
    DECLARE_DYNAMIC(CWindowDC)

public:
    // The origin is the upper left corner of the window, not of its client area. A null window
    // gives the screen here too.
    explicit CWindowDC(CWnd* window);
    ~CWindowDC() override;

protected:
    HWND m_hWnd;
};
