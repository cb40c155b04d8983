#include "uilib/customize/pages/ToolsPage.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/dialogs/FileDialog.h"
#include "uilib/customize/ToolbarCustomize.h"
#include "uilib/customize/pages/Questions.h"
#include "uilib/customize/res/resource.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/toolbars/commands/UserToolsManager.h"

BEGIN_MESSAGE_MAP(CZavuToolsPage, CPropertyPage)
ON_WM_DESTROY()
ON_BN_CLICKED(IDC_ZAVU_TOOL_BROWSE, OnBrowseClicked)
ON_EN_UPDATE(IDC_ZAVU_TOOL_COMMAND, OnToolFieldUpdate)
ON_EN_UPDATE(IDC_ZAVU_TOOL_ARGUMENTS, OnToolFieldUpdate)
ON_EN_UPDATE(IDC_ZAVU_TOOL_DIRECTORY, OnToolFieldUpdate)
ON_EN_KILLFOCUS(IDC_ZAVU_TOOL_COMMAND, StoreCommand)
ON_BN_CLICKED(IDC_ZAVU_TOOL_ARGUMENTS_MENU, OnArgumentsMenu)
ON_BN_CLICKED(IDC_ZAVU_TOOL_DIRECTORY_MENU, OnInitialDirMenu)
END_MESSAGE_MAP()

// ---- the list ----

void CToolsList::OnSelectionChanged() {
    const int index = GetSelItem();
    m_page.SelectTool(index < 0 ? nullptr : GetTool(index));
}

BOOL CToolsList::OnBeforeRemoveItem(int index) {
    m_page.ForgetTool();
    if (CZavuUserTool* const tool = GetTool(index)) {
        g_pUserToolsManager->RemoveTool(tool);
        SetItemData(index, 0);
        m_page.OnToolsChanged();
    }
    return TRUE;
}

void CToolsList::OnAfterAddItem(int index) {
    CZavuUserTool* const tool = m_page.CreateNewTool();
    if (!tool) {
        RemoveItem(index);
        return;
    }
    tool->m_strLabel = GetItemText(index);
    SetItemData(index, reinterpret_cast<DWORD_PTR>(tool));
    m_page.OnToolsChanged();
    OnSelectionChanged();
}

void CToolsList::OnAfterRenameItem(int index) {
    if (CZavuUserTool* const tool = GetTool(index)) {
        tool->m_strLabel = GetItemText(index);
        m_page.OnToolsChanged();
    }
}

void CToolsList::OnAfterMoveItemUp(int index) {
    g_pUserToolsManager->MoveToolUp(GetTool(index));
}

void CToolsList::OnAfterMoveItemDown(int index) {
    g_pUserToolsManager->MoveToolDown(GetTool(index));
}

// ---- the page ----

CZavuToolsPage::CZavuToolsPage() : CPropertyPage(IDD_ZAVU_TOOLS_PAGE) {}

void CZavuToolsPage::DoDataExchange(CDataExchange* exchange) {
    CPropertyPage::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ZAVU_TOOL_DIRECTORY_MENU, m_btnDirectoryMenu);
    DDX_Control(exchange, IDC_ZAVU_TOOL_ARGUMENTS_MENU, m_btnArgumentsMenu);
    DDX_Control(exchange, IDC_ZAVU_TOOL_ARGUMENTS, m_wndArguments);
    DDX_Control(exchange, IDC_ZAVU_TOOL_DIRECTORY, m_wndDirectory);
    DDX_Control(exchange, IDC_ZAVU_TOOL_COMMAND, m_wndCommand);
    DDX_Control(exchange, IDC_ZAVU_TOOL_BROWSE, m_btnBrowse);
    DDX_Control(exchange, IDC_ZAVU_TOOL_LIST, m_wndTools);
    DDX_Text(exchange, IDC_ZAVU_TOOL_COMMAND, m_strCommand);
    DDX_Text(exchange, IDC_ZAVU_TOOL_ARGUMENTS, m_strArguments);
    DDX_Text(exchange, IDC_ZAVU_TOOL_DIRECTORY, m_strDirectory);
}

CZavuToolbarCustomize* CZavuToolsPage::GetSheet() const {
    return dynamic_cast<CZavuToolbarCustomize*>(GetParentSheet());
}

BOOL CZavuToolsPage::OnInitDialog() {
    CPropertyPage::OnInitDialog();
    m_wndTools.CreateStandardButtons();
    if (CZavuToolbarCustomize* const sheet = GetSheet()) {
        sheet->OnInitToolsPage();
    }
    for (const auto& tool : g_pUserToolsManager->GetTools()) {
        m_wndTools.AddItem(tool->m_strLabel, reinterpret_cast<DWORD_PTR>(tool.get()));
    }
    SetUpMenu(m_btnDirectoryMenu, m_menuDirectory, g_pUserToolsManager->m_nInitialDirectoryMenuId);
    SetUpMenu(m_btnArgumentsMenu, m_menuArguments, g_pUserToolsManager->m_nArgumentsMenuId);
    EnableControls();
    return TRUE;
}

void CZavuToolsPage::SetUpMenu(CZavuMenuButton& button, CMenu& menu, UINT resource) {
    button.m_bMenuToRight = TRUE;
    button.m_nBorderStyle = CZavuButton::BorderSystem;
    if (resource != 0 && menu.LoadMenu(resource)) {
        button.m_hDropMenu = ::GetSubMenu(menu.m_hMenu, 0);
        button.ShowWindow(SW_SHOW);
    }
}

void CZavuToolsPage::OnToolsChanged() {
    if (CZavuToolbarCustomize* const sheet = GetSheet()) {
        sheet->OnToolsChanged();
    }
}

void CZavuToolsPage::EnableControls() {
    const BOOL hasTool = m_wndTools.GetSelItem() >= 0;
    for (CWnd* const control : std::initializer_list<CWnd*>{&m_wndCommand, &m_wndArguments, &m_wndDirectory,
                                                            &m_btnBrowse, &m_btnArgumentsMenu, &m_btnDirectoryMenu}) {
        control->EnableWindow(hasTool);
    }
}

CZavuUserTool* CZavuToolsPage::CreateNewTool() {
    const UINT most = g_pUserToolsManager->GetLastCommand() - g_pUserToolsManager->GetFirstCommand() + 1;
    if (g_pUserToolsManager->GetTools().size() >= most) {
        CString text;
        text.Format(LibraryString(IDS_ZAVU_TOO_MANY_TOOLS), static_cast<int>(most));
        MessageBox(text, AfxGetAppName(), MB_OK);
        return nullptr;
    }
    return g_pUserToolsManager->CreateNewTool();
}

void CZavuToolsPage::SelectTool(CZavuUserTool* tool) {
    StoreCommand();
    CZavuToolbarCustomize* const sheet = GetSheet();
    if (sheet) {
        sheet->OnBeforeChangeTool(m_pSelectedTool);
    }
    m_pSelectedTool = tool;
    m_strCommand = tool ? tool->GetCommand() : CString();
    m_strArguments = tool ? tool->m_strArguments : CString();
    m_strDirectory = tool ? tool->m_strInitialDirectory : CString();
    UpdateData(FALSE);
    EnableControls();
    if (sheet) {
        sheet->OnAfterChangeTool(tool);
    }
}

void CZavuToolsPage::OnToolFieldUpdate() {
    if (!m_wndTools.m_hWnd) {
        return;  // edits report their first text before the page is whole
    }
    UpdateData(TRUE);
    if (m_pSelectedTool) {
        m_pSelectedTool->m_strArguments = m_strArguments;
        m_pSelectedTool->m_strInitialDirectory = m_strDirectory;
    } else {
        SelectTool(nullptr);
    }
    EnableControls();
}

void CZavuToolsPage::StoreCommand() {
    if (m_pSelectedTool) {
        m_pSelectedTool->SetCommand(m_strCommand);
    }
}

void CZavuToolsPage::OnDestroy() {
    StoreCommand();
    m_pSelectedTool = nullptr;
    CPropertyPage::OnDestroy();
}

void CZavuToolsPage::OnBrowseClicked() {
    const CZavuUserToolsManager& tools = *g_pUserToolsManager;
    CFileDialog dialog(TRUE, tools.m_strDefaultExtension, nullptr, 0, tools.m_strFilter, this);
    if (dialog.DoModal() == IDOK) {
        m_strCommand = dialog.GetPathName();
        UpdateData(FALSE);
        OnToolFieldUpdate();
        StoreCommand();
    }
}

void CZavuToolsPage::Insert(const CZavuMenuButton& button, CEdit& edit) {
    CString text;
    if (button.m_nChosenCommand != 0 && text.LoadString(static_cast<UINT>(button.m_nChosenCommand))) {
        edit.SetFocus();  // the user goes on typing there
        for (const WCHAR character : text.View()) {
            edit.SendMessage(WM_CHAR, character);
        }
    }
}

void CZavuToolsPage::OnOK() {
    OnToolFieldUpdate();
    StoreCommand();
    CPropertyPage::OnOK();
}

BOOL CZavuToolsPage::OnKillActive() {
    StoreCommand();
    CZavuToolbarCustomize* const sheet = GetSheet();
    return (!sheet || sheet->CheckToolsValidity(g_pUserToolsManager->GetTools())) && CPropertyPage::OnKillActive();
}
