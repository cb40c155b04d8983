#include "shell/dialogs/FolderPicker.h"

#include "platform/base/files/FileSystem.h"
#include "platform/base/files/Path.h"
#include "platform/base/files/TypedPath.h"
#include "uilib/controls/edits/FolderPicker.h"

CString StartFolderFor(const CString& typed) {
    std::filesystem::path path = ToHostPath(PathMeantBy(typed).View());
    std::error_code unknown;
    while (path.has_relative_path() && !std::filesystem::is_directory(path, unknown)) {
        path = path.parent_path();
    }
    return path.is_absolute() ? FromHostPath(path.string()) : CString();
}

bool PickFolder(CWnd* owner, LPCTSTR title, UINT flags, CString& folder) {
    return CZavuFolderPicker::PickFolder(folder, owner, StartFolderFor(folder), title, flags) && !folder.IsEmpty();
}

bool IsOnCdRom(const CString& folder) {
    return ::GetDriveType(folder.GetString()) == DRIVE_CDROM;
}
