#include "platform/app/core/Wnd.h"

#include "platform/app/core/WinThread.h"

IMPLEMENT_DYNCREATE(CWnd, CCmdTarget)

// ---- the tree ----

CWnd* CWnd::GetOwner() const {
    return m_hWndOwner ? FromHandle(m_hWndOwner) : GetParent();
}

CWnd* CWnd::GetDescendantWindow(int id, BOOL onlyPermanent) const {
    for (HWND child = ::GetTopWindow(m_hWnd); child; child = ::GetWindow(child, GW_HWNDNEXT)) {
        CWnd* const permanent = FromHandlePermanent(child);
        if (::GetDlgCtrlID(child) == id && (permanent || !onlyPermanent)) {
            return permanent ? permanent : FromHandle(child);
        }
        CWnd* const found = FromHandle(child)->GetDescendantWindow(id, onlyPermanent);
        if (found) {
            return found;
        }
    }
    return nullptr;
}

CWnd* CWnd::GetTopLevelParent() const {
    return FromHandle(::GetAncestor(m_hWnd, GA_ROOTOWNER));
}

CWnd* CWnd::GetTopLevelOwner() const {
    HWND window = ::GetAncestor(m_hWnd, GA_ROOT);
    while (const HWND owner = ::GetWindow(window, GW_OWNER)) {
        window = owner;
    }
    return FromHandle(window);
}

void CWnd::SendMessageToDescendants(UINT message, WPARAM wParam, LPARAM lParam, BOOL deep, BOOL onlyPermanent) {
    // A handler may destroy its window, and the next one with it.
    for (HWND child = ::GetTopWindow(m_hWnd), next; child; child = next) {
        next = ::GetWindow(child, GW_HWNDNEXT);
        if (!onlyPermanent) {
            ::SendMessage(child, message, wParam, lParam);
        } else if (CWnd* const window = FromHandlePermanent(child)) {
            AfxCallWndProc(window, child, message, wParam, lParam);
        }
        if (deep && ::IsWindow(child)) {
            FromHandle(child)->SendMessageToDescendants(message, wParam, lParam, deep, onlyPermanent);
        }
        if (next && !::IsWindow(next)) {
            return;
        }
    }
}

// ---- styles and texts ----

BOOL CWnd::ModifyStyle(DWORD remove, DWORD add, UINT positionFlags) {
    return ModifyStyleBits(GWL_STYLE, remove, add, positionFlags);
}

BOOL CWnd::ModifyStyleEx(DWORD remove, DWORD add, UINT positionFlags) {
    return ModifyStyleBits(GWL_EXSTYLE, remove, add, positionFlags);
}

BOOL CWnd::ModifyStyleBits(int index, DWORD remove, DWORD add, UINT positionFlags) {
    const auto former = static_cast<DWORD>(::GetWindowLong(m_hWnd, index));
    const DWORD style = (former & ~remove) | add;
    if (style == former) {
        return FALSE;
    }
    ::SetWindowLong(m_hWnd, index, static_cast<LONG>(style));
    if (positionFlags) {
        ::SetWindowPos(m_hWnd, nullptr, 0, 0, 0, 0,
                       SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | positionFlags);
    }
    return TRUE;
}

void CWnd::GetWindowText(CString& text) const {
    const int length = ::GetWindowTextLength(m_hWnd);
    ::GetWindowText(m_hWnd, text.GetBuffer(length), length + 1);
    text.ReleaseBuffer();
}

int CWnd::GetDlgItemText(int id, CString& text) const {
    const CWnd* const control = GetDlgItem(id);
    text.Empty();
    if (control) {
        control->GetWindowText(text);
    }
    return text.GetLength();
}

int CWnd::GetCheckedRadioButton(int first, int last) const {
    for (int id = first; id <= last; ++id) {
        if (IsDlgButtonChecked(id)) {
            return id;
        }
    }
    return 0;
}

void CWnd::SetFont(CFont* font, BOOL redraw) {
    SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(font ? font->m_hObject : nullptr), redraw);
}

// ---- messages ----

BOOL CWnd::WalkPreTranslateTree(HWND stop, MSG* message) {
    for (HWND window = message->hwnd; window; window = ::GetAncestor(window, GA_PARENT)) {
        CWnd* const object = FromHandlePermanent(window);
        if (object && object->PreTranslateMessage(message)) {
            return TRUE;
        }
        if (window == stop) {
            break;
        }
    }
    return FALSE;
}

// ---- place ----

void CWnd::MapRect(HWND from, HWND to, RECT* rect) {
    ::MapWindowPoints(from, to, reinterpret_cast<POINT*>(rect), 2);
    if (rect->left > rect->right) {
        std::swap(rect->left, rect->right);
    }
}

BOOL CWnd::GetWindowPlacement(WINDOWPLACEMENT* placement) const {
    placement->length = sizeof *placement;
    return ::GetWindowPlacement(m_hWnd, placement);
}

void CWnd::CenterWindow(CWnd* alternate) {
    const bool isChild = (GetStyle() & WS_CHILD) != 0;
    HWND center = HandleOf(alternate);
    if (!center) {
        center = isChild ? ::GetParent(m_hWnd) : ::GetWindow(m_hWnd, GW_OWNER);
    }

    CRect area;
    CRect around;
    if (isChild) {
        ::GetClientRect(::GetParent(m_hWnd), &area);
        ::GetClientRect(center, &around);
        MapRect(center, ::GetParent(m_hWnd), &around);
    } else {
        MONITORINFO monitor = {sizeof monitor, {}, {}, 0};
        ::GetMonitorInfo(::MonitorFromWindow(center ? center : m_hWnd, MONITOR_DEFAULTTOPRIMARY), &monitor);
        area = monitor.rcWork;
        around = area;
        if (center && ::IsWindowVisible(center) && !::IsIconic(center)) {
            ::GetWindowRect(center, &around);
        }
    }

    CRect own;
    GetWindowRect(&own);
    const int x = (around.left + around.right - own.Width()) / 2;
    const int y = (around.top + around.bottom - own.Height()) / 2;
    SetWindowPos(nullptr, std::max<int>(area.left, std::min<int>(x, area.right - own.Width())),
                 std::max<int>(area.top, std::min<int>(y, area.bottom - own.Height())), 0, 0,
                 SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

void CWnd::CalcWindowRect(RECT* client, UINT adjust) {
    const DWORD exStyle = adjust == adjustBorder ? GetExStyle() & ~WS_EX_CLIENTEDGE : GetExStyle();
    ::AdjustWindowRectEx(client, GetStyle(), FALSE, exStyle);
}

// ---- scrolling ----

BOOL CWnd::SetScrollInfo(int bar, SCROLLINFO* info, BOOL redraw) {
    info->cbSize = sizeof *info;
    ::SetScrollInfo(m_hWnd, bar, info, redraw);
    return TRUE;
}

BOOL CWnd::GetScrollInfo(int bar, SCROLLINFO* info, UINT mask) {
    info->cbSize = sizeof *info;
    info->fMask = mask;
    return ::GetScrollInfo(m_hWnd, bar, info);
}

BOOL CWnd::EnableScrollBarCtrl(int bar, BOOL enable) {
    return ::EnableScrollBar(m_hWnd, static_cast<UINT>(bar), enable ? ESB_ENABLE_BOTH : ESB_DISABLE_BOTH);
}
