#include "platform/app/core/CommandLineInfo.h"

void CCommandLineInfo::ParseParam(LPCTSTR parameter, BOOL isFlag, BOOL) {
    if (!isFlag) {
        if (m_strFileName.IsEmpty()) {
            m_strFileName = parameter;
            if (m_nShellCommand == FileNew) {
                m_nShellCommand = FileOpen;
            }
        }
        return;
    }
    // In case the program is started to do one thing and no more, nothing of its own is to flash up.
    if (CString(parameter).CompareNoCase(u"p") == 0) {
        m_nShellCommand = FilePrint;
        m_bShowSplash = FALSE;
    }
}
