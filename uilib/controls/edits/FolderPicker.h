#pragma once

#include "platform/app/core/Shell.h"

class CWnd;

/// Lets the user choose a folder.
class CZavuFolderPicker {
public:
    /// `start` and `title` may be null. FALSE: nothing was chosen.
    static BOOL PickFolder(CString& folder, CWnd* parent, LPCTSTR start = nullptr, LPCTSTR title = nullptr,
                           UINT flags = BIF_RETURNONLYFSDIRS, int* imageIndex = nullptr);
};
