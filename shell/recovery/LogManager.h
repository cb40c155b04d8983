#pragma once

#include "export/ErrorLog.h"
#include "platform/base/files/Path.h"

/// Adds lines to a log file.
class CLogManager {
public:
    /// With a line end behind it; the file is made when missing. An empty path, as while no backup is open, is ignored.
    static BOOL AppendLine(const CString& path, const CString& line) {
        return !path.IsEmpty() && exporting::ErrorLog::appendLine(ToHostPath(path.View()), line.View());
    }
};
