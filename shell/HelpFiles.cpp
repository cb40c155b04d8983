#include "shell/HelpFiles.h"

#include "platform/app/core/Shell.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/files/FileSystem.h"
#include "platform/windows/tree/Placement.h"

CString g_strAppFolder;

namespace {

bool Exists(const CString& path) {
    return ::GetFileAttributes(path.GetString()) != INVALID_FILE_ATTRIBUTES;
}

CString ManualPath() {
    return g_strAppFolder + u"Varnitek SQL Backup Zedaduvo.pdf";
}

}  // namespace

void OpenManual(HWND owner) {
    const CString path = ManualPath();
    if (!Exists(path)) {
        AfxMessageBox(u"Varnitek SQL Backup Zedaduvo.pdf file does not exist. Please, reinstall the software.");
        return;
    }
    ::ShellExecute(owner, u"open", path.GetString(), nullptr, nullptr, SW_SHOWNORMAL);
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
    ::ShellExecute(owner, u"open", path.GetString(), nullptr, nullptr, SW_SHOWNORMAL);
}
