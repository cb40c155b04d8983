/*
 * Hands out device contexts for windows and keeps a list of those not yet released, so that they
 * can be aimed anew when windows move, hide or die. OpenContext works out surface, origin and
 * visible region and enters the context in the list; ChangedLayout and ForgetContexts work them
 * out again for listed contexts, and ReleaseDC ends the entry. Painting takes a window's invalid
 * region as the limit of such a context. Sent messages may destroy the window, so it is looked up
 * again by its handle before it is used after one.
 */
#include "platform/windows/painting/Contexts.h"

#include <algorithm>
#include <vector>

#include "platform/base/Geometry.h"
#include "platform/graphics/DeviceContext.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/display/DisplayLink.h"
#include "platform/windows/display/Metrics.h"
#include "platform/windows/display/ScreenDevice.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/input/Pointer.h"
#include "platform/windows/painting/Paint.h"
#include "platform/windows/painting/PaintState.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/Placement.h"

namespace windows {

using graphics::DrawingTarget;
using graphics::Region;

namespace {

// What it takes to work out the target again at any time. `window` becomes null once
// ForgetContexts has cut the context loose; `limit` counts from the context's corner and so moves
// along with the window.
struct HeldContext {
    HDC context;
    HWND window;
    DWORD flags;
    std::optional<Region> limit;
};

std::vector<HeldContext>& Held() {
    static std::vector<HeldContext> held;
    return held;
}

/// For what has no pixels: windows that are hidden or gone. Texts are measured there all the same.
DrawingTarget NowhereTarget(int width) {
    static const auto surface = std::make_shared<graphics::Surface>(1, 1);
    return {surface, {}, width, {}};
}

DrawingTarget TargetOf(const HeldContext& held) {
    const Window* window = Find(held.window);
    if (!window || !window->parent) {
        return window ? ScreenTarget() : NowhereTarget(GetSystemMetrics(SM_CXSCREEN));
    }
    const bool whole = (held.flags & DCX_WINDOW) != 0;
    const int width = whole ? window->Width() : window->ClientWidth();
    const TopLevelData* top = RootOf(const_cast<Window&>(*window))->top.get();
    if (!top || !top->surface) {
        return NowhereTarget(width);
    }
    // With the window at 100, 50 in the surface and its client area starting at 4, 23 inside it, a
    // client context starts at 104, 73 and a whole-window one at 100, 50.
    CPoint origin = SurfaceOrigin(*window);
    if (!whole) {
        origin += ClientPlaceOf(*window).TopLeft();
    }
    Region visible = VisibleRegion(*window, {.wholeWindow = whole,
                                             .clipChildren = (held.flags & DCX_CLIPCHILDREN) != 0,
                                             .clipSiblings = (held.flags & DCX_CLIPSIBLINGS) != 0,
                                             .despiteLock = (held.flags & DCX_LOCKWINDOWUPDATE) != 0});
    if (held.limit) {
        // A copy is shifted, as the held limit must keep counting from the corner for the next
        // change of layout.
        Region limit = *held.limit;
        limit.Offset(origin.x, origin.y);
        visible &= limit;
    }
    return {top->surface, origin, width, std::move(visible)};
}

DWORD FlagsFromStyle(const Window& window) {
    return ((window.style & WS_CLIPCHILDREN) ? DCX_CLIPCHILDREN : 0) |
           ((window.style & WS_CLIPSIBLINGS) ? DCX_CLIPSIBLINGS : 0);
}

/// For what paints the invalid part. Without WS_CLIPCHILDREN that goes over children, also over those that came there
/// after it became invalid, so they have to paint again.
HDC OpenPaintContext(Window& window, Region update) {
    if (!(window.style & WS_CLIPCHILDREN)) {
        MarkChildren(window, update, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN);
    }
    return OpenContext(window.handle, FlagsFromStyle(window), std::move(update));
}

}  // namespace

HDC OpenContext(HWND window, DWORD flags, std::optional<Region> limit) {
    HeldContext held{nullptr, window ? window : Desktop().handle, flags, std::move(limit)};
    held.context = graphics::CreateContext(TargetOf(held), PresentIfDue);
    if (const Window* data = Find(window); data && data->IsMirrored()) {
        SetLayout(held.context, LAYOUT_RTL);
    }
    Held().push_back(std::move(held));
    return Held().back().context;
}

void ChangedLayout() {
    NoteLayoutChange();
    // Goes through every context, since moving one window also changes what shows of others.
    for (const HeldContext& held : Held()) {
        graphics::SetContextTarget(held.context, TargetOf(held));
    }
}

void ForgetContexts(const Window& window) {
    for (HeldContext& held : Held()) {
        if (held.window == window.handle) {
            // Without a window TargetOf answers a target with no pixels. The entry stays in the
            // list, so the program can still release the context as usual.
            held.window = nullptr;
            graphics::SetContextTarget(held.context, TargetOf(held));
        }
    }
}

void PaintInvalidFrame(HWND handle) {
    Window* window = Find(handle);
    // The flag is cleared before the message goes out, so a frame that becomes invalid during the
    // handler is kept for the next time.
    if (window && std::exchange(window->frameInvalid, false)) {
        // The whole frame: it is small, and the context is clipped to what is visible.
        SendMessage(handle, WM_NCPAINT, 1, 0);
    }
}

void PaintFrameAndBackground(HWND handle) {
    PaintInvalidFrame(handle);
    Window* window = Find(handle);
    if (!window || !window->eraseNeeded) {
        return;
    }
    // Cleared ahead of the message and set again if the handler answers 0, so that a later
    // BeginPaint asks once more. `update` is only copied for the context, and WM_PAINT stays due.
    window->eraseNeeded = false;
    const HDC context = OpenPaintContext(*window, window->update);
    const bool erased = SendMessage(handle, WM_ERASEBKGND, reinterpret_cast<WPARAM>(context), 0) != 0;
    ReleaseDC(handle, context);
    if (!erased && (window = Find(handle))) {
        window->eraseNeeded = true;
    }
}

}  // namespace windows

using namespace windows;

HDC BeginPaint(HWND handle, PAINTSTRUCT* paint) {
    *paint = {};
    HideCaret(handle);
    PaintInvalidFrame(handle);
    Window* window = Find(handle);
    if (!window) {
        return nullptr;
    }
    // Taken out before any drawing, so that what the handler invalidates while it paints gathers
    // in a fresh region instead of being lost.
    Region update = std::exchange(window->update, {});
    const bool erase = std::exchange(window->eraseNeeded, false);
    window->internalPaint = false;
    // Tells ConcludePaint that the handler has taken the invalid region itself.
    window->paintBegun = true;
    paint->hdc = OpenPaintContext(*window, std::move(update));
    GetClipBox(paint->hdc, &paint->rcPaint);
    // WM_ERASEBKGND is sent only if erasing was due; fErase ends up true only if it was due and
    // the handler answered 0.
    paint->fErase = erase && !SendMessage(handle, WM_ERASEBKGND, reinterpret_cast<WPARAM>(paint->hdc), 0);
    return paint->hdc;
}

BOOL EndPaint(HWND window, const PAINTSTRUCT* paint) {
    ReleaseDC(window, paint->hdc);
    ShowCaret(window);
    return TRUE;
}

HDC GetDCEx(HWND handle, HRGN region, DWORD flags) {
    const Window* window = Find(handle);
    if (handle && !window) {
        return nullptr;
    }
    std::optional<Region> limit;
    if (const Region* given = window && region ? graphics::FindRegion(region) : nullptr) {
        // The region comes in screen positions, while a limit counts from the corner of the window
        // or of its client area.
        const CPoint corner = (flags & DCX_WINDOW) ? WindowOrigin(*window) : ClientOrigin(*window);
        Region area = *given;
        area.Offset(-corner.x, -corner.y);
        if (flags & DCX_EXCLUDERGN) {
            area = Region(RECT{0, 0, window->Width(), window->Height()}) - area;
        }
        limit = std::move(area);
        // The limit holds its own copy by now. With no window or an unknown region this isn't
        // reached, and the region stays the caller's.
        DeleteObject(region);
    }
    return OpenContext(handle, flags, std::move(limit));
}

HDC GetDC(HWND handle) {
    const Window* window = Find(handle);
    return handle && !window ? nullptr : OpenContext(handle, window ? FlagsFromStyle(*window) : 0);
}

HDC GetWindowDC(HWND handle) {
    const Window* window = Find(handle);
    return handle && !window ? nullptr : OpenContext(handle, DCX_WINDOW | DCX_CLIPSIBLINGS);
}

int ReleaseDC(HWND, HDC context) {
    // The entry goes first, so that no later change of layout touches a released context. A
    // context that isn't listed, such as one released before, gives 0.
    if (std::erase_if(Held(), [&](const HeldContext& held) { return held.context == context; }) == 0) {
        return 0;
    }
    return graphics::ReleaseContext(context);
}
