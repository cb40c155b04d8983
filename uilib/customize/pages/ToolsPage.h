#pragma once

#include "platform/app/controls/Button.h"
#include "platform/app/controls/Edit.h"
#include "platform/app/core/Menu.h"
#include "platform/app/dialogs/PropertyPage.h"
#include "uilib/controls/buttons/MenuButton.h"
#include "uilib/controls/lists/EditListBox.h"

class CZavuToolbarCustomize;
class CZavuToolsPage;
class CZavuUserTool;

/// The names of the user's tools, in the order of their menu. The item data are the tools.
class CToolsList : public CZavuEditListBox {
public:
    explicit CToolsList(CZavuToolsPage& page) : m_page(page) {}

    void OnSelectionChanged() override;
    BOOL OnBeforeRemoveItem(int index) override;
    void OnAfterAddItem(int index) override;
    void OnAfterRenameItem(int index) override;
    void OnAfterMoveItemUp(int index) override;
    void OnAfterMoveItemDown(int index) override;

private:
    CZavuUserTool* GetTool(int index) const { return reinterpret_cast<CZavuUserTool*>(GetItemData(index)); }

    CZavuToolsPage& m_page;
};

/// The page "Tools": the programs that the user has put into the menu. Every edit goes into the tools at once.
class CZavuToolsPage : public CPropertyPage {
public:
    CZavuToolsPage();

    /// Null, and the user is told, when there are as many as there can be.
    CZavuUserTool* CreateNewTool();
    /// Shows the tool in the fields; null empties them.
    void SelectTool(CZavuUserTool* tool);
    /// The tool is going.
    void ForgetTool() { m_pSelectedTool = nullptr; }
    /// One has come or gone, or has another name.
    void OnToolsChanged();
    /// The tool gets its command only now: the icon that comes with it may have to be fetched from far away, which must
    /// not hold up the user's typing.
    void StoreCommand();

    BOOL OnInitDialog() override;
    void OnOK() override;
    BOOL OnKillActive() override;

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    void EnableControls();
    void OnBrowseClicked();
    void OnToolFieldUpdate();
    void OnDestroy();
    void OnArgumentsMenu() { Insert(m_btnArgumentsMenu, m_wndArguments); }
    void OnInitialDirMenu() { Insert(m_btnDirectoryMenu, m_wndDirectory); }
    DECLARE_MESSAGE_MAP()

private:
    CZavuToolbarCustomize* GetSheet() const;
    static void SetUpMenu(CZavuMenuButton& button, CMenu& menu, UINT resource);
    /// Types what the chosen item stands for.
    static void Insert(const CZavuMenuButton& button, CEdit& edit);

    CMenu m_menuArguments;
    CMenu m_menuDirectory;
    CZavuMenuButton m_btnDirectoryMenu;
    CZavuMenuButton m_btnArgumentsMenu;
    CEdit m_wndArguments;
    CEdit m_wndDirectory;
    CEdit m_wndCommand;
    CButton m_btnBrowse;
    CToolsList m_wndTools{*this};
    CString m_strCommand;
    CString m_strArguments;
    CString m_strDirectory;
    CZavuUserTool* m_pSelectedTool = nullptr;
};
