#pragma once

#include "platform/base/objects/Object.h"
#include "platform/base/text/String.h"

/// What the program was asked to do when it was started.
class CCommandLineInfo : public CObject {
public:
    enum ShellCommand { FileNothing = -1, FileNew, FileOpen, FilePrint };

    /// Called for each argument. `isFlag`: it began with "-"; the sign is left out.
    virtual void ParseParam(LPCTSTR parameter, BOOL isFlag, BOOL isLast);

    ShellCommand m_nShellCommand = FileNew;
    BOOL m_bShowSplash = TRUE;
    CString m_strFileName;
};
