#include "platform/base/system/Registry.h"

#include <algorithm>
#include <mutex>

#include "platform/base/files/UserFolders.h"
#include "platform/base/system/HandleTable.h"
#include "platform/base/system/SettingsStore.h"
#include "platform/base/time/Clock.h"

namespace {

constexpr DWORD kSetAccess = 0x2;  // of KEY_WRITE: to set values and make keys
constexpr ULONGLONG kSyncInterval = 1000;

struct OpenKey {
    CString path;
    bool isWritable;
};

std::string GetSettingsFile() {
    const std::string folder = GetUserConfigFolder();
    return folder.empty() ? folder : folder + "/settings";
}

struct Registry {
    std::mutex mutex;
    SettingsStore store{GetSettingsFile()};
    HandleTable<OpenKey, HKEY> keys;
    ULONGLONG lastSync = 0;
};

Registry& GetRegistry() {
    static auto* const registry = new Registry;  // outlives every static object that still saves something
    static const struct AtExit {
        ~AtExit() { registry->store.Sync(); }
    } atExit;
    return *registry;
}

/// None for a handle that is gone and for the machine's settings.
std::optional<OpenKey> Find(Registry& registry, HKEY key) {
    if (key == HKEY_CURRENT_USER) {
        return OpenKey{{}, true};
    }
    const OpenKey* found = registry.keys.Find(key);
    return found ? std::optional(*found) : std::nullopt;
}

CString Join(const CString& path, LPCWSTR below) {
    const CString rest = CString(below).Trim(u'\\');
    return path.IsEmpty() || rest.IsEmpty() ? path + rest : path + u'\\' + rest;
}

LONG Result(DWORD error) {
    return static_cast<LONG>(error);
}

LONG CopyName(const CString& text, LPWSTR name, DWORD* length) {
    const auto needed = static_cast<DWORD>(text.GetLength());
    if (*length <= needed) {
        return Result(ERROR_MORE_DATA);
    }
    std::copy_n(text.GetString(), needed + 1, name);
    *length = needed;
    return Result(ERROR_SUCCESS);
}

LONG CopyValue(const SettingsValue& value, DWORD* type, BYTE* data, DWORD* size) {
    const auto needed = static_cast<DWORD>(value.data.size());
    if (type) {
        *type = value.type;
    }
    const DWORD room = size ? std::exchange(*size, needed) : 0;
    if (!data) {
        return Result(ERROR_SUCCESS);
    }
    if (room < needed) {
        return Result(ERROR_MORE_DATA);
    }
    std::ranges::copy(value.data, data);
    return Result(ERROR_SUCCESS);
}

/// Runs `use` with the key and the store as it is now.
template <class Use>
LONG With(HKEY handle, bool toWrite, Use use) {
    if (handle == HKEY_LOCAL_MACHINE) {
        return Result(toWrite ? ERROR_ACCESS_DENIED : ERROR_FILE_NOT_FOUND);
    }
    Registry& registry = GetRegistry();
    const std::lock_guard lock(registry.mutex);
    const std::optional<OpenKey> key = Find(registry, handle);
    if (!key) {
        return Result(ERROR_INVALID_HANDLE);
    }
    if (toWrite && !key->isWritable) {
        return Result(ERROR_ACCESS_DENIED);
    }
    registry.store.Refresh();
    return Result(use(registry, key->path));
}

template <class Use>
LONG WithValues(HKEY handle, Use use) {
    return With(handle, false, [&](Registry& registry, const CString& path) -> DWORD {
        const SettingsValues* values = registry.store.FindKey(path);
        return values ? static_cast<DWORD>(use(*values)) : ERROR_FILE_NOT_FOUND;
    });
}

}  // namespace

LONG RegOpenKeyEx(HKEY key, LPCWSTR path, DWORD, DWORD access, HKEY* result) {
    return With(key, false, [&](Registry& registry, const CString& parent) {
        const CString wanted = Join(parent, path);
        if (!wanted.IsEmpty() && !registry.store.FindKey(wanted)) {
            return ERROR_FILE_NOT_FOUND;
        }
        *result = registry.keys.Add({wanted, (access & kSetAccess) != 0});
        return ERROR_SUCCESS;
    });
}

LONG RegCreateKeyEx(HKEY key, LPCWSTR path, DWORD, LPWSTR, DWORD, DWORD access, void*, HKEY* result,
                    DWORD* disposition) {
    return With(key, true, [&](Registry& registry, const CString& parent) {
        const CString wanted = Join(parent, path);
        const bool exists = wanted.IsEmpty() || registry.store.FindKey(wanted);
        if (const DWORD error = exists ? ERROR_SUCCESS : registry.store.CreateKey(wanted)) {
            return error;
        }
        if (disposition) {
            *disposition = exists ? REG_OPENED_EXISTING_KEY : REG_CREATED_NEW_KEY;
        }
        *result = registry.keys.Add({wanted, (access & kSetAccess) != 0});
        return ERROR_SUCCESS;
    });
}

LONG RegCloseKey(HKEY key) {
    if (key == HKEY_CURRENT_USER || key == HKEY_LOCAL_MACHINE) {
        return Result(ERROR_SUCCESS);
    }
    Registry& registry = GetRegistry();
    const std::lock_guard lock(registry.mutex);
    if (!registry.keys.Remove(key)) {
        return Result(ERROR_INVALID_HANDLE);
    }
    // Waiting for the disk at every key would be felt when a program saves its many bars.
    if (const ULONGLONG now = GetTickCount64(); now - registry.lastSync > kSyncInterval) {
        registry.store.Sync();
        registry.lastSync = now;
    }
    return Result(ERROR_SUCCESS);
}

LONG RegQueryValueEx(HKEY key, LPCWSTR name, DWORD*, DWORD* type, BYTE* data, DWORD* size) {
    return WithValues(key, [&](const SettingsValues& values) {
        const auto value = values.find(name);
        return value == values.end() ? Result(ERROR_FILE_NOT_FOUND) : CopyValue(value->second, type, data, size);
    });
}

LONG RegSetValueEx(HKEY key, LPCWSTR name, DWORD, DWORD type, const BYTE* data, DWORD size) {
    return With(key, true, [&](Registry& registry, const CString& path) {
        return registry.store.SetValue(path, name, {type, {data, data + size}});
    });
}

LONG RegDeleteValue(HKEY key, LPCWSTR name) {
    return With(key, true, [&](Registry& registry, const CString& path) {
        const SettingsValues* values = registry.store.FindKey(path);
        return values && values->contains(name) ? registry.store.DeleteValue(path, name) : ERROR_FILE_NOT_FOUND;
    });
}

LONG RegDeleteKey(HKEY key, LPCWSTR path) {
    return With(key, true, [&](Registry& registry, const CString& parent) {
        const CString wanted = Join(parent, path);
        if (!registry.store.FindKey(wanted)) {
            return ERROR_FILE_NOT_FOUND;
        }
        return registry.store.GetSubkeys(wanted).empty() ? registry.store.DeleteKey(wanted) : ERROR_ACCESS_DENIED;
    });
}

LONG RegEnumKeyEx(HKEY key, DWORD index, LPWSTR name, DWORD* length, DWORD*, LPWSTR, DWORD*, void*) {
    return With(key, false, [&](Registry& registry, const CString& path) {
        const std::vector<CString>& names = registry.store.GetSubkeys(path);
        return index < names.size() ? static_cast<DWORD>(CopyName(names[index], name, length)) : ERROR_NO_MORE_ITEMS;
    });
}

LONG RegEnumValue(HKEY key, DWORD index, LPWSTR name, DWORD* length, DWORD*, DWORD* type, BYTE* data, DWORD* size) {
    return WithValues(key, [&](const SettingsValues& values) {
        if (index >= values.size()) {
            return Result(ERROR_NO_MORE_ITEMS);
        }
        const auto value = std::next(values.begin(), static_cast<std::ptrdiff_t>(index));
        const LONG error = CopyName(value->first, name, length);
        return error ? error : CopyValue(value->second, type, data, size);
    });
}
