#pragma once

#include "uilib/toolbars/controls/HostedEdit.h"

class CZavuToolbarComboBoxButton;

/// Lies over the drawn face of a toolbar's combo box, and works the list of the hidden one.
class CZavuComboEdit : public CZavuHostedEdit {
public:
    explicit CZavuComboEdit(CZavuToolbarComboBoxButton& button);

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void OnSetFocus(CWnd* former);
    void OnKillFocus(CWnd* next);
    BOOL OnChange();
    DECLARE_MESSAGE_MAP()

private:
    bool TakeKey(const MSG& message);

    CZavuToolbarComboBoxButton& m_combo;
};
