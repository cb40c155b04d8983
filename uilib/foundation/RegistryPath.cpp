#include "uilib/foundation/RegistryPath.h"

#include "platform/app/core/WinApp.h"

CString BuildRegistryPath(LPCTSTR section, LPCTSTR profile) {
    const CWinApp* app = AfxGetApp();
    if (!app || app->m_strRegistryKey.IsEmpty()) {
        return {};
    }
    const CString name = app->m_strProfileName.IsEmpty() ? CString(app->m_pszAppName) : app->m_strProfileName;
    CString path;
    path.Format(u"SOFTWARE\\%s\\%s\\", app->m_strRegistryKey.GetString(), name.GetString());
    if (profile && *profile) {
        path += CString(profile) + u"\\";
    }
    return path + section + u"\\";
}
