#pragma once

// Tables of keyboard shortcuts.

#include "platform/base/Types.h"
#include "platform/windows/queue/MessageLoop.h"

inline constexpr BYTE FVIRTKEY = 0x01;  ///< `key` is a virtual key, not a character
inline constexpr BYTE FNOINVERT = 0x02;
inline constexpr BYTE FSHIFT = 0x04;
inline constexpr BYTE FCONTROL = 0x08;
inline constexpr BYTE FALT = 0x10;

struct ACCEL {
    BYTE fVirt;
    WORD key;
    WORD cmd;
};
using LPACCEL = ACCEL*;

/// The same resource gives the same table each time. It is to be destroyed as often as it was loaded.
HACCEL LoadAccelerators(HINSTANCE module, LPCTSTR name);
HACCEL CreateAcceleratorTable(const ACCEL* entries, int count);
/// One holder more, who destroys it too. FALSE: there is no such table.
BOOL HoldAcceleratorTable(HACCEL table);
/// The table ends with its last holder. FALSE: it has others.
BOOL DestroyAcceleratorTable(HACCEL table);
/// Answers how many were copied, without a buffer how many there are.
int CopyAcceleratorTable(HACCEL table, ACCEL* entries, int room);
/// Sends the command of the matching entry: WM_SYSCOMMAND when it stands in the system menu, else WM_COMMAND with 1 in
/// the high word. An item that is disabled in the window's menu takes the key and sends nothing.
int TranslateAccelerator(HWND window, HACCEL table, MSG* message);
