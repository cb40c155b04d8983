// Where the items of a tree view stand, and how they look.

#include <algorithm>
#include <cstring>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/controls/common/Face.h"
#include "platform/controls/views/OutsideFlags.h"
#include "platform/controls/views/TreeView.h"

namespace controls {

namespace {

constexpr int kLabelMargin = 3;  // beside the text, inside its ground
constexpr int kGap = 3;          // behind pictures and check boxes
constexpr int kCheckSize = 13;
constexpr int kButtonSize = 13;

int WidthOf(HIMAGELIST images) {
    int width = 0;
    int height = 0;
    ::ImageList_GetIconSize(images, &width, &height);
    return width;
}

RECT Middle(const RECT& rect, int size) {
    const int left = rect.left + (rect.right - rect.left - size) / 2;
    const int top = rect.top + (rect.bottom - rect.top - size) / 2;
    return {left, top, left + size, top + size};
}

void Fill(HDC context, const RECT& rect, COLORREF color) {
    const HBRUSH brush = ::CreateSolidBrush(color);
    ::FillRect(context, &rect, brush);
    ::DeleteObject(brush);
}

}  // namespace

// ---- measures ----

void TreeView::MeasureFonts() {
    // The normal font has to be current first: the row height is read from it, and the bold font
    // is made from its description below.
    UseFont(measuring_);
    TEXTMETRIC metrics{};
    ::GetTextMetrics(measuring_, &metrics);
    int imageHeight = 0;
    int imageWidth = 0;
    if (images_) {
        ::ImageList_GetIconSize(images_, &imageWidth, &imageHeight);
    }
    const int wanted = std::max<int>(metrics.tmHeight + Scale(4), imageHeight + Scale(2));
    rowHeight_ = fixedRowHeight_ > 0 ? fixedRowHeight_ : std::max(wanted, Scale(18));

    LOGFONT description{};
    ::GetObject(::GetCurrentObject(measuring_, OBJ_FONT), sizeof description, &description);
    description.lfWeight = FW_BOLD;
    ::DeleteObject(std::exchange(bold_, ::CreateFontIndirect(&description)));
}

void TreeView::MeasureAll() {
    // Breadth first, with the list growing while it is walked, hence the index: push_back would
    // invalidate iterators. Children are followed whether or not their parent is expanded, and
    // kRoot is only the start.
    std::vector<Index> items = {kRoot};
    for (std::size_t done = 0; done < items.size(); ++done) {
        for (Index child = items_[items[done]].firstChild; child != kNone; child = items_[child].next) {
            items.push_back(child);
            Measure(child);
        }
    }
    OnRowsChanged();
}

void TreeView::Measure(Index index) {
    Item& item = items_[index];
    SIZE size{};
    if (item.state & TVIS_BOLD) {
        ::SelectObject(measuring_, bold_);
    } else {
        UseFont(measuring_);
    }
    ::GetTextExtentPoint32(measuring_, item.text, item.text.GetLength(), &size);
    // textWidth must be set before PlacesOf runs, which builds the label from it. Adding left_
    // undoes the scrolling that PlacesOf takes off, so the stored width is the same wherever the
    // view stands.
    item.textWidth = size.cx;
    items_.SetWidth(index, PlacesOf(index).label.right + left_);
}

// Lays out one row from left to right in client coordinates, for measuring, hit tests and painting
// alike, so that these agree. With Scale leaving numbers as they are, indent_ 19, TVS_LINESATROOT,
// no state image and left_ 0, an item of level 1 has 2 columns: the button takes 19 to 38,
// pictures 16 wide take 38 to 54, and a text 50 wide gets a label from 56 to 112.
TreeView::Places TreeView::PlacesOf(Index index) const {
    const Item& item = items_[index];
    const int top = (items_.Rows().RowOf(index) - top_) * rowHeight_;
    const int columns = item.level + (HasStyle(TVS_LINESATROOT) ? 1 : 0);
    int x = std::max(columns * indent_, Scale(2)) - left_;
    // Cuts the next part off at x and moves x behind it, so the order of the calls is the order on
    // the screen. A width of 0 gives an empty part, left equal to right.
    const auto take = [&](int width) {
        const int left = std::exchange(x, x + width);
        return RECT{left, top, x, top + rowHeight_};
    };
    Places places;
    places.row = {0, top, Client().right, top + rowHeight_};
    places.button = {columns > 0 ? x - indent_ : x, top, x, top + rowHeight_};
    const int stateWidth = StateImage(item) == 0      ? 0
                           : stateImages_             ? WidthOf(stateImages_)
                           : HasStyle(TVS_CHECKBOXES) ? Scale(kCheckSize)
                                                      : 0;
    places.state = take(stateWidth);
    x += stateWidth > 0 ? Scale(kGap) : 0;
    places.image = take(images_ ? WidthOf(images_) : 0);
    x += images_ ? Scale(kGap) - 1 : 0;
    places.label = take(item.textWidth + 2 * Scale(kLabelMargin));
    return places;
}

bool TreeView::GetItemRect(RECT& rect, bool onlyText) const {
    HTREEITEM handle = nullptr;
    // On entry the first bytes of rect hold the item's handle, as with TVM_GETITEMRECT, so it has
    // to be read before rect is overwritten.
    std::memcpy(&handle, &rect, sizeof handle);
    const Index index = items_.Find(handle);
    // An item without a row fails and leaves rect as it came. One that is merely scrolled out of
    // sight succeeds, with coordinates outside the client area.
    if (index == kNone || !items_.Rows().Contains(index)) {
        return false;
    }
    const Places places = PlacesOf(index);
    rect = onlyText ? places.label : places.row;
    return true;
}

TreeView::Hit TreeView::HitTest(POINT point) const {
    constexpr OutsideFlags kOutside = {TVHT_TOLEFT, TVHT_TORIGHT, TVHT_ABOVE, TVHT_BELOW};
    if (const UINT outside = kOutside.Of(point, Client())) {
        return {kNone, outside};
    }
    const Index index = items_.Rows().At(top_ + point.y / rowHeight_);
    if (index == kNone) {
        return {};
    }
    const Places places = PlacesOf(index);
    // The tests go from right to left, so each needs only the left edge of its part, and a gap
    // belongs to the part before it. With pictures from 38 to 54 and a label from 56, x 55 counts
    // as the icon.
    if (point.x >= places.label.right) {
        return {index, TVHT_ONITEMRIGHT};
    }
    if (point.x >= places.label.left) {
        return {index, TVHT_ONITEMLABEL};
    }
    if (point.x >= places.image.left && images_) {
        return {index, TVHT_ONITEMICON};
    }
    if (point.x >= places.state.left && places.state.right > places.state.left) {
        return {index, TVHT_ONITEMSTATEICON};
    }
    const bool isOnButton = HasStyle(TVS_HASBUTTONS) && items_[index].HasButton() && ::PtInRect(&places.button, point);
    return {index, isOnButton ? TVHT_ONITEMBUTTON : TVHT_ONITEMINDENT};
}

// ---- scrolling ----

void TreeView::OnRowsChanged() {
    // ScrollTo calls back here only when it has moved the view, and the position it has set then
    // passes its range test unchanged, so the mutual calls end. It comes first because, when 100
    // rows shrink to 20 with 10 on a page, a top_ of 90 must become 10 before the scroll bars show
    // it.
    ScrollTo(top_, left_);
    ShowScrollState(Window(), SB_VERT, items_.Rows().Count(), PageRows(), top_, false);
    ShowScrollState(Window(), SB_HORZ, items_.Rows().Widest(), Client().right, left_, false);
    Invalidate();
}

void TreeView::ScrollTo(int top, int left) {
    // The inner max covers content smaller than the view: 5 rows on a page of 10 would give an
    // upper limit of -5, and std::clamp is undefined when that lies below the lower one.
    const int newTop = std::clamp(top, 0, std::max(0, items_.Rows().Count() - PageRows()));
    const int newLeft = std::clamp(left, 0, std::max(0, items_.Rows().Widest() - static_cast<int>(Client().right)));
    if (newTop == top_ && newLeft == left_) {
        return;
    }
    top_ = newTop;
    left_ = newLeft;
    OnRowsChanged();
}

void TreeView::Show(Index index) {
    if (index == kNone) {
        return;
    }
    const HTREEITEM handle = items_.HandleOf(index);
    while (!items_.Rows().Contains(index)) {
        // From the outside in, as a user would.
        Index hidden = items_[index].parent;
        while (!items_.Rows().Contains(hidden)) {
            hidden = items_[hidden].parent;
        }
        // Gives up when the expansion is refused, or when the handle no longer leads to the same
        // index afterwards, since index could then name another item.
        if (!Expand(hidden, TVE_EXPAND, false) || items_.Find(handle) != index) {
            return;
        }
    }
    const int row = items_.Rows().RowOf(index);
    const Places places = PlacesOf(index);
    const int width = Client().right;
    // The start of the label is what matters; sideways as little as possible, so that the levels above stay in sight.
    const int enough = std::min(places.label.right, places.label.left + width / 3);
    const int start = std::min(places.button.left, places.label.left);
    // A start left of the view is brought to its edge; otherwise the view moves right just far
    // enough. In a view 300 wide with left_ 0, a label from 280 to 400 gives enough 380 and left
    // 80, so the label then starts at 200.
    const int left = left_ + (start < 0 ? start : std::max(0, enough - width));
    // The clamp gives the smallest vertical move: with 10 rows on a page, row 25 turns a top_ of 0
    // into 16, and row 3 turns 8 into 3. PageRows() must be at least 1 for the limits to be in
    // order.
    ScrollTo(std::clamp(top_, row - PageRows() + 1, row), left);
}

void TreeView::InvalidateItem(Index index) {
    const int row = index == kNone ? -1 : items_.Rows().RowOf(index);
    if (row >= top_ && row <= top_ + PageRows()) {
        Invalidate({0, (row - top_) * rowHeight_, Client().right, (row - top_ + 1) * rowHeight_});
    }
}

// ---- painting ----

COLORREF TreeView::Ground() const {
    return ground_ == CLR_NONE ? ::GetSysColor(IsEnabled() ? COLOR_WINDOW : COLOR_BTNFACE) : ground_;
}

COLORREF TreeView::LineColor() const {
    return line_ == CLR_DEFAULT ? Mix(Ground(), ::GetSysColor(COLOR_BTNSHADOW), 60) : line_;
}

void TreeView::Paint(HDC context) {
    const RECT client = Client();
    NMTVCUSTOMDRAW notice{};
    notice.nmcd.dwDrawStage = CDDS_PREPAINT;
    notice.nmcd.hdc = context;
    notice.nmcd.rc = client;
    const LRESULT wishes = Notify(notice.nmcd.hdr, NM_CUSTOMDRAW);
    if (wishes & CDRF_SKIPDEFAULT) {
        return;
    }
    Fill(context, client, Ground());
    // PaintItem selects fonts and sets text colours without putting the old ones back; restoring
    // the saved state undoes that for all rows at once.
    const int saved = ::SaveDC(context);
    ::SetBkMode(context, TRANSPARENT);
    RECT clip{};
    ::GetClipBox(context, &clip);
    // Only rows that the clip box touches are painted. With rows 20 high and a clip from 30 to 65,
    // first is top_ + 1 and last, rounded up, is top_ + 4, so three rows are drawn.
    const int first = top_ + std::max<int>(0, clip.top) / rowHeight_;
    const int last = top_ + (std::min(clip.bottom, client.bottom) + rowHeight_ - 1) / rowHeight_;
    for (int row = first; row < last; ++row) {
        const Index index = items_.Rows().At(row);
        if (index == kNone) {
            break;
        }
        PaintItem(context, index, wishes);
    }
    ::RestoreDC(context, saved);
    if (wishes & CDRF_NOTIFYPOSTPAINT) {
        notice.nmcd.dwDrawStage = CDDS_POSTPAINT;
        Notify(notice.nmcd.hdr, NM_CUSTOMDRAW);
    }
}

void TreeView::PaintItem(HDC context, Index index, LRESULT wishes) {
    const Item& item = items_[index];
    const Places places = PlacesOf(index);
    const bool isDropTarget = index == dropTarget_;
    const bool isChosen = index == (pressed_ == kNone ? selected_ : pressed_);
    const bool isActive = HasFocus() || isDropTarget;
    const RowState state = {.isSelected = isDropTarget || (isChosen && (isActive || HasStyle(TVS_SHOWSELALWAYS))),
                            .isHot = index == hot_,
                            .isActive = isActive,
                            .isEnabled = IsEnabled()};
    const COLORREF plainText = text_ == CLR_NONE ? ::GetSysColor(COLOR_WINDOWTEXT) : text_;
    RowColors colors = ColorsOfRow(state, {Ground(), plainText});
    ::SelectObject(context, item.state & TVIS_BOLD ? bold_ : Font() ? Font() : ::GetStockObject(SYSTEM_FONT));

    NMTVCUSTOMDRAW notice{};
    LRESULT itemWishes = CDRF_DODEFAULT;
    // The font is already selected by now, so one that the receiver selects into the context
    // instead stays for the text, though the label keeps its measured width.
    if (wishes & CDRF_NOTIFYITEMDRAW) {
        notice.nmcd = {{},
                       CDDS_ITEMPREPAINT,
                       context,
                       places.row,
                       reinterpret_cast<DWORD_PTR>(items_.HandleOf(index)),
                       (state.isSelected ? CDIS_SELECTED : 0) | (isChosen && HasFocus() ? CDIS_FOCUS : 0),
                       item.data};
        notice.clrText = colors.text;
        notice.clrTextBk = colors.ground;
        notice.iLevel = item.level;
        itemWishes = Notify(notice.nmcd.hdr, NM_CUSTOMDRAW);
        colors = {notice.clrTextBk, notice.clrText};
    }
    if (!(itemWishes & CDRF_SKIPDEFAULT)) {
        if (HasStyle(TVS_FULLROWSELECT)) {
            Fill(context, places.row, colors.ground);
        }
        if (HasStyle(TVS_HASLINES)) {
            PaintLines(context, index, places);
        }
        if (HasStyle(TVS_HASBUTTONS) && item.HasButton() && places.button.right > places.button.left) {
            PaintButton(context, places.button, item.IsExpanded(),
                        HasStyle(TVS_FULLROWSELECT) ? colors.ground : Ground());
        }
        if (places.state.right > places.state.left) {
            const int image = StateImage(item);
            if (stateImages_) {
                ::ImageList_Draw(stateImages_, image, context, places.state.left, places.state.top, ILD_TRANSPARENT);
            } else {
                // State image 0 means no box, so the numbers of boxes start at 1, while
                // DrawCheckMark gets them counted from 0.
                DrawCheckMark(context, Middle(places.state, Scale(kCheckSize)), image - 1, {.isEnabled = IsEnabled()});
            }
        }
        if (images_) {
            int width = 0;
            int height = 0;
            ::ImageList_GetIconSize(images_, &width, &height);
            const UINT cut = item.state & TVIS_CUT ? ILD_BLEND50 : 0;
            ::ImageList_Draw(images_, ImageOf(index), context, places.image.left,
                             places.image.top + (rowHeight_ - height) / 2, ILD_TRANSPARENT | cut);
        }
        if (colors.ground != Ground()) {
            Fill(context, places.label, colors.ground);
        }
        ::SetTextColor(context, colors.text);
        RECT label = places.label;
        label.left += Scale(kLabelMargin);
        ::DrawText(context, item.text, item.text.GetLength(), &label,
                   DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_NOCLIP);
    }
    // Stands outside the block above, so a receiver that skipped the default drawing can still
    // have its final stage.
    if (itemWishes & CDRF_NOTIFYPOSTPAINT) {
        notice.nmcd.dwDrawStage = CDDS_ITEMPOSTPAINT;
        Notify(notice.nmcd.hdr, NM_CUSTOMDRAW);
    }
}

void TreeView::PaintLines(HDC context, Index index, const Places& places) {
    const HBRUSH brush = ::CreateSolidBrush(LineColor());
    const int thickness = std::max(1, Scale(1));
    const int middle = (places.row.top + places.row.bottom) / 2;
    int x = places.button.left + indent_ / 2;
    const auto down = [&](int top, int bottom) {
        const RECT line = {x, top, x + thickness, bottom};
        ::FillRect(context, &line, brush);
    };
    const bool rootHasLines = HasStyle(TVS_LINESATROOT);
    const Item* item = &items_[index];
    if (item->level > 0 || rootHasLines) {
        if (!HasStyle(TVS_HASBUTTONS) || !item->HasButton()) {
            const RECT across = {x, middle, places.state.left - Scale(1), middle + thickness};
            ::FillRect(context, &across, brush);
        }
        // The first item of level 0 has nothing above to join, and a last sibling ends at the
        // middle, which makes the corner.
        const bool hasAbove = item->level > 0 || item->previous != kNone;
        down(hasAbove ? places.row.top : middle, item->next != kNone ? places.row.bottom : middle);
    }
    // Goes up the ancestors, one column to the left each time, and draws through the whole row
    // where an ancestor has a later sibling to reach. With indent_ 19, TVS_LINESATROOT and no
    // scrolling, an item of level 2 has its own line at 47, its parent's at 28 and the outermost
    // at 9.
    for (Index above = item->parent; above != kRoot; above = items_[above].parent) {
        x -= indent_;
        if (items_[above].next != kNone && (items_[above].level > 0 || rootHasLines)) {
            down(places.row.top, places.row.bottom);
        }
    }
    ::DeleteObject(brush);
}

void TreeView::PaintButton(HDC context, const RECT& rect, bool isExpanded, COLORREF ground) {
    const RECT mark = Middle(rect, Scale(kButtonSize));
    // Lines are painted before the button, and this square clears the piece that would run through
    // the arrow.
    Fill(context, mark, ground);
    DrawArrow(context, mark, isExpanded ? ArrowDirection::Down : ArrowDirection::Right,
              Mix(::GetSysColor(IsEnabled() ? COLOR_WINDOWTEXT : COLOR_GRAYTEXT), Ground(), 25));
}

int TreeView::ImageOf(Index index) const {
    const Item& item = items_[index];
    const bool isSelected = index == selected_;
    const int image = isSelected ? item.selectedImage : item.image;
    if (image != I_IMAGECALLBACK) {
        return image;
    }
    NMTVDISPINFO notice{};
    notice.item = Describe(index);
    // Asks for just the one picture wanted. The answer is not stored, so an item with
    // I_IMAGECALLBACK asks again each time it is painted.
    notice.item.mask = isSelected ? TVIF_SELECTEDIMAGE : TVIF_IMAGE;
    Notify(notice.hdr, TVN_GETDISPINFO);
    return isSelected ? notice.item.iSelectedImage : notice.item.iImage;
}

}  // namespace controls
