#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/app/drawing/ImageList.h"
#include "platform/controls/views/HeaderMessages.h"

class CHeaderCtrl : public CWnd {
    DECLARE_DYNAMIC(CHeaderCtrl)

public:
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) {
        return CWnd::Create(WC_HEADER, nullptr, style, rect, parent, id);
    }

    int GetItemCount() const { return static_cast<int>(SendMessage(HDM_GETITEMCOUNT)); }
    int InsertItem(int index, HDITEM* item) {
        return static_cast<int>(
            SendMessage(HDM_INSERTITEM, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(item)));
    }
    BOOL DeleteItem(int index) { return Do(HDM_DELETEITEM, index, nullptr); }
    BOOL GetItem(int index, HDITEM* item) const { return Do(HDM_GETITEM, index, item); }
    BOOL SetItem(int index, HDITEM* item) { return Do(HDM_SETITEM, index, item); }
    BOOL GetItemRect(int index, RECT* rect) const { return Do(HDM_GETITEMRECT, index, rect); }
    int HitTest(HDHITTESTINFO* hit) { return static_cast<int>(Do(HDM_HITTEST, 0, hit)); }
    BOOL Layout(HDLAYOUT* layout) { return Do(HDM_LAYOUT, 0, layout); }
    /// Null when there is none.
    HIMAGELIST GetImageList() const { return reinterpret_cast<HIMAGELIST>(SendMessage(HDM_GETIMAGELIST)); }
    HIMAGELIST SetImageList(CImageList* images) {
        return reinterpret_cast<HIMAGELIST>(
            SendMessage(HDM_SETIMAGELIST, 0, reinterpret_cast<LPARAM>(images->GetSafeHandle())));
    }

private:
    BOOL Do(UINT message, int index, void* record) const {
        return static_cast<BOOL>(SendMessage(message, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(record)));
    }
};
