/*
 * Keeps a mouse press on the row it was meant for, though moving the keyboard focus may reorder or
 * refill the list. Note records the pressed row and its neighbours before the focus moves;
 * FollowPress then moves it, has FindAgain compare the record with the rows as they are now, and
 * corrects the point. The record must come first, since afterwards the old rows can no longer be
 * read. The two free functions ask a list box the same by message.
 */
#include "platform/controls/common/PressedRows.h"

#include <algorithm>

#include "platform/windows/WindowPlatform.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

std::optional<POINT> FollowPress(HWND listBox, POINT point) {
    // The list box may change the point in place; SendMessage returns after the handling, so the
    // pointer to a local holds that long.
    const bool lasts = ::SendMessage(listBox, WM_FOLLOWPRESS, 0, reinterpret_cast<LPARAM>(&point)) != 0;
    return lasts ? std::optional(point) : std::nullopt;
}

bool HasPressMoved(HWND listBox) {
    return ::SendMessage(listBox, WM_FOLLOWPRESS, 0, 0) != 0;
}

void PressedRows::Note(HWND taker, POINT point) {
    constexpr int kRowsAround = 5;
    seen_.reset();
    if (::GetFocus() == taker) {
        return;  // nothing ends by it
    }
    const int row = RowUnder(point);
    // Up to five rows on each side are kept: for row 7, rows 2 to 12. Without a row under the
    // point, none are read.
    seen_ = Seen{point, row, ItemCount(), std::max(row - kRowsAround, 0), {}};
    for (int near = seen_->first; row >= 0 && near < std::min(row + kRowsAround + 1, seen_->count); ++near) {
        seen_->rows.push_back(ReadRow(near));
    }
}

void PressedRows::NotePress(HWND window, HWND taker) {
    Note(taker, windows::GetComingPress(window));
}

bool PressedRows::FollowPress(HWND window, HWND taker, POINT& point, int button, bool isOnWay) {
    // A record made on activation is kept if the height is the same; a shift to the side does not
    // matter.
    if (!seen_ || seen_->point.y != point.y) {
        Note(taker, point);
    }
    // A copy is taken before the focus moves, so that nothing done to the member meanwhile can
    // alter the comparison.
    const std::optional<Seen> seen = isOnWay ? seen_ : std::exchange(seen_, std::nullopt);
    hasMoved_ = false;
    if (!windows::FocusByPress(window, taker, button)) {
        return false;
    }
    if (!seen) {
        return true;
    }
    const int row = FindAgain(*seen);
    // The second part covers a vanished row with nothing under the mouse now, where both numbers
    // are -1.
    hasMoved_ = row != RowUnder(point) || (row < 0 && seen->row >= 0);
    if (hasMoved_ && row >= 0) {
        ShowRow(row);
        // The place is read after the row is shown, as showing it may scroll.
        const RECT place = DescribeItem(row).place;
        point.y = (place.top + place.bottom) / 2;
    } else if (hasMoved_) {
        point = {-1, -1};
    }
    return true;
}

/// -1: it has gone, or several look like it.
int PressedRows::FindAgain(const Seen& seen) {
    if (seen.row < 0) {
        return -1;
    }
    const Row& pressed = seen.rows[static_cast<std::size_t>(seen.row - seen.first)];
    const auto countSeen = [&](const Texts& texts) { return std::ranges::count(seen.rows, texts, &Row::texts); };
    bool areMarksLasting = false;  // else they may only count the rows
    bool areAllNew = ItemCount() == seen.count;
    if (areAllNew) {
        std::ptrdiff_t stayed = 0;
        for (int row = seen.first; const Row& before : seen.rows) {
            const Row now = ReadRow(row++);
            stayed += now.texts == before.texts;
            areMarksLasting |= now == before;
        }
        // Where those around it stand as before, it does too, and may show something new.
        const Row now = ReadRow(seen.row);
        // Half of the others must stand unchanged: of 11 recorded rows, 5. A lone row needs none.
        if (2 * stayed >= std::ssize(seen.rows) - 1 && (now.texts == pressed.texts || countSeen(now.texts) == 0) &&
            (now.mark == pressed.mark || !areMarksLasting)) {
            return seen.row;
        }
    }
    int found = -1;
    int best = 0;
    const int reach = Reach();
    for (int row = std::max(seen.row - reach, 0); row < std::min(seen.row + reach, ItemCount()); ++row) {
        const Row now = ReadRow(row);
        const bool isNew = countSeen(now.texts) == 0;
        const bool isRenamed = isNew && now.mark != 0 && now.mark == pressed.mark;
        const int likeness = now == pressed ? 3 : now.texts == pressed.texts ? 2 : isRenamed ? 1 : 0;
        // A tie clears the find, but a better likeness later in the loop still replaces it.
        if (likeness > 0 && likeness >= best) {
            found = likeness == best ? -1 : row;
            best = likeness;
        }
        areAllNew &= isNew;
        areMarksLasting |= std::ranges::count(seen.rows, now) > 0;
    }
    // The whole list was filled anew with as many rows, so the position is all that is left to go
    // by.
    if (areAllNew && reach >= ItemCount()) {
        return seen.row;
    }
    // Equal texts suffice if no other recorded row had them, a mere equal mark if marks have
    // proved to outlast the change.
    const bool isSure = best == 3 || (best == 2 ? countSeen(pressed.texts) == 1 : areMarksLasting);
    return isSure ? found : -1;
}

}  // namespace controls
