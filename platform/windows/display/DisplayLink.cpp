/*
 * Carries top-level windows over to the desktop's display. UpdateOnDisplay() makes the desktop's
 * window when a window is first shown and later passes on its place and show state;
 * RefreshOnDisplay() passes on changed styles, with a new desktop window where needed. Drawing
 * gathers as dirty regions in a window's surface until Present() hands them over. The shared state
 * is TopLevelData: `onDisplay` says whether the desktop has the window, `options` what it was told
 * of it, `places` and `states` what was asked of it. A surface must exist before Create(), which
 * gives it to the desktop.
 */
#include "platform/windows/display/DisplayLink.h"

#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/base/time/Clock.h"
#include "platform/desktop/Display.h"
#include "platform/graphics/DeviceContext.h"
#include "platform/graphics/images/Icons.h"
#include "platform/graphics/images/SystemColors.h"
#include "platform/windows/accessibility/AccessibleWindows.h"
#include "platform/windows/display/AppBar.h"
#include "platform/windows/frames/NonClientArea.h"
#include "platform/windows/input/Activation.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/painting/PaintState.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/Placement.h"
#include "platform/windows/tree/Positions.h"

namespace windows {

using desktop::Display;
using graphics::PixelKind;
using graphics::Surface;

namespace {

// PresentIfDue() lets about 60 pictures a second through; Present() itself doesn't wait.
constexpr ULONGLONG kFrameMilliseconds = 16;
constexpr DWORD kOpaque = 0xFF000000;

ULONGLONG lastPresented = 0;

// A COLORREF has red in its lowest byte, a surface pixel has blue there: RGB(1, 2, 3) is
// 0x00030201 and becomes 0xFF010203.
DWORD PixelOf(COLORREF color) {
    return kOpaque | static_cast<DWORD>(GetRValue(color)) << 16 | static_cast<DWORD>(GetGValue(color)) << 8 |
           GetBValue(color);
}

// Points into the surface and copies nothing, so it has to be made again when the surface is
// replaced or resized; FitSurface() does so through GiveSurface().
desktop::Pixels PixelsOf(const Surface& surface) {
    return {surface.Row(0), surface.Width(), surface.Height(), static_cast<int>(surface.Stride())};
}

// A picture from UpdateLayeredWindow() brings its own transparency, so a colour key set earlier no
// longer counts.
bool HasColorKey(const TopLevelData& top) {
    return !top.pictured && (top.layeredFlags & LWA_COLORKEY);
}

desktop::WindowOptions OptionsOf(const Window& window) {
    using desktop::WindowKind;
    desktop::WindowOptions options;
    // WS_CAPTION consists of two bits, one of them WS_BORDER. A test for any bit would take a
    // window with a mere border for one with a caption.
    const bool captioned = (window.style & WS_CAPTION) == WS_CAPTION;
    const bool tool = (window.exStyle & WS_EX_TOOLWINDOW) != 0;
    options.owner = window.owner ? window.owner->handle : nullptr;
    options.topmost = (window.exStyle & WS_EX_TOPMOST) != 0;
    options.decorated = HasDesktopFrame(window);
    options.canMinimize = (window.style & WS_MINIMIZEBOX) != 0;
    options.canMaximize = (window.style & WS_MAXIMIZEBOX) != 0;
    options.layered = window.top->pictured || HasColorKey(*window.top);
    options.activated = !(window.exStyle & WS_EX_NOACTIVATE);
    if (window.top->floating) {
        // Without an owner there is nobody to carry the keyboard for it.
        options.kind = options.owner ? WindowKind::Floating : WindowKind::Tool;
        options.activated = options.activated && !options.owner;
    } else if (!captioned && !(window.style & WS_THICKFRAME) && (options.owner || options.topmost || tool)) {
        // A bare window without owner, topmost or tool style doesn't get here and becomes Normal.
        // This test stands before the one for `tool`, so a tool window without caption and sizing
        // border is a Popup, and one with a caption a Tool.
        options.kind = WindowKind::Popup;
    } else if (tool) {
        options.kind = WindowKind::Tool;
    } else {
        options.kind = options.owner ? WindowKind::Dialog : WindowKind::Normal;
    }
    // A disabled popup is an ornament, such as a shadow; a disabled frame is waiting for a dialog, and leads there.
    constexpr DWORD kSeeThrough = WS_EX_LAYERED | WS_EX_TRANSPARENT;
    // Both styles together let the pointer through; a window that has just one of them still takes
    // it.
    options.takesPointer = (window.exStyle & kSeeThrough) != kSeeThrough &&
                           !(options.kind == WindowKind::Popup && (window.style & WS_DISABLED));
    return options;
}

/// What the desktop can only be told when a window is made.
bool NeedsNewWindow(const desktop::WindowOptions& now, const desktop::WindowOptions& wanted) {
    // A different owner, frame or pointer setting doesn't count here: RefreshOnDisplay() changes
    // those on the existing window.
    return now.kind != wanted.kind || now.layered != wanted.layered;
}

RECT WithoutDesktopFrame(const Window& window, const RECT& rect) {
    const CRect frame = DesktopFrameOf(window);
    // At least one pixel is left each way, so a surface is never empty. With edges of 8, a width
    // of 100 leaves 8 to 92; a width of 10 would leave 8 to 2, and is made 8 to 9.
    return {rect.left + frame.left, rect.top + frame.top,
            std::max(rect.right - frame.right, rect.left + frame.left + 1),
            std::max(rect.bottom - frame.bottom, rect.top + frame.top + 1)};
}

RECT SurfaceRect(const Window& window) {
    // Surface, place on the display and size limits all come from this rectangle, and so agree
    // with each other.
    return WithoutDesktopFrame(window, window.rect);
}

/// New pixels have the colour of an empty dialog, so that nothing black flashes before the first paint.
void ClearNewPixels(Surface& surface, int oldWidth, int oldHeight) {
    const DWORD color = surface.Kind() == PixelKind::kAlpha ? 0 : PixelOf(GetSysColor(COLOR_BTNFACE));
    for (int y = 0; y < surface.Height(); ++y) {
        // Old rows keep their old pixels, new rows are filled from the left edge. From 100 x 50 to
        // 120 x 60, rows 0 to 49 are filled from column 100 and rows 50 to 59 from 0. In a
        // narrower surface, the old rows have nothing to fill.
        const int from = y < oldHeight ? std::min(oldWidth, surface.Width()) : 0;
        std::fill(surface.Row(y) + from, surface.Row(y) + surface.Width(), color);
    }
}

void GiveSurface(const Window& window) {
    const TopLevelData& top = *window.top;
    if (top.onDisplay) {
        // With a colour key the desktop shows the transparent copy, which Present() keeps up to
        // date, while the program goes on drawing on `surface`.
        Display::Instance().SetSurface(window.handle, PixelsOf(top.keyed ? *top.keyed : *top.surface));
    }
}

void FitSurface(Window& window) {
    TopLevelData& top = *window.top;
    const CRect rect = SurfaceRect(window);
    const PixelKind kind = top.pictured ? PixelKind::kAlpha : PixelKind::kOpaque;
    if (!top.surface || top.surface->Kind() != kind) {
        // The kind of a surface is fixed when it is made, so a window that becomes a picture
        // starts with an empty one.
        top.surface = std::make_shared<Surface>(rect.Width(), rect.Height(), kind);
        ClearNewPixels(*top.surface, 0, 0);
    } else if (top.surface->Width() != rect.Width() || top.surface->Height() != rect.Height()) {
        const int oldWidth = top.surface->Width();
        const int oldHeight = top.surface->Height();
        top.surface->Resize(rect.Width(), rect.Height());
        ClearNewPixels(*top.surface, oldWidth, oldHeight);
    } else if (HasColorKey(top) == (top.keyed != nullptr)) {
        // Size and kind are the same, and the keyed copy exists exactly if there is a key: the
        // desktop already has the right pixels.
        return;
    }
    top.keyed = HasColorKey(top) ? std::make_shared<Surface>(rect.Width(), rect.Height(), PixelKind::kAlpha) : nullptr;
    // The keyed copy is new and empty. With everything dirty, the next Present() fills it and
    // shows the whole window.
    top.surface->AddDirty(top.surface->Bounds());
    GiveSurface(window);
}

/// The desktop's frame lets the user choose a size as the window's own would. Without a sizing border: none.
void TellSizeLimits(const Window& window) {
    const TopLevelData& top = *window.top;
    if (!top.options.decorated) {
        return;
    }
    // Equal limits hold the window at its present size; this stays so without WS_THICKFRAME.
    CSize smallest = CRect(SurfaceRect(window)).Size();
    CSize largest = smallest;
    if (window.style & WS_THICKFRAME) {
        const RECT frame = DesktopFrameOf(window);
        const CSize edges(frame.left + frame.right, frame.top + frame.bottom);
        // The program's limits include the frame, the desktop's don't: with edges of 8 on both
        // sides, a smallest width of 200 is told as 184.
        smallest = top.smallest - edges;
        // kNoLimit has to arrive unchanged; less the edges, it would be a real limit.
        largest = {top.largest.cx == desktop::kNoLimit ? top.largest.cx : top.largest.cx - edges.cx,
                   top.largest.cy == desktop::kNoLimit ? top.largest.cy : top.largest.cy - edges.cy};
    }
    Display::Instance().SetSizeLimits(window.handle, smallest, largest);
}

void Create(Window& window) {
    TopLevelData& top = *window.top;
    Display& display = Display::Instance();
    ServeAccessibility();
    // Stored first, because TellSizeLimits() and ShowShape() read the options below.
    top.options = OptionsOf(window);
    // Where the desktop first sees a maximized window, it restores it to.
    display.CreateWindow(window.handle, top.options,
                         WithoutDesktopFrame(window, (window.style & WS_MAXIMIZE) ? window.normalRect : window.rect));
    // Has to be set before the calls below: the title, the icons, the shape and the surface are
    // passed on only for a window that is on the display.
    top.onDisplay = true;
    ReserveAppBarStrip(window.handle);
    TellSizeLimits(window);
    ShowTitle(window);
    ShowIcons(window);
    ShowShape(window);
    // `alpha` counts only together with LWA_ALPHA; otherwise the window is opaque, whatever value
    // is stored.
    display.SetOpacity(window.handle, (top.layeredFlags & LWA_ALPHA) ? top.alpha : 255);
    GiveSurface(window);
}

/// Popups that were on the display before their owner. It comes in front of all others, and would cover a question.
void ClaimOwned(const Window& window) {
    Display& display = Display::Instance();
    for (const Window* popup : window.owned) {
        if (popup->top->onDisplay) {
            display.SetOwner(popup->handle, window.handle);
            // Not raised: see OrderOwned().
            display.PutBefore(popup->handle, window.handle);
        }
    }
}

desktop::ShowState ShowStateOf(const Window& window) {
    using desktop::ShowState;
    // The order decides, as the styles can be set together: a hidden window is Hidden even if
    // minimized, and one minimized from maximized is Minimized. `fullScreen` matters only for a
    // maximized window.
    return !(window.style & WS_VISIBLE)    ? ShowState::Hidden
           : (window.style & WS_MINIMIZE)  ? ShowState::Minimized
           : !(window.style & WS_MAXIMIZE) ? ShowState::Normal
           : window.top->fullScreen        ? ShowState::FullScreen
                                           : ShowState::Maximized;
}

/// Some desktops keep popups above all frames. So what a frame covers of one that was put behind it is left out of the
/// popup. Only what surely is covered: the desktop's own frame can be smaller than it is taken for here, corners are
/// cut off, and layered windows let see what is below. Counted from the popup's corner.
graphics::Region CoveredPartOf(const Window& popup) {
    using desktop::WindowKind;
    // `behind` is looked up by its handle, since the window in front may be gone; then nothing is
    // covered.
    const Window* const front = popup.top->options.kind == WindowKind::Popup ? Find(popup.top->behind) : nullptr;
    if (!front || !front->top || front->top->options.kind == WindowKind::Popup ||
        (front->style & (WS_VISIBLE | WS_MINIMIZE)) != WS_VISIBLE || (front->exStyle & WS_EX_LAYERED)) {
        return {};
    }
    graphics::Region covered(SurfaceRect(*front));
    if (front->shaped) {
        graphics::Region shape = ShapeOf(*front);
        // A shape is counted from its window's corner, but `covered` is still in screen
        // coordinates here.
        shape.Offset(front->rect.left, front->rect.top);
        covered &= shape;
    }
    covered &= graphics::Region(popup.rect);
    // If the front window reaches from 100 to 300 and the popup from 250 to 400, 250 to 300 is
    // covered, which is 0 to 50 from the popup's corner.
    covered.Offset(-popup.rect.left, -popup.rect.top);
    return covered;
}

/// Floating windows are raised only where the desktop doesn't do that: some take one that is raised by its program for
/// one that wants attention, and say so in the task bar.
void OrderOwned(const Window& owner) {
    for (const Window* popup : owner.owned) {
        if (!(popup->style & WS_VISIBLE)) {
            continue;
        }
        if (popup->top->options.kind == desktop::WindowKind::Floating && Display::Instance().RaisesOwned()) {
            // The floating window itself is left alone, but popups that it owns still have to be
            // raised. OrderOnDisplay() calls back here in the same way, so the whole tree of owned
            // windows is walked, owners before owned.
            OrderOwned(*popup);
        } else {
            OrderOnDisplay(*popup, false);
        }
    }
}

// `key` is compared with the whole pixel, alpha included, so it must come from PixelOf(). The
// target must be as large as the source, as FitSurface() makes it.
void CopyWithoutKey(const Surface& source, Surface& target, const graphics::Region& dirty, DWORD key) {
    for (const RECT& part : dirty) {
        for (int y = part.top; y < part.bottom; ++y) {
            std::transform(source.Row(y) + part.left, source.Row(y) + part.right, target.Row(y) + part.left,
                           [&](DWORD pixel) { return pixel == key ? 0 : pixel; });
        }
    }
}

}  // namespace

RECT DesktopFrameOf(const Window& window) {
    // The client edge isn't counted as part of the desktop's frame, so it stays within the
    // surface. Child windows have no `top` and get an empty frame.
    return window.top && HasDesktopFrame(window) ? FrameSizes(window.style, window.exStyle & ~WS_EX_CLIENTEDGE)
                                                 : RECT{};
}

bool TakesPointerAt(const Window& window, POINT inside) {
    const TopLevelData& top = *window.top;
    if (!OptionsOf(window).takesPointer) {
        return false;
    }
    // Without a picture or a colour key no pixel can be transparent, and the window takes the
    // pointer everywhere.
    if (!top.surface || (!top.pictured && !HasColorKey(top))) {
        return true;
    }
    // `inside` is counted from the window's corner, pixels from the surface's. A point on the
    // desktop's frame falls outside the surface and counts as the window's.
    const CPoint point = CPoint(inside) - CSize(CRect(DesktopFrameOf(window)).TopLeft());
    if (!CRect(top.surface->Bounds()).PtInRect(point)) {
        return true;
    }
    const DWORD pixel = top.surface->Row(point.y)[point.x];
    // In a picture, the faintest alpha above zero is enough. With a key, the program's own surface
    // is asked, so the answer doesn't depend on what Present() has already copied.
    return top.pictured ? (pixel & kOpaque) != 0 : pixel != PixelOf(top.colorKey);
}

void UpdateOnDisplay(Window& window, UINT flags) {
    TopLevelData& top = *window.top;
    // A window that has never been shown stays unknown to the desktop. Once there, it is kept
    // while hidden, and its changes are passed on.
    if (!top.onDisplay && !(window.style & WS_VISIBLE)) {
        return;
    }
    Display& display = Display::Instance();
    // A minimized window keeps the surface it has. If it has none, one is made, because Create()
    // needs it.
    if (!(window.style & WS_MINIMIZE) || !top.surface) {
        FitSurface(window);
    }
    const bool isNew = !top.onDisplay;
    if (isNew) {
        // A change that came from the desktop isn't sent back to it.
        Create(window);
    } else if (!(flags & kFromDisplay) && !(window.style & (WS_MINIMIZE | WS_MAXIMIZE)) &&
               !((flags & SWP_NOSIZE) && (flags & SWP_NOMOVE))) {
        // The desktop itself knows where minimized and maximized windows go.
        top.places.Add(SurfaceRect(window));
        // Limits go before the rectangle: a window without sizing border has its own size as both
        // limits, and a new size would lie outside the old ones. The place is noted in `places`
        // before either, so that the desktop's report of it is known as an answer.
        TellSizeLimits(window);
        display.SetRectangle(window.handle, SurfaceRect(window));
    }
    if (flags & (SWP_SHOWWINDOW | SWP_HIDEWINDOW | kStateChanged)) {
        // Noted before Show(), so that the desktop's report of this state isn't taken for a button
        // that the user pressed.
        top.states.Add(ShowStateOf(window));
        const bool isQuiet = (flags & SWP_NOACTIVATE) != 0;
        // A window that would take the keyboard from a user who works elsewhere or is typing is
        // shown without activation, and asks for attention instead.
        const bool disturbs =
            !isQuiet && (flags & SWP_SHOWWINDOW) && (IsUserElsewhere() || DisturbsTyping(window.handle));
        display.Show(window.handle, ShowStateOf(window), isQuiet || disturbs);
        if (disturbs) {
            display.AskForAttention(window.handle);
        }
    }
    if (isNew || (flags & SWP_SHOWWINDOW)) {
        ClaimOwned(window);
    }
    if (flags & SWP_SHOWWINDOW) {
        display.PutBehind(window.handle, top.behind);
    }
    // A move, a showing or a hiding can cover or uncover popups of other windows too, so all are
    // looked through.
    CutPopups();
}

void OrderOnDisplay(const Window& window, bool bottom) {
    if (!window.top->onDisplay) {
        return;
    }
    Display& display = Display::Instance();
    // Told on each change of order, since RefreshOnDisplay() doesn't pass on a changed topmost
    // style.
    display.SetTopmost(window.handle, (window.exStyle & WS_EX_TOPMOST) != 0);
    if (bottom) {
        display.Lower(window.handle);
        return;
    }
    // A window that was put behind another isn't raised, and neither are those it owns.
    if (window.top->behind) {
        display.PutBehind(window.handle, window.top->behind);
        return;
    }
    // The owner first: raised after its popups, it would cover them.
    display.Raise(window.handle);
    OrderOwned(window);
}

void RefreshOnDisplay(Window& window) {
    TopLevelData& top = *window.top;
    if (!top.onDisplay) {
        return;
    }
    Display& display = Display::Instance();
    const desktop::WindowOptions wanted = OptionsOf(window);
    if (NeedsNewWindow(top.options, wanted)) {
        display.DestroyWindow(window.handle);
        FitSurface(window);
        Create(window);
        // The new window gets the activation only if the old one was the active window; otherwise
        // a mere change of style would take the keyboard.
        display.Show(window.handle, ShowStateOf(window), window.handle != GetActiveWindow());
        display.PutBehind(window.handle, top.behind);
        // The owned windows stay on the display, but their owner there was the window just
        // destroyed.
        for (const Window* popup : window.owned) {
            display.SetOwner(popup->handle, window.handle);
        }
        return;
    }
    if (top.options.decorated != wanted.decorated || top.options.takesPointer != wanted.takesPointer) {
        // The same window on the display, so that its owned ones and the keyboard stay with it.
        display.SetDecorated(window.handle, wanted);
        // The old limits were for a surface with the other frame and could refuse the new
        // rectangle. TellSizeLimits() sets new ones below for a decorated window; one without the
        // desktop's frame stays unlimited.
        display.SetSizeLimits(window.handle, {0, 0}, {desktop::kNoLimit, desktop::kNoLimit});
        FitSurface(window);
        if (!(window.style & (WS_MINIMIZE | WS_MAXIMIZE))) {
            top.places.Add(SurfaceRect(window));
            display.SetRectangle(window.handle, SurfaceRect(window));
        }
    }
    if (top.options.owner != wanted.owner) {
        display.SetOwner(window.handle, wanted.owner);
    }
    // The comparisons above need the old options, TellSizeLimits() the new ones.
    top.options = wanted;
    TellSizeLimits(window);
    display.SetOpacity(window.handle, (top.layeredFlags & LWA_ALPHA) ? top.alpha : 255);
}

void DestroyOnDisplay(Window& window) {
    // The flag is cleared before the call, so a second call does nothing.
    if (std::exchange(window.top->onDisplay, false)) {
        Display::Instance().DestroyWindow(window.handle);
    }
}

void ShowTitle(const Window& window) {
    if (window.top && window.top->onDisplay) {
        Display::Instance().SetTitle(window.handle, window.text.View());
    }
}

void ShowIcons(const Window& window) {
    if (!window.top || !window.top->onDisplay) {
        return;
    }
    std::vector<desktop::Pixels> sizes;
    for (const UINT size : {ICON_SMALL, ICON_BIG}) {
        const WNDCLASSEX& shared = window.kind->values;
        // A window without an icon of its own takes its class's: for the small size the small one
        // if there is one, else the large one. A size without a picture is left out of the list.
        const HICON fallback = size == ICON_SMALL && shared.hIconSm ? shared.hIconSm : shared.hIcon;
        const graphics::CursorPicture picture =
            graphics::GetCursorPicture(window.icons[size] ? window.icons[size] : fallback);
        if (picture.pixels) {
            sizes.push_back({picture.pixels, picture.width, picture.height, picture.width});
        }
    }
    Display::Instance().SetIcon(window.handle, sizes);
}

void ShowShape(const Window& window) {
    if (!window.top || !window.top->onDisplay) {
        return;
    }
    const RECT frame = DesktopFrameOf(window);
    graphics::Region shape = ShapeOf(window);
    const graphics::Region covered = CoveredPartOf(window);
    // Remembered for CutPopups(), which would otherwise pass over a popup that is no longer
    // covered and leave it cut.
    window.top->isCut = !covered.IsEmpty();
    if (window.top->isCut) {
        // An unshaped window has no region to cut from, so the cut starts from its whole
        // rectangle.
        shape = window.shaped ? shape : graphics::Region(CRect(0, 0, window.Width(), window.Height()));
        shape -= covered;
        if (shape.IsEmpty()) {
            shape.SetRect({-1, -1, 0, 0});  // no shape at all would be the whole window
        }
    }
    // From the window's corner to the surface's: with a frame of 8 at the left and 30 at the top,
    // the point 8, 30 becomes 0, 0.
    shape.Offset(-frame.left, -frame.top);
    if (window.shaped || window.top->isCut) {
        Display::Instance().SetShape(window.handle, {shape.begin(), shape.end()});
    } else if (!window.top->options.decorated) {
        // An empty list makes the window whole again after a cut or a shape has ended.
        Display::Instance().SetShape(window.handle, {});
    }
}

void CutPopups() {
    for (const Window* window = Desktop().firstChild; window; window = window->next) {
        // Popups that were cut are looked at again even if nothing covers them now; windows that
        // neither are nor were covered cost no call to the desktop.
        if (window->top->isCut || !CoveredPartOf(*window).IsEmpty()) {
            ShowShape(*window);
        }
    }
}

void Present() {
    lastPresented = GetTickCount64();
    for (Window* window = Desktop().firstChild; window; window = window->next) {
        TopLevelData& top = *window->top;
        // A hidden window keeps its dirty region, and is presented after it is shown again.
        if (!top.onDisplay || !top.surface->IsDirty() || !(window->style & WS_VISIBLE)) {
            continue;
        }
        const graphics::Region dirty = top.surface->TakeDirty();
        // The keyed copy has to be brought up to date before Present(), as it is what the desktop
        // shows. Only the dirty part is copied.
        if (top.keyed) {
            CopyWithoutKey(*top.surface, *top.keyed, dirty, PixelOf(top.colorKey));
        }
        Display::Instance().Present(window->handle, {dirty.begin(), dirty.end()});
    }
}

void PresentIfDue() {
    if (GetTickCount64() - lastPresented >= kFrameMilliseconds) {
        Present();
    }
}

}  // namespace windows

using namespace windows;

BOOL AreLayeredWindowsAvailable() {
    return Display::Instance().MixesWindows();
}

BOOL SetLayeredWindowAttributes(HWND handle, COLORREF key, BYTE alpha, DWORD flags) {
    Window* window = Find(handle);
    if (!window || !window->top || !(window->exStyle & WS_EX_LAYERED)) {
        return FALSE;
    }
    TopLevelData& top = *window->top;
    // Kept even if the window isn't on the display yet; FitSurface() and Create() read the values
    // when it is first shown.
    top.colorKey = key;
    top.alpha = alpha;
    top.layeredFlags = flags;
    if (top.onDisplay) {
        FitSurface(*window);
        RefreshOnDisplay(*window);
    }
    return TRUE;
}

BOOL UpdateLayeredWindow(HWND handle, HDC, POINT* position, SIZE* size, HDC source, POINT* sourcePoint, COLORREF,
                         BLENDFUNCTION* blend, DWORD flags) {
    Window* window = Find(handle);
    if (!window || !window->top || !(window->exStyle & WS_EX_LAYERED)) {
        return FALSE;
    }
    if (position || size) {
        const CRect now = window->rect;
        const CPoint corner = position ? *position : now.TopLeft();
        const CSize extent = size ? *size : now.Size();
        SetWindowPos(handle, nullptr, corner.x, corner.y, extent.cx, extent.cy, SWP_NOZORDER | SWP_NOACTIVATE);
        // SetWindowPos() sends messages, and the program may destroy the window while it handles
        // them, so the old pointer can't be used further.
        if (!(window = Find(handle))) {
            return FALSE;
        }
    }
    const graphics::DrawingTarget from = graphics::GetContextTarget(source);
    if (!from.surface) {
        // Without a source the call only moves or sizes the window, and has succeeded; a source
        // without a surface is a failure.
        return source == nullptr;
    }
    TopLevelData& top = *window->top;
    top.pictured = true;
    // The content now comes from the caller's picture, so painting that is still due is dropped.
    window->update.Clear();
    window->eraseNeeded = window->frameInvalid = false;
    if (blend && (flags & ULW_ALPHA)) {
        // The constant alpha isn't worked into the pixels: RefreshOnDisplay() passes it on as the
        // opacity of the whole window.
        top.alpha = blend->SourceConstantAlpha;
        top.layeredFlags = LWA_ALPHA;
    }
    // Has to come before the copy: it may replace or resize the surface that `target` refers to
    // below.
    FitSurface(*window);
    RefreshOnDisplay(*window);

    // Without AC_SRC_ALPHA the source's alpha byte means nothing and is set to opaque: 0x00102030
    // becomes 0xFF102030.
    const bool ownAlpha = blend && (flags & ULW_ALPHA) && (blend->AlphaFormat & AC_SRC_ALPHA);
    const CPoint start = CPoint(from.origin) + (sourcePoint ? CPoint(*sourcePoint) : CPoint());
    Surface& target = *top.surface;
    // Only what both surfaces have is copied. With a start of 10, a target 100 wide and a source
    // 80 wide, columns 10 to 79 go to 0 to 69, and the rest of the target stays as it was.
    const RECT common = CRect(start, CSize(target.Width(), target.Height())) & from.surface->Bounds();
    for (int y = common.top; y < common.bottom; ++y) {
        std::transform(from.surface->Row(y) + common.left, from.surface->Row(y) + common.right,
                       target.Row(y - start.y) + (common.left - start.x),
                       [&](DWORD pixel) { return ownAlpha ? pixel : pixel | kOpaque; });
    }
    target.AddDirty(target.Bounds());
    return TRUE;
}
