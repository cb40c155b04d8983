#include "platform/app/controls/ToolTipCtrl.h"

#include "platform/base/resources/Resource.h"

IMPLEMENT_DYNCREATE(CToolTipCtrl, CWnd)

BOOL CToolTipCtrl::Create(CWnd* parent, DWORD style) {
    return CWnd::CreateEx(0, TOOLTIPS_CLASS, nullptr, WS_POPUP | style, 0, 0, 0, 0, parent->GetSafeHwnd(), nullptr);
}

TOOLINFO CToolTipCtrl::ToolOf(CWnd* window, UINT_PTR id) {
    TOOLINFO tool{};
    tool.cbSize = sizeof tool;
    tool.hwnd = window->GetSafeHwnd();
    tool.uId = id;
    if (id == 0) {
        tool.uFlags = TTF_IDISHWND;
        tool.hwnd = ::GetParent(window->GetSafeHwnd());
        tool.uId = reinterpret_cast<UINT_PTR>(window->GetSafeHwnd());
    }
    return tool;
}

BOOL CToolTipCtrl::AddTool(CWnd* window, LPCTSTR text, const RECT* rect, UINT_PTR id) {
    TOOLINFO tool = ToolOf(window, id);
    if (rect) {
        tool.rect = *rect;
    }
    tool.hinst = AfxGetResourceHandle();
    tool.lpszText = const_cast<LPWSTR>(text);
    return static_cast<BOOL>(SendMessage(TTM_ADDTOOL, 0, reinterpret_cast<LPARAM>(&tool)));
}

void CToolTipCtrl::DelTool(CWnd* window, UINT_PTR id) {
    TOOLINFO tool = ToolOf(window, id);
    SendMessage(TTM_DELTOOL, 0, reinterpret_cast<LPARAM>(&tool));
}

void CToolTipCtrl::SetToolRect(CWnd* window, UINT_PTR id, const RECT* rect) {
    TOOLINFO tool = ToolOf(window, id);
    tool.rect = *rect;
    SendMessage(TTM_NEWTOOLRECT, 0, reinterpret_cast<LPARAM>(&tool));
}

void CToolTipCtrl::UpdateTipText(LPCTSTR text, CWnd* window, UINT_PTR id) {
    TOOLINFO tool = ToolOf(window, id);
    tool.hinst = AfxGetResourceHandle();
    tool.lpszText = const_cast<LPWSTR>(text);
    SendMessage(TTM_UPDATETIPTEXT, 0, reinterpret_cast<LPARAM>(&tool));
}

void CToolTipCtrl::GetText(CString& text, CWnd* window, UINT_PTR id) const {
    constexpr int kLongest = 1024;
    TOOLINFO tool = ToolOf(window, id);
    tool.lpszText = text.GetBuffer(kLongest);
    SendMessage(TTM_GETTEXT, kLongest, reinterpret_cast<LPARAM>(&tool));
    text.ReleaseBuffer();
}

BOOL CToolTipCtrl::GetToolInfo(TOOLINFO& tool, CWnd* window, UINT_PTR id) const {
    tool = ToolOf(window, id);
    return static_cast<BOOL>(SendMessage(TTM_GETTOOLINFO, 0, reinterpret_cast<LPARAM>(&tool)));
}
