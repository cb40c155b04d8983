#include "shell/dialogs/DlgSavingMode.h"

#include "platform/app/controls/Edit.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/Shell.h"
#include "platform/app/core/WinThread.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/files/FileSystem.h"
#include "platform/base/files/Path.h"
#include "platform/base/files/TypedPath.h"
#include "platform/base/resources/Resource.h"
#include "platform/data/ConnectionString.h"
#include "res/resource.h"
#include "shell/HelpFiles.h"
#include "shell/dialogs/FolderPicker.h"
#include "shell/frame/FrameMessages.h"
#include "shell/recovery/FileManager.h"

IMPLEMENT_DYNAMIC(CDlgSavingMode, CDialog)

BEGIN_MESSAGE_MAP(CDlgSavingMode, CDialog)
ON_WM_DRAWITEM()
ON_COMMAND(IDC_TARGET_SERVER, OnTarget)
ON_COMMAND(IDC_TARGET_FILES, OnTarget)
ON_COMMAND(IDC_SERVER_AUTHENTICATION, OnAuthentication)
ON_COMMAND(IDC_WINDOWS_AUTHENTICATION, OnAuthentication)
ON_COMMAND(IDC_BROWSE_FOLDER, OnBrowse)
ON_COMMAND(IDC_DATABASE_HINT, OnHint)
ON_COMMAND(IDC_SAVING_HELP, OnHelpLink)
END_MESSAGE_MAP()

CDlgSavingMode::CDlgSavingMode() : CDialog(IDD_SAVING_MODE) {}

CDlgSavingMode::~CDlgSavingMode() {
    ::DestroyIcon(m_hHint);
}

void CDlgSavingMode::DoDataExchange(CDataExchange* exchange) {
    CDialog::DoDataExchange(exchange);
    DDX_Text(exchange, IDC_SERVER_NAME, m_strServer);
    DDX_Text(exchange, IDC_DATABASE_NAME, m_strDatabase);
    DDX_Text(exchange, IDC_USER_NAME, m_strUser);
    DDX_Text(exchange, IDC_PASSWORD, m_strPassword);
    DDX_Radio(exchange, IDC_TARGET_SERVER, m_nTarget);
    DDX_Radio(exchange, IDC_SERVER_AUTHENTICATION, m_nAuthentication);
    DDX_Text(exchange, IDC_SAVING_FOLDER, m_strFolder);
    DDX_Control(exchange, IDC_SAVING_HELP, m_help);
    DDX_Control(exchange, IDC_DATABASE_HINT, m_hint);
}

BOOL CDlgSavingMode::OnInitDialog() {
    CDialog::OnInitDialog();
    m_fonts.Make(*this);
    for (const int id : {IDC_SAVING_CAPTION, IDC_TARGET_SERVER, IDC_TARGET_FILES}) {
        GetDlgItem(id)->SetFont(&m_fonts.bold);
    }
    m_help.SetFont(&m_fonts.underline);
    m_hint.ModifyStyle(SS_TYPEMASK, SS_OWNERDRAW);
    m_hint.SetWindowText(u"About the database name");
    EnableFields(m_nTarget == kServer);
    return TRUE;
}

// ---- which fields count ----

void CDlgSavingMode::EnableFields(bool isServer) {
    const bool hasLogin = isServer && IsDlgButtonChecked(IDC_SERVER_AUTHENTICATION);
    const struct {
        int id;
        bool isEnabled;
    } fields[] = {
        {IDC_SERVER_NAME, isServer},
        {IDC_DATABASE_NAME, isServer},
        {IDC_SERVER_AUTHENTICATION, isServer},
        {IDC_WINDOWS_AUTHENTICATION, isServer},
        {IDC_USER_NAME, hasLogin},
        {IDC_PASSWORD, hasLogin},
        {IDC_SAVING_FOLDER, !isServer},
        {IDC_BROWSE_FOLDER, !isServer},
    };
    for (const auto& field : fields) {
        GetDlgItem(field.id)->EnableWindow(field.isEnabled);
    }
}

void CDlgSavingMode::OnTarget() {
    EnableFields(IsDlgButtonChecked(IDC_TARGET_SERVER) != 0);
}

void CDlgSavingMode::OnAuthentication() {
    EnableFields(true);
}

// ---- OK ----

LPCTSTR CDlgSavingMode::CheckFolder() {
    constexpr int kLongestFolder = 180;
    constexpr LPCTSTR kInvalid = u"Please, enter a valid file path.";
    m_strFolder = PathMeantBy(m_strFolder);
    if (m_strFolder.IsEmpty()) {
        return kInvalid;
    }
    if (m_strFolder.Left(2) == u"\\\\") {
        return u"Network path not allowed.\r\nPlease, enter a valid file path.";
    }
    if (!IsPathSeparator(m_strFolder[m_strFolder.GetLength() - 1])) {
        // The user sees it again at the next save.
        m_strFolder += u'/';
    }
    const DWORD attributes = ::GetFileAttributes(m_strFolder.GetString());
    if (attributes == INVALID_FILE_ATTRIBUTES || !(attributes & FILE_ATTRIBUTE_DIRECTORY)) {
        return kInvalid;
    }
    if (m_strFolder.GetLength() > kLongestFolder) {
        return u"Path is too long to save data.\r\nPlease, enter a valid file path.";
    }
    if (!CFileManager::CanWriteInto(m_strFolder)) {
        return u"Nothing can be written into this folder.\r\nPlease, choose another one.";
    }
    // What lies in a work folder is deleted at the end.
    return CFileManager::LiesInWorkFolder(m_strFolder) ? kInvalid : nullptr;
}

LPCTSTR CDlgSavingMode::CheckServer() const {
    if (m_strServer.IsEmpty()) {
        return u"Please, enetr a valid Server Name.";
    }
    if (m_strDatabase.IsEmpty()) {
        return u"Please, enter a valid Database Name.";
    }
    if (m_nAuthentication == kServerLogin && m_strUser.IsEmpty()) {
        return u"Please, enter a valid User Name.";
    }
    return nullptr;
}

void CDlgSavingMode::OnOK() {
    if (!UpdateData(TRUE)) {
        return;
    }
    const bool isServer = m_nTarget == kServer;
    if (const LPCTSTR refusal = isServer ? CheckServer() : CheckFolder()) {
        AfxMessageBox(refusal);
        return;
    }
    // The frame tells why when it can't connect.
    if (!isServer || AfxGetMainWnd()->SendMessage(UWM_CONNECT_SERVER)) {
        EndDialog(IDOK);
    }
}

void CDlgSavingMode::OnCancel() {
    if (m_connecting) {
        m_connecting->Cancel();
    } else {
        CDialog::OnCancel();
    }
}

CString CDlgSavingMode::GetConnectionString() const {
    const data::ServerAccess access = {.server = m_strServer.GetString(),
                                       .database = m_strDatabase.GetString(),
                                       .isIntegrated = m_nAuthentication == kWindowsLogin,
                                       .user = m_strUser.GetString(),
                                       .password = m_strPassword.GetString()};
    return data::connectionString(access).c_str();
}

// ---- help with the fields ----

void CDlgSavingMode::OnBrowse() {
    constexpr UINT kFlags = 0x4F9;
    CString folder;
    GetDlgItemText(IDC_SAVING_FOLDER, folder);
    if (!PickFolder(this, u"Select location to save recovered file(s)", kFlags, folder)) {
        return;
    }
    if (IsOnCdRom(folder)) {
        AfxMessageBox(u"Please, select an accurate path for saving the repaired file(s).");
        folder.Empty();
    }
    SetDlgItemText(IDC_SAVING_FOLDER, folder.GetString());
    // On the button, Enter would browse again; here it goes on.
    GetDlgItem(IDC_SAVING_FOLDER)->SetFocus();
}

void CDlgSavingMode::OnHint() {
    GetDlgItem(IDC_DATABASE_NAME)->SetFocus();
    static_cast<CEdit*>(GetDlgItem(IDC_DATABASE_NAME))
        ->ShowBalloonTip(u"Database Name",
                         u"In SQL Server Management Studio, create a new database\r\n"
                         u"Enter the name of the database here; all data will be restored in the new database.\r\n"
                         u"Although an existing database name can be specified, restored objects will be combined with "
                         u"existing objects.",
                         TTI_NONE);
}

void CDlgSavingMode::OnHelpLink() {
    OpenSavingHelp();
}

void CDlgSavingMode::OnDrawItem(int id, LPDRAWITEMSTRUCT item) {
    if (id != IDC_DATABASE_HINT) {
        CDialog::OnDrawItem(id, item);
        return;
    }
    const int size = ::GetSystemMetrics(SM_CXSMICON);
    if (!m_hHint) {
        m_hHint = static_cast<HICON>(
            ::LoadImage(AfxGetResourceHandle(), MAKEINTRESOURCE(IDI_HINT), IMAGE_ICON, size, size, LR_DEFAULTCOLOR));
    }
    ::FillRect(item->hDC, &item->rcItem, ::GetSysColorBrush(COLOR_BTNFACE));
    const CSize room = CRect(item->rcItem).Size() - CSize(size, size);
    ::DrawIconEx(item->hDC, room.cx / 2, room.cy / 2, m_hHint, size, size, 0, nullptr, DI_NORMAL);
}
