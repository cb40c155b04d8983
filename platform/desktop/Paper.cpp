#include "platform/desktop/Paper.h"

#include <unistd.h>

#include <QGlyphRun>
#include <QPainter>
#include <QPainterPath>
#include <QPdfWriter>
#include <algorithm>
#include <cerrno>
#include <cmath>

#include "platform/desktop/qt/DisplayWindow.h"
#include "platform/desktop/qt/Fonts.h"

namespace desktop {

namespace {

/// Remembers the first error: the toolkit's writer passes over all of them.
class Output : public QIODevice {
public:
    explicit Output(int file) : file_(file) { open(QIODevice::WriteOnly | QIODevice::Unbuffered); }

    int Error() const { return error_; }
    void Flush() {
        for (qsizetype done = 0; done < waiting_.size() && error_ == 0;) {
            const ssize_t count =
                ::write(file_, waiting_.constData() + done, static_cast<std::size_t>(waiting_.size() - done));
            if (count >= 0) {
                done += count;
            } else if (errno != EINTR) {
                error_ = errno;
            }
        }
        waiting_.clear();
    }

protected:
    qint64 readData(char*, qint64) override { return -1; }
    qint64 writeData(const char* data, qint64 size) override {
        constexpr qsizetype kBlock = 64 * 1024;
        if (waiting_.append(data, size).size() >= kBlock) {
            Flush();
        }
        return size;
    }

private:
    int file_;
    int error_ = 0;
    QByteArray waiting_;
};

QColor ColorOf(DWORD pixel) {
    return QColor::fromRgba(qUnpremultiply(pixel));
}

}  // namespace

struct Paper::State {
    void Clip(std::span<const RECT> clip);
    void WriteShaped(const QFont& font, const QString& text, bool isRightToLeft, QPointF start);

    std::unique_ptr<Output> output;
    std::unique_ptr<QPdfWriter> writer;
    QImage pixels;
    QTransform fromDots;
    QPainter painter;  ///< last, since it ends before what it paints on
};

void Paper::State::Clip(std::span<const RECT> clip) {
    if (clip.empty()) {
        if (painter.hasClipping()) {
            painter.setClipping(false);
        }
        return;
    }
    std::vector<QRect> parts(clip.size());
    std::ranges::transform(clip, parts.begin(), ToQRect);
    QRegion region;
    region.setRects(parts.data(), static_cast<int>(parts.size()));
    painter.setClipRegion(region);
}

/// `start` is on the baseline.
void Paper::State::WriteShaped(const QFont& font, const QString& text, bool isRightToLeft, QPointF start) {
    QTextLayout layout(text, font);
    const QTextLine line = LayOutLine(layout, isRightToLeft);
    for (const QGlyphRun& run : layout.glyphRuns()) {
        painter.drawGlyphRun(start - QPointF(0, line.y() + line.ascent()), run);
    }
}

Paper::Paper(std::unique_ptr<State> state) : state_(std::move(state)) {
    state_->painter.setTransform(state_->fromDots);
}

Paper::~Paper() = default;

std::unique_ptr<Paper> Paper::OpenPdf(int file, std::u16string_view title, SIZE sheet, POINT origin, int dotsPerInch) {
    Display::Instance();  // fonts need the connection to the desktop
    auto state = std::make_unique<State>();
    state->output = std::make_unique<Output>(file);
    state->writer = std::make_unique<QPdfWriter>(state->output.get());
    QPdfWriter& writer = *state->writer;
    writer.setTitle(ToQt(title));
    writer.setResolution(dotsPerInch);
    const QPageSize size(QSizeF(sheet.cx, sheet.cy) / dotsPerInch, QPageSize::Inch, {}, QPageSize::ExactMatch);
    writer.setPageLayout(QPageLayout(size, QPageLayout::Portrait, {}));
    state->fromDots.translate(origin.x, origin.y);
    state->painter.begin(&writer);
    state->painter.setRenderHint(QPainter::LosslessImageRendering);
    return std::unique_ptr<Paper>(new Paper(std::move(state)));
}

std::unique_ptr<Paper> Paper::OpenPreview(DWORD* pixels, SIZE size, int stride, const RECT& place, SIZE sheet,
                                          POINT origin) {
    Display::Instance();
    auto state = std::make_unique<State>();
    state->pixels = QImage(reinterpret_cast<uchar*>(pixels), size.cx, size.cy, stride * qsizetype{sizeof(DWORD)},
                           QImage::Format_RGB32);
    const QRectF shown = ToQRect(place);
    state->fromDots.translate(shown.x(), shown.y())
        .scale(shown.width() / sheet.cx, shown.height() / sheet.cy)
        .translate(origin.x, origin.y);
    state->painter.begin(&state->pixels);
    state->painter.setRenderHint(QPainter::SmoothPixmapTransform);
    return std::unique_ptr<Paper>(new Paper(std::move(state)));
}

void Paper::Fill(std::span<const RECT> parts, DWORD color) {
    QPainter& painter = state_->painter;
    state_->Clip({});
    if (state_->writer) {
        // As one shape: viewers show seams between rectangles that are filled one by one.
        QPainterPath shape;
        for (const RECT& part : parts) {
            shape.addRect(ToQRect(part));
        }
        painter.setPen(Qt::NoPen);
        painter.setBrush(ColorOf(color));
        painter.drawPath(shape);
        return;
    }
    // At least one pixel, or thin lines would fade away; and the one before their end, which the next cell's ground
    // does not cover.
    painter.resetTransform();
    for (const RECT& part : parts) {
        const QRectF exact = state_->fromDots.mapRect(QRectF(ToQRect(part)));
        const QPoint end = exact.bottomRight().toPoint();
        const QPoint extent = end - exact.topLeft().toPoint();
        const QSize size = QSize(extent.x(), extent.y()).expandedTo({1, 1});
        painter.fillRect(end.x() - size.width(), end.y() - size.height(), size.width(), size.height(), ColorOf(color));
    }
    painter.setTransform(state_->fromDots);
}

void Paper::Draw(std::span<const RECT> clip, const RECT& target, const Pixels& picture) {
    state_->Clip(clip);
    // A copy with plain colours, which is what the file holds.
    const QImage image = Wrap(picture, QImage::Format_ARGB32_Premultiplied).convertToFormat(QImage::Format_ARGB32);
    state_->painter.drawImage(QRectF(ToQRect(target)), image);
}

void Paper::Write(std::span<const RECT> clip, const Line& line) {
    QPainter& painter = state_->painter;
    state_->Clip(clip);
    painter.setPen(ColorOf(line.color));
    QPointF start(line.corner.x, line.corner.y + line.face.Ascent());
    if (line.degrees != 0) {
        painter.translate(line.corner.x, line.corner.y);
        painter.rotate(-line.degrees);
        start = QPointF(0, line.face.Ascent());
    }

    const FontFace::Fonts& fonts = *line.face.fonts_;
    const QString text = ToQt(line.text);
    const QList<quint32> all = line.advances.empty() ? QList<quint32>() : fonts.main.glyphIndexesForString(text);
    if (all.size() != text.size()) {
        state_->WriteShaped(fonts.font, text, line.isRightToLeft, start);
    } else {
        // Each glyph where the program measured it.
        QList<quint32> glyphs;
        QList<QPointF> places;
        QPointF pen;
        for (qsizetype i = 0; i < text.size(); pen.rx() += line.advances[static_cast<std::size_t>(i++)]) {
            if (all[i] != 0) {
                glyphs.push_back(all[i]);
                places.push_back(pen);
            } else if (text[i].isPrint()) {
                state_->WriteShaped(fonts.font, text.mid(i, 1), false, start + pen);
            }
        }
        QGlyphRun run;
        run.setRawFont(fonts.main);
        run.setGlyphIndexes(glyphs);
        run.setPositions(places);
        painter.drawGlyphRun(start, run);
    }
    if (line.degrees != 0) {
        painter.setTransform(state_->fromDots);
    }
}

void Paper::NextPage() {
    state_->Clip({});
    state_->writer->newPage();
}

int Paper::Error() const {
    return state_->output ? state_->output->Error() : 0;
}

int Paper::Finish() {
    state_->painter.end();
    if (state_->output) {
        state_->output->Flush();
    }
    return Error();
}

}  // namespace desktop
