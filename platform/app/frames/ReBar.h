#pragma once

#include "platform/app/core/Wnd.h"

// What a strip of bands is asked, in messages. Bands count from 0.

inline constexpr UINT RB_DELETEBAND = 0x0402;
inline constexpr UINT RB_GETBANDCOUNT = 0x040C;
inline constexpr UINT RB_GETROWCOUNT = 0x040D;
inline constexpr UINT RB_IDTOINDEX = 0x0410;
inline constexpr UINT RB_INSERTBANDW = 0x040A;
inline constexpr UINT RB_INSERTBAND = RB_INSERTBANDW;
inline constexpr UINT RB_SETBANDINFOW = 0x040B;
inline constexpr UINT RB_SETBANDINFO = RB_SETBANDINFOW;
inline constexpr UINT RB_GETBARHEIGHT = 0x041B;
inline constexpr UINT RB_GETBANDINFOW = 0x041C;
inline constexpr UINT RB_GETBANDINFO = RB_GETBANDINFOW;
inline constexpr UINT RB_SHOWBAND = 0x0423;

/// For `fMask`: which fields count.
inline constexpr UINT RBBIM_STYLE = 0x0001;
inline constexpr UINT RBBIM_CHILD = 0x0010;
inline constexpr UINT RBBIM_CHILDSIZE = 0x0020;
inline constexpr UINT RBBIM_SIZE = 0x0040;
inline constexpr UINT RBBIM_ID = 0x0100;
inline constexpr UINT RBBIM_IDEALSIZE = 0x0200;
inline constexpr UINT RBBIM_LPARAM = 0x0400;

inline constexpr UINT RBBS_BREAK = 0x0001;  ///< it begins a row
inline constexpr UINT RBBS_HIDDEN = 0x0008;
inline constexpr UINT RBBS_NOGRIPPER = 0x0100;

struct REBARBANDINFO {
    UINT cbSize;
    UINT fMask;   ///< RBBIM_ bits
    UINT fStyle;  ///< RBBS_ bits
    HWND hwndChild;
    UINT cxMinChild;
    UINT cyMinChild;
    UINT cx;
    UINT wID;
    UINT cxIdeal;
    LPARAM lParam;
};

/// A strip that holds other bars, for programs that ask whether a bar lies in one. The library's own is none of these.
class CReBar : public CWnd {
    DECLARE_DYNAMIC(CReBar)
};
