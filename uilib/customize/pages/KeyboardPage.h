#pragma once

#include <vector>

#include "platform/app/controls/Button.h"
#include "platform/app/controls/ComboBox.h"
#include "platform/app/controls/ListBox.h"
#include "platform/app/controls/Static.h"
#include "platform/app/dialogs/PropertyPage.h"
#include "uilib/customize/pages/KeyAssign.h"
#include "uilib/foundation/LifeToken.h"

class CMultiDocTemplate;
class CZavuToolbarButton;

/// The page "Keyboard": the shortcuts of each command, in the frame's table or in that of a kind of documents. Changes
/// go into the live tables at once.
class CZavuKeyboardPage : public CPropertyPage {
    DECLARE_DYNCREATE(CZavuKeyboardPage)

public:
    /// With `autoFromMenus` the kinds of documents are offered too.
    explicit CZavuKeyboardPage(CFrameWnd* frame = nullptr, BOOL autoFromMenus = FALSE);

    void SetAllCommandsName(LPCTSTR name) { m_strAllCommands = name; }
    BOOL OnInitDialog() override;
    /// The catalogue has changed. The user's choice stays where it can.
    void ListAgain();

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    void OnCategoryChanged();
    void OnCommandChanged();
    void OnCurrentKeyChanged();
    void OnTargetChanged();
    void OnShortcutKeyUpdate();
    void OnAssignClicked();
    void OnRemoveClicked();
    void OnResetAllClicked();
    /// Lists it among the command's keys.
    void AddKeyEntry(const ACCEL* entry);
    DECLARE_MESSAGE_MAP()

private:
    using Entries = std::vector<ACCEL>;

    void ListTargets();
    CFrameWnd* GetFrame() const;
    HACCEL GetTable() const;
    void ReadTable();
    /// Makes the entries the live table. False: that was not possible, and the user has heard a beep.
    bool Install(const Entries& entries);

    CStatic m_wndOwnerLabel;
    CKeyAssign m_wndNewKey;
    CComboBox m_wndTargets;  ///< the item data are the templates, 0 for the frame
    CStatic m_wndIcon;
    CButton m_btnRemove;
    CListBox m_wndCurrentKeys;  ///< the item data are places in `m_entries`
    CListBox m_wndCommands;     ///< the item data are the buttons
    CComboBox m_wndCategories;
    CButton m_btnAssign;
    CString m_strDescription;
    CString m_strOwner;  ///< of the typed key
    Entries m_entries;   ///< as the live table has them
    CMultiDocTemplate* m_pTarget = nullptr;
    const CZavuToolbarButton* m_pSelectedCommand = nullptr;
    int m_nSelectedEntry = -1;
    CZavuWeakPtr<CWnd> m_pFrame;
    BOOL m_bAutoFromMenus;
    CString m_strAllCommands;
};
