#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/controls/common/Notifications.h"

struct TOOLINFO;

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
    int GetToolCount() const;
    void SetToolRect(CWnd* window, UINT_PTR id, const RECT* rect);
    void UpdateTipText(LPCTSTR text, CWnd* window, UINT_PTR id = 0);
    void UpdateTipText(UINT textId, CWnd* window, UINT_PTR id = 0) {
        UpdateTipText(MAKEINTRESOURCE(textId), window, id);
    }
    void GetText(CString& text, CWnd* window, UINT_PTR id = 0) const;
    BOOL GetToolInfo(TOOLINFO& tool, CWnd* window, UINT_PTR id = 0) const;
    void SetToolInfo(TOOLINFO* tool);

    // ---- showing ----

    void Activate(BOOL on);
    void RelayEvent(MSG* message);
    void Pop();
    void Update();

    // ---- look and timing ----

    int GetDelayTime(DWORD kind) const;
    /// -1: the usual time.
    void SetDelayTime(DWORD kind, int milliseconds);
    void SetDelayTime(UINT milliseconds);
    int GetMaxTipWidth() const;
    /// -1: one line however long. Answers the former width.
    int SetMaxTipWidth(int width);
    void GetMargin(RECT* margin) const;
    void SetMargin(const RECT* margin);
    void SetTipBkColor(COLORREF color);
    void SetTipTextColor(COLORREF color);
    BOOL SetTitle(UINT icon, LPCTSTR title);

private:
    static TOOLINFO ToolOf(CWnd* window, UINT_PTR id);
};
