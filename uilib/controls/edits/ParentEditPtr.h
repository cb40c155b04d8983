#pragma once

#include "uilib/controls/edits/ClosePopupDialogImpl.h"

class CZavuEdit;

/// Links a dialog to the edit box that it has dropped down from. It does nothing once that is gone.
class CZavuParentEditPtr : public CZavuClosePopupDialogImpl {
public:
    explicit CZavuParentEditPtr(CZavuEdit* edit);

    void OnClosePopup(LPCTSTR text, BOOL ok, void* reserved) override;
    void OnPopupDestroyed() override;
    CWnd* GetParentRect(RECT& rect) override;
    void GetParentText(CString& text) override;

private:
    CZavuEdit* GetEdit() const;

    HWND m_hwndEdit;
};
