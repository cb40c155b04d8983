#pragma once

#include "uilib/controls/dialogs/Dialog.h"
#include "uilib/controls/lists/ExCheckList.h"

class CZavuOutlookWnd;

/// Lets the user choose which pages of an Outlook window show, and in which order. Nothing changes before OK.
class CZavuOutlookOptionsDlg : public CZavuDialog {
public:
    explicit CZavuOutlookOptionsDlg(CZavuOutlookWnd* outlookWnd);

    BOOL OnInitDialog() override;
    void OnOK() override;

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    int OnCreate(LPCREATESTRUCT create);
    void UpdateButtons();
    void OnToggle();
    void OnMoveUp() { MoveSelection(-1); }
    void OnMoveDown() { MoveSelection(1); }
    void OnReset();
    DECLARE_MESSAGE_MAP()

private:
    void InsertRow(int row, int page, bool checked);
    void Select(int row);
    void MoveSelection(int step);

    CZavuOutlookWnd& m_outlookWnd;
    CZavuExCheckList m_wndPages;
};
