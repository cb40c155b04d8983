#pragma once

// Besides GlobalMemory.h, for the sources of this layer.

#include "platform/base/system/GlobalMemory.h"

/// A new global block of bytes that `malloc` gave. Null for null.
HGLOBAL AdoptGlobalBlock(void* bytes, std::size_t size);
