#pragma once

#include "platform/base/text/String.h"

/// Where the library keeps a section's settings: below the program's own key, ending with a separator. Empty when the
/// program has none. A profile keeps several sets apart.
CString BuildRegistryPath(LPCTSTR section, LPCTSTR profile = nullptr);
