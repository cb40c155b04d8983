#include "platform/controls/edit/EditLines.h"

#include <algorithm>
#include <string>

#include "platform/base/text/Characters.h"
#include "platform/graphics/gdi/Gdi.h"

namespace controls {

namespace {

constexpr int kTabCharacters = 8;

/// A context with the font, for measuring.
class Measure {
public:
    explicit Measure(HFONT font) : context_(::CreateCompatibleDC(nullptr)) {
        ::SelectObject(context_, font ? font : ::GetStockObject(SYSTEM_FONT));
    }
    ~Measure() { ::DeleteDC(context_); }
    Measure(const Measure&) = delete;
    Measure& operator=(const Measure&) = delete;
    operator HDC() const { return context_; }

private:
    HDC context_;
};

/// Calls `run(part, offset)` for the pieces between tabs and `tab(offset)` for each tab.
template <class Run, class Tab>
void SplitAtTabs(std::u16string_view text, Run run, Tab tab) {
    std::size_t start = 0;
    while (start <= text.size()) {
        const std::size_t end = std::min(text.find(u'\t', start), text.size());
        if (end > start) {
            run(text.substr(start, end - start), start);
        }
        if (end < text.size()) {
            tab(end);
        }
        start = end + 1;
    }
}

}  // namespace

void EditLines::Build(std::u16string_view text, const Format& format) {
    format_ = format;
    TEXTMETRIC metrics{};
    ::GetTextMetrics(controls::Measure(format.font), &metrics);
    height_ = std::max<int>(1, metrics.tmHeight);
    tabWidth_ = std::max<int>(1, metrics.tmAveCharWidth * kTabCharacters);
    lines_.clear();
    BreakLines(text, 0, text.size(), lines_);
    FindWidest();
}

void EditLines::Update(std::u16string_view text, const EditText::Change& change) {
    // From the start of the paragraph: a longer word can move up into the line before.
    std::size_t first = LineOf(change.start);
    while (first > 0 && lines_[first - 1].start + lines_[first - 1].length == lines_[first - 1].end) {
        --first;
    }
    const std::size_t start = lines_[first].start;
    std::vector<Line> fresh;
    BreakLines(text, start, change.start + change.inserted, fresh);

    // What follows only moves.
    const std::size_t freshEnd = fresh.back().end;
    const std::size_t formerEnd = freshEnd + change.removed - change.inserted;
    std::size_t last = first;
    while (last < lines_.size() && lines_[last].start < formerEnd) {
        ++last;
    }
    if (freshEnd == text.size()) {
        last = lines_.size();
    }
    for (std::size_t index = last; index < lines_.size(); ++index) {
        lines_[index].start += change.inserted - change.removed;
        lines_[index].end += change.inserted - change.removed;
    }
    lines_.erase(lines_.begin() + static_cast<std::ptrdiff_t>(first),
                 lines_.begin() + static_cast<std::ptrdiff_t>(last));
    lines_.insert(lines_.begin() + static_cast<std::ptrdiff_t>(first), fresh.begin(), fresh.end());
    FindWidest();
}

void EditLines::BreakLines(std::u16string_view text, std::size_t start, std::size_t until,
                           std::vector<Line>& lines) const {
    if (!format_.isMultiLine) {
        Line line = {0, text.size(), text.size(), 0};
        Measure(text, line);
        lines.push_back(line);
        return;
    }
    const controls::Measure context(format_.font);
    for (;;) {
        const std::size_t lineBreak = std::min(text.find_first_of(u"\r\n", start), text.size());
        const bool isPair = lineBreak + 1 < text.size() && text[lineBreak] == u'\r' && text[lineBreak + 1] == u'\n';
        const std::size_t next = lineBreak == text.size() ? lineBreak : lineBreak + (isPair ? 2 : 1);

        // A paragraph that is too wide breaks behind its last blank that fits, or where it must.
        while (format_.wrapWidth > 0 && lineBreak > start) {
            int fit = 0;
            SIZE size{};
            const std::u16string_view rest = text.substr(start, std::min<std::size_t>(lineBreak - start, 4096));
            ::GetTextExtentExPoint(context, rest.data(), static_cast<int>(rest.size()), format_.wrapWidth, &fit,
                                   nullptr, &size);
            if (fit >= static_cast<int>(rest.size()) && start + rest.size() == lineBreak) {
                break;
            }
            std::size_t cut = start + static_cast<std::size_t>(std::max(1, fit));
            std::size_t blank = cut;
            while (blank > start && !IsCharSpace(text[blank - 1])) {
                --blank;
            }
            cut = blank > start ? blank : cut;
            Line line = {start, cut - start, cut, 0};
            Measure(text, line);
            lines.push_back(line);
            start = cut;
        }
        Line line = {start, lineBreak - start, next, 0};
        Measure(text, line);
        lines.push_back(line);
        start = next;
        // A line break at the very end leaves an empty last line.
        if (lineBreak == text.size() || (start > until && start < text.size())) {
            return;
        }
    }
}

std::vector<int> EditLines::Positions(std::u16string_view text, const Line& line) const {
    std::vector<int> positions(line.length + 1, 0);
    const controls::Measure context(format_.font);
    const std::u16string masked = format_.mask ? std::u16string(line.length, format_.mask) : std::u16string();
    const std::u16string_view shown = format_.mask ? std::u16string_view(masked) : text.substr(line.start, line.length);
    int x = 0;
    SplitAtTabs(
        shown,
        [&](std::u16string_view part, std::size_t offset) {
            SIZE size{};
            ::GetTextExtentExPoint(context, part.data(), static_cast<int>(part.size()), 0, nullptr,
                                   positions.data() + offset + 1, &size);
            for (std::size_t place = offset + 1; place <= offset + part.size(); ++place) {
                positions[place] += x;
            }
            x = positions[offset + part.size()];
        },
        [&](std::size_t offset) {
            x = (x / tabWidth_ + 1) * tabWidth_;
            positions[offset + 1] = x;
        });
    return positions;
}

void EditLines::Measure(std::u16string_view text, Line& line) const {
    line.width = line.length ? Positions(text, line).back() : 0;
}

std::size_t EditLines::PlaceAt(std::u16string_view text, const Line& line, int x) const {
    const std::vector<int> positions = Positions(text, line);
    const auto behind = std::upper_bound(positions.begin(), positions.end(), x);
    if (behind == positions.begin()) {
        return line.start;
    }
    std::size_t place = static_cast<std::size_t>(behind - positions.begin()) - 1;
    if (place < line.length && x - positions[place] > positions[place + 1] - x) {
        ++place;
    }
    return line.start + place;
}

void EditLines::Draw(HDC context, std::u16string_view text, const Line& line, int x, int y, const RECT& clip) const {
    if (format_.mask) {
        const std::u16string masked(line.length, format_.mask);
        ::ExtTextOut(context, x, y, ETO_CLIPPED, &clip, masked.data(), static_cast<UINT>(masked.size()), nullptr);
        return;
    }
    const std::vector<int> positions = Positions(text, line);
    const std::size_t formerEnd = line.start ? text.find_last_of(u"\r\n", line.start - 1) : text.npos;
    const std::u16string_view rest = text.substr(formerEnd == text.npos ? 0 : formerEnd + 1);
    const std::u16string_view paragraph = rest.substr(0, rest.find_first_of(u"\r\n"));
    const bool isMirrored = (::GetLayout(context) & LAYOUT_RTL) != 0;
    // In a mirrored window nobody has to ask for the order in which such a text is read.
    const UINT order = isMirrored && BeginsRightToLeft(paragraph) ? ETO_RTLREADING : 0;
    SplitAtTabs(
        text.substr(line.start, line.length),
        [&](std::u16string_view part, std::size_t offset) {
            if (x + positions[offset + part.size()] >= clip.left && x + positions[offset] <= clip.right) {
                ::ExtTextOut(context, x + positions[offset], y, ETO_CLIPPED | order, &clip, part.data(),
                             static_cast<UINT>(part.size()), nullptr);
            }
        },
        [](std::size_t) {});
}

std::size_t EditLines::LineOf(std::size_t place) const {
    const auto behind = std::upper_bound(lines_.begin(), lines_.end(), place,
                                         [](std::size_t wanted, const Line& line) { return wanted < line.start; });
    return behind == lines_.begin() ? 0 : static_cast<std::size_t>(behind - lines_.begin()) - 1;
}

void EditLines::FindWidest() {
    widest_ = 0;
    for (const Line& line : lines_) {
        widest_ = std::max(widest_, line.width);
    }
}

}  // namespace controls
