/*
 * Answers questions about sizes, settings and monitors from fixed tables and from the monitor list
 * of desktop::Display. GetSystemMetrics looks in its table of constant sizes first and leaves the
 * rest to ScreenMetric, which works from the monitors and calls back for the frame sizes it adds.
 * SystemParametersInfo goes the other way round: structured answers first, then a table of plain
 * numbers. The monitor functions choose by geometry and hand out positions in the list as handles.
 * The list is fetched anew on each call and nothing is kept here, so a handle holds only as long
 * as the order of the monitors does.
 */
#include "platform/windows/display/Metrics.h"

#include <algorithm>
#include <cstdlib>
#include <utility>
#include <vector>

#include "platform/base/Geometry.h"
#include "platform/desktop/Display.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/display/ColorScheme.h"
#include "platform/windows/tree/Placement.h"
#include "platform/windows/tree/Window.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

namespace {

constexpr int kStandardResolution = 96;

/// Sizes at 96 dots an inch, in pairs of number and value; those that are read by eye grow with the resolution.
struct Metric {
    int which;
    int value;
    // False for thin lines, mouse tolerances and counts. Five mouse buttons must stay five at any
    // resolution.
    bool scales;
};
// A number listed here never reaches ScreenMetric, so whatever depends on the monitors must stay
// out of this table.
constexpr Metric kMetrics[] = {
    {SM_CXVSCROLL, 17, true},    {SM_CYHSCROLL, 17, true},     {SM_CYVSCROLL, 17, true},
    {SM_CXHSCROLL, 17, true},    {SM_CYVTHUMB, 17, true},      {SM_CXHTHUMB, 17, true},
    {SM_CYCAPTION, 23, true},    {SM_CYSMCAPTION, 23, true},   {SM_CXBORDER, 1, false},
    {SM_CYBORDER, 1, false},     {SM_CXDLGFRAME, 3, false},    {SM_CYDLGFRAME, 3, false},
    {SM_CXFRAME, 4, false},      {SM_CYFRAME, 4, false},       {SM_CXEDGE, 2, false},
    {SM_CYEDGE, 2, false},       {SM_CXICON, 32, true},        {SM_CYICON, 32, true},
    {SM_CXSMICON, 16, true},     {SM_CYSMICON, 16, true},      {SM_CXCURSOR, 32, true},
    {SM_CYCURSOR, 32, true},     {SM_CYMENU, 20, true},        {SM_CXMENUSIZE, 19, true},
    {SM_CYMENUSIZE, 19, true},   {SM_CXMENUCHECK, 15, true},   {SM_CYMENUCHECK, 15, true},
    {SM_CXSIZE, 36, true},       {SM_CYSIZE, 22, true},        {SM_CXSMSIZE, 22, true},
    {SM_CYSMSIZE, 22, true},     {SM_CXMIN, 136, true},        {SM_CYMIN, 39, true},
    {SM_CXMINTRACK, 136, true},  {SM_CYMINTRACK, 39, true},    {SM_CXMINIMIZED, 160, true},
    {SM_CYMINIMIZED, 31, true},  {SM_CXMINSPACING, 160, true}, {SM_CYMINSPACING, 31, true},
    {SM_CXDOUBLECLK, 8, false},  {SM_CYDOUBLECLK, 8, false},   {SM_CXDRAG, 4, false},
    {SM_CYDRAG, 4, false},       {SM_CXFOCUSBORDER, 1, false}, {SM_CYFOCUSBORDER, 1, false},
    {SM_MOUSEPRESENT, 1, false}, {SM_CMOUSEBUTTONS, 5, false}, {SM_MOUSEWHEELPRESENT, 1, false},
};

std::vector<desktop::Monitor> Monitors() {
    return desktop::Display::Instance().Monitors();
}

/// Its place in the list plus 1 is a monitor's handle.
HMONITOR HandleOf(std::size_t index) {
    // The added 1 keeps the first monitor's handle from being null, which tells callers that there
    // is no monitor.
    return reinterpret_cast<HMONITOR>(index + 1);
}

// The first monitor marked as primary, or 0 if none is. An empty list gives 0 too, so callers must
// check for that before they use the index.
std::size_t PrimaryIndex(const std::vector<desktop::Monitor>& monitors) {
    const auto primary = std::ranges::find(monitors, true, &desktop::Monitor::primary);
    return primary == monitors.end() ? 0 : static_cast<std::size_t>(primary - monitors.begin());
}

// Without any monitor a default Monitor stands in, so that ScreenMetric can read its rectangles
// without a check.
desktop::Monitor Primary() {
    const auto monitors = Monitors();
    return monitors.empty() ? desktop::Monitor{} : monitors[PrimaryIndex(monitors)];
}

// The smallest rectangle around all monitors. Its corner is negative where a monitor stands left
// of or above the origin, which is why the corner has metrics of its own.
CRect WholeDesktop() {
    CRect whole;
    for (const desktop::Monitor& monitor : Monitors()) {
        whole |= monitor.bounds;
    }
    return whole;
}

// The square of the gap between two rectangles; an axis on which they overlap adds 0. With gaps of
// 80 across and 20 down it is 6400 + 400 = 6800. The root is not needed, as the results are only
// compared, and 64 bits hold the squares.
std::int64_t Distance(const RECT& from, const RECT& to) {
    const std::int64_t dx = std::max({from.left - to.right, to.left - from.right, 0});
    const std::int64_t dy = std::max({from.top - to.bottom, to.top - from.bottom, 0});
    return dx * dx + dy * dy;
}

// Rectangles that lie apart have an empty intersection and so an area of 0, which MonitorFromRect
// takes as a miss. The width is widened first, so that the product is computed in 64 bits.
std::int64_t CommonArea(const RECT& first, const RECT& second) {
    const CRect common = CRect(first) & second;
    return std::int64_t{common.Width()} * common.Height();
}

// The metrics that follow the monitors. The calls to GetSystemMetrics from here end in kMetrics,
// so they don't come back. A number that neither place knows gives 0, for example SM_SWAPBUTTON.
int ScreenMetric(int which) {
    switch (which) {
        case SM_CXSCREEN:
            return CRect(Primary().bounds).Width();
        case SM_CYSCREEN:
            return CRect(Primary().bounds).Height();
        case SM_CXFULLSCREEN:
            return CRect(Primary().workArea).Width();
        case SM_CYFULLSCREEN:
            // The client height of a maximized window: a work area of 1040 less a caption of 23
            // leaves 1017.
            return CRect(Primary().workArea).Height() - GetSystemMetrics(SM_CYCAPTION);
        case SM_CXMAXIMIZED:
            // A maximized window pushes its sizing border out over the edges on both sides: a work
            // area of 1920 and a border of 4 make 1928.
            return CRect(Primary().workArea).Width() + 2 * GetSystemMetrics(SM_CXFRAME);
        case SM_CYMAXIMIZED:
            return CRect(Primary().workArea).Height() + 2 * GetSystemMetrics(SM_CYFRAME);
        case SM_XVIRTUALSCREEN:
            return WholeDesktop().left;
        case SM_YVIRTUALSCREEN:
            return WholeDesktop().top;
        case SM_CXVIRTUALSCREEN:
            return WholeDesktop().Width();
        case SM_CYVIRTUALSCREEN:
            return WholeDesktop().Height();
        case SM_CXMAXTRACK:
            // The limit for sizing by hand spans all monitors, not only the primary one: 1920 + 2
            // * 4 + 2 = 1930 on a single screen of that width.
            return WholeDesktop().Width() + 2 * GetSystemMetrics(SM_CXFRAME) + GetSystemMetrics(SM_CXEDGE);
        case SM_CYMAXTRACK:
            return WholeDesktop().Height() + 2 * GetSystemMetrics(SM_CYFRAME) + GetSystemMetrics(SM_CYEDGE);
        case SM_CMONITORS:
            return static_cast<int>(Monitors().size());
        default:
            return 0;
    }
}

/// Settings that are numbers. The user's desktop has no word on most of them, so these are the usual values.
constexpr std::pair<UINT, int> kNumbers[] = {
    {SPI_GETBEEP, TRUE},
    {SPI_GETBORDER, 1},
    {SPI_GETKEYBOARDSPEED, 31},
    {SPI_GETKEYBOARDDELAY, 1},
    {SPI_GETDRAGFULLWINDOWS, TRUE},
    {SPI_GETKEYBOARDPREF, FALSE},
    {SPI_GETSCREENREADER, FALSE},
    {SPI_GETFONTSMOOTHING, TRUE},
    {SPI_GETMOUSEHOVERWIDTH, 4},
    {SPI_GETMOUSEHOVERHEIGHT, 4},
    {SPI_GETMOUSEHOVERTIME, 400},
    {SPI_GETWHEELSCROLLLINES, 3},
    {SPI_GETMENUSHOWDELAY, 400},
    {SPI_GETWHEELSCROLLCHARS, 3},
    {SPI_GETMENUANIMATION, FALSE},
    {SPI_GETCOMBOBOXANIMATION, FALSE},
    {SPI_GETLISTBOXSMOOTHSCROLLING, FALSE},
    {SPI_GETGRADIENTCAPTIONS, FALSE},
    {SPI_GETKEYBOARDCUES, FALSE},
    {SPI_GETHOTTRACKING, TRUE},
    {SPI_GETMENUFADE, FALSE},
    {SPI_GETTOOLTIPANIMATION, FALSE},
    {SPI_GETDROPSHADOW, FALSE},
    {SPI_GETFLATMENU, TRUE},
    {SPI_GETCARETWIDTH, 1},
};

}  // namespace

}  // namespace windows

using namespace windows;

int GetSystemMetrics(int which) {
    const Metric* metric = std::ranges::find(kMetrics, which, &Metric::which);
    if (metric == std::end(kMetrics)) {
        return ScreenMetric(which);
    }
    // MulDiv rounds to the nearest number instead of cutting off: a caption of 23 at 120 dots an
    // inch is 28.75 and becomes 29.
    return metric->scales ? MulDiv(metric->value, GetScreenResolution(), kStandardResolution) : metric->value;
}

// The action alone decides what `value` must point to: a RECT, a LOGFONT, one of the structures or
// an int. The two unnamed parameters have no influence. For an unknown action `value` stays
// untouched.
BOOL SystemParametersInfo(UINT action, UINT, LPVOID value, UINT) {
    switch (action) {
        case SPI_GETWORKAREA:
            *static_cast<RECT*>(value) = Primary().workArea;
            return TRUE;
        case SPI_GETICONTITLELOGFONT:
            return GetObject(GetStockObject(DEFAULT_GUI_FONT), sizeof(LOGFONT), value) != 0;
        case SPI_GETHIGHCONTRAST:
            // Only the flags are written; the other fields keep what the caller put there.
            static_cast<HIGHCONTRAST*>(value)->dwFlags =
                GetColorScheme() == ColorScheme::OnBlack || GetColorScheme() == ColorScheme::OnWhite
                    ? HCF_HIGHCONTRASTON
                    : 0;
            return TRUE;
        case SPI_GETNONCLIENTMETRICS: {
            auto& metrics = *static_cast<NONCLIENTMETRICS*>(value);
            LOGFONT font{};
            GetObject(GetStockObject(DEFAULT_GUI_FONT), sizeof font, &font);
            // The list is matched to the fields by position, so it must follow the order of
            // NONCLIENTMETRICS exactly. The caller's cbSize is read into the new value before the
            // assignment replaces the old one, and so survives.
            metrics = {metrics.cbSize,
                       GetSystemMetrics(SM_CXBORDER),
                       GetSystemMetrics(SM_CXVSCROLL),
                       GetSystemMetrics(SM_CYHSCROLL),
                       GetSystemMetrics(SM_CXSIZE),
                       GetSystemMetrics(SM_CYSIZE),
                       font,
                       GetSystemMetrics(SM_CXSMSIZE),
                       GetSystemMetrics(SM_CYSMSIZE),
                       font,
                       GetSystemMetrics(SM_CXMENUSIZE),
                       GetSystemMetrics(SM_CYMENUSIZE),
                       font,
                       font,
                       font,
                       0};
            return TRUE;
        }
        default:
            break;
    }
    // All settings in this table are written as an int, those that mean yes or no included.
    const auto* number = std::ranges::find(kNumbers, action, &std::pair<UINT, int>::first);
    if (number == std::end(kNumbers)) {
        return FALSE;
    }
    *static_cast<int*>(value) = number->second;
    return TRUE;
}

// Overlap comes first, and `fallback` counts only when the rectangle touches no monitor. Without
// monitors the result is null whatever the fallback.
HMONITOR MonitorFromRect(const RECT* rect, DWORD fallback) {
    const auto monitors = Monitors();
    if (monitors.empty()) {
        return nullptr;
    }
    // With two screens 1920 wide side by side, a window from 1800 to 2100 has 120 columns on the
    // first and 180 on the second, so the second wins. On a tie the earlier one in the list does.
    const auto most = std::ranges::max_element(
        monitors, {}, [&](const desktop::Monitor& monitor) { return CommonArea(monitor.bounds, *rect); });
    // The search names a monitor even if all areas are 0, so the hit itself has to be checked.
    if (CommonArea(most->bounds, *rect) > 0) {
        return HandleOf(static_cast<std::size_t>(most - monitors.begin()));
    }
    if (fallback == MONITOR_DEFAULTTONULL) {
        return nullptr;
    }
    if (fallback == MONITOR_DEFAULTTOPRIMARY) {
        return HandleOf(PrimaryIndex(monitors));
    }
    // Reached with any fallback other than the two above, so nearest is also the answer to an
    // unknown value.
    const auto nearest = std::ranges::min_element(
        monitors, {}, [&](const desktop::Monitor& monitor) { return Distance(monitor.bounds, *rect); });
    return HandleOf(static_cast<std::size_t>(nearest - monitors.begin()));
}

HMONITOR MonitorFromPoint(POINT point, DWORD fallback) {
    // An empty rectangle has no area in common with anything, so the point is widened to the one
    // pixel that it names.
    const RECT pixel{point.x, point.y, point.x + 1, point.y + 1};
    return MonitorFromRect(&pixel, fallback);
}

HMONITOR MonitorFromWindow(HWND window, DWORD fallback) {
    RECT rect{};
    GetWindowRect(window, &rect);
    // A minimized window stands nowhere, but belongs where it will return to.
    if (const Window* found = Find(window); found && found->IsTopLevel() && (found->style & WS_MINIMIZE)) {
        rect = found->normalRect;
    }
    return MonitorFromRect(&rect, fallback);
}

BOOL GetMonitorInfo(HMONITOR monitor, MONITORINFO* info) {
    const auto monitors = Monitors();
    // A null handle wraps round to the largest index, so the one comparison below rejects it
    // together with handles beyond the end of the list.
    const std::size_t index = reinterpret_cast<std::size_t>(monitor) - 1;
    if (index >= monitors.size()) {
        return FALSE;
    }
    const desktop::Monitor& found = monitors[index];
    info->rcMonitor = found.bounds;
    info->rcWork = found.workArea;
    info->dwFlags = found.primary ? MONITORINFOF_PRIMARY : 0;
    return TRUE;
}
