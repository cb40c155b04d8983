// What the keyboard and the mouse do in a list box.

#include <algorithm>
#include <functional>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/controls/boxes/ListBox.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

namespace {

constexpr UINT_PTR kScrollTimer = 1;
// About twenty steps a second while a press is held beyond the top or bottom edge.
constexpr UINT kScrollMilliseconds = 50;

bool IsDown(int key) {
    // The highest bit says that the key is down, which makes the short value negative.
    return ::GetKeyState(key) < 0;
}

}  // namespace

// ---- selection ----

int ListBox::Current() const {
    // Where many rows can be selected, selected_ is not kept up and the caret stands in for it.
    return IsMultiple() ? caret_ : selected_;
}

void ListBox::SetSelected(int index, bool isSelected) {
    ListBoxRow& item = rows_[index];
    // Only a real change repaints and is announced, so callers may run over all rows without
    // flicker or a flood of events.
    if (item.isSelected != isSelected) {
        item.isSelected = isSelected;
        InvalidateItem(index);
        Announce(EVENT_OBJECT_STATECHANGE, index);
    }
}

// An index of -1 matches no row and so clears the selection. The parent is not told here; callers
// that act for the user do that afterwards.
void ListBox::SelectOnly(int index) {
    if (IsMultiple()) {
        for (int other = 0; other < Count(); ++other) {
            SetSelected(other, other == index);
        }
    } else {
        if (IsValid(selected_) && selected_ != index) {
            SetSelected(selected_, false);
        }
        if (IsValid(index)) {
            SetSelected(index, true);
        }
        selected_ = index;
    }
    MoveCaret(index);
    anchor_ = index;
}

void ListBox::SelectRange(int index) {
    // Without a valid anchor the range is the row itself. The anchor then stays, so that the range
    // turns about it: with anchor 4, going to 7 selects 4 to 7, and going on to 2 selects 2 to 4.
    const int anchor = IsValid(anchor_) ? anchor_ : index;
    for (int other = 0; other < Count(); ++other) {
        SetSelected(other, other >= std::min(anchor, index) && other <= std::max(anchor, index));
    }
    MoveCaret(index);
    anchor_ = anchor;
}

void ListBox::MoveCaret(int index) {
    if (caret_ != index) {
        InvalidateItem(caret_);
        caret_ = index;
        InvalidateItem(caret_);
        if (IsActive()) {
            Announce(EVENT_OBJECT_FOCUS, caret_);
        }
    }
}

void ListBox::SetHot(int index) {
    if (hot_ != index) {
        InvalidateItem(hot_);
        // The selected row changes its look as well, since the hot row is marked in its place.
        InvalidateItem(selected_);
        hot_ = index;
        InvalidateItem(hot_);
    }
}

void ListBox::TellSelection() {
    if (HasStyle(LBS_NOTIFY)) {
        Notify(LBN_SELCHANGE);
    }
}

// ---- screen readers ----

AccessibleItem ListBox::DescribeItem(int item) {
    if (item == kSelf) {
        return {};
    }
    const ListBoxRow& row = rows_[item];
    const RECT place = ItemRect(item);
    const RECT client = Client();
    // A row that is partly cut off at the bottom still counts as seen.
    const bool isSeen = item >= top_ && place.top < client.bottom;
    return {.role = ROLE_SYSTEM_LISTITEM,
            .state = STATE_SYSTEM_SELECTABLE | STATE_SYSTEM_FOCUSABLE | (row.isSelected ? STATE_SYSTEM_SELECTED : 0) |
                     (item == caret_ && IsActive() ? STATE_SYSTEM_FOCUSED : 0) | (isSeen ? 0 : STATE_SYSTEM_OFFSCREEN),
            .name = row.text,
            .action = HasStyle(LBS_NOSEL) ? u"" : u"Select",
            .place = place};
}

void ListBox::FocusItem(int item) {
    if (!HasStyle(LBS_NOSEL)) {
        ShowItem(item);
        SelectOnly(item);
        // Choosing a row through a screen reader counts as the user's doing, so the parent hears
        // of it.
        TellSelection();
    }
}

void ListBox::ActOnItem(int item) {
    if (item != kSelf) {
        FocusItem(item);
    }
}

// ---- keyboard ----

void ListBox::OnKey(WPARAM key) {
    type_ahead::NoteKey(key);
    if (key == VK_SPACE) {
        OnBlank();
        return;
    }
    const WPARAM direction = key == VK_LEFT ? VK_UP : key == VK_RIGHT ? VK_DOWN : key;
    // The keys go on from the row under the mouse mark, if there is one, and otherwise from the
    // caret.
    const std::optional<int> target = RowForKey(direction, {hot_ >= 0 ? hot_ : caret_, top_, Shown(), Count()});
    if (!target) {
        return;
    }
    if (HasStyle(LBS_NOSEL)) {
        ScrollTo(key == VK_UP ? top_ - 1 : key == VK_DOWN ? top_ + 1 : *target, left_);
        return;
    }
    ShowItem(*target);
    // In these modes the keys move only the caret; the space bar then turns the row on or off in
    // OnBlank.
    const bool onlyMoves = HasStyle(LBS_MULTIPLESEL) || (HasStyle(LBS_EXTENDEDSEL) && IsDown(VK_CONTROL));
    if (onlyMoves) {
        MoveCaret(*target);
        return;
    }
    // At the first or last row, for example, nothing changes and the parent hears nothing. With a
    // hot row it goes on, because the mark has to give way to the selection.
    if (*target == Current() && hot_ < 0 && !IsMultiple()) {
        return;
    }
    SetHot(-1);
    if (HasStyle(LBS_EXTENDEDSEL) && IsDown(VK_SHIFT)) {
        SelectRange(*target);
    } else {
        SelectOnly(*target);
    }
    TellSelection();
}

void ListBox::OnBlank() {
    // A blank that belongs to a text being typed must not change the selection; it arrives at
    // OnCharacter as part of the search.
    if (HasStyle(LBS_NOSEL) || !IsMultiple() || caret_ < 0 || IsBlankSought()) {
        return;
    }
    // With LBS_EXTENDEDSEL the space bar alone selects just this row. With Ctrl, or with
    // LBS_MULTIPLESEL, it switches the row and leaves the others.
    if (HasStyle(LBS_EXTENDEDSEL) && !IsDown(VK_CONTROL)) {
        SelectOnly(caret_);
    } else {
        SetSelected(caret_, !rows_[caret_].isSelected);
        anchor_ = caret_;
    }
    TellSelection();
}

int ListBox::FindTyped(int after, const std::u16string& text, bool isWhole) const {
    return Find(after, reinterpret_cast<LPARAM>(text.c_str()), isWhole);
}

bool ListBox::IsBlankSought() const {
    return HasStrings() && type_ahead::IsSought(u' ', std::bind_front(&ListBox::FindTyped, this));
}

void ListBox::OnCharacter(char16_t character) {
    if (!HasStrings()) {
        return;
    }
    const int found = type_ahead::Type(character, caret_, std::bind_front(&ListBox::FindTyped, this));
    if (found < 0) {
        return;
    }
    // What is typed counts more than the mouse mark, even when the row found is the current one
    // already.
    SetHot(-1);
    if (found == Current()) {
        return;
    }
    ShowItem(found);
    if (HasStyle(LBS_MULTIPLESEL)) {
        MoveCaret(found);
        return;
    }
    SelectOnly(found);
    TellSelection();
}

// ---- mouse ----

bool ListBox::IsToggling(WPARAM keys) const {
    return HasStyle(LBS_MULTIPLESEL) || (HasStyle(LBS_EXTENDEDSEL) && (keys & MK_CONTROL));
}

ListBox::Row ListBox::ReadRow(int row) {
    const ListBoxRow& item = rows_[row];
    return {{item.text}, static_cast<LPARAM>(item.data)};
}

void ListBox::OnMouseDown(POINT point, WPARAM keys) {
    type_ahead::Forget();
    // A press that FollowPress does not let through is treated like one beside the rows.
    const int index = FollowPress(Window(), FocusTaker(), point) ? ItemAt(point) : -1;
    if (index < 0 || HasStyle(LBS_NOSEL)) {
        return;
    }
    if (IsToggling(keys)) {
        SetSelected(index, !rows_[index].isSelected);
        MoveCaret(index);
        anchor_ = index;
    } else if (HasStyle(LBS_EXTENDEDSEL) && (keys & MK_SHIFT)) {
        SelectRange(index);
    } else {
        SelectOnly(index);
    }
    // The parent is told once, when the press ends, and not for each row that the mouse passes.
    isSelecting_ = true;
    // In this case no press begins: the change is told at once, and no timer is started.
    if (hasMoved_) {
        OnPressEnded();
        return;
    }
    press_.Begin(Window());
    ::SetTimer(Window(), kScrollTimer, kScrollMilliseconds, nullptr);
}

void ListBox::OnMouseMove(POINT point) {
    // With LBS_MULTIPLESEL each click switches one row, so dragging selects nothing more.
    if (!press_ || HasStyle(LBS_MULTIPLESEL) || Count() == 0) {
        return;
    }
    const RECT client = Client();
    const int last = std::min(top_ + Shown(), Count()) - 1;
    int index = ItemAt(point);
    // Beyond an edge the next hidden row is aimed at, and ShowItem scrolls it into view. With top_
    // = 5 and four rows shown out of 20, that is row 4 above and row 9 below; the clamp holds it
    // at the ends. On empty space within the list it is the last visible row.
    if (point.y < 0) {
        index = top_ - 1;
    } else if (point.y >= client.bottom) {
        index = last + 1;
    } else if (index < 0) {
        index = last;
    }
    index = std::clamp(index, 0, Count() - 1);
    // The caret marks where the drag has got to, so small moves within a row cost nothing.
    if (index == caret_) {
        return;
    }
    ShowItem(index);
    if (HasStyle(LBS_EXTENDEDSEL)) {
        SelectRange(index);
    } else {
        SelectOnly(index);
    }
}

/// However that came about, the rows stay selected.
void ListBox::OnPressEnded() {
    ::KillTimer(Window(), kScrollTimer);
    // The flag is cleared before the parent is told, so a second end of the press during that call
    // does not tell it again.
    if (std::exchange(isSelecting_, false)) {
        TellSelection();
    }
}

}  // namespace controls
