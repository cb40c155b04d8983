/*
 * Translates a window's normal rectangle into screen coordinates, and finds a visible spot for a
 * rectangle saved earlier. Open keeps both the saved rectangle and the one it settled on. ToSave
 * compares the window's present rectangle with the latter, so it needs an Open or a Keep before
 * it.
 */
#include "uilib/foundation/WindowPlacement.h"

#include <algorithm>

#include "platform/windows/display/Metrics.h"
#include "uilib/foundation/GlobalUtils.h"

BOOL GetPlacementOnScreen(const CWnd& window, WINDOWPLACEMENT& placement) {
    if (!window.GetWindowPlacement(&placement)) {
        return FALSE;
    }
    // Windows counts the normal rectangle from the work area, except for tool windows, which
    // already use screen coordinates. With a taskbar 40 high at the top of the first screen, a top
    // of 100 becomes 140.
    if (!(window.GetExStyle() & WS_EX_TOOLWINDOW)) {
        const CRect work = CZavuGlobalUtils::GetWorkArea(::MonitorFromWindow(window, MONITOR_DEFAULTTONEAREST));
        placement.rcNormalPosition = CRect(placement.rcNormalPosition) + work.TopLeft();
    }
    return TRUE;
}

namespace {

/// It may lie on several screens.
bool IsSeenWhole(const CRect& window) {
    // Right and bottom lie just outside the rectangle, so the last pixel is one less.
    const CPoint corners[] = {window.TopLeft(),
                              {window.right - 1, window.top},
                              {window.left, window.bottom - 1},
                              {window.right - 1, window.bottom - 1}};
    return std::ranges::all_of(corners,
                               [](CPoint corner) { return CZavuGlobalUtils::GetWorkArea(corner).PtInRect(corner); });
}

}  // namespace

CRect CZavuKeptPlace::Open(const CRect& saved, const std::vector<CPoint>& taken) {
    m_saved = saved;
    m_opened = saved;
    const CRect screen = CZavuGlobalUtils::GetWorkArea(::MonitorFromRect(&saved, MONITOR_DEFAULTTONEAREST));
    if (!IsSeenWhole(saved)) {
        const CSize size(std::min(saved.Width(), screen.Width()), std::min(saved.Height(), screen.Height()));
        // The size was cut to the screen first, so the lower bound of each clamp cannot exceed the
        // upper. A window 800 wide saved at 2500 opens at 1120 on a screen from 0 to 1920.
        m_opened = CRect(CPoint(std::clamp(saved.left, screen.left, screen.right - size.cx),
                                std::clamp(saved.top, screen.top, screen.bottom - size.cy)),
                         size);
    }
    const int step = 2 * ::GetSystemMetrics(SM_CYCAPTION);
    const CSize least(m_opened.Width() / 2, m_opened.Height() / 2);
    // Steps down and right until the corner is free. At the screen's edge the window is cut
    // instead of pushed back, but never below half its size, which also ends the loop.
    while (std::ranges::find(taken, m_opened.TopLeft()) != taken.end()) {
        const CRect next = m_opened + CSize(step, step);
        const CRect seen = IsSeenWhole(next) ? next : next & screen;
        if (seen.Width() < least.cx || seen.Height() < least.cy) {
            break;  // of very many, some lie over each other
        }
        m_opened = seen;
    }
    return m_opened;
}

CRect CZavuKeptPlace::ToSave(const CRect& present) const {
    // Corner and size are judged apart. If a saved width of 1600 was opened as 1280 and the window
    // is then only moved, the new corner is saved with 1600.
    return {present.TopLeft() == m_opened.TopLeft() ? m_saved.TopLeft() : present.TopLeft(),
            present.Size() == m_opened.Size() ? m_saved.Size() : present.Size()};
}
