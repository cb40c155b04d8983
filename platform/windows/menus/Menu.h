#pragma once

// Menus: their items as data, and popup menus on the screen. Values are the platform's own: callers combine them.

#include "platform/base/Types.h"

inline constexpr UINT MF_BYCOMMAND = 0x0000;
inline constexpr UINT MF_BYPOSITION = 0x0400;
inline constexpr UINT MF_ENABLED = 0x0000;
inline constexpr UINT MF_GRAYED = 0x0001;
inline constexpr UINT MF_DISABLED = 0x0002;
inline constexpr UINT MF_STRING = 0x0000;
inline constexpr UINT MF_UNCHECKED = 0x0000;
inline constexpr UINT MF_CHECKED = 0x0008;
inline constexpr UINT MF_POPUP = 0x0010;
inline constexpr UINT MF_MENUBARBREAK = 0x0020;
inline constexpr UINT MF_MENUBREAK = 0x0040;
inline constexpr UINT MF_UNHILITE = 0x0000;
inline constexpr UINT MF_HILITE = 0x0080;
inline constexpr UINT MF_OWNERDRAW = 0x0100;
inline constexpr UINT MF_SEPARATOR = 0x0800;
inline constexpr UINT MF_DEFAULT = 0x1000;
inline constexpr UINT MF_SYSMENU = 0x2000;
inline constexpr UINT MF_RIGHTJUSTIFY = 0x4000;
inline constexpr UINT MF_MOUSESELECT = 0x8000;
/// The last item of a menu in a resource.
inline constexpr UINT MF_END = 0x0080;

inline constexpr UINT MFT_STRING = MF_STRING;
inline constexpr UINT MFT_MENUBARBREAK = MF_MENUBARBREAK;
inline constexpr UINT MFT_MENUBREAK = MF_MENUBREAK;
inline constexpr UINT MFT_OWNERDRAW = MF_OWNERDRAW;
inline constexpr UINT MFT_RADIOCHECK = 0x0200;
inline constexpr UINT MFT_SEPARATOR = MF_SEPARATOR;
inline constexpr UINT MFT_RIGHTORDER = 0x2000;
inline constexpr UINT MFT_RIGHTJUSTIFY = MF_RIGHTJUSTIFY;

inline constexpr UINT MFS_GRAYED = 0x0003;
inline constexpr UINT MFS_DISABLED = MFS_GRAYED;
inline constexpr UINT MFS_CHECKED = MF_CHECKED;
inline constexpr UINT MFS_HILITE = MF_HILITE;
inline constexpr UINT MFS_ENABLED = MF_ENABLED;
inline constexpr UINT MFS_UNCHECKED = MF_UNCHECKED;
inline constexpr UINT MFS_UNHILITE = MF_UNHILITE;
inline constexpr UINT MFS_DEFAULT = MF_DEFAULT;

inline constexpr UINT MIIM_STATE = 0x0001;
inline constexpr UINT MIIM_ID = 0x0002;
inline constexpr UINT MIIM_SUBMENU = 0x0004;
inline constexpr UINT MIIM_TYPE = 0x0010;
inline constexpr UINT MIIM_DATA = 0x0020;
inline constexpr UINT MIIM_STRING = 0x0040;
inline constexpr UINT MIIM_BITMAP = 0x0080;
inline constexpr UINT MIIM_FTYPE = 0x0100;

/// In the place of an item's bitmap: the owner draws a picture in front of the text. It gets WM_MEASUREITEM and
/// WM_DRAWITEM for the picture alone.
inline HBITMAP const HBMMENU_CALLBACK = reinterpret_cast<HBITMAP>(INT_PTR{-1});

/// Of the bitmaps, only HBMMENU_CALLBACK as `hbmpItem` counts.
struct MENUITEMINFO {
    UINT cbSize;
    UINT fMask;
    UINT fType;
    UINT fState;
    UINT wID;
    HMENU hSubMenu;
    HBITMAP hbmpChecked;
    HBITMAP hbmpUnchecked;
    ULONG_PTR dwItemData;
    LPTSTR dwTypeData;
    UINT cch;
    HBITMAP hbmpItem;
};
using LPMENUITEMINFO = MENUITEMINFO*;
using LPCMENUITEMINFO = const MENUITEMINFO*;

// ---- menus ----

HMENU CreateMenu();
HMENU CreatePopupMenu();
HMENU LoadMenu(HINSTANCE module, LPCTSTR name);
/// Submenus go with it, each once. A handle never comes back in the same run.
BOOL DestroyMenu(HMENU menu);
BOOL IsMenu(HMENU menu);

// ---- items; `flags` says whether `item` is a command or, with MF_BYPOSITION, a position ----

/// With MF_POPUP, `id` is the submenu. With MF_OWNERDRAW, `text` is the program's own value.
BOOL AppendMenu(HMENU menu, UINT flags, UINT_PTR id, LPCTSTR text);
BOOL InsertMenu(HMENU menu, UINT item, UINT flags, UINT_PTR id, LPCTSTR text);
/// Also finds the item in submenus. A submenu that it replaces is destroyed.
BOOL ModifyMenu(HMENU menu, UINT item, UINT flags, UINT_PTR id, LPCTSTR text);
/// Destroys the item's submenu too.
BOOL DeleteMenu(HMENU menu, UINT item, UINT flags);
/// Leaves the item's submenu alive.
BOOL RemoveMenu(HMENU menu, UINT item, UINT flags);
BOOL GetMenuItemInfo(HMENU menu, UINT item, BOOL byPosition, MENUITEMINFO* info);
BOOL SetMenuItemInfo(HMENU menu, UINT item, BOOL byPosition, const MENUITEMINFO* info);

/// These two answer the former state, -1 when there is no such item.
int EnableMenuItem(HMENU menu, UINT item, UINT flags);
DWORD CheckMenuItem(HMENU menu, UINT item, UINT flags);
/// Checks one with a dot, unchecks the others from `first` to `last`.
BOOL CheckMenuRadioItem(HMENU menu, UINT first, UINT last, UINT checked, UINT flags);
BOOL SetMenuDefaultItem(HMENU menu, UINT item, UINT byPosition);
inline constexpr UINT GMDI_USEDISABLED = 1;
inline constexpr UINT GMDI_GOINTOPOPUPS = 2;
UINT GetMenuDefaultItem(HMENU menu, UINT byPosition, UINT flags);

int GetMenuItemCount(HMENU menu);
/// -1 for an item with a submenu, 0 for a separator.
UINT GetMenuItemID(HMENU menu, int position);
/// For a submenu, its item count stands in the high byte. -1 when there is no such item.
UINT GetMenuState(HMENU menu, UINT item, UINT flags);
int GetMenuString(HMENU menu, UINT item, LPTSTR buffer, int room, UINT flags);
HMENU GetSubMenu(HMENU menu, int position);

// ---- menus of windows ----

/// No bar is drawn for it: frames show their menu themselves.
HMENU GetMenu(HWND window);
/// The former menu stays alive and is the caller's again.
BOOL SetMenu(HWND window, HMENU menu);
/// The window's own copy, made when first asked for; with `revert` it is thrown away and the answer is null.
HMENU GetSystemMenu(HWND window, BOOL revert);

// ---- popup menus on the screen ----

inline constexpr UINT TPM_LEFTBUTTON = 0x0000;
inline constexpr UINT TPM_RIGHTBUTTON = 0x0002;
inline constexpr UINT TPM_LEFTALIGN = 0x0000;
inline constexpr UINT TPM_CENTERALIGN = 0x0004;
inline constexpr UINT TPM_RIGHTALIGN = 0x0008;
inline constexpr UINT TPM_TOPALIGN = 0x0000;
inline constexpr UINT TPM_VCENTERALIGN = 0x0010;
inline constexpr UINT TPM_BOTTOMALIGN = 0x0020;
inline constexpr UINT TPM_HORIZONTAL = 0x0000;
inline constexpr UINT TPM_VERTICAL = 0x0040;
inline constexpr UINT TPM_NONOTIFY = 0x0080;
inline constexpr UINT TPM_RETURNCMD = 0x0100;
inline constexpr UINT TPM_NOANIMATION = 0x4000;
/// This layer's own: the first item is selected from the start, for menus that a key has opened.
inline constexpr UINT TPM_SELECTFIRST = 0x01000000;

struct TPMPARAMS {
    UINT cbSize;
    RECT rcExclude;
};
using LPTPMPARAMS = TPMPARAMS*;

/// Runs until the user has chosen or dismissed it. With TPM_RETURNCMD the answer is the chosen command, all 32 bits of
/// it, or 0; without it the owner gets WM_COMMAND and the answer is TRUE.
BOOL TrackPopupMenu(HMENU menu, UINT flags, int x, int y, int reserved, HWND owner, const RECT* ignored);
/// Keeps clear of the given rectangle.
BOOL TrackPopupMenuEx(HMENU menu, UINT flags, int x, int y, HWND owner, TPMPARAMS* parameters);

/// High words of the answer to WM_MENUCHAR; the low word is an item's position.
inline constexpr UINT MNC_IGNORE = 0;
inline constexpr UINT MNC_CLOSE = 1;
inline constexpr UINT MNC_EXECUTE = 2;
inline constexpr UINT MNC_SELECT = 3;
