/*
 * Shows one menu as a popup window. The constructor measures the items, arranges them in columns
 * or, if those are too wide for the screen, in one column that may scroll, and only then places
 * and creates the window. places_ holds a rectangle for each item in client coordinates; painting,
 * hit testing and scrolling all work on it, and scrolling moves the rectangles themselves. The
 * items are looked up in the menu by position whenever they are needed, since the owner may change
 * them. Selection and scrolling are driven from outside, and the loss of the mouse capture is
 * reported through a callback.
 */
#include "platform/windows/menus/MenuWindow.h"

#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/menus/MenuAccessible.h"
#include "platform/windows/queue/MessageData.h"

namespace windows {

namespace {

// The class name that Windows uses for its own menus.
constexpr const char16_t* kClassName = u"#32768";

// At 100 %.
constexpr int kMargin = 2;       ///< between the line around the menu and its items
constexpr int kTextMargin = 6;   ///< above and below the text together
constexpr int kMarkWidth = 22;   ///< left of the text
constexpr int kArrowWidth = 18;  ///< right of the shortcut
constexpr int kShortcutGap = 18;
constexpr int kSeparatorHeight = 7;
constexpr int kPictureMargin = 4;
constexpr int kScrollArrow = 14;  ///< above and below items that scroll

// From pixels at 96 dpi to those of the screen: at 144 dpi, 22 becomes 33.
int Scale(int pixels) {
    constexpr int kStandardResolution = 96;
    return MulDiv(pixels, GetScreenResolution(), kStandardResolution);
}

// The line around the menu stays one pixel wide at any resolution; only the margin is scaled.
int FrameWidth() {
    return 1 + Scale(kMargin);
}

int TextWidth(HDC context, const CString& text) {
    RECT extent{};
    // DT_CALCRECT draws nothing and extends the empty rectangle to fit the text, so its right edge
    // is the width.
    DrawText(context, text, text.GetLength(), &extent, DT_SINGLELINE | DT_CALCRECT);
    return extent.right;
}

// The caller owns the font; MenuWindow deletes its two in the destructor.
HFONT MakeMenuFont(int weight) {
    LOGFONT font{};
    GetObject(GetStockObject(DEFAULT_GUI_FONT), sizeof font, &font);
    font.lfWeight = weight;
    return CreateFontIndirect(&font);
}

/// Moves one coordinate so that [position, position + size) lies in [low, high) and, where there is room for that,
/// beside [freeFrom, freeTo).
int FitBeside(int position, int size, int low, int high, int freeFrom, int freeTo) {
    const bool overlaps = position < freeTo && position + size > freeFrom;
    if (overlaps || position + size > high) {
        if (freeTo + size <= high && !overlaps) {
            return freeTo;
        }
        // In [0, 1000) with [700, 900) kept free, a size of 200 at position 900 would end at 1100,
        // so it moves to 500, in front of the free range.
        if (freeFrom - size >= low) {
            return freeFrom - size;
        }
    }
    // The lower bound is applied last, so something larger than the whole range starts at `low`
    // and runs over at the far end.
    return std::max(std::min(position, high - size), low);
}

POINT Place(SIZE size, const MenuAnchor& anchor, const RECT& screen) {
    POINT at = anchor.point;
    // The flags say which part of the menu lies at the point. A menu 200 wide at x 500 starts at
    // 300 when right-aligned, at 400 when centred and otherwise at 500.
    if (anchor.flags & TPM_RIGHTALIGN) {
        at.x -= size.cx;
    } else if (anchor.flags & TPM_CENTERALIGN) {
        at.x -= size.cx / 2;
    }
    if (anchor.flags & TPM_BOTTOMALIGN) {
        at.y -= size.cy;
    } else if (anchor.flags & TPM_VCENTERALIGN) {
        at.y -= size.cy / 2;
    }
    const RECT& free = anchor.keepFree;
    // Only one direction has to give way; in the other the menu just stays on the screen.
    if (anchor.flags & TPM_VERTICAL) {
        at.x = std::max(std::min(at.x, screen.right - size.cx), screen.left);
        at.y = FitBeside(at.y, size.cy, screen.top, screen.bottom, free.top, free.bottom);
    } else {
        at.x = FitBeside(at.x, size.cx, screen.left, screen.right, free.left, free.right);
        at.y = std::max(std::min(at.y, screen.bottom - size.cy), screen.top);
    }
    return at;
}

void RegisterMenuClass(WNDPROC procedure) {
    // Initialised once, so the class is registered with the first menu and the later ones use it.
    static const ATOM registered = [procedure] {
        WNDCLASSEX menuClass{};
        menuClass.cbSize = sizeof menuClass;
        menuClass.style = CS_DROPSHADOW | CS_SAVEBITS;
        menuClass.lpfnWndProc = procedure;
        menuClass.hCursor = LoadCursor(nullptr, IDC_ARROW);
        menuClass.lpszClassName = kClassName;
        return RegisterClassEx(&menuClass);
    }();
    static_cast<void>(registered);
}

}  // namespace

// Only the first tab divides: "a\tb\tc" gives "a" and "b\tc". Without a tab the shortcut is empty.
ItemText SplitText(const CString& text) {
    const int tab = text.Find(u'\t');
    return tab < 0 ? ItemText{text, {}} : ItemText{text.Left(tab), text.Mid(tab + 1)};
}

MenuWindow::MenuWindow(HMENU menu, HWND owner, const MenuAnchor& anchor, std::function<void()> losingMouse)
    : menu_(menu),
      owner_(owner),
      losingMouse_(std::move(losingMouse)),
      font_(MakeMenuFont(FW_NORMAL)),
      defaultItemFont_(MakeMenuFont(FW_BOLD)) {
    RegisterMenuClass(Procedure);
    MONITORINFO monitor{};
    monitor.cbSize = sizeof monitor;
    GetMonitorInfo(MonitorFromPoint(anchor.point, MONITOR_DEFAULTTONEAREST), &monitor);
    // The work area leaves out the taskbar, so the menu does not cover it.
    const RECT& screen = monitor.rcWork;
    // The size has to be known before the place. Measuring may send WM_MEASUREITEM to the owner
    // while this menu has no window yet.
    const SIZE size = Measure({screen.right - screen.left, screen.bottom - screen.top});
    const POINT at = Place(size, anchor, screen);
    // `this` reaches Procedure with WM_NCCREATE. Messages arrive from then on, before
    // CreateWindowEx returns, so places_ and the fonts have to be ready by now.
    window_ = CreateWindowEx(WS_EX_TOPMOST | WS_EX_TOOLWINDOW | WS_EX_NOACTIVATE, kClassName, nullptr, WS_POPUP, at.x,
                             at.y, size.cx, size.cy, owner, nullptr, nullptr, this);
    ShowWindow(window_, SW_SHOWNOACTIVATE);
    UpdateWindow(window_);
}

MenuWindow::~MenuWindow() {
    // The window may already have been destroyed together with its owner.
    if (IsWindow(window_)) {
        // Cuts the link first, so that the messages of destruction go to DefWindowProc and neither
        // paint nor call losingMouse_ on an object that is going away.
        SetWindowLongPtr(window_, GWLP_USERDATA, 0);
        DestroyWindow(window_);
    }
    DeleteObject(font_);
    DeleteObject(defaultItemFont_);
}

void MenuWindow::Select(int item) {
    if (item == selected_) {
        return;
    }
    const int before = selected_;
    selected_ = item;
    if (scrolls_ && item >= 0 && item < static_cast<int>(places_.size())) {
        const RECT area = ItemArea();
        // At most one of the two terms is non-zero for an item that fits the area. With an area
        // from 20 to 300, an item from 290 to 310 scrolls by 10 and one from 5 to 25 by -15.
        Scroll(std::min<LONG>(0, places_[item].top - area.top) + std::max<LONG>(0, places_[item].bottom - area.bottom));
    }
    // Comes after scrolling, because that has moved the rectangles. A position of -1 has nothing
    // to repaint.
    for (const int changed : {before, item}) {
        if (changed >= 0 && changed < static_cast<int>(places_.size())) {
            InvalidateRect(window_, &places_[changed], FALSE);
        }
    }
}

// The part of the client area in which items show. Only a scrolling menu gives up the frame and a
// strip for the arrow at the top and bottom; PlaceInOneColumn starts its items at the same height.
RECT MenuWindow::ItemArea() const {
    RECT area{};
    GetClientRect(window_, &area);
    if (scrolls_) {
        InflateRect(&area, 0, -FrameWidth() - Scale(kScrollArrow));
    }
    return area;
}

// -1 on the upper arrow, 1 on the lower one and 0 elsewhere, so the result times a line height is
// a distance for Scroll. The point is in screen coordinates.
int MenuWindow::ArrowAt(POINT point) const {
    if (!scrolls_ || !Contains(point)) {
        return 0;
    }
    ScreenToClient(window_, &point);
    const RECT area = ItemArea();
    return point.y < area.top ? -1 : point.y >= area.bottom ? 1 : 0;
}

void MenuWindow::Scroll(int pixels) {
    if (!scrolls_) {
        return;
    }
    const RECT area = ItemArea();
    const int above = static_cast<int>(area.top - places_.front().top);
    const int below = static_cast<int>(places_.back().bottom - area.bottom);
    // Limits the way to what is hidden at either end. With the area starting at 20 and the first
    // item at -40, 60 pixels are hidden above, so -100 becomes -60. A step of 0 repaints nothing.
    if (const int step = std::clamp(pixels, -above, below)) {
        for (RECT& place : places_) {
            OffsetRect(&place, 0, -step);
        }
        InvalidateRect(window_, nullptr, FALSE);
    }
}

int MenuWindow::ItemAt(POINT point) const {
    // Items scrolled out of view still have rectangles, and these may lie under the arrows.
    if (ArrowAt(point) != 0) {
        return -1;
    }
    ScreenToClient(window_, &point);
    const auto found = std::ranges::find_if(places_, [point](const RECT& place) { return PtInRect(&place, point); });
    return found != places_.end() ? static_cast<int>(found - places_.begin()) : -1;
}

bool MenuWindow::Contains(POINT point) const {
    RECT place{};
    GetWindowRect(window_, &place);
    return PtInRect(&place, point);
}

// In screen coordinates. `item` must be a position that exists, as it is not checked here.
RECT MenuWindow::ItemRect(int item) const {
    RECT place = places_[item];
    MapWindowPoints(window_, nullptr, reinterpret_cast<POINT*>(&place), 2);
    return place;
}

// Null for -1 and for positions without a place. An item added to the menu after it was measured
// has none, so it is not found.
const MenuItem* MenuWindow::Item(int item) const {
    return item >= 0 && item < static_cast<int>(places_.size())
               ? FindMenuItem(menu_, static_cast<UINT>(item), MF_BYPOSITION)
               : nullptr;
}

SIZE MenuWindow::Measure(SIZE room) {
    const HDC context = GetDC(nullptr);
    // A copy: measuring asks the owner, who may change the menu.
    const std::vector<MenuItem> items = FindMenu(menu_) ? FindMenu(menu_)->items : std::vector<MenuItem>();
    // The width left of the text is shared by all items, so it has to be final before the first
    // one is measured. At 100 %, a picture 32 wide makes it 32 + 2 * 4 = 40 instead of 22.
    markWidth_ = Scale(kMarkWidth);
    for (const MenuItem& item : items) {
        if (item.hasPicture) {
            const LONG picture = AskSize(item).cx;
            markWidth_ = std::max(markWidth_, static_cast<int>(picture) + 2 * Scale(kPictureMargin));
        }
    }
    std::vector<SIZE> sizes;
    for (const MenuItem& item : items) {
        sizes.push_back(MeasureItem(context, item));
    }
    ReleaseDC(nullptr, context);

    const SIZE size = PlaceInColumns(items, sizes, room.cy);
    // The single column replaces the rectangles that the columns have just filled in.
    return size.cx <= room.cx ? size : PlaceInOneColumn(sizes, room.cy);
}

SIZE MenuWindow::PlaceInColumns(const std::vector<MenuItem>& items, const std::vector<SIZE>& sizes,
                                int greatestHeight) {
    const int frame = FrameWidth();
    const int lowest = greatestHeight - frame;
    int x = frame;
    int y = frame;
    int bottom = frame;
    std::size_t columnStart = 0;
    // A column's width is known only when its last item has been placed. Until then its rectangles
    // have 0 for left and right.
    const auto finishColumn = [&] {
        int width = 0;
        for (std::size_t item = columnStart; item < places_.size(); ++item) {
            width = std::max(width, static_cast<int>(sizes[item].cx));
        }
        for (std::size_t item = columnStart; item < places_.size(); ++item) {
            places_[item].left = x;
            places_[item].right = x + width;
        }
        x += width;
        columnStart = places_.size();
    };
    for (std::size_t position = 0; position < sizes.size(); ++position) {
        const bool wanted = (items[position].type & (MFT_MENUBREAK | MFT_MENUBARBREAK)) != 0;
        // What would not fit on the screen goes on in a new column.
        if (position > columnStart && (wanted || y + sizes[position].cy > lowest)) {
            finishColumn();
            y = frame;
        }
        places_.push_back({0, y, 0, y + sizes[position].cy});
        y += sizes[position].cy;
        bottom = std::max(bottom, y);
    }
    finishColumn();
    return {x + frame, bottom + frame};
}

// Expects places_ to hold an entry for each item already, as PlaceInColumns leaves it.
SIZE MenuWindow::PlaceInOneColumn(const std::vector<SIZE>& sizes, int greatestHeight) {
    const LONG frame = FrameWidth();
    const LONG right = frame + std::ranges::max(sizes, {}, &SIZE::cx).cx;
    LONG height = 2 * frame;
    for (const SIZE& size : sizes) {
        height += size.cy;
    }
    // 60 items of 20 with a frame of 3 need 1206 pixels. In a room of 1040 they scroll, and the
    // window becomes 1040 high.
    scrolls_ = height > greatestHeight;
    LONG y = frame + (scrolls_ ? Scale(kScrollArrow) : 0);
    for (std::size_t item = 0; item < sizes.size(); ++item) {
        places_[item] = {frame, y, right, y + sizes[item].cy};
        y += sizes[item].cy;
        lineHeight_ = std::max(lineHeight_, static_cast<int>(sizes[item].cy));
    }
    return {right + frame, scrolls_ ? greatestHeight : height};
}

// The size stays 0 by 0 if the owner does not fill it in. The owner's code runs during the call
// and may change the menu, so `item` must not point into it.
SIZE MenuWindow::AskSize(const MenuItem& item) {
    MEASUREITEMSTRUCT question{ODT_MENU, 0, item.id, 0, 0, item.data};
    SendMessage(owner_, WM_MEASUREITEM, 0, reinterpret_cast<LPARAM>(&question));
    return {static_cast<LONG>(question.itemWidth), static_cast<LONG>(question.itemHeight)};
}

SIZE MenuWindow::MeasureItem(HDC context, const MenuItem& item) {
    // Asked before the separator, here as in PaintItem, so an owner-drawn separator is left to the
    // owner in both.
    if (item.IsOwnerDrawn()) {
        const SIZE wanted = AskSize(item);
        return {wanted.cx + markWidth_, wanted.cy};
    }
    if (item.IsSeparator()) {
        // No width, so that a separator does not widen its column; it is drawn as wide as the
        // column turns out.
        return {0, Scale(kSeparatorHeight)};
    }
    // The default item is bold and so wider, and has to be measured in the font in which PaintText
    // draws it.
    const HGDIOBJ before = SelectObject(context, item.state & MFS_DEFAULT ? defaultItemFont_ : font_);
    const ItemText text = SplitText(item.text);
    TEXTMETRIC metrics{};
    GetTextMetrics(context, &metrics);
    // Each such item leaves room for the submenu arrow, with or without a submenu, so that the
    // shortcuts of a column end at the same edge.
    int width = markWidth_ + TextWidth(context, text.label) + Scale(kArrowWidth);
    if (!text.shortcut.IsEmpty()) {
        width += Scale(kShortcutGap) + TextWidth(context, text.shortcut);
    }
    SelectObject(context, before);
    const LONG picture = item.hasPicture ? AskSize(item).cy + 2 * Scale(kPictureMargin) : 0;
    // The taller of text and picture counts: at 100 %, text of 16 needs 22 and a picture of 32
    // needs 40.
    return {width, std::max(metrics.tmHeight + Scale(kTextMargin), picture)};
}

void MenuWindow::Paint(HDC context) {
    RECT client{};
    GetClientRect(window_, &client);
    FillRect(context, &client, GetSysColorBrush(COLOR_MENU));
    FrameRect(context, &client, GetSysColorBrush(COLOR_BTNSHADOW));
    // Clipping keeps half-scrolled items off the frame and the arrows. It is undone before
    // PaintArrows, which draws outside that area.
    const int saved = SaveDC(context);
    const RECT area = ItemArea();
    IntersectClipRect(context, area.left, area.top, area.right, area.bottom);
    for (int position = 0; position < static_cast<int>(places_.size()); ++position) {
        if (const MenuItem* item = Item(position); item && RectVisible(context, &places_[position])) {
            // Passes a copy, because an owner who draws the item may change the menu and make the
            // pointer invalid.
            PaintItem(context, position, MenuItem(*item));
        }
    }
    RestoreDC(context, saved);
    if (scrolls_) {
        PaintArrows(context);
    }
}

/// Grey where the items end.
void MenuWindow::PaintArrows(HDC context) const {
    const RECT area = ItemArea();
    const int size = Scale(4);
    const int x = (area.left + area.right) / 2;
    const auto paint = [&](int tip, int base, bool leadsOn) {
        const COLORREF color = GetSysColor(leadsOn ? COLOR_MENUTEXT : COLOR_GRAYTEXT);
        const HGDIOBJ brushBefore = SelectObject(context, CreateSolidBrush(color));
        const HGDIOBJ penBefore = SelectObject(context, CreatePen(PS_SOLID, 1, color));
        const POINT arrow[] = {{x - size, base}, {x, tip}, {x + size, base}};
        Polygon(context, arrow, 3);
        // Putting the old pen back returns the one made above, which can be deleted only once it
        // is no longer selected.
        DeleteObject(SelectObject(context, penBefore));
        DeleteObject(SelectObject(context, brushBefore));
    };
    // Centres the arrow in its strip. At 100 % this is (14 + 4) / 2 = 9: the tip is 9 pixels from
    // the items and the base 5, which leaves 5 on either side.
    const int middle = (Scale(kScrollArrow) + size) / 2;
    paint(area.top - middle, area.top - middle + size, places_.front().top < area.top);
    paint(area.bottom + middle, area.bottom + middle - size, places_.back().bottom > area.bottom);
}

// Serves whole owner-drawn items as well as the mere picture of others; `place` tells the owner
// which area to fill. For menus, WM_DRAWITEM carries the menu's handle where a control's window
// would stand.
void MenuWindow::LetOwnerDraw(HDC context, const MenuItem& item, const RECT& place, bool selected) {
    UINT state = selected ? ODS_SELECTED : 0;
    state |= item.IsDisabled() ? ODS_GRAYED | ODS_DISABLED : 0;
    state |= item.state & MFS_CHECKED ? ODS_CHECKED : 0;
    state |= item.state & MFS_DEFAULT ? ODS_DEFAULT : 0;
    DRAWITEMSTRUCT order{ODT_MENU, 0,     item.id,  ODA_DRAWENTIRE, state, reinterpret_cast<HWND>(menu_),
                         context,  place, item.data};
    SendMessage(owner_, WM_DRAWITEM, 0, reinterpret_cast<LPARAM>(&order));
}

void MenuWindow::PaintItem(HDC context, int position, const MenuItem& item) {
    const RECT& place = places_[position];
    const bool selected = position == selected_;
    if (item.IsOwnerDrawn()) {
        LetOwnerDraw(context, item, place, selected);
        return;
    }
    if (item.IsSeparator()) {
        RECT line{place.left + 1, (place.top + place.bottom) / 2, place.right - 1, (place.top + place.bottom) / 2 + 1};
        FillRect(context, &line, GetSysColorBrush(COLOR_BTNSHADOW));
        return;
    }
    // Other items need no background of their own, as Paint has already filled the whole window.
    if (selected) {
        FillRect(context, &place, GetSysColorBrush(COLOR_HIGHLIGHT));
    }
    const int color = item.IsDisabled() ? COLOR_GRAYTEXT : selected ? COLOR_HIGHLIGHTTEXT : COLOR_MENUTEXT;
    SetTextColor(context, GetSysColor(color));
    SetBkMode(context, TRANSPARENT);
    PaintText(context, place, item);
    // A check mark takes the place of the picture, since both belong in the space left of the
    // text.
    if (item.hasPicture && !(item.state & MFS_CHECKED)) {
        const SIZE size = AskSize(item);
        const LONG left = place.left + (markWidth_ - size.cx) / 2;
        const LONG top = (place.top + place.bottom - size.cy) / 2;
        LetOwnerDraw(context, item, {left, top, left + size.cx, top + size.cy}, selected);
    }
    PaintMark(context, place, item, GetSysColor(color));
}

void MenuWindow::PaintText(HDC context, const RECT& place, const MenuItem& item) {
    const HGDIOBJ before = SelectObject(context, item.state & MFS_DEFAULT ? defaultItemFont_ : font_);
    const ItemText text = SplitText(item.text);
    // Label and shortcut share this area, one from the left and one from the right. MeasureItem
    // has made it wide enough to keep a gap between them.
    RECT area{place.left + markWidth_, place.top, place.right - Scale(kArrowWidth), place.bottom};
    DrawText(context, text.label, text.label.GetLength(), &area, DT_SINGLELINE | DT_VCENTER);
    DrawText(context, text.shortcut, text.shortcut.GetLength(), &area, DT_SINGLELINE | DT_VCENTER | DT_RIGHT);
    SelectObject(context, before);
}

void MenuWindow::PaintMark(HDC context, const RECT& place, const MenuItem& item, COLORREF color) {
    const HGDIOBJ brushBefore = SelectObject(context, CreateSolidBrush(color));
    const HGDIOBJ penBefore = SelectObject(context, CreatePen(PS_SOLID, 1, color));
    const int middle = (place.top + place.bottom) / 2;
    const int size = Scale(4);
    if (item.subMenu) {
        const int x = place.right - Scale(kArrowWidth) / 2;
        const POINT arrow[] = {{x, middle - size}, {x + size, middle}, {x, middle + size}};
        Polygon(context, arrow, 3);
    }
    if (item.state & MFS_CHECKED) {
        const int x = place.left + markWidth_ / 2;
        if (item.type & MFT_RADIOCHECK) {
            Ellipse(context, x - size + 1, middle - size + 1, x + size, middle + size);
        } else {
            // Thickens the tick by drawing it again one pixel lower each time: at 100 % the size
            // is 4, which makes two lines.
            for (int thickness = 0; thickness < size / 2; ++thickness) {
                const POINT tick[] = {{x - size, middle - size / 4 + thickness},
                                      {x - size / 4, middle + size / 2 + thickness},
                                      {x + size + size / 4, middle - size + thickness}};
                Polyline(context, tick, 3);
            }
        }
    }
    DeleteObject(SelectObject(context, penBefore));
    DeleteObject(SelectObject(context, brushBefore));
}

LRESULT MenuWindow::Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_NCCREATE) {
        const auto* create = reinterpret_cast<const CREATESTRUCT*>(lParam);
        auto* self = static_cast<MenuWindow*>(create->lpCreateParams);
        // Set here because messages handled during creation already need the handle, before the
        // constructor receives it from CreateWindowEx.
        self->window_ = window;
        SetWindowLongPtr(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(self));
    }
    auto* self = reinterpret_cast<MenuWindow*>(GetWindowLongPtr(window, GWLP_USERDATA));
    // True for messages that come before WM_NCCREATE and for those after the destructor has cut
    // the link.
    if (!self) {
        return DefWindowProc(window, message, wParam, lParam);
    }
    switch (message) {
        case WM_PAINT: {
            PAINTSTRUCT paint{};
            self->Paint(BeginPaint(window, &paint));
            EndPaint(window, &paint);
            return 0;
        }
        case WM_PRINTCLIENT:
            self->Paint(reinterpret_cast<HDC>(wParam));
            return 0;
        case WM_ERASEBKGND:
            // Paint covers the whole client area, so erasing it first would only flicker.
            return TRUE;
        case WM_GETOBJECT: {
            auto* object = new MenuAccessible(*self);
            const LRESULT answer = LresultFromObject(object);
            // Gives up the reference that came with `new`, now that the answer has been made.
            object->Release();
            return answer;
        }
        case WM_MOUSEACTIVATE:
            // A click must not activate the menu, so that the window the user was working in stays
            // active.
            return MA_NOACTIVATE;
        case WM_CAPTURECHANGED:
            // Also comes when the tracker releases the mouse itself, not only when another window
            // takes it.
            self->losingMouse_();
            return 0;
        default:
            return DefWindowProc(window, message, wParam, lParam);
    }
}

}  // namespace windows
