#include "shell/dialogs/FolderPicker.h"

#include "platform/base/files/FileSystem.h"
#include "platform/base/files/Path.h"
#include "platform/base/files/TypedPath.h"
#include "uilib/controls/edits/FolderPicker.h"

CString StartFolderFor(const CString& typed) {
    std::error_code unknown;
    std::filesystem::path path = std::filesystem::absolute(ToHostPath(PathMeantBy(typed).View()), unknown);
    while (path.has_relative_path() && !std::filesystem::is_directory(path, unknown)) {
        path = path.parent_path();
    }
    return FromHostPath(path.string());
}

bool PickFolder(CWnd* owner, LPCTSTR title, UINT flags, CString& folder) {
    return CZavuFolderPicker::PickFolder(folder, owner, StartFolderFor(folder), title, flags) && !folder.IsEmpty();
}

bool IsOnCdRom(const CString& folder) {
    return ::GetDriveType(folder.GetString()) == DRIVE_CDROM;
}
