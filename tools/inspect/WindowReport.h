#pragma once

#include <string>
#include <vector>

#include "platform/base/Types.h"

namespace inspect {

/// All windows of the program, or those from `root` down, one a line and children indented below their parent:
/// handle, class, id, text, styles, place on the screen.
std::string DescribeWindows(HWND root = nullptr);

/// The window as it looks now, children included, as a PNG file. Empty when it is hidden or gone.
std::vector<BYTE> PictureOf(HWND window);
bool SavePicture(HWND window, const std::string& path);

}  // namespace inspect
