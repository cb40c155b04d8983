/*
 * Runs a strip of tabs above a page: it keeps the items, places them in rows or in one scrolling
 * row, and paints them. A message falls from Handle through HandleInput, HandleItems and
 * HandlePlaces to Default until one takes it. Changes of items, size or font only mark the layout
 * stale through Relayout; Layout measures again when a place is next needed. Choose is the user's
 * path, with notifications and a veto, while Select changes the selection without them. Item rects
 * are stored unscrolled and without their row's offset, so real places come from RectOf.
 */
#include "platform/controls/simple/Tab.h"

#include <algorithm>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/base/text/Ampersands.h"
#include "platform/controls/common/Face.h"
#include "platform/windows/input/KeyInput.h"

namespace controls {

namespace {

constexpr int kPadding = 8;     // beside a tab's text
constexpr int kGap = 4;         // between image and text
constexpr int kPageMargin = 3;  // between the frame and the page

// The font must already be selected into the context. DT_CALCRECT draws nothing and widens the
// empty rect, whose left stays 0, so its right edge is the width. Ampersands that mark a letter
// add no width, as DT_NOPREFIX is absent.
int TextWidth(HDC context, const CString& text) {
    RECT rect{};
    ::DrawText(context, text, text.GetLength(), &rect, DT_SINGLELINE | DT_CALCRECT);
    return rect.right;
}

}  // namespace

LRESULT Tab::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == kFollowTabLetter) {
        return FollowLetter(static_cast<WCHAR>(wParam));
    }
    switch (message) {
        // Paint fills the whole client area, and clipping keeps that fill off the siblings on top.
        case WM_CREATE:
            // The pages stand beside the control, above it.
            ::SetWindowLong(Window(), GWL_STYLE, static_cast<LONG>(Style() | WS_CLIPSIBLINGS));
            return 0;
        case WM_SIZE:
        case WM_SETFONT:
        case WM_STYLECHANGED:
            Relayout();
            return 0;
        case WM_ENABLE:
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
            Invalidate();
            return 0;
        case WM_GETDLGCODE:
            return DLGC_WANTARROWS | DLGC_WANTCHARS;
        default:
            return HandleInput(message, wParam, lParam);
    }
}

LRESULT Tab::HandleInput(UINT message, WPARAM wParam, LPARAM lParam) {
    const CPoint point(lParam);
    switch (message) {
        case WM_NCHITTEST:
            // This message carries screen coordinates, the mouse buttons and moves client ones,
            // hence the conversion in IsOnTabs. Off the tabs the mouse goes through to what lies
            // below.
            return IsOnTabs(point) ? HTCLIENT : HTTRANSPARENT;
        case WM_KEYDOWN:
            OnKeyDown(wParam, lParam);
            return 0;
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            OnLeftButton(point, message == WM_LBUTTONDBLCLK);
            return 0;
        case WM_LBUTTONUP:
            // A click is settled at release: press_ noted the item under the press in OnLeftButton
            // and is now given the one under the release.
            if (press_.Release(PlaceAt(point).item)) {
                Notify(NM_CLICK, nullptr);
            }
            return 0;
        case WM_RBUTTONUP:
            Notify(NM_RCLICK, nullptr);
            return 0;
        case WM_MOUSEMOVE:
            OnMouseMove(point);
            return 0;
        case WM_MOUSELEAVE:
            hot_ = {};
            Invalidate();
            return 0;
        case WM_MOUSEWHEEL:
            if (!HasArrows()) {
                return Default(message, wParam, lParam);
            }
            ScrollTo(firstShown_ + wheel_.Turn(wParam, 1));
            return 0;
        default:
            return HandleItems(message, wParam, lParam);
    }
}

LRESULT Tab::HandleItems(UINT message, WPARAM wParam, LPARAM lParam) {
    const auto index = static_cast<int>(wParam);
    switch (message) {
        case TCM_GETIMAGELIST:
            return reinterpret_cast<LRESULT>(images_);
        case TCM_SETIMAGELIST:
            return reinterpret_cast<LRESULT>(SetImages(reinterpret_cast<HIMAGELIST>(lParam)));
        case TCM_GETITEMCOUNT:
            return Count();
        case TCM_INSERTITEM:
            return Insert(index, *reinterpret_cast<const TCITEM*>(lParam));
        case TCM_DELETEITEM:
            return Delete(index);
        case TCM_DELETEALLITEMS:
            DeleteAll();
            return TRUE;
        case TCM_GETITEM:
            return Tell(index, *reinterpret_cast<TCITEM*>(lParam));
        case TCM_SETITEM:
            return Set(index, *reinterpret_cast<const TCITEM*>(lParam));
        // Focus and selection are one here, so both questions have the same answer.
        case TCM_GETCURSEL:
        case TCM_GETCURFOCUS:
            return selected_;
        case TCM_SETCURSEL:
            return SetSelection(index);
        // Goes through Choose and so notifies and can be refused, unlike TCM_SETCURSEL.
        case TCM_SETCURFOCUS:
            Choose(index);
            return 0;
        default:
            return HandlePlaces(message, wParam, lParam);
    }
}

LRESULT Tab::HandlePlaces(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case TCM_GETITEMRECT:
            return TellRect(static_cast<int>(wParam), *reinterpret_cast<RECT*>(lParam));
        case TCM_HITTEST:
            return HitTest(*reinterpret_cast<TCHITTESTINFO*>(lParam));
        case TCM_GETROWCOUNT:
            // rows_ may be stale until the layout is brought up to date.
            Layout();
            return rows_;
        case TCM_ADJUSTRECT:
            AdjustRect(*reinterpret_cast<RECT*>(lParam), wParam != 0);
            return 0;
        default:
            return Default(message, wParam, lParam);
    }
}

bool Tab::IsOnTabs(POINT screen) {
    ::ScreenToClient(Window(), &screen);
    return PlaceAt(screen).part != Part::None;
}

bool Tab::TellRect(int index, RECT& rect) {
    if (!At(index)) {
        return false;
    }
    rect = RectOf(index);
    return true;
}

// Converts between the whole control's rect and the page's inside it; isPage says that a page rect
// came in and the outer one is wanted. With a margin of 3 and one row of 25, the outer rect 0, 0,
// 200, 150 becomes 3, 28, 197, 147, and the other direction leads back exactly.
void Tab::AdjustRect(RECT& rect, bool isPage) {
    Layout();
    const int direction = isPage ? -1 : 1;
    ::InflateRect(&rect, -direction * Scale(kPageMargin), -direction * Scale(kPageMargin));
    rect.top += direction * rows_ * RowHeight();
}

// ---- items ----

HIMAGELIST Tab::SetImages(HIMAGELIST images) {
    const HIMAGELIST former = std::exchange(images_, images);
    Relayout();
    return former;
}

bool Tab::Set(int index, const TCITEM& from) {
    if (!At(index)) {
        return false;
    }
    Change(items_[static_cast<std::size_t>(index)], from);
    Relayout();
    return true;
}

void Tab::DeleteAll() {
    items_.clear();
    selected_ = -1;
    Relayout();
}

// An index past the end changes nothing and gives -1, while a negative one clears the selection.
// As the former selection is the usual result, -1 can also mean that no tab was selected.
int Tab::SetSelection(int index) {
    if (index >= Count()) {
        return -1;
    }
    const int former = selected_;
    Select(std::max(index, -1));
    return former;
}

const Tab::Item* Tab::At(int index) const {
    return index >= 0 && index < Count() ? &items_[static_cast<std::size_t>(index)] : nullptr;
}

// An index out of range is moved to the nearest end, so inserting does not fail on it. If nothing
// is selected, tab 0 becomes so, wherever the new one lands. Otherwise the same tab stays
// selected: with 1 selected, an insertion at 1 moves the selection to 2.
int Tab::Insert(int index, const TCITEM& from) {
    const int place = std::clamp(index, 0, Count());
    Item item;
    Change(item, from);
    items_.insert(items_.begin() + place, std::move(item));
    if (selected_ < 0) {
        selected_ = 0;
    } else if (place <= selected_) {
        ++selected_;
    }
    Relayout();
    return place;
}

// Deleting the selected tab leaves none selected, without a notification; choosing another is up
// to the program. Deleting one before it moves the index down, so that it still means the same
// tab.
bool Tab::Delete(int index) {
    if (!At(index)) {
        return false;
    }
    items_.erase(items_.begin() + index);
    if (index == selected_) {
        selected_ = -1;
    } else if (index < selected_) {
        --selected_;
    }
    Relayout();
    return true;
}

// Only fields named in the mask change, so TCM_SETITEM can replace one and keep the others. Insert
// uses it on a fresh item.
void Tab::Change(Item& item, const TCITEM& from) {
    if ((from.mask & TCIF_TEXT) && from.pszText) {
        item.text = from.pszText;
    }
    if (from.mask & TCIF_IMAGE) {
        item.image = from.iImage;
    }
    if (from.mask & TCIF_PARAM) {
        item.data = from.lParam;
    }
}

bool Tab::Tell(int index, TCITEM& to) const {
    const Item* const item = At(index);
    if (!item) {
        return false;
    }
    if ((to.mask & TCIF_TEXT) && to.pszText && to.cchTextMax > 0) {
        // cchTextMax counts the closing zero: a buffer of 4 receives "Gen" of "General" and the
        // zero.
        const int length = std::min(item->text.GetLength(), to.cchTextMax - 1);
        std::copy_n(item->text.GetString(), length, to.pszText);
        to.pszText[length] = 0;
    }
    if (to.mask & TCIF_IMAGE) {
        to.iImage = item->image;
    }
    if (to.mask & TCIF_PARAM) {
        to.lParam = item->data;
    }
    return true;
}

// ---- choosing ----

void Tab::Choose(int index) {
    if (!At(index) || index == selected_ || Notify(TCN_SELCHANGING, nullptr)) {
        return;
    }
    // The program may have deleted tabs while it handled the notification, so the index is limited
    // again; with none left it becomes -1.
    Select(std::min(index, Count() - 1));
    Notify(TCN_SELCHANGE, nullptr);
}

// Starts behind the selected tab and goes round, so repeated presses walk through tabs that share
// a letter. With tab 2 of three selected it tries 0, 1 and 2. A match on the selected tab itself
// still counts as found, though Choose then does nothing. Without tabs the loop does not run, and
// nothing is divided by zero.
bool Tab::FollowLetter(WCHAR letter) {
    for (int step = 1; step <= Count(); ++step) {
        const int index = (selected_ + step) % Count();
        if (MnemonicOf(At(index)->text) == letter) {
            Choose(index);
            return true;
        }
    }
    return false;
}

// Selects without TCN notifications, but tells accessibility clients. The index must be set first,
// since ShowSelected scrolls to selected_.
void Tab::Select(int index) {
    selected_ = index;
    ShowSelected();
    Invalidate();
    Announce(EVENT_OBJECT_SELECTION, index);
    if (HasFocus()) {
        Announce(EVENT_OBJECT_FOCUS, index);
    }
}

// Any item but kSelf must be a valid index, as both the name and the place are taken from it.
AccessibleItem Tab::DescribeItem(int item) {
    if (item == kSelf) {
        return {};
    }
    const bool isSelected = item == selected_;
    return {.role = ROLE_SYSTEM_PAGETAB,
            .state = STATE_SYSTEM_SELECTABLE | STATE_SYSTEM_FOCUSABLE | (isSelected ? STATE_SYSTEM_SELECTED : 0) |
                     (isSelected && HasFocus() ? STATE_SYSTEM_FOCUSED : 0),
            .name = WithoutMnemonics(At(item)->text),
            .action = u"Switch",
            .place = RectOf(item)};
}

void Tab::OnKeyDown(WPARAM key, LPARAM lParam) {
    NMTCKEYDOWN notice{};
    notice.wVKey = static_cast<WORD>(AsPressed(key));
    notice.flags = static_cast<UINT>(lParam);
    // The program hears of the key before the selection moves, and its answer is not used.
    Notify(notice.hdr, TCN_KEYDOWN);
    switch (key) {
        case VK_LEFT:
        case VK_UP:
            // No check is needed at the ends: Choose turns down -1 and Count(), so the arrow keys
            // stop there and do not wrap.
            Choose(selected_ - 1);
            break;
        case VK_RIGHT:
        case VK_DOWN:
            Choose(selected_ + 1);
            break;
        case VK_HOME:
            Choose(0);
            break;
        case VK_END:
            Choose(Count() - 1);
            break;
        default:
            break;
    }
}

void Tab::OnLeftButton(POINT point, bool isSecond) {
    const Place place = PlaceAt(point);
    // Noted before anything scrolls or changes, so that it is the item that was really pressed.
    press_.Note(Window(), place.item);
    // Arrows are tested before isSecond, so that in quick clicking the second press scrolls as
    // well.
    if (place.part == Part::Back || place.part == Part::Forward) {
        ScrollTo(firstShown_ + (place.part == Part::Back ? -1 : 1));
    } else if (isSecond) {
        // The first press of a double click has done it all, and may have brought another tab under the mouse.
    } else if (place.item == selected_) {
        ::SetFocus(Window());
    } else {
        Choose(place.item);
    }
}

void Tab::OnMouseMove(POINT point) {
    const Place place = PlaceAt(point);
    // Without this test each move of the mouse would repaint the whole strip.
    if (place == hot_) {
        return;
    }
    hot_ = place;
    // A request for WM_MOUSELEAVE is good for one message. That message empties hot_, so the next
    // move onto a tab differs from it and asks again.
    TRACKMOUSEEVENT leave = {sizeof leave, TME_LEAVE, Window(), 0};
    ::TrackMouseEvent(&leave);
    Invalidate();
}

// ---- places ----

void Tab::Relayout() {
    isLaidOut_ = false;
    hot_ = {};
    Invalidate();
}

// With a text of 40, an image of 16 and a scale of 1 this gives 40 + (16 + 4) + 2 * 8 = 76.
// PaintItem and HitTest lay out the same parts and must change along with it.
int Tab::ItemWidth(HDC context, const Item& item) const {
    int imageWidth = 0;
    int imageHeight = 0;
    if (images_ && item.image >= 0) {
        ::ImageList_GetIconSize(images_, &imageWidth, &imageHeight);
        imageWidth += Scale(kGap);
    }
    return TextWidth(context, item.text) + imageWidth + 2 * Scale(kPadding);
}

// The image list counts even if no tab uses it, so that all rows are equally high. A line of 15
// and images of 16 give 16 + 2 * 5 = 26 at a scale of 1.
int Tab::RowHeight() const {
    int imageWidth = 0;
    int imageHeight = 0;
    if (images_) {
        ::ImageList_GetIconSize(images_, &imageWidth, &imageHeight);
    }
    return std::max(LineHeight(), imageHeight) + 2 * Scale(5);
}

void Tab::Layout() {
    if (isLaidOut_) {
        return;
    }
    // Set before the work, not after it: ShowSelected at the end calls ScrollTo, which calls
    // Layout again and would otherwise never return.
    isLaidOut_ = true;
    const int width = Client().right;
    const int height = RowHeight();
    const HDC context = ::GetDC(Window());
    UseFont(context);
    int x = 0;
    int row = 0;
    std::size_t rowStart = 0;
    for (std::size_t index = 0; index < items_.size(); ++index) {
        Item& item = items_[index];
        const int itemWidth = ItemWidth(context, item);
        // Testing x > 0 keeps a tab wider than the control from leaving an empty row before it. At
        // a width of 100, tabs of 40, 40 and 50 break before the third, as 80 + 50 is too much.
        if (HasStyle(TCS_MULTILINE) && x > 0 && x + itemWidth > width) {
            StretchRow(rowStart, index, width);
            rowStart = index;
            x = 0;
            ++row;
        }
        item.row = row;
        item.rect = {x, 0, x + itemWidth, height};
        x += itemWidth;
    }
    // The last row is still open when the loop ends. A single row is not stretched and keeps its
    // natural widths.
    if (row > 0) {
        StretchRow(rowStart, items_.size(), width);
    }
    ::ReleaseDC(Window(), context);
    rows_ = items_.empty() ? 0 : row + 1;

    arrows_.clear();
    if (!HasStyle(TCS_MULTILINE) && x > width) {
        // The arrows are two squares at the right edge. With a width of 200 and a height of 26
        // they are 22 wide and start at 156 and 178, which leaves the tabs 156.
        const int size = height - Scale(4);
        const int top = Scale(1);
        arrows_ = {{width - 2 * size, top, width - size, top + size}, {width - size, top, width, top + size}};
    }
    // A new layout can make the old firstShown_ too large or needless, and this brings it back
    // into range.
    ShowSelected();
}

/// All rows reach from edge to edge, so that no gap opens above a page's frame.
void Tab::StretchRow(std::size_t first, std::size_t end, int width) {
    // Read before the loop moves that edge. In a row of 40 and 40 at a width of 100, the spare 20
    // is shared so that the tabs become 0 to 50 and 50 to 100: one tab's right edge and the next
    // one's left move by the same amount. A lone tab that is too wide shrinks to the width, as the
    // spare is then negative.
    const int used = items_[end - 1].rect.right;
    const int count = static_cast<int>(end - first);
    for (std::size_t index = first; index < end; ++index) {
        const int before = static_cast<int>(index - first);
        items_[index].rect.left += (width - used) * before / count;
        items_[index].rect.right += (width - used) * (before + 1) / count;
    }
}

// Gives the place as painted; the index must be valid. With arrows, all tabs move left by the
// start of the first shown, so those before it have negative coordinates.
RECT Tab::RectOf(int index) {
    Layout();
    const Item& item = *At(index);
    RECT rect = item.rect;
    const Item* const selected = At(selected_);
    const int lowest = selected ? selected->row : 0;
    // Turns the rows round so that the selected tab's row is the lowest and touches the page. With
    // three rows and the selection in row 0, that row becomes (0 - 0 - 1 + 6) % 3 = 2, row 1
    // becomes 0 and row 2 becomes 1. Adding 2 * rows_ keeps the dividend from going negative.
    const int row = rows_ > 0 ? (item.row - lowest - 1 + 2 * rows_) % rows_ : 0;
    ::OffsetRect(&rect, HasArrows() ? -items_[static_cast<std::size_t>(firstShown_)].rect.left : 0,
                 row * (rect.bottom - rect.top));
    return rect;
}

// Starts one pixel above the end of the tabs, so that the selected tab can cover the top line. It
// reads rows_ as it stands, so Layout must have run.
RECT Tab::PageFrame() {
    RECT frame = Client();
    frame.top = rows_ * RowHeight() - 1;
    return frame;
}

void Tab::ScrollTo(int first) {
    Layout();
    if (!HasArrows()) {
        return;
    }
    // No further than until the last tab is to be seen.
    const int room = arrows_.front().left;
    // Finds the smallest first tab from which the last one fits. For five tabs of 60 and a room of
    // 156, 300 - 120 is still too much but 300 - 180 fits, so last is 3. A last tab wider than the
    // room ends the search at itself.
    int last = 0;
    while (last < Count() - 1 && items_.back().rect.right - items_[static_cast<std::size_t>(last)].rect.left > room) {
        ++last;
    }
    firstShown_ = std::clamp(first, 0, last);
    Invalidate();
}

// Moves no further than needed. A selected tab left of the view becomes the first; one to the
// right pulls the start along until its right edge fits. With five tabs of 60 and a room of 156,
// selecting tab 3 from a start of 0 stops at 2, as 240 - 120 fits. A tab wider than the room is
// shown from its left edge.
void Tab::ShowSelected() {
    if (!HasArrows()) {
        firstShown_ = 0;
        return;
    }
    const Item* const selected = At(selected_);
    int first = std::min(firstShown_, Count() - 1);
    if (selected) {
        first = std::min(first, selected_);
        while (first < selected_ &&
               selected->rect.right - items_[static_cast<std::size_t>(first)].rect.left > arrows_.front().left) {
            ++first;
        }
    }
    ScrollTo(first);
}

Tab::Place Tab::PlaceAt(POINT point) {
    Layout();
    // Tabs continue underneath the arrows, so the arrows are asked first, and the strip around
    // them belongs to no tab.
    if (HasArrows()) {
        if (::PtInRect(&arrows_[0], point)) {
            return {Part::Back, -1};
        }
        if (::PtInRect(&arrows_[1], point)) {
            return {Part::Forward, -1};
        }
        if (point.x >= arrows_[0].left) {
            return {};
        }
    }
    for (int index = 0; index < Count(); ++index) {
        const RECT rect = RectOf(index);
        if (::PtInRect(&rect, point)) {
            return {Part::Item, index};
        }
    }
    return {};
}

int Tab::HitTest(TCHITTESTINFO& place) {
    const int index = PlaceAt(place.pt).item;
    place.flags = TCHT_NOWHERE;
    if (index >= 0) {
        int imageWidth = 0;
        int imageHeight = 0;
        if (images_ && At(index)->image >= 0) {
            ::ImageList_GetIconSize(images_, &imageWidth, &imageHeight);
        }
        // The padding before the image counts as the image, the gap behind it as the label. With a
        // tab at 0, a padding of 8 and an image of 16, x up to 23 is on the icon.
        const int textStart = RectOf(index).left + Scale(kPadding) + imageWidth;
        place.flags = imageWidth > 0 && place.pt.x < textStart ? TCHT_ONITEMICON : TCHT_ONITEMLABEL;
    }
    return index;
}

// ---- painting ----

void Tab::Paint(HDC context) {
    Layout();
    const RECT client = Client();
    ::FillRect(context, &client, ::GetSysColorBrush(COLOR_BTNFACE));
    if (items_.empty()) {
        return;
    }
    const HGDIOBJ formerFont = ::GetCurrentObject(context, OBJ_FONT);
    UseFont(context);
    ::SetBkMode(context, TRANSPARENT);
    const HBRUSH line = ::CreateSolidBrush(Mix(::GetSysColor(COLOR_BTNSHADOW), ::GetSysColor(COLOR_BTNFACE), 30));
    const RECT page = PageFrame();
    ::FrameRect(context, &page, line);
    ::DeleteObject(line);

    // The clip keeps tabs that are cut off from painting into the arrows. It must be lifted again
    // before the arrows are drawn, as they lie outside it.
    const int saved = ::SaveDC(context);
    if (HasArrows()) {
        ::IntersectClipRect(context, 0, 0, arrows_[0].left, client.bottom);
    }
    for (int index = 0; index < Count(); ++index) {
        if (index != selected_) {
            PaintItem(context, index);
        }
    }
    // Last: it covers the line between itself and its page.
    if (At(selected_)) {
        PaintItem(context, selected_);
    }
    ::RestoreDC(context, saved);
    if (HasArrows()) {
        PaintArrow(context, Part::Back);
        PaintArrow(context, Part::Forward);
    }
    ::SelectObject(context, formerFont);
}

void Tab::PaintItem(HDC context, int index) {
    const Item& item = *At(index);
    const bool isSelected = index == selected_;
    const COLORREF ground = ::GetSysColor(COLOR_BTNFACE);
    const COLORREF shadow = ::GetSysColor(COLOR_BTNSHADOW);
    const COLORREF accent = ::GetSysColor(COLOR_HIGHLIGHT);
    RECT rect = RectOf(index);
    if (!isSelected) {
        // The others are lower than the selected tab, which so stands out. An upper row is drawn
        // longer by the same step, closing the gap that this opens above the row below it.
        rect.top += Scale(2);
        // Upper rows stand on the one below, the lowest on the frame of the page.
        rect.bottom += rect.bottom < PageFrame().top ? Scale(2) : -1;
    }
    const bool isHot = hot_ == Place{Part::Item, index} && IsEnabled();

    // One line of frame left, above and right; neighbours share theirs.
    const HBRUSH line = ::CreateSolidBrush(Mix(shadow, ground, 30));
    // Reaches one pixel into the left neighbour, onto its right line: beside a tab from 0 to 50,
    // this one starts at 49. The first tab has no neighbour and stays at 0, or its line would be
    // cut off.
    const RECT frame = {std::max<int>(0, rect.left - 1), rect.top, rect.right, rect.bottom};
    ::FillRect(context, &frame, line);
    ::DeleteObject(line);
    const HBRUSH fill = ::CreateSolidBrush(isSelected ? ground
                                           : isHot    ? Mix(ground, accent, 12)
                                                      : Mix(ground, shadow, 12));
    // No line is left at the bottom, so the selected tab runs into its page.
    const RECT inside = {frame.left + 1, frame.top + 1, frame.right - 1, frame.bottom};
    ::FillRect(context, &inside, fill);
    ::DeleteObject(fill);
    if (isSelected) {
        const RECT mark = {frame.left, frame.top, frame.right, frame.top + Scale(2)};
        const HBRUSH brush = ::CreateSolidBrush(IsEnabled() ? accent : shadow);
        ::FillRect(context, &mark, brush);
        ::DeleteObject(brush);
    }

    RECT text = {rect.left + Scale(kPadding), rect.top + Scale(1), rect.right, rect.bottom};
    if (images_ && item.image >= 0) {
        int imageWidth = 0;
        int imageHeight = 0;
        ::ImageList_GetIconSize(images_, &imageWidth, &imageHeight);
        ::ImageList_Draw(images_, item.image, context, text.left, (text.top + text.bottom - imageHeight) / 2,
                         ILD_TRANSPARENT);
        text.left += imageWidth + Scale(kGap);
    }
    if (HasArrows()) {
        // A tab that is partly under the arrows has its text shortened before them, so the dots
        // remain visible.
        text.right = std::min<int>(text.right, arrows_[0].left - Scale(2));
    }
    // Measured from the left edge after the image has taken its share, so the order of these steps
    // matters.
    const auto fits = [&](const CString& part) { return text.left + TextWidth(context, part) <= text.right; };
    const CString first = AsLabel(WithoutMnemonics(item.text).Left(1));
    // Without room for dots the first letter stands for the whole.
    const CString& shown = fits(item.text) || fits(first + u"...") ? item.text : first;
    // If not even one letter has room, no text is drawn at all.
    if (fits(first)) {
        ::SetTextColor(context, TextColor({.isEnabled = IsEnabled()}));
        ::DrawText(context, shown, shown.GetLength(), &text, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS);
    }
    if (isSelected && HasFocus()) {
        RECT focus = inside;
        ::InflateRect(&focus, -Scale(2), -Scale(2));
        // Leaves room for the coloured mark along the top edge.
        focus.top += Scale(2);
        DrawFocusMark(context, focus);
    }
}

// An arrow looks the same when there is nothing more to scroll to; ScrollTo then simply holds the
// limit.
void Tab::PaintArrow(HDC context, Part part) {
    const bool isBack = part == Part::Back;
    const RECT& rect = arrows_[isBack ? 0 : 1];
    const FaceState state = {.isEnabled = IsEnabled(), .isHot = hot_.part == part};
    DrawButtonFace(context, rect, state);
    DrawArrow(context, rect, isBack ? ArrowDirection::Left : ArrowDirection::Right, TextColor(state));
}

}  // namespace controls
