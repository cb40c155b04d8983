#pragma once

#include "platform/app/controls/Edit.h"
#include "platform/controls/edit/RichEditMessages.h"

/// An edit for plain text with colours of its own. It tells of changes only when its event mask asks for that.
class CRichEditCtrl : public CEdit {
    DECLARE_DYNAMIC(CRichEditCtrl)

public:
    BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) override {
        return CWnd::Create(RICHEDIT_CLASS, nullptr, style, rect, parent, id);
    }

    BOOL SetTextMode(UINT mode) { return SendMessage(EM_SETTEXTMODE, mode) == 0; }
    DWORD GetEventMask() const { return static_cast<DWORD>(SendMessage(EM_GETEVENTMASK)); }
    /// These two answer the former value.
    DWORD SetEventMask(DWORD mask) { return static_cast<DWORD>(SendMessage(EM_SETEVENTMASK, 0, mask)); }
    COLORREF SetBackgroundColor(BOOL useSystemColor, COLORREF color) {
        return static_cast<COLORREF>(SendMessage(EM_SETBKGNDCOLOR, static_cast<WPARAM>(useSystemColor), color));
    }
    DWORD GetDefaultCharFormat(CHARFORMAT& format) const {
        return static_cast<DWORD>(SendMessage(EM_GETCHARFORMAT, SCF_DEFAULT, reinterpret_cast<LPARAM>(&format)));
    }
    BOOL SetDefaultCharFormat(const CHARFORMAT& format) {
        return static_cast<BOOL>(SendMessage(EM_SETCHARFORMAT, SCF_DEFAULT, reinterpret_cast<LPARAM>(&format)));
    }

    using CEdit::GetSel;
    using CEdit::SetSel;
    void GetSel(CHARRANGE& range) const { SendMessage(EM_EXGETSEL, 0, reinterpret_cast<LPARAM>(&range)); }
    void SetSel(const CHARRANGE& range) { SendMessage(EM_EXSETSEL, 0, reinterpret_cast<LPARAM>(&range)); }
};
