/*
 * Turns a font request into a usable font and hands out glyph masks, shaped text and the list of
 * installed families. The constructor settles the family, style and whole-pixel metrics once; the
 * other members work from the resulting raw font. A single character takes a direct path through
 * its glyph index and falls back to shaping when the font lacks it. Shaped text shares the same
 * font data, where masks are kept for reuse.
 */
#include "platform/desktop/FontFace.h"

#include <QFont>
#include <QFontDatabase>
#include <QFontInfo>
#include <QGuiApplication>
#include <QHash>
#include <QImage>
#include <QRawFont>
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "platform/desktop/Display.h"
#include "platform/desktop/ShapedText.h"
#include "platform/desktop/qt/Fonts.h"

namespace desktop {
namespace {

GlyphMask DrawMask(const QRawFont& font, quint32 glyph) {
    GlyphMask mask;
    const QImage image = font.alphaMapForGlyph(glyph, QRawFont::PixelAntialiasing);
    if (image.isNull()) {
        return mask;
    }
    // Rounded down, not toward zero: a left edge of -0.3 has to become -1, or the mask would sit
    // one pixel too far right.
    const QRectF bounds = font.boundingRect(glyph);
    mask.left = static_cast<int>(std::floor(bounds.left()));
    mask.top = static_cast<int>(std::floor(bounds.top()));
    mask.width = image.width();
    mask.height = image.height();
    mask.coverage.resize(static_cast<std::size_t>(mask.width) * mask.height);
    // Both formats hold one byte per pixel, which the row copy below relies on.
    const QImage alpha = image.format() == QImage::Format_Alpha8 || image.format() == QImage::Format_Indexed8
                             ? image
                             : image.convertToFormat(QImage::Format_Alpha8);
    // QImage pads its rows to multiples of four bytes, while the mask has none: at width 5 a row
    // takes 8 bytes there and 5 here. One copy of the whole block would slant the glyph.
    for (int row = 0; row < mask.height; ++row) {
        std::memcpy(mask.coverage.data() + static_cast<std::size_t>(row) * mask.width, alpha.constScanLine(row),
                    mask.width);
    }
    return mask;
}

/// The toolkit crashes where it has to write without one.
[[noreturn]] void EndWithoutFont() {
    std::fputs("This program needs a font to write with, and none is installed.\n", stderr);
    std::_Exit(1);
}

/// The toolkit goes through all families for each answer, so it is asked once for each, and again when fonts are
/// installed or removed.
bool IsInstalled(const QString& family) {
    static QHash<QString, bool> answers;
    // Connected once, on the first call; the application object must exist by then.
    [[maybe_unused]] static const auto changes =
        QObject::connect(qGuiApp, &QGuiApplication::fontDatabaseChanged, [] { answers.clear(); });
    const auto known = answers.constFind(family);
    return known != answers.constEnd() ? *known : *answers.insert(family, QFontDatabase::hasFamily(family));
}

}  // namespace

// Draws a glyph on first request and keeps it under its font, since one glyph number means
// different shapes in different fonts. Empty masks are kept too, so blank glyphs aren't drawn
// again.
const GlyphMask& FontFace::Fonts::MaskOf(const QRawFont& drawn, quint32 glyph) {
    auto masks = std::ranges::find(masks_, drawn, &Masks::font);
    if (masks == masks_.end()) {
        masks = masks_.insert(masks, {drawn, {}});
    }
    const auto [known, isNew] = masks->glyphs.try_emplace(glyph);
    if (isNew) {
        known->second = DrawMask(drawn, glyph);
    }
    return known->second;
}

FontFace::FontFace(const FontRequest& request) : fonts_(std::make_unique<Fonts>()) {
    Display::Instance();  // fonts need the connection to the desktop

    QFont& font = fonts_->font;
    font.setStyleHint(request.isFixedPitch ? QFont::Monospace : QFont::SansSerif);
    // The system's own family stands unless a requested one is installed.
    QString family =
        QFontDatabase::systemFont(request.isFixedPitch ? QFontDatabase::FixedFont : QFontDatabase::GeneralFont)
            .family();
    for (std::u16string_view wanted : request.families) {
        if (IsInstalled(ToQt(wanted))) {
            family = ToQt(wanted);
            break;
        }
    }
    font.setFamily(family);
    font.setPixelSize(std::max(request.pixelSize, 1));
    font.setWeight(static_cast<QFont::Weight>(std::clamp(request.weight, 1, 1000)));
    font.setItalic(request.isItalic);
    font.setStretch(request.stretch);
    // Kerning would make an advance depend on the next character, which MakeGlyph doesn't see.
    font.setKerning(false);
    font.setHintingPreference(QFont::PreferFullHinting);
    fonts_->main = QRawFont::fromFont(font);
    if (QFontInfo(font).family().isEmpty()) {
        EndWithoutFont();
    }

    const QRawFont& main = fonts_->main;
    family_ = main.familyName().toStdU16String();
    // Rounded up so that no line cuts off a glyph's edge: 10.2 becomes 11.
    ascent_ = static_cast<int>(std::ceil(main.ascent()));
    descent_ = static_cast<int>(std::ceil(main.descent()));
    leading_ = static_cast<int>(std::lround(main.leading()));
    // At least 1, and the maximum is never below the average, even if the font reports zero.
    averageWidth_ = std::max(1, static_cast<int>(std::floor(main.averageCharWidth())));
    maximumWidth_ = std::max(averageWidth_, static_cast<int>(std::ceil(main.maxCharWidth())));
    isFixedPitch_ = QFontInfo(font).fixedPitch();
}

FontFace::~FontFace() = default;

Glyph FontFace::MakeGlyph(WCHAR character) const {
    const QRawFont& main = fonts_->main;
    const QList<quint32> indexes = main.glyphIndexesForString(QString(QChar(character)));
    // Index 0 is the glyph for missing characters, so it counts as not found.
    if (indexes.size() == 1 && indexes.front() != 0) {
        const QList<QPointF> advances = main.advancesForGlyphIndexes(indexes, QRawFont::SeparateAdvances);
        return {static_cast<int>(std::lround(advances.front().x())), DrawMask(main, indexes.front())};
    }
    const ShapedText shaped(*fonts_, {&character, 1}, false);
    Glyph glyph{shaped.Width(), {}};
    if (!shaped.Glyphs().empty()) {
        const ShapedText::PlacedGlyph& first = shaped.Glyphs().front();
        glyph.mask = *first.mask;
        // The mask counts from its own pen position; adding the placement makes it count from the
        // start of the text: left 1 placed at 2 gives 3.
        glyph.mask.left += first.x;
        glyph.mask.top += first.y;
    }
    return glyph;
}

std::unique_ptr<ShapedText> FontFace::Shape(std::u16string_view text, bool isRightToLeft) const {
    return std::make_unique<ShapedText>(*fonts_, text, isRightToLeft);
}

std::vector<FontFace::InstalledFamily> FontFace::InstalledFamilies() {
    Display::Instance();
    std::vector<InstalledFamily> families;
    for (QString name : QFontDatabase::families()) {
        if (QFontDatabase::isPrivateFamily(name)) {
            continue;
        }
        // Asked before the foundry is cut off, as the toolkit knows the family by its full name.
        const bool isFixedPitch = QFontDatabase::isFixedPitch(name);
        // A family of several foundries comes once for each, as "Family [Foundry]". They are one to the user.
        if (const qsizetype foundry = name.endsWith(u']') ? name.lastIndexOf(u" [") : -1; foundry > 0) {
            name.truncate(foundry);
        }
        // Compares with the last entry only, so duplicates must be neighbours; the first one's
        // pitch is kept.
        if (families.empty() || families.back().name != name.toStdU16String()) {
            families.push_back({name.toStdU16String(), isFixedPitch});
        }
    }
    return families;
}

}  // namespace desktop
