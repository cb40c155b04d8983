#pragma once

#include "platform/base/Types.h"

// Blocks of memory that are handed from owner to owner by handle: clipboard, drag and drop. A handle whose block is
// gone is recognised. Every block is reached through GlobalLock, whatever the flags say.
inline constexpr UINT GMEM_MOVEABLE = 0x2;
inline constexpr UINT GMEM_ZEROINIT = 0x40;
inline constexpr UINT GMEM_DDESHARE = 0x2000;
inline constexpr UINT GHND = GMEM_MOVEABLE | GMEM_ZEROINIT;

/// Null if there is not enough memory.
HGLOBAL GlobalAlloc(UINT flags, std::size_t size);
/// Null when it worked, as the platform has it; else the handle.
HGLOBAL GlobalFree(HGLOBAL block);
LPVOID GlobalLock(HGLOBAL block);
/// TRUE while other locks remain.
BOOL GlobalUnlock(HGLOBAL block);
std::size_t GlobalSize(HGLOBAL block);
/// A new block with the same bytes; null for a handle that is gone, or when there is no memory.
HGLOBAL CopyGlobalBlock(HGLOBAL block);
