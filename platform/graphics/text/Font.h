#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/desktop/FontFace.h"
#include "platform/desktop/ShapedText.h"
#include "platform/graphics/Object.h"

namespace graphics {

/// The glyphs of one font at one size, kept once they were needed.
class GlyphCache {
public:
    GlyphCache(const LOGFONT& description, int height);

    /// Null for a character whose glyph depends on its neighbours: its text needs Shape().
    const desktop::Glyph* Find(WCHAR character) {
        const auto& page = pages_[character >> 8];
        const Entry* entry = page ? &(*page)[character & 0xFF] : nullptr;
        return entry && entry->isKnown ? entry->Get() : Load(character);
    }
    /// Valid until the next call.
    const desktop::ShapedText& Shape(std::u16string_view text, bool isRightToLeft);

    int Ascent() const { return ascent_; }
    int Descent() const { return descent_; }
    int Height() const { return ascent_ + descent_; }
    const TEXTMETRIC& Metrics() const { return metrics_; }
    const std::u16string& Family() const { return family_; }
    /// Null for the symbol font.
    const desktop::FontFace* Face() const { return face_.get(); }

private:
    struct Entry {
        desktop::Glyph glyph;
        bool isKnown = false;
        bool isShaped = false;

        const desktop::Glyph* Get() const { return isShaped ? nullptr : &glyph; }
    };

    const desktop::Glyph* Load(WCHAR character);
    void SetMetrics(const LOGFONT& description, int emSize);

    std::unique_ptr<desktop::FontFace> face_;  // none: the symbol font, `symbolSize_` pixels high
    int symbolSize_ = 0;
    int ascent_ = 0;
    int descent_ = 0;
    TEXTMETRIC metrics_{};
    std::u16string family_;
    std::array<std::unique_ptr<std::array<Entry, 256>>, 256> pages_;
    std::map<std::u16string, std::unique_ptr<desktop::ShapedText>, std::less<>> shaped_;
    std::size_t shapedWeight_ = 0;
};

class Font : public Object {
public:
    static constexpr Kind kKind = Kind::kFont;
    explicit Font(const LOGFONT& description) : Object(kKind), description_(description) {}

    const LOGFONT& Description() const { return description_; }
    /// Stock fonts follow the screen's resolution.
    void SetDescription(const LOGFONT& description) {
        description_ = description;
        glyphs_.reset();
    }
    /// `scale`: device pixels for one logical unit.
    GlyphCache& At(double scale);

private:
    LOGFONT description_;
    double scale_ = 0;
    std::shared_ptr<GlyphCache> glyphs_;
};

/// The installed families that stand in for one of the platform's, best first; the name itself is always the first.
std::vector<std::u16string_view> FamiliesFor(std::u16string_view name, BYTE pitchAndFamily);

}  // namespace graphics
