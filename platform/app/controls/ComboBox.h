#pragma once

#include "platform/app/controls/StringListCtrl.h"

class CComboBox : public StringListCtrl<kComboBoxMessages> {
    DECLARE_DYNAMIC(CComboBox)

public:
    /// The height is that with the open list.
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) {
        return CWnd::Create(u"ComboBox", nullptr, style, rect, parent, id);
    }

    int GetLBText(int index, LPTSTR buffer) const { return TextInto(index, buffer); }
    void GetLBText(int index, CString& text) const { TextInto(index, text); }
    int GetLBTextLen(int index) const { return TextLength(index); }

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
    BOOL GetComboBoxInfo(COMBOBOXINFO* info) const {
        return Ask(CB_GETCOMBOBOXINFO, 0, reinterpret_cast<LPARAM>(info));
    }

    void Cut() { SendMessage(WM_CUT); }
    void Copy() { SendMessage(WM_COPY); }
    void Paste() { SendMessage(WM_PASTE); }
    void Clear() { SendMessage(WM_CLEAR); }
};
