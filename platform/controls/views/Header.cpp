#include "platform/controls/views/Header.h"

#include <algorithm>
#include <utility>

#include "platform/base/Geometry.h"
#include "platform/controls/common/Face.h"
#include "platform/controls/views/OutsideFlags.h"

namespace controls {

LRESULT Header::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    const auto index = static_cast<int>(wParam);
    switch (message) {
        case WM_SETFONT:
        case WM_ENABLE:
            Invalidate();
            return 0;
        case WM_LBUTTONDOWN:
            OnMouseDown(point);
            return 0;
        case WM_LBUTTONDBLCLK: {
            HDHITTESTINFO hit{point, 0, -1};
            HitTest(hit);
            const HWND window = Window();
            const bool isOnItem = hit.iItem >= 0 && !(hit.flags & HHT_ONDIVIDER);
            if (hit.iItem >= 0) {
                Tell(isOnItem ? HDN_ITEMDBLCLICK : HDN_DIVIDERDBLCLICK, hit.iItem);
            }
            // Who sorts by a column twice in a row clicks on it twice.
            if (isOnItem && ::IsWindow(window)) {
                OnMouseDown(point);
            }
            return 0;
        }
        case WM_MOUSEMOVE:
            OnMouseMove(point);
            return 0;
        case WM_MOUSELEAVE:
            SetHot(-1);
            return 0;
        case WM_LBUTTONUP:
            OnMouseUp(point);
            return 0;
        case WM_CAPTURECHANGED:
            pressed_ = pulled_ = -1;
            Invalidate();
            return 0;
        case WM_SETCURSOR: {
            HDHITTESTINFO hit{};
            ::GetCursorPos(&hit.pt);
            ::ScreenToClient(Window(), &hit.pt);
            HitTest(hit);
            if (!(hit.flags & HHT_ONDIVIDER)) {
                return Default(message, wParam, lParam);
            }
            ::SetCursor(::LoadCursor(nullptr, IDC_SIZEWE));
            return TRUE;
        }

        case HDM_GETITEMCOUNT:
            return Count();
        case HDM_INSERTITEM:
            return Insert(index, *reinterpret_cast<const HDITEM*>(lParam));
        case HDM_DELETEITEM:
            if (!IsValid(index)) {
                return FALSE;
            }
            items_.erase(items_.begin() + index);
            Invalidate();
            return TRUE;
        case HDM_GETITEM:
            if (!IsValid(index)) {
                return FALSE;
            }
            Load(items_[wParam], *reinterpret_cast<HDITEM*>(lParam));
            return TRUE;
        case HDM_SETITEM:
            return Set(index, *reinterpret_cast<const HDITEM*>(lParam));
        case HDM_GETITEMRECT:
            if (!IsValid(index)) {
                return FALSE;
            }
            *reinterpret_cast<RECT*>(lParam) = ItemRect(index);
            return TRUE;
        case HDM_HITTEST: {
            auto& hit = *reinterpret_cast<HDHITTESTINFO*>(lParam);
            HitTest(hit);
            return hit.iItem;
        }
        case HDM_LAYOUT:
            Layout(*reinterpret_cast<const HDLAYOUT*>(lParam));
            return TRUE;
        case HDM_SCROLLTO:
            if (std::exchange(scrolled_, index) != index) {
                Invalidate();
            }
            return 0;
        case HDM_GETIMAGELIST:
            return reinterpret_cast<LRESULT>(images_);
        case HDM_SETIMAGELIST: {
            const LRESULT former = reinterpret_cast<LRESULT>(images_);
            images_ = reinterpret_cast<HIMAGELIST>(lParam);
            Invalidate();
            return former;
        }
        default:
            return Default(message, wParam, lParam);
    }
}

// ---- items ----

void Header::Store(const HDITEM& from, Item& item) {
    if (from.mask & HDI_WIDTH) {
        item.width = std::max(0, from.cxy);
    }
    if (from.mask & HDI_TEXT) {
        item.text = from.pszText ? from.pszText : u"";
    }
    if (from.mask & HDI_FORMAT) {
        item.format = from.fmt;
    }
    if (from.mask & HDI_LPARAM) {
        item.data = from.lParam;
    }
    if (from.mask & HDI_BITMAP) {
        item.bitmap = from.hbm;
    }
    if (from.mask & HDI_IMAGE) {
        item.image = from.iImage;
    }
}

void Header::Load(const Item& item, HDITEM& to) {
    to.cxy = item.width;
    to.fmt = item.format;
    to.lParam = item.data;
    to.hbm = item.bitmap;
    to.iImage = item.image;
    if ((to.mask & HDI_TEXT) && to.pszText && to.cchTextMax > 0) {
        const int length = std::min(item.text.GetLength(), to.cchTextMax - 1);
        std::copy_n(item.text.GetString(), length, to.pszText);
        to.pszText[length] = 0;
    }
}

int Header::Insert(int index, const HDITEM& from) {
    index = std::clamp(index, 0, Count());
    Item item;
    Store(from, item);
    items_.insert(items_.begin() + index, std::move(item));
    Invalidate();
    return index;
}

bool Header::Set(int index, const HDITEM& from) {
    HDITEM change = from;
    if (!IsValid(index) || Tell(HDN_ITEMCHANGING, index, &change) || !IsValid(index)) {
        return false;
    }
    Item& item = items_[static_cast<std::size_t>(index)];
    // What is left of it stays as it is.
    RECT stale = Client();
    stale.left = ItemRect(index).left;
    if (!(change.mask & HDI_WIDTH)) {
        stale.right = ItemRect(index).right;
    }
    Store(change, item);
    Invalidate(stale);
    Tell(HDN_ITEMCHANGED, index, &change);
    return true;
}

bool Header::Tell(int code, int index, HDITEM* item) const {
    NMHEADER notice{};
    notice.iItem = index;
    notice.pitem = item;
    return Notify(notice.hdr, code) != 0;
}

// ---- screen readers ----

AccessibleItem Header::DescribeItem(int item) {
    if (item == kSelf) {
        return {};
    }
    return {.role = ROLE_SYSTEM_COLUMNHEADER,
            .name = items_[static_cast<std::size_t>(item)].text,
            .action = HasStyle(HDS_BUTTONS) ? u"Click" : u"",
            .place = ItemRect(item)};
}

void Header::ActOnItem(int item) {
    if (item != kSelf && HasStyle(HDS_BUTTONS)) {
        Tell(HDN_ITEMCLICK, item);
    }
}

// ---- places ----

int Header::Height() const {
    return LineHeight() + Scale(9);
}

void Header::Layout(const HDLAYOUT& layout) const {
    const int height = HasStyle(HDS_HIDDEN) ? 0 : Height();
    RECT& room = *layout.prc;
    *layout.pwpos = {
        Window(), nullptr, room.left, room.top, room.right - room.left, height, SWP_NOZORDER | SWP_NOACTIVATE};
    room.top += height;
}

RECT Header::ItemRect(int index) const {
    int left = -scrolled_;
    for (int before = 0; before < index; ++before) {
        left += items_[static_cast<std::size_t>(before)].width;
    }
    return {left, 0, left + items_[static_cast<std::size_t>(index)].width, Client().bottom};
}

void Header::HitTest(HDHITTESTINFO& hit) const {
    const RECT client = Client();
    hit.iItem = -1;
    hit.flags = OutsideFlags{HHT_TOLEFT, HHT_TORIGHT, HHT_ABOVE, HHT_BELOW}.Of(hit.pt, client);
    if (hit.flags) {
        return;
    }
    hit.flags = HHT_NOWHERE;
    const int reach = Scale(4);
    // From the right, so that the edge of a column without width can still be taken.
    for (int index = Count() - 1; index >= 0; --index) {
        const RECT rect = ItemRect(index);
        if (std::abs(hit.pt.x - rect.right) <= reach && !HasStyle(HDS_NOSIZING)) {
            hit.iItem = index;
            hit.flags = HHT_ONDIVIDER;
            return;
        }
        if (::PtInRect(&rect, hit.pt)) {
            hit.iItem = index;
            hit.flags = HHT_ONHEADER;
        }
    }
}

// ---- mouse ----

void Header::OnMouseDown(POINT point) {
    HDHITTESTINFO hit{point, 0, -1};
    HitTest(hit);
    if (hit.iItem < 0) {
        return;
    }
    if (hit.flags & HHT_ONDIVIDER) {
        if (Tell(HDN_BEGINTRACK, hit.iItem) || !IsValid(hit.iItem)) {
            return;
        }
        pulled_ = hit.iItem;
        pullStart_ = point.x - items_[static_cast<std::size_t>(pulled_)].width;
    } else if (HasStyle(HDS_BUTTONS)) {
        pressed_ = hit.iItem;
    }
    press_.Begin(Window());
    Invalidate();
}

void Header::OnMouseMove(POINT point) {
    if (IsValid(pulled_)) {
        HDITEM change{};
        change.mask = HDI_WIDTH;
        change.cxy = std::max(0, static_cast<int>(point.x - pullStart_));
        if (change.cxy != items_[static_cast<std::size_t>(pulled_)].width) {
            Set(pulled_, change);
        }
        return;
    }
    HDHITTESTINFO hit{point, 0, -1};
    HitTest(hit);
    SetHot(hit.flags & HHT_ONHEADER ? hit.iItem : -1);
}

void Header::OnMouseUp(POINT point) {
    const int pulled = pulled_;
    const int pressed = pressed_;
    press_.End();
    if (IsValid(pulled)) {
        Tell(HDN_ENDTRACK, pulled);
        return;
    }
    HDHITTESTINFO hit{point, 0, -1};
    HitTest(hit);
    if (IsValid(pressed) && hit.iItem == pressed) {
        Tell(HDN_ITEMCLICK, pressed);
    }
}

void Header::SetHot(int index) {
    if (hot_ == index) {
        return;
    }
    hot_ = index;
    if (index >= 0) {
        TRACKMOUSEEVENT leave = {sizeof leave, TME_LEAVE, Window(), 0};
        ::TrackMouseEvent(&leave);
    }
    Invalidate();
}

// ---- painting ----

void Header::Paint(HDC context) {
    const RECT client = Client();
    const COLORREF field = ::GetSysColor(COLOR_WINDOW);
    const COLORREF line = Mix(field, ::GetSysColor(COLOR_BTNSHADOW), 45);
    const HBRUSH ground = ::CreateSolidBrush(Mix(field, ::GetSysColor(COLOR_BTNFACE), 50));
    ::FillRect(context, &client, ground);
    ::DeleteObject(ground);

    const HGDIOBJ formerFont = ::GetCurrentObject(context, OBJ_FONT);
    UseFont(context);
    ::SetBkMode(context, TRANSPARENT);
    const HBRUSH lineBrush = ::CreateSolidBrush(line);
    for (int index = 0; index < Count(); ++index) {
        const RECT rect = ItemRect(index);
        if (::RectVisible(context, &rect)) {
            PaintItem(context, index, rect);
            const RECT edge = {rect.right - 1, rect.top, rect.right, rect.bottom};
            ::FillRect(context, &edge, lineBrush);
        }
    }
    const RECT below = {client.left, client.bottom - 1, client.right, client.bottom};
    ::FillRect(context, &below, lineBrush);
    ::DeleteObject(lineBrush);
    ::SelectObject(context, formerFont);
}

void Header::PaintItem(HDC context, int index, const RECT& rect) {
    const Item& item = items_[static_cast<std::size_t>(index)];
    const bool isPressed = index == pressed_ && index == hot_;
    if ((isPressed || index == hot_) && HasStyle(HDS_BUTTONS) && IsEnabled()) {
        const HBRUSH brush =
            ::CreateSolidBrush(Mix(::GetSysColor(COLOR_WINDOW), ::GetSysColor(COLOR_HIGHLIGHT), isPressed ? 28 : 12));
        ::FillRect(context, &rect, brush);
        ::DeleteObject(brush);
    }
    const COLORREF color = TextColor({.isEnabled = IsEnabled()});
    RECT area = rect;
    ::InflateRect(&area, -Scale(6), 0);
    if (item.format & (HDF_SORTUP | HDF_SORTDOWN)) {
        const RECT mark = {area.right - Scale(9), rect.top, area.right, rect.bottom};
        if (mark.left >= rect.left) {
            DrawArrow(context, mark, item.format & HDF_SORTUP ? ArrowDirection::Up : ArrowDirection::Down, color);
            area.right = mark.left - Scale(3);
        }
    }
    PaintPicture(context, item, area);
    if (area.right <= area.left) {
        return;
    }
    const int justify = item.format & HDF_JUSTIFYMASK;
    ::SetTextColor(context, color);
    ::DrawText(context, item.text, item.text.GetLength(), &area,
               DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS |
                   (justify == HDF_CENTER  ? DT_CENTER
                    : justify == HDF_RIGHT ? DT_RIGHT
                                           : DT_LEFT));
}

void Header::PaintPicture(HDC context, const Item& item, RECT& area) const {
    const int gap = Scale(4);
    if ((item.format & HDF_IMAGE) && images_) {
        int width = 0;
        int height = 0;
        ::ImageList_GetIconSize(images_, &width, &height);
        ::ImageList_Draw(images_, item.image, context, area.left, (area.top + area.bottom - height) / 2, ILD_NORMAL);
        area.left += width + gap;
    }
    if ((item.format & (HDF_BITMAP | HDF_BITMAP_ON_RIGHT)) && item.bitmap) {
        BITMAP bitmap{};
        ::GetObject(item.bitmap, sizeof bitmap, &bitmap);
        const bool isRight = (item.format & HDF_BITMAP_ON_RIGHT) != 0;
        const int left = isRight ? area.right - bitmap.bmWidth : area.left;
        const HDC source = ::CreateCompatibleDC(context);
        ::SelectObject(source, item.bitmap);
        ::BitBlt(context, left, (area.top + area.bottom - bitmap.bmHeight) / 2, bitmap.bmWidth, bitmap.bmHeight, source,
                 0, 0, SRCCOPY);
        ::DeleteDC(source);
        (isRight ? area.right : area.left) += (isRight ? -1 : 1) * (bitmap.bmWidth + gap);
    }
}

}  // namespace controls
