/*
 * Keeps the program's own app bars and shares out the screen's edges among them. A bar registers
 * with ABM_NEW, then asks for a place, which is cut to the room that other programs and earlier
 * bars leave. An accepted strip is reserved with the display, and the bars behind it are told to
 * place themselves again. All of this works on one static list, whose order decides who yields to
 * whom.
 */
#include "platform/windows/display/AppBar.h"

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

#include "platform/base/Geometry.h"
#include "platform/desktop/Display.h"
#include "platform/windows/WindowPlatform.h"

namespace windows {

namespace {

struct Bar {
    HWND window;
    UINT callback;
    UINT edge = ABE_LEFT;
    // Empty until the first ABM_SETPOS that is taken over.
    CRect strip;
};

struct Bars {
    std::vector<Bar> all;  ///< those that came first stand nearer to their edge
    // Indexed by ABE_ edge, 0 to 3.
    std::array<HWND, 4> hiding{};
    /// How much other programs take at each edge. The desktop tells only the sum with this program's own strips, so
    /// it is asked while there are none.
    std::optional<CRect> foreign;
    CRect screen;
};

Bars& TheBars() {
    static Bars bars;
    // Bars of destroyed windows drop out here, which shifts those behind them and ends the
    // validity of iterators to them.
    std::erase_if(bars.all, [](const Bar& bar) { return !IsWindow(bar.window); });
    return bars;
}

/// Whether anything has changed.
bool Measure(Bars& bars) {
    const CRect screen(0, 0, GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN));
    const std::optional<CRect> before = bars.foreign;
    // With no bars at all, all_of is true as well.
    if (!bars.foreign ||
        std::ranges::all_of(bars.all, [](const Bar& bar) { return bar.strip.IsRectEmpty() != FALSE; })) {
        CRect work;
        SystemParametersInfo(SPI_GETWORKAREA, 0, &work, 0);
        // Four thicknesses, not a rectangle: a 1920 x 1080 screen with the work area 0, 0, 1920,
        // 1040 gives 0, 0, 0, 40.
        bars.foreign = CRect(work.left, work.top, screen.right - work.right, screen.bottom - work.bottom);
    }
    // The exchange stands first so that the new screen is stored whatever the other tests say.
    return std::exchange(bars.screen, screen) != screen || !before || *before != *bars.foreign;
}

CRect RoomFor(const Bars& bars, const Bar& asking) {
    CRect room = bars.screen;
    room.DeflateRect(&*bars.foreign);
    // Stops by address, so `asking` must be an element of `all`, not a copy. `foreign` must have
    // been measured before.
    for (const Bar* bar = bars.all.data(); bar != &asking; ++bar) {
        if (!bar->strip.IsRectEmpty()) {
            room.left = std::max(room.left, bar->edge == ABE_LEFT ? bar->strip.right : room.left);
            room.top = std::max(room.top, bar->edge == ABE_TOP ? bar->strip.bottom : room.top);
            room.right = std::min(room.right, bar->edge == ABE_RIGHT ? bar->strip.left : room.right);
            room.bottom = std::min(room.bottom, bar->edge == ABE_BOTTOM ? bar->strip.top : room.bottom);
        }
    }
    return room;
}

void Reserve(const Bar& bar) {
    using desktop::WindowEdge;
    // In the order of the ABE_ values, which index it directly.
    constexpr WindowEdge kEdges[] = {WindowEdge::Left, WindowEdge::Top, WindowEdge::Right, WindowEdge::Bottom};
    desktop::Display::Instance().ReserveEdge(bar.window, kEdges[bar.edge], bar.strip);
}

void TellFrom(std::vector<Bar>::const_iterator first) {
    std::for_each(first, TheBars().all.cend(),
                  [](const Bar& bar) { PostMessage(bar.window, bar.callback, ABN_POSCHANGED, 0); });
}

bool Register(Bars& bars, const APPBARDATA& data) {
    if (!desktop::Display::Instance().PlacesWindows() || !UseFloatingWindow(data.hWnd)) {
        return false;
    }
    if (!bars.foreign) {
        Measure(bars);
    }
    bars.all.push_back({data.hWnd, data.uCallbackMessage, ABE_LEFT, {}});
    return true;
}

bool SwitchHiding(HWND& hiding, const APPBARDATA& data) {
    if (IsWindow(hiding) && hiding != data.hWnd) {
        return false;
    }
    // One window per edge. A non-zero lParam claims it, 0 gives it up; a holder that no longer
    // exists doesn't block it.
    hiding = data.lParam ? data.hWnd : nullptr;
    return true;
}

}  // namespace

void TellAppBars() {
    // Not for the echo of a bar's own strip.
    if (Bars& bars = TheBars(); bars.foreign && Measure(bars)) {
        TellFrom(bars.all.begin());
    }
}

void ReserveAppBarStrip(HWND window) {
    for (const Bar& bar : TheBars().all) {
        if (bar.window == window) {
            Reserve(bar);
        }
    }
}

}  // namespace windows

using namespace windows;

UINT_PTR SHAppBarMessage(DWORD message, APPBARDATA* data) {
    Bars& bars = TheBars();
    // Guards the index into `hiding`.
    const bool hasEdge = data->uEdge <= ABE_BOTTOM;
    if (message == ABM_GETSTATE) {
        return ABS_ALWAYSONTOP;
    }
    if (message == ABM_GETAUTOHIDEBAR) {
        return hasEdge && IsWindow(bars.hiding[data->uEdge]) ? reinterpret_cast<UINT_PTR>(bars.hiding[data->uEdge]) : 0;
    }
    const auto bar = std::ranges::find(bars.all, data->hWnd, &Bar::window);
    if (bar == bars.all.end()) {
        // An unknown window can only register. ABM_NEW from a known one ends in the default case
        // with 0.
        return message == ABM_NEW && Register(bars, *data);
    }
    switch (message) {
        case ABM_REMOVE:
            bar->strip = {};
            Reserve(*bar);
            std::ranges::replace(bars.hiding, data->hWnd, HWND{});
            TellFrom(bars.all.erase(bar));
            return TRUE;
        case ABM_QUERYPOS:
        case ABM_SETPOS: {
            const CRect room = RoomFor(bars, *bar);
            RECT& rect = data->rc;
            // Cuts but doesn't move: with room down to 1040, a strip from 1000 to 1080 comes back
            // only 40 high.
            rect = {std::max(rect.left, room.left), std::max(rect.top, room.top), std::min(rect.right, room.right),
                    std::min(rect.bottom, room.bottom)};
            // An unchanged strip tells nobody, so bars that answer ABN_POSCHANGED with the same
            // place come to rest.
            if (message == ABM_SETPOS && hasEdge && (bar->strip != rect || bar->edge != data->uEdge)) {
                bar->edge = data->uEdge;
                bar->strip = rect;
                Reserve(*bar);
                // Only those behind, as RoomFor ignores later bars.
                TellFrom(bar + 1);
            }
            return hasEdge;
        }
        case ABM_SETAUTOHIDEBAR:
            return hasEdge && SwitchHiding(bars.hiding[data->uEdge], *data);
        default:
            return message == ABM_ACTIVATE || message == ABM_WINDOWPOSCHANGED;
    }
}
