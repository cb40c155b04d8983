// The columns of a list view: what is asked of them, and what the user does with the header.

#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/controls/common/Face.h"
#include "platform/controls/views/ListView.h"

namespace controls {

LRESULT ListView::OnColumnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const auto column = static_cast<int>(wParam);
    const bool isValid = column >= 0 && column < ColumnCount();
    switch (message) {
        case LVM_GETHEADER:
            return reinterpret_cast<LRESULT>(header_);
        case LVM_INSERTCOLUMN:
            return InsertColumn(column, *reinterpret_cast<const LVCOLUMN*>(lParam));
        case LVM_DELETECOLUMN:
            return isValid && DeleteColumn(column);
        case LVM_GETCOLUMN:
            return isValid && GetColumn(column, *reinterpret_cast<LVCOLUMN*>(lParam));
        case LVM_SETCOLUMN: {
            const HDITEM item = ToHeader(*reinterpret_cast<const LVCOLUMN*>(lParam));
            return isValid && ::SendMessage(header_, HDM_SETITEM, wParam, reinterpret_cast<LPARAM>(&item));
        }
        case LVM_GETCOLUMNWIDTH:
            return isValid ? columns_[wParam].width : 0;
        case LVM_SETCOLUMNWIDTH:
            return isValid && SetWidth(column, GET_X_LPARAM(lParam));
        case LVM_GETSTRINGWIDTH:
            return TextWidth(reinterpret_cast<LPCTSTR>(lParam));
        case LVM_GETSELECTEDCOLUMN:
            return markedColumn_;
        case LVM_SETSELECTEDCOLUMN:
            markedColumn_ = column;
            Invalidate(RowsArea());
            return 0;
        default:
            return Default(message, wParam, lParam);
    }
}

HDITEM ListView::ToHeader(const LVCOLUMN& from) {
    HDITEM item{};
    if (from.mask & LVCF_WIDTH) {
        item.mask |= HDI_WIDTH;
        item.cxy = from.cx;
    }
    if (from.mask & LVCF_TEXT) {
        item.mask |= HDI_TEXT;
        item.pszText = from.pszText;
    }
    if (from.mask & LVCF_FMT) {
        item.mask |= HDI_FORMAT;
        item.fmt = (from.fmt & (LVCFMT_JUSTIFYMASK | LVCFMT_IMAGE)) | HDF_STRING;
    }
    if (from.mask & LVCF_IMAGE) {
        item.mask |= HDI_IMAGE;
        item.iImage = from.iImage;
    }
    return item;
}

bool ListView::GetColumn(int column, LVCOLUMN& to) const {
    HDITEM item{};
    item.mask = HDI_WIDTH | HDI_FORMAT | HDI_IMAGE | (to.mask & LVCF_TEXT ? HDI_TEXT : 0);
    item.pszText = to.pszText;
    item.cchTextMax = to.cchTextMax;
    if (!::SendMessage(header_, HDM_GETITEM, static_cast<WPARAM>(column), reinterpret_cast<LPARAM>(&item))) {
        return false;
    }
    to.cx = item.cxy;
    to.fmt = item.fmt & (LVCFMT_JUSTIFYMASK | LVCFMT_IMAGE);
    to.iImage = item.iImage;
    to.iSubItem = column;
    return true;
}

ListView::Column ListView::ReadColumn(std::size_t index) const {
    HDITEM item{};
    item.mask = HDI_WIDTH | HDI_FORMAT;
    ::SendMessage(header_, HDM_GETITEM, index, reinterpret_cast<LPARAM>(&item));
    const int justify = item.fmt & HDF_JUSTIFYMASK;
    return {0, item.cxy, justify == HDF_RIGHT ? DT_RIGHT : justify == HDF_CENTER ? DT_CENTER : DT_LEFT};
}

void ListView::ReadColumns(int changed) {
    const auto count = static_cast<std::size_t>(::SendMessage(header_, HDM_GETITEMCOUNT, 0, 0));
    const bool hasOthers = columns_.size() != count;  // the header is a window that programs can reach
    columns_.resize(count);
    int left = 0;
    for (std::size_t index = 0; index < count; ++index) {
        if (hasOthers || static_cast<int>(index) == changed) {
            columns_[index] = ReadColumn(index);
        }
        columns_[index].left = left;
        left += columns_[index].width;
    }
}

int ListView::InsertColumn(int column, const LVCOLUMN& from) {
    constexpr int kUsualWidth = 10;
    HDITEM item = ToHeader(from);
    if (!(item.mask & HDI_WIDTH)) {
        item.cxy = Scale(kUsualWidth);
    }
    if (!(item.mask & HDI_FORMAT)) {
        item.fmt = HDF_STRING;
    }
    item.mask |= HDI_WIDTH | HDI_FORMAT;
    const int count = ColumnCount();
    const auto index = static_cast<int>(
        ::SendMessage(header_, HDM_INSERTITEM, static_cast<WPARAM>(column), reinterpret_cast<LPARAM>(&item)));
    if (index < count) {
        rows_.InsertColumn(index);
    }
    if (index >= 0) {
        columns_.insert(columns_.begin() + std::min(index, count), Column{});
    }
    ReadColumns(index);
    Arrange();
    Invalidate(RowsArea());
    return index;
}

bool ListView::DeleteColumn(int column) {
    ::SendMessage(header_, HDM_DELETEITEM, static_cast<WPARAM>(column), 0);
    // The rows keep their first text when the last column goes, as they keep all else.
    if (column > 0 || ColumnCount() > 1) {
        rows_.DeleteColumn(column);
    }
    markedColumn_ = markedColumn_ == column ? -1 : markedColumn_ - (markedColumn_ > column);
    columns_.erase(columns_.begin() + column);
    ReadColumns(-1);
    ScrollTo(top_, left_);
    Arrange();
    Invalidate(RowsArea());
    return true;
}

// ---- widths ----

int ListView::TextWidth(std::u16string_view text) const {
    const HDC context = ::GetDC(Window());
    const HGDIOBJ former = ::GetCurrentObject(context, OBJ_FONT);
    UseFont(context);
    SIZE size{};
    ::GetTextExtentPoint32(context, text.data(), static_cast<int>(text.size()), &size);
    ::SelectObject(context, former);
    ::ReleaseDC(Window(), context);
    return size.cx;
}

int ListView::FittingWidth(int column, bool withHeader) {
    // Asking the parent for all its rows could take forever.
    const int first = IsOwnerData() ? top_ : 0;
    const int end = IsOwnerData() ? std::min(rows_.Count(), top_ + RowsShown()) : rows_.Count();
    const HDC context = ::GetDC(Window());
    const HGDIOBJ former = ::GetCurrentObject(context, OBJ_FONT);
    UseFont(context);
    int widest = 0;
    for (int row = first; row < end; ++row) {
        const std::u16string_view text = TextOf(row, column);
        SIZE size{};
        ::GetTextExtentPoint32(context, text.data(), static_cast<int>(text.size()), &size);
        widest = std::max(widest, static_cast<int>(size.cx) + (column == 0 ? TextStart(row) : 0));
    }
    ::SelectObject(context, former);
    ::ReleaseDC(Window(), context);
    // Each margin is scaled by itself where cells and titles are painted.
    int width = widest + 2 * Scale(6);
    if (withHeader) {
        width = std::max(width, TextWidth(TitleOf(column).View()) + 2 * Scale(6) + Scale(3) + Scale(9));
        if (column == ColumnCount() - 1) {
            width = std::max(width, static_cast<int>(Client().right) - columns_.back().left);
        }
    }
    return width;
}

CString ListView::TitleOf(int column) const {
    constexpr int kLongestTitle = 260;
    CString title;
    LVCOLUMN titled{};
    titled.mask = LVCF_TEXT;
    titled.pszText = title.GetBuffer(kLongestTitle);
    titled.cchTextMax = kLongestTitle;
    GetColumn(column, titled);
    title.ReleaseBuffer();
    return title;
}

bool ListView::SetWidth(int column, int width) {
    HDITEM item{};
    item.mask = HDI_WIDTH;
    item.cxy = width < 0 ? FittingWidth(column, width == LVSCW_AUTOSIZE_USEHEADER) : width;
    return ::SendMessage(header_, HDM_SETITEM, static_cast<WPARAM>(column), reinterpret_cast<LPARAM>(&item)) != 0;
}

// ---- header ----

LRESULT ListView::OnHeaderNotice(const NMHEADER& notice) {
    const HWND window = Window();
    // The parent hears of it too, and what it answers counts.
    const LRESULT answer = ::SendMessage(Parent(), WM_NOTIFY, notice.hdr.idFrom, reinterpret_cast<LPARAM>(&notice));
    if (!::IsWindow(window)) {
        return answer;
    }
    switch (static_cast<int>(notice.hdr.code)) {
        case HDN_ITEMCHANGED: {
            ReadColumns(notice.iItem);
            ScrollTo(top_, left_);
            Arrange();
            RECT stale = RowsArea();
            stale.left = columns_[static_cast<std::size_t>(notice.iItem)].left - left_;
            Invalidate(stale);
            return answer;
        }
        case HDN_DIVIDERDBLCLICK:
            SetWidth(notice.iItem, LVSCW_AUTOSIZE);
            return answer;
        case HDN_ITEMCLICK:
            if (!HasStyle(LVS_NOSORTHEADER)) {
                NMLISTVIEW click{};
                click.iItem = -1;
                click.iSubItem = notice.iItem;
                Notify(click.hdr, LVN_COLUMNCLICK);
            }
            return answer;
        default:
            return answer;
    }
}

}  // namespace controls
