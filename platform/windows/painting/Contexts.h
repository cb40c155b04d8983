#pragma once

#include <optional>

#include "platform/graphics/raster/Region.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

/// A device context for a window, clipped to what of it is visible and, if given, to `limit`, which counts from the
/// context's corner. To be released with ReleaseDC. `flags` are the DCX_ ones.
HDC OpenContext(HWND window, DWORD flags, std::optional<graphics::Region> limit = {});

/// WM_NCPAINT if it is due.
void PaintInvalidFrame(HWND window);
/// WM_NCPAINT and WM_ERASEBKGND where they are due, without WM_PAINT.
void PaintFrameAndBackground(HWND window);

/// Contexts of a dying window draw nowhere from now on.
void ForgetContexts(const Window& window);

}  // namespace windows
