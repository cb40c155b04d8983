/*
 * Converts between device pixels and the toolkit's units, and works out a screen's resolution.
 * ChoosePixelsPerUnit() takes the ratio from the primary screen and keeps it for all conversions;
 * until then it is 1, and pixels and units are the same.
 */
#include "platform/desktop/qt/Scale.h"

#include <QGuiApplication>
#include <QScreen>
#include <cmath>

namespace desktop {

namespace {

constexpr const char* kGeneralFactor = "QT_SCALE_FACTOR";
constexpr const char* kScreenFactors = "QT_SCREEN_SCALE_FACTORS";
constexpr double kStandardResolution = 96;

qreal pixelsPerUnit = 1;

double ReadFactor(const QByteArray& text) {
    const double factor = text.toDouble();
    // Text that is missing or is no number reads as 0, so it counts as factor 1, as do negative
    // numbers.
    return factor > 0 ? factor : 1;
}

/// From a list such as "2;1.5" in the order of the screens, or "DP-1=2;HDMI-1=1.5". 0 when it says nothing of this one.
double FactorOf(const QScreen& screen) {
    const QList<QByteArray> entries = qgetenv(kScreenFactors).split(';');
    for (qsizetype index = 0; index < entries.size(); ++index) {
        const QByteArray& entry = entries[index];
        const qsizetype sign = entry.lastIndexOf('=');
        const bool isMeant = sign < 0 ? QGuiApplication::screens().value(index) == &screen
                                      : QString::fromUtf8(entry.left(sign)) == screen.name();
        if (isMeant && !entry.isEmpty()) {
            // Without a name, sign is -1, and the whole entry is the number.
            return ReadFactor(entry.mid(sign + 1));
        }
    }
    return 0;
}

}  // namespace

void ChoosePixelsPerUnit() {
    pixelsPerUnit = QGuiApplication::primaryScreen()->devicePixelRatio();
}

qreal PixelsPerUnit() {
    return pixelsPerUnit;
}

int DotsPerInch(const QScreen& screen) {
    const double own = FactorOf(screen);
    // A screen's own factor replaces what the screen reports: 1.5 gives 144 dots, and a general
    // factor of 2 makes that 288.
    const double dots = own > 0 ? own * kStandardResolution : screen.logicalDotsPerInch() * pixelsPerUnit;
    return qRound(dots * ReadFactor(qgetenv(kGeneralFactor)));
}

// Rounds outwards: at 2 pixels per unit, left 3 and right 5 become 1 and 3, which covers units 1
// and 2.
QRect ToUnits(const RECT& pixels) {
    const QPoint first(static_cast<int>(std::floor(pixels.left / pixelsPerUnit)),
                       static_cast<int>(std::floor(pixels.top / pixelsPerUnit)));
    const QPoint end(static_cast<int>(std::ceil(pixels.right / pixelsPerUnit)),
                     static_cast<int>(std::ceil(pixels.bottom / pixelsPerUnit)));
    // This constructor of QRect takes the last point inside, not the end behind it.
    return {first, end - QPoint(1, 1)};
}

QPointF ToUnits(POINT pixels) {
    return QPointF(pixels.x, pixels.y) / pixelsPerUnit;
}

RECT ToPixels(const QRect& units) {
    const POINT first = ToPixels(QPointF(units.topLeft()));
    // The end is converted, not the size, so that rectangles that touch in units also touch in
    // pixels.
    const POINT end = ToPixels(QPointF(units.topLeft() + QPoint(units.width(), units.height())));
    return {first.x, first.y, end.x, end.y};
}

POINT ToPixels(const QPointF& units) {
    const QPoint rounded = (units * pixelsPerUnit).toPoint();
    return {rounded.x(), rounded.y()};
}

}  // namespace desktop
