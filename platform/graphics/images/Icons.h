#pragma once

// Icons, cursors, and pictures from resources and files.

#include "platform/graphics/gdi/GdiTypes.h"

/// The caller keeps both bitmaps; the icon copies them.
HICON CreateIconIndirect(const ICONINFO* info);
HICON CopyIcon(HICON icon);
BOOL DestroyIcon(HICON icon);
BOOL DestroyCursor(HCURSOR cursor);
/// Makes both bitmaps anew; the caller deletes them.
BOOL GetIconInfo(HICON icon, ICONINFO* info);
BOOL DrawIcon(HDC context, int x, int y, HICON icon);
BOOL DrawIconEx(HDC context, int x, int y, HICON icon, int width, int height, UINT step, HBRUSH background, UINT flags);

HBITMAP LoadBitmap(HINSTANCE module, LPCTSTR name);
/// Shared: loading the same icon or cursor again answers the same handle.
HICON LoadIcon(HINSTANCE module, LPCTSTR name);
HCURSOR LoadCursor(HINSTANCE module, LPCTSTR name);
/// A bitmap that the resources have for several resolutions comes in the size for the screen's.
HANDLE LoadImage(HINSTANCE module, LPCTSTR name, UINT kind, int width, int height, UINT flags);

namespace graphics {

/// A cursor as the display wants it. Pixels are premultiplied 0xAARRGGBB, rows from the top; null when the handle is
/// gone. `systemShape` is the number of the IDC_ cursor it stands for, or 0 for a picture of the program's own.
struct CursorPicture {
    int width = 0;
    int height = 0;
    int hotspotX = 0;
    int hotspotY = 0;
    int systemShape = 0;
    const DWORD* pixels = nullptr;
};
CursorPicture GetCursorPicture(HCURSOR cursor);

}  // namespace graphics
