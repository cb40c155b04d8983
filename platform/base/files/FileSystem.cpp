#include "platform/base/files/FileSystem.h"

#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <sys/vfs.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <vector>

#include "platform/base/files/HostFile.h"
#include "platform/base/files/UserFolders.h"
#include "platform/base/system/KernelObject.h"
#include "platform/base/text/Wildcards.h"

namespace {

class OpenFile : public KernelObject {
public:
    explicit OpenFile(HostFile opened) : file(std::move(opened)) {}
    bool Close() override { return file.Close(); }

    HostFile file;
};

struct Disposition {
    DWORD number;
    int flags;
    bool makesFile;
};
constexpr Disposition kDispositions[] = {
    {CREATE_NEW, O_CREAT | O_EXCL, true}, {CREATE_ALWAYS, O_CREAT | O_TRUNC, true}, {OPEN_EXISTING, 0, false},
    {OPEN_ALWAYS, O_CREAT, true},         {TRUNCATE_EXISTING, O_TRUNC, false},
};

int AccessFlags(DWORD access) {
    if (access & GENERIC_WRITE) {
        return access & GENERIC_READ ? O_RDWR : O_WRONLY;
    }
    return O_RDONLY;
}

/// Calls `transfer` until all is done, nothing more comes, or it fails. Answers whether it went without an error.
template <class Transfer>
bool TransferAll(DWORD count, DWORD* done, Transfer transfer) {
    DWORD total = 0;
    ssize_t step = 1;
    while (total < count && step > 0) {
        step = transfer(total, count - total);
        if (step > 0) {
            total += static_cast<DWORD>(step);
        } else if (step < 0 && errno == EINTR) {
            step = 1;
        }
    }
    if (done) {
        *done = total;
    }
    return step >= 0;
}

DWORD AttributesOf(const struct stat& status, std::string_view name) {
    DWORD attributes = 0;
    if (S_ISDIR(status.st_mode)) {
        attributes |= FILE_ATTRIBUTE_DIRECTORY;
    }
    if (S_ISLNK(status.st_mode)) {
        attributes |= FILE_ATTRIBUTE_REPARSE_POINT;
    }
    if ((status.st_mode & (S_IWUSR | S_IWGRP | S_IWOTH)) == 0) {
        attributes |= FILE_ATTRIBUTE_READONLY;
    }
    if (name.size() > 1 && name[0] == '.' && name != "..") {
        attributes |= FILE_ATTRIBUTE_HIDDEN;
    }
    return attributes ? attributes : FILE_ATTRIBUTE_NORMAL;
}

class Search : public KernelObject {
public:
    Search(std::string folder, std::vector<std::string> names) : folder_(std::move(folder)), names_(std::move(names)) {}

    BOOL Next(WIN32_FIND_DATA* found) {
        for (; next_ < names_.size(); ++next_) {
            const std::string& name = names_[next_];
            struct stat status;
            if (lstat((folder_ + name).c_str(), &status) == 0) {  // else it went since the search began
                Fill(*found, name, status);
                ++next_;
                return TRUE;
            }
        }
        return Fail(ERROR_NO_MORE_FILES);
    }

private:
    static FILETIME TimeOf(const timespec& time) {
        return ToFileTime(std::chrono::system_clock::from_time_t(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec));
    }

    static void Fill(WIN32_FIND_DATA& found, const std::string& name, const struct stat& status) {
        const auto size = static_cast<ULONGLONG>(status.st_size);
        found = {};
        found.dwFileAttributes = AttributesOf(status, name);
        found.ftCreationTime = TimeOf(status.st_ctim);
        found.ftLastAccessTime = TimeOf(status.st_atim);
        found.ftLastWriteTime = TimeOf(status.st_mtim);
        found.nFileSizeHigh = static_cast<DWORD>(size >> 32);
        found.nFileSizeLow = static_cast<DWORD>(size);
        FromHostPath(name).View().copy(found.cFileName, MAX_PATH - 1);
    }

    std::string folder_;
    std::vector<std::string> names_;
    std::size_t next_ = 0;
};

std::vector<std::string> ListNames(const std::string& folder, std::u16string_view pattern) {
    std::vector<std::string> names;
    DIR* directory = opendir(folder.empty() ? "." : folder.c_str());
    if (!directory) {
        FailFromHost();
        return names;
    }
    while (const dirent* entry = readdir(directory)) {
        if (MatchesWildcards(FromHostPath(entry->d_name).View(), pattern)) {
            names.emplace_back(entry->d_name);
        }
    }
    closedir(directory);
    std::ranges::sort(names, {}, [](const std::string& name) {
        return std::pair(name != "." && name != "..", std::string_view(name));
    });
    SetLastError(ERROR_FILE_NOT_FOUND);
    return names;
}

DWORD CopyOut(const CString& text, DWORD capacity, LPWSTR buffer) {
    const auto length = static_cast<DWORD>(text.GetLength());
    if (length >= capacity) {
        return length + 1;
    }
    std::copy_n(text.GetString(), length + 1, buffer);
    return length;
}

BOOL Succeeded(int hostResult) {
    return hostResult == 0 ? TRUE : FailFromHost();
}

}  // namespace

HANDLE CreateFile(LPCWSTR name, DWORD access, DWORD, void*, DWORD disposition, DWORD flags, HANDLE) {
    const auto known = std::ranges::find(kDispositions, disposition, &Disposition::number);
    if (known == std::end(kDispositions)) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return INVALID_HANDLE_VALUE;
    }
    // Less what the user's mask takes away. A temporary file is nobody else's business.
    const mode_t permissions = flags & FILE_FLAG_DELETE_ON_CLOSE ? 0600 : 0666;
    const std::string path = ToHostPath(name);
    const bool existed = known->makesFile && ::access(path.c_str(), F_OK) == 0;
    HostFile file(open(path.c_str(), AccessFlags(access) | known->flags | O_CLOEXEC, permissions));
    struct stat status;
    if (!file.IsOpen() || fstat(file.Get(), &status) != 0) {
        const bool folderIsMissing = errno == ENOENT && known->makesFile;
        SetLastError(folderIsMissing ? ERROR_PATH_NOT_FOUND : ErrorFromHost(errno));
        return INVALID_HANDLE_VALUE;
    }
    if (S_ISDIR(status.st_mode)) {
        SetLastError(ERROR_ACCESS_DENIED);
        return INVALID_HANDLE_VALUE;
    }
    if (flags & FILE_FLAG_DELETE_ON_CLOSE) {
        unlink(path.c_str());
    }
    SetLastError(existed ? ERROR_ALREADY_EXISTS : ERROR_SUCCESS);
    return AddKernelObject(std::make_shared<OpenFile>(std::move(file)));
}

BOOL ReadFile(HANDLE handle, LPVOID buffer, DWORD count, DWORD* readBytes, void*) {
    const auto open = FindKernelObjectAs<OpenFile>(handle);
    auto* target = static_cast<char*>(buffer);
    return open && (TransferAll(count, readBytes,
                                [&](DWORD done, DWORD left) { return read(open->file.Get(), target + done, left); }) ||
                    FailFromHost());
}

BOOL WriteFile(HANDLE handle, LPCVOID buffer, DWORD count, DWORD* written, void*) {
    const auto open = FindKernelObjectAs<OpenFile>(handle);
    const auto* source = static_cast<const char*>(buffer);
    return open && (TransferAll(count, written,
                                [&](DWORD done, DWORD left) { return write(open->file.Get(), source + done, left); }) ||
                    FailFromHost());
}

BOOL SetFilePointerEx(HANDLE handle, LARGE_INTEGER distance, LARGE_INTEGER* position, DWORD from) {
    static_assert(FILE_BEGIN == SEEK_SET && FILE_CURRENT == SEEK_CUR && FILE_END == SEEK_END);
    const auto open = FindKernelObjectAs<OpenFile>(handle);
    if (!open) {
        return FALSE;
    }
    const off_t reached = lseek(open->file.Get(), distance.QuadPart, static_cast<int>(from));
    if (reached < 0) {
        return errno == EINVAL ? Fail(ERROR_NEGATIVE_SEEK) : FailFromHost();
    }
    if (position) {
        position->QuadPart = reached;
    }
    return TRUE;
}

BOOL GetFileSizeEx(HANDLE handle, LARGE_INTEGER* size) {
    const auto open = FindKernelObjectAs<OpenFile>(handle);
    struct stat status;
    if (!open || !Succeeded(fstat(open->file.Get(), &status))) {
        return FALSE;
    }
    size->QuadPart = status.st_size;
    return TRUE;
}

BOOL SetEndOfFile(HANDLE handle) {
    const auto open = FindKernelObjectAs<OpenFile>(handle);
    return open && Succeeded(ftruncate(open->file.Get(), lseek(open->file.Get(), 0, SEEK_CUR)));
}

BOOL FlushFileBuffers(HANDLE handle) {
    const auto open = FindKernelObjectAs<OpenFile>(handle);
    return open && Succeeded(fsync(open->file.Get()));
}

DWORD GetFileAttributes(LPCWSTR name) {
    const std::string path = ToHostPath(name);
    struct stat status;
    if (!Succeeded(stat(path.c_str(), &status))) {
        return INVALID_FILE_ATTRIBUTES;
    }
    return AttributesOf(status, std::string_view(path).substr(path.rfind('/') + 1));
}

BOOL PathFileExists(LPCWSTR name) {
    return name && GetFileAttributes(name) != INVALID_FILE_ATTRIBUTES;
}

BOOL PathIsDirectory(LPCWSTR name) {
    const DWORD attributes = name ? GetFileAttributes(name) : INVALID_FILE_ATTRIBUTES;
    return attributes != INVALID_FILE_ATTRIBUTES && (attributes & FILE_ATTRIBUTE_DIRECTORY);
}

BOOL DeleteFile(LPCWSTR name) {
    return Succeeded(unlink(ToHostPath(name).c_str()));
}

BOOL MoveFile(LPCWSTR name, LPCWSTR newName) {
    return Succeeded(
        renameat2(AT_FDCWD, ToHostPath(name).c_str(), AT_FDCWD, ToHostPath(newName).c_str(), RENAME_NOREPLACE));
}

BOOL CreateDirectory(LPCWSTR name, void*) {
    constexpr mode_t kPermissions = 0777;  // less what the user's mask takes away
    if (mkdir(ToHostPath(name).c_str(), kPermissions) == 0) {
        return TRUE;
    }
    return errno == ENOENT ? Fail(ERROR_PATH_NOT_FOUND) : FailFromHost();
}

BOOL RemoveDirectory(LPCWSTR name) {
    return Succeeded(rmdir(ToHostPath(name).c_str()));
}

HANDLE FindFirstFile(LPCWSTR pattern, WIN32_FIND_DATA* found) {
    const std::u16string_view whole = pattern;
    const std::size_t nameStart = whole.find_last_of(u"\\/") + 1;
    const std::u16string_view name = whole.substr(nameStart);
    const std::string folder = ToHostPath(whole.substr(0, nameStart));
    const auto search = std::make_shared<Search>(folder, ListNames(folder, name == u"*.*" ? u"*" : name));
    const DWORD reason = GetLastError();
    if (!search->Next(found)) {
        SetLastError(reason);
        return INVALID_HANDLE_VALUE;
    }
    return AddKernelObject(search);
}

BOOL FindNextFile(HANDLE handle, WIN32_FIND_DATA* found) {
    const auto search = FindKernelObjectAs<Search>(handle);
    return search && search->Next(found);
}

BOOL FindClose(HANDLE search) {
    return CloseHandle(search);
}

UINT GetDriveType(LPCWSTR path) {
    struct FileSystem {
        unsigned long magic;
        UINT kind;
    };
    static constexpr FileSystem kFileSystems[] = {
        {0x9660, DRIVE_CDROM},      {0x15013346, DRIVE_CDROM},   // ISO 9660, UDF
        {0x6969, DRIVE_REMOTE},     {0x517B, DRIVE_REMOTE},      // NFS, SMB
        {0xFF534D42, DRIVE_REMOTE}, {0xFE534D42, DRIVE_REMOTE},  // CIFS, SMB 2
    };
    struct statfs status;
    if (statfs(ToHostPath(path).c_str(), &status) != 0) {
        return DRIVE_NO_ROOT_DIR;
    }
    const auto known =
        std::ranges::find(kFileSystems, static_cast<unsigned long>(status.f_type) & 0xFFFFFFFF, &FileSystem::magic);
    return known == std::end(kFileSystems) ? DRIVE_FIXED : known->kind;
}

DWORD GetTempPath(DWORD capacity, LPWSTR buffer) {
    const std::string folder = GetUserTempFolder();
    if (folder.empty()) {
        FailFromHost();
        return 0;
    }
    return CopyOut(FromHostPath(folder + '/'), capacity, buffer);
}

DWORD GetCurrentDirectory(DWORD capacity, LPWSTR buffer) {
    char folder[PATH_MAX];
    if (!getcwd(folder, sizeof folder)) {
        FailFromHost();
        return 0;
    }
    return CopyOut(FromHostPath(folder), capacity, buffer);
}

DWORD GetModuleFileName(HMODULE, LPWSTR buffer, DWORD capacity) {
    char path[PATH_MAX];
    const ssize_t length = readlink("/proc/self/exe", path, sizeof path);
    if (length <= 0) {
        FailFromHost();
        return 0;
    }
    return CopyOut(FromHostPath({path, static_cast<std::size_t>(length)}), capacity, buffer);
}

UINT GetTempFileName(LPCWSTR folder, LPCWSTR prefix, UINT unique, LPWSTR name) {
    constexpr UINT kNumbers = 0xFFFF;
    const CString start = CString(folder).TrimRight(u"\\/") + u'/' + CString(prefix).Left(3);
    const auto seed = static_cast<UINT>(std::chrono::steady_clock::now().time_since_epoch().count());
    for (UINT attempt = 0; attempt < kNumbers; ++attempt) {
        const UINT number = unique ? unique & kNumbers : (seed + attempt) % kNumbers + 1;
        CString path;
        path.Format(u"%s%X.tmp", start, number);
        if (path.GetLength() >= static_cast<int>(MAX_PATH)) {
            SetLastError(ERROR_FILENAME_EXCED_RANGE);
            return 0;
        }
        std::copy_n(path.GetString(), path.GetLength() + 1, name);
        if (unique) {
            return number;
        }
        const HostFile file(open(ToHostPath(path.View()).c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600));
        if (file.IsOpen()) {
            return number;
        }
        if (errno != EEXIST) {
            break;
        }
    }
    FailFromHost();
    return 0;
}

DWORD SearchPath(LPCWSTR path, LPCWSTR name, LPCWSTR extension, DWORD capacity, LPWSTR buffer, LPWSTR* filePart) {
    const char* programs = std::getenv("PATH");
    const CString folders = path ? CString(path) : FromHostPath(std::string(".:") + (programs ? programs : ""));
    const CString wanted = extension && CString(name).Find(u'.') < 0 ? CString(name) + extension : CString(name);
    int position = 0;
    for (CString folder = folders.Tokenize(u":", position); position != -1; folder = folders.Tokenize(u":", position)) {
        const CString candidate = folder + u'/' + wanted;
        const DWORD attributes = GetFileAttributes(candidate);
        if (attributes != INVALID_FILE_ATTRIBUTES && !(attributes & FILE_ATTRIBUTE_DIRECTORY)) {
            const DWORD length = CopyOut(candidate, capacity, buffer);
            if (filePart && length < capacity) {
                *filePart = buffer + length - wanted.GetLength();
            }
            return length;
        }
    }
    SetLastError(ERROR_FILE_NOT_FOUND);
    return 0;
}
