#pragma once

#include "platform/app/Dialog.h"

/// Lets the user choose a colour: from a palette, or by its parts.
class CColorDialog : public CDialog {
    DECLARE_DYNAMIC(CColorDialog)

public:
    explicit CColorDialog(COLORREF initial = 0, DWORD flags = 0, CWnd* parent = nullptr);

    INT_PTR DoModal() override;
    COLORREF GetColor() const { return m_clrColor; }

private:
    COLORREF m_clrColor;
};
