#pragma once

#include <QFont>
#include <QRawFont>
#include <QTextLayout>
#include <list>
#include <unordered_map>

#include "platform/desktop/FontFace.h"

namespace desktop {

struct FontFace::Fonts {
    /// How the glyph looks, counted from its place on the baseline. Each is drawn once.
    const GlyphMask& MaskOf(const QRawFont& drawn, quint32 glyph);

    QFont font;     ///< for layouts, which find other fonts for what is missing
    QRawFont main;  ///< for characters that stand for themselves

private:
    struct Masks {
        QRawFont font;
        std::unordered_map<quint32, GlyphMask> glyphs;
    };
    std::list<Masks> masks_;  ///< of the main font and the few that help it out; none ever moves
};

inline QString ToQt(std::u16string_view text) {
    return QString::fromUtf16(text.data(), static_cast<qsizetype>(text.size()));
}

/// Lays the text out as one line that begins at 0. The line is not valid for an empty text.
QTextLine LayOutLine(QTextLayout& layout, bool isRightToLeft);

}  // namespace desktop
