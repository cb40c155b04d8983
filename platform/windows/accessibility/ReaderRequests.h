#pragma once

// What windows are asked for screen readers alone, beside what any caller may ask of their objects.

#include "platform/base/Types.h"

/// Sent when a screen reader gives the keyboard to something in the window whose own object doesn't take it. `wParam`
/// is the number of the window's child, `lParam` that of the thing in this child, or CHILDID_SELF. An answer other than
/// 0: it has the keyboard now.
inline constexpr UINT WM_FOCUSITEM = 0x037F;

/// Asks for what readers say behind the name of an item, such as the other columns of its row. `wParam` is the item's
/// number, `lParam` the CString that takes the answer.
inline constexpr UINT WM_DESCRIBEITEM = 0x037D;

/// With this id WM_GETOBJECT asks for an object with all that is in the window, where the one of OBJID_CLIENT has less.
inline constexpr LONG OBJID_ALLITEMS = -100;
