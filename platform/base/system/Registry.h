#pragma once

// The platform's calls for settings, over a file in the user's configuration folder. They answer 0 or the error's
// number.

#include "platform/base/Types.h"
#include "platform/base/system/LastError.h"

inline const HKEY HKEY_CURRENT_USER = reinterpret_cast<HKEY>(~UINT_PTR{0x7FFFFFFE});
/// The machine's settings: there are none, and nobody may make some.
inline const HKEY HKEY_LOCAL_MACHINE = reinterpret_cast<HKEY>(~UINT_PTR{0x7FFFFFFD});

inline constexpr DWORD KEY_READ = 0x20019;
inline constexpr DWORD KEY_WRITE = 0x20006;
inline constexpr DWORD KEY_ALL_ACCESS = 0xF003F;

inline constexpr DWORD REG_SZ = 1;  ///< UTF-16 with its zero
inline constexpr DWORD REG_BINARY = 3;
inline constexpr DWORD REG_DWORD = 4;

inline constexpr DWORD REG_CREATED_NEW_KEY = 1;
inline constexpr DWORD REG_OPENED_EXISTING_KEY = 2;

/// Only opens: ERROR_FILE_NOT_FOUND if there is no such key. An empty path is the key itself again.
LONG RegOpenKeyEx(HKEY key, LPCWSTR path, DWORD options, DWORD access, HKEY* result);
/// Makes every key of the path that is not there yet.
LONG RegCreateKeyEx(HKEY key, LPCWSTR path, DWORD reserved, LPWSTR className, DWORD options, DWORD access,
                    void* security, HKEY* result, DWORD* disposition);
LONG RegCloseKey(HKEY key);

/// `size` is the room in `data` and becomes the value's size: without `data`, or with ERROR_MORE_DATA, nothing else is
/// given. A null name is the key's unnamed value.
LONG RegQueryValueEx(HKEY key, LPCWSTR name, DWORD* reserved, DWORD* type, BYTE* data, DWORD* size);
LONG RegSetValueEx(HKEY key, LPCWSTR name, DWORD reserved, DWORD type, const BYTE* data, DWORD size);
LONG RegDeleteValue(HKEY key, LPCWSTR name);
/// Only a key without others below it, else ERROR_ACCESS_DENIED.
LONG RegDeleteKey(HKEY key, LPCWSTR path);

/// Names in order, ERROR_NO_MORE_ITEMS behind the last. `length` is the room in `name`, with the zero, and becomes the
/// name's length, without it.
LONG RegEnumKeyEx(HKEY key, DWORD index, LPWSTR name, DWORD* length, DWORD* reserved, LPWSTR className,
                  DWORD* classLength, void* lastWriteTime);
LONG RegEnumValue(HKEY key, DWORD index, LPWSTR name, DWORD* length, DWORD* reserved, DWORD* type, BYTE* data,
                  DWORD* size);
