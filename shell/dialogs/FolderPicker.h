#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/base/text/String.h"

/// Lets the user choose a folder. False when nothing was chosen. `flags` are those of SHBrowseForFolder.
bool PickFolder(CWnd* owner, LPCTSTR title, UINT flags, CString& folder);
/// Nothing can be written there.
bool IsOnCdRom(const CString& folder);
