#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/app/drawing/ImageList.h"
#include "platform/controls/simple/TabMessages.h"

/// A row of tabs above an area for pages.
class CTabCtrl : public CWnd {
    DECLARE_DYNAMIC(CTabCtrl)

public:
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) {
        return CWnd::Create(WC_TABCONTROL, nullptr, style, rect, parent, id);
    }

    int GetItemCount() const { return Ask(TCM_GETITEMCOUNT); }
    BOOL GetItem(int index, TCITEM* item) const { return Ask(TCM_GETITEM, index, item); }
    BOOL SetItem(int index, const TCITEM* item) { return Ask(TCM_SETITEM, index, item); }
    /// These answer the new tab's index, or -1.
    int InsertItem(int index, const TCITEM* item) { return Ask(TCM_INSERTITEM, index, item); }
    int InsertItem(int index, LPCTSTR text, int image = -1) {
        const TCITEM item = {TCIF_TEXT | TCIF_IMAGE, 0, 0, const_cast<LPWSTR>(text), 0, image, 0};
        return InsertItem(index, &item);
    }
    BOOL DeleteItem(int index) { return Ask(TCM_DELETEITEM, index); }
    BOOL DeleteAllItems() { return Ask(TCM_DELETEALLITEMS); }

    int GetCurSel() const { return Ask(TCM_GETCURSEL); }
    /// Tells the parent nothing; answers the former tab.
    int SetCurSel(int index) { return Ask(TCM_SETCURSEL, index); }
    int GetCurFocus() const { return Ask(TCM_GETCURFOCUS); }
    /// Like a choice of the user.
    void SetCurFocus(int index) { Ask(TCM_SETCURFOCUS, index); }

    BOOL GetItemRect(int index, RECT* rect) const { return Ask(TCM_GETITEMRECT, index, rect); }
    int GetRowCount() const { return Ask(TCM_GETROWCOUNT); }
    int HitTest(TCHITTESTINFO* place) const { return Ask(TCM_HITTEST, 0, place); }
    /// TRUE: from a page's area to the whole control's; FALSE: back.
    void AdjustRect(BOOL larger, RECT* rect) const { Ask(TCM_ADJUSTRECT, larger, rect); }

    /// The list stays the caller's; answers the former one.
    HIMAGELIST SetImageList(CImageList* images) {
        return reinterpret_cast<HIMAGELIST>(
            SendMessage(TCM_SETIMAGELIST, 0, reinterpret_cast<LPARAM>(images ? images->GetSafeHandle() : nullptr)));
    }
    HIMAGELIST GetImageList() const { return reinterpret_cast<HIMAGELIST>(SendMessage(TCM_GETIMAGELIST)); }

private:
    int Ask(UINT message, int index = 0, const void* record = nullptr) const {
        return static_cast<int>(SendMessage(message, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(record)));
    }
};
