#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Types.h"

namespace desktop {

class ShapedText;

/// How much of each pixel a glyph covers, 0 to 255, rows from the top.
struct GlyphMask {
    int left = 0;  ///< from the pen position
    int top = 0;   ///< from the baseline, negative above it
    int width = 0;
    int height = 0;
    std::vector<BYTE> coverage;
};

struct Glyph {
    int advance = 0;
    GlyphMask mask;
};

struct FontRequest {
    std::span<const std::u16string_view> families;  ///< the first one that is installed counts
    int pixelSize = 12;                             ///< of the em square
    int weight = 400;
    bool isItalic = false;
    bool isFixedPitch = false;  ///< decides when no family is installed
    int stretch = 100;          ///< width in per cent
};

/// An installed font at one size. Advances are whole pixels and hinted, so that measured and painted text agree.
class FontFace {
public:
    explicit FontFace(const FontRequest& request);
    ~FontFace();

    const std::u16string& Family() const { return family_; }
    int Ascent() const { return ascent_; }
    int Descent() const { return descent_; }
    int Leading() const { return leading_; }
    int AverageWidth() const { return averageWidth_; }
    int MaximumWidth() const { return maximumWidth_; }
    bool IsFixedPitch() const { return isFixedPitch_; }

    /// A character that stands for itself. Where this font lacks it, another one helps out.
    Glyph MakeGlyph(WCHAR character) const;
    /// For text whose glyphs depend on their neighbours or run from right to left. Uses this font, and ends before it.
    std::unique_ptr<ShapedText> Shape(std::u16string_view text, bool isRightToLeft) const;

    struct InstalledFamily {
        std::u16string name;
        bool isFixedPitch;
    };
    static std::vector<InstalledFamily> InstalledFamilies();

private:
    friend class Paper;
    friend class ShapedText;

    struct Fonts;
    std::unique_ptr<Fonts> fonts_;
    std::u16string family_;
    int ascent_ = 0;
    int descent_ = 0;
    int leading_ = 0;
    int averageWidth_ = 0;
    int maximumWidth_ = 0;
    bool isFixedPitch_ = false;
};

}  // namespace desktop
