#pragma once

#include <algorithm>
#include <cstdlib>
#include <iterator>

#include "platform/windows/display/Metrics.h"
#include "platform/windows/input/Input.h"
#include "platform/windows/queue/Messages.h"

namespace windows {

/// Of two quick presses the second comes as a double click. Answers the press that such a message is, and any other
/// message as it is.
constexpr UINT PressOf(UINT message) {
    constexpr UINT kFromPress = WM_LBUTTONDBLCLK - WM_LBUTTONDOWN;
    constexpr UINT kDoubleClicks[] = {WM_LBUTTONDBLCLK,   WM_RBUTTONDBLCLK,   WM_MBUTTONDBLCLK,
                                      WM_NCLBUTTONDBLCLK, WM_NCRBUTTONDBLCLK, WM_NCMBUTTONDBLCLK};
    return std::ranges::find(kDoubleClicks, message) != std::end(kDoubleClicks) ? message - kFromPress : message;
}

/// Whether one press follows another so soon and so near that both are a double click.
inline bool AreDoubleClick(DWORD time, POINT point, DWORD secondTime, POINT secondPoint) {
    return secondTime - time <= GetDoubleClickTime() &&
           std::abs(secondPoint.x - point.x) <= GetSystemMetrics(SM_CXDOUBLECLK) / 2 &&
           std::abs(secondPoint.y - point.y) <= GetSystemMetrics(SM_CYDOUBLECLK) / 2;
}

}  // namespace windows
