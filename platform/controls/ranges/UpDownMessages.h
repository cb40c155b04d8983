/*
 * Styles, messages and the notification of the up-down control, with the numbers that programs for
 * the Windows common controls already use.
 */
#pragma once

#include "platform/windows/queue/MessageData.h"

inline constexpr LPCTSTR UPDOWN_CLASS = u"msctls_updown32";

inline constexpr DWORD UDS_WRAP = 0x0001;
inline constexpr DWORD UDS_SETBUDDYINT = 0x0002;
inline constexpr DWORD UDS_ALIGNRIGHT = 0x0004;
inline constexpr DWORD UDS_ALIGNLEFT = 0x0008;
inline constexpr DWORD UDS_AUTOBUDDY = 0x0010;
inline constexpr DWORD UDS_ARROWKEYS = 0x0020;
inline constexpr DWORD UDS_HORZ = 0x0040;
inline constexpr DWORD UDS_NOTHOUSANDS = 0x0080;

/* Both ends share lParam as 16-bit numbers, the upper one in the low word; UDM_SETRANGE32 takes
   full ints. */
inline constexpr UINT UDM_SETRANGE = 0x0465;
inline constexpr UINT UDM_GETRANGE = 0x0466;
inline constexpr UINT UDM_SETPOS = 0x0467;
inline constexpr UINT UDM_GETPOS = 0x0468;
inline constexpr UINT UDM_SETBUDDY = 0x0469;
inline constexpr UINT UDM_GETBUDDY = 0x046A;
inline constexpr UINT UDM_SETRANGE32 = 0x046F;
inline constexpr UINT UDM_GETRANGE32 = 0x0470;
inline constexpr UINT UDM_SETPOS32 = 0x0471;
inline constexpr UINT UDM_GETPOS32 = 0x0472;

inline constexpr int UDN_DELTAPOS = -722;

/* Comes with WM_NOTIFY before a step; a nonzero answer refuses it. */
struct NMUPDOWN {
    NMHDR hdr;
    int iPos;
    int iDelta;
};
