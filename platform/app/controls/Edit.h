#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/controls/edit/EditMessages.h"

/// A text that the user can change, of one line or many.
class CEdit : public CWnd {
    DECLARE_DYNAMIC(CEdit)

public:
    virtual BOOL Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) {
        return CWnd::Create(u"Edit", nullptr, style, rect, parent, id);
    }

    void GetSel(int& start, int& end) const {
        DWORD first = 0;
        DWORD last = 0;
        SendMessage(EM_GETSEL, reinterpret_cast<WPARAM>(&first), reinterpret_cast<LPARAM>(&last));
        start = static_cast<int>(first);
        end = static_cast<int>(last);
    }
    DWORD GetSel() const { return static_cast<DWORD>(SendMessage(EM_GETSEL)); }
    /// (0, -1) selects all.
    void SetSel(int start, int end, BOOL keepScrolling = FALSE) {
        SendMessage(EM_SETSEL, static_cast<WPARAM>(start), end);
        if (!keepScrolling) {
            SendMessage(EM_SCROLLCARET);
        }
    }
    void ReplaceSel(LPCTSTR text, BOOL canUndo = FALSE) {
        SendMessage(EM_REPLACESEL, static_cast<WPARAM>(canUndo), reinterpret_cast<LPARAM>(text));
    }
    int GetLineCount() const { return static_cast<int>(SendMessage(EM_GETLINECOUNT)); }
    /// -1: the line with the caret.
    int LineIndex(int line = -1) const {
        return static_cast<int>(SendMessage(EM_LINEINDEX, static_cast<WPARAM>(line)));
    }
    int LineFromChar(int index = -1) const {
        return static_cast<int>(SendMessage(EM_LINEFROMCHAR, static_cast<WPARAM>(index)));
    }
    int GetFirstVisibleLine() const { return static_cast<int>(SendMessage(EM_GETFIRSTVISIBLELINE)); }
    void LineScroll(int lines, int characters = 0) {
        SendMessage(EM_LINESCROLL, static_cast<WPARAM>(characters), lines);
    }
    CPoint PosFromChar(UINT index) const {
        const LRESULT place = SendMessage(EM_POSFROMCHAR, index);
        return {GET_X_LPARAM(place), GET_Y_LPARAM(place)};
    }
    DWORD GetMargins() const { return static_cast<DWORD>(SendMessage(EM_GETMARGINS)); }
    void SetMargins(UINT left, UINT right) {
        SendMessage(EM_SETMARGINS, EC_LEFTMARGIN | EC_RIGHTMARGIN, MAKELONG(left, right));
    }
    void GetRect(RECT* rect) const { SendMessage(EM_GETRECT, 0, reinterpret_cast<LPARAM>(rect)); }
    BOOL GetModify() const { return static_cast<BOOL>(SendMessage(EM_GETMODIFY)); }
    void SetModify(BOOL modified = TRUE) { SendMessage(EM_SETMODIFY, static_cast<WPARAM>(modified)); }
    BOOL SetReadOnly(BOOL readOnly = TRUE) {
        return static_cast<BOOL>(SendMessage(EM_SETREADONLY, static_cast<WPARAM>(readOnly)));
    }
    void SetLimitText(UINT most) { SendMessage(EM_SETLIMITTEXT, most); }
    void LimitText(int most = 0) { SendMessage(EM_LIMITTEXT, static_cast<WPARAM>(most)); }
    void SetPasswordChar(TCHAR sign) { SendMessage(EM_SETPASSWORDCHAR, sign); }
    BOOL SetCueBanner(LPCWSTR text, BOOL alsoWithFocus = FALSE) {
        return static_cast<BOOL>(
            SendMessage(EM_SETCUEBANNER, static_cast<WPARAM>(alsoWithFocus), reinterpret_cast<LPARAM>(text)));
    }
    BOOL ShowBalloonTip(LPCWSTR title, LPCWSTR text, int icon = TTI_NONE) {
        const EDITBALLOONTIP tip = {sizeof tip, title, text, icon};
        return static_cast<BOOL>(SendMessage(EM_SHOWBALLOONTIP, 0, reinterpret_cast<LPARAM>(&tip)));
    }

    BOOL CanUndo() const { return static_cast<BOOL>(SendMessage(EM_CANUNDO)); }
    BOOL Undo() { return static_cast<BOOL>(SendMessage(EM_UNDO)); }
    BOOL CanRedo() const { return static_cast<BOOL>(SendMessage(EM_CANREDO)); }
    /// Brings again what was taken back, until something else is changed.
    BOOL Redo() { return static_cast<BOOL>(SendMessage(EM_REDO)); }
    void EmptyUndoBuffer() { SendMessage(EM_EMPTYUNDOBUFFER); }
    void Cut() { SendMessage(WM_CUT); }
    void Copy() { SendMessage(WM_COPY); }
    void Paste() { SendMessage(WM_PASTE); }
    void Clear() { SendMessage(WM_CLEAR); }
};
