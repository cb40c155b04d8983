#include "tools/gallery/exhibits/workbench/ScrolledText.h"

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"

namespace gallery {

BOOL ScrolledText::Create(DWORD editStyle, CWnd* parent, UINT id) {
    constexpr DWORD kVisible = WS_CHILD | WS_VISIBLE;
    if (!CWnd::Create(nullptr, nullptr, kVisible | WS_CLIPCHILDREN, CRect(), parent, id) ||
        !m_text.Create(kVisible | WS_VSCROLL | ES_MULTILINE | ES_AUTOVSCROLL | ES_WANTRETURN | editStyle, CRect(), this,
                       1) ||
        !m_bar.Create(kVisible | SBS_VERT, CRect(), this, 2)) {
        return FALSE;
    }
    // Its own bar is the system's. Hidden, it still knows how much there is to scroll.
    m_text.ShowScrollBar(SB_VERT, FALSE);
    m_text.SetFont(&GlobalData().fontRegular);
    m_text.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    return TRUE;
}

void ScrolledText::SetText(LPCTSTR text) {
    m_text.SetWindowText(text);
    UpdateBar();
}

void ScrolledText::Append(const CString& line) {
    m_text.SetSel(m_text.GetWindowTextLength(), -1);
    m_text.ReplaceSel(line + u"\r\n");
}

LRESULT ScrolledText::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_SIZE:
            Arrange();
            return 0;
        case WM_SETFOCUS:
            m_text.SetFocus();
            return 0;
        case WM_VSCROLL:
            m_text.SendMessage(message, wParam);
            UpdateBar();
            return 0;
        case WM_COMMAND:
            UpdateBar();
            break;
        default:
            break;
    }
    return CWnd::WindowProc(message, wParam, lParam);
}

void ScrolledText::Arrange() {
    if (!m_bar.m_hWnd) {
        return;
    }
    CRect text;
    GetClientRect(&text);
    CRect bar = text;
    bar.left = text.right = std::max(LONG{0}, text.right - ::GetSystemMetrics(SM_CXVSCROLL));
    m_text.MoveWindow(text);
    m_bar.MoveWindow(bar);
    UpdateBar();
}

void ScrolledText::UpdateBar() {
    SCROLLINFO state{};
    m_text.GetScrollInfo(SB_VERT, &state);
    m_bar.SetScrollInfo(&state);
    const bool isAllSeen = state.nMax < static_cast<int>(state.nPage);
    m_bar.EnableScrollBar(isAllSeen ? ESB_DISABLE_BOTH : ESB_ENABLE_BOTH);
}

}  // namespace gallery
