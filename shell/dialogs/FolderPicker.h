#pragma once

#include "platform/app/core/Wnd.h"
#include "platform/base/text/String.h"

/// Where a dialog begins whose answer goes into a field with this text: the folder that it names or leads to, as far as
/// there is one. Empty for none.
CString StartFolderFor(const CString& typed);
/// Lets the user choose a folder, and begins in the one that `folder` has. False when nothing was chosen. `flags` are
/// those of SHBrowseForFolder.
bool PickFolder(CWnd* owner, LPCTSTR title, UINT flags, CString& folder);
/// Nothing can be written there.
bool IsOnCdRom(const CString& folder);
