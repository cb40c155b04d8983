/*
 * Finds resources in the packed tables of the program and its libraries. Each ResourceRegistration
 * enters a module's table into the shared Modules; look-ups then turn the wanted kind and name
 * into ResourceNames and search one module, or several in turn, for the entry. A resource must be
 * looked up after its module is registered. Handles are plain addresses: a module's is its record
 * in Modules, a resource's is its entry.
 */
#include "platform/base/resources/Resource.h"

#include <algorithm>
#include <list>

#include "platform/base/resources/ResourceModule.h"
#include "platform/base/text/String.h"

/// What a module handle points to.
struct HINSTANCE__ {
    std::u16string_view name;
    std::span<const ResourceEntry> entries;
};

namespace {

struct Modules {
    HINSTANCE__ program;
    // A list, because handles are addresses of its elements and must stay good when more modules
    // register.
    std::list<HINSTANCE__> libraries;
    HINSTANCE current = &program;
};

Modules& GetModules() {
    static auto* const modules = new Modules;  // outlives every static object that may still ask for a text
    return *modules;
}

/// Keeps the upper-case form of a name that is a text.
class SearchName {
public:
    explicit SearchName(LPCWSTR name) {
        if (IS_INTRESOURCE(name)) {
            name_.number = LOWORD(reinterpret_cast<UINT_PTR>(name));
        } else {
            text_ = name;
            // The name is a view into `text_`, so what Get answers must not outlive this object;
            // callers use it up within one expression.
            name_.text = text_.MakeUpper().View();
        }
    }

    const ResourceName& Get() const { return name_; }

private:
    CString text_;
    ResourceName name_;
};

const ResourceEntry* FindEntry(HMODULE module, const ResourceName& name, const ResourceName& kind) {
    const auto& entries = (module ? module : &GetModules().program)->entries;
    const auto key = std::pair(kind, name);
    // Needs the entries sorted by kind, then name; a text has the number 0 and so comes before the
    // other numbers. The search gives the first entry not below the key, which may be a different
    // one, hence the comparison after it.
    const auto found = std::ranges::lower_bound(
        entries, key, {}, [](const ResourceEntry& entry) { return std::pair(entry.Kind(), entry.Name()); });
    const bool matches = found != entries.end() && found->Kind() == kind && found->Name() == name;
    return matches ? &*found : nullptr;
}

HINSTANCE FirstWith(const ResourceName& name, const ResourceName& kind) {
    Modules& modules = GetModules();
    if (FindEntry(modules.current, name, kind)) {
        return modules.current;
    }
    if (FindEntry(&modules.program, name, kind)) {
        return &modules.program;
    }
    const auto library = std::ranges::find_if(
        modules.libraries, [&](HINSTANCE__& candidate) { return FindEntry(&candidate, name, kind) != nullptr; });
    return library == modules.libraries.end() ? modules.current : &*library;
}

// Each string is an entry of its own, named by its id.
ResourceName StringName(UINT id) {
    return {static_cast<WORD>(id), {}};
}

// The same number as RT_STRING, in the form that FindEntry takes.
const ResourceName kStrings = {6, {}};

}  // namespace

ResourceRegistration::ResourceRegistration(const char16_t* module, const void* packed) {
    const auto* header = static_cast<const ResourceHeader*>(packed);
    // The entries start right behind the header and are used where they lie: their places count
    // from their own addresses, so a copied entry would point elsewhere.
    const std::span entries(reinterpret_cast<const ResourceEntry*>(header + 1), header->count);
    if (module) {
        GetModules().libraries.push_back({module, entries});
    } else {
        GetModules().program.entries = entries;
    }
}

HMODULE GetModuleHandle(LPCWSTR name) {
    if (!name) {
        return &GetModules().program;
    }
    // Module names are compared exactly, case included, unlike resource names.
    const auto found = std::ranges::find(GetModules().libraries, std::u16string_view(name), &HINSTANCE__::name);
    return found == GetModules().libraries.end() ? nullptr : &*found;
}

HRSRC FindResource(HMODULE module, LPCWSTR name, LPCWSTR kind) {
    const ResourceEntry* entry = FindEntry(module, SearchName(name).Get(), SearchName(kind).Get());
    // The handle is the entry's address, so the later steps need no module.
    return reinterpret_cast<HRSRC>(const_cast<ResourceEntry*>(entry));
}

HGLOBAL LoadResource(HMODULE, HRSRC resource) {
    const auto* entry = reinterpret_cast<const ResourceEntry*>(resource);
    return entry ? const_cast<std::byte*>(entry->Data()) : nullptr;
}

LPCVOID LockResource(HGLOBAL data) {
    return data;
}

DWORD SizeofResource(HMODULE, HRSRC resource) {
    const auto* entry = reinterpret_cast<const ResourceEntry*>(resource);
    return entry ? entry->size : 0;
}

std::span<const std::byte> FindResourceData(HMODULE module, LPCWSTR name, LPCWSTR kind) {
    const ResourceEntry* entry = FindEntry(module, SearchName(name).Get(), SearchName(kind).Get());
    return entry ? std::span(entry->Data(), entry->size) : std::span<const std::byte>();
}

std::optional<std::u16string_view> FindStringResource(HMODULE module, UINT id) {
    const ResourceEntry* entry = FindEntry(module, StringName(id), kStrings);
    if (!entry) {
        return std::nullopt;
    }
    // The size counts bytes: 10 bytes are five units.
    return std::u16string_view(reinterpret_cast<const WCHAR*>(entry->Data()), entry->size / sizeof(WCHAR));
}

int LoadString(HMODULE module, UINT id, LPWSTR buffer, int capacity) {
    if (capacity <= 0) {
        return 0;
    }
    const std::u16string_view text = FindStringResource(module, id).value_or(std::u16string_view());
    // With a capacity of 5, a text of eight units gives four and a zero at index 4. A missing
    // string gives an empty text and 0.
    const std::size_t copied = text.copy(buffer, static_cast<std::size_t>(capacity) - 1);
    buffer[copied] = 0;
    return static_cast<int>(copied);
}

HINSTANCE AfxGetResourceHandle() {
    return GetModules().current;
}

void AfxSetResourceHandle(HINSTANCE module) {
    // Null goes back to the program, so `current` is never null.
    GetModules().current = module ? module : &GetModules().program;
}

HINSTANCE AfxGetInstanceHandle() {
    return &GetModules().program;
}

HINSTANCE AfxFindResourceHandle(LPCWSTR name, LPCWSTR kind) {
    return FirstWith(SearchName(name).Get(), SearchName(kind).Get());
}

HINSTANCE AfxFindStringResourceHandle(UINT id) {
    return FirstWith(StringName(id), kStrings);
}
