#pragma once

#include "uilib/controls/buttons/Button.h"

/// A wizard's Back button as a round arrow in its header band.
class CZavuPropSheetBtn : public CZavuButton {
public:
    /// It has no text.
    HRESULT get_accName(VARIANT child, BSTR* name) override;

protected:
    void OnPaint();
    void OnSetFocus(CWnd* former);
    void DoDrawItem(CDC* dc, CRect rect, UINT itemState) override;
    DECLARE_MESSAGE_MAP()
};

/// What the arrow is called.
CString BackButtonName();
