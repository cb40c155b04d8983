#pragma once

// The header control: its styles, messages and notifications.

#include "platform/controls/common/Notifications.h"

inline constexpr LPCTSTR WC_HEADER = u"SysHeader32";

inline constexpr DWORD HDS_HORZ = 0x0000;
inline constexpr DWORD HDS_BUTTONS = 0x0002;
inline constexpr DWORD HDS_HIDDEN = 0x0008;
inline constexpr DWORD HDS_FILTERBAR = 0x0100;
inline constexpr DWORD HDS_NOSIZING = 0x0800;

inline constexpr UINT HDI_WIDTH = 0x0001;
inline constexpr UINT HDI_TEXT = 0x0002;
inline constexpr UINT HDI_FORMAT = 0x0004;
inline constexpr UINT HDI_LPARAM = 0x0008;
inline constexpr UINT HDI_BITMAP = 0x0010;
inline constexpr UINT HDI_IMAGE = 0x0020;

inline constexpr int HDF_LEFT = 0x0000;
inline constexpr int HDF_RIGHT = 0x0001;
inline constexpr int HDF_CENTER = 0x0002;
inline constexpr int HDF_JUSTIFYMASK = 0x0003;
inline constexpr int HDF_SORTDOWN = 0x0200;
inline constexpr int HDF_SORTUP = 0x0400;
inline constexpr int HDF_IMAGE = 0x0800;
inline constexpr int HDF_BITMAP_ON_RIGHT = 0x1000;
inline constexpr int HDF_BITMAP = 0x2000;
inline constexpr int HDF_STRING = 0x4000;

struct HDITEM {
    UINT mask;
    int cxy;
    LPWSTR pszText;
    HBITMAP hbm;
    int cchTextMax;
    int fmt;
    LPARAM lParam;
    int iImage;
};
using LPHDITEM = HDITEM*;

/// Where the header wants to stand in a client area.
struct HDLAYOUT {
    RECT* prc;
    WINDOWPOS* pwpos;
};
using LPHDLAYOUT = HDLAYOUT*;

inline constexpr UINT HHT_NOWHERE = 0x0001;
inline constexpr UINT HHT_ONHEADER = 0x0002;
inline constexpr UINT HHT_ONDIVIDER = 0x0004;
inline constexpr UINT HHT_ABOVE = 0x0100;
inline constexpr UINT HHT_BELOW = 0x0200;
inline constexpr UINT HHT_TORIGHT = 0x0400;
inline constexpr UINT HHT_TOLEFT = 0x0800;

struct HDHITTESTINFO {
    POINT pt;
    UINT flags;
    int iItem;
};
using LPHDHITTESTINFO = HDHITTESTINFO*;

inline constexpr UINT HDM_GETITEMCOUNT = 0x1200;
inline constexpr UINT HDM_DELETEITEM = 0x1202;
inline constexpr UINT HDM_LAYOUT = 0x1205;
inline constexpr UINT HDM_HITTEST = 0x1206;
inline constexpr UINT HDM_GETITEMRECT = 0x1207;
inline constexpr UINT HDM_SETIMAGELIST = 0x1208;
inline constexpr UINT HDM_GETIMAGELIST = 0x1209;
inline constexpr UINT HDM_INSERTITEM = 0x120A;
inline constexpr UINT HDM_GETITEM = 0x120B;
inline constexpr UINT HDM_SETITEM = 0x120C;
/// The layer's own, for lists that scroll their columns: `wParam` is how much of them is out of sight on the left. The
/// header itself stays where it is, since no window is as wide as many columns can be.
inline constexpr UINT HDM_SCROLLTO = 0x12F0;

inline constexpr int HDN_ITEMCHANGING = -320;
inline constexpr int HDN_ITEMCHANGED = -321;
inline constexpr int HDN_ITEMCLICK = -322;
inline constexpr int HDN_ITEMDBLCLICK = -323;
inline constexpr int HDN_DIVIDERDBLCLICK = -325;
inline constexpr int HDN_BEGINTRACK = -326;
inline constexpr int HDN_ENDTRACK = -327;

struct NMHEADER {
    NMHDR hdr;
    int iItem;
    int iButton;
    HDITEM* pitem;
};
using LPNMHEADER = NMHEADER*;
