/*
 * Holds the longer tree calls, which put the values of one item into a record and send it through
 * InsertItem, GetItem or SetItem of the header. The mask in the record says which fields count,
 * and the control ignores the others. The readers start from a zeroed record, so fields that a
 * failed request leaves alone read as 0 and not as chance values.
 */
#include "platform/app/controls/TreeCtrl.h"

#include <cstring>

IMPLEMENT_DYNAMIC(CTreeCtrl, CWnd)

HTREEITEM CTreeCtrl::InsertItem(UINT mask, LPCTSTR text, int image, int selectedImage, UINT state, UINT stateMask,
                                LPARAM data, HTREEITEM parent, HTREEITEM after) {
    // The item's own handle is null here because the control makes it and returns it.
    TVINSERTSTRUCT item = {
        parent, after, {mask, nullptr, state, stateMask, const_cast<LPWSTR>(text), 0, image, selectedImage, 0, data}};
    return InsertItem(&item);
}

// Tries 260 characters of room, then 1040, and so on. A text of 300 first arrives cut to 259,
// which fills the room, and comes whole in the second round. cchTextMax starts at 0, so the first
// round always runs.
CString CTreeCtrl::GetItemText(HTREEITEM item) const {
    CString text;
    TVITEM asked{};
    asked.mask = TVIF_TEXT;
    asked.hItem = item;
    // The record does not tell the length: a text that fills its room may go on.
    for (int room = 260; text.GetLength() >= asked.cchTextMax - 1; room *= 4) {
        asked.pszText = text.GetBuffer(room);
        asked.cchTextMax = room;
        if (!GetItem(&asked)) {
            // Drops what an earlier, smaller round may have left, so a failure never returns half
            // a text.
            text.Empty();
            return text;
        }
        text.ReleaseBuffer();
    }
    return text;
}

BOOL CTreeCtrl::SetItemText(HTREEITEM item, LPCTSTR text) {
    const TVITEM changed = {TVIF_TEXT, item, 0, 0, const_cast<LPWSTR>(text), 0, 0, 0, 0, 0};
    return SetItem(&changed);
}

// 0 means either stored data of 0 or a failed request.
DWORD_PTR CTreeCtrl::GetItemData(HTREEITEM item) const {
    TVITEM asked{};
    asked.mask = TVIF_PARAM;
    asked.hItem = item;
    GetItem(&asked);
    return static_cast<DWORD_PTR>(asked.lParam);
}

BOOL CTreeCtrl::SetItemData(HTREEITEM item, DWORD_PTR data) {
    const TVITEM changed = {TVIF_PARAM, item, 0, 0, nullptr, 0, 0, 0, 0, static_cast<LPARAM>(data)};
    return SetItem(&changed);
}

BOOL CTreeCtrl::GetItemImage(HTREEITEM item, int& image, int& selectedImage) const {
    TVITEM asked{};
    asked.mask = TVIF_IMAGE | TVIF_SELECTEDIMAGE;
    asked.hItem = item;
    const BOOL found = GetItem(&asked);
    image = asked.iImage;
    selectedImage = asked.iSelectedImage;
    return found;
}

BOOL CTreeCtrl::SetItemImage(HTREEITEM item, int image, int selectedImage) {
    const TVITEM changed = {TVIF_IMAGE | TVIF_SELECTEDIMAGE, item, 0, 0, nullptr, 0, image, selectedImage, 0, 0};
    return SetItem(&changed);
}

BOOL CTreeCtrl::SetItemState(HTREEITEM item, UINT state, UINT mask) {
    const TVITEM changed = {TVIF_STATE, item, state, mask, nullptr, 0, 0, 0, 0, 0};
    return SetItem(&changed);
}

BOOL CTreeCtrl::ItemHasChildren(HTREEITEM item) const {
    TVITEM asked{};
    asked.mask = TVIF_CHILDREN;
    asked.hItem = item;
    GetItem(&asked);
    return asked.cChildren != 0;
}

HTREEITEM CTreeCtrl::HitTest(CPoint point, UINT* flags) const {
    TVHITTESTINFO place = {point, 0, nullptr};
    const HTREEITEM item = HitTest(&place);
    if (flags) {
        *flags = place.flags;
    }
    return item;
}

BOOL CTreeCtrl::GetItemRect(HTREEITEM item, RECT* rect, BOOL onlyText) const {
    // The message expects the item's handle in the first bytes of the rectangle that it then
    // fills, so rect is both input and output. memcpy avoids writing through a pointer of the
    // wrong type.
    std::memcpy(rect, &item, sizeof item);
    return Ask(TVM_GETITEMRECT, static_cast<UINT>(onlyText), rect);
}
