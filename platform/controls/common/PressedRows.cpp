#include "platform/controls/common/PressedRows.h"

#include <algorithm>

#include "platform/windows/WindowPlatform.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

std::optional<POINT> FollowPress(HWND listBox, POINT point) {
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
    seen_ = Seen{point, row, ItemCount(), std::max(row - kRowsAround, 0), {}};
    for (int near = seen_->first; row >= 0 && near < std::min(row + kRowsAround + 1, seen_->count); ++near) {
        seen_->rows.push_back(ReadRow(near));
    }
}

void PressedRows::NotePress(HWND window, HWND taker) {
    Note(taker, windows::GetComingPress(window));
}

bool PressedRows::FollowPress(HWND window, HWND taker, POINT& point, int button, bool isOnWay) {
    if (!seen_ || seen_->point.y != point.y) {
        Note(taker, point);
    }
    const std::optional<Seen> seen = seen_;
    if (!isOnWay) {
        seen_.reset();
    }
    hasMoved_ = false;
    if (!seen && isOnWay) {
        return true;
    }
    if (!windows::FocusByPress(window, taker, button)) {
        return false;
    }
    if (!seen) {
        return true;
    }
    const int row = FindAgain(*seen);
    hasMoved_ = row != RowUnder(point) || (row < 0 && seen->row >= 0);
    if (hasMoved_ && row >= 0) {
        ShowRow(row);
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
    const int stayed = CountStayed(seen, pressed);
    if (stayed >= 0 && 2 * stayed >= std::ssize(seen.rows) - 1) {
        return seen.row;
    }
    std::vector<int> same;
    std::vector<int> alike;    // but for the mark
    std::vector<int> renamed;  // with its mark and new texts
    bool areAllNew = stayed == 0;
    bool areMarksLasting = false;
    bool areMarksMixed = false;
    for (int row = NextRow(-1, pressed.texts.front()); row >= 0; row = NextRow(row, pressed.texts.front())) {
        const Row now = ReadRow(row);
        const bool isNew = !seen.Shows(now.texts);
        areAllNew &= isNew;
        if (now.texts == pressed.texts) {
            (now.mark == pressed.mark ? same : alike).push_back(row);
        } else if (now.mark == pressed.mark && isNew) {
            renamed.push_back(row);
        }
        for (const Row& before : seen.rows) {
            if (&before != &pressed && before.mark == now.mark) {
                (before.texts == now.texts ? areMarksLasting : areMarksMixed) = true;
            }
        }
    }
    if (areAllNew) {
        return seen.row;
    }
    // What the program notes with each row tells the record, unless it only counts the rows.
    const bool isMarked = areMarksLasting && !areMarksMixed;
    const bool isUnclear = isMarked ? !alike.empty() : std::ranges::count(seen.rows, pressed.texts, &Row::texts) > 1;
    if (same.empty() && isUnclear) {
        return -1;
    }
    const std::vector<int>& found = !same.empty() ? same : isMarked ? renamed : alike;
    return found.size() == 1 ? found.front() : -1;
}

/// How many of the rows around it show what they did, while all others show something new: texts have changed, but no
/// row has moved. -1: some have.
int PressedRows::CountStayed(const Seen& seen, const Row& pressed) {
    int stayed = 0;
    bool isReplaced = false;
    bool areOthersSame = true;
    for (int row = seen.first; const Row& before : seen.rows) {
        const Row now = ItemCount() == seen.count ? ReadRow(row++) : Row();
        const bool isSame = now.texts == before.texts;
        if (isSame ? now.mark != before.mark && std::ranges::count(seen.rows, now) > 0
                   : now.texts.empty() || seen.Shows(now.texts)) {
            return -1;
        }
        if (&before == &pressed) {
            isReplaced = !isSame && now.mark != before.mark;
        } else {
            stayed += isSame;
            areOthersSame &= now.mark == before.mark;
        }
    }
    return isReplaced && areOthersSame ? -1 : stayed;
}

}  // namespace controls
