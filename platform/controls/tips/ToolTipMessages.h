#pragma once

// Tooltips: their styles, messages and notifications.

#include "platform/controls/common/Notifications.h"
#include "platform/controls/tips/TipIcons.h"

inline constexpr LPCTSTR TOOLTIPS_CLASS = u"tooltips_class32";

/// Also while the program's window is not the active one.
inline constexpr DWORD TTS_ALWAYSTIP = 0x01;
inline constexpr DWORD TTS_NOPREFIX = 0x02;
inline constexpr DWORD TTS_BALLOON = 0x40;

/// The tool is the window whose handle stands in `uId`.
inline constexpr UINT TTF_IDISHWND = 0x0001;
inline constexpr UINT TTF_CENTERTIP = 0x0002;
/// The tip watches the tool's messages itself; else they are relayed with TTM_RELAYEVENT.
inline constexpr UINT TTF_SUBCLASS = 0x0010;
/// Shown, moved and hidden by the program alone.
inline constexpr UINT TTF_TRACK = 0x0020;
/// A tracked tip stands exactly where TTM_TRACKPOSITION says.
inline constexpr UINT TTF_ABSOLUTE = 0x0080;

struct TOOLINFO {
    UINT cbSize;
    UINT uFlags;
    HWND hwnd;  ///< gets the notifications
    UINT_PTR uId;
    RECT rect;
    HINSTANCE hinst;
    LPWSTR lpszText;  ///< LPSTR_TEXTCALLBACK: asked for with TTN_GETDISPINFO; a resource number with `hinst`
    LPARAM lParam;
};
using LPTOOLINFO = TOOLINFO*;

/// Kinds of delays, in milliseconds.
inline constexpr WPARAM TTDT_AUTOMATIC = 0;
inline constexpr WPARAM TTDT_RESHOW = 1;
inline constexpr WPARAM TTDT_AUTOPOP = 2;
inline constexpr WPARAM TTDT_INITIAL = 3;

inline constexpr UINT TTM_ACTIVATE = 0x0401;
inline constexpr UINT TTM_SETDELAYTIME = 0x0403;
inline constexpr UINT TTM_RELAYEVENT = 0x0407;
inline constexpr UINT TTM_GETTOOLCOUNT = 0x040D;
inline constexpr UINT TTM_TRACKACTIVATE = 0x0411;
inline constexpr UINT TTM_TRACKPOSITION = 0x0412;
inline constexpr UINT TTM_SETTIPBKCOLOR = 0x0413;
inline constexpr UINT TTM_SETTIPTEXTCOLOR = 0x0414;
inline constexpr UINT TTM_GETDELAYTIME = 0x0415;
inline constexpr UINT TTM_GETTIPBKCOLOR = 0x0416;
inline constexpr UINT TTM_GETTIPTEXTCOLOR = 0x0417;
inline constexpr UINT TTM_SETMAXTIPWIDTH = 0x0418;
inline constexpr UINT TTM_GETMAXTIPWIDTH = 0x0419;
inline constexpr UINT TTM_SETMARGIN = 0x041A;
inline constexpr UINT TTM_GETMARGIN = 0x041B;
inline constexpr UINT TTM_POP = 0x041C;
inline constexpr UINT TTM_UPDATE = 0x041D;
inline constexpr UINT TTM_SETTITLE = 0x0421;
inline constexpr UINT TTM_ADDTOOL = 0x0432;
inline constexpr UINT TTM_DELTOOL = 0x0433;
inline constexpr UINT TTM_NEWTOOLRECT = 0x0434;
inline constexpr UINT TTM_GETTOOLINFO = 0x0435;
inline constexpr UINT TTM_SETTOOLINFO = 0x0436;
inline constexpr UINT TTM_GETTEXT = 0x0438;
inline constexpr UINT TTM_UPDATETIPTEXT = 0x0439;
inline constexpr UINT TTM_ENUMTOOLS = 0x043A;
inline constexpr UINT TTM_GETCURRENTTOOL = 0x043B;

/// The tip has its text and a first place. TRUE as an answer: the parent has placed it.
inline constexpr int TTN_SHOW = -521;
inline constexpr int TTN_POP = -522;
inline constexpr int TTN_GETDISPINFOW = -530;
inline constexpr int TTN_GETDISPINFO = TTN_GETDISPINFOW;
inline constexpr int TTN_NEEDTEXTW = TTN_GETDISPINFOW;
inline constexpr int TTN_NEEDTEXT = TTN_GETDISPINFOW;

struct NMTTDISPINFO {
    NMHDR hdr;
    LPWSTR lpszText;
    WCHAR szText[80];
    HINSTANCE hinst;
    UINT uFlags;
    LPARAM lParam;
};
using LPNMTTDISPINFO = NMTTDISPINFO*;
using TOOLTIPTEXT = NMTTDISPINFO;
