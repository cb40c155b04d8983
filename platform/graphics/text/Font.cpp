/*
 * Turns a logical font description and a scale into cached glyphs, metrics and shaped text. A font
 * asks for its cache by scaled height, and fonts with equal keys share one through a map that
 * lasts as long as the process. Building a cache picks candidate families, opens a face, adapts it
 * to the height and width asked for and then fills in the metrics. Single characters are loaded on
 * first use, while those that depend on their neighbours are only marked: their text goes through
 * shaping, whose results are kept up to a weight limit.
 */
#include "platform/graphics/text/Font.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <tuple>

#include "platform/graphics/images/Symbols.h"

namespace graphics {
namespace {

// `name` has to be in lower case, since lookups compare it with a lowered name. The families are
// tried in the order given.
struct Substitute {
    std::u16string_view name;
    std::vector<std::u16string_view> families;
};

const std::vector<Substitute>& Substitutes() {
    static const std::vector<std::u16string_view> sans{u"Liberation Sans", u"Arimo", u"DejaVu Sans"};
    static const std::vector<std::u16string_view> serif{u"Liberation Serif", u"Tinos", u"DejaVu Serif"};
    static const std::vector<std::u16string_view> fixed{u"Liberation Mono", u"Cousine", u"DejaVu Sans Mono"};
    static const std::vector<std::u16string_view> wide{u"DejaVu Sans", u"Bitstream Vera Sans"};
    static const std::vector<Substitute> table{
        {u"ms shell dlg", sans},
        {u"ms shell dlg 2", sans},
        {u"ms sans serif", sans},
        {u"microsoft sans serif", sans},
        {u"tahoma", sans},
        {u"segoe ui", sans},
        {u"system", sans},
        {u"arial", sans},
        {u"helvetica", sans},
        {u"calibri", {u"Carlito", u"Liberation Sans", u"DejaVu Sans"}},
        {u"verdana", wide},
        {u"times new roman", serif},
        {u"ms serif", serif},
        {u"georgia", serif},
        {u"cambria", {u"Caladea", u"Liberation Serif", u"DejaVu Serif"}},
        {u"courier new", fixed},
        {u"courier", fixed},
        {u"fixedsys", fixed},
        {u"terminal", fixed},
        {u"consolas", fixed},
        {u"lucida console", {u"DejaVu Sans Mono", u"Liberation Mono"}},
    };
    return table;
}

// Changes A to Z alone, so the result does not depend on a locale and other letters must match
// exactly.
std::u16string LowerAscii(std::u16string_view text) {
    std::u16string lower(text);
    for (char16_t& character : lower) {
        if (character >= u'A' && character <= u'Z') {
            character += u'a' - u'A';
        }
    }
    return lower;
}

std::u16string_view FaceName(const LOGFONT& description) {
    // The search is bounded because a name may fill all LF_FACESIZE characters without a
    // terminator. The view points into `description`, which must outlive it.
    const WCHAR* end = std::find(description.lfFaceName, description.lfFaceName + LF_FACESIZE, u'\0');
    return {description.lfFaceName, end};
}

/// Scripts that join, reorder or stack, marks, direction signs and halves of pairs. Sorted.
constexpr std::pair<WCHAR, WCHAR> kShapedRanges[] = {
    {0x0300, 0x036F}, {0x0483, 0x0489}, {0x0590, 0x109F}, {0x1100, 0x11FF}, {0x135D, 0x135F},
    {0x1700, 0x18AF}, {0x1900, 0x1CFF}, {0x1DC0, 0x1DFF}, {0x200B, 0x200F}, {0x202A, 0x202E},
    {0x2060, 0x206F}, {0x20D0, 0x20FF}, {0x302A, 0x302F}, {0x3099, 0x309A}, {0xA800, 0xABFF},
    {0xD7B0, 0xDFFF}, {0xFB1D, 0xFDFF}, {0xFE00, 0xFE0F}, {0xFE20, 0xFE2F}, {0xFE70, 0xFEFF},
};

bool NeedsShaping(WCHAR character) {
    return character >= 0x0300 &&
           std::any_of(std::begin(kShapedRanges), std::end(kShapedRanges), [character](const auto& range) {
               return character >= range.first && character <= range.second;
           });
}

constexpr int kDefaultHeight = 16;
/// Shaped texts that a font keeps, in characters. Each text costs as much as some 30 of them besides.
constexpr std::size_t kKeptCharacters = 128 * 1024;
// Charged even for an empty text, so at most 131072 / 32 = 4096 texts are kept.
constexpr std::size_t kCharactersOfText = 32;
// A soft limit: caches still held by a font are not dropped, so the map can grow beyond it.
constexpr std::size_t kKeptFonts = 64;

/// Programs make the same few fonts again and again.
std::shared_ptr<GlyphCache> SharedGlyphs(const LOGFONT& description, int height) {
    using Key = std::tuple<std::u16string, int, LONG, LONG, bool, BYTE, bool>;
    // Lives until the process ends, like the fonts themselves.
    static auto& caches = *new std::map<Key, std::shared_ptr<GlyphCache>>;
    // The lowered name lets "Arial" and "ARIAL" share a cache. The height keeps its sign, because
    // 16 and -16 give letters of different size.
    const Key key{LowerAscii(FaceName(description)),
                  height,
                  description.lfWidth,
                  description.lfWeight,
                  description.lfItalic != 0,
                  description.lfPitchAndFamily,
                  description.lfQuality == NONANTIALIASED_QUALITY};
    auto found = caches.find(key);
    if (found == caches.end()) {
        if (caches.size() >= kKeptFonts) {
            // A count of one means that only the map holds the cache. Dropping it cannot leave a
            // font with a dangling pointer.
            std::erase_if(caches, [](const auto& entry) { return entry.second.use_count() == 1; });
        }
        found = caches.emplace(key, std::make_shared<GlyphCache>(description, height)).first;
    }
    return found->second;
}

}  // namespace

// A name without an entry is replaced by pitch and family: an unknown name with FF_ROMAN yields
// itself, then Liberation Serif, Tinos and DejaVu Serif. The first view still points to the
// caller's characters.
std::vector<std::u16string_view> FamiliesFor(std::u16string_view name, BYTE pitchAndFamily) {
    std::vector<std::u16string_view> families{name};
    std::u16string lower = LowerAscii(name);
    const auto& table = Substitutes();
    auto found = std::find_if(table.begin(), table.end(), [&](const Substitute& entry) { return entry.name == lower; });
    if (found == table.end()) {
        const int family = pitchAndFamily & 0xF0;
        const bool isFixed = (pitchAndFamily & 3) == FIXED_PITCH || family == FF_MODERN;
        lower = isFixed ? u"courier new" : family == FF_ROMAN ? u"times new roman" : u"arial";
        // Must succeed, because `found` is dereferenced below: the three fallback names have to
        // stay in the table.
        found = std::find_if(table.begin(), table.end(), [&](const Substitute& entry) { return entry.name == lower; });
    }
    families.insert(families.end(), found->families.begin(), found->families.end());
    return families;
}

GlyphCache::GlyphCache(const LOGFONT& description, int height) {
    const int wanted = height == 0 ? kDefaultHeight : std::abs(height);
    const std::u16string_view name = FaceName(description);
    // The symbol font has no face. All its height is ascent, and the metrics are set before the
    // early return.
    if (LowerAscii(name) == LowerAscii(kSymbolFont)) {
        symbolSize_ = wanted;
        ascent_ = wanted;
        family_ = kSymbolFont;
        SetMetrics(description, wanted);
        return;
    }

    const std::vector<std::u16string_view> families = FamiliesFor(name, description.lfPitchAndFamily);
    desktop::FontRequest request;
    request.families = families;
    request.pixelSize = wanted;
    request.weight = description.lfWeight == FW_DONTCARE ? FW_NORMAL : description.lfWeight;
    request.isItalic = description.lfItalic != 0;
    request.isFixedPitch = (description.lfPitchAndFamily & 3) == FIXED_PITCH;
    face_ = std::make_unique<desktop::FontFace>(request);
    // A positive height is that of the whole line, not of the letters.
    const auto lineHeight = [this] { return face_->Ascent() + face_->Descent(); };
    // A height of zero counts as a line height too. With 16 wanted and a line of 19, the estimate
    // is 16 * 16 / 19 = 13. The upper bound of the clamp makes each round smaller, so the loop
    // ends even if rounding would repeat a size.
    while (height >= 0 && lineHeight() > wanted && request.pixelSize > 1) {
        const int estimate = request.pixelSize * wanted / lineHeight();
        request.pixelSize = std::clamp(estimate, 1, request.pixelSize - 1);
        face_ = std::make_unique<desktop::FontFace>(request);
    }
    if (description.lfWidth != 0) {
        // A percentage of the face's natural average width: 6 wanted where it is 8 gives 75. It is
        // measured after the height has settled, as the average depends on the size.
        request.stretch = std::clamp(std::abs(description.lfWidth) * 100 / face_->AverageWidth(), 1, 4000);
        face_ = std::make_unique<desktop::FontFace>(request);
    }
    ascent_ = face_->Ascent();
    descent_ = face_->Descent();
    family_ = face_->Family();
    SetMetrics(description, request.pixelSize);
}

// Reads the ascent, descent, face and symbol size, so these must be set first. `emSize` is the
// size finally chosen: a line of 16 from letters of 13 has an internal leading of 3.
void GlyphCache::SetMetrics(const LOGFONT& description, int emSize) {
    const bool isFixed = face_ ? face_->IsFixedPitch() : true;
    metrics_.tmHeight = Height();
    metrics_.tmAscent = ascent_;
    metrics_.tmDescent = descent_;
    metrics_.tmInternalLeading = Height() - emSize;
    metrics_.tmExternalLeading = face_ ? face_->Leading() : 0;
    metrics_.tmAveCharWidth = face_ ? face_->AverageWidth() : symbolSize_;
    metrics_.tmMaxCharWidth = face_ ? face_->MaximumWidth() : symbolSize_;
    metrics_.tmWeight = description.lfWeight == FW_DONTCARE ? FW_NORMAL : description.lfWeight;
    metrics_.tmFirstChar = u' ';
    metrics_.tmLastChar = 0xFFFC;
    metrics_.tmDefaultChar = 0x1F;
    metrics_.tmBreakChar = u' ';
    metrics_.tmItalic = description.lfItalic;
    metrics_.tmUnderlined = description.lfUnderline;
    metrics_.tmStruckOut = description.lfStrikeOut;
    // TMPF_FIXED_PITCH means the opposite of its name: the bit is set for fonts of variable pitch.
    metrics_.tmPitchAndFamily = static_cast<BYTE>((isFixed ? 0 : TMPF_FIXED_PITCH) | TMPF_VECTOR | TMPF_TRUETYPE |
                                                  (isFixed ? FF_MODERN : FF_SWISS));
    metrics_.tmCharSet = face_ ? ANSI_CHARSET : SYMBOL_CHARSET;
}

namespace {

/// Also signs at which a layout would end the line or leave room for an object.
bool IsControl(WCHAR character) {
    // None of these lies in the shaped ranges, so Load() does reach this test for them.
    constexpr std::u16string_view kOfLayouts = u"\x7F\u2028\u2029\uFFFC";
    return character < u' ' || kOfLayouts.find(character) != std::u16string_view::npos;
}

}  // namespace

const desktop::Glyph* GlyphCache::Load(WCHAR character) {
    // The high byte picks the page and the low byte the entry: 0x0416 is entry 0x16 of page 4.
    // Pages are never freed while the cache lives, so glyph pointers stay valid that long.
    auto& page = pages_[character >> 8];
    if (!page) {
        page = std::make_unique<std::array<Entry, 256>>();
    }
    Entry& entry = (*page)[character & 0xFF];
    // Set for shaped characters as well, or Find() would come back here each time.
    entry.isKnown = true;
    // Tested first, since the branches below need a face.
    if (!face_) {
        entry.glyph = {symbolSize_, MakeSymbol(character, symbolSize_)};
        // Tops count from the baseline, so this puts the symbol at the top of the line.
        entry.glyph.mask.top = -ascent_;
    } else if (NeedsShaping(character)) {
        entry.isShaped = true;
    } else if (IsControl(character)) {
        // Control characters take room but have no picture.
        entry.glyph.advance = face_->MakeGlyph(u' ').advance;
    } else {
        entry.glyph = face_->MakeGlyph(character);
    }
    return entry.Get();
}

const desktop::ShapedText& GlyphCache::Shape(std::u16string_view text, bool isRightToLeft) {
    // The first character records the direction, as the same text is shaped differently each way.
    std::u16string key(1, isRightToLeft ? u'<' : u'>');
    key += text;
    auto found = shaped_.find(key);
    if (found == shaped_.end()) {
        const std::size_t weight = text.size() + kCharactersOfText;
        // Everything goes at once, which ends the life of references returned earlier. A text
        // heavier than the whole limit is still kept, until the next new one.
        if (shapedWeight_ + weight > kKeptCharacters) {
            shaped_.clear();
            shapedWeight_ = 0;
        }
        shapedWeight_ += weight;
        std::u16string shown(text);
        // One space for each control character keeps the indices of the shaped text equal to those
        // of the original.
        std::ranges::replace_if(shown, IsControl, u' ');
        found = shaped_.emplace(std::move(key), face_->Shape(shown, isRightToLeft)).first;
    }
    return *found->second;
}

GlyphCache& Font::At(double scale) {
    // The returned reference lasts only while this font holds the cache; another scale or a new
    // description may release it.
    if (!glyphs_ || scale != scale_) {
        scale_ = scale;
        // The absolute scale preserves the sign of the height, and with it its meaning: -12 at a
        // scale of -1.5 becomes -18.
        glyphs_ = SharedGlyphs(description_, static_cast<int>(std::lround(description_.lfHeight * std::abs(scale))));
    }
    return *glyphs_;
}

}  // namespace graphics
