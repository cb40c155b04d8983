#pragma once

#include <optional>

#include "platform/base/Types.h"

// What all controls with scroll bars of their own share.

namespace controls {

/// `page` of `total` units are shown, from `position` on. A bar that is not needed goes, or stays without use.
void ShowScrollState(HWND window, int bar, int total, int page, int position, bool keepsBar);
/// Where WM_HSCROLL or WM_VSCROLL wants to go; may lie outside of the range. The message may come from another bar than
/// the window's own.
int ScrollTarget(HWND window, int bar, WPARAM message, int step = 1);

struct RowsInView {
    int current;  ///< the row that has the keyboard; -1: none
    int top;
    int shown;
    int count;
};
/// The row that an arrow, page or end key leads to. None for other keys, and without rows.
std::optional<int> RowForKey(WPARAM key, const RowsInView& rows);

/// Turns the wheel into lines. Fine wheels send parts of a notch, which add up.
class WheelSteps {
public:
    /// Positive: towards the end. `page` lines are the most.
    int Turn(WPARAM wheel, int page);
    /// The same with one step a notch.
    int TurnNotches(int delta) { return Turn(MAKEWPARAM(0, static_cast<DWORD_PTR>(delta)), 1); }

private:
    int rest_ = 0;
};

}  // namespace controls
