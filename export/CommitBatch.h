#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "export/LoadingSteps.h"

namespace exporting {

/// What "commit.bat" loads, in this order, and what it has to say at its end.
///
/// What the server refuses doesn't end a script: the last one names it (see LoadingSteps.h). Only a server that isn't
/// reached, or a script that breaks off, ends the run. "Done." comes when the database itself says that all is there.
struct CommitBatch {
    static constexpr std::string_view bulkScript = "Bulk.sql";
    static constexpr std::string_view objectScript = "Object.sql";
    static constexpr std::string_view resultScript = "Result.sql";
    static constexpr std::string_view logFile = "ErrorLog.txt";

    enum class Saving { Whole, Lossy, Stopped };

    LoadingSteps steps;
    /// What the folder holds, as the user is told before anything is loaded. Signs that a command could be made of are
    /// left out.
    std::u16string title;
    /// The collation of the recovered database; empty where it has no known name.
    std::string collation;
    /// Tells these scripts from others (see LoadingSteps.h).
    std::u16string mark;
    /// Of tables and rows.
    std::vector<std::string> scripts;
    bool hasBulkFiles = false;
    bool hasObjects = false;
    Saving saving = Saving::Whole;

    std::string text() const;
};

}  // namespace exporting
