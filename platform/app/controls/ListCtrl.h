#pragma once

#include "platform/app/controls/Edit.h"
#include "platform/app/controls/HeaderCtrl.h"
#include "platform/base/objects/List.h"
#include "platform/controls/views/ListViewMessages.h"

class CListCtrl : public CWnd {
    DECLARE_DYNAMIC(CListCtrl)

public:
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) {
        return CWnd::Create(WC_LISTVIEW, nullptr, style, rect, parent, id);
    }

    // ---- columns ----

    CHeaderCtrl* GetHeaderCtrl() const {
        return FromHandleAs<CHeaderCtrl>(reinterpret_cast<HWND>(SendMessage(LVM_GETHEADER)));
    }
    int InsertColumn(int column, const LVCOLUMN* from) { return Ask(LVM_INSERTCOLUMN, column, from); }
    int InsertColumn(int column, LPCTSTR title, int format = LVCFMT_LEFT, int width = -1, int subItem = -1);
    BOOL DeleteColumn(int column) { return Ask(LVM_DELETECOLUMN, column); }
    BOOL GetColumn(int column, LVCOLUMN* to) const { return Ask(LVM_GETCOLUMN, column, to); }
    BOOL SetColumn(int column, const LVCOLUMN* from) { return Ask(LVM_SETCOLUMN, column, from); }
    int GetColumnWidth(int column) const { return Ask(LVM_GETCOLUMNWIDTH, column); }
    /// Also LVSCW_AUTOSIZE and LVSCW_AUTOSIZE_USEHEADER.
    BOOL SetColumnWidth(int column, int width) {
        return static_cast<BOOL>(
            SendMessage(LVM_SETCOLUMNWIDTH, static_cast<WPARAM>(column), MAKELPARAM(static_cast<DWORD_PTR>(width), 0)));
    }
    int GetStringWidth(LPCTSTR text) const { return Ask(LVM_GETSTRINGWIDTH, 0, text); }
    int GetSelectedColumn() const { return Ask(LVM_GETSELECTEDCOLUMN, 0); }
    void SetSelectedColumn(int column) { Ask(LVM_SETSELECTEDCOLUMN, column); }

    // ---- rows ----

    int GetItemCount() const { return Ask(LVM_GETITEMCOUNT, 0); }
    void SetItemCount(int count) { Ask(LVM_SETITEMCOUNT, count); }
    BOOL SetItemCountEx(int count, DWORD flags) {
        return static_cast<BOOL>(SendMessage(LVM_SETITEMCOUNT, static_cast<WPARAM>(count), flags));
    }
    int InsertItem(const LVITEM* item) { return Ask(LVM_INSERTITEM, 0, item); }
    int InsertItem(int row, LPCTSTR text) { return InsertItem(LVIF_TEXT, row, text, 0, 0, 0, 0); }
    int InsertItem(int row, LPCTSTR text, int image) {
        return InsertItem(LVIF_TEXT | LVIF_IMAGE, row, text, 0, 0, image, 0);
    }
    int InsertItem(UINT mask, int row, LPCTSTR text, UINT state, UINT stateMask, int image, LPARAM data);
    BOOL DeleteItem(int row) { return Ask(LVM_DELETEITEM, row); }
    BOOL DeleteAllItems() { return Ask(LVM_DELETEALLITEMS, 0); }
    BOOL GetItem(LVITEM* item) const { return Ask(LVM_GETITEM, 0, item); }
    BOOL SetItem(const LVITEM* item) { return Ask(LVM_SETITEM, 0, item); }
    CString GetItemText(int row, int column) const;
    int GetItemText(int row, int column, LPTSTR buffer, int room) const;
    BOOL SetItemText(int row, int column, LPCTSTR text);
    DWORD_PTR GetItemData(int row) const;
    BOOL SetItemData(int row, DWORD_PTR data);
    int FindItem(LVFINDINFO* sought, int after = -1) const { return Ask(LVM_FINDITEM, after, sought); }
    BOOL SortItems(PFNLVCOMPARE compare, DWORD_PTR parameter) { return SortBy(LVM_SORTITEMS, compare, parameter); }
    /// The comparison gets positions.
    BOOL SortItemsEx(PFNLVCOMPARE compare, DWORD_PTR parameter) { return SortBy(LVM_SORTITEMSEX, compare, parameter); }

    // ---- states ----

    UINT GetItemState(int row, UINT mask) const {
        return static_cast<UINT>(SendMessage(LVM_GETITEMSTATE, static_cast<WPARAM>(row), mask));
    }
    /// Row -1: all.
    BOOL SetItemState(int row, UINT state, UINT mask);
    BOOL GetCheck(int row) const { return GetItemState(row, LVIS_STATEIMAGEMASK) == INDEXTOSTATEIMAGEMASK(2); }
    BOOL SetCheck(int row, BOOL check = TRUE) {
        return SetItemState(row, INDEXTOSTATEIMAGEMASK(check ? 2 : 1), LVIS_STATEIMAGEMASK);
    }
    int GetNextItem(int after, int flags) const {
        return static_cast<int>(SendMessage(LVM_GETNEXTITEM, static_cast<WPARAM>(after), flags));
    }
    /// For a walk over the selected rows: 0 when there are no more.
    POSITION GetFirstSelectedItemPosition() const { return PositionAfter(-1); }
    int GetNextSelectedItem(POSITION& position) const;
    UINT GetSelectedCount() const { return static_cast<UINT>(SendMessage(LVM_GETSELECTEDCOUNT)); }
    int GetSelectionMark() const { return Ask(LVM_GETSELECTIONMARK, 0); }
    int SetSelectionMark(int row) { return static_cast<int>(SendMessage(LVM_SETSELECTIONMARK, 0, row)); }

    // ---- look ----

    DWORD GetExtendedStyle() const { return static_cast<DWORD>(SendMessage(LVM_GETEXTENDEDLISTVIEWSTYLE)); }
    DWORD SetExtendedStyle(DWORD style) {
        return static_cast<DWORD>(SendMessage(LVM_SETEXTENDEDLISTVIEWSTYLE, 0, style));
    }
    HIMAGELIST GetImageList(int kind) const {
        return reinterpret_cast<HIMAGELIST>(SendMessage(LVM_GETIMAGELIST, static_cast<WPARAM>(kind)));
    }
    HIMAGELIST SetImageList(CImageList* images, int kind) {
        return reinterpret_cast<HIMAGELIST>(SendMessage(LVM_SETIMAGELIST, static_cast<WPARAM>(kind),
                                                        reinterpret_cast<LPARAM>(images->GetSafeHandle())));
    }
    COLORREF GetBkColor() const { return static_cast<COLORREF>(SendMessage(LVM_GETBKCOLOR)); }
    BOOL SetBkColor(COLORREF color) { return static_cast<BOOL>(SendMessage(LVM_SETBKCOLOR, 0, color)); }
    COLORREF GetTextColor() const { return static_cast<COLORREF>(SendMessage(LVM_GETTEXTCOLOR)); }
    BOOL SetTextColor(COLORREF color) { return static_cast<BOOL>(SendMessage(LVM_SETTEXTCOLOR, 0, color)); }
    COLORREF GetTextBkColor() const { return static_cast<COLORREF>(SendMessage(LVM_GETTEXTBKCOLOR)); }
    BOOL SetTextBkColor(COLORREF color) { return static_cast<BOOL>(SendMessage(LVM_SETTEXTBKCOLOR, 0, color)); }

    // ---- places ----

    int GetTopIndex() const { return Ask(LVM_GETTOPINDEX, 0); }
    int GetCountPerPage() const { return Ask(LVM_GETCOUNTPERPAGE, 0); }
    BOOL EnsureVisible(int row, BOOL partly) {
        return static_cast<BOOL>(SendMessage(LVM_ENSUREVISIBLE, static_cast<WPARAM>(row), partly));
    }
    BOOL Scroll(CSize distance) {
        return static_cast<BOOL>(SendMessage(LVM_SCROLL, static_cast<WPARAM>(distance.cx), distance.cy));
    }
    BOOL RedrawItems(int first, int last) {
        return static_cast<BOOL>(SendMessage(LVM_REDRAWITEMS, static_cast<WPARAM>(first), last));
    }
    BOOL Update(int row) { return Ask(LVM_UPDATE, row); }
    BOOL GetItemRect(int row, RECT* rect, UINT part) const {
        rect->left = static_cast<LONG>(part);
        return Ask(LVM_GETITEMRECT, row, rect);
    }
    BOOL GetSubItemRect(int row, int column, int part, CRect& rect) const {
        rect = {part, column, 0, 0};
        return Ask(LVM_GETSUBITEMRECT, row, static_cast<RECT*>(rect));
    }
    int HitTest(LVHITTESTINFO* hit) const { return Ask(LVM_HITTEST, 0, hit); }
    int HitTest(CPoint point, UINT* flags = nullptr) const;
    int SubItemHitTest(LVHITTESTINFO* hit) { return Ask(LVM_SUBITEMHITTEST, 0, hit); }

    // ---- editing in place ----

    CEdit* EditLabel(int row) {
        return FromHandleAs<CEdit>(reinterpret_cast<HWND>(SendMessage(LVM_EDITLABEL, static_cast<WPARAM>(row))));
    }
    CEdit* GetEditControl() const {
        return FromHandleAs<CEdit>(reinterpret_cast<HWND>(SendMessage(LVM_GETEDITCONTROL)));
    }
    void CancelEditLabel() { SendMessage(LVM_CANCELEDITLABEL); }

private:
    int Ask(UINT message, int number, const void* record = nullptr) const {
        return static_cast<int>(SendMessage(message, static_cast<WPARAM>(number), reinterpret_cast<LPARAM>(record)));
    }
    BOOL SortBy(UINT message, PFNLVCOMPARE compare, DWORD_PTR parameter) {
        return static_cast<BOOL>(SendMessage(message, parameter, reinterpret_cast<LPARAM>(compare)));
    }
    POSITION PositionAfter(int row) const;
};
