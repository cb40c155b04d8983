#pragma once

// Text. Measuring and drawing go through one layout, so they agree to the pixel.

#include "platform/graphics/gdi/GdiTypes.h"

BOOL TextOut(HDC context, int x, int y, LPCTSTR text, int length);
BOOL ExtTextOut(HDC context, int x, int y, UINT options, const RECT* rect, LPCTSTR text, UINT length,
                const int* advances);
/// The size of the drawn text: width in the low word, height in the high one.
LONG TabbedTextOut(HDC context, int x, int y, LPCTSTR text, int length, int tabCount, const int* tabs, int tabOrigin);
/// The height of the text; `length` -1 for text that ends with a null character.
int DrawText(HDC context, LPCTSTR text, int length, RECT* rect, UINT format);
/// With DT_MODIFYSTRING the text gets the ellipsis; its buffer must have room for four characters more.
int DrawTextEx(HDC context, LPTSTR text, int length, RECT* rect, UINT format, DRAWTEXTPARAMS* parameters);

BOOL GetTextExtentPoint32(HDC context, LPCTSTR text, int length, SIZE* size);
BOOL GetTextExtentExPoint(HDC context, LPCTSTR text, int length, int maximum, int* fit, int* partialWidths, SIZE* size);
BOOL GetTextMetrics(HDC context, TEXTMETRIC* metrics);
