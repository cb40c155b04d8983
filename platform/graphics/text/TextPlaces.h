#pragma once

#include <string_view>
#include <utility>
#include <vector>

#include "platform/base/Types.h"

namespace graphics {

/// Where a line has its characters. In a text that is read in both directions they don't follow each other.
struct TextPlaces {
    std::vector<int> carets;                      ///< before each 16-bit unit, and behind the last
    std::vector<std::pair<int, int>> characters;  ///< from where to where each of them is painted
};

}  // namespace graphics

// For carets and selections, counted from the left edge of the painted line. `options` as for ExtTextOut.

graphics::TextPlaces GetTextPlaces(HDC context, std::u16string_view text, UINT options);
/// Only the caret at `index`.
int GetCaretPlace(HDC context, std::u16string_view text, std::size_t index, UINT options);
