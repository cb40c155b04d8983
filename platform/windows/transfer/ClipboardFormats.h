#pragma once

// How data in the platform's clipboard formats looks to other programs. For the sources of this folder only.

#include "platform/base/system/GlobalMemory.h"
#include "platform/desktop/Transfer.h"

namespace windows {

/// A format that other programs know goes out in theirs, any other as its plain bytes under its own name, for a second
/// instance of this program.
desktop::TransferPart ToTransferPart(UINT format, HGLOBAL block);
/// The type of that part.
std::string MimeType(UINT format);

/// Null when the offer has nothing for this format. The caller frees the block.
HGLOBAL FromOffer(UINT format, const desktop::Offer& offer);
bool IsOffered(UINT format, const desktop::Offer& offer);
/// All that this program has a name for, its own formats first.
std::vector<UINT> OfferedFormats(const desktop::Offer& offer);

/// A block, or the bitmap of CF_BITMAP.
void FreeData(UINT format, HANDLE data);

/// A new block with these bytes; null when there is no memory.
HGLOBAL MakeBlock(std::string_view bytes);

}  // namespace windows
