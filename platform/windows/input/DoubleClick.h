#pragma once

#include <algorithm>
#include <iterator>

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

}  // namespace windows
