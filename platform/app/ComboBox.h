#pragma once

#include <algorithm>

#include "platform/app/OwnerDrawing.h"
#include "platform/app/Wnd.h"
#include "platform/controls/ComboBoxMessages.h"

class CComboBox : public CWnd {
    DECLARE_DYNAMIC(CComboBox)

public:
    /// The height is that with the open list.
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) {
        return CWnd::Create(u"ComboBox", nullptr, style, rect, parent, id);
    }

    int GetCount() const { return Ask(CB_GETCOUNT); }
    int AddString(LPCTSTR text) { return Ask(CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text)); }
    int InsertString(int index, LPCTSTR text) { return Ask(CB_INSERTSTRING, index, reinterpret_cast<LPARAM>(text)); }
    int DeleteString(UINT index) { return Ask(CB_DELETESTRING, static_cast<int>(index)); }
    void ResetContent() { SendMessage(CB_RESETCONTENT); }
    /// The search begins behind `after` and goes round; without regard to case.
    int FindString(int after, LPCTSTR prefix) const {
        return Ask(CB_FINDSTRING, after, reinterpret_cast<LPARAM>(prefix));
    }
    int FindStringExact(int after, LPCTSTR text) const {
        return Ask(CB_FINDSTRINGEXACT, after, reinterpret_cast<LPARAM>(text));
    }
    int GetLBText(int index, LPTSTR buffer) const { return Ask(CB_GETLBTEXT, index, reinterpret_cast<LPARAM>(buffer)); }
    void GetLBText(int index, CString& text) const {
        GetLBText(index, text.GetBufferSetLength(std::max(0, GetLBTextLen(index))));
        text.ReleaseBuffer();
    }
    int GetLBTextLen(int index) const { return Ask(CB_GETLBTEXTLEN, index); }
    DWORD_PTR GetItemData(int index) const {
        return static_cast<DWORD_PTR>(SendMessage(CB_GETITEMDATA, static_cast<WPARAM>(index)));
    }
    int SetItemData(int index, DWORD_PTR data) { return Ask(CB_SETITEMDATA, index, static_cast<LPARAM>(data)); }
    void* GetItemDataPtr(int index) const { return reinterpret_cast<void*>(GetItemData(index)); }
    int SetItemDataPtr(int index, void* data) { return SetItemData(index, reinterpret_cast<DWORD_PTR>(data)); }

    int GetCurSel() const { return Ask(CB_GETCURSEL); }
    int SetCurSel(int index) { return Ask(CB_SETCURSEL, index); }
    int SelectString(int after, LPCTSTR prefix) {
        return Ask(CB_SELECTSTRING, after, reinterpret_cast<LPARAM>(prefix));
    }
    /// Of the edit part: start in the low word, end in the high one.
    DWORD GetEditSel() const { return static_cast<DWORD>(SendMessage(CB_GETEDITSEL)); }
    BOOL SetEditSel(int start, int end) {
        return Ask(CB_SETEDITSEL, 0, MAKELPARAM(static_cast<DWORD_PTR>(start), static_cast<DWORD_PTR>(end)));
    }
    BOOL LimitText(int length) { return Ask(CB_LIMITTEXT, length); }
    BOOL SetCueBanner(LPCTSTR text) { return Ask(CB_SETCUEBANNER, 0, reinterpret_cast<LPARAM>(text)); }

    void ShowDropDown(BOOL show = TRUE) { Ask(CB_SHOWDROPDOWN, show); }
    BOOL GetDroppedState() const { return Ask(CB_GETDROPPEDSTATE); }
    void GetDroppedControlRect(RECT* rect) const {
        SendMessage(CB_GETDROPPEDCONTROLRECT, 0, reinterpret_cast<LPARAM>(rect));
    }
    int GetDroppedWidth() const { return Ask(CB_GETDROPPEDWIDTH); }
    int SetDroppedWidth(UINT width) { return Ask(CB_SETDROPPEDWIDTH, static_cast<int>(width)); }
    /// Index -1: the field.
    int GetItemHeight(int index) const { return Ask(CB_GETITEMHEIGHT, index); }
    int SetItemHeight(int index, UINT height) { return Ask(CB_SETITEMHEIGHT, index, static_cast<LPARAM>(height)); }
    BOOL GetComboBoxInfo(COMBOBOXINFO* info) const {
        return Ask(CB_GETCOMBOBOXINFO, 0, reinterpret_cast<LPARAM>(info));
    }

    void Cut() { SendMessage(WM_CUT); }
    void Copy() { SendMessage(WM_COPY); }
    void Paste() { SendMessage(WM_PASTE); }
    void Clear() { SendMessage(WM_CLEAR); }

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
