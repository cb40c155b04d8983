/*
 * Shows a small modal dialog and creates the folder whose name is typed there. The constructor
 * builds the dialog template in memory, OnInitDialog fills in the proposed name, and OnOK makes
 * the folder. The dialog ends with IDOK only once the folder exists.
 */
#include "platform/app/dialogs/NewFolderDialog.h"

#include "platform/app/dialogs/FileBrowser.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/files/FileSystem.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "platform/controls/simple/StaticMessages.h"

namespace {

enum Control { kLabel = 100, kName };

LPCTSTR DescribeError(DWORD error) {
    switch (error) {
        case ERROR_ACCESS_DENIED:
            return u"You have no permission to make a folder here.";
        case ERROR_ALREADY_EXISTS:
        case ERROR_FILE_EXISTS:
            return u"There is already something with this name.";
        default:
            return u"This folder can't be made.";
    }
}

}  // namespace

NewFolderDialog::NewFolderDialog(const CString& folder, const CString& name, CWnd* owner)
    : folder_(folder), name_(name) {
    DialogTemplate dialog;
    dialog.title = u"New Folder";
    dialog.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME | DS_CENTER;
    dialog.width = 200;
    dialog.height = 48;
    dialog.controls = {{u"Static", kLabel, {u"&Name:"}, WS_VISIBLE | SS_LEFT, 0, 0, 7, 9, 30, 9},
                       {u"Edit", kName, {}, WS_VISIBLE | WS_TABSTOP | WS_BORDER | ES_AUTOHSCROLL, 0, 0, 38, 7, 155, 13},
                       {u"Button", IDOK, {u"OK"}, WS_VISIBLE | WS_TABSTOP | BS_DEFPUSHBUTTON, 0, 0, 89, 27, 50, 14},
                       {u"Button", IDCANCEL, {u"Cancel"}, WS_VISIBLE | WS_TABSTOP, 0, 0, 143, 27, 50, 14}};
    InitModalIndirect(dialog, owner);
}

BOOL NewFolderDialog::OnInitDialog() {
    SetDlgItemText(kName, name_);
    return CDialog::OnInitDialog();
}

// Blank input is ignored and the dialog stays open. `path_` is set before the attempt, so after a
// failure it holds the path that was refused.
void NewFolderDialog::OnOK() {
    CString typed;
    GetDlgItemText(kName, typed);
    if (typed.Trim().IsEmpty()) {
        return;
    }
    path_ = FileBrowser::Resolve(typed, folder_);
    if (::CreateDirectory(path_, nullptr)) {
        EndDialog(IDOK);
    } else {
        // The error code is read first, since joining the strings or opening the message box may
        // overwrite it.
        const LPCTSTR reason = DescribeError(::GetLastError());
        MessageBox(path_ + u"\r\n" + reason, u"New Folder", MB_OK | MB_ICONEXCLAMATION);
    }
}
