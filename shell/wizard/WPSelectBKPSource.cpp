#include "shell/wizard/WPSelectBKPSource.h"

#include <memory>
#include <utility>

#include "engine/Progress.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinThread.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/dialogs/FileDialog.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/files/FileSystem.h"
#include "platform/base/files/Path.h"
#include "platform/base/files/TypedPath.h"
#include "res/resource.h"
#include "shell/dialogs/FolderPicker.h"
#include "shell/frame/FrameMessages.h"
#include "shell/recovery/DatabaseInfo.h"
#include "shell/recovery/FileManager.h"
#include "shell/wizard/WSBKPZedaduvo.h"

IMPLEMENT_DYNAMIC(CWPSelectBKPSource, CWhitePage)

namespace {

struct VersionChoice {
    int control;
    int versionClass;
};

constexpr VersionChoice kVersions[] = {
    {IDC_VERSION_2000, 0}, {IDC_VERSION_2005, 1}, {IDC_VERSION_2008, 2}, {IDC_VERSION_2012, 2}};

constexpr LPCTSTR kInvalidFile = u"Please provide a valid file path.";
constexpr LPCTSTR kInvalidTempFolder = u"Please provide a valid temp file path.";
constexpr LPCTSTR kNoTempFolder =
    u"There is no room for temporary files: the folders for them are full, or can't be written into.\r\n"
    u"Please free some space in /tmp and try again.";

}  // namespace

BEGIN_MESSAGE_MAP(CWPSelectBKPSource, CWhitePage)
ON_COMMAND(IDC_BROWSE_BAK, OnBrowseBak)
ON_COMMAND(IDC_BROWSE_TEMP, OnBrowseTemp)
ON_COMMAND(IDC_AUTO_DETECT, OnAutoDetect)
ON_COMMAND(IDC_SOURCE_HELP, OnHelpLink)
END_MESSAGE_MAP()

CWPSelectBKPSource::CWPSelectBKPSource() : CWhitePage(IDD_SELECT_SOURCE) {}

void CWPSelectBKPSource::DoDataExchange(CDataExchange* exchange) {
    CWhitePage::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_BROWSE_BAK, m_btnBrowseBak);
    DDX_Control(exchange, IDC_BROWSE_TEMP, m_btnBrowseTemp);
    DDX_Control(exchange, IDC_SOURCE_HELP, m_help);
}

BOOL CWPSelectBKPSource::OnInitDialog() {
    CWhitePage::OnInitDialog();
    SetDlgItemText(IDC_BAK_PATH, Wizard().GetBakFilePath().GetString());
    ProposeTempFolder();

    m_fonts.Make(*this);
    for (const int id : {IDC_BAK_CAPTION, IDC_TEMP_CAPTION, IDC_VERSION_GROUP, IDC_SCAN_GROUP, IDC_SOURCE_HINT}) {
        GetDlgItem(id)->SetFont(&m_fonts.bold);
    }
    // Screen readers take the text before an input for its name.
    ::SetWindowPos(GetDlgItem(IDC_BAK_CAPTION)->m_hWnd, HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    m_help.SetFont(&m_fonts.underline);
    m_btnBrowseBak.SetMouseCursorHand();
    m_btnBrowseBak.SetTooltip(u"Select .bak file to recover");
    m_btnBrowseTemp.SetMouseCursorHand();
    m_btnBrowseTemp.SetTooltip(u"Select location for temporary file(s)");
    CheckDlgButton(Wizard().m_bAdvancedScan ? IDC_ADVANCED_SCAN : IDC_QUICK_SCAN, TRUE);
    CheckDlgButton(IDC_AUTO_DETECT, TRUE);
    OnAutoDetect();
    return TRUE;
}

void CWPSelectBKPSource::ProposeTempFolder() {
    ::GetTempPath(MAX_PATH, m_strProposedTempFolder.GetBuffer(MAX_PATH));
    m_strProposedTempFolder.ReleaseBuffer();
    SetDlgItemText(IDC_TEMP_PATH, m_strProposedTempFolder.GetString());
}

BOOL CWPSelectBKPSource::OnSetActive() {
    GetParentSheet()->PostMessage(PSM_SETWIZBUTTONS, 0, PSWIZB_NEXT);
    return CWhitePage::OnSetActive();
}

void CWPSelectBKPSource::OnAutoDetect() {
    const BOOL byHand = !IsDlgButtonChecked(IDC_AUTO_DETECT);
    for (const VersionChoice& version : kVersions) {
        GetDlgItem(version.control)->EnableWindow(byHand);
    }
}

void CWPSelectBKPSource::OnBrowseBak() {
    CFileDialog dialog(TRUE, u".bak", nullptr, OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT, u"SQL Files (*.bak)|*.bak||",
                       this);
    dialog.m_ofn.lpstrTitle = u"Select bak file to recover";
    CString typed;
    GetDlgItemText(IDC_BAK_PATH, typed);
    const CString start = StartFolderFor(typed);
    dialog.m_ofn.lpstrInitialDir = start;
    if (dialog.DoModal() == IDOK) {
        SetDlgItemText(IDC_BAK_PATH, dialog.GetPathName().GetString());
        // On the button, Enter would browse again; here it goes on.
        GetDlgItem(IDC_BAK_PATH)->SetFocus();
    }
}

void CWPSelectBKPSource::OnBrowseTemp() {
    CString folder;
    GetDlgItemText(IDC_TEMP_PATH, folder);
    if (!PickFolder(this, u"Select location for temporary file(s)", 0, folder)) {
        return;
    }
    if (IsOnCdRom(folder)) {
        AfxMessageBox(u"Please select an appropriate path for temporary file(s).");
        folder.Empty();
    }
    SetDlgItemText(IDC_TEMP_PATH, folder.GetString());
    GetDlgItem(IDC_TEMP_PATH)->SetFocus();
}

void CWPSelectBKPSource::OnHelpLink() {
    constexpr WPARAM kTopic = 561;
    AfxGetMainWnd()->SendMessage(UWM_SHOW_HELP_TOPIC, kTopic);
}

// ---- Next ----

int CWPSelectBKPSource::ChosenVersionClass() const {
    for (const VersionChoice& version : kVersions) {
        if (IsDlgButtonChecked(version.control)) {
            return version.versionClass;
        }
    }
    return -1;
}

CWPSelectBKPSource::FileState::FileState(const CString& file) : path(file) {
    std::error_code unknown;
    const std::string host = ToHostPath(file.View());
    size = std::filesystem::file_size(host, unknown);
    time = std::filesystem::last_write_time(host, unknown);
}

LPCTSTR CWPSelectBKPSource::CheckTempFolder(CString& folder) {
    constexpr int kLongestFolder = 200;
    if (folder.Left(2) == u"\\\\") {
        return u"Network path not allowed.\r\nPlease, provide a valid temp file path.";
    }
    if (folder.IsEmpty()) {
        return kNoTempFolder;
    }
    if (!IsPathSeparator(folder[folder.GetLength() - 1])) {
        folder += u'\\';
    }
    if (::GetFileAttributes(folder.GetString()) == INVALID_FILE_ATTRIBUTES) {
        return kInvalidTempFolder;
    }
    folder += CString(CFileManager::kWorkFolderName) + u'\\';
    if (folder.GetLength() > kLongestFolder) {
        return u"Temp file path is too long.\r\nPlease provide a valid temp file path.";
    }
    return CFileManager::IsWorkFolder(folder) ? nullptr : kInvalidTempFolder;
}

LPCTSTR CWPSelectBKPSource::CheckInput(CString& bakPath, CString& tempFolder) {
    GetDlgItemText(IDC_BAK_PATH, bakPath);
    bakPath = PathMeantBy(bakPath);
    GetDlgItemText(IDC_TEMP_PATH, tempFolder);
    if (tempFolder == m_strProposedTempFolder) {
        ProposeTempFolder();  // there may be room by now, or none any more
        tempFolder = m_strProposedTempFolder;
    }
    // The work folder is emptied before the backup is opened: a file in it would be lost.
    if (CFileManager::IsMissing(bakPath) || ::PathIsDirectory(bakPath) || CFileManager::LiesInWorkFolder(bakPath)) {
        return kInvalidFile;
    }
    if (const LPCTSTR refusal = CheckTempFolder(tempFolder)) {
        return refusal;
    }
    return !IsDlgButtonChecked(IDC_AUTO_DETECT) && ChosenVersionClass() < 0 ? u"Please select a SQL database version."
                                                                            : nullptr;
}

LRESULT CWPSelectBKPSource::OnWizardNext() {
    CString bakPath;
    CString tempFolder;
    if (const LPCTSTR refusal = CheckInput(bakPath, tempFolder)) {
        AfxMessageBox(refusal);
        return -1;
    }
    CWSBKPZedaduvo& wizard = Wizard();
    wizard.SetTempFolder(tempFolder);
    const bool wasAdvanced = std::exchange(wizard.m_bAdvancedScan, IsDlgButtonChecked(IDC_ADVANCED_SCAN) != 0);
    wizard.m_nVersionClass = IsDlgButtonChecked(IDC_AUTO_DETECT) ? -1 : ChosenVersionClass();
    const FileState state(bakPath);
    if (state != m_scanned || wizard.m_bAdvancedScan != wasAdvanced) {
        m_scanned = {};
        if (!Scan(bakPath)) {
            return -1;
        }
        m_scanned = state;
    }
    return CWhitePage::OnWizardNext();
}

/// A large file may take long. What is found in a moment disturbs nothing.
class CWPSelectBKPSource::Search : public engine::Progress {
public:
    explicit Search(CWPSelectBKPSource& page) : m_page(page) {}
    ~Search() override { m_page.m_search.reset(); }

    void begin(Phase, std::uint64_t) override {}
    bool advance(std::uint64_t) override {
        if (!m_page.m_search) {
            m_page.m_search.emplace(m_page.Wizard());
        }
        return m_page.m_search->GoesOn();
    }

private:
    CWPSelectBKPSource& m_page;
};

BOOL CWPSelectBKPSource::OnQueryCancel() {
    if (m_search) {
        m_search->Cancel();
        return FALSE;
    }
    return CWhitePage::OnQueryCancel();
}

bool CWPSelectBKPSource::Scan(const CString& bakPath) {
    CWSBKPZedaduvo& wizard = Wizard();
    SetDlgItemText(IDC_SCAN_STATUS, u"Please wait while retreiving data...");
    const CDatabaseInfo info = [&] {
        Search search(*this);
        return CDatabaseInfo(bakPath, wizard.m_bAdvancedScan, &search);
    }();
    SetDlgItemText(IDC_SCAN_STATUS, u"");
    const CString reason = info.GetLastErrorText();
    if (info.IsStopped() || !reason.IsEmpty()) {
        // The former file's sets stay, with what was chosen of them, for who goes back to it.
        DeleteSetList(info.m_pSetList);
        if (!reason.IsEmpty()) {
            AfxMessageBox(reason.GetString(), MB_OK | MB_UNASKED);
        }
        return false;
    }
    wizard.SetSetList(info.m_pSetList);
    wizard.m_pFile = info.m_pFile;
    wizard.SetBakFilePath(bakPath);
    return true;
}
