/*
 * Gives drawing code a screen to draw on and to read, and composes pictures of the program's own
 * windows. Screen keeps no drawn picture: inverting fills toggle a region, which one overlay
 * window shows, and other fills are dropped. Reading asks the desktop for its pixels and, if none
 * come, puts the windows together with DrawWindow. DrawWindowsBelow uses the same DrawWindow for
 * what lies behind one window. The region and the overlay belong to a single static Screen, so all
 * screen contexts share them.
 */
#include "platform/windows/display/ScreenDevice.h"

#include <algorithm>

#include "platform/graphics/Device.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/display/ColorScheme.h"
#include "platform/windows/display/DisplayLink.h"

namespace windows {

using graphics::Region;
using graphics::Surface;

namespace {

constexpr LPCTSTR kOverlayClass = u"ScreenOverlay";

// Begins at (0, 0) and not at the desktop's corner, so that a screen coordinate is at the same
// time one of the surface and of the overlay.
CRect WholeScreen() {
    return {0, 0, GetSystemMetrics(SM_XVIRTUALSCREEN) + GetSystemMetrics(SM_CXVIRTUALSCREEN),
            GetSystemMetrics(SM_YVIRTUALSCREEN) + GetSystemMetrics(SM_CYVIRTUALSCREEN)};
}

/// A top-level window as it looks, if it shows. The surface's corner is that point of the screen.
void DrawWindow(const Window& window, Surface& target, CPoint corner) {
    if (!(window.style & WS_VISIBLE) || !window.top->surface) {
        return;
    }
    // From screen to target coordinates: a window at 300 in a picture that begins at 250 is drawn
    // at 50.
    const CPoint place = CRect(window.rect).TopLeft() - CSize(corner);
    Region shape = window.shaped ? ShapeOf(window) : Region({0, 0, window.Width(), window.Height()});
    shape.Offset(place.x, place.y);
    const TopLevelData& top = *window.top;
    const Surface& own = top.keyed ? *top.keyed : *top.surface;
    // The window's alpha counts only if its flag is set and layered windows work here; otherwise
    // it is drawn opaque.
    const BYTE alpha = (top.layeredFlags & LWA_ALPHA) && AreLayeredWindowsAvailable() ? top.alpha : 255;
    // The surface begins inside the frame that the desktop draws, so it is moved by that frame's
    // left and top. The shape is cut to the target's bounds, as windows may reach beyond them.
    graphics::Blend(target, shape & Region(target.Bounds()),
                    CRect(own.Bounds()) + (place + CSize(CRect(DesktopFrameOf(window)).TopLeft())), own, {}, alpha);
}

class Screen : public graphics::Device {
public:
    std::optional<int> Capability(int capability) const override {
        constexpr int kFewBits = 8;
        return capability == BITSPIXEL && GetColorScheme() == ColorScheme::Few ? std::optional(kFewBits) : std::nullopt;
    }

    void Fill(std::span<const RECT> parts, const graphics::Ink&, graphics::Mix mix) override {
        // The R2_ codes start at 1 and graphics::Mix at 0, hence the subtraction.
        if (mix != graphics::kMixXor && mix != graphics::kMixInvert && mix != R2_NOTXORPEN - 1) {
            return;
        }
        for (const RECT& part : parts) {
            // Exclusive or on regions: the same part given twice is gone again, which is how a
            // drag wipes its old frame. Parts 0 to 10 and then 5 to 15 leave 0 to 5 and 10 to 15.
            inverted_ ^= Region(part);
        }
        ShowInverted();
    }

    Surface Read(const RECT& area) override {
        Surface seen(area.right - area.left, area.bottom - area.top, graphics::PixelKind::kAlpha);
        // What is drawn but not yet shown would be missing from the desktop's picture.
        Present();
        const std::vector<DWORD> pixels = desktop::Display::Instance().ReadScreen(area);
        std::ranges::copy(pixels, seen.Memory());
        // Where the desktop keeps its picture to itself, the program's own windows are still known.
        for (const Window* window = pixels.empty() ? Desktop().lastChild : nullptr; window; window = window->previous) {
            // The list runs from the rearmost window to the front, so nearer windows cover those
            // behind.
            DrawWindow(*window, seen, {area.left, area.top});
        }
        return seen;
    }

private:
    /// One window over the whole screen, of which only the inverted part is there. It never moves, so nothing flickers.
    void ShowInverted() {
        if (inverted_.IsEmpty()) {
            DestroyWindow(std::exchange(overlay_, nullptr));
            return;
        }
        // Asks for the window and not just for a handle, as it may have been destroyed in the
        // meantime.
        const bool isNew = !IsWindow(overlay_);
        if (isNew) {
            WNDCLASS look{};
            look.style = CS_GLOBALCLASS;
            look.lpfnWndProc = DefWindowProc;
            look.lpszClassName = kOverlayClass;
            RegisterClass(&look);
            const CRect all = WholeScreen();
            // Disabled and never activated, so that the overlay takes neither the mouse nor the
            // focus from the drag beneath it.
            overlay_ = CreateWindowEx(WS_EX_TOPMOST | WS_EX_TOOLWINDOW | WS_EX_NOACTIVATE, kOverlayClass, nullptr,
                                      WS_POPUP | WS_DISABLED, 0, 0, all.Width(), all.Height(), nullptr, nullptr,
                                      nullptr, nullptr);
        }
        // The system owns the region from here on, so it is not deleted. It is set before the
        // window is first shown; otherwise the overlay would cover the whole screen for a moment.
        SetWindowRgn(overlay_, graphics::CreateRegion(inverted_), FALSE);
        if (isNew) {
            ShowWindow(overlay_, SW_SHOWNA);
            // Once is enough: later changes only cut another region out of the same pattern.
            PaintHalftone();
        }
    }

    /// Straight onto its pixels: during a drag the painting of windows is often held back.
    void PaintHalftone() const {
        Surface& pixels = *Find(overlay_)->top->surface;
        for (int y = 0; y < pixels.Height(); ++y) {
            DWORD* const row = pixels.Row(y);
            for (int x = 0; x < pixels.Width(); ++x) {
                // A chessboard of opaque pixels: (0, 0) is black, (1, 0) white, (1, 1) black
                // again.
                row[x] = (x ^ y) & 1 ? ~DWORD{} : graphics::kOpaqueBits;
            }
        }
        // Writing to the rows goes past the drawing functions, so the change has to be noted by
        // hand.
        pixels.AddDirty(pixels.Bounds());
    }

    Region inverted_;
    HWND overlay_ = nullptr;
};

}  // namespace

graphics::DrawingTarget ScreenTarget() {
    static const auto screen = std::make_shared<Screen>();
    static std::shared_ptr<Surface> surface;
    const CRect all = WholeScreen();
    // A new size gets a new surface. Targets handed out earlier share ownership of the old one and
    // keep it alive.
    if (!surface || all != surface->Bounds()) {
        surface = std::make_shared<Surface>(all.Width(), all.Height(), screen);
    }
    return {surface, {}, all.Width(), Region(all)};
}

void DrawWindowsBelow(HWND handle, HDC context, POINT corner, const std::function<bool(HWND)>& isThere) {
    const graphics::DrawingTarget target = graphics::GetContextTarget(context);
    const CRect area = target.visible.Bounds();
    if (!target.surface || area.IsRectEmpty()) {
        return;
    }
    // The screen point of the visible area's corner. With `corner` at 500, the context's origin at
    // 20 and the area beginning at 30, it is 510.
    const CPoint start = CPoint(corner) - CSize(target.origin) + CSize(area.TopLeft());
    Surface seen(area.Width(), area.Height(), graphics::PixelKind::kAlpha);
    // Behind the active window may be those of other programs, and in front of what else this one has.
    const Window* window = Find(GetActiveWindow());
    // Goes from the active window towards the front and stops before `handle`. Without an active
    // window nothing is composed and the target keeps its pixels.
    for (; window && window->handle != handle; window = window->previous) {
        if (!(window->style & WS_VISIBLE) || !isThere(window->handle)) {
            continue;
        }
        if (DesktopFrameOf(*window) != RECT{}) {
            // The window manager draws its frame.
            const CRect covered = (CRect(window->rect) - start) & seen.Bounds();
            for (int y = covered.top; y < covered.bottom; ++y) {
                // Zero is less than opaque, so the copy below leaves the target alone there. This
                // also wipes windows further back, which the frame hides; DrawWindow then fills in
                // the inside.
                std::fill(seen.Row(y) + covered.left, seen.Row(y) + covered.right, 0);
            }
        }
        DrawWindow(*window, seen, start);
    }
    // What shows through a translucent window is in the picture already.
    for (const RECT& part : target.visible) {
        for (int y = part.top; y < part.bottom; ++y) {
            // Shifted by the area's left edge, so that both rows can be indexed with the target's
            // x.
            const DWORD* const from = seen.Row(y - area.top) - area.left;
            std::transform(from + part.left, from + part.right, target.surface->Row(y) + part.left,
                           target.surface->Row(y) + part.left,
                           [](DWORD own, DWORD former) { return own >= graphics::kOpaqueBits ? own : former; });
        }
        target.surface->AddDirty(part);
    }
}

}  // namespace windows
