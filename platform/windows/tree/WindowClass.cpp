#include "platform/windows/tree/WindowClass.h"

#include <algorithm>
#include <cstring>

#include "platform/windows/tree/ClassTable.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

namespace {

constexpr ATOM kFirstAtom = 0xC000;

std::vector<std::shared_ptr<ClassData>>& Classes() {
    static std::vector<std::shared_ptr<ClassData>> classes;
    return classes;
}

bool IsNamed(const ClassData& kind, LPCTSTR nameOrAtom) {
    return IS_INTRESOURCE(nameOrAtom) ? kind.atom == reinterpret_cast<UINT_PTR>(nameOrAtom)
                                      : kind.name.CompareNoCase(nameOrAtom) == 0;
}

template <class Field>
ULONG_PTR Exchange(Field& field, const LONG_PTR* replacement) {
    const auto before = reinterpret_cast<ULONG_PTR>(field);
    if (replacement) {
        field = reinterpret_cast<Field>(*replacement);
    }
    return before;
}

/// Answers the value with a GCL_ index and, if there is a replacement, sets it.
ULONG_PTR ClassValue(HWND window, int index, const LONG_PTR* replacement) {
    const Window* data = Find(window);
    if (!data) {
        return 0;
    }
    WNDCLASSEX& values = data->kind->values;
    switch (index) {
        case GCLP_HBRBACKGROUND:
            return Exchange(values.hbrBackground, replacement);
        case GCLP_HCURSOR:
            return Exchange(values.hCursor, replacement);
        case GCLP_HICON:
            return Exchange(values.hIcon, replacement);
        case GCLP_HICONSM:
            return Exchange(values.hIconSm, replacement);
        case GCLP_HMODULE:
            return Exchange(values.hInstance, replacement);
        case GCLP_WNDPROC:
            return Exchange(values.lpfnWndProc, replacement);
        case GCLP_MENUNAME:
            return reinterpret_cast<ULONG_PTR>(values.lpszMenuName);
        case GCL_STYLE:
            return std::exchange(values.style, replacement ? static_cast<UINT>(*replacement) : values.style);
        case GCL_CBWNDEXTRA:
            return static_cast<ULONG_PTR>(values.cbWndExtra);
        case GCW_ATOM:
            return data->kind->atom;
        default:
            return 0;
    }
}

}  // namespace

std::shared_ptr<ClassData> FindClass(HINSTANCE instance, LPCTSTR nameOrAtom) {
    if (!nameOrAtom) {
        return nullptr;
    }
    std::shared_ptr<ClassData> other;
    for (const auto& kind : Classes()) {
        if (!IsNamed(*kind, nameOrAtom)) {
            continue;
        }
        if (kind->values.hInstance == instance) {
            return kind;
        }
        other = kind;
    }
    return other;
}

}  // namespace windows

using namespace windows;

ATOM RegisterClassEx(const WNDCLASSEX* windowClass) {
    const LPCTSTR name = windowClass->lpszClassName;
    if (!name || IS_INTRESOURCE(name) || !*name || !windowClass->lpfnWndProc) {
        return 0;
    }
    auto& classes = Classes();
    const bool taken = std::ranges::any_of(classes, [&](const auto& kind) {
        return kind->values.hInstance == windowClass->hInstance && IsNamed(*kind, name);
    });
    if (taken) {
        return 0;
    }
    static ATOM nextAtom = kFirstAtom;
    auto kind = std::make_shared<ClassData>();
    kind->values = *windowClass;
    kind->name = name;
    kind->atom = nextAtom++;
    if (!IS_INTRESOURCE(windowClass->lpszMenuName)) {
        kind->menuName = windowClass->lpszMenuName;
        kind->values.lpszMenuName = kind->menuName;
    }
    kind->values.lpszClassName = kind->name;
    classes.push_back(std::move(kind));
    return classes.back()->atom;
}

ATOM RegisterClass(const WNDCLASS* windowClass) {
    const WNDCLASS& old = *windowClass;
    const WNDCLASSEX extended{sizeof(WNDCLASSEX), old.style,        old.lpfnWndProc,   old.cbClsExtra,
                              old.cbWndExtra,     old.hInstance,    old.hIcon,         old.hCursor,
                              old.hbrBackground,  old.lpszMenuName, old.lpszClassName, nullptr};
    return RegisterClassEx(&extended);
}

BOOL UnregisterClass(LPCTSTR name, HINSTANCE instance) {
    const auto kind = FindClass(instance, name);
    if (!kind || kind->windowCount > 0) {
        return FALSE;
    }
    std::erase(Classes(), kind);
    return TRUE;
}

BOOL GetClassInfoEx(HINSTANCE instance, LPCTSTR name, WNDCLASSEX* windowClass) {
    const auto kind = FindClass(instance, name);
    if (!kind) {
        return FALSE;
    }
    *windowClass = kind->values;
    return TRUE;
}

BOOL GetClassInfo(HINSTANCE instance, LPCTSTR name, WNDCLASS* windowClass) {
    const auto kind = FindClass(instance, name);
    if (!kind) {
        return FALSE;
    }
    const WNDCLASSEX& values = kind->values;
    *windowClass = {values.style, values.lpfnWndProc, values.cbClsExtra,    values.cbWndExtra,   values.hInstance,
                    values.hIcon, values.hCursor,     values.hbrBackground, values.lpszMenuName, values.lpszClassName};
    return TRUE;
}

int GetClassName(HWND window, LPTSTR buffer, int room) {
    const Window* data = Find(window);
    if (!data || room <= 0) {
        return 0;
    }
    const std::u16string_view name = data->kind->name.View().substr(0, static_cast<std::size_t>(room - 1));
    *std::ranges::copy(name, buffer).out = 0;
    return static_cast<int>(name.size());
}

ULONG_PTR GetClassLongPtr(HWND window, int index) {
    return ClassValue(window, index, nullptr);
}

ULONG_PTR SetClassLongPtr(HWND window, int index, LONG_PTR value) {
    return ClassValue(window, index, &value);
}
