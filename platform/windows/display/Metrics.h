/*
 * Declares the numbers by which programs ask for sizes (SM_), settings (SPI_) and monitors, and
 * the structures that carry the answers. The values are those of the Windows API and have to stay
 * so. Sizes come back from GetSystemMetrics as a plain int, while SystemParametersInfo writes
 * through a pointer whose type depends on the action. A monitor is first found by point, rectangle
 * or window, and the handle then goes to GetMonitorInfo for its rectangles.
 */
#pragma once

// Sizes, settings and screens of the system.

#include "platform/base/Types.h"
#include "platform/graphics/gdi/GdiTypes.h"

// Size of the primary monitor alone; the SM_CXVIRTUALSCREEN group covers all monitors together.
inline constexpr int SM_CXSCREEN = 0;
inline constexpr int SM_CYSCREEN = 1;
inline constexpr int SM_CXVSCROLL = 2;
inline constexpr int SM_CYHSCROLL = 3;
inline constexpr int SM_CYCAPTION = 4;
inline constexpr int SM_CXBORDER = 5;
inline constexpr int SM_CYBORDER = 6;
inline constexpr int SM_CXDLGFRAME = 7;
// A second name for the same number, so the two can't both be cases of one switch.
inline constexpr int SM_CXFIXEDFRAME = SM_CXDLGFRAME;
inline constexpr int SM_CYDLGFRAME = 8;
inline constexpr int SM_CYFIXEDFRAME = SM_CYDLGFRAME;
inline constexpr int SM_CYVTHUMB = 9;
inline constexpr int SM_CXHTHUMB = 10;
inline constexpr int SM_CXICON = 11;
inline constexpr int SM_CYICON = 12;
inline constexpr int SM_CXCURSOR = 13;
inline constexpr int SM_CYCURSOR = 14;
inline constexpr int SM_CYMENU = 15;
// The primary monitor's work area, in height less a caption.
inline constexpr int SM_CXFULLSCREEN = 16;
inline constexpr int SM_CYFULLSCREEN = 17;
inline constexpr int SM_MOUSEPRESENT = 19;
inline constexpr int SM_CYVSCROLL = 20;
inline constexpr int SM_CXHSCROLL = 21;
inline constexpr int SM_SWAPBUTTON = 23;
inline constexpr int SM_CXMIN = 28;
inline constexpr int SM_CYMIN = 29;
inline constexpr int SM_CXSIZE = 30;
inline constexpr int SM_CYSIZE = 31;
inline constexpr int SM_CXFRAME = 32;
inline constexpr int SM_CXSIZEFRAME = SM_CXFRAME;
inline constexpr int SM_CYFRAME = 33;
inline constexpr int SM_CYSIZEFRAME = SM_CYFRAME;
inline constexpr int SM_CXMINTRACK = 34;
inline constexpr int SM_CYMINTRACK = 35;
inline constexpr int SM_CXDOUBLECLK = 36;
inline constexpr int SM_CYDOUBLECLK = 37;
inline constexpr int SM_MENUDROPALIGNMENT = 40;
inline constexpr int SM_DBCSENABLED = 42;
inline constexpr int SM_CMOUSEBUTTONS = 43;
inline constexpr int SM_CXEDGE = 45;
inline constexpr int SM_CYEDGE = 46;
inline constexpr int SM_CXMINSPACING = 47;
inline constexpr int SM_CYMINSPACING = 48;
inline constexpr int SM_CXSMICON = 49;
inline constexpr int SM_CYSMICON = 50;
inline constexpr int SM_CYSMCAPTION = 51;
inline constexpr int SM_CXSMSIZE = 52;
inline constexpr int SM_CYSMSIZE = 53;
inline constexpr int SM_CXMENUSIZE = 54;
inline constexpr int SM_CYMENUSIZE = 55;
inline constexpr int SM_CXMINIMIZED = 57;
inline constexpr int SM_CYMINIMIZED = 58;
// Reckoned from the whole desktop, whereas the maximized sizes below come from the primary
// monitor's work area.
inline constexpr int SM_CXMAXTRACK = 59;
inline constexpr int SM_CYMAXTRACK = 60;
inline constexpr int SM_CXMAXIMIZED = 61;
inline constexpr int SM_CYMAXIMIZED = 62;
inline constexpr int SM_CXDRAG = 68;
inline constexpr int SM_CYDRAG = 69;
inline constexpr int SM_CXMENUCHECK = 71;
inline constexpr int SM_CYMENUCHECK = 72;
inline constexpr int SM_MOUSEWHEELPRESENT = 75;
// The corner of the whole desktop. It can be negative, so it must not be taken for an error or for
// a size.
inline constexpr int SM_XVIRTUALSCREEN = 76;
inline constexpr int SM_YVIRTUALSCREEN = 77;
inline constexpr int SM_CXVIRTUALSCREEN = 78;
inline constexpr int SM_CYVIRTUALSCREEN = 79;
inline constexpr int SM_CMONITORS = 80;
inline constexpr int SM_CXFOCUSBORDER = 83;
inline constexpr int SM_CYFOCUSBORDER = 84;
inline constexpr int SM_CXPADDEDBORDER = 92;
inline constexpr int SM_REMOTESESSION = 0x1000;
// Gives pixels for sizes, but a count or a flag for numbers such as SM_CMONITORS or
// SM_MOUSEPRESENT. An unknown number gives 0, which can also be a true answer, as for
// SM_XVIRTUALSCREEN.
int GetSystemMetrics(int which);

inline constexpr UINT SPI_GETBEEP = 0x0001;
inline constexpr UINT SPI_GETBORDER = 0x0005;
inline constexpr UINT SPI_GETKEYBOARDSPEED = 0x000A;
inline constexpr UINT SPI_GETKEYBOARDDELAY = 0x0016;
// Needs room for a whole LOGFONT behind the pointer.
inline constexpr UINT SPI_GETICONTITLELOGFONT = 0x001F;
// SystemParametersInfo answers the SPI_SET actions with FALSE and changes nothing.
inline constexpr UINT SPI_SETDOUBLECLICKTIME = 0x0020;
inline constexpr UINT SPI_SETMOUSEBUTTONSWAP = 0x0021;
inline constexpr UINT SPI_SETICONTITLELOGFONT = 0x0022;
inline constexpr UINT SPI_GETDRAGFULLWINDOWS = 0x0026;
inline constexpr UINT SPI_GETNONCLIENTMETRICS = 0x0029;
inline constexpr UINT SPI_SETNONCLIENTMETRICS = 0x002A;
inline constexpr UINT SPI_SETWORKAREA = 0x002F;
// Fills a RECT with the work area of the primary monitor; for other monitors there is
// GetMonitorInfo.
inline constexpr UINT SPI_GETWORKAREA = 0x0030;
inline constexpr UINT SPI_GETHIGHCONTRAST = 0x0042;
inline constexpr UINT SPI_GETKEYBOARDPREF = 0x0044;
inline constexpr UINT SPI_GETSCREENREADER = 0x0046;
inline constexpr UINT SPI_GETANIMATION = 0x0048;
inline constexpr UINT SPI_GETFONTSMOOTHING = 0x004A;
inline constexpr UINT SPI_GETMOUSEHOVERWIDTH = 0x0062;
inline constexpr UINT SPI_GETMOUSEHOVERHEIGHT = 0x0064;
inline constexpr UINT SPI_GETMOUSEHOVERTIME = 0x0066;
inline constexpr UINT SPI_GETWHEELSCROLLLINES = 0x0068;
inline constexpr UINT SPI_GETMENUSHOWDELAY = 0x006A;
inline constexpr UINT SPI_GETWHEELSCROLLCHARS = 0x006C;
inline constexpr UINT SPI_GETMENUANIMATION = 0x1002;
inline constexpr UINT SPI_GETCOMBOBOXANIMATION = 0x1004;
inline constexpr UINT SPI_GETLISTBOXSMOOTHSCROLLING = 0x1006;
inline constexpr UINT SPI_GETGRADIENTCAPTIONS = 0x1008;
inline constexpr UINT SPI_GETKEYBOARDCUES = 0x100A;
inline constexpr UINT SPI_GETHOTTRACKING = 0x100E;
inline constexpr UINT SPI_GETMENUFADE = 0x1012;
inline constexpr UINT SPI_GETTOOLTIPANIMATION = 0x1016;
inline constexpr UINT SPI_GETDROPSHADOW = 0x1024;
inline constexpr UINT SPI_GETFLATMENU = 0x1022;
inline constexpr UINT SPI_GETCARETWIDTH = 0x2006;
// Stands in place of a number of lines and means a whole page for each notch of the wheel. Read as
// an int it is -1, so it has to be checked before any multiplication.
inline constexpr UINT WHEEL_PAGESCROLL = 0xFFFFFFFF;
/// FALSE for what this system does not know.
BOOL SystemParametersInfo(UINT action, UINT number, LPVOID value, UINT flags);

// SystemParametersInfo fills this by position, so a field that is added or moved here must be
// added or moved there too. The sizes are pixels, already scaled to the screen's resolution.
struct NONCLIENTMETRICS {
    UINT cbSize;
    int iBorderWidth;
    int iScrollWidth;
    int iScrollHeight;
    int iCaptionWidth;
    int iCaptionHeight;
    LOGFONT lfCaptionFont;
    int iSmCaptionWidth;
    int iSmCaptionHeight;
    LOGFONT lfSmCaptionFont;
    int iMenuWidth;
    int iMenuHeight;
    LOGFONT lfMenuFont;
    LOGFONT lfStatusFont;
    LOGFONT lfMessageFont;
    // Reported as 0, so adding it to the border's width changes nothing.
    int iPaddedBorderWidth;
};

struct HIGHCONTRAST {
    UINT cbSize;
    // HCF_HIGHCONTRASTON while one of the two high contrast schemes is on, else 0.
    DWORD dwFlags;
    LPTSTR lpszDefaultScheme;
};
inline constexpr DWORD HCF_HIGHCONTRASTON = 0x00000001;

struct MONITORINFO {
    DWORD cbSize;
    RECT rcMonitor;
    // The part of rcMonitor that is left for windows. Both rectangles count from the desktop's
    // origin, not from the monitor's corner.
    RECT rcWork;
    DWORD dwFlags;
};
inline constexpr DWORD MONITORINFOF_PRIMARY = 0x00000001;
// These three say what to return for a place that is on no monitor; they don't matter where there
// is a hit.
inline constexpr DWORD MONITOR_DEFAULTTONULL = 0;
inline constexpr DWORD MONITOR_DEFAULTTOPRIMARY = 1;
inline constexpr DWORD MONITOR_DEFAULTTONEAREST = 2;
HMONITOR MonitorFromPoint(POINT point, DWORD fallback);
// The monitor that holds the largest part of the rectangle. Null is possible with any fallback if
// there are no monitors.
HMONITOR MonitorFromRect(const RECT* rect, DWORD fallback);
HMONITOR MonitorFromWindow(HWND window, DWORD fallback);
// FALSE for a handle that is not in the present list. A handle is a place in that list, so after a
// change of screens it may mean another monitor and should be asked for again.
BOOL GetMonitorInfo(HMONITOR monitor, MONITORINFO* info);
