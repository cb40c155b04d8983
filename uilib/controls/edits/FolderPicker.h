#pragma once

#include "platform/app/core/Shell.h"

class CWnd;

/// Lets the user choose a folder.
class CZavuFolderPicker {
public:
    /// `folder` is where it begins, and then what was chosen. FALSE: nothing was.
    static BOOL PickFolder(CString& folder, CWnd* parent, LPCTSTR title, UINT flags = BIF_RETURNONLYFSDIRS);
};
