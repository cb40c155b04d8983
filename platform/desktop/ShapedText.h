#pragma once

#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/desktop/FontFace.h"

namespace desktop {

/// A line of text whose glyphs depend on their neighbours or run from right to left. It is laid out once. What it looks
/// like, and where its characters lie, is found out when somebody asks for it: lists measure far more than they show.
class ShapedText {
public:
    struct PlacedGlyph {
        const GlyphMask* mask;  ///< as long as the font lives
        int x = 0;              ///< from the start of the text
        int y = 0;              ///< from the baseline
    };

    ShapedText(FontFace::Fonts& fonts, std::u16string_view text, bool isRightToLeft);
    ~ShapedText();

    int Width() const { return width_; }
    const std::vector<PlacedGlyph>& Glyphs() const;

    // One entry for each 16-bit unit; carets have one more. Units that are painted as one, such as a letter and its
    // accents, share their place.

    /// From where to where each of them is painted.
    const std::vector<std::pair<int, int>>& Places() const;
    /// Of the text up to and including each of them.
    std::vector<int> Widths() const;
    /// Where the caret stands before each of them, and behind the last.
    const std::vector<int>& Carets() const;

private:
    struct Layout;

    void FindPlaces() const;

    FontFace::Fonts& fonts_;
    std::unique_ptr<Layout> layout_;
    int width_ = 0;
    mutable std::vector<PlacedGlyph> glyphs_;
    mutable std::vector<std::pair<int, int>> places_;
    mutable std::vector<int> carets_;
};

}  // namespace desktop
