#pragma once

#include <cstddef>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/base/Types.h"
#include "platform/controls/edit/EditText.h"
#include "platform/graphics/text/TextPlaces.h"

namespace controls {

/// Where the lines of an edit control break and how wide they are, kept up to date change by change, so that typing in
/// a long text stays quick.
class EditLines {
public:
    struct Line {
        std::size_t start = 0;
        std::size_t length = 0;  ///< without its line break
        std::size_t end = 0;     ///< where the next one starts
        int width = 0;
    };

    /// The width is 0 for lines that only break where the text does. `mask` stands for each character of a password.
    struct Format {
        HFONT font = nullptr;
        int wrapWidth = 0;
        bool isMultiLine = false;
        char16_t mask = 0;
        bool isMirrored = false;  ///< distances count from the right edge
    };

    void Build(std::u16string_view text, const Format& format);
    void Update(std::u16string_view text, const EditText::Change& change);

    std::size_t Count() const { return lines_.size(); }
    const Line& operator[](std::size_t index) const { return lines_[index]; }
    std::size_t LineOf(std::size_t place) const;
    int Height() const { return height_; }
    int WidestLine() const { return widest_; }

    // All distances count from the line's first edge.

    /// Where the caret stands at a place of the text.
    int CaretAt(std::u16string_view text, const Line& line, std::size_t place) const;
    /// The place in the line whose caret is nearest.
    std::size_t PlaceAt(std::u16string_view text, const Line& line, int x) const;
    /// The character that is there, or the nearest one.
    std::size_t CharacterAt(std::u16string_view text, const Line& line, int x) const;
    /// Behind its last letter: where a line breaks at a blank, what is typed behind that would go to the next line. One
    /// that breaks in the middle of a word ends in the place where the next one starts.
    static std::size_t EndOf(std::u16string_view text, const Line& line);
    /// What a selection covers: more than one piece where the text is read in both directions.
    std::vector<std::pair<int, int>> Covered(std::u16string_view text, const Line& line, std::size_t start,
                                             std::size_t end) const;
    /// Whether the paragraph around this place goes on to the left.
    bool ReadsToTheLeft(std::u16string_view text, std::size_t place) const {
        return format_.isMirrored && BeginsToTheRight(text, place);
    }
    /// Draws a part of a line's text that starts at `x`.
    void Draw(HDC context, std::u16string_view text, const Line& line, int x, int y, const RECT& clip) const;

private:
    bool BeginsToTheRight(std::u16string_view text, std::size_t place) const;
    /// Lines from `start` on: to the end, or until the former lines go on behind the change.
    void BreakLines(std::u16string_view text, std::size_t start, const EditText::Change* change,
                    std::vector<Line>& lines) const;
    /// What stands between tabs, and is painted as one.
    struct Piece {
        std::u16string_view text;
        std::size_t offset;  ///< in the line
        int x;
        int width;
    };
    /// Calls use(piece) for the line's pieces and tab(offset, from, to) for its tabs. Answers the line's width.
    template <class Use, class Tab>
    int ForEachPiece(HDC context, std::u16string_view text, const Line& line, Use use, Tab tab) const;
    graphics::TextPlaces PlacesIn(std::u16string_view text, const Line& line) const;
    void Measure(std::u16string_view text, Line& line) const;

    std::vector<Line> lines_;
    Format format_;
    int height_ = 0;
    int tabWidth_ = 0;
    int widest_ = 0;
};

}  // namespace controls
