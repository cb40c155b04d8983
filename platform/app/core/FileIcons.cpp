#include "platform/app/core/FileIcons.h"

#include <sys/stat.h>

#include "platform/base/files/Path.h"
#include "platform/graphics/images/Icons.h"
#include "platform/graphics/images/SystemIcons.h"
#include "platform/windows/display/Metrics.h"

DWORD_PTR SHGetFileInfo(LPCTSTR path, DWORD, SHFILEINFO* info, UINT, UINT flags) {
    *info = {};
    struct stat file {};
    if (!path || ::stat(ToHostPath(path).c_str(), &file) != 0) {
        return 0;
    }
    if (flags & SHGFI_ICON) {
        const LPCTSTR name = S_ISDIR(file.st_mode)    ? MAKEINTRESOURCE(graphics::kFolderIcon)
                             : file.st_mode & S_IXUSR ? IDI_APPLICATION
                                                      : MAKEINTRESOURCE(graphics::kDocumentIcon);
        const int side = ::GetSystemMetrics(flags & SHGFI_SMALLICON ? SM_CXSMICON : SM_CXICON);
        info->hIcon = ::CopyIcon(static_cast<HICON>(::LoadImage(nullptr, name, IMAGE_ICON, side, side, LR_SHARED)));
    }
    return 1;
}
