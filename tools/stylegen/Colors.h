#pragma once

#include "tools/stylegen/Document.h"
#include "tools/stylegen/Palette.h"

namespace stylegen {

/// Writes all colours of the style, and with them its sections in the order in which they are read.
void WriteColors(const Palette& palette, Document& style);

}  // namespace stylegen
