#include "platform/controls/edit/EditLines.h"

#include <algorithm>
#include <cstdlib>
#include <span>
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

/// How many units of a paragraph fit into one line. No more of it is measured than that takes.
std::size_t FittingLength(HDC context, std::u16string_view paragraph, int width) {
    for (std::size_t length = 128;; length *= 2) {
        const std::u16string_view part = paragraph.substr(0, length);
        int fit = 0;
        SIZE size{};
        ::GetTextExtentExPoint(context, part.data(), static_cast<int>(part.size()), width, &fit, nullptr, &size);
        if (static_cast<std::size_t>(fit) < part.size() || part.size() == paragraph.size()) {
            return static_cast<std::size_t>(fit);
        }
    }
}

std::u16string_view ParagraphAt(std::u16string_view text, std::size_t place) {
    const std::size_t formerEnd = place ? text.find_last_of(u"\r\n", place - 1) : text.npos;
    const std::u16string_view rest = text.substr(formerEnd == text.npos ? 0 : formerEnd + 1);
    return rest.substr(0, rest.find_first_of(u"\r\n"));
}

int WidestOf(std::span<const EditLines::Line> lines) {
    return lines.empty() ? 0 : std::ranges::max(lines, {}, &EditLines::Line::width).width;
}

}  // namespace

void EditLines::Build(std::u16string_view text, const Format& format) {
    format_ = format;
    TEXTMETRIC metrics{};
    ::GetTextMetrics(controls::Measure(format.font), &metrics);
    height_ = std::max<int>(1, metrics.tmHeight);
    tabWidth_ = std::max<int>(1, metrics.tmAveCharWidth * kTabCharacters);
    lines_.clear();
    BreakLines(text, 0, nullptr, lines_);
    widest_ = WidestOf(lines_);
}

void EditLines::Update(std::u16string_view text, const EditText::Change& change) {
    // A word that has become shorter can move up into the line before.
    std::size_t first = LineOf(change.start);
    if (first > 0 && lines_[first - 1].start + lines_[first - 1].length == lines_[first - 1].end) {
        --first;
    }
    const std::size_t start = lines_[first].start;
    std::vector<Line> fresh;
    BreakLines(text, start, &change, fresh);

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
    const int formerWidest = WidestOf(std::span(lines_).subspan(first, last - first));
    for (std::size_t index = last; index < lines_.size(); ++index) {
        lines_[index].start += change.inserted - change.removed;
        lines_[index].end += change.inserted - change.removed;
    }
    lines_.erase(lines_.begin() + static_cast<std::ptrdiff_t>(first),
                 lines_.begin() + static_cast<std::ptrdiff_t>(last));
    lines_.insert(lines_.begin() + static_cast<std::ptrdiff_t>(first), fresh.begin(), fresh.end());
    // Only where the widest one has become narrower, another may have taken its place.
    if (const int freshWidest = WidestOf(fresh); freshWidest >= widest_ || formerWidest < widest_) {
        widest_ = std::max(widest_, freshWidest);
    } else {
        widest_ = WidestOf(lines_);
    }
}

void EditLines::BreakLines(std::u16string_view text, std::size_t start, const EditText::Change* change,
                           std::vector<Line>& lines) const {
    const std::size_t until = change ? change->start + change->inserted : text.size();
    const auto isFormerStart = [&](std::size_t place) {
        const std::size_t former = change ? place - change->inserted + change->removed : 0;
        return change && place >= until && lines_[LineOf(former)].start == former;
    };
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
            const std::size_t fit = FittingLength(context, text.substr(start, lineBreak - start), format_.wrapWidth);
            if (start + fit == lineBreak) {
                break;
            }
            std::size_t cut = start + std::max<std::size_t>(1, fit);
            std::size_t blank = cut;
            while (blank > start && !IsCharSpace(text[blank - 1])) {
                --blank;
            }
            cut = blank > start ? blank : cut;
            Line line = {start, cut - start, cut, 0};
            Measure(text, line);
            lines.push_back(line);
            start = cut;
            if (start < lineBreak && isFormerStart(start)) {
                return;
            }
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

template <class Use, class Tab>
int EditLines::ForEachPiece(HDC context, std::u16string_view text, const Line& line, Use use, Tab tab) const {
    const std::u16string masked = format_.mask ? std::u16string(line.length, format_.mask) : std::u16string();
    const std::u16string_view shown = format_.mask ? std::u16string_view(masked) : text.substr(line.start, line.length);
    int x = 0;
    for (std::size_t start = 0; start < shown.size();) {
        const std::size_t end = std::min(shown.find(u'\t', start), shown.size());
        if (end > start) {
            const std::u16string_view part = shown.substr(start, end - start);
            SIZE size{};
            ::GetTextExtentPoint32(context, part.data(), static_cast<int>(part.size()), &size);
            use(Piece{part, start, x, static_cast<int>(size.cx)});
            x += size.cx;
        }
        if (end < shown.size()) {
            const int from = std::exchange(x, (x / tabWidth_ + 1) * tabWidth_);
            tab(end, from, x);
        }
        start = end + 1;
    }
    return x;
}

void EditLines::Measure(std::u16string_view text, Line& line) const {
    line.width = ForEachPiece(
        controls::Measure(format_.font), text, line, [](const Piece&) {}, [](std::size_t, int, int) {});
}

bool EditLines::BeginsToTheRight(std::u16string_view text, std::size_t place) const {
    return !format_.mask && BeginsRightToLeft(ParagraphAt(text, place));
}

graphics::TextPlaces EditLines::PlacesIn(std::u16string_view text, const Line& line) const {
    graphics::TextPlaces places{std::vector<int>(line.length + 1), std::vector<std::pair<int, int>>(line.length)};
    const controls::Measure context(format_.font);
    const UINT order = ReadsToTheLeft(text, line.start) ? ETO_RTLREADING : 0;
    const auto addPiece = [&](const Piece& piece) {
        const graphics::TextPlaces own = ::GetTextPlaces(context, piece.text, order);
        const auto place = [&](int fromLeft) {
            return piece.x + (format_.isMirrored ? piece.width - fromLeft : fromLeft);
        };
        for (std::size_t i = 0; i < piece.text.size(); ++i) {
            const auto [left, right] = own.characters[i];
            places.characters[piece.offset + i] = std::minmax({place(left), place(right)});
            places.carets[piece.offset + i] = place(own.carets[i]);
        }
        places.carets[piece.offset + piece.text.size()] = place(own.carets.back());
    };
    const auto addTab = [&places](std::size_t offset, int from, int to) {
        places.characters[offset] = {from, to};
        places.carets[offset + 1] = to;
    };
    ForEachPiece(context, text, line, addPiece, addTab);
    return places;
}

int EditLines::CaretAt(std::u16string_view text, const Line& line, std::size_t place) const {
    const std::size_t sought = std::min(place - line.start, line.length);
    const controls::Measure context(format_.font);
    const UINT order = ReadsToTheLeft(text, line.start) ? ETO_RTLREADING : 0;
    int caret = 0;
    const auto searchPiece = [&](const Piece& piece) {
        if (sought >= piece.offset && sought <= piece.offset + piece.text.size()) {
            const int fromLeft = ::GetCaretPlace(context, piece.text, sought - piece.offset, order);
            caret = piece.x + (format_.isMirrored ? piece.width - fromLeft : fromLeft);
        }
    };
    const auto searchTab = [&](std::size_t offset, int, int to) { caret = sought == offset + 1 ? to : caret; };
    ForEachPiece(context, text, line, searchPiece, searchTab);
    return caret;
}

std::size_t EditLines::PlaceAt(std::u16string_view text, const Line& line, int x) const {
    const std::vector<int> carets = PlacesIn(text, line).carets;
    std::size_t nearest = 0;
    for (std::size_t place = 1; place < carets.size(); ++place) {
        // Of several in one place, such as around an accent of its own, the last is behind them all.
        if (std::abs(x - carets[place]) < std::abs(x - carets[nearest]) || carets[place] == carets[nearest]) {
            nearest = place;
        }
    }
    return std::min(line.start + nearest, EndOf(text, line));
}

std::size_t EditLines::CharacterAt(std::u16string_view text, const Line& line, int x) const {
    const std::vector<std::pair<int, int>> characters = PlacesIn(text, line).characters;
    const auto distance = [x](const std::pair<int, int>& character) {
        return x < character.first ? character.first - x : std::max(0, x - character.second + 1);
    };
    const auto nearest = std::ranges::min_element(characters, {}, distance);
    return line.start + static_cast<std::size_t>(nearest - characters.begin());
}

std::size_t EditLines::EndOf(std::u16string_view text, const Line& line) {
    const std::size_t end = line.start + line.length;
    const bool isWrapped = end == line.end && end < text.size();
    return isWrapped && line.length > 0 && IsCharSpace(text[end - 1]) ? end - 1 : end;
}

std::vector<std::pair<int, int>> EditLines::Covered(std::u16string_view text, const Line& line, std::size_t start,
                                                    std::size_t end) const {
    std::vector<std::pair<int, int>> characters = PlacesIn(text, line).characters;
    const auto first = characters.begin() + static_cast<std::ptrdiff_t>(std::min(start - line.start, line.length));
    const auto last = characters.begin() + static_cast<std::ptrdiff_t>(std::min(end - line.start, line.length));
    std::sort(first, last);
    std::vector<std::pair<int, int>> covered;
    for (auto character = first; character < last; ++character) {
        if (covered.empty() || character->first > covered.back().second) {
            covered.push_back(*character);
        } else {
            covered.back().second = std::max(covered.back().second, character->second);
        }
    }
    return covered;
}

void EditLines::Draw(HDC context, std::u16string_view text, const Line& line, int x, int y, const RECT& clip) const {
    // In a mirrored window nobody has to ask for the order in which such a text is read.
    const bool isMirrored = (::GetLayout(context) & LAYOUT_RTL) != 0;
    const UINT order = isMirrored && BeginsToTheRight(text, line.start) ? ETO_RTLREADING : 0;
    const auto draw = [&](const Piece& piece) {
        if (x + piece.x + piece.width >= clip.left && x + piece.x <= clip.right) {
            ::ExtTextOut(context, x + piece.x, y, ETO_CLIPPED | order, &clip, piece.text.data(),
                         static_cast<UINT>(piece.text.size()), nullptr);
        }
    };
    ForEachPiece(context, text, line, draw, [](std::size_t, int, int) {});
}

std::size_t EditLines::LineOf(std::size_t place) const {
    const auto behind = std::upper_bound(lines_.begin(), lines_.end(), place,
                                         [](std::size_t wanted, const Line& line) { return wanted < line.start; });
    return behind == lines_.begin() ? 0 : static_cast<std::size_t>(behind - lines_.begin()) - 1;
}

}  // namespace controls
