#pragma once

// The animation control: its styles, messages and notifications.

#include "platform/base/Types.h"

inline constexpr LPCTSTR ANIMATE_CLASS = u"SysAnimate32";

inline constexpr DWORD ACS_CENTER = 0x0001;
inline constexpr DWORD ACS_TRANSPARENT = 0x0002;
/// Plays from the moment it has a clip.
inline constexpr DWORD ACS_AUTOPLAY = 0x0004;

/// Module in wParam, the clip's name or number in lParam; a null name closes the clip. TRUE: it is open.
inline constexpr UINT ACM_OPEN = 0x0467;
/// How often in wParam (-1: for ever), first and last frame in lParam (-1: the last there is).
inline constexpr UINT ACM_PLAY = 0x0465;
inline constexpr UINT ACM_STOP = 0x0466;
inline constexpr UINT ACM_ISPLAYING = 0x0468;

inline constexpr int ACN_START = 1;
inline constexpr int ACN_STOP = 2;
