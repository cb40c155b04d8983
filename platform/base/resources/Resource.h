#pragma once

// Resources: what `add_resources` packed into the program, found by module, kind and number or name. Names do not
// depend on case. What is missing answers null or empty, without a message.

#include <cstddef>
#include <optional>
#include <span>
#include <string_view>

#include "platform/base/Types.h"

// Kinds, as names for FindResource.
inline const LPCWSTR RT_CURSOR = MAKEINTRESOURCE(1);
inline const LPCWSTR RT_BITMAP = MAKEINTRESOURCE(2);
inline const LPCWSTR RT_ICON = MAKEINTRESOURCE(3);
inline const LPCWSTR RT_MENU = MAKEINTRESOURCE(4);
inline const LPCWSTR RT_DIALOG = MAKEINTRESOURCE(5);
inline const LPCWSTR RT_STRING = MAKEINTRESOURCE(6);
inline const LPCWSTR RT_ACCELERATOR = MAKEINTRESOURCE(9);
inline const LPCWSTR RT_RCDATA = MAKEINTRESOURCE(10);
inline const LPCWSTR RT_TOOLBAR = MAKEINTRESOURCE(241);

/// The module that a target's `add_resources` made, by the target's name; null: the program itself, whose handle is
/// always there, with or without resources.
HMODULE GetModuleHandle(LPCWSTR name);

HRSRC FindResource(HMODULE module, LPCWSTR name, LPCWSTR kind);
HGLOBAL LoadResource(HMODULE module, HRSRC resource);
/// The bytes lie in the program's constant data and stay for its whole life.
LPCVOID LockResource(HGLOBAL data);
DWORD SizeofResource(HMODULE module, HRSRC resource);

/// The four steps above in one; empty if there is no such resource.
std::span<const std::byte> FindResourceData(HMODULE module, LPCWSTR name, LPCWSTR kind);

/// Null if the module has no such string. Ends with a zero behind the view.
std::optional<std::u16string_view> FindStringResource(HMODULE module, UINT id);
/// Copies at most `capacity` - 1 units and a zero; answers the units copied.
int LoadString(HMODULE module, UINT id, LPWSTR buffer, int capacity);

/// The module that resources are looked for in first; the program itself until somebody sets another.
HINSTANCE AfxGetResourceHandle();
void AfxSetResourceHandle(HINSTANCE module);
HINSTANCE AfxGetInstanceHandle();
/// The first module that has the resource: the one set above, the program, then the libraries. If none has it, the
/// one set above, where looking again finds nothing either.
HINSTANCE AfxFindResourceHandle(LPCWSTR name, LPCWSTR kind);
HINSTANCE AfxFindStringResourceHandle(UINT id);
