/*
 * Answers the messages of a list box and keeps its rows, their heights and the indices that point
 * to them. Handle takes window, input and scroll messages and passes the rest to OnListMessage,
 * from there to OnSelectionMessage and at last to Default. Inserting and deleting shift the
 * selection, the caret and the anchor, so that they stay with their rows. Owner-drawn lists ask
 * the parent for heights and order in the middle of such work. The parent may change the rows
 * while it answers, so an index must be checked again after each such question.
 */
#include "platform/controls/boxes/ListBox.h"

#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/base/text/Characters.h"
#include "platform/controls/common/Face.h"

namespace controls {

LRESULT ListBox::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_CREATE:
            // Must come before OnFont, which already gets to UpdateScrollBars through SetHeights;
            // later the style no longer tells what was asked for.
            hasBar_ = HasStyle(WS_VSCROLL);
            OnFont();
            if (HasStyle(LBS_OWNERDRAWFIXED)) {
                // Rows of one fixed height are measured once, before there are any, and so with
                // item data of 0. OnFont has run by now, so the parent finds the font's height as
                // a proposal. Rows of variable height are measured one by one in Insert.
                itemHeight_ = MeasureItem(0);
            }
            FitHeight();
            return 0;
        case WM_DESTROY:
            // The parent hears of the rows while the window still exists, and can free what it has
            // attached to them.
            Clear();
            return 0;
        case WM_SETFONT:
            OnFont();
            return 0;
        case WM_SIZE:
            FitHeight();
            ScrollTo(top_, left_);
            UpdateScrollBars();
            Invalidate();
            return 0;
        case WM_ENABLE:
        case WM_STYLECHANGED:
            Invalidate();
            return 0;
        case WM_GETDLGCODE:
            // In a dialog the arrows and typed characters then come to the list, where they would
            // otherwise move the focus or act as mnemonics.
            return DLGC_WANTARROWS | DLGC_WANTCHARS;
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
            FollowFocus(Window(), message == WM_SETFOCUS);
            Invalidate();
            if (HasStyle(LBS_NOTIFY)) {
                Notify(message == WM_SETFOCUS ? LBN_SETFOCUS : LBN_KILLFOCUS);
            }
            return 0;

        case WM_KEYDOWN:
            OnKey(wParam);
            return 0;
        case WM_CHAR:
            OnCharacter(static_cast<char16_t>(wParam));
            return 0;
        case WM_ISBLANKSOUGHT:
            return IsBlankSought();
        case WM_MOUSEACTIVATE:
            NotePress(Window(), FocusTaker());
            return Default(message, wParam, lParam);
        case WM_FOLLOWPRESS:
            return !lParam ? hasMoved_
                           : FollowPress(Window(), FocusTaker(), *reinterpret_cast<POINT*>(lParam), VK_LBUTTON, true);
        case WM_LBUTTONDOWN:
            OnMouseDown({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)}, wParam);
            return 0;
        case WM_LBUTTONDBLCLK:
            if (hasMoved_) {
                return 0;
            }
            // A click that turns a row on or off counts each time.
            if (IsToggling(wParam)) {
                OnMouseDown({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)}, wParam);
            }
            // A double click on the empty space below the last row tells the parent nothing.
            if (HasStyle(LBS_NOTIFY) && ItemAt({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)}) >= 0) {
                Notify(LBN_DBLCLK);
            }
            return 0;
        case WM_MOUSEMOVE:
            OnMouseMove({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
            return 0;
        case WM_TIMER: {
            POINT point;
            ::GetCursorPos(&point);
            ::ScreenToClient(Window(), &point);
            // The timer that OnMouseDown starts repeats the last move, so the list goes on
            // scrolling while the pointer rests above or below it.
            OnMouseMove(point);
            return 0;
        }
        case WM_LBUTTONUP:
            press_.End();
            return 0;
        case WM_CAPTURECHANGED:
            // The end of a press is handled here and not at WM_LBUTTONUP, so that one cut short by
            // another window taking the capture stops the timer and tells the parent as well.
            OnPressEnded();
            return 0;
        case WM_MOUSEWHEEL:
            // If the last row is seen whole with row 0 at the top, there is nothing to scroll, and
            // the turn is left to Default.
            if (TopAbove(Count() - 1) == 0) {
                return Default(message, wParam, lParam);
            }
            ScrollTo(top_ + wheel_.Turn(wParam, Shown()), left_);
            return 0;
        case WM_VSCROLL:
            ScrollTo(ScrollTarget(Window(), SB_VERT, wParam), left_);
            return 0;
        case WM_HSCROLL:
            ScrollTo(top_, ScrollTarget(Window(), SB_HORZ, wParam, itemHeight_));
            return 0;
        default:
            return OnListMessage(message, wParam, lParam);
    }
}

LRESULT ListBox::OnListMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    // Most messages name a row.
    const auto index = static_cast<int>(wParam);
    switch (message) {
        case LB_ADDSTRING:
            // Only adding heeds LBS_SORT. LB_INSERTSTRING puts the row where it is told to, even
            // if that breaks the order.
            return Insert(HasStyle(LBS_SORT) ? PlaceOf(lParam) : Count(), lParam);
        case LB_INSERTSTRING:
            // With three rows, 0 to 3 are places and -1 means the end, so it becomes 3; a 4 gives
            // LB_ERR.
            return index >= -1 && index <= Count() ? Insert(index < 0 ? Count() : index, lParam) : LB_ERR;
        case LB_DELETESTRING:
            if (!IsValid(index)) {
                return LB_ERR;
            }
            Delete(index);
            return Count();
        case LB_RESETCONTENT:
            Clear();
            return LB_OKAY;
        case LB_INITSTORAGE:
            // The answer is the number of rows there would be room for, so the caller sees
            // success.
            return Count() + index;  // they need no room in advance
        case LB_GETCOUNT:
            return Count();
        case LB_GETTEXT:
            return IsValid(index) ? GetText(index, lParam) : LB_ERR;
        case LB_GETTEXTLEN:
            // The length leaves out the closing zero, for which the caller must add room. A list
            // without strings answers with the size of the value that GetText will write.
            return !IsValid(index) ? LB_ERR : HasStrings() ? rows_[index].text.GetLength() : LRESULT{sizeof(LPARAM)};
        case LB_GETITEMDATA:
            return IsValid(index) ? static_cast<LRESULT>(rows_[index].data) : LB_ERR;
        case LB_SETITEMDATA:
            if (!IsValid(index)) {
                return LB_ERR;
            }
            rows_[index].data = static_cast<ULONG_PTR>(lParam);
            return LB_OKAY;
        case LB_FINDSTRING:
        case LB_FINDSTRINGEXACT:
            return Find(index, lParam, message == LB_FINDSTRINGEXACT);
        case LB_GETTOPINDEX:
            return top_;
        case LB_SETTOPINDEX:
            ScrollTo(index, left_);
            return LB_OKAY;
        case LB_GETITEMRECT:
            if (!IsValid(index)) {
                return LB_ERR;
            }
            *reinterpret_cast<RECT*>(lParam) = ItemRect(index);
            return LB_OKAY;
        case LB_ITEMFROMPOINT: {
            const POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
            const int found = ItemAt(point);
            // Outside, the nearest row that can be seen.
            const int nearest = std::max(0, point.y < 0 ? top_ : std::min(top_ + Shown(), Count()) - 1);
            // The high word is 1 when the point is on no row. With top_ = 4, five rows shown and
            // 20 in all, a point below the list gives row 8 and one above it row 4. An empty list
            // gives 0 with the high word set.
            return MAKELONG(found >= 0 ? found : nearest, found < 0);
        }
        case LB_GETITEMHEIGHT:
            return HasStyle(LBS_OWNERDRAWVARIABLE) && IsValid(index) ? rows_[index].height : itemHeight_;
        case LB_SETITEMHEIGHT:
            SetHeights(index, LOWORD(static_cast<DWORD_PTR>(lParam)));
            return LB_OKAY;
        case LB_GETHORIZONTALEXTENT:
            return extent_;
        case LB_SETHORIZONTALEXTENT:
            extent_ = index;
            UpdateScrollBars();
            return LB_OKAY;
        case LB_SETTABSTOPS: {
            const auto* const stops = reinterpret_cast<const int*>(lParam);
            // The stops are copied, so the caller's array is needed only during the call. A count
            // of 0 removes them.
            tabStops_.assign(stops, stops + wParam);
            Invalidate();
            return TRUE;
        }
        default:
            return OnSelectionMessage(message, wParam, lParam);
    }
}

LRESULT ListBox::OnSelectionMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case LB_GETCURSEL:
            return Current();
        case LB_SETCURSEL: {
            const auto index = static_cast<int>(wParam);
            // -1 passes and clears the selection; its result is then -1 as well, the same as
            // LB_ERR. Selecting by message sends no LBN_SELCHANGE, which is kept for what the user
            // does.
            if (IsMultiple() || index < -1 || index >= Count()) {
                return LB_ERR;
            }
            SelectOnly(index);
            ShowItem(index);
            return index;
        }
        case LB_SELECTSTRING: {
            const int found = Find(static_cast<int>(wParam), lParam, false);
            // When nothing matches, the old selection stays as it was.
            if (found >= 0) {
                SelectOnly(found);
                ShowItem(found);
            }
            return found;
        }
        case LB_GETSEL:
            return IsValid(static_cast<int>(wParam)) ? rows_[static_cast<int>(wParam)].isSelected : LB_ERR;
        case LB_SETSEL:
            // Here -1 stands for all rows, and then the caret and the anchor stay where they are.
            if (!IsMultiple() || (lParam != -1 && !IsValid(lParam))) {
                return LB_ERR;
            }
            for (int index = 0; index < Count(); ++index) {
                if (lParam == -1 || index == lParam) {
                    SetSelected(index, wParam != 0);
                }
            }
            if (lParam != -1) {
                MoveCaret(static_cast<int>(lParam));
                anchor_ = caret_;
            }
            return LB_OKAY;
        case LB_SELITEMRANGE:
        case LB_SELITEMRANGEEX: {
            if (!IsMultiple()) {
                return LB_ERR;
            }
            // The second form deselects a range that is given the other way round.
            const bool isEx = message == LB_SELITEMRANGEEX;
            // The older message packs both ends into the words of lParam, so it reaches rows up to
            // 65535 only; the other has a whole parameter for each.
            const int first = isEx ? static_cast<int>(wParam) : LOWORD(static_cast<DWORD_PTR>(lParam));
            const int last = isEx ? static_cast<int>(lParam) : HIWORD(static_cast<DWORD_PTR>(lParam));
            // For LB_SELITEMRANGEEX, 2 and 5 select rows 2 to 5, while 5 and 2 deselect the same
            // four rows. The loop sorts the ends itself and stops at the last row.
            const bool selects = isEx ? first <= last : wParam != 0;
            for (int index = std::max(0, std::min(first, last)); index <= std::max(first, last) && index < Count();
                 ++index) {
                SetSelected(index, selects);
            }
            return LB_OKAY;
        }
        case LB_GETSELCOUNT: {
            if (!IsMultiple()) {
                return LB_ERR;
            }
            int count = 0;
            for (int index = 0; index < Count(); ++index) {
                count += rows_[index].isSelected;
            }
            return count;
        }
        case LB_GETSELITEMS: {
            if (!IsMultiple()) {
                return LB_ERR;
            }
            auto* const found = reinterpret_cast<int*>(lParam);
            WPARAM count = 0;
            // wParam is the number of entries the caller's array can hold, so the search ends when
            // that is full.
            for (int index = 0; index < Count() && count < wParam; ++index) {
                if (rows_[index].isSelected) {
                    found[count++] = index;
                }
            }
            return static_cast<LRESULT>(count);
        }
        case LB_GETCARETINDEX:
            return caret_;
        case LB_SETCARETINDEX:
            if (!IsValid(static_cast<int>(wParam))) {
                return LB_ERR;
            }
            MoveCaret(static_cast<int>(wParam));
            ShowItem(caret_);
            return LB_OKAY;
        case LB_GETANCHORINDEX:
            return anchor_;
        case LB_SETANCHORINDEX:
            // Taken as it is; SelectRange starts from its own row if this one does not exist.
            anchor_ = static_cast<int>(wParam);
            return LB_OKAY;
        default:
            return Default(message, wParam, lParam);
    }
}

// ---- rows ----

int ListBox::Insert(int index, LPARAM textOrData) {
    ListBoxRow item;
    item.height = itemHeight_;
    // A null text gives an empty row. Without strings the parameter is no pointer but the row's
    // data.
    if (HasStrings()) {
        const auto* const text = reinterpret_cast<LPCTSTR>(textOrData);
        item.text = text ? text : u"";
    } else {
        item.data = static_cast<ULONG_PTR>(textOrData);
    }
    rows_.Insert(index, std::move(item));
    // Indices at or behind the new row move on by one. With a selection of 2, inserting at 1 or 2
    // makes it 3 and inserting at 3 leaves it; -1 is below every index and stays.
    for (int* const kept : {&selected_, &caret_, &anchor_}) {
        *kept += *kept >= index;
    }
    if (HasStyle(LBS_OWNERDRAWVARIABLE)) {
        // The row must be in the list before it is measured, because MeasureItem takes the data
        // for the parent from there.
        const int height = MeasureItem(index);
        if (!IsValid(index)) {
            return LB_ERR;  // the parent emptied the list meanwhile
        }
        rows_[index].height = height;
    }
    // What lies below the visible rows changes nothing but the scroll bar.
    if (index <= top_ + Shown()) {
        RECT below = Client();
        below.top = ItemRect(index).top;
        Invalidate(below);
    }
    UpdateScrollBars();
    return index;
}

// A binary search, which relies on the rows being in order already. Equal rows count as not behind
// the new one, so it goes after them: for "d" among b, d, d, f the middle is row 2 and then row 3,
// and the answer is 3.
int ListBox::PlaceOf(LPARAM textOrData) const {
    int first = 0;
    int last = Count();
    // The parent may take rows away while it is asked.
    while (first < std::min(last, Count())) {
        const int middle = first + (std::min(last, Count()) - first) / 2;
        if (IsBefore(textOrData, middle)) {
            last = middle;
        } else {
            first = middle + 1;
        }
    }
    // If the parent has taken rows away, first may lie behind the end by now.
    return std::min(first, Count());
}

bool ListBox::IsBefore(LPARAM textOrData, int index) const {
    const ListBoxRow& other = rows_[index];
    if (HasStrings()) {
        return CompareAsDictionary(reinterpret_cast<LPCTSTR>(textOrData), other.text.View(), true) < 0;
    }
    COMPAREITEMSTRUCT question{};
    const Identity self = Self();
    question.CtlType = self.type;
    question.CtlID = self.id;
    question.hwndItem = self.window;
    // An index of -1 tells the parent that this item is not in the list yet and is known by its
    // data only.
    question.itemID1 = static_cast<UINT>(-1);
    question.itemData1 = static_cast<ULONG_PTR>(textOrData);
    question.itemID2 = static_cast<UINT>(index);
    // The last use of the row: the parent may change the list while it is asked, and the reference
    // must not be used after that.
    question.itemData2 = other.data;
    return static_cast<int>(
               ::SendMessage(Parent(), WM_COMPAREITEM, question.CtlID, reinterpret_cast<LPARAM>(&question))) < 0;
}

// The parent is told first, while the row and its data are still there. It may delete rows itself
// on that occasion, hence the check that follows.
void ListBox::Delete(int index) {
    TellDeleted(index);
    if (!IsValid(index)) {
        return;
    }
    // The area is taken before the row goes, since afterwards there may be no row with this index
    // to ask for.
    RECT below = Client();
    below.top = ItemRect(index).top;
    rows_.Erase(index);
    // The selection is lost with its row and otherwise moves up with it: 4 becomes 3 when row 2
    // goes, and -1 when row 4 goes. The caret and the anchor instead pass to the row that follows,
    // or to the new last one; in an empty list they become -1.
    selected_ = selected_ == index ? -1 : selected_ - (selected_ > index);
    for (int* const kept : {&caret_, &anchor_}) {
        *kept = std::min(*kept - (*kept > index), Count() - 1);
    }
    hot_ = -1;
    Invalidate(below);
    ScrollTo(top_, left_);
    UpdateScrollBars();
}

void ListBox::Clear() {
    // The rows stay until the parent has heard of each. Going backwards, and with the check in
    // TellDeleted, this also bears a parent that removes rows meanwhile.
    for (int index = Count() - 1; index >= 0; --index) {
        TellDeleted(index);
    }
    rows_.Clear();
    selected_ = caret_ = anchor_ = hot_ = -1;
    top_ = left_ = 0;
    Invalidate();
    UpdateScrollBars();
}

void ListBox::TellDeleted(int index) {
    if (!IsValid(index)) {
        return;
    }
    const ULONG_PTR data = rows_[index].data;
    // A plain text row without data holds nothing that the parent could have to free, so it is
    // spared the message.
    if (!data && !IsOwnerDrawn()) {
        return;
    }
    const Identity self = Self();
    DELETEITEMSTRUCT item{self.type, self.id, static_cast<UINT>(index), self.window, data};
    ::SendMessage(Parent(), WM_DELETEITEM, item.CtlID, reinterpret_cast<LPARAM>(&item));
}

LRESULT ListBox::GetText(int index, LPARAM buffer) const {
    const ListBoxRow& item = rows_[index];
    if (!HasStrings()) {
        *reinterpret_cast<ULONG_PTR*>(buffer) = item.data;
        return sizeof item.data;
    }
    // The closing zero is copied too but not counted: "abc" writes four characters and returns 3.
    // The buffer must have room for that, as LB_GETTEXTLEN lets the caller find out.
    std::copy_n(item.text.GetString(), item.text.GetLength() + 1, reinterpret_cast<LPTSTR>(buffer));
    return item.text.GetLength();
}

int ListBox::Find(int after, LPARAM text, bool isExact) const {
    const auto matches = [&](const ListBoxRow& item) {
        if (!HasStrings()) {
            // Without strings the value itself is compared, and it makes no difference whether an
            // exact match is wanted.
            return item.data == static_cast<ULONG_PTR>(text);
        }
        const std::u16string_view wanted(reinterpret_cast<LPCTSTR>(text));
        const std::u16string_view present = item.text.View();
        return isExact ? CompareWithoutCase(present, wanted) == 0 : BeginsAsSought(present, wanted);
    };
    // The search begins behind the given row, wraps round and looks at that row last: with five
    // rows and after = 3 the order is 4, 0, 1, 2, 3. An index that is not valid, such as -1,
    // starts at row 0. In an empty list the loop does not run, so nothing is divided by 0.
    const int start = IsValid(after) ? after + 1 : 0;
    for (int step = 0; step < Count(); ++step) {
        const int index = (start + step) % Count();
        if (matches(rows_[index])) {
            return index;
        }
    }
    return LB_ERR;
}

// ---- heights ----

int ListBox::MeasureItem(int index) {
    MEASUREITEMSTRUCT question{};
    const Identity self = Self();
    question.CtlType = self.type;
    question.CtlID = self.id;
    question.itemID = static_cast<UINT>(index);
    // The present height is what remains if the parent does not answer. Anything below 1 is raised
    // to 1, so no row is without height.
    question.itemHeight = static_cast<UINT>(itemHeight_);
    question.itemData = IsValid(index) ? rows_[index].data : 0;
    ::SendMessage(Parent(), WM_MEASUREITEM, question.CtlID, reinterpret_cast<LPARAM>(&question));
    return std::max(1, static_cast<int>(question.itemHeight));
}

void ListBox::SetHeights(int index, int height) {
    height = std::max(1, height);
    // Only rows of variable height can differ. In other lists the index is ignored, and a list of
    // variable height that gets an invalid one, like the -1 from OnFont, changes all rows and the
    // height for new ones.
    if (HasStyle(LBS_OWNERDRAWVARIABLE) && IsValid(index)) {
        rows_[index].height = height;
    } else {
        itemHeight_ = height;
        for (int row = 0; row < Count(); ++row) {
            rows_[row].height = height;
        }
    }
    FitHeight();
    UpdateScrollBars();
    Invalidate();
}

void ListBox::OnFont() {
    // At creation itemHeight_ is still 1, so an owner-drawn list gets the font's height too, and
    // keeps what it has from then on. A line height of 16 with Scale(4) = 4 makes rows of 20.
    if (IsOwnerDrawn() && itemHeight_ > 1) {
        return;  // the parent has said how high
    }
    SetHeights(-1, LineHeight() + Scale(4));
}

}  // namespace controls
