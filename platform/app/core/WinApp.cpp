/*
 * Takes a program from its start to its exit, and gives it settings, kinds of documents and the
 * standard commands. `AfxWinMain` keeps the arguments and hands over to `RunProgram`;
 * `ParseCommandLine` later feeds them to a `CCommandLineInfo`, which `ProcessShellCommand` acts
 * on. Files from the command line, the file dialog and the recent list all open through
 * `OpenDocumentFile`, which chooses among the templates given to `AddDocTemplate`. There is a
 * recent list only after `LoadStdProfileSettings`; `ExitInstance` writes it back.
 */
#include "platform/app/core/WinApp.h"

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <filesystem>
#include <string>
#include <system_error>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/Ids.h"
#include "platform/app/core/Shell.h"
#include "platform/app/core/VectorPosition.h"
#include "platform/app/dialogs/FileDialog.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/app/frames/DocTemplate.h"
#include "platform/app/frames/Document.h"
#include "platform/app/frames/FindDocument.h"
#include "platform/app/frames/FinishTyping.h"
#include "platform/base/files/FileSystem.h"
#include "platform/base/resources/Resource.h"
#include "platform/base/system/Registry.h"
#include "platform/base/text/HostText.h"
#include "platform/base/time/Clock.h"
#include "platform/desktop/Clipboard.h"
#include "platform/graphics/images/Icons.h"
#include "platform/windows/display/Screen.h"
#include "platform/windows/queue/Exceptions.h"
#include "platform/windows/queue/Life.h"

IMPLEMENT_DYNAMIC(CWinApp, CWinThread)

BEGIN_MESSAGE_MAP(CWinApp, CWinThread)
ON_COMMAND(ID_APP_EXIT, OnAppExit)
ON_COMMAND_EX_RANGE(ID_FILE_MRU_FILE1, ID_FILE_MRU_FILE16, OnOpenRecentFile)
ON_UPDATE_COMMAND_UI(ID_FILE_MRU_FILE1, OnUpdateRecentFileMenu)
END_MESSAGE_MAP()

namespace {

/// What the program was started with, without its own name.
std::vector<CString> arguments;

// `Runs` leads into the message loop. `IsDone` means that `InitInstance` answered FALSE, which is
// an ordinary end with the code of `ExitInstance`. `HasFailed` means that it threw, and the exit
// code then tells of a failure.
enum class Start { Runs, IsDone, HasFailed };

Start Begin(CWinThread& program) {
    const windows::HandlerScope handler;
    try {
        return program.InitInstance() ? Start::Runs : Start::IsDone;
    } catch (const std::exception&) {
        // Whoever started it from a menu would see nothing at all.
        windows::TellException({nullptr, WM_NULL, 0, 0, ::GetTickCount(), {}});
        return Start::HasFailed;
    }
}

int RunProgram(CWinThread& program) {
    const Start start = Begin(program);
    if (start == Start::Runs) {
        return program.Run();
    }
    // `InitInstance` may have made a window before it answered FALSE, for example to print a file
    // from the command line.
    if (program.m_pMainWnd) {
        program.m_pMainWnd->DestroyWindow();
    }
    // As the loop would have done it: destructors may need what the program clears away at its exit.
    windows::EndWhoIsGone();
    const windows::HandlerScope handler;
    const int code = program.ExitInstance();
    // `ExitInstance` runs after a failed start too, but its code is then dropped, so that whoever
    // started the program learns of the failure.
    return start == Start::HasFailed ? EXIT_FAILURE : code;
}

}  // namespace

CWinApp* AfxGetApp() {
    // Null when there is no current thread object or when it isn't a `CWinApp`, so callers that
    // may run in such a place have to check.
    return dynamic_cast<CWinApp*>(AfxGetThread());
}

LPCTSTR AfxGetAppName() {
    const CWinApp* const app = AfxGetApp();
    return app && app->m_pszAppName ? app->m_pszAppName : u"";
}

int AfxWinMain(int argumentCount, char* const* argumentTexts) {
    for (int index = 1; index < argumentCount; ++index) {
        arguments.push_back(FromHostPath(argumentTexts[index]));
    }
    std::signal(SIGXFSZ, SIG_IGN);  // a file that may not grow makes its write fail, as on a full disk
    windows::ReportScreen();
    const int code = RunProgram(*AfxGetThread());
    windows::EndWhoIsGone();
    // No loop comes any more, so what the program's globals own ends with them.
    std::atexit([] { windows::underWay.depthOfEnding = windows::underWay.depth; });
    desktop::Clipboard::HandOver();
    return code;
}

CWinApp::CWinApp(LPCTSTR name) : m_pszAppName(name) {}

CWinApp::~CWinApp() = default;

int CWinApp::ExitInstance() {
    SaveStdProfileSettings();
    return CWinThread::ExitInstance();
}

// ---- settings ----

HKEY CWinApp::OpenSection(LPCTSTR section, bool create) const {
    // Builds, for example, Software\Maker\Editor\Recent File List from the registry key "Maker",
    // the name "Editor" and the section. Empty parts are left out, so that no doubled backslash
    // arises, and `m_strProfileName` goes before the name of the program.
    CString path = u"Software";
    for (const CString& part :
         {m_strRegistryKey, m_strProfileName.IsEmpty() ? CString(m_pszAppName) : m_strProfileName, CString(section)}) {
        if (!part.IsEmpty()) {
            path += u'\\' + part;
        }
    }
    // Stays null when the key can't be opened. Only writers ask to create it, so looking for a
    // setting leaves no empty section behind.
    HKEY key = nullptr;
    if (create) {
        ::RegCreateKeyEx(HKEY_CURRENT_USER, path, 0, nullptr, 0, KEY_ALL_ACCESS, nullptr, &key, nullptr);
    } else {
        ::RegOpenKeyEx(HKEY_CURRENT_USER, path, 0, KEY_READ, &key);
    }
    return key;
}

namespace {

/// Empty when there is no such entry or it is of another type.
std::vector<BYTE> ReadEntry(HKEY section, LPCTSTR entry, DWORD wantedType) {
    // Takes over `section` and closes it at the end, so callers pass a key they have just opened
    // and forget it. The first query gets only type and size, the second the bytes.
    DWORD type = 0;
    DWORD size = 0;
    std::vector<BYTE> data;
    if (section && ::RegQueryValueEx(section, entry, nullptr, &type, nullptr, &size) == 0 && type == wantedType) {
        data.resize(size);
        if (::RegQueryValueEx(section, entry, nullptr, &type, data.data(), &size) != 0) {
            data.clear();
        }
    }
    ::RegCloseKey(section);
    return data;
}

// Closes `section` like `ReadEntry`, whether or not the writing worked. `size` counts bytes, not
// characters.
BOOL WriteEntry(HKEY section, LPCTSTR entry, DWORD type, const void* data, std::size_t size) {
    const bool written = section && ::RegSetValueEx(section, entry, 0, type, static_cast<const BYTE*>(data),
                                                    static_cast<DWORD>(size)) == 0;
    ::RegCloseKey(section);
    return written;
}

}  // namespace

UINT CWinApp::GetProfileInt(LPCTSTR section, LPCTSTR entry, int fallback) const {
    const std::vector<BYTE> data = ReadEntry(OpenSection(section, false), entry, REG_DWORD);
    DWORD value = static_cast<DWORD>(fallback);
    // An entry of another type or size gives the fallback. A negative fallback passes through the
    // unsigned type and comes out right when the caller turns it back into an int.
    if (data.size() == sizeof value) {
        std::memcpy(&value, data.data(), sizeof value);
    }
    return value;
}

BOOL CWinApp::WriteProfileInt(LPCTSTR section, LPCTSTR entry, int value) {
    return WriteEntry(OpenSection(section, true), entry, REG_DWORD, &value, sizeof value);
}

CString CWinApp::GetProfileString(LPCTSTR section, LPCTSTR entry, LPCTSTR fallback) const {
    const std::vector<BYTE> data = ReadEntry(OpenSection(section, false), entry, REG_SZ);
    // A stored empty text still has its zero, two bytes, and so is returned as it is; only a
    // missing entry gives the fallback.
    if (data.empty()) {
        return fallback;
    }
    // The stored bytes need not end with a zero, but this string always does. An odd last byte is
    // dropped: 7 bytes make 3 characters. Going through `c_str` then cuts the text at its first
    // zero.
    std::u16string text(data.size() / sizeof(TCHAR), u'\0');
    std::memcpy(text.data(), data.data(), text.size() * sizeof(TCHAR));
    return text.c_str();
}

BOOL CWinApp::WriteProfileString(LPCTSTR section, LPCTSTR entry, LPCTSTR value) {
    const HKEY key = OpenSection(section, true);
    // Null deletes the entry, which `CRecentFileList::WriteList` relies on. Otherwise the closing
    // zero is stored with the text, hence the one more.
    if (value) {
        return WriteEntry(key, entry, REG_SZ, value, (std::char_traits<TCHAR>::length(value) + 1) * sizeof(TCHAR));
    }
    const LONG error = ::RegDeleteValue(key, entry);
    ::RegCloseKey(key);
    // An entry that wasn't there is as good as deleted.
    return error == 0 || error == static_cast<LONG>(ERROR_FILE_NOT_FOUND);
}

BOOL CWinApp::GetProfileBinary(LPCTSTR section, LPCTSTR entry, BYTE** data, UINT* size) const {
    // The caller owns the array and releases it with `delete[]`. An entry without bytes counts as
    // missing: null, 0 and FALSE.
    const std::vector<BYTE> found = ReadEntry(OpenSection(section, false), entry, REG_BINARY);
    *data = found.empty() ? nullptr : new BYTE[found.size()];
    std::ranges::copy(found, *data);
    *size = static_cast<UINT>(found.size());
    return !found.empty();
}

BOOL CWinApp::WriteProfileBinary(LPCTSTR section, LPCTSTR entry, const BYTE* data, UINT size) {
    return WriteEntry(OpenSection(section, true), entry, REG_BINARY, data, size);
}

void CWinApp::LoadStdProfileSettings(UINT recentFiles) {
    // With 0 there is no list at all: adding and saving do nothing, and the menu item is disabled.
    if (recentFiles != 0) {
        m_pRecentFileList = std::make_unique<CRecentFileList>(static_cast<int>(recentFiles));
        m_pRecentFileList->ReadList();
    }
}

void CWinApp::SaveStdProfileSettings() {
    if (m_pRecentFileList) {
        m_pRecentFileList->WriteList();
    }
}

// ---- command line and documents ----

void CWinApp::ParseCommandLine(CCommandLineInfo& info) const {
    for (std::size_t index = 0; index < arguments.size(); ++index) {
        // "-p" reaches `ParseParam` as "p" with the flag set. A lone "-" is too short for a flag
        // and goes through as plain text.
        const CString& argument = arguments[index];
        // A path begins with "/" here, so only "-" makes a flag.
        const bool isFlag = argument.GetLength() > 1 && argument[0] == u'-';
        info.ParseParam(isFlag ? argument.GetString() + 1 : argument.GetString(), isFlag,
                        index + 1 == arguments.size());
    }
}

// The answer tells whether the program should go on into its loop, so `InitInstance` can return
// FALSE on it.
BOOL CWinApp::ProcessShellCommand(CCommandLineInfo& info) {
    switch (info.m_nShellCommand) {
        case CCommandLineInfo::FileNew:
            // A handler of the program for ID_FILE_NEW comes first. This class has no map entry
            // for that command, so without one its own method is called directly.
            if (!OnCmdMsg(ID_FILE_NEW, CN_COMMAND, nullptr, nullptr)) {
                OnFileNew();
            }
            return m_pMainWnd != nullptr;
        case CCommandLineInfo::FileOpen:
            return OpenDocumentFile(info.m_strFileName) != nullptr;
        case CCommandLineInfo::FilePrint:
            // Must be set before the file opens, so that a window shown with `m_nCmdShow` stays
            // hidden. `SendMessage` returns only when the command has been handled, and FALSE then
            // ends the program even after successful printing.
            m_nCmdShow = SW_HIDE;
            if (OpenDocumentFile(info.m_strFileName)) {
                m_pMainWnd->SendMessage(WM_COMMAND, ID_FILE_PRINT_DIRECT);
            }
            return FALSE;
        default:
            return TRUE;
    }
}

void CWinApp::AddDocTemplate(CDocTemplate* kind) {
    // Takes ownership, so the template must come from `new`. The order counts: the first one added
    // serves new documents and files whose extension no template knows.
    templates_.emplace_back(kind);
}

// Gives the ownership back: a caller that drops the answer destroys the template. Null when it was
// never added.
std::unique_ptr<CDocTemplate> CWinApp::RemoveDocTemplate(CDocTemplate* kind) {
    const auto found = std::ranges::find(templates_, kind, &std::unique_ptr<CDocTemplate>::get);
    if (found == templates_.end()) {
        return nullptr;
    }
    std::unique_ptr<CDocTemplate> removed = std::move(*found);
    templates_.erase(found);
    return removed;
}

POSITION CWinApp::GetFirstDocTemplatePosition() const {
    return FirstPosition(templates_);
}

CDocTemplate* CWinApp::GetNextDocTemplate(POSITION& position) const {
    return NextAt(templates_, position);
}

namespace {

/// Users write a path on the command line as they like, and the next time they may be in another folder.
CString FullPath(const CString& path) {
    if (path.IsEmpty()) {
        return path;
    }
    // In /home/a, "../b/x.txt" first becomes /home/a/../b/x.txt and then /home/b/x.txt. The short
    // form is taken only when the file system finds both to be the same file. For a file that
    // doesn't exist the comparison fails, and the long form stays.
    std::error_code error;
    const std::string typed = ToHostPath(path.View());
    const std::filesystem::path full = std::filesystem::absolute(typed, error);
    if (error) {
        return path;
    }
    // Behind a link to a folder, ".." leads elsewhere than its text says.
    const std::filesystem::path plain = full.lexically_normal();
    const std::filesystem::path& best = std::filesystem::equivalent(plain, full, error) ? plain : full;
    // A path that needed no change is returned as it came, which spares it the way through the
    // host's encoding and back.
    return best.native() == typed ? path : FromHostPath(best.native());
}

}  // namespace

CDocument* CWinApp::OpenDocumentFile(LPCTSTR path) {
    const CString name = FullPath(path);
    // A document that is already open goes back to its own template, whatever the extension says.
    // The full path is needed for this, as a relative one wouldn't match.
    if (const CDocument* const open = FindDocument(name)) {
        return open->GetDocTemplate()->OpenDocumentFile(name);
    }
    CDocTemplate* best = nullptr;
    for (const auto& kind : templates_) {
        CString extension;
        kind->GetDocString(extension, CDocTemplate::filterExt);
        // Compares the end of the name without regard to case, so "NOTE.TXT" fits ".txt". The
        // first template that fits wins.
        if (!extension.IsEmpty() && name.Right(extension.GetLength()).CompareNoCase(extension) == 0) {
            best = kind.get();
            break;
        }
    }
    if (!best && !templates_.empty()) {
        best = templates_.front().get();
    }
    return best ? best->OpenDocumentFile(name) : nullptr;
}

void CWinApp::AddToRecentFileList(LPCTSTR path) {
    if (m_pRecentFileList) {
        m_pRecentFileList->Add(path);
    }
}

// Stops at the first FALSE: once one template refuses, the later ones aren't asked.
BOOL CWinApp::SaveAllModified() {
    // What is still being typed may be all that has changed. And while the user is asked about one document, he may
    // type on in another that has had its turn.
    return FinishTyping() && std::ranges::all_of(templates_, &CDocTemplate::SaveAllModified) && FinishTyping() &&
           std::ranges::all_of(templates_, &CDocTemplate::SaveChangedSince);
}

void CWinApp::CloseAllDocuments(BOOL endSession) {
    for (const auto& kind : templates_) {
        kind->CloseAllDocuments(endSession);
    }
}

void CWinApp::OnFileNew() {
    if (!templates_.empty()) {
        // A null path asks the template for a new document instead of a file.
        templates_.front()->OpenDocumentFile(nullptr);
    }
}

void CWinApp::OnFileOpen() {
    CString filter;
    for (const auto& kind : templates_) {
        CString name;
        CString extension;
        kind->GetDocString(name, CDocTemplate::filterName);
        kind->GetDocString(extension, CDocTemplate::filterExt);
        // A template without an extension gets no line of its own. One named "Text" with ".txt"
        // adds "Text|*.txt|", and the final double bar ends the list.
        if (!extension.IsEmpty()) {
            filter += name + u"|*" + extension + u'|';
        }
    }
    CFileDialog dialog(TRUE, nullptr, nullptr, OFN_HIDEREADONLY | OFN_FILEMUSTEXIST, filter + u"All Files (*.*)|*.*||");
    if (dialog.DoModal() == IDOK) {
        OpenDocumentFile(dialog.GetPathName());
    }
}

void CWinApp::OnAppExit() {
    if (m_pMainWnd) {
        // Sends the message instead of destroying the window, so that the window's own handling of
        // WM_CLOSE can still ask the user or refuse.
        m_pMainWnd->SendMessage(WM_CLOSE);
    }
}

BOOL CWinApp::OnOpenRecentFile(UINT id) {
    const int index = static_cast<int>(id - ID_FILE_MRU_FILE1);
    // FALSE lets the search for a handler go on, as for a number behind the end of a short list.
    if (!m_pRecentFileList || index >= m_pRecentFileList->GetSize()) {
        return FALSE;
    }
    // Opening changes the list.
    const CString path = (*m_pRecentFileList)[index];
    if (OpenDocumentFile(path) || ::PathFileExists(path)) {
        return TRUE;  // who has only thought better of leaving the present document may ask for the file again
    }
    // Searches by path, since opening may have moved the entry from its old index. Going backwards
    // keeps the places still to be visited valid after a removal.
    for (int place = m_pRecentFileList->GetSize(); place-- > 0;) {
        if ((*m_pRecentFileList)[place] == path) {
            m_pRecentFileList->Remove(place);
        }
    }
    return TRUE;
}

void CWinApp::OnUpdateRecentFileMenu(CCmdUI* ui) {
    if (m_pRecentFileList) {
        m_pRecentFileList->UpdateMenu(ui);
    } else {
        ui->Enable(FALSE);
    }
}

// ---- pictures ----

HICON CWinApp::LoadIcon(LPCTSTR name) const {
    return ::LoadIcon(AfxFindResourceHandle(name, RT_ICON), name);
}

HICON CWinApp::LoadStandardIcon(LPCTSTR name) const {
    // A null module stands for the system's own icons, where `LoadIcon` looks through the modules
    // of the program.
    return ::LoadIcon(nullptr, name);
}

HCURSOR CWinApp::LoadCursor(LPCTSTR name) const {
    return ::LoadCursor(AfxFindResourceHandle(name, RT_CURSOR), name);
}

HCURSOR CWinApp::LoadStandardCursor(LPCTSTR name) const {
    return ::LoadCursor(nullptr, name);
}

// ---- the user ----

int CWinApp::DoMessageBox(LPCTSTR text, UINT type, UINT) {
    // Without an active window, the main one.
    return ::MessageBox(::GetActiveWindow(), text, AfxGetAppName(), type);
}

void CWinApp::WinHelp(DWORD_PTR, UINT) {
    // `ShellExecute` reports success only above this number. With no help file set it isn't called
    // at all, and the user gets the message at once.
    constexpr INT_PTR kLastFailure = 32;
    if (m_strHelpFilePath.IsEmpty() ||
        reinterpret_cast<INT_PTR>(
            ::ShellExecute(nullptr, u"open", m_strHelpFilePath, nullptr, nullptr, SW_SHOWNORMAL)) <= kLastFailure) {
        AfxMessageBox(u"The help can't be shown.", MB_OK | MB_ICONINFORMATION);
    }
}
