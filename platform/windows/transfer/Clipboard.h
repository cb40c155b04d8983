#pragma once

// The clipboard: several formats at once, shared with other programs.

#include "platform/base/Types.h"
#include "platform/base/system/GlobalMemory.h"

inline constexpr UINT CF_TEXT = 1;    ///< one byte a character; made from CF_UNICODETEXT when only that is there
inline constexpr UINT CF_BITMAP = 2;  ///< its data is an HBITMAP, not a block; other programs get and give PNG
inline constexpr UINT CF_UNICODETEXT = 13;

/// FALSE while another window has it open.
BOOL OpenClipboard(HWND owner);
/// What was set since OpenClipboard is offered to other programs now.
BOOL CloseClipboard();
/// Makes the window that opened the clipboard its owner.
BOOL EmptyClipboard();
/// Null when its contents are another program's, or the window is gone.
HWND GetClipboardOwner();
/// The clipboard takes the block over. A format without data reads as empty.
HANDLE SetClipboardData(UINT format, HANDLE data);
/// The clipboard keeps the block: copy what is needed before closing.
HANDLE GetClipboardData(UINT format);
BOOL IsClipboardFormatAvailable(UINT format);
/// The same name, in any case, gives the same number from 0xC000 up.
UINT RegisterClipboardFormat(LPCTSTR name);
int GetClipboardFormatName(UINT format, LPTSTR buffer, int room);
