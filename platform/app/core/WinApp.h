#pragma once

#include <memory>
#include <vector>

#include "platform/app/core/CommandLineInfo.h"
#include "platform/app/core/RecentFileList.h"
#include "platform/app/core/WinThread.h"
#include "platform/base/objects/List.h"
#include "platform/graphics/gdi/GdiTypes.h"
#include "platform/windows/tree/Placement.h"

class CDocTemplate;
class CDocument;
class CDC;
struct PRINTDLG;

/// The program: its start and end, its settings, its kinds of documents. There is one object of it, at file level.
class CWinApp : public CWinThread {
    DECLARE_DYNAMIC(CWinApp)

public:
    /// `name` stands in captions and in the path of the settings; it must stay.
    explicit CWinApp(LPCTSTR name = nullptr);
    ~CWinApp() override;

    BOOL InitInstance() override { return TRUE; }
    int ExitInstance() override;

    // ---- settings, below "Software\<key>\<name>" of the user ----

    void SetRegistryKey(LPCTSTR key) { m_strRegistryKey = key; }
    UINT GetProfileInt(LPCTSTR section, LPCTSTR entry, int fallback) const;
    BOOL WriteProfileInt(LPCTSTR section, LPCTSTR entry, int value);
    CString GetProfileString(LPCTSTR section, LPCTSTR entry, LPCTSTR fallback = nullptr) const;
    /// A null value deletes the entry.
    BOOL WriteProfileString(LPCTSTR section, LPCTSTR entry, LPCTSTR value);
    /// The caller deletes `*data` with delete[]. FALSE, and null, when there is no such entry.
    BOOL GetProfileBinary(LPCTSTR section, LPCTSTR entry, BYTE** data, UINT* size) const;
    BOOL WriteProfileBinary(LPCTSTR section, LPCTSTR entry, const BYTE* data, UINT size);
    /// Reads the list of recent files.
    void LoadStdProfileSettings(UINT recentFiles = 4);
    void SaveStdProfileSettings();

    // ---- command line and documents ----

    void ParseCommandLine(CCommandLineInfo& info) const;
    /// FALSE: it could not be done, the program should end.
    BOOL ProcessShellCommand(CCommandLineInfo& info);
    /// The program owns it.
    void AddDocTemplate(CDocTemplate* kind);
    /// Takes it back from the program, which no longer offers documents of this kind; null if it has no such one.
    std::unique_ptr<CDocTemplate> RemoveDocTemplate(CDocTemplate* kind);
    POSITION GetFirstDocTemplatePosition() const;
    CDocTemplate* GetNextDocTemplate(POSITION& position) const;
    virtual CDocument* OpenDocumentFile(LPCTSTR path);
    virtual void AddToRecentFileList(LPCTSTR path);
    /// Asks about changed documents. FALSE: the user wants to stay.
    virtual BOOL SaveAllModified();
    void CloseAllDocuments(BOOL endSession);

    // ---- printing ----

    /// The printer and paper that the user chose last, else the desktop's usual ones, else a PDF file.
    BOOL GetPrinterDeviceDefaults(PRINTDLG* dialog);
    BOOL CreatePrinterDC(CDC& dc);
    /// Handler for ID_FILE_PRINT_SETUP and ID_FILE_PAGE_SETUP.
    void OnFilePrintSetup();

    // ---- pictures ----

    HICON LoadIcon(LPCTSTR name) const;
    HICON LoadIcon(UINT id) const { return LoadIcon(MAKEINTRESOURCE(id)); }
    HICON LoadStandardIcon(LPCTSTR name) const;
    HCURSOR LoadCursor(LPCTSTR name) const;
    HCURSOR LoadCursor(UINT id) const { return LoadCursor(MAKEINTRESOURCE(id)); }
    HCURSOR LoadStandardCursor(LPCTSTR name) const;

    // ---- the user ----

    virtual int DoMessageBox(LPCTSTR text, UINT type, UINT help);
    virtual void OnFileNew();
    virtual void OnFileOpen();
    void OnAppExit();
    /// Both open `m_strHelpFilePath` in the user's viewer, or say that there is no help.
    virtual void WinHelp(DWORD_PTR data, UINT command);
    virtual void HtmlHelp(DWORD_PTR data, UINT command) { WinHelp(data, command); }

    LPCTSTR m_pszAppName;
    CString m_strRegistryKey;
    CString m_strProfileName;  ///< the last part of the settings' path, when it is not the name
    int m_nCmdShow = SW_SHOWNORMAL;
    CString m_strHelpFilePath;
    std::unique_ptr<CRecentFileList> m_pRecentFileList;

protected:
    BOOL OnOpenRecentFile(UINT id);
    void OnUpdateRecentFileMenu(CCmdUI* ui);
    DECLARE_MESSAGE_MAP()

private:
    HKEY OpenSection(LPCTSTR section, bool create) const;

    std::vector<std::unique_ptr<CDocTemplate>> templates_;
};

/// Null when the program has none.
CWinApp* AfxGetApp();
LPCTSTR AfxGetAppName();

/// The program's `main` hands over to this: tells the layer of the screen, runs the program's object from
/// `InitInstance` to `ExitInstance`, and answers the exit code.
int AfxWinMain(int argumentCount, char* const* arguments);
