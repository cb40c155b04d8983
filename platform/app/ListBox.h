#pragma once

#include <algorithm>

#include "platform/app/OwnerDrawing.h"
#include "platform/app/Wnd.h"
#include "platform/controls/ListBoxMessages.h"

class CListBox : public CWnd {
    DECLARE_DYNAMIC(CListBox)

public:
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) {
        return CWnd::Create(u"ListBox", nullptr, style, rect, parent, id);
    }

    int GetCount() const { return Ask(LB_GETCOUNT); }
    int AddString(LPCTSTR text) { return Ask(LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text)); }
    int InsertString(int index, LPCTSTR text) { return Ask(LB_INSERTSTRING, index, reinterpret_cast<LPARAM>(text)); }
    int DeleteString(UINT index) { return Ask(LB_DELETESTRING, static_cast<int>(index)); }
    void ResetContent() { SendMessage(LB_RESETCONTENT); }
    /// The search begins behind `after` and goes round; without regard to case.
    int FindString(int after, LPCTSTR prefix) const {
        return Ask(LB_FINDSTRING, after, reinterpret_cast<LPARAM>(prefix));
    }
    int FindStringExact(int after, LPCTSTR text) const {
        return Ask(LB_FINDSTRINGEXACT, after, reinterpret_cast<LPARAM>(text));
    }
    int GetText(int index, LPTSTR buffer) const { return Ask(LB_GETTEXT, index, reinterpret_cast<LPARAM>(buffer)); }
    void GetText(int index, CString& text) const {
        GetText(index, text.GetBufferSetLength(std::max(0, GetTextLen(index))));
        text.ReleaseBuffer();
    }
    int GetTextLen(int index) const { return Ask(LB_GETTEXTLEN, index); }
    DWORD_PTR GetItemData(int index) const {
        return static_cast<DWORD_PTR>(SendMessage(LB_GETITEMDATA, static_cast<WPARAM>(index)));
    }
    int SetItemData(int index, DWORD_PTR data) { return Ask(LB_SETITEMDATA, index, static_cast<LPARAM>(data)); }
    void* GetItemDataPtr(int index) const { return reinterpret_cast<void*>(GetItemData(index)); }
    int SetItemDataPtr(int index, void* data) { return SetItemData(index, reinterpret_cast<DWORD_PTR>(data)); }

    int GetCurSel() const { return Ask(LB_GETCURSEL); }
    int SetCurSel(int index) { return Ask(LB_SETCURSEL, index); }
    int SelectString(int after, LPCTSTR prefix) {
        return Ask(LB_SELECTSTRING, after, reinterpret_cast<LPARAM>(prefix));
    }
    // Lists with multiple selection:
    int GetSel(int index) const { return Ask(LB_GETSEL, index); }
    int SetSel(int index, BOOL select = TRUE) { return Ask(LB_SETSEL, select, index); }
    int SelItemRange(BOOL select, int first, int last) {
        return select ? Ask(LB_SELITEMRANGEEX, first, last) : Ask(LB_SELITEMRANGEEX, last, first);
    }
    int GetSelCount() const { return Ask(LB_GETSELCOUNT); }
    int GetSelItems(int most, int* indexes) const {
        return Ask(LB_GETSELITEMS, most, reinterpret_cast<LPARAM>(indexes));
    }
    int GetCaretIndex() const { return Ask(LB_GETCARETINDEX); }
    int SetCaretIndex(int index) { return Ask(LB_SETCARETINDEX, index); }

    int GetTopIndex() const { return Ask(LB_GETTOPINDEX); }
    int SetTopIndex(int index) { return Ask(LB_SETTOPINDEX, index); }
    int GetItemHeight(int index) const { return Ask(LB_GETITEMHEIGHT, index); }
    int SetItemHeight(int index, UINT height) { return Ask(LB_SETITEMHEIGHT, index, static_cast<LPARAM>(height)); }
    int GetItemRect(int index, RECT* rect) const { return Ask(LB_GETITEMRECT, index, reinterpret_cast<LPARAM>(rect)); }
    UINT ItemFromPoint(CPoint point, BOOL& outside) const {
        const auto answer = static_cast<DWORD_PTR>(SendMessage(
            LB_ITEMFROMPOINT, 0, MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y))));
        outside = HIWORD(answer) != 0;
        return LOWORD(answer);
    }
    int GetHorizontalExtent() const { return Ask(LB_GETHORIZONTALEXTENT); }
    void SetHorizontalExtent(int width) { Ask(LB_SETHORIZONTALEXTENT, width); }
    BOOL SetTabStops(int count, int* stops) { return Ask(LB_SETTABSTOPS, count, reinterpret_cast<LPARAM>(stops)); }

    // For lists that the program draws.
    virtual void DrawItem(LPDRAWITEMSTRUCT) {}
    virtual void MeasureItem(LPMEASUREITEMSTRUCT) {}
    virtual int CompareItem(LPCOMPAREITEMSTRUCT) { return 0; }
    virtual void DeleteItem(LPDELETEITEMSTRUCT) {}

protected:
    BOOL OnChildNotify(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override {
        return HandleOwnerDrawing(*this, message, lParam, result) ||
               CWnd::OnChildNotify(message, wParam, lParam, result);
    }

private:
    int Ask(UINT message, int number = 0, LPARAM lParam = 0) const {
        return static_cast<int>(SendMessage(message, static_cast<WPARAM>(number), lParam));
    }
};
