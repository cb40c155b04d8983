#pragma once

#include "platform/base/Types.h"

inline constexpr DWORD SND_SYNC = 0x0000;
inline constexpr DWORD SND_ASYNC = 0x0001;
inline constexpr DWORD SND_NODEFAULT = 0x0002;
inline constexpr DWORD SND_PURGE = 0x0040;
inline constexpr DWORD SND_NOWAIT = 0x2000;
inline constexpr DWORD SND_ALIAS = 0x00010000;
inline constexpr DWORD SND_FILENAME = 0x00020000;

/// Plays a file, or what the desktop's sound theme has for an alias such as "MenuPopup"; no name stops what is playing.
/// FALSE when there is no such sound or nothing to play it with. From any thread.
BOOL PlaySound(LPCTSTR sound, HMODULE module, DWORD flags);
