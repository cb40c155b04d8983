/*
 * Gathers entry points of the Windows theme API as plain function pointers, with the numbers that
 * go into their calls. A pointer stays null until someone sets it, so it has to be tested before a
 * call. Drawing starts from a handle opened for a window and a kind, then names a part and a state
 * of that kind.
 */
#pragma once

#include "platform/base/Geometry.h"
#include "platform/base/variants/Result.h"

/// The system's own drawing of controls. This system has none: every function is null, and looks draw by themselves.
/// Whoever sets some does so before the first look is made.
struct ThemeFunctions {
    // A handle opened here is given back through CloseThemeData; a null one means that the theme
    // has nothing for that kind.
    HTHEME (*OpenThemeData)(HWND window, LPCWSTR kind) = nullptr;
    HRESULT (*CloseThemeData)(HTHEME theme) = nullptr;
    HRESULT(*DrawThemeBackground)
    (HTHEME theme, HDC dc, int part, int state, const RECT* rect, const RECT* clip) = nullptr;
    HRESULT (*GetThemeColor)(HTHEME theme, int part, int state, int property, COLORREF* color) = nullptr;
    HRESULT(*GetThemePartSize)
    (HTHEME theme, HDC dc, int part, int state, const RECT* rect, int kind, SIZE* size) = nullptr;
    COLORREF (*GetThemeSysColor)(HTHEME theme, int index) = nullptr;
    HRESULT (*GetThemeBitmap)(HTHEME theme, int part, int state, int property, ULONG flags, HBITMAP* bitmap) = nullptr;
    HTHEME (*GetWindowTheme)(HWND window) = nullptr;
    HRESULT(*GetCurrentThemeName)
    (LPWSTR file, int fileLength, LPWSTR color, int colorLength, LPWSTR size, int sizeLength) = nullptr;
};

// Parts, states and properties of themes.
inline constexpr int BP_PUSHBUTTON = 1, BP_RADIOBUTTON = 2, BP_CHECKBOX = 3, BP_GROUPBOX = 4;
inline constexpr int PBS_NORMAL = 1, PBS_HOT = 2, PBS_PRESSED = 3, PBS_DISABLED = 4, PBS_DEFAULTED = 5;
inline constexpr int CBS_UNCHECKEDNORMAL = 1;
inline constexpr int GBS_NORMAL = 1, GBS_DISABLED = 2;
inline constexpr int CP_DROPDOWNBUTTON = 1;
inline constexpr int CBXS_NORMAL = 1, CBXS_HOT = 2, CBXS_PRESSED = 3, CBXS_DISABLED = 4;
inline constexpr int PP_FILL = 5, PP_FILLVERT = 6, PP_TRANSPARENTBAR = 11, PP_TRANSPARENTBARVERT = 12;
inline constexpr int HP_HEADERSORTARROW = 4, HSAS_SORTEDUP = 1, HSAS_SORTEDDOWN = 2;
inline constexpr int TTP_STANDARD = 1;
inline constexpr int TKP_TRACK = 1, TKP_TRACKVERT = 2, TRS_NORMAL = 1;
inline constexpr int TKP_THUMB = 3, TKP_THUMBBOTTOM = 4, TKP_THUMBTOP = 5;
inline constexpr int TKP_THUMBVERT = 6, TKP_THUMBLEFT = 7, TKP_THUMBRIGHT = 8;
// Disabled is 5 here but 4 for push buttons and combo boxes, so a state number can't be carried
// from one kind of control to another.
inline constexpr int TUS_NORMAL = 1, TUS_HOT = 2, TUS_PRESSED = 3, TUS_DISABLED = 5;
inline constexpr int TMT_TEXTCOLOR = 3803, TMT_EDGEDKSHADOWCOLOR = 3807, TMT_ACCENTCOLORHINT = 3823;
// Three different arguments of GetThemeBitmap: a part, a property and a flag, so their values are
// not alternatives to each other.
inline constexpr int WP_MAXBUTTON = 17, TMT_DIBDATA = 2, GBF_DIRECT = 1;
inline constexpr int TS_TRUE = 1;
