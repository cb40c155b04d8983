#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/controls/tips/ToolTipMessages.h"

/// Short explanations that appear beside the tools under the mouse.
class CToolTipCtrl : public CWnd {
    DECLARE_DYNCREATE(CToolTipCtrl)

public:
    using CWnd::Create;
    virtual BOOL Create(CWnd* parent, DWORD style = 0);

    // ---- tools: a whole window, or with an id a rectangle in one ----

    BOOL AddTool(CWnd* window, LPCTSTR text = LPSTR_TEXTCALLBACK, const RECT* rect = nullptr, UINT_PTR id = 0);
    BOOL AddTool(CWnd* window, UINT textId, const RECT* rect = nullptr, UINT_PTR id = 0) {
        return AddTool(window, MAKEINTRESOURCE(textId), rect, id);
    }
    void DelTool(CWnd* window, UINT_PTR id = 0);
    int GetToolCount() const { return static_cast<int>(SendMessage(TTM_GETTOOLCOUNT)); }
    void SetToolRect(CWnd* window, UINT_PTR id, const RECT* rect);
    void UpdateTipText(LPCTSTR text, CWnd* window, UINT_PTR id = 0);
    void UpdateTipText(UINT textId, CWnd* window, UINT_PTR id = 0) {
        UpdateTipText(MAKEINTRESOURCE(textId), window, id);
    }
    void GetText(CString& text, CWnd* window, UINT_PTR id = 0) const;
    BOOL GetToolInfo(TOOLINFO& tool, CWnd* window, UINT_PTR id = 0) const;
    void SetToolInfo(TOOLINFO* tool) { SendMessage(TTM_SETTOOLINFO, 0, reinterpret_cast<LPARAM>(tool)); }

    // ---- showing ----

    void Activate(BOOL on) { SendMessage(TTM_ACTIVATE, static_cast<WPARAM>(on)); }
    void RelayEvent(MSG* message) { SendMessage(TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(message)); }
    void Pop() { SendMessage(TTM_POP); }
    void Update() { SendMessage(TTM_UPDATE); }

    // ---- look and timing ----

    int GetDelayTime(DWORD kind) const { return static_cast<int>(SendMessage(TTM_GETDELAYTIME, kind)); }
    /// -1: the usual time.
    void SetDelayTime(DWORD kind, int milliseconds) {
        SendMessage(TTM_SETDELAYTIME, kind, MAKELPARAM(static_cast<DWORD_PTR>(milliseconds), 0));
    }
    void SetDelayTime(UINT milliseconds) { SetDelayTime(TTDT_AUTOMATIC, static_cast<int>(milliseconds)); }
    int GetMaxTipWidth() const { return static_cast<int>(SendMessage(TTM_GETMAXTIPWIDTH)); }
    /// -1: one line however long. Answers the former width.
    int SetMaxTipWidth(int width) { return static_cast<int>(SendMessage(TTM_SETMAXTIPWIDTH, 0, width)); }
    void GetMargin(RECT* margin) const { SendMessage(TTM_GETMARGIN, 0, reinterpret_cast<LPARAM>(margin)); }
    void SetMargin(const RECT* margin) { SendMessage(TTM_SETMARGIN, 0, reinterpret_cast<LPARAM>(margin)); }
    void SetTipBkColor(COLORREF color) { SendMessage(TTM_SETTIPBKCOLOR, color); }
    void SetTipTextColor(COLORREF color) { SendMessage(TTM_SETTIPTEXTCOLOR, color); }
    BOOL SetTitle(UINT icon, LPCTSTR title) {
        return static_cast<BOOL>(SendMessage(TTM_SETTITLE, icon, reinterpret_cast<LPARAM>(title)));
    }

private:
    static TOOLINFO ToolOf(CWnd* window, UINT_PTR id);
};
