#pragma once

// Files and folders of the host by the platform's calls. Each answers FALSE, or what it says, when it fails, and
// GetLastError tells why.

#include "platform/base/Types.h"
#include "platform/base/files/Path.h"
#include "platform/base/system/LastError.h"
#include "platform/base/time/SystemTime.h"

inline const HANDLE INVALID_HANDLE_VALUE = reinterpret_cast<HANDLE>(~UINT_PTR{0});
inline constexpr DWORD MAX_PATH = 260;

// ---- files ----

inline constexpr DWORD GENERIC_READ = 0x80000000;
inline constexpr DWORD GENERIC_WRITE = 0x40000000;
inline constexpr DWORD FILE_SHARE_READ = 0x1;
inline constexpr DWORD FILE_SHARE_WRITE = 0x2;
inline constexpr DWORD FILE_SHARE_DELETE = 0x4;

inline constexpr DWORD CREATE_NEW = 1;
inline constexpr DWORD CREATE_ALWAYS = 2;
inline constexpr DWORD OPEN_EXISTING = 3;
inline constexpr DWORD OPEN_ALWAYS = 4;
inline constexpr DWORD TRUNCATE_EXISTING = 5;

inline constexpr DWORD FILE_ATTRIBUTE_READONLY = 0x1;
inline constexpr DWORD FILE_ATTRIBUTE_HIDDEN = 0x2;
inline constexpr DWORD FILE_ATTRIBUTE_DIRECTORY = 0x10;
inline constexpr DWORD FILE_ATTRIBUTE_NORMAL = 0x80;
inline constexpr DWORD FILE_ATTRIBUTE_TEMPORARY = 0x100;
inline constexpr DWORD FILE_ATTRIBUTE_REPARSE_POINT = 0x400;
inline constexpr DWORD INVALID_FILE_ATTRIBUTES = 0xFFFFFFFF;
inline constexpr DWORD FILE_FLAG_DELETE_ON_CLOSE = 0x04000000;

/// Share flags are taken and not enforced: the host's files are open to all. With FILE_FLAG_DELETE_ON_CLOSE the name is
/// gone at once and the file when it is closed, also by the end of the process. Last error ERROR_ALREADY_EXISTS after a
/// success: CREATE_ALWAYS or OPEN_ALWAYS found a file.
HANDLE CreateFile(LPCWSTR name, DWORD access, DWORD share, void* security, DWORD disposition, DWORD flags,
                  HANDLE pattern);
/// Takes files, mutexes and whatever else comes with a HANDLE.
BOOL CloseHandle(HANDLE handle);
/// Reads less than asked for only at the end of the file.
BOOL ReadFile(HANDLE file, LPVOID buffer, DWORD count, DWORD* read, void* overlapped = nullptr);
/// A disk that is full in the middle is a failure; `written` says how far it came.
BOOL WriteFile(HANDLE file, LPCVOID buffer, DWORD count, DWORD* written, void* overlapped = nullptr);

union LARGE_INTEGER {
    LONGLONG QuadPart;
};
inline constexpr DWORD FILE_BEGIN = 0;
inline constexpr DWORD FILE_CURRENT = 1;
inline constexpr DWORD FILE_END = 2;
BOOL SetFilePointerEx(HANDLE file, LARGE_INTEGER distance, LARGE_INTEGER* position, DWORD from);
BOOL GetFileSizeEx(HANDLE file, LARGE_INTEGER* size);
BOOL SetEndOfFile(HANDLE file);
BOOL FlushFileBuffers(HANDLE file);

// ---- names ----

DWORD GetFileAttributes(LPCWSTR name);
BOOL PathFileExists(LPCWSTR name);
/// Whether it is a folder that is there.
BOOL PathIsDirectory(LPCWSTR name);
BOOL DeleteFile(LPCWSTR name);
/// Fails if there is something of the new name.
BOOL MoveFile(LPCWSTR name, LPCWSTR newName);
BOOL CreateDirectory(LPCWSTR name, void* security);
/// Only an empty one.
BOOL RemoveDirectory(LPCWSTR name);

// ---- searching ----

struct WIN32_FIND_DATA {
    DWORD dwFileAttributes;
    FILETIME ftCreationTime;
    FILETIME ftLastAccessTime;
    FILETIME ftLastWriteTime;
    DWORD nFileSizeHigh;
    DWORD nFileSizeLow;
    WCHAR cFileName[MAX_PATH];
};

/// The last part of the path may have * and ?; "*.*" is every name. Names come sorted, "." and ".." first. A link to a
/// folder is told as a link and not as a folder, so that who deletes a tree deletes the link and not what lies behind
/// it.
HANDLE FindFirstFile(LPCWSTR pattern, WIN32_FIND_DATA* found);
BOOL FindNextFile(HANDLE search, WIN32_FIND_DATA* found);
BOOL FindClose(HANDLE search);

// ---- places ----

inline constexpr UINT DRIVE_NO_ROOT_DIR = 1;
inline constexpr UINT DRIVE_FIXED = 3;
inline constexpr UINT DRIVE_REMOTE = 4;
inline constexpr UINT DRIVE_CDROM = 5;
/// Of the file system that a path lies on.
UINT GetDriveType(LPCWSTR path);

// These fill a buffer of `capacity` units and answer the length, without the zero; the length needed, with the zero,
// when it does not fit; 0 on failure.

/// The user's own folder for temporary files, which nobody else can read: databases lie there in plain pages. Ends with
/// a separator.
DWORD GetTempPath(DWORD capacity, LPWSTR buffer);
DWORD GetCurrentDirectory(DWORD capacity, LPWSTR buffer);
/// The program's own file; the module does not matter, since all are part of it.
DWORD GetModuleFileName(HMODULE module, LPWSTR buffer, DWORD capacity);

/// Makes an empty file with a free name in `folder`: the prefix's first three characters, a hexadecimal number and
/// ".tmp". With a `unique` number of its own the name is only made up. Answers the number, 0 on failure.
UINT GetTempFileName(LPCWSTR folder, LPCWSTR prefix, UINT unique, LPWSTR name);

/// Looks for `name` in `path`, a list with ":" between its folders, or, without one, in the current folder and where
/// the host looks for programs. `extension` is added to names that have none.
DWORD SearchPath(LPCWSTR path, LPCWSTR name, LPCWSTR extension, DWORD capacity, LPWSTR buffer, LPWSTR* filePart);
