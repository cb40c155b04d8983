/*
 * Gives the numbers and structures with which a window and a list view talk to each other. The
 * window sends LVM_ messages, passing an LVITEM, LVCOLUMN, LVFINDINFO or LVHITTESTINFO where plain
 * numbers are not enough. The control reports back with LVN_ codes in structures that begin with
 * the common notification header, so a handler reads the code there and then casts to the right
 * type. Mask and flag members say which of the other members count. The values are the platform's
 * own and must stay as they are, since both sides compare them as bare numbers.
 */
#pragma once

// The list view: its styles, messages and notifications.

#include "platform/controls/common/Notifications.h"

inline constexpr LPCTSTR WC_LISTVIEW = u"SysListView32";

// The two lowest bits are one number, not two flags: LVS_LIST (3) contains the bit of LVS_REPORT
// (1), and LVS_ICON is 0. Mask with LVS_TYPEMASK and compare, as Arrange does.
inline constexpr DWORD LVS_ICON = 0x0000;
inline constexpr DWORD LVS_REPORT = 0x0001;
inline constexpr DWORD LVS_SMALLICON = 0x0002;
inline constexpr DWORD LVS_LIST = 0x0003;
inline constexpr DWORD LVS_TYPEMASK = 0x0003;
inline constexpr DWORD LVS_SINGLESEL = 0x0004;
inline constexpr DWORD LVS_SHOWSELALWAYS = 0x0008;
inline constexpr DWORD LVS_SHAREIMAGELISTS = 0x0040;
inline constexpr DWORD LVS_EDITLABELS = 0x0200;
inline constexpr DWORD LVS_OWNERDATA = 0x1000;
inline constexpr DWORD LVS_NOCOLUMNHEADER = 0x4000;
inline constexpr DWORD LVS_NOSORTHEADER = 0x8000;

// A separate set of bits from the window style, to be kept apart from it: LVS_EX_CHECKBOXES and
// LVS_SINGLESEL are both 0x0004.
inline constexpr DWORD LVS_EX_GRIDLINES = 0x00000001;
inline constexpr DWORD LVS_EX_CHECKBOXES = 0x00000004;
inline constexpr DWORD LVS_EX_FULLROWSELECT = 0x00000020;
inline constexpr DWORD LVS_EX_DOUBLEBUFFER = 0x00010000;

inline constexpr UINT LVIF_TEXT = 0x0001;
inline constexpr UINT LVIF_IMAGE = 0x0002;
inline constexpr UINT LVIF_PARAM = 0x0004;
inline constexpr UINT LVIF_STATE = 0x0008;
inline constexpr UINT LVIF_INDENT = 0x0010;
// Set by the parent in its answer to LVN_GETDISPINFO, so that the control keeps what it was given
// and need not ask again.
inline constexpr UINT LVIF_DI_SETITEM = 0x1000;

inline constexpr UINT LVIS_FOCUSED = 0x0001;
inline constexpr UINT LVIS_SELECTED = 0x0002;
inline constexpr UINT LVIS_CUT = 0x0004;
inline constexpr UINT LVIS_DROPHILITED = 0x0008;
/// Check boxes: 1 clear, 2 checked.
inline constexpr UINT LVIS_STATEIMAGEMASK = 0xF000;

struct LVITEM {
    UINT mask;
    int iItem;
    int iSubItem;
    // When a state is set, only the bits named in stateMask count.
    UINT state;
    UINT stateMask;
    LPWSTR pszText;
    // The size of the buffer in characters, closing null included, when text is fetched. TellLabel
    // likewise gives the length plus one.
    int cchTextMax;
    int iImage;
    LPARAM lParam;
    int iIndent;
};
using LPLVITEM = LVITEM*;

inline constexpr UINT LVCF_FMT = 0x0001;
inline constexpr UINT LVCF_WIDTH = 0x0002;
inline constexpr UINT LVCF_TEXT = 0x0004;
inline constexpr UINT LVCF_SUBITEM = 0x0008;
inline constexpr UINT LVCF_IMAGE = 0x0010;

inline constexpr int LVCFMT_LEFT = 0x0000;
inline constexpr int LVCFMT_RIGHT = 0x0001;
inline constexpr int LVCFMT_CENTER = 0x0002;
// Left is 0 and can't be tested as a bit. For a right-aligned column with a picture, 0x0801 &
// 0x0003 gives 1, which is LVCFMT_RIGHT.
inline constexpr int LVCFMT_JUSTIFYMASK = 0x0003;
inline constexpr int LVCFMT_IMAGE = 0x0800;

struct LVCOLUMN {
    UINT mask;
    int fmt;
    int cx;
    LPWSTR pszText;
    int cchTextMax;
    int iSubItem;
    int iImage;
};
using LPLVCOLUMN = LVCOLUMN*;

/// In the place of a column's width.
inline constexpr int LVSCW_AUTOSIZE = -1;
inline constexpr int LVSCW_AUTOSIZE_USEHEADER = -2;

inline constexpr int LVSIL_NORMAL = 0;
// The drawing code also uses this as the index into images_.
inline constexpr int LVSIL_SMALL = 1;

inline constexpr UINT LVNI_ALL = 0x0000;
// These four state bits have the same values as their LVIS_ namesakes; the directions further down
// lie above them.
inline constexpr UINT LVNI_FOCUSED = 0x0001;
inline constexpr UINT LVNI_SELECTED = 0x0002;
inline constexpr UINT LVNI_CUT = 0x0004;
inline constexpr UINT LVNI_DROPHILITED = 0x0008;
inline constexpr UINT LVNI_ABOVE = 0x0100;
inline constexpr UINT LVNI_BELOW = 0x0200;

inline constexpr UINT LVFI_PARAM = 0x0001;
inline constexpr UINT LVFI_STRING = 0x0002;
// Matches the beginning of a text, where LVFI_STRING alone asks for the whole.
inline constexpr UINT LVFI_PARTIAL = 0x0008;
inline constexpr UINT LVFI_WRAP = 0x0020;

struct LVFINDINFO {
    UINT flags;
    LPCWSTR psz;
    LPARAM lParam;
    POINT pt;
    UINT vkDirection;
};
using LPLVFINDINFO = LVFINDINFO*;

inline constexpr int LVIR_BOUNDS = 0;
inline constexpr int LVIR_ICON = 1;
inline constexpr int LVIR_LABEL = 2;
inline constexpr int LVIR_SELECTBOUNDS = 3;

inline constexpr UINT LVHT_NOWHERE = 0x0001;
inline constexpr UINT LVHT_ONITEMICON = 0x0002;
inline constexpr UINT LVHT_ONITEMLABEL = 0x0004;
inline constexpr UINT LVHT_ONITEMSTATEICON = 0x0008;
inline constexpr UINT LVHT_ONITEM = LVHT_ONITEMICON | LVHT_ONITEMLABEL | LVHT_ONITEMSTATEICON;
/// The same number as "on the state icon": only positions outside the client area are above it.
inline constexpr UINT LVHT_ABOVE = 0x0008;
inline constexpr UINT LVHT_BELOW = 0x0010;
inline constexpr UINT LVHT_TORIGHT = 0x0020;
inline constexpr UINT LVHT_TOLEFT = 0x0040;

struct LVHITTESTINFO {
    // Filled in by the caller. The other members are the answer, with iItem -1 where there is no
    // row.
    POINT pt;
    UINT flags;
    int iItem;
    int iSubItem;
};
using LPLVHITTESTINFO = LVHITTESTINFO*;

inline constexpr DWORD LVSICF_NOINVALIDATEALL = 0x0001;
inline constexpr DWORD LVSICF_NOSCROLL = 0x0002;

/// Gets the items' data, or their positions with LVM_SORTITEMSEX.
using PFNLVCOMPARE = int (*)(LPARAM first, LPARAM second, LPARAM parameter);

// Messages that carry text use the platform's wide-character numbers, in keeping with the LPWSTR
// members above.
inline constexpr UINT LVM_GETBKCOLOR = 0x1000;
inline constexpr UINT LVM_SETBKCOLOR = 0x1001;
inline constexpr UINT LVM_GETIMAGELIST = 0x1002;
inline constexpr UINT LVM_SETIMAGELIST = 0x1003;
inline constexpr UINT LVM_GETITEMCOUNT = 0x1004;
inline constexpr UINT LVM_DELETEITEM = 0x1008;
inline constexpr UINT LVM_DELETEALLITEMS = 0x1009;
inline constexpr UINT LVM_GETNEXTITEM = 0x100C;
inline constexpr UINT LVM_GETITEMRECT = 0x100E;
inline constexpr UINT LVM_HITTEST = 0x1012;
inline constexpr UINT LVM_ENSUREVISIBLE = 0x1013;
inline constexpr UINT LVM_SCROLL = 0x1014;
inline constexpr UINT LVM_REDRAWITEMS = 0x1015;
inline constexpr UINT LVM_GETEDITCONTROL = 0x1018;
inline constexpr UINT LVM_DELETECOLUMN = 0x101C;
inline constexpr UINT LVM_GETCOLUMNWIDTH = 0x101D;
inline constexpr UINT LVM_SETCOLUMNWIDTH = 0x101E;
inline constexpr UINT LVM_GETHEADER = 0x101F;
inline constexpr UINT LVM_GETTEXTCOLOR = 0x1023;
inline constexpr UINT LVM_SETTEXTCOLOR = 0x1024;
inline constexpr UINT LVM_GETTEXTBKCOLOR = 0x1025;
inline constexpr UINT LVM_SETTEXTBKCOLOR = 0x1026;
inline constexpr UINT LVM_GETTOPINDEX = 0x1027;
inline constexpr UINT LVM_GETCOUNTPERPAGE = 0x1028;
inline constexpr UINT LVM_UPDATE = 0x102A;
inline constexpr UINT LVM_SETITEMSTATE = 0x102B;
inline constexpr UINT LVM_GETITEMSTATE = 0x102C;
inline constexpr UINT LVM_SETITEMCOUNT = 0x102F;
inline constexpr UINT LVM_SORTITEMS = 0x1030;
inline constexpr UINT LVM_GETSELECTEDCOUNT = 0x1032;
inline constexpr UINT LVM_SETEXTENDEDLISTVIEWSTYLE = 0x1036;
inline constexpr UINT LVM_GETEXTENDEDLISTVIEWSTYLE = 0x1037;
inline constexpr UINT LVM_GETSUBITEMRECT = 0x1038;
inline constexpr UINT LVM_SUBITEMHITTEST = 0x1039;
inline constexpr UINT LVM_GETSELECTIONMARK = 0x1042;
inline constexpr UINT LVM_SETSELECTIONMARK = 0x1043;
inline constexpr UINT LVM_GETITEM = 0x104B;
inline constexpr UINT LVM_SETITEM = 0x104C;
inline constexpr UINT LVM_INSERTITEM = 0x104D;
inline constexpr UINT LVM_SORTITEMSEX = 0x1051;
inline constexpr UINT LVM_FINDITEM = 0x1053;
inline constexpr UINT LVM_GETSTRINGWIDTH = 0x1057;
inline constexpr UINT LVM_GETCOLUMN = 0x105F;
inline constexpr UINT LVM_SETCOLUMN = 0x1060;
inline constexpr UINT LVM_INSERTCOLUMN = 0x1061;
inline constexpr UINT LVM_GETITEMTEXT = 0x1073;
inline constexpr UINT LVM_SETITEMTEXT = 0x1074;
inline constexpr UINT LVM_EDITLABEL = 0x1076;
inline constexpr UINT LVM_SETSELECTEDCOLUMN = 0x108C;
inline constexpr UINT LVM_GETSELECTEDCOLUMN = 0x10AE;
inline constexpr UINT LVM_CANCELEDITLABEL = 0x10B3;

// Some of these codes wait for an answer, and its sense differs: non-zero refuses at
// LVN_ITEMCHANGING and LVN_BEGINLABELEDIT, but accepts the new text at LVN_ENDLABELEDIT.
inline constexpr int LVN_ITEMCHANGING = -100;
inline constexpr int LVN_ITEMCHANGED = -101;
inline constexpr int LVN_INSERTITEM = -102;
inline constexpr int LVN_DELETEITEM = -103;
inline constexpr int LVN_DELETEALLITEMS = -104;
inline constexpr int LVN_COLUMNCLICK = -108;
inline constexpr int LVN_ODCACHEHINT = -113;
inline constexpr int LVN_ITEMACTIVATE = -114;
inline constexpr int LVN_ODSTATECHANGED = -115;
inline constexpr int LVN_KEYDOWN = -155;
inline constexpr int LVN_BEGINLABELEDIT = -175;
inline constexpr int LVN_ENDLABELEDIT = -176;
inline constexpr int LVN_GETDISPINFO = -177;
inline constexpr int LVN_ODFINDITEM = -179;

struct NMLISTVIEW {
    NMHDR hdr;
    int iItem;
    int iSubItem;
    // The bits gained are uNewState & ~uOldState. An iItem of -1 stands for the whole list, as
    // when DeselectAllBut clears an owner-data list.
    UINT uNewState;
    UINT uOldState;
    UINT uChanged;
    POINT ptAction;
    LPARAM lParam;
};
using LPNMLISTVIEW = NMLISTVIEW*;

/// Of clicks and activations. Begins like an NMLISTVIEW.
struct NMITEMACTIVATE {
    NMHDR hdr;
    int iItem;
    int iSubItem;
    UINT uNewState;
    UINT uOldState;
    UINT uChanged;
    POINT ptAction;
    LPARAM lParam;
    // LVKF_ bits of the keys held at a click. They stay zero in the notice that Activate sends.
    UINT uKeyFlags;
};
using LPNMITEMACTIVATE = NMITEMACTIVATE*;
inline constexpr UINT LVKF_ALT = 0x0001;
inline constexpr UINT LVKF_CONTROL = 0x0002;
inline constexpr UINT LVKF_SHIFT = 0x0004;

struct NMLVDISPINFO {
    NMHDR hdr;
    // At LVN_ENDLABELEDIT a null pszText means that the edit was cancelled.
    LVITEM item;
};
using LV_DISPINFO = NMLVDISPINFO;

struct NMLVKEYDOWN {
    NMHDR hdr;
    WORD wVKey;
    UINT flags;
};
using LV_KEYDOWN = NMLVKEYDOWN;

struct NMLVCACHEHINT {
    NMHDR hdr;
    // The first and last row about to be drawn, both included. Paint sends this before it asks for
    // texts, so the parent can load them in one go.
    int iFrom;
    int iTo;
};

struct NMLVODSTATECHANGE {
    NMHDR hdr;
    // Both ends belong to the range. SelectRange sends one such notice in place of one for each
    // row.
    int iFrom;
    int iTo;
    UINT uNewState;
    UINT uOldState;
};

struct NMLVFINDITEM {
    NMHDR hdr;
    // The parent of an owner-data list does the searching, and answers with the index of the row
    // or -1.
    int iStart;
    LVFINDINFO lvfi;
};

struct NMLVCUSTOMDRAW {
    NMCUSTOMDRAW nmcd;
    // The parent may overwrite both colours while it answers. PaintRow puts CLR_DEFAULT into
    // clrTextBk beforehand and takes that, or CLR_NONE, to mean that no ground was chosen.
    COLORREF clrText;
    COLORREF clrTextBk;
    int iSubItem;
};
using LPNMLVCUSTOMDRAW = NMLVCUSTOMDRAW*;
