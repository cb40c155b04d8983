// Where the text of an edit control stands on the screen, and how it is drawn.

#include <algorithm>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/controls/common/Face.h"
#include "platform/controls/common/Scrolling.h"
#include "platform/controls/edit/Edit.h"
#include "platform/windows/accessibility/Accessible.h"

namespace controls {

RECT Edit::TextArea() const {
    RECT area = Client();
    area.left += leftMargin_;
    area.right = std::max(area.left, area.right - rightMargin_);
    if (IsMultiLine()) {
        area.top += Scale(1);
    } else {
        // One line stands in the middle, whatever height the control was given.
        area.top = std::max(area.top, (area.bottom - lines_.Height()) / 2);
        area.bottom = std::min(area.bottom, area.top + lines_.Height());
    }
    return area;
}

int Edit::LinesShown() const {
    const RECT area = TextArea();
    return std::max(1, static_cast<int>(area.bottom - area.top) / std::max(1, lines_.Height()));
}

int Edit::LineLeft(const EditLines::Line& line) const {
    const RECT area = TextArea();
    const int room = area.right - area.left - line.width;
    const DWORD alignment = Style() & (ES_CENTER | ES_RIGHT);
    const int shift = alignment && room > 0 ? (alignment == ES_CENTER ? room / 2 : room) : 0;
    return area.left + shift - scrollX_;
}

POINT Edit::PointOf(std::size_t place, std::size_t index) const {
    const EditLines::Line& line = lines_[index];
    return {LineLeft(line) + lines_.CaretAt(text_.Text(), line, place),
            TextArea().top + (static_cast<int>(index) - firstLine_) * lines_.Height()};
}

std::size_t Edit::CaretLine() const {
    const std::size_t line = lines_.LineOf(text_.Caret());
    return line - (isAtLineEnd_ && line > 0 && lines_[line].start == text_.Caret());
}

std::size_t Edit::LineAt(POINT point) const {
    const int row = point.y - TextArea().top;
    const int last = static_cast<int>(lines_.Count()) - 1;
    // Above the first line is the line before it, also for a row of less than one line.
    const int steps = row >= 0 ? row / lines_.Height() : -1 - (-row - 1) / lines_.Height();
    return IsMultiLine() ? static_cast<std::size_t>(std::clamp(firstLine_ + steps, 0, last)) : 0;
}

std::size_t Edit::PlaceAt(POINT point) const {
    const EditLines::Line& line = lines_[LineAt(point)];
    return lines_.PlaceAt(text_.Text(), line, point.x - LineLeft(line));
}

void Edit::Rebuild() {
    const RECT client = Client();
    const int width = std::max(1, static_cast<int>(client.right) - leftMargin_ - rightMargin_);
    text_.KeepSecret(IsPassword());
    const bool isMirrored = (::GetWindowLong(Window(), GWL_EXSTYLE) & static_cast<LONG>(WS_EX_LAYOUTRTL)) != 0;
    lines_.Build(text_.Text(),
                 {Font(), wraps_ ? width : 0, IsMultiLine(), IsPassword() ? mask_ : char16_t{}, isMirrored});
    Rearrange();
}

void Edit::Rearrange() {
    UpdateScrollBars();
    Invalidate();
    UpdateCaret();
}

void Edit::UpdateCaret() {
    const std::pair place(text_.Anchor(), text_.Caret());
    if (std::exchange(announced_, place) != place) {
        Announce(EVENT_OBJECT_TEXTSELECTIONCHANGED);
    }
    if (HasFocus()) {
        const POINT point = CaretPoint();
        ::SetCaretPos(point.x, point.y);
    }
}

// ---- scrolling ----

void Edit::ShowCaretPlace() {
    const RECT area = TextArea();
    const POINT caret = CaretPoint();
    int left = scrollX_;
    if (caret.x < area.left) {
        left -= area.left - caret.x + (area.right - area.left) / 4;
    } else if (caret.x >= area.right) {
        left += caret.x - area.right + 1 + (IsMultiLine() ? (area.right - area.left) / 4 : 0);
    }
    const int line = static_cast<int>(CaretLine());
    ScrollTo(IsMultiLine() ? std::clamp(firstLine_, line - LinesShown() + 1, line) : 0, left);
}

void Edit::ScrollTo(int firstLine, int left) {
    const RECT area = TextArea();
    const int lastTop = std::max(0, static_cast<int>(lines_.Count()) - LinesShown());
    const int lastLeft = std::max(0, lines_.WidestLine() + 1 - static_cast<int>(area.right - area.left));
    firstLine = std::clamp(firstLine, 0, lastTop);
    left = std::clamp(left, 0, lastLeft);
    if (firstLine == firstLine_ && left == scrollX_) {
        return;
    }
    const bool isVertical = firstLine != firstLine_;
    firstLine_ = firstLine;
    scrollX_ = left;
    UpdateScrollBars();
    Invalidate();
    UpdateCaret();
    Notify(isVertical ? EN_VSCROLL : EN_HSCROLL);
}

void Edit::UpdateScrollBars() {
    const DWORD bars = bars_ | Style();
    if (bars & WS_VSCROLL) {
        ShowScrollState(Window(), SB_VERT, static_cast<int>(lines_.Count()), LinesShown(), firstLine_, true);
    }
    if (bars & WS_HSCROLL) {
        const RECT area = TextArea();
        ShowScrollState(Window(), SB_HORZ, lines_.WidestLine() + 1, area.right - area.left, scrollX_, true);
    }
}

void Edit::OnScroll(int bar, WPARAM message) {
    const int position = ScrollTarget(Window(), bar, message, bar == SB_VERT ? 1 : lines_.Height());
    ScrollTo(bar == SB_VERT ? position : firstLine_, bar == SB_HORZ ? position : scrollX_);
}

// ---- painting ----

HBRUSH Edit::ChooseColors(HDC context) const {
    // A text that can't be changed stands on the ground of labels.
    const bool isLabel = IsReadOnly() || !IsEnabled();
    return AskColors(context, isLabel ? WM_CTLCOLORSTATIC : WM_CTLCOLOREDIT);
}

void Edit::Paint(HDC context) {
    const RECT client = Client();
    const HBRUSH ground = ChooseColors(context);
    if (ground) {
        ::FillRect(context, &client, ground);
    }
    const HGDIOBJ formerFont = ::GetCurrentObject(context, OBJ_FONT);
    UseFont(context);
    ::SetBkMode(context, TRANSPARENT);

    const RECT area = TextArea();
    if (text_.Length() == 0 && !prompt_.empty() && !HasFocus()) {
        RECT place = area;
        ::SetTextColor(context, ::GetSysColor(COLOR_GRAYTEXT));
        ::DrawText(context, prompt_.data(), static_cast<int>(prompt_.size()), &place,
                   DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
    }
    const COLORREF color = IsEnabled() ? ::GetTextColor(context) : ::GetSysColor(COLOR_GRAYTEXT);
    const auto first = static_cast<std::size_t>(firstLine_);
    const std::size_t end = std::min(lines_.Count(), first + static_cast<std::size_t>(LinesShown()) + 1);
    for (std::size_t index = first; index < end; ++index) {
        PaintLine(context, index, area, color);
    }
    ::SelectObject(context, formerFont);
}

void Edit::PaintLine(HDC context, std::size_t index, const RECT& area, COLORREF color) {
    const EditLines::Line& line = lines_[index];
    const int left = LineLeft(line);
    const int top = area.top + (static_cast<int>(index) - firstLine_) * lines_.Height();
    const RECT row = {area.left, top, area.right, std::min<LONG>(area.bottom, top + lines_.Height())};
    ::SetTextColor(context, color);
    lines_.Draw(context, text_.Text(), line, left, top, row);

    const bool showsSelection = HasFocus() || HasStyle(ES_NOHIDESEL);
    const std::size_t start = std::max(text_.SelectionStart(), line.start);
    const std::size_t end = std::min(text_.SelectionEnd(), line.end);
    if (!showsSelection || start >= end) {
        return;
    }
    std::vector<std::pair<int, int>> covered = lines_.Covered(text_.Text(), line, start, end);
    if (end > line.start + line.length) {
        // A selected line break shows as a blank.
        covered.emplace_back(line.width, line.width + lines_.Height() / 3);
    }
    ::SetTextColor(context, ::GetSysColor(COLOR_HIGHLIGHTTEXT));
    for (const auto& [from, to] : covered) {
        RECT marked = {left + from, row.top, left + to, row.bottom};
        if (::IntersectRect(&marked, &marked, &row)) {
            ::FillRect(context, &marked, ::GetSysColorBrush(COLOR_HIGHLIGHT));
            lines_.Draw(context, text_.Text(), line, left, top, marked);
        }
    }
}

}  // namespace controls
