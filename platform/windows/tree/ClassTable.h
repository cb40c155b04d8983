#pragma once

#include <memory>

#include "platform/base/Types.h"

namespace windows {

struct ClassData;

/// The instance's own class before another one of that name; null when there is none.
std::shared_ptr<ClassData> FindClass(HINSTANCE instance, LPCTSTR nameOrAtom);

}  // namespace windows
