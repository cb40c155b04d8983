#pragma once

// What of the windows is visible, and what of it needs painting.

#include "platform/graphics/raster/Region.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

/// Surface positions of a window's corner; the surface is the top-level window's, without what the desktop draws.
POINT SurfaceOrigin(const Window& window);

struct VisibilityOptions {
    bool wholeWindow = false;  ///< else the client area
    bool clipChildren = false;
    bool clipSiblings = true;
    bool onlyInFront = false;  ///< also siblings that the window would paint over cover it
    bool despiteLock = false;  ///< of LockWindowUpdate
};
/// In surface positions. Empty while the window or a parent is hidden.
graphics::Region VisibleRegion(const Window& window, const VisibilityOptions& options);

/// How a window stood before a move.
struct Exposure {
    graphics::Region visible;  ///< whole window, surface positions
    graphics::Region inFront;  ///< where the pixels are surely its own
    POINT corner;
    RECT client;
    SIZE size;
};
Exposure Look(const Window& window);
/// What needs painting after the windows of a batch have moved, one after the other. Messages come after it.
class MovedWindows {
public:
    ~MovedWindows() { MarkUncovered(); }

    /// Keeps the pixels that are still right, moves them along, and marks the rest of the window.
    void Add(Window& window, const Exposure& before, UINT positionFlags);

private:
    void NoteUncovered(Window& window, const graphics::Region& before, const graphics::Region& after);
    void MarkUncovered();

    Window* parent_ = nullptr;
    graphics::Region uncovered_;  ///< what they have left, and no other one has taken; surface positions
};

/// Positions, order, styles or regions changed: contexts that the program holds follow.
void ChangedLayout();

/// `area` counts from the window's corner. Marks it, its frame and its children with the RDW_ flags.
void MarkArea(Window& window, const graphics::Region& area, UINT flags);
/// The children, with theirs where the flags say so, as far as they lie in a part of the client area.
void MarkChildren(Window& window, const graphics::Region& client, UINT flags);
/// The first window that needs painting, parents first, from the top down; with `within`, it and its children only.
HWND FindUnpainted(HWND within);
/// Paints by messages, before it returns. With `eraseOnly` frames and backgrounds.
void PaintNow(HWND window, bool withChildren, bool eraseOnly);
/// Parents that do not spare their children would paint over them later, so they come first.
void PaintParents(HWND window);
/// After the handler of WM_PAINT: a handler that did not paint must not be asked forever.
void ConcludePaint(HWND window);

}  // namespace windows
