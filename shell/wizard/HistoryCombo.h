#pragma once

#include "platform/app/controls/ComboBox.h"

/// A combo box that remembers what was entered, latest first, and completes what is typed from it.
class CHistoryCombo : public CComboBox {
    DECLARE_SERIAL(CHistoryCombo)

public:
    /// Puts the text on top; an older entry that differs at most in case goes. Answers the place it was inserted at.
    int AddToHistory(CString text);
    int SaveHistoryText();
    void Serialize(CArchive& archive) override;

    BOOL PreCreateWindow(CREATESTRUCT& create) override;
    BOOL PreTranslateMessage(MSG* message) override;

    bool m_bAutoComplete = true;
    int m_nMaxItems = 10;
    bool m_bAllowSorted = false;

protected:
    void OnEditUpdate();
    DECLARE_MESSAGE_MAP()

private:
    bool m_bCompleteThisKey = true;  ///< taking a letter away must not bring it back
};
