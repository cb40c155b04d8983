#pragma once

// Rows of pictures of one size, with transparency.

#include "platform/graphics/gdi/GdiTypes.h"

HIMAGELIST ImageList_Create(int width, int height, UINT flags, int initialCount, int growBy);
/// `width`: of an image at 100 %; the images come in the size for the screen's resolution, as the bitmap does.
HIMAGELIST ImageList_LoadImage(HINSTANCE module, LPCTSTR name, int width, int growBy, COLORREF mask, UINT kind,
                               UINT flags);
BOOL ImageList_Destroy(HIMAGELIST list);

int ImageList_GetImageCount(HIMAGELIST list);
BOOL ImageList_GetIconSize(HIMAGELIST list, int* width, int* height);
COLORREF ImageList_SetBkColor(HIMAGELIST list, COLORREF color);

// Adding answers the first new index, or -1. A wide bitmap is cut into several images.
int ImageList_Add(HIMAGELIST list, HBITMAP image, HBITMAP mask);
int ImageList_AddMasked(HIMAGELIST list, HBITMAP image, COLORREF transparent);
int ImageList_AddIcon(HIMAGELIST list, HICON icon);
/// Index -1 adds.
int ImageList_ReplaceIcon(HIMAGELIST list, int index, HICON icon);
/// Index -1 removes all.
BOOL ImageList_Remove(HIMAGELIST list, int index);

BOOL ImageList_Draw(HIMAGELIST list, int index, HDC context, int x, int y, UINT style);
BOOL ImageList_DrawEx(HIMAGELIST list, int index, HDC context, int x, int y, int width, int height, COLORREF background,
                      COLORREF foreground, UINT style);
BOOL ImageList_DrawIndirect(IMAGELISTDRAWPARAMS* parameters);
HICON ImageList_GetIcon(HIMAGELIST list, int index, UINT flags);
/// The bitmaps belong to the list and hold all images in one row.
BOOL ImageList_GetImageInfo(HIMAGELIST list, int index, IMAGEINFO* info);
