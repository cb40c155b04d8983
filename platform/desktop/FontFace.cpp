#include "platform/desktop/FontFace.h"

#include <QFont>
#include <QFontDatabase>
#include <QFontInfo>
#include <QGlyphRun>
#include <QGuiApplication>
#include <QHash>
#include <QImage>
#include <QRawFont>
#include <QTextLayout>
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "platform/desktop/Display.h"
#include "platform/desktop/qt/Fonts.h"

namespace desktop {
namespace {

/// The mask's place in `font` plus the given offset.
GlyphMask MaskOf(const QRawFont& font, quint32 glyph, int x, int y) {
    GlyphMask mask;
    const QImage image = font.alphaMapForGlyph(glyph, QRawFont::PixelAntialiasing);
    if (image.isNull()) {
        return mask;
    }
    const QRectF bounds = font.boundingRect(glyph);
    mask.left = x + static_cast<int>(std::floor(bounds.left()));
    mask.top = y + static_cast<int>(std::floor(bounds.top()));
    mask.width = image.width();
    mask.height = image.height();
    mask.coverage.resize(static_cast<std::size_t>(mask.width) * mask.height);
    const QImage alpha = image.format() == QImage::Format_Alpha8 || image.format() == QImage::Format_Indexed8
                             ? image
                             : image.convertToFormat(QImage::Format_Alpha8);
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
    [[maybe_unused]] static const auto changes =
        QObject::connect(qGuiApp, &QGuiApplication::fontDatabaseChanged, [] { answers.clear(); });
    const auto known = answers.constFind(family);
    return known != answers.constEnd() ? *known : *answers.insert(family, QFontDatabase::hasFamily(family));
}

}  // namespace

FontFace::FontFace(const FontRequest& request) : fonts_(std::make_unique<Fonts>()) {
    Display::Instance();  // fonts need the connection to the desktop

    QFont& font = fonts_->font;
    font.setStyleHint(request.isFixedPitch ? QFont::Monospace : QFont::SansSerif);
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
    font.setKerning(false);
    font.setHintingPreference(QFont::PreferFullHinting);
    fonts_->main = QRawFont::fromFont(font);
    if (QFontInfo(font).family().isEmpty()) {
        EndWithoutFont();
    }

    const QRawFont& main = fonts_->main;
    family_ = main.familyName().toStdU16String();
    ascent_ = static_cast<int>(std::ceil(main.ascent()));
    descent_ = static_cast<int>(std::ceil(main.descent()));
    leading_ = static_cast<int>(std::lround(main.leading()));
    averageWidth_ = std::max(1, static_cast<int>(std::floor(main.averageCharWidth())));
    maximumWidth_ = std::max(averageWidth_, static_cast<int>(std::ceil(main.maxCharWidth())));
    isFixedPitch_ = QFontInfo(font).fixedPitch();
}

FontFace::~FontFace() = default;

Glyph FontFace::MakeGlyph(WCHAR character) const {
    const QRawFont& main = fonts_->main;
    const QList<quint32> indexes = main.glyphIndexesForString(QString(QChar(character)));
    if (indexes.size() == 1 && indexes.front() != 0) {
        const QList<QPointF> advances = main.advancesForGlyphIndexes(indexes, QRawFont::SeparateAdvances);
        return {static_cast<int>(std::lround(advances.front().x())), MaskOf(main, indexes.front(), 0, 0)};
    }
    ShapedText shaped = Shape({&character, 1}, false);
    Glyph glyph{shaped.width, {}};
    if (!shaped.glyphs.empty()) {
        glyph.mask = std::move(shaped.glyphs.front());
    }
    return glyph;
}

QTextLine LayOutLine(QTextLayout& layout, bool isRightToLeft) {
    QTextOption option;
    option.setWrapMode(QTextOption::NoWrap);
    option.setTextDirection(isRightToLeft ? Qt::RightToLeft : Qt::LeftToRight);
    layout.setTextOption(option);
    layout.beginLayout();
    QTextLine line = layout.createLine();
    if (line.isValid()) {
        // Wide enough that right-to-left text is not moved to a far edge.
        line.setLineWidth(line.naturalTextWidth());
    }
    layout.endLayout();
    return line;
}

/// From where to where a character is painted.
std::pair<int, int> PlaceOf(const QTextLayout& layout, const QTextLine& line, int index) {
    double left = line.cursorToX(index, QTextLine::Leading);
    double right = line.cursorToX(index, QTextLine::Trailing);
    // Where the direction changes, the caret of the former text hides the edge of the next. Marks have no width.
    for (const QGlyphRun& run : left == right ? layout.glyphRuns(index, 1) : QList<QGlyphRun>()) {
        const QList<QPointF> advances = run.rawFont().advancesForGlyphIndexes(run.glyphIndexes());
        for (qsizetype i = 0; i < advances.size(); ++i) {
            left = i == 0 ? run.positions()[i].x() : std::min(left, run.positions()[i].x());
            right = std::max(i == 0 ? left : right, run.positions()[i].x() + advances[i].x());
        }
    }
    const auto [first, last] = std::minmax(left, right);
    return {static_cast<int>(std::lround(first)), static_cast<int>(std::lround(last))};
}

ShapedText FontFace::Shape(std::u16string_view text, bool isRightToLeft) const {
    QTextLayout layout(ToQt(text), fonts_->font);
    const QTextLine line = LayOutLine(layout, isRightToLeft);
    ShapedText result;
    if (!line.isValid()) {
        return result;
    }

    result.width = static_cast<int>(std::ceil(line.naturalTextWidth() - 0.01));
    const double baseline = line.y() + line.ascent();
    for (const QGlyphRun& run : layout.glyphRuns()) {
        const QRawFont font = run.rawFont();
        const QList<quint32> indexes = run.glyphIndexes();
        const QList<QPointF> positions = run.positions();
        for (qsizetype i = 0; i < indexes.size(); ++i) {
            GlyphMask mask = MaskOf(font, indexes[i], static_cast<int>(std::lround(positions[i].x())),
                                    static_cast<int>(std::lround(positions[i].y() - baseline)));
            if (!mask.coverage.empty()) {
                result.glyphs.push_back(std::move(mask));
            }
        }
    }

    int width = 0;
    for (int i = 0; i < static_cast<int>(text.size()); ++i) {
        const auto [left, right] = result.places.emplace_back(PlaceOf(layout, line, i));
        width += right - left;
        result.widths.push_back(std::min(result.width, width));
        result.carets.push_back(static_cast<int>(std::lround(line.cursorToX(i))));
    }
    result.carets.push_back(static_cast<int>(std::lround(line.cursorToX(static_cast<int>(text.size())))));
    if (!result.widths.empty()) {
        result.widths.back() = result.width;
    }
    return result;
}

std::vector<FontFace::InstalledFamily> FontFace::InstalledFamilies() {
    Display::Instance();
    std::vector<InstalledFamily> families;
    for (QString name : QFontDatabase::families()) {
        if (QFontDatabase::isPrivateFamily(name)) {
            continue;
        }
        const bool isFixedPitch = QFontDatabase::isFixedPitch(name);
        // A family of several foundries comes once for each, as "Family [Foundry]". They are one to the user.
        if (const qsizetype foundry = name.endsWith(u']') ? name.lastIndexOf(u" [") : -1; foundry > 0) {
            name.truncate(foundry);
        }
        if (families.empty() || families.back().name != name.toStdU16String()) {
            families.push_back({name.toStdU16String(), isFixedPitch});
        }
    }
    return families;
}

}  // namespace desktop
