/*
 * Acts as a window's caption button inside the ribbon: its command is a system command, posted to
 * a window on release. The command also selects the tooltip, which is why it is changed through
 * SetCommand.
 */
#include "uilib/ribbon/menu/RibbonCaptionButton.h"

#include "uilib/foundation/LocalResource.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/bar/res/resource.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/commands/Labels.h"

IMPLEMENT_DYNCREATE(CZavuRibbonCaptionButton, CZavuRibbonButton)

CZavuRibbonCaptionButton::CZavuRibbonCaptionButton(UINT command, HWND target) : hwndTarget(target) {
    SetCommand(command);
}

void CZavuRibbonCaptionButton::SetCommand(UINT command) {
    if (command == nID) {
        return;
    }
    nID = command;
    // Anything but the three commands named here gets the tip for closing.
    strToolTip = LibraryString(command == SC_MINIMIZE   ? IDS_ZAVU_CAPTION_MINIMIZE
                               : command == SC_MAXIMIZE ? IDS_ZAVU_CAPTION_MAXIMIZE
                               : command == SC_RESTORE  ? IDS_ZAVU_CAPTION_RESTORE
                                                        : IDS_ZAVU_CAPTION_CLOSE);
}

CSize CZavuRibbonCaptionButton::GetRegularSize(CDC*) {
    return sizeExtra + CSize(::GetSystemMetrics(SM_CXMENUSIZE), ::GetSystemMetrics(SM_CYMENUSIZE));
}

void CZavuRibbonCaptionButton::OnDraw(CDC* dc) {
    CZavuVisualManager::GetInstance()->OnDrawRibbonCaptionButton(dc, this);
}

void CZavuRibbonCaptionButton::OnLButtonUp(CPoint) {
    // A press that was dragged off the button before its release does nothing.
    if (!bPressed || !bHighlighted || IsDisabled()) {
        return;
    }
    // Posted, not sent, so this handler has finished before the window acts on it. An explicit
    // target goes before the bar's frame.
    CWnd* const frame = pRibbonBar ? pRibbonBar->GetParent() : nullptr;
    ::PostMessage(hwndTarget ? hwndTarget : frame ? frame->m_hWnd : nullptr, WM_SYSCOMMAND, nID, 0);
    bHighlighted = FALSE;
}
