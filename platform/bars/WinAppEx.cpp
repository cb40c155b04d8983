/*
 * Reads and writes the settings of the program's windows, all in one fixed section, and makes the
 * context menu manager on request.
 */
#include "platform/bars/WinAppEx.h"

IMPLEMENT_DYNAMIC(CWinAppEx, CWinApp)

namespace {

/// The section of what the program's windows keep.
constexpr LPCTSTR kSection = u"Workspace";

}  // namespace

int CWinAppEx::GetInt(LPCTSTR entry, int fallback) const {
    return static_cast<int>(GetProfileInt(kSection, entry, fallback));
}
BOOL CWinAppEx::WriteInt(LPCTSTR entry, int value) {
    return WriteProfileInt(kSection, entry, value);
}
CString CWinAppEx::GetString(LPCTSTR entry, LPCTSTR fallback) const {
    return GetProfileString(kSection, entry, fallback);
}
BOOL CWinAppEx::WriteString(LPCTSTR entry, LPCTSTR value) {
    return WriteProfileString(kSection, entry, value);
}

BOOL CWinAppEx::InitContextMenuManager() {
    // A second call destroys the earlier manager, and with it the use of pointers got from
    // GetContextMenuManager.
    contextMenus_ = std::make_unique<CContextMenuManager>();
    return TRUE;
}
