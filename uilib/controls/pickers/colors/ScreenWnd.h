#pragma once

#include "platform/app/core/Wnd.h"

class CZavuColorDialog;

/// Lies over all of the screen but the colour dialog while a colour is picked, so that the mouse stays with the
/// program. It shows a copy of what it covers, and passes the mouse on to the dialog.
class CZavuScreenWnd : public CWnd {
public:
    using CWnd::Create;
    virtual BOOL Create(CZavuColorDialog* dialog);

protected:
    LRESULT OnMouse(WPARAM keys, LPARAM point);
    int OnMouseActivate(CWnd*, UINT, UINT) { return MA_NOACTIVATE; }
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }
    void OnPaint();
    DECLARE_MESSAGE_MAP()

private:
    HWND m_hwndDialog = nullptr;
    CBitmap m_screen;
};
