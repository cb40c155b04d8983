#pragma once

// The track bar: its styles and messages. It reports to the parent with WM_HSCROLL or WM_VSCROLL.

#include "platform/base/Types.h"

inline constexpr LPCTSTR TRACKBAR_CLASS = u"msctls_trackbar32";

inline constexpr DWORD TBS_AUTOTICKS = 0x0001;
inline constexpr DWORD TBS_VERT = 0x0002;
inline constexpr DWORD TBS_HORZ = 0x0000;
inline constexpr DWORD TBS_TOP = 0x0004;
inline constexpr DWORD TBS_BOTTOM = 0x0000;
inline constexpr DWORD TBS_LEFT = 0x0004;
inline constexpr DWORD TBS_RIGHT = 0x0000;
inline constexpr DWORD TBS_BOTH = 0x0008;
inline constexpr DWORD TBS_NOTICKS = 0x0010;
inline constexpr DWORD TBS_ENABLESELRANGE = 0x0020;
inline constexpr DWORD TBS_NOTHUMB = 0x0080;

inline constexpr UINT TBM_GETPOS = 0x0400;
inline constexpr UINT TBM_GETRANGEMIN = 0x0401;
inline constexpr UINT TBM_GETRANGEMAX = 0x0402;
/// The inner tick's value; -1 when there is no such tick.
inline constexpr UINT TBM_GETTIC = 0x0403;
inline constexpr UINT TBM_SETTIC = 0x0404;
inline constexpr UINT TBM_SETPOS = 0x0405;
inline constexpr UINT TBM_SETRANGE = 0x0406;
inline constexpr UINT TBM_SETRANGEMIN = 0x0407;
inline constexpr UINT TBM_SETRANGEMAX = 0x0408;
inline constexpr UINT TBM_CLEARTICS = 0x0409;
inline constexpr UINT TBM_SETSEL = 0x040A;
inline constexpr UINT TBM_SETSELSTART = 0x040B;
inline constexpr UINT TBM_SETSELEND = 0x040C;
/// The inner tick's place; -1 when there is no such tick.
inline constexpr UINT TBM_GETTICPOS = 0x040F;
/// Counts the ticks at both ends, too.
inline constexpr UINT TBM_GETNUMTICS = 0x0410;
inline constexpr UINT TBM_GETSELSTART = 0x0411;
inline constexpr UINT TBM_GETSELEND = 0x0412;
inline constexpr UINT TBM_CLEARSEL = 0x0413;
inline constexpr UINT TBM_SETTICFREQ = 0x0414;
inline constexpr UINT TBM_SETPAGESIZE = 0x0415;
inline constexpr UINT TBM_GETPAGESIZE = 0x0416;
inline constexpr UINT TBM_SETLINESIZE = 0x0417;
inline constexpr UINT TBM_GETLINESIZE = 0x0418;
inline constexpr UINT TBM_GETTHUMBRECT = 0x0419;
/// Always as if the bar lay: of a standing one, x and y are exchanged.
inline constexpr UINT TBM_GETCHANNELRECT = 0x041A;

/// Codes of the scroll messages.
inline constexpr UINT TB_LINEUP = 0;
inline constexpr UINT TB_LINEDOWN = 1;
inline constexpr UINT TB_PAGEUP = 2;
inline constexpr UINT TB_PAGEDOWN = 3;
inline constexpr UINT TB_THUMBPOSITION = 4;
inline constexpr UINT TB_THUMBTRACK = 5;
inline constexpr UINT TB_TOP = 6;
inline constexpr UINT TB_BOTTOM = 7;
inline constexpr UINT TB_ENDTRACK = 8;
