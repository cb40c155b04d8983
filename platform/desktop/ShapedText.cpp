#include "platform/desktop/ShapedText.h"

#include <unicode/ubidi.h>

#include <QGlyphRun>
#include <QTextBoundaryFinder>
#include <algorithm>
#include <cmath>

#include "platform/desktop/qt/Fonts.h"

namespace desktop {
namespace {

/// A place in a line is found by a walk from the line's start, so those of a long text are asked for in short lines.
constexpr int kMeasuredColumns = 64;

struct Extent {
    double left = 0;
    double right = 0;
};

/// The parts of a text that each run in one direction, from left to right.
class VisualRuns {
public:
    VisualRuns(const QString& text, bool isRightToLeft) : runs_(ubidi_open()) {
        ubidi_setPara(runs_, reinterpret_cast<const UChar*>(text.utf16()), static_cast<int>(text.size()),
                      isRightToLeft ? 1 : 0, nullptr, &error_);
    }
    ~VisualRuns() { ubidi_close(runs_); }
    VisualRuns(const VisualRuns&) = delete;
    VisualRuns& operator=(const VisualRuns&) = delete;

    template <class Use>
    void ForEach(Use use) {
        const int count = ubidi_countRuns(runs_, &error_);
        for (int index = 0; index < count; ++index) {
            int32_t start = 0;
            int32_t length = 0;
            const bool runsToTheLeft = ubidi_getVisualRun(runs_, index, &start, &length) == UBIDI_RTL;
            use(start, length, runsToTheLeft);
        }
    }

private:
    UBiDi* runs_;
    UErrorCode error_ = U_ZERO_ERROR;
};

/// Which units begin what the user takes for one character.
std::vector<bool> CharacterStarts(const QString& text) {
    std::vector<bool> starts(static_cast<std::size_t>(text.size()) + 1);
    QTextBoundaryFinder boundaries(QTextBoundaryFinder::Grapheme, text);
    for (qsizetype place = 0; place != -1; place = boundaries.toNextBoundary()) {
        starts[static_cast<std::size_t>(place)] = true;
    }
    return starts;
}

/// Measures text that runs in one direction. `extents` gets the way from the run's start to each character's two sides;
/// answers that to its end.
double MeasureRun(const QString& run, const QFont& font, bool runsToTheLeft, std::vector<bool>::const_iterator starts,
                  Extent* extents) {
    QTextLayout layout(run, font);
    QTextOption option;
    option.setWrapMode(QTextOption::WrapAnywhere);
    option.setTextDirection(runsToTheLeft ? Qt::RightToLeft : Qt::LeftToRight);
    layout.setTextOption(option);
    layout.beginLayout();
    double way = 0;
    int last = 0;  // the start of the last character
    for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
        line.setNumColumns(kMeasuredColumns);
        const double start = line.cursorToX(line.textStart());
        for (int i = line.textStart(); i < line.textStart() + line.textLength(); ++i) {
            if (i == 0 || starts[i]) {
                extents[i].left = way + std::abs(line.cursorToX(i) - start);
                extents[last].right = extents[i].left;
                last = i;
            }
        }
        // Not behind the last character: layouts take some that the user takes for one, as in Hindi, for several.
        way += std::abs(line.cursorToX(line.textStart() + line.textLength()) - start);
        extents[last].right = way;
    }
    layout.endLayout();
    for (int i = 1; i < run.size(); ++i) {
        extents[i] = starts[i] ? extents[i] : extents[i - 1];
    }
    return way;
}

}  // namespace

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

struct ShapedText::Layout {
    Layout(const QFont& font, std::u16string_view text, bool runsToTheLeft)
        : layout(ToQt(text), font), line(LayOutLine(layout, runsToTheLeft)), isRightToLeft(runsToTheLeft) {}

    QTextLayout layout;
    QTextLine line;
    bool isRightToLeft;
};

ShapedText::ShapedText(FontFace::Fonts& fonts, std::u16string_view text, bool isRightToLeft)
    : fonts_(fonts), layout_(std::make_unique<Layout>(fonts.font, text, isRightToLeft)) {
    if (layout_->line.isValid()) {
        width_ = static_cast<int>(std::ceil(layout_->line.naturalTextWidth() - 0.01));
    }
}

ShapedText::~ShapedText() = default;

const std::vector<ShapedText::PlacedGlyph>& ShapedText::Glyphs() const {
    if (!glyphs_.empty() || !layout_->line.isValid()) {
        return glyphs_;
    }
    const double baseline = layout_->line.y() + layout_->line.ascent();
    // Asked for them all, the layout would join those of one font, at a cost that grows with their square.
    for (const QGlyphRun& run : layout_->line.glyphRuns()) {
        const QRawFont font = run.rawFont();
        const QList<quint32> indexes = run.glyphIndexes();
        const QList<QPointF> positions = run.positions();
        for (qsizetype i = 0; i < indexes.size(); ++i) {
            const GlyphMask& mask = fonts_.MaskOf(font, indexes[i]);
            if (!mask.coverage.empty()) {
                glyphs_.push_back({&mask, static_cast<int>(std::lround(positions[i].x())),
                                   static_cast<int>(std::lround(positions[i].y() - baseline))});
            }
        }
    }
    return glyphs_;
}

void ShapedText::FindPlaces() const {
    if (!carets_.empty()) {
        return;
    }
    const QString text = layout_->layout.text();
    const std::size_t count = static_cast<std::size_t>(text.size());
    const std::vector<bool> starts = CharacterStarts(text);
    std::vector<Extent> extents(count);
    std::vector<int> ends(count);  // where each unit ends for the reader
    carets_.resize(count + 1);
    const auto rounded = [](double place) { return static_cast<int>(std::lround(place)); };

    double left = 0;
    std::vector<std::size_t> turns;  // where the text begins to run against the line's direction
    VisualRuns(text, layout_->isRightToLeft).ForEach([&](int start, int length, bool runsToTheLeft) {
        const double width = MeasureRun(text.mid(start, length), layout_->layout.font(), runsToTheLeft,
                                        starts.begin() + start, extents.data() + start);
        for (int i = start; i < start + length; ++i) {
            Extent& extent = extents[i];
            const double begin = runsToTheLeft ? left + width - extent.left : left + extent.left;
            const double end = runsToTheLeft ? left + width - extent.right : left + extent.right;
            carets_[i] = rounded(begin);
            ends[i] = rounded(end);
            extent = {std::min(begin, end), std::max(begin, end)};
        }
        if (start > 0 && runsToTheLeft != layout_->isRightToLeft) {
            turns.push_back(static_cast<std::size_t>(start));
        }
        left += width;
    });

    for (const Extent& extent : extents) {
        places_.emplace_back(rounded(extent.left), rounded(extent.right));
    }
    // There the caret stays with the text that it comes from.
    for (const std::size_t turn : turns) {
        carets_[turn] = ends[turn - 1];
    }
    carets_[count] = count > 0 ? ends.back() : 0;
    // Within a character it stands behind it.
    for (std::size_t i = count; i-- > 0;) {
        if (!starts[i]) {
            carets_[i] = carets_[i + 1];
        }
    }
}

const std::vector<std::pair<int, int>>& ShapedText::Places() const {
    FindPlaces();
    return places_;
}

const std::vector<int>& ShapedText::Carets() const {
    FindPlaces();
    return carets_;
}

std::vector<int> ShapedText::Widths() const {
    FindPlaces();
    std::vector<int> widths;
    int width = 0;
    for (std::size_t i = 0; i < places_.size(); ++i) {
        if (i == 0 || places_[i] != places_[i - 1]) {
            width += places_[i].second - places_[i].first;
        }
        widths.push_back(std::min(width_, width));
    }
    if (!widths.empty()) {
        widths.back() = width_;
    }
    return widths;
}

}  // namespace desktop
