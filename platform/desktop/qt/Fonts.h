#pragma once

#include <QFont>
#include <QRawFont>
#include <QTextLayout>

#include "platform/desktop/FontFace.h"

namespace desktop {

struct FontFace::Fonts {
    QFont font;     ///< for layouts, which find other fonts for what is missing
    QRawFont main;  ///< for characters that stand for themselves
};

inline QString ToQt(std::u16string_view text) {
    return QString::fromUtf16(text.data(), static_cast<qsizetype>(text.size()));
}

/// Lays the text out as one line that begins at 0. The line is not valid for an empty text.
QTextLine LayOutLine(QTextLayout& layout, bool isRightToLeft);

}  // namespace desktop
