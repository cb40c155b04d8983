/*
 * Makes the bar of a print preview and turns its buttons into commands for the frame. Create
 * builds it from an empty, a built-in or a given template and keeps its size. The frame then
 * places it by WM_SIZEPARENT, idle time refreshes the buttons, and clicks go to the parent as
 * posted commands.
 */
#include "platform/app/printing/PreviewBar.h"

#include <span>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/Ids.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/app/frames/View.h"
#include "platform/base/resources/DialogTemplate.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "platform/windows/input/KeptFocus.h"

IMPLEMENT_DYNAMIC(CPreviewBar, CWnd)

BEGIN_MESSAGE_MAP(CPreviewBar, CWnd)
ON_MESSAGE(WM_SIZEPARENT, OnSizeParent)
ON_MESSAGE(WM_IDLEUPDATECMDUI, OnIdleUpdateCmdUI)
END_MESSAGE_MAP()

namespace {

constexpr std::pair<UINT, LPCTSTR> kButtons[] = {
    {AFX_ID_PREVIEW_PRINT, u"&Print..."}, {AFX_ID_PREVIEW_NEXT, u"&Next Page"},
    {AFX_ID_PREVIEW_PREV, u"Pre&v Page"}, {AFX_ID_PREVIEW_NUMPAGE, u"&Two Pages"},
    {AFX_ID_PREVIEW_ZOOMIN, u"Zoom &In"}, {AFX_ID_PREVIEW_ZOOMOUT, u"Zoom &Out"},
    {AFX_ID_PREVIEW_CLOSE, u"&Close"}};

DialogTemplate MakeTemplate(bool hasButtons) {
    constexpr SHORT kWidth = 48;
    constexpr SHORT kGap = 3;
    DialogTemplate bar;
    bar.style = WS_CHILD | WS_CLIPSIBLINGS | WS_CLIPCHILDREN;
    // Without buttons the height is 0, so the bar takes no room in OnSizeParent.
    bar.height = hasButtons ? 20 : 0;
    bar.width = kGap;
    for (const auto& [id, text] : std::span(kButtons, hasButtons ? std::size(kButtons) : 0)) {
        // The running width is also the next button's left edge: buttons start at 3, 54, 105 and
        // so on, and seven of them leave a width of 360.
        bar.controls.push_back({u"Button", id, {text}, WS_VISIBLE | WS_TABSTOP, 0, 0, bar.width, kGap, kWidth, 14});
        bar.width = static_cast<SHORT>(bar.width + kWidth + kGap);
    }
    return bar;
}

}  // namespace

BOOL CPreviewBar::Create(CWnd* frame, UINT templateId) {
    const bool isOwn = templateId == 0 || templateId == AFX_IDD_PREVIEW_TOOLBAR;
    if (!(isOwn ? CreateDlgIndirect(MakeTemplate(templateId != 0), frame, nullptr)
                : CreateDlg(MAKEINTRESOURCE(templateId), frame))) {
        return FALSE;
    }
    SetDlgCtrlID(AFX_IDW_PREVIEW_BAR);
    windows::SetKeyboardUse(m_hWnd, windows::KeyboardUse::Borrowed);
    // Measured before the first layout stretches the bar, since OnSizeParent keeps using this
    // height.
    CRect place;
    GetWindowRect(&place);
    m_sizeDefault = place.Size();
    ShowWindow(SW_SHOWNA);
    return TRUE;
}

BOOL CPreviewBar::PreTranslateMessage(MSG* message) {
    const bool isRelease = message->message == WM_LBUTTONUP && ::GetParent(message->hwnd) == m_hWnd;
    // DLGC_BUTTON marks a button; its release is dispatched here rather than left to the caller,
    // so that the click is done before the keyboard goes back.
    if (!isRelease || !(::SendMessage(message->hwnd, WM_GETDLGCODE, 0, 0) & DLGC_BUTTON)) {
        return PreTranslateInput(message);
    }
    ::DispatchMessage(message);
    windows::ReturnKeyboard();
    return TRUE;
}

BOOL CPreviewBar::OnCommand(WPARAM wParam, LPARAM lParam) {
    // Posted, since the command may end the preview and this bar with it.
    const UINT id = LOWORD(wParam) == IDCANCEL ? AFX_ID_PREVIEW_CLOSE : LOWORD(wParam);
    return HIWORD(wParam) == BN_CLICKED ? GetParent()->PostMessage(WM_COMMAND, id) : CWnd::OnCommand(wParam, lParam);
}

LRESULT CPreviewBar::OnSizeParent(WPARAM, LPARAM lParam) {
    auto& layout = *reinterpret_cast<AFX_SIZEPARENTPARAMS*>(lParam);
    // A null hDWP asks for the measure alone: the bar stays put, yet its height is still taken off
    // the top.
    if (layout.hDWP) {
        layout.hDWP =
            ::DeferWindowPos(layout.hDWP, m_hWnd, nullptr, layout.rect.left, layout.rect.top,
                             layout.rect.right - layout.rect.left, m_sizeDefault.cy, SWP_NOZORDER | SWP_NOACTIVATE);
    }
    layout.rect.top += m_sizeDefault.cy;
    return 0;
}

LRESULT CPreviewBar::OnIdleUpdateCmdUI(WPARAM, LPARAM) {
    UpdateButtons();
    return 0;
}
