/*
 * Declares the constants and structures through which a window talks to a tree view, under the
 * names and with the values of the Win32 API, so code written for that control can use them.
 * Requests go to the control as TVM_ messages, often with a pointer to one of the structures; the
 * control reports back with TVN_ codes in an NMHDR. Values and field order are a contract with
 * callers and must not be renumbered or rearranged.
 */
#pragma once

// The tree view: its styles, messages and notifications.

#include "platform/controls/common/Notifications.h"

inline constexpr LPCTSTR WC_TREEVIEW = u"SysTreeView32";
// A pointer type of its own, so the compiler rejects other kinds of handles. The value is not an
// address to follow: TreeItems packs a generation and an index into it.
DECLARE_HANDLE(HTREEITEM);

// Styles of one control class stay in the low 16 bits; the upper ones belong to the WS_ styles
// that all windows share.
inline constexpr DWORD TVS_HASBUTTONS = 0x0001;
inline constexpr DWORD TVS_HASLINES = 0x0002;
inline constexpr DWORD TVS_LINESATROOT = 0x0004;
inline constexpr DWORD TVS_DISABLEDRAGDROP = 0x0010;
inline constexpr DWORD TVS_SHOWSELALWAYS = 0x0020;
inline constexpr DWORD TVS_CHECKBOXES = 0x0100;
inline constexpr DWORD TVS_TRACKSELECT = 0x0200;
inline constexpr DWORD TVS_FULLROWSELECT = 0x1000;

// These bits go into TVITEM::mask and tell which fields count; a field without its bit is neither
// read nor filled in.
inline constexpr UINT TVIF_TEXT = 0x0001;
inline constexpr UINT TVIF_IMAGE = 0x0002;
inline constexpr UINT TVIF_PARAM = 0x0004;
inline constexpr UINT TVIF_STATE = 0x0008;
inline constexpr UINT TVIF_HANDLE = 0x0010;
inline constexpr UINT TVIF_SELECTEDIMAGE = 0x0020;
inline constexpr UINT TVIF_CHILDREN = 0x0040;

inline constexpr UINT TVIS_SELECTED = 0x0002;
inline constexpr UINT TVIS_CUT = 0x0004;
inline constexpr UINT TVIS_DROPHILITED = 0x0008;
inline constexpr UINT TVIS_BOLD = 0x0010;
inline constexpr UINT TVIS_EXPANDED = 0x0020;
inline constexpr UINT TVIS_EXPANDEDONCE = 0x0040;
/// Check boxes: 1 clear, 2 checked, 0 none.
inline constexpr UINT TVIS_STATEIMAGEMASK = 0xF000;

struct TVITEM {
    UINT mask;
    HTREEITEM hItem;
    // Goes with stateMask: when setting, only bits named there change. State 0 with mask TVIS_BOLD
    // takes bold away and leaves the rest.
    UINT state;
    UINT stateMask;
    // When setting, a terminated string; when getting, the caller's buffer, with room for
    // cchTextMax characters including the terminator.
    LPWSTR pszText;
    int cchTextMax;
    int iImage;  ///< I_IMAGECALLBACK: the parent tells it with TVN_GETDISPINFO
    int iSelectedImage;
    int cChildren;  ///< shows a button also before there are children
    LPARAM lParam;
};
using LPTVITEM = TVITEM*;

inline const HTREEITEM TVI_ROOT = reinterpret_cast<HTREEITEM>(INT_PTR{-0x10000});
inline const HTREEITEM TVI_FIRST = reinterpret_cast<HTREEITEM>(INT_PTR{-0xFFFF});
inline const HTREEITEM TVI_LAST = reinterpret_cast<HTREEITEM>(INT_PTR{-0xFFFE});

struct TVINSERTSTRUCT {
    HTREEITEM hParent;
    // A sibling's handle, or TVI_FIRST or TVI_LAST for either end of the parent's children.
    HTREEITEM hInsertAfter;
    TVITEM item;
};
using LPTVINSERTSTRUCT = TVINSERTSTRUCT*;

// Plain numbers, one for each request, not bits to be combined.
inline constexpr UINT TVGN_ROOT = 0;
inline constexpr UINT TVGN_NEXT = 1;
inline constexpr UINT TVGN_PREVIOUS = 2;
inline constexpr UINT TVGN_PARENT = 3;
inline constexpr UINT TVGN_CHILD = 4;
/// "Visible": not inside a collapsed item; the first one is the topmost in the window.
inline constexpr UINT TVGN_FIRSTVISIBLE = 5;
inline constexpr UINT TVGN_NEXTVISIBLE = 6;
inline constexpr UINT TVGN_PREVIOUSVISIBLE = 7;
inline constexpr UINT TVGN_DROPHILITE = 8;
inline constexpr UINT TVGN_CARET = 9;
inline constexpr UINT TVGN_LASTVISIBLE = 10;

inline constexpr UINT TVE_COLLAPSE = 0x0001;
inline constexpr UINT TVE_EXPAND = 0x0002;
// Equals TVE_COLLAPSE | TVE_EXPAND, so compare actions as whole values: a test for the TVE_EXPAND
// bit alone would also accept a toggle.
inline constexpr UINT TVE_TOGGLE = 0x0003;

inline constexpr UINT TVHT_NOWHERE = 0x0001;
inline constexpr UINT TVHT_ONITEMICON = 0x0002;
inline constexpr UINT TVHT_ONITEMLABEL = 0x0004;
inline constexpr UINT TVHT_ONITEMINDENT = 0x0008;
inline constexpr UINT TVHT_ONITEMBUTTON = 0x0010;
inline constexpr UINT TVHT_ONITEMRIGHT = 0x0020;
/// The check box.
inline constexpr UINT TVHT_ONITEMSTATEICON = 0x0040;
// 0x0046: indent, button and the space to the right of the label do not count as on the item.
inline constexpr UINT TVHT_ONITEM = TVHT_ONITEMICON | TVHT_ONITEMLABEL | TVHT_ONITEMSTATEICON;
// Bits of their own, so a point beyond a corner can report two sides: above and to the left is
// 0x0900.
inline constexpr UINT TVHT_ABOVE = 0x0100;
inline constexpr UINT TVHT_BELOW = 0x0200;
inline constexpr UINT TVHT_TORIGHT = 0x0400;
inline constexpr UINT TVHT_TOLEFT = 0x0800;

struct TVHITTESTINFO {
    // The caller fills in the point, in client coordinates; the flags and the item are the answer.
    POINT pt;
    UINT flags;
    HTREEITEM hItem;
};
using LPTVHITTESTINFO = TVHITTESTINFO*;

inline constexpr int TVSIL_NORMAL = 0;
inline constexpr int TVSIL_STATE = 2;

/// Gets the items' data.
using PFNTVCOMPARE = int (*)(LPARAM first, LPARAM second, LPARAM parameter);
struct TVSORTCB {
    HTREEITEM hParent;
    // Negative if the first item belongs before the second, positive if after, 0 if either order
    // will do.
    PFNTVCOMPARE lpfnCompare;
    LPARAM lParam;
};
using LPTVSORTCB = TVSORTCB*;

inline constexpr UINT TVM_DELETEITEM = 0x1101;
inline constexpr UINT TVM_EXPAND = 0x1102;
/// The rectangle begins with the item's handle.
inline constexpr UINT TVM_GETITEMRECT = 0x1104;
inline constexpr UINT TVM_GETCOUNT = 0x1105;
inline constexpr UINT TVM_GETINDENT = 0x1106;
inline constexpr UINT TVM_SETINDENT = 0x1107;
inline constexpr UINT TVM_GETIMAGELIST = 0x1108;
inline constexpr UINT TVM_SETIMAGELIST = 0x1109;
inline constexpr UINT TVM_GETNEXTITEM = 0x110A;
inline constexpr UINT TVM_SELECTITEM = 0x110B;
inline constexpr UINT TVM_GETVISIBLECOUNT = 0x1110;
inline constexpr UINT TVM_HITTEST = 0x1111;
inline constexpr UINT TVM_SORTCHILDREN = 0x1113;
inline constexpr UINT TVM_ENSUREVISIBLE = 0x1114;
inline constexpr UINT TVM_SORTCHILDRENCB = 0x1115;
inline constexpr UINT TVM_SETITEMHEIGHT = 0x111B;
inline constexpr UINT TVM_GETITEMHEIGHT = 0x111C;
inline constexpr UINT TVM_SETBKCOLOR = 0x111D;
inline constexpr UINT TVM_SETTEXTCOLOR = 0x111E;
inline constexpr UINT TVM_GETBKCOLOR = 0x111F;
inline constexpr UINT TVM_GETTEXTCOLOR = 0x1120;
inline constexpr UINT TVM_GETITEMSTATE = 0x1127;
inline constexpr UINT TVM_SETLINECOLOR = 0x1128;
inline constexpr UINT TVM_GETLINECOLOR = 0x1129;
// The number of the wide variant, as with TVM_GETITEM and TVM_SETITEM: their texts are UTF-16.
inline constexpr UINT TVM_INSERTITEM = 0x1132;
inline constexpr UINT TVM_GETITEM = 0x113E;
inline constexpr UINT TVM_SETITEM = 0x113F;

/// How the selection came to change, in NMTREEVIEW::action.
inline constexpr UINT TVC_UNKNOWN = 0;
inline constexpr UINT TVC_BYMOUSE = 1;
inline constexpr UINT TVC_BYKEYBOARD = 2;

// The control sends the wide notifications; maps of callers also name the others.
inline constexpr int TVN_SELCHANGEDA = -402;
inline constexpr int TVN_GETDISPINFOA = -403;
inline constexpr int TVN_KEYDOWN = -412;
// Sent before the change, which the parent can refuse by returning nonzero; the same holds for
// TVN_ITEMEXPANDINGW.
inline constexpr int TVN_SELCHANGINGW = -450;
inline constexpr int TVN_SELCHANGEDW = -451;
inline constexpr int TVN_GETDISPINFOW = -452;
inline constexpr int TVN_ITEMEXPANDINGW = -454;
inline constexpr int TVN_ITEMEXPANDEDW = -455;
inline constexpr int TVN_DELETEITEMW = -458;
inline constexpr int TVN_SELCHANGING = TVN_SELCHANGINGW;
inline constexpr int TVN_SELCHANGED = TVN_SELCHANGEDW;
inline constexpr int TVN_GETDISPINFO = TVN_GETDISPINFOW;
inline constexpr int TVN_ITEMEXPANDING = TVN_ITEMEXPANDINGW;
inline constexpr int TVN_ITEMEXPANDED = TVN_ITEMEXPANDEDW;
inline constexpr int TVN_DELETEITEM = TVN_DELETEITEMW;

struct NMTREEVIEW {
    // Has to stay first, here and in the other notifications: the parent gets an NMHDR pointer and
    // casts it once it knows the code.
    NMHDR hdr;
    UINT action;
    TVITEM itemOld;
    TVITEM itemNew;
    POINT ptDrag;
};
using LPNMTREEVIEW = NMTREEVIEW*;

struct NMTVDISPINFO {
    NMHDR hdr;
    // The mask names what is asked for, and the parent writes its answers into the same structure.
    TVITEM item;
};
using LPNMTVDISPINFO = NMTVDISPINFO*;

struct NMTVKEYDOWN {
    NMHDR hdr;
    WORD wVKey;
    UINT flags;
};
using LPNMTVKEYDOWN = NMTVKEYDOWN*;

struct NMTVCUSTOMDRAW {
    NMCUSTOMDRAW nmcd;
    // Both colours can be replaced by the parent while it handles the item's prepaint stage.
    COLORREF clrText;
    COLORREF clrTextBk;
    // 0 for top-level items, the same count as TreeItems::Item::level, where the root has -1.
    int iLevel;
};
using LPNMTVCUSTOMDRAW = NMTVCUSTOMDRAW*;
