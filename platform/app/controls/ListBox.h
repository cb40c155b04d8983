#pragma once

#include "platform/app/controls/StringListCtrl.h"

class CListBox : public StringListCtrl<kListBoxMessages> {
    DECLARE_DYNAMIC(CListBox)

public:
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) {
        return CWnd::Create(u"ListBox", nullptr, style, rect, parent, id);
    }

    int GetText(int index, LPTSTR buffer) const { return TextInto(index, buffer); }
    void GetText(int index, CString& text) const { TextInto(index, text); }
    int GetTextLen(int index) const { return TextLength(index); }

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
};
