#pragma once

#include "uilib/controls/edits/Edit.h"
#include "uilib/controls/pickers/edits/Calculator.h"

/// Links a calculator to the edit box that it has dropped down from. It does nothing once that is gone.
class CZavuCalculatorEditLink : public CZavuCalculatorOwner {
public:
    explicit CZavuCalculatorEditLink(CZavuEdit& edit) : m_pEdit(&edit) {}

    void ApplyText(const CString& result) override {
        if (CZavuEdit* const edit = GetEdit()) {
            edit->ReplaceText(result);
        }
    }
    void OnCalculatorUserCommand(CZavuCalculator* calculator, UINT id) override {
        if (CZavuEdit* const edit = GetEdit()) {
            edit->OnCalculatorUserCommand(calculator, id);
        }
    }
    void OnCalculatorClosed() override {
        // An edit that has forgotten its popup is closing it itself.
        if (CZavuEdit* const edit = GetEdit(); edit && std::exchange(edit->m_pCalculatorPopup, {})) {
            edit->SetFocus();
        }
    }

private:
    CZavuEdit* GetEdit() const { return dynamic_cast<CZavuEdit*>(m_pEdit.Get()); }

    CZavuWeakPtr<CWnd> m_pEdit;
};
