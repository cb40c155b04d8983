#pragma once

// Blocks of memory that change hands with the clipboard and drag and drop.

#include "platform/base/Types.h"

inline constexpr UINT GMEM_FIXED = 0x0000;
inline constexpr UINT GMEM_MOVEABLE = 0x0002;
inline constexpr UINT GMEM_ZEROINIT = 0x0040;
inline constexpr UINT GMEM_DDESHARE = 0x2000;
inline constexpr UINT GMEM_SHARE = GMEM_DDESHARE;
inline constexpr UINT GHND = GMEM_MOVEABLE | GMEM_ZEROINIT;
inline constexpr UINT GPTR = GMEM_FIXED | GMEM_ZEROINIT;

/// Null when there is no such memory.
HGLOBAL GlobalAlloc(UINT flags, std::size_t size);
/// May move the contents; a failure leaves the block as it was.
HGLOBAL GlobalReAlloc(HGLOBAL block, std::size_t size, UINT flags);
/// Null for a block that is gone.
LPVOID GlobalLock(HGLOBAL block);
/// FALSE when nobody else holds a lock.
BOOL GlobalUnlock(HGLOBAL block);
/// Exactly what was asked for; 0 for a block that is gone.
std::size_t GlobalSize(HGLOBAL block);
/// Null on success, else the block.
HGLOBAL GlobalFree(HGLOBAL block);
