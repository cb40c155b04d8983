#pragma once

#include "platform/base/Types.h"

inline constexpr UINT SHGFI_LARGEICON = 0x0000;
inline constexpr UINT SHGFI_SMALLICON = 0x0001;
inline constexpr UINT SHGFI_SHELLICONSIZE = 0x0004;
inline constexpr UINT SHGFI_ICON = 0x0100;

struct SHFILEINFO {
    HICON hIcon;  ///< the caller destroys it
};

/// With SHGFI_ICON: the icon of a folder, a program or any other file. 0 when there is nothing at the path.
DWORD_PTR SHGetFileInfo(LPCTSTR path, DWORD attributes, SHFILEINFO* info, UINT size, UINT flags);
