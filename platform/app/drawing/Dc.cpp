/*
 * Keeps the map from handles to context objects, selects objects, converts sizes, draws drag
 * frames and lends out the contexts of windows. Attach enters a handle into the map and Detach
 * takes it out. The window contexts detach in their own destructors, since the base destructor,
 * which runs later, deletes any handle still left.
 */
#include "platform/app/drawing/Dc.h"

#include "platform/app/core/ObjectMap.h"
#include "platform/app/core/Wnd.h"
#include "platform/app/drawing/PaintDc.h"
#include "platform/graphics/printing/Printing.h"

IMPLEMENT_DYNAMIC(CDC, CObject)
IMPLEMENT_DYNAMIC(CClientDC, CDC)
IMPLEMENT_DYNAMIC(CWindowDC, CDC)
IMPLEMENT_DYNAMIC(CPaintDC, CDC)

namespace {

// The map is made on first use and not deleted, so contexts destroyed while the program ends can
// still use it.
ObjectMap<CDC, HDC>& Contexts() {
    static auto* const contexts = new ObjectMap<CDC, HDC>;
    return *contexts;
}

HWND HandleOf(const CWnd* window) {
    return window ? window->m_hWnd : nullptr;
}

}  // namespace

// Detach runs first, as the argument, so the handle has left the map before the system frees it
// and can give its value to a new context.
CDC::~CDC() {
    if (m_hDC) {
        ::DeleteDC(Detach());
    }
}

CDC* CDC::FromHandle(HDC handle) {
    return Contexts().Find(handle, [](HDC wanted) {
        // The handles are set directly because Attach would enter this wrapper as the permanent
        // object of a handle that it does not own.
        auto context = std::make_unique<CDC>();
        context->m_hDC = context->m_hAttribDC = wanted;
        return context;
    });
}

void CDC::DeleteTempMap() {
    // A wrapper destroyed with its handle still set would delete somebody else's context, so both
    // handles are cleared.
    Contexts().DeleteTemporary([](CDC& context) { context.m_hDC = context.m_hAttribDC = nullptr; }, ::GetObjectType);
}

// An earlier handle is neither deleted nor unmapped, so detach or delete it first. Null changes
// nothing and answers FALSE.
BOOL CDC::Attach(HDC handle) {
    if (!handle) {
        return FALSE;
    }
    m_hDC = handle;
    SetAttribDC(handle);
    Contexts().SetPermanent(handle, this);
    return TRUE;
}

HDC CDC::Detach() {
    const HDC handle = m_hDC;
    // A temporary wrapper is not the permanent object of its handle, so detaching it leaves the
    // owner's entry alone.
    if (handle && Contexts().FindPermanent(handle) == this) {
        Contexts().RemovePermanent(handle);
    }
    ReleaseAttribDC();
    m_hDC = nullptr;
    return handle;
}

BOOL CDC::DeleteDC() {
    return m_hDC && ::DeleteDC(Detach());
}

HGDIOBJ CDC::Exchange(HGDIOBJ object) {
    HGDIOBJ former = nullptr;
    // With one shared handle this is skipped, because a second selection would answer the object
    // just selected instead of the former one.
    if (m_hDC != m_hAttribDC) {
        former = ::SelectObject(m_hDC, object);
    }
    return m_hAttribDC ? ::SelectObject(m_hAttribDC, object) : former;
}

// ---- attributes and coordinates ----

CPoint CDC::SetBrushOrg(int x, int y) {
    CPoint former;
    ::SetBrushOrgEx(m_hDC, x, y, &former);
    return former;
}

CPoint CDC::SetViewportOrg(int x, int y) {
    CPoint former;
    ::SetViewportOrgEx(m_hDC, x, y, &former);
    return former;
}

CPoint CDC::GetViewportOrg() const {
    CPoint origin;
    ::GetViewportOrgEx(m_hAttribDC, &origin);
    return origin;
}

CPoint CDC::OffsetViewportOrg(int x, int y) {
    CPoint former;
    ::OffsetViewportOrgEx(m_hDC, x, y, &former);
    return former;
}

CPoint CDC::SetWindowOrg(int x, int y) {
    CPoint former;
    ::SetWindowOrgEx(m_hDC, x, y, &former);
    return former;
}

CPoint CDC::GetWindowOrg() const {
    CPoint origin;
    ::GetWindowOrgEx(m_hAttribDC, &origin);
    return origin;
}

CPoint CDC::OffsetWindowOrg(int x, int y) {
    CPoint former;
    ::OffsetWindowOrgEx(m_hDC, x, y, &former);
    return former;
}

CSize CDC::SetViewportExt(int width, int height) {
    CSize former;
    ::SetViewportExtEx(m_hDC, width, height, &former);
    return former;
}

CSize CDC::GetViewportExt() const {
    CSize extent;
    ::GetViewportExtEx(m_hAttribDC, &extent);
    return extent;
}

CSize CDC::SetWindowExt(int width, int height) {
    CSize former;
    ::SetWindowExtEx(m_hDC, width, height, &former);
    return former;
}

CSize CDC::GetWindowExt() const {
    CSize extent;
    ::GetWindowExtEx(m_hAttribDC, &extent);
    return extent;
}

// Converting two points and subtracting cancels the origins: with the viewport origin at (100, 50)
// and a scale of 1, 30 x 20 gives (100, 50) and (130, 70), so 30 x 20 again. A flipped axis gives
// a negative extent.
void CDC::LPtoDP(SIZE* size) const {
    POINT corners[] = {{0, 0}, {size->cx, size->cy}};
    LPtoDP(corners, 2);
    *size = {corners[1].x - corners[0].x, corners[1].y - corners[0].y};
}

void CDC::DPtoLP(SIZE* size) const {
    POINT corners[] = {{0, 0}, {size->cx, size->cy}};
    DPtoLP(corners, 2);
    *size = {corners[1].x - corners[0].x, corners[1].y - corners[0].y};
}

// ---- drawing ----

CPoint CDC::MoveTo(int x, int y) {
    CPoint former;
    ::MoveToEx(m_hDC, x, y, &former);
    return former;
}

CPoint CDC::GetCurrentPosition() const {
    CPoint position;
    ::GetCurrentPositionEx(m_hAttribDC, &position);
    return position;
}

void CDC::FillSolidRect(const RECT* rect, COLORREF color) {
    ::SetBkColor(m_hDC, color);
    ::ExtTextOut(m_hDC, 0, 0, ETO_OPAQUE, rect, nullptr, 0, nullptr);
}

void CDC::FillSolidRect(int x, int y, int width, int height, COLORREF color) {
    const RECT rect = {x, y, x + width, y + height};
    FillSolidRect(&rect, color);
}

void CDC::Draw3dRect(const RECT* rect, COLORREF topLeft, COLORREF bottomRight) {
    Draw3dRect(rect->left, rect->top, rect->right - rect->left, rect->bottom - rect->top, topLeft, bottomRight);
}

// The lower right colour gets both shared corners. For 10 x 5 at (0, 0), the top line covers x 0
// to 8 and the left one y 0 to 3; the negative sizes reach back from the far edges, to column 9
// and row 4.
void CDC::Draw3dRect(int x, int y, int width, int height, COLORREF topLeft, COLORREF bottomRight) {
    FillSolidRect(x, y, width - 1, 1, topLeft);
    FillSolidRect(x, y, 1, height - 1, topLeft);
    FillSolidRect(x + width, y, -1, height, bottomRight);
    FillSolidRect(x, y + height, width, -1, bottomRight);
}

namespace {

/// The frame of `size` inside `rect`, as a region.
void MakeFrame(CRgn& frame, const RECT& rect, SIZE size) {
    CRect inner(rect);
    inner.InflateRect(-size.cx, -size.cy);
    // If the frame is thicker than half the rectangle, the inner one is inside out and this makes
    // it empty, so the frame fills it all: 30 x 30 in 100 x 50 leaves no hole.
    inner.IntersectRect(&inner, &rect);
    CRgn hole;
    hole.CreateRectRgnIndirect(&inner);
    frame.CreateRectRgnIndirect(&rect);
    frame.CombineRgn(&frame, &hole, RGN_XOR);
}

// PATINVERT combines by XOR, so a second call with the same frame and brush restores the pixels.
// The clip region limits the painting to the frame, and afterwards the context has no clip region,
// even if it had one before.
void InvertFrame(CDC& dc, CRgn& frame, CBrush* brush) {
    dc.SelectClipRgn(&frame);
    CRect box;
    dc.GetClipBox(&box);
    CBrush* const former = dc.SelectObject(brush);
    dc.PatBlt(box.left, box.top, box.Width(), box.Height(), PATINVERT);
    dc.SelectObject(former);
    dc.SelectClipRgn(nullptr);
}

}  // namespace

void CDC::DrawDragRect(const RECT* rect, SIZE size, const RECT* lastRect, SIZE lastSize, CBrush* brush,
                       CBrush* lastBrush) {
    brush = brush ? brush : GetHalftoneBrush();
    lastBrush = lastBrush ? lastBrush : brush;

    CRgn frame;
    MakeFrame(frame, *rect, size);
    if (!lastRect) {
        InvertFrame(*this, frame, brush);
        return;
    }
    CRgn lastFrame;
    MakeFrame(lastFrame, *lastRect, lastSize);
    // Different brushes cannot share one pass: the old frame must be inverted with the brush that
    // drew it, then the new one with its own.
    if (brush != lastBrush) {
        InvertFrame(*this, lastFrame, lastBrush);
        InvertFrame(*this, frame, brush);
        return;
    }
    // Only what differs, so that the frame does not flicker where it stays.
    frame.CombineRgn(&frame, &lastFrame, RGN_XOR);
    InvertFrame(*this, frame, brush);
}

CBrush* CDC::GetHalftoneBrush() {
    static CBrush* const brush = [] {
        // The rows are words because CreateBitmap wants each line padded to 16 bits. Alternating
        // the two values shifts every other row by one pixel, which makes the checkerboard.
        WORD rows[8];
        for (int row = 0; row < 8; ++row) {
            rows[row] = row % 2 ? 0xAA : 0x55;
        }
        CBitmap pattern;
        pattern.CreateBitmap(8, 8, 1, 1, rows);
        // The brush keeps its own copy of the pattern, so the bitmap may go. The brush is shared
        // by all callers and must not be deleted.
        return new CBrush(&pattern);
    }();
    return brush;
}

BOOL CDC::DrawState(POINT point, SIZE size, HBITMAP bitmap, UINT flags, HBRUSH brush) {
    return ::DrawState(m_hDC, brush, nullptr, reinterpret_cast<LPARAM>(bitmap), 0, point.x, point.y, size.cx, size.cy,
                       flags | DST_BITMAP);
}

BOOL CDC::DrawState(POINT point, SIZE size, HICON icon, UINT flags, HBRUSH brush) {
    return ::DrawState(m_hDC, brush, nullptr, reinterpret_cast<LPARAM>(icon), 0, point.x, point.y, size.cx, size.cy,
                       flags | DST_ICON);
}

BOOL CDC::DrawState(POINT point, SIZE size, LPCTSTR text, UINT flags, BOOL prefix, int length, HBRUSH brush) {
    return ::DrawState(m_hDC, brush, nullptr, reinterpret_cast<LPARAM>(text), static_cast<WPARAM>(length), point.x,
                       point.y, size.cx, size.cy, flags | (prefix ? DST_PREFIXTEXT : DST_TEXT));
}

CSize CDC::GetTextExtent(LPCTSTR text, int length) const {
    CSize size;
    ::GetTextExtentPoint32(m_hAttribDC, text, length, &size);
    return size;
}

// ---- printing ----

int CDC::StartDoc(const DOCINFO* document) {
    return ::StartDoc(m_hDC, document);
}

int CDC::StartDoc(LPCTSTR name) {
    const DOCINFO document{sizeof document, name, nullptr};
    return StartDoc(&document);
}

int CDC::StartPage() {
    return ::StartPage(m_hDC);
}

int CDC::EndPage() {
    return ::EndPage(m_hDC);
}

int CDC::EndDoc() {
    return ::EndDoc(m_hDC);
}

int CDC::AbortDoc() {
    return ::AbortDoc(m_hDC);
}

// ---- contexts of windows ----

CClientDC::CClientDC(CWnd* window) : m_hWnd(HandleOf(window)) {
    Attach(::GetDC(m_hWnd));
}

CClientDC::~CClientDC() {
    ::ReleaseDC(m_hWnd, Detach());
}

CWindowDC::CWindowDC(CWnd* window) : m_hWnd(HandleOf(window)) {
    Attach(::GetWindowDC(m_hWnd));
}

CWindowDC::~CWindowDC() {
    ::ReleaseDC(m_hWnd, Detach());
}

CPaintDC::CPaintDC(CWnd* window) : m_hWnd(window->m_hWnd) {
    Attach(::BeginPaint(m_hWnd, &m_ps));
}

CPaintDC::~CPaintDC() {
    // BeginPaint's context is ended, not deleted. Detaching leaves nothing for the base
    // destructor, and EndPaint finds the handle in m_ps.
    Detach();
    ::EndPaint(m_hWnd, &m_ps);
}
