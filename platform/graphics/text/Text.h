#pragma once

// One line of text in one font: the only way text is measured and painted. Positions are the surface's.

#include <optional>
#include <string_view>

#include "platform/graphics/Context.h"
#include "platform/graphics/text/Font.h"
#include "platform/graphics/text/TextPlaces.h"

namespace graphics {

/// In device pixels.
int TextWidth(GlyphCache& glyphs, std::u16string_view text, bool isRightToLeft = false);
/// `widths` gets the width up to and including each 16-bit unit.
int TextWidths(GlyphCache& glyphs, std::u16string_view text, int* widths, bool isRightToLeft = false);

TextPlaces PlacesIn(GlyphCache& glyphs, std::u16string_view text, bool isRightToLeft = false);
int CaretIn(GlyphCache& glyphs, std::u16string_view text, std::size_t index, bool isRightToLeft = false);

struct TextOptions {
    /// Room for each 16-bit unit in the place of its own width; null: its own.
    const int* advances = nullptr;
    bool isRightToLeft = false;
    /// The place of an underlined character, -1 for none.
    int underlined = -1;
    /// Only the underline is painted.
    bool isUnderlineOnly = false;
};

/// Paints with the context's font, colours and background mode. `from` is the logical position of the line's top left
/// corner, or top right corner where the context is mirrored; `width` is what TextWidth() said.
void PaintText(Context& context, const Region& clip, POINT from, std::u16string_view text, int width,
               const TextOptions& options);

GlyphCache& GlyphsOf(const Context& context);

}  // namespace graphics
