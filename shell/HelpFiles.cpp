#include "shell/HelpFiles.h"

#include "platform/app/core/Shell.h"
#include "platform/app/core/Wnd.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/files/FileSystem.h"

CString g_strAppFolder;

namespace {

bool Exists(const CString& path) {
    return ::GetFileAttributes(path.GetString()) != INVALID_FILE_ATTRIBUTES;
}

CString ManualPath() {
    return g_strAppFolder + u"Varnitek SQL Backup Zedaduvo.pdf";
}

}  // namespace

void OpenWithViewer(HWND owner, const CString& document, int show) {
    constexpr UINT_PTR kLastError = 32;
    const auto start = [&] {
        const CWaitCursor wait;
        return ::ShellExecute(owner, u"open", document.GetString(), nullptr, nullptr, show);
    };
    if (reinterpret_cast<UINT_PTR>(start()) <= kLastError) {
        AfxMessageBox((u"No program could be started to open\r\n" + document).GetString());
    }
}

void OpenManual(HWND owner) {
    const CString path = ManualPath();
    if (!Exists(path)) {
        AfxMessageBox(u"Varnitek SQL Backup Zedaduvo.pdf file does not exist. Please, reinstall the software.");
        return;
    }
    OpenWithViewer(owner, path);
}

bool CheckManual() {
    const bool isThere = Exists(ManualPath());
    if (!isThere) {
        AfxMessageBox(u"Varnel SQL Backup Zedaduvo.pdf file does not exist. Please, reinstall the software.");
    }
    return isThere;
}

void OpenSavingHelp(HWND owner) {
    const CString path = g_strAppFolder + u"Varnitek SQL Backup Zedaduvo .chm";
    if (!Exists(path)) {
        AfxMessageBox(u"Varnitek SQL Backup Zedaduvo.chm file does not exist. Please reinstall the software.");
        return;
    }
    // With the user's own viewer for such files: a program found by its bare name could be anybody's.
    OpenWithViewer(owner, path);
}
