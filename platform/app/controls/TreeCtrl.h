/*
 * Wraps the tree view control in calls that send it messages. The items live in the control;
 * callers hold HTREEITEM handles, which come from inserting, walking or hit testing and go back in
 * as arguments. Short calls lead to a few general ones: the walking calls to GetNextItem, both
 * selections to Select, the color setters to SetColor. A handle is invalid once its item is
 * deleted and must not be passed in again.
 */
#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/app/drawing/ImageList.h"
#include "platform/controls/views/TreeMessages.h"

class CTreeCtrl : public CWnd {
    DECLARE_DYNAMIC(CTreeCtrl)

public:
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) {
        return CWnd::Create(WC_TREEVIEW, nullptr, style, rect, parent, id);
    }

    // ---- items; these answer null when it failed ----

    HTREEITEM InsertItem(TVINSERTSTRUCT* item) {
        return reinterpret_cast<HTREEITEM>(SendMessage(TVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(item)));
    }
    // The mask holds the TVIF_ bits of the arguments that count; one without its bit is ignored.
    // Of state, just the bits also set in stateMask are applied.
    HTREEITEM InsertItem(UINT mask, LPCTSTR text, int image, int selectedImage, UINT state, UINT stateMask, LPARAM data,
                         HTREEITEM parent, HTREEITEM after);
    HTREEITEM InsertItem(LPCTSTR text, HTREEITEM parent = TVI_ROOT, HTREEITEM after = TVI_LAST) {
        // Only TVIF_TEXT is set, so the zeros for images, state and data are not applied.
        return InsertItem(TVIF_TEXT, text, 0, 0, 0, 0, 0, parent, after);
    }
    HTREEITEM InsertItem(LPCTSTR text, int image, int selectedImage, HTREEITEM parent = TVI_ROOT,
                         HTREEITEM after = TVI_LAST) {
        return InsertItem(TVIF_TEXT | TVIF_IMAGE | TVIF_SELECTEDIMAGE, text, image, selectedImage, 0, 0, 0, parent,
                          after);
    }
    // Takes the item's descendants with it, so their handles become invalid too.
    BOOL DeleteItem(HTREEITEM item) { return Ask(TVM_DELETEITEM, 0, item); }
    // TVI_ROOT stands for the unseen parent of the top items, so deleting it empties the tree.
    BOOL DeleteAllItems() { return DeleteItem(TVI_ROOT); }
    UINT GetCount() const { return static_cast<UINT>(SendMessage(TVM_GETCOUNT)); }

    // ---- values of an item ----

    BOOL GetItem(TVITEM* item) const { return Ask(TVM_GETITEM, 0, item); }
    // The record needs hItem and a mask; values outside the mask stay as they are in the control.
    BOOL SetItem(const TVITEM* item) { return Ask(TVM_SETITEM, 0, item); }
    CString GetItemText(HTREEITEM item) const;
    BOOL SetItemText(HTREEITEM item, LPCTSTR text);
    DWORD_PTR GetItemData(HTREEITEM item) const;
    BOOL SetItemData(HTREEITEM item, DWORD_PTR data);
    BOOL GetItemImage(HTREEITEM item, int& image, int& selectedImage) const;
    BOOL SetItemImage(HTREEITEM item, int image, int selectedImage);
    // Does not use Ask: the handle travels in WPARAM here, and the UINT parameter of Ask would cut
    // a 64-bit pointer.
    UINT GetItemState(HTREEITEM item, UINT mask) const {
        return static_cast<UINT>(SendMessage(TVM_GETITEMSTATE, reinterpret_cast<WPARAM>(item), mask));
    }
    BOOL SetItemState(HTREEITEM item, UINT state, UINT mask);
    // A check box is a state image, whose index sits in bits 12 to 15: 2 is checked (2 << 12 =
    // 0x2000), 1 is unchecked (0x1000). An item without a box has index 0 and so reads as
    // unchecked.
    BOOL GetCheck(HTREEITEM item) const { return GetItemState(item, TVIS_STATEIMAGEMASK) == INDEXTOSTATEIMAGEMASK(2); }
    // The mask limits the change to the image index, so bits such as selected, bold or expanded
    // keep their values.
    BOOL SetCheck(HTREEITEM item, BOOL check = TRUE) {
        return SetItemState(item, INDEXTOSTATEIMAGEMASK(check ? 2 : 1), TVIS_STATEIMAGEMASK);
    }
    BOOL ItemHasChildren(HTREEITEM item) const;

    // ---- the way from item to item ----

    HTREEITEM GetNextItem(HTREEITEM item, UINT relation) const {
        // Null means that there is no such item, which ends a walk: take GetChildItem for the
        // first child, then GetNextSiblingItem until it answers null.
        return reinterpret_cast<HTREEITEM>(SendMessage(TVM_GETNEXTITEM, relation, reinterpret_cast<LPARAM>(item)));
    }
    HTREEITEM GetRootItem() const { return GetNextItem(nullptr, TVGN_ROOT); }
    HTREEITEM GetParentItem(HTREEITEM item) const { return GetNextItem(item, TVGN_PARENT); }
    HTREEITEM GetChildItem(HTREEITEM item) const { return GetNextItem(item, TVGN_CHILD); }
    HTREEITEM GetNextSiblingItem(HTREEITEM item) const { return GetNextItem(item, TVGN_NEXT); }
    HTREEITEM GetPrevSiblingItem(HTREEITEM item) const { return GetNextItem(item, TVGN_PREVIOUS); }
    HTREEITEM GetSelectedItem() const { return GetNextItem(nullptr, TVGN_CARET); }
    HTREEITEM GetDropHilightItem() const { return GetNextItem(nullptr, TVGN_DROPHILITE); }
    HTREEITEM GetFirstVisibleItem() const { return GetNextItem(nullptr, TVGN_FIRSTVISIBLE); }
    // The item passed in must itself be visible.
    HTREEITEM GetNextVisibleItem(HTREEITEM item) const { return GetNextItem(item, TVGN_NEXTVISIBLE); }
    HTREEITEM GetPrevVisibleItem(HTREEITEM item) const { return GetNextItem(item, TVGN_PREVIOUSVISIBLE); }

    // ---- what happens to them ----

    BOOL Expand(HTREEITEM item, UINT how) { return Ask(TVM_EXPAND, how, item); }
    BOOL Select(HTREEITEM item, UINT what) { return Ask(TVM_SELECTITEM, what, item); }
    // Null leaves the tree without a selected item.
    BOOL SelectItem(HTREEITEM item) { return Select(item, TVGN_CARET); }
    BOOL SelectDropTarget(HTREEITEM item) { return Select(item, TVGN_DROPHILITE); }
    // Expands collapsed parents and scrolls where that is needed.
    BOOL EnsureVisible(HTREEITEM item) { return Ask(TVM_ENSUREVISIBLE, 0, item); }
    // Sorts the direct children by their texts; deeper levels keep their order.
    BOOL SortChildren(HTREEITEM parent) { return Ask(TVM_SORTCHILDREN, 0, parent); }
    // The callback in the record compares the items' lParam values, not their handles, so the data
    // must be enough to order by.
    BOOL SortChildrenCB(TVSORTCB* sorting) { return Ask(TVM_SORTCHILDRENCB, 0, sorting); }

    // ---- places ----

    HTREEITEM HitTest(TVHITTESTINFO* place) const {
        // The point goes in as client coordinates; flags and item are written back into the same
        // record.
        return reinterpret_cast<HTREEITEM>(SendMessage(TVM_HITTEST, 0, reinterpret_cast<LPARAM>(place)));
    }
    HTREEITEM HitTest(CPoint point, UINT* flags = nullptr) const;
    /// FALSE when the item is inside a collapsed one.
    BOOL GetItemRect(HTREEITEM item, RECT* rect, BOOL onlyText) const;
    // How many items fit in the window, not how many exist; GetCount tells that.
    UINT GetVisibleCount() const { return static_cast<UINT>(SendMessage(TVM_GETVISIBLECOUNT)); }

    // ---- look; these answer the former value ----

    HIMAGELIST GetImageList(UINT kind) const {
        return reinterpret_cast<HIMAGELIST>(SendMessage(TVM_GETIMAGELIST, kind));
    }
    // The tree does not take the list over: the caller must keep it alive while it is in use here
    // and destroy it afterwards.
    HIMAGELIST SetImageList(CImageList* images, int kind) {
        return reinterpret_cast<HIMAGELIST>(
            SendMessage(TVM_SETIMAGELIST, static_cast<WPARAM>(kind),
                        reinterpret_cast<LPARAM>(images ? images->GetSafeHandle() : nullptr)));
    }
    UINT GetIndent() const { return static_cast<UINT>(SendMessage(TVM_GETINDENT)); }
    void SetIndent(UINT indent) { SendMessage(TVM_SETINDENT, indent); }
    SHORT GetItemHeight() const { return static_cast<SHORT>(SendMessage(TVM_GETITEMHEIGHT)); }
    SHORT SetItemHeight(SHORT height) {
        // A height of -1 keeps its sign in the cast and asks for the default height.
        return static_cast<SHORT>(SendMessage(TVM_SETITEMHEIGHT, static_cast<WPARAM>(height)));
    }
    COLORREF GetBkColor() const { return static_cast<COLORREF>(SendMessage(TVM_GETBKCOLOR)); }
    COLORREF SetBkColor(COLORREF color) { return SetColor(TVM_SETBKCOLOR, color); }
    COLORREF GetTextColor() const { return static_cast<COLORREF>(SendMessage(TVM_GETTEXTCOLOR)); }
    COLORREF SetTextColor(COLORREF color) { return SetColor(TVM_SETTEXTCOLOR, color); }
    COLORREF GetLineColor() const { return static_cast<COLORREF>(SendMessage(TVM_GETLINECOLOR)); }
    COLORREF SetLineColor(COLORREF color = CLR_DEFAULT) { return SetColor(TVM_SETLINECOLOR, color); }

private:
    BOOL Ask(UINT message, UINT wParam, const void* record) const {
        return static_cast<BOOL>(SendMessage(message, wParam, reinterpret_cast<LPARAM>(record)));
    }
    /// The whole color counts, also as a sign for "none".
    COLORREF SetColor(UINT message, COLORREF color) {
        return static_cast<COLORREF>(SendMessage(message, 0, static_cast<LPARAM>(color)));
    }
};
