#pragma once

// The tab control: its styles, messages and notifications.

#include "platform/controls/common/Notifications.h"
#include "platform/windows/queue/MessageLoop.h"

inline constexpr LPCTSTR WC_TABCONTROL = u"SysTabControl32";

/// Several rows; else arrows move through the tabs that find no room.
inline constexpr DWORD TCS_MULTILINE = 0x0200;

inline constexpr UINT TCIF_TEXT = 0x0001;
inline constexpr UINT TCIF_IMAGE = 0x0002;
inline constexpr UINT TCIF_PARAM = 0x0008;

struct TCITEM {
    UINT mask;
    DWORD dwState;
    DWORD dwStateMask;
    LPWSTR pszText;
    int cchTextMax;
    int iImage;
    LPARAM lParam;
};
using LPTCITEM = TCITEM*;

inline constexpr UINT TCHT_NOWHERE = 0x0001;
inline constexpr UINT TCHT_ONITEMICON = 0x0002;
inline constexpr UINT TCHT_ONITEMLABEL = 0x0004;
inline constexpr UINT TCHT_ONITEM = TCHT_ONITEMICON | TCHT_ONITEMLABEL;

struct TCHITTESTINFO {
    POINT pt;
    UINT flags;
};
using LPTCHITTESTINFO = TCHITTESTINFO*;

inline constexpr UINT TCM_GETIMAGELIST = 0x1302;
inline constexpr UINT TCM_SETIMAGELIST = 0x1303;
inline constexpr UINT TCM_GETITEMCOUNT = 0x1304;
inline constexpr UINT TCM_DELETEITEM = 0x1308;
inline constexpr UINT TCM_DELETEALLITEMS = 0x1309;
inline constexpr UINT TCM_GETITEMRECT = 0x130A;
inline constexpr UINT TCM_GETCURSEL = 0x130B;
/// Tells the parent nothing.
inline constexpr UINT TCM_SETCURSEL = 0x130C;
inline constexpr UINT TCM_HITTEST = 0x130D;
/// TRUE: from the area of a page to that of the whole control; FALSE: back.
inline constexpr UINT TCM_ADJUSTRECT = 0x1328;
inline constexpr UINT TCM_GETROWCOUNT = 0x132C;
inline constexpr UINT TCM_GETCURFOCUS = 0x132F;
/// Like a choice of the user: the parent is told, and may refuse.
inline constexpr UINT TCM_SETCURFOCUS = 0x1330;
inline constexpr UINT TCM_GETITEM = 0x133C;
inline constexpr UINT TCM_SETITEM = 0x133D;
inline constexpr UINT TCM_INSERTITEM = 0x133E;

inline constexpr int TCN_KEYDOWN = -550;
inline constexpr int TCN_SELCHANGE = -551;
/// TRUE as an answer keeps the present tab.
inline constexpr int TCN_SELCHANGING = -552;

struct NMTCKEYDOWN {
    NMHDR hdr;
    WORD wVKey;
    UINT flags;
};

namespace controls {

/// A dialog asks this of its controls; wParam is a letter in upper case. TRUE: it is underlined on a tab of the
/// control, whose page has come in front. Of several the next one comes.
inline const UINT kFollowTabLetter = ::RegisterWindowMessage(u"FollowTabLetter");

}  // namespace controls
