#pragma once

#include "platform/base/text/String.h"

/// The work folder and what lies in it.
class CFileManager {
public:
    /// The last part of every work folder. Nothing else is ever deleted as a whole.
    static constexpr LPCTSTR kWorkFolderName = u"VarnelBKTempData";

    /// The path of a file in the "COLUMNINFO\" folder of the set at work, which is made when missing. Empty while no
    /// backup is open.
    static CString GetColumnInfoPath(LPCTSTR file);

    /// Whether the folder is one that this program may empty and delete: named as above, the user's own, not a link.
    /// One that does not exist yet is fine.
    static bool IsWorkFolder(const CString& folder);
    /// Makes the folder for this user only, empty. False when it is no work folder or can't be made.
    static bool MakeWorkFolder(const CString& folder);
    static void DeleteWorkFolder(const CString& folder);
    /// Whether a file or folder lies in a work folder, where it would be deleted.
    static bool LiesInWorkFolder(const CString& path);
    static bool CanWriteInto(const CString& folder);
    /// What lies in a folder that is closed to the user, as a server's own is, is not missing: opening it tells more.
    static bool IsMissing(const CString& path);
};

/// The work folder of the set at work, and its "SQLFile\" folder.
CString GetWorkFolder();
CString GetSqlFileFolder();
/// Makes every missing folder along the path.
void CreateFolderPath(const CString& folder);
/// Deletes all below the folder, then the folder. Links are removed, never followed. Answers whether it is gone; a
/// root, an empty and a relative path are refused.
BOOL DeleteFolderTree(const CString& folder);
