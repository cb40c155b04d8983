// Where the rows of a list box lie, and how they are drawn.

#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/controls/boxes/ListBox.h"
#include "platform/controls/common/Face.h"

namespace controls {

// How many whole rows fit, counted from the top row, but at least 1 so that paging always moves.
// With 100 pixels of room and rows of 16, it is 6. With rows of varying height the answer changes
// as the list scrolls.
int ListBox::Shown() const {
    const int room = Client().bottom;
    if (!HasStyle(LBS_OWNERDRAWVARIABLE)) {
        return std::max(1, room / itemHeight_);
    }
    int count = 0;
    int height = 0;
    // The height is added inside the condition, so the row that no longer fits is not counted:
    // heights 20, 30 and 60 in a room of 100 give 2.
    while (top_ + count < Count() && (height += rows_[top_ + count].height) <= room) {
        ++count;
    }
    return std::max(1, count);
}

// The first row to show so that `lowest` is the last whole one in view. With 6 rows shown, 9 gives
// 4. An empty list asks with -1 and gets 0.
int ListBox::TopAbove(int lowest) const {
    if (!HasStyle(LBS_OWNERDRAWVARIABLE)) {
        return std::max(0, lowest - Shown() + 1);
    }
    const int room = Client().bottom;
    int top = lowest;
    // Goes upwards while the rows still fit together. A row higher than the room becomes the top
    // row itself.
    for (int height = IsValid(top) ? rows_[top].height : 0; top > 0; --top) {
        height += rows_[top - 1].height;
        if (height > room) {
            break;
        }
    }
    return std::max(0, top);
}

RECT ListBox::ItemRect(int index) const {
    const RECT client = Client();
    int top = 0;
    int height = itemHeight_;
    if (HasStyle(LBS_OWNERDRAWVARIABLE)) {
        // Adds up the rows between this one and the top row. For a row above the top they count
        // negative: two rows of 20 and 30 give -50.
        for (int row = std::min(index, top_); row < std::max(index, top_); ++row) {
            top += rows_[row].height * (index < top_ ? -1 : 1);
        }
        height = IsValid(index) ? rows_[index].height : itemHeight_;
    } else {
        top = (index - top_) * itemHeight_;
    }
    // Reaches to the end of the scrolled content or to the client's edge, whichever is further
    // right. With an extent of 300 scrolled by 50 in a client width of 200, it runs from -50 to
    // 250.
    return {-left_, top, std::max<LONG>(client.right, extent_ - left_), top + height};
}

int ListBox::ItemAt(POINT point) const {
    const RECT client = Client();
    if (!::PtInRect(&client, point)) {
        return -1;
    }
    if (!HasStyle(LBS_OWNERDRAWVARIABLE)) {
        // Point 40 in rows of 16 with top row 5 gives 5 + 2 = 7. The space below the last row
        // belongs to none.
        const int index = top_ + point.y / itemHeight_;
        return index < Count() ? index : -1;
    }
    int bottom = 0;
    for (int index = top_; index < Count(); ++index) {
        bottom += rows_[index].height;
        if (point.y < bottom) {
            return index;
        }
    }
    return -1;
}

void ListBox::InvalidateItem(int index) {
    // The last one may be seen in part.
    if (index >= top_ && index <= top_ + Shown() && IsValid(index)) {
        Invalidate(ItemRect(index));
    }
}

// ---- scrolling ----

void ListBox::ShowItem(int index) {
    if (!IsValid(index)) {
        return;
    }
    // Scrolls no further than needed: a row above the view becomes the top one.
    if (index < top_) {
        ScrollTo(index, left_);
        return;
    }
    // A row below the view becomes the lowest whole one, and `max` leaves the list alone if the
    // row is in view already. With top row 10 and 6 shown, row 20 gives 15, while row 12 would
    // give 7 and so stays at 10.
    ScrollTo(std::max(top_, TopAbove(index)), left_);
}

void ListBox::ScrollTo(int top, int left) {
    // The list stops when its last row is at the bottom. TopAbove is never negative, so the range
    // is valid for an empty list too: 0 to 0.
    top = std::clamp(top, 0, TopAbove(Count() - 1));
    left = std::clamp(left, 0, std::max(0, extent_ - static_cast<int>(Client().right)));
    if (top != top_ || left != left_) {
        top_ = top;
        left_ = left;
        UpdateScrollBars();
        Invalidate();
    }
}

void ListBox::UpdateScrollBars() {
    const bool keepsBar = HasStyle(LBS_DISABLENOSCROLL);
    if (hasBar_) {
        // The page is what is in view when scrolled to the end: 100 rows with 6 shown give 100 -
        // 94 = 6. An empty list still gets a page of 1.
        ShowScrollState(Window(), SB_VERT, Count(), std::max(Count() - TopAbove(Count() - 1), 1), top_, keepsBar);
    }
    if (extent_ > 0) {
        ShowScrollState(Window(), SB_HORZ, extent_, Client().right, left_, keepsBar);
    }
}

void ListBox::FitHeight() {
    if (HasStyle(LBS_NOINTEGRALHEIGHT) || HasStyle(LBS_OWNERDRAWVARIABLE)) {
        return;
    }
    // Client height 100 with rows of 16 leaves 4, which the window loses so that no row is cut
    // off.
    const int rest = Client().bottom % itemHeight_;
    // A client area lower than one row would shrink to nothing.
    if (rest == 0 || Client().bottom < itemHeight_) {
        return;
    }
    RECT place{};
    ::GetWindowRect(Window(), &place);
    ::SetWindowPos(Window(), nullptr, 0, 0, place.right - place.left, place.bottom - place.top - rest,
                   SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

// ---- painting ----

void ListBox::Paint(HDC context) {
    const RECT client = Client();
    const HGDIOBJ formerFont = ::GetCurrentObject(context, OBJ_FONT);
    UseFont(context);
    // The parent may set colours in the context while it answers, so they are read only
    // afterwards.
    const HBRUSH brush = AskColors(context, WM_CTLCOLORLISTBOX);
    if (brush) {
        ::FillRect(context, &client, brush);
    }
    ::SetBkMode(context, TRANSPARENT);
    const COLORREF text = ::GetTextColor(context);
    const COLORREF ground = ::GetBkColor(context);
    // The count is asked for in each round, since a parent that draws a row may also change the
    // list.
    for (int index = top_; index < Count(); ++index) {
        const RECT rect = ItemRect(index);
        if (rect.top >= client.bottom) {
            break;
        }
        if (!::RectVisible(context, &rect)) {
            continue;
        }
        if (IsOwnerDrawn()) {
            PaintOwn(context, index, rect);
        } else {
            PaintItem(context, index, rect, ground, text);
        }
    }
    ::SelectObject(context, formerFont);
}

void ListBox::PaintItem(HDC context, int index, const RECT& rect, COLORREF ground, COLORREF text) {
    const ListBoxRow& item = rows_[index];
    // While there is a hot row, it alone is marked, whatever is selected.
    const bool isMarked = hot_ >= 0 ? index == hot_ : item.isSelected;
    const RowColors colors =
        ColorsOfRow({.isSelected = isMarked && !HasStyle(LBS_NOSEL), .isActive = IsActive(), .isEnabled = IsEnabled()},
                    {ground, text});
    // Paint has laid the ground already; filling only where the colour differs keeps the parent's
    // brush visible.
    if (colors.ground != ground) {
        const HBRUSH brush = ::CreateSolidBrush(colors.ground);
        ::FillRect(context, &rect, brush);
        ::DeleteObject(brush);
    }
    ::SetTextColor(context, colors.text);
    RECT place = rect;
    ::InflateRect(&place, -Scale(4), 0);
    if (HasStyle(LBS_USETABSTOPS)) {
        constexpr int kUnitsInLetter = 4;
        TEXTMETRIC metrics{};
        ::GetTextMetrics(context, &metrics);
        // A copy, since the stops are turned into pixels here and `tabStops_` keeps its units,
        // quarters of an average letter. With letters 7 wide, the default 32 becomes 32 * 7 / 4 =
        // 56.
        std::vector<int> stops = tabStops_.empty() ? std::vector<int>{32} : tabStops_;
        for (int& stop : stops) {
            stop = stop * metrics.tmAveCharWidth / kUnitsInLetter;
        }
        ::TabbedTextOut(context, place.left, (rect.top + rect.bottom - metrics.tmHeight) / 2, item.text,
                        item.text.GetLength(), static_cast<int>(stops.size()), stops.data(), place.left);
    } else {
        ::DrawText(context, item.text, item.text.GetLength(), &place,
                   DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    }
    // With single selection the marked row shows the caret by itself; with multiple selection the
    // two may lie apart.
    if (index == caret_ && IsActive() && (IsMultiple() || !isMarked)) {
        DrawFocusMark(context, rect, isMarked);
    }
}

void ListBox::PaintOwn(HDC context, int index, const RECT& rect) {
    const ListBoxRow& item = rows_[index];
    const bool isMarked = hot_ >= 0 ? index == hot_ : item.isSelected;
    DRAWITEMSTRUCT order{};
    const Identity self = Self();
    order.CtlType = self.type;
    order.CtlID = self.id;
    order.itemID = static_cast<UINT>(index);
    order.itemAction = ODA_DRAWENTIRE;
    order.itemState = (isMarked ? ODS_SELECTED : 0) | (index == caret_ && IsActive() ? ODS_FOCUS : 0) |
                      (IsEnabled() ? 0 : ODS_DISABLED);
    order.hwndItem = self.window;
    order.hDC = context;
    order.rcItem = rect;
    order.itemData = item.data;
    // Whatever the parent selects or sets while drawing is undone, so the next row starts with the
    // same context.
    const int saved = ::SaveDC(context);
    ::SendMessage(Parent(), WM_DRAWITEM, order.CtlID, reinterpret_cast<LPARAM>(&order));
    ::RestoreDC(context, saved);
}

}  // namespace controls
