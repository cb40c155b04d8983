/*
 * Scrolls a window's client area by moving pixels that are already on the surface, so that less
 * needs painting anew. The pixels move first, then the children if asked; after that the uncovered
 * region is reported and, with SW_INVALIDATE, marked for painting.
 */
#include "platform/base/Geometry.h"
#include "platform/graphics/DeviceContext.h"
#include "platform/graphics/gdi/GdiTypes.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/painting/Paint.h"
#include "platform/windows/painting/PaintState.h"
#include "platform/windows/tree/Placement.h"

namespace windows {

using graphics::Region;

namespace {

Region Shifted(Region region, int dx, int dy) {
    region.Offset(dx, dy);
    return region;
}

void MoveChildren(const Window& window, int dx, int dy) {
    HDWP batch = BeginDeferWindowPos(0);
    for (const Window* child = window.firstChild; child; child = child->next) {
        // No redraw here, since MovePixels has already moved the children's pixels along with the
        // rest.
        DeferWindowPos(batch, child->handle, nullptr, child->rect.left + dx, child->rect.top + dy, 0, 0,
                       SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_NOREDRAW);
    }
    EndDeferWindowPos(batch);
}

/// Answers the uncovered part. All in pixels of the client area. What was invalid stays so at its new place.
Region MovePixels(Window& window, const Region& area, int dx, int dy, bool withChildren) {
    const CPoint corner = CPoint(SurfaceOrigin(window)) + ClientPlaceOf(window).TopLeft();
    Region visible = VisibleRegion(window, {.clipChildren = !withChildren}) & Shifted(area, corner.x, corner.y);
    // A pixel is kept only if both its old and its new place are visible. With visible columns 0
    // to 99 and dx = 10, columns 10 to 99 are kept, copied from 0 to 89, and 0 to 9 are uncovered.
    const Region kept = Shifted(visible, dx, dy) & visible;
    if (!kept.IsEmpty()) {
        RootOf(window)->top->surface->Move(Shifted(kept, -dx, -dy), dx, dy);
    }
    const Region stale = window.update & area;
    window.update -= area;
    window.update |= Shifted(stale, dx, dy) & area;
    return Shifted(visible -= kept, -corner.x, -corner.y);
}

}  // namespace

}  // namespace windows

using namespace windows;

int ScrollWindowEx(HWND handle, int dx, int dy, const RECT* rect, const RECT* clip, HRGN uncoveredRegion,
                   RECT* uncoveredBox, UINT flags) {
    Window* window = Find(handle);
    if (!window) {
        return ERROR;
    }
    CRect area(0, 0, window->ClientWidth(), window->ClientHeight());
    if (rect) {
        area &= *rect;
    }
    if (clip) {
        area &= *clip;
    }
    // Hidden before the pixels move, or its image would be copied along with them.
    HideCaret(handle);
    const bool withChildren = (flags & SW_SCROLLCHILDREN) != 0;
    // In a mirrored window x grows leftwards, so dx changes sign for the pixels; the children's
    // positions take it unchanged.
    const Region uncovered =
        MovePixels(*window, InClient(*window, Region(area)), window->IsMirrored() ? -dx : dx, dy, withChildren);
    const Region told = InClient(*window, uncovered);
    if (withChildren) {
        MoveChildren(*window, dx, dy);
    }
    if (uncoveredRegion) {
        graphics::ReplaceRegion(uncoveredRegion, told);
    }
    if (uncoveredBox) {
        *uncoveredBox = told.Bounds();
    }
    // Moving children can run handlers that destroy this window, so the handle is looked up again.
    if ((flags & SW_INVALIDATE) && (window = Find(handle))) {
        const CRect client = ClientPlaceOf(*window);
        MarkArea(*window, Shifted(uncovered, client.left, client.top),
                 RDW_INVALIDATE | ((flags & SW_ERASE) ? RDW_ERASE : 0) | (withChildren ? RDW_ALLCHILDREN : 0));
    }
    ShowCaret(handle);
    return uncovered.IsEmpty() ? NULLREGION : uncovered.IsRect() ? SIMPLEREGION : COMPLEXREGION;
}

BOOL ScrollWindow(HWND window, int dx, int dy, const RECT* rect, const RECT* clip) {
    // Without a rectangle to scroll, the children move too.
    return ScrollWindowEx(window, dx, dy, rect, clip, nullptr, nullptr,
                          SW_INVALIDATE | SW_ERASE | (rect ? 0 : SW_SCROLLCHILDREN)) != ERROR;
}
