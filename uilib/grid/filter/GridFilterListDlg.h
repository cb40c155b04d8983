#pragma once

#include <vector>

#include "platform/base/objects/List.h"
#include "uilib/controls/buttons/Button.h"
#include "uilib/controls/dialogs/Dialog.h"
#include "uilib/controls/edits/Edit.h"
#include "uilib/controls/lists/CheckListBox.h"

class CZavuBaseFilterPopupMenu;

/// The values of a column with a tick each, under a box that searches among them. It lies in a filter popup, which
/// keeps what is chosen. The list's first row stands for all the others.
class CZavuGridFilterListDlg : public CZavuDialog {
public:
    /// OK has the popup send `command`.
    CZavuGridFilterListDlg(UINT command, const CStringList& values, CWnd* parent = nullptr);

    BOOL OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;
    BOOL PreTranslateMessage(MSG* message) override;

    bool m_bMenuIsEmpty = false;  ///< the keyboard has nowhere to go above the dialog

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    void OnSearchChanged();
    void OnCheckChanged();
    DECLARE_MESSAGE_MAP()

private:
    CZavuBaseFilterPopupMenu* GetPopup() const;
    void FillList();
    void StoreChoice(CZavuBaseFilterPopupMenu& popup) const;
    bool LeaveForMenu(WPARAM key);

    CZavuButton m_btnOK;
    CZavuButton m_btnCancel;
    CZavuEdit m_wndSearch;
    CZavuCheckListBox m_wndValues;
    CString m_strSearch;
    UINT m_nCommand;
    std::vector<CString> m_Values;
    CString m_strSelectAll;
};
