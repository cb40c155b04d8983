#pragma once

#include "uilib/controls/edits/ParentEditPtr.h"
#include "uilib/controls/pickers/edits/Calculator.h"
#include "uilib/controls/pickers/popups/PickerPopup.h"

class CZavuCalculatorPopup : public CZavuPickerPopup {
    DECLARE_DYNAMIC(CZavuCalculatorPopup)

public:
    CZavuCalculatorPopup(double number, UINT command, CZavuEdit* ownerEdit)
        : m_wndCalculator(number, command, ownerEdit), m_parentEdit(ownerEdit) {}

    CZavuCalculator* GetMenuBar() override { return &m_wndCalculator; }
    CWnd* GetParentButtonRect(RECT* rect) override;

protected:
    CZavuToolBar* CreateTearOffBar(CWnd* frame, UINT id, LPCTSTR name) override;

private:
    CZavuCalculator m_wndCalculator;
    CZavuParentEditPtr m_parentEdit;
};
