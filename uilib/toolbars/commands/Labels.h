#pragma once

// The texts of buttons and menu items. In a label "&" marks the mnemonic, "&&" is an ampersand, and a tab comes before
// the shortcut.

#include "platform/base/text/Ampersands.h"

/// What follows the first line of the command's string. Empty when there is nothing.
CString CommandTip(UINT command);
CString MenuItemText(HMENU menu, int position);
CString BeforeTab(const CString& label);
