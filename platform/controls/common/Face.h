#pragma once

#include "platform/base/Types.h"

// How the standard controls look: one place for their colours, frames and marks, so that they are of one family and
// follow the system's colours and resolution.

namespace controls {

struct FaceState {
    bool isEnabled = true;
    bool isHot = false;
    bool isPressed = false;
    bool isFocused = false;
    bool isDefault = false;
};

/// From pixels at 100 % to pixels at the screen's resolution.
int Scale(int pixels);
/// `share` percent of the second colour in the first.
COLORREF Mix(COLORREF first, COLORREF second, int share);
COLORREF TextColor(const FaceState& state);

/// Push buttons and the buttons of other controls. `flat`: without a frame while nothing is happening.
void DrawButtonFace(HDC context, const RECT& rect, const FaceState& state, bool flat = false);
/// The frame of edits, lists and combo boxes: one pixel at any resolution, as thick as a window's own border.
void DrawFieldFrame(HDC context, const RECT& rect, const FaceState& state);
/// 0 clear, 1 checked, 2 undecided. The box fills the rectangle.
void DrawCheckMark(HDC context, const RECT& rect, int check, const FaceState& state);
void DrawRadioMark(HDC context, const RECT& rect, bool isChecked, const FaceState& state);

/// The rows of lists and trees.
struct RowState {
    bool isSelected = false;
    bool isHot = false;
    bool isActive = false;  ///< the control has the keyboard
    bool isEnabled = true;
};
struct RowColors {
    COLORREF ground;
    COLORREF text;
};
/// `plain` are the colours of a row that nothing happens to.
RowColors ColorsOfRow(const RowState& state, const RowColors& plain);

enum class ArrowDirection { Left, Up, Right, Down };
/// In the middle of the rectangle.
void DrawArrow(HDC context, const RECT& rect, ArrowDirection direction, COLORREF color);
/// Around what has the keyboard, inside the rectangle. `isOnAccent`: on the ground of a selected row.
void DrawFocusMark(HDC context, const RECT& rect, bool isOnAccent = false);

}  // namespace controls
