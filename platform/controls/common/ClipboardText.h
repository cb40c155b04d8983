#pragma once

#include <string>
#include <string_view>

#include "platform/base/Types.h"

namespace controls {

void PutTextOnClipboard(HWND owner, std::u16string_view text);
/// Empty when there is no text.
std::u16string GetTextFromClipboard(HWND owner);

}  // namespace controls
