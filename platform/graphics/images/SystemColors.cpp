#include "platform/graphics/images/SystemColors.h"

#include <array>
#include <iterator>

#include "platform/graphics/Object.h"

using namespace graphics;

namespace {

constexpr COLORREF Gray(int level) {
    return RGB(level, level, level);
}

/// A light palette, by the indices' order. Index 25 has no meaning.
COLORREF colors[] = {
    Gray(200),           // scroll bar
    RGB(58, 110, 165),   // desktop
    RGB(153, 180, 209),  // active caption
    RGB(191, 205, 219),  // inactive caption
    Gray(240),           // menu
    Gray(255),           // window
    Gray(100),           // window frame
    Gray(0),             // menu text
    Gray(0),             // window text
    Gray(0),             // caption text
    Gray(180),           // active border
    RGB(244, 247, 252),  // inactive border
    Gray(171),           // application workspace
    RGB(0, 120, 215),    // highlight
    Gray(255),           // highlight text
    Gray(240),           // button face
    Gray(160),           // button shadow
    Gray(109),           // grey text
    Gray(0),             // button text
    Gray(0),             // inactive caption text
    Gray(255),           // button highlight
    Gray(105),           // dark shadow
    Gray(227),           // light edge
    Gray(0),             // tooltip text
    RGB(255, 255, 225),  // tooltip background
    Gray(0),             //
    RGB(0, 102, 204),    // hot light
    RGB(185, 209, 234),  // end of the active caption's gradient
    RGB(215, 228, 242),  // end of the inactive caption's gradient
    RGB(0, 120, 215),    // highlighted menu item
    Gray(240),           // menu bar
};
constexpr int kCount = std::size(colors);

std::array<HBRUSH, kCount> brushes{};

}  // namespace

DWORD GetSysColor(int index) {
    return index >= 0 && index < kCount ? colors[index] : 0;
}

HBRUSH GetSysColorBrush(int index) {
    if (index < 0 || index >= kCount) {
        return nullptr;
    }
    if (!brushes[index]) {
        auto brush = std::make_unique<Brush>();
        brush->color = colors[index];
        brushes[index] = static_cast<HBRUSH>(RegisterForGood(std::move(brush)));
    }
    return brushes[index];
}

BOOL SetSysColors(int count, const int* indices, const COLORREF* values) {
    for (int i = 0; i < count; ++i) {
        if (indices[i] < 0 || indices[i] >= kCount) {
            return FALSE;
        }
    }
    for (int i = 0; i < count; ++i) {
        colors[indices[i]] = values[i];
        // Whoever holds the brush gets the new colour with it.
        if (Brush* brush = Find<Brush>(brushes[indices[i]])) {
            brush->color = values[i];
        }
    }
    return TRUE;
}
