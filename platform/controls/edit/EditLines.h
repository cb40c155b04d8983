#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

#include "platform/base/Types.h"
#include "platform/controls/edit/EditText.h"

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
    };

    void Build(std::u16string_view text, const Format& format);
    void Update(std::u16string_view text, const EditText::Change& change);

    std::size_t Count() const { return lines_.size(); }
    const Line& operator[](std::size_t index) const { return lines_[index]; }
    std::size_t LineOf(std::size_t place) const;
    int Height() const { return height_; }
    int WidestLine() const { return widest_; }

    /// The text's places in a line as distances from its left edge, one more than characters.
    std::vector<int> Positions(std::u16string_view text, const Line& line) const;
    /// The place in the line that is nearest to a distance from its left edge.
    std::size_t PlaceAt(std::u16string_view text, const Line& line, int x) const;
    /// Draws a part of a line's text that starts at `x`.
    void Draw(HDC context, std::u16string_view text, const Line& line, int x, int y, const RECT& clip) const;

private:
    /// Lines from `start` on, up to the paragraph's end that is reached at or behind `until`.
    void BreakLines(std::u16string_view text, std::size_t start, std::size_t until, std::vector<Line>& lines) const;
    void Measure(std::u16string_view text, Line& line) const;
    void FindWidest();

    std::vector<Line> lines_;
    Format format_;
    int height_ = 0;
    int tabWidth_ = 0;
    int widest_ = 0;
};

}  // namespace controls
