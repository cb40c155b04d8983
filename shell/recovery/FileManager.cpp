#include "shell/recovery/FileManager.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <system_error>

#include "platform/app/core/WinThread.h"
#include "platform/app/core/Wnd.h"
#include "platform/base/files/FileSystem.h"
#include "platform/base/files/Path.h"
#include "shell/frame/FrameMessages.h"

namespace fs = std::filesystem;

namespace {

constexpr mode_t kOnlyOwner = 0700;

/// Without the separator that the program's folder texts end in.
fs::path HostFolder(const CString& folder) {
    fs::path path = ToHostPath(folder.View());
    return path.has_filename() ? path : path.parent_path();
}

}  // namespace

CString GetWorkFolder() {
    const CWnd* const frame = AfxGetMainWnd();
    const auto* const folder = frame ? reinterpret_cast<LPCTSTR>(frame->SendMessage(UWM_GET_TEMP_FOLDER)) : nullptr;
    return folder ? CString(folder) : CString();
}

CString GetSqlFileFolder() {
    const CString folder = GetWorkFolder();
    return folder.IsEmpty() ? folder : folder + u"SQLFile\\";
}

CString CFileManager::GetColumnInfoPath(LPCTSTR file) {
    const CString folder = GetWorkFolder();
    if (folder.IsEmpty()) {
        return {};
    }
    const CString place = folder + u"COLUMNINFO\\";
    CreateFolderPath(place);
    return place + file;
}

bool CFileManager::IsWorkFolder(const CString& folder) {
    const fs::path path = HostFolder(folder);
    if (!path.is_absolute() || path.filename() != ToHostPath(kWorkFolderName)) {
        return false;
    }
    struct stat entry {};
    if (::lstat(path.c_str(), &entry) != 0) {
        return errno == ENOENT;
    }
    return S_ISDIR(entry.st_mode) && entry.st_uid == ::geteuid();
}

bool CFileManager::MakeWorkFolder(const CString& folder) {
    if (!IsWorkFolder(folder)) {
        return false;
    }
    DeleteFolderTree(folder);
    const fs::path path = HostFolder(folder);
    // Made anew by this very call: nobody can have put a folder of theirs in its place.
    return ::mkdir(path.c_str(), kOnlyOwner) == 0;
}

void CFileManager::DeleteWorkFolder(const CString& folder) {
    if (!folder.IsEmpty() && IsWorkFolder(folder)) {
        DeleteFolderTree(folder);
    }
}

bool CFileManager::LiesInWorkFolder(const CString& path) {
    std::error_code error;
    const fs::path real = fs::weakly_canonical(HostFolder(path), error);
    return std::find(real.begin(), real.end(), fs::path(ToHostPath(kWorkFolderName))) != real.end();
}

bool CFileManager::CanWriteInto(const CString& folder) {
    return ::faccessat(AT_FDCWD, HostFolder(folder).c_str(), W_OK | X_OK, AT_EACCESS) == 0;
}

bool CFileManager::IsMissing(const CString& path) {
    return !::PathFileExists(path) && ::GetLastError() != ERROR_ACCESS_DENIED;
}

void CreateFolderPath(const CString& folder) {
    std::error_code ignored;
    fs::create_directories(HostFolder(folder), ignored);
}

BOOL DeleteFolderTree(const CString& folder) {
    const fs::path path = HostFolder(folder);
    if (folder.IsEmpty() || !path.is_absolute() || !path.has_relative_path()) {
        return FALSE;
    }
    std::error_code error;
    fs::remove_all(path, error);
    return !error && !fs::exists(fs::symlink_status(path, error));
}
