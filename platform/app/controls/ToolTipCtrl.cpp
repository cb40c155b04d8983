/*
 * Drives the tooltip control by messages. The control keeps the tools and knows them by a window
 * handle and an id, so the methods about one tool build that key with ToolOf, add a text or
 * rectangle where needed, and send the record. Later calls must therefore name a tool by the same
 * window and id as AddTool did. The remaining methods pass settings for the whole control straight
 * on.
 */
#include "platform/app/controls/ToolTipCtrl.h"

#include "platform/base/resources/Resource.h"
#include "platform/controls/tips/ToolTipMessages.h"

IMPLEMENT_DYNCREATE(CToolTipCtrl, CWnd)

BOOL CToolTipCtrl::Create(CWnd* parent, DWORD style) {
    // Position and size are 0 because the control places and sizes itself when it shows a tip.
    return CWnd::CreateEx(0, TOOLTIPS_CLASS, nullptr, WS_POPUP | style, 0, 0, 0, 0, parent->GetSafeHwnd(), nullptr);
}

// Id 0 stands for the whole window: the key is then the parent's handle with the window's own
// handle as id, marked by TTF_IDISHWND. Another id names a rectangle inside the window: id 7 gives
// the window itself as hwnd and 7 as uId.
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

// The record carries no TTF_SUBCLASS, so the control learns of the mouse through RelayEvent.
BOOL CToolTipCtrl::AddTool(CWnd* window, LPCTSTR text, const RECT* rect, UINT_PTR id) {
    TOOLINFO tool = ToolOf(window, id);
    if (rect) {
        tool.rect = *rect;
    }
    // Needed when text is a resource number instead of a pointer: the string is then loaded from
    // this module.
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
    // kLongest counts the null as well, so at most 1023 characters arrive. ReleaseBuffer must
    // follow the message, because it takes the length from the null written there.
    tool.lpszText = text.GetBuffer(kLongest);
    SendMessage(TTM_GETTEXT, kLongest, reinterpret_cast<LPARAM>(&tool));
    text.ReleaseBuffer();
}

BOOL CToolTipCtrl::GetToolInfo(TOOLINFO& tool, CWnd* window, UINT_PTR id) const {
    // Replaces the caller's whole record with the key, so nothing set in it beforehand survives.
    tool = ToolOf(window, id);
    return static_cast<BOOL>(SendMessage(TTM_GETTOOLINFO, 0, reinterpret_cast<LPARAM>(&tool)));
}

int CToolTipCtrl::GetToolCount() const {
    return static_cast<int>(SendMessage(TTM_GETTOOLCOUNT));
}

// The record must be complete, with key and cbSize; one filled by GetToolInfo and then altered
// will do.
void CToolTipCtrl::SetToolInfo(TOOLINFO* tool) {
    SendMessage(TTM_SETTOOLINFO, 0, reinterpret_cast<LPARAM>(tool));
}

void CToolTipCtrl::Activate(BOOL on) {
    SendMessage(TTM_ACTIVATE, static_cast<WPARAM>(on));
}

void CToolTipCtrl::RelayEvent(MSG* message) {
    SendMessage(TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(message));
}

void CToolTipCtrl::Pop() {
    SendMessage(TTM_POP);
}

void CToolTipCtrl::Update() {
    SendMessage(TTM_UPDATE);
}

int CToolTipCtrl::GetDelayTime(DWORD kind) const {
    return static_cast<int>(SendMessage(TTM_GETDELAYTIME, kind));
}

void CToolTipCtrl::SetDelayTime(DWORD kind, int milliseconds) {
    // Only the low word carries the time: -1 becomes 0x0000FFFF, which reads as -1 in signed 16
    // bits.
    SendMessage(TTM_SETDELAYTIME, kind, MAKELPARAM(static_cast<DWORD_PTR>(milliseconds), 0));
}

void CToolTipCtrl::SetDelayTime(UINT milliseconds) {
    // From this one value the control derives the initial, reshow and autopop times.
    SetDelayTime(TTDT_AUTOMATIC, static_cast<int>(milliseconds));
}

int CToolTipCtrl::GetMaxTipWidth() const {
    return static_cast<int>(SendMessage(TTM_GETMAXTIPWIDTH));
}

int CToolTipCtrl::SetMaxTipWidth(int width) {
    return static_cast<int>(SendMessage(TTM_SETMAXTIPWIDTH, 0, width));
}

void CToolTipCtrl::GetMargin(RECT* margin) const {
    SendMessage(TTM_GETMARGIN, 0, reinterpret_cast<LPARAM>(margin));
}

void CToolTipCtrl::SetMargin(const RECT* margin) {
    SendMessage(TTM_SETMARGIN, 0, reinterpret_cast<LPARAM>(margin));
}

void CToolTipCtrl::SetTipBkColor(COLORREF color) {
    SendMessage(TTM_SETTIPBKCOLOR, color);
}

void CToolTipCtrl::SetTipTextColor(COLORREF color) {
    SendMessage(TTM_SETTIPTEXTCOLOR, color);
}

BOOL CToolTipCtrl::SetTitle(UINT icon, LPCTSTR title) {
    return static_cast<BOOL>(SendMessage(TTM_SETTITLE, icon, reinterpret_cast<LPARAM>(title)));
}
