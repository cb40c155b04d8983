#pragma once

#include "platform/base/Types.h"

// What the number of a button or menu item says about it.

/// The item opens a menu.
inline constexpr UINT kSubMenuId = static_cast<UINT>(-1);
/// The item is a bold caption that cannot be chosen.
inline constexpr UINT kMenuLabelId = static_cast<UINT>(-2);
/// An item of the menu that adds and removes buttons, where it stands for no command.
inline constexpr UINT kCustomizeItemId = static_cast<UINT>(-20);

inline constexpr UINT kFirstSystemCommand = 0xF000;
inline constexpr UINT kLastSystemCommand = 0xF1EF;
inline constexpr UINT kFirstWindowListCommand = 0xFF00;
inline constexpr UINT kLastWindowListCommand = 0xFFFF;

/// Neither a separator nor a sub-menu.
constexpr bool IsRealCommand(UINT id) {
    return id != 0 && id != kSubMenuId;
}

/// One of the open documents, or the command that shows more of them.
constexpr bool IsInWindowList(UINT id) {
    return id >= kFirstWindowListCommand && id <= kLastWindowListCommand;
}

/// One of a window's system menu.
constexpr bool IsSystemCommand(UINT id) {
    return id >= kFirstSystemCommand && id <= kLastSystemCommand;
}

/// Frames keep it for themselves: recent files, verbs, system commands, the list of windows, the place of user tools.
BOOL IsStandardCommand(UINT id);

/// The string that the status bar shows for the command.
UINT PromptOf(UINT id);
