/*
 * Posts a toolbox host's command to its owner, and finds out whether a screen point lies in a
 * window's client area and which window is there.
 */
#include "uilib/tabs/panes/toolbox/ToolBoxHost.h"
#include "uilib/foundation/Answers.h"

void PostToolCommand(const CWnd& host) {
    if (CWnd* const owner = host.GetOwner()) {
        owner->PostMessage(WM_COMMAND, MAKEWPARAM(host.GetDlgCtrlID(), 0), reinterpret_cast<LPARAM>(host.m_hWnd));
    }
}

bool IsInClientArea(const CWnd& window, CPoint screen) {
    CRect client;
    window.GetClientRect(&client);
    window.ScreenToClient(&screen);
    return client.PtInRect(screen);
}

HRESULT AnswerWindowAt(const CWnd& host, CPoint screen, VARIANT* child) {
    const CWnd* const hit = CWnd::WindowFromPoint(screen);
    // A null `child` leaves here too, before its members are used below.
    if (!child || hit == &host) {
        return AnswerNumber(CHILDID_SELF, child);
    }
    const HRESULT result = AnswerWindow(hit, OBJID_CLIENT, &child->pdispVal);
    child->vt = result == S_OK ? VT_DISPATCH : VT_EMPTY;
    return result;
}
