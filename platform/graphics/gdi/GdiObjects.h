#pragma once

// Pens, brushes, fonts, bitmaps and regions.

#include "platform/graphics/gdi/GdiTypes.h"

HGDIOBJ GetStockObject(int object);
/// An object that is selected into a context goes when it is deselected. Stock objects stay.
BOOL DeleteObject(HGDIOBJ object);
/// The size written, or the size needed when there is no buffer.
int GetObject(HGDIOBJ object, int size, LPVOID buffer);
/// 0 for a handle that is gone.
DWORD GetObjectType(HGDIOBJ object);

HPEN CreatePen(int style, int width, COLORREF color);
HPEN CreatePenIndirect(const LOGPEN* pen);

HBRUSH CreateSolidBrush(COLORREF color);
HBRUSH CreateHatchBrush(int hatch, COLORREF color);
HBRUSH CreatePatternBrush(HBITMAP bitmap);
HBRUSH CreateDIBPatternBrushPt(LPCVOID packedBitmap, UINT usage);
HBRUSH CreateBrushIndirect(const LOGBRUSH* brush);

HFONT CreateFontIndirect(const LOGFONT* font);
HFONT CreateFont(int height, int width, int escapement, int orientation, int weight, DWORD italic, DWORD underline,
                 DWORD strikeOut, DWORD charSet, DWORD outPrecision, DWORD clipPrecision, DWORD quality,
                 DWORD pitchAndFamily, LPCTSTR faceName);
int EnumFontFamiliesEx(HDC context, LOGFONT* font, FONTENUMPROC callback, LPARAM parameter, DWORD flags);

HBITMAP CreateBitmap(int width, int height, UINT planes, UINT bitCount, LPCVOID bits);
HBITMAP CreateCompatibleBitmap(HDC context, int width, int height);
/// 32 bits a pixel; `bits` receives the pixel memory, which the bitmap owns and which starts as zeros.
HBITMAP CreateDIBSection(HDC context, const BITMAPINFO* info, UINT usage, LPVOID* bits, HANDLE section, DWORD offset);
HBITMAP CreateDIBitmap(HDC context, const BITMAPINFOHEADER* header, DWORD flags, LPCVOID bits, const BITMAPINFO* info,
                       UINT usage);
int SetDIBits(HDC context, HBITMAP bitmap, UINT firstRow, UINT rowCount, LPCVOID bits, const BITMAPINFO* info,
              UINT usage);
LONG GetBitmapBits(HBITMAP bitmap, LONG size, LPVOID bits);
LONG SetBitmapBits(HBITMAP bitmap, DWORD size, LPCVOID bits);

HPALETTE CreatePalette(const LOGPALETTE* palette);
HPALETTE CreatePalette(const PALETTEENTRY* entries, UINT count);
/// How many were copied; without a buffer, how many there are.
UINT GetPaletteEntries(HPALETTE palette, UINT first, UINT count, PALETTEENTRY* entries);

HRGN CreateRectRgn(int left, int top, int right, int bottom);
HRGN CreateRectRgnIndirect(const RECT* rect);
HRGN CreateRoundRectRgn(int left, int top, int right, int bottom, int width, int height);
HRGN CreateEllipticRgn(int left, int top, int right, int bottom);
HRGN CreateEllipticRgnIndirect(const RECT* rect);
HRGN CreatePolygonRgn(const POINT* points, int count, int fillMode);
BOOL SetRectRgn(HRGN region, int left, int top, int right, int bottom);
int CombineRgn(HRGN target, HRGN first, HRGN second, int mode);
int OffsetRgn(HRGN region, int x, int y);
int GetRgnBox(HRGN region, RECT* box);
BOOL PtInRegion(HRGN region, int x, int y);
BOOL RectInRegion(HRGN region, const RECT* rect);
BOOL EqualRgn(HRGN first, HRGN second);
