#include "platform/app/frames/MiniFrameWnd.h"

#include "platform/app/core/Handlers.h"

IMPLEMENT_DYNCREATE(CMiniFrameWnd, CFrameWnd)

BEGIN_MESSAGE_MAP(CMiniFrameWnd, CFrameWnd)
ON_WM_NCCREATE()
ON_WM_NCHITTEST()
ON_WM_GETMINMAXINFO()
ON_WM_SYSCOMMAND()
ON_MESSAGE(WM_FLOATSTATUS, OnFloatStatus)
END_MESSAGE_MAP()

namespace {

void SetFlag(CWnd& window, UINT flag, bool on) {
    window.m_nFlags = on ? window.m_nFlags | flag : window.m_nFlags & ~flag;
}

}  // namespace

BOOL CMiniFrameWnd::Create(LPCTSTR className, LPCTSTR title, DWORD style, const RECT& rect, CWnd* parent, UINT id) {
    return CMiniFrameWnd::CreateEx(0, className, title, style, rect, parent, id);
}

BOOL CMiniFrameWnd::Create(LPCTSTR className, LPCTSTR title, DWORD style, const RECT& rect, CWnd* parent,
                           LPCTSTR menuName, DWORD exStyle, CCreateContext* context) {
    return CFrameWnd::Create(className, title, style, rect, parent, menuName, exStyle, context);
}

BOOL CMiniFrameWnd::CreateEx(DWORD exStyle, LPCTSTR className, LPCTSTR title, DWORD style, const RECT& rect,
                             CWnd* parent, UINT id) {
    return CWnd::CreateEx(exStyle, className, title ? title : u"", style, rect, parent, style & WS_CHILD ? id : 0);
}

BOOL CMiniFrameWnd::PreCreateWindow(CREATESTRUCT& create) {
    if (static_cast<DWORD>(create.style) & (MFS_4THICKFRAME | MFS_THICKFRAME)) {
        create.style |= WS_THICKFRAME;
    }
    if (static_cast<DWORD>(create.style) & WS_CAPTION) {
        create.dwExStyle |= WS_EX_TOOLWINDOW;
    }
    return CFrameWnd::PreCreateWindow(create);
}

BOOL CMiniFrameWnd::OnNcCreate(LPCREATESTRUCT create) {
    if (!CFrameWnd::OnNcCreate(create)) {
        return FALSE;
    }
    if ((GetStyle() & WS_CAPTION) == WS_CAPTION && GetWindow(GW_OWNER)) {
        ::UseFloatingWindow(m_hWnd);
    }
    if (GetStyle() & MFS_SYNCACTIVE) {
        AfxHandleFloatStatus(*this, IsTopParentActive() ? FS_ACTIVATE : FS_DEACTIVATE);
    }
    return TRUE;
}

LRESULT CMiniFrameWnd::OnNcHitTest(CPoint point) {
    const LRESULT hit = CFrameWnd::OnNcHitTest(point);
    const bool isBorder = hit == HTBORDER || (hit >= HTSIZEFIRST && hit <= HTSIZELAST);
    const bool moves =
        (isBorder && (GetStyle() & MFS_MOVEFRAME)) || (hit == HTSYSMENU && (GetStyle() & MFS_BLOCKSYSMENU));
    return moves ? HTCAPTION : hit;
}

void CMiniFrameWnd::OnGetMinMaxInfo(MINMAXINFO* limits) {
    CFrameWnd::OnGetMinMaxInfo(limits);
    // As small as its frame, not as a main window.
    CRect frame;
    CalcWindowRect(&frame, adjustOutside);
    limits->ptMinTrackSize = {frame.Width(), frame.Height()};
}

void CMiniFrameWnd::OnSysCommand(UINT command, LPARAM lParam) {
    constexpr UINT kCommandBits = 0xFFF0;
    const UINT kind = command & kCommandBits;
    if (!(GetStyle() & MFS_BLOCKSYSMENU) || (kind != SC_KEYMENU && kind != SC_MOUSEMENU)) {
        CFrameWnd::OnSysCommand(command, lParam);
    }
}

LRESULT CMiniFrameWnd::OnFloatStatus(WPARAM flags, LPARAM) {
    return AfxHandleFloatStatus(*this, flags);
}

LRESULT AfxHandleFloatStatus(CWnd& window, WPARAM flags) {
    const bool isInStep = (window.GetStyle() & MFS_SYNCACTIVE) != 0;
    // Only what the frame hid or disabled does it show or enable again.
    if ((flags & FS_HIDE) && (window.GetStyle() & WS_VISIBLE)) {
        SetFlag(window, WF_TEMPHIDE, true);
        window.ShowWindow(SW_HIDE);
    } else if ((flags & FS_SHOW) && (window.m_nFlags & WF_TEMPHIDE)) {
        SetFlag(window, WF_TEMPHIDE, false);
        window.ShowWindow(SW_SHOWNA);
    }
    if (flags & FS_DISABLE) {
        SetFlag(window, WF_STAYDISABLED, !window.IsWindowEnabled());
        window.EnableWindow(FALSE);
    } else if ((flags & FS_ENABLE) && !(window.m_nFlags & WF_STAYDISABLED)) {
        window.EnableWindow(TRUE);
    }
    if (isInStep && (flags & (FS_ACTIVATE | FS_DEACTIVATE))) {
        const bool active = (flags & FS_ACTIVATE) != 0;
        SetFlag(window, WF_STAYACTIVE, active);
        window.SendMessage(WM_NCACTIVATE, active);
    }
    return isInStep && (flags & FS_SYNCACTIVE);
}
