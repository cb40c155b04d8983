#pragma once

#include "platform/app/drawing/GdiObject.h"

/// A bitmap with an alpha channel, decoded from a resource of the kind "PNG".
class CZavuPngImage : public CBitmap {
public:
    /// A null module is the one that resources come from. FALSE, and no bitmap, when it is missing or no picture.
    BOOL LoadFromResource(LPCTSTR name, HINSTANCE module = nullptr);
    BOOL LoadFromResource(UINT id, HINSTANCE module = nullptr) { return LoadFromResource(MAKEINTRESOURCE(id), module); }
};
