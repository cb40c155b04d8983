#include "shell/dialogs/FolderPicker.h"

#include "platform/app/core/Shell.h"
#include "platform/base/files/FileSystem.h"

bool PickFolder(CWnd* owner, LPCTSTR title, UINT flags, CString& folder) {
    BROWSEINFO info{};
    info.hwndOwner = owner->GetSafeHwnd();
    info.lpszTitle = title;
    info.ulFlags = flags;
    const LPITEMIDLIST chosen = ::SHBrowseForFolder(&info);
    if (!chosen) {
        return false;
    }
    const BOOL isPath = ::SHGetPathFromIDList(chosen, folder.GetBuffer(MAX_PATH));
    folder.ReleaseBuffer();
    ::CoTaskMemFree(chosen);
    return isPath && !folder.IsEmpty();
}

bool IsOnCdRom(const CString& folder) {
    return ::GetDriveType(folder.GetString()) == DRIVE_CDROM;
}
