/*
 * Lets one template serve list boxes and combo boxes, which offer the same operations under
 * different message numbers. The table given as template argument supplies the numbers, and most
 * methods send them through Ask, which cuts the answer to int. Texts and item data stay in the
 * control. Notifications for lists drawn by the program come in through OnChildNotify, which
 * offers them to HandleOwnerDrawing before the base class.
 */
#pragma once

#include <algorithm>

#include "platform/app/controls/OwnerDrawing.h"
#include "platform/app/core/Wnd.h"
#include "platform/controls/boxes/ComboBoxMessages.h"
#include "platform/controls/boxes/ListBoxMessages.h"

/// What list boxes and combo boxes do alike, under numbers of their own.
struct StringListMessages {
    // The tables below are filled by position and all fields are UINT, so a field that is added or
    // moved here must move in both tables too; the compiler would not notice a swap.
    UINT getCount, add, insert, remove, reset;
    UINT find, findExact, getText, getTextLength, getData, setData;
    UINT getSelection, setSelection, select, getItemHeight, setItemHeight;
};
inline constexpr StringListMessages kListBoxMessages = {
    LB_GETCOUNT,        LB_ADDSTRING,    LB_INSERTSTRING,  LB_DELETESTRING, LB_RESETCONTENT, LB_FINDSTRING,
    LB_FINDSTRINGEXACT, LB_GETTEXT,      LB_GETTEXTLEN,    LB_GETITEMDATA,  LB_SETITEMDATA,  LB_GETCURSEL,
    LB_SETCURSEL,       LB_SELECTSTRING, LB_GETITEMHEIGHT, LB_SETITEMHEIGHT};
inline constexpr StringListMessages kComboBoxMessages = {
    CB_GETCOUNT,        CB_ADDSTRING,    CB_INSERTSTRING,  CB_DELETESTRING, CB_RESETCONTENT, CB_FINDSTRING,
    CB_FINDSTRINGEXACT, CB_GETLBTEXT,    CB_GETLBTEXTLEN,  CB_GETITEMDATA,  CB_SETITEMDATA,  CB_GETCURSEL,
    CB_SETCURSEL,       CB_SELECTSTRING, CB_GETITEMHEIGHT, CB_SETITEMHEIGHT};

/// A control with a list of texts. Searches begin behind `after` and go round, without regard to case.
template <const StringListMessages& kMessages>
class StringListCtrl : public CWnd {
public:
    int GetCount() const { return Ask(kMessages.getCount); }
    int AddString(LPCTSTR text) { return Ask(kMessages.add, 0, reinterpret_cast<LPARAM>(text)); }
    // Index -1 appends at the end. Unlike AddString, this does not sort the text in.
    int InsertString(int index, LPCTSTR text) { return Ask(kMessages.insert, index, reinterpret_cast<LPARAM>(text)); }
    int DeleteString(UINT index) { return Ask(kMessages.remove, static_cast<int>(index)); }
    void ResetContent() { SendMessage(kMessages.reset); }
    int FindString(int after, LPCTSTR prefix) const {
        return Ask(kMessages.find, after, reinterpret_cast<LPARAM>(prefix));
    }
    int FindStringExact(int after, LPCTSTR text) const {
        return Ask(kMessages.findExact, after, reinterpret_cast<LPARAM>(text));
    }
    // Goes past Ask, which would cut a 64-bit value or pointer to 32 bits. A failure answers -1,
    // the same as stored data of -1.
    DWORD_PTR GetItemData(int index) const {
        return static_cast<DWORD_PTR>(SendMessage(kMessages.getData, static_cast<WPARAM>(index)));
    }
    int SetItemData(int index, DWORD_PTR data) { return Ask(kMessages.setData, index, static_cast<LPARAM>(data)); }
    void* GetItemDataPtr(int index) const { return reinterpret_cast<void*>(GetItemData(index)); }
    int SetItemDataPtr(int index, void* data) { return SetItemData(index, reinterpret_cast<DWORD_PTR>(data)); }

    int GetCurSel() const { return Ask(kMessages.getSelection); }
    // Index -1 clears the selection, and the control then answers -1 although nothing failed.
    int SetCurSel(int index) { return Ask(kMessages.setSelection, index); }
    int SelectString(int after, LPCTSTR prefix) {
        return Ask(kMessages.select, after, reinterpret_cast<LPARAM>(prefix));
    }
    /// Index -1: the field of a combo box.
    int GetItemHeight(int index) const { return Ask(kMessages.getItemHeight, index); }
    int SetItemHeight(int index, UINT height) {
        return Ask(kMessages.setItemHeight, index, static_cast<LPARAM>(height));
    }

    // For lists that the program draws.
    virtual void DrawItem(LPDRAWITEMSTRUCT) {}
    virtual void MeasureItem(LPMEASUREITEMSTRUCT) {}
    // 0 means equal; a sorted list overrides this to answer negative for before and positive for
    // after.
    virtual int CompareItem(LPCOMPAREITEMSTRUCT) { return 0; }
    virtual void DeleteItem(LPDELETEITEMSTRUCT) {}

protected:
    BOOL OnChildNotify(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override {
        return HandleOwnerDrawing(*this, message, lParam, result) ||
               CWnd::OnChildNotify(message, wParam, lParam, result);
    }

    // The number is widened with its sign, so -1 still arrives as -1. Failures come back negative:
    // -1 in general, -2 when there is no room for a new text.
    int Ask(UINT message, int number = 0, LPARAM lParam = 0) const {
        return static_cast<int>(SendMessage(message, static_cast<WPARAM>(number), lParam));
    }
    int TextLength(int index) const { return Ask(kMessages.getTextLength, index); }
    // The buffer must hold TextLength(index) characters and the terminating null.
    int TextInto(int index, LPTSTR buffer) const {
        return Ask(kMessages.getText, index, reinterpret_cast<LPARAM>(buffer));
    }
    void TextInto(int index, CString& text) const {
        // A bad index gives the length -1, which max turns into 0 so that no negative size is
        // requested. ReleaseBuffer then sets the final length by the null in the buffer.
        TextInto(index, text.GetBufferSetLength(std::max(0, TextLength(index))));
        text.ReleaseBuffer();
    }
};
