/*
 * Declares the GDI drawing calls, which work on a device context given by handle. Block transfers
 * from one context to another name the target first and the source after it. The fills differ in
 * where their brush comes from: FillRect, FrameRect, FillRgn and FrameRgn are given one, while
 * PatBlt and ExtFloodFill use the brush selected in the context.
 */
#pragma once

// Lines, shapes, fills, pictures, edges and frame controls.

#include "platform/graphics/gdi/GdiTypes.h"

COLORREF SetPixel(HDC context, int x, int y, COLORREF color);
BOOL SetPixelV(HDC context, int x, int y, COLORREF color);
/// CLR_INVALID outside the clip region.
COLORREF GetPixel(HDC context, int x, int y);
BOOL MoveToEx(HDC context, int x, int y, POINT* previous);
BOOL GetCurrentPositionEx(HDC context, POINT* position);
/// The end point is not painted.
BOOL LineTo(HDC context, int x, int y);
BOOL Polyline(HDC context, const POINT* points, int count);
BOOL PolyBezier(HDC context, const POINT* points, DWORD count);
BOOL Polygon(HDC context, const POINT* points, int count);
BOOL Rectangle(HDC context, int left, int top, int right, int bottom);
BOOL RoundRect(HDC context, int left, int top, int right, int bottom, int width, int height);
BOOL Ellipse(HDC context, int left, int top, int right, int bottom);
BOOL Arc(HDC context, int left, int top, int right, int bottom, int startX, int startY, int endX, int endY);

// Returns FALSE for an unknown context or brush or a null rectangle. A BS_NULL brush paints
// nothing and still counts as success.
int FillRect(HDC context, const RECT* rect, HBRUSH brush);
int FrameRect(HDC context, const RECT* rect, HBRUSH brush);
BOOL InvertRect(HDC context, const RECT* rect);
// Operations whose result does not depend on the pattern work even while a BS_NULL brush is
// selected.
BOOL PatBlt(HDC context, int left, int top, int width, int height, DWORD operation);
BOOL FillRgn(HDC context, HRGN region, HBRUSH brush);
BOOL InvertRgn(HDC context, HRGN region);
BOOL FrameRgn(HDC context, HRGN region, HBRUSH brush, int width, int height);
// Fails when the start lies outside the clip region or does not qualify for the fill, and on
// surfaces that belong to a device.
BOOL ExtFloodFill(HDC context, int x, int y, COLORREF color, UINT kind);
// The mesh is an array of GRADIENT_TRIANGLE or GRADIENT_RECT, depending on the mode, and its
// indices must be below vertexCount.
BOOL GradientFill(HDC context, TRIVERTEX* vertices, ULONG vertexCount, LPVOID mesh, ULONG meshCount, ULONG mode);

BOOL BitBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY, DWORD operation);
BOOL StretchBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY, int sourceWidth,
                int sourceHeight, DWORD operation);
BOOL TransparentBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
                    int sourceWidth, int sourceHeight, COLORREF transparent);
BOOL AlphaBlend(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY, int sourceWidth,
                int sourceHeight, BLENDFUNCTION blend);
int SetDIBitsToDevice(HDC context, int x, int y, DWORD width, DWORD height, int sourceX, int sourceY, UINT firstRow,
                      UINT rowCount, LPCVOID bits, const BITMAPINFO* info, UINT usage);

/// An exclusive-or frame: drawn twice it is gone.
BOOL DrawFocusRect(HDC context, const RECT* rect);
BOOL DrawEdge(HDC context, RECT* rect, UINT edge, UINT flags);
BOOL DrawFrameControl(HDC context, RECT* rect, UINT kind, UINT state);
BOOL DrawState(HDC context, HBRUSH brush, DRAWSTATEPROC callback, LPARAM data, WPARAM more, int x, int y, int width,
               int height, UINT flags);
