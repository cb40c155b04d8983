/*
 * Lays out text in a rectangle, then measures or paints it. Both entry points lead to DrawBlock,
 * which builds a TextBlock, calls Layout and then either reads Width and Height or calls Paint;
 * Layout comes first, since the others use the lines it makes. Lines are views into the caller's
 * text, the copy without prefixes or a shortened copy, and last no longer than these. Layout works
 * in device pixels; positions and results are converted to the context's units by its scale.
 */
#include <algorithm>
#include <cmath>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/text/Characters.h"
#include "platform/graphics/gdi/GdiText.h"
#include "platform/graphics/text/Text.h"

using namespace graphics;

namespace {

constexpr std::u16string_view kEllipsis = u"...";
constexpr int kTabCharacters = 8;

/// A line as it will be painted.
struct Line {
    // Points into the block's text or, once shortened, into a string in shortened_.
    std::u16string_view text;
    int width = 0;        // device pixels
    int underlined = -1;  // place of the access key
    // DT_END_ELLIPSIS shortens only such a line.
    bool isLast = false;
};

/// Characters between which a line may break without a blank: ideographs, kana, Hangul.
bool BreaksAnywhere(WCHAR character) {
    return (character >= 0x2E80 && character <= 0xD7A3) || (character >= 0xFF00 && character <= 0xFFEF);
}

/// Lays out and paints one DrawText call. All widths are device pixels.
class TextBlock {
public:
    TextBlock(Context& context, std::u16string_view text, const RECT& rect, UINT format,
              const DRAWTEXTPARAMS* parameters)
        : context_(context), glyphs_(GlyphsOf(context)), format_(format), rect_(rect), text_(text) {
        const double scaleX = std::abs(context.ScaleX());
        const double scaleY = std::abs(context.ScaleY());
        const TEXTMETRIC& metrics = glyphs_.Metrics();
        lineHeight_ = metrics.tmHeight + (Has(DT_EXTERNALLEADING) ? metrics.tmExternalLeading : 0);
        int tabCharacters = kTabCharacters;
        if (Has(DT_TABSTOP)) {
            // The count has a place of its own only in the extended call; else it takes the second byte's flags.
            tabCharacters = parameters ? parameters->iTabLength : static_cast<int>(format >> 8 & 0xFF);
            if (!parameters) {
                // A second byte of 4 means tabs of 4 characters here, though the same bit is
                // otherwise DT_CALCRECT. Cleared, it cannot be taken for a flag later.
                format_ &= ~0xFF00u;
            }
        }
        // At least 1, since tab stops are found by dividing by it.
        tabWidth_ = std::max(1, tabCharacters * static_cast<int>(metrics.tmAveCharWidth));
        if (parameters) {
            // Margins are in the rectangle's units, so they come off before the scaling.
            rect_.left += parameters->iLeftMargin;
            rect_.right -= parameters->iRightMargin;
        }
        width_ = static_cast<int>(std::lround((rect_.right - rect_.left) * scaleX));
        height_ = static_cast<int>(std::lround((rect_.bottom - rect_.top) * scaleY));
        // In a mirrored window nobody has to ask for the order in which such a text is read.
        if (context.IsMirrored() && BeginsRightToLeft(text)) {
            format_ |= DT_RTLREADING;
        }
    }

    void Layout() {
        if (!Has(DT_NOPREFIX) && text_.find(u'&') != std::u16string_view::npos) {
            // Must precede the cutting into lines: it replaces text_, and lines and marks refer to
            // the new one.
            TakePrefixes();
        }
        if (Has(DT_SINGLELINE)) {
            // Line breaks stay in the text here, and even an empty text makes one line. Below, an
            // empty text makes none.
            Line line{text_, 0, -1, true};
            FinishLine(line);
            lines_ = {line};
            return;
        }
        std::u16string_view rest = text_;
        while (!rest.empty()) {
            const std::size_t end = std::min(rest.find_first_of(u"\r\n"), rest.size());
            AddParagraph(rest.substr(0, end));
            if (end == rest.size()) {
                break;
            }
            // "a\r\nb" gives two lines, but "a\n\rb" gives three, with an empty one between.
            const bool isPair = end + 1 < rest.size() && rest[end] == u'\r' && rest[end + 1] == u'\n';
            rest.remove_prefix(end + (isPair ? 2 : 1));
            if (rest.empty() && Has(DT_EDITCONTROL)) {
                // Only an edit control shows the empty line after a final line break.
                AddParagraph(rest);
            }
        }
    }

    int Width() const {
        int widest = 0;
        for (const Line& line : lines_) {
            widest = std::max(widest, line.width);
        }
        return widest;
    }
    int Height() const { return static_cast<int>(lines_.size()) * lineHeight_; }
    const std::vector<Line>& Lines() const { return lines_; }
    const RECT& Rect() const { return rect_; }

    /// The distance from the rectangle's top to the text's, in device pixels.
    int Top() const {
        if (!Has(DT_SINGLELINE) || IsTurned()) {
            return 0;
        }
        if (Has(DT_VCENTER)) {
            // Rounded down, also where the text is higher than the rectangle.
            return (height_ - lineHeight_) >> 1;
        }
        return Has(DT_BOTTOM) ? height_ - lineHeight_ : 0;
    }

    void Paint() {
        const double unitX = 1 / std::abs(context_.ScaleX());
        // Keeps its sign: where logical y grows upwards, lower lines need smaller values.
        const double unitY = 1 / context_.ScaleY();
        if (Has(DT_NOCLIP)) {
            PaintLines(context_.Clip(), unitX, unitY);
        } else {
            PaintLines(context_.Clip() & Region(context_.ToSurface(rect_)), unitX, unitY);
        }
    }

private:
    bool Has(UINT flag) const { return (format_ & flag) != 0; }
    bool IsTurned() const { return context_.Attributes().font->Description().lfEscapement != 0; }
    bool IsRightToLeft() const { return Has(DT_RTLREADING); }

    /// "&" marks the next character, "&&" stands for one.
    void TakePrefixes() {
        // "a&bc" becomes "abc" with a mark at 1; "a&&b" becomes "a&b" without a mark. A single "&"
        // at the very end disappears.
        plain_.reserve(text_.size());
        for (std::size_t i = 0; i < text_.size(); ++i) {
            if (text_[i] == u'&') {
                if (++i == text_.size()) {
                    break;
                }
                if (text_[i] != u'&') {
                    marks_.push_back(plain_.size());
                }
            }
            plain_ += text_[i];
        }
        // From here on text_ is a view of plain_, which must not change any more.
        text_ = plain_;
    }

    int WidthOf(std::u16string_view text) const {
        if (!Has(DT_EXPANDTABS) || text.find(u'\t') == std::u16string_view::npos) {
            return TextWidth(glyphs_, text, IsRightToLeft());
        }
        int width = 0;
        for (;;) {
            const std::size_t tab = text.find(u'\t');
            width += TextWidth(glyphs_, text.substr(0, tab), IsRightToLeft());
            if (tab == std::u16string_view::npos) {
                return width;
            }
            // A tab moves on even from a stop: with stops every 56 pixels, 50 becomes 56, and 56
            // becomes 112. PaintLine steps in the same way, and the two must agree.
            width = (width / tabWidth_ + 1) * tabWidth_;
            text.remove_prefix(tab + 1);
        }
    }

    /// How many units of the text fit; at least one.
    std::size_t FittingLength(std::u16string_view text, int width) const {
        if (text.size() <= 1) {
            return text.size();
        }
        if (Has(DT_EXPANDTABS) && text.find(u'\t') != std::u16string_view::npos) {
            std::size_t length = 1;
            // A tab's width depends on where it begins, so each longer piece is measured as a
            // whole.
            while (length < text.size() && WidthOf(text.substr(0, length + 1)) <= width) {
                ++length;
            }
            return length;
        }
        widths_.resize(text.size());
        TextWidths(glyphs_, text, widths_.data(), IsRightToLeft());
        // The widths are taken as running totals that never fall: 7, 14 and 21 with a width of 15
        // give a length of 2.
        std::size_t length = std::upper_bound(widths_.begin(), widths_.end(), width) - widths_.begin();
        // Never between the halves of a pair.
        if (length > 1 && length < text.size() && (text[length] & 0xFC00) == 0xDC00) {
            --length;
        }
        return std::max<std::size_t>(length, 1);
    }

    void AddParagraph(std::u16string_view paragraph) {
        if (!Has(DT_WORDBREAK) || IsTurned()) {
            AddLine(paragraph);
            return;
        }
        // Enough to know whether it fits, since every character is a pixel wide at least.
        const std::size_t reach = static_cast<std::size_t>(std::max(width_, 0)) + kTabCharacters;
        // Each round removes at least one unit, since neither FittingLength nor BreakBefore gives
        // 0 for a text that has characters.
        while (WidthOf(paragraph.substr(0, reach)) > width_) {
            if (Has(DT_END_ELLIPSIS) && IsLastVisible()) {
                // The rest stays in one piece although it is too wide, and FinishLine puts the
                // dots at its end.
                break;
            }
            const std::size_t fitting = FittingLength(paragraph.substr(0, reach), width_);
            std::size_t end = BreakBefore(paragraph, fitting);
            std::size_t next = end;
            // The blank at which a line breaks belongs to neither.
            while (next < paragraph.size() && paragraph[next] == u' ') {
                ++next;
            }
            if (next >= paragraph.size()) {
                // Only blanks follow, and they get no line of their own.
                paragraph = paragraph.substr(0, end);
                break;
            }
            AddLine(paragraph.substr(0, end));
            paragraph.remove_prefix(next);
        }
        AddLine(paragraph);
    }

    /// The end of the last word within the first `fitting` units, or of the first word if it is longer.
    std::size_t BreakBefore(std::u16string_view text, std::size_t fitting) const {
        const bool breaksIdeographs = !Has(DT_NOFULLWIDTHCHARBREAK);
        // Begins at the first unit that does not fit, as a blank there is a good place too. In
        // "one two" with 5 units fitting, it goes back to the blank at 3, and the line is "one".
        for (std::size_t i = fitting; i > 0; --i) {
            if (i < text.size() && text[i] == u' ') {
                // Goes back over several blanks to the end of the word. With no word before them
                // the break is at i itself, so the line is not empty.
                const std::size_t word = text.find_last_not_of(u' ', i);
                return word == std::u16string_view::npos ? i : word + 1;
            }
            if (i < text.size() && breaksIdeographs && (BreaksAnywhere(text[i]) || BreaksAnywhere(text[i - 1]))) {
                return i;
            }
        }
        // An edit control breaks inside a word that is too long; otherwise the word runs past the
        // width up to the next blank.
        if (Has(DT_EDITCONTROL)) {
            return fitting;
        }
        return std::min(text.find(u' ', fitting), text.size());
    }

    /// Whether the rectangle has no room for another line after the one to be added.
    bool IsLastVisible() const {
        // The line to be added is not in lines_ yet, hence the 2. With lines of 16 in a height of
        // 40, the second is the last, since 3 * 16 > 40. While measuring, the height is no limit.
        return !Has(DT_CALCRECT) && static_cast<int>(lines_.size() + 2) * lineHeight_ > height_;
    }

    void AddLine(std::u16string_view text) {
        Line line{text, 0, -1, text.data() + text.size() == text_.data() + text_.size()};
        line.isLast |= Has(DT_WORDBREAK) && IsLastVisible();
        FinishLine(line);
        lines_.push_back(line);
    }

    void FinishLine(Line& line) {
        if (!marks_.empty()) {
            // Works only while the line still points into text_, so it comes before any
            // shortening. If a line has several marks, the last one wins.
            const std::size_t start = line.text.data() - text_.data();
            for (const std::size_t mark : marks_) {
                if (mark >= start && mark < start + line.text.size()) {
                    line.underlined = static_cast<int>(mark - start);
                }
            }
        }
        line.width = WidthOf(line.text);
        if (line.width > width_ && !line.text.empty() && !IsTurned()) {
            if (Has(DT_PATH_ELLIPSIS)) {
                ShortenPath(line);
            } else if (Has(DT_WORD_ELLIPSIS) || (Has(DT_END_ELLIPSIS) && line.isLast)) {
                ShortenEnd(line);
            }
        }
    }

    void SetShortened(Line& line, std::u16string text) {
        // Each string is allocated by itself. A short string may keep its characters inside the
        // object, so if the vector held the strings directly, its growth could move them away from
        // under the views.
        shortened_.push_back(std::make_unique<std::u16string>(std::move(text)));
        line.text = *shortened_.back();
        line.width = WidthOf(line.text);
    }

    void ShortenEnd(Line& line) {
        // Can be negative in a narrow rectangle; one unit is kept before the dots even then.
        const int room = width_ - WidthOf(kEllipsis);
        std::size_t kept = line.text.size() > 1 ? FittingLength(line.text, room) : line.text.size();
        SetShortened(line, std::u16string(line.text.substr(0, kept)).append(kEllipsis));
    }

    /// Keeps what follows the last separator and cuts before it.
    void ShortenPath(Line& line) {
        const std::size_t separator = line.text.find_last_of(u"\\/");
        if (separator == std::u16string_view::npos || separator == 0) {
            ShortenEnd(line);
            return;
        }
        // "C:\folder\file.txt" has the tail "...\file.txt", and as much of "C:\folder" as fits
        // goes before it, for example "C:\fo...\file.txt".
        std::u16string tail(kEllipsis);
        tail += line.text.substr(separator);
        const int room = width_ - WidthOf(tail);
        if (room <= 0) {
            SetShortened(line, std::move(tail));
            // The tail alone can still be too wide; then it is cut at its end as well.
            if (line.width > width_) {
                ShortenEnd(line);
            }
            return;
        }
        const std::u16string_view head = line.text.substr(0, separator);
        std::size_t kept = FittingLength(head, room);
        // FittingLength returns one unit even when that is too wide, so the result is measured
        // again.
        if (WidthOf(head.substr(0, kept)) > room) {
            kept = 0;
        }
        SetShortened(line, std::u16string(head.substr(0, kept)).append(tail));
    }

    void PaintLines(const Region& clip, double unitX, double unitY) {
        int top = Top();
        for (const Line& line : lines_) {
            // `top > 0` lets the first line through, however low the rectangle. With lines of 16
            // in a height of 40, the third would end at 48 and is left out.
            if (Has(DT_EDITCONTROL) && !Has(DT_SINGLELINE) && top > 0 && top + lineHeight_ > height_) {
                break;  // an edit control shows no half lines
            }
            int left = 0;
            if (!IsTurned()) {
                // A centred line wider than the rectangle gets a negative value and sticks out on
                // both sides.
                left = Has(DT_CENTER) ? (width_ - line.width) / 2 : Has(DT_RIGHT) ? width_ - line.width : 0;
            }
            // Rounded from the whole distance each time, so that errors do not add up: at half a
            // unit a pixel, lines of 13 start at 0, 7, 13 and 20.
            const POINT from{rect_.left + static_cast<LONG>(std::lround(left * unitX)),
                             rect_.top + static_cast<LONG>(std::lround(top * unitY))};
            PaintLine(clip, from, line, unitX);
            top += lineHeight_;
        }
    }

    void PaintLine(const Region& clip, POINT from, const Line& line, double unitX) {
        TextOptions options;
        options.isRightToLeft = IsRightToLeft();
        options.isUnderlineOnly = Has(DT_PREFIXONLY);
        if (!Has(DT_EXPANDTABS) || line.text.find(u'\t') == std::u16string_view::npos) {
            options.underlined = Has(DT_HIDEPREFIX) ? -1 : line.underlined;
            PaintText(context_, clip, from, line.text, line.width, options);
            return;
        }
        std::u16string_view rest = line.text;
        // `x` counts device pixels from the line's beginning, `start` counts text units.
        int x = 0;
        int start = 0;
        for (;;) {
            const std::size_t tab = std::min(rest.find(u'\t'), rest.size());
            const std::u16string_view piece = rest.substr(0, tab);
            const int width = TextWidth(glyphs_, piece, options.isRightToLeft);
            // Counted from the piece's own beginning: in "ab\tcd" a key at 4 is at 1 in the second
            // piece. A key in an earlier piece becomes -1.
            options.underlined = Has(DT_HIDEPREFIX) || line.underlined < start ? -1 : line.underlined - start;
            PaintText(context_, clip, {from.x + static_cast<LONG>(std::lround(x * unitX)), from.y}, piece, width,
                      options);
            if (tab == rest.size()) {
                return;
            }
            x = ((x + width) / tabWidth_ + 1) * tabWidth_;
            start += static_cast<int>(tab) + 1;
            rest.remove_prefix(tab + 1);
        }
    }

    Context& context_;
    GlyphCache& glyphs_;
    UINT format_;
    RECT rect_;
    std::u16string_view text_;
    int width_ = 0;
    int height_ = 0;
    int lineHeight_ = 0;
    int tabWidth_ = 1;
    std::vector<Line> lines_;
    std::u16string plain_;            // the text without its prefixes
    std::vector<std::size_t> marks_;  // places of access keys in it
    std::vector<std::unique_ptr<std::u16string>> shortened_;
    // Working memory for FittingLength, kept between calls to be used again.
    mutable std::vector<int> widths_;
};

int DrawBlock(HDC context, std::u16string_view text, RECT* rect, UINT format, DRAWTEXTPARAMS* parameters,
              LPTSTR modifiable) {
    Context* found = Find<Context>(context);
    if (!found || !rect) {
        return 0;
    }
    TextBlock block(*found, text, *rect, format, parameters);
    block.Layout();
    const double unitX = 1 / std::abs(found->ScaleX());
    const double unitY = 1 / std::abs(found->ScaleY());
    const int height = static_cast<int>(std::lround(block.Height() * unitY));
    // Without parameters, DT_TABSTOP turns the byte with DT_CALCRECT into a tab count, so the bit
    // then asks for no measuring. The constructor reads it the same way.
    const bool isMeasuringOnly = (format & DT_CALCRECT) != 0 && ((format & DT_TABSTOP) == 0 || parameters);
    if (isMeasuringOnly) {
        rect->right = rect->left + static_cast<LONG>(std::lround(block.Width() * unitX));
        if (parameters) {
            // The block took the margins off its rectangle, so the measured width lacks them.
            rect->right += parameters->iLeftMargin + parameters->iRightMargin;
        }
        // With a negative vertical scale, the bottom has the smaller y.
        rect->bottom = rect->top + (found->ScaleY() < 0 ? -height : height);
    } else {
        block.Paint();
    }
    if (parameters) {
        parameters->uiLengthDrawn = static_cast<UINT>(text.size());
    }
    if (modifiable && !block.Lines().empty()) {
        const std::u16string_view shown = block.Lines().back().text;
        if (shown.size() >= kEllipsis.size() && shown.find(kEllipsis) != std::u16string_view::npos) {
            // The buffer needs room for four units more than the text: three dots and the closing
            // zero. Written only after painting, since lines may be views into this very buffer.
            modifiable[shown.copy(modifiable, text.size() + kEllipsis.size())] = u'\0';
        }
    }
    // After painting, the result reaches from the rectangle's top to the text's bottom: at scale
    // 1, a line of 16 centred in 40 gives 12 + 16 = 28.
    return isMeasuringOnly ? height : height + static_cast<int>(std::lround(block.Top() * unitY));
}

std::u16string_view ViewOf(LPCTSTR text, int length) {
    if (!text) {
        return {};
    }
    // A negative length means that a zero ends the text.
    return length < 0 ? std::u16string_view(text) : std::u16string_view(text, static_cast<std::size_t>(length));
}

}  // namespace

int DrawText(HDC context, LPCTSTR text, int length, RECT* rect, UINT format) {
    // The text is const here, so no buffer is passed on for changes.
    return DrawBlock(context, ViewOf(text, length), rect, format & ~DT_MODIFYSTRING, nullptr, nullptr);
}

int DrawTextEx(HDC context, LPTSTR text, int length, RECT* rect, UINT format, DRAWTEXTPARAMS* parameters) {
    return DrawBlock(context, ViewOf(text, length), rect, format, parameters,
                     (format & DT_MODIFYSTRING) != 0 ? text : nullptr);
}
