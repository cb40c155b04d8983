#pragma once

// Device contexts: making, attributes, clipping and coordinates.

#include "platform/graphics/gdi/GdiTypes.h"

HDC CreateCompatibleDC(HDC context);
BOOL DeleteDC(HDC context);
/// The state's number, to be handed to RestoreDC; 0 on failure.
int SaveDC(HDC context);
/// A negative number counts back from the last saved state.
BOOL RestoreDC(HDC context, int state);

HGDIOBJ SelectObject(HDC context, HGDIOBJ object);
HGDIOBJ GetCurrentObject(HDC context, UINT kind);
int GetDeviceCaps(HDC context, int capability);
/// The resolution programs are told (LOGPIXELSX and LOGPIXELSY); 96 is 100 %. Set once at start, or by tests.
void SetScreenResolution(int dotsPerInch);
int GetScreenResolution();
/// The display's size in pixels for HORZRES and VERTRES.
void SetScreenSize(int width, int height);

COLORREF SetTextColor(HDC context, COLORREF color);
COLORREF GetTextColor(HDC context);
COLORREF SetBkColor(HDC context, COLORREF color);
COLORREF GetBkColor(HDC context);
int SetBkMode(HDC context, int mode);
int GetBkMode(HDC context);
UINT SetTextAlign(HDC context, UINT align);
UINT GetTextAlign(HDC context);
int SetROP2(HDC context, int operation);
int SetStretchBltMode(HDC context, int mode);
int SetPolyFillMode(HDC context, int mode);
COLORREF SetDCBrushColor(HDC context, COLORREF color);
BOOL SetBrushOrgEx(HDC context, int x, int y, POINT* previous);
/// LAYOUT_RTL mirrors the columns: x counts from the right edge.
DWORD SetLayout(HDC context, DWORD layout);
DWORD GetLayout(HDC context);

int SetMapMode(HDC context, int mode);
int GetMapMode(HDC context);
BOOL SetViewportOrgEx(HDC context, int x, int y, POINT* previous);
BOOL GetViewportOrgEx(HDC context, POINT* origin);
BOOL OffsetViewportOrgEx(HDC context, int x, int y, POINT* previous);
BOOL SetWindowOrgEx(HDC context, int x, int y, POINT* previous);
BOOL GetWindowOrgEx(HDC context, POINT* origin);
BOOL OffsetWindowOrgEx(HDC context, int x, int y, POINT* previous);
BOOL SetViewportExtEx(HDC context, int width, int height, SIZE* previous);
BOOL GetViewportExtEx(HDC context, SIZE* extent);
BOOL SetWindowExtEx(HDC context, int width, int height, SIZE* previous);
BOOL GetWindowExtEx(HDC context, SIZE* extent);
BOOL LPtoDP(HDC context, POINT* points, int count);
BOOL DPtoLP(HDC context, POINT* points, int count);

// The program's own clip region. The system's paint region always holds in addition.
int SelectClipRgn(HDC context, HRGN region);
int ExtSelectClipRgn(HDC context, HRGN region, int mode);
int ExcludeClipRect(HDC context, int left, int top, int right, int bottom);
int IntersectClipRect(HDC context, int left, int top, int right, int bottom);
int OffsetClipRgn(HDC context, int x, int y);
int GetClipBox(HDC context, RECT* box);
/// 1 and a copy of the program's clip region, 0 when it has none, -1 on failure.
int GetClipRgn(HDC context, HRGN region);
BOOL PtVisible(HDC context, int x, int y);
BOOL RectVisible(HDC context, const RECT* rect);
