#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/app/drawing/PaintDc.h"
#include "tests/uilib/foundation/Canvas.h"

/// The pixels of a whole window, as it prints itself and as it is on the screen.
struct PrintedAndShown {
    std::vector<COLORREF> printed;
    std::vector<COLORREF> shown;
};

inline PrintedAndShown PrintAndShow(CWnd& window) {
    CRect all;
    window.GetWindowRect(&all);
    all.MoveToXY(0, 0);
    Canvas printed(all.Width(), all.Height());
    window.SendMessage(WM_PRINT, reinterpret_cast<WPARAM>(printed.m_hDC),
                       PRF_NONCLIENT | PRF_CLIENT | PRF_ERASEBKGND | PRF_CHILDREN);
    CWindowDC screen(&window);
    Canvas shown(all.Width(), all.Height());
    shown.BitBlt(0, 0, all.Width(), all.Height(), &screen, 0, 0, SRCCOPY);
    return {printed.Pixels(all), shown.Pixels(all)};
}
