/*
 * Keeps track of what each window still has to paint, and sends the messages that get it painted.
 * RedrawWindow passes an area through MarkArea and MarkChildren down the tree, where it gathers in
 * `update` and the frame and erase flags; `paintBelow` in the ancestors then leads FindUnpainted
 * and PaintNow to the windows concerned. VisibleRegion works out what shows of a window, in
 * positions on the surface of its top-level window. For moves, Look records this before the change
 * and MovedWindows::Add compares it afterwards, shifts the pixels that can be kept and invalidates
 * the rest.
 */
#include "platform/windows/painting/PaintState.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "platform/base/Geometry.h"
#include "platform/graphics/DeviceContext.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/display/DisplayLink.h"
#include "platform/windows/frames/NonClientArea.h"
#include "platform/windows/painting/Contexts.h"
#include "platform/windows/painting/Paint.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/Placement.h"

namespace windows {

using graphics::Region;

namespace {

/// The window as it covers others: its rectangle or its shape.
Region Outline(const Window& window, POINT corner) {
    const CRect whole(corner, CSize(window.Width(), window.Height()));
    if (!window.shaped) {
        return Region(whole);
    }
    // The shape counts from the window's corner, and whatever reaches beyond the window's
    // rectangle is cut off.
    Region outline = ShapeOf(window);
    outline.Offset(corner.x, corner.y);
    return outline &= Region(whole);
}

/// What the window covers and those behind it in the list do, `next` being its direction.
void SubtractWindows(Region& region, const Window* window, Window* Window::*next, POINT parentClient) {
    // Plain rectangles are gathered and subtracted in one go at the end; shaped windows are taken
    // off one by one.
    std::vector<RECT> covered;
    for (; window && !region.IsEmpty(); window = window->*next) {
        if (!(window->style & WS_VISIBLE) || (window->exStyle & WS_EX_TRANSPARENT)) {
            continue;
        }
        const CRect place = PlaceOf(*window) + parentClient;
        if (!region.Intersects(place)) {
            continue;
        }
        if (window->shaped) {
            region -= Outline(*window, place.TopLeft());
        } else {
            covered.push_back(place);
        }
    }
    if (!covered.empty()) {
        region -= Region::UnionOf(std::move(covered));
    }
}

/// Neither the window nor one that it lies in paints over siblings in front.
bool SparesSiblings(const Window& window) {
    // `previous` leads to the front, so a window without one has no sibling to spare. The question
    // then passes on to its parent, up to the top-level window.
    return window.IsTopLevel() || !window.parent ||
           (((window.style & WS_CLIPSIBLINGS) || !window.previous) && SparesSiblings(*window.parent));
}

/// The part of what shows of a window that it doesn't share with siblings in front. It asks each of these.
Region InFront(const Window& window, const Region& visible) {
    return visible.IsEmpty() || SparesSiblings(window)
               ? visible
               : VisibleRegion(window, {.wholeWindow = true, .onlyInFront = true});
}

CPoint ClientCorner(const Window& window, POINT corner) {
    return CPoint(corner) + ClientPlaceOf(window).TopLeft();
}

void NotePaintBelow(Window& window) {
    // Stops at the first ancestor that already has the mark, relying on those above it to have it
    // too.
    for (Window* step = window.parent; step && !step->paintBelow; step = step->parent) {
        step->paintBelow = true;
    }
}

void MarkClient(Window& window, const Region& client, UINT flags) {
    if (flags & RDW_INVALIDATE) {
        window.update |= client;
        // Once asked for, erasing stays due even if later calls invalidate without it.
        window.eraseNeeded |= (flags & RDW_ERASE) && !client.IsEmpty();
    } else if (flags & RDW_VALIDATE) {
        window.update -= client;
        // With 0 to 100 invalid, validating 0 to 50 leaves the erasing due for the rest;
        // validating 0 to 100 ends it.
        if ((flags & RDW_NOERASE) || window.update.IsEmpty()) {
            window.eraseNeeded = false;
        }
    }
}

}  // namespace

POINT SurfaceOrigin(const Window& window) {
    // Adds up places on the way to the top-level window. A child at 10, 20 in a client area that
    // starts at 4, 23 gives 14, 43, from which the corner of the desktop frame is then taken: if
    // that is -8, -8, the result is 22, 51.
    CPoint origin;
    const Window* step = &window;
    while (!step->IsTopLevel() && step->parent) {
        origin += PlaceOf(*step).TopLeft();
        origin += ClientPlaceOf(*step->parent).TopLeft();
        step = step->parent;
    }
    const RECT desktopFrame = DesktopFrameOf(*step);
    return {origin.x - desktopFrame.left, origin.y - desktopFrame.top};
}

Region VisibleRegion(const Window& window, const VisibilityOptions& options) {
    if (!IsShown(window) || (window.updateLocked && !options.despiteLock)) {
        return {};
    }
    CPoint corner = SurfaceOrigin(window);
    // From here on the region can only shrink, so each step may stop as soon as it is empty.
    Region region = Outline(window, corner);
    if (!options.wholeWindow) {
        region &= Region(ClientPlaceOf(window) + corner);
    }
    if (options.clipChildren) {
        SubtractWindows(region, window.firstChild, &Window::next, ClientCorner(window, corner));
    }
    for (const Window* step = &window; !step->IsTopLevel() && !region.IsEmpty(); step = step->parent) {
        const Window* parent = step->parent;
        if (!parent || (parent->updateLocked && !options.despiteLock)) {
            return {};
        }
        // Goes one level up by subtraction. A corner at 114, 73 and a place of 10, 20 put the
        // parent's client area at 104, 53; if that starts at 4, 23 inside the parent, the parent's
        // corner is 100, 30.
        const CPoint parentClient(corner - PlaceOf(*step).TopLeft());
        const CRect client = ClientPlaceOf(*parent);
        corner = CPoint(parentClient - client.TopLeft());
        region &= Region(client + corner);
        if (parent->shaped) {
            region &= Outline(*parent, corner);
        }
        // The window itself leaves out siblings in front if it has the style and the caller asks
        // for it; for an ancestor the style is enough. `onlyInFront` takes them off at every
        // level, whatever the styles.
        if (options.onlyInFront || ((step->style & WS_CLIPSIBLINGS) && (step != &window || options.clipSiblings))) {
            SubtractWindows(region, step->previous, &Window::previous, parentClient);
        }
    }
    const Window* root = RootOf(const_cast<Window&>(window));
    if (!root->top || !root->top->surface || root->top->pictured) {
        return {};
    }
    return region &= Region(root->top->surface->Bounds());
}

// Regions and corner are positions on the surface, while the client rectangle counts from the
// window's corner. It has to be taken before the window changes, as nothing of the old state can
// be worked out later.
Exposure Look(const Window& window) {
    const Region visible = VisibleRegion(window, {.wholeWindow = true});
    return {visible,
            InFront(window, visible),
            SurfaceOrigin(window),
            ClientPlaceOf(window),
            {window.Width(), window.Height()}};
}

void MovedWindows::NoteUncovered(Window& window, const Region& before, const Region& after) {
    // The area is gathered for one parent at a time, because MarkUncovered converts it with that
    // parent's corner.
    if (parent_ != window.parent) {
        MarkUncovered();
        parent_ = window.parent;
    }
    if ((window.style & WS_CLIPSIBLINGS) && !(window.exStyle & WS_EX_TRANSPARENT)) {
        // What this window covers now needs no painting by the parent, even if another window
        // uncovered it. If one leaves 0 to 100 and this one arrives at 50 to 150, 0 to 50 remains
        // of that.
        uncovered_ |= before;
        uncovered_ -= after;
    } else {
        // It paints over its neighbours, or they shine through: they need painting, too.
        uncovered_ |= before - after;
    }
}

void MovedWindows::MarkUncovered() {
    if (uncovered_.IsEmpty()) {
        return;
    }
    // MarkArea counts from the window's corner, the gathered region from that of the surface.
    const POINT corner = SurfaceOrigin(*parent_);
    uncovered_.Offset(-corner.x, -corner.y);
    MarkArea(*parent_, std::exchange(uncovered_, {}), RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN);
}

void MovedWindows::Add(Window& window, const Exposure& before, UINT positionFlags) {
    const Region visible = VisibleRegion(window, {.wholeWindow = true});
    // Where another one has just left, the window's own pixels are missing.
    const Region painted = before.inFront - uncovered_;
    if (window.parent && !window.IsTopLevel()) {
        NoteUncovered(window, before.visible, visible);
    }
    // Checked only after the uncovered part is noted: a window that has just been hidden has
    // nothing to paint, but its parent does.
    if (visible.IsEmpty()) {
        return;
    }

    const CPoint corner = SurfaceOrigin(window);
    const CRect client = ClientPlaceOf(window);
    const CSize oldClient = CRect(before.client).Size();
    const CSize newClient = client.Size();
    const bool sameSize = CSize(before.size) == CSize(window.Width(), window.Height()) && client == before.client;
    const UINT classStyle = window.kind->values.style;
    // Old pixels are of no use if the caller says so, if a mirrored window changed its size, or if
    // the class wants a full repaint for a new width or height.
    const bool repaintAll = (positionFlags & SWP_NOCOPYBITS) || (window.IsMirrored() && !sameSize) ||
                            ((classStyle & CS_HREDRAW) && oldClient.cx != newClient.cx) ||
                            ((classStyle & CS_VREDRAW) && oldClient.cy != newClient.cy);
    // The frame's pixels can move along only if size and client area are unchanged. Otherwise just
    // the client area is kept, and the frame is painted anew.
    const bool keepsFrame = sameSize && !(positionFlags & SWP_FRAMECHANGED);
    Region kept;
    if (!repaintAll && !painted.IsEmpty()) {
        // Measured between the client corners, not the window corners. If the window stays in
        // place but its client area starts at 8 instead of 4, the contents still move by 4.
        const CPoint from = CPoint(before.corner) + CRect(before.client).TopLeft();
        const CSize shift = corner + client.TopLeft() - from;
        kept = painted;
        if (!keepsFrame) {
            kept &= Region(CRect(before.client) + CPoint(before.corner));
        }
        kept.Offset(shift.cx, shift.cy);
        // Pixels must have been the window's own before and must land where it is not shared with
        // siblings now.
        kept &= InFront(window, visible);
        if (!keepsFrame) {
            kept &= Region(client + corner);
        }
        if ((shift.cx || shift.cy) && !kept.IsEmpty()) {
            // Shifted back, so that only pixels with a visible destination are moved. The root has
            // a surface here, or `visible` would have been empty.
            Region source = kept;
            source.Offset(-shift.cx, -shift.cy);
            RootOf(window)->top->surface->Move(source, shift.cx, shift.cy);
        }
    }
    // If 0 to 200 is visible and 0 to 150 could be kept, 150 to 200 is left to paint.
    Region fresh = visible - kept;
    fresh.Offset(-corner.x, -corner.y);
    MarkArea(window, fresh, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN);
}

void MarkChildren(Window& window, const Region& client, UINT flags) {
    // From the front to the back: what lies under others, as most documents of a frame do, has nothing to paint there.
    Region uncovered = client;
    std::vector<RECT> covering;  // places of children that are still to be taken from `uncovered`
    for (Window* child = client.IsEmpty() ? nullptr : window.firstChild; child; child = child->next) {
        const CRect place = PlaceOf(*child);
        if (!(child->style & WS_VISIBLE) || !client.Intersects(place)) {
            continue;
        }
        const bool isClipped = (child->style & WS_CLIPSIBLINGS) != 0;
        // The subtraction waits until a child needs its result, so that several places go in one
        // union.
        if (isClipped && !covering.empty()) {
            uncovered -= Region::UnionOf(std::exchange(covering, {}));
        }
        // A child that doesn't clip its siblings paints over them and gets its full share. Of two
        // clipping ones at 0 to 100 and, behind it, 50 to 150, the second is marked from 100 to
        // 150, which is 50 to 100 from its own corner.
        Region part = (isClipped ? uncovered : client) & Region(place);
        part.Offset(-place.left, -place.top);
        MarkArea(*child, part, flags | RDW_FRAME);
        // Shaped and transparent children let something through, so those behind them must still
        // be marked.
        if (!child->shaped && !(child->exStyle & WS_EX_TRANSPARENT)) {
            covering.push_back(place);
        }
    }
}

// `area` counts from the window's corner, frame included; children and the `update` region get it
// counted from the client corner.
void MarkArea(Window& window, const Region& area, UINT flags) {
    const bool pictured = window.top && window.top->pictured;  // its look is given, never painted
    if (area.IsEmpty() || !(window.style & WS_VISIBLE) || window.redrawOff || pictured) {
        return;
    }
    const CRect client = ClientPlaceOf(window);
    Region inside = area & Region(client);
    // Anything outside the client area belongs to the frame, which is marked as a whole. It counts
    // as valid again only with RDW_VALIDATE and RDW_NOFRAME together.
    if (!(area - inside).IsEmpty()) {
        if (flags & RDW_FRAME) {
            window.frameInvalid = true;
        } else if ((flags & RDW_VALIDATE) && (flags & RDW_NOFRAME)) {
            window.frameInvalid = false;
        }
    }
    inside.Offset(-client.left, -client.top);
    // A window without WS_CLIPCHILDREN paints over its children, so they go along unless
    // RDW_NOCHILDREN forbids it.
    const bool withChildren =
        !(flags & RDW_NOCHILDREN) && ((flags & RDW_ALLCHILDREN) || !(window.style & WS_CLIPCHILDREN));
    if (withChildren) {
        MarkChildren(window, inside, flags);
    }
    MarkClient(window, inside, flags);
    if (window.NeedsPaint()) {
        NotePaintBelow(window);
    }
}

namespace {

bool IsLocked(const Window& window) {
    return window.updateLocked || (window.parent && IsLocked(*window.parent));
}

/// Clears `paintBelow` where the search finds nothing, so that it stays cheap.
Window* SearchUnpainted(Window& window) {
    if (!(window.style & WS_VISIBLE) || window.redrawOff || window.updateLocked) {
        return nullptr;
    }
    // The desktop, which has no parent, is never answered itself.
    if (window.parent && window.NeedsPaint()) {
        return &window;
    }
    if (!window.paintBelow) {
        return nullptr;
    }
    for (Window* child = window.firstChild; child; child = child->next) {
        if (Window* found = SearchUnpainted(*child)) {
            return found;
        }
    }
    // Reached only after no child had anything to offer; NotePaintBelow sets the mark again when
    // something becomes due.
    window.paintBelow = false;
    return nullptr;
}

}  // namespace

HWND FindUnpainted(HWND within) {
    // Looked up anew in each round, since the frame message sent below may destroy windows, even
    // `within` itself.
    while (Window* start = within ? Find(within) : &Desktop()) {
        const Window* found = IsShown(*start) ? SearchUnpainted(*start) : nullptr;
        if (!found || found->internalPaint || !found->update.IsEmpty()) {
            return found ? found->handle : nullptr;
        }
        PaintInvalidFrame(found->handle);  // a frame alone is no matter for WM_PAINT
    }
    return nullptr;
}

void PaintNow(HWND handle, bool withChildren, bool eraseOnly) {
    Window* window = Find(handle);
    if (!window || !IsShown(*window) || IsLocked(*window)) {
        return;
    }
    if (window->parent && window->NeedsPaint()) {
        // With nothing invalid in the client area and no internal paint, WM_PAINT would have no
        // work; frame and background are enough.
        if (eraseOnly || (window->update.IsEmpty() && !window->internalPaint)) {
            PaintFrameAndBackground(handle);
        } else {
            // Reset so that ConcludePaint can see whether this very message led to BeginPaint.
            window->paintBegun = false;
            SendMessage(handle, WM_PAINT, 0, 0);
            ConcludePaint(handle);
        }
        window = Find(handle);
    }
    if (!withChildren || !window || !window->paintBelow) {
        return;
    }
    // The loop runs over handles, because painting one child may destroy others; PaintNow passes
    // over those it no longer finds.
    for (const HWND child : ChildrenOf(*window)) {
        PaintNow(child, true, eraseOnly);
    }
}

// Parents that don't clip their children would paint over the window, so they have to go before
// it. The handle must belong to a living window.
void PaintParents(HWND handle) {
    std::vector<HWND> parents;
    for (const Window* step = Find(handle)->parent; step && step->parent; step = step->parent) {
        if (step->NeedsPaint() && !(step->style & WS_CLIPCHILDREN)) {
            parents.push_back(step->handle);
        }
    }
    // Gathered from the inside out, painted from the outside in, as an outer window may paint over
    // an inner one.
    for (auto parent = parents.rbegin(); parent != parents.rend(); ++parent) {
        PaintNow(*parent, false, false);
    }
}

// For a handler that never called BeginPaint: its invalid region would otherwise stay, and
// WM_PAINT would be due again and again. The frame still gets its message first.
void ConcludePaint(HWND handle) {
    Window* window = Find(handle);
    if (!window || window->paintBegun) {
        return;
    }
    PaintInvalidFrame(handle);
    if (!(window = Find(handle))) {
        return;
    }
    window->update.Clear();
    window->eraseNeeded = window->internalPaint = false;
}

}  // namespace windows

using namespace windows;

BOOL RedrawWindow(HWND handle, const RECT* rect, HRGN region, UINT flags) {
    Window* window = handle ? Find(handle) : &Desktop();
    if (!window) {
        return FALSE;
    }
    if (!IsShown(*window)) {
        return TRUE;
    }
    if (flags & (RDW_INVALIDATE | RDW_VALIDATE)) {
        const CRect client = ClientPlaceOf(*window);
        const bool withFrame = (flags & (RDW_FRAME | RDW_NOFRAME)) != 0;
        const Region* given = region ? graphics::FindRegion(region) : nullptr;
        // Without a frame flag the area is confined to the client area, so the window's own frame
        // isn't touched.
        Region area(withFrame ? CRect(0, 0, window->Width(), window->Height()) : client);
        if (rect || given) {
            // A region takes precedence over a rectangle. Both count from the client corner and
            // are shifted to the window's corner for MarkArea.
            Region part = InClient(*window, given ? *given : Region(*rect));
            part.Offset(client.left, client.top);
            area &= part;
        }
        if (window->parent) {
            MarkArea(*window, area, flags);
        } else {
            for (const HWND top : ChildrenOf(*window)) {
                // For the desktop each top-level window is marked in full, whatever rectangle was
                // given. Painting at once is left out here, as it follows below for the whole
                // tree.
                RedrawWindow(top, nullptr, nullptr, flags & ~(RDW_UPDATENOW | RDW_ERASENOW));
            }
        }
    }
    if (flags & RDW_INTERNALPAINT) {
        window->internalPaint = true;
        NotePaintBelow(*window);
    } else if (flags & RDW_NOINTERNALPAINT) {
        window->internalPaint = false;
    }
    if (flags & (RDW_UPDATENOW | RDW_ERASENOW)) {
        PaintParents(window->handle);
        // The handle is used rather than `window`, which may be gone after the parents have
        // painted. Without RDW_UPDATENOW only frames and backgrounds are done.
        PaintNow(handle ? handle : GetDesktopWindow(), !(flags & RDW_NOCHILDREN), !(flags & RDW_UPDATENOW));
    }
    return TRUE;
}

BOOL InvalidateRect(HWND window, const RECT* rect, BOOL erase) {
    return RedrawWindow(window, rect, nullptr, RDW_INVALIDATE | (erase ? RDW_ERASE : 0));
}

BOOL InvalidateRgn(HWND window, HRGN region, BOOL erase) {
    return RedrawWindow(window, nullptr, region, RDW_INVALIDATE | (erase ? RDW_ERASE : 0));
}

BOOL ValidateRect(HWND window, const RECT* rect) {
    // Children keep their own invalid parts.
    return RedrawWindow(window, rect, nullptr, RDW_VALIDATE | RDW_NOCHILDREN);
}

BOOL UpdateWindow(HWND window) {
    return RedrawWindow(window, nullptr, nullptr, RDW_UPDATENOW | RDW_ALLCHILDREN);
}

BOOL GetUpdateRect(HWND handle, RECT* rect, BOOL erase) {
    if (erase) {
        // Comes before the lookup, since its messages may change the invalid region or destroy the
        // window.
        PaintFrameAndBackground(handle);
    }
    const Window* window = Find(handle);
    const bool any = window && !window->update.IsEmpty();
    if (rect) {
        *rect = any ? InClient(*window, window->update).Bounds() : RECT{};
    }
    return any;
}

BOOL LockWindowUpdate(HWND handle) {
    static HWND locked = nullptr;
    // Programs lock the desktop so that nothing paints over their drag frames. Here those lie above all painting.
    if (handle && handle == Desktop().handle) {
        return TRUE;
    }
    // One window can be locked at a time, but a lock whose window no longer exists doesn't stand
    // in the way.
    if (handle && locked && IsWindow(locked)) {
        return FALSE;
    }
    if (Window* window = Find(handle ? handle : locked)) {
        window->updateLocked = handle != nullptr;
        // A locked window has no visible region, so contexts already handed out must be cut off
        // now, or opened up again on release.
        ChangedLayout();
    }
    const HWND released = std::exchange(locked, handle);
    if (!handle && released) {
        // While locked the window was drawn nowhere, so its pixels may be out of date, down to the
        // children and frames.
        RedrawWindow(released, nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN);
    }
    return TRUE;
}
