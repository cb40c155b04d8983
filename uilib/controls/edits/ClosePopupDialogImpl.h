#pragma once

#include "platform/app/core/Wnd.h"

/// By this a dialog in a popup talks to the control that opened it. The dialog owns it.
class CZavuClosePopupDialogImpl {
public:
    virtual ~CZavuClosePopupDialogImpl() = default;

    /// The dialog is done: closes the popup. With `ok`, the text, unless null, goes to the control first.
    virtual void OnClosePopup(LPCTSTR text, BOOL ok, void* reserved) = 0;
    /// The popup is going; the control forgets it.
    virtual void OnPopupDestroyed() = 0;
    /// In the control's own coordinates. Null: there is no control any more.
    virtual CWnd* GetParentRect(RECT& rect) = 0;
    virtual void GetParentText(CString& text) = 0;
};
